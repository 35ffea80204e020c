// Finds the servers of conferences in a login.

#include <algorithm>

#include "confctrl/DetectUtils.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OkoLink.h"
#include "conffactory/SipRegister.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/server_operations.h"
#include "telemetry/JoinTiming.h"
#include "util/Copy.h"
#include "util/Settings.h"

namespace {

// Used by PortOrHttps for the management, control, websocket and media servers alike; the signal
// proxy has its own default below.
constexpr uint16_t kHttpsPort = 443;
constexpr uint16_t kSignalProxyPort = 8443;

std::string HostOf(const std::string& address) {
    return StringHelper::ParseIpAndPort(address).first;
}

uint16_t PortOrHttps(uint16_t port) {
    if (port) return port;
    LOG(Warn) << "port is 0, use 443";
    return kHttpsPort;
}

// Writes only the address and the port, so the other fields of the server keep their values. Since
// a port of 0 becomes 443, a port never tells whether a server was named; ConfigWS tests the
// address for that.
void GetServerAddrAndPort(tagCONFCTRL_S_SERVER_INFO& server, const std::string& uri) {
    const auto [host, port] = StringHelper::ParseIpAndPort(uri);
    CopyText(server.server_addr, host);
    server.server_port = PortOrHttps(port);
}

// Leaves `domain` to the callers, which fill it differently: the chosen site gets the first host
// of the list, a relation gets the whole text.
void GetConfCtrlServersFromSiteInfo(tagCONFCTRL_S_SERVER_INFO& server, const SipSiteInfo& site) {
    COPY_FIELDS(server, site, guaranteeHttpProxyIpv4, guaranteeHttpProxyIpv6);
    CopyText(server.backup_server_addr, site.backupHttpProxyUri);
    CopyText(server.server_addr_ipv6, site.httpProxyUriIPv6);
    CopyText(server.backup_server_addr_ipv6, site.backupHttpProxyUriIPv6);
    const auto [proxyHost, proxyPort] = StringHelper::ParseIpAndPort(site.signalProxyUri);
    CopyText(server.signal_proxy_server_addr, proxyHost);
    server.signal_proxy_server_port = proxyPort;
    // This must not go through PortOrHttps, which would turn a missing port into 443 instead of
    // 8443. Whether the proxy is to be used is told by separate flags, which the callers copy.
    if (!proxyPort) {
        server.signal_proxy_server_port = kSignalProxyPort;
        LOG(Warn) << "proxy port is 0";
    }
    GetServerAddrAndPort(server, site.httpProxyUri);
    LOG(Info) << "serverParam.server_addr " << server.server_addr << " serverParam.backup_server_addr "
              << server.backup_server_addr << " serverParam.server_addr_ipv6 " << server.server_addr_ipv6
              << " serverParam.backup_server_addr_ipv6 " << server.backup_server_addr_ipv6
              << " serverParam.guaranteeHttpProxyIpv4 " << server.guaranteeHttpProxyIpv4
              << " serverParam.guaranteeHttpProxyIpv6 " << server.guaranteeHttpProxyIpv6
              << " serverParam.signal_proxy_server_addr " << server.signal_proxy_server_addr
              << " serverParam.signal_proxy_server_port " << server.signal_proxy_server_port;
}

/// Adds a site to which the link may switch.
void ConfigRelationServer(tagCONFCTRL_S_SERVER_PARAM& servers, const SipSiteInfo& site) {
    // Checked before the count grows, so the index below stays inside the array. Sites beyond the
    // limit are dropped with a warning, which makes the order of the calls matter: the earlier
    // ones get the places.
    if (servers.relationCount >= kMaxRelationServers) {
        LOG(Warn) << "no room for relation region: " << site.regionName;
        return;
    }
    tagCONFCTRL_S_RELATION_SERVER& relation = servers.relations[servers.relationCount++];
    CopyText(relation.regionName, site.regionName);
    GetConfCtrlServersFromSiteInfo(relation.confCtrlServer, site);
    CopyText(relation.confCtrlServer.domain, site.httpProxyDomain);
    GetServerAddrAndPort(relation.confMngServer, site.confUri);
    relation.isUseConfManageSignalProxy = site.useConfManageSignalProxy;
    relation.isUseConfCtrlSignalProxy = site.useConfCtrlSignalProxy;
    relation.isUseWebsocketProxy = site.useWebsocketProxy;
    // A relation gets no websocket server here. The one logged is that of the chosen site, so
    // SetServerFromSiteList has to fill it in before it adds relations.
    LOG(Info) << "relation region: " << relation.regionName
              << ", siteUseConfManageSignalProxy: " << relation.isUseConfManageSignalProxy
              << ", siteUseConfCtrlSignalProxy: " << relation.isUseConfCtrlSignalProxy
              << ", siteUseWebsocketProxy: " << relation.isUseWebsocketProxy
              << ", conf manager url: " << relation.confMngServer.server_addr
              << ", confctrl url: " << relation.confCtrlServer.server_addr
              << ", websocketUri: " << servers.websocketServer.server_addr
              << ", confctrl proxy url: " << relation.confCtrlServer.signal_proxy_server_addr;
}

// Takes addresses separated by semicolons and skips those without a host: ";hostB:443;hostC" gives
// "hostB". Empty if no address has a host.
std::string FirstHostOf(const std::string& addresses) {
    for (const std::string& address : StringHelper::Split(addresses, ";")) {
        if (const std::string host = HostOf(address); !host.empty()) return host;
    }
    return {};
}

// The first access server that names a media server decides, in the order of the login. Empty if
// none does.
std::string MediaServerOf(const SipSiteInfo& site) {
    for (const SipAccessServerInfo& server : site.accessServerVector) {
        if (!server.msUri.empty()) return server.msUri;
    }
    return {};
}

/// Chooses the site by `sipUrl`, where the account is registered, else by its number, which begins at 1, else
/// by priority. Returns null if there is none.
const SipSiteInfo* ChooseSite(const std::vector<SipSiteInfo>& sites, const std::string& sipUrl,
                              uint32_t siteIndex) {
    if (sites.empty()) {
        LOG(Error) << "site list is null";
        return nullptr;
    }
    // Site number 1 becomes index 0. Number 0 wraps round to the largest size_t, but then one of
    // the two branches below replaces the index or returns. A number that is too high is caught by
    // the range check: 3 with two sites gives index 2, which is refused.
    size_t index = siteIndex - size_t{1};
    if (!sipUrl.empty()) {
        const auto hasSipUrl = [&](const SipSiteInfo& site) {
            // A part of the server's address is enough for a match, and the first site with such a
            // server wins.
            return std::ranges::any_of(site.accessServerVector, [&](const SipAccessServerInfo& server) {
                return server.sipUri.find(sipUrl) != std::string::npos;
            });
        };
        index = std::ranges::find_if(sites, hasSipUrl) - sites.begin();
        // An address that no site has ends the search. There is no fallback to the site number or
        // to the priority.
        if (index == sites.size()) {
            LOG(Error) << "error to find index";
            return nullptr;
        }
        LOG(Info) << "getindex by sipUrl, index is: " << index;
    } else if (siteIndex == 0) {
        // The lowest value wins, and among equal ones the first: priorities 3, 1, 1 give index 1.
        index = std::ranges::min_element(sites, {}, &SipSiteInfo::priority) - sites.begin();
        LOG(Info) << "get index by priority: " << index << ", priority: " << sites[index].priority;
    }
    if (index >= sites.size()) {
        LOG(Error) << "out of range, index = " << index << " siteList size is " << sites.size();
        return nullptr;
    }
    LOG(Info) << "index: " << index << "region name: " << sites[index].regionName;
    // Points into the caller's vector, so it must not be used after that vector has changed or
    // gone.
    return &sites[index];
}

}  // namespace

