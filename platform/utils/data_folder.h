#pragma once

#include <string>

namespace commonutil {

/// Returns the folder of the user's settings and keys, and makes it if necessary. A folder that other
/// accounts can change is not used. Then the result is a path at which no file can be made.
std::string DataFolder();
void SetDataFolder(const std::string& folder);
/// For CommonUtil::MoveUserDataPath.
void MoveDataFolder(const std::string& folder);

}  // namespace commonutil
