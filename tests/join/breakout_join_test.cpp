// From a conference into one of its groups, and back.

#include <algorithm>
#include <cstring>
#include <functional>

#include "confctrl/IConference.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "msgcenter/OkoMsgData.h"
#include "nmx_sdk/event_handler.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/stats.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/request_records.h"
#include "people/ConfOwner.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/private_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/sdk/share_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/telemetry.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class JoiningAGroup : public JoiningUser {
protected:
    explicit JoiningAGroup(sim::MediaEngine engine = sim::MediaEngine::Nmx, bool hasSecondNetwork = false,
                           bool sharesOverEngine = false)
        : JoiningUser(engine == sim::MediaEngine::Rtc),
          conf(world.AddConference({.id = "123",
                                    .password = "secret",
                                    .hostPassword = "host",
                                    .engine = engine,
                                    .sharesOverEngine = sharesOverEngine,
                                    .hasSecondNetwork = hasSecondNetwork})) {
        Join("123", "secret");
        Outcomes();
        const uint32_t host = conf.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
        oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
        tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM place{{}, {}, "2"};
        std::strcpy(place.callNumber, conf.User().Record().number);
        oko_confctrl_adjust_BC_attendees(host, {1, &place});
        oko_confctrl_control_breakout_conf(host, 0, "123");
        sim::Settle();
    }
    static int Go() {
        const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
        return OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
    }
    static int Return() {
        const QVOSDK::tagReturnConfParam devices{};
        return OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
    }
    /// Where the user is: in the main conference, a group, both or nowhere.
    std::vector<std::string> Place() {
        std::vector<std::string> places;
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent()) places.push_back(each.Id() == "123" ? "main" : "group");
        }
        return places;
    }

    sim::Conference conf;
};

class JoiningAGroupOn : public JoiningAGroup, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    JoiningAGroupOn() : JoiningAGroup(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Each, JoiningAGroupOn, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         [](const auto& engine) { return engine.index == 0 ? "Nmx" : "Rtc"; });

TEST_P(JoiningAGroupOn, LeadsThereAndBack) {
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Go(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("group"));
        EXPECT_EQ(Return(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// Neither is a break. Conferences that are over are listed.
TEST_P(JoiningAGroupOn, IsNoEndOfTheMainConference) {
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
    Go();
    Outcomes();
    ASSERT_THAT(Place(), ElementsAre("group"));
    EXPECT_EQ(past(), 0u);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(past(), 1u);
}

/// The group's lists still come while he is on his way.
TEST_P(JoiningAGroupOn, IsReportedOnceHeIsBackAfterABreak) {
    Go();
    Outcomes();
    sim::ClearTelemetry();
    world.DelayNext("join_conf", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_join_conf_remote"), IsEmpty());
    OutcomesAfter(5s);
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_join_conf_remote"), testing::SizeIs(1));
}

class JoiningAGroupOnTwoNetworks : public JoiningAGroup {
protected:
    JoiningAGroupOnTwoNetworks() : JoiningAGroup(sim::MediaEngine::Nmx, true) {}
};

/// The servers have not said yet where the group shares when its media go over to the other network.
TEST_F(JoiningAGroupOnTwoNetworks, DoesNotLeadIntoTheSharesOfTheMainConference) {
    world.ClearCalls();
    world.LoseNext("get_data_conf_param");
    Go();
    Outcomes();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, 0);
    OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("oko_conf_new"), IsEmpty());
    OutcomesAfter(30s);
    OutcomesAfter(1s);
    EXPECT_THAT(world.Calls("oko_conf_new"), testing::SizeIs(1));
}

/// The others there have told nobody yet how they do, and whoever does well never will.
TEST_F(JoiningAGroup, ForgetsHowTheNetworksOfTheOthersDid) {
    const auto signalOf = [](const sim::Participant& person) {
        sim::Settle();
        return OnLogic([&] {
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(person.Id());
            return qvoconflogic::CallbackToQvosdkHelper::GetVideoNetQuality(userId, 0);
        });
    };
    const sim::Person person{.name = "Bert", .number = "+981"};
    const sim::Participant bert = conf.Join(person);
    oko_confctrl_report_poor_network_quality(bert.Handle(),
                                             {.audio = {.status = 3}, .video = {}, .share = {}});
    EXPECT_EQ(signalOf(bert), 1u);
    Go();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (!each.User().IsPresent()) continue;
        EXPECT_EQ(signalOf(each.Join(person)), 4u);
    }
}

/// The servers know the way there by the group's number.
TEST_P(JoiningAGroupOn, IsAskedForByItsNumber) {
    const auto asked = [this] {
        return world.LastCall("pre_leaveconf")->As<tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM>();
    };
    Go();
    Outcomes();
    EXPECT_STREQ(asked().breakoutId, "2");
    EXPECT_STRNE(asked().preLeaveConfId, "123");
    Return();
    Outcomes();
    EXPECT_STREQ(asked().breakoutId, "0");
    EXPECT_STREQ(asked().preLeaveConfId, "123");
}

TEST_P(JoiningAGroupOn, LeadsBackAlsoWhereNobodyElseGetsIn) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    EXPECT_EQ(Go(), 0);
    Outcomes();
    EXPECT_EQ(Return(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// Who stays behind has not left.
TEST_P(JoiningAGroupOn, MissesNobodyWhoWasChosenForTheLargeWindowBefore) {
    for (const sim::Participant& person : conf.Participants()) {
        if (person.Name() != "Harry") continue;
        OnLogic([pid = person.Id()] {
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(pid);
            EXPECT_NE(userId, 0u);
            qvoconflogic::CallbackToQvosdkHelper::SetSpecifiedAttendee(userId);
        });
    }
    application.Heard();
    EXPECT_EQ(Go(), 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::Not(testing::Contains(testing::StartsWith("OnSpecifiedAttendeeLeave"))));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

TEST_P(JoiningAGroupOn, LowersTheHandThatWasRaisedBefore) {
    qvo_conf_attendee_handsup(0, 1);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnSelfHandupChanged 1", "OnVideoHandupChanged 1 1"}));
    Go();
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnSelfHandupChanged 0", "OnVideoHandupChanged 1 0"}));
}

/// Conference control does not say who speaks where the media engine does.
TEST_F(JoiningAGroup, HearsThereAgainWhoSpeaks) {
    const auto isToldAfterSpeaking = [this] {
        application.Heard();
        for (int i = 0; i < 5; ++i) {
            const auto volumes = std::make_shared<sorvik::nmx::SRTCVolumeInfo[]>(1);
            volumes[0].volume = 50;
            OnLogic([&] { CopyText(volumes[0].userId, NMXAdaptor::RtcGetLocalUserId()); });
            sim::RaiseNmxEvent([=](auto& handler) { handler.onUserVolumeStats("", volumes, 1, 50); });
        }
        sim::Settle();
        return std::ranges::any_of(application.Heard(), [](const std::string& report) {
            return report.starts_with("OnSpeakerListChanged");
        });
    };
    EXPECT_TRUE(isToldAfterSpeaking());
    EXPECT_FALSE(isToldAfterSpeaking());
    Go();
    Outcomes();
    EXPECT_TRUE(isToldAfterSpeaking());
}

TEST_F(JoiningAGroup, LeavesTheHostHisRole) {
    const auto roles = [&] {
        sim::Settle();
        std::vector<int32_t> roles;
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent()) roles.push_back(each.User().Record().role);
        }
        return roles;
    };
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") person.MakeHost(conf.User());
    }
    sim::Settle();
    for (const auto& way : {&Go, &Return, &Go, &Return}) {
        EXPECT_EQ(way(), 0);
        EXPECT_THAT(roles(), ElementsAre(1));
    }
}

TEST_F(JoiningAGroup, LeadsWhoHasBecomeHostSinceItBeganBackAsHost) {
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") person.MakeHost(conf.User());
    }
    sim::Settle();
    Go();
    Outcomes();
    // They name the passwords of the role that he had then.
    tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST groups{};
    CopyText(groups.mainConfId, "123");
    CopyText(groups.generalPwd, "secret");
    for (const sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) {
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, each.User().Handle(), 0,
                                    &groups, sizeof groups);
        }
    }
    sim::Settle();
    world.FailNext("join_conf", 111500307);  // the group is over
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

