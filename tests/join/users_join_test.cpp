// The user can leave any conference, and join any other, whatever other participants do.

#include "join/every_join.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

/// Quinn wants to keep the user in the first conference.
class UsersJoin : public TwoConferences {
protected:
    UsersJoin() {
        login.LogIn();
        Outcomes();
        first.Join(sim::Person{.name = "Quinn", .role = sim::Role::Host, .number = "+99300007"});
    }

    /// Advances the clock second by second, so that whatever begins a little later happens too.
    void Wait(int seconds) {
        for (int i = 0; i < seconds; ++i) OutcomesAfter(1s);
    }
    void Leave() {
        qvo_conf_leave_conf();
        Wait(20);
        EXPECT_FALSE(qvo_conf_is_inconf());
    }
    /// Lets ten minutes pass. Until then, an invitation rings after the user has left, and the library does
    /// not accept it by itself.
    void WaitTenMinutes() {
        sim::Clock::Advance(10min);
        Outcomes();
    }
    static void TellOfPhoneCall(QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
    }
    /// Whether a call rings, and the user is in no conference.
    bool IsRinging() {
        sim::Settle();
        const std::vector<std::string> heard = application.Heard();
        const bool isTold = std::ranges::count(heard, "OnConfIncommingNotify {}") == 1;
        return isTold && !first.User().IsPresent() && !second.User().IsPresent() && qvo_conf_is_inconf();
    }

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
};
INSTANTIATE_TEST_SUITE_P(, UsersJoin, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         EngineName);

TEST_P(UsersJoin, ReplacesCallsAndInvitations) {
    const auto open = [&](sim::ConferenceInfo info) {
        info.engine = GetParam();
        sim::Conference conf = world.AddConference(info);
        sim::InviteUser(conf, "Quinn");
        Outcomes();
    };
    const std::pair<const char*, std::function<void()>> kHolds[] = {
        {"a call rings", [&] { first.CallUser("Quinn"), Outcomes(); }},
        {"an invitation is being accepted",
         [&] {
             world.DelayNext("answer_invite_join_conf", 3s);
             sim::InviteUser(first, "Quinn");
             Outcomes();
         }},
        {"the user was invited", [&] { sim::InviteUser(first, "Quinn"), Outcomes(); }},
        {"the user was invited to a waiting room", [&] { open({.hasWaitingRoom = true}); }},
        {"the user was invited and waits for the host", [&] { open({.waitsForHost = true}); }},
        {"the connection has broken since",
         [&] {
             sim::InviteUser(first, "Quinn");
             Outcomes();
             world.BreakMedia();
             Wait(35);
             world.HealMedia();
         }},
    };
    std::vector<JoinFunction> functions(std::begin(kEveryJoin), std::end(kEveryJoin));
    functions.insert(functions.end(), std::begin(kEveryCreation), std::end(kEveryCreation));
    for (const auto& [hold, begin] : kHolds) {
        for (const JoinFunction& function : functions) {
            SCOPED_TRACE(std::string(function.name) + " while " + hold);
            begin();
            EXPECT_TRUE(qvo_conf_is_inconf());
            EXPECT_EQ(function.join("200"), SDKERR_SUCCESS);
            Wait(10);
            const bool isCreation = std::string_view(function.name).starts_with("create");
            EXPECT_TRUE(isCreation ? qvo_conf_is_inconf() : second.User().IsPresent());
            for (const sim::Conference& conf : world.Conferences()) {
                const bool isOwn = isCreation ? conf.Participants().size() == 1 : conf.Id() == "200";
                EXPECT_TRUE(isOwn || (!conf.User().IsPresent() && !conf.User().IsWaiting())) << conf.Id();
            }
            Leave();
            WaitTenMinutes();
            if (HasFailure()) return;
        }
    }
}

/// The application hears of two outcomes: the call or invitation of the other participant ends, and then the
/// user's join succeeds.
TEST_P(UsersJoin, EndOfTheCallIsReportedFirst) {
    first.CallUser("Quinn");
    Outcomes();
    Join("200");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_INVITATION_REJECTED), "OnJoinConfSuccess"));
    Leave();
    WaitTenMinutes();
    sim::InviteUser(first, "Quinn");
    Outcomes();
    Join("200");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF), "OnJoinConfSuccess"));
}

