// The pen and the brush with which the user draws, as whoever carries the shares gets them.

#include "join/joining_user.h"
#include "oko_conf_sdk/whiteboard.h"

namespace {

using testing::ElementsAre;

using Pens = JoiningUser;

TEST_F(Pens, KeepTheirColourAndWidth) {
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
        qvo_conf_leave_conf();
        Outcomes();
    }
    EXPECT_THAT(world.LastCall("oko_conf_annotation_set_pen")->As<tagOkoAnnoPen>().values,
                ElementsAre(1, 2, 3, 4));
    const std::vector<std::string> brushed = world.LastCall("oko_conf_annotation_set_brush")->args;
    EXPECT_THAT(std::vector(brushed.end() - 2, brushed.end()), ElementsAre("5", "6"));
    EXPECT_THAT(world.LastCall("setAnnotationPen")->args, ElementsAre("2", "3", "1", "4"));
    EXPECT_THAT(world.LastCall("setAuxAnnoBrush")->args, ElementsAre("6", "5"));
}

}  // namespace
