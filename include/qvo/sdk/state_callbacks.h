#pragma once

// Changes in the current conference. Register the objects with IConfState, which also returns each current
// value; the rules are those of device_callbacks.h. A value is reported when it changes. At a join, the
// values are reported that differ from those of the last conference.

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

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

class IQvoConfStateNotifyCallback {
public:
    // The conference and the user
    virtual void OnMeetingInfoChanged(const tagMeetingInfo* info) {}
    virtual void OnSelfHandupChanged(unsigned int isHandup) {}
    virtual void OnSelfNameChanged(const tagNameInfo* name) {}
    /// `role` is a tagConfRole.
    virtual void OnSelfRoleChanged(unsigned int role) {}
    virtual void OnSelfHasCloudRecordPermissionChanged(unsigned int permission) {}
    virtual void OnSelfHasCloudLivePermissionChanged(unsigned int permission) {}
    /// With 0, end a recording on this computer unless the user is a host: the library goes on recording.
    virtual void OnSelfHasLocalRecordPermissionChanged(unsigned int permission, unsigned int hostChanged) {}
    /// 0: no recording; 1: it runs; 2: it is paused.
    virtual void OnSelfLocalRecordStateChanged(unsigned int state) {}
    virtual void OnSelfShareStateChanged(unsigned int isSharing) {}
    virtual void OnSelfIsInviteShareChanged(unsigned int isInviteShare) {}
    virtual void OnSelfShareModeChanged(tagConfShareMode shareMode) {}
    virtual void OnSelfAskHelpStatusChange(AskHelpStateType state) {}
    virtual void OnSelfHasRetrieveHostPermissionChanged(unsigned int permission) {}

    // What all participants see, hear and may do
    /// `modeType` is a tagConfModeType.
    virtual void OnConfModeTypeChanged(unsigned int modeType) {}
    virtual void OnConfHasHostChanged(unsigned int hasHost) {}
    virtual void OnMultiShareTypeChanged(tagMultiShareType multiShareType) {}
    /// 0: the conference has no host.
    virtual void OnConfHostChanged(unsigned int userId) {}
    virtual void OnConfBroadcastInfoChanged(const tagBroadcastInfo* info) {}
    virtual void OnConfBroadcastAuxPicInfoChanged(const tagBroadcastAuxPicInfo* info) {}
    virtual void OnConfRollCallInfoChanged(const tagRollCallInfo* info) {}
    virtual void OnConfIsAllMutedChanged(unsigned int isAllMuted) {}
    virtual void OnConfIsSupportSubtitleChanged(unsigned int isSupport) {}
    /// With 0, only hosts and interpreters may open their microphones. The application has to enforce that:
    /// the library opens the microphone when it is told to. The same holds for cameras
    /// (OnIsAllowOpenCameraChanged).
    virtual void OnConfIsAllowUnmuteChanged(unsigned int isAllow) {}
    virtual void OnConfIsLockedChanged(unsigned int isLocked) {}
    virtual void OnConfIsShareLockedChanged(unsigned int isLocked) {}
    virtual void OnChatPermissionChanged(ChatPermission permission) {}
    /// For the audience of a webinar and its hosts. The audience waits during the pause, and does not hear
    /// them.
    virtual void OnConfIsPausedChanged(unsigned int isPaused) {}
    virtual void OnConfSupportWatermarkChanged(unsigned int isSupport) {}
    /// Only for a conference in a virtual meeting room.
    virtual void OnConfVmrMaxDurationChanged(unsigned int duration) {}
    virtual void OnConfSupportCohostChanged(unsigned int isSupport) {}

    virtual void OnConfAttendeeSizeChanged(const tagAttendeeSizeInfo* info) {}
    virtual void OnConfHandupInfoChanged(const tagConfHandupInfo* info) {}
    virtual void OnConfVideoResolutionChanged(const tagVideoResolutionList* list) {}

    // Recording and live streaming
    /// Does not come on the second media engine: call GetConfLocalRecord there.
    virtual void OnConfLocalRecordChanged(const tagLocalRecordInfo* info) {}
    virtual void OnRecordPictureLayoutAbilitiesChanged(const tagRecordTaskInfo* info) {}
    virtual void OnRecordShareVideoChanged(unsigned int isRecorded) {}
    virtual void OnLiveAddrTypeChanged(const tagLiveAddrTypeInfoList* list) {}
    /// Does not come on the second media engine: call GetConfCloudRecord there.
    virtual void OnConfCloudRecordChanged(const tagCloudRecordInfo* info) {}
    virtual void OnConfPermissionChanged(const tagConfPermissionModeList* list) {}
    virtual void OnConfCloudRecordErrorNotify(tagSDKERR result, const char* message) {}
    virtual void OnParticipantReachMaxNumNotify(tagSDKERR result, const char* message) {}
    virtual void OnConfCloudLiveChanged(tagCloudLiveStatus status) {}
    virtual void OnConfLiveTypeChanged(tagConfLiveType confLiveType) {}

