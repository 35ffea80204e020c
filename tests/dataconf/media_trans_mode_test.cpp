/*
 * Checks how the media transport mode is combined from the enterprise setting, the detect setting,
 * the detected mode and a version, which MediaTransMode packs into one number.
 */
#include <gmock/gmock.h>

#include "dataconf/MediaTransMode.h"
#include "msgcenter/MsgMainThreadMgr.h"

namespace {

struct Modes {
    uint32_t enterprise;
    uint32_t detectSetting;
    uint32_t detected;
    uint32_t version;

    bool operator==(const Modes&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Modes& modes) {
        return out << modes.enterprise << ' ' << modes.detectSetting << ' ' << modes.detected << ' '
                   << modes.version;
    }
};

Modes Set(const char* mode, uint32_t setType) {
    return RunOnLogic("test", [&] {
        MediaTransMode::Set(mode, setType);
        const uint32_t all = MediaTransMode::Get();
        // The first three parts take four bits each, and the version the bits above: {2, 1, 0, 44}
        // is 2 + (1 << 4) + (44 << 12) = 180242.
        return Modes{all & 15, all >> 4 & 15, all >> 8 & 15, all >> 12};
    });
}

TEST(MediaTransMode, FollowsTheEnterpriseSettingAndTheDetection) {
    constexpr uint32_t kUdp = 1, kTcp = 2, kAuto = 3;
    // The modes are static and outlive a test, so a known state is set first.
    Set("", MediaTransMode::kEnterprise);
    Set("0", MediaTransMode::kVersion);

    EXPECT_EQ(Set("tcp", MediaTransMode::kDetected), (Modes{0, kTcp, kTcp, 0}));
    EXPECT_EQ(Set("auto", MediaTransMode::kEnterprise), (Modes{kAuto, kTcp, kTcp, 0}));
    // Upper case is not recognised, which clears the detected mode and the detect setting.
    EXPECT_EQ(Set("TCP", MediaTransMode::kDetected), (Modes{kAuto, 0, 0, 0}));
    EXPECT_EQ(Set("tcp", MediaTransMode::kEnterprise),
              (Modes{kTcp, kUdp, 0, 0}));  // the detect setting was empty, and becomes UDP
    // Only the low eight bits are kept: 300 - 256 = 44.
    EXPECT_EQ(Set("300", MediaTransMode::kVersion), (Modes{kTcp, kUdp, 0, 44}));
    // 5 is no known type, so nothing changes.
    EXPECT_EQ(Set("udp", 5), (Modes{kTcp, kUdp, 0, 44}));
    EXPECT_EQ(Set("auto", MediaTransMode::kDetectSetting),
              (Modes{kTcp, kUdp, 0, 44}));  // the library asks the engine for this setting
}

}  // namespace
