// The user's own share: the request to the engine, the reports to the application, and all that can end it.

#include "devicemgr/DeviceManager.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/attendee.h"
#include "qvo/service/conf_state.h"
#include "sharing_user.h"
#include "sim/devices.h"
#include "sim/notices.h"
#include "sim/share.h"
#include "sim/telemetry.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;

// The tests plan the engine's next answer and then use the application's functions. RefuseNext()
// makes the call itself return an error, FailNext() lets it pass and answers with an error,
// DelayNext() answers late, and LoseNext() not at all. An engine error 7 reaches the application
// as 900000007. IsSharing() is the library's own view and IsSeenSharing() that of the other
// participants. The two can differ, for example when the engine refuses to stop, so many tests
// check both.
class UserShare : public SharingUser {
protected:
    QVOSDK::tagScreenShareInfo Shown() { return application.Last<QVOSDK::tagScreenShareInfo>(); }
    // This throws away the texts of the reports, so check those first. Without a new end the
    // result is still the reason of the last one.
    uint32_t StopReason() {
        Heard();
        return application.Last<QVOSDK::tagDataShareStopInfo>().reason;
    }
    bool IsSharing() {
        return Share([](auto& share) { return share->IsInSharing(); });
    }
};

TEST_F(UserShare, BeginsWhenTheEngineConfirmsIt) {
    world.DelayNext("startScreenShareAux", 1s);
    StartScreen();
    // The share is only requested here. The library counts it as running, and makes call 23, when
    // the engine has confirmed it.
    EXPECT_THAT(Asked(), ElementsAre("call 21", "startScreenShareAux"));
    EXPECT_FALSE(IsSharing());
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), Contains("call 23"));
    EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
    EXPECT_EQ(Shown().shareUserId, SelfId());
    EXPECT_TRUE(IsSharing());
    EXPECT_TRUE(Share([](auto& share) { return share->IsInSendScreenShare(); }));

    EXPECT_EQ(qvo_conf_data_stop_share(), 0);
    EXPECT_THAT(Asked(), IsSupersetOf({"call 9", "stopScreenShareAux"}));
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(1));
    // The share has ended already, so a second stop asks the engine for nothing.
    qvo_conf_data_stop_share();
    EXPECT_THAT(Asked(), IsEmpty());
}

/// The servers make the user rejoin the media room. When the end of the share is reported, the library has
/// forgotten the user's id in the old room.
TEST_F(UserShare, IsNotCountedAsReceivedAfterABreak) {
    constexpr uint32_t kMediaRoom = 1;
    ShareScreen();
    world.DelayNext("joinRoom", 1s);
    conf->RejoinMedia(kMediaRoom);
    sim::Settle();
    sim::Clock::Advance(1s);
    sim::Settle();
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_start_recv_data_share"), IsEmpty());
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_stop_recv_data_share"), IsEmpty());
}

TEST_F(UserShare, ReportsThatTheEngineRefusesIt) {
    world.FailNext("startScreenShareAux", 5);
    StartScreen();
    // The call was accepted and its answer is error 5, so the failure comes as a report: 900000000
    // + 5.
    EXPECT_THAT(Heard(), ElementsAre(StartsWith("OnStartDataShareNotify 900000005")));
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSendShare(); }));
}

TEST_F(UserShare, FailsAtOnceWhenThereAreNoPictures) {
    for (const uint32_t message :
         {AUX_NATIVE_SDK_MSG_SHARE_INIT_FAIL, AUX_NATIVE_SDK_MSG_START_SHARE_FAILED}) {
        // Without this, the second pass would also count the event of the first, and the check for
        // exactly one event would fail.
        sim::ClearTelemetry();
        world.DelayNext("startScreenShareAux", 1s);
        StartScreen();
        sim::RaiseAuxMessage(message, 1, 2);
        EXPECT_THAT(Heard(), AllOf(Contains(StartsWith("OnStartDataShareNotify")).Times(1),
                                   Not(Contains(StartsWith("OnStartDataShareNotify 0")))));
        // Now the engine's delayed answer comes for a share that has already failed. It must not
        // bring a second report.
        sim::Clock::Advance(1s);
        EXPECT_THAT(Heard(), IsEmpty());
        EXPECT_FALSE(IsSeenSharing());
        const std::vector<sim::UserTrack> ends = sim::UserTracks("ut_event_sdk_close_data_share");
        ASSERT_EQ(ends.size(), 1u);
        EXPECT_THAT(ends[0].args, testing::HasSubstr("mrc failed"));
    }
}

TEST_F(UserShare, FailsWhenTheEngineRefusesToSendPictures) {
    // Two refusals are needed, because the library tries once more after the first, as
    // BeginsWhenTheEngineRefusesPicturesOnlyOnce shows.
    for (int i = 0; i < 2; ++i) world.RefuseNext("sendAuxData 23", 7);
    StartScreen();
    EXPECT_THAT(Heard(), AllOf(Contains(StartsWith("OnStartDataShareNotify 900000007")),
                               Not(Contains("OnStartDataShareNotify 0  {}"))));
    EXPECT_FALSE(IsSeenSharing());
    // The failure must leave nothing behind that keeps the next share from beginning.
    StartScreen();
    EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
}

TEST_F(UserShare, BeginsWhenTheEngineRefusesPicturesOnlyOnce) {
    world.RefuseNext("sendAuxData 23", 7);
    StartScreen();
    EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
    EXPECT_TRUE(IsSeenSharing());
}

/// The user may press the button while the conference ends. In the next conference a share must begin at
/// once.
TEST_F(UserShare, IsRefusedOutsideOfConferences) {
    qvo_conf_leave_conf();
    Heard();
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), int(SDKERR_NOT_IN_DATA_CONF));
    qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
    EXPECT_THAT(Heard(), ElementsAre(StartsWith("OnStartWhiteBoardNotify 4294967295")));
    Enter();
    // The refused requests must not be remembered: the share begins, and no end of an earlier one
    // is reported.
    StartScreen();
    EXPECT_THAT(Heard(),
                AllOf(Contains("OnStartDataShareNotify 0  {}"), Not(Contains("OnDataShareStopNotify {}"))));
}

TEST_F(UserShare, EndsWhenTheUserStopsItBeforeItBegins) {
    world.DelayNext("startScreenShareAux", 1s);
    StartScreen();
    qvo_conf_data_stop_share();
    // The confirmation comes after the user's stop. The engine has begun a share that nobody wants
    // any more, so it has to be told to stop.
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), Contains("stopScreenShareAux"));
    const auto isSending = [this] { return Share([](auto& share) { return share->IsInSendShare(); }); };
    EXPECT_FALSE(isSending());
    ShareScreen();
    EXPECT_TRUE(isSending());
}

TEST_F(UserShare, WaitsForTheEndOfTheLastShare) {
    ShareScreen(5);
    // From window 5 to the whole screen, the engine cannot just change the window as in
    // GoesOnWithAnotherWindow. The old share has to stop before the new one starts.
    StartScreen(0);
    const auto asked = Asked();
    const auto stop = std::ranges::find(asked, "stopScreenShareAux");
    EXPECT_EQ(std::ranges::count(asked, "startScreenShareAux"), 1);
    // If no stop was asked, `stop` is the end of the list and this check fails too.
    EXPECT_LT(stop, std::ranges::find(asked, "startScreenShareAux"));
    EXPECT_EQ(DataOf<SRTCScreenShareParam>("startScreenShareAux").shareHwnd, 0u);
    EXPECT_TRUE(IsSharing());
    qvo_conf_data_stop_share();  // also drops a share that still waits
    EXPECT_THAT(Asked(), Not(Contains("startScreenShareAux")));
}

