/*
 * Takes the engine's events on the logic thread and hands each one to the part of the client that
 * deals with it. Events about rooms are sorted first: late ones from a room already left are
 * mostly dropped, those of the main room go to the conference, its media manager or a running
 * rejoin, and those of language rooms go to Interpretation and LanguageRejoin. The answers to
 * language joins depend on the room records in NMXAdaptor, which are read anew at each event
 * because the user may have changed rooms since the request. A successful join ends in a report to
 * the servers, a failed one in the return to the original sound. The other handlers convert the
 * engine's data for the media manager, the devices or the application.
 */
#include "confctrl/NMXNotifyImpl.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "confctrl/ConfSpeakers.h"
#include "confctrl/Interpretation.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXConferenceImpl.h"
#include "confctrl/NoStream.h"
#include "confctrl/media/SoundLevels.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/interpret.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/device_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/AudioMix.h"
#include "util/Copy.h"
#include "util/LanguageChannels.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

namespace {

// Null outside a conference. Callers test for it and drop the event, since the engine may still
// deliver events after the conference has gone.
NMXConferenceImpl* CurrentConf() {
    IConference* conf = CurrentConference();
    return conf ? conf->GetNMXConference() : nullptr;
}

/// Passes the event on to the media manager of the current conference, if there is one.
template <class... Params, class... Args>
void ToMediaManager(void (NMXConfMediaManager::*handler)(Params...), const Args&... args) {
    // The handler's parameter types are deduced apart from the argument types, so an argument may
    // convert on the call, as the plain 1 and 0 of the howling handlers do.
    if (NMXConferenceImpl* conf = CurrentConf()) (conf->GetNMXConfMediaMgr()->*handler)(args...);
}

/// Whether the user has left this room. Then the engine's answer to the join has no effect.
bool HasLeftLanguageRoom(const std::string& roomId) {
    // A room counts as left once none of the three records names it, even if the engine is still
    // inside. If the user switches from room A to room B while the join of A is pending, the
    // answer for A finds only B here.
    const auto isIn = [&](uint32_t room) { return NMXAdaptor::GetRoomInfo(room).roomId == roomId; };
    return !isIn(NMXAdaptor::kListenRoom) && !isIn(NMXAdaptor::kSpeakRoom) && !isIn(NMXAdaptor::kSilentRoom);
}

/// Whether the user interprets, but has no room to speak into, now or after a change of direction.
bool LacksInterpreterRoom() {
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    // One empty record is enough. The speak room serves the present direction and the silent room
    // the opposite one, so an interpreter needs both.
    return self.isInterpreter && self.hasConfirm &&
           (NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId.empty() ||
            NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId.empty());
}

/// Gives up a room that could not be joined, if the interpreter is to speak into it, now or after a change of
/// direction.
void LeaveUnjoinedInterpreterRoom(const std::string& roomId) {
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    if (!self.isInterpreter || !self.hasConfirm) return;
    for (const auto room : {NMXAdaptor::kSpeakRoom, NMXAdaptor::kSilentRoom}) {
        if (NMXAdaptor::GetRoomInfo(room).roomId != roomId) continue;
        NMXAdaptor::RtcLeaveConf(roomId, 0);
        // The record is emptied after the engine has been told to leave. LacksInterpreterRoom
        // recognises the failed join by this empty record.
        NMXAdaptor::CleanRoomInfo(room);
    }
}

}  // namespace

/// The last event of a conference's room may come when the user is joining the next conference already.
bool NMXNotifyImpl::IsFromLeftRoom(const std::string& roomId) {
    const bool isTooLate = NMXAdaptor::HasLeftRoom(roomId);
    if (isTooLate) LOG(Info) << "the user has left " << roomId;
    return isTooLate;
}

// An event that carries no room id is treated as one of the main room.
bool NMXNotifyImpl::IsMainRoom(const std::string& roomId) {
    return roomId.empty() || roomId == NMXAdaptor::RtcGetJoinRoomId();
}

// ---- Rooms ----

