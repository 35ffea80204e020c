// Copies that never write beyond their target.

#include "bounded.h"

#include <cerrno>
#include <cstdarg>
#include <cstdint>
#include <cstdio>
#include <cstring>

namespace {

/// A size above PTRDIFF_MAX comes from a negative number, and is invalid.
bool IsValidTarget(const void* target, size_t size) {
    return target && size > 0 && size <= PTRDIFF_MAX;
}

/// Writes `length` characters and a terminating zero to position `at`. If they do not fit, empties the
/// target.
int WriteAt(char* target, size_t targetSize, size_t at, const char* text, size_t length) {
    if (length >= targetSize - at) {
        target[0] = 0;
        return ERANGE;
    }
    std::memmove(target + at, text, length);
    target[at + length] = 0;
    return 0;
}

}  // namespace

int memcpy_s(void* target, size_t targetSize, const void* source, size_t size) {
    if (!IsValidTarget(target, targetSize)) return EINVAL;
    if (size == 0) return 0;
    if (source && size <= targetSize) {
        std::memmove(target, source, size);
        return 0;
    }
    std::memset(target, 0, targetSize);
    return source ? ERANGE : EINVAL;
}

int memset_s(void* target, size_t targetSize, int value, size_t size) {
    if (!IsValidTarget(target, targetSize)) return EINVAL;
    const bool fits = size <= targetSize;
    std::memset(target, value, fits ? size : targetSize);
    asm volatile(""
                 :
                 : "r"(target)
                 : "memory");  // the compiler must not leave out the memset, although a wiped secret is never
                               // read again
    return fits ? 0 : ERANGE;
}

int strcpy_s(char* target, size_t targetSize, const char* source) {
    return strncpy_s(target, targetSize, source, SIZE_MAX);
}

int strncpy_s(char* target, size_t targetSize, const char* source, size_t count) {
    if (!IsValidTarget(target, targetSize)) return EINVAL;
    if (!source) {
        target[0] = 0;
        return EINVAL;
    }
    // It is enough to look at as many characters as could fit.
    return WriteAt(target, targetSize, 0, source, strnlen(source, count < targetSize ? count : targetSize));
}

int strcat_s(char* target, size_t targetSize, const char* source) {
    if (!IsValidTarget(target, targetSize)) return EINVAL;
    const size_t end = strnlen(target, targetSize);
    if (!source || end == targetSize) {
        target[0] = 0;
        return EINVAL;
    }
    return WriteAt(target, targetSize, end, source, strnlen(source, targetSize - end));
}

int sprintf_s(char* target, size_t targetSize, const char* format, ...) {
    if (!IsValidTarget(target, targetSize)) return -1;
    int length = -1;
    if (format) {
        va_list arguments;
        va_start(arguments, format);
        length = std::vsnprintf(target, targetSize, format, arguments);
        va_end(arguments);
    }
    if (length >= 0 && static_cast<size_t>(length) < targetSize) return length;
    target[0] = 0;
    return -1;
}
