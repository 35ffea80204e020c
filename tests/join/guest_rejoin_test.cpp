// Who is in a conference without an account, or through a login for it alone, comes back after a break as
// well.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class GuestOn : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    GuestOn() : JoiningUser(true) {}
    static inline bool s_isLoggedOut;
    static void WatchLogin(unsigned event, int, int, void*, int) {
        if (event == LOGIC_EVENT_ANONYMOUS_LOGOUT) s_isLoggedOut = true;
    }
    void ExpectToComeBack() {
        EXPECT_THAT(HeardAfter(5s), ElementsAre("OnJoinConfSuccess"));
        const char* const joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
        for (const int failures : {0, 1, 2}) {
            SCOPED_TRACE(failures);
            world.ClearCalls();
            for (int i = 0; i < failures; ++i) world.FailNext("join_conf", sim::kNoAnswer);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            const std::vector<std::string> heard = HeardAfter(5s);
            EXPECT_EQ(heard.back(), "OnJoinConfSuccess") << testing::PrintToString(heard);
            EXPECT_EQ(world.Calls(joinRoom).size(), 1u);
            EXPECT_TRUE(conf.User().IsPresent());
        }
        EXPECT_THAT(HeardAfter(60s), IsEmpty());
    }

    ClientLogin login;
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
};
INSTANTIATE_TEST_SUITE_P(, GuestOn, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

TEST_P(GuestOn, ComesBackAfterABreak) {
    tagQvoAnonymousConfInfo guest{};
    CopyText(guest.confId, "1");
    CopyText(guest.nickName, "Ada");
    EXPECT_EQ(qvo_conf_anonymous_enter_conf_with_confid(&guest), SDKERR_SUCCESS);
    ExpectToComeBack();
    EXPECT_EQ(conf.User().Name(), "Ada");
}

TEST_P(GuestOn, ComesBackAlsoWithANonce) {
    tagQvoNonceConfInfo nonce{};
    CopyText(nonce.confId, "1");
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&nonce), SDKERR_SUCCESS);
    ExpectToComeBack();

    s_isLoggedOut = false;
    SdkPrivateCallConfManager::InitAndSetSipCallback(&WatchLogin);
    world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(HeardAfter(5s), testing::Contains("OnJoinConfSuccess"));
    EXPECT_FALSE(s_isLoggedOut);
}

}  // namespace
