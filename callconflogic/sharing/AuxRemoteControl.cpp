#include "sharing/AuxRemoteControl.h"

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "telemetry/UtEventNotify.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

namespace {

// The participant is not known, or there is no control at the moment.
constexpr tagSDKERR kNotPossible = 1;
constexpr uint32_t kAnswerTimeout = 10000;  // milliseconds, for confirmations by the engine

/// The numbers of these events in usage events.
enum UtControlType : int32_t {
    UT_CONTROL_RELEASED = 0,
    UT_CONTROL_ADDED = 1,
    UT_CONTROL_SWITCHED = 2,
    UT_CONTROL_REFUSED = 3,
    UT_CONTROL_ESTABLISHED = 4,
    UT_CONTROL_WITHDRAWN = 5,
    UT_CONTROL_REQUESTED = 6,
};

/// Sends a request or an answer to a participant.
tagSDKERR Send(const EngineId& connection, SRTCRemoteControlAction action) {
    if (!connection.empty()) return NMXAdaptor::RemoteControlAction(connection, action);
    LOG(Error) << "the engine does not know this participant";
    return kNotPossible;
}

EngineId ListedId(uint32_t userId) {
    return ParticipantUserHelper::GetInstance().GetRtcUserIdByUserId(userId);
}

bool IsPresent(uint32_t userId) {
    tagQvoMemberInfo member{};
    return GetMemberOrAudienceInfo(userId, &member) && member.state == 0;
}

}  // namespace

AuxRemoteControl::AuxRemoteControl(AuxSharePolicy& share)
    : m_share(share), m_limit("AuxRemoteControl: until the engine has confirmed", [this] { OnTimeOut(); }) {}

uint32_t AuxRemoteControl::Self() const {
    return m_share.SelfUserId();
}
bool AuxRemoteControl::IsControlling() const {
    return m_now.state == State::Controls || m_now.state == State::AwaitsShare;
}
bool AuxRemoteControl::IsController(uint32_t userId) const {
    return Is(State::IsControlled, userId) || (m_now.state == State::Controls && userId == Self());
}

bool AuxRemoteControl::IsWith(const EngineId& connection) const {
    return (m_now.state != State::None && m_now.connection == connection) ||
           (m_next.state != State::None && m_next.connection == connection);
}

/// Whether the connection of this control is still in the conference. A later connection may have taken its
/// place in the list: the participant has rejoined, or uses a second computer. In the second case, this one
/// gets another userId after some seconds.
bool AuxRemoteControl::IsThere(const Control& control) {
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(control.connection);
    if (!IsPresent(userId)) return false;
    if (ListedId(userId) == control.connection) return true;
    const auto earlier = MemberLists::Get().rejoins.Find(userId);
    return earlier && control.connection == EngineId(earlier->rtcUserId);
}

/// The connection with which this participant has asked for control, or else the one in the list.
EngineId AuxRemoteControl::AskerOf(uint32_t userId) const {
    const auto asker = m_askers.find(userId);
    const bool isThere = asker != m_askers.end() && IsThere({State::None, userId, asker->second});
    return isThere ? asker->second : ListedId(userId);
}

// ---- As a viewer ----

tagSDKERR AuxRemoteControl::Request(uint32_t sharerId) {
    if (IsGrantWaiting() || IsGrantedToParticipant()) {
        LOG(Error) << "being controlled";
        return SDKERR_BEING_CONTROLLED;
    }
    if (m_now.state == State::Controls || Is(State::AwaitsShare, sharerId)) {
        LOG(Error) << "already in remote control";
        return SDKERR_IN_REMOTE_CONTROL;
    }
    const EngineId sharer = RtcUserIdOf(sharerId);
    if (sharer.empty()) {
        LOG(Error) << "sharedUserId empty";
        return kNotPossible;
    }
    End();  // a control that still waits for another participant's share
    const tagSDKERR result = Send(sharer, SRTC_RC_REQUEST);
    if (result == SDKERR_SUCCESS) m_now = {State::Asked, sharerId, sharer};
    return result;
}

tagSDKERR AuxRemoteControl::Release(uint32_t userId) {
    const uint32_t peer = IsGrantWaiting() ? m_next.peer : m_now.peer;
    const bool isCurrentControl = userId == 0 || userId == peer || userId == Self();
    if (isCurrentControl && (IsGrantWaiting() || IsGrantedToParticipant())) return Revoke(peer);
    if (!isCurrentControl || !IsControlling()) {
        LOG(Warn) << "not in remote control";
        return kNotPossible;
    }
    SendEnd(m_now);
    Close();
    Track(UT_CONTROL_RELEASED);
    return SDKERR_SUCCESS;
}

