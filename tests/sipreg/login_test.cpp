// What a client's login sets up in the lower libraries.

#include <future>

#include "conffactory/SipRegister.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/request_records.h"
#include "oko_confctrl/server_operations.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "qvo/service/conf_mgr.h"
#include "rtcadaptor/RTCEngine.h"
#include "sim/confctrl.h"
#include "sim/login.h"
#include "sim/notices.h"
#include "sipreg/client.h"
#include "support/careless.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Login = Client;

/// The sites of a login. All values are zero except for those that a test fills in.
struct Sites {
    // The token is filled here, so a login that a test leaves otherwise untouched still carries a
    // non-empty one.
    Sites() : login(std::make_unique<tagQvoLoginParam>()) { CopyText(login->token, "token"); }

    // Fills the next slot and counts it in numOfSite, so the order of the calls gives the index:
    // the first call fills sites[0]. The address comes from the region, as "near.ctrl" from
    // "near". Callers must not add more sites than the array holds. The reference points into
    // login and stays valid as long as that record does.
    tagQvoSipSite& Add(const char* region, int32_t priority = 1) {
        tagQvoSipRegisterParam& all = login->sipRegisterParam;
        tagQvoSipSite& site = all.sites[all.numOfSite++];
        CopyText(site.regionName, region);
        CopyText(site.httpProxyUri, std::string(region) + ".ctrl");
        site.priority = priority;
        return site;
    }
    /// Reports the login, and returns what conference control is told to connect to.
    tagCONFCTRL_S_START_WSS_PARAM Report() {
        // The call may change the record it is given, as it clears the proxy's password and the
        // pointers to texts. The connection is requested by another thread, so the call on record
        // is read only after everything has settled. There must have been a start_wss by then,
        // since the result is used without a check.
        SdkPrivateCallConfManager::ConfigAndRegisterSip(*login);
        sim::Settle();
        return sim::World::Get().LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    }
    // Reports the login anew at each call, so a test can change the record between two calls and
    // compare the regions.
    std::string Region() { return Report().serverParam.regionName; }

    std::unique_ptr<tagQvoLoginParam> login;
};

