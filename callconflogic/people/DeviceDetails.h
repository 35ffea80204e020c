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
#include "qvo/result_codes.h"
#include "qvo/sdk/device_records.h"
#include "util/MediaRecords.h"

// The devices of this computer, and what the user has set for them.

// ---- Devices ----

constexpr int32_t kDeviceStateUnknown = -1;
constexpr int32_t kDeviceClosed = 0;
constexpr int32_t kDeviceOpen = 1;
constexpr int32_t kNoCamera = 3;  ///< reported to the servers when there is no camera
/// The media engine has refused to close the microphone or camera, and the library keeps trying. Meanwhile,
/// the microphone's sound is replaced by silence.
constexpr int32_t kDeviceClosing = 4;
/// The user wants the camera open, but has hidden the room, and the camera would show it. It counts as
/// closed, and opens by itself as soon as the virtual background or the application's own picture is there.
constexpr int32_t kCameraHeldBack = 5;

/// The index of the first device that fits.
template <class Predicate>
std::optional<uint32_t> FindDevice(const std::vector<DeviceBaseInfo>& devices, Predicate predicate) {
    const auto device = std::ranges::find_if(devices, predicate);
    if (device == devices.end()) return std::nullopt;
    return device - devices.begin();
}

/// The devices of one kind, as the media engine lists them. The engine is asked when the list is first read,
/// and again if it could not answer.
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

/// The devices of one kind, and which of them is in use. Logic thread only, except `status`.
class DeviceBaseDetail {
public:
    explicit DeviceBaseDetail(tagQvoDeviceType deviceType) : deviceList(deviceType) {}
    /// Clears the list and the choice.
    void Forget();

    DeviceList deviceList;

    /// Remembers the device in use, which is found again when its place in the list has changed.
    void Use(uint32_t index);
    /// The index of the device in use, or nothing if it was unplugged or none was chosen.
    std::optional<uint32_t> Find() const;
    /// The same, or 0, because an engine then uses the first device.
    uint32_t CurrentIndex() const { return Find().value_or(0); }
    /// Null if there is no device.
    const DeviceBaseInfo* Current() const {
        return deviceList.empty() ? nullptr : &deviceList[CurrentIndex()];
    }
    /// False as well if the engine could not list the devices.
    bool HasNone() const { return deviceList.empty() && deviceList.IsComplete(); }

    /// Unknown, closed, open or closing. Any thread may read it.
    std::atomic<int32_t> status{kDeviceStateUnknown};
    bool IsOpen() const { return status == kDeviceOpen || status == kDeviceClosing; }
    /// Whether the user wants the device open, also in the next media room.
    bool IsToStayOpen() const { return status == kDeviceOpen || status == kCameraHeldBack; }
    /// Whether the user has opened or closed the device since the request to join or to move to a breakout
    /// conference. Then this counts, not what the request said.
    bool isSwitched = false;

private:
    struct Choice {
        uint32_t index;
        std::string deviceId;
        std::string name;  ///< the other media engine may have another id for the same device
    };

    std::optional<Choice> m_choice;
};

/// The library may not open the microphone during a phone call, unless the user has opened it since the call
/// began.
constexpr tagSDKERR kRefusalOnThePhone{SDKERR_MEDIA_PERMISSION_8};

/// Devices that the library has closed for a time. They are opened again afterwards, unless they are switched
/// before.
struct DevicesToReopen {
    /// Whether microphone and speaker were open before the computer's sound was disconnected from the
    /// conference.
    bool mic = false;
    bool speaker = false;
    bool micBeforePhoneCall = false;
    /// Whether microphone and speaker were open, or were to open with a join, when the computer had none.
    bool missingMic = false;
    bool missingSpeaker = false;
    /// What a user who spoke in the audience had open before a break or the waiting room. It opens with the
    /// first list after that, if the list comes within two seconds and the user may still speak.
    struct {
        bool mic = false;
        bool camera = false;
    } ofSpeaker;

    bool HasMic() const { return mic || micBeforePhoneCall || missingMic; }
    /// The microphone then stays closed when the phone call or the disconnection ends, or when one is plugged
    /// in.
    void ForgetMic() { mic = micBeforePhoneCall = missingMic = false; }
    /// The library was refused to open the microphone, and opens it when that reason has ended.
    void KeepMic(tagSDKERR refusal) {
        mic |= refusal == SDKERR_AUDIO_DISCONNECTED;
        missingMic |= refusal == SDKERR_DEVICE_NOT_FOUND;
        micBeforePhoneCall |= refusal == kRefusalOnThePhone;
    }
};

