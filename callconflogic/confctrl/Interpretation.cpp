#include "confctrl/Interpretation.h"

#include <set>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXNotifyImpl.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/LogicTimer.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/SignatureInfo.h"
#include "qvo/sdk/attendee.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/LanguageChannels.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/ResultCodes.h"

namespace {

using Room = tagCONFCTRL_S_RTC_JOIN_INFO;

std::string ListenRoomId() {
    return NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).roomId;
}
std::string SpeakRoomId() {
    return NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId;
}
std::string SilentRoomId() {
    return NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId;
}

/// True if there is a room and both are the same.
bool IsSameRoom(const std::string& room, const std::string& other) {
    return !room.empty() && room == other;
}

enum ChangedRoom : uint32_t { kListenChanged = 0, kSpeakChanged = 1, kBothChanged = 2 };
/// Tells the servers which rooms the user is in now.
void ReportRooms(const std::string& listenRoom, const std::string& speakRoom, ChangedRoom changed) {
    NMXNotifyImpl::HandleReportJoinLanChannelNotify(listenRoom, speakRoom, changed);
}

tagSDKERR JoinRoom(const Room& room, InterpretRole role, uint32_t channel = InterpretRoomInfo::kNoChannel) {
    InterpretRoomInfo info;
    FillRoomInfo(info, room);
    info.joinType = role;
    info.channel = channel;
    const bool isHeard = role != InterpretRole::Speaker && role != InterpretRole::Silent;
    const auto& wanted = CurrentWishes().languages;
    if (isHeard && wanted && wanted->listenChannel != kOriginalSound) info.channel = wanted->listenChannel;
    const tagSDKERR result = NMXAdaptor::RtcJoinRoomForInterpreter(info);
    if (result == SDKERR_SUCCESS) Interpretation::Current().NoteJoin(info.roomId);
    return result;
}

void Leave(const std::string& roomId) {
    Interpretation::Current().HandleJoinAnswered(roomId);  // the engine's answer does not matter any more
    if (!roomId.empty()) NMXAdaptor::RtcLeaveConf(roomId, 0);
}

void ReportFailure(tagSDKERR result) {
    if (!result) return;
    Interpretation::Current().HandleRefusal();
    CallbackToQvosdkHelper::OnSetLanguageChannelResult(static_cast<int>(result), kNoLanguageChannel);
}

struct RoleChange {
    std::string roomId;
    InterpretRole role;
};
using RoleChanges = std::vector<RoleChange>;

InterpretRole InterpreterRoleIn(const std::string& roomId) {
    const bool isHeard = IsSameRoom(roomId, ListenRoomId());
    if (IsSameRoom(roomId, SpeakRoomId())) {
        return isHeard ? InterpretRole::SpeakingListener : InterpretRole::Speaker;
    }
    return isHeard ? InterpretRole::ListeningInterpreter : InterpretRole::Silent;
}

/// The same rooms, with the user's present roles.
RoleChanges CurrentRoles(RoleChanges rooms) {
    for (auto& [roomId, role] : rooms) role = InterpreterRoleIn(roomId);
    return rooms;
}

/// Changes all of the roles or none. Otherwise the interpreter might be heard in no room.
tagSDKERR SetRoles(const RoleChanges& changes) {
    const RoleChanges earlierRoles = CurrentRoles(changes);
    for (size_t i = 0; i < changes.size(); ++i) {
        const tagSDKERR result = NMXAdaptor::RtcSetUserRole(changes[i].roomId, changes[i].role);
        if (result == SDKERR_SUCCESS) continue;
        LOG(Error) << "role refused: " << result;
        tagSDKERR undoResult = SDKERR_SUCCESS;
        while (i-- > 0) {
            undoResult = FirstFailure(
                {undoResult, NMXAdaptor::RtcSetUserRole(earlierRoles[i].roomId, earlierRoles[i].role)});
        }
        Interpretation::Current().NoteRoles(undoResult);
        return result;
    }
    return SDKERR_SUCCESS;
}

