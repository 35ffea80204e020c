/*
 * Checks that reported misuse fails the running test, even from another thread, unless a
 * ProvokedMisuse object is alive; that object collects the reports instead.
 */
#include <gtest/gtest-spi.h>

#include <thread>

#include "support/misuse.h"

TEST(Misuse, FailsTheTestThatCausesItOnAnyThread) {
    EXPECT_NONFATAL_FAILURE(sim::ReportMisuse("leave_conf with handle 0"), "leave_conf with handle 0");
    EXPECT_NONFATAL_FAILURE_ON_ALL_THREADS(std::thread([] { sim::ReportMisuse("released twice"); }).join(),
                                           "released twice");
}

TEST(Misuse, DoesNotFailATestThatExpectsIt) {
    const ProvokedMisuse misuse;
    sim::ReportMisuse("released twice");
    EXPECT_EQ(misuse.Reports(), std::vector<std::string>{"released twice"});
}
