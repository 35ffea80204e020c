#include <gmock/gmock.h>
#include <json/value.h>

#include <functional>
#include <thread>

#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_cfg.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "oko_confctrl/server_records.h"
#include "qvo/capi/booking_records.h"
#include "qvo_utils/public_util.h"
#include "sim/clock.h"
#include "sim/telemetry.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

/// Gives the usage events the values that they take from the rest of the library.
struct Context : UtContext {
    std::optional<Conf> conf;
    std::string mainConfId;
    Account account;

    Context() { Set(*this); }
    std::optional<Conf> CurrentConf() const override { return conf; }
    std::string MainConfId() const override { return mainConfId; }
    Account Login() const override { return account; }
} g_context;

sim::UserTrack TheEvent() {
    const auto tracks = sim::UserTracks();
    EXPECT_THAT(tracks, SizeIs(1));
    sim::ClearTelemetry();
    return tracks.empty() ? sim::UserTrack() : tracks.front();
}

Json::Value BodyOf(const sim::UserTrack& track) {
    Json::Value body;
    EXPECT_TRUE(commonutil::PublicUtil::SafeParseJson(track.args, body)) << track.args;
    return body;
}

constexpr const char* kNone = nullptr;

struct Case {
    std::function<int()> report;
    const char* eventName;
    const char* indexName;
    const char* result;
    const char* confId;
    const char* body;
};

