#include "devicemgr/NMXDevicePolicy.h"

#include "msgcenter/Again.h"
#include "msgcenter/EngineFollower.h"
#include "people/ConfOwner.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"

// ---- Cameras and windows ----

tagSDKERR NMXDevicePolicy::GetCapture(uint32_t index, uint32_t* maxCap) {
    return EngineAnswer(NMXAdaptor::GetCapture(index, maxCap)).Log("GetCapture ", index);
}

tagSDKERR NMXDevicePolicy::SetCamIndex(uint32_t index) {
    const DeviceBaseInfo* device = Choose(DeviceManager::GetInstance().m_camDetail, index);
    if (device) SetCfgText(CFG_CAMERA, device->deviceId.c_str());
    return EngineDevicePolicy::SetCamIndex(index);
}

tagSDKERR NMXDevicePolicy::SetCamIndexForPreview(uint32_t index) {
    const DeviceBaseInfo* device = Choose(DeviceManager::GetInstance().m_camDetail, index);
    if (!device) return SDKERR_DEVICE_NOT_FOUND;
    SetCfgText(CFG_PREVIEW_CAMERA, device->deviceId.c_str());
    return EngineAnswer(NMXAdaptor::SetPreviewDevice(device->deviceId))
        .Log("set rtc cam for preview index:", index);
}

tagSDKERR NMXDevicePolicy::SetCamRotation(uint32_t camIndex, uint32_t rotation) {
    return SetCaptureRotaion(camIndex, rotation);
}

bool NMXDevicePolicy::IsFrontCamera(uint32_t camIndex) const {
    return DeviceManager::IsFrontCamera(camIndex);
}

int32_t NMXDevicePolicy::MirrorType(uint32_t camIndex) const {
    const CameraView& view = DeviceManager::GetInstance().m_camDetail;
    if (!IsMobilePlatform()) return view.localMirrorType;
    return IsFrontCamera(camIndex) ? view.frontMirrorType : view.backMirrorType;
}

tagSDKERR NMXDevicePolicy::CreateRender(int32_t renderType, const VideoRenderSetting& setting) {
    if (renderType != RENDER_LOCAL && renderType != RENDER_PREVIEW) {
        LOG(Error) << "renderType false for NMX";
        return SDKERR_SUCCESS;
    }
    return EngineAnswer(NMXAdaptor::RtcSetVideoWindow(setting.render, renderType == RENDER_PREVIEW))
        .Log("create rtc render, renderType:", renderType, ", render:", setting.render,
             ",displayType:", setting.displayType, ", devideOrientation:", setting.devideOrientation);
}

tagSDKERR NMXDevicePolicy::SetRemoteDisplayType(int32_t displayType) {
    return EngineAnswer(NMXAdaptor::RtcSaveDevideDisplayType(displayType))
        .Log("set rtc remote displayType,", displayType);
}

tagSDKERR NMXDevicePolicy::SetLocalDisplayType(int32_t displayType) {
    return EngineAnswer(NMXAdaptor::SetLocalDisplayType(displayType))
        .Log("set rtc local displayType,", displayType);
}

tagSDKERR NMXDevicePolicy::SetDefaultCapture() {
    return EngineAnswer(
               NMXAdaptor::SetDefaultCapture(DeviceManager::GetInstance().m_camDetail.defaultCapturePath))
        .Log("set rtc default capture");
}

// ---- Sound files, levels, tests ----

/// Repeated until the engine accepts it; otherwise an endless file would play on, even while the other engine
/// is used. A new file replaces the old one, so the repetition ends then.
static Again& FileOffAgain() {
    static Again& again =
        *new Again("NMXDevicePolicy::StopPlayFile", [] { again.After(NMXAdaptor::RtcMediaStopPlay()); });
    return again;
}

static tagSDKERR StartFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                           bool isSpeakerCheck) {
    const tagSDKERR result = NMXAdaptor::RtcMediaStartPlay(loopCount, filePath, playHandle, isSpeakerCheck);
    if (result == SDKERR_SUCCESS) FileOffAgain().Stop();
    return result;
}

tagSDKERR NMXDevicePolicy::StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                     bool isSpeakerCheck) {
    return EngineAnswer(StartFile(loopCount, filePath, playHandle, isSpeakerCheck)).Log("rtc start ring");
}

tagSDKERR NMXDevicePolicy::StartPlayFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                         bool isSpeakerCheck) {
    return EngineAnswer(StartFile(loopCount, filePath, playHandle, isSpeakerCheck))
        .Log("rtc start play file");
}

/// Always succeeds: the engine also refuses to stop a file that has ended by itself, which is no failure for
/// the application.
tagSDKERR NMXDevicePolicy::StopPlayFile(int32_t) {
    FileOffAgain().After(EngineAnswer(NMXAdaptor::RtcMediaStopPlay()).Log("rtc stop play file"));
    return SDKERR_SUCCESS;
}

