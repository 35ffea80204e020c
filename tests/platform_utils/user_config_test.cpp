/*
 * Stores settings through the one configuration manager of the process and reads them back.
 * SetUserDataPath chooses the folder whose config.db is used, so a test can switch folders to
 * separate entries, to reopen a file or to damage one that is closed. The manager has two
 * interfaces over the same entries: one answers with true or false, the other with 0 for success.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

#include "oko_commonlib/log_stream.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/private_manager.h"
#include "support/temp_folder.h"

namespace {

using commonutil::CommonUtil;
using commonutil::QvoConfigCache;

commonutil::CommonUtilPrivateManager& Manager() {
    return commonutil::CommonUtilPrivateManager::getInst();
}

// The text "(none)" tells a missing key from a stored empty value, which comes back as "".
std::string Value(const std::string& key) {
    std::string value;
    return Manager().queryConfigInfoByKey(key, value) ? value : "(none)";
}

TEST(UserConfig, KeepsAnyTextUnderAnyKey) {
    const TempFolder first, second;
    // The quote would end a text inside an SQL statement, so this passes only if keys and values
    // are handled as plain data.
    const std::string hostileText = "x'); DROP TABLE config; --";
    // The length is given because the text would otherwise end at the zero byte, after "a".
    const std::string binary("a\0\xFFz", 4);
    CommonUtil::getInst().SetUserDataPath(first.Path());
    EXPECT_EQ(Value(hostileText), "(none)");
    EXPECT_TRUE(Manager().addConfigInfo(hostileText, hostileText));
    // The second write under the same key replaces the first, so the binary value is the one found
    // later.
    EXPECT_TRUE(Manager().addConfigInfo(hostileText, binary));
    EXPECT_TRUE(Manager().addConfigInfo("empty", ""));

    CommonUtil::getInst().SetUserDataPath(second.Path());
    EXPECT_EQ(Value(hostileText), "(none)");
    CommonUtil::getInst().SetUserDataPath(first.Path());
    EXPECT_EQ(Value(hostileText), binary);
    EXPECT_EQ(Value("empty"), "");
}

TEST(UserConfig, BothInterfacesUseTheSameEntries) {
    const QvoConfigCache entries[] = {{"PublicConfParamConfId", "123"}, {"PublicConfParamPid", "7"}};
    EXPECT_EQ(Manager().BatchAddConfigCache(entries, 2), 0);
    EXPECT_EQ(Value("PublicConfParamPid"), "7");

    QvoConfigCache found;
    // The count goes in as 1, the room in `found`, and comes back as the number of entries found:
    // 1 for a hit, 0 for a miss.
    int32_t count = 1;
    EXPECT_EQ(Manager().QueryConfigCacheByKey("PublicConfParamConfId", &found, &count), 0);
    EXPECT_EQ(found.m_strValue, "123");
    EXPECT_EQ(count, 1);
    EXPECT_NE(Manager().QueryConfigCacheByKey("missing", &found, &count), 0);
    EXPECT_EQ(count, 0);
}

TEST(UserConfig, LogsOneErrorWhenItsFileCannotBeOpened) {
    const TempFolder folder;
    // A folder of that name cannot be opened as a file, whatever rights the user has.
    std::filesystem::create_directory(folder.Path() + "/config.db");
    std::atomic<int> errors{0};
    LogStream::SetSink([&](const LogStream::Record& record) { errors += record.level == LogStream::Error; });
    CommonUtil::getInst().SetUserDataPath(folder.Path());
    QvoConfigCache entry{"key", "value"};
    int32_t count = 1;
    EXPECT_NE(Manager().SingleAddConfigCache(entry), 0);
    EXPECT_NE(Manager().QueryConfigCacheByKey("key", &entry, &count), 0);
    EXPECT_FALSE(Manager().addConfigInfo("key", "value"));
    // The sink refers to the local counter, so it has to go before the test ends. Three calls have
    // failed by now, but one error is logged for them.
    LogStream::SetSink({});
    EXPECT_EQ(errors, 1);

    // The failure must not stick: the next folder works again.
    const TempFolder sound;
    CommonUtil::getInst().SetUserDataPath(sound.Path());
    EXPECT_TRUE(Manager().addConfigInfo("key", "value"));
}

/// Otherwise no setting could be stored any more.
TEST(UserConfig, StartsEmptyWhenItsFileIsDamagedOrMissing) {
    const TempFolder folder, elsewhere;
    const std::string file = folder.Path() + "/config.db";
    const auto use = [](const TempFolder& next) {  // this also closes the last folder's file
        CommonUtil::getInst().SetUserDataPath(next.Path());
        // The answer is not needed. The lookup makes the manager turn to the new folder now and
        // not at some later call.
        Value("");
    };
    // The file is overwritten with junk, cut at 40,000 bytes, spoilt from that offset on, or
    // removed while it is in use. The values alone take 1000 * 100 = 100,000 bytes, so the offset
    // lies within the data.
    const std::function<void()> damages[] = {
        [&] { std::ofstream(file) << std::string(4096, 'x'); },
        [&] { std::filesystem::resize_file(file, 40'000); },
        [&] { std::fstream(file).seekp(40'000) << std::string(4096, 'x'); },
        [&] { use(folder), std::filesystem::remove(file); },
    };
    for (const auto& damage : damages) {
        use(folder);
        for (int i = 0; i < 1000; ++i) Manager().addConfigInfo(std::to_string(i), std::string(100, 'x'));
        use(elsewhere);
        damage();
        use(folder);
        EXPECT_TRUE(Manager().addConfigInfo("key", "value"));
        // Leaving and coming back reopens the file, so the value below comes from the disk and not
        // from memory.
        use(elsewhere);
        use(folder);
        EXPECT_EQ(Value("key"), "value");
        EXPECT_EQ(Value("999"), "(none)");
    }
}

TEST(UserConfig, IsReadableByTheUserAlone) {
    const TempFolder folder;
    CommonUtil::getInst().SetUserDataPath(folder.Path() + "/of/the/user");
    Manager().addConfigInfo("key", "value");
    // Recent writes are in the -wal file of SQLite first, so it needs the same protection as the
    // database. The folders do not exist before and are made by the manager.
    for (const char* path : {"/of/the/user", "/of/the/user/config.db", "/of/the/user/config.db-wal"}) {
        struct stat state {};
        EXPECT_EQ(stat((folder.Path() + path).c_str(), &state), 0) << path;
        // The octal mask holds the rights of the group and of others: 0600 gives 0, but 0644 would
        // give 044.
        EXPECT_EQ(state.st_mode & 077, 0U) << path;
    }
}

TEST(UserConfig, CanBeUsedFromManyThreads) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([key = std::to_string(i)] {
            for (int round = 0; round < 50; ++round) {
                EXPECT_TRUE(Manager().addConfigInfo(key, std::to_string(round)));
                // No other thread writes this key, so the value just stored must be the one that
                // is read.
                EXPECT_EQ(Value(key), std::to_string(round));
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
}

}  // namespace
