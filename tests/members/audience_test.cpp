/*
 * Checks how the library keeps and reports the audience of a webinar, apart from the list of
 * attendees. Most tests let simulated participants join, change roles or leave, and then compare
 * the names in the library's lists or the reports to the application. Some raise an event
 * themselves or call SortAudienceMap directly, to test messages that are hard to bring about
 * otherwise. The remaining ones cover the waiting room and the marks in sound and video.
 */
#include "members/in_conference_with_participants.h"
#include "oko_cfg.h"
#include "people/ParticipantUserHelper.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "told/UIDispatcher.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Names takes a function that returns a list, so this one constant selects the audience in place
// of the attendees.
const auto kAudience = &CallbackToQvosdkHelper::GetAudienceList;

// Follows Anna from the audience to the attendees and back, and checks at each stop the lists, the
// count of raised hands and her user id.
TEST_F(WithParticipants, AudienceHasAListOfItsOwn) {
    EnterAsHost({.id = "123", .isWebinar = true});
    auto anna = world->Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
    auto bert = world->Join(sim::Person{.name = "Bert", .role = sim::Role::Audience});
    EXPECT_THAT(Names(kAudience), ElementsAre("Anna", "Bert"));
    EXPECT_THAT(Names(), ElementsAre("User"));
    oko_confctrl_allow_audience_speak(world->User().Handle(), bert.Id().c_str(), 1);
    // Whoever may speak comes first, so Bert moves ahead of Anna, who joined before him.
    EXPECT_THAT(Names(kAudience), ElementsAre("Bert", "Anna"));
    anna.RaiseHand();
    EXPECT_EQ(Ask([](auto& detail) { return detail.confStatus.audienceHandsupCount; }), 1u);
    EXPECT_EQ(Ask([](auto& detail) { return std::string(detail.confStatus.handupName); }), "Anna");

    world->User().SwitchRole(anna, sim::Role::Attendee);
    EXPECT_THAT(Names(kAudience), ElementsAre("Bert"));
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));
    // Anna's hand was the one counted, and she is no longer in the audience.
    EXPECT_EQ(Ask([](auto& detail) { return detail.confStatus.audienceHandsupCount; }), 0u);

    const uint32_t userId = Find("Anna").userId;
    world->User().SwitchRole(anna, sim::Role::Audience);
    EXPECT_THAT(Names(), ElementsAre("User"));
    // Anna is at index 1, behind Bert, who may speak. She keeps the user id that she had as an
    // attendee, so an application can still recognize her.
    EXPECT_EQ((*OnLogic(kAudience))[1].userId, userId);
    bert.Leave();
    EXPECT_THAT(Names(kAudience), ElementsAre("Anna"));
}

/// A participant may leave while the servers cannot report it. No later message names that participant, so a
/// whole list has to replace the old one.
TEST_F(WithParticipants, FullListsReplaceAudienceAndWaitingRoom) {
    EnterAsHost({.id = "123", .isWebinar = true, .hasWaitingRoom = true});
    // This conference has a waiting room, so Anna reaches the audience only when the user lets her
    // in. Bert is not let in and stays there.
    world->User().LetIn(world->Join(sim::Person{.name = "Anna", .role = sim::Role::Audience}));
    world->Join(sim::Person{.name = "Bert", .isGuest = true});
    const auto waiting = &CallbackToQvosdkHelper::GetWaitingList;
    EXPECT_THAT(Names(kAudience), ElementsAre("Anna"));
    EXPECT_THAT(Names(waiting), ElementsAre("Bert"));
    const uint32_t handle = Ask([](auto& detail) { return detail.confHandle; });
    // Both lists are empty and name nobody who has left. Anna and Bert can disappear only if the
    // library replaces its lists as a whole.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND, handle, 0,
                            tagCONFCTRL_S_AUDIENCE_LIST{});
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND, handle, 0, tagCONFCTRL_S_WAITING_LIST{});
    EXPECT_THAT(Names(kAudience), IsEmpty());
    EXPECT_THAT(Names(waiting), IsEmpty());
}

/// The servers report the kind of device only when it has changed.
TEST_F(WithParticipants, ParticipantInTheAudienceKeepsTheUserId) {
    EnterAsHost({.id = "123", .isWebinar = true});
    const auto userIdOf = [](int32_t deviceType) {
        sim::Settle();
        return OnLogic([=] {
            return ParticipantUserHelper::GetInstance().FindUserIdByNumberAndType("+99350", deviceType);
        });
    };
    // Anna and Bert share a number, so only the kind of device tells them apart: 0 for her, 99 for
    // him.
    world->Join(sim::Person{.name = "Anna", .number = "+99350"});
    const uint32_t anna = Find("Anna").userId;
    const sim::Person person{
        .name = "Bert", .role = sim::Role::Audience, .deviceType = 99, .number = "+99350"};
    sim::Participant bert = world->Join(person);
    const uint32_t userId = userIdOf(99);
    EXPECT_NE(userId, 0u);
    bert.RaiseHand();
    // The message about the raised hand does not name Bert's device. If the library took that for
    // kind 0, this search would find Bert and not Anna.
    EXPECT_EQ(userIdOf(0), anna);
    bert.Leave();
    world->Join(person);
    EXPECT_THAT(Names(kAudience), ElementsAre("Bert"));
    // The same number and kind of device lead to the same user id, even after Bert has left and
    // come back.
    EXPECT_EQ((*OnLogic(kAudience))[0].userId, userId);
}

