// When a host, the servers and the user open and close the user's microphone.

#include "devicemgr/DeviceManager.h"
#include "meeting/user.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "sim/confctrl.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using testing::Contains;
using testing::StartsWith;

class Microphone : public testing::Test {
protected:
    /// The user joins with a closed microphone.
    void Enter(const sim::ConferenceInfo& info) {
        conf.emplace(sim::World::Get().AddConference(info));
        host.emplace(conf->Join(sim::Person{.name = "Host", .role = sim::Role::Host}));
        const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
        ASSERT_EQ(qvo_conf_join_by_confid(info.id.c_str(), "", &devices), SDKERR_SUCCESS);
        ASSERT_EQ(user.Outcomes(), "S");
        ASSERT_FALSE(IsOpen());
    }
    /// The user joins a conference with these rules, and opens the microphone before the first list of
    /// participants comes. In this list, the user is muted. It is late because the answer to the operation
    /// `late` is delayed.
    bool IsOpenAfterTheFirstList(const tagCONFCTRL_S_CONF_STATUS& rules, const char* late,
                                 const char* password = "") {
        conf.emplace(sim::World::Get().AddConference({.hostPassword = "host"}));
        conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAutoMute, rules.isAutoMute);
        conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, rules.isAllowUnmute);
        sim::World::Get().DelayNext(late, std::chrono::seconds(5));
        const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
        EXPECT_EQ(qvo_conf_join_by_confid(conf->Id().c_str(), password, &devices), SDKERR_SUCCESS);
        User::Wait(std::chrono::seconds(1));
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
        sim::Settle();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isMute, 1);
        User::Wait(std::chrono::seconds(20));
        const bool isOpen = IsOpen();
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), !isOpen);
        qvo_conf_leave_conf();
        User::Wait();
        return isOpen;
    }
    static bool IsOpen() {
        User::Wait();
        return RunOnLogic("test", [] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); });
    }
    void LetHostsOpenIt(bool mayOpen) {
        conf->Set(&tagCONFCTRL_S_CONF_STATUS::isInviteOpenMic, !mayOpen);
        User::Wait();
        user.application->Heard();
    }

    /// The user opens the microphone once, which allows a host to open it again.
    void BeMutedByHost() {
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
        EXPECT_TRUE(IsOpen());
        host->Mute(conf->User());
        EXPECT_FALSE(IsOpen());
    }

    User user;
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> host;
};

/// The rule holds for each kind of client device.
TEST_F(Microphone, IsOpenedByAHostOnlyIfAllowed) {
    Enter({.id = "1"});
    BeMutedByHost();
    for (const int32_t deviceType : {0, 11, 99}) {
        SCOPED_TRACE(deviceType);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::clientDeviceType, deviceType);
        LetHostsOpenIt(false);
        host->Unmute(conf->User());
        EXPECT_FALSE(IsOpen());
        EXPECT_THAT(user.application->Heard(), Contains(StartsWith("OnInviteOpenMicNotify 1")));

        LetHostsOpenIt(true);
        host->Unmute(conf->User());
        EXPECT_TRUE(IsOpen());
        host->Mute(conf->User());
        EXPECT_FALSE(IsOpen());
    }
}

/// Newer servers may tell roles and states that this client does not know.
TEST_F(Microphone, ClosesWhenAHostMutesAllDespiteUnknownValues) {
    Enter({.id = "1"});
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::role, 3);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::state, 4);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(oko_confctrl_mute_conf(host->Handle(), {1, 0}), 0);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(RunOnLogic("test", &CallbackToQvosdkHelper::IsForbiddenToUnmute)) << "only cohosts may";
}

/// If the user opens the microphones of all, the user's own opens too. Before the first list, the library
/// does not know yet which participant is the user.
TEST_F(Microphone, StaysClosedWhenAnUnknownParticipantOpensAll) {
    Enter({.id = "1"});
    RunOnLogic("test", [] { CurrentConf()->m_selfInfo.userId = 0; });
    constexpr char kUnknown[] = "p4711";
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_MUTE_ALL, 0, 0, kUnknown, sizeof kUnknown);
    EXPECT_FALSE(IsOpen());
}

/// The first list still has the user's microphone as it was at the join.
TEST_F(Microphone, StaysOpenWhenOpenedBeforeTheFirstList) {
    EXPECT_TRUE(IsOpenAfterTheFirstList({.isAllowUnmute = 1, .isAutoMute = 1}, "report_joinconf"));
    EXPECT_TRUE(IsOpenAfterTheFirstList({.isAllowUnmute = 1}, "report_joinconf"));
    EXPECT_TRUE(IsOpenAfterTheFirstList({}, "report_joinconf", "host"));
    EXPECT_FALSE(IsOpenAfterTheFirstList({}, "report_joinconf"))
        << "the user joins without the host password";
}

/// Before the first list, the user cannot know that only hosts may open microphones here. Before the end of
/// the join, the user cannot know that all are muted.
TEST_F(Microphone, ClosesWhenTheConferenceForbidsOpeningIt) {
    EXPECT_FALSE(IsOpenAfterTheFirstList({}, "report_joinconf"));
    EXPECT_FALSE(IsOpenAfterTheFirstList({.isAllowUnmute = 1, .isAutoMute = 1}, "joinRoom"));
}

