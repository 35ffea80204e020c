// Threads, the processor, the desktop, and random numbers.

#include <pthread.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <mutex>

#include "oko_os_adapter/vesk.h"

namespace {

// Linux allows 16 bytes including the terminating zero. pthread_setname_np refuses a longer name
// instead of cutting it, so VESK_PthreadSetName cuts it first.
constexpr size_t kMaxThreadName = 15;

constexpr int kWeakestLevel = 9;
constexpr uint32_t kCoresOfNextLevels[] = {2, 4, 8};

// Guards g_desktop. It is read and written as a whole under this lock, so that a reader never gets
// a mix of old and new values.
std::mutex g_desktopMutex;
VESK_DESKTOP g_desktop{1920, 1080, 96, 96};

}  // namespace

uint64_t VESK_GetTID() {
    return static_cast<uint64_t>(gettid());
}

int VESK_PthreadSetName(const char* name) {
    if (!name) return EINVAL;
    return pthread_setname_np(pthread_self(), std::string(name).substr(0, kMaxThreadName).c_str());
}

// Each threshold that is reached raises the level by one. 4 cores reach 2 and 4, which gives 9 + 2
// = 11, and the highest level is 12. If the number of cores is 0, the number of processors counts
// instead.
int VESK_GetCpuPerformanceLevel(uint32_t cores, uint32_t processors, const char*) {
    const auto isReached = [count = cores ? cores : processors](uint32_t needed) { return count >= needed; };
    return kWeakestLevel + static_cast<int>(std::ranges::count_if(kCoresOfNextLevels, isReached));
}

VESK_DESKTOP VESK_GetDesktop() {
    std::lock_guard lock(g_desktopMutex);
    return g_desktop;
}

void VESK_SetDesktop(const VESK_DESKTOP& desktop) {
    std::lock_guard lock(g_desktopMutex);
    g_desktop = desktop;
}

uint32_t VESK_Random() {
    uint32_t number = 0;
    // getentropy fails only for more than 256 bytes.
    [[maybe_unused]] const int result = getentropy(&number, sizeof number);
    return number;
}

// The size includes the terminating zero: 8 gives 7 random characters. Below 2 there would be no
// room for even one, so the call fails and leaves the buffer alone.
int VESK_Gen_Sequence(char* buffer, uint32_t size) {
    constexpr std::string_view kLetters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    if (!buffer || size < 2) return -1;
    std::generate_n(buffer, size - 1, [&] { return kLetters[VESK_Random() % kLetters.size()]; });
    buffer[size - 1] = 0;
    return 0;
}
