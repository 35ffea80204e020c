#pragma once

#include <span>

#include "qvo_utils/private_manager.h"
#include "utils/sqlite_file.h"

namespace commonutil {

/// The user's settings: one table in a file of the data folder. Results are SQLite's. Any thread.
class UserConfig {
public:
    static UserConfig& Get();

    int Write(std::span<const QvoConfigCache> entries);  ///< all of them or none
    int Read(std::string_view key, std::string& value);  ///< SQLITE_NOTFOUND when there is no such entry

private:
    int Open();
    int WriteEntries(std::span<const QvoConfigCache> entries);

    std::mutex m_lock;
    SqliteFile m_database;
    std::string m_folder;
    int m_lastError = SQLITE_OK;
};

}  // namespace commonutil
