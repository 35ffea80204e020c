#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "rtc_sdk/records.h"

struct tagQvoRtcDialogStreamInfo;
class IConference;

/// Watches the media of a conference on the RTC engine: who speaks, how good sound and pictures are, and
/// whether they arrive at all. Logic thread only.
class RTCConfMediaManager {
public:
    explicit RTCConfMediaManager(IConference& conf);
    ~RTCConfMediaManager();
    void Close();                                 ///< takes no more events
    bool IsStreamArrived(uint32_t userId) const;  ///< whether there is a picture of the user's video

    void GetQosData(tagQvoRtcDialogStreamInfo* info);

    // ---- What the engine reports ----
    void HandleRtcNotifyConnectStateChange(sorvik::rtc::SRTCConnStateTypes state,
                                           sorvik::rtc::SRTCConnChangeReason reason,
                                           const std::string& extra);
    void HandleRtcNotifyUserVolumeStats(std::span<const sorvik::rtc::SRTCVolumeInfo> volumes);
    void HandleRtcNotifyActiveSpeaker(const std::string& rtcUserId);
    void HandleRtcNotifyAudioStats(std::span<const sorvik::rtc::SRTCLocalAudioStats> local,
                                   std::span<const sorvik::rtc::SRTCRemoteAudioStats> remote);
    void HandleRtcNotifyVideoStats(std::span<const sorvik::rtc::SRTCLocalVideoStats> local,
                                   std::span<const sorvik::rtc::SRTCRemoteVideoStats> remote);
    void HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t count);
    void HandleRtcNotifyStreamArrived(const std::string& rtcUserId);
    void HandleRtcNotifyHowlingDetected(uint32_t isHowling);
    void HandleRtcNotifyNetworkQuality(std::span<const sorvik::rtc::SRTCQualityInfo> up,
                                       std::span<const sorvik::rtc::SRTCQualityInfo> down);
};
