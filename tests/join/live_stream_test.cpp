// Watching a webinar as a live stream, and changing from the stream to the webinar itself.

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "qvo/capi/interpret.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::IsEmpty;
using Status = tagCONFCTRL_S_CONF_STATUS;

class LiveStream : public JoiningUser {
protected:
    void Watch() {
        Join(webinar.Id());
        Outcomes();
        world.ClearCalls();
    }
    /// Signalling works again, and the user raises the hand before the library hears what has happened
    /// meanwhile. During the break the hand would be refused.
    void HealAndRaiseHand() {
        OnLogic([&] {
            world.HealSignalling();
            EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        });
    }
    size_t RoomsJoined() {
        Outcomes();
        return world.Calls("joinRoom").size();
    }

    sim::Conference webinar =
        world.AddConference({.hostPassword = "host", .isWebinar = true, .isLiveForAudience = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
};

TEST_F(LiveStream, UserWhoMaySpeakJoinsTheMediaRoom) {
    const std::pair<sim::Role, std::function<void()>> calls[] = {
        {sim::Role::Attendee, [&] { harry.SwitchRole(webinar.User(), sim::Role::Attendee); }},
        {sim::Role::Audience,
         [&] { oko_confctrl_allow_audience_speak(harry.Handle(), webinar.User().Id().c_str(), 1); }},
        {sim::Role::Host, [] { qvo_conf_request_chairman_right("host"); }},
    };
    for (const auto& [role, call] : calls) {
        SCOPED_TRACE(static_cast<int>(role));
        Watch();
        call();
        EXPECT_EQ(RoomsJoined(), 1u);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        EXPECT_EQ(RoomsJoined(), 2u);
        EXPECT_EQ(webinar.User().Record().role, static_cast<int32_t>(role));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(LiveStream, LockDoesNotKeepTheUserOut) {
    const std::function<void()> calls[] = {
        [] { EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0); },
        [] { EXPECT_EQ(qvo_conf_3L_webinar_pull_stream(0), 0); },
        [&] { harry.SwitchRole(webinar.User(), sim::Role::Attendee); },
    };
    for (const auto& call : calls) {
        SCOPED_TRACE(&call - calls);
        Watch();
        oko_confctrl_lockconf(harry.Handle(), 1);
        call();
        EXPECT_EQ(RoomsJoined(), 1u);
        EXPECT_TRUE(webinar.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
        oko_confctrl_lockconf(harry.Handle(), 0);
    }
}

/// The user could not join the webinar now, and would lose the stream as well.
TEST_F(LiveStream, GoesOnIfTheUserCouldNotComeBack) {
    Watch();
    world.BreakSignalling();
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_CONF_WEBSOCKET);
    EXPECT_EQ(qvo_conf_3L_webinar_pull_stream(0), SDKERR_CONF_WEBSOCKET);
    for (int second = 0; second < 100; ++second) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), IsEmpty());

    // These servers keep out a user who was inside before.
    oko_confctrl_lockconf(harry.Handle(), 1);
    world.FailNext("join_conf", sim::kConferenceLocked);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    EXPECT_EQ(RoomsJoined(), 0u);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SERVER_CONF_LOCKED);
    oko_confctrl_lockconf(harry.Handle(), 0);
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    EXPECT_EQ(RoomsJoined(), 1u);
    EXPECT_TRUE(webinar.User().Record().isHandup);
}

