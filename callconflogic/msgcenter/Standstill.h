#pragma once

#include <cstdint>

// How long the logic thread has stood still so far, as it does while the application keeps it in a report, in
// milliseconds. Logic thread only.

uint64_t GetStandstill();
/// The thread measures it itself, by a clock that no test can move. So tests say it here.
void AddStandstill(uint64_t milliseconds);
