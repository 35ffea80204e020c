#pragma once

// Results of conference control, and requests of other participants to the user. Register the objects with
// IConfCtrl; the rules are those of device_callbacks.h. Most of this is reported only while both public
// objects are registered.
//
// Each request that was sent has one result. Its message may be empty, and after a failure its record may be
// null.

#include "qvo/result_codes.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/chat.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/frame_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/subtitle.h"

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

class IQvoConfCtrlResultCallback {
public:
    virtual void OnSetAudienceLayoutResult(tagSDKERR result, const char* message) {}
    virtual void OnHangupAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnDeleteAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnAddAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnLockConfResult(tagSDKERR result, const char* message) {}
    virtual void OnLockShareResult(tagSDKERR result, const char* message, unsigned int isLocked) {}
    virtual void OnLockShareExResult(tagSDKERR result, const char* message, unsigned int isLocked) {}

    /// Also comes with SDKERR_DIGITAL_HUMAN if the speech service of the digital human that speaks for the
    /// user cannot be reached or goes on failing. The user then goes on interpreting without it, with a
    /// closed microphone.
    virtual void OnInterpreterConfirmResult(tagSDKERR result, const char* message) {}
    /// After a success, `channel` is the language channel that the user hears now. After a failure, and if an
    /// interpreter still hears the same channel, it has no meaning.
    virtual void OnSetLanguageChannelResult(tagSDKERR result, const char* message, unsigned int channel) {}

    virtual void OnGrantLocalRecordPermissionResult(tagSDKERR result, const char* message,
                                                    const tagGrantLocalRecordResult* info) {}
    virtual void OnSetLocalRecordModeResult(tagSDKERR result, const char* message,
                                            unsigned int clientRecordMode) {}
    virtual void OnSwitchRoleByChairmanResult(tagSDKERR result, const char* message,
                                              const tagSwitchRoleResult* info) {}
    /// `cloudRecordType` is a tagQvoCloudRecordType. In a breakout conference and in the waiting room, a late
    /// answer may be about the recording of the main conference.
    virtual void OnOperateCloudRecordResult(tagSDKERR result, const char* message,
                                            unsigned int cloudRecordType) {}
    virtual void OnOperateCloudLiveResult(tagSDKERR result, const char* message,
                                          tagCloudLiveType cloudLiveType) {}

    virtual void OnBroadcastAttendeeResult(tagSDKERR result, const char* message,
                                           unsigned int isBroadcasting) {}
    virtual void OnBroadcastAuxPicResult(tagSDKERR result, const char* message, unsigned int isBroadcasting) {
    }
    virtual void OnAllowAudienceJoinResult(tagSDKERR result, const char* message, unsigned int isAllow) {}
    virtual void OnAllowAudienceSpeakResult(tagSDKERR result, const char* message, unsigned int isAllow) {}
    virtual void OnMuteConfResult(tagSDKERR result, const char* message, unsigned int isMute) {}

    virtual void OnRequestChairmanResult(tagSDKERR result, const char* message) {}
    virtual void OnReleaseChairmanResult(tagSDKERR result, const char* message) {}
    virtual void OnTransferChairmanResult(tagSDKERR result, const char* message) {}
    virtual void OnRetrieveChairmanResult(tagSDKERR result, const char* message) {}

    virtual void OnHandsUpResult(tagSDKERR result, const char* message, unsigned int isHandup) {}
    virtual void OnMuteAttendeeResult(tagSDKERR result, const char* message, unsigned int isMute) {}
    virtual void OnModifyUnmuteResult(tagSDKERR result, const char* message, unsigned int allowUnmute) {}
    virtual void OnSetCohostResult(tagSDKERR result, const char* message, const tagSetCohostResult* info) {}
    virtual void OnRenameAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnAllowAttendeeRenameResult(tagSDKERR result, const char* message, unsigned int isAllow) {}
    virtual void OnPauseConfResult(tagSDKERR result, const char* message, unsigned int isPaused) {}

    virtual void OnInviteShareResult(tagSDKERR result, const char* message, const tagShareStateInfo* info) {}
    virtual void OnAnswerShareResult(tagSDKERR result, const char* message, const tagShareStateInfo* info) {}

