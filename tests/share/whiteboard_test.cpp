#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/aux_messages.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "sharing_user.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

class WhiteBoard : public SharingUser {
protected:
    void Start() { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }
    void EngineSays(tagSRTCWbStatus status, const sim::Participant& person, uint32_t error = 0) {
        tagSRTCWbInfo info{};
        info.errorCode = error;
        info.width = 800;
        info.height = 600;
        info.userNo = engine::NumberOf(person.RtcUserId());
        info.timeStamp = 77;
        person.RtcUserId().copy(info.userId, sizeof info.userId - 1);
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyWbNotify(status, info); });
    }
    void EngineSaysDrawn(uint32_t docId) {
        WbBoardInfo board{};
        board.docId = docId;
        board.pageId = 1;
        Share([&](auto& share) { share.StartWhiteBoardMediaSuccess(board); });
    }
    void StartAndGo() {
        Start();
        EngineSays(SRTC_WB_OWN_START, conf->User());
        EngineSaysDrawn(3);
        Told();
        engine::Asked();
    }
};

TEST_F(WhiteBoard, OfTheUserBeginsAndEnds) {
    Start();
    EXPECT_THAT(engine::Asked(), ElementsAre("StartWhiteBoardShare 800 600 0"));
    EngineSays(SRTC_WB_OWN_START, conf->User());
    EngineSays(SRTC_WB_STARTED, conf->User());
    EXPECT_THAT(engine::Asked(), Contains("StartIndAnno " + conf->User().RtcUserId()));
    EXPECT_THAT(Told(), IsEmpty());
    EngineSaysDrawn(3);
    EngineSaysDrawn(3);
    EXPECT_THAT(Told(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
    EXPECT_TRUE(Share([](auto& share) { return share.IsInSharing() && share.IsInWbSharing(); }));

    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(engine::Asked(), AllOf(Contains("StopWhiteBoardShare"), Contains("call 52")));
    EngineSays(SRTC_WB_STOPPED, conf->User());
    EXPECT_THAT(Told(), ElementsAre("OnStopWhiteBoardNotify 1"));
    EXPECT_FALSE(Share([](auto& share) { return share.IsInSharing(); }));
}

TEST_F(WhiteBoard, MakesWayForAScreenAndComesAfterIt) {
    StartAndGo();
    Share([](auto& share) { return share.StartMultiScreenShare(0, 1, 0, 0, 0); });
    EXPECT_THAT(engine::Asked(),
                AllOf(Contains("StopWhiteBoardShare"), Not(Contains(StartsWith("StartScreen")))));
    EngineSays(SRTC_WB_STOPPED, conf->User());
    EXPECT_THAT(engine::Asked(), Contains("StartScreenShare 0 0"));
    EngineSaysStarted();
    engine::Asked();
    Start();
    EXPECT_THAT(engine::Asked(),
                AllOf(Contains("StopScreenShare"), Not(Contains(StartsWith("StartWhiteBoard")))));
    EngineSaysShares(conf->User().RtcUserId(), false);
    EXPECT_THAT(engine::Asked(), Contains(StartsWith("StartWhiteBoardShare")));
}

TEST_F(WhiteBoard, OfSomebodyElseIsShownAndWatched) {
    EngineSays(SRTC_WB_STARTED, *anna);
    EngineSaysDrawn(3);
    EXPECT_THAT(Told(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
    EXPECT_EQ(application.Last<QVOSDK::tagWhiteBoardInfo>().shareUserId, UserId(*anna));
    Share([](auto& share) { share.RecvWhiteBoardDrawDataNotify(); });
    EXPECT_THAT(Told(), IsEmpty());

    QVOSDK::tagGeneralWatchItemParam item{};
    item.userId = UserId(*anna);
    item.watchType = QVOSDK::WATCH_AUX_WHITEBOARD;
    std::vector<QVOSDK::tagGeneralWatchItemParam> videos, shares;
    engine::Asked();
    Share([&](auto& share) { share.HandleGeneralWatchAux({item}, videos, shares); });
    EXPECT_THAT(engine::Asked(), ElementsAre("call 55", "call 56"));
    Share([](auto& share) { share.RecvWhiteBoardDrawDataNotify(); });
    EXPECT_THAT(Told(), ElementsAre("OnWhiteBoardRenderNotify", "OnWhiteBoardRenderNotify"));
    Share([&](auto& share) { share.HandleGeneralWatchAux({}, videos, shares); });
    EXPECT_THAT(engine::Asked(), ElementsAre("call 56"));

    EngineSays(SRTC_WB_STOPPED, *anna);
    EXPECT_THAT(Told(), ElementsAre("OnStopWhiteBoardNotify 0"));
}

TEST_F(WhiteBoard, WaitsUntilItsSharerIsListed) {
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    EngineSays(SRTC_WB_STARTED, ben);
    EngineSaysDrawn(3);
    EXPECT_THAT(Told(), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Told(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
}

// The smart board draws by itself: nobody tells of the media.
TEST_F(WhiteBoard, OfASmartBoardNeedsNoDocument) {
    tagQvoMobileDataConfParams params{};
    params.quorbaAnnotationMethod = 1;
    qvo_conf_data_init_data_conf_params(&params);
    Start();
    EngineSays(SRTC_WB_OWN_START, conf->User());
    tagSRTCAnnoInfoItem item{};
    item.status = SRTC_ANNO_STARTED;
    conf->User().RtcUserId().copy(item.userId, sizeof item.userId - 1);
    OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyAnnoNotify({1, &item}); });
    EXPECT_THAT(engine::Asked(), Contains("call 46"));
    EXPECT_THAT(Told(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
}

}  // namespace
