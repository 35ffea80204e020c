// An ordinary meeting in worlds whose engines and servers have other manners than those of the simulated
// world. Who adds a row to kWorlds learns what the library must not rely on.

#include <atomic>

#include "meeting/user.h"
#include "nmxadaptor/RawDataCallback.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/capi/media.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "support/own_voice.h"

namespace {

using namespace std::chrono_literals;
using Person = tagCONFCTRL_S_PARTICIPANT;

// Takes one user through a whole meeting in each world of kWorlds, once with each media engine, to
// show that the library does not depend on exact return values, quick calls or obliging servers.
// The fixture sets up the world, and the test body then goes through admission, muting, watching,
// sharing, a broken connection, a breakout conference and a second join. After the main steps
// OnAir compares three independent views of the user's devices. Time must pass through the
// fixture's Wait, because it turns the application's reports into the state that OnAir and the
// final checks read.
struct OtherWorld {
    // Becomes the end of the test's name in NameOf, so it must be unique and consist of letters,
    // digits or underscores.
    const char* name;
    // The constructor overwrites answeredWithOne in its copy of this, so a row has to name such
    // calls in the two lists below.
    sim::Manners manners;
    /// The calls of each engine that do their work, and answer with 1 all the same.
    std::vector<std::string> ofNmx = {};
    // The engines name their calls differently, hence two lists, of which a test uses the one for
    // its engine. An entry may add an argument to the name, as in "pushLocalVideo 1".
    std::vector<std::string> ofRtc = {};
};
/// What the calls of both engines may take on an ordinary computer.
const std::vector<std::pair<std::string, std::chrono::milliseconds>> kSlowCalls = {
    {"initialize", 1500ms},
    {"getVideoDevices", 300ms},
    {"getRecordingDevices", 500ms},
    {"getPlaybackDevices", 500ms},
    {"getMicSoundDeviceType", 100ms},
    {"getSpeakerSoundDeviceType", 100ms},
    {"SetVideoDevice", 100ms},
    {"SetRecordingDevice", 300ms},
    {"SetPlaybackDevice", 300ms},
    {"enableLocalVideo", 1500ms},
    {"pushLocalVideo", 1500ms},
    {"muteLocalVideo", 100ms},
    {"setLocalAudioEncode", 500ms},
    {"muteLocalAudio", 500ms},
    {"joinRoom", 1000ms},
    {"JoinRoom", 1000ms},
    {"leaveRoom", 1000ms},
    {"LeaveRoom", 1000ms},
    {"release", 1000ms},
    {"releaseInformal", 300ms},
};
// The first row changes nothing. If it fails as well, the cause is not in the manners of the other
// rows.
const OtherWorld kWorlds[] = {
    {"WithoutOtherManners", {}},
    {"EnginesAnswerRepetitionsWithOne", {.areRepetitionsAnsweredWithOne = true}},
    {"EnginesAnswerWithOne",
     {},
     {"enableLocalVideo 1", "muteLocalVideo", "setLocalAudioEncode", "setupLocalView", "setViewOption",
      "setRenderParam", "setUserRole", "setAudioSampleRate", "leaveRoom"},
     {"muteLocalAudio", "adjustRecordingVolume", "pushLocalVideo 1", "setupAllRemoteView",
      "pullAllRemoteVideo", "setVideoEncodeParam", "registerVideoFrameObserver", "LeaveRoom"}},
    {"ServersCloseBreakoutConfsAtOnce", {.areBreakoutsClosedAtOnce = true}},
    {"ServersForgetWhatTheyCouldNotSend", {.isUnsentForgotten = true}},
    {"SlowEngines", {.slowCalls = kSlowCalls}},
    {"EnginesLeaveSlowly", {.leavingTime = 500ms}, {"leaveRoom"}, {"LeaveRoom"}},
};

/// The user joins with open devices. Quinn is the host.
class OrdinaryMeeting : public testing::TestWithParam<std::tuple<sim::MediaEngine, OtherWorld>> {
protected:
    // The members are initialized before this body runs, so Quinn has already joined when the
    // manners take effect, but the user has not.
    OrdinaryMeeting() {
        const OtherWorld& other = std::get<OtherWorld>(GetParam());
        sim::Manners manners = other.manners;
        manners.answeredWithOne = isNmx ? other.ofNmx : other.ofRtc;
        world.SetManners(manners);
        RunOnLogic("test", [] {
            RawDataCallbackManager& frames = RawDataCallbackManager::GetInstance();
            // The callbacks of both engines are set, whichever is tested. See is a template
            // because their frame types differ.
            frames.GetNmxRawDataCallback().SetNMXRawDataRenderVideoFrameOutputCallback(0, &See);
            frames.GetRtcRawDataCallback().SetRTCRawDataRenderVideoFrameOutputCallback(0, &See);
        });
    }

