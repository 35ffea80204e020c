#pragma once

#include "sim/world_state.h"

namespace confctrl {

/// Tells a participant who joins a conference or one of its breakout conferences about the breakout
/// conferences.
void TellBreakouts(sim::Access& world, sim::Member& user);
/// Tells a participant who has become a host how the breakout conferences are planned. Only hosts are told.
void TellBreakoutPlan(sim::Access& world, sim::Member& host);
/// Tells the user which participants have joined or left the main conference or a breakout conference, while
/// these run.
void TellBreakoutChanges(const sim::Change& change);

}  // namespace confctrl
