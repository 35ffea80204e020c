#pragma once

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

#include "devicemgr/DeviceManager.h"

/// Stands for a media engine with these devices. Every request succeeds unless a test says otherwise.
class MockPolicy : public IDevicePolicy {
public:
    std::vector<std::string> names[3];  ///< microphones, speakers, cameras

    MockPolicy() {
        ON_CALL(*this, GetDeviceListFromUlx)
            .WillByDefault([this](uint32_t deviceType, std::vector<DeviceBaseInfo>& devices) {
                devices.clear();
                for (const std::string& name : names[deviceType]) {
                    DeviceBaseInfo device;
                    device.index = devices.size();
                    device.name = name;
                    device.deviceId = "id of " + name;
                    device.devicePath = "path of " + name;
                    devices.push_back(std::move(device));
                }
                return SDKERR_SUCCESS;
            });
    }

    MOCK_METHOD(tagSDKERR, GetDeviceListFromUlx, (uint32_t, std::vector<DeviceBaseInfo>&), (override));
    MOCK_METHOD(tagSDKERR, GetCapture, (uint32_t, uint32_t*), (override));
    MOCK_METHOD(tagSDKERR, SetMicIndex, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetSpkIndex, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetCamIndex, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetBGMDetectSensitivity, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, StartBGMDetect, (), (override));
    MOCK_METHOD(tagSDKERR, StopBGMDetect, (), (override));
    MOCK_METHOD(tagSDKERR, SetCamIndexForPreview, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetCamOrient, (uint32_t, const PublicUtil::VideoSetInfo&), (override));
    MOCK_METHOD(tagSDKERR, SetCamRotation, (uint32_t, uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetCaptureRotaion, (uint32_t, uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetDisplayRotaion, (int32_t, uint32_t), (override));
    MOCK_METHOD(tagSDKERR, CreateRender, (int32_t, const VideoRenderSetting&), (override));
    MOCK_METHOD(tagSDKERR, SetRemoteOrientation, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, SetRemoteDisplayType, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, SetLocalDisplayType, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, SetDefaultCapture, (), (override));
    MOCK_METHOD(bool, MayFilm, (), (override));
    MOCK_METHOD(tagSDKERR, SwitchCamera, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, OpenSpeaker, (bool), (override));
    MOCK_METHOD(tagSDKERR, OpenMic, (bool), (override));
    MOCK_METHOD(tagSDKERR, StartRing, (int32_t, const std::string&, int32_t*, bool), (override));
    MOCK_METHOD(tagSDKERR, StopRing, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, SetMicLevelTimer, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetSpkLevelTimer, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetVideoRender, (const VideoRenderParam&), (override));
    MOCK_METHOD(tagSDKERR, SetFaceBeauty, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetBrighten, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetHowlingDetection, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetHowlingControl, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetMusicMode, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetAudioTNR, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, SetActiveOriginSound, (bool), (override));
    MOCK_METHOD(tagSDKERR, CloseDownOriginSoundAgc, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetBoardAudioOptimize, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetAudioMixState, (bool, SampleRateFunc, void*), (override));
    MOCK_METHOD(tagSDKERR, SendAudioData, (const int16_t*, uint32_t), (override));
    MOCK_METHOD(tagSDKERR, EnableSendShareAudioMixData, (bool), (override));
    MOCK_METHOD(tagQvoBgTypeErr, GetBackgroudProcessResult, (), (override));
    MOCK_METHOD(tagSDKERR, GetAICapability, (tagQvoAICapability*), (override));
    MOCK_METHOD(tagSDKERR, SetSuperResolution, (bool, int32_t), (override));
    MOCK_METHOD(uint32_t, GetEnableSuperResolution, (), (override));
    MOCK_METHOD(tagSDKERR, SetVoiceBasedDenoising, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetPassHardWareParam, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetVideoResolutionMode, (int32_t, const MaxBandWidthConfig&, int32_t, int32_t),
                (override));
    MOCK_METHOD(tagSDKERR, SetEnableH265, (const H265Config&), (override));
    MOCK_METHOD(tagSDKERR, SetVirtualBackground, (int32_t, const std::string&), (override));
    MOCK_METHOD(tagSDKERR, SetVirtualBackgroundMemory, (int32_t, const uint8_t*, uint32_t, uint32_t),
                (override));
    MOCK_METHOD(tagSDKERR, SetAudioVqeModel, (int32_t), (override));
    MOCK_METHOD(int32_t, GetVideoRenderMode, (), (override));
    MOCK_METHOD(tagSDKERR, SetExtCaptureInput, (const ExtVideoFrameInfo&), (override));
    MOCK_METHOD(tagSDKERR, EnableLocalAudio, (QVOSDK::tagAudioIOType, bool), (override));
    MOCK_METHOD(tagSDKERR, EnableSaveTempAudioRecordFile, (bool, int32_t), (override));
    MOCK_METHOD(tagSDKERR, OpenAudioPreview, (uint32_t*), (override));
    MOCK_METHOD(tagSDKERR, StopAudioPreview, (uint32_t), (override));
    MOCK_METHOD(tagSDKERR, SetMicAutoVolume, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetMicPermission, (bool), (override));
    MOCK_METHOD(tagSDKERR, EnableAudioModel, (const std::string&, int32_t), (override));
    MOCK_METHOD(void, SetAudioRouteMode, (uint32_t), (override));
    MOCK_METHOD(void, SetVideoPreview, (QvoWindowHandle), (override));
    MOCK_METHOD(tagSDKERR, SetExternalVideoCapture, (bool), (override));
    MOCK_METHOD(tagSDKERR, SupportMaxStream, (bool), (override));
    MOCK_METHOD(tagSDKERR, StartPlayFile, (int32_t, const std::string&, int32_t*, bool), (override));
    MOCK_METHOD(tagSDKERR, StopPlayFile, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, GetUlxSoundDeviceType, (uint32_t, const std::string&, int32_t*), (override));
    MOCK_METHOD(tagSDKERR, SetUlxDeviceTypeQueryEnable, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetOriginalSoundParams, (bool, bool), (override));
    MOCK_METHOD(void, SetUlxMediaConfig, (const std::string&), (override));
    MOCK_METHOD(tagSDKERR, ControlVoiceprintRecord, (QVOSDK::tagVoiceprintRecordState), (override));
    MOCK_METHOD(tagSDKERR, SaveVoiceprintRecordFile, (bool), (override));
    MOCK_METHOD(tagSDKERR, RegisterVoiceprint, (const QVOSDK::tagVoiceprintFeature*), (override));
    MOCK_METHOD(tagSDKERR, EnablePnr, (bool), (override));
    MOCK_METHOD(tagSDKERR, SetVoicePnrDetect, (int32_t), (override));
    MOCK_METHOD(tagSDKERR, EnablePnrCluster, (bool, const QVOSDK::tagPnrClusterInfo*), (override));
    MOCK_METHOD(tagSDKERR, SetBypassSystemAPOS, (), (override));
    MOCK_METHOD(tagSDKERR, SetNoiseReductionCapablility, (const QVOSDK::tagNoiseReductioCapabilityInfo*),
                (override));
    MOCK_METHOD(void, SaveVirtualBackgroundProcessAbilityToDB, (), (override));
};

/// Gives the device manager a mock in place of a media engine.
class DeviceManagerPeer {
public:
    using Policy = testing::NiceMock<MockPolicy>;

    /// Initialises the device manager, as the library's start does.
    static Policy& Install() {
        DeviceManager::GetInstance().Init();
        auto policy = std::make_unique<Policy>();
        Policy& installed = *policy;
        DeviceManager::GetInstance().m_devicePolicy = std::move(policy);
        return installed;
    }
    static void Remove() { DeviceManager::GetInstance().m_devicePolicy = nullptr; }
    /// Makes the mock count as the RTC engine's policy, so that the next request changes to the NMX engine's.
    static void PretendRtc() { DeviceManager::GetInstance().m_currentPolicy = DeviceManager::POLICY_RTC; }
};
