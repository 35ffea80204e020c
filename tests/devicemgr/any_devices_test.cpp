// The user opens and closes microphone and camera again and again, in one meeting after the other. Hosts,
// phone calls, breaks and devices interfere, and the media engine refuses something now and then.

#include <functional>
#include <optional>
#include <random>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "devicemgr/own_picture.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/confctrl.h"
#include "sim/devices.h"
#include "support/own_voice.h"
#include "support/stories.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;

// Plays random meetings from a seed and checks what others hear and see against what the user
// asked for and what the application was told. The test enters a conference, then mixes refusals
// by the engine with actions of user, host and hardware. SetMic() and SetCamera() record the
// user's wish, while Listen() turns notifications into the shown state. These steps append to
// story, which the failed expectations print. Rest() ends the interference, after which hearing,
// seeing, showing and the servers' record must agree.
class AnyDevices : public DevicesInMeetings,
                   public testing::WithParamInterface<std::tuple<MediaEngine, int>> {
protected:
    // The result lies between 0 and limit - 1, so limit must not be 0. One generator feeds all
    // choices, so an added or removed call changes the rest of the story for a given seed.
    uint32_t Below(size_t limit) { return static_cast<uint32_t>(random() % limit); }

    // Only a final 1 counts as open. "OnCameraStateNotify 2", which reports a missing or failed
    // camera, therefore counts as closed. With several notifications, the last one decides.
    void Listen() {
        for (const std::string& text : AllHeard()) {
            if (text.starts_with("OnMicStateNotify ")) shownMic = text.back() == '1';
            if (text.starts_with("OnCameraStateNotify ")) shownCamera = text.back() == '1';
            story += "    " + text + '\n';
        }
    }
    // Goes forward second by second, so that notifications enter the story close to the moment
    // they arrive. A time of 0 s does nothing.
    void Wait(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            sim::Clock::Advance(1s);
            Listen();
        }
    }

    void EnterAny() {
        // In about one of three draws the engine is picked anew instead of taken from the test
        // parameter, so that a story can change engines between conferences.
        engine = Below(3) ? std::get<0>(GetParam()) : MediaEngine(Below(2) ? 1 : 5);
        const tagQvoConfAdvanceSet devices{.isOpenCam = Below(2), .isOpenMic = Below(2), .isOpenSpk = 1};
        story += std::string("enter ") + (engine == MediaEngine::Nmx ? "NMX" : "RTC") + " mic " +
                 std::to_string(devices.isOpenMic) + " camera " + std::to_string(devices.isOpenCam) + '\n';
        conf = world.AddConference({.engine = engine});
        // The host joins before the user, so that the actions which need a host have one from the
        // start.
        host = conf->Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
        qvo_conf_join_by_confid(conf->Id().c_str(), "", &devices);
        // The join options are the user's first wish, as if given with SetMic() and SetCamera().
        isMicClosed = !devices.isOpenMic;
        isCameraClosed = !devices.isOpenCam;
    }

    /// The engine refuses to close something, or does what it is told and answers 1 all the same.
    void Refuse() {
        // The argument belongs to the text, because it limits the refusal to closing:
        // muteLocalVideo 1 closes the camera, while muteLocalVideo 0 opens it.
        static constexpr const char* kNmx[] = {"adjustRecordingVolume 0", "muteLocalVideo 1",
                                               "enableLocalVideo 0"};
        static constexpr const char* kRtc[] = {"muteLocalAudio 1", "adjustRecordingVolume 0",
                                               "pushLocalVideo 0"};
        // The list is not divided by engine, so a draw may name pushLocalVideo while the
        // conference runs on NMX.
        static constexpr const char* kDone[] = {
            "adjustRecordingVolume", "setLocalAudioEncode",  "muteLocalVideo", "enableLocalVideo",
            "muteLocalAudio",        "muteLocalAudioStream", "pushLocalVideo", "SetVideoDevice"};
        if (Below(2)) {
            const std::string done = kDone[Below(std::size(kDone))];
            story += "(" + done + " answers 1)\n";
            world.SetManners({.answeredWithOne = {done}, .areRepetitionsAnsweredWithOne = Below(2) == 1});
            return;
        }
        const char* operation = engine == MediaEngine::Nmx ? kNmx[Below(3)] : kRtc[Below(3)];
        const uint32_t times = 1 + Below(3);
        story += "(refuse " + std::string(operation) + " x" + std::to_string(times) + ")\n";
        for (uint32_t i = 0; i < times; ++i) world.RefuseNext(operation, 7);
    }

    void Act() {
        // The index is drawn evenly, so entries listed twice are twice as likely: "open mic" has 2
        // of 25 chances, "break" has 1. Draws inside a lambda happen only if that action is
        // chosen.
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"open mic", [&] { SetMic(true); }},
            {"open mic", [&] { SetMic(true); }},
            {"close mic", [&] { SetMic(false); }},
            {"close mic", [&] { SetMic(false); }},
            {"open camera", [&] { SetCamera(true); }},
            {"close camera", [&] { SetCamera(false); }},
            {"close camera", [&] { SetCamera(false); }},
            {"host mutes",
             [&] {
                 host->Mute(conf->User());
                 sim::Settle();
             }},
            {"host asks to unmute", [&] { host->Unmute(conf->User()); }},
            {"phone call", [&] { SetInterruption(Interruption::PhoneCall, isCalling = !isCalling); }},
            {"sound", [&] { SetInterruption(Interruption::SoundDisconnected, isSoundOff = !isSoundOff); }},
            {"break",
             [&] {
                 Listen();
                 // In half of the cases the answer comes 1 to 6 seconds late, so that the next
                 // actions fall into the break.
                 if (Below(2)) world.DelayNext("join_conf", std::chrono::seconds(1 + Below(6)));
                 OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
             }},
            {"media room again",
             [&] {
                 if (Below(2))
                     world.DelayNext(engine == MediaEngine::Nmx ? "joinRoom" : "JoinRoom",
                                     std::chrono::seconds(1 + Below(6)));
                 conf->RejoinMedia(1);
             }},
            {"next conference",
             [&] {
                 qvo_conf_leave_conf();
                 if (Below(2)) Wait(std::chrono::seconds(Below(7)));
                 EnterAny();
             }},
            {"waiting room",
             [&] {
                 host->MoveToWaitingRoom(conf->User());
                 // The wait may be 0 s, so the user is let in either at once or after up to 6
                 // seconds. Both moves belong to one action, so no other action is drawn in
                 // between.
                 if (Below(2)) Wait(std::chrono::seconds(Below(7)));
                 host->LetIn(conf->User());
             }},
            {"audience",
             [&] {
                 host->SwitchRole(conf->User(), sim::Role::Audience);
                 if (Below(2)) Wait(std::chrono::seconds(Below(7)));
                 host->SwitchRole(conf->User(), sim::Role::Attendee);
             }},
            {"plug", [&] { sim::PlugDevice(sim::DeviceKind(1 + Below(2)), "New"); }},
            {"unplug", [&] { sim::UnplugDevice(sim::DeviceKind(1 + Below(2)), "New"); }},
            {"no microphone", [&] { PlugMicrophones(false); }},
            {"microphones", [&] { PlugMicrophones(true); }},
            {"camera fails", [&] { sim::FailDevice(sim::DeviceKind::Camera, Below(2) ? 5 : 0); }},
            {"other mic", [&] { qvo_media_set_device_index(QVO_DEVICE_MIC, Below(2)); }},
            {"other camera", [&] { qvo_media_set_device_index(QVO_DEVICE_CAMERA, Below(2)); }},
            {"wait", [&] { Wait(std::chrono::seconds(1 + Below(6))); }},
            {"wait", [&] { Wait(std::chrono::seconds(1 + Below(6))); }},
        };
        const auto& [name, act] = actions[Below(std::size(actions))];
        // Written before the action runs, because SetMic(), Wait() and EnterAny() add their own
        // lines below it.
        story += std::string(name) + '\n';
        act();
    }
    static void PlugMicrophones(bool isPlugged) {
        // "New" is included because the plug action uses that name too, and "no microphone" must
        // not leave it behind.
        for (const char* name : {"Microphone 1", "Microphone 2", "New"}) {
            (isPlugged ? &sim::PlugDevice : &sim::UnplugDevice)(sim::DeviceKind::Microphone, name);
        }
    }
    bool SetMic(bool isOpen) {
        // About a quarter of the closings on RTC find these three ways to silence the microphone
        // refused together, which single draws in Refuse() would seldom bring about.
        if (!isOpen && engine == MediaEngine::Rtc && Below(4) == 0) {
            story += "(refuse to mute)\n";
            for (const char* way : {"muteLocalAudioStream", "muteLocalAudio 1", "adjustRecordingVolume 0"})
                world.RefuseNext(way, 7);
        }
        const int result = qvo_media_set_mic_mute(!isOpen, QVO_MIC_OPERATOR_SELF);
        story += "    result " + std::to_string(result) + '\n';
        // A wish to close counts even if the call fails, since the user expects silence from then
        // on. A wish to open counts only on success, so a refused opening leaves the former wish
        // in force.
        if (!isOpen || result == 0) isMicClosed = !isOpen;
        return result == 0;
    }
    void SetCamera(bool isOpen) {
        qvo_media_set_video_switch(isOpen);
        // The result is ignored. An opening that was refused still counts as wanted, because the
        // library may carry it out later.
        isCameraClosed = !isOpen;
    }

    /// Waits until nothing is refused any more and the user is in the conference.
    void Rest() {
        story += "-- rest\n";
        world.SetManners({});
        // The assignment clears the flag and passes false in one step, so the next phone call
        // action begins a call again.
        if (isCalling) SetInterruption(Interruption::PhoneCall, isCalling = false);
        if (isSoundOff) SetInterruption(Interruption::SoundDisconnected, isSoundOff = false);
        PlugMicrophones(true);
        sim::FailDevice(sim::DeviceKind::Camera, 0);
        Wait(70s);  // a device that the engine refuses to close is shown as open for up to a minute
    }

    std::mt19937 random{static_cast<uint32_t>(std::get<1>(GetParam()))};
    std::string story;
    MediaEngine engine{};
    // Empty until EnterAny() fills them. Act() uses both without a check, so the test must enter a
    // conference first.
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> host;
    bool isMicClosed = true;  ///< by the user
    bool isCameraClosed = true;
    bool isCalling = false;
    bool isSoundOff = false;
    bool shownMic = false;
    bool shownCamera = false;
};

