#pragma once

#include <cstdint>

namespace sorvik::nmx {
struct SRTCAudioFrame;
}

/// Hands the frames of the NMX engine to those who want them. Each has a key of its own, and gives null to
/// get none any more.
class NmxRawDataCallback {
public:
    using AudioFrameFunc = void (*)(const sorvik::nmx::SRTCAudioFrame* frame);

    void RegisterNMXFrameObservers();
    void SetNMXRawDataMixedAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
    /// The own sound after noise and echo have been taken out.
    void SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
};

/// The same for the RTC engine.
class RtcRawDataCallback {
public:
    void RegisterRTCFrameObservers();
};

/// Has both. Logic thread only; frames come on threads of the engines.
class RawDataCallbackManager {
public:
    static RawDataCallbackManager& GetInstance();
    // The conference's mixed sound for the application, in pieces of this length.
    void SetMixedAudioBufferParam(uint32_t milliseconds, bool isEnabled);
    static void NMXRawDataMixedAudioFrameToUI(const sorvik::nmx::SRTCAudioFrame* frame);

    NmxRawDataCallback& GetNmxRawDataCallback() { return m_nmx; }
    RtcRawDataCallback& GetRtcRawDataCallback() { return m_rtc; }

private:
    NmxRawDataCallback m_nmx;
    RtcRawDataCallback m_rtc;
};
