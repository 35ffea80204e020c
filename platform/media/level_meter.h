#pragma once

#include "media/pulse.h"
#include "media/room.h"
#include "sim/devices.h"

namespace media {

/// Reports regularly how loud a device is, from 0 to 100. In a room, this is the sound that goes through it.
/// Outside of a room, the values are those of a user who tries the device. Any thread.
class LevelMeter {
public:
    using Tell = std::function<void(uint32_t level)>;
    LevelMeter(Room& room, sim::DeviceKind device, sim::EventThread& thread, Tell tell);

    void Start(std::chrono::milliseconds interval) { m_pulse.Start(interval); }
    void Stop() { m_pulse.Stop(); }

private:
    uint32_t Measure();

    Room& m_room;
    const sim::DeviceKind m_device;
    uint32_t m_beats = 0;
    Pulse m_pulse;
};

}  // namespace media
