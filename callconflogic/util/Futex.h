#pragma once

#include <atomic>
#include <cstdint>

/// Sleeping and waking on an atomic word. Waking needs the word's address only, so it is safe even when the
/// sleeper has seen the change by itself and the word is gone already.
namespace futex {

/// Sleeps while the word holds `value`. May return early: look again.
void Wait(const std::atomic<uint32_t>& word, uint32_t value);
void WakeOne(const std::atomic<uint32_t>* word);

/// Looks a while for `done` without sleeping: cheaper than waking a thread when the wait is short.
template <class Done>
bool Spin(Done done);

/// How many looks Spin takes: a few microseconds, or none on a machine with a single processor.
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
