// The user's shares in a data conference, on both engines. Answers may be late, lost, repeated or refused: in
// the end, the application, the getters and the servers must agree on what is shared.

#include <random>
#include <set>

#include "conffactory/ConfFactory.h"
#include "dataconf/DataLogicManager.h"
#include "join/joining_user.h"
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/messages.h"
#include "oko_conf_sdk/sharing.h"
#include "people/CurrentStay.h"
#include "qvo/capi/data.h"
#include "qvo/private.h"
#include "qvo/sdk/share_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/data_conf.h"
#include "sim/devices.h"
#include "support/engines.h"
#include "util/Copy.h"

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Screen shares and whiteboards both request and release their token through this operation.
// Trouble arranged for it hits whichever request or release comes next, so the place of the
// arrangement within a test matters.
constexpr char kToken[] = "oko_conf_operate_token";
constexpr char kStarted[] = "OnStartDataShareNotify 0  {}";
constexpr char kStopped[] = "OnDataShareStopNotify {}";
// 4294967295 is -1 as an unsigned number. A share that waited too long has a code of its own, in
// the next constant.
constexpr char kNotStarted[] = "OnStartDataShareNotify 4294967295 request token failed {}";
constexpr char kTimedOut[] = "OnStartDataShareNotify 414100003 request token failed {}";
constexpr char kBoardStarted[] = "OnStartWhiteBoardNotify 0  {}";
constexpr char kBoardStopped[] = "OnStopWhiteBoardNotify 1";
constexpr char kAnnasBoardStarted[] = "OnReceiveWhiteBoardNotify {}";
constexpr char kAnnasBoardStopped[] = "OnStopWhiteBoardNotify 0";
constexpr QvoWindowHandle kSlides = 0x1001;
constexpr QvoWindowHandle kNotes = 0x1002;

// The user is in conference 123 with Anna, on the engine given by the parameter. The conference
// and Anna are members with initialisers, so they exist before the constructor's body joins. Tests
// compare what the application heard with the participants' records on the servers.
class UserShare : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    UserShare() : JoiningUser(true) {
        Enter();
        world.ClearCalls();
    }

    void Enter() {
        Join("123");
        // Joining the data conference follows the conference itself, so time must pass before its
        // report can be expected. Reading the reports here also removes those of the joining.
        Wait(2s);
        EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnShareConfJoinNotify 0")));
    }
    static void Wait(sim::milliseconds time, sim::milliseconds steps = 500ms) {
        // Settles before the first step and after each one, so that timers started meanwhile run
        // too. Longer steps make long waits cheaper: Wait(1min, 4s) takes 15 steps instead of 120.
        for (sim::Settle(); time > 0ms; sim::Settle()) {
            const sim::milliseconds step = std::min(time, steps);
            sim::Clock::Advance(step);
            time -= step;
        }
    }
    /// What the application was told of shares since the last call.
    std::vector<std::string> Heard() {
        sim::Settle();
        std::vector<std::string> told = application.Heard();
        // Other reports are dropped for good, as the application's list has been taken. Tests of
        // the sound or of joining therefore read application.Heard() directly.
        std::erase_if(told, [](const std::string& text) {
            return !text.starts_with("OnStartDataShare") && !text.starts_with("OnDataShareStop") &&
                   !text.starts_with("OnDataSharingNotify") && !text.starts_with("OnStartWhiteBoard") &&
                   !text.starts_with("OnStopWhiteBoard") && !text.starts_with("OnReceiveWhiteBoard");
        });
        return told;
    }
    // Reads the record that the servers keep of the user, not the state of the code under test. It
    // tells of screen shares only and stays false during a whiteboard.
    bool IsSeenSharing() { return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing) != 0; }
    /// Anna can start a whiteboard only while there is none.
    bool IsBoardTaken() {
        // Tries it out, which is not free of effects: Anna's board begins and ends, and all
        // reports so far are dropped. Reports must be checked before this is called.
        if (!sim::StartWhiteBoard(anna)) return true;
        sim::StopWhiteBoard(anna);
        Heard();
        return false;
    }

    /// The value that the data conference was last given for this setting since the calls were cleared, or
    /// -1.
    int Setting(uint32_t id) {
        int value = -1;
        for (const sim::Call& call : world.Calls("oko_conf_as_setparam")) {
            // Later calls overwrite earlier ones. The value is recorded as raw bytes, of which the
            // first is read, so this suits small values only.
            if (call.args[1] == std::to_string(id)) value = call.args[2][0];
        }
        return value;
    }
    // The two kinds of break: here only the data conference is lost, while RejoinConf below joins
    // the whole conference again.
    static void DropFromDataConf() { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5); }
    static void RejoinConf() {
        OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    }

    static int StartScreen() { return qvo_conf_start_multi_screen_share(0, 0, 0, 0); }
    static int StartWindow(QvoWindowHandle window) {
        return qvo_conf_start_multi_screen_share(window, 0, 0, 0);
    }
    static int StartBoard() { return qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }

    sim::Conference conf = world.AddConference({.id = "123", .engine = GetParam()});
    sim::Participant anna = conf.Join("Anna");
};

ON_EACH_ENGINE(UserShare);

// ---- Answers that are late, repeated, refused or lost ----

TEST_P(UserShare, CanBeginRightAfterAStop) {
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // One delay is for the release of the running share, the other for the request of the next
    // one.
    world.DelayNext(kToken, 300ms);
    world.DelayNext(kToken, 300ms);
    qvo_conf_data_stop_share();
    EXPECT_EQ(StartScreen(), 0);
    Wait(1s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped, kStarted));
    EXPECT_TRUE(IsSeenSharing());
    // No time-out of the first or second request may report something later.
    Wait(1min, 4s);
    EXPECT_THAT(Heard(), IsEmpty());
}

/// The library below has kept the window of the last share. The one that the user chooses next has just been
/// closed.
TEST_P(UserShare, NeverShowsTheWindowOfTheLastShareInstead) {
    EXPECT_EQ(StartWindow(kSlides), 0);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // The refusal hits the removal of the window when the share stops, so the library still holds
    // kSlides when the closed kNotes is chosen.
    world.RefuseNext("oko_conf_as_setsharingapp", 3);
    qvo_conf_data_stop_share();
    Wait(1s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped));
    sim::CloseWindow(kNotes);
    StartWindow(kNotes);
    Wait(1s);
    EXPECT_THAT(Heard(), Not(Contains(kStarted)));
    EXPECT_FALSE(IsSeenSharing());
}

