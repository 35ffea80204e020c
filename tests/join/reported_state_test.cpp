// What the application is told of the user and of the conference, and what it gets when it asks.

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sim/confctrl.h"
#include "support/engines.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Status = tagCONFCTRL_S_CONF_STATUS;

// Runs a user through a simulated conference once per media engine, which GetParam() gives. A test
// usually sets up a conference in world, joins it, calls HeardOf({}) to let the join finish and
// drop its reports, causes one event, and then compares the reports of a few methods with the text
// it expects. A report is the method's name, a space and its arguments as text, so an expected
// string has to match the spaces too.
class ReportedState : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    ReportedState() : JoiningUser(true) {}

    // Gives the library's own state, so that a test can compare what the application gets when it
    // asks with what the reports told it. The service must exist by the time of the call.
    static qvoconflogic::IConfState& State() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    }
    /// The reports of these methods since the last call.
    std::vector<std::string> HeardOf(const std::vector<std::string>& methods) {
        // Four steps of 500 ms let 2 s of simulated time pass, so an answer that a test delays by
        // 1 s with DelayNext arrives within one call. Settling before each step lets the work that
        // is due finish before the clock moves on.
        for (int i = 0; i < 4; ++i) {
            sim::Settle();
            sim::Clock::Advance(500ms);
        }
        // The last step of the clock may have made more work due, and its reports must be in
        // before they are collected.
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        // Reports of other methods are thrown away, not kept for the next call. A test that needs
        // several methods from the same span of time must therefore name them all in one call, and
        // HeardOf({}) drops everything.
        std::erase_if(heard, [&](const std::string& report) {
            // The method's name ends at the first space. For a report without a space, find gives
            // npos and substr takes the whole text, so a method without arguments is matched too.
            return std::ranges::find(methods, report.substr(0, report.find(' '))) == methods.end();
        });
        return heard;
    }
};
ON_EACH_ENGINE(ReportedState);

// The first size must be reported, as 2 for Anna and the user. The rejoin leads to the same name
// and the same size, so neither may be reported again, even if the library has to build its state
// anew on the way.
TEST_P(ReportedState, RejoinAsAudienceReportsNoChange) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
    const std::vector<std::string> methods{"OnSelfNameChanged", "OnConfAudienceSizeChanged"};
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(HeardOf(methods), Contains("OnConfAudienceSizeChanged 2"));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(HeardOf(methods), IsEmpty());
    EXPECT_TRUE(webinar.User().IsPresent());
}