// A join before the login is accepted but held back. It gives no outcome and sends no join_conf
// until the login is through, and then completes without another call from the application.
TEST_F(Login, WaitingJoinGoesOnAfterIt) {
    world.AddConference({.id = "1", .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_TRUE(world.Calls("join_conf").empty());
    LogIn();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // This address comes from the login, as the test has set none itself.
    EXPECT_EQ(SdkPrivateCallConfManager::GetSipRegisteredIP(), "192.0.2.10");
}

/// The application reports the computer's address only when it changes, so the library has to take it from
/// the login.
TEST_F(Login, IsEnoughToJoinWithoutTheManagementServer) {
    world.AddConference({.id = "1"});
    LogIn();
    // Both obstacles are set up after the login, so that they meet the join alone. The join then
    // has neither an answer about the conference nor a management server to ask.
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    world.SetReachable(sim::kManagementServer, false);
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

// Follows the address through three sources: the login sets it, the application replaces it, and a
// later login without an address must leave the application's choice alone.
TEST_F(Login, RoomDeviceGetsTheComputersAddress) {
    // Starts a projection at each call and returns the address in that request. The address is
    // read from the request on record, since StartProjection itself does not return it.
    const auto told = [&] {
        const QVOSDK::tagStartProjectionParam device{.projectionCode = "1234"};
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->StartProjection(&device);
        sim::Settle();
        const auto request = world.LastCall("start_projection");
        return std::string(request->As<tagCONFCTRL_S_START_PROJECTION_PARAM>().localIp);
    };
    LogIn();
    EXPECT_EQ(told(), "192.0.2.10");
    qvo_conf_set_local_ip("203.0.113.7;2001:db8:1234:5678:9abc:def0:1234:5678;2001:db8:1234::10");
    EXPECT_EQ(told(), "203.0.113.7");
    Sites().Report();  // a login that names no address
    EXPECT_EQ(told(), "203.0.113.7");
}

/// On a computer with several addresses, the media engine would otherwise take any of them.
TEST_F(Login, EngineKeepsTheAddressesSetByTheApplication) {
    LogIn();
    qvo_conf_set_local_ip("203.0.113.7;203.0.113.8");
    Sites sites;  // a login that names no address
    sites.login->confMode = QVOSDK::CONF_SERVER_NMX;
    sites.Add("");
    sites.Report();
    // Unlike the request to a room device, the engine gets the whole list. A report without an
    // address must not replace it by an empty text.
    EXPECT_EQ(world.LastCall("setLocalIp")->args[0], "203.0.113.7;203.0.113.8");
    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    // Checked again after the join, because a conference's start could set the engine's address
    // anew.
    EXPECT_EQ(world.LastCall("setLocalIp")->args[0], "203.0.113.7;203.0.113.8");
}

// Shared by the joins below, which take no arguments. They have the same signature so that tests
// can list them in tables as plain function pointers.
const tagQvoConfAdvanceSet kNoDevices{};

// Only starts the join, as do the two functions below. SDKERR_SUCCESS means that the request was
// accepted. Whether the user gets in is known later from Outcomes().
int JoinById() {
    return qvo_conf_join_by_confid("1", "", &kNoDevices);
}
int JoinAsGuest() {
    const tagQvoAnonymousConfInfo guest{.confId = "1"};
    return qvo_conf_anonymous_enter_conf_with_confid(&guest);
}
int JoinByNonce() {
    const tagQvoNonceConfInfo nonce{.confId = "1"};
    return qvo_conf_join_conf_with_nonce(&nonce);
}

/// In a conference, the login of a guest or a nonce may be in use, or one at other servers. If the account's
/// own login took its place, the participants would see who the guest is, or the user would lose the link to
/// the conference's servers.
TEST_F(Login, IsRenewedAsItIsInUse) {
    // Each case names a way to join, the conference's servers, and the token and region that the
    // link must have inside. The default is the account's own link at home. A guest or a nonce
    // keeps its own token, and an account in region-2 keeps that region.
    const struct {
        int (*join)();
        sim::ConferenceInfo conf;
        std::string link = "token of +99100001, region-1";
    } kCases[] = {
        {&JoinById, {}},
        {&JoinById, {.corpId = "corp-2", .region = "region-2"}, "token of +99100001, region-2"},
        {&JoinById, {.region = "region-2"}, "token of +99100001, region-2"},
        {&JoinAsGuest, {}, "token of guest, region-1"},
        {&JoinByNonce, {}, "token of nonce, region-1"},
    };
    // Joins the token and the region of the latest connection into one text, such as "token of
    // guest, region-1", to compare with a case's expected link.
    const auto link = [&] {
        const auto start = world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
        return std::string(start.token) + ", " + start.serverParam.regionName;
    };
    // The three causes of a renewal: the servers ask for a new token, the link is refused, or the
    // application logs in again.
    enum class Reason { Token, RefusedLink, NewPassword };
    for (const Reason reason : {Reason::Token, Reason::RefusedLink, Reason::NewPassword}) {
        for (const auto& [join, info, expected] : kCases) {
            if (reason == Reason::NewPassword && join != &JoinById) continue;  // a guest has no password
            SCOPED_TRACE(expected + ", reason " + std::to_string(static_cast<int>(reason)));
            LogIn();
            OutcomesAfter(3min);  // a refused link is reported every 150 seconds
            // The case is constant, so the conference's number goes into a copy. All ways to join
            // ask for number 1.
            sim::ConferenceInfo named = info;
            named.id = "1";
            sim::Conference conf = world.AddConference(named);
            EXPECT_EQ(join(), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            // From here on, the calls on record belong to the renewal, so one log_in below means
            // that it happened exactly once.
            world.ClearCalls();
            if (reason == Reason::Token)
                sim::NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5);
            // The link is taken down first for the other two causes. That it is connected at the
            // end then shows that the renewal has built a new one.
            if (reason != Reason::Token) oko_confctrl_destory_wss_and_set_status();
            if (reason == Reason::RefusedLink) sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, 1);
            if (reason == Reason::NewPassword) login.LogIn();
            // No outcome means that the user has stayed in the conference throughout the renewal.
            EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
            EXPECT_EQ(world.Calls("log_in").size(), 1u);
            EXPECT_EQ(link(), expected);
            EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
            qvo_conf_leave_conf();
            OutcomesAfter(1s);
            // After the conference, the account's own link at home must be back in each case, even
            // if a guest or a nonce was in use before.
            EXPECT_EQ(link(), "token of +99100001, region-1");
            // The next round adds a conference with the same number and logs in afresh, so both
            // must be gone by then.
            conf.End();
            login.LogOut();
            Outcomes();
        }
    }
}

/// If the login names the region of a conference, the library switches the link there by itself.
TEST_F(Login, IsRenewedInTheRegionThatTheLibraryHasChosen) {
    LogIn();
    Sites sites;
    // The home site has the lower priority number and is therefore preferred. Its related strategy
    // "other" is the one that region-3 calls its own, which makes region-3 known to the link as a
    // related site.
    tagQvoSipSite& home = sites.Add("region-1", 0);
    home.relationStrategyNum = 1;
    CopyText(home.relationStrategyNames[0], "other");
    CopyText(sites.Add("region-3").selfStrategyName, "other");
    sites.Report();
    world.AddConference({.id = "1", .region = "region-3"});
    EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    // One switch shows that the library has moved the existing link, and has not reached region-3
    // by logging in there.
    EXPECT_EQ(world.Calls("switch_region_name").size(), 1u);
    const auto region = [&] {
        return std::string(
            world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>().serverParam.regionName);
    };
    // The renewal opens a new connection. It must name region-3, where the conference is, although
    // region-1 is still the preferred site of the reported login.
    sim::NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5);
    OutcomesAfter(1s);
    EXPECT_EQ(region(), "region-3");
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    EXPECT_EQ(region(), "region-1");
}

/// Another user may log in at the computer next.
TEST_F(Login, IsNotRepeatedForAJoinAfterTheLogout) {
    // The cases in another corporation or region would call for a login at other servers. A nonce
    // needs a login of its own in any case.
    const std::pair<int (*)(), sim::ConferenceInfo> kCases[] = {
        {&JoinById, {.corpId = "corp-2"}},    {&JoinById, {.region = "region-2"}},    {&JoinByNonce, {}},
        {&JoinByNonce, {.corpId = "corp-2"}}, {&JoinByNonce, {.region = "region-2"}},
    };
    for (const auto& [join, info] : kCases) {
        LogIn();
        login.LogOut();
        Outcomes();
        world.ClearCalls();
        sim::ConferenceInfo named = info;
        named.id = "1";
        sim::Conference conf = world.AddConference(named);
        EXPECT_EQ(join(), SDKERR_SUCCESS);
        // The join must come to some end within a second. Whether it succeeds is left open here,
        // since the test is about the logins.
        EXPECT_THAT(OutcomesAfter(1s), testing::SizeIs(1));
        qvo_conf_leave_conf();
        OutcomesAfter(1s);
        // A nonce may log in for itself, but the account may not. For a join by id, this means no
        // login at all, as none would be that of a nonce.
        for (const sim::Call& call : world.Calls("log_in")) EXPECT_EQ(call.args[0], "nonce");
        conf.End();
    }
}

/// A click on a link has started the client, which then logs the account in. It must not take the guest's
/// place in the conference.
TEST_F(Login, WaitsForTheEndOfAGuestsConference) {
    sim::Conference conf = world.AddConference({.id = "1"});
    for (const auto join : {&JoinAsGuest, &JoinByNonce}) {
        // Once with the guest inside, and once with the guest's login unanswered, so that the
        // guest never gets in.
        for (const bool isInside : {true, false}) {
            SCOPED_TRACE(isInside);
            if (!isInside) world.LoseNext("log_in");
            EXPECT_EQ(join(), SDKERR_SUCCESS);
            OutcomesAfter(1s);
            // The 7 marks that nothing has been told yet. A successful login tells 0, so the two
            // can be distinguished.
            std::atomic<uint32_t> told = 7;
            login.LogIn([&](uint32_t result) { told = result; });
            // Time moves in steps of a second, since each step lets the threads finish what has
            // become due before the next one. One jump of 50 seconds would not give work started
            // on the way its own time.
            for (int second = 0; second < 50; ++second) OutcomesAfter(1s);
            EXPECT_EQ(conf.User().IsPresent(), isInside);
            // While the guest is inside, the account's login is still waiting and has told
            // nothing. If the guest never got in, the login has stopped waiting within the 50
            // seconds and is through.
            EXPECT_EQ(told, isInside ? 7u : 0u);
            qvo_conf_leave_conf();
            OutcomesAfter(1s);
            // In the first case, leaving is what lets the login go on. In the second, its result
            // must simply stay the same.
            EXPECT_EQ(told, 0u);
            EXPECT_STREQ(world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>().token,
                         "token of +99100001");
            login.LogOut();
            Outcomes();
        }
    }
}

// Starts a conference of the user's own. Its success is reported as OnJoinConfSuccess, like that
// of a join, so the tests read both from Outcomes().
int Create() {
    const tagQvoCreateConfInfo info{.mediaType = 17};
    return qvo_conf_create_conf(&info);
}

/// After a guest's conference, the library has the guest's login until the account's own one is through. In
/// the next conference, the participants would take the user for the guest.
TEST_F(Login, IsAwaitedAfterAGuestsConference) {
    for (const auto join : {&JoinAsGuest, &JoinByNonce}) {
        for (const bool isCreating : {false, true}) {
            SCOPED_TRACE(isCreating);
            LogIn();
            sim::Conference conf = world.AddConference({.id = "1"});
            EXPECT_EQ(join(), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            // The account's login after the guest's conference takes 1.5 seconds. One second after
            // the end, only the end has been reported. Half a second later the login is through,
            // and the join or creation succeeds within the next second.
            world.DelayNext("log_in", 1500ms);
            if (isCreating) {
                // The creation is requested from inside a report to the application, while the
                // library is still telling it of the end. The call must be accepted there and wait
                // for the login like the join below.
                application.CallDuringReport(1, [] { EXPECT_EQ(Create(), SDKERR_SUCCESS); });
                conf.End();
            } else {
                qvo_conf_leave_conf();
                EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
            }
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre(testing::StartsWith("OnConfEnded")));
            OutcomesAfter(500ms);  // now the login is through
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            qvo_conf_leave_conf();
            login.LogOut();
            Outcomes();
            // In the other case, the conference was already ended above to bring about the report.
            if (!isCreating) conf.End();
        }
    }
}

/// If the login is refused or not answered, the creation goes on without it, as a join does.
TEST_F(Login, IsNotAwaitedForEverByACreation) {
    sim::Conference conf = world.AddConference({.id = "1"});
    for (const bool isRefused : {true, false}) {
        SCOPED_TRACE(isRefused);
        LogIn();
        EXPECT_EQ(JoinAsGuest(), SDKERR_SUCCESS);
        OutcomesAfter(1s);
        // The login that follows the guest's conference gets no answer, so nothing but a refusal
        // or the time limit can release the creation.
        world.LoseNext("log_in");
        qvo_conf_leave_conf();
        Outcomes();
        EXPECT_EQ(Create(), SDKERR_SUCCESS);
        // The clock has not moved since the creation was requested, so these are its first 28
        // seconds.
        EXPECT_THAT(OutcomesAfter(28s), IsEmpty());
        // The refusal comes in second 28, so the outcome in the next second is due to it and not
        // to the time limit.
        if (isRefused) SdkPrivateCallConfManager::SetLoginResult(SDKERR_LOGIN_REFUSED_FOR_GOOD);
        // The flag counts as 1 or 0. A refused login gives its one outcome here and none at the
        // end, while an unanswered one gives it only at the end.
        EXPECT_THAT(OutcomesAfter(1s), testing::SizeIs(isRefused));
        OutcomesAfter(1s);  // half a minute is over
        EXPECT_THAT(OutcomesAfter(1s), testing::SizeIs(!isRefused));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The service is busy, and many users join at the same time.
TEST_F(Login, IsNotHurriedByJoinsThatNeedNotWaitForIt) {
    world.AddConference({.id = "1"});
    LogIn();
    OutcomesAfter(3min);
    // More failures than five minutes can use up. By the pauses that
    // IsRepeatedAfterGrowingPausesWithoutAnAnswer checks, the first six take at least 31.5 seconds
    // together and later ones at least 30 seconds each, which gives about 15 attempts.
    for (int i = 0; i < 30; ++i) world.FailNext("log_in", 503);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, 414100003);
    // Five minutes bring the pauses between attempts to their longest, from 30 to 60 seconds.
    for (int i = 0; i < 60; ++i) OutcomesAfter(5s);
    world.ClearCalls();
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        OutcomesAfter(1s);
    }
    // The five joins take ten seconds altogether. With at least 30 seconds between attempts, at
    // most one falls into that time by itself, so a second one would have been caused by the
    // joins.
    EXPECT_LE(world.Calls("log_in").size(), 1u);
}

/// Some clients do not tell the result of each login, but only the login itself.
TEST_F(Login, IsNotAwaitedByACreationWhenItHasCome) {
    // The login is reported straight to the library and not through ClientLogin, so no result is
    // passed on. The report itself must be enough for the creation to go on.
    Sites sites;
    sites.Add("home");
    sites.login->sipRegisterParam.yelStatus = QVO_YEL_STATUS_LOGGED_IN;
    sites.login->confMode = 1;
    for (const bool isAnnounced : {false, true}) {
        SCOPED_TRACE(isAnnounced);
        // An announced login clears the earlier result first. Even then, the creation must not
        // wait for a result that never comes.
        if (isAnnounced) SdkPrivateCallConfManager::CleanLoginResult();
        sites.Report();
        EXPECT_EQ(Create(), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// Without the nonce's login, the user would join with that of the guest before.
TEST_F(Login, OfANonceIsNeededForItsJoin) {
    sim::Conference conf = world.AddConference({.id = "1"});
    LogIn();
    EXPECT_EQ(JoinAsGuest(), SDKERR_SUCCESS);
    OutcomesAfter(1s);
    for (int i = 0; i < 2; ++i) world.LoseNext("log_in");  // that of the account and that of the nonce
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(JoinByNonce(), SDKERR_SUCCESS);
    // Altogether 45 seconds, in two steps so that what falls due in the first 30 is done before
    // the clock moves on. The user must not be inside even when waiting for the nonce's login has
    // ended.
    OutcomesAfter(30s);
    OutcomesAfter(15s);
    EXPECT_FALSE(conf.User().IsPresent());
}

/// If an account may be logged in on one computer only, two computers would put each other out for ever.
TEST_F(Login, IsNotRepeatedWhenTheServersHaveEndedIt) {
    // The number is the kind of the servers' message. Kinds 0 and 3 end the login, and kind 1 does
    // not, so it checks that an unrelated message changes nothing. The last two cases have the
    // user at other servers when the login ends.
    const std::pair<uint32_t, sim::ConferenceInfo> kCases[] = {
        {0, {}}, {1, {}}, {3, {}}, {0, {.corpId = "corp-2"}}, {3, {.region = "region-2"}},
    };
    for (const auto& [kind, info] : kCases) {
        SCOPED_TRACE(std::to_string(kind) + info.corpId + info.region);
        sim::ConferenceInfo named = info;
        named.id = "1";
        sim::Conference conf = world.AddConference(named);
        const bool isEnd = kind != 1;
        std::atomic<uint32_t> told = 7;
        login.LogIn([&](uint32_t result) {
            EXPECT_FALSE(MsgMainThreadMgr::IsLogicThread());  // the application may wait for that thread
            told = result;
        });
        // The login tells 0 here. A later SDKERR_NOT_LOGGED_IN in the same variable can therefore
        // only come from the servers' message.
        sim::Settle();
        EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
        OutcomesAfter(1s);
        world.ClearCalls();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, 0, kind);
        // The end of the login also takes the user out of the conference, which is one outcome.
        // For kind 1 there is none.
        EXPECT_EQ(Outcomes().size(), isEnd);
        EXPECT_EQ(told, isEnd ? SDKERR_NOT_LOGGED_IN : SDKERR_SUCCESS);
        // A refused link normally leads to a new login. After an end by the servers it must not,
        // even three minutes later. For kind 1, the link is still connected, so the refusal gives
        // no reason for a login either.
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, 1);
        OutcomesAfter(3min);
        EXPECT_THAT(world.Calls("log_in"), IsEmpty());
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), isEnd ? 0u : kLinkConnected);
        login.LogOut();
        Outcomes();
        conf.End();
    }
}

