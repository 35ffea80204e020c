#pragma once

#include <cstdint>

#include "qvo/sdk/attendee.h"
#include "qvo/sdk/waiting_room.h"

namespace qvoconflogic {

/// What the library itself does about a change that the application is told of. The rooms above do it; the
/// start of the library brings them (process/ConfFollower.cpp). Logic thread only.
class Follower {
public:
    virtual ~Follower() = default;
    static Follower& Get();
    static void Set(Follower& follower);  ///< lives as long as the process

    // ---- Into a conference, and out of it ----
    virtual void OnSentToWaitingRoom() {}
    virtual void OnConnected(QVOSDK::tagJoinStatusType /*joinStatus*/) {}
    virtual void OnEnded() {}

    // ---- The user ----
    virtual void OnSelfRoleChanged(QVOSDK::tagConfRole /*before*/, QVOSDK::tagConfRole /*role*/) {}
    virtual void OnSelfInterpretationChanged(const QVOSDK::tagInterpreterInfo& /*before*/,
                                             const QVOSDK::tagInterpreterInfo& /*now*/) {}
    virtual void OnSelfRoleKept(QVOSDK::tagConfRole /*role*/) {}  ///< also the first one
    virtual void OnSoundSwitched() {}                             ///< his microphone or his speaker

    // ---- The conference ----
    virtual void OnCallOfTwoBegun() {}               ///< both are there
    virtual void OnCalleeRings(bool /*isStill*/) {}  ///< or has answered, of a call of two
    virtual void OnOwnShareStopped() {}
    virtual void OnInterpretationClosed() {}
    virtual void OnVoiceAssistantChanged(bool /*isOpen*/) {}
    virtual void OnDataGuardAudioChanged(uint32_t /*enable*/) {}
    virtual void OnScreenShotsForbidden(bool /*isForbidden*/) {}
};

}  // namespace qvoconflogic
