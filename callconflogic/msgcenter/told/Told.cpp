/*
 * Resets the one process-wide record of what the application has been told, in two separate
 * scopes: the meeting, and a single stay in it. Each reset assigns a fresh object to one base part
 * of that record, so members outside that part survive unless they are set by name. Clearing a
 * stay also resets its join progress and member list, publishes the views, and finally sends
 * closing notifications.
 */
#include "msgcenter/told/Told.h"

#include "confctrl/SortedContainer.h"
#include "util/UtEventNotify.h"

// The beginning and the end of what the application has been told.

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using State = IQvoConfStateNotifyCallback;

/// What a stay shares with the meeting's record.
void ForgetStatesOfStay(ConfStatus& status) {
    const ConfStatus fresh;
    // Only the fields listed here return to their defaults; the rest of the status outlives the
    // stay, so a new field that belongs to a stay has to be added.
    COPY_FIELDS(status, fresh, interpretChannels, subtitleSrcLanguages, subtitleDstLanguages, handsupCount,
                memberHandsupCount, audienceHandsupCount, handupName, handupUserId, supportLocalRecord,
                isLocalRecording, clientRecordMode, cloudRecordState, cloudRecordOccurred, cloudLiveState,
                audioRecordState, liveType);
}

/// Who was sent back to the waiting room still looks at the conference: it sees everything end.
void EndStatesInWaitingRoom() {
    Told& told = GetTold();
    // In every other join status nothing is sent and the status stays untouched.
    if (told.detail.joinStatus != static_cast<int32_t>(JOIN_STATUS_WAITING_ROOM)) return;
    told.Status().confModeType = CONF_MODE_FREE;
    told.Status().isSupportAiRecord = 0;
    Tell(&State::OnConfModeTypeChanged, CONF_MODE_FREE);
    Tell(&State::OnConfRollCallInfoChanged, &told.rollCall);
    Tell(&State::OnConfBroadcastInfoChanged, &told.broadcast);
    Tell(&State::OnConfBroadcastAuxPicInfoChanged, &told.broadcastAuxPic);
    TellCustomMultiPic();
    Tell(&State::OnConfCloudLiveChanged, CLOUD_LIVE_OFF);
    Tell(&State::OnConfLiveTypeChanged, CONF_LIVE_TYPE_0);
    Tell(&State::OnSelfHasCloudRecordPermissionChanged, 0);
    Tell(&IQvoPrivateConfStateNotifyCallback::OnConfSupportAiRecordChanged, 0);
}

}  // namespace

Told& GetTold() {
    // Never deleted, so references to it stay valid even while other statics are destroyed at
    // exit.
    static auto& told = *new Told;
    return told;
}

void CallbackToQvosdkHelper::ClearConfCache() {
    Told& told = GetTold();
    // Taken before the reset below.
    told.lastMeeting = CurrentOrLastMeeting();
    static_cast<ToldMeeting&>(told) = ToldMeeting();
    told.confServerType = told.detail.m_confServerType;
}

void CallbackToQvosdkHelper::ClearVideoViewInfo(bool withServerMultiPic) {
    Told& told = GetTold();
    static_cast<ToldStay&>(told) = ToldStay();
    ForgetStatesOfStay(told.Status());
    MemberLists::Get().all.Clear();
    if (withServerMultiPic) told.serverMultiPic = {};
    told.serverMultiPicView = {};

    JoinProgress& progress = GetJoinProgress();
    progress.origin = JoinOrigin::None;
    progress.isJoinReported = progress.isCreateReported = progress.isAcceptReported = false;
    progress.isJoinBySdk = progress.isCtdBooking = progress.isAnonymousSliderCheck = false;
    progress.isQrCodePairStarted = progress.isQrCodePairForced = false;

    PublishViews();
    // Comes last, so the records it passes by pointer are already in their state after the reset.
    EndStatesInWaitingRoom();
}

// Writes only the state of UtEventNotify, independently of the two resets above.
void CallbackToQvosdkHelper::ResetCachedTime() {
    UtEventNotify::State().isThrottling = 0;
    UtEventNotify::State().lastDotDataTime = 0;
}

}  // namespace qvoconflogic
