// The user comes back after a break: with what he wants by then, and with no more than he may do.

#include <optional>

#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_os_adapter/vesk.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/media.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/quality_records.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/notices.h"
#include "sim/telemetry.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

namespace {

using namespace std::chrono_literals;
using testing::_;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

const std::string kReconnecting = "OnStartReconnectNotify 9";
const std::string kReconnected = "OnReconnectSuccessNotify 8";
const std::string kRoomRejoined = "OnReconnectSuccessNotify 24";

class BrokenMeeting : public JoiningUser {
protected:
    explicit BrokenMeeting(sim::ConferenceInfo info = {}) : JoiningUser(true) {
        tagQvoDeviceInfoNotify cameras{};
        qvo_media_get_devices(QVO_DEVICE_CAMERA, &cameras);
        info.id = "123";
        conf.emplace(world.AddConference(info));
        anna.emplace(conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true}));
        Enter();
    }
    void Enter() {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        EXPECT_EQ(qvo_conf_join_by_confid("123", "", &devices), SDKERR_SUCCESS);
        Outcomes();
    }
    /// The connection is lost, and the user is back after a while.
    template <class F>
    void WhileAway(F deed) {
        world.DelayNext("join_conf", 3s);
        Lose();
        sim::Settle();
        deed();
        OutcomesAfter(3s);
        EXPECT_TRUE(conf->User().IsPresent());
    }
    /// The same, and the first list of people has others only.
    template <class F>
    void ComeBackAmongOthers(F deed) {
        world.DelayNext("report_joinconf", 1s);
        Lose();
        sim::Settle();
        const tagCONFCTRL_S_CONF_STATUS changes{
            .updateType = 1, .isSimuInterpretOpened = 1, .nmxIsSimuInterpretOpened = 1};
        const uint32_t handle = OnLogic([] { return GetConfFactory()->GetConfHandle(); });
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, handle, 0, changes);
        sim::Settle();
        deed();
        OutcomesAfter(1s);
    }
    static void Lose() {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    }
    static int Watch(std::vector<QVOSDK::tagGeneralWatchItemParam> items) {
        return OnLogic([&] { return ConfSDKInterfaceImpl::GeneralWatch(items); });
    }
    int WatchAnna() {
        const uint32_t userId = OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(anna->RtcUserId()); });
        return Watch({{.userId = userId, .render = 5, .watchType = QVOSDK::WATCH_NORMAL}});
    }
    /// The conference that the user may come back to after a crash.
    static std::string Offered() {
        QVOSDK::tagQvoQueryAbnormalLeaveConfInfo left{};
        OnLogic([&] { GetConfFactory()->QueryAbnormalLeaveMeetingInfo("", &left); });
        return left.confId;
    }
    /// As everybody sees them.
    bool IsMuted() { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute) != 0; }
    bool HasCamera() { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1; }
    static bool IsSharing() {
        sim::Settle();
        return OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendShare(); });
    }

    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};

// ---- On both engines ----

class Rejoining : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    Rejoining() : BrokenMeeting({.engine = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(, Rejoining, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         [](const auto& engine) {
                             return engine.param == sim::MediaEngine::Nmx ? "Nmx" : "Rtc";
                         });

TEST_P(Rejoining, KeepsTheDevicesAsTheUserWantsThemByThen) {
    ASSERT_FALSE(IsMuted());
    ASSERT_TRUE(HasCamera());
    WhileAway([] {});
    EXPECT_FALSE(IsMuted());
    EXPECT_TRUE(HasCamera());

    WhileAway([] {
        EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
        EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    });
    EXPECT_TRUE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

TEST_P(Rejoining, IsOverForWhomTheHostRemovesMeanwhile) {
    world.DelayNext("join_conf", 3s);
    Lose();
    Outcomes();
    anna->Remove(conf->User());
    conf->DropUser(sim::kRemovedByHost, "removed");
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(sim::kRemovedByHost)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf->User().IsPresent());
}

TEST_P(Rejoining, IsOverForWhomAMessageOfTheServersPutsOutMeanwhile) {
    constexpr uint32_t kPutOut = 3;
    world.DelayNext("get_conf_authinfo", 3s);
    Lose();
    Outcomes();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, 0, kPutOut);
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_LEFT_BY_SELF)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The servers end it soon after a break, which may have been the cause.
TEST_P(Rejoining, IsNoFailureOfTheNetworkWhenTheConferenceIsOver) {
    world.BreakSignalling();
    sim::Settle();
    world.HealSignalling();
    OutcomesAfter(60s);
    conf->End();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnecting, kReconnecting,
                                        "OnConfEndedNotify " + std::to_string(SDKERR_SERVER_NO_SUCH_CONF)));
}

/// Signalling breaks and heals; what was open by then is of no interest to a rejoin long after.
TEST_P(Rejoining, DoesNotOpenWhatWasClosedSinceAnEarlierBreak) {
    OnLogic([] {
        ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                BREAK_WEBSOCKET);
    });
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    qvo_media_set_video_switch(0);
    WhileAway([] {});
    EXPECT_TRUE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

TEST_P(Rejoining, GoesOnWhenTheMediaRoomIsRefusedAtOnce) {
    world.RefuseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 7);
    Lose();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_P(Rejoining, GoesOnWhenTheConferenceIsLostAgainBeforeItHasToldWhoIsThere) {
    for (const char* step : {"report_joinconf", "subscribe_conf_info"}) {
        SCOPED_TRACE(step);
        world.FailNext(step, sim::kNoAnswer);
        Lose();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess", kReconnecting,
                                            kReconnected, "OnJoinConfSuccess"));
        EXPECT_TRUE(conf->User().IsPresent());
    }
}

