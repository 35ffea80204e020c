// Breaks in a breakout conference, and while the user joins it or returns.

#include <algorithm>
#include <functional>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_breakout_conf.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/conf_operations.h"
#include "people/ConfOwner.h"
#include "qvo/capi/data.h"
#include "qvo/private_records.h"
#include "qvo/sdk/share_records.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/data_conf.h"
#include "sim/notices.h"
#include "sim/telemetry.h"
#include "util/ResultCodes.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

/// The lists of the breakout conference still arrive while the user rejoins it. They must not count as the
/// rejoin.
TEST_P(JoiningBreakoutConfOnEngine, UsageEventOfARejoinWaitsForTheAnswer) {
    JoinBreakoutConf();
    Outcomes();
    sim::ClearTelemetry();
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_join_conf_remote"), IsEmpty());
    OutcomesAfter(5s);
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_join_conf_remote"), testing::SizeIs(1));
}

TEST_F(JoiningBreakoutConf, UserRejoinsWithOpenCameraAfterABreak) {
    JoinBreakoutConf();
    Outcomes();
    OnLogic([] { return DeviceManager::GetInstance().OpenCamera(kDeviceOpen, true); });
    for (sim::Conference each : world.Conferences()) {
        each.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowOpenCamera, 0);  // the user's camera is open already
    }
    Outcomes();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
    EXPECT_TRUE(OnLogic([] { return DeviceManager::GetInstance().m_camDetail.IsOpen(); }));
}

/// The servers do not send later what they could not send during the break. Conference control subscribes
/// again by itself, and the failure shows that the conference is over.
TEST_P(JoiningBreakoutConfOnEngine, EndDuringAForgottenBreakIsNoticed) {
    world.SetManners({.areBreakoutsClosedAtOnce = true, .isUnsentForgotten = true});
    JoinBreakoutConf();
    Outcomes();
    world.BreakSignalling();
    OutcomesAfter(5s);
    const std::vector<sim::Participant> people = conf.Participants();
    const auto harry = std::ranges::find(people, "Harry", &sim::Participant::Name);
    (void)oko_confctrl_control_breakout_conf(harry->Handle(), 1, "123");
    world.HealSignalling();
    OutcomesAfter(5s);
    EXPECT_THAT(Place(), ElementsAre("main"));

    const auto duringBreak = [&](const auto& action) {
        OutcomesAfter(5s);
        world.BreakSignalling();
        OutcomesAfter(5s);
        action();
        world.HealSignalling();
        return Outcomes();
    };
    duringBreak([&] { conf.DropUser(); });
    EXPECT_THAT(Place(), ElementsAre("main")) << "the conference goes on, so the user rejoins";
    EXPECT_THAT(duringBreak([&] { conf.End(); }), testing::Contains("OnConfEndedNotify 0").Times(1));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The user asks for a breakout conference just when the whole conference ends, and the servers do not tell
/// the end. They only refuse the move.
TEST_P(JoiningBreakoutConfOnEngine, EndIsNoticedWhenAMoveIsRefused) {
    world.SetManners({.isUnsentForgotten = true});
    world.BreakSignalling();
    OutcomesAfter(1s);
    EXPECT_EQ(JoinBreakoutConf(), 0);
    conf.End();
    world.HealSignalling();
    EXPECT_THAT(OutcomesAfter(5s), testing::Contains("OnConfEndedNotify 0").Times(1));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The user raises a hand, takes a new name and starts a share during the break. All three must hold in the
/// breakout conference after the rejoin.
TEST_P(JoiningBreakoutConfOnEngine, WishesFromABreakHoldAfterTheRejoin) {
    JoinBreakoutConf();
    Outcomes();
    world.DelayNext("join_conf", 3s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    EXPECT_EQ(qvo_conf_attendee_change_name("Me", QVO_RENAME_IN_CONF), 0);
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    OutcomesAfter(3s);
    OutcomesAfter(5s);
    ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
    for (const sim::Conference& each : world.Conferences()) {
        if (!each.User().IsPresent()) continue;
        EXPECT_TRUE(each.User().Record().isHandup);
        EXPECT_EQ(each.User().Name(), "Me");
        EXPECT_TRUE(each.User().Record().isSharing);
    }
}

/// A host mutes all while the user rejoins: the lists have arrived, but the user's microphone is not reported
/// yet. It must be reported as muted.
TEST_P(JoiningBreakoutConfOnEngine, HostCanMuteUserDuringTheRejoin) {
    const QVOSDK::tagJoinBreakoutConfByIdParam there{.breakoutId = "2", .isMicOn = 1};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&there); });
    OutcomesAfter(5s);
    ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
    std::vector<sim::Conference> all = world.Conferences();
    sim::Conference& breakoutConf =
        *std::ranges::find_if(all, [](auto& each) { return each.User().IsPresent(); });
    const sim::Participant host = breakoutConf.Join({.name = "Greta", .role = sim::Role::Host});
    world.DelayNext("join_conf", 100ms);
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(100ms);
    EXPECT_FALSE(breakoutConf.User().Record().isMute);
    EXPECT_EQ(oko_confctrl_mute_conf(host.Handle(), {1, 1, {}}), 0);
    OutcomesAfter(500ms);
    OutcomesAfter(5s);
    EXPECT_TRUE(breakoutConf.User().Record().isMute);
    EXPECT_FALSE(OnLogic([] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); }));
}

