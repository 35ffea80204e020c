/*
 * Turns watch levels into video sizes and works out the largest size this computer should receive.
 * GetMaxLookRatioByDeviceInfo starts at 1080p and lowers it by the limit for the resolution mode,
 * which in mode 2 depends on the processor level. A limit of 0 by 0 leaves the size alone.
 */
#include "nmxadaptor/WatchLevels.h"

#include <algorithm>
#include <iterator>

#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/capi/init_records.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

constexpr Resolution k1080p{1920, 1080};
constexpr Resolution k720p{1280, 720};
constexpr Resolution k360p{640, 360};
constexpr Resolution k180p{320, 180};
constexpr Resolution k90p{160, 90};

constexpr Resolution kLevels[] = {k1080p, k720p, {960, 540}, {720, 480}, k360p, {480, 270}, k180p, k90p};
// Rows are not in order of size: level 4 is 90p, while levels 6 to 8 are 720p again, so a level
// above 8 yields 720p.
constexpr Resolution kWatchLevels[] = {k1080p, k720p, k360p, k180p, k90p, k360p, k720p, k720p, k720p};
static_assert(std::size(kWatchLevels) == QVO_WATCH_LEVEL_8 + 1,
              "one row for each tagQvoGeneralWatchResolutionLevel, in its order");

template <size_t count>
Resolution RowOf(const Resolution (&table)[count], uint32_t level) {
    return table[std::min<size_t>(level, count - 1)];
}

/// `mode` is a tagQvoVideoResolutionMode.
Resolution LimitOf(int32_t mode, bool isNmxEngine) {
    switch (mode) {
        case 1:
            return k720p;
        case 2: {
            const int32_t cpuLevel = CpuLevelInUse();
            // A level that is neither weak nor middle gets 1080p, which leaves the starting size
            // as it is.
            return IsWeakCpu(cpuLevel) ? k360p : cpuLevel == CPU_LEVEL_MIDDLE ? k720p : k1080p;
        }
        case 3:
            return k360p;
        case 4:
            // Without the NMX engine, mode 4 sets no limit.
            return isNmxEngine ? k180p : Resolution{};
        default:
            return {};
    }
}

}  // namespace

int32_t CpuLevelInUse() {
    const int32_t level = NMXAdaptor::RtcGetCpuLevel();
    return level == CPU_LEVEL_NONE ? PublicUtil::GetCpuLevel() : level;
}

bool IsWeakCpu(int32_t level) {
    return level == CPU_LEVEL_LOW || level == CPU_LEVEL_SUPER_LOW;
}

Resolution GetResolutionByLevel(uint32_t level) {
    return RowOf(kLevels, level);
}

Resolution GetRtcResolutionByLevel(tagQvoGeneralWatchResolutionLevel level) {
    return RowOf(kWatchLevels, level);
}

void PickSmallerResolution(const Resolution& limit, Resolution& size) {
    if (limit.width == 0 || limit.height == 0) return;
    // Both sides must exceed the limit: under 720p, 1920x1080 becomes 1280x720, but 1920x720
    // stays.
    if (size.width > limit.width && size.height > limit.height) size = limit;
}

Resolution GetMaxLookRatioByDeviceInfo(bool isNmxEngine) {
    Resolution lookRatio = k1080p;
    PickSmallerResolution(LimitOf(PublicUtil::GetVideoResolutionMode(), isNmxEngine), lookRatio);
    LOG(Info) << "lookRatio.height = " << lookRatio.height << ", lookRatio.width = " << lookRatio.width;
    return lookRatio;
}
