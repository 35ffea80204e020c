// The application shows what it was told. So it must be told of every state that has ended during a break, or
// between one conference and the next.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/events.h"
#include "qvo/private_records.h"
#include "qvo/sdk/recording.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

using qvoconflogic::CallbackToQvosdkHelper;
using qvoconflogic::IConfState;
using Status = tagCONFCTRL_S_CONF_STATUS;

// Each test runs the real client against a simulated conference and compares the texts that reach
// the application. The usual pattern is to bring a state about, drain the reports with a bare
// Heard(), then break the connection or change the conference and check what is reported next.
// Without the drain, an older report could satisfy or spoil the later check.
class StateReports : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    StateReports() : JoiningUser(true) {}

    // Overwrites whatever engine the caller put into `info`, so every conference of a test runs on
    // the engine of the current parameter. Tests that need two different engines use the
    // EngineChange fixture instead.
    sim::Conference Add(sim::ConferenceInfo info) {
        info.engine = GetParam();
        return world.AddConference(info);
    }
    // Settles first, so that reports still under way are included. The tests rely on a call
    // returning just what has arrived since the previous one, which is why a call with an ignored
    // result serves to discard reports.
    std::vector<std::string> Heard() {
        sim::Settle();
        return application.Heard();
    }
    // Filters by prefix, so the arguments in a report do not matter. The reports of other methods
    // are consumed as well: two calls in a row for different methods would find nothing the second
    // time. To check several methods at once, take the whole list and match on that.
    std::vector<std::string> Heard(const std::string& method) {
        std::vector<std::string> reports = Heard();
        std::erase_if(reports, [&](const std::string& report) { return !report.starts_with(method); });
        return reports;
    }
    /// Calls `meanwhile` while the connection is broken. Returns the reports until after the rejoin.
    template <class F>
    std::vector<std::string> ReportsAfterBreak(F meanwhile) {
        // Drops earlier reports, so that the result covers nothing from before the break.
        Heard();
        world.BreakSignalling();
        // The rejoin is started while signalling is still broken and is given time to settle. Thus
        // `meanwhile` runs when the user is cut off, and its changes have to be picked up from
        // what the conference sends after healing.
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        meanwhile();
        world.HealSignalling();
        sim::Settle();
        // Moves the simulated clock on by a second, so that work waiting for a timer within that
        // time is done before the last Heard() settles and collects.
        sim::Clock::Advance(std::chrono::seconds(1));
        return Heard();
    }
};

// Supplies the engines that GetParam() returns. GoogleTest runs a TEST_P body only for
// instantiated parameters.
ON_EACH_ENGINE(StateReports);

TEST_P(StateReports, AnswerModeIsReportedOnlyWhenItChanges) {
    sim::Conference conf = Add({.id = "1"});
    const sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    Heard();
    const std::string method = "OnQuestionAnswerModeChangedNotify";
    EXPECT_EQ(oko_confctrl_set_qa_mode(anna.Handle(), 1), 0);
    EXPECT_THAT(Heard(method), ElementsAre(method + " 1"));
    // The mode is still 1 after this break, so a repeated report would be noise. Further down the
    // mode goes from 1 to 2 during a break, and there a report is required.
    EXPECT_THAT(ReportsAfterBreak([] {}), Not(Contains(StartsWith(method))));
    qvo_conf_leave_conf();
    Heard();
    Join("1");  // the application may have forgotten a meeting that the user has left
    EXPECT_THAT(Heard(method), Contains(method + " 1"));
    EXPECT_THAT(ReportsAfterBreak([&] { EXPECT_EQ(oko_confctrl_set_qa_mode(anna.Handle(), 2), 0); }),
                Contains(method + " 2"));
}

TEST_P(StateReports, RemovedAssistantIsReportedAsGone) {
    const std::string method = "OnConfIsIntelligentAssistantOpenedChanged";
    constexpr uint32_t kGone = 7;
    sim::Conference conf = Add({.id = "1"});
    const sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    oko_confctrl_invite_intelligent_assistant(anna.Handle());
    EXPECT_THAT(Heard(method), ElementsAre(method + " 1"));
    oko_confctrl_operate_intelligent_assistant(anna.Handle(), kGone);
    // ElementsAre demands exactly one report: the change from 1 to 0 must be neither missed nor
    // repeated.
    EXPECT_THAT(Heard(method), ElementsAre(method + " 0"));
}

