#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/media_records.h"
#include "qvo/result_codes.h"

namespace sorvik::nmx {
class ISRTCEngineEventHandler;
class ISRTCInformalEventHandler;
}  // namespace sorvik::nmx
namespace sorvik::rtc {
class ISRTCEngineEventHandler;
}

/// What the folders above do when the media engines or the devices report something. The start of the library
/// registers the real object (process/MediaFollower.cpp); this base class does nothing. Logic thread only.
class EngineFollower {
public:
    virtual ~EngineFollower() = default;
    static EngineFollower& Get();
    static void Set(EngineFollower& follower);  ///< `follower` must live as long as the process

    // ---- The receivers of an engine's own events, called on its threads ----
    virtual sorvik::nmx::ISRTCEngineEventHandler* NmxEvents() { return nullptr; }
    virtual sorvik::nmx::ISRTCInformalEventHandler* NmxInformalEvents() { return nullptr; }
    virtual sorvik::rtc::ISRTCEngineEventHandler* RtcEvents() { return nullptr; }

    // ---- The engines ----
    virtual void OnNmxStarted() {}
    /// The engine is about to join the conference's main media room. The devices have to be ready for it.
    virtual void OnNmxRoomAsked(bool /*isAudience*/, uint32_t /*joinMicMode*/) {}
    /// None of the room's media servers can be reached, or the engine has refused. An empty id means the
    /// conference's main room.
    virtual void OnNmxRoomRefused(const std::string& /*roomId*/, uint32_t /*error*/, const char* /*reason*/) {
    }
    virtual void OnBackgroundChanged() {}  ///< the virtual background can be shown, or has failed
    virtual void OnCollaborationChanged(bool /*isSharing*/) {}  ///< shares run over the engine, or do not
    virtual void SetShareSuperResolution(bool /*enable*/) {}
    virtual bool IsRecordingLocally() { return false; }

    // ---- The devices ----
    virtual void ListDevices(tagQvoDeviceType) {}  ///< reads the list of devices into GetDevices()
    virtual void MuteSelf(bool /*isMute*/) {}      ///< also tells the conference
    /// Opens the engine's microphone if it counts as open, and otherwise closes it. Returns the engine's
    /// answer.
    virtual tagSDKERR ApplyMic() { return SDKERR_SUCCESS; }
    virtual void PublishComputer() {
    }  ///< writes what the engine needs to know about this computer to the configuration
    virtual void OnCameraUnplugged(const std::string& /*deviceId*/) {}  ///< the camera is still in the list

    // ---- Shares ----
    virtual bool IsAuxShareMode() { return false; }    ///< whether shares run over the media engine
    virtual void ControlShare(bool /*mayUseMore*/) {}  ///< the processor can do more, or has to do less
};
