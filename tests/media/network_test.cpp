// Reports of poor networks. The library reports the user's network to the application and to the other
// participants, and the participants' networks to the application.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "nmx_sdk/event_handler.h"
#include "nmx_sdk/stats.h"
#include "oko_cfg.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/private.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/telemetry.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using QVOSDK::tagPoorNetWorkQualityInfo;
using testing::ElementsAre;
using testing::IsEmpty;

// The delay is 0 in all three, so loss alone tells them apart. In the tests below, 6 percent lost
// reaches the application as sound state 1 and 11 percent as state 2.
constexpr sim::Network kGood{.delay = 0ms};
constexpr sim::Network kBad{.delay = 0ms, .lossPercent = 6};
constexpr sim::Network kVeryBad{.delay = 0ms, .lossPercent = 11};

class Networks : public JoiningUser {
protected:
    Networks() {
        // The member `conf` is declared further down, but its initializer runs before this body,
        // so the conference exists when the user joins it.
        EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        // Tests start with the microphone on. The test of a muted user turns it off again itself.
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        sim::Settle();
    }
    /// The engine measures every two seconds, and the library judges every two seconds. The two may be up to
    /// that far apart.
    void Wait(std::chrono::seconds time) {
        // Work that is already queued is finished before the clock moves. After that the clock
        // goes in steps of one second with a settle after each, so a timer that is started by one
        // step is counted from that step and not from the end of a long jump. Wait(3s) settles
        // four times.
        sim::Settle();
        for (; time > 0s; time -= 1s) sim::Clock::Advance(1s), sim::Settle();
    }
    // The text of a report may go on after the method's name, hence the prefix. The tests rely on
    // `application.Heard()` giving only what came since its last call, so counting one method also
    // uses up the reports of the others.
    size_t Reports(std::string_view method) {
        sim::Settle();
        return std::ranges::count_if(application.Heard(),
                                     [&](const std::string& report) { return report.starts_with(method); });
    }
    // Does not settle. The callers do so next, through Wait() or Heard().
    static void Rejoin() {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    }
    /// What the application is told of poor networks: "self" or the participant's name, and the states of
    /// sound, video and shares.
    std::vector<std::string> Heard() {
        // The vector has one entry per report, but only the last one gets a text, because only the
        // last payload is read. Two reports in one period give {"", "self 100"}, so
        // ElementsAre("self 100") also proves that there was just one.
        std::vector<std::string> told(Reports("OnPoorNetworkQualityInfoNotify"));
        if (told.empty()) return told;
        const auto info = application.Last<tagPoorNetWorkQualityInfo>();
        // For the user's own network with sound state 1 and the other states 0 this gives "self
        // 100"; for Anna with share state 1 it gives "Anna 001".
        told.back() = (info.isSelf ? "self" : info.name) +
                      (" " + std::to_string(info.audio.status) + std::to_string(info.video.status) +
                       std::to_string(info.share.status));
        return told;
    }
    // The network stays as set after the return, so a later Wait() goes on with it. Some tests
    // ignore the result and call this only to set the network and let time pass.
    std::vector<std::string> HeardAfter(std::chrono::seconds time, const sim::Network& network) {
        world.SetNetwork(network);
        Wait(time);
        return Heard();
    }

    sim::Conference conf = world.AddConference({.id = "123"});
};

// ---- The user's own network ----

class UsersNetwork : public Networks {
protected:
    // This is a state of the whole conference, not of the user. Settling lets the library learn of
    // the change before the test goes on.
    void SetReportsWanted(bool isOn) {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::enableQosBroadcast, isOn);
        sim::Settle();
    }
    /// The states of sound, video and shares that were reported to the other participants since the last
    /// call.
    std::vector<std::string> Broadcasts() {
        Wait(2s);  // the report is sent a little later
        std::vector<std::string> broadcasts;
        for (const sim::Call& call : world.Calls("report_poor_network_quality")) {
            const auto report = call.As<CmsQualityReport>();
            broadcasts.push_back(std::to_string(report.audio.status) + std::to_string(report.video.status) +
                                 std::to_string(report.share.status));
        }
        // Without this, the next call would return the same reports again, and the checks that
        // nothing more was sent would fail.
        world.ClearCalls();
        return broadcasts;
    }
    // Poor states go out to the other participants only once the user has spoken. The wait lets a
    // round of measuring pass with sound in it.
    void Speak() {
        conf.User().Speak(100);
        Wait(2s);
    }
};

