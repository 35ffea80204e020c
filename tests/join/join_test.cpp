// Joining a conference, as the application sees it: each join has one outcome.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/event_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// The tests drive the library against simulated servers and compare what was reported since the
// last look; with ElementsAre, a missing, repeated or additional report fails the test. This text
// reports a success, also when the user only gets as far as waiting for the host or a waiting
// room, and JoinStatus() tells these apart. Failed() belongs to a join without success, Ended() to
// the end of a conference or of a wait. A join that the user gives up on the way reports both, in
// that order.
const std::string kJoined = "OnJoinConfSuccess";

class Joining : public JoiningUser {
protected:
    static std::string Failed(uint32_t result) { return "OnJoinConfFailed " + std::to_string(result); }
    uint32_t JoinStatus() { return application.Last<QVOSDK::tagJoinConfResultInfo>().joinStatus; }
    static std::string Ended(uint32_t result) { return "OnConfEndedNotify " + std::to_string(result); }
};

TEST_F(Joining, UserJoinsAndLeaves) {
    auto conf = world.AddConference({.id = "123", .password = "x"});
    EXPECT_EQ(Join("123", "x"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(Join("123", "x"), SDKERR_CONF_EXIST);

    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST_F(Joining, WaitsForTheManagementServer) {
    world.AddConference({.id = "123"});
    // The link is created while signalling is down, so it cannot come up. The raised event then
    // tells the library that the link is still connecting; at that point the join must not ask for
    // the conference's data yet.
    world.SetNetwork({.delay = 0ms, .isSignallingUp = false});
    oko_confctrl_create_wss_link();
    world.ClearCalls();
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_YEL_MNG_LINK_STATUS_CHANGE, kLinkConnecting);
    sim::Settle();
    EXPECT_TRUE(world.Calls("get_conf_authinfo").empty());
    // Only the delay is named here, so isSignallingUp returns to its default, and the waiting join
    // goes on by itself.
    world.SetNetwork({.delay = 0ms});
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
}

TEST_F(Joining, LateAnswerToAGivenUpJoinIsIgnored) {
    auto first = world.AddConference({.id = "123"});
    auto second = world.AddConference({.id = "456"});
    world.DelayNext("join_conf", 10s);
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_LEFT_WHILE_JOINING), Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_FALSE(first.User().IsPresent());
    // The held answer falls due here. It must not put the user into the conference after all.
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    EXPECT_FALSE(first.User().IsPresent());

    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_TRUE(second.User().IsPresent());
}

TEST_F(Joining, EndingTheConferenceGivesUpTheJoin) {
    auto conf = world.AddConference({.id = "123"});
    // A join asks for the conference's data first and then sends join_conf. It can be given up
    // while either answer is outstanding, and the conference has to go on, as the user was never
    // in it.
    for (const char* stage : {"get_conf_authinfo", "join_conf"}) {
        SCOPED_TRACE(stage);
        world.DelayNext(stage, 10s);
        Join("123");
        Outcomes();
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_LEFT_WHILE_JOINING), Ended(SDKERR_LEFT_BY_SELF)));
        EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
        EXPECT_TRUE(conf.IsRunning());
    }
}

/// The answers about an earlier conference come during the next join. They do not name their conference, and
/// may have any bytes behind their texts.
TEST_F(Joining, SucceedsOnceEarlierAnswersHaveArrived) {
    world.AddConference({.id = "123"});
    world.AddConference({.id = "456"});
    world.ClearCalls();
    // The two joins together make three such calls, as the last check confirms, and the servers
    // answer none of them. So the success can come only from the answers raised below.
    for (int i = 0; i < 3; ++i) world.LoseNext("get_conf_authinfo");
    Join("123");
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    for (const char behind : {'a', 'b', 'c'}) {
        tagCONFCTRL_S_CONF_AUTHINFO answer{};
        answer.confServerType = QVOSDK::CONF_SERVER_NMX;
        answer.hasNoAccessNum = 1;
        // The region name is empty, so this byte stands behind its end. It makes the three answers
        // differ in their bytes but not in their meaning; a comparison of the whole structures
        // would take them for different answers.
        answer.regionName[sizeof answer.regionName - 1] = behind;
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_AUTHINFO, 0, 0, answer);
        sim::Settle();
    }
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(world.Calls("get_conf_authinfo").size(), 3u);
}

