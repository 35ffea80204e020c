// DeviceManager: the performance level of this computer, by the application's rules. Each level has a list of
// rules, of which one must hold. A rule is an object of conditions, each {"value": ..., "relation": [...]},
// which must all hold.

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

#include "devicemgr/DeviceManager.h"
#include "oko_commonlib/string_helper.h"
#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

// Compares the processor figures of a computer with rules from a JSON text and returns the first
// level that has a matching rule. SetCapbilityJudgeConfigJson fills m_capbilityJudgeConfig, and
// until that holds an object GetCpuLevelAfterConfigJudge answers CPU_LEVEL_NONE. CheckMatchForWin
// walks through the rules of a level; JudgeRelation turns the words of a condition into a
// Relation, and GetCaculateRes applies it. Numbers travel as text, so one comparison serves both
// numbers and names. GetCpuLevelFromConfig stands apart and uses fixed thresholds without any
// JSON.
enum class Relation {
    NotContains,
    Contains,
    Greater,
    GreaterOrEqual,
    Lesser,
    LesserOrEqual,
    Interval,
    Invalid,
};

/// The relation depends on the first word, and on whether others follow: ["greater", "equal"].
Relation JudgeRelation(const Json::Value& relation) {
    // Invalid marks a form that is not accepted: "equal" must stand alone, and "not" must be
    // followed by another word.
    static constexpr struct {
        std::string_view word;
        Relation alone;
        Relation followed;
    } kWords[] = {
        {"equal", Relation::Contains, Relation::Invalid},
        {"not", Relation::Invalid, Relation::NotContains},
        {"greater", Relation::Greater, Relation::GreaterOrEqual},
        {"lesser", Relation::Lesser, Relation::LesserOrEqual},
        {"interval", Relation::Interval, Relation::Invalid},
    };
    if (!relation.isArray() || relation.empty() || !relation[0].isString()) return Relation::Invalid;
    const std::string first = relation[0].asString();
    const auto* row = std::ranges::find(kWords, first, [](const auto& row) { return row.word; });
    if (row == std::end(kWords)) return Relation::Invalid;
    // Only the count matters, as the second word is not read: "greater" followed by any word gives
    // GreaterOrEqual.
    return relation.size() == 1 ? row->alone : row->followed;
}

uint32_t ToNumber(std::string_view text) {
    // Text from which StringToInt gets no value counts as 0, so the comparison still takes place,
    // with 0.
    return static_cast<uint32_t>(StringHelper::StringToInt(text).value_or(0));
}

/// An interval is written as "[4,8)": a square bracket includes the bound.
bool CheckInterval(uint32_t value, std::string_view interval) {
    // With fewer than two characters, size() - 2 below would wrap around.
    if (interval.size() < 2) return false;
    const std::string_view bounds = interval.substr(1, interval.size() - 2);
    const size_t comma = bounds.rfind(',');
    const std::string_view before = comma == bounds.npos ? "" : bounds.substr(0, comma);
    // For "[4,8)" bounds is "4,8", which gives 4 and 8. Here rfind finds no further comma, and
    // npos + 1 is 0, so the whole part is read. "[1,4,8)" also gives 4 and 8, because the last two
    // numbers count. Without a comma, "[8]" gives 0 and 8.
    const uint32_t lower = ToNumber(before.substr(before.rfind(',') + 1));
    const uint32_t upper = ToNumber(bounds.substr(comma + 1));

    const char first = interval.front();
    const char last = interval.back();
    // Each end needs a bracket of its own kind, or the result is false. "[4,8)" accepts 4 and 7
    // and refuses 8.
    return ((first == '(' && value > lower) || (first == '[' && value >= lower)) &&
           ((last == ')' && value < upper) || (last == ']' && value <= upper));
}

