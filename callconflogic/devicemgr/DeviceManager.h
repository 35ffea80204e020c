#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <string>
#include <utility>
#include <vector>

#include <json/value.h>

#include "devicemgr/DevicePlayback.h"
#include "devicemgr/IDevicePolicy.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "people/DeviceDetails.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/init_records.h"
#include "qvo/capi/media_records.h"

namespace QVOSDK {
enum tagAudioIOType : uint32_t;
enum tagAudioRouteType : uint32_t;
enum tagAudioState : uint32_t;
struct tagPnrDamageInfo;
struct tagRemoteVideoRenderInfo;
struct tagVoiceprintRecordResult;
}  // namespace QVOSDK
struct tagVeskDeviceVolumeInfo;

/// The computer's cameras, microphones and speakers. Requests go to the device policy of the media engine in
/// use. When a conference needs the other engine, that engine's policy gets the same settings.
///
/// Before Init, requests return SDKERR_MEDIA_NOT_READY. Logic thread only, except the `status` of a device,
/// which any thread may read.
class DeviceManager {
public:
    static DeviceManager& GetInstance();

    // ---- Parts of GetDevices(). Other folders read them, and joins write them ----
    DeviceBaseDetail& m_micDetail = GetDevices().m_micDetail;
    DeviceBaseDetail& m_spkDetail = GetDevices().m_spkDetail;
    CamDeviceDetail& m_camDetail = GetDevices().m_camDetail;
    UserDeviceConfig& m_userDeviceConfig = GetDevices().m_userDeviceConfig;
    ThridExtCaptureSetting& m_extCapture = GetDevices().m_extCapture;
    DevicesToReopen& m_devicesToReopen = GetDevices().m_devicesToReopen;

    // ---- The media engine behind the devices ----
    /// The numbers of server types.
    enum PolicyType : int32_t { POLICY_MCU = 0, POLICY_NMX = 1, POLICY_RTC = 5 };
    tagSDKERR Init();
    void UnInit();  ///< ends the camera's picture and everything that plays or is tested
    /// Returns the engine that the conference needs, or the account's engine without a conference. Starts it
    /// if necessary.
    PolicyType GetNewDevicePolicy();
    /// Changes to the policy of that engine. All settings, sounds and tests go on there.
    void SwitchDevicePolicy();
    /// Forgets which devices have to open when the sound is connected again. If the speaker was closed only
    /// because the sound was disconnected, it counts as open again, because a call may be accepted with the
    /// devices as they are now.
    void ForgetDevicesToReopen() {
        if (m_devicesToReopen.speaker || m_devicesToReopen.missingSpeaker) m_spkDetail.status = kDeviceOpen;
        m_devicesToReopen = {};
    }
    /// Outside of a conference: shows the user's preview again, with the account's engine. Other requests
    /// change the engine by themselves when they come.
    void RestorePreviewOutsideConf() {
        if (m_userDeviceConfig.previewRender.render) SwitchDevicePolicy();
    }
    /// Does the same in the waiting room, unless the NMX engine is in use already. Only that engine has
    /// previews.
    void RestorePreviewWhileWaiting() {
        if (m_currentPolicy != POLICY_NMX) RestorePreviewOutsideConf();
    }
    /// The running mode of the conference has changed: passes all settings to the engine again.
    void ReapplyUserDeviceConfig();
    /// The running mode is normal again, and there is no conference to rejoin: switches the paused effects
    /// on.
    void ResumeEffects();
    /// A media room is being joined: opens the devices that the user wants open, as far as the user may use
    /// them.
    void OpenForRoom(bool isAudience, uint32_t joinMicMode);
    /// The media room is joined: opens or closes microphone, speaker and camera again, as the user wants
    /// them. A device that the engine refuses to open is closed. Does nothing while the conference is not
    /// confirmed (RejoinState::IsConfUnconfirmed), and is called again then.
    void ReConfig();

