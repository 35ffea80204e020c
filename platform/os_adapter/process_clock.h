#pragma once

#include <chrono>

/// The clock that every time of the process is read from. Reading takes no lock; the functions that steer the
/// clock belong to RelTimers, which tells everybody who waits for a time.
namespace process_clock {

using Time = std::chrono::nanoseconds;

/// Since some moment in the past. Never goes back.
Time RunTime();
/// Since 1970, UTC.
Time SystemTime();

bool IsTakenOver();
void TakeOver();
void Release();
/// Taken over only.
void MoveTo(Time runTime);
/// Of a clock that is taken over: the date alone.
void MoveDate(Time by);

}  // namespace process_clock