TEST_P(StateReports, SubtitleLanguageAndMusicModeSurviveABreak) {
    sim::Conference conf = Add({.id = "1"});
    Join("1");
    Heard();
    qvo_conf_set_asr_language(QVO_LANGUAGE_ENGLISH);
    qvo_media_set_music_mode(1);
    // The reports are ignored here. What counts is the conference's own record of the user after
    // the rejoin, which must again carry the language and the music mode that were set before the
    // break.
    ReportsAfterBreak([] {});
    EXPECT_EQ(conf.User().Record().originalLanguage, uint32_t{QVO_LANGUAGE_ENGLISH});
    EXPECT_EQ(conf.User().Record().isEnableMusicMode, 1u);
}

TEST_P(StateReports, FormerRecordingIsNotReportedAsStopped) {
    const std::string stopped = "cloud_record_stopped";
    // Says that a recording took place earlier, while cloudRecordState is left alone. The client
    // gets this both with the join and with the rejoin, and in neither case may it conclude that a
    // recording has just stopped.
    Add({.id = "1"}).Set(&Status::cloudRecordOccurred, 1);
    Join("1");
    EXPECT_THAT(Heard(), Not(Contains(testing::HasSubstr(stopped))));
    EXPECT_THAT(ReportsAfterBreak([] {}), Not(Contains(testing::HasSubstr(stopped))));
}

/// The next meeting's state is reported. But nothing has changed there, so there are no texts about events.
TEST_P(StateReports, NextConferenceReportsStatesButNoEvents) {
    sim::Conference first = Add({.id = "1", .interpretation = {"German"}});
    Join("1");
    sim::Settle();
    // These states are all 1 when the user leaves and are not set in conference 2. Compared
    // naively, that looks like a change from 1 to 0, for example an unlocking, which would produce
    // an event text that is wrong for the new conference.
    for (const auto state :
         {&Status::isLocked, &Status::isAllMuted, &Status::cloudRecordState, &Status::cloudLiveState}) {
        first.Set(state, 1);
    }
    Heard();
    qvo_conf_leave_conf();
    // Discards what leaving itself reports, so the checks below see the second join alone.
    Heard();
    Add({.id = "2"});
    Join("2");
    const std::vector<std::string> reports = Heard();
    EXPECT_THAT(reports, Contains("OnConfIsLockedChanged 0"));
    EXPECT_THAT(reports, Not(Contains(StartsWith("OnConfEventInfoNotify"))));
}

TEST_P(StateReports, ChangesDuringABreakAreReported) {
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    sim::Settle();
    // Every state is first switched on and its report checked. Otherwise a 0 after the break could
    // come from a state that had never been on.
    conf.Set(&Status::isLocked, 1);
    conf.Set(&Status::isAllMuted, 1);
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::isRollCall, 1);
    anna.Speak();
    EXPECT_THAT(Heard(), AllOf(Contains("OnConfIsLockedChanged 1"), Contains("OnConfIsAllMutedChanged 1"),
                               Contains("OnConfModeTypeChanged 2")));

    // All four states end while the user is cut off: the lock, the muting, the roll call behind
    // mode 2, and Anna's speech. The reports after the rejoin must take each of them back,
    // including an empty speaker list.
    const auto reports = ReportsAfterBreak([&] {
        conf.Set(&Status::isLocked, 0);
        conf.Set(&Status::isAllMuted, 0);
        anna.Set(&tagCONFCTRL_S_PARTICIPANT::isRollCall, 0);
        anna.StopSpeaking();
    });
    EXPECT_THAT(reports, AllOf(Contains("OnConfIsLockedChanged 0"), Contains("OnConfIsAllMutedChanged 0"),
                               Contains("OnConfModeTypeChanged 0"), Contains("OnSpeakerListChanged {}")));
}

