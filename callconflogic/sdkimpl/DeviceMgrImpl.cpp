#include "qvo/service/device_mgr.h"

#include <vector>

#include "devicemgr/DeviceManager.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/Bounded.h"
#include "util/LogValues.h"

namespace qvoconflogic {

using Impl = ConfSDKInterfaceImpl;

class DeviceMgrImpl final : public IDeviceMgr {
public:
    void SetConfDeviceResultCallback(QVOSDK::IQvoConfDeviceResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetConfDeviceNotifyCallback(QVOSDK::IQvoConfDeviceNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfDeviceResultCallback(QVOSDK::IQvoPrivateConfDeviceResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfDeviceNotifyCallback(QVOSDK::IQvoPrivateConfDeviceNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateE2EENotifyCallback(QVOSDK::IQvoPrivateE2EENotifyCallback* callback) override {
        LOG(Info) << "set PrivateE2EENotifyCallback:" << static_cast<void*>(callback);
        UIDispatcher::GetInstance().E2EESlot().Set(callback);
    }

    QVOSDK::tagAlgoAbility GetAlgoAbility() override { return CallbackToQvosdkHelper::GetAlgoAbility(); }
    unsigned int GetSpeakerState() override { return DeviceManager::GetInstance().m_spkDetail.status; }
    int GetAudioState() override { return static_cast<int>(DeviceManager::GetInstance().GetAudioState()); }

    // Pictures

    int SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo* videoRenderInfo) override {
        QVO_REQUIRE(videoRenderInfo);
        LOG_VALUES(Info, videoRenderInfo->render, videoRenderInfo->orientation);
        return RunApi([&] { return Impl::SetRemoteVideoRender(*videoRenderInfo); });
    }
    int SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo* displayModeInfo) override {
        QVO_REQUIRE(displayModeInfo);
        return RunApi([&] { return Impl::SetVideoDisplayMode(*displayModeInfo); });
    }
    void SetVideoPreview(QvoWindowHandle view) override {
        RunApi([&] { Impl::SetVideoPreview(view); });
    }
    void SetCameraSharePreview(QvoWindowHandle render, unsigned int cameraIndex) override {
        RunApi([&] { Impl::SetCameraSharePreview(render, cameraIndex); });
    }

    // Sound

    int SetAudioMix(unsigned int enable) override {
        return RunApi([&] { return Impl::SetAudioMix(enable); });
    }
    int SetAudioFrameOutputFormat(const int16_t* samples, unsigned int count) override {
        QVO_REQUIRE(samples);
        return PostApi([samples = std::vector<int16_t>(samples, samples + count)] {
            Impl::SetAudioFrameOutputFormat(samples);
        });
    }
    int EnableSendShareAudioMixData(unsigned int enable) override {
        return RunApi([&] { return Impl::EnableSendShareAudioMixData(enable); });
    }
    tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType type, unsigned int enable) override {
        return RunApi([&] { return Impl::EnableLocalAudio(type, enable); });
    }
    tagSDKERR SetDisconnectAudioConfig(unsigned int value) override {
        return RunApi([&] { return Impl::SetDisconnectAudioConfig(value); });
    }
    tagSDKERR SetAudioState(QVOSDK::tagAudioState audioState) override {
        return RunApi([&] { return Impl::SetAudioStateOnly(audioState); });
    }
    tagSDKERR SetAudioConnectState(QVOSDK::tagAudioState audioState) override {
        return RunApi([&] { return Impl::SetAudioState(audioState); });
    }
    void SetSampleTraceFilePath(char* path) override {
        if (path) RunApi([&] { Impl::SetSampleTraceFilePath(path); });
    }
    tagSDKERR EnableSaveTempAudioRecordFile(unsigned int enable, QVOSDK::tagHookAudioLevel level) override {
        return RunApi([&] { return Impl::EnableSaveTempAudioRecordFile(enable, level); });
    }
    void SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) override {
        RunApi([&] { Impl::SetAudioRouteMode(mode); });
    }
    int OpenSystemMic(unsigned int isOpen) override {
        return RunApi([&] { return Impl::OpenSystemMic(isOpen); });
    }
    int SetAudioRawDataOutputConfig(unsigned int enable) override {
        constexpr int kDuration = 10;
        return RunApi([&] { return Impl::SetAudioRecordState(enable, kDuration); });
    }
    int SetAudioRawDataOutputConfigEx(QVOSDK::tagRawAudioFrameSubscribeInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return Impl::SetAudioRecordState(info->enable, info->period); });
    }
    int MuteSystemSpeaker(unsigned int mute) override {
        return RunApi([&] { return Impl::MuteSystemSpeaker(mute); });
    }
    int GetSystemSpeakerMute(unsigned int* isMute) override {
        QVO_REQUIRE(isMute);
        return RunApi([&] { return Impl::GetSystemSpeakerMute(isMute); });
    }
    int GetSystemMicrophoneMute(unsigned int* isMute) override {
        QVO_REQUIRE(isMute);
        return RunApi([&] { return Impl::GetSystemMicrophoneMute(isMute); });
    }
    int GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return Impl::GetAppVolumeInfo(info); });
    }

    // Encryption

    tagSDKERR EnableE2EE(unsigned int enable) override {
        return RunApi([&] { return Impl::EnableE2EE(enable); });
    }
    tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) override {
        return RunApi([&] { return Impl::SetE2EEConfig(Bounded(config)); });
    }

    // Voiceprints and noise reduction

    int ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) override {
        return RunApi([&] { return Impl::ControlVoiceprintRecord(state); });
    }
    int SaveVoiceprintRecordFile(unsigned int save) override {
        return RunApi([&] { return Impl::SaveVoiceprintRecordFile(save); });
    }
    int RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) override {
        QVO_REQUIRE(feature);
        return RunApi([&] { return Impl::RegisterVoiceprint(feature); });
    }
    int SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return Impl::SetNoiseReductionCapablility(info); });
    }
    int SetVoiceprintFilePath(const char* path) override {
        QVO_REQUIRE(path);
        return RunApi([&] { return Impl::SetVoiceprintFilePath(path); });
    }
    int EnablePnr(unsigned int enable) override {
        return RunApi([&] { return Impl::EnablePnr(enable); });
    }
    int EnablePnrDetect(unsigned int enable) override {
        return RunApi([&] { return Impl::EnablePnrDetect(enable); });
    }
    int EnablePnrCluster(unsigned int enable, const QVOSDK::tagPnrClusterInfo* info) override {
        return RunApi([&] { return Impl::EnablePnrCluster(enable, info); });
    }

    int SetCpuLevel(tagCPU_LEVEL level) override {
        return RunApi([&] { return Impl::SetCpuLevel(level); });
    }
};

IDeviceMgr& DeviceMgrObject() {
    static DeviceMgrImpl object;
    return object;
}

}  // namespace qvoconflogic
