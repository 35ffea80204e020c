/*
 * Checks how members of the data conference are matched with participants, and how remote control
 * of a share is requested, granted, reported and ended. Simulated participants act for the others,
 * calls to front on the logic side act for the user, and raised events stand for messages of the
 * data conference. The results are read from the reports to the application, the member list and
 * the recorded library calls. Reading the reports uses them up, so tests also read them merely to
 * drop what an earlier step caused.
 */
#include "dataconf/in_data_conf.h"
#include "devicemgr/DeviceManager.h"
#include "oko_conf_sdk/messages.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/share_records.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Copy.h"

using QVOSDK::tagRemoteControlStatus;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct RemoteControl : InDataConf {
    // Anna and Ben join in the member initializers below, which run before this body. Their
    // reports are dropped here, so each test starts with none.
    RemoteControl() { Heard(); }

    /// The state that the application was told, the participant that it is about, and "(self)" if the user
    /// has the control.
    std::string StateOfControl() {
        const auto heard = Heard();
        // Exactly one notice counts. None or several give "nothing", so a test that expects a
        // state also fails when the notice is doubled.
        if (std::ranges::count(heard, "OnShareRemoteControlStatusNotify {}") != 1) return "nothing";
        const auto status = application.Last<tagRemoteControlStatus>();
        // The order follows the numeric status, so 0 is "started" and 3 is "requested".
        static constexpr const char* kStates[] = {"started", "ended", "rejected", "requested"};
        return std::string(kStates[status.status]) + " " + status.name + (status.isSelf ? " (self)" : "");
    }
    /// The name of the member who is marked as controller.
    std::string Controller() {
        return OnLogic([&] {
            tagQvoDataMemberInfo members[10];
            // Goes in as the capacity of the array and comes back as the number of members filled
            // in.
            uint32_t count = std::size(members);
            front.GetMembers(members, &count);
            std::string names;
            // The names of all marked members are joined: no controller gives an empty text, and
            // two at once would give "AnnaBen" and fail the comparison.
            for (uint32_t i = 0; i < count; ++i)
                names += members[i].isRemoteController ? members[i].name : "";
            return names;
        });
    }
    // Searches by the participant's present name and returns 0 if no member has it. After a rename
    // it therefore finds the member only if the new name has reached the list. Tests that need the
    // id after a participant leaves must fetch it before.
    uint32_t IdOf(const sim::Participant& who) {
        return OnLogic([&] {
            tagQvoDataMemberInfo members[20];
            uint32_t count = std::size(members);
            front.GetMembers(members, &count);
            for (uint32_t i = 0; i < count; ++i) {
                if (who.Name() == members[i].name) return members[i].dataUserId;
            }
            return 0u;
        });
    }

    sim::Participant anna = world->Join("Anna");
    sim::Participant ben = world->Join("Ben");
};

/// The data conference's servers know a member by the name that the participant joined with.
TEST_F(RemoteControl, MemberHasTheParticipantsNewName) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    for (const int32_t deviceType : {0, 1, 3, 99}) {
        SCOPED_TRACE(deviceType);
        sim::Participant carl = world->Join(sim::Person{.name = "Carl", .deviceType = deviceType});
        sim::Settle();
        tagCONF_USER_INFO user{};
        user.userId = IdOf(carl);
        ASSERT_NE(user.userId, 0u);
        // The event names a different kind of device than the participant has: 3 for 1, and 1 for
        // the others. A match must not depend on it.
        user.deviceType = deviceType == 1 ? 3 : 1;
        CopyText(user.name, "Carl");
        CopyText(user.number, carl.Record().number);
        // The suffix keeps the participants of the earlier rounds apart, since IdOf goes by name.
        carl.Rename("Karl " + std::to_string(deviceType));
        sim::Settle();
        // The data conference still says "Carl" after the rename. The entry must keep "Karl 0" or
        // its like, or IdOf below would return 0.
        sim::RaiseDataConfEvent(CONF_MSG_USER_ON_ENTER_IND, 0, 0, user);
        sim::Settle();
        EXPECT_EQ(IdOf(carl), user.userId);
    }
}

