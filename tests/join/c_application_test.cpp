// An application that has only the C notification function, and no callback objects.

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/participant_records.h"
#include "oko_confctrl/request_records.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/devices.h"
#include "sim/notices.h"
#include "support/breakout_confs.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// The fixture puts a user into conference "123" whose application hears the library through the C
// notification function. A lambda given to that function cannot capture anything, so results go to
// static members here, and to static locals in tests that register a function of their own. Such a
// function replaces the fixture's, and from then on s_outcomes and s_counts no longer grow. Most
// tests then act through the simulated world, let the work settle and compare what was reported.
class CApplication : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    CApplication() : JoiningUser(true) {
        IgnoreAll<QVOSDK::IQvoConfMgrResultCallback, QVOSDK::IQvoConfMgrNotifyCallback,
                  QVOSDK::IQvoConfStateNotifyCallback, QVOSDK::IQvoConfCtrlResultCallback,
                  QVOSDK::IQvoConfCtrlNotifyCallback, QVOSDK::IQvoPrivateConfMgrResultCallback,
                  QVOSDK::IQvoPrivateConfMgrNotifyCallback>();
        // Static members outlive the fixture object of one test, so what an earlier test left
        // there must go before the function is registered.
        s_outcomes.clear();
        s_counts = 0;
        qvo_set_uinotify_callback([](unsigned int id, int result, unsigned int, const void*, unsigned int) {
            s_counts += id == UIMSG_NOTIFY_QUERY_ATTENDEE_NUMBER_NOTIFY;
            // Only the end of a conference and the outcome of entering one are kept. A test can
            // therefore demand an exact or empty list, undisturbed by reports on devices or
            // participants.
            if (id == UIMSG_NOTIFY_CONF_ENDED_IND || id == UIMSG_NOTIFY_CONF_ENDED_RESULT ||
                id == UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED || id == UIMSG_NOTIFY_ONEKEY_JOIN_CONF_NOTIFY) {
                s_outcomes.emplace_back(id, result);
            }
        });
        EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
        sim::Settle();
    }
    // The base class and the conference are torn down after this body, so their notifications no
    // longer reach a function that belongs to this test.
    ~CApplication() override { qvo_set_uinotify_callback(nullptr); }

    // The fold over the comma operator calls Ignore once for each interface, in the order given.
    template <class... Interfaces>
    void IgnoreAll() {
        (application.Ignore<Interfaces>(), ...);
    }
    /// Breaks the media for so many seconds. The library rejoins after half a minute without media.
    void LoseMedia(int seconds) {
        // Nothing here mends the media again; that is left to the library's rejoin. Time moves in
        // steps of one second, and each step settles, so that work begun by one timer is done
        // before the next timer is due.
        world.BreakMedia();
        for (int i = 0; i < seconds; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
        }
    }

    static inline std::vector<std::pair<unsigned int, int>> s_outcomes;
    static inline int s_counts;  ///< how often the size of the audience was reported

    // The initializer runs after the base class is constructed, so world exists, and before the
    // constructor's body, so the conference is there when the body joins it.
    sim::Conference conf = world.AddConference({.id = "123", .engine = GetParam()});
};
ON_EACH_ENGINE(CApplication);

