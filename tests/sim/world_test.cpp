/*
 * Checks the simulated conference servers through the same requests and events that the real
 * library works with. A test adds a conference to World, lets people join it, sends requests with
 * a handle and compares the events that LibraryDouble has kept. Heard and Order first wait until
 * all work is done and leave the events in place, so Forget has to separate one step from the
 * next. Forget also frees the memory inside the records, so records must be read before it. Tests
 * about time limits or delays take over the clock first and then advance it themselves.
 */
#include <gmock/gmock.h>

#include "sim/library_double.h"
#include "sim/login.h"
#include "support/misuse.h"

namespace {

using sim::World;
using testing::ElementsAre;
using testing::IsEmpty;

using Status = tagCONFCTRL_S_CONF_STATUS;
using Signature = tagCONFCTRL_S_SIGNATURE_INFO;

// Collects the names in the order of the list. It reads the event's record, so it must be called
// before Forget frees the memory that belongs to it.
std::vector<std::string> NamesIn(const LibraryDouble::Event& event) {
    const Status& status = event.As<Status>();
    std::vector<std::string> names;
    for (uint32_t i = 0; i < status.participantCount; ++i) names.emplace_back(status.participants[i].name);
    return names;
}

TEST(World, ReportsAJoinInOrderAndThenChanges) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .password = "x"});
    auto anna = conf.Join("Anna");

    const uint32_t handle = library.Join("123", "x");
    // Join sends three requests: join, report and subscribe. Each has its result in this order,
    // and the list of attendees comes last, after the subscription.
    EXPECT_THAT(
        library.Order(),
        ElementsAre(CONFCTRL_E_EVT_CONFCTRL_JOIN_CONF_ACTION_NOTIFY, CONFCTRL_E_EVT_JOIN_CONF_RESULT,
                    CONFCTRL_E_EVT_REPORT_JOIN_CONF_RESULT, CONFCTRL_E_EVT_CONF_CONNECTED_IND,
                    CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT, CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND));
    const auto first = library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND).front();
    EXPECT_THAT(NamesIn(first), testing::UnorderedElementsAre("Anna", "User"));
    // In this test an update of type 0 holds everybody, here Anna and the user, while type 1 holds
    // only those who changed, here Anna with the raised hand.
    EXPECT_EQ(first.As<Status>().updateType, 0u);
    library.Forget();

    anna.RaiseHand();
    const auto changes = library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND);
    ASSERT_EQ(changes.size(), 1u);
    EXPECT_EQ(changes[0].As<Status>().updateType, 1u);
    ASSERT_THAT(NamesIn(changes[0]), ElementsAre("Anna"));
    EXPECT_EQ(changes[0].As<Status>().participants[0].isHandup, 1u);
    library.Forget();

    anna.Speak();
    EXPECT_THAT(library.Order(), ElementsAre(CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND));
    library.Forget();

    oko_confctrl_leave_conf({handle, 0, 0, 0});
    // The leaving must be finished before Anna leaves too. Otherwise the user could still be in
    // the conference and hear of Anna's departure, which the next expectation rules out.
    sim::Settle();
    anna.Leave();
    EXPECT_THAT(library.Order(), ElementsAre(CONFCTRL_E_EVT_LEAVE_CONF_RESULT));
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST(World, IgnoresParticipantsWhoHaveLeft) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    auto harry = conf.Join({.name = "Harry", .role = sim::Role::Host});
    auto anna = conf.Join("Anna");
    library.Join("123");
    harry.MoveToWaitingRoom(anna);
    // Anna is in the waiting room by now and cannot become host, so Harry keeps the role.
    harry.MakeHost(anna);
    EXPECT_EQ(harry.Record().role, 1);
    anna.Leave();
    library.Forget();
    // The object for Anna can still be used after the departure, but its actions have no effect
    // and raise no event.
    anna.RaiseHand();
    EXPECT_THAT(library.Order(), IsEmpty());
}

/// The last request may be on its way when the connection is back.
TEST(World, CarriesOutRequestsInOrderAfterABreak) {
    LibraryDouble library;
    const auto conf = World::Get().AddConference({.id = "123"});
    tagCONFCTRL_S_RENAME_SITE_PARAM param{.confHandle = library.Join("123")};
    // Whether one request overtakes the other depends on how the threads happen to run, so a
    // single round could pass by luck. Both renames are made during the break, and the later one,
    // Olga, must win every time.
    for (int i = 0; i < 100; ++i) {
        World::Get().BreakSignalling();
        for (const char* name : {"Otto", "Olga"}) {
            strcpy(param.newName, name);
            oko_confctrl_rename_site(param);
        }
        World::Get().HealSignalling();
        sim::Settle();
        ASSERT_EQ(conf.User().Name(), "Olga");
    }
}

