// Remote control: the user controls the shared screen of a participant, or a participant controls the user's.

#include "sharing_user.h"
#include "sim/devices.h"
#include "sim/share.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// The tests play both ends of a control: sim::ControlScreen() sends what a participant does, and
// the qvo_conf_data_* functions are what the application calls. The outcome is checked on two
// sides, with States() for the reports to the application and Asked() for the calls to the engine.
// Both hand over what has come since they were last read, so a test reads them and drops the
// result where earlier entries would spoil the next check.
class RemoteControl : public SharingUser {
protected:
    using State = std::pair<uint32_t, uint32_t>;
    /// Joins more than once: with a second computer, or after a break.
    inline static const sim::Person kCarl{.name = "Carl", .number = "+99350"};

    /// The states of remote control that the application was told since the last call, with their userIds. At
    /// most one may have come, because the values are those of the last record.
    std::vector<State> States() {
        // Each matching report adds an entry, but all entries get the values of the last record:
        // after "ended" for Ben and "started" for Anna, both entries say "started" for Anna.
        // Heard() is emptied here, so reports of other kinds are lost as well.
        std::vector<State> states;
        for (const std::string& text : Heard()) {
            if (!text.starts_with("OnShareRemoteControlStatusNotify")) continue;
            const auto status = application.Last<QVOSDK::tagRemoteControlStatus>();
            states.emplace_back(status.status, status.userId);
        }
        return states;
    }
    // The text names the receiver by RtcUserId() and not by userId, so it can tell apart two
    // computers that have the same userId.
    static std::string To(const sim::Participant& person, SRTCRemoteControlAction action) {
        return "remoteControlAction " + person.RtcUserId() + ' ' + std::to_string(action);
    }
    // The tests look only at whether the result is 0, which means that the library took the input.
    // It does so while the user has the control.
    tagSDKERR Input() {
        return Share([](auto& share) { return share->OkoConfAsInputWndMsg(0, 1, 2, 3, nullptr, 0); });
    }
};

TEST_F(RemoteControl, BelongsToTheUserFromGrantToRelease) {
    WatchAnna();
    EXPECT_NE(Input(), 0u);
    EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(AnnaId()), 0);
    EXPECT_THAT(Asked(), ElementsAre(To(*anna, SRTC_RC_REQUEST)));
    // A request is no control yet. The application hears nothing until Anna has answered.
    EXPECT_THAT(States(), IsEmpty());
    sim::ControlScreen(*anna, sim::ScreenControl::Give);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
    // Here the user is the controller. When a participant controls the user's screen, the two
    // numbers change places.
    const auto pair = DataOf<AuxRemoteControlRecord>(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL);
    EXPECT_EQ(pair.controllerUserNo, NumberOf(conf->User()));
    EXPECT_EQ(pair.controlledUserNo, NumberOf(*anna));

    Asked();
    EXPECT_EQ(Input(), 0u);
    EXPECT_THAT(Asked(), ElementsAre("call 50"));
    // A second request is an error while the control lasts, and so is a second release below, when
    // there is nothing left to release.
    EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(AnnaId()), int(SDKERR_IN_REMOTE_CONTROL));
    EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(0), 0);
    EXPECT_THAT(Asked(), Contains(To(*anna, SRTC_RC_RELEASE)));
    EXPECT_EQ(States().size(), 1u);
    EXPECT_NE(Input(), 0u);
    EXPECT_NE(qvo_conf_data_release_remotecontrol_right(0), 0);
}

