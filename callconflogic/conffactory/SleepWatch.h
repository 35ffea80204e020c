#pragma once

#include <cstdint>
#include <mutex>

#include "oko_os_adapter/vesk.h"

/// Notices that the computer has slept or the process was stopped: then the date has moved on since it was
/// last looked at, a second ago. The timers' thread looks at it, because the application may block the logic
/// thread. A date that is set forward looks the same.
///
/// Sleeps with less than two minutes between them count as one. Logic thread only.
class SleepWatch {
public:
    SleepWatch() = default;
    ~SleepWatch() { Stop(); }
    SleepWatch(const SleepWatch&) = delete;
    SleepWatch& operator=(const SleepWatch&) = delete;

    /// Forgets earlier sleep, and looks at the date each second from now on.
    void Start();
    void Stop();

    /// Whether the computer has slept for longer than the breaks that the library gets over. Returns true
    /// once for each such sleep.
    bool HasSlept();
    /// Whether HasSlept would return true.
    bool IsSleepNew();
    /// Whether the computer has slept for more than an hour, and has woken less than two minutes ago.
    bool HasSleptLong();

private:
    void Look();

    VESK_TIMER m_timer = 0;
    std::mutex m_mutex;  // guards what follows; times are in milliseconds
    int64_t m_lastLook = 0;
    int64_t m_asleep = 0;
    int64_t m_toldAsleep = 0;  // the part of it for which HasSlept has returned true
    int64_t m_awake = 0;       // since then
};
