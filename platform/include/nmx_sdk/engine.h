#pragma once

#include "nmx_sdk/devices.h"
#include "nmx_sdk/event_handler.h"
#include "nmx_sdk/frames.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/stats.h"
#include "nmx_sdk/video.h"

struct tagTrackInfo;
struct tagVeskDeviceInfo;

namespace sorvik::nmx {

// Called on threads of the engine.
using SRTCMsgDotCountCallback = void (*)(const char* module);
using SRTCUtSubEventCallback = void (*)(const char* index, const char* subEventName);

/// The media engine of most conferences. There is one for the whole life of the process. Any thread may call
/// it, and no call waits for a callback. Operations return 0 for success, or an error code of the engine.
/// Results of what was started come through ISRTCEngineEventHandler.
class ISRTCEngine {
public:
    // ---- Start ----
    static constexpr uint32_t kInformalInterface = 1;
    /// Writes the address of a further interface: for kInformalInterface, ISRTCInformal.
    virtual uint32_t queryInterface(uint32_t id, void** object) = 0;
    virtual uint32_t setLogParam(bool enable, const SRTCLogParam* param) = 0;
    virtual uint32_t setConfigFilePath(const char* path) = 0;
    virtual uint32_t setTerminalParam(const char* first, uint32_t firstSize, const char* second,
                                      uint32_t secondSize) = 0;
    virtual uint32_t setTerminalType(const char* terminalType) = 0;
    virtual uint32_t setTerminalInfo(const tagVeskDeviceInfo* info) = 0;
    virtual uint32_t setUtSubEventCallbacks(SRTCUtSubEventCallback start, SRTCUtSubEventCallback finish) = 0;
    virtual uint32_t setMsgDotCountCallback(SRTCMsgDotCountCallback callback) = 0;
    virtual uint32_t setInitSwitchA(bool highResolutionSvc) = 0;
    virtual uint32_t setInitSwitchB(bool enable) = 0;
    virtual uint32_t setInitSwitchC(bool enable) = 0;
    virtual uint32_t setInitSwitchD(bool hardCodecForced) = 0;
    virtual uint32_t setInitSwitchE(bool h265Disabled) = 0;
    virtual uint32_t enableInitSwitchF(bool enable) = 0;
    virtual uint32_t setInitOptions(int32_t value, bool enable) = 0;
    virtual uint32_t setExternalAudioCapture(bool enable, int32_t sampleRate, int32_t channels) = 0;
    /// The engine calls the handler from now on, until the process ends.
    virtual uint32_t initialize(const SRTCInitParam* param, ISRTCEngineEventHandler* handler) = 0;
    virtual uint32_t enableFeatureA(bool enable) = 0;
    virtual uint32_t enableFeatureB(bool enable) = 0;
    virtual uint32_t enableFeatureC(bool enable) = 0;
    virtual uint32_t enableFeatureD(bool enable) = 0;
    virtual uint32_t enableFeatureE(bool enable) = 0;
    virtual uint32_t setStatsInterval(uint32_t interval) = 0;
    virtual uint32_t setVolumeIndicationMode(uint32_t mode) = 0;
    virtual uint32_t setStoredOption(uint32_t reserved, uint32_t option) = 0;
    /// Settings by name: one JSON object with dotted keys, such as {"media.watch.nomark": 1}.
    virtual uint32_t setParameters(const char* json) = 0;

    // Each of these may return null, and another object at the next call.
    virtual ISRTCAudioDeviceManager* getAudioDeviceManager() = 0;
    virtual ISRTCVideoDeviceManager* getVideoDeviceManager() = 0;
    virtual ISRTCMediaManager* getMediaManager() = 0;