/// The user asks for a change of role during a break. After the rejoin, the user has the earlier role again,
/// so the change must be reported as failed.
TEST_P(ReportedState, RoleChangeUndoneByABreakFails) {
    const auto meeting = world.AddConference({.password = "x", .hostPassword = "host", .engine = GetParam()});
    // Each row has the password to join with, the request and the method that reports its result.
    // The user joins with "x" to ask for the chairman's right and with "host" to give it up, so
    // both requests start from the opposite role.
    const std::tuple<const char*, int (*)(), std::string> kChanges[] = {
        {"x", [] { return qvo_conf_request_chairman_right("host"); }, "OnRequestChairmanResult"},
        {"host", [] { return qvo_conf_release_chairman_right(); }, "OnReleaseChairmanResult"},
    };
    for (const auto& [password, ask, answer] : kChanges) {
        Join(meeting.Id(), password);
        HeardOf({});
        // Read from the servers' record before the break, because this is the role that the user
        // must have again at the end.
        const int32_t role = meeting.User().Record().role;
        world.BreakSignalling();
        // The request is accepted although signalling is broken, so the library owes the
        // application a result for it.
        EXPECT_EQ(ask(), 0);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        // While signalling is broken, the outcome is still open, so a result at this point would
        // be too early.
        EXPECT_THAT(HeardOf({answer}), IsEmpty());
        world.HealSignalling();
        // The report ends in a space because the text after the error code is empty. ElementsAre
        // also fails on a second result for the same request.
        EXPECT_THAT(HeardOf({answer}), ElementsAre(answer + ' ' + std::to_string(SDKERR_TIMEOUT) + ' '));
        EXPECT_EQ(meeting.User().Record().role, role);
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

/// The aliases are the user's name in other languages. They are gone when the user takes another name.
TEST_P(ReportedState, AliasesAreKeptUntilTheNameChanges) {
    tagQvoNameInfo names{};
    CopyText(names.confName, "Olga");
    CopyText(names.aliasEN, "Olga Green");
    EXPECT_EQ(qvo_conf_set_selfinfo(&names), SDKERR_SUCCESS);
    world.AddConference({.id = "1", .engine = GetParam()});
    // The first round takes the name that the user already has, so the aliases must still be there
    // when the second round begins. That round changes "Olga" to "Otto", and only then is the
    // alias empty after the loop.
    for (const char* name : {"Olga", "Otto"}) {
        EXPECT_STREQ(State().GetSelfName().aliasEN, "Olga Green");
        EXPECT_EQ(Join("1"), 0);
        HeardOf({});
        EXPECT_EQ(qvo_conf_attendee_change_name(name, QVO_RENAME_IN_CONF), 0);
        HeardOf({});
        qvo_conf_leave_conf();
        HeardOf({});
        EXPECT_STREQ(State().GetSelfName().name, name);
    }
    EXPECT_STREQ(State().GetSelfName().aliasEN, "");
}

// A name that a host gives counts for that conference only, while a name that the user chooses
// stays. The test follows both through a break, through leaving and into the next conference.
TEST_P(ReportedState, NameGivenByAHostEndsWithTheConference) {
    tagQvoNameInfo names{};
    CopyText(names.confName, "Olga");
    CopyText(names.aliasEN, "Olga Green");
    EXPECT_EQ(qvo_conf_set_selfinfo(&names), SDKERR_SUCCESS);
    const struct {
        const char* chosenAfterwards;
        bool isWaiting;
        const char* nameInNextConf;
    } rows[] = {{"", false, "Olga"}, {"", true, "Olga"}, {"Otto", false, "Otto"}};
    // The user's info is set once, before the loop, so the rows share it. The row with "Otto" has
    // to be last: that choice replaces "Olga" for good, and a later row could not expect "Olga"
    // any more.
    for (const auto& [chosen, isWaiting, expected] : rows) {
        SCOPED_TRACE(std::string(chosen) + (isWaiting ? " in the waiting room" : " inside"));
        sim::Conference conf = world.AddConference({.engine = GetParam(), .hasWaitingRoom = isWaiting});
        sim::Participant host = conf.Join(sim::Person{.name = "Host", .role = sim::Role::Host});
        EXPECT_EQ(Join(conf.Id()), 0);
        HeardOf({});
        // The kind of rename has to fit the place where the user is at that moment, the waiting
        // room or the conference.
        oko_confctrl_chairman_rename(host.Handle(), conf.User().Id().c_str(), "Table 3",
                                     isWaiting ? QVO_RENAME_IN_WAITING_ROOM : QVO_RENAME_IN_CONF);
        HeardOf({});
        EXPECT_STREQ(State().GetSelfName().name, "Table 3");
        // Only a user who is inside goes through a rejoin here. The rejoin must bring the host's
        // name along and not the user's own, or the others would see "Olga" again.
        if (!isWaiting) {
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            HeardOf({});
            EXPECT_EQ(conf.User().Name(), "Table 3") << "after a break";
        }
        // An empty choice means that the user does not rename after the host did. The result is
        // then 0, so one check serves all the rows.
        const int renamed = *chosen ? qvo_conf_attendee_change_name(chosen, QVO_RENAME_IN_CONF) : 0;
        EXPECT_EQ(renamed, 0);
        HeardOf({});
        qvo_conf_leave_conf();
        HeardOf({});
        // The host's rename leaves the aliases alone, since the user's own name comes back.
        // Choosing "Otto" drops them, because they belong to "Olga".
        EXPECT_STREQ(State().GetSelfName().aliasEN, *chosen ? "" : "Olga Green");
        sim::Conference next = world.AddConference({.engine = GetParam()});
        EXPECT_EQ(Join(next.Id()), 0);
        HeardOf({});
        EXPECT_EQ(next.User().Name(), expected);
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

/// The user has taken the same name in a meeting before, where only that meeting's servers heard of it.
TEST_P(ReportedState, NameSetByApplicationHoldsInCalls) {
    tagQvoNameInfo names{};
    CopyText(names.confName, "Otto");
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    EXPECT_EQ(qvo_conf_attendee_change_name(names.confName, QVO_RENAME_IN_CONF), 0);
    HeardOf({});
    qvo_conf_leave_conf();
    // The library already has this name from the meeting, so setting it looks like no change. It
    // must still take effect, because the call that follows has to show "Otto" without any further
    // rename.
    EXPECT_EQ(qvo_conf_set_selfinfo(&names), SDKERR_SUCCESS);
    sim::Conference call = world.AddConference({.id = "2", .engine = GetParam()});
    call.CallUser("Anna");
    EXPECT_EQ(call.User().Name(), names.confName);
}

// Both webinars have the same size, 2. If the library compared the second size with the one from
// the first webinar, it would see no change and stay silent, so the old value must not outlive its
// webinar.
TEST_P(ReportedState, AudienceSizeIsReportedInEachWebinar) {
    for (const char* id : {"1", "2"}) {
        sim::Conference webinar = world.AddConference({.id = id, .engine = GetParam(), .isWebinar = true});
        webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
        EXPECT_EQ(Join(id), 0);
        EXPECT_THAT(HeardOf({"OnConfAudienceSizeChanged"}), Contains("OnConfAudienceSizeChanged 2")) << id;
        EXPECT_EQ(qvo_conf_leave_conf(), 0);
    }
}

/// Until the first list of participants arrives, the user has no userId.
TEST_P(ReportedState, NameAndRoleCanChangeBeforeTheFirstList) {
    const sim::Conference conf =
        world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    for (const bool isAfterABreak : {false, true}) {
        SCOPED_TRACE(isAfterABreak);
        // Set before the join or rejoin, because the delay applies to the next such request. It
        // keeps the first list away while the name and the role change.
        world.DelayNext("report_joinconf", 1s);
        if (isAfterABreak) {
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        } else {
            EXPECT_EQ(Join("1"), 0);
        }
        EXPECT_THAT(Outcomes(), Contains("OnJoinConfSuccess"));
        // The name differs from one round to the next. With the same name in both, the second
        // rename would change nothing and would not show that the wish survived the rejoin.
        const std::string name = isAfterABreak ? "Otto" : "Olga";
        EXPECT_EQ(qvo_conf_attendee_change_name(name.c_str(), QVO_RENAME_IN_CONF), 0);
        EXPECT_EQ(qvo_conf_request_chairman_right("host"), 0);
        sim::Settle();
        EXPECT_EQ(conf.User().Record().role, QVO_CONF_ROLE_CHAIRMAN);
        EXPECT_EQ(qvo_conf_release_chairman_right(), 0);
        sim::Settle();
        EXPECT_EQ(conf.User().Record().role, QVO_CONF_ROLE_ATTENDEE);
        EXPECT_EQ(qvo_conf_retrieve_chairman_right(), 0);
        // All four methods are named in one call, since separate calls would throw away each
        // other's reports. ElementsAre also checks that the results come in the order of the
        // requests, one for each.
        EXPECT_THAT(HeardOf({"OnRenameAttendeeResult", "OnRequestChairmanResult", "OnReleaseChairmanResult",
                             "OnRetrieveChairmanResult"}),
                    ElementsAre("OnRenameAttendeeResult 0 ", "OnRequestChairmanResult 0 ",
                                "OnReleaseChairmanResult 0 ", "OnRetrieveChairmanResult 0 "));
        // Checked after the delayed list has had time to arrive. The list must not set the name or
        // the role back to what they were before the requests.
        EXPECT_EQ(conf.User().Name(), name);
        EXPECT_EQ(conf.User().Record().role, QVO_CONF_ROLE_CHAIRMAN);
    }
}

/// The user asks for the role of the host during a rejoin that fails. The result of the request must match
/// the role that the user has after the next attempt.
TEST_P(ReportedState, RoleResultDuringAFailedRejoinMatchesTheRole) {
    const sim::Conference conf =
        world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    Outcomes();
    world.BreakMedia();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // Both answers are allowed. If the request is accepted, the user must be the chairman in the
    // end, and if it is refused, the user must not be. The last check compares the two.
    const bool isTold = qvo_conf_request_chairman_right("host") == 0;
    OutcomesAfter(1s);
    // The media stays broken for 1 s so that the rejoin fails first. The next attempt then has up
    // to 60 s to bring the user back, and the role is only compared once the user is present.
    world.HealMedia();
    OutcomesWithin(60s);
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_EQ(conf.User().Record().role == QVO_CONF_ROLE_CHAIRMAN, isTold);
}

/// The servers have already sent the first list, with the earlier name.
TEST_P(ReportedState, RenameBeforeTheFirstListIsReportedOnce) {
    const sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    world.DelayNext("report_joinconf", 1s);
    EXPECT_EQ(Join("1"), 0);
    Outcomes();
    OnLogic([] {
        // The subscription makes the servers send the list, and Settle lets them do so before the
        // rename is asked for. Keep these calls in this order and in one OnLogic block, or the
        // list may already have the new name and the test proves nothing.
        oko_confctrl_subscribe_conf_info(GetConfFactory()->GetConfHandle());
        sim::Settle();
        EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    });
    // The earlier name in the list must neither count as an answer nor cause a second request that
    // is answered too. One result is expected, and it is a success.
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 0 "));
    EXPECT_EQ(conf.User().Name(), "Otto");
}

/// The connection was broken already when the user asked, but the library had not noticed. The rejoin comes
/// before any list shows the wishes.
TEST_P(ReportedState, RaisedHandAndNewNameOutlastABreak) {
    const sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // The second round lowers the hand and takes the other name. A wish left over from the first
    // round would show up there as a raised hand or as "Otto".
    for (const uint32_t isUp : {1, 0}) {
        const std::string name = isUp ? "Otto" : "Olga";
        world.BreakSignalling();
        EXPECT_EQ(qvo_conf_attendee_handsup(0, isUp), 0);
        EXPECT_EQ(qvo_conf_attendee_change_name(name.c_str(), QVO_RENAME_IN_CONF), 0);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        // Signalling comes back only after the rejoin has begun, so the requests made during the
        // break cannot simply have reached the servers before it.
        world.HealSignalling();
        // The two spaces in "OnHandsUpResult 0  1" enclose an empty text between the error code
        // and the state of the hand.
        EXPECT_THAT(HeardOf({"OnHandsUpResult", "OnRenameAttendeeResult"}),
                    ElementsAre("OnHandsUpResult 0  " + std::to_string(isUp), "OnRenameAttendeeResult 0 "));
        EXPECT_EQ(conf.User().Record().isHandup, isUp);
        EXPECT_EQ(conf.User().Name(), name);
    }
}

// A rename during a rejoin is accepted at first and refused by the servers later. The application
// must then get the servers' code, not a success that the library assumed.
TEST_P(ReportedState, RefusedRenameDuringABreakIsReported) {
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // The delayed answer keeps the rejoin unfinished for 1 s, and Settle gets it under way. The
    // rename therefore falls into the middle of it.
    world.DelayNext("join_conf", 1s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // Has to be set before the rename is asked for. The code 7 must come back unchanged in the
    // report.
    world.RefuseNext("rename_site", 7);
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 7 "));
}

/// The second attempt to rejoin brings only the last name along. The library must report a result for each
/// name, because no other answer comes.
TEST_P(ReportedState, EachRenameIsAnsweredAfterASecondRejoinAttempt) {
    const sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // The first attempt loses its request to join and so gets no answer. The two renames are asked
    // for while the library still waits for it.
    world.LoseNext("join_conf");
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    for (const char* name : {"Otto", "Olga"})
        EXPECT_EQ(qvo_conf_attendee_change_name(name, QVO_RENAME_IN_CONF), 0);
    // HeardOf lets only 2 s pass, which is short for an attempt that must first be given up. The
    // loop adds 40 s and reads no reports, so the HeardOf after it still finds those of the whole
    // time.
    for (int second = 0; second < 40; ++second) {
        sim::Settle();
        sim::Clock::Advance(1s);
    }
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}),
                ElementsAre("OnRenameAttendeeResult 0 ", "OnRenameAttendeeResult 0 "));
    EXPECT_EQ(conf.User().Name(), "Olga");
}

// The join is still waiting for the answer to get_conf_authinfo when the user takes a new name.
// The library must accept the name, carry it into the conference and report one result, not one
// for the wish and another for the servers' answer.
TEST_P(ReportedState, RenameDuringAJoinIsReportedOnce) {
    const sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    world.DelayNext("get_conf_authinfo", 1s);
    EXPECT_EQ(Join("1"), 0);
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 0 "));
    EXPECT_EQ(conf.User().Name(), "Otto");
}

/// The user takes a name while the call rings. Between the call and the conference, the user can take no
/// other name.
TEST_P(ReportedState, RefusedRenameKeepsTheNameFromTheRingingCall) {
    sim::Conference call = world.AddConference({.engine = GetParam()});
    call.CallUser("Anna");
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    // Holds the user between the call and the conference for 1 s after accepting. The next rename
    // falls into that gap and must be refused at once by its return value.
    world.DelayNext("join_conf", 1s);
    EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
    EXPECT_NE(qvo_conf_attendee_change_name("Olga", QVO_RENAME_IN_CONF), 0);
    // Only the name from the ringing call gets a report. The refused one was already answered by
    // its return value, so a report for it would be a second answer.
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 0 "));
    EXPECT_EQ(call.User().Name(), "Otto");
}

/// The user takes a name during a join that is refused. Before the next join, the application sets another
/// name, which must hold.
TEST_P(ReportedState, NameGivenInARefusedJoinIsForgotten) {
    const sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    world.FailNext("get_conf_authinfo", 7);
    // Joining and renaming in one block keeps the library from handling the refusal between the
    // two calls. The rename must come while the join still looks possible, or it would not be
    // accepted.
    OnLogic([this] {  // before the answer
        EXPECT_EQ(Join("1"), 0);
        EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    });
    // Lets the refusal arrive and drops what was reported of the first join. The later check is
    // therefore only about the second join, which must not answer the old rename.
    HeardOf({});
    tagQvoNameInfo names{};
    CopyText(names.confName, "Olga");
    EXPECT_EQ(qvo_conf_set_selfinfo(&names), SDKERR_SUCCESS);
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), IsEmpty());
    EXPECT_EQ(conf.User().Name(), "Olga");
}

