/*
 * Raises each listed event of the lower libraries with each degree of carelessness, once outside a
 * conference and once inside, and then checks that the user can still join and leave. Macros turn
 * the event lists into a table of names and function pointers. The test walks this table, and each
 * pointer leads to a template that makes up the arguments and hands them to conference control,
 * the data conference or an engine adaptor.
 */
#include "conffactory/IConfFactory.h"
#include "every_function.h"
#include "meeting/user.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXNotifyAdaptor.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/event_records.h"
#include "rtcadaptor/RTCNotifyAdaptor.h"
#include "sim/confctrl.h"
#include "support/careless.h"
#include "support/hang_guard.h"

// The libraries below may raise any event at any time, with anything in it.

namespace {

// ---- Conference control ----

/// Gives lists their one item, which is as careless as the rest.
template <class Field>
void Furnish(Field& field) {
    using Item = std::remove_pointer_t<Field>;
    // The new item is spoiled like the record around it and then furnished in turn, so lists
    // inside lists are filled at every level. Pointers to const or void are left as they are.
    if constexpr (std::is_pointer_v<Field> && !std::is_const_v<Item> && !std::is_void_v<Item>) {
        field = sim::NewInner<Item>(1);
        Spoil(*field, Care::Endless);
        Furnish(*field);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [](const char*, auto& inner) { Furnish(inner); });
    }
}

template <uint32_t event>
void RaiseControl(Care care) {
    using Record = typename OkoEvent<event>::Record;
    const uint32_t handle = RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
    // Only the worst care reports a result other than 0; the others let the event pass as one
    // without an error code.
    const uint32_t result = care == Care::Worst ? 7 : 0;
    const auto [param1, param2] = PlaceEventParams(OkoEvent<event>::kParams, handle, result, NumberOf(care));
    // Not an if constexpr, because care is a run-time value. The branches below are still compiled
    // when Record is void, which is why the last one excludes void again.
    if (care == Care::Nothing || std::is_void_v<Record>) {
        sim::RaiseConfctrlEvent(event, param1, param2);
    } else if constexpr (std::is_same_v<Record, char>) {
        const std::string text(care == Care::Empty ? 0 : 5000, 'A');
        sim::RaiseConfctrlEvent(event, param1, param2, text.data(), text.size());
    } else if constexpr (!std::is_void_v<Record>) {
        auto record = Spoilt<Record>(care);
        // Lists are added for endless care only; with the others, pointers stay as Spoilt left
        // them.
        if (care == Care::Endless) Furnish(record);
        sim::RaiseConfctrlEvent(event, param1, param2, record);
    }
}

// ---- The data conference ----

template <uint32_t event>
void RaiseData(Care care) {
    // Sized to the larger of the record and 5000 bytes, so a reader that keeps to the record stays
    // within the buffer even when no zero ends a text.
    std::string record(std::max<size_t>(DataRecordSize(event), 5000), care == Care::Empty ? '\0' : 'A');
    const auto number = static_cast<uint32_t>(NumberOf(care));
    MsgCenter::OnDataConfNotify(event, number, number, number,
                                care == Care::Nothing ? nullptr : record.data());
}

// ---- The media engines ----

void RaiseOf(sorvik::nmx::ISRTCEngineEventHandler*& handler) {
    // Chosen by the type of the handler, which differs between the engines only in its namespace.
    handler = &GetNMXNotifyAdaptor();
}
void RaiseOf(sorvik::rtc::ISRTCEngineEventHandler*& handler) {
    handler = &GetRTCNotifyAdaptor();
}
template <class Handler, class... Args>
void RaiseEngine(void (Handler::*event)(Args...), Care care) {
    Handler* handler = nullptr;
    RaiseOf(handler);
    CallWith<Args...>(std::bind_front(event, handler), care);
}

// A plain function pointer is enough, since the event's number or method is already fixed in the
// template or lambda behind it.
struct Event {
    const char* name;
    void (*raise)(Care care);
};
#define CONTROL(id, name) {#name, &RaiseControl<id>},
#define DATA(id, name) {#name, &RaiseData<id>},
#define ENGINE(engine, name) \
    {#name, [](Care care) { RaiseEngine(&sorvik::engine::ISRTCEngineEventHandler::name, care); }},
constexpr Event kEvents[] = {OKO_CONFCTRL_EVENTS(CONTROL) OKO_DATACONF_EVENTS(DATA)
                                 QVO_EVERY_ENGINE_EVENT(ENGINE)};
#undef CONTROL
#undef DATA
#undef ENGINE

// The parameter tells whether the events arrive during a conference.
class AnyEvent : public testing::TestWithParam<bool> {};

TEST_P(AnyEvent, IsSurvived) {
    const bool isInConference = GetParam();
    User user;
    for (const Event& event : kEvents) {
        for (const Care care : kCares) {
            // An event may have thrown the user out. Joining a fresh conference before the next
            // one keeps the rest of the run from quietly testing the state outside a conference.
            // The first event gets its conference here as well.
            if (isInConference && !qvo_conf_is_inconf()) {
                user.Join(sim::World::Get().AddConference());
                User::Wait();
            }
            std::printf("%s %d\n", event.name, int(care));  // the last line names what crashed
            // Buffered output would be lost in a crash, and with it the name just printed.
            std::fflush(stdout);
            // A new guard for each event covers both the call and the settling, so a hang is put
            // down to the right event.
            const HangGuard guard(event.name);
            event.raise(care);
            sim::Settle();
        }
    }
    // Called in both runs, even if the user is in no conference by now; the result does not
    // matter. The outcomes gathered so far are dropped as well, and only the join and leave that
    // follow are judged.
    qvo_conf_leave_conf();
    user.Outcomes();
    user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
}

// testing::Bool() yields false and true, so the two runs are named OutsideAConference and
// InAConference.
INSTANTIATE_TEST_SUITE_P(, AnyEvent, testing::Bool(), [](const auto& info) {
    return info.param ? "InAConference" : "OutsideAConference";
});

}  // namespace
