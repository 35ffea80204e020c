// Events of a running share. The application gets the same reports on both ways of sharing.

#include "msgcenter/MsgCenter.h"
#include "oko_conf_sdk/messages.h"
#include "oko_conf_sdk/sharing.h"
#include "oko_confctrl/events.h"
#include "people/CurrentStay.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing_user.h"
#include "sim/data_conf.h"
#include "sim/share.h"
#include "sim/telemetry.h"
#include "support/breakout_confs.h"

namespace {

using sim::ShareEvent;
using testing::Contains;
using testing::HasSubstr;

// The parameter chooses the way of sharing: true shares over the engine, false in a data
// conference. It sets sharesOverEngine of the conference below, and the tests ask GetParam() again
// where the two ways lead to different requests.
class ShareEvents : public JoiningUser, public testing::WithParamInterface<bool> {
protected:
    // The member initialisers of conf and anna run before this body, so conference "100" exists
    // with Anna in it when the user joins. The last Everything() drops the reports of joining, so
    // a test sees only what it causes itself.
    ShareEvents() : JoiningUser(true) {
        Join("100");
        sim::Clock::Advance(std::chrono::seconds(2));
        Everything();
    }

    /// Shares the user's screen if it is not shared yet.
    void Share() {
        // The result is not checked, because a test may call this while the last share still runs.
        qvo_conf_start_multi_screen_share(0, 0, 0, 0);
        sim::Settle();
        sim::Clock::Advance(std::chrono::seconds(6));  // long enough for joining a data conference again
        // Drops the reports of the start, so that the next Everything() shows only what the event
        // led to.
        Everything();
    }
    /// Reports to the application, requests to the servers and usage events since the last call.
    std::vector<std::string> Everything() {
        sim::Settle();
        std::vector<std::string> all = application.Heard();
        for (const sim::Call& call : world.Calls()) {
            // The reference is valid only until the vector grows again, so the arguments are
            // appended before the next line is added. A request without arguments gives just "call
            // oko_conf_leave".
            std::string& text = all.emplace_back("call " + call.operation);
            for (const std::string& arg : call.args) text += ' ' + arg;
        }
        for (const sim::UserTrack& track : sim::UserTracks()) all.push_back("track " + track.eventName);
        // These lines have no prefix and begin with the function's name: the arguments "1" and
        // "100|slow" of UTAddMediaTrack give "UTAddMediaTrack 1 100|slow", as the tables below
        // expect.
        for (const std::string function :
             {"UTAddMediaTrack", "Track_AddTraceApiLog", "Track_TimeTakenDotData"}) {
            for (const auto& args : sim::TrackCalls(function)) {
                std::string& text = all.emplace_back(function);
                for (const std::string& arg : args) text += ' ' + arg;
            }
        }
        // Since the requests are forgotten here, a later world.LastCall() finds only newer ones. A
        // test that needs an earlier request must read it before calling this.
        world.ClearCalls();
        sim::ClearTelemetry();
        return all;
    }