TEST(UsageEvents, HaveTheExpectedFields) {
    UtEventNotify::SetConfId("main");
    UtEventNotify::State().selfRole = 1;
    UtEventNotify::State().isWebinar = 1;
    const UtPingResult ping{.cloudDelayTime = 20, .cloudLossPacket = 1, .sbcDelayTime = 30, .state = 4};
    tagCONFCTRL_S_CONF_AUTHINFO auth{};
    auth.needPwd = 1;
    tagCONFCTRL_S_BREAKOUT_SETTING_PARAM setting{};
    setting.duration = 30;
    setting.allowReturn = 1;
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM move{};
    CopyText(move.callNumber, "+4912345");
    CopyText(move.userAgent, "phone");
    move.moveType = 2;

    const Case cases[] = {
        {[] { return UtEventNotify::AddUtEventPreLeave("old", 2); }, "ut_event_sdk_pre_leave", "", "0", "",
         R"({"confId":"main","leaveType":2,"preLeaveConfId":"old"})"},
        {[] { return UtEventNotify::AddUtEventRejoinConfByReconnect("c", true, 5, 1); },
         "ut_event_sdk_rejoin_conf_by_reconnect", "", "0", "",
         R"({"confId":"c","confServerType":"NMX","isSuccess":true,"rejoinType":5,"tryCount":1})"},
        {[] { return UtEventNotify::FinishUtEventEndConf(7); }, "ut_event_sdk_end_conf", "ut_index_end_conf",
         "7", "",
         R"({"confId":"main","confServerType":"NMX","isSuccess":0,"isWebinar":1,"reason":7,"role":1})"},
        {[] { return UtEventNotify::AddUtEventLiveWebinarAudience(1); }, "ut_event_sdk_live_webinar_audience",
         "", kNone, kNone, R"({"confId":"main","isLiveWebinarAudience":1})"},
        {[&] { return UtEventNotify::AddUtEventGetConfAuthInfo(0, auth, 5); },
         "ut_event_sdk_get_conf_auth_info", "", "0", "",
         R"({"confId":"main","confMode":"NMX","confServerType":"RTC2","isVideoConf":0,"needpwd":1})"},
        {[] { return UtEventNotify::FinishUtEventJoinConfTimeStatistics("OnJoinConfFailed", {}); },
         "ut_event_sdk_join_conf_time_statistics", "ut_index_join_conf_time_statistics", "OnJoinConfFailed",
         kNone, R"({"confId":"main","isAsynDetectMrcAddress":0,"joinConfType":0})"},
        {[&] { return UtEventNotify::AddUtEventJoinConfLocal("c", 1, ping); }, "ut_event_sdk_join_conf_local",
         "", "408", "",
         R"({"cloudDelayTime":"20","cloudLossPacket":"1","confId":"c","isAuxMultiShare":0,"isSuccess":0,)"
         R"("isWebinar":1,"reason":"onkeyjoinconf receive call end:\"SS280000F114L932[00000] )"
         R"(No Response From Network\"","sbcDelayTime":"30","sbcLossPacket":"0","type":1})"},
        {[] { return UtEventNotify::FinishUtEventConfLock(UtLock::Share, 0, "c", 2); },
         "ut_event_sdk_conf_lock_share", "ut_index_conf_lock_share", "0", kNone,
         R"({"confId":"c","confServerType":"NMX","isSuccess":1,"isWebinar":1,"lockState":"lock","role":1})"},
        {[] { return UtEventNotify::AddUtEventGetConfInfo("c", 9, -1, 6, true); },
         "ut_event_sdk_get_conf_info", "ut_index_get_conf_info", "9", "",
         R"({"confId":"c","confServerType":"UNKNOW","isSuccess":-1,"isWebinar":1,"reason":9})"},
        {[] { return UtEventNotify::AddUtEventNetworProxyError(1); }, "ut_event_sdk_network_proxy_error", "",
         "0", "", R"({"msgType":1})"},
        {[] {
             return UtEventNotify::AddUtEventNetworProxyError(
                 0, 1, 2, "https://user:secret@proxy.example:8080/a?token=SECRET", 407);
         },
         "ut_event_sdk_network_proxy_error", "", "0", "",
         R"({"errorCode":407,"linkType":2,"msgType":0,"requestType":1,"url":"https://proxy.example:8080/a"})"},
        {[] {
             return UtEventNotify::AddUtEventSwitchMediaNet(
                 {.targetType = 2, .currentAddr = "1.2.3.4", .adnAddr = "1.2.3.4", .targetAddr = "5.6.7.8"});
         },
         "ut_event_sdk_switch_media_net", "", "0", "",
         R"({"adnAddr":"1.2.3.4","bSwitchByServer":false,"confId":"main","currentAddr":"1.2.3.4",)"
         R"("currentType":2,"targetAddr":"5.6.7.8","targetTcpPort":0,"targetType":2,"targetUdpPort":0})"},
        {[] { return UtEventNotify::AddUtEventAnonySendSms(3, "c"); }, "ut_event_sdk_anony_send_sms", "", "3",
         "c", ""},
        {[&] { return UtEventNotify::AddUtEventSetBreakoutConfBasicInfo(setting, "bye"); },
         "ut_event_sdk_set_breakout_conf_basic_info", "", "0", "",
         R"({"basicSettingStr":"allowReturn:1autoStop:0countdownSeconds:0duration:30forceMove:0stopConfirm:0)"
         R"(stopCountdown:0freeAccess:0","confId":"main","setBye":"bye"})"},
        {[&] { return UtEventNotify::AddUtEventMoveAttendeeInBreakoutConf(move); },
         "ut_event_sdk_move_attendee_in_breakout_conf", "", "0", "",
         R"({"confId":"main","moveType":2,"operatorName":"","targetBreakoutId":"","targetBreakoutName":"",)"
         R"("userInfo":"callNumber:+******5userAgent:phone"})"},
        {[] {
             return UtEventNotify::AddUtEventGetVoteNonce(0, {"c", "me", ""}, "0123456789abcdefghij");
         },
         "ut_event_sdk_vote_service", "", "0", "",
         R"({"confId":"c","event":"get vote nonce","nonce":"01***************hij","pid":"me","reason":"",)"
         R"("result":0})"},
        {[] { return UtEventNotify::AddUtEventOpenSubtitle("c", true, 1, 2, 5); },
         "ut_event_sdk_open_subtitle", "", "5", "",
         R"({"confId":"c","confMode":"NMX","dstLang":2,"isSuccess":0,"open":true,)"
         R"("reason":"oko_confctrl_open_subtitle failed","srcLang":1})"},
        {[] {
             return UtEventNotify::AddUtEventLocalRecord({.isFfmpegPolicy = true,
                                                          .confId = "c",
                                                          .serverType = 5,
                                                          .type = 1,
                                                          .fileSize = uint64_t{1} << 32});
         },
         "ut_event_sdk_local_record", "", "0", "",
         R"({"allocMemoryFailed":"","confId":"c","confServerType":"RTC2","duration":0,)"
         R"("fileSize":"4294967296","hasSubject":1,"ioDelayCount":0,"isSuccess":1,"reason":"",)"
         R"("recordPolicy":"FfmpegPolicy","returnDesc":"","type":1,"videoCodec":"MPEG4"})"},
    };
    sim::ClearTelemetry();
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.eventName);
        EXPECT_EQ(expected.report(), 0);
        const sim::UserTrack track = TheEvent();
        EXPECT_EQ(track.type, "1");
        EXPECT_EQ(track.eventName, expected.eventName);
        EXPECT_EQ(track.indexName, expected.indexName);
        EXPECT_EQ(track.resultCode.value_or("none"), expected.result ? expected.result : "none");
        EXPECT_EQ(track.confId.value_or("none"), expected.confId ? expected.confId : "none");
        EXPECT_EQ(track.args, expected.body);
    }
}

