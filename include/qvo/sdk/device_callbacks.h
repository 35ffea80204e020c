#pragma once

// What the application learns about its devices and the media that goes through them.
//
// Derive from an interface, override what you need and register the object with IDeviceMgr. All methods are
// called on the library's logic thread except those of IQvoPrivateE2EENotifyCallback. What a pointer leads to
// is valid during the call only. The object stays yours; register null before you delete it.

#include "qvo/result_codes.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/frame_records.h"

namespace QVOSDK {

enum tagAudioState : uint32_t;
struct tagPoorNetWorkQualityInfo;

class IQvoConfDeviceResultCallback {
protected:
    ~IQvoConfDeviceResultCallback() = default;
};

class IQvoConfDeviceNotifyCallback {
public:
    /// A tagCameraState. These states also come on entering a conference, whether or not they have changed.
    virtual void OnCameraStateNotify(unsigned int /*state*/) {}
    virtual void OnMicStateNotify(int /*isOpen*/) {}
    virtual void OnAudioStateChanged(tagAudioState) {}
    virtual void OnSpeakerStateNotify(int /*isOpen*/) {}

    /// A device came, went or was chosen. "Attributes" changed when only what is known about the devices did.
    virtual void OnCameraDevicesChanged(tagCameraDeviceInfo*) {}
    virtual void OnMicDevicesChanged(tagMicDeviceInfo*) {}
    virtual void OnMicDevicesAttributesChanged(tagMicDeviceInfo*) {}
    /// Also called when this object is registered.
    virtual void OnAlgoAbilityChanged(tagAlgoAbility) {}
    virtual void OnSpeakerDevicesChanged(tagSpkDeviceInfo*) {}
    virtual void OnSpeakerDevicesAttributesChanged(tagSpkDeviceInfo*) {}

    virtual void OnDevicesHowlStatusNotify(unsigned int /*status*/) {}
    virtual void OnSysMicIsMutedNotify(unsigned int /*isMuted*/) {}
    virtual void OnSysSpkIsMutedNotify(unsigned int /*isMuted*/) {}
    /// Levels from 0 to 10 come while a microphone test or a sound file runs, and the microphone's also in
    /// conferences on the first media engine.
    virtual void OnMicInputLevelChanged(unsigned int /*level*/) {}
    virtual void OnSpkOutputLevelChanged(unsigned int /*level*/) {}
    /// The user speaks into a muted microphone.
    virtual void OnVoiceDetectNotify() {}
    virtual void OnReservedNotify() {}  ///< never called

    /// Never called.
    virtual void OnLowNetQualityNotify(unsigned int /*level*/) {}
    virtual void OnPoorNetworkQualityInfoNotify(const tagPoorNetWorkQualityInfo*) {}
    /// Never called.
    virtual void OnGetDataConfQosInfoNotify() {}
    /// Never called.
    virtual void OnNetJitterTMMBRNotify(unsigned int /*level*/) {}

    /// Never called.
    virtual void OnCameraStartErrorNotify(unsigned int /*errorType*/) {}
    virtual void OnCameraStartErrorNotifyEx(const tagCameraStartErrorInfo*) {}
    /// What qvo_media_start_camera_check has found wrong. OnFirstVideoFrameNotify tells that a camera works.
    virtual void OnCameraCheckNotify(const tagCameraStartErrorInfo*) {}
    virtual void OnCameraStartResult(tagCameraStartErrorType) {}
    /// Never called.
    virtual void OnCheckCameraStateNotify(tagCameraStartErrorType) {}
    virtual void OnAudioDeviceSysApiErrorNotify(const tagAudioDeviceSysApiErrorInfo*) {}
    /// Never called.
    virtual void OnCPUUsageTooHighNotify(unsigned int /*usage*/) {}

    /// Despite its name it also tells that the virtual background is ready.
    virtual void OnVirtualBackgroundErrorNotify(tagBgTypeErr) {}
    virtual void OnCloudVirtualBackgroundErrorNotify(const tagMediaCapControlResult*) {}
    virtual void OnCloudAINoiseReductionNotify(const tagMediaCapControlResult*) {}
    virtual void OnCloudPNRNoiseReductionNotify(const tagMediaCapControlResult*) {}

    /// The conference's mixed sound, after IDeviceMgr::SetAudioRawDataOutputConfig.
    virtual void OnAudioFrameNotify(tagAudioFrameData*) {}
    virtual void OnStopPlayAudioFileNotify(int /*playHandle*/) {}
    virtual void OnVoiceprintRecordNotify(const tagVoiceprintRecordResult*) {}
    virtual void OnPnrDetectSpeechDistortionNotify(const tagPnrDamageInfo*) {}
    virtual void OnPnrDamageVqmNotify(const char* /*text*/) {}
    virtual void OnDeviceVolumeChanged(const tagDeviceVolumeInfo*) {}
    virtual void OnAppVolumeChanged(const tagDeviceVolumeInfo*) {}

    /// Whether a device that was open before the sound was disconnected could be opened again.
    virtual void OnRestoreSpkOpenNotify(tagSDKERR) {}
    virtual void OnRestoreMicOpenNotify(tagSDKERR) {}
    /// Devices keep coming and going, as with a loose plug. At most once a conference.
    virtual void OnMicDevicesSizeQuickChange() {}
    virtual void OnSpkDevicesSizeQuickChange() {}
    virtual void OnAudioInterruptNotify(const tagQvoAudioInterruptSTRU*) {}
    virtual void OnAudioStartPlayResult(tagSDKERR, const char* /*message*/) {}

    /// Never called.
    virtual void OnCPUAutoControlNotify(unsigned int /*cpuUsage*/, tagCPUAutoCtrlResult) {}
    virtual void OnSuperResolutionStateChangedNotify(unsigned int /*isEnabled*/) {}
    /// The own picture appears. Not on the second media engine.
    virtual void OnFirstVideoFrameNotify(unsigned int /*isPreview*/) {}
    /// The network's proxy refuses the connection or the password.
    virtual void OnNetworkProxyErrorNotify() {}

protected:
    ~IQvoConfDeviceNotifyCallback() = default;
};

class IQvoPrivateConfDeviceResultCallback {
protected:
    ~IQvoPrivateConfDeviceResultCallback() = default;
};

class IQvoPrivateConfDeviceNotifyCallback {
public:
    /// Never called.
    virtual void OnTqWorkspacePluginVersionChanged(tagTqWorkspacePluginVersion*) {}
    /// Never called.
    virtual void OnWinDesktopTypeChanged(tagWinClientType) {}

protected:
    ~IQvoPrivateConfDeviceNotifyCallback() = default;
};

/// Encrypts and decrypts each media packet in place. Called at once on the media engine's threads, so be
/// quick and do not wait for the library. An object that is replaced in such a call may still be in use by
/// other threads: delete it later.
class IQvoPrivateE2EENotifyCallback {
public:
    virtual void OnE2EEAudioEncryptNotify(tagMediaFrameBuffer*) {}
    virtual void OnE2EEAudioDecryptNotify(tagMediaFrameBuffer*) {}
    virtual void OnE2EEVideoEncryptNotify(tagMediaFrameBuffer*) {}
    virtual void OnE2EEVideoDecryptNotify(tagMediaFrameBuffer*) {}

protected:
    ~IQvoPrivateE2EENotifyCallback() = default;
};

}  // namespace QVOSDK
