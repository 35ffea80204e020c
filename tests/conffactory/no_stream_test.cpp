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

/// Conference control was told of media that stay away, and acts on that until it hears otherwise.
TEST_F(JoiningUser, TellsConferenceControlOfMediaThatAreBackAfterTheRejoin) {
    world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    world.BreakMedia();
    for (int second = 0; second < 35; ++second) OutcomesAfter(1s);
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "1");
    world.HealMedia();
    for (int second = 0; second < 90; ++second) OutcomesAfter(1s);
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "0");
}

}  // namespace
