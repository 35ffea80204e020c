/*
 * Forwards results and notifications to the callback interfaces of the application, with no state
 * kept between calls and no order needed among them. A result that arrives as a plain int goes
 * through TellResult, which takes the code, then a text, then any extra values; the other reports
 * go through Tell, which takes the callback's arguments in their own order. The callback named in
 * the call decides which interface hears of a report, and its name can differ from that of the
 * method. Records that the log has to read are checked for null first.
 */
#include "told/PlainReports.h"

#include "told/UIDispatcher.h"
#include "util/Log.h"

using namespace QVOSDK;

namespace {

// `where` is taken at the call, so the log line stands under the method that received the result.
// The text itself holds only the number.
void LogResult(int result, std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "result = " << result;
}

/// Without a record, nothing is logged or reported.
void TellCloudResult(void (IQvoConfDeviceNotifyCallback::*method)(const tagMediaCapControlResult*),
                     const tagMediaCapControlResult* result,
                     std::source_location where = std::source_location::current()) {
    if (!result) return;
    // The three cloud reports share one log text; `where`, taken at their call, tells them apart.
    LOG_AT(where, Info) << "operate:" << result->operate << ", errorCode:" << result->errorCode;
    Tell(method, result);
}

}  // namespace

// ---- Results of requests to conference control ----

void PlainReports::OnAllowAttendeeOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoConfCtrlResultCallback::OnAllowAttendeeOpenCameraResult, result, message);
}

void PlainReports::OnBroadcastAuxPicResult(tagSDKERR result, const char* message, uint32_t isBroadcasting) {
    // The code is already a tagSDKERR here and not a plain int, so Tell passes it on unconverted.
    Tell(&IQvoConfCtrlResultCallback::OnBroadcastAuxPicResult, result, message, isBroadcasting);
}

void PlainReports::OnCallSecondaryDialingResult(int result) {
    // No text comes with the result. The callback has a place for one between the code and any
    // extra values, so an empty string fills it; the other results without a text below do the
    // same.
    TellResult(&IQvoConfCtrlResultCallback::OnCallSecondaryDialingResult, result, "");
}

void PlainReports::OnGrantAttendeePermissionResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnGrantAttendeePermissionResult, result, message);
}

void PlainReports::OnInviteOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoConfCtrlResultCallback::OnInviteOpenCameraResult, result, message);
}

void PlainReports::OnRefuseOpenCameraResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoConfCtrlResultCallback::OnRefuseOpenCameraResult, result, message);
}

void PlainReports::OnRefuseOpenMicResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoConfCtrlResultCallback::OnRefuseOpenMicResult, result, message);
}

void PlainReports::OnSetCameraPermissionResult(int result, const char* message, uint32_t permission) {
    LogResult(result);
    TellResult(&IQvoConfCtrlResultCallback::OnSetCameraPermissionResult, result, message, permission);
}

void PlainReports::OnSetAutoMuteResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetAutoMuteResult, result, "");
}

void PlainReports::OnSetConfPermissionModeResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetConfPermissionModeResult, result, message);
}

void PlainReports::OnSetConfRecordPictureLayoutConfigResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetConfRecordPictureLayoutConfigResult, result, "");
}

void PlainReports::OnSetCustomInfoResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetCustomInfoResult, result, "");
}

void PlainReports::OnSetDataGuardAudioEnableResult(int result, uint32_t enable) {
    // `enable` goes along with the code whatever the result, so a failure still shows which
    // setting it concerns.
    TellResult(&IQvoConfCtrlResultCallback::OnSetDataGuardAudioEnableResult, result, "", enable);
}

void PlainReports::OnSetDataGuardVideoEnableResult(int result, uint32_t enable) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetDataGuardVideoEnableResult, result, "", enable);
}

void PlainReports::OnSetForbiddenScreenShotsEnableResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetForbiddenScreenShotsEnableResult, result, "");
}

void PlainReports::OnSetWaterMarkEnableResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetWaterMarkEnableResult, result, "");
}

void PlainReports::OnSubscribeConfNotifysResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnSubscribeConfNotifysResult, result, message);
}

void PlainReports::OnSwitchProjectionToConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnSwitchProjectionToConfResult, result, message);
}

void PlainReports::OnRequestPermissionResult(tagPermissionPoint point, int result) {
    // The order changes on the way: the point comes in first but goes out last, after the code and
    // the empty text. Passing the two parameters in the order of the signature would put the point
    // in the place of the code.
    TellResult(&IQvoConfCtrlResultCallback::OnRequestPermissionResult, result, "", point);
}

