// DeviceManager: how pictures and sound are processed.

#include <utility>

#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "qvo/notifications.h"
#include "qvo_utils/private_manager.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/ConstTables.h"
#include "util/Log.h"

// ---- Pictures ----

tagSDKERR DeviceManager::SetFaceBeauty(bool enable) {
    // The paused flag is cleared before the new value goes out, for false as well as for true, so
    // an explicit choice replaces a remembered pause. SetBrighten and SetVirtualBackground do the
    // same with their own flags.
    m_pausedEffects.faceBeauty = false;
    return KeepAndTell(m_userDeviceConfig.faceBeauty, enable, &IDevicePolicy::SetFaceBeauty);
}

tagSDKERR DeviceManager::SetBrighten(bool enable) {
    m_pausedEffects.brighten = false;
    return KeepAndTell(m_userDeviceConfig.brighten, enable, &IDevicePolicy::SetBrighten);
}

// Mode and path are stored before the engine check. A choice made without an engine therefore
// returns SDKERR_MEDIA_NOT_READY but stays in m_userDeviceConfig. A null path is stored as an
// empty string. Mode 0 means that the room is not hidden; HidingState treats every other mode as a
// hidden room.
tagSDKERR DeviceManager::SetVirtualBackground(int32_t mode, const char* path) {
    m_pausedEffects.virtualBackground = false;
    m_userDeviceConfig.virtualBackgroundMode = mode;
    m_userDeviceConfig.virtualBackgroundPath = path ? path : "";
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    // Turning the background off does not ask for a policy switch; mode 0 goes to the policy that
    // is in use already.
    if (mode != 0) SwitchDevicePolicy();
    const tagSDKERR result =
        m_devicePolicy->SetVirtualBackground(mode, m_userDeviceConfig.virtualBackgroundPath);
    // Must follow the engine call, because FollowBackground asks the engine for its background
    // state. It runs after a failed call too. In a conference, a camera that is on is held back
    // while the engine answers QVO_BG_LOADING, and with mode 0 a camera that was held back becomes
    // closed instead of opening. The returned result is still the engine's own.
    FollowBackground();
    return result;
}

/// Has no effect: no engine supports such a background. A background from a file stays.
tagSDKERR DeviceManager::SetVirtualBackgroundMemory(int32_t mode, const uint8_t* data, uint32_t width,
                                                    uint32_t height) {
    return Tell(&IDevicePolicy::SetVirtualBackgroundMemory, mode, data, width, height);
}

// QVO_BG_FAILED_7 and QVO_BG_FAILED_8 become QVO_BG_FAILED_ON_ABLE_COMPUTER if the ability is at
// least 1 and the adaptor does not say that the picture was refused. With ability 0, or with a
// refused picture, the engine's code is returned as it is. HidingState asks the engine directly
// and sees the unchanged code, which ReportMissingBackground relies on when it looks for
// QVO_BG_FAILED_8.
tagQvoBgTypeErr DeviceManager::GetBackgroudProcessResult() {
    if (!m_devicePolicy) return QVO_BG_NO_ENGINE;
    SwitchDevicePolicy();
    const tagQvoBgTypeErr result = m_devicePolicy->GetBackgroudProcessResult();
    const auto ability = static_cast<int32_t>(CallbackToQvosdkHelper::GetAlgoAbility());
    const bool hasModelFailed =
        (result == QVO_BG_FAILED_7 || result == QVO_BG_FAILED_8) && !NMXAdaptor::IsBackgroundPictureRefused();
    if (!hasModelFailed || ability < 1) return result;
    LOG(Info) << "change err code " << result << " to " << QVO_BG_FAILED_ON_ABLE_COMPUTER
              << " currentAbility " << ability;
    return QVO_BG_FAILED_ON_ABLE_COMPUTER;
}

