/*
 * Reacts in steps to a conference that gets no media. NoStreamNotify takes the seconds without
 * media, tells the application and starts probes through DetectUtils. The answers return to
 * DetectNoStreamCallback, which chooses the gateway port, and to DetectCallback, which chooses
 * between UDP and TCP. ActOnNoStream finally leaves or rejoins the conference. The steps share
 * m_noStreamSecond and the counters in CurrentRejoin(), so the second has to be stored before
 * anything else runs. After Close, answers to probes that are still under way are ignored.
 */
#include "confctrl/NoStream.h"

#include <algorithm>
#include <memory>

#include "confctrl/DetectUtils.h"
#include "confctrl/IConference.h"
#include "confctrl/MediaNet.h"
#include "confctrl/NMXConfMediaManager.h"
#include "dataconf/MediaTransMode.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "oko_nettools.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/notifications.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

namespace {

// Seconds without media at which something happens.
constexpr uint32_t kIceSteps[] = {5, 10, 20};
// Used twice: IsNeedToDetect starts a probe at these seconds, and DetectNoStreamCallback accepts a
// port only if the current second is one of them. A changed step affects both.
constexpr uint32_t kPortSteps[] = {10, 20, 40, 60, 80, 100};
// The first entry is also a threshold: from that second on, CallbackToQvosdkHelper is told at each
// call of NoStreamNotify, not only at the steps listed.
constexpr uint32_t kNoticeSteps[] = {15, 20, 30, 40, 60, 80, 100, 120};
// Looked up when a port probe answers, not when the second is reported. A step passes unused if no
// answer comes while it is the current second.
constexpr uint32_t kDetailSteps[] = {20, 40, 60, 80, 100, 120};
constexpr uint32_t kFallBackStep = 15;

// Matches exactly, so the seconds have to arrive on the steps themselves: 15 is found in
// kNoticeSteps, while 16 would trigger nothing.
bool IsOneOf(std::span<const uint32_t> steps, uint32_t second) {
    return std::ranges::count(steps, second) > 0;
}

constexpr uint32_t kFirstMediaCheck = 300;  // ms
uint32_t s_mediaAvailabilityInterval = 60;  // seconds; holds while the library runs

constexpr uint32_t kTunnelMode = 1;  // a media firewall mode

// How the application is asked to leave the conference, and to join it again.
constexpr uint32_t kLeaveForOtherPort = 8;
constexpr uint32_t kLeaveForNewPort = 12;
constexpr uint32_t kLeaveForNoStream = 13;
// The invite modes belong to the leave modes: AskToReEnter sends 8 with 1 when it takes the other
// gateway port, and 12 with 4 when the probe has found a new one. kLeaveForNoStream goes with
// invite mode 0.
constexpr uint32_t kInviteByOtherPort = 1;
constexpr uint32_t kInviteByNewPort = 4;

// AskToReEnter changes from one to the other if the probe names no port that differs from the last
// one.
constexpr uint32_t kGatewayPorts[] = {443, 10002};
constexpr uint32_t kLongestSeries = 3;
constexpr uint32_t kMaxReturnsToUdp = 4;

/// The library acts by itself, whether or not the application handles the notification.
void ActOnNoStream(const tagQvoNoStreamInfo& info) {
    constexpr uint32_t kUdpCheckSecond = 15;
    constexpr uint32_t kMaxRejoins = 3;
    RejoinState& rejoinState = CurrentRejoin();
    // A copy, because the counter in rejoinState is set to 0 before the log line that reports how
    // many breaks there were.
    const uint32_t count = rejoinState.noStreamCount;
    const std::string detected = NMXAdaptor::RtcGetMediaTransMode(0);
    const std::string configured = NMXAdaptor::RtcGetMediaTransMode(2);
    LOG(Info) << "OnConfNoStreamNotify. detect: [" << detected << "], config: [" << configured
              << "], noStreamCount: " << count << ", second: " << info.second;
    // Stops here so that a further notice cannot start a second rejoin, or leave the conference,
    // while a rejoin is running.
    if (rejoinState.m_isRejoinConf) return LOG(Error) << "already rejoin conf";
    LOG_VALUES(Info, info.second, info.isNeedLeaveConf, info.isNeedReEnterConf);
    oko_confctrl_nostream_notify(1);

    ConfInfoRecord* conf = CurrentConf();
    const bool isNmx = conf && conf->m_confServerType == QVOSDK::CONF_SERVER_NMX;
    // A count other than 0 means that an earlier break already reached the timeout. Example: count
    // 1, second 15, configured "udp" but detected "tcp" on an NMX conference ends it here, without
    // waiting for the timeout again.
    const bool isUdpBlocked =
        count != 0 && info.second == kUdpCheckSecond && detected != "udp" && configured == "udp" && isNmx;
    // NoStreamNotify raises the count before it notifies, so the present timeout is included:
    // counts 1 and 2 still allow a rejoin, 3 ends the conference.
    const bool isRejoinLimitReached = count >= kMaxRejoins && info.second == PublicUtil::GetNoStreamTimeout();
    const bool isLeavingForGood = info.isNeedLeaveConf && !info.isNeedReEnterConf;
    // Has to be tested before isNeedReEnterConf. At the limit that flag is still set, and the
    // other order would start one more rejoin.
    if (isLeavingForGood || isUdpBlocked || isRejoinLimitReached) {
        rejoinState.noStreamCount = 0;
        LOG(Info) << "OnConfNoStreamNotify end conf. noStream Count: " << count
                  << ", noStream second: " << info.second;
        ConfOwner::Get().LeaveAndTell(static_cast<tagQvoLeaveConfMode>(info.leaveType), SDKERR_REJOIN);
        rejoinState.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_INIT, BREAK_NO_STREAM);
    } else if (info.isNeedReEnterConf) {
        LOG(Info) << "OnConfNoStreamNotify rejoin conf. noStream Count: " << count
                  << ", noStream second: " << info.second;
        rejoinState.RejoinConfByReconnect(REJOIN_NO_STREAM);
    }
}