    /// What the application was told, what the servers list, and what the engine sends: "microphone camera"
    /// if all three agree on that.
    std::string OnAir() {
        Wait(1s);
        const Person listed = conf.User().Record();
        // The engines express the camera in opposite ways: an open camera is "muteLocalVideo 0"
        // with Nmx and "pushLocalVideo 1" with RTC. Without such a call so far, the camera counts
        // as closed.
        const auto filming = world.LastCall(isNmx ? "muteLocalVideo" : "pushLocalVideo");
        const std::string whenFilming = isNmx ? "0" : "1";
        const std::string told = Names(isMicShown, isCameraShown);
        const std::string onList = Names(!listed.isMute, listed.cameraState == 1);
        const std::string sent = Names(OwnVoice::IsHeardIn(conf), filming && filming->args[0] == whenFilming);
        // A disagreement yields a text that equals none of the expected values, so the failed
        // comparison shows which of the three differs.
        return told == onList && onList == sent ? told
                                                : "told: " + told + ", listed: " + onList + ", sent: " + sent;
    }
    static std::string Names(bool hasMic, bool hasCamera) {
        return std::string(hasMic ? "microphone " : "") + (hasCamera ? "camera" : "");
    }

    /// Keeps what the application shows.
    void Wait(std::chrono::milliseconds time) {
        User::Wait(time);
        // Reports are taken in order, so the last one about a device decides. Counting in ends
        // relies on Heard handing over each report once.
        for (const std::string& report : user.application->Heard()) {
            if (report.starts_with("OnMicStateNotify")) isMicShown = report.ends_with('1');
            if (report.starts_with("OnCameraStateNotify")) isCameraShown = report.ends_with('1');
            if (report.starts_with("OnConfEndedNotify")) ++ends;
        }
    }

    bool SeesQuinn() {
        QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
        QVOSDK::tagGeneralWatchItemParam item{.watchType = QVOSDK::WATCH_NORMAL,
                                              .resolutionLevel = QVO_WATCH_360P};
        item.userId = RunOnLogic("test", [&] {
            return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(quinn.RtcUserId());
        });
        item.render = 5;
        items.push_back(&item);
        EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
        sim::Settle();
        // Cleared only after the request has settled, so that a frame from an earlier watch cannot
        // pass for a new one.
        s_seen = "";
        Wait(1s);
        return s_seen == quinn.RtcUserId();
    }
    template <class Frame>
    static void See(const char* userId, const Frame*) {
        s_seen = userId;
    }

    // The order of the list is not part of what is tested, so callers compare without regard to
    // it.
    std::vector<std::string> People() {
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> list;
        service.GetConfState()->GetAttendeeList(&list);
        std::vector<std::string> names;
        for (uint32_t i = 0; i < list.size(); ++i) names.emplace_back(list[i].name);
        return names;
    }

