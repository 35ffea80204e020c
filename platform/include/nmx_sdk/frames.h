#pragma once

#include <cstdint>

// Raw media on its way through the NMX engine. The observers are called for every frame or packet, on the
// engine's media threads. What they get is valid only during the call. They may change samples and packets in
// place.

namespace sorvik::nmx {

struct SRTCVideoFrame {
    static constexpr uint32_t kI420 = 100;
    static constexpr uint32_t kRgba = 206;

    uint32_t format;  ///< every value except kRgba means I420: the planes Y, U and V one after the other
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

/// A media packet. An observer that changes the data in place also writes its new size, at most `bufferSize`.
struct SRTCPacket {
    uint8_t* data;
    uint32_t dataSize;
    uint32_t bufferSize;
};

/// What the library gives to the engine: pictures of an external camera, or composed pictures to encode for
/// the recording.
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
    /// `userId` is the id that the library asked for: "0" stands for the participant who speaks.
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

/// Gets each packet before it is sent and after it is received, to encrypt and decrypt it. Packets of shares
/// over this engine are video packets.
class ISRTCPacketFrameObserver {
public:
    virtual ~ISRTCPacketFrameObserver() = default;
    virtual void onSendAudioPacket(SRTCPacket*) {}
    virtual void onSendVideoPacket(SRTCPacket*) {}
    virtual void onRecvAudioPacket(SRTCPacket*) {}
    virtual void onRecvVideoPacket(SRTCPacket*) {}
};

/// The engine calls at most one observer of each kind. Null removes it. When a call returns, the previous
/// observer is no longer being called.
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
