// Notices that the servers send by themselves, during a meeting and outside. The application, the client's
// login, the media engine or the telemetry hears of each.

#include "sim/notices.h"

#include "join/joining_user.h"
#include "login/client_login.h"
#include "msgcenter/MsgCenter.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "sim/telemetry.h"
#include "support/engines.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

// Lets the simulated servers send one notice after another and checks that each has its effect at
// the right receiver. The fixture turns whatever happens into lines of text: reports to the
// application, numbered notifications, login events, calls of lower libraries and usage events. A
// test passes an action to After and looks for an expected text among the lines it caused. Notices
// of a conference need the user to have joined first, while those of the account arrive without a
// meeting. Some tests hold notices back by breaking the signalling connection and see the effect
// when it heals.
template <class Record, size_t size>
Record With(char (Record::*field)[size], std::string_view text) {
    // The record starts zeroed and at most size - 1 characters are copied, so the text stays
    // terminated. A field of 8 bytes would keep "questio" of "question".
    Record record{};
    text.copy(record.*field, size - 1);
    return record;
}

class Notices : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // Both callbacks are lambdas without captures, so they have no fixture at hand and write
    // through the static Note.
    Notices() : JoiningUser(true) {
        MsgCenter::GetInstance().SetSipCallback(
            [](unsigned int event, int value, int secondValue, void*, int) {
                // The helper `login` in OfTheAccountReachTheLogin builds the same form, event and
                // two values separated by spaces. Change both together.
                Note("login " + std::to_string(event) + ' ' + std::to_string(value) + ' ' +
                     std::to_string(secondValue));
            });
        qvo_set_uinotify_callback([](unsigned int id, int result, unsigned int, const void*, unsigned int) {
            // Id first, then result: "notice 15 7" is notification 15 with result 7.
            Note("notice " + std::to_string(id) + ' ' + std::to_string(result));
        });
    }
    // The library would otherwise go on calling these callbacks after the test that set them.
    ~Notices() override {
        qvo_set_uinotify_callback(nullptr);
        MsgCenter::GetInstance().SetSipCallback(nullptr);
    }

    /// All effects of `action`: reports and numbered notifications to the application, events for the login,
    /// calls of the lower libraries, and usage events.
    template <class F>
    std::vector<std::string> After(F action) {
        // Throws away what happened before, so that the result holds only what follows from the
        // action.
        Everything();
        action();
        return Everything();
    }

    // Tests join by the id "100", which also appears in the name of the language room,
    // "room-100-2".
    sim::Conference conf = world.AddConference(
        {.id = "100", .engine = GetParam(), .interpretation = {"German"}, .hasSecondNetwork = true});
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});

private:
    // Callbacks may come from a thread of the library while the test reads the list, hence the
    // lock.
    static void Note(std::string text) {
        std::lock_guard lock(s_mutex);
        s_noted.push_back(std::move(text));
    }
    // Waits until the library has finished its work, then empties every source. Lines are grouped
    // by source and not by time, so a test can look for a line but cannot conclude an order
    // between sources.
    std::vector<std::string> Everything() {
        sim::Settle();
        std::vector<std::string> all = application.Heard();
        for (const sim::Call& call : world.Calls()) {
            // Arguments follow the name, as in "call setInterpreterWorking room-100-2 1".
            std::string& text = all.emplace_back("call " + call.operation);
            for (const std::string& arg : call.args) text += ' ' + arg;
        }
        for (const sim::UserTrack& track : sim::UserTracks())
            all.push_back("track " + track.eventName + ' ' + track.args);
        world.ClearCalls();
        sim::ClearTelemetry();
        // Taken only now, because Note needs the same mutex: a callback during Settle would have
        // to wait for it.
        std::lock_guard lock(s_mutex);
        std::ranges::move(std::exchange(s_noted, {}), std::back_inserter(all));
        return all;
    }

    static inline std::mutex s_mutex;
    static inline std::vector<std::string> s_noted;
};
ON_EACH_ENGINE(Notices);

// A class of its own, so that its tests can be instantiated for the Nmx engine alone.
class NmxNotices : public Notices {};
ON_NMX(NmxNotices);

