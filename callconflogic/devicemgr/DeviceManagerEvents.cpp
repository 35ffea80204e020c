// DeviceManager: events of the engines. Devices are plugged in or unplugged, and fail.

#include <algorithm>
#include <optional>
#include <utility>

#include "devicemgr/DeviceManager.h"
#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "qvo/sdk/device_records.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/EngineCommon.h"
#include "util/Log.h"

namespace {

// Turns reports of the engines into new device lists, a new choice of device, and notices to the
// application and the participants. HandleDeviceStateChange drops reports of an engine that is not
// in use and hands the others to one handler for each kind of device. A handler notes the old
// device, reads the list again, chooses, and only then tells the application, because the notice
// carries the new index. Camera errors pass through HandleCameraFailure, which keeps
// m_camDetail.isFailing, and HandleCamDeviceChange relies on that flag. Microphone and speaker
// handlers put isSwitched back, so that an automatic change does not count as the user's.
QVOSDK::tagCameraStartErrorType ConvertCameraErrorCode(uint32_t errorCode) {
    switch (errorCode) {
        case 0:
            return QVOSDK::CAMERA_START_SUCCESS;
        case 0xF0000004:
        case 0x80000004:
        case 103:
        case 105:
            return QVOSDK::CAMERA_START_OCCUPIED;
        case 7:
            return QVOSDK::CAMERA_START_ERROR_4;
        case 8:
            return QVOSDK::CAMERA_START_ERROR_5;
        default:
            return QVOSDK::CAMERA_START_FAILED;
    }
}

// These reasons have their own numbering, so ConvertCameraErrorCode cannot serve for them: 8 is
// CAMERA_START_ERROR_5 there and CAMERA_START_FAILED here.
QVOSDK::tagCameraStartErrorType ConvertCameraReason(uint32_t reason) {
    constexpr QVOSDK::tagCameraStartErrorType kError3{3};
    switch (reason) {
        case 0:
            return QVOSDK::CAMERA_START_SUCCESS;
        case 4:
            return kError3;
        case 5:
            return QVOSDK::CAMERA_START_OCCUPIED;
        case 11:
            return QVOSDK::CAMERA_START_ERROR_4;
        default:
            return QVOSDK::CAMERA_START_FAILED;
    }
}

}  // namespace

// ---- Devices come and go ----

void DeviceManager::HandleDeviceStateChange(PolicyType engine, const std::string& deviceId,
                                            int32_t deviceType, int32_t deviceState) {
    enum { kSpeaker = 0, kMicrophone = 1, kCamera = 2, kUnplugged = 2 };
    DeviceManager& manager = GetInstance();
    LOG(Info) << "rtc device status change deviceType:" << deviceType << "deviceState:" << deviceState;
    // Read before SwitchDevicePolicy, which may start the other engine. What counts is whether
    // both were running when the event came.
    const bool areBothRunning = NMXAdaptor::IsInitFinish() && RTCAdaptor::IsInitFinish();
    if (manager.m_devicePolicy) manager.SwitchDevicePolicy();  // otherwise events of both engines would count
    // If that has started the other engine, the other engine does not report this change.
    if (engine != manager.m_currentPolicy && areBothRunning) return;
    switch (deviceType) {
        case kSpeaker:
            return manager.HandleSpkDeviceChange();
        case kMicrophone:
            return manager.HandleMicDeviceChange();
        default:
            // Types other than speaker and microphone refresh the cameras, but only an unplugged
            // camera is passed to EngineFollower.
            if (deviceType == kCamera && deviceState == kUnplugged)
                EngineFollower::Get().OnCameraUnplugged(deviceId);
            return manager.HandleCamDeviceChange();
    }
}