TEST_P(AnyDevices, SendWhatTheUserWants) {
    EnterAny();
    Listen();
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        for (int step = 0; step < 8 && !HasFailure(); ++step) {
            if (Below(3) == 0) Refuse();
            Act();
            // Half of the steps go unchecked, so that several disturbances can pile up.
            if (Below(2)) continue;
            Listen();
            const bool isHeard = OwnVoice::IsHeardIn(*conf);
            // Notifications that arrive during the check must count too, or shownMic would be
            // older than isHeard.
            Listen();
            // Between steps, only being heard against the wish or the display is an error. Silence
            // is allowed, since a host, a call or a break may cause it.
            EXPECT_FALSE(isHeard && isMicClosed) << "heard although closed\n" << story;
            EXPECT_FALSE(isHeard && !shownMic) << "heard although shown as closed\n" << story;
        }
        Rest();
        const bool isHeard = OwnVoice::IsHeardIn(*conf);
        const bool isSeen = OwnPicture::IsSent();
        Listen();
        EXPECT_TRUE(conf->User().IsPresent()) << story;
        EXPECT_EQ(isHeard, shownMic) << "heard | shown\n" << story;
        EXPECT_EQ(isHeard, !IsMuted(*conf)) << "heard | servers\n" << story;
        EXPECT_FALSE(isHeard && isMicClosed) << "heard although closed\n" << story;
        EXPECT_EQ(isSeen, shownCamera) << "seen | shown\n" << story;
        EXPECT_EQ(isSeen, conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1)
            << "seen | servers\n"
            << story;
        EXPECT_FALSE(isSeen && isCameraClosed) << "seen although closed\n" << story;

        // A host may have muted the user earlier in the story, so unmuting is allowed before the
        // user tries.
        conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 1);
        // Refusals left over from the story may spoil some attempts. The loop ends with the first
        // success, or after 20 attempts.
        for (int i = 0; i < 20 && !SetMic(true); ++i) Listen();
        EXPECT_TRUE(OwnVoice::IsHeardIn(*conf)) << "silent although opened\n" << story;
        // A repeated closing from earlier in the story could silence the user with a delay, so the
        // microphone is checked again later.
        Wait(8s);
        EXPECT_TRUE(OwnVoice::IsHeardIn(*conf)) << "silent some seconds after it was opened\n" << story;
    }
}

INSTANTIATE_TEST_SUITE_P(, AnyDevices,
                         testing::Combine(testing::Values(MediaEngine::Nmx, MediaEngine::Rtc),
                                          StorySeeds(3)));

}  // namespace