/// The user lowers the hand during the break. The servers still have it raised, so the library must lower it
/// there.
TEST_P(JoiningBreakoutConfOnEngine, HandLoweredDuringABreakStaysLowered) {
    JoinBreakoutConf();
    Outcomes();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Outcomes();
    world.DelayNext("join_conf", 3s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 0), 0);
    OutcomesAfter(3s);
    ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
    for (const sim::Conference& each : world.Conferences()) {
        EXPECT_FALSE(each.User().IsPresent() && each.User().Record().isHandup);
    }
}

/// The host ends the breakout conferences during the user's break. The user still has a place in the main
/// conference, although it is locked.
TEST_P(JoiningBreakoutConfOnEngine, RejoinLeadsToMainConfAfterTheEnd) {
    constexpr uint32_t kCloses = 111500307;
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    JoinBreakoutConf();
    Outcomes();
    world.FailNext("join_conf", kCloses);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    std::vector<std::string> heard = Outcomes();
    EXPECT_EQ(heard.back(), "OnJoinBreakoutConfSuccess") << testing::PrintToString(heard);
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The user asks for a share while the library rejoins a breakout conference that has closed. The share must
/// not begin in the main conference, where others would see it.
TEST_P(JoiningBreakoutConfOnEngine, ShareForAClosedBreakoutConfFails) {
    constexpr uint32_t kCloses = 111500307;
    const auto count = [this](const std::string& start) {
        return std::ranges::count_if(application.Heard(),
                                     [&](const std::string& text) { return text.starts_with(start); });
    };
    for (const bool isWhiteBoard : {false, true}) {
        JoinBreakoutConf();
        Outcomes();
        world.FailNext("join_conf", kCloses);
        OnLogic([isWhiteBoard] {
            ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT);
            PostToLogic("test", [isWhiteBoard] {  // before the answer
                isWhiteBoard ? qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0)
                             : qvo_conf_start_multi_screen_share(0, 0, 0, 0);
            });
        });
        for (int i = 0; i < 9; ++i) sim::Settle(), sim::Clock::Advance(5s);
        EXPECT_EQ(count(isWhiteBoard ? "OnStartWhiteBoardNotify" : "OnStartDataShareNotify"), 1);
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The user can join the media room, but no media arrive there.
TEST_P(JoiningBreakoutConfOnEngine, ConferenceEndsAfterTwoRejoinsWithoutMedia) {
    JoinBreakoutConf();
    for (int second = 0; second < 10; ++second) OutcomesAfter(1s);
    world.SetReachable("192.0.2.51", false);
    std::vector<std::string> heard;
    for (int second = 0; second < 120; ++second)
        std::ranges::copy(OutcomesAfter(1s), std::back_inserter(heard));
    EXPECT_EQ(std::ranges::count(heard, "OnStartReconnectNotify 9"), 2);
    ASSERT_FALSE(heard.empty());
    EXPECT_EQ(heard.back(), "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN));
}

/// Failed attempts to rejoin the breakout conference do not count as attempts to join the main conference.
TEST_P(JoiningBreakoutConfOnEngine, MainConfGetsAttemptsOfItsOwn) {
    JoinBreakoutConf();
    Outcomes();
    constexpr uint32_t kCloses = 111500307;
    for (const uint32_t refusal : {sim::kNoAnswer, sim::kNoAnswer, kCloses, sim::kNoAnswer, sim::kNoAnswer}) {
        world.FailNext("join_conf", refusal);
    }
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesWithin(5 * kNextAttempt);
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// Missing media in the breakout conference do not count against the main conference either.
TEST_P(JoiningBreakoutConfOnEngine, LateMediaDoNotPreventTheReturn) {
    constexpr uint32_t kCloses = 111500307;
    const auto pass = [&](int seconds) {
        for (; seconds > 0; --seconds) OutcomesAfter(1s);
    };
    JoinBreakoutConf();
    pass(10);
    world.SetReachable("192.0.2.51", false);
    pass(50);  // the library has rejoined it once, and is about to do so again
    world.FailNext("join_conf", kCloses);
    pass(60);
    world.SetReachable("192.0.2.51", true);
    pass(60);
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningBreakoutConfOnEngine, QuestionAnswerModeEndsWithTheBreakoutConf) {
    constexpr uint32_t kCloses = 111500307;
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (!each.User().IsPresent()) continue;
        oko_confctrl_set_qa_mode(each.Join({.name = "Zoe", .role = sim::Role::Host}).Handle(), 1);
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnQuestionAnswerModeChangedNotify 1"));
    world.FailNext("join_conf", kCloses);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnQuestionAnswerModeChangedNotify 2"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The first list after a break does not have all participants yet, so the broadcast seems to end and to
/// begin again. Each of the two changes is reported once.
TEST_P(JoiningBreakoutConfOnEngine, EachBroadcastChangeIsReportedOnceAfterABreak) {
    const auto reports = [&] {
        sim::Settle();
        const std::vector<std::string> heard = application.Heard();
        return std::ranges::count(heard, "OnConfBroadcastInfoChanged {}");
    };
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (!each.User().IsPresent()) continue;
        each.Join("Anna").Set(&tagCONFCTRL_S_PARTICIPANT::isBroadcasted, 1);
    }
    EXPECT_EQ(reports(), 1);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_EQ(reports(), 2);
    EXPECT_EQ(application.Last<QVOSDK::tagBroadcastInfo>().isBroadcasting, 1u);
}

TEST_F(JoiningBreakoutConf, OnlyANewRecordPermissionIsReported) {
    constexpr auto kPermission = &tagCONFCTRL_S_PARTICIPANT::hasLocalRecordPermission;
    const auto reports = [&] {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const std::string& text) {
            return !text.starts_with("OnSelfHasLocalRecordPermissionChanged");
        });
        return heard;
    };
    JoinBreakoutConf();
    Outcomes();
    for (const sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) each.User().Set(kPermission, 1);
    }
    EXPECT_THAT(reports(), ElementsAre("OnSelfHasLocalRecordPermissionChanged 1 0"));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(reports(), IsEmpty());
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    for (const sim::Conference& each : world.Conferences()) each.User().Set(kPermission, 0);
    sim::Clock::Advance(5s);
    EXPECT_THAT(reports(), ElementsAre("OnSelfHasLocalRecordPermissionChanged 0 0"));
}

