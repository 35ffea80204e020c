#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "dataconf/ShareRecords.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// Control of a shared screen over the auxiliary stream. A viewer asks the sharer, who grants or rejects;
/// either can end it. The user controls somebody, or is controlled, or neither. Logic thread only.
class AuxRemoteControl {
public:
    explicit AuxRemoteControl(AuxSharePolicy& share);

    bool IsControlling() const;  ///< the user has been given somebody else's screen
    bool IsController(uint32_t userId) const;

    // ---- As a viewer ----
    tagSDKERR Request(uint32_t sharerId);
    tagSDKERR Release(uint32_t userId);  ///< either of the two, or 0; also as the sharer
    tagSDKERR Input(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data, uint32_t length);

    // ---- As the sharer. Somebody else's control ends first ----
    tagSDKERR Grant(uint32_t userId);
    tagSDKERR Revoke(uint32_t userId);
    tagSDKERR Reject(uint32_t controllerId);

    void End();  ///< from whichever side; nothing when there is no control

    // ---- What the engine tells ----
    void OnResult(const RemoteControlRecord& record);  ///< of the user's own action
    void OnNotify(const RemoteControlRecord& record, const EngineId& rtcUserId);
    void OnLost();                         ///< the stream has ended the control
    void OnShareWatched(uint32_t userId);  ///< somebody's share can be seen from now on
    void OnShareStopped(uint32_t userId);  ///< there is nothing to control any more
    void OnPeopleListed();  ///< who was not known yet may be now, and the other one may be gone

private:
    enum class State {
        None,
        Asked,        ///< the user has asked the peer
        AwaitsShare,  ///< the peer has agreed, but her share is not on the user's screen yet
        Controls,     ///< the user does the peer's screen
        Granted,      ///< the user lets the peer, which the engine has not confirmed yet
        IsControlled  ///< by the peer
    };
    /// One control, from what began it until its end. It is replaced as a whole.
    struct Control {
        State state = State::None;
        uint32_t peer = 0;
    };
    /// What begins when the control of `ending` has ended.
    struct Successor {
        State state = State::None;  ///< AwaitsShare, Granted or None
        uint32_t peer = 0;
        uint32_t ending = 0;
        bool isRevoked = false;  ///< the engine confirms that, while who was released tells of it herself
    };

    bool Is(State state, uint32_t peer) const { return m_now.state == state && m_now.peer == peer; }
    bool IsGivenAway() const { return m_now.state == State::Granted || m_now.state == State::IsControlled; }
    /// The user lets the next one as soon as the control before has ended.
    bool IsPromised() const { return m_next.state == State::Granted; }

    void Enter(State state, uint32_t peer);
    void Take(uint32_t peer);
    void Begin(bool isTold);
    void Confirm();
    void SendEnd(Control ended);
    void SendEndAgain();
    void Close();
    void Succeed();
    tagSDKERR SendGrant(uint32_t userId);
    void HandleRequest(uint32_t peer);
    void HandleDelete(uint32_t peer);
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
    uint32_t m_refusedId = 0;  // who will tell of an end that was no beginning
    std::vector<std::pair<RemoteControlRecord, EngineId>> m_early;  // from people who are not listed yet
    LogicTimer m_limit;
    Control m_ended;  // the last one, as far as the user ended it
    Again m_endAgain{"AuxRemoteControl::SendEnd", [this] { SendEndAgain(); }};
    RemoteControlRecord m_lastPair;
    /// Who was in control would stay so.
    Again m_unpairAgain{"AuxRemoteControl::Unpair", [this] { Unpair(); }};
};