TEST_P(Notices, OfAConferenceReachTheirReceivers) {
    const auto image = With(&tagCONFCTRL_S_IMAGE_AUDIT_RESULT::fileId, "image");
    const auto device = With(&tagCONFCTRL_S_REPORT_DEVICE_NOTIFY::report_uuid, "question");
    const auto prompt = With(&tagCONFCTRL_S_IVR_PLAY_INFO::ivrId, "3600001");
    const bool isNmx = GetParam() == sim::MediaEngine::Nmx;
    // Names a call to look for only with the Nmx engine. With RTC, the case asks for no particular
    // one.
    const auto onNmx = [=](const char* text) { return isNmx ? text : ""; };
    // All cases run in one meeting and in this order, so what a case sets remains for those after
    // it. The lost heartbeat comes last because it starts a reconnection.
    const struct {
        std::function<void()> action;
        std::string expected;
    } kCases[] = {
        {[&] { sim::Announce(anna, "Coffee"); }, "OnChatMessageRefreshNotify"},
        {[&] {
             // Recording is switched on first, so that there is one that can fail.
             conf.Set(&tagCONFCTRL_S_CONF_STATUS::cloudRecordState, 1);
             sim::FailRecording(conf, 5);
         },
         "OnConfCloudRecordErrorNotify 5"},
        {[&] {
             // The notification is looked for while the application does not listen to this
             // interface. Settle must come before Listen, or the listener could be back before the
             // notice is handled.
             application.Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
             sim::Notify<CONFCTRL_E_EVT_CALL_ATTENDEE_RESULT>(conf, anna.Id(), 7);
             sim::Settle();
             application.Listen<QVOSDK::IQvoConfMgrNotifyCallback>();
         },
         "notice 15 7"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_WAITING_STATE_RESET_IND>(conf, anna.Id(), 7); },
         "OnAllowWaitingAttendeeEnterNotify 7"},
        {[&] {
             sim::Notify<CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_DYNAMIC_INF>(
                 conf, tagCONFCTRL_S_WAITING_ROOM_DYNAMIC_INFO{});
         },
         "OnWaitingRoomDynamicInfoNotify"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY>(conf, prompt); }, "3600001"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_RE_QUERY_CHAT_MESSAGE_NOTIFY>(conf); },
         "OnReQueryChatMessageNotify"},
        {[&] { sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_QUERY_CHAT_MESSAGE_RESULT, conf.User().Handle()); },
         "OnQueryChatMessageResult 0  {}"},  // there are no messages
        {[&] { sim::Notify<CONFCTRL_E_EVT_IMAGE_AUDIT_RESULT_NOTIFY>(conf, image); }, "OnAuditTaskNotify"},
        {[&] {
             // The count in the list must agree with the number of items requested here.
             auto* item = sim::NewInner<tagCONFCTRL_S_APP_NOTIFY_ITEM>(1);
             sim::Notify<CONFCTRL_E_EVT_APP_NOTIFY>(conf, tagCONFCTRL_S_APP_NOTIFY_LIST{1, item});
         },
         "OnAppNotify [1]"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_APPLICATIONS_NOTIFY>(conf, "{}"); }, "OnApplicationNotify {}"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY>(conf, 0); },
         onNmx("call switchMediaNet")},
        {[&] { sim::Notify<CONFCTRL_E_EVT_VIDEO_MAX_RECV_BANDWIDTH_NOTIFY>(conf, 512); },
         "adjustAppVideoMaxRecvBw"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_DATA_MAX_RECV_BANDWIDTH_NOTIFY>(conf, 512); },
         "adjustAppDataMaxRecvBw"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_CLEAR_AND_SMOOTH_CHANGE_NOTIFY>(conf, 1); },
         "OnShareClearAndSmoothModeChangeNotify 1"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_OPERATE_NETWORK_ERROR_NOTIFY>(conf, 7); },
         "OnOperateNetworkErrNotify 7"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_REPORT_DEVICE_IND>(conf, device); },
         "call set_terminal_device_param"},
        {[&] {
             auto* item = sim::NewInner<tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM>(1);
             sim::Notify<CONFCTRL_E_EVT_VIRTUAL_HUMAN_DRIVE_INFO>(
                 conf, tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST{1, item}, 1);
         },
         "OnVirtualHumanDriveInfoNotify [1]"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_SET_EXTEND_FIELD_RESULT>(conf, 7); }, "set_extend_field_result"},
        {[&] {
             // With the support withdrawn, the refusal arrives as a report with an error code,
             // which is why the return value of the request is not examined.
             conf.Set(&tagCONFCTRL_S_CONF_STATUS::supportLocalRecord, 0);
             qvo_conf_request_local_record_permission();
         },
         "OnRequestLocalRecordPermissionResult 111070012"},
        {[&] {
             conf.Set(&tagCONFCTRL_S_CONF_STATUS::isSupportAiRecord, 0);
             qvo_conf_request_start_cloud_record();
         },
         "OnRequestStartCloudRecordResult 111070012"},
        {[&] { conf.Set(&tagCONFCTRL_S_CONF_STATUS::commercialStatus, 0); }, "OnCommercialStatusChanged 0"},
        {[&] { sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(conf); }, "OnStartReconnect"},
    };
    EXPECT_FALSE(sim::Notify<CONFCTRL_E_EVT_HEART_HANGUP>(conf)) << "the user has not joined yet";
    // The table can be built before this, because its actions look up the user only when the loop
    // runs them.
    Join("100");
    for (const auto& [action, expected] : kCases) {
        // One matching line is enough; other effects of the same notice do not matter.
        EXPECT_THAT(After(action), Contains(HasSubstr(expected)));
    }
}

