/*
 * Declares the static handlers through which events of the RTC engine enter the conference logic.
 * Since there is no instance and no stored state, each call finds its receiver anew, and an event
 * that arrives after the conference has ended finds none.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "rtc_sdk/records.h"

// A forward declaration is enough, because the record is passed by reference here.
struct tagQvoMediaSiteInfo;

/// Handles the RTC engine's events on the logic thread. Passes them to the current conference, to its media
/// manager, or to the component that the event is about. Without a conference most events are dropped. Texts
/// and records are valid during the call only.
class RTCNotifyImpl {
public:
    // Ignored if the room has been left already. The user id is not used.
    static void HandleRtcNotifyJoinRoomSuccess(const std::string& roomId, const std::string& userId,
                                               const tagQvoMediaSiteInfo& site);
    static void HandleRtcNotifyJoinRoomFailure(uint32_t error, const std::string& reason);
    // Leaving is noted even without a current conference; the statistics are not used.
    static void HandleRtcNotifyLeaveRoom(sorvik::rtc::SRTCLeaveReason reason,
                                         const sorvik::rtc::SRTCStatsInfo& stats);
    static void HandleRtcNotifyConnectStateChange(sorvik::rtc::SRTCConnStateTypes state,
                                                  sorvik::rtc::SRTCConnChangeReason reason,
                                                  const std::string& extra);

    static void HandleRtcNotifyVideoStats(std::span<const sorvik::rtc::SRTCLocalVideoStats> local,
                                          std::span<const sorvik::rtc::SRTCRemoteVideoStats> remote);
    static void HandleRtcNotifyAudioStats(std::span<const sorvik::rtc::SRTCLocalAudioStats> local,
                                          std::span<const sorvik::rtc::SRTCRemoteAudioStats> remote);
    // A receiver gets the volume of each user but not totalVolume.
    static void HandleRtcNotifyUserVolumeStats(std::span<const sorvik::rtc::SRTCVolumeInfo> volumes,
                                               uint32_t totalVolume);
    static void HandleRtcNotifyNetworkQuality(std::span<const sorvik::rtc::SRTCQualityInfo> up,
                                              std::span<const sorvik::rtc::SRTCQualityInfo> down);
    static void HandleRtcNotifyMediaStreamRecvPktNotify(uint64_t count);
    static void HandleRtcNotifyStreamArrived(const std::string& userId);
    static void HandleRtcNotifyActiveSpeaker(const std::string& userId);

    // The result is ignored in both howling handlers, since the kind of event already says whether
    // howling began or ended.
    static void HandleRtcNotifyHowlingUpDetected(uint32_t result);
    static void HandleRtcNotifyHowlingDownDetected(uint32_t result);
    // This and the level and camera events below are passed on without a joined room, unlike the
    // howling events above.
    static void HandleRtcNotifyVoiceDetect();
    static void HandleRtcNotifyMicInputLevelChanged(uint32_t level);
    static void HandleRtcNotifySpkOutputLevelChanged(uint32_t level);
    static void HandleRtcNotifyCameraStatus(uint32_t errorCode, uint32_t isPreview);
};