void DeviceManager::HandleCamDeviceChange() {
    PrintDetail(QVO_DEVICE_CAMERA, "old");
    const DeviceBaseInfo* oldCamera = m_camDetail.Current();
    // The id is copied because GetDeviceInfoFromUlx replaces the list that oldCamera points into.
    // Afterwards the pointer is only tested for null.
    const std::string oldId = oldCamera ? oldCamera->deviceId : "";
    GetDeviceInfoFromUlx(QVO_DEVICE_CAMERA);

    // This is 0 for an empty list too, so it may be used as an index into the list only if
    // hasCamera.
    const uint32_t camera = GetValidCamDevSerNum(oldId);
    const bool hasCamera = !m_camDetail.deviceList.empty();
    SetCamIndexForPreview(camera);
    // Only another camera has come or gone. The engine reports when the one in use works again.
    const bool isStillFailing =
        hasCamera && CurrentConf() && m_camDetail.isFailing && m_camDetail.status == kDeviceOpen &&
        m_camDetail.deviceList[camera].deviceId == oldId && OpenCameraAt(camera) == SDKERR_SUCCESS;
    // SetCamIndex would announce the camera as open, although it still fails. Here only the record
    // of the camera in use is brought up to date.
    if (isStillFailing) {
        UseCamera(camera);  // its place in the list may have changed
    } else if (hasCamera) {
        SetCamIndex(camera);
    }
    // Needed if the preview had no camera before.
    if (hasCamera && !oldCamera && m_bCamPreviewSelectable) ResetPreViewRender();
    // A camera that still fails has already been passed to OpenCameraAt above, so it is not opened
    // a second time.
    if (CurrentConf() && !isStillFailing) {
        OpenCamera(hasCamera ? int32_t{m_camDetail.IsToStayOpen()} : kNoCamera, true);
    } else if (!hasCamera) {
        m_camDetail.status = kDeviceClosed;  // also while the conference is joined again
    }
    // The camera stays closed when it is plugged in again, also if the request to join has asked for it.
    if (!hasCamera) m_camDetail.isSwitched = true;
    // The application is told, because the user has not switched the camera.
    if (!hasCamera && ConfOwner::Get().HasConfOrJoin()) NotifyCameraState(kDeviceStateUnknown);
    // Comes after the choice and the opening, so that the application gets the index that is valid
    // in the new list.
    CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(QVO_DEVICE_CAMERA, m_camDetail.deviceList,
                                                       m_camDetail.CurrentIndex(), false);
    ReportCameraState();
    PrintDetail(QVO_DEVICE_CAMERA, "new");
    ReportDeviceList(QVO_DEVICE_CAMERA);
}

void DeviceManager::HandleMicDeviceChange() {
    HandleSoundDeviceChange(QVO_DEVICE_MIC, m_micSizeChangeTimes, [this](uint32_t microphone, bool isSame) {
        // If the device in use has kept its place, the engine is not asked to choose it again. The
        // cast gives both branches the type void.
        isSame ? ReportDeviceList(QVO_DEVICE_MIC) : static_cast<void>(SetMicIndex(microphone));
    });
    // Must follow the new list and the new choice, because RefusalToOpen looks at m_micDetail as
    // it is now.
    FollowMicPlug();
}

/// Closes the microphone when the last one is unplugged, and opens it with the next one. The user has
/// switched neither.
void DeviceManager::FollowMicPlug() {
    // isSwitched is put back after either call of MuteSelf, and m_devicesToReopen after the one
    // that closes.
    const bool wasSwitched = m_micDetail.isSwitched;
    const DevicesToReopen before = m_devicesToReopen;
    if (RefusalToOpen(QVO_DEVICE_MIC) == SDKERR_DEVICE_NOT_FOUND) {
        // Outside a conference, or if the microphone was not to stay open, missingMic is left as
        // it was.
        if (!CurrentConf() || !m_micDetail.IsToStayOpen()) return;
        EngineFollower::Get().MuteSelf(true);
        m_devicesToReopen = before;
        m_devicesToReopen.missingMic = true;
    } else if (before.missingMic) {
        EngineFollower::Get().MuteSelf(false);
        m_devicesToReopen.missingMic = false;
    }
    m_micDetail.isSwitched = wasSwitched;
}