/// The engine may report twice that the user has stopped sharing.
TEST_F(UserShare, BeginsWhenTheLastEndIsReportedTwice) {
    ShareScreen(5);
    // Both steps run in one go on the library's thread, so the second report of the old end comes
    // when the new share has been requested. It must not be taken for the end of the new share.
    OnLogic([this] {
        StartScreen(0);
        sim::RaiseNmxEvent([id = conf->User().RtcUserId()](auto& engine) {
            tagSRTCAuxInfoItem stopped{.kind = 1};
            // One byte less than the field, so that the zero at its end stays even with a long id.
            id.copy(stopped.userId, sizeof stopped.userId - 1);
            const tagSRTCAuxInfo info{.size = 1, .items = &stopped};
            engine.onAuxStatusNotify(SRTC_AUX_LIST, &info);
        });
    });
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_TRUE(IsSharing());
}

/// The other participants see the user's new share already when Anna begins to share.
TEST_F(UserShare, EndsWhenAParticipantSharesBeforeTheEngineAnswers) {
    ShareScreen(5);
    world.DelayNext("startScreenShareAux", 1s);
    StartScreen(0);
    sim::Settle();
    anna->StartShare();
    sim::Settle();
    // The engine confirms a share that Anna's has already replaced. This must not make it count as
    // running.
    sim::Clock::Advance(1s);
    EXPECT_FALSE(IsSharing());
}

TEST_F(UserShare, GoesOnWithAnotherWindow) {
    ShareScreen(5);
    StartScreen(6);
    // The window is exchanged inside the running share, without a stop or a start. The application
    // hears of a new beginning but of no end.
    EXPECT_THAT(Asked(), AllOf(Contains("call 58").Times(2), Not(Contains("stopScreenShareAux")),
                               Not(Contains("startScreenShareAux"))));
    EXPECT_EQ(DataOf<AuxAppWindow>(AUX_NATIVE_SDK_FUNC_SET_APP_SHARE_HWND).hwnd, 6u);
    EXPECT_THAT(Heard(), ElementsAre("OnStartDataShareNotify 0  {}"));
    EXPECT_EQ(Shown().shareHwnd, 6u);
}

/// The engine refuses to replace the window. If the share went on, the other participants would see both
/// windows.
TEST_F(UserShare, RestartsWhenTheEngineCannotReplaceTheWindow) {
    ShareScreen(5);
    world.RefuseNext("sendAuxData 58", 7);
    StartScreen(6);
    // When call 58 is refused, the library falls back to a stop and a new start, and the
    // application hears of both.
    EXPECT_THAT(Asked(), IsSupersetOf({"stopScreenShareAux", "startScreenShareAux"}));
    EXPECT_THAT(Heard(), IsSupersetOf({"OnDataShareStopNotify {}", "OnStartDataShareNotify 0  {}"}));
    EXPECT_EQ(Shown().shareHwnd, 6u);
    EXPECT_TRUE(IsSeenSharing());
}

TEST_F(UserShare, OfACameraIsNotReportedAsAWindow) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    ShareScreen(5);
    // Index 3 is past the last camera, which has index 2. The library then takes the first one,
    // "Camera 1".
    EXPECT_EQ(qvo_conf_data_start_camera_share(3, 0, 0), 0);  // there are three cameras, counted from 0
    EXPECT_THAT(Asked(), Contains("startCameraShareAux"));
    EXPECT_STREQ(DataOf<SRTCCameraShareParam>("startCameraShareAux").cameraName, "Camera 1");
    Heard();
    // Window 5 was shared before. Its handle must not stay in the record about the camera.
    EXPECT_EQ(Shown().isAppShare, 0u);
    EXPECT_EQ(Shown().shareHwnd, 0u);
    EXPECT_TRUE(Share([](auto& share) { return share->IsInSharingCamera(); }));
}

TEST_F(UserShare, ReportsThatItEndedWithALockedScreen) {
    ShareScreen();
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_SHARE_SCREEN_LOCK);
    EXPECT_EQ(StopReason(), QVOSDK::DATA_SHARE_STOP_SCREEN_LOCKED);
    // The reason must not stick: the next share ends normally and must not be reported as ended by
    // the locked screen.
    ShareScreen();
    qvo_conf_data_stop_share();
    EXPECT_NE(StopReason(), QVOSDK::DATA_SHARE_STOP_SCREEN_LOCKED);
}

TEST_F(UserShare, GoesOnWhenTheEngineRestarts) {
    // The simulated clock has not moved when the share starts, so this is its start time. The
    // share that is restarted 1 s later must still carry this time and not its own.
    const uint64_t begin = VESK_GetSystemTime();
    ShareScreen(5);
    sim::Clock::Advance(1s);
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
    EXPECT_THAT(Asked(), Contains("stopScreenShareAux"));
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
    EXPECT_THAT(Asked(), Contains("startScreenShareAux"));
    const auto again = DataOf<SRTCScreenShareParam>("startScreenShareAux");
    EXPECT_EQ(again.shareHwnd, 5u);
    EXPECT_EQ(again.timeStamp, begin);
}

/// The servers confirm the end of the last share only after the next one was requested.
TEST_F(UserShare, GoesOnWhenTheServersReportTheEndLate) {
    ShareScreen(5);
    // Stop and restart run in one go, so the servers' news of the end can be handled only after
    // the new request. It must not end the new share.
    OnLogic([] {
        sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
        sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
    });
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_TRUE(IsSharing());
    OnLogic([] {  // the engine confirms the new share before the servers report the end of the last one
        share()->StopShareByReconnect();
        share()->ReStartShareAfterReconnect();
        share().StartScreenShareNotify(SDKERR_SUCCESS);
    });
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_TRUE(IsSharing());
}

TEST_F(UserShare, EndsWhenAParticipantStartsToShare) {
    ShareScreen();
    anna->StartShare();
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}"));
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSendShare(); }));
}

TEST_F(UserShare, CanEndBeforeTheUserIsListed) {
    qvo_conf_leave_conf();
    world.DelayNext("report_joinconf", 2s);
    Enter();
    ShareScreen();
    anna->StartShare();
    // Six steps of 500 ms make 3 s, more than the 2 s by which the list of participants is late.
    // Anna's share and the late list could both end the user's share, but the end must be reported
    // once.
    for (int i = 0; i < 6; ++i) sim::Settle(), sim::Clock::Advance(500ms);
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(1));
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSendShare(); }));
}

/// The engine has not stopped the last share. So for the servers, the new one is still the same share.
TEST_F(UserShare, EndsAlthoughTheEngineKeptTheLastShare) {
    // The new share begins in two ways while the engine refuses to stop the old one: after a
    // reconnection, and when the user stops and shares again. In both, Anna's share must end the
    // user's, although the servers have seen no change in between.
    const std::function<void()> restarts[] = {
        [] {
            OnLogic([] {
                share()->StopShareByReconnect();
                share()->ReStartShareAfterReconnect();
            });
        },
        [this] {
            qvo_conf_data_stop_share();
            for (int i = 0; i < 3; ++i) sim::Settle(), sim::Clock::Advance(1s);
            ShareScreen();
        },
    };
    for (const auto& startAgain : restarts) {
        ShareScreen();
        for (int i = 0; i < 3; ++i) world.RefuseNext("stopScreenShareAux", 7);
        startAgain();
        Heard();
        EXPECT_TRUE(IsSharing());
        anna->StartShare();
        EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}"));
        EXPECT_FALSE(IsSharing());
        anna->StopShare();
        Heard();
    }
}