/// The user takes a name in the waiting room of a webinar that then forbids new names. The library must not
/// ask for it again, although the audience's list comes only after the user is in.
TEST_P(ReportedState, RenameInAWebinarsWaitingRoomIsReportedOnce) {
    sim::Conference webinar =
        world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true, .hasWaitingRoom = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 0 "));
    // Forbidden only after the first rename has been answered. From here on, a second request for
    // the same name could fail and bring the application a result that it did not ask for.
    webinar.Set(&Status::isAllowRename, 0);
    harry.LetIn(webinar.User());
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), IsEmpty());
    EXPECT_TRUE(webinar.User().IsPresent());
    EXPECT_EQ(webinar.User().Name(), "Otto");
}

/// The user takes a name in the waiting room, and the answer is lost. The library must ask for the name again
/// when the user is in the webinar, and report that answer.
TEST_P(ReportedState, RenameWithoutAnAnswerIsRepeatedAfterWaiting) {
    sim::Conference webinar =
        world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true, .hasWaitingRoom = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // Only the next rename request is lost, so the one that the library sends after the waiting
    // room gets through.
    world.LoseNext("rename_site");
    EXPECT_EQ(qvo_conf_attendee_change_name("Otto", QVO_RENAME_IN_CONF), 0);
    // No result may be made up while the answer is missing. The report that comes later must be
    // from the repeated request.
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), IsEmpty());
    harry.LetIn(webinar.User());
    EXPECT_THAT(HeardOf({"OnRenameAttendeeResult"}), ElementsAre("OnRenameAttendeeResult 0 "));
}

