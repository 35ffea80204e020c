// The user's microphone and camera in a breakout conference, and after the return to the main conference.

#include <functional>

#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_breakout_conf.h"
#include "qvo/sdk/mgr_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/devices.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

TEST_F(JoiningBreakoutConf, OpensTheRequestedDevices) {
    const auto isMicOpen = [] {
        return OnLogic([] { return DeviceManager::GetInstance().m_micDetail.IsOpen(); });
    };
    QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    breakoutConf.isMicOn = 1;
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
    Outcomes();
    EXPECT_TRUE(isMicOpen());
    ReturnToMainConf();
    Outcomes();
    EXPECT_FALSE(isMicOpen());
}

/// The user is muted in the main conference, and wants open devices only in the breakout conference. The
/// breakout conference refuses the user, or closes during a break. The devices must not open in the main
/// conference.
TEST_P(JoiningBreakoutConfOnEngine, RequestedDevicesStayClosedInMainConf) {
    const auto volume = [&] { return world.LastCall("adjustRecordingVolume")->args[0]; };
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
    for (const bool isInside : {false, true}) {
        SCOPED_TRACE(isInside);
        if (!isInside) world.FailNext("join_conf", sim::kConferenceFull);
        OnLogic([&] { ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        if (isInside) {
            EXPECT_EQ(volume(), "10");
            world.FailNext("join_conf", 111500307);
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            Outcomes();
        }
        ASSERT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(conf.User().Record().isMute, 1u);
        EXPECT_EQ(conf.User().Record().cameraState, 0);
        EXPECT_EQ(volume(), "0");
        for (sim::Participant participant :
             conf.Participants()) {  // the host cannot open the microphone either
            if (participant.Name() == "Harry") participant.Unmute(conf.User());
        }
        Outcomes();
        EXPECT_EQ(conf.User().Record().isMute, 1u);
    }
}

/// The host ends the breakout conferences and begins new ones while the user is in one of them. The user's
/// list still has the old ones, but in the new one the devices must open as requested.
TEST_P(JoiningBreakoutConfOnEngine, RequestedDevicesOpenDespiteAnOldList) {
    for (const uint32_t isOn : {1, 0}) {
        QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.isCamOn = isOn, .isMicOn = isOn};
        CopyText(breakoutConf.breakoutId, isOn ? "1" : "2");
        EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
        Outcomes();
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().cameraState, int32_t(isOn));
            EXPECT_EQ(each.User().Record().isMute, !isOn);
        }
        for (const sim::Participant& participant : conf.Participants()) {
            if (participant.Name() != "Harry") continue;
            for (const uint32_t type : {1, 0}) {
                EXPECT_EQ(oko_confctrl_control_breakout_conf(participant.Handle(), type, "123"), 0);
            }
        }
        sim::Settle();
    }
}

/// A phone call closes the microphone, before the user joins the breakout conference or in it. Then the
/// breakout conference closes during a break. In the main conference, the microphone must be as it was there
/// before, not as it was requested for the breakout conference.
TEST_P(JoiningBreakoutConfOnEngine, PhoneCallKeepsMicrophoneStateOfMainConf) {
    const auto tellOfCall = [](QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
        sim::Settle();
    };
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isMicOn = 1};
    for (uint32_t bits = 0; bits < 8; ++bits) {
        SCOPED_TRACE(bits);
        const uint32_t isMuted = bits & 1;
        const bool isCalledBefore = bits & 2;
        const bool endsInBreakoutConf = bits & 4;
        qvo_media_set_mic_mute(isMuted, QVO_MIC_OPERATOR_SELF);
        if (isCalledBefore) tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        if (!isCalledBefore) tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        if (endsInBreakoutConf) tellOfCall(QVOSDK::TEL_CALL_IDLE);
        world.FailNext("join_conf", 111500307);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        Outcomes();
        ASSERT_THAT(Place(), ElementsAre("main"));
        EXPECT_EQ(conf.User().Record().isMute, endsInBreakoutConf ? isMuted : 1u);
        tellOfCall(QVOSDK::TEL_CALL_IDLE);
        EXPECT_EQ(conf.User().Record().isMute, isMuted);
    }
}

TEST_P(JoiningBreakoutConfOnEngine, DevicesAreClosedInTheWaitingRoom) {
    const auto volume = [&] { return world.LastCall("adjustRecordingVolume")->args[0]; };
    JoinBreakoutConf();
    Outcomes();
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    const QVOSDK::tagReturnConfParam devices{.isMicOn = 1};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::ReturnMainconf(&devices); }), 0);
    Outcomes();
    ASSERT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(volume(), "0");
    for (sim::Participant& participant : conf.Participants()) {
        if (participant.Name() == "Harry") participant.LetIn(conf.User());
    }
    Outcomes();
    EXPECT_EQ(volume(), "10");
}

/// The user closes the devices during the move, while the library still waits to be let out of the main
/// conference or into the breakout conference. Or the computer sleeps for long then.
TEST_P(JoiningBreakoutConfOnEngine, DevicesClosedDuringTheMoveStayClosed) {
    const struct {
        const char* late;
        bool wasOpen;
        bool isAsleep;
    } kWays[] = {{"pre_leaveconf", true, false},
                 {"join_conf", true, false},
                 {"pre_leaveconf", false, false},
                 {"pre_leaveconf", true, true},
                 {"pre_leaveconf", false, true}};
    for (const auto& [late, wasOpen, isAsleep] : kWays) {
        SCOPED_TRACE(std::string(late) + (wasOpen ? "" : ", closed before") + (isAsleep ? ", asleep" : ""));
        qvo_media_set_mic_mute(!wasOpen, QVO_MIC_OPERATOR_SELF);
        qvo_media_set_video_switch(wasOpen);
        world.DelayNext(late, 2s);
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{
            .breakoutId = "2", .isCamOn = 1, .isMicOn = 1};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        if (isAsleep) {
            sim::Clock::MoveDate(30min);
        } else {
            EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
            qvo_media_set_video_switch(0);
        }
        OutcomesAfter(2s);
        ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 1u);
            EXPECT_EQ(each.User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState), 0);
        }
        ReturnToMainConf();
        Outcomes();
    }
}

