// Cameras, previews and the window with the user's picture through whole meetings, on both media engines.

#include "confctrl/CallConfController.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/stats.h"
#include "nmx_sdk/video.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/device_mgr.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/devices.h"
#include "util/PublicUtil.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// Takes cameras, previews and the user's window through joins, breaks, waiting rooms and role
// changes while the engine refuses single operations. A test enters a simulated conference, queues
// refusals or delays in world, calls the public functions, and compares three views: the
// notifications, the servers' participant record and the calls the engine got. AllHeard() empties
// the notifications, so a bare call to it marks where the next expectation begins to count;
// world.ClearCalls() does the same for engine calls. A delayed join_conf holds a break open while
// the test acts.
TEST_P(DevicesOnEachEngine, CameraOpenedByTheJoinIsReportedOnce) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1").Times(1));
}

TEST_P(DevicesOnEachEngine, CameraIsReportedOpenOnlyWhileSendingVideo) {
    const sim::Conference conf = Enter(GetParam());
    AllHeard();
    world.RefuseNext("SetVideoDevice", 5);
    // The engine's code is returned with an offset: its 5 becomes SDKERR_ENGINE_BASE + 5.
    EXPECT_EQ(qvo_media_set_video_switch(1), static_cast<int>(SDKERR_ENGINE_BASE + 5));
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_NE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);

    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1"));
    // The failed closing must not be reported, because the application would then show a closed
    // camera while others still see the user.
    RefuseToCloseCamera();
    EXPECT_NE(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0")))
        << "the engine still sends the user's video";
}

/// The engine refuses to change to a camera, and also to close the one that it films with.
TEST_P(DevicesOnEachEngine, CameraIsReportedClosedOnlyOnceTheEngineHasClosedIt) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    RefuseToCloseCamera(2);
    EXPECT_NE(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0")));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    // The library repeats the closing as time passes. Settle() between the two steps lets the work
    // started by the first finish before the clock moves on.
    sim::Clock::Advance(std::chrono::seconds(5));
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(5));
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
}

/// The engine refuses to close the camera, and the connection breaks before the library tries again.
TEST_P(DevicesOnEachEngine, CameraStaysClosedAfterABreakIfTheEngineRefusedToCloseIt) {
    // The closing must outlast the break, unless the user opens the camera again during it. Both
    // outcomes are checked with the same steps.
    for (const bool isOpenedAgain : {false, true}) {
        const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
        RefuseToCloseCamera();
        EXPECT_NE(qvo_media_set_video_switch(0), 0);
        // Holds the break open for 2 seconds, so that the optional opening below falls into it.
        world.DelayNext("join_conf", std::chrono::seconds(2));
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        if (isOpenedAgain) qvo_media_set_video_switch(1);
        for (int i = 0; i < 3; ++i) OutcomesAfter(std::chrono::seconds(2));
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), isOpenedAgain);
        // The two operations have opposite meanings. If the camera was opened again, NMX must end
        // with muteLocalVideo 0 and RTC with pushLocalVideo 1; if not, with 1 and 0.
        EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isOpenedAgain == isNmx ? "0" : "1");
        Leave();
    }
}

