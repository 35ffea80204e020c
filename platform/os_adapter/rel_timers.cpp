/*
 * Runs timer procedures one after another on a single thread, and lets other threads sleep by the
 * same process clock. Start puts a timer into a queue ordered by due time. The thread takes the
 * first entry once the clock has reached it, and releases m_mutex while the procedure runs. That
 * mutex guards the timers, the queue, the current run and changes of the clock. Once the clock is
 * taken over, it moves only when AdvanceClock sets a target, and the timer thread then steps it
 * from one due time to the next.
 */
#include "os_adapter/rel_timers.h"

#include <algorithm>

#include "sim/activity.h"

using std::chrono::milliseconds;

RelTimers& RelTimers::Get() {
    // Never deleted, because the detached thread uses the object until the process ends.
    static auto* timers = new RelTimers;
    return *timers;
}

RelTimers::RelTimers() {
    std::thread(&RelTimers::ThreadFunc, this).detach();
}

VESK_TIMER RelTimers::Create(VESK_TimerProc proc, uint32_t mode, const char* name) {
    if (!proc || mode > VESK_TIMER_SELF_FREE) return 0;
    const Lock lock(m_mutex);
    // Handles start at 1. 0 stands for a failed Create, and in m_run for "no procedure is
    // running".
    m_timers.emplace(++m_lastHandle, Timer{proc, mode, name ? name : ""});
    return m_lastHandle;
}

bool RelTimers::Start(VESK_TIMER handle, Time delay, void* userData) {
    const Lock lock(m_mutex);
    const auto found = m_timers.find(handle);
    if (found == m_timers.end()) return false;
    // Another thread has stopped this timer, and waits for the end of the procedure. So the procedure must
    // not start the timer again.
    if (handle == m_run.timer && m_run.isStopped && IsTimerThread()) return false;

    Timer& timer = found->second;
    // A repeating timer with period 0 would be due again at the same moment. On a clock that was
    // taken over, the thread would then run it forever and never move on.
    timer.period = std::max<Time>(delay, milliseconds(timer.mode == VESK_TIMER_REPEAT ? 1 : 0));
    timer.userData = userData;
    Enqueue(handle, timer, process_clock::RunTime() + timer.period);
    // The thread needs waking only if its next due time has changed. Sleepers wait on m_changed
    // too, so notify_one might wake the wrong thread.
    if (m_queue.begin()->second == handle) m_changed.notify_all();
    return true;
}

bool RelTimers::Stop(VESK_TIMER handle) {
    Lock lock(m_mutex);
    const auto found = m_timers.find(handle);
    const bool isKnown = found != m_timers.end();
    // If the timer is not queued, this erases nothing: start numbers are not reused, and the
    // initial place has number 0, which no start gets.
    if (isKnown) m_queue.erase(found->second.place);
    WaitForProcedure(lock, handle);
    return isKnown;
}

bool RelTimers::Free(VESK_TIMER handle) {
    Lock lock(m_mutex);
    const auto timer = m_timers.extract(handle);
    if (timer) m_queue.erase(timer.mapped().place);
    // Done even for an unknown handle: a VESK_TIMER_SELF_FREE timer has already left m_timers
    // while its procedure runs.
    WaitForProcedure(lock, handle);
    return !timer.empty();
}

void RelTimers::Sleep(Time duration) {
    Lock lock(m_mutex);
    const Time end = process_clock::RunTime() + duration;
    while (process_clock::RunTime() < end) WaitUntil(lock, end);
}

void RelTimers::TakeOverClock() {
    const Lock lock(m_mutex);
    process_clock::TakeOver();
    m_changed.notify_all();
}

void RelTimers::ReleaseClock() {
    const Lock lock(m_mutex);
    process_clock::Release();
    // Makes waiting AdvanceClock calls return. An old target would also let ThreadFunc call
    // MoveTo, which would stop the released clock again.
    m_advanceTo = {};
    m_changed.notify_all();
    m_idle.notify_all();
}

void RelTimers::AdvanceClock(Time by) {
    Lock lock(m_mutex);
    if (!process_clock::IsTakenOver()) return;
    // Builds on a target that is not reached yet, so that calls from several threads add up. At
    // 100 ms, two calls with 50 ms lead to 150 and 200 ms.
    const Time end = std::max(m_advanceTo, process_clock::RunTime()) + by;
    m_advanceTo = end;
    m_changed.notify_all();
    const auto isReleased = [&] { return m_advanceTo < end; };
    m_idle.wait(lock, [&] { return isReleased() || (process_clock::RunTime() >= end && IsIdle()); });
}

