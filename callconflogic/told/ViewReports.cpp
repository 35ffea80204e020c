// The application's video windows: the participants in them, and what is drawn around the pictures. They are
// kept even if no callback object is registered, because local recordings show the same.

#include <mutex>

#include "people/CurrentConf.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "told/Told.h"
#include "util/Config.h"
#include "util/DataConvert.h"
#include "util/PublicUtil.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// Stands for a participant without a recorded level. InitLocalRender does not report it for the
// user's own window, whereas the large and small windows report it when they are new.
constexpr uint32_t kUnknownNetQuality = 4;
constexpr int32_t kHasLeft = 3;  // a member's state

uint32_t NetQualityOf(uint32_t userId) {
    const auto& levels = GetTold().netQualityLevels;
    // Uses find, so that asking about a participant without a level adds no entry to the table.
    const auto level = levels.find(userId);
    return level != levels.end() ? level->second : kUnknownNetQuality;
}

std::optional<tagQvoMemberInfo> FindMember(uint32_t userId) {
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member)) return std::nullopt;
    return member;
}

/// Returns nothing for a participant who is not in the conference.
std::optional<tagQvoMemberInfo> FindPresent(uint32_t userId) {
    // The list is asked first, because a record can still be found for somebody who has left; the
    // large window's update tests for kHasLeft for the same reason.
    auto member = IsListedInConf(userId) ? FindMember(userId) : std::nullopt;
    // the microphone's real state, because the list may be late
    if (member && member->isSelf) member->isMute = GetTold().localView.isMute;
    return member;
}

uint32_t StreamTypeOf(const tagQvoMemberInfo& member) {
    return ConvertVideoStreamType(member.cameraState, MemberLists::Get().realAudio.IsExistMem(member.userId));
}

// ---- What a window shows of its participant ----

/// Keeps and reports what has changed about the participant. With `isNew` everything is reported.
void ReportChanges(VideoView which, SvcVideoViewInfo& view, const tagQvoMemberInfo& participant,
                   bool isNew = false) {
    const uint32_t userId = participant.userId;
    // Stores the new value if it differs and returns whether to report it. With isNew the answer
    // is true even for equal values, because a new window has been told nothing yet. If
    // view.isHandup is 0 and the participant's is 1, the view becomes 1 and the callback runs; at
    // the next call both are 1 and nothing is told.
    const auto take = [isNew](auto& told, const auto& now) {
        const bool isChanged = told != now;
        if (isChanged) told = now;
        return isChanged || isNew;
    };
    std::string changes;
    if (take(view.name, participant.name)) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoNameChanged, userId, view.name);
        changes += ", name";
    }
    // Evaluated on its own line, because one callback carries both values. If both calls stood in
    // the condition, || would skip the second one when the first returns true, and the view would
    // keep an old value.
    const bool isMuteNew = take(view.isMute, participant.isMute);
    if (take(view.audioState, participant.audioState) || isMuteNew) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoAudioStateChanged, userId, view.isMute,
                 view.audioState);
        changes +=
            ", isMute:" + std::to_string(view.isMute) + ", audioState:" + std::to_string(view.audioState);
    }
    if (take(view.isHandup, participant.isHandup)) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoHandupChanged, userId, view.isHandup);
        changes += ", isHandup:" + std::to_string(view.isHandup);
    }
    if (take(view.viewPriority, participant.viewPriority)) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoPriorityChanged, userId, view.viewPriority);
        changes += ", priority:" + std::to_string(view.viewPriority);
    }
    if (take(view.telCallState, participant.telCallState)) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoCallStatusChanged, userId, view.telCallState);
        changes += ", telCallState:" + std::to_string(view.telCallState);
    }
    if (changes.empty()) return;
    // Indexed by the value of VideoView. A new enumerator before Share does not compile until a
    // name is added here.
    constexpr const char* kNames[] = {"local", "remoteBig", "remoteSmall", "share"};
    static_assert(std::size(kNames) == static_cast<size_t>(VideoView::Share) + 1,
                  "one name for each VideoView, in its order");
    LOG(Info) << "Update " << kNames[static_cast<size_t>(which)] << " video view info, userId:" << userId
              << changes;
}

