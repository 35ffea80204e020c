// The library rejoins a conference after a break.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/private_records.h"
#include "sim/confctrl.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

const std::string kReconnecting = "OnStartReconnectNotify 9";
const std::string kReconnected = "OnReconnectSuccessNotify 8";
const std::string kGaveUp = "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN);

class RejoinAfterBreak : public JoiningUser {
protected:
    RejoinAfterBreak() {
        Join("123", "x");
        Outcomes();
    }
    /// Reports a state of the connection to the servers, as the login does.
    static void Tell(tagQvoReconnectStatusType status) {
        OnLogic([=] { ConfReconnector::GetInst().NotifyReconnectStatusForConf(status, BREAK_WEBSOCKET); });
    }
    static void AskForRejoin(RejoinType type) {
        OnLogic([=] { ConfReconnector::GetInst().RejoinConfByReconnect(type); });
    }

    sim::Conference conf = world.AddConference({.id = "123", .password = "x"});
};

TEST_F(RejoinAfterBreak, UsesThePasswordAgain) {
    Tell(QVO_RECONNECT_STATUS_RECONNECTING);
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// The user's account is in the conference with a second computer too. Both keep their userIds after a
/// rejoin, because the application shows videos by userId.
TEST_F(RejoinAfterBreak, BothComputersOfTheUserKeepTheirUserIds) {
    const auto userRecord = conf.User().Record();
    auto other = conf.Join(sim::Person{.name = userRecord.name, .number = userRecord.number});
    sim::Settle();
    const auto userIds = [&] {
        const auto find = [](const sim::Participant& participant) {
            return OnLogic(
                [&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(participant.Id()); });
        };
        return std::pair(find(conf.User()), find(other));
    };
    const auto before = userIds();
    EXPECT_NE(before.first, before.second);
    for (int i = 0; i < 3; ++i) {
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        EXPECT_EQ(userIds(), before);
        other.RaiseHand();
        sim::Settle();
    }
}

/// A host removes the user. The servers report it when the library has just left the conference in order to
/// rejoin it.
TEST_F(RejoinAfterBreak, EndsIfHostRemovesTheUser) {
    const uint32_t left = ConfHandle();
    world.DelayNext("join_conf", 1s);
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting));
    tagCONFCTRL_S_END_CONF_INFO removal{};
    removal.result = sim::kRemovedByHost;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, left, 0, removal);
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(sim::kRemovedByHost)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf.User().IsPresent());
}

/// The conference gets new passwords while the user is in it. The rejoin must succeed all the same.
TEST_F(RejoinAfterBreak, SucceedsAfterAPasswordChange) {
    qvo_conf_leave_conf();
    for (const std::string password : {"x", "host"}) {
        Outcomes();
        auto meeting = world.AddConference(
            {.id = "at" + password, .password = "x", .hostPassword = "host", .isInUsersList = true});
        meeting.Join({.name = "Anna", .role = sim::Role::Host});
        Join(meeting.Id(), password);
        Outcomes();
        tagCONFCTRL_S_MODIFY_CONF_INFO change{};
        CopyText(change.confId, meeting.Id());
        CopyText(change.generalPwd, "new");
        CopyText(change.chairmanPwd, "new host");
        change.exConfigInfo.allowGuestStartConf = 1;
        EXPECT_EQ(oko_confctrl_modify_conf(change), 0);  // from another device
        Outcomes();
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), testing::Contains(kReconnected)) << password;
        EXPECT_EQ(meeting.User().Record().role, password == "host");
        meeting.Participants().back().MoveToWaitingRoom(meeting.User());
        Outcomes();
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), testing::Not(testing::Contains(kGaveUp))) << password;
        qvo_conf_leave_conf();
    }
}

