#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "telemetry/UtEventParams.h"

// How good a stream is: 0 good, 1 not good, 2 bad, 3 very bad.

inline constexpr uint32_t kBadQuality = 2;
inline constexpr uint32_t kWorstQuality = 3;

/// Above which figures a stream is not good, bad and very bad.
using QualityThresholds = std::array<UtStreamStats, kWorstQuality>;

/// What the client and the servers set for all conferences of the process. Logic thread only.
struct QualitySettings {
    static constexpr QualityThresholds kDefaults{{{0, 100, 50}, {5, 500, 100}, {10, 1000, 200}}};

    static QualitySettings& Get();

    /// Takes over a value under its name: "bad.delay" and the like behind the name of a medium, or a
    /// setting's.
    void Set(std::string_view key, uint32_t value);
    /// The same for the check of sound, whose keys name no medium.
    void SetAudioCheck(std::string_view key, uint32_t value);

    QualityThresholds audio = kDefaults;
    QualityThresholds video = kDefaults;
    QualityThresholds share = kDefaults;
    QualityThresholds audioCheck = kDefaults;

    uint32_t reportOfQosCount = 3;          ///< samples in a row after which a stream has turned bad, or good
    uint32_t repeatReportOfDuration = 300;  ///< seconds after which something bad is reported again
    uint32_t maxParticipantNums = 100;  ///< in larger conferences nobody is told of other people's networks

    // One of these has the user's network reported to the others; or the conference's own switch.
    uint32_t qualityBroadcastToCMS = 0;
    uint32_t enableQosBroadcast = 0;
};

/// Packets that are lost make a stream bad by themselves, delay and jitter only together.
template <class Stats>
uint32_t FindQualityEntryIndex(const QualityThresholds& thresholds, const Stats& stats) {
    for (uint32_t level = kWorstQuality; level > 0; --level) {
        const UtStreamStats& row = thresholds[level - 1];
        if (stats.packetLoss > row.packetLoss || (stats.delay > row.delay && stats.jitter > row.jitter))
            return level;
    }
    return 0;
}

/// As the application draws it beside a picture: from 4, good, down to 1.
constexpr uint32_t SignalLevelOf(uint32_t quality) {
    return quality < kWorstQuality ? 4 - quality : 1;
}
/// What an engine thinks of a network, in the same way; 0 when it does not know.
constexpr uint32_t SignalLevelOfEngine(uint32_t engineQuality) {
    constexpr uint32_t kLevels[] = {0, 4, 3, 2, 1, 1};
    return engineQuality < std::size(kLevels) ? kLevels[engineQuality] : 0;
}
