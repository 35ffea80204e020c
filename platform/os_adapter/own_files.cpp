#include "os_adapter/own_files.h"

#include <fcntl.h>
#include <grp.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

namespace {

namespace fs = std::filesystem;

constexpr int kMostLinks = 40;  // like the system's own limit
// In a sandbox, all files from outside seem to belong to this account.
constexpr uid_t kUnknownUser = 65534;

/// The owner of the home folder counts as the user: a container may run as root and use the home folder of
/// another account.
bool IsOfUserOrRoot(const struct stat& state) {
    const char* const home = std::getenv("HOME");
    struct stat homeState {};
    return state.st_uid == geteuid() || state.st_uid == 0 ||
           (home && stat(home, &homeState) == 0 && state.st_uid == homeState.st_uid);
}

/// Many systems give each user a group with the user's name. It may write to everything that the user makes.
/// In a container, accounts from outside often have no names. Then the numbers are compared.
bool IsGroupOfOwner(const struct stat& state) {
    char userTexts[4096], groupTexts[16384];
    passwd user{}, *foundUser = nullptr;
    group group{}, *foundGroup = nullptr;
    getpwuid_r(state.st_uid, &user, userTexts, sizeof userTexts, &foundUser);
    getgrgid_r(state.st_gid, &group, groupTexts, sizeof groupTexts, &foundGroup);
    if (!foundUser && !foundGroup) return state.st_uid == state.st_gid;
    return foundUser && foundGroup && std::string(user.pw_name) == group.gr_name;
}

bool CanOthersWrite(const struct stat& state) {
    if (state.st_mode & S_IWOTH) return true;
    return (state.st_mode & S_IWGRP) && !IsGroupOfOwner(state);
}

/// Whether any account can replace what is in this folder. Groups that can do so are trusted: many systems
/// let a group write to /var/log, or to the home folders of a team.
bool CanOthersReplaceIn(const struct stat& state) {
    const bool canAllReplace = (state.st_mode & S_IWOTH) && !(state.st_mode & S_ISVTX);
    return canAllReplace || !(IsOfUserOrRoot(state) || state.st_uid == kUnknownUser);
}

/// Whether this is the home folder, or a folder above it. Such a folder is trusted, no matter who owns it: a
/// container may run as root and use the home folder of another account.
bool IsAboveHome(const fs::path& folder) {
    const char* const home = std::getenv("HOME");
    if (!home || *home != '/') return false;
    const fs::path homeFromFolder = fs::path(home).lexically_relative(folder);
    return !homeFromFolder.empty() && *homeFromFolder.begin() != "..";
}

bool IsOwnFolder(const fs::path& folder, int linksLeft) {
    fs::path reached;
    struct stat state {};
    for (auto part = folder.begin(); part != folder.end(); ++part) {
        if (part->empty()) continue;  // after a separator at the end
        if (!reached.empty() && !IsAboveHome(reached) && CanOthersReplaceIn(state)) return false;
        reached /= *part;
        if (lstat(reached.c_str(), &state) != 0) return false;
        if (!S_ISLNK(state.st_mode)) continue;
        std::error_code failure;
        fs::path target = reached.parent_path() / fs::read_symlink(reached, failure);
        if (failure || linksLeft == 0 || !IsOfUserOrRoot(state)) return false;
        for (++part; part != folder.end(); ++part) target /= *part;
        return IsOwnFolder(target, linksLeft - 1);
    }
    return S_ISDIR(state.st_mode) && IsOfUserOrRoot(state) && !CanOthersWrite(state);
}

}  // namespace

bool IsOwnFolder(const std::string& folder) {
    std::error_code failure;
    const fs::path path = fs::absolute(folder, failure);
    return !failure && IsOwnFolder(path, kMostLinks);
}

bool MakeOwnFile(const std::string& path) {
    // Without O_NONBLOCK, a named pipe at this path would block the caller.
    const int flags = O_WRONLY | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
    const int file = open(path.c_str(), flags, 0600);
    if (file < 0) return false;
    struct stat state {};
    const bool isOwn = fstat(file, &state) == 0 && S_ISREG(state.st_mode) && IsOfUserOrRoot(state);
    if (isOwn && (state.st_mode & 077)) fchmod(file, 0600);
    close(file);
    return isOwn;
}