TEST_F(UserShare, EndsAsSoonAsTheEngineAcceptsIt) {
    // There are two calls to refuse: this one, which ends the pictures, and stopScreenShareAux,
    // which ends the share for the servers.
    const std::string stopPictures = "sendAuxData " + std::to_string(AUX_NATIVE_SDK_FUNC_STOP_SHARE);
    const auto wait = [](int seconds) {
        for (int i = 0; i < seconds; ++i) sim::Settle(), sim::Clock::Advance(1s);
    };
    // If only stopScreenShareAux is refused, the pictures have stopped, and the application hears
    // of the end at once. If the pictures still go out, it hears of it only when the engine has
    // accepted a repeated stop. Five refusals are enough to outlast the first 4 s, but not the 30
    // s after them.
    for (const bool isStillSent : {false, true}) {
        ShareScreen();
        for (int i = 0; i < 5; ++i) {
            world.RefuseNext("stopScreenShareAux", 7);
            if (isStillSent) world.RefuseNext(stopPictures, 7);
        }
        EXPECT_EQ(qvo_conf_data_stop_share(), 0);
        wait(4);
        EXPECT_TRUE(IsSeenSharing());
        EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(isStillSent ? 0 : 1));
        wait(30);
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(isStillSent ? 1 : 0));
    }
    ShareScreen();
    for (int i = 0; i < 30; ++i) world.RefuseNext("stopScreenShareAux", 7);  // longer than the library tries
    qvo_conf_data_stop_share();
    wait(180);
    EXPECT_TRUE(IsSeenSharing());
    // The library has given up before it used all 30 refusals. These calls use up the rest, and
    // one of them gets through.
    for (int i = 0; i < 30; ++i) qvo_conf_data_stop_share();
    EXPECT_FALSE(IsSeenSharing()) << "the user can ask for the end again";

    const auto stopSeveralTimes = [&] {
        for (int i = 0; i < 20; ++i) qvo_conf_data_stop_share();
        return std::ranges::count(Asked(), "call 9");
    };
    ShareScreen();
    // With 40 refusals, the 20 calls of the user leave 20. The library's repetitions use some of
    // these, and the user's next calls use the rest and one more, which is accepted. With 12
    // repetitions, 8 refusals are left and 9 calls are made, which is 21 - 12. The calls after
    // that ask for nothing.
    for (int i = 0; i < 40; ++i) world.RefuseNext(stopPictures, 7);
    EXPECT_EQ(stopSeveralTimes(), 20);
    wait(180);
    const auto repeated = std::ranges::count(Asked(), "call 9");
    EXPECT_GT(repeated, 10) << "the library tries for about a minute, however often the user asks";
    EXPECT_EQ(stopSeveralTimes(), 21 - repeated) << "until the engine accepts it";
}

/// Media were away, so the engine has accepted the end, but the servers have not heard of it.
TEST_F(UserShare, EndsAfterAnOutageAlsoIfThatIsRefusedAtFirst) {
    for (const bool isBoard : {false, true}) {
        isBoard ? void(qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0)) : ShareScreen();
        Heard();
        world.BreakMedia();
        isBoard ? qvo_conf_data_stop_whiteboard() : qvo_conf_data_stop_share();
        sim::Settle();
        // Planned while media are still away, so it meets the first stop after the outage. That
        // makes three calls: the one in the outage, the refused one, and the one that ends the
        // share.
        world.RefuseNext(isBoard ? "stopWbShareAux" : "stopScreenShareAux", 7);
        world.HealMedia();
        for (int i = 0; i < 10; ++i) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_EQ(world.Calls(isBoard ? "stopWbShareAux" : "stopScreenShareAux").size(), 3u);
    }
}

TEST_F(UserShare, DoesNotBeginWithAWindowThatTheUserHasHidden) {
    EXPECT_EQ(qvo_conf_data_set_skip_privacy_window({7}), 0);
    // If the engine does not take the list of hidden windows, the share must not start, because
    // the window would be seen. The next attempt tells the engine again.
    world.RefuseNext("setSkipPrivacyWindowInfo", 7);
    EXPECT_NE(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_FALSE(IsSeenSharing());
    ShareScreen();
    EXPECT_TRUE(IsSeenSharing());
    // Here the share already runs, so it goes on. The application gets the error, and the library
    // repeats the new list by itself.
    world.RefuseNext("setSkipPrivacyWindowInfo", 7);
    EXPECT_NE(qvo_conf_data_set_skip_privacy_window({7, 8}), 0);
    world.ClearCalls();
    sim::Clock::Advance(5s);
    sim::Settle();
    EXPECT_EQ(world.Calls("setSkipPrivacyWindowInfo").size(), 1u) << "repeated, because the share runs";
}

/// Half a minute is the limit in a data conference, too.
TEST_F(UserShare, IsGivenUpWhenTheEngineDoesNotRestartIt) {
    constexpr uint32_t kMediaRoom = 1;
    ShareScreen();
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}"));
    sim::Clock::Advance(30s);
    EXPECT_THAT(Heard(), ElementsAre(StartsWith("OnStartDataShareNotify 4294967295")));
    // The share has been given up and reported as failed. A later rejoin must not bring it back.
    conf->RejoinMedia(kMediaRoom);
    sim::Settle();
    EXPECT_FALSE(IsSeenSharing());
}

/// All participants see a share and a whiteboard at the same time.
TEST_F(UserShare, IsRestoredWhileAParticipantHasAWhiteboard) {
    sim::StartAuxWhiteBoard(*anna);
    sim::Settle();
    // A share and a whiteboard do not exclude each other, so Anna's board must not count as a
    // reason against restoring, as her share does in the next test.
    ShareScreen();
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}"));
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
    sim::Settle();
    EXPECT_TRUE(IsSeenSharing());
}

/// Otherwise Anna's share would end, although the user has not asked for that.
TEST_F(UserShare, IsNotRestoredWhileAParticipantShares) {
    constexpr uint32_t kMediaRoom = 1;
    for (const bool isRoomOnly : {false, true}) {
        ShareScreen();
        // The two passes are the two kinds of break: the media room alone, or the whole
        // conference. The 2 s give Anna time to begin before the user is back.
        world.DelayNext(isRoomOnly ? "joinRoom" : "join_conf", 2s);
        isRoomOnly ? conf->RejoinMedia(kMediaRoom)
                   : OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        anna->StartShare();
        for (int i = 0; i < 5; ++i) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 4294967295")));
        // Anna's share still runs. The application hears that the user's own could not be
        // restored.
        EXPECT_NE(anna->Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 0u);
        anna->StopShare();
        Heard();
    }
}

TEST_F(UserShare, EndsWhenAFullListLeavesItOut) {
    ShareScreen();
    // The lists are empty, and the last argument marks them as complete. So a share that is not in
    // them has ended.
    Share([](auto& share) { share->HandleAuxStatusChangeNotify({}, {}, 1); });
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}"));
}

TEST_F(UserShare, IsRestoredAfterABreakUnlessStopped) {
    constexpr uint32_t kMediaRoom = 1;
    for (const bool isStopped : {false, true}) {
        ShareScreen(5);
        world.DelayNext("joinRoom", 1s);
        conf->RejoinMedia(kMediaRoom);
        EXPECT_FALSE(IsSharing());
        EXPECT_EQ(StopReason(), QVOSDK::DATA_SHARE_STOP_RECONNECT);
        // A stop in the break ends nothing at the engine, but it must cancel the restoration.
        if (isStopped) qvo_conf_data_stop_share();
        sim::Clock::Advance(1s);
        Heard();
        EXPECT_EQ(IsSeenSharing(), !isStopped);
        EXPECT_EQ(IsSharing(), !isStopped);
        EXPECT_EQ(Shown().shareUserId, SelfId());
        qvo_conf_data_stop_share();
        // If the user stopped in the break, there is no share left to end, so the reason is still
        // that of the break. Otherwise the restored share ends normally.
        EXPECT_EQ(StopReason(),
                  isStopped ? QVOSDK::DATA_SHARE_STOP_RECONNECT : QVOSDK::DATA_SHARE_STOP_NORMAL);
    }
}