/// Some of these states are reported with the join already.
TEST_P(StateReports, StateThatEndsInABreakIsReportedOnce) {
    sim::Conference conf = Add({.id = "1"});
    Join("1");
    sim::Settle();
    // Used with 1 before the break and with 0 during it, so each of the three states has an end
    // that falls into the break.
    const auto setAll = [&conf](uint32_t value) {
        conf.Set(&Status::isAllowAudienceJoin, value);
        conf.Set(&Status::multiShareType, value);
        conf.Set(&Status::forbiddenScreenShotsEnableType, value);
    };
    setAll(1);
    const auto reports = ReportsAfterBreak([&] { setAll(0); });
    for (const char* report : {"OnConfIsAllowAudienceJoinChanged 0", "OnMultiShareTypeChanged 0",
                               "OnConfForbiddenScreenShotsEnableChanged 0"}) {
        // Contains would accept duplicates. Counting catches both a missing report and a second
        // one, which could arise if the join and a later comparison each reported the same end.
        EXPECT_EQ(std::ranges::count(reports, report), 1) << report;
    }
}

/// The microphone is closed before the conference knows the user's id.
TEST_P(StateReports, MicrophoneStateIsReportedWithTheUsersId) {
    Add({.id = "1"});
    Join("1");
    // Exactly one report is allowed, so an earlier one with a different id in first place would
    // fail the test too.
    EXPECT_THAT(Heard("OnVideoAudioStateChanged"), ElementsAre("OnVideoAudioStateChanged 1 1 0"));
}

TEST_P(StateReports, NextConferenceResetsRoleHandAndWaitingList) {
    // The returned handles are temporaries; the conferences themselves live on in `world`. Gus, a
    // guest, fills the waiting list of the first conference, so that there is something to clear
    // in the second.
    Add({.id = "1", .hostPassword = "host", .hasWaitingRoom = true})
        .Join(sim::Person{.name = "Gus", .isGuest = true});
    Add({.id = "2"}).Join("Anna");
    Join("1", "host");
    sim::Settle();
    qvo_conf_attendee_handsup(0, 1);
    EXPECT_THAT(Heard(), AllOf(Contains("OnSelfRoleChanged 1"), Contains("OnSelfHandupChanged 1"),
                               Contains(StartsWith("OnWaitingListChanged ["))));
    qvo_conf_leave_conf();
    Heard();
    // Asks the state directly, between the two conferences: hand and mode must be back at 0 as
    // soon as the user has left, not just after the next join.
    IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    EXPECT_EQ(state.GetSelfHandup(), 0u);
    EXPECT_EQ(state.GetConfModeType(), 0u);

    Join("2");
    const auto reports = Heard();
    // This join has no host password, so the role falls from 1 to 0. Each value is the counterpart
    // of one reported in the first conference, and the application needs all three to stop showing
    // the old ones.
    EXPECT_THAT(reports, AllOf(Contains("OnSelfRoleChanged 0"), Contains("OnSelfHandupChanged 0"),
                               Contains("OnWaitingListChanged []")));
}

TEST_P(StateReports, UsersWindowForgetsTheLastConferencesPhoneCall) {
    sim::Conference conf = Add({.id = "1"});
    Add({.id = "2"});
    qvoconflogic::IConfCtrl& control = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    Join("1");
    Heard();
    control.SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::viewPriority, 1);
    EXPECT_THAT(Heard(),
                AllOf(Contains("OnVideoCallStatusChanged 1 1"), Contains("OnVideoPriorityChanged 1 1")));
    qvo_conf_leave_conf();
    // The call ends while the user is in no conference. The priority, in turn, was set on the
    // user's record in conference 1 alone. Both must therefore be reported as 0 on the next join,
    // or the user's window would go on showing them.
    control.SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    Heard();
    Join("2");
    EXPECT_THAT(Heard(),
                AllOf(Contains("OnVideoCallStatusChanged 1 0"), Contains("OnVideoPriorityChanged 1 0")));
}

TEST_P(StateReports, UsersWindowShowsAHandLoweredWhileWaiting) {
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    sim::Settle();
    qvo_conf_attendee_handsup(0, 1);
    EXPECT_THAT(Heard("OnVideoHandupChanged"), Contains("OnVideoHandupChanged 1 1"));
    conf.Set(&Status::isOpenWaitingRoom, 1);
    anna.MoveToWaitingRoom(conf.User());
    // Settle() leaves the reports where they are, unlike Heard(). The final check thus covers the
    // whole stay in the waiting room and requires a single report, the one for the lowered hand.
    sim::Settle();
    conf.User().LowerHand();
    sim::Settle();
    anna.LetIn(conf.User());
    EXPECT_THAT(Heard("OnVideoHandupChanged"), ElementsAre("OnVideoHandupChanged 1 0"));
}

