// Devices through whole meetings, on both media engines.

#include <atomic>

#include "confctrl/CallConfController.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "devicemgr/own_picture.h"
#include "login/client_login.h"
#include "msgcenter/ClosingClick.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/booking.h"
#include "qvo/private.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/devices.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "support/own_voice.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// HiddenUser and KeptSettings derive from this fixture but are separate suites, so they need
// instantiations of their own.
ON_EACH_ENGINE(DevicesOnEachEngine);

TEST_P(DevicesOnEachEngine, OpenAlsoIfTheirListsWereNeverRequested) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1});
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    EXPECT_FALSE(IsMuted(conf));
    // Indexes start at 0, so 1 means the second device, and the camera set last is Camera 2.
    for (const auto type : {QVO_DEVICE_MIC, QVO_DEVICE_SPEAKER, QVO_DEVICE_CAMERA}) {
        EXPECT_EQ(qvo_media_set_device_index(type, 1), 0) << type;
    }
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
}

TEST_P(DevicesOnEachEngine, AreReportedAsTheJoinOpensThem) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    // Open comes first, so that the second round also shows that nothing is carried over from the
    // conference before.
    for (const uint32_t isOpen : {1u, 0u}) {
        const tagQvoConfAdvanceSet devices{.isOpenCam = isOpen, .isOpenMic = isOpen, .isOpenSpk = isOpen};
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
        const std::vector<std::string> heard = AllHeard();
        for (const char* report : {"OnCameraStateNotify ", "OnMicStateNotify ", "OnSpeakerStateNotify "}) {
            EXPECT_THAT(heard, Contains(report + std::to_string(isOpen)));
        }
        const auto joined = application.Last<QVOSDK::tagJoinConfResultInfo>();
        // The result of the join repeats the states that were notified. An application may rely on
        // either, so they must agree.
        EXPECT_EQ(joined.isCamOn, isOpen);
        EXPECT_EQ(joined.isMicOn, isOpen);
        EXPECT_EQ(joined.isSpkOn, isOpen);
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, AreChosenByTheirIndex) {
    Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1});
    const struct {
        tagQvoDeviceType type;
        const char* operation;
        // In the recorded calls, the microphone and the speaker appear by name, the camera by its
        // id.
        const char* chosen;
    } kRows[] = {{QVO_DEVICE_MIC, "SetRecordingDevice", "Microphone 2"},
                 {QVO_DEVICE_SPEAKER, "SetPlaybackDevice", "Speaker 2"},
                 {QVO_DEVICE_CAMERA, "SetVideoDevice", "id:Camera 2"}};
    const auto devices = std::make_unique<tagQvoDeviceInfoNotify>();
    for (const auto& row : kRows) {
        EXPECT_EQ(qvo_media_get_devices(row.type, devices.get()), 0);
        ASSERT_EQ(devices->deviceCount, 2u);
        // Takes the index out of the list, as an application does, rather than assuming that it
        // equals the position.
        EXPECT_EQ(qvo_media_set_device_index(row.type, static_cast<uint32_t>(devices->devices[1].index)), 0);
        EXPECT_EQ(Last(row.operation), row.chosen);
    }
}

/// None of these answers decides whether a device is shown as open.
TEST_F(DevicesInMeetings, ReachTheParticipantsAlthoughTheEngineRefusesACallOnce) {
    const struct {
        MediaEngine engine;
        std::string operation;
        std::string value;
    } kRows[] = {
        {MediaEngine::Nmx, "enableLocalVideo", "1"},    {MediaEngine::Nmx, "muteLocalVideo", "0"},
        {MediaEngine::Nmx, "setLocalAudioEncode", "1"}, {MediaEngine::Rtc, "muteLocalAudio", "0"},
        {MediaEngine::Rtc, "pushLocalVideo", "1"},      {MediaEngine::Rtc, "adjustRecordingVolume", "10"}};
    for (const auto& [engine, operation, value] : kRows) {
        SCOPED_TRACE(operation);
        const sim::Conference conf = Enter(engine);
        world.ClearCalls();
        // Joined to a text such as "muteLocalVideo 0", so that the refusal waits for the call that
        // opens the device and is not used up by one that closes it.
        world.RefuseNext(operation + ' ' + value, 7);
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        EXPECT_EQ(qvo_media_set_video_switch(1), 0);
        EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
        EXPECT_TRUE(OwnPicture::IsSent());
        // One call is the refused one, the other its repetition. The calls were cleared after the
        // join, so nothing else is counted.
        EXPECT_THAT(world.Calls(operation), testing::SizeIs(2)) << "a real engine may need each of the calls";
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, CameraIsNotAskedForAgainOnceTheUserHasClosedIt) {
    // Static because the timer takes a plain function: the lambda below may not capture anything.
    static std::optional<ClosingClick> click;
    const std::string operation = isNmx ? "muteLocalVideo" : "pushLocalVideo";
    const std::string open = isNmx ? "0" : "1";
    Enter(GetParam());
    world.ClearCalls();
    world.RefuseNext(operation + ' ' + open, 7);
    // The opening call takes 1 s and the click comes after 500 ms, so the user closes the camera
    // while the engine is still busy opening it. When that call then fails, a repetition would
    // film a user who no longer wants it.
    world.SetManners({.slowCalls = {{operation + ' ' + open, 1s}}});
    const VESK_TIMER timer =
        VESK_CreateRelTimerM([](void*) { click.emplace(Closes::Camera); }, VESK_TIMER_SELF_FREE, "");
    VESK_StartRelTimer(timer, 500, nullptr);
    EXPECT_NE(qvo_media_set_video_switch(1), 0);
    // Without the click the count below would prove nothing.
    ASSERT_TRUE(click);
    // Ends the click within the test, since a static object would otherwise live on into the
    // following ones.
    click.reset();
    const std::vector<sim::Call> calls = world.Calls(operation);
    EXPECT_EQ(std::ranges::count(calls, open, [](const sim::Call& call) { return call.args[0]; }), 1);
}

TEST_P(DevicesOnEachEngine, NewDevicesAreReportedOnce) {
    Enter(MediaEngine::Rtc);  // starts the RTC engine as well
    Leave();
    // Both engines have been started by now and could both notice a new device, but the
    // application may hear of it just once.
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    world.ClearCalls();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Headset");
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    // The 3 is the new number of devices: the two that are there from the start and the plugged
    // one. The exact match also rules out reports on other devices.
    EXPECT_THAT(AllHeard(),
                testing::UnorderedElementsAre("OnMicDevicesChanged [3]", "OnCameraDevicesChanged [3]"));
}

TEST_F(DevicesInMeetings, AreReportedOnceAfterAnEngineChange) {
    Enter(MediaEngine::Rtc);
    Leave();
    AllHeard();
    uint32_t most = 0;
    EXPECT_EQ(qvo_media_get_capture(0, &most), 0);
    Enter(MediaEngine::Rtc);
    Leave();
    AllHeard();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Headset");
    EXPECT_THAT(AllHeard(), Contains("OnMicDevicesChanged [3]").Times(1));
}

TEST_P(DevicesOnEachEngine, StayOpenWhenTheLibraryIsInitialisedAgain) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    const TempFolder logs;
    tagQvoConfInitParam param{};
    param.rtc_engine_enabled = 1;
    // copy() writes no terminating zero. One byte is left free for it, and the zero is already
    // there because the record was value-initialised.
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    // A full minute, so that a device closed late by some timer would be noticed as well.
    OutcomesAfter(60s);
    EXPECT_FALSE(IsMuted(conf)) << "the microphone stays open";
    EXPECT_TRUE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState)) << "the camera stays open";
}

