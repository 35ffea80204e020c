/*
 * Starts, replaces, annotates and ends shares of the user and of other participants, and compares
 * what the application is told with what the library was asked to do and what participants see. A
 * user's share first gets a token and then starts, so faults are placed at either step. Reading
 * the reports also removes them, so many tests read once just to drop those of the preparation.
 * Long waits after a result show that no late answer or timer reports it a second time.
 */
#include "dataconf/in_data_conf.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/share_records.h"

using QVOSDK::tagScreenShareInfo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Plain numbers serve as window handles; no window is opened for them in these tests.
constexpr QvoWindowHandle kSlides = 0x1001;
constexpr QvoWindowHandle kNotes = 0x1002;
constexpr char kStarted[] = "OnStartDataShareNotify 0  {}";
constexpr char kStopped[] = "OnDataShareStopNotify {}";

struct DataShare : InDataConf {
    DataShare() {
        OnLogic([] {
            // The two cameras are identified differently: the first has a device path and no id,
            // the second an id and no path. Camera 1 is therefore expected to be shared with "7"
            // as its path.
            DeviceBaseInfo camera;
            camera.name = "Camera";
            camera.devicePath = "/dev/video0";
            DeviceBaseInfo other;
            other.name = "Other";
            other.deviceId = "7";
            DeviceManager::GetInstance().m_camDetail.deviceList = {camera, other};
        });
        world->Join("Olga");
        // Drops the reports about the preparation and Olga's arrival, so that a test hears only
        // its own.
        Heard();
    }
    /// What the application was told since the last call, without reports that do not matter here.
    std::vector<std::string> Shares() {
        std::vector<std::string> heard = Heard();
        std::erase_if(heard, [](const std::string& text) {
            return text.starts_with("OnShareCaptureTypeChange") || text.starts_with("OnScreenSizeChanged") ||
                   text.starts_with("OnAttendee");
        });
        return heard;
    }
    /// The display that the data conference was told to share since the calls were cleared.
    static std::string Display() {
        const auto call = Library().LastCall("oko_conf_as_set_sharing_display");
        // Empty text means that no display was set, which is what a camera share expects.
        return call ? call->args[1] : "";
    }
    // Asks the simulated conference and not the front, so it shows what other participants see.
    bool IsUserSharing() { return world->User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing); }
};

// ---- The user's shares ----

TEST_F(DataShare, UsersShareIsReportedAndSeenByParticipants) {
    const struct {
        uint32_t type;
        QvoWindowHandle hwnd;
        std::string display;
        std::function<tagSDKERR()> start;
    } kinds[] = {
        {DATA_SHARE_SCREEN, 0, "1", [&] { return front.StartMultiScreenShare(0, 1, 1, 1); }},
        {DATA_SHARE_WINDOW, kSlides, "2", [&] { return front.StartMultiScreenShare(kSlides, 2, 0, 0); }},
        {DATA_SHARE_CAMERA, 0, "", [&] { return front.StartCameraShare(7, 0, 0); }},
    };
    for (const auto& kind : kinds) {
        // Without this, the camera would still find the display that the window share has set.
        Library().ClearCalls();
        EXPECT_EQ(OnLogic(kind.start), SDKERR_SUCCESS);
        EXPECT_THAT(Shares(), ElementsAre(kStarted));
        const auto info = application.Last<tagScreenShareInfo>();
        EXPECT_EQ(info.shareType, kind.type);
        EXPECT_EQ(info.shareHwnd, kind.hwnd);
        // A share is recognised as the user's own by the two ids being equal.
        EXPECT_EQ(info.shareUserId, info.selfUserId);
        EXPECT_EQ(Display(), kind.display);
        EXPECT_TRUE(IsUserSharing());
        OnLogic([&] { front.StopShare(); });
        EXPECT_THAT(Shares(), ElementsAre(kStopped));
        EXPECT_FALSE(IsUserSharing());
    }
    Wait(1min);
    EXPECT_THAT(Shares(), IsEmpty());
}

