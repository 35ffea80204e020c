#pragma once

#include <sqlite3.h>

#include <span>

#include "qvo_utils/private_manager.h"

namespace commonutil {

/// The user's settings: one table in a file of the data folder. Results are SQLite's. Any thread.
class UserConfig {
public:
    static UserConfig& Get();

    int Write(std::span<const QvoConfigCache> entries);  ///< all of them or none
    int Read(std::string_view key, std::string& value);  ///< SQLITE_NOTFOUND when there is no such entry

private:
    struct Close {
        void operator()(sqlite3* database) const { sqlite3_close(database); }
        void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
    };
    using Database = std::unique_ptr<sqlite3, Close>;
    using Statement = std::unique_ptr<sqlite3_stmt, Close>;

    int Open();
    static int OpenFile(const std::string& path, Database& database);
    int Prepare(const char* sql, Statement& statement);
    int WriteEntries(std::span<const QvoConfigCache> entries);
    int Execute(const char* sql) { return sqlite3_exec(m_database.get(), sql, nullptr, nullptr, nullptr); }

    std::mutex m_lock;
    Database m_database;
    std::string m_folder;
    int m_lastError = SQLITE_OK;
};

}  // namespace commonutil
