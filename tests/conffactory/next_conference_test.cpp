// The user leaves a conference and joins the next one. Nothing of the first must reach the second.

#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/join_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/notices.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class NextConference : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    NextConference() : JoiningUser(true) {
        login.LogIn();
        Outcomes();
    }
    void Enter(const std::string& confId) {
        EXPECT_EQ(Join(confId), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    }
    void LeaveAndEnter(const std::string& confId) {
        qvo_conf_leave_conf();
        Outcomes();
        Enter(confId);
    }

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(GetParam())}};
    sim::Conference first = world.AddConference({.id = "123", .engine = GetParam()});
    sim::Conference second = world.AddConference({.id = "456", .engine = GetParam()});
};
ON_EACH_ENGINE(NextConference);

/// The user has given up two joins, and the answer to the first one comes last.
TEST_P(NextConference, IsNotEndedByTheAnswerToAnEarlierJoin) {
    const sim::Conference third = world.AddConference({.id = "789", .engine = GetParam()});
    for (const bool isCalled : {true, false}) {
        SCOPED_TRACE(isCalled);
        world.DelayNext("answer_invite_join_conf", 15s);
        world.DelayNext(isCalled ? "join_conf" : "answer_invite_join_conf", 6s);
        sim::InviteUser(first, "Anna");
        Outcomes();
        qvo_conf_leave_conf();
        isCalled ? second.CallUser("Anna") : sim::InviteUser(second, "Anna");
        Outcomes();
        if (isCalled) {
            EXPECT_EQ(qvo_conf_accept_conf(ConfHandle(), 1), SDKERR_SUCCESS);
        }
        qvo_conf_leave_conf();
        OutcomesAfter(7s);
        world.DelayNext("join_conf", 15s);
        EXPECT_EQ(Join("789"), SDKERR_SUCCESS);
        EXPECT_THAT(OutcomesAfter(20s), ElementsAre("OnJoinConfSuccess"));
        EXPECT_TRUE(third.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// In the data conference of the earlier conference, the user would share with its participants.
TEST_P(NextConference, HasADataConferenceOfItsOwn) {
    const auto dataConf = [&] { return application.Last<QVOSDK::tagJoinShareConfParamInfo>(); };
    world.DelayNext("get_data_conf_param", 3s);
    Enter("123");
    LeaveAndEnter("456");
    EXPECT_STREQ(dataConf().shareText1, "456");
    OutcomesAfter(3s);
    EXPECT_STREQ(dataConf().shareText1, "456");
}

TEST_P(NextConference, HasNoSubtitlesRequestedInTheEarlierOne) {
    Enter("123");
    world.DelayNext("open_subtitle", 3s);
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    sim::Settle();
    LeaveAndEnter("456");
    OutcomesAfter(3s);
    world.ClearCalls();
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Outcomes();
    EXPECT_FALSE(world.LastCall("open_subtitle"));
}

/// The servers keep the language of the subtitles for the account. They refuse to reset it at first, so the
/// library must ask again.
TEST_P(NextConference, HasSubtitlesWithoutTranslation) {
    Enter("123");
    OnLogic([] { GetConfFactory()->SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_ENGLISH); });
    world.RefuseNext("subscribe_subtitle_lang", 7);
    LeaveAndEnter("456");
    world.ClearCalls();
    OutcomesAfter(5s);
    const std::optional<sim::Call> end = world.LastCall("subscribe_subtitle_lang");
    ASSERT_TRUE(end);
    EXPECT_EQ(end->args[0], "0");
}

/// The limits arrive just after the user has left.
TEST_P(NextConference, HasNoBandwidthLimitsOfTheEarlierOne) {
    Enter("123");
    qvo_conf_leave_conf();
    Outcomes();
    world.ClearCalls();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_VIDEO_MAX_RECV_BANDWIDTH_NOTIFY, 512);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DATA_MAX_RECV_BANDWIDTH_NOTIFY, 512);
    sim::Settle();
    Enter("456");
    for (const char* setting : {"setParameters", "oko_conf_set_max_recv_band_width"}) {
        for (const auto& call : world.Calls(setting)) EXPECT_THAT(call.args, Not(Contains(HasSubstr("512"))));
    }
}

