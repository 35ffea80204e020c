#pragma once

#include "msgcenter/LogicTimer.h"

/// Logs the memory of this machine and, from time to time, the memory of this process. Logic thread only.
class MemoryDetect {
public:
    MemoryDetect();

    void StartDetectTimer();

private:
    LogicTimer m_timer;
};
