/*
 * Slows down chosen engine calls and picks the answer, 0 or 1, for a call whose result was 0.
 * AnswerDone stores the arguments of each operation, and a later call is compared with them.
 * TakeTime therefore has to run before AnswerDone for the same call, or a comparable call would
 * count as its own repetition and take no time.
 */
#include "sim/engine_manners.h"

#include <algorithm>

#include "oko_os_adapter/vesk.h"
#include "os_adapter/process_clock.h"
#include "sim/clock.h"

namespace sim {

static bool IsNamed(const std::string& name, const Call& call) {
    // For the operation "Mute" with the first argument "1", both "Mute" and "Mute 1" match.
    // Further arguments are not looked at.
    return name == call.operation || name == call.operation + ' ' + (call.args.empty() ? "" : call.args[0]);
}

void EngineManners::TakeTime(const Call& call, bool isComparable) {
    const Manners manners = GetManners();
    const auto slow = std::ranges::find_if(manners.slowCalls,
                                           [&](const auto& named) { return IsNamed(named.first, call); });
    if (slow == manners.slowCalls.end() || (isComparable && IsRepetition(call))) return;
    if (process_clock::IsTakenOver()) {
        Clock::Advance(slow->second);
    } else {
        VESK_SleepMs(slow->second.count());
    }
}

uint32_t EngineManners::AnswerDone(const Call& call, bool isComparable) {
    const Manners manners = GetManners();
    const bool isNamed = std::ranges::any_of(manners.answeredWithOne,
                                             [&](const std::string& name) { return IsNamed(name, call); });
    const bool isRepetition = isComparable && IsRepetition(call);
    // Taken only after IsRepetition has returned, because that locks the same mutex, which is not
    // recursive.
    const std::lock_guard lock(m_mutex);
    m_states[call.operation] = call.args;
    return isNamed || (isRepetition && manners.areRepetitionsAnsweredWithOne);
}

bool EngineManners::IsRepetition(const Call& call) {
    const std::lock_guard lock(m_mutex);
    const auto state = m_states.find(call.operation);
    return state != m_states.end() && state->second == call.args;
}

}  // namespace sim
