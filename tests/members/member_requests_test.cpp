/*
 * Checks requests to add and remove participants and to control the cloud recording, and the
 * answers that the application hears. A request goes to GetConfMemMgr() or GetConfCtrlMgr() inside
 * Do() or OnLogic(). Its return value tells at once whether it was accepted, while the result
 * arrives as a report that Heard() collects. The tests then compare the list of names or the state
 * in `world`. Through sim::World they can delay or refuse the next operation and look up the
 * arguments of the last one.
 */
#include "members/in_conference_with_participants.h"
#include "qvo/capi/attendee_records.h"
#include "sim/confctrl.h"

namespace {

using testing::ElementsAre;

using Participant = tagCONFCTRL_S_PARTICIPANT;

class Requests : public WithParticipants {
protected:
    // Asks to remove the participant listed under this name, and returns the immediate answer.
    // Earlier calls are cleared first, so that LastCall() afterwards finds this request or, if
    // none was sent, nothing.
    tagSDKERR Remove(const std::string& name) {
        const uint32_t userId = Find(name).userId;
        sim::World::Get().ClearCalls();
        return OnLogic([=, this] { return conf->GetConfMemMgr()->DelMember(userId); });
    }
};

TEST_F(Requests, AddAndRemoveAParticipant) {
    EnterAsHost({.id = "123"});
    tagQvoAttendeeInfo anna{};
    strcpy(anna.name, "Anna");
    strcpy(anna.number, "+99350");
    EXPECT_EQ(OnLogic([&] { return conf->GetConfMemMgr()->AddMember({anna}); }), 0u);
    EXPECT_THAT(Heard("OnAddAttendeeResult"), ElementsAre("OnAddAttendeeResult 0 "));
    EXPECT_EQ(Names().size(), 2u);
    EXPECT_EQ(Remove("Anna"), 0u);
    EXPECT_THAT(Names(), ElementsAre("User"));
    EXPECT_THAT(Heard("OnDeleteAttendeeResult"), ElementsAre("OnDeleteAttendeeResult 0 "));
}

/// With the older way of recording, the servers are not asked for a state that holds already.
TEST_F(Requests, AreAnsweredWhenTheCloudRecordingNeedsNoChange) {
    EnterAsHost({.id = "123"});
    // Operation 0 starts and 1 stops. Nothing is being recorded at first, so the first stop and
    // the second start change nothing, yet each of the four requests must be answered.
    for (const uint32_t operation : {1, 0, 0, 1}) {
        Do([&] {
            // Set in the same step as the request, which depends on it.
            strcpy(conf->GetConfDetail().confStatus.recordServerType, "VRQ");
            EXPECT_EQ(conf->GetConfCtrlMgr()->OperateCloudRecord(operation, 0), 0u);
        });
        EXPECT_THAT(Heard("OnOperateCloudRecordResult"),
                    ElementsAre("OnOperateCloudRecordResult 0  " + std::to_string(operation)));
    }
}

/// With the older way of recording, this library cannot pause, but other clients can. The user can resume a
/// recording that they have paused.
TEST_F(Requests, ResumeACloudRecordingThatWasPaused) {
    EnterAsHost({.id = "123"});
    constexpr uint32_t kPaused = 2;
    world->Set(&tagCONFCTRL_S_CONF_STATUS::cloudRecordState, kPaused);
    // The client must have heard of the pause before it is asked to resume.
    sim::Settle();
    Do([&] {
        strcpy(conf->GetConfDetail().confStatus.recordServerType, "VRQ");
        EXPECT_EQ(conf->GetConfCtrlMgr()->OperateCloudRecord(2, 0), 0u);
    });
    // Operation 2 resumes, but the answer names operation 0: the recording is resumed by starting
    // it.
    EXPECT_THAT(Heard("OnOperateCloudRecordResult"), ElementsAre("OnOperateCloudRecordResult 0  0"));
    EXPECT_EQ(world->Get(&tagCONFCTRL_S_CONF_STATUS::cloudRecordState), 1u);
}

/// The last request counts, even if the servers have not answered the one before.
TEST_F(Requests, StopACloudRecordingBeforeItHasBegun) {
    EnterAsHost({.id = "123"});
    for (const std::vector<uint32_t>& operations : {std::vector<uint32_t>{0, 1}, {0}, {1, 0}}) {
        Do([&] {
            strcpy(conf->GetConfDetail().confStatus.recordServerType, "VRQ");
            // All requests go out in one step, so the second is made before the first has been
            // answered.
            for (const uint32_t each : operations) conf->GetConfCtrlMgr()->OperateCloudRecord(each, 0);
        });
        EXPECT_THAT(Heard("OnOperateCloudRecordResult"), testing::SizeIs(operations.size()));
        // The last operation decides: after {0, 1} the state is 1 - 1 = 0, after {1, 0} it is 1 -
        // 0 = 1.
        EXPECT_EQ(world->Get(&tagCONFCTRL_S_CONF_STATUS::cloudRecordState), 1 - operations.back());
    }
}

/// The answer to the request of the last conference comes in this one, and does not name its conference.
TEST_F(Requests, StartACloudRecordingDespiteALateAnswer) {
    const auto record = [this] {
        Do([&] {
            strcpy(conf->GetConfDetail().confStatus.recordServerType, "VRQ");
            EXPECT_EQ(conf->GetConfCtrlMgr()->OperateCloudRecord(0, 0), 0u);
        });
    };
    constexpr std::chrono::seconds kLate{5};
    sim::Clock::TakeOver();
    EnterAsHost({.id = "123"});
    // Holds back the answer to the first request until the user is in the next conference.
    sim::World::Get().DelayNext("record_broadcast", kLate);
    record();
    OnLogic([&] { Drop(); });
    LeaveAllConferences();
    EnterAsHost({.id = "456"});
    // Now the late answer arrives, while nothing is being recorded in conference 456.
    sim::Clock::Advance(kLate);
    sim::Settle();
    record();
    // Had the client taken the late answer as the state of this conference, it would believe that
    // the recording runs already, send no request, and leave the state at 0.
    EXPECT_EQ(world->Get(&tagCONFCTRL_S_CONF_STATUS::cloudRecordState), 1u);
}

/// The servers know a participant by id, by number or by account.
TEST_F(Requests, RemoveAParticipantByAnIdOfTheServers) {
    EnterAsHost({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    const std::string id = anna.Id();
    // The arguments are the user's handle, then the number or account, then the participant id.
    const auto asked = [] { return sim::World::Get().LastCall("remove_attendee")->args; };
    const std::string user = std::to_string(world->User().Handle());

    // The refusal keeps Anna in the conference for the next steps, and shows that the code of the
    // servers is returned unchanged.
    sim::World::Get().RefuseNext("remove_attendee", 7);
    EXPECT_EQ(Remove("Anna"), 7u);
    EXPECT_THAT(asked(), ElementsAre(user, "+99350", id));

    anna.Set(&Participant::participantId, "inner1");
    sim::World::Get().RefuseNext("remove_attendee", 7);
    EXPECT_EQ(Remove("Anna"), 7u);
    // The id "inner1" is not passed on, so the number has to identify Anna.
    EXPECT_THAT(asked(), ElementsAre(user, "+99350", ""));

    anna.Set(&Participant::number, "");
    anna.Set(&Participant::thirdAccount, "anna@example");
    sim::World::Get().RefuseNext("remove_attendee", 7);
    EXPECT_EQ(Remove("Anna"), 7u);
    // The account takes the place of the number.
    EXPECT_THAT(asked(), ElementsAre(user, "anna@example", ""));

    anna.Set(&Participant::thirdAccount, "");
    EXPECT_EQ(Remove("Anna"), tagSDKERR{SDKERR_INVALID_ARGUMENT});
    // Nothing is left to identify Anna by, so the client rejects the request itself and the
    // servers are not asked.
    EXPECT_FALSE(sim::World::Get().LastCall("remove_attendee"));
}

/// When the participant has left, the server knows only the account.
TEST_F(Requests, RemoveAParticipantWithoutANumberWhoHasLeft) {
    EnterAsHost({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna"});
    anna.Set(&Participant::number, "");
    anna.Set(&Participant::thirdAccount, "anna@example");
    anna.Leave();
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    EXPECT_EQ(Remove("Anna"), 0u);
    EXPECT_THAT(Names(), ElementsAre("User"));
}

/// Bert and Anna use the number of their company.
TEST_F(Requests, RemoveNoOtherParticipantWithTheNumberOfOneWhoHasLeft) {
    EnterAsHost({.id = "123"});
    const auto bert = world->Join(sim::Person{.name = "Bert", .number = "+99350"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    anna.Leave();
    EXPECT_THAT(Names(), ElementsAre("User", "Bert", "Anna"));
    // Anna is gone, and the number now leads to Bert. The request must succeed all the same, by
    // removing only the entry.
    EXPECT_EQ(Remove("Anna"), 0u);
    EXPECT_THAT(Names(), ElementsAre("User", "Bert"));
    // The list alone could be wrong, so this asks the simulated conference whether Bert is still
    // in it.
    EXPECT_TRUE(bert.IsPresent());
}

TEST_F(Requests, AreReportedWhenTheAnswerHasNoRecord) {
    Enter({.id = "123"});
    // These events carry at most an error code and no record, so their handlers must not read one.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_INIVTE_SHARE_RESULT, 0, 5);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ASYN_ADD_ATTENDEE_RESULT, 0, 5);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND);
    EXPECT_THAT(Heard("OnInviteShareResult"), testing::SizeIs(1));

    tagCONFCTRL_S_INVITE_SHARE_INFO invitation{.isShare = 1};
    memset(invitation.participantId, 'x', sizeof invitation.participantId);  // without a terminating zero
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_INIVTE_SHARE_RESULT, 0, 0, invitation);
    // The id fills its whole array, so it must be read by the size of the array and not up to a
    // zero.
    EXPECT_THAT(Heard("OnInviteShareResult"), testing::SizeIs(1));
}

}  // namespace
