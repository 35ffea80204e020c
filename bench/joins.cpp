// Calls that last until something happens in a meeting. The servers answer at once.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <span>
#include <string_view>
#include <thread>

#include "listener.h"
#include "login/client_login.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/RawDataCallback.h"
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

/// Starts the library and logs the user in. There is a conference with the id "1".
class LoggedInUser {
public:
    LoggedInUser() {
        static TempFolder logs;
        tagQvoConfInitParam param{};
        logs.Path().copy(param.log_path, sizeof param.log_path - 1);
        hasStarted = qvo_set_init_param(&param) == SDKERR_SUCCESS;
        m_login.LogIn();
        sim::World::Get().SetNetwork({.delay = std::chrono::milliseconds(0)});
        sim::World::Get().AddConference({.id = "1"});
        sim::Settle();
    }

    /// Returns when media flow, or false if the join has failed.
    bool Join(const tagQvoConfAdvanceSet& devices = {}) {
        m_application.isDone = false;
        if (qvo_conf_join_by_confid("1", "", &devices) != SDKERR_SUCCESS) return false;
        m_application.isDone.wait(false);
        return m_application.isConnected;
    }

    bool hasStarted = false;

private:
    ClientLogin m_login;
    Application m_application;
};

/// From the application's call until the application is told that media flow.
void JoinUntilConnected(benchmark::State& state) {
    LoggedInUser user;
    if (!user.hasStarted) return state.SkipWithError("the library does not start");
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        const bool isConnected = user.Join();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count());
        if (!isConnected) return state.SkipWithError("the join failed");
        qvo_conf_leave_conf();
        sim::Settle();
    }
}
BENCHMARK(JoinUntilConnected)->Unit(benchmark::kMicrosecond)->UseManualTime();

using Clock = std::chrono::steady_clock;
std::atomic<bool> g_isUserHeard = false;
Clock::time_point g_changeTime;  // when that has changed

void Hear(const sorvik::nmx::SRTCAudioFrame* frame) {
    const std::span samples(frame->data, frame->dataLength / sizeof *frame->data);
    const bool isHeard = std::ranges::any_of(samples, [](int16_t sample) { return sample != 0; });
    if (isHeard == g_isUserHeard) return;
    g_changeTime = Clock::now();
    g_isUserHeard = isHeard;
    g_isUserHeard.notify_all();
}

/// From the user's click on "mute" until the engine sends silence, while the logic thread is busy for a
/// second. The engine sends a frame every 10 ms, and the click comes just after one, so this takes 10 ms.
void MuteUntilSilent(benchmark::State& state) {
    constexpr uint32_t kConsumer = 4;
    LoggedInUser user;
    if (!user.hasStarted || !user.Join({.isOpenMic = 1})) return state.SkipWithError("the join failed");
    RunOnLogic("bench", [] {
        RawDataCallbackManager::GetInstance()
            .GetNmxRawDataCallback()
            .SetNMXRawDataMixedAudioFrameOutputCallback(kConsumer, &Hear);
    });

    for (auto _ : state) {
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        sim::Settle();  // the servers let only a participant with an open microphone speak
        sim::Participant(sim::World::Get().Find("1").User()).Speak(60);
        g_isUserHeard.wait(false);
        std::atomic<bool> isBusy = false;
        PostToLogic("busy", [&] {
            isBusy = true;
            isBusy.notify_all();
            std::this_thread::sleep_for(std::chrono::seconds(1));
        });
        isBusy.wait(false);
        const auto click = Clock::now();
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        g_isUserHeard.wait(true);
        state.SetIterationTime(std::chrono::duration<double>(g_changeTime - click).count());
    }
    qvo_conf_leave_conf();
    sim::Settle();
}
BENCHMARK(MuteUntilSilent)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(5);

}  // namespace
