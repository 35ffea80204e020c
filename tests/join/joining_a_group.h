/*
 * Puts the user into conference 123, has a host create its groups, and lets a test move the user
 * to a group and back through the API. The base class starts the library and the simulated world,
 * then the constructor joins, creates the groups, assigns the user and settles. The order matters,
 * because each step needs the one before it. Go and Return hand back the result of the request,
 * while Place asks the simulated conferences, so a test settles in between.
 */
#pragma once

#include <cstring>

#include "join/joining_user.h"
#include "oko_confctrl/request_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"

/// A conference with two groups. The user belongs to the second one.
class JoiningAGroup : public JoiningUser {
protected:
    explicit JoiningAGroup(sim::MediaEngine engine = sim::MediaEngine::Nmx, bool hasSecondNetwork = false,
                           bool sharesOverEngine = false)
        : JoiningUser(engine == sim::MediaEngine::Rtc),
          conf(world.AddConference({.id = "123",
                                    .password = "secret",
                                    .hostPassword = "host",
                                    .engine = engine,
                                    .sharesOverEngine = sharesOverEngine,
                                    .hasSecondNetwork = hasSecondNetwork})) {
        Join("123", "secret");
        // Waits until the join is complete and drops its reports, so that a test hears what
        // happens later.
        Outcomes();
        const uint32_t host = conf.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
        oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
        tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM place{{}, {}, "2"};
        // The number comes from the user's record in the conference, so the user must have joined
        // before.
        std::strcpy(place.callNumber, conf.User().Record().number);
        oko_confctrl_adjust_BC_attendees(host, {1, &place});
        oko_confctrl_control_breakout_conf(host, 0, "123");
        sim::Settle();
    }
    static int Go() {
        const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
        return OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
    }
    static int Return() {
        const QVOSDK::tagReturnConfParam devices{};
        return OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
    }
    /// Where the user is: in the main conference, a group, both or nowhere.
    std::vector<std::string> Place() {
        std::vector<std::string> places;
        for (const sim::Conference& each : world.Conferences()) {
            // A conference with another id than 123 counts as a group. A user who is present in
            // both gives two entries.
            if (each.User().IsPresent()) places.push_back(each.Id() == "123" ? "main" : "group");
        }
        return places;
    }

    sim::Conference conf;
};

/// breakout_join_test.cpp names the engines, for the tests of all files.
class JoiningAGroupOn : public JoiningAGroup, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    JoiningAGroupOn() : JoiningAGroup(GetParam()) {}
};
