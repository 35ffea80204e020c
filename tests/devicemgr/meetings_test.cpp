// Devices through whole meetings, on both media engines.

#include <gmock/gmock.h>

#include <atomic>
#include <fstream>

#include "confctrl/CallConfController.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/request_records.h"
#include "qvo/capi/booking.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/devices.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

constexpr QvoWindowHandle kWindow = 7;
constexpr uint32_t kPreview = 3;

class DevicesInMeetings : public JoiningUser {
protected:
    DevicesInMeetings() : JoiningUser(true) {}

    sim::Conference Enter(MediaEngine engine, const tagQvoConfAdvanceSet& devices = {}) {
        sim::Conference conf = world.AddConference({.engine = engine});
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        return conf;
    }
    void Leave() {
        qvo_conf_leave_conf();
        Outcomes();
    }
    std::vector<std::string> AllHeard() {
        sim::Settle();
        return application.Heard();
    }
    /// The first argument of the engines' last call, or "never".
    std::string Last(const std::string& operation) {
        const auto call = world.LastCall(operation);
        return call && !call->args.empty() ? call->args[0] : "never";
    }
    static bool IsMuted(const sim::Conference& conf) {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute);
    }
    static void SetPreview(QvoWindowHandle window) {
        const tagQvoVideoWndBasicInfo preview{kPreview, window, 0, 0};
        EXPECT_EQ(qvo_conf_set_video_window(1, &preview), 0);
    }
    static qvoconflogic::IDeviceMgr& Devices() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    }
    static qvoconflogic::IConfCtrl& Control() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    }
};

class DevicesOnEachEngine : public DevicesInMeetings, public testing::WithParamInterface<MediaEngine> {
protected:
    const bool isNmx = GetParam() == MediaEngine::Nmx;
};
INSTANTIATE_TEST_SUITE_P(Engines, DevicesOnEachEngine, testing::Values(MediaEngine::Nmx, MediaEngine::Rtc));

TEST_P(DevicesOnEachEngine, OpenForWhoHasNeverAskedForAList) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1});
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    EXPECT_FALSE(IsMuted(conf));
    for (const auto type : {QVO_DEVICE_MIC, QVO_DEVICE_SPEAKER, QVO_DEVICE_CAMERA}) {
        EXPECT_EQ(qvo_media_set_device_index(type, 1), 0) << type;
    }
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
}

TEST_P(DevicesOnEachEngine, ACameraThatOpensWithTheJoinIsToldOnce) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1").Times(1));
}

TEST_P(DevicesOnEachEngine, ADeviceThatComesIsToldOnce) {
    Enter(MediaEngine::Rtc);  // from now on both engines run
    Leave();
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    world.ClearCalls();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Headset");
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(),
                testing::UnorderedElementsAre("OnMicDevicesChanged [3]", "OnCameraDevicesChanged [3]"));
}

TEST_F(DevicesInMeetings, BelongToTheAccountsEngineAgainAfterAConferenceOnTheOther) {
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

TEST_P(DevicesOnEachEngine, ACameraIsOpenOnlyWhenItsVideoIsSent) {
    const sim::Conference conf = Enter(GetParam());
    AllHeard();
    world.RefuseNext(isNmx ? "muteLocalVideo" : "pushLocalVideo", 5);
    EXPECT_EQ(qvo_media_set_video_switch(1), static_cast<int>(SDKERR_ENGINE_BASE + 5));
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_NE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);

    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1"));
    world.RefuseNext(isNmx ? "muteLocalVideo" : "pushLocalVideo", 5);
    EXPECT_NE(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0"))) << "he is still seen";
}

TEST_P(DevicesOnEachEngine, ACameraClosesAlsoWithoutAPictureInItsPlace) {
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    world.RefuseNext(isNmx ? "setVideoMuteImage" : "setVideoPaddingImage", 5);
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

TEST_P(DevicesOnEachEngine, ACameraThatFailsIsClosedForTheOthersUntilItWorks) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    const auto isSeenOpen = [&] {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    EXPECT_FALSE(isSeenOpen());
    sim::Clock::Advance(1min);  // the servers are told again what has got lost
    EXPECT_FALSE(isSeenOpen());
    sim::FailDevice(sim::DeviceKind::Camera, 0);
    EXPECT_TRUE(isSeenOpen());
}

TEST_F(DevicesInMeetings, ACameraThatGivesPicturesAgainIsSeen) {
    using namespace sorvik::nmx;
    const sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    const auto isSeenAfter = [&](SRTCLocalVideoStreamState state, SRTCLocalVideoStreamStateReason reason) {
        GetNMXNotifyAdaptor().onLocalVideoStateChanged(state, reason, "id:Camera 1");
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    EXPECT_FALSE(isSeenAfter(SRTC_LOCAL_VIDEO_FAILED, SRTC_LOCAL_VIDEO_REASON_IN_USE));
    EXPECT_TRUE(isSeenAfter(SRTC_LOCAL_VIDEO_CAPTURING, SRTC_LOCAL_VIDEO_REASON_OK));
}

TEST_F(DevicesInMeetings, TheCompanysDenoisingReachesTheOtherEngine) {
    OnLogic([] {
        NMXAdaptor::RtcSetCpuLevel(CPU_LEVEL_HIGH);
        CallOkoWrapper::SetCorpResourceInfo({.supportVad = 1});
    });
    world.ClearCalls();
    Enter(MediaEngine::Rtc);
    EXPECT_EQ(Last("enableVoiceBasedDenoising"), "1");
}

TEST_P(DevicesOnEachEngine, ACameraThatFailsIsToldOnce) {
    Enter(MediaEngine::Rtc);  // from now on both engines run
    Leave();
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    EXPECT_THAT(AllHeard(), Contains(testing::StartsWith("OnCameraStartResult")).Times(1));
}

TEST_P(DevicesOnEachEngine, ACameraThatIsSwitchedOffAtTheDoorIsToldAsClosed) {
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0")) << "for the first time";
    const sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    AllHeard();
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

TEST_P(DevicesOnEachEngine, WhoHasNoCameraHasNoneInTheAudience) {
    sim::Conference conf = Enter(GetParam());
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 2"));
    sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const auto role : {sim::Role::Audience, sim::Role::Attendee}) {
        host.SwitchRole(conf.User(), role);
        EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnCameraStateNotify"))));
    }
}

TEST_P(DevicesOnEachEngine, ACameraThatGoesInABreakIsClosedAfterIt) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    sim::Settle();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    OutcomesAfter(5s);
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "1" : "0");
}

/// He decides by what he is shown whether he comes in unseen.
TEST_P(DevicesOnEachEngine, ACameraThatWaitsAtTheDoorIsNotToldAsClosedWhenAnotherComes) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1"));
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0")));
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

TEST_P(DevicesOnEachEngine, AreAsTheyWereWhenTheLibraryIsInitialisedOnceMore) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    const TempFolder logs;
    tagQvoConfInitParam param{};
    param.rtc_engine_enabled = 1;
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    OutcomesAfter(60s);
    EXPECT_FALSE(IsMuted(conf)) << "he is heard";
    EXPECT_TRUE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState)) << "and seen";
}

