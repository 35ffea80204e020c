// Reports about the conference's state: each value has its own report, made when the value has changed. The
// rows of the table run in their order.

#include <algorithm>
#include <span>

#include "oko_confctrl/operations.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "told/ChangeReport.h"
#include "told/ConfEventNotifier.h"
#include "told/Follower.h"
#include "told/Told.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/DataConvert.h"
#include "util/OwnedRecord.h"
#include "util/PublicUtil.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using Status = ConfStatus;

// Wraps a callback and a notifier event into one function of a single value, which is the form a
// row of the table takes. Both targets are template arguments, so nothing has to be captured. The
// application's callback runs before the event.
template <auto Method, auto Event>
void TellWithEvent(uint32_t value) {
    Tell(Method, value);
    Event(value);
}

// ---- Languages ----

template <class List>
std::span<const tagConfLanguageChannelInfo> Languages(const List& list) {
    // Caps the count that the list carries, so that the span has at most kMaxConfLanguages entries
    // whatever number arrives in the record.
    const uint32_t count = std::min(list.count, kMaxConfLanguages);
    // The list types differ in the name of their array, either channels or languages. The choice
    // is made at compile time, and a type with neither member does not compile.
    if constexpr (requires { list.channels; }) {
        return {list.channels, count};
    } else {
        return {list.languages, count};
    }
}

// Two entries are equal when both names, the language and the channel match. The names are
// compared as text through TextOf, and the order within the list matters to the caller, which
// compares position by position.
bool IsSameLanguage(const tagConfLanguageChannelInfo& a, const tagConfLanguageChannelInfo& b) {
    return copying::TextOf(a.name) == copying::TextOf(b.name) &&
           copying::TextOf(a.secondName) == copying::TextOf(b.secondName) && a.language == b.language &&
           a.channel == b.channel;
}

/// The list as the application sees it.
template <class List>
List Visible(const List& list) {
    // The new list starts with a count of 0, so Languages gives an empty span whose data() still
    // points to the start of the array. Casting const away is allowed because visible itself is
    // not const.
    List visible{};
    auto* next = const_cast<tagConfLanguageChannelInfo*>(Languages(visible).data());
    // Entries without a language are skipped and the rest move up. From three entries whose second
    // is TARGET_LANGUAGE_NONE, the first and third end up side by side with a count of 2. The
    // result cannot have more entries than the capped source span.
    for (const tagConfLanguageChannelInfo& item : Languages(list)) {
        if (item.language == TARGET_LANGUAGE_NONE) continue;
        *next++ = item;
        ++visible.count;
    }
    return visible;
}

// Names the same five fields that CompareHandup compares and copies. The two lists have to stay in
// step, or a field would be compared after a break without having been resumed.
constexpr auto kResumeHandup =
    &ChangeReport::ResumeFields<Status, &Status::handsupCount, &Status::memberHandsupCount,
                                &Status::audienceHandsupCount, &Status::handupName, &Status::handupUserId>;
// The three fields belong to CompareLocalRecord, which reports them together in one callback.
constexpr auto kResumeLocalRecord =
    &ChangeReport::ResumeFields<Status, &Status::supportLocalRecord, &Status::isLocalRecording,
                                &Status::clientRecordMode>;
// Covers the MCU pair and the NMX pair, although CompareInterpretation looks at one of them at a
// time.
constexpr auto kResumeInterpretation =
    &ChangeReport::ResumeFields<Status, &Status::isSimuInterpretOpened, &Status::nmxIsSimuInterpretOpened,
                                &Status::isSupportSimuInterpret, &Status::nmxIsSupportSimuInterpret>;

template <auto Field, auto Method>
void CompareLanguages(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // The complete lists are compared, including entries without a language. Lists of different
    // length count as different at once.
    if (std::ranges::equal(Languages(told.*Field), Languages(now.*Field), IsSameLanguage)) return;
    // The unfiltered list is kept, because the next comparison is with an unfiltered list again.
    // If the visible one were stored, a list with a TARGET_LANGUAGE_NONE entry would look changed
    // with each record. The getters therefore filter on their own through ShareVisible.
    told.*Field = now.*Field;
    report.Note(note);
    const auto visible = Visible(now.*Field);
    Tell(Method, &visible);
}

// ---- Steps that compare more than one value ----

void ComparePermissionMode(ChangeReport& report, std::string_view note, Status&, const Status& now) {
    // The pair told last is kept in Told and not in the Status given to the step, which is why
    // that parameter has no name. GetConfPermissionMode reads the same pair.
    tagConfPermissionMode& told = GetTold().permissionMode;
    if (told.permissionType == now.permissionType && told.scope == now.scope) return;
    // Has to come before the callback, since the list for the application is built from told and
    // would otherwise carry the old mode.
    told = {now.permissionType, now.scope};
    report.Note(note);
    Tell(&IQvoConfStateNotifyCallback::OnConfPermissionChanged,
         SharedList<tagConfPermissionModeList>(std::vector{told}));
}

void CompareHandup(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // Ties the numeric fields into a tuple of references, so nothing is copied. The name is left
    // out because it has to be compared as text, which the condition below does separately.
    const auto key = [](const Status& status) {
        return std::tie(status.handsupCount, status.memberHandsupCount, status.audienceHandsupCount,
                        status.handupUserId);
    };
    if (key(told) == key(now) && copying::TextOf(told.handupName) == copying::TextOf(now.handupName)) return;
    // All five values are taken over together, even if just one has changed, because one callback
    // covers them all.
    COPY_FIELDS(told, now, handsupCount, memberHandsupCount, audienceHandsupCount, handupName, handupUserId);
    report.Note(note);
    // Runs ahead of the hand-up callback with the id of the user concerned, the same order that
    // TellHost uses.
    TellListWith(now.handupUserId);
    const tagConfHandupInfo info = CallbackToQvosdkHelper::GetConfHandpupInfo();
    Tell(&IQvoConfStateNotifyCallback::OnConfHandupInfoChanged, &info);
}

