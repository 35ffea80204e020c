// Less usual joins, on either engine: a webinar before it starts, and a call that is accepted with the
// devices of the user's choice.

#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/conf_operations.h"
#include "people/CurrentStay.h"
#include "sim/notices.h"
#include "support/engines.h"
#include "support/own_voice.h"
#include "util/Copy.h"
#include "util/ResultCodes.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class UnusualJoin : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    UnusualJoin() : JoiningUser(true) {}
    /// Expects the report of one successful join, and returns its status.
    uint32_t JoinStatus() {
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        return application.Last<QVOSDK::tagJoinConfResultInfo>().joinStatus;
    }
};

TEST_P(UnusualJoin, WebinarOpensWhenTheHostAdmitsTheAudience) {
    for (const bool isClosed : {false, true}) {
        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .isWebinar = true, .waitsForHost = true});
        if (isClosed) conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowAudienceJoin, 0);
        EXPECT_EQ(Join(conf.Id()), 0);
        EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_AUDIENCE_WAITING);
        const sim::Participant host = conf.Join({.name = "Harry", .role = sim::Role::Host});
        if (isClosed) {
            EXPECT_THAT(Outcomes(), IsEmpty());
            EXPECT_FALSE(conf.User().IsPresent());
            EXPECT_EQ(oko_confctrl_allow_audience_join(host.Handle(), 1), 0u);
        }
        EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
        EXPECT_TRUE(conf.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// A host moves the user to the waiting room before the servers have answered the join. The user may have
/// waited for the host before.
TEST_P(UnusualJoin, HostCanMoveJoiningUserToWaitingRoom) {
    for (const bool hasWaited : {false, true}) {
        sim::Conference conf = world.AddConference({.engine = GetParam(), .waitsForHost = hasWaited});
        if (hasWaited) {
            EXPECT_EQ(Join(conf.Id()), 0);
            EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_GUEST_WAITING);
        }
        world.DelayNext("join_conf", std::chrono::seconds(3));
        sim::Participant host = conf.Join({.name = "Harry", .role = sim::Role::Host});
        if (!hasWaited) {
            EXPECT_EQ(Join(conf.Id()), 0);
        }
        sim::Settle();
        host.MoveToWaitingRoom(conf.User());
        sim::Settle();
        sim::Clock::Advance(std::chrono::seconds(3));
        EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_WAITING_ROOM);
        host.LetIn(conf.User());
        EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The connection breaks while the user is being let in, and the answer with the media room is lost.
TEST_P(UnusualJoin, UserGetsInDespiteABreakDuringTheJoin) {
    using std::chrono::seconds;
    sim::Conference conf =
        world.AddConference({.engine = GetParam(), .isWebinar = true, .waitsForHost = true});
    EXPECT_EQ(Join(conf.Id()), 0);
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_AUDIENCE_WAITING);
    world.DelayNext("join_conf", seconds(1));
    conf.Join({.name = "Harry", .role = sim::Role::Host});
    sim::Settle();
    world.BreakSignalling();
    std::vector<std::string> heard;
    for (int second = 0; second < 40; ++second) {
        if (second == 25) world.HealSignalling();
        std::ranges::copy(OutcomesAfter(seconds(1)), std::back_inserter(heard));
    }
    EXPECT_THAT(heard, Not(Contains(testing::StartsWith("OnConfEnded"))));
    EXPECT_TRUE(conf.User().IsPresent());
}

/// The connection breaks while the user waits for the host. The request to report the host's arrival is lost,
/// and the servers may have dropped the user too.
TEST_P(UnusualJoin, HostsArrivalIsNoticedAfterABreak) {
    using std::chrono::seconds;
    for (const bool isLost : {false, true}) {
        for (const bool isWebinar : {false, true}) {
            SCOPED_TRACE(isLost * 2 + isWebinar);
            sim::Conference conf =
                world.AddConference({.engine = GetParam(), .isWebinar = isWebinar, .waitsForHost = true});
            world.DelayNext("join_conf", seconds(1));
            EXPECT_EQ(Join(conf.Id()), 0);
            sim::Settle();
            world.BreakSignalling();
            for (int second = 0; second < 25; ++second) OutcomesAfter(seconds(1));
            if (isLost) conf.DropUser();
            world.HealSignalling();
            EXPECT_THAT(Outcomes(), Not(Contains(testing::StartsWith("OnConfEnded"))));
            conf.Join({.name = "Harry", .role = sim::Role::Host});
            EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
            EXPECT_TRUE(conf.User().IsPresent());
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

/// The servers drop the user after each rejoin. The library must stop at some time.
TEST_P(UnusualJoin, RejoinWhileWaitingIsNotTriedForEver) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .waitsForHost = true});
    EXPECT_EQ(Join(conf.Id()), 0);
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_GUEST_WAITING);
    world.BreakSignalling();
    sim::Settle();
    for (int i = 0; i < 90; ++i) world.FailNext("subscribe_pre_conf_info", sim::kNoSuchConference);
    world.HealSignalling();
    OutcomesWithin(kLongestRejoin);
    world.ClearCalls();
    EXPECT_THAT(OutcomesWithin(std::chrono::seconds(60)), testing::IsEmpty());
    EXPECT_THAT(world.Calls("join_conf"), testing::IsEmpty());
}

