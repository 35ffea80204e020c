/*
 * Plays through whiteboards that are shared over the engine, both the user's own and those of Anna
 * and Ben. The tests act through the C functions and the simulated participants, then compare what
 * the library asked of the engine (Asked) with what the application was told (Heard). Both hand
 * out only what is new since their last call, so a call whose result is ignored clears the record
 * for the next check. To get a certain order of events, tests delay, lose or refuse answers and
 * move the simulated clock, or they give notices straight to the share object.
 */
#include "people/CurrentStay.h"
#include "people/People.h"
#include "sharing_user.h"
#include "sim/share.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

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
    // For tests that begin with a running whiteboard: what belongs to the start is dropped, so the
    // next checks see only what follows.
    void StartAndGo() {
        Start();
        Heard();
        Asked();
    }
    bool IsSharing() {
        return Share([](auto& share) { return share->IsInSharing(); });
    }
    // Reads the library's own list of participants. Somebody who is not listed gives false as
    // well, so a false result does not prove that the participant is known.
    static bool IsListedAsSharing(uint32_t userId) {
        return OnLogic([=] {
            tagQvoMemberInfo member{};
            return GetMemberOrAudienceInfo(userId, &member) && member.isSharing != 0;
        });
    }
};

TEST_F(WhiteBoard, CanBeStartedAndStoppedByTheUser) {
    Start();
    // ElementsAre checks the order too: the whiteboard is started first, and the annotation on it
    // is for the user's own id.
    EXPECT_THAT(Asked(), ElementsAre("startWbShareAux",
                                     "startIndependentAnnotation " + conf->User().RtcUserId(), "call 46"));
    const auto size = DataOf<SRTCWbShareParam>("startWbShareAux");
    EXPECT_EQ(size.width, 800u);
    EXPECT_EQ(size.height, 600u);
    EXPECT_THAT(Heard(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
    EXPECT_TRUE(IsSharing());
    EXPECT_TRUE(Share([](auto& share) { return share->IsInWbSharing(); }));

    // The engine reports the page a second time.
    WbBoardInfo page{};
    // The ids are those the application has already heard, so this is the same page again and must
    // stay silent. A page with new ids is told, as a later test shows.
    page.docId = application.Last<QVOSDK::tagWhiteBoardInfo>().docId;
    page.pageId = application.Last<QVOSDK::tagWhiteBoardInfo>().pageId;
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
    EXPECT_THAT(Heard(), IsEmpty());

    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(Asked(), IsSupersetOf({"stopWbShareAux", "call 52"}));
    EXPECT_THAT(Heard(),
                ElementsAre(Text("OnUserAnnoStatusNotify", SelfId(), 0), "OnStopWhiteBoardNotify 1"));
    EXPECT_FALSE(IsSharing());
}

/// The engine has agreed to end the whiteboard, but in the break the servers have not heard of it.
TEST_F(WhiteBoard, IsStoppedAgainWhenTheServersListItAfterABreak) {
    // The stop is asked for during the break, and the media come back after 1 or 8 seconds. In
    // both cases the library must ask again, yet the application hears of only one end.
    for (const auto time : {1s, 8s}) {
        StartAndGo();
        world.BreakMedia();
        qvo_conf_data_stop_whiteboard();
        for (auto left = time; left > 0s; left -= 1s) sim::Settle(), sim::Clock::Advance(1s);
        // Drops the first request to stop, so that the check below can find only one that was made
        // after the break.
        Asked();
        world.HealMedia();
        EXPECT_THAT(Asked(), Contains("stopWbShareAux")) << time.count();
        EXPECT_THAT(Heard(), Contains("OnStopWhiteBoardNotify 1").Times(1));
        EXPECT_FALSE(IsSharing());
    }
}

/// The user has joined, and the first list of participants is on its way.
TEST_F(WhiteBoard, CanBeginBeforeTheUserIsListed) {
    qvo_conf_leave_conf();
    // Holds back the answer to the report of joining for a second. The start falls into this gap:
    // the application hears nothing of it until the clock has moved on.
    world.DelayNext("report_joinconf", 1s);
    Enter();
    Start();
    EXPECT_THAT(Heard(), IsEmpty());
    sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), Contains("OnStartWhiteBoardNotify 0  {}"));
    EXPECT_TRUE(IsSharing());
    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(Heard(), Contains("OnStopWhiteBoardNotify 1"));
    EXPECT_FALSE(IsSharing());
    // A raised hand makes the servers send a new list. The ended share must not come back with it.
    conf->User().RaiseHand();
    sim::Settle();
    EXPECT_EQ(OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetSelfShareState), 0u);
}