void CompareLocalRecord(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // On the RTC engine, the user cannot record, but may be recorded.
    const uint32_t isSupported = GetTold().IsRtc() ? 0 : now.supportLocalRecord;
    // Uses the adjusted isSupported in place of the record's field. On the RTC engine a record
    // with 1 is thus compared as 0, and equals a told value of 0.
    const auto state = std::tie(isSupported, now.isLocalRecording, now.clientRecordMode);
    const auto toldState = std::tie(told.supportLocalRecord, told.isLocalRecording, told.clientRecordMode);
    if (toldState == state) return;
    // Stored apart from the two copied fields because the adjusted value has to be kept. Copying
    // the record's 1 on the RTC engine would differ from the adjusted 0 at the next record and
    // cause a report without a change.
    told.supportLocalRecord = isSupported;
    COPY_FIELDS(told, now, isLocalRecording, clientRecordMode);
    report.Note(note);
    const tagLocalRecordInfo info = CallbackToQvosdkHelper::GetConfLocalRecord();
    Tell(&IQvoConfStateNotifyCallback::OnConfLocalRecordChanged, &info);
}

/// The audience of a webinar has a list of its own. Until this list has come after a break, the size from
/// before the break still counts.
void CompareAudienceSize(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // The flag is tested first, so that Keep does not overwrite the old size while the audience is
    // not counted. With 500 told before the break and 0 in the first record after it, 500 stays
    // and nothing is reported.
    if (!GetTold().isAudienceCounted || !report.Keep(note, told.audienceSize, now.audienceSize)) return;
    Tell(&IQvoConfStateNotifyCallback::OnConfAudienceSizeChanged, now.audienceSize);
}

// The parameter has no name because the callback takes a whole structure, fetched from the helper.
// The row still needs a function that accepts the changed value.
void TellLayoutAbilities(uint32_t) {
    const tagRecordTaskInfo info = CallbackToQvosdkHelper::GetRecordPictureLayoutAbilities();
    Tell(&IQvoConfStateNotifyCallback::OnRecordPictureLayoutAbilitiesChanged, &info);
}

// The types are one text with commas between them, so the comparison is of the whole text, and a
// different order counts as a change.
void CompareLiveAddrTypes(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    if (!report.Keep(note, told.liveAddrTypes, now.liveAddrTypes)) return;
    // Comes after Keep because GetLiveAddrTypeList takes no argument and splits the text held in
    // Told. When told is that same Status, an earlier call would deliver the list from before the
    // change.
    Tell(&IQvoConfStateNotifyCallback::OnLiveAddrTypeChanged,
         SharedList<tagLiveAddrTypeInfoList>(CallbackToQvosdkHelper::GetLiveAddrTypeList()));
}

void TellAuxAddVideoPic(uint32_t value) {
    // The record has a single value for both layout ranges, while the callback takes one range at
    // a time, so it is called twice.
    Tell(&IQvoConfStateNotifyCallback::OnRecordAuxAddVideoPicChanged, value, LAYOUT_CONFIG_RANGE_0);
    Tell(&IQvoConfStateNotifyCallback::OnRecordAuxAddVideoPicChanged, value, LAYOUT_CONFIG_RANGE_1);
}

/// The first state is always reported.
void CompareAudioRecord(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // The exchange sets the flag and returns its old value in one step. The first call therefore
    // gives true, and later ones give false until the flag is cleared elsewhere.
    const bool isFirst = !std::exchange(GetTold().isAudioRecordStateTold, true);
    // Keep stands on the left so that it also runs for the first state and stores it. If isFirst
    // came first and cut the test short, a first state of 1 would be told but not stored, and the
    // next record would report it again. A first state of 0 equals the initial 0 and gets through
    // by isFirst alone.
    if (!report.Keep(note, told.audioRecordState, now.audioRecordState) && !isFirst) return;
    Tell(&IQvoConfStateNotifyCallback::OnConfAudioRecordStateChanged, now.audioRecordState != 0);
}

void CompareCloudRecord(ChangeReport& report, std::string_view, Status& told, const Status& now) {
    // Both comparisons run before either result is tested. Joined directly by a logical or, a new
    // state would skip the second Keep, and the changed cloudRecordOccurred would be left for the
    // next record to report.
    const bool isStateNew =
        report.Keep(", OnConfCloudRecordChanged, oldState:", told.cloudRecordState, now.cloudRecordState);
    const bool isOccurredNew =
        report.Keep(", oldOccureed:", told.cloudRecordOccurred, now.cloudRecordOccurred);
    if (!isStateNew && !isOccurredNew) return;
    const tagCloudRecordInfo info = CallbackToQvosdkHelper::GetConfCloudRecord();
    Tell(&IQvoConfStateNotifyCallback::OnConfCloudRecordChanged, &info);
    // The event concerns the state alone. A change in cloudRecordOccurred leads to the callback
    // above but to no event.
    if (isStateNew) ConfEventNotifier::NotifyCloudRecordState(now.cloudRecordState);
}

void CompareCloudLive(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // Copied before Keep can replace the stored state.
    const uint32_t before = told.cloudLiveState;
    // During a conference on an MCU, a changed state is dropped with neither callback nor event.
    if (now.cloudLiveState != before && GetTold().IsMcu() && CurrentConf()) {
        LOG(Info) << "mcu not support cloud live";
        // The stored state stays at 0 on an MCU, so GetTold does not claim a live broadcast. A
        // record that goes on carrying 1 differs from 0 each time and comes through this branch
        // again.
        told.cloudLiveState = 0;
        return;
    }
    if (!report.Keep(note, told.cloudLiveState, now.cloudLiveState)) return;
    // The callback gets just on or off, while the event below gets the state as it is.
    Tell(&IQvoConfStateNotifyCallback::OnConfCloudLiveChanged, now.cloudLiveState != 0);
    ConfEventNotifier::NotifyCloudLiveState(now.cloudLiveState);
}

