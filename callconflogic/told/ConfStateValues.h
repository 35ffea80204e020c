#pragma once

#include "qvo/service/conf_state.h"

/// What the application may ask about the conference, one value a row: X(type, name, otherwise, value).
///
/// Each row is an operation of IConfState and, with the same name, a getter of CallbackToQvosdkHelper, which
/// has the value on the logic thread. `otherwise` is the answer when that thread has ended; `value` is
/// written for the getters' source.
#define QVO_CONF_STATE_VALUES(X)                                                                         \
    /* The conference and the user */                                                                    \
    X(QVOSDK::tagMeetingInfo, GetMeetingInfo, {}, MeetingInfoForApplication())                           \
    X(QVOSDK::tagLiveWebinarInfo, GetLiveWebinarInfo, {}, told.liveWebinar)                              \
    X(QVOSDK::tagLiveWebinarShareInfo, GetLiveWebinarShareInfo, {}, told.liveWebinarShare)               \
    X(unsigned int, GetSelfUserId, 0, self.userId)                                                       \
    X(unsigned int, GetSelfHandup, 0, self.isHandup)                                                     \
    X(unsigned int, GetSelfAllowSpeak, 0, self.speakable)                                                \
    X(QVOSDK::tagNameInfo, GetSelfName, {}, OwnNames())                                                  \
    X(QVOSDK::tagConfRole, GetSelfRole, {}, told.selfConfRole)                                           \
    X(unsigned int, GetSelfCanSwitchToAudience, 0, self.canBeSetAsAudience)                              \
    X(QVOSDK::tagInterpreterInfo, GetSelfInterpre, {}, told.selfInterpreter)                             \
    X(unsigned int, GetSelfHasCloudRecordPermission, 0, told.selfHasCloudRecordPermission)               \
    X(unsigned int, GetSelfHasCloudLivePermission, 0, told.selfHasCloudLivePermission)                   \
    X(unsigned int, GetSelfHasLocalRecordPermission, 0, isRtc ? 0 : self.hasLocalRecordPermission)       \
    X(unsigned int, GetSelfShareState, 0, self.isSharing)                                                \
    X(unsigned int, GetSelfIsInviteShare, 0, self.isInviteShare)                                         \
    X(tagQvoConfShareMode, GetSelfShareMode, {}, self.shareMode)                                         \
    X(unsigned int, GetSelfIsAnonymous, 0, self.isAnonymous)                                             \
    X(QVOSDK::tagSelfConstantInfo, GetSelfConstantInfo, {}, told.selfConstant)                           \
    /* Still always empty */                                                                             \
    X(QVOSDK::tagLocalRecordPathInfo, GetSelfLocalRecord, {}, QVOSDK::tagLocalRecordPathInfo{})          \
                                                                                                         \
    /* What everybody sees, hears and may do */                                                          \
    X(QVOSDK::tagConfModeType, GetConfModeType, {}, told.confModeType)                                   \
    X(QVOSDK::tagBroadcastInfo, GetConfBroadcastInfo, {}, told.broadcast)                                \
    X(QVOSDK::tagBroadcastAuxPicInfo, GetBroadcastAuxPicInfo, {}, told.broadcastAuxPic)                  \
    X(QVOSDK::tagRollCallInfo, GetConfRollCallInfo, {}, told.rollCall)                                   \
    X(unsigned int, GetConfIsAllMuted, 0, status.isAllMuted)                                             \
    X(unsigned int, GetConfIsSupportSubtitle, 0, status.isSupportSubtitle != 0)                          \
    X(unsigned int, GetConfIsAllowUnmute, 0, status.isAllowUnmute)                                       \
    X(unsigned int, GetConfIsLocked, 0, status.isLocked)                                                 \
    X(unsigned int, GetConfIsShareLocked, 0, status.isShareLocked)                                       \
    X(QVOSDK::ChatPermission, GetChatPermission, QVOSDK::CHAT_PERMISSION_DEFAULT, status.chatPermission) \
    X(unsigned int, GetConfIsPaused, 0,                                                                  \
      status.isPaused || told.detail.joinStatus == QVOSDK::JOIN_STATUS_PAUSED)                           \
    X(QVOSDK::tagAttendeeSizeInfo, GetConfAttendeeSize, {}, told.attendeeSize)                           \
    X(unsigned int, GetConfAudienceSize, 0, status.audienceSize)                                         \
    X(QVOSDK::tagConfHandupInfo, GetConfHandpupInfo, {}, HandupInfo())                                   \
    X(unsigned int, GetConfSupportCohost, 0, status.isSupportCohost)                                     \
    X(unsigned int, GetConfSupportInviteShare, 0, status.isSupportInviteShare)                           \
    X(unsigned int, GetConfEnableCancelShare, 0, status.enableCancelShare)                               \
    X(QVOSDK::tagInterruptSharePermission, GetInterruptSharePermission, {},                              \
      status.interruptSharePermission == 1)                                                              \
    X(unsigned int, GetSupportAnnotationPermission, 0, status.supportAnnotationPermission)               \
    X(QVOSDK::OnlyOpenCameraShowState, GetOnlyOpenCameraShowState, {}, status.onlyOpenCameraShowState)   \
    X(unsigned int, GetConfIsAllowRename, 1, status.isAllowRename)                                       \
                                                                                                         \
    /* Protection of what is shown and said */                                                           \
    X(unsigned int, GetConfSupportWatermark, 0, status.isSupportWatermark)                               \
    X(QVOSDK::tagWaterMarkEnableType, GetConfWaterMarkEnable, {},                                        \
      ConvertWaterMarkEnableState(status.waterMarkState))                                                \
    X(unsigned int, GetConfCorpForcedEnableWaterMark, 0, status.forceWatermark)                          \
    X(unsigned int, GetConfCorpSupportWaterMark, 0, status.corpEnableWatermark)                          \
    X(unsigned int, GetConfEnableDataGuardAudio, 0, status.enableDataGuardAudio)                         \
    X(unsigned int, GetConfEnableDataGuardVideo, 0, status.enableDataGuardVideo)                         \
    X(unsigned int, GetConfCorpEnableDataGuardAudio, 0, status.corpEnableDataGuardAudio)                 \
    X(unsigned int, GetConfCorpEnableDataGuardVideo, 0, status.corpEnableDataGuardVideo)                 \
    X(unsigned int, GetConfCorpSupportForbiddenScreenShots, 0, status.corpEnableForbidScreenShots)       \
    X(unsigned int, GetConfForbiddenScreenShots, 0, status.forbiddenScreenShotsEnableType)               \
    X(QVOSDK::tagForbiddenScreenShotsEnableType, GetConfForbiddenScreenShotsEnable, {},                  \
      ConvertForbiddenScreenShotsState(status.forbiddenScreenShotsEnableType))                           \
    X(unsigned int, GetSupportForbiddenScreenShots, 0, status.supportForbiddenScreenShots)               \
    X(unsigned int, GetViewShareState, 1, status.viewShareState != 0)                                    \
    X(unsigned int, GetForbiddenMobileViewShareState, 0, status.forbiddenMobileViewShareState == 1)      \
    X(unsigned int, GetSupportForbiddenMobileViewShare, 0, status.supportForbiddenMobileViewShare)       \
                                                                                                         \
    /* Interpretation and webinars */                                                                    \
    X(unsigned int, GetConfIsSimuInterpretOpened, 0,                                                     \
      isMcu   ? status.isSimuInterpretOpened                                                             \
      : isNmx ? status.nmxIsSimuInterpretOpened                                                          \
              : 0)                                                                                       \
    X(unsigned int, GetConfSupportSimuInterpret, 0,                                                      \
      isMcu   ? status.isSupportSimuInterpret                                                            \
      : isNmx ? status.nmxIsSupportSimuInterpret                                                         \
              : 0)                                                                                       \
    X(QVOSDK::tagSimultaneousInterpretType, GetSimultaneousInterpretType, {},                            \
      status.simultaneousInterpretationType)                                                             \
    X(unsigned int, GetEnableOriginVoice, 0,                                                             \
      told.selfConfRole == QVOSDK::CONF_ROLE_AUDIENCE ? 0 : status.enableOriginVoice)                    \
    X(QVOSDK::tagAudienceLayoutType, GetConfAudienceVideoLayout, QVOSDK::AUDIENCE_LAYOUT_DEFAULT,        \
      status.audienceVideoLayout)                                                                        \
    X(unsigned int, GetConfIsAllowAudienceJoin, 0, status.isAllowAudienceJoin)                           \
    X(QVOSDK::tagShowAudienceSizeInfo, GetAudienceSizeInfo, {}, told.audienceSizes)                      \
                                                                                                         \
    /* Recording and live streaming */                                                                   \
    X(QVOSDK::tagLocalRecordInfo, GetConfLocalRecord, {}, LocalRecordForApplication())                   \
    X(QVOSDK::tagAudioRecordState, GetConfAudioRecordState, {}, status.audioRecordState != 0)            \
    X(QVOSDK::tagRecordTaskInfo, GetRecordPictureLayoutAbilities, {},                                    \
      LayoutAbilities(status.recordPictureLayoutAbilities))                                              \
    X(unsigned int, GetRecordShareVideo, 0, status.recordShareVideo)                                     \
    X(QVOSDK::tagLayoutConfigRangeInfo, GetRecordAuxAddVideoPic, {},                                     \
      (QVOSDK::tagLayoutConfigRangeInfo{status.recordAuxAddVideoPic, status.recordAuxAddVideoPic,        \
                                        status.recordAuxAddVideoPic}))                                   \
    X(QVOSDK::tagCloudRecordInfo, GetConfCloudRecord, {},                                                \
      (QVOSDK::tagCloudRecordInfo{status.cloudRecordState, status.cloudRecordOccurred}))                 \
    X(QVOSDK::tagCloudLiveStatus, GetConfCloudLive, {}, status.cloudLiveState != 0)                      \
    X(QVOSDK::tagConfLiveType, GetConfLiveType, {}, status.liveType == 1)                                \
    X(unsigned int, GetConfSupportAiRecord, 0, status.isSupportAiRecord)                                 \
                                                                                                         \
    /* The way into the conference */                                                                    \
    X(unsigned int, GetConfIsConnected, 0, told.isConnected)                                             \
    X(unsigned int, GetConfHasHost, 0,                                                                   \
      status.hasHost != 0 || told.selfConfRole == QVOSDK::CONF_ROLE_CHAIRMAN)                            \
    X(unsigned int, GetConfSupportWaitingRoom, 0, status.isSupportWaitingRoom)                           \
    X(unsigned int, GetConfIsOpenWaitingRoom, 0, status.isOpenWaitingRoom)                               \
    X(QVOSDK::tagConfAllowJoinUserType, GetConfAllowJoinUserType, {}, status.allowJoinUserType)          \
    X(unsigned int, GetConfIsEnterWaitingRoom, 0,                                                        \
      told.detail.joinStatus == QVOSDK::JOIN_STATUS_WAITING_ROOM)                                        \
    X(unsigned int, GetWaitingAttendeeSize, 0, CallbackToQvosdkHelper::GetWaitingList()->size())         \
    X(QVOSDK::tagJoinStatusType, GetJoinStatus, QVOSDK::JOIN_STATUS_NONE, told.detail.joinStatus)        \
    X(QVOSDK::tagGuestWaitingBeforeConfInfo, GetGuestWaitingBeforeConfInfo, {}, told.guestWaiting)       \
    X(QVOSDK::tagAudienceWaitingInfo, GetAudienceWaitingInfo, {}, told.audienceWaiting)                  \
    X(QVOSDK::tagConfConnectedInfo, GetConfConnectedInfo, {}, ConnectedInfo())                           \
    X(unsigned int, GetConfVmrMaxDuration, 0, status.vmrMaxDuration)                                     \
    X(QVOSDK::tagCommercialStatusType, GetCommercialStatus, QVOSDK::COMMERCIAL_STATUS_DEFAULT,           \
      told.commercialStatus)                                                                             \
                                                                                                         \
    /* Cameras and microphones */                                                                        \
    X(unsigned int, GetIsInviteOpenMic, 0, status.isInviteOpenMic)                                       \
    X(unsigned int, GetEnableForceCloseCamera, 0, status.enableForceCloseCamera)                         \
    X(unsigned int, GetEnableAllowOpenCamera, 0, status.enableAllowOpenCamera)                           \
    X(unsigned int, GetIsAllowOpenCamera, 0, status.isAllowOpenCamera)                                   \
    X(unsigned int, GetSupportInviteMic, 0, status.isSupportInviteMic)                                   \
    X(unsigned int, GetSupportInviteCamera, 0, status.isSupportInviteCamera)                             \
    X(QVOSDK::tagInviteOpenCameraInfo, GetInviteOpenCameraInfo, {}, told.cameraInvitation)               \
                                                                                                         \
    /* Video windows: the own picture, and who is in the large one */                                    \
    X(QVOSDK::tagNameInfo, GetLocalVideoName, {}, LocalVideoNames())                                     \
    X(unsigned int, GetLocalVideoIsMute, 0, LocalVideo().isMute)                                         \
    X(QVOSDK::tagAudioState, GetLocalVideoAudioState, {}, LocalVideo().audioState)                       \
    X(unsigned int, GetLocalVideoIsHandup, 0, LocalVideo().isHandup)                                     \
    X(unsigned int, GetLocalVideoIsHighLight, 0,                                                         \
      told.maxSpeakerUserId != 0 && told.localView.userId == told.maxSpeakerUserId)                      \
    X(unsigned int, GetLocalVideoIsProcessCircle, 0, 0)                                                  \
    X(unsigned int, GetLocalVideoIsCoverImage, 0, told.cameraState == QVOSDK::CAMERA_STATE_CLOSED)       \
    X(unsigned int, GetLocalVideoNetQuality, 0, told.localView.netQualityLevel)                          \
    X(unsigned int, GetRemoteBigVideoUserId, 0, told.majorVideoUserId)                                   \
                                                                                                         \
    /* Breakout conferences, assistant, summary and the rest */                                          \
    X(QVOSDK::tagBreakoutConfBasicSetting, GetBreakoutConfSetting, {}, BreakoutSetting())                \
    X(QVOSDK::tagBasicConfInfoInBreakoutConf, GetBreakoutConfInfo, {}, BreakoutMainConf())               \
    X(QVOSDK::BreakoutConfStatus, GetBreakoutConfState, {}, status.breakoutConfStatus)                   \
    X(QVOSDK::tagBreakoutConfAttendeeInfo, GetSelfBreakoutConfInfo, {}, SelfInBreakout())                \
    X(unsigned int, GetConfCtrlState, 0, told.confCtrlState)                                             \
    X(unsigned int, GetEnableRequestAnnotation, 0, told.enableRequestAnnotation)                         \
    X(unsigned int, GetEnableAnnotatorDynamicBackground, 0, told.enableAnnotatorDynamicBackground)       \
    X(unsigned int, GetSupportSummary, 0, status.supportSummary)                                         \
    X(QVOSDK::tagSummaryState, GetSummaryState, {}, status.summaryState)                                 \
    X(unsigned int, GetVirtualHumanDriveState, 0, told.virtualHumanDriveState)                           \
    X(QVOSDK::tagIntelligentAssistantState, GetIntelligentAssistantState,                                \
      QVOSDK::INTELLIGENT_ASSISTANT_NONE, status.intelligentAssistantState)                              \
    X(unsigned int, GetConfIsIntelligentAssistantOpened, 0, status.intelligentVoiceAssistantState != 0)  \
    X(unsigned int, GetConfIsSupportIntelligentAssistant, 0, status.supportIntelligentVoiceAssistant)    \
    X(QVOSDK::tagQuestionAnswerMode, GetQuestionAnswerMode, QVOSDK::QUESTION_ANSWER_MODE_DEFAULT,        \
      status.questionAnswerMode)                                                                         \
    X(unsigned int, GetConfSupportSecondaryDialing, 0, told.supportSecondaryDialing)                     \
    X(unsigned int, GetSupportConfAudioSubscribeControl, 0, status.supportAudioSubscribeControl)         \
    X(unsigned int, GetQualityPromptEnable, 0, IsQualityPromptEnabled())

/// The same for values that a window may ask for at any time: X(name, value). The answer is the value after
/// the last change, without waiting for the logic thread.
#define QVO_CONF_STATE_VALUES_AT_ONCE(X)                                       \
    X(GetSelfHasRetrieveHostPermission, told.Self().hasRetrieveHostPermission) \
    X(GetConfHost, told.Status().confHost)                                     \
    X(GetAudienceListLimit, told.audienceListLimit)
