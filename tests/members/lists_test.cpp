/*
 * Checks how the client lists the participants of a conference: who is listed, in what order, and
 * under which user id. The tests on WithParticipants enter a simulated conference, let people
 * join, change and leave through `world`, and read the outcome with Names() and Find(). Where a
 * test needs a particular message from the servers, it fills a tagCONFCTRL_S_CONF_STATUS itself
 * and raises it as an event. ParticipantUserHelper is reached only inside Do(), Ask() or
 * OnLogic(). The SortMemberMap tests at the end need no conference: they fill the container
 * directly and read its two orders.
 */
#include "members/in_conference_with_participants.h"
#include "people/ParticipantUserHelper.h"
#include "people/SignatureInfo.h"
#include "people/SortedContainer.h"
#include "sim/clock.h"
#include "sim/confctrl.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(WithParticipants, ListFollowsJoinsChangesAndLeaves) {
    Enter({.id = "123"});
    auto cem = world->Join(sim::Person{.name = "Cem", .isGuest = true});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    // The three joined as Cem, Anna, Bert but are listed by name, behind the user, who stays first
    // throughout.
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert", "Cem"));
    cem.Unmute();
    // An open microphone goes before the names, so Cem passes Anna and Bert.
    EXPECT_THAT(Names(), ElementsAre("User", "Cem", "Anna", "Bert"));
    bert.RaiseHand();
    // A raised hand counts more than an open microphone, and sharing in the next step counts more
    // than a raised hand.
    EXPECT_THAT(Names(), ElementsAre("User", "Bert", "Cem", "Anna"));
    anna.StartShare();
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert", "Cem"));
    anna.Leave();
    // Anna was first among the others while sharing. Having left, Anna stands behind everyone who
    // is present.
    EXPECT_THAT(Names(), ElementsAre("User", "Bert", "Cem", "Anna"));  // listed as missing
    cem.Leave();
    EXPECT_THAT(Names(), ElementsAre("User", "Bert", "Anna"));  // a guest who has left is forgotten
    // The list of videos has only those who are present, so Anna is missing here although the list
    // of attendees still has the entry.
    EXPECT_THAT(Names(&CallbackToQvosdkHelper::GetVideoAttendeeList), ElementsAre("User", "Bert"));
}

/// Anna takes part by sound alone. The list of videos follows before anything else of Anna changes.
TEST_F(WithParticipants, ParticipantsWithoutVideoAreAmongTheVideosIfTheConferenceWantsIt) {
    Enter({.id = "123"});
    world->Join("Anna").Set(&tagCONFCTRL_S_PARTICIPANT::mediaType, 1);
    world->Join("Bert");
    // Switches the setting on, off and on again, so that Anna must be added to the videos, taken
    // out and added once more.
    for (const uint32_t isWanted : {1, 0, 1}) {
        world->Set(&tagCONFCTRL_S_CONF_STATUS::showAudioMembersAsVideo, isWanted);
        EXPECT_THAT(Names(&CallbackToQvosdkHelper::GetVideoAttendeeList),
                    testing::Contains("Anna").Times(isWanted ? 1 : 0));
        // The setting concerns the videos only. The list of attendees has Anna exactly once in
        // each round.
        EXPECT_THAT(Names(), testing::Contains("Anna").Times(1));
    }
}

