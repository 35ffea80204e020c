// Masks names in the log, so that only their ends stay readable.

#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include "oko_commonlib/log_stream.h"

namespace {

/// How much of a text stays readable at its ends, in units of UTF-16.
struct Readable {
    size_t head;
    size_t tail;
};

constexpr Readable ReadableOf(size_t length) {
    if (length < 4) return {0, 0};
    if (length < 6) return {1, 0};
    if (length < 14) return {1, 1};
    return {2, 3};
}

/// Calls `visit(bytes, units)` for each character. If a character is not valid UTF-8, `bytes` is empty.
template <class Visit>
void ForEachCharacter(std::string_view text, Visit visit) {
    const auto size = static_cast<int32_t>(text.size());
    for (int32_t at = 0; at < size;) {
        const int32_t start = at;
        UChar32 character = 0;
        U8_NEXT(text.data(), at, size, character);
        if (character < 0) {
            visit(std::string_view(), size_t{1});
        } else {
            visit(text.substr(start, at - start), static_cast<size_t>(U16_LENGTH(character)));
        }
    }
}

}  // namespace

std::string LogStream::FilterWord(std::string_view text) {
    size_t length = 0;
    ForEachCharacter(text, [&](std::string_view, size_t units) { length += units; });
    const Readable readable = ReadableOf(length);

    std::string masked;
    masked.reserve(text.size());
    size_t start = 0;
    ForEachCharacter(text, [&](std::string_view bytes, size_t units) {
        const bool isReadable = start + units <= readable.head || start >= length - readable.tail;
        if (isReadable && !bytes.empty()) {
            masked += bytes;
        } else {
            masked.append(units, '*');
        }
        start += units;
    });
    return masked;
}
