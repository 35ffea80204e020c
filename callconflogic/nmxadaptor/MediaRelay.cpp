/*
 * Turns a relay's name into addresses, and probes candidate addresses to learn which one answers.
 * Both jobs run on threads of other libraries, whose callbacks only pack the result and post it.
 * The handlers listed in `kRows` then pass it to NMXAdaptor. The text `sn` travels with each
 * request and comes back in its result, so that overlapping joins stay apart. `m_mrcDetectSn` is
 * shared state, used only where a result arrives without a payload.
 */
#include "nmxadaptor/MediaRelay.h"

#include <arpa/inet.h>

#include <memory>

#include "nmxadaptor/NMXAdaptor.h"
#include "oko_dns.h"
#include "oko_nettools.h"
#include "people/CurrentConf.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/JoinTiming.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

// ---- Looking up the relay's name ----

constexpr uint32_t kBothFamilies = 2;
constexpr uint32_t kDnsTimeout = 3;  // seconds

// Either address may be empty, if the name has none of that family.
struct ResolvedRelay {
    std::string ipv4;
    std::string ipv6;
    std::string sn;
};

/// Called on the resolver's thread.
void OnRelayResolved(uint32_t resultCode, uint32_t, const GlxDnsAddress* addresses, uint32_t count, uint32_t,
                     void* userData) {
    // Takes back the string that `StartDnsMrcDomainResolve` released, so it is freed on every
    // path.
    const std::unique_ptr<std::string> sn(static_cast<std::string*>(userData));
    ResolvedRelay relay{.ipv4 = {}, .ipv6 = {}, .sn = *sn};
    if (!addresses) LOG(Error) << "pstAddressList is null ";
    for (uint32_t i = 0; addresses && i < count; ++i) {
        const bool isIpv4 = addresses[i].family == 0;
        // The first usable address of each family wins. Given two IPv4 entries and one IPv6 entry,
        // the second IPv4 entry is skipped.
        std::string& firstAddress = isIpv4 ? relay.ipv4 : relay.ipv6;
        char buffer[INET6_ADDRSTRLEN] = {};
        if (firstAddress.empty() &&
            inet_ntop(isIpv4 ? AF_INET : AF_INET6, addresses[i].address, buffer, sizeof buffer)) {
            firstAddress = buffer;
        }
    }
    MsgCenter::Post(MRC_DNS_RESOLVE_E_EVT_CALLBACK, resultCode, 0, MsgPayload::Own(std::move(relay)));
}

// ---- Trying its addresses ----

constexpr uint32_t kProbeTimeout = 500;  // ms
constexpr char kProbePath[] = "v1/rtc/httpdetect";

/// Called on the prober's thread.
void NotifyMrcDetectResult(const ServerStateDetectResult* result) {
    // The result is copied, because the handler runs later on another thread. A null result is
    // posted as an empty payload, which the handler treats as a failed join.
    MsgCenter::Post(MRC_DETECT_E_EVT_CALLBACK, 0, 0, result ? MsgPayload::Own(*result) : MsgPayload());
}

// False for host names and IPv6 addresses, because `inet_pton` with AF_INET accepts only dotted
// decimal.
bool IsIPv4(const std::string& addr) {
    in_addr parsed;
    return inet_pton(AF_INET, addr.c_str(), &parsed) == 1;
}

}  // namespace

const MsgRow<MediaRelay> MediaRelay::kRows[] = {
    {MRC_DNS_RESOLVE_E_EVT_CALLBACK, &MediaRelay::HandleMrcDnsResolveResult},
    {MRC_DETECT_E_EVT_CALLBACK, &MediaRelay::HandleDetectMrcResult},
    {MRC_JOIN_ROOM_FAILED_CALLBACK, &MediaRelay::HandleJoinRoomFailed},
};

MediaRelay& MediaRelay::GetInstance() {
    // Allocated and never deleted, so no destructor runs at exit while a callback may still post.
    static auto& instance = *new MediaRelay;
    return instance;
}

MediaRelay::MediaRelay() : m_messages(*this, kRows) {}

// ---- Resolving the relay's name ----

void MediaRelay::StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn) {
    LOG(Info) << "domianUrl :" << domainUrl << " sn: " << sn;
    jointiming::BeginStep(jointiming::kSteps, "MrcDnsResolve");
    const uint32_t ipMode = Cfg(CFG_USE_IPV6) ? kBothFamilies : 0;
    auto userData = std::make_unique<std::string>(sn);
    // A nonzero return means that no lookup was started. `userData` then still owns the string,
    // and the failure is reported at once.
    if (GLX_NETB_DnsGetIpByAsynResolve(domainUrl.c_str(), ipMode, kDnsTimeout, OnRelayResolved,
                                       userData.get(), 0)) {
        return NMXAdaptor::HandleMrcDomainDnsSolve(false, "", sn, "");
    }
    // `release` only gives up the pointer and does not touch the string, so it does no harm if the
    // callback has already run and freed it.
    userData.release();  // the callback owns it now
}

