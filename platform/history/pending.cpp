#include "sqlite_plugin.h"

#include "pending.h"

// Calls that are not built yet fail, which here is 0.

// clang-format off
QVO_PENDING int oko_sqlite_add_historyconf(const OkoHistoryConf&) { return 0; }
QVO_PENDING int oko_sqlite_query_historyconf(const OkoHistoryQuery&, OkoHistoryConf**, uint32_t*) { return 0; }
QVO_PENDING int oko_sqlite_update_historyconf(const OkoHistoryQuery&) { return 0; }
QVO_PENDING int oko_sqlite_delete_historyconf(const OkoHistoryCondition&) { return 0; }
