#pragma once

#include "devicemgr/EngineDevicePolicy.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/capi/interpret.h"
#include "rtcadaptor/RTCAdaptor.h"

/// Devices on the RTC engine, which has fewer functions. A request that it cannot fulfil is refused if the
/// user would notice the difference. Otherwise it is accepted without an effect.
class RTCDevicePolicy final : public EngineDevicePolicy<RTCAdaptor> {
public:
    tagSDKERR CreateRender(int32_t renderType, const VideoRenderSetting& setting) override;
    /// The engine reads the display type together with the orientation.
    tagSDKERR SetRemoteDisplayType(int32_t) override { return SDKERR_SUCCESS; }
    tagSDKERR SetLocalDisplayType(int32_t displayType) override;
    tagSDKERR SetDefaultCapture() override;
    tagSDKERR SetCamIndexForPreview(uint32_t index) override;
    tagSDKERR SetMicIndex(uint32_t index) override;
    tagSDKERR SetSpkIndex(uint32_t index) override;

    tagSDKERR StartRing(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                        bool isSpeakerCheck) override;
    tagSDKERR StartPlayFile(int32_t loopCount, const std::string& filePath, int32_t* playHandle,
                            bool isSpeakerCheck) override;
    tagSDKERR StopRing(int32_t playHandle) override;
    tagSDKERR StopPlayFile(int32_t playHandle) override;
    tagSDKERR OpenAudioPreview(uint32_t* sessionId) override;
    tagSDKERR StopAudioPreview(uint32_t sessionId) override;
    tagSDKERR SetMicPermission(bool hasPermission) override;

    tagSDKERR SetFaceBeauty(bool enable) override;
    tagSDKERR SetAudioTNR(int32_t level) override;
    tagSDKERR SetAudioMixState(bool enable, SampleRateFunc function, void* context) override;
    tagSDKERR SendAudioData(const int16_t* samples, uint32_t count) override;
    tagSDKERR SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                     int32_t corpVideoType, int32_t h265Enable) override;
    tagSDKERR SetEnableH265(const H265Config& config) override { return RTCAdaptor::SetEnableH265(config); }
    tagSDKERR GetAICapability(tagQvoAICapability* capability) override;
    /// Goes to the NMX engine, because only the media servers of its conferences can do this.
    tagSDKERR SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) override;

    // ---- Refused ----
    tagSDKERR GetCapture(uint32_t index, uint32_t* maxCap) override;
    tagSDKERR SetVirtualBackground(int32_t mode, const std::string&) override {
        return mode == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
    }
    tagSDKERR SetVirtualBackgroundMemory(int32_t, const uint8_t*, uint32_t, uint32_t) override {
        return SDKERR_FAILED;
    }
    tagQvoBgTypeErr GetBackgroudProcessResult() override { return QVO_BG_NOT_LOADED; }
    tagSDKERR SupportMaxStream(bool) override { return Unsupported(1); }

    // ---- Without an effect ----
    tagSDKERR SetBGMDetectSensitivity(int32_t) override { return SDKERR_SUCCESS; }
    tagSDKERR StartBGMDetect() override { return SDKERR_SUCCESS; }
    tagSDKERR StopBGMDetect() override { return SDKERR_SUCCESS; }
    tagSDKERR SetCamRotation(uint32_t, uint32_t) override { return SDKERR_SUCCESS; }
    tagSDKERR SetMicLevelTimer(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR SetSpkLevelTimer(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR SetBrighten(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR SetMusicMode(bool) override { return Unsupported(); }
    tagSDKERR SetPassHardWareParam(bool) override { return Unsupported(); }
    tagSDKERR SetAudioVqeModel(int32_t) override { return SDKERR_SUCCESS; }
    int32_t GetVideoRenderMode() override { return 0; }
    void SetAudioRouteMode(uint32_t) override {}
    tagSDKERR SetOriginalSoundParams(bool, bool) override { return SDKERR_SUCCESS; }
    void SetUlxMediaConfig(const std::string&) override { Unsupported(); }
    tagSDKERR GetUlxSoundDeviceType(uint32_t, const std::string&, int32_t* soundDeviceType) override {
        *soundDeviceType = QVO_SOUND_DEVICE_NONE;
        return SDKERR_SUCCESS;
    }
    tagSDKERR SetUlxDeviceTypeQueryEnable(bool) override { return Unsupported(); }
    tagSDKERR ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState) override { return SDKERR_SUCCESS; }
    tagSDKERR SaveVoiceprintRecordFile(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature*) override { return SDKERR_SUCCESS; }
    tagSDKERR EnablePnr(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR SetVoicePnrDetect(int32_t) override { return SDKERR_SUCCESS; }
    tagSDKERR EnablePnrCluster(bool, const QVOSDK::tagPnrClusterInfo*) override { return SDKERR_SUCCESS; }
    void SaveVirtualBackgroundProcessAbilityToDB() override {}

private:
    /// Logs with the caller's name that the engine cannot do this.
    static tagSDKERR Unsupported(tagSDKERR answer = SDKERR_SUCCESS,
                                 std::source_location where = std::source_location::current()) {
        LOG_AT(where, Info) << "RTC can not support.";
        return answer;
    }
    /// Reports the start of a sound now and its end later, because this engine does not report them.
    void ReportSound(const std::string& filePath, int32_t loopCount);
    void StartSoundEnd(uint64_t length);  ///< in milliseconds; 0 never ends
    void HandleSoundEnd();

    struct {
        std::string path;
        int32_t loopCount = 0;  ///< how often the file still has to play; 0: until it is stopped
    } m_tested;                 ///< the file that the test of the speaker plays
    LogicTimer m_soundEnd{"RTCDevicePolicy::ReportSound", [this] { HandleSoundEnd(); }};

    bool IsFrontCamera(uint32_t camIndex) const override { return camIndex == 1; }
    int32_t MirrorType(uint32_t camIndex) const override;
};
