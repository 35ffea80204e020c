// A host pauses a webinar, and its audience waits.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/quality_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "support/engines.h"

namespace {

// Each case takes its media engine from GetParam(), so what it expects must hold for whichever
// engine ON_EACH_ENGINE supplies. Where engines differ, as in the calls that hide videos, the case
// has to choose by the parameter.
class WebinarPause : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    WebinarPause() : JoiningUser(true) {}
};

ON_EACH_ENGINE(WebinarPause);

// The pause is set before the user joins, so it has to be learned from the state found on joining
// and not from a change. Join status 2 goes with the pause and 0 with its end. IsSupersetOf leaves
// room for other reports in between and for either order.
TEST_P(WebinarPause, EndsForAudienceThatJoinedDuringIt) {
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

/// During the pause, the panelists do not expect to be seen. A video that the user asks for must begin only
/// after it.
TEST_P(WebinarPause, DelaysVideosThatTheUserAsksFor) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    const sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Join("5");
    Outcomes();
    // Calls made while joining are dropped, so that the two checks below see only what the watch
    // request and the end of the pause cause.
    world.ClearCalls();
    const int result = OnLogic([&] {
        // The application's userId differs from the participant's id in the engine, so it has to
        // be looked up on the logic side before it goes into the request.
        std::vector<QVOSDK::tagGeneralWatchItemParam> watches{
            {.userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(anna.RtcUserId()),
             .render = 5,
             .watchType = QVOSDK::WATCH_NORMAL}};
        return ConfSDKInterfaceImpl::GeneralWatch(watches);
    });
    // The request succeeds during the pause although no view is set up yet. It has to be
    // remembered, because the view must appear after the pause without a second GeneralWatch.
    EXPECT_EQ(result, 0);
    Outcomes();
    EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    Outcomes();
    EXPECT_TRUE(world.LastCall("setupAllRemoteView"));
}

TEST_P(WebinarPause, HidesVideosThatWereShownBefore) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    const sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("5");
    Outcomes();
    // Replaces the whole list of wanted videos: true asks for Anna's, false passes an empty list,
    // which means that no video is wanted any more.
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
    // The engines hide videos through different calls, so the name to look for depends on the
    // parameter.
    const std::string hide =
        GetParam() == sim::MediaEngine::Nmx ? "muteAllRemoteVideo" : "pullAllRemoteVideo";
    EXPECT_EQ(watch(true), 0);
    world.ClearCalls();
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Outcomes();
    EXPECT_TRUE(world.LastCall(hide));
    // Cleared once more, so that the next check proves a hiding call caused by the empty list and
    // not the one that the pause has already caused.
    world.ClearCalls();
    EXPECT_EQ(watch(false), 0);
    EXPECT_TRUE(world.LastCall(hide));
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    Outcomes();
    // The user gave up the video during the pause. If the library still remembered the first
    // request, it would set up a view here.
    EXPECT_FALSE(world.LastCall("setupAllRemoteView"));
}

/// During the pause the panelists speak among themselves.
TEST_P(WebinarPause, HidesTheSubtitles) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("5");
    Outcomes();
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    // The rounds stand for before, during and after the pause. The last one shows that subtitles
    // return without being opened again, since they are opened just once above the loop.
    for (const uint32_t isPaused : {0, 1, 0}) {
        webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, isPaused);
        sim::Settle();
        // Throws away the reports about the changed state, so that only those about the one
        // subtitle are counted.
        application.Heard();
        anna.Subtitle("Hello");
        sim::Settle();
        const auto isSubtitle = [](const std::string& report) {
            return report.find("Subtitle") != report.npos;
        };
        // One spoken "Hello" leads to two reports that contain "Subtitle" outside the pause and to
        // none during it.
        EXPECT_EQ(std::ranges::count_if(application.Heard(), isSubtitle), isPaused ? 0 : 2);
    }
}

/// Otherwise a host would speak to an audience that hears nothing.
TEST_P(WebinarPause, IsReportedToHosts) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    // Returns the reports since the last call, reduced to the pause and the join status, so that
    // ElementsAre can demand exactly these and catch repeated ones.
    const auto heard = [&] {
        sim::Settle();
        std::vector<std::string> reports = application.Heard();
        std::erase_if(reports, [](const std::string& report) {
            return !report.starts_with("OnConfIsPaused") && !report.starts_with("OnJoinStatus");
        });
        return reports;
    };
    const auto pause = [&](uint32_t isPaused) {
        webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, isPaused);
        return heard();
    };
    Join("5", "member-5");
    heard();
    // The user joined as a panelist, who is told nothing about the pause.
    EXPECT_THAT(pause(1), testing::IsEmpty()) << "a panelist";
    // The pause began while the user was a panelist. Becoming cohost must bring the report at
    // once, although the conference status does not change at this moment.
    oko_confctrl_set_cohost(anna.Handle(), webinar.User().Id().c_str(), 1);
    EXPECT_THAT(heard(), testing::ElementsAre("OnConfIsPausedChanged 1"));
    EXPECT_THAT(pause(0), testing::ElementsAre("OnConfIsPausedChanged 0"));
    EXPECT_THAT(pause(1), testing::ElementsAre("OnConfIsPausedChanged 1"));
    // The event for the audience may be late.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBINAR_STATES_RESULT, 0);
    // Neither the late event nor the status that comes with a new participant may repeat a pause
    // that the cohost already knows of.
    webinar.Join("Ben");
    EXPECT_THAT(heard(), testing::IsEmpty());

    // The pause itself was reported before, so the move to the audience adds just the join status.
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_THAT(heard(), testing::ElementsAre("OnJoinStatusChanged 2"));
}

/// The host may join during the pause, or come back after a break.
TEST_P(WebinarPause, IsReportedToAHostWhoJoinsDuringIt) {
    sim::Conference webinar =
        world.AddConference({.id = "5", .hostPassword = "host", .engine = GetParam(), .isWebinar = true});
    // Paused before the user joins with the host password, so no change of the status is there to
    // trigger the report.
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    Join("5", "host");
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnConfIsPausedChanged 1"));
    // In the first round the pause outlasts the reconnection, in the second it ends meanwhile.
    for (const uint32_t isPaused : {1, 0}) {
        // The delay must be set before the rejoin starts. It keeps the user out for three seconds,
        // so the status set below falls into the gap and has to be noticed after the return.
        world.DelayNext("join_conf", std::chrono::seconds(3));
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, isPaused);
        sim::Settle();
        sim::Clock::Advance(std::chrono::seconds(3));
        sim::Settle();
        // With isPaused 1 no end may be reported, not even a passing one caused by the rejoin.
        // With 0 the end is reported exactly once.
        EXPECT_EQ(std::ranges::count(application.Heard(), "OnConfIsPausedChanged 0"), isPaused ? 0 : 1);
    }
}

TEST_P(WebinarPause, IsReportedToAUserMovedToTheAudience) {
    sim::Conference webinar = world.AddConference({.id = "5", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("5", "member-5");
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    sim::Settle();
    // As a panelist the user has heard nothing of the pause. Dropping earlier reports makes sure
    // that the status below comes from the move.
    application.Heard();
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnJoinStatusChanged 2"));
}

}  // namespace
