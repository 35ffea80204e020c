/*
 * Plays the data conference library: it compares the simulated meeting with what was last reported
 * and raises the differences as events. WorldView passes changes of the meeting to
 * Conference::Follow, which works out who came or left, who owns the whiteboard and who shares.
 * Raise waits for the delay a sim::Fate asks for and then hands the event to Post, which runs it
 * on the library's thread. That thread exists between Start and End, and events posted outside
 * that time are dropped. The functions in namespace sim at the end let tests act as participants.
 */
#include "confsdk/conference.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <tuple>

#include "bounded.h"
#include "oko_confctrl/attendee_operations.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"
#include "sim/data_conf.h"
#include "sim/nmx.h"

namespace confsdk {

namespace {

constexpr uint32_t kUserIdOffset = 65536;
constexpr tagCOMPT_SCREEN_SIZE kScreen{1920, 1080};

// These values are sent as the second parameter of COMPT_MSG_AS_ON_SHARING_STATE.
enum ShareState : uint32_t { kEnded = 0, kReceived = 1, kSent = 2, kChannelCreated = 5 };
enum TokenOperation : uint32_t { kOwner = 2, kReleased = 3 };
enum TokenType : uint32_t { kShareToken = 1, kWhiteBoardToken = 2 };

std::map<uint32_t, Conference>& Conferences() {
    // The map is never destroyed, so work that still runs while the process exits can use it.
    // Being a std::map, it also keeps pointers to a conference valid while others are added or
    // removed.
    static auto* conferences = new std::map<uint32_t, Conference>;
    return *conferences;
}

/// The thread that raises events, while the library is initialised.
struct Notifier {
    // Guards the pointer below, which Start, End and Post use from different threads.
    std::mutex mutex;
    std::unique_ptr<sim::EventThread> thread;
};
Notifier& GetNotifier() {
    static auto* notifier = new Notifier;
    return *notifier;
}

/// Tells the library what happens in the simulated world.
class WorldView : public sim::View {
public:
    void OnChange(const sim::Change& change) override {
        Conference* conf = JoinedConference();
        // Changes of a meeting other than the joined one are ignored.
        if (!conf || conf->meetingId != change.meeting.info.id) return;
        const Member* user = change.meeting.User();
        // A user who is missing, is not inside, or whose meeting is over has left the data
        // conference, whichever of these it is.
        const bool isInside = user && user->place == sim::Place::Inside && !change.isOver;
        isInside ? conf->Follow(change.meeting) : conf->Raise({CONF_MSG_ON_CONFERENCE_TERMINATE});
        // Once this is false, JoinedConference no longer finds the conference, so its end is
        // raised only once.
        conf->isJoined = isInside;
    }

