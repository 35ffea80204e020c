// What the user hides is never seen: the room behind a virtual background, and everything but the
// application's own pictures.

#include <fstream>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "nmx_sdk/event_handler.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/nmx.h"
#include "support/engines.h"
#include "support/temp_folder.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;

// Most checks here read the calls recorded at the simulated engine instead of asking the library.
// The library's own idea of the camera could be wrong while the engine goes on filming.
class HiddenUser : public DevicesOnEachEngine {
protected:
    static constexpr tagQvoConfAdvanceSet kWithCamera{.isOpenCam = 1};

    // The model paths go in before the background is switched on, because the background needs the
    // model. Both results are dropped: some tests run where the model cannot be used, so callers
    // have to look at the camera or the notifications.
    static void HideRoom() {
        const tagQvoVirtualBackgroundModelPaths models{
            .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
        qvo_set_virtual_background_model_path(&models);
        qvo_conf_set_virtual_background(1, "/beach.png");
    }
    // Waits until pending work is done, so that the last recorded call is the final one. The
    // engines use opposite signs: NMX films after muteLocalVideo 0, the RTC engine after
    // pushLocalVideo 1. An engine that was told neither counts as not filming.
    bool IsFilming() {
        sim::Settle();
        return isNmx ? Last("muteLocalVideo") == "0" : Last("pushLocalVideo") == "1";
    }
    /// Otherwise the RTC engine sends the camera's picture.
    bool HasPictureSinceOpening() {
        bool hasPicture = false;
        // The order of the calls decides. pushLocalVideo 1 followed by setExtCaptureInput gives
        // true, while setExtCaptureInput followed by pushLocalVideo gives false, whatever the
        // argument of the push.
        for (const sim::Call& call : world.Calls()) {
            if (call.operation == "setExtCaptureInput") hasPicture = true;
            if (call.operation == "pushLocalVideo") hasPicture = false;
        }
        return hasPicture;
    }
    static std::string Background(tagQvoBgTypeErr state) {
        return "OnVirtualBackgroundErrorNotify " + std::to_string(state);
    }
    static int ShowOwnPicture() {
        // One and a half bytes per pixel: 320 * 240 * 3 / 2 = 115200 bytes, all zero. The size is
        // passed next to the width and height, so the three have to be changed together.
        std::vector<unsigned char> pixels(320 * 240 * 3 / 2);
        const tagQvoVideoFrameType type{.format = 1, .width = 320, .height = 240};
        return qvo_media_set_ext_capture_input(&type, pixels.data(), static_cast<uint32_t>(pixels.size()));
    }
};

/// The model cannot be used on the RTC engine, or on a computer that is not able to.
TEST_P(HiddenUser, CameraStaysClosedWhereTheRoomCannotBeHidden) {
    // On NMX the missing ability arrives as an event, which has to be handled before the
    // background is asked for. The RTC engine needs no such preparation.
    if (isNmx) sim::RaiseNmxEvent([](auto& handler) { handler.onBackGroundProcessAbilityNotify(0); });
    sim::Settle();
    HideRoom();
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &kWithCamera);
    EXPECT_THAT(AllHeard(), testing::AllOf(Contains(Background(QVO_BG_NOT_LOADED)).Times(1),
                                           Contains("OnCameraStateNotify 0")));
    EXPECT_FALSE(IsFilming());
    // An attempt by hand gets an error code and one more notification. The list heard before was
    // emptied by the check above, so this one must be new.
    EXPECT_EQ(qvo_media_set_video_switch(1), static_cast<int>(SDKERR_MEDIA_NOT_READY));
    EXPECT_THAT(AllHeard(), Contains(Background(QVO_BG_NOT_LOADED)));
    EXPECT_FALSE(IsFilming());

