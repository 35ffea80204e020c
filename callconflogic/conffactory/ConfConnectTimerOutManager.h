#pragma once

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

/// Ends a join whose answer does not come. Logic thread only.
class ConfConnectTimerOutManager {
public:
    ConfConnectTimerOutManager();

    void StartTimer();  ///< 30 seconds
    void StopTimer();
    /// Reports that the join has timed out and leaves it.
    void HandleTimerOutNotify();

private:
    void OnTimerOutMsg(const OkoMsgData&) { HandleTimerOutNotify(); }

    static constexpr MsgRow<ConfConnectTimerOutManager> kRows[] = {
        {JOIN_CONF_TIMEROUT_CALLBACK, &ConfConnectTimerOutManager::OnTimerOutMsg}};

    LogicTimer m_timer;
    MsgTable<ConfConnectTimerOutManager> m_messages{*this, kRows};
};
