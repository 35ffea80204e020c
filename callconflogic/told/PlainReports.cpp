#include "told/PlainReports.h"

#include "told/UIDispatcher.h"
#include "util/Log.h"

using namespace QVOSDK;

namespace {

using Result = IQvoConfCtrlResultCallback;
using Notice = IQvoConfCtrlNotifyCallback;
using State = IQvoConfStateNotifyCallback;
using Device = IQvoConfDeviceNotifyCallback;
using PrivateResult = IQvoPrivateConfCtrlResultCallback;
using PrivateNotice = IQvoPrivateConfCtrlNotifyCallback;
using Share = IQvoPrivateConfShareNotifyCallback;
using ArAssist = IQvoPrivateConfArAssistResultCallback;

void LogResult(int result, std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "result = " << result;
}

/// A record that is not there is neither logged nor told.
void TellCloudResult(void (Device::*method)(const tagMediaCapControlResult*),
                     const tagMediaCapControlResult* result,
                     std::source_location where = std::source_location::current()) {
    if (!result) return;
    LOG_AT(where, Info) << "operate:" << result->operate << ", errorCode:" << result->errorCode;
    Tell(method, result);
}

}  // namespace

// ---- How requests of conference control went ----

void PlainReports::OnAllowAttendeeOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&Result::OnAllowAttendeeOpenCameraResult, result, message);
}

void PlainReports::OnBroadcastAuxPicResult(tagSDKERR result, const char* message, uint32_t isBroadcasting) {
    Tell(&Result::OnBroadcastAuxPicResult, result, message, isBroadcasting);
}

void PlainReports::OnCallSecondaryDialingResult(int result) {
    TellResult(&Result::OnCallSecondaryDialingResult, result, "");
}

void PlainReports::OnGrantAttendeePermissionResult(int result, const char* message) {
    TellResult(&Result::OnGrantAttendeePermissionResult, result, message);
}

void PlainReports::OnInviteOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&Result::OnInviteOpenCameraResult, result, message);
}

void PlainReports::OnRefuseOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&Result::OnRefuseOpenCameraResult, result, message);
}

void PlainReports::OnRefuseOpenMicResult(int result, const char* message) {
    LogResult(result);
    TellResult(&Result::OnRefuseOpenMicResult, result, message);
}

void PlainReports::OnSetCameraPermissionResult(int result, const char* message, uint32_t permission) {
    LogResult(result);
    TellResult(&Result::OnSetCameraPermissionResult, result, message, permission);
}

void PlainReports::OnSetAutoMuteResult(int result) {
    TellResult(&Result::OnSetAutoMuteResult, result, "");
}

void PlainReports::OnSetConfPermissionModeResult(int result, const char* message) {
    TellResult(&Result::OnSetConfPermissionModeResult, result, message);
}

void PlainReports::OnSetConfRecordPictureLayoutConfigResult(int result) {
    TellResult(&Result::OnSetConfRecordPictureLayoutConfigResult, result, "");
}

void PlainReports::OnSetCustomInfoResult(int result) {
    TellResult(&Result::OnSetCustomInfoResult, result, "");
}

void PlainReports::OnSetDataGuardAudioEnableResult(int result, uint32_t enable) {
    TellResult(&Result::OnSetDataGuardAudioEnableResult, result, "", enable);
}

void PlainReports::OnSetDataGuardVideoEnableResult(int result, uint32_t enable) {
    TellResult(&Result::OnSetDataGuardVideoEnableResult, result, "", enable);
}

void PlainReports::OnSetForbiddenScreenShotsEnableResult(int result) {
    TellResult(&Result::OnSetForbiddenScreenShotsEnableResult, result, "");
}

void PlainReports::OnSetWaterMarkEnableResult(int result) {
    TellResult(&Result::OnSetWaterMarkEnableResult, result, "");
}

void PlainReports::OnSubscribeConfNotifysResult(int result, const char* message) {
    TellResult(&Result::OnSubscribeConfNotifysResult, result, message);
}

void PlainReports::OnSwitchProjectionToConfResult(int result, const char* message) {
    TellResult(&Result::OnSwitchProjectionToConfResult, result, message);
}

void PlainReports::OnRequestPermissionResult(tagPermissionPoint point, int result) {
    TellResult(&Result::OnRequestPermissionResult, result, "", point);
}

void PlainReports::OnAnswerPermissionResult(tagPermissionPoint point, int result) {
    TellResult(&Result::OnAnswerPermissionRequestResult, result, "", point);
}

void PlainReports::OnSetAnnotationPermissionResult(int result, const char* message, uint32_t permission) {
    LogResult(result);
    TellResult(&PrivateResult::OnSetAnnotationPermissionResult, result, message, permission);
}

