// Pictures and sound of other participants through the simulated media engine, and their quality.

#include <atomic>
#include <fstream>
#include <latch>

#include "confctrl/NMXNotifyAdaptor.h"
#include "media/in_meeting.h"
#include "nmx_sdk/event_handler.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/video.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_cfg.h"
#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "qvo/private.h"
#include "qvo/sdk/views.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_state.h"
#include "sim/confctrl.h"
#include "sim/devices.h"
#include "sim/log_capture.h"
#include "sim/nmx.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

ON_EACH_ENGINE(InMeeting);

TEST_F(InNmxMeeting, SpeakingParticipantsAreAudible) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();  // so that the C notification function is called
    Wait(100ms);
    // 100 ms at 48000 samples a second are 4800 samples. Silence arrives as zeros, so the count is
    // the same whether or not somebody speaks.
    EXPECT_EQ(samples.size(), kSampleRate / 10);
    EXPECT_THAT(samples, testing::Each(0));

    anna.Speak(50);
    Wait(100ms);
    // The simulated voice has an amplitude of 80 for each unit of loudness here: 50 gives 4000,
    // and 25 gives 2000 for Bert below. Both voices are mixed into one stream, and their different
    // pitches let Loudness tell them apart.
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 4000, 10);
    EXPECT_NEAR(Loudness(bert.VoicePitch()), 0, 10);
    bert.Speak(25);
    Wait(100ms);
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 4000, 10);
    EXPECT_NEAR(Loudness(bert.VoicePitch()), 2000, 10);
    anna.StopSpeaking();
    Wait(100ms);
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 0, 10);
}

/// There are a hundred frames a second, which would soon fill the log.
TEST_F(InNmxMeeting, SoundFramesAreNotLogged) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    LogStream::SetLevel(LogStream::Info);
    const sim::LogCapture log;
    Wait(100ms);
    // Shows that frames did arrive. Without this, a log with no frames in it would prove nothing.
    EXPECT_FALSE(samples.empty());
    EXPECT_FALSE(log.Contains("AUDIO_FRAME"));
}

TEST_P(InMeeting, PicturesAreReportedAsSharperOnlyIfTheEngineSharpensThem) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const std::string isSharper = "OnSuperResolutionStateChangedNotify 1";
    // The empty list closes Anna's window first, so that choosing her starts a new watch in each
    // call and the engine has a new occasion to report the sharpening.
    const auto showAnna = [this] {
        Watch({});
        Watch({anna}, QVOSDK::WATCH_CHOSEN);
        return HeardAfter(5s);
    };
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    sim::Settle();
    if (isNmx) {
        // The refusal is used up by the next call, which passes the engine's failure on to the
        // application. The same call after this block therefore succeeds, and the two results of
        // showAnna can be compared.
        world.RefuseNext("enableSuperResolution", 7);
        EXPECT_NE(qvo_enable_super_resolution(1, 0), 0);
        EXPECT_THAT(showAnna(), Not(Contains(isSharper)));
    }
    EXPECT_EQ(qvo_enable_super_resolution(1, 0), 0);
    const std::vector<std::string> heard = showAnna();
    // With the RTC engine the setting is accepted as well, but no report of sharper pictures may
    // follow.
    EXPECT_EQ(std::ranges::count(heard, isSharper) > 0, isNmx);
}

/// The user has asked for it before, and the engine is told again when it takes over from the other one.
TEST_F(InNmxMeeting, PicturesAreNotReportedAsSharperIfTheEngineRefusesAtAJoin) {
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    EXPECT_EQ(qvo_enable_super_resolution(1, 0), 0);
    // The refused round comes first and the accepted one second, so the second round also shows
    // that an earlier refusal does not last.
    for (const bool isRefused : {true, false}) {
        qvo_conf_leave_conf();
        // A conference on the RTC engine comes in between, so that the NMX engine has to take over
        // again and is given the setting anew.
        Join(world.AddConference({.engine = sim::MediaEngine::Rtc}).Id());
        sim::Settle();
        // This must be set up before the conference is left, because the NMX engine can be told as
        // soon as the RTC conference has ended, not only at the next join.
        if (isRefused) world.RefuseNext("enableSuperResolution", 7);
        qvo_conf_leave_conf();
        Join("123");
        // Drops the reports of the join, so that the count below covers only what follows the
        // choice of Anna.
        HeardAfter(2s);
        Watch({anna}, QVOSDK::WATCH_CHOSEN);
        const std::vector<std::string> heard = HeardAfter(5s);
        EXPECT_EQ(std::ranges::count(heard, "OnSuperResolutionStateChangedNotify 1"), isRefused ? 0 : 1);
    }
}

TEST_P(InMeeting, LargeWindowReportsOnlyTheShownParticipant) {
    const std::string isBert = "OnMajorVideoUserChanged " + std::to_string(UserIdOf(bert));
    Watch({anna}, QVOSDK::WATCH_CHOSEN);
    Wait(1s);
    // Discards the reports up to now, among them those about Anna's window.
    application.Heard();
    bert.Speak();
    EXPECT_THAT(HeardAfter(5s), Not(Contains(isBert)));
    // Bert has been speaking all along. Changing the window to the speaker's is enough to have him
    // reported, without a new start of speech.
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    EXPECT_THAT(HeardAfter(1s), Contains(isBert));
}

TEST_P(InMeeting, LargeWindowIsEmptyAfterItsParticipantHasLeft) {
    const auto isNamed = [this] {
        std::vector<std::string> reports = HeardAfter(5s);
        // Other reports are removed and the order is kept, so ElementsAre below demands exactly
        // one report of the large window and thus also finds repeated ones.
        std::erase_if(reports, [](const auto& text) { return !text.starts_with("OnMajorVideo"); });
        return reports;
    };
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    bert.Speak();
    EXPECT_THAT(isNamed(), testing::ElementsAre("OnMajorVideoUserChanged " + std::to_string(UserIdOf(bert))));
    bert.Leave();
    // The userId 0 says that the large window shows nobody. Anna has not spoken yet, so she does
    // not take Bert's place.
    EXPECT_THAT(isNamed(), testing::ElementsAre("OnMajorVideoUserChanged 0"));
    Watch({anna}, QVOSDK::WATCH_SPEAKER);  // applications do this when the list has changed
    // The window was already reported as empty, so asking for it again must not repeat the 0.
    EXPECT_THAT(isNamed(), IsEmpty());
    anna.Speak();
    EXPECT_THAT(isNamed(), testing::ElementsAre("OnMajorVideoUserChanged " + std::to_string(UserIdOf(anna))));
}

