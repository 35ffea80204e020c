/*
 * Checks how a white board share, begun by the user or by somebody else, passes from the qvo
 * functions to the engine and back to the application. Asked returns the requests that were made
 * since it was last read, and Told the notifications; reading empties them, so each expectation
 * covers one step only. Lost answers, a clock moved by hand and broken signalling provide the
 * cases in which something comes late or not at all.
 */
#include "sharing_user.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;

class WhiteBoard : public SharingUser {
protected:
    void Start() { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }
    // Reads both lists only to empty them, so that the next expectations see nothing of the start.
    void StartAndGo() {
        Start();
        Told();
        Asked();
    }
    bool IsSharing() {
        return Share([](auto& share) { return share.IsInSharing(); });
    }
};

TEST_F(WhiteBoard, OfTheUserBeginsAndEnds) {
    Start();
    EXPECT_THAT(Asked(), ElementsAre("startWbShareAux",
                                     "startIndependentAnnotation " + conf->User().RtcUserId(), "call 46"));
    const auto size = DataOf<SRTCWbShareParam>("startWbShareAux");
    EXPECT_EQ(size.width, 800u);
    EXPECT_EQ(size.height, 600u);
    EXPECT_THAT(Told(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
    EXPECT_TRUE(IsSharing());
    EXPECT_TRUE(Share([](auto& share) { return share.IsInWbSharing(); }));

    // The page is told once more.
    WbBoardInfo page{};
    // The ids come from the board that the application was told of last, so this message repeats a
    // known page and must not cause a second notification.
    page.docId = application.Last<QVOSDK::tagWhiteBoardInfo>().docId;
    page.pageId = application.Last<QVOSDK::tagWhiteBoardInfo>().pageId;
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
    EXPECT_THAT(Told(), IsEmpty());

    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(Asked(), IsSupersetOf({"stopWbShareAux", "call 52"}));
    EXPECT_THAT(Told(), ElementsAre(Text("OnUserAnnoStatusNotify", SelfId(), 0), "OnStopWhiteBoardNotify 1"));
    EXPECT_FALSE(IsSharing());
}

TEST_F(WhiteBoard, IsGivenUpWhenTheEngineDoesNotAnswer) {
    // The request reaches the engine, but its answer is lost. Only the clock can end the wait, so
    // nothing is told before it moves.
    world.LoseNext("startWbShareAux");
    Start();
    EXPECT_THAT(Told(), IsEmpty());
    sim::Clock::Advance(10s);
    // 4294967295 is -1 in an unsigned 32-bit number. The share is also stopped at the engine,
    // which may have begun it.
    EXPECT_THAT(Told(), ElementsAre(StartsWith("OnStartWhiteBoardNotify 4294967295")));
    EXPECT_THAT(Asked(), Contains("stopWbShareAux"));
}

TEST_F(WhiteBoard, MakesWayForAScreenAndComesAfterIt) {
    const auto expectOrder = [this](const std::string& first, const std::string& then) {
        const std::vector<std::string> asked = Asked();
        // Both requests must be present before their places are compared: a missing second one
        // would be found at the end of the list and would pass as the later one.
        EXPECT_THAT(asked, IsSupersetOf({first, then}));
        EXPECT_LT(std::ranges::find(asked, first), std::ranges::find(asked, then));
    };
    StartAndGo();
    StartScreen();
    expectOrder("stopWbShareAux", "startScreenShareAux");
    EXPECT_TRUE(Share([](auto& share) { return share.IsInSendScreenShare() && !share.IsInWbSharing(); }));
    Start();
    expectOrder("stopScreenShareAux", "startWbShareAux");
    EXPECT_TRUE(Share([](auto& share) { return !share.IsInSendScreenShare() && share.IsInWbSharing(); }));
}

TEST_F(WhiteBoard, OfSomebodyElseIsShownAndWatched) {
    sim::StartAuxWhiteBoard(*anna);
    EXPECT_THAT(Told(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
    EXPECT_EQ(application.Last<QVOSDK::tagWhiteBoardInfo>().shareUserId, AnnaId());
    // Nobody watches the board yet, so new drawing data is not passed on. The same message is told
    // below, once the board is watched.
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY);
    EXPECT_THAT(Told(), IsEmpty());

    Asked();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    EXPECT_THAT(Asked(), ElementsAre("call 55", "call 56", "setupAllRemoteAux " + anna->RtcUserId()));
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY);
    EXPECT_THAT(Told(), ElementsAre("OnWhiteBoardRenderNotify", "OnWhiteBoardRenderNotify"));
    Watch({});
    EXPECT_THAT(Asked(), ElementsAre("call 56", "muteAllRemoteAux"));

    sim::StopAuxWhiteBoard(*anna);
    EXPECT_THAT(Told(), ElementsAre("OnStopWhiteBoardNotify 0"));
}

TEST_F(WhiteBoard, WaitsUntilItsSharerIsListed) {
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    sim::StartAuxWhiteBoard(ben);
    EXPECT_THAT(Told(), IsEmpty());
    // Ben joined while signalling was broken, so the board had a sharer whom the user's list did
    // not contain. The notification is held back until the list catches up.
    world.HealSignalling();
    EXPECT_THAT(Told(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
}

// The smart board draws by itself: nobody tells of a page.
TEST_F(WhiteBoard, OfASmartBoardNeedsNoDocument) {
    tagQvoMobileDataConfParams params{};
    params.quorbaAnnotationMethod = 1;
    qvo_conf_data_init_data_conf_params(&params);
    Start();
    EXPECT_THAT(Asked(), Contains("call 46"));
    EXPECT_THAT(Told(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
}

}  // namespace
