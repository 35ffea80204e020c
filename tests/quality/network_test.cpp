/*
 * Checks how poor networks are judged, told to the application and passed on to the other
 * participants. OwnNetwork feeds audio figures of the engine into the media manager and moves the
 * clock from check to check. PeersNetwork raises reports about others, from conference control or
 * from the media server. The results are read as short texts such as "self 100", whose digits are
 * the states of sound, video and shares. Reading them also uses them up, so a test sometimes reads
 * just to drop what came before.
 */
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_cfg.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "quality/in_meeting.h"
#include "sim/confctrl.h"
#include "sim/telemetry.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using QVOSDK::tagPoorNetWorkQualityInfo;
using sorvik::nmx::SRTCLocalAudioStats;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr SRTCLocalAudioStats kGood{.bitRate = 40};
// A packet loss of 6 is told to the user as state 1, and the 11 below as state 2.
constexpr SRTCLocalAudioStats kBad{.bitRate = 40, .packetLoss = 6};
constexpr SRTCLocalAudioStats kVeryBad{.bitRate = 40, .packetLoss = 11};
// The time between two checks, so 150 checks make the five minutes of a test below.
constexpr auto kCheck = 2s;

class Networks : public InMeeting {
protected:
    /// What the application is told of poor networks: "self", or whose it is, and how sound, video and shares
    /// do.
    std::vector<std::string> Told() {
        std::vector<std::string> told = Reports("OnPoorNetworkQualityInfoNotify");
        if (told.empty()) return told;
        const auto info = application.Last<tagPoorNetWorkQualityInfo>();
        // The application keeps the last record, so just the last report gets its details. Earlier
        // ones stay as they are and still count.
        told.back() = (info.isSelf ? "self" : info.name) +
                      (" " + std::to_string(info.audio.status) + std::to_string(info.video.status) +
                       std::to_string(info.share.status));
        return told;
    }
};

// ---- The user's own ----

class OwnNetwork : public Networks {
protected:
    OwnNetwork() {
        // The microphone counts as open unless a test closes it.
        OnLogic([] { DeviceManager::GetInstance().m_micDetail.status = kDeviceOpen; });
    }
    void Send(const SRTCLocalAudioStats& stats) {
        OnLogic([&] { Media().HandleRtcNotifyAudioStats("", {&stats, 1}, {&stats, 1}); });
    }
    std::vector<std::string> ToldAfter(int checks, const SRTCLocalAudioStats& stats) {
        Send(stats);
        // The figures are sent once and stay in force for all checks. Settling after each step
        // lets one check finish before the clock moves again.
        for (int i = 0; i < checks; ++i) sim::Clock::Advance(kCheck), sim::Settle();
        return Told();
    }
    /// How sound, video and shares do as the others hear of it, since the last call.
    std::vector<std::string> Broadcasts() {
        // These two seconds also count for the figures sent last.
        sim::Clock::Advance(kCheck);  // the report comes a little later
        sim::Settle();
        std::vector<std::string> broadcasts;
        for (const sim::Call& call : world.Calls("report_poor_network_quality")) {
            const auto report = call.As<CmsQualityReport>();
            broadcasts.push_back(std::to_string(report.audio.status) + std::to_string(report.video.status) +
                                 std::to_string(report.share.status));
        }
        // The next call then returns just newer reports.
        world.ClearCalls();
        return broadcasts;
    }
    void Speak() {
        sorvik::nmx::SRTCVolumeInfo volume{.volume = 100};
        CopyText(volume.userId, conf.User().RtcUserId());
        OnLogic([&] {
            // The volume is reported under the user's name in the engine, so that the user is
            // taken for someone who speaks. Without that the others are told nothing.
            for (int i = 0; i < 5; ++i) Media().HandleRtcNotifyUserVolumeStats({&volume, 1});
        });
    }
};

