// The servers, networks and transports that the media of a meeting use, and what the library does when media
// do not get through.

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "media/in_meeting.h"
#include "nmx_sdk/event_handler.h"
#include "oko_cfg.h"
#include "oko_conf_sdk/conf.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "qvo/private.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/telemetry.h"

namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr uint32_t kCfgAsyncMrcDetect = 132;

class MediaRoutes : public InNmxMeeting {
protected:
    using InNmxMeeting::InNmxMeeting;

    bool AreSeenAfter(std::chrono::seconds time) {
        Wait(time);
        Wait(1s);
        return !PicturesOf(anna).empty();
    }
    static std::string Transport() {
        const auto info = std::make_unique<tagQvoRtcDialogStreamInfo>();
        EXPECT_EQ(qvo_conf_get_nmx_qos_data(info.get()), 0);
        return info->mediaNetworkInfo;
    }
    static std::string JoinReport() {
        const auto reports = sim::UserTracks("ut_event_sdk_join_conf_local");
        return reports.empty() ? "" : reports.back().args;
    }
    void JoinAgain() {
        qvo_conf_leave_conf();
        Outcomes();
        Join("123");
        EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
        Watch({anna});
    }
    void CloseRelays() {
        for (const char* address : {"relay1.qvo.example", "192.0.2.21", "192.0.2.22", "relay2.qvo.example",
                                    "192.0.2.31", "192.0.2.32"}) {
            world.SetReachable(address, false);
        }
    }
};

TEST_F(MediaRoutes, UseTcpWhereUdpIsBlocked) {
    Watch({anna});
    EXPECT_TRUE(AreSeenAfter(1s));
    EXPECT_EQ(Transport(), "udp");

    world.SetNetwork({.delay = 0ms, .isUdpOpen = false});
    EXPECT_FALSE(AreSeenAfter(1s));
    EXPECT_TRUE(AreSeenAfter(15s));
    EXPECT_EQ(Transport(), "tcp");
    EXPECT_THAT(HeardAfter(30s), Not(testing::Contains(testing::StartsWith("OnConfNoStream"))));

    JoinAgain();
    EXPECT_TRUE(AreSeenAfter(1s)) << "the next join uses TCP at once";
}

/// The break ends between the last probe and its answer.
TEST_F(MediaRoutes, StayOnUdpAfterAShortBreak) {
    Watch({anna});
    EXPECT_TRUE(AreSeenAfter(1s));
    world.ClearCalls();
    world.BreakMedia();
    const auto probes = [&] { return world.Calls("any_port_detect_new").size(); };
    for (int second = 0; second < 28 && probes() < 3; ++second)
        Wait(1s);  // the probes come after 5, 10 and 20 seconds
    ASSERT_EQ(probes(), 3u);
    world.HealMedia();
    EXPECT_TRUE(AreSeenAfter(5s));
    EXPECT_EQ(Transport(), "udp");
}

/// The servers set whether and how often the library tries UDP again.
TEST_F(MediaRoutes, ReturnToUdpWhenItIsOpenAgain) {
    sim::RaiseConfctrlEvent(
        CONFCTRL_E_EVT_APP_CONF_CTRL_PARA, 0, 0,
        tagCONFCTRL_S_APP_CONF_CTRL_PARA{
            .mediaTransMode = "auto", .tcp2UdpVersionCfg = 1, .mediaAvailabilityDetectInterval = 60});
    Watch({anna});
    world.SetNetwork({.delay = 0ms, .isUdpOpen = false});
    EXPECT_TRUE(AreSeenAfter(15s));
    EXPECT_TRUE(AreSeenAfter(200s)) << "attempts to return to UDP must not interrupt the video";
    EXPECT_EQ(Transport(), "tcp");
    world.SetNetwork({.delay = 0ms});
    EXPECT_TRUE(AreSeenAfter(60s));
    EXPECT_EQ(Transport(), "udp");
}

