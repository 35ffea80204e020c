#pragma once

#include "confctrl/VideoWatchPolicy.h"
#include "qvo/sdk/quality_records.h"

/// Decides which remote videos and shares a conference on the NMX engine receives.
class NMXWatchPolicy final : public VideoWatchPolicy {
public:
    explicit NMXWatchPolicy(IConference& conf);

    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;

private:
    tagSDKERR GeneralWatchVideo(WatchItems& items, tagSDKERR checked);
    tagSDKERR WatchShares();
    void WatchSharesAgain();

    static const Engine kEngine;
    WatchItems m_shares;  // as wanted last
    Again m_sharesAgain{"NMXWatchPolicy::WatchShares", [this] { WatchSharesAgain(); }};
};
