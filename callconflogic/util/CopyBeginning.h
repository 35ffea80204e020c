#pragma once

#include <string_view>

#include "util/Copy.h"

/// What fits into so many bytes, up to the end of a character.
inline std::string_view Beginning(std::string_view text, size_t length) {
    if (text.size() <= length) return text;
    while (length > 0 && (text[length] & 0xC0) == 0x80) --length;
    return text.substr(0, length);
}

/// For texts that people read or that only sort them: the beginning of a long one is better than nothing.
template <size_t N, class Text>
void CopyBeginning(char (&to)[N], const Text& from) {
    CopyText(to, Beginning(copying::TextOf(from), N - 1));
}