/// A user who waits to be let in must know what is open then. After long sleep, microphone and camera close.
TEST_P(CApplication, WaitingUserKnowsWhatWillBeOpen) {
    // Keyed by device, so a later report replaces an earlier one and the map holds the last known
    // state of each.
    static std::map<int, unsigned int> states;
    qvo_set_uinotify_callback([](unsigned int id, int type, unsigned int state, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_DEVICES_STATE) states[type] = state;
    });
    qvo_conf_leave_conf();
    sim::Settle();
    world.AddConference({.id = "456", .engine = GetParam(), .hasWaitingRoom = true});
    const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    EXPECT_EQ(qvo_conf_join_by_confid("456", "", &devices), SDKERR_SUCCESS);
    sim::Settle();
    // Matches exactly three devices in whatever order. The speaker is fixed at 1 because the sleep
    // must leave it open, so are(0, 0) means that only microphone and speaker differ from camera
    // in nothing but the speaker's 1.
    const auto are = [](unsigned int mic, unsigned int camera) {
        return testing::UnorderedElementsAre(std::pair(QVO_DEVICE_MIC, mic),
                                             std::pair(QVO_DEVICE_SPEAKER, 1u),
                                             std::pair(QVO_DEVICE_CAMERA, camera));
    };
    EXPECT_THAT(states, are(1, 1));
    // The jump of the date plays the long sleep. One more second then passes, in which the library
    // can notice it.
    sim::Clock::MoveDate(50min);
    OutcomesAfter(1s);
    EXPECT_THAT(states, are(0, 0));
}

TEST_P(CApplication, UserRejoinsAfterABreak) {
    // The fixture's own join was a join_conf call too. Once it is forgotten, a count of 1 below
    // means the rejoin alone.
    world.ClearCalls();
    // The rejoin is due after about 30 seconds, and the remaining 10 are too few for a second loss
    // of media to be noticed.
    LoseMedia(40);
    EXPECT_EQ(world.Calls("join_conf").size(), 1u);
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_THAT(s_outcomes, IsEmpty());
}

/// The library tries again by itself within about ten seconds. After thirty more seconds it would miss media
/// again; the test ends before that.
TEST_P(CApplication, RefusedRejoinIsNotReportedAsFailedJoin) {
    // The first rejoin comes at about 30 seconds and is refused, the next at about 40. Media would
    // be missed again at about 70, so 52 lies between the two.
    world.FailNext("join_conf", 7);
    LoseMedia(52);
    EXPECT_TRUE(conf.User().IsPresent());
    EXPECT_THAT(s_outcomes, IsEmpty());
}

TEST_P(CApplication, RemovalByTheServersIsReported) {
    constexpr uint32_t kPutOut = 3;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, 0, kPutOut);
    sim::Settle();
    // A logout is reported with the same id and code, so the application cannot tell the two apart
    // by these values.
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_CONF_ENDED_IND, SDKERR_LEFT_BY_SELF)));
    EXPECT_EQ(qvo_conf_is_inconf(), 0);
}

/// The invitation was reported as a call, so its end must be reported too.
TEST_P(CApplication, EndOfAFailedInvitationIsReported) {
    ClientLogin login;
    login.LogIn();
    qvo_conf_leave_conf();
    OutcomesAfter(10min);  // until then, an invitation to this conference rings
    sim::Settle();
    // Leaving and the long wait may have added outcomes. Only those of the invitation count below.
    s_outcomes.clear();
    world.RefuseNext("answer_invite_join_conf", 7);
    sim::InviteUser(conf, "Anna");
    sim::Settle();
    // The servers' code 7 reaches the application unchanged.
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED, 7)));
    EXPECT_EQ(qvo_conf_is_inconf(), 0);
}

/// The library accepts an invitation by itself, and the servers may not have answered that yet.
TEST_P(CApplication, AcceptedInvitationCannotBeRejected) {
    static uint32_t call;
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void* data, unsigned int) {
        // The type behind data depends on the id, so the id must be checked before the cast.
        if (id != UIMSG_NOTIFY_CONF_INCOMING_NOTIFY) return;
        call = static_cast<const tagQvoConfIncomingInfo*>(data)->confHandle;
    });
    ClientLogin login;
    login.LogIn();
    qvo_conf_leave_conf();
    OutcomesAfter(10min);  // until then, an invitation to this conference rings
    // The rejection is tried after 0, 1 and 2 seconds. The answer takes 2 seconds, so the first
    // two tries fall into the time when the servers have not answered yet.
    world.DelayNext("answer_invite_join_conf", 2s);
    sim::InviteUser(conf, "Anna");
    sim::Settle();
    for (int second = 0; second < 3; ++second) {
        EXPECT_EQ(qvo_conf_reject_conf(call), SDKERR_CONF_NOT_EXIST);
        OutcomesAfter(1s);
    }
    EXPECT_TRUE(conf.User().IsPresent());
    // The library itself must turn the rejection down. A reject_conf call could undo the
    // acceptance that is already under way.
    EXPECT_TRUE(world.Calls("reject_conf").empty());
}

