#include <algorithm>
#include <limits>
#include <utility>

#include "conffactory/IConfFactory.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_os_adapter/vesk.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/UtEventNotify.h"

// ---- Rings and voice prompts ----

tagSDKERR DeviceManager::SetRingPath(const char* path) {
    if (!path || !*path) return SDKERR_INVALID_ARGUMENT;
    m_ringPath = path::WithSeparator(path);
    LOG(Info) << LogStream::FilterWord(m_ringPath);
    return SDKERR_SUCCESS;
}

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

    StopRingAndIvr();
    LOG(Info) << "ringpath:" << LogStream::FilterWord(file);
    int32_t playHandle = kNoHandle;
    const tagSDKERR result = m_devicePolicy->StartRing(loopCount, file, &playHandle, false);
    if (result != SDKERR_SUCCESS) {
        LOG(Error) << "Play ring path failed " << result;
        return result;
    }
    m_running.ringPlayHandle = playHandle;
    if (loopCount == 0 && ivrSeconds != 0) StartIvrPlayTimer(ivrSeconds);
    return SDKERR_SUCCESS;
}

std::string DeviceManager::FindRing(const std::string& ringName, bool useLanguageDir) const {
    // Names come from the conference server, and stay inside the folder.
    if (ringName.find_first_of(path::kSeparators) != ringName.npos) return {};
    const std::string languageDir = useLanguageDir ? path::Join(m_ringPath, m_localLanguage) : m_ringPath;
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

tagSDKERR DeviceManager::StopRingAndIvr() {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    m_ivrPlayTimer.Stop();
    if (m_running.ringPlayHandle == kNoHandle) return SDKERR_SUCCESS;
    const tagSDKERR result = m_devicePolicy->StopRing(m_running.ringPlayHandle);
    if (result != SDKERR_SUCCESS) {
        LOG(Error) << "Stop play ring path failed " << result;
        return result;
    }
    m_running.ringPlayHandle = kNoHandle;
    return SDKERR_SUCCESS;
}

void DeviceManager::StartIvrPlayTimer(uint32_t seconds) {
    constexpr uint32_t kLongest = std::numeric_limits<uint32_t>::max() / 1000;
    if (!m_ivrPlayTimer.Start(std::min(seconds, kLongest) * 1000)) LOG(Error) << "VESK_CreateRelTimer fail";
}

// ---- Audio files ----

tagSDKERR DeviceManager::StartPlayFile(int32_t loopCount, const char* filePath, int32_t* playHandle,
                                       bool isSpeakerCheck) {
    if (!HasPolicy()) return SDKERR_FAILED;
    const int32_t oldHandle = m_running.file ? m_running.file->handle : 0;
    PlayingFile file{.path = filePath ? filePath : "",
                     .loopCount = loopCount,
                     .isSpeakerCheck = isSpeakerCheck,
                     .handle = oldHandle};
    const tagSDKERR result =
        m_devicePolicy->StartPlayFile(loopCount, file.path, &file.handle, isSpeakerCheck);
    m_running.uiPlayHandle = file.handle;
    *playHandle = file.handle;
    m_running.file = std::move(file);
    return result;
}

tagSDKERR DeviceManager::StopPlayFile(int32_t playHandle) {
    if (playHandle == kNoHandle) {
        LOG(Error) << "playHandle error! playHandle: " << playHandle;
        return SDKERR_INVALID_ARGUMENT;
    }
    if (playHandle != m_running.uiPlayHandle) {
        LOG(Error) << "ui playHandle: " << m_running.uiPlayHandle << ", playHandle: " << playHandle;
    }
    if (!HasPolicy()) return SDKERR_FAILED;
    const PlayingFile file = std::exchange(m_running.file, std::nullopt).value_or(PlayingFile());
    m_running.uiPlayHandle = 0;
    const tagSDKERR result = m_devicePolicy->StopPlayFile(file.handle);
    return file.isRing ? m_devicePolicy->StopRing(file.handle) : result;
}

// ---- Tests of the microphone and the camera ----

tagSDKERR DeviceManager::OpenAudioPreview(uint32_t* sessionId) {
    if (!HasPolicy()) return SDKERR_FAILED;
    const tagSDKERR result = m_devicePolicy->OpenAudioPreview(&m_running.previewSessionId);
    m_running.isPreviewOpen = true;
    *sessionId = m_running.previewSessionId;
    return result;
}

tagSDKERR DeviceManager::StopAudioPreview(uint32_t sessionId) {
    if (!HasPolicy()) return SDKERR_FAILED;
    if (sessionId != m_running.uiPreviewSessionId) {
        LOG(Error) << "ui sessoin id: " << sessionId << ", session id: " << m_running.uiPreviewSessionId
                   << ", real session id: " << m_running.previewSessionId;
    }
    const tagSDKERR result = m_devicePolicy->StopAudioPreview(m_running.previewSessionId);
    m_running.isPreviewOpen = false;
    m_running.previewSessionId = 0;
    return result;
}

void DeviceManager::SetIsAudioPreview(uint32_t sessionId, bool isOpened) {
    LOG(Info) << "sessionId: " << sessionId << ", bOpened: " << isOpened;
    if (isOpened) {
        m_running.uiPreviewSessionId = sessionId;
    } else if (sessionId == m_running.uiPreviewSessionId) {
        m_running.uiPreviewSessionId = 0;
    }
}

tagSDKERR DeviceManager::StartCameraCheck() {
    LOG(Info) << "start check camera state.";
    return NMXAdaptor::RtcStartCameraCheck();
}

tagSDKERR DeviceManager::StopCameraCheck() {
    LOG(Info) << "stop check camera state.";
    return NMXAdaptor::RtcStopCameraCheck();
}

// ---- Level reports ----

void DeviceManager::StartCollectionMicLevel(bool forConference) {
    if (forConference) {
        if (m_running.isConfMicLevelOn || !GetConfFactory()->IsInConf()) return;
        m_running.isConfMicLevelOn = true;
    }
    if (++m_running.micLevelUsers > 1) {
        LOG(Info) << "already start, m_MicLevelUsedCount: " << m_running.micLevelUsers;
        return;
    }
    LOG(Info) << "m_MicLevelUsedCount: " << m_running.micLevelUsers;
    if (m_devicePolicy) m_devicePolicy->SetMicLevelTimer(true);
}

void DeviceManager::StopCollectionMicLevel(bool forConference) {
    if (m_running.micLevelUsers == 0) {
        LOG(Info) << "already stop";
        return;
    }
    if (forConference && !std::exchange(m_running.isConfMicLevelOn, false)) return;
    if (--m_running.micLevelUsers > 0) {
        LOG(Info) << "others still used, m_MicLevelUsedCount: " << m_running.micLevelUsers;
        return;
    }
    LOG(Info) << "m_MicLevelUsedCount: " << m_running.micLevelUsers;
    if (m_devicePolicy) m_devicePolicy->SetMicLevelTimer(false);
}

void DeviceManager::StartCollectionSpkLevel() {
    m_running.isSpkLevelOn = true;
    if (m_devicePolicy) m_devicePolicy->SetSpkLevelTimer(true);
}

void DeviceManager::StopCollectionSpkLevel() {
    m_running.isSpkLevelOn = false;
    if (m_devicePolicy) m_devicePolicy->SetSpkLevelTimer(false);
}
