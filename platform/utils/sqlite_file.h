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

/// A database in a file that nobody else may read. Results are SQLite's. The caller's lock guards it.
class SqliteFile {
public:
    /// Makes the file if need be, also in place of a damaged one, which is kept beside it. `prepare` is run
    /// each time, to make the tables.
    int Open(const std::string& path, const char* prepare);
    void Close() { m_database.reset(); }
    /// Not any more when somebody has removed the file: what is written to it then is lost.
    bool IsOpen() const;

    int Execute(const char* sql) { return sqlite3_exec(m_database.get(), sql, nullptr, nullptr, nullptr); }
    int Prepare(const char* sql, Statement& statement);

private:
    int TryOpen(const std::string& path, const char* prepare);
    int Check();

    std::unique_ptr<sqlite3, CloseSqlite> m_database;
};

/// Copies a database, also one that is in use, into an empty file.
bool CopyDatabase(const std::string& from, const std::string& to);

/// The text has to live until the statement has run.
int Bind(const Statement& statement, int index, std::string_view text);
/// The column's text; empty for null.
std::string_view ColumnText(const Statement& statement, int column);

}  // namespace commonutil
