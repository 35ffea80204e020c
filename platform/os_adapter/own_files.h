#pragma once

#include <string>

/// Files and folders that other accounts of this computer can neither read nor replace. Any thread.

/// Whether only the user and root can change the content of this folder, or replace the folder itself. The
/// folder has to exist.
bool IsOwnFolder(const std::string& folder);

/// To be called before a file is opened by its path. Makes the file if necessary, and lets only the user read
/// and write it. Returns false, and changes nothing, if the path leads to a link, to another account's file,
/// or to something that is not a file.
bool MakeOwnFile(const std::string& path);
