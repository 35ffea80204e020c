// Whoever gives up on his way into a conference is out of it, whatever the servers still answer, and the next
// conference can be joined.

#include <functional>

#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "support/groups.h"
#include "support/misuse.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Way and End below hold functions that take a Story by reference, so its name has to be known
// before its body is.
struct Story;

// The name becomes part of the test's name through NameOf, so it has to be letters and digits, and
// unlike the others in the table. The test's body also compares it with "BrokenLine", which has to
// be changed there as well if the row is renamed.
struct Way {
    const char* name;
    std::function<void(Story&)> begin;
};
// After act, the test logs in and joins another conference straight away, so act has to do
// whatever giving up needs, including any waiting.
struct End {
    const char* name;
    std::function<void(Story&)> act;
};

// googletest finds this by the type of its argument, which is why it stands in the same namespace
// as Way. Without it, a failure would be printed with the raw bytes of the parameter.
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}
void PrintTo(const End& end, std::ostream* out) {
    *out << end.name;
}

/// What a step of a story may use.
struct Story {
    // The world and the login belong to the fixture; a story refers to them and may not outlive
    // it.
    sim::World& world;
    sim::MediaEngine engine;
    sim::Conference conf;
    ClientLogin& login;
    // Join is a member of the fixture, and the steps in the tables are functions without one, so
    // it is handed to them here.
    std::function<int(const std::string&)> join;
};

// Success means that the request was taken, not that he is in. What DelayNext, LoseNext or
// BreakSignalling has prepared shows later, and so has to be set up before this call.
void Ask(Story& story) {
    EXPECT_EQ(story.join("100"), SDKERR_SUCCESS);
}
void JoinWithNonce(Story&) {
    tagQvoNonceConfInfo info{};
    CopyText(info.confId, "100");
    info.isOpenMic = 1;
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&info), SDKERR_SUCCESS);
}
void Create(Story&) {
    tagQvoCreateConfInfo info{};
    CopyText(info.subject, "Now");
    info.mediaType = 17;
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
}
// Asks the factory by way of RunOnLogic and waits for the value. It is the handle that the factory
// holds at that moment, of a ringing call or of the conference that he is in. Tests that need it
// after accepting, refusing or leaving keep a copy first.
uint32_t RingingHandle() {
    return RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
}
// Raises the event directly, with the same number and the same two values 77 and 78 at each call.
// Two calls therefore look like one invitation that comes twice, which the tests about repeated
// invitations rely on. It returns after the client has had time to deal with it.
void Invite(sim::MediaEngine engine) {
    tagCONFCTRL_S_CONF_INCOMING_INFO call{};
    CopyText(call.confId, "100");
    call.confServerType = static_cast<int32_t>(engine);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING, 77, 78, &call, sizeof call);
    sim::Settle();
}

// A row first prepares the trouble and then starts the join, since the trouble strikes the next
// request of that name. The comma operator keeps that order. LateRoom delays both spellings
// because the Nmx engine is asked with joinRoom and the Rtc engine with JoinRoom, and the row does
// not ask which one it has.
const Way kWays[] = {
    {"LateAuthentication", [](Story& s) { s.world.DelayNext("get_conf_authinfo", 12s), Ask(s); }},
    {"LostAuthentication", [](Story& s) { s.world.LoseNext("get_conf_authinfo"), Ask(s); }},
    {"LateAnswer", [](Story& s) { s.world.DelayNext("join_conf", 12s), Ask(s); }},
    {"LostAnswer", [](Story& s) { s.world.LoseNext("join_conf"), Ask(s); }},
    {"LateRoom",
     [](Story& s) { s.world.DelayNext("joinRoom", 12s), s.world.DelayNext("JoinRoom", 12s), Ask(s); }},
    {"BrokenLine", [](Story& s) { s.world.BreakSignalling(), Ask(s); }},
    {"LateLogin", [](Story& s) { s.world.DelayNext("log_in", 12s), JoinWithNonce(s); }},
    {"LateCascade",
     [](Story& s) {
         // A cascading join begins with this question, so the delay holds him up before the
         // conference itself is asked for.
         s.world.DelayNext("anonymous_auth", 12s);
         const tagQvoConfAdvanceSet devices{};
         EXPECT_EQ(qvo_conf_join_cascading_conf("ab", "100", "", &devices), SDKERR_SUCCESS);
     }},
    {"LateCreation", [](Story& s) { s.world.DelayNext("create_conf", 12s), Create(s); }},
    {"LostCreation", [](Story& s) { s.world.LoseNext("create_conf"), Create(s); }},
    {"Ringing", [](Story& s) { s.conf.CallUser("Olivia"); }},
    {"AcceptedCall",
     [](Story& s) {
         s.conf.CallUser("Olivia");
         // The call has to have come in before RingingHandle can return its handle.
         sim::Settle();
         // A call is accepted with join_conf too. It is set here so that the acceptance goes out
         // and its answer is lost.
         s.world.LoseNext("join_conf");
         EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), SDKERR_SUCCESS);
     }},
    {"Invitation", [](Story& s) { Invite(s.engine); }},
};

const End kEnds[] = {
    {"Leaves", [](Story&) { qvo_conf_leave_conf(); }},
    {"LogsOut", [](Story& s) { s.login.LogOut(); }},
    {"WaitsFirst",
     [](Story&) {
         // Eighty seconds are well beyond the 12 s by which the ways are late. A late join has
         // then succeeded and a lost one has been given up by the client itself, which is why the
         // next step asks whether there is anything to leave.
         sim::Clock::Advance(80s);
         sim::Settle();
         if (qvo_conf_is_inconf()) qvo_conf_leave_conf();
     }},
};

class OnTheWay : public JoiningUser,
                 public testing::WithParamInterface<std::tuple<Way, End, sim::MediaEngine>> {
protected:
    OnTheWay() : JoiningUser(true) {
        // A request to create a conference, as Create makes it, names no engine. The world has to
        // know before the story begins which one to give it.
        world.SetEngineOfNew(Engine());
        login.LogIn();
        // Outcomes returns what was reported since it was last called. Taking the reports of the
        // log-in here keeps them out of the lists that the test compares.
        Outcomes();
    }
    static sim::MediaEngine Engine() { return std::get<2>(GetParam()); }

    // Declared before story, which keeps a reference to it: members are made in this order and
    // destroyed in the reverse one.
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(Engine())}};
    // Conference "100" is added here, before any way begins, because the ways that ask for a
    // number ask for this one.
    Story story{world, Engine(), world.AddConference({.id = "100", .engine = Engine()}), login,
                [this](const std::string& id) { return Join(id); }};
};

// Starts one way, gives it up by one end, and then joins "200". What counts is that late or lost
// answers to the first neither keep him in "100" nor disturb the second.
TEST_P(OnTheWay, WhoGivesUpIsOutAndMayJoinAnother) {
    const auto& [way, end, engine] = GetParam();
    way.begin(story);
    sim::Settle();
    // Someone on his way counts as being in a conference already, so a second join is refused at
    // once. This also shows that the way is still open when the end is applied.
    EXPECT_EQ(Join("200"), SDKERR_CONF_EXIST);
    end.act(story);
    Outcomes();
    // Mended after he has given up, so that giving up itself happens on a broken line. The next
    // join needs the servers again.
    if (std::string_view(way.name) == "BrokenLine") world.HealSignalling();
    // Called whichever end it was, so that LogsOut needs no branch of its own.
    login.LogIn();

    auto next = world.AddConference({.id = "200", .engine = engine});
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    // ElementsAre allows this one report and no other, so an answer to the abandoned join that was
    // passed on within these 20 s would fail the test.
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre("OnJoinConfSuccess"));
    // Time for whatever is still on its way for the first conference. The reports are dropped; the
    // checks that follow look at where he is.
    OutcomesAfter(60s);
    EXPECT_TRUE(next.User().IsPresent());
    EXPECT_FALSE(story.conf.User().IsPresent());
    EXPECT_EQ(qvo_conf_is_inconf(), 1);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_FALSE(next.User().IsPresent());
}

