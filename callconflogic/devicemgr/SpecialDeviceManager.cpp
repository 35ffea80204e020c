/*
 * Matches a JSON list of models against this computer's brand, model and CPU, and keeps the
 * answers in a map. The list and the hardware data may arrive in either order: both entry points
 * store their input and then rebuild the whole map, so a later question is a plain lookup. For one
 * feature, the first model in list order that has the feature's bit and meets all three conditions
 * gives the answer.
 */
#include "devicemgr/SpecialDeviceManager.h"

#include <algorithm>

#include <json/value.h>

#include "qvo/capi/display_records.h"
#include "qvo_utils/public_util.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

constexpr char kAll[] = "all";
// A feature outside this list gets no judgement, even if a model's "business" names it.
constexpr uint32_t kJudgedFeatures[] = {QVO_SPECIAL_DEVICE_VIRTUAL_BACKGROUND,
                                        QVO_SPECIAL_DEVICE_VIDEO_H264_HARDWARE, QVO_SPECIAL_DEVICE_CAMERA2,
                                        QVO_SPECIAL_DEVICE_CODING};

/// Returns the texts of an array. If "all" is one of them, only that is returned, because it stands for
/// everything.
std::vector<std::string> TextList(const Json::Value& array) {
    std::vector<std::string> texts;
    // A missing or wrongly typed condition gives an empty list. IsMet finds no word in it, so such
    // a model matches no computer; a condition that does not matter has to say "all".
    if (!array.isArray()) return texts;
    for (const Json::Value& element : array) {
        if (!element.isString()) continue;
        if (element.asString() == kAll) return {kAll};
        texts.push_back(element.asString());
    }
    return texts;
}

/// Whether the text contains one of the words. An empty word is in every text.
bool IsMet(const std::vector<std::string>& words, const std::string& text) {
    // The comparison is a case-sensitive search for a part of the text: "X1" is met by "Model
    // X13", but "x1" is not.
    return std::ranges::any_of(
        words, [&](const std::string& word) { return word == kAll || text.find(word) != text.npos; });
}

}  // namespace

SpecialDeviceManager& SpecialDeviceManager::GetInstance() {
    static auto& instance = *new SpecialDeviceManager;
    return instance;
}

void SpecialDeviceManager::buildWithJson(const std::string& config) {
    Json::Value models;
    // Both checks come before the old list is cleared, so a faulty text leaves the earlier models
    // and judgements in force.
    if (!commonutil::PublicUtil::SafeParseJson(config, models)) {
        LOG(Error) << "parse json failed";
        return;
    }
    if (!models.isArray()) {
        LOG(Error) << "json is not array";
        return;
    }
    m_models.clear();
    for (const Json::Value& element : models) {
        SpecialDeviceModel model;
        // An element that is not an object is skipped, and the rest of the list still counts.
        if (model.buildWithJson(element)) m_models.push_back(std::move(model));
    }
    RebuildJudgements();
}

bool SpecialDeviceManager::SpecialDeviceModel::buildWithJson(const Json::Value& element) {
    // Has to come before the reads by name below, which JsonCpp does not permit on a value such as
    // a number or a text.
    if (!element.isObject()) {
        LOG(Error) << "json is not object";
        return false;
    }
    if (const Json::Value& condition = element["condition"]; condition.isObject()) {
        deviceBrand = TextList(condition["deviceBrand"]);
        series = TextList(condition["series"]);
        cpu = TextList(condition["cpu"]);
    }
    if (element["business"].isArray()) {
        for (const Json::Value& name : element["business"]) {
            if (!name.isString()) continue;
            // An unknown name adds 0, so it changes nothing. Several names combine into one mask,
            // which lets a single model answer for several features.
            business |= tables::Find(tables::kDeviceFeatures, std::string_view(name.asString())).value_or(0);
        }
    }
    // Without this member the judgement stays an empty text, and a match still counts as an
    // answer.
    if (element["judge"].isString()) judge = element["judge"].asString();
    return true;
}

void SpecialDeviceManager::DeviceHardWareChanged(const tagVeskDeviceInfo& info) {
    const std::string_view brand = copying::TextOf(info.brand);
    const std::string_view cpu = copying::TextOf(info.cpu);
    const std::string_view deviceModel = copying::TextOf(info.deviceModel);
    LOG(Info) << "device hardware changed from brand:" << m_brand << " deviceModel:" << m_deviceModel
              << " cpu:" << m_cpu << " to brand: " << brand << " deviceModel:" << deviceModel
              << " cpu:" << cpu;
    // The assignments copy the texts, so nothing here refers to `info` after the call.
    m_brand = brand;
    m_cpu = cpu;
    m_deviceModel = deviceModel;
    RebuildJudgements();
}

void SpecialDeviceManager::RebuildJudgements() {
    m_judgements.clear();
    for (const uint32_t business : kJudgedFeatures) buildCacheMap(business);
}

void SpecialDeviceManager::buildCacheMap(uint32_t business) {
    // This check keeps models that say "all" three times from matching before the hardware is
    // known. One known text is enough to go on; an empty one can then still be met by "all".
    if (m_brand.empty() && m_cpu.empty() && m_deviceModel.empty()) {
        LOG(Info) << "has no hardware info";
        return;
    }
    for (const SpecialDeviceModel& model : m_models) {
        if (!(model.business & business)) continue;
        const bool brandMet = IsMet(model.deviceBrand, m_brand);
        const bool deviceModelMet = IsMet(model.series, m_deviceModel);
        const bool cpuMet = IsMet(model.cpu, m_cpu);
        LOG(Info) << "check business " << business << " condition brandMet:" << brandMet
                  << " deviceModelMet:" << deviceModelMet << " cpuMet:" << cpuMet;
        if (brandMet && deviceModelMet && cpuMet) {
            LOG(Info) << "judge success with " << model.judge;
            // The first match wins, so a special model has to stand before a general one in the
            // list.
            m_judgements[business] = model.judge;
            return;
        }
    }
}

bool SpecialDeviceManager::IsSpecialDevice(uint32_t business, std::string& judge) const {
    // The key is a single feature's bit. A mask of two features finds nothing, and `judge` keeps
    // its earlier value.
    const auto judgement = m_judgements.find(business);
    if (judgement == m_judgements.end()) return false;
    judge = judgement->second;
    return true;
}