TEST_P(InMeeting, LargeWindowDoesNotReportTheSameSpeakerAgain) {
    const std::string isAnna = "OnMajorVideoUserChanged " + std::to_string(UserIdOf(anna));
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    anna.Speak();
    // HeardAfter also takes these reports away, so the last check sees only what the second start
    // of speech brings.
    EXPECT_THAT(HeardAfter(5s), Contains(isAnna));
    anna.StopSpeaking();
    // The pause lets the library notice the silence. The window keeps Anna meanwhile, so her next
    // words change nothing that would have to be reported.
    Wait(1s);
    anna.Speak();
    EXPECT_THAT(HeardAfter(5s), Not(Contains(isAnna)));
}

TEST_P(InMeeting, LargeWindowIsEmptyAfterItsCallerHungUp) {
    // With mediaType 1 Bert takes part by telephone and sends no video. The large window must
    // still name him while he speaks and become empty when he hangs up.
    bert.Set(&tagCONFCTRL_S_PARTICIPANT::mediaType, 1);
    Wait(1s);
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    bert.Speak();
    EXPECT_THAT(HeardAfter(5s), Contains("OnMajorVideoUserChanged " + std::to_string(UserIdOf(bert))));
    bert.Leave();
    EXPECT_THAT(HeardAfter(5s), Contains("OnMajorVideoUserChanged 0"));
}

TEST_P(InMeeting, LargeWindowFollowsAParticipantWithoutVideo) {
    bert.Set(&tagCONFCTRL_S_PARTICIPANT::mediaType, 1);
    Wait(1s);
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    bert.Speak();
    const std::string userId = std::to_string(UserIdOf(bert));
    EXPECT_THAT(HeardAfter(5s), Contains("OnMajorVideoUserChanged " + userId));
    // The raised hand is reported for the window as well, although no picture of Bert can ever
    // arrive there. The 1 at the end means that the hand is up.
    bert.RaiseHand();
    EXPECT_THAT(HeardAfter(1s), Contains("OnVideoHandupChanged " + userId + " 1"));
}

TEST_P(InMeeting, LargeWindowReportsARejoiningParticipantAgain) {
    const sim::Person carl{.name = "Carl", .hasCameraOpen = true, .number = "+98123"};
    sim::Participant person = conf.Join(carl);
    Wait(1s);
    // Built from Carl's first connection and used again after the rejoin. The last check thus also
    // requires that the same number leads to the same userId.
    const std::string isCarl = "OnMajorVideoUserChanged " + std::to_string(UserIdOf(person));
    Watch({person}, QVOSDK::WATCH_CHOSEN);
    EXPECT_THAT(HeardAfter(1s), Contains(isCarl));
    person.Leave();
    EXPECT_THAT(HeardAfter(1s), Contains("OnMajorVideoUserChanged 0"));
    // The application chooses Carl while he is away. What this causes is discarded below, so the
    // final check needs a report that comes after he is back.
    Watch({person}, QVOSDK::WATCH_CHOSEN);
    Wait(1s);
    application.Heard();
    person = conf.Join(carl);
    Wait(1s);
    Watch({person}, QVOSDK::WATCH_CHOSEN);
    EXPECT_THAT(HeardAfter(1s), Contains(isCarl));
}

/// The application has seen Carl all the time, so it does not ask for the video again. The servers may need
/// long to notice that the earlier connection has ended, also that of a share in the data conference.
TEST_P(InMeeting, VideoContinuesWhenAParticipantRejoinsQuickly) {
    // The rounds cover an end of the old connection that is noticed at once, one noticed after 15
    // seconds, and the latter with a share running.
    for (const auto& [secondsToNotice, isSharing] :
         {std::pair(0, false), std::pair(15, false), std::pair(15, true)}) {
        SCOPED_TRACE(std::to_string(secondsToNotice) + (isSharing ? " s, sharing" : " s"));
        const sim::Person carl{.name = "Carl",
                               .hasCameraOpen = true,
                               .number = "+981" + std::to_string(secondsToNotice + isSharing)};
        sim::Participant before = conf.Join(carl);
        if (isSharing) before.StartShare();
        Wait(1s);
        const uint32_t userId = UserIdOf(before);
        Watch({before, anna});
        Wait(1s);
        EXPECT_THAT(PicturesOf(before), Not(IsEmpty()));
        // The earlier connection is still in the conference at this point, so for a while the
        // servers list Carl twice.
        sim::Participant after = conf.Join(carl);
        sim::Settle();
        // Waits in single seconds because each Wait empties `pictures`. The check below then
        // covers the last second alone and not a picture from the start of the period.
        for (int i = 0; i < secondsToNotice; ++i) Wait(1s);
        // With 0 seconds no time has passed since the rejoin, so no picture of the new connection
        // can be demanded yet.
        if (secondsToNotice > 0) {
            EXPECT_THAT(PicturesOf(after), Not(IsEmpty()));
        }
        before.Leave();
        Wait(2s);
        EXPECT_THAT(PicturesOf(after), Not(IsEmpty()));
        // The application's watch list names Carl by this number. If the new connection got
        // another one, the list would no longer fit and the window would stay without video.
        EXPECT_EQ(UserIdOf(after), userId);
        after.Leave();
        Wait(1s);
    }
}

/// The window with Carl shows the computer whose camera is open, also while this might be a rejoin.
TEST_P(InMeeting, VideoContinuesWhenAParticipantJoinsWithASecondComputerAndAClosedCamera) {
    sim::Person carl{.name = "Carl", .hasCameraOpen = true, .number = "+98123"};
    const sim::Participant first = conf.Join(carl);
    Wait(1s);
    const uint32_t userId = UserIdOf(first);
    Watch({first, anna});
    Wait(1s);
    application.Heard();
    carl.hasCameraOpen = false;
    // Joins under the same number while the first connection goes on. For the library this looks
    // at first just like the quick rejoin in the test above, except for the closed camera.
    conf.Join(carl);
    for (int second = 0; second < 15; ++second) {
        // Checked second by second, so that a short interruption is found too, and with it the
        // second in which it happened.
        EXPECT_THAT(HeardAfter(1s),
                    Not(Contains(testing::StartsWith("OnVideoStreamTypeChanged " + std::to_string(userId)))));
        EXPECT_THAT(PicturesOf(first), Not(IsEmpty())) << second;
    }
    EXPECT_EQ(UserIdOf(first), userId);
}