// The control begins when the share is on the user's screen. If Anna takes it back before, it does not begin.
TEST_F(RemoteControl, BeginsWhenTheUserWatchesTheShare) {
    anna->StartShare();
    // The first pass must leave nothing behind: a control that was given and taken back does not
    // begin when the share comes on the screen. The second pass shows that a new control still
    // can.
    for (const bool isTakenBack : {true, false}) {
        qvo_conf_data_request_remotecontrol_right(AnnaId());
        sim::ControlScreen(*anna, sim::ScreenControl::Give);
        EXPECT_EQ(States().size(), 1u);
        EXPECT_THAT(Asked(), Not(Contains("call 53")));
        if (isTakenBack) {
            sim::ControlScreen(*anna, sim::ScreenControl::End);
            // The report of an end names the one who had the control, here the user. The report of
            // a beginning names the participant at the other end.
            EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, SelfId())));
        }
        // This must not cancel the control that waits for the share: in the second pass it still
        // begins below.
        sim::HappenToShare(sim::ShareEvent::ControlTakenAway);  // the end of an earlier control
        sim::Settle();
        Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
        EXPECT_THAT(Asked(), Contains("call 53").Times(isTakenBack ? 0 : 1));
        EXPECT_EQ(Input() == 0, !isTakenBack);
        Watch({});
    }
}

TEST_F(RemoteControl, MovesToTheNextParticipantWhoGivesIt) {
    const sim::Participant ben = conf->Join("Ben");
    WatchAnna();
    sim::ControlScreen(*anna, sim::ScreenControl::Give);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
    // The user has the control of one screen at a time, so taking Ben's gives Anna's back first.
    sim::ControlScreen(ben, sim::ScreenControl::Give);
    EXPECT_THAT(Asked(), Contains(To(*anna, SRTC_RC_RELEASE)));
    // The end of Anna's control may have been reported too, so only the last entry is compared.
    EXPECT_EQ(States().back(), State(QVO_REMOTE_CONTROL_STARTED, UserId(ben)));
}

TEST_F(RemoteControl, IsGrantedToOneParticipantAtATime) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    sim::ControlScreen(*anna, sim::ScreenControl::Ask);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_REQUESTED, AnnaId())));
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    EXPECT_THAT(Asked(), ElementsAre(To(*anna, SRTC_RC_GRANT), "call 53"));
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));

    // The delay holds back the answer to Anna's revocation, which makes the order visible: the
    // grant for Ben must not be sent before the revocation is confirmed. Otherwise two
    // participants could control the screen at once. After 1 s, Ben's grant follows without
    // another call from the application.
    world.DelayNext("remoteControlAction", 1s);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1), 0);
    EXPECT_THAT(Asked(), AllOf(Contains(To(*anna, SRTC_RC_REVOKE)), Not(Contains(To(ben, SRTC_RC_GRANT)))));
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), ElementsAre(To(ben, SRTC_RC_GRANT), "call 53"));
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, UserId(ben))));

    qvo_conf_data_stop_share();
    EXPECT_THAT(Asked(), Contains(To(ben, SRTC_RC_REVOKE)));
}

/// When the application answers Anna's request, the share may have ended.
TEST_F(RemoteControl, CannotBeGrantedWithoutAShare) {
    ShareScreen();
    sim::ControlScreen(*anna, sim::ScreenControl::Ask);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_REQUESTED, AnnaId())));
    qvo_conf_data_stop_share();
    Asked();
    EXPECT_NE(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    EXPECT_THAT(Asked(), IsEmpty());
    sim::ControlScreen(*anna, sim::ScreenControl::Ask);
    // Without a share the library answers by itself, and the application is not asked.
    EXPECT_THAT(Asked(), ElementsAre(To(*anna, SRTC_RC_REJECT)));
    EXPECT_THAT(States(), IsEmpty());
}

// Only the participant who has the control can end it. What others send about it changes nothing.
TEST_F(RemoteControl, CannotBeEndedByAnotherParticipant) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
    // Neither message ends Anna's control, because Ben does not have it.
    for (const sim::ScreenControl action : {sim::ScreenControl::Refuse, sim::ScreenControl::End}) {
        sim::ControlScreen(ben, action);
        EXPECT_THAT(States(), IsEmpty());
    }
    // With 0 as the second argument the call takes the control away. It fails for Ben, who has
    // none, and must not take Anna's instead.
    EXPECT_NE(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 0), 0);
    EXPECT_THAT(States(), IsEmpty());
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 0), 0);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
}

