#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/device_records.h"

class IDevicePolicy;

/// What plays or is tested on the media engine in use: one ring, prompt or file at a time, the test of the
/// microphone, the recording of a voiceprint, and reports of levels. Each counts from the engine's yes until
/// it is stopped or has ended, and goes on when another engine takes over, but for rings and voiceprints. The
/// application keeps its numbers then. Logic thread only.
class DevicePlayback {
public:
    struct Sound {
        bool isRing = false;
        std::string path;
        int32_t loopCount = 0;  ///< 0 plays until stopped
        bool isSpeakerCheck = false;
    };

    // ---- Sounds. A new one ends the one before ----
    tagSDKERR Start(IDevicePolicy& policy, const Sound& sound, int32_t* playHandle);
    tagSDKERR StopRing(IDevicePolicy& policy) { return Stop(policy, true); }
    tagSDKERR StopFile(IDevicePolicy& policy) { return Stop(policy, false); }
    /// The engine has played to the end. Returns the application's number of the sound.
    int32_t HandleEnd(int32_t engineHandle);
    bool IsSilent() const { return !m_sound; }
    /// Numbers the sounds. Any thread: an engine that tells of an end means the sound that was the last then,
    /// and the next may begin before anybody hears of it.
    static uint32_t LastBegun();

    // ---- The test of the microphone ----
    tagSDKERR StartMicTest(IDevicePolicy& policy, uint32_t* sessionId);
    tagSDKERR StopMicTest(IDevicePolicy& policy, uint32_t sessionId);

    tagSDKERR RecordVoiceprint(IDevicePolicy& policy, QVOSDK::tagVoiceprintRecordState state);

    // ---- Levels. Each start needs its stop; a conference counts once. Without a policy they wait for one
    // ----
    void StartMicLevels(IDevicePolicy* policy, bool forConference);
    void StopMicLevels(IDevicePolicy* policy, bool forConference);
    void SetSpeakerLevels(IDevicePolicy* policy, bool isOn);

    // ---- Another engine ----
    void Pause(IDevicePolicy& policy);
    void Resume(IDevicePolicy& policy);

private:
    struct Running : Sound {
        int32_t engineHandle;
        int32_t handle;       ///< the application's
        bool isPlayedAsRing;  ///< as a file is, too, that another engine has taken over
    };
    struct MicTest {
        uint32_t engineSession;
        uint32_t session;  ///< the application's; 0 once it has ended that, and the engine has refused to
    };

    tagSDKERR Stop(IDevicePolicy& policy, bool isRing);
    tagSDKERR StopOnEngine(IDevicePolicy& policy) const;

    std::optional<Running> m_sound;
    std::optional<MicTest> m_micTest;
    bool m_isVoiceprintRecorded = false;
    uint32_t m_micLevelUsers = 0;
    bool m_isConfMicLevelOn = false;  ///< the conference is one of them
    bool m_isSpeakerLevelOn = false;
};