TEST_F(DevicesInMeetings, ATestEndsAlsoAfterTheLibraryIsInitialisedOnceMore) {
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
    uint32_t session = 0;
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    const TempFolder logs;
    tagQvoConfInitParam param{};
    param.rtc_engine_enabled = 1;
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_media_stop_audio_preview(session), 0);
    EXPECT_THAT(world.Calls("StopAudioPreview"), testing::SizeIs(1));
    EXPECT_EQ(qvo_conf_get_camera_index_in_used(), 1);
}

TEST_P(DevicesOnEachEngine, AMicrophoneCanBeTestedInAConference) {
    const sim::Conference conf = Enter(GetParam());
    uint32_t session = 0;
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    conf.User().Speak(60);
    sim::Clock::Advance(1s);
    EXPECT_THAT(AllHeard(), Contains("OnMicInputLevelChanged 6"));
    EXPECT_EQ(qvo_media_stop_audio_preview(session), 0);
}

TEST_F(DevicesInMeetings, AMicrophoneIsOpenOnlyWhenItsSoundIsSent) {
    const sim::Conference conf = Enter(MediaEngine::Nmx);
    AllHeard();
    world.RefuseNext("setLocalAudioEncode", 5);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), static_cast<int>(SDKERR_ENGINE_BASE + 5));
    EXPECT_THAT(AllHeard(), Not(Contains("OnMicStateNotify 1")));
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_FALSE(IsMuted(conf));
}

/// The devices are set up while the room is being joined.
TEST_P(DevicesOnEachEngine, WhatTheEngineTakesOnlyInTheRoomIsOpenThere) {
    Enter(GetParam());  // the engine has started
    Leave();
    world.RefuseNext(isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream", 5);
    for (int i = 0; i < 2; ++i) world.RefuseNext("SetVideoDevice", 5);
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "0" : "1");
}

/// The last conference has left it silent.
TEST_P(DevicesOnEachEngine, ASpeakerThatTheEngineTakesOnlyInTheRoomIsOpenThere) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Leave();
    world.ClearCalls();
    world.RefuseNext("adjustPlaybackVolume", 5);
    Enter(GetParam(), {.isOpenSpk = 1});
    EXPECT_THAT(world.Calls("adjustPlaybackVolume"), testing::SizeIs(2)) << "asked again";
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

/// He would wonder why he hears nothing.
TEST_P(DevicesOnEachEngine, ASpeakerThatTheEngineNeverTakesIsToldAsClosed) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Leave();
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    for (int i = 0; i < 3; ++i) world.RefuseNext("adjustPlaybackVolume", 5);
    const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    std::string last;
    for (const std::string& report : AllHeard()) {
        if (report.starts_with("OnSpeakerStateNotify")) last = report;
    }
    EXPECT_EQ(Devices().GetSpeakerState(), 0u);
    EXPECT_EQ(last, "OnSpeakerStateNotify 0");
}

