#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Small questions about texts and network addresses. Any thread.
class StringHelper {
public:
    /// The pieces between the separators; a separator at the very end adds no empty piece.
    static std::vector<std::string> Split(std::string_view text, std::string_view separator);

    /// A decimal number with an optional sign. Nothing for any other text, or one out of range.
    static std::optional<int32_t> StringToInt(std::string_view text);
    static std::optional<int64_t> StringToLLong(std::string_view text);

    /// Takes "host", "host:port", "[v6]:port" or a bare IPv6 address apart, with or without a scheme before
    /// and a path behind. The host comes without brackets; the port is 0 when there is none.
    static std::pair<std::string, uint16_t> ParseIpAndPort(std::string_view address);
    /// "host:port" of such an address, with the default where it has no port. Empty without a host.
    static std::string AppendDefaultPort(std::string_view address, uint16_t defaultPort);
    /// An IPv6 address in brackets, as it stands before a port; any other text as it is.
    static std::string Ipv6AddrCheckAndAddBrackets(const std::string& address);
};

/// For an address as VESK_InetAddr gives it. One that cannot be reached over the internet is not public.
bool oko_is_public_ipv4(uint32_t address);
