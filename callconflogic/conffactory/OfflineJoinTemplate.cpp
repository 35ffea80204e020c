/*
 * Turns three sources into one list of conference-control servers for a join that goes without the
 * management server. The lookup stops at the first source that yields something, and a template
 * that is absent or malformed leads on to the configured address. Template sites are sorted by
 * their priority, while guaranteed addresses keep the order in which they were given. The
 * guaranteed list is the only state: SetGuaranteedIpAddresses replaces it, and lookups merely copy
 * it, so it has to be set before the join that is to use it.
 */
#include "conffactory/OfflineJoinTemplate.h"

#include <algorithm>
#include <optional>

#include <json/value.h>

#include "oko_commonlib/string_helper.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

constexpr int32_t kDefaultPort = 443;
constexpr uint16_t kSignalProxyPort = 8443;

// ---- The access template: a JSON text that the client keeps among the user's settings ----

/// Returns an empty text if the member is missing or has another type.
std::string Text(const Json::Value& object, const char* key) {
    // The type is tested first because JsonCpp does not allow a lookup by key in, say, a number or
    // a text. A missing key yields a null value, which is no string and so ends as an empty text.
    const Json::Value value = object.isObject() ? object[key] : Json::Value();
    return value.isString() ? value.asString() : std::string();
}

// Returns an empty object if the member is missing or has another type, so lookups can be nested
// without a check at each level.
Json::Value Object(const Json::Value& object, const char* key) {
    const Json::Value value = object.isObject() ? object[key] : Json::Value();
    return value.isObject() ? value : Json::Value(Json::objectValue);
}

std::string FirstOf(const std::string& addresses) {
    // Without a ";" find returns npos, and substr then takes the whole text. "a;b" gives "a", and
    // "a" gives "a".
    return addresses.substr(0, addresses.find(';'));
}

std::optional<ConfctrlServerInfo> ParseSite(const Json::Value& site) {
    // The priority is the one member that a site must have, because the list is ordered by it. A
    // negative number or a text makes the site faulty, while missing addresses merely stay empty.
    if (!site.isObject() || !site["priority"].isUInt()) return std::nullopt;
    const Json::Value strategy = Object(site, "accessStrategy");
    const Json::Value node = Object(strategy, "service_access_node");
    ConfctrlServerInfo server;
    server.priority = site["priority"].asUInt();
    server.nearbyMediaNodeName = Text(strategy, "nearbyMediaNodeName");
    server.confctrlUrl = Text(node, "httpProxyUri");
    server.backupConfctrlUrl = FirstOf(Text(node, "backHttpProxyUri"));
    // With IPv6 switched off these fields stay empty, and an empty field makes GetUsedConfctrlUrl
    // fall back to the IPv4 address.
    if (Cfg(CFG_USE_IPV6)) {
        server.confctrlUrlIPv6 = Text(node, "httpProxyUriIPv6");
        server.backupConfctrlUrlIPv6 = Text(node, "backHttpProxyUriIPv6");
    }
    server.signalProxyUrl =
        StringHelper::AppendDefaultPort(FirstOf(Text(node, "regionProxyAddrs")), kSignalProxyPort);
    return server;
}

/// Adds the sites by priority. Returns false at the first faulty site.
bool ParseServiceAccessNode(const Json::Value& root, std::vector<ConfctrlServerInfo>& servers) {
    const Json::Value sites = Object(root, "serviceTp")["siteInfoList"];
    if (!sites.isArray()) return false;
    for (const Json::Value& site : sites) {
        std::optional<ConfctrlServerInfo> server = ParseSite(site);
        if (!server) return false;
        // upper_bound places a site behind those of equal priority, so equals keep the template's
        // order. Sites with the priorities 2, 1, 2 end up as 1, 2, 2, with the first 2 still ahead
        // of the second.
        const auto place =
            std::ranges::upper_bound(servers, server->priority, {}, &ConfctrlServerInfo::priority);
        servers.insert(place, std::move(*server));
    }
    return true;
}

bool GetJsonValueFromTemplate(const std::string& key, Json::Value& value) {
    LOG(Info) << "GetJsonValueFromTemplate IN! " << key;
    commonutil::QvoConfigCache entry;
    int32_t count = 1;
    const int result =
        commonutil::CommonUtilPrivateManager::getInst().QueryConfigCacheByKey(key, &entry, &count);
    if (result) {
        LOG(Error) << "QueryConfigCacheByKey failed, result: " << result;
        return false;
    }
    // Valid JSON that is not an object, such as an array, is refused as well, because the sites
    // are looked up by key.
    if (commonutil::PublicUtil::SafeParseJson(entry.m_strValue, value) && value.isObject()) return true;
    LOG(Error) << "parse error!";
    return false;
}

