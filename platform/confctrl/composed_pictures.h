#pragma once

#include "sim/world_state.h"

namespace confctrl {

/// Tells a participant who joins what all participants are to see.
void TellPictures(sim::Member& user);

/// Sets what all participants watch: the composed picture, or this participant. If it is locked, participants
/// cannot choose for themselves.
void ShowView(sim::Meeting& conf, const sim::Member* watched, bool isLocked);
/// The servers compose one picture, in which this participant is the large one. Null ends the picture.
void ShowServerPicture(sim::Meeting& conf, const sim::Member* large);

}  // namespace confctrl