/// The data conference may report a member before the list of participants does. It cuts long names or leaves
/// them out, and several participants may have the number of their company.
TEST_F(RemoteControl, MembersHaveTheirWholeNames) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    const std::string department = " из отдела разработки программ для встреч";
    // "Carl" is also the beginning of "Carla", so comparing beginnings, as cut names require, must
    // not mix up these two.
    const std::string names[] = {"Carl", "Dora" + department, "Emil" + department, "Carla"};
    uint32_t dataUserId = 700;
    for (const std::string& name : names) {
        tagCONF_USER_INFO user{};
        user.userId = ++dataUserId;
        user.deviceType = 1;
        CopyText(user.number, "+4930");
        // Dora's name is left out and the others are cut to the field. copy() adds no terminator;
        // the zeroed record and the spared last byte provide it. A cut by bytes can also split a
        // Cyrillic letter.
        name.copy(user.name, name.starts_with("Dora") ? 0 : sizeof user.name - 1);
        sim::RaiseDataConfEvent(CONF_MSG_USER_ON_ENTER_IND, 0, 0, user);
    }
    sim::Settle();
    std::vector<uint32_t> userIds;
    // The participants join only after all four members were reported, and they share one number,
    // so the number alone cannot decide who is who.
    for (const std::string& name : names) {
        const sim::Participant who = world->Join(sim::Person{.name = name, .number = "+4930"});
        sim::Settle();
        userIds.push_back(
            OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(who.Id()); }));
    }
    tagQvoDataMemberInfo members[20];
    uint32_t count = std::size(members);
    OnLogic([&] { front.GetMembers(members, &count); });
    for (size_t i = 0; i < std::size(names); ++i) {
        // The members got the ids 701 to 704 in the order of the names, so index 2 is Emil with
        // 703.
        const auto* member = std::ranges::find(members, 701 + i, &tagQvoDataMemberInfo::dataUserId);
        ASSERT_NE(member, std::end(members));
        // The list must show the whole name of the participant, not the cut or empty one from the
        // event.
        EXPECT_EQ(member->name, names[i]);
        EXPECT_EQ(member->userId, userIds[i]);
    }
}

/// The application finds the sharer by name and userId, also if participants have the number of their company
/// and are renamed. The data conference may have another kind of device for a member.
TEST_F(RemoteControl, MemberWithANumberOfManyIsFoundAfterARename) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    for (const sim::Role role : {sim::Role::Attendee, sim::Role::Audience}) {
        sim::Participant carl = world->Join(sim::Person{.name = "Carl", .role = role, .number = "+4930"});
        sim::Settle();
        sim::Participant carla = world->Join(sim::Person{.name = "Carla", .role = role, .number = "+4930"});
        sim::Settle();
        // Demands exactly one member with both the userId and the present name. Zero would mean
        // that the participant was lost or mixed up with the other, two that an entry was doubled.
        const auto expectFound = [&](const char* when) {
            SCOPED_TRACE(when);
            tagQvoDataMemberInfo members[20];
            uint32_t count = std::size(members);
            OnLogic([&] { front.GetMembers(members, &count); });
            for (const sim::Participant& who : {carl, carla}) {
                const uint32_t userId =
                    OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(who.Id()); });
                const auto isWho = [&](const tagQvoDataMemberInfo& member) {
                    return member.userId == userId && member.name == who.Name();
                };
                EXPECT_EQ(std::ranges::count_if(std::span(members, count), isWho), 1);
            }
        };
        expectFound("at first");
        carl.Rename("Karl");
        carla.RaiseHand();  // the servers report her last
        sim::Settle();
        expectFound("Carl is renamed");
        // Carla takes the name that Carl has given up. An entry matched by an old name would now
        // go to the wrong one of the two.
        carla.Rename("Carl");
        sim::Settle();
        expectFound("Carla has Carl's old name");

        // The same member is reported again with its known id but another kind of device, which
        // must change the entry's owner as little as its name.
        tagCONF_USER_INFO user{};
        user.userId = IdOf(carl);
        user.deviceType = 8;
        CopyText(user.name, "Karl");
        CopyText(user.number, "+4930");
        sim::RaiseDataConfEvent(CONF_MSG_USER_ON_ENTER_IND, 0, 0, user);
        sim::Settle();
        expectFound("another kind of device");
        // Both leave, so that the round with the next role starts without members of these names
        // and this number.
        carl.Leave();
        carla.Leave();
        sim::Settle();
    }
}

