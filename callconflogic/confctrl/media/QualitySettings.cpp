/*
 * Stores quality settings that arrive as pairs of a text key and a number. Set first looks for a
 * medium in the key and hands its threshold table to SetCell, which finds the row and column by
 * name; other keys set single values. SetAudioCheck fills a table of its own, by exact key. Apart
 * from qualityPromptEnable, the values land in the one object that Get returns.
 */
#include "confctrl/media/QualitySettings.h"

#include <string>

#include "util/Log.h"
#include "util/Settings.h"

namespace {

bool Contains(std::string_view key, std::string_view cell) {
    return key.find(cell) != key.npos;
}
bool Equals(std::string_view key, std::string_view cell) {
    return key == cell;
}

/// Only the packet loss of "notGood" may be 0.
void SetCell(QualityThresholds& thresholds, std::string_view key, uint32_t value,
             bool (*matches)(std::string_view key, std::string_view cell)) {
    // Case tells the last two rows apart: "bad." is not found in "veryBad.delay", so a search with
    // Contains cannot hit the wrong row.
    static constexpr const char* kRows[] = {"notGood.", "bad.", "veryBad."};
    static_assert(std::size(kRows) == kWorstQuality,
                  "one name for each row of QualityThresholds, in its order");
    static constexpr std::pair<const char*, uint32_t UtStreamStats::*> kColumns[] = {
        {"packetLoss", &UtStreamStats::packetLoss},
        {"delay", &UtStreamStats::delay},
        {"jitter", &UtStreamStats::jitter},
    };
    for (size_t row = 0; row < std::size(kRows); ++row) {
        for (const auto& [name, column] : kColumns) {
            if (!matches(key, std::string(kRows[row]) + name)) continue;
            // FindQualityEntryIndex compares with "greater than", so 0 here means that any loss is
            // not good. In the other cells a 0 is refused and the old value stays.
            const bool mayBeZero = row == 0 && column == &UtStreamStats::packetLoss;
            if (value == 0 && !mayBeZero) return LOG(Warn) << "value is zero";
            // With Contains, the key "audio.bad.delay" and the value 400 set audio[1].delay to
            // 400.
            thresholds[row].*column = value;
            return;
        }
    }
}

}  // namespace

QualitySettings& QualitySettings::Get() {
    static QualitySettings settings;
    return settings;
}

void QualitySettings::SetAudioCheck(std::string_view key, uint32_t value) {
    LOG(Info) << "key = " << key << " , value = " << value;
    SetCell(audioCheck, key, value, &Equals);
}

void QualitySettings::Set(std::string_view key, uint32_t value) {
    if (Contains(key, "audio")) return SetCell(audio, key, value, &Contains);
    if (Contains(key, "video")) return SetCell(video, key, value, &Contains);
    if (Contains(key, "share")) return SetCell(share, key, value, &Contains);

    if (key == "qualityPromptEnable") GetSettings().qualityPromptEnable = value;
    // 0 is ignored and the last duration stays. PeerQuality derives its limit for silence from
    // this value.
    if (key == "repeatReportOfDuration" && value != 0) repeatReportOfDuration = value;
    if (key == "qualityBroadcastToCMS") qualityBroadcastToCMS = value;
    if (key == "reportOfQosCount") {
        constexpr uint32_t kMinCount = 3;
        constexpr uint32_t kMaxCount = 7;
        constexpr uint32_t kDefaultCount = 2;
        // Values outside the range are not clamped: 8 gives 2, as 1 does.
        reportOfQosCount = value >= kMinCount && value <= kMaxCount ? value : kDefaultCount;
        LOG(Info) << "reportOfQosCount = " << reportOfQosCount;
    }
    if (key == "maxParticipantNums") {
        if (value != 0) maxParticipantNums = value;
        LOG(Info) << "maxParticipantNums = " << maxParticipantNums;
    }
}
