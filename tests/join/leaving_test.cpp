// A user who leaves is out for good, also if the servers do not hear of it or do not answer.

#include <functional>

#include "conffactory/ConfReconnector.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/events.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "support/breakout_confs.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class Leaving : public TwoConferences {};

/// The host moves the user to the waiting room while the media room is still being joined.
TEST_P(Leaving, HostCanMoveJoiningUserToWaitingRoom) {
    sim::Conference webinar = world.AddConference({.id = "300", .engine = GetParam(), .isWebinar = true});
    sim::Participant host = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    Join("300");
    Outcomes();
    host.MoveToWaitingRoom(webinar.User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto joined = application.Last<QVOSDK::tagJoinConfResultInfo>();
    EXPECT_EQ(joined.joinStatus, QVOSDK::JOIN_STATUS_WAITING_ROOM);
    EXPECT_EQ(joined.meetingInfo.confServerType, static_cast<QVOSDK::tagConfServerType>(GetParam()));
    EXPECT_EQ(joined.meetingInfo.isWebinar, 1u);
    EXPECT_EQ(joined.meetingInfo.selfConfRole, QVOSDK::CONF_ROLE_AUDIENCE);
    EXPECT_STRNE(joined.meetingInfo.audienceJoinUri, "");
    EXPECT_THAT(OutcomesAfter(40s), IsEmpty());
    EXPECT_TRUE(webinar.User().IsWaiting());
    host.LetIn(webinar.User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(webinar.User().IsPresent());
}

/// The breakout conference refuses the user, and the main conference refuses the return. The camera must not
/// stay on.
TEST_P(Leaving, RefusalByABreakoutConfClosesTheDevices) {
    const sim::Participant host = first.Join({.name = "Harry", .role = sim::Role::Host});
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1};
    EXPECT_EQ(qvo_conf_join_by_confid("100", "", &open), 0);
    Outcomes();
    OpenBreakoutConfs(first, host);
    Outcomes();
    for (int i = 0; i < 50; ++i) world.RefuseNext("join_conf", 7);  // the return is refused too
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
    EXPECT_EQ(OutcomesWithin(kLongestRejoin).back(), Ended(SDKERR_REJOIN));
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    EXPECT_EQ(world.LastCall("adjustRecordingVolume")->args[0], "0");
    EXPECT_EQ(world.LastCall(isNmx ? "enableLocalVideo" : "pushLocalVideo")->args[0], "0");
}

TEST_P(Leaving, IsReportedToTheServersAfterABreak) {
    Enter("100");
    world.BreakSignalling();
    qvo_conf_leave_conf();
    EXPECT_THAT(OutcomesAfter(25s), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_TRUE(first.User().IsPresent());
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
    Enter("200");
}

/// The user gives up a rejoin during a break. The request to leave that the rejoin began with has not reached
/// the servers either.
TEST_P(Leaving, ServersHearOfAGivenUpRejoin) {
    Enter("100");
    world.BreakSignalling();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(22s);
    EXPECT_TRUE(first.User().IsPresent());
    qvo_conf_leave_conf();
    Outcomes();
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
}

/// The connection breaks just after the servers have let the user in. The library does not know of the break
/// yet when the user gives up.
TEST_P(Leaving, ServersHearOfAGivenUpJoin) {
    GiveUpJoinWithoutAnswer("100", sim::kNoAnswer);
    EXPECT_TRUE(first.User().IsPresent());
    world.BreakSignalling();
    OutcomesAfter(20s);
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
}

/// The user gives up a join, and then fails to create a conference. The servers must still hear that the user
/// has left the first one.
TEST_P(Leaving, IsRepeatedAfterAFailedCreation) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    for (const bool isBreakKnown : {false, true}) {
        SCOPED_TRACE(isBreakKnown);
        GiveUpJoinWithoutAnswer("100", sim::kNoAnswer);
        if (isBreakKnown) world.BreakSignalling();
        sim::Settle();
        world.LoseNext("create_conf");
        const tagQvoCreateConfInfo info{.mediaType = 17};
        EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
        for (int time = 0; time < 8; ++time) OutcomesAfter(5s);
        world.HealSignalling();
        Outcomes();
        EXPECT_FALSE(first.User().IsPresent());
        OutcomesAfter(10s);
    }
}

/// The connection stands, but the servers have not confirmed that the user has left. The library must ask
/// them again before the next conference.
TEST_P(Leaving, IsRepeatedBeforeTheNextJoinIfUnconfirmed) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    for (const bool isCreating : {false, true}) {
        SCOPED_TRACE(isCreating);
        GiveUpJoinWithoutAnswer("100", 7);
        OutcomesAfter(12s);
        EXPECT_TRUE(first.User().IsPresent());
        const tagQvoCreateConfInfo info{.mediaType = 17};
        EXPECT_EQ(isCreating ? qvo_conf_create_conf(&info) : Join("200"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_FALSE(first.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// A request to leave without a handle takes the user out of any conference, so it must not be repeated once
/// the user is in another one.
TEST_P(Leaving, IsNotRepeatedAfterAnAcceptedCall) {
    world.LoseNext("join_conf");
    Join("100");
    OutcomesAfter(2s);
    qvo_conf_leave_conf();
    Outcomes();
    second.CallUser("Olivia");
    sim::Settle();
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
    world.BreakSignalling();
    OutcomesAfter(1s);
    world.HealSignalling();
    Outcomes();
    EXPECT_TRUE(second.User().IsPresent());
}

TEST_P(Leaving, IsRepeatedIfServersRefuse) {
    for (const bool isRefusedAtOnce : {false, true}) {
        Enter("100");
        isRefusedAtOnce ? world.RefuseNext("leave_conf", 7) : world.FailNext("leave_conf", 7);
        qvo_conf_leave_conf();
        EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
        EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
        EXPECT_FALSE(first.User().IsPresent());
    }
}

/// Only the connection to the conference servers is new. That to the management server may have stayed the
/// same, so its state must not decide.
TEST_P(Leaving, IsRepeatedWithTheNextConnection) {
    Enter("100");
    for (int time = 0; time < 3; ++time) world.RefuseNext("leave_conf", 7);
    qvo_conf_leave_conf();
    for (int time = 0; time < 5; ++time) OutcomesAfter(5s);
    EXPECT_TRUE(first.User().IsPresent());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_STATUS_CHANGE, oko_confctrl_get_confctrl_status());
    sim::Settle();
    EXPECT_FALSE(first.User().IsPresent());
}

TEST_P(Leaving, EndingTheConferenceWaitsForTheServers) {
    const auto host = [&] {
        return world.AddConference({.id = "300", .hostPassword = "h", .engine = GetParam()});
    };
    auto conf = host();
    Join("300", "h");
    Outcomes();
    world.RefuseNext("end_conf", 7);
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), 7);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_TRUE(conf.User().IsPresent());

    world.LoseNext("end_conf");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(Join("100"), SDKERR_CONF_EXIST);
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre(StartsWith("OnConfEndedNotify")));
    EXPECT_FALSE(conf.User().IsPresent());
    Enter("100");
}

/// The user is no host, so the servers refuse to end the conference.
TEST_P(Leaving, UserHearsThatTheConferenceGoesOnForTheOthers) {
    first.Join({.name = "Harry", .role = sim::Role::Host});
    Enter("100");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(
        application.Heard(),
        testing::IsSupersetOf({StartsWith("OnEndConfResult " + std::to_string(SDKERR_SERVER_NO_PERMISSION)),
                               StartsWith("OnConfEndedNotify")}));
    EXPECT_TRUE(first.IsRunning());
    EXPECT_FALSE(first.User().IsPresent());
}

/// The servers may refuse the end when the application has quit already. The user must be out all the same.
TEST_P(Leaving, UserIsOutIfTheApplicationQuitsAtOnce) {
    Enter("100");
    world.FailNext("end_conf", 7);
    OnLogic([] {
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    });
    sim::Settle();
    EXPECT_FALSE(first.User().IsPresent());
}

/// The user was in the waiting room when the connection broke, and the library is rejoining. If the
/// conference ends meanwhile, the application must hear of it.
TEST_P(Leaving, EndIsReportedWhileRejoiningTheWaitingRoom) {
    Enter("100");
    first.Join({.name = "Olivia", .role = sim::Role::Host}).MoveToWaitingRoom(first.User());
    Outcomes();
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEART_HANGUP, first.User().Handle());
    first.DropUser();
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9"));
    first.End();
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9", StartsWith("OnConfEndedNotify")));
}

