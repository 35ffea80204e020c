// The library rejoins after a break: with what the user wants by then, and with no more than the user may do.

#include <functional>
#include <set>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/broken_meeting.h"
#include "login/client_login.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/aux_messages.h"
#include "nmx_sdk/video.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/events.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/capi/data.h"
#include "qvo/capi/display.h"
#include "qvo/capi/media.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/quality_records.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/data_conf.h"
#include "sim/nmx.h"
#include "sim/notices.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "support/own_voice.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"
#include "util/UserDisk.h"

namespace {

const std::string kOver = "OnConfEndedNotify 0";

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class Rejoining : public BrokenMeeting, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    Rejoining() : BrokenMeeting({.engine = GetParam()}) {}
    void Pass(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) OutcomesAfter(1s);
    }
    /// The servers send a list with this participant.
    static void ListWithoutUuid(const sim::Conference& where, const sim::Participant& who) {
        tagCONFCTRL_S_CONF_STATUS list{.participantCount = 1};
        CopyText(list.confId, where.Id());
        list.participants = sim::NewInner<tagCONFCTRL_S_PARTICIPANT>(1);
        *list.participants = who.Record();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, ConfHandle(), 0, list);
    }
    /// Whether the media engine sends the camera's pictures.
    bool IsFilming() const {
        if (GetParam() == sim::MediaEngine::Rtc) return world.LastCall("pushLocalVideo")->args[0] == "1";
        return world.LastCall("muteLocalVideo")->args[0] == "0";
    }
};

ON_EACH_ENGINE(Rejoining);

TEST_P(Rejoining, RestoresTheDevicesAsTheUserWantsThem) {
    ASSERT_FALSE(IsMuted());
    ASSERT_TRUE(HasCamera());
    DuringRejoin([] {});
    EXPECT_FALSE(IsMuted());
    EXPECT_TRUE(HasCamera());

    DuringRejoin([] {
        EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
        EXPECT_EQ(qvo_media_set_video_switch(0), 0);
    });
    EXPECT_TRUE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

/// A host mutes all participants during the user's break. The user must be muted too. If a host unmutes the
/// user later, the next rejoin must not mute the user again.
TEST_P(Rejoining, MutesTheUserWhenAHostHasMutedAll) {
    DuringRejoin([&] { oko_confctrl_mute_conf(anna->Handle(), {1, 0}); });
    EXPECT_TRUE(IsMuted());
    anna->Unmute(conf->User());
    sim::Settle();
    DuringRejoin([] {});
    EXPECT_FALSE(IsMuted());
}

TEST_P(Rejoining, KeepsTheWayInWhichVideosAreDrawn) {
    const auto drawnAs = [&] {
        world.ClearCalls();
        WatchAnna();
        std::string displayType = "none";
        for (const sim::Call& call : world.Calls("setRemoteRenderParam")) displayType = call.args[1];
        for (const sim::Call& call : world.Calls("setRenderParam")) {
            const auto param = call.As<sorvik::nmx::SRTCRenderParam>();
            if (param.wndType == 0) displayType = std::to_string(param.displayType);
        }
        return displayType;
    };
    const std::string usual = drawnAs();
    const tagQvoVideoRenderInfo wanted{.displayType = 2};
    EXPECT_EQ(qvo_conf_set_video_render(&wanted), 0);
    const std::string asWanted = drawnAs();
    EXPECT_NE(asWanted, usual);
    DuringRejoin([] {});
    EXPECT_EQ(drawnAs(), asWanted);

    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    EXPECT_EQ(drawnAs(), usual) << "the setting must not hold in the next conference";
}

TEST_P(Rejoining, EndsWhenAHostRemovesTheUser) {
    world.DelayNext("join_conf", 3s);
    BreakConnection();
    Outcomes();
    anna->Remove(conf->User());
    conf->DropUser(sim::kRemovedByHost, "removed");
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(sim::kRemovedByHost)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf->User().IsPresent());
}

TEST_P(Rejoining, EndsWhenAServerMessageRemovesTheUser) {
    constexpr uint32_t kPutOut = 3;
    world.DelayNext("get_conf_authinfo", 3s);
    BreakConnection();
    Outcomes();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, 0, kPutOut);
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_LEFT_BY_SELF)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

/// The servers end the conference soon after a break. The break may be the cause, so the library tries to
/// rejoin first.
TEST_P(Rejoining, ReportsThatTheConferenceHasEnded) {
    world.BreakSignalling();
    sim::Settle();
    world.HealSignalling();
    OutcomesAfter(60s);
    conf->End();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kOver));
}

/// A host ends the conference soon after a break, and the next one begins in the same room, with the same id.
/// The first list of participants tells the library that the user is in another conference. It comes late
/// here.
TEST_P(Rejoining, LeavesTheNextConferenceInTheSameRoomUnseenAndUnheard) {
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    ASSERT_TRUE(IsSharing());
    world.BreakMedia();
    Pass(8s);
    world.HealMedia();
    Pass(6s);
    world.DelayNext("report_joinconf", 3s);
    BeginNext(GetParam());
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
    for (const bool isOpenedNow : {false, true}) {
        if (isOpenedNow) {
            EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
            EXPECT_EQ(qvo_media_set_video_switch(1), 0);
            EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        }
        EXPECT_TRUE(conf->User().IsPresent());
        EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
        EXPECT_FALSE(IsFilming());
        EXPECT_FALSE(conf->User().Record().isSharing);
    }
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre(kOver));
    EXPECT_FALSE(conf->User().IsPresent());
}

