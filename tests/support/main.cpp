#include <gmock/gmock.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "process/ConfShareFollower.h"
#include "process/MediaFollower.h"
#include "qvo_utils/common_util.h"
#include "sim/misuse.h"
#include "support/temp_folder.h"

// Asked by the sanitizers. The font libraries keep what they have found until the process ends, and lock in
// ways that cannot be seen from outside.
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
           "called_from_lib:libgobject-2.0.so\n";
}

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const TempFolder userData;  // no test reads or writes the settings of whoever runs it
    commonutil::CommonUtil::getInst().SetUserDataPath(userData.Path());
    sim::SetMisuseListener(
        [](const std::string& what) { ADD_FAILURE() << "Misuse of a stand-in: " << what; });
    ConnectMediaFollower();  // for tests without the start of the library
    ConnectShareFollower();
    const int result = RUN_ALL_TESTS();
    sim::SetMisuseListener(nullptr);
    // What a thread keeps for itself looks lost while it ends.
    if (MsgMainThreadMgr::IsStopped()) MsgMainThreadMgr::GetInstance().WaitForEnd();
    return result;
}
