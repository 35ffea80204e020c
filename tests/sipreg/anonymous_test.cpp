// Joins without an account. The client's login asks the servers.

#include <atomic>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "conffactory/ConfReconnector.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/server_operations.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo/sdk/mgr_records.h"
#include "sim/confctrl.h"
#include "sim/login.h"
#include "sim/service_config.h"
#include "sipreg/client.h"
#include "util/Copy.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// Outcomes() gives this text when the guest leaves a conference. Leaving while a join is still
// under way gives the failure of that join first and this text second.
constexpr char kLeft[] = "OnConfEndedNotify 414100045";

// Each test starts with conference "1", whose waiting room makes conf.User().IsWaiting() the sign
// that the guest has got in. Nobody is logged in at the start, and a test that needs an account
// beside the guest calls LogIn() itself.
class Guest : public Client {
protected:
    // The return value tells only whether the library has accepted the request, and the result of
    // the join comes later through Outcomes(). Join("404") thus returns SDKERR_SUCCESS and is then
    // heard as "OnJoinConfFailed 111070005". The server is named here, so these joins do not
    // depend on the service configuration.
    int Join(const char* confId, const char* password = "") {
        tagQvoAnonymousConfInfo info{};
        CopyText(info.confId, confId);
        CopyText(info.confPwd, password);
        CopyText(info.serverUrl, "meeting.qvo.example");
        info.serverPort = 443;
        return qvo_conf_anonymous_enter_conf_with_confid(&info);
    }
    // Names neither a server nor a password, so the library has to find the server by itself.
    int JoinQuickly(const char* confId) {
        tagQvoAnonymousConfInfo info{};
        CopyText(info.confId, confId);
        return qvo_conf_anonymous_quick_enter_conf(&info);
    }
    /// Joins by a link that does not name its conference.
    int JoinByLink(const char* confId) {
        tagQvoLinkConfInfo link{};
        // Registers a random for the conference, with an empty password, and copies it into the
        // link. The link's conference id stays empty, so the random is the only thing that leads
        // to the conference.
        sim::LoginServers::Authorise(
            confId, "", [&](uint32_t, const std::string& random) { CopyText(link.random, random); });
        // The callback above writes into the local link by reference. Pending work has to run
        // here, before the random is used and while the link still exists.
        sim::Settle();
        CopyText(link.siteUrl, "meeting.qvo.example");
        return qvo_conf_link_enter_conf_with_verifycode(&link);
    }
    /// The client reports a login of the guest that the library does not wait for any more. It must not lead
    /// into the conference, but the next join must.
    void ExpectToStayOutUntilNextJoin() {
        tagQvoOneKeyEnterConfParam found{};
        CopyText(found.confId, "1");
        found.confServerType = 1;
        // The client reports a guest's login in two steps, first the status and then the
        // conference that was found. Both are sent, so the library sees a complete login that no
        // join is waiting for.
        SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_SUCCESS, {});
        SdkPrivateCallConfManager::EnterAnonymouseConf(found);
        EXPECT_THAT(Outcomes(), IsEmpty());
        EXPECT_FALSE(conf.User().IsWaiting());
        // This is the same conference that was just ignored. Whatever the library remembers about
        // a join that is over must not block a new join to the same id.
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    }
    // Counts the calls recorded so far, not those of the latest join. A test therefore takes the
    // number before a step and compares, or expects the total of the whole test.
    size_t Asked(const char* operation) const { return world.Calls(operation).size(); }

    sim::Conference conf = world.AddConference({.id = "1", .hasWaitingRoom = true});
};

