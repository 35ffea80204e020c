// Each request of the application reaches the servers with the right values.

#include <algorithm>
#include <cstring>
#include <functional>
#include <set>

#include "confctrl/CallConfController.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "oko_confctrl/events.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;

// Requests are listed in tables that pair a call of the library with the text the simulated
// servers should receive. One test compares that text in full; LateAnswers uses only its first
// word, to delay the answers and see in which conference they are reported. So a row's text must
// begin with the operation's name, followed by a space or nothing. Further tests cover requests
// that are refused, invalid, or made during a break of the connection.
struct Row {
    const char* sent;  ///< the operation and its arguments
    std::function<int()> ask;
};

qvoconflogic::IConfCtrl& Control() {
    return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
}

// The requests in kRows capture nothing and read this when they are called, so LetAnnaJoin() has
// to run first. Each new conference gets a new Anna, whose id overwrites the last one.
uint32_t annasId = 0;  ///< the userId of the only other participant

// p100001 is the user, whom the handup row names by user id 0, and p100002 is Anna; this holds
// because the user joins first. LateAnswers joins several conferences, but does not compare the
// ids. A text without arguments, such as mute_conf, checks only that the operation was sent once.
const Row kRows[] = {
    {"lockconf 1", [] { return qvo_conf_lock_conf(1); }},
    {"lock_share 1 0 1", [] { return qvo_conf_lock_share(1, 0, 1); }},
    {"mute_conf", [] { return qvo_conf_mute_all(1, 0); }},
    {"mute_conf", [] { return qvo_conf_mute_all(0, 1); }},
    {"modify_ummute 1", [] { return qvo_conf_set_allow_attendee_unmute(1); }},
    {"allow_attendee_open_camera 1", [] { return qvo_conf_allow_attendee_open_camera(1); }},
    {"allow_attendee_rename 1", [] { return qvo_conf_allow_attendee_rename(1); }},
    {"open_waiting_room 1", [] { return qvo_conf_open_waiting_room(1); }},
    {"allow_audience_join 1", [] { return qvo_conf_allow_audience_join(1); }},
    {"set_camera_permission 2", [] { return qvo_conf_set_camera_permission(2); }},
    {"set_chat_permission 2", [] { return qvo_conf_set_chat_permission(QvoChatPermission(2)); }},
    {"set_call_in_restriction 2",
     [] { return qvo_conf_set_call_in_restriction(tagQvoCallInRestrictionType(2)); }},
    {"modify_interrupt_share_permission 1",
     [] { return qvo_conf_modify_interrupt_share_permission(tagQvoInterruptSharePermission(1)); }},
    {"rtc_record_broadcast 0 0 1", [] { return qvo_conf_cloud_record(QVO_CLOUD_RECORD_STOP, 1); }},
    {"nmx_live 1", [] { return qvo_conf_cloud_live(tagQvoCloudLiveType(1)); }},
    {"set_ai_conf_record 1", [] { return qvo_conf_ai_conf_record(1); }},
    {"set_ai_conf_record 0", [] { return qvo_conf_ai_conf_record(0); }},
    {"request_start_cloud_record", [] { return qvo_conf_request_start_cloud_record(); }},
    {"request_local_record_permission", [] { return qvo_conf_request_local_record_permission(); }},
    {"set_client_record_mode 2", [] { return qvo_conf_local_record_set_mode(tagQvoClientRecordMode(2)); }},
    {"open_subtitle 1", [] { return qvo_conf_open_subtitle(1); }},
    {"set_asr_language 1", [] { return qvo_conf_set_asr_language(tagQvoConfSupportLanguageType(1)); }},
    {"interpreter_confirm 1", [] { return qvo_conf_interpreter_confirm(1); }},
    {"rename_site", [] { return qvo_conf_attendee_change_name("Olga", QVO_RENAME_IN_WAITING_ROOM); }},
    {"handup 1 p100001", [] { return qvo_conf_attendee_handsup(0, 1); }},
    {"set_conf_permission_mode",
     [] {
         return qvo_conf_permission_set_mode({{QVO_PERMISSION_LOCAL_RECORD, 2}});
     }},
    {"answer_share 0 3", [] { return qvo_answer_share(0, 3); }},
    {"pause_conf 1", [] { return qvo_conf_pause_conf(1); }},
    {"set_multi_share_type 1", [] { return Control().SetMultiShareType(QVOSDK::tagMultiShareType(1)); }},
    {"set_auto_mute 2 1", [] { return Control().SetAutoMute(QVOSDK::TERMINAL_TYPE_2, 1); }},
    {"speaking_status 1", [] { return Control().SetSpeakingState(QVOSDK::tagSpeakingStatus(1)); }},
    {"show_digital_man 1", [] { return Control().SetShowDigitalMan(QVOSDK::tagDigitalManState(1)); }},
    {"set_forbidden_screen_shots_enable 2",
     [] { return Control().SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType(2)); }},
    {"set_water_mark_enable 2",
     [] { return Control().SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType(2)); }},
    {"set_data_guard_audio_enable 1", [] { return Control().SetDataGuardAudioEnable(1); }},
    {"set_data_guard_video_enable 1", [] { return Control().SetDataGuardVideoEnable(1); }},
    {"set_custom_info note", [] { return Control().SetCustomInfo("note"); }},
    {"invite_intelligent_assistant", [] { return Control().InviteIntelligentAssistant(); }},
    {"operate_intelligent_assistant 1",
     [] { return Control().OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation(1)); }},
    {"set_qa_mode 1", [] { return Control().SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode(1)); }},
    {"request_invite_intelligent_assistant", [] { return Control().RequestInviteIntelligentAssistant(); }},
    {"set_audio_record_state 1",
     [] { return Control().SetAudioRecordState(QVOSDK::tagAudioRecordState(1)); }},
    {"report_telcall_state 1", [] { return Control().SetTelCallStatus(QVOSDK::TEL_CALL_ACTIVE); }},
    {"request_permission 1", [] { return Control().RequestPermission(QVOSDK::tagPermissionPoint(1)); }},
    {"broadcast_multi_picture 1 3",
     [] {
         QVOSDK::tagBroadcastMultiPictureInfo info{1, 3};
         return Control().BroadcastMultiPicture(&info);
     }},
    {"subscribe_conf_notifys 6 1", [] { return Control().SubscribeConfNotifys(6, 1); }},
    {"chairman_rename p100002 Anne 0",
     [] { return qvo_conf_chairman_rename(annasId, "Anne", tagQvoRenameType(0)); }},
    {"invite_open_camera p100002 1", [] { return qvo_conf_invite_open_camera(annasId, 1); }},
    {"refuse_open_camera p100002", [] { return qvo_conf_refuse_open_camera(annasId); }},
    {"refuse_open_mic p100002", [] { return qvo_conf_refuse_open_mic(annasId); }},
    {"remove_waiting_attendee 1", [] { return qvo_conf_remove_waiting_attendee(0, 1); }},
    {"grant_attendee_permission p100002 1",
     [] { return qvo_conf_grant_attendee_permission(annasId, {QVO_PERMISSION_LOCAL_RECORD}, 1); }},
    {"answer_permission_request",
     [] {
         QVOSDK::tagPermissionAnswerParam answer{annasId, QVOSDK::tagPermissionPoint(1), 1};
         return Control().AnswerPermissionRequest(&answer);
     }},
    {"call_secondary_dialing p100002 1",
     [] {
         // The request names Anna by the library's userId, but the servers must get her
         // participant id, p100002.
         QVOSDK::tagSecondaryDialingInfo key{annasId, 1};
         return Control().CallSecondaryDialing(&key);
     }},
    {"set_conf_record_picture_layout",
     [] {
         QVOSDK::tagPictureLayoutConfig layout{1, 1, 1};
         return Control().SetConfRecordPictureLayoutConfig(&layout);
     }},
    {"switch_projection_to_conf", [] { return Control().SwitchProjectionToConf(); }},
    {"create_breakout_conf",
     [] {
         const QVOSDK::tagCreateBreakoutConfParam breakoutConfs{1, 0, "Group"};
         return Control().CreateBreakoutConf(&breakoutConfs);
     }},
    {"set_bc_pure_setting_info",
     [] {
         const QVOSDK::tagBreakoutConfBasicSetting setting{.allowReturn = 1, .byeText = {}};
         return Control().SetBreakoutConfBasicSetting(&setting);
     }},
    {"adjust_BC_attendees",
     [] {
         // An empty list is a valid request too: it must be accepted and sent.
         const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList nobody{};
         return Control().MoveAttendeeBeforeBreakoutConf(&nobody);
     }},
    {"add_breakout_subconf",
     [] {
         const QVOSDK::tagAddBreakoutSubConfParam breakoutConf{"New"};
         return Control().AddBreakoutSubConf(&breakoutConf);
     }},
    {"modify_breakout_subconf",
     [] {
         const QVOSDK::tagModifyBreakoutSubConfParam breakoutConf{"1", "First"};
         return Control().ModifyBreakoutSubConf(&breakoutConf);
     }},
    {"delete_breakout_subconf",
     [] {
         const QVOSDK::tagDeleteBreakoutSubConfParam breakoutConf{"1"};
         return Control().DeleteBreakoutSubConf(&breakoutConf);
     }},
};

