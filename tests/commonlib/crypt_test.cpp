#include "oko_commonlib/crypt.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

/// Other threads may still need random numbers after the main thread has returned from `main`.
TEST(Random, WorksUntilTheProcessHasEnded) {
    const auto exit = [] {
        std::atexit([] {
            char bytes[16];
            std::_Exit(OKO_CPYPT_RealRandom(bytes, sizeof bytes) == 0 ? 10 : 11);
        });
        char bytes[16];
        (void)OKO_CPYPT_RealRandom(bytes, sizeof bytes);
        std::exit(12);
    };
    EXPECT_EXIT(exit(), testing::ExitedWithCode(10), "");
}

}  // namespace