/// The lock has kept out a viewer. That says nothing about a conference in which the user is inside.
TEST_F(LiveStream, RefusedHandDoesNotHoldUpANewRunningModeElsewhere) {
    Watch();
    oko_confctrl_lockconf(harry.Handle(), 1);
    world.FailNext("join_conf", sim::kConferenceLocked);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference next = world.AddConference();
    const sim::Participant anna = next.Join({.name = "Anna", .role = sim::Role::Host});
    Join(next.Id());
    Outcomes();
    oko_confctrl_lockconf(anna.Handle(), 1);
    sim::Settle();
    OnLogic([] { ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_THAT(OutcomesAfter(15s), Contains("OnReconnectSuccessNotify 8"));
}

/// A host lets the user speak, or makes the user a panelist, and takes that back while the user still has to
/// wait for the webinar to be unlocked.
TEST_F(LiveStream, GoesOnIfTheHostTakesBackWhatTheUserWaitsFor) {
    const auto allowSpeech = [&](bool isAllowed) {
        oko_confctrl_allow_audience_speak(harry.Handle(), webinar.User().Id().c_str(), isAllowed);
    };
    const std::function<void(bool)> calls[] = {
        allowSpeech,
        [&](bool isPanelist) {
            harry.SwitchRole(webinar.User(), isPanelist ? sim::Role::Attendee : sim::Role::Audience);
        },
    };
    for (const auto& call : calls) {
        SCOPED_TRACE(&call - calls);
        Watch();
        oko_confctrl_lockconf(harry.Handle(), 1);
        OnLogic([] { ConfReconnector::GetInst().NoteRefusal(SDKERR_SERVER_CONF_LOCKED); });
        call(true);
        OutcomesAfter(2s);
        call(false);
        OutcomesAfter(2s);
        oko_confctrl_lockconf(harry.Handle(), 0);
        EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
        EXPECT_EQ(RoomsJoined(), 0u);
        call(true);
        EXPECT_EQ(RoomsJoined(), 1u);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(LiveStream, MicrophoneStaysOpenIfUserMaySpeak) {
    Watch();
    oko_confctrl_allow_audience_speak(harry.Handle(), webinar.User().Id().c_str(), 1);
    EXPECT_EQ(RoomsJoined(), 1u);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    for (int second = 0; second < 20; ++second) OutcomesAfter(1s);
    EXPECT_FALSE(webinar.User().Record().isMute);
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetSelfAllowSpeak(), 1u);
}

/// After a break, the servers may report an end for this user alone, so the library may try to rejoin. Here
/// the webinar is over, and the user must get out.
TEST_F(LiveStream, EndIsNoticedWhileHostLetsUserIn) {
    oko_confctrl_open_waiting_room(harry.Handle(), 1);
    Watch();
    ASSERT_TRUE(webinar.User().IsWaiting());
    world.BreakSignalling();
    OutcomesAfter(5s);
    world.HealSignalling();
    Outcomes();
    world.DelayNext("join_conf", 3s);
    harry.LetIn(webinar.User());
    sim::Settle();
    webinar.End();
    for (int second = 0; second < 60; ++second) OutcomesAfter(1s);
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The servers refuse at first to report events of the stream. The library must ask again, or the application
/// would hear neither of pauses nor of shares.
TEST_F(LiveStream, RefusedSubscriptionIsRepeated) {
    world.RefuseNext("subscribe_conf_info_for_3L_audience", 7);
    Watch();
    OutcomesAfter(6s);
    EXPECT_THAT(world.Calls("subscribe_conf_info_for_3L_audience"), testing::SizeIs(1));
}

/// The request to report events of the stream is lost in a long break, and no event tells so. The library
/// must repeat it.
TEST_F(LiveStream, SubscriptionLostInALongBreakIsRepeated) {
    world.DelayNext("join_conf", 1s);
    Join(webinar.Id());
    sim::Settle();
    world.BreakSignalling();
    for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
    world.HealSignalling();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnAttendeeListChanged")));
}

TEST_F(LiveStream, ApplicationIsToldWhoShares) {
    const auto sharer = [&] {
        Outcomes();
        const auto share = application.Last<QVOSDK::tagLiveWebinarShareInfo>();
        return share.isInSharing ? std::string(share.name) : "";
    };
    Watch();
    const std::function<void(sim::Participant&)> ends[] = {
        [](sim::Participant& participant) { participant.StopShare(); },
        [](sim::Participant& participant) { participant.Leave(); },
        [&](sim::Participant& participant) {
            world.BreakSignalling();
            participant.Leave();
            sim::Settle();
            sim::Clock::Advance(std::chrono::seconds(5));
            world.HealSignalling();
        },
        [&](sim::Participant& participant) { harry.Remove(participant); },
        [&](sim::Participant& participant) { harry.SwitchRole(participant, sim::Role::Audience); },
    };
    for (const auto& end : ends) {
        SCOPED_TRACE(&end - ends);
        sim::Participant anna = webinar.Join("Anna");
        anna.StartShare();
        EXPECT_EQ(sharer(), "Anna");
        end(anna);
        EXPECT_EQ(sharer(), "");
    }
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    webinar.Join("Ben").StartShare();
    EXPECT_EQ(sharer(), "Ben");
    harry.StartShare();
    EXPECT_EQ(sharer(), "Harry");
    harry.StopShare();
    EXPECT_EQ(sharer(), "Ben") << "Ben still shares";
    qvo_conf_leave_conf();
    Outcomes();
    Watch();
    EXPECT_EQ(sharer(), "Ben");
}

/// The application reports that it cannot play the stream while the user is still joining. This may also
/// happen during a rejoin, because a break stops the stream too.
TEST_F(LiveStream, PlaybackFailureDuringAJoinOpensTheMediaRoom) {
    for (const bool isRejoin : {false, true}) {
        SCOPED_TRACE(isRejoin);
        if (isRejoin) Watch();
        world.ClearCalls();
        world.DelayNext("join_conf", 200ms);
        if (isRejoin) {
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        } else {
            Join(webinar.Id());
        }
        sim::Settle();
        EXPECT_EQ(qvo_conf_3L_webinar_pull_stream(0), SDKERR_SUCCESS);
        const auto outcomes = OutcomesAfter(200ms);
        EXPECT_THAT(outcomes, Contains("OnJoinConfSuccess"));
        EXPECT_THAT(outcomes, Not(Contains(testing::StartsWith("OnConfEnded"))));
        EXPECT_TRUE(webinar.User().IsPresent());
        EXPECT_EQ(RoomsJoined(), 1u);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_F(LiveStream, JoinAfterPlaybackFailureIsRepeatedWithoutAnswer) {
    Watch();
    world.LoseNext("join_conf");
    EXPECT_EQ(qvo_conf_3L_webinar_pull_stream(0), SDKERR_SUCCESS);
    OutcomesAfter(31s);
    EXPECT_EQ(RoomsJoined(), 1u);
}

TEST_F(LiveStream, NameFromABreakOutlastsARaisedHand) {
    Watch();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    OutcomesAfter(3s);
    HealAndRaiseHand();
    OutcomesAfter(3s);
    EXPECT_EQ(webinar.User().Name(), "Otto");
}

TEST_F(LiveStream, CanBeWatchedThroughALink) {
    ClientLogin login;
    tagQvoRandomConfInfo link{};
    CopyText(link.confId, webinar.Id());
    world.ClearCalls();
    EXPECT_EQ(qvo_conf_link_enter_conf_with_password_value(&link), SDKERR_SUCCESS);
    EXPECT_EQ(RoomsJoined(), 0u);
    EXPECT_TRUE(webinar.User().IsPresent());
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    EXPECT_EQ(RoomsJoined(), 1u);
}

TEST_F(LiveStream, GoesOnIfWebinarRefusesARaisedHand) {
    Watch();
    for (const uint32_t refusal : {7u, sim::kAudienceFull, 0u}) {
        SCOPED_TRACE(refusal);
        if (refusal == 7) {
            world.RefuseNext("join_conf", 7);
        } else if (refusal) {
            world.FailNext("join_conf", refusal);
        }
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult " + std::to_string(refusal) + "  1"));
        EXPECT_TRUE(webinar.User().IsPresent());
        EXPECT_EQ(RoomsJoined(), refusal ? 0u : 1u);
        if (!refusal) continue;
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        Outcomes();
        EXPECT_EQ(webinar.User().Record().isHandup, 0u) << "a refused hand must stay down after a break";
    }
}

TEST_F(LiveStream, RaisedHandStaysUpInTheWaitingRoom) {
    Watch();
    oko_confctrl_open_waiting_room(harry.Handle(), 1);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult 0  1"));
    ASSERT_TRUE(webinar.User().IsWaiting());
    harry.LetIn(webinar.User());
    Outcomes();
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// The connection breaks before the servers have heard that the user is in the media room.
TEST_F(LiveStream, RaisedHandOutlastsABreakDuringTheJoin) {
    Watch();
    world.DelayNext("joinRoom", 1s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    world.BreakSignalling();
    for (int second = 0; second < 25; ++second) {
        sim::Settle();
        sim::Clock::Advance(1s);
    }
    EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult 0  1"));
    world.HealSignalling();
    OutcomesAfter(1s);
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// The user raises the hand twice, because nothing happens at first.
TEST_F(LiveStream, HandCanBeRaisedTwice) {
    Watch();
    world.DelayNext("join_conf", 2s);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    OutcomesAfter(2s);
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// The servers refuse to lower the hand. The user has raised it again before this refusal arrives.
TEST_F(LiveStream, LateRefusalToLowerTheHandIsIgnored) {
    Watch();
    world.BreakSignalling();
    world.FailNext("handup", 7);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 0), SDKERR_SUCCESS);
    sim::Settle();
    world.DelayNext("join_conf", 1s);
    HealAndRaiseHand();
    for (int second = 0; second < 3; ++second) OutcomesAfter(1s);
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// While the user changes from the stream to the webinar, the servers do not report that a participant
/// leaves.
TEST_F(LiveStream, ParticipantWhoLeavesDuringTheJoinIsNotListed) {
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .isGuest = true});
    Watch();
    world.DelayNext("join_conf", 1s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    anna.Leave();
    OutcomesAfter(1s);
    QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> participants;
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetAttendeeList(&participants);
    ASSERT_EQ(participants.size(), 1u);
    EXPECT_STREQ(participants[0].name, "Harry");
}

/// The hand has been up since the user waited for the host. The user lowers and raises it during a break, and
/// the servers report its old state before the user is in the webinar.
TEST_F(LiveStream, HandLoweredAndRaisedInABreakStaysUp) {
    const sim::Conference early =
        world.AddConference({.isWebinar = true, .waitsForHost = true, .isLiveForAudience = true});
    Join(early.Id());
    Outcomes();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    Outcomes();
    sim::Conference(early).Join({.name = "Olga", .role = sim::Role::Host});
    Outcomes();
    world.BreakSignalling();
    OutcomesAfter(1s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 0), SDKERR_SUCCESS);
    sim::Settle();
    HealAndRaiseHand();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult 0  1"));
    EXPECT_EQ(early.User().Record().isHandup, 1u);
}

/// A host moves the user to the waiting room before the join of the webinar is complete.
TEST_F(LiveStream, MoveToWaitingRoomKeepsTheHandUp) {
    for (const char* late : {"joinRoom", "report_joinconf"}) {
        SCOPED_TRACE(late);
        Watch();
        world.DelayNext(late, 1s);
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        sim::Settle();
        harry.MoveToWaitingRoom(webinar.User());
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult 0  1"));
        harry.LetIn(webinar.User());
        OutcomesAfter(1s);
        EXPECT_EQ(webinar.User().Record().isHandup, 1u);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// During a break, a host moves the user from the stream to the waiting room. The user has left the stream
/// before this is reported.
TEST_F(LiveStream, LateReportOfAMoveKeepsTheHandUp) {
    Watch();
    world.BreakSignalling();
    harry.MoveToWaitingRoom(webinar.User());
    sim::Settle();
    HealAndRaiseHand();
    Outcomes();
    EXPECT_EQ(RoomsJoined(), 1u);
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// During a long break, a host moves the user to the waiting room, and the library asks twice to leave that
/// place. The first answer comes late.
TEST_F(LiveStream, LateAnswerToARequestToLeaveIsIgnored) {
    Watch();
    world.BreakSignalling();
    harry.MoveToWaitingRoom(webinar.User());
    world.DelayNext("leave_conf", 2s);
    HealAndRaiseHand();
    for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
    EXPECT_TRUE(webinar.User().IsPresent());
    auto* state = qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    EXPECT_EQ(state->GetJoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
}

/// The servers have let the user into the webinar. A host moves the user to the waiting room before their
/// answer arrives.
TEST_F(LiveStream, HostCanMoveJoiningUserToWaitingRoom) {
    const auto Status = [] { return OnLogic([] { return GetConfFactory()->GetJoinStatus(); }); };
    Watch();
    world.DelayNext("join_conf", 2s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    harry.MoveToWaitingRoom(webinar.User());
    OutcomesAfter(2s);
    ASSERT_TRUE(webinar.User().IsWaiting());
    EXPECT_EQ(Status(), QVOSDK::JOIN_STATUS_WAITING_ROOM);
    for (int second = 0; second < 40; ++second) OutcomesAfter(1s);
    EXPECT_EQ(Status(), QVOSDK::JOIN_STATUS_WAITING_ROOM);
    harry.LetIn(webinar.User());
    Outcomes();
    EXPECT_EQ(RoomsJoined(), 1u);
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

/// The answer to the request to leave the stream is lost. A later move to the waiting room must not be taken
/// for one from the stream.
TEST_F(LiveStream, LaterMoveToWaitingRoomIsNoticed) {
    Watch();
    world.LoseNext("leave_conf");
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    Outcomes();
    harry.MoveToWaitingRoom(webinar.User());
    Outcomes();
    world.DelayNext("join_conf", 2s);
    harry.LetIn(webinar.User());
    sim::Settle();
    harry.MoveToWaitingRoom(webinar.User());
    OutcomesAfter(2s);
    ASSERT_TRUE(webinar.User().IsWaiting());
    EXPECT_EQ(OnLogic([] { return GetConfFactory()->GetJoinStatus(); }), QVOSDK::JOIN_STATUS_WAITING_ROOM);
}

/// The user finds no media room and goes back to the stream. Only then comes the report that a host moved the
/// user to the waiting room, which is about the place that was left.
TEST_F(LiveStream, GoesOnDespiteALateMoveToWaitingRoom) {
    Watch();
    for (int server = 0; server < 3; ++server) world.FailNext("joinRoom", 7);
    world.DelayNext("Apply_Refresh_Nmx", 1s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    world.BreakSignalling();
    harry.MoveToWaitingRoom(webinar.User());
    for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
    world.HealSignalling();
    Outcomes();
    ASSERT_TRUE(webinar.User().IsPresent());
    EXPECT_EQ(OnLogic([] { return GetConfFactory()->GetJoinStatus(); }), QVOSDK::JOIN_STATUS_IN_CONF);
}

/// Many users watch the stream because their network blocks media. If they raise a hand, they find no media
/// room, and the stream must go on.
TEST_F(LiveStream, GoesOnIfTheMediaRoomRefusesTheUser) {
    for (const bool isAtOnce : {false, true}) {
        SCOPED_TRACE(isAtOnce);
        Watch();
        if (isAtOnce) {
            world.RefuseNext("joinRoom", 7);
        } else {
            for (int server = 0; server < 3; ++server) world.FailNext("joinRoom", 7);  // on three servers
        }
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains(testing::MatchesRegex("OnHandsUpResult [1-9].*")));
        ASSERT_TRUE(webinar.User().IsPresent());
        world.ClearCalls();
        for (const uint32_t isPaused : {1, 0}) oko_confctrl_pause_conf(harry.Handle(), isPaused);
        EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
        EXPECT_THAT(world.Calls("get_data_conf_param"), IsEmpty());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The user is in the media room when the request to raise the hand is refused. The application must hear of
/// it, or it would wait for an answer.
TEST_F(LiveStream, RefusalToRaiseTheHandIsReported) {
    Watch();
    world.RefuseNext("handup", 7);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::MatchesRegex("OnHandsUpResult [1-9].*")));
}

TEST_F(LiveStream, GoesOnIfTheMediaRoomDoesNotAnswer) {
    Watch();
    world.BreakMedia();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    sim::Clock::Advance(31s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::MatchesRegex("OnHandsUpResult [1-9].*")));
    ASSERT_TRUE(webinar.User().IsPresent());
    world.HealMedia();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
}

TEST_F(LiveStream, LostRegistrationInTheWebinarIsRepeated) {
    Watch();
    world.LoseNext("report_joinconf");
    world.DelayNext("join_conf", 3s);
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    qvo_conf_attendee_handsup(0, 0);  // the user lowers it again
    OutcomesAfter(3s);
    OutcomesAfter(10s);
    EXPECT_EQ(world.Calls("report_joinconf").size(), 2u);
    EXPECT_TRUE(webinar.User().IsPresent());
    EXPECT_EQ(webinar.User().Record().isHandup, 0u);
}

/// The lists of the webinar report the broadcast again. It must not seem to end in between.
TEST_F(LiveStream, BroadcastGoesOnAfterARaisedHand) {
    Watch();
    oko_confctrl_broadcast_attendee(harry.Handle(), harry.Id().c_str(), 1);
    sim::Settle();
    ASSERT_THAT(application.Heard(), Contains("OnConfModeTypeChanged 3"));
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(Contains("OnConfModeTypeChanged 0")));
    EXPECT_EQ(world.Calls("joinRoom").size(), 1u);
    EXPECT_EQ(application.Last<QVOSDK::tagBroadcastInfo>().isBroadcasting, 1u);
}

/// The servers take a user who joins again for a new participant, so the library must ask for subtitles
/// again.
TEST_F(LiveStream, SubtitlesGoOnAfterEachRejoin) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a break", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }},
        {"a refused hand",
         [&] {
             world.FailNext("join_conf", sim::kAudienceFull);
             qvo_conf_attendee_handsup(0, 1);
         }},
        {"a raised hand", [] { qvo_conf_attendee_handsup(0, 1); }},
    };
    Watch();
    EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    for (const auto& [name, go] : ways) {
        SCOPED_TRACE(name);
        OnLogic(go);
        Outcomes();
        harry.Subtitle("Hello");
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains("OnSubtitleNotify {}"));
    }
}

TEST_F(LiveStream, HostJoinsTheMediaRoomInstead) {
    Join(webinar.Id(), "host");
    EXPECT_EQ(RoomsJoined(), 1u);
}

TEST_F(LiveStream, RejoinOpensNoMediaRoom) {
    Watch();
    for (const uint32_t isPaused : {1, 0}) oko_confctrl_pause_conf(harry.Handle(), isPaused);
    Outcomes();
    EXPECT_THAT(world.Calls("get_data_conf_param"), IsEmpty());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_EQ(RoomsJoined(), 0u);
    EXPECT_TRUE(webinar.User().IsPresent());
}

/// A live stream has no languages. The application must hear of a failure, or it would wait for the result
/// for ever.
TEST_F(LiveStream, LanguageCannotBeChosen) {
    tagQvoLanguageChannelParam german{.listenChannel = 2, .speakChannel = 1};
    world.DelayNext("join_conf", 1s);
    Join(webinar.Id());
    sim::Settle();
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);  // the stream is not known yet
    for (int i = 0; i < 4; ++i) OutcomesAfter(1s);
    EXPECT_EQ(static_cast<uint32_t>(qvo_conf_set_language_channel(&german)), SDKERR_MEDIA_NOT_READY);
    sim::Clock::Advance(30s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 4")));
}

TEST_F(LiveStream, HandRaisedInWaitingRoomOpensNoMediaRoom) {
    webinar.Set(&Status::isOpenWaitingRoom, 1);
    Watch();
    ASSERT_TRUE(webinar.User().IsWaiting());
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnHandsUpResult 0  1"));
    EXPECT_EQ(webinar.User().Record().isHandup, 1u);
    harry.LetIn(webinar.User());
    EXPECT_EQ(RoomsJoined(), 0u);
    EXPECT_TRUE(webinar.User().IsPresent());
}

}  // namespace
