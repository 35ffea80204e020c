#pragma once

#include <cstdint>

// The total time in milliseconds for which the logic thread has been blocked so far, for example by an
// application that does not return from a report. Timers do not count this time. Logic thread only.

uint64_t GetBlockedTime();
/// For tests, which cannot move the clock that measures this time.
void AddBlockedTime(uint64_t milliseconds);
