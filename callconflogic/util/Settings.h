#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "qvo/capi/client_records.h"

/// What holds for the whole process and several rooms ask for: mostly what the application has set. Whoever
/// sets a value does here what follows from it. The logic thread only, but for atomics.
struct Settings {
    std::atomic<bool> isInitialised{false};  ///< the application's first start has succeeded
    std::string appVersion;
    std::string osName;
    std::string logPath;
    std::string selfConfName;  ///< the user's name in the next conference
    std::atomic<bool> isKeyLogUploaded{false};
    uint32_t uploadAudioFrequency = 0;
    tagQvoConfExtendConfig extendConfig{};  ///< of the last conference

    std::atomic<bool> isChipEncryptOn{false};  ///< see AudioChipEncryptUtil

    // ---- The computer ----
    std::string localIp;
    struct Processor {
        uint32_t coreCount = 0;
        float gigahertz = 0;
    } processor;  ///< as the application described it; zeros at first

    /// The application brings its own sound.
    struct ExternalAudio {
        uint32_t isEnabled = 0;
        uint32_t sampleRate = 0;
        uint32_t channels = 0;
    } externalAudio;
};

inline Settings& GetSettings() {
    static auto& settings = *new Settings;
    return settings;
}