TEST_F(Joining, ServersCanEndTheConference) {
    auto conf = world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    conf.End(5, "maintenance");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(5)));
    // Join() itself succeeds. That the conference is gone is known only from the servers' answer,
    // and so it is reported as an outcome.
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(sim::kNoSuchConference)));
}

TEST_F(Joining, UserWhoIsNotHostOnlyLeaves) {
    auto conf = world.AddConference();
    conf.Join({.name = "Anna", .role = sim::Role::Host});
    Join(conf.Id().c_str());
    Outcomes();
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_TRUE(conf.IsRunning());
}

/// The host ends the conference during a long break. The servers hear of this when the connection stands
/// again. Until then, the other participants are still in the conference.
TEST_F(Joining, ServersHearOfTheEndAfterALongBreak) {
    for (const bool isHost : {true, false}) {
        SCOPED_TRACE(isHost);
        auto conf = world.AddConference({.hostPassword = "host"});
        // Anna has the other role, so the user's own role decides whether the request may end the
        // conference.
        conf.Join({.name = "Anna", .role = isHost ? sim::Role::Attendee : sim::Role::Host});
        Join(conf.Id(), isHost ? "host" : "");
        Outcomes();
        world.BreakSignalling();
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(30s), ElementsAre(Ended(SDKERR_CONF_ENDED_UNKNOWN)));
        sim::Clock::MoveDate(-1min);  // the computer's clock is corrected first
        world.HealSignalling();
        EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
        EXPECT_EQ(conf.IsRunning(), !isHost);
        EXPECT_FALSE(conf.User().IsPresent());
    }
}

/// The host ended the conference during a long break, and the servers have not heard of it. The request must
/// be dropped if the user joins the conference again, or if the participants have gone on for ten minutes.
TEST_F(Joining, OldRequestToEndTheConferenceIsDropped) {
    // The third way moves the date without letting time pass. Measured by elapsed time alone, the
    // request would be only 30 seconds old there, so the change of date has to count as well.
    const std::function<void(const sim::Conference&)> kMeanwhile[] = {
        [&](const sim::Conference& conf) { Join(conf.Id(), "host"); },
        [&](const sim::Conference&) { OutcomesAfter(10min); },
        [&](const sim::Conference&) { sim::Clock::MoveDate(10min); },  // the user's computer sleeps
    };
    for (const auto& passTime : kMeanwhile) {
        // The first entry is recognised by its address: &passTime equals the start of the array
        // only on the first pass. Only there does the user join again, and so is present at the
        // end.
        const bool isComingBack = &passTime == kMeanwhile;
        SCOPED_TRACE(&passTime - kMeanwhile);
        const auto conf = world.AddConference({.hostPassword = "host"});
        Join(conf.Id(), "host");
        Outcomes();
        world.BreakSignalling();
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        OutcomesAfter(30s);
        passTime(conf);
        world.HealSignalling();
        OutcomesAfter(10s);
        EXPECT_TRUE(conf.IsRunning());
        EXPECT_EQ(conf.User().IsPresent(), isComingBack);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Joining, OutlastsAShortBreakButNotALongBreak) {
    world.AddConference({.id = "123"});
    world.BreakSignalling();
    Join("123");
    // A break of 10 seconds delays the join but is not reported, and neither is one inside the
    // conference.
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    world.BreakSignalling();
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), IsEmpty());
    qvo_conf_leave_conf();
    Outcomes();

    world.BreakSignalling();
    Join("123");
    // A break of 60 seconds has one outcome, whatever its number. The given-up join must not come
    // to life when the connection is healed, and must not block the next one.
    EXPECT_THAT(OutcomesAfter(60s), testing::SizeIs(1));
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), IsEmpty());
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
}

TEST_F(Joining, CanLeadToTheWaitingRoomFirst) {
    // Both obstacles are set, so the user passes three stages: waiting for the host, the waiting
    // room, the conference. Each is reported with the same text, and only the status tells them
    // apart.
    auto conf = world.AddConference({.id = "123", .hasWaitingRoom = true, .waitsForHost = true});
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_GUEST_WAITING);

    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_WAITING_ROOM);

    host.LetIn(conf.User());
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
    EXPECT_TRUE(conf.User().IsPresent());
}

