#pragma once

#include <map>
#include <mutex>
#include <string>
#include <type_traits>
#include <vector>

#include "sim/world_state.h"

namespace sim {

/// What a media engine answers to a call that it has carried out: 0, or 1 if a test wants that (Manners).
/// Each part of an engine has one of these, in the generated class WithManners.
class EngineManners {
public:
    /// `result` is what the stand-in has returned.
    template <class... Args>
    uint32_t Answer(uint32_t result, const char* operation, const Args&... args) {
        // Only a call with nothing but numbers can be compared with the state that there is already.
        constexpr bool isComparable =
            sizeof...(Args) > 0 && ((std::is_arithmetic_v<Args> || std::is_enum_v<Args>)&&...);
        return result ? result : AnswerDone(CallOf(operation, Named(args)...), isComparable);
    }

private:
    /// The function of a call of the auxiliary stream stands for its record, as in World::RefuseNext.
    template <class Arg>
    static decltype(auto) Named(const Arg& arg) {
        if constexpr (requires { arg->functionId; }) {
            return arg->functionId;
        } else {
            return arg;
        }
    }
    uint32_t AnswerDone(const Call& call, bool isComparable);

    std::mutex m_mutex;
    std::map<std::string, std::vector<std::string>> m_states;  // arguments of the last call of each operation
};

}  // namespace sim
