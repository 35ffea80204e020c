#include <gmock/gmock.h>

#include "qvo_utils/common_util.h"
#include "support/temp_folder.h"

/// Asked by the leak sanitizer. The font library keeps what it has found until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\n";
}

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const TempFolder userData;  // no test reads or writes the settings of whoever runs it
    commonutil::CommonUtil::getInst().SetUserDataPath(userData.Path());
    return RUN_ALL_TESTS();
}
