#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "people/DeviceDetails.h"
#include "qvo/capi/display_records.h"
#include "qvo/result_codes.h"
#include "util/PublicUtil.h"

namespace QVOSDK {
enum tagVoiceprintRecordState : uint32_t;
struct tagNoiseReductioCapabilityInfo;
struct tagPnrClusterInfo;
struct tagVoiceprintFeature;
}  // namespace QVOSDK
struct tagQvoAICapability;

/// The device functions of one media engine, for DeviceManager. A policy has no lists and no settings: it
/// reads those of DeviceManager. An index past the end of a list means the first device. If the list is
/// empty, SDKERR_DEVICE_NOT_FOUND is returned.
///
/// Logic thread only.
class IDevicePolicy {
public:
    virtual ~IDevicePolicy() = default;

    // ---- Lists and selection: 0 microphones, 1 speakers, 2 cameras ----
    /// Replaces the list, also when the engine fails.
    virtual tagSDKERR GetDeviceListFromUlx(uint32_t deviceType, std::vector<DeviceBaseInfo>& devices) = 0;
    virtual tagSDKERR GetCapture(uint32_t index, uint32_t* maxCap) = 0;
    virtual tagSDKERR SetMicIndex(uint32_t index) = 0;
    virtual tagSDKERR SetSpkIndex(uint32_t index) = 0;
    virtual tagSDKERR SetCamIndex(uint32_t index) = 0;

    // ---- Music in the background ----
    virtual tagSDKERR SetBGMDetectSensitivity(int32_t level) = 0;
    virtual tagSDKERR StartBGMDetect() = 0;
    virtual tagSDKERR StopBGMDetect() = 0;

    // ---- The camera's picture and its windows ----
    virtual tagSDKERR SetCamIndexForPreview(uint32_t index) = 0;
    virtual tagSDKERR SetCamOrient(uint32_t camIndex, const PublicUtil::VideoSetInfo& info) = 0;
    virtual tagSDKERR SetCamRotation(uint32_t camIndex, uint32_t rotation) = 0;
    virtual tagSDKERR SetCaptureRotaion(uint32_t camIndex, uint32_t captureRotation) = 0;
    virtual tagSDKERR SetDisplayRotaion(int32_t renderType, uint32_t displayRotation) = 0;
    virtual tagSDKERR CreateRender(int32_t renderType, const VideoRenderSetting& setting) = 0;
    virtual tagSDKERR SetRemoteOrientation(int32_t orientation) = 0;
    virtual tagSDKERR SetRemoteDisplayType(int32_t displayType) = 0;
    virtual tagSDKERR SetLocalDisplayType(int32_t displayType) = 0;
    /// Closes the camera: the default picture takes the place of the camera's.
    virtual tagSDKERR SetDefaultCapture() = 0;
    virtual bool MayFilm() = 0;  ///< false if the engine has closed the camera
    virtual tagSDKERR SwitchCamera(uint32_t camIndex) = 0;

