#pragma once

// What changes in a running conference. Register the objects with IConfState, which also answers what each
// value is now; the rules are those of the device callbacks. A value is reported when it changes, and what
// differs from the last conference once more on joining.

#include "qvo/result_codes.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/share_records.h"
#include "qvo/sdk/subtitle.h"
#include "qvo/sdk/views.h"
#include "qvo/sdk/waiting_room.h"

namespace QVOSDK {

class IQvoConfStateNotifyCallback {
public:
    // The conference and the user
    virtual void OnMeetingInfoChanged(const tagMeetingInfo* info) = 0;
    virtual void OnSelfHandupChanged(unsigned int isHandup) = 0;
    virtual void OnSelfNameChanged(const tagNameInfo* info) = 0;
    /// A tagConfRole.
    virtual void OnSelfRoleChanged(unsigned int role) = 0;
    virtual void OnSelfHasCloudRecordPermissionChanged(unsigned int permission) = 0;
    virtual void OnSelfHasCloudLivePermissionChanged(unsigned int /*permission*/) {}
    virtual void OnSelfHasLocalRecordPermissionChanged(unsigned int permission, unsigned int hostChanged) = 0;
    virtual void OnSelfLocalRecordStateChanged(unsigned int state) = 0;
    virtual void OnSelfShareStateChanged(unsigned int isSharing) = 0;
    virtual void OnSelfIsInviteShareChanged(unsigned int isInviteShare) = 0;
    virtual void OnSelfShareModeChanged(tagConfShareMode) {}
    virtual void OnSelfAskHelpStatusChange(AskHelpStateType) {}
    virtual void OnSelfHasRetrieveHostPermissionChanged(unsigned int /*permission*/) {}

    // What everybody sees, hears and may do
    /// A tagConfModeType.
    virtual void OnConfModeTypeChanged(unsigned int modeType) = 0;
    virtual void OnConfHasHostChanged(unsigned int hasHost) = 0;
    virtual void OnMultiShareTypeChanged(tagMultiShareType) {}
    /// 0: there is none.
    virtual void OnConfHostChanged(unsigned int userId) = 0;
    virtual void OnConfBroadcastInfoChanged(const tagBroadcastInfo* info) = 0;
    virtual void OnConfBroadcastAuxPicInfoChanged(const tagBroadcastAuxPicInfo*) {}
    virtual void OnConfRollCallInfoChanged(const tagRollCallInfo* info) = 0;
    virtual void OnConfIsAllMutedChanged(unsigned int isAllMuted) = 0;
    virtual void OnConfIsSupportSubtitleChanged(unsigned int isSupport) = 0;
    virtual void OnConfIsAllowUnmuteChanged(unsigned int isAllow) = 0;
    virtual void OnConfIsLockedChanged(unsigned int isLocked) = 0;
    virtual void OnConfIsShareLockedChanged(unsigned int isLocked) = 0;
    virtual void OnChatPermissionChanged(ChatPermission) {}
    virtual void OnConfIsPausedChanged(unsigned int isPaused) = 0;
    virtual void OnConfSupportWatermarkChanged(unsigned int isSupport) = 0;
    /// For a conference in a virtual meeting room.
    virtual void OnConfVmrMaxDurationChanged(unsigned int duration) = 0;
    virtual void OnConfSupportCohostChanged(unsigned int isSupport) = 0;

    virtual void OnConfAttendeeSizeChanged(const tagAttendeeSizeInfo* info) = 0;
    virtual void OnConfHandupInfoChanged(const tagConfHandupInfo* info) = 0;
    virtual void OnConfVideoResolutionChanged(const tagVideoResolutionList*) {}

