// Where the log lies, and which old logs are removed.

#include "qvo_utils/log_business.h"

#include <sys/stat.h>

#include <filesystem>
#include <system_error>

#include "oko_commonlib/log_stream.h"
#include "oko_os_adapter/vesk.h"
#include "os_adapter/folders.h"
#include "sim/activity.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

namespace fs = std::filesystem;

// The log of a version in use is written to much more often.
constexpr int64_t kKeptSeconds = 30 * 24 * 60 * 60;
constexpr uint32_t kConferenceLogs = 1;

struct Path {
    std::mutex lock;
    std::string folder;
};

Path& ThePath() {
    static Path& path = *new Path;
    return path;
}

bool IsForgottenLog(const fs::path& file) {
    struct stat state;
    if (file.extension() != ".log" || lstat(file.c_str(), &state) != 0 || !S_ISREG(state.st_mode))
        return false;
    return static_cast<int64_t>(VESK_GetSystemTime() / 1000) - state.st_mtime > kKeptSeconds;
}

}  // namespace

bool LogBusiness::SetLogPath(const std::string& folder) {
    if (!LogStream::SetFolder(folder)) return false;
    Path& path = ThePath();
    const std::lock_guard guard(path.lock);
    path.folder = folder;
    return true;
}

std::string LogBusiness::GetLogPath() {
    Path& path = ThePath();
    const std::lock_guard guard(path.lock);
    return path.folder.empty() ? DataFolder() + "/log" : path.folder;
}

std::string LogBusiness::GenerateLogPath(const std::string& name) {
    const fs::path folder = fs::path(GetLogPath()) / name;
    MakeFolders(folder, 0700);
    return folder;
}

void LogBusiness::DeleteOldVersionLogFiles(const std::string& folder) {
    std::error_code error;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        std::error_code ignored;
        if (IsForgottenLog(file->path())) fs::remove(file->path(), ignored);
    }
}

void LogBusiness::DoAsyncDelete(uint32_t businessType) {
    if (businessType != kConferenceLogs) return;
    try {
        static sim::EventThread& thread = *new sim::EventThread("log_delete");
        thread.Post([] { DeleteOldVersionLogFiles(GenerateLogPath("sdk_abstract_log")); });
    } catch (const std::system_error&) {
        // No thread is left. Old logs can wait for the next time.
    }
}

}  // namespace commonutil
