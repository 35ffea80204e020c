// How the record of what the application has been told begins and ends.

#include "told/Told.h"

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "people/BreakoutConfs.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "told/Follower.h"
#include "told/JoinReports.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

/// Values of the stay that are kept in the meeting's record.
void ForgetStatesOfStay(ConfStatus& status) {
    // A default-constructed record supplies the reset values, so they stay in step with the
    // initializers of ConfStatus. Fields that are not named in the list keep their value, because
    // they belong to the meeting and outlast the stay.
    const ConfStatus fresh;
    COPY_FIELDS(status, fresh, interpretChannels, subtitleSrcLanguages, subtitleDstLanguages, handsupCount,
                memberHandsupCount, audienceHandsupCount, handupName, handupUserId, supportLocalRecord,
                isLocalRecording, clientRecordMode, cloudRecordState, cloudRecordOccurred, cloudLiveState,
                audioRecordState, liveType);
}

}  // namespace

// Both registrations are needed: the conference callbacks in general and the object for the
// conference's state. If either is missing, a report counts as missed.
static bool HasStateCallbacks() {
    return HasConfCallbacks() && Callback<IQvoConfStateNotifyCallback>().Get();
}

// With callbacks, the first call returns true and later ones return false. Without them the mark
// is returned but left set, so the same end can be found again after the application has
// registered an object.
bool TakeMark(bool& wasHeard) {
    return HasStateCallbacks() ? std::exchange(wasHeard, false) : wasHeard;
}

// The mark is only added here, so a later report that does reach the application does not hide an
// earlier missed one. ClearConfCache and TellWhatWasMissed clear it.
void NoteIfMissed() {
    GetTold().heard.isStateMissed |= !HasStateCallbacks();
}

bool IsStateToTell() {
    return GetTold().heard.isStateMissed && HasStateCallbacks();
}

// May run several times before the next conference is compared, for example from
// ClearVideoViewInfo and then from ClearConfCache. The first snapshot of the status and of the
// user wins, and the marks are only added to, so a second call that finds values already reset
// does not erase what the first one saved. It has to run before the reset of the values it reads.
void KeepWhatWasKnown() {
    Told& told = GetTold();
    KnownBefore& heard = told.heard;
    // without an id, the next meeting is reported completely anyway
    if (*told.Status().confId) NoteIfMissed();
    if (!heard.status) {
        // The whole status is copied first, then the assignment to the base class part empties
        // just the passwords. The snapshot is for comparison and does not keep them.
        heard.status = told.Status();
        static_cast<ConfPasswords&>(*heard.status) = {};
    }
    if (!heard.user) {
        heard.user = {told.Self(), told.selfInterpreter, told.selfHasCloudRecordPermission,
                      told.selfHasCloudLivePermission, told.localView};
    }
    heard.hasSecondaryDialing |= told.supportSecondaryDialing != 0;
    heard.isLiveWebinarAudience |= told.liveWebinar.isLiveWebinarAudience != 0;
    heard.hasLiveWebinarShare |= told.liveWebinarShare.isInSharing != 0;
    // Unlike the marks for the other lists, this one also needs registered conference callbacks at
    // the moment of the copy.
    heard.hasAttendees |= HasConfCallbacks() && !told.attendees->empty();
    heard.hasVideoAttendees |= !told.videoAttendees->empty();
    heard.hasSpeakers |= !told.speakers->empty();
    heard.hasAudience |= !told.audience->empty();
    heard.hasWaiting |= !told.waitingList->empty();
    heard.hasSensitiveWords |= !told.sensitiveWords->empty();
    // The plan is held by BreakoutConfs and not by Told, so resetting the stay or the meeting here
    // does not empty it.
    heard.hasBreakoutPlan |= !BreakoutConfs::GetSubConfListBeforeBreakoutConf().empty();
    const tagShowAudienceSizeInfo& sizes = told.audienceSizes;
    heard.hasAudienceSizes |=
        sizes.showAudienceMode || sizes.audienceCountReal || sizes.audienceCountMultiple;
    KnownBefore::Views& views = heard.views;
    // A free mode does not overwrite an earlier one. If the first call saw another mode and the
    // second one finds CONF_MODE_FREE after the reset, the earlier mode remains and its end can
    // still be reported.
    if (told.confModeType != CONF_MODE_FREE) views.confModeType = told.confModeType;
    views.isRollCalling |= told.rollCall.isRollCalling != 0;
    views.isBroadcasting |= told.broadcast.isBroadcasting != 0;
    views.isBroadcastingAuxPic |= told.broadcastAuxPic.isBroadcastingAuxPic != 0;
    views.hasCustomMultiPic |= !told.customMultiPicItems.empty();
}