/// The connection breaks while the user arrives: before the media room is joined, or before the servers have
/// registered the user. Requests that stay without an answer because of this break must not count as a new
/// break.
TEST_P(JoiningBreakoutConfOnEngine, UserRejoinsAfterALongBreakOnArrival) {
    const char* const room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    for (const char* last : {room, "report_joinconf"}) {
        SCOPED_TRACE(last);
        world.DelayNext(last, 1s);
        JoinBreakoutConf();
        sim::Settle();
        world.BreakSignalling();
        std::vector<std::string> heard;
        const auto pass = [&](int seconds) {
            for (; seconds > 0; --seconds) std::ranges::copy(OutcomesAfter(1s), std::back_inserter(heard));
        };
        pass(60);
        world.HealSignalling();
        pass(10);
        EXPECT_EQ(heard.back(), "OnJoinBreakoutConfSuccess") << testing::PrintToString(heard);
        EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
        ReturnToMainConf();
        Outcomes();
    }
}

/// Shares a screen in the breakout conference and rejoins it several times. The share must begin again there,
/// also if an answer is late. If the breakout conference has closed, it must not begin in the main
/// conference.
void ExpectShareToStayInBreakoutConf(sim::World& world, const std::function<void()>& passTime) {
    const auto isSharing = [&] {
        return std::ranges::any_of(world.Conferences(), [](const sim::Conference& each) {
            return each.User().IsPresent() && each.User().Record().isSharing;
        });
    };
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    passTime();
    ASSERT_TRUE(isSharing());
    constexpr uint32_t kCloses = 111500307;
    for (const char* late : {"", "join_conf", "joinRoom", "closed"}) {
        const bool isClosed = late == std::string("closed");
        if (isClosed) world.FailNext("join_conf", kCloses);
        if (*late && !isClosed) world.DelayNext(late, 3s);
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        passTime();
        EXPECT_EQ(isSharing(), !isClosed) << late;
    }
}
TEST_P(JoiningBreakoutConfOnEngine, ShareIsRestoredOnlyInTheBreakoutConf) {
    JoinBreakoutConf();
    Outcomes();
    ExpectShareToStayInBreakoutConf(world, [&] { OutcomesAfter(3s), Outcomes(); });
    EXPECT_THAT(Place(), ElementsAre("main"));
}
TEST_F(BreakoutConfWithEngineShares, ShareIsRestoredOnlyInTheBreakoutConf) {
    JoinBreakoutConf();
    Outcomes();
    ExpectShareToStayInBreakoutConf(world, [&] { OutcomesAfter(3s), Outcomes(); });
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The user asks for a share while the media room is being rejoined, and then moves to another conference.
/// The application must hear once that the share does not begin.
TEST_F(BreakoutConfWithEngineShares, ShareRequestedBeforeAMoveFailsOnce) {
    constexpr uint32_t kMediaRoom = 1;
    for (const auto move : {&JoinBreakoutConf, &ReturnToMainConf}) {
        world.DelayNext("joinRoom", 3s);
        for (sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent()) each.RejoinMedia(kMediaRoom);
        }
        sim::Settle();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        EXPECT_EQ(move(), 0);
        for (int i = 0; i < 10; ++i) sim::Settle(), sim::Clock::Advance(500ms);
        EXPECT_THAT(application.Heard(),
                    testing::Contains(testing::StartsWith("OnStartDataShareNotify")).Times(1));
    }
}

