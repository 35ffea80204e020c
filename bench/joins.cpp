// A join: from the application's call until the application is told that media flow. The servers answer at
// once.

#include <benchmark/benchmark.h>

#include <atomic>
#include <chrono>
#include <string_view>

#include "listener.h"
#include "login/client_login.h"
#include "qvo/capi.h"
#include "sim/activity.h"
#include "sim/world.h"
#include "support/temp_folder.h"

namespace {

class Application final : public Listener<Application> {
public:
    std::atomic<bool> isDone = false;
    std::atomic<bool> isConnected = false;

private:
    friend EveryCallback<Application>;

    template <class... Args>
    void Hear(const char* method, const Args&...) {
        const std::string_view name = method;
        if (name != "OnConfConnectedNotify" && name != "OnJoinConfFailed") return;
        isConnected = name == "OnConfConnectedNotify";
        isDone = true;
        isDone.notify_all();
    }
};

void JoinUntilConnected(benchmark::State& state) {
    static TempFolder logs;
    tagQvoConfInitParam param{};
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    if (qvo_set_init_param(&param) != SDKERR_SUCCESS)
        return state.SkipWithError("the library does not start");
    ClientLogin login;
    login.LogIn();
    sim::World::Get().SetNetwork({.delay = std::chrono::milliseconds(0)});
    sim::World::Get().AddConference({.id = "1"});
    Application application;
    sim::Settle();

    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        application.isDone = false;
        const tagQvoConfAdvanceSet devices{};
        if (qvo_conf_join_by_confid("1", "", &devices) != SDKERR_SUCCESS)
            return state.SkipWithError("the join was refused");
        application.isDone.wait(false);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count());
        if (!application.isConnected) return state.SkipWithError("the join failed");
        qvo_conf_leave_conf();
        sim::Settle();
    }
}
BENCHMARK(JoinUntilConnected)->Unit(benchmark::kMicrosecond)->UseManualTime();

}  // namespace
