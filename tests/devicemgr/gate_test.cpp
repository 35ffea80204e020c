// What stands against opening a microphone or camera, whatever asks for it.

#include <gmock/gmock.h>

#include <memory>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/devices_in_meetings.h"
#include "mock_policy.h"
#include "msgcenter/ClosingClick.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/attendee_operations.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_mgr.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sim/clock.h"
#include "support/own_voice.h"

namespace {

using namespace std::chrono_literals;

constexpr tagQvoConfAdvanceSet kAllOpen{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};

// Asks both engines, since the one used before may still hold the camera while the other carries
// the conference. The question is put on the logic thread and the answer handed back.
bool MayFilm() {
    return RunOnLogic("MayFilm", [] { return NMXAdaptor::MayFilm() || RTCAdaptor::MayFilm(); });
}

// ---- A click that closes the device has not been carried out yet ----

TEST_P(DevicesOnEachEngine, StayClosedWhileAClickThatClosesThemWaits) {
    // Each row names what the click closes, whether the user is then heard and whether the user is
    // filmed: a click on the microphone alone leaves the camera free to open.
    const std::tuple<Closes, bool, bool> clicks[] = {
        {Closes::Mic, false, true}, {Closes::Camera, true, false}, {Closes::All, false, false}};
    for (const auto& [what, isHeard, isFilmed] : clicks) {
        SCOPED_TRACE(static_cast<int>(what));
        // The click waits for as long as this object exists. It is made before the user joins, so
        // the join itself must respect it, and click.reset() ends the wait.
        auto click = std::make_unique<ClosingClick>(what);
        const sim::Conference conf = Enter(GetParam(), kAllOpen);
        EXPECT_EQ(OwnVoice::IsHeardIn(conf), isHeard);
        EXPECT_EQ(MayFilm(), isFilmed);
        EXPECT_EQ(!IsMuted(conf), isHeard);
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), isFilmed);
        const auto joined = application.Last<QVOSDK::tagJoinConfResultInfo>();
        EXPECT_EQ(joined.isMicOn, isHeard);
        EXPECT_EQ(joined.isCamOn, isFilmed);

        // A device that the click does not close can be opened at once; the request for a closed
        // one fails until the click is gone.
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF) == 0, isHeard);
        EXPECT_EQ(qvo_media_set_video_switch(1) == 0, isFilmed);
        click.reset();
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        EXPECT_EQ(qvo_media_set_video_switch(1), 0);
        EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
        EXPECT_TRUE(MayFilm());
        Leave();
    }
}

/// The user joins, and a phone call begins or the sound is disconnected before the microphone has opened.
TEST_P(DevicesOnEachEngine, OpenAfterAnInterruptionThatBeganWhileTheyWereOpened) {
    for (const Interruption interruption : {Interruption::PhoneCall, Interruption::SoundDisconnected}) {
        // Keeps the microphone closed during the join. The interruption begins right after the
        // click has gone, before the microphone has opened, and the wish from the join must
        // survive until the interruption ends.
        auto click = std::make_unique<ClosingClick>(Closes::MicForNow);
        const sim::Conference conf = Enter(GetParam(), kAllOpen);
        click.reset();
        SetInterruption(interruption, true);
        EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
        SetInterruption(interruption, false);
        EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
        Leave();
    }
}

/// An engine may take seconds to open a device.
TEST(Gate, ClosesAgainWhatTheUserClosesWhileItOpens) {
    auto& engine = DeviceManagerPeer::Install();
    engine.names[QVO_DEVICE_MIC] = engine.names[QVO_DEVICE_CAMERA] = {"one"};
    DeviceManager& devices = DeviceManager::GetInstance();
    std::unique_ptr<ClosingClick> click;
    {
        const testing::InSequence order;
        // The click arrives within the engine's call, so a check made before the call cannot have
        // seen it. Although the engine reports success, the manager has to look again and send
        // OpenMic(false).
        EXPECT_CALL(engine, OpenMic(true)).WillOnce([&](bool) {
            click = std::make_unique<ClosingClick>(Closes::Mic);
            return SDKERR_SUCCESS;
        });
        EXPECT_CALL(engine, OpenMic(false));
        EXPECT_CALL(engine, SetCamIndex).WillOnce([&](uint32_t) {
            click = std::make_unique<ClosingClick>(Closes::Camera);
            return SDKERR_SUCCESS;
        });
        EXPECT_CALL(engine, SetDefaultCapture).Times(testing::AtLeast(1));
    }
    EXPECT_NE(devices.OpenMic(true), SDKERR_SUCCESS);
    EXPECT_FALSE(devices.m_micDetail.IsOpen());
    click.reset();
    EXPECT_NE(devices.OpenCamera(kDeviceOpen, false), SDKERR_SUCCESS);
    EXPECT_FALSE(devices.m_camDetail.IsOpen());
    // This test has no fixture that would remove the mock.
    DeviceManagerPeer::Remove();
}

