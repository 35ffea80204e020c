#pragma once

#include <string>
#include <vector>

namespace sim {

/// Sets the IPv4 and IPv6 addresses that a look-up of the name finds. With an empty list the name is unknown.
/// Names that were never set are looked up by the system, except those of the simulated service itself.
void SetAddresses(const std::string& name, std::vector<std::string> addresses);

}  // namespace sim
