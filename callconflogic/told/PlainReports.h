/*
 * Gives the code that receives results and events of a conference one static function per kind of
 * report, so a caller needs no object. A result function takes the code of a finished request, in
 * many cases with a message and a record about what was done; a notification takes the data of an
 * event. Because the functions return nothing, a caller does not learn whether an application
 * callback was there to take the report. The parameter type tells who holds the data: the owner of
 * a plain pointer keeps it valid during the call, while a shared pointer brings its own share of
 * the ownership.
 */
#pragma once

#include <memory>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/chat.h"
#include "qvo/sdk/conf_info.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/frame_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/share_records.h"
#include "qvo/sdk/subtitle.h"
#include "qvo/sdk/views.h"
#include "qvo/sdk/waiting_room.h"

/// Reports that only pass on what they are given. A part of CallbackToQvosdkHelper.
///
/// A result may be a code of any library. It is converted to one of the application's codes. Records are
/// copied; a record that points to arrays comes in a shared_ptr, as OwnedRecord makes it.
class PlainReports {
    // Passing this reference copies neither the record nor the pointer. Code that needs the record
    // after the call must copy the pointer, which keeps the record alive. The const lets several
    // holders read one record without one of them changing it for the others. The alias is
    // private, so callers outside write out the std::shared_ptr type; a pointer to a record that
    // is not const converts by itself.
    template <class Record>
    using Shared = const std::shared_ptr<const Record>&;

public:
    // ---- Results of requests to conference control ----
    static void OnAllowAttendeeOpenCameraResult(int result, const char* message = "");
    // Takes tagSDKERR where the results around it take int. C++ does not turn an int into an
    // enumeration by itself, so a caller with a plain number has to convert it before the call.
    static void OnBroadcastAuxPicResult(tagSDKERR result, const char* message, uint32_t isBroadcasting);
    static void OnCallSecondaryDialingResult(int result);
    static void OnGrantAttendeePermissionResult(int result, const char* message = "");
    static void OnInviteOpenCameraResult(int result, const char* message = "");
    static void OnRefuseOpenCameraResult(int result, const char* message = "");
    static void OnRefuseOpenMicResult(int result, const char* message = "");
    // The message has no default here, because in C++ the parameters after a default need one too,
    // and the permission must be given. A caller without a message passes an empty text.
    static void OnSetCameraPermissionResult(int result, const char* message, uint32_t permission);
    static void OnSetAutoMuteResult(int result);
    static void OnSetConfPermissionModeResult(int result, const char* message = "");
    static void OnSetConfRecordPictureLayoutConfigResult(int result);
    static void OnSetCustomInfoResult(int result);
    static void OnSetDataGuardAudioEnableResult(int result, uint32_t enable);
    static void OnSetDataGuardVideoEnableResult(int result, uint32_t enable);
    static void OnSetForbiddenScreenShotsEnableResult(int result);
    static void OnSetWaterMarkEnableResult(int result);
    static void OnSubscribeConfNotifysResult(int result, const char* message = "");
    static void OnSwitchProjectionToConfResult(int result, const char* message = "");
    // The permission point comes before the result, the reverse of the order in the results around
    // it. The compiler notices swapped arguments, because a plain int does not convert to
    // tagPermissionPoint.
    static void OnRequestPermissionResult(QVOSDK::tagPermissionPoint point, int result);
    static void OnAnswerPermissionResult(QVOSDK::tagPermissionPoint point, int result);
    static void OnSetAnnotationPermissionResult(int result, const char* message, uint32_t permission);
    static void OnSetExtendConfDurationResult(int result, const char* message = "");
    static void OnSetMultiShareTypeResult(int result, const char* message = "");
    static void OnStartArAssistResult(int result, const char* message = "");

