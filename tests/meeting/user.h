#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "login/client_login.h"
#include "qvo/capi.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/world.h"
#include "support/application.h"
#include "support/temp_folder.h"

/// The application of a user who has logged in, in a process where the library has not run before. The clock
/// is stopped.
class User {
public:
    explicit User(bool hasRtcEngine = false) {
        tagQvoConfInitParam param{};
        param.rtc_engine_enabled = hasRtcEngine;
        m_logs.Path().copy(param.log_path, sizeof param.log_path - 1);
        EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
        const tagQvoSupportCapability capabilities{
            .isSupportCohosts = 1, .isSupportWaitingRoom = 1, .isSupportPrivateChat = 1};
        EXPECT_EQ(qvo_conf_set_client_capability(&capabilities), SDKERR_SUCCESS);
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
        sim::Clock::TakeOver();
        m_login.LogIn();
        sim::Settle();
    }

    int Join(const sim::Conference& conf) {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        const int result = qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
        if (result == SDKERR_SUCCESS) ++m_joins;
        return result;
    }

    /// Waits in steps, so that several answers can follow each other.
    static void Wait(std::chrono::milliseconds time = kAWhile) {
        for (; time.count() > 0; time -= kAWhile / 4) {
            sim::Settle();
            sim::Clock::Advance(kAWhile / 4);
        }
        sim::Settle();
    }

    /// The outcomes of joins since the last call: S for a success, F for a failure, E for the end of a
    /// conference. A user in the waiting room has a success there, and another one inside.
    std::string Outcomes() {
        Wait();
        std::string outcomes;
        for (const std::string& report : application->Heard()) {
            if (report.starts_with("OnJoinConfSuccess")) outcomes += 'S';
            if (report.starts_with("OnJoinConfFailed")) outcomes += 'F';
            if (report.starts_with("OnConfEndedNotify")) outcomes += 'E';
        }
        return outcomes;
    }

    /// Call this when the user has left all conferences. Each join must have been reported once as a success
    /// or a failure, and each success must have been followed by the end of the conference.
    void ExpectOneOutcomeForEachJoin() {
        int told = 0;
        char before = 'E';
        const std::string outcomes = Outcomes();
        for (const char outcome : outcomes) {
            if (outcome == 'F' || (outcome == 'S' && before != 'S')) ++told;
            before = outcome;
        }
        EXPECT_THAT(outcomes, testing::MatchesRegex("(S+E|F|E)*"));
        EXPECT_EQ(told, std::exchange(m_joins, 0)) << outcomes;
    }

    void ExpectToJoinAndLeave(const sim::Conference& conf) {
        EXPECT_EQ(Join(conf), SDKERR_SUCCESS);
        EXPECT_EQ(Outcomes(), "S");
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        EXPECT_EQ(Outcomes(), "E");
        m_joins = 0;
    }

    void ReplaceCallbacks() {
        application = std::make_unique<Application>();
        m_joins = 0;
    }

    std::unique_ptr<Application> application = std::make_unique<Application>();

private:
    static constexpr std::chrono::milliseconds kAWhile{2000};

    TempFolder m_logs;
    ClientLogin m_login;
    int m_joins = 0;
};
