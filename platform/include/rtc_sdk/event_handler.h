/*
 * Declares the callback interfaces through which the RTC engine hands events, video frames and
 * audio frames to the library. An object derived from the event handler goes to the engine in
 * SRTCInitParam, while the two frame observers are registered through ISRTCMediaManager. Event
 * methods have empty bodies, so a derived class overrides just what it needs, whereas the main
 * frame methods are pure and must be written. Placeholder methods made by macros hold the
 * positions between the named ones, because the engine finds a method by its place in the virtual
 * table.
 */
#pragma once

#include "rtc_sdk/records.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace sorvik::rtc {

/// Receives the events of the RTC engine, on threads of the engine. What the arguments point to is valid only
/// during the call. The order of the methods is part of the interface. The numbered methods stand for events
/// that the library does not use.
class ISRTCEngineEventHandler {
public:
    // Stands ahead of the numbered methods and takes up table entries itself, so moving or
    // removing it would shift every event.
    virtual ~ISRTCEngineEventHandler() = default;

    // clang-format off
#define UNUSED_EVENT(slot) virtual void onEvent##slot() {}
    // Counting starts here at 1 and includes the named methods: onLeaveRoom is 5, so the first
    // placeholder is 6. Mark overrides with `override`; otherwise a signature that differs
    // slightly declares a new method, and the empty one here still receives the event.
    virtual void onWarning(int32_t code, const char* msg) {}
    virtual void onError(int32_t code, const char* msg) {}
    virtual void onJoinRoomSuccess(const char* roomId, const char* userId) {}
    virtual void onJoinRoomFailure(int32_t error, const char* msg) {}
    virtual void onLeaveRoom(SRTCLeaveReason reason, const SRTCStatsInfo& stats) {}
    UNUSED_EVENT(6) UNUSED_EVENT(7) UNUSED_EVENT(8) UNUSED_EVENT(9) UNUSED_EVENT(10) UNUSED_EVENT(11)
    UNUSED_EVENT(12)
    virtual void onFirstRemoteVideoDecoded(const char* roomId, const char* userId, uint32_t width,
                                           uint32_t height) {}
    UNUSED_EVENT(14) UNUSED_EVENT(15)
    virtual void onConnectionChangedNotify(SRTCConnStateTypes state, SRTCConnChangeReason reason,
                                           const char* msg) {}
    virtual void onDeviceStateChangedNotify(const char* deviceId, SRTCDeviceType type,
                                            SRTCDeviceState state) {}
    UNUSED_EVENT(18) UNUSED_EVENT(19) UNUSED_EVENT(20) UNUSED_EVENT(21) UNUSED_EVENT(22) UNUSED_EVENT(23)
    UNUSED_EVENT(24)
    virtual void onVideoStatsNotify(const SRTCLocalVideoStats* local, uint32_t localCount,
                                    const SRTCRemoteVideoStats* remote, uint32_t remoteCount) {}
    // Both arrays have the same element type, since SRTCRemoteAudioStats is an alias, so the
    // compiler accepts swapped pointers. Unlike remote video entries, these carry no user id.
    virtual void onAudioStatsNotify(const SRTCLocalAudioStats* local, uint32_t localCount,
                                    const SRTCRemoteAudioStats* remote, uint32_t remoteCount) {}
    UNUSED_EVENT(27)
    virtual void onLocalAudioMutedStatusDetected() {}  ///< the user speaks while muted
    UNUSED_EVENT(29) UNUSED_EVENT(30) UNUSED_EVENT(31) UNUSED_EVENT(32) UNUSED_EVENT(33)
    virtual void onUserVolumeStatsNotify(const SRTCVolumeInfo* volumes, uint32_t count,
                                         uint32_t totalVolume) {}
    virtual void onTopActiveSpeaker(const char* userId) {}
    UNUSED_EVENT(36)
    virtual void onRemoteVideoStateChangedNotify(const char* roomId, const char* userId, uint32_t state,
                                                 uint32_t reason) {}
    UNUSED_EVENT(38)
    virtual void onLocalVideoStateChangedNotify(uint32_t state, uint32_t reason) {}  ///< state 2: failed
    UNUSED_EVENT(40) UNUSED_EVENT(41) UNUSED_EVENT(42) UNUSED_EVENT(43) UNUSED_EVENT(44)
    virtual void onHowlingUpDetected(uint32_t result) {}
    virtual void onHowlingDownDetected(uint32_t result) {}
    virtual void onNetworkQualityNotify(const SRTCQualityInfo* up, uint32_t upCount,
                                        const SRTCQualityInfo* down, uint32_t downCount) {}
    UNUSED_EVENT(48) UNUSED_EVENT(49) UNUSED_EVENT(50)
    virtual void onLocalAudioLevel(uint32_t level, uint32_t levelType) {}  ///< type 0: the microphone
    UNUSED_EVENT(52) UNUSED_EVENT(53) UNUSED_EVENT(54) UNUSED_EVENT(55) UNUSED_EVENT(56) UNUSED_EVENT(57)
    UNUSED_EVENT(58) UNUSED_EVENT(59) UNUSED_EVENT(60) UNUSED_EVENT(61) UNUSED_EVENT(62) UNUSED_EVENT(63)
    UNUSED_EVENT(64) UNUSED_EVENT(65) UNUSED_EVENT(66) UNUSED_EVENT(67) UNUSED_EVENT(68) UNUSED_EVENT(69)
    UNUSED_EVENT(70) UNUSED_EVENT(71) UNUSED_EVENT(72) UNUSED_EVENT(73) UNUSED_EVENT(74) UNUSED_EVENT(75)
    virtual void onLocalAudioLevels(const SRTCLocalAudioLevels* levels) {}
    virtual void onMediaRecvPacketCount(const SRTCPacketCountInfo* info) {}
    // These keep the table filled up to position 83, beyond the last named event at 77.
    UNUSED_EVENT(78) UNUSED_EVENT(79) UNUSED_EVENT(80) UNUSED_EVENT(81) UNUSED_EVENT(82) UNUSED_EVENT(83)
#undef UNUSED_EVENT
    // clang-format on
};