/// When the mode with a composed picture ends, the application is also told that there is no such picture any
/// more.
void CompareModeType(ChangeReport& report, std::string_view, Status& told, const Status& now) {
    // Needed because Keep overwrites the stored mode, and the test for the composed picture asks
    // which mode has just ended.
    const uint32_t before = told.confModeType;
    // Kept without a report and before the early return, so that it is up to date even when the
    // mode stays the same.
    told.participantLockView = now.participantLockView;
    if (!report.Keep(", oldConfModeType:", told.confModeType, now.confModeType)) return;
    // Needs both conditions: the mode left is CONF_MODE_MULTI_PICTURE, and the record has no
    // locked view. With participantLockView at 1, the custom picture is left as it is.
    if (before == CONF_MODE_MULTI_PICTURE && now.participantLockView == 0) ResetCustomMultiPic();
}

/// MCU conferences and the NMX engine each have their own pair of values.
void CompareInterpretation(ChangeReport& report, std::string_view, Status& told, const Status& now) {
    // Both engines report an opened or closed interpretation through the same callback and event,
    // so the function is named once here.
    const auto tellOpened = TellWithEvent<&IQvoConfStateNotifyCallback::OnConfIsSimuInterpretOpenedChanged,
                                          &ConfEventNotifier::NotifyInterpretationState>;
    // For a conference that is neither on an MCU nor on NMX, no value is compared and the stored
    // ones stay. After a break, EndInterpretation clears them for the RTC engine.
    if (GetTold().IsMcu()) {
        if (report.Keep(", OnConfIsSimuInterpretOpenedChanged", told.isSimuInterpretOpened,
                        now.isSimuInterpretOpened)) {
            tellOpened(now.isSimuInterpretOpened);
        }
        if (report.Keep(", OnConfSupportSimuInterpretChanged", told.isSupportSimuInterpret,
                        now.isSupportSimuInterpret)) {
            Tell(&IQvoConfStateNotifyCallback::OnConfSupportSimuInterpretChanged, now.isSupportSimuInterpret);
        }
    } else if (GetTold().IsNmx()) {
        if (report.Keep(", nmx OnConfIsSimuInterpretOpenedChanged", told.nmxIsSimuInterpretOpened,
                        now.nmxIsSimuInterpretOpened)) {
            tellOpened(now.nmxIsSimuInterpretOpened);
            // Closing also has an effect inside the library, and this applies to the NMX branch
            // alone. It follows the application's callback.
            if (now.nmxIsSimuInterpretOpened == 0) Follower::Get().OnInterpretationClosed();
        }
        if (report.Keep(", nmx OnConfSupportSimuInterpretChanged", told.nmxIsSupportSimuInterpret,
                        now.nmxIsSupportSimuInterpret)) {
            Tell(&IQvoConfStateNotifyCallback::OnConfSupportSimuInterpretChanged,
                 now.nmxIsSupportSimuInterpret);
        }
    }
}

// Two rows share one callback, which tells them apart by its last argument. The level is a
// template argument because a row passes nothing but the value: 0 for annotationPermission, 1 for
// confLevelAnnotationPermission.
template <uint32_t IsConfLevel>
void TellAnnotationPermission(uint32_t permission) {
    Tell(&IQvoPrivateConfStateNotifyCallback::OnAnnotationPermissionChanged, permission, IsConfLevel);
}

// Logs the state as it came in the record, since the application receives the converted one.
void TellWaterMark(uint32_t state) {
    LOG(Info) << "waterMarkState: " << state;
    Tell(&IQvoConfStateNotifyCallback::OnConfWaterMarkEnableChanged, ConvertWaterMarkEnableState(state));
}

// Tells the application and nothing more. What the library does about this setting is started by
// FollowDataGuardAudio, independently of this callback.
void TellDataGuardAudio(uint32_t enable) {
    LOG(Info) << "enableDataGuardAudio: " << enable;
    Tell(&IQvoConfStateNotifyCallback::OnConfDataGuardAudioEnableChanged, enable);
}

void TellDataGuardVideo(uint32_t enable) {
    LOG(Info) << "enableDataGuardVideo: " << enable;
    Tell(&IQvoConfStateNotifyCallback::OnConfDataGuardVideoEnableChanged, enable);
}

// Used by the row of the table and by HandleForbiddenScreenShotsEnable, so that both ways log the
// raw type and pass on the converted one.
void TellForbiddenScreenShots(uint32_t type) {
    LOG(Info) << "forbidScreenShotsEnableType: " << type;
    Tell(&IQvoConfStateNotifyCallback::OnConfForbiddenScreenShotsEnableChanged,
         ConvertForbiddenScreenShotsState(type));
}

// The library itself follows these two settings of the host. It compares them on its own: while the
// application has no callback object, it is not told of changes, and the settings would stay in later
// conferences.

void FollowDataGuardAudio(const Status& now) {
    // Lives as long as the process and is separate from the told state. It starts at 0, so a first
    // record with 1 calls the follower, further records with 1 do not, and a later 0 calls it once
    // more, even if that 0 belongs to another conference.
    static uint32_t followed = 0;
    if (std::exchange(followed, now.enableDataGuardAudio) == now.enableDataGuardAudio) return;
    Follower::Get().OnDataGuardAudioChanged(now.enableDataGuardAudio);
}