/// The application hears for which region the client has to log in again. The join goes on after that login,
/// even if it was for another region.
TEST_F(Joining, AsksClientToLogInForTheConferencesRegion) {
    // The callback is passed as a plain function pointer, so the lambda cannot capture; a static
    // variable is needed to carry the regions out.
    static std::vector<std::string> regions;
    SdkPrivateCallConfManager::InitAndSetSipCallback([](unsigned event, int, int, void* data, int) {
        if (event == LOGIC_EVENT_REGION_SWITCH_FAILED) regions.push_back(static_cast<const char*>(data));
    });
    tagCONFCTRL_S_START_WSS_PARAM login{};
    CopyText(login.serverParam.regionName, "east");
    oko_confctrl_start_wss(login);
    sim::Settle();
    Join(world.AddConference({.region = "south"}).Id());
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(regions, ElementsAre("south"));
    // The second login names east again, not south. The join must go on all the same and not ask
    // once more.
    oko_confctrl_start_wss(login);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

/// The servers of a region that the login has named are reached at once. For other regions, the client logs
/// in again.
TEST_F(Joining, UsesTheServersOfTheConferencesRegion) {
    tagCONFCTRL_S_START_WSS_PARAM login{};
    CopyText(login.serverParam.regionName, "east");
    // Writes entry 0 and raises the count by one, so west is a region known from the login, while
    // north is not.
    CopyText(login.serverParam.relations[login.serverParam.relationCount++].regionName, "west");
    oko_confctrl_start_wss(login);
    sim::Settle();
    for (const char* region : {"west", "north"}) {
        SCOPED_TRACE(region);
        auto conf = world.AddConference({.region = region});
        Join(conf.Id());
        if (std::string_view(region) == "north") {
            EXPECT_THAT(Outcomes(), IsEmpty());
            CopyText(login.serverParam.regionName, region);
            oko_confctrl_start_wss(login);
        }
        EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
        char current[64] = {};
        oko_confctrl_get_region_name(current, sizeof current);
        EXPECT_STREQ(current, region);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Joining, UserWhoWaitsInVainCanJoinAnotherConference) {
    constexpr uint32_t kHostNotThere = 111081006;
    auto first = world.AddConference({.id = "123", .waitsForHost = true});
    auto second = world.AddConference({.id = "456"});
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(Join("456"), SDKERR_CONF_EXIST);
    // When the host comes, the library joins by itself. This error makes that attempt fail, yet
    // the wait goes on and nothing is reported. From then on another conference can be joined,
    // which was refused before.
    world.FailNext("join_conf", kHostNotThere);
    first.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(Outcomes(), IsEmpty());

    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_TRUE(second.User().IsPresent());
    EXPECT_FALSE(first.User().IsPresent() || first.User().IsWaiting());
}

// Brings its tests to one starting point: the host has come, the library's own attempt to join has
// failed, and the user still waits but may join elsewhere. The members are built before the
// constructor's body, so both conferences exist when it joins the first. The tests then check what
// ends the wait and what must not.
class WaitingForHost : public Joining {
protected:
    WaitingForHost() {
        constexpr uint32_t kHostNotThere = 111081006;
        login.LogIn();
        Outcomes();
        Join("123");
        Outcomes();
        // Has to be set before Olivia joins, because her arrival makes the library send join_conf.
        world.FailNext("join_conf", kHostNotThere);
        first.Join({.name = "Olivia", .role = sim::Role::Host});
        EXPECT_THAT(Outcomes(), IsEmpty());
    }

    ClientLogin login;
    sim::Conference first = world.AddConference({.id = "123", .waitsForHost = true});
    sim::Conference second = world.AddConference({.id = "456"});
};

TEST_F(WaitingForHost, RefusedJoinAlsoEndsTheWait) {
    world.RefuseNext("get_conf_authinfo", 7);
    // The refusal is returned at once and also ends the wait, which has its own report. The user
    // is then in no conference, so the same join can be tried again.
    EXPECT_EQ(Join("456"), 7);
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(7)));
    EXPECT_FALSE(first.User().IsWaiting());
    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
}

TEST_F(WaitingForHost, JoinThatWaitsForTheLoginEndsTheWait) {
    // Taken before the next join, because the event below has to name the conference that the user
    // no longer waits for.
    const uint32_t waitingHandle = ConfHandle();
    // Makes the next join wait for the login. The event about the first conference comes in that
    // gap and must not bring the user back there.
    OnLogic([] { ConfJoinJudgement::GetInstance().CleanCounter(); });
    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY, waitingHandle, 0,
                            tagCONFCTRL_S_CONFERENCE_STATE{.conferenceState = 1});
    EXPECT_THAT(Outcomes(), IsEmpty());
    OnLogic([] { ConfJoinJudgement::GetInstance().JoinConfUsingCache(); });
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_TRUE(second.User().IsPresent());
}