    virtual void OnAllowWaitingAttendeeEnterResult(tagSDKERR result, const char* message) {}
    virtual void OnAllowAllWaitingAttendeeEnterResult(tagSDKERR result, const char* message) {}
    virtual void OnSetCallInRestrictionResult(tagSDKERR result, const char* message,
                                              unsigned int restriction) {}

    virtual void OnEndConfResult(tagSDKERR result, const char* message) {}
    virtual void OnOpenSubtitleResult(tagSDKERR result, const char* message, unsigned int isOpen) {}
    virtual void OnLeaveConfResult(tagSDKERR result, const char* message) {}
    virtual void OnRefuseOpenMicResult(tagSDKERR result, const char* message) {}
    virtual void OnInviteOpenCameraResult(tagSDKERR result, const char* message) {}
    virtual void OnRefuseOpenCameraResult(tagSDKERR result, const char* message) {}
    virtual void OnSetCameraPermissionResult(tagSDKERR result, const char* message, unsigned int permission) {
    }
    virtual void OnAllowAttendeeOpenCameraResult(tagSDKERR result, const char* message) {}

    virtual void OnRemoveWaitingAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnRemoveAllWaitingAttendeeResult(tagSDKERR result, const char* message) {}
    virtual void OnMoveToWaitingRoomResult(tagSDKERR result, const char* message) {}
    virtual void OnOpenWaitingRoomResult(tagSDKERR result, const char* message, unsigned int isOpen) {}

    // Breakout conferences
    virtual void OnCreateBreakoutConfResult(tagSDKERR result, const char* message) {}
    virtual void OnSetBreakoutConfBasicSettingResult(tagSDKERR result, const char* message) {}
    virtual void OnControlBreakoutConfResult(tagSDKERR result, const char* message,
                                             ControlBreakoutType type) {}
    virtual void OnMoveAttendeeBeforeBreakoutConfResult(tagSDKERR result, const char* message) {}
    virtual void OnSetConfPermissionModeResult(tagSDKERR result, const char* message) {}
    virtual void OnGrantAttendeePermissionResult(tagSDKERR result, const char* message) {}
    virtual void OnAddBreakoutSubConfResult(tagSDKERR result, const char* message) {}
    virtual void OnModifyBreakoutSubConfResult(tagSDKERR result, const char* message) {}
    virtual void OnDeleteBreakoutSubConfResult(tagSDKERR result, const char* message) {}
    virtual void OnAskHelpResult(tagSDKERR result, const char* message, const tagAskHelpResult* info) {}
    virtual void OnAnswerHelpResult(tagSDKERR result, const char* message, const tagAnswerHelpResult* info) {}
    virtual void OnMoveAttendeeInBreakoutConfResult(tagSDKERR result, const char* message,
                                                    const tagMoveBreakoutConfAttendeeResult* info) {}
    virtual void OnSubscribeConfNotifysResult(tagSDKERR result, const char* message) {}
    virtual void OnJoinBreakoutConfSuccess(const tagJoinConfResultInfo* info) {}

    virtual void OnRequestLocalRecordPermissionResult(tagSDKERR result, const char* message) {}
    virtual void OnRequestStartCloudRecordResult(tagSDKERR result, const char* message) {}
    virtual void OnModifyInterruptSharePermissionResult(tagSDKERR result, const char* message,
                                                        tagInterruptSharePermission permission) {}

    virtual void OnSendChatMessageResult(tagSDKERR result, const char* message,
                                         const tagSendChatMessageResultInfo* info) {}
    virtual void OnQueryChatMessageResult(tagSDKERR result, const char* message,
                                          const tagQueryChatMessageResultInfo* info) {}

    virtual void OnSwitchProjectionToConfResult(tagSDKERR result, const char* message) {}
    virtual void OnEndProjectionConfResult(tagSDKERR result, const char* message) {}

