/*
 * Rates what the engine reports on sound, pictures, packets and connections, and tells the
 * application, the usage events and the media server. Sound is stored by room in m_rooms, the
 * other statistics in m_qos. A timer of one second reads both, so a rating shows the last report
 * and not the present moment. Losing the connection empties the stores, as old values would
 * otherwise go on being rated. What the application was told outlives the object during a rejoin:
 * Close puts it aside, and the next constructor takes it up.
 */
#include "confctrl/NMXConfMediaManager.h"

#include <algorithm>
#include <optional>

#include "confctrl/ConfEngine.h"
#include "confctrl/IConference.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/media/QualityReport.h"
#include "confctrl/media/QualitySettings.h"
#include "confctrl/media/StreamStats.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_track.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "qvo/sdk/quality_records.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Settings.h"

using namespace sorvik::nmx;

const MsgRow<NMXConfMediaManager> NMXConfMediaManager::kMessages[] = {
    {CONFCTRL_E_EVT_RECV_POOR_NETWORK_QUALITY, &NMXConfMediaManager::HandleRecvPoorNetworkQuality},
};

namespace {

/// What the application was told of poor networks. It is kept during a rejoin, so that the application can be
/// told over the next connection when a network has recovered.
struct ToldQuality {
    OwnQuality::Told own;
    PeerQuality::BadUsers peers;
    MrcStatus::BadUsers measured;
};
std::optional<ToldQuality>& g_toldBeforeRejoin = *new std::optional<ToldQuality>;

}  // namespace

NMXConfMediaManager::NMXConfMediaManager(IConference& conf)
    : m_conf(conf),
      m_speakers(conf, kNmxEngine),
      m_streams(conf),
      m_mrc(conf, m_peers),
      m_own(conf, m_speakers),
      m_audioQualityCheckTimer("NMXConfMediaManager::StartAudioQualityCheckTimer", [this] { OnTick(); }),
      m_messages(*this, kMessages) {
    // Taking the value empties the store even if the test below fails. Otherwise the lists would
    // stay there through an ordinary conference, and a later rejoin would continue with users of
    // another one.
    const auto told = std::exchange(g_toldBeforeRejoin, std::nullopt);
    const RejoinState& rejoinState = CurrentRejoin();  // the rejoin may have led through the waiting room
    if (!told || !(rejoinState.m_isRejoinConf || rejoinState.GetReconnectInfo().isReconnectJoin)) return;
    m_own.ContinueFrom(told->own);
    m_peers.ContinueFrom(told->peers);
    m_mrc.ContinueFrom(told->measured);
}

void NMXConfMediaManager::Close() {
    StopAudioQualityCheckTimer();
    // After an ordinary end nothing is put aside, and the next constructor finds the store empty,
    // because the constructor of this object has emptied it.
    if (CurrentRejoin().m_isRejoinConf) {
        g_toldBeforeRejoin = {m_own.GetTold(), m_peers.GetBadUsers(), m_mrc.GetBadUsers()};
    }
    m_peers.Close();
    m_messages.Close();
}

// ---- Once a second ----

void NMXConfMediaManager::StartAudioQualityCheckTimer() {
    constexpr uint32_t kTick = 1000;  // milliseconds
    // A second call thus restarts the timer. The stop also reaches m_own. The counters of ticks
    // and bad checks are not reset and go on from their old values.
    StopAudioQualityCheckTimer();
    LOG(Info) << "start audio quality check timer after stop it";
    if (!m_audioQualityCheckTimer.StartRepeating(kTick)) LOG(Error) << "m_audioQualityCheckTimer is nullptr";
}

void NMXConfMediaManager::StopAudioQualityCheckTimer() {
    LOG(Info) << "stop audio quality check timer";
    m_audioQualityCheckTimer.Stop();
    m_own.Stop();
}