    // ---- Identity and network ----
    virtual uint32_t setAppId(const char* appId) = 0;
    virtual uint32_t setUserId(const char* userId) = 0;
    virtual uint32_t setRtcUrl(const char* url) = 0;
    virtual uint32_t setConfId(const char* confId, const char* subConfId) = 0;
    virtual uint32_t setLocalIp(const char* ip) = 0;
    virtual uint32_t setNetworkProxy(const char* uri, uint32_t port, const char* userName,
                                     const char* password) = 0;
    virtual uint32_t setCaVerify(bool verify, const char* caCertPath, const char* crlPaths,
                                 const char* domainSuffix) = 0;
    virtual uint32_t setMediaTransMode(const char* mode, uint32_t setType) = 0;
    virtual uint32_t switchMediaNet(const SRTCMediaNetParam* param) = 0;
    virtual uint32_t startMrcDetect() = 0;
    virtual uint32_t setMrcDetectResult(const char* result, const char* requestSn) = 0;
    virtual uint64_t getTotalPacketCount() = 0;
    virtual uint32_t getModemThreshold(int32_t* high, int32_t* low) = 0;
    virtual uint32_t getPriorityDscp(int32_t* dscp) = 0;
    virtual uint32_t modemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) = 0;
    virtual uint32_t responseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) = 0;
    virtual uint32_t notifyGetModemBuf() = 0;

    // ---- Telemetry and the computer ----
    virtual uint32_t setUtPublicParam(const SRTCUtPublicParam* param) = 0;
    virtual uint32_t setAccessSubType(const char* accessSubType) = 0;
    virtual uint32_t setServerUtcTime(uint64_t serverUtcTime, uint64_t baseTime) = 0;
    virtual uint32_t setTrackInfo(const tagTrackInfo* info) = 0;
    virtual uint32_t setMediaDotConfig(uint32_t first, uint32_t second, uint32_t third) = 0;
    virtual uint32_t setEnableCHRParam(bool enable) = 0;
    virtual uint32_t setCpuAndPcInfo(const SRTCCpuAndPcInfo* info) = 0;
    virtual uint32_t setAuxCpuAutoControl(uint32_t isRaise) = 0;
    virtual uint32_t getSystemInfo(tagGlobalSysInfo* info) = 0;
    virtual uint32_t reportDeviceStatus(const SRTCDeviceStatus* status) = 0;
    virtual int32_t getRecvCheckErrDataNum() = 0;

    // ---- Rooms ----
    virtual uint32_t joinRoom(const SRTCJoinParam* param, const char* roomId, uint32_t mediaType) = 0;
    virtual uint32_t leaveRoom(uint32_t leaveMode) = 0;
    virtual uint32_t leaveRoomById(const char* roomId, uint32_t mode) = 0;
    virtual uint32_t setMainRoomId(const char* roomId) = 0;
    virtual uint32_t setNextJoinOption(bool isNoStream) = 0;
    virtual uint32_t setJoinOption(bool disablePortAttackDefense) = 0;
    virtual uint32_t setUserRole(SRTCRoleType role) = 0;
    virtual uint32_t setRoomUserRole(const char* roomId, SRTCRoleType role) = 0;
    virtual uint32_t changeUserName(const char* name) = 0;
    virtual uint32_t getUserNoByUserId(SRTCUserNoInfo* info) = 0;
    virtual uint32_t getUserIdByUserNo(SRTCUserNoInfo* info) = 0;
    virtual uint32_t enableWaitingRoomMode(bool enable) = 0;
    virtual uint32_t setInterpreterLocalConfirmed(bool isPending) = 0;
    virtual uint32_t setInterpreterWorking(const char* roomId, bool isWorking) = 0;
    virtual uint32_t mediaCapControl(const SRTCMediaCapControl* control) = 0;
    virtual uint32_t enableSrtp(bool enable) = 0;

    // ---- Sound in and out ----
    virtual uint32_t adjustRecordingVolume(uint32_t volume) = 0;  ///< 0 to 10
    virtual uint32_t adjustPlaybackVolume(uint32_t volume) = 0;
    virtual uint32_t MuteAllRemoteAudio(bool isMute) = 0;
    virtual uint32_t setAudioRouteMode(uint32_t mode) = 0;
    virtual uint32_t setBypassSystemAPOS() = 0;
    virtual uint32_t StartAudioPreview() = 0;
    virtual uint32_t StopAudioPreview() = 0;
    virtual uint32_t setMicLevelTimer(bool enable) = 0;
    virtual uint32_t setSpkLevelTimer(bool enable) = 0;
    virtual uint32_t StartAudioFile(const char* path, uint32_t reserved1, int32_t loopCount,
                                    uint32_t reserved2, bool isSpeakerCheck) = 0;
    virtual uint32_t StopAudioFile() = 0;
    virtual uint32_t setAudioSampleRate(uint32_t sampleRate) = 0;
    virtual uint32_t setAudioCodecSampleRate(uint32_t sampleRate) = 0;
    virtual uint32_t setLocalAudioEncode(bool needEncoder, bool needCapture) = 0;
    virtual uint32_t setAudioForcedForwarding(bool enable) = 0;
    virtual uint32_t setShareComputerSound(bool enable) = 0;
    virtual uint32_t enableAudioShare(bool enable) = 0;
    virtual uint32_t setAudioFrameOutputFormat(const SRTCExternalAudioFrame* frame) = 0;
    virtual uint32_t enableSpecifyNodesAudio(bool enable, int32_t param) = 0;
    virtual uint32_t configAudioFrequency(bool enable, uint32_t period, const char* folder) = 0;

    // ---- Sound processing ----
    virtual uint32_t setAudioVqeModel(int32_t model) = 0;
    virtual uint32_t SetUlxVqeParam(const char* param) = 0;
    virtual uint32_t enableDownstreamAnr(bool enable) = 0;
    virtual uint32_t enableVoiceBasedDenoising(bool enable) = 0;
    virtual uint32_t enablePassHardwareParam(bool enable) = 0;
    virtual uint32_t LoadVoiceActivityDetectionModel(uint32_t modelType, const char* path) = 0;
    virtual uint32_t UnloadVoiceActivityDetectionModel(uint32_t modelType) = 0;
    virtual uint32_t enableHowlingDetect(bool enable) = 0;
    virtual uint32_t enableHowlingControl(bool enable) = 0;
    virtual uint32_t setEchoDetectConfig(bool enable, uint32_t interval) = 0;
    virtual uint32_t setAnomalySoundDetectConfig(bool enable, uint32_t interval) = 0;
    virtual uint32_t setBGMDetectSensitivity(int32_t level) = 0;
    virtual uint32_t startBGMDetect() = 0;
    virtual uint32_t stopBGMDetect() = 0;
    virtual uint32_t setOriginalSound(bool enable, bool hiFiMusicMode, bool aec) = 0;
    virtual uint32_t setOriginalChannel(uint32_t mode) = 0;
    virtual uint32_t getOriginAudioVolume() = 0;
    virtual uint32_t setOriginAudioVolume(uint32_t volume) = 0;
    virtual uint32_t setOriginAudioVolumeRecover(bool recover) = 0;
    virtual uint32_t saveVoiceprintRecordFile(const char* folder) = 0;
    virtual uint32_t ExtractAudioEMB(uint32_t reserved, uint32_t first, uint32_t second) = 0;

    // ---- The user's video ----
    virtual uint32_t enableLocalVideo(bool enable) = 0;
    virtual uint32_t muteLocalVideo(bool isMute) = 0;
    virtual uint32_t setVideoMuteImage(const char* path, uint32_t mode) = 0;
    virtual uint32_t setPreviewDevice(const char* deviceId) = 0;
    virtual uint32_t startPreview(uint32_t kind,
                                  const char* deviceId) = 0;  ///< 0: user's video, 1: shared camera
    virtual uint32_t stopPreview() = 0;
    virtual bool getVideoPreviewState() = 0;
    virtual uint32_t setVideoPreview(uintptr_t view) = 0;
    virtual uint32_t SwitchCamera(uint32_t captureIndex) = 0;
    virtual uint32_t enableCamera2(bool enable) = 0;
    virtual uint32_t startCameraCheck() = 0;
    virtual uint32_t stopCameraCheck() = 0;
    virtual uint32_t setExternalVideoCapture(bool enable) = 0;
    virtual uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame, uint32_t rotation) = 0;
    virtual uint32_t setVideoBeauty(bool enable) = 0;
    virtual uint32_t setVideoBrighten(bool enable) = 0;
    virtual uint32_t setVideoProcessFrameRate(uint32_t frameRate) = 0;
    virtual uint32_t setVideoEncodeMode(uint32_t mode) = 0;
    virtual uint32_t setVideoEncodeParam(uint32_t maxBandWidth, const SRTCEncodeLevel* levels, uint32_t count,
                                         uint32_t cpuLevel) = 0;
    virtual uint32_t setKeyFrameInterval(int32_t interval) = 0;
    virtual uint32_t setH265(bool enable, uint32_t delayTime) = 0;

    // ---- Windows and received videos ----
    virtual uint32_t setVideoWindow(uintptr_t render, uint32_t renderType) = 0;
    virtual uint32_t setViewOption(uint32_t viewMode) = 0;
    virtual uint32_t setupLocalView(uintptr_t view) = 0;
    virtual uint32_t setupAllRemoteView(uint32_t count, const SRTCRemoteView* views) = 0;
    virtual uint32_t setupAllRemoteViewForBatch(uint32_t count, const SRTCRemoteView* views) = 0;
    virtual uint32_t muteAllRemoteVideo(bool isMute) = 0;
    virtual uint32_t muteAllRemoteAux() = 0;
    virtual uint32_t supportMaxStream(bool isDataShare) = 0;
    virtual uint32_t setWindowResolution(uint32_t width, uint32_t height) = 0;
    virtual int32_t getVideoRenderMode() = 0;

    // ---- Local recording ----
    virtual uint32_t startLocalRecord(const char* path) = 0;
    /// All fields 0: ends the recording.
    virtual uint32_t setLocalRecordParam(SRTCLocalRecordParam param) = 0;
    virtual uint32_t pushRecordVideoFrame(const SRTCExternalVideoFrame* frame) = 0;
    virtual uint32_t setRecordCallback(SRTCRecordCallback callback) = 0;

    // ---- Sharing ----
    virtual uint32_t setCollaborate(bool enable) = 0;
    virtual uint32_t setAuxInitParam(const SRTCAuxInitParam* param) = 0;
    virtual uint32_t setAuxSdpParams(const SRTCAuxSdpParam* param) = 0;
    virtual uint32_t setAuxConfRunningMode(uint32_t mode) = 0;
    virtual uint32_t setupAllRemoteAux(uint32_t count, const SRTCAuxView* views) = 0;
    virtual uint32_t sendAuxData(const AuxNativeSdkCallRecord* call) = 0;
    virtual uint32_t getAuxStreamStats(SRTCAuxStreamStats* stats, uint32_t* count) = 0;
    virtual uint32_t prepareDataShare(const SRTCPrepareDataShareParam* param) = 0;
    virtual uint32_t releasePrepareDataShare() = 0;
    virtual uint32_t startScreenShareAux(const SRTCScreenShareParam* param) = 0;
    virtual uint32_t stopScreenShareAux() = 0;
    virtual uint32_t startCameraShareAux(const SRTCCameraShareParam* param) = 0;
    virtual uint32_t startWbShareAux(const SRTCWbShareParam* param) = 0;
    virtual uint32_t stopWbShareAux() = 0;
    virtual uint32_t StartCastShareParam(const SRTCCastShareParam* param) = 0;
    virtual uint32_t AuxUpdateShare(uint64_t timeStamp) = 0;
    virtual uint32_t changeShareResolution(uint32_t width, uint32_t height) = 0;
    virtual uint32_t setSharePreview(uint32_t preview) = 0;
    virtual uint32_t setSkipPrivacyWindowInfo(const int32_t* windows, uint32_t count) = 0;
    virtual uint32_t updateDisplayInfo(const SRTCDisplayInfo* info) = 0;
    virtual uint32_t remoteControlAction(const char* userId, SRTCRemoteControlAction action) = 0;

    // ---- Received shares ----
    virtual uint32_t setAuxRenderViewSize(uint64_t userNo, uint32_t width, uint32_t height) = 0;
    virtual uint32_t getAuxShareRenderScaleOffset(uint64_t userNo, float* scaleX, float* scaleY,
                                                  int32_t* offsetX, int32_t* offsetY) = 0;
    virtual uint32_t getAuxShareMonitorPPI(uint64_t userNo, float* ppiX, float* ppiY) = 0;
    virtual uint32_t getAuxSharePaintprop(uint64_t userNo, float* scale, int32_t* offsetX,
                                          int32_t* offsetY) = 0;
    virtual uint32_t setAuxSharePaintprop(uint64_t userNo, bool isDrawOrigin, int32_t offsetX,
                                          int32_t offsetY) = 0;
    virtual uint32_t updateAuxViewDataInfo(const SRTCViewDataInfo* info) = 0;
    virtual uint32_t updateAuxShareRenderFrameMode(uint32_t mode) = 0;
    virtual uint32_t getAuxScreenData(tagAUXScreenData* data) = 0;

    // ---- Annotation ----
    virtual uint32_t startIndependentAnnotation(const SRTCIndAnnoParam* param) = 0;
    virtual uint32_t stopIndependentAnnotation(const SRTCIndAnnoParam* param) = 0;
    virtual uint32_t setAnnotationName(const SRTCAnnoName* name) = 0;
    virtual uint32_t drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) = 0;
    virtual uint32_t drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) = 0;
    virtual uint32_t drawAnnotationDone(uint64_t userNo, bool done) = 0;
    virtual uint32_t setAnnotationPen(uint32_t value1, uint32_t value2, uint32_t value3, uint32_t value4) = 0;
    virtual uint32_t setAuxAnnoBrush(uint32_t value1, uint32_t value2) = 0;
    virtual uint32_t setForegroundAnnoWindow() = 0;

