// What the application hears when it joins and leaves a conference.

#include <gmock/gmock.h>

#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/capi/join_notify_records.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

constexpr int kBreakoutConfCloses = 111500307;

// Holds a record of a joined conference and the matching end information. The tests act on the
// logic thread and compare the reports that the application hears afterwards.
class JoinReports : public testing::Test {
protected:
    /// Runs `f` while the application still has to be told an outcome.
    template <class F>
    static void Do(F f) {
        RunOnLogic("test", [&] {
            // Comes before each action, so an outcome is expected anew each time, and one test can
            // report several successes or failures.
            JoinOutcome::GetInstance().Begin();
            f();
        });
    }
    template <class F>
    std::vector<std::string> HeardAfter(F f) {
        Do(f);
        // Read after the task has ended, since the reports are delivered behind it and not while
        // `f` runs.
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard,
                      [](const std::string& text) { return text.starts_with("OnConfEventInfoNotify"); });
        return heard;
    }

    JoinReports() {
        strcpy(record.confStatus.confId, "987654321");
        record.joinStatus = JOIN_STATUS_IN_CONF;
        strcpy(end.confId, "987654321");
    }

    Application application;
    ConfInfoRecord record;
    tagQvoConfEndInfo end{};
};

TEST_F(JoinReports, CoverAConferenceFromJoinToEnd) {
    // The new join status is told before the success itself, so the application already knows it
    // when the success arrives.
    EXPECT_THAT(HeardAfter([&] { JoinOutcome::GetInstance().Succeed(record); }),
                ElementsAre("OnJoinStatusChanged 0", "OnJoinConfSuccess {}"));
    EXPECT_STREQ(application.Last<tagJoinConfResultInfo>().meetingInfo.confId, "987654321");
    EXPECT_THAT(HeardAfter([&] { CallbackToQvosdkHelper::OnConfConnectNotify(record); }),
                ElementsAre("OnConfConnectedNotify {}"));

    // With this end type the application must be told another result than 414100081. What else the
    // report says is not compared.
    end.endType = 2;
    EXPECT_THAT(
        HeardAfter([&] { CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_CONF_ENDED, "bye", &end); }),
        ElementsAre(AllOf(StartsWith("OnConfEndedNotify "), Not(StartsWith("OnConfEndedNotify 414100081")))));
}

TEST_F(JoinReports, FailureAfterASuccessIsReportedAsEnd) {
    const auto fail = [&](int result) {
        return HeardAfter([&] { JoinOutcome::GetInstance().Fail(result, "why"); });
    };
    // No success came before, so this is a failed join. After the success below the same failure
    // is told as the end of the conference.
    EXPECT_THAT(fail(SDKERR_FAILED), ElementsAre(StartsWith("OnJoinConfFailed")));
    Do([&] { JoinOutcome::GetInstance().Succeed(record); });
    // Uses up the reports of the success, so that the next comparison sees those of the failure
    // alone.
    application.Heard();
    EXPECT_THAT(fail(SDKERR_FAILED), ElementsAre(StartsWith("OnConfEndedNotify")));
    // The end used up the earlier success, so a further failure is one of joining again.
    EXPECT_THAT(fail(SDKERR_FAILED), ElementsAre(StartsWith("OnJoinConfFailed")));
    Do([&] { JoinOutcome::GetInstance().Succeed(record); });
    application.Heard();
    // This result has a method of its own, even after a success, where other results are told as
    // an end.
    EXPECT_THAT(fail(kBreakoutConfCloses), ElementsAre(StartsWith("OnJoinBreakoutConfFailedNotify")));
}

TEST_F(JoinReports, RejoinHidesFailureAndLeave) {
    Do([&] {
        JoinOutcome::GetInstance().Succeed(record);
        // The flag belongs to a single shared object, so it has to be set back below. Otherwise
        // later tests would miss their failures and leave results too.
        ConfReconnector::GetInst().m_isRejoinConf = true;
    });
    application.Heard();
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::OnLeaveConfResult(0); }), IsEmpty());
    // Other reports are allowed here. What must stay hidden is the failed join.
    EXPECT_THAT(HeardAfter([] { JoinOutcome::GetInstance().Fail(SDKERR_FAILED); }),
                Not(Contains(StartsWith("OnJoinConfFailed"))));
    Do([] { ConfReconnector::GetInst().m_isRejoinConf = false; });
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::OnLeaveConfResult(0); }),
                ElementsAre(StartsWith("OnLeaveConfResult 0")));
}

