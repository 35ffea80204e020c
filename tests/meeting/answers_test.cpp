// Each answer that is needed to join or leave a conference is refused, failed, lost, late or repeated. The
// application is still told one outcome of each join, and the next join succeeds at once.

#include "meeting/user.h"
#include "support/hang_guard.h"

namespace {

using namespace std::chrono_literals;
using sim::World;

struct Fault {
    const char* name;
    void (*plan)(const std::string& operation);
};
constexpr Fault kFaults[] = {
    {"refused", [](const std::string& operation) { World::Get().RefuseNext(operation, 7); }},
    {"failed", [](const std::string& operation) { World::Get().FailNext(operation, 7); }},
    {"lost", [](const std::string& operation) { World::Get().LoseNext(operation); }},
    {"late", [](const std::string& operation) { World::Get().DelayNext(operation, 5s); }},
    {"too late", [](const std::string& operation) { World::Get().DelayNext(operation, 45s); }},
    {"repeated", [](const std::string& operation) { World::Get().RepeatNext(operation); }},
};

class Answer : public testing::TestWithParam<std::string> {};

TEST_P(Answer, FaultLeavesOneOutcomeForEachJoin) {
    User user;
    const sim::Conference conf = World::Get().AddConference();
    for (const Fault& fault : kFaults) {
        for (const auto stay : {2s, 120s}) {
            const std::string occasion =
                GetParam() + ' ' + fault.name + ", left after " + std::to_string(stay.count()) + " s";
            SCOPED_TRACE(occasion);
            const HangGuard guard(occasion);
            World::Get().ClearCalls();
            fault.plan(GetParam());
            user.Join(conf);
            User::Wait(stay);
            qvo_conf_leave_conf();
            EXPECT_FALSE(World::Get().Calls(GetParam()).empty());
            user.ExpectOneOutcomeForEachJoin();
            if (GetParam() == "join_conf")
                User::Wait(8s);  // otherwise the next join would wait for this one's late answer
            if (GetParam() == "leaveRoom") User::Wait(5s);  // the next join waits until the engine has left
            user.ExpectToJoinAndLeave(conf);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, Answer,
                         testing::Values("get_conf_authinfo", "join_conf", "get_conf_info",
                                         "server_state_detect", "joinRoom", "subscribe_conf_info",
                                         "get_data_conf_param", "oko_conf_join", "leaveRoom", "leave_conf"),
                         [](const auto& operation) { return operation.param; });

}  // namespace