/// He has not been told the host's password of the main conference.
TEST_F(JoiningAGroup, LetsTheHostOfTheGroupAloneReturn) {
    Go();
    Outcomes();
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() == "123" || !each.User().IsPresent()) continue;
        each.Join({.name = "Gina", .role = sim::Role::Host}).MakeHost(each.User());
    }
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(Return(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningAGroupOn, IsNotTheLastMove) {
    Go();
    Outcomes();
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{.targetBreakoutId = "1"};
    for (const sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) CopyText(move.callNumber, each.User().Record().number);
    }
    for (const sim::Participant& person : conf.Participants()) {
        if (person.Name() != "Harry") continue;
        EXPECT_EQ(oko_confctrl_move_bc_attendee(person.Handle(), move), 0);
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnMoveAttendeeInBreakoutConfNotify {}"));
}

/// It is the conference's, from whichever part he leaves.
TEST_P(JoiningAGroupOn, TellsOfTheCloudRecordingAtTheEnd) {
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::cloudRecordOccurred, 1);
    Outcomes();
    Go();
    Outcomes();
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnRecordWhenEndConfNotify {}"));
}

TEST_P(JoiningAGroupOn, EndsWithTheMainConference) {
    Go();
    Outcomes();
    conf.End();
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnConfEndedNotify")));
    EXPECT_THAT(Place(), IsEmpty());
}

/// The answer to his wish to return is late, or does not come at all.
TEST_P(JoiningAGroupOn, MayEndWhileTheUserAsksToReturn) {
    for (const bool isOver : {false, true}) {
        Go();
        Outcomes();
        const uint32_t group = OnLogic([] { return GetConfFactory()->GetConfHandle(); });
        world.DelayNext("pre_leaveconf", 2s);
        EXPECT_EQ(Return(), 0);
        sim::Settle();
        if (isOver) conf.End();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, group, 0, tagCONFCTRL_S_END_CONF_INFO{});
        EXPECT_THAT(Outcomes(),
                    ElementsAre(testing::StartsWith(isOver ? "OnConfEnded" : "OnJoinBreakoutConfSuccess")));
        EXPECT_THAT(OutcomesAfter(40s), IsEmpty());
        EXPECT_THAT(Place(), testing::SizeIs(isOver ? 0 : 1));
    }
}

