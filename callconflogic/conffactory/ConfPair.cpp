/*
 * Pairs the application with a device by means of a code, and prepares a conference join for that
 * device. Starting a pairing first clears what an earlier one left, then asks the server about the
 * device over HTTPS. The answer shows whether the device takes plain commands, and if not, its key
 * is written to the certificate folder. Queries are numbered, so that an answer to an outdated one
 * is ignored. For a join, JoinPairConf asks for the conference's details through a function it is
 * given, and OnConfInfo takes the answer and allows the next join.
 */
#include "conffactory/ConfPair.h"

#include <json/value.h>

#include <algorithm>
#include <charconv>

#include "conffactory/SipRegister.h"
#include "msgcenter/HttpUtil.h"
#include "oko_commonlib/base64.h"
#include "oko_confctrl/conf_records.h"
#include "qvo/notifications.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Path.h"
#include "util/PublicUtil.h"

using qvoconflogic::CallbackToQvosdkHelper;

namespace {

/// Returns the value that follows the name, or nothing if the name is missing.
std::string_view ValueOf(std::string_view answer, std::string_view name) {
    const size_t begin = answer.find(name);
    if (begin == answer.npos) return {};
    const std::string_view rest = answer.substr(begin + name.size());
    // For the last value there is no separator. find then returns npos, and substr takes
    // everything that is left.
    return rest.substr(0, rest.find('&'));
}

// Gives 0 if the name is missing or no digits follow it, because from_chars then leaves the number
// untouched. So 0 does not prove that the server sent a 0.
uint32_t NumberOf(std::string_view answer, std::string_view name) {
    const std::string_view digits = ValueOf(answer, name);
    uint32_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

// The UI and the usage event may get different reasons, as they do when OnConfInfo has no details.
void ReportJoinFailure(tagSDKERR reason, tagSDKERR eventReason) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ENTER_PAIR_CONF_RESULT, SDKERR_FAILED, reason);
    UtEventNotify::AddUtEventBoardInvitedJoinConf(SDKERR_FAILED, static_cast<int32_t>(eventReason));
}

/// Makes the command with which a device joins a conference. It is not sent, because the library keeps no
/// pairing over which it could be sent.
void SendJoinPairConf(const tagCONFCTRL_S_CONF_INFO& conf) {
    Json::Value command;
    command["command_seq"] = "WEB_JoinConfAPI";
    command["param"]["confId"] = conf.confId;
    command["param"]["confAcs"] = conf.accessNum;
    // The chairman's password is preferred. The general one is used if the first character shows
    // that the other is empty.
    command["param"]["confPas"] = *conf.chairmanPwd ? conf.chairmanPwd : conf.generalPwd;
    // The text contains the password, which is why it is kept as a SecretText and only its length
    // is logged.
    const SecretText text = SecretText::Take(PublicUtil::JsonToString(command));
    LOG(Info) << "command of " << text.view().size() << " bytes";
}

}  // namespace

// ---- Pairing ----

void ConfPair::ResetPairState() {
    CallbackToQvosdkHelper::SetConfPairState(kIdle);
    m_deviceUuid.clear();
    m_uniCode.clear();
    m_isJoiningPairConf = false;
    // Makes the answer to a query that is still running outdated, so that it cannot touch the next
    // pairing.
    ++m_query;
}

tagSDKERR ConfPair::StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                                    const std::string& deviceUuid) {
    LOG(Info) << "filePath" << path::LoggedName(filePath) << "deviceUuid"
              << LogStream::FilterWord(deviceUuid);
    if (pairCode.empty() || filePath.empty() || deviceUuid.empty()) {
        LOG(Error) << "startQRCodePair: param is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    constexpr bool kIsForced = false;
    Start(pairCode, filePath, deviceUuid, kIsForced);
    return SDKERR_SUCCESS;
}

tagSDKERR ConfPair::StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                         const std::string& deviceUuid) {
    // Only the code is required here. If the folder is empty, WritePubKey stores no key.
    if (pairCode.empty()) {
        LOG(Error) << "StartQRCodePairForce: pair code is null";
        return SDKERR_FAILED;
    }
    constexpr bool kIsForced = true;
    Start(pairCode, filePath, deviceUuid, kIsForced);
    return SDKERR_SUCCESS;
}

