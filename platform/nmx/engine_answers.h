#pragma once

#include "nmx_sdk/event_handler.h"
#include "sim/world.h"

namespace nmx {

/// An event that follows an occasion: either an operation of the engine, or something that happens around the
/// user. In the second case, the occasion has the name of the event.
struct AnswerRow {
    std::string_view occasion;
    /// `failure` is 0, or the code that a test has planned for the answer.
    void (*tell)(sorvik::nmx::ISRTCEngineEventHandler& handler, const sim::Call& call, uint32_t failure);
};
/// Returns null if no event follows.
const AnswerRow* FindAnswer(std::string_view occasion);

}  // namespace nmx