TEST_P(UserShare, ReleasesItsTokenWhenStoppedBeforeItBegins) {
    for (const bool isBoard : {false, true}) {
        for (const bool isReleaseRefused : {false, true}) {
            // Running both calls in one piece on the logic thread keeps the answer from arriving
            // between them. The refusal is arranged after the start, so it is meant for the
            // release.
            OnLogic([&] {  // before any answer can come
                world.DelayNext(kToken, 5s);
                isBoard ? StartBoard() : StartScreen();
                if (isReleaseRefused) world.RefuseNext(kToken, 3);
                isBoard ? qvo_conf_data_stop_whiteboard() : qvo_conf_data_stop_share();
            });
            Wait(1min, 4s);
            EXPECT_THAT(Heard(), Not(Contains(testing::AnyOf(kStarted, kBoardStarted))));
            // Silence towards the application is not enough: if the token were kept, nobody else
            // could use it. So the servers' record and the whiteboard are checked too.
            EXPECT_FALSE(IsSeenSharing());
            EXPECT_FALSE(IsBoardTaken());
        }
    }
}

TEST_P(UserShare, EndsAlsoWhenItsReleaseIsNotAnswered) {
    StartScreen();
    Heard();
    // The start has already been answered, so this loses the answer to the release. The whiteboard
    // asked for meanwhile must still begin, and within 15 seconds.
    world.LoseNext(kToken);
    qvo_conf_data_stop_share();
    StartBoard();
    Wait(15s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped, kBoardStarted));
    // Now the whiteboard's release is refused, on the way to a new screen share. It must be
    // repeated, or the whiteboard would stay taken.
    world.RefuseNext(kToken, 3);
    StartScreen();
    Wait(1s);
    EXPECT_THAT(Heard(), ElementsAre(kBoardStopped, kStarted));
    EXPECT_FALSE(IsBoardTaken());
}

TEST_P(UserShare, HandlesARepeatedAnswerOnce) {
    world.RepeatNext(kToken);
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // A second answer must not start the capture a second time.
    EXPECT_EQ(world.Calls("oko_conf_as_start").size(), 1u);
    world.RepeatNext("oko_conf_join");
    // This result ends the data conference, and the join that follows is answered twice. One join
    // report is allowed, and the share must come back.
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 1);
    Wait(2s);
    const auto heard = application.Heard();
    EXPECT_EQ(std::ranges::count_if(
                  heard, [](const auto& text) { return text.starts_with("OnShareConfJoinNotify"); }),
              1);
    EXPECT_THAT(heard, Contains(kStarted));
}

/// The data conference's library may report first that the capture failed, and then that the share did.
TEST_P(UserShare, ReportsAFailureOnce) {
    // Without the answer the share is still pending when both failures arrive. The first one ends
    // it, so the second finds nothing to report.
    world.LoseNext(kToken);
    StartScreen();
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARE_INIT_FAIL, 1, 2);
    sim::RaiseDataConfEvent(COMPT_MSG_AS_START_SHARE_FAILED, 1, 2);
    EXPECT_THAT(Heard(), ElementsAre(kNotStarted));
}

TEST_P(UserShare, CreatesOneDocumentForAWhiteboard) {
    // The wait for the token is long enough for a second attempt to show up as a second document.
    world.DelayNext(kToken, 1s);
    StartBoard();
    Wait(2s);
    EXPECT_THAT(Heard(), ElementsAre(kBoardStarted));
    EXPECT_EQ(world.Calls("oko_conf_ds_new_doc").size(), 1u);
}

TEST_P(UserShare, DataConfIsRequestedUntilTheServersAnswer) {
    for (const bool isLost : {false, true}) {
        qvo_conf_leave_conf();
        // The request is either never answered or refused. In both cases another one must follow
        // by itself within the 40 seconds.
        isLost ? world.LoseNext("get_data_conf_param") : world.RefuseNext("get_data_conf_param", 7);
        Join("123");
        Wait(40s);
        EXPECT_EQ(StartScreen(), 0);
        EXPECT_THAT(Heard(), Contains(kStarted));
    }
}

/// Whatever the server reports while it is away. Of a server that cannot be reached, each request for the
/// parameters costs three joins.
TEST_P(UserShare, IsPossibleAgainSoonAfterTheDataServerIsBack) {
    const auto isAbout = [](int seconds) {
        // The upper bound leaves room for the joins between the requests: 15 allows up to 24, 30
        // up to 44, and 60 up to 84.
        return AllOf(testing::Ge(seconds), testing::Le(seconds * 4 / 3 + 4));  // with the joins
    };
    // Both rows make four requests fail. Error 5 costs one join per request; with 131 each request
    // takes three, so 4 * 3 = 12 failures are needed.
    for (const auto& [error, failures] : {std::pair(5u, 4), std::pair(131u, 12)}) {
        SCOPED_TRACE(error);
        qvo_conf_leave_conf();
        for (int i = 0; i < failures; ++i) world.FailNext("oko_conf_join", error);
        Join("123");
        Wait(1s);
        std::vector<int> pauses;
        for (int second = 0, pause = 0; second < 400; ++second) {
            world.ClearCalls();
            Wait(1s);
            ++pause;
            // Calls are cleared every second, so a request is noticed in the second in which it is
            // made. The seconds since the last one are stored and counting restarts at 0.
            if (!world.Calls("get_data_conf_param").empty()) pauses.push_back(std::exchange(pause, 0));
        }
        // The pauses grow to 60 seconds and no further. Even at their upper bounds they add up to
        // 236 seconds, so the 400 watched would show a fifth request.
        EXPECT_THAT(pauses, ElementsAre(isAbout(15), isAbout(30), isAbout(60), isAbout(60)));
        application.Heard();
        EXPECT_EQ(StartScreen(), 0);
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
    }
}

TEST_P(UserShare, IsNotInterruptedByALateAnswer) {
    qvo_conf_leave_conf();
    // By 35 seconds another request has succeeded and the share runs. The first answer arrives at
    // 40, within the wait below, and must cause no leaving, no new request and no report.
    world.DelayNext("get_data_conf_param", 40s);
    Join("123");
    Wait(35s);
    EXPECT_EQ(StartScreen(), 0);
    EXPECT_THAT(Heard(), Contains(kStarted));
    world.ClearCalls();
    Wait(60s);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(world.Calls("oko_conf_leave"), IsEmpty());
    EXPECT_THAT(world.Calls("get_data_conf_param"), IsEmpty());
}

// ---- Settings of a share ----

TEST_P(UserShare, UsesTheShareTypeOfTheAccount) {
    qvo_conf_leave_conf();
    tagQvoCorpResourceParam rights{.isVideo = 1, .shareProgrameType = 3};
    // The rights arrive while the user is in no conference, so they must be kept until the next
    // data conference is joined.
    SdkPrivateCallConfManager::DistributeCorpResource(rights);
    Enter();
    EXPECT_EQ(Setting(AS_PARAM_SHARE_PROGRAM_TYPE), 3);
}