void NotifyNoStream(const tagQvoNoStreamInfo& info) {
    LOG(Info) << "noStreamInfo.isNeedLeaveConf = " << info.isNeedLeaveConf
              << ", noStreamInfo.isNeedReEnterConf = " << info.isNeedReEnterConf
              << ", noStreamInfo.leaveMode = " << info.leaveType
              << ", noStreamInfo.inviteMode = " << info.inviteMode;
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CONF_NOSTREAM>(SDKERR_SUCCESS, info.second, &info);
    // Comes after the notification, because this call may leave the conference, and the
    // application is to be told of the missing media first.
    ActOnNoStream(info);
}

// If a part occurs more than once, the last entry counts. If it does not occur, the result is a
// default record, so the callers report default values for it and no error.
DetectDetailInfo DetailOf(const std::vector<DetectDetailInfo>& details, DetectDetailInfo::Part part) {
    DetectDetailInfo found;
    for (const DetectDetailInfo& detail : details) {
        if (detail.part == part) found = detail;
    }
    return found;
}

void ReportNoStreamDetails(const DetectNetDetailReq& request, const std::vector<DetectDetailInfo>& details) {
    LOG(Info) << "detailInfoList.size() = " << details.size();
    if (details.empty()) return;
    const DetectDetailInfo outer = DetailOf(details, DetectDetailInfo::kOuterNet);
    const DetectDetailInfo meeting = DetailOf(details, DetectDetailInfo::kMeetingNet);
    const DetectDetailInfo media = DetailOf(details, DetectDetailInfo::kMedia);
    LOG(Info) << "outerNetAverageDelay = " << outer.averageDelay << ", outerNetDiscard = " << outer.discard
              << ", bmeetingAverageDelay = " << meeting.averageDelay
              << ", bmeetingDiscard = " << meeting.discard << ", mediaAverageDelay = " << media.averageDelay
              << ", mediaDiscard = " << media.discard;
    // Takes the second from the request, since m_noStreamSecond may have moved on by the time the
    // details arrive.
    UtEventNotify::AddUtEventConfNoStreamNew({.second = static_cast<int32_t>(request.nostreamSecond),
                                              .outerNetAverageDelay = outer.averageDelay,
                                              .outerNetDiscard = outer.discard,
                                              .meetingAverageDelay = meeting.averageDelay,
                                              .meetingDiscard = meeting.discard,
                                              .mediaAverageDelay = media.averageDelay,
                                              .mediaDiscard = media.discard},
                                             GetLoginInfo().zubAddrList);
}

