/*
 * Checks COPY_FIELDS, which copies the named fields between two structs of different layout, and
 * CopyText, which fills one fixed-size text. Both give 0 on success, and a text that does not fit
 * leaves its target empty.
 */
#include "util/Copy.h"

#include <gmock/gmock.h>

#include "sim/log_capture.h"

namespace {

enum Color : uint32_t { kRed, kBlue };
struct Small {
    char name[4];
    uint32_t color;
    int64_t time;
    uint32_t marks[2];
    std::string note;
    char tags[2][4];
};
struct Large {
    uint32_t marks[2];
    char name[8];
    Color color;
    int32_t time;
    char note[8];
    char tags[2][8];
};

TEST(CopyFields, CopiesByNameDespiteOtherOrderAndWidth) {
    // The structs differ in field order, integer width and text type, so a copy by position or by
    // raw memory would fail here.
    const Large from{{1, 2}, "abc", kBlue, -5, "why", {"x", "yz"}};
    Small to{};
    EXPECT_EQ(COPY_FIELDS(to, from, name, color, time, marks, note, tags), 0);
    EXPECT_STREQ(to.name, "abc");
    EXPECT_EQ(to.color, 1u);
    EXPECT_EQ(to.time, -5);
    EXPECT_THAT(to.marks, testing::ElementsAre(1, 2));
    EXPECT_EQ(to.note, "why");
    EXPECT_STREQ(to.tags[1], "yz");

    Large back{};
    EXPECT_EQ(COPY_FIELDS(back, to, name, color, note), 0);
    EXPECT_EQ(back.color, kBlue);
    EXPECT_STREQ(back.note, "why");
}

TEST(CopyFields, EmptiesTextsThatDoNotFitAndLogsThatOnce) {
    sim::LogCapture log;
    Large from{};
    std::memset(from.name, 'a', sizeof from.name);  // without a terminating zero
    Small to{"old", 7, 0, {}, "", {}};
    from.tags[0][0] = from.tags[0][1] = from.tags[0][2] = from.tags[0][3] = 'b';
    from.color = kBlue;
    // The error codes add up: name and tags fail with ERANGE each. The four letters in tags[0]
    // need a fifth byte for the zero. The color after them is still copied.
    EXPECT_EQ(COPY_FIELDS(to, from, name, tags, color), 2 * ERANGE);
    EXPECT_STREQ(to.name, "");
    EXPECT_EQ(to.color, 1u);
    EXPECT_EQ(log.Count("secure func return err: "), 1u);

    char field[3];
    // Two letters and the terminating zero fill the three bytes exactly.
    EXPECT_EQ(CopyText(field, "ab"), 0);
    EXPECT_NE(CopyText(field, std::string("abc")), 0);
    EXPECT_STREQ(field, "");
    EXPECT_EQ(CopyText(field, static_cast<const char*>(nullptr)), 0);
}

}  // namespace
