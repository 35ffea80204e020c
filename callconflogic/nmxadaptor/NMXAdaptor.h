#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "nmx_sdk/engine.h"
#include "oko_commonlib/person_ids.h"
#include "qvo/capi/display_records.h"
#include "qvo/result_codes.h"
#include "util/MediaRecords.h"

namespace QVOSDK {
struct tagNoiseReductioCapabilityInfo;
struct tagPnrClusterInfo;
struct tagVoiceprintFeature;
}  // namespace QVOSDK
struct tagQvoCastShareConfig;
struct tagQvoCpuAndPcParam;
struct tagQvoDisplayInfo;
struct tagQvoMediaCapbilityParam;
struct tagQvoMobileDataConfParams;
struct tagQvoPrepareDataShareInfo;
struct tagQvoUtilPublicParam;
struct tagQvoViewDataInfo;
struct tagQvoVirtualBackgroundModelPaths;
struct tagWindowResolutionParam;

/// The NMX media engine, as the rest of the library uses it. Settings are kept here too, for an engine that
/// starts later. Functions return 0, a code of this library, or a code of the engine: those with a tagSDKERR
/// have it converted by ErrorCodeConvert, those with a number return it as it is. Without an engine, a
/// request does nothing and returns a failure, or 0 if it may be left out. Some functions are never called.
///
/// Logic thread only, unless a comment says otherwise. The engine's events come to NMXNotifyAdaptor.
class NMXAdaptor {
public:
    // ---- Start and end ----
    /// Creates the engine if there is none yet. The engine writes its log to a folder of its own in
    /// `logPath`.
    static tagSDKERR RtcSetLogParam(const std::string& logPath, int32_t level);
    static tagSDKERR RtcSetConfigFilePath(const std::string& path);
    static uint32_t RtcSetTerminalParam(const char* first, uint32_t firstSize, const char* second,
                                        uint32_t secondSize);
    static void RtcSetInitParamString(const std::string& deviceId);
    static void RtcSetAppInfo(const std::string& appInfo);
    static void RtcSetDefPicPath(const std::string& path);  ///< shown while the camera is off
    static void SetTerminalType(const std::string& terminalType);
    static tagSDKERR NMXSetUlxConfig(const std::string& config);
    static tagSDKERR NMXInit(const std::string& path, uint32_t flag);
    /// Passes all settings to the engine, once it has started. Fails if it has not started.
    static tagSDKERR WaitNMXInit();
    static bool IsInitFinish();
    static tagSDKERR NMXUnInit();

    // ---- Identity ----
    static void RtcSetAppId(const std::string& appId);
    static std::string RtcGetAppId();
    static void RtcSetUserId(const std::string& userId);
    static std::string RtcGetUserId();
    static void RtcSetRtcUrl(const std::string& url);
    static std::string RtcGetRtcUrl();
    static void RtcSetYelAddr(const std::string& addr);
    static void RtcSetConfId(const std::string& confId, const std::string& subConfId);
    static void SetMainRoomId(const std::string& roomId);
    static void RtcSetCorpId(const std::string& corpId);
    /// The account's company counts until a conference has a company of its own.
    static void RtcSetConfCorpId(const std::string& corpId);
    static void SetOriginServerAddr(const std::string& addr);
    static void SetIsZimtelApp(uint32_t isZimtel);

