#include <gtest/gtest.h>

#include "nmx_sdk/engine.h"
#include "sim/world.h"

TEST(Manners, EngineAnswersWithOneAndDoesItsWork) {
    sorvik::nmx::ISRTCEngine& engine = *createNmxEngine();
    sim::World::Get().SetManners({.answeredWithOne = {"setOriginAudioVolume", "setUserRole 1"},
                                  .areRepetitionsAnsweredWithOne = true});
    EXPECT_EQ(engine.setOriginAudioVolume(30), 1u);
    EXPECT_EQ(engine.getOriginAudioVolume(), 30u);
    EXPECT_EQ(engine.setUserRole(sorvik::nmx::SRTCRoleType{1}), 1u);
    EXPECT_EQ(engine.setUserRole(sorvik::nmx::SRTCRoleType{2}), 0u);
    for (const uint32_t volume : {10u, 0u, 10u}) {
        EXPECT_EQ(engine.adjustRecordingVolume(volume), 0u);
        EXPECT_EQ(engine.adjustRecordingVolume(volume), 1u) << "set already";
    }
}
