#include "msgcenter/MsgMainThreadMgr.h"

#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <exception>

#include "msgcenter/BlockedTime.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "util/Futex.h"
#include "util/Log.h"

namespace {

constexpr uint64_t kSlowTaskMs = 3000;

// Used by the logic thread only.
uint64_t g_blockedTime = 0;
constexpr auto kNoTask = std::chrono::steady_clock::time_point::max();
auto g_taskBegin = kNoTask;
uint64_t g_taskBeginOfTimers = 0;  // by the timers' clock, in milliseconds

/// Returns for how long the running task has blocked the thread, or 0 if that is a short time. Both clocks
/// must show a long time, because a test moves the timers' clock, and may run on a busy computer.
uint64_t BlockedTimeOfTask() {
    constexpr std::chrono::milliseconds kSlow{kSlowTaskMs};
    if (std::chrono::steady_clock::now() - g_taskBegin <= kSlow) return 0;
    const uint64_t used = VESK_GetSysRunTimeEx() - g_taskBeginOfTimers;
    return used > kSlowTaskMs ? used : 0;
}

// The logic thread spins for work only after many short sleeps in a row, which means that callers come
// quickly one after the other. If a thread has spun in vain, its next waits are sleeps: on a shared
// processor, a thread that spins keeps the other one from running.
constexpr std::chrono::microseconds kShortSleep{20};
constexpr uint32_t kSleepsBeforeSpinning = 64;
constexpr uint32_t kWaitsBeforeSpinning = 64;
thread_local uint32_t t_waitsBeforeSpinning = 0;

/// The only element of the stack when the thread takes no more tasks.
class ClosedMark final : public LogicTask {
public:
    ClosedMark() : LogicTask("closed") {}
    void Execute() override {}
    void Finish(bool) override {}
} g_closed;

/// A task in the stack memory of the caller that waits for it.
class WaitedTask final : public LogicTask {
public:
    WaitedTask(TaskName name, void (*body)(void*), void* context)
        : LogicTask(name), m_body(body), m_context(context) {}

    void Execute() override { m_body(m_context); }

    void Finish(bool ran) override {
        // As soon as the state is stored, the caller may return and free this object. So the wake-up uses
        // only the address.
        const std::atomic<uint32_t>* state = &m_state;
        if (m_state.exchange(ran ? kRan : kRefused, std::memory_order_acq_rel) == kAsleep) {
            futex::WakeOne(state);
        }
    }

    /// Waits until the task has run. If the logic thread has to be woken first, this sleeps at once: waking
    /// takes longer than spinning is useful for, and the logic thread may need this processor.
    bool Wait(bool isAwake) {
        if (!isAwake || !SpinForResult()) {
            uint32_t expected = kPending;
            m_state.compare_exchange_strong(expected, kAsleep, std::memory_order_acq_rel);
            while (!IsFinished()) futex::Wait(m_state, kAsleep);
        }
        return m_state.load(std::memory_order_acquire) == kRan;
    }

private:
    enum : uint32_t { kPending, kAsleep, kRan, kRefused };
    bool IsFinished() const { return m_state.load(std::memory_order_acquire) >= kRan; }
    bool SpinForResult() const {
        if (t_waitsBeforeSpinning > 0) {
            --t_waitsBeforeSpinning;
            return false;
        }
        const bool isFinished = futex::Spin([this] { return IsFinished(); });
        if (!isFinished) t_waitsBeforeSpinning = kWaitsBeforeSpinning;
        return isFinished;
    }

    void (*m_body)(void*);
    void* m_context;
    std::atomic<uint32_t> m_state{kPending};
};

}  // namespace

uint64_t GetBlockedTime() {
    return g_blockedTime + BlockedTimeOfTask();
}

void AddBlockedTime(uint64_t milliseconds) {
    g_blockedTime += milliseconds;
}

std::atomic<bool> MsgMainThreadMgr::m_stopRunFlag{false};
std::atomic<uint64_t> MsgMainThreadMgr::s_threadId{0};

MsgMainThreadMgr& MsgMainThreadMgr::GetInstance() {
    static auto* instance = new MsgMainThreadMgr;
    return *instance;
}

MsgMainThreadMgr::MsgMainThreadMgr() : m_thread(&MsgMainThreadMgr::ThreadFunc, this) {
    pthread_atfork(nullptr, nullptr, [] { m_stopRunFlag = true; });  // a new process has no logic thread
}

bool MsgMainThreadMgr::IsLogicThread() {
    static thread_local const uint64_t self = VESK_GetTID();
    return self == s_threadId.load(std::memory_order_relaxed);
}

bool MsgMainThreadMgr::Push(TaskName name, void (*body)(void*), void* context) {
    if (IsStopped()) return false;
    WaitedTask task(name, body, context);
    if (IsLogicThread()) return Execute(task);
    const Handover handover = Append(task);
    return handover != Handover::Refused && task.Wait(handover == Handover::ToAwake);
}

void MsgMainThreadMgr::PostCmd(LogicTask& task) {
    if (IsStopped() || Append(task) == Handover::Refused) task.Finish(false);
}

