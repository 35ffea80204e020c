// What the engine notices around the user, and how it answers requests.

#include <concepts>
#include <filesystem>

#include "media/in_meeting.h"
#include "nmx_sdk/room.h"
#include "oko_cfg.h"
#include "qvo/private.h"
#include "qvo/sdk/device_records.h"
#include "sim/devices.h"
#include "sim/nmx.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// The tests make the simulated engine or the library do something, let the work settle, and look
// at the reports the application heard or the calls the engine received. The constructor drops
// what was reported during the setup. Failures and losses queued in world have to be set before
// the request they are meant for.
class EngineNotices : public InNmxMeeting {
protected:
    EngineNotices() {
        constexpr uint32_t kCfgEnableSelfProving = 139;
        OkoSetGlobalInt32Cfg(kCfgEnableSelfProving, 1);
        devices.SetCpuLevel(CPU_LEVEL_HIGH);
        HeardAfter(1s);
    }
    using InMeeting::HeardAfter;
    // The constraint keeps durations such as 10s for the overload of the base class, which the
    // using declaration above keeps visible beside this one. This overload does not advance the
    // clock itself, so it suits reports that need no timeout.
    template <std::invocable F>
    std::vector<std::string> HeardAfter(F f) {
        f();
        sim::Settle();
        return application.Heard();
    }

    qvoconflogic::IDeviceMgr& devices = *service.GetDeviceMgr();
};

TEST_F(EngineNotices, AreReportedToTheApplication) {
    // Each row names the start of a report and what causes it. A row with listen is tried twice:
    // first without it, when the report must be missing, then after it.
    const struct {
        const char* report;
        std::function<void()> action;
        std::function<void()> listen = {};  // before this request, nothing is noticed
    } kCases[] = {
        {"OnAudioBGMDetectResult", [] { sim::PlayMusic(); }, [] { qvo_conf_data_start_bgm_detect(); }},
        {"OnDevicesHowlStatusNotify 1", [] { sim::Howl(); }, [] { qvo_media_set_howling_detect(1); }},
        {"OnAudioEchoDetectedNotify", [this] { sim::Echo(anna); },
         [] { SdkPrivateCallConfManager::setEchoDetectConfig(1, 1000); }},
        {"OnPnrDetectSpeechDistortionNotify", [] { sim::DistortVoice(); },
         [this] { devices.EnablePnrDetect(1); }},
        {"OnAudioRecvShareSound", [this] { sim::ShareSound(anna); }},
        {"OnAudioInterruptNotify", [] { sim::InterruptSound(2); }},
        {"OnAudioDeviceSysApiErrorNotify", [] { sim::FailDevice(sim::DeviceKind::Microphone, 5); }},
        {"OnCameraStartResult 4", [] { sim::FailDevice(sim::DeviceKind::Camera, 7); }},
        {"OnAppVolumeChanged", [] { sim::SetApplicationVolume(30); }},
        {"OnPoorNetworkQualityInfoNotify", [this] { sim::TellNetworkOf(anna, {.lossPercent = 30}); }},
    };
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    // Rows with listen need a known start: howling detection may not be on already, or the check
    // for silence would fail.
    qvo_media_set_howling_detect(0);
    for (const auto& [report, action, listen] : kCases) {
        if (listen) {
            HeardAfter([] {});
            EXPECT_THAT(HeardAfter(action), Not(Contains(StartsWith(report))));
            HeardAfter(listen);
        }
        EXPECT_THAT(HeardAfter(action), Contains(StartsWith(report)));
    }
    tagVeskDeviceVolumeInfo volume{};
    // The volume 30 was set by a row of the table, so the getter must agree with the report.
    EXPECT_EQ(devices.GetAppVolumeInfo(&volume), 0);
    EXPECT_EQ(volume.volume, 30u);
}

TEST_F(EngineNotices, GarbledMediaLeadToOneRejoin) {
    world.ClearCalls();
    // Three bursts without time between them may cause one rejoin only. The fourth comes after it
    // has finished and must cause another, which makes two calls in total.
    for (int i = 0; i < 3; ++i) sim::GarblePackets(3);
    HeardAfter(10s);
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
    sim::GarblePackets(3);
    HeardAfter(10s);
    EXPECT_EQ(world.Calls("joinRoom").size(), 2u) << "after the rejoin";
}