/// The application may name the user, the participant at the other end, or neither.
TEST_F(RemoteControl, CanBeReleasedByTheUserInBothRoles) {
    const sim::Participant ben = conf->Join("Ben");
    const std::function<void()> beginnings[] = {
        [&] { ShareScreen(), qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1); },
        [&] { WatchAnna(), sim::ControlScreen(*anna, sim::ScreenControl::Give); },
    };
    for (const auto& begin : beginnings) {
        // Two ways to begin and three names make six rounds. In each, the release that names Ben
        // must fail and leave the control as it is, or the release after it would find nothing to
        // end.
        for (const uint32_t named : {0u, AnnaId(), SelfId()}) {
            begin();
            EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
            EXPECT_NE(qvo_conf_data_release_remotecontrol_right(UserId(ben)), 0);
            EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(named), 0);
            EXPECT_EQ(States().size(), 1u);
        }
        // The user's own share ends here, so that the next rounds can watch Anna's.
        qvo_conf_data_stop_share();
    }
}

/// If the library did not ask the engine again, Anna would go on controlling the user's computer.
TEST_F(RemoteControl, EndsAfterTheEngineRefusedAtFirst) {
    const auto action = [this] {
        return DataOf<AuxRemoteControlRecord>(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL).action;
    };
    ShareScreen();
    for (const bool isGrantedAgain : {false, true}) {
        qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1);
        // The grant has to reach the engine first. Otherwise its own sendAuxData would use up the
        // refusal that is meant for the release.
        sim::Settle();
        world.RefuseNext("sendAuxData", 7);
        EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(0), 0);
        // A new grant has to cancel the repeated release, which would otherwise delete the new
        // control. So the engine is asked once more in the first pass and not at all in the
        // second, where the last record still says kAdd.
        if (isGrantedAgain) qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1);
        Asked();
        sim::Clock::Advance(5s);
        EXPECT_THAT(Asked(), Contains("call 53").Times(isGrantedAgain ? 0 : 1));
        EXPECT_EQ(action(), isGrantedAgain ? AuxRemoteControlRecord::kAdd : AuxRemoteControlRecord::kDelete);
    }
}

/// The engine has refused to end the first control and to begin the second, so the first one is still there.
TEST_F(RemoteControl, EndsWhenTheEngineRefusesTheNextGrant) {
    ShareScreen();
    qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1);
    sim::Settle();
    // One refusal is for the release and one for the new grant. A grant that the engine has
    // accepted cancels the repeated release, but this one was refused, so the release must still
    // be repeated.
    for (int i = 0; i < 2; ++i) world.RefuseNext("sendAuxData", 7);
    EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(0), 0);
    qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1);
    sim::Settle();
    Asked();
    sim::Clock::Advance(5s);
    EXPECT_THAT(Asked(), Contains("call 53"));
}

/// The user may take the control back before the engine has confirmed it, or while Ben's control still has to
/// end.
TEST_F(RemoteControl, CanBeTakenBackBeforeItIsConfirmed) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    for (const bool isAfterBen : {false, true}) {
        if (isAfterBen) qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1);
        sim::Settle();
        // In the first pass this delays the grant to Anna, in the second the revocation of Ben's
        // control, for which Anna's grant has to wait. Either way the release comes before Anna's
        // control has begun.
        world.DelayNext("remoteControlAction", 1s);
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
        States();
        EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(0), 0);
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
        sim::Clock::Advance(1s);
        // The late answer must not report a beginning after the end.
        EXPECT_THAT(States(), IsEmpty());
    }
}

