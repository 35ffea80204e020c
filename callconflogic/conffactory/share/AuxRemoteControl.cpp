/*
 * Runs remote control of a shared screen, with the user as the controlling viewer or as the
 * sharer. Calls send actions to the other side; OnResult then handles what became of the user's
 * own action, and OnNotify what others did. The two ids may name a pair before control exists, and
 * m_inControl says whether it does. Control begins by passing the pair to the native SDK and ends
 * in HandleDelete, which clears it. A change of partner first ends the old control and goes on
 * only when its deletion is confirmed.
 */
#include "conffactory/share/AuxRemoteControl.h"

#include "confctrl/ConfMemberManager.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/notifications.h"
#include "util/LogValues.h"
#include "util/UtEventNotify.h"

using namespace sorvik::nmx;
using This = AuxRemoteControl;

namespace {

constexpr tagSDKERR kNotPossible = 1;  // nobody of that name, or no control at the moment

/// As usage events number what happened.
enum UtControlType : int32_t {
    // Track passes these numbers on as they are, so renumbering them would change the meaning of
    // the events.
    UT_CONTROL_RELEASED = 0,
    UT_CONTROL_ADDED = 1,
    UT_CONTROL_SWITCHED = 2,
    UT_CONTROL_REFUSED = 3,
    UT_CONTROL_ESTABLISHED = 4,
    UT_CONTROL_WITHDRAWN = 5,
    UT_CONTROL_REQUESTED = 6,
};

/// Asks the other side for something, or answers it.
tagSDKERR Send(uint32_t userId, SRTCRemoteControlAction action) {
    // An unknown user has an empty RTC id, so nothing is sent. Otherwise the adaptor's own result
    // is returned.
    const std::string rtcUserId = RtcUserIdOf(userId);
    if (!rtcUserId.empty()) return NMXAdaptor::RemoteControlAction(rtcUserId, action);
    LOG(Error) << "userId empty: " << userId;
    return kNotPossible;
}

}  // namespace

uint32_t This::Self() const {
    return m_share.SelfUserId();
}
bool This::IsControlling() const {
    return IsController(Self());
}

// ---- As a viewer ----

tagSDKERR This::Request(uint32_t sharerId) {
    // Only one control can exist at a time. The error tells the caller which side of it the user
    // is on.
    if (m_inControl) {
        LOG(Error) << "already in remote control";
        return IsControlling() ? SDKERR_IN_REMOTE_CONTROL : SDKERR_BEING_CONTROLLED;
    }
    if (RtcUserIdOf(sharerId).empty()) {
        LOG(Error) << "sharedUserId empty";
        return kNotPossible;
    }
    // The pair is noted before the answer arrives, because OnResult needs m_controllerId to tell
    // whose request was refused. m_inControl stays false until then.
    m_controllerId = Self();
    m_controlledId = sharerId;
    return Send(sharerId, SRTC_RC_REQUEST);
}

tagSDKERR This::Release(uint32_t userId) {
    if (!m_inControl) {
        LOG(Warn) << "not in remote control";
        return kNotPossible;
    }
    // A userId of 0 means whoever is being controlled now. The local copy is needed since
    // HandleDelete sets m_controlledId to 0.
    const uint32_t released = userId ? userId : m_controlledId;
    if (RtcUserIdOf(released).empty()) {
        LOG(Error) << "sharedUserId empty";
        return kNotPossible;
    }
    // The local side ends even if this cannot be sent, as the result is not checked.
    Send(released, SRTC_RC_RELEASE);
    HandleDelete();
    Track(UT_CONTROL_RELEASED);
    return SDKERR_SUCCESS;
}

tagSDKERR This::Input(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data, uint32_t length) {
    if (!IsControlling()) {
        LOG(Error) << "Status error, controllerId: " << m_controllerId << ", selfUserId: " << Self();
        return kNotPossible;
    }
    // Success means that the input was handed over. The native function's own result is not passed
    // back.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_INPUT_WND_MSG,
                         AuxInput{UserNoOf(m_controlledId), message, wParam, lParam, data, length});
    return SDKERR_SUCCESS;
}

