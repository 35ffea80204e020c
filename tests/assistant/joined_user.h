#pragma once

#include "join/joining_user.h"

/// The user is in a conference. Joining takes a moment, because the real adaptor of the media engine is in
/// use.
class JoinedUser : public JoiningUser {
protected:
    JoinedUser() {
        Join(conf.Id());
        while (!world.LastCall("subscribe_conf_info")) OutcomesAfter(world.GetNetwork().delay);
        sim::Settle();
    }

    size_t Count(const std::string& operation) {
        sim::Settle();
        return world.Calls(operation).size();
    }

    sim::Conference conf = world.AddConference({.interpretation = {"German", "French", "Spanish"}});
};
