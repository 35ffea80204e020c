#include "oko_httptrans.h"

#include "pending.h"

// A request that is not built yet is refused, so that nobody waits for its answer.

namespace {
constexpr int kNotBuilt = 1;
}

// clang-format off
QVO_PENDING int oko_http_asyn_send(const OkoHttpSendParam&, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_http_release_handle(uint32_t) { return kNotBuilt; }
QVO_PENDING int HTTPAPI_GetTraceInfo(uint32_t, OkoHttpTraceInfo*) { return kNotBuilt; }
QVO_PENDING int oko_http_update_config_file_path(const char*, const char*) { return kNotBuilt; }