void FollowScreenShotBan(const Status& now) {
    // The record holds a type, of which each nonzero value counts as a ban. A change from type 1
    // to type 2 thus makes no difference here.
    const bool isForbidden = now.forbiddenScreenShotsEnableType != 0;
    // The setting itself serves as the memory, so no static copy is needed. A value of 1 left from
    // an earlier conference is noticed by the first record that has no ban.
    if (Cfg(CFG_FORBID_SCREEN_SHOTS) != int32_t{isForbidden}) {
        Follower::Get().OnScreenShotsForbidden(isForbidden);
    }
}

/// The audience waits during a pause, and hosts have to know that they speak to no audience.
bool IsPauseToTell(const Status& now) {
    // The host roles are read from Told, while the audience role below is read from the record.
    const tagConfRole role = GetTold().selfConfRole;
    const bool isHost = role == CONF_ROLE_CHAIRMAN || role == CONF_ROLE_COHOST;
    // For a participant who is neither host nor audience the result is false even while the record
    // says paused.
    return now.isPaused && (now.confRole == CONF_ROLE_AUDIENCE || isHost);
}
/// HandleIsPause has told the audience already.
void ComparePause(ChangeReport& report, std::string_view note, Status& told, const Status& now) {
    // What gets stored is the pause as this user should hear of it, not the record's flag. An
    // ordinary participant keeps 0 during a pause. If that user becomes a host, the next record
    // yields 1 against the stored 0, and the pause is reported.
    const uint32_t isPaused = IsPauseToTell(now);
    if (report.Keep(note, told.isPaused, isPaused))
        Tell(&IQvoConfStateNotifyCallback::OnConfIsPausedChanged, isPaused);
}
// Prepares the comparison in ComparePause after a break. If the application had heard 1 and there
// is no pause to tell now, told becomes 1 again, and ComparePause then finds 1 against 0 and
// reports the end. If there is a pause to tell, told is left alone, so a stored 0 leads to a new
// report of the pause.
void ResumePause(Status& told, const Status& heard, const Status& now) {
    if (!told.isPaused && !IsPauseToTell(now)) told.isPaused = heard.isPaused;
}

/// The record's value is not used, because conference control has a newer one.
void CompareAllowRename(ChangeReport& report, std::string_view note, Status& told, const Status&) {
    // Asked anew at each run of the row. The answer is compared with the told value and stored
    // there, so the told state may differ from the record in this field.
    const uint32_t isAllowed = oko_confctrl_is_allow_rename();
    if (report.Keep(note, told.isAllowRename, isAllowed)) {
        Tell(&IQvoConfStateNotifyCallback::OnConfIsAllowRenameChanged, isAllowed);
    }
}

// Does more than pass on the id: the list step runs first, so it precedes the host callback that
// names this user.
void TellHost(uint32_t userId) {
    TellListWith(userId);
    Tell(&IQvoConfStateNotifyCallback::OnConfHostChanged, userId);
}

// The application gets the state as it is, and then the library's own follower gets it as on or
// off.
void TellVoiceAssistant(uint32_t state) {
    Tell(&IQvoConfStateNotifyCallback::OnConfIsIntelligentAssistantOpenedChanged, state);
    Follower::Get().OnVoiceAssistantChanged(state != 0);
}

// ---- The steps ----

