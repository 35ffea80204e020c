/*
 * Creates the single CpuDetect on first use and keeps it for the life of the process; its other
 * methods accept their arguments and change nothing.
 */
#include "util/Pending.h"
#include "cpudetect/CpuDetect.h"

// clang-format off
QVO_PENDING CpuDetect& CpuDetect::GetInstance() { static auto& instance = *new CpuDetect; return instance; }
QVO_PENDING void CpuDetect::SetEnableFlag(bool) {}
QVO_PENDING void CpuDetect::SetCpuAutoControlParam(uint8_t, uint8_t, uint8_t) {}
QVO_PENDING void CpuDetect::SetEnableCpuAutoControl(uint32_t) {}
QVO_PENDING void CpuDetect::EnableHighResolution() {}
QVO_PENDING void CpuDetect::AsyncSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo&) {}
