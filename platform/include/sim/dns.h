#pragma once

#include <string>
#include <vector>

namespace sim {

/// The addresses that a look-up of the name finds, IPv4 and IPv6. An empty list is a name that nobody knows.
/// Names that were never set are looked up by the system, but for those of the simulated service itself.
void SetAddresses(const std::string& name, std::vector<std::string> addresses);

}  // namespace sim
