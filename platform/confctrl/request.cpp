/*
 * Carries the library's requests to the simulated world and its events back. A request is posted
 * to the event thread, waits there while signalling is broken, and is then performed with the
 * world locked; the outcome goes to `end`, which may answer. Events for the user take a second
 * path: they are held back until the running request is done, or kept as missed until TellMissed
 * or ForgetMissed empties the list. Handles that were given back are remembered under a mutex of
 * their own, which tells misuse from valid calls.
 */
#include "confctrl/request.h"

#include <atomic>
#include <list>
#include <mutex>
#include <set>

#include "confctrl/events.h"
#include "sim/misuse.h"

namespace confctrl {

namespace {

constexpr sim::milliseconds kRequestTimeout = std::chrono::seconds(20);

/// Events that the user could not be sent while signalling was broken. Guarded by the world's lock.
struct Missed {
    bool isRequestLinkUp = true;
    std::vector<Event> events;
};
Missed& GetMissed() {
    static auto* missed = new Missed;
    return *missed;
}

/// The link on which requests go to the servers. While it is broken, requests wait for it, but not longer
/// than kRequestTimeout.
class RequestLink : public sim::View {
public:
    /// Carries out a request, or answers it with the failure.
    using Task = std::function<void(uint32_t failure)>;

    static RequestLink& Get() {
        // Not deleted, so the `this` that timers and posted tasks capture stays valid until the
        // process ends.
        static auto* requestLink = new RequestLink;
        return *requestLink;
    }

    /// To be called on the event thread.
    void Run(Task task) {
        if (MayRunNow()) return task(0);
        std::lock_guard lock(m_mutex);
        // The number lets the timer find its entry again. If the task has left the list by then,
        // TimeOut finds nothing and does nothing.
        const uint64_t number = ++m_lastNumber;
        m_waiting.emplace_back(number, std::move(task));
        sim::After(kRequestTimeout, [this, number] { Post([this, number] { TimeOut(number); }); });
    }

    void OnChange(const sim::Change&) override {}
    void OnNetwork(const sim::Network& network) override {
        m_isUp = GetMissed().isRequestLinkUp = network.isSignallingUp;
        // Posted rather than run here, because tasks belong on the event thread. A Run that has
        // just seen the link broken thus finishes queueing its task before RunWaiting looks at the
        // list.
        if (m_isUp) Post([this] { RunWaiting(); });
    }

private:
    /// When the link works again, a new request must not overtake those that still wait.
    bool MayRunNow() {
        std::lock_guard lock(m_mutex);
        return m_isUp && m_waiting.empty();
    }

    // Takes the whole list out first, because Run would queue each task again as long as others
    // were waiting. If the link breaks midway, Run puts the remaining tasks back in their old
    // order.
    void RunWaiting() {
        std::list<std::pair<uint64_t, Task>> waiting;
        {
            std::lock_guard lock(m_mutex);
            waiting.swap(m_waiting);
        }
        for (auto& [number, task] : waiting) Run(std::move(task));
    }

    void TimeOut(uint64_t number) {
        Task task;
        {
            std::lock_guard lock(m_mutex);
            const auto found = std::find_if(m_waiting.begin(), m_waiting.end(),
                                            [=](const auto& entry) { return entry.first == number; });
            if (found == m_waiting.end()) return;
            task = std::move(found->second);
            m_waiting.erase(found);
        }
        // Called after the mutex is released, since the task runs a whole request and may take
        // other locks.
        task(sim::kNoAnswer);
    }

    std::atomic<bool> m_isUp = true;
    std::mutex m_mutex;
    std::list<std::pair<uint64_t, Task>> m_waiting;
    uint64_t m_lastNumber = 0;
};

/// Holds events back while a request is carried out, so that its answer comes first.
class HeldBack {
public:
    HeldBack() { s_current = this; }
    ~HeldBack() {
        // Cleared before the loop: Raise would otherwise append to the very list that is being
        // walked, instead of sending the events.
        s_current = nullptr;
        for (Event& event : m_events) Raise(std::move(event));
    }