constexpr ChangeRow<Status> kRows[] = {
    Change<&Status::supportAudioSubscribeControl,
           &TellFlag<&IQvoConfStateNotifyCallback::OnConfAudioSubscribeControlChanged>>(),
    {", OnConfSimuInterpretChanged",
     &CompareLanguages<&Status::interpretChannels, &IQvoConfStateNotifyCallback::OnConfSimuInterpretChanged>,
     &ChangeReport::ResumeFields<Status, &Status::interpretChannels>},
    {", IsNeedReportSubtitleLanguageSrc",
     &CompareLanguages<&Status::subtitleSrcLanguages,
                       &IQvoConfStateNotifyCallback::OnConfSubtitleLanguageSrcChanged>,
     &ChangeReport::ResumeFields<Status, &Status::subtitleSrcLanguages>},
    {", IsNeedReportSubtitleLanguageDst",
     &CompareLanguages<&Status::subtitleDstLanguages,
                       &IQvoConfStateNotifyCallback::OnConfSubtitleLanguageDstChanged>,
     &ChangeReport::ResumeFields<Status, &Status::subtitleDstLanguages>},
    {", OnConfPermissionChanged", &ComparePermissionMode},
    {", OnConfHandupInfoChanged", &CompareHandup, kResumeHandup},
    {", OnConfLocalRecordChanged", &CompareLocalRecord, kResumeLocalRecord},
    Change<&Status::recordPictureLayoutAbilities, &TellLayoutAbilities>(
        ", OnRecordPictureLayoutAbilitiesChanged"),
    Change<&Status::recordShareVideo, &IQvoConfStateNotifyCallback::OnRecordShareVideoChanged>(),
    {", OnLiveAddrTypeChanged", &CompareLiveAddrTypes,
     &ChangeReport::ResumeFields<Status, &Status::liveAddrTypes>},
    Change<&Status::recordAuxAddVideoPic, &TellAuxAddVideoPic>(", OnRecordAuxAddVideoPicChanged"),
    {", OnConfAudioRecordStateChanged", &CompareAudioRecord,
     &ChangeReport::ResumeFields<Status, &Status::audioRecordState>},
    {"", &CompareCloudRecord,
     &ChangeReport::ResumeFields<Status, &Status::cloudRecordState, &Status::cloudRecordOccurred>},
    {", OnConfCloudLiveChanged", &CompareCloudLive,
     &ChangeReport::ResumeFields<Status, &Status::cloudLiveState>},
    Change<&Status::liveType, &TellIsOne<&IQvoConfStateNotifyCallback::OnConfLiveTypeChanged>>(),
    {"", &CompareModeType},
    {"", &CompareInterpretation, kResumeInterpretation},
    Change<&Status::isSupportSubtitle,
           &TellFlag<&IQvoConfStateNotifyCallback::OnConfIsSupportSubtitleChanged>>(),
    Change<&Status::isAllMuted, &TellWithEvent<&IQvoConfStateNotifyCallback::OnConfIsAllMutedChanged,
                                               &ConfEventNotifier::NotifyMuteAllState>>(
        ", OnConfIsAllMutedChanged"),
    Change<&Status::isAllowUnmute, &IQvoConfStateNotifyCallback::OnConfIsAllowUnmuteChanged>(),
    Change<&Status::isLocked, &TellWithEvent<&IQvoConfStateNotifyCallback::OnConfIsLockedChanged,
                                             &ConfEventNotifier::NotifyLockState>>(", OnConfIsLockedChanged"),
    {", OnConfIsPausedChanged:", &ComparePause, &ResumePause},
    Change<&Status::isShareLocked, &IQvoConfStateNotifyCallback::OnConfIsShareLockedChanged>(),
    Change<&Status::interruptSharePermission,
           &TellIsOne<&IQvoConfStateNotifyCallback::OnInterruptSharePermissionChanged>>(),
    Change<&Status::chatPermission, &IQvoConfStateNotifyCallback::OnChatPermissionChanged>(),
    Change<&Status::enableOriginVoice, &IQvoConfStateNotifyCallback::OnEnableOriginVoiceChanged>(),
    Change<&Status::annotationPermission, &TellAnnotationPermission<0>>(", annotationPermission:"),
    Change<&Status::confLevelAnnotationPermission, &TellAnnotationPermission<1>>(
        ", confLevelAnnotationPermission:"),
    Change<&Status::immediatelyConfStartMode>(),

    Change<&Status::waterMarkState, &TellWaterMark>(""),
    Change<&Status::enableDataGuardAudio, &TellDataGuardAudio>(""),
    Change<&Status::enableDataGuardVideo, &TellDataGuardVideo>(""),
    Change<&Status::forbiddenScreenShotsEnableType, &TellForbiddenScreenShots>(""),
    Change<&Status::isSupportWatermark, &IQvoConfStateNotifyCallback::OnConfSupportWatermarkChanged>(),
    Change<&Status::isSupportCohost, &IQvoConfStateNotifyCallback::OnConfSupportCohostChanged>(),
    {", OnConfAudienceSizeChanged", &CompareAudienceSize,
     &ChangeReport::ResumeFields<Status, &Status::audienceSize>},
    Change<&Status::audienceVideoLayout, &IQvoConfStateNotifyCallback::OnConfAudienceVideoLayoutChanged>(),
    Change<&Status::isAllowAudienceJoin, &IQvoConfStateNotifyCallback::OnConfIsAllowAudienceJoinChanged>(
        ", OnConfIsAllowAudienceJoinChanged:"),
    Change<&Status::isSupportAiRecord, &IQvoPrivateConfStateNotifyCallback::OnConfSupportAiRecordChanged>(),
    Change<&Status::hasHost, &IQvoConfStateNotifyCallback::OnConfHasHostChanged>(),
    Change<&Status::confHost, &TellHost>(", OnConfHostChanged"),
    Change<&Status::allowJoinUserType, &IQvoConfStateNotifyCallback::OnConfAllowJoinTypeChanged>(),
    Change<&Status::isOpenWaitingRoom, &IQvoConfStateNotifyCallback::OnConfIsOpenWaitingRoomChanged>(),
    Change<&Status::isSupportWaitingRoom, &IQvoConfStateNotifyCallback::OnConfSupportWaitingRoomChanged>(),
    Change<&Status::isSupportInviteShare, &IQvoConfStateNotifyCallback::OnSupportInviteShareChanged>(),
    Change<&Status::enableCancelShare, &IQvoConfStateNotifyCallback::OnConfEnableCancelShareChanged>(),
    Change<&Status::isInviteOpenMic, &IQvoConfStateNotifyCallback::OnIsInviteOpenMicChanged>(
        ", is invite open mic changed"),
    Change<&Status::enableAllowOpenCamera, &IQvoConfStateNotifyCallback::OnEnableAllowOpenCameraChanged>(
        ", enable allow open camera changed"),
    Change<&Status::enableForceCloseCamera, &IQvoConfStateNotifyCallback::OnEnableForceCloseCameraChanged>(
        ", enable force close camera changed"),
    Change<&Status::isAllowOpenCamera, &IQvoConfStateNotifyCallback::OnIsAllowOpenCameraChanged>(
        ", is allow open camera changed:"),
    {", is allow attendee rename changed. isAllowRename: ", &CompareAllowRename,
     &ChangeReport::ResumeFields<Status, &Status::isAllowRename>},
    Change<&Status::supportAnnotationPermission,
           &IQvoConfStateNotifyCallback::OnSupportAnnotationPermissionChanged>(),
    Change<&Status::arAssistState>(", arAssistState changed: "),
    Change<&Status::vmrMaxDuration, &IQvoConfStateNotifyCallback::OnConfVmrMaxDurationChanged>(),
    Change<&Status::isAutoMute, &IQvoConfStateNotifyCallback::OnConfIsAutoMuteChanged>(),
    Change<&Status::isHardTerminalAutoMute,
           &IQvoConfStateNotifyCallback::OnConfIsHardTerminalAutoMuteChanged>(),
    Change<&Status::isInviteMobileAutoMute,
           &IQvoConfStateNotifyCallback::OnConfIsInviteMobileAutoMuteChanged>(),
    Change<&Status::simultaneousInterpretationType,
           &IQvoConfStateNotifyCallback::OnSimultaneousInterpretationTypeChanged>(),
    Change<&Status::forceWatermark>(", forceWatermark Changed"),
    Change<&Status::corpEnableForbidScreenShots>(", corpEnableForbidScreenShots Changed"),
    Change<&Status::corpEnableWatermark>(", corpEnableWatermark Changed"),
    Change<&Status::intelligentVoiceAssistantState, &TellVoiceAssistant>(
        ", OnConfIsIntelligentAssistantOpenedChanged"),
    Change<&Status::supportIntelligentVoiceAssistant,
           &IQvoConfStateNotifyCallback::OnConfIsSupportIntelligentAssistantChanged>(),
    Change<&Status::corpEnableDataGuardAudio>(", corpEnableDataGuardAudio Changed"),
    Change<&Status::corpEnableDataGuardVideo>(", corpEnableDataGuardVideo Changed"),
    Change<&Status::isSupportInviteMic>(", support invite mic changed"),
    Change<&Status::isSupportInviteCamera>(", support invite camera changed"),
    Change<&Status::breakoutConfStatus, &IQvoConfStateNotifyCallback::OnBreakoutConfStateChanged>(
        ", breakoutConfStatuschanged: "),
    Change<&Status::onlyOpenCameraShowState, &IQvoConfStateNotifyCallback::OnOnlyOpenCameraShowStateChanged>(
        ", onlyOpenCameraShowStatechanged: "),
    Change<&Status::summaryState, &IQvoConfStateNotifyCallback::OnSummaryStateChangedNotify>(
        ", summaryState: "),
    Change<&Status::supportSummary>(""),
};

