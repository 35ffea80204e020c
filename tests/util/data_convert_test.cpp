/*
 * Checks the functions that translate numeric codes, member roles, stream types and time texts
 * from one interface's values to another's. Plain code mappings are rows of one table that a
 * single loop runs through. Functions with a second input, and the time parser, have tests of
 * their own.
 */
#include "util/DataConvert.h"

#include <gmock/gmock.h>

#include "told/ConflogicDataConvert.h"

namespace {

struct Mapping {
    const char* name;
    // A plain function pointer with a common int64_t result lets functions with different enum or
    // integer types share one table.
    int64_t (*convert)(uint32_t value);
    std::vector<std::pair<uint32_t, int64_t>> values;  ///< including one below and one above the known values
};

// Expands to two initializers, the function's name for failure messages and a lambda without
// captures, which converts to the pointer in Mapping. The values follow as the third initializer
// of the row.
#define MAPPING(function) #function, [](uint32_t value) -> int64_t { return function(value); }

// The bit pattern of -1, used as the value below 0 where a mapping takes unsigned codes.
constexpr uint32_t kMinusOne = 0xFFFFFFFF;

TEST(DataConvert, KnowsEveryValueAndADefault) {
    // Each pair is an input and its expected result. For example, ConvertClientRecordMode turns 1
    // into 2, 2 into 3 and 3 into 1, while the unknown 4 falls back to 0. The fallback is not 0
    // everywhere: ConvertLowNetQualityLevel gives 3 for 4.
    const Mapping mappings[] = {
        {MAPPING(IsVideoMediaType), {{0, 1}, {1, 0}, {2, 1}, {17, 0}, {19, 1}}},
        {MAPPING(ConvertNetJitterLevel), {{0, 0}, {1, 1}, {4, 4}, {5, 0}}},
        {MAPPING(ConvertLowNetQualityLevel), {{0, 0}, {2, 2}, {3, 3}, {4, 3}}},
        {MAPPING(ConvertCallInRestrictionType), {{0, 0}, {1, 1}, {3, 3}, {4, 0}}},
        {MAPPING(ConvertWaterMarkEnableState), {{0, 0}, {2, 2}, {3, 0}}},
        {MAPPING(ConvertForbiddenScreenShotsState), {{0, 0}, {2, 2}, {3, 0}}},
        {MAPPING(ConvertConfRoleToQvoSDK), {{0, 0}, {1, 1}, {2, 2}, {3, 0}}},
        {MAPPING(ConvertSubtitleLanguageToQvoSDK), {{0, 1}, {1, 2}, {2, 0}, {3, 3}, {15, 15}, {16, 0}}},
        {MAPPING(ConvertClientRecordMode), {{0, 0}, {1, 2}, {2, 3}, {3, 1}, {4, 0}}},
        {MAPPING(ConvertConfEndReasonToError),
         {{kMinusOne, 414100081}, {0, 414100082}, {2, 414100084}, {3, 414100085}, {4, 414100081}}},
        {MAPPING(ConvertClientDeviceTypeToQvoSDK), {{kMinusOne, 99}, {0, 0}, {11, 11}, {12, 99}}},
        {MAPPING(DataConvert::OkoInterpretLanguageToLocal), {{0, 1}, {1, 1}, {37, 37}, {38, 1}}},
        {MAPPING(DataConvert::ConvertSubtitleLanguage), {{0, 2}, {1, 0}, {2, 1}, {3, 3}, {15, 15}, {16, 2}}},
        {MAPPING(DataConvert::OkoRecordTypeToLocal), {{0, 0}, {3, 3}, {4, 0}}},
        {MAPPING(DataConvert::OkoConfStatusLevelToLocal), {{0, 0}, {2, 2}, {3, 3}, {4, 3}}},
        {MAPPING(DataConvert::OkoConfStatusFlagToLocal), {{0, 0}, {1, 1}, {2, 0}}},
        {MAPPING(DataConvert::ConvertShareErrorCode),
         {{0, 0},
          {0xF0000004, 920000002},
          {0x80000004, 920000002},
          {103, 920000002},
          {105, 920000002},
          {12313, 920000001},
          {12314, 12314}}},
        {MAPPING(DataConvert::ConvertDeviceInfoFieldA), {{0, 3}, {1, 0}, {2, 1}, {3, 1}, {4, 3}}},
        {MAPPING(DataConvert::ConvertDeviceInfoFieldB), {{0, 0}, {1, 1}, {2, 1}, {3, 2}}},
    };
    for (const Mapping& mapping : mappings) {
        for (const auto& [value, converted] : mapping.values) {
            EXPECT_EQ(mapping.convert(value), converted) << mapping.name << " of " << value;
        }
    }
}

TEST(DataConvert, CohostIsARoleOnlyForTheApplication) {
    // Role, cohost flag, expected role. The flag turns roles 0 and 2 into 3 but leaves role 1 as
    // it is, and the unknown role 7 becomes 0.
    const int32_t roles[][3] = {{0, 0, 0}, {0, 1, 3}, {1, 0, 1}, {1, 1, 1}, {2, 0, 2}, {2, 1, 3}, {7, 0, 0}};
    for (const auto& [role, isCohost, told] : roles) {
        tagQvoMemberInfo member{};
        member.role = role;
        member.isCohost = static_cast<uint32_t>(isCohost);
        EXPECT_EQ(ConvertAttendeeRoleToQvoSDK(member), static_cast<uint32_t>(told)) << role << isCohost;
    }
    // With the flag set, type 1 gives 3; without it, type 1 gives 2, and both 0 and the unknown 3
    // give 1.
    EXPECT_EQ(ConvertVideoStreamType(1, true), 3u);
    EXPECT_EQ(ConvertVideoStreamType(0, false), 1u);
    EXPECT_EQ(ConvertVideoStreamType(3, false), 1u);
    EXPECT_EQ(ConvertVideoStreamType(1, false), 2u);
}

TEST(DataConvert, TimesMayComeInMilliseconds) {
    const auto read = &ConflogicDataConvert::StringToInt64OrZero;
    EXPECT_EQ(read("1781524800123", false), 1781524800);
    // The second argument keeps milliseconds; without it, a value this large is divided by 1000
    // and the remainder is lost.
    EXPECT_EQ(read("1781524800123", true), 1781524800123);
    // 100000000000 is the largest value still taken as seconds. One more counts as milliseconds
    // and becomes 100000000.
    EXPECT_EQ(read("100000000000", false), 100000000000);
    EXPECT_EQ(read("100000000001", false), 100000000);
    // A text that merely starts with digits must give 0, not 2026.
    EXPECT_EQ(read("2026-06-15 12:00:00", false), 0);
    EXPECT_EQ(read("2026-06-15T12:00:00", false), 0);
    EXPECT_EQ(read("", false), 0);
}

}  // namespace