/// The next media room begins while the engine still refuses to close the camera.
TEST_P(DevicesOnEachEngine, CameraThatFilmsInTheNextMediaRoomIsShownAsOpen) {
    // A null function stands for leaving and entering another conference.
    const std::pair<const char*, void (*)()> kRooms[] = {
        {"rejoin",
         [] { OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); }},
        {"next conference", nullptr},
    };
    for (const auto& [name, rejoin] : kRooms) {
        SCOPED_TRACE(name);
        sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
        // Enough refusals to last beyond the change of rooms, so that the camera still films when
        // the next one begins.
        RefuseToCloseCamera(9);
        EXPECT_NE(qvo_media_set_video_switch(0), 0);
        if (rejoin) {
            rejoin();
            Outcomes();
        } else {
            Leave();
            // Entered without asking for a camera. If one is shown as open, it can only be the one
            // that the engine did not close.
            conf = Enter(GetParam());
        }
        const auto isShownAsOpen = [] {
            tagQvoDeviceInfoNotify cameras{};
            EXPECT_EQ(qvo_media_get_devices(QVO_DEVICE_CAMERA, &cameras), 0);
            return !cameras.isClosed;
        };
        EXPECT_TRUE(isShownAsOpen());
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
        AllHeard();
        // Gives the library 50 seconds in ten steps to repeat the closing until the refusals are
        // used up.
        for (int i = 0; i < 10; ++i) {
            sim::Clock::Advance(5s);
            sim::Settle();
        }
        EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
        EXPECT_FALSE(isShownAsOpen());
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, CameraClosesAlsoIfThePlaceholderPictureIsRefused) {
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    // The operation that sets the placeholder has another name on each engine. Its failure must
    // not turn the closing into an error, since the camera itself is closed.
    world.RefuseNext(isNmx ? "setVideoMuteImage" : "setVideoPaddingImage", 5);
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

TEST_P(DevicesOnEachEngine, FailedCameraIsShownAsClosedUntilItWorks) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    const auto isSeenOpen = [&] {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    AllHeard();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    EXPECT_FALSE(isSeenOpen());
    // State 2 tells a failed camera from one that the user closed, which is reported as 0.
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 2"));
    sim::Clock::Advance(1min);  // long enough for all repeated reports to the servers
    EXPECT_FALSE(isSeenOpen());
    // Another camera must not take over from the failed one, and the application must not hear of
    // any change.
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_FALSE(isSeenOpen());
    EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnCameraStateNotify"))));
    // Code 0 makes the camera work again. It opens without the user, who never closed it.
    sim::FailDevice(sim::DeviceKind::Camera, 0);
    EXPECT_TRUE(isSeenOpen());
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1"));
}

/// The engine had opened it before, which does not count any more.
TEST_P(DevicesOnEachEngine, FailedCameraThatTheEngineRefusesToOpenAgainStaysClosed) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    sim::Settle();
    // The failure has closed the camera. When the engine refuses to open it again, the call must
    // fail and nothing may be reported as open.
    world.RefuseNext("SetVideoDevice", 5);
    EXPECT_NE(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
}

/// The library reads the list only after both events. By then, the camera has another place in it.
TEST_P(DevicesOnEachEngine, FailedCameraStaysInUseWhenItIsPluggedInAgainAtOnce) {
    Enter(GetParam(), {.isOpenCam = 1});
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    sim::Settle();
    // Both changes are made in one call, so that the library cannot read the list between them.
    OnLogic([] {
        sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
        sim::PlugDevice(sim::DeviceKind::Camera, "Camera 1");
    });
    sim::Settle();
    tagQvoDeviceInfoNotify cameras{};
    EXPECT_EQ(qvo_media_get_devices(QVO_DEVICE_CAMERA, &cameras), 0);
    // Compares the name and not the index, because the camera has moved to another place in the
    // list.
    EXPECT_STREQ(cameras.devices[cameras.curUsingIndex].name, "Camera 1");
}

TEST_F(DevicesInMeetings, CameraIsShownAsOpenWhenItCapturesAgain) {
    using namespace sorvik::nmx;
    const sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    // Calls the library's adaptor directly with a state, as the engine would, and returns whether
    // the servers then show the camera as open.
    const auto isSeenAfter = [&](SRTCLocalVideoStreamState state, SRTCLocalVideoStreamStateReason reason) {
        GetNMXNotifyAdaptor().onLocalVideoStateChanged(state, reason, "id:Camera 1");
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    EXPECT_FALSE(isSeenAfter(SRTC_LOCAL_VIDEO_FAILED, SRTC_LOCAL_VIDEO_REASON_IN_USE));
    // No call by the user comes in between: the report that the camera captures again is enough to
    // show it as open.
    EXPECT_TRUE(isSeenAfter(SRTC_LOCAL_VIDEO_CAPTURING, SRTC_LOCAL_VIDEO_REASON_OK));
}

/// Only the preview fails, because the conference uses the camera.
TEST_F(DevicesInMeetings, FailedPreviewKeepsTheCameraOpenInTheConference) {
    const sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    // Has isPreview set, so the error concerns the preview and must leave the conference's camera
    // open on the servers.
    const sorvik::nmx::tagNmxCameraStatusInfo refused{.isPreview = 1, .cameraIndex = 0, .errorCode = 5};
    GetNMXNotifyAdaptor().onCameraStatus(&refused);
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

TEST_P(DevicesOnEachEngine, FailureOfACameraIsReportedOnce) {
    Enter(MediaEngine::Rtc);  // starts the RTC engine as well
    Leave();
    Enter(GetParam(), {.isOpenCam = 1});
    AllHeard();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    // The RTC engine has been started beside the engine under test, and both may notice the same
    // failure. Times(1) demands exactly one report.
    EXPECT_THAT(AllHeard(), Contains(testing::StartsWith("OnCameraStartResult")).Times(1));
}

TEST_P(DevicesOnEachEngine, CameraClosedInTheWaitingRoomIsReported) {
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0")) << "the state was not reported before";
    const sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    AllHeard();
    // State 0 was already reported when Camera 3 was plugged in. The closing must be reported all
    // the same, so a comparison with that older report would be wrong.
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

TEST_P(DevicesOnEachEngine, CallAcceptedWithoutVideoOpensNoCamera) {
    Enter(GetParam());
    // The camera is open in the conference before the call. That wish must not carry over to a
    // call accepted without video.
    EXPECT_EQ(qvo_media_set_video_switch(1), SDKERR_SUCCESS);
    Leave();
    sim::Conference call = world.AddConference({.engine = GetParam()});
    call.CallUser("Olivia");
    sim::Settle();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_EQ(call.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
}

TEST_P(DevicesOnEachEngine, RoleChangeDoesNotReportAMissingCameraAgain) {
    sim::Conference conf = Enter(GetParam());
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 2"));
    sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    // Goes to the audience and back, because either change could make the library report the
    // camera's state afresh.
    for (const auto role : {sim::Role::Audience, sim::Role::Attendee}) {
        host.SwitchRole(conf.User(), role);
        EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnCameraStateNotify"))));
    }
}

/// Otherwise the camera would send again when the user becomes a panelist.
TEST_P(DevicesOnEachEngine, RefusedClosingIsRepeatedForAUserMovedToTheAudience) {
    const std::string operation = isNmx ? "muteLocalVideo" : "pushLocalVideo";
    sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    sim::Settle();
    world.ClearCalls();
    // The move to the audience closes the camera, and the engine refuses just that closing.
    RefuseToCloseCamera();
    host.SwitchRole(conf.User(), sim::Role::Audience);
    OutcomesAfter(20s);
    // Stops the test here if there was no call, since the next line reads the call's arguments.
    ASSERT_TRUE(world.LastCall(operation));
    EXPECT_EQ(world.LastCall(operation)->args.back(), isNmx ? "1" : "0");
    // The first call was refused, so at least a second one is needed to close the camera.
    EXPECT_GT(world.Calls(operation).size(), 1u);
    EXPECT_FALSE(DeviceManager::GetInstance().m_camDetail.IsOpen());
}

TEST_P(DevicesOnEachEngine, MissingCameraIsNeverReportedClosedDuringARejoin) {
    Enter(GetParam());
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    sim::Settle();
    // Keeps the rejoin unfinished while the user closes a camera that is not there.
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    AllHeard();
    // The call succeeds, as nothing is left to close. Reporting 0 would hide from the user that
    // the camera is missing.
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0")));
}

TEST_P(DevicesOnEachEngine, CameraUnpluggedInABreakIsClosedAfterIt) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    sim::Settle();
    // A camera is present again when the break ends. The user did not choose it, so it must not
    // start filming in place of the lost one.
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    OutcomesAfter(5s);
    // Without this, a user who had dropped out of the conference could pass the check for a closed
    // camera.
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "1" : "0");
}

/// The user relies on the shown state when deciding whether to join without being seen.
TEST_P(DevicesOnEachEngine, CameraOpenedWhileWaitingStaysOpenWhenAnotherAppears) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1"));
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    // The new camera must not reset the wish. The user would otherwise be let in with a state
    // other than the one shown.
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 0")));
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

/// The user's last wish replaces earlier ones of the user, but not a host's ban on cameras.
TEST_P(DevicesOnEachEngine, CameraOpenedWhileWaitingClosesIfCamerasAreForbidden) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowOpenCamera, 0);
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    sim::Settle();
    // Succeeds although cameras are forbidden, because the user is still waiting. The ban takes
    // effect when the host lets the user in.
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
}

TEST_P(DevicesOnEachEngine, CameraThatFailedBeforeAJoinOpensAfterIt) {
    Enter(GetParam());  // starts the engine
    Leave();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    sim::Settle();
    // Both refusals stand for attempts made too early. The library has to ask again in the media
    // room for the camera to open.
    for (int i = 0; i < 2; ++i)
        world.RefuseNext("SetVideoDevice", 5);  // the engine accepts it only in the media room
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    sim::Clock::Advance(1min);
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

/// As with microphone and speaker, the engine is asked again in the media room.
TEST_P(DevicesOnEachEngine, CameraRefusedEarlyOpensInTheMediaRoom) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    // The media room is reached 2 seconds late, so the user opens the camera after joining but
    // before the room is ready.
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 2s);
    Join(conf.Id());
    sim::Settle();
    world.RefuseNext("SetVideoDevice", 5);
    // Returns 0 in spite of the engine's refusal, because the attempt is made again in the media
    // room.
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_THAT(OutcomesAfter(3s), Contains("OnJoinConfSuccess"));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
}

