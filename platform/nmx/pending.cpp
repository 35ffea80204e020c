#include "nmx_sdk/engine.h"

#define QVO_PENDING __attribute__((weak))

QVO_PENDING sorvik::nmx::ISRTCEngine* createNmxEngine() {
    return nullptr;
}