void PlainReports::OnAnswerPermissionResult(tagPermissionPoint point, int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnAnswerPermissionRequestResult, result, "", point);
}

void PlainReports::OnSetAnnotationPermissionResult(int result, const char* message, uint32_t permission) {
    LogResult(result);
    // The last four results of this section go to private interfaces: three to that of conference
    // control, and OnStartArAssistResult to one of its own.
    TellResult(&IQvoPrivateConfCtrlResultCallback::OnSetAnnotationPermissionResult, result, message,
               permission);
}

void PlainReports::OnSetExtendConfDurationResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoPrivateConfCtrlResultCallback::OnSetExtendConfDurationResult, result, message);
}

void PlainReports::OnSetMultiShareTypeResult(int result, const char* message) {
    TellResult(&IQvoPrivateConfCtrlResultCallback::OnSetMultiShareTypeResult, result, message);
}

void PlainReports::OnStartArAssistResult(int result, const char* message) {
    LogResult(result);
    TellResult(&IQvoPrivateConfArAssistResultCallback::OnStartArAssistResult, result, message);
}

// ---- Breakout conferences ----

void PlainReports::OnCreateBreakoutConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnCreateBreakoutConfResult, result, message);
}

void PlainReports::OnSetBreakoutConfBasicSettingResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetBreakoutConfBasicSettingResult, result, message);
}

void PlainReports::OnControlBreakoutConfResult(int result, const char* message, ControlBreakoutType type) {
    // `type` tells the application which kind of control request the code answers, since the kinds
    // share this one callback.
    TellResult(&IQvoConfCtrlResultCallback::OnControlBreakoutConfResult, result, message, type);
}

void PlainReports::OnAddBreakoutSubConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnAddBreakoutSubConfResult, result, message);
}

void PlainReports::OnModifyBreakoutSubConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnModifyBreakoutSubConfResult, result, message);
}

void PlainReports::OnDeleteBreakoutSubConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnDeleteBreakoutSubConfResult, result, message);
}

void PlainReports::OnMoveAttendeeBeforeBreakoutConfResult(int result, const char* message) {
    TellResult(&IQvoConfCtrlResultCallback::OnMoveAttendeeBeforeBreakoutConfResult, result, message);
}

void PlainReports::OnMoveAttendeeResult(int result, const char* message,
                                        const tagMoveBreakoutConfAttendeeResult* info) {
    // `info` is passed on without being read, so null needs no test here. The callback's name adds
    // InBreakoutConf, as opposed to OnMoveAttendeeBeforeBreakoutConfResult above.
    TellResult(&IQvoConfCtrlResultCallback::OnMoveAttendeeInBreakoutConfResult, result, message, info);
}

void PlainReports::OnAskHelpResult(int result, const char* message, const tagAskHelpResult* info) {
    TellResult(&IQvoConfCtrlResultCallback::OnAskHelpResult, result, message, info);
}

void PlainReports::OnAnswerHelpResult(int result, const char* message, const tagAnswerHelpResult* info) {
    TellResult(&IQvoConfCtrlResultCallback::OnAnswerHelpResult, result, message, info);
}

void PlainReports::OnBreakoutConfSettingChanged(Shared<tagBreakoutConfSetting> setting) {
    // There is no code and no text in a notification like this, so Tell passes the record alone.
    // Shared records are handed on in that form and not unpacked into a raw pointer.
    Tell(&IQvoConfCtrlNotifyCallback::OnBreakoutConfSettingNotify, setting);
}

void PlainReports::OnAllBreakoutConfAttendeeNotify(Shared<tagBreakoutConfAttendeesList> list) {
    // This list and the two below have the same type, so only the callback tells the application
    // which list it got. Swapping two of the callbacks would still compile.
    Tell(&IQvoConfCtrlNotifyCallback::OnAttendeeListSupportBreakoutConfNotify, list);
}

void PlainReports::OnAttendeesListBeforeBreakoutConfNotify(Shared<tagBreakoutConfAttendeesList> list) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAttendeesListBeforeBreakoutConfNotify, list);
}

void PlainReports::OnOnlineAttendeeListInBreakoutConfNotify(Shared<tagBreakoutConfAttendeesList> list) {
    Tell(&IQvoConfCtrlNotifyCallback::OnOnlineAttendeeListInBreakoutConfNotify, list);
}

void PlainReports::OnMoveAttendeeNotify(const tagMoveBreakoutConfAttendeeInfo* info) {
    Tell(&IQvoConfCtrlNotifyCallback::OnMoveAttendeeInBreakoutConfNotify, info);
}

