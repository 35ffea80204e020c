#include "devicemgr/DeviceManager.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/IConfFactory.h"
#include "devicemgr/NMXDevicePolicy.h"
#include "devicemgr/RTCDevicePolicy.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_cfg.h"
#include "sipreg/SipRegister.h"
#include "util/Log.h"

namespace {

constexpr uint32_t kDeviceTypes[] = {QVO_DEVICE_MIC, QVO_DEVICE_SPEAKER, QVO_DEVICE_CAMERA};

std::unique_ptr<IDevicePolicy> CreatePolicy(DeviceManager::PolicyType type) {
    if (type == DeviceManager::POLICY_RTC) return std::make_unique<RTCDevicePolicy>();
    return std::make_unique<NMXDevicePolicy>();
}

/// Gives the engine what it needs to know of the login before it starts.
void PrepareNmxEngine() {
    const SipRegister& login = SipRegister::GetInstance();
    const auto tls = login.GetTlsParam();
    NMXAdaptor::RtcSetCaVerify(login.IsCaVerifyOn(), tls.rootCertPath);
    const auto proxy = login.GetProxyParam();
    NMXAdaptor::RtcSetNetworkProxy({proxy->uri, proxy->port, proxy->userName, SecretText(proxy->password)});
    NMXAdaptor::RtcSetUserId(login.GetUserId());
    NMXAdaptor::WaitNMXInit();
}

void PrepareRtcEngine() {
    const SipRegister& login = SipRegister::GetInstance();
    const std::string appId = login.GetLoginAppId();
    if (appId.empty()) return;
    RTCAdaptor::RtcSetCaVerify();
    RTCAdaptor::RtcSetUserId(login.GetUserId());
    RTCAdaptor::RtcSetAppId(appId);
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
    ClearDeviceDetails();
    m_running = {};
    m_ivrPlayTimer.Stop();
    m_devicePolicy = CreatePolicy(POLICY_NMX);
    m_currentPolicy = POLICY_NMX;
    return SDKERR_SUCCESS;
}

void DeviceManager::ClearDeviceDetails() {
    for (const uint32_t deviceType : kDeviceTypes) {
        DeviceBaseDetail& detail = *Detail(deviceType);
        detail.deviceList.clear();
        detail.isListLoaded = false;
        detail.curUsingIndex = 0;
        detail.status = kDeviceStateUnknown;
        detail.wasOpen = kDeviceStateUnknown;
    }
    static_cast<CameraView&>(m_camDetail) = {.position = QVO_CAMERA_UNKNOWN, .connectType = 3};
}

ConfInfoRecord* DeviceManager::CurrentConf() {
    IConference* conf = GetConfFactory()->GetConfObject();
    return conf ? &conf->GetConfDetail() : nullptr;
}

std::string DeviceManager::CurrentConfId() {
    const ConfInfoRecord* conf = CurrentConf();
    return conf ? conf->confStatus.confId : "";
}

bool DeviceManager::IsSavingMode() {
    constexpr uint32_t kCfgConfRunningMode = 144;
    return OkoGetGlobalInt32CfgWithDefVal(kCfgConfRunningMode, 0) == 1;
}

bool DeviceManager::HasPolicy(std::source_location where) const {
    if (!m_devicePolicy) LOG_AT(where, Error) << "m_devicePolicy is null";
    return m_devicePolicy != nullptr;
}

// ---- Which engine ----

DeviceManager::PolicyType DeviceManager::GetNewDevicePolicy() {
    const ConfInfoRecord* conf = CurrentConf();
    const uint32_t type = conf ? conf->m_confServerType : SipRegister::GetInstance().GetConfMode();
    if (conf && type == POLICY_NMX) return POLICY_NMX;
    LOG(Debug) << "get policy type:" << type;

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
    if (m_devicePolicy) StopRunning();
    m_devicePolicy = std::move(policy);
    m_currentPolicy = newPolicy;

    for (const uint32_t deviceType : kDeviceTypes) GetDeviceInfoFromUlx(deviceType);
    for (const uint32_t deviceType : kDeviceTypes) PrintDetail(deviceType, "switchPolicy");
    SetCamIndex(m_userDeviceConfig.camIndex);
    SetMicIndex(m_userDeviceConfig.micIndex);
    SetSpkIndex(m_userDeviceConfig.spkIndex);
    SetUserDeviceConfig();
    UpdateUlxDeviceTypeQueryAbility();
    ResumeRunning();
}

void DeviceManager::StopRunning() {
    if (m_running.ringPlayHandle != kNoHandle) m_devicePolicy->StopRing(m_running.ringPlayHandle);
    m_running.ringPlayHandle = kNoHandle;
    if (m_running.isPreviewOpen) m_devicePolicy->StopAudioPreview(m_running.previewSessionId);
    if (m_running.file) {
        m_devicePolicy->StopRing(m_running.file->handle);
        m_devicePolicy->StopPlayFile(m_running.file->handle);
    }
    if (m_running.micLevelUsers > 0) m_devicePolicy->SetMicLevelTimer(false);
    if (m_running.isSpkLevelOn) m_devicePolicy->SetSpkLevelTimer(false);
}

void DeviceManager::ResumeRunning() {
    if (m_running.isPreviewOpen) {
        m_devicePolicy->OpenAudioPreview(&m_running.previewSessionId);
        LOG(Info) << "new audio preview session id: " << m_running.previewSessionId
                  << ", to ui id: " << m_running.uiPreviewSessionId;
    }
    if (auto& file = m_running.file) {
        m_devicePolicy->StartRing(file->loopCount, file->path, &file->handle, file->isSpeakerCheck);
        file->isRing = true;
        LOG(Info) << "spk preview playHandle: " << file->handle
                  << ", to ui playHandle: " << m_running.uiPlayHandle;
    }
    if (m_running.micLevelUsers > 0) m_devicePolicy->SetMicLevelTimer(true);
    if (m_running.isSpkLevelOn) m_devicePolicy->SetSpkLevelTimer(true);
}

// ---- What the user asked for, told to another engine ----

void DeviceManager::SetUserDeviceConfig() {
    if (!HasPolicy()) return;
    const UserDeviceConfig& config = m_userDeviceConfig;
    IDevicePolicy& policy = *m_devicePolicy;
    const bool isNmx = m_currentPolicy == POLICY_NMX;

    if (const VideoRenderSetting& local = config.localRender; local.render) {
        CallbackToQvosdkHelper::InitLocalRender(local.render);
        policy.CreateRender(RENDER_LOCAL, local);
        policy.SetCaptureRotaion(config.camIndex, config.captureRotation);
        if (!m_extCapture.enable) {
            policy.SetVideoRender({RENDER_LOCAL, local.displayType, local.mirrorType, 0});
        }
        constexpr int32_t kUnturnedPlatform = 4;
        if (PublicUtil::GetPlatformType() == kUnturnedPlatform) policy.SetDisplayRotaion(RENDER_LOCAL, 0);
        if (CurrentConf()) policy.SetDisplayRotaion(RENDER_LOCAL, config.displayRotation);
    }
    if (const VideoRenderSetting& remote = config.remoteRender; remote.render) {
        policy.SetVideoRender({RENDER_REMOTE, remote.displayType, 0, remote.devideOrientation});
        if (isNmx) policy.SetRemoteOrientation(remote.devideOrientation);
    }

    policy.SetFaceBeauty(config.faceBeauty);
    policy.SetBrighten(config.brighten);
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
    policy.SetMicPermission(config.micPermission);
    policy.SetOriginalSoundParams(config.enableHiFiMusicMode, config.enableAec);
    if (config.downAnrType) policy.EnableAudioModel(kDownAnr, *config.downAnrType);
    if (isNmx && !config.bDisable360Vrbk) {
        policy.SetVirtualBackground(config.virtualBackgroundMode, config.virtualBackgroundPath);
    }
    if (config.audioInputStatus != -1) {
        LOG(Info) << "update user audioInputStatus:" << config.audioInputStatus
                  << ", policy: " << m_currentPolicy;
        policy.EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, config.audioInputStatus == 1);
    }
    if (config.audioOutputStatus != -1) {
        LOG(Info) << "update user audioOutputStatus:" << config.audioOutputStatus
                  << ", policy: " << m_currentPolicy;
        policy.EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, config.audioOutputStatus == 1);
    }
}

void DeviceManager::ReapplyUserDeviceConfig() {
    if (IsSavingMode()) {
        m_userDeviceConfig.faceBeauty = false;
        m_userDeviceConfig.brighten = false;
        m_userDeviceConfig.virtualBackgroundMode = 0;
        m_userDeviceConfig.virtualBackgroundPath.clear();
    }
    SetUserDeviceConfig();
}

tagSDKERR DeviceManager::ReConfig() {
    if (!HasPolicy()) return SDKERR_FAILED;
    LOG(Info) << "camera status: " << m_camDetail.status.load();
    if (!m_camDetail.IsOpen()) return SDKERR_SUCCESS;
    return m_devicePolicy->SetCamIndex(m_camDetail.curUsingIndex);
}
