// Conferences whose media run on the RTC engine, as the application sees them.

#include <array>
#include <atomic>

#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "confctrl/RTCConfMediaManager.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/ConfFactory.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/sdk/quality_records.h"
#include "qvo_utils/common_util.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/rtc_user.h"
#include "sim/devices.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;

class RtcMeeting : public RtcUser {
protected:
    static std::string Failed(uint32_t result) { return "OnJoinConfFailed " + std::to_string(result); }
    static std::string Ended(uint32_t result) { return "OnConfEndedNotify " + std::to_string(result); }
    const std::string joined = "OnJoinConfSuccess";

    static tagSDKERR Watch(const QVOSDK::tagGeneralWatchItemParam& item) {
        // The policy is used on the logic thread. The request waits for the result, so the item
        // may be captured by reference.
        return OnLogic([&] {
            std::vector items{item};
            return GetConfFactory()->GetConfObject()->GetConfPolicy()->GeneralWatch(items);
        });
    }
    std::vector<std::string> AllHeard() {
        // Events such as speech or a plugged device are still on their way when the test goes on,
        // so they must arrive before the list is read.
        sim::Settle();
        return application.Heard();
    }
};

TEST_F(RtcMeeting, IsJoinedAndLeft) {
    for (size_t times : {1, 2}) {
        EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre(joined));
        EXPECT_TRUE(conf.User().IsPresent());
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
        EXPECT_FALSE(conf.User().IsPresent());
        // The count runs on over both rounds: each leave asks the engine once, and the second
        // conference starts as cleanly as the first.
        EXPECT_EQ(Args("LeaveRoom").size(), times);
    }
}

/// The four ways to end a cast belong to the NMX engine. On the RTC engine, such a request takes the user out
/// of the conference, although the user is not the host.
TEST_F(RtcMeeting, IsLeftByARequestToEndACast) {
    // Anna takes the role of host, which leaves the user an ordinary member.
    conf.Join({.name = "Anna", .role = sim::Role::Host});
    Join("123");
    Outcomes();
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_PROJECTION_0), SDKERR_SUCCESS);
    // The result differs from SDKERR_LEFT_BY_SELF, which a plain leave reports.
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_CONF_ENDED_UNKNOWN)));
}

TEST_F(RtcMeeting, IsLeftWhenTheEngineCannotJoinTheMediaRoom) {
    // The join has already put the user into the conference when the engine is asked for the media
    // room. On an error the user must be taken out again, and the engine's number reaches the
    // application on top of SDKERR_ENGINE_BASE.
    world.RefuseNext("JoinRoom", 5);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_ENGINE_BASE + 5)));
    EXPECT_FALSE(conf.User().IsPresent());

    world.FailNext("JoinRoom", 7);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_ENGINE_BASE + 7)));
    EXPECT_FALSE(conf.User().IsPresent());

    // The failed attempts must not block the next one.
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(joined));
}

/// The engine reports the join again after it has reconnected by itself.
TEST_F(RtcMeeting, ReportsItsJoinToTheServersOnce) {
    Join("123");
    Outcomes();
    // Removes the report that belongs to the real join, so that anything found below comes from
    // the repeated event.
    world.ClearCalls();
    GetRTCNotifyAdaptor().onJoinRoomSuccess("room", "user");
    sim::Settle();
    EXPECT_THAT(world.Calls("report_joinconf"), testing::IsEmpty());
}

TEST_F(RtcMeeting, NeedsAnEngineWhichCanBeCreatedAgain) {
    const auto create = [](const std::string& folder) {
        return OnLogic([&] { return RTCAdaptor::RtcSetLogParam("/tmp", folder); });
    };
    OnLogic([] { return RTCAdaptor::RTCUnInit(); });
    EXPECT_EQ(Args("release").size(), 1u);
    Join("123");
    // Without an engine the join request itself is still accepted, and the failure arrives as a
    // notification.
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_NO_RTC_ENGINE)));

    // Any function of the library will do here: its address tells GetModulePath which module's
    // folder is wanted.
    const void* lowerLibrary = reinterpret_cast<const void*>(&oko_confctrl_init);
    const std::string folder = commonutil::CommonUtil::GetModulePath(lowerLibrary);
    world.RefuseNext("createSRtcEngine", 1);
    EXPECT_EQ(create(folder), SDKERR_CREATE_ENGINE);
    // Creating the engine again while one exists is no error.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(create(folder), SDKERR_SUCCESS);
    EXPECT_EQ(Args("createSRtcEngine").size(), 3u);
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(joined));
}

/// An update of the application may just be replacing the engine's library when the application starts.
TEST_F(RtcMeeting, LooksForAMissingEngineAgain) {
    const void* lowerLibrary = reinterpret_cast<const void*>(&oko_confctrl_init);
    const std::string installed = commonutil::CommonUtil::GetModulePath(lowerLibrary);
    const TempFolder folder;
    // Both steps run in one task on the logic thread, so nothing else on that thread can come
    // between the release and the failed creation.
    OnLogic([&] {
        RTCAdaptor::RTCUnInit();
        EXPECT_EQ(RTCAdaptor::RtcSetLogParam("/tmp", folder.Path()), SDKERR_NO_RTC_ENGINE);
    });
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(Failed(SDKERR_NO_RTC_ENGINE)));

    // The library now appears in the folder named earlier. No one calls RtcSetLogParam again, so
    // the join has to remember that folder and look there by itself.
    std::filesystem::create_symlink(installed + "/librtc_sdk.so", folder.Path() + "/librtc_sdk.so");
    Join("123");
    EXPECT_THAT(Outcomes(), ElementsAre(joined));
}