/// The servers' list that reports the open camera still shows the user as muted.
TEST_P(DevicesOnEachEngine, HostCanOpenCameraAndMicrophoneAfterMutingAll) {
    sim::Conference conf = Enter(GetParam());
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    // The user has to be a host to mute all participants.
    host.MakeHost(conf.User());
    sim::Settle();
    EXPECT_EQ(qvo_conf_mute_all(1, 1), 0);
    EXPECT_TRUE(IsMuted(conf));
    // Both devices are opened in one call, so the servers' list about the camera may arrive when
    // the microphone is already open. It must not close the microphone again.
    OnLogic([] {
        DeviceManager::GetInstance().OpenCamera(kDeviceOpen, true);
        CallConfController::GetInstance().MuteSelf(0, 1);
    });
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, CameraOpenedInPowerSavingModeSurvivesABreak) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    const auto isSeen = [&] {
        Outcomes();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_FALSE(isSeen()) << "the power-saving mode switches it off";
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_TRUE(isSeen());
    // The rejoin happens while the power-saving mode is still on. It must keep the user's later
    // wish and not switch the camera off again.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_TRUE(isSeen()) << "after a break";
}

/// Saving power switches the virtual background off. It must be back before the camera sends any picture.
TEST_F(DevicesInMeetings, VirtualBackgroundHidesTheRoomInEveryRunningMode) {
    // Goes through the recorded calls in order and remembers any moment at which the camera sent
    // without a background. With muteLocalVideo 0 followed by setVirtualBackground 1, the first
    // call already makes isSeen true, and the second cannot undo it.
    const auto isRoomSeen = [this] {
        bool isFilming = false;
        bool isHidden = false;
        bool isSeen = false;
        for (const sim::Call& call : world.Calls()) {
            if (call.operation == "muteLocalVideo") isFilming = call.args[0] == "0";
            if (call.operation == "setVirtualBackground") isHidden = call.args[0] != "0";
            isSeen |= isFilming && !isHidden;
        }
        return isSeen;
    };
    const auto choose = [this](QVOSDK::tagConfRunningMode mode) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetConfRunningMode(mode); });
        Outcomes();
    };
    const auto openCamera = [] {
        EXPECT_EQ(qvo_media_set_video_switch(1), 0);
        sim::Settle();
    };
    const tagQvoConfAdvanceSet withCamera{.isOpenCam = 1};
    // Each story starts in an NMX conference in power-saving mode with the background switched
    // off, and has to end with the camera sending and the background back.
    const std::pair<const char*, std::function<void()>> kStories[] = {
        {"opened in power-saving mode", openCamera},
        {"opened when the mode is normal again",
         [&] {
             choose(QVOSDK::CONF_RUNNING_NORMAL);
             openCamera();
         }},
        {"in the next conference, in power-saving mode",
         [&] {
             Leave();
             Enter(MediaEngine::Nmx, withCamera);
         }},
        {"in the next conference, after the mode was changed outside conferences",
         [&] {
             Leave();
             choose(QVOSDK::CONF_RUNNING_NORMAL);
             Enter(MediaEngine::Nmx, withCamera);
         }},
        {"after a conference on the other engine",
         [&] {
             Leave();
             Enter(MediaEngine::Rtc, withCamera);
             Leave();
             Enter(MediaEngine::Nmx, withCamera);
         }},
    };
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    // Set only once, before the first conference. The library has to remember it through all
    // stories.
    qvo_conf_set_virtual_background(1, "/beach.png");
    for (const auto& [name, story] : kStories) {
        SCOPED_TRACE(name);
        Enter(MediaEngine::Nmx, withCamera);
        choose(QVOSDK::CONF_RUNNING_SAVING);
        EXPECT_EQ(Last("setVirtualBackground"), "0") << "the power-saving mode switches it off";
        story();
        EXPECT_EQ(Last("muteLocalVideo"), "0");
        EXPECT_EQ(world.LastCall("setVirtualBackground")->args,
                  (std::vector<std::string>{"1", "/beach.png"}));
        Leave();
        // Leaves the power-saving mode, so that the next story begins under the same conditions.
        choose(QVOSDK::CONF_RUNNING_NORMAL);
    }
    // Checked once at the end. The calls were not cleared in between, so this covers all stories
    // and the changes between them.
    EXPECT_FALSE(isRoomSeen());
}

