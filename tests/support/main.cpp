#include <gmock/gmock.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "process/ConfShareFollower.h"
#include "process/MediaFollower.h"
#include "qvo_utils/common_util.h"
#include "sim/misuse.h"
#include "support/temp_folder.h"
#include "util/UserDisk.h"

// The sanitizers ask for these lists. The font libraries keep memory until the process ends. Like the C
// library's tzset, they use locks that the sanitizers cannot see.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\n";
}
extern "C" const char* __tsan_default_suppressions() {
    return "called_from_lib:libfontconfig.so\n"
           "called_from_lib:libpango-1.0.so\n"
           "called_from_lib:libpangoft2-1.0.so\n"
           "called_from_lib:libpangocairo-1.0.so\n"
           "called_from_lib:libcairo.so\n"
           "called_from_lib:libglib-2.0.so\n"
           "called_from_lib:libgobject-2.0.so\n"
           "race:tzset_internal\n";
}

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const TempFolder userData;  // keeps tests away from the settings of the developer who runs them
    commonutil::CommonUtil::getInst().SetUserDataPath(userData.Path());
    sim::SetMisuseListener(
        [](const std::string& what) { ADD_FAILURE() << "Misuse of a stand-in: " << what; });
    ConnectMediaFollower();  // for tests that do not start the library
    ConnectShareFollower();
    const int result = RUN_ALL_TESTS();
    UserDisk::WaitUntilDone();  // before its folder is removed
    sim::SetMisuseListener(nullptr);
    // While a thread ends, the leak check takes its memory for lost. So the logic thread has to end first.
    if (MsgMainThreadMgr::IsStopped()) MsgMainThreadMgr::GetInstance().WaitForEnd();
    return result;
}
