#pragma once

#include "join/joining_user.h"

/// The user is in a conference, and the library has asked the servers for the list of participants.
class JoinedUser : public JoiningUser {
protected:
    JoinedUser() : JoiningUser(true) {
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