/// It was a rejoin after all, or the other camera is opened or closed meanwhile.
TEST_P(InMeeting, WindowFollowsAParticipantWhoseSecondConnectionHasAClosedCamera) {
    sim::Person carl{.name = "Carl", .hasCameraOpen = true};
    constexpr auto kCamera = &tagCONFCTRL_S_PARTICIPANT::cameraState;
    enum { kRejoined, kClosedBoth, kOpenedSecond };
    for (const int event : {kRejoined, kClosedBoth, kOpenedSecond}) {
        SCOPED_TRACE(event);
        // Each event gets its own number, +98120 to +98122, so that the connections of one round
        // are not taken for those of another.
        carl.number = "+9812" + std::to_string(event);
        // Has to be set again in each round, because the second connection below is made from the
        // same Person with the camera closed.
        carl.hasCameraOpen = true;
        sim::Participant first = conf.Join(carl);
        Wait(1s);
        const std::string told = "OnVideoStreamTypeChanged " + std::to_string(UserIdOf(first));
        Watch({first, anna});
        carl.hasCameraOpen = false;
        sim::Participant second = conf.Join(carl);
        Wait(2s);
        // Discards the reports about both joins and the first pictures, so that `heard` holds only
        // the consequences of the event.
        application.Heard();
        // After this, only the connection with the closed camera is left, so the window must
        // change away from video. In the next case the same follows because both cameras are
        // closed.
        if (event == kRejoined) first.Leave();
        if (event == kClosedBoth) first.Set(kCamera, 0);
        if (event == kOpenedSecond) second.Set(kCamera, 1);
        const std::vector<std::string> heard = HeardAfter(2s);
        // Here the first camera stays open too. What counts is that pictures of the newly opened
        // camera arrive, although the application has not sent a new watch list.
        if (event == kOpenedSecond) {
            EXPECT_THAT(PicturesOf(second), Not(IsEmpty()));
        } else {
            EXPECT_THAT(heard, Contains(testing::StartsWith(told)));
        }
        first.Leave();
        second.Leave();
        Wait(1s);
    }
}

/// In the saving mode, the library names the participant whom the large window would show.
TEST_F(InNmxMeeting, ClosedLargeWindowReportsNoParticipant) {
    OkoSetGlobalInt32Cfg(CFG_CONF_RUNNING_MODE, QVOSDK::CONF_RUNNING_SAVING);
    const auto isNamed = [this] {
        const std::vector<std::string> reports = HeardAfter(5s);
        return std::ranges::any_of(reports,
                                   [](const auto& text) { return text.starts_with("OnMajorVideo"); });
    };
    bert.Speak();
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    EXPECT_TRUE(isNamed());
    Watch({});
    // The speaker changes from Bert to Anna after the window is closed. Without such a change
    // there would be nothing to name, and the check would hold even if the closed window were
    // still followed.
    bert.StopSpeaking();
    anna.Speak();
    EXPECT_FALSE(isNamed());
}

/// In the saving mode, no picture of the speaker comes.
TEST_F(InNmxMeeting, LargeWindowNamesAParticipantInPowerSavingMode) {
    service.GetConfMgr()->SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
    Wait(15s);
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    bert.Speak();
    Wait(5s);
    application.Heard();
    bert.StopSpeaking();
    const std::string userId = std::to_string(UserIdOf(anna));
    // Nobody speaks now, and Anna is named although she has not spoken. Her name and the stream
    // type 0 come with the userId, so the application can fill the window without a picture.
    // Further reports may come, and the order does not matter.
    EXPECT_THAT(HeardAfter(5s), testing::IsSupersetOf({"OnMajorVideoUserChanged " + userId,
                                                       "OnVideoStreamTypeChanged " + userId + " 0",
                                                       "OnVideoNameChanged " + userId + " Anna"}));
    service.GetConfMgr()->SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
}

TEST_P(InMeeting, WatchedVideosArriveWhileTheCameraIsOpen) {
    Wait(1s);
    EXPECT_THAT(pictures, IsEmpty());
    Watch({anna, bert});
    Wait(1s);
    for (const sim::Participant& person : {anna, bert}) {
        const std::vector<Picture> seen = PicturesOf(person);
        // The simulated cameras send 15 pictures a second. ASSERT_EQ ends the test on another
        // count, so that seen[0] and seen[1] below exist.
        ASSERT_EQ(seen.size(), 15u);
        EXPECT_EQ(seen[0].lines, 360u);
        EXPECT_EQ(seen[0].colour, person.PictureColour());
        EXPECT_NE(seen[0].firstPixel, seen[1].firstPixel);  // the picture moves
    }
    anna.CloseCamera();
    Wait(1s);
    // Wait has emptied `pictures`, so this covers only the second after the camera was closed.
    // Bert's video must not suffer from it.
    EXPECT_THAT(PicturesOf(anna), IsEmpty());
    EXPECT_THAT(PicturesOf(bert), Not(IsEmpty()));
}

/// The application shows a portrait of the participant until the first picture of the video comes.
TEST_P(InMeeting, WindowChangesToVideoWithTheFirstPicture) {
    Watch({anna});
    const std::string userId = std::to_string(UserIdOf(anna));
    // In this report, 2 stands for video and 1 for a window without video. The application
    // switches between the portrait and the video by this number.
    EXPECT_THAT(HeardAfter(1s), Contains("OnVideoStreamTypeChanged " + userId + " 2"));
    anna.CloseCamera();
    EXPECT_THAT(HeardAfter(1s), Contains("OnVideoStreamTypeChanged " + userId + " 1"));
}

/// The engine may report a participant's first picture only once.
TEST_F(InNmxMeeting, WindowChangesToVideoWhenAParticipantIsWatchedAgain) {
    const std::string isVideo = "OnVideoStreamTypeChanged " + std::to_string(UserIdOf(anna)) + " 2";
    Watch({anna});
    EXPECT_THAT(HeardAfter(3s), Contains(isVideo));
    Watch({bert});
    EXPECT_THAT(HeardAfter(3s), Not(Contains(isVideo)));
    // Drops the engine's next report of a first picture. The library must then find out in another
    // way that Anna's video is running again, or her window would keep the portrait.
    world.LoseNext("onFirstRemoteVideoDecoded");
    Watch({anna});
    EXPECT_THAT(HeardAfter(3s), Contains(isVideo));
}

/// Anna was seen all the time, so no first picture comes again.
TEST_P(InMeeting, VideoContinuesWhenTheSpeakerChangesWindows) {
    anna.Speak();
    // Two rounds cover the change in both directions: from the speaker's window to the normal one
    // and back again.
    for (int i = 0; i < 2; ++i) {
        Watch({anna}, QVOSDK::WATCH_SPEAKER);
        Wait(1s);
        Watch({anna, bert});
        Wait(1s);
        // The normal window asks for Anna by her userId, while the speaker's window was asked for
        // with 0. The state must be right for her own userId even though her video had started in
        // the other window.
        EXPECT_EQ(service.GetConfState()->GetVideoStreamType(UserIdOf(anna), 0), QVOSDK::STREAM_TYPE_VIDEO);
    }
}