/// The first list of the next conference names no uuid, and shows the user as back. A later list names it.
TEST_P(Rejoining, LeavesTheNextConferenceWhenALaterListNamesIt) {
    world.BreakMedia();
    Pass(8s);
    world.HealMedia();
    Pass(6s);
    world.DelayNext("report_joinconf", 2s);
    BeginNext(GetParam());
    Outcomes();
    ASSERT_TRUE(conf->User().IsPresent());
    tagCONFCTRL_S_CONF_STATUS list{.updateType = 1};
    CopyText(list.confId, conf->Id());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, ConfHandle(), 0, list);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
    EXPECT_FALSE(IsFilming());
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre(kOver));
    EXPECT_FALSE(conf->User().IsPresent());
}

/// Nothing promises that a conference keeps its uuid.
TEST_P(Rejoining, IsNotNeededWhenTheUuidOfAConferenceChanges) {
    tagCONFCTRL_S_CONF_STATUS list{.updateType = 1};
    CopyText(list.confId, conf->Id());
    CopyText(list.confUuid, "another");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, ConfHandle(), 0, list);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

/// Until a list of participants comes, no participant hears or sees the user, but the application shows the
/// devices as the user wants them. If the list is very late, it shows them as closed. Then nothing may open
/// them but the user.
TEST_P(Rejoining, OpensNoDeviceThatWasShownAsClosed) {
    const auto closedWithin = [this](std::chrono::seconds time) {
        std::set<std::string> closed;
        for (; time > 0s; time -= 1s) {
            sim::Settle();
            sim::Clock::Advance(1s);
            sim::Settle();
            for (const std::string& report : application.Heard()) {
                if (report == "OnMicStateNotify 0" || report == "OnCameraStateNotify 0")
                    closed.insert(report);
            }
        }
        return closed;
    };
    world.DelayNext("report_joinconf", 9s);
    BreakConnection();
    EXPECT_THAT(closedWithin(20s), IsEmpty());
    EXPECT_TRUE(OwnVoice::IsHeardIn(*conf));
    EXPECT_TRUE(IsFilming());

    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    ASSERT_TRUE(IsSharing());
    for (int i = 0; i < 2; ++i) world.LoseNext("report_joinconf");  // so the library rejoins after 20 seconds
    BreakConnection();
    EXPECT_THAT(closedWithin(14s), IsEmpty());
    EXPECT_THAT(closedWithin(2s), ElementsAre("OnCameraStateNotify 0", "OnMicStateNotify 0"));
    Pass(20s);
    EXPECT_TRUE(OnLogic([] { return CurrentConf()->m_hasRecvPartInfo != 0; }));
    EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
    EXPECT_FALSE(IsFilming());
    EXPECT_FALSE(IsSharing());
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_TRUE(OwnVoice::IsHeardIn(*conf));
}

/// The devices were closed because no list has come. What the user opens after that opens with the list.
TEST_P(Rejoining, OpensWhatTheUserOpensBeforeAVeryLateList) {
    for (int i = 0; i < 2; ++i) world.LoseNext("report_joinconf");
    BreakConnection();
    Pass(17s);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
    Pass(kNextAttempt);
    EXPECT_TRUE(OwnVoice::IsHeardIn(*conf));
    EXPECT_TRUE(IsSharing());
    EXPECT_FALSE(IsFilming());
}

/// The servers have named a uuid before the break, and name none after it. The devices are closed, but the
/// user may open them, and the videos come back.
TEST_P(Rejoining, DoesNotWaitForeverForAUuid) {
    EXPECT_EQ(WatchAnna(), 0);
    for (const bool isMicOpen : {false, true}) {
        SCOPED_TRACE(isMicOpen);
        qvo_media_set_mic_mute(!isMicOpen, QVO_MIC_OPERATOR_SELF);
        qvo_media_set_video_switch(0);
        for (int i = 0; i < 3; ++i) world.LoseNext("report_joinconf");  // so the servers send no list
        BreakConnection();
        Outcomes();
        ListWithoutUuid(*conf, conf->User());
        world.ClearCalls();
        Pass(16s);
        EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
        EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
        EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
        sim::Settle();
        EXPECT_TRUE(OwnVoice::IsHeardIn(*conf));
    }
}

/// A user in the audience is not in the list of participants.
TEST_P(Rejoining, BringsTheVideosBackToTheAudienceWithoutAUuid) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference webinar = world.AddConference({.engine = GetParam(), .isWebinar = true});
    *anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true});
    Join(webinar.Id());
    Outcomes();
    EXPECT_EQ(WatchAnna(), 0);
    for (int i = 0; i < 3; ++i) world.LoseNext("report_joinconf");  // so the servers send no list
    BreakConnection();
    Outcomes();
    ListWithoutUuid(webinar, *anna);
    sim::Settle();
    world.ClearCalls();
    Pass(16s);
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
}

