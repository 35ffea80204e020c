#pragma once

#include <cstdint>

// Finds threads that hang. The caller adds an entry with a time limit, and lets the watched thread delete it.
// If the entry is still there when the time is over, this is logged once as an error ("task blocked"), from a
// separate thread. When the entry is deleted after that, the log says how long it took. Any thread.

/// If the entry already exists, it keeps its start time. So a long block counts as one.
void AddBlockTask(uint32_t kind, const char* name, uint64_t milliseconds);
void DeleteBlockTask(uint32_t kind, const char* name);
/// Whether an entry is still there after its time limit.
bool IsAnyTaskBlocked();
