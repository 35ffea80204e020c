#pragma once

#include <cstdint>
#include <string>
#include <vector>

// HTTP requests in the background, and random texts that name a request. Any thread may call. The certificate
// of the other side is always checked.

struct OkoHttpHeader {
    std::string name;
    std::string value;
};

struct OkoHttpProxyParam {
    char uri[256];  ///< with "https://" before it, the way to the proxy is encrypted
    uint32_t port;
    char userName[256];
    char password[300];      ///< in clear; the caller wipes it after the request is sent
    bool isPasswordInClear;  ///< it may travel so to the proxy; otherwise only where the way there is
                             ///< encrypted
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

/// Comes once for each accepted request, on a thread of this library and never inside oko_http_asyn_send.
/// `httpRet` is 0 when the server answered; `rsp` is null when no answer came, and valid during the call. The
/// receiver releases the handle.
using OkoHttpCallback = int (*)(uint32_t handle, int32_t httpRet, const OkoHttpRsp* rsp);

struct OkoHttpSendParam {
    std::string url;
    uint32_t requestKind = 0;  ///< 0: POST
    std::string body;
    std::vector<OkoHttpHeader> headers;
    std::string tlsCa;                              ///< trusted certificates as text; empty: the system's
    const OkoHttpProxyParam* proxyParam = nullptr;  ///< null: no proxy. Read during the call only
    uint32_t tcpTimeout = 10;                       ///< s
    uint32_t requestTimeout = 30;                   ///< s
    uint32_t longestAnswer = 1024 * 1024;           ///< bytes; a longer one counts as a failure
    OkoHttpCallback callback = nullptr;
};

/// Returns 0 and the request's handle, or an error; then no callback comes. Another request may get a handle
/// that was released.
int oko_http_asyn_send(const OkoHttpSendParam& param, uint32_t* handle);
int oko_http_release_handle(uint32_t handle);

struct OkoHttpTraceInfo {
    char requestId[33];
    char url[512];
};

/// What became of a request, until its handle is released. Also inside the callback.
int HTTPAPI_GetTraceInfo(uint32_t handle, OkoHttpTraceInfo* traceInfo);

/// Where settings of the transport may lie, and its log. This one needs neither, and only checks that they
/// are named.
int oko_http_update_config_file_path(const char* configPath, const char* logPath);

/// Where a list of revoked certificates lies; nothing when there is none. Returns 0, or an error when
/// the path does not fit.
int http_get_crl_abs_path(bool isRoot, bool isAbsolute, char* path, uint32_t size);

/// Fills the buffer with random letters and digits and the end of the text.
void oko_websocket_gen_sequence(char* buffer, uint32_t size);

/// The value of global configuration 129, written when a proxy refuses a connection.
struct OkoProxyErrorInfo {
    uint32_t requestType;
    uint32_t linkType;
    char url[512];
    char userName[256];
    char password[128];  ///< the proxy's, in clear
    uint32_t errorCode;
};
static_assert(sizeof(OkoProxyErrorInfo) == 908);

/// The value of global configuration 130: how the user identifies to the proxy.
struct OkoProxyAccount {
    char userName[256];
    char password[128];  ///< encrypted, as Base64
};
static_assert(sizeof(OkoProxyAccount) == 384);
