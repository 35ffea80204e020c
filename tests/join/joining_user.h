#pragma once

#include <gmock/gmock.h>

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
        world.SetNetwork({.delay = std::chrono::milliseconds(0)});  // what answers, does so at once
        // As the login does.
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

    /// Of where he is, or of the call that rings.
    static uint32_t ConfHandle() {
        return OnLogic([] { return GetConfFactory()->GetConfHandle(); });
    }

    /// What became of joins and conferences since the last call, once nothing is left to do. Each is a method
    /// and a number that came with it.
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

    sim::World& world = sim::World::Get();
    Application application;
};
