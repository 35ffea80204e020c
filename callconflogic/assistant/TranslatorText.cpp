/*
 * Drives a translation task through a chain of steps: GetToken sends an HTTP request, its callback
 * posts the token as a message, and HandleGetTokenResult opens the socket link with it. Later
 * messages tell the state of the link and the notices of the service. Failures go to
 * m_reconnector, whose retry stops the link and begins again with a new token. m_bindInfo is set
 * exactly while a task exists, and the handlers and GetToken rely on it.
 */
#include "assistant/TranslatorText.h"

#include <tuple>

#include "assistant/ServiceLink.h"
#include "msgcenter/HttpUtil.h"
#include "oko_confctrl/server_operations.h"
#include "people/CurrentConf.h"
#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"
#include "util/WebAddress.h"

namespace {

Json::Value Parse(std::string_view text) {
    Json::Value value;
    commonutil::PublicUtil::SafeParseJson(text, value);
    return value;
}

/// The text under a key of an object. Empty if the key is missing or has no text.
std::string TextAt(const Json::Value& object, const char* key) {
    const Json::Value value = object.isObject() ? object[key] : Json::Value();
    return value.isString() ? value.asString() : std::string();
}

// bindText2 takes no part, so a start that differs in it alone counts as the same task.
bool IsSameTask(const TranslatorBindInfo& a, const TranslatorBindInfo& b) {
    const auto parts = [](const TranslatorBindInfo& info) {
        return std::tie(info.localAuthAppId, info.credential, info.acURL, info.wssUrl, info.taskUuid,
                        info.useProxy);
    };
    return parts(a) == parts(b);
}

}  // namespace

// Retries are infinite here, so the reconnector never calls giveUp and none is passed.
TranslatorText::TranslatorText()
    : m_reconnector(TaskReconnector::TASK_TRANSLATION, true,
                    {[this] { StopTask(); }, [this] { GetToken(); }}) {}

void TranslatorText::StartTask(const TranslatorBindInfo& bindInfo) {
    if (m_bindInfo && IsSameTask(*m_bindInfo, bindInfo)) {
        LOG(Info) << "local conf info same";
        return;
    }
    // The old task must end before m_bindInfo is replaced, because EndTask resets it and also
    // cancels a retry that is still pending.
    EndTask();
    LOG(Info) << "start task, bindInfo.localAuthAppId = " << LogStream::FilterWord(bindInfo.localAuthAppId);
    m_bindInfo = bindInfo;
    GetToken();
}

void TranslatorText::StopTask() {
    LOG(Info) << "start";
    oko_confctrl_stop_kvt_wss();
}

// Once m_bindInfo is empty, IsExpected turns down messages that are still on their way.
void TranslatorText::EndTask() {
    LOG(Info) << "start";
    StopTask();
    m_bindInfo.reset();
    m_reconnector.StopReconnect();
}

// Needs a task, because m_bindInfo is read without a check.
void TranslatorText::AddAiInterpretEvent(int32_t result, std::initializer_list<ut::Field> fields) const {
    Json::Value body = ut::Body(fields);
    body["taskUuid"] = m_bindInfo->taskUuid;
    UtEventNotify::AddUtEventAiInterpret(result, "kvt", body);
}

// ---- The token ----

void TranslatorText::GetToken() {
    // The counter is shared by all objects and the number travels with the request. If request 3
    // is still open when a retry sends request 4, the late answer to 3 no longer matches
    // m_tokenRequest and is dropped.
    static uint32_t requests = 0;
    m_tokenRequest = ++requests;
    LOG(Info) << "acURL = " << m_bindInfo->acURL;
    Json::Value body;
    body["appId"] = m_bindInfo->localAuthAppId;
    body["credential"] = m_bindInfo->credential.c_str();
    HttpReqParam request{.url = m_bindInfo->acURL,
                         .body = PublicUtil::JsonToString(body),
                         .headerList = {{"Content-Type", "application/json;charset=UTF-8"}}};
    request.noProxy = !m_bindInfo->useProxy;
    // The translator may be gone when the answer comes.
    request.callback = [number = m_tokenRequest](int32_t enCode, uint32_t statuscode,
                                                 const std::string& answer) {
        OnGetTokenCallback(number, enCode, statuscode, answer);
    };
    const bool isHttps = !WebAddressOnly(request.url).empty();
    if (!isHttps) LOG(Error) << "the credential goes to https addresses only";
    const int refusal = isHttps ? HttpUtil::GetInstance().AsynSend(request) : int{SDKERR_INVALID_ARGUMENT};
    // A request that could not be sent takes the same path as a failed one: the callback posts an
    // empty token, and that leads to a retry.
    if (refusal) request.callback(refusal, 0, {});
}

