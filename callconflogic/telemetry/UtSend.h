#pragma once

#include <json/value.h>

#include <concepts>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>

#include "qvo/result_codes.h"
#include "telemetry/UtEventNotify.h"

// One usage event in one statement:
//
//   return UtSend(Instant("ut_event_sdk_fold_state"), {ConfId(), {"foldState", foldState}});
//
// The logic thread only.

namespace ut {

// ---- How an event leaves the library ----

struct Event {
    UtText name;
    UtText indexName = {};                   ///< the timed event that ends with this one
    std::optional<std::string> result = {};  ///< a missing one is possible on the direct road only …
    std::optional<std::string> confId = {};  ///< … as is a missing conference id beside the body
    bool isDirect = false;                   ///< straight to the telemetry library: without limits of length
    bool addsConfKeys = false;               ///< as ConfKeys() at the end of the body
};

/// Through the utility library, with the conference keys.
Event Instant(UtText name, int32_t result = 0, UtText confId = {});
/// The same without the conference keys: the end of what UtEventNotify::StartUtEvent began.
Event Timed(UtText indexName, UtText name, int32_t result = 0, UtText confId = {});
Event Direct(UtText name);
Event Direct(UtText name, int32_t result, UtText confId = {});
Event DirectTimed(UtText indexName, UtText name);
Event DirectTimed(UtText indexName, UtText name, int32_t result);

// ---- What it says ----

/// One member of the body, or several that many events share. A later one replaces an earlier one.
class Field {
public:
    using Group = std::function<void(UtText eventName, Json::Value& body)>;

    Field() = default;  ///< nothing
    template <class T>
    Field(const char* key, const T& value) : m_key(key), m_value(ToJson(value)) {}
    explicit Field(Json::Value members) : m_value(std::move(members)) {}
    explicit Field(Group group) : m_group(std::move(group)) {}

    void AddTo(UtText eventName, Json::Value& body) const;

private:
    template <class T>
    static Json::Value ToJson(const T& value) {
        if constexpr (std::same_as<T, Json::Value>) {
            return value;
        } else if constexpr (std::convertible_to<const T&, UtText>) {
            const UtText text(value);
            return {text.data(), text.data() + text.size()};
        } else if constexpr (std::unsigned_integral<T> && !std::same_as<T, bool>) {
            return Json::UInt64{value};
        } else if constexpr (std::signed_integral<T>) {
            return Json::Int64{value};
        } else {
            return value;
        }
    }

    const char* m_key = nullptr;
    Json::Value m_value;
    Group m_group;
};

/// The members alone, without an event.
Json::Value Body(std::initializer_list<Field> fields);

inline Field When(bool condition, Field field) {
    return condition ? std::move(field) : Field();
}
/// Most flags are reported as numbers.
constexpr int32_t Flag(bool value) {
    return value ? 1 : 0;
}

/// A name or a number, with just enough of its ends to tell two apart.
std::string Masked(UtText text);

// Of the state that UtEventNotify keeps.
Field ConfId();
Field Role();
Field IsWebinar();
Field ConfServerType();  ///< of the conference that was joined …
Field ConfMode();        ///< … and of the current one

// Of the outcome.
Field IsSuccess(int32_t result);
/// "isSuccess", and the reason after a failure.
Field Outcome(int32_t result, const char* failure);

/// Delays and losses, "NA" where nothing was measured.
Field PingFigures(const UtPingResult& ping);

// Of the current conference and the login; nothing without them.
Field ConfKeys();
Field AccountKeys();

/// The accounts of invited people, as they are reported.
struct Attendees {
    std::string thirdAccounts;
    std::string corpIds;
};
Attendees AccountsOf(std::span<const tagQvoAttendeeInfo> attendees);
/// Leaves the body alone when it would become too long to be sent.
void AddAttendees(const Attendees& attendees, Json::Value& body);
/// The same, only beside the application's id. Comes last.
Field AttendeeAccounts(Attendees attendees);

}  // namespace ut

/// Returns the result of telemetry, or SDKERR_INVALID_ARGUMENT when a text is too long for its road.
int UtSend(const ut::Event& event, std::initializer_list<ut::Field> body);
/// With a body that is JSON text already, and goes out as it is.
int UtSendText(const ut::Event& event, const std::string& body);