/// The servers' next list may take long, so the library reports the camera by itself.
TEST_P(ReportedState, CameraStateIsReportedWhileSignallingIsBroken) {
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    world.BreakSignalling();
    const std::string method = "OnVideoStreamTypeChanged";
    // Read while signalling still works, and used for all the reports expected below.
    const std::string userId = std::to_string(State().GetSelfUserId());
    for (const bool isOpen : {true, false}) {
        EXPECT_EQ(qvo_media_set_video_switch(isOpen), 0);
        const std::vector<std::string> heard = HeardOf({method});
        // An empty list would make back() undefined, so the test has to stop here and not merely
        // note a failure.
        ASSERT_FALSE(heard.empty()) << isOpen;
        // Several reports may come for one switch, and only the last one has to be right. It ends
        // in 2 for an open camera and in 1 for a closed one.
        EXPECT_EQ(heard.back(), method + ' ' + userId + (isOpen ? " 2" : " 1"));
    }
    world.HealSignalling();
    // The servers' lists now catch up with what the library has already reported. They bring
    // nothing new, so the application must not hear of the camera again.
    EXPECT_THAT(HeardOf({method}), IsEmpty());
}

/// The servers may name any number of interpreters that digital humans replace. The application gets the
/// latest 300.
TEST_P(ReportedState, OnlyTheLatest300DigitalHumansAreReported) {
    world.AddConference({.id = "1", .engine = GetParam(), .interpretation = {"German"}});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // The second round shows that the limit holds for the total and not only for one event. By
    // then the servers have named 32000 in two events, and the application must still get 300.
    for (uint32_t round = 0; round < 2; ++round) {
        constexpr uint32_t kMany = 16000;
        auto* items = sim::NewInner<tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM>(kMany);
        // The keys go on counting over both rounds, from 0 to 15999 and then from 16000 to 31999,
        // so no entry of the second event repeats one of the first.
        for (uint32_t i = 0; i < kMany; ++i) CopyText(items[i].driveKey, std::to_string(round * kMany + i));
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_VIRTUAL_HUMAN_DRIVE_INFO, ConfHandle(), 0,
                                tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST{kMany, items});
        EXPECT_THAT(HeardOf({"OnVirtualHumanDriveInfoNotify"}),
                    ElementsAre("OnVirtualHumanDriveInfoNotify [300]"));
    }
}

// A meeting that is not a webinar can have an audience too, once the host moves somebody there.
// Anna is its only member, so the count must be 1 both before and after the rejoin: 0 would mean
// that she was lost, and 2 that she was added twice.
TEST_P(ReportedState, AudienceOfAMeetingIsListedAfterABreak) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    sim::Participant harry = conf.Join({.name = "Harry", .role = sim::Role::Host});
    const sim::Participant anna = conf.Join("Anna");
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    harry.SwitchRole(anna, sim::Role::Audience);
    const auto countAudience = [&] {
        // Lets the change reach the library before the list is read, so the count is not taken
        // from an earlier state.
        HeardOf({});
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> list;
        State().GetAudienceList(&list);
        return list.size();
    };
    EXPECT_EQ(countAudience(), 1u);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_EQ(countAudience(), 1u);
}

/// The user raises a hand in the waiting room, and the servers keep it up.
TEST_P(ReportedState, RaisedHandStaysUpAfterTheWaitingRoom) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam(), .hasWaitingRoom = true});
    sim::Participant harry = conf.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    EXPECT_THAT(HeardOf({"OnSelfHandupChanged"}), ElementsAre("OnSelfHandupChanged 1"));
    harry.LetIn(conf.User());
    // The hand is up before and after the move. A report here would mean that the library had
    // lowered it on the way in and then learned from the servers that it was still up.
    EXPECT_THAT(HeardOf({"OnSelfHandupChanged"}), IsEmpty());
    EXPECT_EQ(conf.User().Record().isHandup, 1u);
    EXPECT_EQ(State().GetSelfHandup(), 1u);
}

