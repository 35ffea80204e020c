#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <new>
#include <string_view>
#include <thread>
#include <type_traits>
#include <utility>

#include "qvo/result_codes.h"
#include "util/TaskMemory.h"

/// What a task is called in the log when it ran for too long. The text must live as long as the program.
struct TaskName {
    constexpr TaskName(const char* name) : text(name) {}  // NOLINT: a literal is a name
    constexpr TaskName(const char* before, std::string_view name) : prefix(before), text(name) {}

    const char* prefix = "";
    std::string_view text;
};

/// A piece of work for the logic thread.
class LogicTask {
public:
    explicit LogicTask(TaskName name) : m_name(name) {}
    LogicTask(const LogicTask&) = delete;
    LogicTask& operator=(const LogicTask&) = delete;

    virtual void Execute() = 0;
    /// Frees the task, or releases the caller who waits for it. The queue does not touch the task afterwards.
    /// `ran` is false when the task was refused or threw.
    virtual void Finish(bool ran) = 0;

protected:
    ~LogicTask() = default;

private:
    friend class MsgMainThreadMgr;
    TaskName m_name;
    LogicTask* m_next = nullptr;
};

/// Where a task stands among those that run right after the running one.
enum class TaskOrder : uint8_t { InTurn, First };

/// The logic thread and its queue. All state of the library belongs to this thread. Other threads give it
/// tasks, through RunOnLogic and PostToLogic below. Any thread.
class MsgMainThreadMgr {
public:
    /// The first call starts the thread. The object is never destroyed.
    static MsgMainThreadMgr& GetInstance();

    static bool IsLogicThread();
    /// True from Stop on: nothing is accepted, nothing is delivered any more.
    static bool IsStopped() { return m_stopRunFlag.load(std::memory_order_acquire); }

    /// Runs the task and returns when it has run, with all that it caused to be done after it. On the logic
    /// thread it runs at once. False when the task was refused or threw.
    template <class F>
    bool PushCmd(TaskName name, F& body) {
        return Push(
            name, [](void* context) { (*static_cast<F*>(context))(); }, &body);
    }

    /// Queues the task, also on the logic thread, and returns at once. A refused task is finished unrun.
    void PostCmd(LogicTask& task);

    /// Logic thread only: has the task run when the running one has returned, in the order of these calls and
    /// before anything that is queued.
    void RunAfterTask(LogicTask& task, TaskOrder order = TaskOrder::InTurn);

    /// Logic thread only: runs whenever a task has returned, before what it has left to be done after it.
    void OnEachTaskDone(void (*watcher)()) { m_watcher = watcher; }

    /// For tests: returns when no task is left, those included that tasks have posted meanwhile.
    void WaitUntilIdle();

    /// Ends the thread after the running task and releases all waiting callers.
    void Stop();
    /// Waits until the stopped thread has ended. Any thread but the logic thread.
    void WaitForEnd();

private:
    MsgMainThreadMgr();
    void ThreadFunc();
    LogicTask* TakeAll();
    void Sleep();
    void Run(LogicTask& task);
    bool Execute(LogicTask& task);
    enum class Handover : uint8_t { Refused, ToAwake, ToAsleep };
    Handover Append(LogicTask& task);
    bool Push(TaskName name, void (*body)(void*), void* context);

    static std::atomic<bool> m_stopRunFlag;
    static std::atomic<uint64_t> s_threadId;

    // What every sender writes has a cache line of its own, beside that of the logic thread.
    static constexpr size_t kLine = 64;
    alignas(kLine) std::atomic<LogicTask*> m_newest{nullptr};  // a stack: taken whole, then turned round
    std::atomic<uint32_t> m_isAsleep{0};
    alignas(kLine) std::atomic<uint64_t> m_tasksRun{0};  // written by the logic thread only, as all below
    std::deque<LogicTask*> m_afterTask;
    void (*m_watcher)() = [] {};
    uint32_t m_shortSleeps = 0;  // in a row

    std::mutex m_joining;
    std::thread m_thread;  // the last member: it uses the others
};

/// A function and its arguments on the heap, as a task.
template <class F>
class HeapTask final : public LogicTask {
public:
    HeapTask(TaskName name, F&& body) : LogicTask(name), m_body(std::move(body)) {}
    void Execute() override { m_body(); }
    void Finish(bool) override { delete this; }

    static void* operator new(size_t size) { return taskmemory::Allocate(size); }
    static void operator delete(void* task) { taskmemory::Free(task); }

private:
    static_assert(alignof(F) <= alignof(std::max_align_t));
    F m_body;
};

/// What a function returns when its task was refused: a failure code where the result is a code, else
/// nothing. Getters that return a number name their own value.
template <class R>
constexpr R LogicFailure() {
    if constexpr (std::same_as<R, int> || std::same_as<R, tagSDKERR>) {
        return SDKERR_FAILED;
    } else {
        return R();
    }
}

/// Runs `body` on the logic thread and returns its result, or `failure` after shutdown and when it throws.
template <class F, class R = std::invoke_result_t<F&>>
R RunOnLogic(TaskName name, F&& body, std::type_identity_t<R> failure = LogicFailure<R>()) {
    auto task = [&] { failure = body(); };
    MsgMainThreadMgr::GetInstance().PushCmd(name, task);
    return failure;
}

template <class F>
requires std::is_void_v<std::invoke_result_t<F&>>
void RunOnLogic(TaskName name, F&& body) {
    MsgMainThreadMgr::GetInstance().PushCmd(name, body);
}

/// Has `body` run on the logic thread some time later, always after the running task. It must own what it
/// uses.
template <class F>
void PostToLogic(TaskName name, F body) {
    MsgMainThreadMgr::GetInstance().PostCmd(*new HeapTask<F>(name, std::move(body)));
}

/// Has `body` run right after the running task; elsewhere than on the logic thread it is posted.
template <class F>
void AfterTask(TaskName name, F body, TaskOrder order = TaskOrder::InTurn) {
    auto& logic = MsgMainThreadMgr::GetInstance();
    auto* task = new HeapTask<F>(name, std::move(body));
    logic.IsLogicThread() ? logic.RunAfterTask(*task, order) : logic.PostCmd(*task);
}

/// Frees an object after the running task, so that this may be called from inside one of its methods.
template <class T>
void Retire(std::unique_ptr<T> object) {
    if (object) AfterTask("Retire", [object = std::move(object)]() mutable { object.reset(); });
}