tagSDKERR ChangeListenRoom(const Room& room) {
    const std::string roomId = room.roomId;
    const std::string currentListenRoom = ListenRoomId();
    const bool isSpeakRoom = IsSameRoom(roomId, SpeakRoomId());
    const bool isSilentRoom = IsSameRoom(roomId, SilentRoomId());
    const bool keepsCurrentRoom =
        IsSameRoom(currentListenRoom, SpeakRoomId()) || IsSameRoom(currentListenRoom, SilentRoomId());
    RoleChanges changes;
    if (keepsCurrentRoom) {
        changes.push_back({currentListenRoom, currentListenRoom == SpeakRoomId() ? InterpretRole::Speaker
                                                                                 : InterpretRole::Silent});
    }
    if (isSpeakRoom || isSilentRoom) {
        changes.push_back(
            {roomId, isSpeakRoom ? InterpretRole::SpeakingListener : InterpretRole::ListeningInterpreter});
    }
    const RoleChanges earlierRoles = CurrentRoles(changes);
    if (const tagSDKERR result = SetRoles(changes)) return result;
    if (!keepsCurrentRoom) Leave(currentListenRoom);
    if (isSpeakRoom || isSilentRoom || NMXAdaptor::IsFloorRoom(roomId)) {
        // The user may change the spoken language as well, before the servers have confirmed this.
        const uint32_t channel = isSpeakRoom    ? NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel
                                 : isSilentRoom ? NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).channel
                                                : kOriginalSound;
        NMXAdaptor::UpdateRoomInfo(roomId, channel, NMXAdaptor::kListenRoom);
        ReportRooms(roomId, SpeakRoomId(), kListenChanged);
        return SDKERR_SUCCESS;
    }
    const uint32_t currentListenChannel = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).channel;
    const tagSDKERR result = JoinRoom(room, InterpretRole::ListeningInterpreter);
    if (!result) return result;
    Interpretation::Current().NoteRoles(SetRoles(earlierRoles));
    // If the refused room stayed known as the one to listen in, the user could not choose this language
    // again.
    NMXAdaptor::CleanRoomInfo(NMXAdaptor::kListenRoom);
    if (keepsCurrentRoom)
        NMXAdaptor::UpdateRoomInfo(currentListenRoom, currentListenChannel, NMXAdaptor::kListenRoom);
    return result;
}

/// The interpreter speaks into the room that was silent until now.
tagSDKERR ChangeSpeakRoom(const Room& room) {
    const std::string currentSpeakRoom = SpeakRoomId();
    const std::string currentListenRoom = ListenRoomId();
    // In the room that the interpreter has spoken into until now.
    const RoleChange end{currentSpeakRoom, IsSameRoom(currentSpeakRoom, currentListenRoom)
                                               ? InterpretRole::ListeningInterpreter
                                               : InterpretRole::Silent};
    const tagSDKERR result = IsSameRoom(room.roomId, currentListenRoom)
                                 ? SetRoles({{currentListenRoom, InterpretRole::SpeakingListener}, end})
                                 : SetRoles({end, {SilentRoomId(), InterpretRole::Speaker}});
    if (result) return result;
    NMXAdaptor::InterpreterSwitchSpeakRoom();
    Interpretation::Current().isDirectionUnconfirmed = true;
    ReportRooms(currentListenRoom, room.roomId, kSpeakChanged);
    return SDKERR_SUCCESS;
}

InterpretRole ListenerRole() {
    const ConfInfoRecord* conf = CurrentConf();
    const bool isMuteAudience =
        conf && conf->m_selfInfo.role == QVOSDK::CONF_ROLE_AUDIENCE && !conf->m_selfInfo.speakable;
    return isMuteAudience ? InterpretRole::Audience : InterpretRole::Listener;
}

