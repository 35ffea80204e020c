#include "msgcenter/LogicTimer.h"

#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_os_adapter/vesk.h"

struct LogicTimer::State : std::enable_shared_from_this<LogicTimer::State> {
    const char* name;
    std::function<void()> handler;
    VESK_TIMER timer = 0;
    bool repeats = false;
    std::atomic<uint64_t> run{0};  // a number for each start; 0 while stopped

    State(const char* timerName, std::function<void()> onExpiry)
        : name(timerName), handler(std::move(onExpiry)) {}

    /// On the timer thread, which holds no claim on the state: freeing the timer waits for this to return.
    static void OnExpired(void* userData) {
        auto* state = static_cast<State*>(userData);
        PostToLogic(state->name, [state = state->shared_from_this(), run = state->run.load()] {
            if (run == 0 || run != state->run) return;
            if (!state->repeats) state->run = 0;
            state->handler();
        });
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
    state.run = ++starts;
    if (VESK_StartRelTimer(state.timer, milliseconds, m_state.get()) == 0) return true;
    Stop();
    return false;
}

void LogicTimer::Stop() {
    State& state = *m_state;
    state.run = 0;
    if (state.timer) VESK_FreeRelTimer(std::exchange(state.timer, 0));
}

bool LogicTimer::IsRunning() const {
    return m_state->run != 0;
}
