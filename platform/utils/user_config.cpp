#include "utils/user_config.h"

#include <fcntl.h>
#include <unistd.h>

#include "oko_commonlib/log_stream.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

// Another process may be writing. Callers wait on this, so it is short.
constexpr int kBusyMilliseconds = 200;

// A crash of the machine may cost the latest entries, never the file; no write waits for the disk.
constexpr char kPrepareFile[] =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS config (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;";

int Bind(sqlite3_stmt* statement, int index, std::string_view text) {
    return sqlite3_bind_text64(statement, index, text.empty() ? "" : text.data(), text.size(), SQLITE_STATIC,
                               SQLITE_UTF8);
}

}  // namespace

UserConfig& UserConfig::Get() {
    static UserConfig& config = *new UserConfig;
    return config;
}

int UserConfig::Write(std::span<const QvoConfigCache> entries) {
    const std::lock_guard guard(m_lock);
    if (const int error = Open()) return error;
    if (const int error = Execute("BEGIN IMMEDIATE")) return error;
    int error = WriteEntries(entries);
    if (!error) error = Execute("COMMIT");
    if (error) Execute("ROLLBACK");
    return error;
}

int UserConfig::Read(std::string_view key, std::string& value) {
    const std::lock_guard guard(m_lock);
    if (const int error = Open()) return error;
    Statement query;
    if (const int error = Prepare("SELECT value FROM config WHERE key = ?", query)) return error;
    if (const int error = Bind(query.get(), 1, key)) return error;
    const int result = sqlite3_step(query.get());
    if (result != SQLITE_ROW) return result == SQLITE_DONE ? SQLITE_NOTFOUND : result;
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(query.get(), 0));
    if (text == nullptr) return SQLITE_NOMEM;
    value.assign(text, static_cast<size_t>(sqlite3_column_bytes(query.get(), 0)));
    return SQLITE_OK;
}

int UserConfig::WriteEntries(std::span<const QvoConfigCache> entries) {
    Statement insert;
    if (const int error = Prepare("INSERT OR REPLACE INTO config VALUES (?, ?)", insert)) return error;
    for (const QvoConfigCache& entry : entries) {
        if (const int error = Bind(insert.get(), 1, entry.m_strKey)) return error;
        if (const int error = Bind(insert.get(), 2, entry.m_strValue)) return error;
        if (const int result = sqlite3_step(insert.get()); result != SQLITE_DONE) return result;
        sqlite3_reset(insert.get());
    }
    return SQLITE_OK;
}

int UserConfig::Open() {
    const std::string folder = DataFolder();
    if (m_database && folder == m_folder) return SQLITE_OK;
    m_database.reset();
    const int error = OpenFile(folder + "/config.db", m_database);
    // Everybody who asks for a setting comes by here: one line has to do.
    if (error && (error != m_lastError || folder != m_folder)) {
        LogStream("qvo_utils", LogStream::Error, __FILE__, __func__, __LINE__)
            << "the user's settings cannot be opened: " << sqlite3_errstr(error);
    }
    m_lastError = error;
    m_folder = folder;
    return error;
}

int UserConfig::OpenFile(const std::string& path, Database& database) {
    // SQLite would let others read it, and gives its companions the rights of the file itself.
    const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return SQLITE_CANTOPEN;
    close(file);

    sqlite3* handle = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX;
    int error = sqlite3_open_v2(path.c_str(), &handle, flags, nullptr);
    Database opened(handle);
    if (!error) error = sqlite3_busy_timeout(handle, kBusyMilliseconds);
    if (!error) error = sqlite3_exec(handle, kPrepareFile, nullptr, nullptr, nullptr);
    if (!error) database = std::move(opened);
    return error;
}

int UserConfig::Prepare(const char* sql, Statement& statement) {
    sqlite3_stmt* prepared = nullptr;
    const int error = sqlite3_prepare_v2(m_database.get(), sql, -1, &prepared, nullptr);
    statement.reset(prepared);
    return error;
}

}  // namespace commonutil