namespace {

/// If the picture goes on, the servers report it again.
void EndServerMultiPic() {
    // The end is passed on as an ordinary change to a zeroed record, through the same function
    // that handles a new picture.
    const tagServerMultiPicInfo none{};
    CallbackToQvosdkHelper::OnServerMultiPicChanged(&none);
}

/// Reports empty lists of attendees, if the application knows others. A conference without video has no list
/// of videos that could report its end.
void EndAttendees() {
    Told& told = GetTold();
    // HasEnded uses up the mark even if the list has entries again. In that case nothing is sent
    // here, because the application gets the new list by the normal way.
    if (HasEnded(told.heard.hasAttendees, !told.attendees->empty())) {
        Tell(&IQvoConfStateNotifyCallback::OnAttendeeListChanged,
             SharedList<tagAttendeeList>(told.attendees.Share()));
        Tell(&IQvoConfStateNotifyCallback::OnConfAttendeeSizeChanged, &told.attendeeSize);
    }
    if (HasEnded(told.heard.hasVideoAttendees, !told.videoAttendees->empty())) {
        Tell(&IQvoConfStateNotifyCallback::OnVideoAttendeeListChanged,
             SharedList<tagAttendeeList>(told.videoAttendees.Share()));
    }
}

void EndSpeakers() {
    Told& told = GetTold();
    if (!HasEnded(told.heard.hasSpeakers, !told.speakers->empty())) return;
    // The end goes three ways: an empty list as a numbered notification, user 0 as the loudest
    // speaker for the video windows, and the stored list, which is empty at this point, to the
    // callback object.
    const tagQvoSpeakerInfoList none{};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY>(0, 0, &none);
    CallbackToQvosdkHelper::NotifyMaxSpeakerToViews(0);
    Tell(&IQvoConfStateNotifyCallback::OnSpeakerListChanged,
         SharedList<tagSpeakerList>(told.speakers.Share()));
}

void EndMajorVideo() {
    // The mark is tested but not cleared here. A user id of 0 means that nobody is in the large
    // window.
    if (GetTold().heard.hasMajorVideoUser) TellMajorVideoUser(0);
}

/// Reports the audience and the waiting room as empty. The user gets these lists only inside the conference.
void EndListsForHosts() {
    Told& told = GetTold();
    if (HasEnded(told.heard.hasAudience, !told.audience->empty())) {
        // The numbered notification carries no list, so it is sent in addition to the callback
        // that does.
        MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIENCELIST_UPDATE);
        Tell(&IQvoConfStateNotifyCallback::OnAudienceListChanged,
             SharedList<tagAttendeeList>(told.audience.Share()));
    }
    if (HasEnded(told.heard.hasWaiting, !told.waitingList->empty())) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_WAITINGLIST_UPDATE);
        Tell(&IQvoConfStateNotifyCallback::OnWaitingListChanged,
             SharedList<tagAttendeeList>(told.waitingList.Share()));
    }
}

/// Reports that no breakout conferences are planned, if the application knows the plan of an earlier
/// conference.
void EndBreakoutPlan() {
    // Asked anew at the time of the comparison: a plan that still exists, or that the next
    // conference has brought, is not reported as ended.
    const bool isPlanned = !BreakoutConfs::GetSubConfListBeforeBreakoutConf().empty();
    if (!HasEnded(GetTold().heard.hasBreakoutPlan, isPlanned)) return;
    CallbackToQvosdkHelper::OnBreakoutConfSettingChanged(OwnedRecord<tagBreakoutConfSetting>());
    CallbackToQvosdkHelper::OnAllBreakoutConfAttendeeNotify(
        SharedList<tagBreakoutConfAttendeesList>(BreakoutConfs::GetAllBreakoutAttendeesInfo()));
}