TEST_F(RemoteControl, IsConfirmedForTheParticipantWhoWasGrantedIt) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    world.DelayNext("remoteControlAction", 1s);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    // The refused request must not replace the name for which the confirmation is still awaited.
    // When it comes after 1 s, Anna is the controller and not Ben.
    EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(UserId(ben)), int(SDKERR_BEING_CONTROLLED));
    sim::Clock::Advance(1s);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
    const auto pair = DataOf<AuxRemoteControlRecord>(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL);
    EXPECT_EQ(pair.controllerUserNo, NumberOf(*anna));
}

/// Anna's control has to wait for the end of Ben's. It counts from the moment when it is granted.
TEST_F(RemoteControl, CountsAsGrantedWhileTheLastControlEnds) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    for (const bool isTakenBack : {false, true}) {
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1), 0);
        sim::Settle();
        world.DelayNext("remoteControlAction", 1s);
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
        // The engine's report has no name. It belongs to Ben's control, which is just ending, and
        // must not cancel the grant that waits for Anna.
        sim::HappenToShare(sim::ShareEvent::ControlTakenAway);  // Ben's control
        // The beginning of Ben's control has not been read before, so there may be several
        // entries, all with the values of the last record. That is why Contains is used.
        EXPECT_THAT(States(), Contains(State(QVO_REMOTE_CONTROL_ENDED, UserId(ben))));
        Asked();
        EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(UserId(ben)), int(SDKERR_BEING_CONTROLLED));
        sim::ControlScreen(ben, sim::ScreenControl::Give);
        // The library refuses Ben's screen by itself, because the user already counts as
        // controlled.
        EXPECT_THAT(Asked(), ElementsAre(To(ben, SRTC_RC_REFUSE)));
        EXPECT_THAT(States(), IsEmpty());
        if (isTakenBack) {
            EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 0), 0);
            // The end is reported although no beginning was, because the grant had been accepted.
            EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
        }
        sim::Clock::Advance(1s);
        EXPECT_THAT(Asked(), Contains(To(*anna, SRTC_RC_GRANT)).Times(isTakenBack ? 0 : 1));
        EXPECT_THAT(States(),
                    Contains(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())).Times(isTakenBack ? 0 : 1));
        qvo_conf_data_grant_remotecontrol_right(AnnaId(), 0);
        Heard();
    }
}

TEST_F(RemoteControl, EndsWhenTheNextParticipantLeavesBeforeItBegins) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1), 0);
    sim::Settle();
    world.DelayNext("remoteControlAction", 1s);
    // Kept from before Anna leaves, because the report of the end must still name this userId.
    const uint32_t annaId = AnnaId();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(annaId, 1), 0);
    anna->Leave();
    // Drops what was reported about Ben. Anna's end is expected when the answer about Ben's
    // control has come.
    States();
    sim::Clock::Advance(1s);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, annaId)));
}

/// After each failure the user may try again.
TEST_F(RemoteControl, CanBeRequestedAndGrantedAgainAfterAFailure) {
    WatchAnna();
    const auto ask = [&] { EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(AnnaId()), 0); };
    // Three ways to fail: Anna refuses, the message is accepted and then answered with an error,
    // or the share ends while the request is open. The last one stays last, because Anna does not
    // share again. As ask() expects 0, it also checks that the failure before left no request
    // open.
    const std::function<void()> requests[] = {
        [&] { ask(), sim::ControlScreen(*anna, sim::ScreenControl::Refuse); },
        [&] { world.FailNext("remoteControlAction", 5), ask(); },
        [&] { ask(), anna->StopShare(); },
    };
    for (const auto& request : requests) {
        request();
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_REJECTED, SelfId())));
    }
    ShareScreen();
    for (const bool isLost : {false, true}) {
        isLost ? world.LoseNext("remoteControlAction") : world.FailNext("remoteControlAction", 5);
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
        // No answer comes at all, so the library has to give up by itself within this time.
        if (isLost) sim::Clock::Advance(11s);
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
    }
}