// In saving mode the application is told that there is no picture, except for the user's own
// window. This concerns the report alone: the callers keep the real type in view.streamType, and
// later comparisons use that.
void TellStreamType(VideoView which, uint32_t userId, uint32_t streamType) {
    const bool isHidden = which != VideoView::Local && IsSavingMode();
    TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, userId,
             isHidden ? uint32_t{STREAM_TYPE_NONE} : streamType);
}

// Takes over what belongs to the window and leaves the participant's fields alone. ReportChanges
// needs their former values to find out what has changed.
void CopyWindow(SvcVideoViewInfo& view, const SvcVideoViewInfo& window) {
    COPY_FIELDS(view, window, ssrc, width, height, render, watchType);
}

}  // namespace

// Leaves toldMajorUserId as it is. TellIfMajorViewIsEmpty can therefore see that the application
// still believes in a participant whom the window no longer has.
void ClearMajorView() {
    GetTold().majorView = {};
    GetTold().majorVideoUserId = 0;
    PublishViews();
}

void EmptyMajorView() {
    SvcVideoViewInfo empty;
    // The window's fields are saved before the clearing, so that the window stays with its render
    // handle but without a participant. ShowLateParticipants looks for this state. ClearMajorView
    // publishes only after the task, so the assignment below it is included.
    CopyWindow(empty, GetTold().majorView);
    ClearMajorView();
    GetTold().majorView = empty;
}

void TellMajorVideoUser(uint32_t userId) {
    // What the application was told last, which can differ from majorView.userId.
    // OnMajorVideoUserNamed compares with it to avoid telling the same user twice. A userId of 0
    // says that there is no such user.
    GetTold().toldMajorUserId = userId;
    GetTold().heard.hasMajorVideoUser = false;
    TellListWith(userId);
    Tell(&IQvoConfStateNotifyCallback::OnMajorVideoUserChanged, userId);
}

// ---- The large window ----

void CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfo(const SvcVideoViewInfo& info, bool isAdd) {
    Told& told = GetTold();
    if (isAdd) {
        // Must run before CopyWindow, because it compares the new render handle with the one in
        // majorView. If the handle were copied first, a new window for the same participant would
        // look known, and its full state would not be reported.
        UpdateRtcMajorVideoViewInfoByUserid(info.userId, info.render);
        // The new window follows the speaker, or is for a participant who has left.
        if (told.majorView.userId != info.userId) ClearMajorView();
        // After the clearing, userId is 0 but the window's fields are still stored.
        // ShowLateParticipants can then fill the window when a suitable participant is listed.
        told.majorView.viewType = 1;
        CopyWindow(told.majorView, info);
        PublishViews();
    } else {
        ClearMajorView();
        // Without a large window there is no large picture to make sharper, so the application is
        // told 0 if the function was in use.
        TellSuperResolution(STREAM_TYPE_NONE);
    }
    LOG(Info) << (isAdd ? "Add" : "clear") << " special video view info, userId:" << info.userId
              << ", ssrc:" << info.ssrc << ", render:" << info.render;
}

void CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfoByUserid(uint32_t userId, QvoWindowHandle render) {
    const auto member = FindMember(userId);
    // Nothing has been changed when this returns. The caller then finds the former userId in
    // majorView and clears it if it is not the requested one.
    if (!member || member->state == kHasLeft) {
        return LOG(Warn) << "big video view user not find: " << userId;
    }

    Told& told = GetTold();
    SvcVideoViewInfo& view = told.majorView;
    told.majorVideoUserId = userId;
    // The third condition covers a window that has not changed while the application was told of
    // somebody else. If the window shows user 7 and OnMajorVideoUserNamed has told user 9, a new
    // request for 7 counts as new and names 7 again. The render handle is only compared here; the
    // caller stores it.
    const bool isNew = view.userId != userId || view.render != render || told.toldMajorUserId != userId;
    if (isNew) {
        view.userId = userId;
        view.viewType = 1;
        view.pid = member->participantId;
        view.streamType = StreamTypeOf(*member);
        TellMajorVideoUser(userId);
        TellStreamType(VideoView::Major, userId, view.streamType);
    }
    ReportChanges(VideoView::Major, view, *member, isNew);
    if (isNew) {  // later changes are reported by OnVideoNetQualityChanged
        view.netQualityLevel = NetQualityOf(userId);
        TellView(VideoView::Major, &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, userId,
                 view.netQualityLevel);
        // Follows what TellStreamType has told: in saving mode the large picture counts as absent,
        // whatever view.streamType holds.
        TellSuperResolution(IsSavingMode() ? uint32_t{STREAM_TYPE_NONE} : view.streamType);
    }
    PublishViews();
}

