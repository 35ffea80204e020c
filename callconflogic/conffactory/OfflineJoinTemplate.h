#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// How a conference-control server is reached.
struct ConfctrlServerInfo {
    std::string confctrlUrl;  ///< host, or host and port
    std::string backupConfctrlUrl;
    std::string confctrlUrlIPv6;
    std::string backupConfctrlUrlIPv6;
    bool isUseBackup = false;  ///< the backup address is used
    int32_t port = 443;
    std::string signalProxyUrl;
    bool isUseSignalProxy = false;  ///< the server is reached through the proxy
    uint32_t priority = 0;          ///< the lowest first
    std::string nearbyMediaNodeName;
};

/// Knows the conference-control servers that can be reached without the management server: those that the
/// application guarantees, else those of the access template that the client keeps, else the configured one.
/// Logic thread only.
class OfflineJoinTemplate {
public:
    static OfflineJoinTemplate& GetInstance();

    /// Up to four IP addresses with or without a port, separated by ";".
    void SetGuaranteedIpAddresses(const std::string& addrs);
    bool CheckGuaranteedIpAddresses() const { return !m_templateArray.empty(); }

    /// Adds the servers to the list. `serverUrl` is the gateway's address, under which the template is
    /// stored. Returns false if there are no servers.
    bool GetConfctrlServer(const std::string& serverUrl, bool& isFromTemplate,
                           std::vector<ConfctrlServerInfo>& servers) const;

private:
    OfflineJoinTemplate() = default;

    std::vector<ConfctrlServerInfo> m_templateArray;  // the guaranteed servers, in their order
};
