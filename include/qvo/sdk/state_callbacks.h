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
    virtual void OnMeetingInfoChanged(const tagMeetingInfo*) {}
    virtual void OnSelfHandupChanged(unsigned int /*isHandup*/) {}
    virtual void OnSelfNameChanged(const tagNameInfo*) {}
    /// A tagConfRole.
    virtual void OnSelfRoleChanged(unsigned int /*role*/) {}
    virtual void OnSelfHasCloudRecordPermissionChanged(unsigned int /*permission*/) {}
    virtual void OnSelfHasCloudLivePermissionChanged(unsigned int /*permission*/) {}
    virtual void OnSelfHasLocalRecordPermissionChanged(unsigned int /*permission*/,
                                                       unsigned int /*hostChanged*/) {}
    /// 0 none, 1 running, 2 paused.
    virtual void OnSelfLocalRecordStateChanged(unsigned int /*state*/) {}
    virtual void OnSelfShareStateChanged(unsigned int /*isSharing*/) {}
    virtual void OnSelfIsInviteShareChanged(unsigned int /*isInviteShare*/) {}
    virtual void OnSelfShareModeChanged(tagConfShareMode) {}
    virtual void OnSelfAskHelpStatusChange(AskHelpStateType) {}
    virtual void OnSelfHasRetrieveHostPermissionChanged(unsigned int /*permission*/) {}

    // What everybody sees, hears and may do
    /// A tagConfModeType.
    virtual void OnConfModeTypeChanged(unsigned int /*modeType*/) {}
    virtual void OnConfHasHostChanged(unsigned int /*hasHost*/) {}
    virtual void OnMultiShareTypeChanged(tagMultiShareType) {}
    /// 0: there is none.
    virtual void OnConfHostChanged(unsigned int /*userId*/) {}
    virtual void OnConfBroadcastInfoChanged(const tagBroadcastInfo*) {}
    virtual void OnConfBroadcastAuxPicInfoChanged(const tagBroadcastAuxPicInfo*) {}
    virtual void OnConfRollCallInfoChanged(const tagRollCallInfo*) {}
    virtual void OnConfIsAllMutedChanged(unsigned int /*isAllMuted*/) {}
    virtual void OnConfIsSupportSubtitleChanged(unsigned int /*isSupport*/) {}
    /// 0: only hosts and interpreters may open their microphones. It is up to the application to hold the
    /// user to it: the library opens his when asked to. So it is with cameras (OnIsAllowOpenCameraChanged).
    virtual void OnConfIsAllowUnmuteChanged(unsigned int /*isAllow*/) {}
    virtual void OnConfIsLockedChanged(unsigned int /*isLocked*/) {}
    virtual void OnConfIsShareLockedChanged(unsigned int /*isLocked*/) {}
    virtual void OnChatPermissionChanged(ChatPermission) {}
    virtual void OnConfIsPausedChanged(unsigned int /*isPaused*/) {}
    virtual void OnConfSupportWatermarkChanged(unsigned int /*isSupport*/) {}
    /// For a conference in a virtual meeting room.
    virtual void OnConfVmrMaxDurationChanged(unsigned int /*duration*/) {}
    virtual void OnConfSupportCohostChanged(unsigned int /*isSupport*/) {}

    virtual void OnConfAttendeeSizeChanged(const tagAttendeeSizeInfo*) {}
    virtual void OnConfHandupInfoChanged(const tagConfHandupInfo*) {}
    virtual void OnConfVideoResolutionChanged(const tagVideoResolutionList*) {}

    // Recording and live streaming
    /// Not on the second media engine, where only GetConfLocalRecord tells it.
    virtual void OnConfLocalRecordChanged(const tagLocalRecordInfo*) {}
    virtual void OnRecordPictureLayoutAbilitiesChanged(const tagRecordTaskInfo*) {}
    virtual void OnRecordShareVideoChanged(unsigned int /*isRecorded*/) {}
    virtual void OnLiveAddrTypeChanged(const tagLiveAddrTypeInfoList*) {}
    /// Not on the second media engine, where only GetConfCloudRecord tells it.
    virtual void OnConfCloudRecordChanged(const tagCloudRecordInfo*) {}
    virtual void OnConfPermissionChanged(const tagConfPermissionModeList*) {}
    virtual void OnConfCloudRecordErrorNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnParticipantReachMaxNumNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnConfCloudLiveChanged(tagCloudLiveStatus) {}
    virtual void OnConfLiveTypeChanged(tagConfLiveType) {}

    /// No media arrives. Comes again while that lasts, until the conference is joined again or ends.
    virtual void OnConfNoStreamNotify(unsigned int /*seconds*/) {}

    // People
    virtual void OnAttendeeListChanged(const tagAttendeeList*) {}
    /// Somebody has come, gone or another place. What else changes about people comes with the whole list.
    virtual void OnVideoAttendeeListChanged(const tagAttendeeList*) {}
    virtual void OnSpeakerListChanged(const tagSpeakerList*) {}

    /// A tagConfAllowJoinUserType.
    virtual void OnConfAllowJoinTypeChanged(unsigned int /*type*/) {}
    virtual void OnSupportInviteShareChanged(unsigned int /*isSupport*/) {}

    // Protection of what is shown
    /// Never called.
    virtual void OnConfForbiddenScreenShotsChanged(unsigned int /*isForbidden*/) {}
    virtual void OnConfForbiddenScreenShotsEnableChanged(tagForbiddenScreenShotsEnableType) {}
    virtual void OnConfWaterMarkEnableChanged(tagWaterMarkEnableType) {}
    virtual void OnConfDataGuardAudioEnableChanged(unsigned int /*isEnabled*/) {}
    virtual void OnConfDataGuardVideoEnableChanged(unsigned int /*isEnabled*/) {}

    virtual void OnLiveWebinarAudienceInfo(const tagLiveWebinarInfo*) {}
    virtual void OnShareStateForLiveWebinarAudience(tagLiveWebinarShareInfo*) {}
    virtual void OnConfOnlyAllowOpenCameraChanged(unsigned int /*isOnly*/) {}
    virtual void OnConfEnableCancelShareChanged(unsigned int /*isEnabled*/) {}

    virtual void OnCustomMultiPicChanged(const CustomMultiPicInfo*) {}
    /// A tagCommercialStatusType.
    virtual void OnCommercialStatusChanged(unsigned int /*status*/) {}
    /// Who is in the large view.
    virtual void OnMajorVideoUserChanged(unsigned int /*userId*/) {}

    // Microphones and cameras
    /// A host has muted the user (0), or wants him to speak (1). If his microphone is still closed then, he
    /// is to be asked: qvo_media_set_mic_mute opens it, qvo_conf_refuse_open_mic says no. The type 3 is for
    /// all. When a host switches the microphone of a single desktop client, OnMicStateNotify alone tells it.
    virtual void OnInviteOpenMicNotify(unsigned int /*isOpen*/, unsigned int /*openType*/,
                                       unsigned int /*inviterUserId*/) {}
    virtual void OnInvitedOpenMicAsChairNotify(unsigned int /*isOpen*/, unsigned int /*inviterUserId*/) {}
    virtual void OnRefuseOpenMicNotify(unsigned int /*userId*/) {}
    /// A host wants the camera opened (1) or closed (0), which the library leaves to the application. With
    /// the reason 1, who does not open it has to leave.
    virtual void OnInviteOpenCameraNotify(unsigned int /*isOpen*/, unsigned int /*inviterUserId*/,
                                          unsigned int /*inviteReason*/) {}
    virtual void OnRefuseOpenCameraNotify(unsigned int /*userId*/) {}
    /// 1: hosts cannot open somebody's microphone, but ask.
    virtual void OnIsInviteOpenMicChanged(unsigned int /*isInvite*/) {}
    virtual void OnConfIsAllowRenameChanged(unsigned int /*isAllow*/) {}
    virtual void OnEnableForceCloseCameraChanged(unsigned int /*isEnabled*/) {}
    virtual void OnEnableAllowOpenCameraChanged(unsigned int /*isEnabled*/) {}

    // The waiting room
    virtual void OnConfSupportWaitingRoomChanged(unsigned int /*isSupport*/) {}
    virtual void OnConfIsOpenWaitingRoomChanged(unsigned int /*isOpen*/) {}
    virtual void OnWaitingListChanged(const tagAttendeeList*) {}

    virtual void OnAudioQualityNotify(const tagAudioQualityInfo*) {}
    virtual void OnAudioEchoDetectedNotify(const tagAudioEchoDetectedInfo*) {}
    virtual void OnAudioBGMDetectResult() {}
    virtual void OnAudioRecvShareSound(const tagAudioShareAudioInfo*) {}

    // Webinars
    virtual void OnSelfAllowSpeakChanged(unsigned int /*isAllow*/) {}
    virtual void OnSelfCanSwitchToAudienceChanged(unsigned int /*canSwitch*/) {}
    virtual void OnConfAudienceSizeChanged(unsigned int /*size*/) {}
    /// A tagAudienceLayoutType.
    virtual void OnConfAudienceVideoLayoutChanged(unsigned int /*layout*/) {}
    virtual void OnConfIsAllowAudienceJoinChanged(unsigned int /*isAllow*/) {}
    virtual void OnAudienceListChanged(const tagAttendeeList*) {}
    virtual void OnAudienceInfoSizeChanged(const tagShowAudienceSizeInfo*) {}
    virtual void OnAudienceListLimitChanged(unsigned int /*limit*/) {}

    // Interpretation
    virtual void OnConfSimuInterpretChanged(const tagSimuInterpretInfo*) {}
    virtual void OnVirtualHumanDriveStateChanged(unsigned int /*isDrive*/) {}
    /// Not on the second media engine, where the languages say it: OnConfSimuInterpretChanged.
    virtual void OnConfIsSimuInterpretOpenedChanged(unsigned int /*isOpened*/) {}
    virtual void OnSelfInterpretationChanged(const tagInterpreterInfo*) {}

    /// Not on the second media engine.
    virtual void OnConfSupportSimuInterpretChanged(unsigned int /*isSupport*/) {}
    virtual void OnEnableOriginVoiceChanged(unsigned int /*isEnabled*/) {}

    virtual void OnIsAllowOpenCameraChanged(unsigned int /*isAllow*/) {}
    /// Not when the last word is gone: GetSensitiveWordInfo tells it.
    virtual void OnSensitiveWordChanged(const tagSensitiveWordList*) {}
    virtual void OnSupportAnnotationPermissionChanged(unsigned int /*isSupport*/) {}

    // The way into the conference
    virtual void OnJoinStatusChanged(tagJoinStatusType) {}
    virtual void OnEnableRequestAnnotationNotify(unsigned int /*isEnabled*/) {}
    virtual void OnEnableAnnotatorDynamicBackgroundNotify(unsigned int /*isEnabled*/) {}
    virtual void OnGuestWaitingBeforeConfInfoChanged(const tagGuestWaitingBeforeConfInfo*) {}
    virtual void OnAudienceWaitingInfoChanged(const tagAudienceWaitingInfo*) {}

    /// Whether the conference that the user is in has breakout conferences: 0 inside of one.
    virtual void OnBreakoutConfStateChanged(BreakoutConfStatus) {}
    virtual void OnOnlyOpenCameraShowStateChanged(OnlyOpenCameraShowState) {}
    virtual void OnServerMultiPicChanged(const tagServerMultiPicInfo*) {}
    virtual void OnInterruptSharePermissionChanged(tagInterruptSharePermission) {}

    virtual void OnOperateNetworkErrNotify(tagSDKERR, const char* /*message*/) {}
    virtual void OnTransferChairManNotify(const tagTransferChairManResultInfo*) {}
    /// Whether the conference server answers (0) or not (1).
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
    virtual void OnVideoNameChanged(unsigned int /*userId*/, const char* /*name*/) {}
    virtual void OnVideoAudioStateChanged(unsigned int /*userId*/, unsigned int /*isMute*/,
                                          unsigned int /*audioState*/) {}
    virtual void OnVideoHandupChanged(unsigned int /*userId*/, unsigned int /*isHandup*/) {}
    /// The video of whoever speaks is highlighted; 0 is nobody.
    virtual void OnVideoMaxSpeakerChanged(unsigned int /*userId*/) {}
    /// Means nothing: it comes with 0 alone.
    virtual void OnVideoProcessCircleChanged(unsigned int /*userId*/, unsigned int /*isProcessing*/) {}
    /// A StreamType.
    virtual void OnVideoStreamTypeChanged(unsigned int /*userId*/, unsigned int /*streamType*/) {}
    /// From 4, good, down to 1; 0 when the media engine cannot tell, 4 until something is known.
    virtual void OnVideoNetQualityChanged(unsigned int /*userId*/, unsigned int /*level*/) {}
    virtual void OnVideoPriorityChanged(unsigned int /*userId*/, unsigned int /*viewPriority*/) {}
    virtual void OnVideoCallStatusChanged(unsigned int /*userId*/, tagTelCallStatusType) {}

protected:
    ~IQvoVideoInfoNotifyCallback() = default;
};

class IQvoPrivateConfStateNotifyCallback {
public:
    virtual void OnConfSupportAiRecordChanged(unsigned int /*isSupport*/) {}
    virtual void OnVoteInfoNotify(const tagVoteInfo*) {}
    virtual void OnAnnotationPermissionChanged(AnnotationPermission, unsigned int /*isConfLevel*/) {}
    /// Never called.
    virtual void OnConfMediaFlowModeChanged(tagConfMediaFlowMode) {}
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
