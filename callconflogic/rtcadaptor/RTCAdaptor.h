#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "msgcenter/RoomExit.h"
#include "qvo/result_codes.h"
#include "rtc_sdk/engine.h"
#include "util/MediaRecords.h"

/// The RTC media engine, as the rest of the library uses it. The engine's library is loaded at run time, and
/// only if the application asks for it. Settings are kept here too, for an engine that starts later.
/// Functions return 0, a code of this library, or a code of the engine: those with a tagSDKERR have it
/// converted by ErrorCodeConvert, those with a number return it as it is. Without an engine, a request does
/// nothing and returns a failure. Some functions are never called.
///
/// Logic thread only. The engine's events come to RTCNotifyAdaptor.
class RTCAdaptor {
public:
    // ---- Start and end ----
    /// Loads the library from `libraryFolder`, or from the folder of the lower libraries if that is empty.
    /// Creates the engine if there is none yet. The engine writes its log to a folder of its own in
    /// `logPath`.
    static tagSDKERR RtcSetLogParam(const std::string& logPath, const std::string& libraryFolder);
    static tagSDKERR RTCUpdateLogPath(const std::string& logPath);
    static tagSDKERR RTCInit();
    static bool IsInitFinish();
    static tagSDKERR RTCUnInit();
    /// Creates the engine if that has failed at the start. Null if the engine cannot be created, or if the
    /// application does not use it.
    static sorvik::rtc::ISRTCEngine* GetRtcEngine();

    // ---- Identity and network ----
    static void RtcSetAppId(const std::string& appId);
    static std::string RtcGetAppId();
    static void RtcSetRtcUrl(const std::string& url);
    static std::string RtcGetRtcUrl();
    static void RtcSetUserId(const std::string& userId);
    static void RtcSetAppInfo(const std::string& appInfo);
    static void RtcSetDefPicPath(const std::string& path);  ///< shown while the camera is off
    static void RtcSetCorpId(const std::string& corpId);
    static void RtcSetConfCorpId(const std::string& corpId);
    static void RtcSetNetworkMode(int32_t mode);
    static void RtcSetHasSorvikProxy(bool hasProxy);
    static void RtcSetNetworkProxy(const NetworkProxy& proxy);
    /// Each argument is a list of addresses, separated by ";".
    static void RtcSetBackupIp(const std::string& backupIp, const std::string& internalBackupIp);
    static tagSDKERR RtcSetCaVerify();