/// The connection to a breakout conference breaks before its first list, or the lists name no uuid. So no
/// list could confirm this conference, and the user need not wait for one.
TEST_P(Rejoining, LetsTheUserSpeakAtOnceIfTheUuidWasNotKnown) {
    OpenBreakoutConfs(*conf, *anna);
    Outcomes();
    for (int i = 0; i < 2; ++i) world.LoseNext("report_joinconf");  // so the servers send no list
    const QVOSDK::tagJoinBreakoutConfByIdParam place{
        .breakoutId = "2", .isCamOn = 1, .isMicOn = 1, .isSpkOn = 1};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&place); });
    Outcomes();
    BreakConnection();
    Outcomes();
    const std::vector<sim::Conference> all = world.Conferences();
    const auto present = std::ranges::find_if(all, [](const auto& each) { return each.User().IsPresent(); });
    ASSERT_NE(present, all.end());
    EXPECT_TRUE(OwnVoice::IsHeardIn(*present));
}

/// The servers have lost only the user. What the user switches before the first list counts.
TEST_P(Rejoining, BringsDevicesAndShareBackWithTheFirstList) {
    for (const bool isClosedNow : {false, true}) {
        SCOPED_TRACE(isClosedNow);
        world.DelayNext("report_joinconf", 3s);
        BreakConnection();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
        EXPECT_FALSE(IsFilming());
        if (isClosedNow) {
            EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
            EXPECT_EQ(qvo_media_set_video_switch(0), 0);
        } else {
            EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        }
        Pass(4s);
        EXPECT_NE(OwnVoice::IsHeardIn(*conf), isClosedNow);
        EXPECT_NE(IsFilming(), isClosedNow);
        EXPECT_EQ(IsMuted(), isClosedNow);
        EXPECT_TRUE(IsSharing());
    }
}

/// These servers name no uuid, so the library could not tell the next conference from this one. It tries to
/// rejoin only if signalling was broken, and not long ago.
TEST_P(Rejoining, NeedsARecentBreakOfSignallingIfConferencesHaveNoUuid) {
    const std::tuple<const char*, void (sim::World::*)(), std::chrono::seconds, bool> breaks[] = {
        {"media", &sim::World::BreakMedia, 6s, false},
        {"signalling", &sim::World::BreakSignalling, 6s, true},
        {"signalling, long ago", &sim::World::BreakSignalling, 40s, false},
    };
    for (const auto& [name, breakIt, pause, isTried] : breaks) {
        SCOPED_TRACE(name);
        OnLogic([] { CurrentRejoin().confUuids.clear(); });
        std::invoke(breakIt, world);
        Pass(8s);
        world.Heal();
        Pass(pause);
        conf->End();
        const std::vector<std::string> heard = Outcomes();
        EXPECT_EQ(std::ranges::count(heard, kReconnecting), isTried);
        EXPECT_THAT(heard, Contains(kOver));
        conf.emplace(world.AddConference({.id = "123", .engine = GetParam()}));
        Enter();
    }
}

/// While the computer sleeps, only the date moves on, and the servers drop the user.
TEST_P(Rejoining, SucceedsAfterTheComputerHasSlept) {
    for (const auto slept : {30min, -30min}) {  // the date may also be set back
        world.BreakSignalling();
        sim::Settle();
        sim::Clock::MoveDate(slept);
        conf->DropUser();
        world.HealSignalling();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        EXPECT_TRUE(conf->User().IsPresent());
    }
}