TEST_F(JoiningAGroup, TellsWhoIsThere) {
    const auto there = [] {
        sim::Settle();
        std::vector<std::string> names;
        const auto people = OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
        for (const auto& person : *people) {
            if (person.isJoined && person.breakoutId != std::string("0"))
                names.push_back(std::string(person.name) + ' ' + person.breakoutId);
        }
        return names;
    };
    EXPECT_THAT(there(), IsEmpty());
    for (const sim::Conference& each : world.Conferences()) {
        if (each.Id() != "123") sim::Conference(each).Join("Anna");
    }
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2"));
    Go();
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2", "User 2"));
    Return();
    EXPECT_THAT(there(), testing::UnorderedElementsAre("Anna 1", "Anna 2"));
    for (const sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") oko_confctrl_control_breakout_conf(person.Handle(), 1, "123");
    }
    EXPECT_THAT(there(), IsEmpty());
}

/// Whoever has no group belongs to the main conference.
TEST_F(JoiningAGroup, TellsAHostWhoIsStillToGo) {
    for (const sim::Participant& person : conf.Participants()) {
        if (person.Name() != "Harry") continue;
        oko_confctrl_set_cohost(person.Handle(), conf.User().Id().c_str(), 1);
        oko_confctrl_adjust_BC_attendees(person.Handle(), {});  // the hosts hear of the plan
    }
    sim::Settle();
    std::vector<std::string> places;
    const auto people = OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
    for (const auto& person : *people) {
        places.push_back(person.name + std::string(person.isJoined ? " is in " : " is to go to ") +
                         person.breakoutId);
    }
    EXPECT_THAT(places, testing::UnorderedElementsAre("Harry is in 0", "User is to go to 2"));
}

TEST_F(JoiningAGroup, ComesBackThereAfterABreak) {
    Go();
    Outcomes();
    OnLogic([] { return DeviceManager::GetInstance().OpenCamera(kDeviceOpen, true); });
    for (sim::Conference each : world.Conferences()) {
        each.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowOpenCamera, 0);  // his is open already
    }
    Outcomes();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
    EXPECT_TRUE(OnLogic([] { return DeviceManager::GetInstance().m_camDetail.IsOpen(); }));
}

/// The people there have heard nothing yet.
TEST_F(JoiningAGroup, TellsThemOfThePoorNetworkOfWhoSpeaks) {
    world.SetNetwork({.delay = 0ms, .lossPercent = 11});
    const auto hasTold = [&] {
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        for (sim::Conference each : world.Conferences()) {
            each.Set(&tagCONFCTRL_S_CONF_STATUS::enableQosBroadcast, 1);
            if (each.User().IsPresent()) each.User().Speak(100);
        }
        world.ClearCalls();
        for (int i = 0; i < 20; ++i) OutcomesAfter(1s);
        return !world.Calls("report_poor_network_quality").empty();
    };
    EXPECT_TRUE(hasTold());
    Go();
    Outcomes();
    EXPECT_TRUE(hasTold());
}

