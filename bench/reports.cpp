#include <benchmark/benchmark.h>

#include <deque>

#include "msgcenter/told/People.h"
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

/// One participant of many has changed.
void OneOfManyPeople(benchmark::State& state) {
    std::deque<tagQvoMemberInfo> members(state.range(0));
    std::vector<const tagQvoMemberInfo*> order;
    for (tagQvoMemberInfo& member : members) {
        member.userId = static_cast<uint32_t>(order.size() + 1);
        order.push_back(&member);
    }
    SharedItems<QVOSDK::tagAttendeeInfo> told;
    const auto take = [](QVOSDK::tagAttendeeInfo& item, const tagQvoMemberInfo& member) {
        return TakePerson(item, member);
    };
    RefreshPeople(told, order, {}, take);
    for (auto _ : state) {
        members.back().isMute ^= 1;
        benchmark::DoNotOptimize(RefreshPeople(told, order, {{members.back().userId}, false}, take));
    }
}
BENCHMARK(OneOfManyPeople)->ArgName("people")->Arg(10)->Arg(100)->Arg(1000)->Arg(5000);

}  // namespace