TEST_P(DevicesOnEachEngine, FaceBeautyReturnsWithTheNormalRunningMode) {
    const char* const beauty = isNmx ? "setVideoBeauty" : "SetVideoBeauty";
    // The mode returns to normal either inside the conference or between two conferences.
    for (const bool isChangedInside : {true, false}) {
        Enter(GetParam());
        qvo_conf_set_face_beauty(1);
        OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
        Outcomes();
        EXPECT_EQ(Last(beauty), "0");
        if (!isChangedInside) Leave();
        OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL); });
        Outcomes();
        // If the mode changed outside, the engine can get the effect again only with the next
        // conference.
        if (!isChangedInside) Enter(GetParam());
        EXPECT_EQ(Last(beauty), "1") << isChangedInside;
        Leave();
    }
}

/// The engine may film with the other camera although it has refused it.
TEST_P(DevicesOnEachEngine, FailedChangeOfCameraReturnsToTheFormerOne) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1});
    // Refuses the given number of camera changes and returns the state on the servers. With 1,
    // only the other camera is refused and the former one opens again, giving 1. With 2, the
    // return to the former one fails as well, giving 0.
    const auto chooseOther = [&](int refusals) {
        for (int i = 0; i < refusals; ++i) world.RefuseNext("SetVideoDevice", 5);
        EXPECT_NE(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
        AllHeard();
        // The last camera asked for is the former one in both cases, even when the engine refuses
        // it too.
        EXPECT_EQ(Last("SetVideoDevice"), "id:Camera 1");
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState);
    };
    world.ClearCalls();
    EXPECT_EQ(chooseOther(1), 1u);
    const auto closings = world.Calls(isNmx ? "muteLocalVideo" : "pushLocalVideo");
    // The camera has to be closed on the way back, although it is open again in the end.
    EXPECT_THAT(closings, Contains(testing::Field(&sim::Call::args, ElementsAre(isNmx ? "1" : "0"))))
        << "the engine may refuse to open what it still films with";
    EXPECT_EQ(chooseOther(2), 0u) << "the engine refuses the former camera as well";
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "1" : "0");
}

