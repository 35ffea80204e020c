// Random stories in a conference with breakout conferences, whose host moves participants while the network
// breaks and heals. The user is in one place only, and the application knows which. Each request gets an
// answer, and the user can always leave.

#include <algorithm>
#include <functional>
#include <random>

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/attendee_operations.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "support/any_conference.h"
#include "support/breakout_confs.h"
#include "support/stories.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using Status = tagCONFCTRL_S_CONF_STATUS;

// Each test parameter seeds one generator, which draws the steps of a story, and the flags
// isOutcomeDue and isInside hold what the application has been told so far. Ask marks an outcome
// as due when a request is accepted. Listen checks each join or end report against the flags, then
// updates them. Wait moves the simulated clock in small steps, heals a break when its time is up
// and listens after each step. After the story, the flags are compared with the client's own state
// and with the servers' lists. The members depend on each other in the order of their declaration.
class AnyBreakoutConf : public JoiningUser, public testing::WithParamInterface<int> {
protected:
    AnyBreakoutConf() : JoiningUser(true) {
        login.LogIn();
        Outcomes();
    }

    // Gives 0 to limit - 1, so Below(2) is a coin flip; the limit must be positive. Each call
    // advances the one generator, so adding, removing or reordering calls turns a seed into
    // another story.
    int Below(int limit) { return static_cast<int>(random() % static_cast<uint32_t>(limit)); }

