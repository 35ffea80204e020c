/*
 * Binds the shared watch logic to the RTC engine's calls, and stores each accepted list as the
 * user's wish.
 */
#include "confctrl/RTCWatchPolicy.h"

#include "people/CurrentStay.h"
#include "rtcadaptor/RTCAdaptor.h"

const RTCWatchPolicy::Engine RTCWatchPolicy::kEngine{
    .isNmx = false,
    .setAllSvcVideo = &RTCAdaptor::RtcSetAllSvcVideo,
    .muteAllRemoteVideo = &RTCAdaptor::RtcMuteAllRemoteVideo,
};

RTCWatchPolicy::RTCWatchPolicy(IConference& conf) : VideoWatchPolicy(conf, kEngine) {}

tagSDKERR RTCWatchPolicy::GeneralWatch(WatchItems& items) {
    const tagSDKERR checked = CheckGeneralWatchParam(items);
    if (checked != SDKERR_SUCCESS) return checked;
    // Copied before WatchVideos, which can change levels and user ids in the list.
    CurrentWishes().videos = items;
    return WatchVideos(items);
}