TEST_P(StateReports, RaisedHandEndsInTheWaitingRoom) {
    sim::Conference conf = Add({.id = "1"});
    Join("1");
    Heard();
    qvo_conf_attendee_handsup(0, 1);
    Heard();
    qvo_conf_leave_conf();
    // Reassigns the handle, so conf.User() below means the user's record in conference 2.
    conf = Add({.id = "2", .hasWaitingRoom = true});
    Join("2");
    // First case: the hand was raised in conference 1 and the user now lands in a waiting room.
    // The old hand must be taken back there, without waiting for admission.
    EXPECT_THAT(Heard("OnSelfHandupChanged"), ElementsAre("OnSelfHandupChanged 0"));

    // Second case: the hand is raised while the user is already waiting. After a break the
    // application must hear 0, and the conference's record must agree with that.
    qvo_conf_attendee_handsup(0, 1);
    EXPECT_THAT(ReportsAfterBreak([] {}), Contains("OnSelfHandupChanged 0"));
    EXPECT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(conf.User().Record().isHandup, 0u);
}

/// A host sees the participants in the waiting room, also if the user has been host from the beginning.
TEST_P(StateReports, HostGetsTheWaitingList) {
    sim::Conference conf = Add({.id = "1", .hostPassword = "host", .hasWaitingRoom = true});
    Join("1", "host");
    Heard();
    sim::Participant gus = conf.Join(sim::Person{.name = "Gus", .isGuest = true});
    // Stops the test if Gus was admitted directly, since the list checks below would then mean
    // nothing.
    ASSERT_TRUE(gus.IsWaiting());
    // Requires exactly one report, with any content except an empty list.
    EXPECT_THAT(Heard("OnWaitingListChanged"), ElementsAre(Not("OnWaitingListChanged []")));
    gus.Leave();
    EXPECT_THAT(Heard("OnWaitingListChanged"), ElementsAre("OnWaitingListChanged []"));
}

/// Where there is no waiting room, the servers send no list of it.
TEST_P(StateReports, WaitingListIsEmptyWithoutAWaitingRoom) {
    Add({.id = "1", .hostPassword = "host", .hasWaitingRoom = true}).Join("Gus");
    EXPECT_EQ(Join("1", "host"), SDKERR_SUCCESS);
    EXPECT_THAT(Heard("OnWaitingListChanged"), ElementsAre(Not("OnWaitingListChanged []")));
    qvo_conf_leave_conf();
    // No list will arrive from this conference. The client has to report the empty one by itself,
    // or the application would keep showing Gus from conference 1.
    Add({.id = "2", .hostPassword = "host"}).Set(&Status::isSupportWaitingRoom, 0);
    EXPECT_EQ(Join("2", "host"), SDKERR_SUCCESS);
    EXPECT_THAT(Heard("OnWaitingListChanged"), ElementsAre("OnWaitingListChanged []"));
}

/// The host sees which participant is being let in, and that this has failed.
TEST_P(StateReports, HostCanLetInOneWaitingParticipant) {
    sim::Conference conf = Add({.id = "1", .hostPassword = "host", .hasWaitingRoom = true});
    Join("1", "host");
    const sim::Participant gus = conf.Join(sim::Person{.name = "Gus", .isGuest = true});
    const sim::Participant ida = conf.Join(sim::Person{.name = "Ida", .isGuest = true});
    Heard();
    // Takes the last entry, which is Ida's as long as she waits, because she joined after Gus. The
    // entry is returned by value, so it can be examined outside the logic thread.
    const auto idasEntry = [] { return CallbackToQvosdkHelper::GetWaitingList()->back(); };
    // The id is noted now because the last entry will be a different one once Ida has been let in.
    const uint32_t userId = OnLogic(idasEntry).userId;
    // Sends the request and reads the entry within one call on the logic thread. That shows the
    // state right after the request, before its answer has been handled: 1 while she is being let
    // in.
    const auto letIn = [&] {
        return OnLogic([&] {
            EXPECT_EQ(ConfSDKInterfaceImpl::AllowWaitingAttendeeEnter(userId, 0, 0), 0);
            return idasEntry().waitingState;
        });
    };
    // Makes the first attempt fail. The entry shows 1 at once and returns to 0 when the refusal
    // has been processed, so the host can try again; the second attempt goes through.
    world.FailNext("allow_waiting_attendee_enter", sim::kNoPermission);
    EXPECT_EQ(letIn(), 1u);
    Heard();
    EXPECT_EQ(OnLogic(idasEntry).waitingState, 0u);
    letIn();
    Heard();
    EXPECT_TRUE(ida.IsPresent());
    EXPECT_TRUE(gus.IsWaiting());
    // With Ida gone, the last entry is Gus, so the lambda's name no longer fits what it returns.
    // This also proves that just one participant was let in.
    EXPECT_STREQ(OnLogic(idasEntry).name, "Gus");
}