/// The user's join ends a call or an invitation of another participant. No notification reports that end: the
/// application asked for the join itself.
TEST_P(CApplication, UsersJoinEndsCallsAndInvitations) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    const sim::Conference own = world.AddConference({.id = "200", .engine = GetParam()});
    // In the first round a participant's call rings, so the user is not yet in that conference. In
    // the second, the invitation has been accepted by the library and the user is in it. The join
    // of "200" must end both.
    for (const bool isRinging : {true, false}) {
        SCOPED_TRACE(isRinging);
        // In the second round, this leaves conference "200", which the first round joined at its
        // end.
        qvo_conf_leave_conf();
        OutcomesAfter(10min);
        isRinging ? conf.CallUser("Quinn") : sim::InviteUser(conf, "Quinn");
        sim::Settle();
        EXPECT_EQ(conf.User().IsPresent(), !isRinging);
        EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
        sim::Settle();
        EXPECT_TRUE(own.User().IsPresent());
        EXPECT_FALSE(conf.User().IsPresent());
        EXPECT_THAT(s_outcomes, IsEmpty());
    }
}

/// A host moves the user to the waiting room, and the servers report the waiting room twice.
TEST_P(CApplication, SubjectIsReportedInTheWaitingRoom) {
    static std::vector<std::string> subjects;
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void* data, unsigned int) {
        if (id != UIMSG_NOTIFY_WAITING_ROOM_INFO) return;
        subjects.emplace_back(static_cast<const tagQvoWaitingRoomInfo*>(data)->confSubject);
    });
    conf.Join({.name = "Anna", .role = sim::Role::Host}).MoveToWaitingRoom(conf.User());
    sim::Settle();
    // The test sets no subject, so this text is the one that a simulated conference has by
    // default. Both reports must carry it.
    EXPECT_THAT(subjects, ElementsAre("Weekly meeting", "Weekly meeting"));
}

/// The application gets this number in three records for C.
TEST_P(CApplication, NumberOfTheMeetingRoomIsReported) {
    static std::vector<std::string> numbers;
    // The test runs once for each engine, and a static list would keep the numbers of the earlier
    // run.
    numbers.clear();
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void* data, unsigned int) {
        // Each of the three ids comes with a record type of its own, in which the number has
        // another place or name.
        if (id == UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY) {
            numbers.emplace_back(static_cast<const tagQvoJoinedConfInfo*>(data)->vmrConfId);
        } else if (id == UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE) {
            numbers.emplace_back(static_cast<const tagQvoConfInfo*>(data)->confListInfo.vmrConferenceId);
        } else if (id == UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT) {
            const auto& list = *static_cast<const tagQvoHistoryConfList*>(data);
            // On failure, ASSERT_GT returns from the lambda, so the first entry of an empty list
            // is not read. This works only because the lambda returns nothing.
            ASSERT_GT(list.numOfConf, 0u);
            numbers.emplace_back(list.confInfo[0].vmrConferenceId);
        }
    });
    // The fixture's join was over before this function was registered, so the user joins again for
    // the reports to be heard.
    qvo_conf_leave_conf();
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    sim::Settle();
    qvo_conf_leave_conf();
    // The range ends at the largest value of a signed 64-bit number, so no conference is left out
    // for its time.
    EXPECT_EQ(qvo_conf_query_local_history_conflist(0, UINT64_MAX / 2), SDKERR_SUCCESS);
    sim::Settle();
    // One number per record. A notification that came twice would fail the test as well.
    EXPECT_THAT(numbers, ElementsAre("123", "123", "123"));
}

