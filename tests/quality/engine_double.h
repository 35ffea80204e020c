#pragma once

#include <string>
#include <utility>
#include <vector>

#include "qvo/result_codes.h"
#include "util/MediaRecords.h"

/// Stands for the NMX engine in these tests: rooms are joined at once, and all other calls are noted. Logic
/// thread only.
struct EngineDouble {
    static EngineDouble& Get();

    std::vector<SvcBindDecoderInfo> views;  ///< as last set
    std::vector<std::string> calls;         ///< "CpuAutoControlResult 1"
    tagSDKERR result = 0;                   ///< of the next calls

    /// The calls since the last Take.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
};
