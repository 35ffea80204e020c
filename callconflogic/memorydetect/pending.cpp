/*
 * Does nothing: neither creating the object nor starting the timer measures memory.
 */
#include "memorydetect/MemoryDetect.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING MemoryDetect::MemoryDetect() {}
QVO_PENDING MemoryDetect::~MemoryDetect() {}
QVO_PENDING void MemoryDetect::StartDetectTimer() {}
