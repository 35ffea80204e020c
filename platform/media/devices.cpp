#include "media/devices.h"

#include <map>
#include <mutex>

using sim::DeviceKind;

namespace media {
namespace {

struct Computer {
    std::mutex mutex;
    std::map<DeviceKind, std::vector<std::string>> names{
        {DeviceKind::Speaker, {"Speaker 1", "Speaker 2"}},
        {DeviceKind::Microphone, {"Microphone 1", "Microphone 2"}},
        {DeviceKind::Camera, {"Camera 1", "Camera 2"}}};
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
