#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

/// Constant tables that several components look things up in.
namespace tables {

/// A time zone's offset from UTC in seconds, east positive, by the index that booked conferences carry. Index
/// 0 is this machine's zone, without daylight saving. Nothing for an index that no zone has.
std::optional<int64_t> TimeZoneOffset(uint32_t index);

template <class Key, class Value, size_t N>
constexpr std::optional<Value> Find(const std::pair<Key, Value> (&table)[N], const Key& key) {
    for (const auto& row : table) {
        if (row.first == key) return row.second;
    }
    return std::nullopt;
}

using NameToNumber = std::pair<std::string_view, uint32_t>;
using NameToKey = std::pair<std::string_view, std::string_view>;

/// Features of special device models, as bits.
inline constexpr NameToNumber kDeviceFeatures[] = {
    {"virtualBackground", 1}, {"videoH264HW", 2}, {"enableCamera2V2", 4}, {"coding", 16}, {"all", 255}};

/// What can go wrong with resources and media, as the quality reports number it.
inline constexpr NameToNumber kProblemKinds[] = {
    {"audio", 0},      {"video", 1},          {"aux", 2},          {"cpu_usage", 3},      {"mem_usage", 4},
    {"gpu_usage", 5},  {"disk_usage", 6},     {"cpu_freezing", 7}, {"cpu_throttling", 8}, {"disk_io", 9},
    {"mic_fault", 10}, {"speaker_fault", 11}, {"camera_fault", 12}};

/// From where on packet loss, delay and jitter count as bad.
inline constexpr int32_t kQualityThresholds[] = {0, 100, 50, 5, 500, 100, 10, 1000, 200};

/// Names of the video encoder's presets.
inline constexpr std::pair<int32_t, std::string_view> kEncoderPresets[] = {
    {1, "ultrafast"}, {2, "superfast"}, {3, "veryfast"}, {4, "faster"},  {5, "fast"},
    {6, "medium"},    {7, "slow"},      {8, "slower"},   {9, "veryslow"}};

/// Short names of the engines' experimental audio settings.
inline constexpr NameToKey kNmxAudioKeys[] = {{"aires", "experimental.audio.publish.vqe.aires"},
                                              {"mos", "experimental.audio.vqm.mos"},
                                              {"down_anr", "experimental.audio.subscribe.vqe.anr"},
                                              {"down_agc", "experimental.audio.subscribe.vqe.agc"},
                                              {"rawplay", "experimental.audio.subscribe.rawplay"}};
inline constexpr NameToKey kRtcAudioKeys[] = {{"aires", "experimental.audio.publish.vqe.aires"},
                                              {"mos", "experimental.audio.vqm.mos"}};

/// After these results of a login nobody tries to join offline.
inline constexpr uint32_t kNoOfflineJoinAfter[] = {412100042, 414100064};

/// Keys of the cached parameters of a public conference.
inline constexpr char kPublicConfParamConfId[] = "PublicConfParamConfId";
inline constexpr char kPublicConfParamConfPwd[] = "PublicConfParamConfPwd";
inline constexpr char kPublicConfParamConfUuid[] = "PublicConfParamConfUuid";
inline constexpr char kPublicConfParamPid[] = "PublicConfParamPid";
inline constexpr char kPublicConfParamQuickAnonymous[] = "PublicConfParamQuickAnonymous";
inline constexpr char kPublicConfParamThirdUserid[] = "PublicConfParamThirdUserid";
inline constexpr char kPublicConfParamTime[] = "PublicConfParamTime";
inline constexpr char kPublicConfParamUuid[] = "PublicConfParamUuid";

inline constexpr char kVirtualBackgroundAbilityKey[] = "NMX_VRBK_ABILITY_MASK";
inline constexpr char kRecordTempExtension[] = ".qvotmp";
inline constexpr char kRecorderTempExtension[] = ".tmp";

}  // namespace tables
