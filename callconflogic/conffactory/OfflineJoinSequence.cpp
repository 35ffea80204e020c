// From the chosen access server to a join that the factory carries out.

#include <algorithm>

#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/OfflineJoin.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_httptrans.h"
#include "qvo/sdk/join_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/ResultCodes.h"
#include "util/Settings.h"

namespace {

// FillServer gives this port to a server that is reached directly, and kSignalProxyPort to one
// that is reached through the proxy.
constexpr uint16_t kHttpsPort = 443;
constexpr uint16_t kSignalProxyPort = 8443;
constexpr uint32_t kSkipMngServerTime = 30000;    // ms, in which joins do not ask the management server
constexpr uint32_t kReconnectWssTimeout = 10000;  // ms

// These tell which step was refused.
constexpr tagSDKERR kWssRefused = SDKERR_OFFLINE_RESTORE_WEBSOCKET;
// This code and the next stand for a nonzero return of QueryUserToken or QueryConfInfo, that is,
// for a request that did not get off. A refusal that the server sends in its answer keeps the
// server's own result code.
constexpr tagSDKERR kUserTokenRefused = SDKERR_OFFLINE_WEBSOCKET_AFTER_INFO;
constexpr tagSDKERR kConfInfoRefused = SDKERR_OFFLINE_WEBSOCKET_AFTER_TOKEN;

/// Whether the server needs more from the user, such as a password. Then the same join may come again soon.
bool NeedsMoreFromUser(uint32_t result) {
    // With one of these results DealQueryFailure reports the outcome at once instead of going
    // through FailOrHold.
    return result == SDKERR_SERVER_WRONG_PASSWORD || result == SERVER_WANTS_MORE ||
           result == SERVER_WANTS_MORE_OF_GUEST;
}

// Guaranteed addresses change how a failure is handled: FailOrHold may then give up without a
// report, and DealQueryFailure does not start the timer that skips the management server.
bool HasGuaranteedAddresses() {
    return OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses();
}

// The operation has already been carried out when this runs, because its result is the argument.
// The result is handed back unchanged, so a caller can treat nonzero as "no answer will come".
int AwaitIfSent(const char* operation, int result) {
    LOG(Info) << operation << " res:" << result;
    JoinOutcome& outcome = JoinOutcome::GetInstance();
    // Waiting after a refused request would be waiting for an answer that nobody sends, and once
    // the outcome has been reported there is nothing left to wait for.
    if (result == 0 && outcome.IsOutcomeDue()) outcome.AwaitAnswer();
    return result;
}

/// A text by which answers about different conferences can be told apart, because no answer names its
/// conference.
std::string ToText(uint32_t result, const auto* answer) {
    // A missing answer counts as one with an empty password. The password enters the text only as
    // a hash, so that it does not appear there in the clear. Such hashes can be compared only
    // within one run of the program.
    const std::string_view password = answer ? copying::TextOf(answer->confPassword) : "";
    return std::to_string(result) + ' ' + std::to_string(std::hash<std::string_view>{}(password));
}

}  // namespace

// ---- The selected server ----

std::string OfflineJoin::GetUsedConfctrlUrl() const {
    // The proxy goes before everything else. Then isUseBackup picks the pair of addresses, and
    // IPv6 is preferred within that pair if it is switched on and known. With isUseBackup set and
    // no backup IPv6 address, for example, the result is backupConfctrlUrl and not the IPv6
    // address of the main server.
    const ConfctrlServerInfo& server = m_currentServer;
    if (server.isUseSignalProxy) return server.signalProxyUrl;
    const std::string& ipv6 = server.isUseBackup ? server.backupConfctrlUrlIPv6 : server.confctrlUrlIPv6;
    if (Cfg(CFG_USE_IPV6) && !ipv6.empty()) return ipv6;
    return server.isUseBackup ? server.backupConfctrlUrl : server.confctrlUrl;
}

// The port hangs on the same flag that GetUsedConfctrlUrl tests first, so the proxy's address goes
// out with 8443 and any other with 443.
void OfflineJoin::FillServer(tagCONFCTRL_S_SERVER_INFO& target) const {
    CopyText(target.server_addr, GetUsedConfctrlUrl());
    target.server_port = m_currentServer.isUseSignalProxy ? kSignalProxyPort : kHttpsPort;
}