/// Reports the end of states that are in no list of attendees. If they go on, the servers report them right
/// after the first list.
void EndUnrepeatedStates() {
    // Runs from the timer that OnFirstAttendeeListDone starts, or directly from there if no
    // waiting is needed. By then, told holds what the servers have repeated, and a mark without a
    // matching current value means that the state has ended.
    Told& told = GetTold();
    KnownBefore::Views& views = told.heard.views;
    if (HasEnded(views.hasCustomMultiPic, !told.customMultiPicItems.empty())) TellCustomMultiPic();
    if (views.hasServerMultiPic) EndServerMultiPic();
    // The exchange uses up the remembered mode whatever the result. Example: if a mode other than
    // free was remembered and the servers have repeated it, told.confModeType is not free and
    // nothing is sent; if they have not, the change to free is reported.
    if (std::exchange(views.confModeType, CONF_MODE_FREE) != CONF_MODE_FREE &&
        told.confModeType == CONF_MODE_FREE) {
        CallbackToQvosdkHelper::OnConfModeTypeChanged(CONF_MODE_FREE);
    }
    EndSpeakers();
    EndMajorVideo();
    EndBreakoutPlan();
    if (HasEnded(told.heard.hasSensitiveWords, !told.sensitiveWords->empty())) {
        Tell(&IQvoConfStateNotifyCallback::OnSensitiveWordChanged,
             SharedList<tagSensitiveWordList>(told.sensitiveWords.Share()));
    }
}

}  // namespace

void TellEndOfEarlierConf(bool isAll) {
    Told& told = GetTold();
    KnownBefore& before = told.heard;
    // Both snapshots are needed, because values in them are reset below. Without them nothing is
    // reported, even with isAll.
    if (!before.status || !before.user) return;
    // The method is a template parameter because the callbacks take different value types, and one
    // of them belongs to another interface.
    const auto tell = [isAll](bool wasSeen, auto method, const auto& value) {
        if (isAll || wasSeen) Tell(method, value);
    };
    // The marks are taken out in one step before the first report. The code below works on this
    // copy, so a later comparison does not report the same ends again.
    const KnownBefore::Views views = std::exchange(before.views, {});
    ConfStatus& heard = *before.status;
    const uint32_t hadAiRecord = std::exchange(heard.isSupportAiRecord, 0);
    // The kept values change before the reports go out, so a question that the application asks
    // from inside a report is answered with the ended state.
    told.Status().confModeType = CONF_MODE_FREE;
    told.Status().isSupportAiRecord = 0;
    tell(views.confModeType != CONF_MODE_FREE, &IQvoConfStateNotifyCallback::OnConfModeTypeChanged,
         CONF_MODE_FREE);
    tell(views.isRollCalling, &IQvoConfStateNotifyCallback::OnConfRollCallInfoChanged, &told.rollCall);
    tell(views.isBroadcasting, &IQvoConfStateNotifyCallback::OnConfBroadcastInfoChanged, &told.broadcast);
    tell(views.isBroadcastingAuxPic, &IQvoConfStateNotifyCallback::OnConfBroadcastAuxPicInfoChanged,
         &told.broadcastAuxPic);
    if (isAll || views.hasCustomMultiPic) TellCustomMultiPic();
    if (views.hasServerMultiPic) EndServerMultiPic();
    tell(std::exchange(heard.cloudLiveState, 0), &IQvoConfStateNotifyCallback::OnConfCloudLiveChanged,
         CLOUD_LIVE_OFF);
    // Only live type 1 counts as seen. With a value of 2, the snapshot is still set to 0, but the
    // report goes out only if isAll is set.
    tell(std::exchange(heard.liveType, 0) == 1, &IQvoConfStateNotifyCallback::OnConfLiveTypeChanged,
         CONF_LIVE_TYPE_0);
    tell(std::exchange(before.user->hasCloudRecordPermission, 0),
         &IQvoConfStateNotifyCallback::OnSelfHasCloudRecordPermissionChanged, 0);
    // Exchanged in a statement of its own because the condition below stops at its first true
    // operand. Inside it, the current flag would stay set whenever the snapshot's flag was set.
    // This report does not depend on isAll: it is sent if either flag was set.
    const uint32_t wasSharing = std::exchange(told.Self().isSharing, 0);
    if (std::exchange(before.user->info.isSharing, 0) || wasSharing) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfShareStateChanged, 0u);
    }
    tell(hadAiRecord, &IQvoPrivateConfStateNotifyCallback::OnConfSupportAiRecordChanged, 0);
    // These four go by their own marks and ignore isAll, so lists that the application did not
    // know are not reported as empty.
    EndAttendees();
    EndSpeakers();
    EndMajorVideo();
    EndListsForHosts();
}