// Unlike ReportNoStreamDetails, this sends the event even if the list is empty, then with default
// values. The failed connection is itself worth reporting.
void ReportWebsocketError(const DetectNetDetailReq&, const std::vector<DetectDetailInfo>& details) {
    const DetectDetailInfo outer = DetailOf(details, DetectDetailInfo::kOuterNet);
    const DetectDetailInfo meeting = DetailOf(details, DetectDetailInfo::kMeetingNet);
    LOG(Info) << "detailInfoList.size() = " << details.size()
              << ", outerNetAverageDelay = " << outer.averageDelay << ", outerNetDiscard = " << outer.discard
              << ", meetingNetAverageDelay = " << meeting.averageDelay
              << ", meetingNetDiscard = " << meeting.discard;
    UtEventNotify::AddUtEventWebsocketError(outer.averageDelay, outer.discard, meeting.averageDelay,
                                            meeting.discard);
}

void ReportProbe(const DetectGeneralReq& request, const AnyPortProbeResult& result,
                 uint32_t isAvailabilityDetect) {
    std::vector<UtProbedAddress> addresses;
    for (const AnyPortProbeItem& item : result.items) {
        // The probe's flag is negative and the event's positive: noUseProxy 0 becomes useProxy
        // true.
        addresses.push_back({.addr = item.addr,
                             .detectProtocol = item.detectProtocol,
                             .transType = item.transProtocol,
                             .port = item.port,
                             .useProxy = item.noUseProxy == 0,
                             .result = item.result});
    }
    UtEventNotify::AddUtEventNmxNoStream(request.nostreamSecond, addresses, isAvailabilityDetect);
}

/// Whether media go over TCP, as the engine has last reported.
bool IsOverTcp(IConference& conf) {
    // Has to come before the media manager is used, which is asked for only in an NMX conference.
    // In other conferences the answer is false.
    if (!conf.GetNMXConference()) return false;
    const auto info = std::make_unique<tagQvoRtcDialogStreamInfo>();
    conf.GetNMXConfMediaMgr()->GetQosData(info.get());
    return std::string_view(info->mediaNetworkInfo) == "tcp";
}

bool IsNmxConf() {
    IConference* conf = CurrentConference();
    return conf && conf->GetNMXConference();
}

void SwitchTransport(const char* mode) {
    MediaTransMode::Set(mode, MediaTransMode::kDetected);
}

// Not an owner. The constructor points it to the newest object, and Current() requires that one
// has been constructed.
NoStream* g_current = nullptr;

}  // namespace

const MsgRow<NoStream> NoStream::kRows[] = {
    {CONFCTRL_E_EVT_DETECT_NETWORK, &NoStream::OnDetectNetworkWithoutMedia},
};

// Both timers run the same check. The one-shot timer gives an early answer after the start, and
// the repeating one goes on with it at the configured interval.
NoStream::NoStream(MediaNet& net)
    : m_net(net),
      m_mediaAvailability("ConfFactory::MediaAvailabilityTimterProc",
                          [this] { MediaAvailabilityTimterProc(); }),
      m_firstMediaCheck("ConfFactory::StartMediaAvailabilityTimer",
                        [this] { MediaAvailabilityTimterProc(); }),
      m_messages(*this, kRows) {
    g_current = this;
}
NoStream& NoStream::Current() {
    return *g_current;
}