/// The rule forbids participants to open their own microphones, not a host to open them. The servers have not
/// heard yet that this one is open.
TEST_F(Microphone, StaysOpenAfterAHostHasOpenedIt) {
    enum { kAttendee, kCohost, kInterpreter };
    for (const int who : {kAttendee, kCohost, kInterpreter}) {
        SCOPED_TRACE(who);
        Enter({.id = std::to_string(who)});
        EXPECT_EQ(oko_confctrl_set_cohost(host->Handle(), conf->User().Id().c_str(), who == kCohost), 0);
        conf->Set(&tagCONFCTRL_S_CONF_STATUS::isSimuInterpretOpened, who == kInterpreter);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, who == kInterpreter);
        LetHostsOpenIt(true);
        const auto forbid = [&] {
            conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 0);
            sim::Settle();
        };
        BeMutedByHost();
        if (who == kAttendee) forbid();
        sim::World::Get().FailNext("ind_dev_status", 7);
        host->Unmute(conf->User());
        sim::Settle();
        if (who != kAttendee) forbid();
        conf->User().RaiseHand();
        EXPECT_TRUE(IsOpen());
        qvo_conf_leave_conf();
        EXPECT_EQ(user.Outcomes(), "E");
    }
}

/// The servers have not heard that the user has opened the microphone. So for them nothing changes, and they
/// send no new state.
TEST_F(Microphone, OfAnAudienceSpeakerClosesWhenAllAreMuted) {
    Enter({.id = "1", .isWebinar = true});
    oko_confctrl_allow_audience_speak(host->Handle(), conf->User().Id().c_str(), 1);
    User::Wait();
    sim::World::Get().FailNext("ind_dev_status", 7);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    sim::Settle();
    oko_confctrl_mute_conf(host->Handle(), {1, 1, {}});
    EXPECT_FALSE(IsOpen());
}

TEST_F(Microphone, IsNeverOpenedByAListOfParticipants) {
    for (const bool isWebinar : {false, true}) {
        SCOPED_TRACE(isWebinar);
        Enter({.id = isWebinar ? "2" : "1", .isWebinar = isWebinar});
        if (isWebinar) oko_confctrl_allow_audience_speak(host->Handle(), conf->User().Id().c_str(), 1);
        LetHostsOpenIt(true);
        BeMutedByHost();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isMute, 0);
        EXPECT_FALSE(IsOpen());
        host->Unmute(conf->User());
        EXPECT_TRUE(IsOpen());
        qvo_conf_leave_conf();
        EXPECT_EQ(user.Outcomes(), "E");
    }
}

/// The servers ask clients to leave the microphones alone while they change who is muted. After that, the
/// user must not be heard, and the microphone must not be shown as open again later.
TEST_F(Microphone, ClosesWhenTheServersHaveFinishedMuting) {
    Enter({.id = "1"});
    LetHostsOpenIt(true);
    BeMutedByHost();
    host->Unmute(conf->User());
    ASSERT_TRUE(IsOpen());
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::muteReconcileHold, 1);
    oko_confctrl_mute_conf(host->Handle(), {1, 1, {}});
    EXPECT_TRUE(IsOpen());
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::muteReconcileHold, 0);
    EXPECT_FALSE(IsOpen());
    User::Wait(std::chrono::seconds(20));
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
}

/// The user opens the microphone while the servers change who is muted.
TEST_F(Microphone, ClosesAlsoWhenOpenedWhileTheServersMute) {
    Enter({.id = "1"});
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::muteReconcileHold, 1);
    User::Wait();
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    ASSERT_TRUE(IsOpen());
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isMute, 1);
    EXPECT_TRUE(IsOpen());
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::muteReconcileHold, 0);
    EXPECT_FALSE(IsOpen());
}

/// If it were shown as open, the other participants would believe that the user is about to speak.
TEST_F(Microphone, OfTheAudienceIsShownAsClosed) {
    Enter({.id = "1", .isWebinar = true});
    LetHostsOpenIt(true);
    for (const uint32_t maySpeak : {0, 1}) {
        SCOPED_TRACE(maySpeak);
        oko_confctrl_allow_audience_speak(host->Handle(), conf->User().Id().c_str(), maySpeak);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isMute, 0);
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
    }
    BeMutedByHost();
    host->Unmute(conf->User());
    EXPECT_TRUE(IsOpen());
}

/// The servers have missed that the microphone was opened. The other participants hear the user, and must
/// also see that it is open.
TEST_F(Microphone, OfAnAudienceSpeakerIsShownAsOpen) {
    Enter({.id = "1", .isWebinar = true});
    oko_confctrl_allow_audience_speak(host->Handle(), conf->User().Id().c_str(), 1);
    LetHostsOpenIt(true);
    BeMutedByHost();
    sim::World::Get().FailNext("ind_dev_status", 7);
    host->Unmute(conf->User());
    EXPECT_TRUE(IsOpen());
    User::Wait(std::chrono::seconds(20));
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 0u);
}

/// A speaker in the audience joins the media room to send, while the rest of the audience only listens.
TEST_F(Microphone, OfAnAudienceSpeakerStaysOpenAfterARejoin) {
    Enter({.id = "1", .isWebinar = true});
    oko_confctrl_allow_audience_speak(host->Handle(), conf->User().Id().c_str(), 1);
    LetHostsOpenIt(true);
    BeMutedByHost();
    host->Unmute(conf->User());
    ASSERT_TRUE(IsOpen());
    conf->RejoinMedia(1);
    EXPECT_TRUE(IsOpen());
}

}  // namespace