/// The computer wakes up the next morning. The user must not be seen and heard at once in another meeting
/// with the same id.
TEST_P(Rejoining, FailsAfterTheComputerHasSleptTooLong) {
    for (const bool isBreakToldBefore : {true, false}) {
        if (isBreakToldBefore) world.BreakSignalling();
        sim::Settle();
        sim::Clock::MoveDate(20h);
        if (!isBreakToldBefore) world.BreakSignalling();
        sim::Settle();
        conf->DropUser();
        world.HealSignalling();
        EXPECT_THAT(Outcomes(),
                    ElementsAre(kReconnecting, "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
        EXPECT_FALSE(conf->User().IsPresent());
        Enter();
        EXPECT_TRUE(conf->User().IsPresent());
    }
}

/// The date is set forward by an hour while an answer is missing. The library must not take this for an hour
/// of waiting.
TEST_F(BrokenMeeting, ChangedDateIsNotTakenForAMissingAnswer) {
    qvo_conf_leave_conf();
    Outcomes();
    world.LoseNext("subscribe_conf_info");
    Enter();
    sim::Clock::MoveDate(1h);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT, ConfHandle(), sim::kNoAnswer);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// An earlier break has healed by itself. A rejoin long after it must not restore the devices that were open
/// then.
TEST_P(Rejoining, KeepsDevicesClosedSinceAnEarlierBreak) {
    OnLogic([] {
        ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                BREAK_WEBSOCKET);
    });
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    qvo_media_set_video_switch(0);
    DuringRejoin([] {});
    EXPECT_TRUE(IsMuted());
    EXPECT_FALSE(HasCamera());
}

/// The servers have let the user in again, so only the engine is asked once more.
TEST_P(Rejoining, GoesOnWhenTheEngineHasRefusedTheMediaRoom) {
    const char* const joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    for (const bool isRefusedAtOnce : {false, true}) {
        for (int time = 0; time < 3; ++time)
            isRefusedAtOnce ? world.RefuseNext(joinRoom, 7) : world.FailNext(joinRoom, 7);
        world.ClearCalls();
        BreakConnection();
        EXPECT_THAT(OutcomesWithin(13s), ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess"));
        EXPECT_THAT(world.Calls("join_conf"), testing::SizeIs(1));
        EXPECT_TRUE(conf->User().IsPresent());
        EXPECT_FALSE(IsMuted());
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    }
}

/// The busy servers also refuse the request to leave that follows each refused attempt. It is not repeated,
/// because they do not list the user.
TEST_P(Rejoining, LeavesOnceAfterEachRefusal) {
    for (int i = 0; i < 20; ++i) world.FailNext("join_conf", SDKERR_SERVER_BUSY);
    for (int i = 0; i < 300; ++i) world.FailNext("leave_conf", SDKERR_SERVER_BUSY);
    world.ClearCalls();
    BreakConnection();
    OutcomesWithin(99s);
    EXPECT_GT(world.Calls("join_conf").size(), 5u);
    EXPECT_LE(world.Calls("leave_conf").size(), 1 + world.Calls("join_conf").size());
    world.ForgetPlans();
}

/// The busy servers refuse to register the user after a rejoin, so another attempt is due. Before it begins,
/// the user gets inside by another way. The next break must not count as a part of the first one.
TEST_P(Rejoining, HasTimeAgainAfterTheUserGotInsideByAnotherWay) {
    OpenBreakoutConfs(*conf, *anna);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    const std::function<void()> kWays[] = {
        [&] {
            anna->MoveToWaitingRoom(conf->User());
            Outcomes();
            anna->LetIn(conf->User());
        },
        [&] { OnLogic([&] { ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }); },
    };
    for (const auto& getInside : kWays) {
        SCOPED_TRACE(&getInside - kWays);
        world.FailNext("report_joinconf", SDKERR_SERVER_BUSY);
        BreakConnection();
        Outcomes();
        getInside();
        EXPECT_THAT(OutcomesWithin(kLongestRejoin), testing::SizeIs(1));
        BreakConnection();
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting, kReconnected, testing::EndsWith("ConfSuccess")));
    }
}

/// The client may have restored its own connections before the library has rejoined the conference.
TEST_P(Rejoining, GoesOnWhenTheClientIsConnectedAgain) {
    world.LoseNext("join_conf");
    BreakConnection();
    Outcomes();
    SdkPrivateCallConfManager::notifyReconnectStatus(QVO_RECONNECT_STATUS_INIT);
    OutcomesWithin(36s);
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_P(Rejoining, IsRepeatedWhenNoListOfParticipantsArrives) {
    for (const char* step : {"report_joinconf", "subscribe_conf_info"}) {
        SCOPED_TRACE(step);
        world.FailNext(step, sim::kNoAnswer);
        BreakConnection();
        EXPECT_THAT(OutcomesWithin(kNextAttempt),
                    ElementsAre(kReconnecting, kReconnected, "OnJoinConfSuccess", kReconnecting, kReconnected,
                                "OnJoinConfSuccess"));
        EXPECT_TRUE(conf->User().IsPresent());
    }
}

/// The application has heard that the join succeeded, so a break just after it must lead to a rejoin.
TEST_P(Rejoining, FollowsABreakRightAfterTheFirstJoin) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 1s);
    Enter();
    world.BreakSignalling();
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre(kReconnecting));
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), ElementsAre(kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The servers have let the user in again, but their answer was lost. Then a long break ends the conference
/// for the user, who must not stay in the servers' list.
TEST_P(Rejoining, RemovesTheUserFromTheServersAfterAFailure) {
    const auto pass = [&](int seconds) {
        for (; seconds > 0; --seconds) OutcomesAfter(1s);
    };
    const sim::Conference next = world.AddConference({.engine = GetParam()});
    for (const bool isInNext : {false, true}) {
        world.LoseNext("join_conf");
        BreakConnection();
        pass(10);
        world.BreakSignalling();
        pass(static_cast<int>(kLongestRejoin.count()));
        ASSERT_FALSE(qvo_conf_is_inconf());
        if (isInNext) Join(next.Id());
        world.HealSignalling();
        pass(20);
        EXPECT_FALSE(conf->User().IsPresent());
        EXPECT_EQ(next.User().IsPresent(), isInNext);
        if (!isInNext) Enter();
    }
}

TEST_P(Rejoining, IsGivenUpWithoutAListOfParticipants) {
    for (int time = 0; time < 90; ++time) world.FailNext("report_joinconf", sim::kNoAnswer);
    BreakConnection();
    const std::vector<std::string> heard = OutcomesWithin(kLongestRejoin);
    ASSERT_FALSE(heard.empty());
    EXPECT_THAT(heard.back(), testing::StartsWith("OnConfEndedNotify"));
}

/// A client of this type shows no videos, and gets no lists of participants either. A missing list must not
/// lead to a rejoin.
TEST_P(Rejoining, IsNotTriedForAClientWithoutLists) {
    qvo_conf_leave_conf();
    Outcomes();
    OnLogic([] { PublicUtil::SetPlatformType(5); });
    Enter();
    for (int i = 0; i < 60; ++i) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    EXPECT_TRUE(conf->User().IsPresent());
}

TEST_P(Rejoining, RestoresTheShareAsTheUserWantsIt) {
    const auto share = [] { EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0); };
    share();
    ASSERT_TRUE(IsSharing());
    DuringRejoin([] {});
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
    DuringRejoin([] { EXPECT_EQ(qvo_conf_data_stop_share(), 0); });
    OutcomesAfter(5s);
    EXPECT_FALSE(IsSharing());
    DuringRejoin(share);
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
}

