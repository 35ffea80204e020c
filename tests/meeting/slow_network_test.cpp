// An ordinary meeting over a network on which each answer takes long, such as a satellite link.

#include "meeting/user.h"
#include "oko_confctrl/operations.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "support/own_voice.h"

using namespace std::chrono_literals;

namespace {

class SlowNetwork : public testing::TestWithParam<sim::MediaEngine> {
protected:
    /// Where the participants hear the user.
    std::string Place() {
        // Ten seconds pass in 20 steps of 500 ms, and the delay of 300 ms fits into each step, so
        // a chain of requests that wait for one another can finish before anything is checked.
        User::Wait(10s);
        std::string place;
        for (const sim::Conference& each : world.Conferences()) {
            // The words add up: a user heard in both conferences at once gives a longer text such
            // as "mainbreakout", which fails the comparison, and one heard nowhere gives an empty
            // text.
            if (each.User().IsPresent() && OwnVoice::IsHeardIn(each))
                place += each.Id() == conf.Id() ? "main" : "breakout";
        }
        return place;
    }

    sim::World& world = sim::World::Get();
    User user{true};
    sim::Conference conf = world.AddConference({.engine = GetParam()});
};

TEST_P(SlowNetwork, KeepsNobodyOut) {
    // The fixture has logged the user in by now, so the delay applies from the joins on.
    world.SetNetwork({.delay = 300ms});
    sim::Participant host = conf.Join({.name = "Harry", .role = sim::Role::Host});
    user.Join(conf);
    EXPECT_EQ(Place(), "main") << "after the join";

    oko_confctrl_open_waiting_room(host.Handle(), 1);
    host.MoveToWaitingRoom(conf.User());
    EXPECT_EQ(Place(), "");
    host.LetIn(conf.User());
    EXPECT_EQ(Place(), "main") << "after the waiting room";
    oko_confctrl_open_waiting_room(host.Handle(), 0);

    conf.RejoinMedia(1);
    EXPECT_EQ(Place(), "main") << "after a change of the media room";

    OpenBreakoutConfs(conf, host);
    User::Wait();
    RunOnLogic("test", [] {
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isMicOn = 1};
        return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf);
    });
    EXPECT_EQ(Place(), "breakout");
    RunOnLogic("test", [] {
        const QVOSDK::tagReturnConfParam devices{.isMicOn = 1};
        return ConfSDKInterfaceImpl::ReturnMainconf(&devices);
    });
    EXPECT_EQ(Place(), "main") << "after the breakout conference";
    // Nothing above takes the reports from the application, so this one check covers the whole
    // test. A reconnect notice at any step fails it, even if the voice was back in time.
    EXPECT_THAT(user.application->Heard(),
                testing::Not(testing::Contains(testing::StartsWith("OnStartReconnectNotify"))));
}

ON_EACH_ENGINE(SlowNetwork);

}  // namespace