void CallbackToQvosdkHelper::TellIfMajorViewIsEmpty() {
    const Told& told = GetTold();
    // Tells 0 once. TellMajorVideoUser stores it in toldMajorUserId, so the next call returns
    // here.
    if (told.majorView.userId != 0 || told.toldMajorUserId == 0) return;
    if (!IsSavingMode()) TellMajorVideoUser(0);  // in that mode, the large window names the speaker
}

// Names a user without changing majorView, so its window and participant stay as they were. The
// name is reported only if there is one.
void CallbackToQvosdkHelper::OnMajorVideoUserNamed(uint32_t userId, const std::string& name) {
    if (userId == GetTold().toldMajorUserId) return;
    TellMajorVideoUser(userId);
    TellView(VideoView::Major, &IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, userId, 0);
    if (!name.empty())
        TellView(VideoView::Major, &IQvoVideoInfoNotifyCallback::OnVideoNameChanged, userId, name);
}

// ---- The small windows ----

void CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap(
    const std::map<uint32_t, SvcVideoViewInfo>& views) {
    // Keeps the whole request, including participants who cannot be found yet.
    // ShowLateParticipants repeats it when one of them is listed.
    GetTold().watchedViews = views;
    auto& told = GetTold().normalViews;
    const size_t before = told.size();
    // Entries that are still wanted survive with the values last told, so that an unchanged
    // participant causes no reports below.
    std::erase_if(told, [&](const auto& entry) { return !views.contains(entry.first); });
    LOG(Info) << "newNormalVideoViewInfoMap.size(): " << views.size() << ", preSize: " << before
              << ", newSize: " << told.size();

    for (const auto& [userId, window] : views) {
        const auto member = FindMember(userId);
        if (!member) {
            LOG(Warn) << "small video view user not find: " << userId;
            continue;
        }
        const auto known = told.find(userId);
        // Another render handle means another window, which knows nothing about the participant.
        // The entry is then reset and everything is reported, as for a participant who had no
        // window.
        const bool isNew = known == told.end() || known->second.render != window.render;
        if (isNew) told[userId] = {};
        SvcVideoViewInfo& view = told[userId];
        view.userId = userId;
        view.pid = member->participantId;
        // Done for known windows too: a changed size or ssrc is stored without a report of its
        // own.
        CopyWindow(view, window);
        ReportChanges(VideoView::Normal, view, *member, isNew);
        if (!isNew) continue;
        view.netQualityLevel = NetQualityOf(userId);
        TellView(VideoView::Normal, &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, userId,
                 view.netQualityLevel);
        // Comes after the entry has been made, because the function compares with the streamType
        // in it and stores the new one there.
        NotifyUIChangeStreamType(userId);
    }
    PublishViews();
}

// Works out what a small window shows and tells it if it differs from the entry. The new type is
// stored here and not by the callers, so they must not set view.streamType themselves before the
// call.
void CallbackToQvosdkHelper::NotifyUIChangeStreamType(uint32_t userId) {
    const auto member = FindMember(userId);
    if (!member) return LOG(Warn) << "view user not find " << userId;

    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return LOG(Warn) << "no conference";
    uint32_t streamType = StreamTypeOf(*member);
    // An open camera is not enough: until the participant is in arrivedStreams there is nothing to
    // draw. The window is told STREAM_TYPE_NONE and gets the video type at a later call.
    if (streamType == STREAM_TYPE_VIDEO && !conf->arrivedStreams.contains(userId)) {
        streamType = STREAM_TYPE_NONE;
    }
    Told& told = GetTold();
    // In saving mode the user's own picture in a small window is neither stored nor told.
    if (IsSavingMode() && userId == told.Self().userId) return;

    const auto view = told.normalViews.find(userId);
    // Without an entry there is nothing to compare with, so the type is told at each call. With an
    // entry, the exchange stores the new type and returns the old one, and equal values end the
    // function.
    if (view == told.normalViews.end()) {
        LOG(Info) << "view user not find in temp ,so notify";
    } else if (std::exchange(view->second.streamType, streamType) == streamType) {
        return;
    }
    TellView(VideoView::Normal, &IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, userId, streamType);
    PublishViews();
}