/// The servers have let the user in again, and the media room is still to be joined.
TEST_P(Rejoining, BeginsAShareRequestedDuringTheRejoin) {
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    BreakConnection();
    sim::Settle();
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    OutcomesAfter(3s);
    OutcomesAfter(5s);
    EXPECT_TRUE(IsSharing());
}

/// The data conference has a connection of its own, over which its end is reported first.
TEST_P(Rejoining, RestoresTheShareWhenServersHaveDroppedTheUser) {
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    ASSERT_TRUE(IsSharing());
    world.BreakSignalling();
    sim::Settle();
    conf->DropUser();
    sim::Settle();
    world.HealSignalling();
    OutcomesAfter(5s);
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_TRUE(IsSharing());
}

/// The user shares over the media engine. If the servers drop the user, the share must be restored. If the
/// user stayed in the conference and the share was ended during the break, it must not begin again.
TEST_F(BrokenMeeting, EngineShareIsRestoredWhenServersHaveDroppedTheUser) {
    qvo_conf_leave_conf();
    Outcomes();
    sim::Conference meeting = world.AddConference({.id = "456", .sharesOverEngine = true});
    Join("456");
    Outcomes();
    for (const bool isLost : {false, true}) {
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        ASSERT_TRUE(IsSharing());
        world.BreakSignalling();
        sim::Settle();
        isLost ? meeting.DropUser() : meeting.User().StopShare();
        sim::Settle();
        world.HealSignalling();
        if (!isLost) {  // the media engine restarts what is still shared
            OutcomesAfter(2s);
            sim::RaiseAuxMessage(sorvik::nmx::AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
            sim::RaiseAuxMessage(sorvik::nmx::AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
        }
        OutcomesAfter(15s);
        EXPECT_TRUE(meeting.User().IsPresent());
        EXPECT_EQ(IsSharing(), isLost);
    }
}

/// The end of the share was reported, and the conference went on. A later rejoin must not begin the share
/// again.
TEST_P(Rejoining, DoesNotRestoreAShareThatHadEnded) {
    world.BreakSignalling();
    sim::Settle();
    world.HealSignalling();
    OutcomesAfter(120s);
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    ASSERT_TRUE(IsSharing());
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_TERMINATE);
    sim::Settle();
    application.Heard();
    sim::Clock::Advance(60s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(Contains(testing::StartsWith("OnStartDataShareNotify"))));
    DuringRejoin([] {});
    OutcomesAfter(5s);
    EXPECT_FALSE(IsSharing());
}

/// After the rejoin, the first list does not have the user, and the next one is the list of the audience.
TEST_P(Rejoining, RestoresVideosForAUserMovedToTheAudience) {
    EXPECT_EQ(WatchAnna(), 0);
    world.DelayNext("report_joinconf", 1s);
    BreakConnection();
    sim::Settle();
    anna->SwitchRole(conf->User(), sim::Role::Audience);
    world.ClearCalls();
    OutcomesAfter(1s);
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
}

TEST_P(Rejoining, RestoresTheVideosThatTheUserWants) {
    const std::string operation = "setupAllRemoteView";
    EXPECT_EQ(WatchAnna(), 0);
    const auto watchNoParticipant = [] {
        EXPECT_NE(Watch({{.userId = 0, .render = 6, .watchType = QVOSDK::WATCH_NORMAL}}), 0);
    };
    watchNoParticipant();
    world.ClearCalls();
    DuringRejoin(watchNoParticipant);
    EXPECT_FALSE(world.Calls(operation).empty());
    world.ClearCalls();
    DuringRejoin([&] { EXPECT_EQ(Watch({}), 0); });
    EXPECT_TRUE(world.Calls(operation).empty());
}

/// The media server replaces the user's background. The library must ask for that again after a break, or the
/// other participants would see the user's room.
TEST_F(BrokenMeeting, KeepsTheUsersBackgroundOnTheMediaServer) {
    const tagQvoMediaCapbilityParam beach{.imageName = "beach", .enableVirtualBackground = 1};
    EXPECT_EQ(qvo_conf_set_media_capbility(&beach), 0);
    for (const bool isOn : {true, false}) {
        const auto isAsked = [&] {
            const auto control = world.LastCall("mediaCapControl");
            return control && control->As<sorvik::nmx::SRTCMediaCapControl>().operate == 0;
        };
        EXPECT_EQ(qvo_conf_enable_cloud_virtual_background(isOn), 0);
        EXPECT_EQ(isAsked(), isOn);
        world.ClearCalls();
        DuringRejoin([] {});
        EXPECT_EQ(isAsked(), isOn) << "after a break";
    }
}

/// A conference without video, in which the user can still watch shares.
class RejoiningAudioConference : public BrokenMeeting {
protected:
    RejoiningAudioConference() : BrokenMeeting({.isVideo = false, .sharesOverEngine = true}) {}
};

TEST_F(RejoiningAudioConference, RestoresTheWatchedShare) {
    anna->StartShare();
    Outcomes();
    EXPECT_EQ(Watch({{.render = 5, .watchType = QVOSDK::WATCH_AUX_SHARE}}), 0);
    EXPECT_EQ(world.Calls("setupAllRemoteAux").size(), 1u);
    DuringRejoin([] {});
    EXPECT_EQ(world.Calls("setupAllRemoteAux").size(), 2u);
}

/// A member of the audience is not in the first list after a rejoin, but in a later one.
class RejoiningAsAudience : public BrokenMeeting {
protected:
    RejoiningAsAudience() : BrokenMeeting({.isWebinar = true, .sharesOverEngine = true}) {}
};

TEST_F(RejoiningAsAudience, RestoresTheWatchedShare) {
    anna->StartShare();
    Outcomes();
    EXPECT_EQ(Watch({{.render = 5, .watchType = QVOSDK::WATCH_AUX_SHARE}}), 0);
    const size_t watched = world.Calls("setupAllRemoteAux").size();
    DuringRejoin([] {});
    EXPECT_GT(world.Calls("setupAllRemoteAux").size(), watched);
}

TEST_F(RejoiningAsAudience, ReportsOnlyWhatHasChanged) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    world.DelayNext("join_conf", 3s);
    BreakConnection();
    Outcomes();
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    sim::Clock::Advance(3s);
    sim::Settle();
    const std::vector<std::string> heard = application.Heard();
    EXPECT_THAT(heard, Contains("OnConfIsPausedChanged 0"));
    EXPECT_THAT(heard, testing::Not(Contains("OnConfHasHostChanged 0")));
}