// Created at the first call and not deleted, so it can still be used while other static objects
// are destroyed at the end of the process.
Told& GetTold() {
    static auto& told = *new Told;
    return told;
}

// Returns a reference to the pointer so that Set can replace it. Until then it points to a default
// Follower, which spares the callers of Get a check for null.
static Follower*& TheFollower() {
    static auto& none = *new Follower;
    static Follower* follower = &none;
    return follower;
}
Follower& Follower::Get() {
    return *TheFollower();
}
// Stores just the address and takes no ownership. The object has to live as long as reports may be
// passed to it.
void Follower::Set(Follower& follower) {
    TheFollower() = &follower;
}

// The order matters: what the application knew and the identity of the meeting are saved first,
// then the meeting's values are reset, and the reset values are published last.
void CallbackToQvosdkHelper::ClearConfCache() {
    Told& told = GetTold();
    KeepWhatWasKnown();
    told.heard.hasCloudBackground |= told.detail.m_cloudVrbkType == 0;
    told.heard.hasMultiShare |= told.meetingInfo.multiShareType != 0;
    // A limit of 0 means that none was reported, so it does not replace the remembered one. The
    // role below is treated alike.
    if (told.audienceListLimit != 0) told.heard.audienceListLimit = told.audienceListLimit;
    if (told.selfConfRole != 0) told.heard.role = told.selfConfRole;
    told.lastMeeting = CurrentOrLastMeeting();
    // Assigns just the ToldMeeting part of the object. The stay and the values kept for the whole
    // process are untouched.
    static_cast<ToldMeeting&>(told) = ToldMeeting();
    told.heard.isStateMissed = false;  // the next meeting is reported completely
    // This atomic copy belongs to ToldAlways and is not covered by the assignment above. It is set
    // from the reset record so that other threads do not read the server type of the old meeting.
    told.confServerType = told.detail.m_confServerType;
    PublishValues();
}

void CallbackToQvosdkHelper::EndSharedSounds() {
    // These sharers were not reported yet, so they are dropped without a report of an end.
    GetTold().pendingSoundSharers.clear();
    // The set is emptied before the first report and the loop runs over the old contents, so a
    // report that leads back here cannot change what is being iterated. For sharers 5 and 9, two
    // reports with state 0 follow.
    for (const uint32_t userId : std::exchange(GetTold().soundSharers, {})) {
        const tagAudioShareAudioInfo ended{userId, 0};
        Tell(&IQvoConfStateNotifyCallback::OnAudioRecvShareSound, &ended);
    }
}