/// The engine may accept the camera only in the media room, which the first attempt to rejoin does not reach.
TEST_P(DevicesOnEachEngine, CameraOpenedDuringARejoinSurvivesTheNextAttempt) {
    for (const bool isRefusedAtFirst : {false, true}) {
        // In the first round the first attempt already fails at join_conf. In the second it fails
        // at the media room, and the engine refuses the camera as well.
        const sim::Conference conf = Enter(GetParam());
        OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
        Outcomes();
        world.LoseNext(!isRefusedAtFirst ? "join_conf" : isNmx ? "joinRoom" : "JoinRoom");
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        if (isRefusedAtFirst) world.RefuseNext("SetVideoDevice", 5);
        // Succeeds even in the round where the engine refuses, since the camera is tried again
        // later.
        EXPECT_EQ(qvo_media_set_video_switch(1), 0);
        if (!isRefusedAtFirst) sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
        // A full minute, so that the lost answer is noticed and the next attempt can finish.
        for (int i = 0; i < 60; ++i) OutcomesAfter(1s);
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u) << isRefusedAtFirst;
        Leave();
    }
}

TEST_F(DevicesInMeetings, PreviewShowsTheCameraChosenOnTheOtherEngine) {
    Enter(MediaEngine::Nmx);
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1);
    Leave();
    Enter(MediaEngine::Rtc);
    // The later choice counts on both engines. If each engine kept its own, the preview would show
    // Camera 2, chosen on NMX.
    qvo_media_set_device_index(QVO_DEVICE_CAMERA, 0);
    Leave();
    SetPreview(kWindow);
    EXPECT_EQ(Last("setPreviewDevice"), "id:Camera 1");
}

