/*
 * Tests the VESK timers together with the clock that drives them. After TakeOver time stands
 * still; Advance moves it and lets the timers that fall due run, and Release gives time back to
 * the system. The fixture notes each run with its time, so tests compare exact milliseconds
 * instead of waiting. TestTimer ties a timer to the function it runs. The last tests work without
 * the fixture, because they check the clock before, during and after it is taken over.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <functional>
#include <future>
#include <memory>
#include <set>
#include <thread>
#include <vector>

#include "oko_os_adapter/vesk.h"
#include "sim/clock.h"

namespace {

using std::chrono::hours;
using std::chrono::milliseconds;
using testing::ElementsAre;
using testing::Pair;

/// A timer that runs any function. If the function runs after the timer has been freed, or is still running
/// then, the sanitizers report that.
class TestTimer {
public:
    explicit TestTimer(std::function<void()> body, uint32_t mode = VESK_TIMER_ONE_SHOT)
        : m_body(std::make_unique<std::function<void()>>(std::move(body))),
          m_handle(VESK_CreateRelTimerM(&TestTimer::Proc, mode, "test")) {}
    // The timer is freed before the members are destroyed, so the function outlives it. The result
    // is ignored because a timer may already be gone, freed by its mode or by its own procedure.
    ~TestTimer() { VESK_FreeRelTimer(m_handle); }

    // The timer gets the address of the function on the heap, not of this object. Returns 0 on
    // success.
    int Start(uint32_t delay) { return VESK_StartRelTimer(m_handle, delay, m_body.get()); }
    VESK_TIMER Handle() const { return m_handle; }

private:
    static void Proc(void* body) { (*static_cast<std::function<void()>*>(body))(); }

    const std::unique_ptr<std::function<void()>> m_body;
    const VESK_TIMER m_handle;
};

/// The clock moves only when a test moves it.
class Timers : public testing::Test {
protected:
    Timers() {
        sim::Clock::TakeOver();
        // Read after TakeOver, so the start does not move before the test advances the clock.
        m_begin = VESK_GetSysRunTimeEx();
    }
    // The timers of a test are local to its body and already freed here, so none of them can run
    // once real time returns.
    ~Timers() override { sim::Clock::Release(); }

    /// Returns a function that notes `number` and the time at which it runs.
    auto Note(uint64_t number) {
        return [this, number] { m_runs.emplace_back(number, VESK_GetSysRunTimeEx() - m_begin); };
    }

    uint64_t m_begin;
    // Has no lock: tests read it after Advance, which must not return before the due procedures
    // have ended.
    std::vector<std::pair<uint64_t, uint64_t>> m_runs;  // number and time
};

TEST_F(Timers, RunInOrderAndSeeTheirOwnTime) {
    TestTimer third(Note(3));
    TestTimer first(Note(1));
    TestTimer second(Note(2));
    TestTimer late(Note(5));
    TestTimer made(Note(4));
    // Runs at 20 and starts `made` with a delay of 15, so that one runs at 35, still within the
    // same Advance. `late` is due at 101 and must not run.
    TestTimer maker([&] { made.Start(15); });
    third.Start(30);
    first.Start(10);
    second.Start(20);
    maker.Start(20);
    late.Start(101);
    sim::Clock::Advance(milliseconds(100));
    EXPECT_THAT(m_runs, ElementsAre(Pair(1, 10), Pair(2, 20), Pair(3, 30), Pair(4, 35)));
    // The clock ends at the full 100 although the last run was at 35.
    EXPECT_EQ(VESK_GetSysRunTimeEx() - m_begin, 100u);
}

TEST_F(Timers, RunAsOftenAsTheirModeSays) {
    struct {
        uint32_t mode;
        // Runs within the first 35 ms at a delay of 10: a repeating timer runs at 10, 20 and 30,
        // the others once.
        size_t runs;
        bool mayStartAgain;
    } const cases[] = {
        {VESK_TIMER_REPEAT, 3, true}, {VESK_TIMER_ONE_SHOT, 1, true}, {VESK_TIMER_SELF_FREE, 1, false}};
    for (const auto& [mode, runs, mayStartAgain] : cases) {
        SCOPED_TRACE(mode);
        m_runs.clear();
        TestTimer timer(Note(0), mode);
        EXPECT_EQ(timer.Start(10), 0);
        sim::Clock::Advance(milliseconds(35));
        EXPECT_EQ(m_runs.size(), runs);
        // A timer that frees itself has lost its handle after the run, so both this start and the
        // stop below must fail.
        EXPECT_EQ(timer.Start(10) == 0, mayStartAgain);
        sim::Clock::Advance(milliseconds(10));
        // The flag counts as 0 or 1: the new start at 35 adds one run at 45, if it was accepted.
        EXPECT_EQ(m_runs.size(), runs + mayStartAgain);
        EXPECT_EQ(VESK_StopRelTimer_Safe(timer.Handle()) == 0, mayStartAgain);
        sim::Clock::Advance(milliseconds(100));
        EXPECT_EQ(m_runs.size(), runs + mayStartAgain);
    }
}

TEST_F(Timers, WaitAnewWhenStartedASecondTime) {
    TestTimer timer(Note(0));
    timer.Start(10);
    sim::Clock::Advance(milliseconds(9));
    // The second start replaces the first: the timer runs once, at 9 + 10 = 19, and not at 10.
    timer.Start(10);
    sim::Clock::Advance(milliseconds(100));
    EXPECT_THAT(m_runs, ElementsAre(Pair(0, 19)));
}

TEST_F(Timers, MayBeStoppedFreedAndRestartedByTheirOwnProcedure) {
    std::unique_ptr<TestTimer> timer;
    const auto run = [&](uint32_t mode, std::function<void()> body) {
        int runs = 0;
        timer = std::make_unique<TestTimer>([&runs, &body] { ++runs, body(); }, mode);
        timer->Start(10);
        sim::Clock::Advance(milliseconds(100));
        // The procedure refers to `runs` and `body`, so the timer must be freed before this
        // function returns.
        timer.reset();
        return runs;
    };
    // Left alone, the repeating timer would run ten times in the 100 ms.
    EXPECT_EQ(run(VESK_TIMER_REPEAT, [&] { VESK_StopRelTimer_Safe(timer->Handle()); }), 1);
    EXPECT_EQ(run(VESK_TIMER_REPEAT, [&] { VESK_FreeRelTimer(timer->Handle()); }), 1);
    // Each run starts the timer again, giving runs at 10, 30, 50, 70 and 90; the next would be at
    // 110.
    EXPECT_EQ(run(VESK_TIMER_ONE_SHOT, [&] { timer->Start(20); }), 5);
}

TEST_F(Timers, RefuseInvalidHandles) {
    const VESK_TIMER freed = VESK_CreateRelTimer([](void*) {}, VESK_TIMER_REPEAT);
    EXPECT_EQ(VESK_FreeRelTimer(freed), 0);
    // No timer is created after the free, so the old handle cannot have become valid again.
    for (const VESK_TIMER none : {VESK_TIMER{0}, freed, ~VESK_TIMER{0}}) {
        EXPECT_NE(VESK_StartRelTimer(none, 1, nullptr), 0);
        EXPECT_NE(VESK_StopRelTimer_Safe(none), 0);
        EXPECT_NE(VESK_FreeRelTimer(none), 0);
    }
    // Without a procedure, or with an unknown mode, the result is 0, a handle that the other
    // functions refuse.
    EXPECT_EQ(VESK_CreateRelTimer(nullptr, VESK_TIMER_REPEAT), 0u);
    EXPECT_EQ(VESK_CreateRelTimer([](void*) {}, 3), 0u);
}

TEST_F(Timers, StoppingWaitsForARunningProcedureAndUndoesItsRestart) {
    std::promise<void> hasBegun;
    int runs = 0;
    // The procedure needs the timer that is still being constructed, so it gets it through this
    // pointer, which must be set before the start.
    TestTimer* self = nullptr;
    TestTimer timer([&] {
        hasBegun.set_value();
        // Starts the timer again until another thread waits in the stop. From then on, starting it fails.
        while (self->Start(0) == 0) std::this_thread::yield();
        ++runs;
    });
    self = &timer;
    // A delay of 0 is due at once even though the clock stands still, so the procedure begins on
    // another thread without Advance.
    timer.Start(0);
    hasBegun.get_future().wait();
    EXPECT_EQ(VESK_StopRelTimer_Safe(timer.Handle()), 0);
    // Reading the plain counter is possible because the stop returns only after the procedure has
    // ended.
    EXPECT_EQ(runs, 1);
    // The procedure had started its timer again. If the stop did not undo that, a second run would
    // follow here.
    sim::Clock::Advance(milliseconds(100));
    EXPECT_EQ(runs, 1);
}

TEST_F(Timers, AThousandRunInOrder) {
    constexpr uint32_t kTimers = 1000;
    std::vector<std::unique_ptr<TestTimer>> timers;
    std::set<VESK_TIMER> handles;
    for (uint32_t i = 0; i < kTimers; ++i) {
        // 7919 and 1000 have no common factor, so the remainders do not repeat: 0, 919, 838 and so
        // on. The largest product is below 8 million and fits in 32 bits.
        const uint32_t delay = i * 7919 % kTimers;  // each delay once, in mixed order
        timers.push_back(std::make_unique<TestTimer>(Note(delay)));
        timers.back()->Start(delay);
        handles.insert(timers.back()->Handle());
    }
    sim::Clock::Advance(milliseconds(kTimers));
    EXPECT_EQ(handles.size(), kTimers);
    ASSERT_EQ(m_runs.size(), kTimers);
    for (uint32_t i = 0; i < kTimers; ++i) EXPECT_THAT(m_runs[i], Pair(i, i));
}

TEST_F(Timers, CanBeUsedFromManyThreadsWhileTheClockMoves) {
    // Counts the threads still at work; the main thread moves the clock until it reaches 0.
    std::atomic<int> busy{4};
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t) {
        threads.emplace_back([&busy] {
            for (uint32_t i = 0; i < 500; ++i) {
                // Declared before the timer and so destroyed after it, as the procedure may run
                // until the timer is freed.
                int runs = 0;
                TestTimer timer([&runs] { ++runs; }, i % 3);
                timer.Start(i % 4);
                if (i % 5 == 0) std::this_thread::yield();
                // Odd rounds stop the timer first. Even rounds leave it to the destructor, which
                // may meet a timer that is waiting, running or finished.
                if (i % 2) VESK_StopRelTimer_Safe(timer.Handle());
            }
            --busy;
        });
    }
    while (busy) sim::Clock::Advance(milliseconds(1));
    for (auto& thread : threads) thread.join();
}

TEST(Clock, RunsByItselfUntilItIsTakenOver) {
    const uint64_t begin = VESK_GetSysRunTimeEx();
    std::promise<uint64_t> end;
    TestTimer timer([&] { end.set_value(VESK_GetSysRunTimeEx()); });
    timer.Start(5);
    // Waits in real time until the timer has run. It may be late but not early, so only a lower
    // bound is checked.
    EXPECT_GE(end.get_future().get(), begin + 5);
    VESK_SleepMs(1);
    EXPECT_GE(VESK_GetSysRunTimeEx(), begin + 6);
}

TEST(Clock, MovesAllTimesTogetherAndNeverBack) {
    // Takes the run time, the date and the time of day one after the other. They agree exactly
    // only while the clock stands still.
    struct Times {
        uint64_t run = VESK_GetSysRunTimeEx();
        uint64_t date = VESK_GetSystemTime();
        VESK_TIMEVAL day{};
        Times() { VESK_GetTimeOfDay(&day); }
    };
    const Times before;
    sim::Clock::Advance(hours(1));  // has no effect before TakeOver
    EXPECT_LT(VESK_GetSysRunTimeEx(), before.run + 3600'000);

    sim::Clock::TakeOver();
    const Times begin;
    EXPECT_GE(begin.run, before.run);
    EXPECT_GE(begin.date, before.date);
    sim::Clock::Advance(hours(1));
    const Times end;
    // One hour is 3,600,000 ms in the first two times and 3600 seconds in the third.
    EXPECT_EQ(end.run, begin.run + 3600'000);
    EXPECT_EQ(end.date, begin.date + 3600'000);
    EXPECT_EQ(end.day.sec, begin.day.sec + 3600);
    EXPECT_EQ(end.day.usec, begin.day.usec);
    EXPECT_EQ(end.date, static_cast<uint64_t>(end.day.sec * 1000 + end.day.usec / 1000));

    sim::Clock::Release();
    const Times after;
    // Release must keep the hour that was added, or time would jump back.
    EXPECT_GE(after.run, end.run);
    EXPECT_GE(after.date, end.date);
    while (VESK_GetSysRunTimeEx() == after.run) std::this_thread::yield();
}

TEST(Clock, WakesSleepingThreads) {
    std::atomic<bool> isAwake{false};
    std::thread sleeper([&] {
        VESK_SleepMs(3600'000);
        isAwake = true;
    });
    // The sleeper may fall asleep before or after this, and one Advance could come too early for
    // it, so the clock is moved on until it wakes.
    sim::Clock::TakeOver();
    while (!isAwake) sim::Clock::Advance(hours(1));
    sleeper.join();
    sim::Clock::Release();
}

}  // namespace