    /// No sound and no picture arrives. It comes again while that lasts, until the conference is rejoined or
    /// ends.
    virtual void OnConfNoStreamNotify(unsigned int seconds) {}

    // Participants
    virtual void OnAttendeeListChanged(const tagAttendeeList* list) {}
    /// A participant has joined, left or changed place in the list. OnAttendeeListChanged
    /// reports all other changes.
    virtual void OnVideoAttendeeListChanged(const tagAttendeeList* list) {}
    virtual void OnSpeakerListChanged(const tagSpeakerList* list) {}

    /// `type` is a tagConfAllowJoinUserType.
    virtual void OnConfAllowJoinTypeChanged(unsigned int type) {}
    virtual void OnSupportInviteShareChanged(unsigned int isSupport) {}

    // Protection of sound and pictures
    /// Never called.
    virtual void OnConfForbiddenScreenShotsChanged(unsigned int isForbidden) {}
    virtual void OnConfForbiddenScreenShotsEnableChanged(tagForbiddenScreenShotsEnableType enableType) {}
    virtual void OnConfWaterMarkEnableChanged(tagWaterMarkEnableType enableType) {}
    virtual void OnConfDataGuardAudioEnableChanged(unsigned int isEnabled) {}
    virtual void OnConfDataGuardVideoEnableChanged(unsigned int isEnabled) {}

    /// With `isLiveWebinarAudience` 1, the user hears and sees nothing until the application plays the stream
    /// (`audienceText1`) or calls qvo_conf_3L_webinar_pull_stream(0), which joins the conference itself.
    virtual void OnLiveWebinarAudienceInfo(const tagLiveWebinarInfo* info) {}
    virtual void OnShareStateForLiveWebinarAudience(tagLiveWebinarShareInfo* info) {}
    virtual void OnConfOnlyAllowOpenCameraChanged(unsigned int isOnly) {}
    virtual void OnConfEnableCancelShareChanged(unsigned int isEnabled) {}

    virtual void OnCustomMultiPicChanged(const CustomMultiPicInfo* picture) {}
    /// `status` is a tagCommercialStatusType.
    virtual void OnCommercialStatusChanged(unsigned int status) {}
    /// The participant in the large view.
    virtual void OnMajorVideoUserChanged(unsigned int userId) {}

    // Microphones and cameras
    /// A host has muted the user (0), or wants the user to speak (1).
    ///
    /// With 1, if the microphone is still muted, ask the user. Then qvo_media_set_mic_mute opens it, and
    /// qvo_conf_refuse_open_mic refuses. `openType` 3 means that all participants were muted or asked. If a
    /// host mutes this user alone, or opens the microphone at once, a client that the servers list as a
    /// desktop client hears only OnMicStateNotify. All others hear both.
    virtual void OnInviteOpenMicNotify(unsigned int isOpen, unsigned int openType,
                                       unsigned int inviterUserId) {}
    virtual void OnInvitedOpenMicAsChairNotify(unsigned int isOpen, unsigned int inviterUserId) {}
    virtual void OnRefuseOpenMicNotify(unsigned int userId) {}
    /// A host wants the user to open (1) or close (0) the camera. The library changes nothing: that is up to
    /// the application. With `inviteReason` 1, the user has to open the camera or leave.
    virtual void OnInviteOpenCameraNotify(unsigned int isOpen, unsigned int inviterUserId,
                                          unsigned int inviteReason) {}
    virtual void OnRefuseOpenCameraNotify(unsigned int userId) {}
    /// 1: a host cannot open a participant's microphone, but only ask for it.
    virtual void OnIsInviteOpenMicChanged(unsigned int isInvite) {}
    virtual void OnConfIsAllowRenameChanged(unsigned int isAllow) {}
    virtual void OnEnableForceCloseCameraChanged(unsigned int isEnabled) {}
    virtual void OnEnableAllowOpenCameraChanged(unsigned int isEnabled) {}

