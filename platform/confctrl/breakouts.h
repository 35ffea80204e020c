#pragma once

#include "sim/world_state.h"

namespace confctrl {

/// The groups that a conference is split into, to somebody who comes into it or into one of them.
void TellGroups(sim::Access& world, sim::Member& user);
/// How it is to be split, which only hosts see, to somebody who has become one.
void TellPlanOfGroups(sim::Access& world, sim::Member& host);
/// Somebody has come into a conference that is split, or into one of its groups, or has left. Everybody in
/// them is told.
void TellWhoIsInGroups(const sim::Change& change);

}  // namespace confctrl