void CallbackToQvosdkHelper::OnPicturesChanged(uint32_t userId) {
    OnCameraInAudienceChanged(userId);
    NotifyUIChangeStreamType(userId);
    // NotifyUIChangeStreamType covers the small windows only. The large window is compared with
    // the lists by UpdateViews.
    if (GetTold().majorView.userId == userId) UpdateViews();
}

// ---- The user's own window ----

/// Whether a member's record tells what the member's window shows. Not all conferences do so.
static bool IsStreamTypeKnown() {
    const Told& told = GetTold();
    // With an MCU server an initialisation flag decides, and other types get false. UpdateView and
    // FollowOwnCamera then leave the stored stream type alone.
    switch (told.meetingInfo.confServerType) {
        case CONF_SERVER_NMX:
        case CONF_SERVER_RTC:
            return true;
        case CONF_SERVER_MCU:
            return PublicUtil::GetInitParamFlags().values[PublicUtil::InitParamFlags::kHighResolutionSvc] !=
                   0;
    }
    return false;
}

void CallbackToQvosdkHelper::InitLocalRender(QvoWindowHandle render) {
    SvcVideoViewInfo& view = GetTold().localView;
    LOG(Info) << "m_localViewIdx = " << view.render << ", render = " << render
              << ", m_localVideoInfo.userId = " << view.userId;
    view.viewType = 0;
    view.render = render;
    view.ssrc = 0xFFFFFFFF;
    PublishViews();
    // The user is in no list yet, so there is nobody to report about. UpdateViews sets the userId
    // later, and its comparison reports what differs from the values kept here.
    if (view.userId == 0) {
        view.streamType = 0;
        view.viewPriority = 0;
        return;
    }
    // From here the whole kept state is told without comparing, because the new render handle has
    // received none of it.
    const auto tell = [&view](auto method, const auto&... values) {
        TellView(VideoView::Local, method, view.userId, values...);
    };
    tell(&IQvoVideoInfoNotifyCallback::OnVideoAudioStateChanged, view.isMute, view.audioState);
    tell(&IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, view.streamType);
    tell(&IQvoVideoInfoNotifyCallback::OnVideoHandupChanged, view.isHandup);
    tell(&IQvoVideoInfoNotifyCallback::OnVideoNameChanged, view.name);
    tell(&IQvoVideoInfoNotifyCallback::OnVideoPriorityChanged, view.viewPriority);
    tell(&IQvoVideoInfoNotifyCallback::OnVideoCallStatusChanged, view.telCallState);
    if (view.netQualityLevel != kUnknownNetQuality)
        tell(&IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, view.netQualityLevel);
}

static uint32_t OwnStreamType() {
    return GetTold().cameraState == CAMERA_STATE_OPEN ? STREAM_TYPE_VIDEO : STREAM_TYPE_NONE;
}

/// The user's own window follows the camera, even before a list shows the change.
static uint32_t OwnStreamTypeOf(uint32_t userId) {
    // The entry in realAudio wins over the camera: a user who is in it gets STREAM_TYPE_AUDIO even
    // while the camera is open.
    return MemberLists::Get().realAudio.IsExistMem(userId) ? STREAM_TYPE_AUDIO : OwnStreamType();
}

void FollowOwnCamera() {
    SvcVideoViewInfo& view = GetTold().localView;
    if (view.userId == 0 || !IsStreamTypeKnown()) return;  // the first list of attendees reports it
    const uint32_t streamType = OwnStreamTypeOf(view.userId);
    // Storing the type here also keeps UpdateView from telling the same change again when the list
    // arrives.
    if (std::exchange(view.streamType, streamType) == streamType) return;
    TellStreamType(VideoView::Local, view.userId, streamType);
    PublishViews();
}

// Repeats the camera's state on request, without comparing it with localView or storing it there.
void CallbackToQvosdkHelper::NotifyUILocalStreamType() {
    TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, OwnStreamType());
}

