// Joining a conference while the management server cannot be reached.

#include <atomic>
#include <functional>

#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/OfflineJoin.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "msgcenter/MsgCenter.h"
#include "oko_cfg.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/events.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "sim/telemetry.h"
#include "support/breakout_confs.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Puts the library where the management server cannot be reached but the conference's servers can,
// then checks how a join gets through. A test scripts the simulated world first (FailNext,
// DelayNext, LoseNext and RefuseNext act on coming requests), starts a join, and then reads
// Outcomes for what the app is told, Steps for the requests sent, and User().IsPresent() for the
// server's view. The order matters, because a script set after the join comes too late for it.
// Offline state lives in singletons that are touched through OnLogic, and what one join leaves
// there for the next is what many of the tests are about.
class JoiningOffline : public JoiningUser {
protected:
    explicit JoiningOffline(bool hasRtcEngine = false) : JoiningUser(hasRtcEngine) {
        OnLogic([] {
            OfflineJoin::GetInstance().SetLocalIp("192.0.2.100");
            OfflineJoin::GetInstance().SetBasicInfo({.originYelAddr = "gateway.qvo.example"});
        });
        world.SetReachable(sim::kManagementServer, false);
    }
    static void GuaranteeServers(const char* addresses) {
        OnLogic([=] { OfflineJoinTemplate::GetInstance().SetGuaranteedIpAddresses(addresses); });
    }
    /// The requests to find and to join a conference since the last call.
    std::vector<std::string> Steps() {
        // Lets work that is under way finish first, so that its requests are already in the list
        // when it is read.
        sim::Settle();
        std::vector<std::string> steps;
        for (const sim::Call& call : world.Calls()) {
            // Only these operations are kept, so other traffic does not disturb an ElementsAre.
            // The outer loop runs over the calls, which keeps the result in the order of sending,
            // with repeated requests listed repeatedly.
            for (const char* step :
                 {"get_conf_authinfo", "conf_mng_detect", "query_user_token", "start_confctrl_wss",
                  "query_conf_info_for_join", "link_join_auth_conf", "join_conf"}) {
                if (call.operation == step) steps.push_back(step);
            }
        }
        // Makes the next call start from here. Several tests call Steps() and drop the result just
        // to forget the requests of an earlier join.
        world.ClearCalls();
        return steps;
    }

    // The default target of the tests. Its password matters: Join("123") without one is refused
    // with kWrongPassword, which several tests use to get an offline join that fails late, after
    // the library has learnt about the servers.
    sim::Conference conf = world.AddConference({.id = "123", .password = "x"});
};

/// The client's login waits for the answer to each detection.
TEST_F(JoiningOffline, EachDetectionOfALoginIsAnsweredOnce) {
    // The callback captures nothing, so it can reach the list only if the list is static.
    static std::vector<std::pair<int, int>> s_answers;  // whether the server can be reached, and the number
    MsgCenter::GetInstance().SetSipCallback([](uint32_t event, int param1, int param2, void*, int) {
        if (event == LOGIC_EVENT_MNG_DETECTED) s_answers.emplace_back(param1, param2);
    });
    world.SetReachable(sim::kManagementServer, true);
    // The scripts apply to the requests in order: number 1 is lost, number 2 is answered after 40
    // s, and number 3 is answered at once. The answers therefore begin with (1, 3).
    world.LoseNext("conf_mng_detect");
    world.DelayNext("conf_mng_detect", 40s);
    for (const unsigned int number : {1, 2, 3}) SdkPrivateCallConfManager::ConfMngDetect(number);
    sim::Settle();
    EXPECT_THAT(s_answers, ElementsAre(std::pair(1, 3)));
    OutcomesAfter(29s);
    EXPECT_EQ(s_answers.size(), 1u);
    OutcomesAfter(1s);
    // After 29 s numbers 1 and 2 are still open. By 50 s each has been reported once as not
    // reachable, and the real answer to number 2, due at 40 s, has not added a fourth entry.
    OutcomesAfter(20s);
    EXPECT_THAT(s_answers, ElementsAre(std::pair(1, 3), std::pair(0, 1), std::pair(0, 2)));
    MsgCenter::GetInstance().SetSipCallback(nullptr);
}

