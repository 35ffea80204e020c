#include "devicemgr/DeviceManager.h"
#include "qvo/sdk/share_records.h"
#include "sharing_user.h"

// The user's own share: asked of the engine, told to the application, ended by whoever ends it.

namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

class SendingShare : public SharingUser {
protected:
    void Start(QvoWindowHandle window = 0) {
        EXPECT_EQ(Share([&](auto& share) { return share.StartMultiScreenShare(window, 1, 0, 0, 0); }), 0u);
    }
    /// Until the application shows it.
    void StartAndGo(QvoWindowHandle window = 0) {
        Start(window);
        EngineSaysStarted();
        Told();
        engine::Asked();
    }
    void EngineSaysStopped() { EngineSaysShares(conf->User().RtcUserId(), false); }
};

TEST_F(SendingShare, BeginsWithTheEngineAndEndsWithTheUser) {
    Start();
    EXPECT_THAT(engine::Asked(), ElementsAre("call 21", "StartScreenShare 0 0"));
    EXPECT_FALSE(Share([](auto& share) { return share.IsInSharing(); }));
    EngineSaysStarted();
    EXPECT_THAT(engine::Asked(), Contains("call 23"));
    EXPECT_THAT(Told(), ElementsAre("OnStartDataShareNotify 0  {}"));
    EXPECT_EQ(application.Last<QVOSDK::tagScreenShareInfo>().shareUserId, UserId(conf->User()));
    EXPECT_TRUE(Share([](auto& share) { return share.IsInSharing() && share.IsInSendScreenShare(); }));
    EXPECT_EQ(conf->User().IsPresent(), true);

    Share([](auto& share) { share.StopShare(); });
    EXPECT_THAT(engine::Asked(), AllOf(Contains("call 9"), Contains("StopScreenShare")));
    EXPECT_THAT(Told(), ElementsAre("OnDataShareStopNotify {}"));
    Share([](auto& share) { share.StopShare(); });
    EXPECT_THAT(engine::Asked(), IsEmpty());
}

TEST_F(SendingShare, IsReportedWhenTheEngineRefusesIt) {
    Start();
    EngineSaysStarted(5);
    EXPECT_THAT(Told(), ElementsAre(StartsWith("OnStartDataShareNotify 900000005")));
    EXPECT_FALSE(Share([](auto& share) { return share.IsInSendShare(); }));
}

TEST_F(SendingShare, WaitsForTheOneBeforeToEnd) {
    StartAndGo(5);
    Start(0);
    EXPECT_THAT(engine::Asked(),
                AllOf(Contains("StopScreenShare"), Not(Contains(StartsWith("StartScreen")))));
    EngineSaysStopped();
    EXPECT_THAT(engine::Asked(), Contains("StartScreenShare 0 0"));
    EngineSaysStopped();  // once more: nothing waits any longer
    EXPECT_THAT(engine::Asked(), Not(Contains(StartsWith("StartScreen"))));
}

TEST_F(SendingShare, GoesOnWithAnotherWindow) {
    StartAndGo(5);
    Start(6);
    EXPECT_THAT(engine::Asked(), AllOf(Contains("call 58").Times(2), Not(Contains("StopScreenShare")),
                                       Not(Contains(StartsWith("StartScreen")))));
    EXPECT_EQ(engine::DataOf<sorvik::nmx::AuxAppWindow>(58).hwnd, 6u);
    EXPECT_THAT(Told(), ElementsAre("OnStartDataShareNotify 0  {}"));
    EXPECT_EQ(application.Last<QVOSDK::tagScreenShareInfo>().shareHwnd, 6u);
}

TEST_F(SendingShare, OfACameraIsNotTakenForAWindow) {
    OnLogic([] {
        auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
        cameras.resize(2);
        cameras[0].name = "front";
        cameras[1].name = "back";
    });
    StartAndGo(5);
    EXPECT_EQ(Share([](auto& share) { return share.StartCameraShare(2, 0, 0); }), 0u);
    engine::Asked();
    EngineSaysStopped();
    EXPECT_THAT(engine::Asked(), Contains("StartCameraShare front"));
    EngineSaysStarted();
    Told();
    const auto info = application.Last<QVOSDK::tagScreenShareInfo>();
    EXPECT_EQ(info.isAppShare, 0u);
    EXPECT_EQ(info.shareHwnd, 0u);
    EXPECT_TRUE(Share([](auto& share) { return share.IsInSharingCamera(); }));
}

TEST_F(SendingShare, TellsThatTheScreenWasLocked) {
    StartAndGo();
    Share([](auto& share) {
        share.SetShareStopFlag();
        share.StopShare();
    });
    Told();
    EXPECT_EQ(application.Last<QVOSDK::tagDataShareStopInfo>().reason, QVOSDK::DATA_SHARE_STOP_SCREEN_LOCKED);
    StartAndGo();
    Share([](auto& share) { share.StopShare(); });
    Told();
    EXPECT_NE(application.Last<QVOSDK::tagDataShareStopInfo>().reason, QVOSDK::DATA_SHARE_STOP_SCREEN_LOCKED);
}

TEST_F(SendingShare, ContinuesWhenTheEngineStartsAnew) {
    StartAndGo(5);
    EngineSaysShares(conf->User().RtcUserId(), true, 77);
    engine::Asked();
    Share([](auto& share) { share.StopShareByReconnect(); });
    EXPECT_THAT(engine::Asked(), Contains("StopScreenShare"));
    Share([](auto& share) { share.ReStartShareAfterReconnect(); });
    EXPECT_THAT(engine::Asked(), Contains("StartScreenShare 5 77"));
}

TEST_F(SendingShare, EndsWithTheConference) {
    StartAndGo();
    Start();  // waits, and is not to begin in the next conference
    qvo_conf_leave_conf();
    Told();
    EXPECT_FALSE(Share([](auto& share) { return share.IsInSharing() || share.IsInSendShare(); }));
    Enter();
    EngineSaysStopped();
    EXPECT_THAT(engine::Asked(), Not(Contains(StartsWith("StartScreen"))));
}

TEST_F(SendingShare, BringsTheComputersSoundWhenTheMediaServerAgrees) {
    StartAndGo();
    Share([](auto& share) { return share.ShareAudio(1); });
    EXPECT_THAT(engine::Asked(), ElementsAre("EnableAudioShare 1"));
    EXPECT_THAT(Told(), IsEmpty());
    OnLogic([] { NMXNotifyImpl::HandleRtcNotifyRecvAudioShare(true, 0); });
    EXPECT_THAT(engine::Asked(), ElementsAre("ShareComputerSound 1"));
    EXPECT_THAT(Told(), ElementsAre("OnShareAudioNotify 0 1"));
}

// A recording asks from its own threads while the way of sharing changes.
TEST_F(SendingShare, CanBeAskedForOnAnyThread) {
    std::atomic<bool> isDone{false};
    std::thread recorder([&] {
        while (!isDone) share().IsInSharing();
    });
    for (uint32_t i = 0; i < 200; ++i) Share([&](auto& share) { share.ConfigShareMode(i % 2); });
    isDone = true;
    recorder.join();
}

}  // namespace
