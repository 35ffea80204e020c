// Answers to joins and calls that the user has given up must not be taken for answers to the next join.

#include <algorithm>
#include <functional>
#include <iterator>

#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/GivenUpJoins.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "support/engines.h"
#include "support/misuse.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class NextJoin : public TwoConferences {
protected:
    NextJoin() {
        login.LogIn();
        Outcomes();
    }
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
};

/// The user gives up a join. The answer that tells where its conference is hosted comes during the next join,
/// and does not name its conference.
TEST_P(NextJoin, AnswerAboutAnEarlierConferenceIsIgnored) {
    world.AddConference({.id = "300", .password = "secret", .engine = GetParam()});
    struct Case {
        sim::milliseconds before, own, needed;
    };
    for (const auto& [before, own, needed] : {Case{5s, 8s, 9s}, Case{5s, 0s, 6s}, Case{60s, 0s, 16s}}) {
        world.DelayNext("get_conf_authinfo", before);
        Join("300");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("get_conf_authinfo", own);
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(needed), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        OutcomesAfter(60s);
    }
}

/// The answer to a cancelled join comes during the next join. A refusal does not name its conference, and
/// both joins may be for the same conference.
TEST_P(NextJoin, AnswerToACancelledJoinIsIgnored) {
    const sim::Participant host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const bool isFirstRefused : {false, true}) {
        for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
            SCOPED_TRACE(next.Id() + (isFirstRefused ? " after a refusal" : " after a success"));
            oko_confctrl_lockconf(host.Handle(), isFirstRefused);
            CancelJoin("100");
            oko_confctrl_lockconf(host.Handle(), 0);
            world.DelayNext("join_conf", 2s);
            EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
            EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
            EXPECT_FALSE(first.User().IsPresent() || second.User().IsPresent());
        }
    }
}

/// The user cancels a slow join and joins the same conference again. The servers may also take some time to
/// tell where the conference is hosted.
TEST_P(NextJoin, SucceedsAfterASlowCancelledJoin) {
    for (const auto authentication : {0s, 6s}) {
        for (int i = 0; i < 2; ++i) world.DelayNext("join_conf", 7s);
        Join("100");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("get_conf_authinfo", authentication);
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        ExpectToBeLetInForGood(first, 7s, 7s);
    }
}

/// The user cancels joins of two conferences and joins the second one again. The answer from the first one
/// does not mean that the earlier join of the second one was answered.
TEST_P(NextJoin, SucceedsAfterTwoSlowCancelledJoins) {
    for (int i = 0; i < 3; ++i) world.DelayNext("join_conf", 7s);
    Join("200");
    Outcomes();
    qvo_conf_leave_conf();
    Join("100");
    for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    ExpectToBeLetInForGood(first, 12s, 1s);
}

/// The user cancels two joins and repeats the first. This join must be held back longer than the one in
/// between.
TEST_P(NextJoin, FirstOfTwoCancelledJoinsCanBeRepeated) {
    for (const bool isInvited : {false, true}) {
        SCOPED_TRACE(isInvited);
        for (int i = 0; i < 2; ++i) world.DelayNext("join_conf", 9s);
        Join("200");
        OutcomesAfter(2s);
        qvo_conf_leave_conf();
        isInvited ? sim::InviteUser(first, "Anna") : void(Join("100"));
        Outcomes();
        qvo_conf_leave_conf();
        for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
        EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
        ExpectToBeLetInForGood(second, 9s, 1s);
    }
}

TEST_P(NextJoin, InvitationToAGivenUpConferenceSucceeds) {
    for (const bool wasInvited : {false, true}) {
        SCOPED_TRACE(wasInvited);
        world.DelayNext(wasInvited ? "answer_invite_join_conf" : "join_conf", 4s);
        wasInvited ? sim::InviteUser(first, "Anna") : void(Join("100"));
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        sim::InviteUser(first, "Anna");
        if (wasInvited) {  // the user has left this conference before, so the invitation rings
            sim::Settle();
            EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
        }
        ExpectToBeLetInForGood(first, 3s, 2s);
        OutcomesAfter(10min);
    }
}

