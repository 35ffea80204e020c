#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "qvo/result_codes.h"

/// A media engine needs some time to leave a room, and may refuse to join another one meanwhile. So the next
/// join waits until the engine has reported that it has left. Each engine has one object, which lives as long
/// as the process. Logic thread only.
class RoomExit {
public:
    void NoteJoined(const std::string& roomId = "") {
        m_isInside = true;
        m_roomId = roomId;
    }
    /// The engine was told to leave, with this result. Outside of a room, it refuses that and reports
    /// nothing. Inside, it may answer anything.
    void NoteLeave(tagSDKERR result) {
        constexpr uint32_t kLongest = 5000;  // ms
        m_join = nullptr;
        if (std::exchange(m_isInside, false) || result == SDKERR_SUCCESS) m_limit.Start(kLongest);
    }
    /// The engine has left this room. An engine that does not name the room has only one.
    void NoteLeft(const std::string& roomId = "") {
        if (!roomId.empty() && !m_roomId.empty() && roomId != m_roomId) return;
        m_isInside = false;
        if (!IsLeaving()) return;
        m_limit.Stop();
        AfterTask("RoomExit::NoteLeft", [this] { GoOn(); });  // the report is still being handled
    }
    bool IsLeaving() const { return m_limit.IsRunning(); }
    /// Calls `join` when the engine has left, unless the user leaves before. It replaces an earlier one.
    void JoinLater(std::function<void()> join) { m_join = std::move(join); }
    void ForgetJoin() { m_join = nullptr; }
    /// The engine ends, and will report nothing any more.
    void Reset() {
        m_isInside = false;
        m_join = nullptr;
        m_limit.Stop();
    }

private:
    void GoOn() {
        if (const auto join = std::exchange(m_join, nullptr)) join();
    }

    bool m_isInside = false;
    std::string m_roomId;  // of the last one that was joined
    std::function<void()> m_join;
    LogicTimer m_limit{"RoomExit::NoteLeave", [this] { GoOn(); }};
};
