#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

#include "qvo/result_codes.h"

/// Constant tables that several folders use.
namespace tables {

/// Returns a time zone's offset from UTC in seconds, which is positive in the east. `index` is the number
/// that booked conferences use for the zone; 0 is this computer's zone, without daylight saving time. Returns
/// nothing for an unknown index.
std::optional<int64_t> TimeZoneOffset(uint32_t index);

template <class Key, class Value, size_t N>
constexpr std::optional<Value> Find(const std::pair<Key, Value> (&table)[N], const Key& key) {
    for (const auto& row : table) {
        if (row.first == key) return row.second;
    }
    return std::nullopt;
}

using NameToNumber = std::pair<std::string_view, uint32_t>;

/// Features of special device models, as bits.
inline constexpr NameToNumber kDeviceFeatures[] = {
    {"virtualBackground", 1}, {"videoH264HW", 2}, {"enableCamera2V2", 4}, {"coding", 16}, {"all", 255}};

/// After these results of a login, the library does not try to join offline.
inline constexpr uint32_t kNoOfflineJoinAfter[] = {SDKERR_SERVER_BUSY, SDKERR_OFFLINE_EXCLUDED};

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

}  // namespace tables
