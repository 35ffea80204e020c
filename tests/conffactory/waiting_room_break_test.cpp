// Breaks while the user is in the waiting room, and the user's devices and wishes after being let in.

#include "conffactory/broken_meeting.h"
#include "devicemgr/DeviceManager.h"
#include "login/client_login.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "people/CurrentConf.h"
#include "qvo/capi/media.h"
#include "qvo/private.h"
#include "sim/notices.h"
#include "support/engines.h"
#include "support/own_voice.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WaitingRoom : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    WaitingRoom() : BrokenMeeting({.engine = GetParam()}) {
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
        EXPECT_TRUE(conf->User().IsWaiting());
    }
};

ON_EACH_ENGINE(WaitingRoom);

TEST_P(WaitingRoom, UserEntersWithTheMicrophoneClosedThere) {
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    anna->LetIn(conf->User());
    Outcomes();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_TRUE(IsMuted());
}

TEST_P(WaitingRoom, UserEntersWithClosedCameraInTheBackground) {
    SdkPrivateCallConfManager::SwitchToBackground();
    anna->LetIn(conf->User());
    OutcomesAfter(20s);
    SdkPrivateCallConfManager::SwitchToForeground();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(HasCamera());
    EXPECT_FALSE(GetDevices().m_camDetail.IsOpen());
}

/// The user was in the conference before, and is refused when a host lets the user in again. This is no
/// crash, so the application must not offer a rejoin later.
TEST_P(WaitingRoom, RefusedUserIsNotOfferedARejoin) {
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
    world.FailNext("join_conf", sim::kConferenceFull);
    anna->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnConfEndedNotify")));
    EXPECT_EQ(Offered(), "");
}

/// The host lets the user in before the servers have answered the join.
TEST_P(WaitingRoom, HostCanLetUserInBeforeTheJoinIsAnswered) {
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

/// Conference control refuses the request once, because it is busy.
TEST_P(WaitingRoom, UserEntersAlsoAfterOneRefusal) {
    world.RefuseNext("join_conf", 7);
    anna->LetIn(conf->User());
    OutcomesAfter(8s);
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The connection is broken, but the library has not noticed. A rejoin restores a raised hand only inside a
/// conference, so here the application must hear of a failure.
TEST_P(WaitingRoom, RaisingAHandFailsAfterABreak) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    BreakConnection();
    sim::Settle();
    application.Heard();
    sim::Clock::Advance(20s);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::Contains("OnHandsUpResult " + std::to_string(sim::kNoAnswer) + "  1"));
    world.HealSignalling();
}

TEST_P(WaitingRoom, KeepsTheVideosAndSubtitlesThatUserWants) {
    const auto enterAgain = [&] {
        world.ClearCalls();
        anna->LetIn(conf->User());
        Outcomes();
        EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
        EXPECT_TRUE(world.LastCall("open_subtitle"));
    };
    EXPECT_EQ(WatchAnna(), 0);  // in the waiting room
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    enterAgain();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    enterAgain();
}

TEST_P(WaitingRoom, UserRejoinsAfterServersEndedTheConnection) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    conf->DropUser();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    ASSERT_TRUE(conf->User().IsWaiting());
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The servers have missed the heartbeat, and are busy. The user keeps the place in the waiting room, so what
/// a host does meanwhile counts.
TEST_P(WaitingRoom, HostCanActWhileTheServersAreBusy) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    const auto breakHeartbeat = [&] {
        for (int i = 0; i < 3; ++i) world.FailNext("join_conf", SDKERR_SERVER_BUSY);
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        EXPECT_THAT(OutcomesWithin(kNextAttempt), IsEmpty());
    };
    breakHeartbeat();
    oko_confctrl_lockconf(anna->Handle(), 1);
    EXPECT_THAT(OutcomesWithin(kLongestRejoin), IsEmpty());
    ASSERT_TRUE(conf->User().IsWaiting());
    breakHeartbeat();
    anna->LetIn(conf->User());
    EXPECT_THAT(OutcomesWithin(4 * kNextAttempt), ElementsAre("OnJoinConfSuccess"));
    ASSERT_TRUE(conf->User().IsPresent());
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    breakHeartbeat();
    anna->Remove(conf->User());
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_REMOVED_BY_HOST)));
}