/// The conference's status, which forbids them, comes before the data conference is joined.
TEST_P(UserShare, ForbidsScreenshotsFromTheFirstPicture) {
    // Returns the last value given since the previous call, because it clears the calls at the
    // end. False can therefore also mean that the setting was not given at all.
    const auto areForbidden = [&] {
        Wait(2s);
        bool isOn = false;
        for (const sim::Call& call : world.Calls("oko_conf_as_setparam")) {
            if (call.args[1] == std::to_string(AS_PARAM_FORBIDDEN_SCREEN_SHOT)) isOn = call.args[2][0] != 0;
        }
        world.ClearCalls();
        return isOn;
    };
    qvo_conf_leave_conf();
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 1);
    Enter();
    EXPECT_TRUE(areForbidden());
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    // The new data conference knows nothing of the old one's settings, so this one must be given
    // again.
    EXPECT_TRUE(areForbidden());
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 0);
    EXPECT_FALSE(areForbidden());

    world.RefuseNext("oko_conf_as_setparam", 1);
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 1);
    sim::Settle();
    // Clears away the refused attempt, so that only a repetition can make the check below succeed.
    world.ClearCalls();
    Wait(5s);
    EXPECT_TRUE(areForbidden()) << "the setting must be repeated after a refusal";
}

TEST_P(UserShare, KeepsItsSettingsUntilTheUserLeaves) {
    qvo_conf_data_set_anno_follow_pptscreening(1);
    qvo_conf_update_annot_cursor_capture_status(1);
    qvo_conf_update_share_render_frame_mode(1);
    qvo_conf_data_frame_rate(12);
    // The number is the value expected afterwards: 1 if the settings must be given again, -1 if
    // they must not be given at all. Leaving and joining by the user's own wish starts afresh,
    // even in the same conference.
    const std::pair<std::function<void()>, int> endings[] = {
        {&DropFromDataConf, 1}, {&RejoinConf, 1}, {[&] { qvo_conf_leave_conf(), Join("123"); }, -1}};
    for (const auto& [end, value] : endings) {
        sim::Settle();
        world.ClearCalls();
        end();
        Wait(3s);
        ASSERT_EQ(world.Calls("oko_conf_join").size(), 1u);
        for (const uint32_t id :
             {AS_PARAM_ANNO_FOLLOW_PPT, AS_PARAM_PAUSE_CURSOR_CAPTURE, AS_PARAM_RENDER_FRAME_MODE}) {
            EXPECT_EQ(Setting(id), value) << id;
        }
        // There may be no such call at all, which must be the case after the user has left.
        const auto frameRate = world.LastCall("oko_conf_set_frame_rate");
        EXPECT_EQ(frameRate ? frameRate->args[1] : "", value == 1 ? "12" : "");
    }
}

TEST_P(UserShare, FoldedWindowSlowsItOnlyInTheSavingMode) {
    const auto change = [](QVOSDK::tagConfRunningMode mode) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetConfRunningMode(mode); });
        Wait(15s);
    };
    change(QVOSDK::CONF_RUNNING_SAVING);
    OnLogic([] { return ConfSDKInterfaceImpl::SetIsInWindowFolded(1); });
    EXPECT_EQ(Setting(AS_PARAM_RENDER_FRAME_MODE), 1);
    world.ClearCalls();
    change(QVOSDK::CONF_RUNNING_NORMAL);
    // The change of mode makes the data conference be joined anew. The window is still folded, but
    // in normal mode the new data conference is given no value for it, hence -1.
    EXPECT_EQ(world.Calls("oko_conf_join").size(), 1u);
    EXPECT_EQ(Setting(AS_PARAM_RENDER_FRAME_MODE), -1);
}

// ---- One share at a time ----

TEST_P(UserShare, LastOfTwoSharesRuns) {
    StartScreen();
    StartBoard();
    Wait(1s);
    // The whiteboard has replaced the screen, and the servers' record no longer shows a share.
    EXPECT_FALSE(IsSeenSharing());
    EXPECT_TRUE(IsBoardTaken());
    // A participant's screen and the user's whiteboard can exist together. Only the user's own two
    // shares exclude each other.
    anna.StartShare();  // beside the whiteboard
    Heard();
    StartScreen();
    EXPECT_THAT(Heard(), AllOf(Contains(kBoardStopped), Contains(kStarted)));
    EXPECT_FALSE(IsBoardTaken());
}

TEST_P(UserShare, ReportsAShareReplacedBeforeItBegins) {
    for (const bool isBoardFirst : {false, true}) {
        OnLogic([&] {  // before any answer can come
            isBoardFirst ? StartBoard() : StartScreen();
            isBoardFirst ? StartScreen() : StartBoard();
        });
        Wait(1s);
        const auto told = Heard();
        // The replaced share was asked for, so the application must hear of its failure, and
        // before the start of the one that replaced it.
        ASSERT_EQ(told.size(), 2u);
        EXPECT_THAT(told[0], testing::StartsWith(isBoardFirst ? "OnStartWhiteBoardNotify 4294967295"
                                                              : "OnStartDataShareNotify 4294967295"));
        EXPECT_EQ(told[1], isBoardFirst ? kStarted : kBoardStarted);
        isBoardFirst ? qvo_conf_data_stop_share() : qvo_conf_data_stop_whiteboard();
        Heard();
    }
}

/// The function must fail when the engine refuses the change, or the other participants might hear sound that
/// the user believes to be off.
TEST_P(UserShare, ReportsThatTheEngineRefusesTheComputersSound) {
    StartScreen();
    Heard();
    for (const uint32_t isOpen : {1, 0}) {
        world.RefuseNext("setShareComputerSound", 7);
        // Only the next change is refused. The same call must then succeed, which shows that the
        // refused value was not remembered as set. This holds for switching on and off.
        EXPECT_NE(qvo_conf_data_share_audio(isOpen), 0);
        EXPECT_EQ(qvo_conf_data_share_audio(isOpen), 0);
    }
}

TEST_P(UserShare, ReportsThatItBeginsWithoutTheComputersSound) {
    world.RefuseNext("setShareComputerSound", 7);
    qvo_conf_start_multi_screen_share(0, 0, 1, 0);
    sim::Settle();
    // The engine's code 7 appears in the report as 900000007. The share itself begins without the
    // sound.
    EXPECT_THAT(application.Heard(), Contains("OnShareAudioNotify 900000007 1"));

    StartWindow(kSlides);
    Wait(1s);
    world.RefuseNext("setShareComputerSound", 7);
    qvo_conf_start_multi_screen_share(kNotes, 0, 1, 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnShareAudioNotify 900000007 1"))
        << "the refusal must also be reported when the window changes";
}

/// An engine may refuse to switch on what is on already.
TEST_P(UserShare, KeepsTheComputersSoundWithAnotherCamera) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    EXPECT_EQ(qvo_conf_data_start_camera_share(0, 1, 0), 0);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // Changing the camera must leave the running sound alone: switching it on again would meet
    // this refusal and be reported.
    world.RefuseNext("setShareComputerSound", 7);
    EXPECT_EQ(qvo_conf_data_start_camera_share(1, 1, 0), 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                AllOf(Contains(kStarted), Not(Contains(testing::StartsWith("OnShareAudioNotify")))));
    world.ClearCalls();
    RejoinConf();
    Wait(5s);
    // After the rejoin the share is restored with its sound, so the last value given to the engine
    // must be on.
    EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "1");
}

