// Who is in a conference without an account, or through a login for it alone, comes back after a break as
// well.

#include <algorithm>

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_cfg.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class GuestOn : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    GuestOn() : JoiningUser(true) { asked.clear(); }
    void ExpectToComeBack(const char* firstStep = "join_conf") {
        SdkPrivateCallConfManager::InitAndSetSipCallback(
            [](unsigned int event, int, int, void*, int) { asked.push_back(event); });
        const char* const joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
        for (const int failures : {0, 1, 2}) {
            SCOPED_TRACE(failures);
            world.ClearCalls();
            for (int i = 0; i < failures; ++i) world.FailNext(firstStep, sim::kNoAnswer);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            const std::vector<std::string> heard = HeardAfter(5s);
            EXPECT_EQ(heard.back(), "OnJoinConfSuccess") << testing::PrintToString(heard);
            EXPECT_EQ(world.Calls(joinRoom).size(), 1u);
            EXPECT_TRUE(conf.User().IsPresent());
        }
        EXPECT_THAT(HeardAfter(60s), IsEmpty());
    }

    /// The client's login is asked for this once, and not before the user is out of the conference for good.
    void ExpectAtTheEnd(unsigned int loginEvent) {
        EXPECT_EQ(std::ranges::count(asked, loginEvent), 0);
        qvo_conf_leave_conf();
        HeardAfter(5s);
        EXPECT_EQ(std::ranges::count(asked, loginEvent), 1);
    }

    static inline std::vector<unsigned int> asked;  ///< of the login, since the first break
    ClientLogin login;
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
};
INSTANTIATE_TEST_SUITE_P(, GuestOn, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

TEST_P(GuestOn, ComesBackAfterABreak) {
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "1");
    CopyText(guest.nickName, "Ada");
    EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    EXPECT_THAT(HeardAfter(5s), ElementsAre("OnJoinConfSuccess"));
    ExpectToComeBack();
    EXPECT_EQ(conf.User().Name(), "Ada");
}

TEST_P(GuestOn, ComesBackAfterAQuickJoin) {
    OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, 0);
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "1");
    EXPECT_EQ(qvo_conf_anonymous_quick_enter_conf(&guest), SDKERR_SUCCESS);
    EXPECT_THAT(HeardAfter(5s), ElementsAre("OnJoinConfSuccess"));
    ExpectToComeBack();
    ExpectAtTheEnd(LOGIC_EVENT_DEPLOY_MODE);
}

TEST_P(GuestOn, ComesBackAlsoWithANonce) {
    tagQvoNonceConfInfo nonce{};
    CopyText(nonce.confId, "1");
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&nonce), SDKERR_SUCCESS);
    EXPECT_THAT(HeardAfter(5s), ElementsAre("OnJoinConfSuccess"));
    ExpectToComeBack();
    ExpectToComeBack("get_conf_authinfo");
    ExpectAtTheEnd(LOGIC_EVENT_ANONYMOUS_LOGOUT);
}

}  // namespace
