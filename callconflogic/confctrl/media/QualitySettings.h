#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "telemetry/UtEventParams.h"

// How good a stream is: 0 good, 1 not good, 2 bad, 3 very bad.

inline constexpr uint32_t kBadQuality = 2;
inline constexpr uint32_t kWorstQuality = 3;

/// The values above which a stream is not good, bad, and very bad.
using QualityThresholds = std::array<UtStreamStats, kWorstQuality>;

/// What the client and the servers have set for all conferences of the process. Logic thread only.
struct QualitySettings {
    static constexpr QualityThresholds kDefaults{{{0, 100, 50}, {5, 500, 100}, {10, 1000, 200}}};

    static QualitySettings& Get();

    /// `key` is the name of a setting, or contains a medium and one of its thresholds, such as "audio" and
    /// "bad.delay".
    void Set(std::string_view key, uint32_t value);
    /// The same for the check of sound. Its keys name no medium.
    void SetAudioCheck(std::string_view key, uint32_t value);

    QualityThresholds audio = kDefaults;
    QualityThresholds video = kDefaults;
    QualityThresholds share = kDefaults;
    QualityThresholds audioCheck = kDefaults;

    uint32_t reportOfQosCount = 3;          ///< samples in a row after which a stream has turned bad, or good
    uint32_t repeatReportOfDuration = 300;  ///< seconds after which a bad stream is reported again
    /// In larger conferences, participants' networks are not reported.
    uint32_t maxParticipantNums = 100;

    // If one of these switches or the conference's own is on, the user's network is reported to the
    // participants.
    uint32_t qualityBroadcastToCMS = 0;
    uint32_t enableQosBroadcast = 0;
};

/// Lost packets alone make a stream bad; delay and jitter only do so together.
template <class Stats>
uint32_t FindQualityEntryIndex(const QualityThresholds& thresholds, const Stats& stats) {
    for (uint32_t level = kWorstQuality; level > 0; --level) {
        const UtStreamStats& row = thresholds[level - 1];
        if (stats.packetLoss > row.packetLoss || (stats.delay > row.delay && stats.jitter > row.jitter))
            return level;
    }
    return 0;
}

/// The level that the application shows beside a picture: from 4, good, down to 1.
constexpr uint32_t SignalLevelOf(uint32_t quality) {
    return quality < kWorstQuality ? 4 - quality : 1;
}
/// The same level from an engine's rating. 0 if the engine does not know.
constexpr uint32_t SignalLevelOfEngine(uint32_t engineQuality) {
    constexpr uint32_t kLevels[] = {0, 4, 3, 2, 1, 1};
    return engineQuality < std::size(kLevels) ? kLevels[engineQuality] : 0;
}
