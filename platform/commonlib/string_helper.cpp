// Converts texts to numbers, pieces and addresses.

#include "oko_commonlib/string_helper.h"

#include <arpa/inet.h>

#include <algorithm>
#include <charconv>

namespace {

// Turns texts into numbers, pieces and pairs of host and port, and tells public IPv4 addresses
// from others. Numbers go through one strict conversion, which yields nothing unless the whole
// text is a number that fits the type. Ports use it too: a missing or invalid port becomes 0, and
// AppendDefaultPort replaces 0 with the default.
template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
    // from_chars accepts no plus sign, so one is removed. "+-5" keeps its plus and therefore
    // fails.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, failure] = std::from_chars(text.data(), end, number);
    if (failure != std::errc() || stop != end) return std::nullopt;
    return number;
}

}  // namespace

std::vector<std::string> StringHelper::Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    while (!text.empty()) {
        // An empty separator gives the whole text as one piece. With ",", the text "a,,b," gives
        // "a", "" and "b": a separator at the end adds no empty piece.
        const size_t end = separator.empty() ? text.npos : text.find(separator);
        pieces.emplace_back(text.substr(0, end));
        text = end == text.npos ? std::string_view() : text.substr(end + separator.size());
    }
    return pieces;
}

std::optional<int32_t> StringHelper::StringToInt(std::string_view text) {
    return ToNumber<int32_t>(text);
}
std::optional<int64_t> StringHelper::StringToLLong(std::string_view text) {
    return ToNumber<int64_t>(text);
}

std::pair<std::string, uint16_t> StringHelper::ParseIpAndPort(std::string_view address) {
    constexpr std::string_view kSchemeEnd = "://";
    const size_t scheme = address.find(kSchemeEnd);
    if (scheme != address.npos) address.remove_prefix(scheme + kSchemeEnd.size());
    address = address.substr(0, address.find('/'));

    const size_t colon = address.rfind(':');
    const size_t bracket = address.find(']');
    if (address.starts_with('[') && bracket != address.npos) {
        // In "[::1]" the last colon lies inside the brackets, so there is no port. In "[::1]:443"
        // it directly follows them.
        const bool hasPort = colon == bracket + 1;
        return {std::string(address.substr(1, bracket - 1)),
                hasPort ? ToNumber<uint16_t>(address.substr(colon + 1)).value_or(0) : uint16_t{0}};
    }
    // Several colons without brackets mean an IPv6 address such as "::1", which is kept whole and
    // has no port.
    if (colon == address.npos || colon != address.find(':')) return {std::string(address), uint16_t{0}};
    return {std::string(address.substr(0, colon)), ToNumber<uint16_t>(address.substr(colon + 1)).value_or(0)};
}

std::string StringHelper::AppendDefaultPort(std::string_view address, uint16_t defaultPort) {
    const auto [host, port] = ParseIpAndPort(address);
    if (host.empty()) return {};
    return Ipv6AddrCheckAndAddBrackets(host) + ":" + std::to_string(port != 0 ? port : defaultPort);
}

std::string StringHelper::Ipv6AddrCheckAndAddBrackets(const std::string& address) {
    in6_addr binary;
    // inet_pton rejects a text that already has brackets, so they are not added twice.
    return inet_pton(AF_INET6, address.c_str(), &binary) == 1 ? "[" + address + "]" : address;
}

bool oko_is_public_ipv4(uint32_t address) {
    struct Range {
        uint32_t start;
        uint32_t prefix;
    };
    constexpr Range kNonPublicRanges[] = {
        {0x00000000, 8},   // this network
        {0x0A000000, 8},   // private
        {0x64400000, 10},  // behind a provider's address translation
        {0x7F000000, 8},   // this machine
        {0xA9FE0000, 16},  // this link
        {0xAC100000, 12},  // private
        {0xC0A80000, 16},  // private
        {0xE0000000, 3},   // multicast and reserved addresses
    };
    // The argument is in network byte order, the table in host byte order.
    const uint32_t host = ntohl(address);
    return std::none_of(std::begin(kNonPublicRanges), std::end(kNonPublicRanges),
                        [&](const Range& range) { return (host ^ range.start) >> (32 - range.prefix) == 0; });
}