// If no site can be chosen, this returns false and leaves `servers` as it was. Otherwise it fills
// in the servers of the chosen site first and then the relations.
bool SipRegister::SetServerFromSiteList(tagCONFCTRL_S_SERVER_PARAM& servers,
                                        const std::vector<SipSiteInfo>& sites, const std::string& sipUrl,
                                        uint32_t siteIndex) {
    const SipSiteInfo* site = ChooseSite(sites, sipUrl, siteIndex);
    if (!site) return false;
    COPY_FIELDS(servers, *site, siteLabel, regionName);
    GetConfCtrlServersFromSiteInfo(servers.confCtrlServer, *site);
    CopyText(servers.confCtrlServer.domain, FirstHostOf(site->httpProxyDomain));
    GetServerAddrAndPort(servers.confMngServer, site->confUri);
    CopyText(servers.confMngServer.domain, HostOf(site->confMangDomainUri));
    GetServerAddrAndPort(servers.websocketServer, site->websocketUri);
    GetServerAddrAndPort(servers.msServer, MediaServerOf(*site));
    LOG(Info) << "confMangDomainUri: " << site->confMangDomainUri
              << " ,websocketUri: " << servers.websocketServer.server_addr
              << " ,websocketUri port: " << servers.websocketServer.server_port
              << ", ms server: " << servers.msServer.server_addr;
    servers.isUseConfManageSignalProxy = site->useConfManageSignalProxy;
    servers.isUseConfCtrlSignalProxy = site->useConfCtrlSignalProxy;
    servers.isUseWebsocketProxy = site->useWebsocketProxy;

    // The chosen site is itself the first relation, so it has a place even when the others fill
    // the array. The rest follow in the order of the strategy names, and for each name in the
    // order of the site list. Each match takes a place; a site that was added before is not
    // filtered out.
    ConfigRelationServer(servers, *site);
    for (const std::string& name : site->relationStrategyNames) {
        LOG(Info) << "relation strategy name: " << name;
        for (const SipSiteInfo& other : sites) {
            if (other.selfStrategyName == name) ConfigRelationServer(servers, other);
        }
    }
    return true;
}