TEST_F(JoiningOffline, BeginsIfManagementServerDoesNotAnswer) {
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    EXPECT_EQ(Join("123", "x"), SDKERR_SUCCESS);
    // There is no query_user_token and no start_confctrl_wss here, because the connection still
    // stands and the join can use it. OpensAConnectionIfThereIsNone shows the longer way.
    EXPECT_THAT(Steps(),
                ElementsAre("get_conf_authinfo", "conf_mng_detect", "query_conf_info_for_join", "join_conf"));
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// The usage event must be about the question for this link, and not about that of an earlier join.
TEST_F(JoiningOffline, LinkWithAPasswordCanBeJoined) {
    // Events of earlier tests would otherwise be counted in the size check below.
    sim::ClearTelemetry();
    tagQvoRandomConfInfo link{};
    CopyText(link.confId, "123");
    CopyText(link.passwordValue, "x");
    // A link with a password asks get_link_conf_random where a join by number asks
    // get_conf_authinfo, so this is the request that has to fail for the offline join to begin.
    world.FailNext("get_link_conf_random", sim::kNoAnswer);
    EXPECT_EQ(qvo_conf_link_enter_conf_with_password_value(&link), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto questions = sim::UserTracks("ut_event_sdk_offline_join_query_conf_token");
    ASSERT_EQ(questions.size(), 1u);
    EXPECT_THAT(questions[0].args, testing::HasSubstr(R"("confId":"123","port":443)"));
    EXPECT_TRUE(questions[0].milliseconds) << "the usage event has no duration";
}

/// The user gives up the first link. Its late answer must not lead to that conference.
TEST_F(JoiningOffline, OnlyTheLastLinkIsJoined) {
    const sim::Conference other = world.AddConference({.id = "456", .password = "x"});
    // The first link is given up after about 6 s, and its answer is due after 8 s, so it arrives
    // some 2 s into the second link's turn. The 12 s after the loop leave time for the second
    // link's own answer.
    for (int i = 0; i < 3; ++i) world.DelayNext("link_join_auth_conf", 8s);
    for (const char* confId : {"123", "456"}) {
        tagQvoRandomConfInfo link{};
        CopyText(link.confId, confId);
        // Both conferences have the same password. Mixing up the answers would thus really bring
        // the user into 123, and the check of conf.User() would show it.
        CopyText(link.passwordValue, "x");
        // In the first round there is nothing to leave. In the second this gives up link 123, and
        // Outcomes() then drops whatever that reports.
        qvo_conf_leave_conf();
        Outcomes();
        world.FailNext("get_link_conf_random", sim::kNoAnswer);
        EXPECT_EQ(qvo_conf_link_enter_conf_with_password_value(&link), SDKERR_SUCCESS);
        for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    }
    for (int i = 0; i < 12; ++i) OutcomesAfter(1s);
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_TRUE(other.User().IsPresent());
}

/// The user gives up a link. Its answer comes while the next join still looks for a server.
TEST_F(JoiningOffline, LinkThatUserGaveUpIsNotJoined) {
    const sim::Conference other = world.AddConference({.id = "456", .password = "x"});
    tagQvoRandomConfInfo link{};
    CopyText(link.confId, "123");
    CopyText(link.passwordValue, "x");
    world.FailNext("get_link_conf_random", sim::kNoAnswer);
    world.DelayNext("link_join_auth_conf", 8s);
    EXPECT_EQ(qvo_conf_link_enter_conf_with_password_value(&link), SDKERR_SUCCESS);
    for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    // Link 123 was started about 6 s ago and its answer is due at 8 s. The detection for 456 lasts
    // until about 10 s, so the old answer falls into it, when the new join has not yet chosen a
    // server.
    world.DelayNext("conf_mng_detect", 4s);
    EXPECT_EQ(Join("456", "x"), SDKERR_SUCCESS);
    for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_TRUE(other.User().IsPresent());
}

/// Without the management server, only the conference's own servers tell whether it has video.
TEST_F(JoiningOffline, CameraOpensOnlyInAVideoConference) {
    // Joins with the camera asked for, reads on the logic thread whether it is open, and leaves
    // again. The 30 s after leaving give the old conference time to end before the next call
    // joins.
    const auto hasCamera = [&](const char* confId) {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
        qvo_conf_join_by_confid(confId, "x", &devices);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        const bool isOpen = OnLogic([] { return DeviceManager::GetInstance().m_camDetail.IsOpen(); });
        qvo_conf_leave_conf();
        OutcomesAfter(30s);
        return isOpen;
    };
    world.AddConference({.id = "456", .password = "x", .isVideo = false});
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    EXPECT_TRUE(hasCamera("123"));
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    EXPECT_FALSE(hasCamera("456"));

    // In this deployment the normal join asks no management server, so no failing
    // get_conf_authinfo is scripted for these two joins. The same rule for the camera has to hold
    // on this path too.
    OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, 1);
    EXPECT_TRUE(hasCamera("123"));
    EXPECT_FALSE(hasCamera("456"));
    // The setting is global and would otherwise still apply in the tests that follow.
    OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, -1);
}

TEST_F(JoiningOffline, ProjectionToARoomDeviceOutlastsABreak) {
    const tagQvoConfAdvanceSet sender{.projectionRole = QVO_PROJECTION_SENDER};
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    qvo_conf_join_by_confid("123", "x", &sender);
    // The rejoin at the end of the first round leads to the state that the second round checks.
    // Outcomes() at the top of each round lets the join or rejoin finish before the role is read.
    for (const char* occasion : {"after the join", "after the break"}) {
        Outcomes();
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::projectionRole), QVO_PROJECTION_SENDER)
            << occasion;
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    }
}