/// The user has never been inside. The servers are busy for long before they tell that they have dropped the
/// user.
TEST_P(WaitingRoom, UserRejoinsWhenTheServersDropTheUserLate) {
    qvo_conf_leave_conf();
    Outcomes();
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Enter();
    for (int i = 0; i < 20; ++i) world.FailNext("join_conf", SDKERR_SERVER_BUSY);
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    EXPECT_THAT(OutcomesWithin(40s), IsEmpty());
    world.ForgetPlans();
    conf->DropUser();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsWaiting());
}

/// The library has asked whether the user still waits. The servers answer that slowly, after a host has let
/// the user in. The join that follows is refused, or gets no answer for 30 seconds.
TEST_P(WaitingRoom, UserGetsInAlthoughAnEarlierAnswerComesLast) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    for (const auto delay : {4s, 12s, 33s}) {
        SCOPED_TRACE(delay.count());
        world.DelayNext("join_conf", delay);
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        OutcomesWithin(5s);
        delay < 30s ? world.FailNext("join_conf", SDKERR_SERVER_BUSY) : world.LoseNext("join_conf");
        anna->LetIn(conf->User());
        OutcomesWithin(delay + kNextAttempt);
        EXPECT_TRUE(conf->User().IsPresent() && CurrentConf());
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
    }
}

/// A host lets the user in, and sends the user back before the late answer comes.
TEST_P(WaitingRoom, UserStaysThereAfterALateAnswer) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    for (const auto delay : {36s, 10s}) world.DelayNext("join_conf", delay);
    anna->LetIn(conf->User());
    OutcomesWithin(5s);
    anna->MoveToWaitingRoom(conf->User());
    for (int i = 0; i < 70; ++i) {
        OutcomesAfter(1s);
        EXPECT_TRUE(conf->User().IsWaiting()) << i;
        EXPECT_TRUE(i < 30 || !CurrentConf()) << i;
    }
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_TRUE(conf->User().IsPresent());
}

