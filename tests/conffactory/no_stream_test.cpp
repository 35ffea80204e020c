#include "join/joining_user.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/join_notify_records.h"

namespace {

using namespace std::chrono_literals;

class Dbg : public JoiningUser {
protected:
    sim::Conference conf = world.AddConference({.id = "123"});
};

TEST_F(Dbg, A) {
    Join("123");
    sim::Settle();
    application.Heard();
    world.ClearCalls(); world.BreakMedia();
    for (int i = 1; i <= 130; ++i) {
        sim::Clock::Advance(1s);
        sim::Settle();
        for (auto& t : application.Heard())
            if (t.find("Speaker") == std::string::npos && t.find("Quality") == std::string::npos && t.find("Resolution") == std::string::npos) printf("%d %s\n", i, t.c_str());
    }
    for (auto& c : world.Calls()) { printf("call %s", c.operation.c_str()); for (auto& a : c.args) printf(" %s", a.c_str()); puts(""); }
}

}  // namespace
