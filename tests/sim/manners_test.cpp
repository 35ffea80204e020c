/*
 * Checks the manners that a test can give the simulated engine: answering 1 although the work is
 * done, answering 1 to a repetition, and taking time for a call.
 */
#include <gtest/gtest.h>

#include "nmx_sdk/engine.h"
#include "oko_os_adapter/vesk.h"
#include "sim/clock.h"
#include "sim/world.h"

TEST(Manners, EngineAnswersWithOneAndDoesItsWork) {
    sorvik::nmx::ISRTCEngine& engine = *createNmxEngine();
    sim::World::Get().SetManners({.answeredWithOne = {"setOriginAudioVolume", "setUserRole 1"},
                                  .areRepetitionsAnsweredWithOne = true});
    EXPECT_EQ(engine.setOriginAudioVolume(30), 1u);
    EXPECT_EQ(engine.getOriginAudioVolume(), 30u);
    EXPECT_EQ(engine.setUserRole(sorvik::nmx::SRTCRoleType{1}), 1u);
    EXPECT_EQ(engine.setUserRole(sorvik::nmx::SRTCRoleType{2}), 0u);
    // Each volume differs from the one before, so the first call of each pair is a change and
    // answers 0, while the second repeats it and answers 1.
    for (const uint32_t volume : {10u, 0u, 10u}) {
        EXPECT_EQ(engine.adjustRecordingVolume(volume), 0u);
        EXPECT_EQ(engine.adjustRecordingVolume(volume), 1u) << "set already";
    }
}

TEST(Manners, SlowCallMovesAStoppedClock) {
    using namespace std::chrono_literals;
    sorvik::nmx::ISRTCEngine& engine = *createNmxEngine();
    // The clock now moves only when the simulation moves it, so the measured times are exact: 1500
    // or 0, without the running time of the test.
    sim::Clock::TakeOver();
    sim::World::Get().SetManners({.slowCalls = {{"setUserRole 2", 1500ms}}});
    const auto timeOf = [&](uint32_t role) {
        const uint64_t begin = VESK_GetSysRunTimeEx();
        (void)engine.setUserRole(sorvik::nmx::SRTCRoleType{role});
        return VESK_GetSysRunTimeEx() - begin;
    };
    EXPECT_EQ(timeOf(1), 0u);
    EXPECT_EQ(timeOf(2), 1500u);
    EXPECT_EQ(timeOf(2), 0u) << "set already";
}