TEST_P(DevicesOnEachEngine, ACameraThatFailedBeforeAJoinIsSeenAfterIt) {
    Enter(GetParam());  // the engine has started
    Leave();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    sim::Settle();
    for (int i = 0; i < 2; ++i) world.RefuseNext("SetVideoDevice", 5);  // it is taken only in the room
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    sim::Clock::Advance(1min);
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

/// He would be heard and seen otherwise.
TEST_P(DevicesOnEachEngine, WhatTheEngineClosesOnlyInTheRoomIsClosedThere) {
    Enter(GetParam());  // the engine has started
    Leave();
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    EXPECT_EQ(oko_confctrl_set_auto_mute(host.Handle(), 0, 1), 0);
    sim::Settle();
    world.RefuseNext(isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream", 5);
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(world.LastCall("report_joinconf")->As<tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM>().is_mute, 1u);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
}

TEST_F(DevicesInMeetings, StayOpenWhenTheServersNameAnotherMediaRoom) {
    sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenCam = 1, .isOpenMic = 1});
    world.RefuseNext("adjustRecordingVolume", 5);
    for (int i = 0; i < 2; ++i) world.RefuseNext("SetVideoDevice", 5);
    conf.RejoinMedia(1);
    Outcomes();
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    EXPECT_EQ(Last("muteLocalVideo"), "0");
}

/// A join opens what the user wants open.
TEST_P(DevicesOnEachEngine, AMicrophoneThatAJoinCannotOpenIsClosed) {
    Enter(GetParam());  // the engine has started
    Leave();
    for (int i = 0; i < 3; ++i) world.RefuseNext(isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream", 5);
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, AMicrophoneIsAsItIsShownAlsoWhereTheServersDoNotSayHowItOpens) {
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    constexpr uint32_t kNotSaid = 2;
    EXPECT_EQ(oko_confctrl_set_auto_mute(host.Handle(), 0, kNotSaid), 0);
    sim::Settle();
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Last("adjustRecordingVolume"), "10") << "he wants to be heard";

    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    OutcomesAfter(5s);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "he has closed it in the break";
}

TEST_P(DevicesOnEachEngine, SoundOpensAsItWasButNeverAgainstALaterWish) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    for (int i = 0; i < 2; ++i) Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_NE(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(Devices().GetSpeakerState(), 1u);

    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "connected once more";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    auto host = sim::Conference(conf).Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    host.Unmute(conf.User());
    sim::Settle();
    EXPECT_TRUE(IsMuted(conf)) << "on the phone";
    host.Mute(conf.User());
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::tagTelCallStatusType{});
    EXPECT_TRUE(IsMuted(conf)) << "against the host";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Leave();
    const sim::Conference next = Enter(GetParam());
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(next)) << "in another conference";
}

TEST_P(DevicesOnEachEngine, NoMicrophoneOpensByItselfWhenAHostHasMutedAll) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const auto muteAll = [&] {
        EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
        sim::Settle();
    };
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    muteAll();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "after a phone call";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_FALSE(IsMuted(conf));
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    muteAll();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "when the sound is back";

    // A host who lifts the mute opens his own as well, but not into a phone call.
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    host.MakeHost(conf.User());
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_EQ(qvo_conf_mute_all(0, 1), 0);
    EXPECT_TRUE(IsMuted(conf)) << "on the phone";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf)) << "as before the call";
}

/// The lists that tell of his first clicks come after his last one.
TEST_P(DevicesOnEachEngine, AMicrophoneStaysOpenForWhoHasOpenedItLast) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    const auto click = [](const std::vector<uint32_t>& mutes) {
        OnLogic([&] {
            for (const uint32_t isMute : mutes) CallConfController::GetInstance().MuteSelf(isMute, 1);
        });
    };
    click({1, 0});
    EXPECT_FALSE(IsMuted(conf));
    click({1});
    EXPECT_TRUE(IsMuted(conf));
    click({0, 1, 0});
    EXPECT_FALSE(IsMuted(conf)) << "as with a key that is held to speak";

    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "a host's mute counts at once";

    world.RefuseNext("ind_dev_status", 7);
    click({0});
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "also when the servers took him for muted";
}

TEST_P(DevicesOnEachEngine, AHostWhoClosesHisMicrophoneLastIsNotHeardWhenTheMuteOfAllIsLifted) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    sim::Conference(conf).Join(sim::Person{.name = "Hanna", .role = sim::Role::Host}).MakeHost(conf.User());
    sim::Settle();
    OnLogic([] {
        EXPECT_EQ(ConfSDKInterfaceImpl::MuteAll(0, 1), 0);
        CallConfController::GetInstance().MuteSelf(1, 1);
    });
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
}

/// The list that tells of his camera still calls him muted.
TEST_P(DevicesOnEachEngine, AHostWhoHasMutedTheOthersOpensCameraAndMicrophoneAtOnce) {
    sim::Conference conf = Enter(GetParam());
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    host.MakeHost(conf.User());
    sim::Settle();
    EXPECT_EQ(qvo_conf_mute_all(1, 1), 0);
    EXPECT_TRUE(IsMuted(conf));
    OnLogic([] {
        DeviceManager::GetInstance().OpenCamera(kDeviceOpen, true);
        CallConfController::GetInstance().MuteSelf(0, 1);
    });
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, APhoneCallIsHeardByNobodyAlsoWhenItBeginsInABreak) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    const auto tellInABreak = [&](QVOSDK::tagTelCallStatusType status) {
        world.DelayNext("join_conf", 5s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        EXPECT_EQ(Control().SetTelCallStatus(status), 0u);
        OutcomesAfter(5s);
    };
    EXPECT_FALSE(IsMuted(conf));
    tellInABreak(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    tellInABreak(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, APhoneCallIsHeardByNobodyWhenTheSoundIsBack) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "on the phone";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));

    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "without sound";
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_FALSE(IsMuted(conf)) << "both are over";
}

