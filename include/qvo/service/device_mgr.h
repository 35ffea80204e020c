#pragma once

// Devices, processing of sound, voiceprints, and encryption of media. IConfService::GetDeviceMgr returns this
// interface.

#include "qvo/capi/init_records.h"
#include "qvo/sdk/device_callbacks.h"
#include "qvo/sdk/quality_records.h"

namespace qvoconflogic {

class IDeviceMgr {
public:
    /// The library does not delete these objects; null removes one. When a setter has returned, the old
    /// object is not called any more.
    virtual void SetConfDeviceResultCallback(QVOSDK::IQvoConfDeviceResultCallback* callback) = 0;
    /// Before it returns, the new object is told the last state of the virtual background, if no object has
    /// been told yet.
    virtual void SetConfDeviceNotifyCallback(QVOSDK::IQvoConfDeviceNotifyCallback* callback) = 0;
    virtual void SetPrivateConfDeviceResultCallback(
        QVOSDK::IQvoPrivateConfDeviceResultCallback* callback) = 0;
    virtual void SetPrivateConfDeviceNotifyCallback(
        QVOSDK::IQvoPrivateConfDeviceNotifyCallback* callback) = 0;
    virtual void SetPrivateE2EENotifyCallback(QVOSDK::IQvoPrivateE2EENotifyCallback* callback) = 0;

    /// This method and the next two do not wait. Until the state is known, the first two return 0xFFFFFFFF.
    virtual QVOSDK::tagAlgoAbility GetAlgoAbility() = 0;
    virtual unsigned int GetSpeakerState() = 0;
    virtual int GetAudioState() = 0;

