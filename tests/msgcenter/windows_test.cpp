// What the application is told to draw around the pictures in its windows.

#include <gmock/gmock.h>

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_cfg.h"
#include "people/ConfInfoRecord.h"
#include "people/SortedContainer.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr uint32_t kAnna = 7;

// Every test runs its calls with RunOnLogic and then compares the texts that application.Heard()
// returns. Anna is in the video member list from the start, but no window shows her until a test
// calls ShowAnna or EnlargeAnna.
class Windows : public testing::Test {
protected:
    Windows() {
        strcpy(anna.name, "Anna");
        anna.userId = kAnna;
        anna.cameraState = 1;
        RunOnLogic("test", [this] {
            GetConfFactory()->SetConfObject(MakeConference(true, CONF_SERVER_NMX));
            MemberLists::Get().video.Add(anna);
        });
        // Drops what the setup has caused, so that the first HeardAfter of a test returns only the
        // reports of its own step.
        application.Heard();
    }
    // The conference object is reached through a global factory and would outlive the fixture, so
    // it is destroyed here, with RunOnLogic as when it was set.
    ~Windows() override {
        RunOnLogic("test", [] { GetConfFactory()->DestroyConfObject(); });
    }
    template <class F>
    std::vector<std::string> HeardAfter(F f) {
        RunOnLogic("test", f);
        return application.Heard();
    }
    // The render tells one window from another. Showing Anna again with the same render counts as
    // the same window, while another number makes the library report everything about her anew.
    static SvcVideoViewInfo Window(uint32_t userId, uint32_t render) {
        SvcVideoViewInfo window;
        window.userId = userId;
        window.render = render;
        return window;
    }
    /// Shows Anna in a small window.
    std::vector<std::string> ShowAnna(uint32_t render = 1) {
        return HeardAfter([&] {
            CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap({{kAnna, Window(kAnna, render)}});
        });
    }
    /// Shows Anna in the large window.
    std::vector<std::string> EnlargeAnna(uint32_t render = 9) {
        return HeardAfter(
            [&] { CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfo(Window(kAnna, render), true); });
    }

    Application application;
    // Value-initialised, so the fields that the constructor leaves alone are zero. The zeros that
    // the first test expects for hand, priority and call status come from here.
    tagQvoMemberInfo anna{};
};

TEST_F(Windows, ReportEverythingFirstAndThenChanges) {
    // ElementsAre also fixes the order of the reports. The quality 4 is told although nothing has
    // been measured yet, and stream type 1 belongs to a small window.
    const auto everything =
        ElementsAre("OnVideoNameChanged 7 Anna", "OnVideoAudioStateChanged 7 0 0", "OnVideoHandupChanged 7 0",
                    "OnVideoPriorityChanged 7 0", "OnVideoCallStatusChanged 7 0",
                    "OnVideoNetQualityChanged 7 4", "OnVideoStreamTypeChanged 7 1");
    EXPECT_THAT(ShowAnna(1), everything);
    EXPECT_THAT(ShowAnna(1), IsEmpty());
    // Anna's record is unchanged, but render 2 is a new window for the application, so the
    // complete list is due again.
    EXPECT_THAT(ShowAnna(2), everything);
    // The render stays 2 in the next step, so the only difference left is the priority, which goes
    // from 0 to 3.
    RunOnLogic("test", [&] {
        anna.viewPriority = 3;
        MemberLists::Get().video.Add(anna);
    });
    EXPECT_THAT(ShowAnna(2), ElementsAre("OnVideoPriorityChanged 7 3"));
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap({}); }), IsEmpty());
}

TEST_F(Windows, ShowNoLargeVideoInPowerSavingMode) {
    constexpr uint32_t kCfgRunningMode = 144;
    EXPECT_THAT(EnlargeAnna(8), Contains("OnVideoStreamTypeChanged 7 2"));
    OkoSetGlobalInt32Cfg(kCfgRunningMode, 1);
    // Render 9 replaces 8 to get a full report again. With the setting at 1, even the large window
    // gets stream type 1, as a small one does.
    EXPECT_THAT(EnlargeAnna(9), Contains("OnVideoStreamTypeChanged 7 1"));
}

TEST_F(Windows, ReportTheNetworkQualityOfEachWindow) {
    ShowAnna(1);
    EnlargeAnna(9);
    // In each record the second number is the quality and the third the render of the rated
    // window: {0, 2, 1} rates the window with render 1 as 2. Render 1 is Anna's small window here
    // and render 9 her large one.
    const auto measure = [&](std::vector<tagQvoWndNetQuality> windows) {
        return HeardAfter([&] { CallbackToQvosdkHelper::OnNetQualityChanged(windows); });
    };
    EXPECT_THAT(measure({{0, 2, 1}}), ElementsAre("OnVideoNetQualityChanged 7 2"));
    // The 2 for render 1 is already known, and render 5 belongs to no window of this test, so
    // neither entry causes a report.
    EXPECT_THAT(measure({{0, 2, 1}, {0, 1, 5}}), IsEmpty());
    EXPECT_THAT(measure({{0, 3, 1}, {0, 2, 1}}), IsEmpty());  // the last measurement counts
    // The values 3 and 2 gave no report when both were for render 1. With render 9 in the list,
    // both are told, in this order.
    EXPECT_THAT(measure({{0, 3, 9}, {0, 2, 9}, {0, 2, 1}}),
                ElementsAre("OnVideoNetQualityChanged 7 3", "OnVideoNetQualityChanged 7 2"));
    EXPECT_THAT(EnlargeAnna(9), IsEmpty());  // the same list again causes no report of the network
    // The engine does not rate a window without pictures. Anna's are only in the large one.
    EXPECT_THAT(measure({}), ElementsAre("OnVideoNetQualityChanged 7 4"));
}

