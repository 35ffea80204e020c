// Gives a test control over the clock.

#include "sim/clock.h"

#include "os_adapter/process_clock.h"
#include "os_adapter/rel_timers.h"

namespace sim {

void Clock::TakeOver() {
    RelTimers::Get().TakeOverClock();
}
void Clock::Release() {
    RelTimers::Get().ReleaseClock();
}
void Clock::Advance(std::chrono::milliseconds by) {
    RelTimers::Get().AdvanceClock(by);
}
void Clock::MoveDate(std::chrono::milliseconds by) {
    process_clock::MoveDate(by);
}

}  // namespace sim