void NMXNotifyImpl::HandleRtcNotifyJoinRoomSuccess(
    const std::string& roomId, SRTCRoleType role, const std::string& /*userId*/,
    const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site, const tagQvoAuxDataJoinInfo& auxJoin,
    SRTCCloudVirtualBackgroundType cloudVrbkType, const tagQvoMediaCapControlResult& mediaCap) {
    // This check has to come first. The room of an earlier conference no longer matches the main
    // room, so its late event would otherwise be taken for one of a language room.
    if (IsFromLeftRoom(roomId)) return;
    if (!IsMainRoom(roomId)) return HandleJoinSubRoomSuccess(roomId, role);
    NMXAdaptor::HandleRoomJoined(roomId);
    // The engine sends the same event for a first join and for a rejoin, and only this state tells
    // them apart. During a rejoin the conference itself is not told of the join.
    if (CurrentRejoin().IsRejoiningMediaRoom()) {
        CurrentRejoin().NMXMediaRejoinSuccess(nego, site, auxJoin, cloudVrbkType);
        NoStream::Current().StartMediaAvailabilityTimer(true);
    } else if (NMXConferenceImpl* conf = CurrentConf()) {
        conf->HandleRtcNotifyJoinRoomSuccess(nego, site, auxJoin, cloudVrbkType, mediaCap);
    }

    constexpr uint32_t kNotRequested = 2;
    // With vbgOperate at 2 there is no outcome to record. Any other value goes to the telemetry,
    // after a rejoin as well as after a first join.
    if (mediaCap.vbgOperate == kNotRequested) return;
    UtEventNotify::AddUtEventMediaCapControlResult({mediaCap.vbgOperate, mediaCap.vbgResult, ""}, 0);
}

void NMXNotifyImpl::HandleRtcNotifyJoinRoomFailure(const std::string& roomId, uint32_t error,
                                                   const std::string& reason) {
    if (IsFromLeftRoom(roomId)) return;
    if (!IsMainRoom(roomId)) return HandleJoinSubRoomFailure(roomId, error);
    if (CurrentRejoin().IsRejoiningMediaRoom()) {
        CurrentRejoin().NMXMediaRejoinFailed();
    } else if (NMXConferenceImpl* conf = CurrentConf()) {
        conf->HandleRtcNotifyJoinRoomFailure(error, reason);
    }
}

void NMXNotifyImpl::HandleMrcDetectJoinRoomFailed(const std::string& requestSn) {
    LOG(Info) << "HandleMrcDetectJoinRoomFailed sn: " << requestSn;
    MsgCenter::Post(MRC_JOIN_ROOM_FAILED_CALLBACK, 0, 0, MsgPayload::CopyText(requestSn.c_str()));
}

void NMXNotifyImpl::HandleRtcNotifyLeaveRoom(const std::string& roomId, SRTCLeaveReason reason,
                                             const SRTCStatsInfo& /*stats*/) {
    // Runs before any check, so that NMXAdaptor learns of every leave, late ones included.
    NMXAdaptor::HandleRoomLeft(roomId);
    // The quality of its sound does not count any more.
    ToMediaManager(&NMXConfMediaManager::HandleSubRoomConnectState, roomId);
    // A leave by the user is the expected answer to a request, so it passes even if the room
    // already counts as left. Only leaves for other reasons are dropped for such a room.
    if (reason != SRTC_LEAVE_BY_USER && IsFromLeftRoom(roomId)) return;
    if (IsMainRoom(roomId)) {
        if (NMXConferenceImpl* conf = CurrentConf()) conf->HandleRtcNotifyLeaveRoom(reason);
        return;
    }
    // For a language room only this reason needs an answer. After any other leave there is nothing
    // more to do here.
    if (reason == SRTC_LEAVE_TO_REJOIN) {
        LOG(Info) << "start refresh signature for subRoom";
        // The engine has left the room by itself.
        if (!LanguageRejoin::Current().HasLeftRoom() && !HasLeftLanguageRoom(roomId))
            return LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
        // Reached once the rejoin has left the room, or when no record names the room any more. In
        // the remaining case the branch above starts the leave and returns, and no signature is
        // requested yet.
        LanguageRejoin::Current().AwaitInterpretSignature();
        LanguageRejoin::Current().NMXMediaInterpretRefreshSignature(roomId);
    }
}

