#pragma once

#include <cstdint>
#include <string>

namespace sim {

enum class DeviceKind : uint32_t { Speaker = 0, Microphone = 1, Camera = 2 };

// The computer's devices. At the start there are two of each kind: "Speaker 1", "Microphone 2" and so on. The
// media engines report each device that is plugged in or removed. Any thread may call these functions.

void PlugDevice(DeviceKind kind, const std::string& name);
void UnplugDevice(DeviceKind kind, const std::string& name);

/// How many screens the computer has. They are numbered from 0, and no other screen can be shared.
inline constexpr uint32_t kScreenCount = 4;

/// The device in use fails with this error code of the system. 0 means that it works again.
void FailDevice(DeviceKind kind, uint32_t error);
/// The user changes, in the system's settings, how loud this application is played.
void SetApplicationVolume(uint32_t volume, bool isMuted = false);

}  // namespace sim
