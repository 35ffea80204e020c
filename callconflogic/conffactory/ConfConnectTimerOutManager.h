#pragma once

#include "msgcenter/LogicTimer.h"

/// Ends a join when an answer that it needs does not come. Logic thread only.
class ConfConnectTimerOutManager {
public:
    ConfConnectTimerOutManager();

    void StartTimer();  ///< 30 seconds
    void StopTimer();
    bool IsRunning() const { return m_timer.IsRunning(); }
    /// Reports that the join has timed out and leaves it.
    void HandleTimerOutNotify();

private:
    LogicTimer m_timer;
};
