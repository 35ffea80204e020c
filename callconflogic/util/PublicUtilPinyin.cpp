// PublicUtil: how Chinese names are pronounced, for sorting.

#include <iconv.h>

#include <algorithm>

#include "util/PinyinTable.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint8_t kFirstLead = 0x81;
constexpr uint8_t kFirstTrail = 0x40;
constexpr uint8_t kLastByte = 0xFE;

constexpr bool IsAscii(char c) {
    // char may be signed. Without the cast, bytes from 0x80 up would be negative and would pass as
    // ASCII.
    return static_cast<uint8_t>(c) < 0x80;
}

// Begins with the space and has no gaps, so a character's index is its code minus that of the
// space. FullWidth returns views into this text, which stay valid because it is static.
constexpr std::string_view kAscii =
    " !\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~";

constexpr std::string_view kGreek[] = {"a", "b", "g", "d", "e", "z", "e", "th", "i",  "k",  "l", "m", "n",
                                       "x", "o", "p", "r", "s", "t", "u", "ph", "kh", "ps", "o", ""};

constexpr std::string_view kNumbers[] = {"",   "1",  "2",  "3",  "4",  "5",  "6",  "7",  "8",  "9", "10",
                                         "11", "12", "13", "14", "15", "16", "17", "18", "19", "20"};

/// Successive symbols for numbers. The first stands for 1.
struct NumberRun {
    uint8_t first;
    uint8_t last;
};
// Positions are counted from trail byte 0xA1. The longest runs have 20 symbols, and kNumbers must
// reach as far as the longest run.
constexpr NumberRun kNumberRuns[] = {{0, 9}, {16, 35}, {36, 55}, {56, 65}, {68, 77}, {80, 91}};

std::string_view FullWidth(uint8_t trail) {
    // Full-width characters lie 128 above their ASCII codes: trail 0xC1 gives 0x41, which is "A".
    // Trail bytes below 0x80 end up outside ASCII and are not kept. Other punctuation gives an
    // empty text, so it does not affect sorting.
    const char c = static_cast<char>(trail - 128);
    const bool isLetterOrDigit = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    const bool isKept = isLetterOrDigit || std::string_view("()[]{}").find(c) != std::string_view::npos;
    return isKept ? kAscii.substr(static_cast<size_t>(c - ' '), 1) : std::string_view();
}

std::string_view NumberedSymbol(uint8_t trail) {
    if (trail < 0xA1) return {};
    const int entry = trail - 0xA1;
    for (const NumberRun& run : kNumberRuns) {
        // For example, trail 0xB3 is entry 18. It falls in the run from 16 to 35, so the index is
        // 18 - 16 + 1 = 3 and the result is "3".
        if (entry >= run.first && entry <= run.last) return kNumbers[entry - run.first + 1];
    }
    return {};
}

// Capital letters begin at 0xA1 and small ones at 0xC1, 24 of each. Both use the same table, so
// case makes no difference.
std::string_view GreekLetter(uint8_t trail) {
    if (trail >= 0xA1 && trail <= 0xB8) return kGreek[trail - 0xA1];
    if (trail >= 0xC1 && trail <= 0xD8) return kGreek[trail - 0xC1];
    return {};
}

}  // namespace

// Characters that GBK lacks are left out of the result. If the converter cannot be opened, the
// UTF-8 text comes back unchanged.
std::string PublicUtil::Utf8ToGbk(const std::string& text) {
    if (std::ranges::all_of(text, &IsAscii)) return text;
    const iconv_t converter = iconv_open("GBK", "UTF-8");
    if (converter == reinterpret_cast<iconv_t>(-1)) return text;
    std::string gbk(text.size() + 1, '\0');  // the GBK text is never longer than the UTF-8 text
    char* in = const_cast<char*>(text.data());
    char* out = gbk.data();
    size_t inLeft = text.size();
    size_t outLeft = gbk.size();
    // When iconv fails, it leaves `in` at the character it could not convert and keeps what it has
    // already written. So the loop can skip that character and resume. For a four-byte emoji it
    // steps over the first byte and the three continuation bytes.
    while (inLeft > 0 && iconv(converter, &in, &inLeft, &out, &outLeft) == static_cast<size_t>(-1)) {
        // This character cannot be converted. Go on with the first byte of the next one.
        do {
            ++in;
            --inLeft;
        } while (inLeft > 0 && (*in & 0xC0) == 0x80);
    }
    iconv_close(converter);
    // outLeft is the part of the buffer that was not written, so this cuts off the unused zeros.
    gbk.resize(gbk.size() - outLeft);
    return gbk;
}

std::string_view PublicUtil::GetHzPy(uint8_t lead, uint8_t trail) {
    // These three rows hold symbols and are answered by rule, without the table of readings.
    switch (lead) {
        case 0xA2:
            return NumberedSymbol(trail);
        case 0xA3:
            return FullWidth(trail);
        case 0xA6:
            return GreekLetter(trail);
        default:
            break;
    }
    // Both bytes must be checked before they index the table. The pair 0x81, 0x40 is its first
    // entry.
    if (lead < kFirstLead || lead > kLastByte || trail < kFirstTrail || trail > kLastByte) return {};
    return pinyin::kReadings[pinyin::kReadingOf[lead - kFirstLead][trail - kFirstTrail]];
}

// Blanks are dropped, and the separator follows each remaining character, including the last: "A
// b" with "|" gives "A|b|". A character without a reading still adds its separator.
std::string PublicUtil::GetHzPyString(std::string_view gbk, std::string_view separator) {
    std::string key;
    key.reserve(6 * gbk.size());
    for (size_t at = 0; at < gbk.size(); ++at) {
        const char lead = gbk[at];
        if (lead == ' ' || lead == '\t' || lead == '\r' || lead == '\n') continue;
        if (IsAscii(lead)) {
            key += lead;
        } else {
            // Moves on to the trail byte, so that the loop does not take it for a new character. A
            // lead byte at the very end adds neither a reading nor a separator.
            if (++at == gbk.size()) break;  // half a character at the end
            key += GetHzPy(static_cast<uint8_t>(lead), static_cast<uint8_t>(gbk[at]));
        }
        if (!separator.empty()) key += separator;
    }
    return key;
}