/// The end is repeated until the engine accepts it; otherwise the engine would still listen to the
/// microphone, even while the other engine is used.
tagSDKERR NMXDevicePolicy::SetMicLevelTimer(bool start) {
    static Again& again = *new Again("NMXDevicePolicy::SetMicLevelTimer",
                                     [] { again.After(NMXAdaptor::RtcMediaSetMicLevelTimer(false)); });
    const tagSDKERR result = EngineAnswer(NMXAdaptor::RtcMediaSetMicLevelTimer(start)).Log("isStart:", start);
    again.After(start ? tagSDKERR{SDKERR_SUCCESS} : result);
    return result;
}

tagSDKERR NMXDevicePolicy::SetSpkLevelTimer(bool start) {
    return EngineAnswer(NMXAdaptor::RtcMediaSetSpkLevelTimer(start)).Log("isStart:", start);
}

tagSDKERR NMXDevicePolicy::OpenAudioPreview(uint32_t* sessionId) {
    *sessionId = 1;
    return EngineAnswer(NMXAdaptor::RtcMediaOpenAudioPreview()).Log("nmx open audio preview");
}

tagSDKERR NMXDevicePolicy::StopAudioPreview(uint32_t) {
    return EngineAnswer(NMXAdaptor::RtcMediaStopAudioPreview()).Log("nmx close audio preview");
}

tagSDKERR NMXDevicePolicy::SetMicPermission(bool hasPermission) {
    return EngineAnswer(NMXAdaptor::RtcMicPermission(hasPermission)).Log("nmx set mic permisssion");
}

// ---- The user's own video ----

tagSDKERR NMXDevicePolicy::SetFaceBeauty(bool enable) {
    return EngineAnswer(NMXAdaptor::RtcSetVideoBeauty(enable)).Log("set face beauty rtc, enable:", enable);
}

tagSDKERR NMXDevicePolicy::SetBrighten(bool enable) {
    return EngineAnswer(NMXAdaptor::RtcSetVideoBrighten(enable)).Log("set brighten nmx, enable:", enable);
}

tagQvoBgTypeErr NMXDevicePolicy::GetBackgroudProcessResult() {
    return NMXAdaptor::GetBackGroundProcessModel();
}

tagSDKERR NMXDevicePolicy::SetVirtualBackground(int32_t mode, const std::string& path) {
    NMXAdaptor::LoadMissingBackgroundModel(static_cast<uint32_t>(mode));
    NMXAdaptor::SetVituralBackGroundMode(path, mode);
    return SDKERR_SUCCESS;
}

tagSDKERR NMXDevicePolicy::SetVirtualBackgroundMemory(int32_t, const uint8_t*, uint32_t, uint32_t) {
    return SDKERR_SUCCESS;
}

tagSDKERR NMXDevicePolicy::GetAICapability(tagQvoAICapability* capability) {
    if (!m_aiCapability) {
        m_aiCapability = {.supportBackgroundProcess = NMXAdaptor::RtcIsSupportBackgroundProcess(),
                          .supportSuperResolution = NMXAdaptor::RtcIsSupportSuperResolution(),
                          .supportGestureControl = 0};
    }
    *capability = *m_aiCapability;
    LOG(Info) << "GetAICapability supportSuperResolution: " << capability->supportSuperResolution
              << ",GetAICapability supportBackgroundProcess: " << capability->supportBackgroundProcess
              << ",GetAICapability supportGestureControl: " << capability->supportGestureControl;
    return SDKERR_SUCCESS;
}

void NMXDevicePolicy::SaveVirtualBackgroundProcessAbilityToDB() {
    m_aiCapability.reset();
}

tagSDKERR NMXDevicePolicy::SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                                  int32_t corpVideoType, int32_t h265Enable) {
    return EngineAnswer(NMXAdaptor::SetVideoResolutionMode(mode, maxBandWidth, corpVideoType, h265Enable))
        .Log("SetVideoResolutionMode start ", mode);
}

tagSDKERR NMXDevicePolicy::SetEnableH265(const H265Config& config) {
    return NMXAdaptor::SetH265Config(config);
}

int32_t NMXDevicePolicy::GetVideoRenderMode() {
    return NMXAdaptor::GetVideoRenderMode();
}

tagSDKERR NMXDevicePolicy::SupportMaxStream(bool isDataShare) {
    return NMXAdaptor::SupportMaxStream(isDataShare);
}

// ---- Sound processing ----

tagSDKERR NMXDevicePolicy::SetBGMDetectSensitivity(int32_t level) {
    return EngineAnswer(NMXAdaptor::RtcSetBGMDetectSensitivity(level)).Log("SetBGMDetectSensitivity ", level);
}

tagSDKERR NMXDevicePolicy::StartBGMDetect() {
    return EngineAnswer(NMXAdaptor::RtcStartBGMDetect()).Log("StartBGMDetect");
}

tagSDKERR NMXDevicePolicy::StopBGMDetect() {
    return EngineAnswer(NMXAdaptor::RtcStopBGMDetect()).Log("StopBGMDetect");
}