void NMXConfMediaManager::OnTick() {
    // Checks fall on even ticks: of the ticks 1 to 4, the sound is checked at 2 and 4, which is
    // every two seconds.
    const bool isCheckDue = ++m_tickCount % 2 == 0;
    if (isCheckDue) HandleAudioQualityCheck();
    ReportFreezing();
    if (GetSettings().qualityPromptEnable) {
        if (isCheckDue) {
            // The share count is passed as 0 unless the rows are valid, so that m_own does not
            // rate rows left over from an earlier share.
            m_own.HandlePoorNetworkQualityCheck(
                {.rooms = m_rooms,
                 .shares = {m_qos.share, m_qos.isShareValid ? m_qos.shareCount : 0},
                 .noStreamSeconds = m_streams.GetNoStreamSeconds(),
                 .serverMeasuredVideo = m_mrc.GetOwnVideo()});
        }
        CallbackToQvosdkHelper::RefrashVideoNetQualityInfo();
    }
    m_peers.ReplayUnknownSenders();
}

/// Tells the media server that the logic thread hangs, and much later that it does so no longer.
void NMXConfMediaManager::ReportFreezing() {
    // When a freeze is reported, the count restarts at 0, and the state is not looked at again
    // before it reaches 29999. At one tick a second that is about 8 hours and 20 minutes. A freeze
    // that passes and returns within that time causes no second report.
    constexpr uint32_t kTicksToRecover = 29999;
    ++m_freezeTickCount;
    if (m_isFreezing && m_freezeTickCount < kTicksToRecover) return;
    if (Track_IsMainThreadDelay() == m_isFreezing) return;
    m_isFreezing = !m_isFreezing;
    if (m_isFreezing) m_freezeTickCount = 0;
    LOG(Info) << "isFreezing = " << m_isFreezing;
    NMXAdaptor::ReportDeviceStatus({.type = "cpu_freezing",
                                    .value = m_isFreezing,
                                    .desc = m_isFreezing ? "system freezed" : "system freezing recover"});
}

// ---- Sound ----

void NMXConfMediaManager::HandleRtcNotifyAudioStats(const std::string& roomId,
                                                    std::span<const SRTCLocalAudioStats> local,
                                                    std::span<const SRTCRemoteAudioStats> remote) {
    RoomAudio& room = m_rooms[roomId];
    CopyAudioStats(room.send, room.sendCount, local);
    CopyAudioStats(room.recv, room.recvCount, remote);
}

/// Sound is as bad as its worst value. Networks are rated differently: see FindQualityEntryIndex.
static uint32_t AudioQualityOf(const tagQvoAudioStreamInfo* stream) {
    // Tries the worst level first and returns the first one with a value above its limit. A stream
    // whose delay alone exceeds the limit in thresholds[1], with nothing above a later row, is
    // rated 2. A value equal to its limit does not count as exceeding it. Without a stream the
    // loop does not run and the rating is 0.
    const QualityThresholds& thresholds = QualitySettings::Get().audioCheck;
    for (uint32_t level = stream ? kWorstQuality : 0; level > 0; --level) {
        const UtStreamStats& row = thresholds[level - 1];
        if (stream->packetLoss > row.packetLoss || stream->delay > row.delay || stream->jitter > row.jitter)
            return level;
    }
    return 0;
}

/// The first stream in each direction stands for all.
void NMXConfMediaManager::HandleAudioQualityCheck() {
    // Three bad checks in a row, two seconds apart, lead to a notice. While the sound stays bad,
    // more follow at checks 6, 9 and so on, about six seconds apart. A single better check sets
    // the count back to 0.
    constexpr uint32_t kChecksPerNotice = 3;
    const auto firstStream = [this](auto streamsOf) -> const tagQvoAudioStreamInfo* {
        for (const auto& [roomId, room] : m_rooms) {
            // Rooms are visited in the order of their ids, and one without streams in this
            // direction is passed over. So the sent and the received stream may come from
            // different rooms.
            if (const auto streams = (room.*streamsOf)(); !streams.empty()) return &streams.front();
        }
        return nullptr;
    };
    const auto count = [](uint32_t& badCount, uint32_t quality) {
        badCount = quality >= kBadQuality ? badCount + 1 : 0;
        return badCount != 0 && badCount % kChecksPerNotice == 0;
    };
    const tagQvoAudioStreamInfo* send = firstStream(&RoomAudio::Sent);
    const tagQvoAudioStreamInfo* recv = firstStream(&RoomAudio::Received);
    const QVOSDK::tagAudioQualityInfo quality{AudioQualityOf(send), AudioQualityOf(recv)};
    // Both counts are updated before the results are combined. In a single condition, || would
    // skip the second count whenever the first is due.
    const bool isSendDue = count(m_audioSendBadCount, quality.sendQuality);
    const bool isRecvDue = count(m_audioRecvBadCount, quality.recvQuality);
    if (isSendDue || isRecvDue) ReportAudioQuality(quality, send, recv);
}

