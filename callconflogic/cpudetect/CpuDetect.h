#pragma once

#include <cstdint>

namespace sorvik::nmx {
struct tagGlobalSysInfo;
}

/// Has the library do less while the processor is overloaded. Logic thread only.
class CpuDetect {
public:
    static CpuDetect& GetInstance();

    /// What the NMX engine reports of the computer from time to time.
    void AsyncSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info);

    void SetEnableCpuAutoControl(uint32_t enable);
    void EnableHighResolution();  ///< the application wants it, whatever the processor could bear before
    void SetEnableFlag(bool isEnabled);
    /// Percentages: above the first the library does less, below the others it does more, slowly or at once.
    void SetCpuAutoControlParam(uint8_t above, uint8_t belowSlow, uint8_t belowQuick);
};