void NoStream::Close() {
    // Goes first: the callbacks of StartDetect hold a weak_ptr to m_isOpen and do nothing once it
    // has expired, so a late answer does not touch this object.
    m_isOpen.reset();
    m_mediaAvailability.Stop();
    m_firstMediaCheck.Stop();
    m_messages.Close();
}

// ---- Every five seconds without media ----

void NoStream::NoStreamNotify(uint32_t second) {
    // Stored before anything else, because NoteBreak, the choice of probes and the handling of
    // their answers all read the second from the member.
    m_noStreamSecond = second;
    NoteBreak();
    // 0 means that media arrive again. Only NoteBreak has to know of it; no probe or notice
    // follows.
    if (second == 0) return;
    StartNoStreamPortDetect();
    // Both flags start at 0. Before the timeout ActOnNoStream therefore starts no rejoin, and can
    // end the conference only through its UDP check.
    tagQvoNoStreamInfo info{second, 0, 0, kLeaveForNoStream, 0};
    // This call gets the record before the flags are set, so it is a plain notice even at the
    // timeout. It is left out while a rejoin is running.
    if (second >= kNoticeSteps[0] && !CurrentRejoin().m_isRejoinConf)
        CallbackToQvosdkHelper::OnConfNoStreamNotify(&info);
    if (IsOneOf(kNoticeSteps, second)) {
        // With a timeout of 60 seconds, 40 sends only a notice, whereas 60, 80, 100 and 120 each
        // set both flags and raise the count. The count must be raised before NotifyNoStream,
        // which compares it with the limit.
        if (second >= PublicUtil::GetNoStreamTimeout()) {
            info.isNeedLeaveConf = info.isNeedReEnterConf = 1;
            ++CurrentRejoin().noStreamCount;
        }
        NotifyNoStream(info);
    }
    if (second == kFallBackStep) m_net.LeaveAdn("switch by fall back");
}

/// The servers may take the user for lost, and end the conference for this user alone. Then the library
/// rejoins, because there was a break. If the servers name no uuids, the library could not tell the next
/// conference with the same id from this one, and missing media alone are no reason to try.
void NoStream::NoteBreak() const {
    constexpr uint32_t kFirstWarning = 5;  // seconds
    RejoinState& rejoinState = CurrentRejoin();
    // Tests for equality, so that a break is announced once and not again at 10, 15 and later.
    // During a rejoin nothing new is announced.
    const bool isNewBreak = m_noStreamSecond == kFirstWarning && !rejoinState.m_isRejoinConf;
    if (isNewBreak && !rejoinState.confUuids.empty()) {
        rejoinState.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_NO_STREAM);
    } else if (m_noStreamSecond == 0 && oko_confctrl_get_confctrl_status() == kLinkConnected) {
        // Media alone are not enough for this status: the link to the conference control must be
        // connected too.
        rejoinState.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTED, BREAK_NO_STREAM);
    }
}

void NoStream::HandleDataHighLoseRate() {
    // Acts only while media still arrive. Once they are missing, NoStreamNotify makes the same
    // change at kFallBackStep.
    if (Cfg(CFG_SWITCH_NET_ON_LOSS) && m_noStreamSecond == 0) m_net.LeaveAdn("switch by high loss Rate");
}

bool NoStream::IsNeedToDetect() const {
    const uint32_t second = m_noStreamSecond;
    const uint32_t mode = DetectUtils::GetInstance().GetMediaFireWallMode();
    LOG(Info) << "currentMode = " << mode;
    // In tunnel mode only the timeout asks for a probe, which matches DetectNoStreamCallback:
    // there it ignores the other seconds in that mode. In other modes the port steps count as
    // well, so 20 starts a probe and 30 does so only if it is the timeout.
    return second == PublicUtil::GetNoStreamTimeout() || (mode != kTunnelMode && IsOneOf(kPortSteps, second));
}