/// A client of this type shows no videos, and takes no lists of people either.
TEST_P(Rejoining, IsNotForWhomNobodyTellsWhoIsThere) {
    qvo_conf_leave_conf();
    Outcomes();
    OnLogic([] { PublicUtil::SetPlatformType(5); });
    Enter();
    for (int i = 0; i < 60; ++i) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(Rejoining, EndsAShareThatTheUserHasStopped) {
    const auto share = [] { EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0); };
    share();
    ASSERT_TRUE(IsSharing());
    WhileAway([] {});
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
    WhileAway([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(5s);
    EXPECT_FALSE(IsSharing());
    WhileAway(share);
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
}

/// The first list has others only, and the next is that of the audience.
TEST_P(Rejoining, ShowsTheVideosAlsoToWhomAHostMovesToTheAudience) {
    EXPECT_EQ(WatchAnna(), 0);
    world.DelayNext("report_joinconf", 1s);
    Lose();
    sim::Settle();
    anna->SwitchRole(conf->User(), sim::Role::Audience);
    world.ClearCalls();
    OutcomesAfter(1s);
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
}

TEST_P(Rejoining, ShowsTheVideosThatAreWantedByThen) {
    const std::string operation = "setupAllRemoteView";
    EXPECT_EQ(WatchAnna(), 0);
    const auto watchNobody = [] {
        EXPECT_NE(Watch({{.userId = 0, .render = 6, .watchType = QVOSDK::WATCH_NORMAL}}), 0);
    };
    watchNobody();
    world.ClearCalls();
    WhileAway(watchNobody);
    EXPECT_FALSE(world.Calls(operation).empty());
    world.ClearCalls();
    WhileAway([&] { EXPECT_EQ(Watch({}), 0); });
    EXPECT_TRUE(world.Calls(operation).empty());
}

/// A conference without video has shares to watch.
class RejoiningByVoice : public BrokenMeeting {
protected:
    RejoiningByVoice() : BrokenMeeting({.isVideo = false, .sharesOverEngine = true}) {}
};

TEST_F(RejoiningByVoice, ShowsTheShareThatWasWatched) {
    anna->StartShare();
    Outcomes();
    EXPECT_EQ(Watch({{.render = 5, .watchType = QVOSDK::WATCH_AUX_SHARE}}), 0);
    EXPECT_EQ(world.Calls("setupAllRemoteAux").size(), 1u);
    WhileAway([] {});
    EXPECT_EQ(world.Calls("setupAllRemoteAux").size(), 2u);
}

/// He is in a list that comes after the first one.
class RejoiningTheAudience : public BrokenMeeting {
protected:
    RejoiningTheAudience() : BrokenMeeting({.isWebinar = true, .sharesOverEngine = true}) {}
};

TEST_F(RejoiningTheAudience, ShowsTheShareThatWasWatched) {
    anna->StartShare();
    Outcomes();
    EXPECT_EQ(Watch({{.render = 5, .watchType = QVOSDK::WATCH_AUX_SHARE}}), 0);
    const size_t watched = world.Calls("setupAllRemoteAux").size();
    WhileAway([] {});
    EXPECT_GT(world.Calls("setupAllRemoteAux").size(), watched);
}

TEST_F(RejoiningTheAudience, TellsOfNothingButTheEndOfABreak) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    world.DelayNext("join_conf", 3s);
    Lose();
    Outcomes();
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    sim::Clock::Advance(3s);
    sim::Settle();
    const std::vector<std::string> heard = application.Heard();
    EXPECT_THAT(heard, Contains("OnConfIsPausedChanged 0"));
    EXPECT_THAT(heard, testing::Not(Contains("OnConfHasHostChanged 0")));
}

/// However he has left it.
TEST_P(Rejoining, BringsNothingIntoTheNextConference) {
    const std::function<void()> kWaysOut[] = {
        [] { qvo_conf_leave_conf(); },
        [] { qvo_conf_end_conf(QVO_END_CONF); },
        [&] { anna->Remove(conf->User()); },
        [&] { conf->DropUser(5, "no reason"); },
        [&] {
            for (int i = 0; i < 3; ++i) world.FailNext("join_conf", 7);
            Lose();
        },
        [&] {
            world.DelayNext("join_conf", 3s);
            Lose();
            sim::Settle();
            qvo_conf_leave_conf();
        },
    };
    for (const auto& leave : kWaysOut) {
        SCOPED_TRACE(&leave - kWaysOut);
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        EXPECT_EQ(WatchAnna(), 0);
        EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
        OnLogic([] { ConfSDKInterfaceImpl::SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_ENGLISH); });
        sim::Settle();
        leave();
        OutcomesAfter(5s);
        ASSERT_FALSE(conf->User().IsPresent());
        EXPECT_EQ(world.LastCall("subscribe_subtitle_lang")->args[0], "0");
        world.ClearCalls();
        Enter();
        WhileAway([] {});
        OutcomesAfter(5s);
        EXPECT_FALSE(IsSharing());
        EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
        EXPECT_FALSE(world.LastCall("open_subtitle"));
    }
}

/// What was refused has changed nothing.
TEST_P(Rejoining, BringsSubtitlesBackAsTheyWere) {
    const auto comeBack = [&] {
        world.ClearCalls();
        WhileAway([] {});
        return world.LastCall("open_subtitle").has_value();
    };
    world.RefuseNext("open_subtitle", 7);
    EXPECT_EQ(qvo_conf_open_subtitle(1), 7);
    EXPECT_FALSE(comeBack());
    world.LoseNext("open_subtitle");
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    const uint32_t handle = OnLogic([] { return GetConfFactory()->GetConfHandle(); });
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT, handle, 7);  // and no record
    sim::Settle();
    EXPECT_FALSE(comeBack());

    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    sim::Settle();
    world.RefuseNext("open_subtitle", 7);
    EXPECT_EQ(qvo_conf_open_subtitle(0), 7);
    EXPECT_TRUE(comeBack());
    world.RefuseNext("open_subtitle", 7);
    Lose();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnOpenSubtitleResult")));
}

TEST_P(Rejoining, KeepsTheHandRaised) {
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Outcomes();
    WhileAway([] {});
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 1u);
}

/// Not that of who lowers it while his media room is being joined.
TEST_P(Rejoining, KeepsNoHandRaisedThatWasLoweredOnTheWay) {
    const uint32_t ownId = qvoconflogic::CallbackToQvosdkHelper::GetSelfUserId();
    EXPECT_NE(ownId, 0u);
    for (const uint32_t userId : {0u, ownId}) {
        SCOPED_TRACE(userId);
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
        Outcomes();
        world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 1s);
        Lose();
        sim::Settle();
        EXPECT_EQ(qvo_conf_attendee_handsup(userId, 0), 0);
        OutcomesAfter(3s);
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 0u);
    }
}

