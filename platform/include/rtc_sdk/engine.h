#pragma once

#include "rtc_sdk/event_handler.h"
#include "rtc_sdk/records.h"

namespace sorvik::rtc {

/// Microphones and speakers. Lists are written into the caller's array. `count` says how many devices fit,
/// and returns how many were written. A device is chosen by its name.
class ISRTCAudioDeviceManager {
public:
    virtual uint32_t getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t SetRecordingDevice(const char* name) = 0;
    virtual uint32_t SetPlaybackDevice(const char* name) = 0;
    virtual uint32_t getRecordingDeviceVolume(uint32_t* volume) = 0;
    virtual uint32_t setRecordingDeviceVolume(uint32_t volume) = 0;
    virtual uint32_t getPlaybackDeviceVolume(uint32_t* volume) = 0;
    virtual uint32_t setPlaybackDeviceVolume(uint32_t volume) = 0;
    virtual uint32_t getSystemSpeakerMute(uint32_t* isMute) = 0;
    virtual uint32_t setSystemSpeakerMute(bool isMute) = 0;

    virtual uint32_t echoTest(uint32_t intervalInMilliseconds) = 0;
    virtual uint32_t finishEchoTest() = 0;
    virtual uint32_t startPlaybackDeviceTest(const char* path) = 0;
    virtual uint32_t stopPlaybackDeviceTest() = 0;

protected:
    ~ISRTCAudioDeviceManager() = default;
};

/// Cameras. A camera is chosen by its device id.
class ISRTCVideoDeviceManager {
public:
    virtual uint32_t getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) = 0;
    virtual uint32_t SetVideoDevice(const char* deviceId) = 0;

protected:
    ~ISRTCVideoDeviceManager() = default;
};

/// The engine calls at most one observer of each kind. Null removes it. When a call returns, the previous
/// observer is no longer being called.
class ISRTCMediaManager {
public:
    virtual uint32_t registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) = 0;
    virtual uint32_t registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) = 0;

protected:
    ~ISRTCMediaManager() = default;
};

/// The media engine of the conferences that do not use the NMX engine. Any thread may call it, and no call
/// waits for a callback. Operations return 0 for success, or an error code of the engine.
class ISRTCEngine {
public:
    // ---- Start ----
    virtual uint32_t setNetworkProxy(bool enable, const SRTCProxyParam* proxy) = 0;
    virtual uint32_t enableStats(bool enable) = 0;
    /// The engine calls the handler from now on, until the engine is released. May be called again after
    /// settings have changed. The user stays in the current room.
    virtual uint32_t initialize(const SRTCInitParam* param) = 0;
    /// Ends the engine's threads and deletes the engine. After this call, no callback comes.
    virtual void release() = 0;
    virtual uint32_t setLogParam(const SRTCLogParam* param) = 0;
    virtual uint32_t setVolumeIndicationMode(uint32_t mode) = 0;
    virtual uint32_t setStatsInterval(uint32_t interval) = 0;
    virtual uint32_t setAppId(const char* appId) = 0;
    /// Settings by name: one JSON object with dotted keys.
    virtual uint32_t setParameters(const char* json) = 0;

    // Each of these may return null, and another object at the next call.
    virtual ISRTCAudioDeviceManager* getAudioDeviceManager() = 0;
    virtual ISRTCVideoDeviceManager* getVideoDeviceManager() = 0;
    virtual ISRTCMediaManager* getMediaManager() = 0;

    // ---- Room ----
    virtual uint32_t setAccessResourceType(uint32_t type) = 0;
    virtual uint32_t JoinRoom(const SRTCJoinParam* param) = 0;
    virtual uint32_t LeaveRoom() = 0;
    virtual uint32_t SetUserRole(bool isPlayer, uint32_t reserved1, uint32_t reserved2,
                                 uint32_t reserved3) = 0;
    virtual uint32_t ChangeUserName(const char* name) = 0;

    // ---- Sound ----
    virtual uint32_t muteLocalAudio(bool isMute) = 0;
    virtual uint32_t muteLocalAudioStream(uint32_t stream, bool isMute) = 0;
    virtual uint32_t pushLocalAudio(bool enable) = 0;
    virtual uint32_t muteAllRemoteAudio(bool isMute) = 0;
    virtual uint32_t adjustRecordingVolume(uint32_t volume) = 0;  ///< 0 to 10
    virtual uint32_t adjustPlaybackVolume(uint32_t volume) = 0;
    virtual uint32_t setShareComputerSound(bool enable) = 0;
    virtual uint32_t enableHowlingDetect(bool enable) = 0;
    virtual uint32_t enableVoiceBasedDenoising(bool enable) = 0;
    virtual uint32_t LoadVoiceActivityDetectionModel(uint32_t modelType, const char* path) = 0;
    virtual uint32_t UnloadVoiceActivityDetectionModel(uint32_t modelType) = 0;
    virtual uint32_t StartAudioFile(const char* path, uint32_t reserved1, int32_t loopCount,
                                    uint32_t reserved2) = 0;
    virtual uint32_t StopAudioFile() = 0;

    // ---- Video ----
    virtual uint32_t pushLocalVideo(bool enable) = 0;
    /// Switches all remote videos off until the next list of views.
    virtual uint32_t pullAllRemoteVideo(bool enable) = 0;
    virtual uint32_t SwitchCamera() = 0;
    virtual uint32_t setVideoPaddingImage(const char* path, uint32_t mode) = 0;
    virtual uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame) = 0;
    virtual uint32_t SetVideoBeauty(bool enable, float smoothness, float lightness) = 0;
    virtual uint32_t setVideoEncodeParam(uint32_t maxBandWidth, const SRTCEncodeLevel* levels,
                                         uint32_t count) = 0;
    virtual uint32_t setVideoEncodeMode(uint32_t mode) = 0;
    virtual uint32_t setupAllRemoteView(const SRTCRemoteView* views, uint32_t count) = 0;
    virtual uint32_t setRemoteRenderParam(const char* userId, uint32_t displayType, uint32_t mirrorMode) = 0;
    virtual uint32_t SetRenderParam(uint32_t displayType, uint32_t mirrorMode) = 0;
    virtual uint32_t setVideoWindow(uintptr_t render, uint32_t displayType) = 0;
    virtual uint32_t setupLocalView(uintptr_t view) = 0;

protected:
    ~ISRTCEngine() = default;
};

}  // namespace sorvik::rtc

// The library librtc_sdk.so is loaded at run time. It exports these functions.
extern "C" {
/// Returns null when no engine can be created. There is only one engine at a time. After release(), the
/// library may be unloaded, or asked for a new engine.
sorvik::rtc::ISRTCEngine* createSRtcEngine();
/// Checks the address of the engine's service. Returns 0 if it is valid.
int testConfig(const char* config);
const char* getVersion();
}
