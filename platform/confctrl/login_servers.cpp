// The login servers, as the login of a client calls them.

#include <algorithm>
#include <tuple>

#include "confctrl/links.h"
#include "confctrl/request.h"
#include "sim/activity.h"
#include "sim/login.h"

namespace sim {

namespace {

/// `find` (world, found...) fills in what a successful answer brings. It returns 0 or an error code.
template <class... Found, class Find>
void Ask(const confctrl::Request& request, const LoginServers::Answer<Found...>& answer, Find find) {
    static auto& thread = *new EventThread("login servers");
    request.SendOutside([=](Access& world, const confctrl::Request::Outcome& outcome) {
        std::tuple<Found...> found;
        const uint32_t result =
            outcome.result
                ? outcome.result
                : std::apply([&](Found&... fields) { return uint32_t{find(world, fields...)}; }, found);
        After(outcome.fate.delay, [=, answers = outcome.fate.answers] {
            for (uint32_t i = 0; i < answers; ++i) {
                thread.Post(
                    [=] { std::apply([&](const Found&... fields) { answer(result, fields...); }, found); });
            }
        });
    });
}

template <class... Args>
confctrl::Request Operation(std::string_view name, const Args&... args) {
    return confctrl::Request::OfUser(name, args...);
}

uint32_t Succeed(Access&) {
    return 0;
}

}  // namespace

void LoginServers::LogIn(const std::string& account, Answer<> answer) {
    Ask(Operation("log_in", account.c_str()), answer, [=](Access& world) {
        world.Account() = account;
        return 0u;
    });
}

void LoginServers::Authorise(const std::string& confId, const std::string& password,
                             Answer<std::string> answer) {
    Ask(Operation("anonymous_auth", confId.c_str()), answer, [=](Access& world, std::string& random) {
        const Meeting* conf = nullptr;
        const uint32_t result = confctrl::FindToJoin(world, confId.c_str(), password.c_str(), conf);
        if (!result) random = confctrl::RandomOf(*conf);
        return result;
    });
}

void LoginServers::FindConference(const std::string& random, Answer<ConferenceInfo> answer) {
    Ask(Operation("anonymous_conf", random.c_str()), answer, [=](Access& world, ConferenceInfo& info) {
        const std::vector<Meeting*> all = world.Meetings();
        const auto conf = std::find_if(
            all.begin(), all.end(), [&](const Meeting* conf) { return confctrl::RandomOf(*conf) == random; });
        if (conf == all.end()) return kNoSuchConference;
        info = (*conf)->info;
        return uint32_t{0};
    });
}

void LoginServers::SendCode(const std::string& phoneNumber, Answer<> answer) {
    Ask(Operation("send_code", phoneNumber.c_str()), answer, Succeed);
}

void LoginServers::GetSlider(Answer<std::string, std::string> answer) {
    Ask(Operation("get_slider"), answer, [](Access&, std::string& shadow, std::string& piece) {
        using namespace std::string_literals;
        shadow = "a picture\r\n\0\x1a with a hole"s;
        piece = "\0the piece\n"s;
        return uint32_t{0};
    });
}

void LoginServers::CheckSlider(uint32_t pointX, Answer<> answer) {
    Ask(Operation("check_slider", pointX), answer, Succeed);
}

void LoginServers::After(milliseconds time, std::function<void()> work) {
    if (time.count() > 0) return sim::After(time, std::move(work));
    static auto& thread = *new EventThread("login timer");
    thread.Post(std::move(work));  // sim::After would call it at once, on the caller's thread
}

}  // namespace sim