// A state has to last before it is told. Three seconds of loss are silent, ten in total give "self
// 100". The swings that follow (3s good, 4s very bad, 3s good) are too short to be told, and only
// the seven further good seconds bring "self 000". A good state is not repeated.
TEST_F(UsersNetwork, ChangeIsReportedAfterSomeSeconds) {
    EXPECT_THAT(HeardAfter(3s, kBad), IsEmpty());
    EXPECT_THAT(HeardAfter(7s, kBad), ElementsAre("self 100"));
    EXPECT_THAT(HeardAfter(3s, kGood), IsEmpty());
    EXPECT_THAT(HeardAfter(4s, kVeryBad), IsEmpty());
    EXPECT_THAT(HeardAfter(3s, kGood), IsEmpty());
    EXPECT_THAT(HeardAfter(7s, kGood), ElementsAre("self 000"));
    EXPECT_THAT(HeardAfter(40s, kGood), IsEmpty());
}

/// A small loss in the last measurement must not keep the shown quality low for ever.
TEST_F(UsersNetwork, IsShownAsGoodAfterVaryingLosses) {
    // Each value lasts two seconds, as long as one measurement. The 1 comes after the real losses
    // and is followed by four measurements without loss, which have to bring the quality back to
    // 4, the value for a good network.
    for (const uint32_t lost : {0, 0, 6, 6, 0, 6, 0, 0, 1, 0, 0, 0, 0}) {
        world.SetNetwork({.delay = 0ms, .lossPercent = lost});
        Wait(2s);
    }
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetLocalVideoNetQuality(), 4u);
}

// Being muted must not hide the poor network from the application, nor make the report come more
// often.
TEST_F(UsersNetwork, IsReportedOnceWhileTheUserIsMuted) {
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    EXPECT_THAT(HeardAfter(10s, kBad), ElementsAre("self 100"));
    EXPECT_THAT(HeardAfter(40s, kBad), IsEmpty());
}

TEST_F(UsersNetwork, IsReportedAgainAfterFiveMinutes) {
    EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
    // The first report falls somewhere in the first 10 seconds, so its repetition is due between
    // 300 and 310 seconds. The 290 seconds end at 300 and must be silent; the next 10 must hold
    // exactly one report. The second pass shows that the time is counted anew from each
    // repetition.
    for (int i = 0; i < 2; ++i) {
        EXPECT_THAT(HeardAfter(290s, kBad), IsEmpty());
        EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
    }
}

TEST_F(UsersNetwork, IsNotReportedAgainBeforeTheChosenTime) {
    // The value replaces the five minutes of the test above: silence until 10 + 890 = 900 seconds,
    // then one report before 910.
    SdkPrivateCallConfManager::SetPoorNetworkQualityThreshold("repeatReportOfDuration", 900);
    EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
    EXPECT_THAT(HeardAfter(890s, kBad), IsEmpty());
    EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
}

TEST_F(UsersNetwork, IsReportedToANewObjectWhileItIsPoor) {
    // Swaps the listening object without moving the clock, so whatever is heard was told because
    // of the registration and not because a repetition was due.
    const auto heardByNewObject = [&] {
        application.Ignore<QVOSDK::IQvoConfDeviceNotifyCallback>();
        application.Listen<QVOSDK::IQvoConfDeviceNotifyCallback>();
        return Heard();
    };
    EXPECT_THAT(heardByNewObject(), IsEmpty());
    EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
    EXPECT_THAT(heardByNewObject(), ElementsAre("self 100"));
    // A rejoin keeps the state: the old object is not told again, yet a new one still learns of
    // it.
    Rejoin();
    EXPECT_THAT(HeardAfter(10s, kBad), IsEmpty());
    EXPECT_THAT(heardByNewObject(), ElementsAre("self 100"));
    EXPECT_EQ(HeardAfter(10s, kGood).size(), 1u);
    EXPECT_THAT(heardByNewObject(), IsEmpty());
    // The network is made poor once more, so that the silence after leaving comes from the leave
    // and not from a good network.
    EXPECT_EQ(HeardAfter(10s, kBad).size(), 1u);
    qvo_conf_leave_conf();
    EXPECT_THAT(heardByNewObject(), IsEmpty());
}

