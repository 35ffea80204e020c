// The participants of a breakout conference, and the user's role there and back in the main conference.

#include <algorithm>

#include "conffactory/ConfReconnector.h"
#include "join/joining_breakout_conf.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/request_records.h"
#include "people/ParticipantUserHelper.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

/// Participants report only a poor network, never a good one. So what was reported in the main conference
/// must be forgotten in the breakout conference.
TEST_F(JoiningBreakoutConf, ReportedNetworkQualityIsForgotten) {
    // The pid is turned into a user id again for each query, because signalOf is used with
    // participants of two different conferences. It settles first, so a report that is still under
    // way counts before the value is read.
    const auto signalOf = [](const sim::Participant& participant) {
        sim::Settle();
        return OnLogic([&] {
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(participant.Id());
            return qvoconflogic::CallbackToQvosdkHelper::GetVideoNetQuality(userId, 0);
        });
    };
    // The same person, with the same number, joins both conferences. A quality that was kept per
    // person and not per conference would therefore show up in the second check.
    const sim::Person participant{.name = "Bert", .number = "+981"};
    const sim::Participant bert = conf.Join(participant);
    // Poor audio alone is enough: video and share stay zero, and the signal still has to fall to
    // 1.
    oko_confctrl_report_poor_network_quality(bert.Handle(),
                                             {.audio = {.status = 3}, .video = {}, .share = {}});
    EXPECT_EQ(signalOf(bert), 1u);
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        // This leaves the conference that the user has moved to. Nothing was reported about Bert
        // there, so 4 is expected; a 1 would be the value left over from the main conference.
        if (!each.User().IsPresent()) continue;
        EXPECT_EQ(signalOf(each.Join(participant)), 4u);
    }
}

/// The participant chosen for the large window stays in the main conference. That must not be reported as
/// leaving.
TEST_P(JoiningBreakoutConfOnEngine, ParticipantInLargeWindowIsNotReportedAsLeaving) {
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() != "Harry") continue;
        OnLogic([pid = participant.Id()] {
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(pid);
            // Without this check, a failed lookup would choose nobody, and the test would pass
            // without having tested anything.
            EXPECT_NE(userId, 0u);
            qvoconflogic::CallbackToQvosdkHelper::SetSpecifiedAttendee(userId);
        });
    }
    // Takes out the reports made so far, so that the check after the move sees just those that the
    // move caused.
    application.Heard();
    EXPECT_EQ(JoinBreakoutConf(), 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::Not(testing::Contains(testing::StartsWith("OnSpecifiedAttendeeLeave"))));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

// Moving replaces the list of participants, and the video of a participant who stayed behind must
// not be set up again in the breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, ListHasNoParticipantsOfMainConf) {
    const auto names = [] {
        return OnLogic([] {
            const auto list = qvoconflogic::CallbackToQvosdkHelper::GetAttendeeList();
            std::vector<std::string> all;
            for (const auto& participant : *list) all.push_back(participant.name);
            return all;
        });
    };
    EXPECT_THAT(names(), ElementsAre("User", "Harry"));
    OnLogic([] {
        const auto list = qvoconflogic::CallbackToQvosdkHelper::GetAttendeeList();
        // The check above fixes the order as User, Harry, so the last entry is Harry, whose video
        // is to be watched.
        std::vector<QVOSDK::tagGeneralWatchItemParam> items{
            {.userId = list->back().userId, .render = 5, .watchType = QVOSDK::WATCH_NORMAL}};
        EXPECT_EQ(ConfSDKInterfaceImpl::GeneralWatch(items), SDKERR_SUCCESS);
    });
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
    // Forgets the call for Harry's video. When LastCall finds nothing at the end, that then means
    // no such call was made since the move.
    world.ClearCalls();
    JoinBreakoutConf();
    Outcomes();
    EXPECT_THAT(names(), ElementsAre("User"));
    EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
}

