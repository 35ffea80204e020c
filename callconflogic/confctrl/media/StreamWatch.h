#pragma once

#include <cstdint>
#include <set>
#include <span>
#include <string>

#include "qvo/capi/display_qos.h"

class IConference;

/// Watches whether media arrive, as far as both engines report that in the same way. Logic thread only.
class StreamWatch {
public:
    explicit StreamWatch(IConference& conf) : m_conf(conf) {}

    // ---- Pictures of participants, by userId ----
    void HandleStreamArrived(const std::string& mediaId);
    /// Tries again for participants who were not in the member list.
    void ReplayArrivedStreams();
    void PruneArrivedStreams(const std::set<uint32_t>& watched);
    /// Called with each measurement. An engine may report the first picture of a participant only once,
    /// although the user watches the participant again later. And the servers do not tell when a camera in
    /// the audience opens or closes.
    void HandleVideoStats(std::span<const tagQvoVideoStreamInfo> received);

    // ---- Packets ----
    /// `totalPacketCount` counts all packets, and comes every five seconds. Returns for how many seconds none
    /// have arrived.
    uint32_t HandlePacketCount(uint64_t totalPacketCount);
    uint32_t GetNoStreamSeconds() const { return m_noStreamTimes * kSecondsPerCount; }
    void ResetNoStreamCount() { m_noStreamTimes = 0; }

    /// Rejoins the conference if the connection is lost. Returns whether the measurements still hold.
    static bool HandleConnectState(uint32_t state, uint32_t reason);
    void HandleHowling(uint32_t isHowling) const;

private:
    static constexpr uint32_t kSecondsPerCount = 5;

    IConference& m_conf;
    std::set<std::string> m_pendingStreams;
    std::set<uint32_t> m_missingStreams;  // did not arrive in the last measurement, by userId
    uint32_t m_noStreamTimes = 0;
    uint64_t m_lastCountTime = 0;  // run time, in ms
};
