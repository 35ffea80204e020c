#pragma once

#include <cstdint>
#include <vector>

#include "conffactory/ConfCreater.h"
#include "telemetry/UtEventParams.h"

/// Pings the cloud and the company's border controller (SBC) when something goes wrong, for usage events. One
/// ping at a time. Logic thread only.
class PingUtils {
public:
    static PingUtils& GetInstance();

    enum Scene : uint32_t { kConfConnected = 1, kCreationFailed = 5 };
    /// Returns false if nothing can be pinged at present.
    bool StartPingCloudAndSBCAddr(Scene scene);
    /// The same after a failed creation, which is reported together with the next result. Returns false if
    /// there will be no result.
    bool StartPingForFailedCreation(const tagQvoCreateConfInfo& info);

private:
    class ResultCallback;

    PingUtils() = default;
    void OnPingResult(const UtPingResult& result);

    bool m_isPinging = false;
    std::vector<ConfCreater::CreateConfParam> m_failedCreations;  // to be reported
};
