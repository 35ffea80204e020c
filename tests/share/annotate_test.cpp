// Drawing on a share: the viewer asks, the sharer allows it, and the engine gives each participant a layer.

#include "conffactory/CallOkoWrapper.h"
#include "oko_confctrl/events.h"
#include "sharing_user.h"
#include "sim/data_conf.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;
using testing::UnorderedElementsAre;

constexpr char kStart[] = "startIndependentAnnotation";
constexpr char kStop[] = "stopIndependentAnnotation";
constexpr uint32_t kTooManyAnnotators = 90000060;

class Annotating : public SharingUser {
protected:
    Annotating() {
        OnLogic([] { CallOkoWrapper::SetEnableRequestAnnotation(1); });
    }
    /// Joins again, and shares a screen in the second before the first list of participants comes.
    void ShareBeforeTheFirstList() {
        qvo_conf_leave_conf();
        sim::Settle();
        world.DelayNext("report_joinconf", 1s);
        Enter();
        OnLogic([] { CallOkoWrapper::SetEnableRequestAnnotation(1); });
        ShareScreen();
    }
    void AnnaAsks() {
        sim::Settle();
        sim::AskToDraw(*anna);
        sim::Settle();
    }
    /// The result that Anna's request got.
    std::string Answer() { return world.LastCall("resopnse_annotation")->args[1]; }
    bool IsAnnotating() {
        return Share([this](auto& share) { return share->IsAnnoStatus(AnnaId()); });
    }
    tagSRTCAnnoInfoItem OwnLayer(tagSRTCAnnoStatus status) {
        tagSRTCAnnoInfoItem layer{};
        layer.status = status;
        conf->User().RtcUserId().copy(layer.userId, sizeof layer.userId - 1);
        return layer;
    }
    std::string About(const std::string& operation, const sim::Participant& person) {
        return operation + ' ' + person.RtcUserId();
    }
};

TEST_F(Annotating, BeginsAfterARequestToTheSharer) {
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), int(SDKERR_FAILED));  // Anna shares nothing
    EXPECT_THAT(Heard(), ElementsAre(Text("OnAuxStartAnnotationNotify", 6, AnnaId())));
    WatchAnna();
    world.LoseNext("request_annotation");  // Anna allows it below
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
    sim::Settle();
    EXPECT_EQ(anna->Received(CONFCTRL_E_EVT_HANDLE_REQUEST_ANNOTATION), 1u);

    // Anna's engine starts Anna's layer, and then the user's engine starts the user's.
    sim::StartAnnotating(*anna);
    EXPECT_THAT(Asked(), ElementsAre(About(kStart, *anna), "call 15"));
    EXPECT_THAT(Heard(), ElementsAre(Text("OnAuxStartAnnotationNotify", 0, AnnaId()),
                                     Text("OnUserAnnoStatusNotify", AnnaId(), 1),
                                     Text("OnAuxStartAnnotationNotify", 0, AnnaId())));
    EXPECT_TRUE(IsAnnotating());

    sim::StopAnnotating(*anna);
    EXPECT_THAT(Asked(), ElementsAre(About(kStop, *anna)));
    EXPECT_THAT(Heard(), ElementsAre(Text("OnUserAnnoStatusNotify", AnnaId(), 0)));
    EXPECT_FALSE(IsAnnotating());
}

/// If the library kept the state, drawing would count as begun on Anna's next share, and the user could not
/// draw there.
TEST_F(Annotating, EndsWithTheParticipantsShare) {
    WatchAnna();
    sim::StartAnnotating(*anna);
    EXPECT_TRUE(IsAnnotating());
    anna->StopShare();
    EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", AnnaId(), 0)));
    EXPECT_FALSE(IsAnnotating());
}