/// Two participants have the number of their company, and the data conference knows one of them only by an
/// earlier name. The user must not be asked about the other participant, although the servers have reported
/// that one last.
TEST_F(RemoteControl, RequestNamesNoOtherParticipantWithTheSameNumber) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    sim::Participant carl = world->Join(sim::Person{.name = "Carl", .number = "+4930"});
    sim::Participant dora = world->Join(sim::Person{.name = "Dora", .number = "+4930"});
    sim::Settle();
    // The id has to be read before the rename, because IdOf searches by the present name.
    tagCONF_USER_INFO user{.userId = IdOf(carl), .deviceType = 1};
    CopyText(user.name, "Carl");
    CopyText(user.number, "+4930");
    carl.Rename("Carl (home)");
    // Makes Dora the participant reported last, so choosing the latest one with this number would
    // be wrong.
    dora.RaiseHand();
    sim::Settle();
    sim::RaiseDataConfEvent(CONF_MSG_USER_ON_ENTER_IND, 0, 0, user);
    ShareScreen();
    sim::AskForControl(carl);
    // The old name from the data conference is acceptable here; "requested Dora" would make the
    // user decide about the wrong person.
    EXPECT_EQ(StateOfControl(), "requested Carl");

    OnLogic([&] { front.StopShare(); });
    Heard();
    carl.StartShare();
    Heard();
    // The share must be attributed to Carl's userId although the data conference knows him by his
    // old name.
    EXPECT_TRUE(OnLogic([&] {
        return front.IsReceivedFrom(ParticipantUserHelper::GetInstance().GetUserIdByPid(carl.Id()));
    })) << "the application shows the share of the participant whom the list marks as sharing";
}

/// A participant is renamed before the data conference lists that one. The new name must not go to the other
/// member with this number.
TEST_F(RemoteControl, MemberKeepsTheNameIfAnotherParticipantIsRenamed) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    const sim::Participant carl = world->Join(sim::Person{.name = "Carl", .number = "+4930"});
    sim::Settle();
    const uint32_t dataUserId = IdOf(carl);
    sim::Participant dora = world->Join(sim::Person{.name = "Dora", .number = "+4930"});
    sim::Settle();
    // Only Dora's entry in the data conference goes away; she stays a participant. That leaves
    // Carl as the sole member with the number when her rename arrives.
    tagCONF_USER_INFO user{.userId = IdOf(dora)};
    sim::RaiseDataConfEvent(CONF_MSG_USER_ON_LEAVE_IND, 0, 0, user);
    dora.Rename("Dora (Berlin)");
    sim::Settle();
    // If Carl's entry had taken the name "Dora (Berlin)", IdOf would no longer find "Carl" and
    // would return 0.
    EXPECT_EQ(IdOf(carl), dataUserId);
}