TEST(World, ReportsWhyAJoinIsRefused) {
    LibraryDouble library;
    World::Get().AddConference({.id = "secret", .password = "x"});
    // The limit is 1 and Anna takes the only place, so the user finds the conference full.
    World::Get().AddConference({.id = "full", .limit = 1}).Join("Anna");
    World::Get().AddConference({.id = "locked"}).Set(&Status::isLocked, 1);
    // The order of the cases matters. The fifth one succeeds and leaves the user in "secret", so
    // the last one is refused for that reason, although "full" has no place left either.
    const struct {
        const char* confId;
        const char* password;
        uint32_t code;
    } cases[] = {
        {"secret", "y", sim::kWrongPassword},
        {"nowhere", "", sim::kNoSuchConference},
        {"full", "", sim::kConferenceFull},
        {"locked", "", sim::kConferenceLocked},
        {"secret", "x", 0},
        {"full", "", sim::kInAnotherConference},
    };
    for (const auto& [confId, password, code] : cases) {
        library.AskToJoin(confId, password);
        const auto answers = library.Heard(CONFCTRL_E_EVT_JOIN_CONF_RESULT);
        ASSERT_EQ(answers.size(), 1u) << confId;
        EXPECT_EQ(answers[0].param2, code) << confId;
        // This refusal also names the conference that the user is already in, so that a client can
        // offer to leave it.
        if (code == sim::kInAnotherConference) {
            EXPECT_STREQ(answers[0].As<Signature>().conflictConfId, "secret");
        }
        library.Forget();
    }
}

TEST(World, MakesTheUserWaitUntilAHostAgrees) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hasWaitingRoom = true, .waitsForHost = true});

    const uint32_t handle = library.AskToJoin("123");
    // Answers pile up because this test never calls Forget, so the status is taken from the latest
    // one. It goes from 3, while no host is there, to 4 in the waiting room and to 0 in the
    // conference.
    const auto joinStatus = [&] {
        return library.Heard(CONFCTRL_E_EVT_JOIN_CONF_RESULT).back().As<Signature>().joinStatus;
    };
    EXPECT_EQ(joinStatus(), 3u);
    oko_confctrl_subscribe_pre_conf_info(handle, 1);
    // The subscription alone reports nothing. The one event that is expected below is caused by
    // the host's arrival.
    EXPECT_THAT(library.Heard(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY), IsEmpty());

    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY).size(), 1u);
    // Passing the handle continues the same attempt to join, so the answer carries the same handle
    // instead of a new one.
    EXPECT_EQ(library.AskToJoin("123", "", handle), handle);
    EXPECT_EQ(joinStatus(), 4u);
    EXPECT_TRUE(conf.User().IsWaiting());

    host.LetIn(conf.User());
    // Being let in is only an invitation to ask again. The user is present after the next request
    // to join, not before.
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND).size(), 1u);
    library.AskToJoin("123", "", handle);
    EXPECT_EQ(joinStatus(), 0u);
    EXPECT_TRUE(conf.User().IsPresent());

    host.MoveToWaitingRoom(conf.User());
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND).size(), 1u);
}

TEST(World, CarriesOutRequestsOfTheHostOnly) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h", .hasWaitingRoom = true});
    const uint32_t handle = library.Join("123", "h");
    // The waiting list is reported only to those who subscribe to it by name. The names stand in
    // one string, separated by commas.
    oko_confctrl_subscribe_by_msg(handle, 1, "WaitingListNotify,WaitingRoomImNotify");
    library.Forget();

    // The conference has a waiting room, so Anna appears in the waiting list first. The user came
    // in directly with the host's password.
    auto anna = conf.Join("Anna");
    auto waiting = library.Heard(CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND);
    ASSERT_EQ(waiting.size(), 1u);
    EXPECT_STREQ(waiting[0].As<tagCONFCTRL_S_WAITING_LIST>().waitings[0].name, "Anna");
    library.Forget();

    oko_confctrl_allow_waiting_attendee_enter(handle, anna.Id().c_str(), 0, 1);
    // The answer to the request comes before the lists that change because of it: first the one
    // that Anna enters, then the one that Anna leaves.
    EXPECT_THAT(library.Order(),
                ElementsAre(CONFCTRL_E_EVT_ALLOW_WAITING_ATTENDEE_ENTER_RESULT,
                            CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND));
    waiting = library.Heard(CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND);
    // A change of the waiting list still contains the person who has left it, marked with mode 1.
    EXPECT_EQ(waiting[0].As<tagCONFCTRL_S_WAITING_LIST>().waitings[0].mode, 1u);

    oko_confctrl_invite_share(handle, 1, anna.Id().c_str());
    sim::Settle();
    EXPECT_EQ(anna.Received(CONFCTRL_E_EVT_INIVTE_SHARE), 1u);
    // A request acts for the participant whose handle it is given. This one uses Anna's handle, so
    // Anna answers and the user hears of it.
    oko_confctrl_answer_share(anna.Handle(), 1, 0);
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_ANSWER_SHARE)[0].As<tagCONFCTRL_S_ANSWER_SHARE_INFO>().answer, 3u);

    // These requests are for hosts only. The refusal contains the requested value.
    oko_confctrl_transfer_chairman(handle, anna.Id().c_str());
    // The user has just handed the host's role to Anna. The call is therefore accepted, but its
    // answer is a refusal and the conference stays unlocked.
    oko_confctrl_lockconf(handle, 1);
    const auto refusal = library.Heard(CONFCTRL_E_EVT_LOCK_CONF_RESULT);
    EXPECT_EQ(refusal[0].param2, sim::kNoPermission);
    EXPECT_EQ(refusal[0].As<uint32_t>(), 1u);
    EXPECT_EQ(conf.Get(&Status::isLocked), 0u);
    library.Forget();

    anna.Mute(conf.User());
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_MUTE_ATTENDEE).size(), 1u);
    // Anna is the host now and may remove the user. For the user this ends the conference, but the
    // conference itself goes on.
    anna.Remove(conf.User());
    const auto end = library.Heard(CONFCTRL_E_EVT_END_CONF_IND);
    ASSERT_EQ(end.size(), 1u);
    EXPECT_EQ(end[0].As<tagCONFCTRL_S_END_CONF_INFO>().result, sim::kRemovedByHost);
    EXPECT_TRUE(conf.IsRunning());
}

