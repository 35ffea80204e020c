// Microphones and speakers through whole meetings, on both media engines.

#include "confctrl/CallConfController.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/stats.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/request_records.h"
#include "qvo/capi/control.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/devices.h"
#include "sim/notices.h"
#include "support/engines.h"
#include "support/own_voice.h"
#include "util/AudioMix.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

TEST_F(DevicesInMeetings, CorporationsDenoisingIsSetOnTheRtcEngine) {
    // Both values are known before the join, so the engine has to get them when it is set up for
    // the conference.
    OnLogic([] {
        NMXAdaptor::RtcSetCpuLevel(CPU_LEVEL_HIGH);
        CallOkoWrapper::SetCorpResourceInfo({.supportVad = 1});
    });
    world.ClearCalls();
    Enter(MediaEngine::Rtc);
    EXPECT_EQ(Last("enableVoiceBasedDenoising"), "1");
}

TEST_F(DevicesInMeetings, NoiseRemovalVoicesAreKeptForTheNextEngine) {
    Enter(MediaEngine::Rtc);
    // This record brings the voices; its length of 6 is the number of characters in the text. The
    // other record has no update mark, so it only switches the feature and must not erase the
    // stored voices.
    const QVOSDK::tagPnrClusterInfo voices{.update = 1, .content = "voices", .length = 6};
    const QVOSDK::tagPnrClusterInfo unchanged{};
    Devices().EnablePnrCluster(1, &voices);
    Devices().EnablePnrCluster(0, &unchanged);
    Devices().EnablePnrCluster(1, &unchanged);
    Leave();
    Enter(MediaEngine::Nmx);
    // The last switch-on carried no voices, so finding them here proves that the library stored
    // the first record and passed it to an engine that was not in use at the time.
    EXPECT_THAT(world.Calls("setParameters"),
                Contains(testing::Field(&sim::Call::args,
                                        ElementsAre(testing::HasSubstr(R"(feature.content":"voices")")))));
}

TEST_P(DevicesOnEachEngine, MicrophoneCanBeTestedInAConference) {
    const sim::Conference conf = Enter(GetParam());
    uint32_t session = 0;
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    // Speaking at 60 is expected to arrive as level 6. The test runs inside a conference, where
    // the microphone is already in use for the meeting.
    conf.User().Speak(60);
    sim::Clock::Advance(1s);
    EXPECT_THAT(AllHeard(), Contains("OnMicInputLevelChanged 6"));
    EXPECT_EQ(qvo_media_stop_audio_preview(session), 0);
}

TEST_P(DevicesOnEachEngine, MicrophoneCanBeTestedAgainAfterARefusedStop) {
    Enter(GetParam());
    uint32_t session = 0;
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    // The two engines end a microphone test with different calls. The name is kept because the
    // last check looks for the same call again.
    const char* const stop = isNmx ? "StopAudioPreview" : "finishEchoTest";
    world.RefuseNext(stop, 7);
    EXPECT_NE(qvo_media_stop_audio_preview(session), 0);
    EXPECT_EQ(qvo_media_open_audio_preview(&session), 0);
    EXPECT_EQ(qvo_media_stop_audio_preview(session), 0);
    world.ClearCalls();
    // The session has ended, so this stop must fail without reaching the engine. On the engine it
    // would act on the microphone that the conference uses.
    EXPECT_NE(qvo_media_stop_audio_preview(session), 0);
    EXPECT_FALSE(world.LastCall(stop)) << "the user's sound in the conference has to go on";
}

/// Participants would hear the user, although the application has switched the user's sound off.
TEST_F(DevicesInMeetings, MicrophoneStaysClosedWhileTheEngineRefusesToSwitchTheSoundOff) {
    const sim::Conference conf = Enter(MediaEngine::Nmx);
    AllHeard();
    // The first refusal hits the attempt to switch the sound off, the second one the attempt to
    // open the microphone. The third call goes through, and with it the microphone may open.
    for (int i = 0; i < 2; ++i) world.RefuseNext("setLocalAudioEncode", 5);
    EXPECT_NE(Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 0), 0);
    // The engine's own code 5 comes back added to SDKERR_ENGINE_BASE, so the application can tell
    // it from the library's own errors.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), static_cast<int>(SDKERR_ENGINE_BASE + 5));
    EXPECT_THAT(AllHeard(), Not(Contains("OnMicStateNotify 1")));
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_FALSE(IsMuted(conf));
}

/// The library sets the devices up while the media room is still being joined.
TEST_P(DevicesOnEachEngine, DevicesRefusedEarlyOpenInTheMediaRoom) {
    Enter(GetParam());  // starts the engine
    Leave();
    // Opening the microphone is refused once and the camera twice, so the camera can open with the
    // third attempt at the earliest. The devices must still be open at the end of the join.
    world.RefuseNext(isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream", 5);
    for (int i = 0; i < 2; ++i) world.RefuseNext("SetVideoDevice", 5);
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1u);
    // The calls have opposite senses: 0 for muting on the NMX engine and 1 for pushing on the RTC
    // engine both mean that the picture is sent.
    EXPECT_EQ(Last(isNmx ? "muteLocalVideo" : "pushLocalVideo"), isNmx ? "0" : "1");
}

/// The last conference has left the speaker silent.
TEST_P(DevicesOnEachEngine, SpeakerRefusedEarlyOpensInTheMediaRoom) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Leave();
    // Removes the volume that was set when leaving. The two calls counted below are then the
    // refused one and its repetition; a volume of 10 means an open speaker.
    world.ClearCalls();
    world.RefuseNext("adjustPlaybackVolume", 5);
    Enter(GetParam(), {.isOpenSpk = 1});
    EXPECT_THAT(world.Calls("adjustPlaybackVolume"), testing::SizeIs(2))
        << "the library has to ask the engine again";
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

/// Otherwise the user would not know why there is no sound.
TEST_P(DevicesOnEachEngine, SpeakerThatTheEngineRefusesIsReportedAsClosed) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Leave();
    // This conference is entered with a closed speaker, so a report of an open one could only come
    // from the refused attempt below.
    Enter(GetParam());
    AllHeard();
    world.RefuseNext("adjustPlaybackVolume", 5);
    EXPECT_NE(qvo_media_set_speaker_switch(1), 0);
    EXPECT_EQ(Devices().GetSpeakerState(), 0u);
    EXPECT_THAT(AllHeard(), Not(Contains("OnSpeakerStateNotify 1")));
}

/// Otherwise the user would believe to be heard and seen.
class RefusedDevices : public DevicesOnEachEngine {
protected:
    void Refuse() {
        // The arguments belong to the pattern, so only opening is refused, such as a volume of 10,
        // while closing with 0 still works. Fifty refusals of each call are meant to outlast the
        // library's repetitions.
        const char* const openMic = isNmx ? "adjustRecordingVolume 10" : "muteLocalAudioStream 0 0";
        for (const char* call : {openMic, "SetVideoDevice"})
            for (int i = 0; i < 50; ++i) world.RefuseNext(call, 5);
    }
    void ExpectAllShownAsClosed(const sim::Conference& conf) {
        // Later reports overwrite earlier ones, so only the last state of each device counts.
        // "OnMicStateNotify 0" is stored under its name with the character 0. A device that was
        // not reported has a null character here and fails the check, so silence is not enough.
        std::map<std::string, char> shown;
        for (const std::string& report : AllHeard())
            shown[report.substr(0, report.find(' '))] = report.back();
        for (const char* report : {"OnMicStateNotify", "OnCameraStateNotify"})
            EXPECT_EQ(shown[report], '0') << report;
        // The reports to the application are not sufficient. The servers' record must agree as
        // well, because the other participants see that one.
        EXPECT_TRUE(IsMuted(conf));
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0u);
    }
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
};
TEST_P(RefusedDevices, AreShownAsClosedAfterAJoin) {
    Enter(GetParam(), open);                    // starts the engine
    for (const int refusedClosings : {0, 5}) {  // the engine may refuse to close what is closed already
        SCOPED_TRACE(refusedClosings);
        // The devices were open in the conference before, so the library may still remember them
        // as open when it joins the next one with all openings refused.
        Leave();
        AllHeard();
        Refuse();
        // Closing may be refused in addition to opening. Even then the user must be shown as muted
        // and must not be heard.
        RefuseToCloseMic(refusedClosings);
        const sim::Conference conf = world.AddConference({.engine = GetParam()});
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &open);
        ExpectAllShownAsClosed(conf);
        EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    }
}
TEST_P(RefusedDevices, AreShownAsClosedAfterABreak) {
    const sim::Conference conf = Enter(GetParam(), open);
    AllHeard();
    // The devices were opened before this, so what the engine refuses is opening them again after
    // the rejoin.
    Refuse();
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    for (int i = 0; i < 10; ++i) sim::Clock::Advance(std::chrono::seconds(1));
    ExpectAllShownAsClosed(conf);
}
ON_EACH_ENGINE(RefusedDevices);

