/*
 * Sets the transport mode in several ways and checks the packed number that comes back. Set does
 * both on the logic thread and splits the number into Modes. The settings stay between calls, so
 * each expectation builds on the ones before it and their order matters.
 */
#include <gmock/gmock.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"

namespace {

using Impl = ConfSDKInterfaceImpl;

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
        Impl::SetMediaTransMode(mode, setType);
        const uint32_t all = Impl::GetMediaTransMode();
        // Four bits each for the first three values, from the lowest up; the version takes what is
        // above bit 12.
        return Modes{all & 15, all >> 4 & 15, all >> 8 & 15, all >> 12};
    });
}

TEST(MediaTransMode, FollowsTheCompanyAndWhatWasDetected) {
    constexpr uint32_t kUdp = 1, kTcp = 2, kAuto = 3;
    Set("", Impl::kMediaTransEnterprise);
    Set("0", Impl::kMediaTransVersion);

    EXPECT_EQ(Set("tcp", Impl::kMediaTransDetected), (Modes{0, kTcp, kTcp, 0}));
    EXPECT_EQ(Set("auto", Impl::kMediaTransEnterprise), (Modes{kAuto, kTcp, kTcp, 0}));
    // Capital letters are not recognized, so this clears what was detected.
    EXPECT_EQ(Set("TCP", Impl::kMediaTransDetected), (Modes{kAuto, 0, 0, 0}));
    EXPECT_EQ(Set("tcp", Impl::kMediaTransEnterprise), (Modes{kTcp, kUdp, 0, 0}));  // nothing was set before
    // The version is cut to eight bits: 300 - 256 = 44.
    EXPECT_EQ(Set("300", Impl::kMediaTransVersion), (Modes{kTcp, kUdp, 0, 44}));
    // An unknown kind of setting changes nothing.
    EXPECT_EQ(Set("udp", 5), (Modes{kTcp, kUdp, 0, 44}));
    EXPECT_EQ(Set("auto", Impl::kMediaTransDetectSetting), (Modes{kTcp, kUdp, 0, 44}));  // the engine decides
}

}  // namespace
