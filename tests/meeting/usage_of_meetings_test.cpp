// The usage events of a meeting, from the first to the last: none is missing, and none is sent twice.

#include <functional>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/data_conf.h"
#include "sim/notices.h"
#include "sim/telemetry.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAreArray;

using Events = std::vector<std::string>;

// The left list is taken by value, so the shared constants stay unchanged. Duplicates are kept,
// because the matchers count them.
Events operator+(Events events, const Events& more) {
    events.insert(events.end(), more.begin(), more.end());
    return events;
}

auto IsOneFailedJoin() {
    using testing::StartsWith;
    // The space at the end matters: Names adds one only in front of a result other than 0, so
    // "join_conf_local 7" matches and a successful "join_conf_local" does not. Other events may
    // stand beside these two.
    return testing::AllOf(testing::Contains(StartsWith("join_conf_local ")).Times(1),
                          testing::Contains("join_conf_time_statistics OnJoinConfFailed").Times(1));
}

// The expected lists are matched without regard to order but one to one, so both device_list
// entries need an event of their own, and a third event would be an error.
const Events kInside = {
    "get_conf_auth_info",
    "get_rtc_signature",
    "conf_camera_operate",
    "conf_speaker_operate",
    "join_conf_local",
    "device_list",  // speakers
    "device_list",  // microphones
    "join_conf_time_statistics OnConfConnectedNotify",
    "join_conf_remote",
    "get_conf_big_param",
    "join_data_conf_ctrl_connect_status",
    "join_data_conf",
};
const Events kInsideOnNmx = {
    "cloud_vrbk_type_result",
    "audio_sample_rate",
    "get_conf_info",
    "mrc_detect_result",
    "adn_result",
    "waiting_enter_conf_time_statistics",
    "original_voice_param",
    "media_cap_control_result",
    "nmx_join_room",  // sent by the engine
};
// Expected twice in a meeting: when the host starts the roll call, and again when the user comes
// back while it is still going on.
const Events kRollCall = {"rollcall_attendee", "conf_mode_type_change"};

class UsageOfAMeeting : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // Clearing comes after the setup of the base class and before the first call of Tracks, so the
    // record and m_seen both start at zero.
    UsageOfAMeeting() : JoiningUser(true) { sim::ClearTelemetry(); }

    /// The usage events since the last call.
    std::vector<sim::UserTrack> Tracks() {
        // Pending work has to finish first, or its events would turn up in the next call and be
        // blamed on the wrong step.
        sim::Settle();
        std::vector<sim::UserTrack> tracks = sim::UserTracks();
        // The record itself is not cleared, so that sim::UserTracks can still find events by name
        // from the whole test. With 22 events seen and 2 new ones, the first 22 of the 24 are
        // dropped here and m_seen becomes 24.
        tracks.erase(tracks.begin(), tracks.begin() + static_cast<ptrdiff_t>(m_seen));
        m_seen += tracks.size();
        return tracks;
    }
    /// The names of these events without "ut_event_sdk_". A result other than 0 follows the name.
    Events Reported() { return Names(Tracks()); }
    static Events Names(const std::vector<sim::UserTrack>& tracks) {
        Events reported;
        for (const sim::UserTrack& track : tracks) {
            std::string& text = reported.emplace_back(track.eventName);
            if (constexpr std::string_view kOurs = "ut_event_sdk_"; text.starts_with(kOurs))
                text.erase(0, kOurs.size());
            // A missing result counts as 0, so the optional is read only when it holds a value.
            if (track.resultCode.value_or("0") != "0") text += ' ' + *track.resultCode;
            // This event has a duration only for a user who comes from the waiting room.
            const bool hasBegun = track.milliseconds || text == "waiting_enter_conf_time_statistics";
            // An event with an index name is expected to carry a duration. The exception compares
            // the text after the result was added, so it holds only for a waiting event whose
            // result is 0 or missing.
            EXPECT_TRUE(track.indexName.empty() || hasBegun) << text << " has ended without a beginning";
        }
        return reported;
    }

private:
    // Number of events at the front of the record that were already handed out. It must not exceed
    // the length of the record, so a test that has called Tracks or Reported must not clear the
    // telemetry and then call them again.
    size_t m_seen = 0;
};
ON_EACH_ENGINE(UsageOfAMeeting);

