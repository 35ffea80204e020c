#include "util/PublicUtil.h"

#include <gmock/gmock.h>
#include <json/json.h>

#include <cstdlib>
#include <ctime>

#include "oko_os_adapter/vesk.h"
#include "util/ConstTables.h"
#include "util/ResultCodes.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(PublicUtil, SplitsUrlsIntoHostPortAndPath) {
    struct Case {
        const char* url;
        const char* host;
        const char* path;
        int32_t port;
    };
    constexpr int32_t kPreset = 443;
    const Case cases[] = {
        {"https://host:8443/a/b", "host", "/a/b", 8443},
        {"https://host", "host", "", kPreset},
        {"wss://host:8443/a/b", "host", "/a/b", 8443},
        {"https://host:port/a", "host", "/a", kPreset},
        {"https://[2001:db8::1]:8443/a", "[2001:db8::1]", "/a", 8443},
        {"https://[2001:db8::1]/a", "[2001:db8::1]", "/a", kPreset},
        {"http:", "", "", kPreset},
        {"host:8443/a/b", "host", "/a/b", kPreset},
        {"host", "host", "", kPreset},
        {"", "", "", kPreset},
    };
    for (const Case& c : cases) {
        std::string host;
        std::string path;
        int32_t port = kPreset;
        PublicUtil::SplitUrl(c.url, host, path, port);
        EXPECT_EQ(host, c.host) << c.url;
        EXPECT_EQ(path, c.path) << c.url;
        EXPECT_EQ(port, c.port) << c.url;
    }
}

TEST(PublicUtil, SplitsTexts) {
    EXPECT_THAT(PublicUtil::SplitString("a,,b,", ","), ElementsAre("a", "", "b"));
    EXPECT_THAT(PublicUtil::SplitString("a", ","), ElementsAre("a"));
    EXPECT_THAT(PublicUtil::SplitString("", ","), IsEmpty());
    EXPECT_THAT(PublicUtil::SplitString("a,b", ""), ElementsAre("a,b"));
    EXPECT_EQ(PublicUtil::GetSubStringAfter("key=value", "="), "value");
    EXPECT_EQ(PublicUtil::GetSubStringAfter("key=", "="), "");
    EXPECT_EQ(PublicUtil::GetSubStringAfter("key", "="), "");
}

TEST(PublicUtil, MasksTexts) {
    const std::tuple<PublicUtil::MaskMode, const char*, const char*> cases[] = {
        {PublicUtil::MASK_SECOND_TO_FOURTH, "", ""},
        {PublicUtil::MASK_SECOND_TO_FOURTH, "abc", "***"},
        {PublicUtil::MASK_SECOND_TO_FOURTH, "abcdef", "a***ef"},
        {PublicUtil::MASK_SECOND_TO_FOURTH, "\xE5\xBC\xA0\xE4\xB8\x89\xE6\x9D\x8E!", "\xE5\xBC\xA0***"},
        {PublicUtil::MASK_MIDDLE, "abcdef", "a****f"},
        {PublicUtil::MASK_AFTER_FIRST, "abc", "a**"},
        {PublicUtil::MASK_AFTER_LAST_DOT, "10.0.0.17", "10.0.0.**"},
        {PublicUtil::MASK_AFTER_LAST_DOT, "fe80::1", "*******"},
    };
    for (const auto& [mode, text, masked] : cases)
        EXPECT_EQ(PublicUtil::MaskString(text, mode), masked) << text;
}

TEST(PublicUtil, RotatesTheCameraByPlatform) {
    struct Case {
        int32_t platformType;
        int32_t foldedState;
        int32_t orientation;
        bool isFirstCamera;
        bool isSvcConf;
        std::array<uint32_t, 3> expected;
    };
    const Case cases[] = {
        {3, 0, 0, true, false, {3, 3, 1}},  {3, 0, 0, true, true, {3, 0, 1}},
        {3, 0, 3, false, false, {0, 0, 0}}, {3, 0, 4, false, false, {0, 0, 0}},
        {3, 0, -1, true, false, {0, 0, 0}}, {4, 0, 1, true, false, {0, 2, 0}},
        {6, 1, 0, true, false, {1, 1, 1}},  {6, 1, 1, true, false, {0, 2, 0}},
        {6, 1, 3, true, false, {2, 0, 0}},  {2, 0, 1, false, false, {0, 2, 0}},
        {2, 0, 3, false, true, {2, 0, 0}},  {11, 0, 2, true, false, {2, 0, 0}},
        {0, 0, 0, true, false, {0, 0, 0}},
    };
    for (const Case& c : cases) {
        PublicUtil::SetPlatformType(c.platformType);
        PublicUtil::SetDevFoldedState(c.foldedState);
        const auto info = PublicUtil::GetVideoSetInfo(c.orientation, c.isFirstCamera, c.isSvcConf);
        EXPECT_THAT((std::array{info.captureRotation, info.displayRotation, info.isPortrait}),
                    testing::ElementsAreArray(c.expected))
            << "platform " << c.platformType << ", orientation " << c.orientation;
    }
}

