#pragma once

#include <cstdint>
#include <string>

struct tagQvoLoginProxy;

/// Finds out which ways through the network are open. Logic thread only.
class DetectUtils {
public:
    static DetectUtils& GetInstance();

    // ---- The media server of the conference ----
    void SetMediaIp(const std::string& ip);
    std::string GetMediaIp() const;
    void SetMediaPort(uint32_t port);
    void SetMediaSupportIce(uint32_t isSupportIce);

    // ---- The login ----
    void SetCurrentPort(uint32_t port);  ///< that a firewall leaves open
    void SetDetectLoginParams(const tagQvoLoginProxy& proxy);
};
