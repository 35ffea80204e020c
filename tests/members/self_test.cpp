// What the list of participants says about the user, and which raised hand is shown.

#include "devicemgr/mock_policy.h"
#include "members/in_conference_with_participants.h"
#include "oko_cfg.h"
#include "util/Config.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(WithParticipants, ChangesOfTheUserAreReported) {
    Enter({.id = "123"});
    auto user = world->User();
    user.Rename("Ulla");
    EXPECT_THAT(Heard("OnSelfName"), ElementsAre("OnSelfNameChanged {}"));
    EXPECT_STREQ(application.Last<QVOSDK::tagNameInfo>().name, "Ulla");
    user.RaiseHand();
    EXPECT_THAT(Heard("OnSelfHandup"), ElementsAre("OnSelfHandupChanged 1"));
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isSharing, 1);
    EXPECT_THAT(Heard("OnSelfShareState"), ElementsAre("OnSelfShareStateChanged 1"));
    // The same value again brings a new record of the user but no change, so nothing may be
    // reported.
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isSharing, 1);
    EXPECT_THAT(Heard("OnSelf"), IsEmpty());
}

TEST_F(WithParticipants, OnlyHostsSeeTheWaitingRoom) {
    EnterAsHost({.id = "123", .hasWaitingRoom = true});
    const auto waiting = &CallbackToQvosdkHelper::GetWaitingList;
    auto anna = world->Join(sim::Person{.name = "Anna", .isGuest = true});
    world->Join(sim::Person{.name = "Bert", .isGuest = true});
    EXPECT_THAT(Names(waiting), ElementsAre("Anna", "Bert"));
    OnLogic([&] {
        QVOSDK::tagAttendeeInfo found{};
        const uint32_t userId = (*waiting())[0].userId;
        // A participant who is still waiting can already be looked up by user id.
        EXPECT_EQ(CallbackToQvosdkHelper::GetAttendeeByUserId(userId, &found), SDKERR_SUCCESS);
        EXPECT_STREQ(found.name, "Anna");
    });
    world->User().LetIn(anna);
    EXPECT_THAT(Names(waiting), ElementsAre("Bert"));
    EXPECT_THAT(Names(), ElementsAre("User", "Anna"));

    world->User().MakeHost(anna);
    // Bert still waits, but the user is no longer a host, so the list is emptied here. Becoming
    // co-host is enough to see him again.
    EXPECT_THAT(Names(waiting), IsEmpty());
    oko_confctrl_set_cohost(anna.Handle(), world->User().Id().c_str(), 1);
    EXPECT_THAT(Names(waiting), ElementsAre("Bert"));
}

TEST_F(WithParticipants, HostSeesTheWaitingRoomAfterARefusedRequest) {
    EnterAsHost({.id = "123", .hasWaitingRoom = true});
    const auto waiting = &CallbackToQvosdkHelper::GetWaitingList;
    auto anna = world->Join(sim::Person{.name = "Anna", .isGuest = true});
    world->Join(sim::Person{.name = "Bert", .isGuest = true});
    world->User().LetIn(anna);
    world->User().MakeHost(anna);
    EXPECT_THAT(Names(waiting), IsEmpty());
    // Two ways to get the waiting room back: as co-host, and as host. The second first takes away
    // the co-host role left by the first round and checks that the list is empty again, so the
    // order of the two matters.
    const std::function<void()> kRoles[] = {
        [&] { oko_confctrl_set_cohost(anna.Handle(), world->User().Id().c_str(), 1); },
        [&] {
            oko_confctrl_set_cohost(anna.Handle(), world->User().Id().c_str(), 0);
            EXPECT_THAT(Names(waiting), IsEmpty());
            anna.MakeHost(world->User());
        }};
    for (const auto& become : kRoles) {
        // The refusals are set up before the change of role, because that change is what makes the
        // library ask for the waiting room. The list then stays empty until other news of a
        // participant, here a raised hand, leads to a new attempt.
        for (int i = 0; i < 2; ++i) sim::World::Get().RefuseNext("subscribe_by_msg", 7);
        become();
        EXPECT_THAT(Names(waiting), IsEmpty());
        anna.RaiseHand();
        EXPECT_THAT(Names(waiting), ElementsAre("Bert"));
    }
}

TEST_F(WithParticipants, HostCanRemoveParticipantsFromTheWaitingRoom) {
    EnterAsHost({.id = "123", .hasWaitingRoom = true});
    for (const char* name : {"Anna", "Bert", "Cem"}) world->Join(sim::Person{.name = name, .isGuest = true});
    const auto waiting = &CallbackToQvosdkHelper::GetWaitingList;
    ASSERT_EQ(Names(waiting).size(), 3u);
    // With isAll 0 the user id picks one participant, and an unknown one such as 12345 is an
    // invalid argument. With isAll 1 the id is not looked at, so 0 will do.
    const auto remove = [&](uint32_t userId, uint32_t isAll) {
        return OnLogic([=, this] { return conf->GetConfMemMgr()->RemoveWaitingAttendee(userId, isAll); });
    };
    EXPECT_EQ(remove(12345, 0), tagSDKERR{SDKERR_INVALID_ARGUMENT});
    EXPECT_EQ(remove((*OnLogic(waiting))[1].userId, 0), 0u);
    EXPECT_THAT(Names(waiting), ElementsAre("Anna", "Cem"));
    EXPECT_EQ(remove(0, 1), 0u);
    EXPECT_THAT(Names(waiting), IsEmpty());
}

