#include "util/Secret.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

#include "oko_commonlib/log_stream.h"

namespace {

constexpr std::string_view kSecret = "correct horse battery staple";

thread_local bool t_isWatching = false;
thread_local int t_leaks = 0;

}  // namespace

// These operators replace those of the program, and look for the secret in all memory that is freed. If `new`
// is inlined, the compiler sees malloc, and warns that `delete` does not match it.
[[gnu::noinline]] void* operator new(size_t size) {
    if (void* memory = malloc(size > 0 ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    free(memory);
}
void operator delete(void* memory, size_t size) noexcept {
    if (t_isWatching &&
        std::string_view(static_cast<char*>(memory), size).find(kSecret) != std::string_view::npos) {
        ++t_leaks;
    }
    free(memory);
}

namespace {

template <class T>
concept CanBeLogged = requires(LogStream& log, const T& value) {
    log << value;
};
static_assert(CanBeLogged<std::string> && !CanBeLogged<SecretText> && !CanBeLogged<WipedRecord<int>>);

struct Login {
    char user[16];
    char password[64];
};

TEST(Secret, IsWipedFromFreedMemory) {
    t_isWatching = true;
    { const std::string plain(kSecret); }
    EXPECT_EQ(std::exchange(t_leaks, 0), 1);  // this shows that a leak is noticed
    {
        std::string plain(kSecret);
        SecretText text = SecretText::Take(std::move(plain));
        SecretText copy = text;
        const SecretText moved = std::move(copy);
        EXPECT_TRUE(copy.empty());
        EXPECT_EQ(moved, kSecret);
        text = SecretText("another");
        EXPECT_FALSE(text == moved);
        const auto login = std::make_unique<WipedRecord<Login>>();
        kSecret.copy((*login)->password, kSecret.size());
    }
    t_isWatching = false;
    EXPECT_EQ(t_leaks, 0);
}

}  // namespace
