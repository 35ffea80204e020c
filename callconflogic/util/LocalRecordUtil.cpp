#include "util/LocalRecordUtil.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <string_view>
#include <system_error>
#include <thread>
#include <vector>

#include "oko_os_adapter/vesk.h"
#include "util/ConstTables.h"
#include "util/Log.h"

namespace {

constexpr int64_t kMaxAgeSeconds = 7 * 24 * 3600;

/// Whether this is a temporary file of a recording. Such files stay if a process ends during a recording.
/// Older versions of the library have left files with other names.
bool IsTemporary(const std::string& path) {
    std::string_view name = path;
    name.remove_prefix(name.rfind('/') + 1);
    if (name.ends_with(tables::kRecordTempExtension)) return true;
    constexpr std::string_view kBegin = "meeting_";
    if (!name.starts_with(kBegin)) return false;
    name.remove_prefix(kBegin.size());
    const size_t digits = std::min(name.find_first_not_of("0123456789"), name.size());
    const std::string_view rest = name.substr(digits);
    return digits > 0 && (rest == "_temp.mp4" || rest == "_temp.m4a");
}

std::atomic<bool> g_delOutOfDateFileRunning{false};

}  // namespace

void LocalRecordUtil::AsyncDelOutOfDateFile(const std::string& folder) {
    if (g_delOutOfDateFileRunning.exchange(true)) return;
    try {
        std::thread([folder] {
            DelOutOfDateFile(folder);
            g_delOutOfDateFileRunning = false;
        }).detach();
    } catch (const std::system_error&) {
        // The system has no thread left. The next recording tries again.
        g_delOutOfDateFileRunning = false;
    }
}

void LocalRecordUtil::DelOutOfDateFile(const std::string& folder) {
    namespace fs = std::filesystem;
    const auto now = static_cast<int64_t>(VESK_GetSystemTime() / 1000);
    std::vector<std::string> outdated;
    std::error_code error;
    // Links are not followed, because the files behind them may belong to other programs.
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
        VESK_STAT status{};
        std::error_code unreadable;  // for example, because a link leads nowhere
        if (IsTemporary(entry->path()) && !entry->is_directory(unreadable) && !unreadable &&
            VESK_Stat(entry->path(), &status) == 0 && status.modified < now - kMaxAgeSeconds) {
            outdated.push_back(entry->path());
        }
    }
    for (const std::string& path : outdated) {
        if (VESK_Remove(path) != 0) LOG(Error) << "VESK_Remove failed : " << VESK_GetLastErr();
    }
}