TEST_P(Rejoining, IsOfferedAfterACrashAtAnyTimeInAMeeting) {
    qvo_conf_leave_conf();
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    Enter();
    EXPECT_EQ(Offered(), "123");
    OutcomesAfter(10min);
    EXPECT_EQ(Offered(), "123");
    WhileAway([] { EXPECT_EQ(Offered(), "123"); });  // he may restart it rather than wait
    conf->PutOutOfMediaRoom(3);                      // which ends it for good
    Outcomes();
    EXPECT_EQ(Offered(), "");
}

TEST_F(BrokenMeeting, IsStillOfferedAfterACrashWhenTheApplicationAsksBeforeTheLogin) {
    qvo_conf_leave_conf();
    Outcomes();
    const commonutil::QvoConfigCache record[] = {
        {tables::kPublicConfParamConfUuid, "uuid"},
        {tables::kPublicConfParamConfId, "7"},
        {tables::kPublicConfParamPid, "p1"},
        {tables::kPublicConfParamTime, std::to_string(VESK_GetSystemTime())},
        {tables::kPublicConfParamUuid, ClientAccount().userId},
    };
    commonutil::CommonUtilPrivateManager::getInst().BatchAddConfigCache(record, std::size(record));
    OnLogic([] { GetConfFactory()->CheckStartRejoinAbnormityLeavedConf(nullptr); });
    ClientLogin login;
    login.LogIn();
    Outcomes();
    EXPECT_EQ(Offered(), "7");
}

/// The client's login may ask as well as the application, and somebody else may have logged in by the answer.
TEST_P(Rejoining, IsOfferedOnceAfterACrash) {
    qvo_conf_leave_conf();
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    sim::Conference left = world.AddConference({.id = "7", .password = "135", .engine = GetParam()});
    EXPECT_EQ(Join("7", "135"), SDKERR_SUCCESS);
    Outcomes();
    left.Join({.name = "Harry", .role = sim::Role::Host})
        .MakeHost(left.User());  // hosts have no other password
    OutcomesAfter(20s);
    auto& kept = commonutil::CommonUtilPrivateManager::getInst();
    std::vector<commonutil::QvoConfigCache> record;
    for (const char* key :
         {tables::kPublicConfParamConfUuid, tables::kPublicConfParamConfId, tables::kPublicConfParamConfPwd,
          tables::kPublicConfParamPid, tables::kPublicConfParamTime, tables::kPublicConfParamUuid}) {
        std::string value;
        EXPECT_TRUE(kept.queryConfigInfoByKey(key, value));
        record.push_back({key, value});
    }
    qvo_conf_leave_conf();
    Outcomes();

    for (const bool isNextAccount : {false, true}) {
        EXPECT_EQ(kept.BatchAddConfigCache(record.data(), static_cast<uint32_t>(record.size())), 0);
        for (int i = 0; i < 2; ++i) {
            world.LoseNext("participant_in_conf");
            const QVOSDK::tagQvoCheckInfo user{};
            OnLogic([&] { GetConfFactory()->CheckStartRejoinAbnormityLeavedConf(&user); });
        }
        if (isNextAccount) login.LogOut();
        sim::Settle();
        application.Heard();
        for (int i = 0; i < 2; ++i) {
            const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT answer{.isInConf = 1, .confId = "7"};
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT, 0, 0, answer);
        }
        sim::Settle();
        EXPECT_EQ(application.Heard().size(), isNextAccount ? 0u : 1u);
        EXPECT_STREQ(application.Last<QVOSDK::tagAbnormalLeaveMeetingInfo>().message, "135");
    }
}

/// The line was broken when the user opened his microphone: everybody hears him, and should see it.
TEST_P(Rejoining, IsNotNeededToTellTheDevicesAgain) {
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    Outcomes();
    world.LoseNext("ind_dev_status");
    world.RefuseNext("ind_dev_status", 7);
    world.RefuseNext("notice_camera_state", 7);
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    qvo_media_set_video_switch(0);
    OutcomesAfter(40s);
    EXPECT_FALSE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

TEST_P(Rejoining, IsNotForThoseWhoHaveJustBegunToJoin) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("join_conf", 3s);
    Enter();
    OnLogic([] {
        MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs({.msgId = CONFCTRL_E_EVT_HEART_HANGUP});
    });
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
}

/// Nobody else would ever ask for them, nor for what is shared, also when the application has had a list
/// sent.
TEST_P(Rejoining, BringsTheAttendeesWhenTheServersHaveForgottenThem) {
    for (const bool isListAsked : {false, true}) {
        qvo_conf_leave_conf();
        Outcomes();
        world.LoseNext("report_joinconf");
        Enter();
        application.Heard();
        world.ClearCalls();
        if (isListAsked) OnLogic([] { return ConfSDKInterfaceImpl::SubscribeConfNotifys(1, 1); });
        OutcomesAfter(10s);
        EXPECT_EQ(OnLogic([] { return CallbackToQvosdkHelper::GetAttendeeList()->size(); }), 2u);
        EXPECT_EQ(world.Calls("oko_conf_join").size(), 1u);
    }
}

// ---- At the door ----

class WaitingRoom : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    WaitingRoom() : BrokenMeeting({.engine = GetParam()}) {
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
        EXPECT_TRUE(conf->User().IsWaiting());
    }
};
INSTANTIATE_TEST_SUITE_P(, WaitingRoom, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

TEST_P(WaitingRoom, IsLeftWithTheMicrophoneClosedThere) {
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    anna->LetIn(conf->User());
    Outcomes();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_TRUE(IsMuted());
}

TEST_P(WaitingRoom, IsLeftWithTheCameraClosedWhileNobodyLooksAtTheApplication) {
    SdkPrivateCallConfManager::SwitchToBackground();
    anna->LetIn(conf->User());
    OutcomesAfter(20s);
    SdkPrivateCallConfManager::SwitchToForeground();
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(HasCamera());
    EXPECT_FALSE(GetDevices().m_camDetail.IsOpen());
}

/// He was inside before, and has not crashed.
TEST_P(WaitingRoom, IsNotOfferedToComeBackToWhoIsRefusedThere) {
    qvo_conf_leave_conf();
    Outcomes();
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid("123", "", &devices);
    Outcomes();
    EXPECT_EQ(Offered(), "123");
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    world.FailNext("join_conf", 7);
    anna->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre(testing::StartsWith("OnConfEndedNotify")));
    EXPECT_EQ(Offered(), "");
}

