// A participant asks a host for a permission, and the host gives it. The user and Anna take turns.

#include "qvo/sdk/permissions.h"
#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "support/engines.h"
#include "util/Copy.h"

namespace {

using testing::Contains;
using testing::Not;

using Answer = tagCONFCTRL_S_ANSWER_REQUEST_PARAM;
using PointAnswer = tagCONFCTRL_S_PERMISSION_ANSWER_PARAM;
// Used by the OtherPermission row and by the tests of UserPermissions. The calls take this point
// as an enum value, as a uint32_t and behind a pointer, so some of them need a conversion.
constexpr auto kPoint = QVOSDK::PERMISSION_POINT_LOCAL_RECORD;

// One row of kPermissions, with both directions of one permission. The functions with a handle
// speak to conference control as Anna, and the two user functions go through the library under
// test. They are plain function pointers, so a lambda in the table cannot capture anything.
struct Permission {
    const char* name;
    int (*ask)(uint32_t handle);
    int (*answer)(uint32_t handle, const Answer& answer);
    int (*userAsks)();
    int (*userAnswers)(uint32_t askerId);
    const char* asked;       ///< what the user hears of Anna's request
    const char* answered;    ///< and of her answer
    uint32_t answeredEvent;  ///< what Anna hears of the user's answer
};

// The tests run once for each row of kPermissions and take their calls and expected reports from
// GetParam().
class Permissions : public JoiningUser, public testing::WithParamInterface<Permission> {
protected:
    // Settles first, so that reports still on their way are included. The reports are taken out,
    // so a call that ignores the result makes the next check see newer ones alone.
    std::vector<std::string> AllHeard() {
        sim::Settle();
        return application.Heard();
    }
    sim::Conference conf = world.AddConference({.id = "1"});
};

// First the user asks and Anna answers as the host. Then the user becomes a host, and Anna asks.
TEST_P(Permissions, AreRequestedAndGranted) {
    const Permission& permission = GetParam();
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    Join("1");
    AllHeard();
    EXPECT_EQ(permission.userAsks(), 0);
    AllHeard();
    Answer answer{.isAccept = 1};
    // The answer names the participant who asked, so it carries the user's ID although Anna gives
    // it.
    CopyText(answer.participantId, conf.User().Id());
    EXPECT_EQ(permission.answer(anna.Handle(), answer), 0);
    // The std::string is needed for the +, as two C strings cannot be added.
    EXPECT_THAT(AllHeard(), Contains(permission.answered + std::string(" {}")));

    // Without the role of a host, the user would not be told of Anna's request below.
    anna.SwitchRole(conf.User(), sim::Role::Host);
    AllHeard();
    EXPECT_EQ(permission.ask(anna.Handle()), 0);
    EXPECT_THAT(AllHeard(), Contains(permission.asked + std::string(" {}")));
    // The user's answer names the asker by the userId of the library and not by the participant
    // ID. Anna has number 2 here.
    constexpr uint32_t kAnna = 2;
    EXPECT_EQ(permission.userAnswers(kAnna), 0);
    AllHeard();
    // Exactly one event: the answer must reach Anna, and must not be sent twice.
    EXPECT_EQ(anna.Received(permission.answeredEvent), 1u);
}

/// The user is joining as a host, and has no list of participants yet. The request must be reported later, or
/// the participant would wait for an answer.
TEST_P(Permissions, RequestIsReportedToAHostWhoIsJoining) {
    // The two delays hold up the join at different stages: in the media room, and already in
    // conference control. The request must survive both.
    for (const char* slow : {"joinRoom", "join_conf"}) {
        SCOPED_TRACE(slow);
        // Each pass adds a conference of its own without a fixed ID, and Id() tells which one it
        // got.
        sim::Conference own = world.AddConference({.hostPassword = "host"});
        const sim::Participant anna = own.Join("Anna");
        world.DelayNext(slow, std::chrono::seconds(1));
        // The password is the hostPassword from above, which makes the user a host.
        Join(own.Id(), "host");
        AllHeard();
        EXPECT_EQ(GetParam().ask(anna.Handle()), 0);
        // Shows that the request really came too early. Otherwise the check after the delay would
        // also pass for a request that was reported at once.
        EXPECT_THAT(AllHeard(), Not(Contains(GetParam().asked + std::string(" {}"))));
        // Lets the delay of one second run out, so the join can finish and the request is due.
        sim::Clock::Advance(std::chrono::seconds(1));
        EXPECT_THAT(AllHeard(), Contains(GetParam().asked + std::string(" {}")));
        // The number is looked up, as it is the library that gives it out. The userId exists once
        // the user has the list of participants, so this must come after the join.
        const uint32_t annasId =
            OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
        EXPECT_EQ(GetParam().userAnswers(annasId), 0);
        AllHeard();
        EXPECT_EQ(anna.Received(GetParam().answeredEvent), 1u);
        qvo_conf_leave_conf();
        AllHeard();
    }
}

/// The request arrives just as the host leaves. The user joins again without the role of a host, and could
/// not answer it.
TEST_P(Permissions, RequestIsNotReportedAfterTheHostHasLeft) {
    sim::Conference own = world.AddConference({.hostPassword = "host"});
    const sim::Participant anna = own.Join("Anna");
    Join(own.Id(), "host");
    AllHeard();
    // Both calls run in one piece on the logic thread, so it cannot handle the request before the
    // user leaves. As two separate steps, the request could still be reported to the host in time.
    OnLogic([&] {
        EXPECT_EQ(GetParam().ask(anna.Handle()), 0);
        qvo_conf_leave_conf();
    });
    AllHeard();
    // The call of AllHeard before this has taken the earlier reports, so the check concerns the
    // new stay alone.
    Join(own.Id());
    EXPECT_THAT(AllHeard(), Not(Contains(GetParam().asked + std::string(" {}"))));
}

// For the lambdas of the table, which are outside a fixture. The result becomes an int, as
// userAsks and userAnswers return one, so f must return a value that converts to it.
template <class F>
int OnLogic(F f) {
    return static_cast<int>(RunOnLogic("test", f));
}

// The members stand in the order of Permission, and the user's answer is a yes in every row. A new
// row is enough to run the three tests above for another permission. Calls of ConfSDKInterfaceImpl
// and of the factory go through OnLogic, while the qvo_conf functions are called directly.
const Permission kPermissions[] = {
    {"LocalRecording", oko_confctrl_request_local_record_permission,
     oko_confctrl_answer_local_record_permission_request, qvo_conf_request_local_record_permission,
     [](uint32_t askerId) {
         tagQvoAnswerParam answer{1, askerId};
         return qvo_conf_answer_local_record_permission_request(&answer);
     },
     "OnLocalRecordPermissionRequestNotify", "OnAnswerLocalRecordPermissionRequestNotify",
     CONFCTRL_E_EVT_HANDLE_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST},
    {"CloudRecording", oko_confctrl_request_start_cloud_record,
     oko_confctrl_answer_start_cloud_record_request, qvo_conf_request_start_cloud_record,
     [](uint32_t askerId) {
         tagQvoAnswerParam answer{1, askerId};
         return qvo_conf_answer_start_cloud_record_request(&answer);
     },
     "OnStartCloudRecordRequestNotify", "OnAnswerStartCloudRecordRequestNotify",
     CONFCTRL_E_EVT_HANDLE_ANSWER_START_CLOUD_RECORD_REQUEST},
    {"InvitingTheAssistant", oko_confctrl_request_invite_intelligent_assistant,
     oko_confctrl_answer_invite_intelligent_assistant_request,
     [] { return OnLogic([] { return ConfSDKInterfaceImpl::RequestInviteIntelligentAssistant(); }); },
     [](uint32_t askerId) {
         // The asker's ID is captured by value for the lambda that runs on the logic thread.
         return OnLogic([=] {
             const tagQvoAnswerParam answer{1, askerId};
             return GetConfFactory()->AnswerInviteIntelligentAssistantRequest(&answer);
         });
     },
     "OnInviteIntelligentAssistantRequestNotify", "OnAnswerInviteIntelligentAssistantRequestNotify",
     CONFCTRL_E_EVT_HANDLE_INVITE_INTELLIGNET_ASSISTANT_REQUEST},
    {"OtherPermission", [](uint32_t handle) { return oko_confctrl_request_permission(handle, kPoint); },
     [](uint32_t handle, const Answer& answer) {
         // This request has a record of its own, so the common Answer is translated: isAccept
         // becomes answer, and the point is added.
         PointAnswer pointAnswer{.permissionPoint = kPoint, .answer = answer.isAccept};
         CopyText(pointAnswer.participantId, answer.participantId);
         return oko_confctrl_answer_permission_request(handle, pointAnswer);
     },
     [] { return OnLogic([] { return ConfSDKInterfaceImpl::RequestPermission(kPoint); }); },
     [](uint32_t askerId) {
         return OnLogic([=] {
             // The order differs from tagQvoAnswerParam above: the asker comes first and the yes
             // last.
             const QVOSDK::tagPermissionAnswerParam answer{askerId, kPoint, 1};
             return ConfSDKInterfaceImpl::AnswerPermissionRequest(&answer);
         });
     },
     "OnPermissionRequestNotify", "OnAnswerForbiddenRequestNotify", CONFCTRL_E_EVT_ANSWER_PERMISSION_NOTIFY},
};
// The prefix is empty, and the row's name ends the name of the test, as in
// Permissions.AreRequestedAndGranted/LocalRecording. GoogleTest therefore needs unique names of
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, Permissions, testing::ValuesIn(kPermissions),
                         [](const auto& permission) { return std::string(permission.param.name); });