// ---- The configured server ----

bool GetConfctrlAddrFromCfgFile(const std::string& serverUrl, std::vector<ConfctrlServerInfo>& servers) {
    const bool isInternational = serverUrl.find("intl.") != std::string::npos;
    std::string address;
    // Only a return of 1 counts as a failure here.
    if (GetConfctrlAddr(isInternational, address) == 1) {
        LOG(Error) << "GetConfctrlAddr from cfg file failed";
        return false;
    }
    const auto [host, port] = StringHelper::ParseIpAndPort(address);
    ConfctrlServerInfo server;
    server.confctrlUrl = host;
    // A port of 0 means that none was configured, and the default of 443 stays.
    if (port) server.port = port;
    servers.push_back(std::move(server));
    return true;
}

void LogServers(const std::vector<ConfctrlServerInfo>& servers) {
    for (const ConfctrlServerInfo& itor : servers) {
        LOG(Info) << "itor.confctrlUrl = " << itor.confctrlUrl
                  << ", itor.signalProxyUrl = " << itor.signalProxyUrl
                  << ", itor.priority = " << itor.priority << ", itor.port = " << itor.port
                  << ", itor.nearbyMediaNodeName = " << itor.nearbyMediaNodeName;
    }
}

}  // namespace

OfflineJoinTemplate& OfflineJoinTemplate::GetInstance() {
    // The instance is never destroyed, so it can still be used while other static objects are
    // being torn down.
    static auto& instance = *new OfflineJoinTemplate;
    return instance;
}

void OfflineJoinTemplate::SetGuaranteedIpAddresses(const std::string& addrs) {
    constexpr size_t kMostServers = 4;
    // Seven characters are four single digits and three dots, the shortest IPv4 address. The
    // length is tested before the kind of address, so the limit applies to IPv6 as well.
    constexpr size_t kShortestAddress = 7;
    m_templateArray.clear();
    std::string tmpAddrs;
    uint32_t position = 0;
    for (const std::string& piece : StringHelper::Split(addrs, ";")) {
        // The position counts skipped pieces too. If the first of three pieces is no IP address,
        // the other two get the priorities 1 and 2.
        const uint32_t priority = position++;
        const auto [host, port] = StringHelper::ParseIpAndPort(piece);
        if (host.size() < kShortestAddress || !(VESK_IsIpv4(host) || VESK_IsIpv6(host))) continue;
        ConfctrlServerInfo server;
        // The check above needs the bare address, while the stored one gets brackets if it is
        // IPv6, so that its colons cannot be taken for the start of a port.
        server.confctrlUrl = StringHelper::Ipv6AddrCheckAndAddBrackets(host);
        server.port = port ? port : kDefaultPort;
        server.priority = priority;
        m_templateArray.push_back(std::move(server));
        tmpAddrs += host + ";";
        // Only accepted addresses count towards the four, so a faulty piece does not use up a
        // place.
        if (m_templateArray.size() == kMostServers) break;
    }
    const auto count = static_cast<int32_t>(m_templateArray.size());
    UtEventNotify::AddUtEventGuaranteedIpAddresses(addrs, count, tmpAddrs);
    LOG(Info) << "m_templateArray size: " << count << ", tmpAddrs: " << tmpAddrs;
}

bool OfflineJoinTemplate::GetConfctrlServer(const std::string& serverUrl, bool& isFromTemplate,
                                            std::vector<ConfctrlServerInfo>& servers) const {
    isFromTemplate = false;
    if (CheckGuaranteedIpAddresses()) {
        // Guaranteed servers replace what the caller's list held, whereas the other two sources
        // add to it. They need no gateway address, which is why the URL is tested only afterwards.
        servers = m_templateArray;
        LogServers(servers);
        return true;
    }
    if (serverUrl.empty()) {
        LOG(Error) << "server url is empty";
        return false;
    }
    Json::Value value;
    const bool hasTemplate = GetJsonValueFromTemplate(serverUrl, value);
    if (!hasTemplate) LOG(Error) << "GetJsonValueFromTemplate failed";
    isFromTemplate = hasTemplate && ParseServiceAccessNode(value, servers);
    LOG(Info) << "result" << isFromTemplate;
    // The flag is also false if the template was found but could not be parsed, and then the
    // configured server is used.
    if (!isFromTemplate) return GetConfctrlAddrFromCfgFile(serverUrl, servers);
    LogServers(servers);
    return true;
}
