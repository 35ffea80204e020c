// Every request that has an answer gets it once, whatever it is about.

#include <type_traits>

#include "sim/library_double.h"

namespace {

// clang-format off
#define ANSWERED_REQUESTS(X) \
    X(Apply_Refresh_Nmx) X(add_attendee) X(add_attendee_with_pwd) X(add_breakout_subconf) \
    X(adjust_BC_attendees) X(allow_attendee_open_camera) X(allow_attendee_record) \
    X(allow_attendee_rename) X(allow_audience_join) X(allow_audience_speak) \
    X(allow_waiting_attendee_enter) X(answer_help) X(answer_invite_intelligent_assistant_request) \
    X(answer_local_record_permission_request) X(answer_permission_request) X(answer_share) \
    X(answer_start_cloud_record_request) X(app_doc_delete_folder) X(app_doc_operate_right) \
    X(app_doc_query_file_list) X(ask_help) X(book_conf) X(book_cycle_conf) X(broadcast_attendee) \
    X(broadcast_aux_pic) X(call_secondary_dialing) X(cancel_cycle_conf) X(cancel_sub_cycle_conf) \
    X(chairman_rename) X(change_vmr_info) X(conf_mng_detect) X(conf_operate_timeout) \
    X(control_breakout_conf) X(create_breakout_conf) X(create_conf) X(create_conf_doc) \
    X(delete_breakout_subconf) X(delete_conf) X(detect_any_port) X(detect_net) X(detect_single_port) \
    X(end_conf) X(get_avatrix_tts_token) X(get_conf_authinfo) X(get_conf_info) X(get_data_conf_param) \
    X(get_link_conf_random) X(get_vmr_list) X(grant_attendee_permission) X(handup) X(hang_up_attendee) \
    X(interpreter_confirm) X(invite_intelligent_assistant) X(invite_open_camera) X(invite_share) \
    X(join_conf) X(leave_conf) X(link_join_auth_conf) X(loacl_projection) X(lock_share) X(lockconf) \
    X(modify_breakout_subconf) X(modify_conf) X(modify_cycle_conf) X(modify_interrupt_share_permission) \
    X(modify_sub_cycle_conf) X(modify_ummute) X(move_bc_attendee) X(move_to_waiting_room) \
    X(mute_attendee) X(mute_conf) X(nmx_live) X(open_subtitle) X(open_waiting_room) \
    X(operate_intelligent_assistant) X(participant_in_conf) X(pause_conf) X(pre_leaveconf) \
    X(query_basic_conf_info) X(query_chat_message) X(query_conf_info_for_join) \
    X(query_history_conf_attendee) X(query_history_conf_record_file) X(query_history_conflist) \
    X(query_user_token) X(query_vote_nonce) X(record_broadcast) X(refresh_rtc_signature) \
    X(refuse_open_camera) X(refuse_open_mic) X(release_chairman) X(remove_attendee) \
    X(remove_waiting_attendee) X(rename_site) X(report_join_lan_channel_notify) X(report_joinconf) \
    X(request_chairman) X(request_invite_intelligent_assistant) X(request_local_record_permission) \
    X(request_permission) X(request_start_cloud_record) X(retrieve_chairman) X(send_chat_message) \
    X(set_ai_conf_record) X(set_audience_video_layout) X(set_auto_mute) X(set_bc_pure_setting_info) \
    X(set_call_in_restriction) X(set_camera_permission) X(set_chat_permission) X(set_client_record_mode) \
    X(set_cohost) X(set_conf_permission_mode) X(set_conf_record_picture_layout) X(set_custom_info) \
    X(set_data_guard_audio_enable) X(set_data_guard_video_enable) X(set_extend_conf_duration) \
    X(set_forbidden_screen_shots_enable) X(set_label_permission) X(set_language_channel) \
    X(set_multi_share_type) X(set_qa_mode) X(set_water_mark_enable) X(start_ar_assist) \
    X(start_confctrl_wss) X(start_kvt_wss) X(start_projection) X(start_tts_wss) X(start_wss) \
    X(subscribe_conf_info) X(subscribe_conf_notifys) X(switch_projection_to_conf) \
    X(switch_role_by_chairman) X(transfer_chairman) X(tts_text_drive)
// clang-format on

/// Something that fits a parameter: the number, the text, or a record of nothing but a handle.
struct Anything {
    uint32_t number;
    const char* text;

    template <class T>
    T As() const {
        if constexpr (std::is_same_v<T, const char*>) {
            return text;
        } else if constexpr (std::is_pointer_v<T>) {
            return nullptr;
        } else if constexpr (std::is_arithmetic_v<T>) {
            return static_cast<T>(number);
        } else {
            static std::remove_cvref_t<T> record{};
            if constexpr (requires { record.confHandle; }) record.confHandle = number;
            return record;
        }
    }
};

/// Calls the request with the handle first, where it takes one.
template <class First, class... Rest>
int Call(int (*request)(First, Rest...), uint32_t handle, const Anything& anything) {
    return request(Anything{handle, anything.text}.As<First>(), anything.As<Rest>()...);
}
int Call(int (*request)(), uint32_t, const Anything&) {
    return request();
}

struct Row {
    std::string name;
    int (*call)(uint32_t handle, const Anything& anything);
};

const Row kRows[] = {
#define ROW(name) \
    {#name,       \
     [](uint32_t handle, const Anything& anything) { return Call(oko_confctrl_##name, handle, anything); }},
    ANSWERED_REQUESTS(ROW)
#undef ROW
};

uint32_t CountAnswers(LibraryDouble& library, const std::string& request) {
    uint32_t count = 0;
    for (const uint32_t id : library.Order()) {
        for (const OkoEventRow& row : kOkoEventRows) count += row.event == id && row.request == request;
    }
    return count;
}

/// Some say in one answer that they begin, and in another what became of it; detection says one for each
/// server. Who hangs up on a conference that is gone gets another event.
uint32_t Expected(const std::string& request, bool isInConference) {
    if (request == "detect_net" || (request == "hang_up_attendee" && !isInConference)) return 0;
    return request == "add_attendee" && isInConference ? 2 : 1;
}

TEST(Answers, ComeOnceToAHost) {
    LibraryDouble library;
    for (const Row& row : kRows) {
        auto conf = sim::World::Get().AddConference({.hostPassword = "h"});
        auto anna = conf.Join("Anna");
        const uint32_t handle = library.Join(conf.Id(), "h");
        library.Forget();
        EXPECT_EQ(row.call(handle, {1, anna.Id().c_str()}), 0) << row.name;
        EXPECT_EQ(CountAnswers(library, row.name), Expected(row.name, true)) << row.name;
        conf.End();
        library.Forget();
    }
}

TEST(Answers, ComeOnceToWhoIsNowhere) {
    LibraryDouble library;
    uint32_t handle = 7;  // one that is given back is not used again
    for (const Row& row : kRows) {
        EXPECT_EQ(row.call(handle++, {0, ""}), 0) << row.name;
        EXPECT_EQ(CountAnswers(library, row.name), Expected(row.name, false)) << row.name;
        library.Forget();
    }
}

}  // namespace
