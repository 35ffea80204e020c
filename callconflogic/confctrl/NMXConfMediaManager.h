#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <span>
#include <string>

#include "confctrl/media/MrcStatus.h"
#include "confctrl/media/NetworkLevels.h"
#include "confctrl/media/OwnQuality.h"
#include "confctrl/media/PeerQuality.h"
#include "confctrl/media/SpeakerWatch.h"
#include "confctrl/media/StreamWatch.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/stats.h"
#include "qvo/capi/display_qos.h"
#include "qvo/result_codes.h"

namespace QVOSDK {
struct tagAudioQualityInfo;
struct tagShareQosInfo;
}  // namespace QVOSDK
class IConference;

/// Watches the media of a conference on the NMX engine: the speakers, the quality of sound and pictures, and
/// whether they arrive at all. Logic thread only.
class NMXConfMediaManager {
public:
    explicit NMXConfMediaManager(IConference& conf);
    void Close();  ///< handles no more events

    /// Runs while the media room is joined, and checks the sound and the networks.
    void StartAudioQualityCheckTimer();
    void StopAudioQualityCheckTimer();
    void ResetNoStreamCount() { m_streams.ResetNoStreamCount(); }
    void ForgetOthers() {  ///< the next conference has other participants
        m_own.ForgetOthers();
        m_peers.ForgetOthers();
        m_mrc.ForgetOthers();
    }
    /// If a participant is not watched any more, the next picture counts as the first again.
    void PruneArrivedStreams(const std::set<uint32_t>& watched) { m_streams.PruneArrivedStreams(watched); }
    uint32_t GetQualityReportSwitch() const;  ///< whether the application is told of poor networks

    // ---- What comes with the attendee list ----
    /// Whether the server is told of a poor network, in this conference.
    void UpdateMediaStatusSwitch(uint32_t enable);
    /// Participants may have spoken, or been seen, before they were in the list. Looks for them again.
    void HandleRtcNotifyAcitveSpeakerCache() {
        m_speakers.ReplayActiveSpeaker();
        m_streams.ReplayArrivedStreams();
    }

    void GetQosData(tagQvoRtcDialogStreamInfo* info);
    tagSDKERR SetShareQosInfo(const QVOSDK::tagShareQosInfo* info);

    // ---- Settings for all conferences. Keys as "notGood.packetLoss" ----
    static void SetAudioQualityThreshold(const std::string& key, uint32_t value);
    static void SetPoorNetworkQualityThreshold(const std::string& key, uint32_t value);
    static void SetPoorNetworkCmsSwitch(uint32_t enable);  ///< whether the server is told of a poor network

    // ---- What the engine reports ----
    void HandleRtcNotifyConnectStateChange(sorvik::nmx::SRTCConnStateTypes state,
                                           sorvik::nmx::SRTCConnChangeReason reason,
                                           const std::string& extra);
    void HandleSubRoomConnectState(const std::string& roomId);  ///< the room is not connected any more
    void HandleRtcNotifyUserVolumeStats(std::span<const sorvik::nmx::SRTCVolumeInfo> volumes) {
        m_speakers.HandleVolumes(volumes);
    }
    void HandleRtcNotifyActiveSpeaker(const std::string& pid) { m_speakers.HandleActiveSpeaker(pid); }
    void HandleRtcNotifyAudioStats(const std::string& roomId,
                                   std::span<const sorvik::nmx::SRTCLocalAudioStats> local,
                                   std::span<const sorvik::nmx::SRTCRemoteAudioStats> remote);
    void HandleRtcNotifyVideoStats(std::span<const sorvik::nmx::SRTCLocalVideoStats> local,
                                   std::span<const sorvik::nmx::SRTCRemoteVideoStats> remote);
    void HandleRtcNotifyMediaStreamRecvPktNotify(const std::string& roomId, uint64_t count);
    void HandleRtcNotifyStreamArrived(const std::string& pid) { m_streams.HandleStreamArrived(pid); }
    void HandleRtcNotifyHowlingDetected(uint32_t isHowling) { m_streams.HandleHowling(isHowling); }
    void HandleRtcNotifyMediaNetworkInfo(const sorvik::nmx::MediaNetworkInfo& info);
    void HandleRtcNotifyNetworkQuality(std::span<const sorvik::nmx::SRTCQualityInfo> up,
                                       std::span<const sorvik::nmx::SRTCQualityInfo> down);
    void HandleRtcNotifyMrcDeviceStatus(const std::string& json) { MrcStatus::HandleDeviceStatus(json); }
    void HandleRtcNotifyMrcNetStatus(const std::string& json) { m_mrc.HandleNetStatus(json); }

private:
    void OnTick();
    void HandleAudioQualityCheck();
    void ReportAudioQuality(const QVOSDK::tagAudioQualityInfo& quality, const tagQvoAudioStreamInfo* send,
                            const tagQvoAudioStreamInfo* recv);
    void ReportFreezing();
    void RefreshShareQos();
    void HandleRecvPoorNetworkQuality(const OkoMsgData& msg);
    bool CompleteRemoteStream(const sorvik::nmx::SRTCRemoteVideoStats& measured,
                              tagQvoVideoStreamInfo& stream) const;

    static const MsgRow<NMXConfMediaManager> kMessages[];

    IConference& m_conf;
    SpeakerWatch m_speakers;
    StreamWatch m_streams;
    NetworkLevels m_networks;
    PeerQuality m_peers;
    MrcStatus m_mrc;
    OwnQuality m_own;

    std::map<std::string, RoomAudio> m_rooms;
    bool m_isConnected = true;          // to the conference's own room
    tagQvoRtcDialogStreamInfo m_qos{};  // without the sound

    LogicTimer m_audioQualityCheckTimer;
    uint32_t m_tickCount = 0;
    uint32_t m_audioSendBadCount = 0;
    uint32_t m_audioRecvBadCount = 0;
    bool m_isFreezing = false;
    uint32_t m_freezeTickCount = 0;

    MsgTable<NMXConfMediaManager> m_messages;
};