TEST_P(UsageOfAMeeting, IsReportedCompletely) {
    sim::Conference conf = world.AddConference({.hostPassword = "host", .engine = GetParam()});
    const ParticipantId anna = conf.Join("Anna").Id();
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const Events inside = isNmx ? kInside + kInsideOnNmx : kInside;
    // The RTC engine has devices of its own.
    const Events first = isNmx ? Events{"im_type_change"}
                               : Events{"im_type_change", "device_list", "device_list", "device_list"};

    EXPECT_EQ(Join(conf.Id(), "host"), SDKERR_SUCCESS);
    // The NMX engine gives 12 + 9 + 1 = 22 events. The RTC engine gives 12 + 4 = 16, because its
    // three extra device_list events come on top of the two common ones.
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(inside + first));

    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 1, 0, 0), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("start_data_share", "is_share_audio"));
    EXPECT_EQ(qvo_conf_data_stop_share(), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("close_data_share", "is_share_audio"));

    // The C interface wants the numeric user id, not the participant id. The lookup runs through
    // OnLogic and captures by reference, which works because the result is awaited here.
    const uint32_t id = OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna); });
    EXPECT_EQ(qvo_conf_mute_attendee(id, 1), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("conf_mute_attendee"));
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->RollCallAttendee(id),
              SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(kRollCall));

    // The connection breaks. After the rejoin, the roll call still goes on.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // Compared with the first join, the events in first are gone, while the roll call, the leave
    // and the rejoin are added: 21 + 2 + 2 = 25 events on NMX, 12 + 2 + 2 = 16 on RTC.
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(inside + kRollCall +
                                                      Events{"leave_conf", "rejoin_conf_by_reconnect"}));

    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("open_subtitle", "leave_conf"));
    // Five minutes give any timer that outlived the meeting the chance to send a late event.
    sim::Clock::Advance(std::chrono::minutes(5));
    EXPECT_THAT(Reported(), IsEmpty());
}

TEST_P(UsageOfAMeeting, OmitsTheFormerConference) {
    const sim::Conference conf = world.AddConference({.id = "123456789", .engine = GetParam()});
    tagQvoLinkConfInfo link{};
    CopyText(link.siteUrl, "https://site.example");
    CopyText(link.random, "nonsense");
    tagQvoRandomConfInfo linkWithPassword{};
    CopyText(linkWithPassword.confId, "987654321");
    // Each way starts a join that is accepted at first and fails later, so the call itself returns
    // success and the failure shows only in the events.
    const struct {
        const char* confId;  // empty for a link, because its conference is not known yet
        std::function<int()> fail;
    } ways[] = {
        {"987654321", [&] { return Join("987654321"); }},
        {"", [&] { return qvo_conf_link_enter_conf(&link); }},
        {"", [&] { return qvo_conf_link_enter_conf_with_verifycode(&link); }},
        {"987654321", [&] { return qvo_conf_link_enter_conf_with_password_value(&linkWithPassword); }},
    };
    // Every round first joins and leaves the real conference, so that its id could linger in the
    // library before the failing join begins.
    for (const auto& [confId, fail] : ways) {
        EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
        // Throws away the events of the successful meeting. They rightly contain the id that is
        // forbidden below.
        Reported();

        EXPECT_EQ(fail(), SDKERR_SUCCESS);
        OutcomesAfter(80s);
        const std::vector<sim::UserTrack> tracks = Tracks();
        for (const sim::UserTrack& track : tracks) {
            // The closing quote makes the comparison exact. For a link the text sought is
            // "confId":"", which no filled id can match.
            EXPECT_THAT(track.args, HasSubstr(R"("confId":")" + std::string(confId) + '"'));
            EXPECT_THAT(track.args, Not(HasSubstr(conf.Id())));
        }
        // Also makes sure that the loop above was not passed merely because there were no events.
        EXPECT_THAT(Names(tracks), IsOneFailedJoin());
    }
}

/// For the servers, breakout conferences are conferences of their own.
TEST_P(UsageOfAMeeting, IncludesItsBreakoutConfs) {
    sim::Conference conf = world.AddConference({.id = "123", .engine = GetParam()});
    Join("123");
    sim::Settle();
    OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
    Reported();

    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }),
              SDKERR_SUCCESS);
    sim::Settle();
    // The search by name covers the whole test, since Reported removes nothing from the record. So
    // the first entry is the join of the main conference and the second that of the breakout
    // conference.
    for (const char* event : {"ut_event_sdk_join_conf_local", "ut_event_sdk_join_conf_remote"}) {
        const auto joins = sim::UserTracks(event);
        ASSERT_EQ(joins.size(), 2u);
        // The breakout join is still listed under the id of the main conference, and the field
        // subConfId tells it apart.
        EXPECT_THAT(joins[1].args, HasSubstr(R"("confId":"123")"));
        EXPECT_THAT(joins[1].args, Not(HasSubstr(R"("subConfId":null)")));
    }
    const QVOSDK::tagReturnConfParam devices{};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }), SDKERR_SUCCESS);
    const auto returns = sim::UserTracks("ut_event_sdk_return_main_conf");
    ASSERT_EQ(returns.size(), 1u);
    EXPECT_THAT(returns[0].args, HasSubstr(R"("mainconfId":"123")"));
}