// The ability is written to the config cache as decimal text, with or without an engine, and the
// return value is that of the cache write. The engine's method is called without the number, and
// what it returns is not used.
int DeviceManager::SaveVirtualBackgroundProcessAbilityToDB(uint32_t ability) {
    LOG(Info) << "ability = " << ability;
    if (m_devicePolicy) m_devicePolicy->SaveVirtualBackgroundProcessAbilityToDB();
    return commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache(
        {tables::kVirtualBackgroundAbilityKey, std::to_string(ability)});
}

tagSDKERR DeviceManager::GetAICapability(tagQvoAICapability* capability) {
    return Tell(&IDevicePolicy::GetAICapability, capability);
}

// Without a policy the answer is a plain 1 and the choice is not stored. Otherwise the switch is
// kept per mediaType, so one type can be on while another is off. The telemetry event is sent also
// if the engine refused, and names the policy in use.
tagSDKERR DeviceManager::EnableSuperResolutionModel(bool enable, int32_t mediaType) {
    if (!HasPolicy()) return 1;
    LOG(Info) << "enable: " << enable;
    m_userDeviceConfig.superResolution[mediaType] = enable;
    const tagSDKERR result = m_devicePolicy->SetSuperResolution(enable, mediaType);
    UtEventNotify::AddUtEventMediaSetSuperResolution(enable, mediaType, m_currentPolicy);
    return result;
}

uint32_t DeviceManager::GetEnableSuperResolution() {
    if (!m_devicePolicy) return 0;
    SwitchDevicePolicy();
    return m_devicePolicy->GetEnableSuperResolution();
}

void DeviceManager::SetSuperResolutionModelPath(const char* path) {
    LOG(Info) << "modelPath: " << LogStream::FilterWord(path ? path : "");
}

void DeviceManager::SetDisableVrbk(bool bDisableULXVrbk, bool bDisable360Vrbk) {
    m_userDeviceConfig.bDisable360Vrbk = bDisable360Vrbk;
    LOG(Info) << "bDisable360Vrbk = " << bDisable360Vrbk << ", bDisableULXVrbk = " << bDisableULXVrbk;
}

// Only stored: this method does not tell a running engine. SetEnableMagCapture below works the
// same way.
void DeviceManager::SetEnableH264Hardware(bool bH264) {
    m_userDeviceConfig.bH264 = bH264;
    LOG(Info) << "bH264 = " << bH264;
}

void DeviceManager::SetEnableMagCapture(bool bMag) {
    m_userDeviceConfig.bMag = bMag;
    LOG(Info) << "bMag = " << bMag;
}

// ---- Sound ----

tagSDKERR DeviceManager::SetHowlingCheck(bool enable) {
    // The field and the policy method passed to KeepAndTell must belong to the same setting. The
    // other sound setters that use it follow this pattern.
    return KeepAndTell(m_userDeviceConfig.howlingDetection, enable, &IDevicePolicy::SetHowlingDetection);
}

tagSDKERR DeviceManager::SetHowlingControl(bool enable) {
    return KeepAndTell(m_userDeviceConfig.howlingControl, enable, &IDevicePolicy::SetHowlingControl);
}

tagSDKERR DeviceManager::SetAudioTnr(int32_t level) {
    return KeepAndTell(m_userDeviceConfig.audioTnr, level, &IDevicePolicy::SetAudioTNR);
}

tagSDKERR DeviceManager::SetAudioVqeModel(int32_t model) {
    return KeepAndTell(m_userDeviceConfig.audioVqeModel, model, &IDevicePolicy::SetAudioVqeModel);
}

tagSDKERR DeviceManager::SetMicAutoVolume(bool enable) {
    return KeepAndTell(m_userDeviceConfig.micAutoVolume, enable, &IDevicePolicy::SetMicAutoVolume);
}

tagSDKERR DeviceManager::SetVoiceBasedDenoising(bool enable) {
    m_userDeviceConfig.isDenoisedByVoice = enable;
    return Tell(&IDevicePolicy::SetVoiceBasedDenoising, enable);
}