void NMXNotifyImpl::HandleRtcNotifyConnectStateChange(const std::string& roomId, SRTCConnStateTypes state,
                                                      SRTCConnChangeReason reason, const std::string& extra) {
    if (IsFromLeftRoom(roomId)) return;
    if (IsMainRoom(roomId)) {
        return ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyConnectStateChange, state, reason, extra);
    }
    LOG(Info) << "roomId: " << roomId << ", state: " << state << ", reason: " << reason;
    if (!CurrentConf()) return;
    // Any state but connected takes the room's sound quality out of account, just as a leave does.
    if (state != SRTC_CONN_CONNECTED) ToMediaManager(&NMXConfMediaManager::HandleSubRoomConnectState, roomId);
    // An expired signature calls for leaving and joining again with a new one, whereas a failed
    // connection is taken up only for a room that the user still wants.
    if (state == SRTC_CONN_DISCONNECTED && reason == SRTC_CONN_REASON_SIGNATURE_EXPIRED) {
        LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
    } else if (state == SRTC_CONN_FAILED && !HasLeftLanguageRoom(roomId)) {
        LanguageRejoin::Current().HandleLostRoom(roomId);
    }
}

// ---- Rooms of languages ----

void NMXNotifyImpl::HandleJoinSubRoomSuccess(const std::string& roomId, SRTCRoleType role) {
    // Comes before every early return, because the join has been answered whatever becomes of the
    // room.
    if (CurrentConf()) Interpretation::Current().HandleJoinAnswered(roomId);
    LanguageRejoin& rejoin = LanguageRejoin::Current();
    // During a rejoin LanguageRejoin decides what follows. The checks and the report below are for
    // ordinary joins only.
    if (rejoin.IsRejoiningInterpretRoom()) return rejoin.NMXMediaInterpretReJoinSuccess(roomId);
    rejoin.ClearInterpretSignatureRefresh();

    const std::string speakRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId;
    const std::string listenRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).roomId;
    LOG(Info) << "roomId: " << roomId << " role: " << role << " speak roomId: " << speakRoom
              << " listen roomId: " << listenRoom;
    if (HasLeftLanguageRoom(roomId)) {
        LOG(Info) << "the user has left that room since";
        // The engine may not have been in the room when it was told to leave.
        NMXAdaptor::RtcLeaveConf(roomId, 0);
        return;
    }
    // The silent room is kept ready for a change of direction, so joining it changes nothing that
    // the servers need to hear about.
    if (role == SRTC_ROLE_LANGUAGE_SILENT) return;
    const bool isListenerRole = role == SRTC_ROLE_LANGUAGE_LISTENER || role == SRTC_ROLE_LANGUAGE_AUDIENCE;
    // A silent room is a sign of an interpreter, so its record counts even when the client's
    // confirmation is not set.
    const bool isInterpreting = Interpretation::Current().GetIsConfirmedByClient() ||
                                !NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId.empty();
    // The user has begun to interpret since then, and joins the room anew.
    if (isListenerRole && isInterpreting) return;
    // The last argument tells the two reports apart: 0 when the interpreter has joined a room to
    // listen to, 1 for the other roles. With 0, the room just joined is itself the one that is
    // heard.
    if (role == SRTC_ROLE_LANGUAGE_INTERPRETER_LISTENING) {
        HandleReportJoinLanChannelNotify(roomId, speakRoom, 0);
    } else {
        // The interpreter may have changed the direction since the join, so the present rooms are reported.
        const bool isInterpreter = role == SRTC_ROLE_LANGUAGE_SPEAKER;
        // An interpreter who has only just begun hears the original sound, whatever language was chosen
        // before.
        const bool isNewInterpreter = isInterpreter && listenRoom.empty() && !CurrentWishes().languages;
        // An interpreter with speak room S and listen room L reports L and S. With no listen room
        // and no language wishes, the main room takes the place of L. Someone who only listens has
        // the room just joined reported in the speak field, next to the recorded listen room.
        HandleReportJoinLanChannelNotify(isNewInterpreter ? NMXAdaptor::RtcGetJoinRoomId() : listenRoom,
                                         isInterpreter ? speakRoom : roomId, 1);
    }
}

