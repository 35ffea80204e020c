#pragma once

#include <atomic>
#include <cstdint>

/// Sleeps until an atomic word changes, and wakes the thread that sleeps. Waking uses only the word's
/// address. So it is safe even if the other thread has already seen the change and freed the word.
namespace futex {

/// Sleeps while the word has this value. It may return too early, so the caller has to check the word again.
void Wait(const std::atomic<uint32_t>& word, uint32_t value);
void WakeOne(const std::atomic<uint32_t>* word);

/// Calls `done` repeatedly for a short time, until it returns true. For a short wait, this costs less than
/// sleeping and being woken.
template <class Done>
bool Spin(Done done);

/// How often Spin calls `done`: for a few microseconds, or never on a computer with one processor.
extern const int kSpins;

inline void Relax() {
#if defined(__x86_64__)
    __builtin_ia32_pause();
#elif defined(__aarch64__)
    asm volatile("yield");
#endif
}

template <class Done>
bool Spin(Done done) {
    for (int i = 0; i < kSpins; ++i) {
        if (done()) return true;
        Relax();
    }
    return done();
}

}  // namespace futex
