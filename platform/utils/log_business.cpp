// The folder of the log, and the deletion of old logs.

#include "qvo_utils/log_business.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string_view>
#include <system_error>

#include "oko_commonlib/log_stream.h"
#include "oko_os_adapter/vesk.h"
#include "os_adapter/folders.h"
#include "os_adapter/own_files.h"
#include "sim/activity.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

namespace fs = std::filesystem;

// The log of a version that is still in use is written to much more often than this.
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

bool IsOldLog(const fs::path& file) {
    struct stat state;
    if (file.extension() != ".log" || lstat(file.c_str(), &state) != 0 || !S_ISREG(state.st_mode))
        return false;
    return static_cast<int64_t>(VESK_GetSystemTime() / 1000) - state.st_mtime > kKeptSeconds;
}

/// The application may keep its own logs in the same folder. The library's are named after their module:
/// "module.log", or "module.2.log" for an older part. Each line of LogStream has the module as the fifth
/// word.
bool IsWrittenByLogStream(const fs::path& file) {
    constexpr std::string_view kModules[] = {"native_sdk", "native_sdk_frequency", "qvo_ffmpeg", "qvo_utils",
                                             "api_trace"};
    char line[256] = {};  // logs of other programs may have no line ends
    std::ifstream(file).getline(line, sizeof line);
    std::istringstream words(line);
    std::string module;
    for (int i = 0; i < 5; ++i) words >> module;
    const std::string name = file.filename();
    return words && name.substr(0, name.find('.')) == module && std::ranges::count(kModules, module) != 0;
}

void DeleteOldLogs(const fs::path& folder, bool (*isFromLibrary)(const fs::path&)) {
    if (!IsOwnFolder(folder)) return;
    std::error_code error;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        std::error_code ignored;
        if (IsOldLog(file->path()) && isFromLibrary(file->path())) fs::remove(file->path(), ignored);
    }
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
    DeleteOldLogs(folder, &IsWrittenByLogStream);
}

void LogBusiness::DoAsyncDelete(uint32_t businessType) {
    if (businessType != kConferenceLogs) return;
    try {
        static sim::EventThread& thread = *new sim::EventThread("log_delete");
        // Only the library and the media engines write to this folder.
        thread.Post(
            [] { DeleteOldLogs(GenerateLogPath("sdk_abstract_log"), [](const fs::path&) { return true; }); });
    } catch (const std::system_error&) {
        // No thread can be started. Old logs will be deleted another time.
    }
}

}  // namespace commonutil
