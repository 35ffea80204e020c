/*
 * Splits a watch request into videos and shares, and passes only the shares on to the engine as
 * views. GeneralWatch stores the whole request in CurrentWishes, and WatchAgain later decides by
 * it whether to restore the videos or to mute the shares.
 */
#include "confctrl/AudioConfPolicy.h"

#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/quality_records.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Log.h"

using WatchItems = std::vector<QVOSDK::tagGeneralWatchItemParam>;

tagSDKERR AudioConfPolicy::GeneralWatch(WatchItems& items) {
    LOG(Info) << "start";
    // Stored before the engine is called, because WatchAgain reads the wishes and not this call's
    // items.
    CurrentWishes().videos = items;
    WatchItems videos;
    WatchItems shares;
    AuxDataConfMang::GetInstance().HandleGeneralWatchAux(items, videos, shares);
    const tagSDKERR result = m_watchAgain.After(GeneralWatchAux(shares));
    if (videos.empty()) {
        // The result of muting is only logged; the caller gets the result for the shares.
        const tagSDKERR muteResult = NMXAdaptor::RtcMuteAllRemoteVideo(true);
        LOG(Info) << "cancel rtc watch all, ret: " << muteResult;
    }
    return result;
}

void AudioConfPolicy::WatchAgain() {
    if (!CurrentWishes().videos.empty()) return CurrentRejoin().RestoreVideos();
    // The application has closed the window of the share. Until the engine accepts that, it draws into it.
    m_watchAgain.After(GeneralWatchAux({}));
}

tagSDKERR AudioConfPolicy::GeneralWatchAux(const WatchItems& items) {
    // An empty list means that no share is wanted, so all are muted.
    if (items.empty()) return NMXAdaptor::RtcMuteAllRemoteAux();
    std::vector<SvcBindDecoderInfo> views;
    for (const QVOSDK::tagGeneralWatchItemParam& item : items) {
        SvcBindDecoderInfo& view = views.emplace_back();
        view.pid = ParticipantUserHelper::GetInstance().GetRtcUserIdByUserId(item.userId);
        view.render = item.render;
        view.watchType = item.watchType;
        view.auxValue = item.auxValue;
    }
    return NMXAdaptor::RtcSetAllSvcAux(views);
}
