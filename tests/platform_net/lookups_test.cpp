// Lookups of names, probes, and the history of conferences.

#include <gmock/gmock.h>
#include <sqlite3.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "oko_dns.h"
#include "oko_nettools.h"
#include "qvo_utils/common_util.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/dns.h"
#include "sim/world.h"
#include "sqlite_plugin.h"
#include "support/temp_folder.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

struct Found {
    // Not 0, so that a lookup counts as successful only after the callback has said so.
    uint32_t result = 99;
    std::vector<uint32_t> families;
};

// Makes the asynchronous lookup look like an ordinary call. The callback writes into a local
// variable, so the activity must have settled before this returns.
Found LookUp(const char* name, uint32_t ipMode) {
    Found found;
    // Has no captures, since it is passed as a plain function pointer; it reaches the result
    // through userData.
    const auto callback = [](uint32_t result, uint32_t, const GlxDnsAddress* addresses, uint32_t count,
                             uint32_t, void* userData) {
        Found& target = *static_cast<Found*>(userData);
        target.result = result;
        for (uint32_t i = 0; i < count; ++i) target.families.push_back(addresses[i].family);
    };
    EXPECT_EQ(GLX_NETB_DnsGetIpByAsynResolve(name, ipMode, 5, callback, &found, 0), 0);
    sim::Settle();
    return found;
}

TEST(Dns, FindsOnlyTheRequestedAddressFamilies) {
    sim::SetAddresses("media.example", {"10.0.0.7", "fd00::7"});
    sim::SetAddresses("nowhere.example", {});
    EXPECT_THAT(LookUp("media.example", 2).families, ElementsAre(0, 1));
    EXPECT_THAT(LookUp("media.example", 0).families, ElementsAre(0));
    EXPECT_NE(LookUp("nowhere.example", 2).result, 0u);
    // This name was not given any addresses above and must be found nevertheless.
    EXPECT_EQ(LookUp("localhost", 0).result, 0u);
    // An empty name is refused by the return value.
    EXPECT_NE(GLX_NETB_DnsGetIpByAsynResolve("", 0, 5, nullptr, nullptr, 0), 0);
}

// Global because the callbacks below have no captures through which they could reach local
// variables.
std::vector<ServerStateDetectResult> g_results;
AnyPortProbeResult g_ports;

TEST(Probes, ReportWhichServersAnswer) {
    sim::Clock::TakeOver();
    ServerStateDetectParam param;
    param.sn = "sn1";
    param.callback = [](const ServerStateDetectResult* result) { g_results.push_back(*result); };
    param.targets = {{.addr = "first", .port = 443}, {.addr = "second", .port = 443}};
    // Repeats the same request and returns its single result. The time is simulated, so nothing is
    // due until the clock is advanced.
    const auto probe = [&] {
        g_results.clear();
        EXPECT_EQ(oko_server_state_detect(param), 0);
        EXPECT_TRUE(g_results.empty()) << "the result must not come before the request has returned";
        sim::Clock::Advance(2s);
        sim::Settle();
        EXPECT_EQ(g_results.size(), 1u);
        return g_results.at(0);
    };
    // Both servers answer at this point, and the one that comes earlier in the targets must be
    // named.
    EXPECT_STREQ(probe().server_uri, "first");
    sim::World::Get().SetReachable("first", false);
    EXPECT_STREQ(probe().server_uri, "second");
    // With a port in the name, only that port goes silent. Port 444 of the same host still
    // answers, which the probe of the ports below relies on.
    sim::World::Get().SetReachable("second:443", false);
    // When no server answers there must still be a report, which says so and carries the sn of the
    // request.
    EXPECT_EQ(probe().server_is_ok, 0u);
    EXPECT_STREQ(g_results[0].sn, "sn1");

    AnyPortProbeParam ports;
    ports.sn = 7;
    ports.callback = [](const AnyPortProbeResult& result) { g_ports = result; };
    ports.items = {{.port = 443, .addr = "second"}, {.port = 444, .addr = "second"}};
    EXPECT_EQ(oko_any_port_detect_new(ports), 0);
    sim::Clock::Advance(2s);
    sim::Settle();
    ASSERT_EQ(g_ports.items.size(), 2u);
    // 0 stands for port 443, which was silenced above, and 1 for port 444, which answers.
    EXPECT_EQ(g_ports.items[0].result, 0);
    EXPECT_EQ(g_ports.items[1].result, 1);
}

// Gives each row as "confId:subject:localRecordFile". The history functions return something other
// than 0 on success, unlike the lookups and probes above.
std::vector<std::string> Query(const OkoHistoryQuery& query) {
    OkoHistoryConf* rows = nullptr;
    uint32_t count = 0;
    EXPECT_NE(oko_sqlite_query_historyconf(query, &rows, &count), 0);
    std::vector<std::string> found;
    for (uint32_t i = 0; i < count; ++i) {
        found.push_back(std::string(rows[i].confId) + ":" + rows[i].subject + ":" + rows[i].localRecordFile);
    }
    // The caller owns the rows and must release them with free(). The texts have been copied
    // before, and null is harmless if there were no rows.
    std::free(rows);
    return found;
}