/// Called for every frame, on the engine's media threads. A frame is valid only during the call.
class ISRTCVideoFrameObserver {
public:
    virtual ~ISRTCVideoFrameObserver() = default;
    virtual bool onCaptureVideoFrame(SRTCVideoFrame* frame) = 0;
    virtual bool onRenderVideoFrame(const char* userId, SRTCVideoFrame* frame) = 0;
    // Unless overridden, this and the next method answer true, so an observer that wants one kind
    // of frame must override the other's query.
    virtual bool needCaptureVideoFrame() { return true; }
    virtual bool needRenderVideoFrame() { return true; }
};

// Here too the order is fixed: two pure methods take positions 1 and 2, and placeholders fill 3 to
// 14.
class ISRTCAudioFrameObserver {
public:
    virtual ~ISRTCAudioFrameObserver() = default;
    // `dataLength` counts bytes but `data` points to 16-bit samples: 960 bytes are 480 elements.
    virtual bool onMixedAudioFrame(SRTCAudioFrame* frame) = 0;
    virtual bool onRecordAudioFrame(SRTCAudioFrame* frame) = 0;

    // clang-format off
#define AUDIO_SLOT(slot, answer) virtual bool onAudioSlot##slot() { return answer; }
    // Unlike the event placeholders, these return a value to the engine, so the answer matters as
    // well as the position: 4, 5 and 6 give false, the others true.
    AUDIO_SLOT(3, true) AUDIO_SLOT(4, false) AUDIO_SLOT(5, false) AUDIO_SLOT(6, false)
    AUDIO_SLOT(7, true) AUDIO_SLOT(8, true) AUDIO_SLOT(9, true) AUDIO_SLOT(10, true) AUDIO_SLOT(11, true)
    AUDIO_SLOT(12, true) AUDIO_SLOT(13, true) AUDIO_SLOT(14, true)
#undef AUDIO_SLOT
    // clang-format on
};

}  // namespace sorvik::rtc

#pragma GCC diagnostic pop