TEST(World, RefusesLosesAndDelaysAnswersOnRequest) {
    // The clock is stopped before anything else happens, so the delayed answer below cannot arrive
    // until the test advances the time.
    sim::Clock::TakeOver();
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h"});
    const uint32_t handle = library.Join("123", "h");
    World& world = World::Get();
    const auto answers = [&] { return library.Heard(CONFCTRL_E_EVT_LOCK_CONF_RESULT); };
    library.Forget();

    // A refused request fails at the call itself: the function returns the given code, and no
    // event follows.
    world.RefuseNext("lockconf", 7);
    EXPECT_EQ(oko_confctrl_lockconf(handle, 1), 7);
    EXPECT_THAT(library.Order(), IsEmpty());

    // A failed request is accepted by the call, but its answer carries the given code and nothing
    // changes in the conference.
    world.FailNext("lockconf", 8);
    oko_confctrl_lockconf(handle, 1);
    ASSERT_EQ(answers().size(), 1u);
    EXPECT_EQ(answers()[0].param2, 8u);
    EXPECT_EQ(conf.Get(&Status::isLocked), 0u);
    library.Forget();

    // Only the answer is lost here. The request itself is carried out, so the conference is locked
    // although the client never hears of it.
    world.LoseNext("lockconf");
    oko_confctrl_lockconf(handle, 1);
    EXPECT_THAT(answers(), IsEmpty());
    EXPECT_EQ(conf.Get(&Status::isLocked), 1u);

    // The answer is held back for five seconds of simulated time. Heard waits for work that is
    // due, but it does not move the clock.
    world.DelayNext("lockconf", std::chrono::seconds(5));
    oko_confctrl_lockconf(handle, 0);
    EXPECT_THAT(answers(), IsEmpty());
    sim::Clock::Advance(std::chrono::seconds(5));
    EXPECT_EQ(answers().size(), 1u);

    // Each copy of an answer has arrays of its own.
    world.RepeatNext("get_conf_info");
    oko_confctrl_get_conf_info({"123", 0, 0, {}, 0});
    const auto infos = library.Heard(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT);
    // Forget frees the memory of each event separately. If both copies shared one array, it would
    // be freed twice.
    ASSERT_EQ(infos.size(), 2u);
    EXPECT_NE(infos[0].As<tagCONFCTRL_S_CONF_INFO>().attendees,
              infos[1].As<tagCONFCTRL_S_CONF_INFO>().attendees);

    // All four calls are recorded: the refused, the failed, the lost and the delayed one. The
    // arguments are kept as text, so the last call, which unlocks, has the handle and "0".
    EXPECT_EQ(world.Calls("lockconf").size(), 4u);
    EXPECT_THAT(world.LastCall("lockconf")->args, ElementsAre(std::to_string(handle), "0"));
    EXPECT_STREQ(world.LastCall("join_conf")->As<tagCONFCTRL_S_JOIN_CONF_PARAM>().confPwd, "h");
}

TEST(World, HoldsRequestsWhileSignallingIsBroken) {
    sim::Clock::TakeOver();
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h"});
    oko_confctrl_create_wss_link();
    const uint32_t handle = library.Join("123", "h");
    EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkConnected);
    library.Forget();

    World::Get().BreakSignalling();
    EXPECT_EQ(oko_confctrl_get_confctrl_status(), kLinkReconnecting);
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT)[0].param1, sim::kLinkBroken);
    library.Forget();

    // Neither Anna's arrival nor an answer to the lock request can reach the user during the
    // break.
    conf.Join("Anna");
    oko_confctrl_lockconf(handle, 1);
    EXPECT_THAT(library.Order(), IsEmpty());
    // The connection is still broken after 21 seconds, so this answer cannot come from the
    // servers. The request has run out of time, and conference control answers it with kNoAnswer.
    sim::Clock::Advance(std::chrono::seconds(21));
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_LOCK_CONF_RESULT)[0].param2, sim::kNoAnswer);
    library.Forget();

    // This request is also made during the break, but no time passes before the connection is
    // back, so it is sent then and succeeds.
    oko_confctrl_lockconf(handle, 1);
    World::Get().HealSignalling();
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_LOCK_CONF_RESULT)[0].param2, 0u);
    // The names are collected from all lists because the number of lists after a break does not
    // matter here, only that the user and Anna are each named once.
    std::vector<std::string> names;
    for (const auto& list : library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND)) {
        for (const std::string& name : NamesIn(list)) names.push_back(name);
    }
    EXPECT_THAT(names, testing::UnorderedElementsAre("User", "Anna"));
}

