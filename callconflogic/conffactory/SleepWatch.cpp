/*
 * Adds up long gaps between two readings of the system date as sleep, and short ones as time
 * awake. The repeating timer and the queries all go through Look, so a query also counts a sleep
 * that the timer has not noticed yet.
 */
#include "conffactory/SleepWatch.h"

#include <algorithm>
#include <utility>

namespace {

constexpr uint32_t kPause = 1000;          // ms between two looks
constexpr int64_t kShortestSleep = 10000;  // a busy computer may be late by a few seconds
constexpr int64_t kLongestBreak = 100000;  // that the library gets over
constexpr int64_t kLongSleep = 3600000;
constexpr int64_t kJustWoken = 120000;

int64_t Date() {
    return static_cast<int64_t>(VESK_GetSystemTime());
}

}  // namespace

void SleepWatch::Start() {
    Stop();
    m_lastLook = Date();
    m_asleep = m_toldAsleep = m_awake = 0;
    const auto look = [](void* watch) { static_cast<SleepWatch*>(watch)->Look(); };
    m_timer = VESK_CreateRelTimerM(look, VESK_TIMER_REPEAT, "SleepWatch::Start");
    VESK_StartRelTimer(m_timer, kPause, this);
}

void SleepWatch::Stop() {
    VESK_FreeRelTimer(std::exchange(m_timer, 0));
}

void SleepWatch::Look() {
    const std::lock_guard lock(m_mutex);
    const int64_t now = Date();
    const int64_t passed = now - std::exchange(m_lastLook, now);
    if (passed < kShortestSleep) {
        m_awake += std::max<int64_t>(passed, 0);  // the date may be set back
        return;
    }
    // Done before the new gap is added, so that it starts a new sum. Sleeps of 60 s and 50 s with
    // 30 s between them make 110 s, which is over the limit of 100 s.
    if (m_awake >= kJustWoken) m_asleep = m_toldAsleep = 0;
    m_asleep += passed;
    m_awake = 0;
}

bool SleepWatch::IsSleepNew() {
    Look();
    const std::lock_guard lock(m_mutex);
    return m_asleep - m_toldAsleep > kLongestBreak;
}

bool SleepWatch::HasSlept() {
    // Called before locking, because it takes the same mutex, which is not recursive.
    const bool isNew = IsSleepNew();
    const std::lock_guard lock(m_mutex);
    if (isNew) m_toldAsleep = m_asleep;
    return isNew;
}

bool SleepWatch::HasSleptLong() {
    Look();
    const std::lock_guard lock(m_mutex);
    return m_asleep > kLongSleep && m_awake < kJustWoken;
}
