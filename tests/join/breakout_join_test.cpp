// Joining a breakout conference, and returning to the main conference.

#include <functional>

#include "confctrl/IConference.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_breakout_conf.h"
#include "msgcenter/OkoMsgData.h"
#include "nmx_sdk/event_handler.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/request_records.h"
#include "people/ConfOwner.h"
#include "qvo/sdk/mgr_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "sim/telemetry.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

ON_EACH_ENGINE(JoiningBreakoutConfOnEngine);

TEST_P(JoiningBreakoutConfOnEngine, UserJoinsAndReturns) {
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(JoinBreakoutConf(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
        EXPECT_EQ(ReturnToMainConf(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The history lists conferences that are over. The main conference must not be listed after a break, or when
/// the user is in a breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, MainConfIsNotListedAsEnded) {
    const auto past = [&] {
        EXPECT_EQ(qvo_conf_query_local_history_conflist(0, UINT64_MAX / 2), 0);
        sim::Settle();
        return application.Last<QVOSDK::tagHistoryConfListInfo>().confSize;
    };
    world.DelayNext("join_conf", 1s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(past(), 0u);
    OutcomesAfter(5s);
    EXPECT_EQ(past(), 0u);
    JoinBreakoutConf();
    Outcomes();
    ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
    EXPECT_EQ(past(), 0u);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(past(), 1u);
}

class JoiningBreakoutConfOnTwoNetworks : public JoiningBreakoutConf {
protected:
    JoiningBreakoutConfOnTwoNetworks() : JoiningBreakoutConf(sim::MediaEngine::Nmx, true) {}
};

/// The media change to the second network before the servers have named the data conference of the breakout
/// conference. The library must wait for it, and not join that of the main conference.
TEST_F(JoiningBreakoutConfOnTwoNetworks, DataConferenceOfMainConfIsNotJoined) {
    world.ClearCalls();
    world.LoseNext("get_data_conf_param");
    JoinBreakoutConf();
    Outcomes();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, 0);
    OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("oko_conf_new"), IsEmpty());
    OutcomesAfter(30s);
    OutcomesAfter(1s);
    EXPECT_THAT(world.Calls("oko_conf_new"), testing::SizeIs(1));
}

/// The servers know a breakout conference by its number. For the main conference, the number is 0.
TEST_P(JoiningBreakoutConfOnEngine, RequestsNameTheConferenceByItsNumber) {
    const auto asked = [this] {
        return world.LastCall("pre_leaveconf")->As<tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM>();
    };
    JoinBreakoutConf();
    Outcomes();
    EXPECT_STREQ(asked().breakoutId, "2");
    EXPECT_STRNE(asked().preLeaveConfId, "123");
    ReturnToMainConf();
    Outcomes();
    EXPECT_STREQ(asked().breakoutId, "0");
    EXPECT_STREQ(asked().preLeaveConfId, "123");
}

TEST_P(JoiningBreakoutConfOnEngine, UserReturnsToALockedMainConf) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    Outcomes();
    EXPECT_EQ(ReturnToMainConf(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The host orders the user back to the main conference, which is locked. The application joins the
/// conference that the order names.
TEST_P(JoiningBreakoutConfOnEngine, UserFollowsHostsOrderToALockedMainConf) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    JoinBreakoutConf();
    Outcomes();
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM order{.targetBreakoutId = "0"};
    for (const sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) CopyText(order.callNumber, copying::TextOf(each.User().Record().number));
    }
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") (void)oko_confctrl_move_bc_attendee(participant.Handle(), order);
    }
    sim::Settle();
    QVOSDK::tagJoinBreakoutConfByIdParam target{};
    CopyText(target.breakoutId, application.Last<QVOSDK::tagMoveBreakoutConfAttendeeInfo>().targetBreakoutId);
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&target); }), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningBreakoutConfOnEngine, HostsOrderToMoveOnIsReported) {
    JoinBreakoutConf();
    Outcomes();
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{.targetBreakoutId = "1"};
    for (const sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) CopyText(move.callNumber, each.User().Record().number);
    }
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() != "Harry") continue;
        EXPECT_EQ(oko_confctrl_move_bc_attendee(participant.Handle(), move), 0);
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnMoveAttendeeInBreakoutConfNotify {}"));
}