TEST_F(JoiningOffline, UserReturnsFromClosedBreakoutConfToLockedConf) {
    constexpr uint32_t kCloses = 111500307;
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    Outcomes();
    const uint32_t host = conf.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
    oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host, 0, "123");
    Outcomes();
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    // The lock is set only after the user has been in the main conference and moved on to the
    // breakout conference, so it concerns nothing but the way back.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    // The next join_conf is the one sent by the rejoin below. It is refused with this code while
    // the user belongs to the breakout conference, and the library must then go back to conference
    // 123 despite the lock.
    world.FailNext("join_conf", kCloses);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(60s);
    EXPECT_TRUE(conf.User().IsPresent());
}

/// Normally the client's login sets a guest's name, and resets it. In an offline join the library has to do
/// both, also if the guest is refused. The next join must have the account's name again.
TEST_F(JoiningOffline, GuestsNameHoldsOnlyForTheGuestsJoin) {
    GuaranteeServers("192.0.2.1");
    // Runs one join and returns the name under which the server lists the user, or an empty string
    // if the user did not get in. It leaves and waits afterwards, so each call starts outside a
    // conference.
    const auto nameOf = [&](const std::function<void()>& join) {
        join();
        Outcomes();
        const std::string name = conf.User().IsPresent() ? conf.User().Record().name : "";
        qvo_conf_leave_conf();
        OutcomesAfter(30s);
        return name;
    };
    const auto joinAsGuest = [](const char* password) {
        tagQvoAnonymousConfInfo guest{};
        CopyText(guest.confId, "123");
        CopyText(guest.confPwd, password);
        CopyText(guest.nickName, "Nora");
        EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    };
    // The account's name is measured with an ordinary join before any guest has joined, so the
    // later comparisons do not depend on what the fixture calls the user.
    const std::string own = nameOf([&] { Join("123", "x"); });
    for (const char* password : {"x", "wrong"}) {
        // The first character tells the two passwords apart: "x" lets the guest in as Nora, while
        // "wrong" begins with 'w', so the guest is refused and the name is empty. In both cases
        // the ordinary join after it must show the account's name.
        EXPECT_EQ(nameOf([&] { joinAsGuest(password); }), *password == 'x' ? "Nora" : "");
        EXPECT_EQ(nameOf([&] { Join("123", "x"); }), own);
    }
}

/// The client logs the account in when the server can be reached again, and sets its name while the user is
/// still in the conference as a guest.
TEST_F(JoiningOffline, AccountsNameSetDuringAGuestsStayHoldsLater) {
    GuaranteeServers("192.0.2.1");
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "123");
    CopyText(guest.confPwd, "x");
    CopyText(guest.nickName, "Nora");
    EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    Outcomes();
    ASSERT_TRUE(conf.User().IsPresent());
    tagQvoNameInfo self{};
    CopyText(self.confName, "Olivia");
    // Leaving ends the guest's name. What comes back must be the name set here, and not one
    // remembered from before the guest joined, or the join below would not appear as Olivia.
    EXPECT_EQ(qvo_conf_set_selfinfo(&self), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    OutcomesAfter(30s);
    Join("123", "x");
    Outcomes();
    EXPECT_EQ(conf.User().Name(), "Olivia");
}

// The counterpart of BeginsIfManagementServerDoesNotAnswer. The same request fails, but the
// detection is answered, so the library stops there and reports the error of the normal join
// without asking a conference server.
TEST_F(JoiningOffline, DoesNotBeginIfManagementServerIsReachable) {
    world.SetReachable(sim::kManagementServer, true);
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kNoAnswer)));
    EXPECT_THAT(Steps(), ElementsAre("get_conf_authinfo", "conf_mng_detect"));
}

TEST_F(JoiningOffline, RepeatedJoinWithPasswordNeedsFewerRequests) {
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kWrongPassword)));
    Steps();
    // No failure is scripted for this join, and none is needed: after a refused password the
    // library still knows the server, and goes to it without get_conf_authinfo or a detection.
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(Steps(), ElementsAre("query_conf_info_for_join", "join_conf"));

    qvo_conf_leave_conf();
    OutcomesAfter(30s);
    Steps();
    Join("123", "x");
    // Leaving a joined conference ends that shortcut. This join begins with the normal question
    // again, which is answered this time, so no offline request follows.
    EXPECT_THAT(Steps(), ElementsAre("get_conf_authinfo", "join_conf"));
}

