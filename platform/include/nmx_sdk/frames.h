#pragma once

#include <cstdint>

// Raw media on its way through the NMX engine. The observers are called for every frame or packet, on the
// engine's media threads, and what they get is valid only during the call. Samples and packets may be
// changed in place.

namespace sorvik::nmx {

struct SRTCVideoFrame {
    static constexpr uint32_t kI420 = 100;
    static constexpr uint32_t kRgba = 206;

    uint32_t format;  ///< anything but kRgba is I420: the planes Y, U and V one after the other
    uint32_t width;
    uint32_t height;
    uint8_t* data;
    uint32_t dataLength;
    uint32_t streamWidth;
    uint32_t streamHeight;
};

/// Where a captured picture comes from.
struct SRTCCaptureInfo {
    static constexpr uint32_t kCameraStream = 1;

    uint32_t reserved1;
    uint32_t stream;
};

struct SRTCAudioFrame {
    uint32_t type;
    uint32_t samplesPerChannel;
    uint32_t sampleRate;
    uint32_t bytesPerSample;
    uint32_t channels;
    int16_t* data;
    uint32_t dataLength;  ///< in bytes
};

/// A video packet that the engine encoded for the local recording.
struct SRTCEncodedVideoFrame {
    static constexpr uint32_t kKeyFrame = 0;

    const uint8_t* data;
    uint32_t dataLength;
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t frameType;
    uint32_t width;
    uint32_t height;
    uint32_t reserved3;
    uint32_t reserved4;
    uint32_t reserved5;
    uint32_t pts;
    uint32_t dts;
};

/// A media packet. Whoever changes the data in place writes its new size, at most `bufferSize`.
struct SRTCPacket {
    uint8_t* data;
    uint32_t dataSize;
    uint32_t bufferSize;
};

/// Pushed into the engine: pictures of an external camera, and composed ones to encode for the recording.
struct SRTCExternalVideoFrame {
    uint32_t format;
    uint32_t width;
    uint32_t height;
    const uint8_t* data;
    uint32_t dataLength;
};

struct SRTCExternalAudioFrame {
    const int16_t* samples;
    uint32_t count;
    uint32_t sampleRate;
    uint32_t channels;
    uint32_t bitsPerSample;
};

class ISRTCVideoFrameObserver {
public:
    virtual ~ISRTCVideoFrameObserver() = default;
    virtual bool onCaptureVideoFrame(const SRTCCaptureInfo* capture, SRTCVideoFrame* frame) = 0;
    /// The user id is the one that was asked for: "0" for whoever speaks.
    virtual bool onRenderVideoFrame(const char* userId, SRTCVideoFrame* frame) = 0;
    virtual bool needCaptureVideoFrame() { return true; }
    virtual bool needRenderVideoFrame() { return true; }
};

/// The engine asks before each frame whether it is wanted.
class ISRTCAudioFrameObserver {
public:
    virtual ~ISRTCAudioFrameObserver() = default;
    virtual bool onPlaybackAudioFrame(SRTCAudioFrame* frame) = 0;
    virtual bool onMixedAudioFrame(SRTCAudioFrame*) { return false; }
    virtual bool onRecordAudioFrame(SRTCAudioFrame*) { return false; }
    virtual bool needRecordAudioFrame() { return true; }
    virtual bool needPlaybackAudioFrame() { return true; }
    virtual bool needMixedAudioFrame() { return true; }
};

/// The microphone's sound after the engine's own processing.
class ISRTCSpecifyNodesAudioFrameObserver {
public:
    virtual ~ISRTCSpecifyNodesAudioFrameObserver() = default;
    virtual bool onSpecifyNodesVQEAudioFrame(SRTCAudioFrame*) { return false; }
    virtual bool needSpecifyNodesAudioFrame() { return false; }
};

/// The microphone's sound as it comes in.
class ISRTCSpecifyNodesMicInAudioFrameObserver {
public:
    virtual ~ISRTCSpecifyNodesMicInAudioFrameObserver() = default;
    virtual bool onSpecifyNodesMicInAudioFrame(SRTCAudioFrame*) { return false; }
    virtual bool needSpecifyNodesAudioFrame() { return false; }
};

/// Sees each packet before it is sent and after it is received, to encrypt and decrypt it. Those of shares
/// that this engine carries are video packets.
class ISRTCPacketFrameObserver {
public:
    virtual ~ISRTCPacketFrameObserver() = default;
    virtual void onSendAudioPacket(SRTCPacket*) {}
    virtual void onSendVideoPacket(SRTCPacket*) {}
    virtual void onRecvAudioPacket(SRTCPacket*) {}
    virtual void onRecvVideoPacket(SRTCPacket*) {}
};

/// One observer of each kind, or null. When a call returns, the old observer is not being called.
class ISRTCMediaManager {
public:
    virtual uint32_t registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) = 0;
    virtual uint32_t registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) = 0;
    virtual uint32_t registerSpecifyNodesVqeObserver(ISRTCSpecifyNodesAudioFrameObserver* observer) = 0;
    virtual uint32_t registerSpecifyNodesMicInObserver(
        ISRTCSpecifyNodesMicInAudioFrameObserver* observer) = 0;
    virtual uint32_t registerPacketFrameObserver(ISRTCPacketFrameObserver* observer) = 0;

protected:
    ~ISRTCMediaManager() = default;
};

}  // namespace sorvik::nmx