    // ---- Breakout conferences ----
    static void OnCreateBreakoutConfResult(int result, const char* message = "");
    static void OnSetBreakoutConfBasicSettingResult(int result, const char* message = "");
    // One function answers for several operations, and the type tells them apart. The caller
    // passes the type of the request that the result belongs to.
    static void OnControlBreakoutConfResult(int result, const char* message,
                                            QVOSDK::ControlBreakoutType type);
    static void OnAddBreakoutSubConfResult(int result, const char* message = "");
    static void OnModifyBreakoutSubConfResult(int result, const char* message = "");
    static void OnDeleteBreakoutSubConfResult(int result, const char* message = "");
    static void OnMoveAttendeeBeforeBreakoutConfResult(int result, const char* message = "");
    // Code, message and record come in one call, so that a single report tells both the outcome
    // and what it was about. The two results about help below have the same form, with records of
    // their own.
    static void OnMoveAttendeeResult(int result, const char* message,
                                     const QVOSDK::tagMoveBreakoutConfAttendeeResult* info);
    static void OnAskHelpResult(int result, const char* message, const QVOSDK::tagAskHelpResult* info);
    static void OnAnswerHelpResult(int result, const char* message, const QVOSDK::tagAnswerHelpResult* info);
    static void OnBreakoutConfSettingChanged(Shared<QVOSDK::tagBreakoutConfSetting> setting);
    // This list has the same type as those of the two functions below. The compiler cannot notice
    // a list that goes to the wrong function; the choice of the function alone tells which list it
    // is.
    static void OnAllBreakoutConfAttendeeNotify(Shared<QVOSDK::tagBreakoutConfAttendeesList> list);
    /// Never called.
    static void OnAttendeesListBeforeBreakoutConfNotify(Shared<QVOSDK::tagBreakoutConfAttendeesList> list);
    static void OnOnlineAttendeeListInBreakoutConfNotify(Shared<QVOSDK::tagBreakoutConfAttendeesList> list);
    static void OnMoveAttendeeNotify(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info);
    static void OnAskHelpNotify(const QVOSDK::tagAskHelpParam* param);
    static void OnAnswerHelpNotify(const QVOSDK::tagAnswerHelpParam* param);
    // There is no data to pass: the call itself is the message. The same holds for
    // OnEndBreakoutConfNotify and OnConfCtrlFirstEstablishNotify.
    static void OnStopBreakoutConfNotify();
    static void OnEndBreakoutConfNotify();

    // ---- Requests of participants, and their answers ----
    static void OnPermissionRequestNotify(const QVOSDK::tagPermissionRequestParam* param);
    static void OnAnswerPermissionNotify(const QVOSDK::tagPermissionAnswerParam* param);
    // Local and cloud recordings share their record types: requests come as tagRecordRequestParam,
    // answers as tagAnswerParam. The function that is called decides which kind of recording is
    // meant.
    static void OnLocalRecordPermissionRequest(const QVOSDK::tagRecordRequestParam* param);
    static void OnAnswerLocalRecordPermissionNotify(const QVOSDK::tagAnswerParam* param);
    static void OnStartCloudRecordRequestNotify(const QVOSDK::tagRecordRequestParam* param);
    static void OnAnswerStartCloudRecordNotify(const QVOSDK::tagAnswerParam* param);
    // Three numbers of one type stand side by side, so the compiler does not catch a wrong order.
    // The variant for the chair below has no openType, and its second argument is already the user
    // id.
    static void OnInviteOpenMicNotify(uint32_t isOpen, uint32_t openType, uint32_t inviterUserId);
    static void OnInvitedOpenMicAsChairNotify(uint32_t isOpen, uint32_t inviterUserId);
    static void OnRefuseOpenMicNotify(uint32_t userId);
    static void OnRefuseOpenCameraNotify(uint32_t userId);

