// The library leaves a conference to join it again only if the servers let the user back in.

#include "confctrl/CallConfController.h"
#include "conffactory/broken_meeting.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "support/engines.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

const std::string kNewMode = "OnStartReconnectNotify 25";
const std::string kLocked = "OnConfEndedNotify " + std::to_string(SDKERR_SERVER_CONF_LOCKED);

class ReturningUser : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    ReturningUser() : BrokenMeeting({.engine = GetParam()}) {}
    static void SetMode(QVOSDK::tagConfRunningMode mode) {
        OnLogic([=] { ConfSDKInterfaceImpl::SetConfRunningMode(mode); });
    }
    /// The servers keep the user out after a rejoin. The user joins anew, and the conference is locked.
    void LearnThatLocksAreFinal() {
        oko_confctrl_lockconf(anna->Handle(), 1);
        for (int attempt = 0; attempt < 3; ++attempt) world.FailNext("join_conf", sim::kConferenceLocked);
        BreakConnection();
        EXPECT_THAT(OutcomesOf(20), Contains(kLocked));
        oko_confctrl_lockconf(anna->Handle(), 0);
        Enter();
        oko_confctrl_lockconf(anna->Handle(), 1);
        sim::Settle();
    }
    std::vector<std::string> OutcomesOf(int seconds) { return OutcomesWithin(std::chrono::seconds(seconds)); }
};
ON_EACH_ENGINE(ReturningUser);

TEST_P(ReturningUser, IsNotKeptOutByALock) {
    const std::function<void()> causes[] = {
        [] { BreakConnection(); },
        [] { SetMode(QVOSDK::CONF_RUNNING_SAVING); },
        [&] { world.BreakMedia(); },
        [&] { world.BreakMedia(), world.BreakSignalling(); },
        [&] {
            world.BreakSignalling();
            sim::Settle();
            conf->DropUser();
        },
    };
    oko_confctrl_lockconf(anna->Handle(), 1);
    for (const auto& cause : causes) {
        SCOPED_TRACE(&cause - causes);
        cause();
        std::vector<std::string> outcomes = OutcomesOf(40);
        world.Heal();
        for (const std::string& outcome : OutcomesOf(40)) outcomes.push_back(outcome);
        EXPECT_THAT(outcomes, Contains(kReconnected));
        EXPECT_TRUE(conf->User().IsPresent());
    }
    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    EXPECT_FALSE(conf->User().IsPresent()) << "who has left for good is kept out";
}

