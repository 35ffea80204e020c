// What opens the user's microphone and camera, and what the user and the other participants are told of the
// microphone.

#include <functional>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "meeting/user.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "support/engines.h"

namespace {

using sim::MediaEngine;
using testing::Contains;
using testing::Not;
using testing::StartsWith;

qvoconflogic::IConfService& Service() {
    return *qvoconflogic::ConfServiceMgr::GetConfService();
}

class UsersMicrophone : public testing::TestWithParam<MediaEngine> {
protected:
    /// In this conference, hosts need not ask before they open a microphone.
    sim::Conference AddConference(sim::ConferenceInfo info) {
        // The engine of the test parameter replaces whatever the caller has put into info, so a
        // test cannot choose its own here.
        info.engine = GetParam();
        sim::Conference conf = world.AddConference(info);
        // Each call replaces the host. After a second conference is added, the host member acts in
        // that one, and a test must call this before it uses the host.
        host.emplace(conf.Join(sim::Person{.name = "Host", .role = sim::Role::Host}));
        return conf;
    }
    void Enter(const sim::Conference& conf, uint32_t isOpen) {
        // One flag opens or closes both camera and microphone, while the speaker is on in either
        // case. Tests that look at the microphone alone have to close the camera themselves.
        const tagQvoConfAdvanceSet devices{.isOpenCam = isOpen, .isOpenMic = isOpen, .isOpenSpk = 1};
        // A failed ASSERT leaves only this helper. The test itself goes on, and its later checks
        // then fail as well.
        ASSERT_EQ(qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices), SDKERR_SUCCESS);
        User::Wait();
    }
    void Leave() {
        qvo_conf_leave_conf();
        User::Wait();
    }
    // The library takes a mute flag, so the value is inverted. Nothing waits here, which lets a
    // test with a slow network decide how far the clock moves after the switch.
    static void SwitchMic(bool isOpen) {
        EXPECT_EQ(qvo_media_set_mic_mute(!isOpen, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    }
    // The wait after each change makes a pair of calls, first true and then false, a call that
    // really began and ended, not two changes that the library sees at once.
    static void TellOfPhoneCall(bool isActive) {
        Service().GetConfCtrl()->SetTelCallStatus(isActive ? QVOSDK::TEL_CALL_ACTIVE : QVOSDK::TEL_CALL_IDLE);
        User::Wait();
    }
    static void ConnectSound(bool isConnected) {
        Service().GetDeviceMgr()->SetAudioConnectState(isConnected ? QVOSDK::AUDIO_STATE_CONNECTED
                                                                   : QVOSDK::AUDIO_STATE_DISCONNECTED);
        User::Wait();
    }
    static void BreakConnection() {
        // The network stays intact. The reconnector is told to join again as it would after a lost
        // heartbeat, which is enough to test what a rejoin does to the microphone.
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        User::Wait();
    }
    // Waits first, so that acts just before it have taken effect. Each open device adds its name
    // and a space: "microphone camera " for both, and an empty string if both are closed.
    static std::string Opened() {
        User::Wait();
        return RunOnLogic("test", [] {
            std::string opened;
            if (DeviceManager::GetInstance().m_micDetail.IsOpen()) opened += "microphone ";
            if (DeviceManager::GetInstance().m_camDetail.IsOpen()) opened += "camera ";
            return opened;
        });
    }

    sim::World& world = sim::World::Get();
    User user{GetParam() == MediaEngine::Rtc};
    // Empty until AddConference fills it. It is declared after the user, and is therefore
    // destroyed before the user.
    std::optional<sim::Participant> host;
};
ON_EACH_ENGINE(UsersMicrophone);

// The steps build on each other, so their order matters. Each one leaves its conference, phone
// call or choice of the user to the next, and after each one the host mutes and unmutes the user
// to see whether the microphone opens.
TEST_P(UsersMicrophone, HostOpensItOnlyIfTheUserDidBefore) {
    const sim::Conference conf = AddConference({});
    const auto muteAll = [&](uint32_t isMute) {
        EXPECT_EQ(oko_confctrl_mute_conf(host->Handle(), {isMute, 1, {}}), 0);
        User::Wait();
    };
    // mayOpen tells whether the host's unmuting may open the microphone after the step. It follows
    // the user's last choice, except during a phone call: there it is false, and it is true again
    // once the call has ended, so the call must not erase the choice.
    const struct {
        const char* name;
        std::function<void()> act;
        bool mayOpen;
    } kSteps[] = {
        {"joined with a closed microphone", [&] { Enter(conf, 0); }, false},
        {"a host unmutes all", [&] { muteAll(1), muteAll(0); }, false},
        {"a break", [] { BreakConnection(); }, false},
        {"a phone call", [] { TellOfPhoneCall(true), TellOfPhoneCall(false); }, false},
        {"the user opens it", [] { SwitchMic(true); }, true},
        {"a host mutes all", [&] { muteAll(1); }, true},
        {"a break later", [] { BreakConnection(); }, true},
        {"a phone call later", [] { TellOfPhoneCall(true), TellOfPhoneCall(false); }, true},
        {"the sound was disconnected", [] { ConnectSound(false), ConnectSound(true); }, true},
        {"during a phone call", [] { TellOfPhoneCall(true); }, false},
        {"after that phone call", [] { TellOfPhoneCall(false); }, true},
        {"the user closes it", [] { SwitchMic(false); }, false},
        {"a break after that", [] { BreakConnection(); }, false},
        {"the sound was disconnected again", [] { ConnectSound(false), ConnectSound(true); }, false},
        {"joined with an open microphone", [&] { Leave(), Enter(conf, 1); }, true},
        {"joined with a closed microphone after that", [&] { Leave(), Enter(conf, 0); }, false},
    };
    for (const auto& [name, act, mayOpen] : kSteps) {
        SCOPED_TRACE(name);
        act();
        // A step that joins with open devices also opens the camera. Left open, it would add
        // "camera " to what Opened returns, and the comparisons below would fail.
        qvo_media_set_video_switch(0);
        constexpr int32_t kDesktopClient = 11;
        // Set in every round, since some steps leave the conference and join it again.
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::clientDeviceType, kDesktopClient);
        // Muting first gives each round the same start. Without it, a microphone that was still
        // open would look as if the host had just opened it.
        host->Mute(conf.User());
        EXPECT_EQ(Opened(), "");
        // Throws away the reports so far, so that the check below sees just those that follow the
        // unmuting.
        user.application->Heard();
        host->Unmute(conf.User());
        EXPECT_EQ(Opened(), mayOpen ? "microphone " : "");
        const auto isAsked = Contains(StartsWith("OnInviteOpenMicNotify 1"));
        // Exactly one of two things has to happen: either the microphone opens and the user is not
        // asked, or it stays closed and the user is asked.
        if (mayOpen) {
            EXPECT_THAT(user.application->Heard(), Not(isAsked));
        } else {
            EXPECT_THAT(user.application->Heard(), isAsked);
        }
    }
}

/// A user who joins the audience with an open microphone is not heard, and does not expect to be heard later.
TEST_P(UsersMicrophone, HostDoesNotOpenItForANewPanelist) {
    const sim::Conference webinar = AddConference({.isWebinar = true});
    Enter(webinar, 1);
    // Checks the state before and after the unmuting, so a microphone that was already open is
    // noticed too. An empty string also means that the camera is closed, although the user joined
    // with both devices open.
    const auto expectToBeAsked = [&] {
        EXPECT_EQ(Opened(), "");
        user.application->Heard();
        host->Unmute(webinar.User());
        EXPECT_EQ(Opened(), "");
        EXPECT_THAT(user.application->Heard(), Contains(StartsWith("OnInviteOpenMicNotify 1")));
    };
    host->SwitchRole(webinar.User(), sim::Role::Attendee);
    expectToBeAsked();
    // This time the user opens the microphone as an attendee. The way through the audience and
    // back must make the library forget that, so the same check has to hold again.
    SwitchMic(true);
    EXPECT_EQ(Opened(), "microphone ");
    host->SwitchRole(webinar.User(), sim::Role::Audience);
    // Lets the user arrive in the audience before the host changes the role again.
    User::Wait();
    host->SwitchRole(webinar.User(), sim::Role::Attendee);
    expectToBeAsked();
}

/// The library accepts an invitation by itself, and the host of that conference may be a stranger.
TEST_P(UsersMicrophone, StaysClosedAfterAnAutomaticallyAcceptedInvitation) {
    const auto nothing = [] {};
    // The first function gets a conference of its own and runs before the invitation. The second
    // runs inside the conference to which the user was invited.
    const struct {
        const char* name;
        std::function<void(const sim::Conference& own)> before;
        std::function<void()> inside;
    } kCases[] = {
        {"without a conference before", [](const auto&) {}, nothing},
        {"after a conference with open devices", [&](const auto& own) { Enter(own, 1), Leave(); }, nothing},
        {"after a phone call that began in the last conference",
         [&](const auto& own) { Enter(own, 1), TellOfPhoneCall(true), Leave(), TellOfPhoneCall(false); },
         nothing},
        {"with disconnected sound",
         [](const auto&) {
             // The sound stays disconnected until the user is inside. Connecting it there must not
             // open the microphone either.
             ConnectSound(false);
             Service().GetConfMgr()->SetStatusWhenDisconnectAudio(1, 1);
         },
         [] { ConnectSound(true); }},
    };
    for (const auto& [name, before, inside] : kCases) {
        SCOPED_TRACE(name);
        before(world.AddConference({.engine = GetParam()}));
        // Now the host member belongs to the inviting conference, not to the one used for the
        // preparation, so the unmuting below comes from there.
        const sim::Conference attackers = AddConference({});
        sim::InviteUser(attackers, "Host");  // a new caller in a new conference: does not ring
        User::Wait();
        // If the user had not joined, the microphone would be closed anyway and the checks below
        // would prove nothing.
        ASSERT_TRUE(attackers.User().IsPresent());
        EXPECT_EQ(Opened(), "");
        inside();
        host->Unmute(attackers.User());
        EXPECT_EQ(Opened(), "");
        // Unmuting everyone is tried as well as unmuting the user alone, since the library hears
        // of the two in different ways.
        EXPECT_EQ(oko_confctrl_mute_conf(host->Handle(), {0, 1, {}}), 0);
        EXPECT_EQ(Opened(), "");
        // The next case has to start outside a conference.
        Leave();
    }
}

/// The servers have refused the user's request. Much later they report that the user has unmuted all.
TEST_P(UsersMicrophone, StaysClosedAfterARefusedUnmuteAll) {
    const sim::Conference conf = AddConference({});
    Enter(conf, 0);
    world.FailNext("mute_conf", 7);
    // The call returns 0 although the servers will refuse the request, so the library learns of
    // the refusal only afterwards.
    EXPECT_EQ(qvo_conf_mute_all(0, 1), 0);
    User::Wait(std::chrono::minutes(1));
    const std::string id(std::string_view(conf.User().Id()));
    // The event carries the user's own id, including the terminating zero. It must not be taken
    // for the success of the request that was refused a minute ago.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_MUTE_ALL, 0, 0, id.c_str(), id.size() + 1);
    EXPECT_EQ(Opened(), "");
}

/// When the user opens the microphone, an older list may still arrive that shows it as closed.
TEST_P(UsersMicrophone, IsShownCorrectlyDespiteALateList) {
    using namespace std::chrono_literals;
    const sim::Conference conf = AddConference({});
    Enter(conf, 0);
    qvoconflogic::IConfState& state = *Service().GetConfState();
    const auto isListedMuted = [&] {
        QVOSDK::tagAttendeeInfo self{};
        // The structure starts with zeros, so a failed search would read as "not muted". The check
        // of the result prevents that mistake.
        EXPECT_EQ(state.GetAttendeeByUserId(state.GetSelfConstantInfo().userId, &self), 0);
        return self.isMute;
    };
    world.SetNetwork({.delay = 500ms});
    // The user opens, closes and opens the microphone, so that the late list contradicts the user
    // in both directions.
    for (const uint32_t isMute : {0, 1, 0}) {
        SCOPED_TRACE(isMute);
        user.application->Heard();
        EXPECT_EQ(qvo_conf_attendee_handsup(0, !isMute), 0);  // the answer brings the list
        // The request was sent at 0 ms, and the microphone is switched at 100 ms. The answer to
        // the request arrives at 500 ms with the old state, before an answer to the switch can
        // come at 600 ms.
        sim::Clock::Advance(100ms);
        SwitchMic(!isMute);
        sim::Clock::Advance(400ms);
        sim::Settle();
        EXPECT_EQ(isListedMuted(), isMute);
        EXPECT_EQ(state.GetLocalVideoIsMute(), isMute);
        User::Wait();
        EXPECT_EQ(isListedMuted(), isMute);
        const std::vector<std::string> heard = user.application->Heard();
        // A display that fell back to the old state and then recovered would cause further
        // reports.
        EXPECT_THAT(heard, Contains(StartsWith("OnVideoAudioStateChanged")).Times(1));
    }
}

/// The servers refuse the report of the closed microphone twice.
TEST_P(UsersMicrophone, IsShownAsClosedDuringAPhoneCall) {
    const sim::Conference conf = AddConference({});
    Enter(conf, 1);
    // If the servers already listed the user as muted, the last check would pass without any
    // report.
    ASSERT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 0u);
    // Both refusals are set up in advance, so the servers can learn of the closed microphone only
    // from a later attempt, for which the 20 seconds leave time.
    for (int i = 0; i < 2; ++i) world.RefuseNext("ind_dev_status", 7);
    TellOfPhoneCall(true);
    User::Wait(std::chrono::seconds(20));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
}

/// An application may give the permission before it starts the library. Without the permission, the engine
/// would send no sound.
TEST(MicrophonePermission, IsKeptWhenGivenBeforeTheStart) {
    // This has to come before the user is created, because the permission must survive the start
    // of the library.
    Service().GetConfCtrl()->SetDevicePermission(QVOSDK::DEVICE_PERMISSION_MICROPHONE);
    User user;
    ASSERT_EQ(user.Join(sim::World::Get().AddConference({.engine = MediaEngine::Nmx})), SDKERR_SUCCESS);
    User::Wait();
    const auto told = sim::World::Get().LastCall("setMicPermission");
    ASSERT_TRUE(told);
    EXPECT_EQ(told->args, std::vector<std::string>{"1"});
}

}  // namespace