/// The host ends the groups while the user is cut off. He has his place in the main conference, where nobody
/// else gets in.
TEST_P(JoiningAGroupOn, ComesBackToTheMainConferenceWhenTheGroupIsClosed) {
    constexpr uint32_t kCloses = 111500307;
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    Go();
    Outcomes();
    world.FailNext("join_conf", kCloses);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    std::vector<std::string> heard = Outcomes();
    EXPECT_EQ(heard.back(), "OnJoinBreakoutConfSuccess") << testing::PrintToString(heard);
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningAGroupOn, LeavesItsAssistantBehindWhenItIsClosedInABreak) {
    constexpr uint32_t kCloses = 111500307;
    Go();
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

/// The first list after a break does not name everybody yet.
TEST_P(JoiningAGroupOn, HearsOfEachChangeOfABroadcastOnceAfterABreak) {
    const auto reports = [&] {
        sim::Settle();
        const std::vector<std::string> heard = application.Heard();
        return std::ranges::count(heard, "OnConfBroadcastInfoChanged {}");
    };
    Go();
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

/// The link breaks while the media room alone is joined again.
TEST_F(JoiningAGroup, ForgetsTheMediaRoomWhenTheWholeGroupIsJoinedAgain) {
    Go();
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
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// The media that were lost are those of the conference that he has left since.
TEST_P(JoiningAGroupOn, IsNotInterruptedByABreakBefore) {
    do {  // it waits up to five seconds, or not at all
        OnLogic([] {
            ConfReconnector& wayBack = ConfReconnector::GetInst();
            wayBack.NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_MEDIA_LOST);
            wayBack.RejoinConfByReconnect(REJOIN_MEDIA_LOST);
        });
    } while (!Outcomes().empty());
    world.DelayNext("join_conf", 6s);
    Go();
    EXPECT_THAT(OutcomesAfter(7s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// He has been let out, and the word of that lies in the queue behind the break.
TEST_P(JoiningAGroupOn, IsNotGivenUpForABreakThatItHasOvertaken) {
    std::string group;
    for (const sim::Conference& each : world.Conferences()) {
        if (each.Id() != "123") group = each.Id();
    }
    oko_confctrl_pre_leaveconf(conf.User().Handle(), {.breakoutId = "2"});
    sim::Settle();
    OnLogic([&] {
        ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT);
        ConfOwner::Get().MoveToBreakoutConf(group, SecretText("secret"));
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// There is nothing yet that could be joined again for it.
TEST_P(JoiningAGroupOn, MayBeOnItsWayWhenTheUserWantsToSaveData) {
    world.DelayNext("join_conf", 2s);
    Go();
    Outcomes();
    OnLogic([] { return ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING); });
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// He has left the main conference for it.
TEST_P(JoiningAGroupOn, LeadsBackWhomTheGroupRefuses) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* const joinRoom = isNmx ? "joinRoom" : "JoinRoom";
    const int tries = isNmx ? 3 : 1;  // with other media servers
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("join_conf", sim::kConferenceFull); },
        [&] { world.FailNext("join_conf", sim::kInAnotherConference); },
        [&] { world.FailNext("join_conf", 111500307); },  // it closes
        [&] { world.RefuseNext(joinRoom, 7); },
        [&] {
            for (int i = 0; i < tries; ++i) world.FailNext(joinRoom, 7);
        },
    };
    for (const auto& refuse : kRefusals) {
        SCOPED_TRACE(&refuse - kRefusals);
        const bool isInForServers = &refuse - kRefusals > 2;
        world.ClearCalls();
        sim::ClearTelemetry();
        refuse();
        EXPECT_EQ(Go(), 0);
        EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                            "OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(world.Calls("leave_conf").size(), isInForServers);
        const auto joins = sim::UserTracks("ut_event_sdk_join_conf_local");
        ASSERT_EQ(joins.size(), 2u);  // the group and the way back
        EXPECT_NE(joins[0].resultCode, "0");
        EXPECT_EQ(joins[1].resultCode, "0");
        EXPECT_EQ(sim::UserTracks("ut_event_sdk_join_conf_time_statistics").size(), 2u);
    }
    EXPECT_EQ(Go(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// The host ends the groups while he is still on his way into the media room.
TEST_P(JoiningAGroupOn, LeadsBackWhomItsEndOvertakes) {
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 2s);
    Go();
    sim::Settle();
    for (sim::Conference each : world.Conferences()) {
        if (each.Id() != "123") each.End();
    }
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                        "OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

/// The group closes, and its media room says so before the servers do.
TEST_P(JoiningAGroupOn, LeadsBackForGoodAlsoWhenItsEndIsToldLate) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    world.DelayNext(isNmx ? "joinRoom" : "JoinRoom", 20s);
    Go();
    sim::Settle();
    const uint32_t group = OnLogic([] { return ConfOwner::Get().GetConfHandle(); });
    isNmx ? GetNMXNotifyAdaptor().onJoinRoomFailure("", {}, 0, "closed")
          : GetRTCNotifyAdaptor().onJoinRoomFailure(5, "closed");
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinBreakoutConfSuccess"));
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, group, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(Place(), ElementsAre("main"));
}

struct JoiningAGroupOnRtc : JoiningAGroup {
    JoiningAGroupOnRtc() : JoiningAGroup(sim::MediaEngine::Rtc) {}
};

/// The engine's last word of the room before may come late.
TEST_F(JoiningAGroupOnRtc, IsNotEndedByTheRoomThatWasLeft) {
    world.DelayNext("JoinRoom", 3s);
    EXPECT_EQ(Go(), 0);
    sim::Settle();
    GetRTCNotifyAdaptor().onLeaveRoom(static_cast<sorvik::rtc::SRTCLeaveReason>(5), {});
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
}

/// Between two rooms, whatever the engine tells is about the first.
TEST_P(JoiningAGroupOn, IsNotDisturbedByTheRoomThatWasLeft) {
    const std::string left = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    const std::function<void()> kNmxWords[] = {
        [&] { GetNMXNotifyAdaptor().onJoinRoomSuccessEx(left.c_str(), {}); },
        [&] { GetNMXNotifyAdaptor().onJoinRoomFailure(left.c_str(), {}, 7, ""); },
        [&] { GetNMXNotifyAdaptor().onLeaveRoom(left.c_str(), sorvik::nmx::SRTC_LEAVE_TO_REJOIN, {}); },
    };
    const std::function<void()> kRtcWords[] = {
        [] { GetRTCNotifyAdaptor().onJoinRoomSuccess("room", "user"); },
        [] { GetRTCNotifyAdaptor().onJoinRoomFailure(7, ""); },
        [] { GetRTCNotifyAdaptor().onConnectionChangedNotify(sorvik::rtc::SRTC_CONN_FAILED, {}, ""); },
    };
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    for (const auto& tell : isNmx ? kNmxWords : kRtcWords) {
        world.DelayNext("join_conf", 3s);
        EXPECT_EQ(Go(), 0);
        sim::Settle();
        tell();
        EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("group"));
        Return();
        Outcomes();
    }
}

/// The servers send him into a media room again before he has heard that he is let in.
TEST_F(JoiningAGroup, IsNoSuccessBeforeItIsAnswered) {
    world.DelayNext("join_conf", 3s);
    Go();
    sim::Settle();
    for (sim::Conference& each : world.Conferences()) each.RejoinMedia(1);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

struct JoiningAGroupThatSharesOverTheEngine : JoiningAGroup {
    JoiningAGroupThatSharesOverTheEngine() : JoiningAGroup(sim::MediaEngine::Nmx, false, true) {}
};

/// Somebody there has begun just as the user left.
TEST_F(JoiningAGroupThatSharesOverTheEngine, DoesNotShowWhatIsSharedInTheRoomThatWasLeft) {
    const sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    world.DelayNext("join_conf", 3s);
    Go();
    sim::Settle();
    sorvik::nmx::tagSRTCAuxInfoItem item{};
    CopyText(item.userId, anna.RtcUserId());
    const sorvik::nmx::tagSRTCAuxInfo info{1, &item, 0};
    GetNMXNotifyAdaptor().onAuxStatusNotify(sorvik::nmx::SRTC_AUX_LIST, &info);
    sim::Settle();
    sim::Clock::Advance(3s);
    sim::Settle();
    EXPECT_THAT(Place(), ElementsAre("group"));
    EXPECT_THAT(application.Heard(), testing::Not(testing::Contains("OnAuxDataSharingListNotify [1]")));
}

/// It is no word about a language either.
TEST_F(JoiningAGroup, IsNotTakenForALanguageWhenTheRoomBeforeFailsLate) {
    const std::string left = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    world.DelayNext("joinRoom", 3s);
    Go();
    Outcomes();
    GetNMXNotifyAdaptor().onJoinRoomFailure(left.c_str(), {}, 7, "");
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
}

TEST_P(JoiningAGroupOn, IsTheEndWhenTheWayBackIsRefusedToo) {
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    for (int i = 0; i < 2; ++i) world.FailNext("join_conf", sim::kNoPermission);
    EXPECT_EQ(Go(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnJoinBreakoutConfFailedNotify"),
                                        testing::StartsWith("OnConfEndedNotify")));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_THAT(Place(), IsEmpty());
    EXPECT_EQ(world.LastCall("adjustRecordingVolume")->args[0], "0");
    EXPECT_EQ(Join("123", "secret"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(JoiningAGroupOn, GoesOnWhenTheServersDoNotTakeNoteOfIt) {
    const auto isRejoined = ElementsAre("OnJoinBreakoutConfSuccess", "OnStartReconnectNotify 9",
                                        "OnReconnectSuccessNotify 8", "OnJoinBreakoutConfSuccess");
    for (const char* operation : {"subscribe_conf_info", "report_joinconf"}) {
        Return();
        Outcomes();
        world.FailNext(operation, sim::kNoAnswer);
        Go();
        EXPECT_THAT(Outcomes(), isRejoined) << operation;
        EXPECT_THAT(Place(), ElementsAre("group"));
    }
    world.FailNext("report_joinconf", sim::kNoAnswer);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("group"));
    world.FailNext("report_joinconf", sim::kNoAnswer);
    Return();
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_P(JoiningAGroupOn, InterruptsAShareInABreakThereOnly) {
    const auto isSharing = [&] {
        for (int i = 0; i < 5; ++i) OutcomesAfter(1s);  // the data conference follows
        return OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendShare(); });
    };
    Go();
    EXPECT_FALSE(isSharing());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_TRUE(isSharing());
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_TRUE(isSharing());
    EXPECT_EQ(application.Last<QVOSDK::tagDataShareStopInfo>().reason, QVOSDK::DATA_SHARE_STOP_RECONNECT);
}

/// He has heard of himself alone: the servers go on telling what changes, and nobody else asks for the rest.
TEST_P(JoiningAGroupOn, ShowsTheOthersAgainAfterABreak) {
    Go();
    Outcomes();
    for (sim::Conference& each : world.Conferences()) {
        if (each.User().IsPresent()) each.Join(sim::Person{.name = "Anna"});
    }
    sim::Settle();
    const auto peopleAfterBreak = [&] {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(10s);
        return OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetAttendeeList()->size(); });
    };
    world.LoseNext("report_joinconf");
    EXPECT_EQ(peopleAfterBreak(), 2u);
    world.FailNext("subscribe_conf_info", sim::kNoPermission);
    EXPECT_EQ(peopleAfterBreak(), 2u);
}

/// The group has ended while the user was cut off, or for him alone.
TEST_P(JoiningAGroupOn, IsNotTheEndWhenTheGroupEndsBetweenTwoAttemptsToComeBack) {
    Go();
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

/// What was measured where he comes from says nothing of his network there.
TEST_F(JoiningAGroup, IsNotJudgedByTheSoundOfTheConferenceThatWasLeft) {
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
    Go();
    for (int i = 0; i < 10; ++i) OutcomesAfter(1s);
    EXPECT_EQ(streams(), std::pair(1u, 0u));
}

TEST_P(JoiningAGroupOn, IsNotTheEndWhenTheGroupHasEndedInABreak) {
    const auto isBack = [&](const char* place) {
        OutcomesAfter(5s);
        EXPECT_THAT(Place(), ElementsAre(place));
    };
    const auto group = [&] {
        for (const sim::Conference& each : world.Conferences()) {
            if (each.User().IsPresent() && each.Id() != "123") return each;
        }
        return conf;
    };
    const auto breakLink = [] {
        OnLogic([] {
            ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                    BREAK_WEBSOCKET);
        });
    };
    Go();
    Outcomes();
    breakLink();
    group().DropUser();
    isBack("group");
    breakLink();
    group().End();
    isBack("main");
}

/// The answer comes while he joins again, or later.
TEST_P(JoiningAGroupOn, IsGivenUpWhenABreakComesFirst) {
    for (const auto delay : {1s, 3s, 60s}) {
        for (const bool isInGroup : {false, true}) {
            SCOPED_TRACE(testing::Message() << delay.count() << " s, in the group: " << isInGroup);
            if (isInGroup) {
                EXPECT_EQ(Go(), 0);
                Outcomes();
            }
            world.DelayNext("pre_leaveconf", delay);
            world.DelayNext("join_conf", 2s);
            EXPECT_EQ(isInGroup ? Return() : Go(), 0);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            EXPECT_THAT(OutcomesAfter(2s),
                        ElementsAre("OnStartReconnectNotify 9", testing::StartsWith("OnJoinConfFailed"),
                                    "OnReconnectSuccessNotify 8",
                                    isInGroup ? "OnJoinBreakoutConfSuccess" : "OnJoinConfSuccess"));
            EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
            EXPECT_THAT(Place(), ElementsAre(isInGroup ? "group" : "main"));
        }
        EXPECT_EQ(Return(), 0);
        Outcomes();
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

/// The main conference goes on, and the servers have him in it.
TEST_P(JoiningAGroupOn, IsLeftAlsoWhenNobodyAnswersAtFirst) {
    const std::function<void()> kTroubles[] = {
        [&] { world.LoseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"); },
        [&] { world.LoseNext("join_conf"); },
        [&] { world.FailNext("join_conf", sim::kNoAnswer); },
    };
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    for (const auto& trouble : kTroubles) {
        SCOPED_TRACE(&trouble - kTroubles);
        Go();
        Outcomes();
        OnLogic([] {  // the link has been away there
            ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                    BREAK_WEBSOCKET);
        });
        trouble();
        Return();
        const std::vector<std::string> heard = OutcomesAfter(31s);
        ASSERT_FALSE(heard.empty());
        EXPECT_THAT(heard.back(), testing::EndsWith("Success"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

TEST_P(JoiningAGroupOn, LeavesTheHostHisRoleWhenHeIsLedBack) {
    qvo_conf_leave_conf();
    Outcomes();
    Join("123", "host");
    Outcomes();
    world.FailNext("join_conf", sim::kConferenceFull);
    Go();
    Outcomes();
    EXPECT_EQ(conf.User().Record().role, 1);
    Go();
    Outcomes();
    world.FailNext("join_conf", 111500307);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

/// He became one after the groups had begun.
TEST_P(JoiningAGroupOn, LeavesTheNewHostHisRoleWhenHeIsLedBack) {
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") person.MakeHost(conf.User());
    }
    Outcomes();
    world.FailNext("join_conf", sim::kConferenceFull);
    Go();
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(conf.User().Record().role, 1);
}

TEST_F(JoiningAGroup, FailsOnceWhenTheLibraryRefuses) {
    world.RefuseNext("join_conf", 5);
    Go();
    const std::vector<std::string> heard = Outcomes();
    EXPECT_EQ(heard.size(), 1u) << testing::PrintToString(heard);
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_EQ(Join("123", "secret"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(JoiningAGroup, OpensTheDevicesThatAreAskedFor) {
    const auto isMicOpen = [] {
        return OnLogic([] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); });
    };
    QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
    group.isMicOn = 1;
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
    Outcomes();
    EXPECT_TRUE(isMicOpen());
    Return();
    Outcomes();
    EXPECT_FALSE(isMicOpen());
}

/// He has muted himself there, and wants to talk to his group alone. It refuses him, or is closed in a break.
TEST_P(JoiningAGroupOn, DoesNotOpenTheDevicesForEverybodyWhenItLetsHimDown) {
    const auto volume = [&] { return world.LastCall("adjustRecordingVolume")->args[0]; };
    const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
    for (const bool isInside : {false, true}) {
        SCOPED_TRACE(isInside);
        if (!isInside) world.FailNext("join_conf", sim::kConferenceFull);
        OnLogic([&] { ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
        Outcomes();
        if (isInside) {
            EXPECT_EQ(volume(), "10");
            world.FailNext("join_conf", 111500307);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            Outcomes();
        }
        ASSERT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(conf.User().Record().isMute, 1u);
        EXPECT_EQ(conf.User().Record().cameraState, 0);
        EXPECT_EQ(volume(), "0");
    }
}

/// The call closes his microphone in the group, which ends in a break, or before he goes there. What was open
/// in the main conference opens again there, also when the call has ended before.
TEST_P(JoiningAGroupOn, IsNotContinuedBeforeEverybodyAfterAPhoneCall) {
    const auto tellOfCall = [](QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
        sim::Settle();
    };
    const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isMicOn = 1};
    for (uint32_t bits = 0; bits < 8; ++bits) {
        SCOPED_TRACE(bits);
        const uint32_t isMuted = bits & 1;
        const bool isCalledBefore = bits & 2;
        const bool endsInGroup = bits & 4;
        qvo_media_set_mic_mute(isMuted, QVO_MIC_OPERATOR_SELF);
        if (isCalledBefore) tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
        Outcomes();
        if (!isCalledBefore) tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        if (endsInGroup) tellOfCall(QVOSDK::TEL_CALL_IDLE);
        world.FailNext("join_conf", 111500307);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        Outcomes();
        ASSERT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(conf.User().Record().isMute, endsInGroup ? isMuted : 1u);
        tellOfCall(QVOSDK::TEL_CALL_IDLE);
        EXPECT_EQ(conf.User().Record().isMute, isMuted);
    }
}

TEST_P(JoiningAGroupOn, ClosesTheDevicesOfWhoWaitsAtTheDoorWhenHeReturns) {
    const auto volume = [&] { return world.LastCall("adjustRecordingVolume")->args[0]; };
    Go();
    Outcomes();
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    const QVOSDK::tagReturnConfParam devices{.isMicOn = 1};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }), 0);
    Outcomes();
    ASSERT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(volume(), "0");
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") person.LetIn(conf.User());
    }
    Outcomes();
    EXPECT_EQ(volume(), "10");
}

/// He is known there by the handle that the answer has brought.
TEST_P(JoiningAGroupOn, MayEndAtTheDoorWhenHeReturns) {
    const auto waitAtTheDoor = [&] {
        Go();
        Outcomes();
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
        Return();
        Outcomes();
        ASSERT_TRUE(conf.User().IsWaiting());
    };
    waitAtTheDoor();
    const uint32_t confHandle = conf.User().Handle();
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(world.LastCall("leave_conf")->As<tagCONFCTRL_S_LEAVE_CONF_PARAM>().confHandle, confHandle);

    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 0);
    Join("123", "secret");
    Outcomes();
    waitAtTheDoor();
    conf.End();
    EXPECT_THAT(Outcomes(), testing::Contains(testing::StartsWith("OnConfEnded")));
}

/// The host is faster than the answer to the join.
TEST_P(JoiningAGroupOn, MayEndAtTheDoorBeforeTheServersHaveAnswered) {
    Go();
    Outcomes();
    world.DelayNext("join_conf", 2s);
    EXPECT_EQ(Return(), 0);
    sim::Settle();
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() != "Harry") continue;
        person.MoveToWaitingRoom(conf.User());
        OutcomesAfter(2s);
        const auto status = OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetJoinStatus(); });
        EXPECT_EQ(status, QVOSDK::JOIN_STATUS_WAITING_ROOM);
        world.DelayNext("join_conf", 2s);
        person.LetIn(conf.User());
        sim::Settle();
        person.MoveToWaitingRoom(conf.User());
        OutcomesAfter(2s);
        person.LetIn(conf.User());
    }
    Outcomes();
    EXPECT_THAT(Place(), ElementsAre("main"));
    EXPECT_EQ(OnLogic([] { return GetConfFactory()->GetConfHandle(); }), conf.User().Handle());
}

/// The host has put him out since, and he comes from there.
TEST_P(JoiningAGroupOn, IsNotWhereSomebodyAtTheDoorComesFrom) {
    Go();
    Outcomes();
    Return();
    Outcomes();
    for (sim::Participant& person : conf.Participants()) {
        if (person.Name() == "Harry") person.MoveToWaitingRoom(conf.User());
    }
    Outcomes();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinConfSuccess"));
    EXPECT_EQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().joinType, 0u);
}

/// Only the servers know that: the list of groups may still be on its way.
TEST_P(JoiningAGroupOn, IsRefusedByTheServersWhenThereIsNone) {
    const sim::Conference other = world.AddConference({.id = "456", .engine = GetParam()});
    qvo_conf_leave_conf();
    Join("456");
    Outcomes();
    EXPECT_EQ(Go(), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(sim::kNoSuchConference)));
    EXPECT_THAT(OutcomesAfter(10s), IsEmpty());
    EXPECT_TRUE(other.User().IsPresent());
}

/// The servers may go on telling of it until he is in the group.
TEST_P(JoiningAGroupOn, HearsNothingOfTheMainConferenceOnTheWay) {
    const uint32_t left = conf.User().Handle();
    world.DelayNext("join_conf", 1s);
    Go();
    Outcomes();
    EXPECT_FALSE(OnLogic([=] {
        return CurrentConference()->IsMeant(
            {.msgId = CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, .param1 = left, .data = {}});
    }));
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinBreakoutConfSuccess"));
}

/// Also on the way.
TEST_P(JoiningAGroupOn, HearsOfTheGroupsWhereTheMainConferenceIsNamed) {
    const uint32_t left = conf.User().Handle();
    world.DelayNext("join_conf", 1s);
    Go();
    for (const auto time : {0s, 1s}) {
        OutcomesAfter(time);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED, left);
        sim::Settle();
        EXPECT_THAT(application.Heard(), ElementsAre("OnStopBreakoutConfNotify"));
    }
}

TEST_P(JoiningAGroupOn, IsAskedForOnceAtATime) {
    world.DelayNext("pre_leaveconf", 1s);
    EXPECT_EQ(Go(), 0);
    EXPECT_EQ(Go(), SDKERR_CONF_EXIST);
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_THAT(Place(), ElementsAre("group"));
}

/// Before he is let out of the main conference, or into the group.
TEST_P(JoiningAGroupOn, TakesNoteOfWhatIsSwitchedOnTheWay) {
    const std::pair<const char*, bool> kWays[] = {
        {"pre_leaveconf", true}, {"join_conf", true}, {"pre_leaveconf", false}};
    for (const auto& [late, wasOpen] : kWays) {
        SCOPED_TRACE(std::string(late) + (wasOpen ? "" : ", closed before"));
        qvo_media_set_mic_mute(!wasOpen, QVO_MIC_OPERATOR_SELF);
        qvo_media_set_video_switch(wasOpen);
        world.DelayNext(late, 1s);
        const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
        Outcomes();
        EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
        qvo_media_set_video_switch(0);
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("group"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
            EXPECT_EQ(each.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
        }
        Return();
        Outcomes();
    }
}

TEST_P(JoiningAGroupOn, DoesNotLetItHearAPhoneCallThatBeginsOnTheWay) {
    const auto tellOfCall = [](QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
    };
    for (const char* late : {"pre_leaveconf", "join_conf"}) {
        SCOPED_TRACE(late);
        world.DelayNext(late, 1s);
        const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isMicOn = 1};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
        Outcomes();
        tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("group"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().isMute, 1u);
        }
        tellOfCall(QVOSDK::TEL_CALL_IDLE);
        Return();
        Outcomes();
    }
}