TEST(UsageEvents, AreNotSentWhenThereIsNothingToReport) {
    EXPECT_EQ(UtEventNotify::AddUtEventInitVote(0, {}, true, "url"), 0);
    EXPECT_EQ(UtEventNotify::AddUtEventSetExtendFieldResult(0), 0);
    EXPECT_EQ(UtEventNotify::AddUtEventMoveAttendeeBeforeBreakoutConf({}), 0);
    EXPECT_NE(UtEventNotify::FinishUtEventSelfInMeetingResult(0, nullptr), 0);
    EXPECT_THAT(sim::UserTracks(), IsEmpty());
}

TEST(UsageEvents, NameTheCurrentConference) {
    g_context.conf = UtContext::Conf{.confId = "c", .breakoutId = "", .mainConfId = ""};
    UtEventNotify::AddUtEventPreLeave("old", 0);
    EXPECT_THAT(TheEvent().args, HasSubstr(R"("breakoutId":"","confId":"c",)"));

    g_context.conf = UtContext::Conf{.confId = "sub", .breakoutId = "b1", .mainConfId = "main"};
    UtEventNotify::AddUtEventPreLeave("old", 0);
    EXPECT_EQ(
        TheEvent().args,
        R"({"breakoutId":"b1","confId":"main","leaveType":0,"preLeaveConfId":"old","subConfId":"sub"})");
    UtEventNotify::AddUtEventLocalRecordLayoutInfo(R"({"name":"x"})");
    EXPECT_EQ(TheEvent().args, R"({"breakoutId":"b1","confId":"main","name":"x","subConfId":"sub"})");
    UtEventNotify::AddUtEventDeleteBreakoutSubconf("b7");
    EXPECT_EQ(TheEvent().args, R"({"breakoutId":"b7","confId":"main","subConfId":"sub"})");
    UtEventNotify::AddUtEventInterpreterConfirm(0);
    EXPECT_EQ(TheEvent().args, "null");
}

TEST(UsageEvents, NameTheMainConferenceOfABreakoutConference) {
    g_context.mainConfId = "main";
    UtEventNotify::SetConfId("sub");
    EXPECT_EQ(UtEventNotify::State().confId, "main");
    EXPECT_EQ(UtEventNotify::State().subConfId, "sub");
    UtEventNotify::SetConfId("main");
    EXPECT_EQ(UtEventNotify::State().confId, "main");
    EXPECT_THAT(UtEventNotify::State().subConfId, IsEmpty());
    using testing::ElementsAre;
    EXPECT_THAT(sim::TrackCalls("track_set_confid"), ElementsAre(ElementsAre("main"), ElementsAre("main")));
    EXPECT_THAT(sim::TrackCalls("MediaTrack_SetConfId"),
                ElementsAre(ElementsAre("sub"), ElementsAre("main")));
}

TEST(UsageEvents, AreRefusedWhenTheyAreTooLong) {
    const std::string longText(9000, 'x');
    EXPECT_NE(UtEventNotify::AddUtEventPreLeave(longText, 0), 0);
    EXPECT_NE(UtEventNotify::AddUtSubEventFailed("ut_index_join_conf_local", longText), 0);
    EXPECT_THAT(sim::UserTracks(), IsEmpty());
    EXPECT_EQ(UtEventNotify::AddUtEventCorpTrustActionCount(longText), 0);  // this kind of event has no limit
    EXPECT_THAT(TheEvent().args, HasSubstr(longText));
}