/// The servers report the whiteboard during the rejoin, when the user is not listed yet.
TEST_F(WhiteBoard, OfTheUserCanBeginDuringARejoin) {
    // The answer about the whiteboard takes 1s and that of the rejoin 2s, so the whiteboard begins
    // while the rejoin is still under way. The five steps of 1s below go past both.
    world.DelayNext("startWbShareAux", 1s);
    Start();
    world.DelayNext("joinRoom", 2s);
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    for (int i = 0; i < 5; ++i) sim::Settle(), sim::Clock::Advance(1s);
    EXPECT_THAT(Heard(), Contains("OnStartWhiteBoardNotify 0  {}"));
    qvo_conf_data_stop_whiteboard();
    Heard();
    EXPECT_FALSE(IsSharing());
    // Brings a new list after the end, which must not mark the user as sharing again.
    conf->User().RaiseHand();
    sim::Settle();
    EXPECT_FALSE(IsListedAsSharing(SelfId()));
}

/// The engine's report of the end names the user by an id that the library does not know yet.
TEST_F(WhiteBoard, CanBeReplacedBeforeTheUserIsListed) {
    qvo_conf_leave_conf();
    world.DelayNext("report_joinconf", 1s);
    Enter();
    Start();
    StartScreen();
    EXPECT_THAT(Heard(), IsSupersetOf({"OnStopWhiteBoardNotify 1", "OnStartDataShareNotify 0  {}"}));
    // Drops the first start, so that the next check proves a second request. The library must not
    // take the replaced whiteboard for one that still runs.
    Asked();
    Start();
    EXPECT_THAT(Asked(), Contains("startWbShareAux"));
    qvo_conf_data_stop_whiteboard();
    EXPECT_THAT(Heard(), Contains("OnStopWhiteBoardNotify 1"));
}

TEST_F(WhiteBoard, KeepsTheUserSharingInEachNewList) {
    constexpr char kNotSharing[] = "OnSelfShareStateChanged 0";
    StartAndGo();
    conf->User().RaiseHand();
    sim::Settle();
    // This asks the application itself, because Heard() of the fixture leaves this notification
    // out: the exact list in the first test does not have it after a stop. The second half shows
    // that the text does come at a real end, so its absence here means something.
    EXPECT_THAT(application.Heard(), Not(Contains(kNotSharing)));
    qvo_conf_data_stop_whiteboard();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(kNotSharing));
}

TEST_F(WhiteBoard, FailsWhenTheEngineDoesNotAnswer) {
    // No answer will ever come, so only time can end the wait. Nothing is told before the clock
    // moves.
    world.LoseNext("startWbShareAux");
    Start();
    EXPECT_THAT(Heard(), IsEmpty());
    sim::Clock::Advance(10s);
    // 4294967295 is -1 as an unsigned number of 32 bits, the result of a failed start. The stop
    // that is asked for as well keeps a whiteboard from going on in the engine that the
    // application believes has failed.
    EXPECT_THAT(Heard(), ElementsAre(StartsWith("OnStartWhiteBoardNotify 4294967295")));
    EXPECT_THAT(Asked(), Contains("stopWbShareAux"));
}

TEST_F(WhiteBoard, AndScreenShareReplaceEachOther) {
    // Asked() is kept in a variable, as a second call would not give the same requests again. Both
    // names are looked for first: find gives the end for a missing one, so the comparison alone
    // would pass if the second request were never made.
    const auto expectOrder = [this](const std::string& first, const std::string& then) {
        const std::vector<std::string> asked = Asked();
        EXPECT_THAT(asked, IsSupersetOf({first, then}));
        EXPECT_LT(std::ranges::find(asked, first), std::ranges::find(asked, then));
    };
    StartAndGo();
    StartScreen();
    expectOrder("stopWbShareAux", "startScreenShareAux");
    EXPECT_TRUE(Share([](auto& share) { return share->IsInSendScreenShare() && !share->IsInWbSharing(); }));
    Start();
    expectOrder("stopScreenShareAux", "startWbShareAux");
    EXPECT_TRUE(Share([](auto& share) { return !share->IsInSendScreenShare() && share->IsInWbSharing(); }));
}