/// The host is faster than the answer to the join.
TEST_P(WaitingRoom, IsLeftAtOnceByWhoIsLetInBeforeHeKnowsThatHeWaits) {
    qvo_conf_leave_conf();
    Outcomes();
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    world.DelayNext("join_conf", 3s);
    Join("123");
    sim::Settle();
    ASSERT_TRUE(conf->User().IsWaiting());
    anna->LetIn(conf->User());
    OutcomesAfter(3s);
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(WaitingRoom, KeepsWhatTheUserWants) {
    const auto comeBack = [&] {
        world.ClearCalls();
        anna->LetIn(conf->User());
        Outcomes();
        EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
        EXPECT_TRUE(world.LastCall("open_subtitle"));
    };
    EXPECT_EQ(WatchAnna(), 0);  // at the door
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    comeBack();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    comeBack();
}

TEST_P(WaitingRoom, HasAPlaceForHimAlsoWhenTheServersHaveForgottenHim) {
    oko_confctrl_open_waiting_room(anna->Handle(), 1);
    Outcomes();
    sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(*conf);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    ASSERT_TRUE(conf->User().IsWaiting());
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(WaitingRoom, DoesNotSilenceTheConferenceBehindIt) {
    anna->LetIn(conf->User());
    Outcomes();
    const std::string operation =
        GetParam() == sim::MediaEngine::Nmx ? "MuteAllRemoteAudio" : "muteAllRemoteAudio";
    ASSERT_TRUE(world.LastCall(operation));
    EXPECT_THAT(world.LastCall(operation)->args, ElementsAre("0"));
}

// ---- The break of a webinar ----

class WebinarBreak : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    WebinarBreak() : JoiningUser(true) {}
};
INSTANTIATE_TEST_SUITE_P(, WebinarBreak, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

TEST_P(WebinarBreak, EndsAlsoForThoseWhoCameInIt) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Join("5");
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnJoinStatusChanged 2", "OnConfIsPausedChanged 1"}));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnJoinStatusChanged 0", "OnConfIsPausedChanged 0"}));
}

/// Who speaks there thinks that nobody watches.
TEST_P(WebinarBreak, ShowsNobodyWhatIsAskedForInIt) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    const sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Join("5");
    Outcomes();
    world.ClearCalls();
    const int result = OnLogic([&] {
        std::vector<QVOSDK::tagGeneralWatchItemParam> watches{
            {.userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(anna.RtcUserId()),
             .render = 5,
             .watchType = QVOSDK::WATCH_NORMAL}};
        return ConfSDKInterfaceImpl::GeneralWatch(watches);
    });
    EXPECT_EQ(result, 0);
    Outcomes();
    EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    Outcomes();
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
}

TEST_P(WebinarBreak, HidesWhoWasSeenBefore) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    const sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("5");
    Outcomes();
    const auto watch = [&](bool isWanted) {
        return OnLogic([&] {
            std::vector<QVOSDK::tagGeneralWatchItemParam> watches;
            if (isWanted) {
                watches.push_back(
                    {.userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(anna.RtcUserId()),
                     .render = 5,
                     .watchType = QVOSDK::WATCH_NORMAL});
            }
            return ConfSDKInterfaceImpl::GeneralWatch(watches);
        });
    };
    const std::string hide =
        GetParam() == sim::MediaEngine::Nmx ? "muteAllRemoteVideo" : "pullAllRemoteVideo";
    EXPECT_EQ(watch(true), 0);
    world.ClearCalls();
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Outcomes();
    EXPECT_TRUE(world.LastCall(hide));
    world.ClearCalls();
    EXPECT_EQ(watch(false), 0);
    EXPECT_TRUE(world.LastCall(hide));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    Outcomes();
    EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
}

TEST_P(WebinarBreak, IsToldToWhoIsMovedToTheAudienceInIt) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("5", "member-5");
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    sim::Settle();
    application.Heard();
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnJoinStatusChanged 2"));
}

// ---- The media room alone ----

class RoomRejoining : public BrokenMeeting {
protected:
    explicit RoomRejoining(const sim::ConferenceInfo& info = {}) : BrokenMeeting(info) {}
    template <class F>
    void WhileOut(F deed) {
        world.DelayNext("joinRoom", 3s);
        conf->RejoinMedia(1);
        sim::Settle();
        deed();
    }
};

/// The first list may come while the engine changes rooms.
TEST_F(RoomRejoining, HidesNoConferenceFromWhoHasJustJoined) {
    qvo_conf_leave_conf();
    Outcomes();
    world.LoseNext("report_joinconf");
    Enter();
    sim::ClearTelemetry();
    const auto told = [] { return sim::UserTracks("ut_event_sdk_join_conf_remote").size(); };
    WhileOut([&] {
        EXPECT_EQ(told(), 0u);
        const uint32_t handle = OnLogic([] { return GetConfFactory()->GetConfHandle(); });
        tagCONFCTRL_S_PARTICIPANT self = conf->User().Record();
        tagCONFCTRL_S_CONF_STATUS list{};
        list.participantCount = 1;
        list.participants = &self;
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, handle, 0, list);
        sim::Settle();
    });
    EXPECT_EQ(told(), 1u);
}

TEST_F(RoomRejoining, EndsInTheWaitingRoom) {
    WhileOut([&] { anna->MoveToWaitingRoom(conf->User()); });
    OutcomesAfter(3s);
    anna->LetIn(conf->User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_F(RoomRejoining, LetsTheVoiceAssistantListenAgainAfterTheDoor) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::intelligentVoiceAssistantState, 1);
    Outcomes();
    world.ClearCalls();
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    anna->LetIn(conf->User());
    Outcomes();
    EXPECT_EQ(world.Calls("registerSpecifyNodesVqeObserver").size(), 2u);  // off, and on again
}

TEST_F(RoomRejoining, GoesOnWithTheWholeConferenceWhenTheRoomIsRefusedAtOnce) {
    world.RefuseNext("joinRoom", 7);
    conf->RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The join has an outcome of its own, in whichever room.
TEST_F(RoomRejoining, IsPartOfAJoinThatIsUnderWay) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("joinRoom", 3s);
    Enter();
    conf->RejoinMedia(1);
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The list that would close it comes later.
TEST_F(RoomRejoining, OfAJoinOpensNoMicrophoneWhereEverybodyComesInMuted) {
    qvo_conf_leave_conf();
    Outcomes();
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isAutoMute, 1);
    world.DelayNext("server_state_detect", 3s);
    world.DelayNext("report_joinconf", 3s);
    Enter();
    conf->RejoinMedia(1);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_FALSE(OnLogic([] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); }));
}

