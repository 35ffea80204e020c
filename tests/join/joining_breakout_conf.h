#pragma once

#include "join/joining_user.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "support/breakout_confs.h"

/// A conference with two breakout conferences. The user is assigned to the second one.
class JoiningBreakoutConf : public JoiningUser {
protected:
    explicit JoiningBreakoutConf(sim::MediaEngine engine = sim::MediaEngine::Nmx,
                                 bool hasSecondNetwork = false, bool sharesOverEngine = false)
        : JoiningUser(engine == sim::MediaEngine::Rtc),
          conf(world.AddConference({.id = "123",
                                    .password = "secret",
                                    .hostPassword = "host",
                                    .engine = engine,
                                    .sharesOverEngine = sharesOverEngine,
                                    .hasSecondNetwork = hasSecondNetwork})) {
        Join("123", "secret");
        Outcomes();
        OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
        sim::Settle();
    }
    static int JoinBreakoutConf() {
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
        return OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
    }
    static int ReturnToMainConf() {
        const QVOSDK::tagReturnConfParam devices{};
        return OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
    }
    /// Joins the breakout conference and returns while the main conference has its waiting room open, so that
    /// the user has to wait.
    void ReturnAndWait() {
        JoinBreakoutConf();
        Outcomes();
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
        ReturnToMainConf();
        Outcomes();
        ASSERT_TRUE(conf.User().IsWaiting());
    }
    /// Where the user is: in the main conference, a breakout conference, both or none.
    std::vector<std::string> Place() {
        std::vector<std::string> places;
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent()) places.push_back(each.Id() == "123" ? "main" : "breakoutConf");
        }
        return places;
    }

    sim::Conference conf;
};

/// breakout_join_test.cpp instantiates this suite for the tests of all files.
class JoiningBreakoutConfOnEngine : public JoiningBreakoutConf,
                                    public testing::WithParamInterface<sim::MediaEngine> {
protected:
    JoiningBreakoutConfOnEngine() : JoiningBreakoutConf(GetParam()) {}
};

struct BreakoutConfWithEngineShares : JoiningBreakoutConf {
    BreakoutConfWithEngineShares() : JoiningBreakoutConf(sim::MediaEngine::Nmx, false, true) {}
};
