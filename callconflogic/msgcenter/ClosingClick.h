#pragma once

#include <array>
#include <atomic>
#include <bit>
#include <cstdint>
#include <utility>

/// What a click can close.
enum class Closes : uint8_t {
    Nothing = 0,
    Voice = 1,  ///< what the microphone sends, while the microphone itself may be open
    Mic = 2 | Voice,
    Camera = 4,
    Share = 8,  ///< of a screen, window or camera, or a cast
    WhiteBoard = 16,
    All = 31,              ///< the user may stay in the conference: servers may refuse to end it
    Conf = 63,             ///< the user leaves, which closes all of it
    MicForNow = 64 | Mic,  ///< until a phone call is over or the sound is connected again, which open it
};

/// A click that closes something, from the call of the exported function until the logic thread has carried
/// it out. The logic thread may be busy for seconds before that. Meanwhile, nothing that the click closes is
/// opened, and what is open sends nothing. Any thread may make, begin, end and ask for clicks.
class ClosingClick {
public:
    explicit ClosingClick(Closes what) : ClosingClick(what, s_waiting) {}
    ClosingClick(ClosingClick&& other) noexcept
        : m_what(std::exchange(other.m_what, Closes::Nothing)), m_count(other.m_count) {}
    ClosingClick& operator=(ClosingClick&&) = delete;
    ~ClosingClick() { Count(-1); }

    /// To be called when the logic thread begins to carry out the click, which lasts as long as the result
    /// lives. What is opened from now on comes after the click, for example the preview after a conference.
    ClosingClick Begin() {
        ClosingClick running(m_what, s_running);
        const ClosingClick waiting(std::move(*this));
        return running;
    }

    /// Whether a click that closes this has not begun yet. If so, it must not be opened. `what` is a single
    /// thing.
    static bool IsWaiting(Closes what) { return s_waiting[Place(what)] > 0; }
    /// The same, also while the click is being carried out. If so, nothing of it may be sent.
    static bool IsClosing(Closes what) { return IsWaiting(what) || s_running[Place(what)] > 0; }

private:
    using Counts = std::array<std::atomic<int>, 7>;

    ClosingClick(Closes what, Counts& count) : m_what(what), m_count(count) { Count(1); }
    static size_t Place(Closes what) { return std::bit_width(static_cast<uint8_t>(what)) - 1; }
    void Count(int change) const {
        for (size_t i = 0; i < m_count.size(); ++i) {
            if (static_cast<uint8_t>(m_what) & 1u << i) m_count[i] += change;
        }
    }

    static inline Counts s_waiting{};
    static inline Counts s_running{};
    Closes m_what;
    Counts& m_count;
};