TEST_F(UsersNetwork, IsNotBlamedForASlowComputer) {
    // Twenty seconds are twice what is enough for a report in the other tests. With the main
    // thread delayed, the library tells the engine of the device's state once instead of telling
    // the application of a poor network.
    sim::SetMainThreadDelay(true);
    EXPECT_THAT(HeardAfter(20s, kBad), IsEmpty());
    const auto reports = world.Calls("reportDeviceStatus");
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].As<sorvik::nmx::SRTCDeviceStatus>().value, 1u);
}

TEST_F(UsersNetwork, IsPoorWhileNoMediaArrive) {
    Wait(6s);
    // Drops what was told while the conference started.
    Heard();
    world.BreakMedia();
    Wait(12s);
    // Reports() uses up the list, so the state is read from the last payload and not through
    // Heard(). No loss is set in this test: the missing media alone must lead to state 2.
    EXPECT_GT(Reports("OnAudioQualityNotify"), 0u);
    EXPECT_EQ(application.Last<tagPoorNetWorkQualityInfo>().audio.status, 2u);
    world.HealMedia();
    Wait(20s);
    // The number of reports during the recovery is left open. They are dropped here, so that the
    // last check sees only new ones.
    Heard();
    EXPECT_EQ(application.Last<tagPoorNetWorkQualityInfo>().audio.status, 0u);
    EXPECT_THAT(HeardAfter(20s, kGood), IsEmpty());
}

TEST_F(UsersNetwork, IsReportedToParticipantsWhileTheyWantReports) {
    // The conditions are added one by one: first a very bad network alone, then with reports
    // wanted, then with the user speaking. Only the last brings a broadcast.
    HeardAfter(10s, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());  // the participants do not want these reports
    HeardAfter(10s, kGood);
    SetReportsWanted(true);

    HeardAfter(10s, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());  // the user does not speak
    Speak();
    HeardAfter(4s, kVeryBad);
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
    // An unchanged state is not sent again.
    HeardAfter(20s, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());
    // Ending the reports sends a last "000", since the participants would otherwise keep the poor
    // state that they got before.
    SetReportsWanted(false);
    EXPECT_THAT(Broadcasts(), ElementsAre("000"));
}

/// A bad network leads to a rejoin. The poor state that was reported before still has to be taken back.
TEST_F(UsersNetwork, IsReportedAsGoodAlsoAfterARejoin) {
    SetReportsWanted(true);
    Speak();
    // One and the same loss is state 2 for the application and state 3 for the participants, as
    // the next line shows.
    EXPECT_THAT(HeardAfter(10s, kVeryBad), ElementsAre("self 200"));
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
    Rejoin();
    // The state before the rejoin is remembered, so the same state is not told twice. After the
    // second rejoin the network is good, and the state from before both rejoins has to be taken
    // back on both ways.
    EXPECT_THAT(HeardAfter(10s, kVeryBad), IsEmpty());
    EXPECT_THAT(Broadcasts(), IsEmpty());
    Rejoin();
    EXPECT_THAT(HeardAfter(10s, kGood), ElementsAre("self 000"));
    EXPECT_THAT(Broadcasts(), ElementsAre("000"));
}

/// Otherwise the network would be shown as poor until the user leaves.
TEST_F(UsersNetwork, IsReportedAsGoodAfterTheWaitingRoom) {
    sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    // The settle between the two steps lets the library handle the move out before the user is let
    // in again.
    const auto goOutAndIn = [&] {
        host.MoveToWaitingRoom(conf.User());
        sim::Settle();
        host.LetIn(conf.User());
    };
    EXPECT_THAT(HeardAfter(10s, kBad), ElementsAre("self 100"));
    goOutAndIn();
    // Unlike after a rejoin, the poor state is told anew here.
    EXPECT_THAT(HeardAfter(10s, kBad), ElementsAre("self 100"));
    goOutAndIn();
    EXPECT_THAT(HeardAfter(10s, kGood), ElementsAre("self 000"));
    EXPECT_THAT(HeardAfter(40s, kGood), IsEmpty());
}

