/*
 * Probes the network for a conference: which ports answer, and what delay and loss its parts show.
 * Each request gets a number and is stored under it in one of two maps. Results come back as
 * messages, find their request by that number and lead to its callback. One timer ages both maps:
 * a port request that stays unanswered for 15 ticks is dropped without a callback, while a detail
 * request is finished with whatever has arrived. What gets probed depends on the firewall mode and
 * on the addresses and ports set beforehand.
 */
#include "confctrl/DetectUtils.h"

#include <algorithm>
#include <optional>
#include <span>

#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "oko_nettools.h"
#include "oko_track.h"
#include "qvo/result_codes.h"
#include "sipreg/LoginInfo.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kTick = 1000;   // milliseconds
// The timer may already be running for another request, so the first tick can come at once. The
// real wait is therefore between 14 and 15 seconds.
constexpr uint32_t kTimeout = 15;  // ticks

constexpr uint32_t kTunnelMode = 1;
constexpr uint32_t kGatewayMode = 3;

constexpr uint32_t kGatewayPort = 10002;
constexpr uint32_t kHttpsPort = 443;
constexpr uint32_t kProbeTcp = 1;
constexpr uint32_t kProbeGateway = 2;
constexpr uint32_t kAnswered = 1;

// The number of a probe through the tunnel is that of its request and one more digit, which tells what is
// probed.
constexpr uint32_t kChildren = 10;
// These digits must stay below kChildren, or they would spill into the number of the request. They
// also reach the callback as the part in DetectDetailInfo.
constexpr uint32_t kOuterProbe = 1;
constexpr uint32_t kGatewayProbe = 3;

/// Whether the ports are probed after so many seconds without media.
bool IsValidNoStreamSeriesTime(uint32_t second) {
    // True for 10, 20, 40, 60, 80, 100 and 120 seconds. False for 0, for 30 and for anything after
    // 120.
    return second == 10 || (second <= 120 && second != 0 && second % 20 == 0);
}

SinglePortDetectParam Probe(const std::string& addr, uint32_t port, uint32_t type) {
    SinglePortDetectParam probe{.port = port, .type = type};
    CopyText(probe.addr, addr);
    return probe;
}

AnyPortDetectEntry GatewayEntry(const std::string& addr) {
    // AnsweringPort tells the two ports apart by position, so the gateway port must stay first and
    // the HTTPS port second.
    return {2, {Probe(addr, kGatewayPort, kProbeGateway), Probe(addr, kHttpsPort, kProbeGateway)}};
}

/// The port that answered at one address: the gateway port if it did, else the HTTPS port. Nothing if neither
/// did.
std::optional<uint32_t> AnsweringPort(const tagCONFCTRL_S_ANY_PORT_RESULT_ENTRY& entry) {
    // The count comes with the message and is limited to the size of the array, so that a larger
    // one cannot lead past its end.
    const size_t count = std::min<size_t>(entry.itemCount, std::size(entry.itemStatus));
    const uint32_t* const end = entry.itemStatus + count;
    const uint32_t* const first = std::find(entry.itemStatus, end, kAnswered);
    if (first == end) return std::nullopt;
    // For an entry made by GatewayEntry, the states 0 and 1 give 443, while 1 and 1 give 10002,
    // because the first answer wins.
    return first == entry.itemStatus ? kGatewayPort : kHttpsPort;
}

DetectDetailInfo DetailOf(int32_t part, const tagCONFCTRL_S_DETECT_RESULT& result) {
    return {part, static_cast<int32_t>(result.average_delay), static_cast<int32_t>(result.discard)};
}

}  // namespace

// The last message is posted by DetectUtils itself, from the probe callback in DetectNmxNostream.
const MsgRow<DetectUtils> DetectUtils::kMessages[] = {
    {CONFCTRL_E_EVT_DETECT_ANY_PORT_RESULT, &DetectUtils::OnDetectAnyPortResult},
    {CONFCTRL_E_EVT_DETECT_NET_RESULT, &DetectUtils::OnDetectZubDetailResult},
    {CONFCTRL_E_EVT_DETECT_SINGLE_PORT_RESULT, &DetectUtils::OnDetectSingleNetDetailResult},
    {DETECT_E_EVT_RESULT_CALLBACK, &DetectUtils::DealDetectResult},
};

