#pragma once

#include <cstdint>

#include "sim/world_state.h"

namespace confctrl {

/// What the user has subscribed to, in Member::topics.
enum Topic : uint32_t {
    kMembers = 1,  ///< members, audience, speakers and the conference's state
    kWaitingRoom = 2,
    kStart = 4,     ///< whether a conference that he waits for can be entered
    kAudience = 8,  ///< a live webinar's, without joining its media
    // For those who wait there.
    kWaitingRoomInfo = 16,
    kWaitingRoomManagers = 32,
};

// States of a conference that somebody waits for.
inline constexpr uint32_t kConferenceRuns = 1;
inline constexpr uint32_t kConferenceCalledOff = 2;

/// Everything that the topics offer, to somebody who has just subscribed to them, or was cut off.
void TellWhole(sim::Access& world, sim::Member& user, uint32_t topics);

/// The state of a conference as this member may see it, with these participants. The arrays are an event's.
tagCONFCTRL_S_CONF_STATUS StatusFor(const sim::Member& user, const std::vector<sim::Member*>& participants,
                                    bool isWhole);

}  // namespace confctrl
