#pragma once

#include <optional>

#include "devicemgr/EngineDevicePolicy.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/capi/interpret.h"

/// Devices on the NMX engine.
class NMXDevicePolicy final : public EngineDevicePolicy<NMXAdaptor> {
public:
    tagSDKERR GetCapture(uint32_t index, uint32_t* maxCap) override;
    tagSDKERR SetCamIndex(uint32_t index) override;
    tagSDKERR SetCamIndexForPreview(uint32_t index) override;
    tagSDKERR SetCamRotation(uint32_t camIndex, uint32_t rotation) override;
    tagSDKERR CreateRender(int32_t renderType, const VideoRenderSetting& setting) override;
    tagSDKERR SetRemoteDisplayType(int32_t displayType) override;
    tagSDKERR SetLocalDisplayType(int32_t displayType) override;
    tagSDKERR SetDefaultCapture() override;

    tagSDKERR StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                        bool isSpeakerCheck) override;
    tagSDKERR StartPlayFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                            bool isSpeakerCheck) override;
    tagSDKERR StopPlayFile(int32_t playHandle) override;
    tagSDKERR SetMicLevelTimer(bool start) override;
    tagSDKERR SetSpkLevelTimer(bool start) override;
    tagSDKERR OpenAudioPreview(uint32_t* sessionId) override;
    tagSDKERR StopAudioPreview(uint32_t sessionId) override;
    tagSDKERR SetMicPermission(bool hasPermission) override;

    tagSDKERR SetFaceBeauty(bool enable) override;
    tagSDKERR SetBrighten(bool enable) override;
    tagQvoBgTypeErr GetBackgroudProcessResult() override;
    tagSDKERR SetVirtualBackground(int32_t mode, const std::string& path) override;
    tagSDKERR SetVirtualBackgroundMemory(int32_t mode, const uint8_t* data, uint32_t width,
                                         uint32_t height) override;
    tagSDKERR GetAICapability(tagQvoAICapability* capability) override;
    void SaveVirtualBackgroundProcessAbilityToDB() override;
    tagSDKERR SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                     int32_t corpVideoType, int32_t h265Enable) override;
    tagSDKERR SetEnableH265(const H265Config& config) override;
    int32_t GetVideoRenderMode() override;
    tagSDKERR SupportMaxStream(bool isDataShare) override;

    tagSDKERR SetBGMDetectSensitivity(int32_t level) override;
    tagSDKERR StartBGMDetect() override;
    tagSDKERR StopBGMDetect() override;
    tagSDKERR SetMusicMode(bool enable) override;
    tagSDKERR SetAudioTNR(int32_t level) override;
    tagSDKERR SetAudioMixState(bool enable, SampleRateFunc function, void* context) override;
    tagSDKERR SendAudioData(const int16_t* samples, uint32_t count) override;
    tagSDKERR SetPassHardWareParam(bool enable) override;
    tagSDKERR SetAudioVqeModel(int32_t model) override;
    void SetAudioRouteMode(uint32_t mode) override;
    tagSDKERR SetOriginalSoundParams(bool enableHiFiMusicMode, bool enableAec) override;
    void SetUlxMediaConfig(const std::string& config) override;

    tagSDKERR GetUlxSoundDeviceType(uint32_t deviceType, const std::string& devicePath,
                                    int32_t* soundDeviceType) override;
    tagSDKERR SetUlxDeviceTypeQueryEnable(bool enable) override;

    tagSDKERR ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) override;
    tagSDKERR SaveVoiceprintRecordFile(bool save) override;
    tagSDKERR RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) override;
    tagSDKERR EnablePnr(bool enable) override;
    tagSDKERR SetVoicePnrDetect(int32_t threshold) override;
    tagSDKERR EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info) override;
    tagSDKERR SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) override;

private:
    bool IsFrontCamera(uint32_t camIndex) const override;
    int32_t MirrorType(uint32_t camIndex) const override;

    std::optional<tagQvoAICapability> m_aiCapability;  // the engine's last answer
};
