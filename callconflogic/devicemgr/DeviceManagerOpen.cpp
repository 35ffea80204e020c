// DeviceManager: opens and closes the camera, the microphone and the speaker.

#include <utility>

#include "devicemgr/DeviceManager.h"
#include "msgcenter/ClosingClick.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/attendee_operations.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/ResultCodes.h"
#include "util/Settings.h"

namespace {

tagSDKERR GetSysMute(tagSDKERR (*query)(uint32_t*), uint32_t* isMute) {
    if (!isMute) {
        LOG(Error) << "isMute is nullptr";
        return SDKERR_INVALID_ARGUMENT;
    }
    uint32_t sysMute = 0;
    const tagSDKERR result = query(&sysMute);
    if (result != SDKERR_SUCCESS) {
        LOG(Error) << "failed: " << result;
        return result;
    }
    LOG(Info) << "sysMute: " << sysMute;
    *isMute = sysMute;
    return SDKERR_SUCCESS;
}

/// Whether the media room is not joined yet, will be replaced by another one, or may be that of another
/// conference. Until then, refusals of the engine do not count: ReConfig asks it again in the room.
bool IsRoomAwaited() {
    const ConfInfoRecord* conf = CurrentConf();
    const RejoinState& rejoinState = CurrentRejoin();
    return conf && (conf->m_joinRoomTime == 0 || rejoinState.IsRejoiningMediaRoom() ||
                    rejoinState.IsConfUnconfirmed());
}

enum SimCallState { SIM_CALL_RUNS = 1, SIM_CALL_ENDED = 2 };

}  // namespace

// ---- Camera ----

tagSDKERR DeviceManager::OpenCamera(int32_t status, bool notice) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    LOG(Info) << "camera status:" << status << ", orientType:" << m_camDetail.orientType
              << ", foldState:" << m_foldState << ", localMirrorType: " << m_camDetail.localMirrorType;
    SwitchDevicePolicy();
    m_camDetail.runningModeOpen = false;
    const bool isOpening = status == kDeviceOpen;
    const auto refusal = [&] {
        return isOpening ? RefusalToOpen(QVO_DEVICE_CAMERA) : tagSDKERR{SDKERR_SUCCESS};
    };
    const bool isRefused = refusal() != SDKERR_SUCCESS;
    if (isRefused && !m_camDetail.IsToStayOpen()) return refusal();

    tagSDKERR result = isOpening && !isRefused ? StartCamera() : StopCamera();
    if (IsRoomAwaited()) result = SDKERR_SUCCESS;
    if (refusal()) result = refusal();
    ReportCameraState();
    if (notice) NoticeCameraState(m_camDetail.status);
    if (const DeviceBaseInfo* camera = m_camDetail.Current()) {
        UtEventNotify::AddUtEventOpenCamera(result, m_camDetail.deviceList.size(), *camera, isOpening);
    }
    return result;
}

/// What the engine has accepted to hide counts until the end of the conference.
void DeviceManager::AskToHide() {
    if (m_currentPolicy != POLICY_NMX) return;
    if (m_extCapture.enable) m_devicePolicy->SetExternalVideoCapture(true);
    NMXAdaptor::RestoreVirtualBackground();
}

tagSDKERR DeviceManager::OpenCameraAt(uint32_t index) {
    const bool wasPaused = std::exchange(m_pausedEffects.virtualBackground, false);
    const tagQvoBgTypeErr state = HidingState();
    // If the model has failed or the picture was missing, the engine tries again.
    if (wasPaused || (state != QVO_BG_READY && state != QVO_BG_LOADING)) {
        TellVirtualBackground();
    } else if (!m_devicePolicy->MayFilm()) {
        AskToHide();
    }
    return OpenThroughGate(QVO_DEVICE_CAMERA, [&] { return m_devicePolicy->SetCamIndex(index); });
}

void DeviceManager::CloseFailedCamera() {
    // If the camera still fails, the engine reports it again.
    if (std::exchange(m_camDetail.isFailing, false)) m_devicePolicy->SetDefaultCapture();
}

