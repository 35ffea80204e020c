#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/OfflineJoin.h"

struct ServerStateDetectResult;

/// Tests whether the client can reach the servers through a region's signalling proxies. The answer goes to
/// the offline join as OFFLINE_JOIN_E_EVT_SIGNAL_PROXY_DETECT. Logic thread only.
class ConfctrlSignalProxyDetector {
public:
    static ConfctrlSignalProxyDetector& GetInstance();

    /// Returns 0 when the probe has started.
    int ConfctrlSignalProxyDetect(const std::vector<std::string>& proxyAddrs, const ConfMngDetectReq& req);

    struct Answer {
        std::string sn;
        std::string addr;
        uint32_t result = 0;
    };
    /// Returns what the probe was for, or nothing if the probe is not known.
    std::optional<ConfMngDetectReq> TakeRequest(const Answer& answer);
    /// Forgets the probes of joins, because these have ended. A late answer must not count for the next join.
    void ForgetJoins();

private:
    ConfctrlSignalProxyDetector() = default;
    static void DetectCallback(const ServerStateDetectResult* result);

    std::map<std::string, ConfMngDetectReq> m_reqMap;  // by the probe's serial text
};
