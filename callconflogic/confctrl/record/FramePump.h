#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "oko_os_adapter/vesk.h"

/// Calls a function again and again on a thread of its own, with pauses of 60 ms.
class FramePump {
public:
    explicit FramePump(std::function<void()> pushFrame);
    /// Returns when the function does not run any more.
    ~FramePump();
    FramePump(const FramePump&) = delete;
    FramePump& operator=(const FramePump&) = delete;

    /// Waits until a pause has begun.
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
