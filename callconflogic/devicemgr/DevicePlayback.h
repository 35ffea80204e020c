#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/device_records.h"

class IDevicePolicy;

/// Everything that plays or is tested on the media engine in use: one ring, prompt or file at a time, the
/// test of the microphone, the recording of a voiceprint, and reports of levels. If another engine takes
/// over, all of this goes on there, except rings and voiceprints, and the application's handles stay valid.
/// Logic thread only.
class DevicePlayback {
public:
    struct Sound {
        bool isRing = false;
        std::string path;
        int32_t loopCount = 0;  ///< 0: the sound plays until it is stopped
        bool isSpeakerCheck = false;
    };

    // ---- Sounds. A new sound ends the last one ----
    tagSDKERR Start(IDevicePolicy& policy, const Sound& sound, int32_t* playHandle);
    tagSDKERR StopRing(IDevicePolicy& policy) { return Stop(policy, true); }
    tagSDKERR StopFile(IDevicePolicy& policy) { return Stop(policy, false); }
    /// The engine has played a sound to its end. Returns the application's handle of the sound.
    int32_t HandleEnd(int32_t engineHandle);
    bool IsSilent() const { return !m_sound; }
    /// Returns the number of the last sound. Any thread may call it: an engine that reports an end means the
    /// sound that is the last one at that moment, and the next sound may begin before the logic thread gets
    /// the report.
    static uint32_t LastBegun();

    // ---- The test of the microphone ----
    tagSDKERR StartMicTest(IDevicePolicy& policy, uint32_t* sessionId);
    tagSDKERR StopMicTest(IDevicePolicy& policy, uint32_t sessionId);

    tagSDKERR RecordVoiceprint(IDevicePolicy& policy, QVOSDK::tagVoiceprintRecordState state);

    // ---- Levels. Each start needs a stop, but all starts for the conference count as one ---- `policy` may
    // be null. Then the engine is told later, when there is a policy.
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
        bool isPlayedAsRing;  ///< also true for a file that has moved to another engine
    };
    struct MicTest {
        uint32_t engineSession;
        /// The application's id of the test. 0 if the application has ended the test, but the engine has
        /// refused to end it.
        uint32_t session;
    };

    tagSDKERR Stop(IDevicePolicy& policy, bool isRing);
    tagSDKERR StopOnEngine(IDevicePolicy& policy) const;

    std::optional<Running> m_sound;
    std::optional<MicTest> m_micTest;
    bool m_isVoiceprintRecorded = false;
    uint32_t m_micLevelUsers = 0;
    bool m_isConfMicLevelOn = false;  ///< the conference is counted in m_micLevelUsers
    bool m_isSpeakerLevelOn = false;
};
