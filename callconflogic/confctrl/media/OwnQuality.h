#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <span>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "oko_confctrl/request_records.h"
#include "qvo/capi/display_qos.h"
#include "telemetry/UtEventParams.h"

class IConference;
class SpeakerWatch;

/// What the engine has measured of the sound in one room.
struct RoomAudio {
    uint32_t sendCount = 0;
    tagQvoAudioStreamInfo send[3] = {};
    uint32_t recvCount = 0;
    tagQvoAudioStreamInfo recv[17] = {};

    std::span<const tagQvoAudioStreamInfo> Sent() const { return {send, sendCount}; }
    std::span<const tagQvoAudioStreamInfo> Received() const { return {recv, recvCount}; }
};

/// Rates the user's own network, from all streams, every two seconds. If some have been bad for a while, or
/// are good again, the application is told, and the other participants through the server. Logic thread only.
class OwnQuality {
public:
    struct Measured {
        const std::map<std::string, RoomAudio>& rooms;
        std::span<const tagQvoShareStreamInfo> shares;
        uint32_t noStreamSeconds;
        const MediaQualityReport& serverMeasuredVideo;  ///< measured by the media server, if it does so
    };

    OwnQuality(IConference& conf, const SpeakerWatch& speakers);
    void Stop();  ///< drops a report that was not sent yet; the next check decides again

    struct Told;
    /// What was reported. The next connection to the same conference may have to take it back.
    Told GetTold() const;
    void ContinueFrom(const Told& told);
    /// The next conference has other participants, to whom nothing was reported.
    void ForgetOthers();

    void HandlePoorNetworkQualityCheck(const Measured& measured);

    /// The conference's own switch for reports to other participants. Returns whether it has just been turned
    /// on.
    bool SetMediaStatusSwitch(uint32_t enable);
    /// One of the switches has changed. If all are off now, the other participants are told that the network
    /// is good.
    void HandleBroadcastSwitchChange();

private:
    struct Stream {
        bool exists = false;
        uint32_t quality = 0;
        UtStreamStats stats;
        // The number of bad samples since the stream last counted as good. That takes several good samples in
        // a row.
        uint32_t badCount = 0;
        uint32_t goodCount = 0;
    };
    struct Medium {
        Stream send;
        Stream recv;
    };
    struct Network {
        Medium audio;
        Medium video;
        Medium share;
    };
    using Direction = Stream Medium::*;

    // ---- One sample ----
    Network Sample(const Measured& measured, bool isSelfProving);
    static void Count(Medium& told, Medium& now);

    // ---- What follows from it ----
    uint32_t ReasonToBroadcast(const Network& now) const;
    uint32_t ReasonToReport(const Network& now, bool isSelfProving, uint32_t noStreamSeconds);
    void ShowSignalLevel(const Network& now);
    bool IsQualityLevelChangeStable(uint32_t quality);
    void TrimCounts(bool isSelfProving);

    bool IsLocalNetWorkQualityBad() const;
    bool IsOneStreamBad(Direction direction, bool withVideo) const;
    bool IsOneStreamContinueBad(Direction direction, bool withVideo) const;
    bool IsOneStreamBadByPerformance(Direction direction) const;
    bool IsAllStreamContineNormal(bool withVideo) const;
    template <class Test>
    bool AnyOf(bool withVideo, Test test) const;

    // ---- Reports ----
    void ReportToUI();
    void ReportToParticipants(const Network& now, bool isRepeated);
    void BroadQualityToCMS(const CmsQualityReport& report) const;
    bool IsBroadcastOn() const;
    void ReportSignalLevel(uint32_t signalLevel, const Network& network);
    uint32_t SelfUserId() const;

    IConference& m_conf;
    const SpeakerWatch& m_speakers;

    Network m_told;                 // as the application was last told, with the counts of the last sample
    uint32_t m_broadcastAudio = 0;  // the quality of sound and share when the participants were last told
    uint32_t m_broadcastShare = 0;
    bool m_isNoStreamTold = false;
    // Bad sound was not reported, because the user did not speak.
    bool m_isBadAudioUnreported = false;

    bool m_isFirstCheck = true;
    uint32_t m_shownQuality = 0;
    std::deque<uint32_t> m_recentQualities;  // since the shown quality changed
    uint32_t m_reportedSignalLevel = 0;
    uint64_t m_signalLevelTime = 0;

    uint32_t m_mediaStatusSwitch = 0;
    CmsQualityReport m_prepared{};
    CmsQualityReport m_sent{};
    LogicTimer m_broadcastTimer;
};

struct OwnQuality::Told {
    Network network;
    uint32_t broadcastAudio = 0;
    uint32_t broadcastShare = 0;
    bool isNoStreamTold = false;
    CmsQualityReport sent{};
};