DetectUtils& DetectUtils::GetInstance() {
    // Created on first use and not deleted, so no destructor runs at program exit while the timer
    // or the message table still refers to the object.
    static auto& instance = *new DetectUtils;
    return instance;
}

DetectUtils::DetectUtils()
    : m_timer("DetectUtils::DetectUtils", [this] { OnDetectTimerCallback(); }),
      m_messages(*this, kMessages) {}

// ---- What is known of the network ----

template <class Value>
static void SetAndLog(const char* name, Value& kept, const Value& value) {
    // Setters may be called again with the same value. Logging changes alone keeps such calls out
    // of the log.
    if (kept != value) LOG(Info) << name << " = " << value;
    kept = value;
}

void DetectUtils::SetMediaIp(const std::string& ip) {
    SetAndLog("mediaIp", m_mediaIp, ip);
}
void DetectUtils::SetMediaPort(uint32_t port) {
    SetAndLog("port", m_mediaPort, port);
}
void DetectUtils::SetMediaSupportIce(uint32_t isSupportIce) {
    SetAndLog("isSupportIce", m_isSupportIce, isSupportIce);
}
void DetectUtils::SetCurrentPort(uint32_t port) {
    SetAndLog("port", m_currentPort, port);
}
void DetectUtils::SetNoStreamSeriesTime(uint32_t count) {
    SetAndLog("noStreamSeriesTime", m_noStreamSeriesTime, count);
}

uint32_t DetectUtils::CountNoStreamSeries() {
    constexpr uint32_t kHighestCount = 3;
    // Runs in a circle without returning to 0: starting from 0, successive calls give 1, 2, 3, 1,
    // 2.
    SetNoStreamSeriesTime(m_noStreamSeriesTime < kHighestCount ? m_noStreamSeriesTime + 1 : 1);
    return m_noStreamSeriesTime;
}

void DetectUtils::SetMsAddr(const std::string& address) {
    if (address.empty()) return LOG(Error) << "msAddr is empty";
    // Just the address part is kept. An empty address has been turned away above, so the earlier
    // value survives it.
    m_msAddr = StringHelper::ParseIpAndPort(address).first;
    LOG(Info) << "msAddr = " << address;
}

/// Each region has its own addresses to probe.
void DetectUtils::SetYelAddress(const std::string& address) {
    LOG(Info) << "yelAddress = " << address;
    // An unchanged address needs no new lookup of the addresses to probe.
    if (m_yelAddress == address) return;
    m_yelAddress = address;
    // An empty address is remembered, but the addresses to probe stay those of the last successful
    // lookup.
    if (address.empty()) return;
    std::vector<std::string> urls;
    const bool isInternational = address.find("intl.") != address.npos;
    // Both addresses are replaced together or not at all. A failed lookup or a list shorter than
    // kSlots leaves the old pair in place.
    if (GetNetDetectIps(urls, isInternational) == 0 && urls.size() >= kSlots) {
        m_outerUrl = urls[DetectDetailInfo::kOuterNet];
        m_bussinessUrl = urls[DetectDetailInfo::kMeetingNet];
    }
    LOG(Info) << "outerUrl = " << m_outerUrl << "; bussinessUrl = " << m_bussinessUrl
              << "; m_yelAddress = " << m_yelAddress;
}

// ---- Open requests ----

uint32_t DetectUtils::GetDetectSn() {
    constexpr uint32_t kFirst = 100000;
    constexpr uint32_t kLast = 1000000;
    // After 1000000 comes 100000 again. The highest number still leaves room for the extra digit
    // of a tunnel probe: 1000000 becomes 10000003, which fits easily into 32 bits.
    m_lastSn = m_lastSn < kLast ? m_lastSn + 1 : kFirst;
    return m_lastSn;
}

