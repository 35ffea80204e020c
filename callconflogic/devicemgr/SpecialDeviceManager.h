#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "qvo/capi/media_records.h"

namespace Json {
class Value;
}

/// The application's list of computers that need special settings, and its answers for this computer. Logic
/// thread only.
class SpecialDeviceManager {
public:
    static SpecialDeviceManager& GetInstance();

    /// Replaces the list: a JSON array of models.
    void buildWithJson(const std::string& config);
    void DeviceHardWareChanged(const tagVeskDeviceInfo& info);

    /// Gets the answer for a feature, a bit of tagQvoSpecialDeviceBusinessTypeMask. Returns false if the list
    /// has no answer for this computer.
    bool IsSpecialDevice(uint32_t business, std::string& judge) const;

private:
    struct SpecialDeviceModel {
        std::vector<std::string> deviceBrand;
        std::vector<std::string> series;
        std::vector<std::string> cpu;
        uint32_t business = 0;
        std::string judge;

        bool buildWithJson(const Json::Value& element);
    };

    void RebuildJudgements();
    void buildCacheMap(uint32_t business);

    std::vector<SpecialDeviceModel> m_models;
    std::string m_brand;
    std::string m_cpu;
    std::string m_deviceModel;
    std::map<uint32_t, std::string> m_judgements;
};
