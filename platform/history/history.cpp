// The history of conferences: one table in a file in the user's data folder.

#include <cstdlib>
#include <cstring>
#include <optional>

#include "commonlib/log.h"
#include "oko_os_adapter/vesk.h"
#include "sqlite_plugin.h"
#include "utils/data_folder.h"
#include "utils/sqlite_file.h"

namespace {

using commonutil::ColumnText;
using commonutil::Statement;

// Keeps a record of conferences in an SQLite file and, in a second table, the account that a row
// belongs to. The functions at the end check the caller's conditions and pass them to one shared
// History object. Its prepared statements go through Run, which takes the lock, opens the file if
// needed and lets a callback bind and step the statement. Change wraps writes of two statements in
// a transaction. The account that was set last limits what is queried or updated, but not what is
// deleted.
constexpr int kFailed = 0;
// Success is not 0, so that results of Run can be joined with && inside Change.
constexpr int kDone = 1;

// AddRow writes and ReadRow reads the columns of history by position, so their order must stay as
// it is.
constexpr char kTable[] =
    "CREATE TABLE IF NOT EXISTS history (id INTEGER PRIMARY KEY, conf_id TEXT, vmr_conference_id TEXT, "
    "subject TEXT, "
    "start_time TEXT, media_type INTEGER, scheduser_name TEXT, local_record_file TEXT, record_time INTEGER, "
    "reserved1 INTEGER);"
    "CREATE INDEX IF NOT EXISTS by_conf ON history (conf_id);"
    "CREATE INDEX IF NOT EXISTS by_time ON history (record_time);"
    // Not a column, because older clients use the same file: they add rows without naming the columns. They
    // also delete rows, and the next row may get the same id.
    "CREATE TABLE IF NOT EXISTS accounts (history_id INTEGER PRIMARY KEY, account TEXT NOT NULL);"
    "CREATE TRIGGER IF NOT EXISTS forget_account AFTER DELETE ON history BEGIN "
    "DELETE FROM accounts WHERE history_id = old.id; END;";

// The left join keeps rows without an account. For the account "a", rows of "a" and rows of nobody
// match, but not those of "b". A null ?3 turns this filter off. Both ends of the time range are
// included.
constexpr char kByTime[] =
    "SELECT history.* FROM history LEFT JOIN accounts ON history_id = id "
    "WHERE record_time BETWEEN ?1 AND ?2 AND (?3 IS NULL OR ifnull(account, ?3) = ?3) "
    "ORDER BY record_time DESC";
// The number ?2 is skipped so that the account is parameter 3 in both queries, and Query binds it
// in one place.
constexpr char kByConf[] =
    "SELECT history.* FROM history LEFT JOIN accounts ON history_id = id "
    "WHERE conf_id = ?1 AND (?3 IS NULL OR ifnull(account, ?3) = ?3) ORDER BY record_time DESC";
// Has to follow the insert directly, on the same connection, to get the right id. With a null or
// empty account the condition is not true: no row is added, and the statement still succeeds.
constexpr char kSetAccountOfNewRow[] = "INSERT INTO accounts SELECT last_insert_rowid(), ?1 WHERE ?1 <> ''";
/// For the rows of a conference that belong to no account.
constexpr char kSetAccount[] =
    "INSERT OR IGNORE INTO accounts SELECT id, ?1 FROM history WHERE conf_id = ?2 AND ?1 <> ''";
// The parameters are numbered as in kSetAccount. A null account reaches all rows of the
// conference, an empty one just the rows that belong to nobody.
constexpr char kSetFile[] =
    "UPDATE history SET local_record_file = ?3 WHERE conf_id = ?2 AND "
    "(?1 IS NULL OR ifnull((SELECT account FROM accounts WHERE history_id = id), '') = ?1)";

// Stops at the end of the array if there is no closing zero. The result points into the field and
// must not outlive it.
template <size_t N>
std::string_view Text(const char (&field)[N]) {
    return {field, strnlen(field, N)};
}
// A text that does not fit with its closing zero leaves the field empty instead of cut off: with N
// = 8, 7 characters are stored, but 8 are not.
template <size_t N>
void Put(char (&field)[N], std::string_view text) {
    std::memset(field, 0, N);
    if (text.size() < N) text.copy(field, text.size());
}
// The copy adds the closing zero that strtoll needs. A text that does not begin with a number
// gives 0, and one that is too large gives the nearest limit of the type.
int64_t Number(const OkoHistoryCondition& condition) {
    return std::strtoll(std::string(Text(condition.value)).c_str(), nullptr, 10);
}

/// The table of the history, with its lock.
class History {
public:
    // The object is never destroyed, so it can still be used while the application exits.
    static History& Get() {
        static History& history = *new History;
        return history;
    }