TEST_P(StateReports, WebinarContinuesForAUserWhoRejoinedWhilePaused) {
    sim::Conference conf = Add({.id = "1", .isWebinar = true});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    sim::Settle();
    // The user has to be in the audience before the break, because the test is about how a pause
    // affects that role.
    anna.SwitchRole(conf.User(), sim::Role::Audience);
    Heard();
    // The pause begins while the user is cut off, so it is first learned of with the rejoin: join
    // status 2, and paused is 1.
    const auto reports = ReportsAfterBreak([&] { conf.Set(&Status::isPaused, 1); });
    EXPECT_THAT(reports, Contains("OnJoinStatusChanged 2"));
    IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    EXPECT_EQ(state.GetConfIsPaused(), 1u);

    conf.Set(&Status::isPaused, 0);
    // Resuming must undo both. If only the pause were reported as over, the application would
    // still show a user who has not fully joined.
    EXPECT_THAT(Heard(), AllOf(Contains("OnJoinStatusChanged 0"), Contains("OnConfIsPausedChanged 0")));
    EXPECT_EQ(state.GetJoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
}

/// The application still shows what the user saw in the conference.
TEST_P(StateReports, RejoinIntoTheWaitingRoomEndsAllShownStates) {
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1");
    sim::Settle();
    conf.Set(&Status::cloudLiveState, 1);
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::isRollCall, 1);
    conf.ComposePicture(anna);
    // Watching the speaker and then letting Anna speak gives the user a major video, whose end is
    // expected below as "OnMajorVideoUserChanged 0".
    QVOSDK::tagGeneralWatchItemParam speaker{0, 7, QVOSDK::WATCH_SPEAKER, QVO_WATCH_720P};
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> videos;
    videos.push_back(&speaker);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->GeneralWatch(&videos);
    anna.Speak();
    // Opening the waiting room during the break sends the user there on rejoining, although the
    // conference itself goes on with all its states.
    const auto reports = ReportsAfterBreak([&] { conf.Set(&Status::isOpenWaitingRoom, 1); });
    ASSERT_TRUE(conf.User().IsWaiting());
    for (const char* report :
         {"OnConfCloudLiveChanged 0", "OnConfModeTypeChanged 0", "OnConfRollCallInfoChanged {}",
          "OnServerMultiPicChanged {}", "OnAttendeeListChanged []", "OnMajorVideoUserChanged 0"}) {
        // Each shown state must be ended exactly once. The broadcast check after the loop is the
        // opposite case: what was never shown must not be reported as ended.
        EXPECT_EQ(std::ranges::count(reports, report), 1) << report;
    }
    EXPECT_THAT(reports, Not(Contains(StartsWith("OnConfBroadcastInfoChanged")))) << "nothing was broadcast";
}

