#pragma once

#include <cstdint>
#include <string>

/// Like VESK_MkDir, for the stand-ins' own folders. Also makes missing folders above this one. If the folder
/// exists already, this is a success.
int MakeFolders(const std::string& path, uint32_t mode);