/// Anna's answer may come when the share has ended already.
TEST_F(Annotating, IsNotReportedAsAllowedAfterTheShare) {
    constexpr uint32_t kAllowed = 3;
    constexpr uint32_t kNothingShared = 6;
    WatchAnna();
    for (const uint32_t told : {kAllowed, kNothingShared}) {
        world.LoseNext("request_annotation");
        EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
        if (told == kNothingShared) anna->StopShare();
        Heard();
        oko_confctrl_resopnse_annotation(anna->Handle(), kAllowed, conf->User().Id().c_str());
        EXPECT_THAT(Heard(), ElementsAre(Text("OnAuxStartAnnotationNotify", told, AnnaId())));
    }
}

TEST_F(Annotating, IsAllowedWhenTheUsersLayerIsReady) {
    ShareScreen();
    world.DelayNext(kStart, std::chrono::seconds(1));
    AnnaAsks();
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_FALSE(world.LastCall("resopnse_annotation"));
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(Heard(), Contains("OnRecvRequestAnnotationNotify"));
    EXPECT_EQ(Answer(), "0");

    for (const auto& [error, answer] : {std::pair{kTooManyAnnotators, "8"}, {90000018u, "4"}}) {
        qvo_conf_data_stop_share();
        ShareScreen();
        world.FailNext(kStart, error);
        AnnaAsks();
        EXPECT_EQ(Answer(), answer);
    }
}

/// The user may share right after joining, before the first list of participants tells the user's own ids.
/// Drawing begins when the list has come.
TEST_F(Annotating, BeginsWithTheFirstListOfParticipants) {
    for (const bool isAsked : {true, false}) {
        ShareBeforeTheFirstList();
        isAsked ? AnnaAsks() : void(qvo_conf_data_start_annotation(SelfId()));
        for (int i = 0; i < 3; ++i) sim::Clock::Advance(1s), sim::Settle();
        ASSERT_THAT(Asked(), Contains(About(kStart, conf->User()))) << isAsked;
        EXPECT_EQ(world.Calls("resopnse_annotation").size(), 1u);
    }
}

/// The user shares before the first list of participants, so drawing has to wait for this list. Meanwhile the
/// user stops drawing, refuses Anna's request, or shares another window.
TEST_F(Annotating, CanBeCancelledBeforeTheFirstList) {
    const std::function<void()> actions[] = {
        [] { qvo_conf_data_start_annotation(0), qvo_conf_data_stop_annotation(0); },
        [this] { AnnaAsks(), qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED); },
        [this] { AnnaAsks(), ShareScreen(5); },
    };
    for (const auto& giveUp : actions) {
        ShareBeforeTheFirstList();
        giveUp();
        sim::Clock::Advance(1s);
        EXPECT_THAT(Asked(), Not(Contains(StartsWith(kStart))));
        EXPECT_TRUE(IsSeenSharing());
    }
}

TEST_F(Annotating, IsRefusedOnlyOnceForOneRequest) {
    ShareScreen();
    world.LoseNext(kStart);
    AnnaAsks();
    for (int i = 0; i < 2; ++i) {
        Share([](auto& share) { return share->ResponseAnnotationRequest(SDKERR_ANNOTATION_REFUSED); });
    }
    const auto answers = world.Calls("resopnse_annotation");
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].args[1], "9");
    EXPECT_EQ(answers[0].args[2], anna->Id());
}

/// The library grants the request by itself, before the application hears of it.
TEST_F(Annotating, EndsWhenTheUserRefusesAnAllowedRequest) {
    ShareScreen();
    qvo_conf_data_start_annotation(SelfId());
    Heard();
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    EXPECT_THAT(Heard(), IsEmpty()) << "no participant has asked: the user goes on drawing";

    for (const bool isEndRefused : {false, true}) {
        EXPECT_EQ(qvo_conf_response_annotation_request(0), 0);  // participants may ask again
        AnnaAsks();
        EXPECT_EQ(Answer(), "0");
        Heard();
        Asked();
        if (isEndRefused) world.RefuseNext(kStop, 7);
        EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED) != 0, isEndRefused);
        EXPECT_EQ(Answer(), "9");
        EXPECT_THAT(Asked(), Contains(About(kStop, conf->User())));
        EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", SelfId(), 0)));
        sim::Clock::Advance(6s);
        EXPECT_THAT(Asked(), Contains(About(kStop, conf->User())).Times(isEndRefused));
    }
    EXPECT_TRUE(IsSeenSharing());
}