// The answer to adding a participant is held back for 1 s, and a rejoin begins in the meantime.
// The result belongs to a request from before the rejoin but must still reach the application, and
// only once.
TEST_P(ReportedState, ResultOfAddingParticipantsIsReportedAfterABreak) {
    world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    EXPECT_EQ(Join("1", "host"), 0);
    HeardOf({});
    world.DelayNext("add_attendee", 1s);
    const tagQvoAttendeeInfo bob{.number = "+99350"};
    EXPECT_EQ(qvo_conf_add_attendee(&bob, 1), 0);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(HeardOf({"OnAsyncAddAttendeeResult"}), ElementsAre("OnAsyncAddAttendeeResult [1]"));
}

// The host moves the user to the waiting room while a request for the chairman's role is
// unanswered. The application must get one result and no second one when the delayed answer
// arrives. The test leaves open which code the result has.
TEST_P(ReportedState, MoveToWaitingRoomAnswersARoleRequest) {
    sim::Conference conf = world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    sim::Participant harry = conf.Join(sim::Person{.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    world.DelayNext("request_chairman", 1s);
    EXPECT_EQ(qvo_conf_request_chairman_right("wrong"), 0);
    sim::Settle();
    harry.MoveToWaitingRoom(conf.User());
    EXPECT_THAT(HeardOf({"OnRequestChairmanResult"}), testing::SizeIs(1));
    EXPECT_TRUE(conf.User().IsWaiting());
}

// A share starts only after the servers have granted it, and that grant is delayed by 1 s here.
// Meanwhile the user goes back to the audience, where the share cannot begin, so the application
// must be told once instead of waiting for it.
TEST_P(ReportedState, ShareThatCannotBeginInTheAudienceIsReported) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join(sim::Person{.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // The user joins as audience and has to become an attendee first, so that the request to share
    // is accepted at all.
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    HeardOf({});
    world.DelayNext("oko_conf_operate_token", 1s);
    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
    harry.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_THAT(HeardOf({"OnStartDataShareNotify"}), testing::SizeIs(1));
}

// Looks at the start time from inside the reports, because a value that is 0 for a moment during
// the rejoin would be restored by the time a test looks from outside.
TEST_P(ReportedState, ConferenceKeepsItsStartTimeAfterABreak) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    // Gives the conference a state that differs from the default. If the rejoin reset it and set
    // it again, the application would hear of a change.
    conf.Set(&Status::multiShareType, 1);
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    std::vector<int64_t> starts;  // the conference's start time, asked for in each report
    std::function<void()> look = [&] {
        starts.push_back(application.Last<tagMeetingInfo>().startTime);
        // Sets itself up again on each run, so that the later reports of the rejoin are looked at
        // as well as the first.
        application.CallDuringReport(1, look);
    };
    application.CallDuringReport(1, look);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    EXPECT_THAT(HeardOf({"OnMultiShareTypeChanged"}), IsEmpty());
    // look and starts are local and captured by reference, so the callback must be taken away
    // before the test ends.
    application.CallDuringReport(0, {});
    EXPECT_THAT(starts, testing::Not(Contains(0)));
}

// Asking for the details of the conference that the user is in brings an answer about that same
// conference. The answer must not overwrite the start and end times that are already known.
TEST_P(ReportedState, ConferenceKeepsItsTimesAfterAQuery) {
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    const auto times = [] {
        const tagMeetingInfo info = State().GetMeetingInfo();
        return std::pair(info.startTime, info.endTime);
    };
    const auto before = times();
    // Without a start time, the comparison at the end could succeed on two empty values.
    ASSERT_NE(before.first, 0);
    const tagQvoGetConfInfoParam question{.confId = "1"};
    EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS);
    HeardOf({});
    EXPECT_EQ(times(), before);
}

/// The host lets the user in, and a list of participants arrives before the answer to the join.
TEST_P(ReportedState, LastMeetingInfoReportIsComplete) {
    sim::Conference webinar =
        world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true, .hasWaitingRoom = true});
    sim::Participant host = webinar.Join({.name = "Olivia", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    // Set before the host lets the user in, because that is what makes the library join. With the
    // answer held back, the list from the subscription below arrives first.
    world.DelayNext("join_conf", 1s);
    host.LetIn(webinar.User());
    sim::Settle();
    oko_confctrl_subscribe_conf_info(webinar.User().Handle());
    EXPECT_THAT(HeardOf({"OnMeetingInfoChanged"}), testing::Not(IsEmpty()));
    const tagMeetingInfo told = application.Last<tagMeetingInfo>(), known = State().GetMeetingInfo();
    // The checks after this one only compare the last report with the state. This one makes sure
    // that the state is filled, since two empty infos would be equal too.
    EXPECT_NE(known.isWebinar, 0u);
    EXPECT_EQ(told.isWebinar, known.isWebinar);
    EXPECT_EQ(told.serverTime, known.serverTime);
    EXPECT_STREQ(told.vmrConfId, known.vmrConfId);
}

// Both webinars have the limit 50, and it must be reported in each, though not again after a
// rejoin within the same one. The conference that follows has no limit, so the application must
// hear 0 there or it would go on using 50.
TEST_P(ReportedState, AudienceListLimitEndsWithTheWebinar) {
    for (const char* id : {"1", "2"}) {
        sim::Conference webinar = world.AddConference({.id = id, .engine = GetParam(), .isWebinar = true});
        webinar.Set(&Status::audienceListLimit, 50);
        EXPECT_EQ(Join(id), 0);
        EXPECT_THAT(HeardOf({"OnAudienceListLimitChanged"}), ElementsAre("OnAudienceListLimitChanged 50"));
        EXPECT_EQ(State().GetAudienceListLimit(), 50u);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        EXPECT_THAT(HeardOf({"OnAudienceListLimitChanged"}), IsEmpty());
        qvo_conf_leave_conf();
        HeardOf({});
    }
    world.AddConference({.id = "3", .engine = GetParam()});
    EXPECT_EQ(Join("3"), 0);
    EXPECT_THAT(HeardOf({"OnAudienceListLimitChanged"}), ElementsAre("OnAudienceListLimitChanged 0"));
    EXPECT_EQ(State().GetAudienceListLimit(), 0u);
}

// Anna is in both conferences, but only the first has video. After it, the application must be
// told once that the list is empty, and Anna's entry from the first conference must not turn up in
// the second.
TEST_P(ReportedState, ListOfVideosIsEmptyInAnAudioConference) {
    world.AddConference({.id = "1", .engine = GetParam()}).Join("Anna");
    world.AddConference({.id = "2", .engine = GetParam(), .isVideo = false}).Join("Anna");
    const std::vector<std::string> lists{"OnVideoAttendeeListChanged"};
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(HeardOf(lists), testing::Not(IsEmpty()));
    qvo_conf_leave_conf();
    HeardOf({});
    EXPECT_EQ(Join("2"), 0);
    EXPECT_THAT(HeardOf(lists), ElementsAre("OnVideoAttendeeListChanged []"));
}

// The second conference is an ordinary meeting without an audience count. The application must
// still get one report with 0, or it would go on showing the 500 of the webinar.
TEST_P(ReportedState, AudienceSizeEndsWithTheWebinar) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    webinar.Set(&Status::audienceCountReal, 500);
    world.AddConference({.id = "2", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(HeardOf({"OnAudienceInfoSizeChanged"}), testing::SizeIs(1));
    qvo_conf_leave_conf();
    HeardOf({});
    EXPECT_EQ(Join("2"), 0);
    EXPECT_THAT(HeardOf({"OnAudienceInfoSizeChanged"}), testing::SizeIs(1));
    EXPECT_EQ(application.Last<QVOSDK::tagShowAudienceSizeInfo>().audienceCountReal, 0u);
}

/// The user becomes the host with the host's password, or because the host appoints the user.
TEST_P(ReportedState, UserInAudienceCanSpeakAfterBecomingHost) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    for (const bool isAppointed : {false, true}) {
        SCOPED_TRACE(isAppointed);
        sim::Conference webinar =
            world.AddConference({.hostPassword = "host", .engine = GetParam(), .isWebinar = true});
        sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
        EXPECT_EQ(Join(webinar.Id()), 0);
        HeardOf({});
        // Forgets the calls made while joining, so that the count below covers only the change of
        // role.
        world.ClearCalls();
        if (isAppointed) {
            harry.SwitchRole(webinar.User(), sim::Role::Host);
        } else {
            qvo_conf_request_chairman_right("host");
        }
        EXPECT_THAT(HeardOf({"OnSelfRoleChanged"}), Contains("OnSelfRoleChanged 1"));
        const std::vector<sim::Call> roles = world.Calls(isNmx ? "setUserRole" : "SetUserRole");
        // The media room has to be told once, with "0", the value for a user who is heard. No call
        // would leave the new host silent.
        ASSERT_EQ(roles.size(), 1u);
        EXPECT_THAT(roles[0].args, ElementsAre("0"));
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

/// The pause begins or ends while the media room is still being joined.
TEST_P(ReportedState, PauseThatChangesDuringTheJoinIsReported) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    const sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    // The webinar stays the same for both rounds. In the first it is paused during the join, and
    // in the second, already paused at the start, it goes on during the join. The state at the
    // start of the join is thus wrong by the end in both.
    for (const uint32_t isPaused : {1u, 0u}) {
        world.DelayNext(GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom", 1s);
        EXPECT_EQ(Join("1"), 0);
        sim::Settle();
        EXPECT_EQ(oko_confctrl_pause_conf(harry.Handle(), isPaused), 0);
        HeardOf({});
        const auto now = isPaused ? QVOSDK::JOIN_STATUS_PAUSED : QVOSDK::JOIN_STATUS_IN_CONF;
        EXPECT_EQ(application.Last<QVOSDK::tagJoinConfResultInfo>().joinStatus, now);
        EXPECT_EQ(State().GetJoinStatus(), now);
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

// The constant info is reported once for the join and has the same userUuid as the servers'
// record. Moving from the audience to the attendees changes the role only, so a second report
// would be wrong.
TEST_P(ReportedState, NewRoleDoesNotChangeTheConstantInfo) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(HeardOf({"OnSelfConstantInfoChanged"}), testing::SizeIs(1));
    EXPECT_STREQ(State().GetSelfConstantInfo().userUuid, webinar.User().Record().userUuid);
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    EXPECT_THAT(HeardOf({"OnSelfConstantInfoChanged"}), IsEmpty());
}

// Here the role changes in the servers' list alone, without the event that usually announces it.
// The user starts in the audience with role 2, goes to 0 and back to 2. Each step must reach the
// application, the meeting info and the media room, which makes two calls to the engine.
TEST_P(ReportedState, RoleFromTheListHoldsWithoutANotice) {
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    world.ClearCalls();
    for (const char* role : {"0", "2"}) {
        webinar.User().Set(&tagCONFCTRL_S_PARTICIPANT::role, std::atoi(role));
        EXPECT_THAT(HeardOf({"OnSelfRoleChanged"}), ElementsAre(std::string("OnSelfRoleChanged ") + role));
        EXPECT_EQ(State().GetMeetingInfo().selfConfRole, std::atoi(role));
        EXPECT_EQ(application.Last<tagMeetingInfo>().selfConfRole, std::atoi(role));
    }
    EXPECT_EQ(world.Calls(isNmx ? "setUserRole" : "SetUserRole").size(), 2u);
}

/// A host takes a new role back before the lists have followed.
TEST_P(ReportedState, HostCanTakeANewRoleBackAtOnce) {
    const char* setRole = GetParam() == sim::MediaEngine::Nmx ? "setUserRole" : "SetUserRole";
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    EXPECT_EQ(Join("1"), 0);
    HeardOf({});
    for (const uint32_t role : {0, 2}) {
        webinar.User().Set(&tagCONFCTRL_S_PARTICIPANT::role, role);
        HeardOf({});
        const std::string inRoom = world.LastCall(setRole)->args[0];
        // For role 0 the servers announce 2 and then 0 again, for role 2 they announce 0 and then
        // 2. No list follows in between, so the library has only the announcements to go by.
        for (const uint32_t next : {2 - role, role}) {
            sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_SWITCH_ROLE, webinar.User().Handle(), next);
            sim::Settle();
        }
        // After the second announcement the media room must be back at the value it had before the
        // first. The outcome 1 stands for an announced role that holds.
        EXPECT_EQ(world.LastCall(setRole)->args[0], inRoom);
        EXPECT_EQ(application.Last<tagSwitchRoleNotify>().outcome, 1u);
    }
}

/// The servers announce a new role, but then leave the user the old one. The media room must keep the old
/// role too, or a panelist would not be heard any more.
TEST_P(ReportedState, AnnouncedRoleThatNeverComesIsUndone) {
    const char* setRole = GetParam() == sim::MediaEngine::Nmx ? "setUserRole" : "SetUserRole";
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    for (const bool isPanelist : {false, true}) {
        EXPECT_EQ(Join("1", isPanelist ? "member-1" : ""), 0);
        HeardOf({});
        // Each round announces the role that the user does not have: 2 to the panelist and 0 to
        // the member of the audience. The list is left as it was.
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_SWITCH_ROLE, webinar.User().Handle(), isPanelist ? 2 : 0);
        // Gives the library time to stop waiting for a list that confirms the new role. Only then
        // can it report the outcome 2 and put the old role back in the media room.
        OutcomesAfter(10s);
        EXPECT_EQ(application.Last<tagSwitchRoleNotify>().outcome, 2u);
        EXPECT_EQ(world.LastCall(setRole)->args[0] == "0", isPanelist);
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

/// The answer to the join still has the user as a panelist, so the media room is joined as one. The library
/// must correct that when it hears of the new role.
TEST_P(ReportedState, MoveToAudienceDuringTheJoinSilencesUser) {
    const char* setRole = GetParam() == sim::MediaEngine::Nmx ? "setUserRole" : "SetUserRole";
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1", "member-1"), 0);
    sim::Settle();
    // The user joins as a panelist and goes through the waiting room, so that the host decides
    // when the second join begins.
    harry.MoveToWaitingRoom(webinar.User());
    sim::Settle();
    // The order matters from here on. The answer is held back, Settle lets the library send its
    // request to join, and only then does the host change the role, so the answer is older than
    // the role.
    world.DelayNext("join_conf", 1s);
    harry.LetIn(webinar.User());
    sim::Settle();
    harry.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    world.ClearCalls();
    EXPECT_THAT(HeardOf({"OnSelfRoleChanged"}), ElementsAre("OnSelfRoleChanged 2"));
    const auto inRoom = world.LastCall(setRole);
    // LastCall may find nothing, since the calls were cleared just before, so that is tested
    // first. A value other than "0" means that the user is no longer heard.
    EXPECT_TRUE(inRoom && inRoom->args[0] != "0");
}

/// The user is no longer heard, so the other participants must see the microphone as muted.
TEST_P(ReportedState, MoveToAudienceBeforeTheFirstListMutesUser) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    world.DelayNext("report_joinconf", 2s);
    EXPECT_EQ(Join("1", "member-1"), 0);
    sim::Settle();
    // Opens the microphone, so that the servers' record is not muted from the start and the check
    // at the end means something.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    sim::Settle();
    // Happens while report_joinconf is still delayed, so the library learns of the new role before
    // it has a list with the user in it. It must still mute the microphone for the others once it
    // can.
    harry.SwitchRole(webinar.User(), sim::Role::Audience);
    OutcomesAfter(2s);
    EXPECT_EQ(webinar.User().Record().isMute, 1u);
}

// The webinar stays paused throughout, and only the user's role changes. Members of the audience
// count it as paused, attendees do not, so the reported value has to go 1, 0, 1 as the user moves
// out and back in.
TEST_P(ReportedState, PauseIsReportedWhileUserIsInTheAudience) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    oko_confctrl_pause_conf(harry.Handle(), 1);
    const std::vector<std::string> methods{"OnConfIsPausedChanged"};
    EXPECT_THAT(HeardOf(methods), ElementsAre("OnConfIsPausedChanged 1"));
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    EXPECT_THAT(HeardOf(methods), ElementsAre("OnConfIsPausedChanged 0"));
    harry.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_THAT(HeardOf(methods), ElementsAre("OnConfIsPausedChanged 1"));
}

/// The report of a pause does not name its webinar. The user may have left that webinar, or be a panelist by
/// now.
TEST_P(ReportedState, PauseIsNotReportedOutsideTheAudience) {
    // The first round is an ordinary meeting, as if the report came late from a webinar that the
    // user has left. In the second, the user is a panelist of a webinar. Neither may take the
    // pause for its own.
    for (const bool isWebinar : {false, true}) {
        const std::string id = isWebinar ? "2" : "1";
        sim::Conference conf = world.AddConference({.id = id, .engine = GetParam(), .isWebinar = isWebinar});
        EXPECT_EQ(Join(id, isWebinar ? "member-2" : ""), 0);
        HeardOf({});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WEBINAR_STATES_RESULT, 1);
        sim::Settle();
        conf.Set(&Status::isLocked, 1);  // causes a list, which must report no change of the pause either
        EXPECT_THAT(HeardOf({"OnConfIsPausedChanged"}), IsEmpty());
        EXPECT_EQ(State().GetConfIsPaused(), 0u);
        qvo_conf_leave_conf();
        HeardOf({});
    }
}

// The user becomes an attendee and then a cohost before Gina arrives, so the list of those who
// wait reaches the user. Gina goes on waiting when the user returns to the audience, so the
// library itself has to report the empty list to take her off the application's screen.
TEST_P(ReportedState, AudienceGetsAnEmptyWaitingList) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    sim::Settle();
    oko_confctrl_set_cohost(harry.Handle(), webinar.User().Id().c_str(), 1);
    oko_confctrl_open_waiting_room(harry.Handle(), 1);
    webinar.Join(sim::Person{.name = "Gina", .isGuest = true});
    EXPECT_THAT(HeardOf({"OnWaitingListChanged"}), ElementsAre("OnWaitingListChanged [3]"));
    harry.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_THAT(HeardOf({"OnWaitingListChanged"}), ElementsAre("OnWaitingListChanged []"));
}

