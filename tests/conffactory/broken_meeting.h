#pragma once

#include <optional>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/media.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/quality_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/confctrl.h"

using namespace std::chrono_literals;

const std::string kReconnecting = "OnStartReconnectNotify 9";
const std::string kReconnected = "OnReconnectSuccessNotify 8";
const std::string kRoomRejoined = "OnReconnectSuccessNotify 24";

/// A conference with Anna as its host. The user's connection to it breaks, and the library rejoins.
class BrokenMeeting : public JoiningUser {
protected:
    explicit BrokenMeeting(sim::ConferenceInfo info = {}) : JoiningUser(true) {
        tagQvoDeviceInfoNotify cameras{};
        qvo_media_get_devices(QVO_DEVICE_CAMERA, &cameras);
        info.id = "123";
        conf.emplace(world.AddConference(info));
        anna.emplace(conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true}));
        Enter();
    }
    void Enter() {
        const tagQvoConfAdvanceSet devices{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
        EXPECT_EQ(qvo_conf_join_by_confid("123", "", &devices), SDKERR_SUCCESS);
        Outcomes();
    }
    /// Breaks the connection, and calls `action` before the rejoin succeeds three seconds later.
    template <class F>
    void DuringRejoin(F action) {
        world.DelayNext("join_conf", 3s);
        BreakConnection();
        sim::Settle();
        action();
        OutcomesAfter(3s);
        EXPECT_TRUE(conf->User().IsPresent());
    }
    /// Breaks the connection. The first list of participants after the rejoin does not have the user;
    /// `action` is called before the next list.
    template <class F>
    void RejoinWithoutUserInFirstList(F action) {
        world.DelayNext("report_joinconf", 1s);
        BreakConnection();
        sim::Settle();
        const tagCONFCTRL_S_CONF_STATUS changes{
            .updateType = 1, .isSimuInterpretOpened = 1, .nmxIsSimuInterpretOpened = 1};
        const uint32_t handle = ConfHandle();
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, handle, 0, changes);
        sim::Settle();
        action();
        OutcomesAfter(1s);
    }
    /// A host ends the conference, and the next one begins in the same room before the library hears of that.
    void BeginNext(sim::MediaEngine engine) {
        OnLogic([=, this] {
            conf->End();
            conf.emplace(world.AddConference({.id = "123", .engine = engine}));
        });
    }
    static void BreakConnection() {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    }
    static int Watch(std::vector<QVOSDK::tagGeneralWatchItemParam> items) {
        return OnLogic([&] { return ConfSDKInterfaceImpl::GeneralWatch(items); });
    }
    int WatchAnna() {
        const uint32_t userId = OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(anna->RtcUserId()); });
        return Watch({{.userId = userId, .render = 5, .watchType = QVOSDK::WATCH_NORMAL}});
    }
    /// The conference that the application may offer to rejoin after a crash.
    static std::string Offered() {
        QVOSDK::tagQvoQueryAbnormalLeaveConfInfo left{};
        OnLogic([&] { GetConfFactory()->QueryAbnormalLeaveMeetingInfo("", &left); });
        return left.confId;
    }
    /// The user's devices as the other participants see them.
    bool IsMuted() { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute) != 0; }
    bool HasCamera() { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::cameraState) == 1; }
    static bool IsSharing() {
        sim::Settle();
        return OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendShare(); });
    }

    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};

/// Only the media room has to be rejoined.
class MediaRoomRejoin : public BrokenMeeting {
protected:
    explicit MediaRoomRejoin(const sim::ConferenceInfo& info = {}) : BrokenMeeting(info) {}
    /// Lets the servers ask for a rejoin of the media room, which takes three seconds, and calls `action`
    /// meanwhile.
    template <class F>
    void DuringMediaRejoin(F action) {
        world.DelayNext("joinRoom", 3s);
        conf->RejoinMedia(1);
        sim::Settle();
        action();
    }
};
