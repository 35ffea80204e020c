// Two connections with the same name: a participant who rejoins after a break, who has joined with two
// computers, or who pretends to be another one. Each connection in a conference must be in its list.

#include "join/joining_user.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

struct Place {
    const char* name;
    sim::MediaEngine engine;
    bool isInAudience;
};

class TwoConnections : public JoiningUser, public testing::WithParamInterface<Place> {
protected:
    TwoConnections() : JoiningUser(true) {
        EXPECT_EQ(Join("1", "host"), 0);
        Outcomes();
    }

    struct Listed {
        std::string name;
        uint32_t userId;
        bool operator==(const Listed&) const = default;
    };
    /// The other participants, as the application sees them.
    std::vector<Listed> List() {
        sim::Settle();
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> list;
        auto* state = qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
        GetParam().isInAudience ? state->GetAudienceList(&list) : state->GetAttendeeList(&list);
        std::vector<Listed> listed;
        for (uint32_t i = 0; i < list.size(); ++i) {
            QVOSDK::tagAttendeeInfo participant{};
            list.get(i, &participant);
            if (!participant.isSelf && participant.state == 0)
                listed.push_back({participant.name, participant.userId});
        }
        std::ranges::sort(listed, {}, &Listed::userId);
        return listed;
    }
    std::vector<Listed> ListAfter(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            sim::Settle();
            sim::Clock::Advance(1s);
        }
        return List();
    }

    sim::Participant Connect(bool isGuest = false) {
        const auto role = GetParam().isInAudience ? sim::Role::Audience : sim::Role::Attendee;
        return conf.Join(
            sim::Person{.name = "Mallory", .role = role, .isGuest = isGuest, .number = "+99350"});
    }

    sim::Conference conf = world.AddConference({.id = "1",
                                                .hostPassword = "host",
                                                .engine = GetParam().engine,
                                                .isWebinar = GetParam().isInAudience});
};
INSTANTIATE_TEST_SUITE_P(, TwoConnections,
                         testing::Values(Place{"Nmx", sim::MediaEngine::Nmx, false},
                                         Place{"Rtc", sim::MediaEngine::Rtc, false},
                                         Place{"AudienceOfNmx", sim::MediaEngine::Nmx, true},
                                         Place{"AudienceOfRtc", sim::MediaEngine::Rtc, true}),
                         [](const auto& place) { return place.param.name; });

TEST_P(TwoConnections, AreBothListedAndCanBothBeRemoved) {
    const sim::Participant first = Connect();
    const std::vector<Listed> before = List();
    const sim::Participant second = Connect();
    EXPECT_EQ(List(), before);  // it may be a rejoin
    const std::vector<Listed> both = ListAfter(15s);
    ASSERT_THAT(both, SizeIs(2));
    EXPECT_EQ(both[0], before[0]);  // the later one keeps the userId, because the earlier one may be dead
    EXPECT_EQ(qvo_conf_remove_attendee(both[0].userId), 0);
    sim::Settle();
    EXPECT_TRUE(first.IsPresent());
    EXPECT_FALSE(second.IsPresent());
    EXPECT_THAT(List(), ElementsAre(both[1]));
    EXPECT_EQ(qvo_conf_remove_attendee(both[1].userId), 0);
    EXPECT_THAT(List(), IsEmpty());
    EXPECT_FALSE(first.IsPresent());
}

TEST_P(TwoConnections, CanBothBeRemovedWhileOnlyOneIsListed) {
    const sim::Participant first = Connect();
    const sim::Participant second = Connect();
    for (int i = 0; i < 2; ++i) {
        const std::vector<Listed> listed = List();
        ASSERT_THAT(listed, SizeIs(1));
        EXPECT_EQ(qvo_conf_remove_attendee(listed[0].userId), 0);
    }
    EXPECT_THAT(ListAfter(15s), IsEmpty());
    EXPECT_FALSE(first.IsPresent());
    EXPECT_FALSE(second.IsPresent());
}

/// Either connection may end: the earlier one, because the participant has rejoined, or the later one,
/// because the second computer leaves.
TEST_P(TwoConnections, KeepTheirUserIdWhenOneEnds) {
    for (const bool isRejoin : {true, false}) {
        sim::Participant first = Connect();
        const std::vector<Listed> before = List();
        ASSERT_THAT(before, SizeIs(1));
        sim::Participant second = Connect();
        ListAfter(5s);
        (isRejoin ? first : second).Leave();
        EXPECT_EQ(List(), before) << isRejoin;
        EXPECT_EQ(ListAfter(15s), before) << isRejoin;
        EXPECT_EQ(qvo_conf_remove_attendee(before[0].userId), 0);
        sim::Settle();
        EXPECT_FALSE((isRejoin ? second : first).IsPresent());
        EXPECT_THAT(List(), IsEmpty());
    }
}

/// A script may join many times. No connection may hide an earlier one.
TEST_P(TwoConnections, DoNotHideFurtherConnections) {
    std::vector<sim::Participant> connections;
    for (int i = 0; i < 12; ++i) {
        connections.push_back(Connect());
        ListAfter(3s);
    }
    EXPECT_THAT(ListAfter(15s), SizeIs(12));
}

/// A host changes the role of the earlier connection before the library lists both.
TEST_P(TwoConnections, AreListedOnceEachAfterAChangeOfRole) {
    sim::Participant first = Connect();
    Connect();
    sim::Settle();
    conf.User().SwitchRole(first, GetParam().isInAudience ? sim::Role::Attendee : sim::Role::Audience);
    EXPECT_THAT(ListAfter(15s), SizeIs(1));
    first.Leave();
    EXPECT_THAT(List(), SizeIs(1));
}

/// While one connection is listed for both, the servers report a new name and a raised hand of the earlier
/// one. These belong to the earlier one only.
TEST_P(TwoConnections, HaveTheirOwnNamesAndHands) {
    sim::Participant first = Connect();
    const std::vector<Listed> before = List();
    Connect();
    sim::Settle();
    first.Rename("Oscar");
    first.RaiseHand();
    EXPECT_EQ(List(), before);
    const std::vector<Listed> both = ListAfter(15s);
    ASSERT_THAT(both, SizeIs(2));
    EXPECT_EQ(both[0], before[0]);
    EXPECT_EQ(both[1].name, "Oscar");
    const auto hands = qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetConfHandpupInfo();
    EXPECT_STREQ(hands.handupName, "Oscar");
}

/// The guest has the name, the number and the kind of device of another participant, but not the account.
TEST_P(TwoConnections, AreTwoParticipantsIfOneIsAGuest) {
    const sim::Participant mallory = Connect();
    const std::vector<Listed> before = List();
    const sim::Participant guest = Connect(true);
    const std::vector<Listed> both = List();
    ASSERT_THAT(both, SizeIs(2));
    EXPECT_EQ(both[0], before[0]);
    if (GetParam().isInAudience) return;
    EXPECT_EQ(qvo_conf_set_cohost_right(before[0].userId, 1), 0);
    sim::Settle();
    EXPECT_TRUE(mallory.Record().isCohost);
    EXPECT_FALSE(guest.Record().isCohost);
}

}  // namespace
