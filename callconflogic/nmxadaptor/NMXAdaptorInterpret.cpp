// NMXAdaptor: the rooms of interpreted languages, which the user joins in addition to the conference's own.

#include <utility>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "people/DeviceDetails.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

// Joins and leaves the rooms of interpreted languages and sets the user's role in them. Slots for
// listening, speaking and silence remember which room serves which purpose, and a join fills the
// slot that fits its role. It then uses the server address of the conference's main join if that
// fits, or else starts a search of its own. Joins whose search may still run are kept in NmxRooms,
// so leaving and changing a role act on them as well as on the engine. Swapping the slots does not
// tell the engine anything; the roles have to be sent afterwards.
SRTCRoleType EngineRole(InterpretRole role) {
    switch (role) {
        case InterpretRole::Listener:
            return SRTC_ROLE_LANGUAGE_LISTENER;
        case InterpretRole::Speaker:
            return SRTC_ROLE_LANGUAGE_SPEAKER;
        case InterpretRole::ListeningInterpreter:
            return SRTC_ROLE_LANGUAGE_INTERPRETER_LISTENING;
        case InterpretRole::Silent:
            return SRTC_ROLE_LANGUAGE_SILENT;
        case InterpretRole::Audience:
            return SRTC_ROLE_LANGUAGE_AUDIENCE;
        // SpeakingListener has no case of its own and ends up here.
        default:
            return SRTC_ROLE_LANGUAGE_SPEAKING_LISTENER;
    }
}

// ---- Which rooms the user is in ----

namespace {

InterpretRoomInfo& LanguageRoom(uint32_t index) {
    // An index above kSilentRoom is treated as kSilentRoom, so the array is not read beyond that
    // slot.
    return NmxRooms::Get().languageRooms[index < NMXAdaptor::kSilentRoom ? index : NMXAdaptor::kSilentRoom];
}

/// Returns the room that belongs to this role. Null for an interpreter who speaks and listens in the same
/// room.
InterpretRoomInfo* RoomFor(InterpretRole role) {
    switch (role) {
        case InterpretRole::Speaker:
            return &LanguageRoom(NMXAdaptor::kSpeakRoom);
        case InterpretRole::Silent:
            return &LanguageRoom(NMXAdaptor::kSilentRoom);
        case InterpretRole::SpeakingListener:
            return nullptr;
        // Listeners, listening interpreters and the audience share the slot for listening.
        default:
            return &LanguageRoom(NMXAdaptor::kListenRoom);
    }
}

}  // namespace

// The reference is to the slot itself, so it shows later changes, including a swap of the rooms.
const InterpretRoomInfo& NMXAdaptor::GetRoomInfo(uint32_t index) {
    return LanguageRoom(index);
}

void NMXAdaptor::UpdateRoomInfo(const std::string& roomId, uint32_t channel, uint32_t index) {
    LOG(Info) << "roomId: " << roomId << ", channel: " << channel << ", mode: " << index;
    LanguageRoom(index).roomId = roomId;
    LanguageRoom(index).channel = channel;
}

void NMXAdaptor::CleanRoomInfo(uint32_t index) {
    LOG(Info) << "CleanRoomInfo: " << index;
    LanguageRoom(index) = {};
}

// The mark may stand anywhere in the text, not just at its end. Such a room is neither left nor
// given a role by the functions below.
bool NMXAdaptor::IsFloorRoom(const std::string& roomId) {
    return roomId.find("_floor") != std::string::npos;
}

// ---- Joining and leaving ----

tagSDKERR NMXAdaptor::RtcJoinRoomForInterpreter(const InterpretRoomInfo& room) {
    if (InterpretRoomInfo* languageRoom = RoomFor(room.joinType)) {
        languageRoom->roomId = room.roomId;
        languageRoom->channel = room.channel;  // a rejoin needs the new channel
    }
    RoomJoin join{.interpretRole = room.joinType};
    // Only the general part of the room is copied. The role travels separately in `interpretRole`.
    static_cast<MediaRoomInfo&>(join.room) = room;

    NmxRooms& rooms = NmxRooms::Get();
    const RoomJoin* mainJoin = rooms.Find(rooms.currentSn);
    // The address in use can be shared only if the main join has the same server addresses and one
    // of them has been chosen already. Otherwise this room gets its own entry and its own search.
    if (!mainJoin || mainJoin->room.mrc != room.mrc || mainJoin->mrcAddrInUse.empty()) {
        LOG(Info) << "m_isPublicMeida: " << NmxSettings::Get().isPublicMedia;
        RtcOnekeyJoinRoom(rooms.Add(std::move(join)));
        // This does not mean that the room is joined. A search that fails is reported later
        // through OnJoinRoomFailed.
        return SDKERR_SUCCESS;
    }
    LOG(Info) << "roomId: " << room.roomId << "role: " << EngineRole(room.joinType)
              << ", joinType: " << static_cast<uint32_t>(room.joinType)
              << ", domainUrl: " << room.mrc.mrcDomain;
    Nmx().Call(&ISRTCEngine::setJoinOption, NmxSettings::Get().disablePortAttackDefense);
    // This join is not added to NmxRooms, so the engine gets the serial number of the main join.
    return JoinEngineRoom(join, mainJoin->mrcAddrInUse.c_str(), rooms.currentSn)
        .ReportFailure("rtc join roomm for interpret failed");
}

