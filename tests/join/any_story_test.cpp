// Random stories of users, hosts, servers and the network. Each accepted join has one outcome, the
// application knows whether the user is in a conference, a user who leaves is out, and the next conference
// can be joined.

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_cfg.h"
#include "oko_confctrl/request_records.h"
#include "qvo/private_records.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "support/answer_faults.h"
#include "support/any_conference.h"
#include "support/breakout_confs.h"
#include "support/stories.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;

// Plays 80 random actions in three conferences, which differ in whether they have a waiting room
// or wait for a host. JoinSomehow and AnswerCall start joins in many ways, while Disturb,
// ChangeSomething and spoilt answers get in their way. An accepted join sets isOutcomeDue, and
// Listen clears it when the matching report arrives, so a missing, doubled or unasked outcome
// shows up as a failure. Every 20 actions the disturbances end and the servers' lists must agree
// with isInside. The generator random drives the basic story, and variety drives the additions.
class AnyStory : public JoiningUser, public testing::WithParamInterface<int> {
protected:
    AnyStory() : JoiningUser(true) {
        world.SetEngineOfNew(engine);
        login.LogIn();
        for (const sim::ConferenceInfo& info : {sim::ConferenceInfo{.id = "100", .engine = engine},
                                                {.id = "200", .engine = engine, .hasWaitingRoom = true},
                                                {.id = "300", .engine = engine, .waitsForHost = true}}) {
            // Without variety the conferences stay plain and nothing is drawn from the second
            // generator.
            conferences.push_back(isVaried ? AddAny(info) : world.AddConference(info));
        }
        Outcomes();
    }

    int Below(int limit) { return static_cast<int>(random() % static_cast<uint32_t>(limit)); }
    // True in one of number cases. It draws from variety, so these choices don't shift the
    // sequence that Below takes from random.
    bool OneOf(uint32_t number) { return variety() % number == 0; }

    sim::Conference AddAny(sim::ConferenceInfo info) {
        // Kept by conference id, because ChangeSomething later needs to know whether the user's
        // role can be switched.
        info.isWebinar = isWebinar[info.id] = OneOf(3);
        // Only a webinar on the Nmx engine can be live. The coin is tossed last, so other
        // conferences don't use up a draw.
        info.isLiveForAudience = info.isWebinar && engine == sim::MediaEngine::Nmx && OneOf(2);
        if (info.isWebinar) story += info.isLiveForAudience ? "live webinar, " : "webinar, ";
        return world.AddConference(VaryConference(info, variety, story));
    }

