#pragma once

#include <cstdint>

// Measures how long an operation and its named steps take, and logs the sum when the operation ends. A step
// of an operation that is not being measured is logged when the step ends. Any thread.

void StartTimeTaken(uint32_t category, const char* operation);
void StartTimeTakenStep(uint32_t category, const char* operation, const char* step);
void FinishTimeTakenStep(uint32_t category, const char* operation, const char* step);
void FinishTimeTaken(uint32_t category, const char* operation);
