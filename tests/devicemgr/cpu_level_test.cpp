/*
 * Checks how DeviceManager turns a computer's core count, thread count, frequency and brand into a
 * CPU level. Each test fills a Computer, converts it with Record() and passes the record's address
 * to the manager. The first two tests hand the rules over as JSON and then ask for the level; the
 * last calls a static function and sets no rules. The manager comes from GetInstance(), so rules
 * set by one step stay in force until the next SetCapbilityJudgeConfigJson.
 */
#include <gtest/gtest.h>

#include "devicemgr/DeviceManager.h"

namespace {

// Rows that give {} rely on these defaults, so changing one can flip results: "generation" of at
// least 10 fails here because the brand is an i7-8700, and passes for i7-10510U. Designated
// initializers must follow the order of the fields.
struct Computer {
    uint32_t physicalCore = 4;
    uint32_t threadNum = 8;
    uint32_t cpuFrequency = 3000;
    const char* cpuBrand = "Intel(R) Core(TM) i7-8700 CPU";

    // The copy stops one byte short of the array, so the zero from record{} still ends a brand
    // that is too long.
    tagQvoDeviceInfoForGetCpu Record() const {
        tagQvoDeviceInfoForGetCpu record{};
        record.physicalCore = physicalCore;
        record.threadNum = threadNum;
        record.cpuFrequency = cpuFrequency;
        strncpy(record.cpuBrand, cpuBrand, sizeof record.cpuBrand - 1);
        return record;
    }
};

// Interval brackets include their bound and parentheses exclude it: 4 threads meet [4,8) but not
// (4,8], and 8 threads the reverse. A frequency of 0 meets "greater" than 2000, although 1000 does
// not. A relation given as a plain string instead of a list does not rule the computer out.
TEST(CpuLevel, FollowsTheRulesOfTheApplication) {
    const struct {
        const char* rules;  ///< the rules of one level
        Computer computer;
        bool isMet;
    } kCases[] = {
        {R"j([{}])j", {}, true},
        {R"j([])j", {}, false},
        {R"j([{"mem":{"value":"99","relation":["greater"]}}])j", {}, true},  // is ignored
        // "equal" means that the computer's value, as a text, contains the rule's.
        {R"j([{"physicalCore":{"value":"4","relation":["equal"]}}])j", {.physicalCore = 14}, true},
        {R"j([{"physicalCore":{"value":4,"relation":["not","equal"]}}])j", {.physicalCore = 14}, false},
        {R"j([{"physicalCore":{"value":"4","relation":["greater"]}}])j", {.physicalCore = 4}, false},
        {R"j([{"physicalCore":{"value":"4","relation":["greater","equal"]}}])j", {.physicalCore = 4}, true},
        {R"j([{"physicalCore":{"value":"4","relation":["lesser"]}}])j", {.physicalCore = 4}, false},
        {R"j([{"physicalCore":{"value":"4","relation":["lesser","equal"]}}])j", {.physicalCore = 4}, true},
        {R"j([{"threadCount":{"value":"[4,8)","relation":["interval"]}}])j", {.threadNum = 4}, true},
        {R"j([{"threadCount":{"value":"[4,8)","relation":["interval"]}}])j", {.threadNum = 8}, false},
        {R"j([{"threadCount":{"value":"(4,8]","relation":["interval"]}}])j", {.threadNum = 4}, false},
        {R"j([{"threadCount":{"value":"(4,8]","relation":["interval"]}}])j", {.threadNum = 8}, true},
        {R"j([{"threadCount":{"value":"","relation":["interval"]}}])j", {}, false},
        {R"j([{"cpuFrequency":{"value":"2000","relation":["greater"]}}])j", {.cpuFrequency = 1000}, false},
        {R"j([{"cpuFrequency":{"value":"2000","relation":["greater"]}}])j", {.cpuFrequency = 0}, true},
        {R"j([{"cpuBrand":{"value":["AMD","i7"],"relation":["equal"]}}])j", {}, true},
        {R"j([{"cpuBrand":{"value":["AMD","i7"],"relation":["not","equal"]}}])j", {}, false},
        {R"j([{"cpuBrand":{"value":["AMD","i5"],"relation":["not","equal"]}}])j", {}, true},
        {R"j([{"cpuBrand":{"value":["AMD"],"relation":"equal"}}])j", {}, true},
        {R"j([{"generation":{"value":10,"relation":["greater","equal"]}}])j", {}, false},
        {R"j([{"generation":{"value":10,"relation":["greater","equal"]}}])j",
         {.cpuBrand = "i7-10510U"},
         true},
        {R"j([{"generation":{"value":1,"relation":["lesser"]}}])j", {.cpuBrand = "Ryzen 7"}, true},
        // At least one rule has to be met with all its conditions.
        {R"j([{"physicalCore":{"value":4,"relation":["equal"]},"threadCount":{"value":9,"relation":["equal"]}}])j",
         {},
         false},
        {R"j([{"threadCount":{"value":9,"relation":["equal"]}},{"physicalCore":{"value":4,"relation":["equal"]}}])j",
         {},
         true},
        // These rules have another form than expected.
        {R"j([{"physicalCore":{"value":4}}])j", {}, false},
        {R"j([{"physicalCore":7}])j", {}, false},
        {R"j([{"physicalCore":{"value":{},"relation":["equal"]}}])j", {}, false},
        {R"j([{"physicalCore":{"value":4,"relation":[7]}}])j", {}, false},
        {R"j(["all"])j", {}, false},
        {R"j("all")j", {}, false},
    };
    DeviceManager& manager = DeviceManager::GetInstance();
    for (const auto& [rules, computer, isMet] : kCases) {
        // The rules are pasted in as raw JSON, so each row must be a complete JSON value. Only
        // lowLevel is present, which leaves low or none as the expected results.
        manager.SetCapbilityJudgeConfigJson(R"({"win":{"lowLevel":)" + std::string(rules) + "}}");
        const auto record = computer.Record();
        EXPECT_EQ(manager.GetCpuLevelAfterConfigJudge(&record), isMet ? CPU_LEVEL_LOW : CPU_LEVEL_NONE)
            << rules;
    }
}

TEST(CpuLevel, TakesTheHighestLevelThatFits) {
    DeviceManager& manager = DeviceManager::GetInstance();
    const auto record = Computer().Record();
    // No rules are set yet in this test. If the table test ran before, its last row is still in
    // force, and that row gives no level either.
    EXPECT_EQ(manager.GetCpuLevelAfterConfigJudge(&record), CPU_LEVEL_NONE);
    // An empty rule fits every computer, so all three levels apply and the middle one must win.
    manager.SetCapbilityJudgeConfigJson(R"({"win":{"superLowLevel":[{}],"lowLevel":[{}],"midLevel":[{}]}})");
    EXPECT_EQ(manager.GetCpuLevelAfterConfigJudge(&record), CPU_LEVEL_MIDDLE);
    // Text that cannot be parsed must also drop the earlier rules, or the level would still be
    // middle.
    manager.SetCapbilityJudgeConfigJson("{");
    EXPECT_EQ(manager.GetCpuLevelAfterConfigJudge(&record), CPU_LEVEL_NONE);
    // This is valid JSON, but "win" holds a list where an object with levels is expected.
    manager.SetCapbilityJudgeConfigJson(R"({"win":[1]})");
    EXPECT_EQ(manager.GetCpuLevelAfterConfigJudge(&record), CPU_LEVEL_NONE);
}

// With equal counts the brand decides: 4 cores and 8 threads are high for a Xeon but middle for an
// i5, and 2 cores with 4 threads are middle for an i7 but low for a Celeron.
TEST(CpuLevel, HasDefaultRules) {
    const struct {
        uint32_t cores;
        uint32_t threads;
        const char* brand;
        tagCPU_LEVEL level;
    } kCases[] = {
        {6, 6, "", CPU_LEVEL_HIGH},       {4, 4, "i7", CPU_LEVEL_MIDDLE}, {4, 8, "Xeon", CPU_LEVEL_HIGH},
        {4, 8, "i5", CPU_LEVEL_MIDDLE},   {2, 4, "i7", CPU_LEVEL_MIDDLE}, {2, 2, "i7", CPU_LEVEL_LOW},
        {2, 4, "Celeron", CPU_LEVEL_LOW},
    };
    for (const auto& [cores, threads, brand, level] : kCases) {
        // The frequency is not given, so every row runs with the default of 3000.
        const auto record = Computer{.physicalCore = cores, .threadNum = threads, .cpuBrand = brand}.Record();
        EXPECT_EQ(DeviceManager::GetCpuLevelFromConfig(&record), level) << cores << " " << threads << brand;
    }
}

}  // namespace
