#include "media/level_meter.h"

#include <algorithm>

namespace media {

LevelMeter::LevelMeter(Room& room, sim::DeviceKind device, sim::EventThread& thread, Tell tell)
    : m_room(room), m_device(device), m_pulse(thread, [this, tell = std::move(tell)] { tell(Measure()); }) {}

uint32_t LevelMeter::Measure() {
    constexpr uint32_t kTrialLevels[] = {20, 40, 60, 40};
    const RoomMedia flow = m_room.Look();
    if (flow.roomId.empty()) return kTrialLevels[m_beats++ % std::size(kTrialLevels)];
    if (m_device == sim::DeviceKind::Microphone) return flow.user.volume;
    uint32_t loudest = 0;
    for (const Voice& voice : flow.voices) loudest = std::max(loudest, voice.volume);
    return loudest;
}

}  // namespace media