bool NoStream::IsNeedToDetectNoStream(const ConfInfoRecord& info) const {
    LOG(Info) << "m_pConf->GetConfDetail().m_confServerType = " << info.m_confServerType
              << ", m_pConf->GetConfDetail().m_remoteIsSupportIce = " << info.m_remoteIsSupportIce;
    return info.m_confServerType == QVOSDK::CONF_SERVER_NMX && info.m_remoteIsSupportIce &&
           IsOneOf(kIceSteps, m_noStreamSecond);
}

void NoStream::StartNoStreamPortDetect() {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    const bool isNeedDetect = IsNeedToDetect();
    const bool isNeedIce = IsNeedToDetectNoStream(*conf);
    LOG(Info) << "m_nostreamSecond = " << m_noStreamSecond << ", isNeedDetect = " << isNeedDetect;
    // At 10 and 20 seconds both probes can start. The scene tells DetectCallback which of them has
    // answered.
    if (isNeedDetect) StartDetect(*conf, DetectGeneralReq::kNoStreamPorts);
    if (isNeedIce) StartDetect(*conf, DetectGeneralReq::kNoStreamIce);
}

void NoStream::StartDetect(const ConfInfoRecord& info, uint32_t scene) {
    DetectUtils& detect = DetectUtils::GetInstance();
    detect.SetConf({.confId = info.confStatus.confId,
                    .attendeeNum = info.m_selfInfo.number,
                    .pid = SelfPid(),
                    .joinRoomTime = info.m_joinRoomTime,
                    .isLinkUnestablish = info.linkUnestablish});
    // Set afresh for each probe, because RestartDetectAfterSwitchMedia may have changed the media
    // address and ports since the last one.
    detect.SetMediaIp(info.m_mediaSrvAddr);
    detect.SetMediaPort(info.m_mediaSrvUdpPort);
    // The callbacks capture `this` without owning it and test isOpen before they use it. The test
    // does not keep the object alive, so the callbacks and Close have to run on the same thread.
    detect.StartDetect({
        .detectScene = static_cast<DetectGeneralReq::Scene>(scene),
        .detectAddr = info.m_mediaSrvAddr,
        .port = info.m_mediaSrvUdpPort,
        .tcpPort = info.m_mediaSrvTcpPort,
        .zubAddrList = GetLoginInfo().zubAddrList,
        .nostreamSecond = m_noStreamSecond,
        .onPort =
            [this, isOpen = std::weak_ptr(m_isOpen)](bool isSuccess, uint32_t port) {
                if (!isOpen.expired()) DetectNoStreamCallback(isSuccess, port);
            },
        .onResult =
            [this, isOpen = std::weak_ptr(m_isOpen)](const DetectGeneralReq& request,
                                                     const AnyPortProbeResult& result) {
                if (!isOpen.expired()) DetectCallback(request, result);
            },
    });
}

void NoStream::RestartDetectAfterSwitchMedia(const MediaNetworkInfo* media) {
    if (!media || !IsNmxConf()) return;
    LOG(Info) << "mediaIpAddr: " << media->mediaIpAddr;
    ConfInfoRecord& info = *CurrentConf();
    // Only a new address that is not empty goes further. A repeated report of the known address
    // changes nothing, its ports included, and starts no probe.
    if (media->mediaIpAddr.empty() || media->mediaIpAddr == info.m_mediaSrvAddr) return;
    info.m_mediaSrvAddr = media->mediaIpAddr;
    info.m_mediaSrvUdpPort = media->mediaPort;
    info.m_mediaSrvTcpPort = media->mediaValue;
    // Needs the new address in the conference record, from which StartDetect reads it. Whether a
    // probe starts depends on the last reported second: outside tunnel mode 10 starts one, 15 only
    // if it is the timeout.
    StartNoStreamPortDetect();
}

// ---- Which gateway port answers ----