/// The state of the conference comes only with the attendees' list. If the audience's list comes first,
/// nothing must be reported as ended.
TEST_F(RejoiningAsAudience, ReportsNoHostChangeWhenAudienceListComesFirst) {
    world.DelayNext("report_joinconf", 5s);  // the library asks for the lists only after this answer
    BreakConnection();
    Outcomes();
    auto* user = sim::NewInner<tagCONFCTRL_S_AUDIENCE>(1);
    user->isSelf = 1;
    user->role = QVOSDK::CONF_ROLE_AUDIENCE;
    CopyText(user->participantId, conf->User().Id());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND, 0, 0,
                            tagCONFCTRL_S_AUDIENCE_LIST{0, 1, user});
    sim::Settle();
    const std::vector<std::string> heard = application.Heard();
    EXPECT_THAT(heard, Contains(testing::StartsWith("OnAudienceListChanged")));
    EXPECT_THAT(heard, testing::Not(Contains("OnConfHasHostChanged 0")));
}

/// Whatever way the user has left the earlier conference, nothing of it may be restored in the next one.
TEST_P(Rejoining, RestoresNoWishesInTheNextConference) {
    const std::function<void()> kWaysOut[] = {
        [] { qvo_conf_leave_conf(); },
        [] { qvo_conf_end_conf(QVO_END_CONF); },
        [&] { anna->Remove(conf->User()); },
        [&] { conf->DropUser(5, "no reason"); },
        [&] {
            for (int i = 0; i < 3; ++i) world.FailNext("join_conf", sim::kConferenceFull);
            BreakConnection();
            OutcomesWithin(3 * kNextAttempt);
        },
        [&] {
            world.DelayNext("join_conf", 3s);
            BreakConnection();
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
        DuringRejoin([] {});
        OutcomesAfter(5s);
        EXPECT_FALSE(IsSharing());
        EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
        EXPECT_FALSE(world.LastCall("open_subtitle"));
    }
}

/// A refused request changes nothing, so the rejoin restores the state before it.
TEST_P(Rejoining, RestoresSubtitlesAsTheyWere) {
    const auto enterAgain = [&] {
        world.ClearCalls();
        DuringRejoin([] {});
        return world.LastCall("open_subtitle").has_value();
    };
    world.FailNext("open_subtitle", 7);
    EXPECT_EQ(qvo_conf_open_subtitle(0), 0);  // there are no subtitles
    sim::Settle();
    EXPECT_FALSE(enterAgain());
    world.RefuseNext("open_subtitle", 7);
    EXPECT_EQ(qvo_conf_open_subtitle(1), 7);
    EXPECT_FALSE(enterAgain());
    world.LoseNext("open_subtitle");
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    const uint32_t handle = ConfHandle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT, handle, 7);  // and no record
    sim::Settle();
    EXPECT_FALSE(enterAgain());

    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    sim::Settle();
    world.RefuseNext("open_subtitle", 7);
    EXPECT_EQ(qvo_conf_open_subtitle(0), 7);
    EXPECT_TRUE(enterAgain());
    world.RefuseNext("open_subtitle", 7);
    BreakConnection();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnOpenSubtitleResult")));
}

