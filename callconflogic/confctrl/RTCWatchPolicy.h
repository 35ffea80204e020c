#pragma once

#include "confctrl/VideoWatchPolicy.h"

/// Decides which remote videos a conference on the RTC engine receives.
class RTCWatchPolicy final : public VideoWatchPolicy {
public:
    explicit RTCWatchPolicy(IConference& conf);

    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;

private:
    static const Engine kEngine;
};
