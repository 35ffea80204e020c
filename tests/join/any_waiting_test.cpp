// Random stories: the user joins a conference that waits for its host, has a waiting room or is a live
// stream. Whatever hosts and the network do, the application knows where the user is. In the end the user is
// in the conference, and can leave it for good.

#include <random>

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/conf_operations.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "support/any_conference.h"
#include "support/stories.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using std::chrono::milliseconds;

// Follows one user through 12 random events in a single conference and keeps its own clock, now,
// beside the simulated one. Every event ends in Wait, which advances both clocks, heals the
// network when healsAt is reached and passes new reports to Listen. Listen notes the last reported
// join status and whether the user is out, in which case the user joins again. At the end the
// network is healed and a host lets the user in. Then the reported status, the client's state and
// the servers' records must agree, also about the raised hand.
class AnyWaitingRoom : public JoiningUser, public testing::WithParamInterface<int> {
protected:
    AnyWaitingRoom() : JoiningUser(true) { login.LogIn(); }

    void Play() {
        UserJoins();
        for (int i = 0; i < 12 && !HasFailure(); ++i) SomethingHappens();
        HealAndLetUserIn();
        ExpectToBeInside();
        ExpectToLeaveForGood();
        if (HasFailure()) std::printf("%s", story.c_str());
    }

