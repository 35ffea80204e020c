#pragma once

#include <cstdint>

#include "msgcenter/LogicTimer.h"

/// Keeps notifications of one kind apart: the first goes out at once, what follows within the interval is
/// told by one more at its end. Kind 0, the only one, is "the attendee list changed". Logic thread only.
class ConfNotifyRegulator {
public:
    ConfNotifyRegulator();

    /// True when nothing is to be sent now: a notification is on its way, or has just been put on it.
    bool IsNeedRegulate(uint32_t type, uint64_t interval);
    /// To be called with each notification that goes out. Times are those of VESK_GetSysRunTimeEx.
    void SetLastNotifyTime(uint32_t type, uint64_t time);
    uint64_t GetLastNotifyTime(uint32_t type) const;  ///< never called
    bool GetTaskFlag(uint32_t type) const;            ///< one is on its way

private:
    uint64_t m_lastNotifyTime = 0;
    LogicTimer m_task;
};
