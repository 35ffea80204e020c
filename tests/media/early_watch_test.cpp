#include "media/in_meeting.h"
#include "support/engines.h"

namespace {

/// The application may name the videos before the user is inside. The second engine accepts no shares in this
/// list.
TEST_P(InMeeting, ShowsTheSpeakerIfTheListWithAShareCameBeforeTheJoin) {
    using namespace std::chrono_literals;
    qvo_conf_leave_conf();
    Outcomes();
    anna.Unmute();
    anna.Speak();
    world.DelayNext("join_conf", 2s);
    Join("123");
    sim::Settle();
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
    QVOSDK::tagGeneralWatchItemParam speaker{.watchType = QVOSDK::WATCH_SPEAKER,
                                             .resolutionLevel = QVO_WATCH_360P};
    speaker.render = 101;
    items.push_back(&speaker);
    QVOSDK::tagGeneralWatchItemParam share{.watchType = QVOSDK::WATCH_AUX_SHARE};
    share.render = 102;
    items.push_back(&share);
    EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
    Wait(10s);
    Wait(1s);
    EXPECT_FALSE(pictures.empty());
}

}  // namespace
