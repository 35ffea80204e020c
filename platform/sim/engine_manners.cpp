#include "sim/engine_manners.h"

#include <algorithm>

namespace sim {

uint32_t EngineManners::AnswerDone(const Call& call, bool isComparable) {
    const Manners manners = GetManners();
    const std::string withArg = call.operation + ' ' + (call.args.empty() ? "" : call.args[0]);
    const bool isNamed = std::ranges::any_of(manners.answeredWithOne, [&](const std::string& operation) {
        return operation == call.operation || operation == withArg;
    });
    const std::lock_guard lock(m_mutex);
    const auto [state, isFirst] = m_states.try_emplace(call.operation);
    const bool isRepetition = !isFirst && isComparable && state->second == call.args;
    state->second = call.args;
    return isNamed || (isRepetition && manners.areRepetitionsAnsweredWithOne);
}

}  // namespace sim