/// Each report is sent a little later. Meanwhile the user may have to rejoin the media room.
TEST_F(UsersNetwork, IsReportedAsGoodDuringAMediaRejoin) {
    SetReportsWanted(true);
    Speak();
    HeardAfter(10s, kVeryBad);
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
    world.SetNetwork(kGood);
    // Moves on by 100ms at a time, for ten seconds at most, and stops as soon as the application
    // hears of the good network. The broadcast of that change is still to come then, so the media
    // rejoin falls into the gap. Steps of a second could jump over it.
    for (int i = 0; i < 100 && Heard().empty(); ++i) sim::Clock::Advance(100ms);
    conf.RejoinMedia(1);
    Wait(10s);
    EXPECT_THAT(Broadcasts(), ElementsAre("000"));
}

// The network was already poor before the rejoin and the user was silent. Speaking afterwards must
// still bring out the state, though the network has not changed.
TEST_F(UsersNetwork, IsReportedWhenTheUserSpeaksAfterARejoin) {
    SetReportsWanted(true);
    HeardAfter(10s, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());
    Rejoin();
    Wait(4s);
    Speak();
    Wait(4s);
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
}

// The state is older than the wish for reports. Nothing but the setting changes, so the setting
// itself has to trigger the broadcast.
TEST_F(UsersNetwork, IsReportedAsSoonAsParticipantsWantReports) {
    Speak();
    HeardAfter(10s, kVeryBad);
    SetReportsWanted(true);
    HeardAfter(4s, kVeryBad);
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
}

TEST_F(UsersNetwork, IsNotReportedAfterParticipantsStopWantingReports) {
    SetReportsWanted(true);
    Speak();
    world.SetNetwork(kVeryBad);
    // Stops in the gap between the report to the application and the broadcast, as in the test of
    // the media rejoin, but here the reports are switched off in it.
    for (int i = 0; i < 100 && Heard().empty(); ++i) sim::Clock::Advance(100ms);
    SetReportsWanted(false);
    const std::vector<std::string> broadcasts = Broadcasts();
    // Either nothing was sent, or a "300" that had gone out was followed by "000". A list that
    // ends with "300" would leave the user shown as poor.
    EXPECT_TRUE(broadcasts.empty() || broadcasts.back() == "000");
}

TEST_F(UsersNetwork, IsNotReportedInALargeConference) {
    SetReportsWanted(true);
    // The other conditions are those that lead to "300" elsewhere, so the number of participants
    // is what prevents the broadcast. They join before the user speaks, when no report is due yet.
    conf.JoinMany(100);
    Speak();
    HeardAfter(10s, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());
}

TEST_F(UsersNetwork, IgnoresTheSoundOfAFormerLanguage) {
    const sorvik::nmx::SRTCLocalAudioStats bad{.packetLoss = 30};
    for (int i = 0; i < 10; ++i) {
        // Measurements of a second room, with 30 percent lost, come once a second for ten seconds
        // and lead to state 2, while the user's network itself has no loss set.
        sim::RaiseNmxEvent([&](auto& handler) { handler.onAudioStats("german", nullptr, 0, &bad, 1); });
        Wait(1s);
    }
    EXPECT_THAT(Heard(), ElementsAre("self 200"));
    // After the leave no new measurement of this room can replace the last 30 percent, so the
    // leave has to discard it. Otherwise the state would never return to 0.
    sim::RaiseNmxEvent(
        [](auto& handler) { handler.onLeaveRoom("german", sorvik::nmx::SRTC_LEAVE_BY_USER, {}); });
    EXPECT_THAT(HeardAfter(10s, kGood), ElementsAre("self 000"));
}

/// Leaves the conference as soon as it hears of a poor network.
struct Leaver : EveryCallback<Leaver> {
    template <class... Args>
    void Hear(const std::string& method, const Args&...) {
        // Runs inside the library's own callback, so the conference ends while the library is
        // still delivering the report.
        if (method == "OnPoorNetworkQualityInfoNotify") qvo_conf_leave_conf();
    }
};

TEST_F(UsersNetwork, ApplicationMayLeaveInsideTheReport) {
    Leaver leaver;
    UIDispatcher::GetInstance().Set<QVOSDK::IQvoConfDeviceNotifyCallback>(&leaver);
    HeardAfter(10s, kBad);
    EXPECT_FALSE(conf.User().IsPresent());
    // The dispatcher was given the address of a local object, so it is taken back before that
    // object ends.
    UIDispatcher::GetInstance().Set<QVOSDK::IQvoConfDeviceNotifyCallback>(nullptr);
}

// ---- The other participants' networks ----