TEST_F(DevicesInMeetings, MicrophoneTestCanBeStoppedAfterANewInitialisation) {
    // Chosen before the initialisation and read back at the end of the test, to show that the
    // choice outlives it.
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
    uint32_t session = 0;
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    const TempFolder logs;
    tagQvoConfInitParam param{};
    param.rtc_engine_enabled = 1;
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    // The session was handed out before the library was initialised again. It has to stay valid,
    // and the stop has to reach the engine, or the microphone test could not be ended.
    EXPECT_EQ(qvo_media_stop_audio_preview(session), 0);
    EXPECT_THAT(world.Calls("StopAudioPreview"), testing::SizeIs(1));
    EXPECT_EQ(qvo_conf_get_camera_index_in_used(), 1);
}

TEST_F(DevicesInMeetings, StayOpenWhenTheServersNameAnotherMediaRoom) {
    sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenCam = 1, .isOpenMic = 1});
    // Entering the other media room sets the devices up again. These refusals hit that second
    // setup, as the first one is already done, and it must get over them without leaving a device
    // closed.
    world.RefuseNext("adjustRecordingVolume", 5);
    for (int i = 0; i < 2; ++i) world.RefuseNext("SetVideoDevice", 5);
    conf.RejoinMedia(1);
    Outcomes();
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    EXPECT_EQ(Last("muteLocalVideo"), "0");
}

TEST_F(DevicesInMeetings, NmxSettingsAreKeptForTheNextNmxConference) {
    // The NMX engine has already run when the settings are made, so handing them over at its first
    // start would not be enough.
    Enter(MediaEngine::Nmx);
    Leave();
    Enter(MediaEngine::Rtc);
    world.ClearCalls();
    EXPECT_EQ(qvo_media_set_bypass_system_APOs(0, tagAUDIO_SWITCH_STATUS{1}), 0);
    EXPECT_EQ(qvo_conf_data_start_bgm_detect(), 0);
    Leave();
    Enter(MediaEngine::Nmx);
    EXPECT_THAT(world.Calls("setBypassSystemAPOS"), testing::SizeIs(1));
    EXPECT_THAT(world.Calls("startBGMDetect"), testing::SizeIs(1));
    Leave();

    Enter(MediaEngine::Rtc);
    EXPECT_EQ(qvo_conf_data_stop_bgm_detect(), 0);
    Leave();
    world.ClearCalls();
    Enter(MediaEngine::Nmx);
    // The latest request wins: the stop is told to the engine, and the older start is not replayed
    // before it.
    EXPECT_THAT(world.Calls("stopBGMDetect"), testing::SizeIs(1));
    EXPECT_THAT(world.Calls("startBGMDetect"), IsEmpty());
}

/// No notification follows these requests, so the result has to tell the refusal.
TEST_F(DevicesInMeetings, ReturnAnErrorWhenTheEngineRefuses) {
    qvoconflogic::IDeviceMgr& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    const std::pair<const char*, std::function<int()>> kRequests[] = {
        {"setSystemMicMute", [&] { return devices.OpenSystemMic(0); }},
        {"startCameraCheck", [] { return qvo_media_start_camera_check(); }},
        {"startPreview",
         [] {
             // The row above leaves a camera check running. It has to end first, or there might be
             // no new preview for the engine to refuse.
             qvo_media_stop_camera_check();
             return qvo_media_start_camera_check();
         }},
        {"startPreview",
         [] {
             // Ends the check again, so that the preview is started by setting the window this
             // time.
             qvo_media_stop_camera_check();
             const tagQvoVideoWndBasicInfo preview{3, kWindow, 0, 0};
             return qvo_conf_set_video_window(1, &preview);
         }},
        {"mediaCapControl", [] { return qvo_conf_enable_cloud_virtual_background(1); }},
        {"setExternalAudioCapture", [] { return qvo_media_set_external_audio_capture(1, 48000, 1); }},
        {"setMicPermission",
         [] { return Control().SetDevicePermission(QVOSDK::DEVICE_PERMISSION_MICROPHONE); }},
        {"setVideoBeauty", [] { return qvo_conf_set_face_beauty(1); }},
        {"setVideoBrighten", [] { return qvo_conf_set_brighten(1); }},
        {"setParameters", [] { return qvo_conf_set_up_audio_tnr(tagQvoUpAudioTnrLevel(1)); }},
        {"setParameters", [] { return qvo_media_set_mic_auto_volume(1); }},
        {"enableHowlingDetect", [] { return qvo_media_set_howling_detect(0); }},
        {"setOriginalSound", [] { return qvo_conf_set_original_sound_param(1, 1); }},
    };
    Enter(MediaEngine::Nmx);
    for (const auto& [operation, request] : kRequests) {
        SCOPED_TRACE(operation);
        world.RefuseNext(operation, 7);
        EXPECT_NE(request(), 0);
        // The refusal was planned for one call, so the repetition must pass. It would not reach
        // the engine if the library had noted the refused value as set.
        EXPECT_EQ(request(), 0);
    }
}

