// Shares while the application encrypts media from end to end.

#include "join/joining_user.h"
#include "oko_conf_sdk/messages.h"
#include "people/CurrentStay.h"
#include "qvo/capi/data.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_records.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/data_conf.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

/// Leaves packets unchanged, and counts those of videos and shares.
struct Encryptor : QVOSDK::IQvoPrivateE2EENotifyCallback {
    void OnE2EEVideoEncryptNotify(QVOSDK::tagMediaFrameBuffer* frame) override {
        ++sent;
        // An emptied frame stands for a failed encryption. It makes the trial run in EnableE2EE
        // end with SDKERR_E2EE_SELF_TEST.
        if (hasLostKey) frame->dataSize = 0;
    }
    void OnE2EEVideoDecryptNotify(QVOSDK::tagMediaFrameBuffer*) override { ++received; }
    std::atomic<int> sent = 0;
    std::atomic<int> received = 0;
    std::atomic<bool> hasLostKey = false;
};

/// A notification that the C function got.
struct Notice {
    unsigned int id;
    // In the notices checked here, 1 goes with a start that was refused and 0 with a running share
    // that was stopped.
    int result;
    unsigned int param;
    // Only the presence of data is kept, since the pointer need not be valid after the callback.
    bool hasData;
    bool operator==(const Notice&) const = default;
};

// Registers the encryptor and the C callback, then leaves entering to each test, because the kind
// of conference decides how shares are treated. Enter can be called again after leaving; it
// replaces the conference and Anna.
class ShareEncryption : public JoiningUser {
protected:
    ShareEncryption() : JoiningUser(true) {
        Devices().SetPrivateE2EENotifyCallback(&encryptor);
        application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();  // otherwise the C function is not called
        qvo_set_uinotify_callback(
            [](unsigned int id, int result, unsigned int param, const void* data, unsigned int) {
                s_notices.push_back({id, result, param, data != nullptr});
            });
    }
    // Both registrations are removed in the body, while encryptor still exists. Members are
    // destroyed only after it.
    ~ShareEncryption() override {
        qvo_set_uinotify_callback(nullptr);
        Devices().SetPrivateE2EENotifyCallback(nullptr);
    }
    static qvoconflogic::IDeviceMgr& Devices() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    }

    void Enter(sim::ConferenceInfo info) {
        // Set for whatever a test passes in, so a test chooses only how media and shares travel.
        info.isEncrypted = true;
        conf.emplace(world.AddConference(info));
        anna.emplace(conf->Join("Anna"));
        Join(conf->Id());
        Wait(2s);
    }
    /// Encryption can only be switched off outside of an encrypted conference.
    void LeaveAndSwitchOff() {
        EXPECT_EQ(Devices().EnableE2EE(0), SDKERR_FAILED);
        qvo_conf_leave_conf();
        Wait(1s);
        EXPECT_EQ(Devices().EnableE2EE(0), SDKERR_SUCCESS);
    }
    /// Lets this time pass. Returns what the application was told of the user's shares.
    std::vector<std::string> Wait(std::chrono::milliseconds time) {
        // Time moves in steps of 500 ms, and the work that each step triggers is finished before
        // the next. A time between steps is rounded up: 700 ms takes two steps, thus 1 s.
        for (sim::Settle(); time > 0ms; time -= 500ms) {
            sim::Clock::Advance(500ms);
            sim::Settle();
        }
        std::vector<std::string> told = application.Heard();
        // Other events are dropped, so an ElementsAre on the result checks that no further start
        // or stop of a share was told.
        std::erase_if(told, [](const std::string& text) {
            return !text.starts_with("OnStartDataShare") && !text.starts_with("OnDataShareStop") &&
                   !text.starts_with("OnStartWhiteBoard") && !text.starts_with("OnStopWhiteBoard");
        });
        return told;
    }
    // Reads the user's entry in the simulated conference, not what the application was told.
    bool IsSeenSharing() { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing) != 0; }
    /// Anna can start a whiteboard only while there is none.
    bool IsBoardTaken() {
        if (!sim::StartWhiteBoard(*anna)) return true;
        // Undoes the probe. Otherwise Anna's own board would make the next call report it as
        // taken.
        sim::StopWhiteBoard(*anna);
        return false;
    }
    static std::vector<Notice> Notices() {
        // The exchange empties the list, so a notice is returned once.
        return OnLogic([] { return std::exchange(s_notices, {}); });
    }

    static constexpr unsigned int kCode = SDKERR_SHARE_NOT_ENCRYPTED;
    // Static because a C callback cannot capture the fixture. It outlives a test, so call
    // Notices() just before the step to be checked.
    static inline std::vector<Notice> s_notices;
    Encryptor encryptor;
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};

