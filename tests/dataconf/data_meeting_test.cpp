// The data conference as a whole, and its measurements.

#include "dataconf/in_data_conf.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/capi/client_records.h"
#include "qvo/capi/display_qos.h"
#include "qvo/sdk/share_records.h"
#include "util/Settings.h"

// The definition of NMXAdaptor::GetMaxBandWidth below returns this value, so a test chooses the
// video bandwidth by assigning it.
static uint32_t g_videoBandWidth = 0;
uint32_t NMXAdaptor::GetMaxBandWidth() {
    return g_videoBandWidth;
}

namespace {

/// An application with only the C notification function, which does something inside one of the reports.
struct DataMeeting : InDataConf {
    DataMeeting() {
        application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();
        UIDispatcher::GetInstance().SetUiNotifyCallback(&OnReport);
    }
    // The stored action refers to locals of the test body, so it is dropped here, before the base
    // destructor leaves the data conference.
    ~DataMeeting() override { s_inReport = nullptr; }

    static void OnReport(unsigned int, int, unsigned int, const void*, unsigned int) {
        // The counter is raised before the comparison, so s_interrupted = 0 matches no report and
        // a meeting is only counted. With s_interrupted = 3 the action runs inside the third
        // report, and reports that it causes itself count on from 4, so it runs once.
        if (++s_reports == s_interrupted) s_inReport();
    }
    /// The user and Anna share everything that can be shared.
    void Meet() {
        const auto with = [&](auto f) {
            OnLogic(f);
            sim::Settle();
        };
        auto anna = world->Join("Anna");
        with([&] { front.StartMultiScreenShare(0, 0, 0, 0); });
        with([&] { front.StartShareAnnotation(); });
        with([&] { front.StartMultiScreenShare(0x1001, 0, 1, 0); });
        with([&] { front.StartWhiteBoard(800, 600, 1, 0, 0); });
        with([&] { front.StopWB(); });
        anna.StartShare();
        with([&] { front.RequestRemoteControl(); });
        anna.StopShare();
        sim::StartWhiteBoard(anna);
        sim::TurnWhiteBoardPage(anna);
        sim::StopWhiteBoard(anna);
        with([&] { front.StartMultiScreenShare(0, 0, 0, 0); });
        sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 1);
        Wait(1s);
        world->End();
        sim::Settle();
    }

    // These are static because OnReport is handed over as a plain function pointer and has no
    // object.
    static inline std::atomic<int> s_reports{0};
    static inline int s_interrupted = 0;
    static inline std::function<void()> s_inReport;
};

TEST_F(DataMeeting, ApplicationCanLeaveOrRejoinInsideAnyReport) {
    DataConfInfo info;
    info.confId = "123";
    info.userid = "1";
    info.sbcAddress = "192.0.2.42";
    const std::function<void()> actions[] = {
        [&] { front.LeaveDataConf(); },
        [&] { front.JoinConf(info); },
        [&] { front.StopShare(); },
        [&] { front.StartMultiScreenShare(0, 0, 0, 0); },
    };
    Meet();
    const int reports = s_reports;
    // The uninterrupted meeting gives the bound of the loop below. Without this minimum, a meeting
    // with hardly any reports would pass almost untested.
    EXPECT_GE(reports, 15);
    for (const auto& action : actions) {
        s_inReport = action;
        // Each action gets one meeting per report: 15 reports and 4 actions make 60 meetings.
        for (s_interrupted = 1; s_interrupted <= reports; ++s_interrupted) {
            Do([&] { front.LeaveDataConf(); });
            Enter({.id = "123"});
            Do([&] { front.JoinConf(info); });
            Wait(1s);
            // Joining causes reports too. The count restarts after them, so that s_interrupted is
            // a position within the meeting.
            s_reports = 0;
            Meet();
        }
    }
}

// ---- Measurements ----

TEST_F(InDataConf, DataGetsPartOfTheBandwidth) {
    const struct {
        uint32_t video;
        uint32_t data;
    } cases[] = {{0, 1920},   {200, 100},  {255, 127},  {256, 128},   {384, 192},   {512, 256},  {768, 384},
                 {1024, 512}, {1536, 768}, {2879, 768}, {2880, 1536}, {3840, 1920}, {9000, 1920}};
    // Half the video bandwidth, rounded down, goes to data for small values: 255 gives 127. But
    // 1536 and 2879 both give 768, 2880 gives 1536, and 9000 gives no more than 3840 does. With no
    // video value, data gets the highest amount, 1920.
    for (const auto& row : cases) {
        g_videoBandWidth = row.video;
        EXPECT_EQ(OnLogic([&] { return front.AssignBandWidthForData(true); }), row.data) << row.video;
        EXPECT_EQ(OnLogic([&] { return front.AssignBandWidthForData(false); }), 2048u);
    }
    g_videoBandWidth = 1536;
    // Without a configured limit, 1536 gives 768. A limit of 3000 raises that to 1884, and one of
    // 500 leaves it at 768.
    for (const auto& [most, data] : {std::pair(3000u, 1884u), std::pair(500u, 768u)}) {
        OnLogic([&, config = tagQvoConfExtendConfig{most, 1, {}}] { GetSettings().extendConfig = config; });
        EXPECT_EQ(OnLogic([&] { return front.AssignBandWidthForData(true); }), data);
    }
}

TEST_F(InDataConf, QualityIsMeasuredWhileTheUserShares) {
    tagQvoShareStreamInfo info{};
    const auto measure = [&] {
        OnLogic([&] { front.GetQosData(&info); });
        return info.width;
    };
    EXPECT_EQ(measure(), 0u);
    Library().SetNetwork({.delay = 30ms, .lossPercent = 2});
    ShareScreen();
    EXPECT_GT(measure(), 0u);
    EXPECT_EQ(info.isRecvShare, 0u);
    EXPECT_EQ(info.packetLoss, 2u);
    // The delay is that of both directions: 2 * 30 ms.
    EXPECT_EQ(info.delay, 60u);
}

TEST_F(InDataConf, RecordingGetsPicturesOfTheShare) {
    // The callback is a C function pointer, so its lambda can capture nothing and needs a static
    // counter.
    static std::atomic<int> pictures;
    ShareScreen();
    OnLogic([&] { front.EnableRecordCallback(); });
    EXPECT_EQ(OnLogic([&] { return front.GetRecordCallbackState(); }), 1u);
    oko_conf_reg_record_callback(application.Last<QVOSDK::tagScreenShareInfo>().confHandle, CONF_COMPONENT_AS,
                                 [](uint32_t, const tagOkoRecordBitmap* bitmap) {
                                     if (bitmap->data && bitmap->userNo != 0) ++pictures;
                                 });
    Wait(1s);
    // The clock moves only inside Wait, so the number of pictures in a second is exact.
    EXPECT_EQ(pictures, 5);
    OnLogic([&] { front.DisableRecordCallback(); });
    Wait(1s);
    EXPECT_EQ(pictures, 5);
}

}  // namespace
