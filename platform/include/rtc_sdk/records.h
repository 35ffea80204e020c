#pragma once

#include <cstdint>

// What the library and the RTC engine tell each other. In both directions, texts and arrays are valid only
// during the call.

namespace sorvik::rtc {

class ISRTCEngineEventHandler;

struct SRTCLogParam {
    uint32_t level;
    const char* folder;
    uint32_t fileSize;
    bool enable;
};

struct SRTCInitParam {
    const char* appId;
    uint32_t reserved1;
    bool switches[5];
    SRTCLogParam log;
    ISRTCEngineEventHandler* handler;
};

struct SRTCProxyParam {
    bool enable;
    const char* uri;
    uint32_t port;
    const char* userName;
    const char* password;  ///< a secret
};

struct SRTCJoinParam {
    const char* signature;  ///< a secret
    const char* userId;
    const char* userName;
    const char* roomId;
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t isPlayer;
    int64_t joinNumber;
    uint32_t reserved3;
    uint16_t reserved4;
};

enum SRTCLeaveReason : uint32_t { SRTC_LEAVE_BY_USER = 0 };

enum SRTCConnStateTypes : uint32_t {
    SRTC_CONN_DISCONNECTED = 0,
    SRTC_CONN_CONNECTING = 1,
    SRTC_CONN_CONNECTED = 2,
    SRTC_CONN_RECONNECTING = 3,
    SRTC_CONN_FAILED = 4,
};

enum SRTCConnChangeReason : uint32_t { SRTC_CONN_REASON_NONE = 0, SRTC_CONN_REASON_LOST = 5 };

struct SRTCStatsInfo {
    uint32_t values[8];
    uint64_t total;
};

// ---- Devices ----

struct SRTCDeviceInfo {
    char name[257];
    char deviceId[257];
};
static_assert(sizeof(SRTCDeviceInfo) == 514);

enum SRTCDeviceType : uint32_t {
    SRTC_DEVICE_SPEAKER = 0,
    SRTC_DEVICE_MICROPHONE = 1,
    SRTC_DEVICE_CAMERA = 2,
};

enum SRTCDeviceState : uint32_t {
    SRTC_DEVICE_ADDED = 0,
    SRTC_DEVICE_CHANGED = 1,
    SRTC_DEVICE_REMOVED = 2,
};

// ---- Video ----

/// One remote video to receive, and the window that shows it.
struct SRTCRemoteView {
    static constexpr uint32_t kMaxViews = 26;

    uintptr_t view;
    uint32_t level;      ///< 0 below 180 lines, 1 from 180, 2 from 360, 3 from 720, 4 from 1080
    const char* userId;  ///< "0" for the participant who speaks
    uint32_t reserved1;
    uint32_t enable;
};

struct SRTCEncodeLevel {
    static constexpr uint32_t kMaxLevels = 5;

    uint32_t level;
    uint32_t reserved1[6];
    bool enable;
};
static_assert(sizeof(SRTCEncodeLevel) == 32);

struct SRTCVideoFrame {
    uint32_t format;
    uint32_t width;
    uint32_t height;
    uint8_t* data;
    uint32_t dataLength;
};

/// A picture that replaces the camera's. The engine copies it.
struct SRTCExternalVideoFrame {
    uint32_t format;
    uint32_t width;
    uint32_t height;
    const uint8_t* data;
    uint32_t dataLength;
    uint32_t rotation;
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

// ---- Measurements ----

/// Packet loss in percent, delay and jitter in milliseconds, bit rates in kbit/s.
struct SRTCLocalAudioStats {
    uint32_t bitRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
};
using SRTCRemoteAudioStats = SRTCLocalAudioStats;

struct SRTCLocalVideoStats {
    uint32_t width;
    uint32_t height;
    uint32_t bitRate;
    uint32_t frameRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
};

struct SRTCRemoteVideoStats : SRTCLocalVideoStats {
    char userId[128];
};

struct SRTCVolumeInfo {
    char userId[128];
    uint32_t volume;
};

/// Quality from 1 (best) to 5. 0 means unknown.
struct SRTCQualityInfo {
    char userId[128];
    uint32_t quality;
};

struct SRTCLocalAudioLevels {
    uint32_t micLevel;
    uint32_t spkLevel;
};

struct SRTCPacketCountInfo {
    uint64_t values[4];
    uint64_t recvPacketCount;
};
static_assert(sizeof(SRTCPacketCountInfo) == 40);

}  // namespace sorvik::rtc
