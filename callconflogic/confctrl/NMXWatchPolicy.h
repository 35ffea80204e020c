#pragma once

#include "confctrl/VideoWatchPolicy.h"
#include "people/CurrentStay.h"

/// Which remote videos and shares a conference on the NMX engine receives.
class NMXWatchPolicy final : public VideoWatchPolicy {
public:
    explicit NMXWatchPolicy(IConference& conf);

    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;

private:
    tagSDKERR GeneralWatchVideo(WatchItems& items, tagSDKERR checked);
    tagSDKERR GeneralWatchAux(const WatchItems& items);
    tagSDKERR HideShares();

    static const Engine kEngine;
    Again m_sharesAgain{"NMXWatchPolicy::GeneralWatchAux", [] { CurrentWayBack().WatchVideosAgain(); }};
    Again m_hideSharesAgain{"NMXWatchPolicy::HideShares", [this] { HideShares(); }};
};
