#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Paths as the application gives them: with either separator. We write "/".
namespace path {

inline constexpr std::string_view kSeparators = "/\\";

/// The folder's path with a separator at its end.
inline std::string WithSeparator(std::string_view folder) {
    std::string path(folder);
    if (path.empty() || kSeparators.find(path.back()) == std::string_view::npos) path += '/';
    return path;
}

inline std::string Join(std::string_view folder, std::string_view name) {
    return WithSeparator(folder).append(name);
}

/// What the log may say of a path: the part after the last separator, nothing without one.
inline std::string_view LoggedName(std::string_view path) {
    const size_t end = path.find_last_of(kSeparators);
    return end == std::string_view::npos ? std::string_view() : path.substr(end + 1);
}

/// Makes a folder with all that is missing above it. One that exists already is a success; the reason of a
/// failure is in VESK_GetLastErr.
bool MakeFolder(const std::string& folder, uint32_t mode);
/// The same for what the user's recordings are written to. A folder or a link of this name that another
/// account of the computer has made is a failure: that account could read along.
bool MakeOwnFolder(const std::string& folder, uint32_t mode);

/// Writes a new file that only the user can read, and puts it in the place of an old file or of a link. The
/// link's target stays as it is. The reason of a failure is in VESK_GetLastErr.
bool ReplaceFile(const std::string& path, std::string_view bytes);

}  // namespace path
