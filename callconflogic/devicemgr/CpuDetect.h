#pragma once

#include <cstdint>

#include "devicemgr/MachineUsage.h"

namespace sorvik::nmx {
struct tagGlobalSysInfo;
}

/// Reduces the library's work while the processor is overloaded, and increases it again afterwards. If an
/// increase was too much, the wait before the next one doubles. Logic thread only.
class CpuDetect {
public:
    static CpuDetect& GetInstance();

    /// Takes a report of the NMX engine about the computer. They come from time to time.
    void AsyncSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info);

    void SetEnableCpuAutoControl(uint32_t enable);
    void EnableHighResolution();  ///< the application wants high resolution, even with a weak processor
    void SetEnableFlag(bool) {}   ///< a flag of the application, without an effect
    /// Loads in percent. Above the first one, the library does less. Below `belowSlow` it does more after a
    /// longer time, below `belowQuick` after a shorter one.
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

    // Successive reports
    uint32_t m_aboveTimes = 0;
    uint32_t m_belowSlowTimes = 0;
    uint32_t m_belowQuickTimes = 0;
    uint32_t m_level = 0;  // how often the wait has doubled
    bool m_isLastRaise = false;

    uint32_t m_isAutoControlOn = 0;
    bool m_isEngineReduced = false;  // the engine was told to do less, and not yet to do the most
    uint32_t m_riseCount = 0;        // how often the engine was told to do more, without a kLess in between
};