TEST_F(MediaRoutes, UseTheRelayThatAnswers) {
    EXPECT_THAT(JoinReport(), HasSubstr(R"("nmxMgrAddr":"192.0.2.51")"));
    EXPECT_THAT(JoinReport(), HasSubstr(R"("nmxMrcAddr":"192.0.2.21")"));
    for (const char* address : {"relay1.qvo.example", "192.0.2.21", "192.0.2.22"})
        world.SetReachable(address, false);
    for (const int32_t isDetectedWhileJoining : {0, 1}) {
        OkoSetGlobalInt32Cfg(kCfgAsyncMrcDetect, isDetectedWhileJoining);
        JoinAgain();
        EXPECT_THAT(JoinReport(), HasSubstr(R"("nmxMrcAddr":"192.0.2.31")"));
        EXPECT_TRUE(AreSeenAfter(1s));
    }
}

/// The relay decides which border controller leads to the data conference.
TEST_F(MediaRoutes, ConferenceKnowsTheRelayOfTheLastJoin) {
    const auto relay = [] {
        return OnLogic([] { return GetConfFactory()->GetConfObject()->GetConfDetail().m_mrcIp; });
    };
    EXPECT_EQ(relay(), "192.0.2.21");
    conf.RejoinMedia(1);
    Wait(5s);
    EXPECT_EQ(relay(), "192.0.2.31");
}

/// The data conference sends its shares through the media room. Without the new room's address, it would use
/// the room that the user has left.
TEST_F(MediaRoutes, ChangeTogetherWithTheDataConference) {
    const auto roomOfData = [&] {
        const auto session = world.LastCall("oko_conf_init_session");
        return session ? std::string(session->As<DataConfSessionInfo>().serverAddr) : "";
    };
    const auto room = [] {
        return OnLogic([] { return GetConfFactory()->GetConfObject()->GetConfDetail().m_mediaSrvAddr; });
    };
    const std::string first = room();
    EXPECT_EQ(roomOfData(), first);
    for (const uint32_t rejoined : {1, 2}) {  // rejoins the media room, and then the data conference
        world.ClearCalls();
        conf.RejoinMedia(rejoined);
        Wait(5s);
        EXPECT_NE(room(), first);
        EXPECT_EQ(roomOfData(), room()) << rejoined;
    }
}

TEST_F(MediaRoutes, WorkInsideAndOutsideTheCorporation) {
    for (const int place : {1, 2, 3}) {  // 3 is an unknown place, which must not prevent the join
        SdkPrivateCallConfManager::setNetworkMode(0, place);
        JoinAgain();
        EXPECT_TRUE(AreSeenAfter(1s)) << place;
    }
}

/// The servers name other relays once. If these do not answer either, the application hears of one failure.
TEST_F(MediaRoutes, FailWhenNoRelayAnswers) {
    CloseRelays();
    for (const int32_t isDetectedWhileJoining : {0, 1}) {
        OkoSetGlobalInt32Cfg(kCfgAsyncMrcDetect, isDetectedWhileJoining);
        qvo_conf_leave_conf();
        Outcomes();
        Join("123");
        std::vector<std::string> heard;
        for (int second = 0; second < 60; ++second)
            std::ranges::copy(OutcomesAfter(1s), std::back_inserter(heard));
        EXPECT_THAT(heard, testing::ElementsAre(testing::StartsWith("OnJoinConfFailed")));
        EXPECT_FALSE(conf.User().IsPresent());
    }
}

TEST_F(MediaRoutes, UseOtherServersAfterAnAcceptedCall) {
    qvo_conf_leave_conf();
    Outcomes();
    CloseRelays();
    conf.CallUser("Olivia");
    sim::Settle();
    const uint32_t call = ConfHandle();
    EXPECT_EQ(qvo_conf_accept_conf(call, 1), SDKERR_SUCCESS);
    Wait(10s);
    EXPECT_FALSE(world.Calls("Apply_Refresh_Nmx").empty());
}

/// The library was already joining the first media room.
TEST_F(MediaRoutes, UseOtherServersAfterAMediaRoomChange) {
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext("joinRoom", 60s);
    Join("123");
    Wait(2s);
    CloseRelays();
    world.ClearCalls();
    conf.RejoinMedia(1);
    Wait(10s);
    EXPECT_FALSE(world.Calls("Apply_Refresh_Nmx").empty());
}