class ParticipantsNetwork : public Networks {
protected:
    /// This participant's client reports its network to all.
    static void Report(const sim::Participant& person, uint32_t audio, uint32_t video, uint32_t share) {
        // The call carries all three states, so a 0 takes back what an earlier call reported.
        oko_confctrl_report_poor_network_quality(
            person.Handle(),
            {.audio = {.status = audio}, .video = {.status = video}, .share = {.status = share}});
    }
    /// The quality that is shown beside this participant's picture.
    static uint32_t SignalOf(const sim::Participant& person) {
        sim::Settle();
        return OnLogic([&] {
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(person.Id());
            return CallbackToQvosdkHelper::GetVideoNetQuality(userId, 0);
        });
    }

    // Members are initialized after the base class's constructor, so Anna joins when the user is
    // already in the conference.
    sim::Participant anna = conf.Join("Anna");
};

TEST_F(ParticipantsNetwork, PoorShareIsReportedAndPoorSoundOnlyShown) {
    Heard();
    // The shown quality falls with the worse state: 3 gives 1, 2 gives 2, 1 gives 3, and 4 stands
    // for good. Only the poor share is told to the application, and one lower than it was
    // reported: 2 becomes "Anna 001".
    Report(anna, 2, 3, 0);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(SignalOf(anna), 1u);
    Report(anna, 0, 0, 2);
    EXPECT_THAT(Heard(), ElementsAre("Anna 001"));
    EXPECT_EQ(SignalOf(anna), 2u);
    Report(anna, 1, 0, 0);
    EXPECT_EQ(SignalOf(anna), 3u);
}

TEST_F(ParticipantsNetwork, IsReportedToAUserWhoJoinsLater) {
    qvo_conf_leave_conf();
    sim::Settle();
    // Anna reports once, while the user is out, so the state has to come with the join.
    Report(anna, 3, 0, 0);
    Join(conf.Id());
    EXPECT_EQ(SignalOf(anna), 1u);
}

TEST_F(ParticipantsNetwork, CountsAsGoodAfterTenMinutesWithoutReports) {
    Report(anna, 3, 0, 0);
    // The rejoin must neither lose the state nor keep it from expiring. After 600 seconds it still
    // holds; the 6 seconds that follow leave room for the next check of the library.
    Rejoin();
    Wait(600s);
    EXPECT_EQ(SignalOf(anna), 1u);
    Wait(6s);
    EXPECT_EQ(SignalOf(anna), 4u);
}

TEST_F(ParticipantsNetwork, ReportWaitsUntilItsSenderIsListed) {
    Heard();
    // The join and the message happen in one task on the logic side, so the library gets the
    // report before it can have handled Ben's arrival.
    OnLogic([&] {
        PoorNetworkQualityNotifyInfo info{.share = {.status = 3}};
        CopyText(info.from, conf.Join("Ben").Id());
        MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs(
            {.msgId = CONFCTRL_E_EVT_RECV_POOR_NETWORK_QUALITY,
             .data = MsgPayload::CopyBytes(&info, sizeof info)});
    });
    EXPECT_THAT(Heard(), IsEmpty());
    // Settling alone was not enough, so the report is tried again by the clock. It then comes
    // once, with share state 3 told as 2.
    Wait(1s);
    EXPECT_THAT(Heard(), ElementsAre("Ben 002"));
    Wait(3s);
    EXPECT_THAT(Heard(), IsEmpty());
}

/// If asked to, the media servers measure the networks of all participants.
class MeasuredNetwork : public ParticipantsNetwork {
protected:
    MeasuredNetwork() {
        constexpr uint32_t kCfgEnableSelfProving = 139;
        // The user has joined in the base class already, so the tests depend on the setting taking
        // effect in a running conference.
        OkoSetGlobalInt32Cfg(kCfgEnableSelfProving, 1);
        Heard();
    }
    // Hides the base class's HeardAfter(time, network) by its name, so the tests of this class use
    // Wait() and Heard() to let time pass. The lambda holds its own copy of the text, which keeps
    // the pointer valid while the handler runs.
    std::vector<std::string> HeardAfter(const std::string& json) {
        sim::RaiseNmxEvent([=](auto& handler) { handler.onMrcNetStatusNotify(json.c_str()); });
        return Heard();
    }
};

