// The servers are busy just when the user may enter a conference, or wants to rejoin one.

#include "conffactory/broken_meeting.h"
#include "oko_confctrl/conf_operations.h"
#include "support/engines.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The user waits to be let in, for the host, or for a webinar to begin.
class BusyServers : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // Unscoped, so that a kind converts to a number for SCOPED_TRACE and std::to_string.
    enum Kind { kWaitingRoom, kHost, kWebinar };
    static constexpr Kind kKinds[] = {kWaitingRoom, kHost, kWebinar};

    BusyServers() : JoiningUser(true) {}

    // Brings the user to the point of waiting in a new conference "123". The application hears
    // OnJoinConfSuccess already here, so a second one later means that the user got inside. The
    // calls are cleared last, so that tests count join requests from the admission on.
    void Wait(Kind kind) {
        SCOPED_TRACE(kind);
        conf.emplace(world.AddConference({.id = "123",
                                          .engine = GetParam(),
                                          .isWebinar = kind == kWebinar,
                                          .hasWaitingRoom = kind == kWaitingRoom,
                                          .waitsForHost = kind != kWaitingRoom}));
        // Admit decides by whether `host` is set. A host left over from the previous round would
        // make it call LetIn where a host should join.
        host.reset();
        if (kind == kWaitingRoom) host = conf->Join({.name = "Anna", .role = sim::Role::Host});
        EXPECT_EQ(Join("123"), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        world.ClearCalls();
    }
    /// The host lets the user in, or comes.
    void Admit() {
        if (host) return host->LetIn(conf->User());
        host = conf->Join({.name = "Anna", .role = sim::Role::Host});
    }
    // Leaves the user in the pause between two attempts: the first request has failed, the
    // application has heard nothing, and the user is not inside.
    void AdmitWhileBusy() {
        world.FailNext("join_conf", SDKERR_SERVER_BUSY);
        Admit();
        EXPECT_THAT(Outcomes(), IsEmpty());
        EXPECT_FALSE(conf->User().IsPresent());
    }
    void End() {
        qvo_conf_leave_conf();
        Outcomes();
        conf->End();
        Outcomes();
    }

    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> host;
};

ON_EACH_ENGINE(BusyServers);

// Each round meets three failures in a row, either a busy server or a refused request, and the
// fourth attempt succeeds.
TEST_P(BusyServers, UserGoesOnWaitingAndGetsIn) {
    const std::function<void()> kTroubles[] = {
        [&] { world.FailNext("join_conf", SDKERR_SERVER_BUSY); },
        [&] { world.RefuseNext("join_conf", 7); },
    };
    for (const Kind kind : kKinds) {
        for (const auto& trouble : kTroubles) {
            SCOPED_TRACE(std::to_string(kind) + ' ' + std::to_string(&trouble - kTroubles));
            Wait(kind);
            for (int i = 0; i < 3; ++i) trouble();
            Admit();
            // The library must not ask again at once: 2.9 seconds after the admission there is
            // still only the first request.
            EXPECT_THAT(OutcomesAfter(2900ms), IsEmpty());
            EXPECT_EQ(world.Calls("join_conf").size(), 1u);
            EXPECT_THAT(OutcomesWithin(30s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(conf->User().IsPresent());
            // Three failed requests and the one that succeeded. The user must not leave between
            // them, as the next check shows.
            EXPECT_EQ(world.Calls("join_conf").size(), 4u);
            EXPECT_EQ(world.Calls("leave_conf").size(), 0u);
            End();
        }
    }
}

TEST_P(BusyServers, WaitEndsWhenTheServersStayBusy) {
    for (const Kind kind : kKinds) {
        SCOPED_TRACE(kind);
        Wait(kind);
        // More failures than the 16 requests allowed below, so the servers cannot recover before
        // the library gives up.
        for (int i = 0; i < 40; ++i) world.FailNext("join_conf", SDKERR_SERVER_BUSY);
        Admit();
        // The library must keep trying for at least 99 seconds and give up before 159. Until then
        // the application hears nothing.
        EXPECT_THAT(OutcomesWithin(99s), IsEmpty());
        EXPECT_THAT(OutcomesWithin(60s),
                    ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_BUSY)));
        EXPECT_LE(world.Calls("join_conf").size(), 16u);
        // At least 24 of the 40 failures are still planned and would hit the next round's join.
        world.ForgetPlans();
        End();
    }
}

TEST_P(BusyServers, WaitEndsWhenTheServersNameAReason) {
    for (const Kind kind : kKinds) {
        SCOPED_TRACE(kind);
        Wait(kind);
        AdmitWhileBusy();
        // A full conference is a definite reason, unlike a busy server, so the wait ends with it.
        // ForgetPlans drops a refusal that was not used.
        for (int i = 0; i < 2; ++i) world.FailNext("join_conf", sim::kConferenceFull);
        EXPECT_THAT(OutcomesWithin(12s),
                    ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_CONF_FULL)));
        world.ForgetPlans();
        End();
    }
}

/// The servers keep the user out, and are too busy to take the user off the list of the waiting room.
TEST_P(BusyServers, UserWhoIsKeptOutIsNotListedAsWaiting) {
    Wait(kWaitingRoom);
    world.FailNext("join_conf", sim::kConferenceFull);
    // The first attempt to leave fails as well. The library has to repeat it, or the servers would
    // go on listing the user as waiting.
    world.FailNext("leave_conf", SDKERR_SERVER_BUSY);
    Admit();
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_SERVER_CONF_FULL)));
    OutcomesWithin(kNextAttempt);
    EXPECT_FALSE(conf->User().IsWaiting());
}

