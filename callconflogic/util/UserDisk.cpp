/*
 * Queues work and runs it in order on one detached thread, which holds the lock only while it
 * takes a piece, so posting does not wait for running work.
 */
#include "util/UserDisk.h"

#include <condition_variable>
#include <deque>
#include <mutex>

namespace {

/// Its thread runs until the process ends.
class Worker {
public:
    static Worker& Get() {
        // Never deleted, because the detached thread may still use the mutex and the queue while
        // the process ends.
        static auto& worker = *new Worker;
        return worker;
    }

    void Post(std::function<void()> work) {
        const std::lock_guard lock(m_mutex);
        m_queue.push_back(std::move(work));
        m_changed.notify_one();
    }

private:
    Worker() {
        std::thread([this] { Run(); }).detach();
    }

    [[noreturn]] void Run() {
        while (true) Next()();
    }

    std::function<void()> Next() {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] { return !m_queue.empty(); });
        auto work = std::move(m_queue.front());
        m_queue.pop_front();
        return work;
    }

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<std::function<void()>> m_queue;
};

}  // namespace

void UserDisk::Post(std::function<void()> work) {
    try {
        // The queue gets a copy, so `work` can still run here if starting the thread throws.
        Worker::Get().Post(work);
    } catch (const std::system_error&) {  // no thread can be started
        work();
    }
}