// The counterpart of the test above. If the servers end the login of a guest or a nonce, the
// conference is over, but the account's own login is not concerned and takes its place again.
TEST_F(Login, ReturnsWhenTheServersHaveEndedAGuests) {
    sim::Conference conf = world.AddConference({.id = "1"});
    for (const auto join : {&JoinAsGuest, &JoinByNonce}) {
        std::atomic<uint32_t> told = 7;
        login.LogIn([&](uint32_t result) { told = result; });
        sim::Settle();
        EXPECT_EQ(join(), SDKERR_SUCCESS);
        OutcomesAfter(1s);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, 0, 0);
        OutcomesAfter(1s);
        EXPECT_FALSE(conf.User().IsPresent());
        // It has been 0 since the first login, so this shows that the application was not told of
        // an end that concerned only the guest.
        EXPECT_EQ(told, 0u);
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
        EXPECT_STREQ(world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>().token,
                     "token of +99100001");
        qvo_conf_leave_conf();
        login.LogOut();
        Outcomes();
    }
}

/// A guest's id and password must not go to the company whose conference the last user was in.
TEST_F(Login, LogoutEndsTheUseOfAnotherCompanysServers) {
    LogIn();
    world.AddConference({.id = "1", .corpId = "corp-2"});
    EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    Sites sites;
    // Leaves the library with another company's server as its last one, as it is while the user is
    // in that company's conference.
    CopyText(sites.Add("foreign").confUri, "foreign.example");
    CopyText(sites.login->corpId, "corp-2");
    sites.Report();
    login.LogOut();
    Outcomes();
    EXPECT_EQ(JoinAsGuest(), SDKERR_SUCCESS);
    const auto server = world.LastCall("set_anonymous_server_params")->As<tagCONFCTRL_S_SERVER_INFO>();
    // The guest must be sent to the usual server and not to foreign.example.
    EXPECT_STREQ(server.server_addr, "meeting.qvo.example");
}