// IsOwnServer checks the host only for Variant::Link, so m_joinConfType has to be set before this
// is called. Otherwise the check at the end has no effect.
void OfflineJoin::SetLinkServerInfo() {
    const auto [host, port] = StringHelper::ParseIpAndPort(m_linkSiteHost);
    // The reset drops the proxy flag, the backup flag and the IPv6 addresses of the server used
    // before. If they stayed, GetUsedConfctrlUrl could return one of them instead of the link's
    // host.
    m_currentServer = {};
    m_currentServer.confctrlUrl = host;
    // A port of 0 means that the link named none, and the default of 443 from the reset stays.
    if (port) m_currentServer.port = port;
    // The next join has to find a server of its own.
    if (!IsOwnServer()) m_couldJoinUseOfflineJoinProcess = false;
}

/// Whether the server is one that the account uses. Only such servers get the login's tokens, because a link
/// may lead to any server.
bool OfflineJoin::IsOwnServer() const {
    if (m_joinConfType != Variant::Link) return true;
    const auto hostOf = [](const std::string& address) {
        return StringHelper::ParseIpAndPort(address).first;
    };
    // Hosts are compared without their ports, so the same host with 443 and with 8443 counts as
    // one server.
    const std::string host = hostOf(m_currentServer.confctrlUrl);
    const auto isHost = [&](const std::string& address) {
        // Without the test for empty text, an address that was never set would match a link whose
        // host is empty.
        return !address.empty() && hostOf(address) == host;
    };
    // The list is searched by main and backup address, not by IPv6 or proxy address. A server that
    // is not recognised is not shut out: StartOfflineJoinProc then asks it for a user token.
    return isHost(m_basicInfo.originYelAddr) || isHost(m_confctrlServerParam.serverAddr) ||
           std::ranges::any_of(m_serverList, [&](const ConfctrlServerInfo& server) {
               return isHost(server.confctrlUrl) || isHost(server.backupConfctrlUrl);
           });
}

// ---- The requests to it ----

/// If the link stands, asks for the conference. Otherwise makes the link with the login's tokens, or asks for
/// a token if there are none.
tagSDKERR OfflineJoin::StartOfflineJoinProc(Variant variant) {
    // The variant has to be stored first, because IsOwnServer reads it further down.
    m_joinConfType = variant;
    Step step = Step::ConfInfo;
    tagSDKERR refusal = SDKERR_SUCCESS;
    if (oko_confctrl_get_confctrl_status() == kLinkConnected) {
        if (QueryConfInfo()) refusal = kConfInfoRefused;
    } else if (m_jwtToken.empty() || m_yelToken.empty() || !IsOwnServer()) {
        // One missing token is enough to come here, because the link with the login's tokens
        // carries both of them.
        step = Step::UserToken;
        if (QueryUserToken()) refusal = kUserTokenRefused;
    } else {
        step = Step::WssWithOwnTokens;
        // This only starts the link. HandleConfctrlWssStatusNotify goes on from there, and asks
        // for the conference once the link stands.
        if (StartConfctrlWss(m_yelToken, true)) refusal = kWssRefused;
    }
    // A refused request leaves m_joinType at the last step that was really begun, and
    // DealConfReconnect chooses its token by that. The refusal is only returned here, so the
    // caller has to report it.
    if (refusal == SDKERR_SUCCESS) m_joinType = step;
    return refusal;
}

/// Rejoins a conference that was joined without the management server.
tagSDKERR OfflineJoin::DealConfReconnect(const JoinConfParam& joinParam,
                                         const tagQvoConfAdvanceSet& advanceSet) {
    // This is worked out before StartOfflineJoinProc can change m_joinType. A conference that was
    // joined with a user token is not rejoined with the login's tokens.
    const bool withOwnTokens = m_joinType != Step::UserToken && IsOwnServer();
    const bool isKnown = joinParam.confId == m_reconnectConfId || joinParam.vmrConfId == m_reconnectConfId;
    // The kept token belongs to one conference, so it is used only if one of the two ids matches
    // m_reconnectConfId. With another conference the token stays empty, and the method falls back
    // to StartOfflineJoinProc.
    const SecretText token = withOwnTokens ? m_yelToken : isKnown ? m_reconnectJwtToken : SecretText();
    LOG(Info) << "m_joinType = " << static_cast<int32_t>(m_joinType);
    TakeRequest(joinParam, advanceSet);
    // From here on a lost link starts a timer instead of failing the join, and failures keep
    // m_joinType and m_joinConfType for the next attempt.
    m_isReconnect = true;
    if (token.empty()) return StartOfflineJoinProc(m_joinConfType);  // asks for a token
    return static_cast<tagSDKERR>(StartConfctrlWss(token, withOwnTokens));
}