// The four starters have the same signature, so tests can loop over their addresses. A result of 0
// means only that the start was accepted; a refusal for lack of encryption follows as a
// notification.
int StartScreen() {
    return qvo_conf_start_multi_screen_share(0, 0, 0, 0);
}
int StartWindow() {
    return qvo_conf_start_multi_screen_share(0x1001, 0, 0, 0);
}
int StartCamera() {
    return qvo_conf_data_start_camera_share(0, 0, 0);
}
int StartBoard() {
    return qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0);
}

/// A data conference would send the share without encryption.
TEST_F(ShareEncryption, RefusesSharesInADataConference) {
    Enter({});
    ASSERT_EQ(Devices().EnableE2EE(1), SDKERR_SUCCESS);
    for (const auto begin : {&StartScreen, &StartWindow, &StartCamera, &StartBoard}) {
        const bool isBoard = begin == &StartBoard;
        Notices();
        EXPECT_EQ(begin(), 0);
        EXPECT_THAT(Wait(1s),
                    ElementsAre(isBoard ? "OnStartWhiteBoardNotify 420000010 start whiteboard failed {}"
                                        : "OnStartDataShareNotify 420000010 request token failed {}"));
        const unsigned int id = isBoard ? UIMSG_NOTIFY_DATACONF_SHOW_WB : UIMSG_NOTIFY_DATACONF_SHOW_CONTROL;
        // Other notices may arrive too, but the refusal must be reported exactly once.
        EXPECT_THAT(Notices(), Contains(Notice{id, 1, kCode, false}).Times(1));
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_FALSE(IsBoardTaken());
        Wait(1s);
    }
    // The refusal comes before the data conference is asked for the token, even though the text
    // speaks of a failed token request.
    EXPECT_THAT(world.Calls("oko_conf_operate_token"), IsEmpty());

    // The counter-check: with encryption off, the same screen share starts in the same kind of
    // conference.
    LeaveAndSwitchOff();
    Enter({});
    EXPECT_EQ(StartScreen(), 0);
    EXPECT_THAT(Wait(1s), ElementsAre("OnStartDataShareNotify 0  {}"));
}

/// The application enables encryption again, for example with a new key, and fails.
TEST_F(ShareEncryption, StaysOnWhenItCannotBeEnabledAgain) {
    Enter({});
    ASSERT_EQ(Devices().EnableE2EE(1), SDKERR_SUCCESS);
    encryptor.hasLostKey = true;
    EXPECT_EQ(Devices().EnableE2EE(1), SDKERR_E2EE_SELF_TEST);
    // The failed second call must leave the first one in force, so the share is still refused.
    StartScreen();
    EXPECT_THAT(Wait(1s), ElementsAre("OnStartDataShareNotify 420000010 request token failed {}"));
    EXPECT_FALSE(IsSeenSharing());

    conf->SetEncrypted(false);
    // The reconnect makes the user join again, now to a conference that is no longer encrypted.
    // With encryption on, the user has to stay out.
    OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Wait(30s);
    EXPECT_FALSE(conf->User().IsPresent()) << "media would be sent without encryption";
}