    void Ask(const std::string& what, int result) {
        story += what + " -> " + std::to_string(result) + '\n';
        // A refused request owes no outcome, but it must not cancel one that an earlier request
        // still owes, hence |= instead of an assignment.
        isOutcomeDue |= result == SDKERR_SUCCESS;
    }
    void GoTo(const std::string& breakoutConf) {
        QVOSDK::tagJoinBreakoutConfByIdParam target{};
        CopyText(target.breakoutId, breakoutConf);
        Ask("the user moves to " + breakoutConf,
            OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&target); }));
    }
    void ReturnToMainConf() {
        const QVOSDK::tagReturnConfParam devices{};
        Ask("the user returns", OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }));
    }
    void Leave() {
        // Lets Listen accept the end report although the conference isn't locked. It must be set
        // before Listen runs and cleared after it, or later unexpected ends would pass as well.
        isLeaving = true;
        qvo_conf_leave_conf();
        Listen();
        isLeaving = false;
        EXPECT_FALSE(isOutcomeDue || isInside || qvo_conf_is_inconf());
    }
    /// Follows the host's orders, as a client does.
    void Listen() {
        sim::Settle();
        // Obeyed only after the loop, so the reports already heard are judged by the flags from
        // before the new request. If there are several orders, the last one wins: a move followed
        // by a stop leads to "0".
        std::string order;
        for (const std::string& text : application.Heard()) {
            const auto is = [&](const char* start) { return text.starts_with(start); };
            if (is("OnMoveAttendeeInBreakoutConfNotify")) {
                order = application.Last<QVOSDK::tagMoveBreakoutConfAttendeeInfo>().targetBreakoutId;
            }
            // As a target, "0" means the main conference, as when the host calls the user back.
            if (is("OnStopBreakoutConfNotify")) order = "0";
            const bool isEnd = is("OnConfEnded");
            if (!isEnd && !is("OnJoinConf") && !is("OnJoinBreakoutConf")) continue;
            story += "    " + text + '\n';
            // The conference ends for the user only if it is locked, because it then refuses a rejoin after a
            // break.
            EXPECT_TRUE(isLeaving || (isEnd ? main.Get(&Status::isLocked) : isOutcomeDue || isInside));
            // An end puts the user outside and a success puts the user inside. A failure keeps the
            // value, so a user whose move is refused still counts as inside.
            isInside = !isEnd && (isInside || text.find("Success") != std::string::npos);
            isOutcomeDue = false;
        }
        if (!order.empty()) GoTo(order);
    }
    void Wait(std::chrono::milliseconds time) {
        // Time passes in steps of 500 ms, so a length that isn't a multiple is rounded up.
        // Wait(0ms) does nothing and doesn't listen.
        for (; time > 0ms; time -= 500ms) {
            sim::Clock::Advance(500ms);
            // Breaks last whole seconds, so the countdown hits 0 exactly: 1 s becomes 500 ms, then
            // 0, and the network heals once. At 0 the first condition stops further counting.
            if (brokenFor > 0ms && (brokenFor -= 500ms) == 0ms) world.Heal();
            Listen();
        }
    }

    void Call(const std::string& breakoutConf) {
        tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{};
        CopyText(move.callNumber, ClientAccount().number);
        CopyText(move.targetBreakoutId, breakoutConf);
        oko_confctrl_move_bc_attendee(harry.Handle(), move);
    }
    void CloseBreakoutConfs() { oko_confctrl_control_breakout_conf(harry.Handle(), 1, main.Id().c_str()); }
    void Break(bool isSignalling, bool isMedia) {
        // One break at a time: a second one would overwrite the time left of the first.
        if (brokenFor > 0ms) return;
        if (isSignalling) world.BreakSignalling();
        if (isMedia) world.BreakMedia();
        // The inner draw picks the range, so half of the breaks last 1 to 10 s and the others 1 to
        // 60 s.
        brokenFor = std::chrono::seconds(1 + Below(Below(2) ? 10 : 60));
        story += "for " + std::to_string(brokenFor / 1s) + " s\n";
    }
    void DelayAnswer() {
        constexpr const char* kOperations[] = {"pre_leaveconf", "join_conf",       "joinRoom",
                                               "JoinRoom",      "report_joinconf", "subscribe_conf_info"};
        DelayOneAnswer(kOperations, random, story);
    }

    void TakeNextStep() {
        // After a leave or an end, the next step starts with a new join, so the rest of the story
        // doesn't play without the user.
        if (!isInside && !isOutcomeDue) Ask("the user joins", Join(main.Id()));
        // Drawn before the action is chosen, and even if that action has no use for it. The result
        // is "1" or "2".
        const std::string breakoutConf = std::to_string(1 + Below(2));
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"the user moves to a breakout conference", [&] { GoTo(breakoutConf); }},
            {"the user returns", [&] { ReturnToMainConf(); }},
            {"the user leaves", [&] { Leave(); }},
            {"the host moves the user", [&] { Call(breakoutConf); }},
            {"the host calls the user back", [&] { Call("0"); }},
            {"the host moves the user to the waiting room", [&] { harry.MoveToWaitingRoom(main.User()); }},
            {"the host lets the user in", [&] { harry.LetIn(main.User()); }},
            {"the host locks the conference", [&] { main.Set(&Status::isLocked, 1); }},
            {"the host unlocks the conference", [&] { main.Set(&Status::isLocked, 0); }},
            {"the host opens the breakout conferences", [&] { OpenBreakoutConfs(main, harry); }},
            {"the host closes the breakout conferences", [&] { CloseBreakoutConfs(); }},
            {"the connection breaks", [&] { Break(true, false); }},
            {"media are lost", [&] { Break(false, true); }},
            {"the connection breaks and media are lost", [&] { Break(true, true); }},
            {"an answer will be late", [&] { DelayAnswer(); }},
        };
        const auto& [name, act] = actions[Below(std::size(actions))];
        story += std::string("* ") + name + '\n';
        act();
        Listen();
        // In two of three cases the pause is 0 to 2.5 s, so the next step can fall into a join or
        // move that is still running. Otherwise it is 0 to 19 s.
        Wait(Below(3) ? Below(6) * 500ms : Below(20) * 1s);
    }

    /// All conferences in which the servers list the user, as a participant or in the waiting room.
    std::vector<sim::Conference> Places() {
        std::vector<sim::Conference> places = world.Conferences();
        std::erase_if(places, [](const sim::Conference& conf) {
            return !conf.User().IsPresent() && !conf.User().IsWaiting();
        });
        return places;
    }
    /// Whether the media engine receives the participant's voice. The conference servers report speakers as
    /// well, but only the media engine reports their average volume.
    bool Hears(sim::Participant participant) {
        participant.Speak(75);
        // Wait also listens, so reports that arrive meanwhile still update the flags.
        Wait(3s);
        return OnLogic([] {
            const auto speakers = CallbackToQvosdkHelper::GetSpeakerList();
            // The participant speaks at 75, so a lower volume must be an average and thus comes
            // from the media engine.
            return std::ranges::any_of(*speakers, [](const auto& speaker) { return speaker.volume < 75; });
        });
    }
    void ExpectToKnowWhereUserIs() {
        story += "all disturbances end\n";
        EXPECT_FALSE(isOutcomeDue);
        EXPECT_EQ(qvo_conf_is_inconf(), isInside);
        // The flag counts as 0 or 1: the servers list the user in exactly one conference, or in
        // none. This must be an ASSERT, because Places()[0] below needs an entry.
        ASSERT_EQ(Places().size(), isInside);
        if (!isInside) return;
        sim::Conference place = Places()[0];
        const bool isInWaitingRoom = place.User().IsWaiting();
        const auto status = qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetJoinStatus();
        EXPECT_EQ(status == QVOSDK::JOIN_STATUS_WAITING_ROOM, isInWaitingRoom);
        EXPECT_EQ(status == QVOSDK::JOIN_STATUS_BREAKOUT, place.Get(&Status::isBreakoutSubConf));
        EXPECT_EQ(ConfHandle(), place.User().Handle());
        // Exactly one of the two must hold: a user in the waiting room hears nobody, and a user in
        // any other place hears Anna.
        EXPECT_NE(Hears(place.Join("Anna")), isInWaitingRoom);
    }

    // Odd seeds play with one engine and even seeds with the other. Both the login and the
    // conference need this value, so it is declared before them.
    const sim::MediaEngine engine = GetParam() % 2 ? sim::MediaEngine::Nmx : sim::MediaEngine::Rtc;
    std::mt19937 random{static_cast<uint32_t>(GetParam())};
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(engine)}};
    std::string story;
    sim::Conference main = world.AddConference(VaryConference({.engine = engine}, random, story));
    sim::Participant harry = main.Join({.name = "Harry", .role = sim::Role::Host});
    // Time left until Wait heals the network; 0 means that there is no break.
    std::chrono::milliseconds brokenFor{0};
    bool isOutcomeDue = false;
    bool isInside = false;
    bool isLeaving = false;
};

