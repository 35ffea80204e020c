// Pings, which are answered as a test has set.

#include <cstring>

#include "qvo_utils/private_manager.h"
#include "sim/activity.h"
#include "sim/ping.h"

namespace {

// The thread of the test writes the map and the ping thread reads it, so both take `lock`. With
// std::less<>, Ping() can search by string_view without building a string.
struct Answers {
    std::mutex lock;
    std::map<std::string, sim::PingAnswer, std::less<>> byAddress;
};

// The object is never destroyed, so the ping thread can still use it while the process ends.
Answers& TheAnswers() {
    static Answers& answers = *new Answers;
    return answers;
}

commonutil::tagQvoPingResult Ping(const commonutil::tagQvoPingParam& target) {
    Answers& answers = TheAnswers();
    const std::lock_guard guard(answers.lock);
    // The address is an array of fixed size that may be full and have no terminator, hence
    // strnlen.
    const auto found = answers.byAddress.find(
        std::string_view(target.address, strnlen(target.address, sizeof target.address)));
    // The answer is copied. An address for which SetPingAnswer() has set nothing gets a default
    // PingAnswer.
    const sim::PingAnswer answer = found != answers.byAddress.end() ? found->second : sim::PingAnswer();

    commonutil::tagQvoPingResult result{};
    memcpy(result.address, target.address, sizeof result.address - 1);
    result.sentCount = target.count;
    // The division rounds down: 3 pings at 50 percent give 150 / 100 = 1 lost. If all are lost,
    // there is no delay to report, and it stays 0.
    result.lostCount = target.count * answer.lossPercent / 100;
    result.delay = result.lostCount < result.sentCount ? answer.delay : 0;
    return result;
}

}  // namespace

namespace commonutil {

int CommonUtilPrivateManager::StartPingAddr(const tagQvoPingParam* targets, uint32_t count, uint32_t scene,
                                            QvoPingCallBack* callback) {
    if (targets == nullptr || count == 0 || callback == nullptr) return 1;
    static sim::EventThread& thread = *new sim::EventThread("ping");
    // The targets are copied, because the caller's array may be gone when the thread runs. The
    // callback is kept as a bare pointer, so it has to live until OnPingResult has returned.
    thread.Post([copy = std::vector(targets, targets + count), scene, callback] {
        std::vector<tagQvoPingResult> results;
        for (const tagQvoPingParam& target : copy) results.push_back(Ping(target));
        callback->OnPingResult(scene, results.data(), static_cast<uint32_t>(results.size()));
    });
    return 0;
}

}  // namespace commonutil

namespace sim {

void SetPingAnswer(const std::string& address, PingAnswer answer) {
    Answers& answers = TheAnswers();
    const std::lock_guard guard(answers.lock);
    answers.byAddress[address] = answer;
}

}  // namespace sim