// The camera is lost in three ways: the user becomes audience, the devices are unplugged, and the
// engine refuses to open one. In the reports, 1 is open, 0 is closed and -1 means that there is no
// camera.
TEST_P(CApplication, CameraThatTheLibraryClosesIsReportedAsClosed) {
    static std::vector<int> states;
    states.clear();
    qvo_set_uinotify_callback([](unsigned int id, int device, unsigned int state, const void*, unsigned int) {
        // The state arrives as an unsigned number. Storing it as int turns the largest value back
        // into -1.
        if (id == UIMSG_NOTIFY_DEVICES_STATE && device == QVO_DEVICE_CAMERA) states.push_back(state);
    });
    sim::Participant host = conf.Join({.name = "Anna", .role = sim::Role::Host});
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    host.SwitchRole(conf.User(), sim::Role::Audience);
    sim::Settle();
    // The list holds only the closing: the application's own call that opened the camera a moment
    // ago is not reported back to it.
    EXPECT_THAT(states, ElementsAre(0));
    host.SwitchRole(conf.User(), sim::Role::Attendee);
    sim::Settle();
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    states.clear();
    for (const char* camera : {"Camera 2", "Camera 1"}) {
        sim::UnplugDevice(sim::DeviceKind::Camera, camera);
        sim::Settle();
    }
    EXPECT_THAT(states, ElementsAre(1, -1)) << "the other camera is used, and then none";

    // A camera must be present again. Otherwise the join below would fail to open one for lack of
    // a device and not because the engine refuses.
    sim::PlugDevice(sim::DeviceKind::Camera, "Camera 1");
    qvo_conf_leave_conf();
    sim::Settle();
    states.clear();
    // Each call plans one refusal. Four of them leave room for further tries by the library, which
    // must fail too.
    for (int i = 0; i < 4; ++i) world.RefuseNext("SetVideoDevice", 5);
    const tagQvoConfAdvanceSet open{.isOpenCam = 1};
    EXPECT_EQ(qvo_conf_join_by_confid("123", "", &open), SDKERR_SUCCESS);
    sim::Settle();
    // The servers' record of the user must agree with what the application is told.
    EXPECT_FALSE(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState));
    EXPECT_THAT(states, testing::Contains(0)) << "the engine refuses the camera";
}

TEST_P(CApplication, MicrophoneThatTheUserHasNotSwitchedIsReported) {
    static std::vector<int> states;
    states.clear();
    qvo_set_uinotify_callback([](unsigned int id, int device, unsigned int state, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_DEVICES_STATE && device == QVO_DEVICE_MIC) states.push_back(state);
    });
    sim::Participant host = conf.Join({.name = "Anna", .role = sim::Role::Host});
    // The microphone must be open first, or the host's muting would change nothing. What this call
    // itself reports is dropped by the clear that follows.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    states.clear();
    host.Mute(conf.User());
    sim::Settle();
    EXPECT_THAT(states, ElementsAre(0));
}

TEST_P(CApplication, FailingDevicesAreReported) {
    static std::vector<std::pair<int, unsigned int>> failures;
    failures.clear();
    qvo_set_uinotify_callback([](unsigned int id, int code, unsigned int param, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_CAMERA_START_ERR || id == UIMSG_NOTIFY_AUDIO_SYSAPI_ERR)
            failures.emplace_back(code, param);
    });
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    sim::Settle();
    // Whatever opening the camera reported is dropped, so that only the failure raised next can
    // fill the list.
    failures.clear();
    sim::FailDevice(sim::DeviceKind::Camera, 5);
    sim::Settle();
    EXPECT_THAT(failures, testing::Not(testing::IsEmpty()));
    tagQvoDeviceInfoNotify cameras{};
    EXPECT_EQ(qvo_media_get_devices(QVO_DEVICE_CAMERA, &cameras), 0);
    // An application that asks for the devices must get the same answer as one that listens to the
    // reports.
    EXPECT_TRUE(cameras.isClosed);
    failures.clear();
    sim::FailDevice(sim::DeviceKind::Microphone, 5);
    sim::Settle();
    // Only for this engine is the report checked: the failure's code 5 comes first, then the
    // device. For others, the test demands nothing here.
    if (GetParam() == sim::MediaEngine::Nmx) {
        EXPECT_THAT(failures, ElementsAre(std::pair(5, QVO_DEVICE_MIC)));
    }
}