// ---- As the sharer ----

tagSDKERR This::Grant(uint32_t userId) {
    if (RtcUserIdOf(userId).empty()) {
        LOG(Error) << "dstUserId empty";
        return kNotPossible;
    }
    // With a control in place the new grant has to wait, yet the caller gets success: it is sent
    // once the old control is confirmed as deleted.
    if (m_inControl && m_activeControllerId != 0) {
        if (m_controlledId != Self()) {
            LOG(Warn) << "Controlling othsers, release first: " << m_controlledId;
            SwitchTo(Next::Grant, userId);
        } else {
            LOG(Warn) << "Being controlled, revoke first: " << m_activeControllerId;
            Revoke(m_activeControllerId);
            // Must follow Revoke, whose HandleDelete clears both ids and m_grantPending. Set
            // earlier, the new controller would be lost and OnResult would send no grant.
            m_controlledId = Self();
            m_controllerId = userId;
            m_grantPending = true;
            Track(UT_CONTROL_SWITCHED);
        }
        return SDKERR_SUCCESS;
    }
    m_controlledId = Self();
    m_controllerId = userId;
    // Drops an older waiting grant, so that a late deletion result does not send a second one.
    m_grantPending = false;
    return Send(userId, SRTC_RC_GRANT);
}

tagSDKERR This::Revoke(uint32_t userId) {
    if (RtcUserIdOf(userId).empty()) {
        LOG(Error) << "dstUserId empty";
        return kNotPossible;
    }
    if (!m_inControl) {
        LOG(Warn) << "not in remote control";
        return kNotPossible;
    }
    Send(userId, SRTC_RC_REVOKE);
    HandleDelete();
    // HandleDelete leaves these two ids alone, so they are cleared here.
    m_activeControllerId = 0;
    m_releasingId = 0;
    Track(UT_CONTROL_WITHDRAWN);
    return SDKERR_SUCCESS;
}

tagSDKERR This::Reject(uint32_t controllerId) {
    return Send(controllerId, SRTC_RC_REJECT);
}

void This::End() {
    // Makes this harmless without a control. Otherwise the user's role decides whether it is a
    // release or a revocation.
    if (!m_inControl || m_controllerId == 0) return;
    IsControlling() ? Release(m_controlledId) : Revoke(m_controllerId);
}

/// Ends the user's control of somebody else. The rest follows when that side has confirmed it.
void This::SwitchTo(Next next, uint32_t userId) {
    m_next = next;
    m_nextUserId = userId;
    // Must be copied before Release, which sets m_controlledId to 0. OnNotify compares the
    // confirming peer with it.
    m_releasingId = m_controlledId;
    Release(m_controlledId);
}

// ---- What became of the user's own action ----

void This::OnResult(const RemoteControlRecord& record) {
    const bool isSuccess = record.result == 0;
    if (record.action == RemoteControlRecord::kAdd && isSuccess) {
        if (const uint32_t result = SendPairing(RemoteControlRecord::kAdd)) {
            LOG(Error) << "AUX_NATIVE_SDK_FUNC_REMOTE_CTRL fail, ret: " << result;
            // Has to be set before Revoke, which would otherwise return early and leave the other
            // side believing in the control.
            m_inControl = true;  // it is, for the other side
            Revoke(m_controllerId);
            return;
        }
        Tell(QVO_REMOTE_CONTROL_STARTED, false, false, m_controllerId);
        m_inControl = true;
        m_activeControllerId = m_controllerId;
        Track(UT_CONTROL_ESTABLISHED);
    } else if (record.action == RemoteControlRecord::kAdd) {
        Tell(QVO_REMOTE_CONTROL_ENDED, false, m_controllerId == Self(), m_controllerId);
    } else if (record.action == RemoteControlRecord::kDelete && isSuccess) {
        m_inControl = false;
        // The exchange runs first, so the waiting grant is used up even if no controller is left,
        // and one deletion sends at most one grant.
        if (!std::exchange(m_grantPending, false) || m_controllerId == 0) return;
        m_activeControllerId = 0;
        Send(m_controllerId, SRTC_RC_GRANT);
    } else if (record.action == RemoteControlRecord::kRequest && !isSuccess) {
        Tell(QVO_REMOTE_CONTROL_REJECTED, false, m_controllerId == Self(), m_controllerId);
        Track(UT_CONTROL_REFUSED);
    } else if (!isSuccess) {
        LOG(Warn) << "Remote Ctrl action failed, action: " << record.action;
    }
}

