/*
 * Turns network quality reports about other participants into a warning for the application and a
 * level beside each picture. A report whose sender has no userId yet waits in m_unknownSenders,
 * where ReplayUnknownSenders tries it again; one with a userId goes through Handle to the level.
 * Bad levels are remembered in m_badUsers, and the timer restores those whose senders have fallen
 * silent.
 */
#include "confctrl/media/PeerQuality.h"

#include <vector>

#include "confctrl/media/QualityReport.h"
#include "confctrl/media/QualitySettings.h"
#include "oko_os_adapter/vesk.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

constexpr uint32_t kRecoverInterval = 5000;  // milliseconds
constexpr uint32_t kMaxRetries = 3;
// Counts senders, not retries of one sender. With ten waiting, the first eight by id use up their
// three ticks before the other two get a turn, unless some are resolved sooner.
constexpr size_t kRetriesPerTick = 8;

/// Bad shares affect every participant. Bad pictures only count if the user has them in the large window, and
/// bad sound only from the main speaker.
bool IsNeedReportQos2UI(const std::string& from, uint32_t userId, const CmsQualityReport& quality) {
    if (IsSelfProvingEnabled()) return true;
    bool isNeeded = false;
    const auto addReason = [&](bool applies, const char* logText) {
        if (applies) LOG(Info) << logText;
        isNeeded |= applies;
    };
    const uint32_t maxSpeaker = CallbackToQvosdkHelper::GetMaxSpeakerUserId();
    LOG(Info) << "pQualityInfo->from = " << from << ", fromUserId = " << userId
              << ", maxSpeakerUserId = " << maxSpeaker;
    // Handle has already returned for a userId of 0, so a window or main speaker of 0 matches
    // nobody.
    const bool isInLargeWindow = CallbackToQvosdkHelper::GetMajorVideoInfo().userId == userId;
    addReason(quality.share.status >= kBadQuality, "shareStatus is bad");
    addReason(quality.video.status >= kBadQuality && isInLargeWindow, "videoStatus is bad");
    addReason(quality.audio.status >= kBadQuality && userId == maxSpeaker, "audioStatus is bad");
    return isNeeded;
}

}  // namespace

// The callback captures this. The timer is the last member and so is destroyed first, before the
// maps that the callback uses.
PeerQuality::PeerQuality()
    : m_recoverTimer("NMXConfMediaManager::HandleCmsBroadQos", [this] { HandleCmsBroadBadRecover(); }) {}

// The old times are kept, so silence counts from the last bad report and not from this call.
void PeerQuality::ContinueFrom(const BadUsers& badUsers) {
    m_badUsers = badUsers;
    if (!m_badUsers.empty()) m_recoverTimer.StartRepeating(kRecoverInterval);
}

void PeerQuality::ForgetOthers() {
    m_unknownSenders.clear();
    m_badUsers.clear();
    m_recoverTimer.Stop();
    CallbackToQvosdkHelper::ClearVideoQualityLevels();
}

void PeerQuality::HandleRecvPoorNetworkQuality(const std::string& from, const CmsQualityReport& quality) {
    // A handled report removes the older one waiting from the same sender, which would otherwise
    // overwrite the newer level at a later tick.
    if (Handle(from, quality)) return ForgetUnknownSender(from);
    LOG(Warn) << "confctrl userlist aren't exist!";
    // Replaces a waiting report and puts retryCount back to 0, so the new one gets three tries of
    // its own.
    m_unknownSenders[from] = {.quality = quality};
}

/// False if the sender is in no list yet.
bool PeerQuality::Handle(const std::string& from, const CmsQualityReport& quality) {
    const uint32_t userId = UserIdOfMedia(from);
    if (userId == 0) return false;
    // Own reports count as handled, so they are neither shown nor kept for a retry.
    if (userId == CallbackToQvosdkHelper::GetSelfUserId()) {
        LOG(Info) << "pQualityInfo->from = " << from << ", fromUserId = " << userId
                  << ", localUserId = " << userId;
        return true;
    }
    if (IsNeedReportQos2UI(from, userId, quality)) TellPoorNetwork(userId, false, quality);
    HandleCmsBroadQos(userId, WorstStatus(quality));
    return true;
}

void PeerQuality::ReplayUnknownSenders() {
    std::erase_if(m_unknownSenders, [](const auto& entry) { return entry.second.retryCount >= kMaxRetries; });
    // Copies, because handling a report erases from m_unknownSenders, which would break a loop
    // over the map and the reference to its key.
    std::vector<std::pair<std::string, CmsQualityReport>> retried;
    for (auto& [from, sender] : m_unknownSenders) {
        if (retried.size() == kRetriesPerTick) {
            LOG(Warn) << "m_unNotifyUIQosUser cache is larger size=" << m_unknownSenders.size();
            break;
        }
        ++sender.retryCount;
        retried.emplace_back(from, sender.quality);
    }
    for (const auto& [from, quality] : retried) {
        if (Handle(from, quality)) ForgetUnknownSender(from);
    }
}

// ---- The levels beside the pictures. A bad one ends with a better report, or after long silence ----

void PeerQuality::HandleCmsBroadQos(uint32_t userId, uint32_t quality) {
    CallbackToQvosdkHelper::OnVideoNetQualityChanged(userId, SignalLevelOf(quality));
    // In this mode nobody is newly entered as bad, so the timer does not restore the level told
    // above.
    if (IsSelfProvingEnabled()) return;
    if (quality >= kBadQuality) {
        m_badUsers[userId] = VESK_GetSysRunTimeEx();
        if (!m_recoverTimer.IsRunning()) m_recoverTimer.StartRepeating(kRecoverInterval);
    } else {
        // Status 1 also ends a bad period, although its level is 3 and not 4.
        m_badUsers.erase(userId);
        if (m_badUsers.empty()) m_recoverTimer.Stop();
    }
}

void PeerQuality::HandleCmsBroadBadRecover() {
    const uint64_t now = VESK_GetSysRunTimeEx();
    // Twice the repeat time, in milliseconds: 300 seconds give 600000, so one lost repeat does not
    // restore the level. Widened to 64 bits first, as the product may exceed 32 bits.
    const uint64_t maxSilence = uint64_t{QualitySettings::Get().repeatReportOfDuration} * 2000;
    std::erase_if(m_badUsers, [&](const auto& entry) {
        const auto& [userId, lastBadTime] = entry;
        if (now - lastBadTime <= maxSilence) return false;
        LOG(Info) << "OnVideoNetQualityChanged: Force recover bad qos id:" << userId
                  << " size=" << m_badUsers.size();
        CallbackToQvosdkHelper::OnVideoNetQualityChanged(userId, SignalLevelOf(0));
        return true;
    });
    if (m_badUsers.empty()) m_recoverTimer.Stop();
}
