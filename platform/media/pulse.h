#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>

#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"

namespace media {

/// Does something on an engine's thread again and again, in the OS adapter's time. What a busy machine cannot
/// keep up with is left out. Any thread.
class Pulse {
public:
    Pulse(sim::EventThread& thread, std::function<void()> beat);
    /// Stop it before the thread ends, and let the thread end before this is gone.
    ~Pulse();

    void Start(std::chrono::milliseconds period);
    /// What is due already is still done.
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
