// Guests rejoin after a break as well, whether they joined without an account or through a login for this
// conference only.

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "support/engines.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class GuestUser : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    GuestUser() : JoiningUser(true) {}
    /// The events for the client's login. The test records them and does not log in.
    static inline std::vector<unsigned> s_events;
    // Starts the record afresh, so call it right before the step whose events matter. From then on
    // the client's login no longer gets its events, so a test should need no further login after
    // it.
    static void WatchLogin() {
        s_events.clear();
        SdkPrivateCallConfManager::InitAndSetSipCallback(
            [](unsigned event, int, int, void*, int) { s_events.push_back(event); });
    }
    // The nickname Ada tells a guest's stay from one with the account. The result says only
    // whether the request was taken.
    static int JoinAsGuest(const char* confId) {
        tagQvoAnonymousConfInfo guest{};
        CopyText(guest.confId, confId);
        CopyText(guest.nickName, "Ada");
        return qvo_conf_anonymous_enter_conf_with_confid(&guest);
    }
    // Call this right after a join was requested: it first waits for that join's success, then
    // breaks the connection three times.
    void ExpectToRejoin() {
        EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
        // The engines name the call for entering the media room differently.
        const char* const joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
        for (const int failures : {0, 1, 2}) {
            SCOPED_TRACE(failures);
            // The count of room calls below must cover this round only.
            world.ClearCalls();
            // Failures add up: with 2, the first two attempts get no answer and the third
            // succeeds, which the two retry intervals below leave time for.
            for (int i = 0; i < failures; ++i) world.FailNext("join_conf", sim::kNoAnswer);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            const std::vector<std::string> heard = OutcomesWithin(2 * kNextAttempt);
            // Only the last outcome counts.
            EXPECT_EQ(heard.back(), "OnJoinConfSuccess") << testing::PrintToString(heard);
            // The failed attempts must not have entered the media room; the successful one enters
            // it once.
            EXPECT_EQ(world.Calls(joinRoom).size(), 1u);
            EXPECT_TRUE(conf.User().IsPresent());
        }
        // No attempt may be left over that would join again later.
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    }

    ClientLogin login;
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
};
ON_EACH_ENGINE(GuestUser);

TEST_P(GuestUser, RejoinsAfterABreak) {
    EXPECT_EQ(JoinAsGuest("1"), SDKERR_SUCCESS);
    ExpectToRejoin();
    // The name has to be sent again with each rejoin, not just with the first join.
    EXPECT_EQ(conf.User().Name(), "Ada");
}

/// For a quick join, the client changes to the servers of that conference. It has to change back when the
/// guest leaves, also after a break.
TEST_P(GuestUser, QuickJoinIsRememberedAfterABreak) {
    // Sets the mode from which the quick join departs.
    OnLogic([] { return OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, 0); });
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "1");
    EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&guest), SDKERR_SUCCESS);
    ExpectToRejoin();
    PublicConfParam kept;
    OnLogic([&] { return GetConfFactory()->QueryPublicConfParamCache(&kept); });
    // The cached parameters still mark the stay as a quick join after three rejoins; leaving
    // relies on it to change the servers back.
    EXPECT_EQ(kept.quickAnonymous, "T");
    // Watched from here, so the event can come only from leaving, not from the join.
    WatchLogin();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_THAT(s_events, Contains(LOGIC_EVENT_DEPLOY_MODE));
}

TEST_P(GuestUser, RefusedQuickJoinRestoresTheFormerServers) {
    OnLogic([] { return OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, 0); });
    // With a limit of 0 the conference is full for its first participant.
    world.AddConference({.id = "2", .engine = GetParam(), .limit = 0});
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "2");
    // The delay gives the test time to start watching after the change of servers but before the
    // refusal.
    world.DelayNext("join_conf", 1s);
    EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&guest), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    WatchLogin();
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kConferenceFull)));
    EXPECT_THAT(s_events, Contains(LOGIC_EVENT_DEPLOY_MODE));
}

