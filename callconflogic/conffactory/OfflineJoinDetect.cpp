// Finds an access server that answers although its management server does not.

#include <algorithm>
#include <tuple>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfctrlSignalProxyDetector.h"
#include "conffactory/OfflineJoin.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_httptrans.h"
#include "qvo/login_events.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

constexpr uint16_t kHttpsPort = 443;
constexpr uint16_t kSignalProxyPort = 8443;
constexpr char kHttpsDetect[] = "ut_index_offline_join_conf_mgr_https_detect";

uint32_t NextSerialNumber() {
    constexpr uint32_t kFirst = 10000;
    constexpr uint32_t kLast = 60000;
    static uint32_t last = kFirst - 1;
    last = last < kLast ? last + 1 : kFirst;
    return last;
}

/// The join waits for the probe of the signalling proxies, and goes on with its answer.
void AwaitProbe() {
    JoinOutcome& outcome = JoinOutcome::GetInstance();
    if (outcome.IsOutcomeDue()) outcome.AwaitAnswer();
}

void SetRequestId(tagCONFCTRL_S_CONF_MNG_DETECT_PARAM& param) {
    oko_websocket_gen_sequence(param.requestId, sizeof param.requestId);
}

tagCONFCTRL_S_CONF_MNG_DETECT_PARAM BuildDetectMngParam(const ConfctrlServerInfo& server) {
    tagCONFCTRL_S_CONF_MNG_DETECT_PARAM param{};
    const bool useIpv6 = Cfg(CFG_USE_IPV6) && !server.confctrlUrlIPv6.empty();
    std::string address = useIpv6 ? server.confctrlUrlIPv6 : server.confctrlUrl;
    param.serverParam.server_port = kHttpsPort;
    if (server.isUseSignalProxy) {
        const auto [host, port] = StringHelper::ParseIpAndPort(server.signalProxyUrl);
        address = host;
        param.serverParam.server_port = port ? port : kSignalProxyPort;
    }
    CopyText(param.serverParam.server_addr, address);
    param.isUseSignalProxy = server.isUseSignalProxy;
    SetRequestId(param);
    return param;
}

}  // namespace

// ---- The servers ----

tagSDKERR OfflineJoin::DetectServers(uint32_t reqType) {
    const ConfMngDetectReq req{reqType, NextSerialNumber()};
    bool isProbing = false;
    if (!GetConfctrlServer(req, isProbing)) {
        LOG(Error) << "get confctrl address failed!";
        return SDKERR_FAILED;
    }
    if (!isProbing) return CheckConfMgrBreakDown(req);
    AwaitProbe();
    return SDKERR_SUCCESS;
}

/// Returns true if the signalling proxies are probed. The join then goes on when they have answered.
bool OfflineJoin::IsLinkServerProbed() {
    bool isProbing = false;
    GetConfctrlServer({ConfMngDetectReq::Link, NextSerialNumber()}, isProbing);
    if (isProbing) AwaitProbe();
    return isProbing;
}

int OfflineJoin::StartConfMngDetect(uint32_t sno) {
    constexpr uint32_t kLongestDetection = 30000;  // ms
    const ConfMngDetectReq req{ConfMngDetectReq::Login, sno};
    const auto giveUp = [this, sno] {
        const uint32_t result = SDKERR_TIMEOUT;
        EndLoginDetection(sno, false, &result);
    };
    const auto limit = m_loginDetectLimits.try_emplace(sno, "OfflineJoin::StartConfMngDetect", giveUp).first;
    limit->second.Start(kLongestDetection);
    bool isProbing = false;
    tagSDKERR result = SDKERR_SUCCESS;
    if (!GetConfctrlServer(req, isProbing)) {
        LOG(Error) << "get confctrl address failed!";
        result = SDKERR_FAILED;
    } else if (!isProbing) {
        result = CheckConfMgrBreakDown(req);
    }
    if (result) EndLoginDetection(sno, true, nullptr);
    return static_cast<int>(result);
}

/// Each detection is answered once, also when one of its servers never answers.
void OfflineJoin::EndLoginDetection(uint32_t sno, bool isReachable, const uint32_t* result) {
    m_loginDetectLimits.erase(sno);
    m_loginDetectServers.erase(sno);
    m_detections.erase({ConfMngDetectReq::Login, sno});
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_MNG_DETECTED, isReachable, static_cast<int>(sno),
                                              result, result ? sizeof *result : 0);
}