TEST_P(DevicesOnEachEngine, APhoneCallIsSeenOnEachNewConnection) {
    const auto isSeen = [](const sim::Conference& conf) {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::telCallState) == QVOSDK::TEL_CALL_ACTIVE;
    };
    const sim::Conference conf = Enter(GetParam());
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(isSeen(conf));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_TRUE(isSeen(conf)) << "after a break";
    Leave();
    EXPECT_TRUE(isSeen(Enter(GetParam()))) << "in the next conference";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
}

TEST_P(DevicesOnEachEngine, APhoneCallThatEndsInTheAudienceOpensNoMicrophone) {
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    sim::Participant hanna = webinar.Join({.name = "Hanna", .role = sim::Role::Host});
    Join(webinar.Id());
    Outcomes();
    hanna.SwitchRole(webinar.User(), sim::Role::Attendee);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    hanna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
}

TEST_P(DevicesOnEachEngine, ACameraThatIsOpenedWhilePowerIsSavedOutlastsABreak) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    const auto isSeen = [&] {
        Outcomes();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_FALSE(isSeen()) << "that is what the mode is for";
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_TRUE(isSeen());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_TRUE(isSeen()) << "after a break";
}

TEST_P(DevicesOnEachEngine, SoundThatIsDisconnectedBeforeAJoinOpensWhenItIsBack) {
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    EXPECT_EQ(Last("adjustPlaybackVolume"), "0");
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "10");
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

TEST_P(DevicesOnEachEngine, SoundThatIsBackOpensNoMicrophoneOfTheLastConference) {
    Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    Leave();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10") << "he joined to listen";
}

TEST_P(DevicesOnEachEngine, ACallIsHeardAfterAConferenceThatWasLeftWithoutSound) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Leave();
    world.AddConference({.engine = GetParam()}).CallUser("Olivia");
    AllHeard();
    EXPECT_EQ(qvo_conf_accept_conf(OnLogic([] { return GetConfFactory()->GetConfHandle(); }), 1), 0);
    AllHeard();
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

TEST_P(DevicesOnEachEngine, SoundThatTheApplicationDoesNotWantStaysOffInEveryRoom) {
    const char* const operation = isNmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    Enter(GetParam());
    EXPECT_EQ(Last(operation), "0");
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 0);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_EQ(Last(operation), "1");
    Leave();
    Enter(GetParam());
    EXPECT_EQ(Last(operation), "1");
}

TEST_P(DevicesOnEachEngine, TheAudienceHearsNothingInABreakWhateverItWants) {
    const char* const operation = isNmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    Join(webinar.Id());
    Outcomes();
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 0);
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    sim::Settle();
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 1);
    EXPECT_EQ(Last(operation), "1");
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    sim::Settle();
    EXPECT_EQ(Last(operation), "0");
}

TEST_F(DevicesInMeetings, NoiseReductionAskedForOnOneEngineHoldsOnTheOther) {
    Enter(MediaEngine::Rtc);
    const QVOSDK::tagNoiseReductioCapabilityInfo byServer{.type = 2, .content = ""};
    EXPECT_EQ(Devices().SetNoiseReductionCapablility(&byServer), 0);
    EXPECT_THAT(world.Calls("mediaCapControl"), IsEmpty()) << "in no room of its own";
    Leave();
    Enter(MediaEngine::Nmx);
    EXPECT_THAT(world.Calls("mediaCapControl"), testing::SizeIs(1));
}

TEST_F(DevicesInMeetings, WhatOnlyOneEngineDoesIsDoneInItsNextConference) {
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
    EXPECT_THAT(world.Calls("stopBGMDetect"), testing::SizeIs(1));
    EXPECT_THAT(world.Calls("startBGMDetect"), IsEmpty());
}

/// Of 16 bits at 16 kHz.
void WriteSecondOfSound(const std::string& path) {
    std::string wav(32000, '\0');
    wav.replace(0, 4, "RIFF");
    const uint32_t rate = 32000;
    std::memcpy(wav.data() + 28, &rate, sizeof rate);
    std::ofstream(path) << wav;
}

