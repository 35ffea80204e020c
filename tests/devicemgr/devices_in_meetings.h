#pragma once

#include "join/joining_user.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"

constexpr QvoWindowHandle kWindow = 7;
constexpr uint32_t kPreview = 3;

/// The devices of a user who goes from meeting to meeting.
class DevicesInMeetings : public JoiningUser {
protected:
    DevicesInMeetings() : JoiningUser(true) {}

    sim::Conference Enter(sim::MediaEngine engine, const tagQvoConfAdvanceSet& devices = {}) {
        sim::Conference conf = world.AddConference({.engine = engine});
        qvo_conf_join_by_confid(conf.Id().c_str(), "", &devices);
        EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
        return conf;
    }
    void Leave() {
        qvo_conf_leave_conf();
        Outcomes();
    }
    std::vector<std::string> AllHeard() {
        sim::Settle();
        return application.Heard();
    }
    /// The first argument of the last call of this engine function, or "never".
    std::string Last(const std::string& operation) {
        const auto call = world.LastCall(operation);
        return call && !call->args.empty() ? call->args[0] : "never";
    }
    static bool IsMuted(const sim::Conference& conf) {
        sim::Settle();
        return conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute);
    }
    static void SetPreview(QvoWindowHandle window) {
        const tagQvoVideoWndBasicInfo preview{kPreview, window, 0, 0};
        EXPECT_EQ(qvo_conf_set_video_window(1, &preview), 0);
    }
    static qvoconflogic::IDeviceMgr& Devices() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    }
    static qvoconflogic::IConfCtrl& Control() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    }

    /// The user joins the audience of a webinar, is allowed to speak, and opens the microphone. Returns the
    /// host.
    static sim::Participant SpeakInTheAudience(sim::Conference& webinar) {
        sim::Participant host = webinar.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
        const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
        qvo_conf_join_by_confid(webinar.Id().c_str(), "", &devices);
        sim::Settle();
        oko_confctrl_allow_audience_speak(host.Handle(), webinar.User().Id().c_str(), 1);
        sim::Settle();
        qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
        return host;
    }

    /// The library closes the microphone until the interruption ends.
    enum class Interruption { PhoneCall, SoundDisconnected };
    static void SetInterruption(Interruption interruption, bool begins) {
        if (interruption == Interruption::PhoneCall) {
            Control().SetTelCallStatus(begins ? QVOSDK::TEL_CALL_ACTIVE : QVOSDK::TEL_CALL_IDLE);
        } else {
            Devices().SetAudioConnectState(begins ? QVOSDK::AUDIO_STATE_DISCONNECTED
                                                  : QVOSDK::AUDIO_STATE_CONNECTED);
        }
    }
};

/// The engines are set in meetings_test.cpp, for the tests in all files.
class DevicesOnEachEngine : public DevicesInMeetings, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;

    // The engine refuses to close the device, in each way that it has.

    void RefuseToCloseCamera(int times = 1) {
        for (int i = 0; i < times; ++i) {
            world.RefuseNext(isNmx ? "muteLocalVideo 1" : "pushLocalVideo 0", 5);
            if (isNmx) world.RefuseNext("enableLocalVideo 0", 5);
        }
    }
    void RefuseToCloseMic(int times = 1) {
        for (int i = 0; i < times; ++i) {
            world.RefuseNext("adjustRecordingVolume 0", 5);
            if (!isNmx) world.RefuseNext("muteLocalAudioStream 0 1", 5);
        }
    }
};