/// Otherwise the other participants would hear the user.
TEST_P(DevicesOnEachEngine, RefusedMicrophoneCloseIsRepeatedInTheMediaRoom) {
    Enter(GetParam());  // starts the engine
    Leave();
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    // The host sets that participants join muted. The user asks for an open microphone, so the
    // library has to close it during the join, and that closing is what the engine refuses.
    EXPECT_EQ(oko_confctrl_set_auto_mute(host.Handle(), 0, 1), 0);
    sim::Settle();
    RefuseToCloseMic();
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The servers are told at the join that the user is muted. The volume of 0 below shows that
    // the repeated closing has made this true on the engine.
    EXPECT_EQ(world.LastCall("report_joinconf")->As<tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM>().is_mute, 1u);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
}

TEST_P(DevicesOnEachEngine, AudioModelIsSetOnBothEngines) {
    Enter(GetParam());
    EXPECT_EQ(qvo_conf_enable_audio_model("aires", tagQvoAudioModelCfgType{1}), 0);
    EXPECT_EQ(qvo_conf_enable_audio_model("mos", tagQvoAudioModelCfgType{1}), 0);
    Leave();
    world.ClearCalls();
    // Enters with the engine that was not in use when the models were chosen, so the settings can
    // only come from what the library has kept.
    Enter(isNmx ? sim::MediaEngine::Rtc : sim::MediaEngine::Nmx);
    // The texts of all calls are joined and stripped of white space, so the checks depend neither
    // on the number of calls nor on how the JSON is laid out.
    std::string told;
    for (const sim::Call& call : world.Calls("setParameters")) told += call.args[0];
    std::erase_if(told, [](char c) { return c == ' ' || c == '\n' || c == '\t'; });
    EXPECT_THAT(told, testing::HasSubstr("\"experimental.audio.publish.vqe.aires\":1"));
    EXPECT_THAT(told, testing::HasSubstr("\"experimental.audio.vqm.mos\":1"));
}

TEST_F(DevicesInMeetings, AudioRouteIsKeptForTheNextEngine) {
    Enter(sim::MediaEngine::Rtc);
    // The route is chosen while the RTC engine is in use and has to be applied when the NMX engine
    // starts.
    Devices().SetAudioRouteMode(QVOSDK::tagAudioRouteType{1});
    Leave();
    Enter(sim::MediaEngine::Nmx);
    EXPECT_EQ(Last("setAudioRouteMode"), "1");
}

TEST_P(DevicesOnEachEngine, MicrophoneThatTheEngineRefusesIsShownAsMuted) {
    const sim::Conference conf = Enter(GetParam());
    // One refusal only: the first attempt must leave the user muted for the servers, and the same
    // request made again must open the microphone.
    world.RefuseNext(isNmx ? "adjustRecordingVolume" : "muteLocalAudioStream", 5);
    EXPECT_NE(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, MicrophoneOpensAgainAlthoughTheEngineAnswersEachChangeWithOne) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // The engine carries out the change but answers 1 instead of 0. Taking that answer for a
    // failure would leave the microphone closed when the user opens it again.
    world.SetManners({.answeredWithOne = {"adjustRecordingVolume", "muteLocalAudioStream"}});
    // What the closing returns is left open here. It only matters that the user is not heard, and
    // that opening works afterwards.
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// Only one answer decides, but the engine may open the microphone whatever it answers.
TEST_P(DevicesOnEachEngine, MicrophoneIsHeardOnlyWhileItIsShownAsOpen) {
    // In each round just one step of opening is answered with 1. The test does not say which step
    // decides; it demands that the result, the report, the sound and the servers' record agree
    // with one another.
    for (const char* step :
         {"adjustRecordingVolume 10", "muteLocalAudio 0", "muteLocalAudioStream", "setLocalAudioEncode"}) {
        const sim::Conference conf = Enter(GetParam());
        AllHeard();
        world.SetManners({.answeredWithOne = {step}});
        const bool isOpen = qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF) == 0;
        EXPECT_EQ(testing::Value(AllHeard(), Contains("OnMicStateNotify 1")), isOpen) << step;
        EXPECT_EQ(OwnVoice::IsHeardIn(conf), isOpen) << step;
        EXPECT_EQ(!IsMuted(conf), isOpen) << step;
        // The microphone may be open or closed at this point, so the next step begins in a new
        // conference.
        Leave();
    }
}

// Plugs in or removes both microphones and both speakers. Removing them leaves the user without
// any sound device, which is the state that the tests below need.
void SetSoundDevices(bool isPlugged) {
    const auto change = isPlugged ? &sim::PlugDevice : &sim::UnplugDevice;
    for (const char* number : {"1", "2"}) {
        change(sim::DeviceKind::Microphone, std::string("Microphone ") + number);
        change(sim::DeviceKind::Speaker, std::string("Speaker ") + number);
    }
    sim::Settle();
}

TEST_P(DevicesOnEachEngine, SoundDevicesAreClosedWhileThereAreNone) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    // Each case names what happens while no device is present, and whether the microphone may open
    // by itself afterwards. Only a deliberate closing by the user or a host forbids it.
    const struct {
        const char* meanwhile;
        std::function<void()> act;
        bool isOpenAfterwards;
    } kCases[] = {
        {"nothing", [] {}, true},
        {"the user tries to open the microphone",
         [] {
             // The attempts fail with their own error, but they must not keep the devices from
             // opening when they are plugged in again.
             EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_DEVICE_NOT_FOUND);
             EXPECT_EQ(qvo_media_set_speaker_switch(1), SDKERR_DEVICE_NOT_FOUND);
         },
         true},
        {"a break",
         [this] {
             OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
             OutcomesAfter(5s);
         },
         true},
        {"a phone call",
         [] {
             // The interruption begins and ends without any device. Its end must not open the
             // microphone early, nor make the library forget that it was open before.
             SetInterruption(Interruption::PhoneCall, true);
             SetInterruption(Interruption::PhoneCall, false);
         },
         true},
        {"the sound is disconnected and connected",
         [] {
             SetInterruption(Interruption::SoundDisconnected, true);
             SetInterruption(Interruption::SoundDisconnected, false);
         },
         true},
        {"the user closes the microphone", [] { qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); }, false},
        {"a host mutes the user", [&] { host.Mute(conf.User()); }, false},
        {"the user refuses to open it", [&] { qvo_conf_refuse_open_mic(1); }, false},
    };
    for (const auto& [meanwhile, act, isOpenAfterwards] : kCases) {
        SCOPED_TRACE(meanwhile);
        // The previous case may have left the microphone closed, so every case starts by opening
        // it.
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        AllHeard();
        SetSoundDevices(false);
        EXPECT_THAT(AllHeard(), testing::IsSupersetOf({"OnMicStateNotify 0", "OnSpeakerStateNotify 0"}));
        EXPECT_TRUE(IsMuted(conf));
        act();
        // Checked again after the act, because several of the cases would open the microphone if a
        // device were present.
        EXPECT_TRUE(IsMuted(conf));
        AllHeard();
        SetSoundDevices(true);
        const std::vector<std::string> heard = AllHeard();
        // The speaker has to return in all cases, as none of them closes it. The expectation of
        // the case applies to the microphone alone.
        EXPECT_THAT(heard, Contains("OnSpeakerStateNotify 1"));
        EXPECT_EQ(testing::Value(heard, Contains("OnMicStateNotify 1")), isOpenAfterwards);
        EXPECT_EQ(OwnVoice::IsHeardIn(conf), isOpenAfterwards);
        EXPECT_EQ(!IsMuted(conf), isOpenAfterwards);
    }
}

/// The user was told that the microphone could not open.
TEST_P(DevicesOnEachEngine, MicrophoneThatWasMissingWhileBeingClosedStaysClosed) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    // The user closes the microphone, but the engine refuses, so the closing is still pending when
    // the devices disappear.
    RefuseToCloseMic();
    EXPECT_NE(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    SetSoundDevices(false);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_DEVICE_NOT_FOUND);
    // Long enough for the pending closing to be repeated while there is no device. Plugging the
    // devices in must afterwards find a closed microphone and leave it so.
    OutcomesAfter(20s);
    SetSoundDevices(true);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
}

TEST_P(DevicesOnEachEngine, SoundDevicesOfAJoinOpenWhenTheyArePluggedIn) {
    SetSoundDevices(false);
    // The wish for open devices is given at the join, while there is nothing to open. It has to
    // wait until a device appears, but not longer than the conference lasts.
    const tagQvoConfAdvanceSet open{.isOpenMic = 1, .isOpenSpk = 1};
    const sim::Conference first = world.AddConference({.engine = GetParam()});
    qvo_conf_join_by_confid(first.Id().c_str(), "", &open);
    EXPECT_THAT(AllHeard(),
                Not(testing::AnyOf(Contains("OnMicStateNotify 1"), Contains("OnSpeakerStateNotify 1"))));
    EXPECT_TRUE(IsMuted(first));
    Leave();

    // The devices are still missing here, and only the speaker is wished for. Plugging them in
    // would open the microphone if the wish of the first conference had survived.
    const sim::Conference next = Enter(GetParam(), {.isOpenSpk = 1});
    SetSoundDevices(true);
    EXPECT_TRUE(IsMuted(next)) << "only the last conference was joined with an open microphone";
    Leave();
    SetSoundDevices(false);
    // The same wish as in the first conference, but now the devices arrive during the conference,
    // so both must open.
    const sim::Conference last = Enter(GetParam(), open);
    AllHeard();
    SetSoundDevices(true);
    EXPECT_THAT(AllHeard(), testing::IsSupersetOf({"OnMicStateNotify 1", "OnSpeakerStateNotify 1"}));
    EXPECT_TRUE(OwnVoice::IsHeardIn(last));
}