    // ---- The assistant ----
    static void OnInviteIntelligentAssistantResult(int result);
    static void OnOperateIntelligentAssistantResult(int result);
    static void OnRequestInviteIntelligentAssistantResult(int result);
    static void OnSetQuestionAnswerModeResult(int result);
    static void OnInviteIntelligentAssistantNotify(const QVOSDK::tagIntelligentAssistantRequestParam* param);
    static void OnAnswerInviteIntelligentAssistantNotify(const QVOSDK::tagAnswerParam* param);
    /// The error is one of the application's codes already.
    static void OnIntelligentAssistantNotify(tagSDKERR error);

    // ---- Chat and other messages ----
    static void OnConfIMNotify(Shared<QVOSDK::tagLatestChatMessageInfo> messages);
    static void OnQueryChatMessageResult(int result, Shared<QVOSDK::tagQueryChatMessageResultInfo> messages);
    static void OnSendChatMessageResult(int result, const QVOSDK::tagSendChatMessageResultInfo* info);
    static void OnAppNotify(Shared<QVOSDK::tagAppNotifyList> list);
    static void OnVirtualHumanDriveInfoNotify(Shared<QVOSDK::tagVirtualHumanDriveInfoNotifyList> list);
    // The text is a C string, so it must end with a null character and stay valid during the call.
    static void OnApplicationNotify(const char* json);

    // ---- The conference ----
    static void OnConfCtrlFirstEstablishNotify();
    static void OnOperateNetworkErrNotify(int result);
    static void OnParticipantReachMaxNumNotify(tagSDKERR code);
    static void OnTransferChairManNotify(const QVOSDK::tagTransferChairManResultInfo* info);
    static void OnAsyncAddAttendeeResult(Shared<QVOSDK::tagAddAttendeeResultList> list);
    static void OnScanJoinConfNotify(const QVOSDK::tagScanJoinConfResultParam* param);
    static void OnAllowWaitingAttendeeEnterNotify(int code);
    static void OnLocalRecordingError(QVOSDK::tagLocalRecordingErrorType error);
    static void OnAppDataMaxRecvBandWidthChange(uint32_t bandWidth);  ///< never called
    static void OnAppDataClearAndSmoothChangeChange(uint32_t mode);

    // ---- Devices ----
    static void OnAudioStateNotify(QVOSDK::tagAudioState state);
    // This function and the next take the same record type. The choice between them decides
    // whether a volume is reported as the application's or the device's.
    static void OnAppVolumeChanged(const QVOSDK::tagDeviceVolumeInfo* info);
    static void OnDeviceVolumeChanged(const QVOSDK::tagDeviceVolumeInfo* info);
    static void OnSysMicIsMutedNotify(uint32_t isMuted);
    static void OnSysSpkIsMutedNotify(uint32_t isMuted);
    // The code must be a tagSDKERR already, as in OnRestoreSpkOpenNotify and
    // OnParticipantReachMaxNumNotify.
    static void OnRestoreMicOpenNotify(tagSDKERR result);
    static void OnRestoreSpkOpenNotify(tagSDKERR result);
    static void OnAudioInterruptNotify(const QVOSDK::tagQvoAudioInterruptSTRU* info);
    /// Never called.
    static void OnCPUAutoControlNotify(uint32_t cpuUsage, QVOSDK::tagCPUAutoCtrlResult result);
    static void OnStopPlayAudioFileNotify(int playHandle);
    static void OnPnrDetectSpeechDistortionNotify(const QVOSDK::tagPnrDamageInfo* info);
    static void OnPnrDamageVqmNotify(const std::string& text);
    static void OnCameraStatusNotify(QVOSDK::tagCameraStartErrorType errorType);
    // Three reports share tagMediaCapControlResult, and the record's type does not show which one
    // a result belongs to. The caller must choose the function by the feature concerned.
    static void OnCloudAINoiseReductionResultNotify(const QVOSDK::tagMediaCapControlResult* result);
    static void OnCloudPNRNoiseReductionResultNotify(const QVOSDK::tagMediaCapControlResult* result);
    static void OnCloudVirtualBackgroundErrorNotify(const QVOSDK::tagMediaCapControlResult* result);
};
