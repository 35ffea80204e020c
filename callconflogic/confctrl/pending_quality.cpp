/*
 * Accepts the settings and engine notifications for media quality, and keeps none of them.
 * DetectUtils handles network detection, and one media manager and one watch policy exist for each
 * of the two engines, whose types come from sorvik::nmx and sorvik::rtc. Requests that return a
 * code fail, while setters and notification handlers return without effect. Getters therefore give
 * fixed answers that no earlier call can change. Not all of these are zero or false: streams count
 * as arrived, and the no-stream count is 1.
 */
#include "confctrl/DetectUtils.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXWatchPolicy.h"
#include "confctrl/RTCConfMediaManager.h"
#include "confctrl/RTCWatchPolicy.h"
#include "util/Pending.h"

// Nothing is received, watched or measured.

// clang-format off
QVO_PENDING DetectUtils& DetectUtils::GetInstance() { static auto& instance = *new DetectUtils; return instance; }
QVO_PENDING void DetectUtils::SetMediaIp(const std::string&) {}
// Empty even after SetMediaIp, as the setter stores nothing.
QVO_PENDING std::string DetectUtils::GetMediaIp() const { return {}; }
QVO_PENDING void DetectUtils::SetMediaPort(uint32_t) {}
QVO_PENDING void DetectUtils::SetMediaSupportIce(uint32_t) {}
QVO_PENDING void DetectUtils::SetConf(const Conf&) {}
// The enum value is returned as a plain int, so callers compare the result with SDKERR codes.
// Nothing is started on failure, and no result of a detection will follow from here.
QVO_PENDING int DetectUtils::StartDetect(const DetectGeneralReq&) { return SDKERR_FAILED; }
QVO_PENDING int DetectUtils::StartDetectNetDetail(const DetectNetDetailReq&) { return SDKERR_FAILED; }
QVO_PENDING uint32_t DetectUtils::GetMediaFireWallMode() const { return 0; }
// The named constant stands for the absence of a port, so compare with kNoPort rather than assume
// 0. SetCurrentPort does not alter the answer.
QVO_PENDING uint32_t DetectUtils::GetCurrentPort() const { return kNoPort; }
QVO_PENDING void DetectUtils::SetCurrentPort(uint32_t) {}
// The result is 1 on each call and does not grow: three calls in a row give 1, 1, 1. A caller that
// waits for a higher count will not see one.
QVO_PENDING uint32_t DetectUtils::CountNoStreamSeries() { return 1; }
QVO_PENDING void DetectUtils::SetDetectLoginParams(const tagQvoLoginProxy&) {}
// True for any id, whether or not HandleRtcNotifyStreamArrived has been called. Code that reacts
// to an absent stream thus stays quiet, where false would make each stream look absent.
QVO_PENDING bool NMXConfMediaManager::IsStreamArrived(uint32_t) const { return true; }
QVO_PENDING uint32_t NMXConfMediaManager::GetQualityReportSwitch() const { return 0; }

