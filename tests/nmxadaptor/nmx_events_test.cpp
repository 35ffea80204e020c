/*
 * Calls the engine's event handler directly, as an engine would, and checks what becomes of the
 * events in the log, the telemetry and the application. Some events are raised on the test's
 * thread, others inside Do on the logic thread or from a thread that stands for the engine.
 * Handling may go on after an event returns, so tests call sim::Settle before they read results
 * that arrive later. The fixture shares the handler and a log capture, and events about shares
 * need EnterConference first. The last test checks a plain function without the fixture.
 */
#include <gmock/gmock.h>

#include <thread>

#include "confctrl/NMXNotifyAdaptor.h"
#include "msgcenter/EngineEvent.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "oko_cfg.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "sim/clock.h"
#include "sim/log_capture.h"
#include "sim/telemetry.h"
#include "support/application.h"
#include "support/with_world.h"
#include "telemetry/UtEventNotify.h"

namespace {

using namespace sorvik::nmx;
using namespace std::chrono_literals;
using testing::ElementsAre;

constexpr uint32_t kCfgCollaborateShare = 3;
constexpr uint32_t kCfgCollaborate = 4;

/// Events of the engine. The user is in no conference until `EnterConference` is called.
class EngineEvents : public WithWorld {
protected:
    // Counts the recorded trace calls whose last argument is exactly this text. It reads back() of
    // each call, so each must have at least one argument.
    static size_t TracesOf(const std::string& text) {
        return static_cast<size_t>(std::ranges::count_if(
            sim::TrackCalls("Track_AddTraceApiLog"), [&](const auto& line) { return line.back() == text; }));
    }

    /// Events about shares count only in a conference.
    void EnterConference() {
        Do([this] { SetCurrentConf(&m_conf); });
    }
    // The current conference is a pointer to m_conf. This body runs before the members are
    // destroyed, so the pointer is reset while the record still exists.
    ~EngineEvents() override {
        Do([] { SetCurrentConf(nullptr); });
    }

