#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <mutex>
#include <vector>

#include "nmx_sdk/frames.h"
#include "qvo/sdk/frame_records.h"
#include "rtc_sdk/records.h"

// Raw frames of the media engines, for their consumers. Each consumer has a number of its own: 0 the
// application, 1 the sound of the local recording, 2 its pictures and the interpreting digital human, 3 the
// voice assistant. Consumers are registered on the logic thread; they are called on threads of the engines.

/// The consumers of one kind of frame.
template <class... Args>
class FrameConsumers {
public:
    using Func = void (*)(Args... args);

    /// Sets a consumer's function; null removes it. Returns whether anything has changed.
    bool Set(uint32_t key, Func callback, const char* kind);
    /// Whether there has ever been a consumer. Once the engine was asked for frames, it does not stop
    /// delivering them.
    bool HasAny() const { return m_isUsed; }

    void Call(Args... args) const {
        for (uint32_t key = 0; key < m_callbacks.size(); ++key) CallOne(key, args...);
    }
    void CallOne(uint32_t key, Args... args) const {
        if (const Func callback = m_callbacks[key].load(std::memory_order_acquire)) callback(args...);
    }

private:
    std::array<std::atomic<Func>, 5> m_callbacks{};
    bool m_isUsed = false;
};

/// The frames of the NMX engine.
class NmxRawDataCallback {
public:
    using AudioFrame = sorvik::nmx::SRTCAudioFrame;
    using VideoFrame = sorvik::nmx::SRTCVideoFrame;
    using CaptureInfo = sorvik::nmx::SRTCCaptureInfo;
    using AudioConsumers = FrameConsumers<const AudioFrame*>;
    using AudioFrameFunc = AudioConsumers::Func;
    using CaptureConsumers = FrameConsumers<const CaptureInfo*, const VideoFrame*>;
    using RenderConsumers = FrameConsumers<const char*, const VideoFrame*>;

    // ---- Consumers. A null callback removes one ----
    void SetNMXRawDataPlaybackAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
    void SetNMXRawDataMixedAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
    void SetNMXRawDataRecordAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
    void SetNMXRawDataCaptureVideoFrameOutputCallback(uint32_t key, CaptureConsumers::Func callback);
    void SetNMXRawDataRenderVideoFrameOutputCallback(uint32_t key, RenderConsumers::Func callback);
    /// The user's sound after noise and echo have been removed, for consumer 3.
    void SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);
    /// The unprocessed sound of the microphone. Never called.
    void SetNMXRawDataSpecifyNodesMicInAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback);

    /// Asks the engine for all frames that have consumers. Needed for each new room, because the engine
    /// forgets this.
    void RegisterNMXFrameObservers();

    // ---- The engine's frames. Any thread ----
    void OnNMXCaptureVideoFrame(const CaptureInfo* capture, const VideoFrame* frame) const {
        m_capture.Call(capture, frame);
    }
    void OnNMXRenderVideoFrame(const char* rtcUserId, const VideoFrame* frame) const {
        m_render.Call(rtcUserId, frame);
    }
    void OnNMXPlaybackAudioFrame(const AudioFrame* frame) const { m_playback.Call(frame); }
    void OnNMXMixedAudioFrame(const AudioFrame* frame) const { m_mixed.Call(frame); }
    void OnNMXRecordAudioFrame(const AudioFrame* frame) const { m_record.Call(frame); }
    void OnNMXSpecifyNodesVQEAudioFrame(const AudioFrame* frame) const { m_specifyNodes.CallOne(3, frame); }
    void OnNMXSpecifyNodesMicInAudioFrame(const AudioFrame* frame) const { m_specifyNodes.CallOne(4, frame); }

private:
    AudioConsumers m_playback;
    AudioConsumers m_mixed;
    AudioConsumers m_record;
    CaptureConsumers m_capture;
    RenderConsumers m_render;
    AudioConsumers m_specifyNodes;
};

/// The frames of the RTC engine.
class RtcRawDataCallback {
public:
    using AudioFrame = sorvik::rtc::SRTCAudioFrame;
    using VideoFrame = sorvik::rtc::SRTCVideoFrame;
    using AudioConsumers = FrameConsumers<const AudioFrame*>;
    using CaptureConsumers = FrameConsumers<const VideoFrame*>;
    using RenderConsumers = FrameConsumers<const char*, const VideoFrame*>;

    void SetRTCRawDataMixedAudioFrameOutputCallback(uint32_t key, AudioConsumers::Func callback);
    void SetRTCRawDataRecordAudioFrameOutputCallback(uint32_t key, AudioConsumers::Func callback);
    void SetRTCRawDataCaptureVideoFrameOutputCallback(uint32_t key, CaptureConsumers::Func callback);
    void SetRTCRawDataRenderVideoFrameOutputCallback(uint32_t key, RenderConsumers::Func callback);

    void RegisterRTCFrameObservers();

    // ---- The engine's frames. Any thread ----
    void OnRTCCaptureVideoFrame(const VideoFrame* frame) const { m_capture.Call(frame); }
    void OnRTCRenderVideoFrame(const char* rtcUserId, const VideoFrame* frame) const {
        m_render.Call(rtcUserId, frame);
    }
    void OnRTCMixedAudioFrame(const AudioFrame* frame) const { m_mixed.Call(frame); }
    void OnRTCRecordAudioFrame(const AudioFrame* frame) const { m_record.Call(frame); }

private:
    bool HasAudio() const { return m_mixed.HasAny() || m_record.HasAny(); }
    bool HasVideo() const { return m_capture.HasAny() || m_render.HasAny(); }

    AudioConsumers m_mixed;
    AudioConsumers m_record;
    CaptureConsumers m_capture;
    RenderConsumers m_render;
};

/// Keeps the consumers of both engines, and collects the conference's mixed sound in pieces for the
/// application.
class RawDataCallbackManager {
public:
    static RawDataCallbackManager& GetInstance();

    NmxRawDataCallback& GetNmxRawDataCallback() { return m_nmx; }
    RtcRawDataCallback& GetRtcRawDataCallback() { return m_rtc; }

    /// Sets the length of a piece in milliseconds, 10 or a multiple of 10 from 50 on. Begins a new piece.
    void SetMixedAudioBufferParam(uint32_t milliseconds, bool isEnabled);
    bool IsMixedSoundWanted();  ///< whether the application takes the sound
    void DropMixedAudio();      ///< drops an unfinished piece when a conference ends
    /// Takes mixed sound for the application. Any thread.
    static void NMXRawDataMixedAudioFrameToUI(const sorvik::nmx::SRTCAudioFrame* frame);

private:
    void AddMixedAudio(const sorvik::nmx::SRTCAudioFrame& frame);
    void StartPiece(const sorvik::nmx::SRTCAudioFrame& frame);
    void ReportPiece();

    NmxRawDataCallback m_nmx;
    RtcRawDataCallback m_rtc;

    std::mutex m_mutex;  // for the members below
    bool m_isEnabled = false;
    uint32_t m_duration = 50;
    QVOSDK::tagAudioFrameData m_pieceFormat{};  // the format of a whole piece
    std::vector<unsigned char> m_samples;
    size_t m_filled = 0;
    std::atomic<uint32_t> m_pendingPieces{0};  // pieces that the application has not been given yet
};
