/*
 * Follows a new conference or a call to another participant from the request through the servers'
 * answer to the join and the end. Tests first tell the simulated world to delay, lose, refuse,
 * fail or repeat the next request of a given name, and then call Create or Call. The value these
 * return only says whether the request was accepted; the result for the application comes later
 * and is read with Outcomes, which also empties the list. Many tests also look at the servers'
 * side, because a conference that nobody wants must not stay open there.
 */
#include "conffactory/JoinOutcome.h"
#include "conffactory/joining.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "process/ModuleInitializer.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/notices.h"
#include "sim/ping.h"
#include "sim/telemetry.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class Creation : public JoiningByFactory {
protected:
    // The notices of the login are dropped at the end, so a test sees only what its own steps
    // cause.
    explicit Creation(bool isLoggedIn = true) {
        ModuleInitializer::GetInstance().MarkInitialised();
        if (isLoggedIn) login.LogIn();
        Outcomes();
    }
    tagSDKERR Create(bool isVideo = true) {
        tagQvoCreateConfInfo info{};
        CopyText(info.subject, "Now");
        info.mediaType = isVideo ? 19 : 17;
        info.exConfigInfo.isOpenWaitingRoom = 1;
        const tagSDKERR result = OnLogic([&] { return factory.CreateConf(&info); });
        // Lets the answer and the join that follows it run before returning, unless the test has
        // delayed or lost them.
        sim::Settle();
        return result;
    }
    /// Calls another participant.
    tagSDKERR Call(const char* name = "") {
        tagQvoAttendeeInfo people[2] = {};
        people[0].role = 1;
        CopyText(people[1].name, name);
        tagQvoCreateConfInfo call{};
        call.mediaType = 17;
        // The list lives on this stack frame. That is enough, because OnLogic hands back the
        // result of CreateP2PConf and so returns only after the factory has read it.
        call.attendees = people;
        call.numOfAttendee = 2;
        const tagSDKERR result = OnLogic([&] { return factory.CreateP2PConf(&call); });
        sim::Settle();
        return result;
    }

    ClientLogin login;
};

/// The usage event of the failure has the network delay to the servers of the user's own login.
TEST_F(Creation, SendsTheNetworkDelayWithAFailure) {
    constexpr uint32_t kNoAnswer = 3;
    sim::SetPingAnswer("sip.qvo.example", {.delay = 70});
    sim::World::Get().FailNext("create_conf", kNoAnswer);
    sim::ClearTelemetry();
    // The request itself is accepted. The failure comes with the answer, and the usage event is
    // written then, with the 70 from the ping answer above.
    EXPECT_EQ(Create(), SDKERR_SUCCESS);
    const std::vector<sim::UserTrack> events = sim::UserTracks("ut_event_sdk_create_conf");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_THAT(events.front().args, testing::HasSubstr(R"("sbcDelayTime":"70")"));
}