void NoStream::DetectNoStreamCallback(bool isSuccess, uint32_t zubPort) {
    DetectUtils& detect = DetectUtils::GetInstance();
    // The second at the time of the answer, not of the request. If the answer to the probe at 10
    // seconds comes when 15 has been reported, it fits no port step and the current port stays as
    // it is.
    const uint32_t second = m_noStreamSecond;
    const uint32_t mode = detect.GetMediaFireWallMode();
    LOG(Info) << "start, currMode: " << mode << ", isSuccess:" << isSuccess
              << " currentPort:" << detect.GetCurrentPort() << ", zubPort:" << zubPort
              << ",nostreamSecond:" << second;
    // The probed port is not used in this mode. Success and failure differ only in the log, and
    // both lead to the check of the network's parts.
    if (mode == kTunnelMode) {
        if (second != PublicUtil::GetNoStreamTimeout()) return;
        LOG(Info) << (isSuccess ? "stg detect 443 success" : "stg 443 unreachable");
        return StartNoStreamNetDetail();
    }
    // Keeps the port that was in use early in the break. This must stay before SetCurrentPort
    // below, which overwrites it; AskToReEnter compares its own answer with the remembered port.
    if (detect.GetCurrentPort() != DetectUtils::kNoPort && second == 10)
        m_lastZubPort = detect.GetCurrentPort();
    NMXAdaptor::SetNextJoinOption(isSuccess);
    if (IsOneOf(kPortSteps, second)) {
        if (!isSuccess) {
            LOG(Warn) << "detect-zub address unreachable";
        } else if (detect.GetCurrentPort() != zubPort) {
            LOG(Info) << "detect-zub port change from:" << detect.GetCurrentPort() << " to:" << zubPort;
        }
        detect.SetCurrentPort(isSuccess ? zubPort : DetectUtils::kNoPort);
    } else if (second == PublicUtil::GetNoStreamTimeout()) {
        // Reached only if the timeout is not itself a port step: 30 or 120 gets here, while 60 is
        // taken by the branch above.
        AskToReEnter(isSuccess, zubPort);
    }
    if (IsOneOf(kDetailSteps, second)) StartNoStreamNetDetail();
}

/// Asks the application to leave and to join again, through another port if there is one. If this happens for
/// the third time in a row, the application is only asked to leave.
void NoStream::AskToReEnter(bool isSuccess, uint32_t zubPort) {
    DetectUtils& detect = DetectUtils::GetInstance();
    const uint32_t series = detect.CountNoStreamSeries();
    tagQvoNoStreamInfo info{m_noStreamSecond, 1, 1, 0, 0};
    if (!isSuccess) {
        LOG(Warn) << "detect-zub address unreachable";
        info.leaveType = kLeaveForNoStream;
        NotifyNoStream(info);
        return detect.SetCurrentPort(DetectUtils::kNoPort);
    }
    // Series 1 and 2 ask to leave and to join again. From 3 on only the flag for leaving stays
    // set, which ActOnNoStream takes as leaving for good.
    if (series >= kLongestSeries) {
        LOG(Error) << "no stream detect success but sip not registered or noStreamSeriesTime:" << series;
        info.isNeedReEnterConf = 0;
    }
    const bool isSamePort = zubPort == m_lastZubPort || zubPort == DetectUtils::kNoPort;
    // Example: the last port was 443. If the probe names 443 again, the next port is 10002 with
    // leave mode 8. If it names 10002, that port is taken as a new one with leave mode 12. With a
    // last port of 10002 and the same answer, the choice is 443.
    const uint32_t nextPort = !isSamePort                   ? zubPort
                              : zubPort == kGatewayPorts[0] ? kGatewayPorts[1]
                                                            : kGatewayPorts[0];
    LOG(Info) << "detect-set port change from:" << detect.GetCurrentPort() << " to:" << nextPort;
    // Has to come before NotifyNoStream, which can start the rejoin at once through ActOnNoStream.
    detect.SetCurrentPort(nextPort);
    info.leaveType = isSamePort ? kLeaveForOtherPort : kLeaveForNewPort;
    info.inviteMode = isSamePort ? kInviteByOtherPort : kInviteByNewPort;
    NotifyNoStream(info);
}