TEST_F(DevicesInMeetings, ASoundIsPlayedAsOftenAsItIsWantedAndGoesOnAfterTheConference) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/test.wav";
    WriteSecondOfSound(path);
    const auto isOver = [&] {
        sim::Clock::Advance(1s);
        const std::vector<std::string> heard = AllHeard();
        return std::ranges::count(heard, "OnStopPlayAudioFileNotify 1") == 1;
    };
    Enter(MediaEngine::Rtc);
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(2, path.c_str(), &handle), 0);
    EXPECT_FALSE(isOver());
    EXPECT_TRUE(isOver());
    EXPECT_EQ(world.Calls("startPlaybackDeviceTest").size(), 2u);
    EXPECT_EQ(world.Calls("stopPlaybackDeviceTest").size(), 2u);

    EXPECT_EQ(qvo_media_start_play_file(2, path.c_str(), &handle), 0);
    Leave();
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);  // now the account's engine is used
    EXPECT_EQ(world.Calls("StartAudioFile").size(), 1u);
    sim::Clock::Advance(10s);
    EXPECT_THAT(AllHeard(), Contains("OnStopPlayAudioFileNotify 1"));
    Enter(MediaEngine::Rtc);
    EXPECT_EQ(world.Calls("StartAudioFile").size(), 1u) << "it is over";
}

TEST_P(DevicesOnEachEngine, ASoundTellsOfItsBeginningAndItsEnd) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/test.wav";
    WriteSecondOfSound(path);
    Enter(GetParam());
    AllHeard();
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_speaker_check(1, path.c_str(), &handle), 0);
    EXPECT_THAT(AllHeard(), Contains("OnAudioStartPlayResult 0 "));
    sim::Clock::Advance(1s);
    EXPECT_THAT(AllHeard(), Contains("OnStopPlayAudioFileNotify " + std::to_string(handle)));
    EXPECT_EQ(qvo_media_stop_speaker_check(handle), 0);
}

TEST_F(DevicesInMeetings, LevelsOfAFileEndWithIt) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(1, file.c_str(), &handle), 0);
    EXPECT_EQ(Last("setSpkLevelTimer"), "1");
    sim::Clock::Advance(1s);
    AllHeard();
    EXPECT_EQ(Last("setSpkLevelTimer"), "0");
}

/// Else he would wait for it.
TEST_P(DevicesOnEachEngine, AFileThatSomethingElseInterruptsIsOver) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/prompt.wav";
    WriteSecondOfSound(file);
    Enter(GetParam(), {.isOpenSpk = 1});
    int32_t handle = 0;
    const auto play = [&] { EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0); };
    play();
    play();
    const std::string end = "OnStopPlayAudioFileNotify " + std::to_string(handle);
    EXPECT_THAT(AllHeard(), Not(Contains(end))) << "he has started another";
    OnLogic([&] {
        DeviceManager::GetInstance().SetRingPath(folder.Path().c_str());
        EXPECT_EQ(DeviceManager::GetInstance().StartRingByName("prompt", 0), 0u);
    });
    EXPECT_THAT(AllHeard(), Contains(end));
    play();
    EXPECT_THAT(AllHeard(), Not(Contains(end))) << "the prompt is nothing to him";
    world.RefuseNext(isNmx ? "StartAudioFile" : "startPlaybackDeviceTest", 5);
    int32_t refused = 0;
    EXPECT_NE(qvo_media_start_play_file(0, file.c_str(), &refused), 0);
    EXPECT_THAT(AllHeard(), Contains(end)) << "nothing plays any more";
}

TEST_F(DevicesInMeetings, TheEndOfAFileIsNotThatOfTheNext) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    const auto play = [&] { EXPECT_EQ(qvo_media_start_play_file(1, file.c_str(), &handle), 0); };
    play();
    OnLogic([&] {
        GetNMXNotifyAdaptor().onStopAudioFileNotify(1);  // on its way when the next begins
        play();
    });
    EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnStopPlayAudioFileNotify"))));
    world.ClearCalls();
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    EXPECT_THAT(world.Calls("StopAudioFile"), testing::SizeIs(1));
}

TEST_F(DevicesInMeetings, AFileCanBeStoppedAlsoWhenTheEndOfTheOneBeforeComesLate) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    for (int i = 0; i < 2; ++i) EXPECT_EQ(qvo_media_start_play_file(5, file.c_str(), &handle), 0);
    GetNMXNotifyAdaptor().onStopAudioFileNotify(1);  // of the first, which the second has stopped
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    EXPECT_THAT(world.Calls("StopAudioFile"), testing::SizeIs(1));
}

TEST_F(DevicesInMeetings, TheMicrophoneIsNotSearchedForWordsToAnAssistantOfTheLastMeeting) {
    sim::Conference conf = Enter(MediaEngine::Rtc);
    const sim::Participant host = conf.Join(sim::Person{.name = "Host", .role = sim::Role::Host});
    oko_confctrl_invite_intelligent_assistant(host.Handle());
    AllHeard();
    Leave();
    world.ClearCalls();
    Enter(MediaEngine::Nmx);
    EXPECT_THAT(world.Calls("registerSpecifyNodesVqeObserver"), IsEmpty());
}

TEST_F(DevicesInMeetings, ThePreviewShowsTheCameraWhereverItWasChosen) {
    Enter(MediaEngine::Nmx);
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1);
    Leave();
    Enter(MediaEngine::Rtc);
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 0);
    Leave();
    SetPreview(kWindow);
    EXPECT_EQ(Last("setPreviewDevice"), "id:Camera 1");
}