TEST_F(Creation, JoinsTheNewConferenceOnce) {
    // The servers' answer arrives twice. The second one must neither cause another join nor be
    // reported.
    sim::World::Get().RepeatNext("create_conf");
    EXPECT_EQ(Create(), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0"), testing::_));
    EXPECT_EQ(sim::World::Get().Calls("join_conf").size(), 1u);
}

TEST_F(Creation, WorksAfterAFailedJoinOfACascadedConference) {
    Do([&] {
        const tagQvoConfAdvanceSet devices{};
        factory.EnterCascadingConf("ab", "404", SecretText(""), &devices);
        tagQvoJoinCascadingConfResult found{};
        CopyText(found.corpId, "other");
        CopyText(found.confId, "404");
        factory.HandleEnterCascadingConfResult(found, 0);
    });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(Create(), 0u);
    // The only join request is that of the creation, so the failed join neither blocked it nor
    // added a request of its own.
    EXPECT_EQ(sim::World::Get().Calls("join_conf").size(), 1u);
}

// Two ways to fail: a refused request makes Create return an error and gives no notice, while a
// failed answer lets Create return 0 and reports the error afterwards. Both must write a usage
// event and leave the factory free for the join at the end.
TEST_F(Creation, CanBeRepeatedAfterARefusal) {
    sim::ClearTelemetry();
    sim::World::Get().RefuseNext("create_conf", 5);
    EXPECT_NE(Create(), 0u);
    EXPECT_THAT(Outcomes(), IsEmpty());
    sim::World::Get().FailNext("create_conf", sim::kNoPermission);
    EXPECT_EQ(Create(), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 111070012")));
    EXPECT_EQ(sim::UserTracks("ut_event_sdk_create_conf").size(), 2u);
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

/// The list of invited participants may have the user's number without a name. Only a name in this list
/// replaces the user's own.
TEST_F(Creation, EmptyNameInListDoesNotReplaceTheUsersName) {
    tagQvoAttendeeInfo self{};
    CopyText(self.number, "+99100001");
    tagQvoCreateConfInfo info{};
    info.mediaType = 19;
    info.attendees = &self;
    info.numOfAttendee = 1;
    tagQvoAccountInfo account{};
    // The user's own entry in the list is recognised by this number, so it must be the same in
    // both places.
    CopyText(account.account, self.number);
    const auto nameAfterCreating = [&](const char* name) {
        // The creation data points to this entry, so the changed name is seen without filling the
        // data again.
        CopyText(self.name, name);
        Do([&] {
            SetCfgText(CFG_SELF_NAME, "Ulla");
            factory.SetSelfAccountInfo(account);
            factory.CreateConf(&info);
        });
        sim::Settle();
        const std::string joined = OwnNameInConf();
        // Without leaving, the second creation would meet the conference of the first.
        Leave();
        return joined;
    };
    EXPECT_EQ(nameAfterCreating(""), "Ulla");
    EXPECT_EQ(nameAfterCreating("Dr. Ulla"), "Dr. Ulla");
}

TEST_F(Creation, FailsWithoutItsMediaEngine) {
    login.LogOut();
    ClientLogin other({.mediaEngine = 5});
    other.LogIn();
    Outcomes();
    EXPECT_EQ(Create(), SDKERR_NO_RTC_ENGINE);
    EXPECT_THAT(Outcomes(), IsEmpty());
    // The error is returned directly, without a notice, and the factory must not stay in the state
    // of a creation under way.
    EXPECT_EQ(OnLogic([&] { return factory.Now(); }), ConfFactory::Where::Out);
}

TEST_F(Creation, LeavesAConferenceThatTheUserGaveUp) {
    sim::World::Get().DelayNext("create_conf", 5s);
    EXPECT_EQ(Create(), 0u);
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::LeaveConf(); }), 0);
    // The user hears of the given-up creation at once, not when the answer comes after five
    // seconds.
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 411000114")));
    // From here on only requests caused by the late answer are counted. It brings a conference
    // that nobody wants, which the library must leave without a word to the application.
    sim::World::Get().ClearCalls();
    Wait(10s);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(sim::World::Get().Calls("leave_conf").size(), 1u);
    EXPECT_EQ(Create(), 0u);
    EXPECT_THAT(Outcomes(), testing::Contains(StartsWith("OnCreateConfResult 0")));
}

size_t CountConferences() {
    return sim::World::Get().Conferences().size();
}

/// If the answer is lost, the new conference must be ended on the servers. Otherwise the invited participants
/// would be called into it.
TEST_F(Creation, EndsTheConferenceWhenTheAnswerIsLost) {
    const size_t before = CountConferences();
    for (const bool isToEnd : {false, true}) {
        SCOPED_TRACE(isToEnd);
        sim::World::Get().LoseNext("create_conf");
        EXPECT_EQ(Create(), 0u);
        // Only the answer is lost: the servers have created the conference all the same.
        EXPECT_EQ(CountConferences(), before + 1);
        if (isToEnd) Do([] { ConfSDKInterfaceImpl::EndConf(QVO_END_CONF); });
        Wait(30s);
        // The prefix accepts different error codes, since the user gives up in one pass and only
        // time runs out in the other. In both, the conference must be gone from the servers.
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 41")));
        EXPECT_EQ(CountConferences(), before);
    }
}