TEST_P(UserShare, EndsTheComputersSoundAlsoAfterARefusal) {
    qvo_conf_start_multi_screen_share(0, 0, 1, 0);
    Heard();
    world.RefuseNext("setShareComputerSound", 7);
    qvo_conf_data_stop_share();
    Heard();
    // The refused attempt is cleared away. What is counted below is the repetition, which must
    // come once and by itself.
    world.ClearCalls();
    Wait(15s);
    ASSERT_EQ(world.Calls("setShareComputerSound").size(), 1u);
    EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "0");
}

/// The engine has refused the computer's sound. If it began after a break, the other participants would hear
/// it without a report to the application.
TEST_P(UserShare, DoesNotBeginRefusedSoundAfterABreak) {
    StartScreen();
    Heard();
    world.RefuseNext("setShareComputerSound", 7);
    EXPECT_NE(qvo_conf_data_share_audio(1), 0);
    for (const auto& breakOff : {&DropFromDataConf, &RejoinConf}) {
        world.ClearCalls();
        breakOff();
        Wait(5s);
        EXPECT_THAT(Heard(), ElementsAre(kStopped, kStarted));
        // A wish for sound that was refused must not be kept, or restoring the share would switch
        // it on. Hence the last value given is off.
        EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "0");
    }
}

TEST_P(UserShare, GoesOnWhenTheNextWindowDoesNotExist) {
    StartWindow(kSlides);
    Heard();
    // 4711 is no open window. That is found out before the running share is touched, so no report
    // comes and the share stays visible.
    EXPECT_NE(StartWindow(4711), 0);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_EQ(StartWindow(kNotes), 0);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

/// If the camera cannot be changed within the share, a new share begins. Otherwise the user would lose the
/// running one.
TEST_P(UserShare, BeginsAgainWhenTheCameraCannotBeChanged) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    // Either the change of the type or the restart of the capture is refused. The call still
    // succeeds, and the application sees the detour as an end and a new beginning.
    for (const char* operation : {"oko_conf_as_set_sharetype", "oko_conf_as_start"}) {
        EXPECT_EQ(qvo_conf_data_start_camera_share(0, 0, 0), 0);
        Heard();
        world.RefuseNext(operation, 7);
        EXPECT_EQ(qvo_conf_data_start_camera_share(1, 0, 0), 0);
        EXPECT_THAT(Heard(), ElementsAre(kStopped, kStarted));
        EXPECT_TRUE(IsSeenSharing());
    }
}

/// If the old window stayed in the share, the other participants would see both windows. A window that the
/// user has closed is no longer seen.
TEST_P(UserShare, BeginsAgainWhenTheOldWindowCannotBeRemoved) {
    for (const bool isClosed : {false, true}) {
        const uintptr_t window = sim::OpenWindow("Draft");
        StartWindow(window);
        Heard();
        if (isClosed) sim::CloseWindow(window);
        // The first such call after this removes the old window, so that is what gets refused.
        world.RefuseNext("oko_conf_as_setsharingapp", 7);
        EXPECT_EQ(StartWindow(kNotes), 0);
        std::vector<std::string> expected{kStopped, kStarted};
        // A closed window shows nothing to anybody, so its refused removal does not matter and the
        // share goes on without an end.
        if (isClosed) expected = {kStarted};
        EXPECT_EQ(Heard(), expected);
        EXPECT_TRUE(IsSeenSharing());
        qvo_conf_data_stop_share();
        Heard();
    }
}

TEST_P(UserShare, FailsInsteadOfSharingSomethingElse) {
    const std::pair<const char*, std::function<int()>> cases[] = {
        {"oko_conf_as_set_sharing_camera", [] { return qvo_conf_data_start_camera_share(0, 0, 0); }},
        {"oko_conf_as_set_sharetype",
         [] { return StartWindow(kSlides); }},  // otherwise the whole screen would be shared
        {"oko_conf_as_set_sharing_display", [] { return qvo_conf_start_multi_screen_share(0, 1, 0, 0); }},
        {"oko_conf_set_skip_privacy_window", &StartScreen},  // with a window that the user has hidden
    };
    // Gives the start a window to hide; the last case refuses just that step.
    EXPECT_EQ(qvo_conf_data_set_skip_privacy_window({kNotes}), 0);
    for (const auto& [operation, share] : cases) {
        world.RefuseNext(operation, 7);
        // The call itself still succeeds, because the share is set up later. The failure comes as
        // a report, and the same call must work afterwards.
        EXPECT_EQ(share(), 0);
        EXPECT_THAT(Heard(), ElementsAre(testing::StartsWith("OnStartDataShareNotify 414100001")));
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_EQ(share(), 0);
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
        qvo_conf_data_stop_share();
        Heard();
    }
}

/// The application has added the second window to the last share.
TEST_P(UserShare, ShowsNoWindowOfTheLastShare) {
    const auto sharedWindows = [&] {
        std::set<std::string> windows;
        // Replays the recorded calls: "1" as the last argument adds the window, anything else
        // removes it. The calls have not been cleared since the user entered, so the set is what
        // the library holds now.
        for (const sim::Call& call : world.Calls("oko_conf_as_setsharingapp"))
            call.args[2] == "1" ? void(windows.insert(call.args[1])) : void(windows.erase(call.args[1]));
        return windows;
    };
    for (const bool isStopped : {true, false}) {
        StartWindow(kSlides);
        Heard();
        qvo_conf_data_set_sharing_app(application.Last<QVOSDK::tagScreenShareInfo>().confHandle, kNotes, 1);
        EXPECT_EQ(sharedWindows().size(), 2u);
        // The leftover window must go both when the share was stopped and when another window
        // replaces it directly.
        if (isStopped) qvo_conf_data_stop_share();
        Heard();
        const uintptr_t draft = sim::OpenWindow("Draft");
        StartWindow(draft);
        Heard();
        // Both kSlides and the window added by the application must be gone.
        EXPECT_THAT(sharedWindows(), ElementsAre(std::to_string(draft)));
        qvo_conf_data_stop_share();
        Heard();
    }
}

// ---- Ends that the library refuses, or seems to report ----

TEST_P(UserShare, EndsAsSoonAsTheLibraryAcceptsIt) {
    const auto refuse = [&](int times) {
        // Stopping the capture and releasing the token are refused equally often, so neither way
        // can end the share early.
        for (int i = 0; i < times; ++i)
            for (const char* operation : {"oko_conf_as_stop", kToken}) world.RefuseNext(operation, 7);
    };
    StartScreen();
    Heard();
    refuse(5);
    // The call returns success although the library refuses, since the end is tried again in the
    // background. The application hears of the end only when it is true.
    EXPECT_EQ(qvo_conf_data_stop_share(), 0);
    Wait(4s);
    EXPECT_THAT(Heard(), IsEmpty()) << "participants still see the share";
    Wait(20s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped));
    EXPECT_FALSE(IsSeenSharing());

    StartScreen();
    Heard();
    refuse(30);  // longer than the library tries by itself
    qvo_conf_data_stop_share();
    Wait(3min);
    EXPECT_TRUE(IsSeenSharing());
    // Each call uses up refusals that are still waiting, until the library accepts the end. The
    // many calls must still bring one report.
    for (int i = 0; i < 30; ++i) qvo_conf_data_stop_share();
    EXPECT_THAT(Heard(), ElementsAre(kStopped)) << "the user can ask for the end again";
    EXPECT_FALSE(IsSeenSharing());
}