/// The refusal has to reach both. Otherwise the participant who asked first could go on drawing.
TEST_F(Annotating, EndsForBothParticipantsWhenTheUserRefuses) {
    const sim::Participant bert = conf->Join("Bert");
    ShareScreen();
    AnnaAsks();
    world.DelayNext(kStart, 1s);
    sim::AskToDraw(bert);
    Heard();
    Asked();
    world.ClearCalls();
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", SelfId(), 0)));
    std::set<std::string> refused;
    for (const sim::Call& call : world.Calls("resopnse_annotation")) {
        if (call.args[1] == "9") refused.insert(call.args[2]);
    }
    EXPECT_THAT(refused, UnorderedElementsAre(anna->Id(), bert.Id()));
    sim::Clock::Advance(2s);
    EXPECT_THAT(Heard(), Not(Contains(Text("OnUserAnnoStatusNotify", SelfId(), 1))));
}

TEST_F(Annotating, FailsWhenTheEngineNeverAnswers) {
    ShareScreen();
    world.LoseNext(kStart);
    AnnaAsks();
    sim::Clock::Advance(10s);
    sim::Settle();
    ASSERT_TRUE(world.LastCall("resopnse_annotation"));
    EXPECT_EQ(Answer(), "4");

    world.LoseNext(kStart);
    EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
    Heard();
    Asked();
    sim::Clock::Advance(10s);
    EXPECT_THAT(Heard(), Contains(Text("OnAuxStartAnnotationNotify", 4, SelfId())));
    EXPECT_THAT(Asked(), ElementsAre(About(kStop, conf->User())))
        << "the layer may have opened without an answer";
}

/// The user's library sends a number, which the library of the participant who asked has to understand.
TEST_F(Annotating, SendsARefusalThatOtherClientsUnderstand) {
    ShareScreen();
    world.LoseNext(kStart);
    AnnaAsks();
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    sim::Settle();
    const auto refusal = static_cast<uint32_t>(std::stoul(Answer()));
    qvo_conf_data_stop_share();

    WatchAnna();
    world.LoseNext("request_annotation");
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
    oko_confctrl_resopnse_annotation(anna->Handle(), refusal, conf->User().Id().c_str());
    EXPECT_THAT(Heard(),
                ElementsAre(Text("OnAuxStartAnnotationNotify", QVOSDK::START_ANNOTATION_REFUSED, AnnaId())));
}

TEST_F(Annotating, IsRefusedWhenTheShareEndsBeforeItBegins) {
    ShareScreen();
    world.LoseNext(kStart);
    AnnaAsks();
    qvo_conf_data_stop_share();
    sim::Settle();
    ASSERT_TRUE(world.LastCall("resopnse_annotation"));
    EXPECT_EQ(Answer(), "9");
}

TEST_F(Annotating, IsRefusedWhileTheUserSharesNothing) {
    AnnaAsks();
    EXPECT_TRUE(world.LastCall("resopnse_annotation"));
    world.ClearCalls();
    ShareScreen();
    qvo_conf_data_start_annotation(SelfId());
    sim::Settle();
    EXPECT_FALSE(world.LastCall("resopnse_annotation")) << "the request was refused before";
}

TEST_F(Annotating, IsAnsweredToEachParticipantWhoAsks) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen();
    world.DelayNext(kStart, std::chrono::seconds(1));
    AnnaAsks();
    sim::AskToDraw(ben);
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(1));
    sim::Settle();
    std::set<std::string> answered;
    for (const sim::Call& call : world.Calls("resopnse_annotation")) answered.insert(call.args[2]);
    EXPECT_EQ(answered, (std::set<std::string>{anna->Id(), ben.Id()}));
}

