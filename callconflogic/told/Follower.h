#pragma once

#include <cstdint>

#include "qvo/sdk/attendee.h"
#include "qvo/sdk/waiting_room.h"

namespace qvoconflogic {

/// What the library itself does about a change that the application is told of. The folders above do it,
/// through the object in process/ConfFollower.cpp. Logic thread only.
class Follower {
public:
    virtual ~Follower() = default;
    static Follower& Get();
    static void Set(Follower& follower);  ///< lives as long as the process

    // ---- Joining and leaving ----
    virtual void OnSentToWaitingRoom() {}
    virtual void OnConnected(QVOSDK::tagJoinStatusType /*joinStatus*/) {}
    virtual void OnEnded() {}

    // ---- The user ----
    virtual void OnSelfRoleChanged(QVOSDK::tagConfRole /*before*/, QVOSDK::tagConfRole /*role*/) {}
    virtual void OnSelfInterpretationChanged(const QVOSDK::tagInterpreterInfo& /*before*/,
                                             const QVOSDK::tagInterpreterInfo& /*now*/) {}
    virtual void OnSelfRoleKept(QVOSDK::tagConfRole /*role*/) {}  ///< also called for the first role
    virtual void OnSoundSwitched() {}  ///< the user's microphone or speaker was opened or closed

    // ---- The conference ----
    virtual void OnCallOfTwoBegun() {}  ///< both participants of a call have joined
    /// The callee of a call between two participants still rings, or has answered.
    virtual void OnCalleeRings(bool /*isStill*/) {}
    virtual void OnOwnShareStopped() {}
    virtual void OnInterpretationClosed() {}
    virtual void OnVoiceAssistantChanged(bool /*isOpen*/) {}
    virtual void OnDataGuardAudioChanged(uint32_t /*enable*/) {}
    virtual void OnScreenShotsForbidden(bool /*isForbidden*/) {}
};

}  // namespace qvoconflogic