/// The user has spoken before, so a host could otherwise open the microphone without asking.
TEST_P(DevicesOnEachEngine, RefusalToOpenTheMicrophoneHoldsUntilTheUserOpensIt) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    // With the value 1 the user is asked before the microphone opens; with 0 a host can open it
    // directly. The test switches between the two to get a pending question first and a direct
    // unmute afterwards.
    const auto setAsked = [&](uint32_t isAsked) {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isInviteOpenMic, isAsked);
        sim::Settle();
    };
    for (const bool isOpenedMeanwhile : {false, true}) {
        setAsked(1);
        host.Mute(conf.User());
        sim::Settle();
        host.Unmute(conf.User());
        sim::Settle();
        setAsked(0);
        if (isOpenedMeanwhile) {  // while the user is still being asked
            // In the second round the microphone is already open when the user refuses. The
            // refusal then has to close it, not just prevent the opening.
            host.Unmute(conf.User());
            sim::Settle();
        }
        EXPECT_EQ(qvo_conf_refuse_open_mic(1), 0);
        EXPECT_TRUE(IsMuted(conf));
        // The question is no longer needed at this point, so without the refusal this would open
        // the microphone at once.
        host.Unmute(conf.User());
        EXPECT_TRUE(IsMuted(conf));
        EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
        // The user's own opening lifts the refusal. It also leaves the microphone open for the
        // next round.
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
    }
}

/// The engine refuses to close the host's microphone, and sends silence meanwhile.
TEST_P(DevicesOnEachEngine, RollCallDoesNotOpenAMicrophoneThatIsBeingClosed) {
    sim::Conference conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
    // The user joins with the host password, so another person has to be made cohost to call the
    // roll.
    sim::Participant cohost = conf.Join("Olivia");
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "h", &devices);
    sim::Settle();
    cohost.Set(&tagCONFCTRL_S_PARTICIPANT::isCohost, 1);
    sim::Settle();
    RefuseToCloseMic(4);
    EXPECT_NE(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::muteReconcileHold, 1);
    // The engine has refused the closing, so the servers need not know of it yet. Their entry is
    // set to muted directly, and the roll call then meets a user who is listed as muted while the
    // engine still holds the microphone open.
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isMute, 1);
    sim::Settle();
    EXPECT_EQ(oko_confctrl_roll_call_attendee(cohost.Handle(), conf.User().Id().c_str()), 0);
    OutcomesAfter(500ms);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
}

/// The servers' lists are older than what the user has switched.
TEST_P(DevicesOnEachEngine, OwnEntryShowsTheMicrophoneWithoutSignalling) {
    qvoconflogic::IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    // Looks for the user's own entry in the list that the application gets. Without such an entry
    // the result is false, so the first check below also proves that the entry exists.
    const auto isListedAsMuted = [&] {
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> list;
        state.GetAttendeeList(&list);
        for (size_t i = 0; i < list.size(); ++i) {
            if (list[i].isSelf) return list[i].isMute != 0;
        }
        return false;
    };
    Enter(GetParam(), {.isOpenMic = 0});
    OutcomesAfter(2s);
    EXPECT_TRUE(isListedAsMuted());
    // From here on the servers cannot confirm the change. The list must show the library's own
    // state at once instead of waiting for a new one from the servers.
    world.BreakSignalling();
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    sim::Settle();
    EXPECT_FALSE(isListedAsMuted());
    world.Heal();
    sim::Settle();
}

TEST_P(DevicesOnEachEngine, MicrophoneFollowsTheUserWithoutAServerJoinMode) {
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    // Neither 0 nor 1, so the server gives no instruction and the user's wish at the join decides.
    constexpr uint32_t kNotSaid = 2;
    EXPECT_EQ(oko_confctrl_set_auto_mute(host.Handle(), 0, kNotSaid), 0);
    sim::Settle();
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(Last("adjustRecordingVolume"), "10") << "the user joined with an open microphone";

    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    // Holds the rejoin open for five seconds, so that the user's closing falls into the break. The
    // end of the rejoin must not restore the open microphone from before.
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    OutcomesAfter(5s);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "the user closed the microphone in the break";
}

TEST_P(DevicesOnEachEngine, ReconnectedSoundFollowsTheLatestWish) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    // The second call finds the microphone already closed. If it stored that state anew, the open
    // microphone from before the first call would be forgotten.
    for (int i = 0; i < 2; ++i) Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    EXPECT_TRUE(IsMuted(conf));
    // Fails while the sound is disconnected, and must not disturb what is remembered for the
    // reconnection.
    EXPECT_NE(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(Devices().GetSpeakerState(), 1u);

    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // A change made while the sound is disconnected replaces the remembered state, so the speaker
    // stays closed afterwards.
    EXPECT_EQ(qvo_media_set_speaker_switch(0), 0);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_EQ(Devices().GetSpeakerState(), 0u)
        << "the user closed the speaker while the sound was disconnected";

    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    // The sound is connected already. The state remembered from the last disconnection has been
    // used up and must not be applied a second time.
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "connecting the sound twice must not open the microphone";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    // Joining needs a conference that is not const, so a copy is used. It stands for the same
    // conference.
    auto host = sim::Conference(conf).Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    host.Unmute(conf.User());
    sim::Settle();
    EXPECT_TRUE(IsMuted(conf)) << "during a phone call";
    // The host first unmutes and then mutes during the phone call. The later action counts, so the
    // end of the call must not bring back the open microphone from before it.
    host.Mute(conf.User());
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::tagTelCallStatusType{});
    EXPECT_TRUE(IsMuted(conf)) << "a host has muted the user";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // The conference ends while an open microphone is still remembered. The next one is entered
    // with a closed microphone, and the reconnection belongs to that one.
    Leave();
    const sim::Conference next = Enter(GetParam());
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(next)) << "the microphone must not open in the next conference";
}

TEST_P(DevicesOnEachEngine, AudienceMicrophoneReopensWhenSoundIsReconnected) {
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    const sim::Participant host = webinar.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // A member of the audience can only open the microphone with this permission, so it has to
    // come before the first opening.
    oko_confctrl_allow_audience_speak(host.Handle(), webinar.User().Id().c_str(), 1);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_FALSE(IsMuted(webinar));
    // Whether others may join the audience has nothing to do with the user's own permission to
    // speak. In both settings the reconnection must open the microphone again.
    for (const uint32_t isOpenForOthers : {1, 0}) {
        oko_confctrl_allow_audience_join(host.Handle(), isOpenForOthers);
        sim::Settle();
        Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
        EXPECT_TRUE(IsMuted(webinar));
        EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
        EXPECT_FALSE(IsMuted(webinar));
    }
}

TEST_F(DevicesInMeetings, FailureFromBeforeABreakIsCleared) {
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        Enter(engine, {.isOpenMic = 1, .isOpenSpk = 1});
        // The failure is reported before the break and its end after it. The library must remember
        // it across the rejoin, or it would have nothing to clear.
        sim::FailDevice(sim::DeviceKind::Microphone, 5);
        AllHeard();
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        EXPECT_THAT(AllHeard(), Contains("OnJoinConfSuccess {}"));
        sim::FailDevice(sim::DeviceKind::Microphone, 0);
        AllHeard();
        // An error code of 0 together with the cleared mark tells the application to take down its
        // warning.
        const auto last = application.Last<QVOSDK::tagAudioDeviceSysApiErrorInfo>();
        EXPECT_TRUE(last.errorCode == 0 && last.isCleared);
        qvo_conf_leave_conf();
        AllHeard();
    }
}