/// Quinn may use another conference and another account each time.
TEST_P(UsersJoin, SucceedsDespiteRepeatedInvitationsAndCalls) {
    for (int i = 0; i < 20; ++i) {
        SCOPED_TRACE(i);
        sim::Conference quinnsConf = world.AddConference({.engine = GetParam()});
        const std::string name = "Quinn " + std::to_string(i);
        quinnsConf.Join(sim::Person{.name = name, .number = "+9940000" + std::to_string(i)});
        const auto hold = [&] { i % 2 ? quinnsConf.CallUser(name) : sim::InviteUser(quinnsConf, name); };
        hold();
        sim::Settle();
        qvo_conf_leave_conf();
        hold();
        sim::Settle();
        world.DelayNext("join_conf", 1s);
        EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
        hold();
        Wait(7);
        EXPECT_TRUE(second.User().IsPresent());
        hold();
        Wait(1);
        EXPECT_TRUE(second.User().IsPresent());
        EXPECT_FALSE(quinnsConf.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The user has chosen these conferences, so another join does not end them.
TEST_P(UsersJoin, DoesNotReplaceAConferenceThatUserChose) {
    const std::pair<const char*, std::function<void()>> kChoices[] = {
        {"joined", [&] { Join("100"); }},
        {"accepted a call",
         [&] {
             first.CallUser("Quinn");
             Outcomes();
             qvo_conf_accept_conf(ConfHandle(), 0);
         }},
        {"accepted an invitation that rang",
         [&] {
             sim::InviteUser(first, "Quinn");
             Outcomes();
             qvo_conf_accept_conf(ConfHandle(), 0);
         }},
    };
    for (const auto& [choice, choose] : kChoices) {
        SCOPED_TRACE(choice);
        choose();
        Outcomes();
        EXPECT_EQ(Join("200"), SDKERR_CONF_EXIST);
        Wait(1);
        EXPECT_TRUE(first.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// While a call rings, the user is in no conference that could have breakout conferences.
TEST_P(UsersJoin, BreakoutConfCannotBeJoinedWhileACallRings) {
    first.CallUser("Quinn");
    Outcomes();
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    const QVOSDK::tagReturnConfParam devices{};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }),
              SDKERR_BREAKOUT_CONF_NOT_EXIST);
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }),
              SDKERR_BREAKOUT_CONF_NOT_EXIST);
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

// ---- After the user has left ----

TEST_P(UsersJoin, InvitationRingsForTenMinutesAfterLeaving) {
    const std::pair<const char*, std::function<void()>> kWaysOut[] = {
        {"leaves", [] { qvo_conf_leave_conf(); }},
        {"ends it", [] { qvo_conf_end_conf(QVO_END_CONF); }},
        {"joins another one", [&] { Join("200"), Outcomes(), qvo_conf_leave_conf(); }},
        {"logs out", [&] { login.LogOut(), Outcomes(), login.LogIn(); }},
    };
    first.Join(sim::Person{.name = "Anna", .number = "+99300008"});
    second.Join(sim::Person{.name = "Quinn", .number = "+99300007"});
    second.Join(sim::Person{.name = "Berta", .number = "+99300009"});
    for (const auto& [way, goOut] : kWaysOut) {
        SCOPED_TRACE(way);
        sim::InviteUser(first, "Quinn");
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        goOut();
        Wait(2);
        application.Heard();
        for (const auto& [conf, caller] : {std::pair(&first, "Anna"), std::pair(&second, "Quinn")}) {
            sim::InviteUser(*conf, caller);
            EXPECT_TRUE(IsRinging()) << caller;
            EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 0);
            Wait(2);
            EXPECT_FALSE(qvo_conf_is_inconf());
        }
        WaitTenMinutes();
    }
    sim::InviteUser(first, "Quinn");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    Outcomes();
    sim::InviteUser(second, "Berta");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess")) << "another conference and another caller";
}

TEST_P(UsersJoin, InvitationRingsHoweverTheUserGotOut) {
    const struct {
        const char* way;
        sim::ConferenceInfo info;
        std::function<void(sim::Conference&, sim::Participant&)> goOut;
    } rows[] = {
        {"removed", {}, [](auto& conf, auto& inviter) { inviter.Remove(conf.User()); }},
        {"ended", {}, [](auto& conf, auto&) { conf.End(); }},
        {"left the waiting room", {.hasWaitingRoom = true}, [](auto&, auto&) { qvo_conf_leave_conf(); }},
        {"the conference has ended meanwhile",
         {.hasWaitingRoom = true},
         [](auto& conf, auto&) { conf.End(); }},
        {"lost in the waiting room",
         {.hasWaitingRoom = true},
         [&](auto&, auto&) {
             for (int attempt = 0; attempt < 3; ++attempt) world.FailNext("join_conf", sim::kConferenceFull);
             sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEART_HANGUP, ConfHandle(), 0);
         }},
    };
    int number = 0;
    for (const auto& row : rows) {
        for (const bool isRingingAccepted : {false, true}) {
            SCOPED_TRACE(std::string(row.way) + (isRingingAccepted ? ", the user had accepted" : ""));
            const sim::Person host{
                .name = "Host", .role = sim::Role::Host, .number = "+9930010" + std::to_string(++number)};
            sim::ConferenceInfo info = row.info;
            info.engine = GetParam();
            sim::Conference conf = world.AddConference(info);
            sim::Participant inviter = conf.Join(host);
            if (isRingingAccepted) TellOfPhoneCall(QVOSDK::TEL_CALL_ACTIVE);
            sim::InviteUser(conf, host.name);
            sim::Settle();
            if (isRingingAccepted) {
                EXPECT_TRUE(IsRinging()) << "the user is on the telephone";
                TellOfPhoneCall(QVOSDK::TEL_CALL_IDLE);
                EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
            }
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
            row.goOut(conf, inviter);
            Wait(20);
            EXPECT_FALSE(qvo_conf_is_inconf());
            application.Heard();
            sim::Conference next = world.AddConference({.engine = GetParam()});
            next.Join(host);
            sim::InviteUser(next, host.name);
            EXPECT_TRUE(IsRinging());
            EXPECT_FALSE(next.User().IsPresent());
            qvo_conf_end_conf(QVO_END_CONF);
            EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_INVITATION_REJECTED)));
            EXPECT_EQ(next.Participants().size(), 1u) << "a conference that only rings is not ended";
            Wait(2);
        }
    }
}