    EXPECT_EQ(qvo_conf_set_virtual_background(0, ""), 0);
    EXPECT_FALSE(IsFilming()) << "the user has not asked for that";
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_TRUE(IsFilming());
    // This time the camera is running when the impossible background is asked for. It has to
    // close, since the engine would otherwise go on sending the room.
    qvo_conf_set_virtual_background(1, "/beach.png");
    EXPECT_FALSE(IsFilming()) << "hidden in the conference";
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

/// The second round begins with the camera open.
TEST_P(HiddenUser, CameraWaitsForTheApplicationsFirstPicture) {
    for (const bool isSetBefore : {true, false}) {
        SCOPED_TRACE(isSetBefore);
        if (isSetBefore) {
            // Nobody is in a conference yet, so a refusal by the engine must not reach the
            // application: the request below still returns 0.
            if (isNmx) world.RefuseNext("setExternalVideoCapture", 7);
            EXPECT_EQ(qvo_media_set_external_capture(1), 0);
        }
        const sim::Conference conf = Enter(GetParam(), kWithCamera);
        if (!isSetBefore) {
            EXPECT_TRUE(IsFilming());
            qvo_media_set_external_capture(1);
        }
        // The NMX engine sends no picture of the camera, although the camera is open.
        EXPECT_EQ(IsFilming(), isNmx);
        AllHeard();
        // A refused picture does not count as the first one. The application gets the engine's 7
        // back, and the state of the camera is neither changed nor reported.
        world.RefuseNext("setExtCaptureInput", 7);
        EXPECT_EQ(ShowOwnPicture(), 7);
        EXPECT_EQ(IsFilming(), isNmx) << "without a picture, the RTC engine sends the camera's";
        EXPECT_THAT(AllHeard(), testing::Not(Contains(testing::HasSubstr("OnCameraStateNotify"))));
        EXPECT_EQ(ShowOwnPicture(), 0);
        EXPECT_TRUE(IsFilming());
        EXPECT_TRUE(HasPictureSinceOpening());
        // On the RTC engine the camera opens with this picture, which is reported once. On NMX it
        // has been open since the join, so there is nothing new to report.
        EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 1").Times(isNmx ? 0 : 1));
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1);
        // This also prepares the second round, which has to start with the camera's own pictures.
        qvo_media_set_external_capture(0);
        EXPECT_TRUE(IsFilming());
        // The helper is reset by pushLocalVideo, the RTC engine's call, so its answer means
        // nothing for NMX here.
        EXPECT_FALSE(!isNmx && HasPictureSinceOpening()) << "the camera's pictures have to be sent again";
        Leave();
    }
}

/// The engine cannot open the camera when the application's pictures end.
TEST_P(HiddenUser, CameraThatCannotFollowOwnPicturesIsShownAsClosed) {
    if (isNmx) GTEST_SKIP() << "this engine keeps the camera open meanwhile";
    const sim::Conference conf = Enter(GetParam(), kWithCamera);
    qvo_media_set_external_capture(1);
    EXPECT_EQ(ShowOwnPicture(), 0);
    AllHeard();
    // Going back to the camera needs the device again, and one refusal of it must be enough to
    // show the camera as closed to the application and to the participants.
    world.RefuseNext("SetVideoDevice", 5);
    qvo_media_set_external_capture(0);
    EXPECT_FALSE(IsFilming());
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
}

ON_EACH_ENGINE(HiddenUser);

// Adds nothing to its base, but is a suite of its own because gtest assigns parameters by suite.
// So the tests that need a working background model can run on NMX alone, while those of
// HiddenUser run on both engines.
class HiddenRoom : public HiddenUser {};

/// An engine may refuse to close a camera that is closed, which is then tried again.
TEST_P(HiddenRoom, CameraWaitsForTheModel) {
    for (const bool isOpenedLater : {false, true}) {
        SCOPED_TRACE(isOpenedLater);
        world.DelayNext("loadBackgroundProcessModel", 20s);
        HideRoom();
        const sim::Conference conf = Enter(GetParam(), {.isOpenCam = !isOpenedLater});
        if (isOpenedLater) {
            // The plan names the argument too. It therefore hits the call that closes the camera
            // and leaves the opening call, muteLocalVideo 0, untouched.
            world.RefuseNext("muteLocalVideo 1", 7);
            // The request is accepted although the camera stays closed: it is kept until the model
            // is there.
            EXPECT_EQ(qvo_media_set_video_switch(1), 0);
        }
        EXPECT_FALSE(IsFilming());
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
        AllHeard();
        // The two waits add up to the 20 s by which the model is delayed: 6 s + 14 s.
        OutcomesAfter(6s);
        sim::Clock::Advance(14s);
        EXPECT_THAT(AllHeard(),
                    testing::IsSupersetOf({std::string("OnCameraStateNotify 1"), Background(QVO_BG_READY)}));
        EXPECT_TRUE(IsFilming());
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1);
        // The next round has to load the model afresh, or the planned delay would find no load to
        // hold up. So the background is switched off, and a conference without it follows.
        qvo_conf_set_virtual_background(0, "");
        Leave();
        Enter(GetParam());  // its end unloads the model
        Leave();
    }
}

TEST_P(HiddenRoom, CameraOpenedInPowerSavingModeWaitsForTheModelOverABreak) {
    Enter(GetParam());
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    OutcomesAfter(3s);
    world.DelayNext("loadBackgroundProcessModel", 20s);
    HideRoom();
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    // The rejoin starts while the model is still loading, so the wish for an open camera has to
    // outlive both the old media room and the new join.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(3s);
    EXPECT_FALSE(IsFilming());
    // With the 3 s before, 23 s have passed since the rejoin, more than the 20 s delay. The camera
    // must open without a second request.
    OutcomesAfter(20s);
    EXPECT_TRUE(IsFilming());
}