TEST_F(RejoinAfterBreak, KeepsTheCurrentRole) {
    qvo_conf_leave_conf();
    auto meeting = world.AddConference({.id = "456", .password = "x", .hostPassword = "host"});
    auto anna = meeting.Join({.name = "Anna", .role = sim::Role::Host});
    const auto role = [&] {
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        return meeting.User().Record().role;
    };
    Outcomes();
    Join("456", "x");
    Outcomes();
    anna.MakeHost(meeting.User());
    sim::Settle();
    EXPECT_EQ(role(), 1);
    meeting.User().MakeHost(anna);
    sim::Settle();
    EXPECT_EQ(role(), 0);
}

/// A member of the audience who may speak opens the microphone during a break. The first list after the break
/// still has it muted, and must not close it. What a host does afterwards counts.
TEST_F(RejoinAfterBreak, MicrophoneOpenedInTheAudienceStaysOpen) {
    qvo_conf_leave_conf();
    Outcomes();
    auto webinar = world.AddConference({.id = "456", .isWebinar = true});
    auto anna = webinar.Join({.name = "Anna", .role = sim::Role::Host});
    Join("456");
    Outcomes();
    oko_confctrl_allow_audience_speak(anna.Handle(), webinar.User().Id().c_str(), 1);
    sim::Settle();
    world.BreakSignalling();
    sim::Settle();
    EXPECT_EQ(qvo_media_set_mic_mute(0, {}), 0);
    world.HealSignalling();
    sim::Settle();
    EXPECT_FALSE(webinar.User().Record().isMute);
    oko_confctrl_mute_conf(anna.Handle(), {1, 1});
    sim::Settle();
    EXPECT_TRUE(webinar.User().Record().isMute);
}

/// The user joined with the password of a higher role, and has given this role up. The rejoin must not use
/// that password.
TEST_F(RejoinAfterBreak, DoesNotRestoreARoleThatUserGaveUp) {
    const auto comeBack = [&](const sim::Conference& meeting) {
        sim::Settle();
        application.Heard();
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        return meeting.User().Record().role;
    };
    qvo_conf_leave_conf();
    Outcomes();
    auto meeting = world.AddConference({.id = "456", .hostPassword = "host"});
    auto anna = meeting.Join(sim::Person{.name = "Anna"});
    Join("456", "host");
    Outcomes();
    ASSERT_EQ(meeting.User().Record().role, 1);
    meeting.User().MakeHost(anna);
    EXPECT_EQ(comeBack(meeting), 0);
    EXPECT_EQ(anna.Record().role, 1);
    qvo_conf_leave_conf();
    Outcomes();

    auto webinar = world.AddConference({.id = "789", .isWebinar = true});
    auto host = webinar.Join(sim::Person{.name = "Host", .role = sim::Role::Host});
    Join("789", "member-789");  // the panelists' password in the simulated world
    Outcomes();
    host.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_EQ(comeBack(webinar), 2);
}

/// A rejoin into the waiting room must not use the host's password either.
TEST_F(RejoinAfterBreak, WaitingUserDoesNotGetTheHostsRoleBack) {
    qvo_conf_leave_conf();
    auto meeting = world.AddConference({.id = "456", .hostPassword = "host", .hasWaitingRoom = true});
    Join("456", "host");
    Outcomes();
    Tell(QVO_RECONNECT_STATUS_RECONNECTING);  // a short break, after which the library still has the password
    Tell(QVO_RECONNECT_STATUS_RECONNECTED);
    auto anna = meeting.Join(sim::Person{.name = "Anna"});
    meeting.User().LetIn(anna);
    meeting.User().MakeHost(anna);
    sim::Settle();
    ASSERT_EQ(anna.Record().role, 1);
    anna.MoveToWaitingRoom(meeting.User());
    sim::Settle();
    ASSERT_TRUE(meeting.User().IsWaiting());
    AskForRejoin(REJOIN_HEARTBEAT);
    Outcomes();
    EXPECT_TRUE(meeting.User().IsWaiting());
    EXPECT_EQ(anna.Record().role, 1);
}

