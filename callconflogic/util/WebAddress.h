#pragma once

#include <algorithm>
#include <string_view>

/// For addresses that a server sends and the application opens. Returns the address if it begins with
/// "https://", and otherwise an empty text: another address, such as that of a local file, could do harm.
inline std::string_view WebAddressOnly(std::string_view address) {
    constexpr std::string_view kScheme = "https://";
    const auto isSame = [](char given, char wanted) { return (given | 0x20) == (wanted | 0x20); };
    const bool isWeb = std::ranges::equal(address.substr(0, kScheme.size()), kScheme, isSame);
    return isWeb ? address : std::string_view();
}
