#pragma once

#include <cstdint>
#include <string>

namespace commonutil {

/// The folder of the log files and what lies in it. Any thread.
class LogBusiness {
public:
    /// Moves the log there. Until then the path is "log" in the user's data folder, and nothing is written.
    /// Returns false for a folder that cannot be written to, and for one that another account of the computer
    /// has made or can change: it could read along.
    static bool SetLogPath(const std::string& folder);
    static std::string GetLogPath();
    /// A folder of its own within the log's, made if need be.
    static std::string GenerateLogPath(const std::string& name);

    /// Deletes the files in the folder that LogStream has written and that no version writes to any more.
    static void DeleteOldVersionLogFiles(const std::string& folder);
    /// Deletes the old logs of one kind, on a thread of its own: 1 is what a conference leaves behind.
    static void DoAsyncDelete(uint32_t businessType);
};

}  // namespace commonutil