TEST_F(DevicesInMeetings, RefusedRestartOfThePreviewIsRepeated) {
    SetPreview(kWindow);
    Enter(MediaEngine::Rtc);
    // The preview rests during the RTC conference and would start again when the user leaves. This
    // refusal spoils the first attempt.
    world.RefuseNext("startPreview", 7);
    Leave();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
    OutcomesAfter(6s);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

TEST_F(DevicesInMeetings, PreviewStartsWithTheFirstCameraAndAfterChecks) {
    for (const char* camera : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, camera);
    sim::Settle();
    // Without a camera the preview cannot start, but the request is kept and carried out when
    // Camera 3 appears.
    SetPreview(kWindow);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    sim::Settle();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);

    qvo_media_start_camera_check();
    qvo_media_stop_camera_check();
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "after a check";
    // Shows the camera to be shared in a second window. Window 0 ends this, and the user's own
    // preview must then go on.
    Devices().SetCameraSharePreview(kWindow + 1, 0);
    Devices().SetCameraSharePreview(0, 0);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u) << "after the preview of a camera to share";
    Devices().SetCameraSharePreview(kWindow + 1, 0);
    world.ClearCalls();
    world.RefuseNext("stopPreview", 7);
    Devices().SetCameraSharePreview(0, 0);
    // The first call has to take the window away, even though the engine refuses to stop the
    // preview.
    EXPECT_EQ(world.Calls("setVideoWindow").front().args[0], "0")
        << "the application may close that window now";

    // Window 0 withdraws the preview.
    const tagQvoVideoWndBasicInfo none{kPreview, 0, 0, 0};
    world.RefuseNext("stopPreview", 7);
    EXPECT_NE(qvo_conf_set_video_window(1, &none), 0) << "the camera is still open";
    qvo_media_start_camera_check();
    world.RefuseNext("stopPreview", 7);
    // The check ends when no preview is wanted any more, and the engine refuses to stop. The
    // library has to try again instead of returning to the preview.
    qvo_media_stop_camera_check();
    OutcomesAfter(6s);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
}

/// Otherwise the other participants would see another camera.
TEST_F(DevicesInMeetings, ShareRequestedInABreakUsesTheChosenCamera) {
    const sim::Conference conf = world.AddConference({.sharesOverEngine = true});
    Join(conf.Id());
    Outcomes();
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // Index 1 means Camera 2 at this moment. The list changes before the rejoin ends, so the
    // library must keep the camera itself and not its place in the list.
    EXPECT_EQ(qvo_conf_data_start_camera_share(1, 0, 0), 0);
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    sim::UnplugDevice(sim::DeviceKind::Camera, "Camera 1");
    OutcomesAfter(5s);
    const auto shared = world.LastCall("startCameraShareAux");
    // The next line reads the parameters of this call, so the test must stop if there was none.
    ASSERT_TRUE(shared);
    EXPECT_STREQ(shared->As<sorvik::nmx::SRTCCameraShareParam>().cameraName, "Camera 2");
}

/// Outside conferences, the account's engine is in use.
TEST_F(DevicesInMeetings, CameraCheckFollowsTheChosenCameraUntilAJoin) {
    for (const uint32_t engine : {1, 5}) {
        ClientLogin login({.mediaEngine = engine});
        login.LogIn();
        sim::Settle();
        // Starts from the first camera in each round, because the round before has left the second
        // one chosen.
        EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 0), 0);
        EXPECT_EQ(qvo_media_start_camera_check(), 0);
        EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, 1), 0);
        // The running check has to change cameras at once, without being started again.
        EXPECT_EQ(Last("setPreviewDevice"), "id:Camera 2") << engine;
        Enter(MediaEngine::Rtc, {.isOpenCam = 1});
        // The join ends the check, so that it does not compete with the conference for the camera.
        EXPECT_EQ(qvo_media_get_video_preview_state(), 0u) << engine;
        Leave();
    }
}

