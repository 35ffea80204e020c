#pragma once

#include <cstdint>

#include "oko_conf_sdk/conf.h"

struct tagCONFCTRL_S_DATACONF_PARAMS;

/// What the rest of the library does when shares change, in both ways of sharing. The start of the library
/// sets the object that does it (process/ConfShareFollower.cpp). Logic thread only.
class ShareFollower {
public:
    virtual ~ShareFollower() = default;
    static ShareFollower& Get();
    static void Set(ShareFollower& follower);  ///< `follower` has to live as long as the process

    // ---- The windows with the videos of participants ----
    virtual void OpenSvcWatchSwitch(uint32_t /*isClose*/) {}
    virtual void ReturnToLastLevitateMode() {}
    virtual void SwitchDataSendingToVideo() {}
    /// A participant's share is shown, or not any more.
    virtual void HandleDataConfModeSwith(bool /*isOpen*/) {}

    // ---- The network ----
    /// The parameters for joining the data conference have arrived. `netSwitchType` is the new network after
    /// a switch, otherwise 0. After a failure, the parameters are requested again.
    virtual void HandleBigParamNotify(uint32_t /*result*/, tagCONFCTRL_S_DATACONF_PARAMS* /*params*/,
                                      uint32_t /*netSwitchType*/) {}
    virtual void HandleDataHighLoseRate() {}

    // ---- For the share policy in use ----
    virtual void SetDataConfParam(uint32_t /*confHandle*/) {}  ///< the handle of the current data conference
    virtual void HandleStartShareTimerOutNotify() {}           ///< the user's share has not begun in time
    /// A participant's share over the engine has not begun in time.
    virtual void HandleRecvShareTimerOutNotify() {}

    // ---- The recording ----
    virtual void SetIsRecordData(bool /*isRecordData*/) {}  ///< whether shared pictures are expected
    /// The engine's number of the user or participant who shares a whiteboard.
    virtual void SetWebShareUserNo(uint64_t /*userNo*/) {}
    /// The callback takes shared pictures, on any thread.
    virtual OkoConfRecordCallback GetRecordCallback() { return nullptr; }
};
