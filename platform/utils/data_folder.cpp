#include "utils/data_folder.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "commonlib/log.h"
#include "os_adapter/folders.h"
#include "os_adapter/own_files.h"
#include "utils/sqlite_file.h"

namespace commonutil {
namespace {

namespace fs = std::filesystem;

std::string DefaultFolder() {
    if (const char* data = getenv("XDG_DATA_HOME"); data != nullptr && *data == '/') {
        return std::string(data) + "/qvo_conf";
    }
    if (const char* home = getenv("HOME"); home != nullptr && *home == '/') {
        return std::string(home) + "/.local/share/qvo_conf";
    }
    return "/dev/null/qvo_conf";  // cannot be made, so each file in it fails to open
}

struct FolderSetting {
    std::mutex lock;
    std::string folder = DefaultFolder();
};

FolderSetting& TheFolderSetting() {
    static FolderSetting& setting = *new FolderSetting;
    return setting;
}

std::string TemporaryNameOf(const fs::path& file) {
    return file.string() + "." + std::to_string(getpid());
}

/// Returns true also if there is no such file, or if the user cannot use it.
bool Copy(const fs::path& from, const std::string& draft) {
    std::error_code failure;
    if (access(from.c_str(), R_OK | W_OK) != 0) return true;
    fs::remove(draft, failure);
    if (!MakeOwnFile(draft)) return false;
    if (from.extension() == ".db") return CopyDatabase(from, draft);
    return fs::copy_file(from, draft, fs::copy_options::overwrite_existing, failure);
}

/// Another process of the user may copy the same file at the same time. The first copy stays.
void PutInPlace(const std::string& draft, const fs::path& file) {
    std::error_code failure;
    fs::create_hard_link(draft, file, failure);
    if (failure && access(file.c_str(), F_OK) != 0)
        fs::rename(draft, file, failure);  // the file system has no links
}

/// Copies all of the user's files or none. config.db is copied last: if the folder has one, it already has
/// files of its own, and nothing is copied to it any more.
bool CopyFiles(const fs::path& from, const fs::path& to) {
    constexpr const char* kNames[] = {"history.db", "secret.key", "config.db"};
    std::error_code ignored;
    if (fs::exists(to / "config.db", ignored)) return true;
    const bool areCopied = std::ranges::all_of(
        kNames, [&](const char* name) { return Copy(from / name, TemporaryNameOf(to / name)); });
    for (const char* name : kNames) {
        const std::string draft = TemporaryNameOf(to / name);
        if (areCopied && fs::exists(draft, ignored)) PutInPlace(draft, to / name);
        fs::remove(draft, ignored);
    }
    return areCopied;
}

}  // namespace

std::string DataFolder() {
    FolderSetting& setting = TheFolderSetting();
    const std::lock_guard guard(setting.lock);
    MakeFolders(setting.folder, 0700);
    return setting.folder;
}

void SetDataFolder(const std::string& folder) {
    FolderSetting& setting = TheFolderSetting();
    const std::lock_guard guard(setting.lock);
    setting.folder = folder.empty() ? DefaultFolder() : folder;
}

void MoveDataFolder(const std::string& folder) {
    const bool isUsable =
        MakeFolders(folder, 0700) == 0 && IsOwnFolder(folder) && access(folder.c_str(), W_OK | X_OK) == 0;
    if (isUsable && CopyFiles(DataFolder(), folder)) return SetDataFolder(folder);
    PLATFORM_LOG(Error)
        << "config_file_path cannot be used for the user's settings: they stay where they were";
}

}  // namespace commonutil