TEST_F(RejoinAfterBreak, SucceedsAfterACall) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference meeting = world.AddConference({.id = "456", .password = "x"});
    meeting.CallUser("Olivia");
    sim::Settle();
    const uint32_t call = ConfHandle();
    EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
    Outcomes();
    ASSERT_TRUE(meeting.User().IsPresent());
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(meeting.User().IsPresent());
}

/// The user came by a call, and then the password was changed. A rejoin into the waiting room must succeed
/// all the same.
TEST_F(RejoinAfterBreak, CalledUserRejoinsTheWaitingRoom) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference meeting = world.AddConference({.id = "456", .password = "x", .isInUsersList = true});
    sim::Participant anna = meeting.Join({.name = "Anna", .role = sim::Role::Host});
    meeting.CallUser("Anna");
    sim::Settle();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), SDKERR_SUCCESS);
    Outcomes();
    tagCONFCTRL_S_MODIFY_CONF_INFO change{};
    CopyText(change.confId, meeting.Id());
    CopyText(change.generalPwd, "new");
    change.exConfigInfo.allowGuestStartConf = 1;
    EXPECT_EQ(oko_confctrl_modify_conf(change), 0);  // from another device
    Outcomes();
    anna.MoveToWaitingRoom(meeting.User());
    Outcomes();
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
}

/// The password is changed while the user is in the waiting room. The host lets the user in, and a later
/// rejoin must succeed.
TEST_F(RejoinAfterBreak, SucceedsAfterAPasswordChangeInTheWaitingRoom) {
    qvo_conf_leave_conf();
    for (const bool isCalled : {false, true}) {
        Outcomes();
        sim::Conference meeting = world.AddConference({.password = "x", .isInUsersList = true});
        sim::Participant anna = meeting.Join({.name = "Anna", .role = sim::Role::Host});
        if (isCalled) {
            meeting.CallUser("Anna");
            sim::Settle();
            EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), SDKERR_SUCCESS);
        } else {
            Join(meeting.Id(), "x");
        }
        Outcomes();
        anna.MoveToWaitingRoom(meeting.User());
        sim::Settle();
        tagCONFCTRL_S_MODIFY_CONF_INFO change{};
        CopyText(change.confId, meeting.Id());
        CopyText(change.generalPwd, "new");
        change.exConfigInfo.allowGuestStartConf = 1;
        EXPECT_EQ(oko_confctrl_modify_conf(change), 0);  // from another device
        anna.LetIn(meeting.User());
        Outcomes();
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess")) << isCalled;
        qvo_conf_leave_conf();
    }
}

TEST_F(RejoinAfterBreak, VoiceAssistantListensAgain) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    sim::Settle();
    world.ClearCalls();
    AskForRejoin(REJOIN_HEARTBEAT);
    sim::Settle();
    // It stops with the old connection, and starts with the new one.
    EXPECT_EQ(world.Calls("registerSpecifyNodesVqeObserver").size(), 2u);
}

