// Usage events about participants, permissions, devices, streams and sharing.

#include <gmock/gmock.h>

#include <functional>

#include "nmx_sdk/stats.h"
#include "oko_cfg.h"
#include "qvo/capi/attendee_records.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/media_records.h"
#include "sim/clock.h"
#include "sim/telemetry.h"
#include "telemetry/UtEventNotify.h"
#include "telemetry/UtState.h"
#include "util/Copy.h"
#include "util/MediaRecords.h"

namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

class MoreUsageEvents : public testing::Test {
protected:
    MoreUsageEvents() {
        UtEventNotify::SetConfId("main");
        UtEventNotify::State().selfRole = 1;
        sim::ClearTelemetry();
    }
    /// "name result body" of the only event.
    static std::string TheEvent() {
        const auto tracks = sim::UserTracks();
        sim::ClearTelemetry();
        if (tracks.size() != 1) return std::to_string(tracks.size()) + " events";
        return tracks[0].eventName + " " + tracks[0].resultCode.value_or("none") + " " + tracks[0].args;
    }
};

TEST_F(MoreUsageEvents, HaveTheExpectedFields) {
    tagQvoDeviceInfoNotify microphones{};
    microphones.deviceCount = 1;
    CopyText(microphones.devices[0].name, "Mic");
    const UtMute mute{.confId = "c", .microphones = microphones, .isMute = 1, .name = "Anna", .isSelf = true};

    struct Case {
        std::function<int()> report;
        const char* event;
    } const cases[] = {
        {[] { return UtEventNotify::AddUtEventHangupAttendee("c", "p", 0); },
         R"(ut_event_sdk_hangup_attendee 0 {"attendeeNumber":"p","confId":"c","confMode":"NMX","isSuccess":1,"isWebinar":0})"},
        {[] { return UtEventNotify::AddUtEventHandUpDown("c", 5, 1, 9); },
         R"(ut_event_sdk_hand_up_down 1 {"attendeeNum":5,"confId":"c","confServerType":"NMX","isHanding":1,)"
         R"("isSuccess":0,"isWebinar":0,"reason":"oko_confctrl_handup failed","role":1})"},
        {[] { return UtEventNotify::AddUtEventAllowWaitingAttendeeEnter(0, "c", 1, 0); },
         R"(ut_event_sdk_allow_waiting_attendee_enter 0 {"confId":"c","errorCode":0,"isAllowAll":1,)"
         R"("isCurrentMeetingAllow":0,"isSuccess":1})"},
        {[] { return UtEventNotify::AddUtEventRecvCommonPermissionRequest(3, 0, "me", "anna"); },
         R"(ut_event_sdk_common_permission 0 {"confId":"main","errorCode":0,"from":"anna","permissionType":3,)"
         R"("role":1,"to":"me"})"},
        {[] { return UtEventNotify::AddUtEventCloudRecord(411000001, "c", 7, 1, 5); },
         R"(ut_event_sdk_cloud_record 411000001 {"confId":"c","confServerType":"UNKNOW","errorCode":5,)"
         R"("isSuccess":0,"type":1})"},
        {[&] { return UtEventNotify::AddUtEventMuteSelf(0, mute); },
         R"(ut_event_sdk_conf_mute_attendee 0 {"confId":"c","confServerType":"NMX","currDevName":"Mic",)"
         R"("deviceCount":1,"deviceIndex":0,"deviceState":"mute","errorCode":0,"isSuccess":1,"isWebinar":0,)"
         R"("name":"A***","number":"","role":1})"},
        {[] { return UtEventNotify::AddUtEventMirrorOrRotationParam("rotate", 0, 3); },
         R"(ut_event_sdk_mirror_or_rotation_param 0 {"mirrorType":0,"rotation":270,"type":"rotate"})"},
        {[] { return UtEventNotify::AddUtEventEnableLocalAudio(2, 1); },
         R"(ut_event_sdk_enable_local_audio none {"audioIOType":2,"confId":"main","enable":1})"},
        {[] { return UtEventNotify::AddUtEventRemoteControl(4, "c"); },
         R"(ut_event_sdk_remote_control 4 {"confId":"c","controlType":4,"isWebinar":0})"},
        {[] { return UtEventNotify::AddUtEventRecvShareTimeout("c", true, "anna", "10.0.0.7"); },
         R"(ut_event_sdk_recv_share_timeout 414100003 {"confId":"c","inDataConf":1,"isAux":0,)"
         R"("localIp":"10.0.0.*","reasonDesc":"time out","sharerPid":"anna"})"}};
    for (const Case& c : cases) {
        EXPECT_EQ(c.report(), 0);
        EXPECT_EQ(TheEvent(), c.event);
    }
    EXPECT_EQ(UtEventNotify::AddUtEventImTypeChange(1, 1, "x"), 0);
    EXPECT_EQ(UtEventNotify::AddUtEventMediaCapControlResult({.vbgOperate = 2}, 0), 0);
    EXPECT_THAT(sim::UserTracks(), IsEmpty());
}

