// Network addresses and names.

#include <arpa/inet.h>
#include <strings.h>

#include <algorithm>

#include "oko_os_adapter/vesk.h"

namespace {

// A dot at the end is not accounted for: "example.com." leaves an empty last label, which IsLabel
// refuses.
constexpr size_t kMaxHostName = 253;
constexpr size_t kMaxLabel = 63;

constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kLabelLetters = "-_0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

bool IsLabel(std::string_view text) {
    return !text.empty() && text.size() <= kMaxLabel && text.find_first_not_of(kLabelLetters) == text.npos;
}

}  // namespace

bool VESK_IsIpv4(const std::string& address) {
    in_addr binary;
    return inet_pton(AF_INET, address.c_str(), &binary) == 1;
}

bool VESK_IsIpv6(const std::string& address) {
    in6_addr binary;
    return inet_pton(AF_INET6, address.c_str(), &binary) == 1;
}

bool VESK_IsDomain(std::string_view name) {
    if (name.size() > kMaxHostName) return false;
    for (size_t dot; (dot = name.find('.')) != name.npos; name.remove_prefix(dot + 1)) {
        if (!IsLabel(name.substr(0, dot))) return false;
    }
    // If the last label has only digits, the text is an address, valid or not.
    return IsLabel(name) && name.find_first_not_of(kDigits) != name.npos;
}

// The result is in network byte order, as inet_pton stores it, not in the order of the machine's
// integers.
uint32_t VESK_InetAddr(const std::string& address) {
    in_addr binary;
    return inet_pton(AF_INET, address.c_str(), &binary) == 1 ? binary.s_addr : VESK_NO_ADDRESS;
}

// The buffer has room for the longest IPv6 text, so IPv4 fits too. A null address or a family that
// inet_ntop does not know gives an empty text.
std::string VESK_Inet_Ntop(int family, const void* address) {
    char text[INET6_ADDRSTRLEN];
    return address && inet_ntop(family, address, text, sizeof text) ? text : "";
}

// The views need not end with a zero, so only the common length is compared. If that part is
// equal, the shorter text comes first: "abc" against "ABCD" gives -1.
int VESK_StriCmp(std::string_view one, std::string_view other) {
    const int order = strncasecmp(one.data(), other.data(), std::min(one.size(), other.size()));
    if (order != 0) return order < 0 ? -1 : 1;
    return one.size() == other.size() ? 0 : one.size() < other.size() ? -1 : 1;
}
