#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <iterator>
#include <sstream>
#include <string>
#include <vector>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_confctrl/operations.h"
#include "qvo/capi.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/world.h"
#include "support/application.h"
#include "support/temp_folder.h"

/// An application whose user joins conferences of the simulated world through the API. The clock stands still
/// unless a test moves it on.
class JoiningUser : public testing::Test {
protected:
    template <class F>
    static auto OnLogic(F f) {
        return RunOnLogic("test", f);
    }

    explicit JoiningUser(bool hasRtcEngine = false) {
        static const int started = [hasRtcEngine] {
            static TempFolder logs;
            tagQvoConfInitParam param{};
            param.rtc_engine_enabled = hasRtcEngine;
            logs.Path().copy(param.log_path, sizeof param.log_path - 1);
            sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
            return qvo_set_init_param(&param);
        }();
        EXPECT_EQ(started, SDKERR_SUCCESS);
        sim::Clock::TakeOver();
        world.SetNetwork({.delay = std::chrono::milliseconds(0)});  // answers come at once
        // The login does this too.
        oko_confctrl_create_wss_link();
        OnLogic([] { ConfJoinJudgement::GetInstance().UpdateLoginResult(SDKERR_SUCCESS); });
        Outcomes();
    }
    ~JoiningUser() override {
        qvo_conf_leave_conf();
        Outcomes();
    }

    int Join(const std::string& confId, const std::string& password = {}) {
        const tagQvoConfAdvanceSet devices{};
        return qvo_conf_join_by_confid(confId.c_str(), password.c_str(), &devices);
    }

    /// The handle of the user's conference, or of the ringing call.
    static uint32_t ConfHandle() {
        return OnLogic([] { return GetConfFactory()->GetConfHandle(); });
    }

    /// Waits until no thread has work left. Returns the reports about joins, breaks and ends since the last
    /// call, each as its method and the number that came with it.
    std::vector<std::string> Outcomes() {
        sim::Settle();
        std::vector<std::string> heard;
        for (const std::string& text : application.Heard()) {
            std::istringstream words(text);
            std::string method, value;
            words >> method >> value;
            const bool isWanted =
                method.starts_with("OnJoinConf") || method.starts_with("OnJoinBreakoutConf") ||
                method.starts_with("OnConfEnded") || method.starts_with("OnStartReconnect") ||
                method.starts_with("OnReconnectSuccess");
            if (isWanted) heard.push_back(value == "{}" ? method : method + ' ' + value);
        }
        return heard;
    }
    std::vector<std::string> OutcomesAfter(std::chrono::milliseconds time) {
        sim::Settle();
        sim::Clock::Advance(time);
        return Outcomes();
    }
    /// The same, but the time passes in steps of a second, so that one event may follow the other.
    std::vector<std::string> OutcomesWithin(std::chrono::seconds time) {
        std::vector<std::string> all = Outcomes();
        for (; time.count() > 0; --time)
            std::ranges::copy(OutcomesAfter(std::chrono::seconds(1)), std::back_inserter(all));
        return all;
    }
    /// The library gives up a rejoin within this time, and after a refusal it begins the next attempt within
    /// the other.
    static constexpr std::chrono::seconds kLongestRejoin{140};
    static constexpr std::chrono::seconds kNextAttempt{9};

    sim::World& world = sim::World::Get();
    Application application;
};
