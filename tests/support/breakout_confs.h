#pragma once

#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/request_records.h"
#include "sim/world.h"
#include "util/Copy.h"

/// Opens two breakout conferences, which begin at once. The user belongs to the second one.
inline void OpenBreakoutConfs(const sim::Conference& conf, const sim::Participant& host) {
    tagCONFCTRL_S_CREATE_BREAKOUT_PARAM groups{.groupNumber = 2, .breakoutName = "Group "};
    CopyText(groups.confId, conf.Id());
    oko_confctrl_create_breakout_conf(host.Handle(), groups);
    tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM place{{}, {}, "2"};
    CopyText(place.callNumber, copying::TextOf(conf.User().Record().number));
    oko_confctrl_adjust_BC_attendees(host.Handle(), {1, &place});
    (void)oko_confctrl_control_breakout_conf(host.Handle(), 0, conf.Id().c_str());
}