// ---- The state of the parts of the network ----

void NoStream::StartNoStreamNetDetail() {
    // The callback is a free function that does not use this object, so it needs no check of
    // m_isOpen, unlike those in StartDetect. Without a conference the media part is left out.
    DetectUtils::GetInstance().StartDetectNetDetail({.withMedia = CurrentConf() != nullptr,
                                                     .nostreamSecond = m_noStreamSecond,
                                                     .onDetails = ReportNoStreamDetails});
}

/// Called when the connection to the servers fails while no media arrive. The state of the network may tell
/// the reason.
void NoStream::OnDetectNetworkWithoutMedia(const OkoMsgData&) {
    LOG(Info) << "start detect network";
    // Sets no second, because ReportWebsocketError does not read the request.
    DetectUtils::GetInstance().StartDetectNetDetail({.onDetails = ReportWebsocketError});
}

// ---- Over which transport media can flow: TCP when UDP does not pass, and back ----

void NoStream::DetectCallback(const DetectGeneralReq& request, const AnyPortProbeResult& result) {
    IConference* conf = CurrentConference();
    if (!conf) return;  // the user has left the conference meanwhile
    bool isUdpOk = false;
    bool isTcpOk = false;
    // The last item for a transport decides, and whatever is not UDP counts as TCP. Items with UDP
    // result 0 and TCP result 1 give isUdpOk false and isTcpOk true. A transport without items
    // counts as not passing.
    for (const AnyPortProbeItem& item : result.items) {
        LOG(Info) << "sn: " << result.sn << ", addr: " << item.addr
                  << ", protocol_type: " << oko_get_detect_protocol_type_str(item.detectProtocol)
                  << ", port: " << item.port
                  << ", trans_protocol: " << oko_get_trans_protocol_type_str(item.transProtocol)
                  << ", unuse proxy: " << item.noUseProxy << ", result: " << item.result;
        (item.transProtocol == TRANS_PROTOCOL_UDP ? isUdpOk : isTcpOk) = item.result == 1;
    }
    const bool hasNewPackets = !NMXAdaptor::CheckPacketCountUnchanged();
    // Arriving packets outweigh the probe: if the engine does not report TCP for them, they are
    // taken as proof that UDP passes. Without this, a failed probe could move working media to
    // TCP.
    if (!isUdpOk && hasNewPackets && !IsOverTcp(*conf)) isUdpOk = true;  // media do arrive
    LOG(Info) << "DetectCallback start. sn: " << result.sn << ", nostream second: " << request.nostreamSecond
              << ", new udpResult: " << isUdpOk;
    // The scene kNoStreamPorts matches neither branch. Its useful answer is the port, which comes
    // through DetectNoStreamCallback.
    if (request.detectScene == DetectGeneralReq::kNoStreamIce)
        ChooseTransportWithoutStream(request, result, isUdpOk, isTcpOk, hasNewPackets);
    if (request.detectScene == DetectGeneralReq::kMediaAvailability)
        ReconsiderTransport(request, result, isUdpOk, isTcpOk);
}

/// The probe after 5 seconds is only reported. Later ones switch to TCP if TCP passes and UDP does not; the
/// one after 20 seconds switches even if both pass. If media are back when the probe's answer comes, the
/// transport stays as it is.
void NoStream::ChooseTransportWithoutStream(const DetectGeneralReq& request, const AnyPortProbeResult& result,
                                            bool isUdpOk, bool isTcpOk, bool areMediaBack) {
    // Here the second of the request counts, not the current one, so a late answer is still judged
    // by the step at which the probe was started.
    const uint32_t second = request.nostreamSecond;
    if (second == 5) return ReportProbe(request, result, 0);
    if (areMediaBack || !isTcpOk || (isUdpOk && second != 20)) return;
    SwitchTransport("tcp");
    ReportProbe(request, result, 0);
    // Only if UDP did not pass: the repeated checks then look for the moment at which media can
    // return to UDP. After a switch at 20 seconds with UDP passing, no checks are started here.
    if (!isUdpOk) StartMediaAvailabilityTimer(false);
}