    // ---- Lists, by tagQvoDeviceType, and the devices in use ----
    tagSDKERR GetDeviceInfoFromUlx(uint32_t deviceType);
    void UpdateDeviceInfoFromUlx();  ///< microphones and speakers
    tagSDKERR GetMicDeviceList(tagQvoDeviceInfoNotify* devices);
    tagSDKERR GetSpeakerDeviceList(tagQvoDeviceInfoNotify* devices);
    tagSDKERR GetCameraDeviceList(tagQvoDeviceInfoNotify* devices);
    /// Lists microphones and speakers, unless that has been done. It may take a second, so a join does it
    /// before the user is heard and seen.
    void ListSoundDevices();
    static std::string PrintDeviceList(const tagQvoDeviceInfoNotify& devices, uint32_t deviceType);
    tagSDKERR SetMicIndex(uint32_t index);
    tagSDKERR SetSpkIndex(uint32_t index);
    tagSDKERR SetCamIndex(uint32_t index);
    tagSDKERR SetCamIndexForPreview(uint32_t index);
    void SetShareCameraId(uint32_t index);
    static bool IsFrontCamera(uint32_t index);
    void AddUtEventDeviceList();

    // ---- Sound device types: a tagQvoSoundDeviceType ----
    int32_t CheckSoundDeviceType(const std::string& name, const std::string& devicePath, uint32_t deviceType);
    int32_t CheckUlxSoundDeviceType(const std::string& name, const std::string& devicePath,
                                    uint32_t deviceType);
    /// The same as CheckSoundDeviceType, for a device about which the engine has been asked already.
    int32_t TypeByName(const std::string& name, int32_t engineAnswer, uint32_t deviceType) const;
    // Words in the names of devices, separated by "|". The first list is about names of computers: if one
    // fits, the engine is not asked for the types of its devices.
    void SetAudioDeviceFilterList(const std::string& list);
    void SetMicEarphoneFilterList(const std::string& list);
    void SetMicBlueToothFilterList(const std::string& list);
    void SetMicExternalFilterList(const std::string& list);
    void SetSpeakerEarphoneFilterList(const std::string& list);
    void SetSpeakerBlueToothFilterList(const std::string& list);
    void SetSpeakerExternalFilterList(const std::string& list);