    void SomethingHappens() {
        // An action is drawn evenly from 15 entries, so the repeated ones are more likely: breaks,
        // hand movements and passing time have 3 chances in 15 each.
        static constexpr void (AnyWaitingRoom::*kActions[])() = {&AnyWaitingRoom::ConnectionBreaks,
                                                                 &AnyWaitingRoom::ConnectionBreaks,
                                                                 &AnyWaitingRoom::ConnectionBreaks,
                                                                 &AnyWaitingRoom::AnswerIsLate,
                                                                 &AnyWaitingRoom::HostJoins,
                                                                 &AnyWaitingRoom::HostLeaves,
                                                                 &AnyWaitingRoom::HostPauses,
                                                                 &AnyWaitingRoom::HostLetsUserIn,
                                                                 &AnyWaitingRoom::HostMovesUserToWaitingRoom,
                                                                 &AnyWaitingRoom::UserMovesHand,
                                                                 &AnyWaitingRoom::UserMovesHand,
                                                                 &AnyWaitingRoom::UserMovesHand,
                                                                 &AnyWaitingRoom::TimePasses,
                                                                 &AnyWaitingRoom::TimePasses,
                                                                 &AnyWaitingRoom::TimePasses};
        (this->*kActions[Below(std::size(kActions))])();
        // About half of the time no time passes before the next event; otherwise it is less than
        // 1.5 s, so events can overlap.
        Wait(Below(2) * Below(1500) * 1ms);
        if (isOut) UserJoins();
    }
    void HealAndLetUserIn() {
        Tell("all disturbances end");
        if (healsAt) ConnectionHeals();
        Wait(30s);
        for (int i = 0; i < 2; ++i) {  // a break may bring the user back to the waiting room once
            if (isOut) UserJoins();
            // Brings a host in even if the conference isn't a webinar, which also starts a
            // conference that waits for its host.
            Pause(false);
            HostLetsUserIn();
            Wait(60s);
        }
    }
    void ExpectToBeInside() {
        EXPECT_FALSE(isOut);
        EXPECT_EQ(toldStatus, QVOSDK::JOIN_STATUS_IN_CONF);
        EXPECT_EQ(state.GetJoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
        EXPECT_TRUE(qvo_conf_is_inconf() && conf.User().IsPresent());
        const bool isHandUp = conf.User().Record().isHandup;
        EXPECT_EQ(isHandUp, state.GetSelfHandup());
        // Without a known wish the hand is compared with itself, so either position passes.
        EXPECT_EQ(isHandUp, wantedHand.value_or(isHandUp));
    }
    void ExpectToLeaveForGood() {
        Tell("the user leaves, and joins the next conference");
        qvo_conf_leave_conf();
        OutcomesAfter(5s);
        EXPECT_FALSE(conf.User().IsPresent() || qvo_conf_is_inconf());
        const sim::Conference next = world.AddConference({.engine = engine});
        Join(next.Id());
        Wait(10s);
        EXPECT_TRUE(next.User().IsPresent() && !conf.User().IsPresent());
    }

    void UserJoins() {
        tagQvoAnonymousConfInfo guest{};
        CopyText(guest.confId, conf.Id());
        const bool isGuest = Below(3) == 0;
        Tell(isGuest ? "the user joins as a guest" : "the user joins");
        // A wish from before doesn't carry over to a new join.
        wantedHand.reset();
        // Cleared before the join, because the Wait below may already hear that this join has
        // failed and set it again.
        isOut = false;
        EXPECT_EQ(isGuest ? qvo_conf_anonymous_enter_conf_with_confid(&guest) : Join(conf.Id()), 0);
        Wait(Below(4000) * 1ms);
    }
    void UserMovesHand() {
        const bool isUp = Below(3);
        if (qvo_conf_attendee_handsup(0, isUp) != SDKERR_SUCCESS) return;
        Tell(isUp ? "the user raises the hand" : "the user lowers the hand");
        // Outside the conference proper, such as in the waiting room, an accepted request doesn't
        // settle where the hand ends up. The old wish is dropped and no new one is noted.
        wantedHand.reset();
        if (state.GetJoinStatus() == QVOSDK::JOIN_STATUS_IN_CONF) wantedHand = isUp;
    }

    void HostJoins() {
        // Does nothing if the host is already there, so other steps can call this first and then
        // use host without a check.
        if (host && host->IsPresent()) return;
        Tell("a host joins");
        host = conf.Join({.name = "Harry", .role = sim::Role::Host});
    }
    void HostLeaves() {
        if (!host || !host->IsPresent()) return;
        Tell("the host leaves");
        host->Leave();
    }
    void HostLetsUserIn() {
        HostJoins();
        Tell("the host lets the user in");
        host->LetIn(conf.User());
    }
    void HostMovesUserToWaitingRoom() {
        if (!conf.User().IsPresent()) return;
        HostJoins();
        Tell("the host moves the user to the waiting room");
        host->MoveToWaitingRoom(conf.User());
        // The move may cost the user the raised hand, so no position is expected any more.
        wantedHand.reset();
    }
    void HostPauses() { Pause(Below(2)); }
    void Pause(bool isPaused) {
        // Comes before the webinar check on purpose of order: the host joins in either case, and
        // host is set when it is used below.
        HostJoins();
        if (!isWebinar) return;
        Tell(isPaused ? "the host pauses the webinar" : "the host ends the pause");
        oko_confctrl_pause_conf(host->Handle(), isPaused);
    }

    void ConnectionBreaks() {
        if (healsAt) return;
        // From 1 s to just under 60 s.
        const milliseconds length = 1s + Below(59000) * 1ms;
        const uint32_t what = Below(3);
        Tell(what == 0   ? "media are lost"
             : what == 1 ? "the connection breaks"
                         : "the connection breaks and media are lost");
        if (what != 0) world.BreakSignalling();
        if (what != 1) world.BreakMedia();
        // The servers can give the user up only if signalling is broken for more than 30 s, and
        // then in half of the cases. Lost media alone never lead to this.
        isGivenUp = what != 0 && length > 30s && Below(2);
        hasBroken = true;
        healsAt = now + length;
    }
    void ConnectionHeals() {
        isGivenUp &= now >= *healsAt;  // a break that the story ends early is too short for that
        Tell(isGivenUp ? "the network is back, but the servers have dropped the user"
                       : "the network is back");
        // Must come before Heal, so that the client returns to servers that no longer know the
        // user.
        if (isGivenUp) conf.DropUser();
        healsAt.reset();
        world.Heal();
    }
    void AnswerIsLate() {
        constexpr const char* kOperations[] = {"join_conf", "report_joinconf", "joinRoom", "JoinRoom",
                                               "subscribe_conf_info"};
        DelayOneAnswer(kOperations, random, story);
    }
    void TimePasses() { Wait(Below(40) * 1s); }

    void Wait(milliseconds time) {
        // Reports that are already there are heard first, so Wait(0ms) still listens.
        Listen();
        for (milliseconds step; time > 0ms; time -= step) {
            // The last step may be shorter: 1300 ms pass as 500, 500 and 300.
            step = std::min(time, 500ms);
            sim::Clock::Advance(step);
            now += step;
            if (healsAt && now >= *healsAt) ConnectionHeals();
            Listen();
            // Goes on only in a step that crosses a full minute. With steps of 500 ms, 60200
            // leaves 200, which is less than the step, so the check runs; 59900 is skipped.
            if (now % 1min >= step) continue;
            // Fewer than 8 join requests since the last check, so a client that keeps trying to
            // rejoin without a pause is noticed.
            EXPECT_LT(world.Calls("join_conf").size(), 8u);
            world.ClearCalls();
        }
    }
    void Listen() {
        sim::Settle();
        for (const std::string& text : application.Heard()) {
            const bool isEnd = text.starts_with("OnConfEnded") || text.starts_with("OnJoinConfFailed");
            const bool isHand = text.starts_with("OnHandsUpResult");
            if (isEnd || isHand || text.starts_with("OnJoin")) Tell("    " + text);
            // The status is the last character of the text, which works as long as it has a single
            // digit.
            if (text.starts_with("OnJoinStatusChanged")) toldStatus = text.back() - '0';
            // A result other than 0 means that the hand request failed, so its wish no longer
            // counts.
            if (isHand && !text.starts_with("OnHandsUpResult 0 ")) wantedHand.reset();
            // Nothing that hosts do may end the conference for the user or make a join fail; that
            // is accepted only once the network has broken.
            EXPECT_TRUE(hasBroken || !isEnd);
            isOut |= isEnd;
        }
    }

    uint32_t Below(uint32_t limit) { return static_cast<uint32_t>(random() % limit); }
    void Tell(const std::string& what) { story += std::to_string(now.count()) + " ms: " + what + '\n'; }

    qvoconflogic::IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    // Declared before isWebinar and conf, whose initial values already draw from it.
    std::mt19937 random{static_cast<uint32_t>(GetParam())};
    const sim::MediaEngine engine = GetParam() % 2 ? sim::MediaEngine::Nmx : sim::MediaEngine::Rtc;
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(engine)}};
    // Drawn once and kept, because the conference settings use it twice and Pause needs it later.
    const bool isWebinar = Below(2);
    std::string story;
    sim::Conference conf = world.AddConference(
        VaryConference({.engine = engine,
                        .isWebinar = isWebinar,
                        .hasWaitingRoom = Below(3) == 0,
                        .waitsForHost = Below(2) == 0,
                        .isLiveForAudience = isWebinar && engine == sim::MediaEngine::Nmx && Below(2)},
                       random, story));
    // Empty until a host first joins. It keeps its value after the host leaves, so presence has to
    // be asked separately.
    std::optional<sim::Participant> host;
    milliseconds now{0};
    // The time on the story's clock when the break ends; empty while the network works.
    std::optional<milliseconds> healsAt;
    // Never reset, because the effects of a break can show long after it has healed.
    bool hasBroken = false;
    bool isGivenUp = false;
    bool isOut = false;
    int toldStatus = QVOSDK::JOIN_STATUS_NONE;
    // The position of the hand that the user last asked for; empty if none can be expected.
    std::optional<bool> wantedHand;
};

TEST_P(AnyWaitingRoom, UserGetsInAndCanLeave) {
    Play();
}
INSTANTIATE_TEST_SUITE_P(, AnyWaitingRoom, StorySeeds(12));

}  // namespace