/// Whether the computer's value has this relation to the configured one. "equal" means that it contains the
/// configured text.
bool GetCaculateRes(std::string_view value, std::string_view configured, Relation relation) {
    // An empty configured text is found in every value, so "equal" then holds and "not" fails.
    const bool contains = value.find(configured) != value.npos;
    switch (relation) {
        case Relation::NotContains:
            return !contains;
        case Relation::Contains:
            return contains;
        case Relation::Greater:
            return ToNumber(value) > ToNumber(configured);
        case Relation::GreaterOrEqual:
            return ToNumber(value) >= ToNumber(configured);
        case Relation::Lesser:
            return ToNumber(value) < ToNumber(configured);
        case Relation::LesserOrEqual:
            return ToNumber(value) <= ToNumber(configured);
        case Relation::Interval:
            return CheckInterval(ToNumber(value), configured);
        // Leaves the switch for the error below. As there is no default, a compiler can warn when
        // a new Relation has no case.
        case Relation::Invalid:
            break;
    }
    LOG(Error) << "invalid relation";
    return false;
}

/// Returns a text, or a number as a text.
std::optional<std::string> ScalarText(const Json::Value& value) {
    // The type is tested first because asString fails on an array or an object. Callers take the
    // empty result as a condition that does not hold.
    if (!value.isString() && !value.isNumeric()) return std::nullopt;
    return value.asString();
}

bool IsCondition(const Json::Value& condition) {
    // The test for an object must come first, as jsoncpp allows access by key only on an object or
    // null. An absent member reads as null, so absent and null are treated alike.
    return condition.isObject() && !condition["value"].isNull() && !condition["relation"].isNull();
}

bool CheckNumberMatch(uint32_t value, const Json::Value& condition) {
    // An incomplete condition fails its rule and is not skipped.
    if (!IsCondition(condition)) return false;
    const auto configured = ScalarText(condition["value"]);
    return configured &&
           GetCaculateRes(std::to_string(value), *configured, JudgeRelation(condition["relation"]));
}

/// Whether the text contains one of the configured words, or with "not" none of them.
bool CheckArrayMatch(std::string_view text, const Json::Value& condition) {
    if (!IsCondition(condition)) return false;
    const Relation relation = JudgeRelation(condition["relation"]);
    // Other relations, also an unreadable one, put no limit on a text. For numbers an unreadable
    // relation makes the condition fail.
    if (relation != Relation::Contains && relation != Relation::NotContains) return true;

    const Json::Value noWords;
    // A value that is not a list counts as an empty one: "equal" then fails, and "not" holds.
    const Json::Value& words = condition["value"].isArray() ? condition["value"] : noWords;
    const auto holds = [&](const Json::Value& word) {
        const auto configured = ScalarText(word);
        // A word that is neither text nor number holds for neither relation, so a single one makes
        // a "not" list fail.
        return configured && GetCaculateRes(text, *configured, relation);
    };
    return relation == Relation::Contains ? std::any_of(words.begin(), words.end(), holds)
                                          : std::all_of(words.begin(), words.end(), holds);
}

/// Returns the thousands of the model number, for example 8 for an "i7-8700".
uint32_t GetGenerationByCpuBrand(std::string_view cpuBrand) {
    const size_t dash = cpuBrand.find('-');
    if (dash == cpuBrand.npos) return 0;
    // strtoul stops at the first character that is no digit: "i7-8700K" gives 8700 and then 8,
    // "i5-10400" gives 10. It returns 0 if no digits follow the first dash.
    const uint32_t generation =
        std::strtoul(std::string(cpuBrand.substr(dash + 1)).c_str(), nullptr, 10) / 1000;
    LOG(Info) << "generation: " << generation;
    return generation;
}