void PlainReports::OnAskHelpNotify(const tagAskHelpParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAskHelpNotify, param);
}

void PlainReports::OnAnswerHelpNotify(const tagAnswerHelpParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAnswerHelpNotify, param);
}

void PlainReports::OnStopBreakoutConfNotify() {
    Tell(&IQvoConfCtrlNotifyCallback::OnStopBreakoutConfNotify);
}

void PlainReports::OnEndBreakoutConfNotify() {
    LOG(Info) << "OnEndBreakoutConfNotify in";
    // Stopping and ending are separate reports: the one above goes to the public interface, this
    // one to the private interface, and neither triggers the other here.
    Tell(&IQvoPrivateConfCtrlNotifyCallback::OnEndBreakoutConfNotify);
}

// ---- Requests of participants, and their answers ----

void PlainReports::OnPermissionRequestNotify(const tagPermissionRequestParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnPermissionRequestNotify, param);
}

void PlainReports::OnAnswerPermissionNotify(const tagPermissionAnswerParam* param) {
    // The callback is named OnAnswerForbiddenRequestNotify, though the request it belongs to goes
    // out as OnPermissionRequestNotify. A search by one name won't find the other half of the
    // pair.
    Tell(&IQvoConfCtrlNotifyCallback::OnAnswerForbiddenRequestNotify, param);
}

void PlainReports::OnLocalRecordPermissionRequest(const tagRecordRequestParam* param) {
    // tagRecordRequestParam serves local and cloud recording alike, so the choice of callback is
    // what tells the two requests apart; the same holds for the tagAnswerParam of their answers.
    Tell(&IQvoConfCtrlNotifyCallback::OnLocalRecordPermissionRequestNotify, param);
}

void PlainReports::OnAnswerLocalRecordPermissionNotify(const tagAnswerParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAnswerLocalRecordPermissionRequestNotify, param);
}

void PlainReports::OnStartCloudRecordRequestNotify(const tagRecordRequestParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnStartCloudRecordRequestNotify, param);
}

void PlainReports::OnAnswerStartCloudRecordNotify(const tagAnswerParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAnswerStartCloudRecordRequestNotify, param);
}

void PlainReports::OnInviteOpenMicNotify(uint32_t isOpen, uint32_t openType, uint32_t inviterUserId) {
    LOG(Info) << "isOpen = " << isOpen << " openType = " << openType << " inviterUserId = " << inviterUserId;
    // Invitations to open a device and refusals go to the state interface, whereas the requests
    // above go to the control interface.
    Tell(&IQvoConfStateNotifyCallback::OnInviteOpenMicNotify, isOpen, openType, inviterUserId);
}

void PlainReports::OnInvitedOpenMicAsChairNotify(uint32_t isOpen, uint32_t inviterUserId) {
    LOG(Info) << "isOpen = " << isOpen << " inviterUserId = " << inviterUserId;
    Tell(&IQvoConfStateNotifyCallback::OnInvitedOpenMicAsChairNotify, isOpen, inviterUserId);
}

void PlainReports::OnRefuseOpenMicNotify(uint32_t userId) {
    LOG(Info) << "in";
    Tell(&IQvoConfStateNotifyCallback::OnRefuseOpenMicNotify, userId);
}

void PlainReports::OnRefuseOpenCameraNotify(uint32_t userId) {
    LOG(Info) << "in";
    Tell(&IQvoConfStateNotifyCallback::OnRefuseOpenCameraNotify, userId);
}

// ---- The assistant ----

void PlainReports::OnInviteIntelligentAssistantResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnInviteIntelligentAssistantResult, result, "");
}

void PlainReports::OnOperateIntelligentAssistantResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnOperateIntelligentAssistantResult, result, "");
}

void PlainReports::OnRequestInviteIntelligentAssistantResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnRequestInviteIntelligentAssistantResult, result, "");
}

void PlainReports::OnSetQuestionAnswerModeResult(int result) {
    TellResult(&IQvoConfCtrlResultCallback::OnSetQuestionAnswerModeResult, result, "");
}

void PlainReports::OnInviteIntelligentAssistantNotify(const tagIntelligentAssistantRequestParam* param) {
    // The callback says Request where the method doesn't: what arrives is a request to invite the
    // assistant, and the next method carries the answer to it.
    Tell(&IQvoConfCtrlNotifyCallback::OnInviteIntelligentAssistantRequestNotify, param);
}

void PlainReports::OnAnswerInviteIntelligentAssistantNotify(const tagAnswerParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAnswerInviteIntelligentAssistantRequestNotify, param);
}

