#pragma once

#include "nmx_sdk/event_handler.h"
#include "sim/world.h"

namespace nmx {

/// An event that answers an operation, or tells what happens around the user: then it is called by its own
/// name.
struct AnswerRow {
    std::string_view occasion;
    /// `failure` is 0, or the code that a test has planned for the answer.
    void (*tell)(sorvik::nmx::ISRTCEngineEventHandler& handler, const sim::Call& call, uint32_t failure);
};
/// Null for what is not answered.
const AnswerRow* FindAnswer(std::string_view occasion);

}  // namespace nmx