    // The order of these members matters: conf is made from world, and quinn joins conf.
    const bool isNmx = std::get<sim::MediaEngine>(GetParam()) == sim::MediaEngine::Nmx;
    sim::World& world = sim::World::Get();
    User user{true};
    qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
    sim::Conference conf = world.AddConference(
        {.engine = std::get<sim::MediaEngine>(GetParam()), .hasWaitingRoom = true, .sharesOverEngine = true});
    sim::Participant quinn =
        conf.Join(sim::Person{.name = "Quinn", .role = sim::Role::Host, .hasCameraOpen = true});
    bool isMicShown = false;
    bool isCameraShown = false;
    int ends = 0;
    // Static because See is a plain function without access to the fixture.
    static inline std::string s_seen;
};

TEST_P(OrdinaryMeeting, GoesAsTheUserExpects) {
    const std::string everything = "microphone camera";
    // Quinn lets the user in while the user's connection is broken.
    EXPECT_EQ(user.Join(conf), 0);
    Wait(2s);
    ASSERT_TRUE(conf.User().IsWaiting());
    // Admission falls between break and healing, so the library can learn of it only once the
    // connection is back.
    world.BreakSignalling();
    Wait(5s);
    quinn.LetIn(conf.User());
    world.HealSignalling();
    Wait(5s);
    ASSERT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(OnAir(), everything);
    // From here on nobody has to let the user in, which the second join at the end relies on.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 0);

    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_EQ(OnAir(), "camera");
    EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    EXPECT_EQ(OnAir(), "");
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_EQ(OnAir(), everything);

    EXPECT_TRUE(SeesQuinn());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    Wait(2s);
    EXPECT_TRUE(conf.User().Record().isSharing);

    // Rita leaves and Sam comes during a break.
    sim::Participant rita = conf.Join({.name = "Rita", .isGuest = true});
    Wait(1s);
    // Makes sure that Rita was listed before the break, so that her absence afterwards proves a
    // removal.
    EXPECT_THAT(People(), testing::UnorderedElementsAre("Olivia", "Quinn", "Rita"));
    world.BreakSignalling();
    world.BreakMedia();
    Wait(3s);
    rita.Leave();
    conf.Join("Sam");
    Wait(5s);
    world.Heal();
    Wait(20s);
    EXPECT_EQ(OnAir(), everything);
    EXPECT_TRUE(conf.User().Record().isSharing);
    EXPECT_THAT(People(), testing::UnorderedElementsAre("Olivia", "Quinn", "Sam"));
    // SeesQuinn forgets earlier frames, so this shows that video flows again after the break.
    EXPECT_TRUE(SeesQuinn());
    qvo_conf_data_stop_share();

    // Both breaks are so long past that they cannot explain the end of a conference.
    Wait(130s);
    // The application returns to the main conference two seconds after the breakout conferences have closed.
    OpenBreakoutConfs(conf, quinn);
    Wait(1s);
    const QVOSDK::tagJoinBreakoutConfByIdParam group{"2", 1, 1, 1};
    EXPECT_EQ(service.GetConfCtrl()->JoinBreakoutConfById(&group), 0);
    Wait(3s);
    // In a breakout conference the user is missing from the main one, yet the library still counts
    // as being in a conference.
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_TRUE(qvo_conf_is_inconf());
    (void)oko_confctrl_control_breakout_conf(quinn.Handle(), 1, conf.Id().c_str());
    Wait(2s);
    const QVOSDK::tagReturnConfParam devices{1, 1, 1};
    // Skipped if the user is already back in the main conference.
    if (!conf.User().IsPresent()) service.GetConfCtrl()->ReturnMainconf(&devices);
    Wait(5s);
    ASSERT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(OnAir(), everything);
    // Neither the breaks nor the move between conferences may be reported to the application as an
    // end.
    EXPECT_EQ(ends, 0);

    EXPECT_EQ(qvo_conf_leave_conf(), 0);
    Wait(2s);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_EQ(user.Join(conf), 0);
    Wait(3s);
    EXPECT_EQ(OnAir(), everything);
    qvo_conf_leave_conf();
}

// For example, Nmx with the row SlowEngines gives "NmxSlowEngines".
std::string NameOf(const testing::TestParamInfo<OrdinaryMeeting::ParamType>& info) {
    const auto& [engine, other] = info.param;
    return (engine == sim::MediaEngine::Nmx ? "Nmx" : "Rtc") + std::string(other.name);
}
INSTANTIATE_TEST_SUITE_P(, OrdinaryMeeting,
                         testing::Combine(testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                                          testing::ValuesIn(kWorlds)),
                         NameOf);

}  // namespace