TEST_P(CApplication, LogoutIsReportedOnceAsTheEnd) {
    // The second call finds the user already out of the conference and must not add a second
    // report.
    for (int i = 0; i < 2; ++i) {
        SdkPrivateCallConfManager::notifyLogoutLeaveConf();
        sim::Settle();
    }
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_CONF_ENDED_IND, SDKERR_LEFT_BY_SELF)));
}

/// An application may call leave right after it has ended the conference. The conference must still end.
TEST_P(CApplication, ConferenceEndsAlthoughUserLeavesAtOnce) {
    // The user must be host to end the conference for everybody.
    conf.Join({.name = "Anna", .role = sim::Role::Host}).MakeHost(conf.User());
    sim::Settle();
    // The delay makes sure that the leave arrives between the request to end the conference and
    // its answer.
    world.DelayNext("end_conf", 100ms);
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    // The answer to the request is the only report. The leave must neither replace it nor add an
    // end of its own.
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_CONF_ENDED_RESULT, SDKERR_SUCCESS)));
    EXPECT_FALSE(conf.IsRunning());
}

/// Without callback objects, the application hears nothing of the live stream and cannot play it.
TEST_P(CApplication, WebinarIsJoinedInsteadOfItsLiveStream) {
    static int joins;
    joins = 0;
    qvo_conf_leave_conf();
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void*, unsigned int) {
        joins += id == UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY;
        const bool isListed = id == UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE;
        // The application asks for the stream from within the notification, and only while no join
        // has been reported.
        if (isListed && joins == 0) qvo_conf_3L_webinar_pull_stream(0);
    });
    world.AddConference({.id = "7", .engine = GetParam(), .isWebinar = true, .isLiveForAudience = true})
        .Join({.name = "Anna", .role = sim::Role::Host});
    EXPECT_EQ(Join("7"), SDKERR_SUCCESS);
    OutcomesAfter(1s);
    EXPECT_EQ(joins, 1);
}

/// The library must know the application's windows, because recordings show the same participants.
TEST_P(CApplication, LibraryKnowsTheVideoWindows) {
    sim::Participant anna = conf.Join("Anna");
    anna.OpenCamera();
    sim::Settle();
    const uint32_t userId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    // A map with one user and default view data is enough, since the check only looks for the key.
    OnLogic([&] { CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap({{userId, {}}}); });
    EXPECT_TRUE(CallbackToQvosdkHelper::GetViews()->normal.contains(userId));
}

TEST_P(CApplication, ShareEndsInTheWaitingRoom) {
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    sim::Settle();
    const auto isSharing = [] { return OnLogic([] { return CallbackToQvosdkHelper::GetSelfShareState(); }); };
    // Without this check, the 0 at the end could also mean that sharing had never begun.
    EXPECT_EQ(isSharing(), 1u);
    conf.Join({.name = "Anna", .role = sim::Role::Host}).MoveToWaitingRoom(conf.User());
    sim::Settle();
    EXPECT_EQ(isSharing(), 0u);
}

TEST_P(CApplication, AudienceSizeIsReportedWhenItChanges) {
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    // The size is set before the join, so the first status brings 7 and gives the first report.
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::audienceCountReal, 7);
    Join("1");
    sim::Settle();
    // This sends a changed status with the same audience of 7, which must not be reported again.
    // The change to 8 below then makes the count 2.
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    sim::Settle();
    EXPECT_EQ(s_counts, 1);
    webinar.Set(&tagCONFCTRL_S_CONF_STATUS::audienceCountReal, 8);
    sim::Settle();
    EXPECT_EQ(s_counts, 2);
}