/// The library accepts this invitation by itself, but has to wait before it answers. If the user leaves
/// meanwhile, the invitation is refused.
TEST_P(NextJoin, LeavingBeforeTheAnswerRefusesAnInvitation) {
    world.DelayNext("join_conf", 4s);
    Join("100");
    Outcomes();
    qvo_conf_leave_conf();
    sim::InviteUser(first, "Anna");
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    const std::vector<sim::Call> answers = world.Calls("answer_invite_join_conf");
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].args[0], "0");
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(second.User().IsPresent());
    EXPECT_FALSE(first.User().IsPresent());
}

/// The answer to the first join is lost, and the user gives up and tries again several times.
TEST_P(NextJoin, SucceedsAfterSeveralGivenUpJoins) {
    world.LoseNext("join_conf");
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        OutcomesAfter(4s);
        qvo_conf_leave_conf();
        Outcomes();
    }
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(NextJoin, LateAnswersOfSlowServersAreIgnored) {
    world.AddConference({.id = "300", .password = "secret", .engine = GetParam()});
    for (int i = 0; i < 6; ++i) world.DelayNext("get_conf_authinfo", 18s);
    Join("300");
    OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    std::vector<std::string> heard;
    for (int i = 0; i < 60 && heard.empty(); ++i) heard = OutcomesAfter(1s);
    EXPECT_THAT(heard, ElementsAre("OnJoinConfSuccess"));
}

/// The servers answer neither join. The second join must fail after the same time as a single one.
TEST_P(NextJoin, FailsInTimeIfServersDoNotAnswer) {
    for (int i = 0; i < 3; ++i) world.LoseNext("get_conf_authinfo");
    Join("100");
    OutcomesAfter(5s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));
}

TEST_P(NextJoin, EntersOnlyTheLastRequestedConference) {
    const std::pair<const char*, std::function<int(const char*)>> ways[] = {
        {"anonymous_auth",
         [](const char* confId) {
             const tagQvoConfAdvanceSet devices{};
             return qvo_conf_join_cascading_conf("ab", confId, "", &devices);
         }},
        {"get_link_conf_random",
         [](const char* confId) {
             tagQvoRandomConfInfo link{};
             CopyText(link.confId, confId);
             return qvo_conf_link_enter_conf_with_password_value(&link);
         }},
    };
    for (const auto& [question, join] : ways) {
        // A second join of the same conference uses the first answer, and waits no longer than for that.
        for (const auto& [next, seconds] : {std::pair(&first, 16), std::pair(&second, 21)}) {
            SCOPED_TRACE(question + (" for " + next->Id()));
            for (int i = 0; i < 3; ++i) world.DelayNext(question, 16s);
            EXPECT_EQ(join("100"), SDKERR_SUCCESS);
            OutcomesAfter(1s);
            qvo_conf_leave_conf();
            Outcomes();
            EXPECT_EQ(join(next->Id().c_str()), SDKERR_SUCCESS);
            for (int i = 0; i < seconds; ++i) OutcomesAfter(1s);
            EXPECT_EQ(first.User().IsPresent(), next == &first);
            EXPECT_EQ(second.User().IsPresent(), next == &second);
            qvo_conf_leave_conf();
            for (int i = 0; i < 40; ++i) OutcomesAfter(1s);
        }
    }
}

TEST_P(NextJoin, LateAnswerToACallIsIgnored) {
    first.CallUser("Harry");
    sim::Settle();
    const uint32_t call = ConfHandle();
    world.LoseNext("join_conf");
    EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    world.LoseNext("get_conf_authinfo");
    world.LoseNext("join_conf");
    Join("800");
    sim::Settle();
    tagCONFCTRL_S_CONF_AUTHINFO room{};
    room.confServerType = static_cast<uint32_t>(GetParam());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_AUTHINFO, 0, 0, room);
    sim::Settle();
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    CopyText(answer.confId, "100");
    CopyText(answer.vmrId, "800");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, call, 0, answer);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// A conference has a number of its own and that of its meeting room. If one number fails, the user may try
