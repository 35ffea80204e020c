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

/// The caller's array gets as many as fit into it.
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

/// Volume and mute state of all devices of one kind. The computer's, whichever engine is asked.
struct Loudness {
    std::atomic<uint32_t> volume{50};
    std::atomic<bool> isMuted{false};
};
Loudness& LoudnessOf(sim::DeviceKind kind);
/// How loud the system plays this application.
Loudness& ApplicationLoudness();

/// Whether the device has been part of the computer from the start.
bool IsBuiltIn(sim::DeviceKind kind, std::string_view path);

/// An engine that tells of devices which come and go. It is asked on the thread that changes them, and posts.
class DeviceListener {
public:
    virtual void OnDevice(sim::DeviceKind kind, const Device& device, bool isPlugged) = 0;
    /// The device in use; 0 when it works again.
    virtual void OnFault(sim::DeviceKind, uint32_t) {}
    virtual void OnApplicationVolume() {}
    /// The loudspeaker sounds back through the microphone.
    virtual void OnHowling(bool) {}

protected:
    ~DeviceListener() = default;
};
void AddDeviceListener(DeviceListener& listener);
/// When it returns, the listener is not being told.
void RemoveDeviceListener(DeviceListener& listener);

}  // namespace media