// Handles the answer to an availability check. Unless a return to UDP is allowed, the change goes
// one way, to TCP, and the checks end. Otherwise they repeat until UDP passes, which stops them
// and switches back. The early returns send no report.
void NoStream::ReconsiderTransport(const DetectGeneralReq& request, const AnyPortProbeResult& result,
                                   bool isUdpOk, bool isTcpOk) {
    const bool mayReturnToUdp = NMXAdaptor::RtcGetMediaTransMode(MediaTransMode::kVersion) == "1";
    uint32_t& count = m_tcp2udpCount;
    LOG(Info) << "DetectCallback tcp2UdpVersionCfg: " << mayReturnToUdp << ", tcp2udpCount: " << count
              << ", tcp2udpMaCount: " << kMaxReturnsToUdp;
    if (!mayReturnToUdp) {
        if (!isUdpOk && isTcpOk) SwitchTransport("tcp");
        return StopMediaAvailabilityTimer();
    }
    // Limits how often the transport can go back and forth. After four returns to UDP the next
    // answer only stops the checks, even if UDP passes.
    if (count >= kMaxReturnsToUdp) return StopMediaAvailabilityTimer();
    if (isUdpOk) {
        StopMediaAvailabilityTimer();
        SwitchTransport("udp");
        ++count;
    } else {
        // The check may have come from the one-shot timer, in which case this starts the repeating
        // one. If that runs already, the call changes nothing.
        StartMediaAvailabilityTimer(false);
    }
    ReportProbe(request, result, 1);
}

// ---- Regular checks whether media can flow at all ----

void NoStream::StartMediaAvailabilityTimer(bool isFirst) {
    if (isFirst) {
        LOG(Info) << "start media availability timer. intv: " << kFirstMediaCheck;
        m_firstMediaCheck.Start(kFirstMediaCheck);
    } else if (!m_mediaAvailability.IsRunning()) {
        // The timer takes milliseconds: 60 becomes 60000. The longest interval allowed, 86400
        // seconds, gives 86400000, which still fits into 32 bits. The interval is read only here,
        // so a new setting does not affect a timer that is already running.
        const uint32_t interval = s_mediaAvailabilityInterval * 1000;
        LOG(Info) << "start media availability timer. intv: " << interval;
        m_mediaAvailability.StartRepeating(interval);
    }
}

void NoStream::MediaAvailabilityTimterProc() {
    LOG(Info) << "MediaAvailabilityTimterProc timeout.";
    // Without a conference the tick does nothing. The probe's answer arrives later in
    // DetectCallback, which decides whether the timer goes on.
    if (const ConfInfoRecord* conf = CurrentConf()) StartDetect(*conf, DetectGeneralReq::kMediaAvailability);
}

void NoStream::StopMediaAvailabilityTimer() {
    LOG(Info) << "stop media availability timer";
    // Stops the repeating timer only. A first check that is still waiting runs nevertheless,
    // unless Close stops it.
    m_mediaAvailability.Stop();
}

void NoStream::SetMediaAvailabilityDetectInterval(uint32_t seconds) {
    constexpr uint32_t kShortest = 30;
    constexpr uint32_t kLongest = 24 * 60 * 60;
    uint32_t& interval = s_mediaAvailabilityInterval;
    LOG(Info) << "SetMediaAvailabilityDetectInterval start. intv: " << seconds << ", curr intv: " << interval;
    // 0 keeps the present interval. Other values are brought into the range: 10 becomes 30, and
    // 100000 becomes 86400.
    if (seconds) interval = std::clamp(seconds, kShortest, kLongest);
}
