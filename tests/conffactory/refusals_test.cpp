// The servers or the media engine are busy and refuse a request. If the application knows already that the
// user is in the conference, the library repeats the request, and the user stays. The library only gives up
// after 100 seconds, or if the servers name a reason to keep the user out.

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/event_records.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/capi/interpret.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "support/own_voice.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

const auto kIsOut = testing::AnyOf(StartsWith("OnConfEnded"), StartsWith("OnJoinConfFailed"));

class Refusals : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    Refusals() : JoiningUser(true) {
        world.SetEngineOfNew(GetParam());
        login.LogIn();
        Outcomes();
    }
    ~Refusals() override { End(); }

    /// What the user has done before, and what brings the user into the conference.
    struct WayIn {
        const char* name;
        sim::ConferenceInfo info;
        std::function<void()> before;
        std::function<void()> enter;
    };
    std::vector<WayIn> WaysIn() {
        const auto join = [this] { Join("123"); };
        const auto letIn = [this] { anna->LetIn(conf->User()); };
        const auto rejoinWaitingRoom = [=, this] {
            join();
            Outcomes();
            world.BreakSignalling();
            OutcomesWithin(30s);
            conf->DropUser();
            world.HealSignalling();
            OutcomesWithin(120s);
        };
        std::vector<WayIn> ways = {
            {"from the waiting room", {.hasWaitingRoom = true}, join, letIn},
            {"from the waiting room, long after a rejoin",
             {.hasWaitingRoom = true},
             rejoinWaitingRoom,
             letIn},
            {"when the host comes", {.waitsForHost = true}, join, [this] { AnnaComes(); }},
            {"by a rejoin", {}, join, &LoseHeartbeat},
            {"by a call", {}, [this] { conf->CallUser("Anna"); }, [] { Accept(); }},
            {"by a creation", {}, [] {}, [] { Create(); }},
            {"from a breakout conference",
             {},
             [this] { JoinBreakoutConf(); },
             [] {
                 const QVOSDK::tagReturnConfParam devices{};
                 OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
             }}};
        if (GetParam() == sim::MediaEngine::Nmx)
            ways.push_back(
                {"from a live stream that fails", {.isWebinar = true, .isLiveForAudience = true}, join, [] {
                     qvo_conf_3L_webinar_pull_stream(0);
                 }});
        return ways;
    }
    void JoinBreakoutConf() {
        Join("123");
        Outcomes();
        OpenBreakoutConfs(*conf, *anna);
        sim::Settle();
        const QVOSDK::tagJoinBreakoutConfByIdParam second{.breakoutId = "2"};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&second); });
    }
    void AnnaComes() { anna = conf->Join({.name = "Anna", .role = sim::Role::Host}); }
    static void LoseHeartbeat() { sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEART_HANGUP, ConfHandle()); }
    static void Accept() {
        const tagQvoDeviceState devices{1, 1, 1};
        EXPECT_EQ(qvo_conf_accept_conf_ex(ConfHandle(), 1, &devices, {}), SDKERR_SUCCESS);
    }
    static void Create() {
        tagQvoCreateConfInfo info{};
        CopyText(info.subject, "Now");
        info.mediaType = 21;
        EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
    }

    void Prepare(const WayIn& way) {
        sim::ConferenceInfo info = way.info;
        info.id = "123";
        info.engine = GetParam();
        conf = world.AddConference(info);
        if (!info.waitsForHost) AnnaComes();
        way.before();
        OutcomesAfter(5s);
        world.ClearCalls();
    }
    /// The servers or the engine answer all these requests with "busy", until the test calls ForgetPlans.
    void Refuse(const char* operation) {
        for (int i = 0; i < 60; ++i) world.FailNext(operation, SDKERR_SERVER_BUSY);
    }
    size_t Places() {
        return std::ranges::count_if(world.Conferences(),
                                     [](const sim::Conference& each) { return each.User().IsPresent(); });
    }
    void End() {
        world.ForgetPlans();
        qvo_conf_leave_conf();
        Outcomes();
        for (sim::Conference each : world.Conferences()) each.End();
        Outcomes();
    }

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};
ON_EACH_ENGINE(Refusals);

class RefusalsOnNmx : public Refusals {};
ON_NMX(RefusalsOnNmx);

TEST_P(Refusals, OfAFewSecondsEndNoConference) {
    const char* const room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    for (const WayIn& way : WaysIn()) {
        for (const char* operation : {"join_conf", "report_joinconf", "subscribe_conf_info", room}) {
            SCOPED_TRACE(std::string(way.name) + ", " + operation);
            Prepare(way);
            Refuse(operation);
            way.enter();
            EXPECT_THAT(OutcomesWithin(3s), Not(Contains(kIsOut)));
            world.ForgetPlans();
            EXPECT_THAT(OutcomesWithin(20s), Not(Contains(kIsOut)));
            EXPECT_EQ(Places(), 1u);
            EXPECT_LE(world.Calls(operation).size(), 5u);
            End();
        }
    }
}

TEST_P(Refusals, OfTwoMinutesAreToldAsOneEnd) {
    for (const WayIn& way : WaysIn()) {
        for (const char* operation : {"join_conf", "report_joinconf", "subscribe_conf_info"}) {
            SCOPED_TRACE(std::string(way.name) + ", " + operation);
            Prepare(way);
            Refuse(operation);
            way.enter();
            EXPECT_THAT(OutcomesWithin(99s), Not(Contains(kIsOut)));
            EXPECT_THAT(OutcomesWithin(kLongestRejoin - 99s), Contains(kIsOut).Times(1));
            EXPECT_EQ(qvo_conf_is_inconf(), 0);
            EXPECT_EQ(Places(), 0u);
            EXPECT_LE(world.Calls(operation).size(), 20u);
            End();
        }
    }
}

