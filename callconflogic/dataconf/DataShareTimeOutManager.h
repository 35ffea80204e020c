#pragma once

#include <cstdint>
#include <string>

#include "msgcenter/LogicTimer.h"

struct SharerInfo;

/// Watches that a share begins in time: the user's own, or that of somebody else. One of the two is watched
/// at a time. Logic thread only.
class DataShareTimeOutManager {
public:
    DataShareTimeOutManager();

    // ---- The user's own ----
    void StartDataShareTimer();
    void StartWhiteBoardDataShareTimer();
    void StopDataShareTimer();

    // ---- Somebody else's, until it can be seen here ----
    void StartShareTimer();
    void StopShareTimer();
    bool IsShareTimerRunning() const { return m_recvShareTimer.IsRunning(); }

    // ---- For usage events ----
    void SetConfId(const std::string& confId) { m_confId = confId; }
    void UpdateSharerInfo(const SharerInfo& sharer);
    /// State 0 when the connection broke, 1 when it is back.
    void AddShareReconnectEvent(uint32_t state, uint32_t portType) const;

private:
    void HandleRecvShareTimerOutNotify() const;

    std::string m_confId;
    std::string m_sharerPid;
    LogicTimer m_dataShareTimer;
    LogicTimer m_recvShareTimer;
};