    // An empty account is not the same as a missing one: queries then find just the rows that
    // belong to nobody.
    void SetAccount(const char* account) {
        const std::lock_guard guard(m_lock);
        m_account = account;
    }

    int Add(const OkoHistoryConf& conf) {
        // Both inserts are in one transaction, so a row is never kept if storing its account
        // failed.
        return Change([&] { return AddRow(conf) && Run(kSetAccountOfNewRow, {m_account}); });
    }

    int Query(const OkoHistoryQuery& query, std::vector<OkoHistoryConf>& rows) {
        const bool isByTime = query.mode == HISTORY_MODE_BY_TIME;
        // Conditions are taken by position: the first and last time, or the conference id.
        if (query.conditionCount < (isByTime ? 2u : 1u)) return kFailed;
        return Run(isByTime ? kByTime : kByConf, [&](Statement& select) {
            if (isByTime) {
                sqlite3_bind_int64(select.get(), 1, Number(query.conditions[0]));
                sqlite3_bind_int64(select.get(), 2, Number(query.conditions[1]));
            } else {
                Bind(select, 1, Text(query.conditions[0].value));
            }
            // A missing account stays unbound, which SQLite treats as null, so rows of all
            // accounts are found.
            Bind(select, 3, m_account);
            int result = 0;
            while ((result = sqlite3_step(select.get())) == SQLITE_ROW) rows.push_back(ReadRow(select));
            // Any other result is an error in the middle of reading. Rows read before it are
            // already in the vector, so the caller has to discard them.
            return result == SQLITE_DONE;
        });
    }

    /// The rows that get the file belong to the account from then on. Otherwise the next account would see
    /// it.
    int SetRecordFile(std::string_view confId, std::string_view file) {
        // The order matters: rows of nobody are first given to the account, so that the update
        // then finds them. If a conference has rows of "a", of nobody and of "b", the account "a"
        // sets the file in the first two. A conference without rows also counts as done.
        return Change([&] {
            return Run(kSetAccount, {m_account, confId}) && Run(kSetFile, {m_account, confId, file});
        });
    }

    int DeleteOlderThan(int64_t time) {
        // Rows of all accounts are deleted, and the trigger removes their entries in accounts. A
        // row with exactly this time stays.
        return Run("DELETE FROM history WHERE record_time < ?", [&](Statement& erase) {
            sqlite3_bind_int64(erase.get(), 1, time);
            return sqlite3_step(erase.get()) == SQLITE_DONE;
        });
    }

private:
    int AddRow(const OkoHistoryConf& conf) {
        // The null id lets SQLite choose one. The nine parameters follow the order of the columns.
        return Run("INSERT INTO history VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, ?, ?)", [&](Statement& insert) {
            Bind(insert, 1, Text(conf.confId));
            Bind(insert, 2, Text(conf.vmrConferenceId));
            Bind(insert, 3, Text(conf.subject));
            Bind(insert, 4, Text(conf.startTime));
            sqlite3_bind_int64(insert.get(), 5, conf.mediaType);
            Bind(insert, 6, Text(conf.scheduserName));
            Bind(insert, 7, Text(conf.localRecordFile));
            // The time of adding is stored; a recordTime given by the caller is not read.
            sqlite3_bind_int64(insert.get(), 8, static_cast<int64_t>(VESK_GetSystemTime()));
            sqlite3_bind_int64(insert.get(), 9, conf.reserved1);
            return sqlite3_step(insert.get()) == SQLITE_DONE;
        });
    }

    /// Makes all of these changes or none.
    template <class Work>
    int Change(Work work) {
        // Held until the transaction ends, so that no statement of another thread gets into it.
        // Run locks again inside, which is why the mutex is recursive.
        const std::lock_guard guard(m_lock);
        // IMMEDIATE takes the write lock at once, so a file that is busy with another writer is
        // noticed before any work is done.
        if (!Open() || m_database.Execute("BEGIN IMMEDIATE") != SQLITE_OK) return kFailed;
        const bool isDone = work() && m_database.Execute("COMMIT") == SQLITE_OK;
        // Needed after a failed COMMIT too, because that can leave the transaction open, and the
        // next BEGIN would then fail.
        if (!isDone) m_database.Execute("ROLLBACK");
        return isDone ? kDone : kFailed;
    }

