// Sound files that are played, and the computer's own sound.

#include <algorithm>
#include <cstring>
#include <fstream>

#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/devices_in_meetings.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "sim/notices.h"

namespace {

using namespace std::chrono_literals;
using sim::MediaEngine;
using testing::Contains;
using testing::Not;

/// Writes one second of sound, with 16 bits at 16 kHz.
void WriteSecondOfSound(const std::string& path) {
    // 16,000 samples of 2 bytes make 32,000 bytes a second. The header is included in this size,
    // so the file size divided by the byte rate is exactly one second.
    std::string wav(32000, '\0');
    wav.replace(0, 4, "RIFF");
    const uint32_t rate = 32000;
    // A WAV header holds its byte rate at offset 28. Apart from this and the RIFF mark the header
    // stays zero, so the file only suits a reader that takes the length from the byte rate.
    std::memcpy(wav.data() + 28, &rate, sizeof rate);
    // The temporary stream is closed at the end of this statement, so the file is complete on disk
    // before a test plays it.
    std::ofstream(path) << wav;
}

// Follows one sound file through two rounds on the RTC engine, and then through the end of a
// conference, after which the account's engine has to take it over.
TEST_F(DevicesInMeetings, SoundFileIsRepeatedAndContinuesAfterTheConference) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/test.wav";
    WriteSecondOfSound(path);
    // Calling this moves the clock by one second, so the first call looks at the end of the first
    // round and the second call at the end of the second. Exactly one end report is accepted; a
    // duplicate would fail as well.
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
    // The RTC engine plays through its speaker test, and the library begins that test anew for the
    // second round. Two rounds therefore give two starts and two stops, but just one end report.
    EXPECT_EQ(world.Calls("startPlaybackDeviceTest").size(), 2u);
    EXPECT_EQ(world.Calls("stopPlaybackDeviceTest").size(), 2u);

    EXPECT_EQ(qvo_media_start_play_file(2, path.c_str(), &handle), 0);
    Leave();
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);  // from now on the account's engine is used
    EXPECT_EQ(world.Calls("StartAudioFile").size(), 1u);
    sim::Clock::Advance(10s);
    EXPECT_THAT(AllHeard(), Contains("OnStopPlayAudioFileNotify 1"));
    Enter(MediaEngine::Rtc);
    EXPECT_EQ(world.Calls("StartAudioFile").size(), 1u) << "the sound file has ended";
}

// The application learns the course of a sound from two reports: one when it starts, and one with
// the handle of the start call when it has ended.
TEST_P(DevicesOnEachEngine, BeginningAndEndOfASoundFileAreReported) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/test.wav";
    WriteSecondOfSound(path);
    Enter(GetParam());
    // Takes the reports of the join out of the way, so that the checks below see those of the
    // sound.
    AllHeard();
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_speaker_check(1, path.c_str(), &handle), 0);
    EXPECT_THAT(AllHeard(), Contains("OnAudioStartPlayResult 0 "));
    sim::Clock::Advance(1s);
    EXPECT_THAT(AllHeard(), Contains("OnStopPlayAudioFileNotify " + std::to_string(handle)));
    // The file has already ended by itself, but the check still belongs to the application, so
    // stopping it must succeed.
    EXPECT_EQ(qvo_media_stop_speaker_check(handle), 0);
}