/// The link has no password, so the first join is refused. The user types the password, and the next join
/// uses what the library knows already.
TEST_F(JoiningOffline, JoinAfterAnOwnLinkNeedsFewerRequests) {
    tagQvoLinkJoinConfInfo link{};
    // The host is the gateway that the fixture sets with SetBasicInfo, which makes this a link of
    // the user's own site. ForeignServerOfALinkIsNotUsedLater has the case of another host.
    CopyText(link.siteUrl, "https://gateway.qvo.example/j/1");
    CopyText(link.confId, "123");
    SdkPrivateCallConfManager::JoinOfflineLinkConf(link);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kWrongPassword)));
    Steps();
    Join("123", "x");
    EXPECT_THAT(Steps(), ElementsAre("query_conf_info_for_join", "join_conf"));
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(JoiningOffline, OpensAConnectionIfThereIsNone) {
    oko_confctrl_destory_wss_and_set_status();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    // Without a connection, query_user_token and start_confctrl_wss take the place of
    // query_conf_info_for_join: the token comes first, since opening the connection needs it.
    EXPECT_THAT(Steps(), ElementsAre("get_conf_authinfo", "conf_mng_detect", "query_user_token",
                                     "start_confctrl_wss", "join_conf"));
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// A link may lead to a foreign server, which must not get the login's tokens.
TEST_F(JoiningOffline, ForeignServerOfALinkIsNotUsedLater) {
    const std::string wrongPassword = "OnJoinConfFailed " + std::to_string(sim::kWrongPassword);
    // These stand for the tokens of the login, the ones that must not be sent to a foreign server.
    OnLogic([] { OfflineJoin::GetInstance().SetCfgInfo({SecretText("jwt"), SecretText("gateway")}); });
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(wrongPassword));
    // Without this the last join could use the standing connection, no start_confctrl_wss would be
    // sent for it, and the check of the server's address would have nothing to look at.
    oko_confctrl_destory_wss_and_set_status();
    tagQvoLinkJoinConfInfo link{};
    CopyText(link.siteUrl, "https://foreign.example/j/1");
    CopyText(link.confId, "123");
    SdkPrivateCallConfManager::JoinOfflineLinkConf(link);
    EXPECT_THAT(Outcomes(), ElementsAre(wrongPassword));
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    // Has the same conference number as the foreign link just refused. A library that remembered
    // servers by number alone would now open its connection to foreign.example.
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto start = world.LastCall("start_confctrl_wss");
    ASSERT_TRUE(start);
    EXPECT_STRNE(start->As<tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM>().conf_control_server.server_addr,
                 "foreign.example");
}

/// The token for a join that was given up comes while the next join waits for its own. The answers do not
/// tell for which join a token is.
TEST_F(JoiningOffline, TokenOfAnEarlierJoinIsNotUsed) {
    world.AddConference({.id = "456"});
    oko_confctrl_destory_wss_and_set_status();
    // The delays apply in order: 2 s for the token of 123, and 3 s for that of 456.
    world.DelayNext("query_user_token", 2s);
    world.DelayNext("query_user_token", 3s);
    const auto join = [&](const char* confId) {
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        Join(confId, "x");
        EXPECT_THAT(Outcomes(), IsEmpty());
    };
    join("123");
    qvo_conf_leave_conf();
    Outcomes();
    Steps();
    join("456");
    // The token for 123 arrives in this span. If it were taken for that of 456, the join would
    // succeed now, which is too early.
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    // The list begins after the first join, so it also shows that the second join asks for a token
    // of its own and opens just one connection.
    EXPECT_THAT(Steps(), ElementsAre("get_conf_authinfo", "conf_mng_detect", "query_user_token",
                                     "start_confctrl_wss", "join_conf"));
}

/// The token for the link that was given up comes first. It must not be used with the password of that
/// conference.
TEST_F(JoiningOffline, TokenOfAnEarlierLinkIsNotUsed) {
    const sim::Conference other = world.AddConference({.id = "456", .password = "y"});
    oko_confctrl_destory_wss_and_set_status();
    // The second link starts about 2 s after the first, so the tokens are due at roughly 8 s and
    // 10 s. In between, only the wrong one is there. The passwords x and y differ, so mixing them
    // up keeps the user out of 456.
    for (int i = 0; i < 2; ++i) world.DelayNext("query_user_token", 8s);
    for (const auto& [confId, passwordValue] : {std::pair("123", "x"), std::pair("456", "y")}) {
        qvo_conf_leave_conf();
        Outcomes();
        tagQvoRandomConfInfo link{};
        CopyText(link.confId, confId);
        CopyText(link.passwordValue, passwordValue);
        world.FailNext("get_link_conf_random", sim::kNoAnswer);
        EXPECT_EQ(qvo_conf_link_enter_conf_with_password_value(&link), SDKERR_SUCCESS);
        for (int i = 0; i < 2; ++i) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    }
    for (int i = 0; i < 12; ++i) OutcomesAfter(1s);
    EXPECT_TRUE(other.User().IsPresent());
}

/// The connection for the join that was given up is ready while the next join waits for its token.
TEST_F(JoiningOffline, GuestDoesNotUseConnectionOfAnEarlierJoin) {
    GuaranteeServers("192.0.2.1");
    world.AddConference({.id = "456"});
    const auto join = [&](const char* confId) {
        tagQvoAnonymousConfInfo guest{};
        CopyText(guest.confId, confId);
        CopyText(guest.confPwd, "x");
        EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), IsEmpty());
    };
    // Holds up the connection of the guest who joins 123. It is ready after 2 s, while the guest's
    // join to 456 waits until 3 s for its token.
    world.DelayNext("start_confctrl_wss", 2s);
    join("123");
    qvo_conf_leave_conf();
    Outcomes();
    Steps();
    world.DelayNext("query_user_token", 3s);
    join("456");
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    // A guest's join opens a connection of its own although this test never closes the existing
    // one. With guaranteed servers it also goes ahead without get_conf_authinfo.
    EXPECT_THAT(Steps(),
                ElementsAre("conf_mng_detect", "query_user_token", "start_confctrl_wss", "join_conf"));
}

