/*
 * Exercises remote control in both directions: the user controls Anna's share, or Anna and Ben
 * control the user's. The tests act through the C functions and play the engine's replies into the
 * handlers of NMXNotifyImpl. Each step is then checked from two sides, with engine::Asked() for
 * what the engine was asked to do and States() for what the application was told. engine::Asked()
 * empties its log when read, so a bare call discards what earlier steps left there.
 */
#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/aux_messages.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "sharing_user.h"

// Control of a shared screen, by the user or of the user.

namespace {

using namespace sorvik::nmx;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class RemoteControl : public SharingUser {
protected:
    // The engine has to report the share before the watch request names it as the only item, with
    // no videos beside it. The last two calls discard what this setup caused, so that a test can
    // match its own steps exactly.
    void WatchAnna() {
        EngineSaysShares(anna->RtcUserId(), true);
        QVOSDK::tagGeneralWatchItemParam item{};
        item.userId = AnnaId();
        item.watchType = QVOSDK::WATCH_AUX_SHARE;
        std::vector<QVOSDK::tagGeneralWatchItemParam> videos, shares;
        Share([&](auto& share) { share.HandleGeneralWatchAux({item}, videos, shares); });
        Told();
        engine::Asked();
    }
    static tagSRTCRcInfo Info(const sim::Participant& person, uint32_t error = 0) {
        tagSRTCRcInfo info{};
        info.errorCode = error;
        // std::string::copy adds no terminator. The zeroed struct and the limit of size - 1 keep
        // userId terminated, with a long id cut short.
        person.RtcUserId().copy(info.userId, sizeof info.userId - 1);
        return info;
    }
    /// Somebody else acts.
    void Does(const sim::Participant& person, tagSRTCRcAction action) {
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyRcActionNotify(action, Info(person)); });
    }
    /// The user's own action has gone through.
    void Confirm(const sim::Participant& person, tagSRTCRcAction action, uint32_t error = 0) {
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyRcActionResult(action, Info(person, error)); });
    }
    /// The states of remote control that the application was told, with the person of each.
    std::vector<std::pair<uint32_t, uint32_t>> States() {
        std::vector<std::pair<uint32_t, uint32_t>> states;
        for (const std::string& text : Told()) {
            if (!text.starts_with("OnShareRemoteControlStatusNotify")) continue;
            // The values come from the last status, not from the text that was found. So read the
            // states after each step that can change them; two changes in one batch would both
            // show the later status.
            const auto status = application.Last<QVOSDK::tagRemoteControlStatus>();
            states.emplace_back(status.status, status.userId);
        }
        return states;
    }
    using State = std::pair<uint32_t, uint32_t>;

    // Must give the same text as NMXAdaptor::RemoteControlAction of the engine double writes: the
    // id, then the action as a number.
    std::string To(const sim::Participant& person, SRTCRemoteControlAction action) {
        return "RemoteControl " + person.RtcUserId() + ' ' + std::to_string(action);
    }
    uint32_t AnnaId() { return UserId(*anna); }
    // Probes whether the user is in control: the result is 0 just while input is accepted for the
    // watched share.
    tagSDKERR Input() {
        return Share([](auto& share) { return share.OkoConfAsInputWndMsg(0, 1, 2, 3, nullptr, 0); });
    }
};

TEST_F(RemoteControl, IsTheUsersFromGrantToRelease) {
    WatchAnna();
    EXPECT_NE(Input(), 0u);
    EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(AnnaId()), 0);
    EXPECT_THAT(engine::Asked(), ElementsAre(To(*anna, SRTC_RC_REQUEST)));
    Does(*anna, SRTC_RC_NOTIFY_ADD);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));
    // The record holds engine numbers instead of ids, so both sides are translated with NumberOf.
    // The user is the controller here and Anna the controlled one.
    const auto pair = engine::DataOf<AuxRemoteControlRecord>(AUX_NATIVE_SDK_FUNC_REMOTE_CTRL);
    EXPECT_EQ(pair.controllerUserNo, engine::NumberOf(conf->User().RtcUserId()));
    EXPECT_EQ(pair.controlledUserNo, engine::NumberOf(anna->RtcUserId()));

    engine::Asked();
    EXPECT_EQ(Input(), 0u);
    // The double logs an auxiliary call as "call" and its function id. One accepted input
    // therefore makes exactly one call.
    EXPECT_THAT(engine::Asked(), ElementsAre("call 50"));
    EXPECT_EQ(qvo_conf_data_request_remotecontrol_right(AnnaId()), int(SDKERR_IN_REMOTE_CONTROL));
    EXPECT_EQ(qvo_conf_data_release_remotecontrol_right(0), 0);
    EXPECT_THAT(engine::Asked(), Contains(To(*anna, SRTC_RC_RELEASE)));
    // No engine reply is played in after the release, so the application is told, and input is
    // refused, on the release itself.
    EXPECT_EQ(States().size(), 1u);
    EXPECT_NE(Input(), 0u);
    EXPECT_NE(qvo_conf_data_release_remotecontrol_right(0), 0);
}