TEST_F(InNmxMeeting, WatchedVideosAreRotatedAtOnce) {
    Watch({anna});
    // Turns the picture to 2 first and then back to 0, so that neither check can be met by a value
    // left over from the other.
    for (const int32_t orientation : {2, 0}) {
        const QVOSDK::tagRemoteVideoRenderInfo turned{.render = 0, .orientation = orientation};
        EXPECT_EQ(service.GetDeviceMgr()->SetRemoteVideoRender(&turned), 0);
        // There is no Settle before this. The call must have reached the engine by the time
        // SetRemoteVideoRender returns.
        const auto drawn = world.LastCall("setRenderParam")->As<sorvik::nmx::SRTCRenderParam>();
        EXPECT_EQ(drawn.orientation, static_cast<uint32_t>(orientation));
    }
}

/// Bert is still seen after the application has asked for a list of videos that is not possible.
TEST_F(InNmxMeeting, RefusedWatchListKeepsTheShownVideo) {
    Watch({bert}, QVOSDK::WATCH_CHOSEN);
    Wait(1s);
    QVOSDK::tagGeneralWatchItemParam item{.watchType = QVOSDK::WATCH_NORMAL};
    item.userId = UserIdOf(anna);
    item.render = 5;
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> sameWindow;
    // The same item twice means two videos for render 5, which the library refuses as a whole with
    // SDKERR_WATCH_REPEATED.
    for (int i = 0; i < 2; ++i) sameWindow.push_back(&item);
    EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&sameWindow), SDKERR_WATCH_REPEATED);
    // Bert moves from the chosen window to a normal one. If the refused list had been noted as the
    // current one, the library would take his video for a new one and wait for a first picture
    // that does not come again.
    Watch({anna, bert});
    Wait(1s);
    EXPECT_EQ(service.GetConfState()->GetVideoStreamType(UserIdOf(bert), 0), QVOSDK::STREAM_TYPE_VIDEO);
}

/// The engine may show Carl in the speaker's window before Carl is listed.
TEST_P(InMeeting, FirstPictureMayArriveBeforeTheParticipantIsListed) {
    anna.CloseCamera();
    bert.CloseCamera();
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    // Only the signalling is broken and the media go on. The engine can therefore show Carl, whose
    // camera is the only open one, before the library has an entry for him.
    world.BreakSignalling();
    const sim::Participant carl = conf.Join(sim::Person{.name = "Carl", .hasCameraOpen = true});
    Wait(1s);
    world.HealSignalling();
    Wait(1s);
    Watch({carl});
    Wait(1s);
    // The first picture came while Carl was unknown. It has to be remembered until he is listed,
    // because asking for his video now need not bring another first picture.
    EXPECT_EQ(service.GetConfState()->GetVideoStreamType(UserIdOf(carl), 0), QVOSDK::STREAM_TYPE_VIDEO);
}

TEST_P(InMeeting, BrokenCameraIsShownAsClosedToParticipants) {
    constexpr uint32_t kInUse = 5;
    // Reads the user's entry in the conference, which is what the other participants see, and not
    // the state within the library.
    const auto isOpen = [this] {
        Wait(1s);
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1;
    };
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_TRUE(isOpen());
    sim::FailDevice(sim::DeviceKind::Camera, kInUse);
    EXPECT_FALSE(isOpen());
    // Opening works again without closing first. The failure must therefore have reset the
    // library's own switch as well, or this call would find the camera already open and do
    // nothing.
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    EXPECT_TRUE(isOpen());
}

TEST_P(InMeeting, LeavingStopsAllMediaAndReports) {
    anna.Speak();
    Watch({anna});
    Wait(1s);
    EXPECT_THAT(pictures, Not(IsEmpty()));
    qvo_conf_leave_conf();
    sim::Settle();
    // Drops the reports of the leaving itself. After that there must be silence for 10 seconds,
    // although Anna goes on speaking in the conference.
    application.Heard();
    EXPECT_THAT(HeardAfter(10s), IsEmpty());
    EXPECT_THAT(pictures, IsEmpty());
}

TEST_F(InNmxMeeting, UserWhoSpeaksWhileMutedIsWarned) {
    // The user has not opened the microphone since joining, so this speech reaches nobody and
    // leads to the warning.
    conf.User().Speak();
    EXPECT_THAT(HeardAfter(1s), Contains("OnVoiceDetectNotify"));
}

TEST_F(InNmxMeeting, NetworkQualityIsReported) {
    // Gives the library 20 seconds to measure the changed network and returns the audio status of
    // the last report, so passing states in between do not count.
    const auto audioAfter = [this](const sim::Network& network) {
        world.SetNetwork(network);
        Wait(20s);
        application.Heard();
        return application.Last<QVOSDK::tagPoorNetWorkQualityInfo>().audio.status;
    };
    Watch({anna, bert});
    // The status is 0 for a good network, 1 for the long delay with jitter and 2 for heavy loss or
    // too little bandwidth. The good network between the poor ones shows that the status also
    // recovers.
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.lossPercent = 30}), 2u);
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.delay = 600ms, .jitter = 150ms}), 1u);
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.bandwidth = 100}), 2u);  // less than two videos need
}

class InRtcMeeting : public InMeeting {
protected:
    // Fixes the engine instead of reading GetParam(), so that the tests of this class can use
    // TEST_F.
    InRtcMeeting() : InMeeting({.id = "123", .engine = sim::MediaEngine::Rtc}) {}
};

/// The RTC engine judges each video by itself.
TEST_F(InRtcMeeting, VideoQualityIsReportedForEachWindow) {
    Watch({anna, bert});
    HeardAfter(5s);
    world.SetNetwork({.lossPercent = 20});
    const std::vector<std::string> reports = HeardAfter(5s);
    for (const sim::Participant& person : {anna, bert}) {
        EXPECT_THAT(reports, Contains(testing::StartsWith("OnVideoNetQualityChanged " +
                                                          std::to_string(UserIdOf(person)) + " ")));
    }
}