/// The engine may stop and start its shares during the break.
TEST_F(UserShare, IsRestoredWhenTheEngineRestartsDuringABreak) {
    constexpr uint32_t kMediaRoom = 1;
    const std::function<void()> breaks[] = {
        [&] { conf->RejoinMedia(kMediaRoom); },
        [] { OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); },
    };
    for (const auto& begin : breaks) {
        ShareScreen();
        world.DelayNext("joinRoom", 1s);
        begin();
        sim::Settle();
        // The library is restoring the share already. The engine's own stop and restart in between
        // must neither cancel that nor leave the share undone.
        sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
        sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
        sim::Settle();
        sim::Clock::Advance(1s);
        EXPECT_TRUE(IsSeenSharing());
        qvo_conf_data_stop_share();
    }
}

TEST_F(UserShare, ReplacesThatOfAParticipantIfAskedForInABreak) {
    constexpr uint32_t kMediaRoom = 1;
    for (const bool isRoomOnly : {false, true}) {
        SCOPED_TRACE(isRoomOnly);
        anna->StartShare();
        world.DelayNext(isRoomOnly ? "joinRoom" : "join_conf", 2s);
        isRoomOnly ? conf->RejoinMedia(kMediaRoom)
                   : OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        // The user asks for this share, so it may end Anna's. A share that is only restored may
        // not, as IsNotRestoredWhileAParticipantShares shows.
        StartScreen();
        for (int i = 0; i < 5; ++i) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
        EXPECT_TRUE(IsSeenSharing());
        EXPECT_EQ(anna->Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 0u);
        qvo_conf_data_stop_share();
        Heard();
    }
}

TEST_F(UserShare, BeginsAfterTheBreakInWhichItWasRequested) {
    constexpr uint32_t kMediaRoom = 1;
    for (const bool isBoard : {false, true}) {
        world.DelayNext("joinRoom", 1s);
        conf->RejoinMedia(kMediaRoom);
        sim::Settle();
        if (isBoard) qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
        if (!isBoard) StartScreen();
        // The request is accepted and waits. Nothing is reported until the room is joined again
        // and the outcome is known.
        EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnStart"))));
        sim::Clock::Advance(1s);
        EXPECT_THAT(Heard(),
                    Contains(isBoard ? "OnStartWhiteBoardNotify 0  {}" : "OnStartDataShareNotify 0  {}"));
        isBoard ? qvo_conf_data_stop_whiteboard() : qvo_conf_data_stop_share();
        Heard();
    }
}

/// If the library accepted the request, the user would wait half a minute for a share that cannot begin.
TEST_F(UserShare, IsRefusedWhileTheMediaRoomIsBeingJoined) {
    qvo_conf_leave_conf();
    sim::Settle();
    world.DelayNext("joinRoom", 1s);
    Join("123");
    sim::Settle();
    // During the first join the call fails at once. During a rejoin it would be accepted and would
    // wait, as in BeginsAfterTheBreakInWhichItWasRequested.
    EXPECT_NE(qvo_conf_start_multi_screen_share(0, 1, 0, 0), 0);
    sim::Clock::Advance(1s);
    sim::Settle();
    ShareScreen();
    EXPECT_TRUE(IsSeenSharing());
}

/// The first list of participants after a rejoin usually tells that the last share has ended. Here it
/// contains the new share already.
TEST_F(UserShare, IsReportedWhenItBeginsDuringARejoin) {
    ShareScreen();
    world.DelayNext("report_joinconf", 1s);
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    StartScreen();
    std::vector<std::string> states;
    for (int i = 0; i < 3; ++i) sim::Settle(), sim::Clock::Advance(1s);
    sim::Settle();
    for (const std::string& text : application.Heard()) {
        if (text.starts_with("OnSelfShareState")) states.push_back(text);
    }
    // back() on an empty vector is undefined, so the test has to stop here.
    ASSERT_FALSE(states.empty());
    // Only the last state counts. The list may first tell of the old share's end, but the
    // application must be left with a running share.
    EXPECT_EQ(states.back(), "OnSelfShareStateChanged 1");
}

/// The library must forget the share from before the break. It would begin again with the first list of
/// participants.
TEST_F(UserShare, ReplacesTheShareFromBeforeARejoin) {
    constexpr QvoWindowHandle kWindow = 5;
    ShareScreen();
    world.DelayNext("report_joinconf", 1s);
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    StartScreen(kWindow);
    // The sound is switched on while the new share still waits. It belongs to that share and must
    // be on when it begins.
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    for (int i = 0; i < 3; ++i) sim::Settle(), sim::Clock::Advance(1s);
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_EQ(Shown().shareHwnd, kWindow);
    EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "1");
}

/// If the user cannot rejoin the media room alone, the library joins the whole conference again.
TEST_F(UserShare, ReplacesTheOldShareWhenTheMediaRejoinFails) {
    constexpr uint32_t kLost = 11;
    constexpr QvoWindowHandle kWindow = 5;
    ShareScreen();
    world.LoseNext("joinRoom");
    conf->PutOutOfMediaRoom(kLost);
    sim::Settle();
    StartScreen(kWindow);
    // 120 steps of 500 ms make a minute, long enough for the lost rejoin to time out and for the
    // whole conference to be joined again.
    for (int i = 0; i < 120; ++i) sim::Settle(), sim::Clock::Advance(500ms);
    EXPECT_TRUE(IsSeenSharing());
    EXPECT_EQ(Shown().shareHwnd, kWindow);
}

/// After the whiteboard, the screen is not shared again, in a break as at any other time.
TEST_F(UserShare, IsNotRestoredAfterAWhiteboardInTheBreak) {
    constexpr uint32_t kLost = 11;
    for (const bool isJoinedAnew : {true, false}) {
        ShareScreen();
        // A lost answer leads to a new join of the whole conference, a late one to a rejoin of the
        // media room alone. Both have to forget the screen share from before the break.
        isJoinedAnew ? world.LoseNext("joinRoom") : world.DelayNext("joinRoom", 3s);
        conf->PutOutOfMediaRoom(kLost);
        sim::Settle();
        qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
        sim::Settle();
        qvo_conf_data_stop_whiteboard();
        for (int i = 0; i < 120; ++i) sim::Settle(), sim::Clock::Advance(500ms);
        EXPECT_FALSE(IsSeenSharing()) << isJoinedAnew;
        EXPECT_FALSE(IsSharing()) << isJoinedAnew;
    }
}

TEST_F(UserShare, ReportsThatItCannotBeginAfterABreak) {
    constexpr uint32_t kMediaRoom = 1;
    world.DelayNext("joinRoom", 1s);
    conf->RejoinMedia(kMediaRoom);
    sim::Settle();
    StartScreen();
    // The share waits for the media room, so the refusal meets the attempt that the library makes
    // after the break. The application's call has returned by then, so the error has to come as a
    // report.
    world.RefuseNext("startScreenShareAux", 7);
    EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnStart"))));
    sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), AllOf(Contains(StartsWith("OnStartDataShareNotify 900000007")).Times(1),
                               Not(Contains(StartsWith("OnShareReconnectResult")))));
}