void DetectUtils::Store(uint32_t sn, const DetectGeneralReq& request) {
    m_generalDetects[sn] = {request};
    // A running timer is left alone, since starting it anew would delay the ticks of requests that
    // are already waiting.
    if (!m_timer.IsRunning()) m_timer.StartRepeating(kTick);
}

void DetectUtils::Store(uint32_t sn, DetailDetect detect) {
    m_detailDetects[sn] = std::move(detect);
    if (!m_timer.IsRunning()) m_timer.StartRepeating(kTick);
}

void DetectUtils::OnDetectTimerCallback() {
    for (auto& [sn, detect] : m_generalDetects) ++detect.delayTime;
    // These requests vanish without a word to whoever made them. Just the log shows that no result
    // came.
    std::erase_if(m_generalDetects, [](const auto& entry) {
        const auto& [sn, detect] = entry;
        if (detect.delayTime < kTimeout) return false;
        LOG(Warn) << "detectGeneralReqMapItor->second.delayTime = " << detect.delayTime
                  << ", detectGeneralReqMapItor->second.sn = " << sn;
        return true;
    });
    // The numbers are collected first. Finish removes entries and its callback may add new ones,
    // either of which could invalidate the iterator of a loop over the map.
    std::vector<uint32_t> expired;
    for (auto& [sn, detect] : m_detailDetects) {
        if (++detect.delayTime >= kTimeout) expired.push_back(sn);
    }
    for (const uint32_t sn : expired) {
        LOG(Warn) << "detectNetDetailRspMapItor->second.delayTime = " << kTimeout
                  << ", detectNetDetailRspMapItor->second.sn = " << sn;
        Finish(sn);
    }
    // Checked after the callbacks, so that a request started by one of them keeps the timer
    // running.
    if (m_generalDetects.empty() && m_detailDetects.empty()) m_timer.Stop();
}

// No callbacks are run. A result that arrives later finds no request under its number and is just
// logged.
void DetectUtils::ForgetRequests() {
    m_generalDetects.clear();
    m_detailDetects.clear();
    m_timer.Stop();
}

/// The request is removed first, because its callback may start another one.
void DetectUtils::Finish(uint32_t sn) {
    // An unknown number yields an empty node, so finishing twice does nothing. The extracted node
    // keeps the request and its details alive during the callback. After a timeout the details may
    // be incomplete or empty.
    const auto detect = m_detailDetects.extract(sn);
    if (detect && detect.mapped().request.onDetails)
        detect.mapped().request.onDetails(detect.mapped().request, detect.mapped().details);
}

// ---- Which ports answer ----

int DetectUtils::StartDetect(const DetectGeneralReq& request) {
    const uint32_t sn = GetDetectSn();
    LOG(Info) << "detect-general start! detectGeneralReq.sn = " << sn
              << ", detectGeneralReq.detectScene = " << request.detectScene
              << ", detectGeneralReq.mediaFireWallMode = " << m_mediaFireWallMode;
    switch (request.detectScene) {
        case DetectGeneralReq::kEnterConf:
            DetectEnterConf(sn, request);
            break;
        case DetectGeneralReq::kNoStreamPorts:
            DetectNostream(sn, request);
            break;
        case DetectGeneralReq::kNoStreamIce:
        case DetectGeneralReq::kMediaAvailability:
            DetectNmxNostream(sn, request);
            break;
    }
    // Returned even if nothing was probed and no callback will follow, as with an empty
    // zubAddrList. The caller learns the outcome through the callback alone.
    return SDKERR_SUCCESS;
}

void DetectUtils::DetectEnterConf(uint32_t sn, const DetectGeneralReq& request) {
    LOG(Info) << "detect-enter conf, zubAddrList size:" << request.zubAddrList.size();
    if (request.zubAddrList.empty()) return LOG(Error) << "zubAddrList is empty";
    AnyPortDetectParam param{};
    for (const std::string& addr : request.zubAddrList) {
        // Addresses beyond the size of the array are not probed, so their order in the list
        // decides which ones count.
        if (param.entryCount == std::size(param.entries)) {
            LOG(Warn) << "zubAddrList bigger than 4";
            break;
        }
        LOG(Info) << "itor = " << addr;
        param.entries[param.entryCount++] = GatewayEntry(addr);
    }
    oko_confctrl_detect_any_port(sn, param);
    Store(sn, request);
}

