/*
 * Keeps the microphone, speaker, camera and the user's settings in force while one of two media
 * engines does the work behind IDevicePolicy. Init starts with the NMX engine; SwitchDevicePolicy
 * chooses by conference or login, pauses the old engine, puts the new one in its place and tells
 * it everything again from m_userDeviceConfig. That record outlives the engines, whereas
 * m_devicePolicy is null before Init and after UnInit. ReConfig then brings the devices back to
 * the state the user wants.
 */
#include "devicemgr/DeviceManager.h"

#include <utility>

#include "devicemgr/NMXDevicePolicy.h"
#include "devicemgr/RTCDevicePolicy.h"
#include "msgcenter/MsgCenter.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

constexpr uint32_t kDeviceTypes[] = {QVO_DEVICE_MIC, QVO_DEVICE_SPEAKER, QVO_DEVICE_CAMERA};

// Every type other than POLICY_RTC gets the NMX engine, so the result is never null.
std::unique_ptr<IDevicePolicy> CreatePolicy(DeviceManager::PolicyType type) {
    if (type == DeviceManager::POLICY_RTC) return std::make_unique<RTCDevicePolicy>();
    return std::make_unique<NMXDevicePolicy>();
}

/// Passes values of the login to the engine, which needs them to start.
void PrepareNmxEngine() {
    const tagQvoLoginParam& login = *GetLoginInfo().param;
    NMXAdaptor::RtcSetCaVerify(login.tls.verifyMode == 1, login.tls.rootCertPath);
    const tagQvoLoginProxy& proxy = login.proxy;
    NMXAdaptor::RtcSetNetworkProxy({proxy.uri, proxy.port, proxy.userName, SecretText(proxy.password)});
    NMXAdaptor::RtcSetUserId(login.userId);
    NMXAdaptor::WaitNMXInit();
}

// Without an app id the engine is not started. GetNewDevicePolicy then finds it unfinished and
// falls back to NMX.
void PrepareRtcEngine() {
    const tagQvoLoginParam& login = *GetLoginInfo().param;
    if (!*login.appId) return;
    RTCAdaptor::RtcSetCaVerify();
    RTCAdaptor::RtcSetUserId(login.userId);
    RTCAdaptor::RtcSetAppId(login.appId);
    RTCAdaptor::RTCInit();
}

}  // namespace

DeviceManager& DeviceManager::GetInstance() {
    static auto& instance = *new DeviceManager;
    return instance;
}

DeviceManager::DeviceManager() {
    ResetDisplayType();
}

tagSDKERR DeviceManager::Init() {
    LOG(Info) << "m_currentPolicy:" << m_currentPolicy;
    if (m_devicePolicy) return SDKERR_SUCCESS;  // a second call must not forget what is open or plays
    ClearDeviceDetails();
    m_playback = {};
    m_ivrPlayTimer.Stop();
    m_devicePolicy = CreatePolicy(POLICY_NMX);
    m_currentPolicy = POLICY_NMX;
    UtEventNotify::AddUtEventWinClientType(GetWinClientType());
    return SDKERR_SUCCESS;
}

void DeviceManager::UnInit() {
    if (!m_devicePolicy) return;
    // Comes first because PauseRunning needs the engine, and looks at the render settings to see
    // which windows to detach. The engine itself is released last, since the steps before still
    // call it.
    PauseRunning();
    m_devicePolicy->SetDefaultCapture();
    m_userDeviceConfig.localRender.render = 0;
    m_userDeviceConfig.remoteRender.render = 0;
    m_userDeviceConfig.previewRender.render = 0;
    ClearDeviceDetails();
    m_playback = {};
    m_ivrPlayTimer.Stop();
    m_devicePolicy.reset();
}

void DeviceManager::ClearDeviceDetails() {
    for (const uint32_t deviceType : kDeviceTypes) {
        Detail(deviceType)->Forget();
        Detail(deviceType)->status = kDeviceStateUnknown;
    }
    m_devicesToReopen = {};
    // The cast limits the assignment to the CameraView part, so the device list and the picture
    // path are not touched by it. Members not named here return to their defaults, such as
    // shareCameraIndex to kNotShared.
    static_cast<CameraView&>(m_camDetail) = {.position = QVO_CAMERA_UNKNOWN, .connectType = 3};
}

std::string DeviceManager::CurrentConfId() {
    const ConfInfoRecord* conf = CurrentConf();
    return conf ? conf->confStatus.confId : "";
}

// The error is logged under `where`, so that the log points there and not to this helper.
bool DeviceManager::HasPolicy(std::source_location where) const {
    if (!m_devicePolicy) LOG_AT(where, Error) << "m_devicePolicy is null";
    return m_devicePolicy != nullptr;
}

// ---- Which engine ----

