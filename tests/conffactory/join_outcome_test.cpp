#include "conffactory/JoinOutcome.h"

#include <gmock/gmock.h>

namespace {

class Outcome : public testing::Test {
protected:
    bool isTimeoutRunning = false;
    JoinOutcome outcome{{[this] { isTimeoutRunning = true; }, [this] { isTimeoutRunning = false; }}};
};

TEST_F(Outcome, NothingIsOwedWithoutAJoin) {
    EXPECT_FALSE(outcome.IsOwed());
    EXPECT_FALSE(outcome.TakeSuccess());
    EXPECT_FALSE(outcome.TakeFailure());
}

TEST_F(Outcome, ASuccessIsReportedOnceAndThenTheEnd) {
    outcome.AwaitAnswer();
    EXPECT_TRUE(outcome.TakeSuccess());
    EXPECT_FALSE(isTimeoutRunning);
    EXPECT_FALSE(outcome.TakeSuccess());
    EXPECT_FALSE(outcome.IsOwed());
    EXPECT_TRUE(outcome.TakeFailure());
    EXPECT_FALSE(outcome.TakeFailure());
}

TEST_F(Outcome, AFailureIsReportedOnceAndNoSuccessAfterIt) {
    outcome.AwaitAnswer();
    EXPECT_TRUE(outcome.TakeFailure());
    EXPECT_FALSE(isTimeoutRunning);
    EXPECT_FALSE(outcome.TakeFailure());
    EXPECT_FALSE(outcome.TakeSuccess());
}

TEST_F(Outcome, TheTimeoutRunsOnlyWhileAnAnswerIsDue) {
    outcome.Begin();
    EXPECT_FALSE(isTimeoutRunning);
    outcome.AwaitAnswer();
    EXPECT_TRUE(isTimeoutRunning);
    outcome.AnswerCame();
    EXPECT_FALSE(isTimeoutRunning);
    EXPECT_TRUE(outcome.IsOwed());
    outcome.AwaitAnswer();
    EXPECT_TRUE(isTimeoutRunning);
    outcome.Reset();
    EXPECT_FALSE(isTimeoutRunning);
    EXPECT_FALSE(outcome.IsOwed());
}

}  // namespace
