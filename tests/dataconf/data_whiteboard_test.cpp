/*
 * Checks the whiteboard and the drawings on it through DataLogicManager, against the simulated
 * conference library. The fixture adds helpers for starting a board, drawing a line and searching
 * a rectangle to InDataConf. Tests then compare three things: what the application heard, what the
 * getters return, and which library operations were called. Heard() hands over the reports so far,
 * so many tests call it just to drop those of the preparation. Trouble is arranged with RefuseNext
 * or LoseNext before the step that it should hit, or raised directly as a library event.
 */
#include <filesystem>
#include <span>

#include "dataconf/in_data_conf.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/share_records.h"
#include "support/temp_folder.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

using QVOSDK::tagWhiteBoardInfo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The error text stands between the result and the braces. It is empty on success, hence the two
// spaces; a failed start has "start whiteboard failed" there.
constexpr char kStarted[] = "OnStartWhiteBoardNotify 0  {}";

struct Whiteboard : InDataConf {
    // Also takes the start report out of the list, so that a later Heard() holds only what came
    // after it.
    void StartBoard() {
        OnLogic([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
    }
    /// Draws a line through these points.
    void Draw(std::vector<tagQvoPoint> points) {
        // The first point is used twice, as the start and as the first update, so the list must
        // not be empty. The whole line is drawn within one call on the logic thread, so no other
        // work comes between its points.
        Do([&] {
            front.DrawAnnotationStart(points.front());
            for (const tagQvoPoint& point : points) front.AnnotationCreateUpdate(point);
            front.createAnnoDone();
        });
    }
    tagQvoAnnotationSet At(const tagQvoHitTestRectParam& rect) {
        // Zeroed first, so the count is 0 if the search fills in nothing.
        tagQvoAnnotationSet found{};
        OnLogic([&] { front.HitTestAnnotationRect(&rect, &found); });
        return found;
    }
};

TEST_F(Whiteboard, HasAPageFromItsStartToItsEnd) {
    StartBoard();
    const auto board = application.Last<tagWhiteBoardInfo>();
    EXPECT_EQ(board.isSender, 1u);
    EXPECT_NE(board.docId, 0u);
    EXPECT_NE(board.pageId, 0u);

    uint32_t page = 0;
    Do([&] { front.GetCurrentPage(QVO_COMPONENT_WHITEBOARD, board.docId, &page); });
    EXPECT_EQ(page, board.pageId);
    tagQvoPageInfo info{};
    Do([&] {
        front.SetWhiteboardOrigin(-20, 30);
        front.GetWhiteboardPageInfo(&info);
    });
    EXPECT_GT(info.width, info.height);  // the proportions of the screen
    EXPECT_GT(info.height, 0);
    EXPECT_EQ(info.orgX, -20);
    EXPECT_EQ(info.orgY, 30);
    EXPECT_EQ(info.zoomPercent, 100);

    OnLogic([&] { front.StopWB(); });
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 1"));
    EXPECT_EQ(Count("oko_conf_ds_delete_doc"), 1u);
    // A minute is waited to show that no timer of the ended board reports a second end or a
    // failure.
    Wait(1min);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Whiteboard, DrawingsCanBeFoundErasedAndSaved) {
    StartBoard();
    Draw({{10, 10}, {50, 50}});
    Draw({{200, 200}, {210, 250}});
    // The rectangle up to (60, 60) holds only the first line; the second begins at (200, 200).
    const tagQvoAnnotationSet one = At({0, 0, 60, 60, 0});
    ASSERT_EQ(one.count, 1u);
    EXPECT_EQ(At({0, 0, 300, 300, 0}).count, 2u);
    EXPECT_EQ(At({40, 40, 60, 60, 0}).count, 1u);  // the end of the line
    tagQvoAnnotationSet onLine{};
    // This horizontal line at y = 200 runs from x = 190 to 220 and so crosses the second drawing
    // at its first point.
    const tagQvoHitTestLineParam line{190, 200, 220, 200, 0};
    OnLogic([&] { front.HitTestAnnotationLine(&line, &onLine); });
    ASSERT_EQ(onLine.count, 1u);
    EXPECT_NE(onLine.ids[0], one.ids[0]);

    Do([&] { front.EraseAnnotation(&one); });
    EXPECT_EQ(At({0, 0, 300, 300, 0}).count, 1u);
    const TempFolder folder;
    const std::string path = folder.Path() + "/board.bmp";
    EXPECT_EQ(OnLogic([&] { return front.saveAnnoPic(path); }), SDKERR_SUCCESS);
    EXPECT_GT(std::filesystem::file_size(path), 1000u);

    tagAuxAnnoWaterMarkItem marked{};
    // With the file name, the path is longer than 260 characters, while the folder's own name of
    // 250 stays within the usual limit of 255.
    const std::string deep = folder.Path() + '/' + std::string(250, 'a');
    std::filesystem::create_directory(deep);
    CopyText(marked.path, deep + "/marked.bmp");
    EXPECT_EQ(OnLogic([&] { return front.SaveAnnoPic(&marked); }), SDKERR_SUCCESS);
    EXPECT_TRUE(std::filesystem::exists(marked.path));
    // The folder "nowhere" was not created, so the picture cannot be written and the call must say
    // so.
    CopyText(marked.path, folder.Path() + "/nowhere/marked.bmp");
    EXPECT_NE(OnLogic([&] { return front.SaveAnnoPic(&marked); }), SDKERR_SUCCESS);

    // One of the two drawings was erased above, so one is left to be found until everything is
    // cleared.
    EXPECT_EQ(OnLogic([&] { return front.IsExistAnnoDets(); }), 1u);
    Do([&] { front.ClearAnnotation(); });
    EXPECT_EQ(OnLogic([&] { return front.IsExistAnnoDets(); }), 0u);
}

/// The page may be larger than the picture of it.
TEST_F(Whiteboard, LinesHaveNoGaps) {
    StartBoard();
    // The line runs far beyond both sides of the picture, so it must cover every pixel of row 20.
    Draw({{-9000, 20}, {9000, 20}});
    uint32_t width = 0, height = 0;
    void* pixels = nullptr;
    Do([&] { front.getWBSurfaceBMP(&width, &height, &pixels); });
    ASSERT_NE(pixels, nullptr);
    // The picture has one 32-bit value per pixel, so row 20 begins 20 * width values after its
    // start.
    const std::span row(static_cast<const uint32_t*>(pixels) + 20 * width, width);
    EXPECT_THAT(row, testing::Each(row[0]));
    // A row of bare background would also be uniform. The top left pixel, which the line does not
    // touch, shows that the row is really drawn on.
    EXPECT_NE(row[0], *static_cast<const uint32_t*>(pixels)) << "ink";
}

TEST_F(Whiteboard, UserDrawsOnTheCurrentPage) {
    StartBoard();
    Draw({{10, 10}, {50, 50}});
    const uint32_t docId = application.Last<tagWhiteBoardInfo>().docId;
    uint32_t pageId = 0;
    Do([&] {
        front.CreateNewPage(QVO_COMPONENT_WHITEBOARD, docId, 800, 600, &pageId);
        front.SetCurrentPage(QVO_COMPONENT_WHITEBOARD, docId, pageId, 1);
    });
    Heard();
    EXPECT_EQ(application.Last<tagWhiteBoardInfo>().pageId, pageId);
    // The first drawing belongs to the old page. The search looks at the current page, which is
    // still empty.
    EXPECT_EQ(At({0, 0, 300, 300, 0}).count, 0u);
    Draw({{10, 10}, {50, 50}});
    EXPECT_EQ(At({0, 0, 300, 300, 0}).count, 1u);
    EXPECT_EQ(Library().LastCall("oko_conf_annotation_create_start")->args[3], std::to_string(pageId));
}

TEST_F(Whiteboard, NameOfTheAnnotatorIsShownIfSet) {
    Do([&] { front.SetShowAnnotatorName(1); });
    StartBoard();
    Draw({{10, 10}, {50, 50}});
    Heard();
    EXPECT_EQ(Count("oko_conf_annotation_add_annot_name"), 1u);
}

TEST_F(Whiteboard, AnnotationGoesToTheShare) {
    Draw({{10, 10}, {50, 50}});
    // With neither a whiteboard nor a share there is nothing to draw on, so the library is not
    // even asked.
    EXPECT_EQ(Count("oko_conf_annotation_create_start"), 0u);
    EXPECT_EQ(OnLogic([&] { return front.saveAnnoPic("nowhere"); }), SDKERR_FAILED);
    ShareScreen();
    Draw({{10, 10}, {50, 50}});
    EXPECT_EQ(Library().LastCall("oko_conf_annotation_create_start")->args[1], "2");
    OnLogic([&] { front.StartShareAnnotation(); });
    EXPECT_THAT(Heard(), ElementsAre("OnStartAnnotationNotify 0 0", "OnSharingStateNotify 1"));
    // While the annotation runs, a refused end is passed on as a failure and nothing is reported,
    // so the caller can try again. The second call ends it and brings the report.
    Library().RefuseNext("oko_conf_as_end_annotation", 3);
    EXPECT_EQ(qvo_conf_data_stop_annotation(0),
              int(SDKERR_FAILED));  // the other participants still see the drawing
    EXPECT_EQ(qvo_conf_data_stop_annotation(0), 0);
    EXPECT_THAT(Heard(), ElementsAre("OnSharingStateNotify 0"));
    // The annotation has already ended, so a refusal here no longer matters and the function
    // returns success.
    Library().RefuseNext("oko_conf_as_end_annotation", 3);
    EXPECT_EQ(qvo_conf_data_stop_annotation(0), 0);  // no participant sees a drawing any more
    Library().RefuseNext("oko_conf_as_begin_annotation", 3);
    OnLogic([&] { front.StartShareAnnotation(); });
    EXPECT_THAT(Heard(), ElementsAre(testing::StartsWith("OnStartAnnotationNotify 1")));
}

TEST_F(Whiteboard, UserFollowsTheWhiteboardOfAParticipant) {
    auto anna = world->Join("Anna");
    Heard();
    ASSERT_TRUE(sim::StartWhiteBoard(anna));
    Heard();
    const auto board = application.Last<tagWhiteBoardInfo>();
    EXPECT_STREQ(board.name, "Anna");
    EXPECT_EQ(board.isSender, 0u);
    sim::TurnWhiteBoardPage(anna);
    EXPECT_THAT(Heard(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
    EXPECT_NE(application.Last<tagWhiteBoardInfo>().pageId, board.pageId);

    OnLogic([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
    // 4294967295 is -1 as an unsigned number. Anna's board stays, and the next check shows that
    // the failed start has not overwritten what is known of it.
    EXPECT_THAT(Heard(), ElementsAre("OnStartWhiteBoardNotify 4294967295 start whiteboard failed {}"));
    EXPECT_STREQ(qvoconflogic::CallbackToQvosdkHelper::GetRecvWhiteBoardInfo().name, "Anna");
    sim::StopWhiteBoard(anna);
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 0"));
    StartBoard();
}

TEST_F(Whiteboard, ParticipantsWhiteboardIsShownAlsoAfterARefusal) {
    const auto anna = world->Join("Anna");
    Heard();
    for (const bool isEndedFirst : {false, true}) {
        // The page of Anna's board cannot be set at first, so nothing is reported yet. Within 6
        // seconds a repeated attempt brings one report, unless she has ended the board meanwhile;
        // then there must be none.
        Library().RefuseNext("oko_conf_ds_set_current_page", 3);
        ASSERT_TRUE(sim::StartWhiteBoard(anna));
        EXPECT_THAT(Heard(), IsEmpty());
        if (isEndedFirst) sim::StopWhiteBoard(anna);
        Wait(6s);
        EXPECT_EQ(Heard().size(), isEndedFirst ? 0u : 1u);
        sim::StopWhiteBoard(anna);
        Heard();
    }
}

TEST_F(Whiteboard, PageCanBeReportedBeforeItsOwner) {
    constexpr uint32_t kOwner = 2, kReleased = 3, kWhiteBoard = 2;
    ASSERT_TRUE(sim::StartWhiteBoard(world->Join("Anna")));
    Heard();
    const auto board = application.Last<tagWhiteBoardInfo>();
    // The board is released first, and only then does a page arrive. The page alone must not count
    // as a new board; once an owner is known, the page received earlier is enough to report it.
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kReleased, kWhiteBoard, 0, 4711, 0});
    sim::RaiseDataConfEvent(COMPT_MSG_WB_ON_CURRENT_PAGE_IND, board.docId, board.pageId);
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 0"));
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kOwner, kWhiteBoard, 0, 4711, 0});
    EXPECT_THAT(Heard(), ElementsAre("OnReceiveWhiteBoardNotify {}"));
}

TEST_F(Whiteboard, UserCanTakeOverTheWhiteboardOfAParticipant) {
    constexpr uint32_t kAnswer = 1, kWhiteBoard = 2;
    ASSERT_TRUE(sim::StartWhiteBoard(world->Join("Anna")));
    Heard();
    // The library's own answer is lost, so that the test can give the answer itself, with result
    // 0. Anna's board must be reported as ended before the user's begins.
    Library().LoseNext("oko_conf_operate_token");
    OnLogic([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kAnswer, kWhiteBoard, 0, 0, 0});
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 0", "OnStartWhiteBoardNotify 0  {}"));
}

TEST_F(Whiteboard, ParticipantCanTakeOverTheUsersWhiteboard) {
    constexpr uint32_t kOwner = 2;
    constexpr uint32_t kWhiteBoard = 2;
    StartBoard();
    // Another member, 4711, becomes the owner. The application hears the end with 1, as for a
    // board of its own; 0 is used for the board of a participant.
    sim::RaiseDataConfEvent(COMPT_TOKEN_MSG, 0, 0, tagCOMPT_TOKEN_INFO{kOwner, kWhiteBoard, 0, 4711, 0});
    EXPECT_THAT(Heard(), ElementsAre("OnStopWhiteBoardNotify 1"));
    EXPECT_FALSE(OnLogic([&] { return front.IsSendSharing(); }));
}

TEST_F(Whiteboard, FailsAndIsReleasedWithoutAPage) {
    for (const char* operation : {"oko_conf_ds_new_doc", "oko_conf_ds_new_page"}) {
        Library().RefuseNext(operation, 1);
        OnLogic([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
        EXPECT_THAT(Heard(), ElementsAre("OnStartWhiteBoardNotify 4294967295 start whiteboard failed {}"));
        // No late report may follow the failure. The start after the loop shows that the failed
        // attempts have not kept the whiteboard occupied.
        Wait(1min);
        EXPECT_THAT(Heard(), IsEmpty());
    }
    StartBoard();
}

}  // namespace
