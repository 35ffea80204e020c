#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "join/joining_user.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "rtc_sdk/event_handler.h"
#include "rtc_sdk/records.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;

/// While no media arrive, the application is warned, and then the library rejoins. It does so after a random
/// delay, so the clock goes on in steps that are as short as those of the delay.
TEST_F(JoiningUser, HearsWarningsAndRejoinsWithoutMedia) {
    world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    application.Heard();
    world.BreakMedia();
    std::vector<std::string> heard;
    for (int step = 1; step <= 350; ++step) {
        sim::Clock::Advance(100ms);
        sim::Settle();
        for (const std::string& report : application.Heard()) {
            if (report.starts_with("OnConfNoStream") || report.starts_with("OnStartReconnect"))
                heard.push_back(report);
        }
    }
    EXPECT_THAT(heard, testing::ElementsAre("OnConfNoStreamNotify 15", "OnConfNoStreamNotify 20",
                                            "OnConfNoStreamNotify 25", "OnConfNoStreamNotify 30",
                                            "OnStartReconnectNotify 9"));
}

/// The library has told conference control that no media arrive. Conference control acts on that until it
/// hears the opposite.
TEST_F(JoiningUser, ReportsToConferenceControlThatMediaArriveAgain) {
    world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    world.BreakMedia();
    for (int second = 0; second < 35; ++second) OutcomesAfter(1s);
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "1");
    world.HealMedia();
    for (int second = 0; second < 90; ++second) OutcomesAfter(1s);
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "0");
}

/// The missing media must not be remembered in the next conference, or a recovery would be reported there.
TEST_F(JoiningUser, HearsNoRecoveryOfMediaInTheNextConference) {
    static int recoveries = 0;
    application.Ignore<IQvoConfMgrNotifyCallback>();  // so that the C function hears it
    qvo_set_uinotify_callback([](unsigned int notice, int, unsigned int, const void*, unsigned int) {
        recoveries += notice == UIMSG_NOTIFY_CONF_NOSTREAM_RECOVER;
    });
    world.AddConference({.id = "123"});
    Join("123");
    Outcomes();
    world.BreakMedia();
    for (int second = 0; second < 25; ++second) OutcomesAfter(1s);
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "1");
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(world.LastCall("nostream_notify")->args.back(), "0");
    world.HealMedia();
    Join("123");
    for (int second = 0; second < 20; ++second) OutcomesAfter(1s);
    EXPECT_EQ(recoveries, 0);
}

class MissingMedia : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    MissingMedia() : JoiningUser(true) {}
};
ON_EACH_ENGINE(MissingMedia);

/// The user can join the media room, but no media arrive there. The library must stop after two rejoins.
TEST_P(MissingMedia, EndsTheConferenceAfterTwoRejoins) {
    world.AddConference({.id = "123", .engine = GetParam()});
    Join("123");
    for (int second = 0; second < 10; ++second) OutcomesAfter(1s);
    world.SetReachable("192.0.2.51", false);
    std::vector<std::string> outcomes;
    for (int second = 0; second < 120; ++second) {
        for (const std::string& outcome : OutcomesAfter(1s)) outcomes.push_back(outcome);
    }
    EXPECT_THAT(outcomes, testing::ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                               "OnJoinConfSuccess", "OnStartReconnectNotify 9",
                                               "OnReconnectSuccessNotify 8", "OnJoinConfSuccess",
                                               "OnConfEndedNotify " + std::to_string(SDKERR_REJOIN)));
}

/// An engine that could not run for a while counts again as often as it has missed.
TEST_P(MissingMedia, IsNotAssumedFromManyCountsAtOnce) {
    world.AddConference({.id = "123", .engine = GetParam()});
    Join("123");
    for (int second = 0; second < 10; ++second) OutcomesAfter(1s);
    const std::string room = OnLogic(&NMXAdaptor::RtcGetJoinRoomId);
    const sorvik::rtc::SRTCPacketCountInfo packets{{}, 1234567};
    for (int i = 0; i < 30; ++i) {
        if (GetParam() == sim::MediaEngine::Nmx) {
            GetNMXInformalEventHandler().onMediaRecvPacketCount(room.c_str(), packets.recvPacketCount);
        } else {
            GetRTCNotifyAdaptor().onMediaRecvPacketCount(&packets);
        }
    }
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(testing::Contains(testing::StartsWith("OnConfNoStream"))));
}

}  // namespace