void PlainReports::OnSetExtendConfDurationResult(int result, const char* message) {
    LogResult(result);
    TellResult(&PrivateResult::OnSetExtendConfDurationResult, result, message);
}

void PlainReports::OnSetMultiShareTypeResult(int result, const char* message) {
    TellResult(&PrivateResult::OnSetMultiShareTypeResult, result, message);
}

void PlainReports::OnStartArAssistResult(int result, const char* message) {
    LogResult(result);
    TellResult(&ArAssist::OnStartArAssistResult, result, message);
}

// ---- Breakout conferences ----

void PlainReports::OnCreateBreakoutConfResult(int result, const char* message) {
    TellResult(&Result::OnCreateBreakoutConfResult, result, message);
}

void PlainReports::OnSetBreakoutConfBasicSettingResult(int result, const char* message) {
    TellResult(&Result::OnSetBreakoutConfBasicSettingResult, result, message);
}

void PlainReports::OnControlBreakoutConfResult(int result, const char* message, ControlBreakoutType type) {
    TellResult(&Result::OnControlBreakoutConfResult, result, message, type);
}

void PlainReports::OnAddBreakoutSubConfResult(int result, const char* message) {
    TellResult(&Result::OnAddBreakoutSubConfResult, result, message);
}

void PlainReports::OnModifyBreakoutSubConfResult(int result, const char* message) {
    TellResult(&Result::OnModifyBreakoutSubConfResult, result, message);
}

void PlainReports::OnDeleteBreakoutSubConfResult(int result, const char* message) {
    TellResult(&Result::OnDeleteBreakoutSubConfResult, result, message);
}

void PlainReports::OnMoveAttendeeBeforeBreakoutConfResult(int result, const char* message) {
    TellResult(&Result::OnMoveAttendeeBeforeBreakoutConfResult, result, message);
}

void PlainReports::OnMoveAttendeeResult(int result, const char* message,
                                        const tagMoveBreakoutConfAttendeeResult* info) {
    TellResult(&Result::OnMoveAttendeeInBreakoutConfResult, result, message, info);
}

void PlainReports::OnAskHelpResult(int result, const char* message, const tagAskHelpResult* info) {
    TellResult(&Result::OnAskHelpResult, result, message, info);
}

void PlainReports::OnAnswerHelpResult(int result, const char* message, const tagAnswerHelpResult* info) {
    TellResult(&Result::OnAnswerHelpResult, result, message, info);
}

void PlainReports::OnBreakoutConfSettingChanged(Shared<tagBreakoutConfSetting> setting) {
    Tell(&Notice::OnBreakoutConfSettingNotify, setting);
}

void PlainReports::OnAllBreakoutConfAttendeeNotify(Shared<tagBreakoutConfAttendeesList> list) {
    Tell(&Notice::OnAttendeeListSupportBreakoutConfNotify, list);
}

void PlainReports::OnAttendeesListBeforeBreakoutConfNotify(Shared<tagBreakoutConfAttendeesList> list) {
    Tell(&Notice::OnAttendeesListBeforeBreakoutConfNotify, list);
}

void PlainReports::OnOnlineAttendeeListInBreakoutConfNotify(Shared<tagBreakoutConfAttendeesList> list) {
    Tell(&Notice::OnOnlineAttendeeListInBreakoutConfNotify, list);
}

void PlainReports::OnMoveAttendeeNotify(const tagMoveBreakoutConfAttendeeInfo* info) {
    Tell(&Notice::OnMoveAttendeeInBreakoutConfNotify, info);
}

void PlainReports::OnAskHelpNotify(const tagAskHelpParam* param) {
    Tell(&Notice::OnAskHelpNotify, param);
}

void PlainReports::OnAnswerHelpNotify(const tagAnswerHelpParam* param) {
    Tell(&Notice::OnAnswerHelpNotify, param);
}

void PlainReports::OnStopBreakoutConfNotify() {
    Tell(&Notice::OnStopBreakoutConfNotify);
}

void PlainReports::OnEndBreakoutConfNotify() {
    LOG(Info) << "OnEndBreakoutConfNotify in";
    Tell(&PrivateNotice::OnEndBreakoutConfNotify);
}

// ---- Requests of others, and their answers ----

void PlainReports::OnPermissionRequestNotify(const tagPermissionRequestParam* param) {
    Tell(&Notice::OnPermissionRequestNotify, param);
}

void PlainReports::OnAnswerPermissionNotify(const tagPermissionAnswerParam* param) {
    Tell(&Notice::OnAnswerForbiddenRequestNotify, param);
}

void PlainReports::OnLocalRecordPermissionRequest(const tagRecordRequestParam* param) {
    Tell(&Notice::OnLocalRecordPermissionRequestNotify, param);
}