void DetectUtils::DetectNostream(uint32_t sn, const DetectGeneralReq& request) {
    const bool isTimeToTry = IsValidNoStreamSeriesTime(request.nostreamSecond);
    AnyPortDetectParam param{};
    if (m_mediaFireWallMode == kGatewayMode && isTimeToTry) {
        const std::string sbcUrl = GetLoginInfo().sbcAddress;
        LOG(Info) << "sbcUrl = " << sbcUrl;
        // The port in sbcAddress is dropped, since GatewayEntry brings its own two. Without an
        // address param stays empty, and the ports count as open further down.
        if (!sbcUrl.empty()) param = {1, {GatewayEntry(StringHelper::ParseIpAndPort(sbcUrl).first)}};
    } else if (m_mediaFireWallMode == kTunnelMode &&
               request.nostreamSecond == PublicUtil::GetNoStreamTimeout()) {
        LOG(Info) << "detect-stg zubAddrList size:" << request.zubAddrList.size();
        if (!request.zubAddrList.empty())
            param = {1, {{1, {Probe(request.zubAddrList.front(), kHttpsPort, kProbeTcp)}}}};
    }
    if (param.entryCount != 0) {
        oko_confctrl_detect_any_port(sn, param);
    } else if (isTimeToTry) {
        // There is nothing to probe, so the ports count as open.
        LOG(Info) << "bAlreadyDetect: 0, detectGeneralReq.nostreamSecond: " << request.nostreamSecond;
        // This callback runs before StartDetect returns, and the request is not stored. The caller
        // must be ready for it at that point.
        if (request.onPort) request.onPort(true, kNoPort);
        return;
    }
    Store(sn, request);
}

void DetectUtils::DetectNmxNostream(uint32_t sn, const DetectGeneralReq& request) {
    LOG(Info) << "DetectNmxNostream start. detectAddr: " << request.detectAddr << ", port: " << request.port
              << ", tcpPort: " << request.tcpPort;
    // The callback captures nothing and merely posts the result as a message. DealDetectResult
    // then finds the request through the number that the result carries.
    AnyPortProbeParam param{.sn = sn, .callback = [](const AnyPortProbeResult& result) {
                                MsgCenter::Post(DETECT_E_EVT_RESULT_CALLBACK, 0, 0, MsgPayload::Own(result));
                            }};
    const auto add = [&](uint32_t port, uint8_t transProtocol) {
        // An unknown port or address is left out, so a site with a UDP port alone is still probed
        // over UDP. The port must fit into 16 bits, as the cast below would cut off the rest.
        if (port == 0 || request.detectAddr.empty()) return;
        param.items.push_back({.port = static_cast<uint16_t>(port),
                               .transProtocol = transProtocol,
                               .detectProtocol = DETECT_PROTOCOL_ICE,
                               .addr = request.detectAddr});
    };
    add(request.tcpPort, TRANS_PROTOCOL_TCP);
    add(request.port, TRANS_PROTOCOL_UDP);
    // Nothing is stored in this case, so the request ends here without a callback.
    if (param.items.empty()) return LOG(Warn) << "addr list is empty!";
    oko_any_port_detect_new(param);
    Store(sn, request);
}

