/*
 * Feeds made-up audio frames into the raw data path and checks what comes out at both ends. For
 * the mixed sound, frames enter through a static function of the manager, are joined into pieces
 * of a chosen length and reach the listener of the UI dispatcher, which turns each piece into a
 * short text. The last test skips the pieces: it registers plain functions for the frames and
 * compares what the engine double is told. The manager and the dispatcher are singletons, so what
 * a test sets there stays until it is set again.
 */
#include <latch>

#include "nmxadaptor/RawDataCallback.h"
#include "quality/measured_meeting.h"
#include "qvo/notifications.h"
#include "told/UIDispatcher.h"

namespace {

using sorvik::nmx::SRTCAudioFrame;
using testing::ElementsAre;
using testing::IsEmpty;

/// A frame of 10 milliseconds whose samples all have the same value.
struct Frame : SRTCAudioFrame {
    // The defaults give 48000 * 10 / 1000 = 480 samples, so 960 bytes. The data pointer leads into
    // the frame's own vector. A copied frame still points into the vector of the original, which
    // therefore has to outlive the copy.
    explicit Frame(int16_t value, uint32_t rate = 48000, uint32_t milliseconds = 10)
        : SRTCAudioFrame{}, samples(rate * milliseconds / 1000, value) {
        samplesPerChannel = static_cast<uint32_t>(samples.size());
        sampleRate = rate;
        bytesPerSample = sizeof value;
        channels = 1;
        data = samples.data();
        dataLength = samplesPerChannel * bytesPerSample;
    }
    std::vector<int16_t> samples;
};

/// An application that gets the conference's sound. It notes each piece with its sample rate, its length and
/// its values. A value that is repeated is noted once.
class MixedSound : public testing::Test {
protected:
    MixedSound() { UIDispatcher::GetInstance().SetUiNotifyCallback(&Hear); }
    ~MixedSound() override { UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr); }

    static void Subscribe(uint32_t milliseconds, bool isEnabled = true) {
        RunOnLogic("test", [&] {
            RawDataCallbackManager::GetInstance().SetMixedAudioBufferParam(milliseconds, isEnabled);
        });
    }
    // The wait lets the finished pieces arrive before they are taken. Taking them empties the
    // list, so a call tells only what is new, and a call without frames just collects what is
    // still on its way.
    std::vector<std::string> HeardOf(std::initializer_list<Frame> frames) {
        for (const Frame& frame : frames) RawDataCallbackManager::NMXRawDataMixedAudioFrameToUI(&frame);
        MsgMainThreadMgr::GetInstance().WaitUntilIdle();
        return std::exchange(s_heard, {});
    }

private:
    // The dispatcher takes a plain function, so this one is static and keeps its texts in a static
    // list.
    static void Hear(unsigned int id, int, unsigned int, const void* data, unsigned int) {
        if (id != UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY) return;
        const auto* piece = static_cast<const QVOSDK::tagAudioFrameData*>(data);
        std::string text = std::to_string(piece->sampleRate) + " " + std::to_string(piece->dataLen) + ":";
        const auto* samples = reinterpret_cast<const int16_t*>(piece->data);
        EXPECT_EQ(piece->samplesPerChannel * sizeof *samples, piece->dataLen);
        for (uint32_t i = 0; i < piece->samplesPerChannel; ++i) {
            if (i == 0 || samples[i] != samples[i - 1]) text += " " + std::to_string(samples[i]);
        }
        s_heard.push_back(text);
    }

    static inline std::vector<std::string> s_heard;
};

TEST_F(MixedSound, ArrivesInPiecesOfTheChosenLength) {
    EXPECT_THAT(HeardOf({Frame(1)}), IsEmpty());
    Subscribe(50);
    EXPECT_THAT(HeardOf({Frame(1), Frame(2), Frame(3), Frame(4)}), IsEmpty());
    // Fifty milliseconds are 2400 samples or 4800 bytes, which is five frames. The sixth one waits
    // for the next piece.
    EXPECT_THAT(HeardOf({Frame(5), Frame(6)}), ElementsAre("48000 4800: 1 2 3 4 5"));
    // Another length starts afresh: the waiting 6 does not turn up in front of the 7.
    Subscribe(10);
    EXPECT_THAT(HeardOf({Frame(7), Frame(8)}), ElementsAre("48000 960: 7", "48000 960: 8"));
    Subscribe(10, false);
    EXPECT_THAT(HeardOf({Frame(9)}), IsEmpty());
}

