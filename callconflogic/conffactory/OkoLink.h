#pragma once

#include <cstdint>

#include "oko_confctrl/server_operations.h"

/// The links of conference control, for oko_confctrl_get_link_status.
enum OkoLink : uint32_t { kConfCtrlLink = 0, kMngLink = 1 };

/// Whether the link with this status is connected or being connected.
inline bool IsLinkThere(uint32_t status) {
    return status == kLinkConnected || status == kLinkConnecting || status == kLinkReconnecting;
}