tagSDKERR DeviceManager::StartCamera() {
    CloseFailedCamera();
    if (const tagSDKERR result = OpenCameraAt(m_camDetail.CurrentIndex())) {
        LOG(Error) << "SetCamIndex failed";
        const bool isRefused = RefusalToOpen(QVO_DEVICE_CAMERA) != SDKERR_SUCCESS;
        if (!isRefused && HidingState() != QVO_BG_READY) return HoldCameraBack();
        if (isRefused || !IsRoomAwaited()) {
            StopCamera();  // the engine may film although it has refused
            return result;
        }
    }
    return SetUpOpenCamera();
}

tagSDKERR DeviceManager::SetUpOpenCamera() {
    m_camDetail.status = kDeviceOpen;
    m_camDetail.runningModeOpen = IsSavingMode();
    if (m_userDeviceConfig.virtualBackgroundMode != 0) StartPluginTiming();
    if (IsMobilePlatform()) return SetCamOrient(m_camDetail.orientType);
    SetLocalMirrorType(m_camDetail.localMirrorType);
    return SDKERR_SUCCESS;
}

tagSDKERR DeviceManager::StopCamera() {
    const tagSDKERR result = m_devicePolicy->SetDefaultCapture();
    // An engine may also refuse to close a camera that is closed. Without a media room, participants cannot
    // see the user; ReConfig closes the camera again in the next one.
    const bool isSeen = m_devicePolicy->MayFilm() && !IsRoomAwaited();
    m_camDetail.status = isSeen ? kDeviceClosing : kDeviceClosed;
    FinishPluginTiming();
    return m_closeCameraAgain.After(result);
}

/// Closes the camera when the user does not ask for it. Application and servers are told only what is new.
void DeviceManager::CloseCameraAgain() {
    const int32_t before = m_camDetail.status;
    StopCamera();
    if (before == kCameraHeldBack && !m_camDetail.IsOpen()) m_camDetail.status = before;
    if (m_camDetail.status == before) return;
    NotifyCameraState(m_camDetail.StateForApplication());
    NoticeCameraState(m_camDetail.status);
}

/// The camera would show what the user hides. If that will be hidden soon, the camera opens then; otherwise
/// this is a refusal.
tagSDKERR DeviceManager::HoldCameraBack() {
    const bool wasHeldBack = m_camDetail.status == kCameraHeldBack;
    const bool isHiddenSoon = HidingState() == QVO_BG_LOADING;
    StopCamera();
    if (isHiddenSoon && !m_camDetail.IsOpen()) {
        m_camDetail.status = kCameraHeldBack;
        m_camDetail.runningModeOpen = IsSavingMode();
    }
    if (!wasHeldBack) NotifyCameraState(m_camDetail.StateForApplication());
    if (!wasHeldBack && !IsRoomAwaited()) ReportMissingBackground();
    return isHiddenSoon ? SDKERR_SUCCESS : SDKERR_MEDIA_NOT_READY;
}

/// Closes a device after the engine has refused that. Nothing is done without a media room, because the next
/// room opens or closes all devices.
void DeviceManager::RetryClosing(tagQvoDeviceType type) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || conf->m_joinRoomTime == 0) return;
    if (type == QVO_DEVICE_MIC) {
        OpenMic(false);
    } else {
        CloseCameraAgain();
    }
}

tagSDKERR DeviceManager::PreSetCameraParams(bool wantOpen) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    // A camera check from before the conference runs on the NMX engine. It would keep the camera from the RTC
    // engine.
    const bool isRejoining = CurrentRejoin().m_isRejoinConf;
    if (m_currentPolicy == POLICY_RTC && !isRejoining && NMXAdaptor::RtcGetVideoPreviewState()) {
        m_checkAgain.After(NMXAdaptor::RtcStopCameraCheck());
    }
    m_camDetail.runningModeOpen = false;
    if (IsMobilePlatform() && m_camDetail.deviceList.size() > 1) m_camDetail.Use(1);
    LOG(Info) << " camera size : " << m_camDetail.deviceList.size()
              << ",cam status:" << m_camDetail.status.load();

    // If the user was in the audience before, the engine does not use the user's window any more.
    if (wantOpen && m_userDeviceConfig.localRender.render) CreateRenderWithSavedSetting(RENDER_LOCAL);
    const tagSDKERR result = OpenCamera(wantOpen && m_camDetail.IsToStayOpen(), true);
    NotifyCameraState(m_camDetail.StateForApplication());
    return result;
}

