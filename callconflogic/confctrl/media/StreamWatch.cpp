/*
 * Follows whether media arrive and tells the application when that changes. Pictures that arrive
 * are kept as userIds in the conference's arrivedStreams; arrival events and measurements add to
 * it, pruning and measurements take away. Packet counts are compared with the one before to add up
 * the seconds of silence, and a lost connection starts a rejoin. The flag for missing media lives
 * in the rejoin state, so a recovery can still be told after a rejoin.
 */
#include "confctrl/media/StreamWatch.h"

#include <algorithm>

#include "confctrl/IConference.h"
#include "confctrl/NoStream.h"
#include "confctrl/media/QualityReport.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/room.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"

void StreamWatch::HandleStreamArrived(const std::string& mediaId) {
    const uint32_t userId = UserIdOfMedia(mediaId);
    if (userId == 0) {
        LOG(Warn) << "userId is invalid, 0";
        // A set, so an id that is reported twice waits only once.
        m_pendingStreams.insert(mediaId);
        return;
    }
    m_conf.GetConfDetail().arrivedStreams.insert(userId);
    LOG(Info) << "stream arrival " << userId;
    CallbackToQvosdkHelper::OnPicturesChanged(userId);
}

void StreamWatch::ReplayArrivedStreams() {
    // m_pendingStreams is emptied before the loop, because HandleStreamArrived puts ids that are
    // still unknown back into it.
    for (const std::string& mediaId : std::exchange(m_pendingStreams, {})) HandleStreamArrived(mediaId);
}

void StreamWatch::PruneArrivedStreams(const std::set<uint32_t>& watched) {
    std::set<uint32_t>& arrived = m_conf.GetConfDetail().arrivedStreams;
    // A copy to compare with, so the application is called only after the set is final.
    const std::set<uint32_t> before = arrived;
    std::erase_if(arrived, [&](uint32_t userId) { return !watched.contains(userId); });
    for (const uint32_t userId : before) {
        if (!arrived.contains(userId)) CallbackToQvosdkHelper::OnCameraInAudienceChanged(userId);
    }
}

void StreamWatch::HandleVideoStats(std::span<const tagQvoVideoStreamInfo> received) {
    std::set<uint32_t>& arrived = m_conf.GetConfDetail().arrivedStreams;
    const SortAudienceMap& audience = MemberLists::Get().audience;
    std::set<uint32_t> changed;
    std::set<uint32_t> missing;
    for (const tagQvoVideoStreamInfo& stream : received) {
        // An engine may also measure a watched video of which no picture arrives.
        if (stream.frameRate == 0) continue;
        // The measurement may be older than the application's present list of videos.
        const bool isWatched = CallbackToQvosdkHelper::GetVideoViewInfoByUserid(stream.userId).userId != 0;
        // insert tells whether the userId was new, so a picture that goes on arriving is not
        // reported again with each measurement.
        if (isWatched && arrived.insert(stream.userId).second) changed.insert(stream.userId);
    }
    for (const uint32_t userId : arrived) {
        const bool isReceived = std::ranges::count(received, userId, &tagQvoVideoStreamInfo::userId) != 0;
        // Only the audience can go missing here; for other participants this method keeps the
        // entry. The userIds are collected first, because erasing them here would break the loop
        // over arrived.
        if (!isReceived && audience.Find(userId)) missing.insert(userId);
    }
    // A picture that has just begun to arrive may be missing in one measurement.
    for (const uint32_t userId : missing) {
        // It takes two absences in a row: a userId received in measurement 1 and absent from 2 and
        // 3 is removed at 3. If it is back at 3, the replaced m_missingStreams no longer holds it
        // and the count starts anew.
        if (m_missingStreams.contains(userId) && arrived.erase(userId)) changed.insert(userId);
    }
    m_missingStreams = std::move(missing);
    for (const uint32_t userId : changed) CallbackToQvosdkHelper::OnPicturesChanged(userId);
}

/// Kept for all rooms, because an engine may go on counting in the next room.
static uint64_t g_totalPacketCount = 0;

uint32_t StreamWatch::HandlePacketCount(uint64_t totalPacketCount) {
    RejoinState& rejoinState = CurrentRejoin();
    const uint64_t now = VESK_GetSysRunTimeEx();
    // Any difference counts as packets, even a lower number after a counter has restarted. A total
    // of 0 counts as silence, whatever came before.
    if (std::exchange(g_totalPacketCount, totalPacketCount) != totalPacketCount && totalPacketCount != 0) {
        m_lastCountTime = now;
        m_noStreamTimes = 0;
        rejoinState.noStreamCount = 0;
        // Media may have been missing since before a rejoin.
        if (std::exchange(rejoinState.areMediaMissing, false)) {
            MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_NOSTREAM_RECOVER);
            oko_confctrl_nostream_notify(0);
            LOG(Info) << "no stream recover";
            NoStream::Current().NoStreamNotify(0);
        }
        return 0;
    }
    // An engine that could not run for a while brings all missed counts at once. They are taken for one.
    constexpr uint64_t kShortestMs = kSecondsPerCount * 1000 / 2;
    // Less than 2500 ms after the last count that was taken, nothing changes and the known seconds
    // are returned. m_lastCountTime stays as well, so a burst is measured from its first count.
    if (now - m_lastCountTime < kShortestMs) return GetNoStreamSeconds();
    m_lastCountTime = now;
    ++m_noStreamTimes;
    rejoinState.areMediaMissing = true;
    // Read after the increment, so the third silent count gives 15.
    const uint32_t seconds = GetNoStreamSeconds();
    LOG(Info) << "m_noStreamTimes = " << m_noStreamTimes << ", m_nostreamSecond = " << seconds
              << ", totalPacketCount = " << totalPacketCount;
    NoStream::Current().NoStreamNotify(seconds);
    return seconds;
}

bool StreamWatch::HandleConnectState(uint32_t state, uint32_t reason) {
    LOG_VALUES(Info, state, reason);
    if (state == sorvik::nmx::SRTC_CONN_CONNECTED) return true;
    // Other states only make the method return false; a rejoin needs both the failure and this
    // reason.
    if (state == sorvik::nmx::SRTC_CONN_FAILED && reason == sorvik::nmx::SRTC_CONN_REASON_LOST) {
        RejoinState& rejoinState = CurrentRejoin();
        // The application is told of the reconnecting before the rejoin begins, so this status
        // comes ahead of what the rejoin itself reports.
        rejoinState.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_MEDIA_LOST);
        rejoinState.RejoinConfByReconnect(REJOIN_MEDIA_LOST);
    }
    return false;
}

/// The application decides what to do about it.
void StreamWatch::HandleHowling(uint32_t isHowling) const {
    const ConfInfoRecord& info = m_conf.GetConfDetail();
    LOG_VALUES(Info, isHowling, info.confHandle);
    if (isHowling == 0 || info.confHandle == 0) return;
    // The interface is notified only while the microphone is open. With a closed one the howling
    // is just recorded, with 1 in place of 0.
    if (DeviceManager::GetInstance().m_micDetail.IsOpen()) {
        LOG(Info) << "howling attendee mute.";
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_HOWL_STATUS, static_cast<int>(isHowling));
        UtEventNotify::AddUtEventConfHowl(info.confStatus.confId, 0, "");
    } else {
        LOG(Info) << "conf mic mute already.";
        UtEventNotify::AddUtEventConfHowl(info.confStatus.confId, 1, "mic mute already");
    }
}