    // ---- Opening and closing ----
    /// Returns the reason why this device may not open now, or 0.
    tagSDKERR RefusalToOpen(tagQvoDeviceType type) const;
    /// Called before the user's own click opens a microphone or camera. The library may not open them after
    /// long sleep, nor a microphone during a phone call, but the user may.
    void NoteClickToOpen(tagQvoDeviceType type);
    /// Opens or closes the engine's microphone, without a report. Returns a refusal of the gate as well.
    tagSDKERR ApplyMic(bool isOpen);
    /// If `notice` is true, the servers are told as well.
    tagSDKERR OpenCamera(int32_t status, bool notice);
    tagSDKERR OpenMic(bool isOpen);
    tagSDKERR OpenSpeaker(bool isOpen);
    tagSDKERR OpenSystemMic(bool isOpen);
    /// Opens a camera that the library has closed, and tells the application.
    void ReopenCamera();
    /// Before a join: opens the camera if `wantOpen` is set and the user wants it open. Otherwise closes it.
    tagSDKERR PreSetCameraParams(bool wantOpen);
    /// In the saving mode, a rejoin opens only a camera that the user has opened in that mode. Returns true
    /// if the camera stays closed.
    bool CloseCameraToSave();
    tagSDKERR NoticeCameraState(int32_t state);  ///< tells the servers, which tell the participants
    /// Converts a state to the numbers of conference control.
    static int32_t GetCameraState(int32_t state);
    int32_t GetCameraState() const { return GetCameraState(m_camDetail.status); }
    tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType type, bool enable);
    tagSDKERR SetMicPermission(bool hasPermission);
    tagSDKERR GetSysMicMute(uint32_t* isMute);
    tagSDKERR GetSysSpkMute(uint32_t* isMute);
    tagSDKERR SetSysSpkMute(bool isMute);
    tagSDKERR GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info);
    void DealSimCall(int32_t state);  ///< 0: a call over the mobile network begins
    void DealBeforeSimCall();
    void DealAfterSimCall();

    // ---- The computer's sound is connected to the conference, or disconnected from it ----
    tagSDKERR SetAudioState(QVOSDK::tagAudioState state);
    /// Connects the sound again, for the next conference or user.
    void ReconnectSound();
    QVOSDK::tagAudioState GetAudioState() const { return m_audioState; }  ///< on any thread
    void SetDisconnectAudioConfig(uint32_t value) { m_disconnectAudioConfig = value; }
    uint32_t GetDisconnectAudioConfig() const { return m_disconnectAudioConfig; }

    // ---- The camera's picture and its windows ----
    tagSDKERR SetCamOrient(int32_t orientType);
    tagSDKERR SetCamRotation(uint32_t rotation);
    tagSDKERR SwitchCamera(bool isFoldStateChanged = false);
    tagSDKERR MediaSetFoldState(int32_t foldState);
    tagSDKERR CreateRender(uint32_t count, const tagQvoVideoWndBasicInfo* windows);
    tagSDKERR CreateRenderWithSavedSetting(int32_t renderType);
    void ResetPreViewRender();
    void SetDisplayType(int32_t renderType, int32_t displayType);
    void ResetDisplayType();
    /// Position 0 is the back camera, 1 the front camera, 3 the camera of a desktop computer.
    void SetRenderMirrorPolicy(int32_t position, int32_t mirrorType);
    void SetLocalMirrorType(int32_t mirrorType);
    tagSDKERR SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo& info);
    void SetVideoRenderExt(int32_t mode);
    void ResetVideoRenderExt();
    int32_t GetVideoRenderMode();
    void SetVideoPreview(QvoWindowHandle view);
    /// Shows the user's preview again, after something else has used it.
    void RestorePreview();
    tagSDKERR SetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex);
    tagSDKERR SetDefPicPath(const char* path);  ///< shown while the camera is closed
    tagSDKERR SetExternalVideoCapture(bool enable);
    tagSDKERR SetExtCaptureInput(const ExtVideoFrameInfo& frame);
    tagSDKERR GetCapture(uint32_t index, uint32_t* maxCap);
    tagSDKERR SupportMaxStream(bool isDataShare);
    tagSDKERR SetVideoResolutionMode(int32_t mode);
    /// What the company's account allows.
    tagSDKERR SetCorpResourceInfo(const MaxBandWidthConfig& maxBandWidth, const H265Config& h265,
                                  int32_t corpVideoType);

    // ---- Effects ----
    tagSDKERR SetFaceBeauty(bool enable);
    tagSDKERR SetBrighten(bool enable);
    /// `mode` 0 ends the virtual background. A null `path` counts as an empty one.
    tagSDKERR SetVirtualBackground(int32_t mode, const char* path);
    tagSDKERR SetVirtualBackgroundMemory(int32_t mode, const uint8_t* data, uint32_t width, uint32_t height);
    tagQvoBgTypeErr GetBackgroudProcessResult();
    /// The virtual background has changed: opens the camera that had to wait for it, or closes the camera if
    /// it would show the room.
    void FollowBackground();
    int SaveVirtualBackgroundProcessAbilityToDB(uint32_t ability);
    tagSDKERR GetAICapability(tagQvoAICapability* capability);
    tagSDKERR EnableSuperResolutionModel(bool enable, int32_t mediaType);
    uint32_t GetEnableSuperResolution();
    void SetSuperResolutionModelPath(const char* path);

    // ---- Sound processing ----
    tagSDKERR SetHowlingCheck(bool enable);
    tagSDKERR SetHowlingControl(bool enable);
    tagSDKERR SetAudioTnr(int32_t level);
    tagSDKERR SetAudioVqeModel(int32_t model);
    tagSDKERR SetMicAutoVolume(bool enable);
    tagSDKERR SetVoiceBasedDenoising(bool enable);
    tagSDKERR SetBoardAudioOptimize(bool enable);
    tagSDKERR SetBypassSystemAPOS();
    tagSDKERR EnableAudioModel(const char* modelName, int32_t type);
    tagSDKERR SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info);
    tagSDKERR SetActiveOriginSound(bool enable);
    bool GetActiveOriginSound() const { return m_userDeviceConfig.activeOriginSound; }  ///< never called
    tagSDKERR CloseDownOriginSoundAgc(bool enable);
    tagSDKERR SetOriginalSoundParams(bool enableHiFiMusicMode, bool enableAec);
    tagSDKERR GetOriginalSoundParams(int* enableHiFiMusicMode, int* enableAec) const;  ///< never called
    tagSDKERR SetAudioMix(bool enable, SampleRateFunc function, void* context = nullptr);
    tagSDKERR EnableSendShareAudioMixData(bool enable);
    tagSDKERR SetAudioFrameOutputFormat(const int16_t* samples, uint32_t count);
    void SetAudioRouteMode(QVOSDK::tagAudioRouteType mode);
    void SetSampleTraceFilePath(const char*) {}  ///< accepted without an effect
    void EnableSaveTempAudioRecordFile(bool enable, int32_t hookAudioLevel);
    tagSDKERR SetBGMDetectSensitivity(int32_t level);
    tagSDKERR StartBGMDetect();
    tagSDKERR StopBGMDetect();
    void TransMediaConfigToULX(const std::string& config);

    // ---- Voiceprints, and noise reduction that knows the user's voice (PNR) ----
    tagSDKERR ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state);
    tagSDKERR SaveVoiceprintRecordFile(bool save);
    tagSDKERR RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature);
    tagSDKERR SetVoiceprintFilePath(const char* path);
    tagSDKERR EnablePnr(bool enable);
    tagSDKERR EnablePnrDetect(bool enable);
    tagSDKERR EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info);
    /// Removes the user's virtual background and voiceprint, and forgets that the user has closed the
    /// speaker, because another user may log in next.
    void ForgetUser();
    void SetUlxVoiceDamageDetectSim(int32_t threshold);

    // ---- Rings and voice prompts: files in the ring folder, by name ----
    tagSDKERR SetRingPath(const char* path);
    /// If `loopCount` is 0, the ring plays until it is stopped, or for `ivrSeconds` if that is not 0. Only
    /// one ring plays at a time.
    tagSDKERR StartRing(const std::string& ringName, int32_t loopCount, bool useLanguageDir,
                        uint32_t ivrSeconds);
    tagSDKERR StartRingByName(const std::string& ringName, int32_t loopCount);
    tagSDKERR StopRingAndIvr();

    // ---- Tests of devices, audio files and level reports ----
    tagSDKERR OpenAudioPreview(uint32_t* sessionId);
    tagSDKERR StopAudioPreview(uint32_t sessionId);
    tagSDKERR StartCameraCheck();
    tagSDKERR StopCameraCheck();
    tagSDKERR StartPlayFile(int32_t loopCount, const char* filePath, int32_t* playHandle,
                            bool isSpeakerCheck);
    tagSDKERR StopPlayFile(int32_t playHandle);
    /// Each start needs a stop, but all starts for the conference count as one.
    void StartCollectionMicLevel(bool forConference);
    void StopCollectionMicLevel(bool forConference);
    void StartCollectionSpkLevel();
    void StopCollectionSpkLevel();

    // ---- Events of the media engines ----
    /// A device was plugged in or unplugged. Both engines report this, and only the engine in use counts. The
    /// types are the engines': 0 speakers, 1 microphones, 2 cameras. State 2 means unplugged.
    static void HandleDeviceStateChange(PolicyType engine, const std::string& deviceId, int32_t deviceType,
                                        int32_t deviceState);
    /// A camera fails or works again. Both engines report this, and only the engine in use counts. But
    /// previews always run on the NMX engine, so its reports about them count too.
    void OnRecvNmxCameraStatus(PolicyType engine, uint32_t errorCode, uint32_t isPreview,
                               const std::string& deviceId);
    void OnRecvNmxCameraStatusEx(uint32_t state, uint32_t reason, const std::string& deviceId);
    static void HandleStopPlayAudioFileNotify(int32_t playHandle);
    static void HandlePnrDetectNotify(const QVOSDK::tagPnrDamageInfo& info);
    static void HandleVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult& result);

    // ---- The computer, and what the application knows about computers ----
    void DeviceHardWareChanged(const tagVeskDeviceInfo& info);
    void SetSpecialCapbilityConfig(const std::string& config);
    void EnableCamera2OfCfg();
    /// Returns false if the application has told nothing about the feature for this computer.
    static bool JudgeSpecialDevice(uint32_t business, tagCPU_LEVEL* cpuLevel);
    void SetCapbilityJudgeConfigJson(const std::string& config);
    /// Returns the level by the application's rules, or CPU_LEVEL_NONE.
    tagCPU_LEVEL GetCpuLevelAfterConfigJudge(const tagQvoDeviceInfoForGetCpu* deviceInfo) const;
    /// Returns the level by fixed rules.
    static tagCPU_LEVEL GetCpuLevelFromConfig(const tagQvoDeviceInfoForGetCpu* deviceInfo);
    QVOSDK::tagWinClientType GetWinClientType();
    void SetWinClientType(QVOSDK::tagWinClientType winClientType);  ///< never called
    /// Writes values about this computer to the process-wide configuration, where the engine reads them.
    void PublishComputer();
    void SetDisableVrbk(bool bDisableULXVrbk, bool bDisable360Vrbk);
    void SetEnableH264Hardware(bool bH264);
    bool GetEnableH264Hardware() const { return m_userDeviceConfig.bH264; }
    void SetEnableMagCapture(bool bMag);
    bool GetEnableMagCapture() const { return m_userDeviceConfig.bMag; }

