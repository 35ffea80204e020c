#include "confctrl/NMXWatchPolicy.h"

#include <algorithm>
#include <set>
#include <utility>

#include "confctrl/ConfSpeakers.h"
#include "confctrl/IConference.h"
#include "confctrl/NMXConfMediaManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/People.h"
#include "qvo/sdk/quality_records.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"

const NMXWatchPolicy::Engine NMXWatchPolicy::kEngine{
    .isNmx = true,
    .setAllSvcVideo = [](auto views) { return NMXAdaptor::RtcSetAllSvcVideo(views, true); },
    .muteAllRemoteVideo = &NMXAdaptor::RtcMuteAllRemoteVideo,
};

NMXWatchPolicy::NMXWatchPolicy(IConference& conf) : VideoWatchPolicy(conf, kEngine) {}

tagSDKERR NMXWatchPolicy::GeneralWatch(WatchItems& items) {
    if (!CurrentConf() || !ConfOwner::Get().IsConfJoined()) {
        LOG(Error) << "fail, not in conf";
        return SDKERR_CONF_NOT_EXIST;
    }
    WatchItems videos;
    WatchItems shares;
    AuxDataConfMang::GetInstance().HandleGeneralWatchAux(items, videos, shares);
    const tagSDKERR checked = CheckGeneralWatchParam(videos);
    if (checked == SDKERR_SUCCESS) CurrentWishes().videos = items;
    m_shares = std::move(shares);
    m_sharesAgain.Stop();  // ends the attempts for the previous list
    const tagSDKERR shareResult = WatchShares();
    const tagSDKERR videoResult = GeneralWatchVideo(videos, checked);
    if (videoResult != SDKERR_SUCCESS) return videoResult;  // the videos stay as they were

    // The speaker is watched without a userId, and the engine reports a participant's first picture only
    // once.
    const bool isSpeakerWatched = std::ranges::count(items, QVOSDK::WATCH_SPEAKER, &WatchItem::watchType) > 0;
    if (NMXConfMediaManager* media = m_conf.GetNMXConfMediaMgr(); media && !isSpeakerWatched) {
        std::set<uint32_t> watched;
        for (const WatchItem& item : items) watched.insert(item.userId);
        media->PruneArrivedStreams(watched);
    }
    return shareResult;
}

/// Retried until the engine accepts it; otherwise shares would stay black, or be drawn into a window that may
/// have been closed.
tagSDKERR NMXWatchPolicy::WatchShares() {
    if (m_shares.empty()) return m_sharesAgain.After(NMXAdaptor::RtcMuteAllRemoteAux());
    std::vector<SvcBindDecoderInfo> views;
    for (const WatchItem& item : m_shares) {
        SvcBindDecoderInfo& view = views.emplace_back();
        COPY_FIELDS(view, item, userId, render, watchType, auxValue);
        view.pid = AuxDataConfMang::GetInstance()->SharerIdOf(item.userId);
        view.width = item.auxWidth;
        view.height = item.auxHeight;
    }
    UtEventNotify::AddUtEventWatchAux(m_conf.GetConfDetail().confStatus.confId, views);
    return m_sharesAgain.After(NMXAdaptor::RtcSetAllSvcAux(views));
}

/// Not done while a webinar is paused, because the whole list follows after the pause. In the next conference
/// the user has no wishes yet.
void NMXWatchPolicy::WatchSharesAgain() {
    const bool isWanted = m_shares.empty() || !CurrentWishes().videos.empty();
    if (CurrentConf() && isWanted && !IsAudienceInPause()) WatchShares();
}

tagSDKERR NMXWatchPolicy::GeneralWatchVideo(WatchItems& items, tagSDKERR checked) {
    std::vector<UtWatch> watches;
    for (const WatchItem& item : items) {
        watches.push_back(
            {item.watchType, CameraIdOf(item.userId), static_cast<int32_t>(item.resolutionLevel)});
    }
    UtEventNotify::AddUtEventWatchAttendee(m_conf.GetConfDetail().confStatus.confId, watches, checked);
    if (checked != SDKERR_SUCCESS) return checked;
    const tagSDKERR result = WatchVideos(items);
    const bool hasZeroWatch = std::ranges::count(items, QVOSDK::WATCH_SPEAKER, &WatchItem::watchType) > 0;
    LOG(Info) << "result = " << result << ", hasZeroWatch = " << hasZeroWatch
              << ", isSaving = " << IsSavingMode();
    if (result == SDKERR_SUCCESS && IsSavingMode()) {
        if (hasZeroWatch) MsgCenter::Post(ZERO_WATCH_REQUEST);
        m_conf.GetConfSpeakers().NameSpeakerInWindow(hasZeroWatch);
    }
    return result;
}
