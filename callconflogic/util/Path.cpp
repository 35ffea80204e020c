#include "util/Path.h"

#include <filesystem>

#include "oko_os_adapter/vesk.h"

bool path::MakeFolder(const std::string& folder, uint32_t mode) {
    if (VESK_IsDir(folder)) return true;
    const std::string parent = std::filesystem::path(folder).parent_path();
    if (!parent.empty() && !MakeFolder(parent, mode)) return false;
    // The folder above "a/b/" is "a/b", which exists by now.
    return VESK_IsDir(folder) || VESK_MkDir(folder, mode) == 0;
}
