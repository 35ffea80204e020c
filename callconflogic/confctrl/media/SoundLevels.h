#pragma once

#include <cstdint>

// How loud the microphone and the speaker are. Engines measure that all the time; the application is told
// when it has changed. Logic thread only.

void NotifyMicInputLevelChange(uint32_t level);
void NotifySpkOutputLevelChange(uint32_t level);