void PlainReports::OnIntelligentAssistantNotify(tagSDKERR error) {
    // The callback is an error report, but the value isn't tested here: whatever code arrives is
    // passed on.
    Tell(&IQvoConfStateNotifyCallback::OnIntelligentAssistantErrorNotify, error);
}

// ---- Chat and other messages ----

void PlainReports::OnConfIMNotify(Shared<tagLatestChatMessageInfo> messages) {
    Tell(&IQvoConfCtrlNotifyCallback::OnChatMessageRefreshNotify, messages);
}

void PlainReports::OnQueryChatMessageResult(int result, Shared<tagQueryChatMessageResultInfo> messages) {
    // The result isn't tested: the messages go along with a failing code too, in whatever state
    // they came.
    TellResult(&IQvoConfCtrlResultCallback::OnQueryChatMessageResult, result, "", messages);
}

void PlainReports::OnSendChatMessageResult(int result, const tagSendChatMessageResultInfo* info) {
    TellResult(&IQvoConfCtrlResultCallback::OnSendChatMessageResult, result, "", info);
}

void PlainReports::OnAppNotify(Shared<tagAppNotifyList> list) {
    Tell(&IQvoConfCtrlNotifyCallback::OnAppNotify, list);
}

void PlainReports::OnVirtualHumanDriveInfoNotify(Shared<tagVirtualHumanDriveInfoNotifyList> list) {
    Tell(&IQvoConfCtrlNotifyCallback::OnVirtualHumanDriveInfoNotify, list);
}

void PlainReports::OnApplicationNotify(const char* json) {
    LOG(Info) << "in";
    // The json text is neither parsed nor logged; it is handed on as it came.
    Tell(&IQvoPrivateConfCtrlNotifyCallback::OnApplicationNotify, json);
}

// ---- The conference ----

void PlainReports::OnConfCtrlFirstEstablishNotify() {
    Tell(&IQvoConfStateNotifyCallback::OnConfCtrlFirstEstablishNotify);
}

void PlainReports::OnOperateNetworkErrNotify(int result) {
    // A notification by name, but with an int code, so it takes TellResult, as
    // OnAllowWaitingAttendeeEnterNotify does: the type of the code decides, not the name of the
    // method.
    TellResult(&IQvoConfStateNotifyCallback::OnOperateNetworkErrNotify, result, "");
}

void PlainReports::OnParticipantReachMaxNumNotify(tagSDKERR code) {
    LOG(Info) << "in " << code;
    // Here the code is already a tagSDKERR, so Tell is used. Tell is given the callback's
    // arguments one by one, so the empty text has to be written out, as in the calls of
    // TellResult.
    Tell(&IQvoConfStateNotifyCallback::OnParticipantReachMaxNumNotify, code, "");
}

void PlainReports::OnTransferChairManNotify(const tagTransferChairManResultInfo* info) {
    Tell(&IQvoConfStateNotifyCallback::OnTransferChairManNotify, info);
}

void PlainReports::OnAsyncAddAttendeeResult(Shared<tagAddAttendeeResultList> list) {
    // Named a result, but no overall code comes with it, only the list, so it goes out through
    // Tell as a notification does.
    Tell(&IQvoConfCtrlNotifyCallback::OnAsyncAddAttendeeResult, list);
}

void PlainReports::OnScanJoinConfNotify(const tagScanJoinConfResultParam* param) {
    Tell(&IQvoConfCtrlNotifyCallback::OnScanJoinConfNotify, param);
}

void PlainReports::OnAllowWaitingAttendeeEnterNotify(int code) {
    LOG(Info) << "in " << code;
    TellResult(&IQvoConfCtrlNotifyCallback::OnAllowWaitingAttendeeEnterNotify, code, "");
}

void PlainReports::OnLocalRecordingError(tagLocalRecordingErrorType error) {
    LOG(Info) << "OnLocalRecordingError, error:" << error;
    Tell(&IQvoConfCtrlNotifyCallback::OnLocalRecordingError, error);
}

void PlainReports::OnAppDataMaxRecvBandWidthChange(uint32_t bandWidth) {
    LOG(Info) << "bandwidth: " << bandWidth;
    Tell(&IQvoConfCtrlNotifyCallback::OnAppDataMaxRecvBandWidthChange, bandWidth);
}

void PlainReports::OnAppDataClearAndSmoothChangeChange(uint32_t mode) {
    LOG(Info) << "isClearAndSmoothMode: " << mode;
    // The only report of this section that goes to the share interface; the log text calls the
    // value isClearAndSmoothMode.
    Tell(&IQvoPrivateConfShareNotifyCallback::OnShareClearAndSmoothModeChangeNotify, mode);
}