TEST_F(Annotating, IsNotReportedForAnUnlistedParticipant) {
    WatchAnna();
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    sim::StartAnnotating(ben);
    EXPECT_THAT(Asked(), IsEmpty());
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Annotating, ReportsThatTheEngineRefusesIt) {
    WatchAnna();
    for (const auto& [error, told] : {std::pair{kTooManyAnnotators, 8u}, {5u, 4u}}) {
        world.FailNext(kStart, error);
        sim::StartAnnotating(*anna);
        EXPECT_THAT(Heard(), Contains(Text("OnAuxStartAnnotationNotify", told, AnnaId())));
        sim::StopAnnotating(*anna);
    }
    // The engine may also refuse at once.
    world.RefuseNext(kStart, 5);
    sim::StartAnnotating(*anna);
    EXPECT_EQ(Heard().back(), Text("OnAuxStartAnnotationNotify", 4, AnnaId()));
    Watch({});
    world.RefuseNext(kStart, 5);
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Heard(),
                ElementsAre("OnStartAnnotationNotify 0 1", Text("OnAuxStartAnnotationNotify", 4, AnnaId()),
                            Text("OnRecvKeyFrameNotify", AnnaId())));
    sim::StopAnnotating(*anna);
    Heard();
    Asked();
    world.RefuseNext("sendAuxData", 1);
    sim::StartAnnotating(*anna);
    EXPECT_THAT(Asked(), ElementsAre(About(kStart, *anna), "call 15", About(kStop, *anna)));
    EXPECT_THAT(Heard(), IsSupersetOf({Text("OnUserAnnoStatusNotify", AnnaId(), 0),
                                       Text("OnAuxStartAnnotationNotify", 4, AnnaId())}));
}

TEST_F(Annotating, FailsWhenTheEngineRefusesStrokes) {
    ShareScreen();
    for (const bool isRefused : {true, false}) {
        if (isRefused) world.RefuseNext("sendAuxData 15", 7);
        EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
        const auto told = Heard();
        EXPECT_EQ(std::ranges::count(told, Text("OnAuxStartAnnotationNotify", 4, SelfId())), isRefused);
        EXPECT_NE(std::ranges::count(told, Text("OnAuxStartAnnotationNotify", 0, SelfId())) > 0, isRefused);
    }
}

TEST_F(Annotating, GoesOnWhileTheEngineRefusesToEndIt) {
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
    Heard();
    world.RefuseNext(kStop, 7);
    EXPECT_NE(qvo_conf_data_stop_annotation(SelfId()), 0);  // the other participants still see the layer
    EXPECT_EQ(qvo_conf_data_stop_annotation(SelfId()), 0);
    EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", SelfId(), 0)));
    world.RefuseNext(kStop, 7);
    EXPECT_EQ(qvo_conf_data_stop_annotation(SelfId()), 0);  // no participant sees a layer any more
}

TEST_F(Annotating, EndsWithTheUsersShare) {
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
    EXPECT_THAT(Asked(), Contains("call 15"));
    qvo_conf_data_stop_share();
    EXPECT_THAT(Asked(), IsSupersetOf({std::string("call 13"), About(kStop, conf->User())}));
}

/// If the library did not ask the engine again, the other participants would still see what the user has
/// drawn.
TEST_F(Annotating, IsStoppedAgainWhenTheEngineRefusesAtFirst) {
    for (const bool beginsAnew : {false, true}) {
        ShareScreen();
        EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
        Heard();
        world.RefuseNext(kStop, 7);
        qvo_conf_data_stop_share();
        Heard();
        if (beginsAnew) {
            ShareScreen();
            EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
            Heard();
        }
        Asked();
        sim::Clock::Advance(std::chrono::seconds(6));
        const std::string stop = About(kStop, conf->User());
        EXPECT_THAT(Asked(), beginsAnew ? testing::Matcher<std::vector<std::string>>(Not(Contains(stop)))
                                        : Contains(stop));
    }
}

