#pragma once

#include "confctrl/IConfPolicy.h"

class IConference;

/// Which remote videos a conference on the RTC engine receives.
class RTCWatchPolicy final : public IConfPolicy {
public:
    explicit RTCWatchPolicy(IConference& conf);

    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;
};