tagSDKERR AuxRemoteControl::Input(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data,
                                  uint32_t length) {
    if (m_now.state != State::Controls) {
        LOG(Error) << "Status error, peer: " << m_now.peer << ", selfUserId: " << Self();
        return kNotPossible;
    }
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_INPUT_WND_MSG,
                         AuxInput{m_now.number, message, wParam, lParam, data, length});
    return SDKERR_SUCCESS;
}

// ---- As the sharer ----

tagSDKERR AuxRemoteControl::Grant(uint32_t userId) {
    // Otherwise the participant would control the next share without having asked for it. The user may also
    // have changed to a camera since the request: the participant would control the screen unseen.
    if (!m_share.IsInSendShare() || m_share.IsInSharingCamera()) {
        LOG(Warn) << "nothing is shared that can be controlled";
        return kNotPossible;
    }
    // The participant may have left since the request.
    const EngineId connection = AskerOf(userId);
    if (connection.empty() || !IsPresent(userId)) {
        LOG(Error) << "dstUserId empty";
        return kNotPossible;
    }
    if (Is(State::Granted, userId) || Is(State::IsControlled, userId)) return SDKERR_SUCCESS;
    if (IsControlling()) {
        LOG(Warn) << "Controlling othsers, release first: " << m_now.peer;
        const EngineId ending = m_now.connection;
        Release(0);
        SetNext({State::Granted, userId, connection}, ending);
    } else if (IsGrantedToParticipant()) {
        LOG(Warn) << "Being controlled, revoke first: " << m_now.peer;
        const EngineId ending = m_now.connection;
        Revoke(m_now.peer);
        SetNext({State::Granted, userId, connection}, ending, true);
        Track(UT_CONTROL_SWITCHED);
    } else if (!m_next.ending.empty()) {  // an earlier control is still ending
        static_cast<Control&>(m_next) = {State::Granted, userId, connection};
    } else {
        return SendGrant(userId, connection);
    }
    m_limit.Start(kAnswerTimeout);
    return SDKERR_SUCCESS;
}

tagSDKERR AuxRemoteControl::SendGrant(uint32_t userId, const EngineId& connection) {
    const tagSDKERR result = Send(connection, SRTC_RC_GRANT);
    if (result != SDKERR_SUCCESS) return result;
    Enter(State::Granted, userId, connection);
    m_limit.Start(kAnswerTimeout);
    return SDKERR_SUCCESS;
}

tagSDKERR AuxRemoteControl::Revoke(uint32_t userId) {
    if (IsGrantWaiting() && userId == m_next.peer) {
        m_next.state = State::None;
        Tell(QVO_REMOTE_CONTROL_ENDED, false, false, userId);
        return SDKERR_SUCCESS;
    }
    if (!IsGrantedToParticipant() || userId != m_now.peer) {
        LOG(Warn) << "not in remote control";
        return kNotPossible;
    }
    SendEnd(m_now);
    Close();
    Track(UT_CONTROL_WITHDRAWN);
    return SDKERR_SUCCESS;
}

/// Also takes back a control that the user has given to this participant before.
tagSDKERR AuxRemoteControl::Reject(uint32_t controllerId) {
    const EngineId connection = AskerOf(controllerId);
    if (connection.empty()) {
        LOG(Error) << "controllerId empty";
        return kNotPossible;
    }
    const tagSDKERR result = Send(connection, SRTC_RC_REJECT);
    const uint32_t granted = IsGrantWaiting() ? m_next.peer : IsGrantedToParticipant() ? m_now.peer : 0;
    if (granted == controllerId) Revoke(controllerId);
    return result;
}

void AuxRemoteControl::End() {
    if (IsGrantWaiting()) Revoke(m_next.peer);
    m_next = {};
    if (IsControlling()) {
        Release(0);
    } else if (IsGrantedToParticipant()) {
        Revoke(m_now.peer);
    }
}

// ---- Results of the user's actions. Without such an action, a result is ignored ----

void AuxRemoteControl::OnResult(const RemoteControlRecord& record) {
    const bool isSuccess = record.result == 0;
    LOG_VALUES(Info, record.action, record.result, static_cast<int>(m_now.state), m_now.peer);
    if (record.action == RemoteControlRecord::kAdd && m_now.state == State::Granted) {
        m_limit.Stop();
        if (isSuccess) return Confirm();
        const uint32_t peer = std::exchange(m_now, {}).peer;
        Tell(QVO_REMOTE_CONTROL_ENDED, false, false, peer);
    } else if (record.action == RemoteControlRecord::kDelete && isSuccess) {
        if (m_next.isRevoked) Succeed();
    } else if (record.action == RemoteControlRecord::kRequest && !isSuccess && m_now.state == State::Asked) {
        HandleRefusal();
    } else if (!isSuccess) {
        LOG(Warn) << "Remote Ctrl action failed, action: " << record.action;
    }
}

