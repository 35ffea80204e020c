#pragma once

#include <memory>

#include "nmx_sdk/devices.h"
#include "nmx_sdk/frames.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/stats.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace sorvik::nmx {

/// Receives the events of the NMX engine, on threads of the engine. Texts, arrays and records are valid only
/// during the call. The order of the methods is part of the interface. The numbered methods stand for events
/// that the library does not use.
class ISRTCEngineEventHandler {
public:
    virtual ~ISRTCEngineEventHandler() = default;

    // clang-format off
#define UNUSED_EVENT(slot) virtual void onEvent##slot() {}
    UNUSED_EVENT(1) UNUSED_EVENT(2) UNUSED_EVENT(3)
    virtual void onJoinRoomSuccessEx(const char* roomId, const SRTCJoinSucParam& param) {}
    virtual void onJoinRoomFailure(const char* roomId, SRTCRoleType role, uint32_t error, const char* msg) {}
    virtual void onMrcDetectJoinRoomFailed(const char* requestSn) {}
    virtual void onLeaveRoom(const char* roomId, SRTCLeaveReason reason, const SRTCStatsInfo& stats) {}
    UNUSED_EVENT(8)
    virtual void onUserJoined(const char* roomId, const char* userId, uint32_t reserved, uint64_t userNo) {}
    UNUSED_EVENT(10) UNUSED_EVENT(11) UNUSED_EVENT(12)
    virtual void onFirstRemoteVideoDecoded(const char* roomId, const char* userId, uint32_t width,
                                           uint32_t height) {}
    UNUSED_EVENT(14) UNUSED_EVENT(15)
    virtual void onConnectStateChange(const char* roomId, SRTCConnStateTypes state,
                                      SRTCConnChangeReason reason, const char* msg) {}
    UNUSED_EVENT(17) UNUSED_EVENT(18) UNUSED_EVENT(19) UNUSED_EVENT(20) UNUSED_EVENT(21)
    UNUSED_EVENT(22) UNUSED_EVENT(23)
    virtual void onEncodeVideoFrameOutput(const SRTCEncodedVideoFrame* frame) {}
    UNUSED_EVENT(25) UNUSED_EVENT(26)
    virtual void onVideoStats(const char* roomId, const SRTCLocalVideoStats* local, uint32_t localCount,
                              const SRTCRemoteVideoStats* remote, uint32_t remoteCount) {}
    virtual void onAudioStats(const char* roomId, const SRTCLocalAudioStats* local, uint32_t localCount,
                              const SRTCRemoteAudioStats* remote, uint32_t remoteCount) {}
    virtual void onCameraStatus(const tagNmxCameraStatusInfo* info) {}
    UNUSED_EVENT(30) UNUSED_EVENT(31) UNUSED_EVENT(32)
    virtual void onDeviceStateChanged(const char* deviceId, const char* deviceName, SRTCDeviceType type,
                                      SRTCDeviceState state) {}
    virtual void onDeviceVolumeChanged(SRTCDeviceType type, uint32_t volume, uint32_t muted) {}
    virtual void onAppVolumeChanged(SRTCDeviceType type, uint32_t volume, uint32_t muted) {}
    UNUSED_EVENT(36) UNUSED_EVENT(37) UNUSED_EVENT(38) UNUSED_EVENT(39) UNUSED_EVENT(40)
    /// The receiver may keep the array.
    virtual void onUserVolumeStats(const char* roomId, std::shared_ptr<const SRTCVolumeInfo[]> volumes,
                                   uint32_t count, uint32_t totalVolume) {}
    virtual void onActiveSpeaker(const char* userId) {}
    UNUSED_EVENT(43)
    virtual void onLocalAudioSysApiErrNotify(const SRTCAudioDeviceErrInfo& info) {}
    virtual void onLocalVideoStateChanged(SRTCLocalVideoStreamState state,
                                          SRTCLocalVideoStreamStateReason reason, const char* deviceId) {}
    UNUSED_EVENT(46)
    virtual void onStopAudioFileNotify(uint32_t id) {}
    UNUSED_EVENT(48) UNUSED_EVENT(49) UNUSED_EVENT(50) UNUSED_EVENT(51)
    virtual void onHowlingUpDetected(uint32_t result) {}
    virtual void onHowlingDownDetected(uint32_t result) {}
    virtual void onNetworkQuality(const SRTCQualityInfo* up, uint32_t upCount, const SRTCQualityInfo* down,
                                  uint32_t downCount) {}
    UNUSED_EVENT(55) UNUSED_EVENT(56) UNUSED_EVENT(57) UNUSED_EVENT(58) UNUSED_EVENT(59) UNUSED_EVENT(60)
    virtual void onFirstLocalVideoFrame(uint32_t reserved) {}
    UNUSED_EVENT(62) UNUSED_EVENT(63) UNUSED_EVENT(64) UNUSED_EVENT(65) UNUSED_EVENT(66) UNUSED_EVENT(67)
    UNUSED_EVENT(68) UNUSED_EVENT(69) UNUSED_EVENT(70) UNUSED_EVENT(71) UNUSED_EVENT(72) UNUSED_EVENT(73)
    UNUSED_EVENT(74) UNUSED_EVENT(75)
    virtual void onAddNmxTrack(uint32_t first, uint32_t second, bool flag) {}
    virtual void onAddMeetingUserTrack(const char* eventName, const char* json) {}
    virtual void onVoiceDetectNotify() {}  ///< the user speaks while muted
    virtual void onBackGroundProcessResultNotify(uint32_t result) {}
    virtual void onBackGroundProcessAbilityNotify(uint32_t ability) {}
    virtual void onMicInputLevelChanged(uint32_t level) {}
    virtual void onSpkOutputLevelChanged(uint32_t level) {}
    virtual void onAudioStartPlayResultNotify(uint32_t result) {}
    virtual void onEchoDetectionNotify(const SRTCAudioEchoDetectInfo* info) {}
    virtual void onBGMDetectResult() {}
    virtual void onRecvShareSound(const char* userId, bool isSharing) {}
    virtual void onRecvAudioShare(bool enable, int32_t result) {}
    virtual void onMediaNetwrokInfoNotify(const char* roomId, const MediaNetworkInfo* info) {}
    virtual void onVoiceprintRecordResultNotify(const SRTCVoiceprintRecordResult* result) {}
    virtual void onPnrDamageVqmNotify(const char* text) {}
    virtual void onVoicePnrDetectNotify(const tagSRTCPnrDamageInfo* info) {}
    virtual void onPacketParseErrorNotify(uint32_t reserved, uint32_t reason) {}
    virtual void onWssLogReport(const char* text) {}
    virtual void onAnnoStatusNotify(const tagSRTCAnnoInfo* info) {}
    virtual void onAnnoStatusResult(tagSRTCAnnoStatus status, const tagSRTCAnnoInfoItem* item) {}
    virtual void onAuxStatusNotify(tagSRTCAuxStatus status, const tagSRTCAuxInfo* info) {}
    virtual void onAuxStatusResult(tagSRTCAuxStatus status, uint32_t error) {}
    virtual void onWbStatusNotify(tagSRTCWbStatus status, const tagSRTCWbInfo* info) {}
    virtual void onRcActionNotify(tagSRTCRcAction action, const tagSRTCRcInfo* info) {}
    virtual void onRcActionResult(tagSRTCRcAction action, const tagSRTCRcInfo* info) {}
    virtual void onEvent101(uint32_t) {}
    virtual void onEvent102(uint32_t, uint32_t) {}
    UNUSED_EVENT(103)
    virtual void onAuxNativeSdkMsg(AuxNativeSdkMsg* msg) {}
    virtual void onCloudVirtualBackgroundErrorNotify(const tagSRTCMediaCapControlResult* result) {}
    virtual void onCloudAINoiseReductionErrorNotify(const tagSRTCMediaCapControlResult* result) {}
    virtual void onCloudPNRNoiseReductionErrorNotify(const tagSRTCMediaCapControlResult* result) {}
    virtual void onMicRecordErrNotify(const SRTCMicRecordErrInfo* info) {}
    virtual void onAudioPacketVadNotify(uint32_t isVad) {}
    virtual void onAudioInterruptNotify(const tagAudioInterruptSTRU* info) {}
    virtual void onSuperResolutionStateChangedNotify(uint32_t state) {}
    virtual void onSystemInfoDetectNotify(const tagGlobalSysInfo* info) {}
    virtual void onLocalRecordEncoderResultNotify(const tagLocalRecordEncoderResult* result) {}
    virtual void onFirstVideoFrameNotify(bool isPreview) {}
    virtual void onMrcDeviceStatusNotify(const char* json) {}
    virtual void onMrcNetStatusNotify(const char* json) {}
#undef UNUSED_EVENT
    // clang-format on
};

/// Further events, which the engine's developers added later.
class ISRTCInformalEventHandler {
public:
    virtual ~ISRTCInformalEventHandler() = default;
    virtual void onLoadVideoSuperResolutionModel(uint32_t result) {}
    virtual void onUnloadVideoSuperResolutionModel(uint32_t result) {}
    virtual void onMediaRecvPacketCount(const char* roomId, uint64_t count) {}
};

}  // namespace sorvik::nmx

#pragma GCC diagnostic pop