TEST_F(JoinReports, OneKeyJoinReportsToThePrivateObjectFirst) {
    // Selects the path on which the private object is asked first and the public one takes its
    // place if it is missing.
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::OneKey;
    const auto heard = [&] {
        auto texts = HeardAfter([&] { JoinOutcome::GetInstance().Succeed(record); });
        // Both objects note the same text, so the count shows how many of them were told. It must
        // be 1 while at least one is set, not 2, and 0 once both are ignored.
        return std::ranges::count(texts, "OnJoinConfSuccess {}");
    };
    EXPECT_EQ(heard(), 1);
    application.Ignore<IQvoPrivateConfMgrResultCallback>();
    EXPECT_EQ(heard(), 1);
    application.Ignore<IQvoConfMgrResultCallback>();
    EXPECT_EQ(heard(), 0);
}

TEST_F(JoinReports, OnlyAHostGetsTheHostsPasswordAndAddress) {
    strcpy(record.confStatus.chairmanPwd, "secret");
    strcpy(record.confStatus.chairJoinUri, "https://chairman");
    // The record contains the password and the address in each call. What differs is the role, so
    // the role alone decides whether they are passed on.
    const auto report = [&](int32_t role) {
        record.m_selfInfo.role = role;
        record.m_selfInfo.userId = 5;
        Do([&] {
            CallbackToQvosdkHelper::OnSelfStateInfoChanged(record);
            CallbackToQvosdkHelper::ReportMeetingInfo(record);
        });
        application.Heard();
        // Joins both fields, so an empty result proves that neither was told.
        return std::string(application.Last<tagMeetingInfo>().chairmanPwd) +
               application.Last<tagMeetingInfo>().chairJoinUri;
    };
    EXPECT_EQ(report(CONF_ROLE_ATTENDEE), "");
    EXPECT_EQ(report(CONF_ROLE_CHAIRMAN), "secrethttps://chairman");
    // Goes back to the first role, to show that the host's details do not stay behind when the
    // user is no longer host.
    EXPECT_EQ(report(CONF_ROLE_ATTENDEE), "");
}

// ---- The user's own conferences, and calls ----

TEST_F(JoinReports, BookingIsAnsweredThroughTheMatchingReport) {
    // The two bookings differ in `isCtd` alone, which picks the method that brings the answer.
    const auto book = [&](bool isCtd) {
        return HeardAfter([=] { CallbackToQvosdkHelper::OnBookConfResult(0, "", nullptr, isCtd); });
    };
    EXPECT_THAT(book(false), ElementsAre("OnBookConfResult 0  null"));
    EXPECT_THAT(book(true), ElementsAre("OnBookCtdConfResult 0  null"));
}

TEST_F(JoinReports, OnlyASuccessSetsTheJoinStatus) {
    // The status is read on the logic thread, in a task after the one that reported the result.
    const auto status = [] { return RunOnLogic("test", &CallbackToQvosdkHelper::GetJoinStatus); };
    const auto create = [&](int result) {
        HeardAfter([=] { CallbackToQvosdkHelper::OnCreateConfResult(result, "", nullptr); });
        return status();
    };
    EXPECT_EQ(create(0), JOIN_STATUS_IN_CONF);
    // The status was JOIN_STATUS_IN_CONF from the line before, so a failure must also set it back
    // and not just leave it alone.
    EXPECT_EQ(create(5), JOIN_STATUS_NONE);
    const auto accept = [&](int result) {
        HeardAfter([=] { CallbackToQvosdkHelper::OnAcceptConfResult(result, "", 1); });
        return status();
    };
    // Starts with the failure, while the status is none, so that the success after it is seen to
    // make the change.
    EXPECT_EQ(accept(5), JOIN_STATUS_NONE);
    EXPECT_EQ(accept(0), JOIN_STATUS_IN_CONF);
}

TEST_F(JoinReports, RejectedCallIsReportedAsEnded) {
    // One rejection leads to two reports: the result of rejecting, then the end of the conference
    // with a code of its own.
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::HandleRejectConf(0, "", 0); }),
                ElementsAre("OnRejectConfResult 0 ", "OnConfEndedNotify 414100048  {}"));
}

}  // namespace
