#pragma once

#include <cstdint>
#include <set>
#include <string>

class IConference;

/// Whether media arrive, as far as both engines tell it in the same way. Logic thread only.
class StreamWatch {
public:
    explicit StreamWatch(IConference& conf) : m_conf(conf) {}

    // ---- Pictures of others, by userId ----
    void HandleStreamArrived(const std::string& mediaId);
    /// Once more, for those who were not in the member list yet.
    void ReplayArrivedStreams();
    void PruneArrivedStreams(const std::set<uint32_t>& watched);

    // ---- Packets ----
    /// Takes the total of all packets, which comes every five seconds. Returns for how many seconds there
    /// have been none.
    uint32_t HandlePacketCount(uint64_t totalPacketCount);
    uint32_t GetNoStreamSeconds() const { return m_noStreamTimes * kSecondsPerCount; }
    void ResetNoStreamCount() { m_noStreamTimes = 0; }

    /// Joins the conference again when the connection is lost. Returns whether what was measured still holds.
    static bool HandleConnectState(uint32_t state, uint32_t reason);
    void HandleHowling(uint32_t isHowling) const;

private:
    static constexpr uint32_t kSecondsPerCount = 5;

    IConference& m_conf;
    std::set<std::string> m_pendingStreams;
    uint32_t m_noStreamTimes = 0;
};
