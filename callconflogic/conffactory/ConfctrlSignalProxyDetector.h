#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/OfflineJoin.h"

struct ServerStateDetectResult;

/// Tries whether a region's signalling proxies let the client through. The answer goes to the offline join as
/// OFFLINE_JOIN_E_EVT_SIGNAL_PROXY_DETECT. Logic thread only.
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
    /// What the probe was for, or nothing when it is not known.
    std::optional<ConfMngDetectReq> TakeRequest(const Answer& answer);
    void ForgetJoins();  ///< which have ended: what is answered now is not about the next one

private:
    ConfctrlSignalProxyDetector() = default;
    static void DetectCallback(const ServerStateDetectResult* result);

    std::map<std::string, ConfMngDetectReq> m_reqMap;  // by the probe's serial text
};
