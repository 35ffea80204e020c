#pragma once

#include <cstdint>
#include <string>

#include "msgcenter/LogicTimer.h"

struct SharerInfo;

/// Time limits for the start of shares: the user's own, and that of a participant. Logic thread only.
class DataShareTimeOutManager {
public:
    DataShareTimeOutManager();

    // ---- The user's own ----
    void StartDataShareTimer();
    void StartWhiteBoardDataShareTimer();  ///< never called
    void StopDataShareTimer();
    bool IsDataShareTimerRunning() const { return m_dataShareTimer.IsRunning(); }

    // ---- The share of a participant, until the user can see it ----
    void StartShareTimer();
    void StopShareTimer();
    bool IsShareTimerRunning() const { return m_recvShareTimer.IsRunning(); }

    // ---- For usage events ----
    void UpdateSharerInfo(const SharerInfo& sharer);
    /// `state` is 0 when the connection broke, and 1 when it is back.
    static void AddShareReconnectEvent(uint32_t state, uint32_t portType);

private:
    void HandleRecvShareTimerOutNotify();

    std::string m_sharerPid;
    LogicTimer m_dataShareTimer;
    LogicTimer m_recvShareTimer;
};
