#pragma once

#include <cstdint>
#include <vector>

#include "qvo/result_codes.h"

namespace QVOSDK {
struct tagGeneralWatchItemParam;
}

/// Decides which remote videos and shares the client receives. Each conference has one policy, or none if the
/// client can receive nothing. Logic thread only.
class IConfPolicy {
public:
    virtual ~IConfPolicy() = default;

    /// `items` are all that the application wants to see. They replace the earlier ones.
    virtual tagSDKERR GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) = 0;
    virtual void RemoveSvcVideoWin() {}
    /// Another participant speaks now.
    virtual void HandleRtcFloorAttendeeInfo(uint32_t /*userId*/) {}
    /// The userId of the participant in the picture of the speaker. 0 if there is none.
    virtual uint32_t GetZeroUserId() { return 0; }

    // No policy uses what these report so far.
    virtual void HandleModeSwitch(uint32_t /*viewMode*/) {}
    virtual void HandleDataConfModeSwitch(uint32_t /*mode*/) {}
    virtual void OpenSvcWatchSwitch(bool /*isOpen*/, uint32_t /*param*/) {}
    virtual void SwitchDataSendingToVideo() {}
    virtual void DealMaxSpeaker(uint32_t /*userId*/, uint32_t /*volume*/) {}
    virtual void SetAttendeePriority(uint32_t /*userId*/, uint32_t /*priority*/) {}
    virtual void ShowCustomMultiPic() {}
    virtual void HandleSpeakerListUpdate(uint32_t /*speakerSize*/) {}
    virtual void OnConfRoleChanged(int32_t /*role*/) {}
    virtual void SetSpeakerModeWndType(uint32_t /*first*/, uint32_t /*second*/) {}
    virtual void HandleSelfMovedToWaitingRoom() {}
};