TEST(PublicUtil, ComputersWaitLessForMissingMedia) {
    for (const auto& [platformType, seconds] :
         {std::pair(0, 30u), {1, 30}, {2, 120}, {9, 30}, {10, 30}, {11, 120}}) {
        PublicUtil::SetPlatformType(platformType);
        EXPECT_EQ(PublicUtil::GetNoStreamTimeout(), seconds) << platformType;
    }
}

TEST(PublicUtil, ConvertsNamesToTheirPronunciation) {
    const auto key = [](const char* name) { return PublicUtil::GetHzPyString(PublicUtil::Utf8ToGbk(name)); };
    EXPECT_EQ(key("中文 A"), "zhongwenA");
    EXPECT_EQ(key("Ａ１中"), "A1zhong");
    EXPECT_EQ(key("②β"), "2b");
    EXPECT_EQ(key("a\U0001F600b"), "ab");  // GBK has no such character
    EXPECT_EQ(key("plain text"), "plaintext");
    EXPECT_EQ(PublicUtil::GetHzPyString("\xD6\xD0\xCE\xC4", "-"), "zhong-wen-");
    EXPECT_EQ(PublicUtil::GetHzPyString("a\xD6"), "a");  // half a character at the end
    EXPECT_EQ(PublicUtil::GetHzPy(0xB0, 0xA1), "a");
    EXPECT_EQ(PublicUtil::GetHzPy(0xB9, 0xFA), "guo");
    EXPECT_EQ(PublicUtil::GetHzPy(0x81, 0x40), "yu");
    EXPECT_EQ(PublicUtil::GetHzPy(0xFE, 0xFE), "");
}

TEST(PublicUtil, KeepsTheInitialFlags) {
    PublicUtil::InitParamFlags flags{};
    flags.values[0] = 5;
    PublicUtil::SetInitParamFlags(flags);
    EXPECT_FALSE(PublicUtil::IsHighResolutionSvcEnabled());
    EXPECT_EQ(PublicUtil::SetH265Disabled(1), 1);
    flags = PublicUtil::GetInitParamFlags();
    EXPECT_EQ(flags.values[0], 5u);
    EXPECT_EQ(flags.values[10], 1u);
    flags.values[6] = 1;
    PublicUtil::SetInitParamFlags(flags);
    EXPECT_TRUE(PublicUtil::IsHighResolutionSvcEnabled());
}

TEST(PublicUtil, ReportsProcessorsAndScreenSize) {
    uint32_t cores = 0;
    uint32_t processors = 0;
    PublicUtil::GetCpureCoreAndProc(cores, processors);
    EXPECT_GE(cores, 1u);
    EXPECT_GE(processors, cores);
    int32_t width = 0;
    int32_t height = 0;
    PublicUtil::GetScreenSize(width, height);
    EXPECT_EQ(width, 1920 * 15);
    VESK_SetDesktop({100, 100, 0, 96});
    PublicUtil::GetScreenSize(width, height);
    EXPECT_EQ(width, 0);
    EXPECT_EQ(height, 1500);
}

TEST(PublicUtil, WritesJsonInOneLine) {
    Json::Value value;
    value["a"] = 1;
    EXPECT_EQ(PublicUtil::JsonToString(value), "{\"a\":1}");
}

TEST(ConstTables, KnowsTimeZones) {
    EXPECT_EQ(tables::TimeZoneOffset(1), -43200);
    EXPECT_EQ(tables::TimeZoneOffset(19), -12600);
    EXPECT_EQ(tables::TimeZoneOffset(25), 0);
    EXPECT_EQ(tables::TimeZoneOffset(49), 20700);
    EXPECT_EQ(tables::TimeZoneOffset(77), 43200);
    EXPECT_EQ(tables::TimeZoneOffset(78), std::nullopt);
    for (const auto& [zone, offset] :
         {std::pair{"Asia/Shanghai", 28800}, {"America/New_York", -18000}, {"UTC", 0}}) {
        setenv("TZ", zone, 1);
        tzset();
        EXPECT_EQ(tables::TimeZoneOffset(0), offset) << zone;
    }
}

TEST(ResultCodes, ConvertResultsOfTheLowerLibraries) {
    EXPECT_EQ(ErrorCodeConvert(0), 0u);
    EXPECT_EQ(ErrorCodeConvert(1), 900000001u);
    EXPECT_EQ(ErrorCodeConvert(899999999), 1799999999u);
    EXPECT_EQ(ErrorCodeConvert(900000000), 900000000u);
    EXPECT_EQ(ErrorCodeConvert(411000013), 411000013u);
    EXPECT_EQ(ErrorCodeConvert(411000020), 411000020u);
    EXPECT_EQ(OffsetErrorCode(10, SDKERR_ENGINE_LEAVE_BASE), 910000010u);
    EXPECT_EQ(DataConfErrorToSdkError(1405), 440001405u);
    EXPECT_EQ(DataConfErrorToSdkError(1410), 1410u);
    EXPECT_EQ(WakeupErrorToSdkError(-3), 411000002u);
    EXPECT_EQ(WakeupErrorToSdkError(-1), 411000001u);
    EXPECT_EQ(WakeupErrorToSdkError(5), 417010105u);
}

}  // namespace