/// Newer servers may have more states of a conference.
TEST_F(WaitingForHost, UserJoinsAfterAnUnknownState) {
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY, ConfHandle(), 0,
                            tagCONFCTRL_S_CONFERENCE_STATE{.conferenceState = 3});
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
}

TEST_F(WaitingForHost, UserJoinsWithTheNewName) {
    // The join after the wait is sent anew, so it must carry the new name and not the one from the
    // first join.
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY, ConfHandle(), 0,
                            tagCONFCTRL_S_CONFERENCE_STATE{.conferenceState = 1});
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_EQ(first.User().Name(), "Otto");
}

/// The user waits for one conference, so an invitation to another one must not take the user away.
TEST_F(WaitingForHost, OnlyAnInvitationToThisConferenceEndsTheWait) {
    sim::InviteUser(second, "Olivia");
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(second.User().IsPresent());
    sim::InviteUser(first, "Olivia");
    // The wait ends with its own report before the user enters the same conference through the
    // invitation.
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF), kJoined));
    EXPECT_TRUE(first.User().IsPresent());
}

TEST_F(WaitingForHost, JoinOfACascadedConferenceEndsTheWait) {
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_cascading_conf("ab", second.Id().c_str(), "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    EXPECT_TRUE(second.User().IsPresent());
    EXPECT_FALSE(first.User().IsWaiting());
}

/// The servers refuse at first to report the host's arrival. The library must ask again, or the user would
/// wait for ever.
TEST_F(Joining, RefusedSubscriptionToTheHostsArrivalIsRepeated) {
    auto conf = world.AddConference({.id = "123", .waitsForHost = true});
    constexpr int kRefusals = 15;
    for (int i = 0; i < kRefusals; ++i) world.RefuseNext("subscribe_pre_conf_info", 7);
    Join("123");
    // If the library asks at the join and then every 5 seconds, these 14 steps use up the 15
    // refusals in 70 seconds. The next attempt succeeds in the last 5 seconds, when the host is
    // already there, and must still lead the user in.
    for (int i = 1; i < kRefusals; ++i) OutcomesAfter(5s);
    conf.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre(kJoined));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// Conference control refuses to handle the caller's hanging up. The call must end all the same, or it would
/// ring for ever.
TEST_F(Joining, CallEndsWhenTheCallerHangsUp) {
    auto conf = world.AddConference({.isCallOfTwo = true});
    conf.CallUser("Anna");
    Outcomes();
    world.RefuseNext("process_invite_hangup_info", 7);
    sim::GiveUpCalling(conf);
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(0)));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

TEST_F(Joining, RejectionOfACallIsRepeatedUntilItSucceeds) {
    auto conf = world.AddConference({.isCallOfTwo = true});
    conf.Join({.name = "Anna", .role = sim::Role::Host});
    conf.CallUser("Anna");
    Outcomes();
    world.RefuseNext("reject_conf", 7);
    // The refusal is returned to the application, but the rejection is not dropped: within 5
    // seconds it is sent again, and then the call of two ends.
    EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 7);
    EXPECT_TRUE(conf.IsRunning());
    OutcomesAfter(5s);
    EXPECT_FALSE(conf.IsRunning());
}

TEST_F(Joining, EndDuringTheJoinIsReportedOnce) {
    auto conf = world.AddConference({.id = "123", .waitsForHost = true});
    Join("123");
    Outcomes();
    // Keeps the library's own join open while the conference ends. Its late answer falls due
    // within the 60 seconds below and must not cause a second report.
    world.DelayNext("join_conf", 5s);
    conf.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(Outcomes(), IsEmpty());
    conf.End(5, "maintenance");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(5)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// While waiting for the host, the user has joined another conference with another device.
TEST_F(Joining, JoinWithAnotherDeviceEndsTheWait) {
    auto conf = world.AddConference({.id = "123", .waitsForHost = true});
    Join("123");
    Outcomes();
    // Unlike the error that leaves the user waiting in the tests above, this one ends the wait.
    world.FailNext("join_conf", SDKERR_SERVER_IN_ANOTHER_CONF);
    conf.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_SERVER_IN_ANOTHER_CONF)));
}