// An answer must be matched to its login. Otherwise the first account's late token would replace
// the link of the account chosen since.
TEST_F(Login, LateAnswerIsIgnoredAfterTheChoiceOfAnotherAccount) {
    // Only the first login is slow. LogIn() does not move the clock, so this answer is still
    // outstanding when the second account logs in and connects at once.
    world.DelayNext("log_in", 2s);
    LogIn();
    login.SetAccount({.number = "+99100002"});
    LogIn();
    // The first answer arrives after two of these three seconds. Still only the second account's
    // connection may be on record.
    OutcomesAfter(3s);
    EXPECT_EQ(world.Calls("start_wss").size(), 1u);
    EXPECT_STREQ(world.LastCall("start_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>().token,
                 "token of +99100002");
}

TEST_F(Login, LateAnswerIsIgnoredAfterALogout) {
    world.DelayNext("log_in", 2s);
    LogIn();
    login.LogOut();
    sim::Settle();
    // Removes what the logout itself has caused, so that a connection found below could only come
    // from the late answer.
    world.ClearCalls();
    OutcomesAfter(3s);
    EXPECT_THAT(world.Calls("start_wss"), IsEmpty());
    // The logout must make only the old answer invalid. A new login still connects.
    LogIn();
    EXPECT_EQ(world.Calls("start_wss").size(), 1u);
}

/// The library hears of the logout later if its thread is busy, so it cannot refuse the answer by itself.
TEST_F(Login, LateAnswerToAGuestIsIgnoredAfterALogout) {
    world.AddConference({.id = "1"});
    for (const auto join : {&JoinAsGuest, &JoinByNonce}) {
        LogIn();
        world.DelayNext("log_in", 2s);
        EXPECT_EQ(join(), SDKERR_SUCCESS);
        // One of the answer's two seconds passes here, and the other while the library's thread is
        // blocked below.
        OutcomesAfter(1s);
        world.ClearCalls();
        std::promise<void> end, answered;
        // Keeps the library's thread busy until end is set, so the logout is waiting in its queue
        // when the answer arrives. Nothing may settle before then: Settle() waits until that
        // thread is idle, which would be for ever.
        PostToLogic("test", [&] { end.get_future().wait(); });
        login.LogOut();
        // Advances the clock directly, since OutcomesAfter() would settle first and hang.
        sim::Clock::Advance(1s);
        // A second request serves as a marker. Once its answer is here, the login's answer has
        // been delivered too, and the thread can be released.
        sim::LoginServers::SendCode("", [&](uint32_t) { answered.set_value(); });  // after the other answer
        // The wait has a limit, so that a missing answer fails the test and does not block it. The
        // thread is released in either case.
        EXPECT_EQ(answered.get_future().wait_for(5s), std::future_status::ready);
        end.set_value();
        // Also lets the posted task finish before the promises it refers to are destroyed at the
        // end of the round.
        OutcomesAfter(1s);
        EXPECT_THAT(world.Calls("start_wss"), IsEmpty());
    }
}

/// After a logout, the connection must end, or calls would go on ringing. The library must not repeat the
/// request if there is a new login by then.
TEST_F(Login, LogoutEndsTheConnectionAlsoAfterARefusal) {
    world.AddConference({.id = "1"});
    // What happens between the refused logout and its repetition: nothing, a new login of the
    // account, or a guest's join.
    const std::function<void()> kActions[] = {
        [] {},
        [&] { LogIn(); },
        [] {  // with a login of the guest's own
            const tagQvoAnonymousConfInfo guest{.confId = "1"};
            EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
        },
    };
    for (const auto& action : kActions) {
        LogIn();
        world.RefuseNext("destory_wss_and_set_status", 5);
        login.LogOut();
        sim::Settle();
        action();
        sim::Settle();
        // Cleared after the action, so that only repetitions of the request are counted and not
        // the refused one.
        world.ClearCalls();
        OutcomesAfter(1min);
        // The comparison picks out the first action, the one that does nothing. There the request
        // is repeated once. After a new login, a repetition would take down the new connection.
        EXPECT_EQ(world.Calls("destory_wss_and_set_status").size(), &action == kActions ? 1u : 0u);
    }
}

/// Without this connection, the user cannot join a conference, so the library asks again. If it is refused
/// twice, the library waits longer before the next request.
TEST_F(Login, IsRepeatedWhenConferenceControlRefusesToConnect) {
    world.AddConference({.id = "1"});
    // The request can go wrong in two ways, by a refused call or by a failure reported for it, and
    // both must lead to a repetition.
    const std::function<void()> refuse = [&] { world.RefuseNext("start_wss", 5); };
    const std::function<void()> fail = [&] { world.FailNext("start_wss", sim::kNoPermission); };
    for (const auto& [doNext, refusals] : {std::pair(refuse, 1), {fail, 1}, {refuse, 2}, {fail, 2}}) {
        // Keeps the rounds apart, so that the limit on repeated logins does not carry over from
        // the one before.
        OutcomesAfter(3min);
        for (int i = 0; i < refusals; ++i) doNext();
        world.ClearCalls();
        LogIn();
        OutcomesAfter(1min);
        // The first request and one repetition. With two refusals, the repetition has failed as
        // well, and no third request follows within this minute.
        EXPECT_EQ(world.Calls("start_wss").size(), 2u);
        if (refusals > 1) {
            OutcomesAfter(2min);
            // The third request comes in the two minutes after that. No refusal is left for it, so
            // it connects.
            EXPECT_EQ(world.Calls("start_wss").size(), 3u);
            EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
            continue;
        }
        const tagQvoConfAdvanceSet devices{};
        EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
    }
}

TEST_F(Login, IsRepeatedAsSoonAsTheLimitAllows) {
    LogIn();
    OutcomesAfter(3min);
    world.ClearCalls();
    // The second refusal comes 140 seconds after the first, which is within the limit of 150
    // seconds. It must be kept and not dropped: 11 seconds later, at 151 seconds, the second login
    // has been made.
    for (const auto pause : {140s, 11s}) {
        oko_confctrl_destory_wss_and_set_status();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, 1);
        OutcomesAfter(pause);
    }
    EXPECT_EQ(world.Calls("log_in").size(), 2u);
}

/// The link to the control server holds. Companies without a management server have only that one.
TEST_F(Login, IsRepeatedWhenTheLinkToTheManagementServerBreaksAgain) {
    LogIn();
    world.SetReachable(sim::kManagementServer, false);
    // A second break after 100 seconds falls within the limit of 150 seconds, and 51 seconds later
    // the limit is over. For the management server, the login is then made up for, which gives
    // two. For the control server it is not, as its link still stands.
    for (const auto& [event, logins] : {std::pair(CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT, 2u),
                                        {CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, 1u}}) {
        OutcomesAfter(3min);
        world.ClearCalls();
        for (const auto pause : {100s, 51s}) {
            sim::RaiseConfctrlEvent(event, 414100003);
            OutcomesAfter(pause);
        }
        EXPECT_EQ(world.Calls("log_in").size(), logins);
    }
}

/// The token has expired while the computer slept. The user's join makes the library connect at once, so the
/// refusal of the earlier attempt comes while the next one is running.
TEST_F(Login, IsRepeatedWhenARefusalComesDuringTheNextAttempt) {
    world.AddConference({.id = "1"});
    for (const bool isRefusedAgain : {true, false}) {
        SCOPED_TRACE(isRefusedAgain);
        LogIn();
        OutcomesAfter(3min);
        // Enough failures that the link cannot come back with the old token, however often it
        // tries during this round.
        for (int i = 0; i < 20; ++i) world.FailNext("create_wss_link", sim::kNoPermission);
        oko_confctrl_destory_wss_and_set_status();
        sim::Settle();
        world.ClearCalls();
        EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
        sim::Settle();
        // The join has started the next attempt, and the refusal raised below is that of the
        // earlier one. It must not cause a login while the link is still trying.
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkReconnecting);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, 1);
        sim::Settle();
        if (isRefusedAgain) {
            // Ends the running attempt too, so nothing remains to be waited for and the login
            // follows within five seconds.
            oko_confctrl_destory_wss_and_set_status();
        } else {  // the link goes on trying with the old token
            EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
            EXPECT_THAT(world.Calls("log_in"), IsEmpty());
        }
        EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
        // The join has waited through all of this. One login is enough to bring it through, within
        // the second below.
        EXPECT_EQ(world.Calls("log_in").size(), 1u);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// Without the connection, the user would be out of the conference after the next break.