class ShareInvitations : public JoiningUser {};

TEST_F(ShareInvitations, AreNotReportedWhenTakenBack) {
    sim::Conference conf = world.AddConference({.id = "1"});
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    Join("1");
    Outcomes();
    // Sends an invitation with 1 or takes it back with 0, and returns what was reported since the
    // previous call.
    const auto heardAfter = [&](uint32_t isShare) {
        EXPECT_EQ(oko_confctrl_invite_share(anna.Handle(), isShare, conf.User().Id().c_str()), 0);
        sim::Settle();
        return application.Heard();
    };
    EXPECT_THAT(heardAfter(1), Contains("OnInviteShareNotify {}"));
    EXPECT_THAT(heardAfter(0), testing::Not(Contains("OnInviteShareNotify {}")));

    // Raised by hand with a number of the test's choice, so a 77 in the report can only come from
    // the event.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_INIVTE_SHARE, 0, 0, uint32_t{77});
    sim::Settle();
    EXPECT_EQ(application.Last<QVOSDK::tagInviteShareInfo>().userId, 77u);
}

/// While the user is joining, no participant has a userId yet. The invitation must be reported all the same,
/// or the host would wait for an answer.
TEST_F(ShareInvitations, ReachAUserWhoIsStillJoining) {
    sim::Conference conf = world.AddConference({.id = "1"});
    const sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    // The clock is not moved on in this test, so the user is still joining when the invitation is
    // checked.
    world.DelayNext("joinRoom", std::chrono::seconds(1));
    Join("1");
    Outcomes();
    EXPECT_EQ(oko_confctrl_invite_share(anna.Handle(), 1, conf.User().Id().c_str()), 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnInviteShareNotify {}"));
}

class AnnotationRight : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    AnnotationRight() : JoiningUser(true) {}
};
ON_EACH_ENGINE(AnnotationRight);

