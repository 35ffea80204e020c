#pragma once

#include "join/joining_user.h"

/// An application that has both media engines, and a conference on the RTC engine.
class RtcUser : public JoiningUser {
protected:
    RtcUser() : JoiningUser(true) {}

    /// The arguments of each call that the engine got since the last ClearCalls.
    std::vector<std::vector<std::string>> Args(std::string_view operation) {
        std::vector<std::vector<std::string>> args;
        for (const sim::Call& call : world.Calls(operation)) args.push_back(call.args);
        return args;
    }

    sim::Conference conf = world.AddConference({.id = "123", .engine = sim::MediaEngine::Rtc});
};
