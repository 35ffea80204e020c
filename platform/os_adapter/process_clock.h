#pragma once

#include <chrono>

/// The clock from which every time of the process is read. Reading takes no lock. Only RelTimers calls the
/// functions that change the clock, and then wakes the threads that wait for a time.
namespace process_clock {

using Time = std::chrono::nanoseconds;

/// The time since some moment in the past. It never goes back.
Time RunTime();
/// The time since 1970, UTC.
Time SystemTime();

bool IsTakenOver();
void TakeOver();
void Release();
/// Only for a clock that was taken over.
void MoveTo(Time runTime);
/// Changes only the date. Only for a clock that was taken over.
void MoveDate(Time by);

}  // namespace process_clock