TEST_F(DevicesInMeetings, ReplacedMicrophoneReopensWhenSoundIsReconnected) {
    const sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenMic = 1, .isOpenSpk = 1});
    sim::FailDevice(sim::DeviceKind::Microphone, 5);
    AllHeard();
    // Choosing another microphone makes the failure of the old one meaningless, so it is reported
    // as cleared without waiting for the engine.
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 1), 0);
    EXPECT_THAT(AllHeard(), Contains("OnAudioDeviceSysApiErrorNotify {}"));
    EXPECT_TRUE(application.Last<QVOSDK::tagAudioDeviceSysApiErrorInfo>().isCleared);

    // The microphones go one after the other, then a failure arrives when none is left. None of
    // this may keep the microphone that is plugged in last from opening after the reconnection.
    sim::UnplugDevice(sim::DeviceKind::Microphone, "Microphone 1");
    AllHeard();
    sim::UnplugDevice(sim::DeviceKind::Microphone, "Microphone 2");
    AllHeard();
    sim::FailDevice(sim::DeviceKind::Microphone, 5);  // the engine may report the failure late
    AllHeard();
    sim::PlugDevice(sim::DeviceKind::Microphone, "Microphone 2");
    AllHeard();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_F(DevicesInMeetings, MicrophoneIsMixedInOnlyWhileItWorks) {
    Enter(MediaEngine::Nmx, {.isOpenMic = 1});
    // Pushes one sample in and asks for it back. The result tells whether the library lets the
    // microphone's sound into the mix; the value 5 itself is of no importance.
    const auto isMixedIn = [] {
        sim::Settle();
        int16_t sample = 5;
        AudioMix::GetInstance().PushAudioData(&sample, 1);
        return AudioMix::GetInstance().MixAudioData(&sample, 1);
    };
    const auto fail = [] {
        const sorvik::nmx::SRTCMicRecordErrInfo recordingFailed{8, 1};
        GetNMXNotifyAdaptor().onMicRecordErrNotify(&recordingFailed);
    };
    fail();
    EXPECT_FALSE(isMixedIn());
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 1), 0);
    EXPECT_TRUE(isMixedIn());
    // Failure and device change share one task of the logic thread. The failure has to count
    // against the newly chosen microphone, and the change must not wipe it out as it did in the
    // step before.
    OnLogic([&] {
        fail();  // fails as soon as the engine opens it
        EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 0), 0);
    });
    EXPECT_FALSE(isMixedIn());
    Leave();
    Enter(MediaEngine::Nmx, {.isOpenMic = 1});
    EXPECT_TRUE(isMixedIn()) << "the next conference opens the microphone again";
}

/// The engine has not reported that the microphone works again.
TEST_F(DevicesInMeetings, FailedMicrophoneStaysFailedInTheNextMediaRoom) {
    constexpr uint32_t kMediaRoom = 1;
    sim::Conference conf = Enter(MediaEngine::Nmx, {.isOpenMic = 1});
    sim::FailDevice(sim::DeviceKind::Microphone, 5);
    AllHeard();
    // Moves the user to another media room of the same conference. The failure has been reported
    // already and has not ended, so neither a repeated nor a cleared report may come.
    conf.RejoinMedia(kMediaRoom);
    EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnAudioDeviceSysApiErrorNotify"))));
}

/// The engine reports only changes, and the system may have muted both devices before the engine started.
TEST_F(DevicesInMeetings, OpeningADeviceThatTheSystemMutedIsReported) {
    // The two calls have opposite senses: 1 opens the microphone and 0 unmutes the speaker. Both
    // reports then say 0, for not muted.
    Devices().OpenSystemMic(1);
    Devices().MuteSystemSpeaker(0);
    EXPECT_THAT(AllHeard(), testing::IsSupersetOf({"OnSysMicIsMutedNotify 0", "OnSysSpkIsMutedNotify 0"}));
    // Nothing changes this time, so a second report would be wrong. The first one was needed
    // because the library did not yet know the state.
    Devices().OpenSystemMic(1);
    EXPECT_THAT(AllHeard(), Not(Contains("OnSysMicIsMutedNotify 0"))) << "the microphone was open already";
}

/// Stands for servers that do not say whether the user has to join with a closed microphone.
void ClearJoinMicMode(uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
    constexpr uint32_t kNotSaid = 2;
    // A result may come without a record, and then there is nothing to change.
    if (event == CONFCTRL_E_EVT_JOIN_CONF_RESULT && record)
        static_cast<tagCONFCTRL_S_SIGNATURE_INFO*>(record)->joinMicMode = kNotSaid;
    MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
}

/// The user closes the microphone in the break and opens it again. This must not count as a host's mute, and
/// must not hide one.
TEST_P(DevicesOnEachEngine, MicrophoneReopenedInABreakStaysOpenUnlessMuted) {
    for (const bool isMutedByHost : {false, true}) {
        sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
        sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
        // Neither the user's two changes nor the host's mute can reach the other side before the
        // connection is healed. The library then has to tell its own closing from a mute by the
        // host.
        world.BreakSignalling();
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        OutcomesAfter(3s);
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        if (isMutedByHost) host.Mute(conf.User());
        OutcomesAfter(3s);
        world.HealSignalling();
        OutcomesAfter(10s);
        // Without the host's mute the reopened microphone stays open; with it the user ends up
        // muted, even though the user's own opening came first.
        EXPECT_EQ(IsMuted(conf), isMutedByHost);
        Leave();
    }
}

/// The servers hear of the closed microphone only after the break.
void CloseMicrophoneAsTheConnectionBreaks(uint32_t event, uint32_t param1, uint32_t param2, void* record,
                                          uint32_t length) {
    // Puts the usual handler back first, so that this one runs only once and the events caused by
    // the closing below take their normal way.
    oko_confctrl_register_process_notifiy(&MsgCenter::OnOkoConfctrlNotify);
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);  // no request is sent before this returns
    // The connection has to break after the closing but before the handler returns. The request is
    // then still waiting, and the servers learn of it only after the break.
    sim::World::Get().BreakSignalling();
    // The event that set this off still has to be handled, or the library would miss the new
    // participant.
    MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
}

TEST_P(DevicesOnEachEngine, MicrophoneClosedBeforeABreakCanReopenInIt) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    oko_confctrl_register_process_notifiy(&CloseMicrophoneAsTheConnectionBreaks);
    // Her arrival causes the event that closes the microphone and breaks the connection. Any event
    // from the servers would do.
    conf.Join("Anna");
    OutcomesAfter(6s);
    // The closing from before the break has not been sent. The reopening has to win over it when
    // both reach the servers after the break.
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    world.HealSignalling();
    OutcomesAfter(1s);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_NE(Last("adjustRecordingVolume"), "0");
}

TEST_P(DevicesOnEachEngine, UnmuteAllInABreakAlsoUnmutesTheHost) {
    // With the host password the user joins as host and may therefore unmute all participants.
    const sim::Conference conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
    Join(conf.Id(), "h");
    sim::Settle();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_mute_all(0, 1), 0);
    OutcomesAfter(6s);
    // The request is accepted, but in the break it cannot be carried out. The host's microphone
    // must stay closed until the servers have answered.
    EXPECT_TRUE(IsMuted(conf));
    world.HealSignalling();
    OutcomesAfter(1s);
    EXPECT_FALSE(IsMuted(conf));
}

/// The library reports the microphone to the servers as closed a second time, because they are slow or have
/// given the user a new role. That report must not keep it closed afterwards.
TEST_P(DevicesOnEachEngine, MicrophoneReopensAlsoIfItWasReportedClosedTwice) {
    // Each pair takes the sound away and gives it back. Both ways have to remember the open
    // microphone, although the library reports it as closed more than once.
    const std::pair<std::function<void()>, std::function<void()>> kPauses[] = {
        {[] { Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE); },
         [] { Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE); }},
        {[] { Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED); },
         [] { Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED); }},
    };
    oko_confctrl_register_process_notifiy(&ClearJoinMicMode);
    for (const auto& [pause, resume] : kPauses) {
        sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
        // The connection breaks before the pause, so the first report of the closed microphone is
        // lost and the library has to send another one after the healing.
        world.BreakSignalling();
        pause();
        sim::Clock::Advance(1s);
        sim::Settle();
        world.HealSignalling();
        sim::Settle();
        EXPECT_TRUE(IsMuted(conf));
        resume();
        EXPECT_FALSE(IsMuted(conf)) << "just after the join";
        Leave();

        // The second way to a repeated report: the user speaks in a webinar's audience and gets a
        // new role during the pause, so the state is reported again for that role.
        conf = world.AddConference({.engine = GetParam(), .isWebinar = true});
        sim::Participant host = SpeakInTheAudience(conf);
        pause();
        host.SwitchRole(conf.User(), sim::Role::Attendee);
        EXPECT_TRUE(IsMuted(conf));
        // The resumption must refer to the microphone as it was before the pause, not to the
        // closed state that was reported with the new role.
        resume();
        EXPECT_FALSE(IsMuted(conf)) << "as a panelist";
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, LostRightToSpeakKeepsTheMicrophoneClosed) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .isWebinar = true});
    sim::Participant host = SpeakInTheAudience(conf);
    EXPECT_FALSE(IsMuted(conf));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // Withdraws the permission while the phone call holds the microphone closed. The later role
    // would allow speaking again, but it must not bring back the open microphone that the
    // withdrawal has ended.
    oko_confctrl_allow_audience_speak(host.Handle(), conf.User().Id().c_str(), 0);
    sim::Settle();
    host.SwitchRole(conf.User(), sim::Role::Attendee);
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "as a panelist";
}