TEST_P(UsageOfAMeeting, OmitsTheSharerOfTheFormerConference) {
    for (const bool sharesOverEngine : {false, true}) {
        // Sharing over the engine is tried with NMX alone, so the RTC engine runs one round and
        // NMX two.
        if (sharesOverEngine && GetParam() == sim::MediaEngine::Rtc) continue;
        sim::Conference before =
            world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
        sim::Participant anna = before.Join("Anna");
        Join(before.Id());
        sim::Settle();
        anna.StartShare();
        sim::Settle();
        // Anna is still sharing when the user leaves, so no regular end of the share has removed
        // her from the state of the library.
        qvo_conf_leave_conf();
        sim::Settle();

        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
        const sim::Participant bert = conf.Join("Bert");
        Join(conf.Id());
        Reported();
        EXPECT_TRUE(sim::StartWhiteBoard(bert));
        const std::vector<sim::UserTrack> tracks = Tracks();
        EXPECT_THAT(Names(tracks), ElementsAre("start_recv_data_share"));
        // The new sharer is Bert, so Anna's id could only come from the conference before.
        for (const sim::UserTrack& track : tracks) EXPECT_THAT(track.args, Not(HasSubstr(anna.Id())));
        qvo_conf_leave_conf();
        // All rounds use the same fixture, so the events of this leave are consumed before the
        // next round counts its own.
        Reported();
    }
}

/// Another participant takes over, so the token is gone when the user's share ends. Without care, each such
/// end would be reported as a failure.
TEST_P(UsageOfAMeeting, ReportsOneSuccessfulEndOfATakenOverShare) {
    for (const bool sharesOverEngine : {false, true}) {
        if (sharesOverEngine && GetParam() == sim::MediaEngine::Rtc) continue;
        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
        sim::Participant anna = conf.Join("Anna");
        Join(conf.Id());
        sim::Settle();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 1, 0, 0), SDKERR_SUCCESS);
        Reported();
        anna.StartShare();
        sim::Settle();
        // Moves the clock so that an end reported a second time after a delay is counted as well.
        sim::Clock::Advance(5s);
        const std::vector<sim::UserTrack> tracks = Tracks();
        // The prefix also finds an end with an error, such as "close_data_share 7", so a failure
        // followed by a success counts as two and does not pass.
        EXPECT_THAT(Names(tracks), testing::Contains(testing::StartsWith("close_data_share")).Times(1));
        for (const sim::UserTrack& track : tracks) {
            if (track.eventName != "ut_event_sdk_close_data_share") continue;
            EXPECT_THAT(track.args, HasSubstr(R"("isSuccess":1)"));
        }
        // The events of this leave stay unread here. The next round drops them with its call of
        // Reported after the share has started.
        qvo_conf_leave_conf();
        sim::Settle();
    }
}