TEST_F(EngineNotices, GarbledMediaCauseANewRejoinAfterAFailure) {
    world.ClearCalls();
    // The rejoin needs a fresh signature first. As this request fails, joinRoom is not reached,
    // and the later burst shows that the failed attempt does not block a new one.
    world.FailNext("refresh_rtc_signature", 7);
    sim::GarblePackets(3);
    HeardAfter(40s);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
    sim::GarblePackets(3);
    HeardAfter(10s);
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
}

/// A user who joins later is told as well, even if the engine reports the sound before the list of
/// participants comes.
TEST_F(EngineNotices, SharedSoundIsReportedAfterALateJoin) {
    // Runs f and gives the number of reports, whether the last one names anna, and whether sound
    // is shared. f has to run before Last(), or the former report would be read.
    const auto sounds = [this](const auto& f) {
        std::vector<std::string> reports = HeardAfter(f);
        const auto sound = application.Last<QVOSDK::tagAudioShareAudioInfo>();
        const auto count = std::ranges::count_if(
            reports, [](const std::string& text) { return text.starts_with("OnAudioRecvShareSound"); });
        return std::tuple(count, sound.userId == UserIdOf(anna), sound.bShareAudio);
    };
    EXPECT_EQ(sounds([this] { sim::ShareSound(anna); }), std::tuple(1, true, 1u));
    // Leaving ends the sharing for the application, though anna goes on. Her id is left out of
    // this comparison, since the user is no longer in the conference.
    const auto atTheEnd = sounds([] { qvo_conf_leave_conf(); });
    EXPECT_EQ(std::tuple(std::get<0>(atTheEnd), std::get<2>(atTheEnd)), std::tuple(1, 0u));
    // anna has not shared anew, so the report comes from the sharing that was going on before the
    // join.
    EXPECT_EQ(sounds([this] { Join("123"); }), std::tuple(1, true, 1u));
    EXPECT_EQ(sounds([this] { anna.Leave(); }), std::tuple(1, true, 0u));
}

TEST_F(EngineNotices, SuperResolutionEndsWithTheConference) {
    const auto isOn = [this](const auto& f) {
        std::vector<std::string> reports = HeardAfter(f);
        std::erase_if(reports,
                      [](const std::string& text) { return !text.starts_with("OnSuperResolutionState"); });
        return reports;
    };
    const auto leave = [] { qvo_conf_leave_conf(); };
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    EXPECT_THAT(isOn([] { qvo_enable_super_resolution(1, 0); }),
                testing::ElementsAre("OnSuperResolutionStateChangedNotify 1"));
    EXPECT_THAT(isOn(leave), testing::ElementsAre("OnSuperResolutionStateChangedNotify 0"));
    Join("123");
    // Super resolution was not switched on again after the join, so leaving has nothing to end. A
    // report of 1 from the rejoin would be in this list too and fail the test.
    EXPECT_THAT(isOn(leave), testing::IsEmpty());
}

TEST_F(EngineNotices, SuperResolutionCanBeSwitchedOffWithoutPermission) {
    constexpr int kVideos = 0;
    constexpr int kShares = 2;
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    for (const int media : {kVideos, kShares}) EXPECT_EQ(qvo_enable_super_resolution(1, media), 0);
    SdkPrivateCallConfManager::SetEnableSuperResolution(false);
    for (const int media : {kVideos, kShares}) {
        // Permission is needed to switch on but not to switch off, or a feature begun with
        // permission could not be ended after its loss.
        EXPECT_EQ(qvo_enable_super_resolution(0, media), 0);
        EXPECT_NE(qvo_enable_super_resolution(1, media), 0);
    }
    // Switching on was the last request in the loop. That the engine's last call still says 0
    // shows that the refused request never reached it.
    EXPECT_EQ(world.LastCall("enableSuperResolution")->args[0], "0");
}