// Unlike the other two queries, this one names no server, so it needs a link that already stands.
// Both callers see to that: one checks the link status, the other has just been told of the
// connection.
int OfflineJoin::QueryConfInfo() {
    LOG(Info) << "QueryConfInfo In";
    WipedRecord<tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM> param;
    COPY_FIELDS(*param, Request().param, confId, random);
    CopyText(param->confPassword, Request().param.confPassword.view());
    return AwaitIfSent("oko_confctrl_query_conf_info_for_join ",
                       LateAnswers::GetInstance().Ask(Join::Wait::ConfInfo, [param] {
                           // The record is captured by value, so the request does not depend on
                           // this method's frame whenever LateAnswers runs it.
                           return oko_confctrl_query_conf_info_for_join(0, *param);
                       }));
}

// This needs no login: the conference's id, random and password stand in for it. The answer brings
// a token for this one conference.
int OfflineJoin::QueryUserToken() {
    WipedRecord<tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM> param;
    COPY_FIELDS(*param, Request().param, confId, random);
    CopyText(param->confPassword, Request().param.confPassword.view());
    CopyText(param->userName, m_basicInfo.userName);
    CopyText(param->selfConfName, GetSettings().selfConfName);
    FillServer(param->serverParam);
    param->isUseSignalProxy = m_currentServer.isUseSignalProxy;
    LOG(Info) << "param.serverParam.server_addr = " << param->serverParam.server_addr
              << ", param.serverParam.port = " << param->serverParam.server_port
              << ", param.isUseSignalProxy = " << param->isUseSignalProxy;
    UtEventNotify::KeepRequest(*param);
    // HandleQueryUserTokenResult finishes this usage event, so it has to be started before the
    // request goes out.
    UtEventNotify::StartUtEvent("ut_index_offline_join_query_conf_token");
    return AwaitIfSent("oko_confctrl_query_user_token ",
                       LateAnswers::GetInstance().Ask(
                           Join::Wait::UserToken, [param] { return oko_confctrl_query_user_token(*param); }));
}

// The first step of a join through a link: the link's id, domain and password are exchanged for a
// confId and a random. HandleLinkJoinAuthConfResult then begins the join proper with these two.
int OfflineJoin::QueryConfRandom() {
    WipedRecord<tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM> param;
    COPY_FIELDS(*param, m_randomJoinInfo, confId, domain);
    CopyText(param->passwordValue, m_randomJoinInfo.passwordValue.view());
    FillServer(param->serverParam);
    param->isUseSignalProxy = m_currentServer.isUseSignalProxy;
    LOG(Info) << "param.confId = " << param->confId << ", param.domain = " << param->domain
              << ", param.serverParam.server_addr = " << param->serverParam.server_addr
              << ", param.serverParam.port = " << param->serverParam.server_port
              << ", param.isUseSignalProxy = " << param->isUseSignalProxy;
    UtEventNotify::KeepRequest(*param);
    UtEventNotify::StartUtEvent("ut_index_offline_join_query_conf_token");
    // This answer carries a confId, so the id is what tells late answers apart here, and the
    // handler passes the answered id to Take. The other two queries have to use ToText instead.
    return AwaitIfSent("oko_confctrl_link_join_auth_conf ",
                       LateAnswers::GetInstance().Ask(
                           Join::Wait::LinkAuth, [param] { return oko_confctrl_link_join_auth_conf(*param); },
                           param->confId));
}