TEST_P(Notices, OfTheAccountReachTheLogin) {
    const auto notice = With(&tagCONFCTRL_S_CONF_NOTICE::taskUuid, "task");
    const auto missed = With(&tagCONFCTRL_S_PSTN_MISS_CALL_INFO::callerName, "Berta");
    // Values left out count as 0, so a notice with the single value 3 is expected as the event
    // followed by "3 0".
    const auto login = [](LogicEvent event, int value = 0, int secondValue = 0) {
        return "login " + std::to_string(event) + ' ' + std::to_string(value) + ' ' +
               std::to_string(secondValue);
    };
    using sim::NotifyAccount;
    // Where a notice carries a record, the login gets the numbers behind it: (notice, 0, 4)
    // arrives as the values 0 and 4.
    const struct {
        std::function<void()> action;
        std::string expected;
    } kCases[] = {
        {[&] { NotifyAccount<CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT>(notice, 0, 4); },
         login(LOGIC_EVENT_PUSHED_MSG, 0, 4)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT>(5, 1); },
         login(LOGIC_EVENT_PUSHED_MSG, 5, 1)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_SHARE_VMR_EVENT>(3); }, login(LOGIC_EVENT_SHARE_VMR, 3)},
        {[] {
             NotifyAccount<CONFCTRL_E_EVT_SCAN_JOIN_CONF_BY_PROXY_RESULT>(
                 tagCONFCTRL_S_SCAN_JOIN_CONF_RESULT{});
         },
         "OnScanJoinConfNotify"},
        {[&] { NotifyAccount<CONFCTRL_E_EVT_UPLOAD_PSTN_MISS_CALL_INFO_RESULT>(missed, 7); }, "pstn_miss"},
        {[] { NotifyAccount<CONFCTRL_E_EVT_PUSH_USER_MSG_INVITATION_SETTING>(1, 2); },
         login(LOGIC_EVENT_INVITATION_SETTING, 1, 2)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_PUSH_USER_MSG_CORP_PARA_CHANGE>(1, 2); },
         login(LOGIC_EVENT_CORP_PARAM_CHANGED, 1, 2)},
        {[] {
             NotifyAccount<CONFCTRL_E_EVT_PUSH_CORP_PARA_REAL_TIME_NOTIFY>(tagCONFCTRL_S_CORP_PARA_NOTIFY{},
                                                                           1, 2);
         },
         login(LOGIC_EVENT_CORP_REAL_TIME_PARAM, 1, 2)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_PUSH_USER_MSG_SERVER_DOMAIN_STRATEGY_CHANGE>(1, 2); },
         login(LOGIC_EVENT_SERVER_DOMAIN_CHANGED, 1, 2)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_CORP_EVENT_UPDATE_CORP_TYPE>(3); },
         login(LOGIC_EVENT_CORP_TYPE_CHANGED, 3)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE>(); },
         login(LOGIC_EVENT_SWITCH_TEMPLATE)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_SWITCH_DEPLOY_MODE_NOTIFY>(1, 2); },
         login(LOGIC_EVENT_DEPLOY_MODE)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT>(7, 1); },
         login(LOGIC_EVENT_WEBSOCKET_FAILED, 7, 1)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN>(5); },
         login(LOGIC_EVENT_REFRESH_TOKEN, 5)},
        {[] { NotifyAccount<CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_USERDATA>(5); },
         login(LOGIC_EVENT_REFRESH_USER_DATA, 5)},
    };
    for (const auto& [action, expected] : kCases) {
        // The notice is sent during the break, so it must show no effect yet. Healing alone then
        // has to deliver it, which proves that it was kept and not lost. Each round ends with a
        // working connection, ready for the next.
        world.BreakSignalling();
        EXPECT_THAT(After(action), testing::Not(Contains(HasSubstr(expected))));
        EXPECT_THAT(After([&] { world.HealSignalling(); }), Contains(HasSubstr(expected)));
    }
}

