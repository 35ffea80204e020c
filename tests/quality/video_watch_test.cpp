/*
 * Sends lists of wanted pictures through the conference policy and compares the views, sizes and
 * calls that arrive at the engine double. A list is checked as a whole before it replaces the
 * views in use. The later tests call the size functions directly, without a meeting. Sizes depend
 * on the processor level and the resolution mode, which are global, so tests set them before they
 * rely on them.
 */
#include "confctrl/IConfPolicy.h"
#include "conffactory/ConfFactory.h"
#include "nmxadaptor/WatchLevels.h"
#include "process/ModuleInitializer.h"
#include "quality/measured_meeting.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/display_records.h"
#include "sipreg/LoginInfo.h"
#include "util/PublicUtil.h"

namespace {

using namespace QVOSDK;
using testing::ElementsAre;
using Items = std::vector<tagGeneralWatchItemParam>;

tagGeneralWatchItemParam Item(uint32_t userId, QvoWindowHandle render, tagWatchType type = WATCH_NORMAL,
                              uint32_t level = 0, uint32_t isCombined = 0) {
    return {.userId = userId,
            .render = render,
            .watchType = type,
            .resolutionLevel = static_cast<tagQvoGeneralWatchResolutionLevel>(level),
            .isCombined = isCombined};
}

class Watching : public JoinedMeeting {
protected:
    Watching() {
        // The largest size depends on the processor level. The sizes expected below hold for the
        // low one.
        OnLogic([] { ModuleInitializer::GetInstance().SetCpuLevel(CPU_LEVEL_LOW); });
        conf.JoinMany(30);  // with the userIds from 2 on
        sim::Settle();
    }
    tagSDKERR Watch(Items items) {
        return OnLogic(
            [&] { return GetConfFactory()->GetConfObject()->GetConfPolicy()->GeneralWatch(items); });
    }
    /// "userId width x height" of each view that the engine got.
    std::vector<std::string> Views() {
        return OnLogic([] {
            std::vector<std::string> views;
            for (const SvcBindDecoderInfo& view : EngineDouble::Get().views) {
                views.push_back(std::to_string(view.userId) + " " + std::to_string(view.width) + "x" +
                                std::to_string(view.height));
            }
            return views;
        });
    }
};

// Each item has a window of its own, 101 and up, so only the number of items can be a reason to
// refuse the list.
Items Many(uint32_t count) {
    Items items;
    for (uint32_t i = 1; i <= count; ++i) items.push_back(Item(i, 100 + i));
    return items;
}

// At most 26 views are allowed. Two items may share a window only if both are combined, and the
// speaker and a chosen person cannot both take the main stream. A plain item needs a userId other
// than 0.
TEST_F(Watching, RefusesViewsThatContradictEachOther) {
    const struct {
        Items items;
        tagSDKERR result;
    } kCases[] = {
        {Many(26), SDKERR_SUCCESS},
        {Many(27), SDKERR_WATCH_TOO_MANY},
        {{Item(1, 5), Item(2, 5)}, SDKERR_WATCH_REPEATED},
        {{Item(1, 5, WATCH_NORMAL, 0, 1), Item(2, 5, WATCH_NORMAL, 0, 1)}, SDKERR_SUCCESS},
        {{Item(1, 5, WATCH_NORMAL, 0, 1), Item(2, 5)}, SDKERR_WATCH_REPEATED},
        {{Item(0, 5, WATCH_SPEAKER), Item(1, 6, WATCH_CHOSEN)}, SDKERR_WATCH_MAIN_STREAM_TWICE},
        {{Item(0, 5, WATCH_SPEAKER)}, SDKERR_SUCCESS},
        {{Item(0, 5)}, SDKERR_WATCH_MISSING_VALUE},
        {{Item(0, 5), Item(1, 5)}, SDKERR_WATCH_MISSING_VALUE},  // the first fault counts
    };
    for (const auto& [items, result] : kCases) {
        // Starts from one known view. After a refusal this view must still be there, so Views()
        // has one entry and not, for example, 27.
        Watch(Many(1));
        EXPECT_EQ(Watch(items), result);
        EXPECT_EQ(Views().size(), result == SDKERR_SUCCESS ? items.size() : 1);
    }
}

TEST_F(Watching, PutsTheLargePictureFirstAndRequestsSizes) {
    EXPECT_EQ(Watch({Item(3, 13, WATCH_NORMAL, 2), Item(4, 14, WATCH_NORMAL, 4), Item(5, 15, WATCH_CHOSEN, 0),
                     Item(3, 16, WATCH_NORMAL, 1000)}),
              SDKERR_SUCCESS);
    // The chosen person moves to the front and the others keep their order. Level 1000 is not a
    // known one and still gives a size. Nothing is larger than 640x360 here.
    EXPECT_THAT(Views(), ElementsAre("5 640x360", "3 640x360", "4 320x180", "3 640x360"));
    // Only some companies allow smaller sizes.
    OnLogic([] { GetLoginInfo().corpResource.noLowestWatchLevel = 0; });
    // The same request gave 320x180 above.
    Watch({Item(4, 14, WATCH_NORMAL, 4)});
    EXPECT_THAT(Views(), ElementsAre("4 160x90"));

    Watch({Item(5, 15, WATCH_SPEAKER, 0)});
    EXPECT_THAT(Views(), ElementsAre("0 640x360"));  // 0 stands for the speaker

    PublicUtil::SetVideoResolutionMode(QVO_VIDEO_RESOLUTION_180P);
    Watch({Item(3, 13, WATCH_NORMAL, 0), Item(9, 14, WATCH_SERVER_MULTI_PIC, 0)});
    // The mode limits the picture of one person, but not the one that the server composes. That
    // one is requested with userId 0, although the item names 9.
    EXPECT_THAT(Views(), ElementsAre("3 320x180", "0 1920x1080"));
}

/// An unknown userId has no name. For the engine, an empty name means the speaker, so the library leaves this
/// picture out.
TEST_F(Watching, ShowsNoPictureForAnUnknownUserId) {
    EXPECT_THAT(EngineHearsAfter([&] {
                    Watch({Item(2, 5), Item(999, 6)});
                }),
                ElementsAre("RtcMuteAllRemoteAux", "RtcSetAllSvcVideo 1"));
    // Without the unknown person nothing is left to show, so the engine hears the same as for an
    // empty list.
    EXPECT_THAT(EngineHearsAfter([&] { Watch({Item(999, 6, WATCH_CHOSEN)}); }),
                ElementsAre("RtcMuteAllRemoteAux", "RtcMuteAllRemoteVideo 1"));
}

TEST_F(Watching, ReportsRefusalsOfTheEngine) {
    // The double now answers with this error, which must come back unchanged from Watch.
    OnLogic([] { EngineDouble::Get().result = 900000007; });
    EXPECT_EQ(Watch(Many(1)), 900000007u);
    EXPECT_EQ(Watch({}), 900000007u);  // the result for the shares; a refusal to hide videos does not count
    OnLogic([] { EngineDouble::Get() = {}; });
    EXPECT_THAT(EngineHearsAfter([&] { Watch({}); }),
                ElementsAre("RtcMuteAllRemoteAux", "RtcMuteAllRemoteVideo 1"));
    // The share is requested and the videos are hidden, as the list contains none.
    EXPECT_THAT(EngineHearsAfter([&] { Watch({Item(1, 5, WATCH_AUX_SHARE)}); }),
                ElementsAre("RtcSetAllSvcAux 1", "RtcMuteAllRemoteVideo 1"));
}

// The two functions count differently: level 8 is 1280x720 in the first and 160x90 in the last.
TEST(WatchLevels, UseTheLastLevelForUnknownValues) {
    EXPECT_EQ(GetRtcResolutionByLevel(QVO_WATCH_LEVEL_8), (Resolution{1280, 720}));
    EXPECT_EQ(GetRtcResolutionByLevel(tagQvoGeneralWatchResolutionLevel{0xFFFFFFFF}),
              (Resolution{1280, 720}));
    EXPECT_EQ(GetResolutionByLevel(8), (Resolution{160, 90}));
}

// 1920x720 stays as it is under a limit of 1280x720, because its height is not above the limit. A
// limit with a zero side does not limit at all.
TEST(WatchLevels, AreLimitedOnlyIfBothSidesAreTooLong) {
    const struct {
        Resolution limit, size, result;
    } kCases[] = {
        {{1280, 720}, {1920, 1080}, {1280, 720}},
        {{1280, 720}, {1920, 720}, {1920, 720}},
        {{1280, 720}, {1280, 1080}, {1280, 1080}},
        {{0, 720}, {1920, 1080}, {1920, 1080}},
    };
    // Taken by value, because PickSmallerResolution changes the size in place and the cases are
    // constant.
    for (auto [limit, size, result] : kCases) {
        PickSmallerResolution(limit, size);
        EXPECT_EQ(size, result);
    }
}

// In mode 2 the processor decides: 640x360 for low, 1280x720 for middle and 1920x1080 for high.
// The two results differ only in mode 4, where the second one is not limited to 320x180.
TEST(WatchLevels, FollowTheChosenModeAndTheProcessor) {
    const struct {
        int32_t mode;
        tagCPU_LEVEL cpuLevel;
        Resolution nmx, rtc;
    } kCases[] = {
        {0, CPU_LEVEL_LOW, {1920, 1080}, {1920, 1080}},  {1, CPU_LEVEL_HIGH, {1280, 720}, {1280, 720}},
        {2, CPU_LEVEL_LOW, {640, 360}, {640, 360}},      {2, CPU_LEVEL_MIDDLE, {1280, 720}, {1280, 720}},
        {2, CPU_LEVEL_HIGH, {1920, 1080}, {1920, 1080}}, {2, CPU_LEVEL_SUPER_LOW, {640, 360}, {640, 360}},
        {3, CPU_LEVEL_HIGH, {640, 360}, {640, 360}},     {4, CPU_LEVEL_HIGH, {320, 180}, {1920, 1080}},
    };
    for (const auto& [mode, cpuLevel, nmx, rtc] : kCases) {
        PublicUtil::SetVideoResolutionMode(mode);
        ModuleInitializer::GetInstance().SetCpuLevel(cpuLevel);
        EXPECT_EQ(GetMaxLookRatioByDeviceInfo(true), nmx);
        EXPECT_EQ(GetMaxLookRatioByDeviceInfo(false), rtc);
    }
}

}  // namespace