// An unchanged value is answered with success only if there is an engine. Without one, even an
// unchanged value goes on to KeepAndTell, so the caller gets its answer and not a success that no
// engine has confirmed.
tagSDKERR DeviceManager::SetBoardAudioOptimize(bool enable) {
    if (m_devicePolicy && m_userDeviceConfig.boardAudioOptimize == enable) {
        LOG(Info) << "enBoardAudioOptimize not change:" << enable;
        return SDKERR_SUCCESS;
    }
    return KeepAndTell(m_userDeviceConfig.boardAudioOptimize, enable, &IDevicePolicy::SetBoardAudioOptimize);
}

// Works in one direction: it takes no argument and stores true. Without a policy nothing is
// stored.
tagSDKERR DeviceManager::SetBypassSystemAPOS() {
    if (!HasPolicy()) return SDKERR_FAILED;
    m_userDeviceConfig.bypassesSystemSound = true;
    return m_devicePolicy->SetBypassSystemAPOS();
}

// The name is the key, so a second call with the same name replaces the type kept for it, and a
// null name counts as the empty one. Nothing is kept if there is no policy.
tagSDKERR DeviceManager::EnableAudioModel(const char* modelName, int32_t type) {
    if (!HasPolicy()) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    const std::string name = modelName ? modelName : "";
    m_userDeviceConfig.audioModels[name] = type;
    return m_devicePolicy->EnableAudioModel(name, type);
}

// The conference is tested before the policy, and each has its own code. SDKERR_INVALID_ARGUMENT
// means here that there is no policy; info itself is not looked at. The information is not stored
// in m_userDeviceConfig.
tagSDKERR DeviceManager::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) {
    if (!CurrentConf()) return SDKERR_CONF_NOT_EXIST;
    if (!HasPolicy()) return SDKERR_INVALID_ARGUMENT;
    return m_devicePolicy->SetNoiseReductionCapablility(info);
}

// The new value must be stored before ReportOriginalSound runs, because the report reads
// m_userDeviceConfig and takes no arguments. It is sent before the engine answers, so it shows
// what was asked for and not what was accepted.
tagSDKERR DeviceManager::SetActiveOriginSound(bool enable) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    m_userDeviceConfig.activeOriginSound = enable;
    ReportOriginalSound();
    return m_devicePolicy->SetActiveOriginSound(enable);
}

tagSDKERR DeviceManager::SetOriginalSoundParams(bool enableHiFiMusicMode, bool enableAec) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    m_userDeviceConfig.enableHiFiMusicMode = enableHiFiMusicMode;
    m_userDeviceConfig.enableAec = enableAec;
    ReportOriginalSound();
    return m_devicePolicy->SetOriginalSoundParams(enableHiFiMusicMode, enableAec);
}

// Both setters above send all three values, also those they did not change. After
// SetActiveOriginSound(true) and then SetOriginalSoundParams(true, false), the second event
// carries true, true, false.
void DeviceManager::ReportOriginalSound() {
    UtEventNotify::AddUtEventOriginalVoiceParam(CurrentConfId(), m_userDeviceConfig.activeOriginSound,
                                                m_userDeviceConfig.enableHiFiMusicMode,
                                                m_userDeviceConfig.enableAec);
}

// Answers from the stored settings and not from the engine, so it works without one. Both pointers
// are written to without a test and must not be null.
tagSDKERR DeviceManager::GetOriginalSoundParams(int* enableHiFiMusicMode, int* enableAec) const {
    *enableHiFiMusicMode = m_userDeviceConfig.enableHiFiMusicMode;
    *enableAec = m_userDeviceConfig.enableAec;
    return SDKERR_SUCCESS;
}

tagSDKERR DeviceManager::CloseDownOriginSoundAgc(bool enable) {
    return Tell(&IDevicePolicy::CloseDownOriginSoundAgc, enable);
}