/// Participants would hear the microphone, or see the user's room.
TEST_F(DevicesInMeetings, RefuseWhatTheRtcEngineLacks) {
    Enter(MediaEngine::Rtc);
    EXPECT_NE(qvo_conf_enable_cloud_virtual_background(1), 0);
    EXPECT_NE(qvo_media_set_external_audio_capture(1, 48000, 1), 0);
    // Switching off is accepted, because the engine is then asked for nothing it lacks.
    EXPECT_EQ(qvo_media_set_external_audio_capture(0, 48000, 1), 0);
    EXPECT_NE(qvoconflogic::ConfServiceMgr::GetConfService()->EnableExternalAudioCapture(1), 0);
    Leave();
    Enter(MediaEngine::Nmx);
    // The settings for NMX are kept while the RTC engine is in use, as tested above. A refused one
    // must not be among them.
    EXPECT_NE(Last("setExternalAudioCapture"), "1") << "the refused request has no effect later";
}

TEST_P(DevicesOnEachEngine, CloseWhenTheLibraryEnds) {
    // Static, because the callbacks stay registered beyond this block and capture nothing. Atomic,
    // because pictures and sounds may be counted on another thread than the one that reads them.
    static std::atomic<uint32_t> pictures, sounds;
    OnLogic([] {
        constexpr uint32_t kApplication = 0;
        NmxRawDataCallback& frames = RawDataCallbackManager::GetInstance().GetNmxRawDataCallback();
        frames.SetNMXRawDataCaptureVideoFrameOutputCallback(kApplication, [](auto...) { ++pictures; });
        frames.SetNMXRawDataRecordAudioFrameOutputCallback(kApplication, [](auto...) { ++sounds; });
    });
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    SetPreview(kWindow);
    EXPECT_EQ(qvo_conf_uninit(), 0);
    sim::Settle();
    EXPECT_FALSE(conf.User().IsPresent());
    // Counting starts after the library has ended. What was captured before that is of no
    // interest.
    pictures = sounds = 0;
    // Moves on in single seconds and settles after each, so that work started by one second can
    // show its effect in the next.
    for (int second = 0; second < 5; ++second) {
        sim::Clock::Advance(1s);
        sim::Settle();
    }
    EXPECT_EQ(pictures, 0u);
    EXPECT_EQ(sounds, 0u);
    EXPECT_EQ(Last("muteLocalVideo"), "1");
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    // The preview was set during the conference and uses the camera too, so leaving the conference
    // alone would not be enough to free it.
    EXPECT_FALSE(NMXAdaptor::RtcGetVideoPreviewState());
}

TEST_F(DevicesInMeetings, CameraFrameRateSurvivesAnEngineChange) {
    static std::atomic<uint32_t> pictures;
    OnLogic([] {
        constexpr uint32_t kApplication = 0;
        RawDataCallbackManager::GetInstance()
            .GetNmxRawDataCallback()
            .SetNMXRawDataCaptureVideoFrameOutputCallback(kApplication, [](auto...) { ++pictures; });
    });
    const auto countInASecond = [&] {
        Enter(MediaEngine::Nmx, {.isOpenCam = 1});
        // Reset after the join, so that the second measured is a full one with the camera already
        // open.
        pictures = 0;
        sim::Clock::Advance(1s);
        sim::Settle();
        Leave();
        return pictures.load();
    };
    const uint32_t before = countInASecond();
    // Two counts of zero would be equal as well, so the first one has to show that pictures arrive
    // at all.
    EXPECT_GT(before, 0u);
    Enter(MediaEngine::Rtc);
    Leave();
    EXPECT_EQ(countInASecond(), before);
}

/// Otherwise the camera would stay on until the process ends.
TEST_F(DevicesInMeetings, RefusedEndOfACameraCheckIsRepeated) {
    EXPECT_EQ(qvo_media_start_camera_check(), 0);
    EXPECT_TRUE(NMXAdaptor::RtcGetVideoPreviewState());
    // The refusal falls into the end of the library, after which the application has no further
    // chance to stop the camera. The library has to try again by itself.
    world.RefuseNext("stopPreview", 7);
    EXPECT_EQ(qvo_conf_uninit(), 0);
    EXPECT_FALSE(NMXAdaptor::RtcGetVideoPreviewState());
}

TEST_F(DevicesInMeetings, KeepTheirSettingsWhenTheEngineChanges) {
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1);
    SetPreview(kWindow);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
    EXPECT_EQ(world.LastCall("startPreview")->args[1], "id:Camera 2");
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
    // Switched on here and off again in the RTC conference below. The last NMX conference must
    // then be told 0, not the 1 that this engine heard last.
    EXPECT_EQ(qvo_media_set_external_capture(1), 0);
    Leave();

    Enter(MediaEngine::Rtc, {.isOpenCam = 1});
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u) << "only one engine may use the camera";
    // One camera is added and another removed, which changes what index 1 stands for. The choice
    // therefore has to be kept by the camera's id.
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 0");
    sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
    sim::Settle();
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2") << "the chosen camera has another index now";
    qvo_media_set_external_capture(0);
    Devices().EnablePnr(0);
    // Whatever is recorded from here on comes from leaving and from the next NMX conference. So
    // the last checks show that values changed under the RTC engine are handed over.
    world.ClearCalls();
    Leave();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "the preview's window is still set";

    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
    EXPECT_EQ(Last("setExternalVideoCapture"), "0");
    EXPECT_THAT(world.Calls("setParameters"),
                Contains(testing::Field(&sim::Call::args,
                                        ElementsAre(R"({"experimental.audio.publish.vqe.pnr":0})"))));
    EXPECT_EQ(Last("enableLocalVideo"), "1");
}

