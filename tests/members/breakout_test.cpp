/*
 * Checks what the library knows of breakout conferences: which ones are planned, which ones run,
 * and who is in them. BreakoutConfs holds this state in static functions, which the tests call
 * through OnLogic after the events have settled. The first test plans and starts the conferences
 * through the simulated servers. The others raise the events with lists of participants
 * themselves, which lets them choose every field.
 */
#include "members/in_conference_with_participants.h"
#include "people/BreakoutConfs.h"
#include "sim/confctrl.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The member pointer selects the text field, so one function serves both conferences and
// participants.
template <class Item>
std::vector<std::string> Texts(const std::vector<Item>& items, const char (Item::*field)[256]) {
    std::vector<std::string> texts;
    for (const Item& item : items) texts.push_back(item.*field);
    return texts;
}

using SubConf = QVOSDK::tagBreakoutSubConfInfo;
using Person = QVOSDK::tagBreakoutConfAttendeeInfo;

TEST_F(WithParticipants, BreakoutConfsArePlannedAndStarted) {
    EnterAsHost({.id = "123", .password = "secret"});
    world->Join("Anna");
    const uint32_t host = world->User().Handle();
    const auto planned = [] {
        return Texts(BreakoutConfs::GetSubConfListBeforeBreakoutConf(), &SubConf::breakoutName);
    };
    const auto running = [] { return BreakoutConfs::GetDynamicBreakoutSubcofList(); };

    // The name serves as a beginning to which the servers add a number: two groups become "Table
    // 1" and "Table 2".
    tagCONFCTRL_S_CREATE_BREAKOUT_PARAM plan{.groupNumber = 2};
    strcpy(plan.breakoutName, "Table ");
    oko_confctrl_create_breakout_conf(host, plan);
    sim::Settle();
    EXPECT_THAT(OnLogic(planned), ElementsAre("Table 1", "Table 2"));
    EXPECT_THAT(Texts(*OnLogic(&BreakoutConfs::GetAllBreakoutAttendeesInfo), &Person::name),
                testing::UnorderedElementsAre("User", "Anna"));
    // Planning alone must not make the conferences appear as running.
    EXPECT_THAT(OnLogic(running), IsEmpty());

    // Each conference has a number of its own, also after another one was deleted.
    oko_confctrl_delete_breakout_subconf(host, {"123", "1"});
    // After the deletion one conference is left, so counting would give the new one number 2,
    // which "Table 2" still has. It gets 3, and the renaming below finds it under that number.
    oko_confctrl_add_breakout_subconf(host, {"123", "Table 3"});
    oko_confctrl_modify_breakout_subconf(host, {"123", "3", "Corner"});
    sim::Settle();
    EXPECT_THAT(OnLogic(planned), ElementsAre("Table 2", "Corner"));

    oko_confctrl_control_breakout_conf(host, 0, "123");
    oko_confctrl_create_breakout_conf(host, plan);  // not possible while they run
    sim::Settle();
    // The second plan would have brought back "Table 1" and "Table 2". The names show that it was
    // not carried out.
    EXPECT_THAT(OnLogic(planned), ElementsAre("Table 2", "Corner"));
    const auto conferences = OnLogic(running);
    // Ends the test here if the count is wrong, since the next check reads the second element.
    ASSERT_EQ(conferences.size(), 2u);
    EXPECT_STRNE(conferences[1].breakoutConfId, "");
    EXPECT_EQ(OnLogic(&BreakoutConfs::GetMainConfId), "123");

    // What the user needs to return to the main conference is kept during the move into a breakout
    // conference. It goes when the user leaves altogether.
    OnLogic(&BreakoutConfs::Clear);
    EXPECT_THAT(OnLogic(planned), IsEmpty());
    // Clear has removed the plan, but the password with which the user entered is still there.
    EXPECT_STREQ(OnLogic(&BreakoutConfs::GetBreakoutConfInfo).generalPwd, "secret");
    OnLogic([] { BreakoutConfs::ClearMainConfId(); });
    EXPECT_STREQ(OnLogic(&BreakoutConfs::GetBreakoutConfInfo).generalPwd, "");
}