/// When the user asks to move, the servers stop reporting the participants. If they refuse the move, the
/// library must subscribe again, until that succeeds.
TEST_P(JoiningBreakoutConfOnEngine, ParticipantsAreSubscribedAgainAfterARefusedMove) {
    world.ClearCalls();
    world.FailNext("pre_leaveconf", 7);
    world.RefuseNext("subscribe_conf_info", 7);
    JoinBreakoutConf();
    Outcomes();
    EXPECT_THAT(world.Calls("subscribe_conf_info"), testing::SizeIs(1));
    OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("subscribe_conf_info"), testing::SizeIs(2));
}

/// The cloud recording belongs to the whole conference, so it is also reported if the user leaves from a
/// breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, CloudRecordingIsReportedWhenUserLeaves) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::cloudRecordOccurred, 1);
    Outcomes();
    JoinBreakoutConf();
    Outcomes();
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnRecordWhenEndConfNotify {}"));
}

TEST_P(JoiningBreakoutConfOnEngine, EndOfMainConfEndsTheBreakoutConf) {
    JoinBreakoutConf();
    Outcomes();
    conf.End();
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify 0"));
    EXPECT_THAT(Place(), IsEmpty());
}

/// The breakout conference ends before the servers have answered the user's request to return. The main
/// conference may be over as well.
TEST_P(JoiningBreakoutConfOnEngine, BreakoutConfMayEndBeforeTheReturnIsAnswered) {
    for (const bool isOver : {false, true}) {
        JoinBreakoutConf();
        Outcomes();
        const uint32_t breakoutConf = ConfHandle();
        world.DelayNext("pre_leaveconf", 2s);
        EXPECT_EQ(ReturnToMainConf(), 0);
        sim::Settle();
        if (isOver) conf.End();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, breakoutConf, 0, tagCONFCTRL_S_END_CONF_INFO{});
        EXPECT_THAT(Outcomes(),
                    ElementsAre(testing::StartsWith(isOver ? "OnConfEnded" : "OnJoinBreakoutConfSuccess")));
        EXPECT_THAT(OutcomesAfter(40s), IsEmpty());
        EXPECT_THAT(Place(), testing::SizeIs(isOver ? 0 : 1));
    }
}

/// The user asks for another breakout conference when all of them close. Back in the main conference, the
/// microphone that was asked for must stay closed.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsMutedIfAllCloseDuringAMove) {
    JoinBreakoutConf();
    Outcomes();
    world.LoseNext("pre_leaveconf");
    const QVOSDK::tagJoinBreakoutConfByIdParam other{.breakoutId = "1", .isMicOn = 1};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&other); }), 0);
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, ConfHandle(), 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(OutcomesAfter(40s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().isMute, 1u);
}

