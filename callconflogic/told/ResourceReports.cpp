// Reports about the use of the computer's resources. They are measured all the time, and reported if the
// application has asked for warnings.

#include <array>
#include <cmath>
#include <deque>

#include "nmx_sdk/stats.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentConf.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/Told.h"
#include "util/OwnedRecord.h"
#include "util/Settings.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// Loads in percent, memory in KiB, the processor's speed in GHz.
enum Quantity {
    // SampleOf fills a Sample by position, so this order must match its initializer. A new
    // quantity goes before QUANTITIES, which is the size of the array.
    SPEED,
    CPU,
    APP_CPU,
    MEMORY,
    USED_MEMORY,
    APP_MEMORY,
    HANDLES,
    PAGE_FILE,
    DISK,
    GPU,
    QUANTITIES
};
using Sample = std::array<double, QUANTITIES>;

// Lies below any real load, so the first valid rate replaces it in std::max, and it exceeds no
// allowed threshold.
constexpr double kNoGpu = -1;

// Sizes arrive in bytes and are divided by 1024. For 17179869184 bytes and a usage of 50 percent,
// MEMORY is 16777216 and USED_MEMORY is 8388608.
Sample SampleOf(const sorvik::nmx::tagGlobalSysInfo& info) {
    constexpr double kKiB = 1024;
    const double memory = static_cast<double>(info.ullTotalPhys) / kKiB;
    Sample sample{info.usCurrentCpuSpeed,
                  info.deviceCpu,
                  info.appCpu,
                  memory,
                  memory * info.uiMemoryUsageRatio / 100,
                  static_cast<double>(info.ullPrivateWS) / kKiB,
                  static_cast<double>(info.handleCount),
                  static_cast<double>(info.pageFileUsageRatio),
                  info.diskUsageRate,
                  kNoGpu};
    for (double& value : sample) {
        // A single infinite or undefined value would spoil the running sums of Window for good,
        // since subtracting it again does not restore them.
        if (!std::isfinite(value) || value < 0) value = 0;
    }
    // The loop above has turned the marker into 0, so it is set again.
    sample[GPU] = kNoGpu;
    // The reported number may exceed the size of the array of rates.
    const uint32_t gpus = std::min(info.gpuNum, info.kMaxGpus);
    for (uint32_t i = 0; i < gpus; ++i) {
        // The busiest GPU counts: rates of 30 and 70 give 70. If no rate is finite, the marker
        // stays.
        if (std::isfinite(info.gpuUsageRates[i])) sample[GPU] = std::max(sample[GPU], info.gpuUsageRates[i]);
    }
    return sample;
}

/// The samples of the longest interval that the application has asked for, with their sums.
class Window {
public:
    // The new sample goes in first, so the loop below stops at it at the latest, as its age is 0.
    // With a length of 10000 and samples at 0, 5000 and 12000, the first is dropped and the
    // second, 7000 old, stays. The times are unsigned and must not run backwards.
    void Add(uint64_t now, const Sample& sample) {
        m_samples.emplace_back(now, sample);
        for (size_t i = 0; i < QUANTITIES; ++i) m_sums[i] += sample[i];
        while (now - m_samples.front().first > m_length) {
            for (size_t i = 0; i < QUANTITIES; ++i) m_sums[i] -= m_samples.front().second[i];
            m_samples.pop_front();
        }
        if (m_samples.size() == 1) m_sums = sample;  // removes rounding errors
    }
    // The length only grows. A check with a short interval is therefore judged by the average over
    // the longest one.
    void CoverAtLeast(uint64_t milliseconds) { m_length = std::max(m_length, milliseconds); }
    /// Whether the last measurement is too old. The media engine measures only while a media room is joined,
    /// every few seconds.
    bool IsOld(uint64_t now) const {
        constexpr uint64_t kLongestPause = 30000;  // milliseconds
        return m_samples.empty() || now - m_samples.back().first > kLongestPause;
    }
    // Needs at least one sample, as Average does. Callers add one or ask IsOld before.
    const Sample& Newest() const { return m_samples.back().second; }
    Sample Average() const {
        Sample average = m_sums;
        for (double& value : average) value /= static_cast<double>(m_samples.size());
        return average;
    }

private:
    std::deque<std::pair<uint64_t, Sample>> m_samples;  // with their running times
    Sample m_sums{};
    uint64_t m_length = 0;
};

template <Quantity Which>
bool IsAbove(const Sample& average, int32_t threshold) {
    // A threshold outside 1 to 100 switches the check off, and a load equal to the threshold does
    // not exceed it.
    return threshold > 0 && threshold <= 100 && average[Which] > threshold;
}

bool IsMemoryShort(const Sample& average, int32_t threshold) {
    // Multiplying instead of dividing also works when the total memory is 0. With 8388608 of
    // 16777216 in use, a threshold of 49 is exceeded and 50 is not.
    return threshold > 0 && threshold <= 100 && average[USED_MEMORY] * 100 > average[MEMORY] * threshold;
}

bool AreHandlesShort(const Sample& average, int32_t threshold) {
    return average[HANDLES] > threshold;
}

/// The threshold is a speed in MHz, and above it a part of the processor's standard speed in percent.
bool IsProcessorSlow(const Sample& average, int32_t threshold) {
    // The lower 16 bits hold the speed and the upper 16 the percentage. 0x003207D0 means 2000 MHz
    // and 50 percent: with a standard speed of 3.0 GHz, 1.8 GHz is slow, because 1800 is below
    // 2000, although it is above half of the standard.
    const auto minMegahertz = static_cast<int16_t>(threshold);
    const auto minPercent = static_cast<int16_t>(threshold >> 16);
    if (minMegahertz <= 0) return false;
    const double standardGigahertz = GetSettings().processor.gigahertz;
    return average[SPEED] * 1000 < minMegahertz ||
           (minPercent > 0 && minPercent <= 100 && average[SPEED] < standardGigahertz * minPercent / 100);
}

