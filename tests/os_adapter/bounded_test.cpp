/*
 * Checks the bounded copy, append, format and fill functions at the limits of their target. A
 * table holds one call per row with its expected result and text, and one test runs each row on
 * fresh memory with guard bytes on both sides. The rows fix a common rule: a refused call leaves
 * an empty text if the target size is usable, and leaves the target untouched if that size is 0 or
 * a negative number turned unsigned. A second test covers null targets.
 */
#include "bounded.h"

#include <gtest/gtest.h>

#include <cerrno>
#include <cstdint>
#include <cstring>
#include <functional>
#include <string>

namespace {

constexpr size_t kSize = 8;
// The largest size_t, which is what a negative length becomes when converted. As a target size it
// must give EINVAL, as a count ERANGE.
constexpr size_t kNegative = static_cast<size_t>(-1);

/// Each case starts with "ab" in a target of 8 bytes, between guard bytes.
struct Case {
    const char* name;
    std::function<int(char*)> call;
    // 0 or an errno value; for sprintf_s the number of characters written without the final zero,
    // or -1.
    int result;
    // What the target holds afterwards, up to its first zero.
    std::string text;
};

// The final zero counts towards the 8 bytes, so seven characters fit and eight give ERANGE.
// Appending "12345" to "ab" makes seven, "123456" makes eight. A strncpy_s count above the length
// of the source is fine, since copying ends with the source. With size 2, "ab" fills the target
// and its zero lies outside, so strcat_s finds no end and answers EINVAL.
const Case kCases[] = {
    {"copy", [](char* t) { return strcpy_s(t, kSize, "1234567"); }, 0, "1234567"},
    {"copy nothing", [](char* t) { return strcpy_s(t, kSize, ""); }, 0, ""},
    {"copy too much", [](char* t) { return strcpy_s(t, kSize, "12345678"); }, ERANGE, ""},
    {"copy null", [](char* t) { return strcpy_s(t, kSize, nullptr); }, EINVAL, ""},
    {"copy to size 0", [](char* t) { return strcpy_s(t, 0, "1"); }, EINVAL, "ab"},
    {"copy to a negative size", [](char* t) { return strcpy_s(t, kNegative, "1"); }, EINVAL, "ab"},
    {"copy to itself", [](char* t) { return strcpy_s(t, kSize, t); }, 0, "ab"},
    {"copy a part", [](char* t) { return strncpy_s(t, kSize, "123456789", 7); }, 0, "1234567"},
    {"copy a part that is too long", [](char* t) { return strncpy_s(t, kSize, "123456789", 8); }, ERANGE, ""},
    {"copy more than there is", [](char* t) { return strncpy_s(t, kSize, "123", 100); }, 0, "123"},
    {"append", [](char* t) { return strcat_s(t, kSize, "12345"); }, 0, "ab12345"},
    {"append too much", [](char* t) { return strcat_s(t, kSize, "123456"); }, ERANGE, ""},
    {"append null", [](char* t) { return strcat_s(t, kSize, nullptr); }, EINVAL, ""},
    {"append to a text without end", [](char* t) { return strcat_s(t, 2, "1"); }, EINVAL, ""},
    {"format", [](char* t) { return sprintf_s(t, kSize, "%s|%u", "1234", 56u); }, 7, "1234|56"},
    {"format too much", [](char* t) { return sprintf_s(t, kSize, "%s|%u", "1234", 567u); }, -1, ""},
    {"format to size 0", [](char* t) { return sprintf_s(t, 0, "%d", 1); }, -1, "ab"},
    {"copy bytes", [](char* t) { return memcpy_s(t, kSize, "1234567", kSize); }, 0, "1234567"},
    {"copy too many bytes", [](char* t) { return memcpy_s(t, kSize, "12345678", 9); }, ERANGE, ""},
    {"copy a negative count", [](char* t) { return memcpy_s(t, kSize, "1", kNegative); }, ERANGE, ""},
    {"copy bytes of null", [](char* t) { return memcpy_s(t, kSize, nullptr, 1); }, EINVAL, ""},
    {"copy no bytes of null", [](char* t) { return memcpy_s(t, kSize, nullptr, 0); }, 0, "ab"},
    {"set", [](char* t) { return memset_s(t, kSize, 'x', 1); }, 0, "xb"},
    {"set too much", [](char* t) { return memset_s(t, kSize, 0, 100); }, ERANGE, ""},
};

TEST(Bounded, WritesWhatFitsAndNothingElse) {
    for (const Case& item : kCases) {
        SCOPED_TRACE(item.name);
        char memory[3 * kSize];
        std::memset(memory, '#', sizeof memory);
        // The middle third is the target; the thirds before and after it are the guards.
        char* const target = memory + kSize;
        std::strcpy(target, "ab");
        EXPECT_EQ(item.call(target), item.result);
        // This compares text only, so bytes behind the first zero are not checked.
        EXPECT_EQ(target, item.text);
        EXPECT_EQ(std::string(memory, kSize), "########");
        EXPECT_EQ(std::string(target + kSize, kSize), "########");
    }
}

TEST(Bounded, RefusesANullTarget) {
    // The size of 1 is valid in these calls, so the null pointer alone must cause the refusal.
    EXPECT_EQ(memcpy_s(nullptr, 1, "", 1), EINVAL);
    EXPECT_EQ(memset_s(nullptr, 1, 0, 1), EINVAL);
    EXPECT_EQ(strcpy_s(nullptr, 1, ""), EINVAL);
    EXPECT_EQ(strcat_s(nullptr, 1, ""), EINVAL);
    EXPECT_EQ(sprintf_s(nullptr, 1, "%d", 1), -1);
}

}  // namespace