// Returns 0 if the request was taken, which does not yet mean that the link stands.
// `withOwnTokens` tells the login's tokens from a conference's token and also decides how the join
// goes on after the connection.
int OfflineJoin::StartConfctrlWss(const SecretText& token, bool withOwnTokens) {
    if (token.empty()) {
        LOG(Error) << "token is empty";
        return SDKERR_INVALID_ARGUMENT;
    }
    WipedRecord<tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM> param;
    CopyText(param->token, token.view());
    // The second token belongs to the login. It must not be sent along with a token that was given
    // for one conference.
    if (withOwnTokens) param->jwtToken = m_jwtToken.ToGiveAway();
    COPY_FIELDS(*param, m_basicInfo, userAgent, deviceId);
    CopyText(param->nearbyMediaNodeName, m_currentServer.nearbyMediaNodeName);
    FillServer(param->conf_control_server);
    param->use_conf_ctrl_signal_proxy = m_currentServer.isUseSignalProxy;
    param->hasNoGuaranteedAddress = !HasGuaranteedAddresses();
    // The status notification carries this id back, and by it HandleConfctrlWssStatusNotify tells
    // this attempt from earlier ones.
    oko_websocket_gen_sequence(param->requestId, sizeof param->requestId);

    const tagCONFCTRL_S_SERVER_INFO& server = param->conf_control_server;
    LOG(Info) << "param.requestId = " << param->requestId
              << ", param.conf_control_server.server_addr = " << server.server_addr
              << ", param.conf_control_server.port = " << server.server_port
              << ", param.use_conf_ctrl_signal_proxy = " << param->use_conf_ctrl_signal_proxy;
    if (const int result =
            AwaitIfSent("oko_confctrl_start_confctrl_wss ", oko_confctrl_start_confctrl_wss(*param))) {
        // Returning before the fields below are written leaves an earlier attempt, if there is
        // one, still recognisable by its id.
        return result;
    }
    UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWss(
        {.requestId = param->requestId,
         .token = param->token,
         .useJwtToken = withOwnTokens,
         .server = server.server_addr,
         .port = server.server_port,
         .useSignalProxy = m_currentServer.isUseSignalProxy});
    m_startWssWithJwtToken = withOwnTokens;
    // Overwriting the id also shuts out the attempt before: its notifications no longer match and
    // are dropped.
    m_wssRequestId = param->requestId;
    return 0;
}

// The last step, in which the factory takes over. `isUseTempToken` is true if the link was made
// with the conference's token rather than the login's.
void OfflineJoin::StartJoinConf(bool isUseTempToken) {
    Join& join = Request();
    // The offline part ends here. With the flag cleared, IsAwaited turns away repeated answers,
    // which would otherwise enter the conference a second time.
    join.isOfflineUnderWay = false;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    COPY_FIELDS(*param, join.param, confId, isVideoConf);
    CopyText(param->confPwd, join.param.confPassword.view());
    COPY_FIELDS(param->advanceSet, join.advanceSet, isOpenCam, isOpenMic, isOpenSpk, joinType,
                projectionRole);
    param->confServerType = QVOSDK::CONF_SERVER_NMX;
    param->isOfflineJoin = 1;
    param->isUseTempToken = isUseTempToken;
    param->isReconnectJoin = m_isReconnect;
    LOG(Info) << "confParamEx.confId = " << param->confId << ", isUseTempToken = " << isUseTempToken;
    ConfReconnector::GetInst().SetIsReconnectJoin(m_isReconnect);
    const tagSDKERR result = GetConfFactory()->EnterConfOneKeyEx(&*param);
    // If the outcome was already reported while the conference was being entered, a second report
    // is left out.
    if (result && JoinOutcome::GetInstance().IsOutcomeDue()) OnJoinConfFailed(result);
}

// ---- The answers ----

/// Returns false if the user has left meanwhile, or if the answer is a repetition.
bool OfflineJoin::IsAwaited(std::source_location where) {
    // There may be no join at all by now, so the pointer is tested before the flag. `where` makes
    // the log show the given place in the code rather than this one.
    const Join* join = GetConfFactory()->GetJoin();
    const bool isAwaited = join && join->isOfflineUnderWay;
    if (!isAwaited) LOG_AT(where, Warn) << "this join is no longer wanted";
    return isAwaited;
}

void OfflineJoin::HandleQueryConfInfoForJoinResult(const OkoMsgData& msg) {
    const uint32_t result = msg.param1;
    const auto* answer = Payload<tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_RESULT>(msg);
    // Take stands first so that the answer is ticked off even if the user has left. In the other
    // order it would stay open and could be mixed up with the answer to a later join.
    if (!LateAnswers::GetInstance().Take(Join::Wait::ConfInfo, ToText(result, answer)) || !IsAwaited())
        return;
    LOG(Info) << "msgData->param1 = " << result << ", hasGuaranteedAddresses = " << HasGuaranteedAddresses();
    UtEventNotify::AddUtEventOfflineJoinQueryConfInfo(static_cast<int32_t>(result), m_confId);
    // A result of 0 without a payload is a failure too, and DealQueryFailure turns it into
    // SDKERR_FAILED.
    if (result || !answer) return DealQueryFailure(result);
    if (answer->isAllowed != 1) return FailOrHold(SDKERR_OFFLINE_DETECT);
    // This has to come before StartJoinConf, which copies the password out of the request.
    TakeConfPassword(answer->confPassword);
    StartJoinConf(false);
}

