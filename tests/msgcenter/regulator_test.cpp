#include "told/ConfNotifyRegulator.h"

#include <gtest/gtest.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"
#include "sim/clock.h"

namespace {

using namespace std::chrono_literals;

TEST(ConfNotifyRegulator, BurstOfChangesCausesTwoReports) {
    sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
    sim::Clock::TakeOver();
    auto regulator = RunOnLogic("make", [] { return std::make_unique<ConfNotifyRegulator>(); });
    const auto change = [&](uint64_t interval) {
        return RunOnLogic("change", [&] {
            const bool isKept = regulator->IsNeedRegulate(0, interval);
            if (!isKept) regulator->SetLastNotifyTime(0, VESK_GetSysRunTimeEx());
            return !isKept;
        });
    };
    const auto isScheduled = [&] { return RunOnLogic("ask", [&] { return regulator->GetTaskFlag(0); }); };

    int told = 0;
    for (int i = 0; i < 100; ++i) {
        told += change(100);
        if (i % 2) sim::Clock::Advance(1ms);
    }
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(isScheduled());
    sim::Clock::Advance(50ms);
    sim::Settle();
    EXPECT_FALSE(isScheduled());
    EXPECT_TRUE(change(100));
    EXPECT_TRUE(change(0));
    RunOnLogic("drop", [&] { regulator.reset(); });
}

}  // namespace