/// After a change of the running mode, the library rejoins the conference. While the user is still joining,
/// there is nothing to rejoin.
TEST_P(JoiningBreakoutConfOnEngine, NewRunningModeDoesNotInterruptTheJoin) {
    world.DelayNext("join_conf", 2s);
    JoinBreakoutConf();
    Outcomes();
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// The breakout conference refuses the user, who has left the main conference already and must get back into
/// it.
TEST_P(JoiningBreakoutConfOnEngine, RefusedUserReturnsToMainConf) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* const joinRoom = isNmx ? "joinRoom" : "JoinRoom";
    const int tries = isNmx ? 3 : 1;  // the library tries other media servers
    const std::function<void()> kRefusals[] = {
        [&] { world.RefuseNext("join_conf", 7); },
        [&] { world.FailNext("join_conf", sim::kConferenceFull); },
        [&] { world.FailNext("join_conf", sim::kInAnotherConference); },
        [&] { world.FailNext("join_conf", 111500307); },  // the breakout conference closes
        [&] { world.RefuseNext(joinRoom, 7); },
        [&] {
            for (int i = 0; i < tries; ++i) world.FailNext(joinRoom, 7);
        },
    };
    for (const auto& refuse : kRefusals) {
        SCOPED_TRACE(&refuse - kRefusals);
        const bool isInForServers = &refuse - kRefusals > 3;
        world.ClearCalls();
        sim::ClearTelemetry();
        refuse();
        EXPECT_EQ(JoinBreakoutConf(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                            "OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(world.Calls("leave_conf").size(), isInForServers);
        const auto joins = sim::UserTracks("ut_event_sdk_join_conf_local");
        ASSERT_EQ(joins.size(), 2u);  // the breakout conference, and the return
        EXPECT_NE(joins[0].resultCode, "0");
        EXPECT_EQ(joins[1].resultCode, "0");
        EXPECT_EQ(sim::UserTracks("ut_event_sdk_join_conf_time_statistics").size(), 2u);
    }
    EXPECT_EQ(JoinBreakoutConf(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// The host ends the breakout conferences while the user is joining the media room there.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsIfBreakoutConfEndsDuringTheJoin) {
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 2s);
    JoinBreakoutConf();
    sim::Settle();
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The host has ended the breakout conferences. If the servers name a reason for the end, it is not about the
/// user, unless a host has removed the user just then.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsWhateverReasonTheEndHas) {
    const uint32_t mainConf = conf.User().Handle();
    for (const uint32_t reason : {111999777u, uint32_t{sim::kRemovedByHost}}) {
        SCOPED_TRACE(reason);
        JoinBreakoutConf();
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED, mainConf);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, ConfHandle(), 0,
                                tagCONFCTRL_S_END_CONF_INFO{.result = reason});
        const bool isRemoved = reason == sim::kRemovedByHost;
        EXPECT_THAT(
            Outcomes(),
            testing::Contains(testing::StartsWith(isRemoved ? "OnConfEnded" : "OnJoinBreakoutConfSuccess")));
        EXPECT_EQ(conf.User().IsPresent(), !isRemoved);
    }
}

/// The breakout conference closes, and its media room reports that before the servers do. The servers' later
/// report must not end the stay in the main conference.
TEST_P(JoiningBreakoutConfOnEngine, LateReportOfTheEndIsIgnored) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 20s);
    JoinBreakoutConf();
    sim::Settle();
    const uint32_t breakoutConf = OnLogic([] { return ConfOwner::Get().GetConfHandle(); });
    isNmx ? GetNMXNotifyAdaptor().onJoinRoomFailure("", {}, 0, "closed")
          : GetRTCNotifyAdaptor().onJoinRoomFailure(5, "closed");
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinBreakoutConfSuccess"));
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, breakoutConf, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// A host removes the user. The media servers refuse the user before the removal is reported, so the library
/// is joining again by then. The removal must end that join too.
TEST_P(JoiningBreakoutConfOnEngine, RemovalByHostEndsAnyJoinInProgress) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* const joinRoom = isNmx ? "joinRoom" : "JoinRoom";
    const std::function<void()> kWays[] = {
        [] { JoinBreakoutConf(); },
        [] { ReturnToMainConf(); },
        [] { OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); },
        [this] { conf.RejoinMedia(1); },
    };
    for (const auto& setOut : kWays) {
        for (const char* const late : {"join_conf", joinRoom}) {
            SCOPED_TRACE(testing::Message() << &setOut - kWays << ' ' << late);
            world.ForgetPlans();  // the removal may have come before the call that was to be late
            Join("123", "secret");
            Outcomes();
            if (&setOut - kWays == 1) JoinBreakoutConf();
            Outcomes();
            world.DelayNext(joinRoom, 20s);
            setOut();
            sim::Settle();
            const uint32_t refused = ConfHandle();
            world.DelayNext(late, 1s);
            isNmx ? GetNMXNotifyAdaptor().onJoinRoomFailure("", {}, 0, "removed")
                  : GetRTCNotifyAdaptor().onJoinRoomFailure(5, "removed");
            Outcomes();
            tagCONFCTRL_S_END_CONF_INFO removal{};
            removal.result = sim::kRemovedByHost;
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, refused, 0, removal);
            EXPECT_THAT(Outcomes(), ElementsAre(testing::EndsWith(std::to_string(sim::kRemovedByHost))));
            for (int second = 0; second < 40; ++second) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
            EXPECT_THAT(Place(), IsEmpty());
        }
    }
}

