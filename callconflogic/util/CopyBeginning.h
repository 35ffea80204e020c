#pragma once

#include <string_view>

#include "util/Copy.h"

/// Returns the beginning of the text that fits into `length` bytes. No character is cut in two.
inline std::string_view Beginning(std::string_view text, size_t length) {
    if (text.size() <= length) return text;
    while (length > 0 && (text[length] & 0xC0) == 0x80) --length;
    return text.substr(0, length);
}

/// Copies as much of a text as fits. For texts that are only read or used for sorting, where the beginning of
/// a long text is better than an empty one.
template <size_t N, class Text>
void CopyBeginning(char (&to)[N], const Text& from) {
    CopyText(to, Beginning(copying::TextOf(from), N - 1));
}