struct Check {
    uint32_t configCode;
    tagResourceUsageChangedType type;
    bool (*isExceeded)(const Sample& average, int32_t threshold);
    int32_t threshold = 0;
    uint64_t interval = 0;  ///< 0: no warning was asked for
    // 0 means that the interval has not started yet; otherwise the time of the last report or of
    // the start.
    uint64_t lastReport = 0;
};

// The table also holds the state: the thresholds, intervals and times stay here between calls.
Check s_checks[] = {
    {0x20101, RESOURCE_USAGE_CPU, &IsAbove<CPU>},
    {0x20102, RESOURCE_USAGE_CPU_FREQUENCY, &IsProcessorSlow},
    {0x20201, RESOURCE_USAGE_MEMORY, &IsMemoryShort},
    {0x20202, RESOURCE_USAGE_PAGE_FILE, &IsAbove<PAGE_FILE>},
    {0x20501, RESOURCE_USAGE_HANDLES, &AreHandlesShort},
    {0x20401, RESOURCE_USAGE_DISK, &IsAbove<DISK>},
    {0x20301, RESOURCE_USAGE_GPU, &IsAbove<GPU>},
};

Window& Measured() {
    // The object is not deleted, so code that runs while the program ends can still use it.
    static auto& window = *new Window;
    return window;
}

}  // namespace

void CallbackToQvosdkHelper::SetEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>& configs) {
    for (const tagEnvCheckNotifyConfig& config : configs) {
        // Checks that the list does not name keep their earlier settings.
        Check* check = std::ranges::find(s_checks, config.code, &Check::configCode);
        if (check == std::end(s_checks)) {
            LOG(Warn) << "unknown type! type: " << config.code;
            continue;
        }
        check->threshold = config.threshold;
        // A negative interval becomes 0, which switches the warning off. Without this it would
        // turn into a huge unsigned number and stretch the window for good.
        check->interval = std::max(config.interval, 0);
        Measured().CoverAtLeast(check->interval);
    }
}

void CallbackToQvosdkHelper::OnSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info) {
    // Without the callback nothing is added, so the window grows old and GetResourceUsage measures
    // by itself.
    if (!Callback<IQvoConfStateNotifyCallback>().Get()) return;
    const uint64_t now = VESK_GetSysRunTimeEx();
    Measured().Add(now, SampleOf(info));
    if (!CurrentConf()) {
        // Outside a conference samples are still collected, but the intervals start anew. The
        // first report comes a full interval after the first measurement in the next conference.
        for (Check& check : s_checks) check.lastReport = 0;
        return;
    }
    UtEventNotify::AddUtEventPerformanceIndicator(info);

    Sample average = Measured().Average();
    // Older samples with a load would otherwise give an average for a GPU that the newest sample
    // no longer has.
    if (Measured().Newest()[GPU] == kNoGpu) average[GPU] = kNoGpu;
    std::vector<tagResourceUsageChangedInfo> states;
    for (Check& check : s_checks) {
        // With an interval of 5000 and a first measurement at 1000, one at 6000 is not late
        // enough, since 5000 is not more than 5000. One at 7000 is reported, and the next interval
        // starts there. The state is reported whether the threshold is exceeded or not.
        if (check.lastReport == 0) check.lastReport = now;
        if (check.interval == 0 || now - check.lastReport <= check.interval) continue;
        check.lastReport = now;
        states.push_back({check.type, check.isExceeded(average, check.threshold)});
    }
    if (states.empty()) return;
    Tell(&IQvoConfStateNotifyCallback::OnResourceUsageStateChanged,
         SharedList<tagResourceUsageChangedInfoList>(std::move(states)));
}

// Calls measure only if the collected samples are too old, and does not add its values to the
// window. In that case the type makes no difference, as there is just one sample.
tagResourceUsageInfo CallbackToQvosdkHelper::GetResourceUsage(
    tagResourceUsageInfoType type, uint32_t (*measure)(sorvik::nmx::tagGlobalSysInfo*)) {
    Sample sample;
    if (Measured().IsOld(VESK_GetSysRunTimeEx())) {
        sorvik::nmx::tagGlobalSysInfo info{};
        measure(&info);
        sample = SampleOf(info);
    } else {
        sample = type == RESOURCE_USAGE_AVERAGE ? Measured().Average() : Measured().Newest();
    }
    const auto processor = GetSettings().processor;
    tagResourceUsageInfo usage{};
    usage.coreCount = processor.coreCount;
    usage.cpuCurFrequence = static_cast<float>(sample[SPEED]);
    usage.cpuStandardFrequence = processor.gigahertz;
    // The two processor loads become fractions, 45 percent giving 0.45, while the disk and GPU
    // rates below stay in percent. The GPU rate is -1 if no GPU was measured.
    usage.totalCPUUsageRatio = static_cast<float>(sample[CPU] / 100);
    usage.appCPUUsage = static_cast<float>(sample[APP_CPU] / 100);
    usage.totalMem = static_cast<uint64_t>(sample[MEMORY]);
    usage.totalMemUsage = static_cast<uint64_t>(sample[USED_MEMORY]);
    usage.appMemUsage = static_cast<uint64_t>(sample[APP_MEMORY]);
    usage.sysHandleCount = static_cast<uint32_t>(sample[HANDLES]);
    usage.pageFileUsageRatio = static_cast<uint32_t>(sample[PAGE_FILE]);
    usage.diskUsageRate = static_cast<float>(sample[DISK]);
    usage.gpuTotalUsageRate = static_cast<float>(sample[GPU]);
    return usage;
}

}  // namespace qvoconflogic