TEST(World, ReportsTheEndOfAConferenceOnce) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h"});
    const uint32_t handle = library.Join("123", "h");
    library.Forget();
    oko_confctrl_end_conf(handle, -1);
    // A user who ends the conference gets only the result of that request. The separate event
    // about the end is for a conference that somebody else ends, as below.
    EXPECT_THAT(library.Order(), ElementsAre(CONFCTRL_E_EVT_END_CONF_RESULT));
    EXPECT_FALSE(conf.IsRunning());
    library.Forget();

    oko_confctrl_query_history_conflist(0, ~0ull);
    const auto past = library.Heard(CONFCTRL_E_EVT_QUERY_HISTORY_CONFLIST_RESULT);
    // The conference that has just ended is the only one in the history so far.
    EXPECT_EQ(past[0].As<tagCONFCTRL_S_HISTORY_CONF_LIST>().numOfConf, 1u);

    auto other = World::Get().AddConference({.id = "456"});
    library.Join("456");
    library.Forget();
    other.End(5, "maintenance");
    const auto end = library.Heard(CONFCTRL_E_EVT_END_CONF_IND);
    ASSERT_EQ(end.size(), 1u);
    EXPECT_STREQ(end[0].As<tagCONFCTRL_S_END_CONF_INFO>().returnDesc, "maintenance");
}

TEST(World, MovesTheUserToABreakoutConference) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h"});
    const uint32_t handle = library.Join("123", "h");
    // The steps build on each other: the groups are created, the user is placed in one, and only
    // then are they started. The start is what tells the user to move.
    oko_confctrl_create_breakout_conf(handle, {"123", 2, 0, "Group "});
    // The last field selects the group. With the prefix "Group " from the request above, "2" leads
    // to the name "Group 2".
    tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM place{{}, {}, "2"};
    std::strcpy(place.callNumber, conf.User().Record().number);
    oko_confctrl_adjust_BC_attendees(handle, {1, &place});
    oko_confctrl_control_breakout_conf(handle, 0, "123");
    const auto moves = library.Heard(CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE);
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_STREQ(moves[0].As<tagCONFCTRL_S_MOVE_BREAKOUT_PARAM>().targetBreakoutName, "Group 2");

    const auto running = library.Heard(CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY);
    // The groups are listed in the order of their numbers, so group 2 has index 1. Its id is
    // needed because a breakout conference is joined like any other.
    const std::string breakoutConf =
        running[0].As<tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST>().subConfs[1].breakoutConfId;
    oko_confctrl_pre_leaveconf(handle, {{}, {}, "2", 0});
    const auto way = library.Heard(CONFCTRL_E_EVT_CONFCTRL_PRE_LEAVECONF_RESULT);
    EXPECT_EQ(way[0].As<tagCONFCTRL_S_PRE_LEAVE_CONF_RESULT>().result, 0u);

    // The handle moves along: it now belongs to the breakout conference, and the user is no longer
    // present in the first one.
    EXPECT_EQ(library.AskToJoin(breakoutConf, "", handle), handle);
    EXPECT_TRUE(World::Get().Find(breakoutConf).User().IsPresent());
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST(World, BooksConferencesAndListsThem) {
    LibraryDouble library;
    oko_confctrl_start_wss({});
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_GET_CONF_LIST_RESULT)[0].As<tagCONFCTRL_S_CONF_LIST>().total_count,
              0u);
    library.Forget();

    // Days of the week count from Monday as 1. The start, 7 January 2030, is a Monday, so the
    // series up to the 20th has the Mondays 7 and 14 and the Wednesdays 9 and 16.
    constexpr uint32_t kMondayAndWednesday[] = {1, 3};
    tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO booking{};
    std::strcpy(booking.bookBaseInfo.subject, "Planning");
    std::strcpy(booking.bookBaseInfo.startTime, "2030-01-07 09:30");
    booking.cycleConfInfo = {
        "2030-01-07", "2030-01-20", 1, 1, 2, const_cast<uint32_t*>(kMondayAndWednesday), 0};
    oko_confctrl_book_cycle_conf(booking);
    const auto booked = library.Heard(CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT);
    // The result is a reference into the events held by booked, and its id is used again below, so
    // neither Forget nor a new value for booked may come in between.
    const auto& result = booked[0].As<tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT>();
    std::vector<std::string> times;
    for (uint32_t i = 0; i < result.numOfSubConf; ++i) times.emplace_back(result.subConfInfo[i].startTime);
    EXPECT_THAT(times,
                ElementsAre("2030-01-07 09:30", "2030-01-09 09:30", "2030-01-14 09:30", "2030-01-16 09:30"));

    oko_confctrl_delete_conf(result.confId, 0);
    const auto lists = library.Heard(CONFCTRL_E_EVT_GET_CONF_LIST_RESULT);
    // One list reports the booking with update type 1, the other the deletion with type 2. The
    // deleted conference is still described in the second one.
    ASSERT_EQ(lists.size(), 2u);
    for (const int32_t update : {1, 2}) {
        const auto& list = lists[update - 1].As<tagCONFCTRL_S_CONF_LIST>();
        EXPECT_EQ(list.update_type, update);
        EXPECT_STREQ(list.confListInfo[0].subject, "Planning");
    }
}

