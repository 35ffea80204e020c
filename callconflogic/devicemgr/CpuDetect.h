#pragma once

#include <cstdint>

#include "devicemgr/MachineUsage.h"

namespace sorvik::nmx {
struct tagGlobalSysInfo;
}

/// Has the library do less while the processor is overloaded, and more again afterwards. Each time that more
/// was too much, it waits twice as long before it tries again. Logic thread only.
class CpuDetect {
public:
    static CpuDetect& GetInstance();

    /// What the NMX engine reports of the computer from time to time.
    void AsyncSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info);

    void SetEnableCpuAutoControl(uint32_t enable);
    void EnableHighResolution();  ///< the application wants it, whatever the processor could bear before
    void SetEnableFlag(bool) {}   ///< of the application; decides nothing
    /// Percentages: above the first the library does less, below the others it does more, slowly or at once.
    void SetCpuAutoControlParam(uint8_t above, uint8_t belowSlow, uint8_t belowQuick);

private:
    enum Decision : int32_t { kLess = -1, kKeep = 0, kMore = 1, kMost = 2 };

    Decision CPUAutoControl(uint32_t usage);
    void SetCPUAutoControlResult(Decision decision);
    void ControlEngine(Decision decision);

    MachineUsage m_machine;
    uint32_t m_reportCount = 0;

    uint8_t m_aboveThreshold = 89;
    uint8_t m_belowSlowThreshold = 82;
    uint8_t m_belowQuickThreshold = 69;

    // Reports in a row
    uint32_t m_aboveTimes = 0;
    uint32_t m_belowSlowTimes = 0;
    uint32_t m_belowQuickTimes = 0;
    uint32_t m_level = 0;  // how often the wait has doubled
    bool m_isLastRaise = false;

    uint32_t m_isAutoControlOn = 0;
    bool m_isEngineReduced = false;  // by the last word that it got
    uint32_t m_riseCount = 0;        // how often in a row the engine was told to do more
};
