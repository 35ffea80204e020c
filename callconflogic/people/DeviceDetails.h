#pragma once

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "qvo/capi/media_records.h"
#include "qvo/sdk/device_records.h"
#include "util/MediaRecords.h"

// What is known about the local devices, and what the user asked of them.

// ---- Devices ----

constexpr int32_t kDeviceStateUnknown = -1;
constexpr int32_t kDeviceClosed = 0;
constexpr int32_t kDeviceOpen = 1;
constexpr int32_t kNoCamera = 3;  ///< as a state to report: there is none

/// Where the first of these stands.
template <class Predicate>
std::optional<uint32_t> FindDevice(const std::vector<DeviceBaseInfo>& devices, Predicate predicate) {
    const auto device = std::ranges::find_if(devices, predicate);
    if (device == devices.end()) return std::nullopt;
    return device - devices.begin();
}

/// The devices of one kind, as the media engine lists them. It is asked when somebody looks for the first
/// time, and again after a failure.
class DeviceList {
public:
    explicit DeviceList(tagQvoDeviceType deviceType) : m_deviceType(deviceType) {}
    void Set(std::vector<DeviceBaseInfo> devices, bool isComplete);
    void operator=(std::vector<DeviceBaseInfo> devices) { Set(std::move(devices), true); }

    operator const std::vector<DeviceBaseInfo>&() const;
    bool IsComplete() const { return m_isComplete; }  ///< false after a failure
    bool empty() const { return All().empty(); }
    size_t size() const { return All().size(); }
    const DeviceBaseInfo& front() const { return All().front(); }
    const DeviceBaseInfo& operator[](size_t index) const { return All()[index]; }

private:
    const std::vector<DeviceBaseInfo>& All() const { return *this; }

    const tagQvoDeviceType m_deviceType;
    std::vector<DeviceBaseInfo> m_devices;
    bool m_isComplete = false;
};

/// The devices of one kind, and the one in use. The logic thread only, but for `status`.
class DeviceBaseDetail {
public:
    explicit DeviceBaseDetail(tagQvoDeviceType deviceType) : deviceList(deviceType) {}
    void Forget();  ///< the list and the choice

    DeviceList deviceList;

    /// Keeps which device is in use, wherever it moves to in later lists.
    void Use(uint32_t index);
    /// Where the device in use stands now; nothing when it is gone or none was chosen.
    std::optional<uint32_t> Find() const;
    /// The same, or the first place: that is what an engine uses then.
    uint32_t CurrentIndex() const { return Find().value_or(0); }
    /// Null in an empty list.
    const DeviceBaseInfo* Current() const {
        return deviceList.empty() ? nullptr : &deviceList[CurrentIndex()];
    }

    std::atomic<int32_t> status{kDeviceStateUnknown};  ///< or closed, or open; any thread may read it
    bool IsOpen() const { return status == kDeviceOpen; }
    bool isSwitched = false;  ///< opened or closed since the user asked to join, or to go to another room

private:
    struct Choice {
        uint32_t index;
        std::string deviceId;
        std::string name;  ///< another engine may have another id for it
    };

    std::optional<Choice> m_choice;
};

/// What has been closed for a while, and is to be opened again unless somebody else switches it meanwhile.
struct OpenBefore {
    bool mic = false;  ///< before the conference's sound was disconnected, as is the next
    bool speaker = false;
    bool micBeforePhoneCall = false;

    bool HasMic() const { return mic || micBeforePhoneCall; }
    void ForgetMic() { mic = micBeforePhoneCall = false; }  ///< it stays closed, whatever ends
};

/// How the camera is held and its picture turned.
struct CameraView {
    static constexpr uint32_t kNotShared = 65535;

    int32_t orientType = 0;
    int32_t frontMirrorType = 2;  ///< wanted for a front camera
    int32_t backMirrorType = 0;
    int32_t localMirrorType = 0;  ///< of the own video, whatever the camera
    int32_t localRotation = 0;
    bool hasBeenTurned = false;  ///< by the user: a camera may still have an older localRotation
    uint32_t shareCameraIndex = kNotShared;
    tagQvoCameraPosition position{};  ///< of the camera in use
    int32_t connectType = 0;          ///< of the camera in use
    bool runningModeOpen = false;     ///< opened although the conference saves resources
};

struct CamDeviceDetail : DeviceBaseDetail, CameraView {
    using DeviceBaseDetail::DeviceBaseDetail;
    std::string defaultCapturePath;  ///< the picture shown while the camera is closed

    /// Closed or open, or that there is none: as the servers are told, and as the application is.
    int32_t StateForServers() const { return deviceList.empty() ? kNoCamera : int32_t{IsOpen()}; }
    int32_t StateForApplication() const {
        return deviceList.empty() ? kDeviceStateUnknown : int32_t{IsOpen()};
    }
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
    bool faceBeauty = false;
    bool brighten = false;
    bool howlingDetection = false;
    bool howlingControl = false;
    bool enableHiFiMusicMode = false;
    bool enableAec = false;
    int32_t audioTnr = 2;
    bool activeOriginSound = false;
    bool boardAudioOptimize = false;
    int32_t audioVqeModel = 1;
    int32_t videoResolutionMode = 2;
    MaxBandWidthConfig maxBandWidth;
    H265Config h265;
    int32_t corpVideoType = 0;
    bool micAutoVolume = false;
    bool micPermission = false;
    std::map<std::string, int32_t> audioModels;  ///< by name; 1: on
    std::optional<uint32_t> audioRoute;          ///< a QVOSDK::tagAudioRouteType
    std::optional<bool> isPnrOn;                 ///< noise reduction that knows the user's voice
    struct PnrCluster {
        bool isOn;
        QVOSDK::tagPnrClusterInfo info;
    };
    std::optional<PnrCluster> pnrCluster;
    std::optional<QVOSDK::tagVoiceprintFeature> voiceprint;
    bool bypassesSystemSound = false;         ///< what the system would do to the sound
    std::map<int32_t, bool> superResolution;  ///< by media type
    std::optional<int32_t> musicSensitivity;
    bool isMusicDetected = false;
};

// ---- All of it ----

/// The local devices as everybody sees them. DeviceManager keeps this, and the joins write to it.
struct DeviceState {
    DeviceBaseDetail m_micDetail{QVO_DEVICE_MIC};
    DeviceBaseDetail m_spkDetail{QVO_DEVICE_SPEAKER};
    CamDeviceDetail m_camDetail{QVO_DEVICE_CAMERA};
    UserDeviceConfig m_userDeviceConfig;
    ThridExtCaptureSetting m_extCapture;
    OpenBefore m_openBefore;
    std::string m_voiceprintFilePath;
    int32_t m_pnrDetectThreshold = 100;

    /// How they are to be when the user is in.
    void SetWanted(const auto& wanted) {
        m_camDetail.status = wanted.isOpenCam != 0;
        m_micDetail.status = wanted.isOpenMic != 0;
        m_spkDetail.status = wanted.isOpenSpk != 0;
    }
    /// The user asks to join, or to go to another room. What he switches after that counts there.
    void ForgetSwitches() {
        m_camDetail.isSwitched = m_micDetail.isSwitched = m_spkDetail.isSwitched = false;
    }
};
DeviceState& GetDevices();

/// How long a virtual background is used is reported to telemetry. Both may be called again.
void StartPluginTiming();
void FinishPluginTiming();