/// The user ends the new conference during a break, when another participant is in it already. The servers
/// hear of that only after the break, perhaps before they have answered the creation.
TEST_F(Creation, EndsTheConferenceAfterABreak) {
    const size_t before = CountConferences();
    // The break lasts 6 × 5 = 30 seconds. An answer due after 5 seconds falls into it, and one due
    // after 35 seconds comes only when the link is healed, so both orders of answer and end
    // request are covered.
    for (const auto answerTime : {5s, 35s}) {
        SCOPED_TRACE(answerTime.count());
        sim::World::Get().DelayNext("create_conf", answerTime);
        EXPECT_EQ(Create(), 0u);
        sim::World::Get().Conferences().back().Join({.name = "Bob", .role = sim::Role::Host});
        sim::World::Get().BreakSignalling();
        Do([] { ConfSDKInterfaceImpl::EndConf(QVO_END_CONF); });
        for (int i = 0; i < 6; ++i) Wait(5s);
        // The request to end cannot reach the servers yet, so the conference is still counted.
        EXPECT_EQ(CountConferences(), before + 1);
        sim::World::Get().HealSignalling();
        Wait(30s);
        EXPECT_EQ(CountConferences(), before);
    }
}

TEST_F(Creation, EndsTheConferenceWhenTheLibraryEnds) {
    const size_t before = CountConferences();
    for (const bool isGivenUp : {false, true}) {
        SCOPED_TRACE(isGivenUp);
        sim::World::Get().DelayNext("create_conf", 5s);
        EXPECT_EQ(Create(), 0u);
        EXPECT_EQ(CountConferences(), before + 1);
        if (isGivenUp) Leave();
        // The answer is still almost five seconds away, and after closing nobody would wait for
        // it. Closing must therefore end the conference itself, also if the user had already given
        // it up.
        Do([&] { factory.Close(); });
        sim::Settle();
        EXPECT_EQ(CountConferences(), before);
        // Opens the factory again for the next pass.
        Do([&] { factory.Init(); });
    }
}

/// The answer to the first creation comes while the second one waits for its own.
TEST_F(Creation, IgnoresTheLateAnswerToAnEarlierCreation) {
    sim::World::Get().DelayNext("create_conf", 5s);
    Create();
    Leave();
    // The first answer is due at 5 seconds and the second at 10. At 5 seconds nothing may be
    // reported, and at 10 the result belongs to the second creation.
    sim::World::Get().DelayNext("create_conf", 10s);
    EXPECT_EQ(Create(), 0u);
    Outcomes();
    Wait(5s);
    EXPECT_THAT(Outcomes(), IsEmpty());
    Wait(5s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0"), testing::_));
}

/// The library learns the handle of a new conference only from the answer, so the handle does not tell which
/// creation was answered.
TEST_F(Creation, IgnoresALateAnswerWithAnyHandle) {
    // Raises an answer by hand. The real ones are lost in this test, so the test alone decides
    // when an answer comes and with which handle.
    const auto answer = [](uint32_t confHandle) {
        tagCONFCTRL_S_CREATE_CONF_RESULT conf{};
        conf.confServerType = QVOSDK::CONF_SERVER_NMX;
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CREATE_CONF_RESULT, confHandle, 0, conf);
    };
    sim::World::Get().LoseNext("create_conf");
    Create();
    Leave();
    sim::World::Get().LoseNext("create_conf");
    EXPECT_EQ(Create(), 0u);
    Outcomes();
    // Two creations are unanswered by now, and answers are matched by their order: this one
    // belongs to the creation that was given up, the next one to the current creation.
    answer(5000);
    EXPECT_THAT(Outcomes(), IsEmpty());
    answer(5001);
    EXPECT_THAT(Outcomes(), testing::Contains(StartsWith("OnCreateConfResult 0")));

    Leave();
    sim::World::Get().LoseNext("create_conf");
    Create();
    Leave();
    Wait(60s);                   // the library does not expect an answer to this creation any more,
    sim::Clock::MoveDate(-24h);  // also if the date is set back
    Outcomes();
    sim::World::Get().LoseNext("create_conf");
    EXPECT_EQ(Create(), 0u);
    // Since the older creation is no longer waited for, the very first answer must count for the
    // new one. If the old one were still expected, this answer would be swallowed.
    answer(5002);
    EXPECT_THAT(Outcomes(), testing::Contains(StartsWith("OnCreateConfResult 0")));
}

