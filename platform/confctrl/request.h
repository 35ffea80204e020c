#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "bounded.h"
#include "oko_confctrl/event_records.h"
#include "sim/confctrl.h"
#include "sim/world_state.h"

// How each request of this library is written: what it is about, what it changes in the world, and which
// event answers.
//
//     int oko_confctrl_lockconf(uint32_t confHandle, uint32_t isLock) {
//         return Request("lockconf", confHandle, isLock)
//             .ByHost()
//             .Do([=](Scene& at) {
//                 at.conf.status.isLocked = isLock;
//             at.world.Touch(at.conf);  // otherwise no participant is told
//             })
//             .Answer<CONFCTRL_E_EVT_LOCK_CONF_RESULT>(isLock);
//     }
//
// The request is recorded for tests, and the call returns. The servers carry the request out on the event
// thread. The answer comes first, then the events that tell all participants of the change (lists.cpp).

namespace confctrl {

using sim::Access;
using sim::Meeting;
using sim::Member;

struct NoRecord {};

/// What an event carries, in the type that this code fills in: a record, a text or nothing.
template <uint32_t event, class Record = typename OkoEvent<event>::Record>
using Payload = std::conditional_t<std::is_void_v<Record>, NoRecord,
                                   std::conditional_t<std::is_same_v<Record, char>, std::string, Record>>;

/// A request that the servers carry out. The world is locked.
struct Scene {
    Access& world;
    Meeting& conf;
    Member& me;               ///< the participant who makes the request
    Member* other = nullptr;  ///< the participant whom the request is about
};

/// An event on its way to the library.
struct Event {
    uint32_t id;
    OkoEventParamPair params;
    std::vector<char> record;
};

template <uint32_t event>
Event MakeEvent(const OkoEventParamPair& params, const Payload<event>& payload) {
    const auto copy = [](const void* bytes, size_t size) {
        return std::vector<char>(static_cast<const char*>(bytes), static_cast<const char*>(bytes) + size);
    };
    if constexpr (std::is_same_v<Payload<event>, NoRecord>) {
        return {event, params, {}};
    } else if constexpr (std::is_same_v<Payload<event>, std::string>) {
        return {event, params, copy(payload.c_str(), payload.size() + 1)};
    } else {
        return {event, params, copy(&payload, sizeof payload)};
    }
}

/// Raises the event with the delay and as often as `fate` says.
void Raise(const sim::Fate& fate, Event event);
inline void Raise(Event event) {
    Raise({}, std::move(event));
}

/// Sends an event to this participant only. For a simulated participant, it is only counted. The user gets it
/// as soon as signalling works.
void Tell(Member& to, Event event);
/// The same for the user, in any conference or in none.
void TellUser(Event event);

template <uint32_t event>
void Tell(Member& to, const Payload<event>& payload = {}, uint32_t value = 0, uint32_t secondValue = 0) {
    const auto params = PlaceEventParams(OkoEvent<event>::kParams, to.handle, 0, value, secondValue);
    Tell(to, MakeEvent<event>(params, payload));
}

/// The same with a payload that is only made for the user. For long lists, which simulated participants do
/// not read.
template <uint32_t event, class Make>
requires std::is_invocable_v<Make>
void Tell(Member& to, Make make) {
    to.isUser ? Tell<event>(to, Payload<event>(make())) : to.received.push_back(event);
}

// What a request returns when it is refused at once.
inline constexpr int kNotInitialized = 1;
inline constexpr int kNoHandle = 2;

// The library holds a handle until it gives it back, by leaving the conference or declining the call. If no
// answer has come, it may give the handle back again. It may also join again with the same handle.

void TakeHandle(uint32_t confHandle);
void ReleaseHandle(uint32_t confHandle);
/// Returns 0 if the library holds the handle. Otherwise reports misuse and returns kNoHandle.
int CheckHandle(std::string_view operation, uint32_t confHandle);
/// At the end of the library: reports the handles with which the user is still in a conference.
void CheckHandles();

class Request {
public:
    /// The handle says which participant makes the request. A handle that the library does not hold is
    /// reported as misuse. The arguments are recorded for tests.
    template <class... Args>
    Request(std::string_view operation, uint32_t confHandle, const Args&... args) : m_handle(confHandle) {
        if (IsFromParticipant()) return;
        m_fate = sim::NoteCall(operation, confHandle, args...);
        if (!m_fate.refusal) m_fate.refusal = CheckHandle(operation, confHandle);
    }
    template <class... Args>
    static Request OfUser(std::string_view operation, const Args&... args) {
        return Request(sim::NoteCall(operation, args...));
    }

