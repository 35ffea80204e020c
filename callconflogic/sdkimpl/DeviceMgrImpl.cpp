// Devices, as the service object offers them.

#include "qvo/service/device_mgr.h"

#include <vector>

#include "devicemgr/DeviceManager.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "sdkimpl/TellNewObject.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"
#include "util/Bounded.h"
#include "util/LogValues.h"

namespace qvoconflogic {
// Offers cameras, sound, encryption and voiceprints to the application. Callbacks are stored in
// UIDispatcher, and nearly all commands go to ConfSDKInterfaceImpl through RunApi, whose result
// the caller gets back. Three getters read state directly, and the audio samples are posted. Calls
// that switch the microphone off are wrapped in ClosingIf, which is told what kind of closing it
// is.
class DeviceMgrImpl final : public IDeviceMgr {
public:
    void SetConfDeviceResultCallback(QVOSDK::IQvoConfDeviceResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetConfDeviceNotifyCallback(QVOSDK::IQvoConfDeviceNotifyCallback* callback) override {
        // Unlike the other setters here, this one also has RepeatDevices tell the new object about
        // the devices, so it need not wait for the next change.
        SetAndTell<&RepeatDevices>(callback);
    }
    void SetPrivateConfDeviceResultCallback(QVOSDK::IQvoPrivateConfDeviceResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfDeviceNotifyCallback(QVOSDK::IQvoPrivateConfDeviceNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateE2EENotifyCallback(QVOSDK::IQvoPrivateE2EENotifyCallback* callback) override {
        LOG(Info) << "set PrivateE2EENotifyCallback:" << static_cast<void*>(callback);
        // Uses a slot of its own, reached by name, where the other setters let the callback's type
        // choose.
        UIDispatcher::GetInstance().E2EESlot().Set(callback);
    }

    // This and the next two getters run on the caller's thread without RunApi, so they do not wait
    // for other work, and two of them called in a row may see different moments.
    QVOSDK::tagAlgoAbility GetAlgoAbility() override { return CallbackToQvosdkHelper::GetAlgoAbility(); }
    unsigned int GetSpeakerState() override { return DeviceManager::GetInstance().m_spkDetail.status; }
    int GetAudioState() override { return static_cast<int>(DeviceManager::GetInstance().GetAudioState()); }

    // Pictures

    int SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo* videoRenderInfo) override {
        QVO_REQUIRE(videoRenderInfo);
        // Must stay below the null check, because it reads two fields of the record for the log.
        LOG_VALUES(Info, videoRenderInfo->render, videoRenderInfo->orientation);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetRemoteVideoRender(*videoRenderInfo); });
    }
    int SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo* displayModeInfo) override {
        QVO_REQUIRE(displayModeInfo);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoDisplayMode(*displayModeInfo); });
    }
    void SetVideoPreview(QvoWindowHandle view) override {
        RunApi([&] { ConfSDKInterfaceImpl::SetVideoPreview(view); });
    }
    void SetCameraSharePreview(QvoWindowHandle render, unsigned int cameraIndex) override {
        RunApi([&] { ConfSDKInterfaceImpl::SetCameraSharePreview(render, cameraIndex); });
    }

    // Sound

    int SetAudioMix(unsigned int enable) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioMix(enable); });
    }
    int SetAudioFrameOutputFormat(const int16_t* samples, unsigned int count) override {
        QVO_REQUIRE(samples);
        // The samples are copied before posting, so the caller may reuse its buffer as soon as
        // this method returns. The count is in samples and not in bytes: 480 copies 960 bytes,
        // from samples[0] to samples[479]. A count of 0 posts an empty vector. The buffer must
        // hold at least count samples, which cannot be checked here.
        return PostApi([samples = std::vector<int16_t>(samples, samples + count)] {
            ConfSDKInterfaceImpl::SetAudioFrameOutputFormat(samples);
        });
    }
    int EnableSendShareAudioMixData(unsigned int enable) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::EnableSendShareAudioMixData(enable); });
    }
    tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType type, unsigned int enable) override {
        // True when the call switches off anything but the output alone. With enable 0,
        // AUDIO_IO_OUTPUT gives false and every other type gives true; with enable 1 it is false
        // for all types.
        const bool isMicOff = !enable && type != QVOSDK::AUDIO_IO_OUTPUT;
        return RunApi(ClosingIf(isMicOff, Closes::Voice,
                                [&] { return ConfSDKInterfaceImpl::EnableLocalAudio(type, enable); }));
    }
    tagSDKERR SetDisconnectAudioConfig(unsigned int value) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetDisconnectAudioConfig(value); });
    }
    tagSDKERR SetAudioState(QVOSDK::tagAudioState audioState) override {
        // Calls SetAudioStateOnly, while SetAudioConnectState below calls the function named
        // SetAudioState. The names cross, so take care not to swap them; only the method below is
        // treated as a closing of the microphone.
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioStateOnly(audioState); });
    }
    tagSDKERR SetAudioConnectState(QVOSDK::tagAudioState audioState) override {
        // Only the change to the disconnected state counts as closing, and as MicForNow, where
        // switching the microphone off counts as Voice. Other states pass through ClosingIf with a
        // false condition.
        const bool isOff = audioState == QVOSDK::AUDIO_STATE_DISCONNECTED;
        return RunApi(ClosingIf(isOff, Closes::MicForNow,
                                [&] { return ConfSDKInterfaceImpl::SetAudioState(audioState); }));
    }
    // A null path is ignored without an error, since the method returns nothing.
    void SetSampleTraceFilePath(char* path) override {
        if (path) RunApi([&] { ConfSDKInterfaceImpl::SetSampleTraceFilePath(path); });
    }
    tagSDKERR EnableSaveTempAudioRecordFile(unsigned int enable, QVOSDK::tagHookAudioLevel level) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::EnableSaveTempAudioRecordFile(enable, level); });
    }
    void SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) override {
        RunApi([&] { ConfSDKInterfaceImpl::SetAudioRouteMode(mode); });
    }
    int OpenSystemMic(unsigned int isOpen) override {
        // Opening and closing share this one call; only isOpen 0 makes it a closing of the voice.
        return RunApi(
            ClosingIf(!isOpen, Closes::Voice, [&] { return ConfSDKInterfaceImpl::OpenSystemMic(isOpen); }));
    }
    int SetAudioRawDataOutputConfig(unsigned int enable) override {
        // Takes the place that info->period has in the Ex method below, so this call equals that
        // one with a period of 10.
        constexpr int kDuration = 10;
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioRecordState(enable, kDuration); });
    }
    int SetAudioRawDataOutputConfigEx(QVOSDK::tagRawAudioFrameSubscribeInfo* info) override {
        QVO_REQUIRE(info);
        // Both fields are read inside RunApi, so the record must not change until this method
        // returns.
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioRecordState(info->enable, info->period); });
    }
    int MuteSystemSpeaker(unsigned int mute) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::MuteSystemSpeaker(mute); });
    }
    // The answer is written through isMute and the return value is only the result of the call, so
    // the caller should check the result before using the flag.
    int GetSystemSpeakerMute(unsigned int* isMute) override {
        QVO_REQUIRE(isMute);
        return RunApi([&] { return ConfSDKInterfaceImpl::GetSystemSpeakerMute(isMute); });
    }
    int GetSystemMicrophoneMute(unsigned int* isMute) override {
        QVO_REQUIRE(isMute);
        return RunApi([&] { return ConfSDKInterfaceImpl::GetSystemMicrophoneMute(isMute); });
    }
    int GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return ConfSDKInterfaceImpl::GetAppVolumeInfo(info); });
    }

    // Encryption

    tagSDKERR EnableE2EE(unsigned int enable) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::EnableE2EE(enable); });
    }
    tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) override {
        // The configuration goes through Bounded before it is passed on, and this happens inside
        // the lambda, so the caller's record is read while RunApi runs.
        return RunApi([&] { return ConfSDKInterfaceImpl::SetE2EEConfig(Bounded(config)); });
    }

    // Voiceprints and noise reduction

    int ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::ControlVoiceprintRecord(state); });
    }
    int SaveVoiceprintRecordFile(unsigned int save) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SaveVoiceprintRecordFile(save); });
    }
    int RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) override {
        QVO_REQUIRE(feature);
        // The pointer itself is passed on and nothing is copied here, so the feature data must
        // stay valid until this method returns.
        return RunApi([&] { return ConfSDKInterfaceImpl::RegisterVoiceprint(feature); });
    }
    int SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetNoiseReductionCapablility(info); });
    }
    int SetVoiceprintFilePath(const char* path) override {
        QVO_REQUIRE(path);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetVoiceprintFilePath(path); });
    }
    int EnablePnr(unsigned int enable) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::EnablePnr(enable); });
    }
    int EnablePnrDetect(unsigned int enable) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::EnablePnrDetect(enable); });
    }
    int EnablePnrCluster(unsigned int enable, const QVOSDK::tagPnrClusterInfo* info) override {
        // Enable and info travel together in one call, so the cluster settings cannot be changed
        // here without also stating whether clustering is on.
        return RunApi([&] { return ConfSDKInterfaceImpl::EnablePnrCluster(enable, info); });
    }

    int SetCpuLevel(tagCPU_LEVEL level) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetCpuLevel(level); });
    }
};

// Built at the first request and never replaced, so the pointer given out by the service object
// stays the same.
IDeviceMgr& DeviceMgrObject() {
    static DeviceMgrImpl object;
    return object;
}

}  // namespace qvoconflogic
