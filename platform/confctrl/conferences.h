#pragma once

#include "confctrl/request.h"

namespace confctrl {

enum class ListUpdate : uint32_t { Whole = 0, Changed = 1, Removed = 2 };

/// Tells the user what has become of the conferences in his list.
void TellConferenceList(Access& world);
void TellConferenceList(const Meeting& conf, ListUpdate update);

}  // namespace confctrl