TEST_F(Login, IsRepeatedDuringAConferenceWithAFailedConnection) {
    world.AddConference({.id = "1"});
    for (const bool isLoggedOut : {false, true}) {
        LogIn();
        EXPECT_EQ(JoinById(), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        OutcomesAfter(3min);
        // Two failures, for the request of the new login and for its first repetition, so the link
        // stays down for longer than the usual short pause.
        for (int i = 0; i < 2; ++i) world.FailNext("start_wss", sim::kNoPermission);
        LogIn();
        OutcomesAfter(1s);
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), 0u);
        if (isLoggedOut) login.LogOut();
        OutcomesAfter(3min);
        // The user is still in the conference, and the library connects again by itself within
        // three minutes. After a logout it must not, although the conference could seem a reason
        // to.
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), isLoggedOut ? 0u : kLinkConnected);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Login, IsNotRequestedForAFailedConnectionAfterALogout) {
    // Static, so that the callback below can count without a capture.
    static std::atomic<int> told;
    LogIn();
    login.LogOut();
    sim::Settle();
    // Counts the event by which the library asks the application for a new login. After a logout
    // there is no account it could log in, so the count must stay at zero.
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned int event, int, int, void*, int) { told += event == LOGIC_EVENT_WEBSOCKET_FAILED; });
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, 2);
    sim::Settle();
    EXPECT_EQ(told, 0);
}

TEST_F(Login, IsRepeatedWhenServersAskButNotAfterALogout) {
    using sim::NotifyAccount;
    // Three messages by which the servers ask for a new login. The third is used alone further
    // down, since during a conference its login has to wait.
    const std::function<void()> kReasons[] = {
        [] { NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5); },
        [] { NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_USERDATA>(5); },
        [] { NotifyAccount<CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE>(); },
    };
    // Settles and clears first, so that the count covers only the logins that the action causes
    // within a second.
    const auto loginsAfter = [&](const std::function<void()>& action) {
        sim::Settle();
        world.ClearCalls();
        action();
        OutcomesAfter(1s);
        return world.Calls("log_in").size();
    };
    LogIn();
    for (const auto& reason : kReasons) EXPECT_EQ(loginsAfter(reason), 1u);

    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("1", "", &devices);
    OutcomesAfter(1s);
    EXPECT_EQ(loginsAfter(kReasons[2]), 0u) << "the login must wait until the user has left the conference";
    // A login is still waiting for the end of the conference here. The logout must cancel it and
    // not release it.
    EXPECT_EQ(loginsAfter([&] { login.LogOut(); }), 0u);
    for (const auto& reason : kReasons) EXPECT_EQ(loginsAfter(reason), 0u);
}

// Reads the value on the library's own thread, so that it cannot change during the reading.
// Settling first lets a login or a departure under way finish.
std::string Corporation() {
    sim::Settle();
    return RunOnLogic("test", [] { return SipRegister::GetInstance().GetCorpId(); });
}

TEST_F(Login, UsersCorporationIsRestoredAfterTheConference) {
    LogIn();
    world.AddConference({.id = "1", .corpId = "corp-2"});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("1", "", &devices);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Corporation(), "corp-2");
    qvo_conf_leave_conf();
    // No second login by the application is needed: leaving is enough to bring back the user's own
    // corporation and link.
    EXPECT_EQ(Corporation(), "corp-1");
    EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
}

/// The user gives up the join while the login to the other corporation is under way. That login completes
/// after the one to the user's own servers.
TEST_F(Login, UsersCorporationIsRestoredAfterAJoinGivenUp) {
    LogIn();
    world.AddConference({.id = "1", .corpId = "corp-2"});
    // Delays the login to corp-2, which the join causes. The user leaves while the clock stands
    // still, so the answer comes two seconds after the return to corp-1 has begun and must not
    // change the corporation back.
    world.DelayNext("log_in", 2s);
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("1", "", &devices);
    Outcomes();
    qvo_conf_leave_conf();
    OutcomesAfter(3s);
    EXPECT_EQ(Corporation(), "corp-1");
}

/// The user waits in vain for the host of the other corporation's conference, and joins a conference of the
/// user's own corporation without leaving first.
TEST_F(Login, UsersCorporationIsRestoredAfterWaitingForTheHost) {
    constexpr uint32_t kHostNotThere = 111081006;
    LogIn();
    sim::Conference closed = world.AddConference({.id = "1", .waitsForHost = true, .corpId = "corp-2"});
    const sim::Conference own = world.AddConference({.id = "2"});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("1", "", &devices);
    OutcomesAfter(1s);
    EXPECT_EQ(Corporation(), "corp-2");
    // The host's arrival makes the library try again. This attempt is refused as well, so the user
    // goes on waiting at corp-2's servers when the next join begins.
    world.FailNext("join_conf", kHostNotThere);
    closed.Join({.name = "Olivia", .role = sim::Role::Host});
    Outcomes();
    EXPECT_EQ(qvo_conf_join_by_confid("2", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    // The join must first bring the user back to corp-1, as conference 2 belongs there.
    EXPECT_TRUE(own.User().IsPresent());
    EXPECT_EQ(Corporation(), "corp-1");
}

TEST_F(Login, LogoutRemovesTheUsersName) {
    const sim::Conference conf = world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    // Logs in and joins anew at each call, and returns the name by which the other participants
    // see the user.
    const auto nameInConference = [&] {
        LogIn();
        qvo_conf_join_by_confid("1", "", &devices);
        Outcomes();
        return conf.User().Name();
    };
    tagQvoNameInfo name{};
    CopyText(name.confName, "Ada");
    EXPECT_EQ(qvo_conf_set_selfinfo(&name), SDKERR_SUCCESS);
    // The name was set before this login, which must not replace it by the account's own name.
    // Only the logout below removes it.
    EXPECT_EQ(nameInConference(), "Ada");
    login.LogOut();
    Outcomes();
    EXPECT_EQ(nameInConference(), "Olivia") << "the next account has the name of its own login";
}

/// The application has to ask for the password, and a join must not wait for another attempt.
TEST_F(Login, TellsTheApplicationThatTheAccountIsRefused) {
    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    // The login keeps the callback and calls it again for later results, as at the end of this
    // test. The variable must therefore live as long as results can come.
    std::atomic<uint32_t> told = 7;
    const auto logIn = [&] {
        login.LogIn([&](uint32_t result) { told = result; });
        sim::Settle();
    };
    world.FailNext("log_in", sim::kWrongPassword);
    logIn();
    EXPECT_EQ(told, sim::kWrongPassword);
    qvo_conf_join_by_confid("1", "", &devices);
    // The join ends within a second. One that waits for a login to be repeated would show no
    // outcome yet.
    EXPECT_THAT(OutcomesAfter(1s), testing::SizeIs(1));
    qvo_conf_leave_conf();
    Outcomes();
    // Neither the time passed nor the join has repeated the refused password.
    EXPECT_EQ(world.Calls("log_in").size(), 1u);
    logIn();
    EXPECT_EQ(told, 0u);
    EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);

    // The user has changed the password on another computer, and the servers ask for a new login.
    world.FailNext("log_in", sim::kWrongPassword);
    sim::NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5);
    sim::Settle();
    // The application did not start this login, but it has to hear of the refusal, since only the
    // user can supply the new password.
    EXPECT_EQ(told, sim::kWrongPassword);
}