TEST_F(OwnNetwork, IsToldWhenItHasBeenBadForAWhileAndWhenItIsGoodAgain) {
    EXPECT_THAT(ToldAfter(2, kBad), IsEmpty());
    // A state has to last for three checks, or six seconds, before it is told.
    EXPECT_THAT(ToldAfter(1, kBad), ElementsAre("self 100"));
    // One good check, two very bad ones and two good ones are all too short to change what was
    // told. The third good check in a row takes it back.
    EXPECT_THAT(ToldAfter(1, kGood), IsEmpty());
    EXPECT_THAT(ToldAfter(2, kVeryBad), IsEmpty());
    EXPECT_THAT(ToldAfter(2, kGood), IsEmpty());
    EXPECT_THAT(ToldAfter(1, kGood), ElementsAre("self 000"));
    EXPECT_THAT(ToldAfter(20, kGood), IsEmpty());
}

TEST_F(OwnNetwork, IsToldOnceWhileTheUserIsMute) {
    OnLogic([] { DeviceManager::GetInstance().m_micDetail.status = kDeviceClosed; });
    // A closed microphone does not hold back the first notice.
    EXPECT_THAT(ToldAfter(3, kBad), ElementsAre("self 100"));
    EXPECT_THAT(ToldAfter(20, kBad), IsEmpty());
}

TEST_F(OwnNetwork, IsToldAgainAfterFiveMinutes) {
    ToldAfter(3, kBad);
    // The first notice came with the third check. The next is due 150 checks of 2 seconds later,
    // so 149 stay silent.
    EXPECT_THAT(ToldAfter(149, kBad), IsEmpty());
    EXPECT_EQ(ToldAfter(1, kBad).size(), 1u);
    EXPECT_THAT(ToldAfter(149, kBad), IsEmpty());
    EXPECT_EQ(ToldAfter(1, kBad).size(), 1u);
}

TEST_F(OwnNetwork, IsNotBlamedForASlowComputer) {
    // While the main thread is slow, bad figures say little about the network. The user is told
    // nothing, and the engine hears of a frozen system instead.
    sim::SetMainThreadDelay(true);
    EXPECT_THAT(EngineHearsAfter([] {}), IsEmpty());
    EXPECT_THAT(ToldAfter(10, kBad), IsEmpty());
    // The empty function changes nothing. It serves to collect what the engine heard during the
    // ten checks.
    EXPECT_THAT(EngineHearsAfter([] {}), ElementsAre("system freezed 1"));
}

TEST_F(OwnNetwork, IsPoorWhileNothingArrives) {
    ToldAfter(1, kGood);
    const auto count = [&](uint64_t packets) {
        // The number is a running count of packets, so the same value twice means that nothing has
        // arrived in between.
        OnLogic([&] { Media().HandleRtcNotifyMediaStreamRecvPktNotify("", packets); });
        return Reports("OnAudioQualityNotify").size();
    };
    EXPECT_EQ(count(7), 0u);
    EXPECT_EQ(count(7), 1u);
    // This is told at the next check, without the wait of three, although the audio figures are
    // good.
    EXPECT_EQ(ToldAfter(1, kGood), std::vector<std::string>{"self 200"});
    EXPECT_EQ(count(8), 0u);
    // One more notice follows when the count has moved on, and then there is silence.
    EXPECT_EQ(ToldAfter(1, kGood).size(), 1u);
    EXPECT_THAT(ToldAfter(5, kGood), IsEmpty());
}

TEST_F(OwnNetwork, IsToldToTheOthersWhileTheyListen) {
    ToldAfter(3, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());  // nobody wants to know
    ToldAfter(3, kGood);
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(1); });

    ToldAfter(3, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());  // the user says nothing
    Speak();
    ToldAfter(1, kVeryBad);
    // The others hear of it when the switch is on and the user speaks. What the user is told as
    // state 2 goes out to them as 3.
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
    ToldAfter(10, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(0); });
    // Turning the switch off takes back the poor state that the others still know of.
    EXPECT_THAT(Broadcasts(), ElementsAre("000"));
}

/// A bad network leads to a rejoin, and what was told before it still has to be taken back.
TEST_F(OwnNetwork, IsToldAsGoodAlsoAfterARejoin) {
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(1); });
    Speak();
    EXPECT_THAT(ToldAfter(3, kVeryBad), ElementsAre("self 200"));
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // Both notices depend on what was told before the rejoin. If that were forgotten, good figures
    // would be no change and nothing would be sent.
    EXPECT_THAT(ToldAfter(3, kGood), ElementsAre("self 000"));
    EXPECT_THAT(Broadcasts(), ElementsAre("000"));
}