    void Listen() {
        sim::Settle();
        for (const std::string& text : application.Heard()) {
            const bool isCreation = text.starts_with("OnCreateConfResult");
            const bool isAcceptance = text.starts_with("OnAcceptConfResult");
            if (isCreation || isAcceptance || text.starts_with("OnJoinConf") ||
                text.starts_with("OnConfEnded")) {
                story += text + '\n';
            }
            if (isCreation || isAcceptance) {
                EXPECT_TRUE(isOutcomeDue);
                // The text carries the result between spaces, so " 0 " marks success.
                isAnnounced = text.find(" 0 ") != std::string::npos;
                // A successful creation or acceptance is only a first report, and the outcome of
                // the join still has to follow. A failed one is itself the outcome, so nothing
                // remains due.
                isOutcomeDue = isAnnounced;
                continue;
            }
            if (text.starts_with("OnJoinConfSuccess")) {
                // A user who is already inside may be told of success again without a new join,
                // for example after a move to a breakout conference.
                EXPECT_TRUE(isOutcomeDue || isInside);
                isInside = true;
            } else if (text.starts_with("OnJoinConfFailed")) {
                // isInside stays as it is: a refused move doesn't take the user out of the
                // conference.
                EXPECT_TRUE(isOutcomeDue || isMoving);
            } else if (text.starts_with("OnConfEnded")) {
                isInside = false;
                // Without an announcement, an end closes the conference the user was in but isn't
                // the answer to a join, so a due outcome remains due.
                if (!isAnnounced) continue;
            } else {
                continue;
            }
            isOutcomeDue = isAnnounced = false;
        }
    }
    void Wait(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            // Work that is already pending finishes before the clock moves on. The reports pile up
            // and are judged together by the Listen at the end, which also runs for a wait of 0 s.
            sim::Settle();
            sim::Clock::Advance(1s);
        }
        Listen();
    }
    void Leave() {
        qvo_conf_leave_conf();
        Listen();
        EXPECT_FALSE(isOutcomeDue || isInside || qvo_conf_is_inconf());
    }

    int JoinSomehow(const std::string& confId) {
        const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
        tagQvoAnonymousConfInfo guest{};
        tagQvoNonceConfInfo nonce{};
        CopyText(guest.confId, confId);
        CopyText(nonce.confId, confId);
        tagQvoCreateConfInfo creation{};
        CopyText(creation.subject, "Now");
        creation.mediaType = 17;
        tagQvoRandomConfInfo link{};
        CopyText(link.confId, confId);
        // Drawn whichever way of joining is chosen, so each call takes two draws from the
        // generator.
        link.linkJoinRoute = static_cast<uint32_t>(Below(2));
        // Six ways have one chance in nine each, and the plain Join gets the other three. Case 3
        // ignores confId and asks for a new conference.
        switch (Below(9)) {
            case 0:
                return qvo_conf_anonymous_enter_conf_with_confid(&guest);
            case 1:
                return qvo_conf_join_conf_with_nonce(&nonce);
            case 2:
                return qvo_conf_join_cascading_conf("ab", confId.c_str(), "", &devices);
            case 3:
                return qvo_conf_create_conf(&creation);
            case 4:
                return qvo_conf_anonymous_quick_enter_conf(&guest);
            case 5:
                return qvo_conf_link_enter_conf_with_password_value(&link);
            default:
                return Join(confId);
        }
    }
    /// Olivia calls, and the user accepts or rejects the call. A rejected call must not return success,
    /// because no outcome follows.
    int AnswerCall(sim::Conference& conf) {
        conf.CallUser("Olivia");
        // The call has to reach the client before its handle can be read.
        Listen();
        const uint32_t call = ConfHandle();
        // Two of three calls are accepted. A rejection that returns 0 becomes 1 here, so
        // TakeNextStep doesn't take it for an accepted join.
        return Below(3) ? qvo_conf_accept_conf(call, 0) : qvo_conf_reject_conf(call) + 1;
    }
    /// Moves the user into a breakout conference or back to the main one, if there are any.
    void Move() {
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
        const QVOSDK::tagReturnConfParam back{};
        const bool isBack = Below(2);
        const int result = OnLogic([&] {
            return isBack ? ConfSDKInterfaceImpl::ReturnMainconf(&back)
                          : ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf);
        });
        // A move doesn't set isOutcomeDue. Listen accepts its success because the user is inside,
        // and its failure because of this flag, which stays set for the rest of the story.
        isMoving |= result == SDKERR_SUCCESS;
    }
    void Disturb(sim::Conference& conf) {
        const int kind = Below(9);
        story += "disturbance " + std::to_string(kind) + '\n';
        // Lasts until a later disturbance of kind 1 or until EndDisturbances.
        if (kind == 0) return world.BreakMedia();
        if (kind == 1) return world.HealMedia();
        if (kind == 2) return conf.FailMediaConnection();
        if (kind == 3) return conf.PutOutOfMediaRoom(Below(2) ? 11 : 3);
        if (kind == 4) return conf.RejoinMedia(1 + random() % 3);
        if (kind == 5) return world.SetReachable(sim::kManagementServer, Below(2));
        // One time in three the setting becomes 1; otherwise it gets -1, the value that
        // EndDisturbances restores.
        if (kind == 6) return (void)OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, Below(3) ? -1 : 1);
        // The remaining kinds, 7 and 8, act on a user who is in the conference.
        if (!conf.User().IsPresent()) return;
        sim::Participant host = conf.Join({.name = "Harry", .role = sim::Role::Host});
        kind == 7 ? host.MoveToWaitingRoom(conf.User()) : OpenBreakoutConfs(conf, host);
    }
    static void SetRunningMode(QVOSDK::tagConfRunningMode mode) {
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->SetConfRunningMode(mode);
    }
    /// The application saves power, a host changes the user's role or removes the user, or an answer is late.
    void ChangeSomething(sim::Conference& conf) {
        // Kinds 0 and 1 switch the running mode, 2 to 4 delay an answer, and 5 to 7 need a host
        // and a user who is present.
        const uint32_t kind = variety() % 8;
        if (kind < 2) {
            story += kind ? "the application saves power\n" : "the application saves no power\n";
            return SetRunningMode(QVOSDK::tagConfRunningMode(kind));
        }
        if (kind < 5) {
            static constexpr const char* kOperations[] = {
                "get_conf_authinfo",   "join_conf",     "joinRoom",   "JoinRoom",      "leaveRoom",
                "server_state_detect", "leave_conf",    "end_conf",   "pre_leaveconf", "report_joinconf",
                "subscribe_conf_info", "oko_conf_join", "create_conf"};
            return DelayOneAnswer(kOperations, variety, story);
        }
        if (!conf.User().IsPresent()) return;
        sim::Participant host = conf.Join({.name = "Hanna", .role = sim::Role::Host});
        if (kind == 5) {
            story += "the user is removed\n";
            host.Remove(conf.User());
        } else if (kind == 6) {
            story += "the user becomes the host\n";
            host.MakeHost(conf.User());
        } else if (isWebinar[conf.Id()]) {
            // Roles are switched only in a webinar. In other conferences kind 7 merely adds a
            // host.
            const auto role = OneOf(2) ? sim::Role::Audience : sim::Role::Attendee;
            story += "the user gets role " + std::to_string(int(role)) + '\n';
            host.SwitchRole(conf.User(), role);
        }
    }
    // Must undo each lasting change that Disturb and ChangeSomething make. Otherwise the checks
    // that follow would run under a disturbance and fail for that reason.
    void EndDisturbances() {
        SetRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
        world.Heal();
        world.SetReachable(sim::kManagementServer, true);
        OkoSetGlobalInt32Cfg(CFG_DEPLOY_MODE, -1);
    }
    /// Ends all disturbances and lets the user in everywhere. Then the servers and the application must agree
    /// on where the user is.
    void ExpectToKnowWhereUserIs() {
        story += "all disturbances end\n";
        EndDisturbances();
        Wait(60s);
        for (int i = 0; i < 2; ++i) {  // a spoilt answer may bring the user back to the waiting room once
            for (sim::Conference& conf : conferences) {
                // A host joins each conference and lets the user in, wherever the user may be
                // waiting. The check below counts only users who are present, not those in a
                // waiting room.
                conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
            }
            Wait(200s);
        }
        const auto isThere = [](const sim::Conference& conf) { return conf.User().IsPresent(); };
        // Looks at all conferences of the world, not just the three of the story, because the user
        // may also be in a created or a breakout conference. The flag counts as 0 or 1, so being
        // in two places fails.
        EXPECT_EQ(std::ranges::count_if(world.Conferences(), isThere), isInside);
        EXPECT_FALSE(isOutcomeDue);
    }

    void TakeNextStep() {
        constexpr const char* kOperations[] = {
            "get_conf_authinfo", "join_conf",      "joinRoom", "JoinRoom",
            "leave_conf",        "anonymous_auth", "log_in",   "create_conf"};
        sim::Conference& conf = conferences[static_cast<size_t>(Below(3))];
        // isVaried comes first, so a story without variety draws nothing here.
        if (isVaried && OneOf(3)) {
            ChangeSomething(conf);
            Listen();
        }
        // Of 24 values, 0 to 3 and 14 join, 16 and 17 move, 18 to 23 disturb, and 12 and 13 fall
        // through to the final wait. The others have one action each.
        const int action = Below(24);
        story += "action " + std::to_string(action) + " in " + conf.Id() + '\n';
        if (action < 4 || action == 14) {
            if ((action == 14 ? AnswerCall(conf) : JoinSomehow(conf.Id())) == SDKERR_SUCCESS) {
                // While one join still owes its outcome, the client must not accept another. The
                // check therefore comes before the flag is set.
                EXPECT_FALSE(isOutcomeDue);
                isOutcomeDue = true;
            }
        } else if (action == 4) {
            return Leave();
        } else if (action == 5) {
            login.LogOut();
        } else if (action == 6) {
            login.LogIn();
        } else if (action == 7) {
            world.BreakSignalling();
        } else if (action == 8) {
            world.HealSignalling();
        } else if (action == 9) {
            conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
        } else if (action == 10) {
            conf.DropUser(5, "lost");
        } else if (action == 16 || action == 17) {
            Move();
        } else if (action > 17) {
            Disturb(conf);
        } else if (action == 15) {
            // The user leaves from inside a report to the application, so the client must cope
            // with a call that comes back in during its own callback.
            application.CallDuringReport(1 + static_cast<size_t>(Below(12)), [] { qvo_conf_leave_conf(); });
        } else if (action == 11) {
            const char* operation = kOperations[Below(std::size(kOperations))];
            story += std::string("spoils the answer to ") + operation + '\n';
            SpoilNextAnswer(operation, static_cast<AnswerFault>(Below(kAnswerFaults)), random);
        } else {
            // 1 to 32 s, in powers of two.
            return Wait(std::chrono::seconds(1 << Below(6)));
        }
        Listen();
    }

    // The remainder of a negative number is negative or 0 in C++, so the sign doesn't matter: -107
    // gives -1 and thus Nmx, and -116 gives 0 and thus Rtc.
    const sim::MediaEngine engine = GetParam() % 2 ? sim::MediaEngine::Nmx : sim::MediaEngine::Rtc;
    /// False for stories that have once shown a fault. With variety they would be other stories.
    const bool isVaried = GetParam() > 0;
    // The absolute value makes -107 play the basic story of seed 107, but without variety.
    std::mt19937 random{static_cast<uint32_t>(std::abs(GetParam()))};
    std::mt19937 variety{static_cast<uint32_t>(GetParam())};
    std::map<std::string, bool> isWebinar;  ///< by conference
    std::string story;
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(engine)}};
    std::vector<sim::Conference> conferences;
    bool isOutcomeDue = false;
    bool isInside = false;
    bool isMoving = false;     // a breakout conference was asked for, and may refuse the user
    bool isAnnounced = false;  // a creation or an accepted call was reported, so the end is an outcome too
};

