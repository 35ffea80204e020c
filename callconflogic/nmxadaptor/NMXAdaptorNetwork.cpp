// NMXAdaptor: the user's identity, and the network between this computer and the service.

#include <algorithm>
#include <cstring>
#include <iterator>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "oko_commonlib/string_helper.h"
#include "oko_httptrans.h"
#include "oko_os_adapter/vesk.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

using namespace sorvik::nmx;

// ---- Identity ----

void NMXAdaptor::RtcSetAppId(const std::string& appId) {
    // The handle is tested by itself here, so the id is kept only when an engine exists to receive
    // it. Without one, RtcGetAppId goes on returning the earlier id.
    const auto engine = Nmx();
    if (!engine) {
        LOG(Error) << "param error";
        return;
    }
    engine->setAppId(appId.c_str());
    NmxSettings::Get().appId = appId;
    LOG(Info) << "strlen(appId) = " << appId.size();
}
std::string NMXAdaptor::RtcGetAppId() {
    return NmxSettings::Get().appId;
}

// An empty id is refused just like a missing engine, so neither the engine nor NmxSettings can
// lose an id that was set before.
void NMXAdaptor::RtcSetUserId(const std::string& userId) {
    const auto engine = Nmx();
    if (!engine || userId.empty()) {
        LOG(Error) << "param error";
        return;
    }
    engine->setUserId(userId.c_str());
    NmxSettings::Get().userId = userId;
    LOG(Info) << "RtcSetUserId strlen(m_selfUserId) = " << userId.size();
}
std::string NMXAdaptor::RtcGetUserId() {
    return NmxSettings::Get().userId;
}

namespace {

/// Returns how the name in the media relay's certificate ends.
std::string RelayDomainSuffix() {
    std::string suffix = OwnDomainSuffix();
    // The relay comes from the stored URL, not from a parameter, so a caller that changes the
    // relay must store the new URL before it calls this.
    std::string relay = StringHelper::ParseIpAndPort(NMXAdaptor::RtcGetRtcUrl()).first;
    // A fully qualified name may end with a dot. Left in place, it would make the comparison with
    // the suffix below fail.
    if (relay.ends_with('.')) relay.pop_back();
    // If only the relay's address is known, its certificate may be for the service's own name.
    if (!VESK_IsDomain(relay)) relay = commonutil::PublicUtil::GetUrlFromCommonConfig("qvo_domain");
    // A name does not end with a dot and itself.
    if (VESK_StriCmp(suffix, "." + relay) == 0) suffix.erase(0, 1);
    // For example, the suffix ".abc" with the relay "abc" becomes "abc", while the relay "m.abc"
    // leaves ".abc" as it is.
    return suffix;
}

}  // namespace

void NMXAdaptor::RtcSetRtcUrl(const std::string& url) {
    // Stored first because RelayDomainSuffix reads the URL back from the settings; otherwise the
    // check below would compare the suffix of the old relay. Verification is sent again only if it
    // was set up before and the suffix has changed.
    NmxSettings::Get().rtcUrl = url;
    // The engine needs this before it links to the new relay.
    if (const auto verify = NmxSettings::Get().caVerify;
        verify && verify->domainSuffix != RelayDomainSuffix())
        RtcSetCaVerify(verify->isOn, verify->caCertPath);
    Nmx().Call(&ISRTCEngine::setRtcUrl, url.c_str());
    LOG(Info) << "strlen(rtcUrl) = " << url.size();
}
std::string NMXAdaptor::RtcGetRtcUrl() {
    return NmxSettings::Get().rtcUrl;
}

void NMXAdaptor::RtcSetYelAddr(const std::string& addr) {
    if (!addr.empty()) LOG(Info) << "m_yelAddr = " << addr;
}

void NMXAdaptor::RtcSetConfId(const std::string& confId, const std::string& subConfId) {
    LOG(Info) << "nmx set confId: [" << confId << "], subConfId: [" << subConfId << "]";
    Nmx().Call(&ISRTCEngine::setConfId, confId.c_str(), subConfId.c_str());
}

// This tells the engine only. NmxRooms keeps its own room id, so RtcGetJoinRoomId still returns
// the room of the last RtcOnekeyJoinConf.
void NMXAdaptor::SetMainRoomId(const std::string& roomId) {
    LOG(Info) << "nmx set roomId: [" << roomId << "]";
    Nmx().Call(&ISRTCEngine::setMainRoomId, roomId.c_str());
}

void NMXAdaptor::RtcSetCorpId(const std::string& corpId) {
    LOG(Info) << "corpId: [" << LogStream::FilterWord(corpId) << "]";
    if (corpId.empty()) return;
    Json::Value& params = NmxSettings::Get().params;
    KeepParams(params, {{"experimental.account_corp_id", corpId}});
    // The account's id is only a default for the conference: if the conference already has the id
    // 9, a new account id 8 leaves it at 9. A key that was never set reads as a JSON null, whose
    // asString is empty, so the default also applies then. JoinEngineRoom sends the conference's
    // id to the engine.
    if (params[kConfCorpId].asString().empty()) RtcSetConfCorpId(corpId);
}

