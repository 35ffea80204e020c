/*
 * Answers calls to a conference when there is none. MakeConference yields a null pointer, the
 * requests and watch calls return SDKERR_CONF_NOT_EXIST, and the events of the two media engines
 * end where they arrive. Apart from the two constructors, nothing here reads its arguments or
 * writes state, so the order of calls does not matter and a repeated call gives the same answer.
 * Callers have to check the pointer and the error codes, because no later notification comes from
 * here.
 */
#include "confctrl/AudioConfPolicy.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfNotifyRegulator.h"
#include "confctrl/IConference.h"
#include "confctrl/NMXNotifyImpl.h"
#include "confctrl/RTCNotifyImpl.h"
#include "qvo/sdk/quality_records.h"
#include "util/Pending.h"

// Without a conference nothing can be asked of it, and no event concerns it.

// clang-format off
QVO_PENDING std::unique_ptr<IConference> MakeConference(bool, uint32_t) { return nullptr; }
// Stores the reference without using the conference, which must outlive the manager. m_messages
// gets *this while the manager is still being built, so its constructor must not call back into
// members that are set up later.
QVO_PENDING ConfCtrlManager::ConfCtrlManager(IConference& conf) : m_conf(conf), m_messages(*this, {}) {}
// The task has a name but an empty callback, so running it sends nothing, just as SendDeferred
// does.
QVO_PENDING ConfNotifyRegulator::ConfNotifyRegulator() : m_task("ConfNotifyRegulator", [] {}) {}
// The list comes by a reference that could be written to, but it is left as it was, so a caller
// finds no result in it.
QVO_PENDING tagSDKERR AudioConfPolicy::GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>&) { return SDKERR_CONF_NOT_EXIST; }
// Gives the same code as GeneralWatch, so a caller that sets both kinds of watch can treat the two
// answers alike, in either order.
QVO_PENDING tagSDKERR AudioConfPolicy::GeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>&) { return SDKERR_CONF_NOT_EXIST; }
// False for every pair of arguments, so a caller that asks here first is not told to hold anything
// back. That fits SendDeferred, which has nothing to send later.
QVO_PENDING bool ConfNotifyRegulator::IsNeedRegulate(uint32_t, uint64_t) { return false; }
// The time is dropped: after SetLastNotifyTime(3, 1000), GetLastNotifyTime(3) still gives 0.
QVO_PENDING void ConfNotifyRegulator::SetLastNotifyTime(uint32_t, uint64_t) {}
// The empty braces give 0. A caller that subtracts it from the present time gets the whole present
// time and not a measured gap.
QVO_PENDING uint64_t ConfNotifyRegulator::GetLastNotifyTime(uint32_t) const { return {}; }
// The answer does not depend on the task or on SendDeferred, so it cannot be used to find out
// whether either has run.
QVO_PENDING bool ConfNotifyRegulator::GetTaskFlag(uint32_t) const { return false; }
QVO_PENDING void ConfNotifyRegulator::SendDeferred() {}
// The pattern for the requests below: the error comes back at once, before any check of the
// arguments. A wrong argument gives the same code as a right one, so the code says nothing about
// the values passed.
QVO_PENDING tagSDKERR ConfCtrlManager::MuteAttendee(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::MuteConf(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::UnmuteConf() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::EnableAttendeeUnmute(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetMusicMode(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// Unlike its neighbours it returns nothing, so a caller cannot tell from the call that the setting
// had no effect.
QVO_PENDING void ConfCtrlManager::SetAllowAttendeeOpenCamera(uint32_t) {}
// An empty name gives the same error as a filled one, because the text is not looked at. No copy
// is made, so the string need only live through the call.
QVO_PENDING tagSDKERR ConfCtrlManager::AttendeeRename(const std::string&, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::ChairManRename(uint32_t, const std::string&, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AllowAttendeeRename(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AttendeeHandsupSelf(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AttendeeHandsup(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// The record is neither read nor kept, so no choice of prompts is remembered for a later
// conference.
QVO_PENDING tagSDKERR ConfCtrlManager::DisableVoicePrompts(const tagQvoVoicePrompts&) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::HangupAttendee(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::CallAttendee(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::BroadcastAttendee(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// A cancel is refused like the broadcast itself; it does not succeed on the ground that nothing is
// being broadcast. Code that undoes a broadcast therefore sees this error too.
QVO_PENDING tagSDKERR ConfCtrlManager::CancelBroadcastAttendee(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::BroadcastAuxPic(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::CancelBroadcastAuxPic(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AllowAudienceSpeak(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AllowAudienceJoin(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetAudienceVideoLayout(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::OpenWaitingRoom(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// With this and MoveToWaitingRoom both refused, nobody changes place, and a caller has no member
// list to correct afterwards.
QVO_PENDING tagSDKERR ConfCtrlManager::AllowWaitingAttendeeEnter(uint32_t, uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::MoveToWaitingRoom(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetCallInRestriction(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// The secret is taken by reference and left untouched: it is not copied, compared or logged here.
// A wrong one and a right one get the same answer, so the error must not be read as a rejected
// secret.
QVO_PENDING tagSDKERR ConfCtrlManager::RequestChairmanRight(const SecretText&) { return SDKERR_CONF_NOT_EXIST; }
// Reports an error rather than success with nothing to do. The same holds for
// RetrieveChairmanRight, so neither call confirms who has the right.
QVO_PENDING tagSDKERR ConfCtrlManager::ReleaseChairmanRight() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::RetrieveChairmanRight() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::TransferChairmanRight(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetCoHostRight(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SwitchRoleByChairman(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::InviteShare(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AnswerShare(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::ModifyInterruptSharePermission(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::RequestAnnotation(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SwitchProjectionToConf() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::StartArAssist(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// From here to AnswerHelp the records come as pointers, except in ControlBreakoutConf. They are
// not dereferenced, so null gives the same error as a filled record. Code that starts to read them
// needs its own null check, because callers get no hint about null from the error.
QVO_PENDING tagSDKERR ConfCtrlManager::CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting*) { return SDKERR_CONF_NOT_EXIST; }
// The type is not switched on, so a value outside the enumeration is refused in the same way as a
// known one.
QVO_PENDING tagSDKERR ConfCtrlManager::ControlBreakoutConf(QVOSDK::ControlBreakoutType) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::MoveAttendeeBeforeBreakoutConf(const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList*) { return SDKERR_CONF_NOT_EXIST; }
// This move and the one before a breakout take different record types, so the compiler keeps them
// apart although the answer is the same.
QVO_PENDING tagSDKERR ConfCtrlManager::MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AskHelp(const QVOSDK::tagAskHelpParam*) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::AnswerHelp(const QVOSDK::tagAnswerHelpParam*) { return SDKERR_CONF_NOT_EXIST; }
// The record is not kept, so the caller may release it straight after the call.
QVO_PENDING tagSDKERR ConfCtrlManager::PreLeaveConf(const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM&) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::OperateCloudRecord(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::OperateCloudLive(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::StartAiConfRecord() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::SetAiConfRecord() { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::GrantAttendeeRecord(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::UnGrantAttendeeRecord(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// The numbers are dropped, so a later reader of the recording state finds no trace of them. All
// four have the same type, so the compiler does not notice if a caller swaps them.
QVO_PENDING void ConfCtrlManager::UpdateRecordInfo(uint32_t, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void ConfCtrlManager::UpdateLiveInfo(uint32_t, uint32_t) {}
QVO_PENDING tagSDKERR ConfCtrlManager::SetChatPermission(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::OpenSubtitle(uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// No subscription is noted, so there is nothing to cancel later.
QVO_PENDING tagSDKERR ConfCtrlManager::SubscribeConfNotifys(uint32_t, uint32_t) { return SDKERR_CONF_NOT_EXIST; }
// The parameter is const and the return value is only a code, so a caller must not expect the
// result of the query from this call.
QVO_PENDING tagSDKERR ConfCtrlManager::QueryRegionControl(const tagQvoQueryRegionControlParam&) { return SDKERR_CONF_NOT_EXIST; }
QVO_PENDING tagSDKERR ConfCtrlManager::QueryRegionControlEx(const tagQvoQueryRegionControlExParam&) { return SDKERR_CONF_NOT_EXIST; }
// Does nothing and may be called more than once. The manager holds the conference only by
// reference, so whoever owns it still has to destroy it.
QVO_PENDING void ConfCtrlManager::DealEndConf() {}
// The events of the nmx engine begin here. The arguments are dropped, so IsMainRoom stays false
// for a room even after this success.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyJoinRoomSuccess(const std::string&, sorvik::nmx::SRTCRoleType, const std::string&, const tagQvoMrcNegoInfo&, const tagQvoMediaSiteInfo&, const tagQvoAuxDataJoinInfo&, sorvik::nmx::SRTCCloudVirtualBackgroundType, const tagQvoMediaCapControlResult&) {}
// No retry starts and nothing is passed on, so whoever asked for the room does not learn of the
// failure from here.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyJoinRoomFailure(const std::string&, uint32_t, const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleMrcDetectJoinRoomFailed(const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyLeaveRoom(const std::string&, sorvik::nmx::SRTCLeaveReason, const sorvik::nmx::SRTCStatsInfo&) {}
// The state is not handed to StreamWatch::HandleConnectState, so a lost connection starts no
// rejoin from here.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyConnectStateChange(const std::string&, sorvik::nmx::SRTCConnStateTypes, sorvik::nmx::SRTCConnChangeReason, const std::string&) {}
// The one event handler here that returns a number: 1, whatever the arguments. Changing it changes
// what the caller gets back, which an edit to the void handlers cannot do.
QVO_PENDING uint32_t NMXNotifyImpl::HandleReportJoinLanChannelNotify(const std::string&, const std::string&, uint32_t) { return 1; }
// Spans are views of memory that the caller provides, and nothing is copied from them. Code that
// wants to keep statistics must copy them before it returns.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyVideoStats(const std::string&, std::span<const sorvik::nmx::SRTCLocalVideoStats>, std::span<const sorvik::nmx::SRTCRemoteVideoStats>) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAudioStats(const std::string&, std::span<const sorvik::nmx::SRTCLocalAudioStats>, std::span<const sorvik::nmx::SRTCRemoteAudioStats>) {}
// The volumes do not reach SpeakerWatch::HandleVolumes, so these events never bring on a ranking,
// and the main speakers stay as they were.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyUserVolumeStats(const std::string&, std::span<const sorvik::nmx::SRTCVolumeInfo>, uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyNetworkQuality(std::span<const sorvik::nmx::SRTCQualityInfo>, std::span<const sorvik::nmx::SRTCQualityInfo>) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyMediaNetworkInfo(const std::string&, const sorvik::nmx::MediaNetworkInfo&) {}
// StreamWatch::HandlePacketCount adds silence only when it is called with a count. As this number
// is not passed on, the event neither reports silence nor ends it.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify(const std::string&, uint64_t) {}
QVO_PENDING void NMXNotifyImpl::HandlePacketParseErrorNotify(uint32_t) {}
// The id is not put into m_pendingStreams either, so ReplayArrivedStreams has nothing to try again
// for it.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyStreamArrived(const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyActiveSpeaker(const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyMrcDeviceStatus(const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyMrcNetStatus(const std::string&) {}
// Neither howling event reaches StreamWatch::HandleHowling, so no notification and no telemetry
// event come of them.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyHowlingUpDetected(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyHowlingDownDetected(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyEchoDetection(const sorvik::nmx::SRTCAudioEchoDetectInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyVoiceDetect() {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyBGMDetectResult() {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAudioStartPlayResult(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleStopAudioFileNotify(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcAudioInterruptNotify(const sorvik::nmx::tagAudioInterruptSTRU&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyLocalAudioSysApiErr(const sorvik::nmx::SRTCAudioDeviceErrInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandlePnrDamageVqmNotify(const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleVoicePnrDetectNotify(const sorvik::nmx::tagSRTCPnrDamageInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleVoiceprintRecordResultNotify(const sorvik::nmx::SRTCVoiceprintRecordResult&) {}
QVO_PENDING void NMXNotifyImpl::HandleDeviceVolumeChanged(sorvik::nmx::SRTCDeviceType, uint32_t, uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleAppVolumeChanged(sorvik::nmx::SRTCDeviceType, uint32_t, uint32_t) {}
// The level does not go through SoundLevel::Change, so the event leaves the last known level alone
// and sends nothing to the interface.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyMicInputLevelChanged(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifySpkOutputLevelChanged(uint32_t) {}
// The camera status comes in two forms: this one with plain numbers, the next with the engine's
// enumerations. Code that acts on both must allow for one change arriving twice.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyCameraStatus(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyCameraStatusEx(sorvik::nmx::SRTCLocalVideoStreamState, sorvik::nmx::SRTCLocalVideoStreamStateReason, const std::string&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyFirstLocalVideoFrame() {}
// The spelling must match the declaration in the class; changed here alone, it no longer compiles.
QVO_PENDING void NMXNotifyImpl::HanldeFirstVideoFrameNotify(bool) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifySuperResolutionStateChanged(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyBackgroundProcessResult(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyBackgroundProcessAbility(uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleCloudVirtualBackgroundErrorNotify(const QVOSDK::tagMediaCapControlResult&) {}
QVO_PENDING void NMXNotifyImpl::HandleCloudAINoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult&) {}
QVO_PENDING void NMXNotifyImpl::HandleCloudPNRNoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult&) {}
// This takes the engine's whole record, while HandleRtcNotifyAuxResult takes the status and a
// plain number, so neither can stand in for the other.
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAuxNotify(sorvik::nmx::tagSRTCAuxStatus, const sorvik::nmx::tagSRTCAuxInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAuxResult(sorvik::nmx::tagSRTCAuxStatus, uint32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAnnoNotify(const sorvik::nmx::tagSRTCAnnoInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyAnnoResult(sorvik::nmx::tagSRTCAnnoStatus, const sorvik::nmx::tagSRTCAnnoInfoItem&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyWbNotify(sorvik::nmx::tagSRTCWbStatus, const sorvik::nmx::tagSRTCWbInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyRcActionNotify(sorvik::nmx::tagSRTCRcAction, const sorvik::nmx::tagSRTCRcInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyRcActionResult(sorvik::nmx::tagSRTCRcAction, const sorvik::nmx::tagSRTCRcInfo&) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyRecvAudioShare(bool, int32_t) {}
QVO_PENDING void NMXNotifyImpl::HandleRtcNotifyRecvShareSound(const std::string&, bool) {}
// False for every id, even an empty one. A caller that works only for the main room skips that
// work, and one that tests for other rooms goes ahead.
QVO_PENDING bool NMXNotifyImpl::IsMainRoom(const std::string&) { return false; }
QVO_PENDING void NMXNotifyImpl::HandleJoinSubRoomSuccess(const std::string&, sorvik::nmx::SRTCRoleType) {}
QVO_PENDING void NMXNotifyImpl::HandleJoinSubRoomFailure(const std::string&, uint32_t) {}
// The events of the rtc engine begin here. Types from sorvik::rtc are distinct from those of the
// same name in sorvik::nmx, so code cannot move between the two classes without changing them.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyJoinRoomSuccess(const std::string&, const std::string&, const tagQvoMediaSiteInfo&) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyJoinRoomFailure(uint32_t, const std::string&) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyLeaveRoom(sorvik::rtc::SRTCLeaveReason, const sorvik::rtc::SRTCStatsInfo&) {}
// Has one text fewer than the nmx form, so code that serves both engines cannot count on it.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyConnectStateChange(sorvik::rtc::SRTCConnStateTypes, sorvik::rtc::SRTCConnChangeReason, const std::string&) {}
// The measurement does not reach StreamWatch::HandleVideoStats, so arrivedStreams neither gains
// nor loses a userId by it.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyVideoStats(std::span<const sorvik::rtc::SRTCLocalVideoStats>, std::span<const sorvik::rtc::SRTCRemoteVideoStats>) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyAudioStats(std::span<const sorvik::rtc::SRTCLocalAudioStats>, std::span<const sorvik::rtc::SRTCRemoteAudioStats>) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyUserVolumeStats(std::span<const sorvik::rtc::SRTCVolumeInfo>, uint32_t) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyNetworkQuality(std::span<const sorvik::rtc::SRTCQualityInfo>, std::span<const sorvik::rtc::SRTCQualityInfo>) {}
// The number does not replace g_totalPacketCount, so the next count that StreamWatch gets is still
// compared with the last one it was given.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyStreamArrived(const std::string&) {}
// The id does not become m_pendingActiveSpeaker, so it cannot displace one that already waits
// there.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyActiveSpeaker(const std::string&) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyHowlingUpDetected(uint32_t) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyHowlingDownDetected(uint32_t) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyVoiceDetect() {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyMicInputLevelChanged(uint32_t) {}
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifySpkOutputLevelChanged(uint32_t) {}
// Takes two numbers where the nmx form also takes a text. Nothing is kept, so a later event cannot
// be compared with this one.
QVO_PENDING void RTCNotifyImpl::HandleRtcNotifyCameraStatus(uint32_t, uint32_t) {}