bool DeviceManager::CloseCameraToSave() {
    const bool isToClose = IsSavingMode() && !m_camDetail.runningModeOpen;
    if (isToClose) m_camDetail.status = kDeviceClosed;
    return isToClose;
}

void DeviceManager::ReportCameraState() {
    // Outside of a conference or join, the camera is closed. Its status is still that of the last conference.
    const bool isInConfOrJoin = ConfOwner::Get().HasConfOrJoin() || CurrentRejoin().IsBetweenConnections();
    const bool isClosed = !isInConfOrJoin && !m_camDetail.deviceList.empty();
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(
        QVO_DEVICE_CAMERA, isClosed ? kDeviceClosed : m_camDetail.StateForApplication());
}

void DeviceManager::NotifyCameraState(int32_t state) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA, state);
}

tagSDKERR DeviceManager::NoticeCameraState(int32_t state) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !conf->confHandle || !ConfOwner::Get().IsInConf()) return SDKERR_FAILED;
    if (m_camDetail.deviceList.empty()) state = kNoCamera;
    if (m_camDetail.isFailing && state != kNoCamera) state = kDeviceClosed;
    const int32_t cameraState = GetCameraState(state);
    const int result = oko_confctrl_notice_camera_state(conf->confHandle, cameraState, cameraState);
    LOG(Info) << "oko_confctrl_notice_camera_state:" << state << " stateret:" << result;
    return result;
}

int32_t DeviceManager::GetCameraState(int32_t state) {
    constexpr int32_t kUnavailable = 2;
    if (state == kDeviceClosing) return kDeviceOpen;
    if (state == kCameraHeldBack) return kDeviceClosed;
    return state == kDeviceClosed || state == kDeviceOpen || state == kNoCamera ? state : kUnavailable;
}

// ---- Microphone and speaker ----

tagSDKERR DeviceManager::OpenMic(bool isOpen) {
    if (m_devicePolicy) SwitchDevicePolicy();  // the other engine may list other devices
    tagSDKERR result = ApplyMic(isOpen);
    const bool isFailure = isOpen && result != SDKERR_SUCCESS;
    if (const tagSDKERR refusal = isFailure ? RefusalToOpen(QVO_DEVICE_MIC) : tagSDKERR{SDKERR_SUCCESS}) {
        LOG(Warn) << "the microphone may not open: " << refusal;
        // During a join, the microphone may count as open already. Then it is closed, and opens when a phone
        // call is over, the sound is connected again or a microphone is plugged in.
        if (m_micDetail.IsToStayOpen()) {
            OpenMic(false);
            m_devicesToReopen.KeepMic(refusal);
        }
        if (refusal == SDKERR_FAILED) m_devicesToReopen.mic |= ClosingClick::IsWaiting(Closes::MicForNow);
        return refusal;
    }
    m_micDetail.isSwitched = true;
    if (!m_devicePolicy) return result;
    LOG(Info) << "isOpenMic: " << isOpen << "ret:" << result;
    const bool wasOpen = m_micDetail.IsOpen();
    if (result == SDKERR_SUCCESS) m_micDetail.status = isOpen;
    const tagSDKERR encodingResult = ErrorCodeConvert(NMXAdaptor::SetAudioEncoding());
    if (encodingResult && m_currentPolicy == POLICY_NMX && NMXAdaptor::IsInitFinish()) {
        LOG(Error) << "the sound is not encoded: " << encodingResult;
        // Participants would hear the user, although the application has switched the user's sound off.
        const bool isSoundOff = m_userDeviceConfig.audioInputStatus == 0;
        if (result == SDKERR_SUCCESS && isOpen && isSoundOff) result = encodingResult;
    }
    if (result != SDKERR_SUCCESS && IsRoomAwaited()) {
        m_micDetail.status = isOpen;
        result = SDKERR_SUCCESS;
    }
    m_closeMicAgain.After(isOpen ? tagSDKERR{SDKERR_SUCCESS} : result);
    if (result != SDKERR_SUCCESS && isOpen) {
        // Participants do not hear the user. During a join the microphone may count as open already, so it is
        // closed here. The engine may refuse that as well, because the microphone is closed already.
        m_closeMicAgain.After(Tell(&IDevicePolicy::OpenMic, false));
        m_micDetail.status = kDeviceClosed;
        if (wasOpen) CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_MIC, kDeviceClosed);
    }
    if (m_closeMicAgain.IsDue() && m_micDetail.IsOpen()) m_micDetail.status = kDeviceClosing;
    if (m_micDetail.status == kDeviceClosing && !m_closeMicAgain.IsDue()) {
        // The library has given up, and goes on sending silence.
        m_micDetail.status = kDeviceClosed;
        CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_MIC, kDeviceClosed);
    }
    if (result != SDKERR_SUCCESS) return result;
    if (isOpen && CurrentConf() && m_currentPolicy == POLICY_NMX && !m_userDeviceConfig.micPermission) {
        LOG(Warn) << "the microphone is open without the permission that SetDevicePermission gives";
    }
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_MIC, isOpen);
    return SDKERR_SUCCESS;
}

