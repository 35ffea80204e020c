// The way to the media: which relay (MRC) answers, and which of the conference's two media networks is used.

#include <arpa/inet.h>

#include <memory>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/DetectUtils.h"
#include "confctrl/IConference.h"
#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/JoinTiming.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "oko_dns.h"
#include "oko_httptrans.h"
#include "oko_nettools.h"
#include "sipreg/SipRegister.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/UtEventNotify.h"

namespace {

// The event under which both relay steps are timed. A step is closed by the same event and step
// name that BeginStep opened it with, so the strings in the start methods and the result handlers
// must stay equal.
constexpr char kJoinTiming[] = "ut_index_join_conf_time_statistics";

// ---- Looking up the relay's name ----

constexpr uint32_t kBothFamilies = 2;
constexpr uint32_t kDnsTimeout = 3;  // seconds

// Carries a lookup's answer from the resolver's thread to HandleMrcDnsResolveResult. A family
// without a usable address leaves its text empty.
struct ResolvedRelay {
    std::string ipv4;
    std::string ipv6;
    std::string sn;
};

/// On the resolver's thread.
void OnRelayResolved(uint32_t resultCode, uint32_t, const GlxDnsAddress* addresses, uint32_t count, uint32_t,
                     void* userData) {
    // Takes back the string that StartDnsMrcDomainResolve released, so it is freed however this
    // callback ends.
    const std::unique_ptr<std::string> sn(static_cast<std::string*>(userData));
    ResolvedRelay relay{.ipv4 = {}, .ipv6 = {}, .sn = *sn};
    if (!addresses) LOG(Error) << "pstAddressList is null ";
    for (uint32_t i = 0; addresses && i < count; ++i) {
        // The first address of each family that converts to text wins: for IPv4 A, IPv6 B, IPv4 C
        // the relay gets A and B. If a conversion fails the text stays empty, and a later address
        // of that family gets its chance.
        const bool isIpv4 = addresses[i].family == 0;
        std::string& text = isIpv4 ? relay.ipv4 : relay.ipv6;
        char buffer[INET6_ADDRSTRLEN] = {};
        if (text.empty() &&
            inet_ntop(isIpv4 ? AF_INET : AF_INET6, addresses[i].address, buffer, sizeof buffer)) {
            text = buffer;
        }
    }
    // Posted even when the list is null, since the handler must tell the adaptor about a failed
    // lookup too. The result code travels as param1.
    MsgCenter::Post(MRC_DNS_RESOLVE_E_EVT_CALLBACK, resultCode, 0, MsgPayload::Own(std::move(relay)));
}

// ---- Trying its addresses ----

constexpr uint32_t kProbeTimeout = 500;  // ms
constexpr char kProbePath[] = "v1/rtc/httpdetect";

/// On the prober's thread.
void NotifyMrcDetectResult(const ServerStateDetectResult* result) {
    // A null result still goes out, as an empty payload, so that HandleDetectMrcResult can fail
    // the join instead of leaving it waiting.
    MsgCenter::Post(MRC_DETECT_E_EVT_CALLBACK, 0, 0, result ? MsgPayload::Own(*result) : MsgPayload());
}

bool IsIPv4(const std::string& addr) {
    in_addr parsed;
    return inet_pton(AF_INET, addr.c_str(), &parsed) == 1;
}

enum MediaNet : uint32_t { kNormalNet = 1, kAdnNet = 2 };

}  // namespace

