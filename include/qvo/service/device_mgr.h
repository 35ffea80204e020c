#pragma once

// Devices, the processing of sound, voiceprints and encryption of media. IConfService::GetDeviceMgr hands it
// out.

#include "qvo/capi/init_records.h"
#include "qvo/sdk/device_callbacks.h"
#include "qvo/sdk/quality_records.h"

namespace qvoconflogic {

class IDeviceMgr {
public:
    /// The objects stay the application's; null removes one. When a setter returns, the old object is no
    /// longer called.
    virtual void SetConfDeviceResultCallback(QVOSDK::IQvoConfDeviceResultCallback* callback) = 0;
    /// Before it returns, the new object hears what became of the virtual background while there was none.
    virtual void SetConfDeviceNotifyCallback(QVOSDK::IQvoConfDeviceNotifyCallback* callback) = 0;
    virtual void SetPrivateConfDeviceResultCallback(
        QVOSDK::IQvoPrivateConfDeviceResultCallback* callback) = 0;
    virtual void SetPrivateConfDeviceNotifyCallback(
        QVOSDK::IQvoPrivateConfDeviceNotifyCallback* callback) = 0;
    virtual void SetPrivateE2EENotifyCallback(QVOSDK::IQvoPrivateE2EENotifyCallback* callback) = 0;

    /// These three do not wait. Until they are known, all bits of the first two are set.
    virtual QVOSDK::tagAlgoAbility GetAlgoAbility() = 0;
    virtual unsigned int GetSpeakerState() = 0;
    virtual int GetAudioState() = 0;

    /// Only the orientation counts: how the pictures of others are turned. Without an effect on the second
    /// media engine.
    virtual int SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo* videoRenderInfo) = 0;
    /// Like qvo_conf_set_video_render.
    virtual int SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo* displayModeInfo) = 0;

    /// Like qvo_conf_set_audio_mix.
    virtual int SetAudioMix(unsigned int enable) = 0;
    /// Sends these 16-bit samples as own sound; they are copied, and the call does not wait.
    /// They have one channel and the sample rate that OnStartAudioMixResult tells, also while
    /// qvo_media_set_external_audio_capture is on. Without an effect on the second media engine.
    virtual int SetAudioFrameOutputFormat(const int16_t* samples, unsigned int count) = 0;
    /// Kept, without effect: returns 0.
    virtual int EnableSendShareAudioMixData(unsigned int enable) = 0;
    /// With 0 nobody hears the user, or he hears nobody, also while microphone and speaker are told as open.
    /// It stays so in later conferences, until it is 1 again.
    virtual tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType type, unsigned int enable) = 0;
    /// Only keeps the value, for IConfMgr::GetDisconnectAudioConfig.
    virtual tagSDKERR SetDisconnectAudioConfig(unsigned int value) = 0;
    /// Only keeps the state and tells the others in the conference; the next one also closes or opens the
    /// devices.
    virtual tagSDKERR SetAudioState(QVOSDK::tagAudioState audioState) = 0;
    /// Answered by OnAudioStateChanged. Outside a conference the state is for this user's next, although
    /// disconnecting returns SDKERR_NOT_IN_CALL_OR_CONF. While the microphone cannot be closed, the sound
    /// stays connected.
    virtual tagSDKERR SetAudioConnectState(QVOSDK::tagAudioState audioState) = 0;
    /// Kept, without effect.
    virtual void SetSampleTraceFilePath(char* path) = 0;
    virtual tagSDKERR EnableSaveTempAudioRecordFile(unsigned int enable, QVOSDK::tagHookAudioLevel level) = 0;

    /// Encrypts media with the registered IQvoPrivateE2EENotifyCallback, or with a library. The conference
    /// decides whether it is encrypted: while this is on, joining one that is not fails with
    /// SDKERR_E2EE_SELF_TEST, and so does every one on the second media engine, which encrypts nothing.
    virtual tagSDKERR EnableE2EE(unsigned int enable) = 0;
    virtual tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) = 0;

    virtual void SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) = 0;
    /// Only hands the window to the media engine: a preview begins with qvo_conf_set_video_window.
    virtual void SetVideoPreview(QvoWindowHandle view) = 0;
    /// Shows the picture of a camera before it is shared, until the window is 0.
    virtual void SetCameraSharePreview(QvoWindowHandle render, unsigned int cameraIndex) = 0;
    /// Answered by OnSysMicIsMutedNotify, unless it is so already.
    virtual int OpenSystemMic(unsigned int isOpen) = 0;

    /// OnVoiceprintRecordNotify tells of the recording. Nothing is recorded in conferences on the second
    /// media engine, although it returns 0.
    virtual int ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) = 0;
    virtual int SaveVoiceprintRecordFile(unsigned int save) = 0;
    virtual int RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) = 0;
    /// In conferences on the first media engine, answered by OnCloudAINoiseReductionNotify, or for type 3 by
    /// OnCloudPNRNoiseReductionNotify, which also tells, with `operate` 1, that another type has ended that.
    /// Without an effect on the second one.
    virtual int SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) = 0;
    virtual int SetVoiceprintFilePath(const char* path) = 0;
    /// Noise reduction that knows the user's voice. Not in conferences on the second media engine.
    virtual int EnablePnr(unsigned int enable) = 0;
    /// OnPnrDetectSpeechDistortionNotify tells when EnablePnr distorts the voice. 0 does not end that.
    virtual int EnablePnrDetect(unsigned int enable) = 0;
    virtual int EnablePnrCluster(unsigned int enable, const QVOSDK::tagPnrClusterInfo* info) = 0;

    virtual int SetCpuLevel(tagCPU_LEVEL level) = 0;
    /// Hands the conference's mixed sound to OnAudioFrameNotify, every 10 milliseconds or as the record says.
    /// Without an effect in conferences on the second media engine. Ends when a host sends the user back to
    /// the waiting room or moves him to the audience: ask again after that.
    virtual int SetAudioRawDataOutputConfig(unsigned int enable) = 0;
    virtual int SetAudioRawDataOutputConfigEx(QVOSDK::tagRawAudioFrameSubscribeInfo* info) = 0;

    /// Answered by OnSysSpkIsMutedNotify, unless it is so already.
    virtual int MuteSystemSpeaker(unsigned int mute) = 0;
    virtual int GetSystemSpeakerMute(unsigned int* isMute) = 0;
    virtual int GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) = 0;
    virtual int GetSystemMicrophoneMute(unsigned int* isMute) = 0;

protected:
    ~IDeviceMgr() = default;
};

}  // namespace qvoconflogic
