#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>

#include "nmxadaptor/NmxEngine.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/init_records.h"
#include "qvo/capi/media_records.h"
#include "util/MediaRecords.h"

/// A value that the engine's threads read.
template <class T>
struct Shared : std::atomic<T> {
    using std::atomic<T>::atomic;
    using std::atomic<T>::operator=;
    Shared& operator=(const Shared& other) {
        this->store(other.load());
        return *this;
    }
};

/// All settings of the engine, also those that it gets when it starts. For the sources of NMXAdaptor only.
/// Replaced as a whole when the engine ends.
struct NmxSettings {
    static NmxSettings& Get();

    // ---- Start ----
    std::string terminalType;
    std::string deviceId;
    std::string appInfo;
    std::string ulxMediaConfig;  ///< until the engine has taken it
    uint32_t storedOption = 0;

    // ---- Settings by name, see KeepParams. The engine gets networkParams before all others ----
    Json::Value networkParams{Json::objectValue};
    Json::Value params = EngineObject({{"media.watch.is_zimtel", 0},
                                       {"media.watch.screen_mode", 0},
                                       {"media.watch.bandwidth_720p", 0},
                                       {"media.watch.bandwidth_1080p", 0},
                                       {"media.watch.recv_max_bandwidth", 0},
                                       {"experimental.account_corp_id", ""},
                                       {"experimental.conf_corp_id", ""},
                                       {"video.coder.h264_encoder", 0},
                                       {"media.watch.nomark", 0}});

    // ---- Identity and network ----
    std::string appId;
    std::string userId;
    std::string rtcUrl;
    struct CaVerify {
        bool isOn = false;
        std::string caCertPath;
        std::string domainSuffix;  ///< how the name in the media relay's certificate ends
    };
    std::optional<CaVerify> caVerify;            ///< as told to the engine
    std::string originServerAddr;                ///< also the key of the company's sound settings
    std::array<std::string, 4> mediaTransModes;  ///< by setType
    bool isProxySet = false;
    bool isPublicMedia = false;
    int32_t netConnectType = 0;  ///< 1 inside the company's network, 2 outside, otherwise unknown
    uint32_t cmsEnableAdn = 0;
    uint32_t disableReconnectWhenParsePacketError = 0;
    bool disablePortAttackDefense = false;
    uint32_t isE2EEOn = 0;
    bool isEncrypting = false;  ///< the room's media are encrypted from end to end; H.265 is off then
    bool isTransportInClear = false;

    // ---- The computer ----
    std::optional<tagQvoCpuAndPcParam> cpuAndPcInfo;
    std::optional<tagWindowResolutionParam> windowResolution;
    std::optional<bool> isMaxStreamSupported;
    int32_t cpuLevel = CPU_LEVEL_NONE;
    int32_t CpuLevel();  ///< finds out the level if it has not been set
    bool IsStrongCpu() { return CpuLevel() == CPU_LEVEL_MIDDLE || CpuLevel() == CPU_LEVEL_HIGH; }

    // ---- Sound ----
    struct Detection {
        bool isOn = false;
        uint32_t interval = 0;  ///< milliseconds
    };
    Detection echoDetection;
    Detection anomalyDetection;
    Shared<float> echoAcceptability{4.0F};  ///< the engine's events read this and the next
    Shared<int32_t> echoNotifyInterval{60};
    struct AudioModel {
        bool isOn = false;
        std::string path;
    };
    std::array<AudioModel, 12> audioModels;
    bool isDenoisingByVoice = false;
    bool isHardwareParamPassed = true;
    bool isPnrOn = false;
    bool isPnrClusterOn = false;
    std::optional<sorvik::nmx::SRTCMediaCapControl> serverNoiseReduction;  ///< for every room
    bool isServerBackgroundWanted = false;                                 ///< wanted in every room
    bool isOriginalVoice = false;
    bool isHiFiMusicMode = false;
    bool isAecOn = false;
    uint32_t requestedSampleRate = 16000;
    uint32_t appliedSampleRate = 16000;
    int32_t tnrLevel = 2;
    int32_t musicDetectCpuLevel = CPU_LEVEL_HIGH;
    struct VqeParam {
        std::string ofUser;
        bool isForNextLogin = false;  ///< the setting came with the company's server, before the login
        bool isConfParamApplied = false;
    };
    VqeParam vqeParam;
    bool isForcedForwardingDisabled = false;
    bool isComputerSoundShared = false;
    struct Encoding {
        bool needEncoder;
        bool needCapture;
        bool operator==(const Encoding&) const = default;
    };
    std::optional<Encoding> lastEncoding;
    /// How the application's sound is mixed into the user's.
    struct Mixing {
        Shared<bool> isOn{false};
        bool isSentWithoutMic = false;  ///< sent even while the microphone is closed
        Shared<void (*)(int sampleRate)> sampleRateFunc{nullptr};
        Shared<uint32_t> reportedSamples{0};  ///< samples in 10 ms
    };
    Mixing mixing;

