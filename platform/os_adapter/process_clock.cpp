#include "os_adapter/process_clock.h"

#include <atomic>
#include <cstdint>

namespace process_clock {

namespace {

constexpr int64_t kStoppedBit = 1;

// One number holds whether the clock is stopped, and a time, so that a thread always reads both together. The
// lowest bit is set while the clock is stopped. The other bits are then the run time. While the clock runs,
// they are how far it is ahead of the machine's clock.
std::atomic<int64_t> g_state{0};
// The date minus the run time, while the clock is stopped.
std::atomic<int64_t> g_dateOffset{0};

Time MachineRunTime() {
    return std::chrono::steady_clock::now().time_since_epoch();
}
Time MachineSystemTime() {
    return std::chrono::system_clock::now().time_since_epoch();
}

void Store(Time time, int64_t stoppedBit) {
    g_state.store(time.count() * 2 + stoppedBit, std::memory_order_release);
}

}  // namespace

Time RunTime() {
    const int64_t state = g_state.load(std::memory_order_acquire);
    return Time(state >> 1) + (state & kStoppedBit ? Time(0) : MachineRunTime());
}

Time SystemTime() {
    const int64_t state = g_state.load(std::memory_order_acquire);
    return Time(state >> 1) + (state & kStoppedBit ? Time(g_dateOffset.load()) : MachineSystemTime());
}

bool IsTakenOver() {
    return g_state.load(std::memory_order_acquire) & kStoppedBit;
}

void TakeOver() {
    if (IsTakenOver()) return;
    g_dateOffset = (MachineSystemTime() - MachineRunTime()).count();
    // The clock moves ahead a little, because a thread that is just reading the running clock must not see it
    // go back.
    Store(RunTime() + std::chrono::milliseconds(1), kStoppedBit);
}

void Release() {
    if (IsTakenOver()) Store(RunTime() - MachineRunTime(), 0);
}

void MoveTo(Time runTime) {
    Store(runTime, kStoppedBit);
}

void MoveDate(Time by) {
    g_dateOffset += by.count();
}

}  // namespace process_clock
