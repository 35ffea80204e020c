#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "nmxadaptor/NmxEngine.h"
#include "util/Config.h"
#include "util/MediaRecords.h"

// The engine's rooms, for the adaptor's own sources. Logic thread only.

/// A room that is being joined, from the request to the engine's answer.
struct RoomJoin {
    MainRoomInfo room;                           ///< of the room of a language: what all rooms have
    std::optional<InterpretRole> interpretRole;  ///< of the room of a language only
    uint32_t mediaType = 0;                      ///< 1 with video
    uint32_t joinId = 0;
    std::string mrcAddrInUse;

    bool IsMain() const { return !interpretRole; }
};

/// What the adaptor knows of the rooms. The joins and the engine's numbers for users end with the stay.
struct NmxRooms {
    static NmxRooms& Get();

    // ---- Joins, by the sequence text that names each ----
    std::map<std::string, RoomJoin> joins;
    std::string currentSn;  ///< of the conference's own room
    /// Null, and logged, for one that is over or was replaced: whatever comes for it comes too late.
    RoomJoin* Find(const std::string& sn, NmxWhere where = NmxWhere::current());
    std::string Add(RoomJoin join);  ///< returns the new join's text

    // ---- The conference's own room ----
    uint32_t confHandle = 0;
    uint32_t roomHandle = 0;
    std::string roomId;
    std::string leftRoomId;  ///< of the one before, until it is joined again
    std::string userId;
    std::string joinText;
    SecretText confPwd;
    sorvik::nmx::SRTCRoleType role = sorvik::nmx::SRTC_ROLE_JOINER;
    std::string refreshInfo;
    bool isNextJoinNoStream = false;
    uint64_t packetCount = 0;
    std::map<std::string, uint64_t> userNumbers;

    // ---- Rooms of languages, by NMXAdaptor::RoomIndex ----
    std::array<InterpretRoomInfo, 3> languageRooms;
};

sorvik::nmx::SRTCRoleType EngineRole(InterpretRole role);

/// Asks the engine to join. Without an address it looks for the media server itself.
EngineCall JoinEngineRoom(const RoomJoin& join, const char* mrcAddr, const std::string& sn,
                          NmxWhere where = NmxWhere::current());

/// The address of the media server may be found out while the room is being joined already.
inline bool IsDetectingWhileJoining() {
    return Cfg(CFG_ASYNC_MRC_DETECT) != 0;
}
inline bool IsIpv6Used() {
    return Cfg(CFG_USE_IPV6) != 0;
}
