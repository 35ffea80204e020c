#pragma once

#include <string>

/// Removes temporary files that earlier recordings have left behind.
class LocalRecordUtil {
public:
    /// Removes the temporary files below this folder that are older than a week, on a thread of its own. Does
    /// nothing while an earlier call still runs.
    static void AsyncDelOutOfDateFile(const std::string& folder);
    /// Does the same on the caller's thread.
    static void DelOutOfDateFile(const std::string& folder);
};