    // Recording and live streaming
    virtual void OnConfLocalRecordChanged(const tagLocalRecordInfo* info) = 0;
    virtual void OnRecordPictureLayoutAbilitiesChanged(const tagRecordTaskInfo*) {}
    virtual void OnRecordShareVideoChanged(unsigned int /*isRecorded*/) {}
    virtual void OnLiveAddrTypeChanged(const tagLiveAddrTypeInfoList*) {}
    virtual void OnConfCloudRecordChanged(const tagCloudRecordInfo* info) = 0;
    virtual void OnConfPermissionChanged(const tagConfPermissionModeList*) {}
    virtual void OnConfCloudRecordErrorNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnParticipantReachMaxNumNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnConfCloudLiveChanged(tagCloudLiveStatus) {}
    virtual void OnConfLiveTypeChanged(tagConfLiveType) {}

    /// No media arrives; the conference ends itself when that lasts.
    virtual void OnConfNoStreamNotify(unsigned int seconds) = 0;

    // People
    virtual void OnAttendeeListChanged(const tagAttendeeList* list) = 0;
    virtual void OnVideoAttendeeListChanged(const tagAttendeeList* list) = 0;
    virtual void OnSpeakerListChanged(const tagSpeakerList* list) = 0;

    /// A tagConfAllowJoinUserType.
    virtual void OnConfAllowJoinTypeChanged(unsigned int type) = 0;
    virtual void OnSupportInviteShareChanged(unsigned int isSupport) = 0;

    // Protection of what is shown
    virtual void OnConfForbiddenScreenShotsChanged(unsigned int /*isForbidden*/) {}  ///< never called
    virtual void OnConfForbiddenScreenShotsEnableChanged(tagForbiddenScreenShotsEnableType) {}
    virtual void OnConfWaterMarkEnableChanged(tagWaterMarkEnableType) {}
    virtual void OnConfDataGuardAudioEnableChanged(unsigned int /*isEnabled*/) {}
    virtual void OnConfDataGuardVideoEnableChanged(unsigned int /*isEnabled*/) {}

    virtual void OnLiveWebinarAudienceInfo(const tagLiveWebinarInfo*) {}
    virtual void OnShareStateForLiveWebinarAudience(tagLiveWebinarShareInfo*) {}
    virtual void OnConfOnlyAllowOpenCameraChanged(unsigned int /*isOnly*/) {}
    virtual void OnConfEnableCancelShareChanged(unsigned int /*isEnabled*/) {}

    virtual void OnCustomMultiPicChanged(const CustomMultiPicInfo* info) = 0;
    /// A tagCommercialStatusType.
    virtual void OnCommercialStatusChanged(unsigned int status) = 0;
    /// Who is in the large view.
    virtual void OnMajorVideoUserChanged(unsigned int userId) = 0;

    // Microphones and cameras
    virtual void OnInviteOpenMicNotify(unsigned int isOpen, unsigned int openType,
                                       unsigned int inviterUserId) = 0;
    virtual void OnInvitedOpenMicAsChairNotify(unsigned int /*isOpen*/, unsigned int /*inviterUserId*/) {}
    virtual void OnRefuseOpenMicNotify(unsigned int userId) = 0;
    virtual void OnInviteOpenCameraNotify(unsigned int isOpen, unsigned int inviterUserId,
                                          unsigned int inviteReason) = 0;
    virtual void OnRefuseOpenCameraNotify(unsigned int userId) = 0;
    virtual void OnIsInviteOpenMicChanged(unsigned int isInvite) = 0;
    virtual void OnConfIsAllowRenameChanged(unsigned int /*isAllow*/) {}
    virtual void OnEnableForceCloseCameraChanged(unsigned int isEnabled) = 0;
    virtual void OnEnableAllowOpenCameraChanged(unsigned int isEnabled) = 0;

    // The waiting room
    virtual void OnConfSupportWaitingRoomChanged(unsigned int isSupport) = 0;
    virtual void OnConfIsOpenWaitingRoomChanged(unsigned int isOpen) = 0;
    virtual void OnWaitingListChanged(const tagAttendeeList* list) = 0;