    virtual void OnSetAutoMuteResult(tagSDKERR result, const char* message) {}
    virtual void OnSetForbiddenScreenShotsEnableResult(tagSDKERR result, const char* message) {}
    virtual void OnSetWaterMarkEnableResult(tagSDKERR result, const char* message) {}
    virtual void OnSetDataGuardAudioEnableResult(tagSDKERR result, const char* message,
                                                 unsigned int isEnabled) {}
    virtual void OnSetDataGuardVideoEnableResult(tagSDKERR result, const char* message,
                                                 unsigned int isEnabled) {}
    virtual void OnSetCustomInfoResult(tagSDKERR result, const char* message) {}

    virtual void OnInviteIntelligentAssistantResult(tagSDKERR result, const char* message) {}
    virtual void OnOperateIntelligentAssistantResult(tagSDKERR result, const char* message) {}
    virtual void OnRequestInviteIntelligentAssistantResult(tagSDKERR result, const char* message) {}
    virtual void OnSetQuestionAnswerModeResult(tagSDKERR result, const char* message) {}

    virtual void OnCallSecondaryDialingResult(tagSDKERR result, const char* message) {}
    virtual void OnSetConfRecordPictureLayoutConfigResult(tagSDKERR result, const char* message) {}

    virtual void OnRequestPermissionResult(tagSDKERR result, const char* message,
                                           tagPermissionPoint permissionPoint) {}
    virtual void OnAnswerPermissionRequestResult(tagSDKERR result, const char* message,
                                                 tagPermissionPoint permissionPoint) {}

protected:
    ~IQvoConfCtrlResultCallback() = default;
};

class IQvoConfCtrlNotifyCallback {
public:
    virtual void OnSwitchRoleNotify(const tagSwitchRoleNotify* info) {}
    virtual void OnInviteShareNotify(const tagInviteShareInfo* info) {}
    virtual void OnAnswerShareNotify(unsigned int userId, tagSDKERR result) {}
    virtual void OnRecordWhenEndConfNotify(const tagRecordWhenEndInfo* info) {}

    /// The main speaker's words while they are being said: the same line comes again, longer or corrected.
    /// Lines of other speakers come only when they are complete, in OnSubtitleNotify.
    virtual void OnRealTimeSubtitleNotify(const tagRealTimeSubtitleInfo* info) {}
    /// A complete line of any speaker.
    virtual void OnSubtitleNotify(const tagSubtitleInfo* info) {}

    /// `reason` is a tagLocalRecordStopReason.
    virtual void OnLocalRecordStopNotify(unsigned int reason) {}
    /// Comes after OnAddAttendeeResult, and tells which people can be reached.
    virtual void OnAsyncAddAttendeeResult(const tagAddAttendeeResultList* list) {}
    virtual void OnSpecifiedAttendeeLeaveNotify(unsigned int userId) {}
    virtual void OnLocalRecordStateNotify(const tagLocalRecordPathInfo* info) {}

    /// Another participant wants to draw on the user's share. Where the media engine carries the shares, the
    /// library has already allowed it: see qvo_conf_response_annotation_request.
    virtual void OnRecvRequestAnnotationNotify() {}

    // Breakout conferences
    virtual void OnBreakoutConfSettingNotify(const tagBreakoutConfSetting* info) {}
    virtual void OnAttendeeListSupportBreakoutConfNotify(const tagBreakoutConfAttendeesList* list) {}
    /// Never called.
    virtual void OnAttendeesListBeforeBreakoutConfNotify(const tagBreakoutConfAttendeesList* list) {}
    virtual void OnSubConfListInBreakoutConfNotify(const tagConfInfoInBreakoutConf* info) {}
    virtual void OnOnlineAttendeeListInBreakoutConfNotify(const tagBreakoutConfAttendeesList* list) {}
    /// A host moves the user to another conference, or ends the breakout conferences
    /// (OnStopBreakoutConfNotify). The library does not move the user by itself: call
    /// IConfCtrl::JoinBreakoutConfById or ReturnMainconf. If the user is joining a conference at that moment,
    /// it comes after the join.
    virtual void OnMoveAttendeeInBreakoutConfNotify(const tagMoveBreakoutConfAttendeeInfo* info) {}
    virtual void OnAskHelpNotify(const tagAskHelpParam* param) {}
    virtual void OnAnswerHelpNotify(const tagAnswerHelpParam* param) {}