void DetectUtils::OnDetectAnyPortResult(const OkoMsgData& msg) {
    const auto* result = Payload<tagCONFCTRL_S_ANY_PORT_RESULT>(msg);
    LOG(Info) << "detect-any port reuslt";
    if (!result) return;
    LOG(Info) << "detectResult->sn = " << result->sn << ", detectResult->num = " << result->num;
    // Taking the request out of the map means that a second result with the same number, or one
    // after the timeout, finds nothing.
    const auto detect = m_generalDetects.extract(result->sn);
    if (!detect) return LOG(Error) << "sn:" << result->sn << "not find";

    const DetectGeneralReq& request = detect.mapped().request;
    const bool isEnterConf = request.detectScene == DetectGeneralReq::kEnterConf;
    // The other scenes get their results through DealDetectResult.
    if (!isEnterConf && request.detectScene != DetectGeneralReq::kNoStreamPorts) return;
    const size_t count = std::min<size_t>(result->num, std::size(result->entries));
    std::optional<uint32_t> port;
    // On entering a conference several addresses may have been probed, but for missing media
    // exactly one entry is expected. Any other count leaves port empty and is reported as a
    // failure.
    if (isEnterConf || count == 1) {
        for (const auto& entry : std::span(result->entries, count)) {
            // A later address overrides an earlier one. If the first answers on 443 and the third
            // on 10002, the result is 10002.
            if (const auto answering = AnsweringPort(entry)) port = answering;
        }
    }
    if (count == 0 || (!isEnterConf && count != 1)) LOG(Error) << "detectResult not right";
    LOG(Info) << "isSuccess = " << port.has_value() << ", zubPort = " << port.value_or(kNoPort)
              << ", detectGeneralReq.sn = " << result->sn
              << ", detectGeneralReq.delayTime = " << detect.mapped().delayTime
              << ", detectGeneralReq.detectScene = " << request.detectScene;
    // The port is remembered on entering alone. StartDetectNetDetailZub later joins it to the
    // media address.
    if (isEnterConf && port) SetCurrentPort(*port);
    if (request.onPort) request.onPort(port.has_value(), port.value_or(kNoPort));
}

void DetectUtils::DealDetectResult(const OkoMsgData& msg) {
    const auto* result = Payload<AnyPortProbeResult>(msg);
    if (!result) return LOG(Error) << "data is null";
    LOG(Info) << "DealDetectResult start";
    const auto detect = m_generalDetects.extract(result->sn);
    if (!detect) return LOG(Error) << "not found sn, sn: " << result->sn;
    if (detect.mapped().request.onResult) detect.mapped().request.onResult(detect.mapped().request, *result);
}

// ---- The state of the parts of the network ----

int DetectUtils::StartDetectNetDetail(const DetectNetDetailReq& request) {
    switch (m_mediaFireWallMode) {
        case 0:
        case kGatewayMode:
            return StartDetectNetDetailZub(request);
        case kTunnelMode:
            return StartDetectNetDetailStg(request);
        default:
            // Other modes have nothing to probe: the caller gets success, but no callback follows.
            return SDKERR_SUCCESS;
    }
}

int DetectUtils::StartDetectNetDetailZub(const DetectNetDetailReq& request) {
    const uint32_t sn = GetDetectSn();
    LOG(Info) << "start! detectNetDetailReq.sn = " << sn << ", withMedia = " << request.withMedia
              << ", detectNetDetailReq.mediaFireWallMode = " << m_mediaFireWallMode;
    DetailDetect detect{.request = request};
    // The count stays at kSlots even without a media address. That slot is then sent empty and is
    // not awaited.
    DetectSrvsParam servers{.serverCount = kSlots};
    const auto addServer = [&](DetectDetailInfo::Part slot, const std::string& addr) {
        // Marks the slots whose results must arrive before the request is finished.
        detect.isAwaited[slot] = true;
        CopyText(servers.servers[slot].addr, addr);
    };
    addServer(DetectDetailInfo::kOuterNet, m_outerUrl);
    addServer(DetectDetailInfo::kMeetingNet, m_bussinessUrl);
    if (request.withMedia && !m_mediaIp.empty())
        addServer(DetectDetailInfo::kMedia, m_mediaIp + ":" + std::to_string(m_currentPort));

    // Any result other than 0 is a failure and goes back to the caller. The request is stored
    // after both calls have succeeded, so a failed one leaves nothing behind and runs no callback.
    if (const int result = oko_confctrl_set_detect_srvs(servers)) {
        LOG(Error) << "set detect srvs failed, result:" << result;
        return result;
    }
    if (const int result = oko_confctrl_detect_net(sn)) {
        LOG(Error) << "detect net failed, result:" << result;
        return result;
    }
    Store(sn, std::move(detect));
    return SDKERR_SUCCESS;
}

