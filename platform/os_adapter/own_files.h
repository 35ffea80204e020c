#pragma once

#include <string>

/// Files and folders that no other account of this computer can read along with or lead elsewhere. Any
/// thread.

/// Whether only the user and root can change what lies in this folder, or put another folder in its place.
/// The folder has to exist.
bool IsOwnFolder(const std::string& folder);

/// Call it before a file is opened by its path. Makes the file if need be, and lets only the user read and
/// write it. Returns false, and changes nothing, for a link, for another account's file, and for what is no
/// file.
bool MakeOwnFile(const std::string& path);
