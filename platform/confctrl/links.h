#pragma once

namespace confctrl {

/// Lets the links to the servers hear of the network.
void ConnectLinks();

}  // namespace confctrl