// Static, so that it needs no living object: it only posts a message. An empty token stands for
// every failure, be it a network error, a status other than 200 or an answer without text under
// "result".
void TranslatorText::OnGetTokenCallback(uint32_t request, int32_t enCode, uint32_t statuscode,
                                        const std::string& body) {
    constexpr uint32_t kStatusOk = 200;
    LOG(Info) << "enCode = " << enCode << ", statuscode = " << statuscode;
    const bool isGranted = enCode == 0 && statuscode == kStatusOk;
    MsgCenter::Post(TRANSLATOR_GET_TOKEN_RESULT, static_cast<uint32_t>(enCode), request,
                    MsgPayload::Own(SecretText::Take(isGranted ? TextAt(Parse(body), "result") : "")));
}

void TranslatorText::HandleGetTokenResult(const OkoMsgData& msg) {
    const auto* token = Payload<SecretText>(msg);
    if (!token || msg.param2 != m_tokenRequest) return;
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "pConf is null";
        return;
    }
    // The cause of the failure no longer matters here; each one is retried after the usual 60
    // seconds.
    if (token->empty()) {
        LOG(Error) << "get token is null, reconnect";
        m_reconnector.ReConnect(TaskReconnector::kUsualDelay);
        return AddAiInterpretEvent(1, {{"stage", "getToken"}});
    }

    std::string host;
    std::string path;
    int32_t port = 0;
    PublicUtil::SplitUrl(m_bindInfo->wssUrl, host, path, port);
    LOG(Info) << "address = " << host << ", port = " << port;
    auto link = LinkToService(host, static_cast<uint16_t>(port), *token, *conf);
    COPY_FIELDS(*link, *m_bindInfo, taskUuid, localAuthAppId, bindText2, useProxy);
    CopyText(link->urlPath, path);
    // A refused call is retried after 60 seconds. An accepted one has 30 seconds to bring up the
    // link, or the task starts again.
    m_reconnector.AwaitService(oko_confctrl_start_kvt_wss(*link));
}

// ---- The service ----

void TranslatorText::HandleKvtSocketStatusNotify(const OkoMsgData& msg) {
    // The reconnector acts on the state first and returns the error type, which is empty unless
    // authentication failed.
    const char* errorType = m_reconnector.HandleSocketStatus(msg);
    AddAiInterpretEvent(static_cast<int32_t>(msg.param1),
                        {{"stage", "socketStatus"}, {"errorType", errorType}});
}

void TranslatorText::HandleRecvHisMsgNotify(const OkoMsgData& msg) {
    const std::string_view text = PayloadText(msg);
    if (text.empty()) {
        LOG(Warn) << "strMsg length is 0";
        return;
    }
    const Json::Value notice = Parse(text);
    // Anything but an object must stop here, because jsoncpp does not allow looking up a key in a
    // string, a number or an array.
    if (!notice.isObject()) return;
    const std::string msgType = TextAt(notice, "msgType");
    const std::string dataMsg = TextAt(notice["data"], "message");
    const bool isError = msgType == "error";
    if (!isError) {
        LOG(Info) << "recv msgType = " << msgType << ", dataMsg = " << dataMsg;
    } else if (dataMsg.find("auth fail") != dataMsg.npos) {
        LOG(Error) << "recv error, auth fail, reconnect immediately";
        // A failed authentication is retried after 1 second, since the retry fetches a new token
        // anyway. Other errors wait 60 seconds.
        m_reconnector.ReConnect(TaskReconnector::kAuthFailDelay);
    } else {
        LOG(Error) << "recv error, dataMsg = " << dataMsg << ", ReConnect";
        m_reconnector.ReConnect(TaskReconnector::kUsualDelay);
    }
    // "close" is reported with result 1 like an error, but starts no retry by itself.
    AddAiInterpretEvent(isError || msgType == "close",
                        {{"stage", "hisNotify"}, {"notifyType", msgType}, {"message", dataMsg}});
}