TEST_F(DevicesInMeetings, StayWithTheSameEngineDuringARejoin) {
    Enter(MediaEngine::Rtc, {.isOpenCam = 1});
    world.ClearCalls();
    // Holds the new join open for 500 ms. In this gap the user is in no media room, which is when
    // the choice of a microphone could wake the wrong engine.
    world.DelayNext("join_conf", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 1), 0);
    OutcomesAfter(500ms);
    EXPECT_EQ(Last("JoinRoom"), "room-" + std::string(world.Conferences().back().Id()) + "_floor");
    // In the table of kept settings this operation exists for NMX alone, so its absence shows that
    // the engine was not started.
    EXPECT_THAT(world.Calls("setVideoBrighten"), IsEmpty()) << "the NMX engine must not take over";
}

// ---- While a call rings ----

TEST_P(DevicesOnEachEngine, StayClosedUntilARingingCallIsAccepted) {
    // A conference with open devices comes first, so that there is an earlier state which a
    // ringing call could wrongly take up.
    Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    Leave();
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    // Clears the calls once the call rings, so that the checks below see what happened while it
    // was ringing.
    const auto ring = [&] {
        conf.CallUser("Olivia");
        AllHeard();
        world.ClearCalls();
        return ConfHandle();
    };
    // Compares with the values that open a device, not with those that close it: no call at all is
    // just as good while nothing has been opened. The camera may not even be selected.
    const auto areClosed = [this] {
        sim::Settle();
        return Last(isNmx ? "muteLocalVideo" : "pushLocalVideo") != (isNmx ? "0" : "1") &&
               Last("SetVideoDevice") == "never" && Last("adjustRecordingVolume") != "10";
    };
    const uint32_t call = ring();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_TRUE(areClosed()) << "a camera was plugged in";
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
    EXPECT_TRUE(areClosed()) << "another camera was chosen";
    // Both requests succeed although nothing opens. They are remembered, and the call accepted at
    // the end of the test has camera and microphone open.
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(areClosed()) << "the devices may open only with the call";
    // Rejecting the call must not release the remembered requests either.
    EXPECT_EQ(qvo_conf_reject_conf(call), 0);
    EXPECT_TRUE(areClosed());

    EXPECT_EQ(qvo_conf_accept_conf(ring(), 1), 0);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

/// A call that is not accepted, and a join that fails or is given up, do not count as the next conference.
TEST_P(DevicesOnEachEngine, SettingsForTheNextConferenceSurviveAFailedJoin) {
    const auto call = [&] {
        sim::Conference calling = world.AddConference({.engine = GetParam()});
        calling.CallUser("Olivia");
        sim::Settle();
        return calling;
    };
    const auto accept = [] {
        EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
        sim::Settle();
    };
    // Leaves without waiting for a result. Depending on the conference passed in, that happens
    // during the join or in the waiting room.
    const auto giveUp = [&](const sim::ConferenceInfo& info) {
        Join(world.AddConference(info).Id());
        sim::Settle();
        qvo_conf_leave_conf();
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"rejected",
         [&] {
             call();
             qvo_conf_reject_conf(ConfHandle());
         }},
        {"ended by the caller", [&] { call().End(); }},
        {"accepted, and left during the join",
         [&] {
             const sim::Conference calling = call();
             world.DelayNext("join_conf", 2s);
             accept();
             qvo_conf_leave_conf();
         }},
        {"accepted, and refused",
         [&] {
             const sim::Conference calling = call();
             world.FailNext("join_conf", sim::kNoPermission);
             accept();
         }},
        {"left during the join",
         [&] {
             world.DelayNext("join_conf", 2s);
             giveUp({.engine = GetParam()});
         }},
        {"left in the waiting room", [&] { giveUp({.engine = GetParam(), .hasWaitingRoom = true}); }},
        {"refused by the media servers",
         [&] {
             // NMX tries again after a first failure, so it takes two of them to make the join
             // fail. On the RTC engine one is enough.
             for (int time = 0; time < (isNmx ? 2 : 1); ++time) {
                 world.FailNext(isNmx ? "joinRoom" : "JoinRoom", 7);
             }
             Join(world.AddConference({.engine = GetParam()}).Id());
             EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
         }},
    };
    for (const auto& [name, act] : cases) {
        SCOPED_TRACE(name);
        // Two settings that are meant for the next conference. Both are made before the attempt
        // and must still be there in the conference that succeeds.
        Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
        qvo_conf_set_show_annotator_name(1);
        act();
        // Longer than the 2 s by which some joins are delayed, so that a late answer arrives
        // before the next join and not during it.
        OutcomesAfter(5s);

        const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
        // Muted although the join asks for an open microphone: the disconnected sound has
        // priority.
        EXPECT_TRUE(IsMuted(conf));
        uint32_t areNamesShown = 0;
        qvo_conf_data_is_show_annotator_name(&areNamesShown);
        EXPECT_EQ(areNamesShown, 1u);
        Leave();
        // A conference that really took place uses the setting up. Asking for the same devices now
        // opens the microphone.
        EXPECT_FALSE(IsMuted(Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1})))
            << "in the conference after the next";
        Leave();
    }

    // An accepted call counts as the next conference, in contrast to the cases above. The sound is
    // disconnected in it and comes back when it ends.
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    const sim::Conference accepted = call();
    accept();
    EXPECT_TRUE(IsMuted(accepted));
    EXPECT_TRUE(accepted.User().IsPresent());
    Leave();
    EXPECT_EQ(Devices().GetAudioState(), QVOSDK::AUDIO_STATE_CONNECTED)
        << "the sound was disconnected for the call only";
}