// For example "LateAnswerLeavesNmx". googletest demands that the names within a suite differ, so
// the engine has to be part of them.
std::string NameOf(const testing::TestParamInfo<OnTheWay::ParamType>& info) {
    const auto& [way, end, engine] = info.param;
    return std::string(way.name) + end.name + (engine == sim::MediaEngine::Nmx ? "Nmx" : "Rtc");
}

// Thirteen ways, three ends and two engines make 78 tests. A new row in either table is combined
// with all the others by itself.
INSTANTIATE_TEST_SUITE_P(All, OnTheWay,
                         testing::Combine(testing::ValuesIn(kWays), testing::ValuesIn(kEnds),
                                          testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc)),
                         NameOf);

/// The same on both engines.
class Leaving : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    Leaving() : JoiningUser(true) {}

    // Expects exactly one report, so whatever was reported before has to be taken with Outcomes
    // first.
    void Enter(const std::string& id) {
        EXPECT_EQ(Join(id), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    }
    /// Its answer comes two seconds later.
    void CancelJoin(const std::string& id) {
        // Set before the join, as it concerns the next join_conf. The Outcomes after Join lets the
        // request go out, so that he leaves while its answer is pending; a caller's next join
        // overlaps with that answer.
        world.DelayNext("join_conf", 2s);
        Join(id);
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
    }
    /// They let him in, and he hears neither that nor whether he is out again.
    void GiveUpUnheard(const std::string& id, uint32_t leaveResult) {
        // What is lost is the answer, not the request: the servers have him in the conference, as
        // the callers check. As the client has heard no answer, it has no handle from one when it
        // leaves.
        world.LoseNext("join_conf");
        // With sim::kNoAnswer the leave stays unanswered; with a number such as 7 the servers
        // answer it with that refusal.
        world.FailNext("leave_conf", leaveResult);
        Join(id);
        OutcomesAfter(5s);
        qvo_conf_leave_conf();
        Outcomes();
    }
    /// Not before the wait is over, but within the time after it.
    void ExpectToBeLetInForGood(const sim::Conference& conf, std::chrono::seconds wait,
                                std::chrono::seconds time) {
        // Checked second by second, so a failure shows when a report came too early. With a wait
        // of 9 s and a time of 1 s, nine seconds have to be silent and the success has to come in
        // the tenth.
        for (; wait > 0s; wait -= 1s) EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(time), ElementsAre("OnJoinConfSuccess"));
        // An answer to an earlier join may still arrive in this minute, and must neither be
        // reported nor put him out.
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
        EXPECT_TRUE(conf.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
    // The form in which the tests see the report of an end: Ended(7) is "OnConfEndedNotify 7".
    static std::string Ended(uint32_t result) { return "OnConfEndedNotify " + std::to_string(result); }
    /// Whether the user's microphone, camera and speaker are open there.
    static std::vector<uint32_t> OpenDevices(const sim::Conference& conf) {
        // The microphone and the camera are read from the servers' record of him, the speaker from
        // the client's own device manager, as the speaker is read from nothing in that record
        // here.
        const tagCONFCTRL_S_PARTICIPANT user = conf.User().Record();
        const uint32_t speaker =
            qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr()->GetSpeakerState();
        // The order is microphone, camera, speaker, and callers compare by it. The record says
        // muted, so it is turned round: isMute 1 gives 0.
        return {!user.isMute, uint32_t(user.cameraState), speaker};
    }

    // The tests write "100" and "200" as literals and then look at first and second, so the
    // numbers here must stay in step with them. Tests that create a conference bring a ClientLogin
    // of their own.
    sim::Conference first = world.AddConference({.id = "100", .engine = GetParam()});
    sim::Conference second = world.AddConference({.id = "200", .engine = GetParam()});
};

/// The host sends him there while his media room is still being joined.
TEST_P(Leaving, ForTheWaitingRoomIsWhatAJoinMayComeTo) {
    sim::Conference webinar = world.AddConference({.id = "300", .engine = GetParam(), .isWebinar = true});
    sim::Participant host = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    // The two engines spell the call differently, and a delay under the wrong name would strike
    // nothing. The three seconds keep him between being let in and being in the media room, which
    // is when the host moves him.
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    Join("300");
    Outcomes();
    host.MoveToWaitingRoom(webinar.User());
    // The join ends with one success, whose status says waiting room. If it waited for the media
    // room instead, he would hear nothing for as long as he is at the door.
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    const auto joined = application.Last<QVOSDK::tagJoinConfResultInfo>();
    EXPECT_EQ(joined.joinStatus, QVOSDK::JOIN_STATUS_WAITING_ROOM);
    EXPECT_EQ(joined.meetingInfo.confServerType, static_cast<QVOSDK::tagConfServerType>(GetParam()));
    EXPECT_EQ(joined.meetingInfo.isWebinar, 1u);
    EXPECT_EQ(joined.meetingInfo.selfConfRole, QVOSDK::CONF_ROLE_AUDIENCE);
    EXPECT_STRNE(joined.meetingInfo.audienceJoinUri, "");
    // The delayed answer of the media room falls into this time and must not be reported as a
    // second success, nor bring him in.
    EXPECT_THAT(OutcomesAfter(40s), IsEmpty());
    EXPECT_TRUE(webinar.User().IsWaiting());
    host.LetIn(webinar.User());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(webinar.User().IsPresent());
}

/// His camera would stay lit although he is nowhere.
TEST_P(Leaving, ClosesTheDevicesAlsoWhenAGroupCannotBeAskedFor) {
    const sim::Participant host = first.Join({.name = "Harry", .role = sim::Role::Host});
    // Both are open from the start, so that there is something to close at the end.
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1};
    EXPECT_EQ(qvo_conf_join_by_confid("100", "", &open), 0);
    Outcomes();
    OpenGroups(first, host);
    Outcomes();
    // The first refusal meets the join of the group, the others his attempts to return to the main
    // conference. He therefore ends up in neither.
    for (int i = 0; i < 5; ++i) world.RefuseNext("join_conf", 7);  // nor the way back
    const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); }), 0);
    // Just the last report counts here: the failed change may be announced before it, but
    // SDKERR_REJOIN has to conclude it.
    EXPECT_EQ(Outcomes().back(), Ended(SDKERR_REJOIN));
    // Closing is seen in the last call that the engine got, with "0" as its first argument.
    // Recording goes by the same name in both engines, the camera does not.
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    EXPECT_EQ(world.LastCall("adjustRecordingVolume")->args[0], "0");
    EXPECT_EQ(world.LastCall(isNmx ? "enableLocalVideo" : "pushLocalVideo")->args[0], "0");
}