/// When the second refusal arrives, the library is already asking for other servers.
TEST_F(MediaRoutes, UseOtherServersAfterARepeatedRefusal) {
    qvo_conf_leave_conf();
    Outcomes();
    world.FailNext("joinRoom", 7);
    for (int answer = 0; answer < 2; ++answer) world.DelayNext("Apply_Refresh_Nmx", 1s);
    Join("123");
    sim::Settle();
    sim::RaiseNmxEvent([room = world.LastCall("joinRoom")->args[0]](auto& engine) {
        engine.onJoinRoomFailure(room.c_str(), sorvik::nmx::SRTC_ROLE_JOINER, 7, "refused");
    });
    EXPECT_THAT(OutcomesAfter(1s), testing::ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(world.Calls("Apply_Refresh_Nmx").size(), 1u);
}

/// The first servers have refused the user.
TEST_F(MediaRoutes, StayOnOtherServersAfterARejoin) {
    constexpr uint32_t kToRejoin = 11;
    world.FailNext("joinRoom", 7);
    JoinAgain();
    conf.PutOutOfMediaRoom(kToRejoin);
    EXPECT_TRUE(AreSeenAfter(1s));
    EXPECT_THAT(world.LastCall("setRtcUrl")->args, testing::ElementsAre("relay2.qvo.example"));
}

class MediaOnTwoNetworks : public MediaRoutes {
protected:
    MediaOnTwoNetworks() : MediaRoutes({.id = "123", .hasSecondNetwork = true}) {}

    /// The server of the data conference, which has to be on the same network.
    std::string DataServer() { return world.LastCall("oko_conf_new")->As<DataConfNewInfo>().bestAddr; }
};

/// The servers have not said yet where the data conference is, and are asked again.
TEST_F(MediaOnTwoNetworks, NetworkChangeDoesNotStopAWaitingDataConference) {
    qvo_conf_leave_conf();
    Outcomes();
    world.ClearCalls();
    world.LoseNext("get_data_conf_param");
    Join("123");
    Outcomes();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, 0);
    Wait(60s);
    EXPECT_FALSE(world.Calls("oko_conf_new").empty());
}

TEST_F(MediaOnTwoNetworks, LeaveTheAcceleratedNetworkWhenItFails) {
    Watch({anna});
    EXPECT_TRUE(AreSeenAfter(1s));
    EXPECT_THAT(JoinReport(), HasSubstr(R"("nmxMgrAddr":"media.fast.qvo.example")"));
    EXPECT_THAT(DataServer(), HasSubstr("data.fast.qvo.example"));
    world.SetReachable("media.fast.qvo.example", false);
    EXPECT_FALSE(AreSeenAfter(1s));
    EXPECT_TRUE(AreSeenAfter(20s));
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_switch_media_net"), testing::SizeIs(1));
    EXPECT_THAT(DataServer(), HasSubstr("192.0.2.42"));

    // The accelerated network works again, and the servers ask all clients to use it.
    world.SetReachable("media.fast.qvo.example", true);
    world.RefuseNext("switchMediaNet", 5);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, 1);
    EXPECT_TRUE(AreSeenAfter(1s));
    EXPECT_THAT(DataServer(), HasSubstr("192.0.2.42")) << "shares stay on the network of the media";
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, 1);
    EXPECT_TRUE(AreSeenAfter(1s));
    EXPECT_THAT(DataServer(), HasSubstr("data.fast.qvo.example"));
    world.SetReachable("media.fast.qvo.example", false);
    EXPECT_FALSE(AreSeenAfter(1s));
    EXPECT_TRUE(AreSeenAfter(20s)) << "the accelerated network may fail again";
}

TEST_F(MediaOnTwoNetworks, StayOnTheNormalNetworkAfterAFailure) {
    Watch({anna});
    world.SetReachable("media.fast.qvo.example", false);
    world.SetReachable("data.fast.qvo.example", false);
    EXPECT_TRUE(AreSeenAfter(25s));
    EXPECT_THAT(DataServer(), HasSubstr("192.0.2.42"));
    for (const uint32_t what : {2, 1}) {
        SCOPED_TRACE(what);
        conf.RejoinMedia(what);
        EXPECT_TRUE(AreSeenAfter(8s));
        EXPECT_THAT(DataServer(), HasSubstr("192.0.2.4"));
    }
}

}  // namespace