TEST_P(StateReports, EndOfAComposedPictureIsReported) {
    sim::Conference conf = Add({.id = "1"});
    Add({.id = "2"});
    conf.ComposePicture(conf.Join("Anna"));
    Join("1");
    // The report's text is merely counted in this test. Whether a picture is shown is read from
    // the last structure the application received, which is still available after Heard() has
    // consumed the texts.
    const auto isShown = [this] {
        return application.Last<QVOSDK::tagServerMultiPicInfo>().multiPicState != 0;
    };
    EXPECT_THAT(Heard("OnServerMultiPicChanged"), testing::SizeIs(1));
    // The picture is still composed after this break, so it is reported once more and stays shown.
    // In the next break composing stops, and the last structure must say so.
    EXPECT_THAT(ReportsAfterBreak([] {}), Contains(StartsWith("OnServerMultiPicChanged")).Times(1));
    EXPECT_TRUE(isShown());
    ReportsAfterBreak([&] { conf.StopComposing(); });
    EXPECT_FALSE(isShown());

    conf.ComposePicture(conf.User());
    Heard();
    EXPECT_TRUE(isShown());
    qvo_conf_leave_conf();
    Heard();
    Join("2");
    // Conference 2 has no composed picture. One report is expected all the same, to end the one
    // from conference 1.
    EXPECT_THAT(Heard("OnServerMultiPicChanged"), testing::SizeIs(1));
    EXPECT_FALSE(isShown());
}

TEST_P(StateReports, ArAssistanceEndsWhenItsParticipantLeaves) {
    const std::string method = "OnArAssistStateChanged";
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join("Anna");
    Add({.id = "2"});
    Join("1");
    Heard();
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::arAssistState, 3);
    EXPECT_THAT(Heard(method), ElementsAre(method + " 3"));
    // Anna leaves without setting her state back to 0, so the end has to be derived from her
    // departure.
    anna.Leave();
    EXPECT_THAT(Heard(method), ElementsAre(method + " 0"));

    // Here the user is the one assisted, and it is leaving the conference that ends it. The
    // application hears the 0 with the next join.
    EXPECT_EQ(qvo_start_ar_assist(5), 0);
    EXPECT_THAT(Heard(method), ElementsAre(method + " 5"));
    qvo_conf_leave_conf();
    Heard();
    Join("2");
    EXPECT_THAT(Heard(method), ElementsAre(method + " 0"));
}

TEST_P(StateReports, ArAssistanceEndsWithTheLastAssistedParticipant) {
    const std::string method = "OnArAssistStateChanged";
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join("Anna"), ben = conf.Join("Ben");
    Join("1");
    Heard();
    const auto heardAfter = [&](sim::Participant& person, int state) {
        person.Set(&tagCONFCTRL_S_PARTICIPANT::arAssistState, state);
        return Heard(method);
    };
    // The latest change wins, and when it ends the remaining one returns: Anna's 3 gives 3, Ben's
    // 2 gives 2, Ben's 0 falls back to Anna's 3, and Anna's 0 leaves nobody, hence 0.
    EXPECT_THAT(heardAfter(anna, 3), ElementsAre(method + " 3"));
    EXPECT_THAT(heardAfter(ben, 2), ElementsAre(method + " 2"));
    EXPECT_THAT(heardAfter(ben, 0), ElementsAre(method + " 3"));
    EXPECT_THAT(heardAfter(anna, 0), ElementsAre(method + " 0"));
}

TEST_P(StateReports, ConferenceIsAssistedWhileAnyParticipantIs) {
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join("Anna"), ben = conf.Join("Ben");
    Join("1");
    const auto state = [] {
        sim::Settle();
        return CallbackToQvosdkHelper::GetConfArAssistState();
    };
    oko_confctrl_start_ar_assist(anna.Handle(), 3);
    oko_confctrl_start_ar_assist(ben.Handle(), 2);
    oko_confctrl_start_ar_assist(ben.Handle(), 0);
    // Ben's assistance has ended but Anna's 3 still counts. She then leaves without ending hers,
    // and the state must become 0.
    EXPECT_EQ(state(), 3u);
    anna.Leave();
    EXPECT_EQ(state(), 0u);
}

