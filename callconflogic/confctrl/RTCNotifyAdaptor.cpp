#include "confctrl/RTCNotifyAdaptor.h"

#include <algorithm>
#include <cstdint>

#include "confctrl/RTCNotifyImpl.h"
#include "confctrl/media/SoundLevels.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/EngineEvent.h"
#include "util/EngineOp.h"
#include "util/Log.h"
#include "util/MediaRecords.h"

using namespace sorvik::rtc;
using namespace engineevent;

namespace {

/// The engine's levels go from 0 to 100, those of the application from 0 to 10.
constexpr uint32_t ApplicationLevel(uint32_t level) {
    return level > 100 ? 10 : (level + 5) / 10;
}

/// The events are in the engine's order.
class RTCNotifyAdaptor final : public ISRTCEngineEventHandler {
    void onWarning(int32_t code, const char* msg) override {
        LOG(Warn) << "onWarning,warn = " << code << ", msg = " << msg;
    }
    void onError(int32_t code, const char* msg) override {
        LOG(Error) << "onError,error = " << code << ", msg = " << msg;
    }

    // ---- The room ----

    void onJoinRoomSuccess(const char* roomId, const char* userId) override {
        TRACE_ENGINE_EVENT("onJoinRoomSuccess called. roomId: %s. userId:%s", Text(roomId), Text(userId));
        Event().To(&RTCNotifyImpl::HandleRtcNotifyJoinRoomSuccess, roomId, userId, tagQvoMediaSiteInfo{});
    }
    void onJoinRoomFailure(int32_t error, const char* msg) override {
        TRACE_ENGINE_EVENT("onJoinRoomFailure called. error: %d. msg:%s", error, Text(msg));
        Event().To(&RTCNotifyImpl::HandleRtcNotifyJoinRoomFailure, static_cast<uint32_t>(error), msg);
    }
    void onLeaveRoom(SRTCLeaveReason reason, const SRTCStatsInfo& stats) override {
        TRACE_ENGINE_EVENT("onLeaveRoom called. reason: %u", reason);
        Event().To(&RTCNotifyImpl::HandleRtcNotifyLeaveRoom, reason, stats);
    }
    void onFirstRemoteVideoDecoded(const char*, const char* userId, uint32_t width,
                                   uint32_t height) override {
        TRACE_ENGINE_EVENT("onFirstRemoteVideoDecoded called. userId:%s,w=%u,h=%u", Text(userId), width,
                           height);
        Event().To(&RTCNotifyImpl::HandleRtcNotifyStreamArrived, userId);
    }
    void onConnectionChangedNotify(SRTCConnStateTypes state, SRTCConnChangeReason reason,
                                   const char* msg) override {
        TRACE_ENGINE_EVENT("onConnectStateChange called. state[%u],reason[%u]", state, reason);
        Event().To(&RTCNotifyImpl::HandleRtcNotifyConnectStateChange, state, reason, msg);
    }

    // ---- Devices, streams and volumes ----

