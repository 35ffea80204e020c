#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "util/Secret.h"

struct tagQvoLoginParam;
struct tagQvoSipSite;

/// Where an account can register, and the media server there.
struct SipAccessServerInfo {
    std::string sipUri;
    std::string msUri;
};

/// A place where the service has servers. Addresses are "host" or "host:port".
struct SipSiteInfo {
    SipSiteInfo(const tagQvoSipSite& site, bool isStg);

    int32_t priority = 1;  ///< the lowest is preferred
    int32_t numOfAccessServer = 0;
    std::string httpProxyUri;  ///< of conference control, as the next six
    std::string backupHttpProxyUri;
    std::string httpProxyUriIPv6;
    std::string backupHttpProxyUriIPv6;
    std::string guaranteeHttpProxyIpv4;
    std::string guaranteeHttpProxyIpv6;
    std::string httpProxyDomain;  ///< a list, separated by ";"
    std::string confUri;          ///< of conference management
    std::vector<SipAccessServerInfo> accessServerVector;
    std::string siteLabel;
    std::string selfStrategyName;
    std::string regionName;
    int32_t relationStrategyNum = 0;
    std::vector<std::string>
        relationStrategyNames;  ///< sites with one of these names may stand in for this one
    std::string signalProxyUriAlt;
    std::string signalProxyUri;  ///< in front of conference control
    bool useConfManageSignalProxy = false;
    bool useConfCtrlSignalProxy = false;
    bool useWebsocketProxy = false;
    std::string confMangDomainUri;
    std::string websocketUri;
    std::string extraUri;
};

/// How the account is registered, and the sites of its service.
struct SipRegInfo {
    SipRegInfo() = default;
    explicit SipRegInfo(const tagQvoLoginParam& login);

    void ToInfoLog(bool isNew) const;

    int32_t numOfSite = 0;  ///< as given; outside 1 to 10 there are no sites
    std::vector<SipSiteInfo> siteInfo;
    int32_t isStg = 0;
    std::string sipDomain;
    std::string localIp;
    int32_t localSipPort = 0;
    std::string userAgent;
    std::string rootCertPath;
    int32_t sipFireWallMode = 3;
    int32_t mediaFireWallMode = 3;
    int32_t dataFireWallMode = 3;
    int32_t accountPwdType = -1;
    std::string accountLabelName;
    std::string proxyUrl;
    uint32_t proxyPort = 0;
    std::string proxyAccount;
    SecretText proxyPassword;  ///< encrypted, then in Base64
    std::string sipAccount;
    std::string sipImpi;
    SecretText sipPassword;
    int32_t loginFlag = 0;  ///< 2: logged out
    int32_t enterForegroundCount = 0;
    int32_t sno = 0;
    int32_t recallIntent = 0;  ///< links are for the login, which joins itself
    int32_t yelStatus = 0;     ///< 2: logged in at the gateway
    int32_t firewallDetectStatus = 0;
    int32_t fireWallDetectPort = 0;
    int32_t isForceZub = 0;
    uint32_t needDetect = 0;
    uint32_t hasDetected = 0;
    uint32_t isDetectChange = 0;
};