// Settle() has to come before the lookup, as the library can give Anna a userId only after it has
// handled her arrival. The lookup itself runs on the logic thread.
void LetAnnaJoin(sim::Conference& conf) {
    const sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    annasId =
        RunOnLogic("test", [&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
}

/// The operation and its arguments, without the handle.
std::string Text(const sim::Call& call) {
    std::string text = call.operation;
    // Argument 0 is the handle, which the rows leave out. For handup, a handle, 1 and p100001 give
    // "handup 1 p100001"; a call without arguments gives only its name.
    for (size_t i = 1; i < call.args.size(); ++i) text += ' ' + call.args[i];
    return text;
}

TEST_F(JoiningUser, RequestsReachTheServersWithTheirArguments) {
    sim::Conference conf = world.AddConference({.id = "1", .hostPassword = "h"});
    // The host's password makes the user the host, so that a host's requests are accepted as well.
    ASSERT_EQ(Join("1", "h"), SDKERR_SUCCESS);
    Outcomes();
    LetAnnaJoin(conf);
    for (const Row& row : kRows) {
        // Lets the previous request finish before the calls are cleared. Otherwise a late call of
        // that row could be counted for this one, for example in the two mute_conf rows that
        // follow each other.
        Outcomes();
        world.ClearCalls();
        EXPECT_EQ(row.ask(), SDKERR_SUCCESS) << row.sent;
        std::vector<std::string> sent;
        for (const sim::Call& call : world.Calls()) sent.push_back(Text(call));
        // Other calls may come with it: a phone call also mutes the microphone, for example.
        EXPECT_EQ(std::count(sent.begin(), sent.end(), row.sent), 1) << row.sent;
    }
}

// A request is sent in one conference, and its answer is held back for some seconds of simulated
// time or lost. The user then moves on, and the tests watch which results the application still
// hears.
class LateAnswers : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    LateAnswers() : JoiningUser(true) {}

    /// Joins a conference as its host and sends every request. The answers come after 10 seconds. If nothing
    /// can be recorded, other events answer the requests to record.
    void AskEverything(bool canRecord) {
        // The user is still in this conference when the function returns, so the caller has to
        // leave before the next join. A failed ASSERT_EQ here leaves only this function, and the
        // test goes on.
        sim::Conference conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::supportLocalRecord, canRecord);
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isSupportAiRecord, canRecord);
        ASSERT_EQ(Join(conf.Id(), "h"), SDKERR_SUCCESS);
        Outcomes();
        LetAnnaJoin(conf);
        for (const Row& row : kRows) {
            // The delay below holds for the next call of the operation. Settling first makes sure
            // that the previous row has used up its own delay, which matters where one operation
            // has two rows in succession, such as set_ai_conf_record 1 and 0.
            sim::Settle();
            // strcspn() gives the length up to the first space: 10 for "lock_share 1 0 1", hence
            // "lock_share". Without a space it is the length of the whole text.
            world.DelayNext(std::string(row.sent, std::strcspn(row.sent, " ")), 10s);
            EXPECT_EQ(row.ask(), SDKERR_SUCCESS) << row.sent;
        }
        sim::Settle();
    }
    // Collects the results that arrive in the next 10 seconds, the delay that AskEverything()
    // gives the answers. The set holds each name once, so two answers to one operation count as
    // one.
    std::set<std::string> ResultsToCome() {
        // Earlier reports are thrown away, so that only what comes after this moment is counted.
        application.Heard();
        sim::Clock::Advance(10s);
        sim::Settle();
        std::set<std::string> results;
        for (const std::string& report : application.Heard()) {
            const std::string name = report.substr(0, report.find(' '));
            if (name.ends_with("Result")) results.insert(name);
        }
        return results;
    }
};

