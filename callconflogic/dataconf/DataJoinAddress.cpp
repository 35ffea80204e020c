// DataJoinService: the server through which the data conference is joined. This is the border controller
// (SBC), or the best of several addresses, which the library finds out.

#include <algorithm>

#include "dataconf/DataLogicManager.h"
#include "oko_commonlib/string_helper.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo_utils/private_manager.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

// The library's own limit for one request. Ping adds kPingPause to it, so its timer ends at 11000
// ms, after the library has had time to answer.
constexpr uint32_t kPingTimeout = 10000;  // milliseconds
constexpr uint32_t kPingPause = 1000;     // before the same addresses are tried again
constexpr size_t kMaxSbcAddresses = 8;
constexpr size_t kMaxMediaServers = 32;

enum PingResult : uint32_t { kSuccess = 2, kTimeout = 3, kFailure = 4 };

// Used for both the border controllers and the media servers. An empty result is possible, so
// callers must not take the first element unchecked.
std::vector<std::string> ParseList(const std::string& list) {
    return commonutil::CommonUtilPrivateManager::getInst().ParseIPList(list);
}

/// Returns the address without its port. An IPv6 address is in brackets if a port follows.
std::string HostOf(const std::string& address) {
    // "[::1]:5061" gives "::1": the closing bracket is at index 4, so three characters are taken
    // from index 1.
    if (address.starts_with('[')) return address.substr(1, address.find(']') - 1);
    return std::ranges::count(address, ':') > 1 ? address : address.substr(0, address.find(':'));
}

/// Returns the addresses in the conference's network (intranet or internet), or all of them if there are
/// none.
std::vector<std::string> InNetwork(std::vector<std::string> addresses, uint32_t netConnectType) {
    constexpr uint32_t kIntranet = 1;
    constexpr uint32_t kInternet = 2;
    // Type 0 sets no preference. A single address is kept even if it is in the other network,
    // because there is nothing to choose from.
    if (netConnectType == 0 || addresses.size() < 2) return addresses;
    std::vector<std::string> kept;
    for (const std::string& address : addresses) {
        const bool isPublic = oko_is_public_ipv4(VESK_InetAddr(HostOf(address)));
        if (netConnectType == (isPublic ? kInternet : kIntranet)) kept.push_back(address);
    }
    return kept.empty() ? addresses : kept;
}

/// Called on the library's thread.
void ping_Callback(uint32_t pingId, const char* address, uint8_t type, uint32_t, uint32_t, uint32_t value) {
    LOG(Info) << "DataConfLog:  ping_Callback  start,nPingID:" << pingId << ",nType : " << uint32_t{type}
              << ",dst_addr:" << (address ? address : "");
    // HandlePingCallback receives pingId as param1 and type as param2. The fourth argument is the
    // place where OnDataConfEvent passes the conference handle; here it is the low 16 bits of
    // value.
    MsgCenter::OnDataConfNotify(CONF_MSG_ON_DATA_PING, pingId, type, value & 0xFFFF,
                                const_cast<char*>(address));
}

}  // namespace

// With exactly one address there is nothing to compare, so the ping is left out and the conference
// is made at once. Unlike UseAddress, this path does not look at the cascade ids.
void DataJoinService::JoinConfBySBC() {
    LOG(Info) << "DataConfLog:sbcAddress is = " << Info().sbcAddress
              << ", netConnectType = " << Info().netConnectType;
    const auto addresses = InNetwork(ParseList(Info().sbcAddress), Info().netConnectType);
    if (addresses.size() != 1) return Ping(addresses, Source::Sbc);
    DataStay::Way& way = m_conf.stay->way;
    way.addrSource = Source::Sbc;
    way.bestAddr = HostOf(addresses.front());
    LOG(Info) << "DataConfLog: StartMultiConfSBCService, striplist : " << Info().sbcAddress
              << ",bestaddr:" << way.bestAddr;
    JoinMultiMediaConf();
}

void DataJoinService::StartPingMS() {
    LOG(Info) << "start";
    LOG(Info) << "striplist = " << Info().serverIP;
    Ping(ParseList(Info().serverIP), Source::MediaServer);
}

// Only sends the request. The answer comes later through ping_Callback and HandlePingCallback; if
// none comes, m_pingTimer runs ContinueJoin, which chooses the path again from the current join
// data.
void DataJoinService::Ping(const std::vector<std::string>& addresses, Source source) {
    char list[kMaxMediaServers][128] = {};
    // Addresses beyond the limit are not pinged: of ten SBC addresses, the first eight take part.
    const size_t count =
        std::min(addresses.size(), source == Source::Sbc ? kMaxSbcAddresses : std::size(list));
    for (size_t i = 0; i < count; ++i) CopyText(list[i], addresses[i]);
    // HandlePingCallback uses this to tell the two kinds of answer apart, since the message itself
    // does not say what was pinged.
    m_pingSource = source;
    const int result =
        oko_conf_ping_request(list, static_cast<uint32_t>(count), &ping_Callback, kPingTimeout, &m_pingId, 0,
                              m_conf.settings.hasProxy, m_conf.settings.pingWaitMode);
    LOG(Info) << "DataConfLog: request " << (source == Source::Sbc ? "SBC" : "MS") << " address "
              << (result == 0 ? "success" : "failed ") << "! MSPingID : " << m_pingId;
    // An accepted request gets 11 seconds before the next one; a refused one is repeated after 1
    // second, as no answer will come for it.
    m_pingTimer.Start(result == 0 ? kPingTimeout + kPingPause : kPingPause);
}