/// The start is in UTC.
TEST(World, SeriesTakesPlaceOnTheDaysOfItsTimeZone) {
    LibraryDouble library;
    oko_confctrl_start_wss({});
    // Sets the time zone of the process, so that the result does not depend on the machine that
    // runs the test.
    setenv("TZ", "Asia/Tokyo", 1);
    constexpr struct {
        const char* timeZone;
        const char* first;
        // A series day is a local day, while the start is given in UTC. In Tokyo, nine hours
        // ahead, 23:00 on Sunday the 6th is already 08:00 on Monday the 7th. Eight hours behind
        // UTC, 02:00 on Tuesday the 8th is still 18:00 on that Monday.
        const char* second;
    } kMondays[] = {{"62", "2030-01-06 23:00", "2030-01-13 23:00"},  // in Tokyo
                    {"", "2030-01-06 23:00", "2030-01-13 23:00"},
                    {"26", "2030-01-07 23:00", "2030-01-14 23:00"},  // UTC
                    {"5", "2030-01-08 02:00", "2030-01-15 02:00"}};  // eight hours behind
    for (const auto& [timeZone, first, second] : kMondays) {
        SCOPED_TRACE(timeZone);
        uint32_t monday = 1;
        tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO booking{};
        std::strcpy(booking.bookBaseInfo.timeZone, timeZone);
        std::strcpy(booking.bookBaseInfo.startTime, first);
        // The series ends on the 14th, which is a Monday itself. The last day is included, so
        // there are two meetings and not one.
        booking.cycleConfInfo = {"2030-01-07", "2030-01-14", 1, 1, 1, &monday, 0};
        oko_confctrl_book_cycle_conf(booking);
        const auto booked = library.Heard(CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT);
        // The events of earlier rounds are still kept, so the last one belongs to this round.
        const auto& result = booked.back().As<tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT>();
        ASSERT_EQ(result.numOfSubConf, 2u);
        EXPECT_STREQ(result.subConfInfo[0].startTime, first);
        EXPECT_STREQ(result.subConfInfo[1].startTime, second);
    }
}

TEST(World, BooksNothingForAnInvalidDay) {
    LibraryDouble library;
    oko_confctrl_start_wss({});
    // The days go from 1 to 7, so no date can match an 8, and the end "123" is no date either. The
    // request is still answered, with an empty series.
    uint32_t eighthDay = 8;
    tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO booking{};
    booking.cycleConfInfo = {"2030-01-07", "123", 1, 1, 1, &eighthDay, 0};
    oko_confctrl_book_cycle_conf(booking);
    const auto booked = library.Heard(CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT);
    EXPECT_EQ(booked[0].As<tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT>().numOfSubConf, 0u);
}

TEST(World, UsesTheAccountThatIsLoggedIn) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    for (const std::string account : {"+991", "+992", "guest"}) {
        SCOPED_TRACE(account);
        sim::LoginServers::LogIn(account, [](uint32_t) {});
        // The login must be finished before the connection starts, because the list that follows
        // belongs to the account in use.
        sim::Settle();
        oko_confctrl_start_wss({});
        const auto lists = library.Heard(CONFCTRL_E_EVT_GET_CONF_LIST_RESULT);
        EXPECT_EQ(lists.back().As<tagCONFCTRL_S_CONF_LIST>().total_count, 0u);
        // Booked only after the list was checked. If the accounts shared their conferences, the
        // next round would find this one and its count would not be 0.
        oko_confctrl_book_conf({});

        const uint32_t handle = library.AskToJoin("123");
        EXPECT_EQ(conf.User().Record().number, account);
        EXPECT_EQ(conf.User().Record().isAnonymous, account == "guest");
        // The user must be out of the conference before the next account asks to join it.
        oko_confctrl_leave_conf({handle, 0, 0, 0});
        sim::Settle();
    }
}

enum ThirdParticipant { kAbsent, kIsCalled, kJoins };
// Runs the same call three times: with nobody else, with a third person who is only called, and
// with one who joins. The last two count alike.
class CallOfTwo : public testing::TestWithParam<ThirdParticipant> {};
INSTANTIATE_TEST_SUITE_P(World, CallOfTwo, testing::Values(kAbsent, kIsCalled, kJoins));