TEST_F(WithParticipants, WaitingParticipantsMayHaveTheSameNumber) {
    EnterAsHost({.id = "123", .hasWaitingRoom = true});
    for (const char* name : {"Anna", "Bert"})
        world->Join(sim::Person{.name = name, .isGuest = true, .number = "+99350"});
    // Both have the number +99350 and must still be two entries, so a number cannot serve as the
    // key of a waiting participant.
    EXPECT_THAT(Names(&CallbackToQvosdkHelper::GetWaitingList), ElementsAre("Anna", "Bert"));
}

TEST_F(WithParticipants, PauseEndsForAUserWhoJoinedDuringIt) {
    Enter({.id = "123", .isWebinar = true});
    Do([&] {
        // The role and the pause are put in on this side; the simulated servers know of neither.
        // That is why the next list of participants can end the pause.
        conf->GetConfDetail().confStatus.confRole = 2;
        CallbackToQvosdkHelper::HandleIsPause(1);
    });
    EXPECT_THAT(Heard("OnConfIsPaused"), ElementsAre("OnConfIsPausedChanged 1"));
    world->Join("Anna");  // brings a list of participants
    EXPECT_THAT(Heard("OnConfIsPaused"), ElementsAre("OnConfIsPausedChanged 0"));
}

// ---- Microphones ----

/// The servers have a state of the user's microphone, and the library has one. A new state of the servers may
/// close the microphone, but never opens it.
TEST_F(WithParticipants, ServersCanCloseTheMicrophoneButNotOpenIt) {
    // The device manager is a single instance that outlives the test, so the last line has to
    // remove what is installed here. Keep to EXPECT in between: a failing ASSERT would return
    // early and skip the removal.
    DeviceManagerPeer::Install();
    DeviceManager& devices = DeviceManager::GetInstance();
    Enter({.id = "123"});
    const auto isMutedThere = [&] { return world->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute); };
    Do([&] {
        // The starting point is an open microphone with no check pending, so that what follows
        // depends on the servers' state alone.
        conf->GetConfDetail().muteSelfCheckPending = 0;
        devices.m_micDetail.status = kDeviceOpen;
    });
    world->User().Unmute();
    sim::Settle();
    EXPECT_TRUE(devices.m_micDetail.IsOpen());

    world->User().Mute();  // muted by the servers
    sim::Settle();
    EXPECT_FALSE(devices.m_micDetail.IsOpen());

    world->User().Unmute();  // but the microphone is closed here
    sim::Settle();
    EXPECT_FALSE(devices.m_micDetail.IsOpen());
    // The disagreement is settled in favour of the closed microphone: the servers are told to mute
    // the user again, instead of showing an open microphone that sends nothing.
    EXPECT_TRUE(isMutedThere());

    Do([&] { devices.m_micDetail.status = kDeviceOpen; });  // opened here, while the servers' state is old
    // The raised hand brings a record that still says muted. Only a change to muted closes the
    // microphone; if the old state did so too, the user could not keep open what was just opened.
    world->User().RaiseHand();
    sim::Settle();
    EXPECT_TRUE(devices.m_micDetail.IsOpen());
    Do([] { DeviceManagerPeer::Remove(); });
}

/// Marks in sound and video name the user, so that a leaked recording can be traced. They must not name a
/// user who was there before.
TEST_F(WithParticipants, MediaMarkOfAUserWithoutNumberIsEmpty) {
    OkoSetGlobalInt32Cfg(CFG_DATA_GUARD_AUDIO, 1);
    Enter({.id = "123"});
    // The key is made of the digits alone, without plus sign and space: "+98 100001" gives
    // 98100001. The second round runs with the key of the first still set, so it shows that the
    // old key is replaced and not just left alone.
    for (const auto& [number, wanted] : {std::pair{"+98 100001", 98100001u}, {"", 0u}}) {
        world->User().Set(&tagCONFCTRL_S_PARTICIPANT::number, number);
        sim::Settle();
        // 1 is neither of the wanted values, so a read that fills in nothing cannot pass for the
        // 0.
        uint64_t key = 1;
        OkoGetGlobalCfg(CFG_DATA_GUARD_KEY1, &key, sizeof key);
        EXPECT_EQ(key, wanted);
    }
}

// ---- Raised hands ----

TEST_F(WithParticipants, FirstRaisedHandIsNamedUntilItIsLowered) {
    Enter({.id = "123"});
    auto bert = world->Join("Bert");
    auto anna = world->Join("Anna");
    const auto shown = [&] {
        // Name and count are copied in one go, so that they belong to the same state of the
        // conference.
        return Ask([](const ConfInfoRecord& detail) {
            return std::pair(std::string(detail.confStatus.handupName), detail.confStatus.handsupCount);
        });
    };
    bert.RaiseHand();
    anna.RaiseHand();
    // The order of raising counts, not that of the names: Bert was first, so he is shown although
    // Anna's hand is up too.
    EXPECT_EQ(shown(), std::pair(std::string("Bert"), 2u));
    bert.Rename("Berta");
    EXPECT_EQ(shown(), std::pair(std::string("Berta"), 2u));
    // Leaving has to count as lowering the hand. Otherwise Berta would stay on show and the count
    // at 2.
    bert.Leave();
    EXPECT_EQ(shown(), std::pair(std::string("Anna"), 1u));
    anna.LowerHand();
    EXPECT_EQ(shown(), std::pair(std::string(), 0u));
}

}  // namespace