/// The engine's word of the first attempt has crossed its end, and no server answers for the next one at
/// first.
TEST_F(RoomRejoining, OfAJoinIsNotDoneBeforeTheEngineIsAskedAgain) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("joinRoom", 60s);
    Enter();
    world.FailNext("server_state_detect", 7);
    conf->RejoinMedia(1);
    sim::Settle();
    world.ClearCalls();
    GetNMXNotifyAdaptor().onJoinRoomSuccessEx(OnLogic(&NMXAdaptor::RtcGetJoinRoomId).c_str(), {});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(world.Calls("joinRoom"), testing::SizeIs(1));
}

class SharingOverTheEngine : public RoomRejoining {
protected:
    SharingOverTheEngine() : RoomRejoining({.sharesOverEngine = true}) {
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        EXPECT_TRUE(IsSharing());
    }
};

TEST_F(SharingOverTheEngine, IsOverWhenItIsStoppedOrForbiddenMeanwhile) {
    WhileOut([] {});
    OutcomesAfter(3s);
    EXPECT_TRUE(IsSharing());
    WhileOut([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(3s);
    EXPECT_FALSE(IsSharing());
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_TRUE(IsSharing());
    WhileOut([&] { anna->SwitchRole(conf->User(), sim::Role::Audience); });
    OutcomesAfter(3s);
    EXPECT_FALSE(IsSharing());
}

TEST_F(SharingOverTheEngine, GoesOnWithTheWholeConferenceIfItIsStillWanted) {
    WhileAway([] {});
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
    WhileAway([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(5s);
    EXPECT_FALSE(IsSharing());
}

class HearingGerman : public RoomRejoining {
protected:
    HearingGerman() : RoomRejoining({.interpretation = {"German", "French"}}) {
        EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
        sim::Settle();
        application.Heard();
    }
    static int Choose(uint32_t channel) {
        tagQvoLanguageChannelParam language{0, channel, 1, 0, 0};
        return qvo_conf_set_language_channel(&language);
    }
};

TEST_F(HearingGerman, GoesOnAfterABreakAndTheDoor) {
    const auto heard = [&] {
        Outcomes();
        return conf->User().Record().listenChannel;
    };
    WhileAway([] {});
    EXPECT_EQ(heard(), 2u);
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    anna->LetIn(conf->User());
    EXPECT_EQ(heard(), 2u);
    WhileAway([] { EXPECT_EQ(Choose(1), SDKERR_SUCCESS); });
    EXPECT_NE(heard(), 2u);
}

TEST_F(HearingGerman, CanBeChosenAgainWhenTheRoomStaysShut) {
    struct Fault {
        std::function<void()> happen;
        std::chrono::seconds noticedAfter;
    };
    const Fault kFaults[] = {
        {[&] { world.LoseNext("refresh_rtc_signature"); }, 30s},
        {[&] { world.FailNext("refresh_rtc_signature", 7); }, 0s},
    };
    for (const auto& [happen, noticedAfter] : kFaults) {
        happen();
        conf->RejoinMedia(1);
        OutcomesAfter(noticedAfter);
        EXPECT_EQ(conf->User().Record().listenChannel, 1u) << "he hears the original meanwhile";
        EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
        sim::Settle();
    }
}

/// The engine lets nobody into a language before he is in the conference's own room.
TEST_F(HearingGerman, ChangesToWhatWasChosenBeforeTheMediaRoomIsJoined) {
    constexpr uint32_t kFrench = 3;
    world.DelayNext("server_state_detect", 1s);
    Lose();
    Outcomes();
    EXPECT_EQ(Choose(kFrench), SDKERR_SUCCESS);
    OutcomesAfter(2s);
    EXPECT_EQ(conf->User().Record().listenChannel, kFrench);
}

/// He has heard it all the time.
TEST_F(HearingGerman, GoesOnWhenAnotherLanguageWasRefusedBefore) {
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("set_language_channel", 7); },
        [&] { world.RefuseNext("set_language_channel", 7); },
    };
    for (const auto& refuse : kRefusals) {
        refuse();
        Choose(3);
        sim::Settle();
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
        WhileAway([] {});
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

TEST_F(HearingGerman, GoesOnForWhomTheServersDoNotLetInterpret) {
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.FailNext("interpreter_confirm", 7);
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
    sim::Settle();
    WhileAway([] {});
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// His answer was lost with the connection, and he hears of that.
TEST_F(HearingGerman, GoesOnForWhoAcceptsToInterpretInABreak) {
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.BreakSignalling();
    world.BreakMedia();
    OutcomesAfter(20s);
    application.Heard();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
    std::vector<std::string> heard;
    const auto wait = [&] {
        for (int i = 0; i < 60; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
            std::ranges::move(application.Heard(), std::back_inserter(heard));
        }
    };
    wait();
    world.HealSignalling();
    world.HealMedia();
    wait();
    EXPECT_EQ(std::ranges::count_if(
                  heard, [](const auto& one) { return one.starts_with("OnInterpreterConfirmResult "); }),
              1);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

TEST_F(HearingGerman, GoesOnWhenTheEngineHasLeftTheRoomByItself) {
    using namespace sorvik::nmx;
    world.ClearCalls();
    world.RefuseNext("leaveRoomById", 1);
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED, SRTC_CONN_REASON_SIGNATURE_EXPIRED,
                                    "");
    });
    sim::Settle();
    const auto join = world.LastCall("joinRoom");
    ASSERT_TRUE(join);
    EXPECT_EQ(join->args[0], "room-123-2");
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS) << "nothing is awaited any more";
}

/// The first relay cannot be reached from where he is.
TEST_F(HearingGerman, GoesOnOverTheRelayThatAnswers) {
    using namespace sorvik::nmx;
    qvo_conf_leave_conf();
    for (const char* address : {"relay1.qvo.example", "192.0.2.21", "192.0.2.22"})
        world.SetReachable(address, false);
    Outcomes();
    Enter();
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    const std::function<void()> kChanges[] = {
        [] {
            sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
                events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED,
                                            SRTC_CONN_REASON_SIGNATURE_EXPIRED, "");
            });
        },
        [&] { conf->RejoinMedia(1); },
    };
    for (const auto& change : kChanges) {
        change();
        OutcomesAfter(1s);
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

/// He would be led back into the language before.
TEST_F(HearingGerman, IsNotChangedBeforeTheEngineHasLeftItsRoom) {
    EXPECT_EQ(OnLogic([] {
                  LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
                  return Choose(1);
              }),
              SDKERR_LANGUAGE_CHANNEL_PENDING);
    sim::Settle();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
}

/// Nobody is to think that he hears it.
TEST_F(HearingGerman, IsOverForWhomTheEngineRefusesItsRoomAtOnce) {
    world.RefuseNext("joinRoom", 7);
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 900000007")));
    EXPECT_EQ(conf->User().Record().listenChannel, 1u);
}

/// The answer to his last change comes first.
TEST_F(HearingGerman, IsOverForWhoGoesBackWhileItsSignatureIsRenewed) {
    using namespace sorvik::nmx;
    world.DelayNext("refresh_rtc_signature", 2s);
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED, SRTC_CONN_REASON_SIGNATURE_EXPIRED,
                                    "");
    });
    sim::Settle();
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO original{};
    CopyText(original.speakRoom.roomId, "123_floor");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0, original);
    sim::Settle();
    world.ClearCalls();
    OutcomesAfter(2s);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