    /// Only for hosts and co-hosts.
    Request& ByHost() {
        m_isByHost = true;
        return *this;
    }
    Request& About(const char* participantId) {
        m_other = ParticipantId(participantId ? participantId : "");
        return *this;
    }
    /// What the request changes. `change` may return a code to refuse the request, and must not have changed
    /// anything then.
    template <class Change>
    Request& Do(Change change) {
        m_change = [change](Scene& at) -> uint32_t {
            if constexpr (std::is_void_v<std::invoke_result_t<Change, Scene&>>) {
                change(at);
                return 0;
            } else {
                return change(at);
            }
        };
        return *this;
    }

    // The end of a request. Each of these functions sends the request, and returns what the caller of the
    // library gets.

    /// No event answers.
    int Accept() const {
        return Send([](Scene*, const Outcome&) {});
    }

    /// The value comes back if the event has a place for it, even after a failure.
    template <uint32_t event>
    int Answer(uint32_t value = 0) const {
        if constexpr (std::is_same_v<Payload<event>, uint32_t>) {
            return AnswerRecord<event>(value, value);
        } else {
            static_assert(std::is_same_v<Payload<event>, NoRecord>);
            return AnswerRecord<event>({}, value);
        }
    }
    /// The same for a record.
    template <uint32_t event>
    int AnswerRecord(const Payload<event>& payload, uint32_t value = 0) const {
        return Send([=](Scene*, const Outcome& outcome) { outcome.Give<event>(payload, value); });
    }
    /// `fill` (scene, payload) makes the record of a successful answer. It may return an error code instead.
    template <uint32_t event, class Fill>
    int AnswerWith(Fill fill, uint32_t value = 0) const {
        return Send([=](Scene* scene, Outcome outcome) {
            Payload<event> payload{};
            if (!outcome.result) outcome.result = fill(*scene, payload);
            outcome.result ? outcome.Give<event>(value) : outcome.Give<event>(payload, value);
        });
    }
    /// The same for requests of the user outside of any conference: `fill` (world, payload).
    template <uint32_t event, class Fill>
    int AnswerUser(Fill fill, uint32_t value = 0) const {
        return SendOutside([=](Access& world, Outcome outcome) {
            Payload<event> payload{};
            if (!outcome.result) outcome.result = fill(world, payload);
            outcome.result ? outcome.Give<event>(value) : outcome.Give<event>(payload, value);
        });
    }

    /// `change` (world) makes a change that no event answers.
    template <class Change>
    int AcceptUser(Change change) const {
        return SendOutside([=](Access& world, const Outcome& outcome) {
            if (!outcome.result) change(world);
        });
    }

    struct Outcome {
        uint32_t handle;
        uint32_t result;
        sim::Fate fate;
        Member* person;  ///< the simulated participant who has made the request, and gets the answer instead
                         ///< of the library

        template <uint32_t event>
        void Give(const Payload<event>& payload, uint32_t value) const {
            Give(MakeEvent<event>(Params<event>(value), payload));
        }
        /// Without a record.
        template <uint32_t event>
        void Give(uint32_t value = 0) const {
            Give({event, Params<event>(value), {}});
        }
        void Give(Event event) const;

    private:
        template <uint32_t event>
        OkoEventParamPair Params(uint32_t value) const {
            return PlaceEventParams(OkoEvent<event>::kParams, handle, result, value);
        }
    };

    /// For answers that are not just one event of one conference. If the request has failed, `end` gets no
    /// scene.
    int Send(std::function<void(Scene*, const Outcome&)> end) const;
    int SendOutside(std::function<void(Access&, const Outcome&)> end) const;

private:
    explicit Request(const sim::Fate& fate) : m_fate(fate) {}
    bool IsFromParticipant() const;
    int Post(std::function<void(uint32_t failure)> carryOut) const;
    uint32_t Perform(Scene& at) const;

    uint32_t m_handle = 0;
    sim::Fate m_fate;
    bool m_isByHost = false;
    std::optional<ParticipantId> m_other;
    std::function<uint32_t(Scene&)> m_change;
};

/// Sends the events that the user could not be sent while signalling was broken.
void TellMissed();
/// Drops these events, because the library has ended.
void ForgetMissed();

/// Copies a text into a field, which stays empty when the text does not fit.
template <size_t size>
void Put(char (&field)[size], std::string_view text) {
    strncpy_s(field, size, text.data() ? text.data() : "", text.size());
}

/// From now on, this library is told of changes in the world. Only the first call has an effect.
void ConnectToWorld();
void ConnectRequests();

}  // namespace confctrl