TEST_F(InRtcMeeting, VideoQualityIsReportedBesideTheSpeakersWindow) {
    anna.Speak();
    Wait(2s);
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
    // The list is built by hand because Watch gives all its items the same type. Here the first
    // item is the speaker's window with userId 0 and render 100, and the second is Bert's normal
    // window.
    for (const uint32_t userId : {0u, UserIdOf(bert)}) {
        QVOSDK::tagGeneralWatchItemParam item{
            .watchType = userId ? QVOSDK::WATCH_NORMAL : QVOSDK::WATCH_SPEAKER,
            .resolutionLevel = QVO_WATCH_360P};
        item.userId = userId;
        item.render = userId + 100;
        items.push_back(&item);
    }
    EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
    HeardAfter(5s);
    world.SetNetwork({.lossPercent = 20});
    const std::vector<std::string> reports = HeardAfter(5s);
    // Anna is shown in the speaker's window, which was asked for with userId 0. The report must
    // nevertheless carry her own userId.
    for (const sim::Participant& person : {anna, bert}) {
        EXPECT_THAT(reports, Contains(testing::StartsWith("OnVideoNetQualityChanged " +
                                                          std::to_string(UserIdOf(person)) + " ")));
    }
}

TEST_P(InMeeting, VideoResolutionIsReportedOnlyWhenItChanges) {
    const auto isTold = Contains(testing::StartsWith("OnConfVideoResolutionChanged"));
    Watch({anna});
    // The first picture sets the resolution and closing the camera below changes it again. In the
    // 10 seconds between them the video runs on unchanged, so nothing may be told.
    EXPECT_THAT(HeardAfter(10s), isTold);
    EXPECT_THAT(HeardAfter(10s), Not(isTold));
    anna.CloseCamera();
    EXPECT_THAT(HeardAfter(10s), isTold);
}

TEST_F(InRtcMeeting, NotificationFunctionGetsOnlyChangesOfTheNetwork) {
    // Static, because the notification function is a plain function pointer and its lambda can
    // capture nothing. It is atomic since the function may run on another thread than the test.
    static std::atomic<int> reports;
    application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    application.Ignore<QVOSDK::IQvoConfStateNotifyCallback>();
    // Replaces the function of the fixture, so `samples` stays empty in this test. The callback
    // interfaces are ignored above so that the library uses this function instead.
    UIDispatcher::GetInstance().SetUiNotifyCallback([](unsigned id, int, unsigned, const void*, unsigned) {
        reports += id == UIMSG_NOTIFY_LOCAL_NET_QUALITY_CHANGE;
        reports += id == UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE;
    });
    const auto reportsAfter = [this](std::chrono::seconds time) {
        reports = 0;
        Wait(time);
        return reports.load();
    };
    Watch({anna});
    // The first state of the network counts as a change. While it stays the same, the next 10
    // seconds must bring 0 reports, and the loss afterwards brings new ones.
    EXPECT_GT(reportsAfter(10s), 0);
    EXPECT_EQ(reportsAfter(10s), 0);
    world.SetNetwork({.lossPercent = 20});
    EXPECT_GT(reportsAfter(10s), 0);
}

TEST_P(InMeeting, StatisticsDescribeTheWatchedVideo) {
    Watch({bert});
    world.SetNetwork({.delay = 40ms, .lossPercent = 20});
    Wait(3s);
    const auto info = std::make_unique<tagQvoRtcDialogStreamInfo>();
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    EXPECT_EQ(isNmx ? qvo_conf_get_nmx_qos_data(info.get()) : qvo_conf_get_rtc_qos_data(info.get()), 0);
    // The only watched video is Bert's, so Anna's open camera must not add a second entry.
    // ASSERT_EQ also protects the access to videoRecv[0] below.
    ASSERT_EQ(info->videoRecvCount, 1u);
    const tagQvoVideoStreamInfo& video = info->videoRecv[0];
    EXPECT_EQ(std::tie(video.userId, video.height, video.packetLoss, video.delay),
              std::tuple(UserIdOf(bert), 360u, 20u, 40u));
    EXPECT_STREQ(video.name, "Bert");
    EXPECT_EQ(info->audioRecv[0].packetLoss, 20u);
}

TEST_P(InMeeting, SpeakersAreListedByLoudness) {
    const auto speakersAfter = [this](std::chrono::seconds time) {
        Wait(time);
        // The list belongs to the logic thread. The names are copied there, so that the test does
        // not read a list which is being changed.
        return OnLogic([] {
            std::vector<std::string> names;
            for (const auto& speaker : *CallbackToQvosdkHelper::GetSpeakerList())
                names.push_back(speaker.name);
            return names;
        });
    };
    anna.Speak(40);
    bert.Speak(60);
    // Bert speaks with 60 and Anna with 40, so Bert comes first although Anna began earlier.
    // Someone who has stopped disappears from the list.
    EXPECT_THAT(speakersAfter(6s), testing::ElementsAre("Bert", "Anna"));
    bert.StopSpeaking();
    EXPECT_THAT(speakersAfter(6s), testing::ElementsAre("Anna"));
}

TEST_P(InMeeting, HowlingIsReportedWhileTheMicrophoneIsOpen) {
    const auto isTold = [this] {
        sim::Howl();
        sim::Howl(false);
        // Wait with 0 seconds only settles, so the howling must be reported without delay. The
        // count has to be exactly 1, which also excludes a second report for the same howling.
        const std::vector<std::string> reports = HeardAfter(0s);
        return std::ranges::count(reports, "OnDevicesHowlStatusNotify 1") == 1;
    };
    // The microphone is still closed after the join, so nobody would hear the howling.
    EXPECT_FALSE(isTold());
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_TRUE(isTold());
    qvo_media_set_howling_detect(0);
    EXPECT_FALSE(isTold());
}

/// The application is told that the participant has left only while the large window shows that participant,
/// and not in the next conference.
TEST_P(InMeeting, LeaveOfTheChosenParticipantIsReportedWhileShown) {
    // Runs `leave` and tells whether the application was informed that the specified participant
    // has gone. Earlier reports are discarded right before it.
    const auto isMissed = [this](const auto& leave) {
        Wait(1s);
        application.Heard();
        leave();
        const std::vector<std::string> reports = HeardAfter(1s);
        return std::ranges::any_of(reports,
                                   [](const auto& text) { return text.starts_with("OnSpecifiedAttendee"); });
    };
    Watch({anna}, QVOSDK::WATCH_CHOSEN);
    // Closes the window before Anna leaves. The earlier choice of her must be forgotten with it.
    Watch({});
    EXPECT_FALSE(isMissed([&] { anna.Leave(); }));
    Watch({bert}, QVOSDK::WATCH_CHOSEN);
    EXPECT_TRUE(isMissed([&] { bert.Leave(); }));
    // Bert left in the step before, so the variable gets a new participant for the last case.
    bert = conf.Join("Bert");
    Wait(1s);
    Watch({bert}, QVOSDK::WATCH_CHOSEN);
    // Bert is missing from the next conference too, but he has not left: the user has. A choice
    // that survived the change of conference would be reported wrongly here.
    EXPECT_FALSE(isMissed([&] {
        qvo_conf_leave_conf();
        sim::Settle();
        Join(world.AddConference({.engine = GetParam()}).Id());
    }));
}