// The user becomes the host first, and what that causes is dropped. The permission to record then
// comes from the conference's settings alone, and both the report and the state must show it.
TEST_P(ReportedState, HostIsToldOfTheCloudRecordPermission) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    anna.MakeHost(conf.User());
    const std::vector<std::string> methods{"OnSelfHasCloudRecordPermissionChanged"};
    HeardOf(methods);
    conf.Set(&Status::recordType, 1);
    EXPECT_THAT(HeardOf(methods), ElementsAre("OnSelfHasCloudRecordPermissionChanged 1"));
    EXPECT_EQ(State().GetSelfHasCloudRecordPermission(), 1u);
}

/// After a visit to a waiting room, the user creates a conference or accepts a call. The application must
/// hear that the user does not wait any more.
TEST_F(JoiningUser, NextConferenceEndsTheReportedWaiting) {
    // The user has to be logged in for the first way, which creates a conference.
    ClientLogin login;
    login.LogIn();
    const std::function<void()> kWays[] = {[] {
                                               tagQvoCreateConfInfo now{};
                                               now.mediaType = 19;
                                               EXPECT_EQ(qvo_conf_create_conf(&now), SDKERR_SUCCESS);
                                           },
                                           [&] {
                                               world.AddConference({.id = "2"}).CallUser("Olivia");
                                               sim::Settle();
                                               EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), 0);
                                           }};
    world.AddConference({.id = "1", .hasWaitingRoom = true}).Join({.name = "Olga", .role = sim::Role::Host});
    for (const auto& enter : kWays) {
        SCOPED_TRACE(&enter - kWays);
        Join("1");
        Outcomes();
        // The user leaves while still waiting, so nothing but the next conference tells the
        // application that the waiting is over.
        qvo_conf_leave_conf();
        OutcomesAfter(6s);
        enter();
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains("OnJoinStatusChanged 0"));
        qvo_conf_leave_conf();
        OutcomesAfter(6s);
    }
}