/// The media engine may report late that the user has left the earlier media room.
TEST_P(JoiningBreakoutConfOnEngine, LateLeaveReportOfEarlierMediaRoomIsIgnored) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 3s);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    sim::Settle();
    isNmx ? GetNMXNotifyAdaptor().onLeaveRoom("", static_cast<sorvik::nmx::SRTCLeaveReason>(5), {})
          : GetRTCNotifyAdaptor().onLeaveRoom(static_cast<sorvik::rtc::SRTCLeaveReason>(5), {});
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
}

/// Until the next media room is joined, all reports of the media engine are about the earlier one.
TEST_P(JoiningBreakoutConfOnEngine, EventsOfEarlierMediaRoomAreIgnored) {
    const std::string left = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    const std::function<void()> kNmxReports[] = {
        [&] { GetNMXNotifyAdaptor().onJoinRoomSuccessEx(left.c_str(), {}); },
        [&] { GetNMXNotifyAdaptor().onJoinRoomFailure(left.c_str(), {}, 7, ""); },
        [&] { GetNMXNotifyAdaptor().onLeaveRoom(left.c_str(), sorvik::nmx::SRTC_LEAVE_TO_REJOIN, {}); },
    };
    const std::function<void()> kRtcReports[] = {
        [] { GetRTCNotifyAdaptor().onJoinRoomSuccess("room", "user"); },
        [] { GetRTCNotifyAdaptor().onJoinRoomFailure(7, ""); },
        [] { GetRTCNotifyAdaptor().onConnectionChangedNotify(sorvik::rtc::SRTC_CONN_FAILED, {}, ""); },
    };
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    for (const auto& tell : isNmx ? kNmxReports : kRtcReports) {
        world.DelayNext("join_conf", 3s);
        EXPECT_EQ(JoinBreakoutConf(), 0);
        sim::Settle();
        tell();
        EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
        ReturnToMainConf();
        Outcomes();
    }
}