// ---- A list has changed ----

/// Compares a window with the lists, and reports what has changed about its participant.
static void UpdateView(VideoView which, SvcVideoViewInfo& view) {
    const auto member = FindPresent(view.userId);
    // A participant who is not in the conference leaves the window with its last values; removing
    // the window is not done here.
    if (!member) return;
    if (which != VideoView::Local) view.pid = member->participantId;  // another one after a rejoin
    ReportChanges(which, view, *member);
    if (!IsStreamTypeKnown()) return;
    const uint32_t streamType =
        which == VideoView::Local ? OwnStreamTypeOf(member->userId) : StreamTypeOf(*member);
    if (view.streamType == streamType) return;
    // A small window is handed over before its type is stored, because NotifyUIChangeStreamType
    // also asks whether the stream has arrived. While it has not, the types differ at each update,
    // and that function finds STREAM_TYPE_NONE unchanged and tells nothing.
    if (which == VideoView::Normal) return CallbackToQvosdkHelper::NotifyUIChangeStreamType(member->userId);
    if (which == VideoView::Major) TellSuperResolution(streamType);
    view.streamType = streamType;
    TellStreamType(which, member->userId, streamType);
}

/// The application may watch participants whom no list contains yet: after a break, the list of the audience
/// comes last.
static void ShowLateParticipants() {
    Told& told = GetTold();
    // Late means wanted and now listed, but still without an entry. Those who are not listed are
    // left for the next update, so the request is not repeated for them alone.
    const auto isLate = [&told](const auto& entry) {
        return !told.normalViews.contains(entry.first) && IsListedInConf(entry.first);
    };
    if (std::ranges::any_of(told.watchedViews, isLate)) {
        // Passes a copy, because the called function assigns to watchedViews and then goes through
        // its argument.
        CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap(std::map(told.watchedViews));
    }
    const SvcVideoViewInfo& major = told.majorView;
    // A window with a handle but no participant is waiting for the user in specifiedAttendee. Once
    // it is filled, userId is no longer 0 and this step is skipped.
    if (major.userId == 0 && major.render != 0 && IsListedInConf(told.specifiedAttendee)) {
        CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfoByUserid(told.specifiedAttendee, major.render);
    }
}

void UpdateViews() {
    Told& told = GetTold();
    // Comes first, since UpdateView finds nobody for a userId of 0. The id stays when the user is
    // no longer listed.
    if (const uint32_t self = told.selfConstant.userId; IsListedInConf(self)) told.localView.userId = self;
    UpdateView(VideoView::Local, told.localView);
    UpdateView(VideoView::Major, told.majorView);
    // UpdateView may change an entry during this loop but adds and removes none.
    // ShowLateParticipants can do both, so it has to wait until the loop has ended.
    for (auto& [userId, view] : told.normalViews) UpdateView(VideoView::Normal, view);
    ShowLateParticipants();
    PublishViews();
}

// ---- Super resolution: the large picture, made sharper ----

void CallbackToQvosdkHelper::SetSuperResolutionEnable(uint32_t enable) {
    GetTold().superResolutionSwitch = enable;
}

void CallbackToQvosdkHelper::OnSuperResolutionEnabled(uint32_t enable, uint32_t mode) {
    Told& told = GetTold();
    // While the switch is off, the engine's answer is not even stored.
    if (!told.superResolutionSwitch) return;
    told.superResolutionEnabled = enable;
    told.superResolutionMode = mode;
    // Switching off is told at once. Switching on is told by TellSuperResolution, when the large
    // window gets a video picture.
    if (enable == 0) NotifyUISuperResolutionStateChanged(0);
}

/// The media engine itself reports whether shares are made sharper.
void TellSuperResolution(uint32_t streamType) {
    constexpr uint32_t kShares = 2;
    const Told& told = GetTold();
    if (!told.superResolutionSwitch || !told.superResolutionEnabled || told.superResolutionMode == kShares)
        return;
    const ConfInfoRecord* conf = CurrentConf();
    // Without a conference record it counts as possible; with an RTC server 1 is never told from
    // here.
    const bool isPossible = !conf || conf->m_confServerType != CONF_SERVER_RTC;
    // Only these two types are reported. With STREAM_TYPE_AUDIO neither condition holds, and the
    // last state stays.
    if (streamType == STREAM_TYPE_VIDEO && isPossible)
        CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(1);
    if (streamType == STREAM_TYPE_NONE) CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(0);
}

void CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(uint32_t isEnabled) {
    LOG(Info) << "notify to ui. isEnabled: " << isEnabled;
    GetTold().isSuperResolutionOn = isEnabled != 0;
    Tell(&IQvoConfDeviceNotifyCallback::OnSuperResolutionStateChangedNotify, isEnabled);
}

// ---- For the local recorder ----

using SharedViews = std::shared_ptr<const CallbackToQvosdkHelper::Views>;

// Guards the pointer below. The views behind it are const and are replaced as a whole, so readers
// need no lock for them.
static std::mutex s_viewsMutex;
// Starts with empty views, so that GetViews has something to return before the first publishing.
// It is never destroyed, because other threads may still ask while the process ends.
static SharedViews& s_views = *new SharedViews(std::make_shared<const CallbackToQvosdkHelper::Views>());

/// Runs once after the task, for all its changes.
void PublishViews() {
    // Has no lock, so PublishViews and the task it leaves must run on the same thread. Ten changes
    // in one task lead to one copy.
    static bool isPending = false;
    if (std::exchange(isPending, true)) return;
    AfterTask("PublishViews", [] {
        isPending = false;
        const Told& told = GetTold();
        // Copied before the lock is taken, so that readers wait for no more than the swap. It is
        // declared before the lock and is therefore destroyed after it.
        SharedViews views = std::make_shared<const CallbackToQvosdkHelper::Views>(
            CallbackToQvosdkHelper::Views{told.majorView, told.localView, told.maxSpeakerView,
                                          told.serverMultiPicView, told.normalViews, told.majorVideoUserId});
        std::lock_guard lock(s_viewsMutex);
        s_views.swap(views);  // the old copy is freed without the lock
    });
}

// The caller shares a snapshot that stays valid and unchanged even if newer views are published
// meanwhile.
SharedViews CallbackToQvosdkHelper::GetViews() {
    std::lock_guard lock(s_viewsMutex);
    return s_views;
}

void CallbackToQvosdkHelper::SetServerMultiPicVideoInfo(const SvcVideoViewInfo& info) {
    GetTold().serverMultiPicView = info;
    PublishViews();
}
std::string CallbackToQvosdkHelper::GetServerMultiPicStreamId() {
    return GetTold().serverMultiPic.participantId;
}

// ---- What the application asks ----

const SvcVideoViewInfo& CallbackToQvosdkHelper::GetMajorVideoInfo() {
    // A reference to the live record: ClearMajorView resets it in place. Whoever needs the values
    // for longer has to copy them.
    return GetTold().majorView;
}

SvcVideoViewInfo CallbackToQvosdkHelper::GetVideoViewInfoByUserid(uint32_t userId) {
    const Told& told = GetTold();
    // The large window comes first, so a participant who has two windows is described by that one.
    // Without a window the result is an empty record.
    if (told.majorView.userId == userId) return told.majorView;
    if (told.localView.userId == userId) return told.localView;
    const auto view = told.normalViews.find(userId);
    return view != told.normalViews.end() ? view->second : SvcVideoViewInfo();
}

/// The window that shows this participant, or what is known of a participant without a window.
static SvcVideoViewInfo ViewFor(uint32_t userId, uint32_t isMajorView) {
    const Told& told = GetTold();
    // The large window is returned whoever is in it; userId is not compared.
    if (isMajorView) return told.majorView;
    const auto view = told.normalViews.find(userId);
    if (view != told.normalViews.end()) return view->second;
    SvcVideoViewInfo known;
    // Filled from the member's record alone, so the window's fields, such as render and ssrc, keep
    // their initial values. For an unknown participant all of them do.
    if (const auto member = FindMember(userId)) {
        known.name = member->name;
        known.streamType = StreamTypeOf(*member);
        COPY_FIELDS(known, *member, userId, isMute, isHandup, audioState, telCallState);
    }
    return known;
}