/// Otherwise the other participants would hear a user who has just disconnected the sound.
TEST_P(DevicesOnEachEngine, SoundStaysDisconnectedWhenAFailedJoinIsRepeated) {
    const tagQvoConfAdvanceSet open{.isOpenMic = 1, .isOpenSpk = 1};
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    // The answer is lost and not refused, so the join stays pending. That leaves time to
    // disconnect the sound in the middle of it, and the failure follows within the 30 s below.
    world.LoseNext("join_conf");
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &open);
    sim::Settle();
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED), 0u);
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    // Asks for an open microphone once more. The repetition must not be taken for a wish to
    // connect the sound.
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &open);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(IsMuted(conf));
    Leave();
    // The disconnection was meant for one conference, so it ends with the one that was joined.
    EXPECT_FALSE(IsMuted(Enter(GetParam(), open)));
}

/// After the failure, the user joins with a closed microphone and connects the sound in the conference.
TEST_P(DevicesOnEachEngine, FailedJoinOpensNoMicrophoneInTheNext) {
    const tagQvoConfAdvanceSet open{.isOpenMic = 1, .isOpenSpk = 1};
    const tagQvoConfAdvanceSet closed{.isOpenSpk = 1};
    // The failure comes at two different depths. First the join itself is refused, and the sound
    // is disconnected while it is pending. Then the join is accepted but the media room is not,
    // with the sound disconnected beforehand.
    for (const bool isLetIn : {false, true}) {
        SCOPED_TRACE(isLetIn ? "refused by the media servers" : "refused");
        const sim::Conference conf = world.AddConference({.engine = GetParam()});
        if (isLetIn) {
            Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
            for (int time = 0; time < (isNmx ? 2 : 1); ++time) {
                world.FailNext(isNmx ? "joinRoom" : "JoinRoom", 7);
            }
        } else {
            world.LoseNext("join_conf");
        }
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &open);
        sim::Settle();
        if (!isLetIn) {
            Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
            // The real answer was lost, so the refusal is raised by hand. This puts it reliably
            // after the disconnection.
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, 0, sim::kNoPermission);
        }
        EXPECT_THAT(OutcomesAfter(10s), ElementsAre(testing::StartsWith("OnJoinConfFailed")));

        // Asks for a closed microphone. The open one wanted by the failed join must not be
        // remembered, or connecting the sound below would let the others hear the user.
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &closed);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
        EXPECT_TRUE(IsMuted(conf));
        Leave();
    }
}

/// The time in the waiting room counts as part of that conference, because the application is told of its
/// beginning and its end.
TEST_P(DevicesOnEachEngine, SoundDisconnectedWhileWaitingReturnsInTheNextConference) {
    const tagQvoConfAdvanceSet open{.isOpenMic = 1, .isOpenSpk = 1};
    // Disconnects the sound while the user is waiting, and returns the conference so that the
    // caller can decide how the waiting ends.
    const auto wait = [&] {
        const sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &open);
        sim::Settle();
        EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED), 0u);
        return conf;
    };
    // The user leaves from the waiting room. That conference is over, so the disconnection is over
    // as well.
    wait();
    Leave();
    EXPECT_FALSE(IsMuted(Enter(GetParam(), open)));
    Leave();

    sim::Conference conf = wait();
    // Now the user is let in. It is still the same conference, so the sound has to stay
    // disconnected until the user leaves.
    conf.Join({.name = "Harry", .role = sim::Role::Host}).LetIn(conf.User());
    EXPECT_TRUE(IsMuted(conf)) << "let in from the waiting room";
    Leave();
    EXPECT_FALSE(IsMuted(Enter(GetParam(), open)));
}

/// The breakout conference refuses the user, and then the main conference does as well.
TEST_P(DevicesOnEachEngine, SoundReturnsAfterAFailedBreakoutConfJoin) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    OpenBreakoutConfs(conf, conf.Join({.name = "Anna", .role = sim::Role::Host}));
    sim::Settle();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // One refusal for the breakout conference and one for the way back to the main one. After
    // both, the user is in no conference at all.
    for (int attempt = 0; attempt < 2; ++attempt) world.FailNext("join_conf", sim::kNoPermission);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(Control().JoinBreakoutConfById(&breakoutConf), 0);
    OutcomesAfter(30s);
    EXPECT_FALSE(conf.User().IsPresent());

    // Accepting a call passes no wishes for the devices, so the state of the speaker shows whether
    // the sound is connected again.
    world.AddConference({.engine = GetParam()}).CallUser("Olivia");
    sim::Settle();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
    sim::Settle();
    EXPECT_TRUE(OnLogic([] { return DeviceManager::GetInstance().m_spkDetail.IsOpen(); }))
        << "the speaker is open in a call";
    Leave();
    EXPECT_FALSE(IsMuted(Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1})));
}

/// A breakout conference does not know what the main conference was told.
TEST_P(DevicesOnEachEngine, PhoneCallReportIsRepeatedInTheBreakoutConf) {
    sim::Conference conf = Enter(GetParam());
    OpenBreakoutConfs(conf, conf.Join({.name = "Anna", .role = sim::Role::Host}));
    sim::Settle();
    world.RefuseNext("report_telcall_state", 7);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // Long enough for the report to be repeated in the main conference. The breakout conference
    // then starts with a report that has already arrived elsewhere.
    OutcomesAfter(15s);
    world.RefuseNext("report_telcall_state", 7);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(Control().JoinBreakoutConfById(&breakoutConf), 0);
    // Lets the first report in the breakout conference go out and be refused before the calls are
    // cleared. The one call counted below is then its repetition.
    sim::Settle();
    world.ClearCalls();
    OutcomesAfter(15s);
    EXPECT_EQ(world.Calls("report_telcall_state").size(), 1u);
}