void NMXNotifyImpl::HandleJoinSubRoomFailure(const std::string& roomId, uint32_t error) {
    if (error == ENGINE_JOINED_ALREADY) {  // by an earlier join that was given up, perhaps with another role
        const InterpretRole role = Interpretation::RoleIn(roomId);
        // Zero from RtcSetUserRole means success. A room left since then needs no role, because
        // HandleJoinSubRoomSuccess makes the engine leave it. If the role is refused, the join is
        // treated as failed below.
        const bool isReady = HasLeftLanguageRoom(roomId) || !NMXAdaptor::RtcSetUserRole(roomId, role);
        if (isReady) return HandleJoinSubRoomSuccess(roomId, EngineRole(role));
    }
    if (CurrentConf()) Interpretation::Current().HandleJoinAnswered(roomId);
    LanguageRejoin& rejoin = LanguageRejoin::Current();
    if (rejoin.IsRejoiningInterpretRoom()) return rejoin.NMXMediaInterpretReJoinFailed(roomId);
    rejoin.ClearInterpretSignatureRefresh();
    // Has to run before the next check, which relies on the emptied record.
    LeaveUnjoinedInterpreterRoom(roomId);
    // The late failure of a room that the user no longer wants is ignored. For an interpreter, the
    // step above has just emptied the record, so HasLeftLanguageRoom is true even for a room that
    // was wanted; LacksInterpreterRoom then keeps the failure from being lost.
    if (HasLeftLanguageRoom(roomId) && !LacksInterpreterRoom()) return;
    // The engine reports this as well as NMXAdaptor::OnJoinRoomFailed, which has converted it.
    if (ErrorCodeConvert(error) == SDKERR_MEDIA_UNREACHABLE) {
        ReturnToOriginalSound(SDKERR_MEDIA_UNREACHABLE, SDKERR_MEDIA_UNREACHABLE);
    } else {
        // The first value reaches the application when a chosen language could not be joined, the
        // second one the interface when an interpreter loses the task. Here the second keeps the
        // engine's own code.
        ReturnToOriginalSound(SDKERR_JOIN_INTERPRET_ROOM, error);
    }
}

// There are two outcomes. An interpreter who lacks a room gives the whole task back and leaves all
// its rooms. Anyone else, including an interpreter who merely failed to join a room to listen to,
// goes back to hearing the original sound.
void NMXNotifyImpl::ReturnToOriginalSound(uint32_t result, uint32_t engineError) {
    NMXConferenceImpl* conf = CurrentConf();
    if (!conf) return;

    // If the interpreter has chosen other rooms since the task was confirmed, only the rooms tell that the
    // user interprets.
    if (Interpretation::Current().GetIsConfirmedByClient() || LacksInterpreterRoom()) {
        // The interpreter's other room has failed before, and the task was given back then.
        if (std::exchange(Interpretation::Current().isTaskGivenBack, true)) return;
        LOG(Info) << "LeaveAllInterpretRoom for joinroom failed";
        conf->LeaveAllInterpretRoom();
        Interpretation::Current().GiveTaskBack();
        CurrentWishes().languages.reset();  // a rejoin would restore them
        // Comes after the rooms have been left and the task given back, so that the servers get
        // the state that results from it.
        Interpretation::Current().ReportOwnRooms();
        Interpretation::Current().unansweredConfirm.reset();  // the notification below answers it
        MsgCenter::NotifyUI(UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT, engineError);
        return;
    }
    // Answers the application's request before the change below, which the application did not ask
    // for.
    CallbackToQvosdkHelper::OnSetLanguageChannelResult(result, kNoLanguageChannel);
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    const bool isInterpreter = self.isInterpreter && self.hasConfirm;  // the interpreter goes on speaking
    // Both of an interpreter's rooms exist at this point, so only listening is reset. An
    // interpreter who speaks on channel 5 gets the original sound as listenChannel and keeps 5 as
    // speakChannel; a listener gets the original sound in both.
    const tagQvoLanguageChannelParam reset{
        .isInterpreter = isInterpreter,
        .listenChannel = kOriginalSound,
        .speakChannel =
            isInterpreter ? NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel : kOriginalSound,
        .includeOriginalVoice = 0,
        .excludeOriginalVoiceSubType = LanguageRejoin::Current().GetOriginalChannelRecord().subType};
    conf->LeaveStaleListenRoom();  // otherwise the servers would be told that the user hears it
    const int refusal = Interpretation::Current().SetLanguageChannel(reset);
    CallbackToQvosdkHelper::SetIsSettingLanguageChannel(0);   // the application does not wait for this change
    if (refusal) Interpretation::Current().ReportOwnRooms();  // the servers still list the language
}