TEST_F(DevicesInMeetings, APreviewBeginsWithTheFirstCameraAndAfterOtherPictures) {
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    sim::Settle();
    SetPreview(kWindow);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    sim::Settle();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);

    qvo_media_start_camera_check();
    qvo_media_stop_camera_check();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "after a check";
    Devices().SetCameraSharePreview(kWindow + 1, 0);
    Devices().SetCameraSharePreview(0, 0);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "after a camera that was to be shared";
}

/// No notification follows then.
TEST_F(DevicesInMeetings, TellWhatTheEngineRefuses) {
    qvoconflogic::IDeviceMgr& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    const std::pair<const char*, std::function<int()>> kRequests[] = {
        {"setSystemMicMute", [&] { return devices.OpenSystemMic(0); }},
        {"startCameraCheck", [] { return qvo_media_start_camera_check(); }},
        {"startPreview",
         [] {
             qvo_media_stop_camera_check();
             return qvo_media_start_camera_check();
         }},
        {"startPreview",
         [] {
             qvo_media_stop_camera_check();
             const tagQvoVideoWndBasicInfo preview{3, kWindow, 0, 0};
             return qvo_conf_set_video_window(1, &preview);
         }},
        {"mediaCapControl", [] { return qvo_conf_enable_cloud_virtual_background(1); }},
    };
    Enter(MediaEngine::Nmx);
    for (const auto& [operation, request] : kRequests) {
        SCOPED_TRACE(operation);
        world.RefuseNext(operation, 7);
        EXPECT_NE(request(), 0);
        EXPECT_EQ(request(), 0);
    }
}

/// The engine of the account is the one in use outside of a conference.
TEST_F(DevicesInMeetings, ACheckLeavesTheCameraToAConferenceOnTheOtherEngine) {
    for (const uint32_t engine : {1, 5}) {
        ClientLogin login({.mediaEngine = engine});
        login.LogIn();
        sim::Settle();
        EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 0), 0);
        EXPECT_EQ(qvo_media_start_camera_check(), 0);
        Enter(MediaEngine::Rtc, {.isOpenCam = 1});
        EXPECT_EQ(qvo_media_get_video_preview_state(), 0u) << engine;
        Leave();
    }
}

/// Whoever is told so has nothing to stop.
TEST_F(DevicesInMeetings, ACameraIsNotLeftOpenByACheckThatIsRefused) {
    for (const bool hasPreview : {false, true}) {
        if (hasPreview) SetPreview(kWindow);
        world.RefuseNext("startCameraCheck", 7);
        EXPECT_NE(qvo_media_start_camera_check(), 0);
        EXPECT_EQ(qvo_media_get_video_preview_state(), uint32_t{hasPreview});
    }
}

TEST_P(DevicesOnEachEngine, DoNothingAfterTheLibraryHasEnded) {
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
    pictures = sounds = 0;
    for (int second = 0; second < 5; ++second) {
        sim::Clock::Advance(1s);
        sim::Settle();
    }
    EXPECT_EQ(pictures, 0u);
    EXPECT_EQ(sounds, 0u);
    EXPECT_EQ(Last("muteLocalVideo"), "1");
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    EXPECT_FALSE(NMXAdaptor::RtcGetVideoPreviewState());
}

TEST_F(DevicesInMeetings, TheComputersSoundIsMixedInUntilItIsSwitchedOff) {
    Enter(MediaEngine::Nmx);
    qvo_conf_set_audio_mix(1);
    sim::Settle();
    EXPECT_TRUE(NMXAdaptor::RtcGetShareComputerSound());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(Last("setAudioForcedForwarding"), "1") << "others hear it also while he is silent";
    Leave();
    const sim::Conference next = world.AddConference({.sharesOverEngine = true});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(next.Id().c_str(), "", &devices);
    sim::Settle();
    qvo_conf_set_audio_mix(0);
    sim::Settle();
    EXPECT_FALSE(NMXAdaptor::RtcGetShareComputerSound());
}

TEST_F(DevicesInMeetings, TheComputersSoundStaysAsItWasSwitchedOnTheOtherEngine) {
    for (const bool isMixed : {true, false}) {
        Enter(MediaEngine::Rtc);
        qvo_conf_set_audio_mix(isMixed);
        Leave();
        Enter(MediaEngine::Nmx);
        EXPECT_EQ(NMXAdaptor::RtcGetShareComputerSound(), isMixed);
        EXPECT_EQ(Last("setAudioForcedForwarding"), isMixed ? "1" : "0");
        Leave();
    }
}

TEST_F(DevicesInMeetings, TheComputersSoundOfAShareEndsWithTheConference) {
    for (const bool sharesOverEngine : {false, true}) {
        for (const bool isSharing : {true, false}) {
            const sim::Conference conf = world.AddConference({.sharesOverEngine = sharesOverEngine});
            const tagQvoConfAdvanceSet devices{};
            qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
            sim::Settle();
            if (isSharing) qvo_conf_start_multi_screen_share(0, 0, 1, 0);
            sim::Settle();
            EXPECT_EQ(Last("setAudioForcedForwarding"), isSharing ? "1" : "0");
            Leave();
        }
    }
}

