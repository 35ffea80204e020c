#pragma once

// How requests of conference control went, and what others ask of the user. Register the objects with
// IConfCtrl; the rules are those of the device callbacks. A result callback comes once for each request that
// was sent; its message may be empty.

#include "qvo/result_codes.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/chat.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/frame_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/subtitle.h"

namespace QVOSDK {

class IQvoConfCtrlResultCallback {
public:
    virtual void OnSetAudienceLayoutResult(tagSDKERR result, const char* message) = 0;
    virtual void OnHangupAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnDeleteAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnAddAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnLockConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnLockShareResult(tagSDKERR result, const char* message, unsigned int isLocked) = 0;
    virtual void OnLockShareExResult(tagSDKERR, const char* /*message*/, unsigned int /*isLocked*/) {}

    virtual void OnInterpreterConfirmResult(tagSDKERR result, const char* message) = 0;
    virtual void OnSetLanguageChannelResult(tagSDKERR result, const char* message, unsigned int channel) = 0;

    virtual void OnGrantLocalRecordPermissionResult(tagSDKERR result, const char* message,
                                                    const tagGrantLocalRecordResult* info) = 0;
    virtual void OnSetLocalRecordModeResult(tagSDKERR result, const char* message,
                                            unsigned int clientRecordMode) = 0;
    virtual void OnSwitchRoleByChairmanResult(tagSDKERR result, const char* message,
                                              const tagSwitchRoleResult* info) = 0;
    virtual void OnOperateCloudRecordResult(tagSDKERR result, const char* message,
                                            unsigned int cloudRecordType) = 0;
    virtual void OnOperateCloudLiveResult(tagSDKERR, const char* /*message*/, tagCloudLiveType) {}

    virtual void OnBroadcastAttendeeResult(tagSDKERR result, const char* message,
                                           unsigned int isBroadcasting) = 0;
    virtual void OnBroadcastAuxPicResult(tagSDKERR, const char* /*message*/,
                                         unsigned int /*isBroadcasting*/) {}
    virtual void OnAllowAudienceJoinResult(tagSDKERR result, const char* message, unsigned int isAllow) = 0;
    virtual void OnAllowAudienceSpeakResult(tagSDKERR result, const char* message, unsigned int isAllow) = 0;
    virtual void OnMuteConfResult(tagSDKERR result, const char* message, unsigned int isMute) = 0;

    virtual void OnRequestChairmanResult(tagSDKERR result, const char* message) = 0;
    virtual void OnReleaseChairmanResult(tagSDKERR result, const char* message) = 0;
    virtual void OnTransferChairmanResult(tagSDKERR result, const char* message) = 0;
    virtual void OnRetrieveChairmanResult(tagSDKERR result, const char* message) = 0;

    virtual void OnHandsUpResult(tagSDKERR result, const char* message, unsigned int isHandup) = 0;
    virtual void OnMuteAttendeeResult(tagSDKERR result, const char* message, unsigned int isMute) = 0;
    virtual void OnModifyUnmuteResult(tagSDKERR result, const char* message, unsigned int allowUnmute) = 0;
    virtual void OnSetCohostResult(tagSDKERR result, const char* message, const tagSetCohostResult* info) = 0;
    virtual void OnRenameAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnAllowAttendeeRenameResult(tagSDKERR, const char* /*message*/, unsigned int /*isAllow*/) {}
    virtual void OnPauseConfResult(tagSDKERR result, const char* message, unsigned int isPaused) = 0;

    virtual void OnInviteShareResult(tagSDKERR result, const char* message,
                                     const tagShareStateInfo* info) = 0;
    virtual void OnAnswerShareResult(tagSDKERR result, const char* message,
                                     const tagShareStateInfo* info) = 0;

    virtual void OnAllowWaitingAttendeeEnterResult(tagSDKERR result, const char* message) = 0;
    virtual void OnAllowAllWaitingAttendeeEnterResult(tagSDKERR result, const char* message) = 0;
    virtual void OnSetCallInRestrictionResult(tagSDKERR result, const char* message,
                                              unsigned int restriction) = 0;

    virtual void OnEndConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnOpenSubtitleResult(tagSDKERR result, const char* message, unsigned int isOpen) = 0;
    virtual void OnLeaveConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnRefuseOpenMicResult(tagSDKERR result, const char* message) = 0;
    virtual void OnInviteOpenCameraResult(tagSDKERR result, const char* message) = 0;
    virtual void OnRefuseOpenCameraResult(tagSDKERR result, const char* message) = 0;
    virtual void OnSetCameraPermissionResult(tagSDKERR result, const char* message,
                                             unsigned int permission) = 0;
    virtual void OnAllowAttendeeOpenCameraResult(tagSDKERR result, const char* message) = 0;