/// The servers take note of one change when the next has been made already.
TEST_F(HearingGerman, IsOverForWhoGoesBackAlsoWhenTheServersAreSlow) {
    world.DelayNext("report_join_lan_channel_notify", 1s);
    for (const uint32_t heard : {1, 2}) {
        EXPECT_EQ(Choose(heard), SDKERR_SUCCESS);
        sim::Settle();
    }
    OutcomesAfter(1s);
    world.ClearCalls();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    const auto leave = world.LastCall("leaveRoomById");
    ASSERT_TRUE(leave);
    EXPECT_EQ(leave->args[0], "room-123-2");
}

/// The servers take the original sound's number for the conference's own room, and send him there once more.
TEST_F(HearingGerman, IsFoundAgainAlsoByWhoHasJustChosenIt) {
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    world.DelayNext("joinRoom", 3s);
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    world.FailNext("refresh_rtc_signature", 7);  // or they would do so for ever
    conf->RejoinMedia(1);
    sim::Settle();
    const auto question = world.LastCall("refresh_rtc_signature");
    ASSERT_TRUE(question);
    EXPECT_EQ(question->args[2], "2");
}

/// The conference's room has moved, so the language's server has to be looked for.
TEST_F(HearingGerman, IsOverForWhoGoesBackBeforeItsServerIsFound) {
    conf->RejoinMedia(1);
    sim::Settle();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    world.ClearCalls();
    world.DelayNext("server_state_detect", 3s);
    for (const uint32_t heard : {2, 1}) {
        EXPECT_EQ(Choose(heard), SDKERR_SUCCESS);
        sim::Settle();
    }
    OutcomesAfter(3s);
    EXPECT_FALSE(world.Calls("server_state_detect").empty());
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

class Interpreting : public RoomRejoining {
protected:
    Interpreting() : RoomRejoining({.interpretation = {"German", "French"}}) {
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        Confirm();
    }
    static void Confirm() {
        EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
        sim::Settle();
    }
    void LoseTheTask() {
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
        sim::Settle();
    }
    void BeAskedAgain() {
        LoseTheTask();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
    }
    /// He speaks German, until he turns round.
    static int Hear(uint32_t channel, uint32_t spoken = 2) {
        tagQvoLanguageChannelParam channels{1, channel, spoken, 0, 0};
        const int result = qvo_conf_set_language_channel(&channels);
        sim::Settle();
        return result;
    }
    std::vector<std::string> RoomsWhenHeConfirmsAndHears(uint32_t channel) {
        world.ClearCalls();
        Confirm();
        EXPECT_EQ(Hear(channel), SDKERR_SUCCESS);
        std::vector<std::string> joined;
        for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
        return joined;
    }
    void ExpectTheTaskToEndWithHisRooms() {
        application.Heard();
        world.FailNext("refresh_rtc_signature", 7);
        conf->RejoinMedia(1);
        sim::Settle();
        EXPECT_THAT(application.Heard(),
                    Contains(testing::StartsWith("OnInterpreterConfirmResult 411000038")));
        EXPECT_FALSE(conf->User().Record().hasConfirm);
    }
    /// The languages that the library asks for by itself.
    tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM ChoiceAfterABreak() {
        world.ClearCalls();
        ComeBackAmongOthers([&] {
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 1);
        });
        const std::optional<sim::Call> choice = world.LastCall("set_language_channel");
        EXPECT_TRUE(choice);
        return choice ? choice->As<tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM>()
                      : tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM{};
    }
};

TEST_F(Interpreting, GoesOnForWhoHearsTheOriginalSound) {
    for (const uint32_t heard : {3, 1}) EXPECT_EQ(Hear(heard), SDKERR_SUCCESS);
    conf->RejoinMedia(1);
    sim::Settle();
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    OutcomesAfter(60s);
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The room that he hears may be the one that he keeps for turning round, or his own.
TEST_F(Interpreting, GoesOnWhicheverLanguageHeHears) {
    for (const uint32_t heard : {3, 2}) {
        for (const uint32_t channel : {1u, heard}) EXPECT_EQ(Hear(channel), SDKERR_SUCCESS);
        world.ClearCalls();
        conf->RejoinMedia(1);
        OutcomesAfter(60s);
        std::vector<std::string> rooms;
        for (const sim::Call& join : world.Calls("joinRoom")) rooms.push_back(join.args[0]);
        EXPECT_THAT(rooms, testing::IsSupersetOf({"room-123-2", "room-123-3"}));
        EXPECT_EQ(std::ranges::count(rooms, "room-123-3"), 1);
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The servers take no note of that before the connection is lost. He is given his languages when he is back.
TEST_F(Interpreting, TurnsRoundInABreakAsHeIsTold) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    std::vector<std::string> results;
    const auto wait = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
            std::ranges::copy_if(application.Heard(), std::back_inserter(results), [](const auto& one) {
                return one.starts_with("OnSetLanguageChannelResult ");
            });
        }
    };
    world.BreakSignalling();
    world.BreakMedia();
    wait(15);
    results.clear();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    wait(60);
    world.HealSignalling();
    world.HealMedia();
    wait(60);
    EXPECT_EQ(conf->User().Record().speakChannel, 3u);
    EXPECT_THAT(results, ElementsAre(testing::StartsWith("OnSetLanguageChannelResult 0 ")));
}