void PlainReports::OnAnswerLocalRecordPermissionNotify(const tagAnswerParam* param) {
    Tell(&Notice::OnAnswerLocalRecordPermissionRequestNotify, param);
}

void PlainReports::OnStartCloudRecordRequestNotify(const tagRecordRequestParam* param) {
    Tell(&Notice::OnStartCloudRecordRequestNotify, param);
}

void PlainReports::OnAnswerStartCloudRecordNotify(const tagAnswerParam* param) {
    Tell(&Notice::OnAnswerStartCloudRecordRequestNotify, param);
}

void PlainReports::OnInviteOpenMicNotify(uint32_t isOpen, uint32_t openType, uint32_t inviterUserId) {
    LOG(Info) << "isOpen = " << isOpen << " openType = " << openType << " inviterUserId = " << inviterUserId;
    Tell(&State::OnInviteOpenMicNotify, isOpen, openType, inviterUserId);
}

void PlainReports::OnInvitedOpenMicAsChairNotify(uint32_t isOpen, uint32_t inviterUserId) {
    LOG(Info) << "isOpen = " << isOpen << " inviterUserId = " << inviterUserId;
    Tell(&State::OnInvitedOpenMicAsChairNotify, isOpen, inviterUserId);
}

void PlainReports::OnRefuseOpenMicNotify(uint32_t userId) {
    LOG(Info) << "in";
    Tell(&State::OnRefuseOpenMicNotify, userId);
}

void PlainReports::OnRefuseOpenCameraNotify(uint32_t userId) {
    LOG(Info) << "in";
    Tell(&State::OnRefuseOpenCameraNotify, userId);
}

// ---- The assistant ----

void PlainReports::OnInviteIntelligentAssistantResult(int result) {
    TellResult(&Result::OnInviteIntelligentAssistantResult, result, "");
}

void PlainReports::OnOperateIntelligentAssistantResult(int result) {
    TellResult(&Result::OnOperateIntelligentAssistantResult, result, "");
}

void PlainReports::OnRequestInviteIntelligentAssistantResult(int result) {
    TellResult(&Result::OnRequestInviteIntelligentAssistantResult, result, "");
}

void PlainReports::OnSetQuestionAnswerModeResult(int result) {
    TellResult(&Result::OnSetQuestionAnswerModeResult, result, "");
}

void PlainReports::OnInviteIntelligentAssistantNotify(const tagIntelligentAssistantRequestParam* param) {
    Tell(&Notice::OnInviteIntelligentAssistantRequestNotify, param);
}

void PlainReports::OnAnswerInviteIntelligentAssistantNotify(const tagAnswerParam* param) {
    Tell(&Notice::OnAnswerInviteIntelligentAssistantRequestNotify, param);
}

void PlainReports::OnIntelligentAssistantNotify(tagSDKERR error) {
    Tell(&State::OnIntelligentAssistantErrorNotify, error);
}

// ---- Chat and other messages ----

void PlainReports::OnConfIMNotify(Shared<tagLatestChatMessageInfo> messages) {
    Tell(&Notice::OnChatMessageRefreshNotify, messages);
}

void PlainReports::OnQueryChatMessageResult(int result, Shared<tagQueryChatMessageResultInfo> messages) {
    TellResult(&Result::OnQueryChatMessageResult, result, "", messages);
}

void PlainReports::OnSendChatMessageResult(int result, const tagSendChatMessageResultInfo* info) {
    TellResult(&Result::OnSendChatMessageResult, result, "", info);
}

void PlainReports::OnAppNotify(Shared<tagAppNotifyList> list) {
    Tell(&Notice::OnAppNotify, list);
}

void PlainReports::OnVirtualHumanDriveInfoNotify(Shared<tagVirtualHumanDriveInfoNotifyList> list) {
    Tell(&Notice::OnVirtualHumanDriveInfoNotify, list);
}

void PlainReports::OnApplicationNotify(const char* json) {
    LOG(Info) << "in";
    Tell(&PrivateNotice::OnApplicationNotify, json);
}

// ---- The conference ----

void PlainReports::OnConfCtrlFirstEstablishNotify() {
    Tell(&State::OnConfCtrlFirstEstablishNotify);
}

void PlainReports::OnOperateNetworkErrNotify(int result) {
    TellResult(&State::OnOperateNetworkErrNotify, result, "");
}

void PlainReports::OnParticipantReachMaxNumNotify(tagSDKERR code) {
    LOG(Info) << "in " << code;
    Tell(&State::OnParticipantReachMaxNumNotify, code, "");
}

void PlainReports::OnTransferChairManNotify(const tagTransferChairManResultInfo* info) {
    Tell(&State::OnTransferChairManNotify, info);
}

