// Files and folders.

#include <sys/stat.h>
#include <sys/statvfs.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>

#include "oko_os_adapter/vesk.h"
#include "os_adapter/folders.h"

// errno belongs to the calling thread, and later system calls may overwrite it. So ask right after
// the call that failed, and on the same thread.
int VESK_GetLastErr() {
    return errno;
}

// stat follows links, so a link whose target is missing counts as not existing. So does a path
// that this process may not reach.
bool VESK_IsFileExist(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0;
}

bool VESK_IsDir(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode);
}

int VESK_MkDir(const std::string& path, uint32_t mode) {
    return mkdir(path.c_str(), mode);
}

// Tries the deepest folder first and goes up only when a parent is missing. For "/a/b/c" with only
// "/a" present, mkdir fails with ENOENT, the inner call makes "/a/b", and the last line makes
// "/a/b/c".
int MakeFolders(const std::string& path, uint32_t mode) {
    if (mkdir(path.c_str(), mode) == 0) return 0;
    if (errno == EEXIST) {
        if (VESK_IsDir(path)) return 0;
        // The stat in VESK_IsDir may have changed errno, so the caller's reason is put back.
        errno = EEXIST;
        return -1;
    }
    const size_t parentEnd = path.rfind('/');
    // Ends the recursion: without a slash, or with only the leading one, there is no parent left
    // to make. errno still holds the reason from mkdir.
    if (errno != ENOENT || parentEnd == 0 || parentEnd == path.npos) return -1;
    if (MakeFolders(path.substr(0, parentEnd), mode) != 0) return -1;
    // Another thread may have made the folder meanwhile. And for "a/b/", the call above has already made
    // "a/b".
    return mkdir(path.c_str(), mode) == 0 || VESK_IsDir(path) ? 0 : -1;
}

int VESK_Remove(const std::string& path) {
    return std::remove(path.c_str());
}

// Uses the overload with an error code, so that a failed copy does not throw. The code goes to
// errno, where VESK_GetLastErr finds it.
int VESK_CopyFile(const std::string& source, const std::string& target) {
    std::error_code error;
    std::filesystem::copy_file(source, target, std::filesystem::copy_options::overwrite_existing, error);
    if (!error) return 0;
    errno = error.value();
    return -1;
}

// A folder that cannot be read gives an empty list, and an error on the way ends the list early.
// Neither is reported. The names are sorted because the system returns them in no fixed order.
std::vector<std::string> VESK_ScanDir(const std::string& path) {
    std::vector<std::string> names;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(path, error), end; !error && entry != end;
         entry.increment(error)) {
        names.push_back(entry->path().filename());
    }
    std::ranges::sort(names);
    return names;
}

int VESK_Stat(const std::string& path, VESK_STAT* status) {
    struct stat found;
    if (stat(path.c_str(), &found) != 0) return -1;
    *status = {static_cast<uint64_t>(found.st_size), found.st_mtime};
    return 0;
}

// f_bavail counts the blocks open to ordinary users, without those reserved for root. It is
// widened before the multiplication, so that large volumes do not overflow.
int VESK_GetDiskFreeSpace(const std::string& path, uint64_t* bytes) {
    struct statvfs volume;
    if (statvfs(path.c_str(), &volume) != 0) return -1;
    *bytes = static_cast<uint64_t>(volume.f_bavail) * volume.f_frsize;
    return 0;
}