    void OnNetwork(const sim::Network& network) override {
        // Only a real change goes on. The value starts as true, so a first report that media is up
        // raises nothing. It is stored even when no conference is joined, so that the next
        // comparison is right.
        if (std::exchange(m_isMediaUp, network.isMediaUp) == network.isMediaUp) return;
        Conference* conf = JoinedConference();
        if (conf) conf->Raise({network.isMediaUp ? CONF_MSG_ON_RECONNECT : CONF_MSG_ON_DISCONNECT});
    }

private:
    bool m_isMediaUp = true;
};

uint32_t DataDeviceType(int32_t clientDeviceType) {
    return clientDeviceType == 1 ? 3 : clientDeviceType == 2 ? 4 : 1;
}

std::string UserRecord(const Member& member) {
    tagCONF_USER_INFO user{};
    user.userId = DataUserId(member);
    user.deviceType = static_cast<uint8_t>(DataDeviceType(member.record.clientDeviceType));
    user.capability = kCanBeControlled;
    strcpy_s(user.name, sizeof user.name, member.record.name);
    strcpy_s(user.number, sizeof user.number, member.record.number);
    return Bytes(user);
}

std::string TokenRecord(TokenOperation operation, TokenType type, uint32_t userId) {
    return Bytes(tagCOMPT_TOKEN_INFO{operation, type, 0, userId, 0});
}

}  // namespace

uint32_t DataUserId(const Member& member) {
    // The last six digits of the number are added to the offset: 1234567 gives 234567 + 65536 =
    // 300103. The offset keeps ids away from 0, which means nobody for `sharer`, `controller` and
    // the board's owner. Within a meeting, the last six digits have to differ.
    return kUserIdOffset + static_cast<uint32_t>(member.userNo % 1000000);
}

Conference* JoinedConference() {
    // If several were joined, the one with the lowest handle would be taken.
    for (auto& [handle, conf] : Conferences()) {
        if (conf.isJoined) return &conf;
    }
    return nullptr;
}

Conference* FindConference(uint32_t handle) {
    const auto found = Conferences().find(handle);
    return found == Conferences().end() ? nullptr : &found->second;
}

Conference* AnyConference() {
    return Conferences().empty() ? nullptr : &Conferences().begin()->second;
}

Conference& NewConference() {
    static uint32_t lastHandle = 0;
    // Handles count up from 1 and are not used again after RemoveConference, so an old handle does
    // not find a newer conference.
    Conference& conf = Conferences()[++lastHandle];
    conf.handle = lastHandle;
    return conf;
}

void RemoveConference(uint32_t handle) {
    // Pointers to this conference end here. Events already raised can still arrive, because Raise
    // has copied what they need.
    Conferences().erase(handle);
}

// ---- The library's thread ----

void Start() {
    // The static makes this happen once per process, however often the library is started again.
    // The view stays registered after End.
    static const bool isViewAdded = (sim::AddView(*new WorldView), true);
    static_cast<void>(isViewAdded);
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (!notifier.thread) notifier.thread = std::make_unique<sim::EventThread>("confsdk");
}

void End() {
    // Declared before the lock, so it is destroyed after the mutex is free. Work still running on
    // the thread can then call Post without waiting for this function.
    std::unique_ptr<sim::EventThread> thread;
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    thread.swap(notifier.thread);
}

bool Post(std::function<void()> work) {
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (notifier.thread) notifier.thread->Post(std::move(work));
    // False means that the work was dropped because the library is not running.
    return notifier.thread != nullptr;
}

void Conference::Raise(const sim::Fate& fate, Event event) const {
    const uint32_t component =
        event.msgId == COMPT_MSG_WB_ON_CURRENT_PAGE || event.msgId == COMPT_MSG_WB_ON_CURRENT_PAGE_IND
            ? CONF_COMPONENT_WB
            : CONF_COMPONENT_AS;
    // This relies on the numbering of the messages: those below COMPT_MSG_AS_ON_SCREEN_DATA go to
    // the callback of the conference, the others to that of a component. With no callback
    // registered, only the application's listener hears of the event.
    const bool isOfConference = event.msgId < COMPT_MSG_AS_ON_SCREEN_DATA;
    const auto registered = componentCallbacks.find(component);
    const DataConfDataCallback receiver = isOfConference                           ? callback
                                          : registered == componentCallbacks.end() ? nullptr
                                                                                   : registered->second;
    // Callbacks and record are copied now, so later changes to the conference, even its removal,
    // do not affect an event that is on its way.
    sim::After(fate.delay, [=, confHandle = handle, listener = appCallback, answers = fate.answers,
                            event = std::move(event)] {
        // With 0 answers the event is lost, with 2 it arrives twice.
        for (uint32_t left = answers; left > 0; --left) {
            // Each delivery has its own copy of the record, since the callbacks get a pointer they
            // may write through. The pointer is valid only during the calls.
            Post([=, record = event.record]() mutable {
                void* data = record.empty() ? nullptr : record.data();
                const auto length = static_cast<uint32_t>(record.size());
                if (receiver) receiver(confHandle, event.msgId, event.param1, event.param2, data, length);
                if (listener) {
                    listener(confHandle, static_cast<int>(event.msgId), event.param1, event.param2, data,
                             static_cast<int>(length));
                }
            });
        }
    });
}

// ---- What the user is told ----

void Conference::Follow(Meeting& meeting) {
    std::set<uint32_t> present;
    const Member* sharing = nullptr;
    for (const auto& [memberHandle, member] : meeting.members) {
        // Those who are known to the meeting but not inside do not count as present, so moving out
        // of it is reported as leaving.
        if (member->place != sim::Place::Inside) continue;
        const uint32_t userId = DataUserId(*member);
        present.insert(userId);
        if (!members.contains(userId)) Raise({CONF_MSG_USER_ON_ENTER_IND, 0, 0, UserRecord(*member)});
        if (member->record.isSharing && !member->isUser) sharing = member.get();
    }
    // `sharer` is the participant of the last report, `current` the one who shares now.
    const uint32_t current = sharing ? DataUserId(*sharing) : 0;
    const Member* user = meeting.User();
    // While the user sends, the share is taken over once the user's record no longer says so.
    // Otherwise it takes a new sharer: with `sharer` 0 and `current` 70000 the token goes, with
    // both at 70000 it was dealt with before.
    const bool isTakenOver = isSending ? user && !user->record.isSharing : current != 0 && current != sharer;
    if (hasShareToken && isTakenOver) {
        // The end of the share is raised before the release of its token. If the user only held
        // the token and was not sending, StopSending does nothing.
        StopSending();
        hasShareToken = false;
        Raise({COMPT_TOKEN_MSG, 0, 0, TokenRecord(kReleased, kShareToken, self)});
    }
    for (const uint32_t userId : members) {
        if (present.contains(userId)) continue;
        // Control is taken back before the leave event, so the client does not hear about a
        // controller who is already gone.
        if (controller == userId) EndControl();
        tagCONF_USER_INFO user{};
        user.userId = userId;
        Raise({CONF_MSG_USER_ON_LEAVE_IND, 0, 0, Bytes(user)});
    }
    // Only now, as both loops above compare with the participants of the last report.
    members = std::move(present);
    // `sharer` stays as it was, so a share that is already running is reported as new by the first
    // call after components are loaded.
    if (components == 0) return;  // before components are loaded, no share can be seen
    ReportBoard(meeting);

    if (current == sharer) return sharing ? ReportAnnotation(meeting, *sharing) : void();
    // If B takes over from A, the share of A is closed completely before that of B begins.
    if (sharer != 0) {
        EndControl();
        // Reset without an event, as the share ends anyway. ReportAnnotation then starts afresh
        // for the next sharer.
        isAnnotated = isSharerAnnotating = false;
        Raise({COMPT_MSG_AS_VIEW_SHARE_STATE, 0, 0});
        Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, kEnded});
    }
    sharer = current;
    if (sharer == 0) return;
    Raise({COMPT_MSG_AS_ON_SHARING_SESSION, 0, 0, Bytes(sharer)});
    Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, kReceived, Bytes(tagCOMPT_SHARING_STATE{})});
    Raise({COMPT_MSG_AS_ON_SCREEN_SIZE, 0, 0, Bytes(kScreen)});
    Raise({COMPT_MSG_AS_VIEW_SHARE_STATE, 1, 0});
    // The picture comes a moment later, and a test can let it get lost.
    const sim::Fate fate = sim::NoteCall("keyframe");
    Raise(fate, {COMPT_MSG_AS_ON_SCREEN_KEYFRAME});
    ReportAnnotation(meeting, *sharing);
}

