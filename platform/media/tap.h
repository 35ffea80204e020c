#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>

namespace media {

/// Holds the observer of one kind of frames, or none. The observer is called on one thread, with no lock
/// held. Any thread may replace it.
template <class Observer>
class Tap {
public:
    /// When this returns, the previous observer is no longer being called, unless that observer made this
    /// call.
    void Set(Observer* observer) {
        std::unique_lock lock(m_mutex);
        const bool isOther = std::exchange(m_observer, observer) != observer;
        if (!isOther || m_caller == std::this_thread::get_id()) return;
        m_ended.wait(lock,
                     [this, call = m_calls] { return m_caller == std::thread::id() || m_calls != call; });
    }
    bool IsSet() const {
        const std::lock_guard lock(m_mutex);
        return m_observer != nullptr;
    }

    /// Returns false without an observer, otherwise the result of `f`.
    template <class F>
    bool Call(F f) {
        Observer* observer = Begin();
        if (!observer) return false;
        const bool result = f(*observer);
        const std::lock_guard lock(m_mutex);
        m_caller = {};
        m_ended.notify_all();
        return result;
    }

private:
    Observer* Begin() {
        const std::lock_guard lock(m_mutex);
        if (!m_observer) return nullptr;
        m_caller = std::this_thread::get_id();
        ++m_calls;
        return m_observer;
    }

    mutable std::mutex m_mutex;
    std::condition_variable m_ended;
    Observer* m_observer = nullptr;
    std::thread::id m_caller;
    uint64_t m_calls = 0;
};

}  // namespace media