// The hand is up in the main conference when the user moves. The application has to be told that
// it is down again, or it would go on showing a raised hand that the breakout conference knows
// nothing about.
TEST_P(JoiningBreakoutConfOnEngine, RaisedHandIsLoweredByAMove) {
    qvo_conf_attendee_handsup(0, 1);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnSelfHandupChanged 1", "OnVideoHandupChanged 1 1"}));
    // Heard was read just before, so the reports ending in 0 that are expected below must come
    // from the move itself.
    JoinBreakoutConf();
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnSelfHandupChanged 0", "OnVideoHandupChanged 1 0"}));
}

/// The main conference is locked, the breakout conference is not. An application that follows the events must
/// hear of this difference.
TEST_P(JoiningBreakoutConfOnEngine, DifferentConferenceStateIsReported) {
    // Locking makes the two conferences differ. With equal states, there would be no change to
    // report after the move.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    sim::Settle();
    // The quotation marks belong to the text searched for. Without them, "locked" would also be
    // found inside "unlocked", and the two checks could not tell the states apart.
    EXPECT_THAT(application.Heard(), testing::Contains(testing::HasSubstr("\"locked\"")));
    JoinBreakoutConf();
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(testing::HasSubstr("\"unlocked\"")));
}

/// With this engine, the media engine reports the speakers, and not conference control. The same speaker must
/// be reported again in the breakout conference.
TEST_F(JoiningBreakoutConf, SpeakersAreReportedAgain) {
    // Lets the user speak and tells whether the application heard of a changed speaker list.
    // Reports from before are dropped first, so the answer covers this round alone.
    const auto isToldAfterSpeaking = [this] {
        application.Heard();
        for (int i = 0; i < 5; ++i) {
            // The event handler captures a copy of the shared pointer, so the volumes stay alive
            // however late the handler runs. Each round has its own array, and no round writes
            // into one that was already handed over.
            const auto volumes = std::make_shared<sorvik::nmx::SRTCVolumeInfo[]>(1);
            volumes[0].volume = 50;
            OnLogic([&] { CopyText(volumes[0].userId, NMXAdaptor::RtcGetLocalUserId()); });
            // The 1 is the length of the array, which holds just the user's own volume.
            sim::RaiseNmxEvent([=](auto& handler) { handler.onUserVolumeStats("", volumes, 1, 50); });
        }
        sim::Settle();
        return std::ranges::any_of(application.Heard(), [](const std::string& report) {
            return report.starts_with("OnSpeakerListChanged");
        });
    };
    EXPECT_TRUE(isToldAfterSpeaking());
    // The same speaker in the same conference is no change, so nothing is reported. This gives the
    // last check its meaning: true after the move shows that the old speaker was forgotten, and
    // not that every round is reported.
    EXPECT_FALSE(isToldAfterSpeaking());
    JoinBreakoutConf();
    Outcomes();
    EXPECT_TRUE(isToldAfterSpeaking());
}

// The user is made host by Harry during the conference and then goes there and back twice. The
// second trip starts from what the first return left behind, so a role that survives just one
// round is noticed.
TEST_F(JoiningBreakoutConf, HostStaysHost) {
    // Collects the user's role from every conference in which the user is present. Expecting
    // exactly one element therefore checks two things: the role is 1, and the user is in one
    // conference at a time.
    const auto roles = [&] {
        sim::Settle();
        std::vector<int32_t> roles;
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent()) roles.push_back(each.User().Record().role);
        }
        return roles;
    };
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.MakeHost(conf.User());
    }
    sim::Settle();
    for (const auto& way : {&JoinBreakoutConf, &ReturnToMainConf, &JoinBreakoutConf, &ReturnToMainConf}) {
        EXPECT_EQ(way(), 0);
        EXPECT_THAT(roles(), ElementsAre(1));
    }
}