// Returns 1 outside a conference and 0 otherwise, even if the report itself fails. That result
// goes to NoteReport together with the two rooms.
uint32_t NMXNotifyImpl::HandleReportJoinLanChannelNotify(const std::string& listenRoomId,
                                                         const std::string& speakRoomId, uint32_t roomKind) {
    NMXConferenceImpl* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "not in conf : ";
        return 1;
    }
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    const bool hasConfirmed = self.isInterpreter && self.hasConfirm;

    tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM report{};
    CopyText(report.listenRoomId, listenRoomId);
    CopyText(report.speakRoomId, speakRoomId);
    // Either sign is enough, so a report sent while the task is being confirmed does not depend on
    // which of the two is set first.
    report.isInterpreter = hasConfirmed || Interpretation::Current().GetIsConfirmedByClient();
    report.mode = roomKind;
    const int result = oko_confctrl_report_join_lan_channel_notify(conf->GetConfDetail().confHandle, report);
    Interpretation::Current().NoteReport(listenRoomId, speakRoomId, result);
    return 0;
}

// ---- Streams and measurements ----

void NMXNotifyImpl::HandleRtcNotifyVideoStats(const std::string& roomId,
                                              std::span<const SRTCLocalVideoStats> local,
                                              std::span<const SRTCRemoteVideoStats> remote) {
    if (IsMainRoom(roomId)) ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyVideoStats, local, remote);
}

void NMXNotifyImpl::HandleRtcNotifyAudioStats(const std::string& roomId,
                                              std::span<const SRTCLocalAudioStats> local,
                                              std::span<const SRTCRemoteAudioStats> remote) {
    // Unlike video and volume statistics, these are passed on for language rooms too, with the
    // room id, because the sound of a language has a quality of its own.
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyAudioStats, roomId, local, remote);
}

void NMXNotifyImpl::HandleRtcNotifyUserVolumeStats(const std::string& roomId,
                                                   std::span<const SRTCVolumeInfo> volumes,
                                                   uint32_t /*totalVolume*/) {
    if (IsMainRoom(roomId)) ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyUserVolumeStats, volumes);
}

void NMXNotifyImpl::HandleRtcNotifyNetworkQuality(std::span<const SRTCQualityInfo> up,
                                                  std::span<const SRTCQualityInfo> down) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyNetworkQuality, up, down);
}

void NMXNotifyImpl::HandleRtcNotifyMediaNetworkInfo(const std::string& roomId,
                                                    const sorvik::nmx::MediaNetworkInfo& info) {
    // The connection details of a language room must not restart the detection, which works with
    // the address of the main room.
    if (!IsMainRoom(roomId)) return;
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyMediaNetworkInfo, info);
    if (!CurrentConf()) return;
    // The detection takes the global type of the same name, not the engine's, so the address and
    // both ports are carried over. The pointer passed below is valid only during that call.
    const ::MediaNetworkInfo network{info.mediaIpAddr, info.port, info.tcpPort};
    NoStream::Current().RestartDetectAfterSwitchMedia(&network);
}

void NMXNotifyImpl::HandleRtcNotifyMediaStreamRecvPktNotify(const std::string& roomId, uint64_t count) {
    if (!IsMainRoom(roomId)) return;
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyMediaStreamRecvPktNotify, roomId, count);
}

void NMXNotifyImpl::HandlePacketParseErrorNotify(uint32_t reason) {
    if (NMXConferenceImpl* conf = CurrentConf()) conf->HandleRtcNotifyParsePacketError(reason);
}

void NMXNotifyImpl::HandleRtcNotifyStreamArrived(const std::string& userId) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyStreamArrived, userId);
}

void NMXNotifyImpl::HandleRtcNotifyActiveSpeaker(const std::string& userId) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyActiveSpeaker, userId);
}

void NMXNotifyImpl::HandleRtcNotifyMrcDeviceStatus(const std::string& json) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyMrcDeviceStatus, json);
}

void NMXNotifyImpl::HandleRtcNotifyMrcNetStatus(const std::string& json) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyMrcNetStatus, json);
}

// ---- Sound ----

void NMXNotifyImpl::HandleRtcNotifyHowlingUpDetected(uint32_t /*result*/) {
    // The argument gives the direction: 1 for howling on the way up, 0 for howling on the way
    // down. The engine's own result is not used.
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyHowlingDetected, 1);
}

void NMXNotifyImpl::HandleRtcNotifyHowlingDownDetected(uint32_t /*result*/) {
    ToMediaManager(&NMXConfMediaManager::HandleRtcNotifyHowlingDetected, 0);
}