// ---- What the others do ----

void This::OnNotify(const RemoteControlRecord& record, const std::string& rtcUserId) {
    const uint32_t peer = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    switch (record.action) {
        case RemoteControlRecord::kAdd:
            return HandleAdd(peer);
        case RemoteControlRecord::kRequest:
            return HandleRequest(peer);
        case RemoteControlRecord::kReject:
            return HandleReject();
        case RemoteControlRecord::kDelete:
            break;
    }
    // A deletion is checked in this order: the echo of a grant refused in HandleAdd, the
    // confirmation that a switch waits for, one from somebody outside the pair, and finally the
    // end of the current control.
    if (peer != 0 && peer == m_ignoredDeleteId) {
        m_ignoredDeleteId = 0;
        return;
    }
    if (m_next != Next::Nothing && peer == m_releasingId) {
        // m_next is reset before the next step, because HandleAdd and Grant may start another
        // switch and set it again.
        const bool takesControl = std::exchange(m_next, Next::Nothing) == Next::TakeControl;
        takesControl ? HandleAdd(m_nextUserId) : void(Grant(m_nextUserId));
        return;
    }
    // With 7 controlling 9, a deletion from 12 is ignored. A peer of 0 is not filtered out and
    // goes on to end the control.
    if (m_inControl && peer != 0 && peer != m_controlledId && peer != m_controllerId) {
        return LOG(Warn) << "not in control: " << peer;  // any more
    }
    // Tracked before HandleDelete, which sets the ids compared here to 0.
    if (peer == m_controlledId) {
        LOG(Info) << "REMOTE_CONTROL_TRACK_RELEASE";
        Track(UT_CONTROL_RELEASED);
    } else if (peer == m_controllerId) {
        LOG(Info) << "REMOTE_CONTROL_TRACK_WITHDRAW";
        Track(UT_CONTROL_WITHDRAWN);
    }
    HandleDelete();
}

/// Somebody lets the user control his screen.
void This::HandleAdd(uint32_t peer) {
    if (m_inControl && m_controlledId == Self()) {
        LOG(Warn) << "Being controlled, reject. controllerId: " << m_controllerId;
        Send(peer, SRTC_RC_REFUSE);
        // The refused peer's deletion still arrives, and without this note it could be taken for
        // one about the current control.
        m_ignoredDeleteId = peer;
        return;
    }
    if (m_inControl) {
        LOG(Warn) << "Controlling othsers, release first: " << m_controlledId;
        return SwitchTo(Next::TakeControl, peer);
    }
    m_controlledId = peer;
    m_controllerId = Self();
    // Control needs the peer's share on screen. If it is not watched yet, the UI is told now and
    // OnShareWatched completes the step.
    if (m_share.IsWatching(RtcUserIdOf(peer))) return TakeControl();
    m_awaitsShare = true;
    Tell(QVO_REMOTE_CONTROL_STARTED, true, true, peer);
}