/// A camera that is plugged in is not a wish of the user. The breakout conference must get the camera's state
/// that the user asked for.
TEST_P(JoiningBreakoutConfOnEngine, NewCameraDoesNotChangeWhatUserRequested) {
    for (const bool wasOpen : {true, false}) {
        qvo_media_set_video_switch(wasOpen);
        world.DelayNext("pre_leaveconf", 1s);
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isCamOn = !wasOpen};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        sim::PlugDevice(sim::DeviceKind::Camera, wasOpen ? "Camera 3" : "Camera 4");
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().cameraState, wasOpen ? 0 : 1);
        }
        ReturnToMainConf();
        Outcomes();
    }
}

/// A phone call begins during the move. The microphone that the user asked for in the breakout conference
/// must open when the call is over.
TEST_P(JoiningBreakoutConfOnEngine, PhoneCallDuringTheMoveKeepsMicrophoneClosed) {
    const auto tellOfCall = [](QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
    };
    for (const char* late : {"pre_leaveconf", "join_conf"}) {
        SCOPED_TRACE(late);
        world.DelayNext(late, 1s);
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isMicOn = 1};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        tellOfCall(QVOSDK::TEL_CALL_ACTIVE);
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
        for (const auto status : {QVOSDK::TEL_CALL_ACTIVE, QVOSDK::TEL_CALL_IDLE}) {
            tellOfCall(status);
            sim::Settle();
            for (const sim::Conference& each : world.Conferences()) {
                if (!each.User().IsPresent()) continue;
                EXPECT_EQ(each.User().Record().isMute, status == QVOSDK::TEL_CALL_ACTIVE);
            }
        }
        ReturnToMainConf();
        Outcomes();
    }
}

/// The user asked for a closed microphone in the breakout conference, but is refused there. In the main
/// conference, the microphone must open again after the phone call.
TEST_P(JoiningBreakoutConfOnEngine, RefusalDuringAPhoneCallKeepsMicrophoneState) {
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    world.DelayNext("pre_leaveconf", 1s);
    const QVOSDK::tagJoinBreakoutConfByIdParam none{.breakoutId = "9"};
    OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&none); });
    sim::Settle();
    for (const auto status : {QVOSDK::TEL_CALL_ACTIVE, QVOSDK::TEL_CALL_IDLE}) {
        OnLogic([=] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); });
        OutcomesAfter(1s);
        EXPECT_EQ(conf.User().Record().isMute, status == QVOSDK::TEL_CALL_ACTIVE);
    }
}

TEST_P(JoiningBreakoutConfOnEngine, UserCanOpenMicrophoneDuringAPhoneCall) {
    OnLogic([] { return ConfSDKInterfaceImpl::SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE); });
    for (const uint32_t isMuted : {0, 1}) {
        EXPECT_EQ(qvo_media_set_mic_mute(isMuted, QVO_MIC_OPERATOR_SELF), 0);
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2", .isMicOn = 1};
        OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); });
        Outcomes();
        ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().isMute, isMuted);
        }
        ReturnToMainConf();
        Outcomes();
    }
}

/// The microphone is open in the main conference, and the user asks for a closed one in the breakout
/// conference. A phone call or a loss of the computer's sound must not open it there when it ends. Both may
/// begin before the request or after it, and end before the user has arrived or later.
TEST_P(JoiningBreakoutConfOnEngine, EndOfPhoneCallDoesNotOpenTheMicrophone) {
    const std::function<void(bool isOver)> kInterruptions[] = {
        [](bool isOver) {
            ConfSDKInterfaceImpl::SetTelCallStatus(isOver ? QVOSDK::TEL_CALL_IDLE : QVOSDK::TEL_CALL_ACTIVE);
        },
        [](bool isOver) {
            ConfSDKInterfaceImpl::SetAudioState(isOver ? QVOSDK::AUDIO_STATE_CONNECTED
                                                       : QVOSDK::AUDIO_STATE_DISCONNECTED);
        },
    };
    for (uint32_t bits = 0; bits < 8; ++bits) {
        SCOPED_TRACE(bits);
        const auto tell = [&](bool isOver) { OnLogic([&] { kInterruptions[bits & 1](isOver); }); };
        const bool beginsBefore = bits & 2;
        const bool endsInBreakoutConf = bits & 4;
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        if (beginsBefore) tell(false);
        world.DelayNext("pre_leaveconf", 1s);
        JoinBreakoutConf();
        Outcomes();
        if (!beginsBefore) tell(false);
        if (!endsInBreakoutConf) tell(true);
        OutcomesAfter(1s);
        ASSERT_THAT(Place(), ElementsAre("breakoutConf"));
        if (endsInBreakoutConf) tell(true);
        sim::Settle();
        for (const sim::Conference& each : world.Conferences()) {
            if (!each.User().IsPresent()) continue;
            EXPECT_EQ(each.User().Record().isMute, 1u);
        }
        ReturnToMainConf();
        Outcomes();
    }
}

}  // namespace