std::vector<ConfctrlServerInfo>& OfflineJoin::ServersOf(const ConfMngDetectReq& req) {
    return req.reqType == ConfMngDetectReq::Login ? m_loginDetectServers[req.reqSno] : m_serverList;
}

/// Finds the servers. If the signalling proxies of their region are probed first, `isProbing` is set, and the
/// answer goes on from here.
bool OfflineJoin::GetConfctrlServer(const ConfMngDetectReq& req, bool& isProbing) {
    bool isFromTemplate = false;
    std::vector<ConfctrlServerInfo> servers;
    const bool hasServers = OfflineJoinTemplate::GetInstance().GetConfctrlServer(m_basicInfo.originYelAddr,
                                                                                 isFromTemplate, servers);
    if (req.reqType != ConfMngDetectReq::Login) {
        m_currentServer = {};
        m_serverList.clear();
    }
    if (!hasServers || servers.empty()) {
        LOG(Error) << "GetConfctrlServer failed";
        return false;
    }
    if (req.reqType != ConfMngDetectReq::Login) m_currentServer = servers.front();

    std::vector<std::string> proxyAddrs;
    for (const ConfctrlServerInfo& server : servers) {
        if (!server.signalProxyUrl.empty()) proxyAddrs.push_back(server.signalProxyUrl);
    }
    ServersOf(req) = std::move(servers);
    isProbing = isFromTemplate && m_networkMode == 1 && !proxyAddrs.empty() &&
                ConfctrlSignalProxyDetector::GetInstance().ConfctrlSignalProxyDetect(proxyAddrs, req) == 0;
    return true;
}

void OfflineJoin::HandleSignalProxyDetectResult(const OkoMsgData& msg) {
    const auto* answer = Payload<ConfctrlSignalProxyDetector::Answer>(msg);
    if (!answer) {
        LOG(Error) << "pObjParam is null";
        return;
    }
    const auto req = ConfctrlSignalProxyDetector::GetInstance().TakeRequest(*answer);
    if (!req) return;
    const bool isOfLogin = req->reqType == ConfMngDetectReq::Login;
    if (isOfLogin ? !m_loginDetectServers.contains(req->reqSno) : !IsAwaited()) return;
    const bool useSignalProxy = msg.param1 != 0;
    if (useSignalProxy) {
        for (ConfctrlServerInfo& server : ServersOf(*req)) {
            const auto [host, port] = StringHelper::ParseIpAndPort(server.signalProxyUrl);
            server.isUseSignalProxy = true;
            server.signalProxyUrl = host;
            server.port = port ? port : kSignalProxyPort;
        }
    }
    LOG(Info) << "reqParm.reqSno = " << req->reqSno << ", reqParm.reqType = " << req->reqType
              << ", useSignalProxy = " << useSignalProxy;
    if (req->reqType == ConfMngDetectReq::Link) return JoinLinkThroughProxy(useSignalProxy);
    const tagSDKERR result = CheckConfMgrBreakDown(*req);
    if (result == SDKERR_SUCCESS) return;
    isOfLogin ? EndLoginDetection(req->reqSno, true, nullptr) : FailOrHold(result);
}

/// A link names its own server. Through the proxy, only servers of the list can be used.
void OfflineJoin::JoinLinkThroughProxy(bool useSignalProxy) {
    if (useSignalProxy) {
        const std::string siteHost = StringHelper::ParseIpAndPort(m_linkSiteHost).first;
        const auto server =
            std::find_if(m_serverList.begin(), m_serverList.end(), [&](const ConfctrlServerInfo& candidate) {
                return StringHelper::ParseIpAndPort(candidate.confctrlUrl).first == siteHost;
            });
        if (server == m_serverList.end()) {
            LOG(Error) << "could not get a matched url" << m_linkSiteHost;
            return OnJoinConfFailed(SDKERR_OFFLINE_PROXY_NO_ADDRESS);
        }
        LOG(Info) << "signal proxy is match confctrlUrl:" << server->confctrlUrl
                  << " and siteUrl:" << siteHost;
        m_currentServer = *server;
    } else {
        SetLinkServerInfo();
    }
    if (StartOfflineJoinProc(Variant::Link)) OnJoinConfFailed(SDKERR_OFFLINE_NO_ADDRESS);
}