/// The connection breaks again and again, and the servers drop the user each time. Each break must have its
/// own attempts.
TEST_P(UnusualJoin, EachBreakWhileWaitingHasItsOwnAttempts) {
    using std::chrono::seconds;
    sim::Conference conf = world.AddConference({.engine = GetParam(), .waitsForHost = true});
    EXPECT_EQ(Join(conf.Id()), 0);
    Outcomes();
    for (int time = 0; time < 5; ++time) {
        SCOPED_TRACE(time);
        world.BreakSignalling();
        OutcomesAfter(seconds(5));
        world.FailNext("subscribe_pre_conf_info", sim::kNoSuchConference);
        world.HealSignalling();
        EXPECT_THAT(Outcomes(), Not(Contains(testing::StartsWith("OnConfEnded"))));
        for (int minute = 0; minute < 5; ++minute) OutcomesAfter(seconds(60));
    }
    conf.Join({.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
}

/// The servers refuse to report the start of the webinar. The library must ask again, or the user would miss
/// the start. It must pause in between, so that a lasting refusal does not load the servers.
TEST_P(UnusualJoin, RefusedSubscriptionIsRepeatedWithPauses) {
    using std::chrono::seconds;
    constexpr uint32_t kBusy = 7;
    for (const uint32_t refusal : {kBusy, sim::kNoAnswer}) {
        SCOPED_TRACE(refusal);
        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .isWebinar = true, .waitsForHost = true});
        EXPECT_EQ(Join(conf.Id()), 0);
        Outcomes();
        world.BreakSignalling();
        OutcomesAfter(seconds(2));
        world.ClearCalls();
        for (int i = 0; i < 3; ++i) world.FailNext("subscribe_pre_conf_info", refusal);
        world.HealSignalling();
        EXPECT_THAT(Outcomes(), IsEmpty());
        EXPECT_EQ(world.Calls("subscribe_pre_conf_info").size(), 1u);
        for (int second = 0; second < 20; ++second) EXPECT_THAT(OutcomesAfter(seconds(1)), IsEmpty());
        EXPECT_EQ(world.Calls("subscribe_pre_conf_info").size(), 4u);
        conf.Join({.name = "Harry", .role = sim::Role::Host});
        EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The servers report the cancellation when the library asks them after the break.
TEST_P(UnusualJoin, CancellationDuringABreakIsReported) {
    using std::chrono::seconds;
    sim::Conference conf = world.AddConference({.engine = GetParam(), .waitsForHost = true});
    EXPECT_EQ(Join(conf.Id()), 0);
    Outcomes();
    world.BreakSignalling();
    OutcomesAfter(seconds(2));
    world.FailNext("subscribe_pre_conf_info", SERVER_CONF_NOT_STARTED);
    world.HealSignalling();
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify " + std::to_string(SDKERR_WEBINAR_CANCELLED)));
    EXPECT_FALSE(qvo_conf_is_inconf());
}

/// The RTC engine has no end-to-end encryption.
TEST_P(UnusualJoin, EncryptionIsReportedAlikeInsideAndWhileWaiting) {
    std::vector<uint32_t> said;
    const auto note = [&] {
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        said.push_back(application.Last<QVOSDK::tagJoinConfResultInfo>().meetingInfo.isSupportE2E);
    };
    for (const bool hasWaitingRoom : {false, true}) {
        sim::Conference conf = world.AddConference(
            {.engine = GetParam(), .hasWaitingRoom = hasWaitingRoom, .isEncrypted = true});
        Join(conf.Id());
        note();
        if (hasWaitingRoom) {
            conf.Join({.name = "Olivia", .role = sim::Role::Host}).LetIn(conf.User());
            note();
        }
        qvo_conf_leave_conf();
        Outcomes();
    }
    EXPECT_THAT(said, testing::Each(GetParam() == sim::MediaEngine::Nmx));
}

TEST_P(UnusualJoin, LostEncryptionIsReportedAfterABreakAndAWait) {
    for (const bool isWait : {false, true}) {
        SCOPED_TRACE(isWait ? "wait" : "break");
        sim::Conference conf = world.AddConference({.engine = GetParam(), .isEncrypted = true});
        sim::Participant host = conf.Join({.name = "Olivia", .role = sim::Role::Host});
        Join(conf.Id());
        Outcomes();
        if (isWait) host.MoveToWaitingRoom(conf.User());
        Outcomes();
        conf.SetEncrypted(false);
        if (isWait) {
            host.LetIn(conf.User());
        } else {
            OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        }
        EXPECT_THAT(OutcomesAfter(std::chrono::seconds(10)), Contains("OnJoinConfSuccess"));
        EXPECT_EQ(application.Last<QVOSDK::tagJoinConfResultInfo>().meetingInfo.isSupportE2E, 0u);
        EXPECT_EQ(application.Last<QVOSDK::tagMeetingInfo>().isSupportE2E, 0u);
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The user was called or invited, so the library does not know the conference's password yet when the media
/// room does not answer.
TEST_P(UnusualJoin, CalledUserGetsInAfterABreakOfMedia) {
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    Outcomes();
    for (const bool isRinging : {false, true}) {
        SCOPED_TRACE(isRinging);
        sim::Conference conf = world.AddConference({.password = "secret", .engine = GetParam()});
        world.BreakMedia();
        isRinging ? conf.CallUser("Anna") : sim::InviteUser(conf, "Anna");
        sim::Settle();
        if (isRinging) qvo_conf_accept_conf(ConfHandle(), 1);
        for (int second = 0; second < 40; ++second) OutcomesAfter(std::chrono::seconds(1));
        world.HealMedia();
        for (int second = 0; second < 40; ++second) OutcomesAfter(std::chrono::seconds(1));
        EXPECT_TRUE(conf.User().IsPresent() && qvo_conf_is_inconf());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

TEST_P(UnusualJoin, WaitingEndsIfTheWebinarIsCancelled) {
    sim::Conference conf =
        world.AddConference({.engine = GetParam(), .isWebinar = true, .waitsForHost = true});
    EXPECT_EQ(Join(conf.Id()), 0);
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_AUDIENCE_WAITING);
    conf.End();
    EXPECT_THAT(Outcomes(), ElementsAre("OnConfEndedNotify 414100062"));
}

/// A newer server lets the user in with a status that this client does not know.
TEST_P(UnusualJoin, UserWithAnUnknownStatusIsHeard) {
    const sim::Conference conf = world.AddConference({.engine = GetParam(), .joinStatus = 7});
    EXPECT_EQ(Join(conf.Id()), 0);
    EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// `isReconnectJoin` marks the library's own rejoins. An application that sets it joins like any other.
TEST_P(UnusualJoin, JoinByOneKeyOpensTheChosenDevices) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    for (const uint32_t isOpen : {1, 0, 1}) {
        tagQvoOneKeyEnterConfParamEx param{
            .isVideoConf = 1,
            .advanceSet = {.isOpenCam = isOpen, .isOpenMic = isOpen, .isOpenSpk = isOpen},
            .confServerType = static_cast<int32_t>(GetParam()),
            .isReconnectJoin = 1};
        CopyText(param.confId, conf.Id());
        EXPECT_EQ(qvo_conf_join_one_key_ex(&param), SDKERR_SUCCESS);
        OutcomesAfter(std::chrono::seconds(2));
        const tagCONFCTRL_S_PARTICIPANT user = conf.User().Record();
        EXPECT_EQ(user.isMute == 0, isOpen != 0);
        EXPECT_EQ(user.cameraState == 1, isOpen != 0);
        qvo_conf_leave_conf();
        OutcomesAfter(std::chrono::seconds(2));
    }
}

TEST_P(UnusualJoin, AcceptedCallOpensTheChosenDevices) {
    for (const uint32_t isCameraOpen : {0, 1}) {
        for (const uint32_t isMicOpen : {0, 1}) {
            sim::Conference conf = world.AddConference({.engine = GetParam()});
            conf.CallUser("Olivia");
            sim::Settle();
            const tagQvoDeviceState devices{
                .isOpenCam = isCameraOpen, .isOpenMic = isMicOpen, .isOpenSpk = 1};
            EXPECT_EQ(qvo_conf_accept_conf_ex(ConfHandle(), 1, &devices, QVO_PROJECTION_NONE), 0);
            EXPECT_EQ(JoinStatus(), QVOSDK::JOIN_STATUS_IN_CONF);
            EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1 - isMicOpen);
            EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), isCameraOpen);
            qvo_conf_leave_conf();
            Outcomes();
        }
    }
}

ON_EACH_ENGINE(UnusualJoin);

}  // namespace