/// The media room of the first conference could not be joined. Its servers name another one when the user is
/// joining the next conference.
TEST_P(NextConference, IsJoinedInItsOwnMediaRoom) {
    const std::string joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    world.FailNext(joinRoom, 7);
    world.DelayNext("Apply_Refresh_Nmx", 3s);
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    Outcomes();
    qvo_conf_leave_conf();
    Outcomes();
    world.ClearCalls();
    world.DelayNext(joinRoom, 5s);
    EXPECT_EQ(Join("456"), SDKERR_SUCCESS);
    OutcomesAfter(3s);
    EXPECT_EQ(world.Calls(joinRoom).size(), 1u);
    EXPECT_THAT(OutcomesAfter(2s), ElementsAre("OnJoinConfSuccess"));
}

/// Messages of the earlier conference may still arrive after the user has left.
TEST_P(NextConference, ReportsNoMessagesOfTheEarlierOne) {
    const auto tell = [&](uint32_t confHandle) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_EXTEND_CONF_NOTIFY, confHandle, 0,
                                tagCONFCTRL_S_EXTEND_CONF_NOTIFY{});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, confHandle, 0,
                                tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST{.mainConfId = "123"});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE, confHandle, 0,
                                tagCONFCTRL_S_MOVE_BREAKOUT_PARAM{});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY, confHandle, 0,
                                tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY{});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_NOTIFY, confHandle, 0,
                                tagCONFCTRL_S_TRANSFER_CHAIRMAN{});
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY, confHandle);
        sim::Settle();
        return application.Heard();
    };
    Enter("123");
    const uint32_t left = ConfHandle();
    LeaveAndEnter("456");
    EXPECT_THAT(tell(left), testing::IsEmpty());
    EXPECT_EQ(tell(ConfHandle()).size(), 6u);
}

/// The servers report these settings only once, after the login, so they must hold in all conferences.
TEST_P(NextConference, KeepsTheSettingsOfTheService) {
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_APP_CONF_CTRL_PARA, 0, 0,
                            tagCONFCTRL_S_APP_CONF_CTRL_PARA{.enableAnnotatorDynamicBackground = 1});
    sim::Settle();
    Enter("123");
    LeaveAndEnter("456");
    EXPECT_EQ(OnLogic([] { return GetConfFactory()->GetMeetingConfigParams(); }), 1u);
}

TEST_P(NextConference, HasNoSubtitlesRequestedWhileWaitingForTheHost) {
    constexpr uint32_t kHostNotThere = 111081006;
    auto closed = world.AddConference({.id = "789", .engine = GetParam(), .waitsForHost = true});
    Enter("789");
    EXPECT_EQ(qvo_conf_open_subtitle(1), 0);
    world.FailNext("join_conf", kHostNotThere);
    closed.Join({.name = "Olivia", .role = sim::Role::Host});
    Outcomes();
    Enter("456");
    EXPECT_FALSE(world.LastCall("open_subtitle"));
}

class Cast : public JoiningUser {};

/// The join before the cast had no answer either, and may have been a cast too.
TEST_F(Cast, IsJoinedWithoutAnId) {
    world.AddConference({.id = "123"});
    const tagQvoConfAdvanceSet cast{.projectionRole = QVO_PROJECTION_SENDER};
    const QVOSDK::tagStartProjectionParam device{.projectionCode = "ABC123"};
    EXPECT_EQ(OnLogic([&] { return GetConfFactory()->StartProjection(&device); }), 0u);
    sim::Settle();
    for (const bool isCast : {false, true}) {
        SCOPED_TRACE(isCast);
        world.LoseNext("join_conf");
        isCast ? qvo_conf_join_by_confid("", "", &cast) : Join("123");
        Outcomes();
        qvo_conf_leave_conf();
        OutcomesAfter(15s);
        EXPECT_EQ(qvo_conf_join_by_confid("", "", &cast), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

}  // namespace