void MsgMainThreadMgr::RunAfterTask(LogicTask& task, TaskOrder order) {
    order == TaskOrder::First ? m_afterTask.push_front(&task) : m_afterTask.push_back(&task);
}

MsgMainThreadMgr::Handover MsgMainThreadMgr::Append(LogicTask& task) {
    LogicTask* newest = m_newest.load(std::memory_order_relaxed);
    do {
        if (newest == &g_closed) return Handover::Refused;
        task.m_next = newest;
    } while (!m_newest.compare_exchange_weak(newest, &task, std::memory_order_seq_cst));
    // The logic thread announces its sleep before it looks at the stack for the last time. So either it sees
    // this task, or this thread sees that it has to be woken.
    if (!m_isAsleep.load(std::memory_order_seq_cst) || !m_isAsleep.exchange(0)) return Handover::ToAwake;
    futex::WakeOne(&m_isAsleep);
    return Handover::ToAsleep;
}

void MsgMainThreadMgr::WaitUntilIdle() {
    uint64_t before = 0;
    do {
        before = m_tasksRun;
    } while (Push(
                 "WaitUntilIdle", [](void*) {}, nullptr) &&
             m_tasksRun > before + 1);
}

void MsgMainThreadMgr::Stop() {
    m_stopRunFlag.store(true, std::memory_order_seq_cst);
    m_isAsleep.store(0);
    futex::WakeOne(&m_isAsleep);
}

void MsgMainThreadMgr::WaitForEnd() {
    const std::lock_guard lock(m_joining);
    if (m_thread.joinable()) m_thread.join();
}

void MsgMainThreadMgr::ThreadFunc() {
    s_threadId.store(VESK_GetTID());
    VESK_PthreadSetName("qvo_conf");

    LogicTask* next = nullptr;
    while (!IsStopped()) {
        if (!next) next = TakeAll();
        // Run frees the task, so `next` is read first.
        if (LogicTask* task = next; task && !IsStopped()) {
            next = task->m_next;
            Run(*task);
        }
    }

    const auto refuse = [](LogicTask* task) {
        while (task && task != &g_closed) std::exchange(task, task->m_next)->Finish(false);
    };
    refuse(next);
    refuse(m_newest.exchange(&g_closed, std::memory_order_acq_rel));
    LOG(Info) << "ThreadFunc over";
}

/// Waits for tasks and returns all of them, the oldest first. Returns null after Stop.
LogicTask* MsgMainThreadMgr::TakeAll() {
    const auto mustWakeUp = [this] { return m_newest.load(std::memory_order_relaxed) || IsStopped(); };
    while (!mustWakeUp()) {
        if (m_shortSleeps == kSleepsBeforeSpinning) {
            if (futex::Spin(mustWakeUp)) break;
            m_shortSleeps = 0;
        }
        Sleep();
    }
    g_taskBeginOfTimers = VESK_GetSysRunTimeEx();
    LogicTask* oldest = nullptr;
    for (LogicTask* task = m_newest.exchange(nullptr, std::memory_order_acquire); task;) {
        LogicTask* older = std::exchange(task->m_next, oldest);
        oldest = std::exchange(task, older);
    }
    return oldest;
}

void MsgMainThreadMgr::Sleep() {
    const auto begin = std::chrono::steady_clock::now();
    m_isAsleep.store(1, std::memory_order_seq_cst);
    if (!m_newest.load(std::memory_order_seq_cst) && !m_stopRunFlag.load(std::memory_order_seq_cst)) {
        futex::Wait(m_isAsleep, 1);
    }
    m_isAsleep.store(0, std::memory_order_relaxed);
    const bool wasShort = std::chrono::steady_clock::now() - begin < kShortSleep;
    m_shortSleeps = wasShort ? std::min(m_shortSleeps + 1, kSleepsBeforeSpinning) : 0;
}

/// Runs one task, and then the tasks that it has passed to RunAfterTask.
void MsgMainThreadMgr::Run(LogicTask& task) {
    g_taskBegin = std::chrono::steady_clock::now();
    const bool ran = Execute(task);
    m_watcher();
    while (!m_afterTask.empty()) {
        LogicTask* after = m_afterTask.front();
        m_afterTask.pop_front();
        after->Finish(Execute(*after));
        m_watcher();
    }
    Track_MsgDotCount(0);
    AddBlockedTime(BlockedTimeOfTask());
    g_taskBegin = kNoTask;
    const uint64_t now = VESK_GetSysRunTimeEx();
    const uint64_t used = now - std::exchange(g_taskBeginOfTimers, now);
    if (used > kSlowTaskMs) {
        LOG(Warn) << "func:" << task.m_name.prefix << task.m_name.text
                  << ", begin time: " << VESK_GetSystemTime() - used << ", use time: " << used;
    }
    m_tasksRun.store(m_tasksRun.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
    task.Finish(ran);
}

bool MsgMainThreadMgr::Execute(LogicTask& task) {
    try {
        task.Execute();
        return true;
    } catch (const std::exception& error) {
        LOG(Error) << "func:" << task.m_name.prefix << task.m_name.text << " failed: " << error.what();
    } catch (...) {
        LOG(Error) << "func:" << task.m_name.prefix << task.m_name.text << " failed";
    }
    return false;
}
