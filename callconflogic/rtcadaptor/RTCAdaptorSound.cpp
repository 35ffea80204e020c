// RTCAdaptor: the conference's sound, and how the engine processes it.

#include <algorithm>
#include <string_view>
#include <utility>

#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"
#include "util/AudioMix.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::rtc;

// ---- Mutes ----

namespace {

// Recording and playback share this scale. The mutes below switch between its two ends and use no
// value in between.
constexpr uint32_t kSilent = 0;
constexpr uint32_t kFullVolume = 10;

}  // namespace

/// The answer to the last call decides whether the microphone is open. It is silent as soon as its volume or
/// its stream is.
tagSDKERR RTCAdaptor::RtcMuteMic(bool isMute) {
    constexpr uint32_t kMainStream = 0;
    const auto engine = Rtc();
    // Raised before the engine calls and lowered once one of them has brought silence, so it stays
    // set after a mute that failed. Opening the microphone, or having no engine, sets it to false
    // at once.
    RtcSettings::Get().isMuteDue = engine && isMute;
    const auto isOpening = [&] { return !isMute; };
    const EngineCall mute = engine.CallToOpen(isOpening, &ISRTCEngine::muteLocalAudio, isMute);
    mute.Trace("muteLocalAudio called. is success: %u", mute.Raw());
    const EngineCall volume =
        engine.CallToOpen(isOpening, &ISRTCEngine::adjustRecordingVolume, isMute ? kSilent : kFullVolume)
            .Trace("adjustRecordingVolume called. isMute: %d", isMute);
    // The stream gets the isSilent that Set hands to the lambda, not isMute directly, so the
    // microphone's kept state has a say in what is sent.
    tagSDKERR result = RtcEngine::Get().microphone.Set(isMute, [&](bool isSilent) {
        return engine.Call(&ISRTCEngine::muteLocalAudioStream, kMainStream, isSilent);
    });
    // A recording volume of 0 is silence enough, so a mute counts as done even if the stream call
    // failed. There is no such shortcut for opening, because full volume does not show that the
    // stream is open.
    if (isMute && volume == SDKERR_SUCCESS) result = SDKERR_SUCCESS;
    if (result == SDKERR_SUCCESS) RtcSettings::Get().isMuteDue = false;
    return result;
}
tagSDKERR RTCAdaptor::RtcMuteSpk(bool isMute) {
    LOG_VALUES(Info, isMute);
    // Muting sends volume 0 and opening sends 10. The result is the one that the speaker's kept
    // state returns from Set.
    return RtcEngine::Get().speaker.Set(isMute, [](bool isSilent) {
        return Rtc()
            .Call(&ISRTCEngine::adjustPlaybackVolume, isSilent ? kSilent : kFullVolume)
            .Trace("adjustPlaybackVolume called. isMute: %d", isSilent);
    });
}
tagSDKERR RTCAdaptor::RtcSetMuteAllAudio(bool isMute) {
    return Rtc()
        .Call(&ISRTCEngine::muteAllRemoteAudio, isMute)
        .Trace("MuteAllRemoteAudio called. isMute: %d", isMute);
}
uint32_t RTCAdaptor::EnableAudioDownstream(bool enable) {
    LOG(Info) << "EnableAudioDownstream enable:" << enable;
    // This is the same engine switch as in RtcSetMuteAllAudio, with the meaning reversed: enable
    // true sends false, as RtcSetMuteAllAudio(false) does. The later of the two calls wins. The
    // caller gets the engine's raw number, not a tagSDKERR.
    return Rtc(1).Call(&ISRTCEngine::muteAllRemoteAudio, !enable).Raw();
}
uint32_t RTCAdaptor::EnableAudioUpstream(bool enable) {
    LOG(Info) << "EnableAudioUpstream enable:" << enable;
    // Here enable is passed on without reversal. Neither isMuteDue nor the microphone state used
    // by RtcMuteMic is updated.
    return Rtc(1).Call(&ISRTCEngine::pushLocalAudio, enable).Raw();
}
tagSDKERR RTCAdaptor::RtcSetShareComputerSound(bool enabled) {
    LOG_VALUES(Info, enabled);
    return Rtc().Call(&ISRTCEngine::setShareComputerSound, enabled).LogFailure();
}

// ---- Processing ----

tagSDKERR RTCAdaptor::ConfigAudioVqeAvc(bool enable) {
    return RtcIfAny()
        .SendParams({{"experimental.audio.publish.vqe.avc", enable ? 1 : 0}})
        .Trace("ConfigAudioVqeAvc called. avc param: %d", enable)
        .LogFailure();
}

tagSDKERR RTCAdaptor::RtcStartAudioTNR(bool enable) {
    // The choice is stored first because the overload without arguments reads it. That overload
    // can therefore send the last choice again.
    RtcSettings::Get().isTnrOn = enable;
    return RtcStartAudioTNR();
}
tagSDKERR RTCAdaptor::RtcStartAudioTNR() {
    const bool isOn = RtcSettings::Get().isTnrOn;
    return Rtc()
        .SendParams({{"experimental.audio.publish.vqe.tnr", isOn ? 1 : 0}})
        .Trace("SetAudioTNR called. tnrFlag: %d", isOn)
        .LogFailure();
}

/// Original sound is not processed, neither by the sender nor by the receiver.
tagSDKERR RTCAdaptor::RtcSetEnableOriginalVoice(bool enable) {
    LOG(Info) << "RtcSetEnableOriginalVoice: " << enable;
    // The switches turn processing on, so they are the reverse of enable: original sound on sends
    // false for both publishing and subscribing.
    return Rtc()
        .SendParams({{"experimental.audio.publish.vqe.enable", !enable},
                     {"experimental.audio.subscribe.vqe.enable", !enable}})
        .LogFailure();
}