/// When the participant who shares begins to annotate, all others can annotate, too.
void Conference::ReportAnnotation(const Meeting& meeting, const Member& sharing) {
    const bool isOn = meeting.papers.annotators.contains(sharing.handle);
    // The sharer's own state is remembered apart from isAnnotated. Only a change by the sharer
    // leads to a report, so repeated calls do not undo what SetAnnotated was told from elsewhere.
    if (std::exchange(isSharerAnnotating, isOn) != isOn) SetAnnotated(isOn);
}

/// Reports nothing if the user is sending already: then only the camera of the share has changed.
void Conference::StartSending() {
    if (std::exchange(isSending, true)) return;
    Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, kChannelCreated});
    Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, kSent, Bytes(tagCOMPT_SHARING_STATE{})});
    Raise({COMPT_MSG_AS_ON_CAPTURETYPE, 0, 1});
}

void Conference::StopSending() {
    if (!std::exchange(isSending, false)) return;
    // Set directly and not through SetAnnotated, which would report a running share just before
    // its end.
    isAnnotated = false;
    EndControl();
    Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, kEnded});
}

void Conference::SetAnnotated(bool isOn) {
    constexpr uint32_t kAnnotation = 512;
    if (std::exchange(isAnnotated, isOn) == isOn) return;
    const tagCOMPT_SHARING_STATE state{isOn ? kAnnotation : 0, 0, 0};
    // The state has to match the direction of the share, as this event describes the running share
    // again with another annotation flag.
    Raise({COMPT_MSG_AS_ON_SHARING_STATE, 0, isSending ? kSent : kReceived, Bytes(state)});
}

void Conference::EndControl() {
    if (controller == 0) return;
    // The exchange puts the id into the record and clears it, so a second call raises nothing.
    Raise({COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 0, Bytes(std::exchange(controller, 0))});
}

