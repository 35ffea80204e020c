#pragma once

#include <cstdint>

/// The links of conference control, for oko_confctrl_get_link_status.
enum OkoLink : uint32_t { kConfCtrlLink = 0, kMngLink = 1 };
