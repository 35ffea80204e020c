#pragma once

#include <string>
#include <utility>
#include <vector>

#include "qvo/result_codes.h"
#include "util/MediaRecords.h"

/// Replaces the NMX engine in these tests: media rooms are joined at once, and all other calls are noted. Use
/// it on the logic thread only.
struct EngineDouble {
    static EngineDouble& Get();

    std::vector<SvcBindDecoderInfo> views;  ///< as last set
    std::vector<std::string> calls;         ///< for example "CpuAutoControlResult 1"
    tagSDKERR result = 0;                   ///< what the next calls return

    /// The calls since the last Take.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
};