    using OptionalText = std::optional<std::string_view>;

    /// A missing text is null.
    static void Bind(const Statement& statement, int index, OptionalText text) {
        if (text) commonutil::Bind(statement, index, *text);
    }

    int Run(const char* sql, std::initializer_list<OptionalText> texts) {
        return Run(sql, [&](Statement& change) {
            int index = 0;
            for (const OptionalText text : texts) Bind(change, ++index, text);
            return sqlite3_step(change.get()) == SQLITE_DONE;
        });
    }

    template <class Work>
    int Run(const char* sql, Work work) {
        const std::lock_guard guard(m_lock);
        // Declared after the guard, so it is destroyed while the lock is still held.
        Statement statement;
        if (!Open() || m_database.Prepare(sql, statement) != SQLITE_OK) return kFailed;
        return work(statement) ? kDone : kFailed;
    }

    bool Open() {
        const std::string folder = commonutil::DataFolder();
        // The folder is compared at each use, so the history moves to another file when the data
        // folder changes.
        if (m_database.IsOpen() && folder == m_folder) return true;
        m_folder = folder;
        const int error = m_database.Open(folder + "/history.db", kTable);
        if (error) PLATFORM_LOG(Error) << "the history cannot be opened: " << sqlite3_errstr(error);
        return !error;
    }

    static OkoHistoryConf ReadRow(const Statement& select) {
        OkoHistoryConf row{};
        row.id = static_cast<uint32_t>(sqlite3_column_int64(select.get(), 0));
        Put(row.confId, ColumnText(select, 1));
        Put(row.vmrConferenceId, ColumnText(select, 2));
        Put(row.subject, ColumnText(select, 3));
        Put(row.startTime, ColumnText(select, 4));
        row.mediaType = static_cast<uint32_t>(sqlite3_column_int64(select.get(), 5));
        Put(row.scheduserName, ColumnText(select, 6));
        Put(row.localRecordFile, ColumnText(select, 7));
        row.recordTime = static_cast<uint64_t>(sqlite3_column_int64(select.get(), 8));
        row.reserved1 = static_cast<uint32_t>(sqlite3_column_int64(select.get(), 9));
        return row;
    }

    std::recursive_mutex m_lock;
    commonutil::SqliteFile m_database;
    std::string m_folder;
    std::optional<std::string> m_account;  // missing until the client has named one
};

}  // namespace

int oko_sqlite_add_historyconf(const OkoHistoryConf& conf) {
    return History::Get().Add(conf);
}

int oko_sqlite_query_historyconf(const OkoHistoryQuery& query, OkoHistoryConf** rows, uint32_t* rowCount) {
    // The outputs are cleared before the query, so a failure or an empty result leaves null and 0.
    if (!rows || !rowCount) return kFailed;
    *rows = nullptr;
    *rowCount = 0;
    std::vector<OkoHistoryConf> found;
    if (History::Get().Query(query, found) == kFailed) return kFailed;
    if (found.empty()) return kDone;
    *rows = static_cast<OkoHistoryConf*>(std::malloc(found.size() * sizeof(OkoHistoryConf)));
    if (!*rows) return kFailed;
    // The array comes from malloc, so whoever receives it has to release it with free.
    std::memcpy(*rows, found.data(), found.size() * sizeof(OkoHistoryConf));
    *rowCount = static_cast<uint32_t>(found.size());
    return kDone;
}

int oko_sqlite_update_historyconf(const OkoHistoryQuery& query) {
    // The one update supported: the conference id first, then the file. Another order is refused.
    const bool isRecordFile = query.conditionCount == 2 &&
                              query.conditions[0].column == HISTORY_COLUMN_CONF_ID &&
                              query.conditions[1].column == HISTORY_COLUMN_LOCAL_RECORD_FILE;
    if (!isRecordFile) return kFailed;
    return History::Get().SetRecordFile(Text(query.conditions[0].value), Text(query.conditions[1].value));
}

int oko_sqlite_delete_historyconf(const OkoHistoryCondition& condition) {
    if (condition.column != HISTORY_COLUMN_OLDER_THAN) return kFailed;
    return History::Get().DeleteOlderThan(Number(condition));
}

void oko_sqlite_set_history_account(const char* account) {
    // Until the first call, queries and updates reach the rows of all accounts.
    History::Get().SetAccount(account);
}