// Saves the marks, ends the shared sounds while their list still exists, and then resets the stay.
// What lies outside ToldStay but belongs to the stay is reset separately afterwards.
void CallbackToQvosdkHelper::ClearVideoViewInfo(bool withServerMultiPic) {
    Told& told = GetTold();
    KeepWhatWasKnown();
    // Not set in KeepWhatWasKnown, which also runs during a conference: only a new report of these values
    // clears the marks, and none comes while the values stay the same.
    told.heard.hasMajorVideoUser |= told.toldMajorUserId != 0;
    told.heard.views.hasServerMultiPic |= told.serverMultiPic.multiPicState != 0;
    EndSharedSounds();
    // Read before the reset, which clears the flag. The notification itself has to wait until the
    // windows are gone.
    const bool wasSuperResolutionOn = told.isSuperResolutionOn;
    // This also destroys the comparison timer, which is owned by the stay.
    static_cast<ToldStay&>(told) = ToldStay();
    // The regulators belong to ToldAlways and survive the assignment above, so they are stopped
    // one by one.
    for (auto* reports : {&told.attendeeReports, &told.audienceReports, &told.waitingListReports})
        reports->Stop();
    // The status is part of the meeting's record, which goes on here. Only its values that depend
    // on the stay are reset.
    ForgetStatesOfStay(told.Status());
    // The picture's data is kept for the whole process unless the caller asks for its reset. The
    // window that shows it is reset in both cases.
    if (withServerMultiPic) told.serverMultiPic = {};
    told.serverMultiPicView = {};

    GetAsked().origin = JoinOrigin::None;

    PublishViews();
    if (wasSuperResolutionOn) NotifyUISuperResolutionStateChanged(0);  // there is no picture any more
    // The join status is part of the meeting's record, so it is still valid after the reset of the
    // stay.
    if (told.detail.joinStatus == JOIN_STATUS_WAITING_ROOM) TellEndOfEarlierConf(true);
}

// Compares in two steps. What is known together with the first list is compared at once; states
// that the servers report separately are compared in EndUnrepeatedStates, after a delay if they
// may go on.
void CallbackToQvosdkHelper::OnFirstAttendeeListDone(const ConfInfoRecord& record) {
    Told& told = GetTold();
    KnownBefore& heard = told.heard;
    EndAttendees();
    // A roll call that goes on uses up the mark without a report from here. One that was
    // remembered but is not running now is reported with the current, inactive record.
    if (HasEnded(heard.views.isRollCalling, told.rollCall.isRollCalling)) {
        Tell(&IQvoConfStateNotifyCallback::OnConfRollCallInfoChanged, &told.rollCall);
    }
    if (HasEnded(heard.views.isBroadcasting, told.broadcast.isBroadcasting)) {
        Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastInfoChanged, &told.broadcast);
    }
    if (HasEnded(heard.views.isBroadcastingAuxPic, told.broadcastAuxPic.isBroadcastingAuxPic)) {
        Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastAuxPicInfoChanged, &told.broadcastAuxPic);
    }
    if (HasEnded(heard.hasLiveWebinarShare, told.liveWebinarShare.isInSharing)) {
        Tell(&IQvoConfStateNotifyCallback::OnShareStateForLiveWebinarAudience, &told.liveWebinarShare);
    }
    if (HasEnded(heard.isLiveWebinarAudience, told.liveWebinar.isLiveWebinarAudience)) {
        Tell(&IQvoConfStateNotifyCallback::OnLiveWebinarAudienceInfo, &told.liveWebinar);
    }
    // Lists that the user gets in this conference are reported anyway, even if they are empty.
    if (!record.m_isWebinar) {
        if (heard.hasAudience) MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIENCELIST_UPDATE);
        TellAudienceList();
    }
    const bool isHost = record.m_selfInfo.role == CONF_ROLE_CHAIRMAN || record.m_selfInfo.isCohost;
    // Only a chairman or co-host in a conference with a waiting room is left out here. Example: a
    // co-host in a conference without a waiting room passes this test, and so does an ordinary
    // participant in one that has it.
    if (!isHost || !record.confStatus.isSupportWaitingRoom) {
        if (heard.hasWaiting) MsgCenter::NotifyUI(UIMSG_NOTIFY_WAITINGLIST_UPDATE);
        TellWaitingList();
    }

    // After a break and in a breakout conference, most states go on. So the servers get some time to report
    // them again before they are reported as ended.
    constexpr uint32_t kTimeToRepeatStates = 1000;  // ms
    // Kept in told so that the timer outlives this function. A new first list replaces an earlier
    // timer.
    told.comparison =
        std::make_unique<LogicTimer>("CallbackToQvosdkHelper::OnFirstAttendeeListDone", &EndUnrepeatedStates);
    const bool isRejoin = CurrentRejoin().GetReconnectInfo().isReconnectJoin != 0;
    // A remembered breakout plan is taken as a sign that the user moves between a main and a
    // breakout conference, where states may go on as after a rejoin.
    const bool mayStatesGoOn = isRejoin || heard.hasBreakoutPlan;
    // Start is called only if states may go on. If it fails, the comparison runs at once, so the
    // ends are reported early rather than not at all.
    if (!mayStatesGoOn || !told.comparison->Start(kTimeToRepeatStates)) EndUnrepeatedStates();
    if (IsStateToTell()) TellWhatWasMissed();
}