TEST_F(MeasuredNetwork, IsReportedOnce) {
    Report(anna, 0, 0, 3);
    EXPECT_THAT(Heard(), IsEmpty()) << "Anna's client has reported this";
    sim::TellNetworkOf(anna, {.lossPercent = 30});
    EXPECT_THAT(Heard(), ElementsAre("Anna 220"));
    // The same measurement again changes nothing and is not told. One without loss takes the state
    // back.
    sim::TellNetworkOf(anna, {.lossPercent = 30});
    EXPECT_THAT(Heard(), IsEmpty());
    sim::TellNetworkOf(anna, {});
    EXPECT_THAT(Heard(), ElementsAre("Anna 000"));
}

TEST_F(MeasuredNetwork, IsReportedToAUserWhoJoinsLater) {
    qvo_conf_leave_conf();
    sim::Settle();
    sim::TellNetworkOf(anna, {.lossPercent = 30});
    EXPECT_THAT(Heard(), IsEmpty());
    Join(conf.Id());
    Wait(1s);
    EXPECT_THAT(Heard(), ElementsAre("Anna 220"));
}

TEST_F(MeasuredNetwork, UsersNetworkIsMeasuredAsWell) {
    // A single measurement is enough for Anna, but the user's state has to last, so it is repeated
    // for ten seconds. For the user only the video state becomes poor, where Anna's report has
    // "220".
    for (int i = 0; i < 10; ++i) {
        sim::TellNetworkOf(conf.User(), {.lossPercent = 30});
        Wait(1s);
    }
    EXPECT_THAT(Heard(), ElementsAre("self 020"));
    sim::TellNetworkOf(conf.User(), {});
    Wait(10s);
    EXPECT_THAT(Heard(), ElementsAre("self 000"));
}

/// Good sound does not make up for poor video.
TEST_F(MeasuredNetwork, IsShownAsPoorWhileTheVideoIsPoor) {
    const auto shown = [] {
        return qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetLocalVideoNetQuality();
    };
    sim::TellNetworkOf(conf.User(), {.lossPercent = 30});
    Wait(10s);
    EXPECT_LT(shown(), 3u);
    // The servers have measured only once. The time since then must not raise the shown quality by
    // itself; only their next measurement does.
    Wait(20s);
    EXPECT_LT(shown(), 3u);
    sim::TellNetworkOf(conf.User(), {});
    Wait(10s);
    EXPECT_EQ(shown(), 4u);
}

/// The servers name participants by their ids in the engine or in the conference.
TEST_F(MeasuredNetwork, IsGoodWhenTheServersNoLongerListIt) {
    // Both passes use the same Anna, so each has to end with her state at good for the next to
    // start afresh.
    for (const std::string& id : {std::string(anna.Id()), std::string(anna.RtcUserId())}) {
        // The status decides and not the loss: sound with status 1 is told as 1, while video with
        // 20 percent lost but status 0 stays 0.
        const std::string bad = R"([{"userid":")" + id + R"(","roomid":"r","operType":0,"status":[
            {"type":"audio","delay":50,"jitter":10,"status":1},{"type":"video","packetLoss":20,"status":0}]}])";
        EXPECT_THAT(HeardAfter(bad), ElementsAre("Anna 100"));
        EXPECT_THAT(HeardAfter(bad), IsEmpty());
        // Anna is still listed here, and the next list is of another room, so neither may change
        // her state. Only the empty list of her own room "r" does, and only once, even though a
        // rejoin came in between.
        EXPECT_THAT(HeardAfter(R"({"operType":5,"roomid":"r","userids":[{"userid":")" + id + R"("}]})"),
                    IsEmpty());
        EXPECT_THAT(HeardAfter(R"({"operType":5,"roomid":"other","userids":[]})"), IsEmpty());
        Rejoin();
        EXPECT_THAT(Heard(), IsEmpty());
        EXPECT_THAT(HeardAfter(R"({"operType":5,"roomid":"r","userids":[]})"), ElementsAre("Anna 000"));
        EXPECT_THAT(HeardAfter(R"({"operType":5,"roomid":"r","userids":[]})"), IsEmpty());
    }
    // Broken text, values that are no objects, a null entry, a status of the wrong type and
    // missing fields must all be passed over without a report.
    for (const char* nonsense :
         {"", "[", "7", "[7,null]", R"([{"operType":0,"status":7}])", R"({"operType":5})"}) {
        EXPECT_THAT(HeardAfter(nonsense), IsEmpty()) << nonsense;
    }
}

}  // namespace