// ---- The application takes the conference's sound ----

TEST_P(InMeeting, ServersLearnInEachConferenceThatSoundIsTaken) {
    const auto isKnown = [this] {
        sim::Settle();
        const auto call = world.LastCall("set_audio_record_state");
        // Clearing the calls makes each check cover only what was sent since the one before.
        // Otherwise the first request would satisfy all the later checks.
        world.ClearCalls();
        return call && call->args.back() == "1";
    };
    const bool isTaken = GetParam() == sim::MediaEngine::Nmx;  // the RTC engine hands out no sound
    EXPECT_EQ(isKnown(), isTaken);                             // the application has asked for it before
    qvo_conf_leave_conf();
    sim::Settle();
    Join("123");
    // The application has not repeated its request after the rejoin, so the library must send it
    // by itself.
    EXPECT_EQ(isKnown(), isTaken);
    service.GetDeviceMgr()->SetAudioRawDataOutputConfig(1);
    EXPECT_EQ(isKnown(), isTaken);
    service.GetConfCtrl()->SetAudioRecordState(
        QVOSDK::tagAudioRecordState(1));  // the application may take the sound in other ways
    EXPECT_TRUE(isKnown());
}

TEST_F(InNmxMeeting, BufferedSoundEndsWithTheConference) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    // Sound is now handed out in blocks of two seconds. After one second, Anna's voice is
    // therefore still in the buffer when the user leaves.
    OnLogic([] { RawDataCallbackManager::GetInstance().SetMixedAudioBufferParam(2000, true); });
    anna.Speak();
    Wait(1s);
    qvo_conf_leave_conf();
    sim::Settle();
    Join(world.AddConference().Id());
    Wait(3s);
    // Of the three new seconds, one block of 2 * 48000 = 96000 samples has been handed out and one
    // second is still buffered. If Anna's second had been kept, there would be two blocks, and the
    // first would begin with her voice.
    EXPECT_EQ(samples.size(), 2 * kSampleRate);
    EXPECT_THAT(samples, testing::Each(0));
}

class LetIntoMeeting : public InNmxMeeting {
protected:
    // The fixture asks for the sound and joins in its constructor, so both have happened by the
    // time the host lets the user in.
    LetIntoMeeting() : InNmxMeeting({.id = "123", .hasWaitingRoom = true}) {}
};

TEST_F(LetIntoMeeting, SoundRequestedInTheWaitingRoomArrives) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    conf.Join(sim::Person{.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    Wait(1s);
    // A separate, short Wait after the first second: it empties `samples` again, so that the count
    // covers exactly 100 ms and not the uneven start after the waiting room.
    Wait(100ms);
    EXPECT_EQ(samples.size(), kSampleRate / 10);
}

class InWaitingRoom : public InMeeting {
protected:
    InWaitingRoom() : InMeeting({.id = "123", .engine = GetParam(), .hasWaitingRoom = true}) {}
};
// Tests with parameters are instantiated for each fixture class separately. The line for InMeeting
// does not cover the classes derived from it.
ON_EACH_ENGINE(InWaitingRoom);

TEST_P(InWaitingRoom, SoundRequestReachesTheServersAfterTheWaitingRoom) {
    // The user is still in the waiting room here, so the request has to be kept until the host has
    // let the user in.
    service.GetDeviceMgr()->SetAudioRawDataOutputConfig(1);
    conf.Join(sim::Person{.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    sim::Settle();
    const bool isTaken = GetParam() == sim::MediaEngine::Nmx;
    // Reads the entry on the server's side, which shows that the request arrived and not just that
    // it was sent. With the RTC engine the state stays 0.
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::audioRecordState), isTaken);
}

// ---- The media room is lost ----

TEST_P(InMeeting, RemovalFromTheMediaRoomEndsTheConference) {
    // Takes away the outcome of the join in the fixture, so that the next call returns only what
    // the removal causes.
    Outcomes();
    conf.PutOutOfMediaRoom(3);
    EXPECT_THAT(Outcomes(), testing::ElementsAre(testing::StartsWith("OnConfEnded")));
    // The library must also leave the conference when the media room is closed to it. Otherwise
    // the others would go on seeing the user, and the new join below would meet the old one.
    EXPECT_FALSE(conf.User().IsPresent());
    EXPECT_EQ(Join("123"), 0);
    EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
}

/// The engine reports the join again after it has reconnected by itself.
TEST_F(InNmxMeeting, RepeatedMediaRoomJoinIsNotReported) {
    const std::string room = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    sim::Settle();
    application.Heard();
    world.ClearCalls();
    // Calls the library's own handler with the room that it is already in, just as the engine does
    // after reconnecting. Neither the application nor the servers may take this for a second join.
    GetNMXNotifyAdaptor().onJoinRoomSuccessEx(room.c_str(), {});
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
    EXPECT_THAT(world.Calls("report_joinconf"), IsEmpty());
}

class InNmxWebinar : public InNmxMeeting {
protected:
    InNmxWebinar() : InNmxMeeting({.id = "123", .isWebinar = true}) {}
    // The user's own voice is part of the conference's sound here, so its loudness in `samples`
    // shows that the user may speak and that the engine sends. 50 gives an amplitude of 4000. The
    // user falls silent at the end, so that the helper can be called again.
    void ExpectUserIsHeard() {
        sim::Participant user = conf.User();
        user.Speak(50);
        Wait(100ms);
        EXPECT_NEAR(Loudness(user.VoicePitch()), 4000, 10);
        user.StopSpeaking();
    }
};

/// The host does not see that the user is still joining the media room.
TEST_F(InNmxWebinar, PermissionToSpeakDuringAMediaRejoinTakesEffect) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();  // so that the C notification function is called
    sim::Participant host = conf.Join({.name = "Hanna", .role = sim::Role::Host});
    sim::Participant user = conf.User();
    // The host can let a member of the audience speak by a permission or by changing the role to
    // attendee. Both must work while the media are being joined again.
    const std::function<void()> kWays[] = {
        [&] { oko_confctrl_allow_audience_speak(host.Handle(), user.Id().c_str(), 1); },
        [&] { host.SwitchRole(user, sim::Role::Attendee); },
    };
    for (const auto& letSpeak : kWays) {
        // Takes the permission away at the start of each round. Without this, the second way would
        // begin with the right that the first one gave.
        oko_confctrl_allow_audience_speak(host.Handle(), user.Id().c_str(), 0);
        Wait(1s);
        // Keeps the rejoin under way for 3 seconds, so that the permission arrives in the middle
        // of it. The 5 seconds further down are long enough for it to finish.
        world.DelayNext("server_state_detect", 3s);
        conf.RejoinMedia(1);
        sim::Settle();
        letSpeak();
        sim::Settle();
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        Wait(5s);
        ExpectUserIsHeard();
    }
}