TEST_F(DevicesInMeetings, FollowFromOneEngineToTheOther) {
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1);
    SetPreview(kWindow);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
    EXPECT_EQ(world.LastCall("startPreview")->args[1], "id:Camera 2");
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
    EXPECT_EQ(qvo_media_set_external_capture(1), 0);
    Leave();

    Enter(MediaEngine::Rtc, {.isOpenCam = 1});
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u) << "only one engine films";
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 0");
    sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
    sim::Settle();
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2") << "the chosen one, wherever it stands in the list";
    qvo_media_set_external_capture(0);
    Devices().EnablePnr(0);
    world.ClearCalls();
    Leave();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "its window is still there";

    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 2");
    EXPECT_EQ(Last("setExternalVideoCapture"), "0");
    EXPECT_THAT(world.Calls("setParameters"),
                Contains(testing::Field(&sim::Call::args,
                                        ElementsAre(R"({"experimental.audio.publish.vqe.pnr":0})"))));
    EXPECT_EQ(Last("enableLocalVideo"), "1");
}

TEST_F(DevicesInMeetings, StayWithTheEngineOfAConferenceThatIsJoinedAgain) {
    Enter(MediaEngine::Rtc, {.isOpenCam = 1});
    world.ClearCalls();
    world.DelayNext("join_conf", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 1), 0);
    OutcomesAfter(500ms);
    EXPECT_EQ(Last("JoinRoom"), "room-" + std::string(world.Conferences().back().Id()) + "_floor");
    EXPECT_THAT(world.Calls("setVideoBrighten"), IsEmpty()) << "the other engine takes over";
}

TEST_F(DevicesInMeetings, ACameraThatComesLaterStaysClosedOutside) {
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    Leave();
    AllHeard();
    world.ClearCalls();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_THAT(world.Calls("SetVideoDevice"), IsEmpty());
}

// ---- While a call rings ----

TEST_P(DevicesOnEachEngine, StayClosedWhileACallRingsAndOpenWhenItIsAccepted) {
    Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    Leave();
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    const auto ring = [&] {
        conf.CallUser("Olivia");
        AllHeard();
        world.ClearCalls();
        return OnLogic([] { return GetConfFactory()->GetConfHandle(); });
    };
    const auto areClosed = [this] {
        sim::Settle();
        return Last(isNmx ? "muteLocalVideo" : "pushLocalVideo") != (isNmx ? "0" : "1") &&
               Last("SetVideoDevice") == "never" && Last("adjustRecordingVolume") != "10";
    };
    const uint32_t call = ring();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_TRUE(areClosed()) << "a camera comes";
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
    EXPECT_TRUE(areClosed()) << "another is chosen";
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(areClosed()) << "they are to open";
    EXPECT_EQ(qvo_conf_reject_conf(call), 0);
    EXPECT_TRUE(areClosed());

    EXPECT_EQ(qvo_conf_accept_conf(ring(), 1), 0);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

TEST_P(DevicesOnEachEngine, ACallIsHeardUnlessTheSpeakerWasClosed) {
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    for (const int32_t before : {kDeviceStateUnknown, kDeviceOpen, kDeviceClosed}) {
        OnLogic([=] { GetDevices().m_spkDetail.status = before; });
        conf.CallUser("Olivia");
        AllHeard();
        EXPECT_EQ(qvo_conf_accept_conf(OnLogic([] { return GetConfFactory()->GetConfHandle(); }), 1), 0);
        AllHeard();
        EXPECT_EQ(Last("adjustPlaybackVolume"), before == kDeviceClosed ? "0" : "10") << before;
        Leave();
    }
}

TEST_F(DevicesInMeetings, APreviewGoesOnWhileACallRings) {
    Enter(MediaEngine::Rtc);
    Leave();
    SetPreview(kWindow);
    world.AddConference({.engine = MediaEngine::Rtc}).CallUser("Olivia");
    AllHeard();
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

TEST_F(DevicesInMeetings, SavingPowerAnswersNoCall) {
    sim::Conference conf = world.AddConference({.engine = MediaEngine::Rtc});
    conf.CallUser("Olivia");
    AllHeard();
    RunOnLogic("test", [] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    AllHeard();
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST_P(DevicesOnEachEngine, StayClosedForTheAudienceAlsoWhereTheEngineChanges) {
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1};
    Enter(isNmx ? MediaEngine::Rtc : MediaEngine::Nmx, open);
    Leave();
    AllHeard();
    world.ClearCalls();
    const sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &open);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_EQ(Last("SetVideoDevice"), "never");
}

/// A live stream has no media room that would close them.
TEST_F(DevicesInMeetings, StayClosedForWhoWatchesALiveStreamAndIsPromoted) {
    sim::Conference webinar = world.AddConference({.isWebinar = true, .isLiveForAudience = true});
    sim::Participant hanna = webinar.Join({.name = "Hanna", .role = sim::Role::Host});
    AllHeard();
    world.ClearCalls();
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &open);
    AllHeard();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_EQ(Last("SetVideoDevice"), "never");

    hanna.SwitchRole(webinar.User(), sim::Role::Attendee);
    Outcomes();
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    EXPECT_TRUE(IsMuted(webinar));
}

/// The audience has no own picture.
TEST_P(DevicesOnEachEngine, TheOwnWindowShowsWhoIsNoAudienceAnyMore) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .isWebinar = true});
    Join(conf.Id());
    Outcomes();
    const tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    EXPECT_NE(qvo_conf_set_video_window(1, &own), 0);
    sim::Participant hanna = conf.Join({.name = "Hanna", .role = sim::Role::Host});
    hanna.SwitchRole(conf.User(), sim::Role::Attendee);
    sim::Settle();
    EXPECT_EQ(Last("setVideoWindow"), std::to_string(kWindow));

    hanna.SwitchRole(conf.User(), sim::Role::Audience);
    sim::Settle();
    Leave();
    world.ClearCalls();
    Enter(GetParam());
    EXPECT_EQ(Last("setVideoWindow"), std::to_string(kWindow)) << "in the next conference";
}