TEST_F(RemoteControl, DoesNotBeginAfterAReleaseOrLeaving) {
    for (const bool isGivenUp : {true, false}) {
        anna->StartShare();
        sim::ControlScreen(*anna, sim::ScreenControl::Give);
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
        // The control was given but waits, because the user does not watch yet. Watching Anna's
        // share below would start it if the library had not forgotten it on the release or on
        // leaving.
        if (isGivenUp) {
            EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(AnnaId()), 0);
        } else {
            qvo_conf_leave_conf();
            sim::Settle();
            Enter();
        }
        Asked();
        Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
        EXPECT_THAT(Asked(), Not(Contains("call 53")));
        EXPECT_NE(Input(), 0u);
        Watch({});
        Heard();
    }
}

// If a participant's connection is lost, no message ends the control, so the library has to end it.
TEST_F(RemoteControl, EndsWithTheShareOrWhenAParticipantLeaves) {
    sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1), 0);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, UserId(ben))));
    const uint32_t benId = UserId(ben);
    ben.Leave();
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, benId)));
    qvo_conf_data_stop_share();

    // Leaving comes second, because Anna is gone after it.
    for (const bool isLeaving : {false, true}) {
        WatchAnna();
        sim::ControlScreen(*anna, sim::ScreenControl::Give);
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
        isLeaving ? anna->Leave() : anna->StopShare();
        EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, SelfId())));
        EXPECT_NE(Input(), 0u);
    }
}

/// Anna stays in the media room, so Anna's client would believe that it still has the control.
TEST_F(RemoteControl, IsRevokedWhenTheParticipantMovesToTheAudience) {
    sim::Participant host = conf->Join({.name = "Harry", .role = sim::Role::Host});
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    EXPECT_EQ(States().size(), 1u);
    Asked();
    // The control ends with the role, without a call from the application.
    host.SwitchRole(*anna, sim::Role::Audience);
    EXPECT_EQ(States().size(), 1u);
    EXPECT_THAT(Asked(), Contains(To(*anna, SRTC_RC_REVOKE)));
}

/// If the library did not revoke the control again, Anna's client would believe that it still has it.
TEST_F(RemoteControl, IsRevokedAgainWhenTheEngineRefusesAtFirst) {
    ShareScreen();
    for (const bool isGrantedAnew : {false, true}) {
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
        Heard();
        world.RefuseNext("remoteControlAction", 7);
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 0), 0);
        // The new grant has to cancel the repeated revocation, or Anna would lose the new control
        // after some seconds. The refused attempt is dropped from Asked() below, so only a
        // repetition is counted: one without the new grant, none with it.
        if (isGrantedAnew) qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1);
        Asked();
        sim::Clock::Advance(6s);
        EXPECT_THAT(Asked(), Contains(To(*anna, SRTC_RC_REVOKE)).Times(isGrantedAnew ? 0 : 1));
    }
}

/// When the application answers the request, the participant may have left.
TEST_F(RemoteControl, CannotBeGrantedToAParticipantWhoHasLeft) {
    ShareScreen();
    const uint32_t annaId = AnnaId();
    sim::ControlScreen(*anna, sim::ScreenControl::Ask);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_REQUESTED, annaId)));
    anna->Leave();
    sim::Settle();
    // The user's share still runs here. The grant fails only because the one who asked is gone.
    EXPECT_NE(qvo_conf_data_grant_remotecontrol_right(annaId, 1), 0);
    EXPECT_THAT(States(), IsEmpty());
}

TEST_F(RemoteControl, IsReportedWhenTheParticipantIsListed) {
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    // Ben is not in the list of participants yet, so there is no userId to report. The library has
    // to keep the control until the list comes.
    sim::ControlScreen(ben, sim::ScreenControl::Give);
    EXPECT_THAT(States(), IsEmpty());
    world.HealSignalling();
    sim::Settle();
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, UserId(ben))));
}