/// The data conference may report a member before the list of participants does.
TEST_F(RemoteControl, MemberThatJoinsAgainHasTheNewName) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    const struct {
        int32_t deviceType;
        bool isGone;
    } visits[] = {{0, true}, {1, true}, {1, false}, {99, true}};
    for (const auto& [deviceType, isGone] : visits) {
        SCOPED_TRACE(testing::Message() << deviceType << ", " << isGone);
        sim::Participant carl = world->Join(sim::Person{.name = "Carl", .deviceType = deviceType});
        sim::Settle();
        if (isGone) carl.Leave();
        sim::Settle();
        sim::Participant karl = world->Join(sim::Person{.name = "Karl", .number = carl.Record().number});
        sim::Settle();
        // Karl must be listed under his own name; an entry that kept the name "Carl" for this
        // number would give 0.
        EXPECT_NE(IdOf(karl), 0u);
        karl.Leave();
        sim::Settle();
    }
}

/// By this userId, the application finds the sharer in the list of participants.
TEST_F(RemoteControl, MemberHasTheUserIdOfTheParticipant) {
    Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    for (const int32_t deviceType : {0, 1, 3, 99}) {
        SCOPED_TRACE(deviceType);
        const sim::Participant carl = world->Join(sim::Person{.name = "Carl", .deviceType = deviceType});
        sim::Settle();
        tagQvoDataMemberInfo members[10];
        uint32_t count = std::size(members);
        OnLogic([&] { front.GetMembers(members, &count); });
        // The member who joined last is expected at the end of the list.
        const tagQvoDataMemberInfo& last = members[count - 1];
        EXPECT_STREQ(last.name, "Carl");
        EXPECT_NE(last.userId, 0u);
        EXPECT_EQ(last.userId,
                  OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(carl.Id()); }));
    }
}

TEST_F(RemoteControl, ParticipantCanControlTheUsersShareIfAllowed) {
    // Without a share there is nothing to control, so the application is not asked.
    sim::AskForControl(anna);
    EXPECT_EQ(StateOfControl(), "nothing");
    ShareScreen();
    sim::AskForControl(anna);
    EXPECT_EQ(StateOfControl(), "requested Anna");
    // Rejecting succeeds, but the application gets no notice of its own decision.
    EXPECT_EQ(OnLogic([&] { return front.RejectRemoteControl(IdOf(anna)); }), SDKERR_SUCCESS);
    EXPECT_EQ(StateOfControl(), "nothing");

    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    EXPECT_EQ(StateOfControl(), "started Anna");
    EXPECT_EQ(Controller(), "Anna");
    // Control passes from Anna to Ben with the single notice "started Ben". A separate "ended
    // Anna" would make two notices, and StateOfControl would return "nothing".
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(ben), 1); });
    EXPECT_EQ(StateOfControl(), "started Ben");
    EXPECT_EQ(Controller(), "Ben");
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(ben), 0); });
    EXPECT_EQ(StateOfControl(), "ended Ben");
    EXPECT_EQ(Controller(), "");

    // The function with which a viewer gives control back takes it back for a sharer.
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    StateOfControl();
    EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(IdOf(anna)), SDKERR_SUCCESS);
    EXPECT_EQ(StateOfControl(), "ended Anna");
    EXPECT_EQ(Controller(), "");
}

TEST_F(RemoteControl, UserCanControlTheShareOfAParticipant) {
    // Fails at once, because nobody is sharing yet.
    EXPECT_EQ(OnLogic([&] { return front.RequestRemoteControl(); }), SDKERR_FAILED);
    anna.StartShare();
    StateOfControl();
    // The refusal does not show in the result of the call, which only says that the request was
    // sent. It arrives as a "rejected" notice that names the sharer.
    Library().FailNext("oko_conf_as_request_privilege", 1);
    EXPECT_EQ(OnLogic([&] { return front.RequestRemoteControl(); }), SDKERR_SUCCESS);
    EXPECT_EQ(StateOfControl(), "rejected Anna (self)");

    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(StateOfControl(), "started Anna (self)");
    EXPECT_EQ(application.Last<tagRemoteControlStatus>().isGrantedToSelf, 1u);
    // Anna gives the control to Ben.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 1, IdOf(ben));
    // The notice names the new holder, Ben, while "(self)" says that it is the user who lost the
    // control.
    EXPECT_EQ(StateOfControl(), "ended Ben (self)");
    EXPECT_EQ(Controller(), "");

    OnLogic([&] { front.RequestRemoteControl(); });
    StateOfControl();
    OnLogic([&] { front.ReleaseRemoteControl(); });
    EXPECT_THAT(StateOfControl(), testing::StartsWith("ended"));
}