TEST_F(RtcMeeting, EndsWithTheLibrary) {
    Join("123");
    Outcomes();
    // The library is closed in the middle of a conference, without a leave before it. The engine
    // must be released exactly once, and no pointer to it may remain.
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    EXPECT_EQ(Args("release").size(), 1u);
    EXPECT_EQ(RTCAdaptor::GetRtcEngine(), nullptr);
}

TEST_F(RtcMeeting, ShowsTheSpeaker) {
    Join("123");
    auto anna = conf.Join("Anna");
    // Drops the notifications about the joins, so the name below can only come from the speech.
    AllHeard();
    EXPECT_EQ(Watch({.render = 5, .watchType = QVOSDK::WATCH_SPEAKER}), SDKERR_SUCCESS);
    // The watch request names no user; speech alone brings Anna, whose ID is 2, to the window.
    anna.Speak();
    EXPECT_THAT(AllHeard(), Contains("OnVideoNameChanged 2 Anna"));
}

TEST_F(RtcMeeting, PassesItsRawFramesToTheApplication) {
    enum Kind { kCaptured, kRendered, kMixed, kRecorded };
    // Static, so that the callbacks can reach the counters without a capture, and atomic because
    // frames may arrive on the engine's own threads.
    static std::array<std::atomic<uint32_t>, 4> frames;
    const auto framesOfASecond = [] {
        // Frames still under way must arrive before the counters are reset, or they would count
        // for the next second.
        sim::Settle();
        for (auto& count : frames) count = 0;
        sim::Clock::Advance(1s);
        sim::Settle();
        return std::vector<bool>{frames[kCaptured] > 0, frames[kRendered] > 0, frames[kMixed] > 0,
                                 frames[kRecorded] > 0};
    };
    OnLogic([] {
        constexpr uint32_t kApplication = 0;
        RtcRawDataCallback& rtc = RawDataCallbackManager::GetInstance().GetRtcRawDataCallback();
        rtc.SetRTCRawDataCaptureVideoFrameOutputCallback(kApplication, [](auto*) { ++frames[kCaptured]; });
        rtc.SetRTCRawDataRenderVideoFrameOutputCallback(kApplication, [](const char* userId, auto*) {
            // A rendered frame counts only if it names the user it belongs to.
            if (userId && *userId) ++frames[kRendered];
        });
        rtc.SetRTCRawDataMixedAudioFrameOutputCallback(kApplication, [](auto*) { ++frames[kMixed]; });
        rtc.SetRTCRawDataRecordAudioFrameOutputCallback(kApplication, [](auto*) { ++frames[kRecorded]; });
    });
    Join("123");
    conf.Join(sim::Person{.name = "Anna", .isMuted = false, .hasCameraOpen = true});
    // Sound flows right after the join. Anna's camera is open, but her pictures do not come before
    // someone watches her, and the user's own camera is still off.
    EXPECT_THAT(framesOfASecond(), ElementsAre(false, false, true, true));
    EXPECT_EQ(Watch({.userId = 2, .render = 5, .watchType = QVOSDK::WATCH_NORMAL}), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_media_set_video_switch(1), SDKERR_SUCCESS);
    // Watching Anna brings the rendered frames, and the user's camera brings the captured ones.
    EXPECT_THAT(framesOfASecond(), ElementsAre(true, true, true, true));
}

TEST_F(RtcMeeting, ReportsItsQualityAndMissingMedia) {
    Join("123");
    conf.Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
    AllHeard();
    Watch({.userId = 2, .render = 5, .watchType = QVOSDK::WATCH_NORMAL});
    const auto measured = [&](std::chrono::seconds time) {
        // Time passes in steps of one second with a pause to settle after each, so that work done
        // every second runs each time and not once for the whole span.
        for (auto passed = 0s; passed < time; passed += 1s) {
            sim::Clock::Advance(1s);
            sim::Settle();
        }
        return OnLogic([] {
            // The record starts zeroed, so a count that GetQosData leaves alone reads as 0.
            tagQvoRtcDialogStreamInfo info{};
            GetConfFactory()->GetConfObject()->GetRTCConfMediaMgr()->GetQosData(&info);
            return info;
        });
    };
    const tagQvoRtcDialogStreamInfo info = measured(2s);
    EXPECT_EQ(info.audioRecvCount, 1u);
    // ASSERT ends the test here if no video is received, because the next line reads the first
    // entry.
    ASSERT_EQ(info.videoRecvCount, 1u);
    EXPECT_STREQ(info.videoRecv[0].name, "Anna");

    AllHeard();
    world.BreakMedia();
    // Once the media have stopped, Anna's video must vanish from the figures although she is still
    // watched. The 20 seconds also have to be enough for the notification expected below.
    EXPECT_EQ(measured(20s).videoRecvCount, 0u);
    EXPECT_THAT(AllHeard(), Contains("OnConfNoStreamNotify 15"));
}

TEST_F(RtcMeeting, UsesTheDevicesOfTheRtcEngine) {
    Join("123");
    AllHeard();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Headset");
    EXPECT_THAT(AllHeard(), Contains("OnMicDevicesChanged [3]"));

    world.ClearCalls();
    // Indexes count from 0: of three microphones, 2 is the headset that was plugged in last, and
    // speaker 1 is "Speaker 2".
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 2), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_SPEAKER, 1), SDKERR_SUCCESS);
    // The NMX engine is told as well, because it sets the volumes.
    EXPECT_THAT(Args("SetRecordingDevice"), ElementsAre(ElementsAre("Headset"), ElementsAre("Headset")));
    EXPECT_THAT(Args("SetPlaybackDevice"), ElementsAre(ElementsAre("Speaker 2"), ElementsAre("Speaker 2")));
}

}  // namespace