/// The participant controls the user's screen from now on.
void AuxRemoteControl::Confirm() {
    if (const uint32_t result = StartPairing()) {
        LOG(Error) << "AUX_NATIVE_SDK_FUNC_REMOTE_CTRL fail, ret: " << result;
        Revoke(m_now.peer);
        return;
    }
    m_now.state = State::IsControlled;
    Tell(QVO_REMOTE_CONTROL_STARTED, false, false, m_now.peer);
    Track(UT_CONTROL_ESTABLISHED);
}

void AuxRemoteControl::OnTimeOut() {
    if (!m_next.ending.empty()) return Succeed();
    if (m_now.state == State::Granted) Revoke(m_now.peer);
}

/// The earlier control has ended, so the next one can begin.
void AuxRemoteControl::Succeed() {
    const Successor next = std::exchange(m_next, {});
    m_limit.Stop();
    if (next.state == State::Granted) {
        // The participant may have left.
        if (!IsThere(next) || SendGrant(next.peer, next.connection) != SDKERR_SUCCESS) {
            Tell(QVO_REMOTE_CONTROL_ENDED, false, false, next.peer);
        }
    } else if (next.state == State::AwaitsShare) {
        Take(next.peer, next.connection);
    }
}

// ---- Actions of participants ----

void AuxRemoteControl::OnNotify(const RemoteControlRecord& record, const EngineId& rtcUserId) {
    const uint32_t peer = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    if (peer == 0) {
        LOG(Info) << "not listed yet. action: " << record.action;
        // Without a limit, a sender who is never listed could fill the memory.
        constexpr size_t kMaxEarlyEvents = 100;
        if (m_early.size() < kMaxEarlyEvents) m_early.emplace_back(record, rtcUserId);
        return;
    }
    switch (record.action) {
        case RemoteControlRecord::kAdd:
            return Take(peer, rtcUserId);
        case RemoteControlRecord::kRequest:
            return HandleRequest(peer, rtcUserId);
        case RemoteControlRecord::kReject:
            if (m_now.state != State::Asked || m_now.connection != rtcUserId)
                return LOG(Warn) << "not asked: " << rtcUserId;
            return HandleRefusal();
        case RemoteControlRecord::kDelete:
            return HandleDelete(rtcUserId);
    }
}

/// The engine means a control that runs. A control that has not begun yet stays.
void AuxRemoteControl::OnLost() {
    if (m_now.state == State::Controls || m_now.state == State::IsControlled) Release(0);
}

void AuxRemoteControl::OnParticipantsListed() {
    if (m_now.state != State::None && !IsThere(m_now)) {
        // A participant who has moved to the audience is told of the end.
        m_now.state == State::Asked ? HandleRefusal() : End();
    }
    for (const auto& [record, rtcUserId] : std::exchange(m_early, {})) OnNotify(record, rtcUserId);
}

void AuxRemoteControl::Enter(State state, uint32_t peer, const EngineId& connection) {
    m_now = {state, peer, connection};
    if (m_refused == connection) m_refused.clear();
}

void AuxRemoteControl::SetNext(const Control& next, const EngineId& ending, bool isRevoked) {
    static_cast<Control&>(m_next) = next;
    m_next.ending = ending;
    m_next.isRevoked = isRevoked;
}

/// A participant lets the user control the shared screen.
void AuxRemoteControl::Take(uint32_t peer, const EngineId& connection) {
    if (IsGrantWaiting() || IsGrantedToParticipant()) {
        LOG(Warn) << "Being controlled, reject. controllerId: " << m_now.peer;
        Send(connection, SRTC_RC_REFUSE);
        m_refused = connection;
        return;
    }
    if (IsControlling()) {
        if (connection == m_now.connection) return LOG(Info) << "given before: " << peer;
        LOG(Warn) << "Controlling othsers, release first: " << m_now.peer;
        const EngineId ending = m_now.connection;
        Release(0);
        SetNext({State::AwaitsShare, peer, connection}, ending);
        m_limit.Start(kAnswerTimeout);
        return;
    }
    Enter(State::AwaitsShare, peer, connection);
    if (m_share.IsWatching(connection)) return Begin(false);
    Tell(QVO_REMOTE_CONTROL_STARTED, true, true, peer);
}

void AuxRemoteControl::Begin(bool isTold) {
    m_now.state = State::Controls;
    if (const uint32_t result = StartPairing()) {
        LOG(Error) << "AUX_NATIVE_SDK_FUNC_REMOTE_CTRL fail, ret: " << result;
        Release(0);
        return;
    }
    if (!isTold) Tell(QVO_REMOTE_CONTROL_STARTED, true, true, m_now.peer);
    LOG(Info) << "RC_ACTION_ADD controlledId:" << m_now.peer << ",controllerId:" << Self();
    Track(UT_CONTROL_ADDED);
}

