// NMXAdaptor: raw frames that come from the engine or are given to it.

#include <utility>

#include "msgcenter/Again.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "nmxadaptor/NmxSettings.h"
#include "util/Log.h"
#include "util/Settings.h"

using namespace sorvik::nmx;

// ---- The engine's sound ----

namespace {

// Switches the engine's raw sound and pictures on and off for the application, and hands the
// application's own frames to the engine. A request for sound sets a flag in one shared observer
// and registers that observer again, while a request for pictures registers or removes an
// observer, or leaves a wish in the settings as long as the engine is not initialized. While the
// application mixes its sound into the user's, recorded frames are watched for a new sample rate,
// which is reported from a task posted to the logic. Frames from the application are wrapped in an
// engine structure and passed on at once.
SNMXAudioFrameObserver& AudioObserver() {
    return NmxFrameObservers::Get().audio;
}

// The flag is set first and stays set even if registering fails, so a later registration brings an
// observer that already wants these frames.
tagSDKERR Enable(std::atomic<bool>& isWanted, const char* name) {
    isWanted = true;
    const tagSDKERR result = NMXAdaptor::RegisterRtcAudioFrameObserver();
    Track_AddTraceApiLog(0, 3, "%s called. rtcRet = %u", name, result);
    return result;
}

/// Before each frame, the engine asks the observer whether it wants the frame. Registering the observer again
/// makes the engine ask soon.
tagSDKERR Disable(std::atomic<bool>& isWanted, const char* name) {
    // Cleared before the observer is registered, so that the engine gets the new answer when it
    // asks. The observer itself stays, because the other kinds of sound share it.
    isWanted = false;
    Track_AddTraceApiLog(0, 3, "%s called.", name);
    // Without an initialized engine there is nobody to ask again, and the cleared flag is enough.
    if (!NMXAdaptor::IsInitFinish()) return SDKERR_SUCCESS;
    return NMXAdaptor::RegisterRtcAudioFrameObserver();
}

}  // namespace

tagSDKERR NMXAdaptor::EnableRtcAudioRecordRawCallback() {
    return Enable(AudioObserver().isRecordWanted, "EnableRtcAudioRecordRawCallback");
}
tagSDKERR NMXAdaptor::EnableRtcAudioPlaybackRawCallback() {
    return Enable(AudioObserver().isPlaybackWanted, "EnableRtcAudioPlaybackRawCallback");
}
tagSDKERR NMXAdaptor::EnableRtcAudioMixAllRawCallback() {
    return Enable(AudioObserver().isMixedWanted, "EnableRtcAudioMixAllRawCallback");
}
tagSDKERR NMXAdaptor::DisableRtcAudioRecordRawCallback() {
    return Disable(AudioObserver().isRecordWanted, "DisableRtcAudioRecordRawCallback");
}
tagSDKERR NMXAdaptor::DisableRtcAudioPlaybackRawCallback() {
    return Disable(AudioObserver().isPlaybackWanted, "DisableRtcAudioPlaybackRawCallback");
}
tagSDKERR NMXAdaptor::DisableRtcAudioMixAllRawCallback() {
    return Disable(AudioObserver().isMixedWanted, "DisableRtcAudioMixAllRawCallback");
}

// Disable calls this too, so a registered observer does not mean that sound is wanted. The
// observer's flags decide that.
tagSDKERR NMXAdaptor::RegisterRtcAudioFrameObserver() {
    const EngineCall call = NmxMedia().Call(&ISRTCMediaManager::registerAudioFrameObserver, &AudioObserver());
    return call.Trace("RegisterAudioFrameObserver called. rtcRet = %u", call.Raw());
}
// Removes the observer but leaves its flags alone, so registering it again resumes the same kinds
// of sound.
tagSDKERR NMXAdaptor::UnregisterRtcAudioFrameObserver() {
    if (!IsInitFinish()) return SDKERR_SUCCESS;
    return NmxMedia()
        .Call(&ISRTCMediaManager::registerAudioFrameObserver, nullptr)
        .Trace("SetMediaProcessEnable called.");
}

// ---- The engine's sound at certain points of its processing ----