TEST_F(DataShare, NewShareWaitsForTheEndOfTheOldOne) {
    ShareScreen();
    // The old share's end must be reported before the new one begins. The same holds between a
    // share and a whiteboard, although the whiteboard reports its end with a notification of its
    // own.
    OnLogic([&] { front.StartMultiScreenShare(kSlides, 0, 0, 0); });
    EXPECT_THAT(Shares(), ElementsAre(kStopped, kStarted));
    EXPECT_EQ(application.Last<tagScreenShareInfo>().shareHwnd, kSlides);

    OnLogic([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
    EXPECT_THAT(Shares(), ElementsAre(kStopped, StartsWith("OnStartWhiteBoardNotify 0")));
    OnLogic([&] { front.StartCameraShare(0, 0, 0); });
    EXPECT_THAT(Shares(), ElementsAre("OnStopWhiteBoardNotify 1", kStarted));
    OnLogic([&] { front.StopShare(); });
    EXPECT_THAT(Shares(), ElementsAre(kStopped));
}

TEST_F(DataShare, UserCanChangeTheWindowOrCamera) {
    OnLogic([&] { front.StartMultiScreenShare(kSlides, 0, 0, 0); });
    Shares();
    Library().ClearCalls();
    OnLogic([&] { front.StartMultiScreenShare(kNotes, 2, 1, 0); });
    // Going from one window to another is a change within the running share: no stop is reported,
    // and the token is kept, so there are no token calls at all.
    EXPECT_THAT(Shares(), ElementsAre(kStarted));
    EXPECT_EQ(application.Last<tagScreenShareInfo>().shareHwnd, kNotes);
    EXPECT_EQ(Display(), "2");
    EXPECT_TRUE(OnLogic([] { return NMXAdaptor::RtcGetShareComputerSound(); }));
    EXPECT_EQ(Count("oko_conf_operate_token"), 0u);

    tagOkoShareCamera shared{};
    const auto find = [&] { return OnLogic([&] { return front.HandleCameraShareDeviceChange(&shared); }); };
    OnLogic([&] { front.StartCameraShare(0, 0, 0); });
    Shares();
    OnLogic([&] { front.StartCameraShare(1, 0, 0); });
    // This late message belongs to the camera that was just replaced. If it were taken for the
    // current share, the new camera would stop.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE);  // the end of the old camera's share
    EXPECT_THAT(Shares(), ElementsAre(kStarted));
    Wait(1min);
    EXPECT_EQ(find(), SDKERR_SUCCESS);
    // The second camera has no device path, so its id is given instead.
    EXPECT_STREQ(shared.path, "7");
    ShareScreen();
    EXPECT_NE(find(), SDKERR_SUCCESS);
}

TEST_F(DataShare, RefusalIsReportedOnce) {
    // The token is refused by the answer, then by the call itself, and in the last case the start
    // fails after the token was granted. 4294967295 is -1 read as an unsigned number. In the last
    // case the token must also be given back, or participants would still see the user as sharing.
    const struct {
        std::function<void()> trouble;
        const char* told;
    } cases[] = {
        {[] { Library().FailNext("oko_conf_operate_token", 1); },
         "OnStartDataShareNotify 430400015 request token failed {}"},
        {[] { Library().RefuseNext("oko_conf_operate_token", 5); },
         "OnStartDataShareNotify 4294967295 request token failed {}"},
        {[] { Library().RefuseNext("oko_conf_as_start", 9); }, "OnStartDataShareNotify 414100001  {}"},
    };
    for (const auto& row : cases) {
        row.trouble();
        OnLogic([&] { front.StartMultiScreenShare(0, 0, 0, 0); });
        EXPECT_THAT(Shares(), ElementsAre(row.told));
        EXPECT_FALSE(IsUserSharing());
        Wait(1min);
        EXPECT_THAT(Shares(), IsEmpty());
    }
    ShareScreen();
}

TEST_F(DataShare, IsGivenUpWhenItDoesNotBeginInTime) {
    application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();  // so that the C notification function is called
    // One answer never comes, the other comes after 40 seconds, 10 seconds too late for the limit
    // of 30.
    const std::function<void()> troubles[] = {
        [] { Library().LoseNext("oko_conf_operate_token"); },
        [] { Library().DelayNext("oko_conf_operate_token", 40s); },
    };
    for (const auto& trouble : troubles) {
        trouble();
        OnLogic([&] { front.StartMultiScreenShare(0, 0, 0, 0); });
        Wait(30s - 1ms);
        EXPECT_THAT(Told(UIMSG_NOTIFY_DATA_START_SHARE_RESULT), IsEmpty());
        Wait(1ms);
        EXPECT_EQ(Told(UIMSG_NOTIFY_DATA_START_SHARE_RESULT).size(), 1u);
        // The delayed answer arrives during this minute. It must neither start the share that was
        // given up nor cause a second report.
        Wait(1min);
        EXPECT_EQ(Told(UIMSG_NOTIFY_DATA_START_SHARE_RESULT).size(), 1u);
        EXPECT_THAT(Shares(), IsEmpty());
        EXPECT_FALSE(IsUserSharing());
        Forget();
    }
    ShareScreen();
}

TEST_F(DataShare, IsRefusedOutsideTheDataConference) {
    OnLogic([&] { front.LeaveDataConf(); });
    Shares();
    // The return value is the only answer here. No failed start is reported afterwards, unlike for
    // a share that was accepted and then failed.
    EXPECT_EQ(OnLogic([&] { return front.StartMultiScreenShare(0, 0, 0, 0); }), SDKERR_NOT_IN_DATA_CONF);
    Wait(1min);
    EXPECT_THAT(Shares(), IsEmpty());
}

TEST_F(DataShare, EndsForGoodWhenTheScreenIsLocked) {
    OnLogic([&] { front.StartCameraShare(0, 0, 0); });
    // Starting the camera twice is a change within one share, so the lock must give a single stop.
    OnLogic([&] { front.StartCameraShare(0, 0, 0); });
    Shares();
    sim::RaiseDataConfEvent(COMPT_MSG_SCREEN_LOCK);
    EXPECT_THAT(Shares(), ElementsAre(kStopped));
    Wait(1min);
    EXPECT_FALSE(IsUserSharing());

    // The lock comes while the token is still on its way. The start is reported as failed, and the
    // token that arrives after 3 seconds must not bring the share to life.
    Library().DelayNext("oko_conf_operate_token", 3s);
    OnLogic([&] { front.StartMultiScreenShare(0, 0, 0, 0); });
    sim::RaiseDataConfEvent(COMPT_MSG_SCREEN_LOCK);
    Wait(1min);
    EXPECT_THAT(Shares(), ElementsAre(StartsWith("OnStartDataShareNotify 4294967295")));
    EXPECT_FALSE(IsUserSharing());
}

// ---- Other participants' shares ----

TEST_F(DataShare, ParticipantsShareIsReportedWithTheName) {
    auto anna = world->Join("Anna");
    anna.StartShare();
    EXPECT_THAT(Shares(), ElementsAre("OnDataSharingNotify {}"));
    const auto info = application.Last<tagScreenShareInfo>();
    EXPECT_STREQ(info.name, "Anna");
    EXPECT_EQ(info.width, 1920u);
    EXPECT_EQ(info.isReceived, 1u);
    EXPECT_FALSE(info.isRemoteControlUnsupported);
    for (const uint32_t type : {DATA_SHARE_WINDOW, DATA_SHARE_CAMERA}) {
        // The value 512 marks the share as annotated, which the application sees as hasAnnotation.
        // The type goes in the first number, and only a window counts as an app share.
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, type, 1, tagCOMPT_SHARING_STATE{512, 0, 0});
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SCREEN_KEYFRAME);
        Shares();
        const auto changed = application.Last<tagScreenShareInfo>();
        EXPECT_EQ(changed.shareType, type);
        EXPECT_EQ(changed.isAppShare, type == DATA_SHARE_WINDOW);
        EXPECT_EQ(changed.hasAnnotation, 1u);
    }
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, DATA_SHARE_SCREEN, 1);
    Shares();
    anna.Leave();
    EXPECT_THAT(Shares(), ElementsAre(kStopped));
}

