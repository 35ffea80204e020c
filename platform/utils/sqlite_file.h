#pragma once

#include <sqlite3.h>

#include <memory>
#include <string>
#include <string_view>

namespace commonutil {

struct CloseSqlite {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, CloseSqlite>;

/// A database in a file that only the user can read. Results are codes of SQLite. The caller has to guard the
/// object with a lock.
class SqliteFile {
public:
    /// Opens the file, and makes it if necessary. A damaged file is replaced, and kept beside the new one.
    /// `prepare` is run each time, to make the tables.
    int Open(const std::string& path, const char* prepare);
    void Close() { m_database.reset(); }
    /// Also false if the file was removed. What is written to it then is lost.
    bool IsOpen() const;

    int Execute(const char* sql) { return sqlite3_exec(m_database.get(), sql, nullptr, nullptr, nullptr); }
    int Prepare(const char* sql, Statement& statement);

private:
    int TryOpen(const std::string& path, const char* prepare);
    int Check();

    std::unique_ptr<sqlite3, CloseSqlite> m_database;
};

/// Copies a database to an empty file. The database may be in use.
bool CopyDatabase(const std::string& from, const std::string& to);

/// The text has to live until the statement has run.
int Bind(const Statement& statement, int index, std::string_view text);
/// The column's text; empty for null.
std::string_view ColumnText(const Statement& statement, int column);

}  // namespace commonutil