/// Repeats what a join reports before the first list of attendees.
static void TellJoinAgain() {
    const Told& told = GetTold();
    if (told.detail.joinStatus != JOIN_STATUS_NONE)  // otherwise the join has not succeeded yet
        Tell(&IQvoConfStateNotifyCallback::OnJoinStatusChanged, told.detail.joinStatus);
    if (told.detail.joinStatus == JOIN_STATUS_WAITING_ROOM)  // inside the conference, the lists tell it
        Tell(&IQvoConfStateNotifyCallback::OnSelfHandupChanged, told.detail.m_selfInfo.isHandup);
    if (told.detail.joinStatus == JOIN_STATUS_AUDIENCE_WAITING)
        Tell(&IQvoConfStateNotifyCallback::OnAudienceWaitingInfoChanged, &told.audienceWaiting);
    if (told.detail.joinStatus == JOIN_STATUS_GUEST_WAITING)
        Tell(&IQvoConfStateNotifyCallback::OnGuestWaitingBeforeConfInfoChanged, &told.guestWaiting);
    // From here on, the values are sent for any join status, including one that has not succeeded
    // yet.
    Tell(&IQvoConfStateNotifyCallback::OnSelfRoleChanged, told.selfConfRole);
    Tell(&IQvoConfStateNotifyCallback::OnConfIsAllowAudienceJoinChanged,
         told.detail.confStatus.isAllowAudienceJoin);
    Tell(&IQvoConfStateNotifyCallback::OnConfIsPausedChanged, CallbackToQvosdkHelper::GetConfIsPaused());
    Tell(&IQvoConfStateNotifyCallback::OnSupportSecondaryDialingNotify, told.supportSecondaryDialing);
    Tell(&IQvoConfStateNotifyCallback::OnConfOnlyAllowOpenCameraChanged,
         told.detail.confStatus.forbiddenOpenCamera);
    Tell(&IQvoConfStateNotifyCallback::OnConfIsSupportCloudVirtualBackgroundChanged,
         told.detail.m_cloudVrbkType == 0);
    Tell(&IQvoConfStateNotifyCallback::OnLiveWebinarAudienceInfo, &told.liveWebinar);
}