/// The servers have not heard that the share from before the break has ended.
TEST_F(UserShare, EndsAfterABreakWhenItsReplacementFails) {
    constexpr uint32_t kLost = 11;
    // The engine's error comes later as an answer in the first case, and at once from the call in
    // the second. The report is the same, and it may come only once.
    const std::function<void()> refusals[] = {
        [&] { world.FailNext("startScreenShareAux", 7); },
        [&] { world.RefuseNext("startScreenShareAux", 7); },
    };
    for (const auto& refuse : refusals) {
        ShareScreen(5);
        world.DelayNext("joinRoom", 8s);
        conf->PutOutOfMediaRoom(kLost);
        sim::Settle();
        world.BreakMedia();
        StartScreen();
        sim::Settle();
        world.HealMedia();
        refuse();
        for (int i = 0; i < 20; ++i) sim::Settle(), sim::Clock::Advance(500ms);
        EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 9")).Times(1));
        // The servers still list the old share. Although the new one did not begin, the library
        // has to make the engine end the old one, or the others would go on seeing the user as
        // sharing.
        EXPECT_FALSE(IsSeenSharing());
    }
}

TEST_F(UserShare, FailsWhenTheUserLosesPermissionInABreak) {
    constexpr uint32_t kMediaRoom = 1;
    struct Case {
        const char* id;
        void (*happens)(sim::Conference&, sim::Participant& host);
    };
    // The user is moved to the audience, is moved to the waiting room, or loses the conference
    // after the waiting room was opened. In each case the share that waits for the end of the
    // break can no longer begin.
    static constexpr Case kCases[] = {
        {"5", [](auto& webinar, auto& host) { host.SwitchRole(webinar.User(), sim::Role::Audience); }},
        {"6", [](auto& webinar, auto& host) { host.MoveToWaitingRoom(webinar.User()); }},
        {"7",
         [](auto& webinar, auto& host) {
             oko_confctrl_open_waiting_room(host.Handle(), 1);
             sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(webinar);
         }},
    };
    for (const auto& [id, happens] : kCases) {
        qvo_conf_leave_conf();
        sim::Conference webinar =
            world.AddConference({.id = id, .isWebinar = true, .sharesOverEngine = true});
        sim::Participant olga = webinar.Join({.name = "Olga", .role = sim::Role::Host});
        Join(id);
        sim::Settle();
        olga.SwitchRole(webinar.User(), sim::Role::Attendee);
        for (int i = 0; i < 6; ++i) sim::Settle(), sim::Clock::Advance(500ms);
        world.DelayNext("joinRoom", 2s);
        webinar.RejoinMedia(kMediaRoom);
        sim::Settle();
        StartScreen();
        Heard();
        happens(webinar, olga);
        // 10 s are well past the 2 s delay of the room. The request must be answered with one
        // failure and must not stay open.
        for (int i = 0; i < 20; ++i) sim::Settle(), sim::Clock::Advance(500ms);
        EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 4")).Times(1)) << id;
    }
}

TEST_F(UserShare, IsStoppedAgainWhenTheEngineRefusesAtFirst) {
    ShareScreen();
    world.RefuseNext("stopScreenShareAux", 7);
    qvo_conf_data_stop_share();
    sim::Settle();
    sim::Clock::Advance(1s);
    EXPECT_FALSE(IsSeenSharing());
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(1));

    ShareScreen();
    world.RefuseNext("stopScreenShareAux", 7);
    qvo_conf_data_stop_share();
    // The engine stops by itself before the library repeats the refused stop. The user wanted the
    // end, so this must not count as a share to be restored.
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
    EXPECT_FALSE(IsSeenSharing());
}

/// Another participant may begin to share before the user's media are back.
TEST_F(UserShare, DoesNotBeginWithoutAMediaServer) {
    world.BreakMedia();
    StartScreen();
    EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnStartDataShareNotify 0"))));
    anna->StartShare();
    world.HealMedia();
    // 40 s are longer than the half minute that a share may take to begin. The request has to end
    // with one report of failure and must not take the place of Anna's share.
    for (int i = 0; i < 40; ++i) sim::Settle(), sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 4")).Times(1));
    EXPECT_FALSE(IsSeenSharing());
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSendShare(); }));
}

/// The engine has agreed to stop, but in the break the servers have not heard of it.
TEST_F(UserShare, IsStoppedAgainWhenTheServersListItAfterABreak) {
    // Media come back soon, after some seconds, or after a minute. The end is reported once in the
    // outage, and whenever the servers list the share again, the library has to stop it again.
    for (const auto time : {1s, 8s, 60s}) {
        ShareScreen();
        world.BreakMedia();
        qvo_conf_data_stop_share();
        for (auto left = time; left > 0s; left -= 1s) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(1));
        world.HealMedia();
        for (int i = 0; i < 30; ++i) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_FALSE(IsSeenSharing()) << time.count();
    }
}

/// A whiteboard does not replace the screen share that the servers still list.
TEST_F(UserShare, IsStoppedAgainAfterABreakBesideAWhiteboard) {
    for (const auto time : {1s, 8s}) {
        ShareScreen();
        world.BreakMedia();
        qvo_conf_data_stop_share();
        for (auto left = time; left > 0s; left -= 1s) sim::Settle(), sim::Clock::Advance(1s);
        qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
        for (int i = 0; i < 5; ++i) sim::Settle(), sim::Clock::Advance(1s);
        world.HealMedia();
        // The screen share has to be stopped again without ending the whiteboard that began during
        // the outage.
        EXPECT_FALSE(IsSeenSharing()) << time.count();
        EXPECT_TRUE(Share([](auto& share) { return share->IsInWbSharing(); }));
        qvo_conf_data_stop_whiteboard();
        Heard();
    }
}

TEST_F(UserShare, EndsWhenTheUserLeavesTheConference) {
    ShareScreen();
    world.DelayNext("startScreenShareAux", 1s);
    StartScreen();  // waits, and must not begin in the next conference
    qvo_conf_leave_conf();
    Heard();
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSharing() || share->IsInSendShare(); }));
    Enter();
    // The delayed answer belongs to the conference that the user has left. It must not start
    // anything in this one.
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), Not(Contains("startScreenShareAux")));
    EXPECT_FALSE(IsSharing());
}

TEST_F(UserShare, HasTheComputersSoundWhenTheMediaServerAgrees) {
    ShareScreen();
    world.DelayNext("enableAudioShare", 1s);
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    // Sound takes two steps: the media server has to agree first, and then the engine is told to
    // share it. The report comes after the second step.
    EXPECT_THAT(Asked(), ElementsAre("enableAudioShare 1"));
    EXPECT_THAT(Heard(), IsEmpty());
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), ElementsAre("setShareComputerSound 1"));
    EXPECT_THAT(Heard(), ElementsAre("OnShareAudioNotify 0 1"));
    world.RefuseNext("setShareComputerSound", 7);
    // Switching off does not wait for the media server, so the engine's refusal comes back from
    // the call itself, and no report may claim that the sound is off. In the reports the second
    // number is 1 for on and 2 for off.
    EXPECT_EQ(qvo_conf_data_share_audio(0), 900000007);
    EXPECT_THAT(Heard(), IsEmpty()) << "the participants still hear the sound";
    EXPECT_EQ(qvo_conf_data_share_audio(0), 0);
    EXPECT_THAT(Heard(), ElementsAre("OnShareAudioNotify 0 2"));
    world.RefuseNext("setShareComputerSound", 7);
    // The call returns 0, because the engine refuses only after the media server has agreed. So
    // this error has to come as a report.
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    EXPECT_THAT(Heard(), ElementsAre("OnShareAudioNotify 900000007 1")) << "the engine has refused the sound";
    EXPECT_EQ(Asked().back(), "setShareComputerSound 0") << "it may share the sound all the same";
    world.FailNext("enableAudioShare", 7);
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    EXPECT_THAT(Heard(), ElementsAre("OnShareAudioNotify 900000007 1"));
    EXPECT_THAT(Asked(), ElementsAre("enableAudioShare 1")) << "the sound stays off after the refusal";
}