/// A share that was running is reported as stopped when the user moves, not as a share that does not begin.
/// This also holds after a break, and if the data conference ends before the servers let the user go.
TEST_F(JoiningBreakoutConf, RunningShareIsReportedAsStoppedByAMove) {
    constexpr uint32_t kMediaRoom = 1;
    const std::function<void()> breaks[] = {
        [&] { world.BreakSignalling(), sim::Settle(), world.HealSignalling(); },
        [&] { world.DelayNext("joinRoom", 3s), conf.RejoinMedia(kMediaRoom); },
    };
    for (const auto& lose : breaks) {
        for (const bool isEndedFirst : {false, true}) {
            OutcomesAfter(2s);
            EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
            OutcomesAfter(1s);
            lose();
            Outcomes();
            if (isEndedFirst) sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_TERMINATE);
            JoinBreakoutConf();
            sim::Settle();
            EXPECT_THAT(application.Heard(),
                        testing::AllOf(
                            testing::Contains(testing::StartsWith("OnDataShareStopNotify")),
                            testing::Not(testing::Contains(testing::StartsWith("OnStartDataShareNotify")))));
            OutcomesAfter(5s);
            ReturnToMainConf();
            OutcomesAfter(5s);
        }
    }
}

/// The application shows the name of the participant who shares, also if that is the user. So the restored
/// share must have the user's id and name.
TEST_F(BreakoutConfWithEngineShares, RestoredShareKeepsUserIdAndName) {
    JoinBreakoutConf();
    Outcomes();
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    OutcomesAfter(3s);
    const auto before = application.Last<QVOSDK::tagScreenShareInfo>();
    ASSERT_NE(before.shareUserId, 0u);
    world.FailNext("join_conf", 7);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesWithin(kNextAttempt + 3s);
    application.Heard();
    const auto after = application.Last<QVOSDK::tagScreenShareInfo>();
    EXPECT_EQ(after.shareUserId, before.shareUserId);
    EXPECT_STREQ(after.name, before.name);
    EXPECT_TRUE(OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendScreenShare(); }));
}

