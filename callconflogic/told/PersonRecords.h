#pragma once

#include <concepts>

#include "told/Told.h"
#include "util/Copy.h"
#include "util/OwnedRecord.h"

// Participants in the records of the application.

namespace qvoconflogic {

/// Copies a field; true when it had another value.
template <class To, class From>
bool Take(To& to, const From& from) {
    if constexpr (copying::kIsText<To>) {
        const std::string_view text = copying::TextOf(from);
        if (copying::TextOf(to) == (text.size() < sizeof to ? text : std::string_view())) return false;
        CopyText(to, text);
        return true;
    } else {
        const To value = static_cast<To>(from);
        return std::exchange(to, value) != value;
    }
}

/// Any(Take(...), Take(...)): takes all of them; true when one had another value.
constexpr bool Any(std::same_as<bool> auto... isNew) {
    return (isNew || ...);
}

/// TAKE_FIELDS(to, from, name, state, ...): copies the fields; true when one of them had another value.
#define TAKE_FIELDS(to, from, ...)                                                                       \
    [](auto& target, const auto& source) { return (0 QVO_FOR_EACH(QVO_TAKE_FIELD, __VA_ARGS__)) != 0; }( \
        to, from)
#define QVO_TAKE_FIELD(field) +Take(target.field, source.field)

/// Updates the application's record of a participant, of a member of the audience, or of a participant in the
/// waiting room. Returns whether the application has to be told.
bool TakeParticipant(QVOSDK::tagAttendeeInfo& told, const tagQvoMemberInfo& member);
bool TakeParticipant(QVOSDK::tagAttendeeInfo& told, const tagQvoAudienceInfo& member);
bool TakeParticipant(QVOSDK::tagAttendeeInfo& told, const tagQvoWaitingInfo& person);

}  // namespace qvoconflogic