// The user is told of his leaving although the servers still have him, and the leave is made up
// for once the line is back. Joining "200" afterwards shows that the repetition does not reach
// into the next conference.
TEST_P(Leaving, IsMadeUpForWhenTheServersDidNotHearIt) {
    Enter("100");
    world.BreakSignalling();
    qvo_conf_leave_conf();
    // He is not kept waiting for the line: within 25 s he hears that he has left by himself,
    // exactly as if the servers had confirmed it.
    EXPECT_THAT(OutcomesAfter(25s), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
    EXPECT_TRUE(first.User().IsPresent());
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
    Enter("200");
}

/// For the way back he has left once already, which they did not hear either.
TEST_P(Leaving, IsMadeUpForAlsoWhenHeGivesUpHisWayBack) {
    Enter("100");
    world.BreakSignalling();
    // Starts the way back directly instead of waiting until the client notices the break. The 22 s
    // that follow let it try on the broken line, where nothing reaches the servers.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(22s);
    EXPECT_TRUE(first.User().IsPresent());
    qvo_conf_leave_conf();
    Outcomes();
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
}

/// The line breaks when they have let him in, and is not yet known as broken when he gives up.
TEST_P(Leaving, IsMadeUpForWhenTheAnswerToTheJoinWasLostWithIt) {
    GiveUpUnheard("100", sim::kNoAnswer);
    EXPECT_TRUE(first.User().IsPresent());
    // The break comes after he has given up, so it cannot have been the reason for the unanswered
    // leave. The return of the line is what has to bring the repetition about.
    world.BreakSignalling();
    OutcomesAfter(20s);
    world.HealSignalling();
    Outcomes();
    EXPECT_FALSE(first.User().IsPresent());
}

/// Nor does a conference that he could not create instead keep him there.
TEST_P(Leaving, IsMadeUpForAlsoAfterACreationThatHasFailed) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    // In the first round the line is not reported as broken before the creation, in the second it
    // is. The leave for "100" has to survive the creation in both.
    for (const bool isLineKnownToBreak : {false, true}) {
        SCOPED_TRACE(isLineKnownToBreak);
        GiveUpUnheard("100", sim::kNoAnswer);
        if (isLineKnownToBreak) world.BreakSignalling();
        sim::Settle();
        // The creation gets no answer and fails by the client's own patience. The eight steps of
        // five seconds, 40 s together, leave room for that before the line is mended.
        world.LoseNext("create_conf");
        const tagQvoCreateConfInfo info{.mediaType = 17};
        EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
        for (int time = 0; time < 8; ++time) OutcomesAfter(5s);
        world.HealSignalling();
        Outcomes();
        EXPECT_FALSE(first.User().IsPresent());
        // Lets the rest of this round run out before the next one joins the same conference.
        OutcomesAfter(10s);
    }
}

/// On a line that stands, they have not heard it, or refuse it without a word.
TEST_P(Leaving, IsRepeatedBeforeTheNextConferenceWhenNobodyHasConfirmedIt) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    for (const bool isCreating : {false, true}) {
        SCOPED_TRACE(isCreating);
        // The servers answer the leave with 7, after a join whose answer was lost. Nothing has
        // taken him out 12 s later, so the repetition has to come from the next join or creation.
        GiveUpUnheard("100", 7);
        OutcomesAfter(12s);
        EXPECT_TRUE(first.User().IsPresent());
        const tagQvoCreateConfInfo info{.mediaType = 17};
        EXPECT_EQ(isCreating ? qvo_conf_create_conf(&info) : Join("200"), SDKERR_SUCCESS);
        // The success for the new conference and his absence from the old one are checked
        // together: the leave has to go out before the new join, since afterwards it could strike
        // the new conference.
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        EXPECT_FALSE(first.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// Without a handle, the servers take him out of wherever he is.
TEST_P(Leaving, IsNotMadeUpForWhenHeHasAcceptedACallSince) {
    // With the answer lost, the client has no handle for "100" and could repeat the leave just
    // without one. Accepting the call has to cancel that repetition.
    world.LoseNext("join_conf");
    Join("100");
    OutcomesAfter(2s);
    qvo_conf_leave_conf();
    Outcomes();
    second.CallUser("Olivia");
    sim::Settle();
    EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
    // A break and its mending are what makes the client repeat leaves that were not confirmed. If
    // the one for "100" were still remembered, it would now take him out of "200".
    world.BreakSignalling();
    OutcomesAfter(1s);
    world.HealSignalling();
    Outcomes();
    EXPECT_TRUE(second.User().IsPresent());
}

// With FailNext the request goes out and the servers' answer refuses it; with RefuseNext the call
// itself returns 7. In both cases he hears at once that he has left, and the second attempt within
// five seconds goes unreported.
TEST_P(Leaving, IsTriedAgainWhenTheServersDoNotLetHimGo) {
    for (const bool isRefusedAtOnce : {false, true}) {
        Enter("100");
        isRefusedAtOnce ? world.RefuseNext("leave_conf", 7) : world.FailNext("leave_conf", 7);
        qvo_conf_leave_conf();
        EXPECT_THAT(Outcomes(), ElementsAre(Ended(SDKERR_LEFT_BY_SELF)));
        EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
        EXPECT_FALSE(first.User().IsPresent());
    }
}

/// That to the management server need not have changed.
TEST_P(Leaving, IsTriedAgainWithTheNextLinkToTheServersOfConferences) {
    Enter("100");
    // Three refusals outlast what the client tries by itself: a fourth attempt within the 25 s
    // would have got through, and he would not be present at the check below.
    for (int time = 0; time < 3; ++time) world.RefuseNext("leave_conf", 7);
    qvo_conf_leave_conf();
    for (int time = 0; time < 5; ++time) OutcomesAfter(5s);
    EXPECT_TRUE(first.User().IsPresent());
    // Raised with the status that holds already. The event itself has to set off the next attempt,
    // not a difference between two values.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_STATUS_CHANGE, oko_confctrl_get_confctrl_status());
    sim::Settle();
    EXPECT_FALSE(first.User().IsPresent());
}

TEST_P(Leaving, ByEndingTakesAsLongAsTheServersNeed) {
    // The conference has a host password, and he joins with it, because the test is about ending
    // it for everybody.
    const auto host = [&] {
        return world.AddConference({.id = "300", .hostPassword = "h", .engine = GetParam()});
    };
    auto conf = host();
    Join("300", "h");
    Outcomes();
    world.RefuseNext("end_conf", 7);
    // A refusal at once comes back as the return value. It is not reported as well, and he stays
    // in the conference, so the application may simply try again.
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), 7);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_TRUE(conf.User().IsPresent());

    // Here the request is taken but its answer never comes. He hears nothing at first and still
    // counts as inside, so Join("100") is refused, and within 20 s the client reports the end
    // without the answer.
    world.LoseNext("end_conf");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(Join("100"), SDKERR_CONF_EXIST);
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre(StartsWith("OnConfEndedNotify")));
    EXPECT_FALSE(conf.User().IsPresent());
    Enter("100");
}

/// The servers may still refuse the end.
TEST_P(Leaving, ByEndingIsForGoodWhenTheApplicationQuitsAtOnce) {
    Enter("100");
    // The end is taken and refused later by an answer, which can come no earlier than after
    // qvo_conf_uninit.
    world.FailNext("end_conf", 7);
    // Both calls run in one piece, so no answer can be handled between them. He must be out all
    // the same, and so quitting may not rely on the end having worked.
    OnLogic([] {
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    });
    sim::Settle();
    EXPECT_FALSE(first.User().IsPresent());
}

/// He waited at the door when the link broke, and would still believe that he comes back.
TEST_P(Leaving, ForTheWaitingRoomIsNoReasonNotToHearOfTheEnd) {
    Enter("100");
    first.Join({.name = "Olivia", .role = sim::Role::Host}).MoveToWaitingRoom(first.User());
    Outcomes();
    // Keeps the way back unfinished, so that the end of the conference meets him during the
    // reconnection.
    world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 3s);
    // Makes the client believe that the link to this conference broke. It starts to reconnect,
    // which the report below confirms, although the last thing that he was told there was to wait.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEART_HANGUP, first.User().Handle());
    EXPECT_THAT(Outcomes(), ElementsAre("OnStartReconnectNotify 9"));
    first.End();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify")));
}