/// Whether the user has rejoined the same conference. If a breakout conference was closed during the break,
/// the rejoin leads to the main conference instead.
bool IsRejoinOfSameConf(const Status& heard, const Status& now) {
    // Both conditions are needed. Joining the same conference id again without isReconnectJoin
    // counts as a new join, and so does a reconnect that ends in a conference with another id.
    return copying::TextOf(heard.confId) == copying::TextOf(now.confId) &&
           CurrentRejoin().GetReconnectInfo().isReconnectJoin;
}

/// The servers' records do not contain the assistant's state, which is reported only when it changes.
void ResumeAssistant(const Status& heard, const Status& now) {
    // Works on the Status in Told, not on one passed in, and is called between resuming the rows
    // and running them.
    Status& told = GetTold().Status();
    if (IsRejoinOfSameConf(heard, now)) {
        // Told is passed in place of the record too, so the record's values for these two fields
        // play no part in a rejoin of the same conference.
        ChangeReport::ResumeFields<Status, &Status::intelligentAssistantState, &Status::questionAnswerMode>(
            told, heard, told);
        return;
    }
    // In another conference the old values do not carry over. The record's values are stored first
    // and then compared with what the application heard before. With 1 heard and 0 now, it is told
    // 0, and with equal values it is told nothing.
    COPY_FIELDS(told, now, intelligentAssistantState, questionAnswerMode);
    if (heard.intelligentAssistantState != told.intelligentAssistantState) {
        Tell(&IQvoConfStateNotifyCallback::OnIntelligentAssistantStateNotify, told.intelligentAssistantState);
    }
    if (heard.questionAnswerMode != told.questionAnswerMode) {
        Tell(&IQvoConfStateNotifyCallback::OnQuestionAnswerModeChangedNotify, told.questionAnswerMode);
    }
}

/// Reports the end of interpretation, which conferences on the RTC engine do not have.
void EndInterpretation(const Status& heard) {
    // Clears both pairs, because resuming the rows comes earlier and may have brought back values
    // from before the break. CompareInterpretation has a branch for MCU and one for NMX, so the
    // end has to be reported here.
    Status& told = GetTold().Status();
    told.isSimuInterpretOpened = told.nmxIsSimuInterpretOpened = 0;
    told.isSupportSimuInterpret = told.nmxIsSupportSimuInterpret = 0;
    // The two engines share one callback, so a single call with 0 is enough even if both flags
    // were set.
    if (heard.isSimuInterpretOpened || heard.nmxIsSimuInterpretOpened) {
        TellWithEvent<&IQvoConfStateNotifyCallback::OnConfIsSimuInterpretOpenedChanged,
                      &ConfEventNotifier::NotifyInterpretationState>(0);
    }
    if (heard.isSupportSimuInterpret || heard.nmxIsSupportSimuInterpret) {
        Tell(&IQvoConfStateNotifyCallback::OnConfSupportSimuInterpretChanged, 0);
    }
}

/// Reports the end of values that a join reports only if they are set.
void TellWhatEnded(const Status& heard, const Status& now) {
    // Mixes two sources on purpose of the comparison: heard is what the application knew before
    // the break, and the flags in told.heard cover values that are not compared through Status.
    Told& told = GetTold();
    if (told.IsRtc()) EndInterpretation(heard);
    // Looks for a change from set to unset alone. A value that is set now is left to
    // HandleIsOnlyOpenCamera.
    if (heard.forbiddenOpenCamera && !now.forbiddenOpenCamera) {
        Tell(&IQvoConfStateNotifyCallback::OnConfOnlyAllowOpenCameraChanged, 0);
    }
    // Here 0 is the value that counts as present, the reverse of the two tests below, where a
    // nonzero value does.
    if (HasEnded(told.heard.hasCloudBackground, told.detail.m_cloudVrbkType == 0)) {
        Tell(&IQvoConfStateNotifyCallback::OnConfIsSupportCloudVirtualBackgroundChanged, 0);
    }
    if (HasEnded(told.heard.hasMultiShare, now.multiShareType != 0)) {
        Tell(&IQvoConfStateNotifyCallback::OnMultiShareTypeChanged, 0);
    }
    if (HasEnded(told.heard.hasSecondaryDialing, told.supportSecondaryDialing != 0)) {
        Tell(&IQvoConfStateNotifyCallback::OnSupportSecondaryDialingNotify, 0);
    }
}

}  // namespace

