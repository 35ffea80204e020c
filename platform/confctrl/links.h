#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace sim {
class Access;
struct Meeting;
}  // namespace sim

namespace confctrl {

/// Lets the links to the servers hear of the network.
void ConnectLinks();

/// That of the host, or of those who take part in a webinar and are not in its audience.
bool IsMembersPassword(const sim::Meeting& conf, std::string_view password);
/// Finds a conference that this password or random opens, or returns why there is none.
uint32_t FindToJoin(sim::Access& world, const char* confId, const char* password, const sim::Meeting*& conf,
                    std::string_view random = {});
/// The secret at the end of the conference's links: everybody who has it can join.
std::string RandomOf(const sim::Meeting& conf);

}  // namespace confctrl