/// Others do not know that the user still waits for the servers.
TEST_P(Leaving, MayBeCalledBeforeAnEndIsConfirmed) {
    // Two ways of being called elsewhere while the end is unconfirmed: an invitation, and a call
    // that he accepts. The call must not report anything by merely ringing.
    const std::function<void()> kCalls[] = {[&] { Invite(GetParam()); },
                                            [&] {
                                                first.CallUser("Olivia");
                                                EXPECT_THAT(Outcomes(), IsEmpty());
                                                EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), 0);
                                            }};
    for (const auto& call : kCalls) {
        // No number is given, so the world chooses one and the test reads it with Id(). Each round
        // gets a conference of its own.
        auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
        Join(conf.Id(), "h");
        Outcomes();
        world.LoseNext("end_conf");
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        call();
        // The order is part of the rule: the old conference has to be over for the application
        // before the success of the new one is reported.
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify"), "OnJoinConfSuccess"));
        EXPECT_TRUE(first.User().IsPresent());
        EXPECT_FALSE(conf.User().IsPresent());
        // The client's wait for the lost answer to the end would run out in this minute, and must
        // not end the new conference.
        EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_P(Leaving, AnUnconfirmedEndIsNotInTheWayOfTheNextAccount) {
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    login.LogIn();
    Outcomes();
    auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
    Join(conf.Id(), "h");
    Outcomes();
    world.LoseNext("end_conf");
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    // Logging out settles the open end: it is reported now, and not later to the next account, as
    // the silent minute after joining "100" shows.
    login.LogOut();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnConfEndedNotify")));
    login.LogIn();
    Outcomes();
    Enter("100");
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_P(Leaving, AClickThatComesLateTouchesNoConference) {
    first.CallUser("Olivia");
    Outcomes();
    // Kept for the second click, which comes when the call has long become a conference.
    const uint32_t call = RingingHandle();
    EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // Forgets the join_conf of the first acceptance, so that the check below speaks of the late
    // clicks alone.
    world.ClearCalls();
    // Twice the same answer for two cases: a handle that was valid once and one that no call had.
    // The refusals that follow must be just as harmless to the conference that he is in.
    EXPECT_EQ(static_cast<uint32_t>(qvo_conf_accept_conf(call, 0)), SDKERR_CONF_NOT_EXIST);
    EXPECT_EQ(static_cast<uint32_t>(qvo_conf_accept_conf(4711, 0)), SDKERR_CONF_NOT_EXIST);
    qvo_conf_reject_conf(call);
    qvo_conf_reject_conf(4711);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_FALSE(world.LastCall("join_conf"));
    EXPECT_TRUE(first.User().IsPresent());
}

TEST_P(Leaving, ACallThatCannotBeAcceptedIsInNobodysWay) {
    Enter("200");
    qvo_conf_leave_conf();
    first.CallUser("Olivia");
    Outcomes();
    // Both requests fail at once, the acceptance and the refusal that the client sends after it.
    // What remains to free the caller is leave_conf, which is expected within the next seconds.
    world.RefuseNext("join_conf", 7);
    world.RefuseNext("reject_conf", 7);
    EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), 7);  // and nothing else is heard of it
    sim::Settle();
    // The 7 came back as the return value; a report of the same failure would tell the application
    // twice.
    EXPECT_THAT(application.Heard(), testing::Not(Contains(StartsWith("OnAcceptConfResult"))));
    EXPECT_TRUE(world.LastCall("reject_conf"));
    EXPECT_TRUE(OutcomesAfter(6s).empty());
    EXPECT_TRUE(world.LastCall("leave_conf")) << "it would ring on for the caller";
    Enter("200");
    // The failed call must not have taken the details of the next conference with it: they are
    // filled in again after this join.
    EXPECT_NE(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetMeetingInfo().mediaType, 0u);
}

/// He is back where he sees himself before a join.
TEST_P(Leaving, ShowsHisPreviewAgainAlsoWhenTheMediaRoomRefusesHim) {
    const tagQvoVideoWndBasicInfo preview{3, 7, 0, 0};
    // The preview window is set before the join, so there is one to come back to when the join
    // fails.
    EXPECT_EQ(qvo_conf_set_video_window(1, &preview), 0);
    // One failure would not be enough, as the client then turns to another server. After the third
    // the join is reported as failed, and the preview has to be on again.
    for (int i = 0; i < 3; ++i) {  // other servers are tried
        world.FailNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 5);
    }
    Join("100");
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
    EXPECT_EQ(qvo_media_get_video_preview_state(), 1u);
}

/// The answers do not say which conference they are about.
TEST_P(Leaving, TheNextJoinIsNotAnsweredForTheOneBefore) {
    // He asks for "300" without its password, so an answer about it differs from one about "100"
    // and would show up as a wrong report.
    world.AddConference({.id = "300", .password = "secret", .engine = GetParam()});
    // before is the delay of the abandoned question, own that of the new one, and needed the time
    // within which the new join has to succeed.
    struct Case {
        sim::milliseconds before, own, needed;
    };
    // In the first case the old answer comes after 5 s, the own after 8 s, and he is in within 9
    // s. In the second the own answer would be immediate, but the old one takes 5 s, so he has 6
    // s. In the third the old one takes 60 s, and 16 s have to do: it is not waited for without
    // limit.
    for (const auto& [before, own, needed] : {Case{5s, 8s, 9s}, Case{5s, 0s, 6s}, Case{60s, 0s, 16s}}) {
        world.DelayNext("get_conf_authinfo", before);
        Join("300");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("get_conf_authinfo", own);
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(needed), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        OutcomesAfter(60s);
    }
}

/// A refusal names no conference, and both may be the same.
TEST_P(Leaving, WhoCancelsAndJoinsAgainHasTheAnswerToThat) {
    const sim::Participant host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const bool isFirstRefused : {false, true}) {
        // std::ref lets the loop run over the fixture's own objects instead of copies.
        for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
            SCOPED_TRACE(next.Id() + (isFirstRefused ? " after a refusal" : " after a success"));
            // Locked during the first join, the conference refuses it; unlocked again before the
            // second, it lets him in. The answer to the first is thus a refusal or a success, and
            // neither may pass for the answer to the second.
            oko_confctrl_lockconf(host.Handle(), isFirstRefused);
            CancelJoin("100");
            oko_confctrl_lockconf(host.Handle(), 0);
            world.DelayNext("join_conf", 2s);
            EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
            // The answer to the cancelled join falls into these two seconds. The one to his new
            // join was delayed by 2 s as well and is due after them.
            EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
            EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
            EXPECT_FALSE(first.User().IsPresent() || second.User().IsPresent());
        }
    }
}

/// Also when the servers take some time to say where it is.
TEST_P(Leaving, WhoCancelsASlowJoinAndTriesItAgainIsLetInForGood) {
    for (const auto authentication : {0s, 6s}) {
        // One delay for the join that he cancels and one for the join that he tries again.
        for (int i = 0; i < 2; ++i) world.DelayNext("join_conf", 7s);
        Join("100");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("get_conf_authinfo", authentication);
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        // With a delayed authentication, 6 s for it and 7 s for the join make 13 s, within the 14
        // s allowed. Nothing may be reported in the first seven, when the answer to the cancelled
        // join arrives.
        ExpectToBeLetInForGood(first, 7s, 7s);
    }
}