void CallbackToQvosdkHelper::OnConfStateInfoChanged(const ConfInfoRecord& record) {
    Told& told = GetTold();
    // Stored in both places before anything is compared, because steps such as CompareLocalRecord
    // and CompareCloudLive ask Told which engine the conference runs on.
    told.confServerType = told.detail.m_confServerType = record.m_confServerType;
    // The flag can be set here but not cleared. A webinar whose record has a size of 0 leaves it
    // as it was, while a later size of 120 sets it, and CompareAudienceSize then takes that size
    // in the same pass.
    told.isAudienceCounted |= !record.m_isWebinar || record.confStatus.audienceSize != 0;
    // When the user moves to or from a breakout conference, the application also hears which states of the
    // conference before have ended. Otherwise it would believe that they go on.
    const ConfEventNotifier::FirstStates events(told.heard.status && !HasMoved(record.joinStatus) &&
                                                copying::TextOf(told.heard.status->confId) !=
                                                    copying::TextOf(record.confStatus.confId));
    // Without a callback object, this function does not take the state from before the break out
    // of heard.status. TellMissedState can use it later.
    if (!HasConfCallbacks()) {
        KeepWhatWasKnown();
    } else if (const auto heard = IsStateToTell() ? std::nullopt : std::exchange(told.heard.status, {})) {
        // In another conference the old audience size means nothing, so the size counts at once,
        // even if it is 0.
        told.isAudienceCounted |= !IsRejoinOfSameConf(*heard, record.confStatus);
        // Must precede Run. It puts values the application had heard back into the told state, so
        // that the comparison below finds their differences from the new record.
        ChangeReport::Resume(told.Status(), *heard, record.confStatus, kRows);
        ResumeAssistant(*heard, record.confStatus);
        TellWhatEnded(*heard, record.confStatus);
    }
    ChangeReport report;
    // Compares in the order of the table and updates the told state on the way. This happens for
    // each record, whether or not there was a break.
    report.Run(told.Status(), record.confStatus, kRows);
    // Both follow steps read the record and keep their own measure of change, so they work the
    // same with or without a callback object.
    FollowDataGuardAudio(record.confStatus);
    FollowScreenShotBan(record.confStatus);
    // The last two steps come after the rows, when the told state has taken over the record's
    // values.
    NoteIfMissed();
    PublishValues();
}

void TellMissedState(const ConfInfoRecord& record) {
    // Takes the state out, leaving heard.status empty. The call of OnConfStateInfoChanged at the
    // end therefore does not resume and report the same break a second time.
    std::optional<Status> heard = std::exchange(GetTold().heard.status, {});
    // With no state from before a break there is nothing to catch up on, and the record is not
    // processed here at all.
    if (!heard) return;
    Told& told = GetTold();
    // The list of the audience is still to come, and the size is compared then.
    if (!told.isAudienceCounted) told.Status().audienceSize = heard->audienceSize;
    // Comes first, so that the application hears what has ended before it hears the values that
    // hold now.
    TellWhatEnded(*heard, record.confStatus);
    Status seen;  // what the new callback object knows; it may belong to another window
    // The row of CompareModeType names no step for resuming, so the old mode is set by hand.
    // Without it, the step could not see that CONF_MODE_MULTI_PICTURE has ended and would not
    // reset the custom picture.
    seen.confModeType = heard->confModeType;
    ChangeReport::Resume(seen, *heard, record.confStatus, kRows);
    // Compares with the nearly blank seen instead of the told state, so values that were stored
    // while nobody listened are reported as well. The report object is needed for this one run.
    ChangeReport().Run(seen, record.confStatus, kRows);
    // Brings the real told state up to date and runs the follow steps, which the run on seen has
    // not done.
    CallbackToQvosdkHelper::OnConfStateInfoChanged(record);
}

// ---- Single values, reported on their own ----

void CallbackToQvosdkHelper::HandleIsPause(uint32_t isPaused) {
    Told& told = GetTold();
    // A user who has joined while the webinar was paused was told so by the join status alone.
    const uint32_t wasPaused = told.Status().isPaused || told.detail.joinStatus == JOIN_STATUS_PAUSED;
    // wasPaused is 0 or 1, so isPaused has to be one of these too. Joining during a pause gives 1
    // from the join status, and a further 1 causes no callback, while a 0 reports the end of the
    // pause.
    if (wasPaused != isPaused) {
        LOG(Info) << "isPaused: " << isPaused;
        // Stored before the callback, so that ComparePause finds the same value in the next record
        // and does not tell the audience twice.
        told.KeepReported(&Status::isPaused, isPaused);
        Tell(&IQvoConfStateNotifyCallback::OnConfIsPausedChanged, isPaused);
    } else if (!isPaused || told.detail.joinStatus != JOIN_STATUS_IN_CONF) {
        return;  // otherwise a host, who knew of the pause, is in the audience by now
    }
    // the user's role may be reported later
    if (told.selfConfRole == CONF_ROLE_AUDIENCE || IsAudienceInPause() ||
        told.detail.joinStatus == JOIN_STATUS_PAUSED) {
        // Reached after a change, or when a pause goes on while the join status still says in
        // conference. The second case moves a former host to the paused status without repeating
        // the callback.
        KeepJoinStatus(isPaused ? JOIN_STATUS_PAUSED : JOIN_STATUS_IN_CONF);
    }
}

