#include "utils/data_folder.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "commonlib/log.h"
#include "os_adapter/folders.h"
#include "os_adapter/own_files.h"
#include "utils/sqlite_file.h"

namespace commonutil {
namespace {

namespace fs = std::filesystem;

constexpr char kNowhere[] = "/dev/null/qvo_conf";  // cannot be made, so each use of it fails

std::string DefaultFolder() {
    if (const char* data = getenv("XDG_DATA_HOME"); data != nullptr && *data == '/') {
        return std::string(data) + "/qvo_conf";
    }
    if (const char* home = getenv("HOME"); home != nullptr && *home == '/') {
        return std::string(home) + "/.local/share/qvo_conf";
    }
    return kNowhere;
}

struct Place {
    std::mutex lock;
    std::string folder = DefaultFolder();
    bool isOwn = false;  // checked only once: after that, no other account can change the folder
};

Place& ThePlace() {
    static Place& place = *new Place;
    return place;
}

bool MakeOwnFolder(const std::string& folder) {
    return MakeFolders(folder, 0700) == 0 && IsOwnFolder(folder);
}

/// Another process of the user may copy the same file at the same time. The first copy stays.
void CopyFile(const fs::path& from, const fs::path& to) {
    const std::string draft = to.string() + "." + std::to_string(getpid());
    std::error_code failure;
    if (access(from.c_str(), R_OK) != 0 || !MakeOwnFile(draft)) return;
    const bool isCopied = from.extension() == ".db"
                              ? CopyDatabase(from, draft)
                              : fs::copy_file(from, draft, fs::copy_options::overwrite_existing, failure);
    if (isCopied) fs::create_hard_link(draft, to, failure);
    if (isCopied && failure && access(to.c_str(), F_OK) != 0)
        fs::rename(draft, to, failure);  // the file system has no links
    fs::remove(draft, failure);
}

/// The key is copied last. If the folder has a key, it already has files of its own, and nothing is copied to
/// it any more.
void CopyFiles(const fs::path& from, const fs::path& to) {
    if (access((to / "secret.key").c_str(), F_OK) == 0) return;
    for (const char* name : {"history.db", "config.db", "secret.key"}) CopyFile(from / name, to / name);
}

}  // namespace

std::string DataFolder() {
    Place& place = ThePlace();
    const std::lock_guard guard(place.lock);
    if (place.isOwn) {
        MakeFolders(place.folder, 0700);  // the user may have removed it
    } else {
        place.isOwn = MakeOwnFolder(place.folder);
    }
    return place.isOwn ? place.folder : kNowhere;
}

void SetDataFolder(const std::string& folder) {
    Place& place = ThePlace();
    const std::lock_guard guard(place.lock);
    place.folder = folder.empty() ? DefaultFolder() : folder;
    place.isOwn = false;
}

void MoveDataFolder(const std::string& folder) {
    if (!MakeOwnFolder(folder)) {
        PLATFORM_LOG(Error) << "the folder for settings is not the user's own: they stay where they were";
        return;
    }
    CopyFiles(DataFolder(), folder);
    SetDataFolder(folder);
}

}  // namespace commonutil
