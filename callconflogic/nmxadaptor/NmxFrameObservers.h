#pragma once

#include <atomic>

#include "msgcenter/ClosingClick.h"
#include "nmx_sdk/frames.h"
#include "util/MediaRecords.h"

// Observers that pass the NMX engine's raw media to their consumers (nmxadaptor/RawDataCallback.h). The
// engine calls them on its media threads. The logic thread sets which media are wanted.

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
    /// The engine has not muted the microphone yet, or has refused that. Silence takes the place of its
    /// sound.
    std::atomic<bool> isMuteDue{false};
    bool IsAnyWanted() const { return isRecordWanted || isPlaybackWanted || isMixedWanted; }
    /// Whether the user must not be heard.
    bool IsSilenced() const { return isMuteDue || ClosingClick::IsClosing(Closes::Voice); }

    bool onPlaybackAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool onMixedAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool onRecordAudioFrame(sorvik::nmx::SRTCAudioFrame* frame) override;
    bool needRecordAudioFrame() override { return isRecordWanted || IsSilenced(); }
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

/// Encrypts sent packets and decrypts received ones, with the functions of the application's library, or else
/// with its callback object. Registered only in conferences that are encrypted.
class SNMXPacketFrameObserver final : public sorvik::nmx::ISRTCPacketFrameObserver {
public:
    void SetFunctions(const E2EEEngineConfig& config);
    /// Whether the application has functions now: those of its library, or a callback object.
    bool HasFunctions() const;
    /// The application has asked for encryption, or its callback object has had a packet of this conference.
    /// From then on, packets for which there is no function are dropped. If the application has never asked,
    /// they pass unchanged, so that its user can take part.
    std::atomic<bool> isEncryptionWanted{false};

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

/// The observers of this process. The engine may call them until it ends.
struct NmxFrameObservers {
    SNMXVideoFrameObserver video;
    SNMXAudioFrameObserver audio;
    SNMXSpecifyNodesAudioFrameObserver processedSound;
    SNMXSpecifyNodesMicInAudioFrameObserver microphoneSound;
    SNMXPacketFrameObserver packets;

    static NmxFrameObservers& Get();
    /// Registers the observers that were requested before the engine started.
    void RegisterWanted();
    void Unregister();  ///< removes all observers and the requests for them
};
