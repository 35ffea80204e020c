/*
 * Calls one callback repeatedly on a thread of its own, pausing for kPauseMs after each call. One
 * mutex guards the due and ending flags, and one condition variable announces the timer's wake,
 * the idle state and the end.
 */
#include "confctrl/record/FramePump.h"

namespace {

constexpr uint32_t kPauseMs = 60;

VESK_TIMER MakePauseTimer() {
    return VESK_CreateRelTimerM([](void* wake) { (*static_cast<std::function<void()>*>(wake))(); },
                                VESK_TIMER_ONE_SHOT, "FramePump");
}

}  // namespace

FramePump::FramePump(std::function<void()> pushFrame)
    : m_pushFrame(std::move(pushFrame)), m_pause(MakePauseTimer()), m_thread(&FramePump::ThreadFunc, this) {}

FramePump::~FramePump() {
    {
        const std::lock_guard lock(m_mutex);
        m_isEnding = true;
        m_changed.notify_all();
    }
    m_thread.join();
}

void FramePump::WaitUntilIdle() {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return !m_isDue || m_isEnding; });
}

void FramePump::ThreadFunc() {
    VESK_PthreadSetName("record_pump");
    std::function<void()> wake = [this] {
        const std::lock_guard lock(m_mutex);
        m_isDue = true;
        m_changed.notify_all();
    };
    std::unique_lock lock(m_mutex);
    while (!m_isEnding) {
        lock.unlock();
        // Runs unlocked, so a slow callback does not block the destructor from setting m_isEnding.
        m_pushFrame();
        lock.lock();
        // Started before the thread counts as idle. A test that moves the clock then wakes it.
        VESK_StartRelTimer(m_pause, kPauseMs, &wake);
        // An early wake cannot be lost: it needs the mutex held here, so it sets the flag only
        // after this reset.
        m_isDue = false;
        m_changed.notify_all();
        m_changed.wait(lock, [this] { return m_isDue || m_isEnding; });
    }
    lock.unlock();
    VESK_FreeRelTimer(m_pause);
}