void NMXAdaptor::RtcSetConfCorpId(const std::string& corpId) {
    LOG(Info) << "corpId: [" << LogStream::FilterWord(corpId) << "]";
    if (!corpId.empty()) KeepParams(NmxSettings::Get().params, {{kConfCorpId, corpId}});
}

void NMXAdaptor::SetOriginServerAddr(const std::string& addr) {
    std::string& current = NmxSettings::Get().originServerAddr;
    // Repeating the current address ends here, so ApplyCompanyVqeParam runs only when the address
    // really changes.
    if (addr == current) {
        LOG(Warn) << "The address is the same.";
        return;
    }
    LOG(Info) << "server addr: " << addr;
    current = addr;
    ApplyCompanyVqeParam(addr);
}

void NMXAdaptor::SetIsZimtelApp(uint32_t isZimtel) {
    KeepParams(NmxSettings::Get().params, {{"media.watch.is_zimtel", isZimtel}})
        .Trace("SetIsZimtelApp. isZimtel: %u", isZimtel);
}

// ---- Network ----

void NMXAdaptor::RtcSetLocalIp(const std::string& ip) {
    Nmx().Call(&ISRTCEngine::setLocalIp, ip.c_str());
}

void NMXAdaptor::RtcSetNetConnectType(int32_t type) {
    NmxSettings::Get().netConnectType = type;
    const std::string json = EngineJson({{"experimental.netConnectType", type}});
    LOG(Info) << "jsonStr = " << json;
    Nmx().Call(&ISRTCEngine::setParameters, json.c_str()).Trace("RtcSetForcedVpn: %s", json.c_str());
}

void NMXAdaptor::RtcSetNetworkMode(int32_t mode) {
    // The network mode and the proxy flag are collected in networkParams, apart from params, which
    // holds the corporation ids.
    KeepParams(NmxSettings::Get().networkParams, {{"experimental.set_network_mode", mode}});
}

void NMXAdaptor::RtcSetHasSorvikProxy(bool hasProxy) {
    KeepParams(NmxSettings::Get().networkParams, {{"experimental.set_has_sorvik_proxy", hasProxy}});
}

uint32_t NMXAdaptor::RtcSetNetworkProxy(const NetworkProxy& proxy) {
    const auto engine = Nmx();
    if (!engine) return SDKERR_INVALID_ARGUMENT;
    // Deciphering comes before the engine call, so a password that fails leaves both the engine's
    // proxy and isProxySet as they were.
    const std::optional<SecretText> password = DecryptPassword(proxy.password.view());
    if (!password) {
        LOG(Error) << "the password cannot be deciphered";
        return SDKERR_INVALID_ARGUMENT;
    }
    const uint32_t result =
        engine->setNetworkProxy(proxy.uri.c_str(), proxy.port, proxy.userName.c_str(), password->c_str());
    // The flag depends on the uri alone: calling with an empty one clears it.
    NmxSettings::Get().isProxySet = !proxy.uri.empty();
    return result;
}

void NMXAdaptor::RtcSetBackupIp(const std::string& backupIp, const std::string& internalBackupIp,
                                const std::string& backupIpv6) {
    Json::Value params =
        EngineObject({{"experimental.backup_ip", JoinAddressLists({backupIp, internalBackupIp})}});
    // Without IPv6 the key is left out altogether, so the engine does not receive an empty list
    // for it.
    if (IsIpv6Used()) params["experimental.backup_ipv6"] = JoinAddressLists({backupIpv6});
    const std::string json = PublicUtil::JsonToString(params);
    LOG(Info) << "jsonIp = " << json;
    Nmx()
        .Call(&ISRTCEngine::setParameters, json.c_str())
        .Trace("SetBackupIp called. backupIp: %s, internalBackupIp: %s, backupIpv6: %s", backupIp.c_str(),
               internalBackupIp.c_str(), backupIpv6.c_str());
}

namespace {

/// The file with the certificates that the system trusts. Empty if there is none in the usual places.
std::string SystemCertificates() {
    constexpr const char* kFiles[] = {"/etc/ssl/certs/ca-certificates.crt",
                                      "/etc/pki/tls/certs/ca-bundle.crt", "/etc/ssl/ca-bundle.pem"};
    // The order of the list is the order of preference: the first file that exists is taken, and
    // the later ones are not looked at.
    const auto found = std::ranges::find_if(kFiles, &VESK_IsFileExist);
    return found == std::end(kFiles) ? "" : *found;
}

}  // namespace