/// The address at which accounts register at this site, or empty if it is not known.
std::string SipRegister::AccessServerOf(const std::vector<SipSiteInfo>& sites, uint32_t siteIndex) {
    // Without an address to look for, the site number decides, or the priority if the number is 0.
    const SipSiteInfo* site = ChooseSite(sites, "", siteIndex);
    return site && !site->accessServerVector.empty() ? site->accessServerVector.front().sipUri : "";
}

std::string SipRegister::GetManagementServer() const {
    if (!m_savedLogin) return {};
    // Applies the site number of the saved login to m_regInfo, so these two must come from the
    // same login. The result is the address as the login gives it, with the port not split off.
    const SipSiteInfo* site = ChooseSite(m_regInfo.siteInfo, "", m_savedLogin->param->siteIndex);
    return site ? site->confUri : "";
}

bool SipRegister::ConfigWS(const Login& login, const SipRegInfo& regInfo) {
    constexpr uint32_t kHasManagementServer = 1;
    constexpr uint32_t kHasControlServer = 2;
    const tagQvoLoginParam& param = *login.param;
    // Without any token no new link could be requested for this login, so during a conference the
    // present link and m_links are left alone. Returning true keeps the caller from taking this
    // for a missing link.
    if (login.jwtToken.empty() && !*param.token && GetConfFactory()->IsConfJoined()) {
        LOG(Warn) << "token and jwtToken are null and in conf.";
        return true;
    }
    WipedRecord<tagCONFCTRL_S_START_WSS_PARAM> request;
    COPY_FIELDS(*request, param, token, deviceId, isSwitchTemplateOrRegion, shouldSwitchRegion);
    request->jwtToken = login.jwtToken.ToGiveAway();
    // The other user agent needs both the switch and a text; if either is missing, that of the SIP
    // registration is used.
    const bool hasOtherAgent = param.useAltUserAgent && *param.altUserAgent;
    CopyText(request->userAgent, hasOtherAgent ? param.altUserAgent : param.sipRegisterParam.userAgent);

    tagCONFCTRL_S_SERVER_PARAM& servers = request->serverParam;
    // A reference, so it shows what SetServerFromSiteList fills in below.
    const tagCONFCTRL_S_SERVER_INFO& control = servers.confCtrlServer;
    // A login without a usable site does not end here: the servers keep their initial values and
    // the library is still called.
    if (!SetServerFromSiteList(servers, regInfo.siteInfo, "", param.siteIndex)) {
        LOG(Warn) << "param is empty.  " << control.server_addr << ", " << servers.confMngServer.server_addr;
    }
    DetectUtils::GetInstance().SetMsAddr(servers.msServer.server_addr);
    DetectUtils::GetInstance().SetYelAddress(param.serverTrellanAddress);

    // The flags are bits: a site with both servers gives 3. They follow from the addresses,
    // because the ports are filled in even when the login has none.
    if (*servers.confMngServer.server_addr) request->serverFlags |= kHasManagementServer;
    if (*control.server_addr) {
        request->serverFlags |= kHasControlServer;
        // Offline joins are told only of a control server that exists; otherwise this call is left
        // out.
        OfflineJoin::GetInstance().SetConfctrlServerParam(
            {control.server_addr, control.server_port, servers.isUseConfCtrlSignalProxy != 0});
    }
    LOG(Info) << "isSwitchTemplateOrRegion: " << request->isSwitchTemplateOrRegion
              << ", isUseConfCtrlSignalProxy: " << servers.isUseConfCtrlSignalProxy
              << ", isUseConfManageSignalProxy: " << servers.isUseConfManageSignalProxy
              << ", shouldSwitchRegion: " << request->shouldSwitchRegion << ", corpId: " << param.corpId;
    jointiming::BeginStep(jointiming::kSteps, "CheckConfWss");
    // A disconnection that is still due from earlier would close the link that is about to be
    // made.
    m_disconnectAgain.Stop();
    // Reset before the start, so that nothing learned about the new links is wiped.
    m_links = {};
    const bool isRefused = oko_confctrl_start_wss(*request) != 0;
    // A refusal counts as failure only if the login names a server and no link is there or being
    // made. With flags of 0 there was nothing to connect to, so the result is true. The link's
    // status is asked for only after a refusal with servers.
    return !isRefused || request->serverFlags == 0 || IsLinkThere(oko_confctrl_get_confctrl_status());
}