TEST_F(Windows, ReportEachMeasurementOfAParticipantsNetwork) {
    EnlargeAnna();
    // A rating that names the participant is passed on each time, even if it repeats the last one.
    // The ratings by window in the test above are told only when they change.
    const auto measure = [&] {
        return HeardAfter([] { CallbackToQvosdkHelper::OnVideoNetQualityChanged(kAnna, 3); });
    };
    EXPECT_THAT(measure(), ElementsAre("OnVideoNetQualityChanged 7 3"));
    EXPECT_THAT(measure(), ElementsAre("OnVideoNetQualityChanged 7 3"));
    const auto refresh = [&] { return HeardAfter(&CallbackToQvosdkHelper::RefrashVideoNetQualityInfo); };
    EXPECT_THAT(refresh(), IsEmpty());
    RunOnLogic("test", [] { MemberLists::Get().video.Delete(kAnna); });
    // With Anna gone from the member list, the 3 no longer holds and the refresh falls back to 4,
    // the value of a window without a measurement.
    EXPECT_THAT(refresh(), ElementsAre("OnVideoNetQualityChanged 7 4"));
}

TEST_F(Windows, ReportSuperResolutionOfTheLargeVideo) {
    // The reports of the two switches are dropped, so the result holds only what enlarging the
    // picture causes. Each call uses a new render to get a full report.
    const auto enlarge = [&](uint32_t mode, uint32_t render) {
        RunOnLogic("test", [=] {
            CallbackToQvosdkHelper::SetSuperResolutionEnable(1);
            CallbackToQvosdkHelper::OnSuperResolutionEnabled(1, mode);
        });
        application.Heard();
        return EnlargeAnna(render);
    };
    EXPECT_THAT(enlarge(1, 8), Contains("OnSuperResolutionStateChangedNotify 1"));
    EXPECT_THAT(enlarge(2, 9), testing::Not(Contains("OnSuperResolutionStateChangedNotify 1")));
    EXPECT_THAT(enlarge(1, 10), Contains("OnSuperResolutionStateChangedNotify 1"));
    // No window is changed here. The notice about the attendee list alone must lead to the report
    // that super resolution has ended.
    const auto leave = [] {
        MemberLists::Get().video.Delete(kAnna);
        CallbackToQvosdkHelper::OnAttendeeListChanged();
    };
    EXPECT_THAT(HeardAfter(leave), Contains("OnSuperResolutionStateChangedNotify 0"));
}

TEST_F(Windows, FollowTheAudienceInTheLargeWindow) {
    tagQvoAudienceInfo bert{};
    bert.userId = 8;
    strcpy(bert.name, "Bert");
    // These two numbers must turn on exactly the two capabilities expected to be true below; the
    // other three stay off.
    strcpy(bert.clientCapabilities, "7,23");
    const auto report = [&] {
        return HeardAfter([&] {
            // Bert is added again under the same user id, which replaces his entry: the list that
            // is told stays [8].
            MemberLists::Get().audience.Add(bert);
            CallbackToQvosdkHelper::OnAudienceListChanged();
        });
    };
    EXPECT_THAT(report(), ElementsAre("OnAudienceListChanged [8]"));
    const auto told = (*RunOnLogic("test", &CallbackToQvosdkHelper::GetAudienceList))[0];
    EXPECT_TRUE(told.hasPrivateChatCapability && told.hasCIMCapability);
    EXPECT_FALSE(told.hasInviteShareCapability || told.hasMoveWaitRoomCapability ||
                 told.hasModifyCustomInfoInConfCapability);

    RunOnLogic("test", [] { CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfo(Window(8, 9), true); });
    application.Heard();
    strcpy(bert.name, "Berta");
    // Now that the large window shows Bert, his new name is told for the window first and then
    // with the list.
    EXPECT_THAT(report(), ElementsAre("OnVideoNameChanged 8 Berta", "OnAudienceListChanged [8]"));
    EXPECT_THAT(report(), IsEmpty());
    const auto clear = [] {
        MemberLists::Get().audience.Clear();
        CallbackToQvosdkHelper::OnAudienceListChanged();
    };
    // Nobody is left to fill the large window, so its user becomes 0 before the empty list is
    // told. Clearing a second time changes nothing and is silent.
    EXPECT_THAT(HeardAfter(clear), ElementsAre("OnMajorVideoUserChanged 0", "OnVideoProcessCircleChanged 8 0",
                                               "OnAudienceListChanged []"));
    EXPECT_THAT(HeardAfter(clear), IsEmpty());
}

TEST_F(JoiningUser, GetsTheVideoStateOfTheUsersWindow) {
    EXPECT_EQ(Join(world.AddConference({.id = "123"}).Id()), SDKERR_SUCCESS);
    Outcomes();
    OnLogic([] { NMXAdaptor::RtcSetCamIndex(""); });
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnVideoStreamTypeChanged")));
}

}  // namespace
