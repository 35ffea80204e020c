#include <gmock/gmock.h>

#include <limits>
#include <thread>

#include "conffactory/IConfFactory.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/ConfEventNotifier.h"
#include "msgcenter/told/Told.h"
#include "nmx_sdk/stats.h"
#include "oko_cfg.h"
#include "oko_httptrans.h"
#include "qvo/capi/media_records.h"
#include "qvo/private_records.h"
#include "qvo_utils/public_util.h"
#include "sim/clock.h"
#include "support/application.h"

// Reports that decide something by themselves.

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

class SingleReports : public testing::Test {
protected:
    template <class F>
    std::vector<std::string> HeardAfter(F f) {
        RunOnLogic("test", f);
        return application.Heard();
    }

    Application application;
};

TEST_F(SingleReports, MeetingEventsAreShortTexts) {
    using Event = ConfEventNotifier;
    const struct {
        const char* text;
        std::function<void()> tell;
    } kCases[] = {
        {R"({"event":"meeting_status","status":"audio_mutedAll"})", [] { Event::NotifyMuteAllState(1); }},
        {R"({"event":"record","reason":"disk_space_not_enough","status":"stop","type":"local"})",
         [] { Event::NotifyLocalRecordStop(3); }},
        {R"({"event":"record","reason":"","status":"stop","type":"local"})",
         [] { Event::NotifyLocalRecordStop(12); }},
        {R"({"event":"record","status":"","type":"local"})", [] { Event::NotifyLocalRecordState(7); }},
        {nullptr, [] { Event::NotifyLocalRecordState(1); }},
        {R"({"event":"live_stream","status":"start_fail"})", [] { Event::NotifyLiveStream(9, 1); }},
        {R"({"event":"live_stream","status":"_fail"})", [] { Event::NotifyLiveStream(9, 5); }},
        {R"({"event":"meeting_status","status":""})", [] { Event::NotifyCloudLiveState(2); }},
        {R"({"event":"host_change"})", [] { Event::NotifyHostChange(1); }},
        {nullptr, [] { Event::NotifyHostChange(2); }},
        {nullptr, [] { Event::NotifyWaitingState(2); }},
        {nullptr, [] { Event::NotifyWaitingState(0xFFFFFFFF); }},
        {nullptr, [] { Event::NotifyCaptionsStart(0, 0); }},
    };
    for (const auto& [text, tell] : kCases) {
        const auto heard = HeardAfter(tell);
        if (text) {
            EXPECT_THAT(heard, ElementsAre(std::string("OnConfEventInfoNotify ") + text));
        } else {
            EXPECT_THAT(heard, IsEmpty());
        }
    }
}

TEST_F(SingleReports, RequestsToAnnotateAreToldOnceInAWhile) {
    sim::Clock::TakeOver();
    const auto ask = [&] {
        return HeardAfter(&CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify).size();
    };
    EXPECT_EQ(ask(), 1u);
    sim::Clock::Advance(9s);
    EXPECT_EQ(ask(), 0u);
    sim::Clock::Advance(2s);
    EXPECT_EQ(ask(), 1u);
    HeardAfter(
        [] { CallbackToQvosdkHelper::OnSharingStateNotify(1); });  // the user annotates: a new one counts
    EXPECT_EQ(ask(), 1u);
}

TEST_F(SingleReports, ARollCallAndABroadcastEndEachOther) {
    HeardAfter([] { CallbackToQvosdkHelper::OnRollCallInfoChanged(1, 7, 0); });
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, 8, 0); }),
                ElementsAre("OnConfBroadcastInfoChanged {}", "OnConfRollCallInfoChanged {}"));
    EXPECT_EQ(application.Last<tagRollCallInfo>().isRollCalling, 0u);
    EXPECT_EQ(RunOnLogic("test", &CallbackToQvosdkHelper::GetConfBroadcastInfo).userId, 8u);
}

TEST_F(SingleReports, TheEndOfAPairingAnswersTheStartThatWaits) {
    const auto end = [&] { return HeardAfter([] { CallbackToQvosdkHelper::OnEndQrCodePairResult(0); }); };
    JoinProgress& progress = CallbackToQvosdkHelper::GetJoinProgress();
    progress.isQrCodePairStarted = progress.isQrCodePairForced = true;
    EXPECT_THAT(end(), ElementsAre(testing::StartsWith("OnStartQrCodePairForceResult")));
    EXPECT_THAT(end(), ElementsAre("OnEndQrCodePairResult 0 "));
}

TEST_F(SingleReports, ErrorsOfSoundDevicesAreClearedOnce) {
    const auto isCleared = [&](int32_t code) {
        sorvik::nmx::SRTCAudioDeviceErrInfo error{};
        error.iErrCode = code;
        HeardAfter([&] { CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(error); });
        return application.Last<tagAudioDeviceSysApiErrorInfo>().isCleared;
    };
    EXPECT_EQ(isCleared(0), 0u);
    EXPECT_EQ(isCleared(5), 0u);
    EXPECT_EQ(isCleared(0), 1u);
    EXPECT_EQ(isCleared(0), 0u);
}

