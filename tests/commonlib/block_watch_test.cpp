/*
 * Checks two kinds of time keeping that report through the log: the watch for blocked tasks and
 * the measuring of operations with their steps. Time comes from the simulated clock, so Pass
 * decides exactly how long something took and then lets the work that has become due finish. Tasks
 * and operations are both found again by their number and name, which is why each end repeats
 * those of its start.
 */
#include <gmock/gmock.h>

#include "oko_commonlib/block_watch.h"
#include "oko_commonlib/measure.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/log_capture.h"

namespace {

using std::chrono::milliseconds;

class WatchTest : public testing::Test {
protected:
    WatchTest() { sim::Clock::TakeOver(); }

    static void Pass(milliseconds time) {
        sim::Clock::Advance(time);
        sim::Settle();
    }

    const sim::LogCapture log;
};

TEST_F(WatchTest, LogsABlockedTaskOnce) {
    // The first task is reported at exactly 100 ms, not at 99. The second is deleted after 300 ms,
    // short of its limit of 1000, and so never appears.
    AddBlockTask(1, "main", 100);
    AddBlockTask(2, "main", 1000);
    Pass(milliseconds(99));
    EXPECT_EQ(log.Lines().size(), 0u);
    Pass(milliseconds(1));
    EXPECT_EQ(log.Count("task blocked, kind: 1, name: main"), 1u);
    EXPECT_EQ(log.Lines()[0].level, LogStream::Error);

    // Adding a task that is already watched does not restart its time: 100 + 200 gives the 300 ms
    // below.
    AddBlockTask(1, "main", 100);  // the next tick comes while the thread is still blocked
    Pass(milliseconds(200));
    EXPECT_EQ(log.Lines().size(), 1u);
    DeleteBlockTask(1, "main");
    EXPECT_TRUE(log.Contains("kind: 1, name: main, took(ms): 300"));
    DeleteBlockTask(1, "main");
    DeleteBlockTask(2, "main");
    Pass(milliseconds(2000));
    EXPECT_EQ(log.Lines().size(), 2u);

    AddBlockTask(1, "main", 100);
    Pass(milliseconds(100));
    EXPECT_EQ(log.Count("task blocked"), 2u);
}

TEST_F(WatchTest, MeasuresOperationsAndTheirSteps) {
    StartTimeTaken(1, "Init");
    StartTimeTakenStep(1, "Init", "engine");
    Pass(milliseconds(5));
    FinishTimeTakenStep(1, "Init", "engine");
    // No step runs during these 10 ms, so they count only towards the total. The engine runs
    // twice, 5 + 20 = 25, and overlaps the devices; the total is the time that passed, 5 + 10 + 20
    // = 35, not the sum of the steps.
    Pass(milliseconds(10));
    StartTimeTakenStep(1, "Init", "devices");
    StartTimeTakenStep(1, "Init", "engine");
    Pass(milliseconds(20));
    FinishTimeTakenStep(1, "Init", "engine");
    FinishTimeTakenStep(1, "Init", "devices");
    EXPECT_EQ(log.Lines().size(), 0u);
    FinishTimeTaken(1, "Init");
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Lines()[0].operation, "Init");
    EXPECT_TRUE(log.Contains("engine: 25, devices: 20, total: 35"));

    // Ending what has already ended logs nothing.
    FinishTimeTaken(1, "Init");
    FinishTimeTakenStep(1, "Init", "engine");
    EXPECT_EQ(log.Lines().size(), 1u);

    StartTimeTakenStep(1, "Load", "library");  // the operation as a whole is not measured
    Pass(milliseconds(7));
    FinishTimeTakenStep(1, "Load", "library");
    EXPECT_TRUE(log.Contains("library: 7"));
}

}  // namespace