TEST_F(DataShare, UserAndParticipantCanReplaceEachOthersShare) {
    auto anna = world->Join("Anna");
    anna.StartShare();
    Shares();
    ShareScreen();
    EXPECT_FALSE(anna.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing));
    anna.StartShare();
    // The user's own stop has to be heard before the participant's share is announced, so that two
    // shares never seem to run at once.
    EXPECT_THAT(Shares(), ElementsAre(kStopped, "OnDataSharingNotify {}"));
    EXPECT_TRUE(OnLogic([&] { return front.IsInRecvSharing() && !front.IsSendSharing(); }));
}

TEST_F(DataShare, LastOfTwoSimultaneousSharesRuns) {
    auto anna = world->Join("Anna");
    Shares();
    Do([&] {
        front.StartMultiScreenShare(0, 0, 0, 0);
        anna.StartShare();  // the user has the token already, but does not know it yet
    });
    // The order of the two reports is left open. The matcher types are written out because the
    // elements of the list must have one common type.
    EXPECT_THAT(Shares(),
                testing::IsSupersetOf({testing::Matcher<std::string>(StartsWith("OnStartDataShareNotify 4")),
                                       testing::Matcher<std::string>("OnDataSharingNotify {}")}));
    // The user's lost share must not be tried again, as that would take the token back from Anna.
    Wait(1min);
    EXPECT_THAT(Shares(), IsEmpty());
    EXPECT_TRUE(anna.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing));
    ShareScreen();
}

