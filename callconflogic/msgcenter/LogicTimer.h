#pragma once

#include <cstdint>
#include <functional>
#include <memory>

/// A relative timer whose handler runs on the logic thread. If the timer is stopped, restarted or destroyed
/// after it has expired, but before the handler runs, the handler does not run. Logic thread only.
class LogicTimer {
public:
    /// The name must live as long as the program.
    LogicTimer(const char* name, std::function<void()> handler);
    ~LogicTimer();
    LogicTimer(const LogicTimer&) = delete;
    LogicTimer& operator=(const LogicTimer&) = delete;

    /// Both functions restart a running timer. They return false if the system has no timer left. Time in
    /// which the logic thread was blocked does not count (BlockedTime.h), so messages that arrived in that
    /// time are handled before the timer expires.
    bool Start(uint32_t milliseconds) { return Start(milliseconds, false); }
    bool StartRepeating(uint32_t milliseconds) { return Start(milliseconds, true); }
    void Stop();
    bool IsRunning() const;

private:
    struct State;
    bool Start(uint32_t milliseconds, bool repeat);

    std::shared_ptr<State> m_state;
};
