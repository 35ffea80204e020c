#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace sim {
class Access;
struct Meeting;
}  // namespace sim

namespace confctrl {

/// From now on, the links follow the state of the network.
void ConnectLinks();

/// What the user's client has told that it supports, as lists of participants show it. Access the world
/// before.
std::string& UserCapabilities();

/// Whether this is the password of the host, or of the members of a webinar who are not in its audience.
bool IsMembersPassword(const sim::Meeting& conf, std::string_view password);
/// Finds a conference that can be joined with this password or random text. Returns 0, or the reason for a
/// refusal.
uint32_t FindToJoin(sim::Access& world, const char* confId, const char* password, const sim::Meeting*& conf,
                    std::string_view random = {});
/// The secret at the end of the conference's links. Everyone who has it can join.
std::string RandomOf(const sim::Meeting& conf);

}  // namespace confctrl
