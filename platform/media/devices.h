#pragma once

#include <algorithm>
#include <atomic>
#include <string>
#include <vector>

#include "media/note.h"
#include "sim/devices.h"

namespace media {

struct Device {
    std::string id;
    std::string name;

    std::string Path() const { return "/dev/" + name; }
};
std::vector<Device> DevicesOf(sim::DeviceKind kind);

/// Writes as many devices as fit into the caller's array.
template <class Record>
uint32_t WriteDevices(sim::DeviceKind kind, Record* records, uint32_t* count) {
    const std::vector<Device> devices = DevicesOf(kind);
    *count = std::min(*count, static_cast<uint32_t>(devices.size()));
    for (uint32_t i = 0; i < *count; ++i) {
        records[i] = {};
        Put(records[i].name, devices[i].name);
        Put(records[i].deviceId, devices[i].id);
        if constexpr (requires { records->devicePath; }) Put(records[i].devicePath, devices[i].Path());
    }
    return 0;
}

/// Volume and mute state of all devices of one kind. They belong to the computer, so both engines share them.
struct Loudness {
    std::atomic<uint32_t> volume{50};
    std::atomic<bool> isMuted{false};
};
Loudness& LoudnessOf(sim::DeviceKind kind);
/// How loud the system plays this application.
Loudness& ApplicationLoudness();

/// Whether the computer has had this device from the start.
bool IsBuiltIn(sim::DeviceKind kind, std::string_view path);

/// An engine that reports devices which are plugged in or removed. It is called on the thread that makes the
/// change, and posts the report to its own thread.
class DeviceListener {
public:
    virtual void OnDevice(sim::DeviceKind kind, const Device& device, bool isPlugged) = 0;
    /// The device in use has failed with this error. 0 means that it works again.
    virtual void OnFault(sim::DeviceKind, uint32_t) {}
    virtual void OnApplicationVolume() {}
    /// The microphone picks up the loudspeaker.
    virtual void OnHowling(bool) {}

protected:
    ~DeviceListener() = default;
};
void AddDeviceListener(DeviceListener& listener);
/// When this returns, the listener is no longer being called.
void RemoveDeviceListener(DeviceListener& listener);

}  // namespace media
