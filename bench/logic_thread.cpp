// The ways to pass work to the logic thread. Each is compared with Boost.Asio, which does the same work.

#include <benchmark/benchmark.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <chrono>
#include <future>
#include <thread>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/events.h"
#include "util/Log.h"

namespace {

/// One thread that runs an io_context.
class AsioThread {
public:
    static AsioThread& Get() {
        // Never deleted, because the detached thread goes on using the context until the process
        // ends.
        static auto* thread = new AsioThread;
        return *thread;
    }
    template <class F>
    void Post(F body) {
        boost::asio::post(m_context, std::move(body));
    }
    template <class F>
    int Call(F body) {
        std::promise<int> result;
        auto future = result.get_future();
        // The task refers to the promise and the body on the caller's stack. That works because
        // the caller blocks in get() until the value is set. A call from the context's own thread
        // would wait forever, since no other thread runs the queue.
        Post([&] { result.set_value(body()); });
        return future.get();
    }

private:
    AsioThread() {
        std::thread([this] { m_context.run(); }).detach();
    }
    boost::asio::io_context m_context{1};
    // Keeps run() from returning while the queue is empty, which would end the thread before the
    // first post. It is built from m_context, so it has to be declared after it.
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> m_work{m_context.get_executor()};
};

// The flush at the end of a batch does the waiting, not this counter, so relaxed order is enough.
std::atomic<int64_t> g_done{0};

void WaitingCall(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(RunOnLogic("call", [] { return 1; }));
}

void WaitingCallAsio(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(AsioThread::Get().Call([] { return 1; }));
}

/// Calls from a thread that does something else between them, as a user interface does.
template <class Call>
void AfterPause(benchmark::State& state, Call call) {
    using Clock = std::chrono::steady_clock;
    for (auto _ : state) {
        // The sleep lies outside the measured span. Only the time set below counts, so the
        // benchmarks that use this are registered with UseManualTime.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const auto begin = Clock::now();
        benchmark::DoNotOptimize(call());
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - begin).count());
    }
}

void WaitingCallAfterPause(benchmark::State& state) {
    AfterPause(state, [] { return RunOnLogic("call", [] { return 1; }); });
}

void WaitingCallAfterPauseAsio(benchmark::State& state) {
    AfterPause(state, [] { return AsioThread::Get().Call([] { return 1; }); });
}

/// Posts tasks in batches. Each batch is timed until its last task has run.
template <class Post, class Flush>
void PostMany(benchmark::State& state, Post post, Flush flush) {
    constexpr int kBatch = 1000;
    for (auto _ : state) {
        for (int i = 0; i < kBatch; ++i) post();
        // The waiting call is queued behind this thread's posts, so its return shows that they
        // have run.
        flush();
    }
    // Counts tasks, not batches: 3 iterations are 3000 items.
    state.SetItemsProcessed(state.iterations() * kBatch);
}

void Post(benchmark::State& state) {
    PostMany(
        state, [] { PostToLogic("post", [] { g_done.fetch_add(1, std::memory_order_relaxed); }); },
        [] { RunOnLogic("flush", [] {}); });
}

void PostAsio(benchmark::State& state) {
    PostMany(
        state, [] { AsioThread::Get().Post([] { g_done.fetch_add(1, std::memory_order_relaxed); }); },
        [] { AsioThread::Get().Call([] { return 0; }); });
}

struct Observer {
    void OnMsg(const OkoMsgData& msg) { sum += *Payload<uint32_t>(msg); }
    uint64_t sum = 0;
};
constexpr MsgRow<Observer> kRows[] = {{CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND, &Observer::OnMsg}};

/// An event: from the function that a lower library calls to the observer.
void Event(benchmark::State& state) {
    Observer observer;
    // Declared after the observer that it refers to, so it is destroyed first. The flush of the
    // last batch has let the events run by then.
    MsgTable<Observer> messages(observer, kRows);
    uint32_t record = 1;
    PostMany(
        state,
        [&] {
            MsgCenter::OnOkoConfctrlNotify(CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND, 0, 0, &record, sizeof record);
        },
        [] { RunOnLogic("flush", [] {}); });
}

void EventAsio(benchmark::State& state) {
    static uint64_t sum = 0;
    uint32_t record = 1;
    PostMany(
        state,
        [&] {
            const auto* bytes = reinterpret_cast<const char*>(&record);
            // The task runs after this call has returned, so it owns a copy of the four bytes.
            // Each event thus pays for a heap allocation too.
            AsioThread::Get().Post([copy = std::vector<char>(bytes, bytes + sizeof record)] {
                sum += *reinterpret_cast<const uint32_t*>(copy.data());
            });
        },
        [] { AsioThread::Get().Call([] { return 0; }); });
}

// The work is done on another thread, so the caller's CPU time would miss most of it.
BENCHMARK(WaitingCall)->UseRealTime();
BENCHMARK(WaitingCallAsio)->UseRealTime();
// The count is fixed because the sleeps are not in the measured time: 1000 iterations already
// sleep for at least a second.
BENCHMARK(WaitingCallAfterPause)->UseManualTime()->Iterations(1000);
BENCHMARK(WaitingCallAfterPauseAsio)->UseManualTime()->Iterations(1000);
BENCHMARK(Post)->UseRealTime();
BENCHMARK(PostAsio)->UseRealTime();
// Eight threads post to the same single thread, which adds contention for its queue.
BENCHMARK(Post)->Threads(8)->UseRealTime();
BENCHMARK(PostAsio)->Threads(8)->UseRealTime();
BENCHMARK(Event)->UseRealTime();
BENCHMARK(EventAsio)->UseRealTime();

}  // namespace
