#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "told/CallbackToQvosdkHelper.h"

/// How well the networks do, in the engine's opinion. It has one all the time; the application hears of it
/// when it has changed. Each media manager has one. Logic thread only.
class NetworkLevels {
public:
    void TellOwn(uint32_t level);
    void TellWindows(const std::vector<tagQvoWndNetQuality>& windows);

private:
    std::optional<uint32_t> m_own;  // as told, like the next
    std::optional<std::vector<tagQvoWndNetQuality>> m_windows;
};