/// The engine may refuse, lose or repeat an answer. After a lost answer, later answers are still reported.
TEST_F(EngineNotices, EachAnswerOfTheEngineIsReported) {
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    const auto reduceNoise = [this](uint32_t type) {
        const QVOSDK::tagNoiseReductioCapabilityInfo info{.type = type, .content = "voice"};
        EXPECT_EQ(devices.SetNoiseReductionCapablility(&info), 0);
    };
    const struct {
        const char* report;
        const char* operation;
        std::function<void()> ask;
    } kCases[] = {
        {"OnCloudVirtualBackgroundErrorNotify", "mediaCapControl",
         [] { EXPECT_EQ(qvo_conf_enable_cloud_virtual_background(1), 0); }},
        {"OnCloudAINoiseReductionNotify", "mediaCapControl", [&] { reduceNoise(2); }},
        {"OnCloudPNRNoiseReductionNotify", "mediaCapControl", [&] { reduceNoise(3); }},
        {"OnSuperResolutionStateChangedNotify 1", "enableSuperResolution",
         [] { EXPECT_EQ(qvo_enable_super_resolution(1, 0), 0); }},
    };
    for (const auto& [report, operation, ask] : kCases) {
        // The bindings are copied by name because not every compiler lets a lambda capture a
        // structured binding directly.
        const auto times = [&, report = report, ask = ask] {
            const std::vector<std::string> reports = HeardAfter(ask);
            return std::ranges::count_if(reports,
                                         [&](const std::string& text) { return text.starts_with(report); });
        };
        HeardAfter([] {});
        EXPECT_EQ(times(), 1) << report;
        // One request with a lost answer gives no report. The next has its answer repeated and
        // gives two, so the loss must not have left the library waiting.
        world.LoseNext(operation);
        EXPECT_EQ(times(), 0) << report;
        world.RepeatNext(operation);
        EXPECT_EQ(times(), 2) << report;
    }
    world.FailNext("mediaCapControl", 17);
    reduceNoise(3);
    sim::Settle();
    EXPECT_EQ(application.Last<QVOSDK::tagMediaCapControlResult>().errorCode, 17u);
}

/// A media server does not know what was requested in another room.
TEST_F(EngineNotices, NoiseReductionIsRequestedInTheNextMediaRoom) {
    const auto isAskedForAgain = [this](uint32_t type) {
        const QVOSDK::tagNoiseReductioCapabilityInfo info{.type = type, .content = ""};
        EXPECT_EQ(devices.SetNoiseReductionCapablility(&info), 0);
        sim::Settle();
        // Cleared only after settling, so the first request is not mistaken for one made after the
        // rejoin.
        world.ClearCalls();
        conf.RejoinMedia(1);
        HeardAfter(1s);
        EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
        return std::ranges::any_of(world.Calls("mediaCapControl"), [](const sim::Call& call) {
            return call.As<sorvik::nmx::SRTCMediaCapControl>().type ==
                   sorvik::nmx::SRTC_MEDIA_CAP_AI_NOISE_REDUCTION;
        });
    };
    EXPECT_TRUE(isAskedForAgain(2));
    // Type 0 follows type 2 here, so the library must also have forgotten the earlier choice.
    EXPECT_FALSE(isAskedForAgain(0));
}

/// Otherwise the server would still remove every voice but the user's, although the user has switched that
/// off.
TEST_F(EngineNotices, NewNoiseReductionEndsTheFormerOnTheServer) {
    const auto ask = [this](uint32_t type) {
        const QVOSDK::tagNoiseReductioCapabilityInfo info{.type = type, .content = "voice"};
        EXPECT_EQ(devices.SetNoiseReductionCapablility(&info), 0);
    };
    constexpr uint32_t kSwitchedOff = 1;
    for (const uint32_t other : {0, 2}) {
        // Each pass starts from type 3 again, and its request is cleared, so that the switching
        // off must come from the new choice.
        ask(3);
        world.ClearCalls();
        ask(other);
        EXPECT_TRUE(std::ranges::any_of(world.Calls("mediaCapControl"), [](const sim::Call& call) {
            const auto control = call.As<sorvik::nmx::SRTCMediaCapControl>();
            return control.type == sorvik::nmx::SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION &&
                   control.operate == kSwitchedOff;
        })) << other;
    }
}

