#pragma once

#include <chrono>

namespace sim {

/// The clock behind every time and timer of the process. It runs by itself until a test takes it over. From
/// then on it stands still, and only Advance moves it. All calls may come from any thread.
class Clock {
public:
    static void TakeOver();
    /// The clock runs by itself again, from the time that it shows.
    static void Release();

    /// Moves a clock that was taken over. Timers that become due run in the order of their times, and each of
    /// them sees its own time on the clock. Returns when they have run. Threads in VESK_SleepMs wake when
    /// their time has come. Does nothing while the clock runs by itself. Do not call this from a timer's
    /// procedure.
    static void Advance(std::chrono::milliseconds by);

    /// Changes the date of a clock that was taken over, as happens when the user sets the clock or the
    /// computer wakes from sleep. Timers are not affected.
    static void MoveDate(std::chrono::milliseconds by);
};

}  // namespace sim