void NMXConfMediaManager::ReportAudioQuality(const QVOSDK::tagAudioQualityInfo& quality,
                                             const tagQvoAudioStreamInfo* send,
                                             const tagQvoAudioStreamInfo* recv) {
    LOG(Info) << "notify to ui. m_audioSendBadCount: " << m_audioSendBadCount
              << ", m_audioRecvBadCount: " << m_audioRecvBadCount << ", sendQuality = " << quality.sendQuality
              << " , recvQuality = " << quality.recvQuality;
    // The zeros for a missing stream are not sent. The event gets a null pointer instead, which
    // keeps a missing stream apart from one without loss or delay.
    const auto statsOf = [](const tagQvoAudioStreamInfo* stream, const char* title) -> UtStreamStats {
        if (!stream) return {};
        LOG(Info) << title << " packetLoss = " << stream->packetLoss << " , delay = " << stream->delay
                  << " , jitter = " << stream->jitter;
        return {stream->packetLoss, stream->delay, stream->jitter};
    };
    const UtStreamStats sendStats = statsOf(send, "sendAudioStateInfo");
    const UtStreamStats recvStats = statsOf(recv, "recvAudioStateInfo");
    const ConfInfoRecord& info = m_conf.GetConfDetail();
    UtEventNotify::AddUtEventAudioQuality(
        info.confHandle ? info.confStatus.confId : "", static_cast<int32_t>(quality.sendQuality),
        static_cast<int32_t>(quality.recvQuality), send ? &sendStats : nullptr, recv ? &recvStats : nullptr);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_QUALITY>(0, 0, &quality);
}

// ---- Pictures, and all statistics together ----

void NMXConfMediaManager::HandleRtcNotifyVideoStats(std::span<const SRTCLocalVideoStats> local,
                                                    std::span<const SRTCRemoteVideoStats> remote) {
    CopyVideoStats(m_qos.videoSend, m_qos.videoSendCount, local, "local",
                   [own = OwnNames()](const SRTCLocalVideoStats& measured, tagQvoVideoStreamInfo& stream) {
                       CopyText(stream.codecName, measured.codecName);
                       COPY_FIELDS(stream, own, name, aliasCN, aliasEN);
                       return true;
                   });
    CopyVideoStats(m_qos.videoRecv, m_qos.videoRecvCount, remote, "remote",
                   [this](const SRTCRemoteVideoStats& measured, tagQvoVideoStreamInfo& stream) {
                       return CompleteRemoteStream(measured, stream);
                   });
    m_streams.HandleVideoStats({m_qos.videoRecv, m_qos.videoRecvCount});
    // The receiver gets a copy of its own and does not see later changes of m_qos. GetQosData adds
    // the sound, which m_qos lacks, and reads the shares anew.
    const auto qos = std::make_shared<tagQvoRtcDialogStreamInfo>();
    GetQosData(qos.get());
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY>(0, 0, qos);
}

bool NMXConfMediaManager::CompleteRemoteStream(const SRTCRemoteVideoStats& measured,
                                               tagQvoVideoStreamInfo& stream) const {
    const EngineId rtcUserId(copying::TextOf(measured.userId));
    CopyText(stream.codecName, measured.codecName);
    CopyText(stream.rtcUserId, rtcUserId);
    stream.userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    if (stream.userId == 0) {  // perhaps the picture that the server composes
        CopyText(stream.name, "avc");
        // Two empty ids are equal. Without the first test, a stream without an id would pass for
        // the composed picture whenever the server's id is empty too.
        return !rtcUserId.empty() && rtcUserId == CallbackToQvosdkHelper::GetServerMultiPicStreamId();
    }
    const auto member = PresentMember(stream.userId);
    if (member) COPY_FIELDS(stream, *member, name, aliasCN, aliasEN);
    return member.has_value();
}