/// The answer to the other conference comes first, and says nothing about this one's.
TEST_P(Leaving, WhoCancelsTwoSlowJoinsAndTriesTheLastAgainIsLetInForGood) {
    // The three delays serve the two cancelled joins and the last one. The first two answers are
    // due about a second after he tries "100" again.
    for (int i = 0; i < 3; ++i) world.DelayNext("join_conf", 7s);
    Join("200");
    Outcomes();
    qvo_conf_leave_conf();
    Join("100");
    for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    // Sent at once, the last join would be answered after 7 s. Twelve silent seconds show that it
    // is held back until the answers to the cancelled ones are out of the way.
    ExpectToBeLetInForGood(first, 12s, 1s);
}

/// The other one in between was held back for a shorter time than this one has to be.
TEST_P(Leaving, WhoCancelsASlowJoinAndAnotherAndTriesTheFirstAgainIsLetInForGood) {
    for (const bool isInvited : {false, true}) {
        SCOPED_TRACE(isInvited);
        // An invitation is answered with a different request, so in that round the second delay is
        // left for the last join; otherwise the join of "100" uses it up.
        for (int i = 0; i < 2; ++i) world.DelayNext("join_conf", 9s);
        Join("200");
        OutcomesAfter(2s);
        qvo_conf_leave_conf();
        // Both arms of the conditional need the same type, hence the cast of Join's result to
        // void.
        isInvited ? sim::InviteUser(first, "Anna") : void(Join("100"));
        Outcomes();
        qvo_conf_leave_conf();
        for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
        EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
        // The answer to the first "200" comes about a second after he tries it again, and that to
        // "100" later still. He is let in after nine quiet seconds, not on the strength of the
        // early one.
        ExpectToBeLetInForGood(second, 9s, 1s);
    }
}

TEST_P(Leaving, WhoIsInvitedToWhatHeHasGivenUpIsLetInForGood) {
    for (const bool wasInvited : {false, true}) {
        SCOPED_TRACE(wasInvited);
        // Delays the request by which he got on his way, as an invitation and a number use
        // different ones.
        world.DelayNext(wasInvited ? "answer_invite_join_conf" : "join_conf", 4s);
        wasInvited ? sim::InviteUser(first, "Anna") : void(Join("100"));
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        sim::InviteUser(first, "Anna");
        // The answer to what he gave up is due after 4 s. The new acceptance waits for it: three
        // seconds of silence, and he is in by the fifth.
        ExpectToBeLetInForGood(first, 3s, 2s);
    }
}

/// He is asked by nobody, and may have other plans meanwhile.
TEST_P(Leaving, WhoLeavesBeforeAnInvitationIsAcceptedHasRefusedIt) {
    // The open answer to this join holds back the acceptance of the invitation, so he can leave
    // before it has been sent.
    world.DelayNext("join_conf", 4s);
    Join("100");
    Outcomes();
    qvo_conf_leave_conf();
    sim::InviteUser(first, "Anna");
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    const std::vector<sim::Call> answers = world.Calls("answer_invite_join_conf");
    // Exactly one answer, and a refusal: the acceptance that was held back must not follow later.
    // ASSERT stops the test here, since the next line reads the first element.
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].args[0], "0");
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(second.User().IsPresent());
    EXPECT_FALSE(first.User().IsPresent());
}

/// The answer to his first join is lost, and he has no patience.
TEST_P(Leaving, WhoTriesAgainAndAgainIsLetIn) {
    // Just the first answer is lost. Three tries of 4 s and 3 s more make about 15 s, so the time
    // for which the client waits on account of the lost answer may not start anew with each try.
    world.LoseNext("join_conf");
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
        OutcomesAfter(4s);
        qvo_conf_leave_conf();
        Outcomes();
    }
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(Leaving, TheNextJoinIsNotAnsweredForTheOneBeforeBySlowServers) {
    world.AddConference({.id = "300", .password = "secret", .engine = GetParam()});
    // Enough delays for questions that are asked again, so that no answer comes quickly by chance.
    for (int i = 0; i < 6; ++i) world.DelayNext("get_conf_authinfo", 18s);
    Join("300");
    OutcomesAfter(1s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    std::vector<std::string> heard;
    // Stops at the first report, whenever it comes within a minute, and that has to be the success
    // for "100". A report about the password of "300" would end the loop as well and fail the
    // check.
    for (int i = 0; i < 60 && heard.empty(); ++i) heard = OutcomesAfter(1s);
    EXPECT_THAT(heard, ElementsAre("OnJoinConfSuccess"));
}

/// He waits no longer for it than who tries once.
TEST_P(Leaving, WhoTriesAgainHearsThatTheServersAreSilent) {
    // Covers the questions of both joins, so the second hears nothing either. It must still fail
    // within 30 s of its own start, and not be drawn out by the wait for the first.
    for (int i = 0; i < 3; ++i) world.LoseNext("get_conf_authinfo");
    Join("100");
    OutcomesAfter(5s);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));
}

TEST_P(Leaving, LeadsNobodyToTheConferenceBefore) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    // Pairs the question that such a join asks first with the call that asks it, so that the loop
    // below can delay the right one.
    const std::pair<const char*, std::function<int(const char*)>> ways[] = {
        {"anonymous_auth",
         [](const char* confId) {
             const tagQvoConfAdvanceSet devices{};
             return qvo_conf_join_cascading_conf("ab", confId, "", &devices);
         }},
        {"get_link_conf_random",
         [](const char* confId) {
             tagQvoRandomConfInfo link{};
             CopyText(link.confId, confId);
             return qvo_conf_link_enter_conf_with_password_value(&link);
         }},
    };
    for (const auto& [question, join] : ways) {
        // Who tries the same one again has the first answer, and waits no longer than for that.
        for (const auto& [next, seconds] : {std::pair(&first, 16), std::pair(&second, 21)}) {
            SCOPED_TRACE(question + (" for " + next->Id()));
            for (int i = 0; i < 3; ++i) world.DelayNext(question, 16s);
            EXPECT_EQ(join("100"), SDKERR_SUCCESS);
            OutcomesAfter(1s);
            qvo_conf_leave_conf();
            Outcomes();
            EXPECT_EQ(join(next->Id().c_str()), SDKERR_SUCCESS);
            for (int i = 0; i < seconds; ++i) OutcomesAfter(1s);
            // Both conferences are checked, so that being led to the wrong one fails as surely as
            // being nowhere.
            EXPECT_EQ(first.User().IsPresent(), next == &first);
            EXPECT_EQ(second.User().IsPresent(), next == &second);
            qvo_conf_leave_conf();
            // Answers that are still delayed, by 16 s at most, run out here before the next round.
            for (int i = 0; i < 40; ++i) OutcomesAfter(1s);
        }
    }
}

TEST_P(Leaving, TheAnswerToACallIsNotThatToAJoinByTheRoomsNumber) {
    first.CallUser("Harry");
    sim::Settle();
    const uint32_t call = RingingHandle();
    world.LoseNext("join_conf");
    EXPECT_EQ(qvo_conf_accept_conf(call, 0), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    // Both answers to the join by "800" are lost, so that the test can raise them itself, with the
    // contents that matter.
    world.LoseNext("get_conf_authinfo");
    world.LoseNext("join_conf");
    Join("800");
    sim::Settle();
    tagCONFCTRL_S_CONF_AUTHINFO room{};
    room.confServerType = static_cast<uint32_t>(GetParam());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_AUTHINFO, 0, 0, room);
    sim::Settle();
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    CopyText(answer.confId, "100");
    // The answer carries the number he is joining now, but the handle of the call that he has
    // given up. The handle has to decide: taken by its number, it would be reported as a success.
    CopyText(answer.vmrId, "800");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, call, 0, answer);
    EXPECT_THAT(Outcomes(), IsEmpty());
}