// ---- Testing all servers ----

tagSDKERR OfflineJoin::CheckConfMgrBreakDown(const ConfMngDetectReq& req) {
    DetectBatch batch;
    for (const ConfctrlServerInfo& server : ServersOf(req)) {
        tagCONFCTRL_S_CONF_MNG_DETECT_PARAM param = BuildDetectMngParam(server);
        param.reqType = req.reqType;
        if (!param.serverParam.server_addr[0]) continue;
        SendConfMngDetectReq(batch, server, param);
        if (server.backupConfctrlUrl.empty() || server.isUseSignalProxy) continue;

        ConfctrlServerInfo backup = server;
        backup.isUseBackup = true;
        CopyText(param.serverParam.server_addr, server.backupConfctrlUrl);
        SetRequestId(param);
        SendConfMngDetectReq(batch, backup, param);
    }
    if (batch.pending.empty()) {
        LOG(Error) << "all req failed";
        if (req.reqType == ConfMngDetectReq::Login) m_loginDetectServers.erase(req.reqSno);
        return SDKERR_FAILED;
    }
    m_detections[req] = std::move(batch);
    UtEventNotify::StartUtEvent(kHttpsDetect);
    JoinOutcome& outcome = JoinOutcome::GetInstance();
    if (req.reqType != ConfMngDetectReq::Login && outcome.IsOutcomeDue()) outcome.AwaitAnswer();
    return SDKERR_SUCCESS;
}

void OfflineJoin::SendConfMngDetectReq(DetectBatch& batch, const ConfctrlServerInfo& server,
                                       const tagCONFCTRL_S_CONF_MNG_DETECT_PARAM& param) {
    LOG(Info) << "detectParam.serverParam.server_addr = " << param.serverParam.server_addr
              << ", detectParam.serverParam.port = " << param.serverParam.server_port
              << ", detectParam.isUseSignalProxy = " << param.isUseSignalProxy
              << ", detectParam.requestId = " << param.requestId;
    if (oko_confctrl_conf_mng_detect(param) == 0) batch.pending[param.requestId] = server;
}

void OfflineJoin::HandleConfMgrDetectResult(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_CONF_MNG_DETECT_RESULT>(msg);
    if (!answer) {
        LOG(Error) << "pObjParam is null";
        return;
    }
    const std::string requestId = answer->requestId;
    const auto detection = std::find_if(m_detections.begin(), m_detections.end(), [&](const auto& candidate) {
        return candidate.second.pending.contains(requestId);
    });
    if (detection == m_detections.end()) {
        LOG(Warn) << "requestId is no in request queue" << requestId;
        return;
    }
    const ConfMngDetectReq req = detection->first;
    DetectBatch& pending = detection->second;
    DetectResult result{pending.pending.extract(requestId).mapped(), answer->serverResult == 0,
                        answer->confMngResult == 0};
    LOG(Info) << "detectParam.reqType = " << req.reqType << ", detectParam.reqSno = " << req.reqSno
              << ", requestId = " << requestId
              << ", detectResult.templateInfo.priority = " << result.server.priority
              << ", detectResult.isServerOk = " << result.isServerOk
              << ", detectResult.isConfMngOk = " << result.isConfMngOk;
    pending.results.push_back(std::move(result));
    if (!pending.pending.empty()) return;

    const DetectBatch batch = std::move(pending);
    m_detections.erase(detection);
    if (req.reqType == ConfMngDetectReq::Login) {
        DealLoginConfMgrDetectResult(req, batch, answer->serverResult);
    } else if (IsAwaited()) {
        DealJoinConfMgrDetectResult(batch);
    }
}

void OfflineJoin::ClearDetectReqQueue() {
    if (Join* join = GetConfFactory()->GetJoin()) join->isOfflineUnderWay = false;
    m_randomJoinInfo.passwordValue = {};
    m_reconnectWsStatusTimer.Stop();
    m_confMngProcessStatus = PROCESS_IDLE;
    m_confMngDetectOk = false;
    std::erase_if(m_detections,
                  [](const auto& entry) { return entry.first.reqType != ConfMngDetectReq::Login; });
    ConfctrlSignalProxyDetector::GetInstance().ForgetJoins();
}

// ---- All have answered ----