TEST_P(CallOfTwo, EndsWhenAParticipantHangsUp) {
    LibraryDouble library;
    tagCONFCTRL_S_ATTENDEE both[2] = {};
    both[0].role = 1;
    std::strcpy(both[0].number, "+99100001");  // the user, who is not called
    std::strcpy(both[1].name, "Anna");
    std::strcpy(both[1].number, "+991");
    tagCONFCTRL_S_CREATE_CONF_INFO info{};
    info.callType = 1;
    info.numOfAttendee = 2;
    info.attendees = both;
    uint32_t handle = 0;
    // The handle is already written when the function returns, and the event that follows must
    // carry the same one. The user then joins with it.
    oko_confctrl_create_conf(info, &handle);
    const auto created = library.Heard(CONFCTRL_E_EVT_CREATE_CONF_RESULT);
    EXPECT_EQ(created[0].param1, handle);
    const std::string confId = created[0].As<tagCONFCTRL_S_CREATE_CONF_RESULT>().confId;
    EXPECT_EQ(library.AskToJoin(confId, "", handle), handle);

    auto people = World::Get().Find(confId).Participants();
    ASSERT_EQ(people.size(), 2u);
    // The participants stand in the order of the request, so index 1 is Anna, who becomes present
    // only by answering the call.
    people[1].PickUp();
    EXPECT_TRUE(people[1].IsPresent());
    constexpr uint32_t kComesBack = 1;
    // Leaving would normally end a call of two for the other side as well. With this flag the user
    // is expected back, so the call survives until the user joins again.
    oko_confctrl_leave_conf({handle, 0, kComesBack, 0});
    EXPECT_EQ(library.AskToJoin(confId, "", handle), handle);
    EXPECT_THAT(library.Heard(CONFCTRL_E_EVT_END_CONF_IND), IsEmpty());
    const bool hasThird = GetParam() != kAbsent;  // a third participant makes the call a conference
    tagCONFCTRL_S_ATTENDEE bert{};
    std::strcpy(bert.number, "+992");
    // The comparison serves as the count: 1 if Bert is to be called, otherwise 0. An empty request
    // is accepted too, and it must not turn the call into a conference.
    EXPECT_EQ(oko_confctrl_add_attendee(handle, {GetParam() == kIsCalled, &bert}), 0);
    if (GetParam() == kJoins) World::Get().Find(confId).Join("Bert");
    // The third participant has to be counted before Anna hangs up. Otherwise the call could end
    // as a call of two.
    sim::Settle();
    people[1].Leave();
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_END_CONF_IND).size(), hasThird ? 0u : 1u);
    EXPECT_EQ(World::Get().Find(confId).IsRunning(), hasThird);
}

TEST(World, ListsTheAudienceOfAWebinarSeparately) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h", .isWebinar = true});
    auto anna = conf.Join({.name = "Anna", .role = sim::Role::Audience});
    const uint32_t handle = library.Join("123", "h");
    const auto whole = library.Heard(CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND);
    EXPECT_STREQ(whole[0].As<tagCONFCTRL_S_AUDIENCE_LIST>().audiences[0].name, "Anna");
    library.Forget();

    tagCONFCTRL_S_SWITCH_ROLE_PARAM param{};
    // The parameter is filled with zeros, and one byte less than its size is copied, so the id
    // always ends with a zero.
    anna.Id().copy(param.participantId, sizeof param.participantId - 1);
    oko_confctrl_switch_role_by_chairman(handle, param);
    // The user gets the answer first and then both lists, because Anna leaves the audience and
    // becomes an attendee.
    EXPECT_THAT(library.Order(), ElementsAre(CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT,
                                             CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND,
                                             CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND));
    const auto changes = library.Heard(CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND);
    // As in the waiting list, mode 1 marks somebody who is no longer in this list.
    EXPECT_EQ(changes[0].As<tagCONFCTRL_S_AUDIENCE_LIST>().audiences[0].mode, 1u);
    EXPECT_EQ(anna.Received(CONFCTRL_E_EVT_SWITCH_ROLE), 1u);
}

TEST(World, PassesOnSubtitlesAndChatMessages) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    auto anna = conf.Join("Anna");
    const uint32_t handle = library.Join("123");
    // Subtitles are off for the user at this time, so this one must not be delivered, not even
    // later. Exactly one is expected below.
    anna.Subtitle("not yet");
    oko_confctrl_open_subtitle(handle, 1);
    // The subtitles must be on before Anna speaks again, or the second one could be missed as
    // well.
    sim::Settle();
    anna.Subtitle("hello");
    const auto subtitles = library.Heard(CONFCTRL_E_EVT_REALTIME_SUBTITLE_IND);
    ASSERT_EQ(subtitles.size(), 1u);
    EXPECT_STREQ(subtitles[0].As<tagCONFCTRL_S_SUBTITLE>().msg, "hello");

    for (const char* text : {"one", "two", "three"}) anna.Write(text);
    const auto messages = library.Heard(CONFCTRL_E_EVT_CONF_IM_NOTIFY);
    ASSERT_EQ(messages.size(), 3u);
    const auto& last = messages[2].As<tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO>();
    EXPECT_STREQ(last.messages[0].content, "three");

    // Asks for the message before the latest one.
    tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM query{{}, last.sequence, 0, 1};
    oko_confctrl_query_chat_message(handle, query);
    const auto found = library.Heard(CONFCTRL_E_EVT_QUERY_CHAT_MESSAGE_RESULT);
    const auto& result = found[0].As<tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT>();
    ASSERT_EQ(result.messageSize, 1u);
    EXPECT_STREQ(result.messages[0].content, "two");
    // The query starts from "three" and yields "two" alone, so "one" is still left and the answer
    // says that there is more.
    EXPECT_EQ(result.hasMore, 1u);
}

TEST(World, ReportsOnlyTheChangedParticipantOfFiveThousand) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    const auto people = conf.JoinMany(5000);
    library.Join("123");
    const auto lists = library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND);
    ASSERT_EQ(lists.size(), 1u);
    // The 5000 guests and the user arrive in a single list.
    EXPECT_EQ(lists[0].As<Status>().participantCount, 5001u);
    library.Forget();

    auto changed = people[2500];
    changed.Unmute();
    const auto changes = library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND);
    ASSERT_EQ(changes.size(), 1u);
    // The index counts from 0 but the guests' names count from 1, so person 2500 is "Guest 2501".
    // A change must not send the whole list again.
    EXPECT_THAT(NamesIn(changes[0]), ElementsAre("Guest 2501"));
}