void MediaRelay::HandleMrcDnsResolveResult(const OkoMsgData& msg) {
    const auto* relay = Payload<ResolvedRelay>(msg);
    if (!relay) {
        LOG(Error) << "msgData is null";
        return NMXAdaptor::HandleMrcDomainDnsSolve(false, "", m_mrcDetectSn, "");
    }
    jointiming::EndStep(jointiming::kSteps, "MrcDnsResolve");
    LOG(Info) << "resultCodde: " << msg.param1 << " ,addr: " << relay->ipv4 << " ,sn: " << relay->sn
              << ", ipv6: " << relay->ipv6;
    NMXAdaptor::HandleMrcDomainDnsSolve(msg.param1 == 0, relay->ipv4, relay->sn, relay->ipv6);
}

// ---- Which address answers ----

int MediaRelay::StartMrcAddressDetect(const QvoMrcDetectMrcList& list) {
    if (!CurrentConf()) {
        LOG(Error) << "m_pConf is null:";
        return SDKERR_CONF_NOT_EXIST;
    }
    // `front()` below needs at least one address.
    if (list.addrs.empty()) return SDKERR_INVALID_ARGUMENT;
    jointiming::BeginStep(jointiming::kSteps, "MrcDetect");
    const tagQvoTlsParam tls = GetLoginInfo().param->tls;
    ServerStateDetectParam param;
    param.timeout = kProbeTimeout;
    param.callback = NotifyMrcDetectResult;
    param.sn = list.sn;
    param.ca = tls.rootCertPath;
    param.tls_mode = static_cast<uint32_t>(tls.verifyMode);
    // The first address alone decides the policy for the whole list.
    param.wait_policy = IsIPv4(list.addrs.front().addr) ? 0 : 2;
    for (const QvoMrcDetectAddr& addr : list.addrs) {
        param.targets.push_back({.addr = addr.addr,
                                 .port = addr.port,
                                 .noUseProxy = addr.useProxy == 0,
                                 .isDomain = addr.isDomain,
                                 .path = kProbePath});
    }
    // Replaced by each new search.
    m_mrcDetectSn = list.sn;
    LOG(Info) << "sn: " << param.sn << "detect addrsize: " << param.targets.size()
              << " ,tls_mode: " << param.tls_mode << " ,verify_server_mode: " << param.verify_server_mode
              << " ,ca length: " << param.ca.size() << " ,wait_policy: " << param.wait_policy;
    return oko_server_state_detect(param);
}

/// Several rooms may be joined at the same time. NMXAdaptor finds the join by `sn`, and ignores a result that
/// comes too late.
void MediaRelay::HandleDetectMrcResult(const OkoMsgData& msg) {
    const auto* result = Payload<ServerStateDetectResult>(msg);
    if (!result || !CurrentConf()) {
        LOG(Error) << (result ? "conf is end" : "result is null ");
        return NMXAdaptor::OnJoinRoomFailed(result ? result->sn : m_mrcDetectSn);
    }
    const std::string sn = result->sn;
    const std::string address = result->server_uri;
    const bool isOk = result->server_is_ok != 0;
    const bool isDetectingWhileJoining = Cfg(CFG_ASYNC_MRC_DETECT) != 0;
    LOG(Info) << "server_is_ok: " << isOk << " ,server_uri: " << address << " ,sn: " << sn
              << " ,isAsynDetectMrcAddress: " << isDetectingWhileJoining;
    jointiming::EndStep(jointiming::kSteps, "MrcDetect");

    if (!isDetectingWhileJoining) {
        // In this mode the join has waited for the probe, so it goes on either way. The last
        // argument tells whether a usable address was found.
        NMXAdaptor::JoinRoom(address, sn, isOk && !address.empty());
    } else if (address.empty()) {
        NMXAdaptor::OnJoinRoomFailed(sn);
    } else if (isOk) {
        LOG(Info) << "save current detect result";
        // The text has the form address|sn|flag. Address "relay" and sn "7" give "relay|7|1", and
        // a failed search for the same join gives "|7|0".
        NMXAdaptor::SetMrcDetectResult(address + "|" + sn + "|1", sn);
        NMXAdaptor::SetMrcServerAddressAndBackupIp(address, sn);
    } else if (result->is_finished == 1 && result->any_server_ok == 0) {
        // Reached only when the prober has finished and no address answered. An earlier failure of
        // a single address changes nothing, because another may still answer.
        LOG(Warn) << "all address detect failed";
        NMXAdaptor::SetMrcDetectResult("|" + sn + "|0", sn);
        NMXAdaptor::SetMrcServerAddressAndBackupIp("", sn);
    }
}

void MediaRelay::HandleJoinRoomFailed(const OkoMsgData& msg) {
    const std::string sn = PayloadText(msg);
    LOG(Error) << "HandleJoinRoomFailed sn: " << sn;
    NMXAdaptor::OnJoinRoomFailed(sn);
}