void DeviceManager::HandleSpkDeviceChange() {
    // isSame is ignored for the speaker: a plug may add or remove the hands-free entry of a
    // headset, so GetValidSpkDevNum decides each time.
    HandleSoundDeviceChange(QVO_DEVICE_SPEAKER, m_spkSizeChangeTimes,
                            [this](uint32_t speaker, bool) { SetSpkIndex(GetValidSpkDevNum(speaker)); });
    const bool wasSwitched = m_spkDetail.isSwitched;
    if (m_spkDetail.HasNone()) {
        // This is refused, and kept for the next speaker.
        if (CurrentConf() && m_spkDetail.IsOpen()) OpenSpeaker(true);
    } else if (std::exchange(m_devicesToReopen.missingSpeaker, false)) {
        // If the sound is disconnected, the wish moves to the speaker flag and is not lost.
        if (OpenSpeaker(true) == SDKERR_AUDIO_DISCONNECTED) m_devicesToReopen.speaker = true;
    }
    m_spkDetail.isSwitched = wasSwitched;
}

void DeviceManager::HandleSoundDeviceChange(uint32_t deviceType, SizeChangeTimes& times,
                                            const std::function<void(uint32_t index, bool isSame)>& select) {
    DeviceBaseDetail& detail = *Detail(deviceType);
    PrintDetail(deviceType, "old");
    const size_t oldSize = detail.deviceList.size();
    // The engine has chosen the first device, which stays in use.
    if (oldSize > 0 && !detail.Find()) detail.Use(0);
    // Taken before the list is read again, to be compared with the place that Find gives
    // afterwards.
    const std::optional<uint32_t> oldIndex = detail.Find();
    GetDeviceInfoFromUlx(deviceType);

    const auto& devices = detail.deviceList;
    if (devices.empty()) {
        // With no device left there is nothing to select, but the empty list is still reported.
        ReportDeviceList(deviceType);
    } else {
        if (oldSize == 0) ClearSoundFailure(deviceType);  // the device that failed may be plugged in again
        select(detail.CurrentIndex(), oldIndex && detail.Find() == oldIndex);
    }
    CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(deviceType, detail.deviceList, detail.CurrentIndex(),
                                                       false);
    PrintDetail(deviceType, "new");
    // Only the counts are compared, so one device exchanged for another between two readings does
    // not count as a change.
    if (devices.size() != oldSize) HandleDeviceSizeChange(deviceType, times);
}

void DeviceManager::HandleDeviceSizeChange(uint32_t deviceType, SizeChangeTimes& times) {
    constexpr uint64_t kShortTime = 10000;  // milliseconds
    // The oldest time moves to the back and is overwritten there. With three places, {1000, 4000,
    // 7000} becomes {4000, 7000, 9000} at time 9000; the span of 5000 is below kShortTime, so the
    // devices count as unstable.
    std::ranges::rotate(times, times.begin() + 1);
    const uint64_t oldest = times.front();
    times.back() = VESK_GetSysRunTimeEx();
    LOG(Info) << "device type " << deviceType << " changed its size; oldest change: " << oldest
              << ", newest: " << times.back();

    ConfInfoRecord* conf = CurrentConf();
    // A 0 marks a place not yet used, so nothing is reported until each place has been filled.
    const bool isDeviceUnstable = oldest != 0 && times.back() - oldest < kShortTime;
    // The flag is kept in the conference record and shared by microphone and speaker, so the
    // application hears of this once in a conference.
    if (!isDeviceUnstable || !conf || conf->deviceSizeChangeReported) return;
    LOG(Info) << " report to UI";
    CallbackToQvosdkHelper::OnDeviceSizeChanged(deviceType);
    conf->deviceSizeChangeReported = 1;
}

// ---- Events of the camera ----

/// While the camera fails, participants and the user are told that it is not open.
void DeviceManager::HandleCameraFailure(bool isFailing) {
    // The new value is stored even when nobody is told. A repeated state, or a failure of a camera
    // that is not open, ends here.
    if (std::exchange(m_camDetail.isFailing, isFailing) == isFailing || !m_camDetail.IsOpen()) return;
    NoticeCameraState(m_camDetail.status);
    if (CurrentConf()) NotifyCameraState(m_camDetail.StateForApplication());
}