bool CheckMatchForWin(const tagQvoDeviceInfoForGetCpu& device, const Json::Value& rules) {
    if (!rules.isArray()) return false;
    const std::string_view cpuBrand = copying::TextOf(device.cpuBrand);
    const uint32_t generation = GetGenerationByCpuBrand(cpuBrand);

    return std::any_of(rules.begin(), rules.end(), [&](const Json::Value& rule) {
        if (!rule.isObject()) return false;
        const auto holds = [&](const char* key, uint32_t value) {
            // A key that is absent sets no limit, so a rule without any of these keys matches
            // every computer.
            return !rule.isMember(key) || CheckNumberMatch(value, rule[key]);
        };
        return holds("physicalCore", device.physicalCore) && holds("threadCount", device.threadNum) &&
               (device.cpuFrequency == 0 || holds("cpuFrequency", device.cpuFrequency)) &&
               (!rule.isMember("cpuBrand") || CheckArrayMatch(cpuBrand, rule["cpuBrand"])) &&
               holds("generation", generation);
    });
}

}  // namespace

void DeviceManager::SetCapbilityJudgeConfigJson(const std::string& config) {
    const bool isParsed = commonutil::PublicUtil::SafeParseJson(config, m_capbilityJudgeConfig);
    // JSON of another type is only logged here. GetCpuLevelAfterConfigJudge tests for an object
    // again before it reads a key.
    if (isParsed && !m_capbilityJudgeConfig.isObject()) LOG(Error) << "json m_capbilityJudgeConfig failed!";
}

tagCPU_LEVEL DeviceManager::GetCpuLevelAfterConfigJudge(const tagQvoDeviceInfoForGetCpu* deviceInfo) const {
    if (!deviceInfo) {
        LOG(Error) << "GetCpuLevelAfterConfigJudge fail, param is nullptr";
        return CPU_LEVEL_NONE;
    }
    if (!m_capbilityJudgeConfig.isObject()) {
        LOG(Warn) << "m_capbilityJudgeConfig is not ready";
        return CPU_LEVEL_NONE;
    }
    LOG(Info) << "device is Win, physicalCore = " << deviceInfo->physicalCore
              << ", threadNum = " << deviceInfo->threadNum
              << ", cpuBrand = " << copying::TextOf(deviceInfo->cpuBrand)
              << ", cpuFrequency = " << deviceInfo->cpuFrequency;

    // The order decides: a computer that fits rules of both "highLevel" and "lowLevel" is high.
    static constexpr std::pair<const char*, tagCPU_LEVEL> kLevels[] = {
        {"highLevel", CPU_LEVEL_HIGH},
        {"midLevel", CPU_LEVEL_MIDDLE},
        {"lowLevel", CPU_LEVEL_LOW},
        {"superLowLevel", CPU_LEVEL_SUPER_LOW}};
    // Access to a const value adds nothing to the configuration. An absent "win" reads as null and
    // ends in CPU_LEVEL_NONE, and an absent level simply has no match.
    const Json::Value& rules = m_capbilityJudgeConfig["win"];
    if (!rules.isObject()) return CPU_LEVEL_NONE;
    for (const auto& [key, level] : kLevels) {
        if (CheckMatchForWin(*deviceInfo, rules[key])) return level;
    }
    return CPU_LEVEL_NONE;
}

tagCPU_LEVEL DeviceManager::GetCpuLevelFromConfig(const tagQvoDeviceInfoForGetCpu* deviceInfo) {
    if (!deviceInfo) return CPU_LEVEL_NONE;
    const std::string_view cpuBrand = copying::TextOf(deviceInfo->cpuBrand);
    const bool isI7 = cpuBrand.find("i7") != cpuBrand.npos;
    const bool isXeon = cpuBrand.find("Xeon") != cpuBrand.npos;

    if (deviceInfo->physicalCore > 4) return CPU_LEVEL_HIGH;
    if (deviceInfo->physicalCore == 4) {
        // An i7 or Xeon with 4 cores and 8 threads is high. With 4 threads, or under another
        // brand, 4 cores are middle.
        return deviceInfo->threadNum >= 8 && (isI7 || isXeon) ? CPU_LEVEL_HIGH : CPU_LEVEL_MIDDLE;
    }
    // Below 4 cores only an i7 can reach middle, for example with 2 cores and 4 threads. A Xeon is
    // low here.
    return deviceInfo->threadNum >= 4 && isI7 ? CPU_LEVEL_MIDDLE : CPU_LEVEL_LOW;
}
