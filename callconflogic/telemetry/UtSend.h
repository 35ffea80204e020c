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
// Logic thread only.

namespace ut {

// ---- How an event is sent ----

struct Event {
    UtText name;
    UtText indexName = {};                   ///< the timed event that ends with this one
    std::optional<std::string> result = {};  ///< may be missing only if `isDirect` is set
    std::optional<std::string> confId = {};  ///< the same
    bool isDirect = false;      ///< goes directly to the telemetry library, so its length has no limit
    bool addsConfKeys = false;  ///< adds ConfKeys() at the end of the body
};

/// An event that goes through the utility library. The ids of the conference are added.
Event Instant(UtText name, int32_t result = 0, UtText confId = {});
/// Ends a timed event that UtEventNotify::StartUtEvent has begun. The ids of the conference are not added.
Event Timed(UtText indexName, UtText name, int32_t result = 0, UtText confId = {});
Event Direct(UtText name);
Event Direct(UtText name, int32_t result, UtText confId = {});
Event DirectTimed(UtText indexName, UtText name);
Event DirectTimed(UtText indexName, UtText name, int32_t result);

// ---- The content of an event ----

/// One member of the event's body, or a group of members that many events have. If two members have the same
/// key, the later one counts.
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

/// Returns the members as JSON, for use without an event.
Json::Value Body(std::initializer_list<Field> fields);

inline Field When(bool condition, Field field) {
    return condition ? std::move(field) : Field();
}
/// Converts a flag to a number, because most events report flags as numbers.
constexpr int32_t Flag(bool value) {
    return value ? 1 : 0;
}

/// Masks a name or a number. Enough characters at both ends stay readable to tell two texts apart.
std::string Masked(UtText text);

// Values of the state that UtEventNotify keeps.
Field ConfId();
Field Role();
Field IsWebinar();
Field ConfServerType();  ///< of the conference that was joined
Field ConfMode();        ///< of the current conference

// The outcome.
Field IsSuccess(int32_t result);
/// Adds "isSuccess", and after a failure also the reason.
Field Outcome(int32_t result, const char* failure);

/// Adds delays and packet losses, or "NA" for what was not measured.
Field PingFigures(const UtPingResult& ping);

// The ids of the current conference, and of the account. They add nothing if there is no conference or no
// login.
Field ConfKeys();
Field AccountKeys();

/// The accounts of invited people, in the form in which events report them.
struct Attendees {
    std::string thirdAccounts;
    std::string corpIds;
};
Attendees AccountsOf(std::span<const tagQvoAttendeeInfo> attendees);
/// Adds the accounts to the body, unless that makes it too long to be sent.
void AddAttendees(const Attendees& attendees, Json::Value& body);
/// Does the same, but only if the body has the application's id. It has to be the last field.
Field AttendeeAccounts(Attendees attendees);

}  // namespace ut

/// Sends an event. Returns the telemetry library's result, or SDKERR_INVALID_ARGUMENT if a text is too long.
int UtSend(const ut::Event& event, std::initializer_list<ut::Field> body);
/// Sends an event whose body is a JSON text already. The text is sent unchanged.
int UtSendText(const ut::Event& event, const std::string& body);
