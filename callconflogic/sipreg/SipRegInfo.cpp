/*
 * Turns the login's fixed-size records into structs that own their text, so that they outlive the
 * login record. SipRegInfo copies the account and proxy values and builds one SipSiteInfo for each
 * site; each site in turn collects its access servers and strategy names. Counts are checked
 * against the arrays' sizes before anything is read by index. ToInfoLog writes the outcome, and
 * walks the vectors rather than trusting the counts.
 */
#include "sipreg/SipRegInfo.h"

#include <algorithm>
#include <iterator>

#include "qvo/private_records.h"
#include "util/LogValues.h"

namespace {

std::string Hidden(std::string_view text) {
    return LogStream::FilterWord(text);
}

/// Without "sip:" and whatever stands before it.
std::string WithoutScheme(std::string_view account) {
    // Searches for the first "sip:", in lower case only. "x;sip:1001@a" becomes "1001@a"; a text
    // without it, such as "sips:1001@a", is returned whole.
    constexpr std::string_view kScheme = "sip:";
    const size_t scheme = account.find(kScheme);
    return std::string(scheme == account.npos ? account : account.substr(scheme + kScheme.size()));
}

}  // namespace

SipSiteInfo::SipSiteInfo(const tagQvoSipSite& site, bool isStg) {
    COPY_FIELDS(*this, site, priority, numOfAccessServer, httpProxyUri, backupHttpProxyUri, httpProxyUriIPv6,
                backupHttpProxyUriIPv6, guaranteeHttpProxyIpv4, guaranteeHttpProxyIpv6, httpProxyDomain,
                confUri, siteLabel, selfStrategyName, regionName, relationStrategyNum, signalProxyUriAlt,
                signalProxyUri, useConfManageSignalProxy, useConfCtrlSignalProxy, useWebsocketProxy,
                confMangDomainUri, websocketUri, extraUri);
    // A count that does not fit the array gives no servers at all, not a shortened list.
    // numOfAccessServer keeps the number as given, so loops must go by the vector's size.
    if (numOfAccessServer >= 0 && numOfAccessServer <= std::ssize(site.accessServers)) {
        for (int32_t i = 0; i < numOfAccessServer; ++i) {
            const tagQvoSipAccessServer& server = site.accessServers[i];
            accessServerVector.push_back(
                {std::string(copying::TextOf(isStg ? server.sipUriStg : server.sipUri)),
                 std::string(copying::TextOf(server.msUri))});
        }
    }
    // This count is capped instead: 8 names announced in an array of 5 would give 5, and a
    // negative count gives none. The explicit int64_t lets std::min compare two different integer
    // types.
    const auto relations = std::min<int64_t>(relationStrategyNum, std::ssize(site.relationStrategyNames));
    for (int64_t i = 0; i < relations; ++i) {
        relationStrategyNames.emplace_back(copying::TextOf(site.relationStrategyNames[i]));
    }
    LOG(Info) << "self strategy name: " << selfStrategyName << ", region name: " << regionName
              << ", priority: " << priority << ", httpProxyDomain: " << httpProxyDomain
              << ", httpProxyUri:" << httpProxyUri << ", backupHttpProxyUri:" << backupHttpProxyUri
              << ", httpProxyUriIPv6:" << httpProxyUriIPv6
              << ", backupHttpProxyUriIPv6:" << backupHttpProxyUriIPv6;
    for (const std::string& name : relationStrategyNames) LOG(Info) << "relation strategy name: " << name;
}

SipRegInfo::SipRegInfo(const tagQvoLoginParam& login) {
    const tagQvoSipRegisterParam& param = login.sipRegisterParam;
    COPY_FIELDS(*this, param, numOfSite, isStg, sipDomain, localIp, localSipPort, userAgent, rootCertPath,
                sipFireWallMode, mediaFireWallMode, dataFireWallMode, accountPwdType, accountLabelName,
                sipImpi, loginFlag, enterForegroundCount, sno, recallIntent, yelStatus, firewallDetectStatus,
                fireWallDetectPort, isForceZub, needDetect, hasDetected, isDetectChange);
    // Set apart from the fields above because the scheme has to go first.
    sipAccount = WithoutScheme(copying::TextOf(param.sipAccount));
    sipPassword = SecretText(copying::TextOf(param.sipPassword));
    proxyUrl = copying::TextOf(login.proxy.uri);
    proxyPort = login.proxy.port;
    proxyAccount = copying::TextOf(login.proxy.userName);
    proxyPassword = SecretText(copying::TextOf(login.proxy.password));
    // Stands last, so that the account and proxy values are filled in even if the number of sites
    // is out of range.
    if (numOfSite < 1 || numOfSite > std::ssize(param.sites)) return;
    for (int32_t i = 0; i < numOfSite; ++i) siteInfo.emplace_back(param.sites[i], isStg != 0);
}

void SipRegInfo::ToInfoLog(bool isNew) const {
    std::string sites;
    for (size_t i = 0; i < siteInfo.size(); ++i) {
        const SipSiteInfo& site = siteInfo[i];
        // Each server is labelled with its site and its place there, both from 0: "(0,1)" is the
        // second server of the first site.
        for (size_t j = 0; j < site.accessServerVector.size(); ++j) {
            const SipAccessServerInfo& server = site.accessServerVector[j];
            sites += '(' + std::to_string(i) + ',' + std::to_string(j) +
                     ") sipUri = " + Hidden(server.sipUri) + " , msUri = " + Hidden(server.msUri);
        }
        sites += " priority = " + std::to_string(site.priority) +
                 " , numOfAccessServer = " + std::to_string(site.numOfAccessServer) +
                 " , httpProxyUrl = " + site.httpProxyUri + " , httpProxyUrlIPv6 = " + site.httpProxyUriIPv6 +
                 " , confUri = " + site.confUri + " , confMangDomainUri = " + site.confMangDomainUri;
    }
    // clang-format off
#define QVO_VALUES(...) QVO_FOR_EACH(QVO_LOG_FURTHER_VALUE, __VA_ARGS__)
    // Passwords appear by their length only, and for the proxy that is the length of the encrypted
    // Base64 text. Accounts, the proxy's address and the certificate path pass through Hidden. A
    // new field that identifies the user belongs there too, not in QVO_VALUES, which takes bare
    // field names.
    LOG(Info) << (isNew ? "new----" : "old----") << "[sip] SipRegInfo , recallIntent = " << recallIntent
              QVO_VALUES(loginFlag, sno, enterForegroundCount)
              << ", sipAccount = " << Hidden(sipAccount) << ", sipImpi = " << Hidden(sipImpi)
              << ", sipPassword.len = " << sipPassword.view().size()
              QVO_VALUES(sipDomain, numOfSite, isStg, localSipPort, userAgent)
              << ", rootCertPath = " << Hidden(rootCertPath)
              QVO_VALUES(sipFireWallMode, mediaFireWallMode, dataFireWallMode, accountPwdType)
              << ", accountLabelName = " << Hidden(accountLabelName) << ", proxyUrl = " << Hidden(proxyUrl)
              << ", proxyPort = " << proxyPort << ", proxyAccount = " << Hidden(proxyAccount)
              << ", proxyPassword.len = " << proxyPassword.view().size()
              QVO_VALUES(yelStatus, firewallDetectStatus, fireWallDetectPort, isForceZub, needDetect, hasDetected,
                         isDetectChange)
              << "[sip] SipRegInfo, siteInfo : " << sites;
#undef QVO_VALUES
    // clang-format on
}