TEST_P(Refusals, AfterARejoinDoNotEndTheBreakoutConference) {
    Prepare({.before = [this] { JoinBreakoutConf(); }});
    Refuse("report_joinconf");
    LoseHeartbeat();
    EXPECT_THAT(OutcomesWithin(3s), Not(Contains(kIsOut)));
    world.ForgetPlans();
    EXPECT_THAT(OutcomesWithin(20s), Not(Contains(kIsOut)));
    EXPECT_EQ(Places(), 1u);
    EXPECT_LE(world.Calls("report_joinconf").size(), 5u);
}

/// The user has clicked "join" and waits for an answer, so the application is told at once.
TEST_P(Refusals, OfAFirstJoinAreToldAtOnce) {
    const char* const room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    for (const char* operation : {"join_conf", room}) {
        SCOPED_TRACE(operation);
        conf = world.AddConference({.id = "123", .engine = GetParam()});
        Refuse(operation);
        Join("123");
        EXPECT_THAT(OutcomesWithin(3s), ElementsAre(StartsWith("OnJoinConfFailed")));
        End();
    }
}

/// The user accepts a call, and the servers are too busy to let the user in. This test plays what the user,
/// the host and the network may do before the library asks again.
TEST_P(Refusals, OfACallLeaveTimeForAnything) {
    const sim::Conference next = world.AddConference({.id = "200", .engine = GetParam()});
    const auto acceptWhileBusy = [&] {
        conf = world.AddConference({.id = "123", .password = "135246", .engine = GetParam()});
        AnnaComes();
        conf->CallUser("Anna");
        Outcomes();
        world.FailNext("join_conf", SDKERR_SERVER_BUSY);
        Accept();
        EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    };
    acceptWhileBusy();
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    EXPECT_THAT(OutcomesWithin(10s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(OwnVoice::IsHeardIn(*conf));
    qvo_conf_leave_conf();
    Outcomes();

    acceptWhileBusy();
    qvo_conf_leave_conf();
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre(StartsWith("OnConfEnded"), "OnJoinConfSuccess"));
    EXPECT_TRUE(next.User().IsPresent() && !conf->User().IsPresent());
    qvo_conf_leave_conf();
    Outcomes();

    acceptWhileBusy();
    conf->End();
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre(kIsOut));
    EXPECT_EQ(qvo_conf_is_inconf(), 0);

    acceptWhileBusy();
    world.BreakSignalling();
    OutcomesWithin(10s);
    world.HealSignalling();
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(OwnVoice::IsHeardIn(*conf));
    End();

    acceptWhileBusy();
    world.FailNext("join_conf", sim::kConferenceFull);
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre(kIsOut));
    End();

    acceptWhileBusy();
    world.BreakSignalling();
    OutcomesWithin(5s);
    conf->End();
    conf = world.AddConference({.id = "123", .engine = GetParam()});
    world.HealSignalling();
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre(kIsOut));
    EXPECT_FALSE(conf->User().IsPresent());
}

/// Conference control may send the first join of a created conference by itself.
TEST_P(RefusalsOnNmx, OfAJoinThatTheLibraryHasNotSentAreAnsweredByAJoin) {
    constexpr uint32_t kHandle = 5000;
    world.ClearCalls();
    world.LoseNext("create_conf");
    Create();
    Outcomes();
    conf = world.AddConference({.id = "123"});
    tagCONFCTRL_S_CREATE_CONF_RESULT created{.mediaType = 21, .skipJoinRequest = 1};
    created.confServerType = QVOSDK::CONF_SERVER_NMX;
    CopyText(created.confId, conf->Id());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CREATE_CONF_RESULT, kHandle, 0, created);
    Outcomes();
    EXPECT_THAT(world.Calls("join_conf"), IsEmpty());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, kHandle, SDKERR_SERVER_BUSY);
    EXPECT_THAT(OutcomesWithin(20s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The engine refuses to encrypt when the user enters, and accepts it later. The conference must count as
/// encrypted all the same.
TEST_P(RefusalsOnNmx, ToEncryptDoNotHideThatTheConferenceIsEncrypted) {
    Prepare({.info = {.isEncrypted = true}, .before = [this] { conf->CallUser("Anna"); }});
    for (int i = 0; i < 3; ++i) world.RefuseNext("registerPacketFrameObserver", 7);
    Accept();
    EXPECT_THAT(OutcomesWithin(10s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(OnLogic([] { return CallbackToQvosdkHelper::GetMeetingInfo().isSupportE2E; }));
    EXPECT_TRUE(OnLogic([] { return CurrentConf()->isChipEncrypt; }));
}

/// The connection breaks before the first list of participants, and the next conference begins under the same
/// id. No list has named the uuid of the first one.
TEST_P(Refusals, DoNotLetTheNextConferenceHearTheUser) {
    for (const bool isNext : {false, true}) {
        SCOPED_TRACE(isNext);
        conf = world.AddConference({.id = "123", .engine = GetParam()});
        AnnaComes();
        Refuse("report_joinconf");
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        qvo_conf_join_by_confid("123", "", &devices);
        OutcomesWithin(5s);
        world.BreakSignalling();
        OutcomesWithin(8s);
        if (isNext) {
            conf->End();
            conf = world.AddConference({.id = "123", .engine = GetParam()});
            AnnaComes();
        } else {
            conf->DropUser();
        }
        OutcomesWithin(8s);
        world.Heal();
        OutcomesWithin(5s);
        world.ForgetPlans();
        OutcomesWithin(20s);
        EXPECT_TRUE(conf->User().IsPresent());
        EXPECT_EQ(OwnVoice::IsHeardIn(*conf), !isNext);
        End();
    }
}

}  // namespace