/// The first list of participants tells whether the media server has to agree.
TEST_F(UserShare, RequestsItsSoundBeforeTheUserIsListed) {
    for (const bool isAskedWithShare : {true, false}) {
        qvo_conf_leave_conf();
        sim::Settle();
        world.DelayNext("report_joinconf", 1s);
        Enter();
        // In the first pass the sound is requested with the share and again by the next call, in
        // the second only by that call. Both come before the list, so the library has to keep the
        // request until then.
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, isAskedWithShare, 0), 0);
        sim::Settle();
        EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
        Asked();
        sim::Clock::Advance(1s);
        EXPECT_THAT(Asked(), IsSupersetOf({"enableAudioShare 1", "setShareComputerSound 1"}));
        EXPECT_THAT(Heard(), Contains("OnShareAudioNotify 0 1"));
    }
}

TEST_F(UserShare, ReportsThatItBeginsWithoutSound) {
    // The media server's step is refused at once or not answered at all. Without an answer the
    // library gives up within 10 s and reports a code of its own. The share begins in both cases.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { world.RefuseNext("enableAudioShare", 7); }, "OnShareAudioNotify 900000007 1"},
        {[&] { world.LoseNext("enableAudioShare"); }, "OnShareAudioNotify 414100003 1"},
    };
    for (const auto& [spoil, told] : cases) {
        spoil();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 1, 0), 0);
        sim::Settle();
        sim::Clock::Advance(10s);
        EXPECT_THAT(Heard(), IsSupersetOf({std::string("OnStartDataShareNotify 0  {}"), told}));
        qvo_conf_data_stop_share();
        Heard();
    }
}

/// An engine may refuse to switch on what is on already.
TEST_F(UserShare, KeepsItsSoundWithAnotherWindow) {
    const std::function<void()> refusals[] = {
        [&] { world.RefuseNext("enableAudioShare", 7); },
        [&] { world.FailNext("enableAudioShare", 7); },
        [&] { world.RefuseNext("setShareComputerSound", 7); },
    };
    QvoWindowHandle window = 5;
    EXPECT_EQ(qvo_conf_start_multi_screen_share(window, 0, 1, 0), 0);
    EXPECT_THAT(Heard(), Contains("OnShareAudioNotify 0 1"));
    for (const auto& refuse : refusals) {
        refuse();
        // The windows are 6, 7 and 8. The sound is on since window 5, so a refusal to switch it on
        // again changes nothing and must not be reported as an error.
        EXPECT_EQ(qvo_conf_start_multi_screen_share(++window, 0, 1, 0), 0);
        sim::Settle();
        sim::Clock::Advance(10s);
        EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnShareAudioNotify 9"))));
    }
}

/// If the library did not ask the engine again, the other participants would still hear the user's computer.
TEST_F(UserShare, StopsItsSoundAfterTheEngineRefusedAtFirst) {
    qvo_conf_start_multi_screen_share(0, 0, 1, 0);
    Heard();
    world.RefuseNext("setShareComputerSound", 7);
    qvo_conf_data_stop_share();
    Asked();
    sim::Clock::Advance(15s);
    EXPECT_THAT(Asked(), Contains("setShareComputerSound 0"));
    // When the engine has accepted it, the library must stop asking.
    sim::Clock::Advance(15s);
    EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(UserShare, ReportsRefusedSoundWhileTheLastSoundGoesOn) {
    qvo_conf_start_multi_screen_share(0, 0, 1, 0);
    Heard();
    world.RefuseNext("setShareComputerSound", 7);
    qvo_conf_data_stop_share();
    Heard();
    // The sound is on only because the engine refused to end it for the last share. Unlike in
    // KeepsItsSoundWithAnotherWindow, it does not belong to this share, so the failure has to be
    // reported.
    world.FailNext("enableAudioShare", 7);
    qvo_conf_start_multi_screen_share(0, 0, 1, 0);
    EXPECT_THAT(Heard(), Contains("OnShareAudioNotify 900000007 1"));
}

TEST_F(UserShare, KeepsItsSoundAfterALateConfirmation) {
    ShareScreen();
    qvo_conf_data_share_audio(1);
    // The sound is switched off and on again while an answer is late. When it comes after 1 s, the
    // sound is already as the user wants it, so nothing new is reported.
    world.DelayNext("enableAudioShare", 1s);
    qvo_conf_data_share_audio(0);
    qvo_conf_data_share_audio(1);
    Heard();
    sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), IsEmpty());
    // A change that the media server makes by itself is no late answer and has to be reported.
    sim::RaiseNmxEvent([](auto& engine) { engine.onRecvAudioShare(false, 0); });
    EXPECT_THAT(Heard(), ElementsAre("OnShareAudioNotify 0 2")) << "the media server has ended the sound";
}

/// The answer about the last share's sound may come while the next share is being requested.
TEST_F(UserShare, HasNoSoundWhenItDoesNotBegin) {
    const auto shareWithSound = [] { qvo_conf_start_multi_screen_share(0, 0, 1, 0); };
    world.DelayNext("enableAudioShare", 1s);
    shareWithSound();
    Heard();
    // The second share gets no answer yet, while the one about the first share's sound is still on
    // its way. That answer comes after 1 s and could switch on the sound for a share that does not
    // exist.
    world.LoseNext("startScreenShareAux");
    shareWithSound();
    sim::Settle();
    sim::Clock::Advance(1s);
    sim::Settle();
    sim::RaiseNmxEvent([](auto& engine) { engine.onAuxStatusResult(SRTC_AUX_OWN_START, 7); });
    EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 900000007")));
    // When the share has failed, the last thing the engine was told must be that the sound is off.
    EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "0");
}

TEST_F(UserShare, RestoresNoSoundThatWasRefusedBeforeABreak) {
    const std::function<void()> refusals[] = {
        [&] { world.FailNext("enableAudioShare", 7); },
        [&] { world.RefuseNext("enableAudioShare", 7); },
        [&] { world.RefuseNext("setShareComputerSound", 7); },
    };
    ShareScreen();
    for (const auto& refuse : refusals) {
        refuse();
        // The sound is refused, so the library must not keep it as the user's setting. If it did,
        // the rejoin would request it again, and the application would hear of a sound that it did
        // not ask for.
        qvo_conf_data_share_audio(1);
        Heard();
        OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        for (int i = 0; i < 3; ++i) sim::Settle(), sim::Clock::Advance(1s);
        EXPECT_TRUE(IsSeenSharing());
        EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnShareAudioNotify"))));
    }
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    EXPECT_THAT(Heard(), Contains("OnShareAudioNotify 0 1"));
}

TEST_F(UserShare, HasOneOutcomeForAnyAnswerOfTheEngine) {
    const std::string failed = "OnStartDataShareNotify 4";
    const struct {
        // `result` is what the call returns and `outcome` what is reported later. If the call
        // returns the error, no report follows, so the application does not hear of one failure
        // twice. A confirmation that comes twice is reported once.
        std::function<void()> plan;
        int result;
        std::string outcome;  // the report that follows, after the share's time limit at the latest
    } cases[] = {
        {[&] { world.LoseNext("startScreenShareAux"); }, 0, failed},
        {[&] { world.RefuseNext("startScreenShareAux", 7); }, 900000007, ""},
        {[&] { world.RefuseNext("sendAuxData", 7); }, 900000007, ""},
        {[&] { world.RepeatNext("startScreenShareAux"); }, 0, "OnStartDataShareNotify 0"},
    };
    for (const auto& it : cases) {
        it.plan();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 1, 0, 0), it.result);
        sim::Settle();
        sim::Clock::Advance(30s);
        std::vector<std::string> outcomes = Heard();
        std::erase_if(outcomes, [](auto& text) { return !text.starts_with("OnStartDataShareNotify"); });
        // Exactly one report if the call was accepted, and none if it returned an error.
        ASSERT_EQ(outcomes.size(), it.outcome.empty() ? 0u : 1u);
        for (const std::string& outcome : outcomes) EXPECT_THAT(outcome, StartsWith(it.outcome));
        EXPECT_EQ(IsSeenSharing(), IsSharing());
        qvo_conf_data_stop_share();
        EXPECT_FALSE(IsSeenSharing());
    }
}