/// Marks in sound and video name the user, so that a leaked recording can be traced. Here they still name a
/// user who was logged in before.
TEST_F(WithParticipants, MediaMarksNameTheUserInTheAudience) {
    uint64_t key = 98100009;
    // The value is set before the user enters, so that entering has to replace it.
    OkoSetGlobalCfg(CFG_DATA_GUARD_KEY1, &key, sizeof key);
    OkoSetGlobalInt32Cfg(CFG_DATA_GUARD_VIDEO, 1);
    Enter({.isWebinar = true});
    sim::Settle();
    const std::string number = copying::TextOf(world->User().Record().number).data();
    OkoGetGlobalCfg(CFG_DATA_GUARD_KEY1, &key, sizeof key);
    // The mark is the user's number, read as an integer.
    EXPECT_EQ(key, std::stoull(number));
}

/// Each array holds the list as it was at that moment, although participants have come and gone since.
TEST_F(WithParticipants, AudienceIsReportedToCAsAnArray) {
    // The callback is a plain function pointer, so its lambda cannot capture anything and needs a
    // static variable. That outlives the test and has to be cleared in case the test is repeated.
    static std::vector<std::vector<std::string>> lists;
    lists.clear();
    EnterAsHost({.id = "123", .isWebinar = true});
    application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    UIDispatcher::GetInstance().SetUiNotifyCallback(
        [](unsigned int id, int count, unsigned int, const void* data, unsigned int) {
            if (id != UIMSG_NOTIFY_AUDIENCELIST_UPDATE) return;
            // The names are copied during the call, so nothing here depends on how long the array
            // lives.
            const auto* people = static_cast<const tagQvoAudienceInfo*>(data);
            std::vector<std::string>& names = lists.emplace_back();
            for (int i = 0; i < count; ++i) names.push_back(people[i].name);
        });
    auto anna = world->Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
    auto bert = world->Join(sim::Person{.name = "Bert", .role = sim::Role::Audience});
    anna.Leave();
    bert.Leave();
    sim::Settle();
    // Removed before the check, so that later messages no longer reach this test's callback.
    UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr);
    EXPECT_THAT(
        lists, ElementsAre(ElementsAre("Anna"), ElementsAre("Anna", "Bert"), ElementsAre("Bert"), IsEmpty()));
}

/// An entry without changes leaves everything as it was. A value counts only if it is marked as changed.
TEST(SortAudienceMap, CopiesOnlyChangedValues) {
    SortAudienceMap audience;
    tagQvoAudienceInfo anna{};
    anna.userId = 1;
    anna.isMute = anna.speakable = 1;
    anna.listenChannel = anna.speakChannel = anna.originalLanguage = 3;
    strcpy(anna.name, "Anna");
    strcpy(anna.orderKey, "7");
    // The user id is still unknown to the map, so this call adds Anna.
    audience.Update({}, anna);

    // This value in a channel or language field means "no change", so the three fields stay 3.
    constexpr uint32_t kSameAsBefore = 37;
    tagCONFCTRL_S_AUDIENCE entry{};
    entry.listenChannel = entry.speakChannel = entry.originalLanguage = kSameAsBefore;
    // The new order key is not marked as changed, so "7" has to stay.
    strcpy(entry.orderKey, "8");
    const tagQvoAudienceInfo reported{.userId = 1};
    audience.Update(entry, reported);
    // Compares the whole structure, so a change to any field is noticed.
    EXPECT_EQ(memcmp(audience.Find(1), &anna, sizeof anna), 0);

    // Two marks are set now. isMute becomes 0 as reported, while speakable, also reported as 0 but
    // not marked, stays 1.
    entry.isMuteChanged = entry.orderKeyChanged = 1;
    entry.listenChannel = 5;
    // A name has no mark of its own. The empty one above left "Anna" in place, and this one
    // replaces it.
    strcpy(entry.name, "Ann");
    audience.Update(entry, reported);
    const tagQvoAudienceInfo& changed = *audience.Find(1);
    EXPECT_EQ(changed.isMute, 0u);
    EXPECT_EQ(changed.speakable, 1u);
    EXPECT_STREQ(changed.orderKey, "8");
    EXPECT_STREQ(changed.name, "Ann");
    EXPECT_EQ(changed.listenChannel, 5u);
    EXPECT_EQ(changed.speakChannel, 3u);
}

TEST_F(WithParticipants, UserInTheWaitingRoomSeesNoParticipants) {
    Enter({.id = "123", .hasWaitingRoom = false});
    auto host = world->Join(sim::Person{.name = "Host", .role = sim::Role::Host});
    // Makes sure that there was a list to empty.
    ASSERT_EQ(Names().size(), 2u);
    host.MoveToWaitingRoom(world->User());
    EXPECT_THAT(Names(), IsEmpty());
    EXPECT_THAT(Heard("OnJoinStatusChanged"), ElementsAre("OnJoinStatusChanged 4"));
    host.Rename("Hostess");  // a late message changes nothing
    EXPECT_THAT(Names(), IsEmpty());
}

}  // namespace