/// The connection breaks while only the media room is being rejoined. After the rejoin of the whole breakout
/// conference, the missing answer of the media room must not matter.
TEST_F(JoiningBreakoutConf, FullRejoinReplacesARejoinOfTheMediaRoom) {
    JoinBreakoutConf();
    Outcomes();
    world.LoseNext("joinRoom");
    for (sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) each.RejoinMedia(1);
    }
    EXPECT_THAT(Outcomes(), IsEmpty());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// Media are lost in the main conference just before the user moves to the breakout conference. The rejoin
/// that waits because of this must not interrupt the move.
TEST_P(JoiningBreakoutConfOnEngine, EarlierLossOfMediaDoesNotInterruptTheMove) {
    do {  // until the random delay is not 0
        OnLogic([] {
            ConfReconnector& rejoinState = ConfReconnector::GetInst();
            rejoinState.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_MEDIA_LOST);
            rejoinState.RejoinConfByReconnect(REJOIN_MEDIA_LOST);
        });
    } while (!Outcomes().empty());
    world.DelayNext("join_conf", 6s);
    JoinBreakoutConf();
    EXPECT_THAT(OutcomesAfter(7s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

/// The servers have let the user out of the main conference. The library hears of a break before it handles
/// that answer, and the move must go on.
TEST_P(JoiningBreakoutConfOnEngine, BreakAfterTheAnswerDoesNotEndTheMove) {
    std::string breakoutConf;
    for (const sim::Conference& each : world.Conferences()) {
        if (each.Id() != "123") breakoutConf = each.Id();
    }
    oko_confctrl_pre_leaveconf(conf.User().Handle(), {.breakoutId = "2"});
    sim::Settle();
    OnLogic([&] {
        ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT);
        ConfOwner::Get().MoveToBreakoutConf(breakoutConf, SecretText("secret"));
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("breakoutConf"));
}

TEST_P(JoiningBreakoutConfOnEngine, ShareStoppedByABreakBeginsAgain) {
    const auto isSharing = [&] {
        for (int i = 0; i < 5; ++i) OutcomesAfter(1s);  // the data conference is joined a little later
        return OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendShare(); });
    };
    JoinBreakoutConf();
    EXPECT_FALSE(isSharing());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_TRUE(isSharing());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_TRUE(isSharing());
    EXPECT_EQ(application.Last<QVOSDK::tagDataShareStopInfo>().reason, QVOSDK::DATA_SHARE_STOP_RECONNECT);
}

/// The connection breaks while the user rejoins because of lost media, and the first attempt fails.
TEST_P(JoiningBreakoutConfOnEngine, RejoinSucceedsIfTheConnectionBreaksMeanwhile) {
    constexpr uint32_t kCloses = 111500307;
    const std::pair<uint32_t, const char*> cases[] = {{sim::kNoAnswer, "breakoutConf"}, {kCloses, "main"}};
    for (const auto& [refusal, place] : cases) {
        JoinBreakoutConf();
        Outcomes();
        world.FailNext("join_conf", refusal);
        OnLogic([] {
            ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT);
            PostToLogic("test", [] {  // before the answer
                ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                        BREAK_WEBSOCKET);
            });
        });
        for (int i = 0; i < 9; ++i) OutcomesAfter(1s);
        EXPECT_THAT(Place(), ElementsAre(place));
        ReturnToMainConf();
        Outcomes();
    }
}

