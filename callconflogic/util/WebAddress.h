#pragma once

#include <algorithm>
#include <string_view>

/// Addresses that servers send and the application opens: anything but a page of the web, such as a local
/// file, could do harm there. Empty for those.
inline std::string_view WebAddressOnly(std::string_view address) {
    constexpr std::string_view kScheme = "https://";
    const auto isSame = [](char given, char wanted) { return (given | 0x20) == (wanted | 0x20); };
    const bool isWeb = std::ranges::equal(address.substr(0, kScheme.size()), kScheme, isSame);
    return isWeb ? address : std::string_view();
}
