#pragma once

#include <cstdint>

#include "qvo/capi/control_records.h"

// The sizes in which videos are requested. Logic thread only.

struct Resolution {
    uint32_t width = 0;
    uint32_t height = 0;

    bool operator==(const Resolution&) const = default;
};

// A level that is too high means the highest one.
Resolution GetResolutionByLevel(uint32_t level);  ///< for videos that participants send
Resolution GetRtcResolutionByLevel(tagQvoGeneralWatchResolutionLevel level);

/// Returns the measured level, unless the application has set another.
int32_t CpuLevelInUse();
/// Whether a processor of this level is weak, so that videos have to be small.
bool IsWeakCpu(int32_t level);

/// Sets `size` to the limit if both its width and its height exceed it. A limit of 0 has no effect.
void PickSmallerResolution(const Resolution& limit, Resolution& size);

/// Returns the largest size that this computer should receive, by the application's setting and the level of
/// the processor.
Resolution GetMaxLookRatioByDeviceInfo(bool isNmxEngine);