/// Whether an interpreter keeps listening to the same language, and only changes the room to speak into. Both
/// rooms are known here already.
bool ChangesOnlySpeakRoom(const ConfInfoRecord& detail, const tagQvoLanguageChannelParam& param) {
    const auto channelOf = [](NMXAdaptor::RoomIndex room) { return NMXAdaptor::GetRoomInfo(room).channel; };
    return detail.m_confServerType == QVOSDK::CONF_SERVER_NMX && param.isInterpreter &&
           detail.m_selfInfo.hasConfirm && param.speakChannel != QVO_LANGUAGE_NONE &&
           param.listenChannel == channelOf(NMXAdaptor::kListenRoom) &&
           param.includeOriginalVoice == detail.m_selfInfo.isListenOriginalVoice &&
           param.excludeOriginalVoiceSubType == detail.m_selfInfo.excludeOriginalVoiceSubType &&
           (param.speakChannel == channelOf(NMXAdaptor::kSpeakRoom) ||
            param.speakChannel == channelOf(NMXAdaptor::kSilentRoom));
}

void ChangeSpokenLanguage(uint32_t speakChannel) {
    if (speakChannel == NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel) {
        LOG(Info) << "already in this speakroom!";
        UtEventNotify::AddUtEventSetLanguageChannel(SDKERR_SUCCESS, 1);
        return CallbackToQvosdkHelper::OnSetLanguageChannelResult(SDKERR_SUCCESS, speakChannel);
    }
    LOG(Info) << "JoinLanguageRoom by local Info";
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms{};
    CopyText(rooms.speakRoom.roomId, NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId);
    rooms.speakChannel = speakChannel;
    Interpretation::Current().ChangeInterpreterRooms(rooms);
}

/// A user who watches the live stream has no media room, and hears the sound of the stream.
bool IsWatchingStream() {
    const ConfInfoRecord* conf = CurrentConf();
    return conf && conf->isLiveWebinarAudience;
}

/// Whether the library asks for the language later, when there is a connection. Until then the engine would
/// refuse the room.
bool IsLanguageRequestDeferred() {
    const ConfInfoRecord* conf = CurrentConf();
    const bool isConnecting = conf && conf->m_joinRoomTime == 0 && !IsWatchingStream();
    return isConnecting || CallConfController::IsConfExpected() || CurrentRejoin().isRestoreDue;
}

/// Limits the wait for an answer. If it never came, every later change would be refused.
void AwaitLanguageChange() {
    constexpr uint32_t kLongestWait = 30000;  // milliseconds
    static auto& timer = *new LogicTimer("LanguageChangeTimerProc", [] {
        if (!CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) return;
        if (IsLanguageRequestDeferred()) return AwaitLanguageChange();
        if (Interpretation& interpretation = Interpretation::Current(); interpretation.UndoDirectionChange())
            interpretation.ReportOwnRooms();
        CallbackToQvosdkHelper::OnSetLanguageChannelResult(SDKERR_TIMEOUT, kNoLanguageChannel);
    });
    CallbackToQvosdkHelper::SetIsSettingLanguageChannel(1);
    timer.Start(kLongestWait);
}

Interpretation* g_current = nullptr;

}  // namespace

const MsgRow<Interpretation> Interpretation::kRows[] = {
    {CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, &Interpretation::HandleNmxJoinChannelResult},
    {CONFCTRL_E_EVT_REFRESH_RTC_SIGNATURE_RESULT, &Interpretation::HandleNMXMediaInterpretRejoin},
    {CONFCTRL_E_EVT_CONFCTRL_NMX_DYNAMIC_LAN_CHANNEL, &Interpretation::OnNmxDynamicLanChannelNotify},
    {CONFCTRL_E_EVT_VIRTUAL_HUMAN_DRIVE_INFO, &Interpretation::HandleVirtualHumanDriveInfoNotify},
};

Interpretation::Interpretation()
    : m_joinTimer("Interpretation::NoteJoin", [this] { HandleNoJoinAnswer(); }),
      m_messages(*this, kRows, CK_MSG_MODULE_OKO, &Interpretation::IsOfThisConf) {
    g_current = this;
}
Interpretation& Interpretation::Current() {
    return *g_current;
}

