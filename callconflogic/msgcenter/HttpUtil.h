#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "msgcenter/MsgTable.h"
#include "oko_httptrans.h"
#include "util/Secret.h"

struct tagQvoLoginParam;

/// The login's servers and proxy.
struct HttpLoginParam {
    std::string uri;  ///< of the proxy
    uint32_t port = 0;
    std::string account;
    std::string serverTrellanAddress;  ///< the portal
    uint32_t serverTrellanPort = 0;
    std::string localIP;
    std::string localIpList;  ///< all addresses of this computer, for the media engine
    SecretText token;

    struct Proxy {
        std::string uri;
        uint32_t port = 0;
        std::string userName;
        std::string password;  ///< encrypted, then converted to Base64
    } proxyParam;

    struct Tls {
        std::string rootCertPath;
        uint32_t verifyMode = 0;
        uint32_t verifyServerMode = 0;
    } tls;
};

/// `result` is 0 if the server has answered, and otherwise an error of the transport. `status` is the HTTP
/// status of the answer. `body` is empty unless the request has succeeded.
using HttpResultCallback = std::function<void(int32_t result, uint32_t status, std::string body)>;

struct HttpReqParam {
    std::string url;
    std::string body;
    std::vector<std::pair<std::string, std::string>> headerList;
    uint32_t requestKind = 0;
    HttpResultCallback callback;
    uint32_t noProxy = 0;  ///< 1: the request does not use the proxy
};

/// Sends HTTP requests in the background, with the proxy and the certificates of the login. Logic thread
/// only. Callbacks come on that thread as well.
class HttpUtil {
public:
    static HttpUtil& GetInstance();

    /// The network has changed.
    void SetLocalIps(const std::string& localIpList) { m_httpBasicInfo.localIpList = localIpList; }

    void InitParam(const tagQvoLoginParam& login);
    /// Uses another certificate than the login's, until the next login. An empty path keeps the present one.
    void SetRootCert(const std::string& path) {
        if (!path.empty()) m_httpBasicInfo.tls.rootCertPath = path;
    }
    const HttpLoginParam& GetBasicInfo() const { return m_httpBasicInfo; }

    /// Returns 0 if the request was sent. Then its callback is called once.
    int AsynSend(const HttpReqParam& request);

    /// Converts the outcome of a request to one error number, or to 0 for a success.
    static uint32_t GetErrnoFromHttpRetExt(int32_t httpRet, uint32_t statusCode);

private:
    HttpUtil() = default;

    static int HttpCallback(uint32_t handle, int32_t httpRet, const OkoHttpRsp* rsp);
    void DealHttpCallback(const OkoMsgData& msg);
    void SetProxy(OkoHttpSendParam& param, OkoHttpProxyParam& proxy) const;

    HttpLoginParam m_httpBasicInfo;
    std::unordered_map<uint32_t, HttpResultCallback> m_pending;  // by the transport's handle

    static constexpr MsgRow<HttpUtil> kMessages[] = {{HTTP_E_EVT_CALLBACK, &HttpUtil::DealHttpCallback}};
    MsgTable<HttpUtil> m_messages{*this, kMessages};
};