tagSDKERR NMXDevicePolicy::SetMusicMode(bool enable) {
    return EngineAnswer(NMXAdaptor::RtcSetMusicMode(enable)).Log("set music model rtc, enable:", enable);
}

tagSDKERR NMXDevicePolicy::SetAudioTNR(int32_t level) {
    return EngineAnswer(NMXAdaptor::SetAudioTnrLevel(level)).Log("set audio TNR rtc, level:", level);
}

tagSDKERR NMXDevicePolicy::SetAudioMixState(bool enable, SampleRateFunc function, void* context) {
    const EngineAnswer answer = NMXAdaptor::RtcSetGetSampleRateFun(function, context);
    NMXAdaptor::RtcResetAudioMixFlag(enable);
    NMXAdaptor::SetAudioMixState(enable);
    NMXAdaptor::SetAudioEncoding();
    // A share may have the computer's sound as well.
    NMXAdaptor::RtcSetAudioForcedForwarding(NMXAdaptor::RtcGetShareComputerSound());
    return answer.Log("set audio mix rtc, enable:", enable,
                      ", isAuxPolicy: ", EngineFollower::Get().IsAuxShareMode());
}

tagSDKERR NMXDevicePolicy::SendAudioData(const int16_t* samples, uint32_t count) {
    NMXAdaptor::SetAudioFrameOutputFormat(samples, count);
    return SDKERR_SUCCESS;
}

tagSDKERR NMXDevicePolicy::SetPassHardWareParam(bool enable) {
    return EngineAnswer(NMXAdaptor::RtcEnablePassHardWareParam(enable)).Log("SetPassHardWareParam ", enable);
}

tagSDKERR NMXDevicePolicy::SetAudioVqeModel(int32_t model) {
    return NMXAdaptor::SetAudioVqeModel(model);
}

void NMXDevicePolicy::SetAudioRouteMode(uint32_t mode) {
    NMXAdaptor::SetAudioRouteMode(mode);
}

tagSDKERR NMXDevicePolicy::SetOriginalSoundParams(bool enableHiFiMusicMode, bool enableAec) {
    const bool isInConf = ConfOwner::Get().IsInConf();
    return EngineAnswer(NMXAdaptor::RtcSetOriginalSoundParams(isInConf, enableHiFiMusicMode, enableAec))
        .Log("nmx set origin sound, enableHiFiMusicMode: ", enableHiFiMusicMode, ", enableAec: ", enableAec);
}

void NMXDevicePolicy::SetUlxMediaConfig(const std::string& config) {
    NMXAdaptor::RtcSetUlxMediaConfig(config);
}

// ---- Sound device types ----

tagSDKERR NMXDevicePolicy::GetUlxSoundDeviceType(uint32_t deviceType, const std::string& devicePath,
                                                 int32_t* soundDeviceType) {
    switch (deviceType) {
        case QVO_DEVICE_MIC:
            return NMXAdaptor::RtcGetMicSoundDeviceType(devicePath, soundDeviceType);
        case QVO_DEVICE_SPEAKER:
            return NMXAdaptor::RtcGetSpkSoundDeviceType(devicePath, soundDeviceType);
        default:
            *soundDeviceType = QVO_SOUND_DEVICE_NONE;
            return SDKERR_SUCCESS;
    }
}

tagSDKERR NMXDevicePolicy::SetUlxDeviceTypeQueryEnable(bool enable) {
    return NMXAdaptor::RtcSetUlxDeviceTypeQueryEnable(enable);
}

// ---- Voiceprints and noise reduction ----

tagSDKERR NMXDevicePolicy::ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) {
    return NMXAdaptor::ControlVoiceprintRecord(state);
}

tagSDKERR NMXDevicePolicy::SaveVoiceprintRecordFile(bool save) {
    if (!save) return SDKERR_SUCCESS;
    const std::string folder = NMXAdaptor::RtcCreateVoiceprintRecordFilePath();
    if (folder.empty()) {
        LOG(Error) << "filePath is empty";
        return SDKERR_VOICEPRINT_PATH_EMPTY;
    }
    return NMXAdaptor::SaveVoiceprintRecordFile(folder);
}

tagSDKERR NMXDevicePolicy::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) {
    return NMXAdaptor::RegisterVoiceprint(feature);
}

tagSDKERR NMXDevicePolicy::EnablePnr(bool enable) {
    return NMXAdaptor::EnablePnr(enable);
}

tagSDKERR NMXDevicePolicy::SetVoicePnrDetect(int32_t threshold) {
    return NMXAdaptor::SetVoicePnrDetect(threshold);
}

tagSDKERR NMXDevicePolicy::EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info) {
    return NMXAdaptor::EnablePnrCluster(enable, info);
}

tagSDKERR NMXDevicePolicy::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) {
    return NMXAdaptor::SetNoiseReductionCapablility(info);
}