/// Tells the server which participant causes an echo, and which others may: speakers, hosts and room systems.
void NMXNotifyImpl::HandleRtcNotifyEchoDetection(const SRTCAudioEchoDetectInfo& info) {
    constexpr int32_t kRoomSystem = 3;
    // The engine knows participants by its own ids. A result of 0 means that no participant
    // matches, and then nothing is reported.
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(EngineId(info.userId));
    if (userId == 0) {
        LOG(Error) << "userId == 0";
        return;
    }
    tagQvoMemberInfo source{};
    if (!GetMemberOrAudienceInfo(userId, &source)) {
        LOG(Error) << "GetMemberByUserId(" << userId << ") fail";
        return;
    }

    // Stays empty outside a conference, so that nobody counts as speaking.
    tagQvoSpeakerInfoList speakerList{};
    if (IConference* conf = CurrentConference()) speakerList = conf->GetConfSpeakers().GetSpeakerList();
    const std::span speakers(speakerList.speakers, speakerList.speakerSize);

    // A plain array cannot be an element of a vector. The wrapper holds nothing else, so the
    // elements lie in memory as the row of 128-character texts that the report expects.
    struct Pid {
        char text[128];
    };
    std::vector<Pid> suspects;
    const auto addSuspect = [&](const tagQvoMemberInfo& member) {
        CopyText(suspects.emplace_back().text, member.participantId);
    };
    // The user's own id is left out of the list, here and in the loop, though the report still
    // names the user as the source if that is where the echo arises.
    if (!source.isSelf) addSuspect(source);
    for (const tagQvoMemberInfo* member : GetMembersInConf()) {
        // Only members with state 0 are considered, and of those each one that speaks, is a room
        // system or is the host is listed. One of the three is enough.
        if (member->state != 0 || member->isSelf) continue;
        const bool isSpeaking =
            std::ranges::find(speakers, member->userId, &tagQvoSpeakerInfo::userId) != speakers.end();
        if (isSpeaking || member->clientDeviceType == kRoomSystem ||
            member->role == QVOSDK::CONF_ROLE_CHAIRMAN)
            addSuspect(*member);
    }

    tagCONFCTRL_S_ECHO_DETECTION_PARAM report{};
    CopyText(report.participantId, source.participantId);
    report.count = static_cast<uint32_t>(suspects.size());
    // Points into the vector, so nothing may be added to it until the report has been sent. An
    // empty vector has no front, hence the null pointer together with a count of 0.
    report.echoParticipantIds = suspects.empty() ? nullptr : &suspects.front().text;
    oko_confctrl_echo_detection(report);
    // The interface is told whatever the server call returns, and also when the user is the
    // source.
    const QVOSDK::tagAudioEchoDetectedInfo echo{.userId = userId};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_ECHO_DETECTED>(0, 0, &echo);
}

void NMXNotifyImpl::HandleRtcNotifyVoiceDetect() {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_VOICE_DETECT_NOTIFY);
}

void NMXNotifyImpl::HandleRtcNotifyBGMDetectResult() {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIO_BGM_DETECT, 0, 0, 0);
}

void NMXNotifyImpl::HandleRtcNotifyAudioStartPlayResult(uint32_t result, uint32_t sound) {
    constexpr int32_t kPlayHandle = 1;
    // Otherwise the other engine would go on playing it.
    if (result != 0 && sound == DevicePlayback::LastBegun()) {
        // Done only if the failed sound is still the one begun last. The late failure of an
        // earlier sound must not stop its successor.
        DeviceManager::GetInstance().StopPlayFile(kPlayHandle);
        DeviceManager::GetInstance().StopCollectionSpkLevel();
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIO_START_PLAY_RESULT, static_cast<int>(result));
}

void NMXNotifyImpl::HandleStopAudioFileNotify(uint32_t id, uint32_t sound) {
    // The end of an earlier sound may be reported after the next has begun. Passing it on would
    // make the new playback look finished.
    if (sound != DevicePlayback::LastBegun()) return LOG(Info) << "another one plays already";
    DeviceManager::HandleStopPlayAudioFileNotify(static_cast<int32_t>(id));
}

void NMXNotifyImpl::HandleRtcAudioInterruptNotify(const tagAudioInterruptSTRU& info) {
    constexpr uint32_t kLastHint = 5;
    // Hints above 5 become 0, so 5 stays 5 and 6 turns into 0.
    const QVOSDK::tagQvoAudioInterruptSTRU interrupt{
        .sourceType = info.sourceType != 0,
        .forceType = info.forceType != 0,
        .hintType = info.hintType <= kLastHint ? info.hintType : 0};
    CallbackToQvosdkHelper::OnAudioInterruptNotify(&interrupt);
}

