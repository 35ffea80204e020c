/*
 * Receives the media engine's callbacks and hands them on to the program, for the greater part to
 * static functions of NMXNotifyImpl. A handler typically tests the engine's pointer, writes a log
 * line, and passes copies or plain values to Event(), which carries them to the receiver. The free
 * functions at the top turn engine records into the program's own, or do the extra work that a few
 * events need around that step. Some calls skip Event() and run inside the engine's callback, such
 * as encoded video frames and part of the tracking. The state kept here is the echo filter, which
 * has its own lock because callbacks may come from several threads. The two functions at the end
 * give out the single handler objects.
 */
#include "confctrl/NMXNotifyAdaptor.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

#include "confctrl/NMXNotifyImpl.h"
#include "confctrl/media/SoundLevels.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/EngineEvent.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/sdk/device_records.h"
#include "qvo_utils/public_util.h"
#include "sharing/AuxMessages.h"
#include "telemetry/JoinTiming.h"
#include "util/AudioMix.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

using namespace sorvik::nmx;
using namespace engineevent;

// ---- What a few events need before and after they are handed on ----

namespace {

// Picks the server addresses and ports out of the join result by field name. A field of the target
// that is not in the list keeps its initial value from the braces, so a new field has to be added
// to the list as well to arrive at the receiver.
tagQvoMediaSiteInfo SiteOf(const SRTCJoinSucParam& joined) {
    tagQvoMediaSiteInfo site{};
    COPY_FIELDS(site, joined, mediaSrvAddr, mediaSrvDomain, mediaEipAddr, mediaSrvUdpPort, mediaSrvTcpPort,
                mediaEipPort, mediaEipTcpPort, mediaAdnPort, mediaAdnTcpPort, isSupportIce, mrcAddr);
    return site;
}

// Works like SiteOf, for the negotiated flags. The join handler reads finalEnableAdn back from
// this record for its statistics, so that field must stay in the list.
tagQvoMrcNegoInfo NegotiationOf(const SRTCJoinSucParam& joined) {
    tagQvoMrcNegoInfo nego{};
    COPY_FIELDS(nego, joined, finalEnableAdn, isSupportAdn, negoFlag3, negoFlag4);
    return nego;
}

// Builds the data that the sharing side needs to join: the ids and media address go into confInfo,
// the codec description into auxSdp.
tagQvoAuxDataJoinInfo AuxStreamOf(const SRTCJoinSucParam& joined) {
    tagQvoAuxDataJoinInfo aux{};
    COPY_FIELDS(aux.confInfo, joined, cid, sid, userNo, mediaSrvUdpPort, mediaSrvAddr);
    aux.auxSdp = WithKnownCodecs(joined.auxSdp);
    // This has to follow the assignment above, which would otherwise bring the engine's value
    // back. TraceJoined reads the engine's own record, so the trace still shows the mm that was
    // reported.
    aux.auxSdp.mm = 0;
    return aux;
}

// Logs the join result as the engine gave it, before the helpers above change or leave out fields.
void TraceJoined(const char* roomId, const SRTCJoinSucParam& joined) {
    LOG(Info) << "mrcEnableAdn: " << joined.mrcEnableAdn << " ,finalEnableAdn: " << joined.finalEnableAdn
              << ",isSupportAdn: " << joined.isSupportAdn << ",vbgOperate: " << joined.vbgOperate
              << ",vbgResult: " << joined.vbgResult << ",cryptoSuiteType: " << joined.cryptoSuiteType;
    // The fifteen arguments must keep the order and types of the format string. The userNo is cast
    // because %llu expects exactly unsigned long long, which a 64-bit type need not be on every
    // platform.
    TRACE_ENGINE_EVENT(
        "onJoinRoomSuccess called. roomId: %s. userId:%s, mediaSrvAddr: %s, mediaSrvDomain: %s, port: %u, "
        "mrcAddr: %s, userNo: %llu, sid: %u, cid: %u, mediaEipAddr: %s, mediaEipPort: %u, mediaEipTcpPort: "
        "%u, mediaAdnPort: %u, mediaAdnTcpPort: %u, dnsResult: %d",
        Text(roomId), Text(joined.userId), Text(joined.mediaSrvAddr), Text(joined.mediaSrvDomain),
        joined.mediaSrvUdpPort, Text(joined.mrcAddr), static_cast<unsigned long long>(joined.userNo),
        joined.sid, joined.cid, Text(joined.mediaEipAddr), joined.mediaEipPort, joined.mediaEipTcpPort,
        joined.mediaAdnPort, joined.mediaAdnTcpPort, joined.dnsResult);
    const SRTCAuxSdpParam& sdp = joined.auxSdp;
    // Only the first codec entry is printed, whatever codecNum says: with a codecNum of 3, the
    // trace shows "c : 3" and then the values of entry 0.
    TRACE_ENGINE_EVENT(
        "onJoinRoomSuccess called. c : %u, cc : %u, cs : %u, cp : %u, mf : %u, mm : %u, st : %u, bt : %u",
        sdp.codecNum, sdp.codecs[0].cc, sdp.codecs[0].cs, sdp.codecs[0].cp, sdp.mf, sdp.mm, sdp.st, sdp.bt);
}

// Runs directly in the engine's callback, not through Event(), so the timing steps end when the
// engine reports the join and do not include the time until the receiver runs.
void ReportJoinSteps(const SRTCJoinSucParam& joined) {
    jointiming::EndStep(jointiming::kSteps, "JoinRoom");
    jointiming::EndStep(jointiming::kStepsAfterWaiting, "JoinRoom");
    UtEventNotify::UpdateCurrentJoinConfState("mgr");
    UtEventNotify::UpdatJoinConfCryptoSuiteType(joined.cryptoSuiteType);
    UtEventNotify::FinishUtEventWaitingEnterConfTimeStatistics();
}

/// A new media server does not know what the user has switched on at the last one.
void RestoreServerProcessing(SRTCCloudVirtualBackgroundType backgroundType) {
    const NmxSettings& settings = NmxSettings::Get();
    // The setting may be empty. In that case no control request is sent and the server keeps its
    // own state. Otherwise the stored record is sent again as it stands.
    const auto& control = settings.serverNoiseReduction;
    if (control) Nmx().Call(&ISRTCEngine::mediaCapControl, &*control).LogFailure();
    NMXAdaptor::SetCloudVrbkType(backgroundType);
    // The background is requested only if both sides agree: this join reported the cloud type as
    // on, and the setting asks for it. With any other type, the type is just stored by the line
    // above.
    if (backgroundType == SRTC_CLOUD_VIRTUAL_BACKGROUND_ON && settings.isServerBackgroundWanted)
        NMXAdaptor::RtcMediaCapControl(1, SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND);
}

/// If the engine's measurements do not name the conference, its id is added.
std::string AddConfIdToTrackJson(const std::string& json) {
    // Returns the text unchanged if it can't be parsed, is not an object, or already has a textual
    // confId. For example, {"a":1} gains three members, while [1] and {"confId":"7"} come back as
    // they were. A confId that is null or a number is overwritten.
    Json::Value track;
    // The order of the tests matters. Looking up a member by name is valid in JsonCpp only for an
    // object or null, so isObject must come first. The lookup also adds a null confId if there is
    // none, which does no harm because that member is filled in below.
    if (!commonutil::PublicUtil::SafeParseJson(json, track) || !track.isObject() ||
        track["confId"].isString()) {
        return json;
    }
    const UtState& usage = UtEventNotify::State();
    track["confId"] = usage.confId;
    track["subConfId"] = usage.subConfId;
    track["isSelfResearch"] = true;
    return PublicUtil::JsonToString(track);
}

// Runs as the receiver of an event, so the conference ids are those current when it runs, not when
// the engine sent the measurement.
void TrackUser(const std::string& eventName, const std::string& json) {
    const std::string args = AddConfIdToTrackJson(json);
    // The record holds bare pointers into eventName and args. Both strings must therefore outlive
    // the call below, which is why the result of AddConfIdToTrackJson is kept in a local variable
    // and not used as a temporary.
    const TrackUserTrackParam track{.type = "1", .eventName = eventName.c_str(), .args = args.c_str()};
    Track_AddUserTrack(&track);
}

void HandleAudioPacketVad(uint32_t isVad) {
    const ConfInfoRecord* conf = CurrentConf();
    // The flag is inverted on the way: an isVad of 0 passes true as the pause state, and 1 passes
    // false. Without a current conference or a handle this step is skipped, but the global setting
    // below is still updated.
    if (conf && conf->confHandle) oko_confctrl_pause_state(conf->confHandle, isVad == 0);
    LOG(Info) << "isVad = " << isVad;
    OkoSetGlobalInt32Cfg(CFG_IS_VOICE_SENT, static_cast<int32_t>(isVad));
}

// Gives Event().To a free function to call, since the real receiver is a method of a singleton
// object.
void HandleMicRecordErr(const SRTCMicRecordErrInfo& error) {
    AudioMix::GetInstance().HandleMicRecordErrNotify(error);
}

// Takes the conference id from the statistics at the time it runs. The key frame is recorded
// before the receiver learns that the stream has arrived.
void HandleFirstRemoteVideo(const std::string& userId, uint32_t width) {
    UtEventNotify::AddUtEventRecvKeyFrame(UtEventNotify::State().confId, 0, userId, false, width);
    NMXNotifyImpl::HandleRtcNotifyStreamArrived(userId);
}

/// Drops reports of an echo that is not bad enough. After a report has passed, it also drops further ones
/// about the same participant for some time. Several of the engine's threads may report an echo.
class EchoFilter {
public:
    // Decides in three steps: a report without a user is refused, then a repeated one, then one
    // that is not bad enough. The first step leaves the remembered report untouched.
    bool Passes(const SRTCAudioEchoDetectInfo& echo) {
        const std::string_view userId = copying::TextOf(echo.userId);
        if (userId.empty()) {
            TRACE_ENGINE_EVENT("Invalid userid: length is 0.");
            return false;
        }
        // A lower value means a worse echo, and the threshold itself still counts as bad. With a
        // threshold of 2, a report of 2 is bad and one of 3 is not.
        const bool isBad = echo.acceptability <= NmxSettings::Get().echoAcceptability;
        // Comes before the trace below, so mild reports about the remembered participant are also
        // silent during the interval and don't fill the trace.
        if (!IsNews(userId, isBad)) return false;
        if (!isBad) TRACE_ENGINE_EVENT("Threshold not reached: %f", static_cast<double>(echo.acceptability));
        return isBad;
    }

private:
    // Tells whether a report falls outside the interval of the last bad one. With a setting of 10
    // the interval is 10000: after a bad report about A at 50000, one at 55000 is dropped and one
    // at 60000 passes, because the difference is no longer below the interval. A bad report about
    // B in between passes and takes A's place, so the next one about A passes too.
    bool IsNews(std::string_view userId, bool isBad) {
        // A negative setting is raised to 0 before the cast, which would otherwise turn it into a
        // huge unsigned interval. An interval of 0 lets every report through, since no unsigned
        // difference is below 0. The cast comes before the multiplication, so the product is
        // formed in 64 bits.
        const uint64_t interval =
            static_cast<uint64_t>(std::max(0, NmxSettings::Get().echoNotifyInterval.load())) * 1000;
        // One lock covers the test and the update, so two threads can't both pass the same echo.
        // The clock is read under the lock too: a time taken before waiting could be older than
        // the one another thread has just stored, and the unsigned subtraction would wrap around.
        const std::lock_guard lock(m_mutex);
        const uint64_t now = VESK_GetSysRunTimeEx();
        if (m_lastTime && now - *m_lastTime < interval && VESK_StriCmp(userId, m_lastUserId) == 0)
            return false;
        // Only a bad report starts the interval. If a mild one did so as well, it could hide a bad
        // report that follows it.
        if (isBad) {
            m_lastTime = now;
            m_lastUserId = userId;
        }
        return true;
    }