// Reports to the adaptor in one of two ways: at once if the lookup cannot be started, otherwise
// later through OnRelayResolved and HandleMrcDnsResolveResult.
void ConfFactory::StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn) {
    LOG(Info) << "domianUrl :" << domainUrl << " sn: " << sn;
    jointiming::BeginStep(kJoinTiming, "MrcDnsResolve");
    const uint32_t ipMode = Cfg(CFG_USE_IPV6) ? kBothFamilies : 0;
    auto userData = std::make_unique<std::string>(sn);
    if (GLX_NETB_DnsGetIpByAsynResolve(domainUrl.c_str(), ipMode, kDnsTimeout, OnRelayResolved,
                                       userData.get(), 0)) {
        return NMXAdaptor::HandleMrcDomainDnsSolve(false, "", sn, "");
    }
    // Only after a successful start; on the error path above, the unique_ptr still frees the
    // string. The callback may already have run and deleted it, so nothing here may read it any
    // more.
    userData.release();  // the callback's now
}

void ConfFactory::HandleMrcDnsResolveResult(const OkoMsgData& msg) {
    const auto* relay = Payload<ResolvedRelay>(msg);
    if (!relay) {
        LOG(Error) << "msgData is null";
        // Without a payload there is no sn to read, so the one last stored by
        // StartMrcAddressDetect stands in.
        return NMXAdaptor::HandleMrcDomainDnsSolve(false, "", m_conference.mrcDetectSn, "");
    }
    UtEventNotify::AddUtSubEventSucceeded(kJoinTiming, "MrcDnsResolve");
    LOG(Info) << "resultCodde: " << msg.param1 << " ,addr: " << relay->ipv4 << " ,sn: " << relay->sn
              << ", ipv6: " << relay->ipv6;
    NMXAdaptor::HandleMrcDomainDnsSolve(msg.param1 == 0, relay->ipv4, relay->sn, relay->ipv6);
}

// Probes all addresses of the list; the outcome arrives later in HandleDetectMrcResult. A call
// refused by one of the first two checks leaves the timing and the stored sn untouched.
int ConfFactory::StartMrcAddressDetect(const QvoMrcDetectMrcList& list) {
    if (!m_conf) {
        LOG(Error) << "m_pConf is null:";
        return SDKERR_CONF_NOT_EXIST;
    }
    if (list.addrs.empty()) return SDKERR_INVALID_ARGUMENT;
    jointiming::BeginStep(kJoinTiming, "MrcDetect");
    const tagQvoTlsParam tls = SipRegister::GetInstance().GetTlsParam();
    ServerStateDetectParam param;
    param.timeout = kProbeTimeout;
    param.callback = NotifyMrcDetectResult;
    param.sn = list.sn;
    param.ca = tls.rootCertPath;
    param.tls_mode = static_cast<uint32_t>(tls.verifyMode);
    param.verify_server_mode = static_cast<uint32_t>(tls.verifyServerMode);
    param.wait_policy = IsIPv4(list.addrs.front().addr) ? 0 : 2;
    for (const QvoMrcDetectAddr& addr : list.addrs) {
        param.targets.push_back({.addr = addr.addr,
                                 .port = addr.port,
                                 .noUseProxy = addr.useProxy == 0,
                                 .isDomain = addr.isDomain,
                                 .path = kProbePath});
    }
    // Stored before the probe starts, because a result may come in before the call returns. Each
    // new probe overwrites it, so it names only the latest one.
    m_conference.mrcDetectSn = list.sn;
    LOG(Info) << "sn: " << param.sn << "detect addrsize: " << param.targets.size()
              << " ,tls_mode: " << param.tls_mode << " ,verify_server_mode: " << param.verify_server_mode
              << " ,ca length: " << param.ca.size() << " ,wait_policy: " << param.wait_policy;
    return oko_server_state_detect(param);
}