TEST_F(OwnNetwork, IsToldToTheOthersAsSoonAsTheyListen) {
    Speak();
    ToldAfter(5, kVeryBad);
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(1); });
    // The network has been bad for long enough already, so one check after the switch is enough to
    // prepare a report.
    ToldAfter(1, kVeryBad);
    // The waiting report is dropped, and the next round shows that this does not block a later
    // one.
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(0); });  // while the report waits
    EXPECT_THAT(Broadcasts(), IsEmpty());
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(1); });
    ToldAfter(1, kVeryBad);
    EXPECT_THAT(Broadcasts(), ElementsAre("300"));
}

TEST_F(OwnNetwork, IsNoConcernOfManyPeople) {
    OnLogic([] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(1); });
    // The conditions are otherwise those under which a report goes out, so its absence is due to
    // the number of people.
    conf.JoinMany(100);
    sim::Settle();
    Speak();
    ToldAfter(3, kVeryBad);
    EXPECT_THAT(Broadcasts(), IsEmpty());
}

/// Leaves the conference as soon as it hears of a poor network.
struct Leaver : EveryCallback<Leaver> {
    // Receives each callback with its name. The leave call is made inside the notice, so the code
    // that sends it must not count on the conference afterwards.
    template <class... Args>
    void Hear(const std::string& method, const Args&...) {
        if (method == "OnPoorNetworkQualityInfoNotify") qvo_conf_leave_conf();
    }
};

TEST_F(OwnNetwork, MayMakeTheApplicationLeaveAtOnce) {
    Leaver leaver;
    UIDispatcher::GetInstance().Set<QVOSDK::IQvoConfDeviceNotifyCallback>(&leaver);
    ToldAfter(3, kBad);
    EXPECT_FALSE(conf.User().IsPresent());
    OnLogic([] { EXPECT_EQ(GetConfFactory()->GetConfObject(), nullptr); });
    // The callback object is local, so it is taken out before it goes.
    UIDispatcher::GetInstance().Set<QVOSDK::IQvoConfDeviceNotifyCallback>(nullptr);
}

// ---- Everybody else's ----

class PeersNetwork : public Networks {
protected:
    // Plays a report that another participant sends about their own network, and waits until it is
    // handled.
    void Report(const std::string& pid, uint32_t audio, uint32_t video, uint32_t share) {
        PoorNetworkQualityNotifyInfo info{};
        CopyText(info.from, pid);
        info.audio.status = audio;
        info.video.status = video;
        info.share.status = share;
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_RECV_POOR_NETWORK_QUALITY, 0, 0, info);
        sim::Settle();
    }
    /// How the network is drawn beside Anna's picture.
    uint32_t SignalOf(const sim::Participant& person) {
        sim::Settle();
        return OnLogic([&] {
            // The picture is known by a user id, which is looked up from the participant id on the
            // logic thread.
            const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(person.Id());
            return CallbackToQvosdkHelper::GetVideoNetQuality(userId, 0);
        });
    }

    // Anna joins after the base class has set up the conference, so the tests start with her
    // present.
    sim::Participant anna = conf.Join("Anna");
};

