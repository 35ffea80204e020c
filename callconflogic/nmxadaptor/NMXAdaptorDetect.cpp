#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NMXEngine.h"
#include "util/Log.h"

// What the engine listens for in the sound: feedback, background music, damage to the own voice.

using sorvik::nmx::ISRTCEngine;

tagSDKERR NMXAdaptor::RtcEnableHowlingDetect(bool enable) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::enableHowlingDetect, enable)
        .Trace("EnableHowlingDetect called. isDetect: %d", enable);
}

tagSDKERR NMXAdaptor::RtcEnableHowlingControl(bool enable) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::enableHowlingControl, enable)
        .Trace("EnableHowlingControl called. isControl: %d", enable);
}

tagSDKERR NMXAdaptor::RtcSetBGMDetectSensitivity(int32_t level) {
    LOG(Info) << "level = " << level;
    return Nmx().Call(&ISRTCEngine::setBGMDetectSensitivity, level).LogFailure();
}

tagSDKERR NMXAdaptor::RtcStartBGMDetect() {
    return Nmx().Call(&ISRTCEngine::startBGMDetect).LogFailure();
}

tagSDKERR NMXAdaptor::RtcStopBGMDetect() {
    return Nmx().Call(&ISRTCEngine::stopBGMDetect).LogFailure();
}

void NMXAdaptor::RtcSetEnableBGMCaptureExcludeApp(uint32_t enable) {
    LOG(Info) << "enable = " << enable;
    Nmx().SendParams({{"experimental.bgm_capture_exclude_app", static_cast<int32_t>(enable)}});
}

uint32_t NMXAdaptor::SetVoicePnrDetect(int32_t threshold) {
    const Json::Value detect =
        EngineObject({{"experimental.audio.publish.vqe.voice_damage_detect_sim_threshold", threshold}});
    return Nmx(1)
        .SendParams({{"experimental.audio.publish.vqe.pnr_detect", detect}})
        .Trace("EnablePnrDetect. value: %d", threshold)
        .Raw();
}
