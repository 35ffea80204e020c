// The disk with the user's settings stops answering, as a home folder on a file server may do.

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include "confctrl/record/LocalRecorder.h"
#include "conffactory/CrashRecord.h"
#include "conffactory/IConfFactory.h"
#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "qvo/service/conf_mgr.h"
#include "qvo_utils/private_manager.h"
#include "support/engines.h"
#include "support/hang_guard.h"
#include "util/ConstTables.h"

namespace {

using namespace std::chrono_literals;

// WaitForDisk needs this lock for a moment, so a test that holds it leaves SQLite stuck in stat on
// whichever thread asked, until the test's scope ends.
std::mutex g_disk;                // locked while the disk does not answer
std::atomic<int> g_refusals = 0;  // the next so many writes fail

// Has the signature of stat, because SQLite casts the pointer in its table back to that type
// before it calls. The real stat runs under the lock, so callers also pass one at a time.
int WaitForDisk(const char* path, struct stat* info) {
    const std::lock_guard lock(g_disk);
    return stat(path, info);
}

// A refusal looks like a failed pwrite: -1 with errno set. SQLite turns ENOSPC into SQLITE_FULL.
// With g_refusals at 2, two writes fail, the count reaches 0 and the third goes to the file.
ssize_t WriteToDisk(int file, const void* data, size_t size, off_t place) {
    if (g_refusals == 0) return pwrite(file, data, size, place);
    --g_refusals;
    errno = ENOSPC;
    return -1;
}

class DeadDisk : public DevicesOnEachEngine {
protected:
    DeadDisk() {
        // nullptr picks SQLite's default VFS. The replacements go into SQLite's own table of
        // system calls, so other code in the process still reaches the disk directly. They stay in
        // place for the tests that follow; setting them again changes nothing.
        sqlite3_vfs* files = sqlite3_vfs_find(nullptr);
        files->xSetSystemCall(files, "stat", reinterpret_cast<sqlite3_syscall_ptr>(&WaitForDisk));
        files->xSetSystemCall(files, "pwrite64", reinterpret_cast<sqlite3_syscall_ptr>(&WriteToDisk));
    }
};

/// The record for a rejoin after a crash is written every 15 seconds, and cleared when the user leaves.
TEST_P(DeadDisk, DoesNotKeepTheUserFromMutingAndLeaving) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    sim::Settle();
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    // 20 seconds span a whole period of 15, so a record has been written by now. The check two
    // lines down makes sure of that; without it, the empty value at the end would prove nothing.
    OutcomesAfter(20s);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_FALSE(OnLogic(&CrashRecord::Read).value().confUuid.empty());
    {
        // Built before the lock and therefore destroyed after it, so the guard still watches while
        // the lock is released.
        const HangGuard guard("the user cannot mute or leave");
        const std::lock_guard deadDisk(g_disk);
        // Lets another periodic write fall due while stat is blocked, so that muting and leaving
        // happen with disk work already waiting.
        OutcomesAfter(20s);
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        EXPECT_TRUE(IsMuted(conf));
        Leave();
        EXPECT_FALSE(conf.User().IsPresent());
    }
    // The disk answers again here, since the lock ended with the block. Only after the library has
    // ended is the stored value read, so a clearing that was held up must have been done by then.
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    // A start value other than the expected one: a query that finds nothing and leaves the string
    // alone fails the test.
    std::string confUuid = "unknown";
    commonutil::CommonUtilPrivateManager::getInst().queryConfigInfoByKey(tables::kPublicConfParamConfUuid,
                                                                         confUuid);
    EXPECT_EQ(confUuid, "");
}

// Turns a report into a short text to compare. An error gives "no answer" without touching the
// list; one conference with a recording gives "1 recorded"; an empty list gives "0", and its
// confInfo is not read. Only the first conference is checked for a recording.
struct HistoryReader : QVOSDK::IQvoPrivateConfMgrResultCallback {
    void OnQueryLocalHistoryConflistResult(tagSDKERR result, const char*,
                                           const QVOSDK::tagHistoryConfListInfo* list) override {
        history = result ? "no answer" : std::to_string(list->confSize);
        if (!result && list->confSize > 0 && list->confInfo->isHasLocalRecordFile) history += " recorded";
    }
    std::string history;
};

