#pragma once

#include <string>

namespace commonutil {

/// Returns the folder of the user's settings and keys, and makes it if necessary. Other accounts cannot read
/// it.
std::string DataFolder();
void SetDataFolder(const std::string& folder);
/// For CommonUtil::MoveUserDataPath.
void MoveDataFolder(const std::string& folder);

}  // namespace commonutil