TEST_P(GuestUser, RejoinsWithANonce) {
    tagQvoNonceConfInfo nonce{};
    CopyText(nonce.confId, "1");
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&nonce), SDKERR_SUCCESS);
    ExpectToRejoin();

    WatchLogin();
    // The first attempt already fails at the authentication, and the second has to succeed with
    // the login still in place. A logout in between would take away what the nonce join rests on.
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(OutcomesWithin(kNextAttempt), Contains("OnJoinConfSuccess"));
    EXPECT_THAT(s_events, Not(Contains(LOGIC_EVENT_ANONYMOUS_LOGOUT)));
}

/// The host ends the conference during a long break, so the servers do not hear of it, and then joins it
/// again as a guest. The old request must not end it now.
TEST_P(GuestUser, OldRequestToEndTheMeetingIsDropped) {
    login.LogIn();
    const auto meeting = world.AddConference({.id = "2", .hostPassword = "host", .engine = GetParam()});
    EXPECT_EQ(Join("2", "host"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    OutcomesAfter(30s);
    // Requested while signalling is still broken, so the old request to end and the new join are
    // both pending when it heals.
    EXPECT_EQ(JoinAsGuest("2"), SDKERR_SUCCESS);
    world.HealSignalling();
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(meeting.User().IsPresent());
}

TEST_P(GuestUser, GuestsNameEndsWithTheStay) {
    EXPECT_EQ(JoinAsGuest("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    // Without this, the check at the end would also pass if the guest's name had not been used at
    // all.
    ASSERT_EQ(conf.User().Name(), "Ada");
    qvo_conf_leave_conf();
    Outcomes();
    login.LogIn();
    OutcomesAfter(5s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    EXPECT_NE(conf.User().Name(), "Ada") << "the user has an account now";
}

TEST_P(GuestUser, NameOfARefusedGuestIsForgotten) {
    // The guest is refused and so has no stay to leave. The name has to be dropped on the failure
    // itself.
    world.FailNext("join_conf", sim::kConferenceLocked);
    EXPECT_EQ(JoinAsGuest("1"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    login.LogIn();
    OutcomesAfter(5s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    EXPECT_NE(conf.User().Name(), "Ada");
}

TEST_P(GuestUser, AccountKeepsItsNameAfterAGuestsStay) {
    login.LogIn();
    OutcomesAfter(5s);
    // Sets the account's name before the guest's stay; Ada may cover it during the stay but not
    // replace it.
    tagQvoNameInfo self{};
    CopyText(self.confName, "Olivia");
    EXPECT_EQ(qvo_conf_set_selfinfo(&self), SDKERR_SUCCESS);

    EXPECT_EQ(JoinAsGuest("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    ASSERT_EQ(conf.User().Name(), "Ada");
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    EXPECT_EQ(conf.User().Name(), "Olivia");
}

TEST_P(GuestUser, LoginDuringTheStayCountsForTheNextJoin) {
    EXPECT_EQ(JoinAsGuest("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    login.LogIn();
    tagQvoNameInfo self{};
    CopyText(self.confName, "Olivia");
    EXPECT_EQ(qvo_conf_set_selfinfo(&self), SDKERR_SUCCESS);
    // A rejoin sends the name anew, so this is where the account's name could slip in too early.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(5s);
    EXPECT_EQ(conf.User().Name(), "Ada") << "the guest's name holds until the user leaves";
    qvo_conf_leave_conf();
    OutcomesAfter(5s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    EXPECT_EQ(conf.User().Name(), "Olivia");
}

/// A guest who waits in vain for the host may join another conference without leaving. That join must use the
/// account.
TEST_P(GuestUser, NextJoinUsesTheAccount) {
    constexpr uint32_t kHostNotThere = 111081006;
    login.LogIn();
    OutcomesAfter(5s);
    sim::Conference closed = world.AddConference({.id = "2", .engine = GetParam(), .waitsForHost = true});
    EXPECT_EQ(JoinAsGuest("2"), SDKERR_SUCCESS);
    OutcomesAfter(5s);
    // The host's arrival lets the waiting guest try again, and this answer refuses the attempt.
    // The user is then still outside, without having called leave.
    world.FailNext("join_conf", kHostNotThere);
    closed.Join({.name = "Harry", .role = sim::Role::Host});
    Outcomes();
    world.ClearCalls();
    // While the account's login takes 3 s, the join has to wait for it. An authentication request
    // in that time could come only from the guest's login.
    world.DelayNext("log_in", 3s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(world.Calls("get_conf_authinfo"), IsEmpty()) << "the guest's login must not be used";
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    ASSERT_TRUE(conf.User().IsPresent());
    EXPECT_NE(conf.User().Name(), "Ada");
}

/// The user leaves before the guest's login is complete. The servers know the user as a guest by then, but
/// the next join must use the account.
TEST_P(GuestUser, NextJoinIgnoresAGivenUpGuestLogin) {
    login.LogIn();
    OutcomesAfter(5s);
    // Both kinds of guest login are given up in turn: the anonymous one and the one with a nonce.
    for (const bool isNonce : {false, true}) {
        SCOPED_TRACE(isNonce);
        // Keeps the login incomplete until after the user has left.
        world.DelayNext("log_in", 3s);
        tagQvoNonceConfInfo nonce{};
        CopyText(nonce.confId, "1");
        EXPECT_EQ(isNonce ? qvo_conf_join_conf_with_nonce(&nonce) : JoinAsGuest("1"), SDKERR_SUCCESS);
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
        // The servers must know the user by the account's number; a name alone would not prove
        // which login was used.
        EXPECT_STREQ(conf.User().Record().number, ClientAccount().number.c_str());
        qvo_conf_leave_conf();
        // Lets late answers run out before the next round.
        OutcomesAfter(5s);
    }
}

TEST_P(GuestUser, NextJoinIgnoresAGivenUpSearch) {
    login.LogIn();
    OutcomesAfter(5s);
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "1");
    // Delays the search for the conference, which comes before the guest's join.
    world.DelayNext("anonymous_conf", 3s);
    EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&guest), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    // The answer to the search comes after 3 s, when the user has left, and must not start the
    // join after all.
    OutcomesAfter(5s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_STREQ(conf.User().Record().number, ClientAccount().number.c_str());
}

TEST_P(GuestUser, FailedNonceJoinCausesNoLaterLogout) {
    // The nonce join brings no password, so this conference refuses it.
    world.AddConference({.id = "2", .password = "x", .engine = GetParam()});
    tagQvoNonceConfInfo nonce{};
    CopyText(nonce.confId, "2");
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&nonce), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    // A full logout and login lie between the failed guest and the next join; a remembered logout
    // must not survive them.
    login.LogOut();
    Outcomes();
    login.LogIn();
    OutcomesAfter(5s);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    // The user is in with the account now, so leaving must not log out a guest.
    WatchLogin();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_THAT(s_events, Not(Contains(LOGIC_EVENT_ANONYMOUS_LOGOUT)));
}

/// A guest's join fails because it needs a password. The user then joins another conference with the account,
/// and nothing of the guest may remain.
TEST_P(GuestUser, GuestWithoutThePasswordIsForgotten) {
    OnLogic([] { PublicUtil::SetPlatformType(10); });
    qvo_conf_set_local_ip("192.0.2.10");
    login.LogIn();
    Outcomes();
    world.AddConference({.id = "2", .password = "x", .engine = GetParam()});
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "2");
    // The quick join fails in two ways: refused for the password, or, with the management server
    // out of reach, also after an unanswered anonymous_auth.
    for (const bool hasManagementServer : {true, false}) {
        SCOPED_TRACE(hasManagementServer);
        world.SetReachable(sim::kManagementServer, hasManagementServer);
        if (!hasManagementServer) world.FailNext("anonymous_auth", sim::kNoAnswer);
        EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&guest), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(5s), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
        // The account's join below needs the server again.
        world.SetReachable(sim::kManagementServer, true);
        // Gives leftovers of the guest's attempt time to show before the account joins.
        OutcomesAfter(30s);
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(20s), ElementsAre("OnJoinConfSuccess"));
        PublicConfParam kept;
        OnLogic([&] { return GetConfFactory()->QueryPublicConfParamCache(&kept); });
        // The account's join must not inherit the mark of a quick join.
        EXPECT_EQ(kept.quickAnonymous, "F");
        // Watching takes the events away from the client's login, which the second round still
        // needs. So it starts just before the last leave.
        if (!hasManagementServer) WatchLogin();
        qvo_conf_leave_conf();
        Outcomes();
    }
    EXPECT_THAT(s_events, Not(Contains(LOGIC_EVENT_ANONYMOUS_LOGOUT)));
}

}  // namespace
