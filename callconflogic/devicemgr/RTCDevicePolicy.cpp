#include "devicemgr/RTCDevicePolicy.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "devicemgr/NMXDevicePolicy.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/notifications.h"
#include "util/AudioMix.h"

namespace {

constexpr int32_t kSoundHandle = 1;  // of any sound, because the engine plays one at a time

uint32_t LittleEndian(const std::string& bytes, size_t at) {
    uint32_t value = 0;
    if (at + sizeof value <= bytes.size()) std::memcpy(&value, bytes.data() + at, sizeof value);
    return value;
}

/// Returns bytes per second, from the first frame's header, or 0 without one.
uint32_t Mp3Rate(const std::string& head) {
    static constexpr uint32_t kKiloBits[2][16] = {
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0},
        {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0}};
    for (size_t i = 0; i + 2 < head.size(); ++i) {
        const auto secondByte = static_cast<uint8_t>(head[i + 1]);
        const bool isThirdLayer = (secondByte & 0xE6) == 0xE2;
        if (static_cast<uint8_t>(head[i]) != 0xFF || !isThirdLayer) continue;
        const bool isFirstVersion = (secondByte & 0x18) == 0x18;
        return kKiloBits[isFirstVersion][static_cast<uint8_t>(head[i + 2]) >> 4] * 1000 / 8;
    }
    return 0;
}

/// Returns how long a file plays, in milliseconds, or 0 without a file. If the file does not tell its rate,
/// the usual one is assumed.
uint64_t DurationOf(const std::string& path) {
    constexpr size_t kHeadSize = 64 * 1024;
    constexpr size_t kWavRateOffset = 28;  // of the bytes per second in the file
    constexpr uint64_t kUsualRate = 16000;
    constexpr uint64_t kMinDuration = 200;
    std::error_code error;
    const uint64_t size = std::filesystem::file_size(path, error);
    if (error) return 0;
    std::string head(kHeadSize, '\0');
    std::ifstream file(path, std::ios::binary);
    file.read(head.data(), kHeadSize);
    head.resize(static_cast<size_t>(file.gcount()));
    const uint32_t rate = head.starts_with("RIFF") ? LittleEndian(head, kWavRateOffset) : Mp3Rate(head);
    return std::max(size * 1000 / (rate ? rate : kUsualRate), kMinDuration);
}

}  // namespace

tagSDKERR RTCDevicePolicy::CreateRender(int32_t renderType, const VideoRenderSetting& setting) {
    if (renderType != RENDER_LOCAL) return SDKERR_SUCCESS;
    return EngineAnswer(RTCAdaptor::RtcSetVideoWindow(setting.render, setting.renderView))
        .Log("create rtc render, renderType:", renderType, ", render:", setting.render,
             ",displayType:", setting.displayType, ", devideOrientation:", setting.devideOrientation);
}

tagSDKERR RTCDevicePolicy::SetLocalDisplayType(int32_t displayType) {
    const VideoRenderSetting& render = DeviceManager::GetInstance().m_userDeviceConfig.localRender;
    return SetVideoRender({RENDER_LOCAL, displayType, render.mirrorType, render.devideOrientation});
}

tagSDKERR RTCDevicePolicy::SetDefaultCapture() {
    const std::string& path = DeviceManager::GetInstance().m_camDetail.defaultCapturePath;
    return EngineAnswer(RTCAdaptor::RtcSetDefaultVideoMuteImage(path)).Log("set rtc default capture");
}

/// This engine has no previews. If the NMX engine shows one, it changes to the chosen camera.
tagSDKERR RTCDevicePolicy::SetCamIndexForPreview(uint32_t index) {
    if (!NMXAdaptor::RtcGetVideoPreviewState()) return SDKERR_SUCCESS;
    return NMXDevicePolicy().SetCamIndexForPreview(index);
}

int32_t RTCDevicePolicy::MirrorType(uint32_t camIndex) const {
    const CameraView& view = DeviceManager::GetInstance().m_camDetail;
    return IsFrontCamera(camIndex) ? view.frontMirrorType : view.backMirrorType;
}

tagSDKERR RTCDevicePolicy::GetCapture(uint32_t index, uint32_t* maxCap) {
    return EngineAnswer(RTCAdaptor::RtcGetCapture(index, maxCap)).Log("GetCapture ", index);
}

// ---- Sound ----

// The NMX engine sets the volumes for both engines, so it has to know the devices in use.
tagSDKERR RTCDevicePolicy::SetMicIndex(uint32_t index) {
    const tagSDKERR result = EngineDevicePolicy::SetMicIndex(index);
    if (result == SDKERR_SUCCESS) NMXDevicePolicy().SetMicIndex(index);
    return result;
}
tagSDKERR RTCDevicePolicy::SetSpkIndex(uint32_t index) {
    const tagSDKERR result = EngineDevicePolicy::SetSpkIndex(index);
    if (result == SDKERR_SUCCESS) NMXDevicePolicy().SetSpkIndex(index);
    return result;
}

tagSDKERR RTCDevicePolicy::StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                     bool) {
    const tagSDKERR result =
        EngineAnswer(RTCAdaptor::RtcMediaStartPlay(loopCount, filePath, playHandle)).Log("rtc start ring");
    if (result == SDKERR_SUCCESS) ReportSound(filePath, loopCount);
    return result;
}

