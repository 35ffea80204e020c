#pragma once

#include "confctrl/request.h"

namespace confctrl {

enum class ListUpdate : uint32_t { Whole = 0, Changed = 1, Removed = 2 };

/// Tells the user the whole list of conferences, or one change in it.
void TellConferenceList(Access& world);
void TellConferenceList(const Meeting& conf, ListUpdate update);

/// A booking and the state of a conference have different numbers for who may join: 1 in a booking is 3 in
/// the state, 2 is 1, and 3 is 2.
constexpr uint32_t AllowedByRestriction(uint32_t restriction) {
    return restriction >= 1 && restriction <= 3 ? (restriction + 1) % 3 + 1 : 0;
}
constexpr int32_t RestrictionOfAllowed(uint32_t allowed) {
    return allowed >= 1 && allowed <= 3 ? static_cast<int32_t>(allowed % 3 + 1) : 0;
}

}  // namespace confctrl