/// The servers ask the user to rejoin the media room before they have answered the join of the breakout
/// conference. Only that answer is a success.
TEST_F(JoiningBreakoutConf, JoinSucceedsOnlyWithTheServersAnswer) {
    world.DelayNext("join_conf", 3s);
    JoinBreakoutConf();
    sim::Settle();
    for (sim::Conference& each : world.Conferences()) each.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// A participant of the main conference begins to share just as the user leaves.
TEST_F(BreakoutConfWithEngineShares, ShareInMainConfIsNotShown) {
    const sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    world.DelayNext("join_conf", 3s);
    JoinBreakoutConf();
    sim::Settle();
    sorvik::nmx::tagSRTCAuxInfoItem item{};
    CopyText(item.userId, anna.RtcUserId());
    const sorvik::nmx::tagSRTCAuxInfo info{1, &item, 0};
    GetNMXNotifyAdaptor().onAuxStatusNotify(sorvik::nmx::SRTC_AUX_LIST, &info);
    sim::Settle();
    sim::Clock::Advance(3s);
    sim::Settle();
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
    EXPECT_THAT(application.Heard(), testing::Not(testing::Contains("OnAuxDataSharingListNotify [1]")));
}

/// The media rooms of languages have the same events. A late failure of the earlier media room must not be
/// reported as the failure of a language.
TEST_F(JoiningBreakoutConf, LateFailureOfEarlierMediaRoomIsIgnored) {
    const std::string left = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    world.DelayNext("joinRoom", 3s);
    JoinBreakoutConf();
    Outcomes();
    GetNMXNotifyAdaptor().onJoinRoomFailure(left.c_str(), {}, 7, "");
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
}

TEST_P(JoiningBreakoutConfOnEngine, ConferenceEndsIfTheReturnIsRefusedToo) {
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    for (int i = 0; i < 2; ++i) world.FailNext("join_conf", sim::kNoPermission);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                        testing::StartsWith("OnConfEndedNotify")));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_THAT(Place(), IsEmpty());
    EXPECT_EQ(world.LastCall("adjustRecordingVolume")->args[0], "0");
    EXPECT_EQ(Join("123", "secret"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(JoiningBreakoutConfOnEngine, UserRejoinsIfServersDoNotRegisterTheJoin) {
    const auto isRejoined = ElementsAre("OnJoinBreakoutConfSuccess", "OnStartReconnectNotify 9",
                                        "OnReconnectSuccessNotify 8", "OnJoinBreakoutConfSuccess");
    for (const char* operation : {"subscribe_conf_info", "report_joinconf"}) {
        ReturnToMainConf();
        Outcomes();
        world.FailNext(operation, sim::kNoAnswer);
        JoinBreakoutConf();
        EXPECT_THAT(Outcomes(), isRejoined) << operation;
        EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
    }
    world.FailNext("report_joinconf", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
    world.FailNext("report_joinconf", sim::kNoAnswer);
    ReturnToMainConf();
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// Measurements from the main conference say nothing about the network in the breakout conference.
TEST_F(JoiningBreakoutConf, NetworkMeasurementsStartAnew) {
    const auto streams = [] {
        return OnLogic([] {
            const auto qos = std::make_unique<tagQvoRtcDialogStreamInfo>();
            CurrentConference()->GetNMXConfMediaMgr()->GetQosData(qos.get());
            return std::pair(qos->audioSendCount, qos->audioSend[0].packetLoss);
        });
    };
    world.SetNetwork({.delay = 0ms, .lossPercent = 11});
    for (int i = 0; i < 10; ++i) OutcomesAfter(1s);
    EXPECT_EQ(streams().first, 1u);
    world.SetNetwork({.delay = 0ms});
    JoinBreakoutConf();
    for (int i = 0; i < 10; ++i) OutcomesAfter(1s);
    EXPECT_EQ(streams(), std::pair(1u, 0u));
}

TEST_F(JoiningBreakoutConf, FailureIsReportedOnceIfEveryJoinIsRefused) {
    for (int i = 0; i < 50; ++i) world.RefuseNext("join_conf", 5);  // the return is refused as well
    JoinBreakoutConf();
    std::vector<std::string> outcomes = OutcomesWithin(kLongestRejoin);
    world.ForgetPlans();
    std::erase(outcomes, "OnStartReconnectNotify 9");
    EXPECT_THAT(outcomes, ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                      testing::StartsWith("OnConfEndedNotify")));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_EQ(Join("123", "secret"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The user returns to a waiting room. The servers know the user there by the handle that came with the
/// answer, so the request to leave and the report of the end have this handle.
TEST_P(JoiningBreakoutConfOnEngine, WaitingUserCanLeaveAfterAReturn) {
    ReturnAndWait();
    const uint32_t confHandle = conf.User().Handle();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(world.LastCall("leave_conf")->As<tagCONFCTRL_S_LEAVE_CONF_PARAM>().confHandle, confHandle);

    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 0);
    Join("123", "secret");
    Outcomes();
    ReturnAndWait();
    conf.End();
    EXPECT_THAT(Outcomes(), testing::Contains(testing::StartsWith("OnConfEnded")));
}

/// The user returns to a waiting room, where the connection breaks. The rejoin must lead to the waiting room,
/// also if the connection has broken in the breakout conference before.
TEST_P(JoiningBreakoutConfOnEngine, ReturnedUserRejoinsTheWaitingRoomAfterABreak) {
    JoinBreakoutConf();
    Outcomes();
    world.BreakSignalling();
    OutcomesAfter(2s);
    world.HealSignalling();
    ReturnAndWait();
    EXPECT_EQ(qvo_media_set_mic_mute(0, {}), 0);
    EXPECT_TRUE(world.Calls("ind_dev_status").empty());
    world.ClearCalls();
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(conf);
    conf.DropUser();
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8", "OnJoinConfSuccess"));
    EXPECT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(world.Calls("leave_conf").size(), 1u);
    EXPECT_EQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().joinType, 0u);
}

/// The host moves the user to the waiting room before the servers have answered the return.
TEST_P(JoiningBreakoutConfOnEngine, HostCanMoveReturningUserToWaitingRoom) {
    JoinBreakoutConf();
    Outcomes();
    world.DelayNext("join_conf", 2s);
    EXPECT_EQ(ReturnToMainConf(), 0);
    sim::Settle();
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() != "Harry") continue;
        participant.MoveToWaitingRoom(conf.User());
        OutcomesAfter(2s);
        const auto status = OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetJoinStatus(); });
        EXPECT_EQ(status, QVOSDK::JOIN_STATUS_WAITING_ROOM);
        world.DelayNext("join_conf", 2s);
        participant.LetIn(conf.User());
        sim::Settle();
        participant.MoveToWaitingRoom(conf.User());
        OutcomesAfter(2s);
        participant.LetIn(conf.User());
    }
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(ConfHandle(), conf.User().Handle());
}

