#include "util/LocalRecordUtil.h"

#include <atomic>
#include <filesystem>
#include <thread>
#include <vector>

#include "oko_os_adapter/vesk.h"
#include "util/ConstTables.h"
#include "util/Log.h"

namespace {

constexpr int64_t kMaxAgeSeconds = 7 * 24 * 3600;

/// What a process that has ended too early was writing beside "meeting_1.mp4", and older programs.
bool IsTemporary(const std::string& path) {
    const std::string name = std::filesystem::path(path).filename();
    return name.ends_with(tables::kRecordTempExtension) ||
           (name.starts_with("meeting_") && (name.ends_with("_temp.mp4") || name.ends_with("_temp.m4a")));
}

std::atomic<bool> g_delOutOfDateFileRunning{false};

}  // namespace

void LocalRecordUtil::AsyncDelOutOfDateFile(const std::string& folder) {
    if (!VESK_IsDir(folder) || g_delOutOfDateFileRunning.exchange(true)) return;
    std::thread([folder] {
        DelOutOfDateFile(folder);
        g_delOutOfDateFileRunning = false;
    }).detach();
}

void LocalRecordUtil::DelOutOfDateFile(const std::string& folder) {
    namespace fs = std::filesystem;
    const auto now = static_cast<int64_t>(VESK_GetSystemTime() / 1000);
    std::vector<std::string> outdated;
    std::error_code error;
    // Links are not followed: what they lead to is not ours.
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
        VESK_STAT status{};
        std::error_code unreadable;  // a link may lead anywhere
        if (IsTemporary(entry->path()) && !entry->is_directory(unreadable) && !unreadable &&
            VESK_Stat(entry->path(), &status) == 0 && status.modified < now - kMaxAgeSeconds) {
            outdated.push_back(entry->path());
        }
    }
    for (const std::string& path : outdated) {
        if (VESK_Remove(path) != 0) LOG(Error) << "VESK_Remove failed : " << VESK_GetLastErr();
    }
}
