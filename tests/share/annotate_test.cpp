#include "conffactory/IConfFactory.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "okowrapper/CallOkoWrapper.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "sharing_user.h"

// Drawing on a share: the viewer asks, the sharer allows it, the engine gives everybody a layer.

namespace {

using namespace sorvik::nmx;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class Annotating : public SharingUser {
protected:
    Annotating() {
        OnLogic([] { CallOkoWrapper::SetEnableRequestAnnotation(1); });
    }
    void WatchAnna() {
        EngineSaysShares(anna->RtcUserId(), true);
        QVOSDK::tagGeneralWatchItemParam item{};
        item.userId = UserId(*anna);
        item.watchType = QVOSDK::WATCH_AUX_SHARE;
        std::vector<QVOSDK::tagGeneralWatchItemParam> videos, shares;
        Share([&](auto& share) { share.HandleGeneralWatchAux({item}, videos, shares); });
        Told();
        engine::Asked();
    }
    void ShareScreen() {
        Share([](auto& share) { return share.StartMultiScreenShare(0, 1, 0, 0, 0); });
        EngineSaysStarted();
        Told();
        engine::Asked();
    }
    static tagSRTCAnnoInfoItem Item(const sim::Participant& person, tagSRTCAnnoStatus status,
                                    uint32_t error) {
        tagSRTCAnnoInfoItem item{};
        item.status = status;
        item.errorCode = error;
        item.userNo = engine::NumberOf(person.RtcUserId());
        person.RtcUserId().copy(item.userId, sizeof item.userId - 1);
        return item;
    }
    void EngineSaysAnnotates(const sim::Participant& person, bool isAnnotating) {
        const auto item = Item(person, isAnnotating ? SRTC_ANNO_STARTED : SRTC_ANNO_STOPPED, 0);
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyAnnoNotify({1, &item}); });
    }
    void EngineAnswers(const sim::Participant& person, tagSRTCAnnoStatus status, uint32_t error = 0) {
        const auto item = Item(person, status, error);
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyAnnoResult(status, item); });
    }
    tagSDKERR Annotate(const sim::Participant& sharer) {
        return OnLogic([&] { return GetConfFactory()->StartShareAnnotation(UserId(sharer)); });
    }
    uint32_t AnnaId() { return UserId(*anna); }
};

TEST_F(Annotating, IsAskedForAndGranted) {
    EXPECT_EQ(Annotate(*anna), SDKERR_FAILED);  // she shares nothing
    EXPECT_THAT(Told(), ElementsAre(Text("OnAuxStartAnnotationNotify", 6, AnnaId())));
    WatchAnna();
    EXPECT_EQ(Annotate(*anna), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_EQ(anna->Received(CONFCTRL_E_EVT_HANDLE_REQUEST_ANNOTATION), 1u);

    // Anna's engine starts her layer, and the user's follows.
    EngineSaysAnnotates(*anna, true);
    EXPECT_THAT(engine::Asked(), ElementsAre("StartIndAnno " + anna->RtcUserId()));
    EXPECT_THAT(Told(), ElementsAre(Text("OnAuxStartAnnotationNotify", 0, AnnaId())));
    EngineAnswers(*anna, SRTC_ANNO_OWN_START);
    EXPECT_THAT(engine::Asked(), ElementsAre("call 15"));
    EXPECT_THAT(Told(), ElementsAre(Text("OnUserAnnoStatusNotify", AnnaId(), 1),
                                    Text("OnAuxStartAnnotationNotify", 0, AnnaId())));
    EXPECT_TRUE(Share([&](auto& share) { return share.IsAnnoStatus(AnnaId()); }));

    EngineSaysAnnotates(*anna, false);
    EXPECT_THAT(engine::Asked(), ElementsAre("StopIndAnno " + anna->RtcUserId()));
    EXPECT_THAT(Told(), ElementsAre(Text("OnUserAnnoStatusNotify", AnnaId(), 0)));
    EXPECT_FALSE(Share([&](auto& share) { return share.IsAnnoStatus(AnnaId()); }));
}

TEST_F(Annotating, IsAnsweredOnceTheUsersOwnLayerStands) {
    ShareScreen();
    oko_confctrl_request_annotation(anna->Handle(), conf->User().Id().c_str());
    EXPECT_THAT(Told(), IsEmpty());
    EngineAnswers(conf->User(), SRTC_ANNO_OWN_START);
    EXPECT_EQ(world.LastCall("resopnse_annotation")->args[1], "0");
    EXPECT_THAT(Told(), Contains("OnRecvRequestAnnotationNotify"));

    oko_confctrl_request_annotation(anna->Handle(), conf->User().Id().c_str());
    sim::Settle();
    EngineAnswers(conf->User(), SRTC_ANNO_OWN_START, 90000060);
    EXPECT_EQ(world.LastCall("resopnse_annotation")->args[1], "8");
}

TEST_F(Annotating, MayBeRefusedByTheUserOnce) {
    ShareScreen();
    oko_confctrl_request_annotation(anna->Handle(), conf->User().Id().c_str());
    sim::Settle();
    world.ClearCalls();
    Share([](auto& share) { return share.ResponseAnnotationRequest(SDKERR_ANNOTATION_REFUSED); });
    Share([](auto& share) { return share.ResponseAnnotationRequest(SDKERR_ANNOTATION_REFUSED); });
    const auto answers = world.Calls("resopnse_annotation");
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].args[1], "9");
    EXPECT_EQ(answers[0].args[2], anna->Id());
}

TEST_F(Annotating, OfWhoIsNotListedYetIsOnlyKeptInMind) {
    WatchAnna();
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    EngineSaysAnnotates(ben, true);
    EXPECT_THAT(engine::Asked(), IsEmpty());
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(Annotating, IsRefusedByTheEngine) {
    WatchAnna();
    EngineAnswers(*anna, SRTC_ANNO_OWN_START, 90000060);
    EngineAnswers(*anna, SRTC_ANNO_OWN_START, 5);
    EXPECT_THAT(Told(), ElementsAre(Text("OnAuxStartAnnotationNotify", 8, AnnaId()),
                                    Text("OnAuxStartAnnotationNotify", 4, AnnaId())));
    engine::FailCalls(15, 1);
    EngineAnswers(*anna, SRTC_ANNO_OWN_START);
    EXPECT_THAT(engine::Asked(), ElementsAre("call 15", "StopIndAnno " + anna->RtcUserId()));
    EXPECT_THAT(Told(), Contains(Text("OnUserAnnoStatusNotify", AnnaId(), 0)));
}

TEST_F(Annotating, EndsWithTheUsersShare) {
    ShareScreen();
    EngineAnswers(conf->User(), SRTC_ANNO_OWN_START);
    engine::Asked();
    Share([](auto& share) { share.StopShare(); });
    EXPECT_THAT(engine::Asked(),
                AllOf(Contains("call 13"), Contains("StopIndAnno " + conf->User().RtcUserId())));
}

TEST_F(Annotating, FindsStrokes) {
    tagQvoAnnotationSet found{};
    const tagQvoHitTestLineParam line{1, 2, 3, 4, 0};
    Share([&](auto& share) { share.DataHittestlineAnnotation(AnnaId(), &line, &found); });
    const auto test = engine::DataOf<AuxHitTest>(AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE);
    EXPECT_EQ(test.shape, &line);
    EXPECT_EQ(test.userNo, engine::NumberOf(anna->RtcUserId()));
    ASSERT_EQ(found.count, 2u);
    EXPECT_EQ(found.ids[1], 4u);
}

}  // namespace
