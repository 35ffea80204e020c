// The RTC engine by itself, without the library.

#include <gmock/gmock.h>

#include <atomic>
#include <mutex>
#include <thread>

#include "oko_confctrl/join_payloads.h"
#include "rtc_sdk/engine.h"
#include "sim/devices.h"
#include "sim/library_double.h"
#include "util/RuntimeLibrary.h"

namespace {

using namespace sorvik::rtc;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Writes each event down as a short text, in the order of arrival. The mutex is there because the
// engine may call from its own threads while the test reads.
class Events final : public ISRTCEngineEventHandler {
public:
    void onJoinRoomSuccess(const char* roomId, const char*) override {
        Note(std::string("joined ") + roomId);
    }
    void onJoinRoomFailure(int32_t error, const char*) override { Note("refused " + std::to_string(error)); }
    void onLeaveRoom(SRTCLeaveReason, const SRTCStatsInfo&) override { Note("left"); }
    void onConnectionChangedNotify(SRTCConnStateTypes state, SRTCConnChangeReason, const char*) override {
        Note("state " + std::to_string(state));
    }
    void onDeviceStateChangedNotify(const char* id, SRTCDeviceType, SRTCDeviceState state) override {
        Note(id + (" " + std::to_string(state)));
    }
    void onTopActiveSpeaker(const char* userId) override { Note(std::string("floor ") + userId); }
    void onNetworkQualityNotify(const SRTCQualityInfo* up, uint32_t, const SRTCQualityInfo*,
                                uint32_t) override {
        Note("quality " + std::to_string(up->quality));
    }

    std::vector<std::string> Heard() {
        sim::Settle();
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_heard, {});
    }

private:
    void Note(std::string text) {
        const std::lock_guard lock(m_mutex);
        m_heard.push_back(std::move(text));
    }

    std::mutex m_mutex;
    std::vector<std::string> m_heard;
};

class RtcEngine : public testing::Test {
protected:
    RtcEngine() {
        const SRTCInitParam param{.handler = &events};
        EXPECT_EQ(engine->initialize(&param), 0u);
    }
    ~RtcEngine() override {
        // Null if the test has released the engine itself.
        if (engine) engine->release();
        sim::Clock::Release();
    }

    uint32_t Join(const std::string& confId) {
        library.Join(confId);
        const auto answer = library.Heard(CONFCTRL_E_EVT_JOIN_CONF_RESULT).back();
        const auto& signature = answer.As<tagCONFCTRL_S_SIGNATURE_INFO>();
        // The strings passed to the engine point into `answer`, a local copy that lives until
        // JoinRoom() has returned. The user's id in the engine is taken from `joinText3`.
        const SRTCJoinParam param{.signature = signature.signature,
                                  .userId = signature.joinText3,
                                  .userName = "User",
                                  .roomId = signature.roomId};
        // Tells only whether the call was accepted. Whether the room lets the user in comes later
        // as an event.
        return engine->JoinRoom(&param);
    }

private:
    // The order of these members matters. `m_error` must exist before Load() writes to it, and the
    // library must be loaded before `engine` is created from it. Since members end in reverse
    // order, the library is unloaded after the destructor has released the engine.
    std::string m_error;
    const std::unique_ptr<RuntimeLibrary> m_library = RuntimeLibrary::Load("librtc_sdk.so", "", m_error);

protected:
    LibraryDouble library;
    Events events;
    ISRTCEngine* engine = m_library->Find<decltype(&createSRtcEngine)>("createSRtcEngine")();
    sim::Conference conf = sim::World::Get().AddConference({.id = "123", .engine = sim::MediaEngine::Rtc});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
};

