#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "told/CallbackToQvosdkHelper.h"

/// The quality of the networks, as the engine rates it. The engine does so all the time; numbered
/// notifications are only sent for changes. Each media manager has one object. Logic thread only.
class NetworkLevels {
public:
    void TellOwn(uint32_t level);
    void TellWindows(const std::vector<tagQvoWndNetQuality>& windows);

private:
    std::optional<uint32_t> m_own;  // as last reported, like m_windows
    std::optional<std::vector<tagQvoWndNetQuality>> m_windows;
};