void OfflineJoin::HandleQueryUserTokenResult(const OkoMsgData& msg) {
    const uint32_t result = msg.param1;
    const auto* answer = Payload<tagCONFCTRL_S_QUERY_USER_TOKEN_RESULT>(msg);
    if (!LateAnswers::GetInstance().Take(Join::Wait::UserToken, ToText(result, answer)) || !IsAwaited())
        return;
    LOG(Info) << "msgData->param1 = " << result;
    UtEventNotify::FinishUtEventOfflineJoinQueryConfToken(static_cast<int32_t>(result));
    if (result || !answer) return DealQueryFailure(result);
    LOG(Info) << "Clean jwt token";
    // Both login tokens are dropped before isAllowed is looked at, so even after a refusal the
    // next join without a link asks for a user token.
    m_jwtToken = {};
    m_yelToken = {};
    if (answer->isAllowed != 1) return FailOrHold(SDKERR_OFFLINE_DETECT);

    TakeConfPassword(answer->confPassword);
    QVOSDK::tagTmpUserInfo userInfo{};
    CopyText(userInfo.userInfo, answer->tmpUserInfo);
    CallbackToQvosdkHelper::OnTmpUserInfoNotify(&userInfo);
    // The id and the token are kept as a pair, because DealConfReconnect uses the token only for
    // the conference with this id.
    m_reconnectConfId = m_confId;
    m_reconnectJwtToken = SecretText(copying::TextOf(answer->jwtToken));
    if (const int failure = StartConfctrlWss(m_reconnectJwtToken, false))
        FailOrHold(static_cast<uint32_t>(failure));
}

void OfflineJoin::HandleConfctrlWssStatusNotify(const OkoMsgData& msg) {
    const std::string requestId = PayloadText(msg);
    // The empty id is tested on its own, because m_wssRequestId is itself empty while no attempt
    // is open, and the two would match.
    if (requestId.empty() || requestId != m_wssRequestId || !IsAwaited()) return;
    const bool isConnected = msg.param1 == 0;
    UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWssResult(requestId, isConnected);
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", requestId = " << requestId
              << ", m_startWssWithJwtToken = " << m_startWssWithJwtToken;
    if (isConnected) {
        // Without an id to match, a repeated notification of this connection is ignored.
        m_wssRequestId.clear();
        m_reconnectWsStatusTimer.Stop();
        if (!m_startWssWithJwtToken) return StartJoinConf(true);
        if (QueryConfInfo()) FailOrHold(kConfInfoRefused);
    } else if (m_isReconnect) {
        LOG(Info) << "StartConfReconnectWsStatusTimer";
        // The id is kept here, so a later success of the same request is still recognised, stops
        // the timer and carries on with the rejoin.
        m_reconnectWsStatusTimer.Start(kReconnectWssTimeout);
    } else if (!m_startWssWithJwtToken) {
        // The conference's token was the last means, so nothing is left to try.
        FailOrHold(kWssRefused);
    } else if (QueryUserToken()) {
        FailOrHold(kUserTokenRefused);
    } else {
        // The login's tokens did not make the link, and the condition above has already asked for
        // a user token. Noting the step here keeps a later rejoin from going back to the login's
        // tokens.
        m_joinType = Step::UserToken;
    }
}

void OfflineJoin::HandleLinkJoinAuthConfResult(const OkoMsgData& msg) {
    const uint32_t result = msg.param1;
    const auto* answer = Payload<tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT>(msg);
    // The confId is read only from a successful answer that has a payload.
    const char* answeredConfId = result || !answer ? "" : answer->confId;
    if (!LateAnswers::GetInstance().Take(Join::Wait::LinkAuth, answeredConfId) || !IsAwaited()) return;
    LOG(Info) << "msgData->param1 = " << result;
    UtEventNotify::FinishUtEventOfflineJoinQueryConfToken(static_cast<int32_t>(result));
    if (result || !answer) return FailOrHold(result ? result : uint32_t{SDKERR_FAILED});
    JoinConfParam param;
    COPY_FIELDS(param, *answer, confId, random);
    tagQvoConfAdvanceSet advanceSet{};
    // The answer knows nothing of camera, microphone and speaker, so these wishes come from the
    // link request that was kept.
    COPY_FIELDS(advanceSet, m_randomJoinInfo, isOpenCam, isOpenMic, isOpenSpk);
    TakeRequest(param, advanceSet);
    m_isReconnect = false;
    LOG(Info) << "joinParam.confId = " << param.confId
              << ", strlen(result->random) = " << param.random.size();
    // Whichever step was refused, the join fails with this one code.
    if (StartOfflineJoinProc(Variant::Random)) FailOrHold(SDKERR_OFFLINE_NO_ADDRESS);
}