TEST_F(Interpreting, GoesOnAfterABreak) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    EXPECT_TRUE(ChoiceAfterABreak().isInterpreter);
}

TEST_F(Interpreting, GoesOnIntoTheLanguageThatTheServersHaveLeftHim) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.LoseNext("report_join_lan_channel_notify");
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    const tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT refused{.result = 7};
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, 1, refused);
    sim::Settle();
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// The servers' note of his first rooms is still to come, or lost, or they lead him into one of them twice.
TEST_F(Interpreting, GoesOnWhenHisMediaServerChangesAtOnce) {
    const std::function<void()> kFaults[] = {
        [&] { world.LoseNext("report_join_lan_channel_notify"); },
        [&] {
            for (int room = 0; room < 2; ++room) world.DelayNext("joinRoom", 1s);
        },
        [&] {
            world.RepeatNext("refresh_rtc_signature", 1s);
            world.DelayNext("refresh_rtc_signature", 2s);
        },
    };
    for (const auto& happen : kFaults) {
        BeAskedAgain();
        happen();
        Confirm();
        conf->RejoinMedia(1);
        OutcomesAfter(3s);
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The servers have named his new rooms when he was out of the old ones.
TEST_F(Interpreting, TurnsRoundAlsoWhenHisMediaServerChangesMeanwhile) {
    world.ClearCalls();
    OnLogic([] {
        tagQvoLanguageChannelParam french{1, 1, 3, 1, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
        LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
    });
    sim::Settle();
    std::map<std::string, std::string> roles;
    for (const sim::Call& call : world.Calls()) {
        if (call.operation == "joinRoom") roles[call.args[0]] = call.args[2];
        if (call.operation == "setRoomUserRole") roles[call.args[0]] = call.args[1];
    }
    EXPECT_EQ(roles["room-123-3"], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER));
    EXPECT_EQ(roles["room-123-2"], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SILENT));
    EXPECT_EQ(conf->User().Record().speakChannel, 3u);
}

/// He was told that it has failed.
TEST_F(Interpreting, DoesNotTurnRoundLaterWhenOneOfHisRoomsHasStayedShut) {
    world.DelayNext("set_language_channel", 1s);
    tagQvoLanguageChannelParam french{1, 1, 3, 1, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
    world.DelayNext("refresh_rtc_signature", 2s);
    world.LoseNext("refresh_rtc_signature");
    world.RefuseNext("set_language_channel", 7);  // an interpreter cannot just listen
    conf->RejoinMedia(1);
    for (const auto time : {1s, 1s, 30s}) OutcomesAfter(time);
    world.ClearCalls();
    conf->RejoinMedia(1);
    OutcomesAfter(3s);
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty()) << "nobody would hear him";
}

/// He would hear the language from before, whatever he chooses.
TEST_F(Interpreting, BeginsAlsoForWhoIsOnHisWayBackIntoALanguage) {
    LoseTheTask();
    tagQvoLanguageChannelParam french{0, 3, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
    sim::Settle();
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.DelayNext("refresh_rtc_signature", 1s);
    conf->RejoinMedia(1);
    sim::Settle();
    Confirm();
    world.ClearCalls();
    OutcomesAfter(1s);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

/// The engine's word of his last language crosses his beginning, and nobody would hear him.
TEST_F(Interpreting, GoesOnForWhomTheEngineHasJustLedIntoALanguage) {
    using namespace sorvik::nmx;
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        SRTCJoinSucParam joined{};
        joined.role = SRTC_ROLE_LANGUAGE_LISTENER;
        events.onJoinRoomSuccessEx("room-123-3", joined);
    });
    sim::Settle();
    EXPECT_EQ(conf->User().Record().speakChannel, 2u);
}

/// He was told that he still speaks German.
TEST_F(Interpreting, GoesOnIntoTheSameLanguageWhenTheEngineHasRefusedTheOther) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.RefuseNext("setRoomUserRole", 7);
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// Before he has turned round there is nothing to take back.
TEST_F(Interpreting, BeginsInTheLanguageOfHisTaskAlsoWhenTheServersDoNotNoteIt) {
    BeAskedAgain();
    world.ClearCalls();
    world.FailNext("report_join_lan_channel_notify", 7);
    Confirm();
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty());
}

/// The answer to his last change is about rooms that he has left by then.
TEST_F(Interpreting, LetsWhoHasJustTurnedRoundListenWhenItIsOver) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.DelayNext("report_join_lan_channel_notify", 1s);
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    LoseTheTask();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 411000038")));
    tagQvoLanguageChannelParam german{0, 2, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    OutcomesAfter(1s);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// Whoever chose his language would hear nothing.
TEST_F(Interpreting, IsOverWithHisRoomsAlsoForWhoHasTurnedRound) {
    for (const uint32_t spoken : {2, 3}) EXPECT_EQ(Hear(1, spoken), SDKERR_SUCCESS);
    ExpectTheTaskToEndWithHisRooms();
}

/// The servers say only of the first rooms that he has just confirmed.
TEST_F(Interpreting, IsOverWithHisRoomsAlsoForWhoHasChosenAnotherLanguageSince) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0,
                            tagCONFCTRL_S_LANGUAGE_ROOM_INFO{});
    sim::Settle();
    ExpectTheTaskToEndWithHisRooms();
}

/// The servers' note of what he has listened to comes when he interprets into that.
TEST_F(Interpreting, CanBeHeardByHimselfAlsoWhereHeHasJustListened) {
    LoseTheTask();
    world.DelayNext("report_join_lan_channel_notify", 1s);
    tagQvoLanguageChannelParam german{0, 2, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    sim::Settle();
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    Confirm();
    OutcomesAfter(1s);
    EXPECT_EQ(Hear(2), SDKERR_SUCCESS);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// The servers have not taken note of his last change yet.
TEST_F(Interpreting, BeginsInBothRoomsAlsoWhereHeHasJustListened) {
    LoseTheTask();
    for (const uint32_t heard : {3, 2}) {
        if (heard == 2) world.DelayNext("report_join_lan_channel_notify", 2s);
        tagQvoLanguageChannelParam channels{0, heard, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), SDKERR_SUCCESS);
        sim::Settle();
    }
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(1), testing::UnorderedElementsAre("room-123-2", "room-123-3"));
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The servers take note of his rooms when he has lost the task already.
TEST_F(Interpreting, BeginsAnewForWhoLosesTheTaskForAMoment) {
    world.DelayNext("report_join_lan_channel_notify", 3s);
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    OutcomesAfter(3s);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(3), Contains("room-123-2"));
}