/// The application does not stop a check that was refused.
TEST_F(DevicesInMeetings, RefusedCameraCheckLeavesNoCameraOpen) {
    for (const bool hasPreview : {false, true}) {
        if (hasPreview) SetPreview(kWindow);
        world.RefuseNext("startCameraCheck", 7);
        EXPECT_NE(qvo_media_start_camera_check(), 0);
        // The refused check must leave things as they were: state 0 without a preview, state 1
        // with one.
        EXPECT_EQ(qvo_media_get_video_preview_state(), uint32_t{hasPreview});
    }
}

TEST_F(DevicesInMeetings, CameraPluggedInOutsideConferencesStaysClosed) {
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    Leave();
    AllHeard();
    // From here on, calls to SetVideoDevice could come only from plugging in the camera. The wish
    // from the former conference must not open it.
    world.ClearCalls();
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    EXPECT_THAT(AllHeard(), Not(Contains("OnCameraStateNotify 1")));
    EXPECT_THAT(world.Calls("SetVideoDevice"), IsEmpty());
}

/// The account uses another engine than the conference.
TEST_F(DevicesInMeetings, PreviewRestartsAfterAMoveToTheWaitingRoom) {
    SetPreview(kWindow);
    sim::Conference conf = Enter(MediaEngine::Rtc);
    sim::Participant hanna = conf.Join({.name = "Hanna", .role = sim::Role::Host});
    // The user gets back to the waiting room in two ways: a host moves the user there, or the room
    // is switched on and a rejoin ends in it.
    const std::function<void()> kWays[] = {
        [&] { hanna.MoveToWaitingRoom(conf.User()); },
        [&] {
            conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            OutcomesAfter(std::chrono::seconds(3));
        },
    };
    for (const auto& sendBack : kWays) {
        // While the user is in the conference, the preview is off. This also shows that LetIn() at
        // the end of the former round has stopped it again.
        EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
        sendBack();
        sim::Settle();
        EXPECT_TRUE(conf.User().IsWaiting());
        EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
        hanna.LetIn(conf.User());
        sim::Settle();
    }
}

/// The account's engine cannot show a preview.
TEST_F(DevicesInMeetings, PreviewContinuesAfterAMoveToTheWaitingRoom) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(MediaEngine::Rtc)});
    login.LogIn();
    AllHeard();
    SetPreview(kWindow);
    sim::Conference conf = Enter(MediaEngine::Nmx);
    // The preview stays on when the user enters the conference, and the move to the waiting room
    // must not end it.
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
    conf.Join({.name = "Hanna", .role = sim::Role::Host}).MoveToWaitingRoom(conf.User());
    sim::Settle();
    EXPECT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

TEST_F(DevicesInMeetings, PreviewContinuesWhileACallRings) {
    // Starts the RTC engine before the preview, so that it is already running when the call
    // arrives.
    Enter(MediaEngine::Rtc);
    Leave();
    SetPreview(kWindow);
    world.AddConference({.engine = MediaEngine::Rtc}).CallUser("Olivia");
    AllHeard();
    // Choosing a microphone while the call rings must not disturb the preview.
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

/// While the user is in the audience, there is no picture of the user.
TEST_P(DevicesOnEachEngine, UsersWindowIsFilledAfterLeavingTheAudience) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .isWebinar = true});
    Join(conf.Id());
    Outcomes();
    const tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    // Refused for a user in the audience, but the library keeps the window and hands it to the
    // engine when the user becomes an attendee.
    EXPECT_NE(qvo_conf_set_video_window(1, &own), 0);
    sim::Participant hanna = conf.Join({.name = "Hanna", .role = sim::Role::Host});
    hanna.SwitchRole(conf.User(), sim::Role::Attendee);
    sim::Settle();
    EXPECT_EQ(Last("setVideoWindow"), std::to_string(kWindow));

    hanna.SwitchRole(conf.User(), sim::Role::Audience);
    sim::Settle();
    Leave();
    // Clears the earlier call with the same window, so that the check can only be met by the next
    // conference.
    world.ClearCalls();
    Enter(GetParam());
    EXPECT_EQ(Last("setVideoWindow"), std::to_string(kWindow)) << "in the next conference";
}

