// Who closes something is not heard, seen or shown any more, however long the logic thread is busy.

#include "msgcenter/ClosingClick.h"

#include "meeting/user.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/private.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "support/engines.h"
#include "support/own_voice.h"

namespace {

using namespace std::chrono_literals;

/// Clicks on another thread. Returns when the click counts. The logic thread has to be busy.
std::thread Click(Closes what, const std::function<void()>& click) {
    // The click blocks until the logic thread has time, and the loop ends once ClosingClick knows
    // of it. With an idle logic thread the click could be over between two looks, and the loop
    // would never end.
    std::thread other(click);
    while (!ClosingClick::IsWaiting(what)) std::this_thread::yield();
    // The thread is still blocked here. The caller has to join it after RunOnLogic has returned:
    // joined inside, the click and the logic thread would wait for each other.
    return other;
}

class ClosingClicks : public testing::TestWithParam<sim::MediaEngine> {
protected:
    sim::World& world = sim::World::Get();
    User user{true};
    sim::Conference conf = world.AddConference({.engine = GetParam()});
};
ON_EACH_ENGINE(ClosingClicks);

TEST_P(ClosingClicks, MuteSilencesTheMicrophoneAtOnce) {
    user.Join(conf);
    User::Wait();
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
    std::thread mute;
    RunOnLogic("busy", [&] {
        mute = Click(Closes::Mic, [] { qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); });
        // The logic thread is still inside this lambda, so the mute itself cannot have run yet.
        // The silence comes from the waiting click.
        EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    });
    mute.join();
    // By now the click no longer waits, so the silence has to come from the mute itself.
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// The engine needs long to open the camera. Meanwhile the user goes on clicking, and the servers send lists
/// that show the user as muted.
TEST_P(ClosingClicks, UnmuteIsNotUndoneByOlderLists) {
    const auto mute = [] { return qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); };
    const auto unmute = [] { return qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF); };
    const auto closeCamera = [] { return qvo_media_set_video_switch(0); };
    const auto openCamera = [] { return qvo_media_set_video_switch(1); };
    // Returns 0 so that it passes the same check as a click. Without captures, it also fits into
    // the table of function pointers.
    const auto waitForList = [] { return sim::Settle(), 0; };
    const std::vector<int (*)()> kClicks[] = {
        {closeCamera, waitForList, mute, openCamera, unmute},
        {mute, closeCamera, openCamera, unmute},
        {mute, closeCamera, openCamera, unmute, closeCamera, openCamera},
    };
    user.Join(conf);
    User::Wait(20s);
    // Set after the join, so that joining is not slowed down too. Two openings with one slow call
    // each take 12 s, which fits into the wait of 20 s below.
    world.SetManners({.slowCalls = {{"SetVideoDevice", 6s}}});
    world.SetNetwork({.delay = 0ms});
    for (const auto& clicks : kClicks) {
        // The index of the row, 1 for the second one, so that a failure names its row.
        SCOPED_TRACE(&clicks - kClicks);
        // The logic thread is occupied while the row is posted, so the later clicks are already
        // queued when the first one runs.
        RunOnLogic("busy", [&] {
            for (const auto click : clicks) PostToLogic("click", [=] { EXPECT_EQ(click(), SDKERR_SUCCESS); });
        });
        User::Wait(20s);
        EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
        EXPECT_FALSE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute));
    }
}

/// The user closes the camera while the engine is still opening it.
TEST_P(ClosingClicks, CameraThatTheUserClosesWhileItOpensSendsNothing) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    // Static, because the timer takes a function without captures. The run for each engine joins
    // it, so the next run can assign a new thread. Assigning to one that is still joinable would
    // end the program.
    static std::thread close;
    const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
    EXPECT_EQ(qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices), SDKERR_SUCCESS);
    User::Wait(4s);
    world.SetManners({.slowCalls = {{isNmx ? "enableLocalVideo 1" : "SetVideoDevice", 500ms}}});
    const VESK_TIMER timer = VESK_CreateRelTimerM(
        [](void*) { close = Click(Closes::Camera, [] { qvo_media_set_video_switch(0); }); },
        VESK_TIMER_SELF_FREE, "");
    // The timer has to go off while the slow call to the engine holds the logic thread for 500 ms,
    // since Click needs it busy.
    VESK_StartRelTimer(timer, 100, nullptr);
    // Forgets the calls made for the join, so that the arguments checked below belong to this
    // opening.
    world.ClearCalls();
    EXPECT_NE(qvo_media_set_video_switch(1), SDKERR_SUCCESS);
    // Shows that the timer went off. Joining a thread that was never started would throw.
    ASSERT_TRUE(close.joinable());
    close.join();
    // The engines say it the other way round: muteLocalVideo 1 and pushLocalVideo 0 both mean that
    // no picture is sent. No call at all passes too.
    for (const sim::Call& call : world.Calls(isNmx ? "muteLocalVideo" : "pushLocalVideo"))
        EXPECT_EQ(call.args[0], isNmx ? "1" : "0");
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
}

/// The user clicks "unmute" and then something else, while the logic thread is busy.
class UnmuteBeforeAClick : public ClosingClicks {
protected:
    // These tests begin in a conference with the microphone closed, so a voice heard later proves
    // that the posted unmute has counted.
    UnmuteBeforeAClick() {
        user.Join(conf);
        User::Wait();
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    }
    static void UnmuteAnd(const std::function<void()>& click) {
        std::thread other;
        // The unmute is queued first, but the click is already waiting when its turn comes. The
        // other thread is joined outside, because the click needs the logic thread to finish.
        RunOnLogic("busy", [&] {
            PostToLogic("unmute", [] { qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF); });
            other = Click(Closes::Voice, click);
        });
        other.join();
        User::Wait();
    }
};
ON_EACH_ENGINE(UnmuteBeforeAClick);