// The user became host after joining, moves, and then loses the connection while the breakout
// conference closes. The way back leads to the main conference, where the role must be host
// although the list of breakout conferences carries an ordinary password.
TEST_F(JoiningBreakoutConf, NewHostReturnsAsHostAfterABreak) {
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.MakeHost(conf.User());
    }
    sim::Settle();
    JoinBreakoutConf();
    Outcomes();
    // This list has the password of the role that the user had when the breakout conferences began.
    tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST breakoutConfs{};
    CopyText(breakoutConfs.mainConfId, "123");
    CopyText(breakoutConfs.generalPwd, "secret");
    for (const sim::Conference& each : world.Conferences()) {
        // The list goes to the handle of the conference where the user is now, as the user has
        // left the main conference by this time.
        if (each.User().IsPresent()) {
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, each.User().Handle(), 0,
                                    &breakoutConfs, sizeof breakoutConfs);
        }
    }
    // The list has to be processed before the reconnection starts. Otherwise its password could
    // not influence the return, which is the case tested here.
    sim::Settle();
    // The failure applies to the next join_conf alone: the attempt to rejoin the breakout
    // conference is refused, and the join that follows, to the main conference, goes through.
    world.FailNext("join_conf", 111500307);  // the breakout conference has closed
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

/// The user is host of the breakout conference only, and does not have the host's password of the main
/// conference.
TEST_F(JoiningBreakoutConf, HostOfOnlyTheBreakoutConfCanReturn) {
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        // Skips the main conference and the breakout conference without the user, so one
        // conference is left in which Gina joins as host and hands the role over.
        if (each.Id() == "123" || !each.User().IsPresent()) continue;
        each.Join({.name = "Gina", .role = sim::Role::Host}).MakeHost(each.User());
    }
    // Becoming host is no outcome of a move. Reading the outcomes here also means that the single
    // success expected below belongs to the return.
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(ReturnToMainConf(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

// The list must cover all breakout conferences wherever the user is: before the move, inside one
// of them, after the return, and empty once they have ended.
TEST_F(JoiningBreakoutConf, ParticipantsOfAllBreakoutConfsAreListed) {
    const auto there = [] {
        sim::Settle();
        std::vector<std::string> names;
        const auto participants =
            OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
        for (const auto& participant : *participants) {
            // Leaves out those who are assigned but have not arrived, and those in the main
            // conference, whose id is "0". A user who has joined breakout conference 2 becomes
            // "User 2".
            if (participant.isJoined && participant.breakoutId != std::string("0"))
                names.push_back(std::string(participant.name) + ' ' + participant.breakoutId);
        }
        return names;
    };
    EXPECT_THAT(there(), IsEmpty());
    // An Anna joins each of the two breakout conferences. The two entries share the name and
    // differ in the id alone, so they must not be merged into one.
    for (const sim::Conference& each : world.Conferences()) {
        if (each.Id() != "123") sim::Conference(each).Join("Anna");
    }
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2"));
    JoinBreakoutConf();
    // From inside conference 2, the Anna of conference 1 must still be listed, next to the user's
    // own new entry.
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2", "User 2"));
    ReturnToMainConf();
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2"));
    for (const sim::Participant& participant : conf.Participants()) {
        // The 1 ends the breakout conferences, while OpenTwoBreakoutConfs passes 0 to begin them.
        // Harry has to send it, as the user is not the host here.
        if (participant.Name() == "Harry") oko_confctrl_control_breakout_conf(participant.Handle(), 1, "123");
    }
    EXPECT_THAT(there(), IsEmpty());
    // The list of the conferences has to be emptied as well, not just the list of the people in
    // them.
    EXPECT_THAT(*OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetSubConfListInBreakoutConf), IsEmpty());
}

/// After the end of the breakout conferences, their lists are not updated any more. A participant who leaves
/// later must not stay in the list of all participants because of them.
TEST_P(JoiningBreakoutConfOnEngine, ParticipantWhoLeavesAfterTheEndIsNotListed) {
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .isGuest = true});
    const auto everybody = [] {
        sim::Settle();
        return OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetAllAttendeeList()->size(); });
    };
    // The three are User, Harry and Anna.
    EXPECT_EQ(everybody(), 3u);
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") oko_confctrl_control_breakout_conf(participant.Handle(), 1, "123");
    }
    // Ending the breakout conferences removes nobody: Anna is still in the main conference. The
    // number may fall to 2 only when she leaves, and it would stay at 3 if an old breakout list
    // still held her.
    EXPECT_EQ(everybody(), 3u);
    anna.Leave();
    EXPECT_EQ(everybody(), 2u);
}