TEST_F(JoiningOffline, ChoosesAServerThatAnswers) {
    GuaranteeServers("192.0.2.1;192.0.2.2;192.0.2.3");
    world.SetReachable("192.0.2.1", false);
    // Forces the join to send start_confctrl_wss, whose parameter is where the chosen server can
    // be read.
    oko_confctrl_destory_wss_and_set_status();
    // The normal join never gets an answer, so a success can come only from the offline join.
    world.LoseNext("get_conf_authinfo");
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto start = world.LastCall("start_confctrl_wss");
    ASSERT_TRUE(start);
    // The second and the third server would both answer. The test expects the one that comes first
    // in the list after the unreachable 192.0.2.1.
    EXPECT_STREQ(start->As<tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM>().conf_control_server.server_addr,
                 "192.0.2.2");
}

/// In some networks only the region's signalling proxies can be reached.
class JoiningThroughAProxy : public JoiningOffline {
protected:
    // Members are initialised before this body runs, so m_folder has its path when it is used
    // here. The cached configuration is stored under the same host name that the base fixture sets
    // as the gateway, which is how the join finds it. The failing get_conf_authinfo serves one
    // join; a test that joins again scripts another.
    JoiningThroughAProxy() {
        using namespace commonutil;
        CommonUtil::getInst().SetUserDataPath(m_folder.Path());
        CommonUtilPrivateManager::getInst().SingleAddConfigCache({"gateway.qvo.example", R"({"serviceTp":
            {"siteInfoList": [{"priority": 1, "accessStrategy": {"service_access_node":
                {"httpProxyUri": "own.example", "regionProxyAddrs": "proxy.example"}}}]}})"});
        OnLogic([] { OfflineJoin::GetInstance().SetNetworkMode(1); });
        oko_confctrl_destory_wss_and_set_status();
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    }
    /// The server that was asked last, and given the conference's password.
    std::string LastAskedServer() {
        const auto question = world.LastCall("query_user_token");
        if (!question) return "";
        const auto server = question->As<tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM>().serverParam;
        // The brackets are needed. Without them the character ':' would be added to the address as
        // a number and move the pointer, and no text would be joined.
        return server.server_addr + (':' + std::to_string(server.server_port));
    }

private:
    TempFolder m_folder;
};

TEST_F(JoiningThroughAProxy, ServerIsAskedDirectlyIfProxyDoesNotAnswer) {
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(LastAskedServer(), "proxy.example:8443");
    qvo_conf_leave_conf();
    OutcomesAfter(30s);

    world.SetReachable("proxy.example", false);
    // The first join left a connection behind. If it stood, the second join would ask for no
    // token, and LastAskedServer() would still give the proxy.
    oko_confctrl_destory_wss_and_set_status();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    // Waits longer than for the first join, because the library notices the silent proxy only
    // after a while and then turns to the server itself, on port 443.
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(LastAskedServer(), "own.example:443");
}

/// A link may lead to a foreign server. A later join must not go there.
TEST_F(JoiningThroughAProxy, ServerOfAGivenUpLinkIsNotAsked) {
    world.SetReachable("proxy.example", false);  // the library needs a while to find that out
    tagQvoLinkJoinConfInfo link{};
    CopyText(link.siteUrl, "https://foreign.example/j/1");
    CopyText(link.confId, "999");
    SdkPrivateCallConfManager::JoinOfflineLinkConf(link);
    OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    Join("123", "x");
    // The link began 1 s before this join, so its wait for the silent proxy runs out during this
    // second and must have no effect. The join's own wait ends in the next second, and then
    // own.example is asked.
    EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(LastAskedServer(), "own.example:443");
}

TEST_F(JoiningOffline, NormalJoinEndsOnceAFailureIsReported) {
    GuaranteeServers("192.0.2.1");
    world.DelayNext("get_conf_authinfo", 5s);
    world.FailNext("query_conf_info_for_join", sim::kWrongPassword);
    Join("123", "x");
    // The offline join fails at once and its failure is reported. The good answer to
    // get_conf_authinfo arrives after 5 s, within the 60 s below, and must not bring the user in
    // after the app was told of a failure.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kWrongPassword)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf.User().IsPresent());
}