// ---- Devices ----

void PlainReports::OnAudioStateNotify(tagAudioState state) {
    Tell(&IQvoConfDeviceNotifyCallback::OnAudioStateChanged, state);
}

void PlainReports::OnAppVolumeChanged(const tagDeviceVolumeInfo* info) {
    // The volumes of the application and of the device come in the same record type, so the type
    // doesn't say which is meant; the callback does.
    Tell(&IQvoConfDeviceNotifyCallback::OnAppVolumeChanged, info);
}

void PlainReports::OnDeviceVolumeChanged(const tagDeviceVolumeInfo* info) {
    Tell(&IQvoConfDeviceNotifyCallback::OnDeviceVolumeChanged, info);
}

void PlainReports::OnSysMicIsMutedNotify(uint32_t isMuted) {
    Tell(&IQvoConfDeviceNotifyCallback::OnSysMicIsMutedNotify, isMuted);
}

void PlainReports::OnSysSpkIsMutedNotify(uint32_t isMuted) {
    Tell(&IQvoConfDeviceNotifyCallback::OnSysSpkIsMutedNotify, isMuted);
}

void PlainReports::OnRestoreMicOpenNotify(tagSDKERR result) {
    Tell(&IQvoConfDeviceNotifyCallback::OnRestoreMicOpenNotify, result);
}

void PlainReports::OnRestoreSpkOpenNotify(tagSDKERR result) {
    Tell(&IQvoConfDeviceNotifyCallback::OnRestoreSpkOpenNotify, result);
}

void PlainReports::OnAudioInterruptNotify(const tagQvoAudioInterruptSTRU* info) {
    // The log reads `info`, so a null record has to end the method here, and the application isn't
    // told either. The volume reports above don't read their record and pass it on without a test.
    if (!info) return;
    LOG(Info) << "sourceType: " << info->sourceType << ", forceType: " << info->forceType
              << ", hintType: " << info->hintType;
    Tell(&IQvoConfDeviceNotifyCallback::OnAudioInterruptNotify, info);
}

void PlainReports::OnCPUAutoControlNotify(uint32_t cpuUsage, tagCPUAutoCtrlResult result) {
    LOG(Info) << "cpuUsage = " << cpuUsage << ", result = " << result;
    Tell(&IQvoConfDeviceNotifyCallback::OnCPUAutoControlNotify, cpuUsage, result);
}

void PlainReports::OnStopPlayAudioFileNotify(int playHandle) {
    // The log calls the handle an index. It goes to the application too, which can tell by it
    // which playback stopped.
    LOG(Info) << "OnStopPlayAudioFileNotify called, index = " << playHandle;
    Tell(&IQvoConfDeviceNotifyCallback::OnStopPlayAudioFileNotify, playHandle);
}

void PlainReports::OnPnrDetectSpeechDistortionNotify(const tagPnrDamageInfo* info) {
    LOG(Info) << "pnr detect notify";
    // `info` isn't read for the log, so it can go on without a test for null, unlike in
    // OnAudioInterruptNotify.
    Tell(&IQvoConfDeviceNotifyCallback::OnPnrDetectSpeechDistortionNotify, info);
}

void PlainReports::OnPnrDamageVqmNotify(const std::string& text) {
    Tell(&IQvoConfDeviceNotifyCallback::OnPnrDamageVqmNotify, text);
}

void PlainReports::OnCameraStatusNotify(tagCameraStartErrorType errorType) {
    // What comes in as a camera status is an error type of starting the camera, and the callback
    // is named after that.
    Tell(&IQvoConfDeviceNotifyCallback::OnCameraStartResult, errorType);
}

void PlainReports::OnCloudAINoiseReductionResultNotify(const tagMediaCapControlResult* result) {
    // The three cloud callbacks take the same single record, so they fit the method pointer of
    // TellCloudResult, which does the null test and the log for them.
    TellCloudResult(&IQvoConfDeviceNotifyCallback::OnCloudAINoiseReductionNotify, result);
}

void PlainReports::OnCloudPNRNoiseReductionResultNotify(const tagMediaCapControlResult* result) {
    TellCloudResult(&IQvoConfDeviceNotifyCallback::OnCloudPNRNoiseReductionNotify, result);
}

void PlainReports::OnCloudVirtualBackgroundErrorNotify(const tagMediaCapControlResult* result) {
    // errorCode isn't tested, neither here nor in TellCloudResult, so a record goes out as an
    // error notification whatever code it holds.
    TellCloudResult(&IQvoConfDeviceNotifyCallback::OnCloudVirtualBackgroundErrorNotify, result);
}