/// What the application has passed to the login may be gone by then.
TEST_F(Login, TellsNothingAfterItsEnd) {
    std::atomic<uint32_t> told = 7;
    world.DelayNext("log_in", 2s);
    // The object is gone at the end of this statement, while its answer is still two seconds away.
    // The callback must not be called after that, and the 7 shows that it was not.
    std::make_unique<ClientLogin>()->LogIn([&](uint32_t result) { told = result; });
    OutcomesAfter(3s);
    EXPECT_EQ(told, 7u);
}

/// Without a network, a failure may come at once. After an outage of the service, it may be busy, and all
/// clients would log in at the same moment if their pauses were equal.
TEST_F(Login, IsRepeatedAfterGrowingPausesWithoutAnAnswer) {
    constexpr auto kStep = 50ms;
    std::vector<std::chrono::milliseconds> firstPauses;
    for (int client = 0; client < 5; ++client) {
        // Three kinds of failure, three times each, make nine failed attempts, one for each pause
        // below. The tenth attempt succeeds.
        for (const uint32_t failure : {sim::kNoAnswer, 429u, 503u}) {
            for (int i = 0; i < 3; ++i) world.FailNext("log_in", failure);
        }
        world.ClearCalls();
        LogIn();
        // The longest permitted pause doubles from one second up to 60 seconds and then stays
        // there.
        for (const auto longest : {1s, 2s, 4s, 8s, 16s, 32s, 60s, 60s, 60s}) {
            const size_t attempts = world.Calls("log_in").size();
            std::chrono::milliseconds pause{0};
            // Moves on in small steps until another attempt is on record. The limit of twice the
            // longest pause keeps a missing attempt from looping for ever.
            for (; world.Calls("log_in").size() == attempts && pause < 2 * longest; pause += kStep)
                OutcomesAfter(kStep);
            // Each pause is chosen between half the longest one and the whole. The measurement can
            // be one step too long, so for 32 seconds it must lie between 16 and 32.05 seconds.
            EXPECT_GE(pause, longest / 2);
            EXPECT_LE(pause, longest + kStep);
            // This pause is compared between the clients because it has a wide range: in steps of
            // 50 ms, it can take some 320 values.
            if (longest == 32s) firstPauses.push_back(pause);
        }
        EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
        login.LogOut();
        Outcomes();
    }
    // Five pauses that are all equal would mean that nothing is random about them.
    EXPECT_NE(std::ranges::min(firstPauses), std::ranges::max(firstPauses));
}

