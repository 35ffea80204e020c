#include <benchmark/benchmark.h>

#include "confctrl/ConfInfoRecord.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "support/application.h"

// What a message of the conference server costs before the application is called.

namespace {

using namespace qvoconflogic;

void ConferenceState(benchmark::State& state) {
    const bool isChanging = state.range(0) != 0;
    Application application;
    ConfInfoRecord record;
    RunOnLogic("bench", [&] { CallbackToQvosdkHelper::OnConfStateInfoChanged(record); });
    application.Heard();  // the first one tells how everything is
    for (auto _ : state) {
        if (isChanging) record.confStatus.isLocked ^= 1;
        RunOnLogic("bench", [&] { CallbackToQvosdkHelper::OnConfStateInfoChanged(record); });
    }
    if (isChanging != !application.Heard().empty()) state.SkipWithError("reports went astray");
}
BENCHMARK(ConferenceState)->ArgName("changing")->Arg(0)->Arg(1);

}  // namespace
