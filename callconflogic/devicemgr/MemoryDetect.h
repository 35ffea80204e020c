#pragma once

#include "msgcenter/LogicTimer.h"

/// Writes to the log what memory there is, and from time to time how much of it this process has for itself.
/// Logic thread only.
class MemoryDetect {
public:
    MemoryDetect();

    void StartDetectTimer();

private:
    LogicTimer m_timer;
};
