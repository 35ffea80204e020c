#pragma once

#include <cstdint>

// What the NMX engine measures: streams, volumes, networks, devices and the computer.

namespace sorvik::nmx {

/// Packet loss in percent, delay and jitter in milliseconds, bit rates in kbit/s.
struct SRTCLocalAudioStats {
    uint32_t bitRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
};
using SRTCRemoteAudioStats = SRTCLocalAudioStats;

struct SRTCLocalVideoStats {
    char codecName[32];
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
    char userId[76];
    uint32_t quality;
};
static_assert(sizeof(SRTCQualityInfo) == 80);

/// The totals of a room, reported after the user has left it.
struct SRTCStatsInfo {
    uint32_t values[8];
    uint64_t total;
};
static_assert(sizeof(SRTCStatsInfo) == 40);

struct MediaNetworkInfo {
    char transMode[16];  ///< "udp" or "tcp"
    char mediaIpAddr[128];
    uint32_t port;
    uint32_t tcpPort;
};
static_assert(sizeof(MediaNetworkInfo) == 152);

// ---- Sound ----

struct SRTCAudioDeviceErrInfo {
    uint32_t iAudioDevice;  ///< 0: the speaker
    uint32_t iErrCode;
    uint32_t values[3];
    char text[256];
};
static_assert(sizeof(SRTCAudioDeviceErrInfo) == 276);

struct SRTCMicRecordErrInfo {
    uint32_t type;
    uint32_t value;
};

struct SRTCAudioEchoDetectInfo {
    char userId[76];
    float acceptability;  ///< lower is worse
};
static_assert(sizeof(SRTCAudioEchoDetectInfo) == 80);

/// Another application wants the microphone or the speaker.
struct tagAudioInterruptSTRU {
    uint32_t sourceType;
    uint32_t forceType;
    uint32_t hintType;
};

struct tagSRTCPnrDamageInfo {
    uint32_t values[2];
};

struct SRTCVoiceprintRecordResult {
    const char* path;  ///< may be null
    uint32_t values[4];
};

// ---- Video ----

struct tagNmxCameraStatusInfo {
    uint32_t isPreview;
    uint32_t cameraIndex;
    uint32_t errorCode;
};

enum SRTCLocalVideoStreamState : uint32_t {
    SRTC_LOCAL_VIDEO_STOPPED = 0,
    SRTC_LOCAL_VIDEO_CAPTURING = 1,
    SRTC_LOCAL_VIDEO_FAILED = 2,
};

enum SRTCLocalVideoStreamStateReason : uint32_t {
    SRTC_LOCAL_VIDEO_REASON_OK = 0,
    SRTC_LOCAL_VIDEO_REASON_IN_USE = 5,
};

/// The encoder of the local recording.
struct tagLocalRecordEncoderResult {
    uint32_t isOpen;
    uint32_t result;
};

// ---- The computer ----

/// Usage in percent, memory in bytes. What could not be read is negative.
struct tagGlobalSysInfo {
    static constexpr uint32_t kMaxGpus = 16;

    double deviceCpu;
    double usCurrentCpuSpeed;  ///< GHz
    double reserved1;
    double appCpu;
    uint32_t uiGdiNumber;
    int32_t threadCount;
    int32_t handleCount;
    uint64_t ullTotalPhys;
    uint64_t ullPrivateWS;
    uint64_t ullPrivateUsage;
    int32_t uiMemoryUsageRatio;
    int32_t pageFileUsageRatio;
    double diskUsageRate;
    uint32_t gpuNum;
    double gpuUsageRates[kMaxGpus];
};

}  // namespace sorvik::nmx
