#pragma once

#include <atomic>

#include "nmx_sdk/frames.h"
#include "util/MediaRecords.h"

// The NMX engine's raw media on their way to whoever wants them (nmxadaptor/RawDataCallback.h). The engine
// calls on its media threads; the switches belong to the logic thread.

class SNMXVideoFrameObserver final : public sorvik::nmx::ISRTCVideoFrameObserver {
public:
    bool onCaptureVideoFrame(const sorvik::nmx::SRTCCaptureInfo* capture,
                             sorvik::nmx::SRTCVideoFrame* frame) override;
    bool onRenderVideoFrame(const char* userId, sorvik::nmx::SRTCVideoFrame* frame) override;
};

class SNMXAudioFrameObserver final : public sorvik::nmx::ISRTCAudioFrameObserver {
public:
    std::atomic<bool> isRecordWanted{false};
    std::atomic<bool> isPlaybackWanted{false};
    std::atomic<bool> isMixedWanted{false};
    bool IsAnyWanted() const { return isRecordWanted || isPlaybackWanted || isMixedWanted; }

    bool onPlaybackAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool onMixedAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool onRecordAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool needRecordAudioFrame() override { return isRecordWanted; }
    bool needPlaybackAudioFrame() override { return isPlaybackWanted; }
    bool needMixedAudioFrame() override { return isMixedWanted; }
};

class SNMXSpecifyNodesAudioFrameObserver final : public sorvik::nmx::ISRTCSpecifyNodesAudioFrameObserver {
public:
    std::atomic<bool> isWanted{false};

    bool onSpecifyNodesVQEAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool needSpecifyNodesAudioFrame() override { return isWanted; }
};

class SNMXSpecifyNodesMicInAudioFrameObserver final
    : public sorvik::nmx::ISRTCSpecifyNodesMicInAudioFrameObserver {
public:
    std::atomic<bool> isWanted{false};

    bool onSpecifyNodesMicInAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool needSpecifyNodesAudioFrame() override { return isWanted; }
};

/// Encrypts what is sent and decrypts what is received: with the functions of the application's library, or
/// else with its callback object. Registered only while media are encrypted: without either, no packet
/// passes.
class SNMXPacketFrameObserver final : public sorvik::nmx::ISRTCPacketFrameObserver {
public:
    void SetFunctions(const E2EEEngineConfig& config);

    void onSendAudioPacket(sorvik::nmx::SRTCPacket* packet) override;
    void onSendVideoPacket(sorvik::nmx::SRTCPacket* packet) override;
    void onRecvAudioPacket(sorvik::nmx::SRTCPacket* packet) override;
    void onRecvVideoPacket(sorvik::nmx::SRTCPacket* packet) override;

private:
    std::atomic<MediaCryptFunc> m_audioEncrytFunc{nullptr};
    std::atomic<MediaCryptFunc> m_videoEncrytFunc{nullptr};
    std::atomic<MediaCryptFunc> m_audioDecrytFunc{nullptr};
    std::atomic<MediaCryptFunc> m_videoDecrytFunc{nullptr};
};

/// Those of this process. The engine may call them until it ends.
struct NmxFrameObservers {
    SNMXVideoFrameObserver video;
    SNMXAudioFrameObserver audio;
    SNMXSpecifyNodesAudioFrameObserver processedSound;
    SNMXSpecifyNodesMicInAudioFrameObserver microphoneSound;
    SNMXPacketFrameObserver packets;

    static NmxFrameObservers& Get();
    /// Hands the engine those that were asked for before it started.
    void RegisterWanted();
    void Unregister();  ///< all of them, and forgets who wanted them
};
