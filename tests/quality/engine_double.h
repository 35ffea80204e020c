#pragma once

#include <string>
#include <utility>
#include <vector>

#include "qvo/result_codes.h"
#include "util/MediaRecords.h"

/// The NMX engine as far as these tests ask something of it: rooms are joined at once, and it is noted what
/// came. Logic thread only.
struct EngineDouble {
    static EngineDouble& Get();

    std::vector<SvcBindDecoderInfo> views;  ///< as last set
    std::vector<std::string> calls;         ///< "CpuAutoControlResult 1"
    tagSDKERR result = 0;                   ///< of the next calls

    /// The calls since the last time.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
};
