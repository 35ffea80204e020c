/*
 * Checks how the utilities find the folder of a module, keep the device GUID, report pings and
 * delete old logs. Modules and logs are tested with the real loader and real files, pings with
 * simulated answers. A ping is started first, and its report may be read only after the activity
 * has settled.
 */
#include "qvo_utils/common_util.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <cstring>
#include <fstream>

#include "oko_commonlib/log_stream.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/private_manager.h"
#include "sim/activity.h"
#include "sim/ping.h"
#include "support/crypt_library.h"
#include "support/temp_folder.h"

namespace {

namespace fs = std::filesystem;

using commonutil::CommonUtil;
using testing::ElementsAre;

TEST(CommonUtil, FindsTheFolderOfAModule) {
    const fs::path own = fs::read_symlink("/proc/self/exe").parent_path();
    // The literal lies in the memory of the program itself, so its address leads to the program's
    // folder.
    EXPECT_EQ(CommonUtil::GetModulePath("a text of this program"), own);
    const fs::path library = CommonUtil::GetModulePath(reinterpret_cast<const void*>(&CommonUtil::getInst));
    EXPECT_TRUE(fs::exists(library)) << library;
    const int onTheStack = 0;
    // An address on the stack belongs to no module, for which the result is empty.
    EXPECT_EQ(CommonUtil::GetModulePath(&onTheStack), "");
}

TEST(CommonUtil, FindsTheFolderOfAModuleLoadedByARelativePath) {
    const fs::path library = fs::canonical(CryptLibrary());
    // The library is loaded as "./name", and then the current folder changes. A path worked out
    // from that name afterwards would point into "/", so the expected folder shows that the place
    // was really found.
    fs::current_path(library.parent_path());
    void* const loaded = dlopen(("./" + library.filename().string()).c_str(), RTLD_NOW);
    ASSERT_TRUE(loaded) << dlerror();
    fs::current_path("/");
    EXPECT_EQ(CommonUtil::GetModulePath(dlsym(loaded, "Leave")), library.parent_path());
}

TEST(CommonUtil, KeepsTheDeviceGuid) {
    CommonUtil::getInst().SetDeviceGuid("guid");
    // The GUID needs 5 bytes with its zero. With a size of 4 the call must fail and empty the
    // buffer, so that neither the old text nor a part of the GUID remains.
    char buffer[5] = "old";
    EXPECT_NE(CommonUtil::getInst().GetDeviceGuid(buffer, 4), 0);
    EXPECT_STREQ(buffer, "");
    EXPECT_EQ(CommonUtil::getInst().GetDeviceGuid(buffer, 5), 0);
    EXPECT_STREQ(buffer, "guid");
}

// Turns each result into a line of text. The manager holds a pointer to this object, so it must
// live until the pings are over.
class PingReport : public commonutil::QvoPingCallBack {
public:
    void OnPingResult(uint32_t scene, const commonutil::tagQvoPingResult* results, uint32_t count) override {
        for (uint32_t i = 0; i < count; ++i) {
            lines.push_back(std::to_string(scene) + " " + results[i].address + " lost " +
                            std::to_string(results[i].lostCount) + "/" +
                            std::to_string(results[i].sentCount) + ", ms " +
                            std::to_string(results[i].delay));
        }
    }
    std::vector<std::string> lines;
};

TEST(Ping, ReportsEveryTargetOnce) {
    // Of 5 pings, 40 percent are 2 lost ones. With 100 percent lost there is no time to report,
    // and the delay must be 0.
    sim::SetPingAnswer("far", {.delay = 300, .lossPercent = 40});
    sim::SetPingAnswer("gone", {.lossPercent = 100});
    const commonutil::tagQvoPingParam targets[] = {{0, "far", 5, 4000, 1200, 0},
                                                   {1, "gone", 5, 4000, 1200, 0}};
    PingReport report;
    auto& manager = commonutil::CommonUtilPrivateManager::getInst();
    EXPECT_EQ(manager.StartPingAddr(targets, 2, 5, &report), 0);
    EXPECT_NE(manager.StartPingAddr(nullptr, 2, 5, &report), 0);
    sim::Settle();
    EXPECT_THAT(report.lines, ElementsAre("5 far lost 2/5, ms 300", "5 gone lost 5/5, ms 0"));
}

/// The application and other programs may keep their own logs in the same folder.
TEST(LogBusiness, DeletesOnlyOldLogsOfTheLibrary) {
    const TempFolder folder;
    ASSERT_TRUE(LogStream::SetFolder(folder.Path()));
    for (const char* module : {"native_sdk", "qvo_utils", "other"})
        LogStream(module, LogStream::Error, "a.cpp", "Act", 1) << "x";
    LogStream::SetFolder("");
    // The copies have the contents of a real log and differ in their names alone: a number before
    // ".log" still marks a log of the library, another ending or another first part does not.
    fs::copy_file(folder.Path() + "/native_sdk.log", folder.Path() + "/native_sdk.2.log");
    fs::copy_file(folder.Path() + "/native_sdk.log", folder.Path() + "/native_sdk.txt");
    fs::copy_file(folder.Path() + "/native_sdk.log", folder.Path() + "/copy.log");
    // Looks much like a log line, but comes from another program and must survive although it is
    // old.
    std::ofstream(folder.Path() + "/client.log") << "2026-01-02 03:04:05 4711 INFO client started\n";
    std::ofstream(folder.Path() + "/empty.log");
    // A folder must be left alone even if its name ends like that of a log.
    fs::create_directory(folder.Path() + "/folder.log");
    // The times of last access and last change, both set to the start of 1970.
    const timespec longAgo[] = {{0, 0}, {0, 0}};
    for (const auto& file : fs::directory_iterator(folder.Path())) {
        // This log keeps its present time and so shows that a recent log of the library is not
        // deleted.
        if (file.path().filename() != "qvo_utils.log") utimensat(AT_FDCWD, file.path().c_str(), longAgo, 0);
    }
    commonutil::LogBusiness::DeleteOldVersionLogFiles(folder.Path());
    EXPECT_FALSE(fs::exists(folder.Path() + "/native_sdk.log"));
    EXPECT_FALSE(fs::exists(folder.Path() + "/native_sdk.2.log"));
    for (const char* name : {"qvo_utils.log", "native_sdk.txt", "copy.log", "client.log", "other.log",
                             "empty.log", "folder.log"}) {
        EXPECT_TRUE(fs::exists(folder.Path() + "/" + name)) << name;
    }
    // A folder that does not exist must be passed over without an exception.
    commonutil::LogBusiness::DeleteOldVersionLogFiles(folder.Path() + "/missing");
}

}  // namespace