TEST_F(MoreUsageEvents, DescribeParticipantsWhoWereInvitedEarlier) {
    {
        std::vector<tagQvoAttendeeInfo> attendees(3);
        CopyText(attendees[0].number, "+4912345");
        UtEventNotify::KeepRequest(attendees);
    }
    UtEventNotify::AddUtEventAddAttendee(0, "c");
    const std::string event = TheEvent();
    EXPECT_THAT(event, HasSubstr(R"("attendeeNum":"3","attendeeNumbers":"+******5;;;")"));
    EXPECT_THAT(event, Not(HasSubstr("attendeeThirdAccounts")));
}

TEST_F(MoreUsageEvents, ReportAProcessorThatStaysSlow) {
    sim::Clock::TakeOver();
    const tagGlobalPerformanceIndicatorInfo computer{.CPUBaseSpeed = 2000};
    UtEventNotify::SetPerformanceIndicatorInfo(computer);
    const auto sample = [](double speed, std::chrono::milliseconds after) {
        sim::Clock::Advance(after);
        sorvik::nmx::tagGlobalSysInfo info{};
        info.usCurrentCpuSpeed = speed;
        UtEventNotify::AddUtEventPerformanceIndicator(info);
        return sim::UserTracks().size();
    };
    EXPECT_EQ(sample(2.0, 1s), 0u);
    EXPECT_EQ(sample(0.9, 60s), 0u);
    EXPECT_EQ(sample(0.1, 10s), 0u) << "such a low speed must be a wrong measurement";
    EXPECT_EQ(sample(0.9, 1s), 1u);
    EXPECT_THAT(TheEvent(), HasSubstr(R"("performanceIndicatorType":0)"));
    EXPECT_EQ(sample(2.0, 15s), 0u);
    EXPECT_EQ(sample(2.0, 1ms), 1u);
    EXPECT_THAT(TheEvent(), HasSubstr(R"("performanceIndicatorType":1)"));
}

TEST_F(MoreUsageEvents, ReportTheMaximumBitRateOnceInARow) {
    const auto report = [](uint32_t tmmbr) {
        UtEventNotify::AddUtEventTmmbrInfoTrack({.mediaType = 1, .tmmbr = tmmbr, .maxTmmbr = 9});
    };
    for (const uint32_t tmmbr : {9, 9, 5, 5, 9, 9}) report(tmmbr);
    EXPECT_THAT(sim::UserTracks(), SizeIs(4));
}

TEST_F(MoreUsageEvents, NameTheSharerUntilTheShareEnds) {
    const struct {
        char id[128];
        int32_t clientType;
    } sharer{"anna", 3};
    OkoSetGlobalCfg(75, &sharer, sizeof sharer);
    const UtDataShare received{.eventName = "ut_event_sdk_start_recv_data_share", .isSuccess = true};
    UtEventNotify::AddUtEventDataShare(received);
    const std::string event = TheEvent();
    EXPECT_THAT(event, HasSubstr(R"("sharerPid":"anna")"));
    EXPECT_THAT(event, HasSubstr(R"("isSender":2)"));
    EXPECT_THAT(event, HasSubstr(R"("confId":"main")"));
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_stop_recv_data_share"});
    sim::ClearTelemetry();
    UtEventNotify::AddUtEventDataShare(received);
    EXPECT_THAT(TheEvent(), Not(HasSubstr("sharerPid")));
}

}  // namespace
