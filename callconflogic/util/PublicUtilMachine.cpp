// PublicUtil: the processor, the screen, and how long sound and pictures may be missing on this kind of
// device.

#include <unistd.h>

#include <charconv>
#include <fstream>
#include <mutex>
#include <set>
#include <utility>

#include "oko_os_adapter/vesk.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

// Twips are 1/1440 of an inch, so GetScreenSize gives a size that depends on the pixel density as
// well as on the pixels.
constexpr float kTwipsPerInch = 1440;

struct Processors {
    uint32_t cores = 0;
    uint32_t logical = 0;
    std::string name;
};

/// Returns the value of a line "key : value", or an empty text if the line has another key.
std::string_view ValueOf(std::string_view line, std::string_view key) {
    // The key only has to begin the line; the tabs that pad it before the colon are skipped by the
    // search for ": ". A line without a value gives an empty text, which the caller ignores.
    if (!line.starts_with(key)) return {};
    const size_t value = line.find(": ");
    return value == line.npos ? std::string_view() : line.substr(value + 2);
}

// Core ids start again in each package, so a core is identified by the pair of package and core
// id. Two packages with core ids 0 to 3 and two threads per core give 16 logical processors, but
// the set keeps 8 pairs.
Processors CountProcessors() {
    Processors found;
    std::set<std::pair<std::string, std::string>> cores;  // the processor package, and the core in it
    std::string package;
    std::ifstream cpuinfo("/proc/cpuinfo");
    for (std::string line; std::getline(cpuinfo, line);) {
        // The package id stands before the core id in each processor's block, so it is remembered
        // until the core id is read.
        if (auto id = ValueOf(line, "physical id"); !id.empty()) package = id;
        if (auto id = ValueOf(line, "core id"); !id.empty()) cores.emplace(package, id);
        if (auto name = ValueOf(line, "model name"); !name.empty()) found.name = name;
    }
    // sysconf returns -1 on failure. Without the lower limit of 0 the cast would turn that into a
    // huge count.
    found.logical = static_cast<uint32_t>(std::max(0L, sysconf(_SC_NPROCESSORS_ONLN)));
    // Some kernels list no core ids, for example on ARM. Then each logical processor counts as a
    // core.
    found.cores = cores.empty() ? found.logical : static_cast<uint32_t>(cores.size());
    LOG(Info) << "coreNum = " << found.cores << ", logicalCoreNum = " << found.logical;
    return found;
}

// The count is made once, on the first call, and a local static makes that safe between threads.
// The object is never freed, so the reference stays valid even while the process ends.
const Processors& GetProcessors() {
    static const auto* processors = new Processors(CountProcessors());
    return *processors;
}

}  // namespace

int PublicUtil::GetCpuLevel() {
    const Processors& processors = GetProcessors();
    LOG(Info) << "m_cpuCoreNum = " << processors.cores << ", m_cpuProcNum = " << processors.logical
              << ", m_processName = " << processors.name;
    return VESK_GetCpuPerformanceLevel(processors.cores, processors.logical, processors.name.c_str());
}

void PublicUtil::GetCpureCoreAndProc(uint32_t& cores, uint32_t& processors) {
    cores = GetProcessors().cores;
    processors = GetProcessors().logical;
}

// For example, 1920 pixels at 96 dpi become 1920 * (1440 / 96) = 28800 twips. A dpi of 0 or less
// gives 0 instead of a division by zero.
void PublicUtil::GetScreenSize(int32_t& width, int32_t& height) {
    const auto toTwips = [](int32_t pixels, int32_t dpi) {
        return dpi > 0 ? static_cast<int32_t>(static_cast<float>(pixels) *
                                              (kTwipsPerInch / static_cast<float>(dpi)))
                       : 0;
    };
    const VESK_DESKTOP desktop = VESK_GetDesktop();
    width = toTwips(desktop.width, desktop.dpiX);
    height = toTwips(desktop.height, desktop.dpiY);
}

// The platform type is 0 until SetPlatformType is called, so until then the result is 30. Unknown
// types get the longer time.
uint32_t PublicUtil::GetNoStreamTimeout() {
    switch (GetPlatformType()) {  // 0, 1, 9 and 10 are not mobile
        case 0:
        case 1:
        case 9:
        case 10:
            return 30;
        default:
            return 120;
    }
}