/// While Anna's whiteboard is open, the library ignores the engine's report that the user's layer is ready.
TEST_F(Annotating, EndsWithTheUsersShareBesideAWhiteboard) {
    sim::StartAuxWhiteBoard(*anna);
    ShareScreen();
    EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
    EXPECT_THAT(Asked(), ElementsAre(About(kStart, conf->User())));
    world.RefuseNext(kStop, 7);
    EXPECT_NE(qvo_conf_data_stop_annotation(SelfId()), 0);  // the other participants still see the layer
    Asked();
    qvo_conf_data_stop_share();
    EXPECT_THAT(Asked(), Contains(About(kStop, conf->User())));
}

TEST_F(Annotating, OnAParticipantsShareEndsBesideTheUsersWhiteboard) {
    WatchAnna();
    qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
    Heard();
    Asked();
    sim::StartAnnotating(*anna);
    EXPECT_THAT(Asked(), ElementsAre(About(kStart, *anna)));
    sim::StopAnnotating(*anna);
    EXPECT_THAT(Asked(), ElementsAre(About(kStop, *anna)));
}

/// When the engine has a layer ready, the share or whiteboard under it may have ended.
TEST_F(Annotating, DoesNotBeginAfterTheShareOrWhiteboard) {
    const struct {
        const char* name;
        std::function<void()> begin;
        std::function<void()> end;
    } cases[] = {
        {"own share", [&] { ShareScreen(), qvo_conf_data_start_annotation(SelfId()); },
         &qvo_conf_data_stop_share},
        {"own whiteboard", [] { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); },
         &qvo_conf_data_stop_whiteboard},
        {"Anna's share", [&] { WatchAnna(), sim::StartAnnotating(*anna); },
         [&] { anna->StopShare(), sim::StopAnnotating(*anna); }},
        {"Anna's whiteboard", [&] { sim::StartAuxWhiteBoard(*anna); },
         [&] { sim::StopAuxWhiteBoard(*anna); }},
    };
    for (const auto& [name, begin, finish] : cases) {
        SCOPED_TRACE(name);
        world.DelayNext(kStart, std::chrono::seconds(1));
        begin();
        Heard();
        finish();
        Heard();
        Asked();
        sim::Clock::Advance(std::chrono::seconds(1));
        EXPECT_THAT(Heard(), IsEmpty());
        EXPECT_THAT(Asked(), ElementsAre(testing::StartsWith(kStop)));
    }
}

/// The first request is answered late, and the second one is refused at once.
TEST_F(Annotating, StopsALateLayerDespiteARefusedSecondRequest) {
    ShareScreen();
    world.DelayNext(kStart, 1s);
    qvo_conf_data_start_annotation(SelfId());
    world.RefuseNext(kStart, 7);
    qvo_conf_data_start_annotation(SelfId());
    qvo_conf_data_stop_share();
    Heard();
    Asked();
    sim::Clock::Advance(1s);
    EXPECT_THAT(Asked(), ElementsAre(About(kStop, conf->User())));
    EXPECT_THAT(Heard(), Not(Contains(Text("OnUserAnnoStatusNotify", SelfId(), 1))));
}

TEST_F(Annotating, IgnoresRepeatedEngineAnswersAfterTheShare) {
    ShareScreen();
    qvo_conf_data_start_annotation(SelfId());
    qvo_conf_data_stop_share();
    Heard();
    for (int i = 0; i < 2; ++i) {
        sim::RaiseNmxEvent([layer = OwnLayer(SRTC_ANNO_OWN_START)](auto& handler) {
            handler.onAnnoStatusResult(layer.status, &layer);
        });
        EXPECT_THAT(Heard(), IsEmpty());
    }
}