TEST_P(UsageOfAMeeting, ReportsTheEndOfEachReceivedShare) {
    for (const bool sharesOverEngine : {false, true}) {
        if (sharesOverEngine && GetParam() == sim::MediaEngine::Rtc) continue;
        // NMX runs four combinations and RTC two, so the trace names the one that failed.
        for (const bool isBoard : {false, true}) {
            SCOPED_TRACE(testing::Message() << "engine: " << sharesOverEngine << ", board: " << isBoard);
            sim::Conference conf =
                world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
            sim::Participant anna = conf.Join("Anna");
            Join(conf.Id());
            Reported();
            // Both branches of the conditional must have the same type, so the result of
            // StartWhiteBoard is cast to void.
            isBoard ? void(sim::StartWhiteBoard(anna)) : anna.StartShare();
            EXPECT_THAT(Reported(), testing::Contains("start_recv_data_share").Times(1));
            // Anna does not stop her share. Leaving has to end the reception by itself, and
            // exactly once.
            qvo_conf_leave_conf();
            EXPECT_THAT(Reported(), testing::Contains("stop_recv_data_share").Times(1));
        }
    }
}

TEST_P(UsageOfAMeeting, OmitsTheFormerConferencesWayOfSharing) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    // With NMX the first share goes over the engine, and the later conference does not ask for
    // that. Whatever is remembered of the first way would therefore show in the events.
    sim::Conference before = world.AddConference({.engine = GetParam(), .sharesOverEngine = isNmx});
    Join(before.Id());
    sim::Settle();
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 1, 0, 0), SDKERR_SUCCESS);
    sim::Settle();
    qvo_conf_leave_conf();
    Reported();

    // This conference was never added, so the join does not bring a new way of sharing that could
    // overwrite the old one.
    Join("404");
    for (const sim::UserTrack& track : Tracks()) EXPECT_THAT(track.args, Not(HasSubstr(R"("isAux":1)")));
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    Join(conf.Id());
    Reported();
    conf.Join("Anna").StartShare();
    const std::vector<sim::UserTrack> tracks = Tracks();
    // Without this check, the loop below would also pass if Anna's share had not been reported at
    // all.
    EXPECT_THAT(Names(tracks), testing::Contains("start_recv_data_share"));
    for (const sim::UserTrack& track : tracks)
        EXPECT_THAT(track.args, Not(HasSubstr(R"("shareStrategy":1)")));
}

/// The part of the library that notices a failure first knows the reason. Other parts hear of it later, and
/// must not report it again.
TEST_P(UsageOfAMeeting, ReportsOneOutcomeOfAJoin) {
    // The two engines spell this operation differently, and the simulated world is told its exact
    // name.
    const char* room = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    // The three operations are successive stages of a join. With a refusal at once and a later
    // failure for each, there are six rounds per engine.
    for (const char* operation : {"get_conf_authinfo", "join_conf", room}) {
        for (const bool isRefusedAtOnce : {false, true}) {
            SCOPED_TRACE(operation);
            const sim::Conference conf = world.AddConference({.engine = GetParam()});
            isRefusedAtOnce ? world.RefuseNext(operation, 7) : world.FailNext(operation, 7);
            Join(conf.Id());
            // The prefix counts a success as well as a failure. What matters is that there is a
            // single outcome, whatever it is.
            EXPECT_THAT(Reported(), testing::Contains(testing::StartsWith("join_conf_local")).Times(1));
            qvo_conf_leave_conf();
            // Takes the events of the leave out of the way, so that the next round starts with an
            // empty list.
            Reported();
        }
    }
}

TEST_P(UsageOfAMeeting, ReportsOnceWhyTheUserWasRemoved) {
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    Join(conf.Id());
    sim::Settle();
    conf.PutOutOfMediaRoom(3);
    sim::Settle();
    const std::vector<sim::UserTrack> leaves = sim::UserTracks("ut_event_sdk_leave_conf");
    ASSERT_EQ(leaves.size(), 1u);
    // The reason is added to a base code: the 3 from the line that removes the user must appear as
    // SDKERR_ENGINE_LEAVE_BASE + 3.
    EXPECT_THAT(leaves[0].args, HasSubstr(std::to_string(SDKERR_ENGINE_LEAVE_BASE + 3)));
}

