// The connection breaks, and no media server can be reached for a while, although conference control works.

#include "conffactory/broken_meeting.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Makes a fixed set of relays unreachable in the simulated world, then breaks the connection,
// moves the user or orders another media room, and checks what the application hears as time
// passes. Some tests make the relays reachable again to see the user get in, others let the
// conference end first.
class UnreachableMedia : public BrokenMeeting {
protected:
    // Runs before the base class is torn down, so that teardown finds the relays reachable even
    // after a test that never restored them.
    ~UnreachableMedia() override { SetReachable(true); }

    void SetReachable(bool isReachable) {
        for (const char* relay : {"relay1.qvo.example", "192.0.2.21", "192.0.2.22", "relay2.qvo.example",
                                  "192.0.2.31", "192.0.2.32"})
            world.SetReachable(relay, isReachable);
    }
    void LoseMedia() {
        // The relays must be gone before the break, or the first rejoin could succeed at once.
        SetReachable(false);
        BreakConnection();
        // This also takes the first report out, so later checks see only what follows it.
        EXPECT_THAT(Outcomes(), ElementsAre(kReconnecting));
    }
};

TEST_F(UnreachableMedia, LeavesTimeForTheNetworkToHeal) {
    LoseMedia();
    EXPECT_THAT(OutcomesWithin(20s), IsEmpty());
    SetReachable(true);
    EXPECT_THAT(OutcomesWithin(7s), ElementsAre(kReconnected, "OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_FALSE(IsMuted());
}

TEST_F(UnreachableMedia, EndsTheConferenceOnlyAfterALongTime) {
    LoseMedia();
    // Each also accepts an empty list, so silence passes here, but an early end does not.
    EXPECT_THAT(OutcomesWithin(99s), Each(kReconnecting));
    // The 99 seconds already waited count, so both waits together last kLongestRejoin.
    const std::vector<std::string> last = OutcomesWithin(kLongestRejoin - 99s);
    ASSERT_FALSE(last.empty());
    EXPECT_EQ(last.back(), "OnConfEndedNotify " + std::to_string(SDKERR_MEDIA_UNREACHABLE));
}

TEST_F(UnreachableMedia, LetsTheUserLeaveBetweenTwoAttempts) {
    LoseMedia();
    OutcomesWithin(10s);
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_LEFT_BY_SELF)));
    SetReachable(true);
    const sim::Conference next = world.AddConference({.id = "456"});
    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    // The exact match also proves that no late attempt for the old conference reports anything.
    EXPECT_THAT(OutcomesWithin(60s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(next.User().IsPresent());
    EXPECT_FALSE(conf->User().IsPresent());
}

TEST_F(UnreachableMedia, TellsTheEndOfAConferenceBetweenTwoAttempts) {
    LoseMedia();
    OutcomesWithin(10s);
    conf->End();
    SetReachable(true);
    EXPECT_THAT(OutcomesWithin(60s), Contains("OnConfEndedNotify 0"));
}

TEST_F(UnreachableMedia, DoesNotPutOutAUserWhoIsLetIn) {
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    SetReachable(false);
    anna->LetIn(conf->User());
    EXPECT_THAT(OutcomesWithin(10s), IsEmpty());
    SetReachable(true);
    EXPECT_THAT(OutcomesWithin(10s), ElementsAre("OnJoinConfSuccess"));
    EXPECT_TRUE(conf->User().IsPresent());
}

/// The servers order another media room. The application is told at once that the user is out of the old one.
TEST_F(UnreachableMedia, LeavesTimeAlsoWhenOnlyTheMediaRoomIsLost) {
    // Without BreakConnection, only the order to change rooms starts the reconnecting.
    SetReachable(false);
    conf->RejoinMedia(1);
    EXPECT_THAT(OutcomesWithin(40s), ElementsAre(kReconnecting, kReconnecting));
    SetReachable(true);
    EXPECT_THAT(OutcomesWithin(45s), ElementsAre(kReconnected, "OnJoinConfSuccess"));
}

}  // namespace
