#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <utility>

/// What a click can close. A click that leaves, ends or shuts down closes all of it.
enum class Closes : uint8_t { Mic = 1, Camera = 2, Share = 4, All = 7 };

/// A click that closes something, from the call of the exported function until the logic thread has carried
/// it out. The logic thread may be busy for seconds before that. Meanwhile, nothing that the click closes is
/// opened, and what is open sends nothing. Any thread may make, end and ask for clicks.
class ClosingClick {
public:
    explicit ClosingClick(Closes what) : m_what(static_cast<uint8_t>(what)) { Count(1); }
    ClosingClick(ClosingClick&& other) noexcept : m_what(std::exchange(other.m_what, uint8_t{0})) {}
    ClosingClick& operator=(ClosingClick&&) = delete;
    ~ClosingClick() { Count(-1); }

    /// Whether a click that closes this is waiting. `what` is a single thing.
    static bool IsWaiting(Closes what) { return s_waiting[static_cast<uint8_t>(what) >> 1].load() > 0; }

private:
    void Count(int change) const {
        for (size_t i = 0; i < s_waiting.size(); ++i) {
            if (m_what & (1u << i)) s_waiting[i].fetch_add(change);
        }
    }

    static inline std::array<std::atomic<int>, 3> s_waiting{};
    uint8_t m_what;
};