    virtual void OnAudioQualityNotify(const tagAudioQualityInfo*) {}
    virtual void OnAudioEchoDetectedNotify(const tagAudioEchoDetectedInfo*) {}
    virtual void OnAudioBGMDetectResult() {}
    virtual void OnAudioRecvShareSound(const tagAudioShareAudioInfo*) {}

    // Webinars
    virtual void OnSelfAllowSpeakChanged(unsigned int isAllow) = 0;
    virtual void OnSelfCanSwitchToAudienceChanged(unsigned int canSwitch) = 0;
    virtual void OnConfAudienceSizeChanged(unsigned int size) = 0;
    /// A tagAudienceLayoutType.
    virtual void OnConfAudienceVideoLayoutChanged(unsigned int layout) = 0;
    virtual void OnConfIsAllowAudienceJoinChanged(unsigned int isAllow) = 0;
    virtual void OnAudienceListChanged(const tagAttendeeList* list) = 0;
    virtual void OnAudienceInfoSizeChanged(const tagShowAudienceSizeInfo* info) = 0;
    virtual void OnAudienceListLimitChanged(unsigned int /*limit*/) {}

    // Interpretation
    virtual void OnConfSimuInterpretChanged(const tagSimuInterpretInfo* info) = 0;
    virtual void OnVirtualHumanDriveStateChanged(unsigned int /*isDrive*/) {}
    virtual void OnConfIsSimuInterpretOpenedChanged(unsigned int isOpened) = 0;
    virtual void OnSelfInterpretationChanged(const tagInterpreterInfo* info) = 0;

    virtual void OnConfSupportSimuInterpretChanged(unsigned int /*isSupport*/) {}
    virtual void OnEnableOriginVoiceChanged(unsigned int /*isEnabled*/) {}

    virtual void OnIsAllowOpenCameraChanged(unsigned int /*isAllow*/) {}
    virtual void OnSensitiveWordChanged(const tagSensitiveWordList*) {}
    virtual void OnSupportAnnotationPermissionChanged(unsigned int /*isSupport*/) {}

    // The way into the conference
    virtual void OnJoinStatusChanged(tagJoinStatusType) {}
    virtual void OnEnableRequestAnnotationNotify(unsigned int /*isEnabled*/) {}
    virtual void OnEnableAnnotatorDynamicBackgroundNotify(unsigned int /*isEnabled*/) {}
    virtual void OnGuestWaitingBeforeConfInfoChanged(const tagGuestWaitingBeforeConfInfo*) {}
    virtual void OnAudienceWaitingInfoChanged(const tagAudienceWaitingInfo*) {}

    virtual void OnBreakoutConfStateChanged(BreakoutConfStatus) {}
    virtual void OnOnlyOpenCameraShowStateChanged(OnlyOpenCameraShowState) {}
    virtual void OnServerMultiPicChanged(const tagServerMultiPicInfo*) {}
    virtual void OnInterruptSharePermissionChanged(tagInterruptSharePermission) {}

    virtual void OnOperateNetworkErrNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnTransferChairManNotify(const tagTransferChairManResultInfo*) {}
    /// Whether the conference server can be reached.
    virtual void OnConfCtrlStateNotify(unsigned int /*state*/) {}
    /// It can be reached for the first time in this conference.
    virtual void OnConfCtrlFirstEstablishNotify() {}

    virtual void OnViewShareStateChangedNotify(unsigned int /*state*/) {}
    virtual void OnForbiddenMobileViewShareStateChangedNotify(unsigned int /*isForbidden*/) {}
    virtual void OnConfIsSupportCloudVirtualBackgroundChanged(unsigned int /*isSupport*/) {}

    virtual void OnSummaryStateChangedNotify(tagSummaryState) {}
    virtual void OnConfIsAutoMuteChanged(unsigned int /*isAutoMute*/) {}
    virtual void OnConfIsHardTerminalAutoMuteChanged(unsigned int /*isAutoMute*/) {}
    virtual void OnConfIsInviteMobileAutoMuteChanged(unsigned int /*isAutoMute*/) {}

