// The pen and the brush with which the user draws, as the engine or the data conference gets them.

#include "join/joining_user.h"
#include "oko_conf_sdk/whiteboard.h"
#include "people/CurrentStay.h"

namespace {

using testing::_;
using testing::ElementsAre;

// Sets a pen and a brush while the user shares, and compares the last calls that carry them before
// and after a rejoin. Both ways of sharing are tried in turn, each in its own conference, because
// they use different operations and pass the values differently.
struct Pens : JoiningUser {
    std::vector<std::string> Arguments(const char* operation) const {
        const auto call = world.LastCall(operation);
        // A missing call gives an empty list, so the comparison fails with a readable message.
        return call ? call->args : std::vector<std::string>();
    }
};

/// After a rejoin, the library sets pen and brush again, because the user does not choose them again.
TEST_F(Pens, KeepColourAndWidthAfterARejoin) {
    const tagQvoPenInfo pen{{1, 2, 3, 4}};
    const tagQvoBrushInfo brush{{5, 6}};
    for (const bool sharesOverEngine : {false, true}) {
        const sim::Conference conf = world.AddConference({.sharesOverEngine = sharesOverEngine});
        EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        Outcomes();
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_EQ(qvo_conf_data_set_pen(&pen), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_data_set_brush(&brush), SDKERR_SUCCESS);
        for (const bool isJoinedAgain : {false, true}) {
            if (isJoinedAgain) {
                // Only calls made because of the rejoin may count in the second round.
                world.ClearCalls();
                OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
                for (int second = 0; second < 5; ++second) OutcomesAfter(std::chrono::seconds(1));
            }
            if (sharesOverEngine) {
                // All values differ, so a mix-up would show: the pen {1, 2, 3, 4} arrives as 2, 3,
                // 1, 4 and the brush {5, 6} as 6, 5.
                EXPECT_THAT(Arguments("setAnnotationPen"), ElementsAre("2", "3", "1", "4"));
                EXPECT_THAT(Arguments("setAuxAnnoBrush"), ElementsAre("6", "5"));
                continue;
            }
            // Stops the test here if there was no call, because the next check dereferences it.
            ASSERT_FALSE(Arguments("oko_conf_annotation_set_pen").empty());
            EXPECT_THAT(world.LastCall("oko_conf_annotation_set_pen")->As<tagOkoAnnoPen>().values,
                        ElementsAre(1, 2, 3, 4));
            EXPECT_THAT(Arguments("oko_conf_annotation_set_brush"), ElementsAre(_, _, "5", "6"));
        }
        qvo_conf_leave_conf();
        Outcomes();
    }
}

}  // namespace