/// The application may register a C++ object for the conference's state while it shows a window. The object
/// must then be told the present state.
TEST_P(CApplication, ObjectRegisteredLaterGetsTheCurrentState) {
    conf.Join("Anna");
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isLocked, 1);
    sim::Settle();
    // The result is dropped on purpose: only what the object hears after its registration counts
    // below.
    application.Heard();
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->SetConfStateNotifyCallback(&application);
    sim::Settle();
    // Anna's arrival and the lock came before the registration, so the object can know them only
    // if the library repeats them. Other callbacks may come as well, hence the superset.
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf(
                    {"OnJoinStatusChanged 0", "OnConfIsLockedChanged 1", "OnAttendeeListChanged [1 2]"}));
}

/// The C++ object may be registered before the C function.
TEST_P(CApplication, FunctionRegisteredLaterBringsTheCurrentState) {
    qvo_set_uinotify_callback(nullptr);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->SetConfStateNotifyCallback(&application);
    sim::Settle();
    application.Heard();
    // The function does nothing. Its registration alone must make the library tell the object the
    // state once more.
    qvo_set_uinotify_callback([](unsigned int, int, unsigned int, const void*, unsigned int) {});
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnJoinStatusChanged 0", "OnAttendeeListChanged [1]"}));
}

/// In the waiting room, no list of participants follows that would repeat the status.
TEST_P(CApplication, ObjectRegisteredInWaitingRoomGetsTheStatus) {
    qvo_set_uinotify_callback(nullptr);
    conf.Join({.name = "Olga", .role = sim::Role::Host}).MoveToWaitingRoom(conf.User());
    sim::Settle();
    qvo_set_uinotify_callback([](unsigned int, int, unsigned int, const void*, unsigned int) {});
    sim::Settle();
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->SetConfStateNotifyCallback(&application);
    sim::Settle();
    // Status 4 goes with the waiting room, whereas the tests above expect 0 inside the conference.
    EXPECT_THAT(application.Heard(), testing::Contains("OnJoinStatusChanged 4"));
}

/// In the breakout conference, the user is no host and does not see the waiting room of the main conference.
TEST_P(CApplication, WaitingListIsEmptyInABreakoutConf) {
    static int waiting;
    qvo_set_uinotify_callback([](unsigned int id, int count, unsigned int, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_WAITINGLIST_UPDATE) waiting = count;
    });
    const uint32_t host = conf.Join({.name = "Harry", .role = sim::Role::Host}).Handle();
    // As cohost, the user gets the waiting list of the main conference.
    oko_confctrl_set_cohost(host, conf.User().Id().c_str(), 1);
    // The waiting room must be open before Anna joins, so that she is held there and counts as the
    // one who waits.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    conf.Join("Anna");
    oko_confctrl_create_breakout_conf(host, {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host, 0, "123");
    sim::Settle();
    EXPECT_EQ(waiting, 1);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }),
              SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_EQ(waiting, 0);

    const QVOSDK::tagReturnConfParam devices{};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }), SDKERR_SUCCESS);
    sim::Settle();
    // The waiting room is still open, so the returning user is held there too and needs a host to
    // let them in. Only Harry's handle was kept, so he is looked up by name.
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.LetIn(conf.User());
    }
    sim::Settle();
    // Anna has been waiting all the time, so the list must be reported anew after the return.
    EXPECT_EQ(waiting, 1);
}