void NMXConfMediaManager::GetQosData(tagQvoRtcDialogStreamInfo* info) {
    RefreshShareQos();
    *info = m_qos;
    const auto append = [](std::span<const tagQvoAudioStreamInfo> streams, auto& all, uint32_t& count) {
        // Takes no more than still fits. With 8 of 10 places used, a room with 5 streams adds 2,
        // and the rooms after it add none.
        const size_t taken = std::min(streams.size(), std::size(all) - count);
        std::copy_n(streams.begin(), taken, all + count);
        count += static_cast<uint32_t>(taken);
    };
    for (const auto& [roomId, room] : m_rooms) {
        append(room.Sent(), info->audioSend, info->audioSendCount);
        append(room.Received(), info->audioRecv, info->audioRecvCount);
    }
    for (tagQvoVideoStreamInfo& stream : std::span(info->videoSend, info->videoSendCount)) {
        if (stream.width != 0 && stream.height != 0) continue;
        stream.bitRate = stream.frameRate = stream.packetLoss = stream.delay = stream.jitter = 0;
    }
}

void NMXConfMediaManager::RefreshShareQos() {
    m_qos.shareCount = static_cast<uint32_t>(std::size(m_qos.share));
    if (AuxDataConfMang::GetInstance()->GetQosData(m_qos.share, &m_qos.shareCount) != SDKERR_SUCCESS) {
        m_qos.shareCount = 0;
    }
    // Readers walk the array by this count, so it is held to the capacity.
    m_qos.shareCount = std::min<uint32_t>(m_qos.shareCount, std::size(m_qos.share));
    m_qos.isShareValid = m_qos.shareCount != 0;
}