/// His microphone is open until then, and comes back after a call, or with the computer's sound.
TEST_P(JoiningAGroupOn, LeavesTheMicrophoneClosedThatWasNotAskedFor) {
    const std::function<void(bool isOver)> kInterruptions[] = {
        [](bool isOver) {
            ConfSDKInterfaceImpl::SetTelCallStatus(isOver ? QVOSDK::TEL_CALL_IDLE : QVOSDK::TEL_CALL_ACTIVE);
        },
        [](bool isOver) {
            ConfSDKInterfaceImpl::SetAudioState(isOver ? QVOSDK::AUDIO_STATE_CONNECTED
                                                       : QVOSDK::AUDIO_STATE_DISCONNECTED);
        },
    };
    for (const auto& interrupt : kInterruptions) {
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        world.DelayNext("pre_leaveconf", 1s);
        Go();
        Outcomes();
        for (const bool isOver : {false, true}) OnLogic([&] { interrupt(isOver); });
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("group"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().isMute, 1u);
        }
        Return();
        Outcomes();
    }
}

/// An application may answer the end of the groups without looking where its user is.
TEST_P(JoiningAGroupOn, IsNothingForWhoIsThereAlready) {
    EXPECT_EQ(Return(), SDKERR_CONF_EXIST);
    EXPECT_EQ(Go(), 0);
    Outcomes();
    EXPECT_EQ(Go(), SDKERR_CONF_EXIST);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(world.Calls("pre_leaveconf").size(), 1u);
    EXPECT_THAT(Place(), ElementsAre("group"));
}