/// The servers answer when the user is in the next conference. The application would show that one as
/// recorded, live or paused.
TEST_P(LateAnswers, AreNotReportedInTheNextConference) {
    // Proves first that the held answers do lead to reports. Without this, the empty sets expected
    // below could also come from answers that never arrive.
    AskEverything(true);
    EXPECT_GT(ResultsToCome().size(), 50u) << "in the same conference, results are reported";
    // The flag serves twice. On the first pass nothing can be recorded and the next conference is
    // entered directly; on the second pass recording is possible and the user stays in the next
    // one's waiting room.
    for (const bool hasWaitingRoom : {false, true}) {
        qvo_conf_leave_conf();
        Outcomes();
        AskEverything(hasWaitingRoom);
        // The user leaves before the 10 seconds are over, so the answers become due in the next
        // conference.
        qvo_conf_leave_conf();
        Outcomes();
        const auto next = world.AddConference({.engine = GetParam(), .hasWaitingRoom = hasWaitingRoom});
        ASSERT_EQ(Join(next.Id()), SDKERR_SUCCESS);
        Outcomes();
        EXPECT_THAT(ResultsToCome(), testing::IsEmpty());
    }
}

/// The answer to the request in the earlier conference is late or lost.
TEST_P(LateAnswers, DoNotAnswerTheNextRequest) {
    for (const bool isLost : {false, true}) {
        const auto open = [&](uint32_t isOpen) {
            EXPECT_EQ(qvo_conf_open_waiting_room(isOpen), SDKERR_SUCCESS);
            sim::Settle();
            return application.Heard();
        };
        const auto join = [&] {
            const auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
            EXPECT_EQ(Join(conf.Id(), "h"), SDKERR_SUCCESS);
            Outcomes();
        };
        join();
        isLost ? world.LoseNext("open_waiting_room") : world.DelayNext("open_waiting_room", 10s);
        open(1);
        qvo_conf_leave_conf();
        Outcomes();
        join();
        // The last number of the report repeats the requested value. The earlier conference asked
        // for 1, so a 0 here shows that the answer belongs to this request.
        EXPECT_THAT(open(0), testing::Contains("OnOpenWaitingRoomResult 0  0"));
        // On the first pass the delayed answer arrives during these 10 seconds and must be
        // swallowed.
        EXPECT_THAT(ResultsToCome(), testing::IsEmpty());
        // One more request must still be answered. The library may not go on waiting to skip an
        // earlier answer, above all when that answer was lost.
        EXPECT_THAT(open(1), testing::Contains("OnOpenWaitingRoomResult 0  1"));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The answer to the request in the earlier conference comes first, and the next request is refused.
TEST_P(LateAnswers, HideNoRefusal) {
    const auto join = [&] {
        const auto conf = world.AddConference({.hostPassword = "h", .engine = GetParam()});
        EXPECT_EQ(Join(conf.Id(), "h"), SDKERR_SUCCESS);
        Outcomes();
    };
    join();
    // The order in time matters. This answer is due after 8 seconds; meanwhile the second request
    // is held up by the broken connection. The late answer falls due first, and the refusal comes
    // only when the connection is healed.
    world.DelayNext("open_waiting_room", 8s);
    EXPECT_EQ(qvo_conf_open_waiting_room(1), SDKERR_SUCCESS);
    sim::Settle();
    qvo_conf_leave_conf();
    Outcomes();
    join();
    application.Heard();
    world.FailNext("open_waiting_room", 111070012);
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_open_waiting_room(1), SDKERR_SUCCESS);
    sim::Settle();
    sim::Clock::Advance(8s);
    sim::Settle();
    world.HealSignalling();
    sim::Settle();
    EXPECT_THAT(application.Heard(),
                testing::Contains(testing::StartsWith("OnOpenWaitingRoomResult 111070012")));
}

// The empty first argument leaves the tests without a prefix. They run once for each engine, which
// GetParam() hands to the conferences they add.
INSTANTIATE_TEST_SUITE_P(, LateAnswers, testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc));