TEST_F(WhiteBoard, OfAParticipantIsReportedAndCanBeWatched) {
    sim::StartAuxWhiteBoard(*anna);
    EXPECT_THAT(Heard(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
    EXPECT_EQ(application.Last<QVOSDK::tagWhiteBoardInfo>().shareUserId, AnnaId());
    // Nobody watches yet, so the drawing is not told. The same call after Watch leads to render
    // notifications.
    sim::DrawOnWhiteBoard(*anna);
    EXPECT_THAT(Heard(), IsEmpty());

    Asked();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    // Call 56 belongs to both changes: it follows call 55 when watching begins, and it comes with
    // the muting when watching ends.
    EXPECT_THAT(Asked(), ElementsAre("call 55", "call 56", "setupAllRemoteAux " + anna->RtcUserId()));
    sim::DrawOnWhiteBoard(*anna);
    EXPECT_THAT(Heard(), ElementsAre("OnWhiteBoardRenderNotify", "OnWhiteBoardRenderNotify"));
    Watch({});
    EXPECT_THAT(Asked(), ElementsAre("call 56", "muteAllRemoteAux"));

    sim::StopAuxWhiteBoard(*anna);
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 0"));
}

TEST_F(WhiteBoard, IsWatchedAfterTheEngineRefusedAtFirst) {
    sim::StartAuxWhiteBoard(*anna);
    Heard();
    world.RefuseNext("sendAuxData 55", 7);
    for (int i = 0; i < 3; ++i) Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    // Three equal lists make two calls: the first is refused, the second asks again, and the third
    // finds the whiteboard already watched.
    EXPECT_EQ(std::ranges::count(Asked(), "call 55"), 2);
    Watch({});
    world.RefuseNext("sendAuxData 55", 7);
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    // Drops the refused call. What is asked after this comes from the library's own retry within 5
    // seconds.
    Asked();
    sim::Clock::Advance(5s);
    EXPECT_THAT(Asked(), ElementsAre("call 55", "call 56")) << "the application sends no new list";
}

TEST_F(WhiteBoard, IsReportedWhenItsSharerIsListed) {
    // The break keeps Ben out of the list of participants, while the engine already reports his
    // whiteboard. The report has to be kept until he is listed, not dropped.
    world.BreakSignalling();
    const sim::Participant ben = conf->Join("Ben");
    sim::StartAuxWhiteBoard(ben);
    EXPECT_THAT(Heard(), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Heard(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
}

TEST_F(WhiteBoard, IsReportedOnceWhenTheUserJoinsLater) {
    qvo_conf_leave_conf();
    sim::StartAuxWhiteBoard(*anna);
    // The user meets a whiteboard and an annotation that are both older than the join. Together
    // they must still give one notification, and the annotation has to be started for Anna's id.
    sim::StartAnnotating(*anna);
    sim::Settle();
    Heard();
    Join("123");
    EXPECT_THAT(Heard(), Contains("OnReceiveWhiteBoardNotify {}").Times(1));
    EXPECT_EQ(application.Last<QVOSDK::tagWhiteBoardInfo>().shareUserId, AnnaId());
    EXPECT_THAT(Asked(), Contains("startIndependentAnnotation " + anna->RtcUserId()));
}

TEST_F(WhiteBoard, OfAParticipantEndsWhenTheUserLeaves) {
    sim::StartAuxWhiteBoard(*anna);
    Heard();
    qvo_conf_leave_conf();
    // Anna's whiteboard goes on without the user, but the application must close it. That is why
    // it is reported as new after the next join.
    EXPECT_THAT(Heard(), Contains("OnStopWhiteBoardNotify 0").Times(1));
    Join("123");
    EXPECT_THAT(Heard(), Contains("OnReceiveWhiteBoardNotify {}").Times(1));
}

TEST_F(WhiteBoard, IsUnwatchedOnlyAfterItWasWatched) {
    Asked();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Asked(), Not(Contains("call 56")));
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    EXPECT_THAT(Asked(), Contains("call 56"));
    // The first empty list ends the watch with one call 56. The second has nothing left to end, so
    // the engine is not asked again.
    for (const int times : {1, 0}) {
        Watch({});
        EXPECT_THAT(Asked(), Contains("call 56").Times(times));
    }
}

/// The engine may report the new whiteboard before the end of the old one.
TEST_F(WhiteBoard, LeavesOneSharerWhenItReplacesAnother) {
    const sim::Participant ben = conf->Join("Ben");
    sim::Settle();
    const auto board = [](const sim::Participant& who) {
        return WbNotifyInfo{.userId = UserId(who), .userNo = NumberOf(who), .pid = who.RtcUserId()};
    };
    const WbNotifyInfo annas = board(*anna), bens = board(ben);
    // The notices are given directly to fix their order. The last one names Anna and must clear
    // only her mark: Ben's whiteboard has begun in the meantime and goes on.
    Share([&](auto& share) {
        share->HandleWbShareNotify(SRTC_WB_STARTED, 0, annas);
        share->HandleWbShareNotify(SRTC_WB_STARTED, 0, bens);
        share->HandleWbShareNotify(SRTC_WB_STOPPED, 0, annas);
    });
    EXPECT_TRUE(IsListedAsSharing(bens.userId));
    EXPECT_FALSE(IsListedAsSharing(annas.userId));
}

/// The engine refuses the user's whiteboard. The user goes on watching Anna's.
TEST_F(WhiteBoard, OfAParticipantStaysWhenTheUsersFails) {
    sim::StartAuxWhiteBoard(*anna);
    Heard();
    Asked();
    world.FailNext("startWbShareAux", 5);
    // Both calls run within one OnLogic, so the user's stop comes before the engine's failure can
    // be handled. The application then hears just the stop, without a failed start.
    OnLogic([this] { Start(), qvo_conf_data_stop_whiteboard(); });
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 1"));
    // Call 52 goes with the stop of a whiteboard that the user really shares, as in the first
    // test. Here only Anna's is running, and it must be left alone.
    EXPECT_THAT(Asked(), Not(Contains("call 52")));
    EXPECT_EQ(qvoconflogic::CallbackToQvosdkHelper::GetRecvWhiteBoardInfo().shareUserId, AnnaId());
}

/// The engine may report the new whiteboard before the end of the old one.
TEST_F(WhiteBoard, IsReportedWhenItReplacesTheUsers) {
    const sim::Participant ben = conf->Join("Ben");
    const auto change = [this](tagSRTCWbStatus status, const sim::Participant& who) {
        const WbNotifyInfo board{.userId = UserId(who), .userNo = NumberOf(who), .pid = who.RtcUserId()};
        Share([&](auto& share) { share->HandleWbShareNotify(status, 0, board); });
    };
    StartAndGo();
    change(SRTC_WB_STARTED, *anna);
    WbBoardInfo page{};
    // These ids differ from the page of the user's whiteboard, so this is not a repeated report
    // but Anna's page. The end of the user's whiteboard comes after it and must not take the page
    // away.
    page.docId = page.pageId = 4711;
    sim::RaiseAuxMessage(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
    change(SRTC_WB_STOPPED, conf->User());
    EXPECT_THAT(Heard(), IsSupersetOf({"OnReceiveWhiteBoardNotify {}", "OnStopWhiteBoardNotify 1"}));
    EXPECT_EQ(application.Last<QVOSDK::tagWhiteBoardInfo>().docId, 4711u);
    EXPECT_THAT(Asked(), Not(Contains("call 52")));

    change(SRTC_WB_STOPPED, *anna);
    tagQvoMobileDataConfParams smartBoard{};
    // From here on no page is raised: with this setting the start notice alone must bring the
    // notification. Ben's whiteboard starts without an end of Anna's, and the exact list shows
    // that no stop is told in between.
    smartBoard.quorbaAnnotationMethod = 1;
    qvo_conf_data_init_data_conf_params(&smartBoard);
    Heard();
    for (const sim::Participant& who : {*anna, ben}) {
        change(SRTC_WB_STARTED, who);
        EXPECT_THAT(Heard(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
    }
}

/// Anna counts as sharing until both have ended, in either order.
TEST_F(WhiteBoard, AndScreenOfAParticipantAreTwoShares) {
    const std::function<void()> ends[] = {[&] { sim::StopAuxWhiteBoard(*anna); }, [&] { anna->StopShare(); }};
    // With 0 the whiteboard ends first and with 1 the screen; 1 - first picks the other one. After
    // the first end the mark must stay, because one share is left.
    for (const size_t first : {0, 1}) {
        sim::StartAuxWhiteBoard(*anna);
        anna->StartShare();
        sim::Settle();
        ends[first]();
        sim::Settle();
        EXPECT_TRUE(IsListedAsSharing(AnnaId())) << first;
        ends[1 - first]();
        sim::Settle();
        EXPECT_FALSE(IsListedAsSharing(AnnaId())) << first;
    }
}

TEST_F(WhiteBoard, StaysListedWhenAScreensEndIsReportedLate) {
    StartAndGo();
    AuxNotifyRecord screen{};
    screen.userId = SelfId();
    screen.pid = conf->User().RtcUserId();
    // The record says that the user's screen has ended, while the whiteboard is running. The mark
    // belongs to both kinds of share, so this end must not clear it.
    Share([&](auto& share) { share->HandleAuxStatusChangeNotify({}, {screen}, 0); });
    EXPECT_TRUE(IsListedAsSharing(SelfId()));
}

// The user may start a whiteboard while Anna's is open.
TEST_F(WhiteBoard, OfTheUserReplacesAParticipants) {
    sim::StartAuxWhiteBoard(*anna);
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_WHITEBOARD}});
    Heard();
    Start();
    EXPECT_THAT(Heard(), IsSupersetOf({"OnStopWhiteBoardNotify 0", "OnStartWhiteBoardNotify 0  {}"}));
    EXPECT_TRUE(Share([](auto& share) { return share->IsInWbSharing(); }));
    // Now the other way round: Anna's new whiteboard ends the user's. The application hears of
    // both changes, with 1 for the end of its own.
    sim::StartAuxWhiteBoard(*anna);
    EXPECT_THAT(Heard(), IsSupersetOf({"OnStopWhiteBoardNotify 1", "OnReceiveWhiteBoardNotify {}"}));
    Asked();
    qvo_conf_data_stop_whiteboard();  // Anna's whiteboard goes on
    // The user's whiteboard is already gone, so this stop must not ask the engine for anything.
    EXPECT_THAT(Asked(), IsEmpty());
    Heard();
    sim::DrawOnWhiteBoard(*anna);  // the user still wishes to watch Anna's whiteboard
    EXPECT_THAT(Heard(), ElementsAre("OnWhiteBoardRenderNotify"));
}

// The user's last request counts, even if the engine has not answered the one before.
TEST_F(WhiteBoard, AndScreenAreNeverSharedTogether) {
    const auto isBoard = [this] { return Share([](auto& share) { return share->IsInWbSharing(); }); };
    const auto isScreen = [this] { return Share([](auto& share) { return share->IsInSendScreenShare(); }); };
    // The engine's answer is still on its way when the screen share is asked for. When it arrives
    // a second later, the whiteboard must give way to the screen and not come back.
    world.DelayNext("startWbShareAux", 1s);
    Start();
    StartScreen();
    sim::Settle();
    sim::Clock::Advance(1s);
    EXPECT_TRUE(isScreen());
    EXPECT_FALSE(isBoard());
    Start();
    qvo_conf_data_stop_whiteboard();  // the whiteboard still waits for the end of the screen share
    sim::Settle();
    // Enough time for late answers and timers, so a share that was only put off would show up in
    // the checks.
    sim::Clock::Advance(10s);
    EXPECT_FALSE(isBoard());
    EXPECT_FALSE(isScreen());
    EXPECT_FALSE(IsSeenSharing());

    Heard();
    // This time the stop overtakes the answer to the start. The late success must not be told as a
    // started whiteboard.
    world.DelayNext("startWbShareAux", 1s);
    Start();
    qvo_conf_data_stop_whiteboard();
    sim::Settle();
    sim::Clock::Advance(10s);
    EXPECT_FALSE(isBoard());
    EXPECT_THAT(Heard(), Not(Contains(StartsWith("OnStartWhiteBoardNotify"))));
}

TEST_F(WhiteBoard, HasPagesThatCanBeSeenAndSaved) {
    // Begins with a value other than 0, so that the 0 below proves that the call has written it.
    unsigned int pageId = 7;
    EXPECT_EQ(qvo_conf_data_get_currentpage(SelfId(), QVO_COMPONENT_WHITEBOARD, 1, &pageId), 0);
    EXPECT_EQ(pageId, 0u);  // there is no page
    StartAndGo();
    const uint32_t docId = application.Last<QVOSDK::tagWhiteBoardInfo>().docId;
    EXPECT_EQ(qvo_conf_data_create_newpage(SelfId(), QVO_COMPONENT_WHITEBOARD, docId, 300, 200, &pageId), 0);
    EXPECT_NE(pageId, 0u);
    qvo_conf_data_set_currentpage(SelfId(), QVO_COMPONENT_WHITEBOARD, docId, pageId, 1);
    unsigned int current = 0;
    qvo_conf_data_get_currentpage(SelfId(), QVO_COMPONENT_WHITEBOARD, docId, &current);
    EXPECT_EQ(current, pageId);
    tagQvoPageInfo info{};
    qvo_conf_data_get_whiteboard_pageinfo(&info);
    // 300 is the width of the new page, not the 800 of the whiteboard, so the information follows
    // the current page.
    EXPECT_EQ(info.width, 300);

    const tagQvoPoint point{1, 1};
    qvo_conf_data_drawannotation_Start(SelfId(), &point);
    qvo_conf_data_drawannotation_update(SelfId(), &point);
    qvo_conf_data_drawannotation_done(SelfId(), 1);
    unsigned int width = 0, height = 0;
    void* surface = nullptr;
    qvo_conf_data_get_whiteboard_surface(&width, &height, &surface);
    // The lines below read through this pointer, so the test must stop here if there is no
    // surface.
    ASSERT_TRUE(surface);
    const auto* pixels = static_cast<const uint32_t*>(surface);
    // The point was drawn at column 1 of row 1. Pixels are stored row by row, which makes its
    // index width + 1, for example 301 at a width of 300. It is compared with the corner, where
    // nothing was drawn.
    EXPECT_NE(pixels[width + 1], pixels[0]);
    const TempFolder folder;
    const std::string path = folder.Path() + "/page.bmp";
    EXPECT_EQ(qvo_conf_data_save_pic(SelfId(), path.c_str()), 0);
    // A file of this size holds pixels and not just a header.
    EXPECT_GT(std::filesystem::file_size(path), 1000u);
}

TEST_F(WhiteBoard, ReportsThatItCannotBeSaved) {
    StartAndGo();
    tagAuxAnnoWaterMarkItem picture{};
    // This folder does not exist, so saving must give an error. The same picture with a path that
    // can be written succeeds below, which shows that only the path made the difference.
    CopyText(picture.path, "/nowhere/board.bmp");
    EXPECT_NE(qvo_conf_data_save_anno_pic(&picture), 0);
    const TempFolder folder;
    CopyText(picture.path, folder.Path() + "/board.bmp");
    EXPECT_EQ(qvo_conf_data_save_anno_pic(&picture), 0);
}

// A smart board draws by itself, so the engine reports no page.
TEST_F(WhiteBoard, OfASmartBoardBeginsWithoutAPage) {
    tagQvoMobileDataConfParams params{};
    params.quorbaAnnotationMethod = 1;
    // The setting has to be made before the start, which then is told exactly once.
    qvo_conf_data_init_data_conf_params(&params);
    Start();
    EXPECT_THAT(Asked(), Contains("call 46"));
    EXPECT_THAT(Heard(), ElementsAre("OnStartWhiteBoardNotify 0  {}"));
}

}  // namespace