/// A rejoin is complete when the user waits for the host again.
TEST_F(RejoinAfterBreak, EndsWhenTheUserWaitsForTheHost) {
    constexpr uint32_t kHostNotThere = 111081006;
    qvo_conf_leave_conf();
    auto first = world.AddConference({.id = "456", .waitsForHost = true});
    world.AddConference({.id = "789"});
    Join("456");
    Outcomes();
    for (int i = 0; i < 3; ++i) {
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess")) << i;
    }
    world.FailNext("join_conf", 7);  // each rejoin has all its attempts
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(OutcomesWithin(kNextAttempt),
                ElementsAre(kReconnecting, kReconnecting, kReconnected, "OnJoinConfSuccess"));

    world.FailNext("join_conf", kHostNotThere);
    first.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(Join("789"), SDKERR_SUCCESS);  // the user waits in vain, and may join another conference
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The servers may refuse all clients of a conference in the same moment.
TEST_F(RejoinAfterBreak, IsTriedForALongTimeWithPauses) {
    for (int i = 0; i < 50; ++i) world.FailNext("join_conf", 7);
    AskForRejoin(REJOIN_HEARTBEAT);
    std::vector<int> attempts;  // each in the second in which it was told, so an interval may look shorter
    int end = 0;
    for (int second = 0; !end && second < kLongestRejoin.count(); ++second) {
        for (const std::string& outcome : OutcomesAfter(1s)) {
            if (outcome == kReconnecting) attempts.push_back(second);
            if (outcome == kGaveUp) end = second;
        }
    }
    world.ForgetPlans();
    EXPECT_GE(end, 99);
    EXPECT_THAT(attempts.size(), testing::AllOf(testing::Ge(8u), testing::Le(20u)));
    for (size_t i = 1; i < attempts.size(); ++i) EXPECT_GE(attempts[i] - attempts[i - 1], 2);
    EXPECT_EQ(Join("123", "x"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// If the servers name a reason, many attempts would not help. One busy moment before that does not count.
TEST_F(RejoinAfterBreak, IsTriedThreeTimesIfTheServersKeepTheUserOut) {
    for (const uint32_t reason : {SDKERR_SERVER_CONF_LOCKED, SDKERR_SERVER_CONF_FULL,
                                  SDKERR_SERVER_REMOVED_BY_HOST, SDKERR_SERVER_IN_ANOTHER_CONF}) {
        SCOPED_TRACE(reason);
        for (const uint32_t answer : {7u, reason, reason, reason}) world.FailNext("join_conf", answer);
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(OutcomesWithin(4 * kNextAttempt),
                    ElementsAre(kReconnecting, kReconnecting, kReconnecting, kReconnecting,
                                "OnConfEndedNotify " + std::to_string(reason)));
        Join("123", "x");
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    }
}

/// Each handle is given back only once, because conference control may soon use it for the next conference.
TEST_F(RejoinAfterBreak, GivesBackEachHandleOnce) {
    for (int i = 0; i < 3; ++i) world.FailNext("join_conf", 7);
    AskForRejoin(REJOIN_HEARTBEAT);
    OutcomesWithin(3 * kNextAttempt);
    const std::vector<sim::Call> leaves = world.Calls("leave_conf");
    ASSERT_FALSE(leaves.empty());
    EXPECT_EQ(std::ranges::count(leaves, leaves.back().args, &sim::Call::args), 1);
}

/// The recording is also reported if the user's stay ends during a rejoin or in the waiting room.
TEST_F(RejoinAfterBreak, CloudRecordingIsReportedWhenTheStayEnds) {
    const auto isTold = [&] {
        sim::Settle();
        return std::ranges::count(application.Heard(), "OnRecordWhenEndConfNotify {}");
    };
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::cloudRecordOccurred, 1);
    sim::Settle();
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_EQ(isTold(), 0);
    world.DelayNext("join_conf", 500ms);
    AskForRejoin(REJOIN_HEARTBEAT);
    sim::Settle();
    qvo_conf_leave_conf();
    EXPECT_EQ(isTold(), 1);

    OutcomesAfter(500ms);
    Join("123", "x");
    Outcomes();
    for (int i = 0; i < 3; ++i) world.FailNext("join_conf", sim::kConferenceFull);
    AskForRejoin(REJOIN_HEARTBEAT);
    int told = isTold();
    for (auto time = 0s; time < 3 * kNextAttempt; time += 1s) sim::Clock::Advance(1s), told += isTold();
    EXPECT_EQ(told, 1);

    Join("123", "x");
    sim::Settle();
    conf.Join({.name = "Anna", .role = sim::Role::Host}).MoveToWaitingRoom(conf.User());
    EXPECT_EQ(isTold(), 0);
    EXPECT_TRUE(conf.User().IsWaiting());
    qvo_conf_leave_conf();
    EXPECT_EQ(isTold(), 1);
}

TEST_F(RejoinAfterBreak, UserIsInConferenceBetweenTwoAttempts) {
    world.FailNext("join_conf", 7);
    AskForRejoin(REJOIN_MEDIA_LOST);
    for (int i = 0; i < 20; ++i) {
        OutcomesAfter(500ms);
        EXPECT_EQ(qvo_conf_is_inconf(), 1) << i;
    }
}

TEST_F(RejoinAfterBreak, TriesAgainIfServersDoNotAnswer) {
    world.LoseNext("join_conf");
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(OutcomesAfter(29s), ElementsAre(kReconnecting));
    EXPECT_THAT(OutcomesWithin(6s), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// During a rejoin, the servers would refuse to end the conference, and it would go on without the user.
TEST_F(RejoinAfterBreak, ConferenceCannotBeEndedMeanwhile) {
    for (const char* request : {"get_conf_authinfo", "join_conf"}) {
        SCOPED_TRACE(request);
        world.DelayNext(request, 1500ms);
        AskForRejoin(REJOIN_HEARTBEAT);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre(kReconnecting));
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_FAILED);
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre(kReconnected, "OnJoinConfSuccess"));
        EXPECT_TRUE(conf.User().IsPresent());
    }
}

TEST_F(RejoinAfterBreak, EndsWhenTheUserLeaves) {
    do AskForRejoin(REJOIN_MEDIA_LOST);  // until the random delay is not 0
    while (!Outcomes().empty());
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_LEFT_BY_SELF)));
    EXPECT_FALSE(conf.User().IsPresent());

    Join("123", "x");
    Outcomes();
    AskForRejoin(REJOIN_MEDIA_LOST);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));

    world.BreakSignalling();
    AskForRejoin(REJOIN_HEARTBEAT);
    sim::Settle();
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_CONF_NOT_EXIST);
    world.HealSignalling();
}

