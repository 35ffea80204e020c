#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

namespace media {

/// A media server. The client first asks the relay, by name or address, and the relay names the server.
struct Server {
    const char* relay;
    const char* externalIp;
    const char* internalIp;
    const char* address;  ///< of the server itself
};
inline constexpr Server kServers[] = {
    {"relay1.qvo.example", "192.0.2.21", "192.0.2.22", "192.0.2.51"},
    {"relay2.qvo.example", "192.0.2.31", "192.0.2.32", "192.0.2.61"},
};
inline constexpr uint32_t kRelayPort = 8443;

/// The entry to the accelerated network, for conferences that have one.
inline constexpr char kAcceleratedServer[] = "media.fast.qvo.example";

struct Ports {
    uint16_t udp;
    uint16_t tcp;
};
inline constexpr Ports kPorts{10050, 443};
inline constexpr Ports kAcceleratedPorts{10060, 8445};

/// Returns null for an unknown relay.
inline const Server* FindServer(std::string_view relay) {
    const auto* found = std::ranges::find_if(kServers, [&](const Server& server) {
        return relay == server.relay || relay == server.externalIp || relay == server.internalIp;
    });
    return found == std::end(kServers) ? nullptr : found;
}

}  // namespace media