DeviceManager::PolicyType DeviceManager::GetNewDevicePolicy() {
    const ConfInfoRecord* conf = CurrentConf();
    // Between leaving and rejoining there is no conference. Going by the login mode in that gap
    // could switch to the other engine and straight back, so the current one is kept.
    if (!conf && CurrentRejoin().m_isRejoinConf) return m_currentPolicy;
    // A conference decides before the login does, because its server type may differ from the
    // login's mode.
    const uint32_t type = conf ? conf->m_confServerType : GetLoginInfo().param->confMode;
    if (conf && type == POLICY_NMX) return POLICY_NMX;
    LOG(Debug) << "get policy type:" << type;

    // Asking for the policy may start an engine, so this is more than a query. RTC is returned
    // only if its engine is ready after the attempt; in all other cases the answer is NMX.
    if (type == POLICY_NMX && !NMXAdaptor::IsInitFinish()) PrepareNmxEngine();
    if (type == POLICY_RTC && !RTCAdaptor::IsInitFinish()) PrepareRtcEngine();
    if (type == POLICY_RTC && RTCAdaptor::IsInitFinish()) return POLICY_RTC;
    if (type != POLICY_NMX || !NMXAdaptor::IsInitFinish()) LOG(Debug) << "policy return default nmx";
    return POLICY_NMX;
}

void DeviceManager::SwitchDevicePolicy() {
    const PolicyType newPolicy = GetNewDevicePolicy();
    if (newPolicy == m_currentPolicy) return;
    LOG(Info) << "m_currentPolicy change, set policy from " << m_currentPolicy << " to " << newPolicy;

    auto policy = CreatePolicy(newPolicy);
    // PauseRunning works on m_devicePolicy, so it has to run before the old engine is replaced in
    // the next step.
    if (m_devicePolicy) PauseRunning();
    m_devicePolicy = std::move(policy);
    m_currentPolicy = newPolicy;

    // The lists are read from the new engine first, because the indices passed on below refer to
    // them.
    for (const uint32_t deviceType : kDeviceTypes) GetDeviceInfoFromUlx(deviceType);
    for (const uint32_t deviceType : kDeviceTypes) PrintDetail(deviceType, "switchPolicy");
    if (!m_camDetail.deviceList.empty()) {
        UseCamera(m_camDetail.CurrentIndex());  // the join opens the camera
        SetCamIndexForPreview(m_camDetail.CurrentIndex());
    }
    ReportDeviceList(QVO_DEVICE_CAMERA);
    SetMicIndex(m_micDetail.CurrentIndex());
    SetSpkIndex(m_spkDetail.CurrentIndex());
    // The settings are passed before ResumeRunning, so that playback and preview start again with
    // them in place.
    SetUserDeviceConfig();
    UpdateUlxDeviceTypeQueryAbility();
    ResumeRunning();
}

// Needs an engine; both callers check for one. A setting without a window detaches the preview or
// the user's own video.
void DeviceManager::PauseRunning() {
    m_playback.Pause(*m_devicePolicy);
    // The windows may be gone when this engine is used again.
    for (const RenderType type : {RENDER_PREVIEW, RENDER_LOCAL}) {
        if (GetVideoRenderSetting(type).render) m_devicePolicy->CreateRender(type, {});
    }
}

void DeviceManager::ResumeRunning() {
    m_playback.Resume(*m_devicePolicy);
    RestorePreview();
}

void DeviceManager::RestorePreview() {
    const bool isWanted = m_userDeviceConfig.previewRender.render != 0;
    // If no preview is wanted, success is passed on, so there is no failed attempt to repeat.
    m_previewAgain.After(isWanted ? CreateRenderWithSavedSetting(RENDER_PREVIEW) : tagSDKERR{SDKERR_SUCCESS});
}

// ---- The user's settings, passed to another engine ----