/// The library confirms again that the token of the last share was released.
TEST_P(UserShare, IsNotSeenAfterItsEndWasTold) {
    StartScreen();
    Heard();
    qvo_conf_start_multi_screen_share(0, 1, 0, 0);
    EXPECT_THAT(Heard(), ElementsAre(kStopped, kStarted));
    // The second argument of the token operation is the user's id in the data conference.
    const uint32_t self = static_cast<uint32_t>(std::stoul(world.LastCall(kToken)->args[1]));
    constexpr uint32_t kReleased = 3;
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kReleased, 1, 0, self, 0});
    Wait(1s);
    const bool isTold = Heard() == std::vector<std::string>{kStopped};
    // Either outcome is fine if it is consistent: the end was told and the share is gone, or
    // nothing was told and it is still seen. Exactly one of the two may be true.
    EXPECT_NE(IsSeenSharing(), isTold);
}

TEST_P(UserShare, WhiteboardGoesOnWhenTheEndOfAnnasIsToldTwice) {
    constexpr uint32_t kReleased = 3;
    constexpr uint32_t kAnna = 4711;
    StartBoard();
    EXPECT_THAT(Heard(), ElementsAre(kBoardStarted));
    // The release names another member, 4711, while the user owns the whiteboard. It must be
    // ignored, or the running board would be ended by news about somebody else's.
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kReleased, 2, 0, kAnna, 0});
    EXPECT_THAT(Heard(), IsEmpty());
    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(Heard(), ElementsAre(kBoardStopped));
    EXPECT_FALSE(IsBoardTaken());
}

// ---- Breaks ----

/// Otherwise Anna's share would end, although the user has not asked for that.
TEST_P(UserShare, IsNotRestoredWhileAParticipantShares) {
    for (const auto& breakOff : {&DropFromDataConf, &RejoinConf}) {
        for (const bool isListLate : {false, true}) {
            SCOPED_TRACE(testing::Message() << (breakOff == &DropFromDataConf) << isListLate);
            StartScreen();
            Heard();
            // Keeps the break open long enough for Anna's share to begin within it.
            world.DelayNext("oko_conf_join", 1s);
            // The participants' list may arrive after the data conference is back. The restoration
            // has to wait for it, or it would not know of Anna's share.
            if (isListLate) world.DelayNext("subscribe_conf_info", 3s);
            breakOff();
            sim::Settle();
            anna.StartShare();
            Wait(10s);
            EXPECT_THAT(Heard(), AllOf(Contains(kStopped), Contains(kNotStarted), Not(Contains(kStarted))));
            EXPECT_NE(anna.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 0u);
            anna.StopShare();
            Wait(1s);
            Heard();
        }
    }
}

TEST_P(UserShare, ReplacesThatOfAParticipantIfAskedForInABreak) {
    for (const auto& breakOff : {&DropFromDataConf, &RejoinConf}) {
        SCOPED_TRACE(breakOff == &DropFromDataConf);
        anna.StartShare();
        Heard();
        // The operation that ends the break depends on its kind, so the right one is delayed. The
        // user asks 1 second into the 3 that it takes.
        world.DelayNext(breakOff == &DropFromDataConf ? "oko_conf_join" : "join_conf", 3s);
        breakOff();
        Wait(1s);
        EXPECT_EQ(StartScreen(), 0);
        Wait(10s);
        EXPECT_THAT(Heard(), AllOf(Contains(kStarted), Not(Contains(kNotStarted))));
        EXPECT_TRUE(IsSeenSharing());
        // Here the user has asked for the share during the break, so it takes over from Anna's,
        // unlike a share that is merely restored.
        EXPECT_EQ(anna.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 0u);
        qvo_conf_data_stop_share();
        Wait(1s);
    }
}

TEST_P(UserShare, DataConfIsRejoinedAfterEachOfManyLosses) {
    for (int loss = 0; loss < 5; ++loss) {
        // Ten quiet minutes lie between the losses, so they must not add up to a limit at which
        // rejoining stops.
        Wait(10min, 30s);
        world.ClearCalls();
        sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 7);
        Wait(2s);
        EXPECT_EQ(world.Calls("oko_conf_join").size(), 1u) << loss;
    }
}

TEST_P(UserShare, IsRestoredAfterABreakUnlessStopped) {
    const std::pair<const char*, std::function<void()>> breaks[] = {
        {"removed from the data conference",
         [] { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5); }},
        {"data conference lost", [] { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 5); }},
        {"told to rejoin the data conference", [&] { conf.RejoinMedia(2); }},
    };
    for (const auto& [name, breakOff] : breaks) {
        SCOPED_TRACE(name);
        for (const bool isBoard : {false, true}) {
            for (const bool isStopped : {false, true}) {
                SCOPED_TRACE(testing::Message() << "board: " << isBoard << ", stopped: " << isStopped);
                isBoard ? StartBoard() : StartScreen();
                EXPECT_THAT(Heard(), ElementsAre(isBoard ? kBoardStarted : kStarted));
                // The end is told at once, before it is known whether the data conference can be
                // joined again.
                breakOff();
                EXPECT_THAT(Heard(), ElementsAre(isBoard ? kBoardStopped : kStopped));
                const auto stop = application.Last<QVOSDK::tagDataShareStopInfo>();
                EXPECT_TRUE(isBoard || stop.reason == QVOSDK::DATA_SHARE_STOP_RECONNECT);
                // The share has already been reported as stopped, but this call must still cancel
                // its restoration.
                if (isStopped) isBoard ? qvo_conf_data_stop_whiteboard() : qvo_conf_data_stop_share();
                Wait(3s);
                // Restored and not stopped must agree. The two kinds of share need different
                // checks, because the participant's record does not tell of whiteboards.
                EXPECT_EQ(isBoard ? IsBoardTaken() : IsSeenSharing(), !isStopped);
                qvo_conf_data_stop_share();
                qvo_conf_data_stop_whiteboard();
                sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT,
                                        0);  // the data conference works again
                Heard();
            }
        }
    }
}

