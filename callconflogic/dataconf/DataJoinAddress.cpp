// Through which server the data conference is joined: the border controller (SBC), or the best of several
// addresses, which the library finds out.

#include <array>

#include "dataconf/DataJoinService.h"
#include "oko_commonlib/string_helper.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo_utils/private_manager.h"
#include "util/Copy.h"
#include "util/LogValues.h"

using This = DataJoinService;

namespace {

constexpr uint32_t kPingTimeout = 10000;  // milliseconds
constexpr uint32_t kPingPause = 1000;     // before the same addresses are tried again
constexpr size_t kMaxSbcAddresses = 8;
constexpr size_t kMaxMediaServers = 32;

enum PingResult : uint32_t { kSuccess = 2, kTimeout = 3, kFailure = 4 };

std::vector<std::string> ParseList(const std::string& list) {
    return commonutil::CommonUtilPrivateManager::getInst().ParseIPList(list);
}

std::string HostOf(const std::string& address) {
    return address.substr(0, address.find(':'));
}

/// Those that lie in the network that the conference is in, or all of them when there are none.
std::vector<std::string> InNetwork(std::vector<std::string> addresses, uint32_t netConnectType) {
    constexpr uint32_t kIntranet = 1;
    constexpr uint32_t kInternet = 2;
    if (netConnectType == 0 || addresses.size() < 2) return addresses;
    std::vector<std::string> kept;
    for (const std::string& address : addresses) {
        const bool isPublic = oko_is_public_ipv4(VESK_InetAddr(HostOf(address)));
        if (netConnectType == (isPublic ? kInternet : kIntranet)) kept.push_back(address);
    }
    return kept.empty() ? addresses : kept;
}

/// On the library's thread.
void ping_Callback(uint32_t pingId, const char* address, uint8_t type, uint32_t, uint32_t, uint32_t value) {
    LOG(Info) << "DataConfLog:  ping_Callback  start,nPingID:" << pingId << ",nType : " << uint32_t{type}
              << ",dst_addr:" << (address ? address : "");
    MsgCenter::OnDataConfNotify(CONF_MSG_ON_DATA_PING, pingId, type, value & 0xFFFF,
                                const_cast<char*>(address));
}

}  // namespace

void This::JoinConfBySBC() {
    LOG(Info) << "DataConfLog:sbcAddress is = " << m_joinParams.sbcAddress
              << ", netConnectType = " << m_joinParams.netConnectType;
    const auto addresses = InNetwork(ParseList(m_joinParams.sbcAddress), m_joinParams.netConnectType);
    if (addresses.size() != 1) return Ping(addresses, Source::Sbc);
    m_addrSource = Source::Sbc;
    m_bestAddr = HostOf(addresses.front());
    LOG(Info) << "DataConfLog: StartMultiConfSBCService, striplist : " << m_joinParams.sbcAddress
              << ",bestaddr:" << m_bestAddr;
    JoinMultiMediaConf();
}

void This::StartPingMS() {
    LOG(Info) << "start";
    LOG(Info) << "striplist = " << m_joinParams.serverIP;
    Ping(ParseList(m_joinParams.serverIP), Source::MediaServer);
}

void This::Ping(const std::vector<std::string>& addresses, Source source) {
    char list[kMaxMediaServers][128] = {};
    const size_t count =
        std::min(addresses.size(), source == Source::Sbc ? kMaxSbcAddresses : std::size(list));
    for (size_t i = 0; i < count; ++i) CopyText(list[i], addresses[i]);
    m_pingSource = source;
    const int result = oko_conf_ping_request(list, static_cast<uint32_t>(count), &ping_Callback, kPingTimeout,
                                             &m_pingId, 0, m_bHasProxy, m_bPingWaitMode);
    LOG(Info) << "DataConfLog: request " << (source == Source::Sbc ? "SBC" : "MS") << " address "
              << (result == 0 ? "success" : "failed ") << "! MSPingID : " << m_pingId;
}

void This::HandlePingCallback(const OkoMsgData& msg) {
    LOG(Info) << "start";
    if (msg.param1 != m_pingId) return;  // another request has been made since
    const std::string address = PayloadText(msg);
    m_pingSource == Source::Sbc ? DealPingSbcCallback(msg.param2, address)
                                : DealPingMsCallback(msg.param2, address);
}

void This::DealPingSbcCallback(uint32_t type, const std::string& address) {
    if (type < kSuccess || type > kFailure) return;
    if (type == kSuccess && !address.empty()) {
        LOG(Info) << "DataConfLog:  ping_Callback SBCping complete, bestaddr :  " << address;
        return UseAddress(address, Source::Sbc);
    }
    LOG(Warn) << "DataConfLog:  ping_Callback SBCping "
              << (type == kSuccess ? "complete but no dstaddr" : "fail") << ", start pingMS  ";
    if (m_joinParams.confServerType == QVOSDK::CONF_SERVER_MCU) return StartPingMS();
    m_pingTimer.Start(kPingPause);
}

void This::DealPingMsCallback(uint32_t type, const std::string& address) {
    if (type == kSuccess && !address.empty()) return UseAddress(address, Source::MediaServer);
    if (type != kTimeout && type != kFailure) return;
    LOG(Warn) << "request best MS address timeout or fail, link through STG ";
    if (m_addrSource == Source::None) return;
    LOG(Warn) << "request best MS address timeout or fail, not stg tunnel, notify UI build stg ";
    JoinConf(m_joinParams);
}

void This::UseAddress(const std::string& address, Source source) {
    m_addrSource = source;
    m_bestAddr = address;
    if (!IsCascadeIdsEmpty()) return JoinMultiMediaConf();
    LOG(Info) << "DataConfLog:  " << (source == Source::Sbc ? "sbc" : "ms")
              << " pingcallback notify JiLian conf";
}

bool This::IsCascadeIdsEmpty() const {
    return m_joinParams.cascadeIdHigh == 0 && m_joinParams.cascadeIdLow == 0;
}

/// Takes another one, as good as any, after the last could not be used.
void This::UpdateSBCAddr() {
    const auto addresses = ParseList(m_joinParams.sbcAddressList);
    if (!addresses.empty()) {
        m_joinParams.sbcAddress = addresses[VESK_GetSystemTime() / 1000 % addresses.size()];
    }
    LOG_VALUES(Info, m_joinParams.sbcAddress, m_joinParams.sbcAddressList);
}

void This::getConfInfoAddr(DataConfNewInfo& conf) const {
    if (m_addrSource == Source::None) return;
    CopyText(conf.bestAddr, m_bestAddr);
    const auto mediaServers = ParseList(m_joinParams.serverIP);
    if (m_addrSource == Source::Sbc && !mediaServers.empty()) CopyText(conf.msAddr, mediaServers.front());
}
