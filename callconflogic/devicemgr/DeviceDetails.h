#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "nmxadaptor/MediaRecords.h"

// What is known about the local devices, and what the user asked of them. DeviceManager holds one of each.

// ---- Devices ----

constexpr int32_t kDeviceStateUnknown = -1;
constexpr int32_t kDeviceClosed = 0;
constexpr int32_t kDeviceOpen = 1;
constexpr int32_t kNoCamera = 3;  ///< as a state to report: there is none

/// The devices of one kind.
struct DeviceBaseDetail {
    std::vector<DeviceBaseInfo> deviceList;  ///< as the media engine last listed them
    bool isListLoaded = false;
    uint32_t curUsingIndex = 0;                        ///< may lie past the end of the list
    std::atomic<int32_t> status{kDeviceStateUnknown};  ///< or closed, or open; any thread may read it
    int32_t wasOpen = kDeviceStateUnknown;             ///< when the conference's sound was disconnected

    bool IsOpen() const { return status == kDeviceOpen; }
    /// The device in use, or null.
    const DeviceBaseInfo* Current() const {
        return curUsingIndex < deviceList.size() ? &deviceList[curUsingIndex] : nullptr;
    }
};

struct MicDeviceDetail : DeviceBaseDetail {};
struct SpkDeviceDetail : DeviceBaseDetail {};

/// How the camera is held and its picture turned.
struct CameraView {
    static constexpr uint32_t kNotShared = 65535;

    int32_t orientType = 0;
    int32_t frontMirrorType = 2;  ///< wanted for a front camera
    int32_t backMirrorType = 0;
    int32_t localMirrorType = 0;  ///< of the own video, whatever the camera
    int32_t localRotation = 0;
    uint32_t shareCameraIndex = kNotShared;
    int32_t position = 0;          ///< a tagQvoCameraPosition, of the camera in use
    int32_t connectType = 0;       ///< of the camera in use
    bool runningModeOpen = false;  ///< opened although the conference saves resources
};

struct CamDeviceDetail : DeviceBaseDetail, CameraView {
    std::string defaultCapturePath;  ///< the picture shown while the camera is closed
};

// ---- Drawing ----

enum RenderType : int32_t { RENDER_REMOTE = 0, RENDER_LOCAL = 1, RENDER_PREVIEW = 2 };

/// A window of the application, and how a video is drawn in it.
struct VideoRenderSetting {
    QvoWindowHandle render = 0;  ///< 0: none
    int32_t displayType = 2;
    int32_t mirrorType = 2;
    int32_t devideOrientation = 0;
    QvoWindowHandle renderView = 0;
};

struct VideoRenderParam {
    int32_t renderType;
    int32_t displayType;
    int32_t mirrorType;
    int32_t devideOrientation;
};

// ---- What the user asked for ----

/// Told the sample rate of the own sound, in hertz, whenever it changes.
using SampleRateFunc = void (*)(int sampleRate);

/// Pictures come from the application instead of a camera.
struct ThridExtCaptureSetting {
    bool enable = false;
    int32_t renderMode = 2;
};

/// Everything that a media engine is told again when it takes the place of the other one.
struct UserDeviceConfig {
    uint32_t captureRotation = 0;
    uint32_t displayRotation = 0;
    VideoRenderSetting localRender;
    VideoRenderSetting remoteRender;
    VideoRenderSetting previewRender;
    int32_t audioInputStatus = -1;  ///< whether the own sound may be used: -1 never set, 0 no, 1 yes
    int32_t audioOutputStatus = -1;
    bool saveTempAudioRecordFile = false;
    int32_t hookAudioLevel = 3;
    int32_t virtualBackgroundMode = 0;  ///< 0: off
    std::string virtualBackgroundPath;
    bool bDisable360Vrbk = false;
    bool bH264 = false;  ///< hardware H.264 allowed
    bool bMag = false;   ///< capturing the screen through the magnifier allowed
    uint32_t camIndex = 0;
    uint32_t micIndex = 0;
    uint32_t spkIndex = 0;
    bool faceBeauty = false;
    bool brighten = false;
    bool howlingDetection = false;
    bool howlingControl = false;
    bool enableHiFiMusicMode = false;
    bool enableAec = false;
    int32_t audioTnr = 2;
    bool activeOriginSound = false;
    bool boardAudioOptimize = false;
    bool audioMixState = false;
    SampleRateFunc audioMixSampleRateFunc = nullptr;
    void* audioMixContext = nullptr;
    int32_t audioVqeModel = 1;
    int32_t videoResolutionMode = 2;
    MaxBandWidthConfig maxBandWidth;
    H265Config h265;
    int32_t corpVideoType = 0;
    bool micAutoVolume = false;
    bool micPermission = false;
    std::optional<int32_t> downAnrType;  ///< the model that takes noise out of what the others say
};
