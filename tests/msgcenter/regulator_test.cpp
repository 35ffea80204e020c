/*
 * Checks how changes that come in quick succession are merged into few reports. Notify runs on the
 * logic thread with a pause in milliseconds: the first change is reported at once, and those that
 * follow within the pause share one later report. Time is simulated, so ToldAfter moves the clock,
 * lets the threads settle and then counts the reports. The regulator and the counters are static,
 * so their state carries over between tests in one process.
 */
#include "told/ConfNotifyRegulator.h"

#include <gtest/gtest.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "sim/activity.h"
#include "sim/clock.h"

namespace {

using namespace std::chrono_literals;

class Regulator : public testing::Test {
protected:
    Regulator() {
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
        sim::Clock::TakeOver();
    }
    void Change(uint32_t pause) {
        RunOnLogic("change", [&] { regulator.Notify(pause); });
    }
    // Resets the counter while reading it, so each result covers just the reports since the
    // previous call.
    int ToldAfter(std::chrono::milliseconds time) {
        sim::Clock::Advance(time);
        sim::Settle();
        return std::exchange(s_told, 0);
    }

    static inline int s_told = 0;
    static inline std::chrono::milliseconds s_timeInApplication{0};
    static inline bool s_isChanged = true;
    /// Lives as long as the process, as all regulators do.
    static ConfNotifyRegulator& Make() {
        static auto& regulator = *new ConfNotifyRegulator("test", [] {
            s_told += s_isChanged;
            AfterTask("the application", [] { sim::Clock::Advance(s_timeInApplication); });
            return s_isChanged;
        });
        return regulator;
    }
    ConfNotifyRegulator& regulator = Make();
};

// The clock moves 1 ms in every second round, so 50 ms have passed after 100 changes. The first
// report is out by then, and the second follows when the pause of 100 ms ends, 50 ms later.
TEST_F(Regulator, BurstOfChangesCausesTwoReports) {
    for (int i = 0; i < 100; ++i) {
        Change(100);
        if (i % 2) sim::Clock::Advance(1ms);
    }
    EXPECT_EQ(ToldAfter(0ms), 1);
    EXPECT_EQ(ToldAfter(50ms), 1);
    EXPECT_EQ(ToldAfter(1s), 0);
    Change(100);
    EXPECT_EQ(ToldAfter(0ms), 1);
    Change(100);
    Change(0);
    EXPECT_EQ(ToldAfter(0ms), 1) << "the list is small now";
    EXPECT_EQ(ToldAfter(1s), 0);
}

/// An application may need longer for a list than the pause lasts. Other calls must get their turn.
TEST_F(Regulator, PausesAfterASlowApplicationHasReturned) {
    s_timeInApplication = 500ms;
    Change(200);
    Change(200);
    // The callback moves the clock by 500 ms, yet the second report comes 200 ms after its return:
    // not at 199 ms, but 1 ms later.
    EXPECT_EQ(ToldAfter(199ms), 1);
    EXPECT_EQ(ToldAfter(1ms), 1);
}

// A callback that returns false starts no pause, so the next change is reported at once. The last
// change falls into a pause, and Stop() discards its report.
TEST_F(Regulator, DoesNotPauseIfThereWasNothingToReport) {
    s_isChanged = false;
    Change(200);
    s_isChanged = true;
    Change(200);
    EXPECT_EQ(ToldAfter(0ms), 1);
    Change(200);
    RunOnLogic("end", [&] { regulator.Stop(); });
    EXPECT_EQ(ToldAfter(1s), 0);
}

}  // namespace
