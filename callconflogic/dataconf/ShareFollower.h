#pragma once

#include <cstdint>

#include "oko_conf_sdk/conf.h"

struct tagCONFCTRL_S_DATACONF_PARAMS;

/// What the conference does about its shares, however they run. The rooms above do it; the start of the
/// library brings them (process/ConfShareFollower.cpp). Logic thread only.
class ShareFollower {
public:
    virtual ~ShareFollower() = default;
    static ShareFollower& Get();
    static void Set(ShareFollower& follower);  ///< lives as long as the process

    // ---- The windows of other people's videos ----
    virtual void OpenSvcWatchSwitch(uint32_t /*isClose*/) {}
    virtual void ReturnToLastLevitateMode() {}
    virtual void SwitchDataSendingToVideo() {}
    virtual void HandleDataConfModeSwith(bool /*isOpen*/) {
    }  ///< somebody else's share is shown, or not any more

    // ---- The network ----
    /// What the data conference is joined with. `netSwitchType` is the network after a switch, else 0. After
    /// a failure it is asked for again.
    virtual void HandleBigParamNotify(uint32_t /*result*/, tagCONFCTRL_S_DATACONF_PARAMS* /*params*/,
                                      uint32_t /*netSwitchType*/) {}
    virtual void HandleDataHighLoseRate() {}

    // ---- The other way of sharing ----
    virtual void SetDataConfParam(uint32_t /*confHandle*/) {}  ///< of the data conference that is joined now
    virtual void HandleStartShareTimerOutNotify() {}           ///< the user's own has not begun in time
    virtual void HandleRecvShareTimerOutNotify() {}            ///< nor somebody else's, over the engine

    // ---- The recording ----
    virtual void SetIsRecordData(bool /*isRecordData*/) {}  ///< shared content is expected, or no longer
    virtual void SetWebShareUserNo(uint64_t /*userNo*/) {
    }  ///< whose whiteboard it is, by the engine's number
    virtual OkoConfRecordCallback GetRecordCallback() {
        return nullptr;
    }  ///< takes shared content, on any thread
};