private:
    friend class DeviceManagerPeer;  // lets tests use a policy of their own
    static constexpr int32_t kNoHandle = -1;

    /// Effects on the user's own video that the engine has switched off because of CONF_RUNNING_SAVING. The
    /// user's wishes stay in UserDeviceConfig.
    struct PausedEffects {
        bool faceBeauty = false;
        bool brighten = false;
        bool virtualBackground = false;
    };

    /// Words in the names of devices that tell what kind they are.
    struct SoundDeviceWords {
        std::vector<std::string> earphone;
        std::vector<std::string> blueTooth;
        std::vector<std::string> external;
    };
    /// Times of the last changes, the oldest first; 0 for none.
    using SizeChangeTimes = std::array<uint64_t, 4>;

    DeviceManager();

    // ---- The conference ----
    static std::string CurrentConfId();

    // ---- The policy ----
    /// Whether there is a policy. If not, this is logged with the caller's name.
    bool HasPolicy(std::source_location where = std::source_location::current()) const;
    /// Hands a request to the policy that the conference needs.
    template <class... Params, class... Args>
    tagSDKERR Tell(tagSDKERR (IDevicePolicy::*request)(Params...), Args&&... args) {
        if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
        SwitchDevicePolicy();
        return (m_devicePolicy.get()->*request)(std::forward<Args>(args)...);
    }
    /// Passes a setting to the policy, and keeps it for the other engine.
    template <class Value>
    tagSDKERR KeepAndTell(Value& setting, Value value, tagSDKERR (IDevicePolicy::*request)(Value)) {
        if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
        SwitchDevicePolicy();
        setting = value;
        return (m_devicePolicy.get()->*request)(value);
    }
    void RetryClosing(tagQvoDeviceType type);
    void CloseCameraAgain();
    void ClearDeviceDetails();
    void PauseRunning();
    void ResumeRunning();
    void SetUserDeviceConfig();
    void SetNmxDeviceConfig();
    void PauseEffects();
    void TellVirtualBackground();
    void SwitchSoundOffAgain();

    // ---- Lists ----
    DeviceBaseDetail* Detail(uint32_t deviceType);
    tagSDKERR GetDeviceList(uint32_t deviceType, tagQvoDeviceInfoNotify* devices);
    void PrintDetail(uint32_t deviceType, const char* tag);
    void ReportDeviceList(uint32_t deviceType);  ///< to telemetry
    void UseCamera(uint32_t index);
    tagSDKERR UseSoundDevice(uint32_t deviceType, uint32_t index,
                             tagSDKERR (IDevicePolicy::*choose)(uint32_t));
    /// Forgets the failure of the device that was in use before. If the next one fails, the engine reports
    /// it.
    static void ClearSoundFailure(uint32_t deviceType);
    uint32_t GetValidCamDevSerNum(const std::string& deviceId) const;
    uint32_t GetValidSpkDevNum(uint32_t index) const;
    const DeviceBaseInfo* FindCamera(const std::string& deviceId) const;
    bool IsMainCameraGUID(const std::string& devicePath) const;
    bool IsModelFiltered() const;
    void UpdateUlxDeviceTypeQueryAbility();
    void ReportSoundDeviceAttributes();

    // ---- Changes of devices ----
    void HandleCamDeviceChange();
    void HandleMicDeviceChange();
    void FollowMicPlug();
    void HandleSpkDeviceChange();
    void HandleSoundDeviceChange(uint32_t deviceType, SizeChangeTimes& times,
                                 const std::function<void(uint32_t index, bool isSame)>& select);
    void HandleDeviceSizeChange(uint32_t deviceType, SizeChangeTimes& times);
    void DeviceModelChanged(const std::string& model);
    void ApplySpecialDevice();

    // ---- Steps of requests ----
    /// The gate. Every call that makes an engine open a microphone or camera is an `open` of this function,
    /// except for previews and checks, which no participant sees or hears.
    /// Before the conference is confirmed, the device stays closed, and ReConfig opens it.
    tagSDKERR OpenThroughGate(tagQvoDeviceType type, const std::function<tagSDKERR()>& open);
    /// Opens this camera. It is refused if the camera would show what the user hides.
    tagSDKERR OpenCameraAt(uint32_t index);
    /// Whether what the user hides is hidden: QVO_BG_READY if it is, or if the user hides nothing;
    /// QVO_BG_LOADING if it will be; otherwise the reason why not.
    tagQvoBgTypeErr HidingState();
    void AskToHide();
    tagSDKERR HoldCameraBack();
    void ReportMissingBackground();
    /// Called before a camera is opened. The engine's refusal to open what is open does not count, and a
    /// camera that has failed would count as open.
    void CloseFailedCamera();
    tagSDKERR StartCamera();
    tagSDKERR SetUpOpenCamera();  ///< the engine has opened the camera
    tagSDKERR StopCamera();
    void ReportCameraState();  ///< to the application's C++ objects
    /// Tells the C++ objects or the C function about a change that the user has not made.
    void NotifyCameraState(int32_t state);
    void HandleCameraFailure(bool isFailing);
    VideoRenderSetting& GetVideoRenderSetting(int32_t renderType);
    tagSDKERR CreateRender(const tagQvoVideoWndBasicInfo& window);
    void ReportOriginalSound();
    std::string FindRing(const std::string& ringName, bool useLanguageDir) const;
    void StartIvrPlayTimer(uint32_t seconds);

    std::unique_ptr<IDevicePolicy> m_devicePolicy;
    PolicyType m_currentPolicy = POLICY_NMX;
    PausedEffects m_pausedEffects;
    bool m_hasOwnPicture = false;  ///< the application is just delivering one
    DevicePlayback m_playback;
    LogicTimer m_ivrPlayTimer{"DeviceManager::StartIvrPlayTimer", [this] { StopRingAndIvr(); }};
    Again m_ringOffAgain{"DeviceManager::StopRingAndIvr", [this] { StopRingAndIvr(); }};
    Again m_soundOffAgain{"DeviceManager::EnableLocalAudio", [this] { SwitchSoundOffAgain(); }};
    Again m_previewAgain{"DeviceManager::RestorePreview", [this] { RestorePreview(); }};
    Again m_checkAgain{"DeviceManager::StopCameraCheck", [this] { StopCameraCheck(); }};
    Again m_closeMicAgain{"DeviceManager::OpenMic", [this] { RetryClosing(QVO_DEVICE_MIC); }};
    Again m_closeCameraAgain{"DeviceManager::StopCamera", [this] { RetryClosing(QVO_DEVICE_CAMERA); }};

    std::string m_ringPath;
    std::string m_ulxMediaConfig;
    std::atomic<QVOSDK::tagAudioState> m_audioState{};
    uint32_t m_disconnectAudioConfig = 0;
    bool m_bCamPreviewSelectable = true;  ///< false while the preview shows a camera that will be shared

    SoundDeviceWords m_micWords;
    SoundDeviceWords m_spkWords;
    std::vector<std::string> m_audioDeviceFilterList;
    SizeChangeTimes m_micSizeChangeTimes{};
    SizeChangeTimes m_spkSizeChangeTimes{};

    std::string m_deviceModel;
    bool m_bFirstDeviceModelChanged = true;
    int32_t m_foldState = VESK_FOLD_STATE_UNKNOWN;
    QVOSDK::tagWinClientType m_winClientType{};
    Json::Value m_capbilityJudgeConfig;
};