    virtual void OnSimultaneousInterpretationTypeChanged(tagSimultaneousInterpretType) {}
    virtual void OnSelfConstantInfoChanged(const tagSelfConstantInfo*) {}

    // The assistant
    virtual void OnConfIsIntelligentAssistantOpenedChanged(unsigned int /*isOpened*/) {}
    virtual void OnConfIsSupportIntelligentAssistantChanged(unsigned int /*isSupport*/) {}
    virtual void OnIntelligentAssistantStateNotify(tagIntelligentAssistantState) {}
    virtual void OnIntelligentAssistantErrorNotify(tagSDKERR) {}
    virtual void OnQuestionAnswerModeChangedNotify(tagQuestionAnswerMode) {}

    virtual void OnSupportSecondaryDialingNotify(unsigned int /*isSupport*/) {}
    virtual void OnConfSubtitleLanguageSrcChanged(const tagConfSubtitleLanguageInfoList*) {}
    virtual void OnConfSubtitleLanguageDstChanged(const tagConfSubtitleLanguageInfoList*) {}

    virtual void OnResourceUsageStateChanged(const tagResourceUsageChangedInfoList*) {}
    virtual void OnConfAudioSubscribeControlChanged(unsigned int /*isSupport*/) {}
    virtual void OnConfAudioRecordStateChanged(tagAudioRecordState) {}
    virtual void OnRecordAuxAddVideoPicChanged(unsigned int /*value*/, tagLayoutConfigRange) {}
    virtual void OnSelfPermissionListChanged(const tagForbiddenList*, tagPermissionChangeReason) {}

protected:
    ~IQvoConfStateNotifyCallback() = default;
};

/// About one kind of video window. There is one object for the own picture, one for the large view, one for
/// the small ones and one for received shares; the same object may serve for all.
class IQvoVideoInfoNotifyCallback {
public:
    virtual void OnVideoNameChanged(unsigned int userId, const char* name) = 0;
    virtual void OnVideoAudioStateChanged(unsigned int userId, unsigned int isMute,
                                          unsigned int audioState) = 0;
    virtual void OnVideoHandupChanged(unsigned int userId, unsigned int isHandup) = 0;
    /// The video of whoever speaks is highlighted; 0 is nobody.
    virtual void OnVideoMaxSpeakerChanged(unsigned int userId) = 0;
    /// The picture is on its way.
    virtual void OnVideoProcessCircleChanged(unsigned int userId, unsigned int isProcessing) = 0;
    /// A StreamType.
    virtual void OnVideoStreamTypeChanged(unsigned int userId, unsigned int streamType) = 0;
    virtual void OnVideoNetQualityChanged(unsigned int userId, unsigned int level) = 0;
    virtual void OnVideoPriorityChanged(unsigned int /*userId*/, unsigned int /*viewPriority*/) {}
    virtual void OnVideoCallStatusChanged(unsigned int /*userId*/, tagTelCallStatusType) {}

protected:
    ~IQvoVideoInfoNotifyCallback() = default;
};

class IQvoPrivateConfStateNotifyCallback {
public:
    virtual void OnConfSupportAiRecordChanged(unsigned int isSupport) = 0;
    virtual void OnVoteInfoNotify(const tagVoteInfo*) {}
    virtual void OnAnnotationPermissionChanged(AnnotationPermission, unsigned int /*isConfLevel*/) {}
    virtual void OnConfMediaFlowModeChanged(tagConfMediaFlowMode) {}  ///< never called
    /// Never called.
    virtual void OnConfSupportAudioTnrInMediaSeparateNotify(unsigned int /*isSupport*/) {}
    /// What happens in the conference, for applications that hand it on.
    virtual void OnConfEventInfoNotify(const char* /*json*/) {}
    /// Some participants encrypt their voice by a chip, and some do not.
    virtual void OnChipEncryptInconsistentNotify() {}

protected:
    ~IQvoPrivateConfStateNotifyCallback() = default;
};

}  // namespace QVOSDK
