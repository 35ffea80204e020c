#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

/// The seeds of a test that plays a random story: `usual` many, or as many as STORIES in the environment
/// says.
inline auto Stories(int usual) {
    const char* wanted = std::getenv("STORIES");
    return testing::Range(1, 1 + (wanted ? std::atoi(wanted) : usual));
}