/// The servers keep the subtitles while the user is in the waiting room, so the library must end them
/// afterwards.
TEST_P(Rejoining, EndsSubtitlesThatWereClosedInTheWaitingRoom) {
    const auto areHeard = [&] {
        sim::Settle();
        application.Heard();
        anna->Subtitle("Hello");
        sim::Settle();
        return !application.Heard().empty();
    };
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    EXPECT_TRUE(areHeard());
    anna->MoveToWaitingRoom(conf->User());
    sim::Settle();
    EXPECT_EQ(qvo_conf_open_subtitle(0), 0);
    anna->LetIn(conf->User());
    OutcomesAfter(3s);
    ASSERT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(areHeard());
}

TEST_P(Rejoining, KeepsTheHandRaised) {
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Outcomes();
    for (const bool isRefusedOnce : {false, true}) {
        if (isRefusedOnce) world.RefuseNext("handup", 7);
        DuringRejoin([] {});
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 1u);
    }
}

TEST_P(Rejoining, RaisesOrLowersTheHandAsTheUserWants) {
    for (const uint32_t isRaised : {1u, 0u}) {
        DuringRejoin([&] {
            application.Heard();
            EXPECT_EQ(qvo_conf_attendee_handsup(0, isRaised), 0);
            EXPECT_THAT(application.Heard(), ElementsAre(testing::StartsWith("OnHandsUpResult 0")));
        });
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), isRaised);
    }
}

/// The connection is broken, but the library has not noticed.
TEST_P(Rejoining, RestoresTheHandRaisedJustBeforeTheBreak) {
    application.Heard();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    BreakConnection();
    sim::Settle();
    sim::Clock::Advance(20s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnHandsUpResult 0  1"));
    world.HealSignalling();
    OutcomesWithin(6s);
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 1u);
}

/// The servers had let the user in again, but the media room could not be joined. The next attempt must
/// restore the raised hand.
TEST_P(Rejoining, RestoresTheHandRaisedDuringAFailedAttempt) {
    world.BreakMedia();
    BreakConnection();
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    for (int second = 0; second < 40; ++second) OutcomesAfter(1s);
    world.HealMedia();
    for (int second = 0; second < 40; ++second) OutcomesAfter(1s);
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 1u);
}

/// The user lowers the hand over the broken connection, and raises it again during the rejoin.
TEST_P(Rejoining, RestoresTheHandLoweredAndRaisedAgain) {
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    Outcomes();
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 0), 0);
    BreakConnection();
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    sim::Clock::Advance(20s);
    sim::Settle();
    world.HealSignalling();
    Outcomes();
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 1u);
}

/// The user lowers the hand while the media room is being joined.
TEST_P(Rejoining, DoesNotRaiseAHandLoweredDuringTheRejoin) {
    const uint32_t ownId = qvoconflogic::CallbackToQvosdkHelper::GetSelfUserId();
    EXPECT_NE(ownId, 0u);
    for (const uint32_t userId : {0u, ownId}) {
        SCOPED_TRACE(userId);
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
        Outcomes();
        world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 1s);
        BreakConnection();
        sim::Settle();
        EXPECT_EQ(qvo_conf_attendee_handsup(userId, 0), 0);
        OutcomesAfter(3s);
        EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isHandup), 0u);
    }
}

TEST_P(Rejoining, IsOfferedAfterACrashAtAnyTimeInAConference) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();  // the login may take longer than the join
    Outcomes();
    EXPECT_EQ(Offered(), "123");
    qvo_conf_leave_conf();
    Outcomes();
    Enter();
    EXPECT_EQ(Offered(), "123");
    OutcomesAfter(10min);
    EXPECT_EQ(Offered(), "123");
    DuringRejoin(
        [] { EXPECT_EQ(Offered(), "123"); });  // the user may restart the application rather than wait
    conf->PutOutOfMediaRoom(3);                // this ends the conference for the user
    Outcomes();
    EXPECT_EQ(Offered(), "");
}

/// The user may join before the login is complete, when the library still knows the earlier account.
TEST_P(Rejoining, IsOfferedAfterACrashToTheLastAccount) {
    const auto engine = static_cast<uint32_t>(GetParam());
    {
        ClientLogin login{{.mediaEngine = engine}};
        login.LogIn();
        Outcomes();
        login.LogOut();
        Outcomes();
    }
    oko_confctrl_create_wss_link();
    OnLogic([] { ConfJoinJudgement::GetInstance().UpdateLoginResult(SDKERR_SUCCESS); });
    Enter();
    ASSERT_TRUE(conf->User().IsPresent());
    ClientLogin login{{.number = "+99100002", .userId = "user-2", .mediaEngine = engine}};
    login.LogIn();
    Outcomes();
    PublicConfParam kept;
    OnLogic([&] { return GetConfFactory()->QueryPublicConfParamCache(&kept); });
    EXPECT_EQ(kept.userUuid, "user-2");
}

