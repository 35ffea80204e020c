/*
 * Builds three tables of named actions, each a plain function that takes a Care, the degree of
 * carelessness of its arguments. Macros that list functions, methods and events are expanded into
 * table entries, and templates deduce the argument types from each entry. Calls from above go
 * through Call, events from below through RaiseControl, RaiseData or RaiseEngine. The tables live
 * in static storage, so the returned spans stay valid.
 */
#include "meeting/deeds.h"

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
    // The objects are fetched anew for each call rather than kept. Call picks one by its pointer
    // type, so each interface may appear only once in the tuple; a duplicate or a missing one does
    // not compile.
    qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
    return std::tuple(service, service->GetConfArAssist(), service->GetConfCtrl(), service->GetConfMgr(),
                      service->GetConfShare(), service->GetConfState(), service->GetConfYel(),
                      service->GetDeviceMgr());
}
// Takes member functions only. Interface is deduced from the method pointer, which names the class
// that declares the method.
template <class Result, class Interface, class... Args>
void Call(Result (Interface::*method)(Args...), Care care) {
    CallWith<Args...>(std::bind_front(method, std::get<Interface*>(InterfaceObjects())), care);
}

/// Functions that end the library or take the application's callbacks away.
bool Ends(std::string_view name) {
    // The comparison is case-sensitive: SetPrivateConfMgrResultCallback is left out, while
    // qvo_set_local_record_path stays in.
    return name == "qvo_conf_uninit" || name == "UnInit" ||
           (name.starts_with("Set") && name.ends_with("Callback"));
}

// ---- Conference control ----

template <class Field>
bool HasLists(Field& field) {
    // Any pointer counts as a list, const or not. Known records are searched field by field, but
    // pointers are not followed.
    bool hasLists = std::is_pointer_v<Field>;
    if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { hasLists |= HasLists(inner); });
    }
    return hasLists;
}

/// Gives each list one item, which is as careless as the rest. Not even the numbers in it contain a zero that
/// would end a text, unless they are the length of a list.
template <class Field>
void Furnish(Field& field) {
    using Item = std::remove_pointer_t<Field>;
    // Pointers to const or void items keep what they had. The recursion follows the types, so a
    // record that pointed to its own type would never end.
    if constexpr (std::is_pointer_v<Field> && !std::is_const_v<Item> && !std::is_void_v<Item>) {
        field = sim::NewInner<Item>(1);
        // An item with pointers must not be filled with 'A', which would leave bytes of 0x41 as
        // addresses. It is spoiled field by field and then gets its own lists. An item without
        // pointers is filled whole, so a 32-bit number in it reads 0x41414141.
        if (HasLists(*field)) {
            Spoil(*field, Care::Endless);
            Furnish(*field);
        } else {
            std::memset(static_cast<void*>(field), 'A', sizeof *field);
        }
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [](const char*, auto& inner) { Furnish(inner); });
    }
}

template <uint32_t event>
void RaiseControl(Care care) {
    using Record = typename OkoEvent<event>::Record;
    const uint32_t handle = RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
    const uint32_t result = care == Care::Worst ? 7 : 0;
    const auto [param1, param2] = PlaceEventParams(OkoEvent<event>::kParams, handle, result, NumberOf(care));
    // Care is known only at run time, so this is an ordinary if and the branches below are
    // compiled for void records too. The last one therefore checks for void again, or Spoilt<void>
    // would have to compile.
    if (care == Care::Nothing || std::is_void_v<Record>) {
        sim::RaiseConfctrlEvent(event, param1, param2);
    } else if constexpr (std::is_same_v<Record, char>) {
        // Text events get their length separately: 0, or 5000 letters.
        const std::string text(care == Care::Empty ? 0 : 5000, 'A');
        sim::RaiseConfctrlEvent(event, param1, param2, text.data(), text.size());
    } else if constexpr (!std::is_void_v<Record>) {
        auto record = Spoilt<Record>(care);
        if (care == Care::Endless) Furnish(record);
        sim::RaiseConfctrlEvent(event, param1, param2, record);
    }
}

// ---- The data conference ----

template <uint32_t event>
void RaiseData(Care care) {
    // At least 5000 bytes, or more if the event's record is larger, so reading the whole record
    // stays inside the buffer. Filled with 'A', it has no zero before the string's own terminator.
    // The buffer lasts only for this call.
    std::string record(std::max<size_t>(DataRecordSize(event), 5000), care == Care::Empty ? '\0' : 'A');
    const auto number = static_cast<uint32_t>(NumberOf(care));
    MsgCenter::OnDataConfNotify(event, number, number, number,
                                care == Care::Nothing ? nullptr : record.data());
}

// ---- The media engines ----

void RaiseOf(sorvik::nmx::ISRTCEngineEventHandler*& handler) {
    // The parameter serves only to choose the overload, since a return type cannot: the handler
    // types of the two engines share a name but live in different namespaces.
    handler = &GetNMXNotifyAdaptor();
}
void RaiseOf(sorvik::rtc::ISRTCEngineEventHandler*& handler) {
    handler = &GetRTCNotifyAdaptor();
}
// Handler comes from the event's pointer type, and RaiseOf then supplies the matching adaptor.
template <class Handler, class... Args>
void RaiseEngine(void (Handler::*event)(Args...), Care care) {
    Handler* handler = nullptr;
    RaiseOf(handler);
    CallWith<Args...>(std::bind_front(event, handler), care);
}

}  // namespace

// The lambdas capture nothing, so they convert to the plain function pointer that Deed holds. The
// comma at the end of each entry lets several lists stand side by side in one initializer.
#define FUNCTION(name) {#name, [](Care care) { Call(&name, care); }},
#define METHOD(interface, name) {#name, [](Care care) { Call(&qvoconflogic::interface::name, care); }},
#define CONTROL(id, name) {#name, &RaiseControl<id>},
#define DATA(id, name) {#name, &RaiseData<id>},
#define ENGINE(engine, name) \
    {#name, [](Care care) { RaiseEngine(&sorvik::engine::ISRTCEngineEventHandler::name, care); }},

std::span<const Deed> ApplicationDeeds() {
    // Filtered at run time, hence a vector, filled once on the first call. The other two tables
    // need no filter and are made by the compiler.
    static const std::vector<Deed> deeds = [] {
        std::vector<Deed> all = {QVO_EVERY_FUNCTION(FUNCTION) QVO_EVERY_METHOD(METHOD)};
        std::erase_if(all, [](const Deed& deed) { return Ends(deed.name); });
        return all;
    }();
    return deeds;
}

std::span<const Deed> LoginDeeds() {
    static constexpr Deed kDeeds[] = {QVO_EVERY_PRIVATE_FUNCTION(FUNCTION)};
    return kDeeds;
}

std::span<const Deed> LowerLibraryDeeds() {
    static constexpr Deed kDeeds[] = {OKO_CONFCTRL_EVENTS(CONTROL) OKO_DATACONF_EVENTS(DATA)
                                          QVO_EVERY_ENGINE_EVENT(ENGINE)};
    return kDeeds;
}
