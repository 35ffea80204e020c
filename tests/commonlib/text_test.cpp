/*
 * Tests the Base64 functions and the helpers for numbers and addresses, mostly with tables of
 * inputs and expected results. The tables concentrate on the edges: padding, overflow by one,
 * broken brackets and the first and last addresses of a range. Each check prints its input on
 * failure, as the rows share one line of code.
 */
#include <arpa/inet.h>
#include <gmock/gmock.h>

#include "oko_commonlib/base64.h"
#include "oko_commonlib/string_helper.h"

namespace {

using namespace std::string_view_literals;

TEST(Base64, TurnsBytesIntoTextAndBack) {
    // The lengths run through all three kinds of padding. The last row needs the sv suffix, since
    // a plain literal would end at its leading zero; its bytes also produce both "+" and "/".
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", ""},
        {"f", "Zg=="},
        {"fo", "Zm8="},
        {"foo", "Zm9v"},
        {"foob", "Zm9vYg=="},
        {"fooba", "Zm9vYmE="},
        {"foobar", "Zm9vYmFy"},
        {"\0\xFF\xFE"sv, "AP/+"},
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(GLX_BASE64Encode(bytes), text);
        EXPECT_EQ(GLX_BASE64Decode(text), bytes) << text;
    }
    const std::string large(100000, '\x5A');
    EXPECT_EQ(GLX_BASE64Decode(GLX_BASE64Encode(large)), large);
    // Line breaks are skipped, but anything else outside the alphabet, wrong padding or text after
    // the padding makes the whole result empty. A caller cannot tell that from the decoding of an
    // empty text.
    EXPECT_EQ(GLX_BASE64Decode("Zm9v\r\nYmFy\n"), "foobar");
    for (const char* text :
         {"Zm9", "Zg", "Zg=", "Z===", "Zm9v!", "Zg==Zm9v", "Zm9v-mFy", "Zm9vYmF-", "=", "Zm\xFFv"}) {
        EXPECT_EQ(GLX_BASE64Decode(text), "") << text;
    }
}

TEST(StringHelper, ReadsNumbers) {
    EXPECT_EQ(StringHelper::StringToInt("-12"), -12);
    EXPECT_EQ(StringHelper::StringToInt("+2147483647"), 2147483647);
    EXPECT_EQ(StringHelper::StringToLLong("9223372036854775807"), INT64_MAX);
    // The whole text has to be a number with at most one sign. The last entry is one more than an
    // int can hold.
    for (const char* text : {"", "+", "-", "+-1", "++1", " 1", "1 ", "1a", "0x1", "2147483648"}) {
        EXPECT_EQ(StringHelper::StringToInt(text), std::nullopt) << text;
    }
}

TEST(StringHelper, SplitsAddressesIntoHostAndPort) {
    // Port 0 stands for a port that is absent or invalid, such as 65536, and is then replaced by
    // the default. Several colons without brackets mean an IPv6 address, so its last group is not
    // taken for a port; brackets are added before a port is appended. In the last row the ":1"
    // belongs to the path.
    const struct {
        const char* address;
        const char* host;
        uint16_t port;
        const char* withPort;
    } cases[] = {
        {"", "", 0, ""},
        {"host", "host", 0, "host:8443"},
        {"host:443", "host", 443, "host:443"},
        {"host:", "host", 0, "host:8443"},
        {"host:no", "host", 0, "host:8443"},
        {"host:65536", "host", 0, "host:8443"},
        {"10.0.0.1:5060", "10.0.0.1", 5060, "10.0.0.1:5060"},
        {"2001:db8::1", "2001:db8::1", 0, "[2001:db8::1]:8443"},
        {"[2001:db8::1]", "2001:db8::1", 0, "[2001:db8::1]:8443"},
        {"[2001:db8::1]:443", "2001:db8::1", 443, "[2001:db8::1]:443"},
        {"[2001:db8::1", "[2001:db8::1", 0, "[2001:db8::1:8443"},
        {"]:1", "]", 1, "]:1"},
        {"https://host:443/path:1", "host", 443, "host:443"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(StringHelper::ParseIpAndPort(c.address), std::pair(std::string(c.host), c.port))
            << c.address;
        EXPECT_EQ(StringHelper::AppendDefaultPort(c.address, 8443), c.withPort) << c.address;
    }
    EXPECT_EQ(StringHelper::Ipv6AddrCheckAndAddBrackets("::1"), "[::1]");
    EXPECT_EQ(StringHelper::Ipv6AddrCheckAndAddBrackets("[::1]"), "[::1]");
    EXPECT_EQ(StringHelper::Ipv6AddrCheckAndAddBrackets("10.0.0.1"), "10.0.0.1");
}

TEST(StringHelper, RecognisesPublicAddresses) {
    const std::pair<const char*, bool> cases[] = {
        {"8.8.8.8", true},     {"10.1.2.3", false},   {"11.0.0.0", true},     {"172.15.255.255", true},
        {"172.16.0.0", false}, {"172.31.0.1", false}, {"172.32.0.0", true},   {"192.168.0.1", false},
        {"192.167.0.1", true}, {"127.0.0.1", false},  {"169.254.1.1", false}, {"100.64.0.1", false},
        {"100.128.0.1", true}, {"0.0.0.0", false},    {"224.0.0.1", false},   {"255.255.255.255", false},
    };
    for (const auto& [address, isPublic] : cases) {
        // inet_addr returns the address in network byte order, which is thus the order the
        // function takes.
        EXPECT_EQ(oko_is_public_ipv4(inet_addr(address)), isPublic) << address;
    }
}

}  // namespace