/// The user is told in the right order who owns the whiteboard: a report that is delayed also delays those
/// after it.
void Conference::ReportBoard(const Meeting& meeting, sim::Fate fate) {
    const sim::milliseconds time(VESK_GetSysRunTimeEx());
    // A report due at 1000 with a delay of 500 sets this to 1500. One that follows at 1200 without
    // a delay then waits 300, and so does not overtake it.
    lastBoardReportTime = std::max(lastBoardReportTime, time + fate.delay);
    fate.delay = lastBoardReportTime - time;
    const sim::WhiteBoard& current = meeting.papers.board;
    const auto member = meeting.members.find(current.owner);
    // An owner who is no longer in the meeting counts as none. The user appears under `self`, the
    // id this conference uses for the user.
    const uint32_t owner = member == meeting.members.end() ? 0
                           : member->second->isUser        ? self
                                                           : DataUserId(*member->second);
    if (owner != board.owner) {
        if (board.owner)
            Raise(fate, {COMPT_TOKEN_MSG, 0, 0, TokenRecord(kReleased, kWhiteBoardToken, board.owner)});
        if (owner) Raise(fate, {COMPT_TOKEN_MSG, 0, 0, TokenRecord(kOwner, kWhiteBoardToken, owner)});
        // This also sets document and page back to 0, so the page of a new owner is compared
        // afresh.
        board = {owner};
    }
    if (board.docId == current.docId && board.pageId == current.pageId) return;
    // The page is noted even if it is not reported, as with the user's own pages, so the next call
    // compares with the right one.
    board.docId = current.docId;
    board.pageId = current.pageId;
    if (current.pageId != 0 && owner != self) {  // the user's library already knows the user's own pages
        // Only the delay is taken over from the fate. A test that drops or repeats the token
        // events does not do the same to the page.
        Raise({.delay = fate.delay}, {COMPT_MSG_WB_ON_CURRENT_PAGE_IND, current.docId, current.pageId});
    }
}

}  // namespace confsdk

// ---- What tests let participants do ----

namespace sim {

namespace {

/// Runs `f` with the joined data conference, and the participant's id in it.
template <class F>
auto WithDataConf(const Participant& who, F f) {
    Access world;
    const Member* member = world.FindMember(who.Handle());
    confsdk::Conference* conf = confsdk::JoinedConference();
    using Result = decltype(f(*conf, uint32_t{}));
    // Without a participant or a joined conference, `f` does not run and its result type's default
    // value is returned.
    return member && conf ? f(*conf, confsdk::DataUserId(*member)) : Result();
}

}  // namespace

bool StartWhiteBoard(const Participant& who) {
    Access world;
    Member* member = world.FindMember(who.Handle());
    // A whiteboard that is already open is not taken over, not even by its own owner.
    if (!member || member->meeting->papers.board.owner != 0) return false;
    Papers& papers = member->meeting->papers;
    const uint32_t docId = papers.NewDocument(CONF_COMPONENT_WB);
    world.ShowWhiteBoard(*member, docId, papers.NewPage(CONF_COMPONENT_WB, docId, 0, 0));
    return true;
}

void StopWhiteBoard(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.StopWhiteBoard(*member);
}

void TurnWhiteBoardPage(const Participant& who) {
    Access world;
    Member* member = world.FindMember(who.Handle());
    // Only the owner turns pages. The new page is added to the document already shown, while
    // StartWhiteBoard creates a new one.
    if (!member || member->meeting->papers.board.owner != member->handle) return;
    Papers& papers = member->meeting->papers;
    const uint32_t docId = papers.board.docId;
    world.ShowWhiteBoard(*member, docId, papers.NewPage(CONF_COMPONENT_WB, docId, 0, 0));
}

void AskForControl(const Participant& who) {
    constexpr uint32_t kRequest = 3;
    bool isOverEngine = false;
    {
        // The block ends this access to the world before the calls below, as WithDataConf opens
        // its own.
        Access world;
        const Member* member = world.FindMember(who.Handle());
        const Member* user = member ? member->meeting->User() : nullptr;
        isOverEngine = user && user->record.isSharing && member->meeting->info.sharesOverEngine;
    }
    if (isOverEngine) return ControlScreen(who, ScreenControl::Ask);
    WithDataConf(who, [](confsdk::Conference& conf, uint32_t userId) {
        // Control can only be asked for while the user sends a share. Otherwise the request has no
        // effect.
        if (conf.isSending) {
            conf.Raise({COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, kRequest, confsdk::Bytes(userId)});
        }
    });
}

void AskToDraw(const Participant& who) {
    ParticipantId sharer;
    {
        Access world;
        const Member* member = world.FindMember(who.Handle());
        const Member* user = member ? member->meeting->User() : nullptr;
        if (!user) return;
        // The id is copied out because the pointers are not to be used once the access ends.
        sharer = ParticipantId(user->record.participantId);
    }
    // The returned code is ignored; what the user is told arrives as an event.
    std::ignore = oko_confctrl_request_annotation(who.Handle(), sharer.c_str());
}

void RaiseDataConfEvent(uint32_t msgId, uint32_t param1, uint32_t param2, const void* record, size_t length) {
    Access world;
    const auto* bytes = static_cast<const char*>(record);
    if (const confsdk::Conference* conf = confsdk::JoinedConference()) {
        // The bytes are copied, so the caller's buffer may go away at once, and null becomes an
        // empty record. The event is raised as it is: the state that Follow compares with does not
        // change.
        conf->Raise({msgId, param1, param2, record ? std::string(bytes, length) : std::string()});
    }
}

}  // namespace sim
