#pragma once

// How requests of conference control went, and what others ask of the user. Register the objects with
// IConfCtrl; the rules are those of the device callbacks. Most of this is reported only while both public
// objects are registered. A result callback comes once for each request that was sent; its message may be
// empty, and after a failure its record may be null.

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
    virtual void OnSetAudienceLayoutResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnHangupAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnDeleteAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAddAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnLockConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnLockShareResult(tagSDKERR, const char* /*message*/, unsigned int /*isLocked*/) {}
    virtual void OnLockShareExResult(tagSDKERR, const char* /*message*/, unsigned int /*isLocked*/) {}

    virtual void OnInterpreterConfirmResult(tagSDKERR, const char* /*message*/) {}
    /// With a success, `channel` is what the user hears now. It means nothing with a failure, or when an
    /// interpreter goes on hearing the same.
    virtual void OnSetLanguageChannelResult(tagSDKERR, const char* /*message*/, unsigned int /*channel*/) {}

    virtual void OnGrantLocalRecordPermissionResult(tagSDKERR, const char* /*message*/,
                                                    const tagGrantLocalRecordResult*) {}
    virtual void OnSetLocalRecordModeResult(tagSDKERR, const char* /*message*/,
                                            unsigned int /*clientRecordMode*/) {}
    virtual void OnSwitchRoleByChairmanResult(tagSDKERR, const char* /*message*/,
                                              const tagSwitchRoleResult*) {}
    /// With a tagQvoCloudRecordType.
    virtual void OnOperateCloudRecordResult(tagSDKERR, const char* /*message*/,
                                            unsigned int /*cloudRecordType*/) {}
    virtual void OnOperateCloudLiveResult(tagSDKERR, const char* /*message*/, tagCloudLiveType) {}

    virtual void OnBroadcastAttendeeResult(tagSDKERR, const char* /*message*/,
                                           unsigned int /*isBroadcasting*/) {}
    virtual void OnBroadcastAuxPicResult(tagSDKERR, const char* /*message*/,
                                         unsigned int /*isBroadcasting*/) {}
    virtual void OnAllowAudienceJoinResult(tagSDKERR, const char* /*message*/, unsigned int /*isAllow*/) {}
    virtual void OnAllowAudienceSpeakResult(tagSDKERR, const char* /*message*/, unsigned int /*isAllow*/) {}
    virtual void OnMuteConfResult(tagSDKERR, const char* /*message*/, unsigned int /*isMute*/) {}

    virtual void OnRequestChairmanResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnReleaseChairmanResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnTransferChairmanResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRetrieveChairmanResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnHandsUpResult(tagSDKERR, const char* /*message*/, unsigned int /*isHandup*/) {}
    virtual void OnMuteAttendeeResult(tagSDKERR, const char* /*message*/, unsigned int /*isMute*/) {}
    virtual void OnModifyUnmuteResult(tagSDKERR, const char* /*message*/, unsigned int /*allowUnmute*/) {}
    virtual void OnSetCohostResult(tagSDKERR, const char* /*message*/, const tagSetCohostResult*) {}
    virtual void OnRenameAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAllowAttendeeRenameResult(tagSDKERR, const char* /*message*/, unsigned int /*isAllow*/) {}
    virtual void OnPauseConfResult(tagSDKERR, const char* /*message*/, unsigned int /*isPaused*/) {}

    virtual void OnInviteShareResult(tagSDKERR, const char* /*message*/, const tagShareStateInfo*) {}
    virtual void OnAnswerShareResult(tagSDKERR, const char* /*message*/, const tagShareStateInfo*) {}

    virtual void OnAllowWaitingAttendeeEnterResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAllowAllWaitingAttendeeEnterResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetCallInRestrictionResult(tagSDKERR, const char* /*message*/,
                                              unsigned int /*restriction*/) {}

    virtual void OnEndConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnOpenSubtitleResult(tagSDKERR, const char* /*message*/, unsigned int /*isOpen*/) {}
    virtual void OnLeaveConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRefuseOpenMicResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnInviteOpenCameraResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRefuseOpenCameraResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetCameraPermissionResult(tagSDKERR, const char* /*message*/,
                                             unsigned int /*permission*/) {}
    virtual void OnAllowAttendeeOpenCameraResult(tagSDKERR, const char* /*message*/) {}

    virtual void OnRemoveWaitingAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRemoveAllWaitingAttendeeResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnMoveToWaitingRoomResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnOpenWaitingRoomResult(tagSDKERR, const char* /*message*/, unsigned int /*isOpen*/) {}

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
    virtual void OnSwitchRoleNotify(const tagSwitchRoleNotify*) {}
    virtual void OnInviteShareNotify(const tagInviteShareInfo*) {}
    virtual void OnAnswerShareNotify(unsigned int /*userId*/, tagSDKERR) {}
    virtual void OnRecordWhenEndConfNotify(const tagRecordWhenEndInfo*) {}

    virtual void OnRealTimeSubtitleNotify(const tagRealTimeSubtitleInfo*) {}
    virtual void OnSubtitleNotify(const tagSubtitleInfo*) {}

    /// The reason is a tagLocalRecordStopReason.
    virtual void OnLocalRecordStopNotify(unsigned int /*reason*/) {}
    /// Comes after the result of inviting: who of them can be reached.
    virtual void OnAsyncAddAttendeeResult(const tagAddAttendeeResultList*) {}
    virtual void OnSpecifiedAttendeeLeaveNotify(unsigned int /*userId*/) {}
    virtual void OnLocalRecordStateNotify(const tagLocalRecordPathInfo*) {}

    /// Somebody wants to draw on the user's share. Where the media engine carries the shares, that has been
    /// allowed already: see qvo_conf_response_annotation_request.
    virtual void OnRecvRequestAnnotationNotify() {}

    // Breakout conferences
    virtual void OnBreakoutConfSettingNotify(const tagBreakoutConfSetting*) {}
    virtual void OnAttendeeListSupportBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    /// Never called.
    virtual void OnAttendeesListBeforeBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    virtual void OnSubConfListInBreakoutConfNotify(const tagConfInfoInBreakoutConf*) {}
    virtual void OnOnlineAttendeeListInBreakoutConfNotify(const tagBreakoutConfAttendeesList*) {}
    /// A host moves the user, or ends the groups (OnStopBreakoutConfNotify): the client leads him there.
    /// While he is still on his way, it is told once he has arrived.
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

    /// Never called.
    virtual void OnWebsocketAuthFail() {}
    /// Never called.
    virtual void OnRequestAnnotationResult(tagSDKERR, const char* /*message*/, unsigned int /*userId*/) {}
    virtual void OnLocalRecordingError(tagLocalRecordingErrorType) {}
    /// Never called.
    virtual void OnAppDataMaxRecvBandWidthChange(unsigned int /*bandWidth*/) {}

    /// What others have written. The user's own messages do not come back.
    virtual void OnChatMessageRefreshNotify(const tagLatestChatMessageInfo*) {}
    virtual void OnAppNotify(const tagAppNotifyList*) {}
    virtual void OnVirtualHumanDriveInfoNotify(const tagVirtualHumanDriveInfoNotifyList*) {}
    virtual void OnReQueryChatMessageNotify() {}

    /// Somebody who was let in waits again.
    virtual void OnAllowWaitingAttendeeEnterNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnMoveBreakoutConfAttendeeNotify(const tagMoveBreakoutConfAttendeeNotifyInfo*) {}

    virtual void OnInviteIntelligentAssistantRequestNotify(const tagIntelligentAssistantRequestParam*) {}
    virtual void OnAnswerInviteIntelligentAssistantRequestNotify(const tagAnswerParam*) {}

