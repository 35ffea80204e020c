#pragma once

#include <cstdint>

struct tagQvoCreateConfInfo;

/// Pings the cloud and the company's border controller (SBC) when something goes wrong, for usage events.
/// Logic thread only.
class PingUtils {
public:
    static PingUtils& GetInstance();

    enum Scene : uint32_t { kConfConnected = 1 };
    /// False when nothing can be pinged at present.
    bool StartPingCloudAndSBCAddr(Scene scene);
    /// The same after a creation that failed, which is reported together with the result.
    bool StartPingForFailedCreation(const tagQvoCreateConfInfo& info);
};