tagSDKERR RTCDevicePolicy::StopRing(int32_t playHandle) {
    m_soundEnd.Stop();
    return EngineDevicePolicy::StopRing(playHandle);
}

/// The engine's speaker test plays a file once, so each repetition is a new test.
tagSDKERR RTCDevicePolicy::StartPlayFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                         bool) {
    const tagSDKERR result =
        EngineAnswer(RTCAdaptor::RtcPlaybackDeviceTest(filePath)).Log("rtc start play file");
    if (result != SDKERR_SUCCESS) return result;
    *playHandle = kSoundHandle;
    m_tested = {filePath, loopCount};
    ReportSound(filePath, 1);
    return SDKERR_SUCCESS;
}

void RTCDevicePolicy::ReportSound(const std::string& filePath, int32_t loopCount) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIO_START_PLAY_RESULT);
    StartSoundEnd(DurationOf(filePath) * static_cast<uint64_t>(std::max(loopCount, 0)));
}

void RTCDevicePolicy::StartSoundEnd(uint64_t length) {
    m_soundEnd.Stop();
    if (length != 0) m_soundEnd.Start(static_cast<uint32_t>(std::min<uint64_t>(length, UINT32_MAX)));
}

void RTCDevicePolicy::HandleSoundEnd() {
    if (!m_tested.path.empty()) {
        RTCAdaptor::RtcFinishPlaybackDeviceTest();
        const bool isRepeated = m_tested.loopCount != 1;
        if (isRepeated && RTCAdaptor::RtcPlaybackDeviceTest(m_tested.path) == SDKERR_SUCCESS) {
            if (m_tested.loopCount > 0) --m_tested.loopCount;
            return StartSoundEnd(DurationOf(m_tested.path));
        }
        m_tested = {};
    }
    DeviceManager::HandleStopPlayAudioFileNotify(kSoundHandle);
}

tagSDKERR RTCDevicePolicy::StopPlayFile(int32_t) {
    m_soundEnd.Stop();
    m_tested = {};
    return EngineAnswer(RTCAdaptor::RtcFinishPlaybackDeviceTest()).Log("rtc stop play file");
}

tagSDKERR RTCDevicePolicy::OpenAudioPreview(uint32_t* sessionId) {
    constexpr uint32_t kEchoTestInterval = 300;  // milliseconds
    *sessionId = 1;
    return EngineAnswer(RTCAdaptor::RtcStartMicDeviceTest(kEchoTestInterval)).Log("rtc open audio preview");
}

tagSDKERR RTCDevicePolicy::StopAudioPreview(uint32_t) {
    return EngineAnswer(RTCAdaptor::RtcFinishMicDeviceTest()).Log("rtc close audio preview");
}

tagSDKERR RTCDevicePolicy::SetMicPermission(bool) {
    return EngineAnswer(RTCAdaptor::RtcMicPermission()).Log("rtc set mic permisssion");
}

tagSDKERR RTCDevicePolicy::SetAudioTNR(int32_t level) {
    return EngineAnswer(RTCAdaptor::RtcStartAudioTNR(level != 0))
        .Log("set audio TNR rtc, enable", level != 0);
}

tagSDKERR RTCDevicePolicy::SetAudioMixState(bool enable, SampleRateFunc function, void* context) {
    RTCAdaptor::RtcResetAudioMixFlag(enable);
    // The NMX engine gets the same, for a later conference there.
    NMXAdaptor::SetAudioMixState(enable);
    NMXAdaptor::RtcSetGetSampleRateFun(function, context);
    NMXAdaptor::RtcResetAudioMixFlag(enable);
    const EngineAnswer answer = RTCAdaptor::RtcSetGetSampleRateFun(function, context);
    AudioMix::GetInstance().ClearAudioDatalist();
    return answer.Log("set audio mix rtc, enable:", enable);
}

tagSDKERR RTCDevicePolicy::SendAudioData(const int16_t* samples, uint32_t count) {
    RTCAdaptor::PushAudioData(samples, count);
    return SDKERR_SUCCESS;
}

tagSDKERR RTCDevicePolicy::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) {
    return NMXAdaptor::SetNoiseReductionCapablility(info);
}

// ---- The user's own video ----

tagSDKERR RTCDevicePolicy::SetFaceBeauty(bool enable) {
    return EngineAnswer(RTCAdaptor::RtcStartVideoBeauty(enable)).Log("set face beauty rtc, enable", enable);
}

tagSDKERR RTCDevicePolicy::SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                                  int32_t corpVideoType, int32_t) {
    return EngineAnswer(RTCAdaptor::RtcSetVideoResolutionMode(mode, maxBandWidth, corpVideoType))
        .Log("SetVideoResolutionMode start ", mode);
}

tagSDKERR RTCDevicePolicy::GetAICapability(tagQvoAICapability* capability) {
    *capability = {.supportBackgroundProcess = 0,
                   .supportSuperResolution = RTCAdaptor::RtcIsSupportSuperResolution(),
                   .supportGestureControl = 0};
    return SDKERR_SUCCESS;
}