void DataJoinService::HandlePingCallback(const OkoMsgData& msg) {
    LOG(Info) << "start";
    if (msg.param1 != m_pingId) return;  // another request has been made since
    m_pingTimer.Stop();
    const std::string address = PayloadText(msg);
    m_pingSource == Source::Sbc ? DealPingSbcCallback(msg.param2, address)
                                : DealPingMsCallback(msg.param2, address);
}

// A success without an address counts as a failure. After a failure, an MCU conference falls back
// to its media servers, and the others start again at ContinueJoin after kPingPause.
void DataJoinService::DealPingSbcCallback(uint32_t type, const std::string& address) {
    if (type < kSuccess || type > kFailure) return;
    if (type == kSuccess && !address.empty()) {
        LOG(Info) << "DataConfLog:  ping_Callback SBCping complete, bestaddr :  " << address;
        return UseAddress(address, Source::Sbc);
    }
    LOG(Warn) << "DataConfLog:  ping_Callback SBCping "
              << (type == kSuccess ? "complete but no dstaddr" : "fail") << ", start pingMS  ";
    if (Info().confServerType == QVOSDK::CONF_SERVER_MCU) return StartPingMS();
    m_pingTimer.Start(kPingPause);
}

void DataJoinService::DealPingMsCallback(uint32_t type, const std::string& address) {
    if (type == kSuccess && !address.empty()) return UseAddress(address, Source::MediaServer);
    if (type != kTimeout && type != kFailure) return;
    LOG(Warn) << "request best MS address timeout or fail, link through STG ";
    // A new join is started only if an address source was recorded earlier in this stay.
    if (m_conf.stay->way.addrSource == Source::None) return;
    LOG(Warn) << "request best MS address timeout or fail, not stg tunnel, notify UI build stg ";
    m_conf.front.JoinAnew();
}

// Keeps the chosen server in the stay, where getConfInfoAddr reads it when the conference is made.
// The join goes on from here only if a cascade id is known; otherwise the address is just
// recorded.
void DataJoinService::UseAddress(const std::string& address, Source source) {
    m_conf.stay->way.addrSource = source;
    m_conf.stay->way.bestAddr = address;
    if (!IsCascadeIdsEmpty()) return JoinMultiMediaConf();
    LOG(Info) << "DataConfLog:  " << (source == Source::Sbc ? "sbc" : "ms")
              << " pingcallback notify JiLian conf";
}

bool DataJoinService::IsCascadeIdsEmpty() const {
    // One part that is not 0 is enough to make the id valid.
    return Info().cascadeIdHigh == 0 && Info().cascadeIdLow == 0;
}

/// Chooses the server for the next try, after a failure. Each server of the list gets one try, and there are
/// at least three tries. Returns false when all have failed.
bool DataJoinService::ChooseNextServer() {
    constexpr uint32_t kMinTries = 3;
    DataStay::Way& way = m_conf.stay->way;
    way.tried.insert(HostOf(way.bestAddr));
    ++way.failures;
    way.refusedStarts = 0;  // counted for each server
    // Without reselection the list stays empty, so sbcAddress is unchanged and the same server is
    // tried until the third failure.
    const auto addresses =
        way.info.sbcReselect == 1 ? ParseList(way.info.sbcAddressList) : std::vector<std::string>();
    const auto next = std::ranges::find_if(
        addresses, [&](const auto& address) { return !way.tried.contains(HostOf(address)); });
    if (next != addresses.end()) {
        way.info.sbcAddress = *next;
    } else if (way.failures >= kMinTries) {
        return false;
    } else if (!addresses.empty()) {
        // Example with the list A, B, starting at A: the first failure chooses B; after the second
        // both have been tried and 2 % 2 = 0 chooses A again; the third returns false. With five
        // servers the fifth failure is the last.
        way.info.sbcAddress = addresses[way.failures % addresses.size()];
    }
    LOG_VALUES(Info, way.info.sbcAddress, way.info.sbcAddressList);
    return true;
}

// Without a source the record is left as DescribeConf cleared it. Through an SBC the library also
// gets the first media server; otherwise bestAddr is the media server itself.
void DataJoinService::getConfInfoAddr(DataConfNewInfo& conf) const {
    const DataStay::Way& way = m_conf.stay->way;
    if (way.addrSource == Source::None) return;
    CopyText(conf.bestAddr, way.bestAddr);
    const auto mediaServers = ParseList(Info().serverIP);
    if (way.addrSource == Source::Sbc && !mediaServers.empty()) CopyText(conf.msAddr, mediaServers.front());
}
