// RTCAdaptor: passes the engine's raw frames to their consumers (nmxadaptor/RawDataCallback.h).

#include <cstring>

#include "msgcenter/ClosingClick.h"
#include "nmxadaptor/RawDataCallback.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"

using namespace sorvik::rtc;

// ---- On the engine's media threads ----

namespace {

// Looked up anew for each frame, so the observers hold no consumer that could be out of date.
const RtcRawDataCallback& Consumers() {
    return RawDataCallbackManager::GetInstance().GetRtcRawDataCallback();
}

// Both observers pass on the engine's own frame pointer without a copy. A consumer therefore works
// on the engine's buffer, on the engine's thread, and holds up that thread for as long as it
// takes.
class VideoFrameObserver final : public ISRTCVideoFrameObserver {
    bool onCaptureVideoFrame(SRTCVideoFrame* frame) override {
        Consumers().OnRTCCaptureVideoFrame(frame);
        return true;
    }
    bool onRenderVideoFrame(const char* userId, SRTCVideoFrame* frame) override {
        Consumers().OnRTCRenderVideoFrame(userId, frame);
        return true;
    }
};

class AudioFrameObserver final : public ISRTCAudioFrameObserver {
    bool onMixedAudioFrame(SRTCAudioFrame* frame) override {
        Consumers().OnRTCMixedAudioFrame(frame);
        return true;
    }
    bool onRecordAudioFrame(SRTCAudioFrame* frame) override {
        // Either reason is enough: a mute that is still due, or a closing of the voice that is
        // under way. Both are asked per frame, so silence begins with the next recorded frame.
        const bool isSilenced = RtcSettings::Get().isMuteDue || ClosingClick::IsClosing(Closes::Voice);
        // Must come before the consumers are called, or they would still receive the voice. The
        // frame is cleared in place and keeps its length, so the timing of the stream does not
        // change.
        if (isSilenced) std::memset(frame->data, 0, frame->dataLength);
        Consumers().OnRTCRecordAudioFrame(frame);
        return true;
    }
};

}  // namespace

// ---- The switches ----

namespace {

/// Registers an observer, or null for none.
template <class Observer>
EngineCall Register(uint32_t (ISRTCMediaManager::*registerObserver)(Observer*), Observer* observer,
                    RtcWhere where = RtcWhere::current()) {
    // An engine that exists but has not finished its initialisation is treated like none, so no
    // observer is registered too early.
    ISRTCEngine* engine = RTCAdaptor::IsInitFinish() ? RtcEngine::Get().engine : nullptr;
    return EnginePart(engine, &ISRTCEngine::getMediaManager, SDKERR_SUCCESS, where)
        .Call(registerObserver, observer);
}

}  // namespace

tagSDKERR RTCAdaptor::EnableRtcAudioRawCallback() {
    // One observer for the whole process, never deleted: the engine keeps the bare pointer and may
    // call it from its threads until another is registered.
    static auto& observer = *new AudioFrameObserver;
    // Noted before the attempt and whatever its outcome, so the wish is not lost if the engine is
    // not ready yet.
    RtcSettings::Get().isAudioObserverWanted = true;
    // The template argument is written out because the two parameters would otherwise give
    // different types, the interface and the derived class.
    const EngineCall call =
        Register<ISRTCAudioFrameObserver>(&ISRTCMediaManager::registerAudioFrameObserver, &observer);
    return call.Trace("RegisterAudioFrameObserver called. rtcRet = %u", call.Raw());
}
tagSDKERR RTCAdaptor::EnableRtcVideoRawCallback() {
    static auto& observer = *new VideoFrameObserver;
    RtcSettings::Get().isVideoObserverWanted = true;
    return Register<ISRTCVideoFrameObserver>(&ISRTCMediaManager::registerVideoFrameObserver, &observer)
        .Trace("RegisterVideoFrameObserver called.");
}
tagSDKERR RTCAdaptor::DisableRtcAudioRawCallback() {
    // Cleared first, so the observer is no longer wanted even if the engine cannot be told now.
    RtcSettings::Get().isAudioObserverWanted = false;
    // Null takes the place of the observer. The observer object itself stays alive, so a frame
    // still in progress does not meet a destroyed one.
    return Register<ISRTCAudioFrameObserver>(&ISRTCMediaManager::registerAudioFrameObserver, nullptr)
        .Trace("SetMediaProcessEnable called.");
}
tagSDKERR RTCAdaptor::DisableRtcVideoRawCallback() {
    RtcSettings::Get().isVideoObserverWanted = false;
    return Register<ISRTCVideoFrameObserver>(&ISRTCMediaManager::registerVideoFrameObserver, nullptr)
        .Trace("SetMediaProcessEnable called.");
}

// ---- The application's own sound ----

/// Has no effect: here the application's sound is not mixed into that of the microphone, so the application
/// does not need the sample rate.
tagSDKERR RTCAdaptor::RtcSetGetSampleRateFun(SampleRateFunc function, void* context) {
    // Both pointers are only logged, neither stored nor called, so the caller need not keep
    // `context` alive.
    Track_AddTraceApiLog(0, 3, "RtcSetGetSampleRateFun called. funcAddr:%p - %p",
                         reinterpret_cast<void*>(function), context);
    return SDKERR_SUCCESS;
}
// Leaves a trace and changes no state, as there is no mixing here to reset.
void RTCAdaptor::RtcResetAudioMixFlag(bool enable) {
    Track_AddTraceApiLog(0, 3, "enable:%u", enable);
}