    ISRTCEngineEventHandler& events = GetNMXNotifyAdaptor();
    sim::LogCapture log;

private:
    ConfInfoRecord m_conf;
};

/// The engine leaves out the terminating zero of a name that fills its field. The library adds it, so that
/// its code does not read beyond the field.
TEST_F(EngineEvents, GetATerminatingZeroInFullTextFields) {
    tagSRTCAuxInfoItem share;
    // Leaves no zero byte in the whole record. strnlen would then return the full field size, so a
    // result of one less proves that the last byte was made zero, and its limit keeps the check
    // inside the field.
    memset(&share, 'A', sizeof share);
    const auto list = engineevent::CopyList(tagSRTCAuxInfo{1, &share, 0});
    EXPECT_EQ(strnlen(list->items[0].userId, sizeof share.userId), sizeof share.userId - 1);

    // Static because the handler below is a lambda turned into a plain function pointer, which
    // cannot capture a local variable.
    static size_t length = 0;
    tagSRTCRcInfo control;
    memset(&control, 'A', sizeof control);
    engineevent::Event().To(
        +[](const tagSRTCRcInfo& info) { length = strnlen(info.userId, sizeof info.userId); }, control);
    // To() may run the handler later on another thread, so length is read only after the work has
    // settled.
    sim::Settle();
    EXPECT_EQ(length, sizeof control.userId - 1);
}

TEST_F(EngineEvents, WithoutTheirRecordsAreDropped) {
    Application application;
    events.onCameraStatus(nullptr);
    events.onUserVolumeStats(nullptr, nullptr, 3, 0);
    events.onEchoDetectionNotify(nullptr);
    events.onMediaNetwrokInfoNotify("room", nullptr);
    events.onVoiceprintRecordResultNotify(nullptr);
    events.onVoicePnrDetectNotify(nullptr);
    events.onWssLogReport(nullptr);
    events.onAnnoStatusNotify(nullptr);
    events.onAnnoStatusResult(SRTC_ANNO_OWN_START, nullptr);
    events.onAuxStatusNotify(SRTC_AUX_LIST, nullptr);
    events.onWbStatusNotify(SRTC_WB_STARTED, nullptr);
    events.onRcActionNotify(SRTC_RC_NOTIFY_ADD, nullptr);
    events.onRcActionResult(SRTC_RC_NOTIFY_ADD, nullptr);
    events.onCloudVirtualBackgroundErrorNotify(nullptr);
    events.onCloudAINoiseReductionErrorNotify(nullptr);
    events.onCloudPNRNoiseReductionErrorNotify(nullptr);
    events.onMicRecordErrNotify(nullptr);
    events.onAudioInterruptNotify(nullptr);
    events.onSystemInfoDetectNotify(nullptr);
    events.onLocalRecordEncoderResultNotify(nullptr);
    EXPECT_THAT(application.Heard(), ElementsAre());

    // In these, only a text or a list is missing.
    events.onVideoStats(nullptr, nullptr, 5, nullptr, 5);
    events.onNetworkQuality(nullptr, 5, nullptr, 5);
    events.onJoinRoomFailure(nullptr, SRTC_ROLE_JOINER, 7, nullptr);
    events.onMrcNetStatusNotify(nullptr);
    events.onAddMeetingUserTrack(nullptr, nullptr);
    // The record itself exists and claims five items, but its list is null.
    const tagSRTCAnnoInfo noItems{5, nullptr};
    events.onAnnoStatusNotify(&noItems);
    // Lets the events above be handled while the fixture still exists. There is nothing to
    // compare: the test passes if none of them crashes.
    sim::Settle();
}

TEST_F(EngineEvents, ReachTheLogicThreadUnchanged) {
    EnterConference();
    // Without this, annotation events would be dropped before their items are logged.
    Do([] { NMXAdaptor::RtcSetEnableCollaborate(1); });
    // This block occupies the logic thread, so work that the events leave for that thread cannot
    // start before the records below have been overwritten. Only copies made during the calls can
    // still hold 71, 72 and "first".
    Do([&] {
        tagSRTCAnnoInfoItem items[2] = {{.status = SRTC_ANNO_STARTED, .userNo = 71},
                                        {.status = SRTC_ANNO_STARTED, .userNo = 72}};
        const tagSRTCAnnoInfo info{2, items};
        events.onAnnoStatusNotify(&info);
        char sn[] = "first";
        events.onMrcDetectJoinRoomFailed(sn);
        memset(items, 0, sizeof items);
        // Overwrites five letters and keeps the terminating zero, so a kept pointer would show
        // "xxxxx" in the log.
        memset(sn, 'x', sizeof sn - 1);
    });
    EXPECT_TRUE(log.Contains("userNo = 71"));
    EXPECT_TRUE(log.Contains("userNo = 72"));
    EXPECT_TRUE(log.Contains("HandleMrcDetectJoinRoomFailed sn: first"));
}

TEST_F(EngineEvents, DoNotWaitForTheLogicThread) {
    // An engine may be released on the logic thread, which then waits for the end of the engine's event
    // thread.
    Do([&] {
        // The logic thread waits in join() below until this thread ends. An event that waited for
        // the logic thread would make both wait forever, and the test would hang. The 100 rounds
        // raise 600 events, so a queue that blocks when it is full would show up as well.
        std::thread engine([&] {
            const SRTCJoinSucParam joined{};
            const SRTCAudioEchoDetectInfo echo{.userId = "4711"};
            const tagAudioInterruptSTRU interrupt{};
            for (int i = 0; i < 100; ++i) {
                events.onJoinRoomSuccessEx("room", joined);
                events.onConnectStateChange("room", SRTC_CONN_CONNECTED, SRTC_CONN_REASON_NONE, "");
                events.onAudioStats("room", nullptr, 0, nullptr, 0);
                events.onEchoDetectionNotify(&echo);
                events.onAudioInterruptNotify(&interrupt);
                GetNMXInformalEventHandler().onMediaRecvPacketCount("room", 5);
            }
        });
        engine.join();
    });
}

TEST_F(EngineEvents, ReportAParticipantsEchoOnceAMinute) {
    sim::Clock::TakeOver();
    sim::Clock::Advance(1h);
    // Traced in order: no user id gives no report; 4.5 is too good to be told, 4 is not. "ANNA"
    // ten seconds later is the same participant, as case does not count. Ben is told at once, and
    // after him Anna is told again although only 20 seconds have passed since her last report.
    // Then 59 seconds are too short and the 60th is enough.
    const struct {
        std::chrono::seconds later;
        const char* userId;
        float acceptability;
        bool isTold;
    } kCases[] = {
        {0s, "", 1, false},   {0s, "Anna", 4.5, false}, {0s, "Anna", 4, true},   {10s, "ANNA", 1, false},
        {0s, "Ben", 1, true}, {10s, "Anna", 1, true},   {59s, "Anna", 1, false}, {1s, "Anna", 1, true},
    };
    for (const auto& [later, userId, acceptability, isTold] : kCases) {
        sim::Clock::Advance(later);
        sim::ClearTelemetry();
        SRTCAudioEchoDetectInfo echo{.userId = "", .acceptability = acceptability};
        strcpy(echo.userId, userId);
        events.onEchoDetectionNotify(&echo);
        // The bool converts to 0 or 1, so a told case must give exactly one trace. Telemetry is
        // cleared before each case.
        EXPECT_EQ(TracesOf("onEchoDetectionNotify called."), isTold) << userId << " " << later.count();
    }
}

TEST_F(EngineEvents, AboutSharesAreHandledOnlyIfTheEngineShares) {
    EnterConference();
    // With the engine's sharing off, both settings are ignored. kCfgCollaborate alone admits
    // boards, while kCfgCollaborateShare admits boards and shares.
    const struct {
        uint32_t isOn;
        int32_t cfgShare;
        int32_t cfgCollaborate;
        bool hasBoards;  // the same holds for annotation
        bool hasShares;  // the same holds for remote control
    } kCases[] = {
        {0, 1, 1, false, false}, {1, 0, 0, false, false}, {1, 0, 1, true, false}, {1, 1, 0, true, true}};
    for (const auto& [isOn, cfgShare, cfgCollaborate, hasBoards, hasShares] : kCases) {
        OkoSetGlobalInt32Cfg(kCfgCollaborateShare, cfgShare);
        OkoSetGlobalInt32Cfg(kCfgCollaborate, cfgCollaborate);
        Do([isOn = isOn] { NMXAdaptor::RtcSetEnableCollaborate(isOn); });
        const sim::LogCapture told;
        const tagSRTCWbInfo board{};
        events.onWbStatusNotify(SRTC_WB_STARTED, &board);
        const tagSRTCAuxInfo share{};
        events.onAuxStatusNotify(SRTC_AUX_LIST, &share);
        sim::Settle();
        // This line is logged in every case and proves that the event arrived, so a missing line
        // below means that it was dropped on purpose.
        EXPECT_TRUE(told.Contains("onWbStatusNotify wbStatus:"));
        EXPECT_EQ(told.Contains("notifyInfo.userId = "), hasBoards);
        EXPECT_EQ(told.Contains("onAuxStatusNotify"), hasShares);
    }
}

TEST_F(EngineEvents, AddTheConferenceToMeasurements) {
    Do([] { UtEventNotify::State().confId = "123456"; });
    // Only a JSON object without a confId gets the three extra members. An object with its own
    // confId, an array and broken text are reported as they came.
    const struct {
        const char* json;
        std::string reported;
    } kCases[] = {
        {R"({"a":1})", R"({"a":1,"confId":"123456","isSelfResearch":true,"subConfId":""})"},
        {R"({"confId":"7"})", R"({"confId":"7"})"},
        {"[1]", "[1]"},
        {"{", "{"},
    };
    for (const auto& [json, reported] : kCases) {
        sim::ClearTelemetry();
        events.onAddMeetingUserTrack("nmx_event", json);
        sim::Settle();
        const auto tracks = sim::UserTracks("nmx_event");
        ASSERT_EQ(tracks.size(), 1u);
        EXPECT_EQ(tracks[0].args, reported);
    }
    // This event name takes another way, to Track_ErrorAnalyze, and its object stays without the
    // conference's members.
    events.onAddMeetingUserTrack("netate_error", "{}");
    EXPECT_THAT(sim::TrackCalls("Track_ErrorAnalyze"), ElementsAre(ElementsAre("netate_error", "{}")));
}

TEST(AuxStream, AgreesOnFourCodecsAtMost) {
    // The count claims 9 entries but only four are given, so copying by the count would read past
    // them.
    SRTCAuxSdpParam sdp{.codecNum = 9, .codecs = {{1, 1, 1}, {2, 2, 2}, {3, 3, 3}, {4, 4, 4}}};
    EXPECT_EQ(WithKnownCodecs(sdp).codecNum, 4u);
    EXPECT_EQ(WithKnownCodecs(sdp).codecs[3].cc, 4u);
    sdp.codecNum = 2;
    EXPECT_EQ(WithKnownCodecs(sdp).codecs[1].cc, 2u);
    // Entries beyond the count are cleared: the third codec was 3 in the input and is 0 in the
    // result.
    EXPECT_EQ(WithKnownCodecs(sdp).codecs[2].cc, 0u);
}

}  // namespace