/// Several rooms may be on their way. The adaptor knows them by their texts, and ignores what comes too late.
void ConfFactory::HandleDetectMrcResult(const OkoMsgData& msg) {
    const auto* result = Payload<ServerStateDetectResult>(msg);
    if (!result || !m_conf) {
        LOG(Error) << (result ? "conf is end" : "result is null ");
        return NMXAdaptor::OnJoinRoomFailed(result ? result->sn : m_conference.mrcDetectSn);
    }
    const std::string sn = result->sn;
    const std::string address = result->server_uri;
    const bool isOk = result->server_is_ok != 0;
    const bool isRoomJoined = Cfg(CFG_ASYNC_MRC_DETECT) != 0;  // it did not wait for the probe
    LOG(Info) << "server_is_ok: " << isOk << " ,server_uri: " << address << " ,sn: " << sn
              << " ,isAsynDetectMrcAddress: " << isRoomJoined;
    UtEventNotify::AddUtSubEventSucceeded(kJoinTiming, "MrcDetect");

    // Joining happens only here, for a room that waited for the probe. A room already joined gets
    // into this branch only with an empty address, and so always ends in the failure call.
    if (!isRoomJoined || address.empty()) {
        if (isOk && !address.empty()) {
            NMXAdaptor::JoinRoom(address, sn, true);
        } else {
            NMXAdaptor::OnJoinRoomFailed(sn);
        }
    } else if (isOk) {
        LOG(Info) << "save current detect result";
        NMXAdaptor::SetMrcDetectResult(address + "|" + sn + "|1", sn);
        NMXAdaptor::SetMrcServerAddressAndBackupIp(address, sn);
    } else if (result->is_finished == 1 && result->any_server_ok == 0) {
        // One dead address is not yet a failure. If the first of three fails while is_finished is
        // still 0, nothing is done and the remaining results decide.
        LOG(Warn) << "all address detect failed";
        NMXAdaptor::SetMrcDetectResult("|" + sn + "|0", sn);
        NMXAdaptor::SetMrcServerAddressAndBackupIp("", sn);
    }
}

void ConfFactory::HandleJoinRoomFailed(const OkoMsgData& msg) {
    const std::string sn = PayloadText(msg);
    LOG(Error) << "HandleJoinRoomFailed sn: " << sn;
    NMXAdaptor::OnJoinRoomFailed(sn);
}

// ---- The two media networks of a conference: the normal one, and an accelerated one (ADN) ----

void ConfFactory::HandleMediaNetNotify(const OkoMsgData& msg) {
    if (!m_conf) {
        LOG(Error) << "msgData or m_pConf is null";
        return;
    }
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    const bool isAdnWanted = msg.param1 == 1;
    // The server's 0 becomes kNormalNet (1) and its 1 becomes kAdnNet (2); anything larger becomes
    // 0, which is neither network.
    const uint32_t mode = msg.param1 <= 1 ? msg.param1 + 1 : 0;
    NMXAdaptor::SetCMSEnableAdn(isAdnWanted);
    LOG(Info) << "switch by server,mode: " << mode << " issupport: " << info.m_mrcNegoInfo.isSupportAdn;
    // Comes before the support check, so a request that is then turned down is reported as well,
    // and before the switch, so currentAddr is still the address being left.
    ReportMediaNetSwitch(mode, true);
    if (isAdnWanted && !info.m_mrcNegoInfo.isSupportAdn) {
        LOG(Warn) << "not support";
        return;
    }
    SwitchMediaNetPrivate(mode);
}

void ConfFactory::HandleDataHighLoseRate() {
    if (Cfg(CFG_SWITCH_NET_ON_LOSS) && m_conference.noStreamSecond == 0) LeaveAdn("switch by high loss Rate");
}

/// Back to the normal network, when the accelerated one does not do.
void ConfFactory::LeaveAdn(const char* reason) {
    if (!m_conf) return;
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    // Being on the accelerated network is read from the addresses: the media server in use must
    // equal the ADN domain. Otherwise there is nothing to leave, and no switch is reported.
    if (!info.m_mrcNegoInfo.isSupportAdn || info.m_mediaSrvAddr != info.m_mediaSrvDomain) return;
    LOG(Info) << reason;
    ReportMediaNetSwitch(kNormalNet, false);
    SwitchMediaNetPrivate(kNormalNet);
}

