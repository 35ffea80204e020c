#pragma once

#include <string>

/// Cleans up what old recordings left behind.
class LocalRecordUtil {
public:
    /// Removes, in the background, the temporary files below this folder that are older than a week. Does
    /// nothing while an earlier call still runs.
    static void AsyncDelOutOfDateFile(const std::string& folder);
    /// The same at once.
    static void DelOutOfDateFile(const std::string& folder);
};
