/*
 * Declares the static handlers that bring events of the NMX engine into the conference logic. The
 * class has no data members, so whatever an event changes is kept by the objects it is handed to.
 * Records come in as references and lists as spans, both of which own nothing. The handlers for
 * share lists, annotations, boards and remote control first check that there is a conference whose
 * room has not been left. They then turn the engine's records into those of the sharing facade and
 * call AuxDataConfMang, which holds the state of the shares.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "nmx_sdk/devices.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/stats.h"

// Forward declarations are enough here, because the handlers take these records by reference. A
// source file that reads their fields has to include the full definitions.
struct tagQvoAuxDataJoinInfo;
struct tagQvoMediaCapControlResult;
struct tagQvoMediaSiteInfo;
struct tagQvoMrcNegoInfo;

namespace QVOSDK {
// Has to be declared inside QVOSDK. The same line at global scope would introduce a different
// type, and the three cloud handlers below would not match their definitions.
struct tagMediaCapControlResult;
}

/// Handles the NMX engine's events on the logic thread. Passes them to the current conference, to its media
/// manager, or to the component that the event is about. Without a conference most events are dropped. Texts
/// and records are valid during the call only.
///
/// An empty room id means the main room of the conference, as does that room's own id. Any other room is that
/// of an interpreted language.
class NMXNotifyImpl {
public:
    // ---- Rooms ----
    static void HandleRtcNotifyJoinRoomSuccess(const std::string& roomId, sorvik::nmx::SRTCRoleType role,
                                               const std::string& userId, const tagQvoMrcNegoInfo& nego,
                                               const tagQvoMediaSiteInfo& site,
                                               const tagQvoAuxDataJoinInfo& auxJoin,
                                               sorvik::nmx::SRTCCloudVirtualBackgroundType cloudVrbkType,
                                               const tagQvoMediaCapControlResult& mediaCap);
    static void HandleRtcNotifyJoinRoomFailure(const std::string& roomId, uint32_t error,
                                               const std::string& reason);
    static void HandleMrcDetectJoinRoomFailed(const std::string& requestSn);
    static void HandleRtcNotifyLeaveRoom(const std::string& roomId, sorvik::nmx::SRTCLeaveReason reason,
                                         const sorvik::nmx::SRTCStatsInfo& stats);
    static void HandleRtcNotifyConnectStateChange(const std::string& roomId,
                                                  sorvik::nmx::SRTCConnStateTypes state,
                                                  sorvik::nmx::SRTCConnChangeReason reason,
                                                  const std::string& extra);
    /// Tells the server in which rooms the user listens and speaks. `roomKind` tells which of them has
    /// changed: 0 the first, 1 the second, 2 both. Returns 0, or 1 without a conference.
    static uint32_t HandleReportJoinLanChannelNotify(const std::string& listenRoomId,
                                                     const std::string& speakRoomId, uint32_t roomKind);

    /// Called if the room of the user's language cannot be joined, for this reason.
    static void ReturnToOriginalSound(uint32_t result, uint32_t engineError);

    // ---- Streams and measurements ----
    static void HandleRtcNotifyVideoStats(const std::string& roomId,
                                          std::span<const sorvik::nmx::SRTCLocalVideoStats> local,
                                          std::span<const sorvik::nmx::SRTCRemoteVideoStats> remote);
    // The two spans are independent of each other: their lengths may differ, and either may be
    // empty. An element that is needed after the call has to be copied, since a span only refers
    // to the caller's memory.
    static void HandleRtcNotifyAudioStats(const std::string& roomId,
                                          std::span<const sorvik::nmx::SRTCLocalAudioStats> local,
                                          std::span<const sorvik::nmx::SRTCRemoteAudioStats> remote);
    static void HandleRtcNotifyUserVolumeStats(const std::string& roomId,
                                               std::span<const sorvik::nmx::SRTCVolumeInfo> volumes,
                                               uint32_t totalVolume);
    static void HandleRtcNotifyNetworkQuality(std::span<const sorvik::nmx::SRTCQualityInfo> up,
                                              std::span<const sorvik::nmx::SRTCQualityInfo> down);
    static void HandleRtcNotifyMediaNetworkInfo(const std::string& roomId,
                                                const sorvik::nmx::MediaNetworkInfo& info);
    static void HandleRtcNotifyMediaStreamRecvPktNotify(const std::string& roomId, uint64_t count);
    static void HandlePacketParseErrorNotify(uint32_t reason);
    static void HandleRtcNotifyStreamArrived(const std::string& userId);
    static void HandleRtcNotifyActiveSpeaker(const std::string& userId);
    static void HandleRtcNotifyMrcDeviceStatus(const std::string& json);
    static void HandleRtcNotifyMrcNetStatus(const std::string& json);

    // ---- Sound ----
    static void HandleRtcNotifyHowlingUpDetected(uint32_t result);
    static void HandleRtcNotifyHowlingDownDetected(uint32_t result);
    static void HandleRtcNotifyEchoDetection(const sorvik::nmx::SRTCAudioEchoDetectInfo& info);
    static void HandleRtcNotifyVoiceDetect();
    static void HandleRtcNotifyBGMDetectResult();
    static void HandleRtcNotifyAudioStartPlayResult(uint32_t result, uint32_t sound);
    static void HandleStopAudioFileNotify(uint32_t id, uint32_t sound);
    static void HandleRtcAudioInterruptNotify(const sorvik::nmx::tagAudioInterruptSTRU& info);
    static void HandleRtcNotifyLocalAudioSysApiErr(const sorvik::nmx::SRTCAudioDeviceErrInfo& info);
    static void HandlePnrDamageVqmNotify(const std::string& text);
    static void HandleVoicePnrDetectNotify(const sorvik::nmx::tagSRTCPnrDamageInfo& info);
    static void HandleVoiceprintRecordResultNotify(const sorvik::nmx::SRTCVoiceprintRecordResult& result);

    // ---- Devices and pictures ----
    static void HandleDeviceVolumeChanged(sorvik::nmx::SRTCDeviceType type, uint32_t volume, uint32_t muted);
    // Takes the same arguments in the same order as HandleDeviceVolumeChanged, so the compiler
    // does not notice if a caller mixes up the two. The same holds for the pair of handlers for
    // input and output levels.
    static void HandleAppVolumeChanged(sorvik::nmx::SRTCDeviceType type, uint32_t volume, uint32_t muted);
    static void HandleRtcNotifyMicInputLevelChanged(uint32_t level);
    static void HandleRtcNotifySpkOutputLevelChanged(uint32_t level);
    static void HandleRtcNotifyCameraStatus(uint32_t errorCode, uint32_t isPreview,
                                            const std::string& deviceId);
    // Reports a state with its reason as separate enums, where HandleRtcNotifyCameraStatus has one
    // numeric error code and a preview flag. The values of the two handlers are therefore not
    // interchangeable.
    static void HandleRtcNotifyCameraStatusEx(sorvik::nmx::SRTCLocalVideoStreamState state,
                                              sorvik::nmx::SRTCLocalVideoStreamStateReason reason,
                                              const std::string& deviceId);
    static void HandleRtcNotifyFirstLocalVideoFrame();
    static void HanldeFirstVideoFrameNotify(bool isPreview);
    static void HandleRtcNotifySuperResolutionStateChanged(uint32_t state);
    static void HandleRtcNotifyBackgroundProcessResult(uint32_t result);
    static void HandleRtcNotifyBackgroundProcessAbility(uint32_t abilityMask);
    // The three cloud errors share one record type, so the engine event has to be routed to the
    // matching handler. Passing it to another one of the three would still compile.
    static void HandleCloudVirtualBackgroundErrorNotify(const QVOSDK::tagMediaCapControlResult& result);
    static void HandleCloudAINoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult& result);
    static void HandleCloudPNRNoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult& result);

    // ---- Sharing over the auxiliary stream ----
    static void HandleRtcNotifyAuxNotify(sorvik::nmx::tagSRTCAuxStatus status,
                                         const sorvik::nmx::tagSRTCAuxInfo& info);
    // Acts on SRTC_AUX_OWN_START only and drops results for other statuses. `error` is the
    // engine's own code; it is converted with SDKERR_ENGINE_BASE before the facade gets it, so
    // callers must not convert it first.
    static void HandleRtcNotifyAuxResult(sorvik::nmx::tagSRTCAuxStatus status, uint32_t error);
    // A notification may mix items that have started and stopped, because each item carries its
    // own status. One without items is logged as an error and dropped, unlike an empty list of
    // shares, which has a meaning.
    static void HandleRtcNotifyAnnoNotify(const sorvik::nmx::tagSRTCAnnoInfo& info);
    // The result for a single item. It is passed on only while the facade is in auxiliary share
    // mode, and the separate `status` argument is the one that counts, not the status inside the
    // item.
    static void HandleRtcNotifyAnnoResult(sorvik::nmx::tagSRTCAnnoStatus status,
                                          const sorvik::nmx::tagSRTCAnnoInfoItem& item);
    // Passed on whatever the status is, also if the user is unknown or the record has an error
    // code. The facade has to tell these cases apart.
    static void HandleRtcNotifyWbNotify(sorvik::nmx::tagSRTCWbStatus status,
                                        const sorvik::nmx::tagSRTCWbInfo& info);
    // An event about remote control that comes with the engine's id of a user. The id goes to the
    // facade as a separate argument, because the converted record has only the action and the
    // result.
    static void HandleRtcNotifyRcActionNotify(sorvik::nmx::tagSRTCRcAction action,
                                              const sorvik::nmx::tagSRTCRcInfo& info);
    // Uses the same conversion as HandleRtcNotifyRcActionNotify, but the facade gets no user id
    // with it, only the action and the error code.
    static void HandleRtcNotifyRcActionResult(sorvik::nmx::tagSRTCRcAction action,
                                              const sorvik::nmx::tagSRTCRcInfo& info);
    // `result` reaches the facade as the engine gave it, without the conversion that
    // HandleRtcNotifyAuxResult applies to its error.
    static void HandleRtcNotifyRecvAudioShare(bool enable, int32_t result);
    static void HandleRtcNotifyRecvShareSound(const std::string& userId, bool isSharing);

private:
    static bool IsFromLeftRoom(const std::string& roomId);
    // The main room can be named in two ways, so testing for an empty id alone would take the
    // conference's own room id for a language room.
    static bool IsMainRoom(const std::string& roomId);
    static void HandleJoinSubRoomSuccess(const std::string& roomId, sorvik::nmx::SRTCRoleType role);
    static void HandleJoinSubRoomFailure(const std::string& roomId, uint32_t error);
};