/// The lost media were those of the conference. When the user is in the waiting room, the planned rejoin must
/// not happen.
TEST_F(RejoinAfterBreak, EndsWhenHostMovesUserToWaitingRoom) {
    auto host = conf.Join({.name = "Anna", .role = sim::Role::Host});
    sim::Settle();
    do AskForRejoin(REJOIN_MEDIA_LOST);  // until the random delay is not 0
    while (!Outcomes().empty());
    host.MoveToWaitingRoom(conf.User());
    EXPECT_THAT(OutcomesAfter(6s), IsEmpty());
    EXPECT_TRUE(conf.User().IsWaiting());
}

/// The user gives up during the break. The servers have not heard of any request to leave, so the library
/// must repeat it after the break.
TEST_F(RejoinAfterBreak, RequestToLeaveIsRepeatedAfterTheBreak) {
    world.BreakSignalling();
    AskForRejoin(REJOIN_HEARTBEAT);
    OutcomesAfter(1s);
    qvo_conf_leave_conf();
    OutcomesAfter(25s);
    EXPECT_TRUE(conf.User().IsPresent());
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(conf.User().IsPresent());
}

/// The first request to leave is lost, because the connection has just broken and the library does not know
/// it yet.
TEST_F(RejoinAfterBreak, LostRequestToLeaveIsRepeated) {
    world.FailNext("leave_conf", sim::kNoAnswer);
    world.DelayNext("get_conf_authinfo", 3s);
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting));
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_FALSE(conf.User().IsPresent());
}

/// Conference control does not know the handle any more. The library must not repeat the request, because the
/// next conference may soon have this handle.
TEST_F(RejoinAfterBreak, RequestToLeaveAnUnknownHandleIsNotRepeated) {
    world.DelayNext("get_conf_authinfo", 3s);
    AskForRejoin(REJOIN_HEARTBEAT);
    Outcomes();
    world.RefuseNext("leave_conf", 7);
    qvo_conf_leave_conf();
    Outcomes();
    world.ClearCalls();
    for (int i = 0; i < 4; ++i) OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("leave_conf"), IsEmpty());
}