TEST_F(RemoteControl, OfASharedCameraIsRefused) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    EXPECT_EQ(qvo_conf_data_start_camera_share(0, 0, 0), 0);
    Heard();
    Asked();
    // There is no screen to control, so the library rejects the request without asking the
    // application.
    sim::ControlScreen(*anna, sim::ScreenControl::Ask);
    EXPECT_THAT(Asked(), ElementsAre(To(*anna, SRTC_RC_REJECT)));
    EXPECT_THAT(States(), IsEmpty());
}

/// For some seconds, a second computer with the same names may have Anna's userId. It neither gets the
/// control nor ends it.
TEST_F(RemoteControl, BelongsToOneOfTwoComputers) {
    const sim::Participant first = conf->Join(kCarl);
    ShareScreen();
    const uint32_t carlId = UserId(first);
    sim::ControlScreen(first, sim::ScreenControl::Ask);
    sim::Settle();
    const sim::Participant second = conf->Join(kCarl);
    sim::Settle();
    // From here on, the userId alone does not say which computer is meant. The grant has to go to
    // the one that asked.
    EXPECT_EQ(UserId(second), carlId);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 1), 0);
    EXPECT_THAT(Asked(), Contains(To(first, SRTC_RC_GRANT)));
    States();
    // This comes under the same userId as the controller's, but from the computer without the
    // control.
    sim::ControlScreen(second, sim::ScreenControl::End);
    EXPECT_THAT(States(), IsEmpty());
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 0), 0);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, carlId)));
    EXPECT_THAT(Asked(), Contains(To(first, SRTC_RC_REVOKE)));
    const auto pair = DataOf<AuxRemoteControlRecord>(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL);
    EXPECT_EQ(pair.action, AuxRemoteControlRecord::kDelete);
    EXPECT_EQ(pair.controllerUserNo, NumberOf(first));
}

/// After some seconds, the two computers have different userIds.
TEST_F(RemoteControl, GoesOnWhenTheParticipantHasASecondComputer) {
    const sim::Participant first = conf->Join(kCarl);
    ShareScreen();
    const uint32_t carlId = UserId(first);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 1), 0);
    States();
    const sim::Participant second = conf->Join(kCarl);
    WaitForTwoUserIds();
    EXPECT_THAT(States(), IsEmpty());
    // The computer with the control keeps the userId that the application knows, so the
    // application can still take the control away by it.
    EXPECT_EQ(UserId(first), carlId);
    EXPECT_NE(UserId(second), carlId);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 0), 0);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, carlId)));
}

TEST_F(RemoteControl, IsGivenToTheComputerThatHasAsked) {
    const sim::Participant first = conf->Join(kCarl);
    ShareScreen();
    const uint32_t carlId = UserId(first);
    sim::ControlScreen(first, sim::ScreenControl::Ask);
    sim::Settle();
    const sim::Participant second = conf->Join(kCarl);
    WaitForTwoUserIds();
    EXPECT_EQ(UserId(second), carlId);  // the application knows the request by this userId
    // This userId now belongs to the second computer, but the request came from the first. The
    // library has to remember the computer with the request, and not look up the userId when the
    // answer comes.
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 1), 0);
    EXPECT_THAT(Asked(), AllOf(Contains(To(first, SRTC_RC_GRANT)), Not(Contains(To(second, SRTC_RC_GRANT)))));
}

/// The user has allowed it to the connection that is lost.
TEST_F(RemoteControl, EndsWhenTheParticipantHasRejoined) {
    sim::Participant carl = conf->Join(kCarl);
    ShareScreen();
    const uint32_t carlId = UserId(carl);
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(carlId, 1), 0);
    States();
    sim::Participant rejoined = conf->Join(kCarl);
    EXPECT_THAT(States(), IsEmpty()) << "it may be a second computer";
    carl.Leave();
    sim::Settle();
    // The control must not pass to the new connection, although it has the same names.
    rejoined.RaiseHand();
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, carlId)));
}

}  // namespace