/// The first list after a break may contain other participants only.
TEST_P(StateReports, ArAssistanceIsReportedCorrectlyAfterABreak) {
    const std::string method = "OnArAssistStateChanged";
    sim::Conference conf = Add({.id = "1"});
    sim::Participant anna = conf.Join("Anna"), ben = conf.Join("Ben"), carl = conf.Join("Carl");
    Join("1");
    sim::Settle();
    carl.Set(&tagCONFCTRL_S_PARTICIPANT::arAssistState, 2);
    carl.Leave();  // the list keeps Carl's last state
    sim::Settle();
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::arAssistState, 3);
    Heard();
    // Holds up the rejoin for a second, which leaves room to deliver a hand-made participant list
    // before the regular data arrives.
    world.DelayNext("report_joinconf", std::chrono::seconds(1));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // A list with Ben alone, who is not assisted. Taken as complete, it would suggest that nobody
    // is assisted any more and lead to a false 0.
    Status first{.updateType = 1, .participantCount = 1};
    first.participants = sim::NewInner<tagCONFCTRL_S_PARTICIPANT>(1);
    *first.participants = ben.Record();
    const uint32_t handle = ConfHandle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, handle, 0, first);
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(1));
    // Every report must say 3: a 0 would come from Ben's list, a 2 from the state kept for Carl,
    // who has left. Contains is needed as well, since Each also accepts an empty list.
    EXPECT_THAT(Heard(method), AllOf(Contains(method + " 3"), testing::Each(method + " 3")));
}

TEST_P(StateReports, BreakoutConfPlanEndsWithItsConference) {
    // Settles, lets a second pass and settles again, so that a plan delivered with a delay has
    // arrived. It then reads the count from the last setting the application received.
    const auto plannedBreakoutConfs = [this] {
        sim::Settle();
        sim::Clock::Advance(std::chrono::seconds(1));
        sim::Settle();
        return application.Last<QVOSDK::tagBreakoutConfSetting>().subConfCount;
    };
    sim::Conference conf = Add({.id = "1", .hostPassword = "host"});
    Add({.id = "2", .hostPassword = "host"});
    Join("1", "host");
    sim::Settle();
    tagCONFCTRL_S_CREATE_BREAKOUT_PARAM groups{.groupNumber = 2};
    CopyText(groups.confId, conf.Id());
    EXPECT_EQ(oko_confctrl_create_breakout_conf(conf.User().Handle(), groups), 0);
    EXPECT_EQ(plannedBreakoutConfs(), 2u);
    // The plan for two groups must outlast a break, as the user returns to the same conference.
    // Joining conference 2 must bring the count down to 0.
    ReportsAfterBreak([] {});
    EXPECT_EQ(plannedBreakoutConfs(), 2u);
    qvo_conf_leave_conf();
    Join("2", "host");
    EXPECT_EQ(plannedBreakoutConfs(), 0u);
}

TEST_P(StateReports, SensitiveWordsEndWithTheirConference) {
    sim::Conference strict = Add({.id = "1"});
    strict.SetSensitiveWords({"bother"});
    Add({.id = "2"});
    // One complete visit: join, collect the reports on sensitive words, leave and drain. No visit
    // can thus leave reports behind for the next.
    const auto heardIn = [this](const char* confId) {
        Join(confId);
        auto reports = Heard("OnSensitiveWordChanged");
        qvo_conf_leave_conf();
        Heard();
        return reports;
    };
    EXPECT_THAT(heardIn("1"), ElementsAre("OnSensitiveWordChanged [1]"));
    IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    QVOSDK::QvoListImpl<QVOSDK::tagSensitiveWordInfo> words;
    state.GetSensitiveWordInfo(&words);
    // The client's own list is empty as soon as the user has left, while the application is told
    // with the next join.
    EXPECT_EQ(words.size(), 0u);
    EXPECT_THAT(heardIn("2"), ElementsAre("OnSensitiveWordChanged [0]"));
    // A second visit to the conference without words reports nothing, because the [0] of the first
    // visit is still valid.
    EXPECT_THAT(heardIn("2"), testing::IsEmpty());

    Join("1");
    Heard();
    strict.SetSensitiveWords({});
    // Discards whatever the clearing of the words has reported, so that the [0] expected below can
    // only come from the visit to conference 2.
    Heard();
    qvo_conf_leave_conf();
    EXPECT_THAT(heardIn("2"), ElementsAre("OnSensitiveWordChanged [0]"))
        << "the words were allowed again before the user left";
}

// Not parameterised, because these tests move between conferences on different engines and name
// the engine of each one.
class EngineChange : public JoiningUser {
protected:
    EngineChange() : JoiningUser(true) {}
};

