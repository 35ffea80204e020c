/*
 * Sends HTTP requests through the transport library and brings their answers back to the logic
 * thread. InitParam keeps the login's proxy and certificate path; AsynSend builds a request from
 * them and files its callback under the transport's handle. The answer arrives in HttpCallback on
 * the transport's thread, which packs a copy into an HttpRspInfo and posts it. DealHttpCallback
 * then finds the callback by the handle and calls it. The map of waiting callbacks is used on the
 * logic thread only, so it has no lock.
 */
#include "msgcenter/HttpUtil.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <memory>
#include <optional>

#include "qvo/private_records.h"
#include "qvo/result_codes.h"
#include "qvo_utils/private_manager.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

constexpr uint32_t kTcpTimeout = 10;  // s
constexpr uint32_t kRequestTimeout = 30;
constexpr uint32_t kStatusOk = 200;
constexpr uint32_t kTooManyRequests = 429;

/// An answer on its way to the logic thread. It releases the transport's handle only when it has found its
/// request, because the transport may then use the handle again.
struct HttpRspInfo {
    // A shared_ptr calls its deleter even when it holds null, so this pointer serves only to
    // release the number once, when the last owner goes. Moving or copying the record cannot
    // release it twice.
    explicit HttpRspInfo(uint32_t number)
        : handle(nullptr, [number](const void*) { oko_http_release_handle(number); }) {}

    std::shared_ptr<const void> handle;
    std::optional<OkoHttpRsp> answer;
    OkoHttpTraceInfo trace{};
};

std::string ReadFile(const std::string& path) {
    if (path.empty()) return {};
    std::ifstream file(path, std::ios::binary);
    std::string text;
    // Reads up to the first zero byte, which for a text file means the whole file. A missing file
    // and an empty one both leave `text` empty.
    std::getline(file, text, '\0');
    if (text.empty()) LOG(Warn) << "the certificates of the login cannot be read; the system's serve instead";
    return text;
}

std::string HeaderValue(const OkoHttpRsp& answer, std::string_view name) {
    const auto found = std::ranges::find(answer.headers, name, &OkoHttpHeader::name);
    return found != answer.headers.end() ? found->value : std::string();
}

}  // namespace

HttpUtil& HttpUtil::GetInstance() {
    static auto& instance = *new HttpUtil;
    return instance;
}

void HttpUtil::InitParam(const tagQvoLoginParam& login) {
    LOG(Info) << "account:" << LogStream::FilterWord(login.account) << ", uri:" << login.proxy.uri
              << ", serverTrellanAddress:" << LogStream::FilterWord(login.serverTrellanAddress)
              << "localIP:" << LogStream::FilterWord(login.sipRegisterParam.localIp)
              << ", login.proxy.port:" << login.proxy.port
              << ", login.serverTrellanPort:" << login.serverTrellanPort
              << ", login.tls.verifyMode:" << login.tls.verifyMode
              << ", login.tls.verifyServerMode:" << login.tls.verifyServerMode;
    HttpLoginParam& info = m_httpBasicInfo;
    info.token = SecretText(copying::TextOf(login.token));
    info.localIP = copying::TextOf(login.sipRegisterParam.localIp);
    // Without a list, the addresses of SetLocalIps stay.
    if (*login.localIpList) info.localIpList = copying::TextOf(login.localIpList);
    COPY_FIELDS(info, login, account, serverTrellanAddress, serverTrellanPort);
    COPY_FIELDS(info, login.proxy, uri, port);
    COPY_FIELDS(info.proxyParam, login.proxy, uri, port, userName, password);
    COPY_FIELDS(info.tls, login.tls, rootCertPath, verifyMode, verifyServerMode);
}

int HttpUtil::AsynSend(const HttpReqParam& request) {
    if (request.url.empty()) LOG(Error) << "http req url is empty,please check";
    if (request.body.empty()) LOG(Error) << "http req body is empty,please check";
    if (request.headerList.empty()) LOG(Error) << "http req headerList is empty,please check";

    OkoHttpSendParam param;
    COPY_FIELDS(param, request, url, requestKind, body);
    for (const auto& [name, value] : request.headerList) param.headers.push_back({name, value});
    param.tcpTimeout = kTcpTimeout;
    param.requestTimeout = kRequestTimeout;
    param.callback = &HttpUtil::HttpCallback;
    // Read again for each request, so a path from SetRootCert counts from the next request on.
    param.tlsCa = ReadFile(m_httpBasicInfo.tls.rootCertPath);
    // SetProxy puts the address of this record into `param`, so it must live until
    // oko_http_asyn_send has returned.
    WipedRecord<OkoHttpProxyParam> proxy;
    if (!request.noProxy) SetProxy(param, *proxy);

    uint32_t handle = 0;
    const int result = oko_http_asyn_send(param, &handle);
    LOG(Info) << "ret = " << result << ", [asyn:HttpCallback][handle:" << handle << "][req:" << request.url
              << "][req_timeout:" << kRequestTimeout << "][tcp_timeout:" << kTcpTimeout << "] init.";
    if (result != 0) return SDKERR_FAILED;
    // The answer may reach HttpCallback before this line runs. It still finds its entry, because
    // HttpCallback only queues a message, which the logic thread handles after the present task. A
    // failed send stores nothing, so its callback is not called.
    m_pending.insert_or_assign(handle, request.callback);
    return SDKERR_SUCCESS;
}

