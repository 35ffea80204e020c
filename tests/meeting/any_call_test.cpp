// An application may call any function at any time with any arguments, and the libraries below may raise any
// event. The library must not crash or hang, and must work afterwards.

#include <atomic>
#include <filesystem>
#include <random>
#include <thread>

#include "meeting/hostile_calls.h"
#include "meeting/user.h"
#include "people/CurrentConf.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "support/breakout_confs.h"
#include "support/hang_guard.h"
#include "support/misuse.h"
#include "support/stories.h"

namespace {

void Do(const HostileCall& call, BadInput input) {
    std::printf("%s %d\n", call.name, int(input));  // after a crash, the last line names the call
    std::fflush(stdout);
    const HangGuard guard(call.name);
    call.act(input);
}

void CallAll(
    std::span<const HostileCall> calls, const std::function<void()>& prepare = [] {}) {
    for (const HostileCall& call : calls) {
        for (const BadInput input : kBadInputs) {
            prepare();
            Do(call, input);
        }
    }
}

class AnyCall : public testing::Test {
protected:
    AnyCall() { std::filesystem::current_path(m_folder.Path()); }
    ~AnyCall() override { std::filesystem::current_path("/"); }

    static void BeInAConference(User& user) {
        sim::Settle();
        if (qvo_conf_is_inconf()) return;
        user.Join(sim::World::Get().AddConference());
        User::Wait();
    }
    static void ExpectToWork(User& user) {
        sim::Settle();
        qvo_conf_leave_conf();
        // While the application wants encryption, a conference without it cannot be joined.
        EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr()->EnableE2EE(0),
                  SDKERR_SUCCESS);
        user.Outcomes();
        user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
    }

    TempFolder m_folder;
};

TEST_F(AnyCall, IsSafeBeforeTheStartAndAfterTheEnd) {
    const ProvokedMisuse misuse;  // caused by events that no server sends
    for (const bool isAfterTheEnd : {false, true}) {
        if (isAfterTheEnd) qvo_conf_uninit();
        CallAll(ApplicationCalls());
        CallAll(LoginCalls());
    }
}

TEST_F(AnyCall, IsSafeOutsideAConference) {
    const ProvokedMisuse misuse;  // caused by events that no server sends
    User user;
    CallAll(ApplicationCalls(), sim::Settle);
    CallAll(LowerLibraryEvents(), sim::Settle);
    ExpectToWork(user);
    CallAll(LoginCalls(), sim::Settle);
}

TEST_F(AnyCall, IsSafeInAConference) {
    const ProvokedMisuse misuse;  // caused by events that no server sends
    User user;
    const auto beInAConference = [&] { BeInAConference(user); };
    CallAll(ApplicationCalls(), beInAConference);
    ExpectToWork(user);
    CallAll(LowerLibraryEvents(), beInAConference);
    ExpectToWork(user);
    CallAll(LoginCalls(), beInAConference);  // the account may be logged out after that
}

/// Until the breakout conference has answered, the user has no conference that a request could name.
TEST_F(AnyCall, IsSafeDuringAMoveToABreakoutConf) {
    User user;
    const auto isBetween = [] {
        return RunOnLogic("test", [] { return CurrentConf() && !CurrentConf()->confHandle; });
    };
    const auto moveToBreakoutConf = [&] {
        sim::Settle();
        if (isBetween()) return;
        qvo_conf_leave_conf();
        User::Wait(std::chrono::minutes(1));
        sim::Conference conf = sim::World::Get().AddConference();
        user.Join(conf);
        User::Wait();
        OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
        sim::Settle();
        sim::World::Get().DelayNext("join_conf", std::chrono::seconds(5));
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->JoinBreakoutConfById(&breakoutConf);
        sim::Settle();
        ASSERT_TRUE(isBetween());
    };
    for (const HostileCall& call : ApplicationCalls()) {
        ASSERT_NO_FATAL_FAILURE(moveToBreakoutConf()) << "before " << call.name;
        Do(call, BadInput::Empty);
    }
}

class Threads : public AnyCall, public testing::WithParamInterface<int> {};

TEST_P(Threads, MayCallWhileTheLibraryStartsAndEnds) {
    const ProvokedMisuse misuse;
    std::atomic<bool> isOver{false};
    std::atomic<int> calls{0};
    std::vector<std::jthread> callers;
    for (int i = 0; i < 4; ++i) {
        callers.emplace_back([&, i] {
            std::mt19937 random(4 * GetParam() + i);
            while (!isOver) {
                const auto functions = ApplicationCalls();
                functions[random() % functions.size()].act(kBadInputs[random() % std::size(kBadInputs)]);
                ++calls;
            }
        });
    }
    const auto let = [&](int more) {
        for (const int until = calls + more; calls < until;) std::this_thread::yield();
    };
    const HangGuard guard("threads");
    let(100);
    {
        User user;
        let(3000);
        qvo_conf_uninit();
    }
    let(100);
    isOver = true;
}

INSTANTIATE_TEST_SUITE_P(, Threads, StorySeeds(4));

class AnyOrder : public AnyCall, public testing::WithParamInterface<int> {};

TEST_P(AnyOrder, OfCallsIsSafe) {
    const ProvokedMisuse misuse;  // caused by events that no server sends
    User user;
    std::mt19937 random(GetParam());
    const auto oneOf = [&](auto& items) { return items[random() % std::size(items)]; };
    const std::span<const HostileCall> all[] = {ApplicationCalls(), LowerLibraryEvents()};
    for (int i = 0; i < 1000; ++i) {
        if (random() % 20 == 0) BeInAConference(user);
        const auto calls = oneOf(all);
        Do(oneOf(calls), oneOf(kBadInputs));
        if (random() % 4 == 0) sim::Settle();
        if (random() % 20 == 0) User::Wait();
    }
    ExpectToWork(user);
}

INSTANTIATE_TEST_SUITE_P(, AnyOrder, StorySeeds(8));

}  // namespace