    virtual void OnRemoveWaitingAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnRemoveAllWaitingAttendeeResult(tagSDKERR result, const char* message) = 0;
    virtual void OnMoveToWaitingRoomResult(tagSDKERR result, const char* message) = 0;
    virtual void OnOpenWaitingRoomResult(tagSDKERR result, const char* message, unsigned int isOpen) = 0;

    // Breakout conferences
    virtual void OnCreateBreakoutConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetBreakoutConfBasicSettingResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnControlBreakoutConfResult(tagSDKERR, const char* /*message*/, ControlBreakoutType) {}
    virtual void OnMoveAttendeeBeforeBreakoutConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetConfPermissionModeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnGrantAttendeePermissionResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAddBreakoutSubConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnModifyBreakoutSubConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnDeleteBreakoutSubConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAskHelpResult(tagSDKERR, const char* /*message*/, const tagAskHelpResult*) {}
    virtual void OnAnswerHelpResult(tagSDKERR, const char* /*message*/, const tagAnswerHelpResult*) {}
    virtual void OnMoveAttendeeInBreakoutConfResult(tagSDKERR, const char* /*message*/,
                                                    const tagMoveBreakoutConfAttendeeResult*) {}
    virtual void OnSubscribeConfNotifysResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnJoinBreakoutConfSuccess(const tagJoinConfResultInfo*) {}

    virtual void OnRequestLocalRecordPermissionResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRequestStartCloudRecordResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnModifyInterruptSharePermissionResult(tagSDKERR, const char* /*message*/,
                                                        tagInterruptSharePermission) {}

    virtual void OnSendChatMessageResult(tagSDKERR, const char* /*message*/,
                                         const tagSendChatMessageResultInfo*) {}
    virtual void OnQueryChatMessageResult(tagSDKERR, const char* /*message*/,
                                          const tagQueryChatMessageResultInfo*) {}

    virtual void OnSwitchProjectionToConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnEndProjectionConfResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnSetAutoMuteResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetForbiddenScreenShotsEnableResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetWaterMarkEnableResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetDataGuardAudioEnableResult(tagSDKERR, const char* /*message*/,
                                                 unsigned int /*isEnabled*/) {}
    virtual void OnSetDataGuardVideoEnableResult(tagSDKERR, const char* /*message*/,
                                                 unsigned int /*isEnabled*/) {}
    virtual void OnSetCustomInfoResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnInviteIntelligentAssistantResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnOperateIntelligentAssistantResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRequestInviteIntelligentAssistantResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetQuestionAnswerModeResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnCallSecondaryDialingResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetConfRecordPictureLayoutConfigResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnRequestPermissionResult(tagSDKERR, const char* /*message*/, tagPermissionPoint) {}
    virtual void OnAnswerPermissionRequestResult(tagSDKERR, const char* /*message*/, tagPermissionPoint) {}

protected:
    ~IQvoConfCtrlResultCallback() = default;
};

class IQvoConfCtrlNotifyCallback {
public:
    virtual void OnSwitchRoleNotify(const tagSwitchRoleNotify* info) = 0;
    virtual void OnInviteShareNotify(const tagInviteShareInfo* info) = 0;
    virtual void OnAnswerShareNotify(unsigned int userId, tagSDKERR result) = 0;
    virtual void OnRecordWhenEndConfNotify(const tagRecordWhenEndInfo* info) = 0;

    virtual void OnRealTimeSubtitleNotify(const tagRealTimeSubtitleInfo* info) = 0;
    virtual void OnSubtitleNotify(const tagSubtitleInfo* info) = 0;

    /// The reason is a tagLocalRecordStopReason.
    virtual void OnLocalRecordStopNotify(unsigned int reason) = 0;
    /// Comes after the result of inviting: who of them can be reached.
    virtual void OnAsyncAddAttendeeResult(const tagAddAttendeeResultList* list) = 0;
    virtual void OnSpecifiedAttendeeLeaveNotify(unsigned int /*userId*/) {}
    virtual void OnLocalRecordStateNotify(const tagLocalRecordPathInfo* info) = 0;

    virtual void OnRecvRequestAnnotationNotify() {}