/// Other participants may call or invite the user, because they do not know that an end is not confirmed yet.
TEST_P(Leaving, UserCanBeCalledBeforeTheEndIsConfirmed) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    const std::function<void()> kCalls[] = {[&] { Invite(GetParam()); },
                                            [&] {
                                                first.CallUser("Olivia");
                                                EXPECT_THAT(Outcomes(), IsEmpty());
                                                EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), 0);
                                            }};
    for (const auto& call : kCalls) {
        auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
        Join(conf.Id(), "h");
        Outcomes();
        world.LoseNext("end_conf");
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        call();
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify"), "OnJoinConfSuccess"));
        EXPECT_TRUE(first.User().IsPresent());
        EXPECT_FALSE(conf.User().IsPresent());
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_P(Leaving, UnconfirmedEndDoesNotBlockTheNextLogin) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
    Join(conf.Id(), "h");
    Outcomes();
    world.LoseNext("end_conf");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    login.LogOut();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify")));
    login.LogIn();
    Outcomes();
    Enter("100");
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_P(Leaving, LateAnswerToACallChangesNothing) {
    first.CallUser("Olivia");
    Outcomes();
    const uint32_t call = ConfHandle();
    EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    world.ClearCalls();
    EXPECT_EQ(static_cast<uint32_t>(qvo_conf_accept_conf(call, 0)), SDKERR_CONF_NOT_EXIST);
    EXPECT_EQ(static_cast<uint32_t>(qvo_conf_accept_conf(4711, 0)), SDKERR_CONF_NOT_EXIST);
    qvo_conf_reject_conf(call);
    qvo_conf_reject_conf(4711);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(world.LastCall("join_conf"));
    EXPECT_TRUE(first.User().IsPresent());
}

TEST_P(Leaving, CallThatCannotBeAcceptedDoesNotBlockJoins) {
    Enter("200");
    qvo_conf_leave_conf();
    first.CallUser("Olivia");
    Outcomes();
    world.RefuseNext("join_conf", 7);
    world.RefuseNext("reject_conf", 7);
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 0), 7);  // and no report follows
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(Contains(StartsWith("OnAcceptConfResult"))));
    EXPECT_TRUE(world.LastCall("reject_conf"));
    EXPECT_TRUE(OutcomesAfter(6s).empty());
    EXPECT_TRUE(world.LastCall("leave_conf")) << "otherwise the call would ring on for the caller";
    Enter("200");
    EXPECT_NE(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetMeetingInfo().mediaType, 0u);
}

/// The user's preview was shown before the join. It must be shown again after the join has failed.
TEST_P(Leaving, PreviewIsShownAgainAfterAFailedJoin) {
    const tagQvoVideoWndBasicInfo preview{3, 7, 0, 0};
    EXPECT_EQ(qvo_conf_set_video_window(1, &preview), 0);
    for (int i = 0; i < 3; ++i) {  // the library tries other servers
        world.FailNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 5);
    }
    Join("100");
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

ON_EACH_ENGINE(Leaving);

}  // namespace
