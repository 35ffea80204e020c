// Usage events about the network of a conference: servers, proxies and media connections.

#include "telemetry/UtSend.h"

using namespace ut;

int UtEventNotify::AddUtEventSwitchMediaNet(const UtMediaNetSwitch& netSwitch) {
    constexpr int32_t kMediaRelay = 1;
    constexpr int32_t kAdn = 2;
    return UtSend(Instant("ut_event_sdk_switch_media_net"),
                  {{"currentType", netSwitch.currentAddr == netSwitch.adnAddr ? kAdn : kMediaRelay},
                   ConfId(),
                   {"currentAddr", netSwitch.currentAddr},
                   {"adnAddr", netSwitch.adnAddr},
                   {"targetType", netSwitch.targetType},
                   {"targetAddr", netSwitch.targetAddr},
                   {"bSwitchByServer", netSwitch.isSwitchedByServer},
                   {"targetUdpPort", netSwitch.targetUdpPort},
                   {"targetTcpPort", netSwitch.targetTcpPort}});
}

int UtEventNotify::AddUtEventAdnResult(const UtAdnResult& adn) {
    return UtSend(Instant("ut_event_sdk_adn_result"), {{"cmsEnable", adn.cmsEnable},
                                                       {"mrcEnanle", adn.mrcEnable},
                                                       {"finalEnable", adn.finalEnable},
                                                       ConfId(),
                                                       {"addr", adn.addr},
                                                       {"domainUrl", adn.domainUrl},
                                                       {"udpPort", adn.udpPort},
                                                       {"tcpPort", adn.tcpPort},
                                                       {"dnsResult", adn.dnsResult}});
}

int UtEventNotify::AddUtEventMrcDetectResult(bool isSuccess, UtText address) {
    return UtSend(
        Instant("ut_event_sdk_mrc_detect_result"),
        {ConfId(), {"isSuccess", isSuccess}, {"address", address}, {"nmxId", State().successNmxId}});
}

int UtEventNotify::AddUtEventApplyRefreshNmxResult(int32_t result, UtText reason, uint32_t applyReasonCode) {
    return UtSend(Instant("ut_event_sdk_apply_refresh_nmx_result"),
                  {ConfId(), IsSuccess(result), {"reason", reason}, {"applyReasonCode", applyReasonCode}});
}

int UtEventNotify::AddUtEventGetRtcSignature(UtText confId, int32_t serverType) {
    const int32_t joinType = State().joinConfType;
    return UtSend(Instant("ut_event_sdk_get_rtc_signature"),
                  {{"confId", confId},
                   {"isSuccess", 1},
                   {"type", joinType},
                   {"reason", "get signatureInfo success"},
                   {"inviteMode", joinType},
                   {"confServerType", GetConfServerTypeStr(serverType)},
                   AccountKeys()});
}

/// Removes the user name and the query from an address, because both may have secrets.
static std::string PlainAddress(UtText url) {
    const size_t scheme = url.find("://");
    const size_t begin = scheme == url.npos ? 0 : scheme + 3;
    UtText rest = url.substr(begin, url.find_first_of("?#", begin) - begin);
    const size_t userEnd = rest.substr(0, rest.find('/')).rfind('@');
    if (userEnd != rest.npos) rest.remove_prefix(userEnd + 1);
    return std::string(url.substr(0, begin)) + std::string(rest);
}

int UtEventNotify::AddUtEventNetworProxyError(uint32_t msgType, uint32_t requestType, uint32_t linkType,
                                              UtText url, uint32_t errorCode) {
    const Field request(Body({{"requestType", requestType},
                              {"linkType", linkType},
                              {"url", PlainAddress(url)},
                              {"errorCode", errorCode}}));
    return UtSend(Instant("ut_event_sdk_network_proxy_error"),
                  {{"msgType", msgType}, When(msgType == 0, request)});
}

int UtEventNotify::AddUtEventWebsocketError(int32_t outerDelay, int32_t outerDiscard, int32_t meetingDelay,
                                            int32_t meetingDiscard) {
    return UtSend(Instant("ut_event_sdk_websocket_error"), {{"linkType", "conf manager"},
                                                            {"event", "detect"},
                                                            {"outerNetAverageDelay", outerDelay},
                                                            {"outerNetDiscard", outerDiscard},
                                                            {"meetingNetAverageDelay", meetingDelay},
                                                            {"meetingNetDiscard", meetingDiscard}});
}

int UtEventNotify::AddUtEventSwitchGlobalRegion(uint32_t mode) {
    return UtSend(Instant("ut_event_sdk_switch_global_region"), {{"target", mode}});
}

int UtEventNotify::AddUtEventWinClientType(int32_t clientType) {
    State().winClientType = static_cast<uint32_t>(clientType);
    return UtSend(Instant("ut_event_sdk_win_client_type"), {{"WinClientType", clientType}});
}
