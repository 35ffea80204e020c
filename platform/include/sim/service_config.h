#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace sim {

/// What an installed client knows about the service that it belongs to.
struct ServiceConfig {
    /// Addresses, by their keys in the common configuration.
    std::map<std::string, std::string, std::less<>> urls = {
        {"qvo_domain", "meeting.qvo.example"},
        {"zq_rtc_domain", "rtc.qvo.example"},
        {"tzk_domain", "cloud.qvo.example"},
        {"onlineDocBaseUrl", "https://docs.qvo.example"},
    };

    struct Region {
        std::string confctrlAddr;
        std::vector<std::string> netDetectIps;
    };
    Region domestic = {
        "confctrl.qvo.example:443",
        {"192.0.2.1", "192.0.2.2", "192.0.2.3", "192.0.2.4", "192.0.2.5", "192.0.2.6"},
    };
    Region international = {
        "confctrl.intl.qvo.example:443",
        {"198.51.100.1", "198.51.100.2", "198.51.100.3", "198.51.100.4", "198.51.100.5", "198.51.100.6"},
    };

    std::array<std::set<std::string>, 3> wakeupKeyWords = {{{"hello assistant"}, {"thank you"}, {"goodbye"}}};
    std::string corpTrustAppId;
};

/// Any thread.
ServiceConfig GetServiceConfig();
void SetServiceConfig(ServiceConfig config);

}  // namespace sim