    // Requests to the host, and the answers
    virtual void OnPermissionRequestNotify(const tagPermissionRequestParam* param) {}
    virtual void OnAnswerForbiddenRequestNotify(const tagPermissionAnswerParam* param) {}
    virtual void OnStopBreakoutConfNotify() {}

    virtual void OnScanJoinConfNotify(const tagScanJoinConfResultParam* param) {}
    virtual void OnBreakoutConfConnectedNotify(const tagConfConnectedInfo* info) {}
    virtual void OnLocalRecordPermissionRequestNotify(const tagRecordRequestParam* param) {}
    virtual void OnStartCloudRecordRequestNotify(const tagRecordRequestParam* param) {}
    virtual void OnAnswerLocalRecordPermissionRequestNotify(const tagAnswerParam* param) {}
    virtual void OnAnswerStartCloudRecordRequestNotify(const tagAnswerParam* param) {}

    /// Never called.
    virtual void OnWebsocketAuthFail() {}
    /// Never called.
    virtual void OnRequestAnnotationResult(tagSDKERR result, const char* message, unsigned int userId) {}
    virtual void OnLocalRecordingError(tagLocalRecordingErrorType errorType) {}
    /// Never called.
    virtual void OnAppDataMaxRecvBandWidthChange(unsigned int bandWidth) {}

    /// New messages of other participants. The user's own messages do not come.
    virtual void OnChatMessageRefreshNotify(const tagLatestChatMessageInfo* info) {}
    virtual void OnAppNotify(const tagAppNotifyList* list) {}
    virtual void OnVirtualHumanDriveInfoNotify(const tagVirtualHumanDriveInfoNotifyList* list) {}
    virtual void OnReQueryChatMessageNotify() {}

    /// A participant who was let in from the waiting room has not joined the conference, and waits there
    /// again.
    virtual void OnAllowWaitingAttendeeEnterNotify(tagSDKERR result, const char* message) {}
    virtual void OnMoveBreakoutConfAttendeeNotify(const tagMoveBreakoutConfAttendeeNotifyInfo* info) {}

    virtual void OnInviteIntelligentAssistantRequestNotify(const tagIntelligentAssistantRequestParam* param) {
    }
    virtual void OnAnswerInviteIntelligentAssistantRequestNotify(const tagAnswerParam* param) {}

protected:
    ~IQvoConfCtrlNotifyCallback() = default;
};

class IQvoPrivateConfCtrlResultCallback {
public:
    virtual void OnAddAttendeeWithPwdResult(tagSDKERR result, const char* message) {}
    virtual void OnAiConfRecordResult(tagSDKERR result, const char* message, unsigned int isOpen) {}
    virtual void OnSetChatPermissionResult(tagSDKERR result, const char* message, ChatPermission permission) {
    }
    virtual void OnSetExtendConfDurationResult(tagSDKERR result, const char* message) {}
    virtual void OnSetAnnotationPermissionResult(tagSDKERR result, const char* message,
                                                 unsigned int isConfLevel) {}
    virtual void OnSetMultiShareTypeResult(tagSDKERR result, const char* message) {}

protected:
    ~IQvoPrivateConfCtrlResultCallback() = default;
};

class IQvoPrivateConfCtrlNotifyCallback {
public:
    // The sound and pictures of a local recording. These four are never called: pictures of others are only
    // shown in windows
    virtual void OnLocalRecordVideoFrameNotify(tagVideoFrameData* frame) {}
    virtual void OnLocalRecordAudioFrameNotify(tagAudioFrameData* frame) {}
    virtual void OnLocalRecordDataFrameNotify(tagVideoFrameData* frame) {}
    virtual void OnLocalRecordImageFrameNotify(tagVideoFrameData* frame) {}

    /// The conference will end soon, because its time is over.
    virtual void OnExtendConfNotify(const tagConfEndNotifyInfo* info) {}
    virtual void OnEndBreakoutConfNotify() {}
    /// The conference has documents. The library then asks for the right to edit them, and
    /// OnApplyDocOperateRightResult follows.
    virtual void OnApplicationNotify(const char* json) {}
    virtual void OnStartAudioMixResult(tagSDKERR result, const char* message, int sampleRate) {}

protected:
    ~IQvoPrivateConfCtrlNotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
