#pragma once

#include <condition_variable>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <utility>

#include "oko_os_adapter/vesk.h"
#include "os_adapter/process_clock.h"

/// The relative timers, the one thread that runs them, and the threads that wait for a time. The timer thread
/// also moves a clock that was taken over. It goes from one due time to the next, so that each procedure sees
/// its own due time. Any thread.
class RelTimers {
public:
    using Time = process_clock::Time;

    /// The first call starts the thread. The object is never destroyed.
    static RelTimers& Get();

    VESK_TIMER Create(VESK_TimerProc proc, uint32_t mode, const char* name);
    /// These three return false when there is no such timer.
    bool Start(VESK_TIMER handle, Time delay, void* userData);
    bool Stop(VESK_TIMER handle);
    bool Free(VESK_TIMER handle);

    void Sleep(Time duration);

    void TakeOverClock();
    void ReleaseClock();
    void AdvanceClock(Time by);

    /// True while a timer that is due has not been run.
    bool HasDue();
    /// Returns when no timer is due and no procedure is running.
    void WaitUntilIdle();

private:
    using Lock = std::unique_lock<std::mutex>;
    using Place = std::pair<Time, uint64_t>;  // when it is due, and the number of its start

    struct Timer {
        VESK_TimerProc proc;
        uint32_t mode;
        std::string name;  // for debugging
        Time period{};
        void* userData = nullptr;
        Place place{};
    };
    struct Run {
        VESK_TIMER timer = 0;
        uint64_t number = 0;
        bool isStopped = false;  // another thread has stopped the timer, and waits for the end of this run
    };

    RelTimers();
    void ThreadFunc();
    void RunFirst(Lock& lock);
    void Enqueue(VESK_TIMER handle, Timer& timer, Time due);
    void WaitForProcedure(Lock& lock, VESK_TIMER handle);
    void WaitUntil(Lock& lock, Time time);
    bool IsTimerThread() const { return std::this_thread::get_id() == m_threadId; }
    bool IsIdle() const { return m_run.timer == 0 && FirstTime() > process_clock::RunTime(); }
    Time FirstTime() const { return m_queue.empty() ? Time::max() : m_queue.begin()->first.first; }

    std::mutex m_mutex;
    std::condition_variable m_changed;  // the clock has changed, or the first timer of the queue
    std::condition_variable m_ended;    // a procedure has ended
    std::condition_variable m_idle;
    std::thread::id m_threadId;
    std::unordered_map<VESK_TIMER, Timer> m_timers;
    std::map<Place, VESK_TIMER> m_queue;
    Run m_run;
    Time m_advanceTo{};  // the time to which a clock that was taken over has to move
    VESK_TIMER m_lastHandle = 0;
    uint64_t m_starts = 0;
};