/// After the return, the host moved the user to the waiting room. A rejoin must not claim that the user comes
/// from a breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, RejoinOfTheWaitingRoomNamesNoBreakoutConf) {
    JoinBreakoutConf();
    Outcomes();
    ReturnToMainConf();
    Outcomes();
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.MoveToWaitingRoom(conf.User());
    }
    Outcomes();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinConfSuccess"));
    EXPECT_EQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().joinType, 0u);
}

/// Only the servers know that there is no breakout conference, because the user's list may not have arrived
/// yet.
TEST_P(JoiningBreakoutConfOnEngine, ServersRefuseAnUnknownBreakoutConf) {
    const sim::Conference other = world.AddConference({.id = "456", .engine = GetParam()});
    qvo_conf_leave_conf();
    Join("456");
    Outcomes();
    EXPECT_EQ(JoinBreakoutConf(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kNoSuchConference)));
    EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
    EXPECT_TRUE(other.User().IsPresent());
}

/// The servers may send events of the main conference until the user is in the breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, EventsOfMainConfAreIgnoredDuringTheJoin) {
    const uint32_t left = conf.User().Handle();
    world.DelayNext("join_conf", 1s);
    JoinBreakoutConf();
    Outcomes();
    EXPECT_FALSE(OnLogic([=] {
        return CurrentConference()->IsAboutThisConf(
            {.msgId = CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, .param1 = left, .data = {}});
    }));
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinBreakoutConfSuccess"));
}

/// The user became the host just before leaving the main conference, so the answer that comes later is a
/// success.
TEST_P(JoiningBreakoutConfOnEngine, HostRequestBeforeTheJoinSucceeds) {
    world.DelayNext("request_chairman", 500ms);
    EXPECT_EQ(qvo_conf_request_chairman_right("host"), 0);
    world.DelayNext("join_conf", 1s);
    JoinBreakoutConf();
    sim::Settle();
    sim::Clock::Advance(500ms);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnRequestChairmanResult 0 "));
}

/// The end of the breakout conferences is reported with the handle of the main conference. The application
/// must hear of it while the user joins the breakout conference, and in it.
TEST_P(JoiningBreakoutConfOnEngine, EndOfBreakoutConfsIsReportedDuringTheJoin) {
    const uint32_t left = conf.User().Handle();
    world.DelayNext("join_conf", 1s);
    JoinBreakoutConf();
    for (const auto time : {1s, 0s}) {
        sim::Settle();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED, left);
        sim::Settle();
        sim::Clock::Advance(time);
        sim::Settle();
        EXPECT_THAT(application.Heard(), testing::Contains("OnStopBreakoutConfNotify").Times(1));
    }
}

/// The host moves the user to the waiting room before the servers have answered the request to move. The
/// application waits for an answer to each request, so this one must fail.
TEST_P(JoiningBreakoutConfOnEngine, JoinFailsIfHostMovesUserToWaitingRoom) {
    world.BreakSignalling();
    EXPECT_EQ(JoinBreakoutConf(), 0);
    sim::Settle();
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.MoveToWaitingRoom(conf.User());
    }
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinConfFailed")));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_P(JoiningBreakoutConfOnEngine, SecondRequestIsRefusedDuringTheFirst) {
    world.DelayNext("pre_leaveconf", 1s);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    EXPECT_EQ(JoinBreakoutConf(), SDKERR_CONF_EXIST);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// The user moves on just after arriving. The request for the participants reaches the servers after they
/// have let the user out, and they refuse it. This must not be taken for a lost connection.
TEST_P(JoiningBreakoutConfOnEngine, UserCanMoveOnRightAfterArriving) {
    for (const bool isBack : {true, false}) {
        SCOPED_TRACE(isBack);
        JoinBreakoutConf();
        Outcomes();
        if (!isBack) qvo_conf_leave_conf();
        world.DelayNext("report_joinconf", 1s);
        isBack ? ReturnToMainConf() : Join("123", "secret");
        Outcomes();
        world.DelayNext("pre_leaveconf", 2s);
        EXPECT_EQ(JoinBreakoutConf(), 0);
        EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
        ReturnToMainConf();
        Outcomes();
    }
}