TEST_F(ShareEncryption, StopsDataConferenceSharesWhenItIsEnabled) {
    for (const bool isBoard : {false, true}) {
        Enter({});
        isBoard ? StartBoard() : StartScreen();
        Wait(1s);
        // Without a running share, its absence further down would prove nothing.
        ASSERT_TRUE(isBoard ? IsBoardTaken() : IsSeenSharing());
        Notices();
        ASSERT_EQ(Devices().EnableE2EE(1), SDKERR_SUCCESS);
        EXPECT_THAT(Wait(1s), ElementsAre(isBoard ? "OnStopWhiteBoardNotify 1" : "OnDataShareStopNotify {}"));
        const unsigned int id = isBoard ? UIMSG_NOTIFY_DATACONF_SHOW_WB : UIMSG_NOTIFY_DATACONF_SHOW_CONTROL;
        EXPECT_THAT(Notices(), Contains(Notice{id, 0, kCode, false}));
        EXPECT_FALSE(IsSeenSharing());
        EXPECT_FALSE(IsBoardTaken());
        // The next round must start its share with encryption off, and that can be switched off
        // only outside the conference. The board round is the last and needs no such reset.
        if (!isBoard) LeaveAndSwitchOff();
    }
    // The whiteboard's stop is told by another notification, so this record belongs to the screen
    // share of the first round.
    const auto stop = application.Last<QVOSDK::tagDataShareStopInfo>();
    EXPECT_EQ(stop.code, 1u);
    EXPECT_EQ(stop.reason, QVOSDK::DATA_SHARE_STOP_NOT_ENCRYPTED);
}

/// The application enables encryption during a break of the data conference. A restored share would not be
/// encrypted.
TEST_F(ShareEncryption, PreventsTheRestoreOfADataConferenceShare) {
    Enter({});
    StartScreen();
    Wait(1s);
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    sim::Settle();
    // No time has passed since the break, so encryption comes on before the share is restored. The
    // wait after it gives the restore time to be tried and refused.
    ASSERT_EQ(Devices().EnableE2EE(1), SDKERR_SUCCESS);
    EXPECT_THAT(Wait(5s), Contains("OnStartDataShareNotify 420000010 request token failed {}"));
    EXPECT_FALSE(IsSeenSharing());
}

TEST_F(ShareEncryption, EncryptsSharesOverTheEngine) {
    Enter({.sharesOverEngine = true});
    ASSERT_EQ(Devices().EnableE2EE(1), SDKERR_SUCCESS);
    encryptor.sent = 0;  // EnableE2EE has tried the functions out
    Wait(1s);
    // Shows that nothing else feeds the encryptor, so later counts can be put down to the share.
    EXPECT_EQ(encryptor.sent, 0) << "the camera is closed";
    for (const auto& [begin, end] : {std::pair(&StartScreen, &qvo_conf_data_stop_share),
                                     std::pair(&StartBoard, &qvo_conf_data_stop_whiteboard)}) {
        EXPECT_EQ(begin(), 0);
        Wait(1s);
        // Counting restarts once the share has settled, so a positive count shows that frames keep
        // passing through the encryptor. The reset after the stop likewise leaves out frames that
        // were still under way.
        encryptor.sent = 0;
        Wait(1s);
        EXPECT_GT(encryptor.sent, 0);
        end();
        Wait(1s);
        encryptor.sent = 0;
        Wait(1s);
        EXPECT_EQ(encryptor.sent, 0);
    }
}

/// The RTC engine encrypts nothing. So the call fails, and the application does not rely on it.
TEST_F(ShareEncryption, CannotBeEnabledOnTheRtcEngine) {
    Enter({.engine = sim::MediaEngine::Rtc});
    StartScreen();
    Wait(1s);
    EXPECT_NE(Devices().EnableE2EE(1), SDKERR_SUCCESS);
    // Unlike a successful call, the failed one must not stop the share that is running.
    EXPECT_THAT(Wait(1s), IsEmpty());
    EXPECT_TRUE(IsSeenSharing());
}

}  // namespace