void HttpUtil::SetProxy(OkoHttpSendParam& param, OkoHttpProxyParam& proxy) const {
    const HttpLoginParam::Proxy& source = m_httpBasicInfo.proxyParam;
    if (source.uri.empty()) return;
    LOG(Info) << "m_httpBasicInfo.proxyParam.uri = " << source.uri
              << ", PublicUtil::FilterSensitiveWord(m_httpBasicInfo.proxyParam.userName) = "
              << LogStream::FilterWord(source.userName)
              << ", m_httpBasicInfo.proxyParam.port = " << source.port;
    COPY_FIELDS(proxy, source, uri, port, userName);
    if (!source.password.empty()) {
        commonutil::CommonUtilPrivateManager::getInst().Base64DecodeThenDecrypt(
            source.password, proxy.password, sizeof proxy.password);
    }
    param.proxyParam = &proxy;
}

/// Called on the transport's thread, so it uses only its arguments.
int HttpUtil::HttpCallback(uint32_t handle, int32_t httpRet, const OkoHttpRsp* rsp) {
    // Made first, so that the handle is released together with this record, also when the message
    // is dropped.
    HttpRspInfo info(handle);
    if (rsp) {
        info.answer = *rsp;
        LOG(Info) << "eHttpRet:" << httpRet << ", [resp][handle:" << handle
                  << "] status = " << rsp->statusCode << ".";
    } else {
        LOG(Error) << "[resp][handle:" << handle << "]pstHttpRsp is null. status = " << httpRet << ".";
    }
    HTTPAPI_GetTraceInfo(handle, &info.trace);
    // The signed result travels as an unsigned number and is cast back in DealHttpCallback: -1
    // goes as 4294967295 and comes out as -1. The trace must be read before this, since `info` is
    // moved away here.
    MsgCenter::Post(HTTP_E_EVT_CALLBACK, handle, static_cast<uint32_t>(httpRet),
                    MsgPayload::Own(std::move(info)));
    return rsp ? SDKERR_SUCCESS : SDKERR_INVALID_ARGUMENT;
}

void HttpUtil::DealHttpCallback(const OkoMsgData& msg) {
    HttpRspInfo* info = Payload<HttpRspInfo>(msg);
    if (!info) return;
    const auto httpRet = static_cast<int32_t>(msg.param2);
    LOG(Info) << "param1 = " << msg.param1 << ", param2 = " << httpRet
              << ", stHttpTraceInfo.requestId = " << info->trace.requestId;
    if (httpRet == OKO_HTTP_PROXY_REFUSED) {
        OkoProxyErrorInfo error{};
        COPY_FIELDS(error, info->trace, url);
        error.errorCode = OKO_HTTP_PROXY_REFUSED;
        OkoSetGlobalCfg(CFG_NETWORK_PROXY_ERROR, &error, sizeof error);
    }

    // Takes the entry out before the call, so that the callback may itself use AsynSend, which
    // changes the map.
    const auto pending = m_pending.extract(msg.param1);
    if (!pending || !pending.mapped()) return;
    const HttpResultCallback& callback = pending.mapped();
    // Without an answer, no server has given a status. The callback gets 0 and 0 if the transport
    // reported no error, and otherwise the error together with 200, so it must look at `result`
    // before `status`.
    if (!info->answer) return callback(httpRet, httpRet == 0 ? 0 : kStatusOk, {});

    const std::string warning = HeaderValue(*info->answer, "Warning");
    if (!warning.empty()) LOG(Info) << "pszWarnValue = " << warning;
    const uint32_t status = info->answer->statusCode;
    // Only the transport's result and status 429 count here. A 404 with httpRet 0 still passes its
    // body on, so the callback has to check the status itself.
    const bool isSuccess = GetErrnoFromHttpRetExt(httpRet, status) == 0;
    callback(httpRet, status, isSuccess ? std::move(info->answer->body) : std::string());
}

uint32_t HttpUtil::GetErrnoFromHttpRetExt(int32_t httpRet, uint32_t statusCode) {
    if (httpRet == 0) {
        if (statusCode != kTooManyRequests) return 0;
        LOG(Warn) << "GetErrnoFromHttpRetExt StatusCode = " << statusCode;
        return SDKERR_SERVER_BUSY;
    }
    constexpr std::pair<int32_t, uint32_t> kErrors[] = {
        {OKO_HTTP_NO_SUCH_HOST, 11},       {OKO_HTTP_NOT_CONNECTED, 4},    {OKO_HTTP_REQUEST_TIMEOUT, 7},
        {OKO_HTTP_CONNECT_TIMEOUT, 7},     {OKO_HTTP_CONNECTION_LOST, 33}, {OKO_HTTP_TLS_FAILED, 3},
        {OKO_HTTP_CERTIFICATE_REFUSED, 32}};
    constexpr uint32_t kOtherError = 8;
    const auto row = std::ranges::find(kErrors, httpRet, &std::pair<int32_t, uint32_t>::first);
    // A result without a row becomes 8. OKO_HTTP_PROXY_REFUSED, for example, has none, while both
    // timeouts become 7.
    const uint32_t error = row != std::end(kErrors) ? row->second : kOtherError;
    LOG(Warn) << "GetErrnoFromHttpRetExt uiHttpRet = " << httpRet << ", uiRet = " << error;
    return error;
}