void NMXNotifyImpl::HandleRtcNotifyLocalAudioSysApiErr(const SRTCAudioDeviceErrInfo& info) {
    AudioMix::GetInstance().HandleSysApiErrNotify(info.iAudioDevice, info.iErrCode);
    CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(info);
}

void NMXNotifyImpl::HandlePnrDamageVqmNotify(const std::string& text) {
    CallbackToQvosdkHelper::OnPnrDamageVqmNotify(text);
}

void NMXNotifyImpl::HandleVoicePnrDetectNotify(const tagSRTCPnrDamageInfo& info) {
    // Only the first two values are passed on.
    DeviceManager::HandlePnrDetectNotify({info.values[0], info.values[1]});
}

void NMXNotifyImpl::HandleVoiceprintRecordResultNotify(const SRTCVoiceprintRecordResult& result) {
    QVOSDK::tagVoiceprintRecordResult record{};
    CopyText(record.path, result.path);
    // The engine delivers a bare array, so position alone decides which field a value fills. The
    // order has to match the engine's.
    record.length = result.values[0];
    record.result = result.values[1];
    record.reserved1 = result.values[2];
    record.reserved2 = result.values[3];
    DeviceManager::HandleVoiceprintRecordResultNotify(record);
}

// ---- Devices and pictures ----

/// Logs when the system makes a device silent, and when it ends that. Other changes of the volume come in
/// long rows.
static void LogSilence(const std::string& device, uint32_t volume, uint32_t muted) {
    // The map is allocated once and not destroyed, so it remains usable while the program shuts
    // down.
    static auto& silences = *new std::map<std::string, std::pair<bool, bool>>;  // over all conferences
    const std::pair silence(volume == 0, muted != 0);
    // Only the pair of "volume is 0" and "muted" is compared. A change from 30 to 20 logs nothing,
    // 20 to 0 logs once, and muting at 0 logs again. A new device starts as neither, so its first
    // report is logged only if it is silent.
    if (std::exchange(silences[device], silence) == silence) return;
    LOG(Info) << "in the system, the " << device << " has volume " << volume << ", muted: " << muted;
}

void NMXNotifyImpl::HandleDeviceVolumeChanged(SRTCDeviceType type, uint32_t volume, uint32_t muted) {
    // As last reported, over all conferences. Empty at first, because the computer may be muted already.
    static std::optional<uint32_t> isMicMuted;
    static std::optional<uint32_t> isSpeakerMuted;
    if (type != SRTC_DEVICE_MICROPHONE && type != SRTC_DEVICE_SPEAKER) {
        LOG(Error) << "deviceType unknown, deviceType:" << type;
        return;
    }
    const bool isMic = type == SRTC_DEVICE_MICROPHONE;
    LogSilence(isMic ? "microphone" : "speaker", volume, muted);
    // An empty optional differs from every value, so the first event for each device is reported
    // even if it is not muted. After that only a change is.
    if (std::exchange(isMic ? isMicMuted : isSpeakerMuted, muted) != muted) {
        isMic ? CallbackToQvosdkHelper::OnSysMicIsMutedNotify(muted)
              : CallbackToQvosdkHelper::OnSysSpkIsMutedNotify(muted);
        UtEventNotify::AddUtEventSysAudioDeviceState(isMic ? "Mic" : "Speaker", muted);
    }
    // Sent for every event, not just for a change of muting. The device type comes out as 0 for
    // the microphone and 1 for the speaker.
    const QVOSDK::tagDeviceVolumeInfo info{.deviceType = !isMic, .volume = volume, .isMute = muted};
    CallbackToQvosdkHelper::OnDeviceVolumeChanged(&info);
}

void NMXNotifyImpl::HandleAppVolumeChanged(SRTCDeviceType /*type*/, uint32_t volume, uint32_t muted) {
    // Starts at 0 and not empty, so a first report of an application that is not muted adds
    // nothing to the telemetry.
    static uint32_t isAppMuted = 0;  // as last reported, over all conferences
    LogSilence("application", volume, muted);
    if (std::exchange(isAppMuted, muted) != muted) {
        UtEventNotify::AddUtEventSysAudioDeviceState("AppSpeaker", muted);
    }
    // The application's volume goes out with type 1, the same as a speaker; the callback tells
    // them apart.
    const QVOSDK::tagDeviceVolumeInfo info{.deviceType = 1, .volume = volume, .isMute = muted};
    CallbackToQvosdkHelper::OnAppVolumeChanged(&info);
}