// Calls Bob as a conference of two. The first entry is the caller and the second is the one
// called. numOfAttendee has to match the entries filled in, and the caller should be logged in
// before. Returns the library's result of placing the call, not whether Bob answers.
int CallBob() {
    tagQvoAttendeeInfo participants[2] = {};
    participants[0].role = 1;
    CopyText(participants[0].number, "+99100001");
    CopyText(participants[1].number, "+99300002");
    CopyText(participants[1].name, "Bob");
    tagQvoCreateConfInfo call{};
    call.mediaType = 17;
    call.attendees = participants;
    call.numOfAttendee = 2;
    return qvo_conf_create_p2p_conf(&call);
}

/// The next call comes before the servers have confirmed the end of the earlier one.
TEST_F(JoiningUser, EndOfEachCallIsReported) {
    ClientLogin login;
    login.LogIn();
    EXPECT_EQ(CallBob(), SDKERR_SUCCESS);
    Outcomes();
    // Keeps the first call unconfirmed for 2 s, so that the incoming call from Anna arrives while
    // the library is still ending the one to Bob.
    world.DelayNext("end_conf", 2s);
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    tagCONFCTRL_S_CONF_INCOMING_INFO next{};
    next.confServerType = QVOSDK::CONF_SERVER_NMX;
    next.isP2PConf = 1;
    CopyText(next.name, "Anna");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_INCOMING_IND, 5000, 1, next);
    OutcomesAfter(2s);
    // The record must describe the call that ended, with Bob in it, although Anna's call is the
    // newer one by now. Rejecting hers, by the handle 5000 from the event, then brings a record of
    // its own.
    EXPECT_STREQ(application.Last<QVOSDK::tagP2PConfRecordInfo>().calleeInfo.name, "Bob");
    qvo_conf_reject_conf(5000);
    Outcomes();
    EXPECT_STREQ(application.Last<QVOSDK::tagP2PConfRecordInfo>().callerInfo.name, "Anna");
}

