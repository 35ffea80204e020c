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

/// What the login says about servers and the way to them.
struct HttpLoginParam {
    std::string uri;  ///< of the proxy
    uint32_t port = 0;
    std::string account;
    std::string serverTrellanAddress;  ///< the portal
    uint32_t serverTrellanPort = 0;
    std::string localIP;
    std::string localIpList;  ///< all of them, for the media engine
    SecretText token;

    struct Proxy {
        std::string uri;
        uint32_t port = 0;
        std::string userName;
        std::string password;  ///< as it is stored: encrypted, then Base64
    } proxyParam;

    struct Tls {
        std::string rootCertPath;
        uint32_t verifyMode = 0;
        uint32_t verifyServerMode = 0;
    } tls;
};

/// `result` is the transport's, 0 when the server answered; then `status` is its HTTP status. The body comes
/// with a success only.
using HttpResultCallback = std::function<void(int32_t result, uint32_t status, std::string body)>;

struct HttpReqParam {
    std::string url;
    std::string body;
    std::vector<std::pair<std::string, std::string>> headerList;
    uint32_t requestKind = 0;
    HttpResultCallback callback;
    uint32_t noProxy = 0;  ///< not through the proxy, though there is one
};

/// Sends HTTP requests in the background, with the proxy and the certificates of the login. Logic thread
/// only; that is where callbacks come, too.
class HttpUtil {
public:
    static HttpUtil& GetInstance();

    /// The network has changed.
    void SetLocalIps(const std::string& localIpList) { m_httpBasicInfo.localIpList = localIpList; }

    void InitParam(const tagQvoLoginParam& login);
    const HttpLoginParam& GetBasicInfo() const { return m_httpBasicInfo; }
    void SetProxyPasswordInClear(bool isAllowed) { m_isProxyPasswordInClear = isAllowed; }

    /// Returns 0 when the request is on its way: then its callback is called once.
    int AsynSend(const HttpReqParam& request);

    /// The number under which the outcome of a request is reported elsewhere; 0 for a success.
    static uint32_t GetErrnoFromHttpRetExt(int32_t httpRet, uint32_t statusCode);

private:
    HttpUtil() = default;

    static int HttpCallback(uint32_t handle, int32_t httpRet, const OkoHttpRsp* rsp);
    void DealHttpCallback(const OkoMsgData& msg);
    void SetProxy(OkoHttpSendParam& param, OkoHttpProxyParam& proxy) const;

    HttpLoginParam m_httpBasicInfo;
    bool m_isProxyPasswordInClear = false;
    std::unordered_map<uint32_t, HttpResultCallback> m_pending;  // by the transport's handle

    static constexpr MsgRow<HttpUtil> kMessages[] = {{HTTP_E_EVT_CALLBACK, &HttpUtil::DealHttpCallback}};
    MsgTable<HttpUtil> m_messages{*this, kMessages};
};
