#pragma once

#include <atomic>
#include <cstdint>

/// Thins out pictures that come faster than the recording needs them: about 15 a second are kept. One thread.
class FrameRateThrottle {
public:
    /// To be called for every picture, with the running time in milliseconds.
    bool IsNeedDropCurrentFrame(uint64_t now);

private:
    uint32_t m_count = 0;
    uint64_t m_lastFrameRateTime = 0;
    uint32_t m_dropFrameInterval = 0;  // one of so many pictures is dropped; 0: none
    uint32_t m_dropFrameCount = 0;
};

/// Drops n of every m frames.
struct FrameDropRule {
    uint32_t count;
    uint32_t period;
};

/// Applies a rule that may change from frame to frame. One thread.
class FrameDropper {
public:
    bool IsNeedDrop(const FrameDropRule& rule);

private:
    uint32_t m_counter = 0;
};

/// Leaves out pictures that the computer cannot encode in time. Otherwise a long recording would fill the
/// memory. If nothing is written at all, the disk does not answer. Then pictures are kept until
/// MemoryThrottle gives up. One thread.
class SlowEncoderThrottle {
public:
    static constexpr uint64_t kMaxWaitingBytes = 128 << 20;  ///< bytes
    static constexpr uint64_t kWriteStalled = 2000;          ///< milliseconds

    /// To be called before each picture, with the number of bytes that wait to be written and the time of the
    /// last write.
    bool IsNeedDrop(uint64_t waitingBytes, uint64_t now, uint64_t lastWriteTime);

private:
    bool m_hasLogged = false;
};

/// Makes the recording drop more and more frames while too much data waits to be written. Any thread reads
/// the rule; one thread checks the memory.
class MemoryThrottle {
public:
    enum Action { kNone, kPurge, kGiveUp };

    static constexpr uint64_t kTooMuch = 512 << 20;
    static constexpr uint64_t kLowMemory = 64 << 20;

    Action HandleMemorySize(uint64_t bytes);
    FrameDropRule GetRule() const;

private:
    std::atomic<uint32_t> m_dropFrameType{0};
};
