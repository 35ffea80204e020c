#pragma once

#include <atomic>
#include <cstdint>

/// The sound level of the microphone or the loudspeaker. The engines measure it all the time. Only changes
/// are passed to the logic thread.
class SoundLevel {
public:
    static SoundLevel& OfMic();
    static SoundLevel& OfSpeaker();

    /// Any thread. False if the level is the same as before.
    bool Change(uint32_t level) { return m_last.exchange(level, std::memory_order_relaxed) != level; }

private:
    std::atomic<int64_t> m_last{-1};
};

// Tell the application. Logic thread only.
void NotifyMicInputLevelChange(uint32_t level);
void NotifySpkOutputLevelChange(uint32_t level);