TEST_P(AnyBreakoutConf, ApplicationKnowsWhereUserIs) {
    Ask("the user joins", Join(main.Id()));
    Listen();
    OpenBreakoutConfs(main, harry);
    for (int i = 0; i < 20 && !HasFailure(); ++i) TakeNextStep();
    // A break may still be running here. Its countdown isn't reset, but it is at most 60 s, so the
    // following Wait brings it to 0 and heals again.
    world.Heal();
    Wait(60s);
    ExpectToKnowWhereUserIs();
    // If the story ended in the waiting room, this is the way out of it, and the second check can
    // demand that the user no longer waits.
    harry.LetIn(main.User());
    Wait(40s);  // answers may still be late
    EXPECT_FALSE(main.User().IsWaiting());
    ExpectToKnowWhereUserIs();
    Leave();
    Wait(10s);
    EXPECT_THAT(Places(), testing::IsEmpty());
    const sim::Conference next = world.AddConference({.engine = engine});
    Ask("the user joins the next conference", Join(next.Id()));
    Wait(40s);
    EXPECT_TRUE(next.User().IsPresent());
    ExpectToKnowWhereUserIs();
    if (HasFailure()) std::printf("%s", story.c_str());
}

INSTANTIATE_TEST_SUITE_P(, AnyBreakoutConf, StorySeeds(12));

}  // namespace
