#include "media/devices.h"

#include <map>
#include <mutex>

#include "sim/nmx.h"

using sim::DeviceKind;

namespace media {
namespace {

using Names = std::map<DeviceKind, std::vector<std::string>>;
const Names& BuiltIn() {
    static const auto& names = *new Names{{DeviceKind::Speaker, {"Speaker 1", "Speaker 2"}},
                                          {DeviceKind::Microphone, {"Microphone 1", "Microphone 2"}},
                                          {DeviceKind::Camera, {"Camera 1", "Camera 2"}}};
    return names;
}

struct Computer {
    std::mutex mutex;
    Names names = BuiltIn();
    std::map<DeviceKind, Loudness> loudness;
    std::vector<DeviceListener*> listeners;
};

Computer& GetComputer() {
    static auto& computer = *new Computer;
    return computer;
}

Device Named(const std::string& name) {
    return {"id:" + name, name};
}

void Change(DeviceKind kind, const std::string& name, bool isPlugged) {
    Computer& computer = GetComputer();
    const std::lock_guard lock(computer.mutex);
    std::vector<std::string>& names = computer.names[kind];
    std::erase(names, name);
    if (isPlugged) names.push_back(name);
    for (DeviceListener* listener : computer.listeners) listener->OnDevice(kind, Named(name), isPlugged);
}

}  // namespace

std::vector<Device> DevicesOf(DeviceKind kind) {
    Computer& computer = GetComputer();
    const std::lock_guard lock(computer.mutex);
    std::vector<Device> devices;
    for (const std::string& name : computer.names[kind]) devices.push_back(Named(name));
    return devices;
}

Loudness& LoudnessOf(DeviceKind kind) {
    Computer& computer = GetComputer();
    const std::lock_guard lock(computer.mutex);
    return computer.loudness[kind];
}

Loudness& ApplicationLoudness() {
    static auto& loudness = *new Loudness;
    return loudness;
}

bool IsBuiltIn(DeviceKind kind, std::string_view path) {
    return std::ranges::any_of(BuiltIn().at(kind),
                               [&](const std::string& name) { return Named(name).Path() == path; });
}

void AddDeviceListener(DeviceListener& listener) {
    const std::lock_guard lock(GetComputer().mutex);
    GetComputer().listeners.push_back(&listener);
}
void RemoveDeviceListener(DeviceListener& listener) {
    const std::lock_guard lock(GetComputer().mutex);
    std::erase(GetComputer().listeners, &listener);
}

}  // namespace media

void sim::PlugDevice(DeviceKind kind, const std::string& name) {
    media::Change(kind, name, true);
}
void sim::UnplugDevice(DeviceKind kind, const std::string& name) {
    media::Change(kind, name, false);
}
void sim::FailDevice(DeviceKind kind, uint32_t error) {
    media::Computer& computer = media::GetComputer();
    const std::lock_guard lock(computer.mutex);
    for (media::DeviceListener* listener : computer.listeners) listener->OnFault(kind, error);
}
void sim::Howl(bool isOn) {
    media::Computer& computer = media::GetComputer();
    const std::lock_guard lock(computer.mutex);
    for (media::DeviceListener* listener : computer.listeners) listener->OnHowling(isOn);
}
void sim::SetApplicationVolume(uint32_t volume, bool isMuted) {
    media::ApplicationLoudness().volume = volume;
    media::ApplicationLoudness().isMuted = isMuted;
    media::Computer& computer = media::GetComputer();
    const std::lock_guard lock(computer.mutex);
    for (media::DeviceListener* listener : computer.listeners) listener->OnApplicationVolume();
}