/// A host has let the user in. The busy servers answer the join after a short break.
TEST_P(WaitingRoom, UserGetsInAlthoughServersAreBusyAfterABreak) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    world.LoseNext("join_conf");
    anna->LetIn(conf->User());
    sim::Settle();
    world.BreakSignalling();
    sim::Settle();
    world.HealSignalling();
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, ConfHandle(), SDKERR_SERVER_BUSY);
    EXPECT_THAT(OutcomesWithin(kNextAttempt), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// A host has let the user in, but the connection breaks before the answer, and for longer than the library
/// asks again.
TEST_P(WaitingRoom, UserGetsInAfterALongBreak) {
    world.LoseNext("join_conf");
    anna->LetIn(conf->User());
    sim::Settle();
    world.BreakSignalling();
    EXPECT_THAT(OutcomesWithin(150s), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(OutcomesWithin(kNextAttempt), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// A host has let the user in, but the servers do not answer for two minutes.
TEST_P(WaitingRoom, UserGetsInAfterALongSilence) {
    for (int i = 0; i < 4; ++i) world.LoseNext("join_conf");
    anna->LetIn(conf->User());
    EXPECT_THAT(OutcomesWithin(kLongestRejoin), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(WaitingRoom, WaitEndsWhenTheServersStaySilent) {
    for (int i = 0; i < 9; ++i) world.LoseNext("join_conf");
    anna->LetIn(conf->User());
    EXPECT_THAT(OutcomesWithin(30s + kLongestRejoin),
                ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_TIMEOUT)));
    world.ForgetPlans();
}

/// The servers have missed the heartbeat, and a host may have let the user in just after that. The conference
/// ends much later, so that is no break.
TEST_P(WaitingRoom, EndIsReportedLongAfterAMissedHeartbeat) {
    for (const bool isLetIn : {false, true}) {
        SCOPED_TRACE(isLetIn);
        qvo_conf_leave_conf();
        Outcomes();
        oko_confctrl_open_waiting_room(anna->Handle(), 1);
        Enter();
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        if (isLetIn) anna->LetIn(conf->User());
        OutcomesWithin(40s);
        conf->End();
        EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify 0"));
        conf.emplace(world.AddConference({.id = "123", .engine = GetParam()}));
        anna.emplace(conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host}));
    }
}

/// The servers answer the join twice, and an earlier request only during the rejoin that follows.
TEST_P(WaitingRoom, RepeatedAnswerDoesNotCountAsTheMissingOne) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    world.DelayNext("join_conf", 25s);
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    OutcomesWithin(10s);
    world.RepeatNext("join_conf");
    anna->LetIn(conf->User());
    OutcomesWithin(9s);
    world.DelayNext("join_conf", 12s);
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    OutcomesWithin(20s);
    EXPECT_EQ(ConfHandle(), conf->User().Handle());
}

TEST_P(WaitingRoom, NoticeIsReportedAlsoAfterABreak) {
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

/// While the computer sleeps, the servers drop the user. They report this like the end of a conference.
TEST_P(WaitingRoom, UserRejoinsAfterTheComputerHasSlept) {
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
    Enter();  // into the waiting room
    EXPECT_THAT(sleep(20h), ElementsAre(kReconnecting, "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
    Enter();
    EXPECT_THAT(sleep(30min), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
}

/// The conference for which the user waits ends soon after a break, and the next one in the same room has no
/// waiting room.
TEST_P(WaitingRoom, UserIsNeitherHeardNorSeenInTheNextConference) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    ASSERT_TRUE(conf->User().IsWaiting());
    world.BreakSignalling();
    OutcomesAfter(2s);
    world.HealSignalling();
    Outcomes();
    BeginNext(GetParam());
    Outcomes();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_TRUE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

/// During a break, the host lets the user in. After that, the servers drop the user.
TEST_P(WaitingRoom, UserWaitsAgainWhenDroppedAfterBeingLetIn) {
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

/// The servers let the user in and then drop the user, before their answer arrives. No media room accepts the
/// user any more, so the library must rejoin.
TEST_P(WaitingRoom, UserEntersAlsoWhenDroppedBeforeTheAnswer) {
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

/// The user may have changed the name during the break, or a host may have changed it before.
TEST_P(WaitingRoom, UserHasTheLatestNameAfterABreak) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    const auto enterAgain = [&] {
        sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
        sim::Settle();
        world.HealSignalling();
        sim::Settle();
        conf->DropUser();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        return conf->User().Name();
    };
    world.BreakSignalling();
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    EXPECT_EQ(enterAgain(), "Nora");
    EXPECT_EQ(qvo_conf_attendee_change_name("Nina", QVO_RENAME_IN_CONF), 0);
    sim::Settle();
    oko_confctrl_chairman_rename(anna->Handle(), conf->User().Id().c_str(), "Nina B.",
                                 QVO_RENAME_IN_WAITING_ROOM);
    sim::Settle();
    EXPECT_EQ(enterAgain(), "Nina B.");
}

/// The user takes a name during the rejoin. The application may ask for it as a name for the conference or
/// for the waiting room.
TEST_P(WaitingRoom, UserCanTakeANewNameDuringTheRejoin) {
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

/// The servers never tell the user what has happened during the break.
class ForgottenBreak : public WaitingRoom {
protected:
    ForgottenBreak() { world.SetManners({.isUnsentForgotten = true}); }

    /// Everything that the application hears after the break, from the time when the library finds out.
    template <class F>
    std::vector<std::string> AfterBreak(F meanwhile) {
        world.BreakSignalling();
        OutcomesAfter(5s);
        meanwhile();
        world.HealSignalling();
        OutcomesAfter(2999ms);
        world.ClearCalls();
        sim::Clock::Advance(1ms);
        const std::vector<std::string> heard = Heard();
        EXPECT_EQ(world.Calls("join_conf").size(), 1u);
        return heard;
    }
    std::vector<std::string> Heard() {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        // This report names the data conference, which is another one each time.
        std::erase_if(heard, [](const auto& report) { return report.starts_with("OnShareConfJoinNotify"); });
        return heard;
    }
};

ON_EACH_ENGINE(ForgottenBreak);

TEST_P(ForgottenBreak, UserEntersAsIfLetInAfterwards) {
    Heard();
    anna->LetIn(conf->User());
    const std::vector<std::string> usual = Heard();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    // The data conference answers on a thread of its own, so its reports have no fixed place.
    EXPECT_THAT(AfterBreak([&] { anna->LetIn(conf->User()); }), testing::UnorderedElementsAreArray(usual));
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(IsMuted());
    EXPECT_TRUE(HasCamera());
}

TEST_P(ForgottenBreak, NothingIsToldWhileTheUserWaits) {
    const std::function<void()> kReasons[] = {
        [] {},
        [&] { world.FailNext("join_conf", sim::kConferenceLocked); },
        [&] { world.FailNext("join_conf", sim::kNoAnswer); },
        [&] { world.LoseNext("join_conf"); },
        [&] { SdkPrivateCallConfManager::SwitchToBackground(); },
    };
    for (const auto& reason : kReasons) {
        SCOPED_TRACE(&reason - kReasons);
        EXPECT_THAT(AfterBreak(reason), testing::IsEmpty());
        OutcomesAfter(40s);
        SdkPrivateCallConfManager::SwitchToForeground();
        ASSERT_TRUE(conf->User().IsWaiting());
        anna->LetIn(conf->User());
        Outcomes();
        ASSERT_TRUE(conf->User().IsPresent());
        EXPECT_FALSE(IsMuted());
        EXPECT_TRUE(HasCamera());
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
    }
}

/// The user was inside before the break.
TEST_P(ForgottenBreak, UserWhoIsSentBackDoesNotWaitInVain) {
    anna->LetIn(conf->User());
    Outcomes();
    AfterBreak([&] {
        anna->MoveToWaitingRoom(conf->User());
        anna->LetIn(conf->User());
    });
    EXPECT_TRUE(conf->User().IsPresent());
    AfterBreak([&] {
        anna->MoveToWaitingRoom(conf->User());
        conf->End();
    });
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The host lets the user in just when the library finds out whether that has happened. So there are two
/// answers, of which the first may be late, doubled or lost.
TEST_P(ForgottenBreak, UserEntersOnceWhenLetInAtTheSameMoment) {
    const std::function<void()> kAnswers[] = {
        [&] { world.DelayNext("join_conf", 1s); },
        [&] { world.DelayNext("join_conf", 40s); },
        [&] { world.RepeatNext("join_conf", 1s); },
        [&] { world.LoseNext("join_conf"); },
        [&] { world.FailNext("join_conf", sim::kConferenceLocked); },
    };
    for (const auto& plan : kAnswers) {
        for (const bool isLetInBefore : {false, true}) {
            SCOPED_TRACE(std::to_string(&plan - kAnswers) + (isLetInBefore ? ", let in before" : ""));
            AfterBreak([&] {
                plan();
                if (isLetInBefore) anna->LetIn(conf->User());
            });
            anna->LetIn(conf->User());
            for (int second = 0; second < 60; ++second) OutcomesAfter(1s);
            EXPECT_TRUE(conf->User().IsPresent());
            EXPECT_EQ(world.Calls("leave_conf").size(), 0u);
            EXPECT_FALSE(IsMuted());
            anna->MoveToWaitingRoom(conf->User());
            Outcomes();
        }
    }
}

/// The servers take the library's question for another participant, and list the user twice.
TEST_P(ForgottenBreak, UserEntersAlsoWhenListedTwice) {
    AfterBreak([&] { world.LoseNext("join_conf"); });
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    CopyText(answer.selfUserId, "another");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, ConfHandle(), 0, answer);
    Outcomes();
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The answer that lets the user in comes during the next join.
TEST_P(ForgottenBreak, UserCanLeaveBeforeTheAnswer) {
    const sim::Conference next = world.AddConference({.id = "200", .engine = GetParam()});
    AfterBreak([&] {
        anna->LetIn(conf->User());
        world.DelayNext("join_conf", 2s);
    });
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("join_conf", 5s);
    Join("200");
    EXPECT_THAT(OutcomesAfter(3s), testing::IsEmpty());
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(next.User().IsPresent());
    EXPECT_FALSE(conf->User().IsPresent());
}

/// The host lets the user in while the computer sleeps. After more than an hour, the library does not join by
/// itself, and the user must not wait in vain.
TEST_P(ForgottenBreak, UserEntersOnlyAfterAShortSleep) {
    const std::pair<std::chrono::minutes, std::vector<std::string>> sleeps[] = {
        {50min, {"OnJoinConfSuccess"}},
        {70min, {kReconnecting, "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)}}};
    for (const auto& [slept, outcomes] : sleeps) {
        SCOPED_TRACE(slept.count());
        world.BreakSignalling();
        sim::Settle();
        anna->LetIn(conf->User());
        sim::Clock::MoveDate(slept);
        world.HealSignalling();
        EXPECT_EQ(OutcomesAfter(3s), outcomes);
        if (!conf->User().IsPresent()) continue;
        EXPECT_TRUE(IsMuted());
        EXPECT_FALSE(HasCamera());
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
    }
    EXPECT_FALSE(qvo_conf_is_inconf());
}

TEST_P(ForgottenBreak, UserDoesNotEnterInTheFirstMomentAfterALongSleep) {
    world.BreakSignalling();
    sim::Settle();
    anna->LetIn(conf->User());
    OutcomesAfter(500ms);  // so that the library joins once more between two looks at the date
    world.HealSignalling();
    OutcomesAfter(2999ms);
    sim::Clock::MoveDate(70min);
    OutcomesAfter(1ms);
    EXPECT_FALSE(conf->User().IsPresent());
}

/// The conference for which the user waits ends during the break, and the next one begins in the same room.
/// It is open to all, or its host lets the user in.
TEST_P(ForgottenBreak, UserIsNeitherHeardNorSeenInTheNextConference) {
    for (const bool hasWaitingRoom : {false, true}) {
        SCOPED_TRACE(hasWaitingRoom);
        qvo_conf_leave_conf();
        Outcomes();
        oko_confctrl_open_waiting_room(anna->Handle(), 1);
        Enter();
        ASSERT_TRUE(conf->User().IsWaiting());
        world.BreakSignalling();
        OutcomesAfter(2s);
        conf->End();
        conf.emplace(
            world.AddConference({.id = "123", .engine = GetParam(), .hasWaitingRoom = hasWaitingRoom}));
        anna.emplace(conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host}));
        world.HealSignalling();
        OutcomesAfter(5s);
        if (hasWaitingRoom) anna->LetIn(conf->User());
        Outcomes();
        ASSERT_TRUE(conf->User().IsPresent());
        EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
        EXPECT_FALSE(HasCamera());
        EXPECT_EQ(application.Last<QVOSDK::tagJoinConfResultInfo>().isMicOn, 0u);
        EXPECT_EQ(application.Last<QVOSDK::tagJoinConfResultInfo>().isCamOn, 0u);
    }
}

/// All conferences of a series have the same id, and the servers may name the same start for them.
TEST_P(ForgottenBreak, UserIsNotHeardInTheNextConferenceOfASeries) {
    qvo_conf_leave_conf();
    Outcomes();
    world.SetEngineOfNew(GetParam());
    tagQvoBookCycleConfParam series{.startDate = "2031-01-06", .endDate = "2031-01-08"};
    CopyText(series.bookBaseInfo.startTime, "2031-01-06 10:00");
    EXPECT_EQ(qvo_conf_book_cycle_conf(&series), 0);
    sim::Settle();
    const auto booked = application.Last<QVOSDK::tagCreateConfResult>();
    for (const bool isNext : {false, true}) {
        SCOPED_TRACE(isNext);
        sim::Conference lesson = world.Find(booked.confId);
        sim::Participant host = lesson.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
        oko_confctrl_open_waiting_room(host.Handle(), 1);
        const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
        qvo_conf_join_by_confid(booked.confId, booked.generalPwd, &devices);
        Outcomes();
        ASSERT_TRUE(lesson.User().IsWaiting());
        world.BreakSignalling();
        OutcomesAfter(2s);
        if (isNext) {
            lesson.End();
            lesson = world.Find(booked.confId);
            host = lesson.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
        }
        oko_confctrl_open_waiting_room(host.Handle(), 0);
        world.HealSignalling();
        OutcomesAfter(5s);
        if (lesson.User().IsWaiting()) host.LetIn(lesson.User());
        Outcomes();
        ASSERT_TRUE(lesson.User().IsPresent());
        EXPECT_NE(OwnVoice::IsHeardIn(lesson), isNext);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The servers have dropped the user from the waiting room, and now keep the user out of the conference.
TEST_P(ForgottenBreak, WaitEndsWhenTheConferenceIsLocked) {
    qvo_conf_leave_conf();
    Outcomes();
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Enter();
    AfterBreak([&] {
        conf->DropUser();
        oko_confctrl_lockconf(anna->Handle(), 1);
    });
    EXPECT_THAT(OutcomesAfter(3s),
                ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_CONF_LOCKED)));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

TEST_P(ForgottenBreak, EndOfTheConferenceIsTold) {
    EXPECT_THAT(
        AfterBreak([&] { conf->End(); }),
        testing::Contains("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_NO_SUCH_CONF) + "  {}"));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

TEST_P(WaitingRoom, UserHearsTheConferenceAfterEntering) {
    anna->LetIn(conf->User());
    Outcomes();
    const std::string operation =
        GetParam() == sim::MediaEngine::Nmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    ASSERT_TRUE(world.LastCall(operation));
    EXPECT_THAT(world.LastCall(operation)->args, ElementsAre("0"));
}

}  // namespace
