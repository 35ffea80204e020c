#pragma once

#include <cstdint>
#include <string>
#include <vector>

// HTTP requests in the background, and random texts that identify a request. Any thread may call. The
// server's certificate is always checked.

struct OkoHttpHeader {
    std::string name;
    std::string value;
};

struct OkoHttpProxyParam {
    char uri[256];  ///< if it begins with "https://", the connection to the proxy is encrypted
    uint32_t port;
    char userName[256];
    char password[300];  ///< in clear; the caller wipes it after the request has been sent
};

struct OkoHttpRsp {
    uint32_t statusCode = 0;
    std::vector<OkoHttpHeader> headers;  ///< in the order received
    std::string body;
};

/// Why no answer came.
enum : int32_t {
    OKO_HTTP_NO_SUCH_HOST = 3,
    OKO_HTTP_NOT_CONNECTED = 7,
    OKO_HTTP_REQUEST_TIMEOUT = 26,
    OKO_HTTP_CONNECT_TIMEOUT = 106,
    OKO_HTTP_CONNECTION_LOST = 107,
    OKO_HTTP_TLS_FAILED = 128,
    OKO_HTTP_CERTIFICATE_REFUSED = 160,
    OKO_HTTP_FAILED = 255,
    OKO_HTTP_PROXY_REFUSED = 304,
};

/// Called once for each accepted request, on a thread of this library and never during oko_http_asyn_send.
/// `httpRet` is 0 when the server answered. `rsp` is valid during the call, and null when no answer came. The
/// receiver releases the handle.
using OkoHttpCallback = int (*)(uint32_t handle, int32_t httpRet, const OkoHttpRsp* rsp);

struct OkoHttpSendParam {
    std::string url;
    uint32_t requestKind = 0;  ///< 0: POST
    std::string body;
    std::vector<OkoHttpHeader> headers;
    std::string tlsCa;                              ///< trusted certificates as text; empty: the system's
    const OkoHttpProxyParam* proxyParam = nullptr;  ///< null: no proxy. Only read during the call
    uint32_t tcpTimeout = 10;                       ///< s
    uint32_t requestTimeout = 30;                   ///< s
    uint32_t longestAnswer = 1024 * 1024;           ///< bytes; a longer one counts as a failure
    OkoHttpCallback callback = nullptr;
};

/// Returns 0 and the request's handle, or an error. After an error no callback comes. A released handle may
/// be given to another request.
int oko_http_asyn_send(const OkoHttpSendParam& param, uint32_t* handle);
int oko_http_release_handle(uint32_t handle);

/// Whether later requests may send the password to the proxy in clear. Until it is allowed, the password is
/// sent only over an encrypted connection.
///
/// Earlier versions of the library lack this function, and decide by themselves.
[[gnu::weak]] void oko_http_allow_proxy_password_in_clear(bool isAllowed);

struct OkoHttpTraceInfo {
    char requestId[33];
    char url[512];
};

/// Tells about a request until its handle is released. May also be called in the callback.
int HTTPAPI_GetTraceInfo(uint32_t handle, OkoHttpTraceInfo* traceInfo);

/// Tells the transport where to find its settings and where to write its log. This stand-in needs neither,
/// and only checks that both paths are there.
int oko_http_update_config_file_path(const char* configPath, const char* logPath);

/// Writes the path of the list of revoked certificates, or an empty text if there is none. Returns 0, or an
/// error if the path does not fit.
int http_get_crl_abs_path(bool isRoot, bool isAbsolute, char* path, uint32_t size);

/// Fills the buffer with random letters and digits, and a terminating zero.
void oko_websocket_gen_sequence(char* buffer, uint32_t size);

/// The value of global configuration 129. It is written when a proxy refuses a connection.
struct OkoProxyErrorInfo {
    uint32_t requestType;
    uint32_t linkType;
    char url[512];
    char userName[256];
    char password[128];  ///< the proxy's, in clear
    uint32_t errorCode;
};
static_assert(sizeof(OkoProxyErrorInfo) == 908);

/// The value of global configuration 130: the user's account at the proxy.
struct OkoProxyAccount {
    char userName[256];
    char password[128];  ///< encrypted, as Base64
};
static_assert(sizeof(OkoProxyAccount) == 384);
