// The NMX engine by itself, outside of rooms.

#include <gmock/gmock.h>

#include <mutex>
#include <vector>

#include "nmx_sdk/engine.h"
#include "sim/activity.h"
#include "sim/clock.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// The fixture is the engine's event handler itself and turns each event into a short text, so that
// a test can compare whole sequences.
class NmxEngine : public testing::Test, protected ISRTCEngineEventHandler {
protected:
    NmxEngine() {
        // The clock is taken over before the engine starts, so time passes for it only when a test
        // says so.
        sim::Clock::TakeOver();
        EXPECT_EQ(engine->initialize(nullptr, this), 0u);
    }
    ~NmxEngine() override {
        // Lets pending events arrive first and then removes the handler, because the list and the
        // mutex they write to end with this object.
        sim::Settle();
        engine->initialize(nullptr, nullptr);
    }

    std::vector<std::string> Heard() {
        sim::Settle();
        // Events may come on a thread of the engine. Taking the list out under the lock means that
        // each event is returned once.
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_heard, {});
    }

    ISRTCEngine* engine = createNmxEngine();

private:
    void onMicInputLevelChanged(uint32_t level) override { Note("level " + std::to_string(level)); }
    void onLocalRecordEncoderResultNotify(const tagLocalRecordEncoderResult* result) override {
        Note((result->isOpen ? "open " : "closed ") + std::to_string(result->result));
    }
    void onEncodeVideoFrameOutput(const SRTCEncodedVideoFrame* frame) override {
        const bool isKeyFrame = frame->frameType == SRTCEncodedVideoFrame::kKeyFrame;
        EXPECT_GT(frame->dataLength, 0u);
        Note((isKeyFrame ? "key frame " : "frame ") + std::to_string(frame->width));
    }
    void Note(std::string text) {
        const std::lock_guard lock(m_mutex);
        m_heard.push_back(std::move(text));
    }

    std::mutex m_mutex;
    std::vector<std::string> m_heard;
};

TEST_F(NmxEngine, EncodesTheLocalRecording) {
    // One and a half bytes per pixel: 640 * 360 * 3 / 2 = 345600.
    const std::vector<uint8_t> picture(640 * 360 * 3 / 2, 100);
    const auto push = [&](uint32_t width) {
        const SRTCExternalVideoFrame frame{.width = width,
                                           .height = 360,
                                           .data = picture.data(),
                                           .dataLength = static_cast<uint32_t>(picture.size())};
        EXPECT_EQ(engine->pushRecordVideoFrame(&frame), 0u);
    };
    // Accepted with 0 but not encoded, as no recording is open yet.
    push(640);
    EXPECT_THAT(Heard(), IsEmpty());
    engine->setLocalRecordParam({1, 640, 360, 120, 3072, 15});
    EXPECT_THAT(Heard(), ElementsAre("open 0"));
    // Three pictures give two frames: the one of width 320 does not match the recording's 640 and
    // is left out. The first frame is a key frame, the next is not.
    for (const uint32_t width : {640, 320, 640}) push(width);
    EXPECT_THAT(Heard(), ElementsAre("key frame 640", "frame 640"));
    engine->setLocalRecordParam({});
    push(640);
    EXPECT_THAT(Heard(), ElementsAre("closed 0"));
}

struct CaptureObserver final : ISRTCVideoFrameObserver {
    bool onCaptureVideoFrame(const SRTCCaptureInfo*, SRTCVideoFrame* frame) override {
        widths.push_back(frame->width);
        return true;
    }
    bool onRenderVideoFrame(const char*, SRTCVideoFrame*) override { return true; }

    // Has no lock, so the test reads it only after Heard() has settled the engine.
    std::vector<uint32_t> widths;
};

TEST_F(NmxEngine, UsesExternalPicturesInPlaceOfTheCamera) {
    CaptureObserver seen;
    engine->getMediaManager()->registerVideoFrameObserver(&seen);
    engine->startPreview(0, "camera");
    sim::Clock::Advance(200ms);
    Heard();
    EXPECT_THAT(std::exchange(seen.widths, {}), ElementsAre(1280, 1280, 1280));

    uint8_t pixels[4 * 2 * 4] = {};
    const SRTCExternalVideoFrame frame{SRTCVideoFrame::kRgba, 4, 2, pixels, sizeof pixels};
    // Comes before external pictures are switched on and is ignored. Only the second call counts,
    // so 200ms bring one picture of width 4 and none of the camera's 1280.
    engine->setExtCaptureInput(&frame, 0);
    engine->setExternalVideoCapture(true);
    engine->setExtCaptureInput(&frame, 0);
    sim::Clock::Advance(200ms);
    Heard();
    EXPECT_THAT(std::exchange(seen.widths, {}), ElementsAre(4));

    // The preview ends first, so that the camera does not take over again when external pictures
    // are switched off.
    engine->stopPreview();
    engine->setExternalVideoCapture(false);
    sim::Clock::Advance(200ms);
    Heard();
    EXPECT_THAT(seen.widths, IsEmpty());
    // The observer is a local object and has to be removed before it ends.
    engine->getMediaManager()->registerVideoFrameObserver(nullptr);
}

TEST_F(NmxEngine, ReportsTheLevelOfATestedMicrophone) {
    engine->setMicLevelTimer(true);
    // Three levels in 600ms, so one each 200ms.
    sim::Clock::Advance(600ms);
    EXPECT_THAT(Heard(), ElementsAre("level 2", "level 4", "level 6"));
    engine->setMicLevelTimer(false);
    sim::Clock::Advance(600ms);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(NmxEngine, MeasuresTheComputer) {
    tagGlobalSysInfo info{};
    EXPECT_EQ(engine->getSystemInfo(&info), 0u);
    // The values depend on the computer that runs the test, so only bounds are checked.
    EXPECT_GT(info.deviceCpu, 0);
    EXPECT_GT(info.threadCount, 1);
    EXPECT_GT(info.handleCount, 2);
    EXPECT_GT(info.ullTotalPhys, info.ullPrivateWS);
    EXPECT_GT(info.ullPrivateWS, 0u);
}

}  // namespace