TEST_F(DataShare, ShareOfAnUnlistedParticipantIsNotTheUsers) {
    const auto raise = [](uint32_t state) {
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, 0, state, tagCOMPT_SHARING_STATE{});
    };
    ShareScreen();
    OnLogic([&] { front.StopShare(); });
    Shares();
    // User 4711 is in no member list. The user has shared before, so a sharer who cannot be found
    // must not be taken for the user.
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_SESSION, 0, 0, uint32_t{4711});
    raise(1);
    sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SCREEN_KEYFRAME);
    EXPECT_THAT(Shares(), ElementsAre("OnDataSharingNotify {}"));
    EXPECT_TRUE(OnLogic([&] { return front.IsInRecvSharing() && !front.IsSendSharing(); }));
    raise(0);
    EXPECT_THAT(Shares(), ElementsAre(kStopped));
    ShareScreen();
}

TEST_F(DataShare, AnnotationIsReportedWithEitherShareState) {
    ShareScreen();
    // Both states can carry the annotation: 512 switches it on and 0 off. Neither may turn the
    // user's running share into a received one.
    for (const uint32_t state : {1u, 2u}) {
        for (const uint32_t value : {512u, 0u}) {
            sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, 0, state,
                                    tagCOMPT_SHARING_STATE{value, 0, 0});
            sim::Settle();
            EXPECT_EQ(OnLogic([&] { return front.IsAnnoStatus(); }), value != 0);
            EXPECT_TRUE(OnLogic([&] { return front.IsSendSharing(); }));
        }
    }
}

/// When a share ends, the servers send no message about its annotation. The library must report by itself
/// that the annotation has ended.
TEST_F(DataShare, AnnotationEndsWithTheShare) {
    auto anna = world->Join("Anna");
    const std::function<void()> begins[] = {[this] { ShareScreen(); }, [&] { anna.StartShare(); }};
    const std::function<void()> ends[] = {
        [this] { OnLogic([this] { front.StopShare(); }); },
        [&] { anna.StopShare(); },
        [this] { OnLogic([this] { front.JoinAnew(); }); },
    };
    // Each pair picks a beginning and an end: the user starts and stops, Anna starts and stops,
    // and Anna starts while the user joins anew. In the last pair her share does not end itself,
    // but the annotation must still be reported as over.
    for (const auto& [begin, end] : {std::pair(0, 0), {1, 1}, {1, 2}}) {
        begins[begin]();
        Heard();
        sim::RaiseDataConfEvent(COMPT_MSG_AS_ON_SHARING_STATE, 0, begin ? 1u : 2u,
                                tagCOMPT_SHARING_STATE{512, 0, 0});
        EXPECT_THAT(Heard(), Contains("OnSharingStateNotify 1"));
        ends[end]();
        EXPECT_THAT(Heard(), Contains("OnSharingStateNotify 0"));
    }
}

