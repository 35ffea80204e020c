/*
 * Ranks speakers by volume and passes up to two of the loudest to the conference's ConfSpeakers,
 * and passes the active speaker to the watch policy. HandleVolumes sums the volumes per engine id;
 * every fifth call has LoudestSpeakers rank them and DealMaxSpeaker compare the result with the
 * last one, and then a new sum starts. An active speaker without a userId waits in
 * m_pendingActiveSpeaker until a replay finds one or another id takes its place.
 */
#include "confctrl/media/SpeakerWatch.h"

#include <algorithm>

#include "confctrl/ConfEngine.h"
#include "confctrl/ConfSpeakers.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "confctrl/media/QualityReport.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo_utils/public_util.h"

namespace {

constexpr uint32_t kMinSpeechVolume = 80;  // sum of the reports; a lower one is not speech
constexpr uint32_t kMainSpeakers = 2;
// Speakers are ranked at every fifth report, by the sum of the four reports before it.
constexpr uint32_t kVolumeReports = 5;

/// The id contains the kind of device.
int32_t DeviceTypeOf(std::string_view rtcUserId) {
    // Searched in the order below and with exact case; an id that contains none of the names gives
    // 11.
    const auto has = [&](std::string_view name) { return rtcUserId.find(name) != rtcUserId.npos; };
    return has("mobile") ? 1 : has("pad") ? 2 : has("desktop") ? 0 : 11;
}

}  // namespace

// ---- The loudest speakers ----

void SpeakerWatch::RankSpeakers() {
    // The ranking must come before the sums are cleared. The report that triggers it is not added
    // to any sum.
    DealMaxSpeaker(LoudestSpeakers());
    m_reportCount = 0;
    m_volumes.clear();
}

tagQvoSpeakerInfoList SpeakerWatch::LoudestSpeakers() const {
    std::vector<std::pair<EngineId, uint32_t>> ranking(m_volumes.begin(), m_volumes.end());
    const auto loudestFirst = [](const auto& speaker) {
        // Inverting the volume puts the largest first: 300 sorts before 120. Equal volumes are
        // ordered by id, so they cannot swap places between rankings and look like a change.
        return std::pair(~speaker.second, std::string_view(speaker.first));
    };
    std::ranges::sort(ranking, {}, loudestFirst);

    tagQvoSpeakerInfoList list{};
    uint32_t count = 0;
    for (const auto& [rtcUserId, volume] : ranking) {
        // The ranking is sorted, so nobody after the first quiet speaker can be loud enough.
        if (volume < kMinSpeechVolume || count == std::size(list.speakers)) break;
        uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
        if (userId == 0) userId = MemberLists::Get().audience.FindUserIdByRtcUserId(rtcUserId);
        tagQvoMemberInfo member{};
        const bool isPresent = GetMemberOrAudienceInfo(userId, &member) && member.state == 0;
        // A skipped speaker takes no place in the list, so the next loudest moves up.
        if (!isPresent) continue;
        tagQvoSpeakerInfo& speaker = list.speakers[count++];
        speaker.userId = userId;
        speaker.clientDeviceType = DeviceTypeOf(rtcUserId);
        speaker.volume = volume / kVolumeReports;
        CopyText(speaker.number, rtcUserId);
        COPY_FIELDS(speaker, member, name, aliasCN, aliasEN);
    }
    // More entries may be filled than are counted; DealMaxSpeaker reads only the first speakerSize
    // of them.
    list.speakerSize = std::min(count, kMainSpeakers);
    return list;
}

void SpeakerWatch::DealMaxSpeaker(const tagQvoSpeakerInfoList& speakers) {
    const std::span loudest(speakers.speakers, speakers.speakerSize);
    const uint32_t maxSpeaker = loudest.empty() ? 0 : loudest.front().userId;
    if (maxSpeaker != 0 && maxSpeaker != m_maxSpeakerUserId) {
        LOG(Info) << "name = " << commonutil::PublicUtil::FilterSensitiveWord(loudest.front().name);
    }
    m_maxSpeakerUserId = maxSpeaker;

    std::vector<uint32_t> mainSpeakers;
    for (const tagQvoSpeakerInfo& speaker : loudest) mainSpeakers.push_back(speaker.userId);
    // The order counts: if 7 and 9 become 9 and 7, that is a change, while a different volume
    // alone is not. An empty list after a filled one is a change too, so the end of speech is
    // told.
    const bool isChanged = mainSpeakers != m_mainSpeakers;
    m_mainSpeakers = std::move(mainSpeakers);

    // After a move into another conference the application knows of no speakers, even if the same
    // participants speak there.
    const bool isFirstReport = maxSpeaker != 0 && !m_conf.GetConfSpeakers().HasToldSpeakers();
    if (!isChanged && !isFirstReport) return;

    m_conf.GetConfSpeakers().TellSpeakers(static_cast<int>(m_engine.confHandle()), 0, speakers);
}

bool SpeakerWatch::IsMainSpeaker(uint32_t userId) const {
    return std::ranges::count(m_mainSpeakers, userId) > 0;
}

// ---- The active speaker ----

void SpeakerWatch::HandleActiveSpeaker(const std::string& mediaId) {
    LOG(Info) << "userId: " << mediaId;
    IConfPolicy* policy = m_conf.GetConfPolicy();
    // Without a policy the id is dropped and not kept for a replay.
    if (!policy) return;
    const uint32_t userId = UserIdOfMedia(mediaId);
    if (userId == 0) {
        LOG(Warn) << "userId is invalid, 0";
        m_pendingActiveSpeaker = mediaId;
        return;
    }
    // Also drops an older id that still waits, which would otherwise replace this newer speaker at
    // the next replay.
    m_pendingActiveSpeaker.clear();
    policy->HandleRtcFloorAttendeeInfo(userId);
}

void SpeakerWatch::ReplayActiveSpeaker() {
    if (m_pendingActiveSpeaker.empty()) return;
    LOG(Info) << "m_lastActiveSpeakerId: " << m_pendingActiveSpeaker;
    // A copy, because the call changes the original.
    HandleActiveSpeaker(std::string(m_pendingActiveSpeaker));
}
