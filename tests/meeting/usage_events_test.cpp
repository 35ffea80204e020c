/*
 * Drives one user through a meeting on either media engine and compares the names of the telemetry
 * events, step by step, with fixed lists. The fixture discards what its own setup reported. After
 * that, each call of Reported lets the library settle, turns the recorded tracks into short texts
 * and clears the record, so an expectation sees just the events since the previous call. Code that
 * needs the raw tracks must therefore read them before Reported runs.
 */
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "sim/telemetry.h"

// What a meeting tells of its use, from the first event to the last: nothing is left out or told twice.

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAreArray;

using Events = std::vector<std::string>;

Events operator+(Events events, const Events& more) {
    events.insert(events.end(), more.begin(), more.end());
    return events;
}

// Each entry must be matched by one event, in whatever order, so a repeated name counts: the two
// device_list entries demand two events.
const Events kInside = {
    "get_conf_auth_info",
    "get_rtc_signature",
    "conf_camera_operate",
    "conf_speaker_operate",
    "join_conf_local",
    "device_list",  // speakers
    "device_list",  // microphones
    "join_conf_time_statistics OnConfConnectedNotify",
    "join_conf_remote",
    "get_conf_big_param",
    "join_data_conf_ctrl_connect_status",
    "join_data_conf",
};
const Events kInsideOnNmx = {
    "cloud_vrbk_type_result",
    "audio_sample_rate",
    "get_conf_info",
    "mrc_detect_result",
    "adn_result",
    "waiting_enter_conf_time_statistics",
    "original_voice_param",
    "media_cap_control_result",
    "nmx_join_room",  // the engine's own
};
const Events kRollCall = {"rollcall_attendee", "conf_mode_type_change"};

class UsageOfAMeeting : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // The base class has finished its setup when the record is cleared, so events from that setup
    // do not count as part of the meeting.
    UsageOfAMeeting() : JoiningUser(true) { sim::ClearTelemetry(); }

    /// What was reported since the last call, without "ut_event_sdk_", and the result unless it is 0.
    static Events Reported() {
        sim::Settle();
        Events reported;
        for (const sim::UserTrack& track : sim::UserTracks()) {
            std::string& text = reported.emplace_back(track.eventName);
            if (constexpr std::string_view kOurs = "ut_event_sdk_"; text.starts_with(kOurs))
                text.erase(0, kOurs.size());
            // A track without a result is treated like one with 0. A failed join becomes, for
            // example, "join_conf_local 111070005".
            if (track.resultCode.value_or("0") != "0") text += ' ' + *track.resultCode;
        }
        sim::ClearTelemetry();
        return reported;
    }
};
// The test names follow the position in the list, so Nmx has to stay the first value.
INSTANTIATE_TEST_SUITE_P(OnEach, UsageOfAMeeting,
                         testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                         [](const auto& engine) { return engine.index == 0 ? "Nmx" : "Rtc"; });

TEST_P(UsageOfAMeeting, IsToldWhole) {
    sim::Conference conf = world.AddConference({.hostPassword = "host", .engine = GetParam()});
    const ParticipantId anna = conf.Join("Anna").Id();
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    const Events inside = isNmx ? kInside + kInsideOnNmx : kInside;
    // The other engine has devices of its own.
    const Events first = isNmx ? Events{"im_type_change"}
                               : Events{"im_type_change", "device_list", "device_list", "device_list"};

    EXPECT_EQ(Join(conf.Id(), "host"), SDKERR_SUCCESS);
    // On Nmx these are 12 + 9 + 1 = 22 events, otherwise 12 + 4 = 16, five of them device_list.
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(inside + first));

    EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 1, 0, 0), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("start_data_share", "is_share_audio"));
    EXPECT_EQ(qvo_conf_data_stop_share(), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("close_data_share", "is_share_audio"));

    const uint32_t id = OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna); });
    EXPECT_EQ(qvo_conf_mute_attendee(id, 1), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("conf_mute_attendee"));
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->RollCallAttendee(id),
              SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(kRollCall));

    // The connection breaks. Whoever comes back finds the roll call going on.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // A rejoin repeats the events of a join except those in first, which come once per meeting
    // here. On the other engine that leaves two device_list events instead of five.
    EXPECT_THAT(Reported(), UnorderedElementsAreArray(inside + kRollCall +
                                                      Events{"leave_conf", "rejoin_conf_by_reconnect"}));

    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Reported(), ElementsAre("open_subtitle", "leave_conf"));
    // The clock is moved on so that an event sent by a timer after the leave would show up.
    sim::Clock::Advance(std::chrono::minutes(5));
    EXPECT_THAT(Reported(), IsEmpty());
}

TEST_P(UsageOfAMeeting, SaysNothingOfTheOneBefore) {
    const sim::Conference conf = world.AddConference({.id = "123456789", .engine = GetParam()});
    EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    Reported();

    Join("987654321");
    sim::Settle();
    // This loop has to run before Reported, which clears the tracks. The list expected below also
    // proves that the loop had two tracks to look at.
    for (const sim::UserTrack& track : sim::UserTracks()) {
        EXPECT_THAT(track.args, testing::AllOf(HasSubstr("987654321"), Not(HasSubstr(conf.Id()))));
    }
    EXPECT_THAT(Reported(),
                ElementsAre("join_conf_local 111070005", "join_conf_time_statistics OnJoinConfFailed"));
}

}  // namespace