    // Must stay above anna, which is initialised from it.
    sim::Conference conf = world.AddConference({.id = "100", .sharesOverEngine = GetParam()});
    sim::Participant anna = conf.Join("Anna");
};
// GoogleTest adds the name to that of the test, as in AreReportedOnBothWaysOfSharing/OverEngine.
// Only letters, digits and underscores are allowed in it.
INSTANTIATE_TEST_SUITE_P(, ShareEvents, testing::Bool(),
                         [](const auto& way) { return way.param ? "OverEngine" : "InDataConf"; });

/// The failure of the last conference's share may be handled at any time while the user moves to the next
/// one. A request without a conference would fail this test.
TEST_P(ShareEvents, MayComeWhileTheUserMovesToABreakoutConference) {
    sim::Participant host = conf.Join({.name = "Olga", .role = sim::Role::Host});
    OpenBreakoutConfs(conf, host);
    Everything();
    // The slow network stretches the move over several rounds of the loop below, which covers 50
    // times 100 ms, or 5 seconds. The failure thus arrives at many different stages of the move.
    world.SetNetwork({.delay = std::chrono::milliseconds(500)});
    const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
    for (int i = 0; i < 50; ++i) {
        // Posted directly and not by sim::HappenToShare(), since this test never starts a share.
        MsgCenter::Post(CONFCTRL_E_EVT_DATACONF_START_SHARE_FAILED, 7, 1);
        sim::Settle();
        sim::Clock::Advance(std::chrono::milliseconds(100));
    }
    // Shows that the failures were really handled. Without this check the test would also pass if
    // each of them were ignored.
    EXPECT_THAT(Everything(), Contains(HasSubstr("dataconf_start_share_fail")));
}

// The expected text need only be a part of one line of Everything(), so a row may leave out the
// arguments that do not matter.
struct Case {
    ShareEvent event;
    std::string expected;
};
// Each event is played with the arguments 1, 2 and "slow", which return in texts such as
// "OnScreenDataChangedNotify 1 2". The 1, 2 and 3 after OnShareMessageNotify differ although the
// arguments do not, so they depend on the event.
const Case kBothWays[] = {
    {ShareEvent::StartFailed, "dataconf_start_share_fail"},
    {ShareEvent::CaptureFailed, "dataconf_share_init_fail"},
    {ShareEvent::OutOfMemory, "OnShareMessageNotify 1"},
    {ShareEvent::MonitorRemoved, "OnShareMessageNotify 2"},
    {ShareEvent::WindowInBackground, "OnShareMessageNotify 3"},
    {ShareEvent::SecondMonitorGone, "OnDataShareErrorNotify 1 411000110"},
    {ShareEvent::ScreenLocked, "OnDataShareStopNotify"},
    {ShareEvent::WindowState, "OnShareConfAppSharingStateNotify 1"},
    {ShareEvent::CaptureFellBack, "OnShareCaptureFallbackNotify"},
    {ShareEvent::CaptureNeedsSwitch, "OnShareCaptureTypeNeedSwitchNotify"},
    {ShareEvent::BackgroundAbility, "OnAnnoDynamicBackgroundNotify 1"},
    {ShareEvent::RenderFailed, "OnShareRenderScreenFailedNotify 411000107"},
    {ShareEvent::PictureChanged, "OnScreenDataChangedNotify 1 2"},
    {ShareEvent::Codec, "OnSharingCodecTypeNotify 1"},
    {ShareEvent::TrackLog, "UTAddMediaTrack 1 100|slow"},
};
// In a data conference sim::HappenToShare() must return false for these, and their texts are not
// looked for.
const Case kOverEngine[] = {
    {ShareEvent::StartAbandoned, "dataconf_start_share_fail"},
    {ShareEvent::DataNeeded, "call AuxUpdateShare"},
    {ShareEvent::EngineStopped, "call stopScreenShareAux"},
    {ShareEvent::WindowLoaded, "OnDataShareLoadWindowNotify"},
    {ShareEvent::ThreadBlocked, "Track_TimeTakenDotData slow"},
};
// The last three make the library leave the data conference, which is why Share() allows time for
// joining it again before the next case.
const Case kInDataConf[] = {
    {ShareEvent::ServerBack, "OnShareReconnectResult 1"},
    {ShareEvent::ApiTrace, "Track_AddTraceApiLog 9 8 slow"},
    {ShareEvent::PutOut, "call oko_conf_leave"},
    {ShareEvent::Lost, "call oko_conf_leave"},
    {ShareEvent::Unreadable, "call oko_conf_leave"},
};

TEST_P(ShareEvents, AreReportedOnBothWaysOfSharing) {
    // Each case begins with Share(), because the event before it may have ended the share. An
    // event that is not possible on this way must be refused by the simulation, and then nothing
    // more is checked.
    const auto play = [this](std::span<const Case> cases, bool isPossible) {
        for (const auto& [event, expected] : cases) {
            Share();
            EXPECT_EQ(sim::HappenToShare(event, 1, 2, "slow"), isPossible) << expected;
            const auto all = Everything();
            if (!isPossible) continue;
            EXPECT_THAT(all, Contains(HasSubstr(expected)));
        }
    };
    const bool isOverEngine = GetParam();
    play(kBothWays, true);
    play(kOverEngine, isOverEngine);
    play(kInDataConf, !isOverEngine);
}

/// The user locks the computer during a break. A data conference does not report that.
TEST_P(ShareEvents, ComputerLockedDuringABreakIsNotSharedAfterIt) {
    const bool isOverEngine = GetParam();
    if (!isOverEngine) return;
    Share();
    // Everything() does not advance the clock, so the delayed answer keeps the user outside the
    // conference until the 3 seconds below have passed. The computer is locked within that time.
    world.DelayNext("join_conf", std::chrono::seconds(3));
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Everything();
    EXPECT_TRUE(sim::HappenToShare(ShareEvent::ScreenLocked));
    EXPECT_THAT(Everything(), Contains(HasSubstr("OnStartDataShareNotify")));
    sim::Clock::Advance(std::chrono::seconds(3));
    Everything();
    // The user must be back, or the next check would prove nothing: someone who is absent is not
    // sharing either.
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_FALSE(conf.User().Record().isSharing);
}

/// The user may change the computer's sound and the strategy while the share is interrupted, or while it
/// waits for the end of the last share.
TEST_P(ShareEvents, KeepTheUsersChoiceOfSoundAndStrategy) {
    constexpr uint32_t kMediaRoom = 1;
    constexpr uint32_t kQualityFirst = 1;
    const bool isOverEngine = GetParam();
    // Returns the strategy that was last requested. Over the engine it is part of the record that
    // starts the share, while a data conference gets it as a parameter of its own.
    const auto strategy = [&] {
        using sorvik::nmx::SRTCScreenShareParam;
        if (isOverEngine)
            return world.LastCall("startScreenShareAux")->As<SRTCScreenShareParam>().shareStrategy;
        uint32_t value = 0;
        for (const sim::Call& call : world.Calls("oko_conf_as_setparam")) {
            // The value is the first byte of the third argument, and the last matching request
            // wins. The cast to uint8_t keeps a byte such as 0xFF at 255 where char is signed.
            // Without any such request the result is 0, which fails the test.
            if (call.args[1] == std::to_string(AS_PARAM_SHARE_STRATEGY)) value = uint8_t(call.args[2][0]);
        }
        return value;
    };
    // The final checks look for exactly these two values, sound 0 and strategy 1.
    const auto change = [] {
        EXPECT_EQ(qvo_conf_data_share_audio(0), 0);
        EXPECT_EQ(qvo_conf_data_set_share_strategy(1), 0);
    };
    // The share is interrupted by joining the whole conference again, by starting another share,
    // or by losing only the media room or data conference. In the first two, change() follows
    // within the same OnLogic() call, so nothing settles in between.
    const std::function<void()> cases[] = {
        [&] { OnLogic([&] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT), change(); }); },
        [&] { OnLogic([&] { qvo_conf_start_multi_screen_share(0x1001, 0, 1, kQualityFirst), change(); }); },
        [&] {
            // The delay of one second keeps the new join open, so that change() below comes after
            // the loss has been handled but before sharing is possible again.
            world.DelayNext(isOverEngine ? "joinRoom" : "oko_conf_join", std::chrono::seconds(1));
            isOverEngine ? conf.RejoinMedia(kMediaRoom)
                         : sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
            sim::Settle();
            change();
        },
    };
    for (const auto& interrupt : cases) {
        qvo_conf_start_multi_screen_share(0, 0, 1, kQualityFirst);
        // Forgets the requests of the first start, so the checks below cannot be met by them.
        Everything();
        interrupt();
        // Time passes in steps of one second, so that a delay which begins only when another has
        // ended can run out too.
        for (int i = 0; i < 9; ++i) sim::Settle(), sim::Clock::Advance(std::chrono::seconds(1));
        sim::Settle();
        EXPECT_NE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 0u);
        EXPECT_EQ(world.LastCall("setShareComputerSound")->args[0], "0");
        EXPECT_EQ(strategy(), 1u);
        qvo_conf_data_stop_share();
        Everything();
    }
}

