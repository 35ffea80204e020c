/*
 * Checks the waiting that simulated tests depend on. sim::Settle must not return while work still
 * passes between the logic thread, event threads and timers, yet it must not make timers run
 * before they are due. An EventThread must finish its whole queue before its destructor returns.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <vector>

#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"
#include "sim/clock.h"

namespace {

TEST(Settle, WaitsForWorkThatMovesBetweenThreads) {
    sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
    sim::EventThread control("control");
    sim::EventThread engine("engine");
    std::function<void()> hop;
    const VESK_TIMER timer = VESK_CreateRelTimer(
        [](void* body) { PostToLogic("timer", *static_cast<std::function<void()>*>(body)); },
        VESK_TIMER_ONE_SHOT);

    constexpr int kHops = 200;
    int hops = 0;
    hop = [&] {
        // Steps 1 to 199 pass the work on and step 200 gives 0, which ends the round. Every route
        // comes back through PostToLogic, so the plain counter changes only on the logic thread.
        const int step = ++hops % kHops;
        if (step == 0) return;
        // In the second half of the steps, the work stays on the logic thread.
        switch (step > kHops / 2 ? 0 : step % 3) {
            case 0:
                return PostToLogic("again", hop);
            case 1:
                return control.Post([&] { engine.Post([&] { PostToLogic("event", hop); }); });
            case 2:
                VESK_StartRelTimer(timer, 0, &hop);
        }
    };
    for (int round = 1; round <= 20; ++round) {
        PostToLogic("begin", hop);
        sim::Settle();
        // If Settle returned too early, the count would be short, for example below 600 after
        // round 3.
        EXPECT_EQ(hops, round * kHops);
    }
    VESK_FreeRelTimer(timer);
}

TEST(Settle, DoesNotRunTimersThatAreNotDue) {
    // From here time stands still, so the delay of 1 ms cannot pass.
    sim::Clock::TakeOver();
    const VESK_TIMER timer =
        VESK_CreateRelTimer([](void* runs) { ++*static_cast<int*>(runs); }, VESK_TIMER_REPEAT);
    int runs = 0;
    VESK_StartRelTimer(timer, 1, &runs);
    sim::Settle();
    EXPECT_EQ(runs, 0);
    // The clock runs again, so the timer may fire until it is freed; `runs` must live until then.
    sim::Clock::Release();
    VESK_FreeRelTimer(timer);
}

TEST(EventThread, RunsAllEventsInOrderBeforeItEnds) {
    constexpr int kEvents = 1000;
    std::vector<int> seen;
    auto held = std::make_shared<int>();
    {
        sim::EventThread thread("events");
        for (int i = 0; i < kEvents; ++i) thread.Post([&seen, i, held] { seen.push_back(i); });
        // This event posts another one, perhaps when the destructor is already waiting. It must
        // still run, as the last of 1001.
        thread.Post([&] { thread.Post([&] { seen.push_back(kEvents); }); });
    }
    // Each event held a copy of the pointer, so a count of 1 proves that the events were destroyed
    // as well as run.
    EXPECT_EQ(held.use_count(), 1);
    ASSERT_EQ(seen.size(), kEvents + 1u);
    for (int i = 0; i <= kEvents; ++i) EXPECT_EQ(seen[i], i);
}

}  // namespace