/// The user rejoins the audience, is muted there, and then becomes a panelist.
TEST_P(DevicesOnEachEngine, MicrophoneStaysClosedAfterARejoinWithoutSound) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .isWebinar = true});
    sim::Participant host = SpeakInTheAudience(conf);
    EXPECT_FALSE(IsMuted(conf));
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // The user returns to the audience without sound, so the rejoin itself finds a closed
    // microphone. What was remembered before it no longer holds.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(1s);
    host.SwitchRole(conf.User(), sim::Role::Attendee);
    sim::Settle();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf));
    // Only the microphone is affected. The reconnection still has to open the speaker.
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10") << "the user hears the others";
}

/// The user opens the microphone before the servers have noticed the join.
TEST_P(DevicesOnEachEngine, MicrophoneOpenedRightAfterTheJoinStaysOpen) {
    oko_confctrl_register_process_notifiy(&ClearJoinMicMode);
    const sim::Conference conf = Enter(GetParam());
    // The break keeps the servers from learning of the opening. Their first list after the join
    // still says muted, and the library must not take that for a mute by a host.
    world.BreakSignalling();
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    sim::Clock::Advance(1s);
    sim::Settle();
    world.HealSignalling();
    sim::Settle();
    EXPECT_FALSE(IsMuted(conf));
}

/// Hosts often mute all participants when a meeting begins.
TEST_P(DevicesOnEachEngine, MuteAllAlsoMutesAJoiningUser) {
    sim::Conference conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    // Delays the media room, so that the host's mute arrives when the user is in the conference
    // but the microphone has not yet been set up. The setup that follows must not open it.
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 1s);
    qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
    sim::Settle();
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 0, {}}), 0);
    OutcomesAfter(1s);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
    Leave();

    world.DelayNext("report_joinconf", 1s);
    // This time the user joins as host, and the answer to the join report is late. The mute for
    // all is the user's own, so it must spare the user even before the join is complete.
    qvo_conf_join_by_confid(conf.Id().c_str(), "h", &devices);
    sim::Settle();
    EXPECT_EQ(qvo_conf_mute_all(1, 0), 0);
    OutcomesAfter(1s);
    EXPECT_FALSE(IsMuted(conf)) << "the user is the host who muted the others";
}

TEST_P(DevicesOnEachEngine, MicrophoneStaysClosedAfterAHostMutedAll) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const auto muteAll = [&] {
        // After this mute the user can still open the microphone, which the following steps need
        // to begin with an open one.
        EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
        sim::Settle();
    };
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // The microphone is closed already because of the phone call, so the mute changes nothing
    // visible. It still has to cancel the reopening at the end of the call.
    muteAll();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "after a phone call";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_FALSE(IsMuted(conf));
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    muteAll();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "after the sound was reconnected";

    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // The permission is taken away during the call without any mute. Opening the microphone
    // afterwards would amount to the user unmuting without permission.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 0);
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "participants may not unmute themselves";
    // Restores the permission, because the last part needs an open microphone to begin with.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 1);
    sim::Settle();

    // A host who unmutes all also opens the host's own microphone, but not during a phone call.
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    host.MakeHost(conf.User());
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // The request is accepted, but the phone call still holds the host's own microphone closed. It
    // opens only when the call ends.
    EXPECT_EQ(qvo_conf_mute_all(0, 1), 0);
    EXPECT_TRUE(IsMuted(conf)) << "during a phone call";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf)) << "the microphone was open before the phone call";
}

/// The servers' lists with the results of the first clicks arrive after the last click.
TEST_P(DevicesOnEachEngine, LastClickDecidesWhetherTheMicrophoneIsOpen) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // All clicks are made in one task of the logic thread, so no answer of the servers can be
    // handled between them. For the clicks 0, 1, 0 the answers to the first two come when the
    // microphone is open again.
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
    EXPECT_FALSE(IsMuted(conf)) << "the user's last click opened the microphone";

    const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "a host's mute counts at once";

    // The opening does not reach the servers, so they go on listing the user as muted. The next
    // mute for all then changes nothing in their list, and the library has to recognise it in some
    // other way than by comparing the lists.
    world.RefuseNext("ind_dev_status", 7);
    click({0});
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "also if the servers still list the user as muted";
}

TEST_P(DevicesOnEachEngine, MicrophoneClosedRightAfterUnmuteAllStaysClosed) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // The user becomes host, so unmuting all also opens the user's own microphone. That is what
    // makes the order of the two calls below matter.
    sim::Conference(conf).Join(sim::Person{.name = "Hanna", .role = sim::Role::Host}).MakeHost(conf.User());
    sim::Settle();
    // One task holds both calls, so the closing comes before any result of the unmuting. When that
    // result arrives, it must not undo the later closing.
    OnLogic([] {
        EXPECT_EQ(ConfSDKInterfaceImpl::MuteAll(0, 1), 0);
        CallConfController::GetInstance().MuteSelf(1, 1);
    });
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");
}

TEST_P(DevicesOnEachEngine, HostMutingAllIsUnmutedAfterAPhoneCall) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    sim::Conference(conf).Join(sim::Person{.name = "Hanna", .role = sim::Role::Host}).MakeHost(conf.User());
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // Lets the servers learn of the phone call, so that they list the host as muted before the
    // request to mute all.
    OutcomesAfter(10s);
    OnLogic([] {
        // A mute from another host would keep the microphone closed after the call. This one is
        // the user's own and leaves the host out, so the end of the call has to open it.
        EXPECT_EQ(ConfSDKInterfaceImpl::MuteAll(1, 1), 0);
        Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    });
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, PhoneCallBegunInABreakMutesTheUser) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // Delays the join so that the rejoin is still under way when the phone call is reported, then
    // waits until it is over. The library must act on the state by itself, since the change falls
    // between two connections.
    const auto tellInABreak = [&](QVOSDK::tagTelCallStatusType status) {
        world.DelayNext("join_conf", 5s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        EXPECT_EQ(Control().SetTelCallStatus(status), 0u);
        OutcomesAfter(5s);
    };
    EXPECT_FALSE(IsMuted(conf));
    // The first call begins in a break and ends outside one, the second the other way round, so
    // both changes are tried in both situations.
    tellInABreak(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(IsMuted(conf));
    tellInABreak(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, UserWhoJoinsDuringAPhoneCallIsMuted) {
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    EXPECT_TRUE(IsMuted(conf));
    // The wish from the join was put off and not dropped, so the microphone opens for the first
    // time when the call ends.
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf)) << "the user joined with an open microphone";
    Leave();

    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    sim::Conference quiet = world.AddConference({.engine = GetParam()});
    // The wish for an open microphone is the same as before, but participants may not unmute
    // themselves here. The end of the call must respect that.
    quiet.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 0);
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(quiet.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(quiet)) << "participants may not unmute themselves";
    Leave();

    OnLogic([] { ConfJoinJudgement::GetInstance().CleanCounter(); });  // the join has to wait for a login
    const sim::Conference next = world.AddConference({.engine = GetParam()});
    qvo_conf_join_by_confid(next.Id().c_str(), "", &devices);
    // The join was requested before the phone call and carries the older state. It has to look at
    // the call when it continues, not when it was requested.
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    OnLogic([] { ConfJoinJudgement::GetInstance().JoinConfUsingCache(); });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(IsMuted(next)) << "the phone call began while the join waited for the login";
}

TEST_P(DevicesOnEachEngine, ReconnectedSoundStaysMutedDuringAPhoneCall) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    // Two causes keep the microphone closed here, and it may open only when both are gone. The
    // first half ends the disconnection first, the second half ends the phone call first.
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_TRUE(IsMuted(conf)) << "during a phone call";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMuted(conf));

    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMuted(conf)) << "the sound is still disconnected";
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_FALSE(IsMuted(conf)) << "the phone call has ended and the sound is connected";
}

TEST_P(DevicesOnEachEngine, PhoneCallIsReportedOnEachNewConnection) {
    // Reads the servers' record, because the other participants learn of the phone call from there
    // and not from the library's own state.
    const auto isSeen = [](const sim::Conference& conf) {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::telCallState) == QVOSDK::TEL_CALL_ACTIVE;
    };
    const sim::Conference conf = Enter(GetParam());
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_TRUE(isSeen(conf));
    // The phone call is not reported again by the application. After the rejoin, and in the next
    // conference, the library has to tell the servers by itself.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_TRUE(isSeen(conf)) << "after a break";
    Leave();
    EXPECT_TRUE(isSeen(Enter(GetParam()))) << "in the next conference";
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
}

TEST_P(DevicesOnEachEngine, EndedPhoneCallOpensNoMicrophoneInTheAudience) {
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    sim::Participant hanna = webinar.Join({.name = "Hanna", .role = sim::Role::Host});
    Join(webinar.Id());
    Outcomes();
    hanna.SwitchRole(webinar.User(), sim::Role::Attendee);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // The user opened the microphone as a panelist and returns to the audience during the call.
    // What was remembered belongs to a role that the user no longer has.
    hanna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0");

    Leave();
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    // The same rule for a wish from the join: a member of the audience asked for an open
    // microphone, and the phone call put it off. Its end must not grant it.
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid(webinar.Id().c_str(), "", &devices);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_EQ(Last("adjustRecordingVolume"), "0") << "the phone call began before the join";
}

