#pragma once

#include <cstdint>

/// Fills the buffer with random bytes that cannot be predicted. Returns 0. Any thread.
int OKO_CPYPT_RealRandom(void* buffer, uint32_t size);
