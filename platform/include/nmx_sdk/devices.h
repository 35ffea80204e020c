#pragma once

#include <cstdint>
#include <string>

struct tagVeskDeviceVolumeInfo;

namespace sorvik::nmx {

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

struct SRTCDeviceInfo {
    char name[257];
    char devicePath[257];
    char reserved1[768];
    char deviceId[258];
    int32_t pt;
    char extraInfo[1028];
    int32_t extraValue1;
    int32_t extraValue2;
    int32_t connectType;
    bool isWhiteListDevice;
};
static_assert(sizeof(SRTCDeviceInfo) == 2588);

/// Microphones and speakers. Lists are written into the caller's array. `count` says how many devices fit,
/// and returns how many were written. A device is chosen by its name.
class ISRTCAudioDeviceManager {
public:
    virtual uint32_t getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t SetRecordingDevice(const char* name) = 0;
    virtual uint32_t SetPlaybackDevice(const char* name) = 0;
    virtual uint32_t getMicSoundDeviceType(const char* devicePath, int32_t* soundDeviceType) = 0;
    virtual uint32_t getSpeakerSoundDeviceType(const char* devicePath, int32_t* soundDeviceType) = 0;
    virtual uint32_t setDeviceTypeQueryEnable(bool enable) = 0;

    virtual uint32_t getRecordingDeviceVolume(uint32_t* volume) = 0;
    virtual uint32_t setRecordingDeviceVolume(uint32_t volume) = 0;
    virtual uint32_t getPlaybackDeviceVolume(uint32_t* volume) = 0;
    virtual uint32_t setPlaybackDeviceVolume(uint32_t volume) = 0;
    virtual uint32_t getAppVolumeInfo(tagVeskDeviceVolumeInfo* info) = 0;

    virtual uint32_t getSystemMicMute(uint32_t* isMute) = 0;
    virtual uint32_t setSystemMicMute(bool isMute) = 0;
    virtual uint32_t getSystemSpeakerMute(uint32_t* isMute) = 0;
    virtual uint32_t setSystemSpeakerMute(bool isMute) = 0;
    virtual uint32_t getWaveOutMute(uint32_t* isMute) = 0;
    virtual uint32_t setWaveOutMute(bool isMute) = 0;
    virtual uint32_t setMicPermission(bool hasPermission) = 0;

protected:
    ~ISRTCAudioDeviceManager() = default;
};

/// Cameras. A camera is chosen by its device id.
class ISRTCVideoDeviceManager {
public:
    virtual uint32_t getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t SetVideoDevice(const char* deviceId) = 0;
    virtual uint32_t getCapture(uint32_t index, uint32_t* maxCap) = 0;
    virtual uint32_t setMediaConfig(const std::string& config) = 0;

protected:
    ~ISRTCVideoDeviceManager() = default;
};

}  // namespace sorvik::nmx