namespace {

// Works for an observer with an `isWanted` flag and the engine method that registers it. The same
// observer is passed for switching on and off, and the flag tells the difference. In contrast to
// Enable and Disable, the engine is called only if the flag changes.
template <class Observer, class Interface>
tagSDKERR Switch(Observer& observer, uint32_t (ISRTCMediaManager::*registerObserver)(Interface*), bool enable,
                 const char* name) {
    const auto media = NmxMedia();
    // This comes before the flag is touched. Otherwise a request without an engine would be
    // remembered, and the next equal one would be taken as done already.
    if (!media) return SDKERR_SUCCESS;
    // `exchange` stores the new value and returns the old one. With the flag false, a first
    // request to enable gets false and goes on, and a second one gets true and ends here.
    if (observer.isWanted.exchange(enable) == enable) {
        LOG(Info) << name << ", isEnable = " << enable << " already";
        return SDKERR_SUCCESS;
    }
    const EngineCall call = media.Call(registerObserver, &observer);
    if (enable && call.Raw()) observer.isWanted = false;  // so that the next request asks the engine again
    return call.Trace("%s called. rtcRet = %u", name, call.Raw());
}

}  // namespace

tagSDKERR NMXAdaptor::EnableSpecifyNodesMicInCallback(bool enable) {
    return Switch(NmxFrameObservers::Get().microphoneSound,
                  &ISRTCMediaManager::registerSpecifyNodesMicInObserver, enable,
                  "EnableSpecifyNodesMicInCallback");
}
tagSDKERR NMXAdaptor::EnableSpecifyNodesVQECallback(bool enable) {
    // Otherwise the wake word would not be heard until the next media room.
    static auto& again =
        *new Again("NMXAdaptor::EnableSpecifyNodesVQECallback", [] { EnableSpecifyNodesVQECallback(true); });
    const tagSDKERR result =
        Switch(NmxFrameObservers::Get().processedSound, &ISRTCMediaManager::registerSpecifyNodesVqeObserver,
               enable, "EnableSpecifyNodesVQECallback");
    // Only a failed request to enable counts as a failure here. Switching off passes success
    // whatever the engine answered, because the repeated action would switch the callback on.
    again.After(enable ? result : tagSDKERR{SDKERR_SUCCESS});
    return result;
}
uint32_t NMXAdaptor::EnableSpecifyNodesAudioCallback(bool enable, int32_t param) {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::enableSpecifyNodesAudio, enable, param).Raw();
}

// ---- The engine's pictures ----

tagSDKERR NMXAdaptor::EnableRtcVideoRawCallback() {
    // The wish is kept only while the engine is not initialized. Afterwards the observer is
    // registered right here, and the flag is false.
    NmxSettings::Get().isVideoObserverWanted = !IsInitFinish();
    if (!IsInitFinish()) return SDKERR_SUCCESS;
    return NmxMedia()
        .Call(&ISRTCMediaManager::registerVideoFrameObserver, &NmxFrameObservers::Get().video)
        .Trace("RegisterVideoFrameObserver called.");
}
// Withdraws both forms of the request: the wish that waits for the engine and the observer that is
// registered with it.
tagSDKERR NMXAdaptor::DisableMediaProcess() {
    NmxSettings::Get().isVideoObserverWanted = false;
    if (!IsInitFinish()) return SDKERR_SUCCESS;
    return NmxMedia()
        .Call(&ISRTCMediaManager::registerVideoFrameObserver, nullptr)
        .Trace("SetMediaProcessEnable called.");
}

// ---- Mixing the application's sound into the user's ----

tagSDKERR NMXAdaptor::RtcSetGetSampleRateFun(SampleRateFunc function, void* context) {
    TRACE_ENGINE_EVENT("RtcSetGetSampleRateFun called. funcAddr:%p - %p", reinterpret_cast<void*>(function),
                       context);
    // The function is looked up when a report is due, so replacing it also affects a report that
    // is already queued.
    NmxSettings::Get().mixing.sampleRateFunc = function;
    return SDKERR_SUCCESS;
}

void NMXAdaptor::RtcResetAudioMixFlag(bool enable) {
    TRACE_ENGINE_EVENT("enable:%u", enable);
    NmxSettings::Mixing& mixing = NmxSettings::Get().mixing;
    mixing.isOn = enable;
    // No real frame has 0 samples, so the next one counts as a change and its rate is reported
    // even if it is the same as before.
    if (enable) mixing.reportedSamples = 0;
}