/// The server may give the control without asking, or confirm it when the user has begun another share.
TEST_F(RemoteControl, IsTakenFromParticipantsWhoWereNotAllowedIt) {
    // First Anna has no permission at all, then one that was given for an earlier share. Neither
    // may count for the present share.
    for (const bool wasAllowed : {false, true}) {
        ShareScreen();
        if (wasAllowed) {
            OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
            EXPECT_EQ(StateOfControl(), "started Anna");
            OnLogic([&] { front.StopShare(); });
            Wait(1s);
            ShareScreen();
        }
        Heard();
        // Ensures that the call found below is the answer to the event and not the earlier grant.
        Library().ClearCalls();
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 1, IdOf(anna));
        EXPECT_EQ(StateOfControl(), "nothing");
        EXPECT_EQ(Controller(), "");
        // Silence towards the application is not enough: the library must also take the control
        // back, here with Anna's id and the value 0.
        const auto release = Library().LastCall("oko_conf_as_set_privilege");
        ASSERT_TRUE(release);
        EXPECT_EQ(release->args[1], std::to_string(IdOf(anna)));
        EXPECT_EQ(release->args[3], "0");
    }
}

/// The server may give it to Anna once more after the user has refused that, or to Ben in her place.
TEST_F(RemoteControl, IsAllowedOnce) {
    // Plays the server's message that the participant now has the control, and returns what the
    // application is told about it.
    const auto giveTo = [&](const sim::Participant& who) {
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 1, IdOf(who));
        return StateOfControl();
    };
    ShareScreen();
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    EXPECT_EQ(StateOfControl(), "started Anna");
    // The permission was for Anna. When Ben gets the control in her place, hers ends, and he is
    // not accepted as controller either.
    EXPECT_EQ(giveTo(ben), "ended Anna");
    EXPECT_EQ(Controller(), "");

    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    EXPECT_EQ(StateOfControl(), "started Anna");
    // The server takes the control away, which also uses up the permission. Anna has to ask again,
    // and after the refusal a message that gives it to her has no effect.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 0, IdOf(anna));
    EXPECT_EQ(StateOfControl(), "ended Anna");
    sim::AskForControl(anna);
    EXPECT_EQ(StateOfControl(), "requested Anna");
    OnLogic([&] { front.RejectRemoteControl(IdOf(anna)); });
    EXPECT_EQ(giveTo(anna), "nothing");
    EXPECT_EQ(Controller(), "");
}

TEST_F(RemoteControl, CannotBeAllowedToAParticipantWhoHasLeft) {
    ShareScreen();
    sim::AskForControl(anna);
    EXPECT_EQ(StateOfControl(), "requested Anna");
    // Fetched while Anna is still listed; afterwards IdOf would return 0 and the test would not
    // try her id.
    const uint32_t annaId = IdOf(anna);
    anna.Leave();
    Heard();
    EXPECT_EQ(OnLogic([&] { return front.GrantRemoteControlRightToAttendee(annaId, 1); }), SDKERR_FAILED);
}

/// The user takes it back and allows it again before the server has confirmed the first permission.
TEST_F(RemoteControl, CanBeAllowedAgainAtOnce) {
    ShareScreen();
    const uint32_t annaId = IdOf(anna);
    // All three calls run in one step on the logic side, so no confirmation can be handled between
    // them. Those for the first two arrive late and must not undo the last grant.
    OnLogic([&] {
        for (const uint32_t isGranted : {1, 0, 1}) front.GrantRemoteControlRightToAttendee(annaId, isGranted);
    });
    // Several notices may have come, which StateOfControl would turn into "nothing", so the test
    // looks at the member list instead.
    Heard();
    EXPECT_EQ(Controller(), "Anna");
}