/// The lists with the new role follow later, in a large webinar by seconds. Until then, the user must not go
/// on speaking.
TEST_F(InNmxWebinar, MediaRejoinWhileBecomingAudienceOnlyReceives) {
    sim::Participant user = conf.User();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::role, 0);
    sim::Settle();
    // The event announces role 2 while the list still says 0. The rejoin below falls into this
    // gap, and the library has to go by the event and not by the older list.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_SWITCH_ROLE, user.Handle(), 2);
    sim::Settle();
    world.ClearCalls();
    conf.RejoinMedia(1);
    Wait(2s);
    user.Set(&tagCONFCTRL_S_PARTICIPANT::role, 2);
    Wait(1s);
    // The third argument is the role for the engine. Joining with 2 right away means that the user
    // sends nothing at any time, and no later setUserRole is needed to correct it, not even when
    // the list arrives.
    EXPECT_EQ(world.LastCall("joinRoom")->args[2], "2");
    EXPECT_THAT(world.Calls("setUserRole"), IsEmpty());
}

/// The engine may refuse the role while it reconnects to the media server.
TEST_F(InNmxWebinar, RefusedRoleIsSetAgainInTheEngine) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    sim::Participant user = conf.User();
    // Two refusals, so that a single repetition is not enough. The 30 seconds below leave time for
    // the third attempt.
    for (int time = 0; time < 2; ++time) world.RefuseNext("setUserRole", 7);
    conf.Join({.name = "Hanna", .role = sim::Role::Host}).SwitchRole(user, sim::Role::Attendee);
    sim::Settle();
    // Opening the microphone succeeds even though the engine has not accepted the role yet. The
    // user becomes audible once it has.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    Wait(30s);
    ExpectUserIsHeard();
}

TEST_F(InNmxMeeting, MediaServersCanOrderARejoin) {
    // With this reason the library joins the media room again by itself, whereas the reason 3 in
    // the test above ends the conference. The application hears only of the success, not of a
    // start of reconnecting.
    constexpr uint32_t kToRejoin = 11;
    Outcomes();
    conf.PutOutOfMediaRoom(kToRejoin);
    EXPECT_THAT(Outcomes(), testing::ElementsAre(testing::StartsWith("OnReconnectSuccessNotify")));
    Watch({anna});
    Wait(1s);
    EXPECT_THAT(PicturesOf(anna), Not(IsEmpty()));
}

TEST_P(InMeeting, LostMediaConnectionLeadsToARejoin) {
    Outcomes();
    conf.FailMediaConnection();
    Wait(30s);  // clients wait for different times before they rejoin
    // Unlike a rejoin ordered by the servers, this one is announced to the application at its
    // start, and the join is reported once more at its end.
    EXPECT_THAT(Outcomes(),
                testing::ElementsAre(testing::StartsWith("OnStartReconnectNotify"),
                                     testing::StartsWith("OnReconnectSuccessNotify"), "OnJoinConfSuccess"));
    Watch({anna});
    Wait(1s);
    EXPECT_THAT(PicturesOf(anna), Not(IsEmpty()));
}

TEST_P(InMeeting, RefusedMediaAreRestoredAfterTheWaitingRoom) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    // The two engines name this call differently in the first letter, and the simulation records
    // it under the engine's own name.
    const char* const sound = isNmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    sim::Participant host = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    Outcomes();
    Watch({anna});
    host.MoveToWaitingRoom(conf.User());
    Outcomes();
    // The refusals are set while the user is in the waiting room, so they meet the first calls
    // that the library makes after the user is let in.
    for (int time = 0; time < 2; ++time) world.RefuseNext(sound, 7);
    world.RefuseNext("setupAllRemoteView", 7);
    host.LetIn(conf.User());
    Outcomes();
    // Forgets the refused calls. A call found afterwards can only be a repetition, and its last
    // argument must be 0, which means that the sound is no longer muted.
    world.ClearCalls();
    Wait(16s);
    // Anna was asked for before the waiting room. Her video must come back without a new request
    // from the application.
    EXPECT_THAT(PicturesOf(anna), Not(IsEmpty()));
    ASSERT_TRUE(world.LastCall(sound));
    EXPECT_THAT(world.LastCall(sound)->args, testing::ElementsAre("0"));
}

TEST_P(InMeeting, RefusedRequestForVideosIsRepeated) {
    Outcomes();
    world.RefuseNext("setupAllRemoteView", 7);
    QVOSDK::tagGeneralWatchItemParam item{
        .userId = UserIdOf(anna), .render = 5, .watchType = QVOSDK::WATCH_NORMAL};
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
    items.push_back(&item);
    // The application is told of success although the engine refuses the call, so the library
    // alone is responsible for repeating it. The 16 seconds below give it time to do so.
    EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
    Wait(16s);
    EXPECT_THAT(PicturesOf(anna), Not(IsEmpty()));
}

/// Only the audience sees nothing while a webinar is paused. Hosts can prepare what comes next.
TEST_P(InMeeting, VideosStopInAPauseAlsoAfterARefusal) {
    qvo_conf_leave_conf();
    // The user is among the audience of this webinar, so the pause applies to the user and not to
    // Hanna, who is its host.
    sim::Conference webinar = world.AddConference({.id = "456", .engine = GetParam(), .isWebinar = true});
    const auto hanna = webinar.Join({.name = "Hanna", .role = sim::Role::Host, .hasCameraOpen = true});
    Join("456");
    sim::Settle();
    Watch({hanna});
    Wait(1s);
    EXPECT_THAT(PicturesOf(hanna), Not(IsEmpty()));
    // Both calls that can stop the videos are refused once, whichever engine is in use, so that
    // the library has to repeat them.
    for (const char* hide : {"muteAllRemoteVideo", "pullAllRemoteVideo"}) world.RefuseNext(hide, 7);
    oko_confctrl_pause_conf(hanna.Handle(), 1);
    Wait(20s);
    // During the first part of the 20 seconds pictures may still come because of the refusal. This
    // second Wait empties them, and from here on there must be none.
    Wait(1s);
    EXPECT_THAT(PicturesOf(hanna), IsEmpty());
    oko_confctrl_pause_conf(hanna.Handle(), 0);
    Wait(1s);
    EXPECT_THAT(PicturesOf(hanna), Not(IsEmpty()));
}

