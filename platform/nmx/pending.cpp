#include "nmx_sdk/engine.h"
#include "pending.h"

// clang-format off
QVO_PENDING sorvik::nmx::ISRTCEngine* createNmxEngine() { return nullptr; }
