#include "CallConfController.h"
#include "util/Pending.h"

// Fails both calls with fixed codes; GetCurCallId() leaves its output unwritten.
QVO_PENDING int CallConfController::GetCurCallId(uint32_t*) { return 411000016; }
QVO_PENDING int CallConfController::MuteSelf(uint32_t, uint32_t) { return 411000001; }
