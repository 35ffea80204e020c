/*
 * Checks how a JSON list of device models and the hardware of a computer together lead to a
 * verdict for a kind of business, first as a word and then as a CPU level. The list and the
 * computer may arrive in either order, as each new one is judged against the other. Both tests
 * share one manager whose state outlasts a test, and each begins by expecting no verdict, so each
 * counts on a manager that nothing has filled before.
 */
#include "devicemgr/SpecialDeviceManager.h"

#include <gtest/gtest.h>

#include "devicemgr/DeviceManager.h"

namespace {

// A model fits only if its brand, series and cpu all fit. An empty list fits no computer, "all"
// counts even between other brands, and entries of the wrong type, such as 7 and 3, are passed
// over.
constexpr char kModels[] = R"([
    7,
    {"condition": {"deviceBrand": ["Acme"], "series": [], "cpu": ["all"]}, "business": ["coding"], "judge": "low"},
    {"condition": {"deviceBrand": ["Other", "all", "Third"], "series": ["Book"], "cpu": [3, "i5"]},
     "business": ["coding", "no such thing"], "judge": "middle"},
    {"condition": {"deviceBrand": ["all"], "series": ["all"], "cpu": ["all"]}, "business": ["all"], "judge": "high"},
    {"condition": {"deviceBrand": ["all"], "series": ["all"], "cpu": ["all"]}, "business": ["coding"], "judge": "low"}
])";

tagVeskDeviceInfo Computer(const char* brand, const char* model, const char* cpu) {
    tagVeskDeviceInfo info{};
    strcpy(info.brand, brand);
    strcpy(info.deviceModel, model);
    strcpy(info.cpu, cpu);
    return info;
}

std::string Judgement(uint32_t business) {
    // This value survives when no model fits, so "nothing" stands for no verdict.
    std::string judge = "nothing";
    SpecialDeviceManager::GetInstance().IsSpecialDevice(business, judge);
    return judge;
}

TEST(SpecialDevice, TakesTheFirstModelThatFitsTheComputer) {
    auto& manager = SpecialDeviceManager::GetInstance();
    manager.buildWithJson(kModels);
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CODING), "nothing");  // the computer is not known yet

    manager.DeviceHardWareChanged(Computer("Acme", "Book 3", "Core i5"));
    // Its empty series rules out the first model. The second fits because "Book 3" contains "Book"
    // and "Core i5" contains "i5".
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CODING), "middle");
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CAMERA2), "high");

    manager.DeviceHardWareChanged(Computer("Acme", "Tower", "Core i5"));
    // "Tower" does not contain "Book", so the third model wins. The fourth fits too, but comes too
    // late.
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CODING), "high");

    // A text that is no list of models changes nothing, also when the computer is judged again.
    manager.buildWithJson(R"({"judge": "low"})");
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CODING), "high");
    manager.DeviceHardWareChanged(Computer("Acme", "Tower", "Core i7"));
    EXPECT_EQ(Judgement(QVO_SPECIAL_DEVICE_CODING), "high");
}

TEST(SpecialDevice, ReportsNoLevelForAnUnknownWord) {
    auto& manager = SpecialDeviceManager::GetInstance();
    manager.DeviceHardWareChanged(Computer("Acme", "", ""));
    tagCPU_LEVEL level = CPU_LEVEL_SUPER_LOW;
    EXPECT_FALSE(DeviceManager::JudgeSpecialDevice(QVO_SPECIAL_DEVICE_CODING, &level));
    // Without a verdict the level keeps its old value, whereas the unknown word "High" below
    // resets it to CPU_LEVEL_NONE.
    EXPECT_EQ(level, CPU_LEVEL_SUPER_LOW);

    const std::string all = R"("condition": {"deviceBrand": ["all"], "series": ["all"], "cpu": ["all"]})";
    manager.buildWithJson("[{" + all + R"(, "business": ["coding"], "judge": "low"}])");
    EXPECT_TRUE(DeviceManager::JudgeSpecialDevice(QVO_SPECIAL_DEVICE_CODING, &level));
    EXPECT_EQ(level, CPU_LEVEL_LOW);
    manager.buildWithJson("[{" + all + R"(, "business": ["coding"], "judge": "High"}])");
    EXPECT_FALSE(DeviceManager::JudgeSpecialDevice(QVO_SPECIAL_DEVICE_CODING, &level));
    EXPECT_EQ(level, CPU_LEVEL_NONE);
}

}  // namespace