TEST(World, ReportsTheStateToAUserWhoJoinsLater) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    auto host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    conf.JoinMany(5);
    oko_confctrl_broadcast_multi_picture(host.Handle(), 1, 4);
    oko_confctrl_invite_intelligent_assistant(host.Handle());
    oko_confctrl_create_breakout_conf(host.Handle(), {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host.Handle(), 0, "123");
    conf.ComposePicture(host);
    conf.SetSensitiveWords({"bother"});

    library.Join("123");
    // The second argument only tells the type of the record. Exactly one event is expected; if
    // there is none, an empty record is returned, so that the test fails without reading past the
    // end. No Forget may come in between, since the copied records still point to the events'
    // memory.
    const auto first = [&]<class Record>(uint32_t event, Record) {
        const auto heard = library.Heard(event);
        EXPECT_EQ(heard.size(), 1u) << event;
        return heard.empty() ? Record{} : heard[0].As<Record>();
    };
    const auto picture =
        first(CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY, CONFCTRL_S_CUSTOM_MULTIPIC_INFO{});
    ASSERT_EQ(picture.picNum, 4u);
    // The last of the four places must end at the right and lower edges of the whole picture, so
    // the places fill it completely.
    EXPECT_EQ(picture.places[3].left + picture.places[3].width, picture.totalWidth);
    EXPECT_EQ(picture.places[3].top + picture.places[3].height, picture.totalHeight);
    EXPECT_EQ(host.Id(),
              first(CONFCTRL_E_EVT_CONFCTRL_SERVER_MULTIPIC_NOTIFY, tagCONFCTRL_S_SERVER_MULTIPIC_INFO{})
                  .participantId);
    EXPECT_EQ(
        first(CONFCTRL_E_EVT_INTELLIGENT_ASSISTANT_STATE_NOTIFY, tagCONFCTRL_S_INTELLIGENT_ASSISTANT_STATE{})
            .state,
        1u);
    EXPECT_EQ(
        first(CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST{}).subConfCount,
        2u);
    // The seven are Olivia, the five guests and the user.
    EXPECT_EQ(first(CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY, tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST{}).count,
              7u);
    EXPECT_STREQ(first(CONFCTRL_E_EVT_SENSITIVE_WORD_UPDATE_IND, tagCONFCTRL_S_SENSITIVE_WORD_LIST{})
                     .sensitive_words->word,
                 "bother");

    // The view is locked only now, after the user has joined, so its single event shows a change
    // and not part of the state reported at the start.
    conf.LockView(host);
    const auto view = first(CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, CONFCTRL_S_CUSTOM_MULTIPIC_INFO{});
    EXPECT_EQ(view.lockView, 1u);
    EXPECT_EQ(view.watchPid, host.Id());
}

TEST(World, ReportsMissedChangesAfterABreak) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    auto anna = conf.Join(sim::Person{.name = "Anna", .isGuest = true});
    // Anna speaks before the user joins, so the departure during the break has to change the list
    // of speakers as well.
    anna.Speak();
    library.Join("123");
    library.Forget();

    World::Get().BreakSignalling();
    anna.Leave();
    EXPECT_THAT(library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND), IsEmpty());
    World::Get().HealSignalling();
    const auto lists = library.Heard(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND);
    ASSERT_EQ(lists.size(), 2u);
    // The order matters: the first list names Anna alone, and the one after it no longer contains
    // Anna.
    EXPECT_THAT(NamesIn(lists[0]), ElementsAre("Anna"));
    EXPECT_THAT(NamesIn(lists[1]), testing::Not(testing::Contains("Anna")));
    const auto speakers = library.Heard(CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND);
    ASSERT_EQ(speakers.size(), 1u);
    // An empty list of speakers is still sent. Without it the client would go on showing Anna as
    // the speaker.
    EXPECT_EQ(speakers[0].As<tagCONFCTRL_S_SPEAKER_LIST>().speakerSize, 0u);

    // The end of a conference is not lost in a break either. It is reported as soon as the
    // connection is back.
    World::Get().BreakSignalling();
    conf.End(5, "maintenance");
    EXPECT_THAT(library.Heard(CONFCTRL_E_EVT_END_CONF_IND), IsEmpty());
    World::Get().HealSignalling();
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_END_CONF_IND).size(), 1u);
}

