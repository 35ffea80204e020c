// A host shows participants to all, in random order. The application must be told which participant it is.

#include <random>

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "sim/confctrl.h"
#include "support/stories.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using namespace std::chrono_literals;
using qvoconflogic::CallbackToQvosdkHelper;
using Record = tagCONFCTRL_S_PARTICIPANT;
using sim::Participant;

// Plays random stories in one conference and compares what the application was told with what the
// servers hold. The parameter is the seed, so a failing story can be repeated, and m_story lists
// its steps for the message.
class Shown : public JoiningUser, public testing::WithParamInterface<int> {
protected:
    // Gives an index from 0 to count - 1. The count must not be 0, since count - 1 would wrap
    // round to the largest size_t.
    size_t Any(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(m_random); }

    /// The servers show this participant to all, or none.
    void Elect(uint32_t Record::*field, const Participant* elected) {
        for (Participant& one : m_conf.Participants()) {
            const uint32_t isElected = elected && elected->Handle() == one.Handle();
            // Only records that differ are set, so nobody else causes an update. They change one
            // after the other: if the new one comes earlier in the list than the old one, both are
            // marked for a moment.
            if (one.Record().*field != isElected) one.Set(field, isElected);
        }
    }
    uint32_t Elected(uint32_t Record::*field) const {
        for (const Participant& one : m_conf.Participants()) {
            // A participant who has left may still carry the mark in the record, so presence is
            // checked first.
            if (!one.IsPresent() || !(one.Record().*field)) continue;
            return OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(one.Id()); });
        }
        // 0 stands for nobody, as in the user ids that the application is told.
        return 0;
    }

    // Does one random thing with one random participant who is present. The user never leaves, so
    // there is always somebody to pick. New names come from the number of those present and may
    // repeat: with three present P3 joins, and if another then leaves, the next is P3 again.
    void Act() {
        std::vector<Participant> people = m_conf.Participants();
        std::erase_if(people, [](const Participant& one) { return !one.IsPresent(); });
        Participant one = people[Any(people.size())];
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"join", [&] { m_conf.Join("P" + std::to_string(people.size())); }},
            {"leave",
             [&] {
                 if (one.Handle() != m_conf.User().Handle()) one.Leave();
             }},
            {"broadcast", [&] { Elect(&Record::isBroadcasted, &one); }},
            {"end the broadcast", [&] { Elect(&Record::isBroadcasted, nullptr); }},
            {"call", [&] { Elect(&Record::isRollCall, &one); }},
            {"end the roll call", [&] { Elect(&Record::isRollCall, nullptr); }},
            {"lock",
             [&] {
                 m_conf.LockView();
                 m_isLocked = true;
             }},
            {"unlock",
             [&] {
                 m_conf.UnlockView();
                 m_isLocked = false;
             }},
            {"the connection breaks", [&] { world.BreakSignalling(); }},
        };
        const auto& [text, act] = actions[Any(std::size(actions))];
        // The inner brackets make a std::string first; without them, text + ' ' would move the
        // pointer. The step is noted before it runs, so that the story contains it in whatever
        // follows.
        m_story += text + (' ' + one.Name()) + '\n';
        act();
    }

    std::mt19937 m_random{static_cast<uint32_t>(GetParam())};
    std::string m_story;
    // What the test itself has done to the view, to compare the reported mode with.
    bool m_isLocked = false;
    sim::Conference m_conf = world.AddConference();
};