void This::TakeControl() {
    const uint32_t peer = m_controlledId;
    const bool isTold = std::exchange(m_awaitsShare, false);
    // Set before the pairing, because Release does nothing without it and is needed if the pairing
    // fails.
    m_inControl = true;
    if (const uint32_t result = SendPairing(RemoteControlRecord::kAdd)) {
        LOG(Error) << "AUX_NATIVE_SDK_FUNC_REMOTE_CTRL fail, ret: " << result;
        Release(peer);
        return;
    }
    // If the start was already reported while waiting for the share, it is not reported twice.
    if (!isTold) Tell(QVO_REMOTE_CONTROL_STARTED, true, true, peer);
    LOG(Info) << "RC_ACTION_ADD controlledId:" << peer << ",controllerId:" << m_controllerId;
    Track(UT_CONTROL_ADDED);
}

void This::OnShareWatched(uint32_t userId) {
    if (m_awaitsShare && userId == m_controlledId) TakeControl();
}

void This::HandleDelete() {
    if (!m_inControl && !m_awaitsShare) return LOG(Error) << "Not in remote control!";
    // While the share is still awaited no pair has been passed on, so there is none to delete. A
    // failure is only logged, and the state is cleared all the same.
    if (const uint32_t result = m_inControl ? SendPairing(RemoteControlRecord::kDelete) : 0) {
        LOG(Error) << "AUX_NATIVE_SDK_FUNC_REMOTE_CTRL fail, ret: " << result;
    }
    // The notification, the log line and the pairing above read the ids, so they come before the
    // reset.
    Tell(QVO_REMOTE_CONTROL_ENDED, false, m_controllerId == Self(), m_controllerId);
    LOG(Info) << "RC_ACTION_DELETE controlledId:" << m_controlledId << ",controllerId:" << m_controllerId;
    m_inControl = false;
    m_awaitsShare = false;
    m_grantPending = false;
    m_controlledId = 0;
    m_controllerId = 0;
}

/// A viewer asks to control the user's screen. A camera cannot be controlled.
void This::HandleRequest(uint32_t peer) {
    if (m_share.IsInSharingCamera()) {
        LOG(Info) << "RC_ACTION_REJECT controllerId:" << peer;
        Track(UT_CONTROL_REFUSED);
        Reject(peer);
        return;
    }
    m_activeControllerId = m_controllerId;
    Tell(QVO_REMOTE_CONTROL_REQUESTED, false, false, peer);
    LOG(Info) << "RC_ACTION_REQUEST controllerId:" << peer;
    Track(UT_CONTROL_REQUESTED);
}

void This::HandleReject() {
    m_inControl = false;
    m_controlledId = 0;
    m_controllerId = 0;
    // Names the user through Self(), since m_controllerId is already 0.
    Tell(QVO_REMOTE_CONTROL_REJECTED, false, true, Self());
    Track(UT_CONTROL_REFUSED);
}

// ---- Helpers ----

uint32_t This::SendPairing(RemoteControlRecord::Action action) const {
    // Uses the current pair, so it has to run while both ids are still set. A result other than 0
    // means failure.
    return CallAuxNativeSdkFunc(
        AUX_NATIVE_SDK_FUNC_REMOTE_CTRL,
        RemoteControlRecord{UserNoOf(m_controllerId), UserNoOf(m_controlledId), action, 0});
}

void This::Tell(tagQvoRemoteControlState state, bool isGranted, bool isSelfController,
                uint32_t userId) const {
    tagQvoRemoteControlStatus status{};
    status.status = state;
    status.isGrantedToSelf = isGranted;
    status.isSelf = isSelfController;
    status.userId = userId;
    // If the user is not found, the UI is still notified, with the id but without number and name.
    if (tagQvoMemberInfo member{}; GetMemberOrAudienceInfo(userId, &member)) {
        COPY_FIELDS(status, member, number, name);
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS, 0, 0, &status);
}

void This::Track(int32_t controlType) const {
    UtEventNotify::AddUtEventRemoteControl(controlType, m_share.ConfId());
}