    // The waiting room
    virtual void OnConfSupportWaitingRoomChanged(unsigned int isSupport) {}
    virtual void OnConfIsOpenWaitingRoomChanged(unsigned int isOpen) {}
    virtual void OnWaitingListChanged(const tagAttendeeList* list) {}

    /// Bad sound, from 0 (good) to 3. Comes while sound is bad or missing, and only in conferences on the
    /// first media engine. To show how good a network is, take OnVideoNetQualityChanged.
    virtual void OnAudioQualityNotify(const tagAudioQualityInfo* info) {}
    virtual void OnAudioEchoDetectedNotify(const tagAudioEchoDetectedInfo* info) {}
    virtual void OnAudioBGMDetectResult() {}
    virtual void OnAudioRecvShareSound(const tagAudioShareAudioInfo* info) {}

    // Webinars
    virtual void OnSelfAllowSpeakChanged(unsigned int isAllow) {}
    virtual void OnSelfCanSwitchToAudienceChanged(unsigned int canSwitch) {}
    virtual void OnConfAudienceSizeChanged(unsigned int size) {}
    /// `layout` is a tagAudienceLayoutType.
    virtual void OnConfAudienceVideoLayoutChanged(unsigned int layout) {}
    virtual void OnConfIsAllowAudienceJoinChanged(unsigned int isAllow) {}
    virtual void OnAudienceListChanged(const tagAttendeeList* list) {}
    virtual void OnAudienceInfoSizeChanged(const tagShowAudienceSizeInfo* info) {}
    virtual void OnAudienceListLimitChanged(unsigned int limit) {}

    // Interpreters
    virtual void OnConfSimuInterpretChanged(const tagSimuInterpretInfo* info) {}
    virtual void OnVirtualHumanDriveStateChanged(unsigned int isDrive) {}
    /// Does not come on the second media engine: see OnConfSimuInterpretChanged.
    virtual void OnConfIsSimuInterpretOpenedChanged(unsigned int isOpened) {}
    virtual void OnSelfInterpretationChanged(const tagInterpreterInfo* info) {}

    /// Does not come on the second media engine.
    virtual void OnConfSupportSimuInterpretChanged(unsigned int isSupport) {}
    virtual void OnEnableOriginVoiceChanged(unsigned int isEnabled) {}

    virtual void OnIsAllowOpenCameraChanged(unsigned int isAllow) {}
    /// Does not come when the last word is removed: call GetSensitiveWordInfo.
    virtual void OnSensitiveWordChanged(const tagSensitiveWordList* list) {}
    virtual void OnSupportAnnotationPermissionChanged(unsigned int isSupport) {}

    // Joining the conference
    virtual void OnJoinStatusChanged(tagJoinStatusType joinStatus) {}
    virtual void OnEnableRequestAnnotationNotify(unsigned int isEnabled) {}
    virtual void OnEnableAnnotatorDynamicBackgroundNotify(unsigned int isEnabled) {}
    virtual void OnGuestWaitingBeforeConfInfoChanged(const tagGuestWaitingBeforeConfInfo* info) {}
    virtual void OnAudienceWaitingInfoChanged(const tagAudienceWaitingInfo* info) {}

    /// The state of the main conference's breakout conferences. In a breakout conference it is 0.
    virtual void OnBreakoutConfStateChanged(BreakoutConfStatus status) {}
    virtual void OnOnlyOpenCameraShowStateChanged(OnlyOpenCameraShowState state) {}
    virtual void OnServerMultiPicChanged(const tagServerMultiPicInfo* info) {}
    virtual void OnInterruptSharePermissionChanged(tagInterruptSharePermission permission) {}

    virtual void OnOperateNetworkErrNotify(tagSDKERR result, const char* message) {}
    virtual void OnTransferChairManNotify(const tagTransferChairManResultInfo* info) {}
    /// 0: the conference server answers; 1: it does not.
    virtual void OnConfCtrlStateNotify(unsigned int state) {}
    /// The conference server answers for the first time in this conference.
    virtual void OnConfCtrlFirstEstablishNotify() {}

    virtual void OnViewShareStateChangedNotify(unsigned int state) {}
    virtual void OnForbiddenMobileViewShareStateChangedNotify(unsigned int isForbidden) {}
    virtual void OnConfIsSupportCloudVirtualBackgroundChanged(unsigned int isSupport) {}