void DeviceManager::OnRecvNmxCameraStatus(PolicyType engine, uint32_t errorCode, uint32_t isPreview,
                                          const std::string& deviceId) {
    constexpr uint32_t kPreviewRunsElsewhere = 5;
    // An id that is not in the list gives an empty path, but the application still gets the error.
    const DeviceBaseInfo* camera = FindCamera(deviceId);
    const std::string devicePath = camera ? camera->devicePath : "";
    LOG(Info) << "errorCode: " << errorCode << ", isPreview: " << isPreview
              << ", deviceId: " << HideDeviceId(deviceId) << ", deviceGuid:" << HideDeviceId(devicePath);
    const bool isInUse = engine == m_currentPolicy;
    // An engine that is not in use matters only while it reports on a preview.
    if (!isInUse && !isPreview) return;
    // For a preview, code 5 leaves isFailing alone and sends no OnCameraStatusNotify. The
    // application gets just the start error, as CAMERA_START_FAILED, because 5 has no case of its
    // own.
    const bool isPreviewElsewhere = isPreview == 1 && errorCode == kPreviewRunsElsewhere;
    if (isInUse && !isPreviewElsewhere && IsMainCameraGUID(devicePath)) HandleCameraFailure(errorCode != 0);

    const auto errorType = ConvertCameraErrorCode(errorCode);
    CallbackToQvosdkHelper::OnCameraStartErrorNotify(errorType, devicePath, false);
    if (!isPreviewElsewhere) CallbackToQvosdkHelper::OnCameraStatusNotify(errorType);
}

void DeviceManager::OnRecvNmxCameraStatusEx(uint32_t state, uint32_t reason, const std::string& deviceId) {
    enum { kCapturing = 1, kStreamFailed = 2, kCheckFailed = 3 };
    const DeviceBaseInfo* camera = FindCamera(deviceId);
    const std::string devicePath = camera ? camera->devicePath : "";
    LOG(Info) << "state: " << state << ", reason: " << reason << ", deviceId:" << HideDeviceId(deviceId)
              << ", deviceGuid:" << HideDeviceId(devicePath);
    const bool isInUse = m_currentPolicy == POLICY_NMX;
    // A capture that works ends a failure but is not passed to the application as a start error,
    // since the next test returns for this state.
    if (state == kCapturing && reason == 0 && isInUse && IsMainCameraGUID(devicePath))
        HandleCameraFailure(false);
    // The result of a check is passed on whichever engine is in use, a failed stream only while
    // NMX is.
    if (state != kCheckFailed && (state != kStreamFailed || !isInUse)) return;
    if (state == kStreamFailed && IsMainCameraGUID(devicePath)) HandleCameraFailure(reason != 0);

    CallbackToQvosdkHelper::OnCameraStartErrorNotify(ConvertCameraReason(reason), devicePath,
                                                     state == kCheckFailed);
}

void DeviceManager::HandleStopPlayAudioFileNotify(int32_t playHandle) {
    DeviceManager& manager = GetInstance();
    // The application gets the handle that HandleEnd returns, which need not be the engine's.
    const int32_t handle = manager.m_playback.HandleEnd(playHandle);
    // Asked after HandleEnd, so the file that has just ended no longer counts, and the level is
    // collected until playback is silent.
    if (manager.m_playback.IsSilent()) manager.StopCollectionSpkLevel();
    CallbackToQvosdkHelper::OnStopPlayAudioFileNotify(handle);
}

void DeviceManager::HandlePnrDetectNotify(const QVOSDK::tagPnrDamageInfo& info) {
    CallbackToQvosdkHelper::OnPnrDetectSpeechDistortionNotify(&info);
}

void DeviceManager::HandleVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult& result) {
    CallbackToQvosdkHelper::OnVoiceprintRecordResultNotify(&result);
}