/// A participant without a breakout conference belongs to the main conference.
TEST_F(JoiningBreakoutConf, HostSeesWhichParticipantsHaveNotMovedYet) {
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() != "Harry") continue;
        // Harry makes the user a cohost, which comes before the list is read.
        oko_confctrl_set_cohost(participant.Handle(), conf.User().Id().c_str(), 1);
    }
    sim::Settle();
    std::vector<std::string> places;
    const auto participants = OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
    for (const auto& participant : *participants) {
        // Joined entries show where someone is, the others where someone is assigned. Harry gives
        // "Harry is in 0", and the user, who has not moved yet, gives "User is to go to 2".
        places.push_back(participant.name + std::string(participant.isJoined ? " is in " : " is to go to ") +
                         participant.breakoutId);
    }
    EXPECT_THAT(places, testing::UnorderedElementsAre("Harry is in 0", "User is to go to 2"));
}

/// The participants of the breakout conference have not heard of the user's poor network yet, so it must be
/// reported again there.
TEST_F(JoiningBreakoutConf, PoorNetworkIsReportedAgain) {
    world.SetNetwork({.delay = 0ms, .lossPercent = 11});
    // Sets up the conditions for a report, lets 20 seconds pass and tells whether one was sent. It
    // runs once per conference, because the microphone and the speaking have to be set up again
    // after the move.
    const auto hasTold = [&] {
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        for (sim::Conference each : world.Conferences()) {
            // The setting is made in every conference, so the one that the user is in has it in
            // both rounds.
            each.Set(&tagCONFCTRL_S_CONF_STATUS::enableQosBroadcast, 1);
            if (each.User().IsPresent()) each.User().Speak(100);
        }
        // Removes the calls made so far, so that a report from the main conference cannot count
        // for the breakout conference.
        world.ClearCalls();
        for (int i = 0; i < 20; ++i) OutcomesAfter(1s);
        return !world.Calls("report_poor_network_quality").empty();
    };
    EXPECT_TRUE(hasTold());
    JoinBreakoutConf();
    Outcomes();
    // The network has not changed since the first report. A library that compared it just with
    // what was last reported would stay silent here.
    EXPECT_TRUE(hasTold());
}

/// After a break, the registration of the user or the request for the lists fails, and the servers report
/// only changes. The library must ask again, or the other participants would be missing.
TEST_P(JoiningBreakoutConfOnEngine, ParticipantsAreListedAgainAfterABreak) {
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) each.Join(sim::Person{.name = "Anna"});
    }
    sim::Settle();
    // Starts a reconnection and gives the library 10 seconds to ask again before it counts the
    // list. Two people are expected, the user and Anna; 1 would mean that Anna got lost.
    const auto peopleAfterBreak = [&] {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(10s);
        return OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetAttendeeList()->size(); });
    };
    // Here the registration gets no answer at all, while the request for the lists further down
    // gets an error. Both ways must lead to another attempt.
    world.LoseNext("report_joinconf");
    EXPECT_EQ(peopleAfterBreak(), 2u);
    world.FailNext("subscribe_conf_info", sim::kNoPermission);
    EXPECT_EQ(peopleAfterBreak(), 2u);
}