protected:
    ~ISRTCEngine() = default;
};

/// Further functions of the engine. Most of them need models that have to be loaded.
class ISRTCInformal {
public:
    virtual uint32_t registerInformalHandler(ISRTCInformalEventHandler* handler) = 0;
    /// Unloads the models. The interface can still be used.
    virtual uint32_t releaseInformal() = 0;

    virtual uint32_t setRenderParam(const SRTCRenderParam* param) = 0;
    virtual uint32_t setCaptureParam(const SRTCCaptureParam* param) = 0;

    virtual uint32_t getAICapabilityCount() = 0;
    virtual uint32_t enableSuperResolution(bool enable) = 0;
    virtual uint32_t enableVideoQualityAssessment(uint32_t mode, const char* modelPath) = 0;

    virtual uint32_t getBackgroundProcessAbility() = 0;
    virtual uint32_t loadBackgroundProcessModel(const char* procPath, const char* npuPath,
                                                const char* mnnPath, const char* vinoPath,
                                                const char* logPath) = 0;
    virtual uint32_t setVirtualBackground(uint32_t mode, const char* image) = 0;
    virtual uint32_t getAbilityMask() = 0;
    virtual uint32_t getAlgoInfo(SRTCAlgoInfo* info) = 0;

protected:
    ~ISRTCInformal() = default;
};

}  // namespace sorvik::nmx

/// Returns the process's engine, or null when it cannot be created.
sorvik::nmx::ISRTCEngine* createNmxEngine();