/// The RTC engine cannot rotate pictures.
TEST_F(DevicesInMeetings, CameraRotationIsKeptAfterAnRtcConference) {
    const tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    qvo_conf_set_video_window(1, &own);
    qvo_media_set_camera_rotation(3);
    Enter(MediaEngine::Rtc);
    Leave();
    SetPreview(kWindow);
    // The rotation was chosen before the RTC conference. The preview afterwards must still use it.
    EXPECT_EQ(world.LastCall("setCaptureParam")->As<sorvik::nmx::SRTCCaptureParam>().captureRotation, 3u);
}

/// Otherwise a break would turn the picture in the middle of a conference.
TEST_F(DevicesInMeetings, CameraRotationDoesNotChangeInABreak) {
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    const auto turned = [&] {
        sim::Settle();
        const auto param = world.LastCall("setCaptureParam")->As<sorvik::nmx::SRTCCaptureParam>();
        return std::pair(param.captureIndex, param.captureRotation);
    };
    qvo_media_set_camera_rotation(2);
    // Round one chooses camera 1 and expects rotation 2. Its last line sets rotation 0, so round
    // two chooses camera 0 and expects 0. Each pair is read again after a rejoin, which must not
    // change it.
    for (const auto& [camera, rotation] : {std::pair(1U, 2U), std::pair(0U, 0U)}) {
        EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_CAMERA, camera), 0);
        EXPECT_EQ(turned(), std::pair(camera, rotation));
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        EXPECT_EQ(turned(), std::pair(camera, rotation)) << "after a break";
        qvo_media_set_camera_rotation(0);
    }
}

/// The engine gets the orientation of the computer as a rotation of the camera.
TEST_F(DevicesInMeetings, CameraOrientationIsKeptWhenAnotherCameraAppears) {
    OnLogic([] { PublicUtil::SetPlatformType(10); });
    Enter(MediaEngine::Nmx, {.isOpenCam = 1});
    EXPECT_EQ(qvo_media_set_camera_orient(QVO_DEVICE_ORIENT_1), 0);
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 3");
    sim::Settle();
    // The orientation was set for the camera in use. The appearance of Camera 3 must not reset it
    // to 0.
    EXPECT_EQ(world.LastCall("setCaptureParam")->As<sorvik::nmx::SRTCCaptureParam>().captureRotation, 1u);
}

/// The RTC engine has no virtual backgrounds. The user may have chosen one for the conference before.
TEST_F(DevicesInMeetings, MissingVirtualBackgroundIsReported) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    EXPECT_EQ(qvo_conf_set_virtual_background(1, "/beach.png"), 0);
    // RTC comes twice, because the error has to be reported in each such conference and not only
    // after a change of engine. For NMX, Times(0) demands that there is none.
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc, MediaEngine::Rtc}) {
        AllHeard();
        const sim::Conference conf = world.AddConference({.engine = engine});
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
        EXPECT_THAT(AllHeard(),
                    Contains("OnVirtualBackgroundErrorNotify " + std::to_string(QVO_BG_NOT_LOADED))
                        .Times(engine == MediaEngine::Rtc ? 1 : 0));
        Leave();
    }
}

TEST_F(DevicesInMeetings, UsersWindowIsTakenFromItsFormerEngine) {
    tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    Enter(MediaEngine::Rtc);
    qvo_conf_set_video_window(1, &own);
    Leave();
    world.ClearCalls();
    // The window stays the same and only render changes, yet the conference's engine still has to
    // give the window back.
    own.render = 0;
    qvo_conf_set_video_window(1, &own);
    // The calls of both engines are in one list, so their order shows that one engine lets go of
    // the window before the other gets it.
    std::vector<std::string> windows;
    for (const sim::Call& call : world.Calls("setVideoWindow")) windows.push_back(call.args[0]);
    // The conference's engine gives the window back. The account's engine has it for a moment.
    EXPECT_THAT(windows, ElementsAre("0", std::to_string(kWindow), "0"));
}

}  // namespace
