#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>

#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"

namespace media {

/// Calls a function regularly on an engine's thread, by the clock of the OS adapter. If the machine is too
/// slow, some calls are left out. Any thread.
class Pulse {
public:
    Pulse(sim::EventThread& thread, std::function<void()> beat);
    /// Stop the pulse before its thread ends, and let the thread end before the pulse is destroyed.
    ~Pulse();

    void Start(std::chrono::milliseconds period);
    /// Calls that are already due still happen.
    void Stop();

private:
    void Count();
    void Run();

    sim::EventThread& m_thread;
    const std::function<void()> m_beat;
    std::atomic<uint32_t> m_due{0};
    const VESK_TIMER m_timer;
};

}  // namespace media
