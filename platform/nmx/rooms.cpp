// Joining and leaving media rooms, and who is in them.

#include <cstring>

#include "media/servers.h"
#include "nmx/nmx_engine.h"

namespace nmx {
namespace {

constexpr uint32_t kNotInRoom = 1;
constexpr uint32_t kStillInRoom = 2;

bool HasAcceleratedNetwork(const std::string& roomId) {
    sim::Access world;
    const sim::Meeting* meeting = media::FindRoom(world, roomId);
    return meeting && meeting->info.hasSecondNetwork;
}

/// True for a conference's own room. The user has other roles in the rooms of interpreted languages.
bool IsMainRoom(const std::string& roomId) {
    sim::Access world;
    return world.FindRoom(roomId) != nullptr;
}

// Mode 1 means that the user leaves to rejoin. Any other value counts as leaving by choice.
SRTCLeaveReason ReasonOf(uint32_t leaveMode) {
    constexpr uint32_t kToRejoin = 1;
    return leaveMode == kToRejoin ? SRTC_LEAVE_TO_REJOIN : SRTC_LEAVE_BY_USER;
}

}  // namespace

// ---- Joining and leaving ----

uint32_t Engine::joinRoom(const SRTCJoinParam* param, const char* roomId, uint32_t mediaType) {
    // Tested before NoteCall, which reads `param`. A call without these arguments is therefore not
    // noted.
    if (!param || !roomId) return kNotInRoom;
    const sim::Fate fate = sim::NoteCall("joinRoom", roomId, mediaType, static_cast<uint32_t>(param->role),
                                         param->userId, param->signature, param->joinText1, param->joinText2);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    // The call has been noted by now, but nothing of the join has begun. While an earlier leave is
    // in progress the caller gets 2 and has to try again.
    if (m_room.IsLeaving()) return kStillInRoom;
    if (!m_handler) sim::ReportMisuse("joinRoom before initialize");
    // The role in the main room decides `isPlayer`. Joining the room of a language with another
    // role must not change it.
    if (IsMainRoom(roomId)) m_room.own.isPlayer = param->role == SRTC_ROLE_PLAYER;
    const std::string signature = Text(param->signature);
    // The two fallbacks differ. The address falls back to GetUrl() when the pointer is null, the
    // signature falls back to joinText1 when its text is empty.
    JoinOver(param->mrcAddr ? param->mrcAddr : GetUrl(),
             {.roomId = roomId,
              .signature = signature.empty() ? Text(param->joinText1) : signature,
              .requestSn = Text(param->requestSn),
              .role = param->role,
              .wantsAcceleratedNetwork = param->cmsEnableAdn},
             fate);
    return 0;
}

void Engine::OnJoined(const media::JoinRequest& request, const media::Person& user) {
    // The drawing is cleared before the library hears of the join, because all that the library sets after
    // that is for this room.
    if (sim::Access world; world.FindRoom(request.roomId)) m_drawing = {};
    m_observers.GetFrames().Wake();
    SRTCJoinSucParam joined{};
    joined.role = static_cast<SRTCRoleType>(request.role);
    // `joined` holds bare pointers into `user` and `request`, so both have to exist for as long as
    // it is used.
    joined.userId = user.userId.c_str();
    joined.userNo = user.userNo;
    joined.mrcAddr = request.relay.c_str();
    joined.isSupportIce = true;

    const bool isAccelerated = request.mediaServer == media::kAcceleratedServer;
    // These ports follow the media server chosen for the join. The mediaEip fields describe the
    // relay and use the ordinary ports in either case.
    const media::Ports ports = isAccelerated ? media::kAcceleratedPorts : media::kPorts;
    joined.mediaSrvAddr = request.mediaServer.c_str();
    joined.mediaSrvUdpPort = ports.udp;
    joined.mediaSrvTcpPort = ports.tcp;
    joined.mediaEipAddr = media::FindServer(request.relay)->address;
    joined.mediaEipPort = media::kPorts.udp;
    joined.mediaEipTcpPort = media::kPorts.tcp;
    joined.mediaSrvDomain = "";
    if (HasAcceleratedNetwork(request.roomId)) {
        joined.mediaSrvDomain = media::kAcceleratedServer;
        joined.mediaAdnPort = media::kAcceleratedPorts.udp;
        joined.mediaAdnTcpPort = media::kAcceleratedPorts.tcp;
        joined.mrcEnableAdn = joined.isSupportAdn = true;
        // Support and use are separate. In a conference with a second network, a join over the
        // ordinary server reports support as true and this as false.
        joined.finalEnableAdn = isAccelerated;
    }
    // Success is told first, so that the reports which follow concern a room the handler already
    // knows.
    Tell(&ISRTCEngineEventHandler::onJoinRoomSuccessEx, request.roomId.c_str(), joined);
    TellMediaNetwork(request.roomId);
    TellNetworks(request.roomId);
    Happen("onAddMeetingUserTrack", "nmx_join_room", "{\"relay\":\"" + request.relay + "\"}");
    Happen("onAddNmxTrack", 1, 1, true);
    JoinAuxStream(request.roomId);
}
void Engine::OnRefused(const media::JoinRequest& request, uint32_t error) {
    Tell(&ISRTCEngineEventHandler::onJoinRoomFailure, request.roomId.c_str(),
         static_cast<SRTCRoleType>(request.role), error, "refused");
}

uint32_t Engine::leaveRoom(uint32_t leaveMode) {
    sim::Fate fate = sim::NoteCall("leaveRoom", leaveMode);
    const std::string room = m_room.Leave();  // the user has left even if the call is refused
    {
        const std::lock_guard lock(m_connectionMutex);
        // The lock on the connection ends before the Access below begins, so the two are not held
        // together here.
        m_waiting.clear();
    }
    {
        const sim::Access world;
        m_drawing = {};
    }
    // Looked at only after the room, the waiting entries and the drawing are cleared. A refused
    // call gets no onLeaveRoom, and its refusal takes precedence over kNotInRoom.
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    if (room.empty()) return kNotInRoom;
    // The time for leaving is added to a delay that the call may already have, which is why `fate`
    // is not const here.
    fate.delay += sim::GetManners().leavingTime;
    Answer(fate, [=](auto& handler) { handler.onLeaveRoom(room.c_str(), ReasonOf(leaveMode), {}); });
    return 0;
}

uint32_t Engine::leaveRoomById(const char* roomId, uint32_t mode) {
    // The refusal is kept until LeaveLanguage has run, so here too the user leaves even if the
    // call is refused.
    const uint32_t refusal = Note("leaveRoomById", roomId, mode);
    m_room.LeaveLanguage(Text(roomId));
    if (refusal) return refusal;
    // The closure owns a copy of the id, because the caller's pointer need not be valid when the
    // handler runs.
    Raise([=, room = Text(roomId)](auto& handler) { handler.onLeaveRoom(room.c_str(), ReasonOf(mode), {}); });
    return 0;
}

// ---- Who is in the room ----

void Engine::OnConnection(const std::string& roomId, bool isUp) {
    Happen("onWssLogReport", (isUp ? "connected: " : "connection lost: ") + roomId);
    Tell(&ISRTCEngineEventHandler::onConnectStateChange, roomId.c_str(),
         isUp ? SRTC_CONN_CONNECTED : SRTC_CONN_RECONNECTING,
         isUp ? SRTC_CONN_REASON_NONE : SRTC_CONN_REASON_LOST, "");
}
void Engine::OnConnectionFailed(const std::string& roomId) {
    Tell(&ISRTCEngineEventHandler::onConnectStateChange, roomId.c_str(), SRTC_CONN_FAILED,
         SRTC_CONN_REASON_LOST, "");
}
void Engine::OnRemovedByServers(const std::string& roomId, uint32_t reason) {
    {
        // The drawing is emptied under an Access that ends before the handler is told.
        const sim::Access world;
        m_drawing = {};
    }
    Tell(&ISRTCEngineEventHandler::onLeaveRoom, roomId.c_str(), static_cast<SRTCLeaveReason>(reason),
         SRTCStatsInfo{});
}
void Engine::OnPerson(const std::string& roomId, const media::Person& person) {
    Tell(&ISRTCEngineEventHandler::onUserJoined, roomId.c_str(), person.userId.c_str(), 0u, person.userNo);
}
uint32_t Engine::setUserRole(SRTCRoleType role) {
    // A refused change leaves `isPlayer` as it was.
    if (const uint32_t refusal = Note("setUserRole", role)) return refusal;
    m_room.own.isPlayer = role == SRTC_ROLE_PLAYER;
    return 0;
}
uint32_t Engine::changeUserName(const char* name) {
    return Note("changeUserName", name);
}

uint32_t Engine::getUserNoByUserId(SRTCUserNoInfo* info) {
    if (const uint32_t refusal = Note("getUserNoByUserId", info->userId)) return refusal;
    sim::Access world;
    // Zero stands for "not found" and decides the result below. The loop does not stop at a match,
    // so if several meetings have the id, the number from the last one stays.
    info->userNo = 0;
    for (sim::Meeting* meeting : world.Meetings()) {
        if (const sim::Member* member = meeting->FindById(EngineId(info->userId)))
            info->userNo = member->userNo;
    }
    return info->userNo ? 0 : kNotInRoom;
}

uint32_t Engine::getUserIdByUserNo(SRTCUserNoInfo* info) {
    if (const uint32_t refusal = Note("getUserIdByUserNo", info->userNo)) return refusal;
    sim::Access world;
    // Cleared first, so an unknown number leaves an empty id and not the caller's old text. This
    // search ends at the first match, unlike the one by id.
    std::memset(info->userId, 0, sizeof info->userId);
    for (sim::Meeting* meeting : world.Meetings()) {
        for (const auto& [handle, member] : meeting->members) {
            if (member->userNo != info->userNo) continue;
            Put(info->userId, member->record.rtcUserId);
            return 0;
        }
    }
    return kNotInRoom;
}

// ---- Functions of the media servers ----

uint32_t Engine::mediaCapControl(const SRTCMediaCapControl* control) {
    // The constant serves here as the general error 1. Types above the noise reduction one are
    // turned away before the event happens.
    if (!control || control->type > SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION) return kNotInRoom;
    return static_cast<uint32_t>(Happen("mediaCapControl", *control).refusal);
}

}  // namespace nmx
