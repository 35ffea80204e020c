#pragma once

#include "sim/world_state.h"

namespace confctrl {

/// The pictures that everybody is to see, to somebody who comes.
void TellPictures(sim::Member& user);

/// Says to everybody what he watches: the composed picture, or this person. Locked, nobody chooses for
/// himself.
void ShowView(sim::Meeting& conf, const sim::Member* watched, bool isLocked);
/// The servers compose one picture with this person as the large one, or none.
void ShowServerPicture(sim::Meeting& conf, const sim::Member* large);

}  // namespace confctrl