    void onDeviceStateChangedNotify(const char* deviceId, SRTCDeviceType type,
                                    SRTCDeviceState state) override {
        Event().To(&DeviceManager::HandleDeviceStateChange, DeviceManager::POLICY_RTC, deviceId,
                   static_cast<int32_t>(std::min(type, SRTC_DEVICE_CAMERA)),
                   static_cast<int32_t>(std::min(state, SRTC_DEVICE_REMOVED)));
    }
    void onVideoStatsNotify(const SRTCLocalVideoStats* local, uint32_t localCount,
                            const SRTCRemoteVideoStats* remote, uint32_t remoteCount) override {
        Event().To(&RTCNotifyImpl::HandleRtcNotifyVideoStats, List(local, localCount),
                   List(remote, remoteCount));
    }
    void onAudioStatsNotify(const SRTCLocalAudioStats* local, uint32_t localCount,
                            const SRTCRemoteAudioStats* remote, uint32_t remoteCount) override {
        Event().To(&RTCNotifyImpl::HandleRtcNotifyAudioStats, List(local, localCount),
                   List(remote, remoteCount));
    }
    void onLocalAudioMutedStatusDetected() override {
        LOG(Info) << "onLocalAudioMutedStatusDetected in ";
        Event().To(&RTCNotifyImpl::HandleRtcNotifyVoiceDetect);
    }
    void onUserVolumeStatsNotify(const SRTCVolumeInfo* volumes, uint32_t count,
                                 uint32_t totalVolume) override {
        Event().To(&RTCNotifyImpl::HandleRtcNotifyUserVolumeStats, List(volumes, count), totalVolume);
    }
    void onTopActiveSpeaker(const char* userId) override {
        TRACE_ENGINE_EVENT("onActiveSpeaker called. userId:%s", Text(userId));
        Event().To(&RTCNotifyImpl::HandleRtcNotifyActiveSpeaker, userId);
    }
    void onRemoteVideoStateChangedNotify(const char*, const char* userId, uint32_t state,
                                         uint32_t reason) override {
        LOG(Info) << "onRemoteVideoStateChangedNotify userid=  " << userId << ", state = " << state
                  << ", reason = " << reason;
    }
    void onLocalVideoStateChangedNotify(uint32_t state, uint32_t reason) override {
        constexpr uint32_t kCapturing = 1;
        constexpr uint32_t kFailed = 2;
        constexpr uint32_t kReasonInUse = 5;
        constexpr uint32_t kCameraInUse = 0xF0000004;
        constexpr uint32_t kCameraFailed = 0xF0000001;
        const bool isWorkingAgain = state == kCapturing && reason == 0;
        if (state != kFailed && !isWorkingAgain) return;
        LOG(Info) << "video state = " << state << ", reason = " << reason;
        const uint32_t errorCode = reason == 0 ? 0 : reason == kReasonInUse ? kCameraInUse : kCameraFailed;
        Event().To(&RTCNotifyImpl::HandleRtcNotifyCameraStatus, errorCode, 0);
    }

    // ---- Howling, networks, and sound levels of the user's devices ----

    void onHowlingUpDetected(uint32_t result) override {
        TRACE_ENGINE_EVENT("onHowlingUpDetected called. result: %u.", result);
        Event().To(&RTCNotifyImpl::HandleRtcNotifyHowlingUpDetected, result);
    }
    void onHowlingDownDetected(uint32_t result) override {
        TRACE_ENGINE_EVENT("onHowlingDownDetected called. result: %u.", result);
        Event().To(&RTCNotifyImpl::HandleRtcNotifyHowlingDownDetected, result);
    }
    void onNetworkQualityNotify(const SRTCQualityInfo* up, uint32_t upCount, const SRTCQualityInfo* down,
                                uint32_t downCount) override {
        Event().To(&RTCNotifyImpl::HandleRtcNotifyNetworkQuality, List(up, upCount), List(down, downCount));
    }
    void onLocalAudioLevel(uint32_t level, uint32_t levelType) override {
        constexpr uint32_t kMicrophone = 0;
        if (levelType == kMicrophone) TakeMicLevel(level);
    }
    void onLocalAudioLevels(const SRTCLocalAudioLevels* levels) override {
        if (!HasRecord(levels)) return;
        if (levels->micLevel != 0) TakeMicLevel(levels->micLevel);
        const uint32_t speaker = ApplicationLevel(levels->spkLevel);
        if (levels->spkLevel != 0 && SoundLevel::OfSpeaker().Change(speaker)) {
            Event().To(&RTCNotifyImpl::HandleRtcNotifySpkOutputLevelChanged, speaker);
        }
    }
    static void TakeMicLevel(uint32_t measured) {
        const uint32_t level = ApplicationLevel(measured);
        if (!SoundLevel::OfMic().Change(level)) return;
        Event().To(&RTCNotifyImpl::HandleRtcNotifyMicInputLevelChanged, level);
    }
    void onMediaRecvPacketCount(const SRTCPacketCountInfo* info) override {
        if (!HasRecord(info)) return;
        Event().To(&RTCNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify, info->recvPacketCount);
    }
};

}  // namespace

ISRTCEngineEventHandler& GetRTCNotifyAdaptor() {
    static auto& instance = *new RTCNotifyAdaptor;
    return instance;
}
