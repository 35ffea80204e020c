#include "join/joining_user.h"

namespace {

using namespace std::chrono_literals;

/// What the application hears while no media arrive, and what is done about it.
TEST_F(JoiningUser, WithoutMediaIsWarnedAndJoinsAgain) {
    world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    application.Heard();
    world.BreakMedia();
    std::vector<std::string> heard;
    for (int second = 1; second <= 35; ++second) {
        sim::Clock::Advance(1s);
        sim::Settle();
        for (const std::string& report : application.Heard()) {
            if (report.starts_with("OnConfNoStream") || report.starts_with("OnStartReconnect"))
                heard.push_back(report);
        }
    }
    EXPECT_THAT(heard, testing::ElementsAre("OnConfNoStreamNotify 15", "OnConfNoStreamNotify 20",
                                            "OnStartReconnectNotify 9"));
}

}  // namespace