    // Guards the two fields below.
    std::mutex m_mutex;
    // Empty until the first bad report, so that no run time, not even 0, has to stand for "none
    // yet".
    std::optional<uint64_t> m_lastTime;
    // An owned copy, because the id that Passes works with is a view into the engine's record.
    std::string m_lastUserId;
};

}  // namespace

// ---- The events, in the engine's order ----

namespace {

// The methods are private here because the engine reaches them through the interface. Pointers
// from the engine are treated as good for the length of the callback only: what a receiver needs
// later is copied, or kept alive, before the handler returns.
class NMXNotifyAdaptor final : public ISRTCEngineEventHandler {
    // ---- Rooms ----

    void onJoinRoomSuccessEx(const char* roomId, const SRTCJoinSucParam& joined) override {
        // Comes first so that the timing doesn't include the tracing and copying below.
        ReportJoinSteps(joined);
        TraceJoined(roomId, joined);
        tagQvoMediaCapControlResult mediaCap{joined.vbgOperate, joined.vbgResult, ""};
        CopyText(mediaCap.message, joined.vbgMessage);
        // The closure captures values and not joined itself, which is a reference into the
        // engine's call. The three conversions are worked out while the closure is being built, so
        // they still read a valid record.
        Event().Run([room = std::string(Text(roomId)), user = std::string(Text(joined.userId)),
                     role = joined.role, mrcEnableAdn = joined.mrcEnableAdn, dnsResult = joined.dnsResult,
                     cloudVrbkType = joined.cloudVirtualBackgroundType, nego = NegotiationOf(joined),
                     site = SiteOf(joined), aux = AuxStreamOf(joined), mediaCap] {
            // The cmsEnable value is read when the closure runs. The other values are those that
            // came with the join.
            UtEventNotify::AddUtEventAdnResult({.cmsEnable = NMXAdaptor::GetCMSEnableAdn() != 0,
                                                .mrcEnable = mrcEnableAdn,
                                                .finalEnable = nego.finalEnableAdn != 0,
                                                .addr = site.mediaSrvAddr,
                                                .domainUrl = site.mediaSrvDomain,
                                                .udpPort = site.mediaSrvUdpPort,
                                                .tcpPort = site.mediaSrvTcpPort,
                                                .dnsResult = dnsResult});
            NMXAdaptor::RestoreVirtualBackground();
            // Server processing is restored only for the room that was joined as the conference,
            // or if the engine gave no room id. Joining a further room with an id of its own
            // leaves these settings alone, whereas the line above runs for each room.
            if (room.empty() || room == NMXAdaptor::RtcGetJoinRoomId())
                RestoreServerProcessing(cloudVrbkType);
            // Comes last, so the receiver sees the join after the statistics are written and the
            // processing has been requested again.
            NMXNotifyImpl::HandleRtcNotifyJoinRoomSuccess(room, role, user, nego, site, aux, cloudVrbkType,
                                                          mediaCap);
        });
    }
    void onJoinRoomFailure(const char* roomId, SRTCRoleType, uint32_t error, const char* msg) override {
        // A failed attempt also ends the step, at the time of the engine's report, as a successful
        // one does.
        jointiming::EndStep(jointiming::kSteps, "JoinRoom");
        TRACE_ENGINE_EVENT("onJoinRoomFailure called. error: %u. msg:%s", error, Text(msg));
        Event().To(&NMXNotifyImpl::HandleRtcNotifyJoinRoomFailure, roomId, error, msg);
    }
    void onMrcDetectJoinRoomFailed(const char* requestSn) override {
        TRACE_ENGINE_EVENT("onMrcDetectJoinRoomFailed called. requestSn: %s", Text(requestSn));
        Event().To(&NMXNotifyImpl::HandleMrcDetectJoinRoomFailed, requestSn);
    }
    void onLeaveRoom(const char* roomId, SRTCLeaveReason reason, const SRTCStatsInfo& stats) override {
        TRACE_ENGINE_EVENT("onLeaveRoom called. reason: %u, roomId: %s", reason, Text(roomId));
        Event().To(&NMXNotifyImpl::HandleRtcNotifyLeaveRoom, roomId, reason, stats);
    }
    void onUserJoined(const char* roomId, const char* userId, uint32_t, uint64_t userNo) override {
        TRACE_ENGINE_EVENT("onUserJoined called. roomId: %s. userId:%s, userNo: %llu", Text(roomId),
                           Text(userId), static_cast<unsigned long long>(userNo));
        // The room id goes into the trace only. The cache receives just the user and the number,
        // so it can't tell from which room an entry came.
        Event().To(&NMXAdaptor::UpdateUserInfoCache, userId, userNo);
    }
    void onFirstRemoteVideoDecoded(const char*, const char* userId, uint32_t width,
                                   uint32_t height) override {
        TRACE_ENGINE_EVENT("onFirstRemoteVideoDecoded called. userId:%s,w=%u,h=%u", Text(userId), width,
                           height);
        // Only the width is handed on, for the key frame statistics. The height is just traced.
        Event().To(&HandleFirstRemoteVideo, userId, width);
    }
    void onConnectStateChange(const char* roomId, SRTCConnStateTypes state, SRTCConnChangeReason reason,
                              const char* msg) override {
        TRACE_ENGINE_EVENT("onConnectStateChange called. state[%u],reason[%u]", state, reason);
        Event().To(&NMXNotifyImpl::HandleRtcNotifyConnectStateChange, roomId, state, reason, msg);
    }

