/*
 * Puts the user into a simulated conference that Anna and Bert have already joined with open
 * cameras, and collects what the library then hands to the application. Sound comes through the UI
 * notification function and pictures through the raw frame callbacks of both engines, and both end
 * up in static vectors. Tests act through the simulated participants or `world`, ask for videos
 * with Watch, and let simulated time pass with Wait, which empties the vectors first.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "join/joining_user.h"
#include "nmxadaptor/RawDataCallback.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/control_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"

struct Picture {
    std::string userId;
    uint32_t lines;
    sim::Colour colour;
    uint8_t firstPixel;
};

/// The user is in a meeting with Anna and Bert. The application gets the conference's sound. The tests take
/// the pictures from the library's callbacks for raw frames.
class InMeeting : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    InMeeting() : InMeeting({.id = "123", .engine = GetParam()}) {}
    // The members are built before this body runs, so Anna and Bert are in the conference when the
    // user joins. The callbacks are set before the join too, so no early frame is missed.
    explicit InMeeting(const sim::ConferenceInfo& info) : JoiningUser(true), conf(world.AddConference(info)) {
        UIDispatcher::GetInstance().SetUiNotifyCallback(&Hear);
        OnLogic([] {
            RawDataCallbackManager& frames = RawDataCallbackManager::GetInstance();
            frames.GetNmxRawDataCallback().SetNMXRawDataRenderVideoFrameOutputCallback(0, &See);
            frames.GetRtcRawDataCallback().SetRTCRawDataRenderVideoFrameOutputCallback(0, &See);
        });
        EXPECT_EQ(service.GetDeviceMgr()->SetAudioRawDataOutputConfig(1), SDKERR_SUCCESS);
        EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
        sim::Settle();
    }
    ~InMeeting() override { UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr); }

    /// The userId that the application has for this participant.
    static uint32_t UserIdOf(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    void Watch(const std::vector<sim::Participant>& people,
               QVOSDK::tagWatchType type = QVOSDK::WATCH_NORMAL) {
        QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
        for (const sim::Participant& person : people) {
            QVOSDK::tagGeneralWatchItemParam item{.watchType = type, .resolutionLevel = QVO_WATCH_360P};
            // The speaker's window is asked for with userId 0, so there `people` matters only by
            // its length: {anna} gives one item with render 100, whoever speaks.
            item.userId = type == QVOSDK::WATCH_SPEAKER ? 0 : UserIdOf(person);
            item.render = item.userId + 100;
            items.push_back(&item);
        }
        EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
    }
    /// Lets time pass. Afterwards, `samples` and `pictures` hold only what has arrived in that time.
    void Wait(std::chrono::milliseconds time) {
        sim::Settle();
        samples.clear();
        pictures.clear();
        // 2500 ms pass as 1000, 1000 and 500, with a settling after each. With 0 ms the loop is
        // skipped and only the settling and emptying above remain.
        for (std::chrono::milliseconds step{0}; time.count() > 0; time -= step) {
            step = std::min(time, std::chrono::milliseconds(1000));  // measurements are judged a little later
            sim::Clock::Advance(step);
            sim::Settle();
        }
    }
    std::vector<std::string> HeardAfter(std::chrono::milliseconds time) {
        Wait(time);
        return application.Heard();
    }

    /// Returns how loud a tone of this pitch is in `samples`.
    static double Loudness(uint32_t pitch) {
        // Correlates the samples with a sine and a cosine, so the phase of the tone does not
        // matter. A tone of amplitude 4000 over N samples gives a hypot of 4000 * N / 2, and the
        // factor 2 / N turns that into 4000. Without samples the result is NaN, which EXPECT_NEAR
        // refuses.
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
    // Static, because the callbacks are plain functions that get no pointer to the test. The
    // contents outlive a test, so call Wait before reading them.
    static inline std::vector<int16_t> samples;
    static inline std::vector<Picture> pictures;

    qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
    sim::Conference conf;
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
    sim::Participant bert = conf.Join(sim::Person{.name = "Bert", .hasCameraOpen = true});

private:
    template <class Frame>
    static void See(const char* userId, const Frame* frame) {
        // Two chroma planes of a quarter of the size follow the luma plane. At 640 x 360, luma is
        // 230400 bytes, the chroma planes start at 230400 and 288000, and the frame has 345600
        // bytes.
        const size_t luma = size_t{frame->width} * frame->height;
        ASSERT_EQ(frame->dataLength, luma * 3 / 2);
        pictures.push_back(
            {userId, frame->height, {frame->data[luma], frame->data[luma * 5 / 4]}, frame->data[0]});
    }
    static void Hear(unsigned int id, int, unsigned int, const void* data, unsigned int) {
        if (id != UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY) return;
        const auto& frame = *static_cast<const QVOSDK::tagAudioFrameData*>(data);
        EXPECT_EQ(frame.sampleRate, kSampleRate);
        const auto* first = reinterpret_cast<const int16_t*>(frame.data);
        samples.insert(samples.end(), first, first + frame.samplesPerChannel);
    }
};

/// A meeting on the NMX engine, for features that only this engine has.
class InNmxMeeting : public InMeeting {
protected:
    // Passes the conference on explicitly, because GetParam() works only in parameterised tests
    // and the tests of this class use TEST_F.
    explicit InNmxMeeting(const sim::ConferenceInfo& info = {.id = "123"}) : InMeeting(info) {}
};
