#include "devicemgr/DevicePlayback.h"

#include <atomic>
#include <utility>

#include "devicemgr/IDevicePolicy.h"
#include "msgcenter/Again.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

// ---- Sounds ----

namespace {
std::atomic<uint32_t> g_lastBegun{0};
}

uint32_t DevicePlayback::LastBegun() {
    return g_lastBegun;
}

/// Reports the end of the file that played before. If the application itself has started another file, it
/// knows of the end, unless the new file was refused.
tagSDKERR DevicePlayback::Start(IDevicePolicy& policy, const Sound& sound, int32_t* playHandle) {
    if (m_sound) StopOnEngine(policy);
    const std::optional<Running> before = std::exchange(m_sound, std::nullopt);
    ++g_lastBegun;
    const tagSDKERR result =
        sound.isRing ? policy.StartRing(sound.loopCount, sound.path, playHandle, false)
                     : policy.StartPlayFile(sound.loopCount, sound.path, playHandle, sound.isSpeakerCheck);
    if (before && !before->isRing && (sound.isRing || result != SDKERR_SUCCESS)) {
        SetSpeakerLevels(&policy, false);
        CallbackToQvosdkHelper::OnStopPlayAudioFileNotify(before->handle);
    }
    if (result == SDKERR_SUCCESS) m_sound = Running{sound, *playHandle, *playHandle, sound.isRing};
    return result;
}

tagSDKERR DevicePlayback::StopOnEngine(IDevicePolicy& policy) const {
    return m_sound->isPlayedAsRing ? policy.StopRing(m_sound->engineHandle)
                                   : policy.StopPlayFile(m_sound->engineHandle);
}

tagSDKERR DevicePlayback::Stop(IDevicePolicy& policy, bool isRing) {
    // The engine may have reported the end of an earlier file while the last one still plays.
    if (!m_sound && !isRing) policy.StopPlayFile(0);
    if (!m_sound || m_sound->isRing != isRing) return SDKERR_SUCCESS;
    const tagSDKERR result = StopOnEngine(policy);
    if (result == SDKERR_SUCCESS) m_sound.reset();
    return result;
}

int32_t DevicePlayback::HandleEnd(int32_t engineHandle) {
    // An endless sound does not end by itself, so the engine means the sound before it.
    if (!m_sound || m_sound->loopCount == 0) return engineHandle;
    const int32_t handle = m_sound->handle;
    m_sound.reset();
    return handle;
}

// ---- The test of the microphone ----

namespace {
constexpr uint32_t kNoSession = 0;
}

tagSDKERR DevicePlayback::StartMicTest(IDevicePolicy& policy, uint32_t* sessionId) {
    if (m_micTest && m_micTest->session != kNoSession) {
        LOG(Warn) << "AudioPreview is already open!";
        return SDKERR_FAILED;
    }
    const tagSDKERR result = policy.OpenAudioPreview(sessionId);
    if (result != SDKERR_SUCCESS) return result;
    m_micTest = {*sessionId, *sessionId};
    StartMicLevels(&policy, false);
    return SDKERR_SUCCESS;
}

/// The engine may have ended the test already, and refuses to stop it then. The next test can start anyway.
tagSDKERR DevicePlayback::StopMicTest(IDevicePolicy& policy, uint32_t sessionId) {
    if (!m_micTest) {
        LOG(Warn) << "AudioPreview is not open!";
        return SDKERR_FAILED;
    }
    const uint32_t session = std::exchange(m_micTest->session, kNoSession);
    if (sessionId != session) {
        LOG(Warn) << "ui sessoin id: " << sessionId << ", session id: " << session;
    }
    if (session != kNoSession) StopMicLevels(&policy, false);
    const tagSDKERR result = policy.StopAudioPreview(m_micTest->engineSession);
    if (result == SDKERR_SUCCESS) m_micTest.reset();
    return result;
}