    // ---- Video ----
    std::string defPicPath;
    struct VideoEncoding {
        int32_t mode = 2;
        MaxBandWidthConfig maxBandWidth;
        int32_t corpVideoType = 0;
        int32_t gatewayH265 = 0;
        bool isHighResolutionConf = false;
        uint32_t confBandWidth = 0;  ///< 0: the conference sets no limit
        uint32_t limitResolutionType = 2;
        uint32_t appliedBandWidth = 4096;

        H265Config h265;  ///< the device's
        uint32_t confH265 = 0;
        uint32_t h264HardwareBits = 0;
        int32_t corpKeyFrameInterval = 0;
    };
    VideoEncoding encoding;
    int32_t videoQualityMode = -1;   ///< of participants' videos; -1: the company's setting
    uint32_t remoteDisplayType = 1;  ///< the engine's current values: this and the next
    uint32_t remoteOrientation = 0;
    bool isCamera2Enabled = false;
    bool isBeautyOn = false;
    bool isBrightenOn = false;
    uint32_t superResolution = 0;  ///< whether the company may use it
    uint32_t vqaMode = 0;
    std::string vqaModelPath;
    tagQvoMediaCapbilityParam mediaCapability{};
    uint32_t cloudVrbkType = sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF;
    struct VirtualBackground {
        bool isSet = false;
        uint32_t mode = 0;
        std::string image;
        /// When the image's file was last written, and its size. A new image may have the path of the last
        /// one.
        std::optional<std::pair<std::filesystem::file_time_type, uintmax_t>> fileState = {};
        bool operator==(const VirtualBackground&) const = default;
    };
    VirtualBackground virtualBackground;
    struct BackgroundModel {
        tagQvoBgTypeErr state = QVO_BG_NOT_LOADED;  ///< or the engine's last report
        bool isPictureRefused = false;              ///< the model is loaded, and cannot use the picture
        std::optional<VirtualBackground> accepted;  ///< what the engine shows with this model
        uint32_t failures = 0;                      ///< since the last report to the application
        tagQvoVirtualBackgroundModelPaths paths{};
    };
    BackgroundModel model;
    bool isVideoObserverWanted = false;  ///< registered when the engine has started

    // ---- Sharing ----
    Shared<bool> isCollaborating{false};  ///< the engine's events read this
};

/// Keeps settings by name for the engine's start, and passes them to an engine that exists already.
EngineCall KeepParams(Json::Value& kept, EngineSettings settings, NmxWhere where = NmxWhere::current());

inline constexpr char kConfCorpId[] = "experimental.conf_corp_id";

/// Converts the way in which a picture fills its window to the engine's number.
constexpr uint32_t EngineDisplayType(uint32_t displayType) {
    switch (displayType) {
        case 0:
            return 2;
        case 1:
            return 0;
        case 2:
            return 1;
        case 6:
            return 3;
        default:
            return displayType;
    }
}

/// Applies what the company has set for the sound of this server's conferences.
void ApplyCompanyVqeParam(const std::string& serverAddr);

/// Limits the codecs to those that fit into the record, and clears the unused entries.
sorvik::nmx::SRTCAuxSdpParam WithKnownCodecs(sorvik::nmx::SRTCAuxSdpParam sdp);
