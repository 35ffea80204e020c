// What the log tells those who help users.

#include "meeting/user.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/devices.h"
#include "sim/log_capture.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;

qvoconflogic::IConfService& Service() {
    return *qvoconflogic::ConfServiceMgr::GetConfService();
}

// Joins conferences on one engine and counts lines in the captured log. The counts run on through
// a whole test, so a later expectation includes the earlier lines. log is declared after user, so
// lines from the start of the user are not in it.
class SupportLog : public testing::TestWithParam<sim::MediaEngine> {
protected:
    // The body runs after user is built, so this level holds even if the start of the library sets
    // another.
    SupportLog() { LogStream::SetLevel(LogStream::Debug); }

    void Join() {
        // A failed assertion leaves only this method; the test goes on.
        ASSERT_EQ(user.Join(world.AddConference({.engine = GetParam()})), SDKERR_SUCCESS);
        User::Wait();
    }

    sim::World& world = sim::World::Get();
    User user{true};
    sim::LogCapture log;
};
ON_EACH_ENGINE(SupportLog);

TEST_P(SupportLog, NamesTheServerThatDoesNotAnswerAJoin) {
    const std::string joinRoom = GetParam() == sim::MediaEngine::Nmx ? "joinRoom" : "JoinRoom";
    const std::pair<std::string, std::string> cases[] = {
        {"get_conf_authinfo", "the login, the management server"},
        {"join_conf", "the conference server"},
        {joinRoom, "the media server"},
    };
    for (const auto& [request, server] : cases) {
        world.LoseNext(request);
        Join();
        User::Wait(60s);
        // Each case names another server, so one lost request gives exactly one line with its
        // text.
        EXPECT_EQ(log.Count("the join gets no answer from " + server), 1u) << request;
    }
    world.FailNext("join_conf", sim::kNoAnswer);
    Join();
    // The second line for this server; the first is from the loop above.
    EXPECT_EQ(log.Count("the join gets no answer from the conference server"), 2u);
}

TEST_P(SupportLog, TellsAPhoneCallFromAClick) {
    constexpr char kLine[] = "a phone call mutes the microphone";
    const auto setPhoneCall = [](QVOSDK::tagTelCallStatusType status) {
        Service().GetConfCtrl()->SetTelCallStatus(status);
        User::Wait();
    };
    Join();
    qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
    // The user mutes and unmutes by hand, which must not be taken for a call.
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_EQ(log.Count(kLine), 0u);
    setPhoneCall(QVOSDK::TEL_CALL_ACTIVE);
    EXPECT_EQ(log.Count(kLine), 1u);
    qvo_conf_leave_conf();
    User::Wait();
    Join();
    EXPECT_EQ(log.Count(kLine), 2u) << "the user joins during the call";
    setPhoneCall(QVOSDK::TEL_CALL_IDLE);
    EXPECT_EQ(log.Count("the phone call is over"), 1u);
}

TEST_P(SupportLog, TellsWhatTheSystemSilences) {
    Join();
    auto& devices = *Service().GetDeviceMgr();
    const auto count = [&](const std::string& device) {
        User::Wait();
        return log.Count("in the system, the " + device + " has volume");
    };
    // Only the change between silent and audible is logged: 60 to 0 gives the first line, 0 to 0
    // none, 0 to 50 the second, 50 to 70 none.
    for (const uint32_t volume : {60, 0, 0, 50, 70}) qvo_media_set_mic_volume(volume);
    EXPECT_EQ(count("microphone"), 2u) << "silent, and no longer";
    devices.MuteSystemSpeaker(1);
    EXPECT_EQ(count("speaker"), 1u);
    sim::SetApplicationVolume(0);
    EXPECT_EQ(count("application"), 1u);
}

TEST_P(SupportLog, NamesReportsFromWhichTheApplicationReturnsLate) {
    for (const auto time : {900ms, 1100ms}) {
        // The simulated clock jumps during the report, so the application seems slow without a
        // real delay. 900 ms stay below the limit, 1100 ms exceed it.
        user.application->CallDuringReport(1, [=] { sim::Clock::Advance(time); });
        Join();
        qvo_conf_leave_conf();
        User::Wait();
    }
    EXPECT_EQ(log.Count("the application has needed 1100 ms for On"), 1u);
    // Counts lines with any duration, so the 900 ms have left none.
    EXPECT_EQ(log.Count("the application has needed"), 1u);
}

/// Systems name headsets after their owners.
TEST_P(SupportLog, HidesTheUsersNameInTheNamesOfDevices) {
    const tagQvoNameInfo names{.confName = "Zoe van Dam", .aliasCN = "王芳"};
    qvo_conf_set_selfinfo(&names);
    // The name has to be found in part, in another case and inside a word: "zoes headset" becomes
    // "***s headset". The Chinese name has no spaces around it.
    for (const char* name : {"zoes headset", "Headset of Zoe van Dam", "王芳的耳机"}) {
        for (const auto kind :
             {sim::DeviceKind::Microphone, sim::DeviceKind::Speaker, sim::DeviceKind::Camera}) {
            sim::PlugDevice(kind, name);
        }
    }
    Join();
    for (const tagQvoDeviceType type : {QVO_DEVICE_MIC, QVO_DEVICE_SPEAKER, QVO_DEVICE_CAMERA}) {
        for (const uint32_t index : {2, 3, 4}) EXPECT_EQ(qvo_media_set_device_index(type, index), 0);
    }
    User::Wait();
    EXPECT_TRUE(log.Contains("***s headset")) << "the rest of the name tells the kind of headset";
    for (const char* name : {"zoe", "Zoe", "Dam", "王芳"}) {
        for (const LogStream::Record& line : log.Lines()) {
            EXPECT_THAT(line.text, testing::Not(testing::HasSubstr(name))) << line.operation;
        }
    }
}

/// The library cannot know yet whose name a headset has.
TEST(LogBeforeTheLogin, HasNoNamesOfDevices) {
    sim::PlugDevice(sim::DeviceKind::Microphone, "Annas headset");
    const TempFolder logs;
    tagQvoConfInitParam param{.log_level = QVO_LOG_INFO};
    // copy writes no terminating zero. The rest of param starts zeroed, so the byte that is left
    // over ends the path.
    logs.Path().copy(param.log_path, sizeof param.log_path - 1);
    ASSERT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    const sim::LogCapture log;
    EXPECT_EQ(qvo_media_set_device_index(QVO_DEVICE_MIC, 2), 0);
    // Without a user's name to look for, the whole device name is hidden.
    EXPECT_TRUE(log.Contains("name: ***, index: 2"));
    EXPECT_FALSE(log.Contains("Anna"));
}

/// For the other engine, OwnQuality and MrcStatus log the losses.
TEST(RtcEngineLog, HasHeavyLosses) {
    User user(true);
    LogStream::SetLevel(LogStream::Info);
    const sim::LogCapture log;
    sim::World& world = sim::World::Get();
    ASSERT_EQ(user.Join(world.AddConference({.engine = sim::MediaEngine::Rtc})), SDKERR_SUCCESS);
    User::Wait();
    const auto linesWith = [&](uint32_t loss) {
        world.SetNetwork({.lossPercent = loss});
        // Lines ten seconds apart fit three times at most into 25 seconds. The percentage is part
        // of the text, so each call counts only its own losses.
        User::Wait(25s);
        return log.Count("the network loses packets: " + std::to_string(loss) + " %");
    };
    EXPECT_EQ(linesWith(10), 0u);
    EXPECT_EQ(linesWith(30), 3u) << "one every ten seconds";
}

}  // namespace