/// The servers refuse to let the participant in. Without a report, the application would go on showing the
/// participant as entering.
TEST_P(CApplication, RefusedParticipantIsReportedAsWaitingAgain) {
    static std::vector<uint32_t> states;
    states.clear();
    qvo_set_uinotify_callback([](unsigned int id, int count, unsigned int, const void* data, unsigned int) {
        // With a count of 0 there is no entry to read. Otherwise the first entry is enough,
        // because Anna alone is waiting.
        if (id != UIMSG_NOTIFY_WAITINGLIST_UPDATE || count == 0) return;
        states.push_back(static_cast<const tagQvoWaitingInfo*>(data)->waitingState);
    });
    conf.Join({.name = "Harry", .role = sim::Role::Host}).MakeHost(conf.User());
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    const sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    const uint32_t userId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    // The first round lets in this one participant, the second everyone who waits. Both requests
    // are refused.
    for (const uint32_t isAll : {0, 1}) {
        world.FailNext("allow_waiting_attendee_enter", 7);
        EXPECT_EQ(qvo_conf_allow_waiting_attendee_enter(userId, isAll, 0), SDKERR_SUCCESS);
        sim::Settle();
    }
    // Anna's arrival gives the first 0. Each round then adds 1 while she is entering and 0 after
    // the refusal: 0, then 1, 0, then 1, 0.
    EXPECT_THAT(states, ElementsAre(0, 1, 0, 1, 0));
}

/// The servers may report a speaker before they list the participant. A speaker without a name is left out.
TEST_P(CApplication, SpeakersWithoutANameAreLeftOut) {
    static uint32_t speakers;
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void* data, unsigned int) {
        if (id == UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY) {
            speakers = static_cast<const tagQvoSpeakerInfoList*>(data)->speakerSize;
        }
    });
    const sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    // The unknown speaker stands before, without and after the known one, so skipping it must not
    // end the list early. The 0 in the middle also shows that an empty list is reported, since the
    // value would otherwise stay at 1.
    const std::pair<std::vector<std::string>, uint32_t> cases[] = {
        {{"not listed yet", anna.Id()}, 1}, {{"not listed yet"}, 0}, {{anna.Id(), "not listed yet"}, 1}};
    for (const auto& [participants, named] : cases) {
        tagCONFCTRL_S_SPEAKER_LIST speaking{};
        for (const std::string& id : participants) {
            CopyText(speaking.speakers[speaking.speakerSize++].participantId, id);
        }
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND, 0, 0, speaking);
        sim::Settle();
        EXPECT_EQ(speakers, named);
    }
}

/// The participant may have changed the name in the audience, before a host allowed sharing.
TEST_P(CApplication, ShareHasTheParticipantsCurrentName) {
    static std::string sharer;
    qvo_set_uinotify_callback([](unsigned int id, int, unsigned int, const void* data, unsigned int) {
        // This id can come without a record, so data is checked before the name is read.
        if (id != UIMSG_NOTIFY_DATACONF_SHOW_RECV || !data) return;
        sharer = static_cast<const tagQvoScreenShareInfo*>(data)->name;
    });
    qvo_conf_leave_conf();
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join({.name = "Anna", .role = sim::Role::Audience});
    Join("1");
    sim::Settle();
    // The order matters: Anna changes her name while in the audience and becomes an attendee only
    // afterwards. A name kept from her arrival would still be "Anna".
    anna.Rename("Zoe");
    sim::Settle();
    webinar.Join({.name = "Harry", .role = sim::Role::Host}).SwitchRole(anna, sim::Role::Attendee);
    sim::Settle();
    anna.StartShare();
    sim::Settle();
    EXPECT_EQ(sharer, "Zoe");
}