/// A conference has its own number and that of its room: whoever gets nowhere with the one tries the other.
TEST_P(Leaving, WhoTriesTheOtherNumberOfAConferenceIsLetIn) {
    // The number of the room comes in vmrConferenceId or in vmrId, depending on the kind of
    // conference. Both answers name "100" as the conference and "200" as its room.
    tagCONFCTRL_S_SIGNATURE_INFO ofMeeting{}, ofWebinar{};
    CopyText(ofMeeting.vmrConferenceId, "200");
    CopyText(ofWebinar.vmrId, "200");
    for (tagCONFCTRL_S_SIGNATURE_INFO answer : {ofMeeting, ofWebinar}) {
        CopyText(answer.confId, "100");
        answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
        for (const sim::Conference& next : {first, second}) {
            world.LoseNext("join_conf");
            // He tries the other number first and gets no answer. That failed join must not claim
            // the answer to the next one, though the answer names both numbers.
            Join(next.Id() == "100" ? "200" : "100");
            EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));
            world.LoseNext("join_conf");
            EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
            sim::Settle();
            // When he has asked for "200", confId does not match what he asked for, and the room's
            // number has to be compared as well.
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, next.User().Handle(), 0, answer);
            EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

TEST_P(Leaving, AnAnswerThatComesTwiceIsNotThatToTheNextJoin) {
    for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
        // The second copy of the answer comes a second later, when he has left and the next join
        // is under way.
        world.RepeatNext("join_conf", 1s);
        Enter("100");
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("join_conf", 2s);
        EXPECT_EQ(Join(next.Id()), SDKERR_SUCCESS);
        // The repeated answer falls into this second, his own into the next one. For "100" the two
        // even name the same conference.
        EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(next.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_P(Leaving, WhoIsInvitedIsNeitherSeenNorHeardAndMayLeaveBeforeHeIsIn) {
    Invite(GetParam());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
    // An invitation does not say whether he wants to be heard or seen, so he comes in muted and
    // without his camera.
    EXPECT_EQ(first.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
    EXPECT_NE(first.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 1);
    qvo_conf_leave_conf();
    Outcomes();

    // Now he leaves while his acceptance is unanswered. The servers let him in afterwards, and the
    // client has to take him out again.
    world.DelayNext("answer_invite_join_conf", 5s);
    Invite(GetParam());
    qvo_conf_leave_conf();
    OutcomesAfter(5s);
    EXPECT_FALSE(first.User().IsPresent());
    Enter("200");
}

/// The servers have not let him go, and he is in another conference when that is tried again.
TEST_P(Leaving, AJoinWithoutAnAnswerIsInNoInvitationsWay) {
    world.LoseNext("join_conf");
    Join("200");
    Outcomes();
    // Refused at once, the leave for "200" stays open and is tried again while he is in "100". It
    // has to take him out of "200" and leave "100" alone.
    world.RefuseNext("leave_conf", 7);
    qvo_conf_leave_conf();
    Outcomes();
    Invite(GetParam());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_THAT(OutcomesAfter(5s), IsEmpty());
    EXPECT_TRUE(first.User().IsPresent());
    EXPECT_FALSE(second.User().IsPresent());
}

/// For the servers he is in the conference, which has not ended.
TEST_P(Leaving, WhoIsLetInTriesAgainWhenHeGetsNoAnswer) {
    // Three places where being let in can get stuck: the media room, an answer that is lost, and a
    // request that the servers do not answer. All three have to lead to the same reports.
    const std::function<void()> kTroubles[] = {
        [&] { world.LoseNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom"); },
        [&] { world.LoseNext("join_conf"); },
        [&] { world.FailNext("join_conf", sim::kNoAnswer); },
    };
    Enter("100");
    auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const auto& trouble : kTroubles) {
        SCOPED_TRACE(&trouble - kTroubles);
        host.MoveToWaitingRoom(first.User());
        Outcomes();
        // Armed after he has been moved to the door, so that it strikes the join that follows
        // LetIn. He enters just once, before the loop, and each round starts from inside.
        trouble();
        host.LetIn(first.User());
        // Reconnecting is the cure here: he hears of it, of its success and then of being in, and
        // not that the conference has ended.
        EXPECT_THAT(OutcomesAfter(31s), ElementsAre("OnStartReconnectNotify 9", "OnReconnectSuccessNotify 8",
                                                    "OnJoinConfSuccess"));
        EXPECT_TRUE(first.User().IsPresent());
    }
}

TEST_P(Leaving, AnInvitationThatComesAgainIsNotDeclined) {
    Invite(GetParam());
    // The same invitation again while the first is being accepted. It must neither be answered
    // twice nor refused as a call from elsewhere, since it leads where he is going.
    Invite(GetParam());
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(world.Calls("answer_invite_join_conf").size(), 1u);
    EXPECT_TRUE(world.Calls("reject_conf").empty());
}

/// Its handle may be that of one which he has accepted before.
TEST_P(Leaving, AnInvitationIsDeclinedInTheNextConference) {
    Invite(GetParam());
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    Join("200");
    Outcomes();
    // Invite raises the very event that he accepted before. He has left "100" since and is in
    // "200", so it is a new invitation, and one refusal has to go out.
    Invite(GetParam());
    EXPECT_EQ(world.Calls("reject_conf").size(), 1u);
}

TEST_P(Leaving, TheRoomThatHeHasLeftOpensNoOther) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const char* join = isNmx ? "joinRoom" : "JoinRoom";
    Enter("100");
    // The name of the room is taken from what the engine was asked, to be sent once more below as
    // a late confirmation.
    const std::string room = world.LastCall(join)->args[0];
    qvo_conf_leave_conf();
    Outcomes();
    world.DelayNext(join, 5s);
    Join("200");
    sim::Settle();
    // Calls the engine's own adaptor with the old room while "200" waits for its room. Taken for
    // the new one, it would report the success five seconds early.
    if (isNmx) {
        GetNMXNotifyAdaptor().onJoinRoomSuccessEx(room.c_str(), {});
    } else {
        GetRTCNotifyAdaptor().onJoinRoomSuccess(room.c_str(), "");
    }
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

/// Conference control may use a handle again.
TEST_P(Leaving, AHandleMayBeThatOfTheNextConference) {
    OnLogic([] {
        constexpr uint32_t kHandle = 5;
        GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
        givenUp.Add(kHandle, "100");
        tagCONFCTRL_S_SIGNATURE_INFO answer{};
        CopyText(answer.confId, "200");
        // Handle 5 belongs to the abandoned "100", but the answer names "200", which is being
        // joined. It is not an answer to the abandoned join, so it has to be left to the new one.
        EXPECT_FALSE(givenUp.TakeAnswer({.param1 = kHandle, .data = {}}, &answer, "200"));
        givenUp.BeginJoin(kHandle);
    });
}

/// Also one whose join it has never answered, some time later.
TEST_P(Leaving, AHandleMayBeThatOfTheNextVisit) {
    const ProvokedMisuse misuse;  // the stand-in never uses one again
    Enter("100");
    const uint32_t handle = RingingHandle();
    auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    host.MoveToWaitingRoom(first.User());
    Outcomes();
    // Being let in makes the client join again. He leaves before that join is answered, and so the
    // handle is remembered as one of a join that was given up.
    world.LoseNext("join_conf");
    host.LetIn(first.User());
    sim::Settle();
    qvo_conf_leave_conf();
    // Two minutes are enough for that memory to lapse. The same handle then has to count as that
    // of the new visit.
    OutcomesAfter(2min);

    world.LoseNext("join_conf");
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    sim::Settle();
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    CopyText(answer.confId, "100");
    answer.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_CONF_RESULT, handle, 0, answer);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

/// The answer to his join from the door comes when the servers have let him go already.
TEST_P(Leaving, TheVisitBeforeIsNotTheNextOne) {
    for (const char* next : {"200", "100"}) {
        Enter("100");
        auto host = first.Join({.name = "Olivia", .role = sim::Role::Host});
        host.MoveToWaitingRoom(first.User());
        OutcomesAfter(1s);
        // The join from the door is answered after 2 s, the next one after 4 s. Nothing may be
        // heard in the first two seconds, and the success has to come in the two after them, also
        // when both are for "100".
        world.DelayNext("join_conf", 2s);
        host.LetIn(first.User());
        sim::Settle();
        qvo_conf_leave_conf();
        Outcomes();
        world.DelayNext("join_conf", 4s);
        Join(next);
        EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
        EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(world.Find(next).User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// Conference control names the conference, whatever it was asked with.
TEST_P(Leaving, GoesByTheHandleThatTheAnswerBrings) {
    Enter("100");
    // The client does not know a handle when it asks for a number. It has to adopt the one from
    // the answer, or later requests and events would not fit together.
    EXPECT_EQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().confHandle, 0u);
    EXPECT_EQ(RingingHandle(), first.User().Handle());
}

TEST_P(Leaving, TheAnswerToACancelledJoinIsNotThatToACall) {
    const sim::Participant host = first.Join({.name = "Olivia", .role = sim::Role::Host});
    for (const bool isFirstRefused : {false, true}) {
        for (sim::Conference& next : {std::ref(first), std::ref(second)}) {
            SCOPED_TRACE(next.Id() + (isFirstRefused ? " after a refusal" : " after a success"));
            oko_confctrl_lockconf(host.Handle(), isFirstRefused);
            CancelJoin("100");
            oko_confctrl_lockconf(host.Handle(), 0);
            next.CallUser("Olivia");
            Outcomes();
            // The cancelled join is answered within 2 s, the call after 3 s. The success may
            // therefore come in the third second and not before, whether the old answer lets him
            // in or refuses him.
            world.DelayNext("join_conf", 3s);
            EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), SDKERR_SUCCESS);
            EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
            EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
            EXPECT_TRUE(next.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

TEST_P(Leaving, TheRefusalOfACancelledJoinIsNotThatOfAnInvitation) {
    const sim::Participant host = second.Join({.name = "Olivia", .role = sim::Role::Host});
    // The lock can stay, as it concerns "200" and he is invited to "100".
    oko_confctrl_lockconf(host.Handle(), 1);
    CancelJoin("200");
    // The refusal of "200" comes while this answer is pending, and must not be reported as the end
    // of the invitation.
    world.DelayNext("answer_invite_join_conf", 3s);
    Invite(GetParam());
    EXPECT_THAT(OutcomesAfter(2s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(3s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(first.User().IsPresent());
}

/// The join that was cancelled is let in later, or has no answer at all.
TEST_P(Leaving, TheRefusalOfAnInvitationIsToldAlsoAfterACancelledJoin) {
    for (const bool isLost : {false, true}) {
        // Either the old answer comes after 2 s, or it never does and the client has to stop
        // waiting for it. The refusal of the invitation is hence allowed 5 s when the answer is
        // lost.
        isLost ? world.LoseNext("join_conf") : world.DelayNext("join_conf", 2s);
        Join("200");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        world.FailNext("answer_invite_join_conf", 7);
        Invite(GetParam());
        EXPECT_THAT(OutcomesAfter(isLost ? 5s : 2s), ElementsAre(Ended(7)));
        EXPECT_FALSE(second.User().IsPresent());
        EXPECT_NE(world.LastCall("leave_conf")->args[0], "0") << "its handle is given back";
    }
}

TEST_P(Leaving, TheEndOfACallThatWasTurnedDownEndsNoJoin) {
    world.DelayNext("join_conf", 5s);
    Join("200");
    sim::Settle();
    first.CallUser("Olivia");
    sim::Settle();
    // He is on his way to "200", so the client turns the call down by itself. Its handle is found
    // in that request.
    const auto call = static_cast<uint32_t>(std::stoul(world.LastCall("reject_conf")->args[0]));
    // The end names the handle of the refused call. Applied to whatever is going on, it would end
    // the join of "200".
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, call, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

TEST_P(Leaving, TheEndOfACallThatHeHasRefusedEndsNoJoin) {
    first.CallUser("Olivia");
    sim::Settle();
    // Read while it still rings, since the end of the call is raised after he has refused it.
    const uint32_t call = RingingHandle();
    EXPECT_EQ(qvo_conf_reject_conf(call), 0);
    Outcomes();
    world.DelayNext("join_conf", 5s);
    Join("200");
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_END_CONF_IND, call, 0, tagCONFCTRL_S_END_CONF_INFO{});
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_THAT(OutcomesAfter(5s), ElementsAre("OnJoinConfSuccess"));
}

/// Joins by one key are answered on the private interface, whichever way, and no join after them.
TEST_P(Leaving, AJoinByOneKeyThatFailedTakesNoAnswersWithIt) {
    // Results on the private interface are left out of the lists from here on, so the tests below
    // see just what the ordinary interface reports.
    application.Ignore<QVOSDK::IQvoPrivateConfMgrResultCallback>();
    // No conference has the number "404", so the join fails. It must leave no trace that would
    // send the answers to the next join to the private interface; a call, a cascading join and an
    // ordinary join are tried after it.
    const auto failByOneKey = [&] {
        tagQvoOneKeyEnterConfParamEx param{};
        CopyText(param.confId, "404");
        param.confServerType = static_cast<int32_t>(GetParam());
        EXPECT_EQ(qvo_conf_join_one_key_ex(&param), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), IsEmpty());
    };
    failByOneKey();
    first.CallUser("Olivia");
    Outcomes();
    EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    qvo_conf_leave_conf();
    Outcomes();

    failByOneKey();
    const tagQvoConfAdvanceSet devices{};
    EXPECT_EQ(qvo_conf_join_cascading_conf("ab", "100", "", &devices), SDKERR_SUCCESS);  // nobody finds it
    EXPECT_THAT(OutcomesAfter(30s), ElementsAre(StartsWith("OnJoinConfFailed")));

    failByOneKey();
    OnLogic([] { ConfJoinJudgement::GetInstance().CleanCounter(); });
    EXPECT_EQ(Join("100"), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed")));
}

/// Both words lie in the queue.
TEST_P(Leaving, WhoIsLetInJustAfterABreakIsIn) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    Join("300");
    Outcomes();
    // One function holds the logic thread until both messages are queued, first the break and then
    // the admission. Handled one after the other, they have to end in a single success and no
    // reconnection.
    OnLogic([&] {
        MsgDispatcher& messages = MsgCenter::GetInstance().GetMsgDispatcher();
        messages.NotifyObs({.msgId = CONFCTRL_E_EVT_HEART_HANGUP});
        host.LetIn(conf.User());
        messages.NotifyObs({.msgId = CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND,
                            .data = MsgPayload::Own(tagCONFCTRL_S_WAITING_JOIN_CONF{.isAll = 1})});
    });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf.User().IsPresent());
}

TEST_P(Leaving, ANameGivenBeforeIsTheUsersThere) {
    // There is no conference yet, and the name is accepted all the same: it has to be kept and
    // used for the join that follows.
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    Join("100");
    Outcomes();
    EXPECT_EQ(first.User().Name(), "Nora");
}

/// The request has the one before.
TEST_P(Leaving, ANameGivenWhileTheServersAnswerIsTheUsersThere) {
    auto webinar = world.AddConference({.id = "300", .engine = GetParam(), .isWebinar = true});
    const auto rename = [&](const std::string& name, const sim::Conference& conf) {
        // Lets the join go out with the old name first. It is answered after 1 s, and the 2 s
        // below leave time for the new name to be sent after it.
        sim::Settle();
        EXPECT_EQ(qvo_conf_attendee_change_name(name.c_str(), QVO_RENAME_IN_CONF), 0);
        OutcomesAfter(2s);
        EXPECT_EQ(conf.User().Name(), name);
    };
    for (const char* confId : {"100", "300"}) {
        // Chosen by the first digit: "100" is first, "300" the webinar.
        const sim::Conference& conf = *confId == '1' ? first : webinar;
        world.DelayNext("join_conf", 1s);
        Join(confId);
        rename("Nora", conf);
        world.DelayNext("join_conf", 1s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        // A different name from the one before, so that the check cannot be met by the name from
        // the first join.
        rename("Nina", conf);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// A host lets him in by that name, or gives him another one.
TEST_P(Leaving, ANameGivenOnTheWayToTheDoorIsTheUsersThere) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    world.DelayNext("join_conf", 1s);
    Join("300");
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_change_name("Nora", QVO_RENAME_IN_CONF), 0);
    OutcomesAfter(2s);
    EXPECT_EQ(conf.User().Name(), "Nora");
    // Given after his own change has reached the servers. When he is let in, the client must not
    // send "Nora" once more and undo it.
    oko_confctrl_chairman_rename(host.Handle(), conf.User().Id().c_str(), "Nora B.",
                                 QVO_RENAME_IN_WAITING_ROOM);
    sim::Settle();
    host.LetIn(conf.User());
    Outcomes();
    EXPECT_EQ(conf.User().Name(), "Nora B.");
}

/// Nobody should be heard against his will.
TEST_P(Leaving, WhoMutesHimselfAtTheDoorComesInMuted) {
    auto conf = world.AddConference({.id = "300", .engine = GetParam(), .hasWaitingRoom = true});
    // He asks for an open microphone and mutes himself at the door. The later choice has to win
    // over the request that is still remembered.
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    qvo_conf_join_by_confid("300", "", &devices);
    Outcomes();
    EXPECT_EQ(qvo_media_set_mic_mute(1, tagQvoMicOperatorType(1)), SDKERR_SUCCESS);
    conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
    Outcomes();
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
}

/// Whether a server has been asked to let him in yet is nothing that he sees.
TEST_P(Leaving, WhoClosesHisDevicesOnTheWayComesInWithThemClosed) {
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    // The two questions stand for two stages: the conference is still being looked up, or the
    // servers have been asked to let him in. His choice has to hold in both.
    for (const char* question : {"get_conf_authinfo", "join_conf"}) {
        SCOPED_TRACE(question);
        // First he closes his devices on the way, then he joins again without touching them. The
        // second round shows that the closing does not carry over.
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
            // The next time as he asks then.
            EXPECT_THAT(OpenDevices(first), ElementsAre(isOpen, isOpen, isOpen));
            qvo_conf_leave_conf();
            OutcomesAfter(6s);
        }
    }
}

TEST_P(Leaving, WhoAsksForSubtitlesOnTheWayHasThemInThatConferenceAlone) {
    // Asks for subtitles during the join and tells whether that request reached conference
    // control. Earlier calls are cleared first, so the answer is about this join alone.
    const auto hasSubtitles = [&](const char* confId) {
        world.ClearCalls();
        world.DelayNext("get_conf_authinfo", 2s);
        Join(confId);
        sim::Settle();
        EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
        OutcomesAfter(2s);
        return world.LastCall("open_subtitle").has_value();
    };
    // A join that fails has to take the wish with it; the next conference below is entered without
    // subtitles.
    EXPECT_FALSE(hasSubtitles("999"));  // there is none
    Enter("100");
    EXPECT_FALSE(world.LastCall("open_subtitle"));
    qvo_conf_leave_conf();
    OutcomesAfter(6s);
    EXPECT_TRUE(hasSubtitles("100"));
}

TEST_P(Leaving, WhatHeWantsWhileAConferenceIsCreatedHoldsThereAlone) {
    world.SetEngineOfNew(GetParam());
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    const auto create = [&](uint32_t isOpen) {
        // The request asks for the opposite of what he chooses right after it. With isOpen 1 all
        // three devices are to be closed and are then opened, so an expected 1, 1, 1 can come from
        // his later choice alone.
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
    // With a late login the creation has to wait for the account, and his choices have to survive
    // that wait too.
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
            // The newest conference is the last in the world's list, and its number was not chosen
            // here.
            EXPECT_THAT(OpenDevices(world.Conferences().back()), ElementsAre(isOpen, isOpen, isOpen));
            EXPECT_TRUE(hasSubtitles());
            qvo_conf_leave_conf();
            OutcomesAfter(6s);
            // The next round may need to begin without a login again.
            login.LogOut();
        }
    }
    login.LogIn();
    // Everything he wanted was for a conference that never came about. "100" is entered afterwards
    // with closed devices and without subtitles.
    world.LoseNext("create_conf");
    create(1);
    OutcomesAfter(30s);
    world.ClearCalls();
    Enter("100");
    EXPECT_FALSE(hasSubtitles());
    EXPECT_THAT(OpenDevices(first), ElementsAre(0u, 0u, 0u));
}

/// As he does who chooses that inside. A first join keeps to what he has asked for with it.
TEST_P(Leaving, WhoBeginsToSavePowerOnTheWayBackOrToAGroupComesWithoutHisCamera) {
    const uint32_t host = first.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
    // The rows build on each other: "join" brings him into "100", and the others need him there.
    // cameraState is what the servers should show at the end: 1 for a first join, which keeps to
    // its request, and 0 for the way back and the group.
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
        {"group",
         [=] {
             oko_confctrl_create_breakout_conf(host, {"100", 2, 0, "Group "});
             oko_confctrl_control_breakout_conf(host, 0, "100");
             sim::Settle();
             const QVOSDK::tagJoinBreakoutConfByIdParam group{.breakoutId = "2", .isCamOn = 1};
             OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&group); });
         },
         0},
    };
    qvoconflogic::IConfMgr& settings = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    for (const auto& [name, go, cameraState] : ways) {
        SCOPED_TRACE(name);
        // The round before may have closed the camera, so it is opened again; otherwise a 0 would
        // prove nothing.
        qvo_media_set_video_switch(1);
        // Holds the join open for a second, in which the running mode is changed.
        world.DelayNext("join_conf", 1s);
        go();
        sim::Settle();
        settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
        OutcomesAfter(1s);
        std::vector<uint32_t> seen;
        // After a change to a group he is in another conference than first, so all are searched.
        // One entry in the list also means that he is present in one place alone.
        for (const sim::Conference& conf : world.Conferences()) {
            const sim::Participant user = conf.User();
            if (user.IsPresent()) seen.push_back(user.Get(&tagCONFCTRL_S_PARTICIPANT::cameraState));
        }
        EXPECT_THAT(seen, ElementsAre(cameraState));
        // The mode outlives the conference change, so it is set back before the next row.
        settings.SetConfRunningMode(QVOSDK::CONF_RUNNING_NORMAL);
        OutcomesAfter(5s);
    }
}

// Each test above runs once for either engine, under a name such as
// "All/Leaving.LeadsNobodyToTheConferenceBefore/Nmx".
INSTANTIATE_TEST_SUITE_P(All, Leaving, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         [](const auto& info) {
                             return std::string(info.param == sim::MediaEngine::Nmx ? "Nmx" : "Rtc");
                         });

}  // namespace
