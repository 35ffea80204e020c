#include "media/devices.h"

#include <map>
#include <mutex>

#include "sim/nmx.h"

using sim::DeviceKind;

namespace media {
namespace {

using Names = std::map<DeviceKind, std::vector<std::string>>;
const Names& BuiltInNames() {
    static const auto& names = *new Names{{DeviceKind::Speaker, {"Speaker 1", "Speaker 2"}},
                                          {DeviceKind::Microphone, {"Microphone 1", "Microphone 2"}},
                                          {DeviceKind::Camera, {"Camera 1", "Camera 2"}}};
    return names;
}

/// The devices that are plugged in, and the engines that are told of changes.
struct DeviceRegistry {
    std::mutex mutex;
    Names names = BuiltInNames();
    std::map<DeviceKind, Loudness> loudness;
    std::vector<DeviceListener*> listeners;
};

DeviceRegistry& GetRegistry() {
    static auto& registry = *new DeviceRegistry;
    return registry;
}

Device DeviceNamed(const std::string& name) {
    return {"id:" + name, name};
}

void SetPlugged(DeviceKind kind, const std::string& name, bool isPlugged) {
    DeviceRegistry& registry = GetRegistry();
    const std::lock_guard lock(registry.mutex);
    std::vector<std::string>& names = registry.names[kind];
    std::erase(names, name);
    if (isPlugged) names.push_back(name);
    for (DeviceListener* listener : registry.listeners)
        listener->OnDevice(kind, DeviceNamed(name), isPlugged);
}

}  // namespace

std::vector<Device> DevicesOf(DeviceKind kind) {
    DeviceRegistry& registry = GetRegistry();
    const std::lock_guard lock(registry.mutex);
    std::vector<Device> devices;
    for (const std::string& name : registry.names[kind]) devices.push_back(DeviceNamed(name));
    return devices;
}

Loudness& LoudnessOf(DeviceKind kind) {
    DeviceRegistry& registry = GetRegistry();
    const std::lock_guard lock(registry.mutex);
    return registry.loudness[kind];
}

Loudness& ApplicationLoudness() {
    static auto& loudness = *new Loudness;
    return loudness;
}

bool IsBuiltIn(DeviceKind kind, std::string_view path) {
    return std::ranges::any_of(BuiltInNames().at(kind),
                               [&](const std::string& name) { return DeviceNamed(name).Path() == path; });
}

void AddDeviceListener(DeviceListener& listener) {
    const std::lock_guard lock(GetRegistry().mutex);
    GetRegistry().listeners.push_back(&listener);
}
void RemoveDeviceListener(DeviceListener& listener) {
    const std::lock_guard lock(GetRegistry().mutex);
    std::erase(GetRegistry().listeners, &listener);
}

}  // namespace media

void sim::PlugDevice(DeviceKind kind, const std::string& name) {
    media::SetPlugged(kind, name, true);
}
void sim::UnplugDevice(DeviceKind kind, const std::string& name) {
    media::SetPlugged(kind, name, false);
}
void sim::FailDevice(DeviceKind kind, uint32_t error) {
    media::DeviceRegistry& registry = media::GetRegistry();
    const std::lock_guard lock(registry.mutex);
    for (media::DeviceListener* listener : registry.listeners) listener->OnFault(kind, error);
}
void sim::Howl(bool isOn) {
    media::DeviceRegistry& registry = media::GetRegistry();
    const std::lock_guard lock(registry.mutex);
    for (media::DeviceListener* listener : registry.listeners) listener->OnHowling(isOn);
}
void sim::SetApplicationVolume(uint32_t volume, bool isMuted) {
    media::ApplicationLoudness().volume = volume;
    media::ApplicationLoudness().isMuted = isMuted;
    media::DeviceRegistry& registry = media::GetRegistry();
    const std::lock_guard lock(registry.mutex);
    for (media::DeviceListener* listener : registry.listeners) listener->OnApplicationVolume();
}
