#include "msgcenter/LogicTimer.h"

#include <algorithm>
#include <utility>

#include "msgcenter/BlockedTime.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_os_adapter/vesk.h"

struct LogicTimer::State : std::enable_shared_from_this<LogicTimer::State> {
    const char* name;
    std::function<void()> handler;
    VESK_TIMER timer = 0;
    bool repeats = false;
    uint32_t period = 0;                   // ms
    uint64_t countedBlockedTime = 0;       // the blocked time that was already added to the period
    uint64_t blockedTimeAddedAt = 0;       // when blocked time was last added
    std::atomic<uint64_t> startNumber{0};  // a number for each start; 0 while stopped

    State(const char* timerName, std::function<void()> onExpiry)
        : name(timerName), handler(std::move(onExpiry)) {}

    /// Runs on the timer thread. The state lives until this returns, because freeing the timer waits for it.
    static void OnExpired(void* userData) {
        auto* state = static_cast<State*>(userData);
        PostToLogic(state->name, [state = state->shared_from_this(), startNumber = state->startNumber.load(),
                                  time = VESK_GetSysRunTimeEx()] {
            if (startNumber == 0 || startNumber != state->startNumber || !state->IsDue(time)) return;
            if (!state->repeats) state->startNumber = 0;
            state->handler();
        });
    }

    /// A timer that runs once is prolonged by the time in which the logic thread was blocked. A repeating
    /// timer that has expired several times in that time runs its handler once.
    bool IsDue(uint64_t expiredAt) {
        const uint64_t now = GetBlockedTime();
        const uint64_t lost = std::min<uint64_t>(now - std::exchange(countedBlockedTime, now), period);
        if (!repeats) return lost == 0 || VESK_StartRelTimer(timer, static_cast<uint32_t>(lost), this) != 0;
        if (lost == 0) return expiredAt > blockedTimeAddedAt;
        blockedTimeAddedAt = VESK_GetSysRunTimeEx();
        return true;
    }
};

LogicTimer::LogicTimer(const char* name, std::function<void()> handler)
    : m_state(std::make_shared<State>(name, std::move(handler))) {}

LogicTimer::~LogicTimer() {
    Stop();
}

bool LogicTimer::Start(uint32_t milliseconds, bool repeat) {
    static uint64_t starts = 0;
    Stop();
    State& state = *m_state;
    state.timer =
        VESK_CreateRelTimerM(&State::OnExpired, repeat ? VESK_TIMER_REPEAT : VESK_TIMER_ONE_SHOT, state.name);
    if (!state.timer) return false;
    state.repeats = repeat;
    state.period = milliseconds;
    state.countedBlockedTime = GetBlockedTime();
    state.startNumber = ++starts;
    if (VESK_StartRelTimer(state.timer, milliseconds, m_state.get()) == 0) return true;
    Stop();
    return false;
}

void LogicTimer::Stop() {
    State& state = *m_state;
    state.startNumber = 0;
    if (state.timer) VESK_FreeRelTimer(std::exchange(state.timer, 0));
}

bool LogicTimer::IsRunning() const {
    return m_state->startNumber != 0;
}
