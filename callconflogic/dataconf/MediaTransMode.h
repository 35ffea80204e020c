#pragma once

#include <cstdint>
#include <string>

/// The transport of media, UDP or TCP: the company's setting, what was detected, and whether the client may
/// act on that. Passes changes to the media engine, the data conference and the application. Logic thread
/// only.
class MediaTransMode {
public:
    enum SetType : uint32_t {
        kDetectSetting = 0,
        kDetected = 1,
        kEnterprise = 2,
        kVersion = 3,
    };
    /// The mode is "auto", "tcp" or "udp", or a number for the version.
    static void Set(const std::string& mode, uint32_t setType);
    /// All four settings in one word: the three modes in 4 bits each, the version in 8.
    static uint32_t Get();
};