/// The conference must not stay open on the servers, and the application must hear which one has ended.
TEST_F(Creation, LeavesAConferenceThatCannotBeJoined) {
    sim::World::Get().RefuseNext("join_conf", 7);
    EXPECT_EQ(Create(), 0u);
    // The creation did succeed and is reported so. The refused join then shows up as the end of
    // the conference, not as a failed creation.
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0"), StartsWith("OnConfEndedNotify")));
    EXPECT_EQ(sim::World::Get().Calls("leave_conf").size(), 1u);
    EXPECT_STRNE(application.Last<QVOSDK::tagConfEndInfo>().confId, "");
    EXPECT_EQ(OnLogic([&] { return factory.Now(); }), ConfFactory::Where::Out);
}

TEST_F(Creation, FailsWhenTheAnswerHasNoRecord) {
    sim::World::Get().LoseNext("create_conf");
    Create();
    // The event has a handle but no record to join with. The creation is reported as failed, and
    // the library still asks to leave.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CREATE_CONF_RESULT, 5, 0);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 411000001")));
    EXPECT_TRUE(sim::World::Get().LastCall("leave_conf"));
    EXPECT_EQ(Create(), 0u);
}

/// Another join may be under way, for example that of a guest who still has to type a verification code.
TEST_F(Creation, IsRefusedDuringAnotherJoin) {
    // Marks a join as under way without any request to the servers; Reset takes the mark away
    // again.
    Do([] { JoinOutcome::GetInstance().Begin(); });
    EXPECT_EQ(Create(), SDKERR_CONF_EXIST);
    Do([] { JoinOutcome::GetInstance().Reset(); });
    EXPECT_EQ(Create(), 0u);
}

/// The application must hear of the end exactly once, also if the user leaves before the servers have
/// confirmed it.
TEST_F(Creation, UserCanEndTheConferenceBeforeJoiningIt) {
    // The lost answer keeps the user in the state between creation and join.
    sim::World::Get().LoseNext("join_conf");
    EXPECT_EQ(Create(), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0")));
    sim::World::Get().DelayNext("end_conf", 5s);
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::EndConf(QVO_END_CONF); }), 0);
    // The end is not announced while the servers have yet to confirm it. Leaving before that
    // brings the notice forward, and the confirmation, due after five seconds, must not bring a
    // second one.
    EXPECT_THAT(Outcomes(), IsEmpty());
    Do([] { ConfSDKInterfaceImpl::LeaveConf(); });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify")));
    Wait(25s);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// If the request to end the conference were not sent, the invited participants would join a conference
/// without its host.
TEST_F(Creation, UserCanEndTheConferenceWithoutALinkToServers) {
    auto& world = sim::World::Get();
    world.DelayNext("create_conf", 2s);
    EXPECT_EQ(Create(), 0u);
    // The link is cut after the request has gone out but before its answer, which is due after two
    // seconds.
    Do([] { oko_confctrl_destory_wss_and_set_status(); });
    for (const char* operation : {"create_wss_link", "conf_operate_timeout"}) world.RefuseNext(operation, 1);
    Wait(2s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0")));
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::EndConf(QVO_END_CONF); }), 0);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify")));
    // The request must be handed over even without a link, although the application is told of the
    // end at once.
    EXPECT_TRUE(world.LastCall("end_conf"));
}

/// The conference goes on without the user, who can join another one.
TEST_F(Creation, LeavesAConferenceThatCannotBeEnded) {
    auto& world = sim::World::Get();
    world.DelayNext("create_conf", 2s);
    EXPECT_EQ(Create(), 0u);
    // The user ends the conference before the answer to its creation is there, so the request to
    // end it can go out only after two seconds. It is then refused, and leaving is what remains.
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::EndConf(QVO_END_CONF); }), 0);
    world.ClearCalls();
    world.RefuseNext("end_conf", 7);
    Wait(3s);
    EXPECT_TRUE(world.LastCall("leave_conf"));
}