TEST_P(InMeeting, EndOfAStoppedSoundFileIsNotReported) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/sound.wav";
    std::ofstream(path) << std::string(100, '\0');
    // Returns the handle of the sound, or 0 if the library refuses the file. The checks below thus
    // treat 0 as a failure.
    const auto play = [](const std::string& file, int32_t times) {
        int32_t handle = 0;
        return qvo_media_start_play_file(times, file.c_str(), &handle) ? 0 : handle;
    };
    const int32_t handle = play(path, 3);
    EXPECT_NE(handle, 0);
    EXPECT_EQ(qvo_media_stop_play_file(handle), 0);
    // This sound is still playing at the check and has no end to report. A report could therefore
    // only come from the stopped one above.
    play(path, 0);  // plays until it is stopped
    EXPECT_THAT(HeardAfter(5s), Not(Contains(testing::StartsWith("OnStopPlayAudioFileNotify"))));
    EXPECT_EQ(play(folder.Path() + "/none.wav", 1), 0);
}

/// The RTC engine does not report the end of a sound.
TEST_F(InRtcMeeting, FinishedSoundFileIsNotPlayedAgainLater) {
    const TempFolder folder;
    const std::string path = folder.Path() + "/sound.wav";
    std::ofstream(path) << std::string(100, '\0');
    int32_t handle = 0;
    EXPECT_EQ(qvo_media_start_play_file(1, path.c_str(), &handle), 0);
    Wait(5s);
    world.ClearCalls();
    // After the leaving, the NMX engine is in use again. A sound that the library still regarded
    // as playing would be started there, although its single run ended long ago.
    qvo_conf_leave_conf();
    sim::Settle();
    qvo_media_set_device_index(QVO_DEVICE_MIC, 1);
    EXPECT_FALSE(world.Calls("setMicPermission").empty()) << "the other engine is in use now";
    EXPECT_THAT(world.Calls("StartAudioFile"), IsEmpty());
}

/// Poor pictures are only reported of the participant in the large window, also when that participant has
/// another connection by now.
TEST_F(InNmxMeeting, PoorLargeVideoIsReportedAlsoAfterARejoin) {
    const sim::Person cem{.name = "Cem", .hasCameraOpen = true, .number = "777"};
    sim::Participant first = conf.Join(cem);
    sim::Settle();
    Watch({first}, QVOSDK::WATCH_CHOSEN);
    sim::Participant second = conf.Join(cem);
    sim::Settle();
    first.Leave();
    // Settles the change of connection and drops its reports. The window was chosen through the
    // first connection, which no longer exists.
    HeardAfter(2s);
    // The report comes from the second connection. It must be matched with the large window by the
    // participant and not by the connection that was chosen.
    oko_confctrl_report_poor_network_quality(second.Handle(), {.video = {.status = 3}});
    EXPECT_THAT(HeardAfter(1s), Contains("OnPoorNetworkQualityInfoNotify {}"));
}

TEST_P(InMeeting, LeavingOfTheChosenParticipantIsReportedAlsoAfterABreak) {
    const auto leaving = [](uint32_t userId) {
        return "OnSpecifiedAttendeeLeaveNotify " + std::to_string(userId);
    };
    // Taken before the break, because Anna is no longer in the conference when the report is
    // checked.
    const uint32_t annasId = UserIdOf(anna);
    Watch({anna}, QVOSDK::WATCH_CHOSEN);
    world.BreakMedia();
    world.BreakSignalling();
    Wait(10s);
    // Anna leaves while the user is cut off, so no message about it can arrive. The library has to
    // notice after the break that she is missing and report it then.
    anna.Leave();
    Wait(30s);
    world.Heal();
    EXPECT_THAT(HeardAfter(60s), Contains(leaving(annasId)));

    bert.Set(&tagCONFCTRL_S_PARTICIPANT::mediaType, 1);  // by telephone
    sim::Settle();
    const uint32_t bertsId = UserIdOf(bert);
    Watch({bert}, QVOSDK::WATCH_CHOSEN);
    // Somebody else leaves first. That must not be taken for the leaving of Bert, who is still in
    // the window.
    conf.Join("Cem").Leave();
    EXPECT_THAT(HeardAfter(1s), Not(Contains(leaving(bertsId))));
    bert.Leave();
    EXPECT_THAT(HeardAfter(1s), Contains(leaving(bertsId)));
}

/// If the logic thread is blocked, poor measurements are not the network's fault.
TEST_F(InNmxMeeting, BlockedLogicThreadIsReportedToTheServers) {
    qvo_start_delay_timer(5000);
    // Longer than the 5000 ms of the timer, so it has had the chance to report. As the logic
    // thread is running, it must not.
    Wait(6s);
    EXPECT_THAT(world.Calls("reportDeviceStatus"), IsEmpty());
    std::latch isFree{1};
    PostToLogic("busy", [&] { isFree.wait(); });
    // Advances the clock directly instead of calling Wait, which would also settle and so wait for
    // work that the blocked thread cannot do. The 7 seconds exceed the timer's 5.
    sim::Clock::Advance(7s);
    // Must come before the next Wait for the same reason. The posted function refers to the local
    // latch, so it also has to finish before the test ends.
    isFree.count_down();
    Wait(1s);
    const auto report = world.LastCall("reportDeviceStatus");
    ASSERT_TRUE(report);
    EXPECT_EQ(report->As<sorvik::nmx::SRTCDeviceStatus>().value, 1u);
}

/// The engine knows the kind of built-in devices. The kind of others comes from their names.
TEST_F(InNmxMeeting, KindOfANewDeviceComesFromItsName) {
    // Set before the devices are plugged in, since their kind is found out when they appear.
    // "AirSet 3" contains the listed name and counts as Bluetooth, while "Another" matches nothing
    // and stays unknown.
    SdkPrivateCallConfManager::SetMicBlueToothFilterList("AirSet");
    for (const char* name : {"AirSet 3", "Another"}) sim::PlugDevice(sim::DeviceKind::Microphone, name);
    sim::Settle();
    const auto devices = std::make_unique<tagQvoDeviceInfoNotify>();
    EXPECT_EQ(qvo_media_get_devices(QVO_DEVICE_MIC, devices.get()), 0);
    std::vector<uint32_t> types;
    for (uint32_t i = 0; i < devices->deviceCount; ++i) types.push_back(devices->devices[i].soundDeviceType);
    // The first two are the built-in microphones of the simulation, and the new ones follow in the
    // order in which they were plugged in.
    EXPECT_THAT(types, testing::ElementsAre(QVO_SOUND_DEVICE_BUILT_IN, QVO_SOUND_DEVICE_BUILT_IN,
                                            QVO_SOUND_DEVICE_BLUETOOTH, QVO_SOUND_DEVICE_UNKNOWN));
}

}  // namespace