TEST_F(RejoinAfterBreak, QuittingDuringABreakLeavesTheConference) {
    world.BreakSignalling();
    AskForRejoin(REJOIN_HEARTBEAT);
    OutcomesAfter(1s);
    world.ClearCalls();
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    const auto leaving = world.LastCall("leave_conf");
    ASSERT_TRUE(leaving);
    EXPECT_EQ(leaving->As<tagCONFCTRL_S_LEAVE_CONF_PARAM>().isRejoin, 0u);
}

/// The servers ask the library to leave the media room and to join it again.
TEST_F(RejoinAfterBreak, OnlyTheMediaRoomCanBeRejoined) {
    world.ClearCalls();
    conf.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre("OnReconnectSuccessNotify 24"));
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
    EXPECT_TRUE(world.Calls("join_conf").empty());
}

TEST_F(RejoinAfterBreak, LastRequestForTheMediaRoomCounts) {
    world.DelayNext("joinRoom", 5s);
    conf.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), IsEmpty());
    conf.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre("OnReconnectSuccessNotify 24"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The media room of a language is joined again as well. The servers have to give a new signature for it.
TEST_F(RejoinAfterBreak, MediaRoomOfALanguageIsRejoined) {
    qvo_conf_leave_conf();
    world.AddConference({.id = "456", .interpretation = {"German"}});
    Join("456");
    sim::Settle();
    tagQvoLanguageChannelParam german{1, 2, 2, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    sim::Settle();
    ASSERT_EQ(world.Calls("joinRoom").size(), 3u);
    const std::string room = world.Calls("joinRoom").back().args[0];
    world.ClearCalls();

    for (int i = 0; i < 2; ++i) {
        world.Find("456").RejoinMedia(1);
        sim::Settle();
        std::vector<std::string> rooms;
        for (const sim::Call& call : world.Calls("joinRoom")) rooms.push_back(call.args[0]);
        EXPECT_THAT(rooms, testing::UnorderedElementsAre("room-456_floor", room));
        EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
        sim::Settle();
        world.ClearCalls();
    }
}

TEST_F(RejoinAfterBreak, WholeConferenceIsRejoinedIfTheMediaRoomRefuses) {
    world.FailNext("joinRoom", 7);
    conf.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The connection breaks while only the media room is being rejoined.
TEST_F(RejoinAfterBreak, FullRejoinReplacesARejoinOfTheMediaRoom) {
    world.LoseNext("joinRoom");
    conf.RejoinMedia(1);
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    AskForRejoin(REJOIN_HEARTBEAT);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// A conference that ends without a reason, some time after the connection got this status.
struct End {
    tagQvoReconnectStatusType status;
    std::chrono::milliseconds after;
    bool isCausedByBreak;
};
void PrintTo(const End& end, std::ostream* out) {
    *out << "status " << end.status << ", " << end.after.count() << " ms";
}
class RejoinAfterEnd : public RejoinAfterBreak, public testing::WithParamInterface<End> {};

TEST_P(RejoinAfterEnd, HappensOnlySoonAfterABreak) {
    Tell(QVO_RECONNECT_STATUS_RECONNECTING);
    if (GetParam().status == QVO_RECONNECT_STATUS_RECONNECTED) Tell(QVO_RECONNECT_STATUS_RECONNECTED);
    OutcomesAfter(GetParam().after);
    conf.End();
    const std::vector<std::string> heard = Outcomes();
    EXPECT_EQ(heard.front() == kReconnecting, GetParam().isCausedByBreak);
    EXPECT_THAT(heard.back(), testing::StartsWith("OnConfEndedNotify"));
}

INSTANTIATE_TEST_SUITE_P(, RejoinAfterEnd,
                         testing::Values(End{QVO_RECONNECT_STATUS_RECONNECTED, 29999ms, true},
                                         End{QVO_RECONNECT_STATUS_RECONNECTED, 30000ms, false},
                                         End{QVO_RECONNECT_STATUS_RECONNECTING, 119999ms, true},
                                         End{QVO_RECONNECT_STATUS_RECONNECTING, 120000ms, false}));

}  // namespace