TEST_F(EngineNotices, VoiceprintIsRecordedAndSaved) {
    const TempFolder folder;
    EXPECT_EQ(devices.SetVoiceprintFilePath(folder.Path().c_str()), 0);
    EXPECT_NE(devices.ControlVoiceprintRecord(QVOSDK::VOICEPRINT_RECORD_STOP), 0) << "no recording has begun";
    EXPECT_EQ(devices.ControlVoiceprintRecord(QVOSDK::VOICEPRINT_RECORD_START), 0);
    EXPECT_THAT(HeardAfter(3s), Not(Contains(StartsWith("OnVoiceprintRecordNotify"))));
    EXPECT_THAT(HeardAfter([&] { devices.ControlVoiceprintRecord(QVOSDK::VOICEPRINT_RECORD_STOP); }),
                Contains(StartsWith("OnVoiceprintRecordNotify")));
    EXPECT_THAT(HeardAfter([&] { EXPECT_EQ(devices.SaveVoiceprintRecordFile(1), 0); }),
                Contains(StartsWith("OnVoiceprintRecordNotify")));
    // Both stopping and saving report, so the result is read after the saving, whose report is
    // then the last.
    const auto saved = application.Last<QVOSDK::tagVoiceprintRecordResult>();
    EXPECT_EQ(saved.result, 0u);
    EXPECT_EQ(saved.length, 3000u);
    // The three seconds between start and stop give length 3000 and 3 * 16000 * 2 = 96000 bytes,
    // with no room for a header.
    EXPECT_EQ(std::filesystem::file_size(saved.path), 3u * 16000 * 2);
}

/// Otherwise the other participants would be told that the user can be seen.
TEST_F(EngineNotices, FailedCameraIsShownAsClosed) {
    constexpr uint32_t kInUse = 5;
    constexpr uint32_t kBroken = 7;
    const auto isSeenAfter = [this](const auto& f) {
        HeardAfter(f);
        // Reads the record of the simulated server, which is what other participants go by.
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    const auto open = [] { qvo_media_set_video_switch(1); };
    world.FailNext("muteLocalVideo", kInUse);
    EXPECT_FALSE(isSeenAfter(open));
    EXPECT_EQ(application.Last<QVOSDK::tagCameraStartErrorInfo>().errorType, QVOSDK::CAMERA_START_OCCUPIED);
    // Only the next call was set to fail, so the second try succeeds. The camera has to be open
    // here for the failure below to show that it is closed again.
    EXPECT_TRUE(isSeenAfter(open));
    EXPECT_FALSE(isSeenAfter([] { sim::FailDevice(sim::DeviceKind::Camera, kBroken); }));
    EXPECT_STREQ(application.Last<QVOSDK::tagCameraStartErrorInfo>().message, "/dev/Camera 1");
}

TEST_F(EngineNotices, VirtualBackgroundWaitsForItsModel) {
    qvo_media_set_video_switch(1);
    EXPECT_THAT(HeardAfter([] { qvo_conf_set_virtual_background(1, "/beach.png"); }),
                Not(Contains(StartsWith("OnVirtualBackgroundErrorNotify 5"))));
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    const auto load = [&] { return HeardAfter([&] { qvo_set_virtual_background_model_path(&models); }); };
    // Removes the calls made when the picture was chosen, so the setVirtualBackground found below
    // was made after the model came.
    world.ClearCalls();
    EXPECT_THAT(load(),
                testing::IsSupersetOf({"OnAlgoAbilityChanged 128", "OnVirtualBackgroundErrorNotify 5"}));
    EXPECT_EQ(world.LastCall("setVirtualBackground")->args, (std::vector<std::string>{"1", "/beach.png"}));
    EXPECT_EQ(world.Calls("loadBackgroundProcessModel").size(), 1u);
    load();
    EXPECT_EQ(world.Calls("loadBackgroundProcessModel").size(), 1u) << "the model is loaded already";
}

/// The picture may be on a drive that is not connected now.
TEST_F(EngineNotices, MissingBackgroundPictureIsReported) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    const auto choose = [this](int refusals) {
        for (int i = 0; i < refusals; ++i) world.RefuseNext("setVirtualBackground 1", 7);
        std::vector<std::string> reports =
            HeardAfter([] { qvo_conf_set_virtual_background(1, "/office/beach.png"); });
        std::erase_if(reports,
                      [](const auto& text) { return !text.starts_with("OnVirtualBackgroundError"); });
        return reports;
    };
    // With the model, the library switches the background off and on before it believes a refusal.
    EXPECT_THAT(choose(3), testing::ElementsAre("OnVirtualBackgroundErrorNotify 8"))
        << "the model was not loaded yet";
    // One refusal fewer than before is enough now: for the first attempt and for the one after
    // switching off and on.
    EXPECT_THAT(choose(2), testing::ElementsAre("OnVirtualBackgroundErrorNotify 8"))
        << "the model is loaded by now";
    EXPECT_THAT(choose(0), testing::ElementsAre("OnVirtualBackgroundErrorNotify 5")) << "it is hidden again";
    // The background was already in place, so an unchanged result is not reported again.
    EXPECT_THAT(choose(0), IsEmpty());
}

