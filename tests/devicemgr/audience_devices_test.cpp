// Microphone and camera of a user in the audience of a webinar, who may use them only while a host allows it.

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "oko_confctrl/operations.h"
#include "sim/devices.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;

// Checks that microphone and camera of a webinar's audience follow the host's permission through
// breaks, waiting rooms, pauses and lost connections. The constructor joins with both devices
// requested. The tests grant permission with LetSpeak(), open the devices with Open(), disturb the
// meeting and compare AreOpen() with a pair, microphone first and camera second. AreOpen() also
// expects the servers' record to match DeviceManager, so one comparison covers both sides.
class AudienceDevices : public DevicesOnEachEngine {
protected:
    // The members are initialised before this body runs, so the login, the webinar and its host
    // exist when the user joins. Outcomes() lets the join finish before a test begins.
    AudienceDevices() {
        qvo_conf_set_video_window(1, &own);
        qvo_conf_join_by_confid(webinar.Id().c_str(), "", &withAll);
        Outcomes();
    }
    void LetSpeak(bool isAllowed) {
        oko_confctrl_allow_audience_speak(host.Handle(), webinar.User().Id().c_str(), isAllowed);
        // Without this, Open() could run before the permission has arrived and be refused.
        sim::Settle();
    }
    static std::pair<int, int> Open() {
        // A separate statement fixes the order: the microphone is tried before the camera, and its
        // result comes first in the pair.
        const int mic = qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        return {mic, qvo_media_set_video_switch(1)};
    }
    std::pair<bool, bool> AreOpen() {
        sim::Settle();
        const DeviceManager& devices = DeviceManager::GetInstance();
        // Only 1 means open. A closed camera and a missing one, kNoCamera, both count as not open.
        const bool isSeen = webinar.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
        EXPECT_EQ(isSeen, devices.m_camDetail.IsOpen());
        EXPECT_EQ(IsMuted(webinar), !devices.m_micDetail.IsOpen());
        return {devices.m_micDetail.IsOpen(), devices.m_camDetail.IsOpen()};
    }
    static constexpr std::pair kBoth{true, true};
    static constexpr std::pair kNone{false, false};

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    // Must stay below webinar, because members are initialised in the order of their declaration.
    sim::Participant host = webinar.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const tagQvoVideoWndBasicInfo own{0, kWindow, 0, 0};
    const tagQvoConfAdvanceSet withAll{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
};

TEST_P(AudienceDevices, OpenOnlyWhileTheUserMaySpeak) {
    const std::pair<int, int> refused{SDKERR_MEDIA_PERMISSION_10, SDKERR_MEDIA_PERMISSION_10};
    EXPECT_EQ(Open(), refused);
    EXPECT_EQ(AreOpen(), kNone);
    // The window was set before the join. Clearing the calls proves that the engine gets it once
    // the user may speak.
    world.ClearCalls();
    LetSpeak(true);
    EXPECT_EQ(AreOpen(), kNone) << "the user has to open them";
    EXPECT_EQ(Last("setVideoWindow"), std::to_string(kWindow));
    EXPECT_EQ(Open(), std::pair(0, 0));
    EXPECT_EQ(AreOpen(), kBoth);
    // Empties the notifications, so that the next expectation sees only those caused by the lost
    // permission.
    AllHeard();
    LetSpeak(false);
    EXPECT_THAT(AllHeard(), testing::IsSupersetOf({"OnMicStateNotify 0", "OnCameraStateNotify 0"}));
    EXPECT_EQ(AreOpen(), kNone);
    LetSpeak(true);
    EXPECT_EQ(AreOpen(), kNone);
}

TEST_P(AudienceDevices, AreRestoredAfterABreak) {
    const auto rejoin = [this] {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesWithin(5s);
    };
    LetSpeak(true);
    EXPECT_EQ(Open(), std::pair(0, 0));
    rejoin();
    EXPECT_EQ(AreOpen(), kBoth);

    // Closed by the user before the break, so only the microphone may return after it.
    qvo_media_set_video_switch(0);
    rejoin();
    EXPECT_EQ(AreOpen(), std::pair(true, false));
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    // The delay keeps the break open for 3 seconds, so that the host's muting falls into it. It
    // must win over the restored microphone and leave the camera alone.
    world.DelayNext("join_conf", 3s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    oko_confctrl_mute_conf(host.Handle(), {1, 0, {}});
    OutcomesWithin(5s);
    EXPECT_EQ(AreOpen(), std::pair(false, true)) << "a host has muted all, and they may not unmute";
}

/// With each join, the application is told that the devices are closed. They may open by themselves only in
/// the first moment after it.
TEST_P(AudienceDevices, StayClosedIfTheListIsLateAfterABreak) {
    LetSpeak(true);
    // A list that comes after 1 s still finds the devices allowed to open by themselves. After 3 s
    // that moment has passed, so they stay closed.
    const struct {
        const char* what;
        std::function<void()> prepare;
        std::pair<bool, bool> areOpen;
    } cases[] = {
        {"after 1 s", [this] { world.DelayNext("report_joinconf", 1s); }, kBoth},
        {"after 3 s", [this] { world.DelayNext("report_joinconf", 3s); }, kNone},
        {"only after a second rejoin",
         [this] {
             for (int i = 0; i < 2; ++i) world.LoseNext("report_joinconf");
         },
         kNone},
    };
    for (const auto& [what, prepare, areOpen] : cases) {
        SCOPED_TRACE(what);
        // Needed in each round, because the case before may have left the devices closed.
        EXPECT_EQ(Open(), std::pair(0, 0));
        prepare();
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        // Time passes in steps of one second, 25 in all, which leaves room for the second rejoin
        // of the last case.
        for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
        EXPECT_EQ(AreOpen(), areOpen);
    }
}

TEST_P(AudienceDevices, AreRestoredAfterTheWaitingRoom) {
    // What happens while the user waits must win over the state from before. The pair {true,
    // false} means that the microphone returns and the camera stays closed.
    const struct {
        const char* what;
        std::function<void()> whileWaiting;
        std::pair<bool, bool> areOpen;
    } cases[] = {
        {"nothing", [] {}, kBoth},
        {"the user closes the camera", [] { qvo_media_set_video_switch(0); }, {true, false}},
        {"the user closes the microphone",
         [] { qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); },
         {false, true}},
        {"a host mutes all",
         [this] {
             oko_confctrl_mute_conf(host.Handle(), {1, 0, {}});
         },
         {false, true}},
    };
    LetSpeak(true);
    for (const auto& [what, whileWaiting, areOpen] : cases) {
        SCOPED_TRACE(what);
        EXPECT_EQ(Open(), std::pair(0, 0));
        host.MoveToWaitingRoom(webinar.User());
        // The pauses before and after make sure that the change falls into the time in the waiting
        // room.
        OutcomesAfter(2s);
        whileWaiting();
        OutcomesAfter(2s);
        host.LetIn(webinar.User());
        OutcomesAfter(5s);
        EXPECT_EQ(AreOpen(), areOpen);
    }
}

TEST_P(AudienceDevices, StayClosedForAUserWhoMayNotSpeakAfterTheWaitingRoom) {
    LetSpeak(true);
    EXPECT_EQ(Open(), std::pair(0, 0));
    host.MoveToWaitingRoom(webinar.User());
    OutcomesAfter(2s);
    // Permission is lost while waiting. Getting it back later must not bring the devices back, as
    // the last check shows.
    LetSpeak(false);
    host.LetIn(webinar.User());
    OutcomesAfter(5s);
    EXPECT_EQ(AreOpen(), kNone);
    LetSpeak(true);
    OutcomesAfter(5s);
    EXPECT_EQ(AreOpen(), kNone) << "the user has to open them";
}

TEST_P(AudienceDevices, MicrophoneUnpluggedInABreakOpensWhenItIsPluggedIn) {
    LetSpeak(true);
    EXPECT_EQ(Open(), std::pair(0, 0));
    world.DelayNext("join_conf", 3s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    for (const char* name : {"Microphone 1", "Microphone 2"}) {
        sim::UnplugDevice(sim::DeviceKind::Microphone, name);
    }
    OutcomesAfter(5s);
    EXPECT_EQ(AreOpen(), std::pair(false, true));
    // The user never closed the microphone, so plugging it in is enough. AreOpen() settles first,
    // so no wait is needed.
    sim::PlugDevice(sim::DeviceKind::Microphone, "Microphone 1");
    EXPECT_EQ(AreOpen(), kBoth);
}

TEST_P(AudienceDevices, MissingCameraStaysReported) {
    LetSpeak(true);
    EXPECT_EQ(Open(), std::pair(0, 0));
    for (const char* name : {"Camera 1", "Camera 2"}) sim::UnplugDevice(sim::DeviceKind::Camera, name);
    // Later reports to the servers must not replace kNoCamera with a plain closed state.
    OutcomesAfter(20s);
    EXPECT_EQ(webinar.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), uint32_t{kNoCamera});
}

/// The panelists do not hear the audience during the pause, however it begins.
TEST_P(AudienceDevices, MicrophoneStaysClosedWhileTheWebinarIsPaused) {
    const auto pause = [this](bool isPaused) {
        EXPECT_EQ(oko_confctrl_pause_conf(host.Handle(), isPaused), 0);
        sim::Settle();
    };
    const struct {
        const char* what;
        std::function<void()> begin;
    } kPauses[] = {
        {"while the user speaks", [&] { pause(true); }},
        {"before the user may speak",
         [&] {
             // Here the permission arrives during the pause, which must not open the microphone
             // either.
             LetSpeak(false);
             pause(true);
             LetSpeak(true);
         }},
        {"during a break",
         [&] {
             world.DelayNext("join_conf", 3s);
             OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
             pause(true);
             OutcomesAfter(5s);
         }},
        {"while the media room is rejoined",
         [&] {
             // The media room is entered 3 seconds late, so the pause begins before the engine is
             // ready. The 5 seconds below let the rejoin finish.
             world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 3s);
             webinar.RejoinMedia(1);
             pause(true);
             OutcomesAfter(5s);
         }},
    };
    LetSpeak(true);
    for (const auto& [what, begin] : kPauses) {
        SCOPED_TRACE(what);
        EXPECT_EQ(Open(), std::pair(0, 0));
        begin();
        // Only the microphone is checked, since the pause is about what the panelists hear.
        EXPECT_FALSE(AreOpen().first);
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_CONF_PAUSED);
        EXPECT_FALSE(AreOpen().first);
        // The end of the pause must not open the microphone. It also lets Open() succeed in the
        // next case.
        pause(false);
        OutcomesAfter(5s);
        EXPECT_FALSE(AreOpen().first) << "the user has to open it";
    }
}

/// The list of the audience does not show what a camera does, so it cannot tell that a report was lost.
TEST_P(AudienceDevices, CameraSwitchedWithoutAConnectionIsReportedLater) {
    LetSpeak(true);
    // The order matters: the first round opens the camera and the second closes it, so both
    // changes have to reach the servers late.
    for (const unsigned int isOpen : {1, 0}) {
        world.BreakSignalling();
        OutcomesAfter(5s);
        EXPECT_EQ(qvo_media_set_video_switch(isOpen), 0);
        OutcomesAfter(20s);
        world.HealSignalling();
        OutcomesAfter(20s);
        OutcomesAfter(20s);
        EXPECT_EQ(AreOpen().second, isOpen == 1);
    }
}

ON_EACH_ENGINE(AudienceDevices);

}  // namespace