    virtual void OnSummaryStateChangedNotify(tagSummaryState state) {}
    virtual void OnConfIsAutoMuteChanged(unsigned int isAutoMute) {}
    virtual void OnConfIsHardTerminalAutoMuteChanged(unsigned int isAutoMute) {}
    virtual void OnConfIsInviteMobileAutoMuteChanged(unsigned int isAutoMute) {}

    virtual void OnSimultaneousInterpretationTypeChanged(tagSimultaneousInterpretType interpretType) {}
    virtual void OnSelfConstantInfoChanged(const tagSelfConstantInfo* info) {}

    // The assistant
    virtual void OnConfIsIntelligentAssistantOpenedChanged(unsigned int isOpened) {}
    virtual void OnConfIsSupportIntelligentAssistantChanged(unsigned int isSupport) {}
    virtual void OnIntelligentAssistantStateNotify(tagIntelligentAssistantState state) {}
    virtual void OnIntelligentAssistantErrorNotify(tagSDKERR result) {}
    virtual void OnQuestionAnswerModeChangedNotify(tagQuestionAnswerMode mode) {}

    virtual void OnSupportSecondaryDialingNotify(unsigned int isSupport) {}
    virtual void OnConfSubtitleLanguageSrcChanged(const tagConfSubtitleLanguageInfoList* list) {}
    virtual void OnConfSubtitleLanguageDstChanged(const tagConfSubtitleLanguageInfoList* list) {}

    virtual void OnResourceUsageStateChanged(const tagResourceUsageChangedInfoList* list) {}
    virtual void OnConfAudioSubscribeControlChanged(unsigned int isSupport) {}
    virtual void OnConfAudioRecordStateChanged(tagAudioRecordState state) {}
    virtual void OnRecordAuxAddVideoPicChanged(unsigned int value, tagLayoutConfigRange range) {}
    virtual void OnSelfPermissionListChanged(const tagForbiddenList* list, tagPermissionChangeReason reason) {
    }

protected:
    ~IQvoConfStateNotifyCallback() = default;
};

/// Reports about one kind of video window. IConfState takes an object for the user's own picture, one for the
/// large view, one for the small views and one for received shares. One object may serve for all of them.
class IQvoVideoInfoNotifyCallback {
public:
    virtual void OnVideoNameChanged(unsigned int userId, const char* name) {}
    virtual void OnVideoAudioStateChanged(unsigned int userId, unsigned int isMute, unsigned int audioState) {
    }
    virtual void OnVideoHandupChanged(unsigned int userId, unsigned int isHandup) {}
    /// The participant who speaks, whose video should be highlighted. 0: no participant speaks.
    virtual void OnVideoMaxSpeakerChanged(unsigned int userId) {}
    /// Has no meaning: the value is always 0.
    virtual void OnVideoProcessCircleChanged(unsigned int userId, unsigned int isProcessing) {}
    /// `streamType` is a StreamType.
    virtual void OnVideoStreamTypeChanged(unsigned int userId, unsigned int streamType) {}
    /// A quality from 4 (good) to 1, or 0 if the media engine does not know it. It is 4 until something is
    /// known. On the first media engine, a participant's level is that of what the participant sends, as the
    /// participant's client reports it. On the second one, it is that of the pictures which arrive here.
    virtual void OnVideoNetQualityChanged(unsigned int userId, unsigned int level) {}
    virtual void OnVideoPriorityChanged(unsigned int userId, unsigned int viewPriority) {}
    virtual void OnVideoCallStatusChanged(unsigned int userId, tagTelCallStatusType status) {}

protected:
    ~IQvoVideoInfoNotifyCallback() = default;
};

class IQvoPrivateConfStateNotifyCallback {
public:
    virtual void OnConfSupportAiRecordChanged(unsigned int isSupport) {}
    virtual void OnVoteInfoNotify(const tagVoteInfo* info) {}
    virtual void OnAnnotationPermissionChanged(AnnotationPermission permission, unsigned int isConfLevel) {}
    /// Never called.
    virtual void OnConfMediaFlowModeChanged(tagConfMediaFlowMode mode) {}
    /// Never called.
    virtual void OnConfSupportAudioTnrInMediaSeparateNotify(unsigned int isSupport) {}
    /// Events of the conference, for applications that pass them on to another program.
    virtual void OnConfEventInfoNotify(const char* json) {}
    /// Some participants use a chip to encrypt their sound, and some do not.
    virtual void OnChipEncryptInconsistentNotify() {}

protected:
    ~IQvoPrivateConfStateNotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