TEST_P(Shown, ParticipantsAreReported) {
    Join(m_conf.Id());
    sim::Settle();
    for (int step = 0; step < 60; ++step) {
        // Any(3) gives 0, 1 or 2, so three, two or one things happen before the next check. They
        // may fall into a broken connection, which is healed only afterwards; the user then learns
        // of them together.
        for (size_t i = Any(3); i < 3; ++i) Act();
        world.HealSignalling();
        sim::Settle();
        // Work that waits for a timer gets a second to run, and is settled before the comparison.
        sim::Clock::Advance(1s);
        sim::Settle();

        const auto broadcast = application.Last<QVOSDK::tagBroadcastInfo>().userId;
        const auto called = application.Last<QVOSDK::tagRollCallInfo>().userId;
        const uint32_t toBroadcast = Elected(&Record::isBroadcasted);
        const uint32_t toCall = Elected(&Record::isRollCall);
        // When the servers show both, the application need not have been told both. With 7
        // broadcast and 9 called, being told just of 9 passes: the broadcast is 0, but called is
        // set. Being told of neither fails, and so does a wrong id beside the other one.
        const bool isOneOfBoth = toBroadcast && toCall && !(broadcast && called);
        ASSERT_TRUE(broadcast == toBroadcast || (isOneOfBoth && called)) << m_story;
        ASSERT_TRUE(called == toCall || (isOneOfBoth && broadcast)) << m_story;
        // A lock hides the rest, and a broadcast goes before a roll call. The mode is compared
        // with what was told, not with the servers' marks, as only one of the two may have been
        // told.
        ASSERT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), m_isLocked  ? QVOSDK::CONF_MODE_LOCKED
                                                                     : broadcast ? QVOSDK::CONF_MODE_BROADCAST
                                                                     : called    ? QVOSDK::CONF_MODE_ROLL_CALL
                                                                                 : QVOSDK::CONF_MODE_FREE)
            << m_story;
        m_story += "--\n";
    }
}

INSTANTIATE_TEST_SUITE_P(, Shown, StorySeeds(4));

/// The first list has both, and does not tell which is newer.
TEST_F(JoiningUser, BroadcastIsShownToWhoJoinsDuringARollCall) {
    sim::Conference conf = world.AddConference();
    sim::Participant anna = conf.Join("Anna"), bert = conf.Join("Bert");
    // Both marks are set before the user joins, so they arrive together.
    anna.Set(&Record::isRollCall, 1);
    bert.Set(&Record::isBroadcasted, 1);
    Join(conf.Id());
    sim::Settle();
    EXPECT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), QVOSDK::CONF_MODE_BROADCAST);
    EXPECT_EQ(OnLogic([] { return CallbackToQvosdkHelper::GetConfBroadcastInfo().userId; }),
              OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(bert.Id()); }));
}

/// The first list after a break has both as well, but the user was there when they began.
TEST_F(JoiningUser, SameParticipantIsShownAfterABreak) {
    using Changes = std::vector<uint32_t Record::*>;
    // The changes in before are seen by the user one at a time, those in during happen while the
    // user is cut off. The wanted mode is that of the change which began last. In the third case
    // the broadcast is known and the roll call is new in the list, so the roll call wins.
    const struct {
        Changes before, during;
        uint32_t mode;
    } cases[] = {
        {{&Record::isBroadcasted, &Record::isRollCall}, {}, QVOSDK::CONF_MODE_ROLL_CALL},
        {{&Record::isRollCall, &Record::isBroadcasted}, {}, QVOSDK::CONF_MODE_BROADCAST},
        {{&Record::isBroadcasted}, {&Record::isRollCall}, QVOSDK::CONF_MODE_ROLL_CALL},
        {{&Record::isRollCall}, {&Record::isBroadcasted}, QVOSDK::CONF_MODE_BROADCAST},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(&row - cases);
        const auto& [before, during, mode] = row;
        sim::Conference conf = world.AddConference();
        sim::Participant anna = conf.Join("Anna"), bert = conf.Join("Bert");
        const auto begin = [&](const Changes& changes) {
            for (const auto change : changes) {
                (change == &Record::isRollCall ? anna : bert).Set(change, 1);
                // The pause lets each change arrive by itself; otherwise the user could not tell
                // their order.
                OutcomesAfter(1s);
            }
        };
        Join(conf.Id());
        OutcomesAfter(1s);
        begin(before);
        // Must come before the rejoin that it delays. The answer takes five seconds and the change
        // during the break only one, so the change is sure to fall into the break.
        world.DelayNext("join_conf", 5s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        begin(during);
        OutcomesAfter(5s);
        EXPECT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), mode);

        world.DelayNext("report_joinconf", 1s);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        // The report of joining is held back for a second, so this update without participants
        // arrives first. It must not wipe out what the user knows of the order in which both
        // began.
        const tagCONFCTRL_S_CONF_STATUS changes{.updateType = 1};
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, ConfHandle(), 0, changes);
        OutcomesAfter(5s);
        EXPECT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), mode)
            << "after a second break, whose first list has no participants";
        // The rows share one world, so the user has to be out of this conference before the next
        // row joins another.
        qvo_conf_leave_conf();
        OutcomesAfter(5s);
    }
}

}  // namespace