TEST_P(Notices, OfCallsAreReported) {
    EXPECT_THAT(After([&] { sim::TellMissedCall(conf, "Berta"); }),
                Contains(HasSubstr("OnP2PConfRecordNotify")));
    // This call has to come before GiveUpCalling, which ends it and so causes the report of an
    // ended conference.
    EXPECT_THAT(After([&] { conf.CallUser("Berta"); }), Contains(HasSubstr("OnConfIncommingNotify")));
    EXPECT_THAT(After([&] { sim::GiveUpCalling(conf); }), Contains(HasSubstr("OnConfEndedNotify")));
    // Once the client is logged in, the invitation alone brings the user into the conference; this
    // test never calls Join.
    ClientLogin login({.mediaEngine = static_cast<uint32_t>(GetParam())});
    login.LogIn();
    sim::Settle();
    EXPECT_THAT(After([&] { sim::InviteUser(conf, "Berta"); }), Contains(HasSubstr("OnJoinConfSuccess")));
    EXPECT_TRUE(conf.User().IsPresent());
}

TEST_P(Notices, OfTheManagementServerChangeItsState) {
    Join("100");
    sim::Settle();
    EXPECT_EQ(SdkPrivateCallConfManager::GetConfMngIsOk(), 1u);
    // The notice has the opposite sense of the library's state: 1 must turn GetConfMngIsOk to 0,
    // and 0 must turn it back to 1.
    for (const uint32_t isAway : {1, 0}) {
        sim::Notify<CONFCTRL_E_EVT_CONF_MNG_STATE_NOTIFY>(conf, isAway);
        sim::Settle();
        EXPECT_EQ(SdkPrivateCallConfManager::GetConfMngIsOk(), !isAway);
    }
}

/// The user ends Anna's call before the library has heard that the conference has ended.
TEST_P(Notices, HangingUpSucceedsAfterTheConferenceHasEnded) {
    Join("100");
    sim::Settle();
    // Looked up while the conference still runs and Anna is among its participants.
    const uint32_t annaId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    anna.MakeHost(conf.User());
    // The break keeps the end of the conference from the library, so the request below is made in
    // good faith and accepted. Its result can come only after healing, and must be 0 although the
    // conference is gone.
    world.BreakSignalling();
    sim::Settle();
    conf.End();
    EXPECT_EQ(qvo_conf_hangup_attendee(annaId), SDKERR_SUCCESS);
    EXPECT_THAT(After([&] { world.HealSignalling(); }), Contains(HasSubstr("OnHangupAttendeeResult 0")));
}

TEST_P(Notices, BrokenConnectionEndsTheWaitForTheHost) {
    // Nobody joins this conference as host, so the user is still waiting when the notice arrives.
    sim::Conference early = world.AddConference({.id = "200", .engine = GetParam(), .waitsForHost = true});
    Join("200");
    // The application gets the code 414100063 and not the 7 of the notice.
    EXPECT_THAT(After([&] { sim::Notify<CONFCTRL_E_EVT_CONFJOIN_WEBSOCKET_FAILED>(early, 7); }),
                Contains(HasSubstr("OnConfEndedNotify 414100063")));
}

/// The RTC engine has no media rooms for languages.
TEST_P(NmxNotices, OfInterpretersReachTheMediaEngine) {
    Join("100");
    sim::Interpret(conf, "German");
    const auto listen = [] {
        // Channel 2 reappears as the end of the room's name, "room-100-2".
        tagQvoLanguageChannelParam german{.listenChannel = 2};
        qvo_conf_set_language_channel(&german);
    };
    EXPECT_THAT(After(listen), Contains("call setInterpreterWorking room-100-2 1"));
    // The user changes nothing here; the end of the interpretation alone must switch the room off.
    // Without HasSubstr, the whole line has to match, including the final 0.
    EXPECT_THAT(After([&] { sim::Interpret(conf, "German", false); }),
                Contains("call setInterpreterWorking room-100-2 0"));
}

}  // namespace