TEST_F(PeersNetwork, IsToldInWordsWhereTheUserSuffersFromIt) {
    // Drops what was reported before the test.
    Told();
    // Without a poor share nothing is told in words, but the signal drops. It is 4 less the worst
    // state: 3 gives 1, 2 gives 2 and 1 gives 3.
    Report(anna.Id(), 2, 3, 0);
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_EQ(SignalOf(anna), 1u);
    Report(anna.Id(), 0, 0, 2);
    // The application gets one step less than was reported, so a share state of 2 becomes 1.
    EXPECT_THAT(Told(), ElementsAre("Anna 001"));
    EXPECT_EQ(SignalOf(anna), 2u);
    Report(anna.Id(), 1, 0, 0);
    EXPECT_EQ(SignalOf(anna), 3u);
    // The user's own report comes back as well and must be passed over.
    Report(conf.User().Id(), 3, 3, 3);
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(PeersNetwork, IsGoodAgainAfterALongSilence) {
    Report(anna.Id(), 3, 0, 0);
    // After 120 * 5 = 600 seconds the report still holds. The next step passes that time, and the
    // signal returns to 4.
    for (int i = 0; i < 120; ++i) sim::Clock::Advance(5s), sim::Settle();
    EXPECT_EQ(SignalOf(anna), 1u);
    sim::Clock::Advance(5s);
    EXPECT_EQ(SignalOf(anna), 4u);
}

TEST_F(PeersNetwork, IsTriedAgainUntilTheSenderIsListed) {
    Told();
    OnLogic([&] {
        PoorNetworkQualityNotifyInfo info{.share = {.status = 3}};
        // Ben joins within the same job that delivers his report, so the list of participants
        // cannot contain him yet. Raising the event in the usual way would let his arrival be
        // handled first.
        CopyText(info.from, conf.Join("Ben").Id());
        MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs(
            {.msgId = CONFCTRL_E_EVT_RECV_POOR_NETWORK_QUALITY,
             .data = MsgPayload::CopyBytes(&info, sizeof info)});
    });
    EXPECT_THAT(Told(), IsEmpty());
    // The report is tried again after a second, when Ben is listed. Once told, it is not repeated.
    sim::Clock::Advance(1s);
    EXPECT_THAT(Told(), ElementsAre("Ben 002"));
    sim::Clock::Advance(3s);
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(PeersNetwork, IsTheMediaServersMatterWhenThatOneMeasures) {
    constexpr uint32_t kCfgEnableSelfProving = 139;
    OkoSetGlobalInt32Cfg(kCfgEnableSelfProving, 1);
    Told();
    // With this setting, what participants say about themselves is ignored, even a share state of
    // 3 that would otherwise be told.
    Report(anna.Id(), 0, 0, 3);
    EXPECT_THAT(Told(), IsEmpty());

    const auto toldAfter = [&](std::string json) {
        // Puts in Anna's real id, which is known just at run time. The id must not contain the
        // word itself, or the loop would not end.
        for (size_t at; (at = json.find("ANNA")) != json.npos;) json.replace(at, 4, anna.Id());
        OnLogic([&] { Media().HandleRtcNotifyMrcNetStatus(json); });
        return Told();
    };
    const std::string bad = R"([{"userid":"ANNA","roomid":"r","operType":0,"status":[
        {"type":"audio","delay":50,"jitter":10,"status":1},{"type":"video","packetLoss":20,"status":0}]}])";
    EXPECT_THAT(toldAfter(bad), ElementsAre("Anna 100"));
    // The same state again is no change and is not told.
    EXPECT_THAT(toldAfter(bad), IsEmpty());
    // This kind of message lists people of a room. Anna stays poor while she is listed or when
    // another room is meant, and is good again once the list of her room lacks her.
    EXPECT_THAT(toldAfter(R"({"operType":5,"roomid":"r","userids":[{"userid":"ANNA"}]})"), IsEmpty());
    EXPECT_THAT(toldAfter(R"({"operType":5,"roomid":"other","userids":[]})"), IsEmpty());
    EXPECT_THAT(toldAfter(R"({"operType":5,"roomid":"r","userids":[]})"), ElementsAre("Anna 000"));
    EXPECT_THAT(toldAfter(R"({"operType":5,"roomid":"r","userids":[]})"), IsEmpty());
    toldAfter(bad);
    // A single entry of this kind takes the poor state back too, without a list.
    EXPECT_THAT(toldAfter(R"([{"userid":"ANNA","roomid":"r","operType":4}])"), ElementsAre("Anna 000"));
    // Broken JSON, wrong types and absent members must neither stop the program nor change a
    // state.
    for (const char* nonsense :
         {"", "[", "7", "[7,null]", R"([{"operType":0,"status":7}])", R"({"operType":5})"}) {
        EXPECT_THAT(toldAfter(nonsense), IsEmpty()) << nonsense;
    }
    // The media server may also know people by their names in the engine.
    EXPECT_THAT(toldAfter(R"([{"userid":")" + anna.RtcUserId() +
                          R"(","roomid":"r","operType":0,"status":[{"type":"audio","status":1}]}])"),
                ElementsAre("Anna 100"));
}

}  // namespace
