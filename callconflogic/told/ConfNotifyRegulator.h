#pragma once

#include <cstdint>

#include "msgcenter/LogicTimer.h"

/// Limits how often a kind of notification is sent. The first one is sent at once, and one more at the end of
/// the interval stands for all that follow within it. Kind 0, the only one, is "the attendee list changed".
/// Logic thread only.
class ConfNotifyRegulator {
public:
    ConfNotifyRegulator();

    /// Returns true if nothing is to be sent now, because a notification will follow at the end of the
    /// interval.
    bool IsNeedRegulate(uint32_t type, uint64_t interval);
    /// Call this with each notification that is sent. Times are those of VESK_GetSysRunTimeEx.
    void SetLastNotifyTime(uint32_t type, uint64_t time);
    uint64_t GetLastNotifyTime(uint32_t type) const;  ///< never called
    bool GetTaskFlag(uint32_t type) const;            ///< a notification will follow

private:
    uint64_t m_lastNotifyTime = 0;
    LogicTimer m_task;
};
