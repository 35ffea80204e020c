#pragma once

#include <cstdint>

#include "qvo/capi/control_records.h"

// How large pictures are asked for. Logic thread only.

struct Resolution {
    uint32_t width = 0;
    uint32_t height = 0;

    bool operator==(const Resolution&) const = default;
};

// A level beyond the last means the last.
Resolution GetResolutionByLevel(uint32_t level);  ///< of the videos that members send
Resolution GetRtcResolutionByLevel(tagQvoGeneralWatchResolutionLevel level);

/// The measured one, until the application has set another.
int32_t CpuLevelInUse();

/// Takes the limit in place of a size that exceeds it both ways. A limit of 0 is none.
void PickSmallerResolution(const Resolution& limit, Resolution& size);

/// The largest picture that this computer should receive, by what the application has chosen and by how
/// strong the processor is.
Resolution GetMaxLookRatioByDeviceInfo(bool isNmxEngine);
