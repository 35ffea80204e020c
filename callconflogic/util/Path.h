#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Functions for paths. The application may separate folders with "/" or "\"; the library itself writes "/".
namespace path {

inline constexpr std::string_view kSeparators = "/\\";

/// Returns the folder's path with a separator at its end.
inline std::string WithSeparator(std::string_view folder) {
    std::string path(folder);
    if (path.empty() || kSeparators.find(path.back()) == std::string_view::npos) path += '/';
    return path;
}

inline std::string Join(std::string_view folder, std::string_view name) {
    return WithSeparator(folder).append(name);
}

/// Returns the part of a path that may appear in the log: the text after the last separator, or an empty text
/// if there is no separator.
inline std::string_view LoggedName(std::string_view path) {
    const size_t end = path.find_last_of(kSeparators);
    return end == std::string_view::npos ? std::string_view() : path.substr(end + 1);
}

/// Makes a folder, and the missing folders above it. Returns true if the folder exists already. After a
/// failure, VESK_GetLastErr returns the reason.
bool MakeFolder(const std::string& folder, uint32_t mode);
/// Makes a folder for the user's recordings. Fails if another account of this computer has made a folder or a
/// link with this name, because that account could read the recordings.
bool MakeOwnFolder(const std::string& folder, uint32_t mode);

/// Writes a new file that only the user can read. It replaces an old file or a link of this name; the file
/// that the link leads to stays unchanged. After a failure, VESK_GetLastErr returns the reason.
bool ReplaceFile(const std::string& path, std::string_view bytes);

}  // namespace path
