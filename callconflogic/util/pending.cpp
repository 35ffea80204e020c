#include <json/value.h>

#include "nmxadaptor/MediaRecords.h"
#include "oko_confctrl/request_records.h"
#include "qvo/capi/attendee_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/quality_records.h"
#include "util/Pending.h"
#include "util/UtContext.h"
#include "util/UtEventNotify.h"

// Events that nobody reports yet, and what other components do not tell yet.

namespace {
constexpr int kNotBuilt = SDKERR_FAILED;
}

// clang-format off
QVO_PENDING UtContext::Account UtContext::Login() { return {}; }
QVO_PENDING UtContext::Share UtContext::Sharing() { return {}; }
QVO_PENDING UtContext::Network UtContext::MediaNetwork() { return {}; }

QVO_PENDING void UtEventNotify::KeepRequest(std::span<const tagQvoAttendeeInfo>) {}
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