/// How the pictures of the cameras are turned and mirrored.
struct CameraView {
    static constexpr uint32_t kNotShared = 65535;

    int32_t orientType = 0;
    int32_t frontMirrorType = 2;  ///< for a front camera
    int32_t backMirrorType = 0;
    int32_t localMirrorType = 0;  ///< for the user's own video, with any camera
    int32_t localRotation = 0;
    /// The user has set a rotation. The engine keeps one for each camera, so another camera has to be told
    /// `localRotation`.
    bool hasBeenTurned = false;
    uint32_t shareCameraIndex = kNotShared;
    tagQvoCameraPosition position{};  ///< of the camera in use
    int32_t connectType = 0;          ///< of the camera in use
    bool runningModeOpen = false;     ///< opened although the conference saves resources
};

struct CamDeviceDetail : DeviceBaseDetail, CameraView {
    using DeviceBaseDetail::DeviceBaseDetail;
    std::string defaultCapturePath;  ///< picture that is sent while the camera is closed
    /// The camera gives no pictures, because another program uses it or it is broken.
    bool isFailing = false;

    /// Whether participants can see the user.
    bool IsSeen() const { return IsOpen() && !isFailing; }
    /// Closed, open, or that there is no camera, for which servers and application have different values. To
    /// participants, a camera that fails is closed. To the user, there is none.
    int32_t StateForServers() const { return deviceList.empty() ? kNoCamera : int32_t{IsSeen()}; }
    int32_t StateForApplication() const {
        return deviceList.empty() || (IsOpen() && isFailing) ? kDeviceStateUnknown : int32_t{IsOpen()};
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

/// Called with the sample rate of the user's sound, in hertz, whenever it changes.
using SampleRateFunc = void (*)(int sampleRate);

/// Used when the application supplies the pictures instead of a camera.
struct ThridExtCaptureSetting {
    bool enable = false;
    int32_t renderMode = 2;
};

/// What the user has set. A media engine gets all of it when it takes the place of the other one.
struct UserDeviceConfig {
    uint32_t captureRotation = 0;
    uint32_t displayRotation = 0;
    VideoRenderSetting localRender;
    VideoRenderSetting remoteRender;
    VideoRenderSetting previewRender;
    /// Whether the user's sound may be used: -1 never set, 0 no, 1 yes.
    int32_t audioInputStatus = -1;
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
    std::optional<bool> isDenoisedByVoice;       ///< whether the company allows it
    std::optional<uint32_t> audioRoute;          ///< a QVOSDK::tagAudioRouteType
    std::optional<bool> isPnrOn;                 ///< noise reduction that knows the user's voice
    struct PnrCluster {
        bool isOn;
        QVOSDK::tagPnrClusterInfo info;
    };
    std::optional<PnrCluster> pnrCluster;
    std::optional<QVOSDK::tagVoiceprintFeature> voiceprint;
    /// The operating system does not process the sound.
    bool bypassesSystemSound = false;
    std::map<int32_t, bool> superResolution;  ///< by media type
    std::optional<int32_t> musicSensitivity;
    bool isMusicDetected = false;
};

// ---- All of it ----

/// The devices of this computer, for all folders above. DeviceManager keeps this record, and joins write to
/// it too.
struct DeviceState {
    DeviceBaseDetail m_micDetail{QVO_DEVICE_MIC};
    DeviceBaseDetail m_spkDetail{QVO_DEVICE_SPEAKER};
    CamDeviceDetail m_camDetail{QVO_DEVICE_CAMERA};
    UserDeviceConfig m_userDeviceConfig;
    ThridExtCaptureSetting m_extCapture;
    DevicesToReopen m_devicesToReopen;
    /// The user has opened the microphone during the present phone call.
    bool isMicOpenedOnThePhone = false;
    std::string m_voiceprintFilePath;
    int32_t m_pnrDetectThreshold = 100;

    /// Sets which devices are to be open in the conference that the user joins.
    void SetWanted(const auto& wanted) {
        m_camDetail.status = wanted.isOpenCam != 0;
        m_micDetail.status = wanted.isOpenMic != 0;
        m_spkDetail.status = wanted.isOpenSpk != 0;
    }
    /// Called when the user asks to join. What the user switches after that holds in the conference.
    void ForgetSwitches() {
        m_camDetail.isSwitched = m_micDetail.isSwitched = m_spkDetail.isSwitched = false;
    }
};
DeviceState& GetDevices();

/// Measure for telemetry how long a virtual background is used. Repeated calls change nothing.
void StartPluginTiming();
void FinishPluginTiming();