    // ---- Opening, ringing, levels ----
    virtual tagSDKERR OpenSpeaker(bool open) = 0;
    virtual tagSDKERR OpenMic(bool open) = 0;
    /// If `loopCount` is 0, the sound plays until it is stopped.
    virtual tagSDKERR StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                bool isSpeakerCheck) = 0;
    virtual tagSDKERR StopRing(int32_t playHandle) = 0;
    virtual tagSDKERR SetMicLevelTimer(bool start) = 0;
    virtual tagSDKERR SetSpkLevelTimer(bool start) = 0;

    // ---- Processing of picture and sound ----
    virtual tagSDKERR SetVideoRender(const VideoRenderParam& param) = 0;
    virtual tagSDKERR SetFaceBeauty(bool enable) = 0;
    virtual tagSDKERR SetBrighten(bool enable) = 0;
    virtual tagSDKERR SetHowlingDetection(bool enable) = 0;
    virtual tagSDKERR SetHowlingControl(bool enable) = 0;
    virtual tagSDKERR SetMusicMode(bool enable) = 0;
    virtual tagSDKERR SetAudioTNR(int32_t level) = 0;
    virtual tagSDKERR SetActiveOriginSound(bool enable) = 0;
    virtual tagSDKERR CloseDownOriginSoundAgc(bool enable) = 0;
    virtual tagSDKERR SetBoardAudioOptimize(bool enable) = 0;
    virtual tagSDKERR SetAudioMixState(bool enable, SampleRateFunc function, void* context) = 0;
    /// The samples have 16 bits and one channel.
    virtual tagSDKERR SendAudioData(const int16_t* samples, uint32_t count) = 0;
    virtual tagSDKERR EnableSendShareAudioMixData(bool enable) = 0;
    virtual tagQvoBgTypeErr GetBackgroudProcessResult() = 0;
    /// Asks the engine once, and again after SaveVirtualBackgroundProcessAbilityToDB.
    virtual tagSDKERR GetAICapability(tagQvoAICapability* capability) = 0;
    virtual tagSDKERR SetSuperResolution(bool enable, int32_t mediaType) = 0;  ///< 0 videos, 2 shares
    virtual uint32_t GetEnableSuperResolution() = 0;
    virtual tagSDKERR SetVoiceBasedDenoising(bool enable) = 0;
    virtual tagSDKERR SetPassHardWareParam(bool enable) = 0;
    virtual tagSDKERR SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                             int32_t corpVideoType, int32_t h265Enable) = 0;
    virtual tagSDKERR SetEnableH265(const H265Config& config) = 0;
    virtual tagSDKERR SetVirtualBackground(int32_t mode, const std::string& path) = 0;
    virtual tagSDKERR SetVirtualBackgroundMemory(int32_t mode, const uint8_t* data, uint32_t width,
                                                 uint32_t height) = 0;
    virtual tagSDKERR SetAudioVqeModel(int32_t model) = 0;
    virtual int32_t GetVideoRenderMode() = 0;
    virtual tagSDKERR SetExtCaptureInput(const ExtVideoFrameInfo& frame) = 0;
    virtual tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType direction, bool enable) = 0;
    virtual tagSDKERR EnableSaveTempAudioRecordFile(bool enable, int32_t hookAudioLevel) = 0;

    // ---- Tests of devices, and what the engine may use ----
    virtual tagSDKERR OpenAudioPreview(uint32_t* sessionId) = 0;
    virtual tagSDKERR StopAudioPreview(uint32_t sessionId) = 0;
    virtual tagSDKERR SetMicAutoVolume(bool enable) = 0;
    virtual tagSDKERR SetMicPermission(bool hasPermission) = 0;
    virtual tagSDKERR EnableAudioModel(const std::string& modelName, int32_t type) = 0;  ///< 1: on
    virtual void SetAudioRouteMode(uint32_t mode) = 0;
    virtual void SetVideoPreview(QvoWindowHandle view) = 0;
    virtual tagSDKERR SetExternalVideoCapture(bool enable) = 0;
    virtual tagSDKERR SupportMaxStream(bool isDataShare) = 0;
    virtual tagSDKERR StartPlayFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                                    bool isSpeakerCheck) = 0;
    virtual tagSDKERR StopPlayFile(int32_t playHandle) = 0;

    // ---- Sound device types ----
    virtual tagSDKERR GetUlxSoundDeviceType(uint32_t deviceType, const std::string& devicePath,
                                            int32_t* soundDeviceType) = 0;
    virtual tagSDKERR SetUlxDeviceTypeQueryEnable(bool enable) = 0;

    // ---- Original sound, voiceprints, noise reduction ----
    virtual tagSDKERR SetOriginalSoundParams(bool enableHiFiMusicMode, bool enableAec) = 0;
    virtual void SetUlxMediaConfig(const std::string& config) = 0;
    virtual tagSDKERR ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) = 0;
    virtual tagSDKERR SaveVoiceprintRecordFile(bool save) = 0;
    virtual tagSDKERR RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) = 0;
    virtual tagSDKERR EnablePnr(bool enable) = 0;
    virtual tagSDKERR SetVoicePnrDetect(int32_t threshold) = 0;
    virtual tagSDKERR EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info) = 0;
    virtual tagSDKERR SetBypassSystemAPOS() = 0;
    virtual tagSDKERR SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) = 0;
    virtual void SaveVirtualBackgroundProcessAbilityToDB() = 0;
};