/// The history is written with the first list of participants, and with the end of a recording.
TEST_P(DeadDisk, GetsTheHistoryWhenItAnswersAgain) {
    static HistoryReader reader;  // the library may report until it ends
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->SetPrivateConfMgrResultCallback(&reader);
    const auto ask = [&] {
        // Tells a missing report from a failed one. The text is returned right after the query, so
        // the report has to arrive before the query returns.
        reader.history = "no report";
        // UINT64_MAX / 2 is 2^63 - 1, the largest number that still fits the signed 64-bit
        // integers of SQLite.
        qvo_conf_query_local_history_conflist(0, UINT64_MAX / 2);
        return reader.history;
    };
    std::optional<ClientLogin> login;
    const auto logIn = [&](const char* user) {
        // emplace destroys the login of the previous user before it builds the next, so two never
        // exist at once.
        login.emplace(ClientAccount{.userId = user, .mediaEngine = static_cast<uint32_t>(GetParam())});
        login->LogIn();
        sim::Settle();
    };
    const auto logOut = [&] {
        login->LogOut();
        OutcomesAfter(3s);
    };
    const TempFolder recordings;
    EXPECT_EQ(qvo_set_local_record_path(recordings.Path().c_str()), 0);
    sim::AddSettler([] { LocalRecorder::WaitForFiles(false); });
    logIn("olivia");
    EXPECT_EQ(ask(), "0");
    {
        const HangGuard guard("the user cannot mute or leave");
        const std::lock_guard deadDisk(g_disk);
        const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
        // Recording is expected to start on one engine only, which is why the last check of this
        // test expects "recorded" there and a plain "1" on the other.
        EXPECT_EQ(qvo_conf_start_local_record() == 0, isNmx);
        OutcomesAfter(2s);
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        EXPECT_TRUE(IsMuted(conf));
        // The query must come back with an error while the disk is blocked, instead of waiting for
        // it.
        EXPECT_EQ(ask(), "no answer");
        Leave();
        EXPECT_FALSE(conf.User().IsPresent());
        logOut();
    }
    // What was held up belongs to olivia. Another user logs in first, to show that the late entry
    // does not land in the wrong history.
    logIn("peter");
    EXPECT_EQ(ask(), "0");
    logOut();
    logIn("olivia");
    EXPECT_EQ(ask(), isNmx ? "1 recorded" : "1");
}

/// Another client may hold the file for a moment, or the disk may be full until the user removes something.
TEST_P(DeadDisk, GetsWhatItHasRefused) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    sim::Settle();
    const auto countVisits = [](const sim::Conference& conf) {
        // Neither 0 nor 1, so a query that does not set the count cannot pass for a right answer.
        uint32_t visits = 7;
        OnLogic([&] { GetConfFactory()->QueryLocalHistoryConfCount(conf.Id().c_str(), &visits); });
        return visits;
    };
    // Set before entering, so that the writes made on the way in are refused. The count of 0
    // confirms that nothing got through.
    g_refusals = 1000;
    sim::Conference conf = Enter(GetParam());
    EXPECT_EQ(countVisits(conf), 0u);
    g_refusals = 0;
    conf.Join({.name = "Quinn"});
    OutcomesAfter(20s);
    // Exactly 1: the refused visit has been stored after all, and not twice.
    EXPECT_EQ(countVisits(conf), 1u);

    EXPECT_FALSE(OnLogic(&CrashRecord::Read).value().confUuid.empty());
    // Two writes fail while the user leaves. The record must be empty nonetheless, and the final
    // check that g_refusals is 0 shows that both refusals were really met.
    g_refusals = 2;
    Leave();
    EXPECT_EQ(OnLogic(&CrashRecord::Read).value().confUuid, "") << "the next start would offer a rejoin";
    EXPECT_EQ(g_refusals, 0);
}

ON_EACH_ENGINE(DeadDisk);

}  // namespace
