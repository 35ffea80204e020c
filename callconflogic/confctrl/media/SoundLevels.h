#pragma once

#include <atomic>
#include <cstdint>

/// How loud the microphone or the speaker is. Engines measure that all the time: only changes leave their
/// threads, and wake the logic thread.
class SoundLevel {
public:
    static SoundLevel& OfMic();
    static SoundLevel& OfSpeaker();

    /// Any thread. False when it is as loud as before.
    bool Change(uint32_t level) { return m_last.exchange(level, std::memory_order_relaxed) != level; }

private:
    std::atomic<int64_t> m_last{-1};
};

// Have the application told. Logic thread only.
void NotifyMicInputLevelChange(uint32_t level);
void NotifySpkOutputLevelChange(uint32_t level);