/// A user who joins through a link does not know the password, so it is taken from the answer.
void OfflineJoin::TakeConfPassword(const char* confPassword) {
    // A random in the request also marks a join by link, whatever the variant says.
    const bool isByLink = m_joinConfType == Variant::Link || m_joinConfType == Variant::Random ||
                          !Request().param.random.empty();
    // An empty password in the answer does not erase the one that the request already holds.
    if (isByLink && *confPassword) Request().param.confPassword = SecretText(confPassword);
}

// ---- Failures ----

void OfflineJoin::DealQueryFailure(uint32_t result) {
    if (!NeedsMoreFromUser(result)) return FailOrHold(result ? result : uint32_t{SDKERR_FAILED});
    // If the same join comes again soon, the management server will probably still be out of reach.
    if (!HasGuaranteedAddresses() && IsOwnServer())
        m_couldJoinUseOfflineJoinProcess = m_confMngDetectTimer.Start(kSkipMngServerTime);
    // This passes by FailOrHold, so the user is asked for what is missing even if a normal join
    // could still go on.
    OnJoinConfFailed(result);
}

/// While the normal join still runs, the offline join does not report the outcome.
void OfflineJoin::FailOrHold(uint32_t result) {
    if (!m_isReconnect) m_joinType = Step::None;  // the next attempt of a rejoin needs it
    // There are three ways out: give up silently beside the login, leave the outcome to the normal
    // join, or report the failure. The last one is taken only if neither of the others applies.
    if (HasGuaranteedAddresses() && m_confMngProcessStatus == PROCESS_OFFLINE_BESIDE_AUTH) {
        return GiveUp();
    }
    if (Request().ContinueNormalJoin()) return;
    // The state is set back before the report, so that whatever the report sets off finds no
    // offline join in progress.
    m_confMngProcessStatus = PROCESS_IDLE;
    m_confMngDetectOk = false;
    OnJoinConfFailed(result);
}

/// Answers that still come after this are ignored.
void OfflineJoin::GiveUp() {
    m_confMngProcessStatus = PROCESS_UNWANTED;
    // This is the flag that IsAwaited tests, so clearing it is what makes the handlers drop late
    // answers.
    Request().isOfflineUnderWay = false;
}

void OfflineJoin::OnJoinConfFailed(uint32_t result) {
    LOG(Error) << "OnJoinConfFailed failed, ret = " << result;
    // The variant is copied because the next line may reset the field, while the usage event and
    // the anonymous case below still need it.
    const Variant variant = m_joinConfType;
    if (!m_isReconnect) m_joinConfType = Variant::Normal;  // the next attempt of a rejoin needs it
    m_lastErrorCode = SDKERR_FAILED;
    UtEventNotify::AddUtEventOfflineJoinFailed(m_confId, static_cast<int32_t>(variant),
                                               static_cast<int32_t>(result));
    JoinOutcome::GetInstance().Fail(static_cast<int>(result));
    // What follows is for the first join of an anonymous user. A rejoin is left as it is, so that
    // it can be tried again.
    if (variant != Variant::Anonymous || m_isReconnect) return;
    if (result == SDKERR_SERVER_WRONG_PASSWORD) {
        AnonymousJoinConf::GetInstance().isQuickJoin = false;  // the user may go on with the account
    } else {
        GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, result);
    }
}

/// The link was not restored during a rejoin.
void OfflineJoin::HandleConfReconnectWsStatus() {
    LOG(Info) << "m_isReconnect = " << m_isReconnect;
    // A timer that is left over from a rejoin must not end a first join that was started since.
    if (!m_isReconnect) return;
    // The failure is reported before the conference is left, as in OnJoinConfFailed.
    JoinOutcome::GetInstance().Fail(static_cast<int>(kWssRefused));
    GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_TO_REJOIN, kWssRefused);
}