TEST_F(WithParticipants, BreakoutConfListFollowsItsParticipants) {
    Enter({.id = "123"});
    struct Change {
        uint32_t isRemoved;
        const char* number;
        const char* userAgent;
    };
    // Raises one event with the given changes and returns the list that results, each participant
    // as number and kind of program, such as "1pc".
    const auto tell = [](uint32_t updateType, std::vector<Change> changes) {
        using Attendee = tagCONFCTRL_S_BREAKOUT_ATTENDEE;
        // Update type 0 brings a whole list that replaces the old one, and type 1 brings changes
        // to it.
        tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST list{updateType, static_cast<uint32_t>(changes.size()), nullptr};
        // The array belongs to the event, and nothing here frees it. An empty list keeps the null
        // pointer.
        if (!changes.empty()) list.attendees = sim::NewInner<Attendee>(changes.size());
        for (size_t i = 0; i < changes.size(); ++i) {
            list.attendees[i].updateFlag = changes[i].isRemoved;
            strcpy(list.attendees[i].callNumber, changes[i].number);
            strcpy(list.attendees[i].userAgent, changes[i].userAgent);
        }
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY, 0, 0, list);
        sim::Settle();
        return OnLogic([] {
            std::vector<std::string> people;
            const auto list = BreakoutConfs::GetDynamicBreakoutConfAttendeesList();
            for (const Person& person : *list) {
                people.push_back(std::string(person.callNumber) + person.userAgent);
            }
            return people;
        });
    };
    // Number "1" is listed twice, because the same number with another program counts as another
    // participant.
    EXPECT_THAT(tell(0, {{0, "1", "pc"}, {0, "1", "phone"}, {0, "2", "pc"}}),
                ElementsAre("1pc", "1phone", "2pc"));
    // "1pc" goes while "1phone" stays, the removal of the unknown "9" has no effect, and "3pc" is
    // added at the end.
    EXPECT_THAT(tell(1, {{1, "1", "pc"}, {1, "9", "pc"}, {0, "3", "pc"}}),
                ElementsAre("1phone", "2pc", "3pc"));
    EXPECT_THAT(tell(0, {}), IsEmpty());
    // One report for each of the three events, even for the one that empties the list.
    EXPECT_EQ(Heard("OnOnlineAttendeeListInBreakoutConf").size(), 3u);
}

/// Guests have no number, and many use the same browser.
TEST_F(WithParticipants, GuestsInBreakoutConfsAreListedSeparately) {
    Enter({.id = "123"});
    tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST list{0, 3, sim::NewInner<tagCONFCTRL_S_BREAKOUT_ATTENDEE>(3)};
    const char* names[] = {"Ann", "Ben", "Cem"};
    for (int i = 0; i < 3; ++i) {
        strcpy(list.attendees[i].name, names[i]);
        // All three have the same program and no number, so a key made of just these two would
        // merge them into one entry. The names have to keep them apart.
        strcpy(list.attendees[i].userAgent, "browser");
    }
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY, 0, 0, list);
    sim::Settle();
    EXPECT_THAT(Texts(*OnLogic(&BreakoutConfs::GetDynamicBreakoutConfAttendeesList), &Person::name),
                ElementsAre("Ann", "Ben", "Cem"));
}

/// A participant who is elsewhere is still listed, as missing, in the breakout conference that the host has
/// planned.
TEST_F(WithParticipants, MissingParticipantsAreListedInTheirBreakoutConf) {
    Enter({.id = "123"});
    using Attendee = tagCONFCTRL_S_BREAKOUT_ATTENDEE;
    // Participants support breakout conferences unless a test says otherwise.
    struct Place {
        const char* number;
        const char* breakoutId;
        uint32_t supportBreakoutConf = 1;
    };
    const auto fill = [](const std::vector<Place>& places) {
        auto* attendees = sim::NewInner<Attendee>(places.size());
        for (size_t i = 0; i < places.size(); ++i) {
            strcpy(attendees[i].callNumber, places[i].number);
            strcpy(attendees[i].breakoutId, places[i].breakoutId);
            attendees[i].supportBreakoutConf = places[i].supportBreakoutConf;
        }
        return attendees;
    };
    tagCONFCTRL_S_BREAKOUT_SETTING_INFO plan{};
    // The count must match the number of places passed to fill, as the array does not carry its
    // own length.
    plan.attendeeCount = 4;
    plan.attendees = fill({{"late", "5"}, {"lost", "5"}, {"host", "0"}, {"there", "5"}});
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_BC_SETTING_NOTIFY, 0, 0, plan);
    // Compared with the plan, "there" is in the right place, "late" is not in a breakout
    // conference yet, and "lost" and "host" are absent. "phone" and "guest" were not planned at
    // all.
    const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST present{
        0, 4, fill({{"late", "0"}, {"there", "5"}, {"phone", "0", 0}, {"guest", "6"}})};
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY, 0, 0, present);
    sim::Settle();

    std::vector<std::string> told;
    const auto people = OnLogic(&CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
    for (const Person& person : *people) {
        told.push_back(std::string(person.callNumber) + ' ' + person.breakoutId +
                       (person.isJoined ? "" : " missing"));
    }
    // Those who are in a breakout conference come first, even the unplanned guest. "late" and
    // "lost" follow under their planned id 5. "host" and "phone" are left out, since neither the
    // plan nor their place puts them into a breakout conference.
    EXPECT_THAT(told, ElementsAre("guest 6", "there 5", "late 5 missing", "lost 5 missing"));
}

}  // namespace