void OfflineJoin::DealLoginConfMgrDetectResult(const ConfMngDetectReq& req, const DetectBatch& batch,
                                               uint32_t result) {
    const bool isConfMngOk = std::all_of(batch.results.begin(), batch.results.end(),
                                         [](const DetectResult& answer) { return answer.isConfMngOk; });
    LOG(Info) << "isConfMngOk: " << isConfMngOk << ", result: " << result;
    UtEventNotify::FinishUtEventOfflineJoinConfMgrHttpsDetect(!isConfMngOk);
    EndLoginDetection(req.reqSno, isConfMngOk, &result);
}

void OfflineJoin::DealJoinConfMgrDetectResult(const DetectBatch& batch) {
    // The best result: a server that answers while its management server does not.
    const auto rank = [](const DetectResult& result) {
        return std::tuple(!result.isServerOk, result.isConfMngOk, result.server.priority,
                          result.server.isUseBackup);
    };
    for (const DetectResult& itor : batch.results) {
        LOG(Info) << "itor.templateInfo.confctrlUrl = " << itor.server.confctrlUrl
                  << ", itor.templateInfo.backupConfctrlUrl = " << itor.server.backupConfctrlUrl
                  << ", itor.templateInfo.priority = " << itor.server.priority
                  << ", itor.isConfMngOk = " << itor.isConfMngOk << ", itor.isServerOk = " << itor.isServerOk
                  << ", itor.templateInfo.isUseBackup = " << itor.server.isUseBackup;
    }
    const DetectResult& best =
        *std::min_element(batch.results.begin(), batch.results.end(),
                          [&](const auto& left, const auto& right) { return rank(left) < rank(right); });
    UtEventNotify::FinishUtEventOfflineJoinConfMgrHttpsDetect(!best.isConfMngOk);
    LOG(Info) << "m_confMngProcessStatus: " << m_confMngProcessStatus
              << ", m_joinConfType: " << static_cast<int32_t>(m_joinConfType);
    if (best.isConfMngOk) return DealConfMngReachable();
    if (IsOfflineJoinWanted()) JoinThrough(best.server);
}

/// The management server can be reached. So the normal join is the right one, and its result counts.
void OfflineJoin::DealConfMngReachable() {
    m_confMngDetectOk = true;
    const bool hasGuaranteed = OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses();
    if (hasGuaranteed && m_confMngProcessStatus != PROCESS_AUTH_YIELDS) return GiveUp();
    m_confMngProcessStatus = PROCESS_IDLE;
    if (hasGuaranteed) m_confMngDetectOk = false;
    m_confMngDetectTimer.Stop();
    m_couldJoinUseOfflineJoinProcess = false;  // the next join asks the management server
    OnJoinConfFailed(m_lastErrorCode == SDKERR_FAILED ? uint32_t{SDKERR_OFFLINE_DETECT} : m_lastErrorCode);
}

bool OfflineJoin::IsOfflineJoinWanted() {
    if (!OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses()) return true;
    switch (m_confMngProcessStatus) {
        case PROCESS_AUTH_DONE:
            GiveUp();
            return false;
        case PROCESS_NEEDS_PASSWORD:
            m_confMngProcessStatus = PROCESS_IDLE;
            return false;
        case PROCESS_AUTH_YIELDS:
            m_confMngProcessStatus = PROCESS_OFFLINE_AFTER_AUTH;
            return true;
        default:
            m_confMngProcessStatus = PROCESS_OFFLINE_BESIDE_AUTH;
            return true;
    }
}

void OfflineJoin::JoinThrough(const ConfctrlServerInfo& server) {
    m_currentServer = server;
    tagSDKERR result = SDKERR_SUCCESS;
    switch (m_joinConfType) {
        case Variant::Normal:
            result = StartOfflineJoinProc(Variant::Normal);
            break;
        case Variant::Anonymous:
            result = static_cast<tagSDKERR>(QueryUserToken());
            if (result == SDKERR_SUCCESS) m_joinType = Step::UserToken;
            break;
        case Variant::Random:
            result = static_cast<tagSDKERR>(QueryConfRandom());
            break;
        case Variant::Link:
            return OnJoinConfFailed(m_lastErrorCode);
    }
    if (result) FailOrHold(SDKERR_OFFLINE_NO_ADDRESS);
}