/// After one failure, the library tries again.
TEST_F(EngineNotices, BackgroundModelIsLoadedTwiceBeforeAFailure) {
    constexpr uint32_t kFailed = 7;
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_conf_set_virtual_background(1, "/beach.png");
    const auto results = [this, &models](int failures) {
        for (int i = 0; i < failures; ++i) world.FailNext("loadBackgroundProcessModel", kFailed);
        std::vector<std::string> reports =
            HeardAfter([&] { qvo_set_virtual_background_model_path(&models); });
        std::erase_if(reports,
                      [](const auto& text) { return !text.starts_with("OnVirtualBackgroundError"); });
        return reports;
    };
    // The second failure uses up the retry and is reported. The application may give the paths
    // again, which starts a new loading; its one failure is hidden by the retry.
    EXPECT_THAT(results(2), testing::ElementsAre("OnVirtualBackgroundErrorNotify 7"));
    EXPECT_THAT(results(1), testing::ElementsAre("OnVirtualBackgroundErrorNotify 5"));
}

/// An application in C has no object for devices, so it has to ask.
TEST_F(EngineNotices, ComputersAbilitiesCanBeAskedForLater) {
    constexpr uint32_t kFailed = 7;
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    // Without a listener the reports go nowhere, so the result has to be kept by the library until
    // asked for.
    application.Ignore<QVOSDK::IQvoConfDeviceNotifyCallback>();
    // Two failures, because after one the library loads the model again.
    for (int i = 0; i < 2; ++i) world.FailNext("loadBackgroundProcessModel", kFailed);
    qvo_conf_set_virtual_background(1, "/beach.png");
    qvo_set_virtual_background_model_path(&models);
    sim::Settle();
    tagQvoBgTypeErr result{};
    EXPECT_EQ(qvo_conf_get_backgroud_process_result(&result), QVO_BG_FAILED_ON_ABLE_COMPUTER);
    application.Listen<QVOSDK::IQvoConfDeviceNotifyCallback>();
    // The ability was found while nobody listened, so the library must tell a new listener what it
    // knows.
    EXPECT_THAT(application.Heard(), Contains("OnAlgoAbilityChanged 128"));
}

TEST_F(EngineNotices, BackgroundModelFailsWithoutAnAnswer) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    const auto load = [&models] { qvo_set_virtual_background_model_path(&models); };
    qvo_conf_set_virtual_background(1, "/beach.png");
    for (int i = 0; i < 2; ++i) world.LoseNext("loadBackgroundProcessModel");
    EXPECT_THAT(HeardAfter(load), Not(Contains(StartsWith("OnVirtualBackgroundError"))));
    HeardAfter(60s);
    // The library waits for two answers in turn, so the failure is looked for in the second
    // minute; the reports of the first are dropped unseen.
    EXPECT_THAT(HeardAfter(60s), Contains("OnVirtualBackgroundErrorNotify 7"));

    for (int i = 0; i < 2; ++i) world.RefuseNext("loadBackgroundProcessModel", 5);
    // A refusal is known at once, without a wait. The report carries 7 and not the engine's 5,
    // since a report of 5 stands for a background that works.
    EXPECT_THAT(HeardAfter(load), Contains("OnVirtualBackgroundErrorNotify 7"));
    EXPECT_THAT(HeardAfter(load), Contains("OnVirtualBackgroundErrorNotify 5"));
}

}  // namespace