protected:
    ~IQvoConfCtrlNotifyCallback() = default;
};

class IQvoPrivateConfCtrlResultCallback {
public:
    virtual void OnAddAttendeeWithPwdResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAiConfRecordResult(tagSDKERR, const char* /*message*/, unsigned int /*isOpen*/) {}
    virtual void OnSetChatPermissionResult(tagSDKERR, const char* /*message*/, ChatPermission) {}
    virtual void OnSetExtendConfDurationResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnSetAnnotationPermissionResult(tagSDKERR, const char* /*message*/,
                                                 unsigned int /*isConfLevel*/) {}
    virtual void OnSetMultiShareTypeResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoPrivateConfCtrlResultCallback() = default;
};

class IQvoPrivateConfCtrlNotifyCallback {
public:
    // What a local recording would write. These four are never called: pictures of others go into windows
    virtual void OnLocalRecordVideoFrameNotify(tagVideoFrameData*) {}
    virtual void OnLocalRecordAudioFrameNotify(tagAudioFrameData*) {}
    virtual void OnLocalRecordDataFrameNotify(tagVideoFrameData*) {}
    virtual void OnLocalRecordImageFrameNotify(tagVideoFrameData*) {}

    /// The conference is running out of time.
    virtual void OnExtendConfNotify(const tagConfEndNotifyInfo*) {}
    virtual void OnEndBreakoutConfNotify() {}
    /// The conference has documents. The library asks for the right to edit them by itself:
    /// OnApplyDocOperateRightResult follows.
    virtual void OnApplicationNotify(const char* /*json*/) {}
    virtual void OnStartAudioMixResult(tagSDKERR, const char* /*message*/, int /*sampleRate*/) {}

protected:
    ~IQvoPrivateConfCtrlNotifyCallback() = default;
};

}  // namespace QVOSDK