namespace {

/// Keeps a value of the record. Returns whether it has changed.
template <class Value>
bool Keep(Value Status::*field, const ConfInfoRecord& record, const char* label,
          std::source_location where = std::source_location::current()) {
    // The field is a pointer to a member, so one function serves values of different types. It
    // stores and logs, while telling the application is left to the caller, which acts on the
    // result.
    const Value now = record.confStatus.*field;
    if (GetTold().Status().*field == now) return false;
    // The default argument is evaluated at the call, so the log line names the handler that called
    // and not this helper.
    LOG_AT(where, Info) << label << now;
    GetTold().KeepReported(field, now);
    return true;
}

}  // namespace

bool CallbackToQvosdkHelper::HandleViewShareState(const ConfInfoRecord& record, bool reportToUI) {
    if (!Keep(&Status::viewShareState, record, "OnViewShareStateChangedNotify: ")) return false;
    // With reportToUI false the value is stored all the same and the result is true. A later call
    // with the same value then returns false and makes no callback.
    if (reportToUI)
        Tell(&IQvoConfStateNotifyCallback::OnViewShareStateChangedNotify, record.confStatus.viewShareState);
    return true;
}

bool CallbackToQvosdkHelper::HandleForbiddenMobileViewShareState(const ConfInfoRecord& record) {
    if (!Keep(&Status::forbiddenMobileViewShareState, record,
              "OnForbiddenMobileViewShareStateChangedNotify: ")) {
        return false;
    }
    Tell(&IQvoConfStateNotifyCallback::OnForbiddenMobileViewShareStateChangedNotify,
         record.confStatus.forbiddenMobileViewShareState);
    return true;
}

// Has no callback of its own. The caller learns of the change from the result.
bool CallbackToQvosdkHelper::HandleSupportForbiddenMobileViewShare(const ConfInfoRecord& record) {
    return Keep(&Status::supportForbiddenMobileViewShare, record, "supportForbiddenMobileViewShare: ");
}

bool CallbackToQvosdkHelper::HandleSupportForbiddenScreenShots(const ConfInfoRecord& record) {
    return Keep(&Status::supportForbiddenScreenShots, record, "supportForbiddenScreenShots: ");
}

bool CallbackToQvosdkHelper::HandleForbiddenScreenShotsEnable(const ConfInfoRecord& record) {
    const uint32_t now = record.confStatus.forbiddenScreenShotsEnableType;
    // Runs before the comparison, because the library's setting can differ from the record even
    // when the told value does not.
    FollowScreenShotBan(record.confStatus);
    if (GetTold().Status().forbiddenScreenShotsEnableType == now) return false;
    // Stored before telling, so that the row for the same field finds no change when the complete
    // state is compared. Keep is not used here because TellForbiddenScreenShots writes the log
    // line.
    GetTold().KeepReported(&Status::forbiddenScreenShotsEnableType, now);
    TellForbiddenScreenShots(now);
    return true;
}

bool CallbackToQvosdkHelper::HandleIsOnlyOpenCamera(const ConfInfoRecord& record) {
    if (!Keep(&Status::forbiddenOpenCamera, record, "isOnlyAllowOpenCamera = ")) return false;
    // Passes on both directions, set and unset. An end that falls into a break is reported by
    // TellWhatEnded.
    Tell(&IQvoConfStateNotifyCallback::OnConfOnlyAllowOpenCameraChanged,
         record.confStatus.forbiddenOpenCamera);
    return true;
}

// ---- What the application asks ----

template <class List>
static std::shared_ptr<const std::vector<tagConfLanguageChannelInfo>> ShareVisible(const List& list) {
    // The filtered copy is local and items points into it. The vector copies the entries, so the
    // shared list does not depend on this function's variables.
    const List visible = Visible(list);
    const auto items = Languages(visible);
    return std::make_shared<const std::vector<tagConfLanguageChannelInfo>>(items.begin(), items.end());
}

CallbackToQvosdkHelper::List<tagConfLanguageChannelInfo> CallbackToQvosdkHelper::GetConfSimuInterpret() {
    // Answers from the told state, so the application gets the list that matches the last report.
    return ShareVisible(GetTold().Status().interpretChannels);
}
CallbackToQvosdkHelper::List<tagConfLanguageChannelInfo>
CallbackToQvosdkHelper::GetConfSubtitleLanguageSrc() {
    return ShareVisible(GetTold().Status().subtitleSrcLanguages);
}
CallbackToQvosdkHelper::List<tagConfLanguageChannelInfo>
CallbackToQvosdkHelper::GetConfSubtitleLanguageDst() {
    return ShareVisible(GetTold().Status().subtitleDstLanguages);
}

CallbackToQvosdkHelper::List<tagConfPermissionMode> CallbackToQvosdkHelper::GetConfPermissionMode() {
    // The parentheses matter: they make a vector of one element holding a copy of the pair, so the
    // list has one entry even before the first report.
    return std::make_shared<const std::vector<tagConfPermissionMode>>(1, GetTold().permissionMode);
}

CallbackToQvosdkHelper::List<tagLiveAddrTypeInfo> CallbackToQvosdkHelper::GetLiveAddrTypeList() {
    // Filled as a changeable vector and turned into the list type on return.
    auto items = std::make_shared<std::vector<tagLiveAddrTypeInfo>>();
    for (const std::string& part : PublicUtil::SplitString(GetTold().Status().liveAddrTypes, ",")) {
        // emplace_back adds an entry with cleared fields and returns a reference to it, so the
        // text is written straight into its place. A text such as "a,b" gives two entries in that
        // order.
        CopyText(items->emplace_back().addrType, part);
    }
    return items;
}

}  // namespace qvoconflogic
