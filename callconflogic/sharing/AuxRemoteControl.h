#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "dataconf/ShareRecords.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// Remote control of a shared screen over the auxiliary stream. A viewer asks the participant who shares, who
/// grants or rejects this. Both can end the control. The user controls a participant's screen, or a
/// participant controls the user's, or neither. Logic thread only.
class AuxRemoteControl {
public:
    explicit AuxRemoteControl(AuxSharePolicy& share);

    bool IsControlling() const;  ///< the user may control a participant's screen
    bool IsController(uint32_t userId) const;
    bool IsWith(const EngineId& connection) const;  ///< a control by this connection, or of it

    // ---- As a viewer ----
    tagSDKERR Request(uint32_t sharerId);
    /// Ends the control from either side. `userId` is the user, the other participant, or 0.
    tagSDKERR Release(uint32_t userId);
    tagSDKERR Input(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data, uint32_t length);

    // ---- As the sharer. An earlier control ends before the next one begins ----
    tagSDKERR Grant(uint32_t userId);
    tagSDKERR Revoke(uint32_t userId);
    tagSDKERR Reject(uint32_t controllerId);

    /// Ends the control, if there is one, because the share has ended or shows something else.
    void End();

    // ---- Events ----
    void OnResult(const RemoteControlRecord& record);  ///< the result of an action of the user
    void OnNotify(const RemoteControlRecord& record, const EngineId& rtcUserId);
    void OnLost();                                ///< the engine has ended the control
    void OnShareWatched(const EngineId& sharer);  ///< the user sees this participant's share from now on
    void OnShareStopped(const EngineId& sharer);  ///< this participant's share has ended
    /// The list of participants has changed. Messages of participants who were not in it can be handled now,
    /// and the participant in control may have left.
    void OnParticipantsListed();

private:
    enum class State {
        None,
        Asked,        ///< the user has asked the participant for control
        AwaitsShare,  ///< the participant has agreed, but the user does not see the share yet
        Controls,     ///< the user controls the participant's screen
        Granted,      ///< the user has agreed, but the engine has not confirmed it yet
        IsControlled  ///< the participant controls the user's screen
    };
    /// One control, from the request or the permission until its end. It belongs to one connection of the
    /// participant: a second computer with the same names may share the userId for some seconds.
    struct Control {
        State state = State::None;
        uint32_t peer = 0;
        EngineId connection = {};
        uint64_t number = 0;  ///< of this connection in the engine, while the two are paired
    };
    /// The control that begins when the control with the connection `ending` has ended. Its state is
    /// AwaitsShare, Granted or None.
    struct Successor : Control {
        EngineId ending = {};
        /// True if the user has taken the earlier control back. The engine confirms this; in the other case,
        /// a message of the participant does.
        bool isRevoked = false;
    };

    bool Is(State state, uint32_t peer) const { return m_now.state == state && m_now.peer == peer; }
    bool IsGrantedToParticipant() const {
        return m_now.state == State::Granted || m_now.state == State::IsControlled;
    }
    /// Whether a participant gets control of the user's screen as soon as the earlier control has ended.
    bool IsGrantWaiting() const { return m_next.state == State::Granted; }

    static bool IsThere(const Control& control);
    EngineId AskerOf(uint32_t userId) const;
    void Enter(State state, uint32_t peer, const EngineId& connection);
    void SetNext(const Control& next, const EngineId& ending, bool isRevoked = false);
    void Take(uint32_t peer, const EngineId& connection);
    void Begin(bool isTold);
    void Confirm();
    void SendEnd(const Control& ended);
    void SendEndAgain();
    void Close();
    void Succeed();
    tagSDKERR SendGrant(uint32_t userId, const EngineId& connection);
    void HandleRequest(uint32_t peer, const EngineId& connection);
    void HandleDelete(const EngineId& connection);
    void HandleRefusal();
    void OnTimeOut();
    RemoteControlRecord Pair(RemoteControlRecord::Action action) const;
    uint32_t StartPairing();
    void Unpair();
    void Tell(tagQvoRemoteControlState state, bool isGranted, bool isSelfController, uint32_t userId) const;
    void Track(int32_t controlType) const;
    uint32_t Self() const;

    AuxSharePolicy& m_share;
    Control m_now;
    Successor m_next;
    // This connection has given the user control of a screen while the user's own screen was controlled. The
    // library has refused it, and ignores the message about the end of that control.
    EngineId m_refused;
    std::map<uint32_t, EngineId> m_askers;  // who has asked for control, by userId
    // Messages of participants who are not in the list yet.
    std::vector<std::pair<RemoteControlRecord, EngineId>> m_early;
    LogicTimer m_limit;
    Control m_ended;  // the last control that the user has ended
    Again m_endAgain{"AuxRemoteControl::SendEnd", [this] { SendEndAgain(); }};
    RemoteControlRecord m_lastPair;
    /// Repeated until the engine accepts it; otherwise the participant would stay in control.
    Again m_unpairAgain{"AuxRemoteControl::Unpair", [this] { Unpair(); }};
};