bool Interpretation::IsOfThisConf(const OkoMsgData& msg) const {
    return MayBeAbout(msg, ConfOwner::Get().GetConfHandle());
}

// ---- Choosing a language ----

void Interpretation::HandleNmxJoinChannelResult(const OkoMsgData& msg) {
    const auto* rooms = Payload<tagCONFCTRL_S_LANGUAGE_ROOM_INFO>(msg);
    if (!rooms) LOG(Error) << "Empty msgData.";
    if (CallConfController::IsConfExpected())
        return LOG(Info) << "the servers name the rooms again when the user is let in";
    JoinLanguageRoom(rooms);
}

void Interpretation::JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms) {
    if (!rooms) return;
    if (rooms->result) {
        LOG(Error) << "set lan failed,return code" << rooms->result;
        return ReportFailure(rooms->result);
    }
    if (rooms->isConfirmedByClient && isTaskDeclined) return LeaveTask();
    m_isConfirmedByClient = rooms->isConfirmedByClient != 0;
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    LOG(Info) << "isInterpreter: " << self.isInterpreter << " hasConfirm: " << self.hasConfirm
              << " m_isConfirmedByClient: " << m_isConfirmedByClient
              << " \nspeakroomId: " << rooms->speakRoom.roomId
              << " listenRoomid: " << rooms->listenRoom.roomId << " \n[listenroomId]: " << ListenRoomId()
              << " [speakRoomId]: " << SpeakRoomId() << " [silentRoomId]: " << SilentRoomId();
    if (m_isConfirmedByClient) {
        BeginToInterpret(*rooms);
    } else if (self.isInterpreter && self.hasConfirm) {
        LanguageRejoin& rejoin = LanguageRejoin::Current();
        if (!rejoin.HasLeftRoom()) return ChangeInterpreterRooms(*rooms);
        // The engine is still rejoining the earlier rooms, with the earlier roles.
        rejoin.SetChangeAfterwards([this, rooms = *rooms] { ChangeInterpreterRooms(rooms); });
    } else {
        ListenToLanguage(rooms->speakRoom, rooms->speakChannel);
    }
}

void Interpretation::BeginToInterpret(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& rooms) {
    const std::string speak = rooms.speakRoom.roomId;
    const std::string silent = rooms.silentRoom.roomId;
    // A join that has no answer yet may have been lost with the connection to the main room.
    const bool isJoinUncertain =
        LanguageRejoin::Current().HasLeftRoom() || m_joinedRooms.contains(SpeakRoomId());
    // An answer with a new signature may still come, and has no effect then.
    LanguageRejoin::Current().ClearInterpretRejoin();
    std::set<std::string> left;  // one room may have several uses
    // Only the room that the user speaks into is kept. The others are left and joined anew, because the
    // engine joins no room that it is in already.
    for (const auto known : {NMXAdaptor::kListenRoom, NMXAdaptor::kSilentRoom, NMXAdaptor::kSpeakRoom}) {
        const std::string room = NMXAdaptor::GetRoomInfo(known).roomId;
        if (NMXAdaptor::IsFloorRoom(room)) continue;
        const bool isKept = !isJoinUncertain && room == SpeakRoomId() && (room == speak || room == silent);
        if (!isKept && left.insert(room).second) Leave(room);
        if (!isKept || known != NMXAdaptor::kSpeakRoom) NMXAdaptor::CleanRoomInfo(known);
    }

    isDirectionUnconfirmed = false;
    tagSDKERR result = SDKERR_SUCCESS;
    if (IsSameRoom(silent, SpeakRoomId())) {
        result = NMXAdaptor::RtcSetUserRole(silent, InterpretRole::Silent);
    } else if (!NMXAdaptor::IsFloorRoom(silent)) {  // the user is in the main room anyway
        result = JoinRoom(rooms.silentRoom, InterpretRole::Silent);
        // No server was found for the room, and the task has been given back.
        if (SilentRoomId() != silent) return;
    }
    NMXAdaptor::UpdateRoomInfo(silent, rooms.silentChannel, NMXAdaptor::kSilentRoom);

    if (NMXAdaptor::IsFloorRoom(speak)) {
        NMXAdaptor::UpdateRoomInfo(speak, rooms.speakChannel, NMXAdaptor::kSpeakRoom);
    }
    if (IsSameRoom(speak, SpeakRoomId())) {
        result = FirstFailure({result, NMXAdaptor::RtcSetUserRole(speak, InterpretRole::Speaker)});
        ReportRooms(rooms.listenRoom.roomId, SpeakRoomId(), kBothChanged);
    } else if (const tagSDKERR joinResult =
                   JoinRoom(rooms.speakRoom, InterpretRole::Speaker, rooms.speakChannel)) {
        result = joinResult;
    }
    if (result) return NMXNotifyImpl::ReturnToOriginalSound(result, result);
    HandleInterpreterRoomChanged();
}

