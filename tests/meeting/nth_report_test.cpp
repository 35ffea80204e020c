// The application may do anything inside any report. For each report of a whole meeting, the meeting is run
// once, and the application acts inside that report.

#include <atomic>

#include "meeting/user.h"
#include "msgcenter/BlockedTime.h"
#include "support/engines.h"
#include "support/hang_guard.h"

namespace {

/// The user joins a conference in which events of most kinds happen, and leaves it. After the application has
/// acted, the steps follow each other without a pause, so that many events reach the library too late.
void Meet(User& user, const std::atomic<bool>& hasActed) {
    sim::World& world = sim::World::Get();
    sim::Conference conf = world.AddConference({.hasWaitingRoom = true});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .isMuted = false});
    sim::Participant ben = conf.Join(sim::Person{.name = "Ben", .isMuted = false});
    const std::function<void()> steps[] = {
        [&] { user.Join(conf); },
        [&] { anna.LetIn(conf.User()); },
        [&] { anna.LetIn(ben); },
        [&] { anna.Speak(); },
        [&] { ben.RaiseHand(); },
        [&] { ben.StartShare(); },
        [&] { anna.Mute(ben); },
        [&] { anna.MakeHost(conf.User()); },
        [&] { qvo_conf_mute_all(1, 0); },
        [&] { qvo_conf_lock_conf(1); },
        [&] { ben.Leave(); },
        [&] { qvo_conf_leave_conf(); },
    };
    for (const auto& step : steps) {
        step();
        if (!hasActed) User::Wait();
    }
    conf.End();
}

constexpr size_t kFewestReports = 80;
/// Each test case takes one of 16 reports, so that the cases can run on all processors.
constexpr size_t kShares = 16;

// ---- The application leaves, ends or joins a conference inside a report ----

struct Act {
    const char* name;
    void (*act)(User&);
};
void PrintTo(const Act& act, std::ostream* out) {
    *out << act.name;
}

class InEachReport : public testing::TestWithParam<std::tuple<Act, size_t>> {};

TEST_P(InEachReport, TheApplicationMayAct) {
    const auto& [act, share] = GetParam();
    User user;
    std::atomic<bool> hasActed = true;
    for (size_t number = 1 + share; hasActed && !HasFailure(); number += kShares) {
        const std::string occasion = act.name + (" inside report " + std::to_string(number));
        SCOPED_TRACE(occasion);
        const HangGuard guard(occasion);
        hasActed = false;
        user.application->CallDuringReport(number, [&, act = act.act] {
            hasActed = true;
            act(user);
        });
        Meet(user, hasActed);
        if (user.application) {
            user.application->CallDuringReport(0, {});
            qvo_conf_leave_conf();  // leaves the conference that the application may have joined
            user.ExpectOneOutcomeForEachJoin();
        } else {
            user.ReplaceCallbacks();
        }
        user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
        EXPECT_TRUE(hasActed || number > kFewestReports);
    }
}

const Act kActs[] = {
    {"Leave", [](User&) { qvo_conf_leave_conf(); }},
    {"End", [](User&) { qvo_conf_end_conf(QVO_END_CONF); }},
    {"JoinAnother",
     [](User& user) {
         qvo_conf_leave_conf();
         EXPECT_EQ(user.Join(sim::World::Get().AddConference()), SDKERR_SUCCESS);
     }},
    {"DeleteItsCallbacks", [](User& user) { user.application.reset(); }},
};
INSTANTIATE_TEST_SUITE_P(, InEachReport,
                         testing::Combine(testing::ValuesIn(kActs), testing::Range<size_t>(0, kShares)),
                         [](const auto& info) {
                             return std::get<Act>(info.param).name +
                                    std::to_string(std::get<size_t>(info.param));
                         });

// ---- The application stays in a report, with a dialog or in a debugger, while the meeting goes on ----

class SlowApplication : public testing::TestWithParam<sim::MediaEngine> {};

TEST_P(SlowApplication, StaysInTheConference) {
    User user(true);
    std::atomic<bool> hasActed = true;
    for (size_t number = 1; hasActed && !HasFailure(); ++number) {
        const std::string occasion = "after report " + std::to_string(number);
        SCOPED_TRACE(occasion);
        const HangGuard guard(occasion);
        sim::Conference conf = sim::World::Get().AddConference({.engine = GetParam()});
        conf.Join("Anna");
        hasActed = false;
        user.application->CallDuringReport(number, [&] {
            hasActed = true;
            User::Wait(std::chrono::seconds(40));
            AddBlockedTime(40000);
        });
        user.Join(conf);
        EXPECT_EQ(user.Outcomes(), "S");
        EXPECT_TRUE(conf.User().IsPresent());
        user.application->CallDuringReport(0, {});
        qvo_conf_leave_conf();
        EXPECT_EQ(user.Outcomes(), "E");
    }
}

ON_EACH_ENGINE(SlowApplication);

// ---- Shutting down, which is possible once in a process ----

enum Exit { kShutDown = 10, kNotReached, kToldAfterwards, kAnsweredAfterwards };

[[noreturn]] void ShutDownInReport(size_t number) {
    std::atomic<Exit> result = kNotReached;
    {
        const HangGuard guard("shut down inside report " + std::to_string(number));
        User user;
        std::atomic<bool> hasActed = false;
        user.application->CallDuringReport(number, [&] {
            hasActed = true;
            qvo_conf_uninit();
            result = kShutDown;
            user.application->Heard();
        });
        Meet(user, hasActed);
        if (result == kShutDown) {
            if (!user.application->Heard().empty()) result = kToldAfterwards;
            if (qvo_conf_lock_conf(1) != SDKERR_FAILED) result = kAnsweredAfterwards;
        }
    }
    std::exit(result);
}

class ShuttingDownInEachReport : public testing::TestWithParam<size_t> {};

TEST_P(ShuttingDownInEachReport, IsPossible) {
    bool isReached = true;
    for (size_t number = 1 + GetParam(); isReached && !HasFailure(); number += kShares) {
        const auto isFine = [&](int status) {
            isReached = testing::ExitedWithCode(kShutDown)(status);
            return isReached || (number > kFewestReports && testing::ExitedWithCode(kNotReached)(status));
        };
        EXPECT_EXIT(ShutDownInReport(number), isFine, "") << "inside report " << number;
    }
}

INSTANTIATE_TEST_SUITE_P(, ShuttingDownInEachReport, testing::Range<size_t>(0, kShares));

}  // namespace
