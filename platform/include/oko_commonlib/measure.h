#pragma once

#include <cstdint>

// Measures how long an operation and its named steps take, and logs all times when the operation ends. If the
// operation itself is not being measured, a step is logged as soon as it ends. Any thread.

void StartTimeTaken(uint32_t category, const char* operation);
void StartTimeTakenStep(uint32_t category, const char* operation, const char* step);
void FinishTimeTakenStep(uint32_t category, const char* operation, const char* step);
void FinishTimeTaken(uint32_t category, const char* operation);
