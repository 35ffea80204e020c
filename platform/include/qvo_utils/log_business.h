#pragma once

#include <cstdint>
#include <string>

namespace commonutil {

/// The folder of the log files, and the files in it. Any thread.
class LogBusiness {
public:
    /// Writes the log to this folder from now on. Before the first call, the path is "log" in the user's data
    /// folder, and nothing is written. Returns false for a folder that cannot be written to. Also returns
    /// false for a folder that another account of the computer has made or can change, because that account
    /// could read the log.
    static bool SetLogPath(const std::string& folder);
    static std::string GetLogPath();
    /// Returns a separate folder inside the log folder, and makes it if necessary.
    static std::string GenerateLogPath(const std::string& name);

    /// Deletes the log files of older versions: files in this folder that LogStream has written, and that no
    /// version writes to any more.
    static void DeleteOldVersionLogFiles(const std::string& folder);
    /// Deletes the old logs of one kind, on a separate thread. Kind 1 are the logs of conferences.
    static void DoAsyncDelete(uint32_t businessType);
};

}  // namespace commonutil