namespace {

void StopVoiceprint();

/// Repeated until the NMX engine accepts it; otherwise it would record on while the other engine is used.
Again& VoiceprintAgain() {
    static auto& again = *new Again("StopVoiceprint", &StopVoiceprint);
    return again;
}

void StopVoiceprint() {
    VoiceprintAgain().After(NMXAdaptor::ControlVoiceprintRecord(QVOSDK::VOICEPRINT_RECORD_STOP));
}

}  // namespace

tagSDKERR DevicePlayback::RecordVoiceprint(IDevicePolicy& policy, QVOSDK::tagVoiceprintRecordState state) {
    if (state == QVOSDK::VOICEPRINT_RECORD_START) VoiceprintAgain().Stop();
    const tagSDKERR result = policy.ControlVoiceprintRecord(state);
    if (result == SDKERR_SUCCESS) m_isVoiceprintRecorded = state == QVOSDK::VOICEPRINT_RECORD_START;
    return result;
}

// ---- Levels ----

void DevicePlayback::StartMicLevels(IDevicePolicy* policy, bool forConference) {
    if (forConference && std::exchange(m_isConfMicLevelOn, true)) return;
    const bool isFirst = ++m_micLevelUsers == 1;
    LOG(Info) << "m_MicLevelUsedCount: " << m_micLevelUsers;
    if (isFirst && policy) policy->SetMicLevelTimer(true);
}

void DevicePlayback::StopMicLevels(IDevicePolicy* policy, bool forConference) {
    if (m_micLevelUsers == 0) {
        LOG(Info) << "already stop";
        return;
    }
    if (forConference && !std::exchange(m_isConfMicLevelOn, false)) return;
    const bool isLast = --m_micLevelUsers == 0;
    LOG(Info) << "m_MicLevelUsedCount: " << m_micLevelUsers;
    if (isLast && policy) policy->SetMicLevelTimer(false);
}

void DevicePlayback::SetSpeakerLevels(IDevicePolicy* policy, bool isOn) {
    m_isSpeakerLevelOn = isOn;
    if (policy) policy->SetSpkLevelTimer(isOn);
}

// ---- Another engine ----

void DevicePlayback::Pause(IDevicePolicy& policy) {
    if (m_sound) StopOnEngine(policy);
    if (m_sound && m_sound->isRing) m_sound.reset();
    if (m_micTest) policy.StopAudioPreview(m_micTest->engineSession);
    if (m_micTest && m_micTest->session == kNoSession) m_micTest.reset();
    // The recording of a voiceprint does not go on with the other engine. The application is told that it has
    // ended.
    if (std::exchange(m_isVoiceprintRecorded, false)) StopVoiceprint();
    if (m_micLevelUsers > 0) policy.SetMicLevelTimer(false);
    if (m_isSpeakerLevelOn) policy.SetSpkLevelTimer(false);
}

/// Starts the sound, the microphone test and the level reports on the other engine. What that engine refuses
/// to start has ended.
void DevicePlayback::Resume(IDevicePolicy& policy) {
    if (m_sound) {
        m_sound->isPlayedAsRing = true;
        ++g_lastBegun;
        const tagSDKERR result = policy.StartRing(m_sound->loopCount, m_sound->path, &m_sound->engineHandle,
                                                  m_sound->isSpeakerCheck);
        if (result != SDKERR_SUCCESS) {
            m_isSpeakerLevelOn = false;
            CallbackToQvosdkHelper::OnStopPlayAudioFileNotify(m_sound->handle);
            m_sound.reset();
        }
    }
    if (m_micTest && policy.OpenAudioPreview(&m_micTest->engineSession) != SDKERR_SUCCESS) {
        m_micTest.reset();
        StopMicLevels(nullptr, false);
    }
    if (m_micLevelUsers > 0) policy.SetMicLevelTimer(true);
    if (m_isSpeakerLevelOn) policy.SetSpkLevelTimer(true);
}
