#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "confctrl/media/NetworkLevels.h"
#include "confctrl/media/SpeakerWatch.h"
#include "confctrl/media/StreamWatch.h"
#include "qvo/capi/display_qos.h"
#include "rtc_sdk/records.h"

class IConference;

/// Watches the media of a conference on the RTC engine: the speakers, the quality of sound and pictures, and
/// whether they arrive at all. Logic thread only.
class RTCConfMediaManager {
public:
    explicit RTCConfMediaManager(IConference& conf);

    void Close() {}  ///< nothing to do: events come through the conference

    /// Participants may have spoken, or been seen, before they were in the list. Looks for them again.
    void HandleRtcNotifyAcitveSpeakerCache() {
        m_speakers.ReplayActiveSpeaker();
        m_streams.ReplayArrivedStreams();
    }

    void ResetNoStreamCount() { m_streams.ResetNoStreamCount(); }

    /// All statistics except those of shares, which this engine does not have.
    void GetQosData(tagQvoRtcDialogStreamInfo* info);

    // ---- What the engine reports ----
    void HandleRtcNotifyConnectStateChange(sorvik::rtc::SRTCConnStateTypes state,
                                           sorvik::rtc::SRTCConnChangeReason reason,
                                           const std::string& extra);
    void HandleRtcNotifyUserVolumeStats(std::span<const sorvik::rtc::SRTCVolumeInfo> volumes) {
        m_speakers.HandleVolumes(volumes);
    }
    void HandleRtcNotifyActiveSpeaker(const std::string& pid) { m_speakers.HandleActiveSpeaker(pid); }
    void HandleRtcNotifyAudioStats(std::span<const sorvik::rtc::SRTCLocalAudioStats> local,
                                   std::span<const sorvik::rtc::SRTCRemoteAudioStats> remote);
    void HandleRtcNotifyVideoStats(std::span<const sorvik::rtc::SRTCLocalVideoStats> local,
                                   std::span<const sorvik::rtc::SRTCRemoteVideoStats> remote);
    void HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t count) { m_streams.HandlePacketCount(count); }
    void HandleRtcNotifyStreamArrived(const std::string& pid) { m_streams.HandleStreamArrived(pid); }
    void HandleRtcNotifyHowlingDetected(uint32_t isHowling) { m_streams.HandleHowling(isHowling); }
    void HandleRtcNotifyNetworkQuality(std::span<const sorvik::rtc::SRTCQualityInfo> up,
                                       std::span<const sorvik::rtc::SRTCQualityInfo> down);

private:
    void LogLosses();
    uint32_t UserIdOf(const sorvik::rtc::SRTCRemoteVideoStats& measured) const;

    IConference& m_conf;
    SpeakerWatch m_speakers;
    StreamWatch m_streams;
    NetworkLevels m_networks;
    tagQvoRtcDialogStreamInfo m_qos{};
    std::optional<uint64_t> m_lossesLoggedAt;  // running time, in milliseconds
};
