#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "oko_commonlib/person_ids.h"
#include "qvo/capi/member_records.h"
#include "util/Copy.h"

class IConference;
struct ConfEngine;

/// The speakers, as a media engine hears them. The application is told of the loudest, and the watch policy
/// of the active speaker. Logic thread only.
class SpeakerWatch {
public:
    SpeakerWatch(IConference& conf, const ConfEngine& engine) : m_conf(conf), m_engine(engine) {}

    template <class Volume>
    void HandleVolumes(std::span<const Volume> volumes) {
        if (m_reportCount == kReportsPerRanking) return RankSpeakers();
        for (const Volume& speaker : volumes)
            m_volumes[EngineId(copying::TextOf(speaker.userId))] += speaker.volume;
        ++m_reportCount;
    }
    void HandleActiveSpeaker(const std::string& mediaId);
    /// Tries again if the active speaker was not in the member list.
    void ReplayActiveSpeaker();

    bool IsMainSpeaker(uint32_t userId) const;
    uint32_t GetMaxSpeakerUserId() const { return m_maxSpeakerUserId; }

private:
    static constexpr uint32_t kReportsPerRanking = 4;

    void RankSpeakers();
    tagQvoSpeakerInfoList LoudestSpeakers() const;
    void DealMaxSpeaker(const tagQvoSpeakerInfoList& speakers);

    IConference& m_conf;
    const ConfEngine& m_engine;
    std::map<EngineId, uint32_t> m_volumes;  // by the id in the engine, summed since the last ranking
    uint32_t m_reportCount = 0;
    std::vector<uint32_t> m_mainSpeakers;  // the loudest first, as last told
    uint32_t m_maxSpeakerUserId = 0;
    std::string m_pendingActiveSpeaker;
};