// Callers must have checked m_conf, which is used here unchecked. Any mode but kAdnNet, 0
// included, is reported with the normal network's address and ports.
void ConfFactory::ReportMediaNetSwitch(uint32_t mode, bool isSwitchedByServer) {
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    const bool isToAdn = mode == kAdnNet;
    UtEventNotify::AddUtEventSwitchMediaNet({
        .targetType = static_cast<int32_t>(mode),
        .currentAddr = info.m_mediaSrvAddr,
        .adnAddr = info.m_mediaSrvDomain,
        .isSwitchedByServer = isSwitchedByServer,
        .targetAddr = isToAdn ? info.m_mediaSrvDomain : info.m_mediaEipAddr,
        .targetUdpPort = static_cast<int32_t>(isToAdn ? info.m_mediaAdnPort : info.m_mediaEipPort),
        .targetTcpPort = static_cast<int32_t>(isToAdn ? info.m_mediaAdnTcpPort : info.m_mediaEipTcpPort),
    });
}

void ConfFactory::SwitchMediaNetPrivate(uint32_t mode) {
    if (!m_conf || !m_conf->GetNMXConference()) {
        LOG(Error) << "not in conf";
        return;
    }
    // Media go first. If they cannot move, the return keeps the data conference from ending up on
    // a different network.
    if (const uint32_t result = NMXAdaptor::SwitchMediaNet(mode)) {
        LOG(Error) << "the media stay where they are, and the data conference with them: " << result;
        return;
    }
    tagCONFCTRL_S_DATACONF_PARAMS& params = m_conference.dataConfParams;
    const bool isDataOnAdn = std::string_view(params.server_address) == params.adnDomain;
    LOG(Info) << "original sbc addr: " << params.sbcAddress << " ,current sbc Addr: " << params.server_address
              << " ,sbc domain: " << params.adnDomain << " ,mode:" << mode;
    // The data conference moves only if it is on the other network. Mode 2 with data already on
    // the ADN domain just logs, and mode 0 matches neither side.
    if ((mode == kNormalNet && isDataOnAdn) || (mode == kAdnNet && !isDataOnAdn)) {
        AuxDataConfMang::GetInstance().SwitchMediaNet(&params, mode);
    } else {
        LOG(Info) << "is already in this mode, no needswitch";
    }
}

void ConfFactory::RestartDetectAfterSwitchMedia(const MediaNetworkInfo* media) {
    if (!media || !m_conf || !m_conf->GetNMXConference()) return;
    LOG(Info) << "mediaIpAddr: " << media->mediaIpAddr;
    ConfInfoRecord& info = m_conf->GetConfDetail();
    // Detection restarts only for a new, non-empty address; a repeated notice of the current one
    // changes nothing.
    if (media->mediaIpAddr.empty() || media->mediaIpAddr == info.m_mediaSrvAddr) return;
    // Written into the conference's own record, where LeaveAdn and ReportMediaNetSwitch read the
    // current address.
    info.m_mediaSrvAddr = media->mediaIpAddr;
    info.m_mediaSrvUdpPort = media->mediaPort;
    info.m_mediaSrvTcpPort = media->mediaValue;
    StartNoStreamPortDetect();
}

// ---- Errors on the way ----

void ConfFactory::HandleOperateNetworkErrNotify(const OkoMsgData& msg) {
    LOG(Info) << "HandleOperateNetworkErrNotify in";
    // The error code is in param2, unlike the DNS result, which comes in param1.
    CallbackToQvosdkHelper::OnOperateNetworkErrNotify(static_cast<int>(msg.param2));
}

void ConfFactory::HandleNetWorkProxyErrorDotData(const OkoMsgData& msg) {
    const auto* error = Payload<OkoProxyErrorInfo>(msg);
    if (!error) {
        LOG(Error) << "params is null";
        return;
    }
    // Only recorded as an event; the conference is neither needed nor changed, so this also works
    // outside one.
    UtEventNotify::AddUtEventNetworProxyError(0, error->requestType, error->linkType, error->url,
                                              error->errorCode);
}