TEST(History, StoresFindsAndDeletesConferences) {
    sim::Clock::TakeOver();
    OkoHistoryConf conf{};
    std::strcpy(conf.confId, "1");
    // The quote would end the text early in a statement that was put together from strings. The
    // subject must come back unchanged.
    std::strcpy(conf.subject, "O'Hara; DROP TABLE history");
    EXPECT_NE(oko_sqlite_add_historyconf(conf), 0);
    // Gives the two conferences different times, on which the order and the deletion below depend.
    sim::Clock::Advance(1h);
    std::strcpy(conf.confId, "2");
    std::strcpy(conf.subject, "later");
    EXPECT_NE(oko_sqlite_add_historyconf(conf), 0);

    // Serves both for updating and for querying. The update finds the row by the conference id and
    // stores the file name in it; the query goes by the id alone, as the next test shows by
    // finding a row whose file name is still empty.
    OkoHistoryQuery byConf{{{"1", HISTORY_COLUMN_CONF_ID}, {"/a.mp4", HISTORY_COLUMN_LOCAL_RECORD_FILE}},
                           2,
                           HISTORY_MODE_BY_CONF};
    EXPECT_NE(oko_sqlite_update_historyconf(byConf), 0);
    EXPECT_THAT(Query(byConf), ElementsAre("1:O'Hara; DROP TABLE history:/a.mp4"));

    OkoHistoryQuery byTime{{{"0", HISTORY_COLUMN_START_TIME}, {"99999999999999", HISTORY_COLUMN_END_TIME}},
                           2,
                           HISTORY_MODE_BY_TIME};
    // The range covers both conferences, and the newest comes first.
    EXPECT_THAT(Query(byTime), ElementsAre("2:later:", "1:O'Hara; DROP TABLE history:/a.mp4"));

    OkoHistoryConf* rows = nullptr;
    uint32_t count = 0;
    ASSERT_NE(oko_sqlite_query_historyconf(byConf, &rows, &count), 0);
    OkoHistoryCondition older{{}, HISTORY_COLUMN_OLDER_THAN};
    // The limit lies just above the time of the first conference, so that one is older than it,
    // while the second was added an hour later and must remain.
    std::snprintf(older.value, sizeof older.value, "%llu",
                  static_cast<unsigned long long>(rows->recordTime + 1));
    std::free(rows);
    EXPECT_NE(oko_sqlite_delete_historyconf(older), 0);
    EXPECT_THAT(Query(byTime), ElementsAre("2:later:"));
}

/// A client of an earlier version may use the same file. It knows of no accounts, and the rows that it adds
/// may get the ids of those that it has deleted.
TEST(History, ShowsAConferenceOfAnEarlierVersionToAllAccounts) {
    const TempFolder folder;
    commonutil::CommonUtil::getInst().SetUserDataPath(folder.Path());
    // The account stays set after the call, so whatever follows is done for the account that was
    // asked for last.
    const auto queryFor = [](const char* account, const OkoHistoryQuery& query) {
        oko_sqlite_set_history_account(account);
        return Query(query);
    };
    OkoHistoryConf conf{};
    std::strcpy(conf.confId, "1");
    oko_sqlite_set_history_account("anna");
    EXPECT_NE(oko_sqlite_add_historyconf(conf), 0);
    const OkoHistoryQuery byConf{
        {{"1", HISTORY_COLUMN_CONF_ID}, {"/a.mp4", HISTORY_COLUMN_LOCAL_RECORD_FILE}},
        2,
        HISTORY_MODE_BY_CONF};
    EXPECT_THAT(queryFor("anna", byConf), ElementsAre("1::"));
    EXPECT_THAT(queryFor("bert", byConf), IsEmpty());

    sqlite3* earlierVersion = nullptr;
    EXPECT_EQ(sqlite3_open((folder.Path() + "/history.db").c_str(), &earlierVersion), SQLITE_OK);
    // Values without column names must match the number of columns, so this works only while the
    // table has exactly these ten. SQLite chooses the id for NULL, and in the emptied table that
    // may be the id of Anna's deleted row. Her claim to that row must not pass to the new one.
    EXPECT_EQ(sqlite3_exec(
                  earlierVersion,
                  "DELETE FROM history; INSERT INTO history VALUES (NULL, '1', '', '', '', 0, '', '', 0, 0)",
                  nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(earlierVersion);
    EXPECT_THAT(queryFor("anna", byConf), ElementsAre("1::"));
    EXPECT_THAT(queryFor("bert", byConf), ElementsAre("1::"));
    // Done as Bert, the account of the last query. By this the row becomes his, and Anna no longer
    // sees it.
    EXPECT_NE(oko_sqlite_update_historyconf(byConf), 0);
    EXPECT_THAT(queryFor("anna", byConf), IsEmpty()) << "the place of Bert's recording";
    EXPECT_THAT(queryFor("bert", byConf), ElementsAre("1::/a.mp4"));
}

/// Otherwise no conference could be added any more.
TEST(History, StartsEmptyWhenItsFileIsDamaged) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/history.db";
    // The temporary stream is closed at the end of the statement, so the damaged file is complete
    // before the library opens a history in this folder.
    std::ofstream(file) << std::string(4096, 'x');
    commonutil::CommonUtil::getInst().SetUserDataPath(folder.Path());
    OkoHistoryConf conf{};
    std::strcpy(conf.confId, "1");
    EXPECT_NE(oko_sqlite_add_historyconf(conf), 0);
    EXPECT_THAT(Query({{{"1", HISTORY_COLUMN_CONF_ID}}, 1, HISTORY_MODE_BY_CONF}), ElementsAre("1::"));
    // The damaged file is kept under another name instead of being deleted.
    EXPECT_TRUE(std::filesystem::exists(file + ".damaged"));
}

}  // namespace
