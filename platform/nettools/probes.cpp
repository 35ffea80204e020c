// Probes of servers and ports, answered by the simulated network.

#include <algorithm>
#include <cstring>

#include "oko_nettools.h"
#include "sim/activity.h"
#include "sim/world_state.h"

namespace {

using sim::milliseconds;

constexpr int kRefused = 1;
constexpr milliseconds kTimeout{2000};
constexpr int kOneWaysOfHttps = 6;  // TCP, TLS and the request take a round trip each

// The thread object is never destroyed, so an answer that comes late can still be posted while
// static objects are being torn down at exit.
sim::EventThread& Events() {
    static auto& thread = *new sim::EventThread("nettools");
    return thread;
}

/// Calls `answer` on the event thread, with the delay and as often as a test has planned.
void AnswerAfter(const sim::Fate& fate, milliseconds delay, std::function<void()> answer) {
    // With 0 answers the callback is never called, and with 2 it is called twice.
    for (uint32_t i = 0; i < fate.answers; ++i) {
        sim::After(delay + fate.delay, [answer] { Events().Post(answer); });
    }
}

// A whole address or just one of its ports can be cut off, so both forms are looked up.
bool IsReachable(sim::Access& world, const std::string& address, uint32_t port) {
    return world.IsReachable(address) && world.IsReachable(address + ":" + std::to_string(port));
}

/// The target as a test sees it, among the arguments of the call.
std::string Describe(const ServerStateDetectTarget& target) {
    return target.addr + (target.isDomain ? " by name" : "") + (target.noUseProxy ? "" : " by proxy");
}

// Cuts the text to N - 1 characters and writes no terminator, so the field must be zeroed
// beforehand.
template <size_t N>
void Put(char (&field)[N], std::string_view text) {
    text.copy(field, N - 1);
}

}  // namespace

// A refusal is returned at once and the callback is not called. Otherwise the outcome is settled
// here, during the call, and only its delivery waits.
int oko_server_state_detect(const ServerStateDetectParam& param) {
    if (!param.callback || param.targets.empty()) return kRefused;
    sim::Call call{"server_state_detect", {param.sn}, {}};
    for (const ServerStateDetectTarget& target : param.targets) call.args.push_back(Describe(target));
    const sim::Fate fate = sim::NoteCall(std::move(call));
    if (fate.refusal) return fate.refusal;

    ServerStateDetectResult result{};
    Put(result.sn, param.sn);
    result.is_finished = 1;
    const milliseconds timeout = param.timeout ? milliseconds(param.timeout) : kTimeout;
    milliseconds delay = timeout;
    // Without a usable server the answer names the last target and comes after the full timeout.
    Put(result.server_uri, param.targets.back().addr);
    {
        sim::Access world;
        // The order of the targets is their priority: the first reachable one is reported, and the
        // later ones do not count.
        const auto answering =
            std::ranges::find_if(param.targets, [&](const ServerStateDetectTarget& target) {
                return IsReachable(world, target.addr, target.port);
            });
        const sim::Network& network = world.GetNetwork();
        const milliseconds answerTime = kOneWaysOfHttps * network.delay;
        // With a delay of 50 ms an answer takes 6 * 50 = 300 ms and is in time for the usual 2000
        // ms. With 400 ms it would take 2400 ms, which counts as no answer.
        const bool isInTime = network.isSignallingUp && answerTime <= timeout;
        if (!fate.failure && isInTime && answering != param.targets.end()) {
            result.server_is_ok = result.any_server_ok = 1;
            // The last target's address is already in the field, and the tail of a longer one
            // would remain behind a shorter one.
            std::memset(result.server_uri, 0, sizeof result.server_uri);
            Put(result.server_uri, answering->addr);
            delay = answerTime;
        }
    }
    AnswerAfter(fate, delay, [result, callback = param.callback] { callback(&result); });
    return 0;
}

int oko_any_port_detect_new(const AnyPortProbeParam& param) {
    if (!param.callback || param.items.empty()) return kRefused;
    const sim::Fate fate = sim::NoteCall("any_port_detect_new", param.sn);
    if (fate.refusal) return fate.refusal;

    // Tries only the items that have no success yet, so a port that once answered stays open in
    // the result. Returns how long the whole probe takes.
    const auto probePorts = [failure = fate.failure](AnyPortProbeResult& result) {
        sim::Access world;
        const sim::Network& network = world.GetNetwork();
        milliseconds delay{0};
        for (AnyPortProbeItem& item : result.items) {
            const bool isOpen =
                network.isMediaUp && (network.isUdpOpen || item.transProtocol != TRANS_PROTOCOL_UDP);
            if (!item.result) item.result = !failure && isOpen && IsReachable(world, item.addr, item.port);
            // The slowest item decides: a single closed port makes the whole probe last 2000 ms.
            delay = std::max(delay, item.result ? network.delay : kTimeout);
        }
        return delay;
    };
    AnyPortProbeResult result{param.sn, param.items};
    const milliseconds delay = probePorts(result);
    // Ports that have not answered are tried again at the end, because the network may work again by then.
    AnswerAfter(fate, delay, [=, callback = param.callback] {
        // The captured result stays as it was after the first try, so each repeated answer starts
        // from the same state.
        AnyPortProbeResult answer = result;
        probePorts(answer);
        callback(answer);
    });
    return 0;
}
