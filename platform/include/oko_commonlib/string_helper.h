#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Functions for texts and network addresses. Any thread.
class StringHelper {
public:
    /// Returns the pieces between the separators. A separator at the very end adds no empty piece.
    static std::vector<std::string> Split(std::string_view text, std::string_view separator);

    /// Reads a decimal number with an optional sign. Returns nothing for any other text, or if the number is
    /// out of range.
    static std::optional<int32_t> StringToInt(std::string_view text);
    static std::optional<int64_t> StringToLLong(std::string_view text);

    /// Splits "host", "host:port", "[v6]:port" or a bare IPv6 address. A scheme before it and a path after it
    /// are ignored. The host is returned without brackets. The port is 0 if there is none.
    static std::pair<std::string, uint16_t> ParseIpAndPort(std::string_view address);
    /// Returns "host:port" for such an address, with the default port if it has none. Empty if there is no
    /// host.
    static std::string AppendDefaultPort(std::string_view address, uint16_t defaultPort);
    /// Puts an IPv6 address in brackets, so that a port can follow. Returns any other text unchanged.
    static std::string Ipv6AddrCheckAndAddBrackets(const std::string& address);
};

/// Whether an address, as VESK_InetAddr returns it, can be reached over the internet.
bool oko_is_public_ipv4(uint32_t address);
