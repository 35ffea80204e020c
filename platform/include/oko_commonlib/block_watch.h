#pragma once

#include <cstdint>

// Watches that a thread keeps up: whoever cares registers an entry and has the thread remove it. An entry
// that outlives its time is logged once as an error ("task blocked"), from a thread of its own, and again
// with the time it took when it is removed at last. Any thread.

/// An entry that is still there stays as it is, so that a long blockade is seen as one.
void AddBlockTask(uint32_t kind, const char* name, uint64_t milliseconds);
void DeleteBlockTask(uint32_t kind, const char* name);
/// Whether an entry has outlived its time and is still there.
bool IsAnyTaskBlocked();
