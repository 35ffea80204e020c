// Counts the work that is left, so that a test can wait until there is none.

#include "sim/activity.h"

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "oko_os_adapter/vesk.h"
#include "os_adapter/rel_timers.h"

namespace sim {

namespace {

/// All unfinished work of the platform, and the functions of AddSettler.
class Work {
public:
    static Work& Get() {
        static auto* work = new Work;
        return *work;
    }

    void Begin() {
        std::lock_guard lock(m_mutex);
        ++m_begun;
        ++m_unfinished;
    }

    void End() {
        std::lock_guard lock(m_mutex);
        if (--m_unfinished == 0) m_allDone.notify_all();
    }

    uint64_t CountBegun() {
        std::lock_guard lock(m_mutex);
        return m_begun;
    }

    void WaitUntilAllDone() {
        std::unique_lock lock(m_mutex);
        m_allDone.wait(lock, [this] { return m_unfinished == 0; });
    }

    void AddSettler(std::function<void()> flush) {
        std::lock_guard lock(m_mutex);
        m_settlers.push_back(std::move(flush));
    }

    std::vector<std::function<void()>> GetSettlers() {
        std::lock_guard lock(m_mutex);
        return m_settlers;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_allDone;
    uint64_t m_begun = 0;
    uint64_t m_unfinished = 0;
    std::vector<std::function<void()>> m_settlers;
};

}  // namespace

Activity::Activity() {
    Work::Get().Begin();
}
Activity::~Activity() {
    Work::Get().End();
}

void AddSettler(std::function<void()> flush) {
    Work::Get().AddSettler(std::move(flush));
}

void Settle() {
    Work& work = Work::Get();
    RelTimers& timers = RelTimers::Get();
    const auto settlers = work.GetSettlers();
    uint64_t begun = 0;
    do {
        begun = work.CountBegun();
        timers.WaitUntilIdle();
        work.WaitUntilAllDone();
        for (const auto& flush : settlers) flush();
        // When a timer runs, it is first counted as begun work, and only then leaves the queue. So the queue
        // has to be checked first: a timer that has just left it shows in the count.
    } while (timers.HasDue() || work.CountBegun() != begun);
}

struct EventThread::State {
    struct Event {
        explicit Event(std::function<void()> event) : raise(std::move(event)) {}

        Activity activity;  // ends last, so that the event counts as work until everything that it held has
                            // been freed
        std::function<void()> raise;
    };

    void Run(const std::string& name) {
        VESK_PthreadSetName(name.c_str());
        std::unique_lock lock(mutex);
        for (;;) {
            changed.wait(lock, [this] { return isEnding || !events.empty(); });
            if (events.empty()) return;
            std::deque<Event> taken;
            taken.swap(events);
            lock.unlock();
            for (; !taken.empty(); taken.pop_front()) taken.front().raise();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Event> events;
    bool isEnding = false;
    std::thread thread;
};

EventThread::EventThread(std::string name) : m_state(std::make_unique<State>()) {
    m_state->thread = std::thread([state = m_state.get(), name = std::move(name)] { state->Run(name); });
}

EventThread::~EventThread() {
    {
        std::lock_guard lock(m_state->mutex);
        m_state->isEnding = true;
    }
    m_state->changed.notify_one();
    m_state->thread.join();
}

void EventThread::Post(std::function<void()> event) {
    {
        std::lock_guard lock(m_state->mutex);
        m_state->events.emplace_back(std::move(event));
    }
    m_state->changed.notify_one();
}

}  // namespace sim