void PlainReports::OnAsyncAddAttendeeResult(Shared<tagAddAttendeeResultList> list) {
    Tell(&Notice::OnAsyncAddAttendeeResult, list);
}

void PlainReports::OnScanJoinConfNotify(const tagScanJoinConfResultParam* param) {
    Tell(&Notice::OnScanJoinConfNotify, param);
}

void PlainReports::OnAllowWaitingAttendeeEnterNotify(int code) {
    LOG(Info) << "in " << code;
    TellResult(&Notice::OnAllowWaitingAttendeeEnterNotify, code, "");
}

void PlainReports::OnLocalRecordingError(tagLocalRecordingErrorType error) {
    LOG(Info) << "OnLocalRecordingError, error:" << error;
    Tell(&Notice::OnLocalRecordingError, error);
}

void PlainReports::OnAppDataMaxRecvBandWidthChange(uint32_t bandWidth) {
    LOG(Info) << "bandwidth: " << bandWidth;
    Tell(&Notice::OnAppDataMaxRecvBandWidthChange, bandWidth);
}

void PlainReports::OnAppDataClearAndSmoothChangeChange(uint32_t mode) {
    LOG(Info) << "isClearAndSmoothMode: " << mode;
    Tell(&Share::OnShareClearAndSmoothModeChangeNotify, mode);
}

// ---- Devices ----

void PlainReports::OnAudioStateNotify(tagAudioState state) {
    Tell(&Device::OnAudioStateChanged, state);
}

void PlainReports::OnAppVolumeChanged(const tagDeviceVolumeInfo* info) {
    Tell(&Device::OnAppVolumeChanged, info);
}

void PlainReports::OnDeviceVolumeChanged(const tagDeviceVolumeInfo* info) {
    Tell(&Device::OnDeviceVolumeChanged, info);
}

void PlainReports::OnSysMicIsMutedNotify(uint32_t isMuted) {
    Tell(&Device::OnSysMicIsMutedNotify, isMuted);
}

void PlainReports::OnSysSpkIsMutedNotify(uint32_t isMuted) {
    Tell(&Device::OnSysSpkIsMutedNotify, isMuted);
}

void PlainReports::OnRestoreMicOpenNotify(tagSDKERR result) {
    Tell(&Device::OnRestoreMicOpenNotify, result);
}

void PlainReports::OnRestoreSpkOpenNotify(tagSDKERR result) {
    Tell(&Device::OnRestoreSpkOpenNotify, result);
}

void PlainReports::OnPoorNetworkQualityNotify(const tagPoorNetWorkQualityInfo* info) {
    Tell(&Device::OnPoorNetworkQualityInfoNotify, info);
}

void PlainReports::OnAudioInterruptNotify(const tagQvoAudioInterruptSTRU* info) {
    if (!info) return;
    LOG(Info) << "sourceType: " << info->sourceType << ", forceType: " << info->forceType
              << ", hintType: " << info->hintType;
    Tell(&Device::OnAudioInterruptNotify, info);
}

void PlainReports::OnCPUAutoControlNotify(uint32_t cpuUsage, tagCPUAutoCtrlResult result) {
    LOG(Info) << "cpuUsage = " << cpuUsage << ", result = " << result;
    Tell(&Device::OnCPUAutoControlNotify, cpuUsage, result);
}

void PlainReports::OnStopPlayAudioFileNotify(int playHandle) {
    LOG(Info) << "OnStopPlayAudioFileNotify called, index = " << playHandle;
    Tell(&Device::OnStopPlayAudioFileNotify, playHandle);
}

void PlainReports::OnPnrDetectSpeechDistortionNotify(const tagPnrDamageInfo* info) {
    LOG(Info) << "pnr detect notify";
    Tell(&Device::OnPnrDetectSpeechDistortionNotify, info);
}

void PlainReports::OnPnrDamageVqmNotify(const std::string& text) {
    Tell(&Device::OnPnrDamageVqmNotify, text);
}

void PlainReports::OnCameraStatusNotify(tagCameraStartErrorType errorType) {
    Tell(&Device::OnCameraStartResult, errorType);
}

void PlainReports::OnCloudAINoiseReductionResultNotify(const tagMediaCapControlResult* result) {
    TellCloudResult(&Device::OnCloudAINoiseReductionNotify, result);
}

void PlainReports::OnCloudPNRNoiseReductionResultNotify(const tagMediaCapControlResult* result) {
    TellCloudResult(&Device::OnCloudPNRNoiseReductionNotify, result);
}

void PlainReports::OnCloudVirtualBackgroundErrorNotify(const tagMediaCapControlResult* result) {
    TellCloudResult(&Device::OnCloudVirtualBackgroundErrorNotify, result);
}