TEST(World, AllowsOnlyOneHost) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h", .isWebinar = true});
    auto olivia = conf.Join({.name = "Olivia", .role = sim::Role::Host});
    const uint32_t handle = library.Join("123", "h");
    // The user came with the host's password and took over the role, so Olivia is an ordinary
    // attendee now.
    EXPECT_EQ(olivia.Record().role, static_cast<int32_t>(sim::Role::Attendee));

    // The host may not step down into the audience, even in a webinar, because the conference
    // would be left without a host.
    conf.User().SwitchRole(conf.User(), sim::Role::Audience);
    sim::Settle();
    EXPECT_EQ(conf.User().Record().role, static_cast<int32_t>(sim::Role::Host));

    olivia.StartShare();
    conf.User().MoveToWaitingRoom(olivia);
    sim::Settle();
    // Somebody who is moved to the waiting room stops sharing.
    EXPECT_EQ(olivia.Record().isSharing, 0u);

    // A request about the user's own hand has its own kind of answer, also when it fails.
    World::Get().FailNext("handup", 8);
    oko_confctrl_handup(handle, 0, conf.User().Id().c_str());
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_HANDUP_RESULT).size(), 1u);

    // Olivia is in the waiting room, but Olivia's client does not know it yet.
    oko_confctrl_request_chairman(olivia.Handle(), "h", olivia.Id().c_str());
    oko_confctrl_retrieve_chairman(olivia.Handle(), olivia.Id().c_str());
    // Even with the right password Olivia cannot become host from the waiting room, so the role
    // stays with the user.
    EXPECT_EQ(conf.User().Record().role, static_cast<int32_t>(sim::Role::Host));
}

TEST(World, RefusesRequestsWithoutAHandle) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123", .hostPassword = "h"});
    const uint32_t handle = library.Join("123", "h");
    {
        // Misuse is collected only inside this block. After it, any report fails the test, which
        // shows that leaving twice is not counted as misuse.
        const ProvokedMisuse misuse;
        EXPECT_NE(oko_confctrl_lockconf(0, 1), 0);
        EXPECT_EQ(oko_confctrl_leave_conf({handle, 0, 0, 0}), 0);
        EXPECT_NE(oko_confctrl_lockconf(handle, 1), 0);
        EXPECT_THAT(misuse.Reports(), ElementsAre("oko_confctrl_lockconf without a conference",
                                                  "oko_confctrl_lockconf after the conference was left"));
    }
    // A client that has missed the answer leaves again.
    EXPECT_EQ(oko_confctrl_leave_conf({handle, 0, 0, 0}), 0);
    const auto answers = library.Heard(CONFCTRL_E_EVT_LEAVE_CONF_RESULT);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers[0].param2, 0u);
    // The second request to leave is accepted by the call like the first, but its answer says that
    // the conference is not there for this handle.
    EXPECT_EQ(answers[1].param2, sim::kNoSuchConference);
    // Joining with the old handle makes it valid again, so the lock request that was misuse above
    // is accepted now.
    library.AskToJoin("123", "h", handle);
    EXPECT_EQ(oko_confctrl_lockconf(handle, 1), 0);
}

/// If the library does not free its handle, the servers list the user for ever.
TEST(World, ReportsAHandleThatIsNotFreed) {
    LibraryDouble library;
    World::Get().AddConference({.id = "123"});
    const uint32_t handle = library.Join("123");
    // It must exist before the library is shut down, or the report would fail the test. It is
    // destroyed before the LibraryDouble, whose own shutdown must therefore cause no report.
    const ProvokedMisuse misuse;
    oko_confctrl_uninit();
    EXPECT_THAT(misuse.Reports(), ElementsAre("oko_confctrl_uninit before oko_confctrl_leave_conf of " +
                                              std::to_string(handle)));
    oko_confctrl_init();  // so that the handle can still be given back
}

TEST(World, SendsPressedKeysToTheCalledParticipant) {
    LibraryDouble library;
    auto conf = World::Get().AddConference({.id = "123"});
    auto anna = conf.Join("Anna");
    const uint32_t handle = library.Join("123");
    // The request is accepted for both ids. The user's own id is refused only in the answer, and
    // the key reaches Anna once.
    for (const ParticipantId& id : {anna.Id(), conf.User().Id()})
        EXPECT_EQ(oko_confctrl_call_secondary_dialing(handle, id.c_str(), 7), 0);
    const auto answers = library.Heard(CONFCTRL_E_EVT_CALL_SECONDARY_DIALING_RESULT);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers[0].param2, 0u);
    EXPECT_EQ(answers[1].param2, sim::kNoSuchParticipant);
    EXPECT_THAT(anna.PressedKeys(), ElementsAre(7));
}

TEST(World, TellsTheHostThatTheConferenceIsFull) {
    LibraryDouble library;
    World::Get().AddConference({.id = "123", .hostPassword = "h", .limit = 2});
    const uint32_t handle = library.Join("123", "h");
    tagCONFCTRL_S_ATTENDEE people[2]{};
    // Only the first element has the address of the array, so the two people get different
    // numbers.
    for (auto& person : people) std::strcpy(person.number, &person == people ? "+1" : "+2");
    // Forgets the earlier events first, so that the first answer found belongs to this request.
    const auto result = [&](uint32_t count) {
        library.Forget();
        EXPECT_EQ(oko_confctrl_add_attendee(handle, {count, people}), 0);
        return library.Heard(CONFCTRL_E_EVT_ADD_ATTENDEE_RESULT).front().param2;
    };
    // The user and two more would be three, one over the limit of 2, so the request is refused as
    // a whole. Nobody was added, because one person still fits afterwards.
    EXPECT_EQ(result(2), sim::kConferenceFull);
    EXPECT_EQ(library.Heard(CONFCTRL_E_EVT_PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY).size(), 1u);
    EXPECT_EQ(result(1), 0u);
}

}  // namespace
