#pragma once

#include "confctrl/request.h"

namespace confctrl {

enum class ListUpdate : uint32_t { Whole = 0, Changed = 1, Removed = 2 };

/// Tells the user what has become of the conferences in his list.
void TellConferenceList(Access& world);
void TellConferenceList(const Meeting& conf, ListUpdate update);

/// The state of a conference has other numbers than a booking for who may join: restriction 1 is 3 there, 2
/// is 1, and 3 is 2.
constexpr uint32_t AllowedByRestriction(uint32_t restriction) {
    return restriction >= 1 && restriction <= 3 ? (restriction + 1) % 3 + 1 : 0;
}
constexpr int32_t RestrictionOfAllowed(uint32_t allowed) {
    return allowed >= 1 && allowed <= 3 ? static_cast<int32_t>(allowed % 3 + 1) : 0;
}

}  // namespace confctrl
