/* An application in plain C. It includes the whole C API, and checks that the records have the same sizes as
 * in the library. */

#include <stdio.h>

#include "qvo/capi.h"

/* The library checks the same sizes in C++, next to each record. */
_Static_assert(sizeof(tagQvoConfInitParam) == 13416, "initialisation record");
_Static_assert(sizeof(tagQvoDeviceInfo) == 804, "device record");
_Static_assert(sizeof(tagQvoRtcDialogStreamInfo) == 38360, "stream record");
_Static_assert(sizeof(tagQvoOneKeyEnterConfParamEx) == 240, "join record");
_Static_assert(sizeof(tagCPU_LEVEL) == 4, "enums");
_Static_assert(sizeof(tagCameraStartErrorType) == 4, "the values of a notification");

int main(void) {
    qvo_conf_update_block_time(5000);
    qvo_start_block_timer(100000000); /* switches the watchdog off */
    puts("called from C");
    return 0;
}
