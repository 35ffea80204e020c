/*
 * Checks the global store of settings, which keeps bytes under numeric ids and reports writes to
 * callbacks. The tests share this store, so they use different ids. They cover sizes that do not
 * fit, callbacks that use the store themselves, and reading while another thread writes.
 */
#include "oko_cfg.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

using testing::ElementsAre;

TEST(Cfg, ReadsAValueOrLeavesTheBufferUnchanged) {
    char buffer[8] = "before";
    EXPECT_NE(OkoGetGlobalCfg(40, buffer, sizeof buffer), 0);
    // 13 characters and the zero do not fit into 8 bytes. The value must not be cut short.
    OkoSetGlobalCfg(40, "a longer name", 14);
    EXPECT_NE(OkoGetGlobalCfg(40, buffer, sizeof buffer), 0);
    EXPECT_STREQ(buffer, "before");
    // Copying just these three bytes over "before" would leave "Annore", so the reader has to add
    // the zero.
    OkoSetGlobalCfg(40, "Ann", 3);  // without the terminating zero
    EXPECT_EQ(OkoGetGlobalCfg(40, buffer, sizeof buffer), 0);
    EXPECT_STREQ(buffer, "Ann");
}

TEST(Cfg, NumbersAreValuesOfFourBytes) {
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(144, 7), 7);
    const int32_t flag = 1;
    OkoSetGlobalCfg(144, &flag, sizeof flag);
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(144, 7), 1);
    // Two bytes are not a number, so the default is returned again.
    OkoSetGlobalCfg(144, "x", 2);
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(144, 7), 7);
}

std::vector<int32_t> g_seen;

// Writes and reads the store. It would hang if the store held a lock during this call.
void OnChanged(uint32_t id, const void* value, uint32_t size) {
    ASSERT_EQ(size, sizeof(int32_t));
    g_seen.push_back(*static_cast<const int32_t*>(value));
    OkoSetGlobalInt32Cfg(id + 1, OkoGetGlobalInt32CfgWithDefVal(id, 0));
    OkoGlobalCfgAddCallback(id + 2, OnChanged);
}

TEST(Cfg, EveryWriteIsReportedOnce) {
    OkoGlobalCfgAddCallback(129, OnChanged);
    // A second registration of the same function must not double the reports, whereas writing an
    // equal value again is reported.
    OkoGlobalCfgAddCallback(129, OnChanged);
    OkoSetGlobalInt32Cfg(129, 5);
    OkoSetGlobalInt32Cfg(129, 5);
    OkoSetGlobalInt32Cfg(200, 6);
    EXPECT_THAT(g_seen, ElementsAre(5, 5));
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(130, 0), 5);
}

TEST(Cfg, ReadersNeverSeeHalfAValue) {
    std::atomic<bool> isDone{false};
    std::thread writer([&] {
        for (int i = 0; i < 20000; ++i) {
            // Repeats a single letter, so a mixture of two values shows: i = 27 gives 28 times
            // 'b'. The longest has 60 letters and fits into the reader's 64 bytes.
            const std::string value(1 + i % 60, static_cast<char>('a' + i % 60 % 26));
            OkoSetGlobalCfg(34, value.c_str(), static_cast<uint32_t>(value.size() + 1));
        }
        isDone = true;
    });
    while (!isDone) {
        char text[64] = "";
        OkoGetGlobalCfg(34, text, sizeof text);
        const std::string value = text;
        // Also holds for the empty text that is read before the first write.
        ASSERT_EQ(value.find_first_not_of(value.substr(0, 1)), value.npos);
    }
    writer.join();
}

}  // namespace