/// The other participants still hear a microphone that the engine refuses to close.
TEST_P(DevicesOnEachEngine, SoundStaysConnectedIfTheMicrophoneCannotClose) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    RefuseToCloseMic();
    // The change fails as a whole. The application, the library and the servers must all go on
    // showing connected sound and an open microphone, since the user is still heard.
    EXPECT_NE(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED), SDKERR_SUCCESS);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_EQ(Devices().GetAudioState(), QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::audioState), QVOSDK::AUDIO_STATE_CONNECTED);
    // Only one refusal was set, so the same request now succeeds and the user is muted.
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED), SDKERR_SUCCESS);
    EXPECT_TRUE(IsMuted(conf));
}

/// The application does not hear of the refusal, so the library has to try again.
TEST_P(DevicesOnEachEngine, RefusedClosingOfTheMicrophoneIsRepeated) {
    sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    auto host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    const std::function<void()> kClosings[] = {
        [] { Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE); },
        [&] { host.Mute(conf.User()); },
    };
    for (const auto& close : kClosings) {
        // Needed in each round, because the refusal of the last one has been used up by then.
        RefuseToCloseMic();
        close();
        OutcomesAfter(15s);
        // Looks at the library's own state and not just the servers' record, which might say muted
        // while the microphone is still open.
        EXPECT_FALSE(DeviceManager::GetInstance().m_micDetail.IsOpen());
        EXPECT_TRUE(IsMuted(conf));
        // Opens the microphone again after the first round, so that the host's mute in the second
        // one has something to close. After that mute it has to stay closed.
        Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    }
    EXPECT_TRUE(IsMuted(conf)) << "muted by the host";
}

/// The library sends silence until the engine has closed the microphone, or until the user opens it.
TEST_P(DevicesOnEachEngine, MicrophoneSendsSilenceIfTheEngineRefusesToCloseIt) {
    // Closing takes several calls on the RTC engine. All of them are refused, because a single one
    // that worked would silence the microphone without the library's help.
    const auto refuse = [&] {
        if (!isNmx) {
            world.RefuseNext("muteLocalAudio 1", 5);
            world.RefuseNext("muteLocalAudioStream 0", 5);
        }
        world.RefuseNext("adjustRecordingVolume 0", 5);
    };
    const std::pair<const char*, std::function<void(sim::Conference&, sim::Participant&)>> kClosings[] = {
        {"by the user", [](auto&, auto&) { qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); }},
        {"by a host", [](auto& conf, auto& host) { host.Mute(conf.User()); }},
        {"by a host who mutes all",
         [](auto&, auto& host) {
             oko_confctrl_mute_conf(host.Handle(), {1, 0, {}});
         }},
        {"by a phone call", [](auto&, auto&) { Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE); }},
    };
    // Each way of closing is combined with each of these events while the closing is still
    // pending. The silence has to outlast a new connection and a new media room, where the sound
    // is set up again.
    const std::pair<const char*, std::function<void(sim::Conference&)>> kWaits[] = {
        {"nothing happens", [](auto&) {}},
        {"the connection breaks",
         [](auto&) { OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); }},
        {"the media room changes", [](auto& conf) { conf.RejoinMedia(1); }},
    };
    for (const auto& [closing, close] : kClosings) {
        for (const auto& [wait, happen] : kWaits) {
            SCOPED_TRACE(std::string(closing) + ", and " + wait);
            // Calls from the last round would otherwise satisfy the check that the library has
            // asked for the frames.
            world.ClearCalls();
            sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
            auto host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
            refuse();
            close(conf, host);
            sim::Settle();
            // The NMX engine always gives its frames to the library. The RTC engine has to be asked for them.
            EXPECT_TRUE(isNmx || world.LastCall("registerAudioFrameObserver"));
            // Silence must begin at once, long before the repeated closing can succeed.
            EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
            happen(conf);
            sim::Settle();
            EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
            OutcomesAfter(15s);
            EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
            EXPECT_TRUE(IsMuted(conf));

            // Undoes whichever closing was used: the phone call ends, and the permission that a
            // mute for all may have taken away is given back. Only then can the user open the
            // microphone.
            Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
            conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 1);
            qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
            // The user closes and opens in quick succession. Opening has to end the silence and
            // also cancel the repetition that is still planned, or that would close the microphone
            // later.
            refuse();
            qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
            qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf)) << "opened again before the library has tried again";
            refuse();
            qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
            // Here the user's closing was refused. An interruption that begins and ends must not
            // count as an opening by the user, so the silence has to go on.
            for (const Interruption interruption :
                 {Interruption::PhoneCall, Interruption::SoundDisconnected}) {
                SetInterruption(interruption, true);
                SetInterruption(interruption, false);
                EXPECT_FALSE(OwnVoice::IsHeardIn(conf)) << "opened by the library";
            }
            // The conference is left soon after a closing that may still be pending. Neither the
            // silence nor a planned repetition may reach the next conference.
            refuse();
            qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
            qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
            Leave();
            sim::Conference next = Enter(GetParam(), {.isOpenMic = 1});
            EXPECT_TRUE(OwnVoice::IsHeardIn(next)) << "in the next conference";
            Leave();
        }
    }
}

/// Otherwise the user would speak into a microphone that is shown as open, and the participants would hear
/// silence.
TEST_P(DevicesOnEachEngine, MicrophoneThatTheEngineNeverClosesIsShownAsClosed) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // Enough refusals to keep the engine from closing the microphone for a long time. At first it
    // is still shown as open, because the engine has not closed it.
    RefuseToCloseMic(12);
    EXPECT_NE(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_THAT(AllHeard(), Not(Contains("OnMicStateNotify 0")));
    // Fifteen steps of five seconds make 75 seconds, with the library's work settled after each
    // step, so that one repetition can lead to the next.
    for (int i = 0; i < 15; ++i) {
        sim::Clock::Advance(5s);
        sim::Settle();
    }
    EXPECT_THAT(AllHeard(), Contains("OnMicStateNotify 0"));
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    EXPECT_TRUE(IsMuted(conf));
    // Being shown as closed must not be final: the user can open the microphone again and is
    // heard.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// A report may be lost with the connection.
TEST_P(DevicesOnEachEngine, SoundStateReachesTheServersAfterARefusedReport) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // The comma makes the wait come first and the reading second. The field is passed as a pointer
    // to a member, so the same helper serves the different states.
    const auto shown = [&](auto field) { return OutcomesAfter(15s), conf.User().Get(field); };
    for (const auto state : {QVOSDK::AUDIO_STATE_DISCONNECTED, QVOSDK::AUDIO_STATE_CONNECTED}) {
        // Set anew for each state, so that both the change and its reversal have to be reported a
        // second time.
        world.RefuseNext("report_audio_state", 7);
        Devices().SetAudioConnectState(state);
        EXPECT_EQ(shown(&tagCONFCTRL_S_PARTICIPANT::audioState), state);
    }
    for (const auto status : {QVOSDK::TEL_CALL_ACTIVE, QVOSDK::TEL_CALL_IDLE}) {
        world.RefuseNext("report_telcall_state", 7);
        Control().SetTelCallStatus(status);
        EXPECT_EQ(shown(&tagCONFCTRL_S_PARTICIPANT::telCallState), status);
    }
    for (const uint32_t isTaken : {1, 0}) {
        world.RefuseNext("set_audio_record_state", 7);
        Devices().SetAudioRawDataOutputConfig(isTaken);
        // The RTC engine gives the application no sound data.
        EXPECT_EQ(shown(&tagCONFCTRL_S_PARTICIPANT::audioRecordState), isNmx && isTaken)
            << "the application takes the sound";
    }
}

/// Reports that are repeated during the break are lost as well.
TEST_P(DevicesOnEachEngine, SoundStateReachesTheServersAfterALongBreak) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    world.BreakSignalling();
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // Four waits of 15 seconds make one minute, so the repetitions of the report are lost too. The
    // library has to send the state once more when the connection is back.
    for (int i = 0; i < 4; ++i) OutcomesAfter(15s);
    world.HealSignalling();
    OutcomesAfter(15s);
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::audioState), QVOSDK::AUDIO_STATE_DISCONNECTED);
}