void DeviceManager::SetUserDeviceConfig() {
    if (!HasPolicy()) return;
    const UserDeviceConfig& config = m_userDeviceConfig;
    IDevicePolicy& policy = *m_devicePolicy;
    const bool isNmx = m_currentPolicy == POLICY_NMX;

    if (const VideoRenderSetting& local = config.localRender; local.render) {
        CallbackToQvosdkHelper::InitLocalRender(local.render);
        policy.CreateRender(RENDER_LOCAL, local);
        policy.SetCaptureRotaion(m_camDetail.CurrentIndex(), config.captureRotation);
        if (m_camDetail.localRotation) {
            policy.SetCamRotation(m_camDetail.CurrentIndex(), m_camDetail.localRotation);
        }
        // With external capture the pictures come from the application, so the display and mirror
        // types for a camera are not sent.
        if (!m_extCapture.enable) {
            policy.SetVideoRender({RENDER_LOCAL, local.displayType, local.mirrorType, 0});
        }
        constexpr int32_t kUnturnedPlatform = 4;
        if (PublicUtil::GetPlatformType() == kUnturnedPlatform) policy.SetDisplayRotaion(RENDER_LOCAL, 0);
        // Comes after the fixed 0 above, so within a conference the user's rotation has the last
        // word: with a displayRotation of 1, that platform gets 0 and then 1.
        if (CurrentConf()) policy.SetDisplayRotaion(RENDER_LOCAL, config.displayRotation);
    }
    if (const VideoRenderSetting& remote = config.remoteRender; remote.render) {
        // Videos of others are sent with mirror type 0, whatever the stored setting says.
        policy.SetVideoRender({RENDER_REMOTE, remote.displayType, 0, remote.devideOrientation});
    }

    if (isNmx) SetNmxDeviceConfig();
    // A paused effect is sent as off while the user's wish stays in the record: wanted and paused
    // gives false. ResumeEffects can thus restore it.
    policy.SetFaceBeauty(config.faceBeauty && !m_pausedEffects.faceBeauty);
    policy.SetBrighten(config.brighten && !m_pausedEffects.brighten);
    policy.SetHowlingDetection(config.howlingDetection);
    policy.SetHowlingControl(config.howlingControl);
    policy.SetAudioTNR(config.audioTnr);
    policy.SetActiveOriginSound(config.activeOriginSound);
    policy.SetBoardAudioOptimize(config.boardAudioOptimize);
    policy.SetAudioVqeModel(config.audioVqeModel);
    policy.SetVideoResolutionMode(config.videoResolutionMode, config.maxBandWidth, config.corpVideoType,
                                  config.h265.enable);
    policy.SetEnableH265(config.h265);
    policy.SetMicAutoVolume(config.micAutoVolume);
    // Optional settings are sent only once they have been set. Until then the engine keeps its own
    // default.
    if (config.isDenoisedByVoice) policy.SetVoiceBasedDenoising(*config.isDenoisedByVoice);
    policy.SetMicPermission(config.micPermission);
    policy.SetOriginalSoundParams(config.enableHiFiMusicMode, config.enableAec);
    if (config.bypassesSystemSound) policy.SetBypassSystemAPOS();
    for (const auto& [name, type] : config.audioModels) policy.EnableAudioModel(name, type);
    TellVirtualBackground();
    if (config.audioInputStatus != -1) {
        LOG(Info) << "update user audioInputStatus:" << config.audioInputStatus
                  << ", policy: " << m_currentPolicy;
        const bool isOn = config.audioInputStatus == 1;
        const tagSDKERR result = policy.EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, isOn);
        // Only a failed switch-off is worth repeating, so switching on counts as success whatever
        // the engine answered.
        m_soundOffAgain.After(isOn ? tagSDKERR{SDKERR_SUCCESS} : result);
    }
    if (config.audioOutputStatus != -1) {
        LOG(Info) << "update user audioOutputStatus:" << config.audioOutputStatus
                  << ", policy: " << m_currentPolicy;
        policy.EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, config.audioOutputStatus == 1);
    }
}

/// Repeated until the engine accepts it; otherwise participants would hear the user although the application
/// has switched the sound off.
void DeviceManager::SwitchSoundOffAgain() {
    // The user may have switched the sound on since the last attempt. Repeating the switch-off
    // then would silence them against their wish.
    if (m_userDeviceConfig.audioInputStatus != 0) return;
    m_soundOffAgain.After(Tell(&IDevicePolicy::EnableLocalAudio, QVOSDK::AUDIO_IO_INPUT, false));
}

/// Settings that only the NMX engine has.
void DeviceManager::SetNmxDeviceConfig() {
    constexpr int32_t kVideos = 0;
    IDevicePolicy& policy = *m_devicePolicy;
    const UserDeviceConfig& config = m_userDeviceConfig;
    if (!m_ulxMediaConfig.empty()) policy.SetUlxMediaConfig(m_ulxMediaConfig);
    policy.SetRemoteOrientation(config.remoteRender.devideOrientation);
    policy.SetExternalVideoCapture(m_extCapture.enable);
    if (config.isPnrOn) policy.EnablePnr(*config.isPnrOn);
    // The threshold matters only while the feature is on. A value never set counts as off here,
    // and the line above then sends nothing either.
    if (config.isPnrOn.value_or(false)) policy.SetVoicePnrDetect(GetDevices().m_pnrDetectThreshold);
    if (config.pnrCluster) policy.EnablePnrCluster(config.pnrCluster->isOn, &config.pnrCluster->info);
    if (config.voiceprint) policy.RegisterVoiceprint(&*config.voiceprint);
    for (const auto& [mediaType, isOn] : config.superResolution) {
        // A refusal is reported to the application as not enabled, while the wish stays stored for
        // the next engine.
        const bool isAccepted = policy.SetSuperResolution(isOn, mediaType) == SDKERR_SUCCESS;
        // The engine itself reports whether shares are made sharper.
        if (isOn && mediaType == kVideos)
            CallbackToQvosdkHelper::OnSuperResolutionEnabled(isAccepted, kVideos);
    }
    if (config.audioRoute) policy.SetAudioRouteMode(*config.audioRoute);
    if (config.musicSensitivity) policy.SetBGMDetectSensitivity(*config.musicSensitivity);
    config.isMusicDetected ? policy.StartBGMDetect() : policy.StopBGMDetect();
}

