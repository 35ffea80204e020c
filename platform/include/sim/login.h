#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "sim/world.h"

namespace sim {

/// The login servers of the world, as the login of a client calls them. Each method is an operation with the
/// name that stands above it. What a test plans for that name (World::FailNext and similar) and the state of
/// the network apply here too. Answers come on a thread of the servers. Their first value is 0 or an error
/// code.
class LoginServers {
public:
    template <class... Found>
    using Answer = std::function<void(uint32_t result, const Found&...)>;

    /// log_in: logs the account with this number in. From then on it is also the user's number in
    /// conferences. The account "guest" stands for a user without an account.
    static void LogIn(const std::string& account, Answer<> answer);
    /// anonymous_auth: gives a user without an account a random number, which stands for the conference from
    /// now on.
    static void Authorise(const std::string& confId, const std::string& password, Answer<std::string> answer);
    /// anonymous_conf: finds the conference by such a random number, or by the one in a link.
    static void FindConference(const std::string& random, Answer<ConferenceInfo> answer);
    /// send_code: sends a verification code to a telephone.
    static void SendCode(const std::string& phoneNumber, Answer<> answer);
    /// get_slider: returns the two pictures of a puzzle.
    static void GetSlider(Answer<std::string, std::string> answer);
    /// check_slider: checks where the user has put the piece of the puzzle.
    static void CheckSlider(uint32_t pointX, Answer<> answer);

    /// No operation, but the client's timer: calls `work` after this time.
    static void After(milliseconds time, std::function<void()> work);
};

}  // namespace sim