/// The breakout conference ends while the library tries to rejoin it. The user must get back into the main
/// conference.
TEST_P(JoiningBreakoutConfOnEngine, EndBetweenRejoinAttemptsLeadsToMainConf) {
    JoinBreakoutConf();
    Outcomes();
    world.LoseNext("join_conf");
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(1s);
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    for (int i = 0; i < 9; ++i) OutcomesAfter(5s);
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The same, but the media engine has refused the user for so long that the break is over.
TEST_P(JoiningBreakoutConfOnEngine, EndDuringALongRejoinLeadsToMainConf) {
    JoinBreakoutConf();
    Outcomes();
    const char* const room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    for (int i = 0; i < 60; ++i) world.FailNext(room, 7);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesWithin(50s);
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    OutcomesWithin(5s);
    world.ForgetPlans();
    OutcomesWithin(2 * kNextAttempt);
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningBreakoutConfOnEngine, EndDuringABreakLeadsToMainConf) {
    const auto isBack = [&](const char* place) {
        OutcomesAfter(5s);
        EXPECT_THAT(Place(), ElementsAre(place));
    };
    const auto breakoutConf = [&] {
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent() && each.Id() != "123") return each;
        }
        return conf;
    };
    const auto breakConnection = [] {
        OnLogic([] {
            ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                    BREAK_WEBSOCKET);
        });
    };
    JoinBreakoutConf();
    Outcomes();
    breakConnection();
    breakoutConf().DropUser();
    isBack("breakoutConf");
    breakConnection();
    breakoutConf().End();
    isBack("main");
}

/// The servers close the breakout conference before the application has asked for the return.
TEST_P(JoiningBreakoutConfOnEngine, UserReturnsByItselfWhenABreakoutConfEnds) {
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
}

/// The host ends the whole conference. The user hears of that on the way back from the breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, MainConfMayEndDuringTheReturn) {
    JoinBreakoutConf();
    Outcomes();
    world.DelayNext("join_conf", 1s);
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    EXPECT_THAT(Outcomes(), IsEmpty());
    conf.End();
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify 0"));
    EXPECT_THAT(OutcomesAfter(30s), IsEmpty());
}

