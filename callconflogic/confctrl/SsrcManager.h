#pragma once

#include "qvo/capi/display_records.h"

/// Stores the windows in which a mobile device shows remote videos, as the application sets them. On a
/// computer the library does not need them. Logic thread only.
class SsrcManager {
public:
    static void SetMobileSsrcConfig(const tagQvoMobileRemoteViewHandleInfo& info) { s_mobileConfig = info; }

private:
    static inline tagQvoMobileRemoteViewHandleInfo s_mobileConfig{};
};
