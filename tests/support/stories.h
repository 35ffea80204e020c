#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

/// The seeds for a test that plays random stories. The environment variable STORIES replaces the `usual`
/// number.
inline auto StorySeeds(int usual) {
    const char* wanted = std::getenv("STORIES");
    return testing::Range(1, 1 + (wanted ? std::atoi(wanted) : usual));
}