TEST_F(SingleReports, EachSourceOfAnEchoIsNamedOnceInAnInterval) {
    sim::Clock::TakeOver();
    RunOnLogic("test", [] { GetConfFactory()->SetEchoDetectNotifyInterval(60); });
    const auto isTold = [](uint32_t userId) {
        const tagAudioEchoDetectedInfo echo{userId};
        return RunOnLogic("test",
                          [&] { return CallbackToQvosdkHelper::IsNeedReportAudioEchoDetected(echo); });
    };
    EXPECT_TRUE(isTold(7));
    EXPECT_FALSE(isTold(7));
    EXPECT_TRUE(isTold(8));
    sim::Clock::Advance(61s);
    EXPECT_TRUE(isTold(8));
}

/// The store calls with the refused account on any thread; the application only hears of its own one.
TEST_F(SingleReports, AProxyRefusesTheAccountThatTheApplicationHasSet) {
    OkoProxyAccount account{};
    strcpy(account.userName, "me");
    const std::string password =
        commonutil::PublicUtil::getEncryptUtilsInst().EncryptThenBase64Encode("secret");
    password.copy(account.password, sizeof account.password - 1);
    OkoSetGlobalCfg(130, &account, sizeof account);
    const auto refuse = [&](const char* userName, const char* text) {
        OkoProxyErrorInfo error{1, 1};
        strcpy(error.userName, userName);
        strcpy(error.password, text);
        CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(129, &error, sizeof error);
        return application.Heard().size();
    };
    EXPECT_EQ(refuse("me", "secret"), 1u);
    EXPECT_EQ(refuse("me", "other"), 0u);
    EXPECT_EQ(refuse("you", "secret"), 0u);
    CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(129, &account, 0);
    EXPECT_THAT(application.Heard(), IsEmpty());
}

TEST_F(SingleReports, CamerasAreOpenClosedOrNotThere) {
    const auto told = [&](int status) {
        return HeardAfter(
            [&] { CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_CAMERA, status); });
    };
    const auto is = [](tagCameraState state) {
        return ElementsAre("OnCameraStateNotify " + std::to_string(state));
    };
    EXPECT_THAT(told(1), is(CAMERA_STATE_OPEN));
    EXPECT_THAT(told(-1), is(CAMERA_STATE_UNAVAILABLE));
    EXPECT_THAT(told(5), is(CAMERA_STATE_CLOSED));
}

TEST_F(SingleReports, WindowsAreToldWhatTheyShow) {
    tagQvoMemberInfo self{};
    self.userId = 5;
    self.isSelf = self.isMute = 1;
    strcpy(self.name, "me");
    const auto change = [&] { return HeardAfter([&] { qvoconflogic::UpdateViewsOf(self); }); };
    EXPECT_THAT(change(), ElementsAre("OnVideoNameChanged 5 me", "OnVideoAudioStateChanged 5 1 0"));
    EXPECT_THAT(change(), IsEmpty());
    // another window starts with everything
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::InitLocalRender(3); }),
                ElementsAre("OnVideoAudioStateChanged 5 1 0", "OnVideoStreamTypeChanged 5 0",
                            "OnVideoHandupChanged 5 0", "OnVideoNameChanged 5 me",
                            "OnVideoPriorityChanged 5 0", "OnVideoCallStatusChanged 5 0"));
}

/// The recorder's threads look at the windows all the time.
TEST_F(SingleReports, WindowsCanBeReadWhileTheyChange) {
    std::atomic<bool> isDone{false};
    std::thread recorder([&] {
        while (!isDone) {
            const auto views = CallbackToQvosdkHelper::GetViews();
            EXPECT_EQ(views->serverMultiPic.userId, views->serverMultiPic.render);
        }
    });
    for (uint32_t i = 0; i < 1000; ++i) {
        RunOnLogic("test", [i] {
            SvcVideoViewInfo view;
            view.userId = view.render = i;
            view.name = "somebody with a long name " + std::to_string(i);
            CallbackToQvosdkHelper::SetServerMultiPicVideoInfo(view);
        });
    }
    isDone = true;
    recorder.join();
    EXPECT_EQ(CallbackToQvosdkHelper::GetViews()->serverMultiPic.userId, 999u);
}

TEST_F(SingleReports, LoadIsAnAverageThatBadSamplesDoNotSpoil) {
    sim::Clock::TakeOver();
    RunOnLogic("test", [] { CallbackToQvosdkHelper::SetEnvCheckConfig({{0x20101, 80, 60000}}); });
    const auto sample = [](double load) {
        sorvik::nmx::tagGlobalSysInfo info{};
        info.deviceCpu = load;
        RunOnLogic("test", [&] { CallbackToQvosdkHelper::OnSystemInfoNotify(info); });
        sim::Clock::Advance(20s);
    };
    const auto average = [] {
        return RunOnLogic("test", [] {
            return CallbackToQvosdkHelper::GetResourceUsage(RESOURCE_USAGE_AVERAGE).totalCPUUsageRatio;
        });
    };
    sample(100);
    sample(std::numeric_limits<double>::quiet_NaN());
    EXPECT_FLOAT_EQ(average(), 0.5F);
    for (const double load : {10, 20, 30, 40}) sample(load);  // the last minute: 4 samples
    EXPECT_FLOAT_EQ(average(), 0.25F);
}

}  // namespace
