// Only the media room is rejoined, and not the whole conference.

#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/broken_meeting.h"
#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/data.h"
#include "sim/confctrl.h"
#include "sim/telemetry.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The first list of participants may arrive while the media room is being rejoined. The usage event of the
/// join must be sent all the same.
TEST_F(MediaRoomRejoin, SendsTheUsageEventOfTheJoin) {
    qvo_conf_leave_conf();
    Outcomes();
    world.LoseNext("report_joinconf");
    Enter();
    sim::ClearTelemetry();
    const auto told = [] { return sim::UserTracks("ut_event_sdk_join_conf_remote").size(); };
    DuringMediaRejoin([&] {
        EXPECT_EQ(told(), 0u);
        const uint32_t handle = ConfHandle();
        tagCONFCTRL_S_PARTICIPANT self = conf->User().Record();
        tagCONFCTRL_S_CONF_STATUS list{};
        list.participantCount = 1;
        list.participants = &self;
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, handle, 0, list);
        sim::Settle();
    });
    EXPECT_EQ(told(), 1u);
}

TEST_F(MediaRoomRejoin, EndsInTheWaitingRoom) {
    DuringMediaRejoin([&] { anna->MoveToWaitingRoom(conf->User()); });
    OutcomesAfter(3s);
    anna->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_F(MediaRoomRejoin, VoiceAssistantListensAgainAfterTheWaitingRoom) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    Outcomes();
    world.ClearCalls();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_EQ(world.Calls("registerSpecifyNodesVqeObserver").size(), 2u);  // off, and on again
}

/// The engine may forget its observers with the room. It may also have refused the voice assistant's before.
TEST_F(MediaRoomRejoin, VoiceAssistantListensAgain) {
    world.RefuseNext("registerSpecifyNodesVqeObserver", 5);
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    for (int rejoin = 0; rejoin < 2; ++rejoin) {
        Outcomes();
        world.ClearCalls();
        conf->RejoinMedia(1);
        OutcomesAfter(5s);
        const auto calls = world.Calls("registerSpecifyNodesVqeObserver");
        ASSERT_FALSE(calls.empty());
        EXPECT_EQ(calls.size(), rejoin == 0 ? 1u : 2u);  // off, if it was on, and on again
    }
}

/// The engine refuses the voice assistant's observer for a while. The attempts must end with the conference.
TEST_F(MediaRoomRejoin, VoiceAssistantListensDespiteARefusal) {
    const auto attempts = [&] {
        OutcomesAfter(5s);
        return world.Calls("registerSpecifyNodesVqeObserver").size();
    };
    for (int refusal = 0; refusal < 3; ++refusal) world.RefuseNext("registerSpecifyNodesVqeObserver", 5);
    world.ClearCalls();
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    EXPECT_EQ(attempts(), 2u);
    qvo_conf_leave_conf();
    Outcomes();
    world.ClearCalls();
    EXPECT_EQ(attempts(), 0u);
}

TEST_F(MediaRoomRejoin, BecomesARejoinOfTheConferenceAfterARefusal) {
    world.RefuseNext("joinRoom", 7);
    conf->RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The servers ask for a rejoin of the media room while the user is still joining. There must be one outcome:
/// that of the join.
TEST_F(MediaRoomRejoin, HasNoOutcomeOfItsOwnDuringAJoin) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("joinRoom", 3s);
    Enter();
    conf->RejoinMedia(1);
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The list that mutes the user arrives later.
TEST_F(MediaRoomRejoin, KeepsTheMicrophoneClosedWhereUsersJoinMuted) {
    qvo_conf_leave_conf();
    Outcomes();
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAutoMute, 1);
    world.DelayNext("server_state_detect", 3s);
    world.DelayNext("report_joinconf", 3s);
    Enter();
    conf->RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_FALSE(OnLogic([] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); }));
}

/// The media engine reports the first join of the room after the library has given it up. The media server
/// for the next attempt does not answer yet, so the user is not in.
TEST_F(MediaRoomRejoin, IgnoresALateReportOfTheFirstAttempt) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("joinRoom", 60s);
    Enter();
    world.FailNext("server_state_detect", 7);
    conf->RejoinMedia(1);
    sim::Settle();
    world.ClearCalls();
    GetNMXNotifyAdaptor().onJoinRoomSuccessEx(OnLogic(&NMXAdaptor::RtcGetJoinRoomId).c_str(), {});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(world.Calls("joinRoom"), testing::SizeIs(1));
}

/// The media engine leaves the room too late. By then the user has a new connection, and the room of the old
/// one must not be rejoined.
TEST_F(MediaRoomRejoin, DoesNotRejoinTheRoomOfAnOldConnection) {
    const auto leaveSlowly = [&] {
        world.DelayNext("leaveRoom", 1s);
        conf->RejoinMedia(1);
        sim::Settle();
        world.DelayNext("joinRoom", 2s);
    };
    leaveSlowly();
    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    EXPECT_THAT(OutcomesWithin(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());

    leaveSlowly();
    BreakConnection();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting));
    EXPECT_THAT(OutcomesWithin(3s), ElementsAre(kReconnected, "OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

/// Media servers differ in this, so the application must be told after each rejoin.
TEST_F(MediaRoomRejoin, ReportsWhetherTheServerReplacesBackgrounds) {
    const std::string offer = "OnConfIsSupportCloudVirtualBackgroundChanged ";
    world.LoseNext("joinRoom");
    conf->RejoinMedia(1);
    sim::Settle();
    application.Heard();
    sorvik::nmx::SRTCJoinSucParam joined{};
    joined.cloudVirtualBackgroundType = sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF;
    GetNMXNotifyAdaptor().onJoinRoomSuccessEx(OnLogic(&NMXAdaptor::RtcGetJoinRoomId).c_str(), joined);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(offer + "0"));
    BreakConnection();
    sim::Settle();
    sim::Clock::Advance(5s);  // the engine, which was not really inside, reports no end
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(offer + "1"));
}

class EngineShare : public MediaRoomRejoin {
protected:
    EngineShare() : MediaRoomRejoin({.sharesOverEngine = true}) {
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        EXPECT_TRUE(IsSharing());
    }
};

TEST_F(EngineShare, EndsWhenStoppedOrForbiddenDuringMediaRejoin) {
    DuringMediaRejoin([] {});
    OutcomesAfter(3s);
    EXPECT_TRUE(IsSharing());
    DuringMediaRejoin([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(3s);
    EXPECT_FALSE(IsSharing());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_TRUE(IsSharing());
    DuringMediaRejoin([&] { anna->SwitchRole(conf->User(), sim::Role::Audience); });
    OutcomesAfter(3s);
    EXPECT_FALSE(IsSharing());
}

TEST_F(EngineShare, IsRestoredAfterARejoinUnlessStopped) {
    DuringRejoin([] {});
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
    DuringRejoin([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(5s);
    EXPECT_FALSE(IsSharing());
}

}  // namespace
