#include "conffactory/ConfctrlSignalProxyDetector.h"

#include "conffactory/SipRegister.h"
#include "msgcenter/MsgCenter.h"
#include "oko_commonlib/string_helper.h"
#include "oko_httptrans.h"
#include "oko_nettools.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

namespace {

constexpr uint16_t kHttpsPort = 443;
constexpr uint32_t kTimeout = 2000;  // ms
constexpr char kProbePath[] = "v1/wqx/control/reliability/probing";

}  // namespace

ConfctrlSignalProxyDetector& ConfctrlSignalProxyDetector::GetInstance() {
    static auto& instance = *new ConfctrlSignalProxyDetector;
    return instance;
}

int ConfctrlSignalProxyDetector::ConfctrlSignalProxyDetect(const std::vector<std::string>& proxyAddrs,
                                                           const ConfMngDetectReq& req) {
    char sn[33];
    oko_websocket_gen_sequence(sn, sizeof sn);

    ServerStateDetectParam param;
    param.timeout = kTimeout;
    for (const std::string& addr : proxyAddrs) {
        const auto [host, port] = StringHelper::ParseIpAndPort(addr);
        ServerStateDetectTarget& target = param.targets.emplace_back();
        target.addr = host;
        target.port = port ? port : kHttpsPort;
        target.noUseProxy = 1;
        target.path = kProbePath;
    }
    param.callback = DetectCallback;
    param.sn = sn;
    const auto tls = SipRegister::GetInstance().GetTlsParam();
    param.ca = tls.rootCertPath;
    param.tls_mode = static_cast<uint32_t>(tls.verifyMode);

    UtEventNotify::StartUtEvent("ut_index_offline_join_signal_proxy_detect");
    LOG(Info) << "detectGeneralReq.sn = " << sn;
    m_reqMap[sn] = req;
    const int result = oko_server_state_detect(param);
    if (result) {
        m_reqMap.erase(sn);
        UtEventNotify::FinishUtEventOfflineJoinSignalProxyDetect("[oko_server_state_detect failed]");
    }
    return result;
}

/// Called on a thread of the probing library.
void ConfctrlSignalProxyDetector::DetectCallback(const ServerStateDetectResult* result) {
    if (!result) {
        LOG(Error) << "data is null, pDetectReq";
        return;
    }
    MsgCenter::Post(OFFLINE_JOIN_E_EVT_SIGNAL_PROXY_DETECT, result->server_is_ok != 0, 0,
                    MsgPayload::Own(Answer{result->sn, result->server_uri, result->server_is_ok}));
}

std::optional<ConfMngDetectReq> ConfctrlSignalProxyDetector::TakeRequest(const Answer& answer) {
    const auto found = m_reqMap.extract(answer.sn);
    if (!found) {
        LOG(Error) << "sn is error, result sn is:" << answer.sn;
        return std::nullopt;
    }
    UtEventNotify::FinishUtEventOfflineJoinSignalProxyDetect(
        "[addr : " + answer.addr + ", result : " + std::to_string(answer.result) + "]");
    return found.mapped();
}

void ConfctrlSignalProxyDetector::ForgetJoins() {
    std::erase_if(m_reqMap,
                  [](const auto& entry) { return entry.second.reqType != ConfMngDetectReq::Login; });
}
