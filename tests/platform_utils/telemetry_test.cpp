/*
 * Feeds events into the simulated telemetry library, through its C functions and through
 * CommonUtil, and reads back what was kept. Both ways end in one store for the whole process, so a
 * test that reads tracks by position empties it first. A timed event goes from a start over its
 * steps to a finish, and its index text ties these calls together.
 */
#include "sim/telemetry.h"

#include <gmock/gmock.h>

#include <cstring>
#include <thread>

#include "oko_track.h"
#include "qvo_utils/common_util.h"

namespace {

using commonutil::CommonUtil;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr char kIndex[] = "ut_index_join_conf";

commonutil::tagQvoUtilSpecialParam Track(const char* eventName, const char* resultCode) {
    commonutil::tagQvoUtilSpecialParam track{};
    strcpy(track.type, "1");
    strcpy(track.eventName, eventName);
    strcpy(track.resultCode, resultCode);
    // The reader has to stop at the size of the array, which is why 8192 characters are expected
    // below.
    memset(track.args, 'x', sizeof track.args);  // without a terminating zero
    return track;
}

TEST(Telemetry, KeepsEventsOfBothInterfacesInOrder) {
    sim::ClearTelemetry();
    CommonUtil::getInst().UTAddUserTrack(Track("one", "-1"));
    const TrackUserTrackParam direct{.type = "1", .eventName = "two", .args = "{}"};
    EXPECT_EQ(Track_AddUserTrack(&direct), 0);
    // The refused null must leave no entry, or the count of two below would not hold.
    EXPECT_NE(Track_AddUserTrack(nullptr), 0);

    const auto tracks = sim::UserTracks();
    ASSERT_THAT(tracks, SizeIs(2));
    EXPECT_EQ(tracks[0].resultCode, "-1");
    EXPECT_EQ(tracks[0].confId, "");
    EXPECT_THAT(tracks[0].args, SizeIs(8192));
    EXPECT_EQ(tracks[1].eventName, "two");
    // A pointer left null in the C record is kept as no value, while the empty confId array above
    // becomes an empty text.
    EXPECT_EQ(tracks[1].resultCode, std::nullopt);
    EXPECT_THAT(sim::UserTracks("two"), SizeIs(1));
}

TEST(Telemetry, PairsTimedEventsOfBothInterfaces) {
    sim::ClearTelemetry();
    CommonUtil& util = CommonUtil::getInst();
    const uint32_t length = strlen(kIndex);
    util.UTStartEvent(kIndex, length);
    util.UTAddSubEvent(kIndex, length, {"lost by the new start", true});
    // Starting the same index again drops the step noted so far.
    util.UTStartEvent(kIndex, length);
    util.UTAddSubEvent(kIndex, length, {"NMXInit", true});
    util.UTAddSubEvent(kIndex, length, {"JoinRoom", false});
    const TrackUserTrackParam end{.type = "1", .eventName = "joined"};
    // The start came through CommonUtil and the finish comes through the C function, so both must
    // share the open events.
    EXPECT_EQ(Track_FinishEvent(kIndex, &end), 0);
    // The finish before has used up the start, so this event is recorded without a duration or
    // steps.
    util.UTFinishEvent(kIndex, length, Track("again", "0"));

    const auto tracks = sim::UserTracks();
    ASSERT_THAT(tracks, SizeIs(2));
    EXPECT_EQ(tracks[0].indexName, kIndex);
    EXPECT_TRUE(tracks[0].milliseconds.has_value());
    EXPECT_TRUE(
        (tracks[0].steps == std::vector<sim::UserTrack::Step>{{"NMXInit", true}, {"JoinRoom", false}}));
    EXPECT_FALSE(tracks[1].milliseconds.has_value());
    EXPECT_THAT(tracks[1].steps, IsEmpty());
}

TEST(Telemetry, KeepsTheArgumentsOfOtherCalls) {
    Track_AddTraceApiLog(0, 3, "%s called. %d%%", "RtcLeaveRoom", 50);
    // This variant takes finished text, so the %s is kept and asks for no argument.
    Track_AddTraceApiLogStr(9, 8, "100%s");
    track_rtc_error("rtc JoinRoom", -17, nullptr);
    EXPECT_THAT(
        sim::TrackCalls("Track_AddTraceApiLog"),
        ElementsAre(ElementsAre("0", "3", "RtcLeaveRoom called. 50%"), ElementsAre("9", "8", "100%s")));
    EXPECT_THAT(sim::TrackCalls("track_rtc_error"), ElementsAre(ElementsAre("rtc JoinRoom", "-17", "")));
}

TEST(Telemetry, LimitsItsMemoryWithManyThreads) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            const TrackUserTrackParam track{.type = "1", .eventName = "many"};
            for (int round = 0; round < 2000; ++round) {
                Track_MsgDotCount(0);
                Track_MsgDotCount(round);  // most of these numbers belong to no module
                Track_AddUserTrack(&track);
                Track_AddTraceApiLog(3, 0, "%d", round);
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
    // Each thread counts 0 in all 2000 rounds and once more when round itself is 0, which makes 4
    // * (2000 + 1).
    EXPECT_EQ(sim::TrackedMessages(0), 4 * 2001U);
    EXPECT_EQ(sim::TrackedMessages(2000), 0U);
    // The threads sent 8000 events and 8000 log lines, so a part of both must have been dropped.
    EXPECT_LT(sim::UserTracks().size(), 5000U);
    EXPECT_LT(sim::TrackCalls("Track_AddTraceApiLog").size(), 5000U);
}

}  // namespace