/// A break during the call does not begin a new record.
TEST_F(Joining, CallRecordBeginsWithTheAnswer) {
    const auto now = [] { return static_cast<int64_t>(VESK_GetSystemTime() / 1000); };
    for (const bool isAccepted : {true, false}) {
        SCOPED_TRACE(isAccepted);
        auto conf = world.AddConference({.isCallOfTwo = true});
        auto anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
        conf.CallUser("Anna");
        const int64_t called = now();
        OutcomesAfter(10s);
        const int64_t answered = now();
        if (isAccepted) {
            const uint32_t call = ConfHandle();
            EXPECT_EQ(qvo_conf_accept_conf(call, 1), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(10s), ElementsAre(kJoined));
            // Reconnects halfway through the call. The 10 seconds before and the 10 after must add
            // up to 20, so the start time may not be set again.
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            OutcomesAfter(10s);
        }
        // With the date one hour back, an end time read from the clock would lie before the start.
        // It has to be the start plus the time that passed: 20 seconds after the answer, or 10
        // seconds of ringing.
        sim::Clock::MoveDate(-1h);
        anna.Leave();
        EXPECT_THAT(Outcomes(), ElementsAre(Ended(0)));
        const auto record = application.Last<QVOSDK::tagP2PConfRecordInfo>();
        EXPECT_STREQ(record.callerInfo.name, "Anna");
        EXPECT_EQ(record.isAnswered, isAccepted);
        EXPECT_EQ(record.startTime, isAccepted ? answered : called);
        EXPECT_EQ(record.joinRoomTime, isAccepted ? answered : 0);
        EXPECT_EQ(record.endTime, record.startTime + (isAccepted ? 20 : 10)) << "a new date must not matter";
    }
}

TEST_F(Joining, NewRunningModeLeavesUserInTheWaitingRoom) {
    auto conf = world.AddConference({.id = "123", .hasWaitingRoom = true});
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    // The new mode must not cause a report while the user only waits, and being let in has to work
    // afterwards.
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
}

/// The servers ask the user to rejoin the media room before they have answered the join. Only that answer is
/// a success.
TEST_F(Joining, JoinSucceedsOnlyWithTheServersAnswer) {
    for (const bool isCalled : {false, true}) {
        SCOPED_TRACE(isCalled);
        auto conf = world.AddConference({.id = isCalled ? "456" : "123", .hasWaitingRoom = !isCalled});
        isCalled ? conf.CallUser("Olivia") : void(Join("123"));
        Outcomes();
        // Delays the join that follows the acceptance of the call or the admission from the
        // waiting room. The request to rejoin the media room then comes first, and the success is
        // due only after the 3 seconds.
        world.DelayNext("join_conf", 3s);
        if (isCalled) {
            const uint32_t call = ConfHandle();
            EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
        } else {
            conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
        }
        sim::Settle();
        conf.RejoinMedia(1);
        EXPECT_THAT(Outcomes(), IsEmpty());
        EXPECT_THAT(OutcomesAfter(3s), ElementsAre(kJoined));
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Joining, ServersCanRemoveUserFromWaitingRoom) {
    auto conf = world.AddConference({.id = "123", .hasWaitingRoom = true});
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(kJoined));
    // The user was only in the waiting room, yet this counts as the end of a conference and not as
    // a failed join.
    conf.End(5, "maintenance");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(5)));
}

/// Runs `act` inside the report of a joined conference.
class ReactingCallback : public EveryCallback<ReactingCallback> {
public:
    explicit ReactingCallback(std::function<void()> act) : m_act(std::move(act)) {}

private:
    friend EveryCallback<ReactingCallback>;
    template <class... Args>
    void Hear(const char* method, const Args&...) {
        // The action is replaced by an empty one before it runs. The join it starts reports a
        // success too, which would otherwise make the user leave conference 456 again.
        if (std::string_view(method) == "OnJoinConfSuccess") std::exchange(m_act, [] {})();
    }
    std::function<void()> m_act;
};

TEST_F(Joining, ApplicationCanJoinAgainInsideAReport) {
    auto first = world.AddConference({.id = "123"});
    auto second = world.AddConference({.id = "456"});
    ReactingCallback reactingCallback([&] {
        // Both calls come while the library is still delivering its report, and must be accepted
        // there.
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    });
    UIDispatcher::GetInstance().Set<IQvoConfMgrResultCallback>(&reactingCallback);
    Join("123");
    EXPECT_THAT(Outcomes(), testing::Contains(Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_FALSE(first.User().IsPresent());
    EXPECT_TRUE(second.User().IsPresent());
    // The callback is a local variable, so the dispatcher has to let go of it before the test
    // returns.
    UIDispatcher::GetInstance().Set<IQvoConfMgrResultCallback>(nullptr);
}

}  // namespace
