/*
 * Offers a rewrite of a recording in its place and a copy of its sound into another file.
 */
#pragma once

#include <atomic>
#include <string>

/// Rewrites a recording after its end.
class RecordTranscoder {
public:
    static int TransCode(const std::string& path, const std::atomic<bool>& isCutOff);
    static int AudioTransCode(const std::string& path, const std::string& audioPath,
                              const std::atomic<bool>& isQuitting);
};