TEST_F(MixedSound, KeepsLongFramesWholeAndSampleRatesApart) {
    Subscribe(50);
    const auto longFrame = [](int16_t value) { return Frame(value, 48000, 20); };
    // A piece holds two and a half of these frames. The third one is split, so the 3 ends the
    // first piece and begins the second.
    EXPECT_THAT(HeardOf({longFrame(1), longFrame(2), longFrame(3), longFrame(4), longFrame(5)}),
                ElementsAre("48000 4800: 1 2 3", "48000 4800: 3 4 5"));
    // This leaves 10 milliseconds at 48000 waiting. The following piece has another sample rate
    // and must not contain the 1.
    HeardOf({Frame(1)});
    EXPECT_THAT(
        HeardOf({Frame(2, 16000), Frame(2, 16000), Frame(2, 16000), Frame(2, 16000), Frame(2, 16000)}),
        ElementsAre("16000 1600: 2"));
}

TEST_F(MixedSound, IsLimitedWhileTheLogicThreadIsBusy) {
    Subscribe(50);
    std::latch isFree{1};
    // The latch holds up the logic thread, so the frames pile up until it is opened. It has to be
    // opened before HeardOf waits for the pieces.
    PostToLogic("busy", [&] { isFree.wait(); });
    const Frame frame(1);
    for (int i = 0; i < 1000; ++i) RawDataCallbackManager::NMXRawDataMixedAudioFrameToUI(&frame);
    isFree.count_down();
    EXPECT_NEAR(static_cast<double>(HeardOf({}).size()), 10,
                1);  // of ten seconds, only the first half second is kept
    // Between none and four frames may be left over from before. Five more complete exactly one
    // piece in each case.
    EXPECT_THAT(HeardOf({frame, frame, frame, frame, frame}).size(), 1u);
}

// The callbacks carry no context, so each consumer gets a function of its own from the template,
// with its own counter.
int g_calls[3];
template <int consumer>
void Count(const SRTCAudioFrame*) {
    ++g_calls[consumer];
}

TEST(RawFrames, ReachTheConsumersThatAskForThem) {
    const auto onLogic = [](auto f) { return RunOnLogic("test", f); };
    const auto engineHears = [&](auto f) {
        return onLogic([&] {
            f(RawDataCallbackManager::GetInstance().GetNmxRawDataCallback());
            return EngineDouble::Get().Take();
        });
    };
    using Frames = NmxRawDataCallback;
    const Frame frame(1);
    Frames& frames = RawDataCallbackManager::GetInstance().GetNmxRawDataCallback();

    EXPECT_THAT(engineHears([](Frames& f) { f.SetNMXRawDataMixedAudioFrameOutputCallback(1, nullptr); }),
                IsEmpty());
    EXPECT_THAT(engineHears([](Frames& f) { f.SetNMXRawDataMixedAudioFrameOutputCallback(1, &Count<0>); }),
                ElementsAre("EnableRtcAudioMixAllRawCallback"));
    // The engine already delivers the mixed sound for the first consumer, so the second needs no
    // further request.
    EXPECT_THAT(engineHears([](Frames& f) { f.SetNMXRawDataMixedAudioFrameOutputCallback(0, &Count<1>); }),
                IsEmpty());
    frames.OnNMXMixedAudioFrame(&frame);
    engineHears([](Frames& f) { f.SetNMXRawDataMixedAudioFrameOutputCallback(1, nullptr); });
    // Both consumers got the first frame, but only the one in place 0 gets this one. That makes
    // the counts 1 and 2.
    frames.OnNMXMixedAudioFrame(&frame);
    EXPECT_THAT(engineHears([](Frames& f) { f.SetNMXRawDataMixedAudioFrameOutputCallback(1, &Count<0>); }),
                IsEmpty());
    EXPECT_THAT(g_calls, ElementsAre(1, 2, 0));

    // Here each change reaches the engine, even if another consumer is already there.
    EXPECT_THAT(engineHears([](Frames& f) {
                    f.SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(3, &Count<2>);
                    f.SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(2, &Count<2>);
                    f.SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(2, nullptr);
                }),
                ElementsAre("EnableSpecifyNodesVQECallback 1", "EnableSpecifyNodesVQECallback 1",
                            "EnableSpecifyNodesVQECallback 0"));
    frames.OnNMXSpecifyNodesVQEAudioFrame(&frame);
    // Microphone frames have consumers of their own, so the count stays at 1. It comes from the
    // consumer in place 3, as the one in place 2 was removed.
    frames.OnNMXSpecifyNodesMicInAudioFrame(&frame);
    EXPECT_EQ(g_calls[2], 1);

    EXPECT_THAT(engineHears([](Frames& f) { f.RegisterNMXFrameObservers(); }),
                ElementsAre("EnableRtcAudioMixAllRawCallback"));
}

}  // namespace