// The last argument of setSpkLevelTimer shows whether speaker levels are measured. It has to be 1
// while a file of the application or a speaker check plays, and 0 after the file ends, is replaced
// or is refused. The phases build on one another, so their order matters.
TEST_F(DevicesInMeetings, SpeakerLevelsEndWithTheSoundFile) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(1, file.c_str(), &handle), 0);
    EXPECT_EQ(Last("setSpkLevelTimer"), "1");
    sim::Clock::Advance(1s);
    AllHeard();
    EXPECT_EQ(Last("setSpkLevelTimer"), "0");

    EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0);
    OnLogic([&] {
        // The ring is found by its name in this folder, so "test" plays the same test.wav that was
        // written above.
        DeviceManager::GetInstance().SetRingPath(folder.Path().c_str());
        EXPECT_EQ(DeviceManager::GetInstance().StartRingByName("test", 0), 0u);
    });
    EXPECT_EQ(Last("setSpkLevelTimer"), "0") << "a prompt has replaced the file";

    EXPECT_EQ(qvo_media_start_speaker_check(0, file.c_str(), &handle), 0);
    EXPECT_EQ(Last("setSpkLevelTimer"), "1") << "the user tests the speaker";
    EXPECT_EQ(qvo_media_stop_speaker_check(handle), 0);
    EXPECT_EQ(Last("setSpkLevelTimer"), "0") << "nothing plays";

    EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0);
    EXPECT_NE(qvo_media_stop_speaker_check(-1), 0);
    EXPECT_EQ(Last("setSpkLevelTimer"), "1") << "no check has begun, so the file must play on";
    // The refusal waits through the conference, because the RTC engine plays with another call. It
    // hits when the account's engine tries to take over the file after the leave.
    world.RefuseNext("StartAudioFile", 5);
    Enter(MediaEngine::Rtc);
    Leave();
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);  // from now on the account's engine is used
    EXPECT_EQ(Last("setSpkLevelTimer"), "0") << "the other engine has refused the file";
}

/// The application has been told that the sound was not played.
TEST_F(DevicesInMeetings, FailedSoundFileIsNotPlayedAfterwards) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    // The start call itself still returns 0 here; the failure comes afterwards, in the start
    // report. The library must then forget the file, or the next join would start it again.
    world.FailNext("StartAudioFile", 7);
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0);
    EXPECT_THAT(AllHeard(), Contains(testing::StartsWith("OnAudioStartPlayResult 9")));
    EXPECT_EQ(Last("setSpkLevelTimer"), "0");
    // Without this, the failed start from above would be found by the check after the join.
    world.ClearCalls();
    Enter(MediaEngine::Rtc);
    EXPECT_THAT(world.Calls("StartAudioFile"), testing::IsEmpty());
}

/// Otherwise the application would wait for the end of the file.
TEST_P(DevicesOnEachEngine, InterruptedSoundFileIsReportedAsEnded) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/prompt.wav";
    WriteSecondOfSound(file);
    Enter(GetParam(), {.isOpenSpk = 1});
    int32_t handle = 0;
    // Each call overwrites the handle. The expected end report is built only once and is compared
    // after later starts too, so the test counts on those starts giving the same handle.
    const auto play = [&] { EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0); };
    play();
    play();
    const std::string end = "OnStopPlayAudioFileNotify " + std::to_string(handle);
    EXPECT_THAT(AllHeard(), Not(Contains(end))) << "the application itself has started another file";
    // A ring of the library takes the place of the file. The application did not cause this
    // itself, so it has to be told that its file has ended.
    OnLogic([&] {
        DeviceManager::GetInstance().SetRingPath(folder.Path().c_str());
        EXPECT_EQ(DeviceManager::GetInstance().StartRingByName("prompt", 0), 0u);
    });
    EXPECT_THAT(AllHeard(), Contains(end));
    play();
    EXPECT_THAT(AllHeard(), Not(Contains(end))) << "the end of the prompt is not reported";
    // The engines start a file with different calls, so the refusal has to name the one that
    // belongs to the engine under test.
    world.RefuseNext(isNmx ? "StartAudioFile" : "startPlaybackDeviceTest", 5);
    // A separate variable keeps the handle of the file that was playing. That file was given up
    // for the refused one, so its end is what has to be reported.
    int32_t refused = 0;
    EXPECT_NE(qvo_media_start_play_file(0, file.c_str(), &refused), 0);
    EXPECT_THAT(AllHeard(), Contains(end)) << "nothing plays any more";
}