tagSDKERR NMXAdaptor::RtcLeaveConf(const std::string& roomId, uint32_t mode) {
    // An empty ID counts as success, so a slot without a room can be left without a check.
    if (roomId.empty() || IsFloorRoom(roomId)) {
        LOG(Info) << "leave origin ,do nothing";
        return SDKERR_SUCCESS;
    }
    // The user may still be joining this room.
    std::erase_if(NmxRooms::Get().joins, [&](const auto& join) {
        // Once the entry is gone, a DNS answer that arrives for it finds no join in
        // HandleMrcDomainDnsSolve and ends there.
        return !join.second.IsMain() && join.second.room.roomId == roomId;
    });
    FinishPluginTiming();
    return Nmx()
        .Call(&ISRTCEngine::leaveRoomById, roomId.c_str(), mode)
        .Trace("RtcLeaveConf called with roomID, mode: %u", mode)
        .ReportFailure("rtc LeaveRoom");
}

// ---- What the user does there ----

tagSDKERR NMXAdaptor::RtcSetUserRole(const std::string& roomId, InterpretRole role) {
    LOG(Info) << "role = " << static_cast<uint32_t>(role);
    if (roomId.empty()) {
        LOG(Warn) << "roomId empty";
        return SDKERR_SUCCESS;
    }
    if (IsFloorRoom(roomId)) return SDKERR_SUCCESS;   // the user has a role of another kind there
    for (auto& [sn, join] : NmxRooms::Get().joins) {  // the search for the room's server may still run
        if (!join.IsMain() && join.room.roomId == roomId) join.interpretRole = role;
    }
    // The engine is told in any case, because the room may be joined already.
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::setRoomUserRole, roomId.c_str(), EngineRole(role));
}

// Changes only the slots. In the engine both rooms keep their roles until RtcSetUserRole is called
// for them.
void NMXAdaptor::InterpreterSwitchSpeakRoom() {
    std::swap(LanguageRoom(kSpeakRoom), LanguageRoom(kSilentRoom));
}

tagSDKERR NMXAdaptor::InterpreterRollbackSpeakRoom() {
    // These references name slots and not rooms, so the swap below changes what they show. With A
    // in the speaking slot and B in the silent one, `speakRoom` is B afterwards and becomes the
    // room to speak in, while A becomes silent. If one of them is also the room for listening, it
    // gets the role that combines both.
    const InterpretRoomInfo& speakRoom = LanguageRoom(kSpeakRoom);
    const InterpretRoomInfo& silentRoom = LanguageRoom(kSilentRoom);
    if (speakRoom.roomId.empty() || silentRoom.roomId.empty()) {
        LOG(Warn) << "roomId empty";
        return SDKERR_SUCCESS;
    }
    InterpreterSwitchSpeakRoom();
    const std::string& listenRoomId = LanguageRoom(kListenRoom).roomId;
    // Both roles are sent before FirstFailure looks at the results, so a refusal of the first does
    // not hold back the second.
    return FirstFailure(
        {RtcSetUserRole(speakRoom.roomId, speakRoom.roomId == listenRoomId ? InterpretRole::SpeakingListener
                                                                           : InterpretRole::Speaker),
         RtcSetUserRole(silentRoom.roomId, silentRoom.roomId == listenRoomId
                                               ? InterpretRole::ListeningInterpreter
                                               : InterpretRole::Silent)});
}

void NMXAdaptor::SetInterpreterLocalConfirmed(uint32_t state) {
    LOG(Info) << "Interpreter state: " << state;
    // The state 0 is the one that means confirmed, so the engine gets true for 0 and false for
    // other values.
    Nmx().Call(&ISRTCEngine::setInterpreterLocalConfirmed, state == 0);
}

void NMXAdaptor::SetInterpreterWorking(const std::string& roomId, uint32_t isWorking) {
    LOG(Info) << "roomId: " << roomId << ", working state: " << isWorking;
    Nmx().Call(&ISRTCEngine::setInterpreterWorking, roomId.c_str(), isWorking != 0);
}
