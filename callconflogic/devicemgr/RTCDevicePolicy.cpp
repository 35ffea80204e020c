#include "devicemgr/RTCDevicePolicy.h"

#include "util/AudioMix.h"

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

int32_t RTCDevicePolicy::MirrorType(uint32_t camIndex) const {
    const CameraView& view = DeviceManager::GetInstance().m_camDetail;
    return IsFrontCamera(camIndex) ? view.frontMirrorType : view.backMirrorType;
}

tagSDKERR RTCDevicePolicy::GetCapture(uint32_t index, uint32_t* maxCap) {
    return EngineAnswer(RTCAdaptor::RtcGetCapture(index, maxCap)).Log("GetCapture ", index);
}

// ---- Sound ----

tagSDKERR RTCDevicePolicy::StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                     bool) {
    return EngineAnswer(RTCAdaptor::RtcMediaStartPlay(loopCount, filePath, playHandle)).Log("rtc start ring");
}

tagSDKERR RTCDevicePolicy::StartPlayFile(int32_t, const std::string& filePath, int32_t*, bool) {
    return EngineAnswer(RTCAdaptor::RtcPlaybackDeviceTest(filePath)).Log("rtc start play file");
}

tagSDKERR RTCDevicePolicy::StopPlayFile(int32_t) {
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
    const EngineAnswer answer = RTCAdaptor::RtcSetGetSampleRateFun(function, context);
    AudioMix::GetInstance().ClearAudioDatalist();
    return answer.Log("set audio mix rtc, enable:", enable);
}

tagSDKERR RTCDevicePolicy::SendAudioData(const int16_t* samples, uint32_t count) {
    RTCAdaptor::PushAudioData(samples, count);
    return SDKERR_SUCCESS;
}

// ---- The own video ----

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