/// The servers refuse the move, and have lost the user in the main conference too. The library must rejoin
/// the main conference.
TEST_P(JoiningBreakoutConfOnEngine, MainConfIsRejoinedIfServersLostTheUser) {
    JoinBreakoutConf();
    Outcomes();
    world.DelayNext("report_joinconf", 1s);
    ReturnToMainConf();
    Outcomes();
    for (int i = 0; i < 2; ++i) world.FailNext("subscribe_conf_info", sim::kNoSuchConference);
    world.DelayNext("pre_leaveconf", 2s);
    const QVOSDK::tagJoinBreakoutConfByIdParam none{.breakoutId = "9"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&none); }), 0);
    EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s),
                ElementsAre(testing::StartsWith("OnJoinConfFailed"), "OnStartReconnectNotify 9",
                            "OnReconnectSuccessNotify 8", "OnJoinConfSuccess"));
}

/// The breakout conference has let the user in, but the answer was lost. Then the request to leave it fails:
/// the connection breaks, or the servers refuse. The library must repeat this request, and the user must be
/// in the main conference only.
TEST_P(JoiningBreakoutConfOnEngine, FailedRequestToLeaveIsRepeated) {
    for (const bool isBroken : {true, false}) {
        SCOPED_TRACE(isBroken);
        world.LoseNext("join_conf");
        if (!isBroken) world.FailNext("leave_conf", 7);
        JoinBreakoutConf();
        OutcomesAfter(15s);
        if (isBroken) world.BreakSignalling();
        for (int i = 0; i < 60; ++i) OutcomesAfter(1s);
        world.HealSignalling();
        OutcomesAfter(1s);
        EXPECT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(qvo_conf_is_inconf(), 1);
    }
}

/// The servers refuse to let the user leave the breakout conference, so they refuse the call that the user
/// accepts next. The user rejects another call, and the servers refuse the request to leave once more. In the
/// end, the user must get into the next conference.
TEST_P(JoiningBreakoutConfOnEngine, FailedRequestsToLeaveDoNotBlockNextConference) {
    world.LoseNext("join_conf");
    world.FailNext("leave_conf", 7);
    JoinBreakoutConf();
    OutcomesAfter(15s);
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference call = world.AddConference({});
    call.CallUser("Anna");
    Outcomes();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), 0);
    Outcomes();
    sim::Conference rejected = world.AddConference({});
    rejected.CallUser("Ben");
    Outcomes();
    EXPECT_EQ(qvo_conf_reject_conf(ConfHandle()), 0);
    Outcomes();
    const sim::Conference next = world.AddConference({});
    world.FailNext("leave_conf", 7);
    for (const bool isLetGo : {false, true}) {
        EXPECT_EQ(Join(next.Id()), 0);
        OutcomesAfter(10s);
        EXPECT_EQ(next.User().IsPresent(), isLetGo);
    }
}