tagSDKERR DeviceManager::OpenSpeaker(bool isOpen) {
    if (isOpen && m_devicePolicy) SwitchDevicePolicy();
    const tagSDKERR refusal = isOpen ? RefusalToOpen(QVO_DEVICE_SPEAKER) : tagSDKERR{SDKERR_SUCCESS};
    if (refusal == SDKERR_AUDIO_DISCONNECTED) {
        LOG(Warn) << "audio disconnected";
        if (m_spkDetail.IsOpen()) {
            OpenSpeaker(false);
            m_devicesToReopen.speaker = true;
        }
        return refusal;
    }
    if (refusal != SDKERR_SUCCESS) {
        LOG(Warn) << "no speaker";
        if (m_spkDetail.IsOpen()) {
            Tell(&IDevicePolicy::OpenSpeaker, true);  // a recording needs the sound all the same
            m_spkDetail.status = kDeviceClosed;
            m_devicesToReopen.missingSpeaker = true;
            CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_SPEAKER, kDeviceClosed);
        }
        return refusal;
    }
    m_spkDetail.isSwitched = true;
    tagSDKERR result = Tell(&IDevicePolicy::OpenSpeaker, isOpen);
    if (!m_devicePolicy) return result;
    const bool wasOpen = m_spkDetail.IsOpen();
    // The engine may refuse to close what is closed already.
    if (IsRoomAwaited() || (!isOpen && m_spkDetail.status == kDeviceClosed)) result = SDKERR_SUCCESS;
    LOG(Info) << "isOpenSpk: " << isOpen << ", ret:" << result;
    m_spkDetail.status = result == SDKERR_SUCCESS ? isOpen : !isOpen;
    if (result != SDKERR_SUCCESS) LOG(Error) << "operate spk error, ret:" << result;
    // During a join, the speaker may count as open already. If the engine refuses it then, the application
    // has to be told.
    if (result == SDKERR_SUCCESS || m_spkDetail.IsOpen() != wasOpen) {
        CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_SPEAKER, m_spkDetail.IsOpen());
    }
    if (const DeviceBaseInfo* speaker = m_spkDetail.Current()) {
        UtEventNotify::AddUtEventOpenSpeaker(result, m_spkDetail.deviceList.size(), *speaker, isOpen);
    }
    return result;
}

void DeviceManager::OpenForRoom(bool isAudience, uint32_t joinMicMode) {
    LOG(Info) << "join rtc set device";
    auto& ofSpeaker = m_devicesToReopen.ofSpeaker;
    if (!isAudience || !ConfOwner::Get().HasBeenInside()) {
        ofSpeaker = {};
    } else {  // a second break may come before the first list
        ofSpeaker.mic |= m_micDetail.IsToStayOpen();
        ofSpeaker.camera |= m_camDetail.IsToStayOpen();
    }
    if (m_closeCameraAgain.IsDue()) RetryClosing(QVO_DEVICE_CAMERA);
    if (m_closeMicAgain.IsDue()) RetryClosing(QVO_DEVICE_MIC);
    PreSetCameraParams(!isAudience);
    // If the microphone still fails, the engine may not report this again in the next room of the same
    // conference. So a failure that the application knows of is kept.
    if (!CallbackToQvosdkHelper::HasMicFailed()) ClearSoundFailure(QVO_DEVICE_MIC);
    OpenMic(!isAudience && joinMicMode != kJoinWithClosedMic && m_micDetail.IsToStayOpen());
    OpenSpeaker(m_spkDetail.IsOpen());
}