void Interpretation::ChangeInterpreterRooms(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& rooms) {
    const auto listen = [&] {
        return *rooms.listenRoom.roomId ? ChangeListenRoom(rooms.listenRoom) : tagSDKERR{SDKERR_SUCCESS};
    };
    const auto speak = [&] {
        if (!*rooms.speakRoom.roomId) return tagSDKERR{SDKERR_SUCCESS};
        const tagSDKERR result = ChangeSpeakRoom(rooms.speakRoom);
        HandleInterpreterRoomChanged();
        return result;
    };
    // If the interpreter listens in the same room that the interpreter speaks into, the room to speak into
    // changes first. Not so if that is the main room: the servers would be told that the user still listens
    // there.
    const bool hearsOwnTranslation =
        IsSameRoom(SpeakRoomId(), ListenRoomId()) && !NMXAdaptor::IsFloorRoom(ListenRoomId());
    const tagSDKERR result =
        hearsOwnTranslation ? FirstFailure({speak(), listen()}) : FirstFailure({listen(), speak()});
    ReportFailure(result);
    if (result) ReportOwnRooms();
}

void Interpretation::ListenToLanguage(const tagCONFCTRL_S_RTC_JOIN_INFO& room, uint32_t channel) {
    for (const std::string& left : std::set{SpeakRoomId(), ListenRoomId(), SilentRoomId()}) Leave(left);
    for (const auto known : {NMXAdaptor::kSpeakRoom, NMXAdaptor::kListenRoom, NMXAdaptor::kSilentRoom}) {
        NMXAdaptor::CleanRoomInfo(known);  // at once, because the servers may confirm the change late
    }
    // An answer with a new signature may still come, and has no effect then.
    LanguageRejoin::Current().ClearInterpretRejoin();
    DigitalHumanMgr::GetInstance().EndTask();  // the user may have interpreted until now
    if (NMXAdaptor::IsFloorRoom(room.roomId)) {
        const auto& wanted = CurrentWishes().languages;
        const bool isChoosing = CallbackToQvosdkHelper::GetIsSettingLanguageChannel() != 0;
        // If the servers were told that the user is in the main room, they would end the other language.
        if (isChoosing && wanted && wanted->listenChannel != kOriginalSound &&
            wanted->listenChannel != channel) {
            return LOG(Info) << "the user has chosen another language since";
        }
        LOG(Info) << "join main room,notify cms suc";
        return ReportRooms(room.roomId, room.roomId, kBothChanged);
    }
    const tagSDKERR result = JoinRoom(room, ListenerRole());
    // The user has left the earlier room already.
    if (result) NMXNotifyImpl::ReturnToOriginalSound(result, result);
}

InterpretRole Interpretation::RoleIn(const std::string& roomId) {
    // Only an interpreter has a silent room.
    return SilentRoomId().empty() ? ListenerRole() : InterpreterRoleIn(roomId);
}

