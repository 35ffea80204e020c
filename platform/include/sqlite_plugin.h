#pragma once

#include <cstdint>

// The history of the conferences in which this computer took part. Any thread may call. Every call waits for
// the database. Unlike in the other libraries, a result of 0 means failure.

struct OkoHistoryConf {
    uint32_t id;
    char confId[32];
    char vmrConferenceId[128];
    char subject[385];
    char startTime[32];
    uint32_t mediaType;
    char scheduserName[256];
    char localRecordFile[512];
    uint64_t recordTime;  ///< when the record was added, ms since 1970; set by the database
    uint32_t reserved1;
};
static_assert(sizeof(OkoHistoryConf) == 1376);

enum : uint32_t {
    HISTORY_COLUMN_CONF_ID = 1,
    HISTORY_COLUMN_OLDER_THAN = 2,  ///< times are decimal texts, ms since 1970
    HISTORY_COLUMN_LOCAL_RECORD_FILE = 3,
    HISTORY_COLUMN_START_TIME = 4,
    HISTORY_COLUMN_END_TIME = 5,
};

struct OkoHistoryCondition {
    char value[1960];
    uint32_t column;
};
static_assert(sizeof(OkoHistoryCondition) == 1964);

enum : uint32_t {
    HISTORY_MODE_BY_CONF = 1,  ///< the conference that the first condition names
    HISTORY_MODE_BY_TIME = 2,  ///< the conferences between the times of the two conditions
};

struct OkoHistoryQuery {
    OkoHistoryCondition conditions[5];
    uint32_t conditionCount;
    uint32_t mode;
};
static_assert(sizeof(OkoHistoryQuery) == 9828);

int oko_sqlite_add_historyconf(const OkoHistoryConf& conf);

/// The caller frees the rows with free(). `rows` is null if nothing was found.
int oko_sqlite_query_historyconf(const OkoHistoryQuery& query, OkoHistoryConf** rows, uint32_t* rowCount);

/// The first condition selects the conference. The second one is the new value of its column.
int oko_sqlite_update_historyconf(const OkoHistoryQuery& query);

int oko_sqlite_delete_historyconf(const OkoHistoryCondition& condition);

/// Sets the account of the user, or none if the text is empty. From then on, a new record belongs to this
/// account, and so does a record of none that is changed. The account finds and changes only its own records
/// and those of none. Until the first call, all records are found and changed.
///
/// Earlier versions of the plug-in lack this function. They show all records to all accounts.
[[gnu::weak]] void oko_sqlite_set_history_account(const char* account);