QVO_PENDING NMXConfMediaManager::NMXConfMediaManager(IConference&) {}
QVO_PENDING NMXConfMediaManager::~NMXConfMediaManager() {}
// Holds nothing to release, so it may be called before any notification, or more than once, with
// the same result.
QVO_PENDING void NMXConfMediaManager::Close() {}
QVO_PENDING void NMXConfMediaManager::UpdateMediaStatusSwitch(uint32_t) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyAcitveSpeakerCache() {}
QVO_PENDING void NMXConfMediaManager::StartAudioQualityCheckTimer() {}
QVO_PENDING void NMXConfMediaManager::StopAudioQualityCheckTimer() {}
QVO_PENDING void NMXConfMediaManager::ResetNoStreamCount() {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyConnectStateChange(sorvik::nmx::SRTCConnStateTypes, sorvik::nmx::SRTCConnChangeReason, const std::string&) {}
QVO_PENDING void NMXConfMediaManager::HandleSubRoomConnectState(const std::string&) {}
// A span only borrows the caller's array. Nothing is kept from it here, so the array need not
// outlive the call. Code that wants the values later must copy them before returning.
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyUserVolumeStats(std::span<const sorvik::nmx::SRTCVolumeInfo>) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyActiveSpeaker(const std::string&) {}
// Unlike its RTC counterpart, this handler takes a string ahead of the two spans, so the two
// managers can't be called through one common signature.
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyAudioStats(const std::string&, std::span<const sorvik::nmx::SRTCLocalAudioStats>, std::span<const sorvik::nmx::SRTCRemoteAudioStats>) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyVideoStats(std::span<const sorvik::nmx::SRTCLocalVideoStats>, std::span<const sorvik::nmx::SRTCRemoteVideoStats>) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyMediaStreamRecvPktNotify(const std::string&, uint64_t) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyStreamArrived(const std::string&) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyHowlingDetected(uint32_t) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyMediaNetworkInfo(const sorvik::nmx::MediaNetworkInfo&) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyNetworkQuality(std::span<const sorvik::nmx::SRTCQualityInfo>, std::span<const sorvik::nmx::SRTCQualityInfo>) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyMrcDeviceStatus(const std::string&) {}
QVO_PENDING void NMXConfMediaManager::HandleRtcNotifyMrcNetStatus(const std::string&) {}

QVO_PENDING RTCConfMediaManager::RTCConfMediaManager(IConference&) {}
QVO_PENDING RTCConfMediaManager::~RTCConfMediaManager() {}
QVO_PENDING void RTCConfMediaManager::Close() {}
// Gives the same answer as the NMX manager, so code that asks either engine behaves alike.
QVO_PENDING bool RTCConfMediaManager::IsStreamArrived(uint32_t) const { return true; }
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyConnectStateChange(sorvik::rtc::SRTCConnStateTypes, sorvik::rtc::SRTCConnChangeReason, const std::string&) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyUserVolumeStats(std::span<const sorvik::rtc::SRTCVolumeInfo>) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyActiveSpeaker(const std::string&) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyAudioStats(std::span<const sorvik::rtc::SRTCLocalAudioStats>, std::span<const sorvik::rtc::SRTCRemoteAudioStats>) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyVideoStats(std::span<const sorvik::rtc::SRTCLocalVideoStats>, std::span<const sorvik::rtc::SRTCRemoteVideoStats>) {}
// Takes only the number, while the NMX handler of the same name also takes a string.
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyStreamArrived(const std::string&) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyHowlingDetected(uint32_t) {}
QVO_PENDING void RTCConfMediaManager::HandleRtcNotifyNetworkQuality(std::span<const sorvik::rtc::SRTCQualityInfo>, std::span<const sorvik::rtc::SRTCQualityInfo>) {}

QVO_PENDING NMXWatchPolicy::NMXWatchPolicy(IConference&) {}
// The items are passed by non-const reference but come back unchanged, so the returned code is the
// only sign of the outcome. An empty vector fails too.
QVO_PENDING tagSDKERR NMXWatchPolicy::GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>&) { return SDKERR_FAILED; }

QVO_PENDING RTCWatchPolicy::RTCWatchPolicy(IConference&) {}
QVO_PENDING tagSDKERR RTCWatchPolicy::GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>&) { return SDKERR_FAILED; }

QVO_PENDING void DetectUtils::SetNoStreamSeriesTime(uint32_t) {}
// Nothing is written through the pointer, and a void return can't tell the caller so. Initialise
// the structure before the call, or its fields are read with indeterminate values.
QVO_PENDING void NMXConfMediaManager::GetQosData(tagQvoRtcDialogStreamInfo*) {}
// The pointer is not dereferenced, so the result is the same failure for null as for a filled
// structure.
QVO_PENDING tagSDKERR NMXConfMediaManager::SetShareQosInfo(const QVOSDK::tagShareQosInfo*) { return SDKERR_FAILED; }
QVO_PENDING void NMXConfMediaManager::SetAudioQualityThreshold(const std::string&, uint32_t) {}
QVO_PENDING void NMXConfMediaManager::SetPoorNetworkQualityThreshold(const std::string&, uint32_t) {}
QVO_PENDING void NMXConfMediaManager::SetPoorNetworkCmsSwitch(uint32_t) {}
QVO_PENDING void RTCConfMediaManager::GetQosData(tagQvoRtcDialogStreamInfo*) {}