/// The host has ended the whole conference, and the next one begins in the same room.
TEST_P(JoiningBreakoutConfOnEngine, UserDoesNotReturnToTheNextConference) {
    JoinBreakoutConf();
    Outcomes();
    OnLogic([&] {  // before the library hears of the end
        conf.End();
        world.AddConference({.id = "123", .engine = GetParam()});
    });
    const std::vector<std::string> heard = Outcomes();
    EXPECT_EQ(std::ranges::count(heard, "OnConfEndedNotify 0"), 1) << testing::PrintToString(heard);
    EXPECT_THAT(Place(), IsEmpty());
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// A break comes before the servers have let the user go. The move is reported as failed, whether their
/// answer comes during the rejoin or later.
TEST_P(JoiningBreakoutConfOnEngine, MoveFailsIfTheConnectionBreaksFirst) {
    for (const auto delay : {1s, 3s, 60s}) {
        for (const bool isInBreakoutConf : {false, true}) {
            SCOPED_TRACE(testing::Message()
                         << delay.count() << " s, in a breakout conference: " << isInBreakoutConf);
            if (isInBreakoutConf) {
                EXPECT_EQ(JoinBreakoutConf(), 0);
                Outcomes();
            }
            world.DelayNext("pre_leaveconf", delay);
            world.DelayNext("join_conf", 2s);
            EXPECT_EQ(isInBreakoutConf ? ReturnToMainConf() : JoinBreakoutConf(), 0);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            EXPECT_THAT(OutcomesAfter(2s),
                        ElementsAre("OnStartReconnectNotify 9", testing::StartsWith("OnJoinConfFailed"),
                                    "OnReconnectSuccessNotify 8",
                                    isInBreakoutConf ? "OnJoinBreakoutConfSuccess" : "OnJoinConfSuccess"));
            EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
            EXPECT_THAT(Place(), ElementsAre(isInBreakoutConf ? "breakoutConf" : "main"));
        }
        EXPECT_EQ(ReturnToMainConf(), 0);
        Outcomes();
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The servers have let the user into the breakout conference, but their answer was lost. The user must not
/// be in both conferences afterwards.
TEST_P(JoiningBreakoutConfOnEngine, JoinWithALostAnswerIsUndone) {
    world.LoseNext("join_conf");
    JoinBreakoutConf();
    Outcomes();
    for (const sim::Conference& each : world.Conferences()) {
        sim::Send(each, {.event = CONFCTRL_E_EVT_JOIN_CONF_RESULT, .value = sim::kNoAnswer});
    }
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnJoinBreakoutConfFailedNotify 414100003", "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The host ends the conference before the servers have answered the user's return. The user must not wait in
/// the waiting room of a conference that is over.
TEST_P(JoiningBreakoutConfOnEngine, ReturnFailsIfMainConfHasEnded) {
    JoinBreakoutConf();
    Outcomes();
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    world.DelayNext("join_conf", 2s);
    ReturnToMainConf();
    sim::Settle();
    conf.End();
    EXPECT_FALSE(OutcomesAfter(5s).empty());
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// After a short break, the servers may end a conference for this user alone. If the breakout conference ends
/// while the user joins it, the user gets back into the main conference. If the main conference ends while
/// the user returns to it, the user is out.
TEST_P(JoiningBreakoutConfOnEngine, EndAfterAShortBreakIsNoticed) {
    const auto breakConnection = [&] {
        world.BreakSignalling();
        OutcomesAfter(2s);
        world.HealSignalling();
        Outcomes();
        world.DelayNext("join_conf", 2s);
    };
    breakConnection();
    JoinBreakoutConf();
    sim::Settle();
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123" && each.User().IsPresent()) each.End();
    }
    EXPECT_THAT(Outcomes(),
                ElementsAre("OnJoinBreakoutConfFailedNotify " + std::to_string(SERVER_BREAKOUT_CLOSES)));
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinBreakoutConfSuccess"));

    const QVOSDK::tagJoinBreakoutConfByIdParam other{.breakoutId = "1"};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&other); });
    Outcomes();
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    breakConnection();
    ReturnToMainConf();
    sim::Settle();
    conf.End();
    OutcomesAfter(5s);
    OutcomesAfter(5s);
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The first request to return stays without an answer. The main conference still runs and the servers list
/// the user in it, so the library must try again.
TEST_P(JoiningBreakoutConfOnEngine, ReturnIsRepeatedIfServersDoNotAnswer) {
    const std::function<void()> kTroubles[] = {
        [&] { world.LoseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"); },
        [&] { world.LoseNext("join_conf"); },
        [&] { world.FailNext("join_conf", sim::kNoAnswer); },
    };
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    for (const auto& trouble : kTroubles) {
        SCOPED_TRACE(&trouble - kTroubles);
        JoinBreakoutConf();
        Outcomes();
        OnLogic([] {  // the connection broke in the breakout conference
            ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                    BREAK_WEBSOCKET);
        });
        trouble();
        ReturnToMainConf();
        const std::vector<std::string> heard = OutcomesAfter(31s);
        ASSERT_FALSE(heard.empty());
        EXPECT_THAT(heard.back(), testing::EndsWith("Success"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

TEST_F(JoiningBreakoutConf, VoiceAssistantListensAgainAfterABreak) {
    JoinBreakoutConf();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (each.User().IsPresent()) each.Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    }
    Outcomes();
    world.ClearCalls();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_EQ(world.Calls("registerSpecifyNodesVqeObserver").size(), 2u);
}

/// The connection breaks while the user arrives in the breakout conference. The user takes a new name and
/// returns before the list of its participants has arrived. The new name must hold in the main conference.
TEST_P(JoiningBreakoutConfOnEngine, NameGivenOnArrivalHoldsInMainConf) {
    for (const char* room : {"joinRoom", "JoinRoom"}) world.DelayNext(room, 1s);
    JoinBreakoutConf();
    OutcomesAfter(500ms);
    world.BreakSignalling();
    OutcomesAfter(1s);
    EXPECT_EQ(qvo_conf_attendee_change_name("New", {}), 0);
    ReturnToMainConf();
    OutcomesAfter(2s);
    world.HealSignalling();
    OutcomesAfter(5s);
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Name(), "New");
}

}  // namespace