// Handles two kinds of misses. A missed join repeats TellJoinAgain alone, which is what a user in
// the waiting room gets; a missed state repeats the join and then the whole conference.
void TellWhatWasMissed() {
    Told& told = GetTold();
    const ConfInfoRecord* conf = CurrentConf();  // null in the waiting room
    // Returns before any mark is taken, so the misses stay noted for a later call.
    if (!HasStateCallbacks() || (!conf && told.detail.joinStatus == JOIN_STATUS_NONE)) return;
    // if the first list has not come yet, it will report the rest
    const bool isListMissed = IsStateToTell() && conf && conf->m_hasRecvPartInfo;
    const bool isJoinMissed = std::exchange(told.heard.isJoinMissed, false);
    // nothing was missed; the application may be registering inside one of these reports
    if (!isListMissed && !isJoinMissed) return;
    TellJoinAgain();
    if (!isListMissed) return;
    // Fills the snapshots if there are none yet, so that the comparisons below have a basis. It
    // can set isStateMissed itself, which is why that mark is cleared after it.
    KeepWhatWasKnown();
    told.heard.isStateMissed = false;
    CallbackToQvosdkHelper::ReportMeetingInfo(*conf, true);
    TellMissedState(*conf);
    // Without a userId the user's own state is not known yet, so it is not compared.
    if (conf->m_selfInfo.userId != 0) TellMissedSelf(*conf);
    TellAttendeeLists(true);
    TellAudienceList();
    TellWaitingList();
    // From here on, the values are sent without a look at the marks, because the registered object
    // may have seen none of them. Those in this reference are read when their report is made.
    const ConfStatus& status = told.Status();
    Tell(&IQvoConfStateNotifyCallback::OnViewShareStateChangedNotify, status.viewShareState);
    Tell(&IQvoConfStateNotifyCallback::OnForbiddenMobileViewShareStateChangedNotify,
         status.forbiddenMobileViewShareState);
    Tell(&IQvoConfStateNotifyCallback::OnAudienceInfoSizeChanged, &told.audienceSizes);
    Tell(&IQvoConfStateNotifyCallback::OnAudienceListLimitChanged, told.audienceListLimit);
    Tell(&IQvoConfStateNotifyCallback::OnMultiShareTypeChanged, told.meetingInfo.multiShareType);
    Tell(&IQvoConfStateNotifyCallback::OnCommercialStatusChanged, told.commercialStatus);
    Tell(&IQvoConfStateNotifyCallback::OnServerMultiPicChanged, &told.serverMultiPic);
    TellCustomMultiPic();
    Tell(&IQvoConfStateNotifyCallback::OnConfCtrlStateNotify, told.confCtrlState);
    Tell(&IQvoConfStateNotifyCallback::OnIntelligentAssistantStateNotify, status.intelligentAssistantState);
    Tell(&IQvoConfStateNotifyCallback::OnQuestionAnswerModeChangedNotify, status.questionAnswerMode);
    Tell(&IQvoConfStateNotifyCallback::OnEnableRequestAnnotationNotify, told.enableRequestAnnotation);
    Tell(&IQvoConfStateNotifyCallback::OnEnableAnnotatorDynamicBackgroundNotify,
         told.enableAnnotatorDynamicBackground);
    Tell(&IQvoConfStateNotifyCallback::OnShareStateForLiveWebinarAudience, &told.liveWebinarShare);
    Tell(&IQvoConfStateNotifyCallback::OnMajorVideoUserChanged, told.toldMajorUserId);
    CallbackToQvosdkHelper::NotifyMaxSpeakerToViews(told.maxSpeakerUserId);
    Tell(&IQvoConfStateNotifyCallback::OnSpeakerListChanged,
         SharedList<tagSpeakerList>(told.speakers.Share()));
    Tell(&IQvoConfStateNotifyCallback::OnSensitiveWordChanged,
         SharedList<tagSensitiveWordList>(told.sensitiveWords.Share()));
    const auto soundSharers = told.soundSharers;  // a copy, because the application may leave during a report
    for (const uint32_t userId : soundSharers) {
        // State 1 means that the sound is being shared; EndSharedSounds sends the same record with
        // 0.
        const tagAudioShareAudioInfo sharer{userId, 1};
        Tell(&IQvoConfStateNotifyCallback::OnAudioRecvShareSound, &sharer);
    }
    Tell(&IQvoConfStateNotifyCallback::OnConfPermissionChanged,
         SharedList<tagConfPermissionModeList>(CallbackToQvosdkHelper::GetConfPermissionMode()));
    Tell(&IQvoConfStateNotifyCallback::OnConfModeTypeChanged, told.confModeType);
    Tell(&IQvoConfStateNotifyCallback::OnConfRollCallInfoChanged, &told.rollCall);
    Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastInfoChanged, &told.broadcast);
    Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastAuxPicInfoChanged, &told.broadcastAuxPic);
}

// Touches just the state held by UtEventNotify. Nothing in Told depends on it, so it needs no
// order relative to the two resets above.
void CallbackToQvosdkHelper::ResetCachedTime() {
    UtEventNotify::State().isThrottling = 0;
    UtEventNotify::State().lastDotDataTime = 0;
}

}  // namespace qvoconflogic
