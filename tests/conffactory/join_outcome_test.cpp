/*
 * Drives a JoinOutcome by hand and checks that a join gives up its result only once. The fixture
 * owns the join pointer that the outcome works on, so a test can see through it when a join is
 * created or destroyed. The steps of a test run together in one RunOnLogic call.
 */
#include "conffactory/JoinOutcome.h"

#include <gmock/gmock.h>

#include "conffactory/Join.h"
#include "msgcenter/MsgMainThreadMgr.h"

namespace {

class Outcome : public testing::Test {
protected:
    template <class F>
    static void Do(F f) {
        RunOnLogic("test", f);
    }
    // A missing join counts as a stopped limit, so this can be asked at any stage.
    bool IsTimeoutRunning() const { return join && join->answerLimit.IsRunning(); }

    // Must stay above outcome, which is built from it: members are initialised in order of
    // declaration.
    std::unique_ptr<Join> join;
    JoinOutcome outcome{join};
};

TEST_F(Outcome, IsNotOwedWithoutAJoin) {
    Do([&] {
        EXPECT_FALSE(outcome.IsOutcomeDue());
        EXPECT_FALSE(outcome.TakeSuccess());
        EXPECT_FALSE(outcome.TakeFailure());
    });
}

TEST_F(Outcome, SuccessIsReportedOnceAndThenTheEnd) {
    Do([&] {
        outcome.AwaitAnswer();
        EXPECT_TRUE(outcome.TakeSuccess());
        EXPECT_FALSE(join);
        EXPECT_FALSE(outcome.TakeSuccess());
        EXPECT_FALSE(outcome.IsOutcomeDue());
        // The join is gone, but one failure can still be taken after a success: it stands for the
        // end of what was joined.
        EXPECT_TRUE(outcome.TakeFailure());
        EXPECT_FALSE(outcome.TakeFailure());
    });
}

TEST_F(Outcome, FailureIsReportedOnceAndNoSuccessAfterIt) {
    Do([&] {
        outcome.AwaitAnswer();
        EXPECT_TRUE(outcome.TakeFailure());
        EXPECT_FALSE(join);
        EXPECT_FALSE(outcome.TakeFailure());
        EXPECT_FALSE(outcome.TakeSuccess());
    });
}

TEST_F(Outcome, TimeoutRunsOnlyWhileAnAnswerIsAwaited) {
    Do([&] {
        outcome.Begin();
        EXPECT_FALSE(IsTimeoutRunning());
        outcome.AwaitAnswer();
        EXPECT_TRUE(IsTimeoutRunning());
        outcome.AnswerCame();
        EXPECT_FALSE(IsTimeoutRunning());
        EXPECT_TRUE(outcome.IsOutcomeDue());
        // A join can ask more than one question, so the limit must start afresh after an answer.
        outcome.AwaitAnswer();
        EXPECT_TRUE(IsTimeoutRunning());
        outcome.Reset();
        EXPECT_FALSE(join);
        EXPECT_FALSE(outcome.IsOutcomeDue());
    });
}

/// A creation has a result of its own. The outcome of a join is due only when the conference exists and is
/// being joined.
TEST_F(Outcome, IsNotOwedBeforeTheNewConferenceIsJoined) {
    Do([&] {
        outcome.Begin();
        join->AwaitLoginToCreate({});
        EXPECT_FALSE(outcome.IsOutcomeDue());
        EXPECT_FALSE(outcome.TakeFailure());
        join->GoOn();
        EXPECT_TRUE(outcome.IsOutcomeDue());
        outcome.Reset();
    });
}

}  // namespace
