#pragma once

#include <cstdint>

// Looks up the addresses of a name without blocking. Any thread may call.

struct GlxDnsAddress {
    uint32_t family;      ///< 0: IPv4, 1: IPv6
    uint8_t address[16];  ///< in network order; IPv4 takes the first four
};
static_assert(sizeof(GlxDnsAddress) == 20);

/// Called once for each accepted request, on a thread of this library and never during the request.
/// `resultCode` is 0 for success. The list is valid during the call, and null after a failure. From this call
/// on, `userData` belongs to the receiver.
using GlxDnsCallback = void (*)(uint32_t resultCode, uint32_t reserved1, const GlxDnsAddress* addressList,
                                uint32_t addressCount, uint32_t reserved2, void* userData);

/// `ipMode` is 0 for IPv4 only and 2 for both families, `timeout` is in seconds, `flags` is 0. Returns 0, or
/// an error. After an error no callback comes, and `userData` stays with the caller.
int GLX_NETB_DnsGetIpByAsynResolve(const char* domain, uint32_t ipMode, uint32_t timeout,
                                   GlxDnsCallback callback, void* userData, uint32_t flags);