void Interpretation::SetRolesAgain() {
    tagSDKERR result = SDKERR_SUCCESS;
    for (const std::string& roomId : std::set{SpeakRoomId(), ListenRoomId(), SilentRoomId()}) {
        result = FirstFailure({result, NMXAdaptor::RtcSetUserRole(roomId, RoleIn(roomId))});
    }
    m_rolesAgain.After(result);
}

void Interpretation::NoteJoin(const std::string& roomId) {
    constexpr uint32_t kLongestWait = 30000;  // milliseconds
    m_reported = {};
    m_joinedRooms.insert(roomId);
    m_joinTimer.Start(kLongestWait);
}
void Interpretation::HandleJoinAnswered(const std::string& roomId) {
    m_joinedRooms.erase(roomId);
}

/// The answer may have been lost while there was no media connection. The user would hear nothing, or would
/// not be heard.
void Interpretation::HandleNoJoinAnswer() {
    for (const std::string& roomId : std::exchange(m_joinedRooms, {})) {
        NMXNotifyImpl::HandleRtcNotifyJoinRoomFailure(roomId, SDKERR_TIMEOUT, "no answer");
    }
}

// ---- Rejoining the rooms when the media connection was lost ----

void Interpretation::HandleNMXMediaInterpretRejoin(const OkoMsgData& msg) {
    enum Kind : uint32_t { kRejoin = 0, kRoleChange = 1 };
    const auto* rooms = Payload<tagCONFCTRL_S_LANGUAGE_ROOM_INFO>(msg);
    if (!rooms || rooms->result) {
        LOG(Error) << "HandleNMXMediaInterpretRejoin failed: "
                   << (rooms ? rooms->result : uint32_t{SDKERR_FAILED});
        LanguageRejoin::Current().HandleNoInterpretSignature();
    } else if (msg.param1 == kRejoin) {
        LOG(Info) << "nmx media Interpret rejoin";
        LanguageRejoin::Current().NMXMediaInterpretReJoinRoom(*rooms);
    } else if (msg.param1 == kRoleChange) {
        LOG(Info) << "nmx media Interpret role change";
        HandleNMXMediaInterpretRoleChanged(rooms->speakRoom.roomId);
    }
}

void Interpretation::HandleNMXMediaInterpretRoleChanged(const std::string& roomId) {
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    // The user may have begun to interpret since, and would become a listener again.
    if (self.isInterpreter && self.hasConfirm) return LOG(Info) << "the user interprets by now";
    if (NMXAdaptor::IsFloorRoom(roomId)) {
        const bool hasChosen = CallbackToQvosdkHelper::GetIsSettingLanguageChannel() ||
                               (!ListenRoomId().empty() && !NMXAdaptor::IsFloorRoom(ListenRoomId()));
        if (hasChosen) return LOG(Info) << "the user has chosen another language";
        LOG(Info) << "join main room,notify cms suc";
        return ReportRooms(roomId, roomId, kBothChanged);
    }
    NoteRoles(NMXAdaptor::RtcSetUserRole(roomId, ListenerRole()));
}

// ---- Interpreters ----

void Interpretation::OnNmxDynamicLanChannelNotify(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST>(msg);
    if (!list) {
        LOG(Error) << "Empty pObjParam.";
        return;
    }
    for (const tagCONFCTRL_S_LANGUAGE& language :
         std::span(list->languages, list->languages ? list->count : 0)) {
        const std::string roomId = language.roomId;
        if (!IsSameRoom(roomId, SpeakRoomId()) && !IsSameRoom(roomId, ListenRoomId())) continue;
        NMXAdaptor::SetInterpreterWorking(roomId, language.isWorking);
        LanguageRejoin::Current().NMXMediaInterpretWorkStateRecord(roomId, language.isWorking);
    }
}