    // ---- Streams, volumes and devices ----

    void onEncodeVideoFrameOutput(const SRTCEncodedVideoFrame* frame) override {
        // Called directly, without Event(), so the recorder works inside the engine's callback and
        // reads the frame while the engine's pointer is still valid. Time spent there holds up the
        // calling thread.
        LocalRecorder::NMXRawDataEncodeVideoFrameOutputCallback(frame);
    }
    void onVideoStats(const char* roomId, const SRTCLocalVideoStats* local, uint32_t localCount,
                      const SRTCRemoteVideoStats* remote, uint32_t remoteCount) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyVideoStats, roomId, List(local, localCount),
                   List(remote, remoteCount));
    }
    void onAudioStats(const char* roomId, const SRTCLocalAudioStats* local, uint32_t localCount,
                      const SRTCRemoteAudioStats* remote, uint32_t remoteCount) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAudioStats, roomId, List(local, localCount),
                   List(remote, remoteCount));
    }
    void onCameraStatus(const tagNmxCameraStatusInfo* info) override {
        // The test must come before the log line, which already reads the record.
        if (!HasRecord(info)) return;
        LOG(Info) << "errorCode = " << info->errorCode << ", isPreview = " << info->isPreview;
        // The index is passed on as text. The temporary string lives until the end of this
        // statement, so its pointer may be used only during the call to To.
        Event().To(&NMXNotifyImpl::HandleRtcNotifyCameraStatus, info->errorCode, info->isPreview,
                   std::to_string(info->cameraIndex).c_str());
    }
    void onDeviceStateChanged(const char* deviceId, const char*, SRTCDeviceType type,
                              SRTCDeviceState state) override {
        // Values beyond the last known constant are cut down to it: a type of SRTC_DEVICE_CAMERA +
        // 2 arrives as SRTC_DEVICE_CAMERA, and a higher state as SRTC_DEVICE_REMOVED. The explicit
        // int32_t lets std::min compare an enum with a constant as plain numbers.
        Event().To(&DeviceManager::HandleDeviceStateChange, DeviceManager::POLICY_NMX, deviceId,
                   std::min<int32_t>(type, SRTC_DEVICE_CAMERA),
                   std::min<int32_t>(state, SRTC_DEVICE_REMOVED));
    }
    void onDeviceVolumeChanged(SRTCDeviceType type, uint32_t volume, uint32_t muted) override {
        Event().To(&NMXNotifyImpl::HandleDeviceVolumeChanged, type, volume, muted);
    }
    void onAppVolumeChanged(SRTCDeviceType type, uint32_t volume, uint32_t muted) override {
        Event().To(&NMXNotifyImpl::HandleAppVolumeChanged, type, volume, muted);
    }
    void onUserVolumeStats(const char* roomId, std::shared_ptr<const SRTCVolumeInfo[]> volumes,
                           uint32_t count, uint32_t totalVolume) override {
        // A null id must stop here, because a std::string can't be built from a null pointer.
        if (!HasRecord(roomId, "roomId is null")) return;
        // Moving the shared pointer into the closure keeps the array alive until the receiver has
        // run, without copying the volumes. The list is built inside the closure from that same
        // pointer and count.
        Event().Run([room = std::string(roomId), volumes = std::move(volumes), count, totalVolume] {
            NMXNotifyImpl::HandleRtcNotifyUserVolumeStats(room, List(volumes.get(), count), totalVolume);
        });
    }
    void onActiveSpeaker(const char* userId) override {
        TRACE_ENGINE_EVENT("onActiveSpeaker called. userId:%s", Text(userId));
        Event().To(&NMXNotifyImpl::HandleRtcNotifyActiveSpeaker, userId);
    }
    void onLocalAudioSysApiErrNotify(const SRTCAudioDeviceErrInfo& info) override {
        LOG(Info) << "type: " << info.iAudioDevice << " error: " << info.iErrCode;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyLocalAudioSysApiErr, info);
    }
    void onLocalVideoStateChanged(SRTCLocalVideoStreamState state, SRTCLocalVideoStreamStateReason reason,
                                  const char* deviceId) override {
        // The device id is masked for the log only. The receiver gets it in full.
        LOG(Info) << "state = " << state << "reason = " << reason
                  << "deviceId = " << HideDeviceId(Text(deviceId));
        Event().To(&NMXNotifyImpl::HandleRtcNotifyCameraStatusEx, state, reason, deviceId);
    }
    void onStopAudioFileNotify(uint32_t id) override {
        // LastBegun is evaluated here, in the callback. The receiver thus learns which playback
        // was the latest when the engine reported the stop, even if another one begins before it
        // runs.
        Event().To(&NMXNotifyImpl::HandleStopAudioFileNotify, id, DevicePlayback::LastBegun());
    }
    void onHowlingUpDetected(uint32_t result) override {
        TRACE_ENGINE_EVENT("onHowlingUpDetected called. result: %u.", result);
        Event().To(&NMXNotifyImpl::HandleRtcNotifyHowlingUpDetected, result);
    }
    void onHowlingDownDetected(uint32_t result) override {
        TRACE_ENGINE_EVENT("onHowlingDownDetected called. result: %u.", result);
        Event().To(&NMXNotifyImpl::HandleRtcNotifyHowlingDownDetected, result);
    }
    void onNetworkQuality(const SRTCQualityInfo* up, uint32_t upCount, const SRTCQualityInfo* down,
                          uint32_t downCount) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyNetworkQuality, List(up, upCount), List(down, downCount));
    }

    // ---- The engine's own measurements ----

    void onAddNmxTrack(uint32_t first, uint32_t second, bool flag) override {
        Track_AddNMXTrack(first, second, flag);
    }
    void onAddMeetingUserTrack(const char* eventName, const char* json) override {
        TRACE_ENGINE_EVENT("onAddMeetingUserTrack called: %s", Text(eventName));
        // The view makes this a comparison of contents and not of pointers. An event of this name
        // goes straight to the error analysis with its JSON unchanged. The others go through
        // TrackUser, which may add the conference ids.
        if (std::string_view(Text(eventName)) == "netate_error") {
            return Track_ErrorAnalyze(eventName, Text(json));
        }
        Event().To(&TrackUser, eventName, json);
    }

    // ---- Sound and pictures ----

    void onVoiceDetectNotify() override {
        LOG(Info) << "in";
        Event().To(&NMXNotifyImpl::HandleRtcNotifyVoiceDetect);
    }
    void onBackGroundProcessResultNotify(uint32_t result) override {
        LOG(Info) << "result: " << result;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyBackgroundProcessResult, result);
    }
    void onBackGroundProcessAbilityNotify(uint32_t ability) override {
        LOG(Info) << "ability: " << ability;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyBackgroundProcessAbility, ability);
    }
    void onMicInputLevelChanged(uint32_t level) override {
        // The level is checked before anything is handed on, so a report for which Change returns
        // false costs no event. The microphone and the speaker each have an object of their own,
        // so one doesn't affect the other.
        if (!SoundLevel::OfMic().Change(level)) return;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyMicInputLevelChanged, level);
    }
    void onSpkOutputLevelChanged(uint32_t level) override {
        if (!SoundLevel::OfSpeaker().Change(level)) return;
        Event().To(&NMXNotifyImpl::HandleRtcNotifySpkOutputLevelChanged, level);
    }
    void onAudioStartPlayResultNotify(uint32_t result) override {
        // Takes the latest playback at the time of the report, for the same reason as
        // onStopAudioFileNotify.
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAudioStartPlayResult, result, DevicePlayback::LastBegun());
    }
    void onEchoDetectionNotify(const SRTCAudioEchoDetectInfo* info) override {
        // The null test has to stand first, since the filter is given the record by reference. A
        // bad report that passes starts the filter's interval already here, before the receiver
        // has run.
        if (!HasRecord(info) || !m_echoFilter.Passes(*info)) return;
        TRACE_ENGINE_EVENT("onEchoDetectionNotify called.");
        Event().To(&NMXNotifyImpl::HandleRtcNotifyEchoDetection, *info);
    }
    void onBGMDetectResult() override { Event().To(&NMXNotifyImpl::HandleRtcNotifyBGMDetectResult); }
    void onRecvShareSound(const char* userId, bool isSharing) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyRecvShareSound, userId, isSharing);
    }
    void onRecvAudioShare(bool enable, int32_t result) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyRecvAudioShare, enable, result);
    }
    void onMediaNetwrokInfoNotify(const char* roomId, const sorvik::nmx::MediaNetworkInfo* info) override {
        // Folds two tests into one: the expression yields info only if both pointers are set, and
        // null otherwise, so a single message covers either case.
        if (!HasRecord(roomId && info ? info : nullptr, "pData or roomId is NULL")) return;
        LOG(Info) << "onMediaNetwrokInfoNotify. roomId: " << roomId
                  << ", transMode: " << copying::TextOf(info->transMode)
                  << ", mediaIpAddr: " << copying::TextOf(info->mediaIpAddr) << ", port: " << info->port
                  << ", tcpPort: " << info->tcpPort;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyMediaNetworkInfo, roomId, *info);
    }
    void onVoiceprintRecordResultNotify(const SRTCVoiceprintRecordResult* result) override {
        if (!HasRecord(result)) return;
        // The copied record still points to the engine's path text, so the text is saved beside
        // it. The pointer is set only when the closure runs, because moving the closure may move a
        // short string's characters and leave an earlier pointer dangling. The closure is mutable
        // because it changes its copy.
        Event().Run([copy = *result, path = std::string(Text(result->path))]() mutable {
            copy.path = path.c_str();
            NMXNotifyImpl::HandleVoiceprintRecordResultNotify(copy);
        });
    }
    void onPnrDamageVqmNotify(const char* text) override {
        Event().To(&NMXNotifyImpl::HandlePnrDamageVqmNotify, text);
    }
    void onVoicePnrDetectNotify(const tagSRTCPnrDamageInfo* info) override {
        if (HasRecord(info)) Event().To(&NMXNotifyImpl::HandleVoicePnrDetectNotify, *info);
    }
    void onPacketParseErrorNotify(uint32_t, uint32_t reason) override {
        // The engine's first value is dropped. The receiver decides by the reason alone.
        Event().To(&NMXNotifyImpl::HandlePacketParseErrorNotify, reason);
    }
    void onWssLogReport(const char* text) override {
        constexpr int32_t kMediaEngine = 3;
        constexpr int32_t kWebsocket = 7;
        // The text is passed on within the callback, while the engine's pointer is valid, so no
        // copy is made here.
        if (HasRecord(text, "data is nullptr!")) Track_AddTraceApiLogStr(kMediaEngine, kWebsocket, text);
    }

    // ---- Annotation and sharing, while they run over the engine ----

    void onAnnoStatusNotify(const tagSRTCAnnoInfo* info) override {
        if (!HasRecord(info)) return;
        LOG(Info) << "onAnnoStatusNotify size: " << info->size;
        // Tested after the log line, so the log shows annotation events even while annotation
        // doesn't run over the engine. They just go no further.
        if (!NMXAdaptor::RtcGetEnableCollaborate()) return;
        // The list is copied before it is handed on, so the receiver doesn't depend on the
        // engine's record.
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAnnoNotify, CopyList(*info));
    }
    void onAnnoStatusResult(tagSRTCAnnoStatus status, const tagSRTCAnnoInfoItem* item) override {
        if (!HasRecord(item)) return;
        LOG(Info) << "onAnnoStatusResult annoStatus: " << status << ", errorCode: " << item->errorCode;
        if (!NMXAdaptor::RtcGetEnableCollaborate()) return;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAnnoResult, status, *item);
    }
    void onAuxStatusNotify(tagSRTCAuxStatus status, const tagSRTCAuxInfo* info) override {
        // Sharing has a switch of its own, apart from the one for annotation. Here it is tested
        // before logging, so these events leave no log line while it is off.
        if (!HasRecord(info) || !NMXAdaptor::RtcGetEnableCollaborateShare()) return;
        LOG(Info) << "onAuxStatusNotify auxStatus: " << status << ", number: " << info->size;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAuxNotify, status, CopyList(*info));
    }
    void onAuxStatusResult(tagSRTCAuxStatus status, uint32_t error) override {
        if (!NMXAdaptor::RtcGetEnableCollaborateShare()) return;
        LOG(Info) << "onAuxStatusResult auxStatus: " << status << ", errcode: " << error;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyAuxResult, status, error);
    }
    void onWbStatusNotify(tagSRTCWbStatus status, const tagSRTCWbInfo* info) override {
        if (!HasRecord(info)) return;
        LOG(Info) << "onWbStatusNotify wbStatus:" << status << ", userId:" << copying::TextOf(info->userId)
                  << ", errorCode: " << info->errorCode;
        // The whiteboard follows the annotation switch and not the sharing one, and it too is
        // logged before the test.
        if (!NMXAdaptor::RtcGetEnableCollaborate()) return;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyWbNotify, status, *info);
    }
    void onRcActionNotify(tagSRTCRcAction action, const tagSRTCRcInfo* info) override {
        if (!HasRecord(info, "info is nullptr!") || !NMXAdaptor::RtcGetEnableCollaborateShare()) return;
        LOG(Info) << "onRcActionNotify rcAction: " << action << " userId: " << copying::TextOf(info->userId);
        Event().To(&NMXNotifyImpl::HandleRtcNotifyRcActionNotify, action, *info);
    }
    void onRcActionResult(tagSRTCRcAction action, const tagSRTCRcInfo* info) override {
        if (!HasRecord(info) || !NMXAdaptor::RtcGetEnableCollaborateShare()) return;
        LOG(Info) << "onRcActionResult  rcAction: " << action << ", errorCode: " << info->errorCode;
        Event().To(&NMXNotifyImpl::HandleRtcNotifyRcActionResult, action, *info);
    }
    // Handled inside the engine's callback with the engine's own pointer, without going through
    // Event().
    void onAuxNativeSdkMsg(AuxNativeSdkMsg* msg) override { HandleAuxNativeSDKMsg(msg); }

    // ---- Processing by the media server ----

    void onCloudVirtualBackgroundErrorNotify(const tagSRTCMediaCapControlResult* result) override {
        // The engine sends one record with an entry for each kind of processing. The type given
        // here selects the entry and also labels the statistics, so it has to match the receiver
        // beside it.
        PassOnResult(Event(), result, SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND,
                     &NMXNotifyImpl::HandleCloudVirtualBackgroundErrorNotify);
    }
    void onCloudAINoiseReductionErrorNotify(const tagSRTCMediaCapControlResult* result) override {
        PassOnResult(Event(), result, SRTC_MEDIA_CAP_AI_NOISE_REDUCTION,
                     &NMXNotifyImpl::HandleCloudAINoiseReductionErrorNotify);
    }
    void onCloudPNRNoiseReductionErrorNotify(const tagSRTCMediaCapControlResult* result) override {
        PassOnResult(Event(), result, SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION,
                     &NMXNotifyImpl::HandleCloudPNRNoiseReductionErrorNotify);
    }

    // ---- The rest ----

    void onMicRecordErrNotify(const SRTCMicRecordErrInfo* info) override {
        if (HasRecord(info)) Event().To(&HandleMicRecordErr, *info);
    }
    void onAudioPacketVadNotify(uint32_t isVad) override { Event().To(&HandleAudioPacketVad, isVad); }
    void onAudioInterruptNotify(const tagAudioInterruptSTRU* info) override {
        if (!HasRecord(info, "audioInterrupt is null")) return;
        Event().To(&NMXNotifyImpl::HandleRtcAudioInterruptNotify, *info);
    }
    void onSuperResolutionStateChangedNotify(uint32_t state) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifySuperResolutionStateChanged, state);
    }
    void onSystemInfoDetectNotify(const tagGlobalSysInfo* info) override {
        if (!HasRecord(info, "sysInfo is null")) return;
        Event().Run([copy = *info] { CpuDetect::GetInstance().AsyncSystemInfoNotify(copy); });
    }
    void onLocalRecordEncoderResultNotify(const tagLocalRecordEncoderResult* result) override {
        if (!HasRecord(result)) return;
        // The receiver expects a pointer, so it gets the address of the closure's copy. That
        // address is valid only while the closure runs.
        Event().Run([copy = *result] { LocalRecorder::HandleLocalRecordEncoderResult(&copy); });
    }
    void onFirstLocalVideoFrame(uint32_t) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyFirstLocalVideoFrame);
    }
    void onFirstVideoFrameNotify(bool isPreview) override {
        Event().To(&NMXNotifyImpl::HanldeFirstVideoFrameNotify, isPreview);
    }
    void onMrcDeviceStatusNotify(const char* json) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyMrcDeviceStatus, json);
    }
    void onMrcNetStatusNotify(const char* json) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyMrcNetStatus, json);
    }

    // Shared by the three callbacks above. It copies the one entry that belongs to the type into
    // the program's own record, then hands that on together with the receiver. The type is used as
    // an index, so it must lie within the entries of the record.
    static void PassOnResult(const Event& event, const tagSRTCMediaCapControlResult* result,
                             SRTCMediaCapType type,
                             void (*receiver)(const QVOSDK::tagMediaCapControlResult&)) {
        if (!HasRecord(result, "result is nullptr")) return;
        const auto& entry = result->entries[type];
        QVOSDK::tagMediaCapControlResult record{entry.operate, entry.result, ""};
        CopyText(record.message, entry.message);
        event.Run([record, type, receiver] {
            // The statistics get the two numbers with an empty message. Only the receiver is given
            // the text.
            UtEventNotify::AddUtEventMediaCapControlResult({record.operate, record.errorCode, ""},
                                                           static_cast<int32_t>(type));
            receiver(record);
        });
    }

    // Lasts as long as the handler, of which there is one per process. Nothing here resets it, so
    // an interval that began in one conference still counts in the next.
    EchoFilter m_echoFilter;
};