    static void Raise(Event event) {
        s_current ? s_current->m_events.push_back(std::move(event)) : confctrl::Raise(std::move(event));
    }

private:
    static inline thread_local HeldBack* s_current = nullptr;
    std::vector<Event> m_events;
};

/// The newest handles that the library has given back.
struct Released {
    static constexpr size_t kMaxHandles = 64;
    std::mutex mutex;
    std::set<uint32_t> handles;
};
Released& GetReleased() {
    static auto* released = new Released;
    return *released;
}

/// A user who has created a conference can leave or end it before joining it, but not after leaving it.
Member* FindCreator(Access& world, uint32_t handle) {
    for (Meeting* conf : world.Meetings()) {
        if (conf->creatorHandle != handle || conf->User() || conf->lastUser.isSelf) continue;
        // The request needs a member to act for, so the creator enters as host under the handle
        // that the request carries.
        return &world.Arrive(*conf, {.name = "User", .role = sim::Role::Host}, handle);
    }
    return nullptr;
}

}  // namespace

void TakeHandle(uint32_t confHandle) {
    std::lock_guard lock(GetReleased().mutex);
    GetReleased().handles.erase(confHandle);
}
void ReleaseHandle(uint32_t confHandle) {
    // Participants' handles are above all handles of the user. In the set they would outlast them,
    // because the lowest number is dropped first.
    if (confHandle >= sim::kFirstParticipantHandle) return;
    std::lock_guard lock(GetReleased().mutex);
    std::set<uint32_t>& handles = GetReleased().handles;
    handles.insert(confHandle);
    if (handles.size() > Released::kMaxHandles)
        handles.erase(handles.begin());  // new handles have higher numbers, so this is the oldest
}

int CheckHandle(std::string_view operation, uint32_t confHandle) {
    // These two operations are accepted even with a handle that was given back. Handle 0 is misuse
    // for them too.
    const bool isLeaving = operation == "leave_conf" || operation == "reject_conf";
    bool isHeld = confHandle != 0;
    if (isHeld && !isLeaving) {
        std::lock_guard lock(GetReleased().mutex);
        isHeld = !GetReleased().handles.contains(confHandle);
    }
    if (isHeld) return 0;
    sim::ReportMisuse("oko_confctrl_" + std::string(operation) +
                      (confHandle ? " after the conference was left" : " without a conference"));
    return kNoHandle;
}

void CheckHandles() {
    Access world;
    const std::lock_guard lock(GetReleased().mutex);
    if (GetReleased().handles.contains(0)) return;  // the user is leaving, and has no handle yet
    for (Meeting* conf : world.Meetings()) {
        const Member* user = conf->User();
        const bool isHeld = user && user->place != sim::Place::Gone;
        // The user has left, or is leaving.
        if (!isHeld || GetReleased().handles.contains(user->handle)) continue;
        sim::ReportMisuse("oko_confctrl_uninit before oko_confctrl_leave_conf of " +
                          std::to_string(user->handle));
    }
}

// Sends the answers by recursion, one less each time. With 3 answers, a delay of 100 and a pause
// of 50, they are due after 100, 150 and 200. With 0 answers the event is dropped, and its inner
// memory must be released here.
void Raise(const sim::Fate& fate, Event event) {
    if (fate.answers == 0) return ReleaseInnerMemory(event.record.data(), event.record.size());
    if (fate.answers > 1) {
        Event copy = event;
        // Copying the event copies only the bytes of its record, pointers included. Each answer
        // needs inner memory of its own.
        CopyInnerMemory(copy.record.data(), copy.record.size());
        sim::Fate laterAnswers = fate;
        laterAnswers.delay += fate.pause;
        --laterAnswers.answers;
        Raise(laterAnswers, std::move(copy));
    }
    sim::After(fate.delay, [event = std::move(event)]() mutable {
        sim::RaiseConfctrlEvent(event.id, event.params.param1, event.params.param2,
                                event.record.empty() ? nullptr : event.record.data(), event.record.size());
    });
}

void ConnectRequests() {
    // Without this the link hears of no network change, and requests never wait.
    sim::AddView(RequestLink::Get());
}

void TellUser(Event event) {
    Missed& missed = GetMissed();
    // With the next whole list, conference control finds out by itself who has left, and where the user is.
    const bool isInWholeList = event.id == CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND ||
                               event.id == CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND;
    if (!missed.isRequestLinkUp && !isInWholeList && sim::GetManners().isUnsentForgotten)
        return ReleaseInnerMemory(event.record.data(), event.record.size());
    // Events are also queued when the link works again but older ones are still unsent. Otherwise
    // a new event would overtake them.
    const bool isMissed = !missed.isRequestLinkUp || !missed.events.empty();
    isMissed ? missed.events.push_back(std::move(event)) : HeldBack::Raise(std::move(event));
}

void Tell(Member& to, Event event) {
    if (to.isUser) return TellUser(std::move(event));
    // A simulated participant keeps only the event's number, so the record's inner memory ends
    // here.
    to.received.push_back(event.id);
    ReleaseInnerMemory(event.record.data(), event.record.size());
}

void TellMissed() {
    Access world;
    if (!GetMissed().isRequestLinkUp) return;
    for (Event& event : std::exchange(GetMissed().events, {})) Raise(std::move(event));
}
void ForgetMissed() {
    Access world;
    for (const Event& event : std::exchange(GetMissed().events, {})) {
        ReleaseInnerMemory(event.record.data(), event.record.size());
    }
}

void Request::Outcome::Give(Event event) const {
    // Simulated participants get the answer once and at once; the delay and number of answers in
    // `fate` apply only to the library.
    person ? Tell(*person, std::move(event)) : Raise(fate, std::move(event));
}

bool Request::IsFromParticipant() const {
    return m_handle >= sim::kFirstParticipantHandle;
}

int Request::Send(std::function<void(Scene*, const Outcome&)> end) const {
    return Post([request = *this, end = std::move(end)](uint32_t failure) {
        Access world;
        // Declared after `world`, so it is destroyed first: the events held back are raised after
        // `end` has answered, and while the world is still locked.
        const HeldBack notifications;
        Member* me = world.FindMember(request.m_handle);
        if (!me && request.IsFromParticipant()) return;  // the participant has left
        // Handle 0 is left out, so that it cannot match a conference without a creator's handle.
        if (!me && request.m_handle) me = FindCreator(world, request.m_handle);
        Outcome outcome{request.m_handle, failure, request.m_fate, me && !me->isUser ? me : nullptr};
        // The first failure wins: the link's, then the one set by `fate`, then the missing
        // conference. Perform runs only if there is none of these, so a failed request changes
        // nothing through `m_change`.
        if (!outcome.result) outcome.result = request.m_fate.failure;
        if (!outcome.result && !me) outcome.result = sim::kNoSuchConference;
        if (outcome.result) return end(nullptr, outcome);

        Scene scene{world, *me->meeting, *me};
        outcome.result = request.Perform(scene);
        end(outcome.result ? nullptr : &scene, outcome);
    });
}

int Request::SendOutside(std::function<void(Access&, const Outcome&)> end) const {
    return Post([request = *this, end = std::move(end)](uint32_t failure) {
        Access world;
        const HeldBack notifications;
        end(world, {request.m_handle, failure ? failure : request.m_fate.failure, request.m_fate, nullptr});
    });
}

// A refusal is returned at once, and `carryOut` is not called. A participant's request runs before
// this returns, on the caller's thread and without the link. For the library's own requests, 0
// means only that the request was posted; later failures reach `carryOut`.
int Request::Post(std::function<void(uint32_t failure)> carryOut) const {
    if (m_fate.refusal) return m_fate.refusal;
    if (IsFromParticipant()) return carryOut(0), 0;
    const bool isPosted = confctrl::Post(
        [carryOut = std::move(carryOut)]() mutable { RequestLink::Get().Run(std::move(carryOut)); });
    return isPosted ? 0 : kNotInitialized;
}

uint32_t Request::Perform(Scene& at) const {
    // Permission is checked before the other participant is looked up: someone who is neither host
    // nor co-host gets kNoPermission even for an unknown id. The change comes last, so that both
    // refusals leave the conference as it was.
    if (m_isByHost && !at.me.IsHost() && !at.me.record.isCohost) return sim::kNoPermission;
    if (m_other) {
        at.other = at.conf.FindById(*m_other);
        if (!at.other) return sim::kNoSuchParticipant;
    }
    return m_change ? m_change(at) : 0;
}

}  // namespace confctrl
