// What the user asks for while joining a conference holds in that conference, and only there.

#include <functional>

#include "conffactory/ConfReconnector.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "oko_confctrl/breakout_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "support/engines.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class WishDuringJoin : public TwoConferences {};

TEST_P(WishDuringJoin, NameGivenBeforeTheJoinHolds) {
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    Join("100");
    Outcomes();
    EXPECT_EQ(first.User().Name(), "Nora");
}

/// The user takes a new name while the servers answer the join. The request to join had the earlier name.
TEST_P(WishDuringJoin, NameGivenBeforeTheAnswerHolds) {
    auto webinar = world.AddConference({.id = "300", .engine = GetParam(), .isWebinar = true});
    const auto rename = [&](const std::string& name, const sim::Conference& conf) {
        sim::Settle();
        EXPECT_EQ(qvo_conf_attendee_change_name(name.c_str(), QVO_RENAME_IN_CONF), 0);
        OutcomesAfter(2s);
        EXPECT_EQ(conf.User().Name(), name);
    };
    for (const char* confId : {"100", "300"}) {
        const sim::Conference& conf = *confId == '1' ? first : webinar;
        world.DelayNext("join_conf", 1s);
        Join(confId);
        rename("Nora", conf);
        world.DelayNext("join_conf", 1s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        rename("Nina", conf);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// In the waiting room, the host sees the new name and may change it.
TEST_P(WishDuringJoin, NameGivenBeforeTheWaitingRoomHolds) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    world.DelayNext("join_conf", 1s);
    Join("300");
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    OutcomesAfter(2s);
    EXPECT_EQ(conf.User().Name(), "Nora");
    oko_confctrl_chairman_rename(host.Handle(), conf.User().Id().c_str(), "Nora B.",
                                 QVO_RENAME_IN_WAITING_ROOM);
    sim::Settle();
    host.LetIn(conf.User());
    Outcomes();
    EXPECT_EQ(conf.User().Name(), "Nora B.");
}

/// A user who has closed the microphone must not be heard.
TEST_P(WishDuringJoin, MicrophoneClosedInWaitingRoomStaysClosed) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid("300", "", &devices);
    Outcomes();
    EXPECT_EQ(qvo_media_set_mic_mute(1, tagQvoMicOperatorType(1)), SDKERR_SUCCESS);
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    Outcomes();
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
}

/// The user cannot see which answer the join is waiting for, so it must make no difference.
TEST_P(WishDuringJoin, ClosedDevicesStayClosed) {
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    for (const char* question : {"get_conf_authinfo", "join_conf"}) {
        SCOPED_TRACE(question);
        for (const uint32_t isOpen : {0u, 1u}) {
            world.DelayNext(question, 2s);
            qvo_conf_join_by_confid("100", "", &devices);
            sim::Settle();
            if (!isOpen) {
                EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
                EXPECT_EQ(qvo_media_set_video_switch(0), SDKERR_SUCCESS);
                EXPECT_EQ(qvo_media_set_speaker_switch(0), SDKERR_SUCCESS);
            }
            EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
            // The next join opens the devices again, as it asks.
            EXPECT_THAT(OpenDevices(first), ElementsAre(isOpen, isOpen, isOpen));
            qvo_conf_leave_conf();
            OutcomesAfter(6s);
        }
    }
}

TEST_P(WishDuringJoin, SubtitlesHoldOnlyInThatConference) {
    const auto hasSubtitles = [&](const char* confId) {
        world.ClearCalls();
        world.DelayNext("get_conf_authinfo", 2s);
        Join(confId);
        sim::Settle();
        EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
        OutcomesAfter(2s);
        return world.LastCall("open_subtitle").has_value();
    };
    EXPECT_FALSE(hasSubtitles("999"));  // there is no such conference
    Enter("100");
    EXPECT_FALSE(world.LastCall("open_subtitle"));
    qvo_conf_leave_conf();
    OutcomesAfter(6s);
    EXPECT_TRUE(hasSubtitles("100"));
}

TEST_P(WishDuringJoin, WishesDuringACreationHoldOnlyInThatConference) {
    world.SetEngineOfNew(GetParam());
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    const auto create = [&](uint32_t isOpen) {
        tagQvoCreateConfInfo info{.isCloseCam = isOpen, .isCloseMic = isOpen, .isCloseSpk = isOpen};
        CopyText(info.subject, "Now");
        info.mediaType = 19;
        EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_EQ(qvo_media_set_mic_mute(!isOpen, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_media_set_video_switch(isOpen), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_media_set_speaker_switch(isOpen), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    };
    const auto hasSubtitles = [&] { return world.LastCall("open_subtitle").has_value(); };
    for (const bool isLoginLate : {false, true}) {
        for (const uint32_t isOpen : {0u, 1u}) {
            SCOPED_TRACE(testing::Message() << "login late: " << isLoginLate << ", open: " << isOpen);
            if (!isLoginLate) login.LogIn();
            sim::Settle();
            world.ClearCalls();
            world.DelayNext("create_conf", 2s);
            create(isOpen);
            if (isLoginLate) login.LogIn();
            EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_THAT(OpenDevices(world.Conferences().back()), ElementsAre(isOpen, isOpen, isOpen));
            EXPECT_TRUE(hasSubtitles());
            qvo_conf_leave_conf();
            OutcomesAfter(6s);
            login.LogOut();
        }
    }
    login.LogIn();
    world.LoseNext("create_conf");
    create(1);
    OutcomesAfter(30s);
    world.ClearCalls();
    Enter("100");
    EXPECT_FALSE(hasSubtitles());
    EXPECT_THAT(OpenDevices(first), ElementsAre(0u, 0u, 0u));
}

/// Saving power closes the camera, also if it begins during a rejoin or a move to a breakout conference. A
/// first join opens the camera if the user has asked for that with the join.
TEST_P(WishDuringJoin, SavingPowerDuringARejoinClosesTheCamera) {
    const uint32_t host = first.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
    const struct {
        const char* name;
        std::function<void()> go;
        uint32_t cameraState;
    } ways[] = {
        {"join",
         [] {
             const tagQvoConfAdvanceSet devices{.isOpenCam = 1};
             qvo_conf_join_by_confid("100", "", &devices);
         },
         1},
        {"break", [] { OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); },
         0},
        {"breakout conference",
         [=] {
             oko_confctrl_create_breakout_conf(host, {"100", 2, 0, "Group "});
             oko_confctrl_control_breakout_conf(host, 0, "100");
             sim::Settle();
             const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isCamOn = 1};
             OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
         },
         0},
    };
    qvoconflogic::IConfMgr& settings = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    for (const auto& [name, go, cameraState] : ways) {
        SCOPED_TRACE(name);
        qvo_media_set_video_switch(1);
        world.DelayNext("join_conf", 1s);
        go();
        sim::Settle();
        settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
        OutcomesAfter(1s);
        std::vector<uint32_t> seen;
        for (const sim::Conference& conf : world.Conferences()) {
            const sim::Participant user = conf.User();
            if (user.IsPresent()) seen.push_back(user.Get(&tagCONFCTRL_S_PARTICIPANT::cameraState));
        }
        EXPECT_THAT(seen, ElementsAre(cameraState));
        settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
        OutcomesAfter(5s);
    }
}

ON_EACH_ENGINE(WishDuringJoin);

}  // namespace
