// Breaks for whoever waits at the door, and what he comes in with.

#include "conffactory/broken_meeting.h"
#include "devicemgr/DeviceManager.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/media.h"
#include "qvo/private.h"
#include "sim/notices.h"

namespace {

using testing::ElementsAre;

class WaitingRoom : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    WaitingRoom() : BrokenMeeting({.engine = GetParam()}) {
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
        EXPECT_TRUE(conf->User().IsWaiting());
    }
};

INSTANTIATE_TEST_SUITE_P(, WaitingRoom, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

TEST_P(WaitingRoom, IsLeftWithTheMicrophoneClosedThere) {
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    anna->LetIn(conf->User());
    Outcomes();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_TRUE(IsMuted());
}

TEST_P(WaitingRoom, IsLeftWithTheCameraClosedWhileNobodyLooksAtTheApplication) {
    SdkPrivateCallConfManager::SwitchToBackground();
    anna->LetIn(conf->User());
    OutcomesAfter(20s);
    SdkPrivateCallConfManager::SwitchToForeground();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(HasCamera());
    EXPECT_FALSE(GetDevices().m_camDetail.IsOpen());
}

/// He was inside before, and has not crashed.
TEST_P(WaitingRoom, IsNotOfferedToComeBackToWhoIsRefusedThere) {
    qvo_conf_leave_conf();
    Outcomes();
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("123", "", &devices);
    Outcomes();
    EXPECT_EQ(Offered(), "123");
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    world.FailNext("join_conf", 7);
    anna->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnConfEndedNotify")));
    EXPECT_EQ(Offered(), "");
}

/// The host is faster than the answer to the join.
TEST_P(WaitingRoom, IsLeftAtOnceByWhoIsLetInBeforeHeKnowsThatHeWaits) {
    qvo_conf_leave_conf();
    Outcomes();
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    world.DelayNext("join_conf", 3s);
    Join("123");
    sim::Settle();
    ASSERT_TRUE(conf->User().IsWaiting());
    anna->LetIn(conf->User());
    OutcomesAfter(3s);
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(WaitingRoom, KeepsWhatTheUserWants) {
    const auto comeBack = [&] {
        world.ClearCalls();
        anna->LetIn(conf->User());
        Outcomes();
        EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
        EXPECT_TRUE(world.LastCall("open_subtitle"));
    };
    EXPECT_EQ(WatchAnna(), 0);  // at the door
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    comeBack();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    comeBack();
}

TEST_P(WaitingRoom, HasAPlaceForHimAlsoWhenTheServersHaveForgottenHim) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    ASSERT_TRUE(conf->User().IsWaiting());
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(WaitingRoom, DoesNotSilenceTheConferenceBehindIt) {
    anna->LetIn(conf->User());
    Outcomes();
    const std::string operation =
        GetParam() == sim::MediaEngine::Nmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    ASSERT_TRUE(world.LastCall(operation));
    EXPECT_THAT(world.LastCall(operation)->args, ElementsAre("0"));
}

}  // namespace
