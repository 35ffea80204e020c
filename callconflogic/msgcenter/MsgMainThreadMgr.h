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

/// The name of a task, for the log if the task has run for too long. The text must live as long as the
/// process.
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
    /// Frees the task, or releases the caller that waits for it. The queue does not use the task after this
    /// call. `ran` is false if the task was refused or has thrown an exception.
    virtual void Finish(bool ran) = 0;

protected:
    ~LogicTask() = default;

private:
    friend class MsgMainThreadMgr;
    TaskName m_name;
    LogicTask* m_next = nullptr;
};

/// The place of a task among those that run immediately after the running task.
enum class TaskOrder : uint8_t { InTurn, First };

/// The logic thread and its queue. All state of the library belongs to this thread. Other threads give it
/// tasks through RunOnLogic and PostToLogic (below). Any thread may call this class.
class MsgMainThreadMgr {
public:
    /// The first call starts the thread. The object is never destroyed.
    static MsgMainThreadMgr& GetInstance();

    static bool IsLogicThread();
    /// Whether Stop was called. From then on, no task is accepted and nothing is reported.
    static bool IsStopped() { return m_stopRunFlag.load(std::memory_order_acquire); }

    /// Runs the task, and returns when the task and everything that it has passed to RunAfterTask are done.
    /// On the logic thread the task runs at once. Returns false if the task was refused or has thrown an
    /// exception.
    template <class F>
    bool PushCmd(TaskName name, F& body) {
        return Push(
            name, [](void* context) { (*static_cast<F*>(context))(); }, &body);
    }

    /// Queues the task and returns at once, also on the logic thread. If the task is refused, only its Finish
    /// is called.
    void PostCmd(LogicTask& task);

    /// Runs the task when the running task has returned, before all queued tasks. Several such tasks run in
    /// the order of these calls. Logic thread only.
    void RunAfterTask(LogicTask& task, TaskOrder order = TaskOrder::InTurn);

    /// Sets a function that is called each time when a task has returned, before the tasks of RunAfterTask.
    /// Logic thread only.
    void OnEachTaskDone(void (*watcher)()) { m_watcher = watcher; }

    /// For tests: waits until no task is left. Tasks may post further tasks; this waits for them too.
    void WaitUntilIdle();

    /// Ends the thread after the running task, and releases all waiting callers.
    void Stop();
    /// Waits until the thread has ended after Stop. Must not be called on the logic thread.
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

    // All senders write m_newest, so it has a cache line of its own, apart from the members that the logic
    // thread writes. It points to the top of a stack: the logic thread takes the whole stack and reverses the
    // order.
    static constexpr size_t kLine = 64;
    alignas(kLine) std::atomic<LogicTask*> m_newest{nullptr};
    std::atomic<uint32_t> m_isAsleep{0};
    alignas(kLine) std::atomic<uint64_t> m_tasksRun{0};  // written by the logic thread only, as all below
    std::deque<LogicTask*> m_afterTask;
    void (*m_watcher)() = [] {};
    uint32_t m_shortSleeps = 0;  // successive ones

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

/// What a function returns if its task was refused: a failure code if R is a result code, otherwise an empty
/// value. Functions that return another number pass a value of their own.
template <class R>
constexpr R LogicFailure() {
    if constexpr (std::same_as<R, int> || std::same_as<R, tagSDKERR>) {
        return SDKERR_FAILED;
    } else {
        return R();
    }
}

/// Runs `body` on the logic thread and returns its result. After shutdown, or if `body` throws an exception,
/// returns `failure`.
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

/// Runs `body` on the logic thread later, never within the running task. `body` must own everything that it
/// uses.
template <class F>
void PostToLogic(TaskName name, F body) {
    MsgMainThreadMgr::GetInstance().PostCmd(*new HeapTask<F>(name, std::move(body)));
}

/// Runs `body` immediately after the running task. On other threads, this does the same as PostToLogic.
template <class F>
void AfterTask(TaskName name, F body, TaskOrder order = TaskOrder::InTurn) {
    auto& logic = MsgMainThreadMgr::GetInstance();
    auto* task = new HeapTask<F>(name, std::move(body));
    logic.IsLogicThread() ? logic.RunAfterTask(*task, order) : logic.PostCmd(*task);
}

/// Deletes an object after the running task. So a method of the object itself may call this.
template <class T>
void Retire(std::unique_ptr<T> object) {
    if (object) AfterTask("Retire", [object = std::move(object)]() mutable { object.reset(); });
}