/// Sound and pictures go on without signalling, so the user must not lose them for a new running mode.
TEST_P(ReturningUser, StaysWhileSignallingIsBroken) {
    for (const bool isTakenBack : {false, true}) {
        world.BreakSignalling();
        sim::Settle();
        SetMode(QVOSDK::CONF_RUNNING_SAVING);
        if (isTakenBack) SetMode(QVOSDK::CONF_RUNNING_NORMAL);
        EXPECT_THAT(OutcomesOf(100), IsEmpty());
        EXPECT_TRUE(conf->User().IsPresent());
        world.HealSignalling();
        const auto outcomes = OutcomesOf(10);
        if (isTakenBack) {
            EXPECT_THAT(outcomes, IsEmpty());
        } else {
            EXPECT_THAT(outcomes, ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
            SetMode(QVOSDK::CONF_RUNNING_NORMAL);
            OutcomesOf(12);
        }
    }
}

/// Without media the user could not come back. If they stay away, the library rejoins for that reason.
TEST_P(ReturningUser, GetsANewRunningModeWhenMediaAreBack) {
    for (const int seconds :
         {0, 1, 2, 3, 4, 12}) {  // the media engines report missing media only after a while
        SCOPED_TRACE(seconds);
        world.BreakMedia();
        OutcomesOf(seconds);
        SetMode(QVOSDK::CONF_RUNNING_SAVING);
        EXPECT_THAT(OutcomesOf(12), IsEmpty());
        EXPECT_FALSE(HasCamera());
        world.HealMedia();
        EXPECT_THAT(OutcomesOf(12), ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
        SetMode(QVOSDK::CONF_RUNNING_NORMAL);
        EXPECT_THAT(OutcomesOf(12), ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
    }

    SetMode(QVOSDK::CONF_RUNNING_SAVING);
    OutcomesOf(12);
    world.BreakMedia();
    OutcomesOf(12);
    SetMode(QVOSDK::CONF_RUNNING_NORMAL);
    std::vector<std::string> outcomes = OutcomesOf(40);
    world.HealMedia();
    for (const std::string& outcome : OutcomesOf(60)) outcomes.push_back(outcome);
    EXPECT_THAT(outcomes, Contains(kReconnecting));
    EXPECT_THAT(outcomes, Not(Contains(kNewMode)));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// Such servers keep out a user who was inside before. When the library has learned that, it waits.
TEST_P(ReturningUser, WaitsUntilTheConferenceIsUnlockedIfTheServersInsist) {
    LearnThatLocksAreFinal();
    SetMode(QVOSDK::CONF_RUNNING_SAVING);
    EXPECT_THAT(OutcomesOf(60), IsEmpty());
    oko_confctrl_lockconf(anna->Handle(), 0);
    EXPECT_THAT(OutcomesOf(10), ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
}

/// The engine has given up the media room, so only a rejoin brings the media back. The servers may have
/// refused the last one because they had forgotten the user, so the library tries it all the same.
TEST_P(ReturningUser, RejoinsAfterALostMediaConnectionAlsoIfALockWasFinalBefore) {
    LearnThatLocksAreFinal();
    conf->FailMediaConnection();
    EXPECT_THAT(OutcomesOf(30), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
}

/// The lock kept out a user who had only waited to be let in. That says nothing about users who were inside.
TEST_P(ReturningUser, DoesNotWaitBecauseALockHasEndedAWaitingRoom) {
    qvo_conf_leave_conf();
    sim::Conference waiting = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    const sim::Participant harry = waiting.Join({.name = "Harry", .role = sim::Role::Host});
    Join(waiting.Id());
    Outcomes();
    oko_confctrl_lockconf(harry.Handle(), 1);
    BreakConnection();
    EXPECT_THAT(OutcomesWithin(kLongestRejoin), Contains(kLocked));
    Enter();
    oko_confctrl_lockconf(anna->Handle(), 1);
    sim::Settle();
    SetMode(QVOSDK::CONF_RUNNING_SAVING);
    EXPECT_THAT(OutcomesOf(12), ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
}

/// The engine has refused to report its packet counts, so the library never hears of missing media.
class UserWithoutPacketCounts : public JoiningUser {
protected:
    UserWithoutPacketCounts() : JoiningUser(HasRefusedCounts()) {}

private:
    static bool HasRefusedCounts() {
        sim::World::Get().RefuseNext("registerInformalHandler", 1);
        return true;
    }
};

TEST_F(UserWithoutPacketCounts, GetsANewRunningMode) {
    Join(world.AddConference({}).Id());
    Outcomes();
    OnLogic([] { ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_THAT(OutcomesAfter(12s), Contains("OnJoinConfSuccess"));
}

/// No media arrive for the user. So the servers take the user for lost, and end the conference for this user
/// alone.
TEST_P(ReturningUser, RejoinsIfLostWithoutMedia) {
    world.BreakMedia();
    OutcomesOf(12);
    conf->DropUser();
    std::vector<std::string> outcomes = OutcomesOf(3);
    EXPECT_THAT(outcomes, Contains(kReconnecting));
    world.HealMedia();
    OutcomesOf(60);
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(ReturningUser, KeepsWhatTheApplicationHasSubscribedTo) {
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::SubscribeConfNotifys(6, 1); }), 0);
    sim::Settle();
    world.ClearCalls();
    DuringRejoin([] {});
    EXPECT_THAT(world.Calls("subscribe_conf_notifys"), testing::SizeIs(1));
}

/// A call ends when one of the two leaves for good.
TEST_P(ReturningUser, DoesNotEndACall) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference call = world.AddConference({.id = "7", .engine = GetParam(), .isCallOfTwo = true});
    const sim::Participant ben = call.Join("Ben");
    Join("7");
    Outcomes();
    SetMode(QVOSDK::CONF_RUNNING_SAVING);
    EXPECT_THAT(OutcomesOf(12), ElementsAre(kNewMode, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(ben.IsPresent());
}

/// A host moves the user to the audience during the break, and already the answer to the rejoin says so. The
/// simulated servers forget such a move, so it is put into their answer.
TEST_F(JoiningUser, GetsNoMoreSoundAsAudienceAfterABreak) {
    static bool isMoved = false;
    oko_confctrl_register_process_notifiy(
        [](uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
            if (isMoved && event == CONFCTRL_E_EVT_JOIN_CONF_RESULT && record)
                static_cast<tagCONFCTRL_S_SIGNATURE_INFO*>(record)->role = QVOSDK::CONF_ROLE_AUDIENCE;
            MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
        });
    sim::Conference webinar = world.AddConference({.isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host, .isMuted = false});
    Join(webinar.Id());
    Outcomes();
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    OutcomesAfter(2s);
    EXPECT_EQ(qvo_media_set_audio_rawdata_output_config(1, 50), 0);
    sim::Settle();
    ASSERT_TRUE(webinar.User().Record().audioRecordState);
    isMoved = true;
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(2s);
    EXPECT_FALSE(webinar.User().Record().audioRecordState);
    EXPECT_FALSE(OnLogic(&CallConfController::IsSoundGivenToApplication));
}

// ---- The computer falls asleep while the user is on air: only the date moves on ----

TEST_P(ReturningUser, IsOnAirOnlyAfterAShortSleep) {
    const std::pair<std::chrono::seconds, bool> sleeps[] = {
        {90s, true}, {-30min, true}, {2min, false}, {30min, false}};
    for (const bool isDropped : {true, false}) {
        for (const auto& [slept, isOnAir] : sleeps) {
            SCOPED_TRACE(std::to_string(slept.count()) + (isDropped ? " s, dropped" : " s"));
            qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
            qvo_media_set_video_switch(1);
            if (!IsSharing()) qvo_conf_start_multi_screen_share(0, 0, 0, 0);
            OutcomesOf(2);
            ASSERT_TRUE(IsSharing());
            application.Heard();

            world.BreakSignalling();
            sim::Settle();
            sim::Clock::MoveDate(slept);
            if (isDropped) conf->DropUser();
            world.HealSignalling();
            std::vector<std::string> heard;
            for (int second = 0; second < 10; ++second) {
                sim::Settle();
                sim::Clock::Advance(1s);
                sim::Settle();
                for (const std::string& report : application.Heard()) heard.push_back(report);
            }
            EXPECT_TRUE(conf->User().IsPresent());
            EXPECT_EQ(!IsMuted(), isOnAir);
            EXPECT_EQ(HasCamera(), isOnAir);
            EXPECT_EQ(IsSharing(), isOnAir);
            EXPECT_EQ(conf->User().Record().isSharing != 0, isOnAir);
            if (isOnAir) continue;
            EXPECT_THAT(heard, Contains("OnMicStateNotify 0"));
            EXPECT_THAT(heard, Contains("OnCameraStateNotify 0"));
            anna->Unmute(conf->User());
            sim::Settle();
            EXPECT_TRUE(IsMuted()) << "only the user may open the microphone again";
        }
    }
}

/// After more than an hour of sleep, the user does not come back. A short time awake does not matter, and
/// neither does a date that was corrected long before the break.
TEST_P(ReturningUser, StaysOutOnlyJustAfterLongSleep) {
    const struct {
        std::chrono::minutes slept;
        int secondsAwake;
        std::chrono::minutes sleptAgain;
        bool comesBack;
    } sleeps[] = {{120min, 150, 0min, true}, {40min, 20, 40min, false}};
    for (const auto& [slept, secondsAwake, sleptAgain, comesBack] : sleeps) {
        SCOPED_TRACE(slept.count());
        sim::Clock::MoveDate(slept);
        OutcomesOf(secondsAwake);
        world.BreakSignalling();
        sim::Settle();
        sim::Clock::MoveDate(sleptAgain);
        conf->DropUser();
        world.HealSignalling();
        OutcomesOf(10);
        EXPECT_EQ(conf->User().IsPresent(), comesBack);
    }
}

/// Meanwhile the library's own thread stands still, but the user is on air and knows that.
TEST_P(ReturningUser, StaysOnAirWhileTheApplicationIsBusy) {
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    sim::Settle();
    application.CallDuringReport(1, [] { sim::Clock::Advance(150s); });
    qvo_media_set_video_switch(1);
    OutcomesOf(3);
    EXPECT_FALSE(IsMuted());
    EXPECT_TRUE(HasCamera());
}

/// In the audience, the devices open only with the first list after a break. The computer falls asleep
/// before.
TEST_P(ReturningUser, IsNotOnAirAfterSleepInTheAudience) {
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    const sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    Join(webinar.Id());
    Outcomes();
    oko_confctrl_allow_audience_speak(harry.Handle(), webinar.User().Id().c_str(), 1);
    sim::Settle();
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    qvo_media_set_video_switch(1);
    sim::Settle();
    ASSERT_FALSE(webinar.User().Record().isMute);
    for (const bool hasSlept : {false, true}) {
        world.DelayNext("report_joinconf", 1s);
        BreakConnection();
        OutcomesAfter(500ms);
        if (hasSlept) sim::Clock::MoveDate(30min);
        OutcomesOf(10);
        EXPECT_EQ(webinar.User().Record().isMute != 0, hasSlept);
        EXPECT_EQ(webinar.User().Record().cameraState != 1, hasSlept);
    }
}

}  // namespace
