#pragma once

#include <cstdint>
#include <string>

#include "conffactory/ShareRecords.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// Control of a shared screen over the auxiliary stream. A viewer asks the sharer, who grants or rejects;
/// either can end it. The user controls somebody, or is controlled, or neither. Logic thread only.
class AuxRemoteControl {
public:
    explicit AuxRemoteControl(AuxSharePolicy& share) : m_share(share) {}

    bool IsControlling() const;  ///< the user controls somebody else's screen
    bool IsController(uint32_t userId) const { return m_inControl && m_controllerId == userId; }

    // ---- As a viewer ----
    tagSDKERR Request(uint32_t sharerId);
    tagSDKERR Release(uint32_t userId);  ///< 0: whoever is controlled
    tagSDKERR Input(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data, uint32_t length);

    // ---- As the sharer. Somebody else's control ends first ----
    tagSDKERR Grant(uint32_t userId);
    tagSDKERR Revoke(uint32_t userId);
    tagSDKERR Reject(uint32_t controllerId);

    void End();  ///< from whichever side; nothing when there is no control

    // ---- What the engine tells ----
    void OnResult(const RemoteControlRecord& record);  ///< of the user's own action
    void OnNotify(const RemoteControlRecord& record, const std::string& rtcUserId);
    void OnShareWatched(uint32_t userId);  ///< somebody's share can be seen from now on

private:
    /// What follows when the control that is being ended has ended.
    enum class Next { Nothing, TakeControl, Grant };

    void HandleAdd(uint32_t peer);
    void HandleDelete();
    void HandleRequest(uint32_t peer);
    void HandleReject();
    void SwitchTo(Next next, uint32_t userId);
    void TakeControl();
    uint32_t SendPairing(RemoteControlRecord::Action action) const;
    void Tell(tagQvoRemoteControlState state, bool isGranted, bool isSelfController, uint32_t userId) const;
    void Track(int32_t controlType) const;
    uint32_t Self() const;

    AuxSharePolicy& m_share;

    // ---- The pair. The ids are there from the request on ----
    bool m_inControl = false;
    uint32_t m_controlledId = 0;
    uint32_t m_controllerId = 0;
    uint32_t m_activeControllerId = 0;  // whose control the engine has confirmed
    bool m_grantPending = false;        // until the control of somebody else has ended
    bool m_awaitsShare = false;         // granted, but the share is not on the user's screen yet

    // ---- The next pair ----
    Next m_next = Next::Nothing;
    uint32_t m_nextUserId = 0;
    uint32_t m_releasingId = 0;

    uint32_t m_ignoredDeleteId = 0;  // who was refused, and will tell of an end that was no beginning
};
