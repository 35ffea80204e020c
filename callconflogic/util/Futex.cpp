/*
 * Sleeps and wakes through the Linux futex call, for threads of one process.
 */
#include "util/Futex.h"

#include <linux/futex.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace futex {

const int kSpins = sysconf(_SC_NPROCESSORS_ONLN) > 1 ? 400 : 0;

void Wait(const std::atomic<uint32_t>& word, uint32_t value) {
    // The kernel compares the word again before sleeping, so an earlier change is not missed.
    syscall(SYS_futex, &word, FUTEX_WAIT_PRIVATE, value, nullptr, nullptr, 0);
}

void WakeOne(const std::atomic<uint32_t>* word) {
    syscall(SYS_futex, word, FUTEX_WAKE_PRIVATE, 1, nullptr, nullptr, 0);
}

}  // namespace futex