// Anna gives the same answer, 3, three times. It is passed on as 3 while she shares, but becomes 6
// when nobody shares and also when Bert does.
TEST_P(AnnotationRight, CountsOnlyFromTheParticipantWhoShares) {
    ClientLogin login;  // the login allows the user to ask for this
    login.LogIn();
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    sim::Participant anna = conf.Join("Anna");
    sim::Participant bert = conf.Join("Bert");
    Join("1");
    Outcomes();
    // Settles so that the library knows who shares before the next answer arrives.
    const auto share = [&](sim::Participant& person) {
        person.StartShare();
        sim::Settle();
    };
    // Drops older reports first. Otherwise the 6 of the second case could satisfy the check of the
    // third.
    const auto allow = [&] {
        application.Heard();
        constexpr uint32_t kAllowed = 3;
        EXPECT_EQ(oko_confctrl_resopnse_annotation(anna.Handle(), kAllowed, conf.User().Id().c_str()), 0);
        sim::Settle();
        return application.Heard();
    };
    share(anna);
    constexpr uint32_t kAnna = 2;
    // The user asks once, while Anna is sharing. The two later answers come without a new request.
    EXPECT_EQ(qvo_conf_data_start_annotation(kAnna), 0);
    EXPECT_THAT(allow(), Contains("OnStartAnnotationNotify 3 1"));
    anna.StopShare();
    sim::Settle();
    EXPECT_THAT(allow(), Contains("OnStartAnnotationNotify 6 1"));
    share(bert);
    EXPECT_THAT(allow(), Contains("OnStartAnnotationNotify 6 1"));
}

class UserPermissions : public JoiningUser {};