TEST_P(JoiningBreakoutConfOnEngine, UserReturnsIfTheJoinIsNotAnswered) {
    for (const char* lost : {"join_conf", GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"}) {
        SCOPED_TRACE(lost);
        world.LoseNext(lost);
        JoinBreakoutConf();
        EXPECT_THAT(OutcomesAfter(30s),
                    ElementsAre("OnJoinBreakoutConfFailedNotify " + std::to_string(SDKERR_TIMEOUT),
                                "OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The servers refuse to let the user leave the breakout conference, so the first return fails. The next
/// attempt must succeed.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsAfterARefusedRequestToLeave) {
    world.LoseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom");
    world.FailNext("leave_conf", 7);
    JoinBreakoutConf();
    EXPECT_THAT(
        OutcomesAfter(30s),
        ElementsAre("OnJoinBreakoutConfFailedNotify " + std::to_string(SDKERR_TIMEOUT),
                    "OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8", "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// Conference control or a media server refuses the return once. The next attempt must succeed.
TEST_P(JoiningBreakoutConfOnEngine, ReturnIsTriedAgainAfterARefusal) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* const joinRoom = isNmx ? "joinRoom" : "JoinRoom";
    const std::function<void()> kRefusals[] = {
        [&] { world.RefuseNext("join_conf", 7); },
        [&] { world.RefuseNext(joinRoom, 7); },
        [&] {
            for (int i = 0; i < (isNmx ? 2 : 1); ++i) world.FailNext(joinRoom, 7);
        },
    };
    for (const auto& refuse : kRefusals) {
        SCOPED_TRACE(&refuse - kRefusals);
        JoinBreakoutConf();
        Outcomes();
        refuse();
        EXPECT_EQ(ReturnToMainConf(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                            "OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The servers have let the user out of the main conference, but their answer was lost.
TEST_F(JoiningBreakoutConf, RequestWithoutAnAnswerTimesOut) {
    world.LoseNext("pre_leaveconf");
    JoinBreakoutConf();
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(30s), testing::Contains("OnJoinConfFailed " + std::to_string(SDKERR_TIMEOUT)));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// A visit to a breakout conference does not make a member of the audience a panelist.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsToTheAudienceOfAWebinar) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference webinar =
        world.AddConference({.id = "7", .password = "x", .engine = GetParam(), .isWebinar = true});
    const sim::Participant host = webinar.Join({.name = "Olga", .role = sim::Role::Host});
    Join("7", "x");
    Outcomes();
    OpenBreakoutConfs(webinar, host);
    sim::Settle();
    JoinBreakoutConf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    ReturnToMainConf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(webinar.User().Get(&tagCONFCTRL_S_PARTICIPANT::role), QVOSDK::CONF_ROLE_AUDIENCE);
}

/// The application follows a host's order at once, but the user cannot move before the current join is
/// complete. So the order is reported only then.
TEST_F(JoiningBreakoutConf, HostsOrderIsReportedAfterTheJoin) {
    const auto participants = conf.Participants();
    const uint32_t harry = std::ranges::find(participants, "Harry", &sim::Participant::Name)->Handle();
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{};
    CopyText(move.callNumber, copying::TextOf(conf.User().Record().number));
    CopyText(move.targetBreakoutId, std::string("1"));
    const std::pair<const char*, std::function<int()>> kOrders[] = {
        {"OnMoveAttendeeInBreakoutConfNotify {}", [&] { return oko_confctrl_move_bc_attendee(harry, move); }},
        {"OnStopBreakoutConfNotify", [&] { return oko_confctrl_control_breakout_conf(harry, 1, "123"); }},
    };
    for (const auto& [notice, order] : kOrders) {
        Outcomes();
        world.DelayNext("joinRoom", 1s);
        JoinBreakoutConf();
        sim::Settle();
        EXPECT_EQ(order(), 0);
        sim::Settle();
        EXPECT_THAT(application.Heard(), testing::Not(testing::Contains(notice)));
        sim::Clock::Advance(1s);
        sim::Settle();
        EXPECT_THAT(application.Heard(), testing::Contains(notice));
        EXPECT_EQ(ReturnToMainConf(), 0);
        Outcomes();
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The media room refuses the user, and the next attempt succeeds. The host's order must be reported after
/// it.
TEST_F(JoiningBreakoutConf, HostsOrderIsReportedAfterASecondAttempt) {
    JoinBreakoutConf();
    Outcomes();
    world.DelayNext("join_conf", 1s);
    world.RefuseNext("joinRoom", 7);
    EXPECT_EQ(ReturnToMainConf(), 0);
    sim::Settle();
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{.targetBreakoutId = "1"};
    CopyText(move.callNumber, copying::TextOf(conf.User().Record().number));
    const auto participants = conf.Participants();
    const auto harry = std::ranges::find(participants, "Harry", &sim::Participant::Name);
    EXPECT_EQ(oko_confctrl_move_bc_attendee(harry->Handle(), move), 0);
    sim::Settle();
    sim::Clock::Advance(10s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnMoveAttendeeInBreakoutConfNotify {}"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The host closes the breakout conference while the user is in it.
TEST_F(JoiningBreakoutConf, ClosedBreakoutConfCannotBeJoined) {
    JoinBreakoutConf();
    Outcomes();
    for (const sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") oko_confctrl_control_breakout_conf(participant.Handle(), 1, "123");
    }
    ReturnToMainConf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(world.Conferences().size(), 1u);
    JoinBreakoutConf();
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kNoSuchConference)));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

}  // namespace
