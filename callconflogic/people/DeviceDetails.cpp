/*
 * Keeps the device lists and the chosen devices, and times the virtual background. Reading an
 * incomplete list asks the engine first, so even a size check may cause a listing. A choice is
 * stored with id and name, from which Find works out its present index.
 */
#include "people/DeviceDetails.h"

#include "msgcenter/EngineFollower.h"
#include "telemetry/UtEventNotify.h"

namespace {

bool g_isPluginTimed = false;

}  // namespace

DeviceList::operator const std::vector<DeviceBaseInfo>&() const {
    if (!m_isComplete) EngineFollower::Get().ListDevices(m_deviceType);
    return m_devices;
}

void DeviceList::Set(std::vector<DeviceBaseInfo> devices, bool isComplete) {
    m_devices = std::move(devices);
    m_isComplete = isComplete;
}

void DeviceBaseDetail::Forget() {
    deviceList.Set({}, false);
    m_choice.reset();
}

void DeviceBaseDetail::Use(uint32_t index) {
    // An index past the end clears the choice, so Find then returns nothing.
    if (index >= deviceList.size()) return m_choice.reset();
    m_choice = {index, deviceList[index].deviceId, deviceList[index].name};
}

std::optional<uint32_t> DeviceBaseDetail::Find() const {
    if (!m_choice) return std::nullopt;
    const std::vector<DeviceBaseInfo>& devices = deviceList;
    const auto isSame = [&](const DeviceBaseInfo& device) {
        return device.deviceId == m_choice->deviceId && device.name == m_choice->name;
    };
    // The old index is tried first, so that among identical entries the chosen one wins. If the
    // device has moved from 2 to 0, the search below returns 0.
    if (m_choice->index < devices.size() && isSame(devices[m_choice->index])) return m_choice->index;
    if (const auto same = FindDevice(devices, isSame)) return same;
    // The other media engine may have other ids. Of two devices with the same name, the device at the old
    // index is meant.
    const auto hasSameName = [&](const DeviceBaseInfo& device) { return device.name == m_choice->name; };
    if (m_choice->index < devices.size() && hasSameName(devices[m_choice->index])) return m_choice->index;
    return FindDevice(devices, hasSameName);
}

DeviceState& GetDevices() {
    static auto& devices = *new DeviceState;
    return devices;
}

void StartPluginTiming() {
    // The exchange returns the earlier value, so only the first start after a finish sends the
    // event.
    if (std::exchange(g_isPluginTimed, true)) return;
    UtEventNotify::StartUtEvent("ut_index_sdk_plugin_info_using_time");
}
void FinishPluginTiming() {
    if (std::exchange(g_isPluginTimed, false)) UtEventNotify::AddUtEventPluginInfoUsingTime();
}