TEST_P(DevicesOnEachEngine, SoundIsReportedAsConnectedAfterLeavingOrLogout) {
    Enter(GetParam());
    // The plus signs turn the lambdas into function pointers. Two lambdas have different types,
    // and the list needs a single one.
    for (const auto& end :
         {+[] { qvo_conf_leave_conf(); }, +[] { SdkPrivateCallConfManager::NotifyLogOut(false); }}) {
        Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
        // Here 1 stands for a disconnected sound and 0 for a connected one.
        EXPECT_THAT(AllHeard(), Contains("OnAudioStateChanged 1"));
        end();
        EXPECT_THAT(AllHeard(), Contains("OnAudioStateChanged 0"));
    }
}

/// Otherwise the next user who logs in would not be heard, without having disconnected the sound.
TEST_P(DevicesOnEachEngine, SoundIsConnectedAgainAfterALogout) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"outside conferences", [] {}},
        {"asked to leave by the logout", [] { SdkPrivateCallConfManager::notifyLogoutLeaveConf(); }},
        {"in the waiting room",
         [&] { Join(world.AddConference({.engine = GetParam(), .hasWaitingRoom = true}).Id()); }},
        {"while a call rings", [&] { world.AddConference({.engine = GetParam()}).CallUser("Olivia"); }},
    };
    for (const auto& [name, act] : cases) {
        SCOPED_TRACE(name);
        // Done before the case begins, so the setting is still waiting for a conference when the
        // logout comes.
        Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
        act();
        sim::Settle();
        SdkPrivateCallConfManager::NotifyLogOut(false);
        OutcomesAfter(5s);
        EXPECT_EQ(Devices().GetAudioState(), QVOSDK::AUDIO_STATE_CONNECTED);
    }
}

TEST_F(DevicesInMeetings, PowerSavingModeDoesNotAcceptARingingCall) {
    sim::Conference conf = world.AddConference({.engine = MediaEngine::Rtc});
    conf.CallUser("Olivia");
    AllHeard();
    RunOnLogic("test", [] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    AllHeard();
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST_P(DevicesOnEachEngine, StayClosedInTheAudienceAfterAnEngineChange) {
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1};
    // Uses the other engine first with open devices, so that the change to the tested one has a
    // state it could wrongly carry over.
    Enter(isNmx ? MediaEngine::Rtc : MediaEngine::Nmx, open);
    Leave();
    AllHeard();
    world.ClearCalls();
    const sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    // The user asks for open devices but enters as a member of the audience, and the role has to
    // prevail.
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &open);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_EQ(Last("SetVideoDevice"), "never");
}

/// A live stream has no media room that would close the devices.
TEST_F(DevicesInMeetings, StayClosedWhenALiveViewerBecomesAPanelist) {
    sim::Conference webinar = world.AddConference({.isWebinar = true, .isLiveForAudience = true});
    sim::Participant hanna = webinar.Join({.name = "Hanna", .role = sim::Role::Host});
    AllHeard();
    world.ClearCalls();
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &open);
    EXPECT_THAT(AllHeard(), Contains("OnSpeakerStateNotify 1"));
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    // Not even selecting the camera is allowed, since viewers of the live stream have no use for
    // it.
    EXPECT_EQ(Last("SetVideoDevice"), "never");

    // Makes the live viewer a panelist, who enters a media room for the first time. The open
    // devices asked for at the join must not take effect now, so the microphone is told explicitly
    // to be silent.
    hanna.SwitchRole(webinar.User(), sim::Role::Attendee);
    Outcomes();
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    EXPECT_TRUE(IsMuted(webinar));
}

// ---- Encryption ----

TEST_F(DevicesInMeetings, JoinFailsIfRequiredEncryptionIsImpossible) {
    // Overrides nothing, so there is no working encryption behind it, and the join has to end with
    // the failed self test.
    struct : QVOSDK::IQvoPrivateE2EENotifyCallback {
    } encryptor;
    Devices().SetPrivateE2EENotifyCallback(&encryptor);
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        ASSERT_EQ(Devices().EnableE2EE(1), 0u);
        sim::Conference conf = world.AddConference({.engine = engine});
        Join(conf.Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(SDKERR_E2EE_SELF_TEST)));
        EXPECT_FALSE(conf.User().IsPresent());

        // The refusal must leave nothing behind: without the requirement, the same conference can
        // be joined at once.
        ASSERT_EQ(Devices().EnableE2EE(0), 0u);
        Join(conf.Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_NE(Devices().EnableE2EE(1), 0u) << "this conference is not encrypted";
        Leave();
    }
    // The callback lives on the stack of this test, so the library has to let go of it before the
    // test returns.
    Devices().SetPrivateE2EENotifyCallback(nullptr);

    world.ClearCalls();
    // The order inside the library matters. If the packets cannot be encrypted by the observer,
    // the transport's own encryption must not be touched, or they would travel without either.
    world.RefuseNext("registerPacketFrameObserver", 5);
    EXPECT_NE(OnLogic([] { return NMXAdaptor::EnableE2EE(1, false); }), 0u);
    EXPECT_THAT(world.Calls("enableSrtp"), IsEmpty()) << "the transport's own encryption stays";
}

/// A chip's function, for tests in which the sound itself does not matter.
uint32_t LeaveSound(char* input, int size, char* output, int* outputSize) {
    // Copies the bytes as they are, so the output has to offer room for at least size bytes. The
    // same function can serve for both directions, because what goes in comes out.
    std::copy_n(input, size, output);
    *outputSize = size;
    return 0;
}