TEST_P(UsersJoin, InvitationRingsAfterTheUserHasChosenAnotherConfInsteadOfWaiting) {
    sim::Conference third = world.AddConference({.id = "300", .engine = GetParam(), .waitsForHost = true});
    third.Join(sim::Person{.name = "Anna", .number = "+99300008"});
    Join("300");
    Outcomes();
    world.FailNext("join_conf", 111081006);  // the host was there only for a moment
    third.Join(sim::Person{.name = "Host", .role = sim::Role::Host}).Leave();
    Outcomes();
    Enter("200");
    Leave();
    sim::InviteUser(third, "Anna");
    EXPECT_TRUE(IsRinging());
    EXPECT_FALSE(third.User().IsPresent());
}

/// The library has accepted an invitation, and the user waits for the host there.
TEST_P(UsersJoin, WaitForTheHostEndsWithAReportWhenAnInvitationRings) {
    if (GetParam() != sim::MediaEngine::Nmx) GTEST_SKIP() << "there, an invited user does not wait";
    Enter("200");
    Leave();
    second.Join(sim::Person{.name = "Berta", .number = "+99300009"});
    sim::Conference third = world.AddConference({.id = "300", .engine = GetParam(), .waitsForHost = true});
    third.Join(sim::Person{.name = "Anna", .number = "+99300008"});
    sim::InviteUser(third, "Anna");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    world.FailNext("join_conf", 111081006);  // the host was there only for a moment
    third.Join(sim::Person{.name = "Host", .role = sim::Role::Host}).Leave();
    Outcomes();
    world.ClearCalls();
    sim::InviteUser(second, "Berta");
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_EQ(world.Calls("leave_conf").size(), 1u);
    EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 0);
}

TEST_P(UsersJoin, RingingInvitationIsAnsweredOnce) {
    const auto ring = [&] {
        sim::InviteUser(first, "Quinn");
        sim::Settle();
        world.ClearCalls();
        EXPECT_TRUE(IsRinging());
    };
    const auto answers = [&] {
        std::vector<std::string> given;
        for (const sim::Call& call : world.Calls("answer_invite_join_conf")) given.push_back(call.args[0]);
        return given;
    };
    Join("100");
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();

    ring();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
    EXPECT_THAT(answers(), ElementsAre("1"));
    qvo_conf_leave_conf();
    Outcomes();

    ring();
    EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 0);
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_INVITATION_REJECTED)));
    EXPECT_THAT(answers(), ElementsAre("0"));
    Wait(2);

    ring();  // the user does not answer, and Quinn does not hang up
    EXPECT_THAT(OutcomesAfter(59s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre(Ended(0)));
    EXPECT_THAT(answers(), ElementsAre("0"));
    EXPECT_FALSE(qvo_conf_is_inconf());
    Wait(2);

    ring();
    tagCONFCTRL_S_HANGUP_INFO hangup{};
    CopyText(hangup.confId, "100");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_INVITE_HANGUP_INFO, 0, 0, hangup);
    EXPECT_THAT(Outcomes(), ElementsAre(Ended(0)));
    EXPECT_THAT(answers(), ElementsAre("0"));
}

TEST_P(UsersJoin, InvitationIsAcceptedOnlyAfterALogin) {
    login.LogOut();
    Outcomes();
    oko_confctrl_create_wss_link();  // for a guest, or by a client that forgets to end the connection
    sim::InviteUser(first, "Quinn");
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(first.User().IsPresent());
    login.LogIn();
    Outcomes();
    sim::InviteUser(first, "Quinn");
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

}  // namespace