// Derives the sample rate from the size of a frame, taking 100 frames per second: 480 samples per
// channel give 48000 Hz, and 160 give 16000 Hz.
void NMXAdaptor::RtcRawDataRecordAudioFrameCallback(SRTCAudioFrame* frame) {
    constexpr uint32_t kFramesPerSecond = 100;
    NmxSettings::Mixing& mixing = NmxSettings::Get().mixing;
    if (!mixing.isOn) return;
    const uint32_t samples = frame->samplesPerChannel;
    // Only the first frame of a new size gets past this line. Otherwise a task would be posted for
    // every frame.
    if (mixing.reportedSamples.exchange(samples) == samples) return;
    const auto sampleRate = static_cast<int>(samples * kFramesPerSecond);
    TRACE_ENGINE_EVENT("RtcRawDataRecordAudioFrameCallback called. sampleRate changed:%d", sampleRate);
    // The task gets the rate by value and keeps no pointer to the frame. It reads the function
    // only when it runs, since that may have been replaced or set to null by then.
    PostToLogic("NMXAdaptor::RtcRawDataRecordAudioFrameCallback", [sampleRate] {
        if (const SampleRateFunc report = NmxSettings::Get().mixing.sampleRateFunc) report(sampleRate);
    });
}

tagSDKERR NMXAdaptor::TellExternalAudioCapture() {
    const Settings::ExternalAudio& capture = GetSettings().externalAudio;
    LOG(Info) << "param.bEnableExtAudioCapture = " << capture.isEnabled;
    return Nmx().Call(&ISRTCEngine::setExternalAudioCapture, capture.isEnabled != 0,
                      static_cast<int32_t>(capture.sampleRate), static_cast<int32_t>(capture.channels));
}

uint32_t NMXAdaptor::SetAudioFrameOutputFormat(const int16_t* samples, uint32_t count) {
    // The rate comes from the settings and not from the caller, so the samples must already have
    // `appliedSampleRate`. They are described as one channel of 16 bits, which fits `int16_t`.
    const SRTCExternalAudioFrame frame{.samples = samples,
                                       .count = count,
                                       .sampleRate = NmxSettings::Get().appliedSampleRate,
                                       .channels = 1,
                                       .bitsPerSample = 16};
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::setAudioFrameOutputFormat, &frame).Raw();
}

// ---- Pictures for the engine ----

namespace {

// The members are filled by position, so their order here must follow the engine's structure. The
// rotation is not among them, and SetExtCaptureInput passes it separately.
SRTCExternalVideoFrame EngineFrame(const ExtVideoFrameInfo& frame) {
    return {frame.format, frame.width, frame.height, frame.data, frame.dataLength};
}

}  // namespace

/// Succeeds as well if the engine refuses to switch to what it does already.
uint32_t NMXAdaptor::SetExternalVideoCapture(bool enable) {
    const auto set = [](bool isOn) { return Nmx(1).Call(&ISRTCEngine::setExternalVideoCapture, isOn).Raw(); };
    bool& isExternal = NmxEngine::Get().isCaptureExternal;
    uint32_t result = set(enable);
    // It may do so since the last conference. If the camera is closed, switching off and on tells.
    if (result != 0 && enable && !isExternal && !MayFilm() && set(false) == 0) result = set(true);
    // The remembered state changes only on success. The next line compares it with the request: if
    // the capture is external already and the engine refuses to enable it, the result is 0, but if
    // it was not, the refusal is returned.
    if (result == 0) isExternal = enable;
    return isExternal == enable ? 0 : result;
}
bool NMXAdaptor::IsVideoCaptureExternal() {
    return NmxEngine::Get().isCaptureExternal;
}
uint32_t NMXAdaptor::SetExtCaptureInput(const ExtVideoFrameInfo& frame) {
    const SRTCExternalVideoFrame engineFrame = EngineFrame(frame);
    return Nmx(1).Call(&ISRTCEngine::setExtCaptureInput, &engineFrame, frame.rotation).Raw();
}

// ---- The local recording ----

uint32_t NMXAdaptor::StartLocalRecordEngine(const std::string& path) {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::startLocalRecord, path.c_str()).Raw();
}
void NMXAdaptor::SetLocalRecordParam(const SRTCLocalRecordParam& param) {
    Nmx().Call(&ISRTCEngine::setLocalRecordParam, param);
}
void NMXAdaptor::PushRecordVideoFrame(const ExtVideoFrameInfo& frame) {
    const SRTCExternalVideoFrame engineFrame = EngineFrame(frame);
    Nmx().Call(&ISRTCEngine::pushRecordVideoFrame, &engineFrame);
}
tagSDKERR NMXAdaptor::SetRecordCallback(SRTCRecordCallback callback) {
    return Nmx().Call(&ISRTCEngine::setRecordCallback, callback);
}
