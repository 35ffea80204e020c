#pragma once

#include <cstdint>
#include <string>

/// VESK_MkDir for the stand-ins' own folders: makes all that is missing above as well, and one that exists
/// already is a success.
int MakeFolders(const std::string& path, uint32_t mode);