bool RelTimers::HasDue() {
    const Lock lock(m_mutex);
    return FirstTime() <= process_clock::RunTime();
}

void RelTimers::WaitUntilIdle() {
    Lock lock(m_mutex);
    m_idle.wait(lock, [this] { return IsIdle(); });
}

void RelTimers::ThreadFunc() {
    VESK_PthreadSetName("rel_timers");
    Lock lock(m_mutex);
    m_threadId = std::this_thread::get_id();
    for (;;) {
        // Due timers run before the clock moves. With the clock at 0, a target of 100 and a timer
        // due at 30, the clock goes to 30, the procedure runs, and only then does the clock go on
        // to 100.
        if (FirstTime() <= process_clock::RunTime()) {
            RunFirst(lock);
        } else if (process_clock::RunTime() < m_advanceTo) {
            process_clock::MoveTo(std::min(m_advanceTo, FirstTime()));
            m_changed.notify_all();
        } else {
            m_idle.notify_all();
            WaitUntil(lock, FirstTime());
        }
    }
}

void RelTimers::RunFirst(Lock& lock) {
    const sim::Activity activity;
    const auto [place, handle] = *m_queue.begin();
    m_queue.erase(m_queue.begin());
    Timer& timer = m_timers.at(handle);
    // Copied under the lock, because the timer may be freed or started anew while the procedure
    // runs.
    const VESK_TimerProc proc = timer.proc;
    void* const userData = timer.userData;
    if (timer.mode == VESK_TIMER_REPEAT) {
        // If the machine was too busy, the missed runs do not all follow at once.
        Enqueue(handle, timer, std::max(place.first + timer.period, process_clock::RunTime()));
    } else if (timer.mode == VESK_TIMER_SELF_FREE) {
        m_timers.erase(handle);
    }

    m_run = {handle, m_run.number + 1, false};
    lock.unlock();
    proc(userData);
    lock.lock();
    m_run.timer = 0;
    m_ended.notify_all();
}

void RelTimers::Enqueue(VESK_TIMER handle, Timer& timer, Time due) {
    // A timer has at most one place in the queue, so a new start replaces the old one. The start
    // number keeps timers with equal due times in the order of their starts.
    m_queue.erase(timer.place);
    timer.place = {due, ++m_starts};
    m_queue.emplace(timer.place, handle);
}

void RelTimers::WaitForProcedure(Lock& lock, VESK_TIMER handle) {
    // A procedure that stops or frees its own timer must not wait for its own end.
    if (handle != m_run.timer || IsTimerThread()) return;
    m_run.isStopped = true;
    // The same timer may already be in a later run when this thread wakes. The number shows that
    // the awaited run is over.
    m_ended.wait(lock, [this, number = m_run.number] { return m_run.timer == 0 || m_run.number != number; });
}

/// Returns earlier if something has changed.
void RelTimers::WaitUntil(Lock& lock, Time time) {
    // Real time says nothing about a clock that was taken over, so only a notification helps. For
    // Time::max(), wait_for could overflow when it adds the current time.
    if (process_clock::IsTakenOver() || time == Time::max()) {
        m_changed.wait(lock);
    } else {
        m_changed.wait_for(lock, time - process_clock::RunTime());
    }
}

VESK_TIMER VESK_CreateRelTimerM(VESK_TimerProc proc, uint32_t mode, const char* name) {
    return RelTimers::Get().Create(proc, mode, name);
}
VESK_TIMER VESK_CreateRelTimer(VESK_TimerProc proc, uint32_t mode) {
    return RelTimers::Get().Create(proc, mode, nullptr);
}
int VESK_StartRelTimer(VESK_TIMER timer, uint32_t delay, void* userData) {
    return RelTimers::Get().Start(timer, milliseconds(delay), userData) ? 0 : -1;
}
int VESK_StopRelTimer_Safe(VESK_TIMER timer) {
    return RelTimers::Get().Stop(timer) ? 0 : -1;
}
int VESK_FreeRelTimer(VESK_TIMER timer) {
    return RelTimers::Get().Free(timer) ? 0 : -1;
}

void VESK_SleepMs(uint32_t duration) {
    RelTimers::Get().Sleep(milliseconds(duration));
}
