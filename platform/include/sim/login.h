#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "sim/world.h"

namespace sim {

/// The login servers of the world, as a client's login asks them. Each method is an operation with the name
/// beside it: what a test plans for that (World::FailNext and its like), and what the network does, holds
/// here too. Answers come on a thread of the servers' own, with 0 or a code first.
class LoginServers {
public:
    template <class... Found>
    using Answer = std::function<void(uint32_t result, const Found&...)>;

    /// log_in: by its number, which is the user's in conferences from then on. A "guest" has no account.
    static void LogIn(const std::string& account, Answer<> answer);
    /// anonymous_auth: somebody without an account gets a random number, which stands for the conference from
    /// now on.
    static void Authorise(const std::string& confId, const std::string& password, Answer<std::string> answer);
    /// anonymous_conf: the conference of such a number, or of a link's.
    static void FindConference(const std::string& random, Answer<ConferenceInfo> answer);
    /// send_code: to a telephone.
    static void SendCode(const std::string& phoneNumber, Answer<> answer);
    /// get_slider: the two pictures of a puzzle.
    static void GetSlider(Answer<std::string, std::string> answer);
    /// check_slider
    static void CheckSlider(uint32_t pointX, Answer<> answer);
};

}  // namespace sim
