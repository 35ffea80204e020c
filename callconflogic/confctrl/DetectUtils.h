#pragma once

#include <cstdint>
#include <string>

/// Finds out which ways through the network are open. Logic thread only.
class DetectUtils {
public:
    static DetectUtils& GetInstance();

    // ---- The media server of the conference ----
    void SetMediaIp(const std::string& ip);
    std::string GetMediaIp() const;
    void SetMediaPort(uint32_t port);
    void SetMediaSupportIce(uint32_t isSupportIce);
    void SetNoStreamSeriesTime(uint32_t seconds);  ///< how long media have stayed away in a row
};