// Nothing is stored here. ForgetUser passes a null function together with false, so that pair has
// to stay valid.
tagSDKERR DeviceManager::SetAudioMix(bool enable, SampleRateFunc function, void* context) {
    return Tell(&IDevicePolicy::SetAudioMixState, enable, function, context);
}

tagSDKERR DeviceManager::EnableSendShareAudioMixData(bool enable) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    return m_devicePolicy->EnableSendShareAudioMixData(enable);
}

// Bypasses the policy and goes to the adaptor, so no engine check is needed, and the answer is
// success in every case.
tagSDKERR DeviceManager::SetAudioFrameOutputFormat(const int16_t* samples, uint32_t count) {
    NMXAdaptor::SetAudioFrameOutputFormat(samples, count);
    return SDKERR_SUCCESS;
}

// Without a policy the mode is dropped and not stored, and the caller is not told, since nothing
// is returned.
void DeviceManager::SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) {
    if (!HasPolicy()) return;
    SwitchDevicePolicy();
    m_userDeviceConfig.audioRoute = mode;
    m_devicePolicy->SetAudioRouteMode(mode);
}

void DeviceManager::EnableSaveTempAudioRecordFile(bool enable, int32_t hookAudioLevel) {
    m_userDeviceConfig.saveTempAudioRecordFile = enable;
    m_userDeviceConfig.hookAudioLevel = hookAudioLevel;
}

// The three music methods store the wish before they call the engine, so m_userDeviceConfig keeps
// it even if the engine returns an error. Without a policy they store nothing.
tagSDKERR DeviceManager::SetBGMDetectSensitivity(int32_t level) {
    if (!HasPolicy()) return SDKERR_FAILED;
    m_userDeviceConfig.musicSensitivity = level;
    return m_devicePolicy->SetBGMDetectSensitivity(level);
}

tagSDKERR DeviceManager::StartBGMDetect() {
    if (!HasPolicy()) return SDKERR_FAILED;
    m_userDeviceConfig.isMusicDetected = true;
    return m_devicePolicy->StartBGMDetect();
}

tagSDKERR DeviceManager::StopBGMDetect() {
    if (!HasPolicy()) return SDKERR_FAILED;
    m_userDeviceConfig.isMusicDetected = false;
    return m_devicePolicy->StopBGMDetect();
}

// The text is compared with the last one received, so the same configuration is passed on once,
// whichever of the two ways below it took.
void DeviceManager::TransMediaConfigToULX(const std::string& config) {
    if (config == m_ulxMediaConfig) return;
    m_ulxMediaConfig = config;
    // The switch comes before m_currentPolicy is read, so the choice below is made with the policy
    // as it stands afterwards.
    if (m_devicePolicy) SwitchDevicePolicy();
    LOG(Info) << "TransMediaConfigToULX current policy " << m_currentPolicy;
    // Direct delivery needs all three: POLICY_NMX in use, a policy object, and an adaptor that has
    // finished its start. With POLICY_RTC in use, for example, the text goes to the adaptor.
    if (m_currentPolicy == POLICY_NMX && m_devicePolicy && NMXAdaptor::IsInitFinish()) {
        m_devicePolicy->SetUlxMediaConfig(config);
    } else {
        NMXAdaptor::NMXSetUlxConfig(config);  // kept until that engine starts
    }
}

// ---- Voiceprints and noise reduction ----

tagSDKERR DeviceManager::ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    return m_playback.RecordVoiceprint(*m_devicePolicy, state);
}

tagSDKERR DeviceManager::SaveVoiceprintRecordFile(bool save) {
    return Tell(&IDevicePolicy::SaveVoiceprintRecordFile, save);
}

// The length is tested against the size of content before anything is copied; a length equal to
// that size is still accepted. A refused feature leaves the stored one as it was. An accepted one
// is kept even if the engine then fails, until ForgetUser drops it.
tagSDKERR DeviceManager::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) {
    if (!feature || feature->length > sizeof feature->content) return SDKERR_INVALID_ARGUMENT;
    m_userDeviceConfig.voiceprint = *feature;
    return Tell(&IDevicePolicy::RegisterVoiceprint, feature);
}