    // ---- Network ----
    static void RtcSetLocalIp(const std::string& ip);
    static void RtcSetNetConnectType(int32_t type);
    static void RtcSetNetworkMode(int32_t mode);
    static void RtcSetHasSorvikProxy(bool hasProxy);
    static uint32_t RtcSetNetworkProxy(const NetworkProxy& proxy);
    /// Each argument is a list of addresses, separated by ";".
    static void RtcSetBackupIp(const std::string& backupIp, const std::string& internalBackupIp,
                               const std::string& backupIpv6);
    static void RtcSetCaVerify(bool verify, const std::string& caCertPath);
    /// For the modes and types see MediaTransMode.
    static uint32_t SetMediaTransMode(const std::string& mode, uint32_t setType);
    static std::string RtcGetMediaTransMode(uint32_t setType);
    static uint32_t SwitchMediaNet(uint32_t mediaNetType);
    static void SetPublicMedia(uint32_t isPublicMedia);
    static void SetCMSEnableAdn(uint32_t enable);
    static uint32_t GetCMSEnableAdn();
    static void SetDisableReconnectWhenParsePacketError(uint32_t disable);
    static uint32_t GetDisableReconnectWhenParsePacketError();
    static void SetDisablePortAttackDefense(uint32_t disable);
    static void SetBasicNetwork(const std::string& json);
    static void RtcGetModemThreshold(int32_t* high, int32_t* low);
    static void RtcGetPriorityDscp(int32_t* dscp);
    static void RtcModemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime);
    static void RtcResponseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime);
    static void RtcNotifyGetModemBuf();

    // ---- Telemetry and the computer ----
    static tagSDKERR RtcSetUTPublicParam(const tagQvoUtilPublicParam& param);
    static void RtcSetDotServerTime();
    static void SetTrackInfo(const tagTrackInfo& info);
    static void SetMediaDotConfig(uint32_t first, uint32_t second, uint32_t third);
    static void SetEnableCHRParam(uint32_t enabled);
    static void SetStoredOption(uint32_t option);
    static void RtcSetCpuLevel(int32_t level);
    static int32_t RtcGetCpuLevel();
    static void SetCpuAndPcInfo(const tagQvoCpuAndPcParam& info);
    /// Tells the engine to do less (-1), more (1) or as much as possible (2).
    static void CpuAutoControlResult(int32_t result);
    static void SetAuxCpuAutoControl(uint32_t isRaise);
    static uint32_t GetSystemInfo(sorvik::nmx::tagGlobalSysInfo* info);
    static tagSDKERR ReportDeviceStatus(const sorvik::nmx::SRTCDeviceStatus& status);
    static void RtcUpdateDevicdGuid(const tagVeskDeviceInfo& info);
    static int32_t GetRecvCheckErrDataNum();

    // ---- The conference's room ----
    /// Starts to join. The outcome comes as an event of the engine, or as a failure through ConfOwner.
    [[nodiscard]] static tagSDKERR RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* joinId, uint32_t callType,
                                                     const RoomUserInfo& user, const MainRoomInfo& room);
    // The steps to the media server. `sn` names the join. A step for a join that is over or was replaced has
    // no effect.
    static void RtcOnekeyJoinRoom(const std::string& sn);
    static void HandleMrcDomainDnsSolve(bool isSuccess, const std::string& ipv4, const std::string& sn,
                                        const std::string& ipv6);
    static void SetMrcDetectResult(const std::string& result, const std::string& sn);
    static void SetMrcServerAddressAndBackupIp(const std::string& address, const std::string& sn);
    static tagSDKERR JoinRoom(const std::string& address, const std::string& sn, bool isDetected);
    static void OnJoinRoomFailed(const std::string& sn);
    static bool CheckPacketCountUnchanged();  ///< whether no packets have come since the last call

    static tagSDKERR RtcLeaveRoom(uint32_t leaveMode);  ///< `leaveMode` is 1 if the room will be joined again
    // The engine has reported this.
    static void HandleRoomJoined(const std::string& roomId);
    static void HandleRoomLeft(const std::string& roomId);
    static tagSDKERR RtcSetUserRole(uint32_t role);
    static tagSDKERR RtcChangeSelfName(const std::string& name);
    static tagSDKERR RtcEnableWaitingRoomMode(bool enable);
    static void RestoreMediaSettings();  ///< after the room was joined again
    static void SetNextJoinOption(uint32_t isNoStream);
    static void SetEncParamOption(uint32_t option);

    static uint32_t RtcGetConfHandle();
    static uint32_t GetCurrentRoomHandle();
    static void RtcSetCurrentRoomHandle(uint32_t handle);
    static std::string RtcGetJoinRoomId();
    static void ClearJoinRoomId();
    /// Whether this is the room of the previous conference.
    static bool HasLeftRoom(const std::string& roomId);
    static std::string RtcGetLocalUserId();
    static std::string RtcGetJoinString1();
    static std::string RtcGetJoinString2();
    /// A text about the last problem with the media server.
    static std::string GetNmxRefreshInfo();
    static void SaveNmxRefreshInfo(const std::string& info);

    // ---- Users, by their id and their number in the engine ----
    static void UpdateUserInfoCache(const std::string& userId, uint64_t userNo);
    static uint64_t GetUserNoByUserId(const EngineId& userId);  ///< 0 when unknown
    static EngineId GetUserIdByUserNo(uint64_t userNo);         ///< empty when unknown

    // ---- Rooms of languages ----
    enum RoomIndex : uint32_t { kListenRoom = 0, kSpeakRoom = 1, kSilentRoom = 2 };
    static const InterpretRoomInfo& GetRoomInfo(uint32_t index);
    static void UpdateRoomInfo(const std::string& roomId, uint32_t channel, uint32_t index);
    static void CleanRoomInfo(uint32_t index);
    static bool IsFloorRoom(const std::string& roomId);  ///< the room with the original sound
    [[nodiscard]] static tagSDKERR RtcJoinRoomForInterpreter(const InterpretRoomInfo& room);
    static tagSDKERR RtcLeaveConf(const std::string& roomId, uint32_t mode);
    static tagSDKERR RtcSetUserRole(const std::string& roomId, InterpretRole role);
    static void InterpreterSwitchSpeakRoom();  ///< exchanges the speaking and the silent room
    static tagSDKERR InterpreterRollbackSpeakRoom();
    static void SetInterpreterLocalConfirmed(uint32_t state);
    static void SetInterpreterWorking(const std::string& roomId, uint32_t isWorking);
    static void RtcSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType);

    // ---- Encryption ----
    static tagSDKERR ConfigE2EE(const E2EEEngineConfig& config);
    static uint32_t GetE2EEEnable();
    static tagSDKERR EnableE2EE(uint32_t enable, bool needEnableSrtp);

    // ---- Devices: 0 microphones, 1 speakers, 2 cameras ----
    static tagSDKERR RtcGetMediaDevice(std::vector<DeviceBaseInfo>& devices,
                                       uint32_t deviceType);  ///< appends
    [[nodiscard]] static tagSDKERR RtcSetMicIndex(const std::string& name);
    [[nodiscard]] static tagSDKERR RtcSetSpkIndex(const std::string& name);
    [[nodiscard]] static tagSDKERR RtcSetCamIndex(const std::string& deviceId);
    static uint32_t SetPreviewDevice(const std::string& deviceId);
    static uint32_t GetCapture(uint32_t index, uint32_t* maxCap);
    static uint32_t RtcGetMicSoundDeviceType(const std::string& devicePath, int32_t* soundDeviceType);
    static uint32_t RtcGetSpkSoundDeviceType(const std::string& devicePath, int32_t* soundDeviceType);
    static uint32_t RtcSetUlxDeviceTypeQueryEnable(bool enable);
    static uint32_t RtcSetUlxMediaConfig(const std::string& config);

    // ---- Volumes and mutes ----
    static tagSDKERR RtcGetMicVolume(uint32_t* volume);
    static tagSDKERR RtcSetMicVolume(uint32_t volume);
    static tagSDKERR RtcGetSpkVolume(uint32_t* volume);
    static tagSDKERR RtcSetSpkVolume(uint32_t volume);
    static tagSDKERR GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info);
    static tagSDKERR RtcMuteMic(bool isMute);
    static tagSDKERR RtcMuteSpk(bool isMute);
    static tagSDKERR RtcSetMuteAllAudio(bool isMute);
    static tagSDKERR RtcMuteSystemMic(bool isMute);
    static tagSDKERR RtcGetSysMicMuteState(uint32_t* isMute);
    static tagSDKERR RtcSetSysSpkMuteState(bool isMute);
    static tagSDKERR RtcGetSysSpkMuteState(uint32_t* isMute);
    static tagSDKERR RtcSetWaveOutMuteState(bool isMute);
    static tagSDKERR RtcGetWaveOutMuteState(uint32_t* isMute);
    static tagSDKERR RtcMicPermission(bool hasPermission);
    /// Passes the kept volume of the original sound to the engine, and returns it.
    static uint32_t RtcGetOriginAudioVolume();
    static tagSDKERR RtcSetOriginAudioVolume(uint32_t volume);
    static uint32_t RtcSetOriginAudioVolumeRecover(bool recover);

    // ---- Tests of devices ----
    [[nodiscard]] static tagSDKERR RtcMediaOpenAudioPreview();
    static tagSDKERR RtcMediaStopAudioPreview();
    static tagSDKERR RtcMediaSetMicLevelTimer(bool enable);
    static tagSDKERR RtcMediaSetSpkLevelTimer(bool enable);
    [[nodiscard]] static tagSDKERR RtcMediaStartPlay(int32_t loopCount, const std::string& path,
                                                     int32_t* playHandle, bool isSpeakerCheck);
    static tagSDKERR RtcMediaStopPlay();
    [[nodiscard]] static tagSDKERR RtcStartCameraCheck();
    static tagSDKERR RtcStopCameraCheck();

    // ---- Sound sent ----
    /// `sourceType` is 0 if the login or the company sets the rate, and 1 if the conference does.
    static tagSDKERR SetAudioSampleRate(uint32_t sampleRate, uint32_t sourceType);
    static tagSDKERR SetAudioCodecSampleRate(uint32_t sampleRate);
    static bool GetEnableAudioEncoding();
    /// Has the engine capture and encode sound only while this is needed. Has to be called when the need may
    /// have changed.
    static uint32_t SetAudioEncoding();
    static uint32_t EnableAudioUpstream(bool enable);
    static uint32_t EnableAudioDownstream(bool enable);
    static tagSDKERR SetAudioLowLatency(uint32_t enable);
    static void SetAudioRouteMode(uint32_t mode);
    static tagSDKERR RtcSetBypassSystemAPOS();
    [[nodiscard]] static tagSDKERR RtcSetShareComputerSound(bool enable);
    /// Whether the computer's sound is sent, either with a share or mixed into the user's sound.
    static bool RtcGetShareComputerSound();
    static void SetAudioMixState(bool enable);
    static tagSDKERR RtcEnableAudioShare(bool enable);
    static tagSDKERR RtcSetAudioForcedForwarding(bool enable);
    static void SetDisableAudioForceForwording(uint32_t disable);
    static void ConfigAudioFrequencyParam(uint32_t enable, uint32_t period, const std::string& folder);
    static tagSDKERR ExtractAudioEMB(uint32_t first, uint32_t second);
    static tagSDKERR TellExternalAudioCapture();  ///< passes on Settings::externalAudio
    /// Sends these samples as the user's sound.
    static uint32_t SetAudioFrameOutputFormat(const int16_t* samples, uint32_t count);

    // ---- Sound processing ----
    static tagSDKERR EnableAudioModel(const std::string& modelName, int32_t type);  ///< type 1 switches it on
    static tagSDKERR RtcSetAIModelPath(uint32_t modelType, uint32_t loadType, const std::string& modelPath);
    static tagSDKERR ConfigAudioVqeAvc(bool enable);
    static tagSDKERR RtcDisableAudioVqeCfg(bool disable);
    static uint32_t SetAudioVqeModel(int32_t model);
    static uint32_t SetULXAudioVqeParam(const std::string& param, uint32_t sourceType);
    /// Applies the parameter of a login, which may be empty. With `isOtherAccount`, the parameter of the
    /// previous account ends.
    static void SetLoginVqeParam(const std::string& param, bool isOtherAccount);
    static tagSDKERR RtcSetMusicMode(bool enable);
    static tagSDKERR RtcSetAudioOptimize(bool enable);
    static tagSDKERR RtcStartAudioTNR();
    static tagSDKERR SetAudioTnrLevel(int32_t level);
    static bool SetSupportMusicDetectLevel(const std::string& level);  ///< "high", "middle" or "low"
    static tagSDKERR RtcSetBGMDetectSensitivity(int32_t level);
    static tagSDKERR RtcStartBGMDetect();
    static tagSDKERR RtcStopBGMDetect();
    static void RtcSetEnableBGMCaptureExcludeApp(uint32_t enable);
    static tagSDKERR RtcEnableHowlingDetect(bool enable);
    static tagSDKERR RtcEnableHowlingControl(bool enable);
    static void RtcSetEchoDetectConfig(uint32_t enable, uint32_t interval);  ///< milliseconds
    static void RtcSetAnomalySoundDetectConfig(uint32_t enable, uint32_t interval);
    static void SetEchoAcceptabilityThreshold(float threshold);
    static void SetEchoDetectNotifyInterval(int32_t interval);  ///< seconds
    static int32_t GetEchoDetectNotifyInterval();
    static tagSDKERR RtcEnableVoiceBasedDenoising(bool enable);
    static tagSDKERR RtcEnablePassHardWareParam(bool enable);
    static uint32_t EnablePnr(bool enable);
    static uint32_t EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info);
    static uint32_t SetVoicePnrDetect(int32_t threshold);
    [[nodiscard]] static uint32_t RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature);
    static uint32_t ControlVoiceprintRecord(uint32_t state);
    static std::string RtcCreateVoiceprintRecordFilePath();  ///< a new folder, or empty
    static uint32_t SaveVoiceprintRecordFile(const std::string& folder);
    static tagSDKERR RtcSetEnableOriginalVoice(bool enable);
    static tagSDKERR RtcSetOriginalSoundParams(bool apply, bool enableHiFiMusicMode, bool enableAec);

    // ---- The user's own video ----
    [[nodiscard]] static tagSDKERR RtcSetVideoWindow(QvoWindowHandle render, uint32_t renderType);
    static tagSDKERR RtcSetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex);
    static void SetVideoPreview(QvoWindowHandle view);
    static bool RtcGetVideoPreviewState();
    static tagSDKERR RtcEnableLocalVideo(bool enable);
    static bool MayFilm();  ///< false if the engine has closed the camera
    [[nodiscard]] static tagSDKERR RtcSetVideoMuteImage(const std::string& path, uint32_t mode);
    static tagSDKERR SetDefaultCapture(const std::string& path);
    static uint32_t EnableVideoMuteForceImage(uint32_t enable);
    static tagSDKERR RtcFilpCamera(uint32_t captureIndex);
    static void EnableCamera2(bool enable);
    static bool GetEnableCamera2();
    static uint32_t SetExternalVideoCapture(bool enable);
    static bool IsVideoCaptureExternal();  ///< as the engine has accepted it
    static uint32_t SetExtCaptureInput(const ExtVideoFrameInfo& frame);
    static tagSDKERR RtcSetVideoBeauty(bool enable);
    static tagSDKERR RtcStartVideoBeauty();  ///< sets it again, as it was last set
    static tagSDKERR RtcSetVideoBrighten(bool enable);
    static tagSDKERR RtcStartVideoBrighten();

    // ---- How videos are drawn ----
    static tagSDKERR RtcSetVideoRender(uint32_t wndType, uint32_t displayType, uint32_t rotation,
                                       uint32_t mirrorType, uint32_t devideOrientation);
    static tagSDKERR SetLocalDisplayType(uint32_t displayType);
    static tagSDKERR RtcSaveDevideDisplayType(uint32_t displayType);
    static tagSDKERR RtcSaveDevideOrientation(uint32_t orientation);
    static tagSDKERR RtcSetCaptureRotation(uint32_t captureIndex, uint32_t captureRotation);
    static tagSDKERR RtcSetDisplayRotation();
    static void RtcSetRenderMode(uint32_t renderMode);
    static int32_t GetVideoRenderMode();

    // ---- How the user's own video is encoded ----
    static tagSDKERR RtcSetVideoEncParam();
    static tagSDKERR SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                            int32_t corpVideoType, int32_t h265Enable);
    static tagSDKERR SetConfVideoLimit(uint32_t maxBandWidth, uint32_t resolutionType);
    static uint32_t GetMaxBandWidth();  ///< kbit/s, as last told to the engine
    static H265Config GetEnableH265();
    static tagSDKERR SetH265Config(const H265Config& config);
    static tagSDKERR SetConfH265Enable(uint32_t enable);
    /// `switchType` is 0 for the application's wish, and 1 for the device's.
    static void SetH264HWSwitch(uint32_t enable, uint32_t switchType);
    static uint32_t SetULXKeyFrameInterval(int32_t interval, uint32_t sourceType);

    // ---- Received videos ----
    [[nodiscard]] static tagSDKERR RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo> views, bool isBatch);
    [[nodiscard]] static tagSDKERR RtcSetAllSvcAux(std::span<SvcBindDecoderInfo> views);
    static tagSDKERR AuxWatch(bool isCancel, const std::string& userId);
    static tagSDKERR RtcMuteAllRemoteVideo(bool isMute);
    static tagSDKERR RtcMuteAllRemoteAux();
    static void SetVideoMaxRecvBandwidth(uint32_t bandwidth);
    static void SetMediaWatchMinBandWidth(int32_t bandwidth720p, int32_t bandwidth1080p);
    static uint32_t SupportMaxStream(bool isDataShare);
    static void SetWindowResolution(const tagWindowResolutionParam& resolution);
    static void SetUIScreenMode(int32_t mode);
    static void SetEnableNoMark(uint32_t enable);
    static void RtcSetVideoQualityMode(int32_t mode);

    // ---- Models: virtual background, super resolution, quality assessment ----
    static void SetVirtualBackGroundProcessModel(const tagQvoVirtualBackgroundModelPaths& paths);
    static void LoadVideoBackgroundProcessModel();
    static void UnloadVideoBackgroundProcessModel();
    /// Loads the model for virtual backgrounds, if a background is wanted and the model is missing. When a
    /// conference ends without a background, the model is unloaded.
    static void LoadMissingBackgroundModel(uint32_t mode);
    /// Sets the virtual background again, because each room and preview begins without it.
    static void RestoreVirtualBackground();
    static void HandleRtcNotifyBackgroundProcessResult(uint32_t result);
    static tagQvoBgTypeErr GetBackGroundProcessModel();
    static bool IsBackgroundPictureRefused();  ///< the engine has the model, and cannot use the picture
    static void SetVituralBackGroundMode(const std::string& image, uint32_t mode);
    static bool RtcIsSupportBackgroundProcess();
    static bool RtcIsSupportSuperResolution();
    static uint32_t RtcSetEnableSuperResolution(uint32_t capability);
    static uint32_t RtcGetEnableSuperResolution();
    static tagSDKERR RtcSetSuperResolution(bool enable, int32_t mediaType);  ///< 0 videos, 2 shared content
    static uint32_t SetVqaMode(uint32_t mode);
    static tagSDKERR RtcSetVideoQualityAssessmentModelPath(const std::string& modelPath);
    static void RtcEnableVideoQualityAssessment();
    static uint32_t GetAbilityMask();
    static void GetAlgoInfo(sorvik::nmx::SRTCAlgoInfo* info);

    // ---- Abilities of the media server ----
    static void SetMediaCapbility(const tagQvoMediaCapbilityParam& capability);
    static uint32_t RtcMediaCapControl(uint32_t enable, sorvik::nmx::SRTCMediaCapType type,
                                       const std::string& text = {});
    static uint32_t SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info);
    /// Forgets the user's background and voice, because the next account has others.
    static void ForgetUser();
    static void SetCloudVrbkType(uint32_t type);
    static uint32_t GetCloudVrbkType();

    // ---- Raw frames ----
    static tagSDKERR EnableRtcAudioRecordRawCallback();
    static tagSDKERR EnableRtcAudioPlaybackRawCallback();
    static tagSDKERR EnableRtcAudioMixAllRawCallback();
    static tagSDKERR DisableRtcAudioRecordRawCallback();
    static tagSDKERR DisableRtcAudioPlaybackRawCallback();
    static tagSDKERR DisableRtcAudioMixAllRawCallback();
    static tagSDKERR RegisterRtcAudioFrameObserver();
    static tagSDKERR UnregisterRtcAudioFrameObserver();
    static tagSDKERR EnableRtcVideoRawCallback();
    static tagSDKERR DisableMediaProcess();
    static tagSDKERR EnableSpecifyNodesMicInCallback(bool enable);
    static tagSDKERR EnableSpecifyNodesVQECallback(bool enable);
    static uint32_t EnableSpecifyNodesAudioCallback(bool enable, int32_t param);
    /// Called with the sample rate of the user's sound, in hertz, whenever it changes.
    using SampleRateFunc = void (*)(int sampleRate);
    static tagSDKERR RtcSetGetSampleRateFun(SampleRateFunc function, void* context);
    /// Whether the application's sound is mixed into the user's.
    static void RtcResetAudioMixFlag(bool enable);
    /// Called on media threads.
    static void RtcRawDataRecordAudioFrameCallback(sorvik::nmx::SRTCAudioFrame* frame);

    // ---- Local recording ----
    static uint32_t StartLocalRecordEngine(const std::string& path);
    static void SetLocalRecordParam(const sorvik::nmx::SRTCLocalRecordParam& param);
    static void PushRecordVideoFrame(const ExtVideoFrameInfo& frame);
    static tagSDKERR SetRecordCallback(sorvik::nmx::SRTCRecordCallback callback);

    // ---- Sharing over the auxiliary stream ----
    static void RtcSetEnableCollaborate(uint32_t enable);
    static bool RtcGetEnableCollaborate();       ///< any thread
    static bool RtcGetEnableCollaborateShare();  ///< any thread
    static void AuxSetInitParam(const tagQvoMobileDataConfParams* params);
    static void ConfigAuxSdpParams(const sorvik::nmx::SRTCAuxSdpParam& param);
    static void SetAuxConfRunningMode(uint32_t mode);
    static uint32_t AuxSendAnnotationData(const sorvik::nmx::AuxNativeSdkCallRecord& call);
    static void AuxGetStreamStats(sorvik::nmx::SRTCAuxStreamStats* stats, uint32_t* count);
    [[nodiscard]] static uint32_t PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    static tagSDKERR ReleasePrepareDataShare();
    [[nodiscard]] static tagSDKERR StartScreenShare(const sorvik::nmx::SRTCScreenShareParam& param);
    static tagSDKERR StopScreenShare();
    [[nodiscard]] static tagSDKERR StartCameraShare(const std::string& cameraName,
                                                    const std::string& cameraPath, uint32_t shareAudio,
                                                    uint32_t shareStrategy);
    static tagSDKERR StartWhiteBoardShare(const sorvik::nmx::SRTCWbShareParam& param);
    static tagSDKERR StopWhiteBoardShare();
    [[nodiscard]] static tagSDKERR SetCastShareParam(const tagQvoCastShareConfig* config);
    static uint32_t AuxUpdateShare(uint64_t timeStamp);
    static void ChangeShareResolution(uint32_t width, uint32_t height);
    static void SetSharePreview(uint32_t preview);
    static tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<int32_t>& windows);
    static tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);
    static uint32_t RemoteControlAction(const std::string& userId,
                                        sorvik::nmx::SRTCRemoteControlAction action);

    // ---- Received shares and annotation, by the sharer's number in the engine ----
    static void SetAuxRenderViewSize(uint64_t userNo, uint32_t width, uint32_t height);
    static void GetAuxShareRenderScaleOffset(uint64_t userNo, float* scaleX, float* scaleY, int32_t* offsetX,
                                             int32_t* offsetY);
    static uint32_t GetAuxShareMonitorPPI(uint64_t userNo, float* ppiX, float* ppiY);
    static void GetAuxSharePaintprop(uint64_t userNo, float* scale, int32_t* offsetX, int32_t* offsetY);
    static void SetAuxSharePaintprop(uint64_t userNo, uint32_t isDrawOrigin, int32_t offsetX,
                                     int32_t offsetY);
    static void UpdateAuxViewDataInfo(const tagQvoViewDataInfo* info);
    static void UpdateAuxShareRenderFrameMode(uint32_t mode);
    static void GetAuxScreenData(tagAUXScreenData* data);
    static uint32_t RtcStartIndAnno(const sorvik::nmx::SRTCIndAnnoParam& param);
    static uint32_t RtcStopIndAnno(const std::string& userId);
    static void SetAnnoName(const sorvik::nmx::SRTCAnnoName& name);
    static void DrawAnnotationStart(uint64_t userNo, int32_t x, int32_t y);
    static void DrawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y);
    static void DrawAnnotationDone(uint64_t userNo, uint32_t done);
    static void SetAnnoPen(uint32_t value1, uint32_t value2, uint32_t value3, uint32_t value4);
    static void SetAuxAnnoBrush(uint32_t value1, uint32_t value2);
    static void SetForegroundAnnoWindow();
};