/// The user shares something else during a break. The servers may take long to tell where the data conference
/// is now.
TEST_P(UserShare, ReplacementDuringABreakBeginsSoonOrFails) {
    for (const bool isSoon : {true, false}) {
        StartScreen();
        Heard();
        // One failure delays the data conference by 15 seconds, which a waiting share survives.
        // Three make 45, more than the 35 waited below, so the share must have failed by then.
        for (int i = 0; i < (isSoon ? 1 : 3); ++i)
            world.FailNext("get_data_conf_param", 5);  // each failure costs 15 s
        RejoinConf();
        Wait(1s);
        Heard();
        EXPECT_EQ(StartWindow(kSlides), 0);
        // The second call replaces the first before either can begin. Just one result is reported
        // for both, and kNotes is the window that counts.
        EXPECT_EQ(StartWindow(kNotes), 0);
        Wait(35s);
        EXPECT_THAT(Heard(), ElementsAre(isSoon ? kStarted : kTimedOut));
        // By now the data conference is back in both cases, 50 seconds after the request. A share
        // that was reported as failed must not begin after all.
        Wait(15s);
        EXPECT_THAT(Heard(), IsEmpty());
        EXPECT_EQ(IsSeenSharing(), isSoon);
        EXPECT_EQ(application.Last<QVOSDK::tagScreenShareInfo>().shareHwnd, isSoon ? kNotes : 0);
        qvo_conf_data_stop_share();
        Heard();
    }
}

/// The user does not expect the screen to be shown again minutes later.
TEST_P(UserShare, IsRestoredSoonAfterABreakOrNotAtAll) {
    for (const int failures : {1, 3}) {  // each failure costs 15 s
        StartScreen();
        Heard();
        for (int i = 0; i < failures; ++i) world.FailNext("get_data_conf_param", 5);
        RejoinConf();
        Wait(60s);
        // After 15 seconds the share is restored, after 45 it is given up. The application is told
        // that too, since it was led to expect a restart.
        EXPECT_THAT(Heard(), ElementsAre(kStopped, failures == 1 ? kStarted : kNotStarted));
        EXPECT_EQ(IsSeenSharing(), failures == 1);
        qvo_conf_data_stop_share();
        Heard();
    }
}

/// The share is reported as stopped, and no failure follows.
TEST_P(UserShare, ReportsNoFailureWhenHostMovesUserToWaitingRoom) {
    sim::Participant olga = conf.Join({.name = "Olga", .role = sim::Role::Host});
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // With the signalling broken, the user's side does not learn of the move and takes this for an
    // ordinary break. When it finds out, the pending share must vanish silently.
    world.BreakSignalling();
    sim::Settle();
    olga.MoveToWaitingRoom(conf.User());
    Wait(45s);
    world.HealSignalling();
    Wait(5s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped));
}

/// Sharing was locked during the break.
TEST_P(UserShare, ReportsThatALockForbidsTheReplacement) {
    for (const bool isBoard : {false, true}) {
        StartScreen();
        Heard();
        world.FailNext("get_data_conf_param", 5);  // the next try comes 15 s later
        RejoinConf();
        Wait(1s);
        Heard();
        EXPECT_EQ(isBoard ? StartBoard() : StartWindow(kSlides), 0);
        // The lock comes after the share was accepted but before it could begin. It must be
        // checked again then, and the refusal must be reported.
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isShareLocked, 1);
        Wait(50s);
        EXPECT_THAT(Heard(), ElementsAre(testing::StartsWith(isBoard ? "OnStartWhiteBoardNotify 4294967295"
                                                                     : "OnStartDataShareNotify 4294967295")));
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isShareLocked, 0);
        Wait(1s);
        // Lifting the lock later must not revive the share that failed.
        EXPECT_FALSE(IsSeenSharing());
    }
}

TEST_P(UserShare, FailsOnceAfterABreakAndDoesNotBeginLater) {
    for (const auto& breakOff : {&DropFromDataConf, &RejoinConf}) {
        // Either a running share was interrupted, or the user asks for one only during the break.
        // The first case also reports an end, the second only the failure.
        for (const bool isAskedMeanwhile : {false, true}) {
            SCOPED_TRACE(testing::Message() << (breakOff == &DropFromDataConf) << isAskedMeanwhile);
            if (!isAskedMeanwhile) StartScreen();
            Heard();
            world.FailNext("oko_conf_join", 5);
            breakOff();
            const bool isRefusedAtOnce =
                isAskedMeanwhile && StartScreen() != 0;  // the join may have failed already
            Wait(3s);
            std::vector<std::string> expected{kStopped, kNotStarted};
            if (isAskedMeanwhile) expected = {kNotStarted};
            // A refusal returned by the call itself must not be followed by a report.
            if (isRefusedAtOnce) expected.clear();
            EXPECT_EQ(Heard(), expected);
            // Now the data conference can be joined. The share was already reported as failed, so
            // it must not begin.
            conf.RejoinMedia(2);
            Wait(3s);
            EXPECT_THAT(Heard(), IsEmpty());
            EXPECT_FALSE(IsSeenSharing());
        }
    }
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

TEST_P(UserShare, ObeysTheLockThatHoldsAfterABreak) {
    const auto lock = [&](uint32_t isLocked) {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isShareLocked, isLocked);
        sim::Settle();
    };
    for (const bool isLifted : {true, false}) {
        SCOPED_TRACE(isLifted);
        StartScreen();
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
        lock(1);  // a running share may go on
        world.DelayNext("join_conf", 1s);
        // The status, with the lock, is known only when this arrives. A decision made before it
        // would rest on the lock from before the break.
        if (isLifted) world.DelayNext("subscribe_conf_info", 1s);  // the list of participants comes last
        RejoinConf();
        sim::Settle();
        // The lock is lifted while the conference is still being joined, so the old state would
        // wrongly forbid the share.
        if (isLifted) lock(0);
        Wait(5s);
        EXPECT_THAT(Heard(), ElementsAre(kStopped, isLifted ? kStarted : kNotStarted));
        EXPECT_EQ(IsSeenSharing(), isLifted);
        qvo_conf_data_stop_share();
        lock(0);
        Heard();
    }
}

/// The servers send the user to another data conference during the share.
TEST_P(UserShare, IsRestoredForACohostDespiteALock) {
    // A cohost may share in spite of the lock. After the rejoin the role must be taken into
    // account again, before the share is judged.
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isCohost, 1);
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isShareLocked, 1);
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    conf.RejoinMedia(2);
    Wait(3s);
    EXPECT_THAT(Heard(), ElementsAre(kStopped, kStarted));
    EXPECT_TRUE(IsSeenSharing());
}

TEST_P(UserShare, BeginsForAnInvitedUserDespiteALock) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isShareLocked, 1);
    // The first round shows that the lock works on an ordinary participant. Otherwise the second
    // would prove nothing.
    for (const uint32_t isInvited : {0U, 1U}) {
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInviteShare, isInvited);
        StartScreen();
        sim::Settle();
        EXPECT_EQ(IsSeenSharing(), isInvited != 0);
    }
}

TEST_P(UserShare, FailsWhenTheDataConferenceEndsBeforeItBegins) {
    // The answer is lost, so the share is still pending when the data conference ends, and its
    // failure has to be reported at once.
    world.LoseNext(kToken);
    StartScreen();
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_TERMINATE);
    EXPECT_THAT(Heard(), ElementsAre(kNotStarted));
}

