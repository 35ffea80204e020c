#pragma once

#include <cstdint>

#include "sim/world_state.h"

namespace confctrl {

/// What the user has subscribed to, in Member::topics.
enum Topic : uint32_t {
    kMembers = 1,  ///< members, audience, speakers and the conference's state
    kWaitingRoom = 2,
    kStart = 4,     ///< whether a conference that the user waits for can be joined
    kAudience = 8,  ///< the audience of a live webinar, for a user who does not join its media
    // For users in the waiting room.
    kWaitingRoomInfo = 16,
    kWaitingRoomManagers = 32,
};

// States of a conference that the user waits for.
inline constexpr uint32_t kConferenceRuns = 1;
inline constexpr uint32_t kConferenceCancelled = 2;

/// Sends everything that the topics offer. For a user who has just subscribed to them, or whose signalling
/// was broken.
void TellWholeLists(sim::Access& world, sim::Member& user, uint32_t topics);

/// The state of the conference as this user may see it, with these participants. Its arrays belong to an
/// event.
tagCONFCTRL_S_CONF_STATUS StatusFor(const sim::Member& user, const std::vector<sim::Member*>& participants,
                                    bool isWhole);

}  // namespace confctrl