TEST(UsageEvents, ContainTheirStepsAndDuration) {
    sim::Clock::TakeOver();
    UtEventNotify::StartUtEvent("ut_index_waiting_enter_conf_statistics");
    UtEventNotify::AddUtSubEventSucceeded("ut_index_waiting_enter_conf_statistics", "NMXInit");
    UtEventNotify::AddUtSubEventFailed("ut_index_waiting_enter_conf_statistics", "JoinRoom");
    sim::Clock::Advance(1500ms);
    UtEventNotify::FinishUtEventWaitingEnterConfTimeStatistics();
    RunOnLogic("wait", [] {});
    const sim::UserTrack track = TheEvent();
    EXPECT_TRUE((track.steps == std::vector<sim::UserTrack::Step>{{"NMXInit", true}, {"JoinRoom", false}}));
    EXPECT_EQ(track.milliseconds, 1500U);
}

TEST(UsageEvents, ReportTheStateOfAJoinOnce) {
    UtState& state = UtEventNotify::State();
    UtEventNotify::StartJoinConfTiming(UT_JOIN_BY_ID);
    UtEventNotify::UpdateIsYelLogined(true);
    UtEventNotify::UpdateCurrentNmxDomainUrls("one");
    UtEventNotify::UpdateCurrentNmxDomainUrls("two");
    UtEventNotify::AddUtEventArgsNotify({"a", "x", "1"});
    UtEventNotify::AddUtEventArgsNotify({"a", "x", "2"});
    UtEventNotify::AddUtEventArgsNotify({"a", "", "3"});
    state.isProjectionConf = 1;
    state.joinConfState = "mgr";
    state.confCtrlWssAddr = "ctrl.example";
    state.confCtrlWssPort = 443;

    UtEventNotify::AddUtEventJoinConf(0, "");
    const Json::Value first = BodyOf(TheEvent());
    EXPECT_EQ(first["a_x"], "2");
    EXPECT_EQ(first["isProjectionConf"], 1);
    EXPECT_EQ(first["isYelLogined"], 1);
    EXPECT_EQ(first["nmxDomainUrls"], "one;two");
    EXPECT_EQ(first["joinConfState"], "mgr");

    UtEventNotify::AddUtEventJoinConf(5, "late");
    const Json::Value second = BodyOf(TheEvent());
    EXPECT_FALSE(second.isMember("a_x"));
    EXPECT_EQ(second["isProjectionConf"], 0);
    EXPECT_EQ(second["nmxDomainUrls"], "");
    EXPECT_EQ(second["joinConfState"], "confmgr");
    EXPECT_EQ(second["confCtrlWssAddr"], "ctrl.example");
    EXPECT_EQ(second["reason"], "late");

    char addresses[520];
    ASSERT_EQ(OkoGetGlobalCfg(146, addresses, sizeof addresses), 0);
    EXPECT_STREQ(addresses + 130, "ctrl.example");
    uint16_t port;
    memcpy(&port, addresses + 258, sizeof port);
    EXPECT_EQ(port, 443);
}

