#pragma once

#include "oko_confctrl/conf_operations.h"
#include "sim/activity.h"
#include "sim/world.h"

/// For tests that call conference control in place of the library: leaves all conferences, which frees their
/// handles.
inline void LeaveAllConferences() {
    for (const sim::Conference& conf : sim::World::Get().Conferences()) {
        const uint32_t handle = conf.User().Handle();
        if (handle) oko_confctrl_leave_conf({.confHandle = handle});
    }
    sim::Settle();
}