/// The music plays while the user waits until a called participant answers.
TEST_P(DevicesOnEachEngine, WaitingMusicContinuesWhenAnotherParticipantCalls) {
    const TempFolder folder;
    // The servers name the music by its ivrId, and the library looks for a file of that name in
    // the ring folder.
    WriteSecondOfSound(folder.Path() + "/3600001.wav");
    OnLogic([&] { DeviceManager::GetInstance().SetRingPath(folder.Path().c_str()); });
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    world.ClearCalls();
    constexpr uint32_t kUntilStopped = 1;
    const tagCONFCTRL_S_IVR_PLAY_INFO music{.ivrId = "3600001", .isStop = 0, .playMode = kUntilStopped};
    sim::Notify<CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY>(conf, music);
    AllHeard();
    EXPECT_EQ(world.Calls("StartAudioFile").size(), 1u);

    // The user is already in a conference, so this call is rejected at once. Handling it must not
    // stop the music, which a ring tone would otherwise replace.
    world.AddConference().CallUser("Bob");
    AllHeard();
    EXPECT_EQ(world.Calls("reject_conf").size(), 1u);
    EXPECT_TRUE(world.Calls("StopAudioFile").empty());
    Leave();
    // One stop, and only at the leave, shows that the music played on through the rejected call.
    EXPECT_EQ(world.Calls("StopAudioFile").size(), 1u);
}

/// Otherwise the user would hear it through the whole meeting.
TEST_P(DevicesOnEachEngine, RefusedStopOfTheWaitingMusicIsRepeated) {
    const TempFolder folder;
    WriteSecondOfSound(folder.Path() + "/3600001.wav");
    OnLogic([&] { DeviceManager::GetInstance().SetRingPath(folder.Path().c_str()); });
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    constexpr uint32_t kUntilStopped = 1;
    tagCONFCTRL_S_IVR_PLAY_INFO music{.ivrId = "3600001", .isStop = 0, .playMode = kUntilStopped};
    sim::Notify<CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY>(conf, music);
    AllHeard();
    world.ClearCalls();
    // Only the first stop is refused. The six seconds below give the library time to repeat it,
    // and the expected two calls are the refused one and its repetition, with no third after the
    // success.
    world.RefuseNext("StopAudioFile", 7);
    music.isStop = 1;
    sim::Notify<CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY>(conf, music);
    OutcomesAfter(6s);
    EXPECT_EQ(world.Calls("StopAudioFile").size(), 2u);
}

/// Otherwise the user would hear it during the accepted call.
TEST_F(DevicesInMeetings, RefusedStopOfARingToneIsRepeated) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/ring.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(0, file.c_str(), &handle), 0);
    world.RefuseNext("StopAudioFile", 7);
    // The stop reports success although the engine has refused it, because repeating it is the
    // library's task and not the application's.
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    OutcomesAfter(6s);
    EXPECT_EQ(world.Calls("StopAudioFile").size(), 2u);
}

// The end report of an earlier file may still be on its way when the next one starts. It must
// neither reach the application nor make the library forget the file that plays now.
TEST_F(DevicesInMeetings, LateEndReportDoesNotEndTheNextFile) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    const auto play = [&] { EXPECT_EQ(qvo_media_start_play_file(1, file.c_str(), &handle), 0); };
    play();
    // Both steps run in one task of the logic thread, so no other work queued there can come
    // between the report and the next start.
    OnLogic([&] {
        GetNMXNotifyAdaptor().onStopAudioFileNotify(1);  // was sent before the next file began
        play();
    });
    EXPECT_THAT(AllHeard(), Not(Contains(testing::StartsWith("OnStopPlayAudioFileNotify"))));
    world.ClearCalls();
    // The stop has to reach the engine. If the late report had marked the file as ended, the sound
    // would go on with nobody able to stop it.
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    EXPECT_THAT(world.Calls("StopAudioFile"), testing::SizeIs(1));
}

TEST_F(DevicesInMeetings, FileCanBeStoppedAfterALateEndReport) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/test.wav";
    WriteSecondOfSound(file);
    int32_t handle = 0;
    // The second start replaces the first file, so here the late report arrives when the new file
    // is already playing.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(qvo_media_start_play_file(5, file.c_str(), &handle), 0);
    GetNMXNotifyAdaptor().onStopAudioFileNotify(
        1);  // the end of the first file, which the second one has stopped
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    EXPECT_THAT(world.Calls("StopAudioFile"), testing::SizeIs(1));
}

