/*
 * Makes folders together with their missing parents, and replaces files. MakeFolder climbs until
 * it meets a folder that exists, then creates the missing ones on the way back. ReplaceFile writes
 * the whole content under a second name and then renames it, so a reader finds either the old
 * content or the new.
 */
#include "util/Path.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>

#include "oko_os_adapter/vesk.h"

bool path::MakeFolder(const std::string& folder, uint32_t mode) {
    if (VESK_IsDir(folder)) return true;
    const std::string parent = std::filesystem::path(folder).parent_path();
    if (!parent.empty() && !MakeFolder(parent, mode)) return false;
    // For "a/b/", the call above has already made "a/b".
    return VESK_IsDir(folder) || VESK_MkDir(folder, mode) == 0;
}

bool path::MakeOwnFolder(const std::string& folder, uint32_t mode) {
    // With a separator at the end, lstat would follow a link instead of describing it, so "rec/"
    // becomes "rec".
    const std::string name = folder.substr(0, folder.find_last_not_of(kSeparators) + 1);
    const std::string parent = std::filesystem::path(name).parent_path();
    if (!parent.empty() && !MakeFolder(parent, mode)) return false;
    if (VESK_MkDir(name, mode) == 0) return true;
    struct stat state {};
    if (lstat(name.c_str(), &state) != 0) return false;
    return S_ISDIR(state.st_mode) && state.st_uid == geteuid();
}

static bool WriteNewFile(const std::string& path, std::string_view bytes) {
    unlink(path.c_str());
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW | O_CLOEXEC, 0600);
    if (file < 0) return false;
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    // The file is closed first, even if bytes are left over, so the descriptor is released either
    // way.
    return close(file) == 0 && bytes.empty();
}

bool path::ReplaceFile(const std::string& path, std::string_view bytes) {
    const std::string unfinished = path + ".new";
    if (WriteNewFile(unfinished, bytes) && std::rename(unfinished.c_str(), path.c_str()) == 0) return true;
    // unlink may change errno, which still has to tell the caller why writing or renaming failed.
    const int reason = errno;
    unlink(unfinished.c_str());
    errno = reason;
    return false;
}
