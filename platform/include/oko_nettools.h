#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Finds out which servers and ports can be reached through this network. Any thread may call. Each accepted
// probe answers on a thread of this library, never during the request. Requests return 0 for success.

struct ServerStateDetectTarget {
    std::string addr = {};
    uint32_t port = 0;
    uint32_t noUseProxy = 0;
    uint32_t isDomain = 0;
    std::string path = {};  ///< asked for over HTTPS
    uint32_t reserved1 = 0;
    uint32_t reserved2 = 20;
};

/// The first server that answered. If none did, the last one that failed.
struct ServerStateDetectResult {
    char sn[33];
    char server_uri[259];
    uint32_t server_is_ok;
    uint32_t reserved1;
    uint32_t any_server_ok;
    uint32_t reserved2;
    uint32_t is_finished;  ///< every server was tried, or one answered
    uint32_t reserved3[3];
};
static_assert(sizeof(ServerStateDetectResult) == 324);

/// Called once for each probe. The result is valid during the call.
using ServerStateDetectCallback = void (*)(const ServerStateDetectResult* result);

struct ServerStateDetectParam {
    uint32_t detectType = 3;
    uint32_t detectCount = 5;
    uint32_t timeout = 0;  ///< ms, for each server
    std::vector<ServerStateDetectTarget> targets;
    ServerStateDetectCallback callback = nullptr;
    std::string sn;  ///< identifies the probe in its results; up to 32 characters
    std::string ca;  ///< the file with the trusted certificates; empty: the system's
    uint32_t tls_mode = 0;
    /// Not 0: the certificate has to contain the address, which few certificates do.
    uint32_t verify_server_mode = 0;
    uint32_t wait_policy = 0;  ///< 0 if the first server is given by its IPv4 address, else 2
};

int oko_server_state_detect(const ServerStateDetectParam& param);

enum : uint8_t { TRANS_PROTOCOL_TCP = 1, TRANS_PROTOCOL_UDP = 2 };
enum : uint8_t { DETECT_PROTOCOL_STUN = 0, DETECT_PROTOCOL_STUN_CUSTOM = 1, DETECT_PROTOCOL_ICE = 2 };

struct AnyPortProbeItem {
    uint16_t port = 0;
    uint8_t transProtocol = 0;
    uint8_t noUseProxy = 0;
    uint8_t detectProtocol = 0;
    uint8_t result = 0;  ///< 1 when the port answered
    std::string addr = {};
};

struct AnyPortProbeResult {
    uint32_t sn = 0;
    std::vector<AnyPortProbeItem> items;  ///< the same as in the request, each with its result
};

struct AnyPortProbeParam {
    uint32_t sn = 0;
    void (*callback)(const AnyPortProbeResult& result) = nullptr;  ///< called once
    std::vector<AnyPortProbeItem> items;
};

int oko_any_port_detect_new(const AnyPortProbeParam& param);

/// Names for logs; never null.
const char* oko_get_detect_protocol_type_str(uint8_t detectProtocol);
const char* oko_get_trans_protocol_type_str(uint8_t transProtocol);