bool Interpretation::IsReported(const std::string& listenRoom, const std::string& speakRoom) const {
    const auto& [currentListenRoom, currentSpeakRoom] = m_reported;
    const auto isMain = [](const std::string& room) { return room.empty() || NMXAdaptor::IsFloorRoom(room); };
    return (currentListenRoom == listenRoom || (isMain(currentListenRoom) && isMain(listenRoom))) &&
           currentSpeakRoom == speakRoom;
}

/// Joins that have no answer yet do not count any more. If the servers were told that the user is in the main
/// room, that still holds.
void Interpretation::HandleRoomsLeft() {
    m_joinedRooms.clear();
    if (!NMXAdaptor::IsFloorRoom(m_reported.second)) m_reported = {};
    if (CallbackToQvosdkHelper::GetVirtualHumanDriveState()) HandleVirtualHumanDriveStateChange();
}

void Interpretation::HandleTaskDeclined() {
    isTaskDeclined = true;
    if (SilentRoomId().empty()) return;  // only an interpreter has a silent room
    HandleLanguagesTaken();
    CurrentWishes().languages.reset();  // a rejoin would restore them
    LeaveTask();
}

void Interpretation::GiveTaskBack() {
    constexpr uint32_t kGivenBack = 2;
    // If this is refused, the task is still the user's, and the next failure gives it back.
    isTaskGivenBack = oko_confctrl_interpreter_confirm(ConfOwner::Get().GetConfHandle(), kGivenBack) == 0;
}

void Interpretation::LeaveTask() {
    if (IConference* conf = CurrentConference()) conf->LeaveAllInterpretRoom();
    m_isConfirmedByClient = false;
    // If the user has chosen another language since, its room is joined next.
    if (!CurrentWishes().languages) ReportOwnRooms();
}

bool Interpretation::UndoDirectionChange() {
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    if (!std::exchange(isDirectionUnconfirmed, false) || !self.isInterpreter || !self.hasConfirm)
        return false;
    LOG(Info) << "InterpreterRollbackSpeakRoom";
    NoteRoles(NMXAdaptor::InterpreterRollbackSpeakRoom());
    HandleRefusal();
    HandleInterpreterRoomChanged();
    return true;
}

void Interpretation::ReportOwnRooms() {
    isReportByLibrary = true;
    ReportAgain();
}

void Interpretation::ReportAgain() {
    const std::string currentListenRoom =
        ListenRoomId().empty() ? NMXAdaptor::RtcGetJoinRoomId() : ListenRoomId();
    ReportRooms(currentListenRoom, SpeakRoomId().empty() ? currentListenRoom : SpeakRoomId(), kBothChanged);
}

/// The servers' answer would be about rooms that the user has left.
void Interpretation::HandleLanguagesTaken() {
    const bool isAwaited = std::exchange(isDirectionUnconfirmed, false);
    if (isAwaited && CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) {
        ReportFailure(SDKERR_JOIN_INTERPRET_ROOM);
    }
}

void Interpretation::HandleInterpreterRoomChanged() {
    HandleVirtualHumanDriveStateChange();
    DigitalHumanMgr::GetInstance().HandleInterpreterBindAvaTrixRoom();
}

// ---- Interpreters for whom a digital human speaks. The application always gets the whole list ----