// The user joins with the host's password and is thrown back to the main conference in two ways:
// refused on entering the breakout conference, and refused on reconnecting to it. Both times the
// user must be host again.
TEST_P(JoiningBreakoutConfOnEngine, RefusedHostReturnsAsHost) {
    qvo_conf_leave_conf();
    Outcomes();
    Join("123", "host");
    Outcomes();
    world.FailNext("join_conf", sim::kConferenceFull);
    JoinBreakoutConf();
    Outcomes();
    EXPECT_EQ(conf.User().Record().role, 1);
    // The second attempt is not refused, so the user really is in the breakout conference when the
    // reconnection below fails.
    JoinBreakoutConf();
    Outcomes();
    world.FailNext("join_conf", 111500307);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

/// The user became host after the breakout conferences had begun.
TEST_P(JoiningBreakoutConfOnEngine, RefusedNewHostReturnsAsHost) {
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.MakeHost(conf.User());
    }
    Outcomes();
    // Just the next join fails, which is the one to the breakout conference. The join back to the
    // main conference then succeeds and has to restore a role that was given during the
    // conference.
    world.FailNext("join_conf", sim::kConferenceFull);
    JoinBreakoutConf();
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

/// When the breakout conferences end, an application may ask to return although the user is in the main
/// conference already.
TEST_P(JoiningBreakoutConfOnEngine, UserCannotMoveToTheCurrentConference) {
    EXPECT_EQ(ReturnToMainConf(), SDKERR_CONF_EXIST);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    Outcomes();
    EXPECT_EQ(JoinBreakoutConf(), SDKERR_CONF_EXIST);
    EXPECT_THAT(Outcomes(), IsEmpty());
    // The one call comes from the successful move. A second one would mean that the refused
    // request had already begun to leave the current conference before it was turned down.
    EXPECT_EQ(world.Calls("pre_leaveconf").size(), 1u);
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));

    qvo_conf_leave_conf();
    Outcomes();
    world.AddConference({.id = "456", .engine = GetParam()});  // has no breakout conferences
    Join("456");
    Outcomes();
    // Being in a conference without breakout conferences gives the same answer as being in the
    // main conference of some.
    EXPECT_EQ(ReturnToMainConf(), SDKERR_CONF_EXIST);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// Opens two breakout conferences. The user has to be the host.
void OpenTwoBreakoutConfs(const sim::Conference& conf) {
    const uint32_t host = conf.User().Handle();
    // Creating the conferences does not begin them; the second call, with 0, does. Settling
    // afterwards lets callers go through world.Conferences() and find both.
    oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host, 0, "123");
    sim::Settle();
}

// The host works from inside a breakout conference: ends the breakout conferences, hears a call
// for help and returns. What the host asks for must go to the main conference, and the role must
// hold at every step.
TEST_F(JoiningUser, HostLeadsBreakoutConfsFromInsideOne) {
    sim::Conference conf =
        world.AddConference({.id = "123", .password = "x", .hostPassword = "host", .hasWaitingRoom = true});
    Join("123", "host");
    sim::Settle();
    OpenTwoBreakoutConfs(conf);
    const auto role = [] { return OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetSelfRole); };
    // Holds back the answer to the registration, so that for one second the user is in the
    // breakout conference without a list of participants. The role and the first attempt to stop
    // are checked in that gap.
    world.DelayNext("report_joinconf", 1s);
    OnLogic([] {
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
        return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf);
    });
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(role(), QVOSDK::CONF_ROLE_CHAIRMAN);
    const auto stopBreakoutConfs = [&] {
        // The refusal keeps the breakout conferences open, so the same request can be tried again
        // later, when the lists have arrived.
        world.RefuseNext("control_breakout_conf", 5);
        OnLogic([] { return ConfSDKInterfaceImpl::ControlBreakoutConf(QVOSDK::CONTROL_BREAKOUT_STOP); });
        EXPECT_EQ(world.LastCall("control_breakout_conf")->args.back(), "123")
            << "the main conference has the breakout conferences";
    };
    stopBreakoutConfs();  // before the list of participants has arrived
    OutcomesAfter(1s);
    for (sim::Conference& each : world.Conferences()) {
        // Leaves the breakout conference that the user is not in, so the call for help comes from
        // elsewhere.
        if (each.Id() == "123" || each.User().IsPresent()) continue;
        // The name has 203 characters. The check below compares just its beginning, so a shortened
        // name is accepted, but the call must still arrive.
        oko_confctrl_ask_help(each.Join("Zoe" + std::string(200, 'e')).Handle(), {.askerBreakoutId = "1"});
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(testing::StartsWith("OnAskHelpNotify")));
    EXPECT_THAT(application.Last<QVOSDK::tagAskHelpParam>().askerName, testing::StartsWith("Zoe"));
    stopBreakoutConfs();
    OnLogic([] {
        const QVOSDK::tagReturnConfParam devices{};
        return ConfSDKInterfaceImpl::ReturnMainconf(&devices);
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(role(), QVOSDK::CONF_ROLE_CHAIRMAN);

    conf.Join("Anna");  // the user, who is the host, has to let Anna in
    sim::Settle();
    EXPECT_EQ(OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetWaitingList)->size(), 1u);
}