/// The servers' word of his rooms has crossed the host's.
TEST_F(Interpreting, BeginsInBothRoomsAlsoWhenTheyWereNamedAtTheDoor) {
    anna->MoveToWaitingRoom(conf->User());
    sim::Settle();
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms{.speakChannel = 2, .silentChannel = 3, .isConfirmedByClient = 1};
    CopyText(rooms.speakRoom.roomId, "room-123-2");
    CopyText(rooms.silentRoom.roomId, "room-123-3");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0, rooms);
    sim::Settle();
    world.ClearCalls();
    anna->LetIn(conf->User());
    Outcomes();
    std::vector<std::string> joined;
    for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
    EXPECT_THAT(joined, testing::IsSupersetOf({"room-123-2", "room-123-3"}));
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The engine's word that he is in the other one crosses his leaving it.
TEST_F(Interpreting, BeginsAnewAfterOneOfHisRoomsWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(3), Contains("room-123-2"));
}

/// No list has said yet that he interprets.
TEST_F(Interpreting, GoesOnWhenHisMediaServerChangesRightAfterABreak) {
    world.ClearCalls();
    world.DelayNext("report_joinconf", 1s);
    Lose();
    sim::Settle();
    conf->RejoinMedia(1);
    OutcomesAfter(3s);
    std::vector<std::string> joined;
    for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
    EXPECT_EQ(std::ranges::count(joined, "room-123-2"), 2) << "before the change and after it";
}

/// The engine is slow with the other one.
TEST_F(Interpreting, IsOverInBothRoomsWhenOneWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    world.DelayNext("joinRoom", 2s);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    world.ClearCalls();
    OutcomesAfter(2s);
    const std::optional<sim::Call> leaving = world.LastCall("leaveRoomById");
    ASSERT_TRUE(leaving) << "else he would be heard there";
    EXPECT_EQ(leaving->args[0], "room-123-2");
}

/// The conference's room has moved, so the languages' servers have to be looked for.
TEST_F(Interpreting, IsOverInBothRoomsWhenOneServerCannotBeLookedFor) {
    BeAskedAgain();
    conf->RejoinMedia(1);
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUBLIC_MEDIA_RESULT_NOTIFY, 1, 0);
    sim::Settle();
    world.ClearCalls();
    world.RefuseNext("server_state_detect", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty()) << "else he would be heard there";
    EXPECT_EQ(RoomsWhenHeConfirmsAndHears(1).size(), 2u);
}

/// Else he would be silent in both.
TEST_F(Interpreting, IsHeardInTheLanguageThatHeTurnsToBeforeItsServerIsFound) {
    BeAskedAgain();
    conf->RejoinMedia(1);
    sim::Settle();
    world.DelayNext("server_state_detect", 1s);
    Confirm();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    world.ClearCalls();
    OutcomesAfter(1s);
    const std::optional<sim::Call> join = world.LastCall("joinRoom");
    ASSERT_TRUE(join);
    EXPECT_THAT(join->args,
                ElementsAre("room-123-3", _, std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER)));
}

/// He has begun anew since, and is in other rooms.
TEST_F(Interpreting, GoesOnWhenTheEngineRefusesARoomThatHeHasLeft) {
    using namespace sorvik::nmx;
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    application.Heard();
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onJoinRoomFailure("room-123-9", SRTC_ROLE_LANGUAGE_SPEAKER, 7, "");
    });
    sim::Settle();
    EXPECT_TRUE(conf->User().Record().hasConfirm);
    EXPECT_THAT(application.Heard(), IsEmpty());
}

TEST_F(Interpreting, NeedsNoServerForTurningRoundAlsoWhenTheyNameTheMainRoom) {
    BeAskedAgain();
    world.LoseNext("report_join_lan_channel_notify");
    Confirm();
    tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT rooms{.firstChannel = 1, .secondChannel = 2};
    CopyText(rooms.firstRoomId, "123_floor");
    CopyText(rooms.secondRoomId, "room-123-2");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, 1, rooms);
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    EXPECT_THAT(world.Calls("set_language_channel"), IsEmpty());
}

/// Else he could neither interpret nor confirm again.
TEST_F(Interpreting, IsGivenBackWithTheNextFailureWhenThatWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    for (const int code : {0, 7}) world.RefuseNext("interpreter_confirm", code);
    Confirm();
    EXPECT_TRUE(conf->User().Record().hasConfirm);
    GetNMXNotifyAdaptor().onJoinRoomFailure("his other room", {}, 7, "");
    sim::Settle();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
}

/// The servers answer his confirmation when he has lost the task already.
TEST_F(Interpreting, IsNoSuccessAfterItWasGivenBack) {
    BeAskedAgain();
    world.DelayNext("interpreter_confirm", 2s);
    for (int room = 0; room < 2; ++room) world.FailNext("joinRoom", 7);
    Confirm();
    EXPECT_THAT(application.Heard(), Contains("OnInterpreterConfirmResult 7 "));
    sim::Clock::Advance(2s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(Contains("OnInterpreterConfirmResult 0 ")));
    Confirm();
    EXPECT_THAT(application.Heard(), Contains("OnInterpreterConfirmResult 0 "));
}

TEST_F(Interpreting, IsGivenBackByWhoCannotGetIntoHisRooms) {
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("joinRoom", 7); },
        [&] { world.RefuseNext("joinRoom", 7); },
    };
    for (const auto& refuse : kRefusals) {
        BeAskedAgain();
        application.Heard();
        for (int room = 0; room < 2; ++room) refuse();
        Confirm();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const auto& one) { return !one.starts_with("OnInterpreterConfirmResult"); });
        ASSERT_FALSE(heard.empty());
        EXPECT_FALSE(heard.back().starts_with("OnInterpreterConfirmResult 0"));
        EXPECT_FALSE(conf->User().Record().hasConfirm);
    }
}

}  // namespace
