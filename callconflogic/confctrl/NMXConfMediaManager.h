#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "nmx_sdk/room.h"
#include "nmx_sdk/stats.h"
#include "qvo/result_codes.h"

namespace QVOSDK {
struct tagShareQosInfo;
}
struct tagQvoRtcDialogStreamInfo;
class IConference;

/// Watches the media of a conference on the NMX engine: who speaks, how good sound and pictures are, and
/// whether they arrive at all. Logic thread only.
class NMXConfMediaManager {
public:
    explicit NMXConfMediaManager(IConference& conf);
    ~NMXConfMediaManager();
    void Close();  ///< takes no more events

    void StartAudioQualityCheckTimer();
    void StopAudioQualityCheckTimer();
    void ResetNoStreamCount();
    bool IsStreamArrived(uint32_t userId) const;  ///< whether there is a picture of the user's video
    uint32_t GetQualityReportSwitch() const;      ///< whether the application is told of poor networks

    // ---- Settings and news that come with the attendee list ----
    void UpdateMediaStatusSwitch(uint32_t enable);  ///< tells the server of a poor network, in this conference
    /// Looks again for somebody who spoke before he was in the list.
    void HandleRtcNotifyAcitveSpeakerCache();

    void GetQosData(tagQvoRtcDialogStreamInfo* info);
    tagSDKERR SetShareQosInfo(const QVOSDK::tagShareQosInfo* info);

    // ---- Settings for all conferences. Keys as "notGood.packetLoss" ----
    static void SetAudioQualityThreshold(const std::string& key, uint32_t value);
    static void SetPoorNetworkQualityThreshold(const std::string& key, uint32_t value);
    static void SetPoorNetworkCmsSwitch(uint32_t enable);  ///< tells the server of a poor network

    // ---- What the engine reports ----
    void HandleRtcNotifyConnectStateChange(sorvik::nmx::SRTCConnStateTypes state,
                                           sorvik::nmx::SRTCConnChangeReason reason,
                                           const std::string& extra);
    void HandleSubRoomConnectState(const std::string& roomId);  ///< a room of a language is not connected
    void HandleRtcNotifyUserVolumeStats(std::span<const sorvik::nmx::SRTCVolumeInfo> volumes);
    void HandleRtcNotifyActiveSpeaker(const std::string& rtcUserId);
    void HandleRtcNotifyAudioStats(const std::string& roomId,
                                   std::span<const sorvik::nmx::SRTCLocalAudioStats> local,
                                   std::span<const sorvik::nmx::SRTCRemoteAudioStats> remote);
    void HandleRtcNotifyVideoStats(std::span<const sorvik::nmx::SRTCLocalVideoStats> local,
                                   std::span<const sorvik::nmx::SRTCRemoteVideoStats> remote);
    void HandleRtcNotifyMediaStreamRecvPktNotify(const std::string& roomId, uint64_t count);
    void HandleRtcNotifyStreamArrived(const std::string& rtcUserId);
    void HandleRtcNotifyHowlingDetected(uint32_t isHowling);
    void HandleRtcNotifyMediaNetworkInfo(const sorvik::nmx::MediaNetworkInfo& info);
    void HandleRtcNotifyNetworkQuality(std::span<const sorvik::nmx::SRTCQualityInfo> up,
                                       std::span<const sorvik::nmx::SRTCQualityInfo> down);
    void HandleRtcNotifyMrcDeviceStatus(const std::string& json);
    void HandleRtcNotifyMrcNetStatus(const std::string& json);
};
