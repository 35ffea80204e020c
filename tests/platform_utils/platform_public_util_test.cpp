/*
 * Checks the text utilities: parsing JSON within limits and regardless of the locale, masking,
 * encoding for URLs, and handling lists of addresses. Most tests run through tables of inputs and
 * expected results, which also serve as a description of the rules.
 */
#include "qvo_utils/public_util.h"

#include <gmock/gmock.h>

#include "qvo_utils/private_manager.h"
#include "support/comma_locale.h"

namespace {

using commonutil::PublicUtil;
using testing::ElementsAre;

TEST(PublicUtil, RefusesJsonThatIsTooDeepOrTooLarge) {
    Json::Value value;
    EXPECT_TRUE(PublicUtil::SafeParseJson(R"({"pairId": "7", "list": [1, 2]})", value));
    EXPECT_EQ(value["pairId"], "7");
    // A parser that calls itself for each bracket could use up the stack on this text.
    const std::string deep = std::string(100'000, '[') + std::string(100'000, ']');
    // A valid text of 17 MiB, refused for its size alone.
    const std::string large = "\"" + std::string(17 << 20, 'x') + "\"";
    for (const std::string& text : {std::string(), std::string("{"), std::string("{\"a\":"), deep, large}) {
        // Holds something beforehand, so that the null below proves that a failure clears it.
        value = 1;
        EXPECT_FALSE(PublicUtil::SafeParseJson(text, value));
        EXPECT_TRUE(value.isNull());
    }
}

TEST(PublicUtil, ReadsDecimalNumbersInEachLocale) {
    // With a comma as the decimal sign, the functions of the C library stop at the point and would
    // read "0.5" as 0.
    UseCommaLocale();
    Json::Value value;
    const std::pair<const char*, double> numbers[] = {{"0.5", 0.5},      {"-1.500", -1.5},
                                                      {"12.25e2", 1225}, {"12.5E+1", 125},
                                                      {"12.5e-1", 1.25}, {"1234567", 1234567}};
    for (const auto& [text, number] : numbers) {
        EXPECT_TRUE(PublicUtil::SafeParseJson(text, value)) << text;
        EXPECT_EQ(value.asDouble(), number) << text;
    }
    // Points inside of keys and texts must stay as they are, even after an escaped quote, which
    // does not end the text.
    EXPECT_TRUE(PublicUtil::SafeParseJson(R"({"a \"1.5": "version 1.2.3", "b": [0.5, 0.25]})", value));
    EXPECT_EQ(value["a \"1.5"], "version 1.2.3");
    EXPECT_EQ(value["b"][1], 0.25);
    // Accepting points in every locale must not make malformed numbers acceptable.
    for (const char* text : {"1.5e", "[1.5.5]", "[.5]"})
        EXPECT_FALSE(PublicUtil::SafeParseJson(text, value)) << text;
}

TEST(PublicUtil, MasksTheMiddleOfAText) {
    // Up to three characters are all hidden. From four on the first is shown, from six on the last
    // as well, and 14 show two in front and three at the end. Characters count, not bytes: the
    // four Chinese ones take 12 bytes and give one character and three stars. The emoji counts as
    // two, so with "abcd" the length is 6.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"123", "***"},
        {"1234", "1***"},
        {"12345", "1****"},
        {"123456", "1****6"},
        {"1234567890123", "1***********3"},
        {"12345678901234", "12*********234"},
        {"\xE5\xBC\xA0\xE4\xB8\x89\xE6\x9D\x8E\xE5\x9B\x9B", "\xE5\xBC\xA0***"},
        {"\xF0\x9F\x98\x80"
         "abcd",
         "*****d"},  // the first character is two halves, of which one may be shown
        {"a\xE5", "**"},
    };
    for (const auto& [text, masked] : cases) EXPECT_EQ(PublicUtil::FilterSensitiveWord(text), masked) << text;
}

TEST(PublicUtil, EncodesForUrls) {
    // A blank becomes %20 and not a plus sign, and each of the two bytes of the umlaut is encoded
    // by itself.
    EXPECT_EQ(PublicUtil::urlEncode("https://a.b/c d?\xC3\xA4=~1"),
              "https%3A%2F%2Fa.b%2Fc%20d%3F%C3%A4%3D~1");
}

TEST(AddressList, IsSplitIntoAddresses) {
    auto& manager = commonutil::CommonUtilPrivateManager::getInst();
    // Both separators count, blanks are removed and empty entries dropped. Colons do not separate,
    // as they belong to ports and IPv6 addresses.
    EXPECT_THAT(manager.ParseIPList(" 192.0.2.1:443; 192.0.2.2,;2001:db8::1;"),
                ElementsAre("192.0.2.1:443", "192.0.2.2", "2001:db8::1"));
    EXPECT_THAT(manager.ParseIPList(""), ElementsAre());
}

TEST(AddressList, KeepsAddressesOfTheMediaServersIpVersion) {
    // Each case has the list, the server's address and the list afterwards. If no address would
    // remain, as in the third case, or the server's address is empty, the list stays unchanged.
    const std::array<const char*, 3> cases[] = {
        {"192.0.2.1;2001:db8::1;192.0.2.2", "192.0.2.9", "192.0.2.1;192.0.2.2"},
        {"192.0.2.1;2001:db8::1;192.0.2.2", "2001:db8::9", "2001:db8::1"},
        {"192.0.2.1", "2001:db8::9", "192.0.2.1"},
        {"192.0.2.1", "", "192.0.2.1"},
    };
    for (const auto& [list, server, expected] : cases) {
        char field[256];
        // The method changes the list in place and so needs a copy that it can write to.
        snprintf(field, sizeof field, "%s", list);
        commonutil::CommonUtilPrivateManager::getInst().CheckSbcAddressByMrcIp(field, server, sizeof field);
        EXPECT_STREQ(field, expected);
    }
}

}  // namespace
