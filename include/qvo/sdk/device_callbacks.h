#pragma once

// Reports about devices, and about the sound and pictures that go through them.
//
// Derive from an interface, override what you need, and register the object with IDeviceMgr. All methods are
// called on the library's own thread, except those of IQvoPrivateE2EENotifyCallback. Records and texts are
// valid only during the call. The library does not delete the object; register null before you delete it.

#include "qvo/result_codes.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/frame_records.h"

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

enum tagAudioState : uint32_t;
struct tagPoorNetWorkQualityInfo;

class IQvoConfDeviceResultCallback {
protected:
    ~IQvoConfDeviceResultCallback() = default;
};

class IQvoConfDeviceNotifyCallback {
public:
    /// `state` is a tagCameraState. The states of camera, microphone and speaker also come at each join,
    /// changed or not, and when this object is registered during a conference. "Open" means that the other
    /// participants can see or hear the user, or that the user can hear them. A microphone or speaker closes
    /// when the last one is unplugged. If the user has not closed it by then, it opens again with the next
    /// one that is plugged in. A camera does not open again by itself.
    virtual void OnCameraStateNotify(unsigned int state) {}
    virtual void OnMicStateNotify(int isOpen) {}
    virtual void OnAudioStateChanged(tagAudioState audioState) {}
    virtual void OnSpeakerStateNotify(int isOpen) {}

    /// A device was plugged in, removed or chosen. "Attributes" methods are called if only the description of
    /// a device changed. If the device in use is unplugged, another one takes over, also another camera that
    /// is then filming. Close the camera here if the user should decide about that.
    virtual void OnCameraDevicesChanged(tagCameraDeviceInfo* info) {}
    virtual void OnMicDevicesChanged(tagMicDeviceInfo* info) {}
    virtual void OnMicDevicesAttributesChanged(tagMicDeviceInfo* info) {}
    /// Also comes when this object is registered.
    virtual void OnAlgoAbilityChanged(tagAlgoAbility ability) {}
    virtual void OnSpeakerDevicesChanged(tagSpkDeviceInfo* info) {}
    virtual void OnSpeakerDevicesAttributesChanged(tagSpkDeviceInfo* info) {}

    virtual void OnDevicesHowlStatusNotify(unsigned int status) {}
    virtual void OnSysMicIsMutedNotify(unsigned int isMuted) {}
    virtual void OnSysSpkIsMutedNotify(unsigned int isMuted) {}
    /// Levels are from 0 to 10. They come while a microphone test runs or a sound file is played. The
    /// microphone's level also comes in conferences on the first media engine.
    virtual void OnMicInputLevelChanged(unsigned int level) {}
    virtual void OnSpkOutputLevelChanged(unsigned int level) {}
    /// The user speaks while the microphone is muted.
    virtual void OnVoiceDetectNotify() {}
    virtual void OnReservedNotify() {}  ///< never called

    /// Never called.
    virtual void OnLowNetQualityNotify(unsigned int level) {}
    /// The network of the user, or of a participant who is heard or seen large, has become poor, is still
    /// poor, or is good again. A new object hears of the user's own network while that is poor. Only in
    /// conferences on the first media engine. `video` is 0 unless the media servers measure the networks.
    virtual void OnPoorNetworkQualityInfoNotify(const tagPoorNetWorkQualityInfo* info) {}
    /// Never called.
    virtual void OnGetDataConfQosInfoNotify() {}
    /// Never called.
    virtual void OnNetJitterTMMBRNotify(unsigned int level) {}

