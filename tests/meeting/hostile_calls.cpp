/*
 * Turns the macro lists of functions, methods and events into tables of hostile calls, each a name
 * and a function that takes a kind of bad input. Calls of the application go through CallWith,
 * which gets the parameter types from the signature. Events of conference control get a record of
 * the type that OkoEvent names, data events a plain buffer, and engine events are called on the
 * library's own notify adaptors. The three functions at the end hand out spans over static tables,
 * so callers may keep them.
 */
#include "meeting/hostile_calls.h"

#include <cstring>
#include <functional>
#include <vector>

#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/ConfFactory.h"
#include "every_function.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/event_records.h"
#include "sim/confctrl.h"

namespace {

// ---- The application ----

auto InterfaceObjects() {
    qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
    return std::tuple(service, service->GetConfArAssist(), service->GetConfCtrl(), service->GetConfMgr(),
                      service->GetConfShare(), service->GetConfState(), service->GetConfYel(),
                      service->GetDeviceMgr());
}
template <class Result, class Interface, class... Args>
void Call(Result (Interface::*method)(Args...), BadInput input) {
    CallWith<Args...>(std::bind_front(method, std::get<Interface*>(InterfaceObjects())), input);
}

/// Functions that end the library or take the application's callbacks away.
bool Ends(std::string_view name) {
    return name == "qvo_conf_uninit" || name == "UnInit" ||
           (name.starts_with("Set") && name.ends_with("Callback"));
}

// ---- Conference control ----

template <class Field>
bool HasLists(Field& field) {
    // A pointer counts as a list, at any depth of nested records. What it points to is not looked
    // at, so it may be null.
    bool hasLists = std::is_pointer_v<Field>;
    if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { hasLists |= HasLists(inner); });
    }
    return hasLists;
}

/// Gives each list one item that is as bad as the rest of the record. Its numbers contain no zero byte, which
/// would end a text, except where they are the length of a list.
template <class Field>
void FillLists(Field& field) {
    using Item = std::remove_pointer_t<Field>;
    // Pointers to const or void are left alone: nothing may be written through the former, and the
    // latter have no item size.
    if constexpr (std::is_pointer_v<Field> && !std::is_const_v<Item> && !std::is_void_v<Item>) {
        field = sim::NewInner<Item>(1);
        if (HasLists(*field)) {
            // Plain 'A' bytes would also overwrite the pointers in the item, and the recursion
            // replaces only those to writable items of a known type.
            Garble(*field, BadInput::Unterminated);
            FillLists(*field);
        } else {
            std::memset(static_cast<void*>(field), 'A', sizeof *field);
        }
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [](const char*, auto& inner) { FillLists(inner); });
    }
}

template <uint32_t event>
void RaiseControl(BadInput input) {
    using Record = typename OkoEvent<event>::Record;
    const uint32_t handle = RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
    const uint32_t result = input == BadInput::Worst ? 7 : 0;
    const auto [param1, param2] = PlaceEventParams(OkoEvent<event>::kParams, handle, result, NumberOf(input));
    // This is decided at run time, so the branches below are compiled for a void Record too. That
    // is why the last one tests the type again.
    if (input == BadInput::Null || std::is_void_v<Record>) {
        sim::RaiseConfctrlEvent(event, param1, param2);
    } else if constexpr (std::is_same_v<Record, char>) {
        // The size does not count the terminating zero, so the receiver is told of 5000 letters
        // without an end.
        const std::string text(input == BadInput::Empty ? 0 : 5000, 'A');
        sim::RaiseConfctrlEvent(event, param1, param2, text.data(), text.size());
    } else if constexpr (!std::is_void_v<Record>) {
        auto record = BadRecord<Record>(input);
        if (input == BadInput::Unterminated) FillLists(record);
        sim::RaiseConfctrlEvent(event, param1, param2, record);
    }
}

// ---- The data conference ----

template <uint32_t event>
void RaiseData(BadInput input) {
    // At least as long as the event's record, so a reader that keeps to the record stays inside
    // the buffer.
    std::string record(std::max<size_t>(DataRecordSize(event), 5000), input == BadInput::Empty ? '\0' : 'A');
    const auto number = static_cast<uint32_t>(NumberOf(input));
    MsgCenter::OnDataConfNotify(event, number, number, number,
                                input == BadInput::Null ? nullptr : record.data());
}

// ---- The media engines ----

void RaiseOf(sorvik::nmx::ISRTCEngineEventHandler*& handler) {
    // The type of the argument selects the overload, and with it the engine.
    handler = &GetNMXNotifyAdaptor();
}
void RaiseOf(sorvik::rtc::ISRTCEngineEventHandler*& handler) {
    handler = &GetRTCNotifyAdaptor();
}
template <class Handler, class... Args>
void RaiseEngine(void (Handler::*event)(Args...), BadInput input) {
    Handler* handler = nullptr;
    RaiseOf(handler);
    CallWith<Args...>(std::bind_front(event, handler), input);
}

}  // namespace

#define FUNCTION(name) {#name, [](BadInput input) { Call(&name, input); }},
#define METHOD(interface, name) {#name, [](BadInput input) { Call(&qvoconflogic::interface::name, input); }},
// The id is a template argument, because the type of the record depends on it and act has no
// parameter for an id.
#define CONTROL(id, name) {#name, &RaiseControl<id>},
#define DATA(id, name) {#name, &RaiseData<id>},
#define ENGINE(engine, name) \
    {#name, [](BadInput input) { RaiseEngine(&sorvik::engine::ISRTCEngineEventHandler::name, input); }},

std::span<const HostileCall> ApplicationCalls() {
    static const std::vector<HostileCall> calls = [] {
        std::vector<HostileCall> all = {QVO_EVERY_FUNCTION(FUNCTION) QVO_EVERY_METHOD(METHOD)};
        // Filled on the first call and not changed afterwards, which keeps the returned span
        // valid.
        std::erase_if(all, [](const HostileCall& call) { return Ends(call.name); });
        return all;
    }();
    return calls;
}

std::span<const HostileCall> LoginCalls() {
    static constexpr HostileCall kHostileCalls[] = {QVO_EVERY_PRIVATE_FUNCTION(FUNCTION)};
    return kHostileCalls;
}

std::span<const HostileCall> LowerLibraryEvents() {
    static constexpr HostileCall kHostileCalls[] = {OKO_CONFCTRL_EVENTS(CONTROL) OKO_DATACONF_EVENTS(DATA)
                                                        QVO_EVERY_ENGINE_EVENT(ENGINE)};
    return kHostileCalls;
}