void NMXAdaptor::RtcSetCaVerify(bool verify, const std::string& caCertPath) {
    // Without a suffix the call ends before it changes anything, so the earlier verification
    // settings stay in force.
    const std::string domainSuffix = RelayDomainSuffix();
    if (domainSuffix.empty()) return;
    // The suffix is kept so that RtcSetRtcUrl can tell when a new relay needs another call. The
    // path is kept as the caller gave it, even if empty, so each repeated call looks for the
    // system's file again. RtcSetRtcUrl passes the path from its own copy of caVerify, so this
    // assignment cannot change caCertPath while it is in use.
    NmxSettings::Get().caVerify = {verify, caCertPath, domainSuffix};
    if (!verify) LOG(Warn) << "certificates are not verified";
    char first[512] = {};
    char second[512] = {};
    http_get_crl_abs_path(true, true, first, sizeof first);
    http_get_crl_abs_path(false, true, second, sizeof second);
    // The engine takes both paths as one text, such as "a|b". The buffers start zeroed, so a call
    // that writes nothing adds an empty part.
    const std::string crlPaths = std::string(first) + "|" + second;
    // Without a file, the engine trusts no server. The other lower libraries use the system's by themselves.
    const std::string trusted = caCertPath.empty() ? SystemCertificates() : caCertPath;
    Nmx().Call(&ISRTCEngine::setCaVerify, verify, trusted.c_str(), crlPaths.c_str(), domainSuffix.c_str());
}

namespace {

/// Returns null for a type whose mode is not kept.
std::string* MediaTransMode(uint32_t setType) {
    auto& modes = NmxSettings::Get().mediaTransModes;
    // Type 1 is left out even though it may be within the array, and types from modes.size()
    // upwards have no slot. For these, SetMediaTransMode still passes the mode to the engine, but
    // RtcGetMediaTransMode returns an empty string.
    return setType < modes.size() && setType != 1 ? &modes[setType] : nullptr;
}

}  // namespace

uint32_t NMXAdaptor::SetMediaTransMode(const std::string& mode, uint32_t setType) {
    if (std::string* kept = MediaTransMode(setType)) *kept = mode;
    return Nmx(1)
        .Call(&ISRTCEngine::setMediaTransMode, mode.c_str(), setType)
        .Trace("SetMediaTransMode. mediaTransMode: [%s], setType: %u", mode.c_str(), setType)
        .Raw();
}
std::string NMXAdaptor::RtcGetMediaTransMode(uint32_t setType) {
    const std::string* kept = MediaTransMode(setType);
    return kept ? *kept : std::string();
}

uint32_t NMXAdaptor::SwitchMediaNet(uint32_t mediaNetType) {
    constexpr uint32_t kAdn = 2;
    // Only type 2 gives true; 0, 1 and 3, for example, all give false.
    const SRTCMediaNetParam param{mediaNetType == kAdn};
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::switchMediaNet, &param).Raw();
}

void NMXAdaptor::SetPublicMedia(uint32_t isPublicMedia) {
    bool& current = NmxSettings::Get().isPublicMedia;
    LOG(Info) << "m_isPublicMeida = " << current << ", isPublicMedia = " << isPublicMedia;
    current = isPublicMedia != 0;
}

void NMXAdaptor::SetCMSEnableAdn(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    // This is only stored. JoinEngineRoom reads it for each join, so a change made in a room
    // reaches the engine with the next join.
    NmxSettings::Get().cmsEnableAdn = enable;
}
uint32_t NMXAdaptor::GetCMSEnableAdn() {
    return NmxSettings::Get().cmsEnableAdn;
}

void NMXAdaptor::SetDisableReconnectWhenParsePacketError(uint32_t disable) {
    LOG_VALUES(Info, disable);
    NmxSettings::Get().disableReconnectWhenParsePacketError = disable;
}
uint32_t NMXAdaptor::GetDisableReconnectWhenParsePacketError() {
    return NmxSettings::Get().disableReconnectWhenParsePacketError;
}

void NMXAdaptor::SetDisablePortAttackDefense(uint32_t disable) {
    // PrepareEngine hands this to the engine during RtcOnekeyJoinConf, so it must be set before
    // the join is requested.
    NmxSettings::Get().disablePortAttackDefense = disable != 0;
}

void NMXAdaptor::SetBasicNetwork(const std::string& json) {
    // The text goes to the engine as it stands and is not recorded in NmxSettings.
    Nmx().Call(&ISRTCEngine::setParameters, json.c_str());
}

// ---- The modem ----

void NMXAdaptor::RtcGetModemThreshold(int32_t* high, int32_t* low) {
    // The engine writes through these pointers. No defaults are filled in here, so a caller should
    // give both values a start value.
    Nmx().Call(&ISRTCEngine::getModemThreshold, high, low);
}
void NMXAdaptor::RtcGetPriorityDscp(int32_t* dscp) {
    Nmx().Call(&ISRTCEngine::getPriorityDscp, dscp);
}
void NMXAdaptor::RtcModemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) {
    Nmx().Call(&ISRTCEngine::modemThresholdEvent, rate, lowBufferTime, highBufferTime);
}
void NMXAdaptor::RtcResponseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) {
    Nmx().Call(&ISRTCEngine::responseModemBuf, rate, lowBufferTime, highBufferTime);
}
void NMXAdaptor::RtcNotifyGetModemBuf() {
    Nmx().Call(&ISRTCEngine::notifyGetModemBuf);
}