TEST_F(UserPermissions, RequestIsReportedWithItsPoint) {
    const sim::Conference conf = world.AddConference({.id = "1"});
    Join("1");
    Outcomes();
    EXPECT_EQ(OnLogic([] { return ConfSDKInterfaceImpl::RequestPermission(kPoint); }), 0);
    sim::Settle();
    const auto heard = application.Heard();
    // The text between the result 0 and the point is left open.
    EXPECT_THAT(heard, Contains(testing::AllOf(testing::StartsWith("OnRequestPermissionResult 0 "),
                                               testing::EndsWith(" " + std::to_string(kPoint)))));
}

TEST_F(UserPermissions, RequestsInARowAreReportedWithTheirPoints) {
    world.AddConference({.id = "1"});
    Join("1");
    Outcomes();
    constexpr uint32_t kOther = 3;
    // Both requests are made in one piece on the logic thread, before it can handle a result. The
    // library must therefore keep two points at a time, and not just the latest.
    OnLogic([] {
        EXPECT_EQ(ConfSDKInterfaceImpl::RequestPermission(kPoint), 0);
        EXPECT_EQ(ConfSDKInterfaceImpl::RequestPermission(QVOSDK::tagPermissionPoint(kOther)), 0);
    });
    sim::Settle();
    const auto isAbout = [](uint32_t point) {
        // The space makes the whole number count: without it, a report ending in 13 would pass for
        // point 3.
        return testing::AllOf(testing::StartsWith("OnRequestPermissionResult 0 "),
                              testing::EndsWith(" " + std::to_string(point)));
    };
    // ElementsAre also demands the order of the requests, and that nothing else is reported.
    EXPECT_THAT(application.Heard(), testing::ElementsAre(isAbout(kPoint), isAbout(kOther)));
}

TEST_F(UserPermissions, UserHearsOfACloudRecordingAfterLeaving) {
    sim::Conference conf = world.AddConference({.id = "1"});
    const sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    Join("1");
    Outcomes();
    // The user has not asked for the recording here. The host's yes alone must lead to the report.
    Answer answer{.isAccept = 1};
    CopyText(answer.participantId, conf.User().Id());
    EXPECT_EQ(oko_confctrl_answer_start_cloud_record_request(anna.Handle(), answer), 0);
    // The answer must have arrived before the user leaves, or there would be no recording to
    // report.
    sim::Settle();
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains("OnRecordWhenEndConfNotify {}"));
}

TEST_F(UserPermissions, RecordingIsForbiddenInTheAudience) {
    sim::Conference webinar = world.AddConference({.id = "1", .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1", "member-1");
    Outcomes();
    // Settles so that the last change by Anna counts, then reads the first entry of the list,
    // which must exist.
    const auto isForbidden = [] {
        sim::Settle();
        std::list<tagQvoForbidden> permissions;
        EXPECT_EQ(qvo_conf_get_self_permission(permissions), 0);
        return permissions.front().isForbidden;
    };
    // The call takes a count and a pointer to uint32_t, so the point needs a variable with an
    // address.
    const uint32_t point = kPoint;
    EXPECT_EQ(
        oko_confctrl_grant_attendee_permission(anna.Handle(), webinar.User().Id().c_str(), {1, &point}, 1),
        0);
    // The grant is checked first, so that the 1 below can be put down to the change of role.
    EXPECT_EQ(isForbidden(), 0u);
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    EXPECT_EQ(isForbidden(), 1u);
}

class NewPanelist : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    NewPanelist() : JoiningUser(true) {}
};
ON_EACH_ENGINE(NewPanelist);

/// A new panelist needs the list of the audience again. If the servers refuse the request at first, the
/// library must repeat it.
TEST_P(NewPanelist, GetsTheAudienceListAlsoAfterARefusal) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    Join("1", "member-1");
    Outcomes();
    // The user has to be in the audience first, as the request under test is made on the way back
    // from there.
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    Outcomes();
    // Forgets the calls made so far, so the counts below begin with the change to Attendee.
    world.ClearCalls();
    world.RefuseNext("re_subscribe_audience", 7);
    anna.SwitchRole(webinar.User(), sim::Role::Attendee);
    Outcomes();
    // This one call is the refused one. The count is not cleared afterwards, so 2 below means one
    // repetition after the five seconds, and no more.
    EXPECT_THAT(world.Calls("re_subscribe_audience"), testing::SizeIs(1));
    OutcomesAfter(std::chrono::seconds(5));
    EXPECT_THAT(world.Calls("re_subscribe_audience"), testing::SizeIs(2));
}

}  // namespace