// Two calls for help from different breakout conferences are counted separately, and answering one
// must leave the other waiting. The count goes from 0 to 2 to 1.
TEST_F(JoiningUser, HostSeesCallsForHelp) {
    world.AddConference({.id = "123", .password = "x", .hostPassword = "host"});
    Join("123", "host");
    sim::Settle();
    OpenTwoBreakoutConfs(world.Find("123"));
    for (sim::Conference& each : world.Conferences()) {
        if (each.Id() != "123") each.Join("Zoe of " + each.Id());
    }
    const auto waiting = [] {
        sim::Settle();
        const auto participants =
            OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
        // Counts the entries whose askHelpStatus is 1.
        return std::ranges::count(*participants, 1, &QVOSDK::tagBreakoutConfAttendeeInfo::askHelpStatus);
    };
    EXPECT_EQ(waiting(), 0);
    for (sim::Conference& each : world.Conferences()) {
        // Zoe is the sole participant of her breakout conference, as the user stays in the main
        // one, so the first entry is her.
        if (each.Id() != "123")
            oko_confctrl_ask_help(each.Participants().front().Handle(), {.askerBreakoutId = "1"});
    }
    EXPECT_EQ(waiting(), 2);
    const QVOSDK::tagAnswerHelpParam help{.askerBreakoutId = "1"};
    OnLogic([&] { return ConfSDKInterfaceImpl::AnswerHelp(&help); });
    EXPECT_EQ(waiting(), 1);
}

/// The host moves a participant, answers a call for help and ends the breakout conferences. The servers
/// answer when the host is returning to the main conference. The results must still be reported.
TEST_F(JoiningUser, HostGetsResultsWhileReturningToMainConf) {
    world.AddConference({.id = "123", .password = "x", .hostPassword = "host"});
    Join("123", "host");
    sim::Settle();
    OpenTwoBreakoutConfs(world.Find("123"));
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
    sim::Settle();
    // Drops the reports of the move into the breakout conference before the three requests are
    // sent.
    application.Heard();

    for (const char* operation : {"move_bc_attendee", "answer_help", "control_breakout_conf"}) {
        world.DelayNext(operation, 1s);
    }
    OnLogic([] {
        const QVOSDK::tagMoveBreakoutConfAttendeeInfo move{.targetBreakoutId = "1"};
        const QVOSDK::tagAnswerHelpParam help{.askerBreakoutId = "1"};
        ConfSDKInterfaceImpl::MoveAttendeeInBreakoutConf(&move);
        ConfSDKInterfaceImpl::AnswerHelp(&help);
        ConfSDKInterfaceImpl::ControlBreakoutConf(QVOSDK::CONTROL_BREAKOUT_STOP);
    });
    // The requests are sent before the return begins, and their answers are still held back. The
    // answers then arrive once the clock has moved on by 1 second, after the user has started to
    // leave.
    sim::Settle();
    const QVOSDK::tagReturnConfParam devices{};
    OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
    sim::Settle();
    sim::Clock::Advance(1s);
    sim::Settle();
    // Reading the reports also takes them out, so they are kept here for the three checks. Calling
    // Heard inside the loop would leave nothing for the second result.
    const std::vector<std::string> heard = application.Heard();
    for (const char* result :
         {"OnMoveAttendeeInBreakoutConfResult", "OnAnswerHelpResult", "OnControlBreakoutConfResult"}) {
        EXPECT_THAT(heard, testing::Contains(testing::StartsWith(result)));
    }
}

}  // namespace