TEST_F(DevicesInMeetings, TheOwnWindowIsTakenFromTheEngineThatHadIt) {
    tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    Enter(MediaEngine::Rtc);
    qvo_conf_set_video_window(1, &own);
    Leave();
    world.ClearCalls();
    own.render = 0;
    qvo_conf_set_video_window(1, &own);
    std::vector<std::string> windows;
    for (const sim::Call& call : world.Calls("setVideoWindow")) windows.push_back(call.args[0]);
    // The conference's engine gives it back; the one that is there now has it for a moment.
    EXPECT_THAT(windows, ElementsAre("0", std::to_string(kWindow), "0"));
}

// ---- Encryption ----

TEST_F(DevicesInMeetings, EncryptionThatCannotBeFails) {
    struct : QVOSDK::IQvoPrivateE2EENotifyCallback {
    } encryptor;
    Devices().SetPrivateE2EENotifyCallback(&encryptor);
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        ASSERT_EQ(Devices().EnableE2EE(1), 0u);
        sim::Conference conf = world.AddConference({.engine = engine});
        Join(conf.Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(SDKERR_E2EE_SELF_TEST)));
        EXPECT_FALSE(conf.User().IsPresent());

        ASSERT_EQ(Devices().EnableE2EE(0), 0u);
        Join(conf.Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_NE(Devices().EnableE2EE(1), 0u) << "this conference has none";
        Leave();
    }
    Devices().SetPrivateE2EENotifyCallback(nullptr);

    world.ClearCalls();
    world.RefuseNext("registerPacketFrameObserver", 5);
    EXPECT_NE(OnLogic([] { return NMXAdaptor::EnableE2EE(1, false); }), 0u);
    EXPECT_THAT(world.Calls("enableSrtp"), IsEmpty()) << "the transport's own encryption stays";
}

TEST_P(DevicesOnEachEngine, OpenForACreatorOnceThereIsAConference) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    world.SetEngineOfNew(GetParam());
    login.LogIn();
    tagQvoCreateConfInfo info{};
    info.mediaType = 21;  // with video
    world.ClearCalls();
    world.FailNext("create_conf", 5);
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    sim::Settle();
    EXPECT_EQ(Last("SetVideoDevice"), "never");
    EXPECT_EQ(qvo_conf_create_conf(&info), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 1");
}

TEST_P(DevicesOnEachEngine, CloseWhenTheUserLeaves) {
    const auto areClosed = [this] {
        const bool isCameraClosed = Last(isNmx ? "enableLocalVideo" : "pushLocalVideo") == "0";
        return isCameraClosed && Last("adjustRecordingVolume") == "0";
    };
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    Enter(GetParam(), open);
    EXPECT_FALSE(areClosed());
    Leave();
    EXPECT_TRUE(areClosed());

    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 500ms);
    qvo_conf_join_by_confid(world.AddConference({.engine = GetParam()}).Id().c_str(), "", &open);
    sim::Settle();
    EXPECT_FALSE(areClosed());
    Leave();
    EXPECT_TRUE(areClosed()) << "on the way in";

    if (isNmx) {
        for (int i = 0; i < 3; ++i) world.FailNext("joinRoom", 5);  // other servers are tried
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
    EXPECT_TRUE(areClosed()) << "back at the door";
    hanna.LetIn(conf.User());
    sim::Settle();
    EXPECT_FALSE(areClosed());
    EXPECT_FALSE(IsMuted(conf));
    Leave();

    sim::Conference guarded = Enter(GetParam(), open);
    sim::Participant hugo = guarded.Join({.name = "Hugo", .role = sim::Role::Host});
    oko_confctrl_open_waiting_room(hugo.Handle(), 1);
    sim::Settle();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    ASSERT_TRUE(guarded.User().IsWaiting());
    EXPECT_TRUE(areClosed()) << "at the door after a break";
    hugo.LetIn(guarded.User());
    sim::Settle();
    EXPECT_FALSE(areClosed());
    Leave();

    Enter(GetParam(), open);
    for (int i = 0; i < 3; ++i) world.FailNext("get_conf_authinfo", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), Contains("OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
    EXPECT_TRUE(areClosed()) << "without a way back";

    Enter(GetParam(), open);
    world.DelayNext("join_conf", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Leave();
    EXPECT_TRUE(areClosed()) << "without a connection";
}

}  // namespace