/// What the user, a host and the network do until the library asks again.
TEST_P(BusyServers, AnythingCanHappenInThePause) {
    const sim::Conference next = world.AddConference({.id = "200", .engine = GetParam()});
    for (const Kind kind : kKinds) {
        SCOPED_TRACE(kind);
        Wait(kind);
        AdmitWhileBusy();
        qvo_conf_leave_conf();
        Outcomes();
        // The user goes elsewhere during the pause. The planned attempt for "123" must be dropped:
        // one success is told, and the user is present only in "200".
        EXPECT_EQ(Join("200"), 0);
        EXPECT_THAT(OutcomesWithin(20s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(next.User().IsPresent() && !conf->User().IsPresent());
        End();

        Wait(kind);
        AdmitWhileBusy();
        // The conference ends during the pause. The application has to hear of it, although the
        // user never got inside.
        conf->End();
        EXPECT_THAT(OutcomesWithin(20s), ElementsAre(testing::StartsWith("OnConfEndedNotify")));
        EXPECT_EQ(qvo_conf_is_inconf(), 0);

        Wait(kind);
        AdmitWhileBusy();
        // Without signalling for 15 seconds, the attempts fail silently. They must go on
        // afterwards, so that the user gets in once the connection is back.
        world.BreakSignalling();
        EXPECT_THAT(OutcomesWithin(15s), IsEmpty());
        world.HealSignalling();
        EXPECT_THAT(OutcomesWithin(20s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(conf->User().IsPresent());
        End();

        // After long sleep, the library does not join by itself.
        Wait(kind);
        AdmitWhileBusy();
        sim::Clock::MoveDate(70min);
        EXPECT_THAT(OutcomesWithin(20s),
                    ElementsAre(kReconnecting, "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
        End();
    }
    Wait(kWaitingRoom);
    AdmitWhileBusy();
    // Being let in again starts a request at once, without waiting for the pause to end. It also
    // replaces the planned attempt: there are two requests in all and no second success.
    host->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesWithin(20s), IsEmpty());
    EXPECT_EQ(world.Calls("join_conf").size(), 2u);
    End();

    Wait(kWaitingRoom);
    AdmitWhileBusy();
    // Locking the conference during the pause does not shut out a user who has already been let
    // in.
    oko_confctrl_lockconf(host->Handle(), 1);
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre("OnJoinConfSuccess"));
    End();

    Wait(kHost);
    AdmitWhileBusy();
    // The host is gone again before the next attempt. The user must still count as being in a
    // conference and not be dropped.
    host->Leave();
    OutcomesWithin(20s);
    EXPECT_NE(qvo_conf_is_inconf(), 0);
}

/// The host has sent the user back before the servers have answered the second request.
TEST_P(BusyServers, UserWhoIsSentBackIsNotToldToBeInside) {
    Wait(kWaitingRoom);
    // The first request fails, and the second is answered only after ten seconds.
    world.FailNext("join_conf", SDKERR_SERVER_BUSY);
    world.DelayNext("join_conf", 10s);
    Admit();
    OutcomesWithin(kNextAttempt);
    host->MoveToWaitingRoom(conf->User());
    // Twelve seconds cover the late answer to the second request. It must not change the status,
    // since the user is back in the waiting room by then.
    OutcomesWithin(12s);
    EXPECT_TRUE(conf->User().IsWaiting());
    EXPECT_EQ(OnLogic([] { return GetConfFactory()->GetJoinStatus(); }), QVOSDK::JOIN_STATUS_WAITING_ROOM);
}

/// After a break, the management server does not tell where the conference is.
class SilentManagement : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    SilentManagement() : BrokenMeeting({.engine = GetParam()}) {}
};

ON_EACH_ENGINE(SilentManagement);

TEST_P(SilentManagement, UserRejoinsWhereTheConferenceWas) {
    const std::function<void()> kTroubles[] = {
        [&] { world.LoseNext("get_conf_authinfo"); },
        [&] { world.DelayNext("get_conf_authinfo", 15s); },
        [&] { world.FailNext("get_conf_authinfo", SDKERR_SERVER_BUSY); },
        [&] { world.FailNext("get_conf_authinfo", sim::kNoAnswer); },
        [&] { world.RefuseNext("get_conf_authinfo", 7); },
    };
    for (const auto& trouble : kTroubles) {
        SCOPED_TRACE(&trouble - kTroubles);
        trouble();
        BreakConnection();
        sim::Settle();
        // Ten seconds are less than the 15 of the delayed answer, so the library has to go on
        // without it. The next ten seconds include its arrival.
        EXPECT_THAT(OutcomesAfter(10s), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        EXPECT_THAT(OutcomesAfter(10s), IsEmpty());  // a late answer changes nothing
        EXPECT_TRUE(conf->User().IsPresent());
        // The user first entered with microphone and camera open, and the rejoin has to restore
        // both. Each later round starts from the state that this one leaves.
        EXPECT_FALSE(IsMuted());
        EXPECT_TRUE(HasCamera());
    }
}

TEST_P(SilentManagement, UserCanLeaveDuringTheQuestion) {
    world.LoseNext("get_conf_authinfo");
    BreakConnection();
    // Five seconds after the break the lost question is still open. Leaving now must also cancel
    // the rejoin, so nothing more is told and the user does not reappear.
    OutcomesAfter(5s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
    EXPECT_FALSE(conf->User().IsPresent());
}

}  // namespace