// While paused, mode 0 is sent and the stored mode and path stay as they are. Nothing is sent to
// the RTC engine or when the feature is disabled.
void DeviceManager::TellVirtualBackground() {
    const UserDeviceConfig& config = m_userDeviceConfig;
    if (m_currentPolicy != POLICY_NMX || config.bDisable360Vrbk) return;
    if (m_pausedEffects.virtualBackground) {
        m_devicePolicy->SetVirtualBackground(0, "");
    } else {
        m_devicePolicy->SetVirtualBackground(config.virtualBackgroundMode, config.virtualBackgroundPath);
    }
}

void DeviceManager::ReapplyUserDeviceConfig() {
    // The pauses are worked out anew before the settings are sent, because SetUserDeviceConfig
    // reads them to decide which effects go out as off.
    m_pausedEffects = {};
    if (IsSavingMode()) PauseEffects();
    SetUserDeviceConfig();
}

/// A rejoin follows, which closes the camera. Until then the other participants would see the user's room
/// without the virtual background, so the engine closes the camera now. If it refuses, the background stays
/// on.
void DeviceManager::PauseEffects() {
    const bool isBackgroundOn = m_userDeviceConfig.virtualBackgroundMode != 0;
    // SetDefaultCapture is called only with the background on and the camera open, and a non-zero
    // result means that it refused. If it succeeds, isStillFilming is false and the background is
    // paused; if it fails, the background is not.
    const bool isStillFilming =
        isBackgroundOn && m_devicePolicy && m_camDetail.IsOpen() && m_devicePolicy->SetDefaultCapture();
    m_pausedEffects = {
        .faceBeauty = true, .brighten = true, .virtualBackground = isBackgroundOn && !isStillFilming};
}

void DeviceManager::ResumeEffects() {
    // The flags are cleared before anything is sent. TellVirtualBackground reads them, and with
    // the old value it would switch the background off again.
    const PausedEffects paused = std::exchange(m_pausedEffects, {});
    if (!m_devicePolicy) return;
    if (paused.faceBeauty) m_devicePolicy->SetFaceBeauty(m_userDeviceConfig.faceBeauty);
    if (paused.brighten) m_devicePolicy->SetBrighten(m_userDeviceConfig.brighten);
    if (paused.virtualBackground) TellVirtualBackground();
}

void DeviceManager::ReConfig() {
    if (!HasPolicy() || CurrentRejoin().IsConfUnconfirmed()) return;
    LOG(Info) << "camera status: " << m_camDetail.status.load();
    ReportMissingBackground();  // it may have been there in the last conference
    // Read before ApplyMic, which may change the status this answer depends on.
    const bool isMicWanted = m_micDetail.IsToStayOpen();
    const tagSDKERR micResult = ApplyMic(isMicWanted);
    if (m_currentPolicy == POLICY_NMX) NMXAdaptor::SetAudioEncoding();
    // The full opening or closing is the second attempt, for when the engine refused or the
    // microphone did not end up as wanted.
    if (micResult || m_micDetail.IsOpen() != isMicWanted) OpenMic(isMicWanted);
    if (m_currentPolicy == POLICY_NMX && NMXAdaptor::RtcGetShareComputerSound()) {
        NMXAdaptor::RtcSetAudioForcedForwarding(true);  // the engine has ended it with the last room
    }
    const bool isSpeakerOpen = m_spkDetail.IsOpen();
    // If the speaker is missing, the engine is still asked for sound although the status is not
    // open. Should it refuse, the second attempt goes by the real status: with a missing speaker,
    // true is tried first and false afterwards.
    const bool isSoundNeeded = isSpeakerOpen || m_devicesToReopen.missingSpeaker;
    if (m_devicePolicy->OpenSpeaker(isSoundNeeded)) OpenSpeaker(isSpeakerOpen);
    if (!m_camDetail.IsToStayOpen()) return CloseCameraAgain();
    const bool isHeldBack = m_camDetail.status == kCameraHeldBack;
    // A held-back camera goes straight to ReopenCamera without a try at opening it here. Otherwise
    // a non-zero result leads there too, so SetUpOpenCamera runs only on a camera that has just
    // opened.
    if (isHeldBack || OpenCameraAt(m_camDetail.CurrentIndex())) return ReopenCamera();
    SetUpOpenCamera();
}