tagSDKERR RTCAdaptor::EnableAudioModel(const std::string& modelName, int32_t type) {
    static constexpr std::pair<std::string_view, const char*> kModels[] = {
        {"aires", "experimental.audio.publish.vqe.aires"}, {"mos", "experimental.audio.vqm.mos"}};
    // Type 1 means on; any other number, such as 0 or 2, means off.
    bool isOn = type == 1;
    // A weak CPU does not refuse the request but turns it into off, so the engine is still sent 0.
    // An unknown name fails below even then.
    if (RtcSettings::IsWeakCpu()) {
        LOG(Warn) << "cpu level low, enable: " << isOn;
        isOn = false;
    }
    // The name has to match a row exactly, including case: "mos" is found, "Mos" is not.
    const auto* model = std::ranges::find(kModels, modelName, [](const auto& row) { return row.first; });
    if (model == std::end(kModels)) {
        LOG(Error) << "not found model, modelName: [" << modelName << "]";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "modelName: " << modelName << ", param: " << model->second;
    return RtcIfAny()
        .SendParams({{model->second, isOn ? 1 : 0}})
        .Trace("EnableAudioModel called. aires param: %d", isOn)
        .LogFailure();
}

tagSDKERR RTCAdaptor::RtcSetAIModelPath(uint32_t modelType, uint32_t loadType, const std::string& modelPath) {
    constexpr uint32_t kTypeCount = 12;
    // Types 1 to 12 pass, 0 and 13 do not. The type is only checked: whichever is given, the
    // engine calls below use kOnlyModel.
    if (modelType == 0 || modelType > kTypeCount) {
        Track_AddTraceApiLog(0, 3, "Model Type: (%u)", modelType);
        return SDKERR_INVALID_ARGUMENT;
    }
    // The path is kept before the engine is asked, so the first RTCInit can load the model if the
    // engine has not started yet. Load type 0 empties it, and then nothing is loaded at the start.
    // There is one field for all types, so the last call wins.
    RtcSettings::Get().modelPath = loadType == 0 ? "" : modelPath;
    if (loadType == 0) {
        return RtcIfStarted()
            .Call(&ISRTCEngine::UnloadVoiceActivityDetectionModel, RtcSettings::kOnlyModel)
            .Trace("UnloadVoiceActivityDetectionModel called.");
    }
    return RtcIfStarted()
        .Call(&ISRTCEngine::LoadVoiceActivityDetectionModel, RtcSettings::kOnlyModel, modelPath.c_str())
        .Trace("LoadVoiceActivityDetectionModel called. modelPath: %s",
               LogStream::FilterWord(modelPath).c_str());
}

tagSDKERR RTCAdaptor::RtcEnableHowlingDetect(bool isDetect) {
    return Rtc()
        .Call(&ISRTCEngine::enableHowlingDetect, isDetect)
        .Trace("EnableHowlingDetect called. isDetect: %d", isDetect);
}
tagSDKERR RTCAdaptor::RtcEnableHowlingControl(bool) {
    // Success here means that the request was accepted, not that howling is suppressed. Detection
    // has its own switch above.
    Track_AddTraceApiLog(0, 3, "EnableHowlingControl called. unspport");
    return SDKERR_SUCCESS;
}
tagSDKERR RTCAdaptor::RtcEnableVoiceBasedDenoising(bool enable) {
    // SetDefaults reads this flag in RTCInit and turns the denoising on if it is set, so a choice
    // made before the start is not lost.
    RtcSettings::Get().isDenoisingByVoice = enable;
    Track_AddTraceApiLog(0, 3, "EnableVoiceBasedDenoising called. enable: %d", enable);
    return RtcIfStarted().Call(&ISRTCEngine::enableVoiceBasedDenoising, enable);
}
tagSDKERR RTCAdaptor::RtcSetAudioOptimize(bool enable) {
    LOG(Info) << "RtcSetAudioOptimize, isOpen: " << enable;
    return SDKERR_SUCCESS;
}
tagSDKERR RTCAdaptor::RtcSetBypassSystemAPOS() {
    return SDKERR_SUCCESS;
}

// ---- Sound files, and speech for the microphone's sound ----

tagSDKERR RTCAdaptor::RtcMediaStartPlay(int32_t loopCount, const std::string& path, int32_t* playHandle) {
    const auto engine = Rtc();
    // The handle is the constant 1 and is written before the engine answers, so it does not show
    // that the file is playing; the result does. playHandle must not be null when there is an
    // engine, and it stays untouched when there is none. RtcMediaStopPlay needs no handle.
    if (engine) *playHandle = 1;
    return engine.Call(&ISRTCEngine::StartAudioFile, path.c_str(), 0, loopCount, 0)
        .Trace("StartAudioFile called. playFile: %s", LogStream::FilterWord(path).c_str());
}
tagSDKERR RTCAdaptor::RtcMediaStopPlay() {
    return Rtc().Call(&ISRTCEngine::StopAudioFile).Trace("StopAudioFile called.");
}

void RTCAdaptor::PushAudioData(const int16_t* samples, uint32_t count) {
    // The samples go to AudioMix and no engine is looked up, so the call does not depend on the
    // engine's state.
    AudioMix::GetInstance().PushAudioData(samples, count);
}