void AuxRemoteControl::OnShareWatched(const EngineId& sharer) {
    if (m_now.state == State::AwaitsShare && m_now.connection == sharer) Begin(true);
}

void AuxRemoteControl::OnShareStopped(const EngineId& sharer) {
    if (m_now.connection != sharer) return;
    if (m_now.state == State::Asked) return HandleRefusal();
    if (IsControlling()) Release(0);
}

void AuxRemoteControl::HandleDelete(const EngineId& connection) {
    if (connection == m_refused) {
        m_refused.clear();
    } else if (connection == m_next.ending) {
        Succeed();
    } else if (m_next.state == State::AwaitsShare && connection == m_next.connection) {
        m_next.state = State::None;  // the permission was taken back before the control began
    } else if (connection == m_now.connection && m_now.state != State::Asked) {
        Track(IsControlling() ? UT_CONTROL_RELEASED : UT_CONTROL_WITHDRAWN);
        Close();
    } else {
        LOG(Warn) << "not in control: " << connection;
    }
}

/// The user's request for control was refused.
void AuxRemoteControl::HandleRefusal() {
    m_now = {};
    Tell(QVO_REMOTE_CONTROL_REJECTED, false, true, Self());
    Track(UT_CONTROL_REFUSED);
}

/// A viewer asks to control the user's screen. This is rejected if the user shares a camera, or nothing any
/// more.
void AuxRemoteControl::HandleRequest(uint32_t peer, const EngineId& connection) {
    m_askers[peer] = connection;
    if (!m_share.IsInSendShare() || m_share.IsInSharingCamera()) {
        LOG(Info) << "RC_ACTION_REJECT controllerId:" << peer;
        Track(UT_CONTROL_REFUSED);
        Reject(peer);
        return;
    }
    Tell(QVO_REMOTE_CONTROL_REQUESTED, false, false, peer);
    LOG(Info) << "RC_ACTION_REQUEST controllerId:" << peer;
    Track(UT_CONTROL_REQUESTED);
}

// ---- Helpers ----

/// Repeated until the engine accepts it; otherwise the participant would believe that the control goes on.
void AuxRemoteControl::SendEnd(const Control& ended) {
    const bool isController = ended.state == State::Controls || ended.state == State::AwaitsShare;
    m_ended = ended;
    m_endAgain.After(Send(m_ended.connection, isController ? SRTC_RC_RELEASE : SRTC_RC_REVOKE));
}
void AuxRemoteControl::SendEndAgain() {
    if (IsThere(m_ended) && m_now.connection != m_ended.connection) SendEnd(m_ended);
}

/// Ends the control in the user's engine, and tells the application.
void AuxRemoteControl::Close() {
    if (m_now.state == State::Controls || m_now.state == State::IsControlled) {
        m_lastPair = Pair(RemoteControlRecord::kDelete);
        Unpair();
    }
    const bool isController = IsControlling();
    const Control ended = std::exchange(m_now, {});
    m_limit.Stop();
    LOG(Info) << "RC_ACTION_DELETE peer:" << ended.peer << ", is self controller:" << isController;
    Tell(QVO_REMOTE_CONTROL_ENDED, false, isController, isController ? Self() : ended.peer);
}

RemoteControlRecord AuxRemoteControl::Pair(RemoteControlRecord::Action action) const {
    const uint64_t self = UserNoOf(Self());
    return IsControlling() ? RemoteControlRecord{self, m_now.number, action, 0}
                           : RemoteControlRecord{m_now.number, self, action, 0};
}

uint32_t AuxRemoteControl::StartPairing() {
    m_now.number = NMXAdaptor::GetUserNoByUserId(m_now.connection);
    const RemoteControlRecord pair = Pair(RemoteControlRecord::kAdd);
    const uint32_t refusal = CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL, pair);
    const bool isSamePair = pair.controllerUserNo == m_lastPair.controllerUserNo &&
                            pair.controlledUserNo == m_lastPair.controlledUserNo;
    if (isSamePair && refusal == 0) m_unpairAgain.Stop();
    return refusal;
}

void AuxRemoteControl::Unpair() {
    m_unpairAgain.After(ErrorCodeConvert(CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL, m_lastPair)));
}

void AuxRemoteControl::Tell(tagQvoRemoteControlState state, bool isGranted, bool isSelfController,
                            uint32_t userId) const {
    tagQvoRemoteControlStatus status{};
    status.status = state;
    status.isGrantedToSelf = isGranted;
    status.isSelf = isSelfController;
    status.userId = userId;
    if (tagQvoMemberInfo member{}; GetMemberOrAudienceInfo(userId, &member)) {
        COPY_FIELDS(status, member, number, name);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS>(0, 0, &status);
}

void AuxRemoteControl::Track(int32_t controlType) const {
    UtEventNotify::AddUtEventRemoteControl(controlType, m_share.ConfId());
}
