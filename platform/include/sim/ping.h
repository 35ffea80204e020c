#pragma once

#include <cstdint>
#include <string>

namespace sim {

/// How a server answers pings.
struct PingAnswer {
    uint32_t delay = 20;  ///< milliseconds
    uint32_t lossPercent = 0;
};
void SetPingAnswer(const std::string& address, PingAnswer answer);

}  // namespace sim