TEST_F(DataShare, AnnotationOfTheNextShareIsReportedAgain) {
    auto anna = world->Join("Anna");
    // The second round would stay silent if the annotation state outlived the first share, because
    // nothing would seem to have changed.
    for (int i = 0; i < 2; ++i) {
        anna.StartShare();
        Heard();
        OnLogic([this] { front.StartShareAnnotation(); });
        EXPECT_THAT(Heard(), Contains("OnSharingStateNotify 1"));
        anna.StopShare();
        Heard();
    }
}

/// The user begins again before the end of the last annotation was reported.
TEST_F(DataShare, AnnotationCanBeginAgainAtOnce) {
    ShareScreen();
    qvo_conf_data_start_annotation(0);
    Heard();
    // Both calls run in one step, so the new annotation is requested before the end of the old one
    // is known. The reports still have to come in order: 0 for the old one, the start, then 1.
    OnLogic([] { qvo_conf_data_stop_annotation(0), qvo_conf_data_start_annotation(0); });
    EXPECT_THAT(Heard(), ElementsAre("OnSharingStateNotify 0", "OnStartAnnotationNotify 0 0",
                                     "OnSharingStateNotify 1"));
}

TEST_F(DataShare, EndsWhenItFailsLater) {
    // Both failures arrive when the share is already running, so the application must hear a stop
    // and not only a failed start.
    for (const uint32_t event : {COMPT_MSG_AS_START_SHARE_FAILED, COMPT_MSG_AS_ON_SHARE_INIT_FAIL}) {
        ShareScreen();
        sim::RaiseDataConfEvent(event, 1, 2);
        EXPECT_THAT(Shares(), Contains(kStopped));
        EXPECT_FALSE(IsUserSharing());
    }
}

TEST_F(DataShare, MissingPictureIsReported) {
    auto anna = world->Join("Anna");
    for (const bool isSeen : {true, false}) {
        if (!isSeen) Library().LoseNext("keyframe");
        anna.StartShare();
        OnLogic([&] { front.HandleSharingParticipantState(1); });
        // Screen data alone does not count as a picture. Without a keyframe the failure is
        // reported within the 40 seconds, and exactly once.
        sim::RaiseDataConfEvent(isSeen ? COMPT_MSG_AS_ON_SCREEN_KEYFRAME : COMPT_MSG_AS_ON_SCREEN_DATA);
        Shares();
        Wait(40s);
        // Both branches need one type, so the first is written as a matcher and the second
        // converts to it.
        EXPECT_THAT(Shares(), isSeen ? testing::Matcher<std::vector<std::string>>(IsEmpty())
                                     : ElementsAre("OnRecvDataShareFailed"));
        anna.StopShare();
        Shares();
    }
}

TEST_F(DataShare, ScreenHas96PixelsPerInchUnlessReported) {
    for (const bool says : {true, false}) {
        if (!says) Library().RefuseNext("oko_conf_as_getparam", 1);
        // Starting from 0 shows that both values are really written. If the library refuses to
        // answer, the call still succeeds and gives 96.
        float x = 0;
        float y = 0;
        EXPECT_EQ(OnLogic([&] { return front.GetRemotePPI(&x, &y); }), SDKERR_SUCCESS);
        EXPECT_EQ(x, 96) << says;
        EXPECT_EQ(y, 96) << says;
    }
}

}  // namespace