/// The engine answers when the user is in the next conference, where the layer belongs to no participant.
TEST_F(Annotating, DoesNotBeginInTheNextConference) {
    const sim::Conference next = world.AddConference({.id = "9", .sharesOverEngine = true});
    ShareScreen();
    world.DelayNext(kStart, 200ms);
    EXPECT_EQ(qvo_conf_data_start_annotation(SelfId()), 0);
    qvo_conf_leave_conf();
    Join("9");
    Heard();
    Asked();
    sim::Clock::Advance(200ms);
    sim::RaiseNmxEvent([](auto& handler) {  // or the engine refuses, because the user has left
        const tagSRTCAnnoInfoItem refused{.errorCode = 1};
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_START, &refused);
    });
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(Asked(), IsEmpty());
    ShareScreen();
    const uint32_t userId = UserId(next.User());
    EXPECT_EQ(qvo_conf_data_start_annotation(userId), 0);
    EXPECT_THAT(Heard(), Contains(Text("OnUserAnnoStatusNotify", userId, 1)));
}

/// Drawing on a window of the application needs no share, and a share that has ended does not prevent it.
TEST_F(Annotating, CanBeRepeatedOnAWindowOfTheApplication) {
    ShareScreen();
    qvo_conf_data_start_annotation(SelfId());
    qvo_conf_data_stop_share();
    tagQvoIndStartAnnoInfo layer{};
    conf->User().RtcUserId().copy(layer.userId, sizeof layer.userId - 1);
    for (int i = 0; i < 2; ++i) {
        Heard();
        Asked();
        EXPECT_EQ(qvo_conf_data_start_ind_anno(&layer), 0);
        EXPECT_THAT(Heard(), Contains(Text("OnAuxStartAnnotationNotify", 0, SelfId())));
        EXPECT_THAT(Asked(), ElementsAre(About(kStart, conf->User()), "call 15"));
        qvo_conf_data_stop_annotation(SelfId());
    }
}

/// The engine may have a layer ready only after its end. Then the layer is stopped, and not reported as
/// begun.
TEST_F(Annotating, StopsLayersThatAreReadyAfterTheirEnd) {
    tagQvoIndStartAnnoInfo layer{};
    conf->User().RtcUserId().copy(layer.userId, sizeof layer.userId - 1);
    WatchAnna();
    world.DelayNext(kStart, std::chrono::seconds(1));
    sim::StartAnnotating(*anna);
    sim::Settle();
    anna->StopShare();
    sim::StopAnnotating(*anna);
    sim::Settle();
    world.DelayNext(kStart, std::chrono::seconds(1));
    EXPECT_EQ(qvo_conf_data_start_ind_anno(&layer), 0);
    EXPECT_EQ(qvo_conf_data_stop_ind_anno(), 0);
    Heard();
    Asked();
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(Asked(), UnorderedElementsAre(About(kStop, *anna), About(kStop, conf->User())));
    EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnAuxStartAnnotationNotify"))));
}

/// The engine reports the end of the last layer late, after the new one was requested.
TEST_F(Annotating, BeginsWhenTheLastEndIsReportedLate) {
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { ShareScreen(), qvo_conf_data_start_annotation(SelfId()); }, "call 15"},
        {[] { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }, "call 46"},
    };
    for (const auto& [begin, opened] : cases) {
        world.DelayNext(kStart, std::chrono::seconds(1));
        begin();
        sim::Settle();
        sim::RaiseNmxEvent([layer = OwnLayer(SRTC_ANNO_STOPPED)](auto& handler) {
            const tagSRTCAnnoInfo info{1, &layer};
            handler.onAnnoStatusNotify(&info);
        });
        Asked();
        sim::Clock::Advance(std::chrono::seconds(1));
        EXPECT_THAT(Asked(), ElementsAre(opened));
    }
}

/// Anna can draw only while the user has a layer, so it is opened for the other window as well.
TEST_F(Annotating, GoesOnForTheParticipantInANewWindow) {
    ShareScreen(0x1001);
    world.DelayNext(kStart, std::chrono::seconds(1));
    AnnaAsks();
    ShareScreen(0x1002);
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(Asked(), ElementsAre("call 15"));
    EXPECT_EQ(Answer(), "0");
}

