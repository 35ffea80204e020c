#include "confctrl/RTCConfMediaManager.h"

#include <algorithm>
#include <vector>

#include "confctrl/ConfEngine.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "confctrl/media/QualitySettings.h"
#include "confctrl/media/StreamStats.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_os_adapter/vesk.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "util/Log.h"

using namespace sorvik::rtc;

RTCConfMediaManager::RTCConfMediaManager(IConference& conf)
    : m_conf(conf), m_speakers(conf, kRtcEngine), m_streams(conf) {}

void RTCConfMediaManager::GetQosData(tagQvoRtcDialogStreamInfo* info) {
    *info = m_qos;
}

void RTCConfMediaManager::HandleRtcNotifyConnectStateChange(SRTCConnStateTypes state,
                                                            SRTCConnChangeReason reason, const std::string&) {
    if (!StreamWatch::HandleConnectState(state, reason)) m_qos = {};
}

// ---- Statistics ----

void RTCConfMediaManager::HandleRtcNotifyAudioStats(std::span<const SRTCLocalAudioStats> local,
                                                    std::span<const SRTCRemoteAudioStats> remote) {
    CopyAudioStats(m_qos.audioSend, m_qos.audioSendCount, local);
    CopyAudioStats(m_qos.audioRecv, m_qos.audioRecvCount, remote);
    LogLosses();
}

void RTCConfMediaManager::LogLosses() {
    constexpr uint32_t kManyLosses = 10;  // percent
    constexpr uint64_t kPause = 10000;    // milliseconds
    const auto worst = [](const auto& streams, uint32_t count) {
        uint32_t loss = 0;
        for (uint32_t i = 0; i < count; ++i) loss = std::max(loss, streams[i].packetLoss);
        return loss;
    };
    const uint32_t sent =
        std::max(worst(m_qos.audioSend, m_qos.audioSendCount), worst(m_qos.videoSend, m_qos.videoSendCount));
    const uint32_t received =
        std::max(worst(m_qos.audioRecv, m_qos.audioRecvCount), worst(m_qos.videoRecv, m_qos.videoRecvCount));
    if (std::max(sent, received) <= kManyLosses) return;
    const uint64_t now = VESK_GetSysRunTimeEx();
    if (m_lossesLoggedAt && now - *m_lossesLoggedAt < kPause) return;
    m_lossesLoggedAt = now;
    LOG(Info) << "the network loses packets: " << sent << " % of those sent, " << received
              << " % of those received";
}

void RTCConfMediaManager::HandleRtcNotifyVideoStats(std::span<const SRTCLocalVideoStats> local,
                                                    std::span<const SRTCRemoteVideoStats> remote) {
    static constexpr char kCodec[] = "H264";
    CopyVideoStats(m_qos.videoSend, m_qos.videoSendCount, local, "local",
                   [own = OwnNames()](const SRTCLocalVideoStats&, tagQvoVideoStreamInfo& stream) {
                       CopyText(stream.codecName, kCodec);
                       CopyText(stream.name, own.name);
                       return true;
                   });
    CopyVideoStats(m_qos.videoRecv, m_qos.videoRecvCount, remote, "remote",
                   [this](const SRTCRemoteVideoStats& measured, tagQvoVideoStreamInfo& stream) {
                       stream.userId = UserIdOf(measured);
                       if (stream.userId == 0) return false;
                       const auto member = PresentMember(stream.userId);
                       if (!member) return false;
                       CopyText(stream.codecName, kCodec);
                       CopyText(stream.name, member->name);
                       return true;
                   });
    m_streams.HandleVideoStats({m_qos.videoRecv, m_qos.videoRecvCount});
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY>(0, 0, &m_qos);
}

/// The picture of the speaker comes without a participant's id.
uint32_t RTCConfMediaManager::UserIdOf(const SRTCRemoteVideoStats& measured) const {
    const EngineId rtcUserId(copying::TextOf(measured.userId));
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    IConfPolicy* policy = m_conf.GetConfPolicy();
    return userId != 0 || !policy ? userId : policy->GetZeroUserId();
}

// ---- The engine's rating of the networks ----

void RTCConfMediaManager::HandleRtcNotifyNetworkQuality(std::span<const SRTCQualityInfo> up,
                                                        std::span<const SRTCQualityInfo> down) {
    if (!up.empty()) {
        uint32_t sum = 0;
        for (const SRTCQualityInfo& stream : up) sum += SignalLevelOfEngine(stream.quality);
        m_networks.TellOwn(sum / static_cast<uint32_t>(up.size()));
    }

    constexpr char kActiveSpeaker[] = "0";  // the speaker has a separate window
    IConfPolicy* policy = m_conf.GetConfPolicy();
    const uint32_t speaker = policy ? policy->GetZeroUserId() : 0;
    std::vector<tagQvoWndNetQuality> windows;
    const auto add = [&](const std::string& watchedAs, const SRTCQualityInfo& stream) {
        const QvoWindowHandle render = RTCAdaptor::RtcGetViewByUserId(watchedAs);
        if (render == 0 || std::ranges::count(windows, render, &tagQvoWndNetQuality::render)) return;
        windows.push_back({0, SignalLevelOfEngine(stream.quality), render});
    };
    for (const SRTCQualityInfo& stream : down.first(std::min<size_t>(down.size(), QVO_MAX_REMOTE_VIDEOS))) {
        const EngineId userId(copying::TextOf(stream.userId));
        add(userId, stream);
        const bool isSpeaker =
            speaker != 0 && ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(userId) == speaker;
        if (isSpeaker) add(kActiveSpeaker, stream);
    }
    m_networks.TellWindows(windows);
}