TEST_F(UserShare, CanBeStoppedBeforeTheEngineAnswers) {
    world.LoseNext("startScreenShareAux");
    StartScreen();
    // The others see the share from the request on, so the stop has to reach the servers although
    // the engine has not answered yet.
    EXPECT_TRUE(IsSeenSharing());
    qvo_conf_data_stop_share();
    EXPECT_FALSE(IsSeenSharing());
    EXPECT_THAT(Heard(), Contains("OnDataShareStopNotify {}").Times(1));
    // The time limit of the stopped share passes here. It must not report a failure after the end.
    sim::Clock::Advance(1min);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(UserShare, OfACastReplacesTheShareOfAWindow) {
    const tagQvoCastShareConfig cast{.width = 720, .height = 1280};
    ShareScreen(5);
    EXPECT_EQ(qvo_conf_data_start_cast_share(&cast), 0);
    // A cast and a window share cannot follow each other by an exchange of the window. The old
    // share is stopped first, in both directions.
    EXPECT_THAT(Asked(), IsSupersetOf({"stopScreenShareAux", "StartCastShareParam"}));
    Heard();
    EXPECT_EQ(Shown().shareHwnd, 0u);
    StartScreen(6);
    EXPECT_THAT(Asked(), IsSupersetOf({"stopScreenShareAux", "startScreenShareAux"}));
    EXPECT_TRUE(IsSeenSharing());
}

TEST_F(UserShare, OfACastBeginsWithTheListOfShares) {
    const tagQvoCastShareConfig cast{.width = 720, .height = 1280};
    world.LoseNext("StartCastShareParam");
    EXPECT_EQ(qvo_conf_data_start_cast_share(&cast), 0);
    EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
    // The answer to the request is lost, and the beginning is known from the list of shares. That
    // has to end the wait for the answer too, or the running cast would be given up after half a
    // minute.
    sim::Clock::Advance(30s);
    EXPECT_TRUE(IsSeenSharing());
}

/// The screen that was shared before must not be seen again.
TEST_F(UserShare, OfACastReplacesTheShareBeforeABreak) {
    const tagQvoCastShareConfig cast{.width = 720, .height = 1280};
    const std::function<void()> breaks[] = {
        [&] {
            world.DelayNext("report_joinconf", 1s);  // the first list of participants is on its way
            OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            sim::Settle();
        },
        [] { sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY); },
    };
    for (const auto& begin : breaks) {
        ShareScreen();
        begin();
        sim::Settle();
        Asked();
        EXPECT_EQ(qvo_conf_data_start_cast_share(&cast), 0);
        EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
        sim::Settle();
        sim::Clock::Advance(1s);
        // The engine asks to restart the share that it stopped. The cast has replaced that share,
        // so the library must not start the screen again. The sound requested meanwhile goes with
        // the cast.
        sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
        EXPECT_THAT(Asked(), AllOf(Contains("StartCastShareParam"), Contains("setShareComputerSound 1"),
                                   Not(Contains("startScreenShareAux"))));
        EXPECT_TRUE(IsSeenSharing());
        qvo_conf_data_stop_share();
    }
}

TEST_F(UserShare, OfACastIsRefusedDuringARejoin) {
    const tagQvoCastShareConfig cast{.width = 720, .height = 1280};
    world.DelayNext("join_conf", 1s);
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // A screen share that is requested during a rejoin waits for its end, but a cast fails at
    // once. The failed cast must not hinder the share that follows.
    qvo_conf_data_start_cast_share(&cast);
    EXPECT_THAT(Heard(), Contains(StartsWith("OnStartDataShareNotify 4294967295")));
    sim::Clock::Advance(1s);
    sim::Settle();
    ShareScreen();
    EXPECT_TRUE(IsSeenSharing());
}

/// The user has joined, and the first list of participants is on its way.
TEST_F(UserShare, OfACastMayBeginBeforeTheUserIsListed) {
    const tagQvoCastShareConfig cast{.width = 720, .height = 1280};
    qvo_conf_leave_conf();
    world.DelayNext("report_joinconf", 1s);
    Enter();
    // The answer is lost, so only the list can tell that the cast has begun, and that list comes 1
    // s late.
    world.LoseNext("StartCastShareParam");
    EXPECT_EQ(qvo_conf_data_start_cast_share(&cast), 0);
    sim::Settle();
    sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), Contains("OnStartDataShareNotify 0  {}"));
    sim::Clock::Advance(30s);
    EXPECT_TRUE(IsSeenSharing());
}

// The computer's sound is not heard without a share, after its end, or with a window that is shared without
// sound.
TEST_F(UserShare, IsNeededForTheComputersSound) {
    const auto isHeard = [this] {
        sim::Settle();
        // The last order to the engine decides. If there was none, the sound was not switched on,
        // and `args` must not be read.
        const auto call = world.LastCall("setShareComputerSound");
        return call && call->args[0] == "1";
    };
    EXPECT_EQ(qvo_conf_data_share_audio(1), int(SDKERR_NOT_IN_DATA_CONF));
    EXPECT_FALSE(isHeard());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(5, 1, 1, 0), 0);
    EXPECT_TRUE(isHeard());
    // This window is shared without sound, so the sound of window 5 must not go on with it.
    StartScreen(6);
    EXPECT_FALSE(isHeard());
    EXPECT_EQ(qvo_conf_data_share_audio(1), 0);
    EXPECT_TRUE(isHeard());
    qvo_conf_leave_conf();
    EXPECT_FALSE(isHeard());
}

TEST_F(UserShare, EndsWhenItsCameraIsUnplugged) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    EXPECT_EQ(qvo_conf_data_start_camera_share(0, 0, 0), 0);
    // The std::string makes this compare the text. With a plain literal the addresses would be
    // compared.
    ASSERT_EQ(DataOf<SRTCCameraShareParam>("startCameraShareAux").cameraName, std::string("Camera 1"));
    sim::UnplugDevice(sim::DeviceKind::Camera, "back");
    // The list of cameras changes, but the shared one is still there, so the share goes on.
    EXPECT_TRUE(IsSeenSharing());
    sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
    EXPECT_FALSE(IsSeenSharing());
}

/// This happens when a docking station is unplugged.
TEST_F(UserShare, EndsWhenTwoCamerasAreUnpluggedTogether) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    EXPECT_EQ(qvo_conf_data_start_camera_share(1, 0, 0), 0);
    ASSERT_TRUE(IsSeenSharing());
    // Both cameras go in one go, so the library may look at the list only when both are gone.
    // "Camera 2", with index 1, is the shared one.
    OnLogic([] {
        for (const char* camera : {"Camera 1", "Camera 2"})
            sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    });
    EXPECT_FALSE(IsSeenSharing());
}

TEST_F(UserShare, IsRestoredWithTheSameCameraAfterABreak) {
    sim::PlugDevice(sim::DeviceKind::Camera, "back");
    sim::Settle();
    EXPECT_EQ(qvo_conf_data_start_camera_share(1, 0, 0), 0);
    ASSERT_STREQ(DataOf<SRTCCameraShareParam>("startCameraShareAux").cameraName, "Camera 2");
    // The share began with index 1, which was "Camera 2". Without "Camera 1", index 1 would be
    // "back". So the library has to remember the camera and not its index.
    sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
    ASSERT_TRUE(IsSeenSharing());
    Asked();
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Asked(), Contains(StartsWith("startCameraShareAux")));
    EXPECT_STREQ(DataOf<SRTCCameraShareParam>("startCameraShareAux").cameraName, "Camera 2");
}