/// No answer tells the library that the servers have missed the change.
TEST_P(DevicesOnEachEngine, SettingsChangedInALongBreakReachTheServers) {
    const sim::Conference conf = Enter(GetParam());
    world.BreakSignalling();
    // The three settings are accepted although the connection is broken, so the application has no
    // reason to set them again.
    EXPECT_EQ(qvo_media_set_music_mode(1), 0);
    EXPECT_EQ(qvo_conf_set_asr_language(QVO_LANGUAGE_ENGLISH), 0);
    EXPECT_EQ(Control().SetShowDigitalMan(QVOSDK::DIGITAL_MAN_SHOWN), 0);
    for (int i = 0; i < 2; ++i) OutcomesAfter(15s);
    world.HealSignalling();
    // No further time passes after the healing. The settings have to be sent with the return of
    // the connection and not by some later timer.
    sim::Settle();
    const tagCONFCTRL_S_PARTICIPANT user = conf.User().Record();
    EXPECT_EQ(user.isEnableMusicMode, 1u);
    EXPECT_EQ(user.originalLanguage, uint32_t{QVO_LANGUAGE_ENGLISH});
    EXPECT_EQ(user.showDigitalMan, 1);
}

/// The user's telephone may report its state to the servers as well.
TEST_P(DevicesOnEachEngine, PhoneCallStateFromElsewhereIsCorrectedOnce) {
    const sim::Conference conf = Enter(GetParam());
    world.ClearCalls();
    for (int i = 0; i < 4; ++i) {
        // Someone else changes the servers' entry four times, although the library knows of no
        // phone call. It may correct this once; if it answered each time, two senders could
        // overwrite each other without end.
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::telCallState, 1);
        OutcomesAfter(15s);
    }
    EXPECT_THAT(world.Calls("report_telcall_state"), testing::SizeIs(1));
}

TEST_P(DevicesOnEachEngine, SoundDisconnectedBeforeAJoinOpensWhenReconnected) {
    // The sound is gone before there is a conference. The join must keep both devices silent, with
    // volumes of 0, and still remember that they were wished open.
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

/// Many applications connect the sound as soon as the join is reported. The first list of participants is
/// still to come, and may say that participants cannot unmute themselves.
TEST_P(DevicesOnEachEngine, SoundConnectedRightAfterAJoinOpensIfAllowed) {
    constexpr tagQvoConfAdvanceSet kOpen{.isOpenMic = 1};
    for (const bool isAllowed : {true, false}) {
        Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
        sim::Conference conf = world.AddConference({.engine = GetParam()});
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, isAllowed);
        // Keeps the first list of participants away for a second after the success is reported, so
        // that the sound is connected before the library knows whether unmuting is allowed.
        world.DelayNext("report_joinconf", 1s);
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &kOpen);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // Servers that do not allow unmuting refuse the report of an open microphone, so the test
        // does the same.
        if (!isAllowed) world.RefuseNext("ind_dev_status", 7);
        // The connection itself succeeds in both cases. Only the microphone depends on the
        // permission, and it is judged when the delayed answer is there.
        EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
        OutcomesAfter(1s);
        EXPECT_EQ(IsMuted(conf), !isAllowed);
        EXPECT_EQ(DeviceManager::GetInstance().m_micDetail.IsOpen(), isAllowed);
        Leave();
    }
}

/// A host has set that all participants join muted. A microphone that was closed during the join must not
/// open by itself.
TEST_P(DevicesOnEachEngine, UserWhoJoinedMutedStaysMutedWithReconnectedSound) {
    enum class Closed { ByDisconnecting, ByPhoneCall, ByTheApplication };
    constexpr tagQvoConfAdvanceSet kOpen{.isOpenMic = 1};
    // Disconnecting by the application uses the same switch as the plain one. The difference comes
    // later, where the application itself also asks to have the devices closed.
    const auto takeSound = [](Closed closed, bool isTaken) {
        if (closed == Closed::ByPhoneCall) {
            Control().SetTelCallStatus(isTaken ? QVOSDK::TEL_CALL_ACTIVE : QVOSDK::TEL_CALL_IDLE);
        } else {
            Devices().SetAudioConnectState(isTaken ? QVOSDK::AUDIO_STATE_DISCONNECTED
                                                   : QVOSDK::AUDIO_STATE_CONNECTED);
        }
    };
    for (const Closed closed : {Closed::ByDisconnecting, Closed::ByPhoneCall, Closed::ByTheApplication}) {
        // Without a wait the sound returns while the report of the join is still unanswered; after
        // three seconds the servers have answered. The microphone must stay closed in both cases.
        for (const auto wait : {0s, 3s}) {
            sim::Conference conf = world.AddConference({.engine = GetParam()});
            const sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
            EXPECT_EQ(oko_confctrl_set_auto_mute(host.Handle(), 0, 1), 0);
            conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 0);
            sim::Settle();
            // Two delays, so that the sound can be taken away before the join is answered and
            // given back before its report is.
            world.DelayNext("join_conf", 1s);
            world.DelayNext("report_joinconf", 1s);
            qvo_conf_join_by_confid(conf.Id().c_str(), "", &kOpen);
            sim::Settle();
            takeSound(closed, true);
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            if (closed == Closed::ByTheApplication) {
                OnLogic([] { return ConfSDKInterfaceImpl::SetStatusWhenDisconnectAudio(1, 1); });
            }
            OutcomesAfter(wait);
            takeSound(closed, false);
            // Checked at once and again three seconds later, because the microphone could also
            // open with a late answer of the servers.
            EXPECT_EQ(Last("adjustRecordingVolume"), "0") << static_cast<int>(closed);
            OutcomesAfter(3s);
            EXPECT_TRUE(IsMuted(conf)) << static_cast<int>(closed);
            Leave();
        }
    }
}

TEST_P(DevicesOnEachEngine, ReconnectedSoundOpensNoMicrophoneOfTheLastConference) {
    Enter(GetParam(), {.isOpenMic = 1, .isOpenSpk = 1});
    Leave();
    // The sound is disconnected between the conferences. The microphone state remembered for the
    // reconnection must come from the next join, not from the conference before.
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_TRUE(IsMuted(conf));
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10") << "the user joined with an open speaker";
}

TEST_P(DevicesOnEachEngine, CallIsAudibleAfterAConferenceLeftWithoutSound) {
    Enter(GetParam(), {.isOpenSpk = 1});
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // The application does not connect the sound again here. A disconnection that was made during
    // a conference has to end with it, or the accepted call would be silent.
    Leave();
    world.AddConference({.engine = GetParam()}).CallUser("Olivia");
    AllHeard();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
    AllHeard();
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

TEST_P(DevicesOnEachEngine, CallIsAudibleWhenSoundIsConnectedAfterAccepting) {
    world.AddConference({.engine = GetParam()}).CallUser("Olivia");
    AllHeard();
    // The sound goes while the call is ringing, so accepting it has to keep the speaker closed but
    // remember that it was to be open.
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
    AllHeard();
    EXPECT_EQ(Last("adjustPlaybackVolume"), "0");
    EXPECT_EQ(Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED), 0u);
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10");
}

/// The user chooses whether the microphone is open when accepting the call. The end of a phone call, or of
/// the time without sound, must not change that.
TEST_P(DevicesOnEachEngine, MicrophoneInACallFollowsTheChoiceWhenAccepting) {
    for (const uint32_t isOpen : {0, 1}) {
        for (const Interruption interruption : {Interruption::PhoneCall, Interruption::SoundDisconnected}) {
            SCOPED_TRACE(testing::Message() << isOpen << int(interruption));
            // Leaves an open microphone behind as the last state. If the choice made when
            // accepting were ignored, this older state would decide and the round with 0 would
            // fail.
            Enter(GetParam(), {.isOpenMic = 1});
            Leave();
            sim::Conference conf = world.AddConference({.engine = GetParam()});
            conf.CallUser("Olivia");
            AllHeard();
            // The interruption starts while the call is ringing and ends after it was accepted, so
            // the choice is made in between and cannot take effect at once.
            SetInterruption(interruption, true);
            const tagQvoDeviceState devices{.isOpenMic = isOpen, .isOpenSpk = 1};
            EXPECT_EQ(qvo_conf_accept_conf_ex(ConfHandle(), 1, &devices, QVO_PROJECTION_NONE), 0);
            EXPECT_TRUE(IsMuted(conf));
            SetInterruption(interruption, false);
            EXPECT_EQ(IsMuted(conf), !isOpen);
            Leave();
        }
    }
}

/// The user opens the microphone before the join has reached the servers.
TEST_P(DevicesOnEachEngine, MicrophoneOpenedWhileJoiningWaitsForAnInterruption) {
    for (const Interruption interruption : {Interruption::PhoneCall, Interruption::SoundDisconnected}) {
        for (const bool isOverBefore : {true, false}) {
            SCOPED_TRACE(testing::Message() << int(interruption) << isOverBefore);
            const sim::Conference conf = world.AddConference({.engine = GetParam()});
            // Holds the join back for a second. The user's changes then come before the servers
            // know of the user, and they are accepted all the same.
            world.DelayNext("get_conf_authinfo", 1s);
            Join(conf.Id());
            EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
            EXPECT_EQ(qvo_media_set_speaker_switch(1), 0);
            SetInterruption(interruption, true);
            // In one case the interruption is over before the join is, and the microphone opens
            // with the join. In the other it lasts longer, and the microphone has to wait for its
            // end.
            if (isOverBefore) SetInterruption(interruption, false);
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_EQ(IsMuted(conf), !isOverBefore);
            // Has no effect if the interruption is over already. The microphone must then simply
            // stay open.
            SetInterruption(interruption, false);
            EXPECT_FALSE(IsMuted(conf));
            EXPECT_EQ(Last("adjustPlaybackVolume"), "10") << "the user hears the others";
            Leave();
        }
    }
}

