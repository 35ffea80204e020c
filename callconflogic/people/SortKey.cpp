#include "people/SortKey.h"

#include <algorithm>
#include <string_view>

#include "util/PublicUtil.h"

namespace {

/// The Latin letters from U+00C0 on without their marks. A space is no letter.
constexpr std::string_view kLatin =
    "aaaaaaaceeeeiiiidnooooo ouuuuytsaaaaaaaceeeeiiiidnooooo ouuuuyty"
    "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkkllllllllllnnnnnnnnnoooooooorrrrrr"
    "ssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs"
    "bbbb  occdddddeeeffgg iikkl mnnoooooppy  ssttttuuuvyyzzzzzz    w    dddlllnnnaaiioouuuuuuu"
    "uuueaaaaaaggggkkoooozzjdddgghwnnaaaaooaaaaeeeeiiiioooorrrruuuussttyyhhndoozzaaeeooooooooyy"
    "lnt dqaccltsz  buveejj qrryy";
static_assert(kLatin.size() == 0x250 - 0xC0);

/// The same from U+1E00 on, for example the letters of Vietnamese.
constexpr std::string_view kMoreLatin =
    "aabbbbbbccddddddddddeeeeeeeeeeffgghhhhhhhhhhiiiikkkkkkllllllllmmmmmmnnnnnnnnoooooooopppprr"
    "rrrrrrssssssssssttttttttuuuuuuuuuuvvvvwwwwwwwwwwxxxxyyzzzzzzhtwyassssdaaaaaaaaaaaaaaaaaaaa"
    "aaaaeeeeeeeeeeeeeeeeiiiioooooooooooooooooooooooouuuuuuuuuuuuuuyyyyyyyyllllyy";
static_assert(kMoreLatin.size() == 0x1F00 - 0x1E00);

/// Greek letters with accents, which GBK does not have, and the same letters without.
constexpr std::u32string_view kAccentedGreek = U"ΆΈΉΊΌΎΏΐΪΫάέήίΰϊϋόύώ";
constexpr std::u32string_view kPlainGreek = U"ΑΕΗΙΟΥΩιΙΥαεηιυιυουω";
static_assert(kAccentedGreek.size() == kPlainGreek.size());

/// The letters as which the Cyrillic letters from U+0450 on are sorted.
constexpr std::u32string_view kCyrillic = U"еедгезиийлнткиуч";
static_assert(kCyrillic.size() == 0x460 - 0x450);

std::string Utf8OfTwoBytes(uint32_t letter) {
    return {static_cast<char>(0xC0 | letter >> 6), static_cast<char>(0x80 | (letter & 0x3F))};
}

/// The sort key of a letter for which GBK has no reading, or an empty text for any other character. A Latin
/// letter loses its marks, a Cyrillic capital becomes a small letter, and a letter of another script stays as
/// it is.
std::string KeyOfLetter(std::string_view utf8) {
    const auto bits = [&](size_t i) { return static_cast<uint32_t>(utf8[i] & 0x3F); };
    if (utf8.size() == 2) {
        uint32_t letter = (bits(0) & 0x1F) << 6 | bits(1);
        if (letter >= 0xC0 && letter < 0x250) return {kLatin[letter - 0xC0]};
        const size_t greek = kAccentedGreek.find(letter);
        if (greek != kAccentedGreek.npos) {
            return PublicUtil::GetHzPyString(PublicUtil::Utf8ToGbk(Utf8OfTwoBytes(kPlainGreek[greek])));
        }
        if (letter < 0x400) return {};
        if (letter < 0x430) letter += letter < 0x410 ? 0x50 : 0x20;
        if (letter >= 0x450 && letter < 0x460) letter = kCyrillic[letter - 0x450];
        return Utf8OfTwoBytes(letter);
    }
    if (utf8.size() != 3) return {};
    const uint32_t letter = (bits(0) & 0xF) << 12 | bits(1) << 6 | bits(2);
    if (letter >= 0x1E00 && letter < 0x1F00) return {kMoreLatin[letter - 0x1E00]};
    const bool isOtherScript = (letter >= 0x800 && letter < 0x1E00) ||
                               (letter >= 0x3040 && letter < 0x3100) || (letter >= 0xAC00 && letter < 0xD7A4);
    return std::string(isOtherScript ? utf8 : "");
}

}  // namespace

std::string SortKeyOf(const std::string& name) {
    std::string key;
    size_t done = 0;
    const auto addReadingsUntil = [&](size_t end) {
        key += PublicUtil::GetHzPyString(PublicUtil::Utf8ToGbk(name.substr(done, end - done)));
    };
    for (size_t at = 0, next; at < name.size(); at = next) {
        for (next = at + 1; next < name.size() && (name[next] & 0xC0) == 0x80;) ++next;
        const std::string letter = KeyOfLetter(std::string_view(name).substr(at, next - at));
        if (letter.empty()) continue;
        addReadingsUntil(at);
        key += letter;
        done = next;
    }
    addReadingsUntil(name.size());
    std::ranges::transform(key, key.begin(),
                           [](char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; });
    return key;
}
