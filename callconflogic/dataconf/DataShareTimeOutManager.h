#pragma once

#include <cstdint>
#include <string>

#include "msgcenter/LogicTimer.h"

struct SharerInfo;

/// Watches that shares begin in time: the user's own, and that of somebody else. Logic thread only.
class DataShareTimeOutManager {
public:
    DataShareTimeOutManager();

    // ---- The user's own ----
    void StartDataShareTimer();
    void StartWhiteBoardDataShareTimer();  ///< never called
    void StopDataShareTimer();
    bool IsDataShareTimerRunning() const { return m_dataShareTimer.IsRunning(); }

    // ---- Somebody else's, until it can be seen here ----
    void StartShareTimer();
    void StopShareTimer();
    bool IsShareTimerRunning() const { return m_recvShareTimer.IsRunning(); }

    // ---- For usage events ----
    void UpdateSharerInfo(const SharerInfo& sharer);
    /// State 0 when the connection broke, 1 when it is back.
    static void AddShareReconnectEvent(uint32_t state, uint32_t portType);

private:
    void HandleRecvShareTimerOutNotify();

    std::string m_sharerPid;
    LogicTimer m_dataShareTimer;
    LogicTimer m_recvShareTimer;
};
