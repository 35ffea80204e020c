// Each accepted join has one outcome, whatever the servers do.

#include "conffactory/joining.h"
#include "oko_cfg.h"
#include "qvo/login_events.h"
#include "qvo/private_records.h"
#include "qvo/sdk/mgr_records.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

using Joins = JoiningByFactory;

TEST_F(Joins, UnknownConferenceFailsOnceForEachJoin) {
    EXPECT_EQ(Enter("404"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070005")));
    EXPECT_EQ(Enter("404"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070005")));
    // Far longer than the 30 s limit for an answer, so a limit left running by a finished join
    // would show up here as an extra report.
    Wait(10min);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// This code usually means that a breakout conference closes and the user returns to the main conference.
/// Here there is no main conference, so the join fails like any other.
TEST_F(Joins, ClosingConferenceDoesNotPreventTheNextJoin) {
    constexpr uint32_t kConfCloses = 111500307;
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    // Spoils one request only, which is why the second join below can succeed.
    sim::World::Get().FailNext("join_conf", kConfCloses);
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111500307")));
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, MissingPasswordIsAFailure) {
    sim::World::Get().AddConference({.id = "1", .password = "secret"});
    // Enter passes an empty password by default. The call is still accepted with 0, and the
    // refusal arrives later as a report.
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070009")));
}

TEST_F(Joins, LostAnswerIsAFailureAfterHalfAMinute) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    // A join sends these two requests in turn, and the loss of either must end it in the same way.
    for (const char* operation : {"get_conf_authinfo", "join_conf"}) {
        sim::World::Get().LoseNext(operation);
        EXPECT_EQ(Enter("1"), 0u);
        Wait(29s);
        EXPECT_THAT(Outcomes(), IsEmpty()) << operation;
        // The first join is still pending at 29 s, so a second one is turned away at the call.
        // That must not disturb the first, which fails on time at 29 + 1 = 30 s.
        EXPECT_EQ(Enter("1"), SDKERR_CONF_EXIST);
        Wait(1s);
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed"))) << operation;
    }
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, LateOrRepeatedAnswerIsIgnored) {
    auto conf = sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    // The limit ends the join at 30 s and the answer comes at 40 s, within the next wait, which
    // lasts until 90 s. It must neither be reported nor bring the user into the conference.
    sim::World::Get().DelayNext("join_conf", 40s);
    Enter("1");
    Wait(30s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    Wait(1min);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(OnLogic([&] { return factory.IsInConf(); }));

    // Both requests of one join are answered twice here, and still a single success may be
    // reported.
    sim::World::Get().RepeatNext("get_conf_authinfo");
    sim::World::Get().RepeatNext("join_conf");
    Enter("1");
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, RefusedRequestHasNoFurtherReport) {
    constexpr int32_t kSinkMode = 114;  // the join then asks no management server first
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    for (const bool isSinkMode : {false, true}) {
        OkoSetGlobalInt32Cfg(kSinkMode, isSinkMode);
        // Refuses whichever request the join sends first: join_conf in sink mode, otherwise
        // get_conf_authinfo. Enter then returns the 7 itself, so a report as well would tell the
        // application twice.
        sim::World::Get().RefuseNext(isSinkMode ? "join_conf" : "get_conf_authinfo", 7);
        EXPECT_EQ(Enter("1"), 7u);
        EXPECT_THAT(Outcomes(), IsEmpty());
        // A refused call must leave no pending join behind, or this one would get
        // SDKERR_CONF_EXIST.
        EXPECT_EQ(Enter("1"), 0u);
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
        // Ends the conference so that the next pass can join again.
        Leave();
    }
}

TEST_F(Joins, UserCanStayInTheWaitingRoomForAnHour) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
    EXPECT_EQ(application.Last<QVOSDK::tagJoinConfResultInfo>().joinStatus, QVOSDK::JOIN_STATUS_WAITING_ROOM);
    // Reaching the waiting room already counts as success, so the 30 s limit must have stopped by
    // now.
    Wait(60min);
    EXPECT_THAT(Outcomes(), IsEmpty());
    Leave();
    // Leaving on request is not reported as an end of the conference.
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, LeavingEndsAnUnansweredJoin) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    sim::World::Get().LoseNext("join_conf");
    Enter("1");
    Leave();
    // The failure comes at once, without waiting for the limit. The long wait below shows that the
    // limit does not report it again.
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 411000114")));
    Wait(10min);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

TEST_F(Joins, JoinWaitsForTheLinkToTheServers) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    Do([] { oko_confctrl_destory_wss_and_set_status(); });
    EXPECT_EQ(Enter("1"), 0u);
    // No time has to pass: the join brings the link back by itself and then goes on.
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, JoinFailsWithoutALinkToTheServers) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    Do([] { oko_confctrl_destory_wss_and_set_status(); });
    sim::World::Get().RefuseNext("create_wss_link", 1);
    sim::World::Get().RefuseNext("conf_operate_timeout", 1);  // it would report the end of the wait
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), IsEmpty());
    Wait(45s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));

    EXPECT_EQ(Enter("1"), 0u);  // the connection is still being made
    Wait(9s);
    EXPECT_THAT(Outcomes(), IsEmpty());
    // This join fails after 9 + 1 = 10 s, well before the 45 s that the first one was given.
    Wait(1s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(Enter("1"), 0u);
    // The link is made while the third join is waiting for it, and that join must go on without
    // being entered again.
    Do([] { oko_confctrl_create_wss_link(); });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, NonceIsUsedForOneJoinAfterItsLogin) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    tagQvoNonceConfInfo info{};
    CopyText(info.confId, "1");
    const auto login = [&] { Do([&] { factory.OnLoginStatusChanged(1); }); };

    Do([&] { factory.SetNonceConfParam(&info); });
    EXPECT_THAT(Outcomes(), IsEmpty());
    // The nonce already counts as a pending join, although nothing has been sent or reported yet.
    EXPECT_EQ(Enter("1"), SDKERR_CONF_EXIST);
    login();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
    // The first login has used up the nonce, so a further login must not join again.
    login();
    EXPECT_THAT(Outcomes(), IsEmpty());
    Leave();

    Do([&] { factory.SetNonceConfParam(&info); });
    // A failed login ends the pending join with one report and drops the nonce, so the login after
    // it starts nothing.
    Do([&] { factory.HandleNonceLoginFailed(sim::kNoPermission); });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070012")));
    login();
    EXPECT_THAT(Outcomes(), IsEmpty());

    Do([&] { factory.SetNonceConfParam(&info); });
    // Without any login the pending join has to end by itself, or it would block every later
    // Enter.
    Wait(45s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(Joins, CascadedConferenceIsFoundByTheLoginFirst) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{};
    const auto enter = [&] {
        EXPECT_EQ(OnLogic([&] { return factory.EnterCascadingConf("abc", "77", SecretText(""), &devices); }),
                  0u);
    };
    enter();
    // Nobody delivers the result of the search, so the join fails within 30 s, as for a lost
    // answer.
    Wait(30s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    enter();
    tagQvoJoinCascadingConfResult found{};
    // The conference that is joined is the one named in this result, not the values passed to
    // EnterCascadingConf.
    CopyText(found.confId, "1");
    Do([&] { factory.HandleEnterCascadingConfResult(found, 0); });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

/// The login hears of each change once.
TEST_F(Joins, LoginHearsWhetherTheUserIsBusy) {
    // Static because the callback is a plain function pointer and its lambda can capture nothing.
    // Both are therefore reset by hand before use.
    static std::vector<int> told;
    static int left;
    told.clear();
    left = 0;
    MsgCenter::GetInstance().SetSipCallback([](unsigned int event, int value, int, void*, int) {
        if (event == LOGIC_EVENT_IN_CONF_OR_JOINING) told.push_back(value);
        if (event == LOGIC_EVENT_CONF_LEFT) ++left;
    });
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    Enter("404");
    // The failed join gives 1 when it starts and 0 when it ends. The successful one adds a single
    // 1, with no second one when joining turns into being in the conference.
    EXPECT_THAT(told, ElementsAre(1, 0));
    Enter("1");
    EXPECT_THAT(told, ElementsAre(1, 0, 1));
    Leave();
    EXPECT_THAT(told, ElementsAre(1, 0, 1, 0));

    // Starts the count again, so that only the join without a link is measured.
    left = 0;
    Do([] { oko_confctrl_destory_wss_and_set_status(); });
    sim::World::Get().RefuseNext("create_wss_link", 1);
    Enter("1");
    Wait(45s);
    EXPECT_EQ(left, 1);  // for the join that waited for its connection
    // The message centre is a singleton that outlives this test, so the callback must not stay
    // registered.
    MsgCenter::GetInstance().SetSipCallback(nullptr);
}

TEST_F(Joins, LibraryCanEndDuringAJoin) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    sim::World::Get().DelayNext("join_conf", 5s);
    Enter("1");
    Do([&] { factory.Close(); });
    // Passes both the delayed answer at 5 s and the limit at 30 s. Neither may report anything
    // once the factory is closed.
    Wait(10min);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

}  // namespace