/// Replaces a pairing that is still running.
void ConfPair::Start(const std::string& pairCode, const std::string& filePath, const std::string& deviceUuid,
                     bool isForced) {
    // Has to come first, because it clears the device id and sets the state to idle, both of which
    // are set anew below.
    ResetPairState();
    Asked& asked = CallbackToQvosdkHelper::GetAsked();
    asked.isQrCodePairForced = isForced;
    asked.isQrCodePairStarted = true;
    if (isForced) CallbackToQvosdkHelper::SetConfPairState(kPairing);
    m_certFolder = filePath;
    m_deviceUuid = deviceUuid;
    // The callers return SDKERR_SUCCESS even if the query could not be sent, so the application
    // learns of that through this report.
    if (QueryPairInfo(pairCode)) ReportFailure(SDKERR_FAILED, SDKERR_PAIRING_QUERY);
}

int ConfPair::QueryPairInfo(const std::string& pairCode) {
    HttpUtil& http = HttpUtil::GetInstance();
    const HttpLoginParam& login = http.GetBasicInfo();
    if (login.token.empty() || SipRegister::GetInstance().HasLoggedOut()) {
        LOG(Error) << "no account is logged in";
        return SDKERR_FAILED;
    }
    if (m_uniCode.empty()) BuildUniCode();
    const auto encode = &commonutil::PublicUtil::urlEncode;
    HttpReqParam request;
    request.url = "https://" + login.serverTrellanAddress + ':' + std::to_string(login.serverTrellanPort) +
                  "/ujv/rest/wireless-projection-code/rest/getterminalinfo";
    request.headerList = {{"Authorization", "Basic " + GLX_BASE64Encode(login.token.view())}};
    // The values are encoded so that a '&' or '=' inside one of them cannot be taken for the start
    // of another field.
    request.body = "PairCode=" + encode(pairCode) + "&IPAddress=" + encode(login.localIP) +
                   "&UniCode=" + encode(m_uniCode) + "&Account=" + encode(login.account);
    // The callback keeps its own number and compares it on arrival. If this query is 4, a new
    // Start raises the count to 5 in ResetPairState and to 6 here, so the answer to 4 is ignored.
    // It also holds this, so the object must still exist when the answer comes.
    request.callback = [this, query = ++m_query](int32_t result, uint32_t status, const std::string& answer) {
        if (query == m_query) HttpUtilCallback(result, status, answer);
    };
    return http.AsynSend(request);
}

tagSDKERR ConfPair::EnableCallPairFeature() {
    LOG(Info) << "oko_call_pair_feature ret = " << 0;
    BuildUniCode();
    return SDKERR_SUCCESS;
}

void ConfPair::BuildUniCode() {
    constexpr int32_t kPlatformsNamedByAddress[] = {2, 3, 4, 5, 6, 7, 11, 12};
    const HttpLoginParam& login = HttpUtil::GetInstance().GetBasicInfo();
    const bool isNamedByAddress =
        std::ranges::count(kPlatformsNamedByAddress, PublicUtil::GetPlatformType()) != 0;
    // On platform 3, for example, the code is the local address followed by the account. On
    // platform 1 it starts with the device id instead.
    m_uniCode = (isNamedByAddress ? login.localIP : m_deviceUuid) + login.account;
}

void ConfPair::HttpUtilCallback(int32_t result, uint32_t status, const std::string& answer) {
    constexpr uint32_t kTooManyRequests = 429;
    LOG(Info) << "enCode" << result;
    CallbackToQvosdkHelper::SetConfPairState(kIdle);
    // Looked at before the body is parsed, so that a busy server is told apart from an ordinary
    // failure. The status counts only if the request itself succeeded.
    if (result == 0 && status == kTooManyRequests) {
        ReportFailure(SDKERR_SERVER_BUSY, SDKERR_PAIRING_QUERY);
    } else if (result != 0 || answer.empty() || !ParsePairCode(answer)) {
        ReportFailure(SDKERR_FAILED, SDKERR_PAIRING_QUERY);
    }
}

