#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "qvo/result_codes.h"
#include "util/MediaRecords.h"

struct tagCONFCTRL_S_LANGUAGE_ROOM_INFO;

/// Rejoins the rooms of interpreted languages that the user had to leave, because their signatures have
/// expired or the media room is joined again. Belongs to the user's stay, and ends with it. Logic thread
/// only.
class LanguageRejoin {
public:
    LanguageRejoin();
    static LanguageRejoin& Current();  ///< that of the user's stay, which may not have begun yet
    void Close() { m_signatureTimer.Stop(); }

    void NMXMediaInterpretLeaveRoomForReJoin();
    /// The engine has given up its connection to the room of a language. If the connection to the main room
    /// fails as well, the whole conference is rejoined; otherwise only the rooms of languages are.
    void HandleLostRoom(const std::string& roomId) {
        if (m_reportsToAwait == 0) m_lostRooms.clear();
        m_lostRooms.insert(roomId);
        m_reportsToAwait = kReportsAfterLoss;
    }
    void HandleMainRoomMedia(bool isHeard);  ///< called every few seconds; `isHeard`: media arrive
    /// Asks for a new signature of a room that the user had to leave.
    tagSDKERR NMXMediaInterpretRefreshSignature(const std::string& roomId);
    void NMXMediaInterpretReJoinRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& result);
    void NMXMediaInterpretReJoinSuccess(const std::string& roomId);
    void NMXMediaInterpretReJoinFailed(const std::string& roomId);
    bool HasLeftRoom() const;
    /// A change of rooms that the servers have ordered meanwhile. It follows when the rooms are rejoined, and
    /// is dropped if that fails.
    void SetChangeAfterwards(std::function<void()> change) { m_changeAfterwards = std::move(change); }
    bool IsRejoiningInterpretRoom() const;
    void NMXMediaInterpretWorkStateRecord(const std::string& roomId, uint32_t state);
    void NMXMediaInterpretSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType);
    struct OriginalChannel {
        uint32_t isInclude = 0;
        uint32_t subType = 0;
    };
    OriginalChannel GetOriginalChannelRecord() const { return m_originalChannel; }
    /// While a new signature is awaited, the user's languages cannot be changed.
    void AwaitInterpretSignature() { m_signatureTimer.Start(kSignatureTimeout); }
    void ClearInterpretSignatureRefresh() { m_signatureTimer.Stop(); }
    void ClearInterpretRejoin();  ///< the user has left these rooms for good
    bool IsInterpretSignatureRefreshing() const { return m_signatureTimer.IsRunning(); }
    void HandleNoInterpretSignature();  ///< the user hears the original sound from now on

private:
    /// The room of a language, which the user had to leave.
    struct LeftRoom {
        InterpretRoomInfo info;
        bool isRejoining = false;  ///< the engine has been asked
    };

    LeftRoom* FindLeftRoom(const std::string& roomId);
    void LeaveRoomForRejoin(uint32_t index, InterpretRole role);
    void RestoreWorkState(const std::string& roomId) const;

    static constexpr uint32_t kSignatureTimeout = 30000;  // ms
    static constexpr uint32_t kReportsAfterLoss = 2;      // the first may be about the time before the loss

    uint32_t m_reportsToAwait = 0;  // 0 when no room is lost
    std::set<std::string> m_lostRooms;

    std::array<LeftRoom, 3> m_interpretRooms;               // by NMXAdaptor::RoomIndex
    std::function<void()> m_changeAfterwards;               // when the user is back in all of them
    std::map<std::string, uint32_t> m_interpretWorkStates;  // by room
    OriginalChannel m_originalChannel;
    LogicTimer m_signatureTimer;  // runs while a new signature is awaited
};
