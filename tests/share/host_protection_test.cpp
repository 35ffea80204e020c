// Marks in the sound and the ban on screenshots, which a host sets for the conference.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "nmx_sdk/aux_calls.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "support/engines.h"
#include "util/Config.h"

namespace {

using namespace std::chrono_literals;
using Status = tagCONFCTRL_S_CONF_STATUS;

// Lets the host of a simulated conference switch on the marks in the sound and the ban on
// screenshots, and checks what reaches the engine and the configuration. Enter creates and joins
// the conference, Set changes its status, and Wait gives the change time to arrive before Marked,
// ToldLast or AreScreenShotsForbidden reads the result. The calls to the engine add up in world,
// so a test that expects a new call has to clear the old ones first.
class HostProtection : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    HostProtection() : JoiningUser(true) {}

    sim::Conference Enter() {
        sim::Conference conf = world.AddConference({.engine = GetParam(), .sharesOverEngine = true});
        conf.Join({.name = "Hanna", .role = sim::Role::Host});
        Join(conf.Id());
        Wait(5s);
        return conf;
    }
    // Settles before each second and once more at the end, so that work started by a timer is done
    // before the clock moves on. Wait(5s) advances five times and settles six times.
    void Wait(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            sim::Settle();
            sim::Clock::Advance(1s);
        }
        sim::Settle();
    }
    /// Whether the engine was told last to mark the sound, or "".
    std::string Marked() { return ToldLast(sorvik::nmx::AUX_NATIVE_SDK_FUNC_SET_DATA_GUARD_AUDIO); }
    /// The value of this function's last call, or "".
    std::string ToldLast(sorvik::nmx::AuxNativeSdkFunc wanted) {
        const std::string function = std::to_string(wanted);
        std::string value;
        // The loop runs to the end instead of stopping at the first match, so a later call
        // replaces the value of an earlier one. After "1" and then "0" for the same function, the
        // result is "0".
        for (const sim::Call& call : world.Calls("sendAuxData")) {
            if (call.args.at(0) == function) value = call.args.at(1);
        }
        return value;
    }
    static bool AreScreenShotsForbidden() {
        return OnLogic([] { return Cfg(CFG_FORBID_SCREEN_SHOTS) != 0; });
    }
};

/// A new media room marks nothing until the engine is told again.
TEST_P(HostProtection, MarksTheSoundInEachMediaRoom) {
    sim::Conference conf = Enter();
    conf.Set(&Status::enableDataGuardAudio, 1);
    Wait(5s);
    EXPECT_EQ(Marked(), "1");

    // Without this, the "1" from before the rejoin would still be found, and the test would pass
    // even if the new room was told nothing.
    world.ClearCalls();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Wait(30s);
    EXPECT_EQ(Marked(), "1");
    if (GetParam() == sim::MediaEngine::Rtc) return;  // its media room is never joined alone
    world.ClearCalls();
    conf.RejoinMedia(1);
    Wait(30s);
    EXPECT_EQ(Marked(), "1");
}

TEST_P(HostProtection, EndsWithTheConference) {
    auto& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    sim::Conference conf = Enter();
    state.SetConfStateNotifyCallback(nullptr);  // the application has closed its window
    conf.Set(&Status::enableDataGuardAudio, 1);
    conf.Set(&Status::forbiddenScreenShotsEnableType, 1);
    Wait(5s);
    EXPECT_TRUE(AreScreenShotsForbidden());
    qvo_conf_leave_conf();
    Wait(5s);
    state.SetConfStateNotifyCallback(&application);

    Enter();
    // The calls have not been cleared since the first conference, in which the marks were switched
    // on. So "0" is found only if the engine was told so explicitly afterwards; silence would
    // leave the old value.
    EXPECT_EQ(Marked(), "0");
    EXPECT_FALSE(AreScreenShotsForbidden());
    // Both "0" and no call at all are accepted here, unlike for the marks.
    EXPECT_NE(ToldLast(sorvik::nmx::AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS), "1");
}

/// Outside of the conference, the user may take screenshots of everything else again.
TEST_P(HostProtection, EndsTheBanWhenTheUserIsOut) {
    const struct {
        const char* name;
        std::function<void(sim::Conference&, sim::Participant&)> act;
        bool isOut;
    } kWays[] = {
        {"leaves", [](auto&, auto&) { qvo_conf_leave_conf(); }, true},
        {"removed", [](auto& conf, auto& host) { host.Remove(conf.User()); }, true},
        {"ended by the host", [](auto& conf, auto&) { conf.End(); }, true},
        {"waiting room", [](auto& conf, auto& host) { host.MoveToWaitingRoom(conf.User()); }, false},
        {"rejoin",
         [this](auto&, auto&) {
             // The join takes 20 seconds but the test looks after 5, so it sees the user in the
             // middle of the rejoin, when the ban must still hold.
             world.DelayNext("join_conf", 20s);
             OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
         },
         false},
    };
    for (const auto& [name, act, isOut] : kWays) {
        SCOPED_TRACE(name);
        sim::Conference conf = Enter();
        conf.Set(&Status::forbiddenScreenShotsEnableType, 1);
        Wait(5s);
        EXPECT_TRUE(AreScreenShotsForbidden());
        sim::Participant host = conf.Join({.name = "Harry", .role = sim::Role::Host});
        act(conf, host);
        Wait(5s);
        EXPECT_EQ(AreScreenShotsForbidden(), !isOut);
        // In the waiting room or during a rejoin the user still belongs to the conference. Only
        // leaving it ends the ban, and it also lets the next round start outside of a conference.
        if (isOut) continue;
        qvo_conf_leave_conf();
        Wait(5s);
        EXPECT_FALSE(AreScreenShotsForbidden());
    }
}

TEST_P(HostProtection, DoesNotEndWhatTheCompanyWants) {
    OkoSetGlobalInt32Cfg(CFG_DATA_GUARD_AUDIO, 1);
    sim::Conference conf = Enter();
    // The company's setting alone is enough for the marks: the host switches them on and off
    // again, and the engine must have been told "1" last both times.
    for (const uint32_t isWantedByHost : {1, 0}) {
        conf.Set(&Status::enableDataGuardAudio, isWantedByHost);
        Wait(5s);
        EXPECT_EQ(Marked(), "1");
    }
}
ON_EACH_ENGINE(HostProtection);

}  // namespace