/// A break ends the conference object, but the user is still in the conference.
TEST_P(UsageOfAMeeting, ReportsLeavingDuringARejoin) {
    Join(world.AddConference({.engine = GetParam()}).Id());
    sim::Settle();
    // Has to be set before the rejoin asks for it. The clock stands still, so the answer is held
    // back and the rejoin is unfinished when the user leaves.
    world.DelayNext("get_conf_authinfo", 5s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // A rejoin reports a leave_conf of its own. It is dropped here, so the one counted below
    // belongs to the user's leaving.
    Reported();
    qvo_conf_leave_conf();
    EXPECT_THAT(Reported(), testing::Contains("leave_conf").Times(1));
}

TEST_P(UsageOfAMeeting, NamesNoMediaServerInTheWaitingRoom) {
    // The first meeting gets as far as the media, which gives the library a server address that it
    // could wrongly carry over.
    const sim::Conference before = world.AddConference();
    Join(before.Id());
    sim::Settle();
    qvo_conf_leave_conf();
    const sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = true});
    Join(conf.Id());
    sim::Settle();
    // Removes the leave of the first meeting, so just one is left to find. This test does not use
    // Tracks, so m_seen stays 0 and clearing is allowed.
    sim::ClearTelemetry();
    qvo_conf_leave_conf();
    sim::Settle();
    const auto leaves = sim::UserTracks("ut_event_sdk_leave_conf");
    ASSERT_EQ(leaves.size(), 1u);
    EXPECT_THAT(leaves[0].args, HasSubstr(R"("sdpMediaAddr":"")"));
}

TEST_P(UsageOfAMeeting, UnansweredCallReportsNothingOfTheFormerConference) {
    const sim::Conference before =
        world.AddConference({.hostPassword = "host", .engine = GetParam(), .isWebinar = true});
    // Joining a webinar with the host password gives the library values for the role and the kind
    // of conference that differ from those expected at the end.
    Join(before.Id(), "host");
    sim::Settle();
    qvo_conf_leave_conf();
    sim::Settle();
    sim::Clock::Advance(std::chrono::hours(1));
    sim::ClearTelemetry();

    sim::Conference conf = world.AddConference({.engine = GetParam()});
    conf.CallUser("Anna");
    sim::Settle();
    sim::GiveUpCalling(conf);
    sim::Settle();
    const auto leaves = sim::UserTracks("ut_event_sdk_leave_conf");
    ASSERT_EQ(leaves.size(), 1u);
    // The comma after each number belongs to the comparison: 0.0 must not match 0.05, nor -1.0 a
    // longer number.
    for (const char* member :
         {R"("confDuration":0.0,)", R"("recvAtdListUseTime":-1.0,)", R"("role":0,)", R"("isWebinar":0,)"}) {
        EXPECT_THAT(leaves[0].args, HasSubstr(member));
    }
}

TEST_P(UsageOfAMeeting, ReportsTheWaitForTheHostAndTheJoin) {
    // A join can be reported twice here without a mistake: once when the user starts to wait, and
    // once when the host arrives and lets the meeting begin.
    sim::Conference conf = world.AddConference({.engine = GetParam(), .waitsForHost = true});
    Join(conf.Id());
    EXPECT_THAT(Reported(), testing::Contains("join_conf_local"));
    world.RefuseNext("end_conf", 7);
    // The refusal must reach the caller as the return value and the telemetry as "end_conf 7",
    // while the user still waits.
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), 7);
    EXPECT_THAT(Reported(), ElementsAre("end_conf 7"));
    conf.Join({.name = "Harry", .role = sim::Role::Host});
    // The first join event was already consumed above, so this one can only come from the second
    // join.
    EXPECT_THAT(Reported(), testing::Contains("join_conf_local"));
}

