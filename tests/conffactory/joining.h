/*
 * Lets a test join through the conference factory on simulated time and read what the application
 * was told. Enter and Leave run on the logic thread, Wait moves the clock, and Outcomes lets
 * pending work settle before it collects the reports.
 */
#pragma once

#include "conffactory/with_factory.h"
#include "oko_confctrl/operations.h"
#include "support/application.h"

using namespace std::chrono_literals;

/// Joins through the conference factory, and what the application hears of them.
class JoiningByFactory : public WithFactory {
protected:
    JoiningByFactory() {
        Do([] { oko_confctrl_create_wss_link(); });
        sim::Clock::TakeOver();
        // Throws away what the setup reported, so that a test's first Outcomes starts empty.
        Outcomes();
    }

    // Returns only the immediate answer of the factory; how the join ends has to be read from
    // Outcomes.
    tagSDKERR Enter(const std::string& confId, std::string_view password = {}) {
        const tagQvoConfAdvanceSet devices{};
        const tagSDKERR result =
            OnLogic([&] { return factory.EnterConfByConfId(confId, SecretText(password), &devices); });
        sim::Settle();
        return result;
    }
    void Leave() {
        Do([&] { factory.LeaveConfEx(QVO_LEAVE_CONF, 0); });
    }
    /// The reports about joins, creations and ends since the last call.
    std::vector<std::string> Outcomes() {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const std::string& text) {
            return !text.starts_with("OnJoinConf") && !text.starts_with("OnConfEnded") &&
                   !text.starts_with("OnCreateConf");
        });
        return heard;
    }
    static void Wait(sim::milliseconds time) {
        sim::Clock::Advance(time);
        sim::Settle();
    }

    Application application;
};