/// Each failure closes the camera. The user can try again.
TEST_P(HiddenRoom, CameraClosesWhenTheBackgroundFails) {
    HideRoom();
    Enter(GetParam(), kWithCamera);
    EXPECT_TRUE(IsFilming());
    world.RefuseNext("setVirtualBackground", 7);
    qvo_conf_set_virtual_background(1, "/office/missing.png");
    EXPECT_FALSE(IsFilming());
    EXPECT_THAT(AllHeard(),
                testing::IsSupersetOf({std::string("OnCameraStateNotify 0"), Background(QVO_BG_FAILED_8)}));
    // The state can be asked for as well as heard, and both ways have to tell the same failure.
    tagQvoBgTypeErr state{};
    qvo_conf_get_backgroud_process_result(&state);
    EXPECT_EQ(state, QVO_BG_FAILED_8);
    EXPECT_EQ(qvo_media_set_video_switch(1), 0) << "the picture is there again";
    EXPECT_TRUE(IsFilming());

    // Several loads are refused in advance, so that attempts to bring the lost model back fail too
    // and cannot open the camera again before the check.
    for (int i = 0; i < 4; ++i) world.RefuseNext("loadBackgroundProcessModel", 5);
    sim::RaiseNmxEvent([](auto& handler) { handler.onBackGroundProcessResultNotify(QVO_BG_FAILED_7); });
    EXPECT_FALSE(IsFilming()) << "the engine has lost the model";
    EXPECT_THAT(AllHeard(), Contains(Background(QVO_BG_FAILED_7)));
}

/// The application writes each new picture into the same file.
TEST_P(HiddenRoom, CameraClosesWhenANewPictureInTheSameFileIsRefused) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/mine.png";
    const auto show = [&](const std::string& picture) {
        // The stream is a temporary that closes at the end of this statement, so the picture is
        // completely written before the library is given the path.
        std::ofstream(path) << picture;
        qvo_conf_set_virtual_background(1, path.c_str());
    };
    HideRoom();
    show("a beach");
    Enter(GetParam(), kWithCamera);
    world.RefuseNext("setVirtualBackground", 7);
    qvo_conf_set_virtual_background(1, path.c_str());
    EXPECT_TRUE(IsFilming()) << "the engine shows this picture already";
    // Planned once more, because the call above may have used up the first refusal.
    world.RefuseNext("setVirtualBackground", 7);
    // The path is the same as before, so nothing but the file's contents tells that this is
    // another picture.
    show("another beach");
    EXPECT_FALSE(IsFilming());
    EXPECT_THAT(AllHeard(), Contains("OnCameraStateNotify 0"));
}

/// After a refused change, the engine may show the room.
TEST_P(HiddenRoom, CameraStaysClosedIfTheFormerBackgroundIsRefusedAsWell) {
    HideRoom();
    Enter(GetParam(), kWithCamera);
    // Far more refusals than the two requests below should need. The argument 1 limits them to
    // switching a background on.
    for (int i = 0; i < 50; ++i) world.RefuseNext("setVirtualBackground 1", 7);
    qvo_conf_set_virtual_background(1, "/office/missing.png");
    qvo_conf_set_virtual_background(1, "/beach.png");
    EXPECT_NE(qvo_media_set_video_switch(1), 0);
    EXPECT_FALSE(IsFilming());
}

/// What the engine has accepted holds, also if it refuses to set it once more.
TEST_P(HiddenRoom, CameraStaysOpenWhileTheEngineHides) {
    HideRoom();
    for (const char* repetition : {"setVirtualBackground 1", "setExternalVideoCapture 1"}) {
        for (int i = 0; i < 50; ++i) world.RefuseNext(repetition, 1);
        const sim::Conference conf = Enter(GetParam(), kWithCamera);
        EXPECT_TRUE(IsFilming()) << repetition;
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1) << repetition;
        Leave();
        qvo_conf_set_virtual_background(0, "");
        // Sets up the second round, in which the application's pictures hide the room in place of
        // the background. The result must be 0: the engine has to accept this before the refusals
        // begin.
        EXPECT_EQ(qvo_media_set_external_capture(1), 0);
    }
}

/// The computer, or its driver, may be another one by now.
TEST_P(HiddenRoom, AbilityIsAskedForAgainInTheNextProcess) {
    // Leaves behind what an earlier process would have stored on a computer without the ability.
    // The background must work all the same, so the stored 0 must not decide.
    OnLogic([] { return DeviceManager::GetInstance().SaveVirtualBackgroundProcessAbilityToDB(0); });
    HideRoom();
    Enter(GetParam(), kWithCamera);
    EXPECT_TRUE(IsFilming());
}

ON_NMX(HiddenRoom);

}  // namespace