void NMXNotifyImpl::HandleRtcNotifyMicInputLevelChanged(uint32_t level) {
    ::NotifyMicInputLevelChange(level);
}

void NMXNotifyImpl::HandleRtcNotifySpkOutputLevelChanged(uint32_t level) {
    ::NotifySpkOutputLevelChange(level);
}

void NMXNotifyImpl::HandleRtcNotifyCameraStatus(uint32_t errorCode, uint32_t isPreview,
                                                const std::string& deviceId) {
    DeviceManager::GetInstance().OnRecvNmxCameraStatus(DeviceManager::POLICY_NMX, errorCode, isPreview,
                                                       deviceId);
}

void NMXNotifyImpl::HandleRtcNotifyCameraStatusEx(SRTCLocalVideoStreamState state,
                                                  SRTCLocalVideoStreamStateReason reason,
                                                  const std::string& deviceId) {
    DeviceManager::GetInstance().OnRecvNmxCameraStatusEx(state, reason, deviceId);
}

void NMXNotifyImpl::HandleRtcNotifyFirstLocalVideoFrame() {
    // A first local frame can also come from a preview outside a conference, where there is no
    // stream type to announce.
    if (CurrentConf()) CallbackToQvosdkHelper::NotifyUILocalStreamType();
}

void NMXNotifyImpl::HanldeFirstVideoFrameNotify(bool isPreview) {
    LOG(Info) << "isPreview = " << isPreview;
    CallbackToQvosdkHelper::OnFirstVideoFrameNotify(isPreview);
}

void NMXNotifyImpl::HandleRtcNotifySuperResolutionStateChanged(uint32_t state) {
    CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(state);
}

void NMXNotifyImpl::HandleRtcNotifyBackgroundProcessResult(uint32_t result) {
    NMXAdaptor::HandleRtcNotifyBackgroundProcessResult(result);
}

// The engine reports a set of abilities, but the application and the database take a single one.
// The list is ordered by preference and not by size, so its order matters: a mask of 0x50 holds
// 0x40 and 0x10 and yields 0x10, while 0x90 yields 0x80.
void NMXNotifyImpl::HandleRtcNotifyBackgroundProcessAbility(uint32_t abilityMask) {
    constexpr uint32_t kBestFirst[] = {0x800, 0x80, 0x10, 0x40, 0x08, 0x20};
    const auto* best = std::ranges::find_if(kBestFirst, [&](uint32_t bit) { return abilityMask & bit; });
    // A mask without any listed bit, such as 0x01, yields 0. That is announced and saved like any
    // other ability, so it replaces a value stored earlier.
    const uint32_t ability = best == std::end(kBestFirst) ? 0 : *best;
    LOG(Info) << "algo ability mask " << abilityMask << ", algo ability " << ability;
    CallbackToQvosdkHelper::OnBackgroundProcessNotify(static_cast<QVOSDK::tagAlgoAbility>(ability));
    DeviceManager::GetInstance().SaveVirtualBackgroundProcessAbilityToDB(ability);
}

void NMXNotifyImpl::HandleCloudVirtualBackgroundErrorNotify(const QVOSDK::tagMediaCapControlResult& result) {
    // The callback gets a pointer to the caller's object, which is valid only during the call. The
    // same holds for the two noise reduction results below.
    CallbackToQvosdkHelper::OnCloudVirtualBackgroundErrorNotify(&result);
}

void NMXNotifyImpl::HandleCloudAINoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult& result) {
    CallbackToQvosdkHelper::OnCloudAINoiseReductionResultNotify(&result);
}

void NMXNotifyImpl::HandleCloudPNRNoiseReductionErrorNotify(const QVOSDK::tagMediaCapControlResult& result) {
    CallbackToQvosdkHelper::OnCloudPNRNoiseReductionResultNotify(&result);
}

void NMXNotifyImpl::HandleRtcNotifyRecvShareSound(const std::string& userId, bool isSharing) {
    CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify(userId, isSharing);
}