/// While the last login holds, or when no account is logged in any more, no login is worth waiting for.
TEST_F(Login, JoinDoesNotWaitForARenewalOrAfterALogout) {
    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    LogIn();
    // The renewal never gets its answer. The join must succeed all the same, since the login
    // before it still holds.
    world.LoseNext("log_in");
    sim::NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5);
    sim::Settle();
    EXPECT_EQ(world.Calls("log_in").size(), 2u);
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    // Once with no login under way at the logout, and once with one that is never answered. The
    // join must come to an end within a second both times.
    for (const bool isLoginRunning : {false, true}) {
        if (isLoginRunning) {
            world.LoseNext("log_in");
            LogIn();
        }
        login.LogOut();
        Outcomes();
        qvo_conf_join_by_confid("1", "", &devices);
        EXPECT_THAT(OutcomesAfter(1s), testing::SizeIs(1));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The call may have been on its way when the account logged out.
TEST_F(Login, CallsForTheLastAccountDoNotRing) {
    sim::Conference conf = world.AddConference({.id = "1"});
    LogIn();
    login.LogOut();
    Outcomes();
    // The link is already down, so the call below is one that arrives after it.
    EXPECT_EQ(oko_confctrl_get_confctrl_status(), 0u);
    conf.CallUser("Olivia");
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
    // The call is declined towards the servers, and the application hears nothing of it.
    EXPECT_EQ(world.Calls("reject_conf").size(), 1u);
    EXPECT_EQ(world.Calls("clean_token").size(), 1u) << "the next join would connect as this account";
}

/// A client may tell the state of the gateway only by its own function, and the engine only with the login.
TEST_F(Login, CreationGoesOnWhenTheGatewayIsLoggedIn) {
    LogIn();
    Sites sites;
    // The record names the engine but leaves the gateway's state at zero. The creation has to wait
    // for that state, which setYelLoginStatus supplies later.
    sites.login->confMode = QVOSDK::CONF_SERVER_NMX;
    sites.Add("home");
    SdkPrivateCallConfManager::NotifyLogOut(false);
    sites.Report();
    SdkPrivateCallConfManager::DistributeCorpResource({.isVideo = 1});
    tagQvoCreateConfInfo info{.mediaType = 17};
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
    // Shows that the creation is really waiting, and that the success below is due to the
    // gateway's state.
    EXPECT_THAT(Outcomes(), IsEmpty());
    SdkPrivateCallConfManager::setYelLoginStatus(QVO_YEL_STATUS_LOGGED_IN);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

/// The same, but the first login of the process has not been told yet.
TEST_F(Login, CreationDoesNotBeginBeforeIt) {
    const tagQvoCreateConfInfo info{.mediaType = 17};
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
    // The reverse order of the test before: the gateway's state comes first, and the login that
    // names the engine after it. The state alone must not start the creation.
    SdkPrivateCallConfManager::setYelLoginStatus(QVO_YEL_STATUS_LOGGED_IN);
    EXPECT_THAT(Outcomes(), IsEmpty());
    Sites sites;
    sites.login->confMode = QVOSDK::CONF_SERVER_NMX;
    sites.Add("home");
    sites.Report();
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

// The lowest priority number wins, and the earlier site if two are equal: of 5, 2 and 2, the
// second site "near" is taken. A siteIndex other than zero overrides this.
TEST_F(Login, ConnectsToThePreferredOrTheNamedSite) {
    Sites sites;
    sites.Add("far", 5);
    sites.Add("near", 2);
    sites.Add("next", 2);
    EXPECT_EQ(sites.Region(), "near");
    // The index counts from 1, so 3 means "next" in sites[2]. With three sites, 4 names none, and
    // the region stays empty rather than falling back to the preferred one.
    sites.login->siteIndex = 3;
    EXPECT_EQ(sites.Region(), "next");
    sites.login->siteIndex = 4;
    EXPECT_EQ(sites.Region(), "");
    // Zero returns to the choice by priority, so only the count is wrong now. A count of 11 is not
    // accepted, and no site is used, not even one of the three filled in.
    sites.login->siteIndex = 0;
    sites.login->sipRegisterParam.numOfSite = 11;
    EXPECT_EQ(sites.Region(), "");
    EXPECT_EQ(sites.Report().serverFlags, 0u);
}

TEST_F(Login, SendsGuestsToTheSameSite) {
    Sites sites;
    CopyText(sites.Add("near").confUri, "near.example");
    CopyText(sites.Add("far", 5).confUri, "far.example:8443");
    // Names "far", although "near" has the better priority, so a guest who was sent by priority
    // alone would reach the wrong server.
    sites.login->siteIndex = 2;
    sites.Report();
    const tagQvoAnonymousConfInfo guest{.confId = "1"};
    EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    const auto server = world.LastCall("set_anonymous_server_params")->As<tagCONFCTRL_S_SERVER_INFO>();
    EXPECT_STREQ(server.server_addr, "far.example");
    // The port is split from the address "far.example:8443".
    EXPECT_EQ(server.server_port, 8443);
}

TEST_F(Login, PassesOnAllAddressesOfASite) {
    Sites sites;
    tagQvoSipSite& site = sites.Add("home");
    CopyText(site.httpProxyUri, "ctrl.example:8080");
    CopyText(site.backupHttpProxyUri, "backup.example:1");
    // The list starts with an empty entry, which is skipped. The control server gets the first
    // real one without its port, "first.example", while the related site below keeps the whole
    // text.
    CopyText(site.httpProxyDomain, ";first.example:7;second.example");
    CopyText(site.confUri, "mng.example");
    CopyText(site.signalProxyUri, "proxy.example");
    // Any value other than zero counts as on, and is passed on as 1.
    site.useConfCtrlSignalProxy = 7;
    // The first of the two access servers has no address, so the media server must be taken from
    // the second.
    site.numOfAccessServer = 2;
    CopyText(site.accessServers[1].msUri, "media.example:99");
    const auto start = sites.Report();
    const tagCONFCTRL_S_SERVER_PARAM& servers = start.serverParam;
    const tagCONFCTRL_S_SERVER_INFO& control = servers.confCtrlServer;
    EXPECT_STREQ(control.server_addr, "ctrl.example");
    EXPECT_EQ(control.server_port, 8080);
    // Unlike the main address, this one is passed on whole, with its port.
    EXPECT_STREQ(control.backup_server_addr, "backup.example:1");
    EXPECT_STREQ(control.domain, "first.example");
    EXPECT_STREQ(control.signal_proxy_server_addr, "proxy.example");
    // No port was given for the proxy nor for the management server below, so they get their
    // defaults, 8443 and 443.
    EXPECT_EQ(control.signal_proxy_server_port, 8443);
    EXPECT_STREQ(servers.confMngServer.server_addr, "mng.example");
    EXPECT_EQ(servers.confMngServer.server_port, 443);
    EXPECT_STREQ(servers.msServer.server_addr, "media.example");
    EXPECT_EQ(servers.isUseConfCtrlSignalProxy, 1u);
    EXPECT_EQ(servers.isUseWebsocketProxy, 0u);
    EXPECT_EQ(start.serverFlags, 3u);
    // The site names no related ones, and is then the only entry in its own list.
    ASSERT_EQ(servers.relationCount, 1);
    EXPECT_STREQ(servers.relations[0].confCtrlServer.domain, ";first.example:7;second.example");
}

TEST_F(Login, PassesOnTheRelatedSites) {
    Sites sites;
    tagQvoSipSite& home = sites.Add("home", 0);
    home.relationStrategyNum = 12;  // of which there is room for ten
    CopyText(home.selfStrategyName, "own");
    // The names alternate: "own" leads to the home site, and "north" to the sites one and three.
    for (int i = 0; i < 10; ++i) CopyText(home.relationStrategyNames[i], i % 2 ? "north" : "own");
    CopyText(sites.Add("one").selfStrategyName, "north");
    CopyText(sites.Add("two").selfStrategyName, "south");
    CopyText(sites.Add("three").selfStrategyName, "north");
    const auto servers = sites.Report().serverParam;
    std::vector<std::string> regions;
    for (int i = 0; i < servers.relationCount; ++i) regions.emplace_back(servers.relations[i].regionName);
    // The list starts with the site itself. Each pair of names then adds home, one and three, so 1
    // + 3 * 3 entries fill the ten places. Site two is missing because no name leads to "south".
    EXPECT_THAT(regions,
                ElementsAre("home", "home", "one", "three", "home", "one", "three", "home", "one", "three"));
}

TEST_F(Login, SetsTheProxyAgainOnlyWhenItHasChanged) {
    login.LogIn();
    sim::Settle();
    // Builds a new record for each report, as the call clears the password in it. Returns the
    // proxy settings that this report alone has caused.
    const auto report = [&](const char* corpId, const char* password) {
        tagQvoLoginParam param{};
        CopyText(param.token, "token");
        CopyText(param.corpId, corpId);
        CopyText(param.proxy.uri, "proxy.example");
        CopyText(param.proxy.password, password);
        world.ClearCalls();
        SdkPrivateCallConfManager::ConfigAndRegisterSip(param);
        // The password must not stay in the application's record after the call.
        EXPECT_STRNE(param.proxy.password, password);
        sim::Settle();
        return world.Calls("http_set_proxy");
    };
    const std::vector<sim::Call> first = report("corp-1", "secret");
    ASSERT_EQ(first.size(), 1u);
    EXPECT_STREQ(first[0].As<tagCONFCTRL_S_HTTP_PROXY_PARAM>().proxyPassword, "secret");
    EXPECT_THAT(report("corp-2", "secret"), IsEmpty());
    // Shows that the second report was taken over, although it did not set the proxy again.
    EXPECT_EQ(RunOnLogic("test", [] { return SipRegister::GetInstance().GetCorpId(); }), "corp-2");
    // A changed password is enough to set the proxy again, even if its address is the same.
    EXPECT_EQ(report("corp-2", "other").size(), 1u);

    // The media engine's settings are read on the library's thread. They must follow a login
    // without a proxy too, and not keep the last address.
    const auto rtcProxy = [] { return RunOnLogic("test", [] { return RtcSettings::Get().proxy.uri; }); };
    EXPECT_EQ(rtcProxy(), "proxy.example");
    tagQvoLoginParam withoutProxy{};
    SdkPrivateCallConfManager::ConfigAndRegisterSip(withoutProxy);
    EXPECT_EQ(rtcProxy(), "");
}

/// A proxy that a join names holds for that join only.
TEST_F(Login, KeepsItsProxyAfterAJoinWithAnother) {
    const auto proxyOfConferenceControl = [&] {
        return std::string(
            world.LastCall("http_set_proxy")->As<tagCONFCTRL_S_HTTP_PROXY_PARAM>().proxyServerUrl);
    };
    LogIn();
    // The join fails, but it has named the same proxy that the login below uses. That login must
    // still make the proxy its own.
    const tagQvoLinkConfInfo link{.proxyServerUrl = "proxy.example", .random = "unknown"};
    EXPECT_EQ(qvo_conf_link_enter_conf(&link), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    ClientLogin behindIt({.proxy = "proxy.example"});
    behindIt.LogIn();
    sim::Settle();
    EXPECT_EQ(proxyOfConferenceControl(), "proxy.example");
    EXPECT_TRUE(RunOnLogic("test", [] { return RtcSettings::Get().isProxyAllowed; }));

    // This join names no proxy and fails. Neither its beginning nor its end may leave conference
    // control without that of the login.
    const tagQvoAnonymousConfInfo guest{.confId = "404"};
    EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(proxyOfConferenceControl(), "proxy.example");
    const tagQvoLinkConfInfo offline{.siteUrl = "https://join.qvo.example/j/1", .isOfflineJoin = 1};
    // Here the join fails already in the call itself, a different way out that must leave the
    // login's proxy in place as well.
    world.RefuseNext("query_conf_info_for_join", 7);
    EXPECT_NE(qvo_conf_link_enter_conf_with_verifycode(&offline), SDKERR_SUCCESS);
    EXPECT_EQ(proxyOfConferenceControl(), "proxy.example");
    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    // The media engine is told separately from conference control, so it is checked on its own
    // when a conference starts.
    EXPECT_EQ(world.LastCall("setNetworkProxy")->args.front(), "proxy.example");
}

/// A guest joins in the company's network and names no proxy.
TEST_F(Login, LendsItsProxyToAGuest) {
    world.AddConference({.id = "1"});
    ClientLogin behindIt(
        {.proxy = "proxy.example", .proxyPassword = "sesame", .proxyPort = 8080, .proxyUserName = "me"});
    behindIt.LogIn();
    sim::Settle();
    const tagQvoAnonymousConfInfo guest{.confId = "1"};
    // Both ways for a guest to join take the same record and must behave alike.
    for (const auto join :
         {&qvo_conf_anonymous_enter_conf_with_confid, &qvo_conf_anonymous_quick_enter_conf}) {
        EXPECT_EQ(join(&guest), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        // Looks at every setting since the login, and not just the last, since a short time
        // without the proxy would already cut the guest off.
        for (const sim::Call& call : world.Calls("http_set_proxy"))
            EXPECT_STREQ(call.As<tagCONFCTRL_S_HTTP_PROXY_PARAM>().proxyServerUrl, "proxy.example");
        EXPECT_THAT(world.LastCall("setNetworkProxy")->args,
                    ElementsAre("proxy.example", "8080", "me", "sesame"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(Login, UsesTheAccountsNewValues) {
    LogIn();
    // The new values hold from the next login on. Of several addresses, the first one becomes the
    // registered address.
    login.SetAccount({.proxy = "proxy.example", .localIps = "198.51.100.7;192.0.2.10"});
    LogIn();
    EXPECT_EQ(SdkPrivateCallConfManager::GetSipRegisteredIP(), "198.51.100.7");
    EXPECT_EQ(world.LastCall("setNetworkProxy")->args.front(), "proxy.example");

    world.FailNext("log_in", sim::kNoAnswer);
    LogIn();
    // The account changes between a failed attempt and its repetition, which comes within a
    // second. The repetition must use the new address, although the application has not called
    // LogIn() again.
    login.SetAccount({.localIps = "203.0.113.7"});  // the computer has found another network
    OutcomesAfter(2s);
    EXPECT_EQ(SdkPrivateCallConfManager::GetSipRegisteredIP(), "203.0.113.7");
}

/// The proxy may be the only way to the servers. The guest also needs it when a verification code is asked
/// for first.
TEST_F(Login, GuestKeepsTheProxyOfTheJoin) {
    world.AddConference({.id = "1"});
    const tagQvoAnonymousConfInfo guest{
        .confId = "1", .proxyServerUrl = "proxy.example", .proxyPassword = "open sesame"};
    for (const bool needsCode : {false, true}) {
        SCOPED_TRACE(needsCode);
        LogIn();
        // Leaves out the login's own setting, so that the list below begins with the guest's join.
        world.ClearCalls();
        if (needsCode) world.FailNext("anonymous_conf", 111100011);
        qvo_conf_anonymous_enter_conf_with_confid(&guest);
        if (needsCode) {
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed 111100011"));
            qvo_conf_leave_conf();  // as the library does when a code's join takes too long
            Outcomes();
            world.ClearCalls();
            // This call carries only the code. The proxy and its password have to be remembered
            // from the join before, even though the user has left in between.
            qvo_conf_join_anonymous_conf_by_verifycode("4711", 0);
        }
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        std::vector<std::string> proxies;  // all that were set since the guest began to join
        for (const sim::Call& call : world.Calls("http_set_proxy")) {
            const auto proxy = call.As<tagCONFCTRL_S_HTTP_PROXY_PARAM>();
            proxies.push_back(std::string(proxy.proxyServerUrl) + ' ' + proxy.proxyPassword);
        }
        // Both settings are the guest's. An entry without a proxy between them would show that the
        // login's values had come back too early.
        EXPECT_THAT(proxies, ElementsAre("proxy.example open sesame", "proxy.example open sesame"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The media engine keeps its settings while a conference runs. After it, the engine gets those of the last
/// login.
TEST_F(Login, LastLoginHoldsAfterAConference) {
    LogIn();
    world.AddConference({.id = "1"});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("1", "", &devices);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    // Two logins with different engines are reported while the conference runs. After it, only the
    // second may take effect.
    constexpr std::pair<const char*, uint32_t> kLogins[] = {{"first", 1}, {"second", 5}};
    for (const auto& [user, mediaEngine] : kLogins) {
        tagQvoLoginParam param{};
        CopyText(param.token, user);
        CopyText(param.userId, user);
        param.confMode = mediaEngine;
        SdkPrivateCallConfManager::ConfigAndRegisterSip(param);
    }
    sim::Settle();
    qvo_conf_leave_conf();
    Outcomes();
    // The user's id shows which login the engine has received.
    EXPECT_EQ(RunOnLogic("test", NMXAdaptor::RtcGetUserId), "second");
}

TEST_F(Login, CanBeReportedSeveralTimes) {
    tagQvoLoginParam param{};
    // These two texts are allocated on the heap, and the call sets the pointers to null. The same
    // record can therefore be reported again without the old pointers being used twice.
    param.jwtToken = strdup("jwt");
    param.ulxVqeParam = strdup("");
    SdkPrivateCallConfManager::ConfigAndRegisterSip(param);
    EXPECT_EQ(param.jwtToken, nullptr);
    EXPECT_EQ(param.ulxVqeParam, nullptr);
    SdkPrivateCallConfManager::ConfigAndRegisterSip(param);
    // Repeats the login without a record, from what the library has kept.
    for (int i = 0; i < 2; ++i) SdkPrivateCallConfManager::ConfigAndRegSip();
    sim::Settle();
    // Two reports with the record and two without it: each connects, even if nothing has changed.
    EXPECT_EQ(world.Calls("start_wss").size(), 4u);
}

TEST_F(Login, TextsCanFillTheirFieldsToTheEnd) {
    const auto param =
        std::make_unique<tagQvoLoginParam>(BadRecord<tagQvoLoginParam>(BadInput::Unterminated));
    SdkPrivateCallConfManager::ConfigAndRegisterSip(*param);
    sim::Settle();
    const auto told = world.LastCall("setCaVerify");
    ASSERT_TRUE(told);
    // A text without an end is cut by one character to make room for the terminator, so a field of
    // n bytes gives n - 1 letters and nothing from the field behind it.
    EXPECT_EQ(told->args[1], std::string(sizeof param->tls.rootCertPath - 1, 'A'));
}

TEST_F(Login, HearsOfABrokenConnectionNowAndThen) {
    LogIn();
    // Static for the callback, which has no capture, and set to zero because a static would keep
    // its count if the test ran again in the same process.
    static std::atomic<int> told;
    told = 0;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned int event, int, int, void*, int) { told += event == LOGIC_EVENT_WEBSOCKET_FAILED; });
    // Moves the clock, raises the event and returns how often the application was told of it.
    // Reading the count also resets it, so each call starts from zero.
    const auto breakAfter = [](std::chrono::seconds time, uint32_t result, uint32_t event) {
        sim::Clock::Advance(time);
        sim::RaiseConfctrlEvent(event, result, 0);
        sim::Settle();
        return told.exchange(0);
    };
    for (const uint32_t event :
         {CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT}) {
        // A result of 0 is no break. The 151 seconds also put the limit from the event before
        // behind, so the next break is told at once.
        EXPECT_EQ(breakAfter(151s, 0, event), 0);
        EXPECT_EQ(breakAfter(0s, 414100003, event), 1);
        // After exactly 150 seconds, the break is still held back. One second later it is told, so
        // the one held back has not started the limit anew.
        EXPECT_EQ(breakAfter(150s, 414100003, event), 0);
        EXPECT_EQ(breakAfter(1s, 414100003, event), 1);
    }
}

}  // namespace