    // Breakout conferences
    virtual void OnBreakoutConfSettingNotify(const tagBreakoutConfSetting*) {}
    virtual void OnAttendeeListSupportBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    virtual void OnAttendeesListBeforeBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    virtual void OnSubConfListInBreakoutConfNotify(const tagConfInfoInBreakoutConf*) {}
    virtual void OnOnlineAttendeeListInBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    virtual void OnMoveAttendeeInBreakoutConfNotify(const tagMoveBreakoutConfAttendeeInfo*) {}
    virtual void OnAskHelpNotify(const tagAskHelpParam*) {}
    virtual void OnAnswerHelpNotify(const tagAnswerHelpParam*) {}

    // Requests to the host, and the answers
    virtual void OnPermissionRequestNotify(const tagPermissionRequestParam*) {}
    virtual void OnAnswerForbiddenRequestNotify(const tagPermissionAnswerParam*) {}
    virtual void OnStopBreakoutConfNotify() {}

    virtual void OnScanJoinConfNotify(const tagScanJoinConfResultParam*) {}
    virtual void OnBreakoutConfConnectedNotify(const tagConfConnectedInfo*) {}
    virtual void OnLocalRecordPermissionRequestNotify(const tagRecordRequestParam*) {}
    virtual void OnStartCloudRecordRequestNotify(const tagRecordRequestParam*) {}
    virtual void OnAnswerLocalRecordPermissionRequestNotify(const tagAnswerParam*) {}
    virtual void OnAnswerStartCloudRecordRequestNotify(const tagAnswerParam*) {}

    virtual void OnWebsocketAuthFail() {}  ///< never called
    virtual void OnRequestAnnotationResult(tagSDKERR, const char* /*message*/, unsigned int /*userId*/) {}
    virtual void OnLocalRecordingError(tagLocalRecordingErrorType) {}
    virtual void OnAppDataMaxRecvBandWidthChange(unsigned int /*bandWidth*/) {}  ///< never called

    virtual void OnChatMessageRefreshNotify(const tagLatestChatMessageInfo*) {}
    virtual void OnAppNotify(const tagAppNotifyList*) {}
    virtual void OnVirtualHumanDriveInfoNotify(const tagVirtualHumanDriveInfoNotifyList*) {}
    virtual void OnReQueryChatMessageNotify() {}

    virtual void OnAllowWaitingAttendeeEnterNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnMoveBreakoutConfAttendeeNotify(const tagMoveBreakoutConfAttendeeNotifyInfo*) {}

    virtual void OnInviteIntelligentAssistantRequestNotify(const tagIntelligentAssistantRequestParam*) {}
    virtual void OnAnswerInviteIntelligentAssistantRequestNotify(const tagAnswerParam*) {}

protected:
    ~IQvoConfCtrlNotifyCallback() = default;
};

class IQvoPrivateConfCtrlResultCallback {
public:
    virtual void OnAddAttendeeWithPwdResult(tagSDKERR result, const char* message) = 0;
    virtual void OnAiConfRecordResult(tagSDKERR result, const char* message, unsigned int isOpen) = 0;
    virtual void OnSetChatPermissionResult(tagSDKERR, const char* /*message*/, ChatPermission) {}
    virtual void OnSetExtendConfDurationResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetAnnotationPermissionResult(tagSDKERR, const char* /*message*/, unsigned int /*type*/) {}
    virtual void OnSetMultiShareTypeResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoPrivateConfCtrlResultCallback() = default;
};

class IQvoPrivateConfCtrlNotifyCallback {
public:
    // What a local recording would write, for applications that write it themselves
    virtual void OnLocalRecordVideoFrameNotify(tagVideoFrameData*) {}
    virtual void OnLocalRecordAudioFrameNotify(tagAudioFrameData*) {}
    virtual void OnLocalRecordDataFrameNotify(tagVideoFrameData*) {}
    virtual void OnLocalRecordImageFrameNotify(tagVideoFrameData*) {}

    /// The conference is running out of time.
    virtual void OnExtendConfNotify(const tagConfEndNotifyInfo*) {}
    virtual void OnEndBreakoutConfNotify() {}
    virtual void OnApplicationNotify(const char* /*json*/) {}
    virtual void OnStartAudioMixResult(tagSDKERR, const char* /*message*/, int /*sampleRate*/) {}

protected:
    ~IQvoPrivateConfCtrlNotifyCallback() = default;
};

}  // namespace QVOSDK
