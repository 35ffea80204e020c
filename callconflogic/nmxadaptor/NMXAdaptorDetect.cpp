// NMXAdaptor: what the engine detects in the sound: feedback, background music, echoes, damage to the user's
// voice.

#include <algorithm>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "util/Log.h"

using sorvik::nmx::ISRTCEngine;

// Detection and control of howling are separate switches: this one does not touch what
// RtcEnableHowlingControl set. Both hand SDKERR_SUCCESS to Nmx, which the background music methods
// below do not.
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
    // The number is passed on as it came, so 2 stays 2 and is not reduced to 1.
    Nmx().SendParams({{"experimental.bgm_capture_exclude_app", static_cast<int32_t>(enable)}});
}

uint32_t NMXAdaptor::SetVoicePnrDetect(int32_t threshold) {
    // The threshold is nested: this inner object becomes the value of the pnr_detect parameter
    // sent below.
    const Json::Value detect =
        EngineObject({{"experimental.audio.publish.vqe.voice_damage_detect_sim_threshold", threshold}});
    return Nmx(1)
        .SendParams({{"experimental.audio.publish.vqe.pnr_detect", detect}})
        .Trace("EnablePnrDetect. value: %d", threshold)
        .Raw();
}

// ---- Echoes and strange sounds, on computers with a strong processor ----

namespace {

// Echo and anomaly detection share these steps, and the member pointer chooses the engine method.
// The request is stored first, then sent only if initialisation is finished and the processor is
// strong. In the other cases the stored request is the only effect.
void Configure(NmxSettings::Detection& kept, uint32_t enable, uint32_t interval,
               uint32_t (ISRTCEngine::*configure)(bool, uint32_t), NmxWhere where = NmxWhere::current()) {
    constexpr uint32_t kShortestInterval = 1000;
    if (interval < kShortestInterval) LOG_AT(where, Warn) << "timeInterval is too small";
    // The interval is raised to at least 1000 before it is stored: 200 becomes 1000, while 5000
    // stays. A short interval therefore brings a warning, not a refusal.
    kept = {enable != 0, std::max(interval, kShortestInterval)};
    if (!NMXAdaptor::IsInitFinish()) {
        LOG_AT(where, Info) << "not init, failed";
    } else if (NmxSettings::Get().IsStrongCpu()) {
        // The stored values are sent, not the arguments, so the engine gets the raised interval
        // and a plain true or false.
        Nmx().Call(configure, kept.isOn, kept.interval);
    }
}

}  // namespace

void NMXAdaptor::RtcSetEchoDetectConfig(uint32_t enable, uint32_t interval) {
    NmxSettings& settings = NmxSettings::Get();
    LOG(Info) << "enable: " << enable << ", m_level: " << settings.CpuLevel();
    Configure(settings.echoDetection, enable, interval, &ISRTCEngine::setEchoDetectConfig);
}

void NMXAdaptor::RtcSetAnomalySoundDetectConfig(uint32_t enable, uint32_t interval) {
    Configure(NmxSettings::Get().anomalyDetection, enable, interval,
              &ISRTCEngine::setAnomalySoundDetectConfig);
}

void NMXAdaptor::SetEchoAcceptabilityThreshold(float threshold) {
    LOG(Info) << "echoAcceptabilityThreshold: " << threshold;
    // The threshold is only stored; no engine call follows here.
    NmxSettings::Get().echoAcceptability = threshold;
}

void NMXAdaptor::SetEchoDetectNotifyInterval(int32_t interval) {
    LOG(Info) << "echoDetectNotifyInterval: " << interval;
    // Unlike the intervals that pass through Configure, this one has no lower bound:
    // GetEchoDetectNotifyInterval returns 0 or a negative number just as it was given.
    NmxSettings::Get().echoNotifyInterval = interval;
}
int32_t NMXAdaptor::GetEchoDetectNotifyInterval() {
    return NmxSettings::Get().echoNotifyInterval;
}