/// the other.
TEST_P(NextJoin, OtherNumberOfAConferenceCanBeTried) {
    tagCONFCTRL_S_SIGNATURE_INFO ofMeeting{}, ofWebinar{};
    CopyText(ofMeeting.vmrConferenceId, "200");
    CopyText(ofWebinar.vmrId, "200");
    for (tagCONFCTRL_S_SIGNATURE_INFO answer : {ofMeeting, ofWebinar}) {
        CopyText(answer.confId, "100");
        answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
        for (const sim::Conference& next : {first, second}) {
            world.LoseNext("join_conf");
            Join(next.Id() == "100" ? "200" : "100");
            EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));
            world.LoseNext("join_conf");
            EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
            sim::Settle();
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, next.User().Handle(), 0, answer);
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

TEST_P(NextJoin, RepeatedAnswerToAnEarlierJoinIsIgnored) {
    for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
        world.RepeatNext("join_conf", 1s);
        Enter("100");
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("join_conf", 15s);
        EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
        for (int second = 0; second < 14; ++second) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(next.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The servers repeat the answer to an earlier join, and never answer the present one. The media engine must
/// not be sent into the conference that the user has left.
TEST_P(NextJoin, RepeatedAnswerIsNotTakenForThatOfAnotherConference) {
    world.RepeatNext("join_conf", 5s);
    Enter("100");
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    world.LoseNext("join_conf");
    world.ClearCalls();
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    std::vector<std::string> outcomes;
    for (int second = 0; second < 60; ++second) std::ranges::move(OutcomesAfter(1s), back_inserter(outcomes));
    EXPECT_THAT(outcomes, ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_FALSE(world.LastCall(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"));
    Enter("100");
}

/// Conference control uses the same handle again, and the servers send the same time and the same signature.
TEST_P(NextJoin, AnswerMayLookLikeAnEarlierOne) {
    const ProvokedMisuse misuse;  // the simulated servers do not know this handle
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    CopyText(answer.confId, "100");
    answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    const auto join = [&] {
        world.LoseNext("join_conf");
        Join("100");
        sim::Settle();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, 100, 0, answer);
        return Outcomes();
    };
    EXPECT_THAT(join(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    OutcomesAfter(20s);
    EXPECT_THAT(join(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_THAT(join(), IsEmpty()) << "the earlier answer may have come once more";
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(NextJoin, InvitedUserJoinsWithClosedDevicesAndCanLeave) {
    Invite(GetParam());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
    EXPECT_EQ(first.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
    EXPECT_NE(first.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1);
    qvo_conf_leave_conf();
    Outcomes();

    world.DelayNext("answer_invite_join_conf", 5s);
    Invite(GetParam());
    qvo_conf_leave_conf();
    OutcomesAfter(5s);
    EXPECT_FALSE(first.User().IsPresent());
    Enter("200");
}

/// The request to leave was refused. The user is in another conference when the library repeats it.
TEST_P(NextJoin, InvitationSucceedsAfterAnUnansweredJoin) {
    world.LoseNext("join_conf");
    Join("200");
    Outcomes();
    world.RefuseNext("leave_conf", 7);
    qvo_conf_leave_conf();
    Outcomes();
    Invite(GetParam());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
    EXPECT_TRUE(first.User().IsPresent());
    EXPECT_FALSE(second.User().IsPresent());
}

/// The host lets the user in, but an answer is lost or late. The servers list the user in the conference, so
/// the library must try again. It leaves only if the media engine is silent.
TEST_P(NextJoin, JoinFromWaitingRoomIsRepeatedWithoutAnAnswer) {
    const std::vector<std::string> kRejoin = {"OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                              "OnJoinConfSuccess"};
    const std::vector<std::string> kEntry = {"OnJoinConfSuccess"};
    const std::pair<std::function<void()>, std::vector<std::string>> kTroubles[] = {
        {[&] { world.LoseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"); }, kRejoin},
        {[&] { world.LoseNext("join_conf"); }, kEntry},
        {[&] { world.FailNext("join_conf", sim::kNoAnswer); }, kEntry},
    };
    Enter("100");
    auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const auto& [trouble, outcomes] : kTroubles) {
        SCOPED_TRACE(outcomes.size());
        host.MoveToWaitingRoom(first.User());
        Outcomes();
        trouble();
        host.LetIn(first.User());
        EXPECT_EQ(OutcomesWithin(31s + kNextAttempt), outcomes);
        EXPECT_TRUE(first.User().IsPresent());
    }
}

/// A host lets the user in, but the answers take long, so the library asks again. Meanwhile, the user leaves
/// and joins another conference.
TEST_P(NextJoin, LateAnswerToAnEntryIsIgnored) {
    auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    struct Case {
        std::chrono::seconds answer, stay;
    };
    for (const auto& [answer, stay] : {Case{38s, 30s}, Case{36s, 38s}}) {
        SCOPED_TRACE(stay.count());
        Enter("100");
        host.MoveToWaitingRoom(first.User());
        Outcomes();
        for (const auto delay : {answer, 28s, 28s}) world.DelayNext("join_conf", delay);
        host.LetIn(first.User());
        OutcomesWithin(stay);
        qvo_conf_leave_conf();
        Outcomes();
        EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesWithin(29s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(second.User().IsPresent() && !first.User().IsPresent());
        qvo_conf_leave_conf();
        world.ForgetPlans();
        OutcomesAfter(60s);
    }
}

TEST_P(NextJoin, RepeatedInvitationIsNotDeclined) {
    Invite(GetParam());
    Invite(GetParam());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(world.Calls("answer_invite_join_conf").size(), 1u);
    EXPECT_TRUE(world.Calls("reject_conf").empty());
}

/// The invitation may have the same handle as an earlier one that was accepted.
TEST_P(NextJoin, InvitationIsDeclinedDuringAnotherConference) {
    Invite(GetParam());
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    Join("200");
    Outcomes();
    Invite(GetParam());
    EXPECT_EQ(world.Calls("reject_conf").size(), 1u);
}

TEST_P(NextJoin, LateSuccessOfEarlierMediaRoomIsIgnored) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* join = isNmx ? "joinRoom" : "JoinRoom";
    Enter("100");
    const std::string room = world.LastCall(join)->args[0];
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext(join, 5s);
    Join("200");
    sim::Settle();
    if (isNmx) {
        GetNMXNotifyAdaptor().onJoinRoomSuccessEx(room.c_str(), {});
    } else {
        GetRTCNotifyAdaptor().onJoinRoomSuccess(room.c_str(), "");
    }
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

/// Conference control may use the handle of a join that was given up for the next conference.
TEST_P(NextJoin, HandleOfAGivenUpJoinCanBeReused) {
    OnLogic([] {
        constexpr uint32_t kHandle = 5;
        GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
        givenUp.Add(kHandle, "100");
        tagCONFCTRL_S_SIGNATURE_INFO answer{};
        CopyText(answer.confId, "200");
        EXPECT_FALSE(givenUp.TakeAnswer({.param1 = kHandle, .data = {}}, &answer, "200"));
        givenUp.BeginJoin(kHandle);
    });
}

/// Conference control may also use the handle of a join that it never answered, some time later.
TEST_P(NextJoin, HandleOfAnUnansweredJoinCanBeReused) {
    const ProvokedMisuse misuse;  // the stand-in never uses a handle again
    Enter("100");
    const uint32_t handle = ConfHandle();
    auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    host.MoveToWaitingRoom(first.User());
    Outcomes();
    world.LoseNext("join_conf");
    host.LetIn(first.User());
    sim::Settle();
    qvo_conf_leave_conf();
    OutcomesAfter(2min);

    world.LoseNext("join_conf");
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    sim::Settle();
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    CopyText(answer.confId, "100");
    answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, handle, 0, answer);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The host lets the user in from the waiting room, and the user leaves at once. The answer to that join
/// comes after the servers have let the user go.
TEST_P(NextJoin, LateAnswerFromTheWaitingRoomIsIgnored) {
    for (const char* next : {"200", "100"}) {
        Enter("100");
        auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
        host.MoveToWaitingRoom(first.User());
        OutcomesAfter(1s);
        world.DelayNext("join_conf", 2s);
        host.LetIn(first.User());
        sim::Settle();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("join_conf", 4s);
        Join(next);
        EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(world.Find(next).User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The request to join has no handle. The answer brings the one that conference control has chosen.
TEST_P(NextJoin, UsesTheHandleFromTheAnswer) {
    Enter("100");
    EXPECT_EQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().confHandle, 0u);
    EXPECT_EQ(ConfHandle(), first.User().Handle());
}

TEST_P(NextJoin, AnswerToACancelledJoinAnswersNoCall) {
    const sim::Participant host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const bool isFirstRefused : {false, true}) {
        for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
            SCOPED_TRACE(next.Id() + (isFirstRefused ? " after a refusal" : " after a success"));
            oko_confctrl_lockconf(host.Handle(), isFirstRefused);
            CancelJoin("100");
            oko_confctrl_lockconf(host.Handle(), 0);
            next.CallUser("Olivia");
            Outcomes();
            world.DelayNext("join_conf", 3s);
            EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

TEST_P(NextJoin, RefusalOfACancelledJoinEndsNoInvitation) {
    const sim::Participant host = second.Join({.name = "Olivia", .role = sim::Role::Host});
    oko_confctrl_lockconf(host.Handle(), 1);
    CancelJoin("200");
    world.DelayNext("answer_invite_join_conf", 3s);
    Invite(GetParam());
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
}

/// The servers answer the cancelled join later, or never.
TEST_P(NextJoin, RefusedInvitationIsReportedAfterACancelledJoin) {
    for (const bool isLost : {false, true}) {
        isLost ? world.LoseNext("join_conf") : world.DelayNext("join_conf", 2s);
        Join("200");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.FailNext("answer_invite_join_conf", 7);
        Invite(GetParam());
        EXPECT_THAT(OutcomesAfter(isLost ? 5s : 2s), ElementsAre(Ended(7)));
        EXPECT_FALSE(second.User().IsPresent());
        EXPECT_NE(world.LastCall("leave_conf")->args[0], "0") << "the invitation's handle must be given back";
    }
}

TEST_P(NextJoin, EndOfAnAutomaticallyRejectedCallIsIgnored) {
    world.DelayNext("join_conf", 5s);
    Join("200");
    sim::Settle();
    first.CallUser("Olivia");
    sim::Settle();
    const auto call = static_cast<uint32_t>(std::stoul(world.LastCall("reject_conf")->args[0]));
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, call, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(NextJoin, EndOfACallThatUserRejectedIsIgnored) {
    first.CallUser("Olivia");
    sim::Settle();
    const uint32_t call = ConfHandle();
    EXPECT_EQ(qvo_conf_reject_conf(call), 0);
    Outcomes();
    world.DelayNext("join_conf", 5s);
    Join("200");
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, call, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

/// The outcome of a join by one key goes to the private object. The outcomes of later joins must go to the
/// public object again.
TEST_P(NextJoin, PublicObjectHearsOutcomesAfterAOneKeyJoin) {
    static struct : QVOSDK::IQvoPrivateConfMgrResultCallback {
    } s_privateObject;
    UIDispatcher::GetInstance().Set<QVOSDK::IQvoPrivateConfMgrResultCallback>(&s_privateObject);
    const auto failByOneKey = [&] {
        tagQvoOneKeyEnterConfParamEx param{};
        CopyText(param.confId, "404");
        param.confServerType = static_cast<int32_t>(GetParam());
        EXPECT_EQ(qvo_conf_join_one_key_ex(&param), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), IsEmpty());
    };
    failByOneKey();
    first.CallUser("Olivia");
    Outcomes();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    Outcomes();

    failByOneKey();
    const tagQvoConfAdvanceSet devices{};
    world.LoseNext("anonymous_auth");
    EXPECT_EQ(qvo_conf_join_cascading_conf("ab", "100", "", &devices), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));

    failByOneKey();
    OnLogic([] { ConfJoinJudgement::GetInstance().CleanCounter(); });
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed"), Ended(SDKERR_LEFT_BY_SELF)));
}

/// The connection breaks, and the host lets the user in. The reports of both are in the queue together.
TEST_P(NextJoin, HostCanLetUserInRightAfterABreak) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    Join("300");
    Outcomes();
    OnLogic([&] {
        MsgDispatcher& messages = MsgCenter::GetInstance().GetMsgDispatcher();
        messages.NotifyObs({.msgId = CONFCTRL_E_EVT_HEART_HANGUP});
        host.LetIn(conf.User());
        messages.NotifyObs({.msgId = CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND,
                            .data = MsgPayload::Own(tagCONFCTRL_S_WAITING_JOIN_CONF{.isAll = 1})});
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf.User().IsPresent());
}

ON_EACH_ENGINE(NextJoin);

}  // namespace