/// Otherwise Anna would control the next window as well.
TEST_F(RemoteControl, IsTakenBackAgainWhenTheLibraryRefusesAtFirst) {
    ShareScreen();
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    EXPECT_EQ(StateOfControl(), "started Anna");
    Library().RefuseNext("oko_conf_as_set_privilege", 7);
    // The caller learns of the refusal from the result. No "ended" is reported yet, because Anna
    // still has the control.
    EXPECT_NE(OnLogic([&] { return front.GrantRemoteControlRightToAttendee(IdOf(anna), 0); }), 0u);
    EXPECT_EQ(StateOfControl(), "nothing");
    // The library tries again by itself within this time, without another call from the
    // application. Only then does it report the end.
    Wait(6s);
    EXPECT_EQ(StateOfControl(), "ended Anna");
}

TEST_F(RemoteControl, IsReportedIfItCannotBeTakenBack) {
    ShareScreen();
    Heard();
    // The control comes without permission, and taking it back is refused. The application then
    // has to be told that Anna controls the share, where a successful withdrawal would pass in
    // silence.
    Library().RefuseNext("oko_conf_as_set_privilege", 7);
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, 1, IdOf(anna));
    EXPECT_EQ(StateOfControl(), "started Anna");
}

/// The user has asked twice, and Anna has answered both requests.
TEST_F(RemoteControl, IsKeptWhenASecondRequestIsRejected) {
    anna.StartShare();
    StateOfControl();
    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(StateOfControl(), "started Anna (self)");
    // The second request is refused while the first grant still holds. A "rejected" notice would
    // suggest that the user had lost the control.
    Library().FailNext("oko_conf_as_request_privilege", 1);
    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(StateOfControl(), "nothing");
    // The end reported here proves that the control was held until now.
    anna.StopShare();
    EXPECT_THAT(StateOfControl(), testing::StartsWith("ended"));
}

TEST_F(RemoteControl, LeavingEndsItAndNamesTheParticipant) {
    // Leaving comes second, since joining anew keeps a data conference for the next round.
    const std::function<void()> endings[] = {[&] { front.JoinAnew(); }, [&] { front.LeaveDataConf(); }};
    for (const auto& end : endings) {
        // Begins a share only if none is being sent, as the previous round may have left one
        // running.
        if (!OnLogic([&] { return front.IsSendSharing(); })) ShareScreen();
        OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
        StateOfControl();
        OnLogic(end);
        // The notice must still carry Anna's name, although leaving affects the member list it
        // comes from.
        EXPECT_EQ(StateOfControl(), "ended Anna");
        Wait(1s);
    }
}

TEST_F(RemoteControl, ParticipantLosesItWithTheConnection) {
    ShareScreen();
    OnLogic([&] { front.GrantRemoteControlRightToAttendee(IdOf(anna), 1); });
    StateOfControl();
    tagCONF_USER_INFO user{};
    // Ben goes first, while Anna has the control, to show that only the departure of the
    // controller ends it.
    for (const auto* who : {&ben, &anna}) {
        user.userId = IdOf(*who);
        sim::RaiseDataConfEvent(CONF_MSG_USER_ON_LEAVE_IND, 0, 0, user);
        EXPECT_EQ(StateOfControl(), who == &anna ? "ended Anna" : "nothing");
    }
}