TEST_P(JoiningAGroupOn, LeadsBackWhomNobodyAnswers) {
    for (const char* lost : {"join_conf", GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"}) {
        SCOPED_TRACE(lost);
        world.LoseNext(lost);
        Go();
        EXPECT_THAT(OutcomesAfter(30s),
                    ElementsAre("OnJoinBreakoutConfFailedNotify " + std::to_string(SDKERR_TIMEOUT),
                                "OnJoinBreakoutConfSuccess"));
        EXPECT_THAT(Place(), ElementsAre("main"));
    }
}

TEST_F(JoiningAGroup, LetsTheVoiceAssistantListenThereAfterABreak) {
    Go();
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

/// The servers have let him out, and nobody has said so.
TEST_F(JoiningAGroup, IsGivenUpWithoutAnAnswer) {
    world.LoseNext("pre_leaveconf");
    Go();
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(30s), testing::Contains("OnJoinConfFailed " + std::to_string(SDKERR_TIMEOUT)));
    EXPECT_THAT(Place(), ElementsAre("main"));
}

TEST_F(JoiningUser, AHostIsOneInHisGroupsToo) {
    sim::Conference conf =
        world.AddConference({.id = "123", .password = "x", .hostPassword = "host", .hasWaitingRoom = true});
    Join("123", "host");
    sim::Settle();
    const uint32_t host = conf.User().Handle();
    oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host, 0, "123");
    sim::Settle();
    const auto role = [] { return OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetSelfRole); };
    world.DelayNext("report_joinconf", 1s);
    OnLogic([] {
        const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
        return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group);
    });
    EXPECT_THAT(Outcomes(), testing::Contains("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(role(), QVOSDK::CONF_ROLE_CHAIRMAN);
    const auto stopGroups = [&] {
        world.RefuseNext("control_breakout_conf", 5);
        OnLogic([] { return ConfSDKInterfaceImpl::ControlBreakoutConf(QVOSDK::CONTROL_BREAKOUT_STOP); });
        EXPECT_EQ(world.LastCall("control_breakout_conf")->args.back(), "123") << "which has the groups";
    };
    stopGroups();  // before he has heard who is there
    OutcomesAfter(1s);
    for (sim::Conference& each : world.Conferences()) {
        if (each.Id() == "123" || each.User().IsPresent()) continue;
        oko_confctrl_ask_help(each.Join("Zoe").Handle(), {.askerBreakoutId = "1"});
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(testing::StartsWith("OnAskHelpNotify")));
    stopGroups();
    OnLogic([] {
        const QVOSDK::tagReturnConfParam devices{};
        return ConfSDKInterfaceImpl::ReturnMainconf(&devices);
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinBreakoutConfSuccess"));
    EXPECT_EQ(role(), QVOSDK::CONF_ROLE_CHAIRMAN);

    conf.Join("Anna");  // waits for him
    sim::Settle();
    EXPECT_EQ(OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetWaitingList)->size(), 1u);
}

/// He ends the groups or moves somebody, and is on his way back when the servers answer.
TEST_F(JoiningUser, AHostHearsWhatBecameOfHisGroupsWhereverHeIs) {
    world.AddConference({.id = "123", .password = "x", .hostPassword = "host"});
    Join("123", "host");
    sim::Settle();
    const uint32_t host = world.Find("123").User().Handle();
    oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host, 0, "123");
    sim::Settle();
    const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2"};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
    sim::Settle();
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
    sim::Settle();
    const QVOSDK::tagReturnConfParam devices{};
    OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
    sim::Settle();
    sim::Clock::Advance(1s);
    sim::Settle();
    const std::vector<std::string> heard = application.Heard();
    for (const char* result :
         {"OnMoveAttendeeInBreakoutConfResult", "OnAnswerHelpResult", "OnControlBreakoutConfResult"}) {
        EXPECT_THAT(heard, testing::Contains(testing::StartsWith(result)));
    }
}

}  // namespace