// Only kept for later use. A null path leaves the old one in place, while an empty path is
// accepted and replaces it.
tagSDKERR DeviceManager::SetVoiceprintFilePath(const char* path) {
    if (!path) return SDKERR_REQUEST_BUFFER;
    GetDevices().m_voiceprintFilePath = path;
    return SDKERR_SUCCESS;
}

// The caller gets the answer to the switch itself; a failure to send the threshold is not
// returned. Turning it off sends no threshold.
tagSDKERR DeviceManager::EnablePnr(bool enable) {
    m_userDeviceConfig.isPnrOn = enable;
    const tagSDKERR result = Tell(&IDevicePolicy::EnablePnr, enable);
    // The threshold may have been set while the other engine was in use.
    if (enable) Tell(&IDevicePolicy::SetVoicePnrDetect, GetDevices().m_pnrDetectThreshold);
    return result;
}

tagSDKERR DeviceManager::EnablePnrDetect(bool) {
    return Tell(&IDevicePolicy::SetVoicePnrDetect, GetDevices().m_pnrDetectThreshold);
}

// A null info is allowed and changes only the switch. An info that is too long is refused before
// the kept voices or the engine are touched.
tagSDKERR DeviceManager::EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info) {
    if (info && info->length > sizeof info->content) return SDKERR_INVALID_ARGUMENT;
    auto& kept = m_userDeviceConfig.pnrCluster;
    // The kept voices are replaced if info asks for an update or if there are none yet. With
    // voices kept and update false, only isOn changes. With a null info and nothing kept, nothing
    // is stored. The engine gets info as it was passed in each of these cases.
    if (info && (info->update || !kept)) {
        kept = {enable, *info};
    } else if (kept) {  // the known voices stay
        kept->isOn = enable;
    }
    return Tell(&IDevicePolicy::EnablePnrCluster, enable, info);
}

void DeviceManager::ForgetUser() {
    ReconnectSound();
    // The room is not hidden any more, also if the same user logs in again.
    if (m_userDeviceConfig.virtualBackgroundMode != 0)
        MsgCenter::NotifyUI(UIMSG_NOTIFY_BP_RESULT_NOTIFY, QVO_BG_NOT_LOADED);
    // The notice above depends on virtualBackgroundMode, so it has to come before this call sets
    // the mode to 0.
    SetVirtualBackground(0, "");
    EnablePnr(false);
    // Must come before EnablePnrCluster below. With nothing kept, that method stores the empty
    // list. Without the reset, an info whose update flag is not set would change only isOn, and
    // the voices of the previous user would stay.
    m_userDeviceConfig.pnrCluster.reset();
    const QVOSDK::tagPnrClusterInfo noVoices{};
    EnablePnrCluster(false, &noVoices);
    m_userDeviceConfig.voiceprint.reset();
    SetAudioMix(false, nullptr);
    // StartRing refuses to play while this status is kDeviceClosed, so the new value also lets
    // rings through again.
    m_spkDetail.status = kDeviceStateUnknown;  // opens with the next call, also if it was closed
    NMXAdaptor::ForgetUser();
}

// The threshold is kept in GetDevices(), where EnablePnr and EnablePnrDetect read it. Without an
// engine it is not kept. An unchanged value is not sent again.
void DeviceManager::SetUlxVoiceDamageDetectSim(int32_t threshold) {
    if (!m_devicePolicy) {
        LOG(Error) << "sdk initialize failed";
        return;
    }
    if (threshold == GetDevices().m_pnrDetectThreshold) return;
    GetDevices().m_pnrDetectThreshold = threshold;
    Tell(&IDevicePolicy::SetVoicePnrDetect, threshold);
}
