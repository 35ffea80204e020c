// Each accepted join has exactly one outcome, whichever callback objects the application has registered.

#include "conffactory/ConfReconnector.h"
#include "join/every_join.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "qvo/notifications.h"
#include "qvo/service/conf_mgr.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Logs a user in and runs each test once per media engine. Tests read the outcomes in order and
// compare the whole list, so a missing outcome fails a test just as a repeated one does.
class AnsweredJoins : public TwoConferences {
protected:
    AnsweredJoins() {
        login.LogIn();
        // Discards whatever the login has reported, so that the first join starts with an empty
        // list.
        Outcomes();
    }
    /// The outcomes of the next 40 seconds.
    std::vector<std::string> AllOutcomes() {
        // Also takes what is already waiting before any time passes.
        std::vector<std::string> all = Outcomes();
        for (int i = 0; i < 40; ++i) {
            for (std::string& outcome : OutcomesAfter(1s)) all.push_back(std::move(outcome));
        }
        return all;
    }
    void Leave() {
        qvo_conf_leave_conf();
        // Waits until leaving has run its course and drops its reports, which would otherwise
        // count for the next join.
        AllOutcomes();
    }

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
};
INSTANTIATE_TEST_SUITE_P(, AnsweredJoins, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         EngineName);

TEST_P(AnsweredJoins, AreReportedOnceToAnyRegisteredObjects) {
    using Result = QVOSDK::IQvoPrivateConfMgrResultCallback;
    using Notify = QVOSDK::IQvoPrivateConfMgrNotifyCallback;
    // Each row changes the registration that the row before it left, so their order matters. The
    // second removes Notify, the third brings it back and removes Result, and the fourth removes
    // Notify again, which leaves only the public objects.
    const std::pair<const char*, std::function<void()>> kObjects[] = {
        {"all objects", [] {}},
        {"one private object", [&] { application.Ignore<Notify>(); }},
        {"the other private object", [&] { application.Listen<Notify>(), application.Ignore<Result>(); }},
        {"the public objects", [&] { application.Ignore<Notify>(); }},
    };
    for (const auto& [objects, registerThem] : kObjects) {
        registerThem();
        for (const JoinFunction& function : kEveryJoin) {
            SCOPED_TRACE(std::string(function.name) + " with " + objects);
            EXPECT_EQ(function.join("200"), SDKERR_SUCCESS);
            EXPECT_THAT(AllOutcomes(), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(second.User().IsPresent());
            Leave();
            // Success means only that the join was accepted. That "404" cannot be joined is
            // reported later, as its one outcome.
            EXPECT_EQ(function.join("404"), SDKERR_SUCCESS);
            EXPECT_THAT(AllOutcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
            EXPECT_FALSE(qvo_conf_is_inconf());
        }
    }
}

/// After a break, the library rejoins by one key, even if the user joined in another way. The public objects
/// must hear of that success too.
TEST_P(AnsweredJoins, RejoinIsReportedToThePublicObjects) {
    application.Ignore<QVOSDK::IQvoPrivateConfMgrResultCallback>();
    application.Ignore<QVOSDK::IQvoPrivateConfMgrNotifyCallback>();
    Enter("100");
    // The rejoin is started directly on the logic thread, so no real break of the connection is
    // needed.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8", "OnJoinConfSuccess"));
}

TEST_P(AnsweredJoins, AreReportedToACApplication) {
    // The callback is a plain function pointer, so its lambda cannot capture anything; a static
    // list can be used without a capture.
    static std::vector<unsigned int> s_heard;
    application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    application.Ignore<QVOSDK::IQvoConfStateNotifyCallback>();
    application.Ignore<QVOSDK::IQvoPrivateConfMgrResultCallback>();
    application.Ignore<QVOSDK::IQvoPrivateConfMgrNotifyCallback>();
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void*, unsigned int) {
        // The callback receives other notifications too, and only these two ids are the outcome of
        // a join.
        const bool isOutcome =
            id == UIMSG_NOTIFY_DATACONF_JOINRESULT || id == UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED;
        if (isOutcome) s_heard.push_back(id);
    });
    for (const JoinFunction& function : kEveryJoin) {
        SCOPED_TRACE(function.name);
        EXPECT_EQ(function.join("200"), SDKERR_SUCCESS);
        // With no objects registered the returned list is of no interest; the call lets 40 seconds
        // pass, so that a second notification would be noticed.
        AllOutcomes();
        EXPECT_THAT(std::exchange(s_heard, {}), ElementsAre(UIMSG_NOTIFY_DATACONF_JOINRESULT));
        Leave();
        s_heard.clear();
        EXPECT_EQ(function.join("404"), SDKERR_SUCCESS);
        AllOutcomes();
        EXPECT_THAT(std::exchange(s_heard, {}), ElementsAre(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED));
    }
    // Later notifications must not reach the lambda of a finished test.
    qvo_set_uinotify_callback(nullptr);
}

/// The servers have accepted the join, but the application has not heard of its success yet. The join must
/// have its outcome although the running mode changes now.
TEST_P(AnsweredJoins, NewRunningModeLeavesTheJoinItsOutcome) {
    qvoconflogic::IConfMgr& settings = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    // The two engines spell the name of this request differently, and the simulated servers must
    // hold back the right one.
    const char* room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    // Changes the mode one second after the join, while its answer is still delayed or lost. The
    // caller must therefore arrange the delay or loss first.
    const auto change = [&] {
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
        settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
        EXPECT_THAT(Outcomes(), IsEmpty());
    };
    world.DelayNext(room, 3s);
    change();
    // The join gets its own success first. Only then does the library rejoin for the new mode,
    // which adds the two reconnect notices and a second success.
    EXPECT_THAT(AllOutcomes(), ElementsAre("OnJoinConfSuccess", "OnStartReconnectNotify 25",
                                           "OnReconnectSuccessNotify 8", "OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
    // Back to normal, so that the next call of change() really switches the mode again.
    settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
    Leave();

    world.LoseNext(room);
    change();
    // The answer never comes, so the join fails within the 40 seconds, and no rejoin follows for
    // the changed mode.
    EXPECT_THAT(AllOutcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);

    world.LoseNext(room);
    change();
    qvo_conf_leave_conf();
    // Leaving ends the waiting join at once: first comes its failure, then the end of the
    // conference.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(SDKERR_LEFT_WHILE_JOINING),
                                        Ended(SDKERR_LEFT_BY_SELF)));
}

/// A rejoin interrupts sound and pictures.
TEST_P(AnsweredJoins, RestoredRunningModeCausesNoRejoin) {
    qvoconflogic::IConfMgr& settings = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    // Both changes fall into the 3 seconds before the answer. When it arrives the mode is the one
    // the join began with, so nothing is left to rejoin for.
    settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
    settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
    EXPECT_THAT(OutcomesAfter(10s), ElementsAre("OnJoinConfSuccess"));
}

/// The application has not yet called qvo_set_init_param.
TEST(BeforeTheStart, JoinsAndCreationsAreRefusedAtOnce) {
    // There is no fixture and no login here, so the refusal must come as the return value of the
    // call itself.
    for (const JoinFunction& function : kEveryJoin) {
        EXPECT_EQ(function.join("100"), SDKERR_FAILED) << function.name;
    }
    for (const JoinFunction& function : kEveryCreation) {
        EXPECT_EQ(function.join(""), SDKERR_FAILED) << function.name;
    }
}

}  // namespace