TEST_P(UserShare, DataConfIsRejoinedWhenSharesCannotBegin) {
    for (const bool isLossTold : {true, false}) {
        // The data conference is joined, but a component that shares need cannot be loaded.
        world.RefuseNext("oko_conf_load_component", 3);
        DropFromDataConf();
        Wait(2s);
        if (isLossTold) DropFromDataConf();
        // If the loss is told, a new join follows within 2 seconds. Otherwise the lack must be
        // noticed by itself, which may take up to 31.
        Wait(isLossTold ? 2s : 31s);
        StartScreen();
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
        qvo_conf_data_stop_share();
        Heard();
    }
}

TEST_P(UserShare, DataConfIsRejoinedWhenItsServerIsBack) {
    // The constructor has cleared the calls. This first loss makes a new data conference, from
    // whose creation the server's address can be read.
    DropFromDataConf();
    Wait(2s);
    const std::string server = world.LastCall("oko_conf_new")->As<DataConfNewInfo>().bestAddr;
    world.SetReachable(server, false);
    DropFromDataConf();
    // All quick attempts have failed by now, so the return of the server must be noticed by a
    // later one.
    Wait(10s);  // longer than three tries
    world.SetReachable(server, true);
    Wait(20s);
    EXPECT_EQ(StartScreen(), 0);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

TEST_P(UserShare, IsNotTakenIntoTheNextConference) {
    StartBoard();
    anna.StartShare();
    Heard();
    qvo_conf_leave_conf();
    // Leaving ends the user's board and Anna's share, and the order of the two reports does not
    // matter.
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre(kBoardStopped, kStopped));
    Enter();
    // The old board was already reported as ended, so entering again must not end it a second
    // time.
    EXPECT_THAT(Heard(), Not(Contains(kBoardStopped)));
    anna.StopShare();
    Heard();
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    qvo_conf_data_stop_share();
    EXPECT_THAT(Heard(), ElementsAre(kStopped));
}

// ---- Other participants ----

TEST_P(UserShare, ParticipantWithTheUsersNumberIsNotTheUser) {
    // The twin has the user's own number, so a comparison by number alone would take the twin's
    // share for the user's.
    const sim::Person twin{.name = "Twin", .number = conf.User().Record().number};
    sim::Participant other = conf.Join(twin);
    StartScreen();
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    qvo_conf_data_stop_share();
    Heard();
    other.StartShare();
    // It is told as the share of a participant, not as a start of the user's own.
    EXPECT_THAT(Heard(), ElementsAre("OnDataSharingNotify {}"));
    EXPECT_STREQ(application.Last<QVOSDK::tagScreenShareInfo>().name, "Twin");
    other.Leave();
    EXPECT_THAT(Heard(), ElementsAre(kStopped));
}

