// DeviceManager: rings, prompts, audio files and tests of devices.

#include <algorithm>
#include <limits>

#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfOwner.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/Settings.h"

// ---- Rings and voice prompts ----

tagSDKERR DeviceManager::SetRingPath(const char* path) {
    // An empty path is refused because StartRing reads an empty m_ringPath as "not set yet". A
    // refused call keeps the old folder.
    if (!path || !*path) return SDKERR_INVALID_ARGUMENT;
    m_ringPath = path::WithSeparator(path);
    LOG(Info) << LogStream::FilterWord(m_ringPath);
    return SDKERR_SUCCESS;
}

// The tests come before the policy switch and the timers, so a call refused by them leaves a sound
// that is playing, and its timers, untouched.
tagSDKERR DeviceManager::StartRing(const std::string& ringName, int32_t loopCount, bool useLanguageDir,
                                   uint32_t ivrSeconds) {
    if (m_spkDetail.status == kDeviceClosed) {
        LOG(Error) << "start ring failed, spk status is off, ringName:" << ringName;
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    if (m_ringPath.empty()) {
        LOG(Error) << "Has not set ring path";
        return SDKERR_INVALID_ARGUMENT;
    }
    const std::string file = FindRing(ringName, useLanguageDir);
    if (file.empty()) {
        LOG(Error) << "play path not file";
        UtEventNotify::AddUtEventStartRingPlayNoFile(ringName);
        return SDKERR_INVALID_ARGUMENT;
    }

    SwitchDevicePolicy();
    // Both timers belong to the sound before this one. If they kept running, a late time limit or
    // a repeated stop from StopRingAndIvr could hit the new ring.
    m_ivrPlayTimer.Stop();
    m_ringOffAgain.Stop();
    LOG(Info) << "ringpath:" << LogStream::FilterWord(file);
    int32_t playHandle = kNoHandle;
    const tagSDKERR result = m_playback.Start(
        *m_devicePolicy, {.isRing = true, .path = file, .loopCount = loopCount}, &playHandle);
    if (result != SDKERR_SUCCESS) {
        LOG(Error) << "Play ring path failed " << result;
        return result;
    }
    // The time limit is set only after a successful start, for loopCount 0 and a length other than
    // 0. With loopCount 0 and ivrSeconds 30 the timer gets 30000; with loopCount 3 there is no
    // timer. StartRingByName passes 0 seconds and so never sets one.
    if (loopCount == 0 && ivrSeconds != 0) StartIvrPlayTimer(ivrSeconds);
    return SDKERR_SUCCESS;
}

std::string DeviceManager::FindRing(const std::string& ringName, bool useLanguageDir) const {
    // The conference server sends these names. They must not lead out of the folder.
    if (ringName.find_first_of(path::kSeparators) != ringName.npos) return {};
    const std::string languageDir =
        useLanguageDir ? path::Join(m_ringPath, GetSettings().localLanguage) : m_ringPath;
    // The extension counts more than the folder. For "a" the order is a.mp3 in the ring folder,
    // a.mp3 in the language folder, then a.wav in each. An MP3 of the language thus wins over a
    // WAV in the ring folder. Without useLanguageDir both folders are the same and the result does
    // not change. An empty result means that nothing was found.
    for (const char* extension : {".mp3", ".wav"}) {
        for (const std::string& folder : {m_ringPath, languageDir}) {
            const std::string file = path::Join(folder, ringName + extension);
            if (VESK_IsFileExist(file)) return file;
        }
    }
    return {};
}

tagSDKERR DeviceManager::StartRingByName(const std::string& ringName, int32_t loopCount) {
    return StartRing(ringName, loopCount, false, 0);
}

/// Repeated until the engine accepts it, because an endless sound does not end by itself.
tagSDKERR DeviceManager::StopRingAndIvr() {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    m_ivrPlayTimer.Stop();
    const tagSDKERR result = m_ringOffAgain.After(m_playback.StopRing(*m_devicePolicy));
    if (result != SDKERR_SUCCESS) LOG(Error) << "Stop play ring path failed " << result;
    return result;
}

void DeviceManager::StartIvrPlayTimer(uint32_t seconds) {
    // The largest number of seconds whose milliseconds fit into 32 bits: 4294967295 / 1000 =
    // 4294967. Without this limit, 4294968 seconds would wrap around to 704 milliseconds.
    constexpr uint32_t kMaxSeconds = std::numeric_limits<uint32_t>::max() / 1000;
    if (!m_ivrPlayTimer.Start(std::min(seconds, kMaxSeconds) * 1000))
        LOG(Error) << "VESK_CreateRelTimer fail";
}

// ---- Audio files ----

tagSDKERR DeviceManager::StartPlayFile(int32_t loopCount, const char* filePath, int32_t* playHandle,
                                       bool isSpeakerCheck) {
    // A null path is passed on as an empty one, so m_playback decides what happens to it. Unlike
    // StartRing, this leaves isRing at its default and does not look at the speaker's status.
    if (!HasPolicy()) return SDKERR_FAILED;
    SwitchDevicePolicy();
    return m_playback.Start(
        *m_devicePolicy,
        {.path = filePath ? filePath : "", .loopCount = loopCount, .isSpeakerCheck = isSpeakerCheck},
        playHandle);
}

/// Only one file plays at a time, so any handle means that file.
tagSDKERR DeviceManager::StopPlayFile(int32_t playHandle) {
    if (playHandle == kNoHandle) {
        LOG(Error) << "playHandle error! playHandle: " << playHandle;
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!HasPolicy()) return SDKERR_FAILED;
    return m_playback.StopFile(*m_devicePolicy);
}

// ---- Tests of the microphone and the camera ----

tagSDKERR DeviceManager::OpenAudioPreview(uint32_t* sessionId) {
    if (!HasPolicy()) return SDKERR_FAILED;
    return m_playback.StartMicTest(*m_devicePolicy, sessionId);
}

tagSDKERR DeviceManager::StopAudioPreview(uint32_t sessionId) {
    if (!HasPolicy()) return SDKERR_FAILED;
    return m_playback.StopMicTest(*m_devicePolicy, sessionId);
}

tagSDKERR DeviceManager::StartCameraCheck() {
    LOG(Info) << "start check camera state.";
    // A stop that is still being repeated from an earlier check would end the new one, so it is
    // cancelled first.
    m_checkAgain.Stop();
    const tagSDKERR result = NMXAdaptor::RtcStartCameraCheck();
    if (result != SDKERR_SUCCESS) StopCameraCheck();  // the engine may have opened the camera
    return result;
}

tagSDKERR DeviceManager::StopCameraCheck() {
    LOG(Info) << "stop check camera state.";
    // The preview is restored after the engine was told to stop, whether or not it accepted. A
    // failed StartCameraCheck comes through here as well, but returns its own error and not the
    // one from this stop.
    const tagSDKERR result = m_checkAgain.After(NMXAdaptor::RtcStopCameraCheck());
    RestorePreview();
    return result;
}

// ---- Level reports ----

void DeviceManager::StartCollectionMicLevel(bool forConference) {
    // Only the start depends on being in a conference. The stop has no such test, so reports that
    // began in a conference can still be ended after it.
    if (forConference && !ConfOwner::Get().IsInConf()) return;
    // The policy is passed as a plain pointer without a test, here and in the three methods below,
    // so m_playback has to accept null.
    m_playback.StartMicLevels(m_devicePolicy.get(), forConference);
}

void DeviceManager::StopCollectionMicLevel(bool forConference) {
    m_playback.StopMicLevels(m_devicePolicy.get(), forConference);
}

void DeviceManager::StartCollectionSpkLevel() {
    m_playback.SetSpeakerLevels(m_devicePolicy.get(), true);
}

void DeviceManager::StopCollectionSpkLevel() {
    m_playback.SetSpeakerLevels(m_devicePolicy.get(), false);
}