/// The answers to these requests are handled only inside a conference, so a waiting user cannot make them.
TEST_F(JoiningUser, WaitingUserCannotMakeSomeRequests) {
    // The first pass puts the user into a waiting room, the second lets the user wait for the
    // host; both kinds of waiting have to be covered.
    for (const bool waitsForHost : {false, true}) {
        const sim::Conference conf =
            world.AddConference({.hasWaitingRoom = !waitsForHost, .waitsForHost = waitsForHost});
        ASSERT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        Outcomes();
        const int results[] = {
            qvo_conf_local_record_set_mode(tagQvoClientRecordMode(2)),
            Control().SetMultiShareType(QVOSDK::tagMultiShareType(1)),
            qvo_conf_permission_set_mode({{QVO_PERMISSION_LOCAL_RECORD, 2}}),
            qvo_conf_grant_attendee_permission(1, {QVO_PERMISSION_LOCAL_RECORD}, 1),
        };
        EXPECT_THAT(results, testing::Each(SDKERR_CONF_NOT_EXIST));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// No event reports this refusal, so the function's result has to.
TEST_F(JoiningUser, RefusalOfASubtitleLanguageIsReported) {
    world.AddConference({.id = "1"});
    ASSERT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    const auto ask = [] { return Control().SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_ENGLISH); };
    // RefuseNext() makes the call itself fail, whereas FailNext() lets it through and puts the
    // error into the answer. It holds for one call, so the second ask() must succeed.
    world.RefuseNext("subscribe_subtitle_lang", 5);
    EXPECT_NE(ask(), SDKERR_SUCCESS);
    EXPECT_EQ(ask(), SDKERR_SUCCESS);
}

/// The servers do not answer these requests, and those made in a long break are lost. The library must send
/// the latest choice after the break, also if it is the default.
TEST_F(JoiningUser, LatestChoiceInALongBreakReachesTheServers) {
    const sim::Conference conf = world.AddConference({.id = "1"});
    ASSERT_EQ(Join("1"), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    EXPECT_EQ(Control().SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_ENGLISH), SDKERR_SUCCESS);
    EXPECT_EQ(Control().SetShowDigitalMan(QVOSDK::tagDigitalManState(1)), SDKERR_SUCCESS);
    // The choices must have arrived before the break. Only then does the 0 at the end show a
    // change; otherwise it might be the value that was there from the start.
    OutcomesAfter(std::chrono::seconds(5));
    EXPECT_EQ(conf.User().Record().showDigitalMan, 1);
    world.BreakSignalling();
    EXPECT_EQ(Control().SubscribeSubtitleLang(QVOSDK::TARGET_LANGUAGE_DEFAULT), SDKERR_SUCCESS);
    EXPECT_EQ(Control().SetShowDigitalMan(QVOSDK::tagDigitalManState(0)), SDKERR_SUCCESS);
    OutcomesAfter(std::chrono::seconds(30));
    // Calls are counted from the healing on. Exactly one is expected: the latest language has to
    // be sent anew, but not twice.
    world.ClearCalls();
    world.HealSignalling();
    OutcomesAfter(std::chrono::seconds(20));
    EXPECT_EQ(world.Calls("subscribe_subtitle_lang").size(), 1u);
    EXPECT_EQ(conf.User().Record().showDigitalMan, 0);
}

// ---- About another participant ----

struct ParticipantRow {
    // Every text needs a *: the test replaces it without a check, and replace() throws if find()
    // has found none. The # is optional.
    const char* sent;  ///< with * for the participant's id, and # for the number
    std::function<int(uint32_t userId)> ask;
};

// Keep transfer_chairman last: it hands the host's role to Anna, and the rows before it are
// requested by the user as host.
const ParticipantRow kParticipantRows[] = {
    {"mute_attendee * 1", [](uint32_t id) { return qvo_conf_mute_attendee(id, 1); }},
    {"chairman_rename * New 0",
     [](uint32_t id) { return qvo_conf_chairman_rename(id, "New", QVO_RENAME_IN_CONF); }},
    {"handup 0 *", [](uint32_t id) { return qvo_conf_attendee_handsup(id, 0); }},
    {"invite_open_camera * 1", [](uint32_t id) { return qvo_conf_invite_open_camera(id, 1); }},
    {"refuse_open_camera *", [](uint32_t id) { return qvo_conf_refuse_open_camera(id); }},
    {"refuse_open_mic *", [](uint32_t id) { return qvo_conf_refuse_open_mic(id); }},
    {"broadcast_attendee * 1", [](uint32_t id) { return qvo_conf_broadcast_attendee(id, 1); }},
    {"broadcast_aux_pic * 1", [](uint32_t id) { return qvo_conf_broadcast_aux_pic(id, 1); }},
    {"set_cohost * 1", [](uint32_t id) { return qvo_conf_set_cohost_right(id, 1); }},
    {"allow_audience_speak * 1", [](uint32_t id) { return qvo_conf_allow_audience_speak(id, 1); }},
    {"grant_attendee_permission * 1",
     [](uint32_t id) { return qvo_conf_grant_attendee_permission(id, {QVO_PERMISSION_LOCAL_RECORD}, 1); }},
    {"allow_attendee_record * 0", [](uint32_t id) { return qvo_conf_local_record_grant_attendee(id, 0); }},
    {"invite_share 1 *", [](uint32_t id) { return qvo_invite_share(id, 1); }},
    {"roll_call_attendee *", [](uint32_t id) { return Control().RollCallAttendee(id); }},
    {"move_to_waiting_room *", [](uint32_t id) { return qvo_conf_move_to_waiting_room(id); }},
    {"hang_up_attendee *", [](uint32_t id) { return qvo_conf_hangup_attendee(id); }},
    {"remove_attendee # *", [](uint32_t id) { return qvo_conf_remove_attendee(id); }},
    {"transfer_chairman *", [](uint32_t id) { return qvo_conf_transfer_chairman_right(id); }},
};

TEST_F(JoiningUser, RequestsNameTheRightParticipant) {
    sim::Conference conf = world.AddConference({.id = "1", .hostPassword = "h"});
    ASSERT_EQ(Join("1", "h"), SDKERR_SUCCESS);
    Outcomes();
    for (const ParticipantRow& row : kParticipantRows) {
        // Each row gets a new Anna, since rows such as remove_attendee take theirs away. Those of
        // other rows stay in the conference under the same name, so an id of the wrong Anna would
        // be noticed.
        const sim::Participant anna = conf.Join("Anna");
        const ParticipantId pid = anna.Id();
        const std::string number = anna.Record().number;
        Outcomes();
        const uint32_t userId =
            OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(pid); });
        EXPECT_EQ(row.ask(userId), SDKERR_SUCCESS) << row.sent;
        std::string sent = row.sent;
        // With number 77 and id p100009, for example, "remove_attendee # *" becomes
        // "remove_attendee 77 p100009".
        if (const size_t at = sent.find('#'); at != sent.npos) sent.replace(at, 1, number);
        sent.replace(sent.find('*'), 1, pid);
        // Only the last call of this operation is compared, so calls of other operations that come
        // with it do not matter. If there was none, the word "nothing" is compared instead, and
        // the empty result is not read.
        const auto call = world.LastCall(sent.substr(0, sent.find(' ')));
        EXPECT_EQ(call ? Text(*call) : "nothing", sent);
    }
}

