#pragma once

#include <cstddef>

/// Memory for tasks. They are made on one thread and freed on another, which is slow with malloc. Here each
/// piece goes back to the thread that it came from, which can use it again without a lock. Any thread.
namespace taskmemory {

/// Aligned like malloc's. What is longer than an ordinary task comes from malloc.
void* Allocate(size_t size);
void Free(void* memory);

}  // namespace taskmemory