/// The user has shared a window in place of the screen, so the screen must not be seen again.
TEST_P(ShareEvents, DoNotRestoreAShareThatTheUserReplaced) {
    using namespace sorvik::nmx;
    constexpr QvoWindowHandle kWindow = 0x1001;
    const bool isOverEngine = GetParam();
    // Lets 5 seconds pass, so that a wrongly restored screen would have time to appear, and then
    // compares the window in the last report to the application.
    const auto isWindowShared = [&] {
        for (int i = 0; i < 5; ++i) sim::Settle(), sim::Clock::Advance(std::chrono::seconds(1));
        sim::Settle();
        return application.Last<QVOSDK::tagScreenShareInfo>().shareHwnd == kWindow;
    };
    Share();
    // The conference is joined again, but sharing is not possible yet.
    world.DelayNext(isOverEngine ? "joinRoom" : "oko_conf_join", std::chrono::seconds(1));
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_conf_start_multi_screen_share(kWindow, 0, 0, 0), 0);
    EXPECT_TRUE(isWindowShared());
    if (!isOverEngine) return;
    // The second round is the counterpart: if the user chose nothing else, the screen must come
    // back when the engine restarts.
    for (const bool isReplaced : {true, false}) {
        qvo_conf_data_stop_share();
        Share();
        sim::HappenToShare(ShareEvent::EngineStopped);
        Everything();
        if (isReplaced) qvo_conf_start_multi_screen_share(kWindow, 0, 0, 0);
        sim::HappenToShare(ShareEvent::EngineRestarted);
        EXPECT_EQ(isWindowShared(), isReplaced);
        // Both rounds must report a start after the engine stopped, be it of the window or of the
        // restored screen. The reports are read only now, after isWindowShared() has let the time
        // pass.
        EXPECT_THAT(Everything(), Contains("OnStartDataShareNotify 0  {}"));
    }
}