/// The data conference's library may give its members ids of its own. Then the user is found by number.
TEST_P(UserShare, BeginsWithAnyIdThatTheLibraryGivesTheUser) {
    constexpr uint32_t kGiven = 7;
    // The constructor has cleared the calls; after this loss the creation of the new data
    // conference is recorded again, with the user's id.
    DropFromDataConf();
    Wait(2s);
    tagCONF_USER_INFO user{};
    user.userId = world.LastCall("oko_conf_new")->As<DataConfNewInfo>().userId;
    user.deviceType = 1;
    CopyText(user.number, conf.User().Record().number);
    // The member with the known id leaves and comes back as 7. Only the number still connects the
    // entry with the user.
    sim::RaiseDataConfEvent(CONF_MSG_USER_ON_LEAVE_IND, 0, 0, user);
    user.userId = kGiven;
    sim::RaiseDataConfEvent(CONF_MSG_USER_ON_ENTER_IND, 0, 0, user);
    Heard();
    StartScreen();
    sim::Settle();
    EXPECT_EQ(world.LastCall(kToken)->args[1], std::to_string(kGiven));
    // The library names 7 as the one who shares. That must count as the user's own share, hence
    // the start report instead of that of a participant.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_SESSION, 0, 0, kGiven);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

TEST_P(UserShare, ShareOfAGuestThatHasLeftIsNotReportedMissing) {
    sim::Participant guest = conf.Join(sim::Person{.name = "Ben", .isGuest = true});
    // A key frame would arrive before the list of participants says that the guest shares.
    world.LoseNext("keyframe");
    guest.StartShare();
    Wait(2s);
    guest.Leave();
    // Long enough for a share without a picture to be reported as failed; the guest is gone, so
    // there must be no such report.
    Wait(41s);
    EXPECT_THAT(application.Heard(), Not(Contains("OnRecvDataShareFailed")));
}

TEST_P(UserShare, ShareThatEndsInABreakIsNotReportedMissing) {
    for (const sim::milliseconds length : {45s, 200s}) {
        // A key frame would arrive before the list of participants says that Anna shares.
        world.LoseNext("keyframe");
        anna.StartShare();
        Wait(2s);
        world.BreakSignalling();
        // With the signalling broken, the user's side cannot learn of this end and still believes
        // that a picture is due.
        anna.StopShare();
        Wait(length);
        world.HealSignalling();
        // The wait for a picture must not go on after the break as if Anna still shared.
        Wait(45s);
        EXPECT_THAT(application.Heard(), Not(Contains("OnRecvDataShareFailed"))) << length.count();
    }

    // The counterpart, without which the checks above could pass just because the report never
    // comes.
    world.LoseNext("keyframe");  // Anna's next share is reported as missing
    anna.StartShare();
    Wait(200s);
    EXPECT_THAT(application.Heard(), Contains("OnRecvDataShareFailed"));
}

/// The application reports the new network. The library then calls the servers again, before they can be
/// reached.
TEST_P(UserShare, ShareThatEndsAsNetworkChangesIsNotReportedMissing) {
    world.LoseNext("keyframe");
    anna.StartShare();
    Wait(2s);
    world.BreakSignalling();
    anna.StopShare();
    Wait(30s);
    OnLogic([] { return GetConfFactory()->NotifyIpChanged(); });
    Wait(15s);
    world.HealSignalling();
    Wait(45s);
    EXPECT_THAT(application.Heard(), Not(Contains("OnRecvDataShareFailed")));
}

TEST_P(UserShare, ParticipantsShareIsHiddenWhileAWebinarIsPaused) {
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant olga = webinar.Join(sim::Person{.name = "Olga", .role = sim::Role::Host});
    Join("5");
    Wait(2s);
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    // The pause hides the share, so no picture comes and none may be expected. Once the pause
    // ends, the share must be announced.
    olga.StartShare();
    Wait(41s);
    EXPECT_THAT(application.Heard(), Not(Contains("OnRecvDataShareFailed")));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    Wait(2s);
    EXPECT_THAT(Heard(), Contains("OnDataSharingNotify {}"));
}

/// The servers report the user's new role a moment after the host has changed it. In between, the user starts
/// a whiteboard.
TEST_P(UserShare, WhiteboardEndsWhenUserIsMovedToTheAudience) {
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant olga = webinar.Join(sim::Person{.name = "Olga", .role = sim::Role::Host});
    Join("5");
    Wait(2s);
    olga.SwitchRole(webinar.User(), sim::Role::Attendee);
    Wait(2s);
    Heard();
    // The board is started inside the first report after this, which falls between the change of
    // role and the news of it.
    application.CallDuringReport(1, [] { StartBoard(); });
    olga.SwitchRole(webinar.User(), sim::Role::Audience);
    Wait(12s);
    const std::vector<std::string> heard = Heard();  // the whiteboard may have begun for a moment
    ASSERT_THAT(heard, Not(IsEmpty()));
    EXPECT_THAT(heard.back(), testing::AnyOf(testing::StartsWith("OnStartWhiteBoardNotify 4294967295"),
                                             testing::StartsWith("OnStopWhiteBoardNotify")));
    // The host can start a board, so the token of the user's board has been released and not
    // merely forgotten.
    EXPECT_TRUE(sim::StartWhiteBoard(olga));
}

/// The servers confirm the end of the user's whiteboard late.
TEST_P(UserShare, ParticipantsWhiteboardCanFollowTheUsersAtOnce) {
    StartBoard();
    Heard();
    // For 3 seconds the user's release is not confirmed, while Anna's board already exists. The
    // late confirmation must not be taken for the end of hers.
    world.DelayNext(kToken, 3s);
    qvo_conf_data_stop_whiteboard();
    EXPECT_TRUE(sim::StartWhiteBoard(anna));
    Wait(5s);
    EXPECT_THAT(Heard(), ElementsAre(kBoardStopped, kAnnasBoardStarted));
}

/// Makes the user and Anna act in random order, with answers that are lost, late, refused or repeated.
/// --gtest_random_seed=7 chooses another order.
TEST_P(UserShare, ReportsMatchTheServersAfterRandomActions) {
    // The engine's number is added to ten times the seed, so each engine gets an order of its own
    // and a failure can be repeated with the same seed.
    std::mt19937 random(GTEST_FLAG_GET(random_seed) * 10 + static_cast<uint32_t>(GetParam()));
    const auto pick = [&](size_t count) { return random() % count; };
    using Action = std::pair<const char*, std::function<void()>>;
    const Action actions[] = {
        {"screen", [] { StartScreen(); }},
        {"window", [&] { StartWindow(pick(2) ? kSlides : kNotes); }},
        {"board", [] { StartBoard(); }},
        {"stop", [] { qvo_conf_data_stop_share(); }},
        {"stop board", [] { qvo_conf_data_stop_whiteboard(); }},
        {"Anna shares", [&] { anna.StartShare(); }},
        {"Anna stops", [&] { anna.StopShare(); }},
        {"removed from the data conference",
         [] { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5); }},
        {"data conference lost", [] { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 5); }},
        {"told to rejoin the data conference", [&] { conf.RejoinMedia(2); }},
        {"conference rejoined", &RejoinConf},
        {"Anna's board", [&] { sim::StartWhiteBoard(anna); }},
        {"Anna's board ends", [&] { sim::StopWhiteBoard(anna); }},
        {"data conference ended", [] { sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_TERMINATE); }},
        {"wait", [&] { Wait(sim::milliseconds(pick(4000))); }},
        {"settle", [] { sim::Settle(); }},
    };
    int refusals = 2;  // the library gives up after more
    // These do nothing by themselves but change the outcome of the next such operation, possibly
    // several actions later.
    const Action troubles[] = {
        {"(lose)", [&] { world.LoseNext(kToken); }},
        {"(delay)", [&] { world.DelayNext(kToken, sim::milliseconds(pick(40000))); }},
        {"(refuse)", [&] { return refusals-- > 0 ? world.RefuseNext(kToken, 3) : void(); }},
        {"(fail)", [&] { world.FailNext(kToken, 2); }},
        {"(repeat)", [&] { world.RepeatNext(kToken); }},
        {"(fail join)", [&] { world.FailNext("oko_conf_join", pick(2) ? 5 : 131); }},
        {"(lose join)", [&] { world.LoseNext("oko_conf_join"); }},
        {"(no components)", [&] { world.RefuseNext("oko_conf_load_component", 5); }},
        {"(refuse start)", [&] { world.RefuseNext("oko_conf_as_start", 3); }},
    };
    std::string all;
    // The name is noted before the action runs, so the text shown with a failure lists every step
    // that led to it, with the reports in between.
    const auto act = [&](const Action& action) {
        all += std::string(action.first) + '\n';
        action.second();
    };
    // These three follow from the reports alone, as an application would keep them, and carry over
    // from round to round.
    bool isShown = false;  // a screen, shared by the user or by Anna
    bool isBoardShown = false;
    bool isAnnasBoardShown = false;
    for (int round = 0; round < 10; ++round) {
        all += "----\n";
        for (size_t i = pick(8); i > 0; --i) {
            // About one action in three is preceded by a trouble.
            if (pick(3) == 0) act(troubles[pick(std::size(troubles))]);
            act(actions[pick(std::size(actions))]);
        }
        // The longest delay above is 40 seconds, so all answers, repetitions and time-outs should
        // be over before anything is compared.
        Wait(200s, 4s);
        // If a data conference could not be joined, the servers offer another one.
        for (int i = 0; i < 10 && !OnLogic([] { return DataLogicManager::GetInstance().IsInDataConf(); });
             ++i) {
            conf.RejoinMedia(2);
            Wait(100s, 4s);
        }
        for (const std::string& text : Heard()) {
            all += "  " + text + '\n';
            if (text == kStarted || text == "OnDataSharingNotify {}") isShown = true;
            if (text == kBoardStarted) isBoardShown = true;
            if (text == kAnnasBoardStarted) isAnnasBoardShown = true;
            // An end is reported only for what was reported as begun.
            EXPECT_TRUE(text != kStopped || std::exchange(isShown, false)) << all;
            EXPECT_TRUE(text != kBoardStopped || std::exchange(isBoardShown, false)) << all;
            EXPECT_TRUE(text != kAnnasBoardStopped || std::exchange(isAnnasBoardShown, false)) << all;
        }
        const bool isAnnaSharing = anna.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing) != 0;
        // Both kinds of share count, since the application may be shown the user's screen or
        // Anna's.
        EXPECT_EQ(isShown, IsSeenSharing() || isAnnaSharing) << all;
        EXPECT_FALSE(isBoardShown && isAnnasBoardShown) << all;
        // This comes last because IsBoardTaken may start a board for Anna and drops the reports.
        EXPECT_EQ(isBoardShown || isAnnasBoardShown, IsBoardTaken()) << all;
        // Later rounds build on the same state and would only repeat the failure with a longer
        // text.
        if (HasFailure()) return;
    }
}

}  // namespace
