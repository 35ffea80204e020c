#pragma once

#include "confctrl/IConfPolicy.h"

class IConference;

/// Which remote videos a conference on the NMX engine receives.
class NMXWatchPolicy final : public IConfPolicy {
public:
    explicit NMXWatchPolicy(IConference& conf);

    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;
};
