/*
 * Declares the policy that turns watch requests into requests for shares, with m_watchAgain to
 * repeat them by way of WatchAgain.
 */
#pragma once

#include "confctrl/IConfPolicy.h"
#include "msgcenter/Again.h"

/// A conference without video receives shared contents only.
class AudioConfPolicy final : public IConfPolicy {
public:
    tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) override;

private:
    tagSDKERR GeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items);
    void WatchAgain();

    Again m_watchAgain{"AudioConfPolicy::GeneralWatch", [this] { WatchAgain(); }};
};
