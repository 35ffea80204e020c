#pragma once

#include <cstdint>

/// Fills the buffer with random bytes that nobody can foresee. Returns 0. Any thread.
int OKO_CPYPT_RealRandom(void* buffer, uint32_t size);