TEST_P(AnyStory, UserCanJoinTheNextConference) {
    for (int i = 1; i <= 80 && !HasFailure(); ++i) {
        TakeNextStep();
        if (i % 20 == 0) ExpectToKnowWhereUserIs();
    }
    // Replaces a leave that may still be planned for a coming report, as it would disturb the
    // final joins.
    application.CallDuringReport(0, {});
    EndDisturbances();
    Wait(5s);
    Leave();
    // After spoilt answers, the join may need several attempts.
    auto next = world.AddConference({.engine = engine});
    for (int i = 0; i < 30 && !isInside && !HasFailure(); ++i) {
        // The story may have ended with the user logged out, and a spoilt answer may have made an
        // earlier login fail.
        login.LogIn();
        Wait(70s);
        // Assigned rather than combined with the old value, so a refused attempt leaves nothing
        // due and the next one starts afresh.
        isOutcomeDue = Join(next.Id()) == SDKERR_SUCCESS;
        Wait(70s);
    }
    EXPECT_TRUE(next.User().IsPresent());
    for (const sim::Conference& conf : world.Conferences()) {
        // The user is in the new conference and in none of the others, including those that the
        // story created.
        EXPECT_EQ(conf.User().IsPresent(), conf.Id() == next.Id()) << conf.Id();
    }
    if (HasFailure()) std::printf("%s", story.c_str());
}

INSTANTIATE_TEST_SUITE_P(, AnyStory, StorySeeds(12));
/// These have once shown a fault: the user logged out while the servers refused to let the user leave, or was
/// sent back to the waiting room.
INSTANTIATE_TEST_SUITE_P(PastFaults, AnyStory, testing::Values(-107, -116, -212));

}  // namespace