// It begins when the share is on the user's screen, and not at all when it was taken back before.
TEST_F(RemoteControl, WaitsForTheShare) {
    // Both rounds use the same conference. Each ends by watching nobody, so the next again begins
    // with the share off the screen.
    for (const bool isTakenBack : {true, false}) {
        EngineSaysShares(anna->RtcUserId(), true);
        qvo_conf_data_request_remotecontrol_right(AnnaId());
        Does(*anna, SRTC_RC_NOTIFY_ADD);
        EXPECT_EQ(States().size(), 1u);
        EXPECT_THAT(engine::Asked(), Not(Contains("call 53")));
        if (isTakenBack) {
            Does(*anna, SRTC_RC_NOTIFY_DELETE);
            // The end names the user, whereas the start named Anna.
            EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, UserId(conf->User()))));
        }
        WatchAnna();
        const AuxWatchedUser watched{engine::NumberOf(anna->RtcUserId()), 1};
        Share([&](auto& share) { share.HandleWatchingUserStartShare(watched); });
        // WatchAnna has emptied the log, so any entry comes from the start of the watched share.
        // After a take-back there must be none, and input stays refused.
        EXPECT_EQ(engine::Asked().empty(), isTakenBack);
        EXPECT_EQ(Input() == 0, !isTakenBack);
        std::vector<QVOSDK::tagGeneralWatchItemParam> none;
        Share([&](auto& share) { share.HandleGeneralWatchAux({}, none, none); });
    }
}

TEST_F(RemoteControl, IsGrantedToOneAfterTheOther) {
    const sim::Participant ben = conf->Join("Ben");
    sim::Settle();
    Share([](auto& share) { return share.StartMultiScreenShare(0, 1, 0, 0, 0); });
    EngineSaysStarted();
    Does(*anna, SRTC_RC_NOTIFY_REQUEST);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_REQUESTED, AnnaId())));
    engine::Asked();
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(AnnaId(), 1), 0);
    EXPECT_THAT(engine::Asked(), ElementsAre(To(*anna, SRTC_RC_GRANT)));
    // The grant alone does not count as a start. STARTED is told once the engine confirms it.
    Confirm(*anna, SRTC_RC_NOTIFY_ADD);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, AnnaId())));

    // The call succeeds although Ben has to wait: only Anna's revoke goes out, and the application
    // hears of her end at once. Ben's grant is sent when the engine confirms the removal, so two
    // people are never granted control together.
    EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(UserId(ben), 1), 0);
    EXPECT_THAT(engine::Asked(),
                AllOf(Contains(To(*anna, SRTC_RC_REVOKE)), Not(Contains(To(ben, SRTC_RC_GRANT)))));
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_ENDED, AnnaId())));
    Confirm(*anna, SRTC_RC_NOTIFY_DELETE);
    EXPECT_THAT(engine::Asked(), ElementsAre(To(ben, SRTC_RC_GRANT)));
    Confirm(ben, SRTC_RC_NOTIFY_ADD);
    EXPECT_THAT(States(), ElementsAre(State(QVO_REMOTE_CONTROL_STARTED, UserId(ben))));

    Share([](auto& share) { share.StopShare(); });
    EXPECT_THAT(engine::Asked(), Contains(To(ben, SRTC_RC_REVOKE)));
}

TEST_F(RemoteControl, OfACameraIsRefused) {
    // Puts one default-made camera in the device list before the camera share is started.
    OnLogic([] { DeviceManager::GetInstance().m_camDetail.deviceList.resize(1); });
    Share([](auto& share) { return share.StartCameraShare(0, 0, 0); });
    EngineSaysStarted();
    Told();
    engine::Asked();
    Does(*anna, SRTC_RC_NOTIFY_REQUEST);
    // The request is rejected without asking the application, which is why no REQUESTED state may
    // appear.
    EXPECT_THAT(engine::Asked(), ElementsAre(To(*anna, SRTC_RC_REJECT)));
    EXPECT_THAT(States(), IsEmpty());
}

}  // namespace