/// A third participant joins before or after the user accepts the call. The record must have the call as
/// answered.
TEST_F(JoiningUser, EndOfACallWithThreeParticipantsIsReported) {
    for (const bool isOneAlready : {false, true}) {
        SCOPED_TRACE(isOneAlready);
        sim::Conference call = world.AddConference({.isCallOfTwo = true});
        call.Join("Anna");
        call.CallUser("Anna");
        Outcomes();
        // In one round Carl is there before the user accepts, in the other he comes afterwards.
        // With three participants, the conference no longer looks like a call of two, but its end
        // must still be reported as that of Anna's call.
        if (isOneAlready) call.Join("Carl");
        qvo_conf_accept_conf(ConfHandle(), 0);
        Outcomes();
        if (!isOneAlready) call.Join("Carl");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        const auto record = application.Last<QVOSDK::tagP2PConfRecordInfo>();
        EXPECT_STREQ(record.callerInfo.name, "Anna");
        EXPECT_EQ(record.isAnswered, 1u);
    }
}

/// Another participant may join while the call rings. That does not answer the call.
TEST_F(JoiningUser, CallRecordTellsWhetherTheCalleeAnswered) {
    ClientLogin login;
    login.LogIn();
    for (const bool isAnswered : {false, true}) {
        SCOPED_TRACE(isAnswered);
        EXPECT_EQ(CallBob(), SDKERR_SUCCESS);
        Outcomes();
        sim::Conference call = world.Conferences().back();
        // Taken before Carl joins, because the last participant would be Carl afterwards and not
        // Bob.
        sim::Participant bob = call.Participants().back();
        call.Join("Carl");
        Outcomes();
        // Carl is in the call in both rounds, so only Bob picking up makes the difference in the
        // record.
        if (isAnswered) bob.PickUp();
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
        EXPECT_EQ(application.Last<QVOSDK::tagP2PConfRecordInfo>().isAnswered, isAnswered);
    }
}

// The application does not listen while the call ends. Once it listens again, the record of that
// call must not come along with the end of the next conference, which is not a call.
TEST_F(JoiningUser, CallThatEndedUnreportedIsNotReportedLater) {
    sim::Conference call = world.AddConference({.isCallOfTwo = true});
    call.Join("Anna");
    call.CallUser("Anna");
    Outcomes();
    application.Ignore<QVOSDK::IQvoPrivateConfMgrNotifyCallback>();
    call.End();
    Outcomes();
    application.Listen<QVOSDK::IQvoPrivateConfMgrNotifyCallback>();
    Join(world.AddConference().Id());
    Outcomes();
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Not(Contains(testing::StartsWith("OnP2PConfRecordNotify"))));
}

}  // namespace
