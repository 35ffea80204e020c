#pragma once

#include <cstdint>

// For how many milliseconds the logic thread has been blocked so far, for example by an application that does
// not return from a report. Timers do not count this time. Logic thread only.

uint64_t GetStandstill();
/// For tests: the thread measures this by a clock that a test cannot move.
void AddStandstill(uint64_t milliseconds);
