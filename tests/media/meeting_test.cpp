/*
 * Joins conference "123" as a simulated user, with Anna and Bert already in it, and checks the
 * sound, pictures and reports that reach the application. The callbacks set in the constructor
 * collect frames in two static buffers. Wait empties both and then moves the simulated clock on,
 * so a test first sets up who speaks or is watched, then waits, then looks at what arrived in that
 * time. TEST_P cases run once for each of the two engines, while cases on InNmxMeeting run on Nmx
 * alone.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "confctrl/ParticipantUserHelper.h"
#include "confctrl/RawDataCallback.h"
#include "join/joining_user.h"
#include "qvo/capi/control_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"

// What comes from the others over the media engine of the simulated world, and how well.

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

// One frame reduced to what the tests compare: the sender's RTC user ID, the height, one sample of
// each colour plane, and the top left brightness, which differs between frames of a moving
// picture.
struct Picture {
    std::string userId;
    uint32_t lines;
    sim::Colour colour;
    uint8_t firstPixel;
};

/// The application hears the conference's sound. Its pictures are looked at where the engine hands them out.
class InMeeting : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // GetParam() is evaluated only when no engine is passed. A TEST_F case has no parameter, so
    // its fixture must name the engine.
    explicit InMeeting(sim::MediaEngine engine = GetParam())
        : JoiningUser(true), conf(world.AddConference({.id = "123", .engine = engine})) {
        UIDispatcher::GetInstance().SetUiNotifyCallback(&Hear);
        // Both engines get the hook, so the fixture needs no branch on the engine. The compiler
        // picks the Frame type of See from each setter's callback type.
        OnLogic([] {
            RawDataCallbackManager& frames = RawDataCallbackManager::GetInstance();
            frames.GetNmxRawDataCallback().SetNMXRawDataRenderVideoFrameOutputCallback(0, &See);
            frames.GetRtcRawDataCallback().SetRTCRawDataRenderVideoFrameOutputCallback(0, &See);
        });
        EXPECT_EQ(service.GetDeviceMgr()->SetAudioRawDataOutputConfig(1), SDKERR_SUCCESS);
        EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
        sim::Settle();
    }
    // The dispatcher is a singleton and outlives the fixture, so Hear would otherwise stay
    // registered between tests.
    ~InMeeting() override { UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr); }

    static uint32_t UserId(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    void Watch(const std::vector<sim::Participant>& people,
               QVOSDK::tagWatchType type = QVOSDK::WATCH_NORMAL) {
        QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
        for (const sim::Participant& person : people) {
            QVOSDK::tagGeneralWatchItemParam item{.watchType = type, .resolutionLevel = QVO_WATCH_360P};
            // The speaker's window follows whoever speaks, so it is asked for with user 0 and the
            // person passed in does not matter. Its render is then 100.
            item.userId = type == QVOSDK::WATCH_SPEAKER ? 0 : UserId(person);
            item.render = item.userId + 100;
            items.push_back(&item);
        }
        EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
    }
    /// Lets time pass, and keeps what was seen and heard in it.
    void Wait(std::chrono::milliseconds time) {
        // Work still pending is finished before the buffers are emptied, so its frames do not
        // count towards the new period.
        sim::Settle();
        samples.clear();
        pictures.clear();
        // The loop subtracts the step that its body has just chosen: 2500 ms pass as 1000, 1000
        // and 500.
        for (std::chrono::milliseconds step{0}; time > 0ms; time -= step) {
            step =
                std::min<std::chrono::milliseconds>(time, 1s);  // what is measured is judged a little later
            sim::Clock::Advance(step);
            sim::Settle();
        }
    }
    std::vector<std::string> ReportsAfter(std::chrono::milliseconds time) {
        Wait(time);
        return application.Heard();
    }

    /// How much of a tone there is in the sound.
    static double Loudness(uint32_t pitch) {
        // Correlates the samples with a sine and a cosine of the pitch, so the phase of the tone
        // does not matter. A pure tone of amplitude A sums to about A * n / 2 over n samples, and
        // the factor 2 / n turns that back into A. With no samples the result is NaN, which fails
        // every EXPECT_NEAR.
        double sine = 0;
        double cosine = 0;
        for (size_t i = 0; i < samples.size(); ++i) {
            const double angle = 2 * std::numbers::pi * pitch * static_cast<double>(i) / kSampleRate;
            sine += samples[i] * std::sin(angle);
            cosine += samples[i] * std::cos(angle);
        }
        return 2 * std::hypot(sine, cosine) / static_cast<double>(samples.size());
    }
    static std::vector<Picture> PicturesOf(const sim::Participant& person) {
        std::vector<Picture> wanted;
        std::ranges::copy_if(pictures, std::back_inserter(wanted),
                             [&](const Picture& picture) { return picture.userId == person.RtcUserId(); });
        return wanted;
    }

    static constexpr uint32_t kSampleRate = 48000;
    // Static because the callbacks are plain functions without an object. The contents therefore
    // outlast a test, and only what follows a Wait is meaningful.
    static inline std::vector<int16_t> samples;
    static inline std::vector<Picture> pictures;

    qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
    // Must stay above anna and bert, whose initialisers join this conference.
    sim::Conference conf;
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
    sim::Participant bert = conf.Join(sim::Person{.name = "Bert", .hasCameraOpen = true});

private:
    template <class Frame>
    static void See(const char* userId, const Frame* frame) {
        // The frame is planar with colour at half size both ways: at 640 x 360, brightness takes
        // 230400 bytes, the first colour plane starts there, the second at 288000, and the total
        // is 345600.
        const size_t luma = size_t{frame->width} * frame->height;
        ASSERT_EQ(frame->dataLength, luma * 3 / 2);
        pictures.push_back(
            {userId, frame->height, {frame->data[luma], frame->data[luma * 5 / 4]}, frame->data[0]});
    }
    static void Hear(unsigned int id, int, unsigned int, const void* data, unsigned int) {
        // The other notifications carry other data, so the cast below is valid only after this
        // check.
        if (id != UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY) return;
        const auto& frame = *static_cast<const QVOSDK::tagAudioFrameData*>(data);
        EXPECT_EQ(frame.sampleRate, kSampleRate);
        const auto* first = reinterpret_cast<const int16_t*>(frame.data);
        samples.insert(samples.end(), first, first + frame.samplesPerChannel);
    }
};

INSTANTIATE_TEST_SUITE_P(OnEach, InMeeting, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

/// What only this engine offers.
class InNmxMeeting : public InMeeting {
protected:
    InNmxMeeting() : InMeeting(sim::MediaEngine::Nmx) {}
};

TEST_F(InNmxMeeting, WhoSpeaksIsHeard) {
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();  // it is told by number instead
    Wait(100ms);
    EXPECT_EQ(samples.size(), kSampleRate / 10);
    // Silence arrives as frames full of zeros, not as missing frames.
    EXPECT_THAT(samples, testing::Each(0));

    anna.Speak(50);
    Wait(100ms);
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 4000, 10);
    EXPECT_NEAR(Loudness(bert.VoicePitch()), 0, 10);
    // Half the volume must give half the amplitude, and Anna's tone must not change when the two
    // are mixed.
    bert.Speak(25);
    Wait(100ms);
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 4000, 10);
    EXPECT_NEAR(Loudness(bert.VoicePitch()), 2000, 10);
    anna.StopSpeaking();
    Wait(100ms);
    EXPECT_NEAR(Loudness(anna.VoicePitch()), 0, 10);
}

TEST_P(InMeeting, TheLargeWindowIsAboutWhoIsInIt) {
    const std::string isBert = "OnMajorVideoUserChanged " + std::to_string(UserId(bert));
    Watch({anna}, QVOSDK::WATCH_CHOSEN);
    Wait(1s);
    // Drops the earlier reports, so that only those made after Bert starts to speak are checked.
    application.Heard();
    bert.Speak();
    EXPECT_THAT(ReportsAfter(5s), Not(Contains(isBert)));
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    EXPECT_THAT(ReportsAfter(1s), Contains(isBert));
}

TEST_P(InMeeting, WhoIsWatchedIsSeenWhileTheCameraIsOpen) {
    Wait(1s);
    EXPECT_THAT(pictures, IsEmpty());
    Watch({anna, bert});
    Wait(1s);
    for (const sim::Participant& person : {anna, bert}) {
        const std::vector<Picture> seen = PicturesOf(person);
        // One second of simulated time brings 15 pictures from each person.
        ASSERT_EQ(seen.size(), 15u);
        EXPECT_EQ(seen[0].lines, 360u);
        EXPECT_EQ(seen[0].colour, person.PictureColour());
        EXPECT_NE(seen[0].firstPixel, seen[1].firstPixel);  // it moves
    }
    anna.CloseCamera();
    Wait(1s);
    EXPECT_THAT(PicturesOf(anna), IsEmpty());
    EXPECT_THAT(PicturesOf(bert), Not(IsEmpty()));
}

TEST_P(InMeeting, LeavingStopsItAll) {
    anna.Speak();
    Watch({anna});
    Wait(1s);
    EXPECT_THAT(pictures, Not(IsEmpty()));
    qvo_conf_leave_conf();
    sim::Settle();
    application.Heard();
    EXPECT_THAT(ReportsAfter(10s), IsEmpty());
    EXPECT_THAT(pictures, IsEmpty());
}

TEST_F(InNmxMeeting, TheUserIsWarnedWhoSpeaksWhileMute) {
    conf.User().Speak();
    EXPECT_THAT(ReportsAfter(1s), Contains("OnVoiceDetectNotify"));
}

TEST_F(InNmxMeeting, TheApplicationIsToldHowTheNetworkDoes) {
    const auto audioAfter = [this](const sim::Network& network) {
        world.SetNetwork(network);
        Wait(20s);
        application.Heard();
        return application.Last<QVOSDK::tagPoorNetWorkQualityInfo>().audio.status;
    };
    // Between two bad networks the default one must bring the status back to 0, so that a bad
    // value cannot be left over from the step before.
    Watch({anna, bert});
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.lossPercent = 30}), 2u);
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.delay = 600ms, .jitter = 150ms}), 1u);
    EXPECT_EQ(audioAfter({}), 0u);
    EXPECT_EQ(audioAfter({.bandwidth = 100}), 2u);  // less than two pictures take
}

}  // namespace
