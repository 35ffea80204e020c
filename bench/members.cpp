// The cost of changes of participants, from the server's event until the application has been called.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench_conference.h"
#include "sim/clock.h"
#include "told/ConfNotifyRegulator.h"

namespace {

constexpr int64_t kLongest = 5000;  // participants

/// A raised hand moves a participant to the front of the list, and a lowered one moves the participant back.
/// A request for help does not change the order.
///
/// After the report of a long list there is a pause, and a change within it is reported at its end. So each
/// pause is over before the next change. It takes no time, because the clock is moved.
void OneMemberChanges(benchmark::State& state, uint32_t Participant::*field) {
    Counter application;
    Conference conference(state.range(0));
    sim::Clock::TakeOver();
    const auto endPause = [] {
        sim::Clock::Advance(std::chrono::milliseconds(ConfNotifyRegulator::PauseAfterList(kLongest)));
        Conference::Wait();
    };
    endPause();
    application.lists = 0;
    for (auto _ : state) {
        conference.Change(field);
        Conference::Wait();
        state.PauseTiming();
        endPause();
        state.ResumeTiming();
    }
    sim::Clock::Release();
    if (application.lists < static_cast<size_t>(state.iterations())) state.SkipWithError("changes were lost");
    if (application.people != state.range(0)) state.SkipWithError("people were lost");
}
BENCHMARK_CAPTURE(OneMemberChanges, help, &Participant::askHelpStatus)
    ->Arg(10)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(kLongest)
    ->UseRealTime();
BENCHMARK_CAPTURE(OneMemberChanges, hand, &Participant::isHandup)
    ->Arg(10)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(kLongest)
    ->UseRealTime();

/// Events arrive faster than the application can be told.
void ManyChanges(benchmark::State& state) {
    Conference conference(state.range(0));
    for (auto _ : state) {
        for (size_t i = 0; i < kBurst; ++i) conference.Change(&Participant::isHandup);
        Conference::Wait();
    }
    state.SetItemsProcessed(state.iterations() * kBurst);
}
BENCHMARK(ManyChanges)->Arg(kLongest)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A whole conference is reported at once. The memory of the server's records is not counted.
void WholeConference(benchmark::State& state) {
    const auto usedBytes = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    Counter application;
    for (auto _ : state) {
        const size_t before = usedBytes();
        Conference conference(state.range(0));
        const size_t server = (state.range(0) + kBurst) * sizeof(Participant);
        state.counters["bytes/member"] = static_cast<double>(usedBytes() - before - server) / state.range(0);
    }
}
BENCHMARK(WholeConference)->Arg(kLongest)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
