/*
 * Joins and leaves conferences through the public functions and compares the notifications,
 * written as text, that reach the application. The fixture supplies the conference and the engine,
 * which a test can make refuse or fail a chosen call. Requests to RTCAdaptor and to the conference
 * policy go through OnLogic, which hands back their result. Where an event arises without a
 * request, such as speech or a new device, a test settles first and then reads what was heard.
 */
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "conffactory/IConfFactory.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/sdk/quality_records.h"
#include "qvo_utils/common_util.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/rtc_user.h"
#include "sim/devices.h"

// Conferences whose media run on the RTC engine, as the application sees them.

namespace {

using testing::Contains;
using testing::ElementsAre;

class RtcMeeting : public RtcUser {
protected:
    static std::string Failed(uint32_t result) { return "OnJoinConfFailed " + std::to_string(result); }
    static std::string Ended(uint32_t result) { return "OnConfEndedNotify " + std::to_string(result); }
    const std::string joined = "OnJoinConfSuccess";

    std::vector<std::string> AllHeard() {
        // Work still under way may bring further notifications, so it has to finish before the
        // list is read.
        sim::Settle();
        return application.Heard();
    }
};

TEST_F(RtcMeeting, IsJoinedAndLeft) {
    for (size_t times : {1, 2}) {
        EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
        EXPECT_THAT(Heard(), ElementsAre(joined));
        EXPECT_TRUE(conf.User().IsPresent());
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        EXPECT_THAT(Heard(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
        EXPECT_FALSE(conf.User().IsPresent());
        // The calls are not cleared between the rounds, so the count grows by one with each leave.
        EXPECT_EQ(Args("LeaveRoom").size(), times);
    }
}

TEST_F(RtcMeeting, IsLeftWhenTheEngineDoesNotGetIn) {
    world.RefuseNext("JoinRoom", 5);
    Join("123");
    EXPECT_THAT(Heard(), ElementsAre(Failed(SDKERR_ENGINE_BASE + 5)));
    EXPECT_FALSE(conf.User().IsPresent());

    world.FailNext("JoinRoom", 7);
    Join("123");
    EXPECT_THAT(Heard(), ElementsAre(Failed(SDKERR_ENGINE_BASE + 7)));
    EXPECT_FALSE(conf.User().IsPresent());

    // Neither failure may leave anything behind that would stop a later join.
    Join("123");
    EXPECT_THAT(Heard(), ElementsAre(joined));
}

TEST_F(RtcMeeting, NeedsAnEngineWhichMayComeAgain) {
    const auto create = [](const std::string& folder) {
        return OnLogic([&] { return RTCAdaptor::RtcSetLogParam("/tmp", folder); });
    };
    OnLogic([] { return RTCAdaptor::RTCUnInit(); });
    EXPECT_EQ(Args("release").size(), 1u);
    Join("123");
    EXPECT_THAT(Heard(), ElementsAre(Failed(SDKERR_NO_RTC_ENGINE)));
    // A folder without the engine's library counts as having no engine, while a library whose
    // engine cannot be created gives SDKERR_CREATE_ENGINE below.
    EXPECT_EQ(create("/no/such/folder"), SDKERR_NO_RTC_ENGINE);

    // The address of a function leads GetModulePath to the folder of the library that contains it.
    const void* lowerLibrary = reinterpret_cast<const void*>(&oko_confctrl_init);
    const std::string folder = commonutil::CommonUtil::GetModulePath(lowerLibrary);
    world.RefuseNext("createSRtcEngine", 1);
    EXPECT_EQ(create(folder), SDKERR_CREATE_ENGINE);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(create(folder), SDKERR_SUCCESS);
    EXPECT_EQ(Args("createSRtcEngine").size(), 3u);
    Join("123");
    EXPECT_THAT(Heard(), ElementsAre(joined));
}

TEST_F(RtcMeeting, ShowsWhoSpeaks) {
    Join("123");
    auto anna = conf.Join("Anna");
    AllHeard();
    const tagSDKERR result = OnLogic([] {
        // The request names no user. Who is shown on render 5 follows from who speaks.
        std::vector<QVOSDK::tagGeneralWatchItemParam> speaker{
            {.render = 5, .watchType = QVOSDK::WATCH_SPEAKER}};
        return GetConfFactory()->GetConfObject()->GetConfPolicy()->GeneralWatch(speaker);
    });
    EXPECT_EQ(result, SDKERR_SUCCESS);
    anna.Speak();
    EXPECT_THAT(AllHeard(), Contains("OnVideoNameChanged 2 Anna"));
}

TEST_F(RtcMeeting, UsesTheDevicesOfItsEngine) {
    Join("123");
    AllHeard();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Headset");
    EXPECT_THAT(AllHeard(), Contains("OnMicDevicesChanged [3]"));

    world.ClearCalls();
    // Indexes start at 0, so 2 is the third microphone, the headset just plugged in.
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 2), SDKERR_SUCCESS);
    EXPECT_THAT(Args("SetRecordingDevice"), ElementsAre(ElementsAre("Headset")));
}

}  // namespace
