#pragma once

#include <map>
#include <mutex>
#include <string>
#include <type_traits>
#include <vector>

#include "sim/world_state.h"

namespace sim {

/// How long a media engine takes for a call, and what it answers when it has carried it out: 0, or 1 if a
/// test wants that (Manners). Each part of an engine has one of these, in the generated class WithManners.
class EngineManners {
public:
    template <class... Args>
    void TakeTime(const char* operation, const Args&... args) {
        TakeTime(CallOf(operation, Named(args)...), kIsComparable<Args...>);
    }

    /// `result` is what the stand-in has returned.
    template <class... Args>
    uint32_t Answer(uint32_t result, const char* operation, const Args&... args) {
        return result ? result : AnswerDone(CallOf(operation, Named(args)...), kIsComparable<Args...>);
    }

private:
    /// Only a call with nothing but numbers can be compared with the state that there is already.
    template <class... Args>
    static constexpr bool kIsComparable = sizeof...(Args) > 0 &&
                                          ((std::is_arithmetic_v<Args> || std::is_enum_v<Args>)&&...);

    /// The function of a call of the auxiliary stream stands for its record, as in World::RefuseNext.
    template <class Arg>
    static decltype(auto) Named(const Arg& arg) {
        if constexpr (requires { arg->functionId; }) {
            return arg->functionId;
        } else {
            return arg;
        }
    }
    void TakeTime(const Call& call, bool isComparable);
    uint32_t AnswerDone(const Call& call, bool isComparable);
    bool IsRepetition(const Call& call);

    std::mutex m_mutex;
    std::map<std::string, std::vector<std::string>> m_states;  // arguments of the last call of each operation
};

}  // namespace sim