/// If the offline join fails, the normal one must neither wait for it nor fail because of it.
TEST_F(JoiningOffline, NormalJoinIgnoresAFailedOfflineJoin) {
    GuaranteeServers("192.0.2.1");
    // The offline join ends at its detection, without a word to the app. The only outcome is the
    // error of the normal join.
    world.RefuseNext("conf_mng_detect", 5);
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kNoAnswer)));

    // Here the offline join gets one step further before it is refused. Unlike a wrong password in
    // NormalJoinEndsOnceAFailureIsReported, this refusal is not reported, and the normal join
    // succeeds when its answer comes after 5 s.
    world.RefuseNext("query_conf_info_for_join", 5);
    world.DelayNext("get_conf_authinfo", 5s);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(JoiningOffline, NormalJoinGoesOnIfOfflineJoinFails) {
    GuaranteeServers("192.0.2.1");
    world.DelayNext("get_conf_authinfo", 1s);
    // Leaves the offline join waiting. The normal join has its answer after 1 s, but holds back as
    // long as the other is undecided, which is why both checks below expect silence.
    world.LoseNext("query_conf_info_for_join");
    Join("123", "x");
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    // Raises by hand the result that was lost. It ends the offline join as failed, and the normal
    // join goes on at once with the answer it already has.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_QUERY_CONF_INFO_FOR_JOIN_RESULT, sim::kNoAnswer);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// In this deployment, the normal join asks no management server, so it is the faster one.
TEST_F(JoiningOffline, EndsIfNormalJoinNeedsNoManagementServer) {
    GuaranteeServers("192.0.2.1");
    OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, 1);
    world.DelayNext("join_conf", 1s);
    Join("123", "x");
    // The offline join gets no further than its detection: no query_conf_info_for_join follows,
    // and there is a single join_conf, that of the normal join.
    EXPECT_THAT(Steps(), ElementsAre("conf_mng_detect", "join_conf"));
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, -1);
}

struct JoiningOfflineWithBothEngines : JoiningOffline {
    JoiningOfflineWithBothEngines() : JoiningOffline(true) {}
};

/// One of several management servers cannot be reached, but that of this conference can.
TEST_F(JoiningOfflineWithBothEngines, RtcConferenceIsJoinedNormally) {
    GuaranteeServers("192.0.2.1");
    world.AddConference({.id = "789", .password = "x", .engine = sim::MediaEngine::Rtc});
    world.DelayNext("get_conf_authinfo", 1s);
    // The normal join is done after 1 s, and this answer for the offline join comes after 5 s. The
    // quiet 60 s at the end show that it causes no second outcome.
    world.DelayNext("query_conf_info_for_join", 5s);
    Join("789", "x");
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// An offline join fails because it has no password. The user is then invited to the same conference, and the
/// rejoin after a break must not use the offline join.
TEST_F(JoiningOffline, RejoinAfterAnInvitationIsNotOffline) {
    ClientLogin login;
    login.LogIn();
    Outcomes();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kWrongPassword)));
    // The invitation is for the conference whose offline join has just failed. Its number matches
    // what that join left behind, so the number alone cannot tell the library that the offline
    // join is over.
    tagCONFCTRL_S_CONF_INCOMING_INFO call{.confServerType = QVOSDK::CONF_SERVER_NMX};
    CopyText(call.confId, "123");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING, 77, 78, call);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), testing::Contains("OnReconnectSuccessNotify 8"));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// After a break, the library uses an offline join again: with the tokens of the login (true), or with those
/// that the server gave (false).
class RejoiningOffline : public JoiningOffline, public testing::WithParamInterface<bool> {
protected:
    // Reports the broken connection first and then asks for the rejoin, both in one task on the
    // logic thread. The first call is what the app hears as OnStartReconnectNotify.
    static void BreakConnection() {
        OnLogic([] {
            ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                    BREAK_WEBSOCKET);
            ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT);
        });
    }
};

TEST_P(RejoiningOffline, ConnectionIsOpenedAgain) {
    if (GetParam()) {
        OnLogic([] { OfflineJoin::GetInstance().SetCfgInfo({SecretText("jwt"), SecretText("gateway")}); });
    }
    oko_confctrl_destory_wss_and_set_status();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    Steps();
    BreakConnection();
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8", "OnJoinConfSuccess"));
    const std::vector<std::string> steps = Steps();
    // The rejoin already has tokens and a server, so it opens the connection straight away, with
    // no detection or token query before it.
    EXPECT_EQ(steps.front(), "start_confctrl_wss");
    EXPECT_THAT(steps, testing::Not(testing::Contains("get_conf_authinfo")));
}