void SipRegister::ConfigOfflineJoinParam(const Login& login) {
    const tagQvoLoginParam& param = *login.param;
    const std::string_view localIps = copying::TextOf(param.localIpList);
    const char* userAgent = param.sipRegisterParam.userAgent;
    // Only the lengths of the two tokens are logged, never their texts.
    LOG(Info) << " originYelAddr:" << param.originYelAddr << " userAgent:" << userAgent
              << " deviceID:" << LogStream::FilterWord(param.deviceId)
              << " userName:" << LogStream::FilterWord(param.userName) << "token "
              << copying::TextOf(param.token).size() << "jwtToken " << login.jwtToken.view().size();
    // Only the first address of the list is used: "a;b" gives "a". Without a semicolon, find
    // returns npos and substr keeps the whole text.
    const std::string localIp(localIps.substr(0, localIps.find(';')));
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (!localIp.empty()) {  // otherwise the address that the application has set is kept
        GetSettings().localIp = localIp;
        offlineJoin.SetLocalIp(localIp);
    }
    // The basic information is handed over only with a device id. The local address in it may be
    // empty here, unlike in the branch above. The tokens below are passed on in either case.
    if (*param.deviceId) {
        offlineJoin.SetBasicInfo({param.originYelAddr, localIp, userAgent, param.deviceId, param.userName});
    } else {
        LOG(Error) << "invalid param. login info from templogin param!";
    }
    offlineJoin.SetCfgInfo({login.jwtToken, SecretText(copying::TextOf(param.token))});
}