/// The engine refuses to close the camera when the user leaves, and the next conference uses the other
/// engine.
TEST_P(DevicesOnEachEngine, CameraIsClosedLaterAlsoDuringAConferenceOnTheOtherEngine) {
    Enter(GetParam(), kAllOpen);
    RefuseToCloseCamera(2);
    Leave();
    Enter(isNmx ? sim::MediaEngine::Rtc : sim::MediaEngine::Nmx);
    EXPECT_TRUE(MayFilm());
    // Closing has to be tried again after the two refusals, although another engine is in use by
    // now; four steps of 5 s leave time for it.
    for (int i = 0; i < 4; ++i) OutcomesAfter(5s);
    EXPECT_FALSE(MayFilm());
}

// ---- Long sleep: only the date moves on ----

/// The library notices the sleep within a second. Nothing may open before that.
TEST_P(DevicesOnEachEngine, StayClosedIfTheComputerSleepsWhileTheUserJoins) {
    for (const char* operation : {"join_conf", isNmx ? "joinRoom" : "JoinRoom"}) {
        SCOPED_TRACE(operation);
        const sim::Conference conf = world.AddConference({.engine = GetParam()});
        // The answer is held back for 300 ms, so the sleep below falls into the middle of the
        // join. The 400 ms that pass afterwards let the answer arrive but are shorter than the
        // second in which the sleep is noticed.
        world.DelayNext(operation, 300ms);
        world.ClearCalls();
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &kAllOpen);
        sim::Settle();
        const size_t opened = world.Calls(isNmx ? "muteLocalVideo" : "pushLocalVideo").size();
        sim::Clock::MoveDate(30min);
        sim::Clock::Advance(400ms);
        sim::Settle();
        const auto calls = world.Calls(isNmx ? "muteLocalVideo" : "pushLocalVideo");
        // The two calls have opposite senses: a muted video is closed with "1", a pushed one with
        // "0". Calls from before the sleep are passed over, as they may open the camera.
        for (size_t i = opened; i < calls.size(); ++i) EXPECT_EQ(calls[i].args[0], isNmx ? "1" : "0");
        sim::Clock::Advance(2s);
        EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
        EXPECT_FALSE(MayFilm());
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, OpenIfTheUserClicksAfterSleep) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenCam = 1, .isOpenSpk = 1});
    sim::Clock::MoveDate(30min);
    // The click comes after the date has jumped but before the clock has let the library notice
    // the sleep. It must survive when the sleep is dealt with, while the camera, opened earlier,
    // is closed.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    for (int second = 0; second < 3; ++second) {
        sim::Settle();
        sim::Clock::Advance(1s);
    }
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
    EXPECT_FALSE(MayFilm()) << "the user has not opened the camera since";
}

/// The application connects the computer's sound as soon as the computer has woken.
TEST_P(DevicesOnEachEngine, StayClosedIfTheSoundIsConnectedAfterSleep) {
    const sim::Conference conf = Enter(GetParam(), kAllOpen);
    SetInterruption(Interruption::SoundDisconnected, true);
    sim::Clock::MoveDate(30min);
    SetInterruption(Interruption::SoundDisconnected, false);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
    EXPECT_FALSE(MayFilm());
    // Closing the devices is not enough; the wish that opened the microphone at the join has to be
    // withdrawn as well.
    EXPECT_FALSE(RunOnLogic("wish", [] { return CurrentWishes().isMicOpenedByUser; }))
        << "a host could open the microphone without asking";
}

// ---- Phone calls ----

/// The user speaks in the audience of a webinar and takes a phone call while the library rejoins.
TEST_P(DevicesOnEachEngine, SpeakerInTheAudienceIsNotHeardOnThePhoneAfterABreak) {
    for (const char* lateAnswer : {"join_conf", isNmx ? "joinRoom" : "JoinRoom"}) {
        SCOPED_TRACE(lateAnswer);
        sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
        SpeakInTheAudience(webinar);
        ASSERT_TRUE(OwnVoice::IsHeardIn(webinar));
        // The answer takes 4 s and the phone call begins after 2 s, thus during the rejoin. The
        // ten steps of a second then let the rejoin finish while the call is still active.
        world.DelayNext(lateAnswer, 4s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(2s);
        Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
        for (int second = 0; second < 10; ++second) OutcomesAfter(1s);
        EXPECT_FALSE(OwnVoice::IsHeardIn(webinar));
        Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
        EXPECT_TRUE(OwnVoice::IsHeardIn(webinar));
        Leave();
    }
}

TEST_P(DevicesOnEachEngine, MicrophoneOpensOnThePhoneOnlyWhenTheUserUnmutes) {
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->SetStatusWhenDisconnectAudio(1, 1);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf)) << "the user has only connected the sound";
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    // Unmuting during the call counted as a wish, but the later mute replaces it, so the end of
    // the call must not open the microphone.
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf)) << "the user has muted the microphone again";
}

/// What the user chooses during a phone call outside of a conference is not for the next conference.
TEST_P(DevicesOnEachEngine, MicrophoneStaysClosedAfterSoundWasConnectedOutside) {
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->SetStatusWhenDisconnectAudio(1, 1);
    Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
    const sim::Conference conf = Enter(GetParam(), {.isOpenSpk = 1});
    // A call that begins and ends is what would open the microphone if a wish from before the join
    // were left.
    SetInterruption(Interruption::PhoneCall, true);
    SetInterruption(Interruption::PhoneCall, false);
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
}

}  // namespace
