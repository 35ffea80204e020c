#include <json/value.h>

#include "nmxadaptor/MediaRecords.h"
#include "qvo/capi/attendee_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/quality_records.h"
#include "oko_confctrl/request_records.h"
#include "util/Pending.h"
#include "util/UtContext.h"
#include "util/UtEventNotify.h"

// Events that nobody reports yet, and what other components do not tell yet.

namespace {
constexpr int kNotBuilt = SDKERR_FAILED;
}

// clang-format off
QVO_PENDING std::optional<UtContext::Conf> UtContext::CurrentConf() { return {}; }
QVO_PENDING std::string UtContext::MainConfId() { return {}; }
QVO_PENDING UtContext::Account UtContext::Login() { return {}; }
QVO_PENDING UtContext::Devices UtContext::MediaDevices() { return {}; }
QVO_PENDING UtContext::Share UtContext::Sharing() { return {}; }
QVO_PENDING UtContext::Network UtContext::MediaNetwork() { return {}; }

QVO_PENDING void UtEventNotify::KeepRequest(const tagQvoBookConfInfo&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const tagQvoModifyConfInfo&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const tagQvoBookCycleConfParam&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const tagQvoModifyCycleConfParam&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const UtModifySubCycleConf&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const UtCancelCycleConf&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const UtCancelSubCycleConf&) {}
QVO_PENDING void UtEventNotify::KeepRequest(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM&) {}
QVO_PENDING void UtEventNotify::KeepRequest(std::span<const tagQvoAttendeeInfo>) {}
QVO_PENDING int UtEventNotify::AddUtEventGetConfAuthInfo(int32_t, const tagCONFCTRL_S_CONF_AUTHINFO&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinConf(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinConfLocal(UtText, int32_t, const UtPingResult&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinConfByCache(UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventNonceJoinConf(UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventJoinConfRemote(const UtJoinConfRemote&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventJoinConfTimeStatistics(UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventWaitingEnterConfTimeStatistics() { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventSelfInMeetingResult(int32_t, const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT*) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLeaveConf(UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPreLeave(UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventEndConfLocal(int32_t, UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventEndConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRejoinConfByReconnect(UtText, bool, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecallByNetworkChange(UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventRejoinRtcConfFromLiveWebinar(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLiveWebinarAudience(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventBoardInvitedJoinConf(int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventParticipantNameEmptyError(UtText, int32_t, UtText, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventStartOfflineJoin(UtText, int32_t, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOfflineJoinFailed(UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOfflineJoinQueryConfInfo(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWss(const UtOfflineJoinWss&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWssResult(UtText, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventOfflineJoinConfMgrHttpsDetect(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventOfflineJoinSignalProxyDetect(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventOfflineJoinQueryConfToken(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventGuaranteedIpAddresses(UtText, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnonyAuthorizeConf(int32_t, const UtAnonyAuthorizeConf&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnonyGetConfInfo(int32_t, const UtAnonyConfInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnonyGetSlider(UtText, int32_t, int32_t, int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnonyCheckSlider(UtText, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnonySendSms(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPingResult(const tagQvoCreateConfInfo&, const UtPingResult&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSwitchMediaNet(const UtMediaNetSwitch&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAdnResult(const UtAdnResult&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMrcDetectResult(bool, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventApplyRefreshNmxResult(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventGetRtcSignature(UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventNetworProxyError(uint32_t, uint32_t, uint32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventWebsocketError(int32_t, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSwitchGlobalRegion(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventWinClientType(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCreateConf(int32_t, const tagQvoCreateConfInfo&, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCallFailedState(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventBookConf(int32_t, UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventBookCycleConf(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventModifyConf(int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventModifyCycleConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventModifySubCycleConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventCancelCycleConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventCancelSubCycleConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventGetConfInfo(UtText, int32_t, int32_t, int32_t, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventGetConfBigParam(UtText, int32_t, int32_t, UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSubscribeConfNotifys(int32_t, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventConfLock(UtLock, int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventConfPause(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventStartProjectionResult(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventSwitchProjectionToConfResult(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfInviteResult(UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventNmxP2pConf(int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSecondaryDialing(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventUploadPstnMissCallFail(const tagCONFCTRL_S_PSTN_MISS_CALL_INFO&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventQrPair(int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventQrCancelPair(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCreateBreakoutConf(int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventControlBreakoutConf(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAddBreakoutSubconf(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventModifyBreakoutSubconf(UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDeleteBreakoutSubconf(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetBreakoutConfBasicInfo(const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM&, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMoveAttendeeBeforeBreakoutConf(std::span<const tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM>) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMoveAttendeeInBreakoutConf(const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinBreakoutConfById(UtText, bool, bool, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventReturnMainConf(UtText, bool, bool, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventOperateBreakoutConfResult(UtText, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAskHelp(const UtAskHelp&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnswerHelp(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventInitVote(int32_t, const UtVote&, bool, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventGetVoteNonce(int32_t, const UtVote&, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAiInterpret(int32_t, UtText, const Json::Value&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventInterpreterConfirm(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOpenSubtitle(UtText, bool, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOpenSummary(bool, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAuditTask(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCorpTrustActionCount(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetExtendFieldResult(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAddAttendee(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventHangupAttendee(UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAllowUmmute(UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAllowAttendeeRename(int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAllowAttendeeOpenCamera(int32_t, UtText, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAllowWaitingAttendeeEnter(int32_t, UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMoveToWaitingRoom(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRemoveWaitingAttendee(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOpenWaitingRoom(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetCallInRestriction(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfInterruptSharePermission(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventHandUpDown(UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventChairmanRename(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSelfRename(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRetrieveChairman(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRollcallAttendee(UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventBroadcastAttendee(UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventBroadcastAuxPic(UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSwitchRole(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSwitchRoleByChairman(int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventInviteOpenCamera(int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRefuseOpenCamera(int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRefuseOpenMic(int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRequestCommonPermission(int32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnswerCommonPermissionRequest(int32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvCommonPermissionRequest(int32_t, uint32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvAnswerCommonPermissionRequest(int32_t, uint32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCommonPermissionGrantAttendee(int32_t, uint32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetCommonPermissionMode(int32_t, uint32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRequestLocalRecordPermission(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRequestStartCloudRecord(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnswerLocalRecordPermissionRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAnswerStartCloudRecordRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvLocalRecordPermissionRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvStartCloudRecordRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvAnswerLocalRecordPermissionRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvAnswerStartCloudRecordRequest(int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecordRequestInteract(int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecordGrantAttendee(int32_t, UtText, int32_t, UtText, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetRecordMode(int32_t, UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCloudRecord(int32_t, UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCloudLive(int32_t, UtText, int32_t, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMuteAttendee(UtText, int32_t, const UtMute&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventMuteAttendee(int32_t, const UtMute&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMuteSelf(int32_t, const UtMute&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMuteConf(UtMuteTarget, UtText, int32_t, int32_t, UtText, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventAllowAudienceJoin(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventAllowAudienceSpeak(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventSetAudienceVideoLayout(int32_t, UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfBroadcastMultiPic(UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventServerMultipicState(uint32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfModeTypeChange(UtText, int32_t, int32_t, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventImTypeChange(int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetCustomInfo(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetForbiddenScreenShots(int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetWaterMark(int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetDevicePermission(UtText, UtText, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetLanguageChannel(int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventForbiddenMobileViewShare(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOpenCamera(int32_t, int32_t, const DeviceBaseInfo&, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOpenSpeaker(int32_t, int32_t, const DeviceBaseInfo&, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCameraDeviceChange(int32_t, int32_t, UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCameraStart(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMediaSetDeviceFailed(int32_t, uint32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventEnableLocalAudio(int32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSysAudioDeviceState(UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDeviceExtensionInfo(UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMirrorOrRotationParam(UtText, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDisplayInfo(const tagQvoDisplayInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventFoldState(int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPreviewParam(UtText, UtText, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventVideoBigwinFirstFrame(UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMediaSetSuperResolution(uint32_t, uint32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetSuperResolutionModelPath(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPluginInfo(UtText, int32_t, const UtPluginInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPluginInfoUsingTime() { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCloudVrbkTypeResult(int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventMediaCapControlResult(const tagQvoMediaCapControlResult&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfigVqeParam(UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventOriginalVoiceParam(UtText, bool, bool, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAudioSampleRate(int32_t, int32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventReInitJb(uint32_t, int32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventCpuAutoControlResult(int32_t, uint16_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventEchoNotifyUi(UtText, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetAutoMute(int32_t, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAudioRecordStatus(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventIvrPlay(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventStartRingPlayNoFile(UtText) { return kNotBuilt; }
QVO_PENDING void UtEventNotify::SetPerformanceIndicatorInfo(const tagGlobalPerformanceIndicatorInfo&) {}
QVO_PENDING int UtEventNotify::AddUtEventPerformanceIndicator(const sorvik::nmx::tagGlobalSysInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventNmxNoStream(uint32_t, std::span<const UtProbedAddress>, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfNoStreamNew(const UtNoStreamDetail&, std::span<const std::string>) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPingStatistics(UtText, const UtPingStatistics&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventConfHowl(UtText, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalNetworkSignalLevel(int32_t, const UtMediaStats&, const UtMediaStats&, const UtMediaStats&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventReportPoorNetwordQuality(UtText, const CmsQualityReport&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAppBroadcastPoorNetwork(UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAudioQuality(UtText, int32_t, int32_t, const UtStreamStats*, const UtStreamStats*) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventAdjustAppMaxRecvBw(UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventTmmbrInfoTrack(const UtTmmbrInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSendKeyFrameRequst(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvKeyFrame(UtText, uint32_t, UtText, bool, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::FinishUtEventRecvKeyFrame(UtText, uint32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventWatchAux(UtText, std::span<const SvcBindDecoderInfo>) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventWatchAttendee(UtText, std::span<const QVOSDK::tagGeneralWatchItemParam>, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDataShare(const UtDataShare&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDataconfShareInitFail(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDataconfStartShareFail(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventDataShareReconnect(UtText, bool, uint32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventIsShareAudio(bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinDataConf(const UtJoinDataConf&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinDataConfCtrlConnectStatus(const UtDataConfConnection&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventJoinDataConfMspConnected(UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventStartRecvAuxDataShare(UtText, const UtReceivedShare&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventStartRecvAuxWbShare(const UtReceivedShare&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventStopRecvDataShare(UtText, const UtReceivedShare&, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRecvShareTimeout(UtText, bool, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRemoteControl(int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventRequestAnnotation(UtText, int32_t, int32_t, UtText, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSetAnnotationPermission(const UtAnnotationPermission&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventShareCaptureFallback() { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSharemodeChange(UtText, UtText, int32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventPrepareDataShare(const tagQvoPrepareDataShareInfo&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecord(const UtLocalRecord&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecordFileControl(UtText, int32_t, int32_t, UtText, bool) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecordFirstAudioFrameHandleTime(int32_t, bool, UtText, int32_t, int32_t, UtText) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecordLayoutInfo(const std::string&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecordLayoutMode(uint32_t) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventFfmpegInitTime(const UtFfmpegInitTime&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventLocalRecordTransCode(const UtLocalRecordTransCode&) { return kNotBuilt; }
QVO_PENDING int UtEventNotify::AddUtEventSpecialCharstrInMakedirFail(UtText) { return kNotBuilt; }