/// The chip encrypts the sound alone, so the videos still need an encrypted transport.
TEST_F(DevicesInMeetings, AudioChipKeepsVideoEncryptedInAConference) {
    qvo_set_voip_encrypt_decrypt_function(&LeaveSound, &LeaveSound);
    // Nothing switches the chip off between the rounds. So it is already on when the second
    // conference is joined, and switching it on again must not loosen the transport's encryption.
    for (const char* const when : {"switched on inside", "on before"}) {
        Join(world.AddConference({.isEncrypted = true}).Id());
        Outcomes();
        EXPECT_EQ(qvo_switch_audio_chip_encrypt(1), 0);
        EXPECT_EQ(Last("enableSrtp"), "1") << when;
        Leave();
    }
}

/// With the chip, the encoder keeps running, so the volume has to mute the microphone.
TEST_F(DevicesInMeetings, DisabledLocalSoundIsNotSentWithAChip) {
    qvo_set_voip_encrypt_decrypt_function(&LeaveSound, &LeaveSound);
    ASSERT_EQ(qvo_switch_audio_chip_encrypt(1), 0);
    const sim::Conference conf = world.AddConference({.isEncrypted = true});
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    Outcomes();
    // The volume for an open microphone, which makes the 0 below meaningful.
    ASSERT_EQ(Last("adjustRecordingVolume"), "10");
    EXPECT_EQ(Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 0), SDKERR_SUCCESS);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    // Muting and unmuting by the user would normally bring the volume back to 10. The disabled
    // local sound has to win over that.
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    EXPECT_EQ(Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 1), SDKERR_SUCCESS);
    EXPECT_EQ(Last("adjustRecordingVolume"), "10");

    EXPECT_EQ(Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 0), SDKERR_SUCCESS);
    // The chip is switched off while the sound is disabled. The way of muting may change with it,
    // and enabling the sound must still restore the volume that was lowered under the chip.
    qvo_switch_audio_chip_encrypt(0);
    EXPECT_EQ(Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 1), SDKERR_SUCCESS);
    EXPECT_EQ(Last("adjustRecordingVolume"), "10") << "the chip is switched off";
}

TEST_P(DevicesOnEachEngine, OpenOnlyAfterTheConferenceIsCreated) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    world.SetEngineOfNew(GetParam());
    login.LogIn();
    tagQvoCreateConfInfo info{};
    info.mediaType = 21;  // with video
    world.ClearCalls();
    world.FailNext("create_conf", 5);
    // Returns 0 because the request itself was accepted. The failure comes later, so the return
    // value is no reason to open the camera.
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    sim::Settle();
    EXPECT_EQ(Last("SetVideoDevice"), "never");
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 1");
}

/// A call that rings in between does not connect the sound either.
TEST_P(DevicesOnEachEngine, SoundStaysDisconnectedWhenAFailedCreationIsRepeated) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    world.SetEngineOfNew(GetParam());
    login.LogIn();
    const tagQvoCreateConfInfo info{};
    // The answer gets lost, so the creation is pending when the sound is disconnected, and it is
    // given up during the 30 s below.
    world.LoseNext("create_conf");
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    sim::Settle();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    OutcomesAfter(30s);
    sim::Conference calling = world.AddConference({.engine = GetParam()});
    calling.CallUser("Olivia");
    sim::Settle();
    // The caller gives up before the user answers, so this call was not the next conference and
    // must not use the disconnection up.
    calling.End();
    Outcomes();
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Devices().GetAudioState(), QVOSDK::AUDIO_STATE_DISCONNECTED);
    Leave();
    EXPECT_EQ(Devices().GetAudioState(), QVOSDK::AUDIO_STATE_CONNECTED);
}

/// Otherwise the camera would stay open.
TEST_P(DevicesOnEachEngine, RefusedClosingOfTheCameraIsRepeated) {
    // On NMX, leaving closes the camera by another call than closing it within a conference, which
    // uses muteLocalVideo. The RTC engine has one call for both.
    const char* const leaving = isNmx ? "enableLocalVideo" : "pushLocalVideo";
    Enter(GetParam(), {.isOpenCam = 1});
    world.RefuseNext(leaving, 7);
    Leave();
    world.ClearCalls();
    OutcomesAfter(20s);
    // The refused call was cleared with the others, so this one is the repetition. Once the engine
    // has accepted it, there must be no more.
    ASSERT_EQ(world.Calls(leaving).size(), 1u);
    EXPECT_EQ(Last(leaving), "0");

    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    RefuseToCloseCamera();
    // The error reaches the application, yet the wish stands: the participants see the camera as
    // closed, and the engine is asked again later.
    EXPECT_NE(qvo_media_set_video_switch(0), 0);
    OutcomesAfter(20s);
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "1" : "0");
}

/// Otherwise the engine would go on listening.
TEST_P(DevicesOnEachEngine, MicrophoneIsClosedLaterIfTheEngineRefusesItWhenTheUserLeaves) {
    const char* const close = isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream";
    Enter(GetParam(), {.isOpenMic = 1});
    RefuseToCloseMic();
    Leave();
    world.ClearCalls();
    OutcomesAfter(20s);
    ASSERT_EQ(world.Calls(close).size(), 1u);
    // Silence is volume 0 on NMX but mute 1 on the RTC engine. In both calls the value is the last
    // argument.
    EXPECT_EQ(world.LastCall(close)->args.back(), isNmx ? "0" : "1");

    Enter(GetParam(), {.isOpenMic = 1});
    RefuseToCloseMic();
    Leave();
    // The next conference begins while the closing is still outstanding. That repetition has to be
    // dropped, since it would silence a user who now wants to be heard.
    const sim::Conference next = Enter(GetParam(), {.isOpenMic = 1});
    OutcomesAfter(20s);
    EXPECT_FALSE(IsMuted(next));
    EXPECT_EQ(world.LastCall(close)->args.back(), isNmx ? "10" : "0") << "the user speaks in the next one";
}