/// The lists belong to the conference that the user has left, so they must be reported as empty.
TEST_P(CApplication, ListsOfTheEarlierConferenceAreEmptied) {
    static std::map<unsigned int, int> participants;
    qvo_set_uinotify_callback([](unsigned int id, int count, unsigned int, const void* data, unsigned int) {
        if (id == UIMSG_NOTIFY_AUDIENCELIST_UPDATE) participants[id] = count;
        if (id == UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY) {
            participants[id] = static_cast<int>(static_cast<const tagQvoSpeakerInfoList*>(data)->speakerSize);
        }
    });
    // A map is compared in the order of its keys, so the pairs must stand in the order of the two
    // ids' values.
    const auto listed = [](int count) {
        return ElementsAre(std::pair(UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY, count),
                           std::pair(UIMSG_NOTIFY_AUDIENCELIST_UPDATE, count));
    };
    // The host is not muted, because the test needs a speaker.
    sim::Participant host =
        conf.Join(sim::Person{.name = "Harry", .role = sim::Role::Host, .isMuted = false});
    oko_confctrl_create_breakout_conf(host.Handle(), {"123", 2, 0, "Group "});
    oko_confctrl_control_breakout_conf(host.Handle(), 0, "123");
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    const QVOSDK::tagReturnConfParam devices{};
    // The first way leads to a breakout conference and back, so the loop can go on from there. The
    // second leaves the user in the waiting room and must therefore come last.
    const std::function<void()> kWays[] = {
        [&] {
            OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
            OutcomesAfter(2s);
            // The host would otherwise still be speaking when the user returns, and the main
            // conference would rightly report one speaker again.
            host.StopSpeaking();
            OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); });
        },
        [&] { host.MoveToWaitingRoom(conf.User()); },
    };
    // Each round first fills both lists with one entry, the host as speaker and the user as
    // audience. Only then does a count of 0 prove that the lists were emptied.
    for (const auto& go : kWays) {
        host.Speak();
        host.SwitchRole(conf.User(), sim::Role::Audience);
        OutcomesAfter(2s);
        EXPECT_THAT(participants, listed(1));
        go();
        OutcomesAfter(2s);
        EXPECT_THAT(participants, listed(0));
    }
}

/// The servers keep the language for the account, so it would also hold in the next conference.
TEST_P(CApplication, SubtitleLanguageEndsWithTheConference) {
    // Both functions hold conf by reference. After the first round has assigned the new conference
    // to it, the second acts on "124" and not on the one that has ended.
    const std::function<void()> kEnds[] = {[&] { conf.End(); }, [&] { conf.PutOutOfMediaRoom(3); }};
    for (const auto& end : kEnds) {
        OnLogic([] { ConfSDKInterfaceImpl::SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_ENGLISH); });
        end();
        OutcomesAfter(1s);
        EXPECT_EQ(qvo_conf_is_inconf(), 0);
        // The last subscription must be the reset to "0", sent after the request for English.
        EXPECT_THAT(world.LastCall("subscribe_subtitle_lang")->args, ElementsAre("0"));
        conf = world.AddConference({.id = "124", .engine = GetParam()});
        Join("124");
        sim::Settle();
    }
}

TEST_P(CApplication, RefusedMoveToABreakoutConfIsReported) {
    OpenBreakoutConfs(conf, conf.Join({.name = "Anna", .role = sim::Role::Host}));
    sim::Settle();
    world.FailNext("pre_leaveconf", 7);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    // The request itself is accepted. The servers refuse only later, so the failure can reach the
    // application only as a notification.
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }),
              SDKERR_SUCCESS);
    OutcomesAfter(1s);
    // Here the servers' 7 is not passed on: the application gets the general code SDKERR_FAILED.
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED, SDKERR_FAILED)));
}

TEST_P(CApplication, LastingBreakEndsTheConference) {
    // Fifty failures are more than the tries that fit into 180 seconds at about ten seconds each,
    // so no rejoin can succeed.
    for (int i = 0; i < 50; ++i) world.FailNext("join_conf", sim::kNoAnswer);
    LoseMedia(180);
    // Failures that were planned but not used would otherwise hit the join below.
    world.ForgetPlans();
    EXPECT_THAT(s_outcomes, ElementsAre(std::pair(UIMSG_NOTIFY_CONF_ENDED_IND, SDKERR_REJOIN)));
    EXPECT_EQ(qvo_conf_is_inconf(), 0);
    // Giving up must leave the library ready for a new join to the same conference.
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_TRUE(conf.User().IsPresent());
}

}  // namespace
