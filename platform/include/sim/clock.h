#pragma once

#include <chrono>

namespace sim {

/// The clock behind every time and timer of the process. It runs by itself until a test takes it over;
/// from then on it stands still but for Advance. All calls may come from any thread.
class Clock {
public:
    static void TakeOver();
    /// The clock runs on from where it stands.
    static void Release();

    /// Moves a taken-over clock on. Timers that fall due run in the order of their times, each seeing its
    /// own time on the clock; returns when they have run. Threads in VESK_SleepMs wake when their time has
    /// come. Does nothing while the clock runs by itself. Not to be called from a timer's procedure.
    static void Advance(std::chrono::milliseconds by);

    /// Gives a taken-over clock another date, as whoever sets it does, or a computer that has slept. No timer
    /// notices.
    static void MoveDate(std::chrono::milliseconds by);
};

}  // namespace sim