TEST_F(JoiningUser, PrivateMessageReachesOnlyItsReceiver) {
    sim::Conference conf = world.AddConference({.id = "1"});
    const sim::Participant anna = conf.Join("Anna");
    const sim::Participant ben = conf.Join("Ben");
    ASSERT_EQ(Join("1"), 0);
    Outcomes();
    tagChatReceiverInfo receiver{};
    CopyText(receiver.userUuid, ben.Record().userUuid);
    tagSendChatMessageInfo message{};
    CopyText(message.content, "hello");
    message.receiverSize = 1;
    // The message only points to the receiver, which therefore has to exist until
    // SendChatMessage() has returned.
    message.receivers = &receiver;
    EXPECT_EQ(Control().SendChatMessage(&message), SDKERR_SUCCESS);
    Outcomes();
    EXPECT_EQ(anna.Received(CONFCTRL_E_EVT_CONF_IM_NOTIFY), 0u);
    EXPECT_EQ(ben.Received(CONFCTRL_E_EVT_CONF_IM_NOTIFY), 1u);
}

TEST_F(JoiningUser, InvalidRequestsAreRefused) {
    sim::Conference conf = world.AddConference({.id = "1"});
    ASSERT_EQ(Join("1"), 0);
    const sim::Participant anna = conf.Join("Anna");
    Outcomes();
    const uint32_t userId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    const tagQvoRenameType unknown{2};
    EXPECT_EQ(qvo_conf_attendee_change_name("New", unknown), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_chairman_rename(userId, "New", unknown), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(Control().SetCustomInfo(std::string(2048, 'x').c_str()), SDKERR_INVALID_ARGUMENT);
    // The longest accepted text has 2047 characters, which take 2048 bytes with the final zero.
    // The two calls check both sides of this limit.
    EXPECT_EQ(Control().SetCustomInfo(std::string(2047, 'x').c_str()), SDKERR_SUCCESS);
}

/// The servers hear of the user's microphone only if it was switched.
TEST_F(JoiningUser, UserCanMuteOnlyInAConference) {
    CallConfController& controller = CallConfController::GetInstance();
    const auto mute = [&](uint32_t isMute) {
        return OnLogic([&] { return controller.MuteSelf(isMute, 1); });
    };
    // Not 0, so the check below shows that the function itself writes 0 when there is no call.
    uint32_t callId = 7;
    const auto findCall = [&] { return OnLogic([&] { return controller.GetCurCallId(&callId); }); };
    EXPECT_EQ(findCall(), SDKERR_NOT_IN_CALL_OR_CONF);
    EXPECT_EQ(callId, 0u);
    EXPECT_EQ(mute(1), SDKERR_NOT_IN_CALL_OR_CONF);

    world.AddConference({.id = "1"});
    ASSERT_EQ(Join("1"), 0);
    ASSERT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(findCall(), SDKERR_SUCCESS);
    // Forgets the join's own calls, so that LastCall() can find only what mute() sends.
    world.ClearCalls();
    OnLogic([] { DeviceManager::GetInstance().SetAudioState(AUDIO_STATE_DISCONNECTED); });
    // Without audio the microphone cannot be opened, and the servers must hear nothing of the
    // attempt. Muting has to work all the same.
    EXPECT_EQ(mute(0), static_cast<int>(SDKERR_AUDIO_DISCONNECTED));
    EXPECT_FALSE(world.LastCall("ind_dev_status"));
    EXPECT_EQ(mute(1), SDKERR_SUCCESS);
    ASSERT_TRUE(world.LastCall("ind_dev_status"));
    EXPECT_THAT(world.LastCall("ind_dev_status")->args, testing::ElementsAre(testing::_, "1", "1"));
}

}  // namespace
