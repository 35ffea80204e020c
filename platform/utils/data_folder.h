#pragma once

#include <string>

namespace commonutil {

/// The folder of the user's settings and keys, made if need be. A folder that other accounts can change is
/// not used: then this is a path where nothing can be made. Any thread.
std::string DataFolder();
void SetDataFolder(const std::string& folder);
/// For CommonUtil::MoveUserDataPath.
void MoveDataFolder(const std::string& folder);

}  // namespace commonutil
