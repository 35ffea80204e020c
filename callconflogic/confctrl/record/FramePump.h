#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "oko_os_adapter/vesk.h"

/// Does something again and again, with a pause of 60 ms between, on a thread of its own.
class FramePump {
public:
    explicit FramePump(std::function<void()> pushFrame);
    /// Returns when nothing is being done any more.
    ~FramePump();
    FramePump(const FramePump&) = delete;
    FramePump& operator=(const FramePump&) = delete;

    /// Waits until the pause has begun.
    void WaitUntilIdle();

private:
    void ThreadFunc();

    const std::function<void()> m_pushFrame;
    const VESK_TIMER m_pause;
    std::mutex m_mutex;
    std::condition_variable m_changed;
    bool m_isDue = true;
    bool m_isEnding = false;
    std::thread m_thread;
};