/// The user joined over a connection that still stood, with the tokens of the login or without them.
TEST_P(RejoiningOffline, RejoinNeedsNoMoreThanTheJoin) {
    if (GetParam()) {
        OnLogic([] { OfflineJoin::GetInstance().SetCfgInfo({SecretText("jwt"), SecretText("gateway")}); });
    }
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // Enough failures for two attempts, so that neither can go the normal way. The first attempt
    // also fails at query_conf_info_for_join, and the second has to succeed with the same server.
    for (int i = 0; i < 2; ++i) world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    world.FailNext("query_conf_info_for_join", sim::kNoAnswer);  // the second attempt asks the same server
    BreakConnection();
    // Other outcomes may come in between, depending on the attempts, so only these two are
    // required, in any order.
    EXPECT_THAT(OutcomesWithin(2 * kNextAttempt),
                testing::IsSupersetOf({"OnReconnectSuccessNotify 8", "OnJoinConfSuccess"}));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// What is kept for a rejoin must not be used for the next conference: its devices open as the user asks.
TEST_P(RejoiningOffline, NextJoinOpensTheDevicesThatUserChooses) {
    // The second round asks for the opposite of the first. If the devices kept for the first
    // round's rejoin were used again, the microphone would stay off and isMute would be 1 where 0
    // is expected.
    for (const uint32_t isOpenMic : {0, 1}) {
        const tagQvoConfAdvanceSet devices{.isOpenMic = isOpenMic};
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        EXPECT_EQ(qvo_conf_join_by_confid("123", "x", &devices), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), !isOpenMic);
        BreakConnection();
        EXPECT_THAT(Outcomes(), testing::Contains("OnReconnectSuccessNotify 8"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_P(RejoiningOffline, FailedRejoinIsNotReportedAsFailedJoin) {
    oko_confctrl_destory_wss_and_set_status();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // Refuses the connection for several attempts in a row. The user is already in the conference,
    // so the app must not be told that a join failed.
    for (int i = 0; i < 3; ++i) world.RefuseNext("start_confctrl_wss", 5);
    BreakConnection();
    EXPECT_THAT(Outcomes(), testing::Not(testing::Contains(testing::StartsWith("OnJoinConfFailed"))));
}

INSTANTIATE_TEST_SUITE_P(, RejoiningOffline, testing::Bool());

/// The user may give up during each step of an offline join.
class LeavingWhileJoiningOffline : public JoiningOffline, public testing::WithParamInterface<const char*> {};

TEST_P(LeavingWhileJoiningOffline, EndsTheJoin) {
    // With a standing connection the token query and the opening of a connection would be left
    // out, and two of the three parameters would delay nothing.
    oko_confctrl_destory_wss_and_set_status();
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    world.DelayNext(GetParam(), 5s);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), IsEmpty());
    qvo_conf_leave_conf();
    EXPECT_FALSE(Outcomes().empty());
    // The delayed answer arrives after 5 s, within this span. It must neither continue the join
    // nor report anything more.
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST_F(JoiningOffline, AsksForALoginAfterwardsUnlessUserLogsOut) {
    // Static because the callback captures nothing, and atomic because the callback need not run
    // on the test's thread.
    static std::atomic<int> logins;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    // Each way of ending is paired with the number of login requests it must cause. Leaving and
    // ending the conference cause one, and logging out causes none, since the user no longer wants
    // to be logged in.
    const std::pair<std::function<void()>, int> endings[] = {
        {[] { qvo_conf_leave_conf(); }, 1},
        {[] { qvo_conf_end_conf(QVO_END_CONF); }, 1},
        {[] { SdkPrivateCallConfManager::NotifyLogOut(false); }, 0},
    };
    for (const auto& [end, expected] : endings) {
        logins = 0;
        // Each round has a conference of its own, as the second one ends it for everybody. The
        // user joins with the host's password in order to be allowed to do so.
        const sim::Conference own = world.AddConference({.password = "x", .hostPassword = "host"});
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        Join(own.Id(), "host");
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        end();
        OutcomesAfter(30s);
        EXPECT_EQ(logins, expected);
    }
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

/// The user's next join waits for this login. If the conference refuses the user before the user was in, a
/// login is asked for only if the connection is gone.
TEST_F(JoiningOffline, AsksForALoginIfConferenceRefusesTheUser) {
    static std::atomic<int> logins;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    // In the first row join_conf is refused over the connection that stood before, which remains,
    // so no login is needed. In the second, joinRoom fails three times after the conference has
    // accepted the user, and in the third the join had to open its own connection. Both of these
    // ask for one login.
    const struct {
        const char* refusing;
        int tries;
        bool hasLink;
        int logins;
    } refusals[] = {{"join_conf", 1, true, 0}, {"joinRoom", 3, true, 1}, {"join_conf", 1, false, 1}};
    for (const auto& refusal : refusals) {
        SCOPED_TRACE(refusal.refusing + std::to_string(refusal.hasLink));
        if (!refusal.hasLink) oko_confctrl_destory_wss_and_set_status();
        logins = 0;
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        for (int i = 0; i < refusal.tries; ++i)
            world.FailNext(refusal.refusing, 7);  // the library tries other media servers
        Join("123", "x");
        EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
        EXPECT_EQ(logins, refusal.logins);
    }
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

TEST_F(JoiningOffline, AsksForALoginAfterWaitingForTheHost) {
    constexpr uint32_t kHostNotThere = 111081006;
    ClientLogin login;
    login.LogIn();
    Outcomes();
    static std::atomic<int> logins;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    for (const bool isInvited : {false, true}) {
        SCOPED_TRACE(isInvited);
        logins = 0;
        sim::Conference closed = world.AddConference({.password = "x", .waitsForHost = true});
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        Join(closed.Id(), "x");
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // The app was told of a success while the user was still waiting for the host. This
        // refusal after the host has come must therefore not be reported.
        world.FailNext("join_conf", kHostNotThere);
        closed.Join({.name = "Olivia", .role = sim::Role::Host});
        EXPECT_THAT(Outcomes(), IsEmpty());
        if (isInvited) {
            sim::InviteUser(closed, "Olivia");
            EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnConfEnded"), "OnJoinConfSuccess"));
        } else {
            Join("123", "x");
            EXPECT_THAT(Outcomes(), IsEmpty()) << "the join has to wait for the login";
            // Does what a finished login would do: it starts the join that was kept until then.
            // The invited user in the other branch gets in without that step.
            OnLogic([] { ConfJoinJudgement::GetInstance().JoinConfUsingCache(); });
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        }
        qvo_conf_leave_conf();
        OutcomesAfter(30s);
        // Exactly one request in both rounds: neither the invitation nor the waiting join may lose
        // it or cause a second one.
        EXPECT_EQ(logins, 1);
    }
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

TEST_F(JoiningOffline, AsksForALoginAfterABreakoutConf) {
    static std::atomic<int> logins;
    logins = 0;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join("123", "x");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
    Outcomes();
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    qvo_conf_leave_conf();
    OutcomesAfter(30s);
    // The user has been in two conferences and leaves from the breakout conference, but the
    // offline join must still be followed by one login request, not by none or two.
    EXPECT_EQ(logins, 1);
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

TEST_F(JoiningOffline, AsksForNoLoginAfterALogout) {
    static std::atomic<int> logins;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned event, int, int, void*, int) { logins += event == LOGIC_EVENT_LOGIN_AGAIN; });
    const sim::Conference own = world.AddConference({.password = "x", .hostPassword = "host"});
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    Join(own.Id(), "host");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The end of the conference stays unanswered, so it is still open when the logout comes.
    // Ending a conference normally asks for a login, and the logout has to cancel that.
    world.LoseNext("end_conf");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    SdkPrivateCallConfManager::NotifyLogOut(false);
    OutcomesAfter(30s);
    EXPECT_EQ(logins, 0);
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
}

/// The servers refuse a join that was given up while the next join waits for its answer. The answers do not
/// tell for which join they are.
TEST_F(JoiningOffline, RefusalOfAnEarlierJoinIsIgnored) {
    // No conference 404 exists, so its answer is a refusal, due after 2 s. The answer for 123 is
    // due after 3 s. The first check below covers the moment of the refusal, and the second that
    // of the right answer.
    for (const auto& [confId, delay] : {std::pair{"404", 2s}, std::pair{"123", 3s}}) {
        world.FailNext("get_conf_authinfo", sim::kNoAnswer);
        world.DelayNext("query_conf_info_for_join", delay);
        qvo_conf_leave_conf();
        Outcomes();
        Join(confId, "x");
        Outcomes();
    }
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
}

INSTANTIATE_TEST_SUITE_P(, LeavingWhileJoiningOffline,
                         testing::Values("conf_mng_detect", "query_user_token", "start_confctrl_wss"));

/// The normal and the offline join run at the same time, and only one of them reports.
struct Race {
    // Becomes part of the test's name, so it has to be unique and may hold only letters and
    // digits.
    const char* name;
    bool isManagementUp;
    const char* late;  ///< the operation whose answer comes later
    // Zero leaves get_conf_authinfo to succeed; any other value is the code it fails with.
    uint32_t authResult;
    std::string heard;
};
class JoiningNormallyAndOffline : public JoiningOffline, public testing::WithParamInterface<Race> {};

TEST_P(JoiningNormallyAndOffline, HasOneOutcome) {
    const Race& race = GetParam();
    GuaranteeServers("192.0.2.1;192.0.2.2");
    world.SetReachable(sim::kManagementServer, race.isManagementUp);
    world.DelayNext(race.late, 5s);
    if (race.authResult) world.FailNext("get_conf_authinfo", race.authResult);
    Join("123", "x");
    // Collects in three spans: at once, up to the late answer at 5 s, and a minute beyond it.
    // ElementsAre with one text then fails both if nothing was reported and if both joins
    // reported.
    std::vector<std::string> heard = Outcomes();
    for (const std::string& text : OutcomesAfter(5s)) heard.push_back(text);
    for (const std::string& text : OutcomesAfter(60s)) heard.push_back(text);
    EXPECT_THAT(heard, ElementsAre(race.heard));
}

const std::string kSuccess = "OnJoinConfSuccess";
// The text the app hears, unlike sim::kNoAnswer, which is the code inside it.
const std::string kNoAnswer = "OnJoinConfFailed " + std::to_string(sim::kNoAnswer);
// The last two rows differ only in whether the management server is up. If it is down, the offline
// join succeeds; if it is up, its answer to the detection rules the offline join out, and the
// error of the normal join is reported.
INSTANTIATE_TEST_SUITE_P(
    , JoiningNormallyAndOffline,
    testing::Values(Race{"LateAuthInfo", true, "get_conf_authinfo", 0, kSuccess},
                    Race{"LateDetection", true, "conf_mng_detect", 0, kSuccess},
                    Race{"LateAuthInfoWithoutManagement", false, "get_conf_authinfo", 0, kSuccess},
                    Race{"LateDetectionWithoutManagement", false, "conf_mng_detect", 0, kSuccess},
                    Race{"NoAnswerWithoutManagement", false, "conf_mng_detect", sim::kNoAnswer, kSuccess},
                    Race{"NoAnswer", true, "conf_mng_detect", sim::kNoAnswer, kNoAnswer}),
    [](const auto& race) { return std::string(race.param.name); });

}  // namespace