TEST_F(BrokenMeeting, RejoinIsOfferedWhenApplicationAsksBeforeLogin) {
    qvo_conf_leave_conf();
    Outcomes();
    const commonutil::QvoConfigCache record[] = {
        {tables::kPublicConfParamConfUuid, "uuid"},
        {tables::kPublicConfParamConfId, "7"},
        {tables::kPublicConfParamPid, "p1"},
        {tables::kPublicConfParamTime, std::to_string(VESK_GetSystemTime())},
        {tables::kPublicConfParamUuid, ClientAccount().userId},
    };
    OnLogic(&UserDisk::WaitUntilDone);
    commonutil::CommonUtilPrivateManager::getInst().BatchAddConfigCache(record, std::size(record));
    OnLogic([] { GetConfFactory()->CheckStartRejoinAbnormityLeavedConf(nullptr); });
    ClientLogin login;
    login.LogIn();
    Outcomes();
    EXPECT_EQ(Offered(), "7");
}

/// The application asks when the computer has just started, and the disk is busy.
TEST_F(BrokenMeeting, RejoinIsOfferedWhenTheDiskAnswersAgain) {
    ClientLogin login;
    login.LogIn();
    Outcomes();
    std::mutex disk;
    {
        const std::lock_guard isBusy(disk);
        UserDisk::Post([&] { const std::lock_guard wait(disk); });
        EXPECT_EQ(Offered(), "");
    }
    EXPECT_EQ(Offered(), "123");
}

/// The application may end as soon as the user has left, also without ending the library.
TEST_F(BrokenMeeting, RejoinIsNotOfferedAfterLeaving) {
    ClientLogin login;
    login.LogIn();
    Outcomes();
    EXPECT_EQ(Offered(), "123");
    UserDisk::Post([] { std::this_thread::sleep_for(50ms); });
    qvo_conf_leave_conf();
    std::string confUuid = "unknown";
    commonutil::CommonUtilPrivateManager::getInst().queryConfigInfoByKey(tables::kPublicConfParamConfUuid,
                                                                         confUuid);
    EXPECT_EQ(confUuid, "");
}

/// Both the client's login and the application may ask the servers whether the user was in a conference.
/// Another account may have logged in when the answer comes.
TEST_P(Rejoining, IsOfferedOnceAfterACrash) {
    qvo_conf_leave_conf();
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    sim::Conference left = world.AddConference({.id = "7", .password = "135", .engine = GetParam()});
    EXPECT_EQ(Join("7", "135"), SDKERR_SUCCESS);
    Outcomes();
    left.Join({.name = "Harry", .role = sim::Role::Host})
        .MakeHost(left.User());  // the conference has no password with which the user could join as a host
    OutcomesAfter(20s);
    OnLogic(&UserDisk::WaitUntilDone);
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

    const auto crashAndAsk = [&] {
        OnLogic(&UserDisk::WaitUntilDone);
        EXPECT_EQ(kept.BatchAddConfigCache(record.data(), static_cast<uint32_t>(record.size())), 0);
        for (int i = 0; i < 2; ++i) {
            world.LoseNext("participant_in_conf");
            const QVOSDK::tagQvoCheckInfo user{};
            OnLogic([&] { GetConfFactory()->CheckStartRejoinAbnormityLeavedConf(&user); });
        }
    };
    const auto answer = [] {
        for (int i = 0; i < 2; ++i) {
            const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT isInside{.isInConf = 1, .confId = "7"};
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT, 0, 0, isInside);
        }
        sim::Settle();
    };

    crashAndAsk();
    EXPECT_EQ(Join("7", "135"), SDKERR_SUCCESS);  // the user joins before the answer
    Outcomes();
    answer();
    EXPECT_STREQ(application.Last<QVOSDK::tagAbnormalLeaveMeetingInfo>().message, "");
    qvo_conf_leave_conf();
    Outcomes();

    for (const bool isNextAccount : {false, true}) {
        crashAndAsk();
        if (isNextAccount) login.LogOut();
        sim::Settle();
        application.Heard();
        answer();
        EXPECT_EQ(application.Heard().size(), isNextAccount ? 0u : 1u);
        EXPECT_STREQ(application.Last<QVOSDK::tagAbnormalLeaveMeetingInfo>().message, "135");
    }
}

/// The reports of the user's devices were lost or refused. The library must repeat them: the other
/// participants hear the user, and should see that the microphone is open.
TEST_P(Rejoining, IsNotNeededToRepeatLostDeviceReports) {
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

TEST_P(Rejoining, IsNotTriedDuringTheFirstJoin) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("join_conf", 3s);
    Enter();
    OnLogic([] {
        MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs({.msgId = CONFCTRL_E_EVT_HEART_HANGUP});
    });
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
}

/// The servers have not registered the user. The library must repeat the request for the participants and for
/// the shares, also if the application has asked for a list.
TEST_P(Rejoining, IsNotNeededToGetParticipantsAfterALostReport) {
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

}  // namespace
