// The cost of a conference state that the server sends, until the application has been called. If nothing has
// changed, the application is not called.

#include <benchmark/benchmark.h>

#include "bench_conference.h"

namespace {

void ConferenceState(benchmark::State& state) {
    const bool isChanging = state.range(0) != 0;
    Counter application;
    const Conference conference(state.range(1));
    application.reports = 0;
    tagCONFCTRL_S_CONF_STATUS status{};
    for (auto _ : state) {
        if (isChanging) status.isLocked ^= 1;
        Conference::Report(status);
        Conference::Wait();
    }
    const size_t expected = isChanging ? state.iterations() : 0;
    if (application.reports != expected) state.SkipWithError("reports went astray");
}
BENCHMARK(ConferenceState)
    ->ArgNames({"changing", "members"})
    ->ArgsProduct({{0, 1}, {10, 1000}})
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}  // namespace