TEST_P(UnmuteBeforeAClick, OpensTheMicrophoneIfOnlyItsSoundIsSwitchedOff) {
    auto& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    UnmuteAnd([&] { devices.EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 0); });
    // Switching the sound on again has to be enough. No second unmute is sent, so the first one
    // must have been remembered.
    devices.EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 1);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
    // Closes the microphone again, so that the second way of switching off its sound starts from
    // the same state.
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    UnmuteAnd([&] { devices.OpenSystemMic(0); });
    devices.OpenSystemMic(1);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// The click on "end" keeps the microphone closed, and the servers refuse it.
TEST_P(UnmuteBeforeAClick, DoesNotOpenTheMicrophoneAfterALaterPhoneCall) {
    auto& control = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    // The refusal keeps the user in the conference, where the microphone can still be checked.
    world.RefuseNext("end_conf", 7);
    UnmuteAnd([] { qvo_conf_end_conf(QVO_END_CONF); });
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    // A phone call begins and ends. Its end must not bring back the microphone that the earlier
    // unmute asked for.
    control.SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    control.SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
}

/// The user leaves while the engine lists the microphones, which is the last step before the media room.
TEST_P(ClosingClicks, JoinThatTheUserGivesUpDoesNotReachTheMediaRoom) {
    static std::thread leave;
    world.SetManners({.slowCalls = {{"getRecordingDevices", 500ms}}});
    const VESK_TIMER timer = VESK_CreateRelTimerM(
        [](void*) { leave = Click(Closes::Conf, [] { qvo_conf_leave_conf(); }); }, VESK_TIMER_SELF_FREE, "");
    world.SetNetwork({.delay = 0ms});
    // Started right before the join, so that it goes off while the slow listing of the microphones
    // blocks the logic thread.
    VESK_StartRelTimer(timer, 100, nullptr);
    EXPECT_EQ(user.Join(conf), SDKERR_SUCCESS);
    sim::Settle();
    ASSERT_TRUE(leave.joinable());
    leave.join();
    EXPECT_THAT(world.Calls("joinRoom"), testing::IsEmpty());
    EXPECT_THAT(world.Calls("JoinRoom"), testing::IsEmpty());
    EXPECT_FALSE(conf.User().IsPresent());
    user.ExpectOneOutcomeForEachJoin();
    // The same user can still join this conference, so the join that was given up leaves nothing
    // behind that blocks the next one.
    user.ExpectToJoinAndLeave(conf);
}

struct Share {
    const char* name;
    bool isOverEngine;
    Closes kind;
    void (*start)();
    void (*stop)();
    std::string sending;  ///< the call that sends the first picture
};
void StartScreen() {
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
}
void StopScreen() {
    qvo_conf_data_stop_share();
}
void StartBoard() {
    qvo_conf_data_start_whiteboard(640, 360, 1, 0, 0);
}
void StopBoard() {
    qvo_conf_data_stop_whiteboard();
}
// The names become parts of the test names, so they have to be unique and made of letters and
// digits. Both kinds of share use sendAuxData, so its first argument belongs to the text that is
// looked for.
const Share kShares[] = {
    {"ScreenOverEngine", true, Closes::Share, &StartScreen, &StopScreen, "sendAuxData 23"},
    {"ScreenInDataConf", false, Closes::Share, &StartScreen, &StopScreen, "oko_conf_as_start"},
    {"BoardOverEngine", true, Closes::WhiteBoard, &StartBoard, &StopBoard, "sendAuxData 46"},
    {"BoardInDataConf", false, Closes::WhiteBoard, &StartBoard, &StopBoard, "oko_conf_ds_new_doc"},
};
class StoppedShare : public testing::TestWithParam<Share> {};
INSTANTIATE_TEST_SUITE_P(, StoppedShare, testing::ValuesIn(kShares),
                         [](const auto& share) { return share.param.name; });

TEST_P(StoppedShare, IsNotSentIfItsStartIsAnsweredAfterTheClick) {
    const Share& share = GetParam();
    sim::World& world = sim::World::Get();
    User user;
    const sim::Conference conf = world.AddConference({.sharesOverEngine = share.isOverEngine});
    user.Join(conf);
    User::Wait(4s);
    world.SetNetwork({.delay = 0ms});
    const auto isSent = [&](bool isStopped) {
        world.ClearCalls();
        std::thread stop;
        RunOnLogic("busy", [&] {
            share.start();
            sim::Settle();  // the answer waits until the logic thread has time
            if (isStopped) stop = Click(share.kind, share.stop);
        });
        if (isStopped) stop.join();
        User::Wait(2s);
        // Name and first argument are joined with a blank: sendAuxData with 23 gives "sendAuxData
        // 23". A call without arguments is compared by its name alone.
        return std::ranges::any_of(world.Calls(), [&](const sim::Call& call) {
            return (call.operation + (call.args.empty() ? "" : ' ' + call.args[0]))
                .starts_with(share.sending);
        });
    };
    // The stopped share comes first. The second run then shows that the old click does not hold
    // back a later share, and that the text looked for does appear when a share is sent.
    EXPECT_FALSE(isSent(true));
    EXPECT_TRUE(isSent(false));
}

TEST(ClosingClick, DoesNotOutliveTheLibrary) {
    User user;
    qvo_conf_uninit();
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);    // waits for the logic thread
    SdkPrivateCallConfManager::notifyLogoutLeaveConf();  // does not wait
    // Neither way of closing may leave a mark once the library has ended, or things would still
    // count as closing.
    for (const Closes what : {Closes::Mic, Closes::Camera, Closes::Share, Closes::Conf}) {
        EXPECT_FALSE(ClosingClick::IsClosing(what));
    }
}

}  // namespace