/// Returns false if the device accepts only encrypted commands and its key is missing or cannot be stored.
bool ConfPair::ParsePairCode(const std::string& answer) const {
    constexpr std::string_view kPubKey = "pubKey=";
    LOG(Info) << "pstResult->resutCode" << NumberOf(answer, "resultCode=") << "pstResult->remainTimes"
              << NumberOf(answer, "numRemainingAttempts=") << "pstResult->remainLockTime"
              << NumberOf(answer, "remainingLockTime=");
    // This address marks a device that accepts plain commands, so no key is looked for.
    if (ValueOf(answer, "IPAddress=") == "0.0.0.0") {
        LOG(Info) << "remote is support plain";
        return true;
    }
    LOG(Info) << "remote is no support plain";
    const size_t key = answer.find(kPubKey);
    // The key runs to the end of the answer and not to the next '&', so it has to be the last
    // field.
    return key != answer.npos && WritePubKey(std::string_view(answer).substr(key + kPubKey.size()));
}

/// Returns false only if the key cannot be written. A key that cannot be decoded is ignored.
bool ConfPair::WritePubKey(std::string_view base64) const {
    const std::string key = GLX_BASE64Decode(base64);
    if (key.empty() || m_certFolder.empty()) {
        LOG(Error) << "GLX_BASE64Decode failed";
        return true;
    }
    const std::string file = path::Join(m_certFolder, "paircert.pem");
    LOG(Info) << "filename:" << LogStream::FilterWord(file);
    // The file name is fixed, so a new key takes the place of the one from an earlier pairing.
    const bool isWritten = path::ReplaceFile(file, key);
    if (!isWritten) LOG(Error) << "ParsePubKey failed";
    return isWritten;
}

void ConfPair::ReportFailure(tagSDKERR result, tagSDKERR reason) {
    // The state is idle before the UI hears of the failure, so a new pairing can be started in
    // response.
    CallbackToQvosdkHelper::SetConfPairState(kIdle);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAIR_RESULT, static_cast<int>(result), reason);
    UtEventNotify::AddUtEventQrPair(static_cast<int32_t>(result), static_cast<int32_t>(reason), "");
}

/// Gives up a pairing that was begun. The library keeps no pairing that could be ended, so this always
/// reports a failure.
void ConfPair::EndPairWithPeripherals() {
    LOG(Error) << "EndPairWithPeripherals failed,m_tokenIndex is -1";
    // An answer that is still on its way is ignored from now on.
    ++m_query;
    CallbackToQvosdkHelper::SetConfPairState(kIdle);
    CallbackToQvosdkHelper::OnEndQrCodePairResult(SDKERR_PAIRING_NO_TOKEN);
}

// ---- The device joins a conference ----

tagSDKERR ConfPair::JoinPairConf(const std::string& confId, const AskConfInfo& ask) {
    LOG(Info) << "joinPairConfNoPas: start join pair conf,confid=" << confId;
    if (m_isJoiningPairConf) {
        LOG(Error) << "joinPairConf: joining conf now, don't multiple click";
        ReportJoinFailure(SDKERR_PAIRING_JOIN_BUSY, SDKERR_PAIRING_JOIN_BUSY);
        return SDKERR_FAILED;
    }
    tagCONFCTRL_S_GET_CONF_INFO_PARAM request{};
    CopyText(request.confId, confId);
    request.reserved1 = 1;
    request.reserved2 = 100;
    const tagSDKERR result = ask(request);
    // The flag is set only if the request was accepted. After a refusal there is no answer to wait
    // for, and a set flag would block later joins.
    m_isJoiningPairConf = result == SDKERR_SUCCESS;
    return result;
}

void ConfPair::OnConfInfo(const OkoMsgData& msg) {
    // Cleared before the outcome is looked at, so that another join is possible after either one.
    m_isJoiningPairConf = false;
    const auto* conf = Payload<tagCONFCTRL_S_CONF_INFO>(msg);
    // A result of 0 is not enough: without the record there is nothing to make the command from,
    // and that counts as a failure too.
    if (msg.param1 == 0 && conf) {
        SendJoinPairConf(*conf);
        return ReportJoinFailure(SDKERR_PAIRING_NO_TOKEN, SDKERR_PAIRING_NO_TOKEN);
    }
    LOG(Error) << "conf pair get conf info failed";
    ReportJoinFailure(SDKERR_PAIRING_CONF_INFO, SDKERR_PAIRING_JOIN_BUSY);
}
