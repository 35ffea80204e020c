#include "utils/sqlite_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>

#include "oko_commonlib/log_stream.h"

namespace commonutil {
namespace {

// Another process may be writing. This time is short, because the caller has to wait.
constexpr int kBusyMilliseconds = 200;

// If the machine crashes, the latest entries may be lost, but the file stays intact. No write waits for the
// disk.
constexpr char kJournalSettings[] = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;";

}  // namespace

int SqliteFile::Open(const std::string& path, const char* prepare) {
    const int error = TryOpen(path, prepare);
    if (error != SQLITE_NOTADB && error != SQLITE_CORRUPT) return error;
    LogStream("qvo_utils", LogStream::Error, __FILE__, __func__, __LINE__)
        << path.substr(path.rfind('/') + 1) << " is damaged, and begins anew";
    // The file itself comes last. As soon as it is renamed, another process may make a new one, with its own
    // companion files.
    for (const char* companion : {"-wal", "-shm"}) std::remove((path + companion).c_str());
    std::rename(path.c_str(), (path + ".damaged").c_str());
    return TryOpen(path, prepare);
}

bool SqliteFile::IsOpen() const {
    int hasMoved = 0;
    if (m_database) sqlite3_file_control(m_database.get(), nullptr, SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return m_database && !hasMoved;
}

int SqliteFile::TryOpen(const std::string& path, const char* prepare) {
    // SQLite itself would let other accounts read the file. Its companion files get the same rights as this
    // file.
    const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return SQLITE_CANTOPEN;
    close(file);

    sqlite3* handle = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX;
    int error = sqlite3_open_v2(path.c_str(), &handle, flags, nullptr);
    m_database.reset(handle);
    if (!error) error = sqlite3_busy_timeout(handle, kBusyMilliseconds);
    if (!error) error = Execute(kJournalSettings);
    if (!error) error = Execute(prepare);
    if (!error) error = Check();
    if (error) m_database.reset();
    return error;
}

/// Finds damage at once. Otherwise it would be found each time when a damaged entry is read.
int SqliteFile::Check() {
    Statement check;
    if (const int error = Prepare("PRAGMA quick_check(1)", check)) return error;
    const int result = sqlite3_step(check.get());
    if (result != SQLITE_ROW) return result;
    return ColumnText(check, 0) == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
}

int SqliteFile::Prepare(const char* sql, Statement& statement) {
    sqlite3_stmt* prepared = nullptr;
    const int error = sqlite3_prepare_v2(m_database.get(), sql, -1, &prepared, nullptr);
    statement.reset(prepared);
    return error;
}

bool CopyDatabase(const std::string& from, const std::string& to) {
    SqliteFile source;
    Statement copy;
    return source.Open(from, "") == SQLITE_OK && source.Prepare("VACUUM INTO ?", copy) == SQLITE_OK &&
           Bind(copy, 1, to) == SQLITE_OK && sqlite3_step(copy.get()) == SQLITE_DONE;
}

int Bind(const Statement& statement, int index, std::string_view text) {
    return sqlite3_bind_text64(statement.get(), index, text.empty() ? "" : text.data(), text.size(),
                               SQLITE_STATIC, SQLITE_UTF8);
}

std::string_view ColumnText(const Statement& statement, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement.get(), column));
    return text ? std::string_view(text, static_cast<size_t>(sqlite3_column_bytes(statement.get(), column)))
                : std::string_view();
}

}  // namespace commonutil