TEST_F(WithParticipants, ParticipantKeepsTheUserIdAfterJoiningAgain) {
    Enter({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    const uint32_t userId = Find("Anna").userId;
    anna.Leave();
    // Bert joins in between, so an id that merely counted arrivals would be a different one for
    // Anna's second visit.
    world->Join("Bert");
    anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    EXPECT_EQ(Find("Anna").userId, userId);
    // `anna` is now the second connection. The old user id must lead to its participant id, not to
    // that of the connection that has ended.
    EXPECT_EQ(OnLogic([=] { return ParticipantUserHelper::GetInstance().GetPidByUserId(userId); }),
              anna.Id());

    Do([&] {  // leaves as the conference factory does
        oko_confctrl_leave_conf({conf->GetConfDetail().confHandle, 0, 0, 0});
        Drop();
        // After this the helper has been cleared, so the same user id in the next conference shows
        // that the id outlasts Clear() or is derived again with the same result.
        ParticipantUserHelper::GetInstance().Clear();
    });
    Enter({.id = "456"});
    // Cem comes before Anna here, so the order of arrival differs from that in the first
    // conference.
    world->Join("Cem");
    world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    EXPECT_EQ(Find("Anna").userId, userId);
}

/// Anna joins again before the servers have noticed that Anna's earlier connection has ended.
TEST_F(WithParticipants, ParticipantWithTwoConnectionsIsListedOnce) {
    Enter({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    const uint32_t userId = Find("Anna").userId;
    tagCONFCTRL_S_CONF_STATUS list{};
    list.participantCount = 1;
    list.participants = sim::NewInner<tagCONFCTRL_S_PARTICIPANT>(1);
    // The entry is a copy of Anna's record with another participant id. Name, number and all else
    // agree, which is how a second connection of one person looks.
    list.participants[0] = anna.Record();
    CopyText(list.participants[0].participantId, "p4711");
    // The event goes straight to the client. The simulated conference itself still knows only
    // Anna's first connection.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, conf->GetConfDetail().confHandle, 0,
                            list);
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    EXPECT_EQ(Find("Anna").userId, userId);
    anna.Leave();  // the servers report it later
    // Only the first connection has ended. The entry must now rest on p4711, which is still there.
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    // Those who have left are not among the videos, so this shows that Anna counts as present and
    // not as missing.
    EXPECT_THAT(Names(&CallbackToQvosdkHelper::GetVideoAttendeeList), ElementsAre("User", "Anna"));
}

/// The second entry may be the user's account on another computer, or the user's earlier connection, which
/// the servers still list after a break.
TEST_F(WithParticipants, ParticipantWithTheUsersNameAndNumberIsListed) {
    Enter({.id = "123"});
    sim::Settle();
    tagCONFCTRL_S_CONF_STATUS list{};
    list.participantCount = 1;
    list.participants = sim::NewInner<tagCONFCTRL_S_PARTICIPANT>(1);
    list.participants[0] = world->User().Record();
    // The copy of the user's own record must not claim to be the user. Only this flag and the
    // participant id set it apart.
    list.participants[0].isSelf = 0;
    CopyText(list.participants[0].participantId, "p4711");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, conf->GetConfDetail().confHandle, 0,
                            list);
    // For another participant, such a copy is merged into one entry, as in the test above. The
    // user's own entry is not merged with it.
    EXPECT_THAT(Names(), ElementsAre("User", "User"));
    // The user's own id must still lead to the user's own connection. If p4711 took it over,
    // requests about the user would go to the other entry.
    EXPECT_EQ(Ask([](const auto& detail) {
                  return ParticipantUserHelper::GetInstance().GetPidByUserId(detail.m_selfInfo.userId);
              }),
              world->User().Id());
}

TEST_F(WithParticipants, TwoParticipantsMayHaveTheSameNameAndNumber) {
    Enter({.id = "123"});
    // The name is just the number, as for callers whose name is not known, so equal names do not
    // show that this is one person. Both have joined separately and both must be listed.
    for (int i = 0; i < 2; ++i) world->Join(sim::Person{.name = "+99350", .number = "+99350"});
    EXPECT_THAT(Names(), ElementsAre("User", "+99350", "+99350"));
}

/// Two callers use the same company number.
TEST_F(WithParticipants, TwoParticipantsMayHaveTheSameNumber) {
    Enter({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    auto bert = world->Join(sim::Person{.name = "Bert", .number = "+99350"});
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert"));
    EXPECT_NE(Find("Anna").userId, Find("Bert").userId);
    const uint32_t userId = Find("Anna").userId;
    // The updates come in the opposite order to the joins. A lookup by number alone could give
    // Anna's update to Bert's entry, and so swap their ids or add a third entry.
    bert.RaiseHand();
    anna.RaiseHand();
    EXPECT_EQ(Find("Anna").userId, userId);
    // The user, Anna and Bert: the updates have added no entry.
    EXPECT_EQ(Names().size(), 3u);
}

/// The host wants to remove Anna, who has just left. This must not remove Bert, who calls from the same
/// company.
TEST_F(WithParticipants, ParticipantGetsNoUserIdOfAnotherWithTheSameNumber) {
    Enter({.id = "123"});
    const auto call = [&](const char* name) {
        return world->Join(sim::Person{.name = name, .isGuest = true, .number = "+99350"});
    };
    auto anna = call("Anna");
    const uint32_t userId = Find("Anna").userId;
    anna.Leave();
    sim::Settle();
    call("Bert");
    // Bert is a guest with Anna's number but another name, so Bert must get a new id, even though
    // Anna has left and the old id is not in use.
    EXPECT_NE(Find("Bert").userId, userId);
    anna = call("Anna");
    // Number and name both match the guest who left, so Anna gets the former id back, although
    // Bert has used the number since.
    EXPECT_EQ(Find("Anna").userId, userId);
    // The account stays the same.
    auto member = world->Join(sim::Person{.name = "Carl", .number = "+99351"});
    const uint32_t carl = Find("Carl").userId;
    member.Leave();
    sim::Settle();
    // Carl was no guest, so here a new name does not mean a new person, and Karl continues with
    // Carl's id. Carl has left by now; two people who are present with one number are kept apart,
    // as TwoParticipantsMayHaveTheSameNumber shows.
    world->Join(sim::Person{.name = "Karl", .number = "+99351"});
    EXPECT_EQ(Find("Karl").userId, carl);
}

/// The guest turns out to be Anna, who has left before, so there is one entry.
TEST_F(WithParticipants, GuestWhoGetsAKnownNumberIsListedOnce) {
    Enter({.id = "123"});
    auto anna = world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    anna.Leave();
    sim::Participant guest = world->Join(sim::Person{.name = "Guest", .deviceType = 99});
    guest.Set(&tagCONFCTRL_S_PARTICIPANT::number, "");
    sim::Settle();
    // Number, name and device type are changed in a copy and handed over together, so that the
    // client need not deal with a record that has the new number but still the old name.
    auto record = guest.Record();
    strcpy(record.number, "+99350");
    strcpy(record.name, "Anna");
    record.clientDeviceType = 0;
    guest.SetRecord(record);
    // Until now there were two entries besides the user: Anna, who had left, and the guest. They
    // must become one.
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    guest.Leave();
    sim::Settle();
    EXPECT_EQ(Names().size(), 2u);  // still listed, as a participant who has left
}

/// A script that joins and leaves again and again under new names must not make the client slow.
TEST_F(WithParticipants, OnlyTheLastParticipantsWhoLeftAreListed) {
    Enter({.id = "123"});
    // More visits than the client remembers, so that the oldest visitors have to be dropped.
    constexpr int kVisits = 350;
    for (int i = 0; i < kVisits; ++i) {
        sim::Participant visitor = world->Join("Visitor " + std::to_string(i));
        // Lets the join take effect before the visitor leaves, so that each visitor has been in
        // the list.
        sim::Settle();
        visitor.Leave();
    }
    const std::vector<std::string> names = Names();
    // The user and 300 who have left. Of the visitors 0 to 349, the first 50 are gone if the
    // oldest go first; the next two checks look at both ends.
    EXPECT_EQ(names.size(), 301u);
    EXPECT_THAT(names, testing::Contains("Visitor " + std::to_string(kVisits - 1)));
    EXPECT_THAT(names, testing::Not(testing::Contains("Visitor 0")));
    sim::World::Get().BreakSignalling();  // afterwards the servers send the whole list
    sim::World::Get().HealSignalling();
    // The whole list from the servers names none of the visitors, as they have all left. Reading
    // it must neither drop the remembered ones nor change their order.
    EXPECT_EQ(Names(), names);
}

TEST_F(WithParticipants, GuestWhoCannotBeCalledIsRemovedAfterLeaving) {
    Enter({.id = "123"});
    sim::Participant guest = world->Join(sim::Person{.name = "Guest", .deviceType = 99});
    // Accounts and number are what a participant who has left could be called by. Someone who
    // lacks them is of no use as a missing participant.
    for (const auto id : {&tagCONFCTRL_S_PARTICIPANT::accountId, &tagCONFCTRL_S_PARTICIPANT::thirdAccount}) {
        guest.Set(id, "");
    }
    guest.Set(&tagCONFCTRL_S_PARTICIPANT::number, "");
    // The guest is listed normally while present; the difference shows only after leaving.
    EXPECT_EQ(Names().size(), 2u);
    guest.Leave();
    EXPECT_THAT(Names(), ElementsAre("User"));
}

/// Of thousands who have left, the library forgets the oldest. It must not forget a participant who is still
/// to come in the list that is being read.
TEST_F(WithParticipants, UserIdStaysWhileAFullListIsRead) {
    Enter({.id = "123", .isWebinar = true});
    const auto anna = world->Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
    sim::Settle();
    Do([&] {
        auto& people = ParticipantUserHelper::GetInstance();
        const uint32_t userId = people.GetUserIdByPid(anna.Id());
        // Zero would mean that Anna has no id. Without this check, the comparison at the end could
        // pass with zero on both sides.
        EXPECT_NE(userId, 0u);
        // Brings about the moment in which a full list has begun to be read and Anna has not been
        // reached: the audience is empty, but Anna is still in the conference.
        MemberLists::Get().audience.Clear();
        // Each stranger needs an id of their own, enough of them to make the library forget old
        // ones. Anna's id is older than all of these.
        for (int i = 0; i < 5000; ++i) {
            tagQvoAudienceInfo stranger{};
            CopyText(stranger.participantId, "stranger " + std::to_string(i));
            people.GenerateAudienceUserId(stranger);
        }
        EXPECT_EQ(people.GetUserIdByPid(anna.Id()), userId);
    });
}

TEST_F(WithParticipants, ParticipantWhoLeavesDuringABreakIsRemoved) {
    Enter({.id = "123"});
    auto guest = world->Join(sim::Person{.name = "Guest", .isGuest = true});
    auto anna = world->Join("Anna");
    anna.Speak();
    // The client must know that Anna speaks before the break begins, or the empty list of speakers
    // at the end would prove nothing.
    sim::Settle();
    application.Heard();
    sim::World::Get().BreakSignalling();
    // Both changes fall into the break, so the client learns of them only from what it receives
    // once the connection is back.
    guest.Leave();
    anna.StopSpeaking();
    sim::World::Get().HealSignalling();
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    // Nobody told the client that Anna stopped speaking. The speakers from before the break must
    // not remain.
    EXPECT_TRUE(OnLogic(&CallbackToQvosdkHelper::GetSpeakerList)->empty());
}

/// The servers need not say whether a list names all participants or only those who have changed.
TEST_F(WithParticipants, ParticipantsStayWhenALaterListOmitsThem) {
    InConference::Enter({.id = "123"});  // gets no list but those below
    // Sends a list with just these people. The name also serves as participant id and number, so
    // each person is recognised again in a later list.
    const auto tell = [&](const std::vector<std::string>& names) {
        tagCONFCTRL_S_CONF_STATUS list{};
        list.participantCount = static_cast<uint32_t>(names.size());
        list.participants = sim::NewInner<tagCONFCTRL_S_PARTICIPANT>(names.size());
        for (size_t i = 0; i < names.size(); ++i) {
            tagCONFCTRL_S_PARTICIPANT& person = list.participants[i];
            CopyText(person.participantId, names[i]);
            CopyText(person.number, names[i]);
            CopyText(person.name, names[i]);
            person.isSelf = names[i] == "User";
            // All are muted, so that the microphones do not affect the order and the names alone
            // decide it.
            person.isMute = 1;
        }
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, conf->GetConfDetail().confHandle, 0,
                                list);
    };
    tell({"User", "Anna", "Bert"});
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert"));
    // Only Bert is named. Treating this as the complete list would remove Anna and even the user.
    tell({"Bert"});
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert"));
}

TEST_F(WithParticipants, GuestsWithoutAnAccountHaveDifferentUserIds) {
    Enter({.id = "123"});
    std::vector<sim::Participant> guests;
    for (const char* name : {"X", "Y"}) {
        guests.push_back(world->Join(sim::Person{.name = name, .deviceType = 99}));
        guests.back().Set(&tagCONFCTRL_S_PARTICIPANT::number, "");
    }
    const uint32_t x = Find("X").userId;
    const uint32_t y = Find("Y").userId;
    EXPECT_NE(x, y);
    // X gets 0, 2, 4, 6 and 8, Y gets 1, 3, 5, 7 and 9. The updates alternate, so if the two were
    // mixed up, an id would move or an entry would be added.
    for (int i = 0; i < 10; ++i) guests[i % 2].Set(&tagCONFCTRL_S_PARTICIPANT::askHelpStatus, i);
    EXPECT_EQ(Find("X").userId, x);
    EXPECT_EQ(Find("Y").userId, y);
    EXPECT_EQ(Names().size(), 3u);
}

TEST_F(WithParticipants, ConferenceOfThousandsIsListedCompletely) {
    constexpr size_t kPeople = 5000;
    // Taken over before entering, so that the test decides when the time for a collected report
    // has passed.
    sim::Clock::TakeOver();
    Enter({.id = "123"});
    std::vector<sim::Participant> people = world->JoinMany(kPeople, "Guest ");
    EXPECT_EQ(Names().size(), kPeople + 1);
    // Discards the reports about the joins, so that the count below covers the raised hand alone.
    application.Heard();
    const auto held = OnLogic([] { return CallbackToQvosdkHelper::GetAttendeeList(); });

    people[4000].RaiseHand();
    // Index 4000 is Guest 4001, since the names count from 1. The raised hand brings this guest
    // directly behind the user, before any report is due.
    EXPECT_EQ(Names()[1], "Guest 4001");
    sim::Clock::Advance(std::chrono::seconds(1));  // changes of a long list are reported together
    EXPECT_EQ(Heard("OnAttendeeListChanged").size(), 1u);
    EXPECT_STREQ((*held)[1].name, "Guest 1");  // a list that the application holds does not change
    // Takes out 2500 people one at a time, at the indices 0, 2 and so on up to 4998, each removal
    // a change to a very long list.
    for (size_t i = 0; i < kPeople; i += 2) world->User().Remove(people[i]);
}

TEST_F(WithParticipants, LeavingOfTheSpecifiedParticipantIsReportedOnce) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    world->Join("Bert");
    const uint32_t userId = Find("Anna").userId;
    Do([=] { CallbackToQvosdkHelper::SetSpecifiedAttendee(userId); });
    // A change that is not a leave must cause no report about the specified participant.
    anna.RaiseHand();
    EXPECT_THAT(Heard("OnSpecifiedAttendee"), IsEmpty());
    anna.Leave();
    // Cem's arrival updates the list again while Anna is still missing. A check that only asks
    // whether Anna is absent would report the leave a second time.
    world->Join("Cem");
    EXPECT_THAT(Heard("OnSpecifiedAttendee"),
                ElementsAre("OnSpecifiedAttendeeLeaveNotify " + std::to_string(userId)));
}

TEST_F(WithParticipants, InconsistentChipEncryptionInACallIsReported) {
    Enter({.id = "123"});
    Do([&] {
        // Sets up the state of a call between two by hand, together with the join result below,
        // before the other side arrives.
        conf->GetConfDetail().confStatus.isP2PConf = 1;
        tagQvoSignatureInfo joinResult{};
        joinResult.confServerType = QVOSDK::CONF_SERVER_NMX;
        joinResult.isSupportE2E = 1;
        CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(joinResult);
    });
    auto anna = world->Join(sim::Person{.name = "Anna", .capabilities = "1,2"});
    EXPECT_THAT(Heard("OnChipEncrypt"), ElementsAre("OnChipEncryptInconsistentNotify"));
    anna.Leave();
    world->Join(sim::Person{.name = "Bert", .capabilities = "1,2"});
    // Bert brings the same capabilities as Anna, but the application has been told already and is
    // not told again.
    EXPECT_THAT(Heard("OnChipEncrypt"), IsEmpty());
}

// ---- Orders ----

tagQvoMemberInfo Member(uint32_t userId) {
    // All other fields are zero, so two members differ only in their ids and in what a test sets.
    tagQvoMemberInfo member{};
    member.userId = userId;
    return member;
}

template <class Order>
std::vector<uint32_t> UserIds(const Order& order) {
    // An order holds pointers to members. The ids are easier to compare and to read when a test
    // fails.
    std::vector<uint32_t> userIds;
    for (const auto* person : order) userIds.push_back(person->userId);
    return userIds;
}

/// Each row changes the second of two members. Then this member stands before the first one (-1) or still
/// behind it (1).
TEST(SortMemberMap, SortsByTheFirstDifference) {
    struct Row {
        const char* name;
        // A plain function pointer suffices, because the lambdas in the table capture nothing.
        void (*change)(tagQvoMemberInfo&);
        int inA;
        int inB;
    };
    // Rows with different signs show where the orders part. Cohost, sharing, broadcast and a
    // raised hand bring a member forward only in order A, an earlier addTime only in order B. With
    // "video, but has left", the state outweighs the video in A, while in B the video still wins.
    // Where nothing relevant differs, the smaller user id comes first, hence 1 and 1 for
    // "nothing".
    const Row rows[] = {
        {"nothing", [](auto&) {}, 1, 1},
        {"priority", [](auto& m) { m.priorityLevel = 1; }, 1, 1},
        {"self", [](auto& m) { m.isSelf = 1; }, -1, -1},
        {"state", [](auto& m) { m.state = -1; }, -1, -1},
        {"role", [](auto& m) { m.role = 1; }, -1, -1},
        {"negative role", [](auto& m) { m.role = -1; }, 1, 1},
        {"cohost", [](auto& m) { m.isCohost = 1; }, -1, 1},
        {"sharing", [](auto& m) { m.isSharing = 1; }, -1, 1},
        {"broadcast", [](auto& m) { m.isBroadcasted = 1; }, -1, 1},
        {"hand", [](auto& m) { m.isHandup = 1; }, -1, 1},
        {"video", [](auto& m) { m.mediaType = 4; }, -1, -1},
        {"video, but has left", [](auto& m) { m.mediaType = 4, m.state = 3; }, 1, -1},
        {"came first", [](auto& m) { strcpy(m.addTime, "1"); }, 1, -1},
        {"name", [](auto& m) { strcpy(m.namePinyin, "a"); }, -1, -1},
        {"number", [](auto& m) { strcpy(m.number, "1"); }, -1, -1},
        {"device", [](auto& m) { m.clientDeviceType = -1; }, -1, -1},
    };
    for (const Row& row : rows) {
        SCOPED_TRACE(row.name);
        tagQvoMemberInfo first = Member(1);
        // Values from the middle of the range, so that a row can set a smaller one, such as "a"
        // before "m" or "1" before "5".
        strcpy(first.namePinyin, "m");
        strcpy(first.number, "5");
        strcpy(first.addTime, "5");
        tagQvoMemberInfo second = first;
        // The id tells the members apart; with the same id, the second would replace the first.
        // Being larger, it also puts this member behind in a tie.
        second.userId = 2;
        SortMemberMap members;
        members.Add(first);
        members.Add(second);
        members.InOrderA();  // sorts the members before the change
        members.InOrderB();
        row.change(second);
        // Add() returns true when it replaces a member with this id, and false when the id is new.
        EXPECT_TRUE(members.Add(second));
        EXPECT_EQ(UserIds(members.InOrderA()).front(), row.inA < 0 ? 2u : 1u);
        EXPECT_EQ(UserIds(members.InOrderB()).front(), row.inB < 0 ? 2u : 1u);
    }
}

TEST(SortMemberMap, KeepsEqualMembersApart) {
    SortMemberMap members;
    for (const uint32_t userId : {3, 1, 2}) EXPECT_FALSE(members.Add(Member(userId)));
    // The members are equal except for their ids, so the ids decide and the order of adding does
    // not matter.
    EXPECT_THAT(UserIds(members.InOrderA()), ElementsAre(1, 2, 3));
    // Two deletions and an addition follow each other without a read in between, so the next read
    // has to take in all of them at once.
    members.Delete(2);
    members.Add(Member(4));
    members.Delete(1);
    EXPECT_THAT(UserIds(members.InOrderA()), ElementsAre(3, 4));
    // Order B is read for the first time here, after the changes, and must not show members that
    // were deleted before it was ever built.
    EXPECT_THAT(UserIds(members.InOrderB()), ElementsAre(3, 4));
    members.Clear();
    EXPECT_THAT(UserIds(members.InOrderB()), IsEmpty());
}

/// A few changed members are moved to their places. If there are many, the whole list is sorted.
TEST(SortMemberMap, IsInOrderAfterAnyNumberOfChanges) {
    constexpr uint32_t kMembers = 100;
    SortMemberMap members;
    uint32_t round = 0;
    // The first round fills the map. The later ones mix small and large numbers of changes, so
    // that both ways of restoring the order are used.
    for (const uint32_t changes : {kMembers, 1u, 5u, kMembers, 3u, 20u}) {
        ++round;
        for (uint32_t i = 0; i < 2 * changes; ++i) {  // each member changes twice
            // 7 has no common factor with any of these counts, so each run of `changes` steps
            // reaches every id once, in mixed order. For 5 changes, the ids are 1, 3, 5, 2, 4, and
            // then the same again.
            const uint32_t userId = 1 + i * 7 % changes;
            tagQvoMemberInfo member = Member(userId);
            // There are only three roles, so many members are equal in role and the later criteria
            // have to order them.
            member.role = static_cast<int32_t>((userId + round + i) % 3);
            members.Add(member);
        }
        // Round 1 deletes member 1 just after changing it, and round 2 adds it again. So a
        // deletion also meets members whose change has not been sorted in yet.
        members.Delete(round);
        // A fresh map with the same members, which has to sort from scratch, serves as the
        // expected result.
        SortMemberMap others;
        for (uint32_t userId = 1; userId <= kMembers; ++userId) {
            // The orders hold pointers, so they are equal only if both maps refer to the same
            // objects. Adding copies would make the comparison fail.
            if (members.Find(userId)) others.Add(members.Share(userId));
        }
        EXPECT_EQ(members.InOrderA(), others.InOrderA()) << round;
        EXPECT_EQ(members.InOrderB(), others.InOrderB()) << round;
    }
}

}  // namespace
