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
    bool hasStarted = false;

private:
    ClientLogin m_login;
};

/// From the application's call until the application is told that media flow.
void JoinUntilConnected(benchmark::State& state) {
    const LoggedInUser user;
    if (!user.hasStarted) return state.SkipWithError("the library does not start");
    Application application;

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

using Clock = std::chrono::steady_clock;
std::atomic<Clock::duration> g_lastVoice;

void Hear(const sorvik::nmx::SRTCAudioFrame* frame) {
    const std::span samples(frame->data, frame->dataLength / sizeof *frame->data);
    if (std::ranges::any_of(samples, [](int16_t sample) { return sample != 0; }))
        g_lastVoice = Clock::now().time_since_epoch();
}

/// From the user's click on "mute" until the participants hear nothing more, while the logic thread is busy
/// for a second.
void MuteUntilSilent(benchmark::State& state) {
    constexpr uint32_t kConsumer = 4;
    const LoggedInUser user;
    if (!user.hasStarted) return state.SkipWithError("the library does not start");
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid("1", "", &devices);
    sim::Settle();
    sim::Participant(sim::World::Get().Find("1").User()).Speak(60);
    RunOnLogic("bench", [] {
        RawDataCallbackManager::GetInstance()
            .GetNmxRawDataCallback()
            .SetNMXRawDataRecordAudioFrameOutputCallback(kConsumer, &Hear);
    });

    for (auto _ : state) {
        const auto begin = Clock::now().time_since_epoch();
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        while (g_lastVoice.load() < begin) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        std::atomic<bool> isBusy = false;
        PostToLogic("busy", [&] {
            isBusy = true;
            isBusy.notify_all();
            std::this_thread::sleep_for(std::chrono::seconds(1));
        });
        isBusy.wait(false);
        const auto click = Clock::now().time_since_epoch();
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        const std::chrono::duration<double> time = g_lastVoice.load() - click;
        state.SetIterationTime(std::max(time.count(), 0.0));
    }
    qvo_conf_leave_conf();
    sim::Settle();
}
BENCHMARK(MuteUntilSilent)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(5);

}  // namespace