void DetectUtils::OnDetectZubDetailResult(const OkoMsgData& msg) {
    // Turns a current_state of 1, 2 or 3 into the outer net, the meeting net or the media server.
    // The first entry, the part with the value 0, also serves for numbers outside the table, such
    // as 7.
    constexpr DetectDetailInfo::Part kParts[] = {
        {}, DetectDetailInfo::kOuterNet, DetectDetailInfo::kMeetingNet, DetectDetailInfo::kMedia};
    const auto* result = Payload<tagCONFCTRL_S_DETECT_RESULT>(msg);
    if (!result) return LOG(Error) << "detect-zub detail result error";
    LOG(Info) << "detect-zub detail result, sn:" << result->sn << ", current_state:" << result->current_state
              << ", result:" << result->result << ", average_delay:" << result->average_delay;
    const auto found = m_detailDetects.find(result->sn);
    if (found == m_detailDetects.end()) return LOG(Error) << "sn:" << result->sn << "not find";

    DetailDetect& detect = found->second;
    const auto part = result->current_state < std::size(kParts) ? kParts[result->current_state] : kParts[0];
    detect.details.push_back(DetailOf(part, *result));
    detect.isAwaited[part] = false;
    // Finish must come last, because it takes the entry out of the map and destroys it, after
    // which detect refers to nothing.
    if (std::ranges::count(detect.isAwaited, true) == 0) Finish(result->sn);
}

/// Sends two probes, each with a number of its own.
int DetectUtils::StartDetectNetDetailStg(const DetectNetDetailReq& request) {
    const std::vector<std::string>& gateways = GetLoginInfo().zubAddrList;
    LOG(Info) << "detect-stg net detail, zub list size:" << gateways.size();
    // Without a gateway no probe is sent and no callback follows, although success is returned.
    if (gateways.empty()) return SDKERR_SUCCESS;
    const uint32_t sn = GetDetectSn();
    const auto probe = [&](uint32_t child, const std::string& addr) {
        // For sn 100001 the probes are numbered 1000011 and 1000013. Dividing by 10 gives back
        // 100001, and the remainder 1 or 3 tells which probe it was.
        const uint32_t childSn = sn * kChildren + child;
        LOG(Info) << "detectNetDetailReq.sn = " << sn << ", addr = " << addr << ", childSn = " << childSn;
        oko_confctrl_detect_single_port(childSn, Probe(addr, kHttpsPort, kProbeTcp));
    };
    probe(kOuterProbe, m_outerUrl);
    probe(kGatewayProbe, gateways.front());
    Store(sn, {.request = request});
    return SDKERR_SUCCESS;
}

void DetectUtils::OnDetectSingleNetDetailResult(const OkoMsgData& msg) {
    const auto* result = Payload<tagCONFCTRL_S_DETECT_RESULT>(msg);
    // If the mode has changed since the probes were sent, their results are ignored. The timer
    // then finishes the request with what it has.
    if (!result || m_mediaFireWallMode != kTunnelMode) return;
    const uint32_t parentSn = result->sn / kChildren;
    LOG(Info) << "detect-stg detail result sn:" << result->sn << ", average_delay:" << result->average_delay
              << ",discard:" << result->discard << ", parentSn = " << parentSn;
    const auto found = m_detailDetects.find(parentSn);
    if (found == m_detailDetects.end()) return LOG(Error) << "sn not find reqInfo";
    // Must equal the number of probes that StartDetectNetDetailStg sends. If it were higher, each
    // request would wait for the timeout. If it were lower, the last result would find no request.
    constexpr size_t kProbes = 2;
    std::vector<DetectDetailInfo>& details = found->second.details;
    details.push_back(DetailOf(static_cast<int32_t>(result->sn % kChildren), *result));
    if (details.size() == kProbes) Finish(parentSn);
}
