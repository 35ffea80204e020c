/*
 * Checks EngineRef, which calls a method of an engine and returns a result that can be traced,
 * reported and compared with SDK error codes. Most tests use a small fake whose answer is set by
 * hand; the last one uses the simulated engine and clock to check what gets logged.
 */
#include "util/EngineOp.h"

#include <gmock/gmock.h>

#include "nmx_sdk/engine.h"
#include "sim/clock.h"
#include "sim/log_capture.h"
#include "sim/telemetry.h"
#include "sim/world.h"
#include "util/Log.h"

namespace {

struct FakeEngine {
    uint32_t setVolume(int32_t) { return result; }
    uint32_t setParameters(const char* json) {
        parameters = json;
        return result;
    }
    uint32_t result = 0;
    std::string parameters;
};

// The second argument is the error that a call returns when engine is null.
EngineRef<FakeEngine> Ref(FakeEngine* engine, tagSDKERR noEngine) {
    return {engine, noEngine, std::source_location::current()};
}

}  // namespace

TEST(EngineOp, AddsAnOffsetToTheEnginesResultCodes) {
    FakeEngine engine;
    engine.result = 7;
    // Call returns the engine's 7 shifted by SDKERR_ENGINE_BASE, so that it cannot be mistaken for
    // an SDK error, while Raw gives back the plain 7.
    const auto call = Ref(&engine, 1).Call(&FakeEngine::setVolume, 3);
    EXPECT_EQ(call, SDKERR_ENGINE_BASE + 7);
    EXPECT_EQ(call.Raw(), 7u);

    // The error for a missing engine does not come from an engine, so no offset is added.
    const auto missing = Ref(nullptr, 1).Call(&FakeEngine::setVolume, 3);
    EXPECT_EQ(missing, 1u);
    EXPECT_EQ(missing.Raw(), 1u);
}

TEST(EngineOp, TracesAndReportsOnlyCallsThatWereMade) {
    sim::ClearTelemetry();
    FakeEngine engine;
    // Both calls leave a trace, whatever the result, but just the one that answers 9 is reported
    // as a failure.
    for (uint32_t result : {0u, 9u}) {
        engine.result = result;
        Ref(&engine, 0).Call(&FakeEngine::setVolume, 3).Trace("volume: %d", 3).ReportFailure("setVolume");
    }
    // With no engine nothing was called, so neither list below may grow.
    Ref(nullptr, 5).Call(&FakeEngine::setVolume, 3).Trace("volume: %d", 3).ReportFailure("setVolume");

    const std::vector<std::string> line{"0", "3", "volume: 3"};
    EXPECT_THAT(sim::TrackCalls("Track_AddTraceApiLog"), testing::ElementsAre(line, line));
    EXPECT_THAT(sim::TrackCalls("track_rtc_error"),
                testing::ElementsAre(std::vector<std::string>{"setVolume", "9", ""}));
}

TEST(EngineOp, SendsSettingsAsOneObjectWithTheirTypes) {
    FakeEngine engine;
    Ref(&engine, 0)
        .SendParams({{"a.text", "x"}, {"b.flag", true}, {"c.nested", EngineObject({{"d.level", 2}})}});
    // The text is quoted, the flag and the number are not, and the nested object stays an object
    // instead of becoming a quoted text.
    EXPECT_EQ(engine.parameters, R"({"a.text":"x","b.flag":true,"c.nested":{"d.level":2}})");
}

/// The log tells what real engines answer, and for which calls the user has to wait.
TEST(EngineOp, LogsWhatAnEngineRefusesAndWhatItIsSlowWith) {
    using namespace std::chrono_literals;
    using sorvik::nmx::ISRTCEngine;
    sim::Clock::TakeOver();
    sim::World::Get().SetManners(
        {.slowCalls = {{"enableLocalVideo 1", 1500ms}, {"enableLocalVideo 0", 1000ms}}});
    const EngineRef engine(createNmxEngine(), SDKERR_SUCCESS, std::source_location::current());
    const sim::LogCapture log;
    // The repeated 7 is logged once, 0 means no refusal, and 8 gets a line of its own.
    for (const int answer : {7, 7, 0, 8}) {
        if (answer) sim::World::Get().RefuseNext("muteLocalVideo", answer);
        engine.Call(&ISRTCEngine::muteLocalVideo, true);
    }
    EXPECT_EQ(log.Count("the engine answers muteLocalVideo with 7"), 1u);
    EXPECT_EQ(log.Count("the engine answers muteLocalVideo with 8"), 1u);
    // With 8 answered in between and 5 seconds gone by, 7 is logged a second time.
    sim::Clock::Advance(5s);
    sim::World::Get().RefuseNext("muteLocalVideo", 7);
    engine.Call(&ISRTCEngine::muteLocalVideo, true);
    EXPECT_EQ(log.Count("the engine answers muteLocalVideo with 7"), 2u);

    engine.Call(&ISRTCEngine::enableLocalVideo, true);
    engine.Call(&ISRTCEngine::enableLocalVideo, false);
    EXPECT_EQ(log.Count("the engine has needed 1500 ms for enableLocalVideo"), 1u);
    // Counts lines for any call, so the one that took 1000 ms has left none; 1500 ms is enough for
    // a line.
    EXPECT_EQ(log.Count("the engine has needed"), 1u);
}