TEST_P(DevicesOnEachEngine, MicrophoneOpensInACallAfterARejectedCall) {
    Enter(GetParam(), {.isOpenMic = 1});
    Leave();
    const auto ring = [&] {
        sim::Conference conf = world.AddConference({.engine = GetParam()});
        conf.CallUser("Olivia");
        AllHeard();
        return conf;
    };
    ring();
    // A phone call begins while the conference call is ringing, and ends after that call was
    // rejected. There is no conference to return to, and the closed state must not be left over
    // for the next call.
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 0);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    OutcomesAfter(2s);
    const sim::Conference conf = ring();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), 0);
    EXPECT_FALSE(IsMuted(conf));
}

TEST_P(DevicesOnEachEngine, DisabledRemoteSoundStaysOffInEveryMediaRoom) {
    // The engines have the same operation and differ only in the first letter. The value 1 means
    // that the others are not heard.
    const char* const operation = isNmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    Enter(GetParam());
    EXPECT_EQ(Last(operation), "0");
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 0);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_EQ(Last(operation), "1");
    Leave();
    Enter(GetParam());
    // The setting belongs to the application and not to the conference, so it outlasts both the
    // rejoin and the leave.
    EXPECT_EQ(Last(operation), "1");
}

TEST_P(DevicesOnEachEngine, OpenMicrophoneDoesNotSendDisabledLocalSound) {
    // Both calls send the user's sound with 1 and hold it back with 0, so the same expectations
    // serve for both engines.
    const char* const operation = isNmx ? "setLocalAudioEncode" : "pushLocalAudio";
    for (const auto type : {QVOSDK::AUDIO_IO_INPUT, QVOSDK::AUDIO_IO_BOTH}) {
        Enter(GetParam(), {.isOpenMic = 1});
        EXPECT_EQ(Devices().EnableLocalAudio(type, 0), SDKERR_SUCCESS);
        EXPECT_EQ(Last(operation), "0");
        // Closing and opening the microphone touches the same sending. It must not switch the
        // sound back on while the application has disabled it.
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        EXPECT_EQ(Last(operation), "0");
        Leave();
        Enter(GetParam(), {.isOpenMic = 1});
        EXPECT_EQ(Last(operation), "0");
        // Enabling takes effect at once on the open microphone. It also resets the setting before
        // the round with the other type.
        EXPECT_EQ(Devices().EnableLocalAudio(type, 1), SDKERR_SUCCESS);
        EXPECT_EQ(Last(operation), "1");
        Leave();
    }
}

TEST_F(DevicesInMeetings, DisablingOfLocalSoundIsRepeatedAfterARefusal) {
    // Disabled before there is a conference, so the engine first gets the setting during the join,
    // which is where the refusal hits.
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, 0);
    world.RefuseNext("pushLocalAudio", 7);
    Enter(MediaEngine::Rtc, {.isOpenMic = 1});
    // Removes the refused call and the others of the join. The 0 found below must therefore come
    // from a repetition within the next six seconds.
    world.ClearCalls();
    OutcomesAfter(6s);
    EXPECT_EQ(Last("pushLocalAudio"), "0");
}

TEST_P(DevicesOnEachEngine, LoosePlugIsReportedOnceInEachConference) {
    for (int conference = 0; conference < 2; ++conference) {
        Enter(GetParam());
        std::vector<std::string> heard;
        for (int times = 0; times < 4; ++times) {
            // Four rounds of plugging and unplugging give eight changes, three seconds apart. They
            // count together as one loose plug, so the application is warned only once.
            for (const auto change : {&sim::PlugDevice, &sim::UnplugDevice}) {
                change(sim::DeviceKind::Microphone, "Headset");
                sim::Settle();
                sim::Clock::Advance(3s);
                std::ranges::copy(AllHeard(), std::back_inserter(heard));
            }
        }
        EXPECT_EQ(std::ranges::count(heard, "OnMicDevicesSizeQuickChange"), 1);
        // The warning is due again in the next conference, so the library has to start its count
        // anew.
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, AudienceHearsNothingWhileTheWebinarIsPaused) {
    const char* const operation = isNmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    Join(webinar.Id());
    Outcomes();
    // The user's sound was switched off before the pause, so two causes silence the others.
    // Switching it on during the pause removes only one of them.
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 0);
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    sim::Settle();
    Devices().EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, 1);
    EXPECT_EQ(Last(operation), "1");
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    sim::Settle();
    // The pause was the last cause left. Its end must let the sound through without another
    // request from the application.
    EXPECT_EQ(Last(operation), "0");
}

TEST_F(DevicesInMeetings, NoiseReductionIsKeptForTheNextEngine) {
    Enter(MediaEngine::Rtc);
    const QVOSDK::tagNoiseReductioCapabilityInfo byServer{.type = 2, .content = ""};
    // The request succeeds although the engine in use does not take it. The library keeps it and
    // gives it to the NMX engine once, in the next conference.
    EXPECT_EQ(Devices().SetNoiseReductionCapablility(&byServer), 0);
    EXPECT_THAT(world.Calls("mediaCapControl"), IsEmpty()) << "the RTC engine must not get the request";
    Leave();
    Enter(MediaEngine::Nmx);
    EXPECT_THAT(world.Calls("mediaCapControl"), testing::SizeIs(1));
}

TEST_F(DevicesInMeetings, WakeWordSearchEndsWithTheConference) {
    sim::Conference conf = Enter(MediaEngine::Rtc);
    const sim::Participant host = conf.Join(sim::Person{.name = "Host", .role = sim::Role::Host});
    // An invited assistant makes the library listen for its wake word. The search belongs to this
    // conference, so the next one must not register for it.
    oko_confctrl_invite_intelligent_assistant(host.Handle());
    AllHeard();
    Leave();
    world.ClearCalls();
    Enter(MediaEngine::Nmx);
    EXPECT_THAT(world.Calls("registerSpecifyNodesVqeObserver"), IsEmpty());
}

/// The library accepts an invitation by itself.
TEST_P(DevicesOnEachEngine, CallIsAudibleUnlessTheSpeakerWasClosed) {
    // An invitation reaches the user through the login, so one is needed here. The account's
    // engine is the one under test.
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    // Two ways into a conference: a call that rings and is accepted, and an invitation that the
    // library accepts by itself. The speaker has to follow the same rule in both.
    const std::function<void()> calls[] = {
        [&] {
            conf.CallUser("Olivia");
            AllHeard();
            EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
        },
        [&] { sim::InviteUser(conf, "Olivia"); },
    };
    for (const auto& call : calls) {
        for (const int32_t before : {kDeviceStateUnknown, kDeviceOpen, kDeviceClosed}) {
            // Sets the remembered state directly. Only a speaker that was closed on purpose stays
            // closed; an unknown state counts as open, so that the user hears the caller.
            OnLogic([=] { GetDevices().m_spkDetail.status = before; });
            call();
            AllHeard();
            EXPECT_TRUE(conf.User().IsPresent());
            EXPECT_EQ(Last("adjustPlaybackVolume"), before == kDeviceClosed ? "0" : "10") << before;
            Leave();
            sim::Clock::Advance(10min);  // until then, an invitation would ring
        }
    }
    // The last round has left the speaker closed. That was the choice of the user who logs out, so
    // it must be forgotten for whoever logs in next.
    login.LogOut();
    login.LogIn();
    AllHeard();
    sim::InviteUser(conf, "Olivia");
    AllHeard();
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(Last("adjustPlaybackVolume"), "10") << "the next user has not closed the speaker";
}

/// Otherwise a participant could bring the user into a conference and hear the user's computer.
TEST_P(DevicesOnEachEngine, MixedInSoundEndsWithAnInvitationAndTheLogout) {
    ClientLogin login;
    login.LogIn();
    for (const bool isInvited : {true, false}) {
        // The mixing normally carries over into the next conference. Here it is left switched on,
        // and an invitation in one round and a new login in the other have to end it.
        Enter(GetParam());
        qvo_conf_set_audio_mix(1);
        Leave();
        sim::Conference next = world.AddConference({});
        // Keeps the forwarding of the first conference out of the last check, which has to see a 0
        // that was set for the new one.
        world.ClearCalls();
        if (isInvited) {
            sim::InviteUser(next, "Olivia");
        } else {
            login.LogOut();
            login.LogIn();
            Join(next.Id());
        }
        AllHeard();
        // Without the user in the new conference, the checks that follow would say nothing about
        // it.
        ASSERT_TRUE(next.User().IsPresent());
        EXPECT_FALSE(NMXAdaptor::RtcGetShareComputerSound());
        EXPECT_EQ(Last("setAudioForcedForwarding"), "0");
        Leave();
    }
}

}  // namespace