/// The library has not asked anything about this conference before.
TEST_P(UsageOfAMeeting, NamesTheEngineOfAFailedCall) {
    sim::Conference conf = world.AddConference({.engine = GetParam()});
    conf.CallUser("Anna");
    sim::Settle();
    // The call fails at join_conf, before a media room is entered, yet the event has to name the
    // right engine.
    world.FailNext("join_conf", sim::kNoPermission);
    const uint32_t call = OnLogic([] { return GetConfFactory()->GetConfHandle(); });
    EXPECT_EQ(qvo_conf_accept_conf(call, 1), SDKERR_SUCCESS);
    sim::Settle();
    const auto joins = sim::UserTracks("ut_event_sdk_join_conf_local");
    ASSERT_EQ(joins.size(), 1u);
    const char* engine = GetParam() == sim::MediaEngine::Nmx ? "NMX" : "RTC2";
    EXPECT_THAT(joins[0].args, HasSubstr(R"("confServerType":")" + std::string(engine) + '"'));
}

/// A user who watches a webinar as a live stream cannot speak there, so raising a hand joins the webinar
/// itself.
TEST_F(JoiningUser, RaisedHandInALiveStreamJoinsTheWebinar) {
    // The round without a live stream is the control: the user is already in the webinar, so the
    // hand goes up without another join.
    for (const bool isLive : {false, true}) {
        sim::Conference conf = world.AddConference({.isWebinar = true, .isLiveForAudience = isLive});
        conf.Join({.name = "Harry", .role = sim::Role::Host});
        Join(conf.Id());
        Outcomes();
        // Both records are emptied after the first join, so that only what the raised hand causes
        // is counted.
        sim::ClearTelemetry();
        world.ClearCalls();

        OutcomesAfter(std::chrono::hours(1));  // the user watches
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        Outcomes();
        EXPECT_TRUE(conf.User().IsPresent());
        // The bool serves as the expected number: one join of the media room from the stream, none
        // from the webinar.
        EXPECT_EQ(world.Calls("joinRoom").size(), isLive);
        EXPECT_EQ(world.Calls("handup").size(), 1u);
        EXPECT_EQ(sim::UserTracks("ut_event_sdk_rejoin_rtc_conf_from_live_webinar").size(), isLive);
        const auto joins = sim::UserTracks("ut_event_sdk_join_conf_local");
        ASSERT_EQ(joins.size(), isLive);
        for (const sim::UserTrack& join : joins) {
            // Watching took an hour, or 3600000 ms, so a duration measured from the first join
            // would be far above the limit. A missing duration becomes 60000 and fails too.
            EXPECT_LT(join.milliseconds.value_or(60000), 60000u) << "the time of watching must not count";
        }
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The user goes on watching the stream, so the hand has not succeeded.
TEST_F(JoiningUser, FailedJoinAfterRaisingAHandIsReported) {
    const std::function<void()> kRefusals[] = {
        [&] { world.RefuseNext("join_conf", 7); },
        [&] { world.FailNext("join_conf", 7); },
        [&] { world.RefuseNext("joinRoom", 7); },
        [&] {
            // One raised hand may try the media room more than once. Three failures in a row keep
            // such repeated tries from succeeding.
            for (int i = 0; i < 3; ++i) world.FailNext("joinRoom", 7);
        },
    };
    sim::Conference conf = world.AddConference({.isWebinar = true, .isLiveForAudience = true});
    conf.Join({.name = "Harry", .role = sim::Role::Host});
    Join(conf.Id());
    // The user does not leave between the rounds. Each one relies on the previous round having
    // ended in the live stream again.
    for (const auto& refuse : kRefusals) {
        SCOPED_TRACE(&refuse - kRefusals);
        // The position in the list decides. Entries 0 and 1 fail at join_conf, so the servers have
        // not admitted the user. Entries 2 and 3 fail at the media room, after join_conf has
        // succeeded.
        const bool isInForServers = &refuse - kRefusals > 1;
        Outcomes();
        // Must follow Outcomes, which lets the previous join finish. Otherwise its events could
        // slip in after the clearing and spoil the counts.
        sim::ClearTelemetry();
        refuse();
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), SDKERR_SUCCESS);
        Outcomes();
        const auto ways = sim::UserTracks("ut_event_sdk_rejoin_rtc_conf_from_live_webinar");
        ASSERT_EQ(ways.size(), 1u);
        // The way out of the stream counts as successful once the servers have admitted the user,
        // even if the media room then fails. That failure appears in the join event instead.
        EXPECT_EQ(ways[0].resultCode == "0", isInForServers);
        const auto joins = sim::UserTracks("ut_event_sdk_join_conf_local");
        ASSERT_EQ(joins.size(), 2u);  // the webinar, and then the stream again
        EXPECT_NE(joins[0].resultCode, "0");
        EXPECT_EQ(joins[1].resultCode, "0");
    }
}

}  // namespace