TEST_F(UserShare, LeavesOutPrivateWindowsOnBothWaysOfSharing) {
    conf.emplace(world.AddConference({.id = "456"}));  // shares in a data conference
    qvo_conf_leave_conf();
    Join("456");
    sim::Settle();
    // The windows are set in a conference of one kind and have to be known in the next one of the
    // other kind. Window 7 goes from the data conference to the engine, and window 9 the other
    // way.
    EXPECT_EQ(qvo_conf_data_set_skip_privacy_window({7}), 0);
    qvo_conf_leave_conf();
    Enter();
    const auto overEngine = world.LastCall("setSkipPrivacyWindowInfo");
    ASSERT_TRUE(overEngine);
    EXPECT_EQ(overEngine->As<int32_t>(), 7);

    EXPECT_EQ(qvo_conf_data_set_skip_privacy_window({9}), 0);
    qvo_conf_leave_conf();
    Join("456");
    sim::Settle();
    const auto inDataConf = world.LastCall("oko_conf_set_skip_privacy_window");
    ASSERT_TRUE(inDataConf);
    EXPECT_EQ(inDataConf->As<QvoWindowHandle>(), 9);
}

/// If the library did not ask again, the other participants would see these windows.
TEST_F(UserShare, LeavesOutPrivateWindowsAfterARefusalAtFirst) {
    conf.emplace(world.AddConference({.id = "456"}));  // shares in a data conference
    qvo_conf_data_set_skip_privacy_window({7});
    for (const bool isOverEngine : {false, true}) {
        const char* const hide =
            isOverEngine ? "setSkipPrivacyWindowInfo" : "oko_conf_set_skip_privacy_window";
        qvo_conf_leave_conf();
        sim::Settle();
        world.RefuseNext(hide, 7);
        if (isOverEngine) {
            Enter();
        } else {
            Join("456");
        }
        sim::Settle();
        // The refused call from the join is dropped here. What is found below was asked again for
        // the share.
        world.ClearCalls();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        sim::Settle();
        EXPECT_TRUE(world.LastCall(hide)) << hide;
    }
}

TEST_F(UserShare, IsShownInThePreviewWindowSetBefore) {
    conf.emplace(world.AddConference({.id = "456"}));  // shares in a data conference
    qvo_conf_leave_conf();
    Join("456");
    sim::Settle();
    qvo_conf_leave_conf();
    // It is set outside of any conference, and after one that shared in the other way. The library
    // has to keep it and pass it on when the user enters.
    qvo_conf_data_set_share_preview(73);
    Enter();
    const auto preview = world.LastCall("setSharePreview");
    ASSERT_TRUE(preview);
    EXPECT_THAT(preview->args, ElementsAre("73"));
}

// A recording calls this from its own threads while the way of sharing changes.
TEST_F(UserShare, CanBeQueriedOnAnyThread) {
    std::atomic<bool> isDone{false};
    std::thread recorder([&] {
        while (!isDone) share()->IsInSharing();
    });
    // The way of sharing changes 200 times while the other thread reads it. The test has no check
    // of its own: it fails by a crash, by hanging, or in a run with a thread sanitizer.
    for (uint32_t i = 0; i < 200; ++i) Share([&](auto& share) { share.ConfigShareMode(i % 2); });
    isDone = true;
    // The thread uses `isDone`, which lives in this function, and the program would be ended if
    // the thread were destroyed without a join.
    recorder.join();
}

/// The application sets both before its first conference.
TEST_F(UserShare, TellsEachMediaRoomHowSharesAreDrawnAndWhoGetsTheirData) {
    constexpr uint32_t kMediaRoom = 1;
    qvo_conf_leave_conf();
    qvo_conf_update_share_render_frame_mode(1);
    EXPECT_EQ(qvo_conf_data_set_data_callback([](auto...) {}), 0);
    // The first room is entered after the settings were made, the second is joined again. Neither
    // can rely on what an earlier room was told.
    for (const bool isFirst : {true, false}) {
        sim::Settle();
        world.ClearCalls();
        isFirst ? Enter() : conf->RejoinMedia(kMediaRoom);
        Heard();
        const auto mode = world.LastCall("updateAuxShareRenderFrameMode");
        ASSERT_TRUE(mode);
        EXPECT_THAT(mode->args, ElementsAre("1"));
        EXPECT_TRUE(DataOf<QvoDataCallback>(AUX_NATIVE_SDK_FUNC_SET_DATA_CALLBACK));
    }
}

/// A new media room knows none of these settings. What the user has set holds until the conference ends.
TEST_F(UserShare, KeepsItsSettingsInEachMediaRoom) {
    constexpr uint32_t kMediaRoom = 1;
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 2);
    qvo_conf_data_set_anno_follow_pptscreening(1);
    qvo_conf_update_annot_cursor_capture_status(1);
    qvo_conf_data_frame_rate(12);
    // Each joinRoom empties the value, so the result is what the engine was told after the last
    // join, or empty if it was told nothing. If it was told more than once, the last value counts.
    const auto toldInRoom = [&](AuxNativeSdkFunc function) {
        std::string value;
        for (const sim::Call& call : world.Calls()) {
            if (call.operation == "joinRoom") value.clear();
            if (call.operation == "sendAuxData" && call.args[0] == std::to_string(function))
                value = call.args[1];
        }
        return value;
    };
    // A rejoin has to bring all four settings again. After leaving, the user's three are
    // forgotten, while the ban on screenshots comes from the conference itself and is told again.
    const std::pair<std::function<void()>, bool> rooms[] = {{[&] { conf->RejoinMedia(kMediaRoom); }, true},
                                                            {[&] { qvo_conf_leave_conf(), Enter(); }, false}};
    for (const auto& [change, isKept] : rooms) {
        change();
        Heard();
        EXPECT_EQ(toldInRoom(AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS), "1");
        EXPECT_EQ(toldInRoom(AUX_NATIVE_SDK_FUNC_ANNO_FOLLOW_PPT), isKept ? "1" : "");
        EXPECT_EQ(toldInRoom(AUX_NATIVE_SDK_FUNC_PAUSE_CURSOR_CAPTURE), isKept ? "1" : "");
        EXPECT_EQ(toldInRoom(AUX_NATIVE_SDK_FUNC_SET_FRAME_RATE), isKept ? "12" : "");
    }
    world.RefuseNext("sendAuxData " + std::to_string(AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS), 1);
    conf->RejoinMedia(kMediaRoom);
    Heard();
    // This also removes the refused call, so the value below can only come from a repetition.
    world.ClearCalls();
    sim::Clock::Advance(5s);
    Heard();
    EXPECT_EQ(toldInRoom(AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS), "1")
        << "the setting is repeated after a refusal";
}

/// The engine can confirm the end only after the break.
TEST_F(UserShare, IsNotListedAfterItsEndInABreak) {
    const auto isListed = [this] {
        // The record starts with zeros, so a user who is not found counts as not sharing.
        QVOSDK::tagAttendeeInfo user{};
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetAttendeeByUserId(SelfId(), &user);
        return user.isSharing != 0;
    };
    ShareScreen();
    EXPECT_TRUE(isListed());
    world.BreakMedia();
    qvo_conf_data_stop_share();
    // Ben joins during the outage and Carl after it. The servers may still list the share in Ben's
    // case, but the library knows of the end and must not show the user as sharing again.
    for (const std::string name : {"Ben", "Carl"}) {
        conf->Join(name);  // brings another list of participants
        Heard();
        EXPECT_FALSE(isListed());
        world.HealMedia();
    }
}

}  // namespace