TEST_F(RtcEngine, ReportsEventsOfItsRoom) {
    // With the clock held, the network's quality is reported only when the test moves time on, so
    // the lists of events are exact.
    sim::Clock::TakeOver();
    EXPECT_EQ(Join("123"), 0u);
    EXPECT_THAT(events.Heard(), ElementsAre("joined room-123_floor", "state 2"));
    anna.Speak();
    sim::PlugDevice(sim::DeviceKind::Camera, "New");
    EXPECT_THAT(events.Heard(), ElementsAre("floor " + anna.RtcUserId(), "id:New 0"));
    // Both changes happen before the test looks, and still each is reported, in order.
    sim::World::Get().BreakMedia();
    sim::World::Get().HealMedia();
    EXPECT_THAT(events.Heard(), ElementsAre("state 3", "state 2"));
    sim::World::Get().SetNetwork({.lossPercent = 20});
    // Two seconds bring exactly one measurement; 20 percent lost is quality 4.
    sim::Clock::Advance(2s);
    EXPECT_THAT(events.Heard(), ElementsAre("quality 4"));

    EXPECT_EQ(engine->LeaveRoom(), 0u);
    // Anna stops and starts again, which would give a new "floor" event if the user were still in
    // the room. Ten seconds would also bring measurements. Only "left" may come.
    anna.StopSpeaking();
    anna.Speak();
    sim::Clock::Advance(10s);
    EXPECT_THAT(events.Heard(), ElementsAre("left"));
}

TEST_F(RtcEngine, RefusesRoomsOfTheNmxEngine) {
    sim::World::Get().AddConference({.id = "456", .engine = sim::MediaEngine::Nmx});
    // The result is not looked at, because the refusal comes as an event.
    Join("456");
    EXPECT_THAT(events.Heard(), ElementsAre("refused 90000012"));
}

/// Frames that come after this object's end are noticed by the sanitizers and by `isThere`.
struct Viewer final : ISRTCVideoFrameObserver, ISRTCAudioFrameObserver {
    ~Viewer() override { isThere = false; }
    // Counts and returns true, the value the engine gets from each of the callbacks. Both fields
    // are atomic because the callbacks come on the engine's threads while the test waits for them.
    bool Count() {
        EXPECT_TRUE(isThere);
        return ++frames != 0;
    }
    bool onCaptureVideoFrame(SRTCVideoFrame*) override { return Count(); }
    bool onRenderVideoFrame(const char*, SRTCVideoFrame*) override { return Count(); }
    bool onMixedAudioFrame(SRTCAudioFrame*) override { return Count(); }
    bool onRecordAudioFrame(SRTCAudioFrame*) override { return Count(); }

    std::atomic<uint32_t> frames{0};
    std::atomic<bool> isThere{true};
};

// The clock is not taken over here, so frames keep coming by themselves while the test waits.
TEST_F(RtcEngine, DropsRemovedObserversAtOnce) {
    Join("123");
    sim::Settle();
    const SRTCRemoteView view{.level = 4, .userId = "0"};
    engine->setupAllRemoteView(&view, 1);
    ISRTCMediaManager* media = engine->getMediaManager();
    for (int i = 0; i < 10; ++i) {
        // Ends with each pass, right after it is removed. Removing must therefore wait for a
        // callback that is still running, or a frame would reach an object that is gone. Waiting
        // for five frames makes sure that they are flowing at that moment.
        Viewer viewer;
        media->registerVideoFrameObserver(&viewer);
        media->registerAudioFrameObserver(&viewer);
        while (viewer.frames < 5) std::this_thread::yield();
        media->registerVideoFrameObserver(nullptr);
        media->registerAudioFrameObserver(nullptr);
    }
    // This one is never removed. It is declared before the release and ends after it, so leaving
    // and releasing have to stop the frames.
    Viewer viewer;
    media->registerVideoFrameObserver(&viewer);
    while (viewer.frames < 2) std::this_thread::yield();
    engine->LeaveRoom();
    // Sets `engine` to null, so the fixture's destructor does not release it a second time. That
    // destructor would be too late, since `viewer` ends before it runs.
    std::exchange(engine, nullptr)->release();
}

}  // namespace
