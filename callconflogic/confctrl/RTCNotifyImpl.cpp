/*
 * Looks up who should receive an engine event at the moment it arrives, and calls that receiver.
 * Room events go to the conference, streams, measurements and howling to its media manager through
 * ToMediaManager, and the remaining sound and device events to the UI or the device manager. No
 * state is kept here. Joining and leaving are also noted in RTCAdaptor::Exit(), which does not
 * depend on a current conference.
 */
#include "confctrl/RTCNotifyImpl.h"

#include "confctrl/RTCConfMediaManager.h"
#include "confctrl/RTCConferenceImpl.h"
#include "confctrl/media/SoundLevels.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "qvo/notifications.h"
#include "rtcadaptor/RTCAdaptor.h"

using namespace sorvik::rtc;

namespace {

/// Null while no media room is joined. Then the engine's events are about the room before.
RTCConferenceImpl* CurrentConf() {
    // Having a conference is not enough: until m_isRoomJoined is set the result is null as well,
    // so callers must test it.
    IConference* conf = CurrentConference();
    return conf && conf->GetConfDetail().m_isRoomJoined ? conf->GetRTCConference() : nullptr;
}

// The two parameter packs are deduced separately, so an argument need only convert to the type
// that the handler takes, as the literal 1 of the howling event does. With one shared pack the
// deduced types would have to match exactly.
template <class... Params, class... Args>
void ToMediaManager(void (RTCConfMediaManager::*handler)(Params...), const Args&... args) {
    if (RTCConferenceImpl* conf = CurrentConf()) (conf->GetRTCConfMediaMgr()->*handler)(args...);
}

}  // namespace

// ---- The room ----

/// The event may come when the user is joining the next room already.
void RTCNotifyImpl::HandleRtcNotifyJoinRoomSuccess(const std::string& roomId, const std::string& /*userId*/,
                                                   const tagQvoMediaSiteInfo& site) {
    // A late success for a room that was already left must stop here, or it would be noted as the
    // joining of the next room.
    if (RTCAdaptor::HasLeftRoom(roomId)) return;
    RTCAdaptor::Exit().NoteJoined();
    if (RTCConferenceImpl* conf = CurrentConf()) conf->HandleRtcNotifyJoinRoomSuccess(site);
}

// The event names no room, so CurrentConf() alone decides whether it is passed on.
void RTCNotifyImpl::HandleRtcNotifyJoinRoomFailure(uint32_t error, const std::string& reason) {
    if (RTCConferenceImpl* conf = CurrentConf()) conf->HandleRtcNotifyJoinRoomFailure(error, reason);
}

void RTCNotifyImpl::HandleRtcNotifyLeaveRoom(SRTCLeaveReason reason, const SRTCStatsInfo& /*stats*/) {
    // Noted before the conference is looked up, so that leaving is recorded even if the conference
    // has gone in the meantime.
    RTCAdaptor::Exit().NoteLeft();
    if (RTCConferenceImpl* conf = CurrentConf()) conf->HandleRtcNotifyLeaveRoom(reason);
}

void RTCNotifyImpl::HandleRtcNotifyConnectStateChange(SRTCConnStateTypes state, SRTCConnChangeReason reason,
                                                      const std::string& extra) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyConnectStateChange, state, reason, extra);
}

// ---- Streams and measurements ----

void RTCNotifyImpl::HandleRtcNotifyVideoStats(std::span<const SRTCLocalVideoStats> local,
                                              std::span<const SRTCRemoteVideoStats> remote) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyVideoStats, local, remote);
}

void RTCNotifyImpl::HandleRtcNotifyAudioStats(std::span<const SRTCLocalAudioStats> local,
                                              std::span<const SRTCRemoteAudioStats> remote) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyAudioStats, local, remote);
}

// The volumes of the single users are passed on; the total is dropped.
void RTCNotifyImpl::HandleRtcNotifyUserVolumeStats(std::span<const SRTCVolumeInfo> volumes,
                                                   uint32_t /*totalVolume*/) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyUserVolumeStats, volumes);
}

void RTCNotifyImpl::HandleRtcNotifyNetworkQuality(std::span<const SRTCQualityInfo> up,
                                                  std::span<const SRTCQualityInfo> down) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyNetworkQuality, up, down);
}

void RTCNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t count) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyMediaStreamRecvPktNotify, count);
}

void RTCNotifyImpl::HandleRtcNotifyStreamArrived(const std::string& userId) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyStreamArrived, userId);
}

void RTCNotifyImpl::HandleRtcNotifyActiveSpeaker(const std::string& userId) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyActiveSpeaker, userId);
}

// ---- Sound and devices ----

void RTCNotifyImpl::HandleRtcNotifyHowlingUpDetected(uint32_t /*result*/) {
    // Both howling events share one handler of the media manager: 1 stands for up and 0 for down.
    // The engine's result is not passed on.
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyHowlingDetected, 1);
}

void RTCNotifyImpl::HandleRtcNotifyHowlingDownDetected(uint32_t /*result*/) {
    ToMediaManager(&RTCConfMediaManager::HandleRtcNotifyHowlingDetected, 0);
}

void RTCNotifyImpl::HandleRtcNotifyVoiceDetect() {
    // Does not ask CurrentConf(), so the UI hears of it without a joined room too.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_VOICE_DETECT_NOTIFY);
}

void RTCNotifyImpl::HandleRtcNotifyMicInputLevelChanged(uint32_t level) {
    ::NotifyMicInputLevelChange(level);
}

void RTCNotifyImpl::HandleRtcNotifySpkOutputLevelChanged(uint32_t level) {
    ::NotifySpkOutputLevelChange(level);
}

void RTCNotifyImpl::HandleRtcNotifyCameraStatus(uint32_t errorCode, uint32_t isPreview) {
    // POLICY_RTC tells the device manager which engine the status comes from.
    DeviceManager::GetInstance().OnRecvNmxCameraStatus(DeviceManager::POLICY_RTC, errorCode, isPreview, "");
}