/// A pause of the webinar ends the whiteboard for the audience, because its real end may come during the
/// pause.
TEST_P(ShareEvents, EndTheAudiencesWhiteboardWhenAWebinarPauses) {
    constexpr char kEnded[] = "OnStopWhiteBoardNotify 0";
    const bool isOverEngine = GetParam();
    qvo_conf_leave_conf();
    sim::Conference webinar =
        world.AddConference({.id = "5", .isWebinar = true, .sharesOverEngine = isOverEngine});
    const sim::Participant olga = webinar.Join({.name = "Olga", .role = sim::Role::Host});
    Join("5");
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(2));
    // Both branches of the conditional operator need the same type, so the result of
    // StartWhiteBoard() is cast to void.
    isOverEngine ? sim::StartAuxWhiteBoard(olga) : void(sim::StartWhiteBoard(olga));
    EXPECT_THAT(Everything(), Contains("OnReceiveWhiteBoardNotify {}"));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    EXPECT_THAT(Everything(), Contains(kEnded));
    isOverEngine ? sim::StopAuxWhiteBoard(olga) : sim::StopWhiteBoard(olga);
    // The end was already reported at the pause and taken by the last Everything(), so the real
    // end must not be reported a second time.
    EXPECT_THAT(Everything(), testing::Not(Contains(kEnded)));
}

class EngineShare : public SharingUser {};

TEST_F(EngineShare, ReportsErasedAnnotationAndMeasurements) {
    anna->StartShare();
    sim::StartAnnotating(*anna);
    Heard();
    sim::WipeAnnotation(*anna);
    // Text() joins the parts with spaces, so for userId 7 the line would be
    // "OnUserAnnoStatusNotify 7 0".
    EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", AnnaId(), 0)));

    using sorvik::nmx::AuxCommonTrack;
    // Each event below must be counted exactly once, so earlier telemetry has to go first.
    sim::ClearTelemetry();
    sim::MeasureShare(AuxCommonTrack::kIdrRequest, sorvik::nmx::AuxIdrRequest{1, 2, 3, 4});
    sim::MeasureShare(AuxCommonTrack::kJitterBufferReinit, sorvik::nmx::AuxJitterBufferReinit{1, 2, 3});
    sim::MeasureShare(AuxCommonTrack::kTmmbr, sorvik::nmx::AuxTmmbr{});
    sim::MeasureShare(AuxCommonTrack::kCpuControl, sorvik::nmx::AuxCpuControl{1, 2, 3});
    sim::Settle();
    for (const char* event :
         {"send_key_frame_requst", "re_init_jb", "tmmbr_info_track", "cpu_auto_control_result"}) {
        EXPECT_EQ(sim::UserTracks(std::string("ut_event_sdk_") + event).size(), 1u) << event;
    }
}

/// The end of the pause may be reported before the participants who have joined during it.
TEST_F(EngineShare, NamesItsSharerAfterThePauseOfAWebinar) {
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.id = "5", .isWebinar = true, .sharesOverEngine = true});
    webinar.Join({.name = "Olga", .role = sim::Role::Host});
    Join("5");
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Heard();
    // While signalling is broken, the user cannot learn that Pia has joined, though the engine
    // already carries her whiteboard and share. The pause must end before signalling heals, or the
    // order under test would not occur.
    world.BreakSignalling();
    sim::Participant pia = webinar.Join({.name = "Pia", .role = sim::Role::Host});
    sim::StartAuxWhiteBoard(pia);
    pia.StartShare();
    sim::Settle();
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    world.HealSignalling();
    const auto all = Heard();
    // Exactly one report each: none may be sent early without a name and then repeated once Pia is
    // known.
    EXPECT_THAT(all, Contains("OnReceiveWhiteBoardNotify {}").Times(1));
    EXPECT_THAT(all, Contains("OnAuxDataSharingListNotify [1]").Times(1));
    EXPECT_STREQ(application.Last<QVOSDK::tagWhiteBoardInfo>().name, "Pia");
}

/// The engine joins before the library knows the conference's state.
TEST_F(EngineShare, TellsTheEngineWhetherSeveralSharesAreSupported) {
    using sorvik::nmx::AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE;
    EXPECT_EQ(DataOf<uint32_t>(AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE), 1u);
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::supportMultiShare, 0);
    // The requests are not cleared in between, so without a new one this would still read 1.
    EXPECT_EQ(DataOf<uint32_t>(AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE), 0u);
}

}  // namespace