    /// Turns the pictures of other participants. Only the field for the orientation is used. Has no effect on
    /// the second media engine.
    virtual int SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo* videoRenderInfo) = 0;
    /// Does the same as qvo_conf_set_video_render.
    virtual int SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo* displayModeInfo) = 0;

    /// Does the same as qvo_conf_set_audio_mix.
    virtual int SetAudioMix(unsigned int enable) = 0;
    /// Sends these 16-bit samples as the user's sound. They have one channel, and the sample rate that
    /// OnStartAudioMixResult tells, even while qvo_media_set_external_audio_capture is on. The samples are
    /// copied, and the call does not wait. Has no effect on the second media engine.
    virtual int SetAudioFrameOutputFormat(const int16_t* samples, unsigned int count) = 0;
    /// Has no effect: returns 0.
    virtual int EnableSendShareAudioMixData(unsigned int enable) = 0;
    /// With `enable` 0 the library sends no sound of the user, or plays no sound of the others, even while
    /// microphone and speaker are reported as open. This also holds for later conferences, until it is set to
    /// 1 again.
    virtual tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType type, unsigned int enable) = 0;
    /// Only stores the value, for IConfMgr::GetDisconnectAudioConfig.
    virtual tagSDKERR SetDisconnectAudioConfig(unsigned int value) = 0;
    /// Only stores the state and tells it to the other participants. SetAudioConnectState also closes or
    /// opens the devices.
    virtual tagSDKERR SetAudioState(QVOSDK::tagAudioState audioState) = 0;
    /// Connects the computer's sound to the conference or disconnects it. Answered by OnAudioStateChanged.
    ///
    /// Outside of a conference the state holds for the user's next one, although disconnecting returns
    /// SDKERR_NOT_IN_CALL_OR_CONF. If the microphone cannot be closed, the sound stays connected.
    virtual tagSDKERR SetAudioConnectState(QVOSDK::tagAudioState audioState) = 0;
    /// Has no effect.
    virtual void SetSampleTraceFilePath(char* path) = 0;
    virtual tagSDKERR EnableSaveTempAudioRecordFile(unsigned int enable, QVOSDK::tagHookAudioLevel level) = 0;

    /// Encrypts media from end to end, with the registered IQvoPrivateE2EENotifyCallback or with a library.
    ///
    /// The conference decides whether it is encrypted. While this is on, joining a conference that is not
    /// encrypted fails with SDKERR_E2EE_SELF_TEST. So does joining any conference on the second media engine,
    /// which cannot encrypt.
    ///
    /// This covers sound, videos, and what the user shares where the media engine carries the shares. A data
    /// conference sends shares without encryption. So while this is on, the user can share nothing there:
    /// - Starting a screen, window, camera or whiteboard is answered with SDKERR_SHARE_NOT_ENCRYPTED.
    /// - Switching this on ends a share that runs, with DATA_SHARE_STOP_NOT_ENCRYPTED.
    ///
    /// Chat is never covered. In a data conference, neither is what the user draws on a participant's share,
    /// or types there by remote control.
    ///
    /// If the functions fail their test, an error is returned. Encryption that was on before stays on.
    virtual tagSDKERR EnableE2EE(unsigned int enable) = 0;  ///< 0 is refused in an encrypted conference
    virtual tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) = 0;

    virtual void SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) = 0;
    /// Only passes the window to the media engine. To show the user's own picture before a conference, call
    /// qvo_conf_set_video_window.
    virtual void SetVideoPreview(QvoWindowHandle view) = 0;
    /// Shows a camera's picture in this window before the camera is shared. The window 0 ends it.
    virtual void SetCameraSharePreview(QvoWindowHandle render, unsigned int cameraIndex) = 0;
    /// Answered by OnSysMicIsMutedNotify, unless nothing changes.
    virtual int OpenSystemMic(unsigned int isOpen) = 0;

    /// Starts or ends recording the user's voice. OnVoiceprintRecordNotify reports the result. In conferences
    /// on the second media engine nothing is recorded, although this returns 0.
    virtual int ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) = 0;
    virtual int SaveVoiceprintRecordFile(unsigned int save) = 0;
    virtual int RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) = 0;
    /// Lets the media server reduce noise. It works only in conferences on the first media engine. Answered
    /// by OnCloudAINoiseReductionNotify, or for type 3 by OnCloudPNRNoiseReductionNotify. That one also
    /// comes, with `operate` 1, when another type has replaced type 3. The types are 0 (off), 2 and 3.
    virtual int SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) = 0;
    virtual int SetVoiceprintFilePath(const char* path) = 0;
    /// Removes all sounds except the user's own voice. Has no effect in conferences on the second media
    /// engine.
    virtual int EnablePnr(unsigned int enable) = 0;
    /// With 1, OnPnrDetectSpeechDistortionNotify reports if EnablePnr distorts the voice. 0 does not end
    /// these reports. This method and the next have no effect in conferences on the second media engine.
    virtual int EnablePnrDetect(unsigned int enable) = 0;
    virtual int EnablePnrCluster(unsigned int enable, const QVOSDK::tagPnrClusterInfo* info) = 0;

    virtual int SetCpuLevel(tagCPU_LEVEL level) = 0;
    /// Delivers the conference's mixed sound to OnAudioFrameNotify, in pieces of 10 milliseconds; the next
    /// method takes another length. It has no effect in conferences on the second media engine. It ends when
    /// a host moves the user to the waiting room or to the audience: call it again after that.
    virtual int SetAudioRawDataOutputConfig(unsigned int enable) = 0;
    virtual int SetAudioRawDataOutputConfigEx(QVOSDK::tagRawAudioFrameSubscribeInfo* info) = 0;

    /// Answered by OnSysSpkIsMutedNotify, unless nothing changes.
    virtual int MuteSystemSpeaker(unsigned int mute) = 0;
    virtual int GetSystemSpeakerMute(unsigned int* isMute) = 0;
    virtual int GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) = 0;
    virtual int GetSystemMicrophoneMute(unsigned int* isMute) = 0;

protected:
    ~IDeviceMgr() = default;
};

}  // namespace qvoconflogic