/// The called participant is busy, the user hangs up at once, or the user's join is refused.
TEST_F(Creation, ReportsACallThatEndsBeforeItIsJoined) {
    enum End { kBusy, kRefused, kHungUp };
    // Each pass breaks the join in another way: an answer with an error, a refused request, or no
    // answer before the user leaves. All three must give a call record and mark the end as that of
    // a call.
    for (const End end : {kBusy, kRefused, kHungUp}) {
        SCOPED_TRACE(end);
        if (end == kBusy) sim::World::Get().FailNext("join_conf", sim::kNoSuchConference);
        if (end == kHungUp) sim::World::Get().LoseNext("join_conf");
        if (end == kRefused) sim::World::Get().RefuseNext("join_conf", 7);
        EXPECT_EQ(Call(), 0u);
        if (end == kHungUp) Do([] { ConfSDKInterfaceImpl::LeaveConf(); });
        sim::Settle();
        EXPECT_THAT(application.Heard(), testing::Contains(StartsWith("OnP2PConfRecordNotify")));
        EXPECT_EQ(application.Last<QVOSDK::tagConfEndInfo>().isP2PConf, 1u);
    }
}

TEST_F(Creation, ReportsAMissedCallWithItsOwnCaller) {
    sim::World::Get().LoseNext("join_conf");  // the user is still joining the call
    EXPECT_EQ(Call("Bob"), 0u);
    sim::TellMissedCall(sim::World::Get().AddConference({.id = "2"}), "Anna");
    sim::Settle();
    application.Heard();
    const auto missed = application.Last<QVOSDK::tagP2PConfRecordInfo>();
    // The record must describe the missed call from Anna and take nothing from the user's own call
    // to Bob, which is still being joined.
    EXPECT_STREQ(missed.callerInfo.name, "Anna");
    EXPECT_STREQ(missed.calleeInfo.name, "");
    // The limit tells seconds from milliseconds: a present date is about 1.7 billion in seconds,
    // but about 1.7 trillion in milliseconds.
    EXPECT_LT(missed.startTime, 10'000'000'000);
    Do([] { ConfSDKInterfaceImpl::LeaveConf(); });
}

TEST_F(Creation, DoesNotReportAJoinAfterACallAsACall) {
    const auto leave = [&] {
        Do([] { ConfSDKInterfaceImpl::LeaveConf(); });
        sim::Settle();
        application.Heard();
        return application.Last<QVOSDK::tagConfEndInfo>().isP2PConf;
    };
    sim::World::Get().LoseNext("join_conf");
    EXPECT_EQ(Call(), 0u);
    EXPECT_EQ(leave(), 1u);
    sim::World::Get().AddConference({.id = "1"});
    // The delay makes the user leave before the join is answered. The mark of the earlier call
    // must be gone by then, so the end is reported with 0.
    sim::World::Get().DelayNext("join_conf", 10s);
    EXPECT_EQ(Enter("1"), 0u);
    EXPECT_EQ(leave(), 0u);
}

TEST_F(Creation, WaitsForTheNextLoginAfterALogout) {
    login.LogOut();
    Outcomes();
    EXPECT_EQ(Create(), 0u);
    Wait(45s);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 412100043")));
    // The creation was only waiting for a login and ran out of time, so no request ever went to
    // the servers.
    EXPECT_FALSE(sim::World::Get().LastCall("create_conf"));
    EXPECT_EQ(Create(), 0u);
    // The second creation is still waiting, and the login sets it off without another call by the
    // application.
    login.LogIn();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0"), testing::_));
}

class CreationBeforeTheLogin : public Creation {
protected:
    // Only the login is skipped. The login object exists all the same, so a test can log in while
    // a creation is waiting.
    CreationBeforeTheLogin() : Creation(false) {}
};

TEST_F(CreationBeforeTheLogin, WaitsForTheLogin) {
    EXPECT_EQ(Create(), 0u);
    EXPECT_THAT(Outcomes(), IsEmpty());
    login.LogIn();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 0"), testing::_));
}

TEST_F(CreationBeforeTheLogin, HasOneOutcomeWithoutALogin) {
    EXPECT_EQ(Create(), 0u);
    Do([] { ConfSDKInterfaceImpl::LeaveConf(); });
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 411000114")));
    EXPECT_EQ(Create(), 0u);
    Wait(45s);
    // One entry shows two things: the second creation ran out of time, and the first, which the
    // user gave up, did not report again when its own time was over.
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnCreateConfResult 412100043")));
}

}  // namespace
