#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "msgcenter/RoomExit.h"
#include "nmxadaptor/NmxEngine.h"
#include "util/Config.h"
#include "util/MediaRecords.h"

// The engine's rooms, for the sources of NMXAdaptor only. Logic thread only.

/// A room that is being joined, from the request to the engine's answer.
struct RoomJoin {
    MainRoomInfo room;                           ///< for a language room, only the part that all rooms have
    std::optional<InterpretRole> interpretRole;  ///< for language rooms only
    uint32_t mediaType = 0;                      ///< 1 with video
    uint32_t joinId = 0;
    std::string mrcAddrInUse;
    std::string firstAddress;  ///< the first one that the search tries

    bool IsMain() const { return !interpretRole; }
};

/// The state of the rooms. The joins and the engine's numbers for users are removed when the room is left.
struct NmxRooms {
    static NmxRooms& Get();

    // ---- Joins, by the text `sn` that names each ----
    std::map<std::string, RoomJoin> joins;
    std::string currentSn;  ///< the join of the conference's own room
    /// Returns null and logs this if the join is over or was replaced. Then an event for it comes too late.
    RoomJoin* Find(const std::string& sn, NmxWhere where = NmxWhere::current());
    std::string Add(RoomJoin join);  ///< returns the new join's `sn`

    // ---- The conference's own room ----
    uint32_t confHandle = 0;
    uint32_t roomHandle = 0;
    std::string roomId;
    std::string leftRoomId;  ///< the room of the previous conference, until it is joined again
    RoomExit exit;
    std::string userId;
    std::string joinText;
    SecretText confPwd;
    sorvik::nmx::SRTCRoleType role = sorvik::nmx::SRTC_ROLE_JOINER;
    std::string refreshInfo;
    bool isNextJoinNoStream = false;
    uint64_t packetCount = 0;
    std::map<std::string, uint64_t> userNumbers;

    // ---- Language rooms, by NMXAdaptor::RoomIndex ----
    std::array<InterpretRoomInfo, 3> languageRooms;
};

sorvik::nmx::SRTCRoleType EngineRole(InterpretRole role);

/// Asks the engine to join. Without an address, the engine finds the media server by itself.
EngineCall JoinEngineRoom(const RoomJoin& join, const char* mrcAddr, const std::string& sn,
                          NmxWhere where = NmxWhere::current());

/// Whether the room is joined without waiting for the search for the best media server.
inline bool IsDetectingWhileJoining() {
    return Cfg(CFG_ASYNC_MRC_DETECT) != 0;
}
inline bool IsIpv6Used() {
    return Cfg(CFG_USE_IPV6) != 0;
}
