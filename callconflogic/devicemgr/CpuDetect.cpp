/*
 * Turns load reports into steps that give the library less or more work. Each report enters at
 * AsyncSystemInfoNotify, CPUAutoControl weighs it against the run of earlier reports, and
 * SetCPUAutoControlResult passes a decision on to the media engine and to the share. The counts
 * and the wait level last from report to report, so one report seldom decides alone. The on/off
 * switch governs the engine only; the share follows the decisions either way.
 */
#include "devicemgr/CpuDetect.h"

#include <algorithm>
#include <cmath>

#include "msgcenter/EngineFollower.h"
#include "nmx_sdk/stats.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/WatchLevels.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/init_records.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

static bool GetHighResolutionPriority() {
    return PublicUtil::GetEnableHighResolutionPriority() != 0 ||
           PublicUtil::GetVideoResolutionMode() == QVO_VIDEO_RESOLUTION_720P;
}

// Allocated once and never destroyed, so it remains usable while other static objects are torn
// down at exit.
CpuDetect& CpuDetect::GetInstance() {
    static auto& instance = *new CpuDetect;
    return instance;
}

void CpuDetect::AsyncSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info) {
    constexpr uint32_t kReportsPerLine = 10;
    if (m_reportCount++ % kReportsPerLine == 0) {
        LOG(Info) << "sysInfo.appCpu = " << info.appCpu << ", sysInfo.deviceCpu = " << info.deviceCpu
                  << ", sysInfo.threadCount = " << info.threadCount
                  << ", sysInfo.uiMemoryUsageRatio = " << info.uiMemoryUsageRatio
                  << ", sysInfo.ullTotalPhys = " << info.ullTotalPhys;
    }
    // The engine reports the load of the whole machine. In a container, this process may use only a part of
    // it.
    const double engineUsage = std::isfinite(info.deviceCpu) ? info.deviceCpu : 0;
    // The higher load wins: 40 from the engine and 95 from the own measurement give 95. The clamp
    // keeps the cast below defined, and the cast drops fractions, so 89.9 is not above a threshold
    // of 89.
    const double usage = std::clamp(std::max(engineUsage, m_machine.Cpu().value_or(0)), 0.0, 100.0);
    SetCPUAutoControlResult(CPUAutoControl(static_cast<uint32_t>(usage)));
    CallbackToQvosdkHelper::OnSystemInfoNotify(info);
}

// ---- More or less ----

CpuDetect::Decision CpuDetect::CPUAutoControl(uint32_t usage) {
    constexpr uint32_t kAboveTimes = 2;
    constexpr uint32_t kQuickTimes = 2;
    constexpr uint32_t kSlowTimes = 4;
    constexpr uint32_t kHighestLevel = 5;

    // A single report that misses the condition sets its count back to 0, so only unbroken runs
    // count.
    const auto count = [](uint32_t& times, bool isMet) { times = isMet ? times + 1 : 0; };
    count(m_aboveTimes, usage > m_aboveThreshold);
    // Checked first, because the application's thresholds may overlap.
    const bool isAbove = usage > m_aboveThreshold;
    count(m_belowSlowTimes, !isAbove && usage < m_belowSlowThreshold);
    count(m_belowQuickTimes, !isAbove && usage < m_belowQuickThreshold);

    // The wait doubles per level: at level 0 it takes 2 quick or 4 slow reports, at level 5 it
    // takes 64 or 128.
    const uint32_t waitFactor = 1u << m_level;
    const bool isLess = m_aboveTimes >= kAboveTimes;
    const bool mayUseMore =
        m_belowQuickTimes >= kQuickTimes * waitFactor || m_belowSlowTimes >= kSlowTimes * waitFactor;
    if (!isLess && !mayUseMore) return kKeep;

    LOG_VALUES(Info, usage, m_aboveTimes, m_belowQuickTimes, m_belowSlowTimes);
    // Two decisions in the same direction clear the level. A decrease right after an increase
    // raises it, and an increase after a decrease keeps it, so the longer wait holds until a
    // second increase follows.
    if (m_isLastRaise == mayUseMore) {
        m_level = 0;
    } else if (isLess) {  // the last increase was too much
        m_level = std::min(m_level + 1, kHighestLevel);
    }
    // The next decision needs a full new run.
    m_aboveTimes = m_belowSlowTimes = m_belowQuickTimes = 0;
    m_isLastRaise = mayUseMore;
    return mayUseMore ? kMore : kLess;
}

void CpuDetect::SetCPUAutoControlResult(Decision decision) {
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) return LOG(Error) << "SetCPUAutoControlResult fail, conf not exist";
    // A decision dropped here is not repeated, because CPUAutoControl has already cleared its
    // counts.
    if (decision == kKeep || conf->m_confServerType == QVOSDK::CONF_SERVER_MCU) return;
    ControlEngine(decision);
    EngineFollower::Get().ControlShare(decision == kMore);
}

/// If high resolution has priority, the engine's load is not reduced on a weak computer.
void CpuDetect::ControlEngine(Decision decision) {
    constexpr uint32_t kMaxRises = 10;
    if (!m_isAutoControlOn || !ConfOwner::Get().IsInConf()) return;
    const bool hasPriority = GetHighResolutionPriority();
    if (hasPriority && CpuLevelInUse() < int32_t{CPU_LEVEL_HIGH}) return;
    LOG(Info) << "nmx auto control: " << decision << ", high resolution priority: " << hasPriority
              << ", riseCount: " << m_riseCount;
    // After ten increases without a decrease the engine is left alone. A decrease sets the count
    // back to 0.
    if (decision == kMore && m_riseCount >= kMaxRises) return;
    NMXAdaptor::CpuAutoControlResult(decision);
    m_isEngineReduced |= decision == kLess;  // one kMore does not undo several kLess
    m_riseCount = decision == kMore ? m_riseCount + 1 : 0;
}

// ---- Settings ----

void CpuDetect::SetCpuAutoControlParam(uint8_t above, uint8_t belowSlow, uint8_t belowQuick) {
    m_aboveThreshold = above;
    m_belowSlowThreshold = belowSlow;
    m_belowQuickThreshold = belowQuick;
}

void CpuDetect::SetEnableCpuAutoControl(uint32_t enable) {
    if (m_isAutoControlOn != enable) LOG(Info) << "enable cpu auto control: " << enable;
    m_isAutoControlOn = enable;
    // The exchange clears the mark, so switching off twice restores the engine only once.
    if (!enable && std::exchange(m_isEngineReduced, false)) NMXAdaptor::CpuAutoControlResult(kMost);
}

void CpuDetect::EnableHighResolution() {
    const int32_t cpuLevel = CpuLevelInUse();
    // With a strong processor nothing is sent, since ControlEngine does not hold back increases
    // there.
    if (!m_isAutoControlOn || !ConfOwner::Get().IsInConf() || cpuLevel >= int32_t{CPU_LEVEL_HIGH}) return;
    LOG(Info) << "enable high resolution, nmx auto control to max. cpu level: " << cpuLevel;
    NMXAdaptor::CpuAutoControlResult(kMost);
}