void Interpretation::HandleVirtualHumanDriveInfoNotify(const OkoMsgData& msg) {
    const auto* update = Payload<tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST>(msg);
    if (!update) {
        LOG(Error) << "params is null";
        return;
    }
    const bool isAll = msg.param2 != 0;
    LOG(Info) << "isAll = " << isAll << ", msgData->param2 = " << msg.param2;
    auto& interpreters = m_drivenInterpreters;
    if (isAll) interpreters.clear();
    // A server may name any number. The latest ones are kept: those that have ended stay in the list as well.
    constexpr size_t kMostInterpreters = 300;
    std::span items(update->items, update->items ? update->count : 0);
    if (items.size() > kMostInterpreters) items = items.last(kMostInterpreters);
    for (const auto& item : items) {
        const auto known = std::ranges::find_if(interpreters, [&](const auto& interpreter) {
            return interpreter.interpreterPID == item.interpreterPID && interpreter.driveKey == item.driveKey;
        });
        const bool isUpdate = known != interpreters.end();
        LOG(Info) << "isUpdate = " << isUpdate << ", newInfo.interpreterPID = " << item.interpreterPID
                  << ", newInfo.state = " << item.state << ", newInfo.language = " << item.language;
        if (isUpdate) {
            known->state = item.state;
        } else {
            interpreters.push_back({.interpreterPID = item.interpreterPID,
                                    .driveKey = item.driveKey,
                                    .driveText = item.driveText,
                                    .state = item.state,
                                    .driveValue = item.driveValue,
                                    .language = item.language});
            if (interpreters.size() > kMostInterpreters) interpreters.pop_front();
        }
    }
    std::vector<QVOSDK::tagVirtualHumanDriveInfoNotify> reports;
    for (const auto& interpreter : interpreters) {
        QVOSDK::tagVirtualHumanDriveInfoNotify& report = reports.emplace_back();
        COPY_FIELDS(report, interpreter, state, driveKey, driveText, driveValue);
        report.userId =
            ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(interpreter.interpreterPID));
    }
    CallbackToQvosdkHelper::OnVirtualHumanDriveInfoNotify(
        SharedList<QVOSDK::tagVirtualHumanDriveInfoNotifyList>(std::move(reports)));
    HandleVirtualHumanDriveStateChange();
}

/// Tells whether a digital human speaks for an interpreter in the language that the user speaks.
void Interpretation::HandleVirtualHumanDriveStateChange() {
    const uint32_t speakChannel = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel;
    const bool isDriven = std::ranges::any_of(m_drivenInterpreters, [&](const auto& interpreter) {
        return interpreter.language == speakChannel && interpreter.state == 0;
    });
    LOG(Info) << "speakChannel = " << speakChannel << ", isDriven = " << isDriven;
    CallbackToQvosdkHelper::OnVirtualHumanDriveStateChanged(isDriven);
}

// ---- The languages that the user wants to hear, and to interpret into ----

int Interpretation::SetLanguageChannel(const tagQvoLanguageChannelParam& param) {
    if (IsWatchingStream()) return SDKERR_MEDIA_NOT_READY;
    if (CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) {
        LOG(Error) << "still setting languege channel";
        return SDKERR_LANGUAGE_CHANNEL_PENDING;
    }
    if (IsLanguageRequestDeferred()) {
        CurrentWishes().languages = m_languagesBefore = param;
        AwaitLanguageChange();
        return SDKERR_SUCCESS;
    }
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return SDKERR_CONF_NOT_EXIST;
    if (conf->confHandle == 0) return SDKERR_NO_CONF_HANDLE;
    const LanguageRejoin& rejoin = LanguageRejoin::Current();
    if (rejoin.IsInterpretSignatureRefreshing() || rejoin.IsRejoiningInterpretRoom()) {
        LOG(Error) << "still setting languege channel";
        return SDKERR_LANGUAGE_CHANNEL_PENDING;
    }
    m_languagesBefore = std::exchange(CurrentWishes().languages, param);
    AwaitLanguageChange();
    if (ChangesOnlySpeakRoom(*conf, param)) {
        ChangeSpokenLanguage(param.speakChannel);
        return SDKERR_SUCCESS;
    }
    const int result = oko_confctrl_set_language_channel(
        conf->confHandle, {param.isInterpreter, param.listenChannel, param.speakChannel,
                           param.includeOriginalVoice, param.excludeOriginalVoiceSubType});
    if (result != SDKERR_SUCCESS) {
        HandleRefusal();
        CallbackToQvosdkHelper::SetIsSettingLanguageChannel(0);
    }
    return result;
}

/// The user hears the same languages as before the change, also after a break.
void Interpretation::HandleRefusal() {
    if (CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) CurrentWishes().languages = m_languagesBefore;
}