TEST(UsageEvents, ContainTheDurationOfTheConference) {
    sim::Clock::TakeOver();
    UtEventNotify::AddUtEventLeaveConf("c", 7, 1, 0);
    const Json::Value never = BodyOf(TheEvent());
    EXPECT_EQ(never["confDuration"], 0.0);
    EXPECT_EQ(never["recvAtdListUseTime"], -1.0);

    UtEventNotify::StartJoinConfTiming(UT_JOIN_CREATE);
    sim::Clock::Advance(250ms);
    UtEventNotify::MarkConfInfoNotifyTime();
    sim::Clock::Advance(60s);
    UtEventNotify::AddUtEventLeaveConf("c", 7, 1, 0);
    EXPECT_THAT(sim::TrackCalls("UTUploadData"), SizeIs(1));
    const Json::Value left = BodyOf(TheEvent());
    EXPECT_EQ(left["confDuration"], 60'250.0);
    EXPECT_EQ(left["recvAtdListUseTime"], 250.0);
}

TEST(UsageEvents, DescribeTheNewestBooking) {
    {
        std::vector<tagQvoAttendeeInfo> attendees(2);
        CopyText(attendees[0].thirdAccount, "abcdef");
        CopyText(attendees[1].orgId, "org");
        tagQvoBookConfInfo request{};
        request.attendees = attendees.data();
        request.numOfAttendee = 2;
        CopyText(request.subject, "first");
        UtEventNotify::KeepRequest(request);
        CopyText(request.subject, "second");
        CopyText(request.chairmanPwd, "s3cret");
        UtEventNotify::KeepRequest(request);
    }  // the application's memory is gone when the result comes

    UtEventNotify::AddUtEventBookConf(0, "c", 2, 2, 0);
    const std::string anonymous = TheEvent().args;
    EXPECT_THAT(anonymous, HasSubstr(R"("subject":"s***nd")"));
    EXPECT_THAT(anonymous, HasSubstr(R"("confServerType":"UNKNOW")"));
    EXPECT_THAT(anonymous, Not(HasSubstr("attendeeThirdAccounts")));
    EXPECT_THAT(anonymous, Not(HasSubstr("s3cret")));

    g_context.account = {.appUserId = "abc", .appId = "app"};
    UtEventNotify::AddUtEventBookConf(0, "c", 2, 2, 0);
    const Json::Value body = BodyOf(TheEvent());
    EXPECT_EQ(body["thirdAccount"], "***");
    EXPECT_EQ(body["appId"], "app");
    EXPECT_EQ(body["attendeeThirdAccounts"], "a***ef;;");
    EXPECT_EQ(body["attendeeCorpIds"], ";org;");
}

TEST(UsageEvents, LeaveOutAttendeesThatDoNotFit) {
    g_context.account = {.appUserId = "", .appId = "app"};
    std::vector<tagQvoAttendeeInfo> attendees(100);
    for (auto& attendee : attendees) memset(attendee.thirdAccount, 'x', sizeof attendee.thirdAccount - 1);
    tagQvoCreateConfInfo info{};
    info.mediaType = 1;
    info.attendees = attendees.data();
    info.numOfAttendee = 100;
    EXPECT_EQ(UtEventNotify::AddUtEventCreateConf(0, info, "c", "NMX"), 0);
    const Json::Value body = BodyOf(TheEvent());
    EXPECT_FALSE(body.isMember("attendeeThirdAccounts"));
    EXPECT_FALSE(body.isMember("isCameraOpen"));  // the conference has sound only
}

TEST(UsageEvents, TakeNewThresholdsFromAnyThread) {
    UtEventNotify::InitCfgNotifyCallback();
    const uint32_t thresholds[] = {30, 1000, 80, 10};
    std::thread([&] { OkoSetGlobalCfg(149, thresholds, sizeof thresholds); }).join();
    OkoSetGlobalCfg(149, thresholds, 4);  // is not a whole record
    const auto cfg = RunOnLogic("read", [] { return UtEventNotify::State().performanceIndicatorCfg; });
    EXPECT_EQ(cfg.interval, 30U);
    EXPECT_EQ(cfg.cpuSpeedThreshold, 1000U);
    EXPECT_EQ(cfg.cpuSpeedPercentageThreshold, 80U);
    EXPECT_EQ(cfg.recoveryInterval, 10U);
}

TEST(UsageEvents, DetectAChangedDevice) {
    EXPECT_FALSE(UtEventNotify::CheckDeviceChange(0, ""));
    EXPECT_TRUE(UtEventNotify::CheckDeviceChange(0, "mic"));
    EXPECT_FALSE(UtEventNotify::CheckDeviceChange(0, "mic"));
    EXPECT_TRUE(UtEventNotify::CheckDeviceChange(2, "mic"));
    EXPECT_FALSE(UtEventNotify::CheckDeviceChange(3, "mic"));
    EXPECT_FALSE(UtEventNotify::CheckDeviceChange(-1, "mic"));
}

}  // namespace
