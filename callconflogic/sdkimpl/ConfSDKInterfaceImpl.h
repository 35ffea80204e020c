#pragma once

#include "qvo/capi/init_records.h"
#include "qvo/result_codes.h"

/// What the application's requests do, one static operation each. Logic thread only; nothing here waits: an outcome that
/// takes time arrives later as an event.
class ConfSDKInterfaceImpl {
public:
    static int SetInitParam(const tagQvoConfInitParam* initParam);
    static int Uninit();
    static int SetPlatformType(const tagQvoConfInitParam* initParam);
};
