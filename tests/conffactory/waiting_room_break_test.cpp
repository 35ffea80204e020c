// Breaks for whoever waits at the door, and what he comes in with.

#include "conffactory/broken_meeting.h"
#include "devicemgr/DeviceManager.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/media.h"
#include "qvo/private.h"
#include "sim/notices.h"
#include "support/engines.h"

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

ON_EACH_ENGINE(WaitingRoom);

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

/// The library below is busy for a moment.
TEST_P(WaitingRoom, IsLeftByWhoseRequestToComeInIsRefusedOnce) {
    world.RefuseNext("join_conf", 7);
    anna->LetIn(conf->User());
    OutcomesAfter(5s);
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The line is dead, and nobody has noticed. Only from inside he would bring his hand along.
TEST_P(WaitingRoom, TellsThatAHandWasNotRaisedThere) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Lose();
    sim::Settle();
    application.Heard();
    sim::Clock::Advance(20s);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::Contains("OnHandsUpResult " + std::to_string(sim::kNoAnswer) + "  1"));
    world.HealSignalling();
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

TEST_P(WaitingRoom, TellsItsNoticeAlsoWhenTheLineBreaksAsHeComes) {
    qvo_conf_leave_conf();
    Outcomes();
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    world.DelayNext("join_conf", 1s);
    Join("123");
    sim::Settle();
    world.BreakSignalling();
    for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
    world.HealSignalling();
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnWaitingRoomInfoNotify {}"));
}

/// The servers have given him up meanwhile. They tell it as they tell the end of a conference.
TEST_P(WaitingRoom, HasAPlaceForWhoseComputerHasSlept) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    const auto sleep = [&](std::chrono::minutes time) {
        world.BreakSignalling();
        sim::Settle();
        sim::Clock::MoveDate(time);
        conf->DropUser();
        world.HealSignalling();
        return Outcomes();
    };
    EXPECT_THAT(sleep(30min), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsWaiting());
    qvo_conf_leave_conf();
    Outcomes();
    Enter();  // as far as the door
    EXPECT_THAT(sleep(20h), ElementsAre(kReconnecting, "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
    Enter();
    EXPECT_THAT(sleep(30min), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
}

/// The host was faster than they.
TEST_P(WaitingRoom, HasAPlaceForWhomTheServersGiveUpAsHeIsLetIn) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    world.BreakSignalling();
    sim::Settle();
    anna->LetIn(conf->User());
    EXPECT_THAT(OutcomesAfter(40s), testing::IsEmpty());
    conf->DropUser();
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsWaiting());
}

/// They had let him in before, and no media room knows him any more.
TEST_P(WaitingRoom, IsLeftAlsoByWhomTheServersGiveUpBeforeTheyAnswer) {
    world.BreakSignalling();
    OutcomesAfter(2s);
    world.HealSignalling();
    Outcomes();
    world.DelayNext("join_conf", 3s);
    anna->LetIn(conf->User());
    sim::Settle();
    conf->DropUser();
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// Which he may have taken while the line was dead, or a host has given him.
TEST_P(WaitingRoom, KnowsHimByHisLastNameAfterABreak) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    const auto comeBack = [&] {
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        sim::Settle();
        world.HealSignalling();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        return conf->User().Name();
    };
    world.BreakSignalling();
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    EXPECT_EQ(comeBack(), "Nora");
    EXPECT_EQ(qvo_conf_attendee_change_name("Nina", QVO_RENAME_IN_CONF), 0);
    sim::Settle();
    oko_confctrl_chairman_rename(anna->Handle(), conf->User().Id().c_str(), "Nina B.",
                                 QVO_RENAME_IN_WAITING_ROOM);
    sim::Settle();
    EXPECT_EQ(comeBack(), "Nina B.");
}

/// As inside. His client may say that it is for the waiting room.
TEST_P(WaitingRoom, KnowsHimByTheNameThatHeTakesOnHisWayBackThere) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    for (const tagQvoRenameType type : {QVO_RENAME_IN_CONF, QVO_RENAME_IN_WAITING_ROOM}) {
        world.DelayNext("join_conf", 2s);
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        sim::Settle();
        const std::string name = type == QVO_RENAME_IN_CONF ? "Nora" : "Nina";
        EXPECT_EQ(qvo_conf_attendee_change_name(name.c_str(), type), 0);
        OutcomesAfter(2s);
        ASSERT_TRUE(conf->User().IsWaiting());
        EXPECT_EQ(conf->User().Name(), name);
    }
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
