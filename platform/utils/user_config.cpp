/*
 * Keeps the user's settings as pairs of key and value in config.db in the data folder. Write() and
 * Read() take the lock and then call Open(), which reuses the database or opens it again if the
 * folder has changed or the file has gone. Write() wraps WriteEntries() in one transaction. Open()
 * and WriteEntries() rely on the lock that their callers hold.
 */
#include "utils/user_config.h"

#include "oko_commonlib/log_stream.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

// Run at each opening, therefore IF NOT EXISTS. The primary key is what lets INSERT OR REPLACE
// overwrite a setting.
constexpr char kTable[] =
    "CREATE TABLE IF NOT EXISTS config (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;";

}  // namespace

UserConfig& UserConfig::Get() {
    static UserConfig& config = *new UserConfig;
    return config;
}

int UserConfig::Write(std::span<const QvoConfigCache> entries) {
    const std::lock_guard guard(m_lock);
    if (const int error = Open()) return error;
    // IMMEDIATE takes SQLite's write lock at once, so a busy database is noticed here and not
    // halfway through the entries.
    if (const int error = m_database.Execute("BEGIN IMMEDIATE")) return error;
    int error = WriteEntries(entries);
    if (!error) error = m_database.Execute("COMMIT");
    // Also after a failed COMMIT. A transaction left open would make the next BEGIN fail.
    if (error) m_database.Execute("ROLLBACK");
    return error;
}

int UserConfig::Read(std::string_view key, std::string& value) {
    const std::lock_guard guard(m_lock);
    if (const int error = Open()) return error;
    Statement query;
    if (const int error = m_database.Prepare("SELECT value FROM config WHERE key = ?", query)) return error;
    if (const int error = Bind(query, 1, key)) return error;
    const int result = sqlite3_step(query.get());
    // SQLITE_DONE without a row means that the key does not exist. `value` is then untouched.
    if (result != SQLITE_ROW) return result == SQLITE_DONE ? SQLITE_NOTFOUND : result;
    value = ColumnText(query, 0);
    return SQLITE_OK;
}

int UserConfig::WriteEntries(std::span<const QvoConfigCache> entries) {
    Statement insert;
    if (const int error = m_database.Prepare("INSERT OR REPLACE INTO config VALUES (?, ?)", insert))
        return error;
    for (const QvoConfigCache& entry : entries) {
        // Bind() does not copy the text. The entry outlives the step below, so that is enough.
        if (const int error = Bind(insert, 1, entry.m_strKey)) return error;
        if (const int error = Bind(insert, 2, entry.m_strValue)) return error;
        if (const int result = sqlite3_step(insert.get()); result != SQLITE_DONE) return result;
        // A statement has to be reset before it can take new values and run again.
        sqlite3_reset(insert.get());
    }
    return SQLITE_OK;
}

int UserConfig::Open() {
    const std::string folder = DataFolder();
    if (m_database.IsOpen() && folder == m_folder) return SQLITE_OK;
    const int error = m_database.Open(folder + "/config.db", kTable);
    // This is called for each setting that is read. So the same error is logged only once.
    if (error && (error != m_lastError || folder != m_folder)) {
        LogStream("qvo_utils", LogStream::Error, __FILE__, __func__, __LINE__)
            << "the user's settings cannot be opened: " << sqlite3_errstr(error);
    }
    // Set after success too, so that an error that returns later is logged again.
    m_lastError = error;
    m_folder = folder;
    return error;
}

}  // namespace commonutil