static bool IsSelf(uint32_t userId) {
    return userId == GetTold().selfConstant.userId;
}

SvcVideoViewInfo LocalVideo() {
    const Told& told = GetTold();
    // Until a list contains the user, localView.userId is not the user's, and the answer is put
    // together from other sources.
    if (IsSelf(told.localView.userId)) return told.localView;
    SvcVideoViewInfo own = ViewFor(told.selfConstant.userId, 0);
    own.isMute = told.micState == 0;  // the microphone's real state, because the list may be late
    return own;
}

static tagNameInfo NamesOf(const std::string& name, uint32_t userId) {
    tagNameInfo names{};
    CopyText(names.name, name);
    // The record adds the aliases only. The name stays the caller's, because a window may show
    // another one than the record.
    if (const auto member = FindMember(userId)) COPY_FIELDS(names, *member, aliasCN, aliasEN);
    return names;
}

tagNameInfo LocalVideoNames() {
    const Told& told = GetTold();
    // Without an own window, the aliases come from the member's record; otherwise from OwnNames,
    // with the name replaced by the one in the window.
    if (!IsSelf(told.localView.userId)) return NamesOf(LocalVideo().name, told.selfConstant.userId);
    tagNameInfo names = OwnNames();
    CopyText(names.name, told.localView.name);
    return names;
}

tagNameInfo CallbackToQvosdkHelper::GetVideoNameByUserId(uint32_t userId, uint32_t isMajorView) {
    return NamesOf(IsSelf(userId) ? OwnNames().name : ViewFor(userId, isMajorView).name, userId);
}

uint32_t CallbackToQvosdkHelper::GetVideoIsMuteByUserId(uint32_t userId, uint32_t isMajorView) {
    // The user's own answer comes from the microphone: a micState of 0 gives 1, and isMajorView
    // plays no part.
    return IsSelf(userId) ? GetTold().micState == 0 : ViewFor(userId, isMajorView).isMute;
}

tagAudioState CallbackToQvosdkHelper::GetVideoAudioStateByUserId(uint32_t userId, uint32_t isMajorView) {
    return static_cast<tagAudioState>(IsSelf(userId) ? GetTold().localView.audioState
                                                     : ViewFor(userId, isMajorView).audioState);
}

uint32_t CallbackToQvosdkHelper::GetVideoIsHandupByUserId(uint32_t userId, uint32_t isMajorView) {
    return IsSelf(userId) ? GetTold().Self().isHandup : ViewFor(userId, isMajorView).isHandup;
}

uint32_t CallbackToQvosdkHelper::GetVideoIsHighLightByUserId(uint32_t userId) {
    return userId == GetTold().maxSpeakerUserId;
}

uint32_t CallbackToQvosdkHelper::GetVideoIsProcessCircle(uint32_t userId, uint32_t isMajorView) {
    return ViewFor(userId, isMajorView).processCircle;
}

StreamType CallbackToQvosdkHelper::GetVideoStreamType(uint32_t userId, uint32_t isMajorView) {
    return static_cast<StreamType>(IsSelf(userId) ? OwnStreamType()
                                                  : ViewFor(userId, isMajorView).streamType);
}

uint32_t CallbackToQvosdkHelper::GetVideoNetQuality(uint32_t userId, uint32_t isMajorView) {
    const Told& told = GetTold();
    // The user's own level comes before isMajorView. Then isMajorView selects the large window
    // even for another participant's id, and somebody without a window gets the recorded level or
    // kUnknownNetQuality.
    if (userId == told.localView.userId) return told.localView.netQualityLevel;
    if (isMajorView || userId == told.majorView.userId) return told.majorView.netQualityLevel;
    const auto view = told.normalViews.find(userId);
    return view != told.normalViews.end() ? view->second.netQualityLevel : NetQualityOf(userId);
}

tagTelCallStatusType CallbackToQvosdkHelper::GetVideoCallStatusByUserId(uint32_t userId) {
    const auto member = FindMember(userId);
    // The caller cannot tell an unknown participant from one whose state is 0; only the log shows
    // the difference.
    if (!member) LOG(Error) << "userId not found:" << userId;
    return static_cast<tagTelCallStatusType>(member ? member->telCallState : 0);
}

}  // namespace qvoconflogic
