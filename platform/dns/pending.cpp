#include "oko_dns.h"

#include "pending.h"

// A request that is not built yet is refused, so that nobody waits for its answer.

namespace {
constexpr int kNotBuilt = 1;
}

// clang-format off
QVO_PENDING int GLX_NETB_DnsGetIpByAsynResolve(const char*, uint32_t, uint32_t, GlxDnsCallback, void*, uint32_t) { return kNotBuilt; }
