#pragma once

#include <cstddef>

/// Memory for tasks. A task is created on one thread and freed on another, which is slow with malloc. Here
/// each piece of memory returns to the thread that has allocated it, and that thread can use it again without
/// a lock. Any thread.
namespace taskmemory {

/// Returns memory with the same alignment as malloc. Pieces that are larger than a usual task come from
/// malloc.
void* Allocate(size_t size);
void Free(void* memory);

}  // namespace taskmemory
