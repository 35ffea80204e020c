/*
 * Keeps two tallies per operation: requests made during this stay, and those left over from
 * before. Note adds to the first. HandleEndOfStay moves it to the second, and IsTooLate takes one
 * off for an answer that it can match.
 */
#include "msgcenter/ConfRequests.h"

#include <utility>

#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/OkoMsgData.h"
#include "util/Log.h"

ConfRequests& ConfRequests::GetInstance() {
    static auto& instance = *new ConfRequests;
    return instance;
}

void ConfRequests::Count(uint32_t answer) {
    ++m_unanswered[RequestOf(answer)].here;
}

void ConfRequests::HandleEndOfStay() {
    for (auto& [operation, count] : m_unanswered) {
        count.earlier += std::exchange(count.here, 0);
        count.unclearResult.reset();
    }
}

bool ConfRequests::IsTooLate(const OkoMsgData& event) {
    const auto request = m_unanswered.find(RequestOf(event.msgId));
    if (request == m_unanswered.end()) return false;
    auto& [here, earlier, unclearResult] = request->second;
    // Some of these requests have a second answer, which names the conference.
    const bool isConfNamed = NamesItsConf(event.msgId);
    const bool isOfThisStay = isConfNamed ? IsOfThisStay(event.param1) : here > 0;
    size_t& count = isOfThisStay ? here : earlier;
    // An answer with no counted request to match is reported.
    if (count == 0) return false;
    --count;
    // With here 1 and earlier 1, a first answer of 5 is reported and remembered. During a
    // conference, a second 5 is then dropped, but a 0 is reported too.
    if (!isConfNamed && isOfThisStay && earlier > 0) unclearResult = event.param1;
    const bool isOtherResult =
        !isConfNamed && !isOfThisStay &&
        std::exchange(unclearResult, std::nullopt).value_or(event.param1) != event.param1;
    const bool isTooLate = !isOfThisStay && m_isInConf && !isOtherResult;
    if (isTooLate) LOG(Info) << request->first << " was asked in an earlier conference";
    return isTooLate;
}