/// When the share ends, the servers send no message that ends the control or rejects a request for it. The
/// library must report this by itself.
TEST_F(RemoteControl, EndsWithTheShare) {
    constexpr uint32_t kEnded = 0;
    anna.StartShare();
    StateOfControl();
    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(StateOfControl(), "started Anna (self)");
    // The state of the share changes without any message about the control, so the library has to
    // derive the end from it.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, 0, kEnded);
    EXPECT_THAT(StateOfControl(), testing::StartsWith("ended"));
    anna.StopShare();
    // The end was reported with the event above and must not be reported again when Anna stops.
    EXPECT_EQ(StateOfControl(), "nothing");

    anna.StartShare();
    StateOfControl();
    // The request gets no answer and stays open. When the share ends, it has to be closed with
    // "rejected", or the application would wait for good.
    Library().LoseNext("oko_conf_as_request_privilege");
    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(StateOfControl(), "nothing");
    anna.StopShare();
    EXPECT_EQ(StateOfControl(), "rejected Anna (self)");

    // Anna's answer may come after the end of the share, or when the user shares.
    constexpr uint32_t kGranted = 1;
    // The late grant arrives first with no share at all, then during the user's own share. In both
    // cases there is nothing of Anna's to control, so it is ignored.
    for (const bool isSharing : {false, true}) {
        if (isSharing) ShareScreen();
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, kGranted, IdOf(world->User()));
        EXPECT_EQ(StateOfControl(), "nothing");
    }
}

TEST_F(RemoteControl, WithdrawnRequestIsNotRejectedLater) {
    anna.StartShare();
    StateOfControl();
    Library().LoseNext("oko_conf_as_request_privilege");
    OnLogic([&] { front.RequestRemoteControl(); });
    // Withdrawing the open request is reported as "ended", although the control had not begun.
    // Nothing is open afterwards, so the end of the share must not add a "rejected".
    OnLogic([&] { front.ReleaseRemoteControl(); });
    EXPECT_THAT(StateOfControl(), testing::StartsWith("ended"));
    anna.StopShare();
    EXPECT_EQ(StateOfControl(), "nothing");
}

TEST_F(RemoteControl, InputOfTheUserArrivesComplete) {
    auto& sharing = AuxDataConfMang::GetInstance();
    const uint64_t data = 4711;
    // Sends one input message whose third value, 1 shifted by 40, is 1099511627776 and needs more
    // than 32 bits. Passing it through a narrower type would lose it.
    const auto send = [&] {
        return OnLogic([&] {
            return sharing->OkoConfAsInputWndMsg(0, 0x200, 1ul << 40, 0x400030, const_cast<uint64_t*>(&data),
                                                 uint32_t{sizeof data});
        });
    };
    // Nobody is sharing yet, so there is no window that could receive input.
    EXPECT_NE(send(), SDKERR_SUCCESS);
    anna.StartShare();
    StateOfControl();
    EXPECT_NE(send(), SDKERR_SUCCESS);  // the user has no control
    OnLogic([&] { front.RequestRemoteControl(); });
    EXPECT_EQ(send(), SDKERR_SUCCESS);
    EXPECT_THAT(Library().LastCall("oko_conf_as_inputwndmsg")->args,
                testing::ElementsAre(testing::_, "512", "1099511627776", "4194352"));
    // The attached data must arrive as well, with all eight bytes.
    EXPECT_EQ(Library().LastCall("oko_conf_as_inputwndmsg")->As<uint64_t>(), data);
}

TEST_F(RemoteControl, IsNotPossibleForACameraShare) {
    OnLogic([] {
        // Puts one camera into the device list, so that the share below has a device to start
        // with.
        DeviceBaseInfo camera;
        camera.name = "Camera";
        DeviceManager::GetInstance().m_camDetail.deviceList = {camera};
    });
    OnLogic([&] { front.StartCameraShare(0, 0, 0); });
    StateOfControl();
    sim::AskForControl(anna);
    EXPECT_EQ(StateOfControl(), "nothing");
    // The request is answered to the library without asking the user, with the value 4 instead of
    // the 0 that takes control back.
    EXPECT_EQ(Library().LastCall("oko_conf_as_set_privilege")->args[3], "4");
}

}  // namespace
