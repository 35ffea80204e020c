/*
 * Tests the rules for running work on the logic thread. RunOnLogic waits for its result and runs
 * at once if the caller is already on that thread, PostToLogic queues a task without waiting, and
 * AfterTask puts work at the end of the current task, before its caller goes on. A task that
 * throws becomes an error result, and calls made during or after Stop return instead of hanging.
 */
#include <gmock/gmock.h>

#include <thread>
#include <vector>

#include "msgcenter/MsgMainThreadMgr.h"
#include "sim/clock.h"
#include "sim/log_capture.h"

namespace {

using testing::ElementsAre;

TEST(LogicThread, RunsCallsFromItselfAtOnceAndPostsLater) {
    std::vector<int> order;
    RunOnLogic("outer", [&] {
        // Asked for first but run last: the posted task waits for the whole outer task, including
        // the work deferred by AfterTask.
        PostToLogic("posted", [&] { order.push_back(3); });
        AfterTask("after", [&] { order.push_back(2); });
        order.push_back(RunOnLogic("inner", [] { return 1; }));
    });
    // The posted task may still be waiting when the outer call returns. This empty call is queued
    // behind it.
    RunOnLogic("flush", [] {});
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
}

TEST(LogicThread, DeferredWorkIsDoneBeforeTheCallerReturns) {
    std::vector<int> order;
    RunOnLogic("task", [&] {
        AfterTask("first", [&] {
            order.push_back(1);
            // Deferred from inside deferred work, so it joins the end of the same queue, behind
            // "second". No flush is needed below, because the caller waits for this work too.
            AfterTask("third", [&] { order.push_back(3); });
        });
        AfterTask("second", [&] { order.push_back(2); });
    });
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
}

TEST(LogicThread, KeepsTheOrderOfEachCaller) {
    constexpr int kThreads = 8;
    constexpr int kCalls = 1000;
    // Sized before the threads start. The inner lists are changed on the logic thread alone and
    // read after the flush, so they need no lock.
    std::vector<std::vector<int>> seen(kThreads);
    std::vector<std::thread> threads;
    for (int t = 0; t < kThreads; ++t) {
        threads.emplace_back([&seen, t] {
            for (int i = 0; i < kCalls; ++i) {
                // Mixes both kinds of call, because the order of one caller must hold across them.
                // A posted task copies `i`, since the loop goes on before it runs. The waiting
                // call can refer to it.
                if (i % 2) {
                    PostToLogic("post", [&seen, t, i] { seen[t].push_back(i); });
                } else {
                    RunOnLogic("push", [&] { seen[t].push_back(i); });
                }
            }
        });
    }
    for (auto& thread : threads) thread.join();
    RunOnLogic("flush", [] {});
    for (const auto& calls : seen) {
        // With 1000 entries and each number added once, being sorted means that they are exactly 0
        // to 999.
        ASSERT_EQ(calls.size(), kCalls);
        EXPECT_TRUE(std::ranges::is_sorted(calls));
    }
}

TEST(LogicThread, SurvivesAThrowingTask) {
    sim::LogCapture log;
    EXPECT_EQ(RunOnLogic("thrower", []() -> int { throw std::runtime_error("boom"); }), SDKERR_FAILED);
    // The last argument replaces SDKERR_FAILED as the result of a task that throws. An int is
    // thrown here, so catching std::exception alone would not be enough.
    EXPECT_EQ(RunOnLogic(
                  "getter", []() -> int { throw 1; }, -1),
              -1);
    // The inner call runs directly on the logic thread, and there too the exception has to become
    // a result.
    EXPECT_EQ(RunOnLogic("inline", [] { return RunOnLogic("thrower", []() -> int { throw 1; }); }),
              SDKERR_FAILED);
    EXPECT_EQ(RunOnLogic("next", [] { return 5; }), 5);
    EXPECT_TRUE(log.Contains("func:thrower failed: boom"));
}

TEST(LogicThread, CallsDuringShutdownReturn) {
    std::atomic<bool> mayStop{false};
    std::vector<std::thread> threads;
    for (int t = 0; t < 8; ++t) {
        threads.emplace_back([&] {
            int result = 0;
            for (int i = 0; result == 0; ++i) {
                // Allows the stop once a thread has made 100 rounds, so that Stop meets threads
                // that are busy calling.
                if (i == 100) mayStop = true;
                // This task owns memory and can be moved but not copied, so the queue must not
                // need a copy.
                PostToLogic("post", [owned = std::make_unique<int>(i)] {});
                result = RunOnLogic("push", [] { return 0; });
            }
            // The loop ends at the first result that is not 0. If a call did not return after the
            // stop, the join below would wait forever.
            EXPECT_EQ(result, SDKERR_FAILED);
        });
    }
    while (!mayStop) std::this_thread::yield();
    RunOnLogic("uninit", [] { MsgMainThreadMgr::GetInstance().Stop(); });
    for (auto& thread : threads) thread.join();
    MsgMainThreadMgr::GetInstance().WaitForEnd();
    EXPECT_EQ(RunOnLogic("late", [] { return 0; }), SDKERR_FAILED);
}

TEST(LogicThread, LogsATaskThatTakesTooLong) {
    sim::LogCapture log;
    sim::Clock::TakeOver();
    const auto run = [](const char* name, int milliseconds) {
        // Moves the clock inside the task, so the task seems to take that long without any real
        // waiting.
        RunOnLogic(name, [&] { sim::Clock::Advance(std::chrono::milliseconds(milliseconds)); });
    };
    // The limit is exact: 3000 milliseconds are still accepted, and 3001 are logged.
    run("quick", 3000);
    run("slow", 3001);
    EXPECT_FALSE(log.Contains("func:quick"));
    EXPECT_TRUE(log.Contains("func:slow, begin time: "));
    EXPECT_TRUE(log.Contains(", use time: 3001"));
}

TEST(LogicThread, RetiredObjectLivesAsLongAsTheTask) {
    struct Noted {
        bool& isGone;
        ~Noted() { isGone = true; }
    };
    bool isGone = false;
    // Starts as true, so that the check below also fails if the task has not run.
    bool wasGoneInside = true;
    RunOnLogic("task", [&] {
        Retire(std::make_unique<Noted>(isGone));
        wasGoneInside = isGone;
    });
    EXPECT_FALSE(wasGoneInside);
    EXPECT_TRUE(isGone);
}

}  // namespace
