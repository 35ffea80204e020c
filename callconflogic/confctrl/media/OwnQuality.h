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

/// How the user's own network does. Every two seconds all streams are judged. When some have been bad for a
/// while, or good again, the application is told, and the others through the server. Logic thread only.
class OwnQuality {
public:
    struct Measured {
        const std::map<std::string, RoomAudio>& rooms;
        std::span<const tagQvoShareStreamInfo> shares;
        uint32_t noStreamSeconds;
        const MediaQualityReport& provenVideo;  ///< by the media server, when that one measures
    };

    OwnQuality(IConference& conf, const SpeakerWatch& speakers);
    void Stop();  ///< what was about to be sent is decided on anew

    struct Told;
    /// For the next connection to the same conference, which may have to take it back.
    Told GetTold() const;
    void ContinueFrom(const Told& told);
    /// There are other people now, who have been told nothing.
    void ForgetOthers();

    void HandlePoorNetworkQualityCheck(const Measured& measured);

    /// The conference's own switch for telling the others. Returns whether it has just been turned on.
    bool SetMediaStatusSwitch(uint32_t enable);
    /// One of the switches has changed. With the last one off, the others are told that all is well.
    void HandleBroadcastSwitchChange();

private:
    struct Stream {
        bool exists = false;
        uint32_t quality = 0;
        UtStreamStats stats;
        uint32_t badCount = 0;  // bad samples, until so many good ones come in a row that it counts as good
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

    // One sample
    Network Sample(const Measured& measured, bool isSelfProving);
    static void Count(Medium& told, Medium& now);

    // What follows from it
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

    // Telling it
    void ReportToUI();
    void BroadcastToOthers(const Network& now, bool isRepeated);
    void BroadQualityToCMS(const CmsQualityReport& report) const;
    bool IsBroadcastOn() const;
    void ReportSignalLevel(uint32_t signalLevel, const Network& network);
    uint32_t SelfUserId() const;

    IConference& m_conf;
    const SpeakerWatch& m_speakers;

    Network m_told;                 // as the application was last told, with the counts of the last sample
    uint32_t m_broadcastAudio = 0;  // how sound and share were when the others were last told
    uint32_t m_broadcastShare = 0;
    bool m_isNoStreamTold = false;
    bool m_isAudioHeldBack = false;  // nobody was told of bad sound, as the user did not speak

    bool m_isFirstCheck = true;
    uint32_t m_shownQuality = 0;
    std::deque<uint32_t> m_recentQualities;  // since the shown one changed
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
