#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <string>
#include <thread>

/// Ends the program with a message if this object lives for more than a minute.
class HangGuard {
public:
    explicit HangGuard(std::string what) : m_what(std::move(what)) {}
    ~HangGuard() {
        {
            std::lock_guard lock(m_mutex);
            m_isOver = true;
        }
        m_changed.notify_one();
        m_thread.join();
    }
    HangGuard(const HangGuard&) = delete;
    HangGuard& operator=(const HangGuard&) = delete;

private:
    /// Such work usually takes a second, but the machine may be very busy.
    static constexpr std::chrono::seconds kLimit{60};

    void Watch() {
        std::unique_lock lock(m_mutex);
        if (m_changed.wait_for(lock, kLimit, [this] { return m_isOver; })) return;
        std::fprintf(stderr, "Hangs: %s\n", m_what.c_str());
        std::abort();
    }

    const std::string m_what;
    std::mutex m_mutex;
    std::condition_variable m_changed;
    bool m_isOver = false;
    std::thread m_thread{&HangGuard::Watch, this};
};
