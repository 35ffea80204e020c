// The disk with the user's settings stops answering, as a home folder on a file server may do.

#include <sqlite3.h>
#include <sys/stat.h>

#include "conffactory/CrashRecord.h"
#include "conffactory/IConfFactory.h"
#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "qvo_utils/private_manager.h"
#include "support/engines.h"
#include "support/hang_guard.h"
#include "util/ConstTables.h"

namespace {

using namespace std::chrono_literals;

std::mutex g_disk;  // locked while the disk does not answer

int WaitForDisk(const char* path, struct stat* info) {
    const std::lock_guard lock(g_disk);
    return stat(path, info);
}

class DeadDisk : public DevicesOnEachEngine {};

/// The record for a rejoin after a crash is written every 15 seconds, and cleared when the user leaves.
TEST_P(DeadDisk, DoesNotKeepTheUserFromMutingAndLeaving) {
    sqlite3_vfs* files = sqlite3_vfs_find(nullptr);
    files->xSetSystemCall(files, "stat", reinterpret_cast<sqlite3_syscall_ptr>(&WaitForDisk));
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    sim::Settle();
    const sim::Conference conf = Enter(GetParam(), {.isOpenMic = 1});
    OutcomesAfter(20s);
    EXPECT_FALSE(IsMuted(conf));
    EXPECT_FALSE(OnLogic(&CrashRecord::Read).value().confUuid.empty());
    {
        const HangGuard guard("the user cannot mute or leave");
        const std::lock_guard deadDisk(g_disk);
        OutcomesAfter(20s);
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        EXPECT_TRUE(IsMuted(conf));
        Leave();
        EXPECT_FALSE(conf.User().IsPresent());
    }
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    std::string confUuid = "unknown";
    commonutil::CommonUtilPrivateManager::getInst().queryConfigInfoByKey(tables::kPublicConfParamConfUuid,
                                                                         confUuid);
    EXPECT_EQ(confUuid, "");
}
ON_EACH_ENGINE(DeadDisk);

}  // namespace