TEST_F(Guest, JoinsAndIsLoggedOutAfterLeaving) {
    // The second round shows that leaving has cleared the state of the first guest. If something
    // of it stayed, the next Join("1") would be refused with SDKERR_CONF_EXIST.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        // A second join during the first is refused at once by its return value. It must not add
        // an outcome, so exactly one success is expected below.
        EXPECT_EQ(Join("1"), SDKERR_CONF_EXIST);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(conf.User().IsWaiting());
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre(kLeft));
        EXPECT_FALSE(conf.User().IsWaiting());
    }
    EXPECT_EQ(JoinQuickly("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(Guest, AsksTheOwnServiceIfNoServerIsNamed) {
    // Makes one complete attempt with the given domain configured and no server in the request. It
    // works on a copy of the present configuration, so the other URLs stay as they are. The
    // outcomes are taken before and after leaving, so that nothing is left over for the next
    // attempt.
    const auto join = [&](const char* domain) {
        sim::ServiceConfig config = sim::GetServiceConfig();
        config.urls["qvo_domain"] = domain;
        sim::SetServiceConfig(config);
        tagQvoAnonymousConfInfo info{};
        CopyText(info.confId, "1");
        const int result = qvo_conf_anonymous_enter_conf_with_confid(&info);
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        return result;
    };
    const auto asked = [&] {
        const auto server = world.LastCall("set_anonymous_server_params")->As<tagCONFCTRL_S_SERVER_INFO>();
        // The parentheses make a std::string first. Without them, two C strings would be added,
        // which does not compile.
        return server.server_addr + (":" + std::to_string(server.server_port));
    };
    // Without a configured domain and without an account there is no server to ask, so the request
    // is refused at once. A configured domain is enough for a guest. After LogIn() the join works
    // even with the empty domain, and the guest is sent to the server expected below.
    EXPECT_EQ(join(""), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(join("conf.company.example"), SDKERR_SUCCESS);
    EXPECT_EQ(asked(), "conf.company.example:443");
    LogIn();
    EXPECT_EQ(join(""), SDKERR_SUCCESS);
    EXPECT_EQ(asked(), "meeting.qvo.example:443");
}

/// The link is all that an invited guest has: it opens the conference without its password.
TEST_F(Guest, JoinsByTheLinkOfABooking) {
    LogIn();
    tagQvoBookConfInfo booking{.startTime = "2030-01-31 09:00:00", .confLen = 60, .subject = "Interview"};
    CopyText(booking.generalPwd, "secret");
    EXPECT_EQ(qvo_conf_book_conf(&booking), SDKERR_SUCCESS);
    sim::Settle();
    const auto booked = application.Last<QVOSDK::tagCreateConfResult>();
    // The account was needed only for the booking. It is logged out so that the links below are
    // followed by a guest who has nothing but the link.
    login.LogOut();
    Outcomes();

    for (const auto join : {&qvo_conf_link_enter_conf, &qvo_conf_link_enter_conf_with_verifycode}) {
        tagQvoLinkConfInfo link{};
        CopyText(link.siteUrl, booked.guestJoinUri);
        // The random is the last part of the link's path, so a path ending in /j/1/abc gives
        // "abc". If there were no slash, rfind would return npos, and npos + 1 is 0, which would
        // take the whole text.
        CopyText(link.random, std::string(link.siteUrl).substr(std::string(link.siteUrl).rfind('/') + 1));
        EXPECT_EQ(join(&link), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // The request did not contain the conference id, so finding the booked id here proves that
        // the link itself was resolved.
        EXPECT_STREQ(application.Last<QVOSDK::tagJoinConfResultInfo>().meetingInfo.confId, booked.confId);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Guest, HearsOneOutcomeForEachFailure) {
    // A join passes all of these steps, so a fault in one of them must end it. Each step is tried
    // with a failure for both kinds of join, with a lost answer, and with an answer that comes
    // after the guest has left.
    for (const char* step : {"anonymous_auth", "anonymous_conf", "log_in"}) {
        SCOPED_TRACE(step);
        world.FailNext(step, 111070012);
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070012"));
        world.FailNext(step, 111070012);
        EXPECT_EQ(JoinQuickly("1"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070012"));

        world.LoseNext(step);
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        // With no answer at all the library gives up after 30 seconds: nothing is heard during the
        // first 29, and one failure in the next second.
        EXPECT_THAT(OutcomesAfter(29s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre(StartsWith("OnJoinConfFailed")));

        // The answer is due 5 seconds after the request, but the guest leaves at once. The leave
        // ends the join with a failure, and the 10 minutes that follow include the late answer,
        // which must neither be heard nor bring the guest in.
        world.DelayNext(step, 5s);
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        sim::Settle();
        qvo_conf_leave_conf();
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 411000114", kLeft));
        EXPECT_THAT(OutcomesAfter(10min), IsEmpty());
        EXPECT_FALSE(conf.User().IsWaiting());
    }
    EXPECT_EQ(Join("404"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070005"));

    // The servers answer both steps twice. The second copy must not start another login, so the
    // count grows by exactly one although the join succeeds.
    for (const char* step : {"anonymous_auth", "anonymous_conf"}) world.RepeatNext(step);
    const size_t logins = Asked("log_in");
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Asked("log_in"), logins + 1);
}

/// The application has set the name once, and does not repeat it with each join.
TEST_F(Guest, KeepsTheNameSetByTheApplication) {
    tagQvoNameInfo self{};
    CopyText(self.confName, "Ada");
    EXPECT_EQ(qvo_conf_set_selfinfo(&self), SDKERR_SUCCESS);
    // The name is set before the loop only. The second round shows that it survives the leave and
    // the guest's logout.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_EQ(conf.User().Name(), "Ada");
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The client may answer just after the guest has left, and this answer must be ignored. Later, the client
/// may bring the guest into a conference by itself.
TEST_F(Guest, StaysOutAfterLeavingBeforeTheLogin) {
    // The lost answer stops the join at its last login step, so the guest leaves while the library
    // is still waiting. The client's report then has no join that it could belong to.
    world.LoseNext("log_in");
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 411000114", kLeft));
    tagQvoOneKeyEnterConfParam found{};
    CopyText(found.confId, "1");
    found.confServerType = 1;
    SdkPrivateCallConfManager::EnterAnonymouseConf(found);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(conf.User().IsWaiting());
    EXPECT_THAT(OutcomesAfter(1min), IsEmpty());
    // This is the same call with the same data that was ignored above. One minute later the
    // library no longer takes it for the late answer to the abandoned join, but for the client's
    // own wish to enter, and follows it.
    SdkPrivateCallConfManager::EnterAnonymouseConf(found);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The client hears late that the user has given up a link, and the link named no conference. Only the link
/// that the user has clicked last may lead into a conference.
TEST_F(Guest, StaysOutOfTheConferenceOfALinkGivenUp) {
    const sim::Conference other = world.AddConference({.id = "2", .hasWaitingRoom = true});
    const auto click = [&](const char* confId) {
        // Without this answer the library does not learn which conference the link leads to. An
        // empty confId then leaves it with nothing to compare a late report with.
        world.LoseNext("anonymous_conf");
        tagQvoLinkConfInfo link{.isOpenCam = 1, .isOpenMic = 1};
        CopyText(link.confId, confId);
        EXPECT_EQ(qvo_conf_link_enter_conf(&link), SDKERR_SUCCESS);
        Outcomes();
    };
    const auto enter = [&](const char* confId) {
        tagQvoOneKeyEnterConfParam found{};
        CopyText(found.confId, confId);
        found.confServerType = 1;
        SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_SUCCESS, {});
        SdkPrivateCallConfManager::EnterAnonymouseConf(found);
    };
    // The first link names no conference and is given up, so the report of "1" two seconds later
    // must be ignored. The second link names "2", so "1" is still refused while that join is
    // waiting, and "2" is accepted.
    click("");
    qvo_conf_leave_conf();
    OutcomesAfter(2s);
    enter("1");
    EXPECT_THAT(Outcomes(), IsEmpty());
    click("2");
    enter("1");
    EXPECT_THAT(Outcomes(), IsEmpty());
    enter("2");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(other.User().IsWaiting());
    // The old report comes once more, now while the guest is in conference "2". Dismissing it must
    // not go as far as logging the guest out.
    enter("1");
    EXPECT_THAT(application.Heard(), Not(Contains(StartsWith("OnAnonyJoinConfLogoutNotify"))))
        << "the guest's login is needed in this conference";
}

/// A client may log the guest in although the guest has left meanwhile.
TEST_F(Guest, StaysOutWhenTheLoginComesLongAfterLeaving) {
    world.LoseNext("log_in");
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    // The reports come 5 seconds after the leave, not directly after it, and they include the
    // login status. The library must still connect them with the abandoned join.
    OutcomesAfter(5s);
    ExpectToStayOutUntilNextJoin();
}

TEST_F(Guest, HearsOneFailureWhenTheLoginIsReportedTwice) {
    // The login succeeds here and the conference itself refuses the guest; the code 7 is passed on
    // to the application. A second report of the same login must not start another attempt, which
    // could be heard as a second outcome.
    world.RefuseNext("join_conf", 7);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 7"));
    ExpectToStayOutUntilNextJoin();
}

/// The login reports a failed nonce without telling which one.
TEST_F(Guest, IsNotRefusedForAnEarlierNonce) {
    LogIn();
    tagQvoNonceConfInfo info{};
    CopyText(info.confId, "1");
    world.LoseNext("log_in");
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&info), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&info), SDKERR_SUCCESS);
    // The report arrives after the second join has begun and before its outcome has been taken.
    // Since it does not name a join, the library must not end the present one because of it; the
    // first join, whose login had no answer, may be the one that failed.
    SdkPrivateCallConfManager::notifyNonceLoginFailed(7);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The login's answers do not tell which join they belong to.
TEST_F(Guest, DoesNotJoinAConferenceGivenUpBefore) {
    sim::Conference other = world.AddConference({.id = "2", .hasWaitingRoom = true});
    // Leaves a request for conference "1" behind whose answer may still be on its way, and clears
    // the outcomes, so that whatever is heard later belongs to the next join.
    const auto giveUpJoin = [&] {
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
    };
    // Expects exactly one success within the given time and checks that it is conference "2" that
    // has been entered. It leaves again so that the next case starts outside any conference.
    const auto expectToJoinOther = [&](std::chrono::milliseconds time) {
        EXPECT_THAT(OutcomesAfter(time), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(other.User().IsWaiting());
        qvo_conf_leave_conf();
        Outcomes();
    };
    for (const char* step : {"anonymous_auth", "anonymous_conf"}) {
        SCOPED_TRACE(step);
        // The first delay is used up by the join to "1", the second by the join to "2". After 2
        // seconds only the answer for "1" has come, and nothing may be heard. The success must
        // follow within the next 3 seconds.
        world.DelayNext(step, 2s);
        world.DelayNext(step, 3s);
        giveUpJoin();
        EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
        expectToJoinOther(3s);

        // Here the answer for "1" never comes. The join to "2" must not wait for it without limit
        // and has 5 seconds to succeed.
        world.LoseNext(step);
        giveUpJoin();
        EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
        expectToJoinOther(5s);

        world.DelayNext(step, 8s);  // the next join does not wait as long for this answer
        // The answer for "1" is due at 8 seconds. The join to "2" starts at 6 seconds and must be
        // in by 8 seconds, although the answer delayed for it would come only at 14 seconds.
        world.DelayNext(step, 8s);
        giveUpJoin();
        OutcomesAfter(6s);
        EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
        expectToJoinOther(2s);
        // Lets the answers that are still on their way arrive before the next step is tried.
        // Otherwise they would mix with its delays.
        OutcomesAfter(10s);
    }
    tagQvoOneKeyEnterConfParam late{};
    CopyText(late.confId, "1");
    late.confServerType = 1;
    // The client's late report of "1" is tried directly after the leave and 5 seconds later. Each
    // time the join to "2" is still waiting for its own login, delayed by 2 seconds. The report
    // must be dropped without disturbing that join, which then succeeds in time.
    for (const auto pause : {0s, 5s}) {
        world.LoseNext("log_in");
        giveUpJoin();
        OutcomesAfter(pause);
        world.DelayNext("log_in", 2s);
        EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
        Outcomes();
        SdkPrivateCallConfManager::EnterAnonymouseConf(late);
        EXPECT_THAT(Outcomes(), IsEmpty());
        expectToJoinOther(2s);
    }
}

/// All answers are equally slow.
TEST_F(Guest, DoesNotJoinAConferenceGivenUpTwice) {
    const sim::Conference other = world.AddConference({.id = "2", .hasWaitingRoom = true});
    for (const bool isByLink : {false, true}) {
        // More delays are queued than there are joins, so that repeated requests are slow too. The
        // joins to "1" start at 0 and 5.5 seconds and are answered at 7 and 12.5. The join to "2"
        // starts at 11 seconds, so the second old answer reaches it before its own, which is due
        // at 18.
        for (int i = 0; i < 8; ++i) world.DelayNext("anonymous_conf", 7s);
        for (int i = 0; i < 2; ++i) {
            EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
            OutcomesAfter(5500ms);
            qvo_conf_leave_conf();
            Outcomes();
        }
        EXPECT_EQ(isByLink ? JoinByLink("2") : Join("2"), SDKERR_SUCCESS);
        std::vector<std::string> outcomes;
        // Looks once a second and stops at the first outcome, for at most 10 seconds. The test
        // thus fixes which conference is entered and that it is not a failure, but not the exact
        // moment.
        for (int second = 0; second < 10 && outcomes.empty(); ++second) outcomes = OutcomesAfter(1s);
        EXPECT_THAT(outcomes, ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(other.User().IsWaiting());
        EXPECT_FALSE(conf.User().IsWaiting());
        qvo_conf_leave_conf();
        OutcomesAfter(60s);
    }
}

/// The servers count wrong passwords, so the library must not repeat one, even while answers to other joins
/// may still come.
TEST_F(Guest, TriesAWrongPasswordOnlyOnce) {
    world.AddConference({.id = "2", .password = "x"});
    world.LoseNext("anonymous_conf");
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    // The count is taken after the abandoned join, so the difference below belongs to the join
    // with the wrong password. An increase of exactly one means that the library did not ask again
    // to make sure whose answer it had received.
    const size_t asked = Asked("anonymous_auth");
    EXPECT_EQ(Join("2", "wrong"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070009"));
    EXPECT_EQ(Asked("anonymous_auth"), asked + 1);
}

TEST_F(Guest, DoesNotJoinAnyOfTheConferencesGivenUp) {
    world.AddConference({.id = "2", .hasWaitingRoom = true});
    const sim::Conference third = world.AddConference({.id = "3", .hasWaitingRoom = true});
    for (const char* id : {"1", "2"}) {
        world.LoseNext("log_in");
        EXPECT_EQ(Join(id), SDKERR_SUCCESS);
        Outcomes();
        qvo_conf_leave_conf();
        OutcomesAfter(2s);
    }
    world.DelayNext("log_in", 2s);
    EXPECT_EQ(Join("3"), SDKERR_SUCCESS);
    Outcomes();
    // The library has to remember more than the last conference given up. "1" comes a second time
    // because dismissing a report must not make the library forget that conference.
    for (const char* id : {"1", "2", "1"}) {
        tagQvoOneKeyEnterConfParam late{};
        CopyText(late.confId, id);
        late.confServerType = 1;
        SdkPrivateCallConfManager::EnterAnonymouseConf(late);
        EXPECT_THAT(Outcomes(), IsEmpty()) << id;
    }
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(third.User().IsWaiting());
}

TEST_F(Guest, HearsNoFailureOfAJoinGivenUp) {
    // The conference "404" does not exist, so its answer after 2 seconds is a failure. By then the
    // join to "1" is waiting for its own answer, due after 3 seconds, and must not take the
    // failure for its own.
    world.DelayNext("anonymous_auth", 2s);
    EXPECT_EQ(JoinQuickly("404"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("anonymous_auth", 3s);
    EXPECT_EQ(JoinQuickly("1"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

/// The account has no connection, and the library tries to make one from time to time. That must not replace
/// the guest's connection.
TEST_F(Guest, KeepsTheConnectionWhileTheAccountLogsInAgain) {
    // The account's login itself works, but its connection fails twice, so the library keeps
    // trying. The 145 seconds move the clock on so that an attempt can fall into the time in which
    // the guest's login is held up.
    for (int i = 0; i < 2; ++i) world.FailNext("start_wss", sim::kNoPermission);
    LogIn();
    OutcomesAfter(145s);
    world.DelayNext("anonymous_auth", 10s);
    EXPECT_EQ(JoinQuickly("1"), SDKERR_SUCCESS);
    // From here on only calls made during the guest's join are recorded. The last connection must
    // therefore be the guest's; an attempt for the account that came after it would show the
    // account's token.
    world.ClearCalls();
    EXPECT_THAT(OutcomesAfter(15s), ElementsAre("OnJoinConfSuccess"));
    const auto link = world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    EXPECT_STREQ(link.token, "token of guest");
}

/// The offline join was faster than the guest's login, so the join waited only for the offline join.
TEST_F(Guest, StaysOutAfterLeavingDuringTheOfflineJoin) {
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    SdkPrivateCallConfManager::SetGuaranteedIpAddresses("192.0.2.80");
    world.SetReachable(sim::kManagementServer, false);
    // The login gets no answer, and neither does the offline join. Both ways into the conference
    // are then open when the guest leaves.
    world.LoseNext("anonymous_auth");
    world.LoseNext("join_conf");
    EXPECT_EQ(JoinQuickly("1"), SDKERR_SUCCESS);
    Outcomes();
    // Makes sure that the offline join has really begun. Without it the rest would only repeat the
    // case of a guest who leaves during the login.
    ASSERT_EQ(Asked("join_conf"), 1u);
    qvo_conf_leave_conf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 411000114", kLeft));
    tagQvoOneKeyEnterConfParam late{};
    CopyText(late.confId, "1");
    late.confServerType = 1;
    SdkPrivateCallConfManager::EnterAnonymouseConf(late);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(conf.User().IsWaiting());
}

/// If the guest stayed logged in, the next joins of the account would be those of a guest.
TEST_F(Guest, IsLoggedOutWhenTheJoinIsRefused) {
    LogIn();
    world.RefuseNext("join_conf", 7);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 7"));
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The count covers both joins. This request belongs to a join with an account, so it would be
    // missing if the second join had still been made as a guest.
    EXPECT_EQ(Asked("get_conf_authinfo"), 1u);
}

/// The client may report late that the earlier guest is logged out.
TEST_F(Guest, IsLoggedOutDespiteALateLogoutReport) {
    LogIn();
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // In the second round this stands for the late report about the first guest, while the
        // second is in the conference. The library must not conclude that nobody is left to log
        // out: after the leave, the last connection must again be the account's.
        SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(CONFLOGIC_E_ANONYCONF_LOGOUT_SUCCESS, {});
        qvo_conf_leave_conf();
        Outcomes();
        const auto link = world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
        EXPECT_STREQ(link.token, "token of +99100001");
    }
}

/// The guest may have an account, and have logged out of it.
TEST_F(Guest, IsNotLoggedInWithAnAccountAfterABreak) {
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    // The break is raised after the guest has left, when there is no account that could be logged
    // in again. The count must stay the same, whatever the library would do for an account.
    const size_t logins = Asked("log_in");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, 414100003, 0);
    sim::Settle();
    EXPECT_EQ(Asked("log_in"), logins);
}

TEST_F(Guest, SendsMediaThroughTheProxy) {
    tagQvoAnonymousConfInfo info{};
    CopyText(info.confId, "1");
    CopyText(info.proxyServerUrl, "proxy.example");
    CopyText(info.proxyPassword, "open sesame");
    EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&info), SDKERR_SUCCESS);
    Outcomes();
    // The request sets no port and no user name for the proxy. They are passed on as "0" and as an
    // empty text, between the address and the password.
    EXPECT_THAT(world.LastCall("setNetworkProxy")->args,
                ElementsAre("proxy.example", "0", "", "open sesame"));
}

TEST_F(Guest, FollowsAServerThatHasMoved) {
    // This failure makes the library turn to another server and repeat the request within the same
    // join. The application hears only the success.
    world.FailNext("anonymous_auth", 111100012);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto server = world.LastCall("set_anonymous_server_params");
    EXPECT_STREQ(server->As<tagCONFCTRL_S_SERVER_INFO>().server_addr, "other.qvo.example");
}

TEST_F(Guest, JoinsOfflineWhenTheServersAreUnreachable) {
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    SdkPrivateCallConfManager::SetGuaranteedIpAddresses("192.0.2.80");
    world.SetReachable(sim::kManagementServer, false);
    // The login has no answer and the management server cannot be reached. The local and the
    // guaranteed address were set before, so the library can still join without a login.
    world.FailNext("anonymous_auth", sim::kNoAnswer);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// After a click on a link, the offline join begins only when the login has failed.
TEST_F(Guest, JoinsOfflineByALink) {
    world.AddConference({.id = "2", .password = "x", .hasWaitingRoom = true});
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    world.SetReachable(sim::kManagementServer, false);
    // The offline join must work with and without a guaranteed address. The link carries a random
    // that was registered with the password "x", but not the password itself, so the guest has
    // none to give.
    for (const char* guaranteed : {"", "192.0.2.80"}) {
        SCOPED_TRACE(guaranteed);
        SdkPrivateCallConfManager::SetGuaranteedIpAddresses(guaranteed);
        tagQvoLinkConfInfo link{};
        CopyText(link.confId, "2");
        sim::LoginServers::Authorise(
            "2", "x", [&](uint32_t, const std::string& random) { CopyText(link.random, random); });
        sim::Settle();
        world.FailNext("anonymous_conf", sim::kNoAnswer);
        EXPECT_EQ(qvo_conf_link_enter_conf(&link), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        OutcomesAfter(30s);
    }
}

/// The management server could not be reached when the guest was asked for the password.
TEST_F(Guest, JoinsWhenTheManagementServerIsBack) {
    world.AddConference({.id = "2", .password = "x", .hasWaitingRoom = true});
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    world.SetReachable(sim::kManagementServer, false);
    world.FailNext("anonymous_auth", sim::kNoAnswer);
    EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
    // The offline join reaches the conference, which refuses the missing password with the same
    // code that a wrong password gets.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070009"));
    world.SetReachable(sim::kManagementServer, true);
    EXPECT_EQ(Join("2", "x"), SDKERR_SUCCESS);
    // The first join after the server's return ends with this failure even though the password is
    // right. The next one, with the same arguments, gets in. The test fixes both results, so a
    // change to the way back from offline joins shows up here.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 414100070"));
    EXPECT_EQ(Join("2", "x"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(Guest, IsNotAskedToLogInAfterAnOfflineJoin) {
    // The callback below is a lambda without captures, because it is passed as a plain function,
    // so it can only reach static data. It is atomic because the callback may run on another
    // thread, and it is reset because a static outlives the test.
    static std::atomic<int> logins;
    logins = 0;
    world.AddConference({.id = "2"});
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    SdkPrivateCallConfManager::SetGuaranteedIpAddresses("192.0.2.80");
    world.SetReachable(sim::kManagementServer, false);
    world.FailNext("anonymous_auth", sim::kNoAnswer);
    EXPECT_EQ(Join("2"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    // Forces a reconnection on the library's own thread, which gives a second success. The rejoin
    // must not make the library believe that the guest had a login.
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    // Installed only now, so that just the events from the leave onwards are counted. The
    // comparison adds 1 for a request to log in again and 0 for other events.
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(logins, 0);
}

// ---- A slider and a code ----

std::string ReadFile(const std::string& path) {
    // The pictures contain line ends, zeros and the byte 0x1a, which text mode may change or take
    // for the end of the file on Windows. A file that cannot be opened gives an empty string.
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST_F(Guest, JoinsWithASliderAndAVerificationCode) {
    constexpr uint32_t kVerifyCodeNeeded = 111100011;
    constexpr uint32_t kSliderNeeded = 111100005;
    const auto heard = [&] {
        sim::Settle();
        return application.Heard();
    };
    // This failure is what the code is for. The library keeps the join, so the call with the code
    // at the end of the test does not have to name the conference again.
    world.FailNext("anonymous_conf", kVerifyCodeNeeded);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111100011"));

    world.FailNext("send_code", kSliderNeeded);
    EXPECT_EQ(qvo_conf_check_need_slider_auth("+99100002", "86"), SDKERR_SUCCESS);
    EXPECT_THAT(heard(), Contains("OnCheckNeedSliderAuthResultForAnonymous 0  {}"));
    const auto slider = application.Last<QVOSDK::tagSliderInfo>();
    // The lengths are given because the pictures contain zeros. Without them the first text would
    // end after 11 characters, and the second would be empty.
    EXPECT_EQ(ReadFile(slider.shadowImagePath), std::string("a picture\r\n\0\x1a with a hole", 25));
    EXPECT_EQ(ReadFile(slider.sliderImagePath), std::string("\0the piece\n", 11));

    // Another account of this computer may have put a symbolic link there. The library must not write through
    // it, and only the user may read the picture.
    namespace fs = std::filesystem;
    const TempFolder others;
    const std::string target = others.Path() + "/letter";
    std::ofstream(target) << "Dear Olivia";
    fs::remove(slider.shadowImagePath);
    fs::create_symlink(target, slider.shadowImagePath);
    world.FailNext("send_code", kSliderNeeded);
    EXPECT_EQ(qvo_conf_check_need_slider_auth("+99100002", "86"), SDKERR_SUCCESS);
    EXPECT_THAT(heard(), Contains("OnCheckNeedSliderAuthResultForAnonymous 0  {}"));
    EXPECT_EQ(ReadFile(target), "Dear Olivia");
    // Reading follows symbolic links. The letter has 11 characters and the picture 25, so this
    // size shows that the link was replaced by a new file.
    EXPECT_EQ(ReadFile(slider.shadowImagePath).size(), 25u);
    EXPECT_EQ(fs::status(slider.shadowImagePath).permissions(),
              fs::perms::owner_read | fs::perms::owner_write);

    EXPECT_EQ(qvo_conf_request_verifycode(120, 900), SDKERR_SUCCESS);
    EXPECT_THAT(heard(), Contains("OnRequestVerifycodeResult 0 "));
    // The two checks that were answered with a slider have each asked for a code, and the solved
    // slider asks a third time.
    EXPECT_EQ(Asked("send_code"), 3u);

    EXPECT_EQ(qvo_conf_join_anonymous_conf_by_verifycode("4711", 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(Guest, WaitsAtMostHalfAMinuteForACode) {
    const auto heardAfter = [&](std::chrono::milliseconds time) {
        // The first Settle() sends the request before the clock moves, so that the full time
        // counts. The second one delivers what has become due meanwhile.
        sim::Settle();
        sim::Clock::Advance(time);
        sim::Settle();
        return application.Heard();
    };
    for (const char* step : {"send_code", "get_slider", "check_slider"}) {
        SCOPED_TRACE(step);
        // Comparing with a std::string compares the text; two char pointers would be compared by
        // address. The flag selects both the call that leads to this step and the result it must
        // give.
        const bool isCheck = step == std::string("check_slider");
        world.DelayNext(step, 40s);
        if (step == std::string("get_slider")) {
            qvo_conf_refresh_slider();
        } else {
            isCheck ? qvo_conf_request_verifycode(120, 900)
                    : qvo_conf_check_need_slider_auth("+99100002", "");
        }
        const char* outcome = isCheck ? "OnRequestVerifycodeResult 414100003" : "OnCheckNeedSliderAuthResult";
        // The answer is due after 40 seconds. Nothing is heard for 29, the failure comes at 30,
        // and the late answer at 40 must not give a second result.
        EXPECT_THAT(heardAfter(29s), IsEmpty());
        EXPECT_THAT(heardAfter(1s), Contains(StartsWith(outcome)));
        EXPECT_THAT(heardAfter(10s), IsEmpty());
    }
}

/// The first request for a code had no answer, and the guest has joined with the second code.
TEST_F(Guest, HearsOneResultForACodeRequestedTwice) {
    world.FailNext("anonymous_conf", 111100011);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    world.LoseNext("send_code");
    qvo_conf_check_need_slider_auth("+99100002", "");
    OutcomesAfter(10s);
    qvo_conf_check_need_slider_auth("+99100002", "");
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(StartsWith("OnCheckNeedSliderAuthResultForAnonymous 0")));
    EXPECT_EQ(qvo_conf_join_anonymous_conf_by_verifycode("4711", 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The first request was made 10 seconds before the second and reaches its limit of 30 seconds
    // during this wait. It must end silently. The prefix below also matches the result for
    // anonymous joins, so neither form may appear.
    sim::Clock::Advance(30s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Not(Contains(StartsWith("OnCheckNeedSliderAuthResult"))));
}

/// In C, the join with a code has a notification of its own. The report that the code was sent may come too
/// late.
TEST_F(Guest, JoinWithACodeHasItsOwnNotification) {
    // The application stops listening through both C++ interfaces, so that this test looks only at
    // the C notifications.
    application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();
    application.Ignore<QVOSDK::IQvoPrivateConfMgrResultCallback>();
    static std::vector<unsigned int> answers;
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT ||
            id == UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT) {
            answers.push_back(id);
        }
    });
    world.FailNext("anonymous_conf", 111100011);
    EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    // The report that the code was sent does not arrive, but the user may have the code already.
    // The join with it must not wait for that report.
    world.LoseNext("send_code");
    qvo_conf_check_need_slider_auth("+99100002", "");
    Outcomes();
    EXPECT_EQ(qvo_conf_join_anonymous_conf_by_verifycode("4711", 0), SDKERR_SUCCESS);
    Outcomes();
    // The callback is a global setting of the library. It is removed before the check, so that it
    // does not collect anything after this test.
    qvo_set_uinotify_callback(nullptr);
    EXPECT_THAT(answers, ElementsAre(UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT,
                                     UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT));
}

// ---- Links ----

class Link : public Client {
protected:
    // The library has a single call for the name and is not told whose name it is. The tests also
    // use it while a guest is joining, when the library must decide this by itself.
    static void NameAccount(const char* name) {
        tagQvoNameInfo self{};
        CopyText(self.confName, name);
        EXPECT_EQ(qvo_conf_set_selfinfo(&self), SDKERR_SUCCESS);
    }
    static int JoinWithAccount(const char* confId) {
        const tagQvoConfAdvanceSet devices{};
        return qvo_conf_join_by_confid(confId, "", &devices);
    }
    /// Joins the next conference with the account, expects this name there, and logs the account out.
    void ExpectAccountToBeNamed(const char* name, const sim::Conference& next) {
        qvo_conf_leave_conf();
        Outcomes();
        EXPECT_EQ(JoinWithAccount(next.Id().c_str()), SDKERR_SUCCESS);
        // The account's own login may still be under way, as when it was delayed by 5 seconds. The
        // join waits for it, so some time is allowed here.
        EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_EQ(next.User().Name(), name);
        login.LogOut();
        Outcomes();
    }
    int Join(const char* password, uint32_t route, const char* confId = "1", const char* name = "") {
        tagQvoRandomConfInfo info{};
        CopyText(info.confId, confId);
        CopyText(info.passwordValue, password);
        info.linkJoinRoute = route;
        CopyText(info.nickName, name);
        return qvo_conf_link_enter_conf_with_password_value(&info);
    }

    sim::Conference conf = world.AddConference({.id = "1", .password = "x", .hasWaitingRoom = true});
};

TEST_F(Link, LeadsIntoTheConferenceByBothRoutes) {
    for (const uint32_t route : {0, 1}) {
        SCOPED_TRACE(route);
        EXPECT_EQ(Join("x", route), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // The calls add up over the rounds: 1 after route 0 and 2 after route 1. Both routes
        // therefore make exactly one such request for each join.
        EXPECT_EQ(world.Calls("anonymous_conf").size(), route + 1);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Link, AccountKeepsItsNameAndLogin) {
    const sim::Conference next = world.AddConference({.id = "2", .hasWaitingRoom = true});
    LogIn();
    NameAccount("Olivia");
    EXPECT_EQ(Join("x", 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    Outcomes();
    // The guest had a connection of its own. After the leave the account must be connected again
    // without another LogIn(), since the join below relies on it.
    const auto link = world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    EXPECT_STREQ(link.token, "token of +99100001");
    EXPECT_EQ(JoinWithAccount("2"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(next.User().Name(), "Olivia");
}

/// A click on the link has started the client, which logs the account in during the guest's join, or only
/// after that conference.
TEST_F(Link, AccountKeepsItsNameWhenLoggingInMeanwhile) {
    const sim::Conference next = world.AddConference({.id = "2", .hasWaitingRoom = true});
    // The delay goes to the account, whose login is requested before the guest's. The guest's join
    // takes 2 seconds, so a login of 1 second ends during it, and one of 5 seconds ends about 3
    // seconds after it.
    for (const auto loginTime : {1s, 5s}) {
        SCOPED_TRACE(loginTime.count());
        world.DelayNext("log_in", loginTime);
        world.DelayNext("anonymous_conf", 2s);
        LogIn();
        NameAccount("Olivia");
        EXPECT_EQ(Join("x", 0), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
        ExpectAccountToBeNamed("Olivia", next);
    }
}

/// The client has just logged the account in, and sets its name when the guest is joining already.
TEST_F(Link, GuestAndAccountHaveTheirOwnNames) {
    const sim::Conference next = world.AddConference({.id = "2", .hasWaitingRoom = true});
    for (const char* step : {"log_in", "join_conf"}) {
        SCOPED_TRACE(step);
        LogIn();
        // Set after LogIn(), so that it holds up the guest's step and not the account's. The
        // account's name then arrives while the guest is logging in or entering, and it must not
        // replace "Nora" in the conference.
        world.DelayNext(step, 3s);
        EXPECT_EQ(Join("x", 0, "1", "Nora"), SDKERR_SUCCESS);
        Outcomes();
        NameAccount("Olivia");
        EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_EQ(conf.User().Name(), "Nora");
        ExpectAccountToBeNamed("Olivia", next);
    }
}

TEST_F(Link, AccountKeepsTheNameSetDuringTheGuestsLogin) {
    const sim::Conference next = world.AddConference({.id = "2", .hasWaitingRoom = true});
    for (const bool isGivenUp : {true, false}) {
        SCOPED_TRACE(isGivenUp);
        LogIn();
        world.LoseNext("log_in");
        EXPECT_EQ(Join("x", 0, "1", "Nora"), SDKERR_SUCCESS);
        Outcomes();
        NameAccount("Olivia");
        if (!isGivenUp) {  // a client may change the name that the guest has typed
            // "Olivia" was set first and differs from what the guest has typed, so it belongs to
            // the account. "Nora" repeats the guest's name, and the change that follows it counts
            // as the guest's. In the end the guest is "Nora (guest)" and the account is still
            // "Olivia".
            for (const char* guest : {"Nora", "Nora (guest)"}) NameAccount(guest);
            tagQvoOneKeyEnterConfParam found{};
            CopyText(found.confId, "1");
            CopyText(found.confPwd, "x");
            found.confServerType = 1;
            SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_SUCCESS, {});
            SdkPrivateCallConfManager::EnterAnonymouseConf(found);
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
            EXPECT_EQ(conf.User().Name(), "Nora (guest)");
        }
        ExpectAccountToBeNamed("Olivia", next);
    }
}

/// The client may log the guest out before the library asks for it.
TEST_F(Link, AccountKeepsItsNameAfterTheGuestsLogout) {
    LogIn();
    NameAccount("Olivia");
    EXPECT_EQ(Join("x", 0, "1", "Nora"), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_EQ(conf.User().Name(), "Nora");
    // The guest is reported as logged out while still in the conference. The later leave finds no
    // guest to log out, yet the account must get its own name back.
    SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(CONFLOGIC_E_ANONY_CONF_UI_LOGOUT_SUCCESS, {});
    qvo_conf_leave_conf();
    Outcomes();
    const sim::Conference next = world.AddConference({.id = "2", .hasWaitingRoom = true});
    EXPECT_EQ(JoinWithAccount("2"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(next.User().Name(), "Olivia");
}

/// The guest stays in the conference, where the other participants must not learn the account's name.
TEST_F(Link, GuestKeepsTheNameInTheConferenceAfterALogout) {
    // This conference has no waiting room, so the guest is really present and the others see the
    // name.
    const sim::Conference open = world.AddConference({.id = "3", .password = "x"});
    for (const bool hasAccount : {false, true}) {
        SCOPED_TRACE(hasAccount);
        if (hasAccount) {
            LogIn();
            NameAccount("Olivia");
        }
        EXPECT_EQ(Join("x", 0, "3", "Nora"), SDKERR_SUCCESS);
        Outcomes();
        EXPECT_EQ(open.User().Name(), "Nora");
        SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(CONFLOGIC_E_ANONY_CONF_UI_LOGOUT_SUCCESS, {});
        // The rejoin makes the library enter again after the guest's login has ended. With an
        // account logged in, "Olivia" would be at hand, but the conference must still be given
        // "Nora".
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(10s);
        EXPECT_TRUE(open.User().IsPresent());
        EXPECT_EQ(open.User().Name(), "Nora");
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The guest leaves during a break that lasts longer than the time limit of a login. When it is over, the
/// login may be pausing before its next attempt.
TEST_F(Link, NextJoinDoesNotWaitAfterALongBreak) {
    world.AddConference({.id = "2", .hasWaitingRoom = true});
    for (const int breakTime : {30, 200}) {
        SCOPED_TRACE(breakTime);
        LogIn();
        EXPECT_EQ(Join("x", 0), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // The signalling breaks before the leave, so the change from the guest back to the account
        // has to be completed during or after the break.
        world.BreakSignalling();
        qvo_conf_leave_conf();
        // The time passes in steps of 10 seconds, 3 for the short break and 20 for the long one,
        // so that attempts and time limits are handled as they fall due.
        for (int time = 0; time < breakTime; time += 10) OutcomesAfter(10s);
        world.HealSignalling();
        Outcomes();
        EXPECT_EQ(JoinWithAccount("2"), SDKERR_SUCCESS);
        // No further time is allowed for the join. If the library sat out the pause before its
        // next attempt, no outcome would be heard yet.
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        const auto link = world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
        EXPECT_STREQ(link.token, "token of +99100001");
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Link, CanBeUsedAgainAfterAFailure) {
    // The link fails in three ways: by a wrong password, by a refused random and by a lost answer,
    // which ends after 30 seconds. None of them may leave a state behind that spoils the next use.
    EXPECT_EQ(Join("wrong", 1), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070009"));
    world.RefuseNext("get_link_conf_random", 7);
    EXPECT_EQ(Join("x", 1), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    world.LoseNext("get_link_conf_random");
    EXPECT_EQ(Join("x", 1), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(Join("x", 1), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The guest cannot be logged in, and does not know the password that the link stands for.
TEST_F(Link, WorksAlsoWithoutTheManagementServer) {
    qvo_conf_set_local_ip("192.0.2.10");
    LogIn();
    world.SetReachable(sim::kManagementServer, false);
    for (const uint32_t route : {0, 1}) {
        SCOPED_TRACE(route);
        // The guest's login has no answer, so both routes must fall back to joining offline. The
        // 30 seconds at the end of the round let its remaining work finish before the next route
        // is tried.
        world.FailNext("log_in", sim::kNoAnswer);
        EXPECT_EQ(Join("x", route), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        OutcomesAfter(30s);
    }
}

TEST_F(Link, DoesNotLeadToTheConferenceOfAnEarlierLink) {
    sim::Conference other = world.AddConference({.id = "2", .password = "x", .hasWaitingRoom = true});
    // The first delay belongs to the link to "1", which is given up, and the second to the link to
    // "2". At 2 seconds the old random arrives and must not be used; the success may come only
    // after that.
    world.DelayNext("get_link_conf_random", 2s);
    world.DelayNext("get_link_conf_random", 3s);
    EXPECT_EQ(Join("x", 1), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("x", 1, "2"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(other.User().IsWaiting());
}

/// A server gives the guest an id, and takes any client that knows this id for the guest. A link may lead to
/// a foreign server, which must not get the id.
TEST_F(Link, DoesNotTellAForeignServerTheGuestsId) {
    static std::string uuid;
    const auto uuidSentTo = [&](const char* siteUrl) {
        // A mark that no request has been seen. If the callback were not called, the test would
        // get "nothing" and fail, instead of taking an empty id for a good result.
        uuid = "nothing";
        tagQvoLinkConfInfo link{};
        CopyText(link.siteUrl, siteUrl);
        EXPECT_EQ(qvo_conf_link_enter_conf_with_verifycode(&link), SDKERR_SUCCESS);
        sim::Settle();
        qvo_conf_leave_conf();
        OutcomesAfter(5s);  // the test has replaced the client, which does not answer any more
        return uuid;
    };
    // The guest must have received an id before the test can show where it is sent. This join also
    // tells which server counts as the guest's own.
    EXPECT_EQ(Join("x", 1), SDKERR_SUCCESS);  // by a link to join.qvo.example
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const std::string home =
        world.LastCall("set_anonymous_server_params")->As<tagCONFCTRL_S_SERVER_INFO>().server_addr;
    qvo_conf_leave_conf();
    Outcomes();

    MsgCenter::GetInstance().SetSipCallback([](uint32_t event, int, int, void* data, int) {
        if (event == LOGIC_EVENT_GET_ANONYMOUS_CONF)
            uuid = static_cast<tagQvoAnonymousConfRequest*>(data)->uuid;
    });
    EXPECT_EQ(uuidSentTo("https://evil.example/j/1/abc"), "");
    EXPECT_EQ(uuidSentTo(("https://" + home + "/j/1/abc").c_str()), "guest-7");
    // In a URL, the part before the @ is a user name, so the host here is the foreign server
    // although the text begins with the known one. Comparing only the beginning of the address
    // would give the id away.
    EXPECT_EQ(uuidSentTo(("https://" + home + "@evil.example/j/1/abc").c_str()), "");
}

TEST_F(Link, UsesTheServerThatItNames) {
    tagQvoLinkConfInfo link{};
    CopyText(link.siteUrl, "https://join.qvo.example:8443/j/1/abc");
    CopyText(link.serverUrl, "meeting.qvo.example");
    link.serverPort = 443;
    EXPECT_EQ(qvo_conf_link_enter_conf_with_verifycode(&link), SDKERR_SUCCESS);
    // Conference "1" has no such random, so the join fails. The test needs only the server that
    // was asked.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111070005"));
    const auto server = world.LastCall("set_anonymous_server_params")->As<tagCONFCTRL_S_SERVER_INFO>();
    // The two addresses in the request disagree. The host comes from the link itself and not from
    // serverUrl, while the port is the 443 of serverPort and not the 8443 of the link.
    EXPECT_STREQ(server.server_addr, "join.qvo.example");
    EXPECT_EQ(server.server_port, 443);
}

}  // namespace