    /// This method and the next are called when a camera, also that of a preview, has failed to start or
    /// works again (CAMERA_START_SUCCESS). `message` is the path of the camera.
    virtual void OnCameraStartErrorNotify(unsigned int errorType) {}
    virtual void OnCameraStartErrorNotifyEx(const tagCameraStartErrorInfo* info) {}
    /// The reason why the test of qvo_media_start_camera_check failed. If the camera works,
    /// OnFirstVideoFrameNotify comes.
    virtual void OnCameraCheckNotify(const tagCameraStartErrorInfo* info) {}
    /// The same without the camera's path. It tells why the camera does not work. For whether the others see
    /// the user, follow OnCameraStateNotify alone: it reports CAMERA_STATE_UNAVAILABLE while the camera in
    /// use fails, and CAMERA_STATE_OPEN when it works again.
    virtual void OnCameraStartResult(tagCameraStartErrorType errorType) {}
    /// Never called.
    virtual void OnCheckCameraStateNotify(tagCameraStartErrorType errorType) {}
    /// The system has refused something that the microphone or speaker in use needs (`errorCode`), or the
    /// device works again (`isCleared`). Until then the others may not hear the user, or the user may not
    /// hear them, although the device is still reported as open. It comes only on the first media engine.
    virtual void OnAudioDeviceSysApiErrorNotify(const tagAudioDeviceSysApiErrorInfo* info) {}
    /// Never called.
    virtual void OnCPUUsageTooHighNotify(unsigned int usage) {}

    /// The state of the virtual background. Despite the name it also comes when the background is ready.
    virtual void OnVirtualBackgroundErrorNotify(tagBgTypeErr state) {}
    virtual void OnCloudVirtualBackgroundErrorNotify(const tagMediaCapControlResult* info) {}
    virtual void OnCloudAINoiseReductionNotify(const tagMediaCapControlResult* info) {}
    virtual void OnCloudPNRNoiseReductionNotify(const tagMediaCapControlResult* info) {}

    /// The conference's mixed sound. It comes after IDeviceMgr::SetAudioRawDataOutputConfig.
    virtual void OnAudioFrameNotify(tagAudioFrameData* frame) {}
    virtual void OnStopPlayAudioFileNotify(int playHandle) {}
    virtual void OnVoiceprintRecordNotify(const tagVoiceprintRecordResult* info) {}
    virtual void OnPnrDetectSpeechDistortionNotify(const tagPnrDamageInfo* info) {}
    virtual void OnPnrDamageVqmNotify(const char* text) {}
    virtual void OnDeviceVolumeChanged(const tagDeviceVolumeInfo* info) {}
    virtual void OnAppVolumeChanged(const tagDeviceVolumeInfo* info) {}

    /// The computer's sound is connected again. The code tells whether the device, which was open before,
    /// could be opened.
    virtual void OnRestoreSpkOpenNotify(tagSDKERR result) {}
    virtual void OnRestoreMicOpenNotify(tagSDKERR result) {}
    /// Devices are plugged in and removed again and again, as with a loose plug. It comes at most once in a
    /// conference.
    virtual void OnMicDevicesSizeQuickChange() {}
    virtual void OnSpkDevicesSizeQuickChange() {}
    virtual void OnAudioInterruptNotify(const tagQvoAudioInterruptSTRU* info) {}
    virtual void OnAudioStartPlayResult(tagSDKERR result, const char* message) {}

    /// Never called.
    virtual void OnCPUAutoControlNotify(unsigned int cpuUsage, tagCPUAutoCtrlResult autoControlResult) {}
    virtual void OnSuperResolutionStateChangedNotify(unsigned int isEnabled) {}
    /// The user's own picture appears. It does not come on the second media engine.
    virtual void OnFirstVideoFrameNotify(unsigned int isPreview) {}
    /// The network's proxy has refused the connection or the password.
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
    virtual void OnTqWorkspacePluginVersionChanged(tagTqWorkspacePluginVersion* info) {}
    /// Never called.
    virtual void OnWinDesktopTypeChanged(tagWinClientType clientType) {}

protected:
    ~IQvoPrivateConfDeviceNotifyCallback() = default;
};

/// Encrypts and decrypts each media packet in place. The methods are called on the media engine's threads, so
/// they must be quick and must not wait for the library. If the application replaces the object inside such a
/// call, other threads may still use the old one: delete it later.
class IQvoPrivateE2EENotifyCallback {
public:
    virtual void OnE2EEAudioEncryptNotify(tagMediaFrameBuffer* packet) {}
    virtual void OnE2EEAudioDecryptNotify(tagMediaFrameBuffer* packet) {}
    virtual void OnE2EEVideoEncryptNotify(tagMediaFrameBuffer* packet) {}
    virtual void OnE2EEVideoDecryptNotify(tagMediaFrameBuffer* packet) {}

protected:
    ~IQvoPrivateE2EENotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
