#pragma once

#include <cstdint>
#include <mutex>

namespace media {

/// The usage of the computer in per cent, and its memory in bytes. A value that cannot be read is 0.
struct Usage {
    double cpu = 0;
    double ownCpu = 0;  ///< by this process, in relation to all processors together
    double gigahertz = 0;
    double disk = 0;
    double swap = 0;
    double memory = 0;
    uint64_t totalMemory = 0;
    uint64_t ownMemory = 0;
    uint64_t ownMemoryAndSwap = 0;
    uint32_t ownThreads = 0;
    uint32_t ownHandles = 0;
};

/// Measures the computer. Any thread.
class Computer {
public:
    /// Processor and disk times count since the last call. The first call counts them since the computer's
    /// start.
    Usage Measure();

private:
    /// In clock ticks of all processors together.
    struct Ticks {
        double all = 0;
        double idle = 0;
        double own = 0;
        double disk = 0;
    };
    static Ticks ReadTicks();

    std::mutex m_mutex;
    Ticks m_last;
};

}  // namespace media
