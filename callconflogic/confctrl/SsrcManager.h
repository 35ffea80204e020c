#pragma once

#include "qvo/capi/display_records.h"

/// The windows in which a mobile device shows remote videos: kept as the application sets them. Computers
/// choose by themselves. Logic thread only.
class SsrcManager {
public:
    static void SetMobileSsrcConfig(const tagQvoMobileRemoteViewHandleInfo& info) { s_mobileConfig = info; }

private:
    static inline tagQvoMobileRemoteViewHandleInfo s_mobileConfig{};
};
