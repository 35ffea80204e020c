#include "oko_nettools.h"

#include "pending.h"

// A request that is not built yet is refused, so that nobody waits for its answer.

namespace {
constexpr int kNotBuilt = 1;
}

// clang-format off
QVO_PENDING int oko_server_state_detect(const ServerStateDetectParam&) { return kNotBuilt; }
QVO_PENDING int oko_any_port_detect_new(const AnyPortProbeParam&) { return kNotBuilt; }
