#pragma once

// The state of the current conference. Callbacks report the changes; these methods return the state at any
// time.
//
// If the application registers the two objects of conference management and IQvoConfStateNotifyCallback
// during a conference, they are told the whole state as soon as all three are registered. An object that
// replaces another one is told only later changes; call these methods for the rest.
//
// Any thread may call these methods; they wait for the library's own thread. Without a conference they return
// zeros, or the values that most conferences have. The methods about participants and their actions do the
// same while the user is in the waiting room or rejoins the conference after a break, even though no report
// has told these values. Methods that take a list append to it, so use an empty one. A null list is no
// failure: 0 is returned, and nothing happens.

#include "qvo/capi/control_records.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/subtitle.h"
#include "qvo/sdk/views.h"
#include "qvo/sdk/waiting_room.h"

namespace QVOSDK {

class IQvoConfStateNotifyCallback;
class IQvoPrivateConfStateNotifyCallback;
class IQvoVideoInfoNotifyCallback;

}  // namespace QVOSDK

namespace qvoconflogic {

class IConfState {
public:
    // Callbacks
    virtual void SetConfStateNotifyCallback(QVOSDK::IQvoConfStateNotifyCallback* callback) = 0;
    virtual void SetPrivateConfStateNotifyCallback(QVOSDK::IQvoPrivateConfStateNotifyCallback* callback) = 0;
    virtual void SetLocalVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) = 0;
    virtual void SetMajorVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) = 0;
    virtual void SetNormalVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) = 0;
    virtual void SetShareVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) = 0;

    // The conference and the user
    virtual QVOSDK::tagMeetingInfo GetMeetingInfo() = 0;
    virtual QVOSDK::tagLiveWebinarInfo GetLiveWebinarInfo() = 0;
    virtual QVOSDK::tagLiveWebinarShareInfo GetLiveWebinarShareInfo() = 0;
    /// Returns 0 until the first OnAttendeeListChanged, which comes after OnJoinConfSuccess.
    virtual unsigned int GetSelfUserId() = 0;
    virtual unsigned int GetSelfHandup() = 0;
    virtual unsigned int GetSelfAllowSpeak() = 0;
    virtual QVOSDK::tagNameInfo GetSelfName() = 0;
    virtual QVOSDK::tagConfRole GetSelfRole() = 0;
    virtual unsigned int GetSelfCanSwitchToAudience() = 0;
    virtual QVOSDK::tagInterpreterInfo GetSelfInterpre() = 0;
    virtual unsigned int GetSelfHasCloudRecordPermission() = 0;
    virtual unsigned int GetSelfHasCloudLivePermission() = 0;
    virtual unsigned int GetSelfHasLocalRecordPermission() = 0;
    virtual unsigned int GetSelfShareState() = 0;
    virtual unsigned int GetSelfIsInviteShare() = 0;
    virtual tagQvoConfShareMode GetSelfShareMode() = 0;
    virtual unsigned int GetSelfHasRetrieveHostPermission() = 0;

    // What all participants see, hear and may do
    virtual QVOSDK::tagConfModeType GetConfModeType() = 0;
    virtual QVOSDK::tagBroadcastInfo GetConfBroadcastInfo() = 0;
    virtual QVOSDK::tagRollCallInfo GetConfRollCallInfo() = 0;
    virtual unsigned int GetConfIsAllMuted() = 0;
    virtual unsigned int GetConfIsSupportSubtitle() = 0;
    virtual unsigned int GetConfIsAllowUnmute() = 0;
    virtual unsigned int GetConfIsLocked() = 0;
    virtual unsigned int GetConfIsShareLocked() = 0;
    virtual QVOSDK::ChatPermission GetChatPermission() = 0;
    virtual unsigned int GetConfIsPaused() = 0;

    // Protection of sound and pictures
    virtual unsigned int GetConfSupportWatermark() = 0;
    virtual QVOSDK::tagWaterMarkEnableType GetConfWaterMarkEnable() = 0;
    virtual unsigned int GetConfCorpForcedEnableWaterMark() = 0;
    virtual unsigned int GetConfCorpSupportWaterMark() = 0;
    virtual unsigned int GetConfEnableDataGuardAudio() = 0;
    virtual unsigned int GetConfEnableDataGuardVideo() = 0;
    virtual unsigned int GetConfCorpEnableDataGuardAudio() = 0;
    virtual unsigned int GetConfCorpEnableDataGuardVideo() = 0;
    virtual unsigned int GetConfCorpSupportForbiddenScreenShots() = 0;
    virtual unsigned int GetConfSupportCohost() = 0;
    virtual unsigned int GetConfSupportInviteShare() = 0;
    virtual unsigned int GetConfForbiddenScreenShots() = 0;
    virtual QVOSDK::tagForbiddenScreenShotsEnableType GetConfForbiddenScreenShotsEnable() = 0;

    virtual unsigned int GetViewShareState() = 0;
    virtual unsigned int GetForbiddenMobileViewShareState() = 0;
    virtual unsigned int GetSupportForbiddenMobileViewShare() = 0;
    virtual unsigned int GetSupportForbiddenScreenShots() = 0;

    virtual unsigned int GetConfEnableCancelShare() = 0;
    virtual QVOSDK::tagAttendeeSizeInfo GetConfAttendeeSize() = 0;
    virtual unsigned int GetConfAudienceSize() = 0;
    virtual QVOSDK::tagConfHandupInfo GetConfHandpupInfo() = 0;

    // Interpreters and subtitles
    virtual unsigned int GetConfIsSimuInterpretOpened() = 0;
    virtual int GetConfSimuInterpret(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) = 0;
    virtual int GetConfPermissionMode(QVOSDK::QvoList<QVOSDK::tagConfPermissionMode>* list) = 0;
    virtual unsigned int GetConfSupportSimuInterpret() = 0;
    virtual QVOSDK::tagSimultaneousInterpretType GetSimultaneousInterpretType() = 0;
    virtual int GetConfSubtitleLanguageSrc(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) = 0;
    virtual int GetConfSubtitleLanguageDst(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) = 0;

    // Webinars
    virtual QVOSDK::tagAudienceLayoutType GetConfAudienceVideoLayout() = 0;
    virtual unsigned int GetConfIsAllowAudienceJoin() = 0;

    // Recording and live streaming
    virtual QVOSDK::tagLocalRecordInfo GetConfLocalRecord() = 0;
    virtual QVOSDK::tagAudioRecordState GetConfAudioRecordState() = 0;
    virtual QVOSDK::tagRecordTaskInfo GetRecordPictureLayoutAbilities() = 0;
    virtual unsigned int GetRecordShareVideo() = 0;
    virtual void GetLiveAddrTypeList(QVOSDK::QvoList<QVOSDK::tagLiveAddrTypeInfo>* list) = 0;
    virtual QVOSDK::tagLayoutConfigRangeInfo GetRecordAuxAddVideoPic() = 0;
    /// Always empty.
    virtual QVOSDK::tagLocalRecordPathInfo GetSelfLocalRecord() = 0;
    virtual QVOSDK::tagCloudRecordInfo GetConfCloudRecord() = 0;
    virtual QVOSDK::tagCloudLiveStatus GetConfCloudLive() = 0;
    virtual QVOSDK::tagConfLiveType GetConfLiveType() = 0;
    virtual unsigned int GetConfSupportAiRecord() = 0;

    virtual unsigned int GetConfIsConnected() = 0;
    virtual unsigned int GetConfHasHost() = 0;
    virtual unsigned int GetConfHost() = 0;
    virtual QVOSDK::tagSelfConstantInfo GetSelfConstantInfo() = 0;

    // Participants
    virtual int GetAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) = 0;
    virtual int GetVideoAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) = 0;
    virtual int GetAudienceList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) = 0;
    virtual int GetSpeakerList(QVOSDK::QvoList<QVOSDK::tagConfSpeaker>* list) = 0;
    /// Looks in all lists: attendees, audience and waiting room. Returns SDKERR_NOT_FOUND if the userId is in
    /// none.
    virtual int GetAttendeeByUserId(unsigned int userId, QVOSDK::tagAttendeeInfo* attendee) = 0;

    // The waiting room, and who may join
    virtual unsigned int GetConfSupportWaitingRoom() = 0;
    virtual unsigned int GetConfIsOpenWaitingRoom() = 0;
    virtual unsigned int GetConfBarrageSwitch() = 0;
    virtual QVOSDK::tagConfAllowJoinUserType GetConfAllowJoinUserType() = 0;
    virtual QVOSDK::tagInterruptSharePermission GetInterruptSharePermission() = 0;
    virtual unsigned int GetConfIsEnterWaitingRoom() = 0;
    virtual int GetWaitingList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) = 0;
    virtual int GetWaitingRoomInfo(QVOSDK::tagWaitingRoomInfo* info) = 0;
    virtual unsigned int GetSelfIsAnonymous() = 0;
    virtual unsigned int GetWaitingAttendeeSize() = 0;

    // Composed pictures
    /// Set `picInfoList` to a list of yours before the call, for the parts of the picture, or to null.
    virtual void GetCustomMultiInfo(QVOSDK::CustomMultiPicInfo* info) = 0;

    virtual unsigned int GetIsInviteOpenMic() = 0;
    virtual QVOSDK::tagCommercialStatusType GetCommercialStatus() = 0;

    // Video windows of other participants. `isMajorView` is 1 for the large window, 0 for a small one
    virtual QVOSDK::tagNameInfo GetVideoNameByUserId(unsigned int userId, unsigned int isMajorView) = 0;
    virtual unsigned int GetVideoIsMuteByUserId(unsigned int userId, unsigned int isMajorView) = 0;
    virtual QVOSDK::tagAudioState GetVideoAudioStateByUserId(unsigned int userId,
                                                             unsigned int isMajorView) = 0;
    virtual unsigned int GetVideoIsHandupByUserId(unsigned int userId, unsigned int isMajorView) = 0;
    virtual unsigned int GetVideoIsHighLightByUserId(unsigned int userId) = 0;
    /// Always 0.
    virtual unsigned int GetVideoIsProcessCircle(unsigned int userId, unsigned int isMajorView) = 0;
    virtual QVOSDK::StreamType GetVideoStreamType(unsigned int userId, unsigned int isMajorView) = 0;
    /// Returns a quality from 4 (good) to 1, or 0 if the media engine does not know it. It is 4 until
    /// something is known. It works only while the callback objects for the user's own, the large and the
    /// small video windows are registered.
    virtual unsigned int GetVideoNetQuality(unsigned int userId, unsigned int isMajorView) = 0;

    // Video windows: the user's own picture
    virtual QVOSDK::tagNameInfo GetLocalVideoName() = 0;
    virtual unsigned int GetLocalVideoIsMute() = 0;
    virtual QVOSDK::tagAudioState GetLocalVideoAudioState() = 0;
    virtual unsigned int GetLocalVideoIsHandup() = 0;
    virtual unsigned int GetLocalVideoIsHighLight() = 0;
    /// Always 0.
    virtual unsigned int GetLocalVideoIsProcessCircle() = 0;
    virtual unsigned int GetLocalVideoIsCoverImage() = 0;
    virtual unsigned int GetLocalVideoNetQuality() = 0;

    virtual unsigned int GetRemoteBigVideoUserId() = 0;

    // Quality
    virtual void GetAudioQOSInfo(QVOSDK::QvoList<QVOSDK::tagAudioQOSInfo>* list) = 0;
    virtual void GetVideoQOSInfo(QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>* list) = 0;
    virtual void GetQOSInfo(QVOSDK::QvoList<QVOSDK::tagAudioQOSInfo>* audio,
                            QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>* video,
                            QVOSDK::QvoList<QVOSDK::tagDataConfStreamInfo>* data) = 0;
    virtual void GetDataConfQOSInfo(QVOSDK::tagDataConfQOSInfo* info) = 0;

    virtual QVOSDK::tagShowAudienceSizeInfo GetAudienceSizeInfo() = 0;
    virtual unsigned int GetAudienceListLimit() = 0;

    // Cameras and microphones
    virtual unsigned int GetEnableForceCloseCamera() = 0;
    virtual unsigned int GetEnableAllowOpenCamera() = 0;
    virtual unsigned int GetIsAllowOpenCamera() = 0;
    virtual unsigned int GetEnableOriginVoice() = 0;
    virtual unsigned int GetConfIsAllowRename() = 0;
    virtual unsigned int GetSupportInviteMic() = 0;
    virtual unsigned int GetSupportInviteCamera() = 0;

    virtual void GetSensitiveWordInfo(QVOSDK::QvoList<QVOSDK::tagSensitiveWordInfo>* list) = 0;
    virtual unsigned int GetSupportAnnotationPermission() = 0;
    virtual QVOSDK::OnlyOpenCameraShowState GetOnlyOpenCameraShowState() = 0;

    virtual unsigned int GetConfCtrlState() = 0;
    virtual QVOSDK::AnnotationPermission GetAnnotationPermission(unsigned int isConfLevel) = 0;

    // Joining the conference
    virtual QVOSDK::tagJoinStatusType GetJoinStatus() = 0;
    virtual QVOSDK::tagGuestWaitingBeforeConfInfo GetGuestWaitingBeforeConfInfo() = 0;
    virtual QVOSDK::tagAudienceWaitingInfo GetAudienceWaitingInfo() = 0;
    virtual unsigned int GetConfVmrMaxDuration() = 0;

    // Breakout conferences. Only hosts are told the plan: the methods whose names have "Before",
    // GetBreakoutConfSetting and GetSelfBreakoutConfInfo. OnMoveAttendeeInBreakoutConfNotify tells the other
    // participants their place.
    virtual void GetSubConfListBeforeBreakoutConf(QVOSDK::QvoList<QVOSDK::tagBreakoutSubConfInfo>* list) = 0;
    virtual void GetAttendeesListBeforeBreakoutConf(
        QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) = 0;
    virtual void GetAttendeeListSupportBreakoutConf(
        QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) = 0;
    virtual QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting() = 0;
    virtual void GetSubConfListInBreakoutConf(QVOSDK::QvoList<QVOSDK::tagBreakoutSubConfInfo>* list) = 0;
    virtual QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo() = 0;
    virtual QVOSDK::BreakoutConfStatus GetBreakoutConfState() = 0;
    /// Also returns the participants in other breakout conferences. These have names and numbers, but no
    /// userIds.
    virtual void GetAllAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) = 0;
    virtual void GetAttendeeListInBreakoutConf(
        QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) = 0;
    virtual QVOSDK::tagBreakoutConfAttendeeInfo GetSelfBreakoutConfInfo() = 0;

    virtual QVOSDK::tagConfConnectedInfo GetConfConnectedInfo() = 0;
    virtual void GetServerMultiPictureInfo(QVOSDK::tagServerMultiPicInfo* info) = 0;

    virtual unsigned int GetEnableRequestAnnotation() = 0;
    virtual unsigned int GetEnableAnnotatorDynamicBackground() = 0;

    virtual unsigned int GetSupportSummary() = 0;
    virtual QVOSDK::tagSummaryState GetSummaryState() = 0;
    virtual QVOSDK::tagBroadcastAuxPicInfo GetBroadcastAuxPicInfo() = 0;

    // The assistant, and digital humans
    virtual unsigned int GetVirtualHumanDriveState() = 0;
    virtual QVOSDK::tagIntelligentAssistantState GetIntelligentAssistantState() = 0;
    virtual unsigned int GetConfIsIntelligentAssistantOpened() = 0;
    virtual unsigned int GetConfIsSupportIntelligentAssistant() = 0;
    virtual QVOSDK::tagQuestionAnswerMode GetQuestionAnswerMode() = 0;

    virtual QVOSDK::tagTelCallStatusType GetVideoCallStatusByUserId(unsigned int userId) = 0;
    virtual unsigned int GetConfSupportSecondaryDialing() = 0;
    virtual unsigned int GetSupportConfAudioSubscribeControl() = 0;

    virtual QVOSDK::tagResourceUsageInfo GetResourceUsage(QVOSDK::tagResourceUsageInfoType type) = 0;
    virtual unsigned int GetQualityPromptEnable() = 0;
    virtual QVOSDK::tagInviteOpenCameraInfo GetInviteOpenCameraInfo() = 0;

protected:
    ~IConfState() = default;
};

}  // namespace qvoconflogic
