#pragma once

#include <cstdint>
#include <string>

namespace sim {

enum class DeviceKind : uint32_t { Speaker = 0, Microphone = 1, Camera = 2 };

// The computer's devices. There are two of each kind from the start: "Speaker 1", "Microphone 2" and so on.
// The media engines tell when one comes or goes. Any thread.

void PlugDevice(DeviceKind kind, const std::string& name);
void UnplugDevice(DeviceKind kind, const std::string& name);

/// The device in use fails with an error of the system's, or works again with 0.
void FailDevice(DeviceKind kind, uint32_t error);
/// Somebody sets in the system how loud it plays this application.
void SetApplicationVolume(uint32_t volume, bool isMuted = false);

}  // namespace sim
