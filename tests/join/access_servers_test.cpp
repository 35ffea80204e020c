// Which conference-control servers a join can use without the management server, and in which order.

#include <gmock/gmock.h>

#include "conffactory/OfflineJoinTemplate.h"
#include "oko_cfg.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/private_manager.h"
#include "support/temp_folder.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr uint32_t kCfgUseIpv6 = 69;
constexpr char kGateway[] = "gateway.qvo.example";

/// Returns each server as "priority host port", followed by its proxy if it has one.
std::vector<std::string> Servers(const std::string& gateway, bool* isFromTemplate = nullptr) {
    std::vector<ConfctrlServerInfo> servers;
    bool isTemplate = false;
    OfflineJoinTemplate::GetInstance().GetConfctrlServer(gateway, isTemplate, servers);
    if (isFromTemplate) *isFromTemplate = isTemplate;
    std::vector<std::string> texts;
    for (const ConfctrlServerInfo& server : servers) {
        texts.push_back(std::to_string(server.priority) + " " + server.confctrlUrl + " " +
                        std::to_string(server.port));
        if (!server.signalProxyUrl.empty()) texts.back() += " over " + server.signalProxyUrl;
    }
    return texts;
}

TEST(AccessServers, FirstFourGuaranteedAddressesAreUsed) {
    OfflineJoinTemplate& access = OfflineJoinTemplate::GetInstance();
    access.SetGuaranteedIpAddresses(
        "192.0.2.1;server.example;192.0.2.3:8443;192.0.2.4;[2001:db8::5]:444;192.0.2.6");
    EXPECT_THAT(Servers(""),
                ElementsAre("0 192.0.2.1 443", "2 192.0.2.3 8443", "3 192.0.2.4 443", "4 [2001:db8::5] 444"));

    access.SetGuaranteedIpAddresses("");
    EXPECT_FALSE(access.CheckGuaranteedIpAddresses());
    EXPECT_THAT(Servers(""), IsEmpty());
}

class AccessTemplate : public testing::Test {
protected:
    // Points the library at a folder of this test's own, so that the test does not start with a
    // template kept by another.
    AccessTemplate() { commonutil::CommonUtil::getInst().SetUserDataPath(m_folder.Path()); }

    static void Keep(const std::string& sites) {
        const std::string text = R"({"serviceTp": {"siteInfoList": [)" + sites + "]}}";
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_EQ(commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache({kGateway, text}), 0);
    }

    TempFolder m_folder;
};

TEST_F(AccessTemplate, SitesAreOrderedByPriority) {
    // 4294967295 is the largest unsigned 32-bit number. Read as a signed number it would be -1,
    // and its site would come first instead of last. That site names no host, yet it is listed,
    // with an empty host and port 443.
    Keep(R"({"priority": 4294967295},
            {"priority": 7, "accessStrategy": {"nearbyMediaNodeName": "east", "service_access_node": {
                "httpProxyUri": "b.example", "backHttpProxyUri": "b1.example;b2.example",
                "httpProxyUriIPv6": "2001:db8::b", "backHttpProxyUriIPv6": "x;y",
                "regionProxyAddrs": "proxy.example;other.example"}}},
            {"priority": 2, "accessStrategy": {"service_access_node": {"httpProxyUri": "a.example"}}})");
    bool isFromTemplate = false;
    // Only the first of the region proxies is used, and it gets port 8443 because the template
    // gives none.
    EXPECT_THAT(Servers(kGateway, &isFromTemplate),
                ElementsAre("2 a.example 443", "7 b.example 443 over proxy.example:8443", "4294967295  443"));
    EXPECT_TRUE(isFromTemplate);

    for (const int useIpv6 : {0, 1}) {
        OkoSetGlobalInt32Cfg(kCfgUseIpv6, useIpv6);
        std::vector<ConfctrlServerInfo> servers;
        OfflineJoinTemplate::GetInstance().GetConfctrlServer(kGateway, isFromTemplate, servers);
        // The test must stop here if the count is wrong, because servers[1], the site with
        // priority 7, might not exist.
        ASSERT_EQ(servers.size(), 3u);
        EXPECT_EQ(servers[1].nearbyMediaNodeName, "east");
        // Only the first backup host is taken from its list, while the IPv6 backup text is handed
        // on whole, as "x;y".
        EXPECT_EQ(servers[1].backupConfctrlUrl, "b1.example");
        EXPECT_EQ(servers[1].confctrlUrlIPv6, useIpv6 ? "2001:db8::b" : "");
        EXPECT_EQ(servers[1].backupConfctrlUrlIPv6, useIpv6 ? "x;y" : "");
    }
}

TEST_F(AccessTemplate, ConfiguredServerReplacesAFaultyTemplate) {
    // No template has been kept yet, so the server comes from the configuration, which has a
    // different one for the intl gateway.
    EXPECT_THAT(Servers(kGateway), ElementsAre("0 confctrl.qvo.example 443"));
    EXPECT_THAT(Servers("gateway.intl.qvo.example"), ElementsAre("0 confctrl.intl.qvo.example 443"));

    Keep(R"({"priority": 9}, {"priority": -1})");
    bool isFromTemplate = true;
    // The priority -1 makes the template faulty. The site read before it stays in the list, and
    // the configured server is added behind it without sorting, although 0 is less than 9.
    EXPECT_THAT(Servers(kGateway, &isFromTemplate), ElementsAre("9  443", "0 confctrl.qvo.example 443"));
    EXPECT_FALSE(isFromTemplate);
}

}  // namespace