TEST_F(EngineChange, FeaturesMissingInTheNextConferenceAreReported) {
    const auto offersAfter = [this](const char* confId) {
        Join(confId);
        sim::Settle();
        std::vector<std::string> reports = application.Heard();
        // Keeps the reports that start with one of the five listed methods. The checks below can
        // then demand the exact set, in any order, undisturbed by the other reports of a join.
        std::erase_if(reports, [](const std::string& report) {
            return std::ranges::none_of(
                std::initializer_list<const char*>{
                    "OnConfIsSupportCloudVirtualBackgroundChanged", "OnSupportSecondaryDialingNotify",
                    "OnMultiShareTypeChanged", "OnConfSupportSimuInterpretChanged",
                    "OnConfCloudRecordChanged"},
                [&](const char* method) { return report.starts_with(method); });
        });
        return reports;
    };
    sim::Conference nmx = world.AddConference({.id = "1", .engine = sim::MediaEngine::Nmx});
    world.AddConference({.id = "2", .engine = sim::MediaEngine::Rtc});
    nmx.Set(&Status::multiShareType, 1);
    nmx.Set(&Status::cloudRecordState, 1);
    EXPECT_THAT(offersAfter("1"), testing::UnorderedElementsAre(
                                      "OnConfIsSupportCloudVirtualBackgroundChanged 1",
                                      "OnSupportSecondaryDialingNotify 1", "OnMultiShareTypeChanged 1",
                                      "OnConfSupportSimuInterpretChanged 1", "OnConfCloudRecordChanged {}"));
    qvo_conf_leave_conf();
    EXPECT_THAT(offersAfter("2"), testing::UnorderedElementsAre(
                                      "OnConfIsSupportCloudVirtualBackgroundChanged 0",
                                      "OnSupportSecondaryDialingNotify 0", "OnMultiShareTypeChanged 0",
                                      "OnConfSupportSimuInterpretChanged 0", "OnConfCloudRecordChanged {}"));
    // The text of the recording report is "{}" in both conferences, so it cannot show the
    // difference. The structure itself must say that the recording state went from 1 to 0.
    EXPECT_EQ(application.Last<QVOSDK::tagCloudRecordInfo>().cloudRecordState, 0u);
}

/// The conference in between has no recordings, and its servers report nothing about them.
TEST_F(EngineChange, PermissionToRecordEndsWithItsConference) {
    const sim::Conference first = world.AddConference({.engine = sim::MediaEngine::Nmx});
    const sim::Conference between = world.AddConference({.engine = sim::MediaEngine::Rtc});
    const sim::Conference last = world.AddConference({.engine = sim::MediaEngine::Nmx});
    Join(first.Id());
    sim::Settle();
    first.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasLocalRecordPermission, 1);
    first.User().Set(&tagCONFCTRL_S_PARTICIPANT::forbidden, 1);
    sim::Settle();
    EXPECT_THAT(application.Heard(), AllOf(Contains("OnSelfHasLocalRecordPermissionChanged 1 0"),
                                           Contains(StartsWith("OnSelfPermissionListChanged"))));
    // Collects the reports of both later conferences. It does not matter in which of them the
    // permission is taken back, as long as the application hears of it by the end of the last
    // join.
    std::vector<std::string> later;
    for (const sim::Conference& conf : {between, last}) {
        qvo_conf_leave_conf();
        Join(conf.Id());
        sim::Settle();
        std::ranges::move(application.Heard(), std::back_inserter(later));
    }
    EXPECT_THAT(later, AllOf(Contains("OnSelfHasLocalRecordPermissionChanged 0 0"),
                             Contains(StartsWith("OnSelfPermissionListChanged"))));
}

/// The application does not hear of a permission that it was never told of.
TEST_F(EngineChange, PermissionToRecordIsNotReportedWithoutRecordings) {
    const sim::Conference conf = world.AddConference({.engine = sim::MediaEngine::Rtc});
    Join(conf.Id());
    sim::Settle();
    // Grants and then withdraws both permissions, settling after each step so that the client sees
    // both values and not just the final 0. Neither may be reported on an engine without
    // recordings.
    for (const uint32_t isAllowed : {1, 0}) {
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasLocalRecordPermission, isAllowed);
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::forbidden, isAllowed);
        sim::Settle();
    }
    EXPECT_THAT(application.Heard(), AllOf(Not(Contains(StartsWith("OnSelfHasLocalRecordPermissionChanged"))),
                                           Not(Contains(StartsWith("OnSelfPermissionListChanged")))));
}

}  // namespace