// Serves the engine's second, smaller interface. The results for the super resolution model are
// only logged, while the packet count is handed on together with its room.
class NMXInformalEventHandler final : public ISRTCInformalEventHandler {
    void onLoadVideoSuperResolutionModel(uint32_t result) override {
        LOG(Info) << "onLoadVideoSuperResolutionModel result: " << result;
    }
    void onUnloadVideoSuperResolutionModel(uint32_t result) override {
        LOG(Info) << "onUnloadVideoSuperResolutionModel result: " << result;
    }
    void onMediaRecvPacketCount(const char* roomId, uint64_t count) override {
        Event().To(&NMXNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify, roomId, count);
    }
};

}  // namespace

// The object is made on the first call, and C++ guarantees that this happens once even if several
// threads call at the same time. It is held by reference and not deleted, so no destructor runs at
// exit and a late callback still finds the handler and its mutex.
ISRTCEngineEventHandler& GetNMXNotifyAdaptor() {
    static auto& instance = *new NMXNotifyAdaptor;
    return instance;
}

// Creates and keeps its object in the same way as GetNMXNotifyAdaptor. The two handlers share no
// state with each other.
ISRTCInformalEventHandler& GetNMXInformalEventHandler() {
    static auto& instance = *new NMXInformalEventHandler;
    return instance;
}