/// Anna may draw already when Ben asks. The user's layer is opened for the other window as well.
TEST_F(Annotating, GoesOnForTwoParticipantsInANewWindow) {
    const sim::Participant ben = conf->Join("Ben");
    ShareScreen(0x1001);
    AnnaAsks();
    world.DelayNext(kStart, std::chrono::seconds(1));
    sim::AskToDraw(ben);
    ShareScreen(0x1002);
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(Asked(), ElementsAre("call 15"));
    EXPECT_EQ(world.LastCall("resopnse_annotation")->args[2], ben.Id());
    EXPECT_EQ(Answer(), "0");
}

/// The engine may answer only after the break.
TEST_F(Annotating, DoesNotGoOnAfterABreak) {
    constexpr uint32_t kMediaRoom = 1;
    ShareScreen();
    world.DelayNext(kStart, std::chrono::seconds(1));
    qvo_conf_data_start_annotation(SelfId());
    conf->RejoinMedia(kMediaRoom);
    Heard();
    Asked();
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(Asked(), ElementsAre(About(kStop, conf->User())));
    EXPECT_THAT(Heard(), testing::Not(Contains(Text("OnUserAnnoStatusNotify", SelfId(), 1))));
}

TEST_F(Annotating, ShowsAnnotatorNamesUntilTheUserLeaves) {
    constexpr uint32_t kMediaRoom = 1;
    const auto areNamed = [] {
        sim::Settle();
        uint32_t isShow = 0;
        EXPECT_EQ(qvo_conf_data_is_show_annotator_name(&isShow), 0);
        return isShow != 0;
    };
    EXPECT_EQ(qvo_conf_set_show_annotator_name(1), 0);
    EXPECT_TRUE(areNamed());
    conf->RejoinMedia(kMediaRoom);
    Asked();  // waits until the user has rejoined
    EXPECT_TRUE(areNamed());
    qvo_conf_leave_conf();
    Enter();
    EXPECT_FALSE(areNamed());
}

/// The host makes the user an attendee. In the audience, the user saw the shares but could not draw.
TEST_F(Annotating, BeginsOnWatchedSharesAfterLeavingTheAudience) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    sim::Participant olga = conf->Join({.name = "Olga", .role = sim::Role::Host});
    sim::Participant ben = conf->Join("Ben");
    sim::Participant carl = conf->Join("Carl");
    olga.SwitchRole(conf->User(), sim::Role::Audience);
    for (sim::Participant* sharer : {&*anna, &ben, &carl}) {
        sharer->StartShare();
        sim::StartAnnotating(*sharer);
    }
    sim::Settle();
    Watch({{UserId(ben), QVOSDK::WATCH_AUX_SHARE}, {UserId(carl), QVOSDK::WATCH_AUX_SHARE}});
    Asked();
    olga.SwitchRole(conf->User(), sim::Role::Attendee);
    EXPECT_THAT(Asked(), ElementsAre(About(kStart, ben), About(kStart, carl), "call 15", "call 15"));
}

TEST_F(Annotating, FindsAndErasesStrokes) {
    WatchAnna();
    const auto draw = [this](int32_t x, bool isKept) {
        const tagQvoPoint point{x, 20};
        qvo_conf_data_drawannotation_Start(AnnaId(), &point);
        qvo_conf_data_drawannotation_done(AnnaId(), isKept);
    };
    for (const int32_t x : {10, 20, 500}) draw(x, true);
    draw(15, false);
    tagQvoAnnotationSet found{};
    const tagQvoHitTestLineParam line{30, 30, 5, 5, 0};
    EXPECT_EQ(qvo_conf_data_hittestline_annotation(AnnaId(), &line, &found), 0);
    ASSERT_EQ(found.count, 2u);
    EXPECT_EQ(found.ids[1], found.ids[0] + 1);

    EXPECT_EQ(qvo_conf_data_erase_annotation(&found), 0);
    const tagQvoHitTestRectParam everywhere{0, 0, 1000, 1000, 0};
    EXPECT_EQ(qvo_conf_data_hittestrect_annotation(AnnaId(), &everywhere, &found), 0);
    EXPECT_EQ(found.count, 1u);
}

}  // namespace
