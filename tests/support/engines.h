#pragma once

#include <string>

#include <gtest/gtest.h>

#include "sim/world.h"

inline std::string EngineName(const testing::TestParamInfo<sim::MediaEngine>& engine) {
    return engine.param == sim::MediaEngine::Nmx ? "Nmx" : "Rtc";
}

/// Runs each TEST_P of a suite once for each media engine. GetParam() is the engine.
#define ON_EACH_ENGINE(Suite)                                                                        \
    INSTANTIATE_TEST_SUITE_P(, Suite, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc), \
                             EngineName)

/// For tests of a suite that concern only what the first media engine does.
#define ON_NMX(Suite) INSTANTIATE_TEST_SUITE_P(, Suite, testing::Values(sim::MediaEngine::Nmx), EngineName)