    // ---- Room ----
    /// Starts to join. The outcome comes as an event of the engine.
    [[nodiscard]] static tagSDKERR RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* roomHandle,
                                                     const RoomUserInfo& user, const MainRoomInfo& room);
    static tagSDKERR RtcLeaveConf();
    static RoomExit& Exit();  ///< the caller of RtcOnekeyJoinConf waits until the last room is left
    static bool HasLeftRoom(const std::string& roomId);
    static tagSDKERR RtcSetUserRole(uint32_t role);
    static tagSDKERR RtcChangeSelfName(const std::string& name);
    static tagSDKERR EnableE2EE();  ///< the engine has none
    static uint32_t RtcGetConfHandle();
    static uint32_t GetCurrentRoomHandle();
    static void SetCurrentRoomHandle(uint32_t handle);
    static std::string RtcGetLocalUserId();
    static std::string RtcGetJoinString1();
    static std::string RtcGetJoinString2();

    // ---- Devices: 0 microphones, 1 speakers, 2 cameras ----
    static tagSDKERR RtcGetMediaDevice(std::vector<DeviceBaseInfo>& devices,
                                       uint32_t deviceType);  ///< appends
    [[nodiscard]] static tagSDKERR RtcSetMicIndex(const std::string& name);
    [[nodiscard]] static tagSDKERR RtcSetSpkIndex(const std::string& name);
    [[nodiscard]] static tagSDKERR RtcSetCamIndex(const std::string& deviceId);
    static tagSDKERR RtcFilpCamera(uint32_t captureIndex);
    static tagSDKERR RtcMicPermission();
    static tagSDKERR RtcStartMicDeviceTest(uint32_t interval);  ///< milliseconds
    static tagSDKERR RtcFinishMicDeviceTest();
    static tagSDKERR RtcPlaybackDeviceTest(const std::string& path);
    static tagSDKERR RtcFinishPlaybackDeviceTest();

    // ---- Volumes and mutes ----
    static tagSDKERR RtcGetMicVolume(uint32_t* volume);
    static tagSDKERR RtcSetMicVolume(uint32_t volume);
    static tagSDKERR RtcGetSpkVolume(uint32_t* volume);
    static tagSDKERR RtcSetSpkVolume(uint32_t volume);
    [[nodiscard]] static tagSDKERR RtcMuteMic(bool isMute);
    static tagSDKERR RtcMuteSpk(bool isMute);
    static tagSDKERR RtcSetMuteAllAudio(bool isMute);
    static tagSDKERR RtcGetSysSpkMuteState(uint32_t* isMute);
    static tagSDKERR RtcSetSysSpkMuteState(bool isMute);
    static uint32_t EnableAudioUpstream(bool enable);
    static uint32_t EnableAudioDownstream(bool enable);
    static tagSDKERR RtcSetShareComputerSound(bool enable);

    // ---- Sound ----
    static tagSDKERR ConfigAudioVqeAvc(bool enable);
    static tagSDKERR RtcStartAudioTNR(bool enable);
    static tagSDKERR RtcStartAudioTNR();  ///< sets it again, as it was last set
    static tagSDKERR RtcSetEnableOriginalVoice(bool enable);
    static tagSDKERR EnableAudioModel(const std::string& modelName, int32_t type);  ///< type 1 switches it on
    static tagSDKERR RtcSetAIModelPath(uint32_t modelType, uint32_t loadType, const std::string& modelPath);
    static tagSDKERR RtcEnableHowlingDetect(bool enable);
    static tagSDKERR RtcEnableHowlingControl(bool enable);
    static tagSDKERR RtcEnableVoiceBasedDenoising(bool enable);
    static tagSDKERR RtcSetAudioOptimize(bool enable);
    [[nodiscard]] static tagSDKERR RtcMediaStartPlay(int32_t loopCount, const std::string& path,
                                                     int32_t* playHandle);
    static tagSDKERR RtcMediaStopPlay();
    static tagSDKERR RtcSetBypassSystemAPOS();
    static void PushAudioData(const int16_t* samples, uint32_t count);

    // ---- The user's own video ----
    [[nodiscard]] static tagSDKERR RtcSetVideoWindow(QvoWindowHandle render, QvoWindowHandle renderView);
    static void SetVideoPreview(QvoWindowHandle view);
    static tagSDKERR RtcSetVideoRender(uint32_t wndType, uint32_t displayType, uint32_t rotation,
                                       uint32_t mirrorType, uint32_t devideOrientation);
    static tagSDKERR RtcSaveDevideOrientation(uint32_t orientation);
    static tagSDKERR RtcSetCaptureRotation(uint32_t captureIndex, uint32_t captureRotation);
    static tagSDKERR RtcSetDisplayRotation();
    [[nodiscard]] static tagSDKERR RtcSetVideoMuteImage(const std::string& path, uint32_t mode);
    static tagSDKERR RtcSetDefaultVideoMuteImage(const std::string& path);
    static bool MayFilm();  ///< false if the engine has closed the camera
    static tagSDKERR RtcStartVideoBeauty(bool enable);
    static tagSDKERR RtcStartVideoBeauty();  ///< sets it again, as it was last set
    static tagSDKERR RtcSetVideoEncParam();
    static tagSDKERR RtcSetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                               int32_t corpVideoType);
    static uint32_t GetMaxBandWidth();  ///< kbit/s, as last told to the engine
    static uint32_t SetExtCaptureInput(const ExtVideoFrameInfo& frame);

    // ---- Received videos ----
    [[nodiscard]] static tagSDKERR RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo> views);
    /// Returns the window that shows this participant, or 0. A width of 0 means a window of any size.
    static QvoWindowHandle RtcGetViewByUserId(const std::string& userId, uint32_t width = 0,
                                              uint32_t height = 0);
    static tagSDKERR RtcMuteAllRemoteVideo(bool isMute);

    // ---- Raw frames ----
    static tagSDKERR EnableRtcAudioRawCallback();
    static tagSDKERR EnableRtcVideoRawCallback();
    static tagSDKERR DisableRtcAudioRawCallback();
    static tagSDKERR DisableRtcVideoRawCallback();
    using SampleRateFunc = void (*)(int sampleRate);
    static tagSDKERR RtcSetGetSampleRateFun(SampleRateFunc function, void* context);
    static void RtcResetAudioMixFlag(bool enable);

    // ---- What this engine does not have ----
    static tagSDKERR RtcSetConfigFilePath(const std::string& path);
    static tagSDKERR RtcSetTerminalParam(const char* first, uint32_t firstSize, const char* second,
                                         uint32_t secondSize);
    static tagSDKERR RtcGetCapture(uint32_t index, uint32_t* maxCap);
    static uint32_t SetExternalVideoCapture(bool enable);
    static tagSDKERR SetEnableH265(const H265Config& config);
    static bool RtcIsSupportSuperResolution();
    static tagSDKERR RtcSetSuperResolution(bool enable, int32_t mediaType);
    static uint32_t RtcGetEnableSuperResolution();
    static tagSDKERR RtcSetLocalRecordPath(const std::string& path);
};
