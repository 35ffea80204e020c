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
#include "sim/devices.h"
#include "support/engines.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class WishDuringJoin : public TwoConferences {
protected:
    /// The user joins with open devices. `change` happens before the answer, and leaves `open`: microphone,
    /// camera and speaker. The next join opens the devices again, as it asks.
    void ChangeDuringJoins(void (*change)(), const std::vector<uint32_t>& open) {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        for (const char* question : {"get_conf_authinfo", "join_conf"}) {
            SCOPED_TRACE(question);
            for (const bool isChanged : {true, false}) {
                sim::Settle();
                world.DelayNext(question, 2s);
                qvo_conf_join_by_confid("100", "", &devices);
                sim::Settle();
                if (isChanged) change();
                EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
                EXPECT_EQ(OpenDevices(first), isChanged ? open : std::vector<uint32_t>(3, 1));
                qvo_conf_leave_conf();
                OutcomesAfter(6s);
            }
        }
    }
};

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
    ChangeDuringJoins(
        [] {
            EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
            EXPECT_EQ(qvo_media_set_video_switch(0), SDKERR_SUCCESS);
            EXPECT_EQ(qvo_media_set_speaker_switch(0), SDKERR_SUCCESS);
        },
        {0, 0, 0});
}

/// A camera that is unplugged closes, and only the user opens it again.
TEST_P(WishDuringJoin, UnpluggedCameraStaysClosed) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    ChangeDuringJoins(
        [] {
            for (const auto change : {&sim::UnplugDevice, &sim::PlugDevice}) {
                for (const char* name : {"Camera 1", "Camera 2"}) change(sim::DeviceKind::Camera, name);
                sim::Settle();
            }
        },
        {1, 0, 1});
}

/// The computer falls asleep before the user is in the conference, and only the date moves on. When it wakes
/// up, the user does not expect to be seen and heard there.
TEST_P(WishDuringJoin, DevicesAreClosedAfterLongSleep) {
    world.SetEngineOfNew(GetParam());
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    const auto join = [] {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        return qvo_conf_join_by_confid("100", "", &devices);
    };
    const auto joinAsGuest = [] {
        tagQvoAnonymousConfInfo guest{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        CopyText(guest.confId, "100");
        return qvo_conf_anonymous_enter_conf_with_confid(&guest);
    };
    const auto create = [] {
        tagQvoCreateConfInfo creation{};
        CopyText(creation.subject, "Now");
        creation.mediaType = 21;
        return qvo_conf_create_conf(&creation);
    };
    const auto accept = [this] {
        first.CallUser("Olivia");
        sim::Settle();
        const tagQvoDeviceState devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        return qvo_conf_accept_conf_ex(ConfHandle(), 1, &devices, QVO_PROJECTION_NONE);
    };
    const char* room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    const struct {
        const char* name;
        std::function<int()> enter;
        const char* question;
        std::chrono::milliseconds delay;
        bool isLoginLate = false;
        std::chrono::seconds slept = 50min;
    } ways[] = {
        {"join, conference not found yet", join, "get_conf_authinfo", 3s},
        {"join", join, "join_conf", 3s},
        {"join, and the answer wakes the library", join, "join_conf", 300ms},
        {"join, short sleep", join, "join_conf", 3s, false, 90s},
        {"join, media room", join, room, 3s},
        {"guest", joinAsGuest, "log_in", 3s},
        {"call", accept, "join_conf", 3s},
        {"creation", create, "create_conf", 3s},
        {"creation before the login", create, "create_conf", 1s, true},
    };
    for (const auto& [name, enter, question, delay, isLoginLate, slept] : ways) {
        SCOPED_TRACE(name);
        isLoginLate ? login.LogOut() : login.LogIn();
        sim::Settle();
        world.DelayNext(question, delay);
        EXPECT_EQ(enter(), SDKERR_SUCCESS);
        sim::Settle();
        application.Heard();
        sim::Clock::MoveDate(slept);
        if (isLoginLate) login.LogIn();
        std::vector<std::string> heard;
        for (int i = 0; i < 40; ++i) {
            sim::Settle();
            sim::Clock::Advance(250ms);
            sim::Settle();
            for (const std::string& report : application.Heard()) heard.push_back(report);
        }
        const uint32_t isOnAir = slept < 100s;
        const auto conferences = world.Conferences();
        const auto conf = std::ranges::find_if(
            conferences, [](const sim::Conference& each) { return each.User().IsPresent(); });
        ASSERT_NE(conf, conferences.end());
        EXPECT_THAT(OpenDevices(*conf), ElementsAre(isOnAir, isOnAir, 1u));
        EXPECT_THAT(heard, testing::Contains("OnMicStateNotify " + std::to_string(isOnAir)));
        EXPECT_THAT(heard, testing::Contains("OnCameraStateNotify " + std::to_string(isOnAir)));
        qvo_conf_leave_conf();
        OutcomesAfter(6s);
    }
}

/// The buttons of the application must show what is open as soon as a host lets the user in.
TEST_P(WishDuringJoin, WaitingUserKnowsWhatWillBeOpen) {
    const struct {
        sim::ConferenceInfo conf;
        uint32_t isOpen;
    } waits[] = {{{.id = "300", .hasWaitingRoom = true}, 1},
                 {{.id = "400", .waitsForHost = true}, 1},
                 {{.id = "500", .isWebinar = true, .waitsForHost = true}, 0}};  // the user is in the audience
    for (auto [info, isOpen] : waits) {
        SCOPED_TRACE(info.id);
        info.engine = GetParam();
        sim::Conference conf = world.AddConference(info);
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        qvo_conf_join_by_confid(info.id.c_str(), "", &devices);
        sim::Settle();
        const std::vector<std::string> heard = application.Heard();
        EXPECT_THAT(heard, testing::Contains("OnMicStateNotify " + std::to_string(isOpen)));
        EXPECT_THAT(heard, testing::Contains("OnCameraStateNotify " + std::to_string(isOpen)));
        EXPECT_THAT(heard, testing::Contains("OnSpeakerStateNotify 1"));
        const auto joined = application.Last<QVOSDK::tagJoinConfResultInfo>();
        EXPECT_NE(joined.joinStatus, QVOSDK::JOIN_STATUS_IN_CONF);
        EXPECT_EQ(joined.isMicOn, isOpen);
        EXPECT_EQ(joined.isCamOn, isOpen);
        sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
        if (info.hasWaitingRoom) host.LetIn(conf.User());
        OutcomesAfter(3s);
        ASSERT_TRUE(conf.User().IsPresent());
        EXPECT_THAT(OpenDevices(conf), ElementsAre(isOpen, isOpen, 1u));
        qvo_conf_leave_conf();
        OutcomesAfter(6s);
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
