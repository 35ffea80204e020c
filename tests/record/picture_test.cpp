/*
 * Checks the parts from which recorded pictures are composed, without a meeting or a file: names
 * drawn as text, the rectangles of each layout, the stream for each window, and the one view that
 * is recorded when nothing is arranged. The text tests draw into a picture and measure the bright
 * area with InkOf. The layout tests compare with rectangles worked out by hand. The tests of views
 * fill a RecordViews and then change it step by step, so a later expectation depends on the
 * assignments before it.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

#include "confctrl/record/RecordLibrary.h"
#include "confctrl/record/RecordNameCacheMgr.h"
#include "confctrl/record/RecordTypePolicy.h"
#include "sim/clock.h"

namespace {

using namespace QVOSDK;
using testing::ElementsAre;

// InkOf uses these as the bounds and the row length, so it suits pictures of just this size.
constexpr uint32_t kWidth = 640;
constexpr uint32_t kHeight = 360;

/// The area that the text covers.
PictureArea InkOf(const I420Picture& picture) {
    // The edges start at the opposite ends, so the first bright pixel sets all four. Right and
    // bottom are exclusive: a single pixel at (5, 7) gives {5, 7, 1, 1}.
    uint32_t left = kWidth, top = kHeight, right = 0, bottom = 0;
    for (uint32_t y = 0; y < kHeight; ++y) {
        for (uint32_t x = 0; x < kWidth; ++x) {
            // Anything darker than 150 counts as background.
            if (picture.View().y[y * kWidth + x] < 150) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    // Right is at least 1 once a pixel was bright, so 0 means an empty picture.
    return right ? PictureArea{left, top, right - left, bottom - top} : PictureArea{};
}

bool Draw(const std::string& name, const I420View& target) {
    std::string error;
    return RecordLibrary::Load(error)->YuvName(name, target);
}

TEST(Names, AreDrawnInTheMiddleInAnyScript) {
    const char* const names[] = {
        "Anna Schmidt",         "张伟", "محمد علي", "Дмитрий", "राजेश कुमार", "O'Neill \U0001F600",
        "broken \xff\xfe utf-8"};
    for (const char* name : names) {
        I420Picture picture(kWidth, kHeight);
        ASSERT_TRUE(Draw(name, picture.View()));
        const PictureArea ink = InkOf(picture);
        EXPECT_GT(ink.width, 40u) << name;
        EXPECT_GT(ink.height, 15u) << name;
        EXPECT_LT(ink.height, 80u) << name;  // one line of text
        // Compares centres: ink from 200 with a width of 240 has its centre at 320. The vertical
        // tolerance is larger, since the ink's height depends on which letters reach above or
        // below the line.
        EXPECT_NEAR(ink.x + ink.width / 2.0, kWidth / 2.0, 8) << name;
        EXPECT_NEAR(ink.y + ink.height / 2.0, kHeight / 2.0, 12) << name;
    }
}

TEST(Names, StayInsideThePicture) {
    I420Picture picture(kWidth, kHeight);
    ASSERT_TRUE(Draw(std::string(500, 'W'), picture.View()));
    const PictureArea ink = InkOf(picture);
    EXPECT_GE(ink.y, 35u);
    EXPECT_LE(ink.y + ink.height, 325u);
    // A single line stays below 80 in the test above, so this height shows that the text was
    // broken into several lines, although it has no spaces.
    EXPECT_GT(ink.height, 150u);
}

TEST(Names, AreDrawnOnceWhileTheyAreInUse) {
    RecordNameCacheMgr names;
    const I420Picture* first = names.GetNameImage("first");
    // Adds kMaxNames - 1 names, so the cache is full but nothing has been replaced yet.
    for (size_t i = 1; i < RecordNameCacheMgr::kMaxNames; ++i) names.GetNameImage(std::to_string(i));
    // The same pointer means that the name was not drawn again. This call also makes "first" the
    // most recently used name, which leaves "1" as the oldest.
    EXPECT_EQ(names.GetNameImage("first"), first);
    names.GetNameImage("one more");  // replaces "1"
    EXPECT_EQ(names.GetNameImage("first"), first);
}

TEST(Names, AreLeftOutWhileNoThreadCanBeStarted) {
    sim::Clock::TakeOver();
    I420Picture picture(kWidth, kHeight);
    std::string error;
    // Loaded before the limit is set, so that only the drawing runs into it.
    const RecordLibrary* const library = RecordLibrary::Load(error);
    constexpr uid_t kNobody = 65534;
    const uid_t user = getuid();
    rlimit limit{};
    getrlimit(RLIMIT_NPROC, &limit);
    // Only the soft limit becomes 0. The hard limit stays, so that the process can raise the soft
    // one again.
    const rlimit none{0, limit.rlim_max};
    // The saved user id remains root, which lets the second setresuid return to it.
    if (user == 0) setresuid(kNobody, kNobody, user);  // root has no limit
    setrlimit(RLIMIT_NPROC, &none);
    // The result is checked later, when the limit and the user are back to normal.
    const bool isDrawn = library->YuvName("Anna", picture.View());
    setrlimit(RLIMIT_NPROC, &limit);
    if (user == 0) setresuid(user, user, user);
    EXPECT_FALSE(isDrawn);
    // Threads can be started again here, but the library does not try again so soon. Ten seconds
    // later it does.
    EXPECT_FALSE(library->YuvName("Anna", picture.View()))
        << "each attempt takes threads from the application";
    sim::Clock::Advance(std::chrono::seconds(10));
    EXPECT_TRUE(library->YuvName("Anna", picture.View()));
}

TEST(Layout, PlacesWidePicturesInAGallery) {
    struct Case {
        uint32_t windows;
        PictureArea small;  // in a picture of 1494 x 720
        PictureArea large;  // in a picture of 1920 x 924
        // A grid is built in full, so there can be more cells than windows: 3 windows get 2 x 2
        // cells and 10 get 4 x 3. More than 25 windows still get 25 cells.
        size_t cells;
    };
    // The grid is centred. One picture of 16:9 in 1494 x 720 is 1280 wide and starts at (1494 -
    // 1280) / 2 = 107. Two beside each other are 746 x 420 and start at (720 - 420) / 2 = 150 from
    // the top.
    constexpr Case kCases[] = {
        {1, {107, 0, 1280, 720}, {139, 0, 1642, 924}, 1}, {2, {0, 150, 746, 420}, {0, 192, 960, 540}, 2},
        {3, {107, 0, 640, 360}, {139, 0, 820, 462}, 4},   {6, {0, 80, 498, 280}, {0, 102, 640, 360}, 6},
        {7, {107, 0, 426, 240}, {139, 0, 546, 308}, 9},   {10, {0, 45, 372, 210}, {0, 57, 480, 270}, 12},
        {16, {107, 0, 320, 180}, {139, 0, 410, 230}, 16}, {17, {0, 24, 298, 168}, {0, 30, 384, 216}, 20},
        {25, {107, 0, 256, 144}, {139, 0, 328, 184}, 25}, {26, {107, 0, 256, 144}, {139, 0, 328, 184}, 25},
    };
    for (const Case& c : kCases) {
        const auto small = RecordLayoutPolicy(1494, 720).Build(RECORD_LAYOUT_GALLERY, c.windows);
        const auto large = RecordLayoutPolicy(1920, 924).Build(RECORD_LAYOUT_GALLERY, c.windows);
        EXPECT_EQ(small.size(), c.cells) << c.windows;
        EXPECT_TRUE(small[0] == LayoutRect{c.small}) << c.windows;
        EXPECT_TRUE(large[0] == LayoutRect{c.large}) << c.windows;
    }
}

TEST(Layout, PlacesSmallPicturesBesideAMainPicture) {
    const auto inset = [](uint32_t width, uint32_t height) {
        return RecordLayoutPolicy(width, height).Build(RECORD_LAYOUT_INSET, 2);
    };
    // The small picture has a sixth of the height, 924 / 6 = 154, and covers the upper right
    // corner of the main one: 1920 - 137 - 275 = 1508.
    EXPECT_TRUE(
        (inset(1920, 924) == std::vector<LayoutRect>{{{137, 0, 1645, 924}, 0}, {{1508, 0, 275, 154}, 1}}));
    EXPECT_TRUE(
        (inset(1494, 720) == std::vector<LayoutRect>{{{107, 0, 1280, 720}, 0}, {{1173, 0, 214, 120}, 1}}));
    const auto strip = RecordLayoutPolicy(1920, 924).Build(RECORD_LAYOUT_SIDE_STRIP, 3);
    // The strip has its six places even when they are not all needed: six times 154 fills the
    // height of 924. The last one starts at 5 * 154 = 770.
    ASSERT_EQ(strip.size(), 7u);
    EXPECT_TRUE((strip[6] == LayoutRect{{1645, 770, 275, 154}}));
}

TEST(Layout, FitsPicturesUndistorted) {
    // The smaller scale decides. Here it is 720 / 480 = 1.5, which gives 960 x 720 and bars of 160
    // at the sides.
    EXPECT_TRUE((YuvUtil::CalcFitRect(1280, 720, 640, 480) == PictureArea{160, 0, 960, 720}));
    // Scaled by 2 / 3, the height would be 533.3. The result has the even height 532.
    EXPECT_TRUE((YuvUtil::CalcFitRect(1280, 720, 1920, 800) == PictureArea{0, 93, 1280, 532}));
    EXPECT_TRUE((YuvUtil::CalcFitRect(1280, 720, 1920, 1080) == PictureArea{0, 0, 1280, 720}));
}

/// What each window shows: "anna 640", "me", "share".
std::vector<std::string> Assign(const std::vector<tagRecordWndInfo>& windows) {
    // Anna has a large stream of 1280 and a small one of 640, so the width in the result tells
    // which of them a window got.
    RecordViews views;
    views.local = {1, "me", 0, 0, true};
    views.major = {2, "anna", 1280, 720, true};
    views.normal = {{2, {2, "anna", 640, 360, true}}, {3, {3, "bert", 320, 180, true}}};
    views.serverMultiPicture = {0, "mix", 960, 540, true};
    RecordMultiPolicy policy(9);
    EXPECT_TRUE(policy.LocalRecordLayout({1, RECORD_LAYOUT_GALLERY}, windows, views));
    // The same arrangement a second time is no change, so the answer is false.
    EXPECT_FALSE(policy.LocalRecordLayout({1, RECORD_LAYOUT_GALLERY}, windows, views));
    std::vector<std::string> result;
    for (const auto& cell : policy.GetCells()) {
        const RecordCellContent& content = cell->content;
        std::string text = content.isShare ? "share" : content.pId;
        if (content.originWidth) text += " " + std::to_string(content.originWidth);
        result.push_back(text);
    }
    return result;
}

TEST(Layout, GivesEachWindowItsStream) {
    // The second number is the user id, and nobody has the id 9. The third marks a share and the
    // fourth the servers' composed picture.
    const tagRecordWndInfo me{0, 1, 0, 0}, anna{0, 2, 0, 0}, bert{1, 3, 0, 0}, gone{1, 9, 0, 0};
    const tagRecordWndInfo share{0, 2, 1, 0}, mix{0, 5, 0, 1}, speaker{0, 0, 0, 0};
    // The first window for Anna gets her large stream. The window of the unknown user stays, but
    // is empty.
    EXPECT_THAT(Assign({anna, bert, me, gone}), ElementsAre("anna 1280", "bert 320", "me", ""));
    // The large stream is given away once, so the second window falls back to the small one.
    EXPECT_THAT(Assign({anna, anna}), ElementsAre("anna 1280", "anna 640"));
    // Beside a window for the speaker, whose id is 0, Anna's own window gets the small stream.
    EXPECT_THAT(Assign({speaker, anna}), ElementsAre("0", "anna 640"));
    // The share has Anna's id too, but does not use up her large stream.
    EXPECT_THAT(Assign({share, mix, anna}), ElementsAre("share", "mix 960", "anna 1280"));
}

TEST(RecordedVideo, IsTheLargeOrTheSpeakersOrTheUsers) {
    const RecordView anna{2, "anna", 640, 360, true};
    const auto pick = [](const RecordViews& views, bool isInConf = true) {
        const RecordedView recorded =
            RtcRecorderPolicy::GetRecordViewInfo(views, 1, [=](uint32_t) { return isInConf; });
        return recorded.view.pid + (recorded.isLocal ? " local" : "");
    };
    RecordViews views;
    // Without any view the user is recorded, even with an empty name.
    EXPECT_EQ(pick(views), " local");
    views.local = {1, "me", 0, 0, true};
    EXPECT_EQ(pick(views), "me local");
    views.normal = {{2, anna}};
    views.maxSpeaker = {2, "anna", 0, 0, false};
    EXPECT_EQ(pick(views), "anna");
    views.maxSpeaker = {3, "bert", 0, 0, false};  // is in no window
    // Bert speaks but cannot be seen, so the shown video of Anna is preferred.
    EXPECT_EQ(pick(views), "anna");
    EXPECT_EQ(pick(views, false), "me local");  // Anna has left
    views.normal.clear();
    // With no shown video left, the speaker is chosen although no window shows him.
    EXPECT_EQ(pick(views), "bert");
    views.maxSpeaker = views.local;
    EXPECT_EQ(pick(views), "me local");
    views.serverMultiPicture = {0, "mix", 960, 540, false};
    // The composed picture goes before the speaker, and the large window below goes before both.
    EXPECT_EQ(pick(views), "mix");
    views.major = views.local;  // the user speaks, and the large window shows the speaker
    EXPECT_EQ(pick(views), "me local");
    views.major = anna;
    EXPECT_EQ(pick(views), "anna");

    const RecordedView recorded{anna, false};
    SizeFilter sizes;
    EXPECT_TRUE(RtcRecorderPolicy::NeedRecordRtcSvcFrame(recorded, "anna", 640, 360, sizes));
    // Anna's other stream has a different size and must not get into the recording.
    EXPECT_FALSE(RtcRecorderPolicy::NeedRecordRtcSvcFrame(recorded, "anna", 320, 180, sizes));
    EXPECT_FALSE(RtcRecorderPolicy::NeedRecordRtcSvcFrame(recorded, "bert", 640, 360, sizes));
    // Frames with the id "0" are accepted although neither the id nor the size fits the recorded
    // view.
    EXPECT_TRUE(RtcRecorderPolicy::NeedRecordRtcSvcFrame(recorded, "0", 320, 180, sizes));
}

TEST(RecordedVideo, IsNotShownWithoutAWindow) {
    RecordViews views;
    views.maxSpeaker = {2, "anna", 640, 360, true};  // the view from when Anna began to speak
    const RecordedView recorded =
        RtcRecorderPolicy::GetRecordViewInfo(views, 1, [](uint32_t) { return true; });
    EXPECT_EQ(recorded.view.userId, 2u);
    // The speaker is still chosen, but the old mark isShown must not survive when no window shows
    // this video.
    EXPECT_FALSE(recorded.view.isShown);
}

}  // namespace
