#pragma once

#include <memory>

#include "confctrl/ConferenceBase.h"
#include "devicemgr/MemoryDetect.h"
#include "rtc_sdk/records.h"

/// A conference on the RTC engine.
class RTCConferenceImpl final : public ConferenceBase {
public:
    explicit RTCConferenceImpl(bool isVideo);
    ~RTCConferenceImpl() override;

    RTCConferenceImpl* GetRTCConference() override { return this; }
    RTCConfMediaManager* GetRTCConfMediaMgr() override { return m_mediaMgr.get(); }
    void RegisterRawDataCallback() override;

    // ---- Events of the engine ----
    void HandleRtcNotifyJoinRoomSuccess(const tagQvoMediaSiteInfo& site);
    void HandleRtcNotifyLeaveRoom(sorvik::rtc::SRTCLeaveReason reason);

private:
    void CloseEngine() override;
    tagSDKERR LeaveMediaRooms() override;

    std::unique_ptr<RTCConfMediaManager> m_mediaMgr;
    MemoryDetect m_memoryDetect;
};