/// Otherwise the servers would get the same report again and again for a minute.
TEST_P(DevicesOnEachEngine, ClosedCameraIsNotReportedAgainAfterRefusals) {
    for (int i = 0; i < 20; ++i) world.RefuseNext(isNmx ? "muteLocalVideo" : "pushLocalVideo", 7);
    Enter(GetParam());
    OutcomesAfter(1s);
    world.ClearCalls();
    // Goes through 30 s in steps of 5 s, so that repetitions which follow one another get their
    // turn.
    for (int i = 0; i < 6; ++i) OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("notice_camera_state"), IsEmpty());
}

/// Otherwise the other participants would see the user.
TEST_P(DevicesOnEachEngine, RefusedCameraCloseIsRepeatedInTheMediaRoom) {
    const char* const close = isNmx ? "muteLocalVideo" : "pushLocalVideo";
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    for (int i = 0; i < 20; ++i) world.RefuseNext(close, 7);
    // Entering the media room takes 7 s. The first 6 s pass before it and the next 2 s reach
    // beyond it, so the join succeeds between the two waits.
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 7s);
    Join(conf.Id());
    OutcomesAfter(6s);
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
    // Attempts from before the media room do not count. The camera matters once others could see
    // it, so closing has to be tried again from here on.
    world.ClearCalls();
    OutcomesAfter(5s);
    EXPECT_THAT(world.Calls(close), Not(IsEmpty()));
}

TEST_F(DevicesInMeetings, PreviewSurvivesTheDelayedClosingOfTheCamera) {
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    world.RefuseNext("enableLocalVideo", 7);
    Leave();
    // The preview starts while closing the camera is still outstanding from the conference, and
    // both use the same device.
    SetPreview(kWindow);
    world.ClearCalls();
    OutcomesAfter(10s);
    EXPECT_THAT(world.Calls("enableLocalVideo"), IsEmpty()) << "the preview would go dark";
    // Without a window the preview ends. Nothing needs the camera any more, so the closing that
    // was put off has to follow.
    SetPreview(0);
    OutcomesAfter(6s);
    EXPECT_EQ(Last("enableLocalVideo"), "0");
}

/// Otherwise the engine would go on listening to the microphone.
TEST_F(DevicesInMeetings, MicrophoneLevelsEndWithTheConference) {
    Enter(MediaEngine::Nmx, {.isOpenMic = 1});
    // Refuses the call by which leaving ends the measuring. It has to be repeated within the 6 s
    // below.
    world.RefuseNext("setMicLevelTimer", 7);
    Leave();
    world.ClearCalls();
    OutcomesAfter(6s);
    EXPECT_EQ(Last("setMicLevelTimer"), "0");
}

TEST_P(DevicesOnEachEngine, CloseWhenTheUserLeaves) {
    const auto areClosed = [this] {
        const bool isCameraClosed = Last(isNmx ? "enableLocalVideo" : "pushLocalVideo") == "0";
        // The timer may not have been set at all, so this asks whether it is running and does not
        // insist on a recorded 0.
        const bool isMicMeasured = Last("setMicLevelTimer") == "1";
        return isCameraClosed && Last("adjustRecordingVolume") == "0" && !isMicMeasured;
    };
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    Enter(GetParam(), open);
    // Shows that the check can fail. Otherwise the later ones could pass without anything having
    // been closed.
    EXPECT_FALSE(areClosed());
    Leave();
    EXPECT_TRUE(areClosed());

    // The devices open before the media room has answered. So leaving in this gap has to close
    // them although the join never finished.
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 500ms);
    qvo_conf_join_by_confid(world.AddConference({.engine = GetParam()}).Id().c_str(), "", &open);
    sim::Settle();
    EXPECT_FALSE(areClosed());
    Leave();
    EXPECT_TRUE(areClosed()) << "left during the join";

    if (isNmx) {
        for (int i = 0; i < 3; ++i) world.FailNext("joinRoom", 5);  // the library tries other servers
    } else {
        world.FailNext("JoinRoom", 5);
    }
    qvo_conf_join_by_confid(world.AddConference({.engine = GetParam()}).Id().c_str(), "", &open);
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    EXPECT_TRUE(areClosed()) << "refused";

    sim::Conference conf = Enter(GetParam(), open);
    sim::Participant hanna = conf.Join({.name = "Hanna", .role = sim::Role::Host});
    sim::Settle();
    hanna.MoveToWaitingRoom(conf.User());
    sim::Settle();
    EXPECT_TRUE(areClosed()) << "sent back to the waiting room";
    hanna.LetIn(conf.User());
    sim::Settle();
    EXPECT_FALSE(areClosed());
    // Being let in again restores what was open before, without a new request by the user.
    EXPECT_FALSE(IsMuted(conf));
    Leave();

    sim::Conference guarded = Enter(GetParam(), open);
    sim::Participant hugo = guarded.Join({.name = "Hugo", .role = sim::Role::Host});
    // The waiting room is opened while the user is already inside. It takes effect with the
    // rejoin, which therefore ends there and not in the conference.
    oko_confctrl_open_waiting_room(hugo.Handle(), 1);
    sim::Settle();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    ASSERT_TRUE(guarded.User().IsWaiting());
    EXPECT_TRUE(areClosed()) << "in the waiting room after a break";
    hugo.LetIn(guarded.User());
    sim::Settle();
    EXPECT_FALSE(areClosed());
    Leave();

    Enter(GetParam(), open);
    // More failures than the rejoin makes attempts, so that it has to give up.
    for (int i = 0; i < 50; ++i) world.FailNext("join_conf", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(OutcomesWithin(kLongestRejoin),
                Contains("OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
    // Failures that are left over would hit the joins that follow.
    world.ForgetPlans();
    EXPECT_TRUE(areClosed()) << "after the rejoin has failed";

    Enter(GetParam(), open);
    world.DelayNext("join_conf", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // The new join is still unanswered, so the old media room and the new one are both out of
    // reach as the usual places to close the devices.
    Leave();
    EXPECT_TRUE(areClosed()) << "left during a rejoin";
}

}  // namespace