tagSDKERR DeviceManager::EnableLocalAudio(QVOSDK::tagAudioIOType type, bool enable) {
    SwitchDevicePolicy();
    if (type == QVOSDK::AUDIO_IO_INPUT || type == QVOSDK::AUDIO_IO_BOTH) {
        m_userDeviceConfig.audioInputStatus = enable;
    }
    if (type == QVOSDK::AUDIO_IO_OUTPUT || type == QVOSDK::AUDIO_IO_BOTH) {
        m_userDeviceConfig.audioOutputStatus = enable;
    }
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    const tagSDKERR result = m_devicePolicy->EnableLocalAudio(type, enable);
    UtEventNotify::AddUtEventEnableLocalAudio(type, enable);
    LOG(Info) << "audioIOType:" << type << ",enable:" << enable << ",ret=" << result;
    return commonutil::CommonUtil::getInst().GetGlobalErrorCode(result);
}

tagSDKERR DeviceManager::SetAudioState(QVOSDK::tagAudioState state) {
    LOG(Info) << "m_audioState:" << m_audioState << ", state:" << state;
    m_audioState = state;
    const ConfInfoRecord* conf = CurrentConf();
    if (conf && conf->confHandle) oko_confctrl_report_audio_state(conf->confHandle, state);
    ConfEventNotifier::NotifyAudioNone(state);
    return SDKERR_SUCCESS;
}

void DeviceManager::ReconnectSound() {
    const bool wasDisconnected = m_audioState != QVOSDK::AUDIO_STATE_CONNECTED;
    SetAudioState(QVOSDK::AUDIO_STATE_CONNECTED);
    if (wasDisconnected) CallbackToQvosdkHelper::OnAudioStateNotify(QVOSDK::AUDIO_STATE_CONNECTED);
}

tagSDKERR DeviceManager::SetMicPermission(bool hasPermission) {
    LOG(Info) << "SetMicPermission:" << hasPermission;
    // Before the start there is no engine to tell. It is told when it starts.
    m_userDeviceConfig.micPermission = hasPermission;
    return KeepAndTell(m_userDeviceConfig.micPermission, hasPermission, &IDevicePolicy::SetMicPermission);
}

// ---- The system's own switches ----

tagSDKERR DeviceManager::OpenSystemMic(bool isOpen) {
    return NMXAdaptor::RtcMuteSystemMic(!isOpen);
}

tagSDKERR DeviceManager::GetSysMicMute(uint32_t* isMute) {
    return GetSysMute(&NMXAdaptor::RtcGetSysMicMuteState, isMute);
}

tagSDKERR DeviceManager::GetSysSpkMute(uint32_t* isMute) {
    return GetSysMute(&NMXAdaptor::RtcGetSysSpkMuteState, isMute);
}

tagSDKERR DeviceManager::SetSysSpkMute(bool isMute) {
    if (IsMobilePlatform()) {
        LOG(Info) << "Only PC support this operate";
        return SDKERR_SUCCESS;
    }
    const tagSDKERR result = NMXAdaptor::RtcSetSysSpkMuteState(isMute);
    if (result != SDKERR_SUCCESS) LOG(Error) << "RtcSetSysSpkMuteState failed: " << result;
    return result;
}

tagSDKERR DeviceManager::GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) {
    return NMXAdaptor::GetAppVolumeInfo(info);
}

// ---- Calls over the mobile network ----

void DeviceManager::DealSimCall(int32_t state) {
    state == 0 ? DealBeforeSimCall() : DealAfterSimCall();
}

void DeviceManager::DealBeforeSimCall() {
    if (Cfg(CFG_SIM_CALL) == SIM_CALL_RUNS) {
        LOG(Warn) << "sim incomming already true, return";
        return;
    }
    SwitchDevicePolicy();
    if (!ConfOwner::Get().IsInConf()) {
        LOG(Info) << "Not in a call or conf,return!";
        return;
    }
    OkoSetGlobalInt32Cfg(CFG_SIM_CALL, SIM_CALL_RUNS);
}

void DeviceManager::DealAfterSimCall() {
    if (Cfg(CFG_SIM_CALL) != SIM_CALL_RUNS) {
        LOG(Warn) << "sim incomming already false, return";
        return;
    }
    SwitchDevicePolicy();
    OkoSetGlobalInt32Cfg(CFG_SIM_CALL, SIM_CALL_ENDED);
}