/// These values hold until RefreshShareQos reads new ones.
tagSDKERR NMXConfMediaManager::SetShareQosInfo(const QVOSDK::tagShareQosInfo* info) {
    if (!info) {
        LOG(Error) << "info is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    // OnTick rates the shares without refreshing them, so these values count in its next check
    // unless GetQosData runs before it.
    m_qos.isShareValid = 1;
    m_qos.shareCount = 1;
    COPY_FIELDS(m_qos.share[0], *info, packetLoss, delay, jitter);
    return SDKERR_SUCCESS;
}

// ---- Packets and connections ----

void NMXConfMediaManager::HandleRtcNotifyMediaStreamRecvPktNotify(const std::string&, uint64_t count) {
    const uint32_t silentSeconds = m_streams.HandlePacketCount(count);
    // The main room counts as alive only if it is connected and not silent. LanguageRejoin needs
    // the good news as well, so it is told before the return below.
    LanguageRejoin::Current().HandleMainRoomMedia(m_isConnected && silentSeconds == 0);
    if (silentSeconds == 0) return;
    LOG(Info) << "nostream notify ui audio quality bad";
    const QVOSDK::tagAudioQualityInfo quality{kWorstQuality, kWorstQuality};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_QUALITY>(0, 0, &quality);
}

void NMXConfMediaManager::HandleRtcNotifyConnectStateChange(SRTCConnStateTypes state,
                                                            SRTCConnChangeReason reason, const std::string&) {
    m_isConnected = StreamWatch::HandleConnectState(state, reason);
    if (m_isConnected) return;
    m_rooms.clear();
    tagQvoRtcDialogStreamInfo emptyQos{};
    // The network info arrives in an event of its own and not with the statistics. Clearing it
    // here would lose it until the next such event.
    CopyText(emptyQos.mediaNetworkInfo, m_qos.mediaNetworkInfo);
    m_qos = emptyQos;
}

void NMXConfMediaManager::HandleSubRoomConnectState(const std::string& roomId) {
    // From here on the room is missing from the sound checks and from GetQosData. An unknown id
    // changes nothing.
    m_rooms.erase(roomId);
}

void NMXConfMediaManager::HandleRtcNotifyMediaNetworkInfo(const sorvik::nmx::MediaNetworkInfo& info) {
    CopyText(m_qos.mediaNetworkInfo, info.transMode);
}

/// The engine's own rating. It only counts while the library does not rate the networks.
void NMXConfMediaManager::HandleRtcNotifyNetworkQuality(std::span<const SRTCQualityInfo> up,
                                                        std::span<const SRTCQualityInfo> down) {
    if (GetQualityReportSwitch()) return;
    const auto average = [](std::span<const SRTCQualityInfo> streams) {
        // A direction without streams gets the level of quality 0. Otherwise the division rounds
        // down: levels 3 and 4 give 7 / 2 = 3. If the other direction averages 2, the lower value
        // 2 is told.
        if (streams.empty()) return SignalLevelOf(0);
        uint32_t sum = 0;
        for (const SRTCQualityInfo& stream : streams) sum += SignalLevelOfEngine(stream.quality);
        return sum / static_cast<uint32_t>(streams.size());
    };
    m_networks.TellOwn(std::min(average(up), average(down)));
}

// ---- The networks of participants ----

void NMXConfMediaManager::HandleRecvPoorNetworkQuality(const OkoMsgData& msg) {
    if (IsSelfProvingEnabled()) {
        return LOG(Info) << "enableSelfProving is true, doesn't process netstatus recvfrom cms";
    }
    if (!GetQualityReportSwitch()) return;
    const auto* info = Payload<PoorNetworkQualityNotifyInfo>(msg);
    if (!info) return LOG(Error) << "pQualityInfo is nullptr";
    m_peers.HandleRecvPoorNetworkQuality(std::string(copying::TextOf(info->from)),
                                         {info->audio, info->video, info->share});
}

// ---- Settings ----

uint32_t NMXConfMediaManager::GetQualityReportSwitch() const {
    return GetSettings().qualityPromptEnable;
}

void NMXConfMediaManager::SetAudioQualityThreshold(const std::string& key, uint32_t value) {
    QualitySettings::Get().SetAudioCheck(key, value);
}

/// Sends a usage event: participants are told of poor networks from now on.
static void ReportBroadcastOn(const char* operType) {
    // The switch can be set outside a conference. A missing record or a handle of 0 then gives a
    // fixed text in place of the id.
    ConfInfoRecord* conf = CurrentConf();
    const bool isKnown = conf && conf->confHandle != 0;
    UtEventNotify::AddUtEventAppBroadcastPoorNetwork(isKnown ? conf->confStatus.confId : "unknow", operType);
}

static NMXConfMediaManager* CurrentManager() {
    IConference* conf = CurrentConference();
    return conf ? conf->GetNMXConfMediaMgr() : nullptr;
}

void NMXConfMediaManager::SetPoorNetworkQualityThreshold(const std::string& key, uint32_t value) {
    QualitySettings::Get().Set(key, value);
    // This key makes a running conference react at once. Other keys are just stored, which also
    // works without a conference.
    if (key != "qualityBroadcastToCMS") return;
    if (NMXConfMediaManager* manager = CurrentManager()) manager->m_own.HandleBroadcastSwitchChange();
}

void NMXConfMediaManager::SetPoorNetworkCmsSwitch(uint32_t enable) {
    uint32_t& current = QualitySettings::Get().enableQosBroadcast;
    LOG(Info) << "old_enableQosBroadcast=" << current << " new_enableQosBroadcast=" << enable;
    // A change from 0 to 1 sends the event; setting 1 again, or 0, does not. The comparison needs
    // the old value, so it comes before the assignment. The manager is told after it and finds the
    // new value.
    if (enable != 0 && enable != current) ReportBroadcastOn("confCtrlConfig");
    current = enable;
    if (NMXConfMediaManager* manager = CurrentManager()) manager->m_own.HandleBroadcastSwitchChange();
}

void NMXConfMediaManager::UpdateMediaStatusSwitch(uint32_t enable) {
    // The event goes out just when m_own reports the switch as newly on, but m_own is told to look
    // again in either case.
    if (m_own.SetMediaStatusSwitch(enable)) ReportBroadcastOn("confMngConfig");
    m_own.HandleBroadcastSwitchChange();
}
