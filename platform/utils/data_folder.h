#pragma once

#include <string>

namespace commonutil {

/// The folder of the user's settings and keys, made if need be; nobody else may look into it. Any thread.
std::string DataFolder();
void SetDataFolder(const std::string& folder);

}  // namespace commonutil