/// When another engine is in use, the application cannot end the recording any more.
TEST_F(DevicesInMeetings, VoiceprintRecordingEndsWhenTheEngineChanges) {
    const sim::Conference conf = world.AddConference({.engine = MediaEngine::Rtc});
    // The round with 0 has no refusal. In the round with 7 the engine refuses the change that ends
    // the recording, and the library needs a repetition to end it.
    for (const int refusal : {0, 7}) {
        EXPECT_EQ(Devices().ControlVoiceprintRecord(QVOSDK::VOICEPRINT_RECORD_START), 0);
        AllHeard();
        sim::Clock::Advance(3s);
        // Set only after the recording has begun, so that the refusal cannot hit its start.
        world.RefuseNext("setParameters", refusal);
        Join(conf.Id());
        sim::Settle();
        if (refusal) sim::Clock::Advance(6s);
        EXPECT_THAT(AllHeard(), Contains(testing::StartsWith("OnVoiceprintRecordNotify")));
        Leave();
    }
}

TEST_F(DevicesInMeetings, ComputerSoundIsMixedInUntilSwitchedOff) {
    Enter(MediaEngine::Nmx);
    qvo_conf_set_audio_mix(1);
    sim::Settle();
    EXPECT_TRUE(NMXAdaptor::RtcGetShareComputerSound());
    // A rejoin sets the sound up again, and the mixing must be switched on there without a new
    // request from the application.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(Last("setAudioForcedForwarding"), "1")
        << "participants hear it also while the microphone is closed";
    Leave();
    const sim::Conference next = world.AddConference({.sharesOverEngine = true});
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(next.Id().c_str(), "", &devices);
    sim::Settle();
    // The mixing was switched on in the previous conference. Switching it off in this one, which
    // shares over the engine, must clear the same setting.
    qvo_conf_set_audio_mix(0);
    sim::Settle();
    EXPECT_FALSE(NMXAdaptor::RtcGetShareComputerSound());
}

/// The mixed-in sound may be the application's own music.
TEST_F(DevicesInMeetings, MixedInSoundContinuesAfterAShare) {
    // A share with sound uses the same forwarding as the mixing, and one without sound might
    // switch it off when it starts. In both cases the mixing must outlast the share.
    for (const unsigned hasSound : {1, 0}) {
        Enter(MediaEngine::Nmx);
        qvo_conf_set_audio_mix(1);
        qvo_conf_start_multi_screen_share(0, 0, hasSound, 0);
        sim::Settle();
        qvo_conf_data_stop_share();
        sim::Settle();
        EXPECT_EQ(Last("setAudioForcedForwarding"), "1");
        EXPECT_EQ(Last("setLocalAudioEncode"), "1")
            << "the sound is sent also while the microphone is closed";
        // The microphone is closed, so the mixing was the only reason to send sound, and both
        // settings must go back to 0.
        qvo_conf_set_audio_mix(0);
        sim::Settle();
        EXPECT_EQ(Last("setAudioForcedForwarding"), "0");
        EXPECT_EQ(Last("setLocalAudioEncode"), "0");
        Leave();
    }
}

TEST_F(DevicesInMeetings, ComputerSoundSettingIsKeptForTheOtherEngine) {
    // The round with false comes second, so it also shows that the wish left by the first round is
    // replaced.
    for (const bool isMixed : {true, false}) {
        Enter(MediaEngine::Rtc);
        qvo_conf_set_audio_mix(isMixed);
        Leave();
        Enter(MediaEngine::Nmx);
        EXPECT_EQ(NMXAdaptor::RtcGetShareComputerSound(), isMixed);
        EXPECT_EQ(Last("setAudioForcedForwarding"), isMixed ? "1" : "0");
        sim::Clock::Advance(100ms);
        // The count is compared with a bool: exactly one report is expected with the mixing on,
        // and none with it off.
        EXPECT_EQ(std::ranges::count(AllHeard(), "OnStartAudioMixResult 0  48000"), isMixed);
        Leave();
    }
}

TEST_F(DevicesInMeetings, ComputerSoundOfAShareEndsWithTheConference) {
    for (const bool sharesOverEngine : {false, true}) {
        // The conference with a shared sound comes first, so a forwarding that was not ended would
        // show up as 1 in the next conference, where nothing is shared.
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

}  // namespace
